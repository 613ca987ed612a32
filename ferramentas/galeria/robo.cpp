// build/robo ROTEIRO --fotos=PASTA plays the program as a person would and takes pictures. LEIAME.md tells
// what a script may say.
#include "motor/palco/robo.h"

#include <cstdio>

#include "comum/argumentos.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "ferramentas/galeria/cenas/cenas.h"
#include "ferramentas/galeria/cenas/historia.h"
#include "ferramentas/galeria/cenas/oficios.h"
#include "ferramentas/galeria/cenas/treino.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "ferramentas/galeria/galeria.h"

int main(int argc, char** argv) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // what it tells is read while it plays
    const Argumentos argumentos(argc, argv);
    Roteiro::Verbos no_mundo = Aventura::verbos();
    no_mundo.merge(Historia::verbos());
    no_mundo.merge(Treino::verbos());
    no_mundo.merge(Oficios::verbos(argumentos.valor("servidor-url")));
    std::vector<CenaDoRobo> cenas{
        {"galeria", [](No& raiz) { raiz.criar<Galeria>(); }},
        {"jogo", [&](No& raiz) { cena_jogo(raiz, argumentos); }, no_mundo},
        {"hud", cena_hud}};
    for (const Esboco& e : esbocos()) cenas.push_back({e.nome, [&e](No& raiz) { mostrar_esboco(raiz, e); }});
    return robo_principal(argc, argv, cenas);
}
