#include "ferramentas/arte_mundo/arte/vento.h"

#include <array>
#include <cmath>

namespace arte {

namespace {

bool da_escala(Cor c, const Escala& e) { return c >= e.primeira && c < e.primeira + e.passos; }

// Posts, ropes and ground stones stand still while the cloth between them swings.
bool rijo(Cor c) { return da_escala(c, WOOD) || da_escala(c, STONE) || da_escala(c, INK); }

// How far a row moves: `altura` is 0 at the foot and 1 at the top.
int passo_da_planta(double altura, int fase) {
    const bool ponta = altura > 0.6 && fase != 3, meio = altura > 0.32 && altura <= 0.6 && fase != 1;
    return ponta || meio ? 1 : 0;
}
int passo_do_pano(double altura, int fase) {
    const bool barra = altura < 0.45 && fase != 1, meio = altura >= 0.45 && altura < 0.68 && fase != 3;
    return barra || meio ? 1 : 0;
}

}  // namespace

Quadro ao_vento(const Quadro& q, Macio como, int fase) {
    if (como == Macio::nada || fase == 0) return q;
    Quadro r = q;
    for (int y = 0; y < q.altura(); ++y) {
        const double altura = 1 - (y + 0.5) / std::max(1, q.pe.y);
        const int passo = como == Macio::planta ? passo_da_planta(altura, fase) : passo_do_pano(altura, fase);
        if (!passo) continue;
        const auto movel = [&](int x) { return como == Macio::planta || !rijo(q.em(x, y)); };
        for (int x = 0; x < q.largura(); ++x)
            if (movel(x)) r.ponto(x, y, nada);
        for (int x = 0; x + passo < q.largura(); ++x)
            if (const Cor c = q.em(x, y); c >= 0 && movel(x)) r.ponto(x + passo, y, c);
    }
    return r;
}

// Puffs are born small and thick, drift with the wind, and thin out until only crumbs are left.
Quadro fumaca(int fase) {
    constexpr int PUFES = 5;
    Quadro q(30, 36);
    q.pe = {5, 35};
    struct Pufe {
        double x, y, r;
        bool novo;
    };
    std::array<Pufe, PUFES> pufes;
    for (int n = 0; n < PUFES; ++n) {
        const double t = (n + static_cast<double>(fase) / FASES_DA_FUMACA) / PUFES;  // its age
        pufes[n] = {q.pe.x + 17 * t * t + std::sin(t * 9) * 1.3, q.pe.y - 1 - 29 * t,
                    t < 0.55 ? 1.7 + 4.2 * t : 4 * (1 - t) / 0.45, t < 0.45};
    }
    // All rims first: the puffs melt into one plume.
    for (const Pufe& p : pufes)
        if (p.r > 0.8) q.elipse(p.x + 0.5, p.y + 0.5, p.r + 0.4, p.r, p.novo ? stone3 : stone4);
    for (const Pufe& p : pufes)
        if (p.r > 1.2) q.elipse(p.x - 0.3, p.y - 0.4, p.r - 0.4, p.r - 0.7, p.novo ? stone4 : stone5);
    for (const Pufe& p : pufes)
        if (p.r > 2.2) q.elipse(p.x - 1, p.y - 1.2, p.r - 1.8, p.r - 2, p.novo ? stone5 : stone6);
    return q;
}

}  // namespace arte
