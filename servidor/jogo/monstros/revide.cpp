#include "servidor/jogo/monstros/revide.h"

#include "comum/js.h"
#include "comum/medidas.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/a_pe.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr double LEMBRA_MS = 1000, SONDA = TILE / 4;
constexpr int VOLTA = 32;  // tiles: it takes no longer way around

}  // namespace

bool RevideDeMonstros::pode(MobDoServidor& m, const Conexao::Ref& cx) const {
    if (m.passivo) return true;
    const auto& onde = cx->estado<Presenca>().pos;
    if (!onde || AlvosDeMonstros::em_paz(*onde)) return false;
    auto& ja = m.chega;
    const double agora = JS::agora();
    if (ja.quem != cx->id || agora - ja.t > LEMBRA_MS || agora < ja.t)
        ja = {cx->id, agora, caminho(m, {onde->x, onde->y}).has_value()};
    return ja.sim;
}

bool RevideDeMonstros::em_linha(const MobDoServidor& m, PontoDeMob la, double alcance) const {
    const double d = m.pos.distancia(la);
    for (double s = SONDA; s < d - alcance; s += SONDA)
        if (!m_.pode(m, m.pos.x + (la.x - m.pos.x) * s / d, m.pos.y + (la.y - m.pos.y) * s / d)) return false;
    return true;
}

std::optional<std::vector<PontoDeMob>> RevideDeMonstros::caminho(const MobDoServidor& m,
                                                                 PontoDeMob la) const {
    if (em_linha(m, la, m.alcance)) return std::vector<PontoDeMob>{};
    return a_pe::caminho(m.pos, la, m.alcance, m.alcance * PRESO_ESTICA, VOLTA,
                         [&](double x, double y) { return m_.pode(m, x, y); });
}
