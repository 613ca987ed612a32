/*
 * Decides whether a monster can get at a player where he stands. A passive monster gets a yes at
 * once, and a place of peace a no; otherwise pode asks caminho for a way and keeps the answer in
 * the monster's own chega list.
 */
#include "servidor/jogo/monstros/revide.h"

#include <algorithm>

#include "comum/a_pe.h"
#include "comum/js.h"
#include "comum/regras/monstros/armas_de_monstro.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr double LEMBRA_MS = 1000;

}  // namespace

bool RevideDeMonstros::pode(MobDoServidor& m, const Conexao::Ref& cx) const {
    if (m.passivo) return true;
    const auto& onde = cx->estado<Presenca>().pos;
    if (!onde || AlvosDeMonstros::em_paz(*onde)) return false;
    const double agora = JS::agora();
    // An answer serves for 1000 ms: one given at 5000 still counts at 6000 and is dropped at 6001.
    // One dated later than now goes too, or it would outlive a clock set back.
    std::erase_if(m.chega, [&](const auto& c) { return agora - c.t > LEMBRA_MS || agora < c.t; });
    auto ja = std::ranges::find(m.chega, cx->id, &MobDoServidor::Chega::quem);
    if (ja == m.chega.end()) ja = m.chega.insert(ja, {cx->id, agora, caminho(m, *onde).has_value()});
    return ja->sim;
}

std::optional<std::vector<Vec2>> RevideDeMonstros::caminho(const MobDoServidor& m, Vec2 la) const {
    return ArmasDeMonstro::caminho(m.pos, la, m.alcance,
                                   [&](double x, double y) { return m_.pode(m, x, y); });
}

bool RevideDeMonstros::em_linha(const MobDoServidor& m, Vec2 la) const {
    return a_pe::em_linha(m.pos, la, 0, [&](double x, double y) { return m_.pode(m, x, y); });
}
