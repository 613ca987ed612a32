/*
 * Keeps a short stack of timed panels, oldest first. Each bears its text as its name and two
 * marks, whether it refuses something and when it was made, and adding, ageing out and taking back
 * all go by these.
 */
#include "cliente/jogo/hud/recados.h"

#include "comum/js.h"
#include "motor/palco/transicao.h"

namespace {

constexpr size_t CABEM = 3;
constexpr double VAO = 4, SOME_S = 0.3;
constexpr const char *NEGA = "nega", *DESDE = "desde";

}  // namespace

Recados::Recados() : Coluna(VAO, Alinhar::Fim) { ponteiro = Ponteiro::Ignora; }

// Replaces one earlier line at most, then lets the oldest go if 3 still stand, so the new one
// makes 3 at the most.
Painel& Recados::novo(const Fundo& fundo, const std::string& texto, bool nega, double segundos) {
    for (const auto& f : filhos())
        if (f->nome == texto || (nega && JS::v(f->marca(NEGA)))) {
            f->liberar();
            break;
        }
    if (filhos().size() >= CABEM) filhos().front()->liberar();
    auto& painel = criar<Painel>(fundo);
    painel.nome = texto;
    painel.marcar(NEGA, nega), painel.marcar(DESDE, palco().tempo());
    painel.ponteiro = Ponteiro::Ignora;
    painel.encaixar(Encaixe::Centro, Encaixe::Preenche);
    transicao(painel).espera(segundos).ate(painel.opacidade, 0, SOME_S).chamar([&painel] {
        painel.liberar();
    });
    return painel;
}

// Stops at the first line that is too young; with 0 all of them go.
void Recados::tirar(double mais_velhos_s) {
    while (!filhos().empty() && palco().tempo() - filhos().front()->marca(DESDE).real() >= mais_velhos_s)
        filhos().front()->liberar();
}

void Recados::desdizer(const std::string& texto) {
    for (const auto& f : filhos())
        if (f->nome == texto) return f->liberar();
}
