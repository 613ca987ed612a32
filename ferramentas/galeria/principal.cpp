// build/galeria: everything that the game's screens are made of, in a window. Esc closes it, + and - change
// the size of the interface. With `--cena=mochila` it is one of the sketches of windows instead.
#include <algorithm>
#include <cstdio>

#include "comum/argumentos.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "ferramentas/galeria/galeria.h"

namespace {

class Atalhos : public No {
    void ao_evento(Evento& e) override {
        const double k = palco().escala();
        if (e.apertou(Tecla::Esc)) palco().fechar();
        if (e.apertou(Tecla::Igual)) palco().por_escala(std::min(4.0, k + 0.25));
        if (e.apertou(Tecla::Menos)) palco().por_escala(std::max(0.5, k - 0.25));
    }
};

}  // namespace

int main(int argc, char** argv) {
    const std::string cena = Argumentos(argc, argv).valor("cena");
    const auto esboco = std::ranges::find(esbocos(), cena, &Esboco::nome);
    if (!cena.empty() && esboco == esbocos().end()) {
        for (const Esboco& e : esbocos()) std::fprintf(stderr, "%-14s %s\n", e.nome, e.titulo);
        return 2;
    }
    Palco janela({.titulo = "Galeria", .largura = 1600, .altura = 900});
    janela.por_escala(janela.densidade_do_sistema());
    if (cena.empty()) {
        janela.raiz().criar<Atalhos>();
        janela.raiz().criar<Galeria>();
    } else {
        mostrar_esboco(janela.raiz(), *esboco);
    }
    while (janela.quadro()) {
    }
}
