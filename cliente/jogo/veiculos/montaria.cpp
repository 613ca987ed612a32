#include "cliente/jogo/veiculos/montaria.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/tabelas.h"

namespace {

constexpr double ANDANDO_PX_S = 5;
constexpr double ATRAS_DA_CABECA = 3;  // pixels of his figure
constexpr double DE_COSTAS = 22;       // from his feet to the animal's head, seen from behind
constexpr double BORDA = 2;            // of a cart's: nothing else of it stands before him

}  // namespace

Montaria::Montaria(Jogo& /*jogo*/, Ator& quem, std::string_view veic)
    : veic_(veic),
      quem_(quem),
      cabeca_(quem.altura()),
      no_lombo_(!JS::v(tabelas::veiculo(veic)["passageiros"])) {
    const std::string figura = tabelas::veiculo(veic)["sprite"].texto();
    if (!quem.sprite() || !Ator::existe(figura)) return;
    ela_ = quem.juntar(std::make_unique<Ator>(figura), quem.sprite()->lugar());
    ela_->firme = false;  // his own point lies on a whole pixel already
    if (!ela_->sprite()) return;
    frente_ = quem.criar<Sprite>();
    frente_->ancora = {0, 0};
    frente_->desvio = ela_->sprite()->desvio;
    frente_->escala = ela_->sprite()->escala;
    frente_->material = Material("corte").clonar();
    quem.sprite()->material = Material("corte").clonar();
    acompanhar(quem.dir, 0);
}

Montaria::~Montaria() {
    if (frente_) frente_->liberar();
    if (ela_) ela_->liberar();
    if (!quem_ || !quem_->sprite()) return;
    Sprite& s = *quem_->sprite();
    s.posicao = {}, s.visivel = true, s.material = {};
}

void Montaria::acompanhar(std::string_view dir, double px_por_s) {
    if (!quem_ || !ela_ || !ela_->sprite() || !quem_->sprite()) return;
    ela_->dir = dir;
    ela_->tocar(px_por_s > ANDANDO_PX_S ? "walk" : "idle");
    ela_->andar_a(px_por_s);
    frente_->textura = ela_->sprite()->textura;
    sentar();
}

// He is cut off at the seat, and sits a pixel deep in it.
void Montaria::sentar() {
    Sprite &dele = *quem_->sprite(), &dela = *ela_->sprite();
    const Valor &figura = ela_->c(), &assento = figura["seat"][ela_->dir], &corpo = quem_->c()["bbox"];
    if (!assento.eh_lista() || !corpo.eh_lista()) return;
    const double topo = corpo[1].real(), pe = corpo[3].real(),
                 corte = std::round(topo + (JS::ou(figura["riderCrop"], 42.0) - 22) / 25 * (pe - topo));
    const Vec2 lugar = (ponto_de(assento) + dela.desvio) * dela.escala.x;
    // From the front the animal's head is before him, and he looks over it.
    const bool de_frente = no_lombo_ && ela_->dir == "down", de_costas = no_lombo_ && ela_->dir == "up";
    dele.posicao = {lugar.x,
                    lugar.y + (pe - 2 - corte - (de_frente ? ATRAS_DA_CABECA : 0)) * dele.escala.y + 1};
    dele.visivel = !JS::v(figura["hideRider"]);
    dele.material.por("corte", dele.desvio.y + corte);
    cabeca_ = -dele.posicao.y + (pe - 2 - topo) * dele.escala.y;

    const Valor sobra = dados().obter("game")["veiculoSentado"]["encobrePx"];
    // A cart's boards stand before his legs, and an animal's neck when it is seen from the side.
    const double encobre = de_frente   ? assento[1].real()
                           : de_costas ? 0
                                       : figura["encobrePx"].real(no_lombo_ ? sobra.real(6) : BORDA);
    frente_->material.por("cima", dela.desvio.y + std::max(0.0, std::round(assento[1].real() - encobre)));
    frente_->visivel = dele.visivel && figura["family"].vista() == "veiculo";
}

double Montaria::a_frente() const {
    if (no_lombo_ || !ela_ || !ela_->sprite() || ela_->dir == "down") return 0;
    const double comprida = ela_->dir == "up" ? DE_COSTAS : ela_->c()["frameW"].real() / 2 - BORDA;
    return comprida * ela_->sprite()->escala.x;
}

double Montaria::altura() const { return std::max(cabeca_, ela_ ? ela_->altura() : 0); }
