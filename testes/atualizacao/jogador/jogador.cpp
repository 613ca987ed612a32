// The whole game, played by somebody who presses whatever leads into the world. There it says what it is
// made of, and ends.
#include <cstdio>
#include <cstdlib>

#include "cliente/atualizacao/pacotes.h"
#include "cliente/jogo/jogo.h"
#include "cliente/rodar_jogo.h"
#include "comum/dados.h"
#include "motor/palco/robo.h"

namespace {

// Tests write another word over it: then it is another program.
volatile char PROGRAMA[] = "programa:velho";

void jogar() {
    if (!ha_palco() || !palco().aberto()) return;
    palco().por_tamanho(640, 360);  // little to draw
    const Robo robo(palco());
    for (const char* caminho : {"Jogar assim mesmo", "JOGAR"})
        if (const Visual* v = robo.achar(caminho)) {
            const Vec2 onde = robo.lugar(*v).meio();
            std::printf("aperta %s\n", caminho);
            palco().enviar(Evento::do_movimento(onde));
            palco().enviar(Evento::do_botao(onde, true));
            palco().enviar(Evento::do_botao(onde, false));
        }
    for (const auto& no : palco().raiz().filhos()) {
        if (!dynamic_cast<const Jogo*>(no.get())) continue;
        std::printf("joga %s %s %s\n", const_cast<const char*>(PROGRAMA) + 9,
                    dados().obter("game")["qual"].texto().c_str(),
                    pacote().ler("assets/qual.txt").value_or("").c_str());
        palco().fechar();
    }
}

}  // namespace

int main(int argc, char** argv) {
    if (PROGRAMA[9] == '!') std::abort();  // one that cannot even start
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    laco().cada(0.05, jogar);
    return rodar_jogo(Argumentos(argc, argv));
}
