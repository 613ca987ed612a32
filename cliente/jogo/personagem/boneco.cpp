/*
 * Shows an actor at the largest whole scale at which its bounding box fits the given place, and
 * centres it whenever the children are arranged.
 */
#include "cliente/jogo/personagem/boneco.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "comum/js.h"

namespace {

constexpr Vec2 FOLGA{8, 30};

}  // namespace

Boneco::Boneco(std::string_view cid, Vec2 lugar) {
    por_minimo(lugar);
    const Valor dados = Ator::dados_de(cid), caixa = dados["bbox"];
    const Vec2 corpo(caixa[2].real(64) - caixa[0].real(), caixa[3].real(64) - caixa[1].real());
    // Whole steps keep its pixels even.
    const Vec2 cabe = (lugar - FOLGA) / (corpo * JS::ou(dados["scale"], 1));
    // In the default 128 by 226, FOLGA leaves 120 by 196: a body of 32 by 48 at scale 1 would fit
    // 3.75 and 4.08 times and gets 3. A body too large for the place still gets 1.
    ator_ = &criar<Ator>(cid, std::max(1.0, std::floor(std::min(cabe.x, cabe.y))));
}

void Boneco::arrumar_filhos() {
    ator_->posicao = (tamanho() / 2 + Vec2(0, ator_->altura() / 2)).arredondado();
}
