/*
 * Shows the offers of the moment in two ways: as bubbles over their targets, and as a row of
 * buttons for the others that have words. por() takes a new list; que_flutuam() picks the indices
 * that float, and the row gets what is left. Bubbles and buttons may outlive the list they were
 * made for, so their callbacks hold only a place number and look up the offer when pressed.
 */
#include "cliente/jogo/interacao/dicas.h"

#include <algorithm>

#include "cliente/atores/letreiro.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/bolinha.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/regras_da_dica.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/ui/kit.h"

using Bolha = Oferta::Bolha;

namespace {

constexpr int POR_CIMA = 4000;  // of everything in the world

}  // namespace

Dicas::Dicas(Hud& hud) : Fluxo(8, Alinhar::Centro), hud_(hud) {
    nome = "Dicas";
    encaixar(Encaixe::Centro, Encaixe::Preenche);
    mostrar(false);
}

Dicas::~Dicas() {
    // The bubbles hang in the world's layer of names, not under this row, so they do not go away
    // with its children.
    for (const auto& b : bolinhas_)
        if (b) b->liberar();
}

void Dicas::por(std::vector<Oferta> ofertas) {
    ofertas_ = std::move(ofertas);
    const auto flutuam = que_flutuam();
    flutuar(flutuam);
    enfileirar(flutuam);
}

void Dicas::ao_quadro(double) {
    opacidade = mostrado() ? 1 : 0;  // it finds its place in the frame after it was shown
    mostrar(!fila_.empty() && !hud_.conversa->aberto());
}

// --- under fingers ---

std::vector<size_t> Dicas::que_flutuam() const {
    std::vector<size_t> r;
    if (!hud_.toque || !RegrasDaDica::agora().ativo || hud_.jogo.vida->morto) return r;
    const auto todas = [&](Bolha b) {
        for (size_t i = 0; i < ofertas_.size(); ++i)
            if (ofertas_[i].bolha == b) r.push_back(i);
    };
    todas(Bolha::Pessoa);
    // The argument is worked out before anything is added: with people about, sites follow them;
    // with none, bodies come instead. Offers {site, person, person} give 1, 2, 0.
    todas(r.empty() ? Bolha::Corpo : Bolha::Obra);
    if (r.empty()) {
        // One at most: offers without a place of their own all hang above the hero's name and
        // would cover each other.
        const auto uma = std::ranges::find_if(
            ofertas_, [](const Oferta& o) { return o.bolha == Bolha::Comum || o.bolha == Bolha::Obra; });
        if (uma != ofertas_.end()) r.push_back(static_cast<size_t>(uma - ofertas_.begin()));
    }
    todas(Bolha::Sempre);
    return r;
}

// They are kept from one look to the next: a finger may lie on one of them.
void Dicas::flutuar(const std::vector<size_t>& quais) {
    Visual* nomes = hud_.jogo.cena().nomes;
    const double raio = RegrasDaDica::agora().raio;
    const Letreiro& nome = hud_.jogo.jogador->letreiro();
    const Vec2 acima_do_nome = nome.posicao_global() - Vec2(0, nome.altura());
    // Spare bubbles are hidden, not freed: with three made and one wanted, the first is used again
    // and two wait.
    for (size_t k = 0; k < std::max(quais.size(), bolinhas_.size()); ++k) {
        if (k >= bolinhas_.size()) bolinhas_.emplace_back();
        Ref<Bolinha>& b = bolinhas_[k];
        if (k >= quais.size()) {
            if (b) b->mostrar(false);
            continue;
        }
        if (b && b->pai() != nomes) b->liberar();
        if (!b) {
            b = nomes->criar<Bolinha>(
                "padrao",
                [this, k] {
                    const auto agora = que_flutuam();
                    if (k < agora.size()) ofertas_[agora[k]].acao();
                },
                raio);
            b->ordem = POR_CIMA;
        }
        const Oferta& o = ofertas_[quais[k]];
        b->por_icone(o.icone);
        b->pendurar(o.onde.value_or(acima_do_nome));
        b->mostrar(true);
    }
}

// --- the row ---

void Dicas::enfileirar(const std::vector<size_t>& fora) {
    fila_.clear();
    std::vector<std::string> textos;
    for (size_t i = 0; i < ofertas_.size(); ++i)
        if (!ofertas_[i].texto.empty() && std::ranges::find(fora, i) == fora.end())
            fila_.push_back(i), textos.push_back(sem_teclas(ofertas_[i].texto));
    // The same words keep their buttons. fila_ is already new by then, so an old button does what
    // the new offer in its place says.
    if (textos == escrito_) return;
    escrito_ = std::move(textos);
    liberar_filhos();
    for (size_t k = 0; k < escrito_.size(); ++k)
        kit::botao(*this, escrito_[k], [this, k] {
            if (k < fila_.size()) ofertas_[fila_[k]].acao();
        });
}
