/*
 * Keeps rectangular bodies out of walls. Walls enter a list shared within their thread, and bodies
 * ask it for the rectangles near them, in world coordinates. A move first frees the body from
 * walls it already stands in, then advances in short steps, one axis after the other, cut short
 * where a wall is met.
 */
#include "motor/palco/corpo.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double FOLGA = 1e-6;   // touching is not standing inside
constexpr double ALCANCE = 192;  // how far a body looks for a way out of a wall

// One list per thread: a wall is found only on the thread that built it and must be destroyed
// there, or its pointer stays behind.
thread_local std::vector<Muro*> muros;

bool dentro(const Ret& a, const Ret& b) { return a.crescido(-FOLGA).cruza(b); }

// How far `corpo` may go along one axis before it touches a wall.
double livre(const Ret& corpo, double passo, bool em_x, const std::vector<Ret>& rets) {
    // With the right edge at 10 and a wall from 13, a step of 5 is cut to 3. Walls that do not
    // overlap on the other axis are skipped. One that the body is already inside does not hold it,
    // which is why `mover` gets out first.
    for (const Ret& r : rets) {
        const bool ao_lado = em_x ? corpo.y + FOLGA < r.baixo() && r.y < corpo.baixo() - FOLGA
                                  : corpo.x + FOLGA < r.direita() && r.x < corpo.direita() - FOLGA;
        if (!ao_lado) continue;
        const double antes = em_x ? r.x - corpo.direita() : r.y - corpo.baixo();
        const double depois = em_x ? r.direita() - corpo.x : r.baixo() - corpo.y;
        if (passo > 0 && antes >= -FOLGA) passo = std::min(passo, std::max(0.0, antes));
        if (passo < 0 && depois <= FOLGA) passo = std::max(passo, std::min(0.0, depois));
    }
    return passo;
}

}  // namespace

Muro::Muro(std::vector<Ret> rets, uint32_t camadas_) : camadas(camadas_) {
    trocar(std::move(rets));
    muros.push_back(this);
}
Muro::~Muro() { std::erase(muros, this); }

void Muro::trocar(std::vector<Ret> rets) {
    rets_ = std::move(rets);
    // The bounds are in the wall's own coordinates and let `perto` dismiss a distant wall with one
    // test.
    limites_ = rets_.empty() ? Ret() : rets_[0];
    for (const Ret& r : rets_) limites_ = limites_.uniao(r);
}

// Empties `achados` first. A wall counts if it shares a layer, is in the scene and neither it nor
// a parent is switched off; the walk up the parents comes after the cheaper tests.
void Muro::perto(const Ret& mundo, uint32_t camadas, std::vector<Ret>& achados) {
    achados.clear();
    for (const Muro* m : muros) {
        if (!(m->camadas & camadas) || !m->na_cena() || m->rets_.empty()) continue;
        const Vec2 onde = m->posicao_global();
        if (!m->limites_.movido(onde).cruza(mundo)) continue;
        bool ligado = true;
        for (const No* n = m; n; n = n->pai()) ligado &= n->ligado();
        if (!ligado) continue;
        for (const Ret& r : m->rets_)
            if (r.movido(onde).cruza(mundo)) achados.push_back(r.movido(onde));
    }
}

bool Muro::bloqueia(const Ret& mundo, uint32_t camadas) {
    std::vector<Ret> rets;
    perto(mundo.crescido(-FOLGA), camadas, rets);
    return !rets.empty();
}

bool Corpo::mover(Vec2 passo) {
    if (!bate_em) {
        posicao += passo;
        return false;
    }
    // May change `posicao`, so `antes` is taken after it.
    sair_dos_muros();
    const Ret antes = caixa.movido(posicao_global());
    std::vector<Ret> rets;
    Muro::perto(antes.uniao(antes.movido(passo)).crescido(1), bate_em, rets);
    // In steps shorter than the body, along x and then along y: so it follows a wall and turns at its end.
    const double maior = std::max(1.0, std::min(caixa.w, caixa.h) / 2);
    const int n =
        std::max(1, static_cast<int>(std::ceil(std::max(std::abs(passo.x), std::abs(passo.y)) / maior)));
    Ret agora = antes;
    bool bateu = false;
    for (int i = 0; i < n; ++i) {
        const Vec2 p = passo / n;
        const double x = livre(agora, p.x, true, rets);
        agora.x += x;
        // Uses the x just reached. A blocked axis does not stop the other, so the body slides on.
        const double y = livre(agora, p.y, false, rets);
        agora.y += y;
        bateu |= x != p.x || y != p.y;
    }
    posicao += agora.canto() - antes.canto();
    return bateu;
}

// True if the body is free, at once or after being moved; false, and unmoved, if no free place
// lies within ALCANCE.
bool Corpo::sair_dos_muros() {
    const Ret aqui = caixa.movido(posicao_global());
    std::vector<Ret> rets;
    Muro::perto(aqui, bate_em, rets);
    if (std::ranges::none_of(rets, [&](const Ret& r) { return dentro(aqui, r); })) return true;

    // The nearest free place touches walls, or keeps one of the body's own coordinates.
    Muro::perto(aqui.crescido(ALCANCE), bate_em, rets);
    std::vector<double> xs{aqui.x}, ys{aqui.y};
    for (const Ret& r : rets) {
        // A body 10 wide at 95, in a wall from 100 to 140, gets 95, 90 and 140 to try; 90 is the
        // nearest free one.
        xs.insert(xs.end(), {r.x - aqui.w, r.direita()});
        ys.insert(ys.end(), {r.y - aqui.h, r.baixo()});
    }
    for (auto* v : {&xs, &ys}) {
        // `unique` drops only neighbours that are equal, so sorting comes first. Fewer coordinates
        // matter, as each x is paired with each y.
        std::ranges::sort(*v);
        v->erase(std::ranges::unique(*v).begin(), v->end());
    }
    std::vector<std::pair<double, Vec2>> lugares;
    for (const double x : xs)
        for (const double y : ys)
            if (const double d = Vec2(x, y).distancia(aqui.canto()); d <= ALCANCE)
                lugares.push_back({d, {x, y}});
    // By distance alone, so the first free place in the loop is the nearest.
    std::ranges::sort(lugares, {}, &std::pair<double, Vec2>::first);
    for (const auto& [d, canto] : lugares) {
        const Ret la(canto, aqui.tamanho());
        if (std::ranges::any_of(rets, [&](const Ret& r) { return dentro(la, r); })) continue;
        posicao += canto - aqui.canto();
        return true;
    }
    return false;
}
