// build/galeria: everything that the game's screens are made of, in a window. Esc closes it, + and - change
// the size of the interface.
#include <algorithm>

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

int main() {
    Palco janela({.titulo = "Galeria", .largura = 1600, .altura = 900});
    janela.por_escala(janela.densidade_do_sistema());
    janela.raiz().criar<Atalhos>();
    janela.raiz().criar<Galeria>();
    while (janela.quadro()) {
    }
}
