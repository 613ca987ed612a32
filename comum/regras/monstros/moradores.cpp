/*
 * Decides which monsters are met on a tile. The constructor gathers the region's common monsters
 * and families, and fills the list of levels only where heroes are born around a town; `mora` then
 * goes by levels if there are at least three, and otherwise by road and strip. `em` and `vive`
 * both ask `mora`, so they agree on every tile. The roadsides come from a coarse grid measured
 * once over all roads, not from the region.
 */
#include "comum/regras/monstros/moradores.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/lugares.h"

namespace {

// So far before the gates live the two weakest; then each level takes so many tiles more.
constexpr double PORTAO = 90, POR_NIVEL = 20;
constexpr double SEM_ELITE = 50;  // tiles beyond the rim of any town

// Whoever keeps to the road meets nobody too strong for where it leads.
constexpr double BEIRA = 12, QUADRA = 4;  // tiles

struct Beiras {
    size_t largura = 0;
    std::vector<bool> quadras;

    // A column too far east would land in the next row of the flat grid, so x is checked against
    // the width; a y too far south falls beyond its end.
    bool tem(double x, double y) const {
        if (x < 0 || y < 0 || x >= static_cast<double>(largura) * QUADRA) return false;
        const size_t i = static_cast<size_t>(y / QUADRA) * largura + static_cast<size_t>(x / QUADRA);
        return i < quadras.size() && quadras[i];
    }
    void marcar(double x, double y) {
        for (double v = y - BEIRA; v <= y + BEIRA; v += QUADRA)
            for (double u = x - BEIRA; u <= x + BEIRA; u += QUADRA) {
                // The corners of the square are left out: 12 tiles off both ways is about 17 away,
                // more than `BEIRA`.
                if (u < 0 || v < 0 || std::hypot(u - x, v - y) > BEIRA) continue;
                const auto coluna = static_cast<size_t>(u / QUADRA);
                const size_t i = static_cast<size_t>(v / QUADRA) * largura + coluna;
                if (coluna < largura && i < quadras.size()) quadras[i] = true;
            }
    }
};

Beiras medir_beiras() {
    const Valor mundo = dados().obter("world");
    Beiras b;
    // One column and one row more than the division gives, so that the last, partial square has
    // its place.
    b.largura = static_cast<size_t>(std::max(0.0, mundo["widthTiles"].real()) / QUADRA) + 1;
    b.quadras.resize(b.largura * (static_cast<size_t>(std::max(0.0, mundo["heightTiles"].real()) / QUADRA) + 1));
    for (const Valor& estrada : mundo["net"]["roads"].elementos()) {
        const Valor pontos = estrada["pts"];
        for (size_t i = 1; i < pontos.tamanho(); ++i) {
            const Valor &de = pontos[i - 1], &ate = pontos[i];
            const double dx = ate[0].real() - de[0].real(), dy = ate[1].real() - de[1].real();
            // Points at most one square apart leave no gap: 10 tiles make 3 steps. At least one
            // step keeps two equal points from dividing by zero.
            const double passos = std::max(1.0, std::ceil(std::hypot(dx, dy) / QUADRA));
            for (double p = 0; p <= passos; ++p)
                b.marcar(de[0].real() + dx * p / passos, de[1].real() + dy * p / passos);
        }
    }
    return b;
}

bool na_beira_da_estrada(double x, double y) {
    static thread_local Derivado<Beiras> beiras(medir_beiras);
    return beiras().tem(x, y);
}

bool nascem_herois(std::string_view regiao) {
    const Valor povos = dados().obter("game")["faccoes"]["lista"];
    return std::ranges::any_of(povos.itens(),
                               [&](const auto& povo) { return povo.valor["nascer"].vista() == regiao; });
}

}  // namespace

Moradores::Moradores(const Valor& regiao) {
    for (const Valor& t : regiao["monsters"].elementos()) {
        if (t["category"].vista() == "elite") continue;
        todos_.push_back({t, t["familia"].texto(), t["level"].real(1)});
        const std::string& f = todos_.back().familia;
        if (!f.empty() && !std::ranges::count(familias_, f)) familias_.push_back(f);
    }
    // Of several equally weak, the first in the list gives the family.
    if (!todos_.empty()) mansa_ = std::ranges::min(todos_, {}, &Comum::nivel).familia;
    const Valor mundo = dados().obter("world");
    const std::string_view id = regiao["id"].vista();
    const Valor &caixa = mundo["regions"][id]["bbox"], &vila = mundo["net"]["towns"][id];
    if (caixa.eh_lista())
        norte_ = caixa[1].real() * mundo["heightTiles"].real(1),
        sul_ = caixa[3].real() * mundo["heightTiles"].real(1);
    // From here on `niveis_` stays empty, which is how `mora` and `vem_elite` know that the place
    // of the town means nothing.
    if (!vila.eh_lista() || familias_.empty() || !nascem_herois(id)) return;
    vila_x_ = vila[0].real(), vila_y_ = vila[1].real();
    for (const Comum& c : todos_) niveis_.push_back(c.nivel);
    std::ranges::sort(niveis_);
    niveis_.erase(std::ranges::unique(niveis_).begin(), niveis_.end());
    double forte = 0;
    for (const Comum& c : todos_)
        if (c.familia == familias_.front()) forte = std::max(forte, c.nivel);
    // With levels 1, 2, 3, 5 and a first family that reaches 3, this is 3: the southern strip goes
    // no higher.
    mansos_ = static_cast<size_t>(std::ranges::count_if(niveis_, [forte](double n) { return n <= forte; }));
}

std::vector<Valor> Moradores::da_terra(const Valor& regiao) {
    const auto todos = regiao["monsters"].elementos();
    std::vector<Valor> r(todos.begin(), todos.end());
    const Valor masmorras = dados().obter("masmorras")["masmorras"];
    for (const auto& [id, masmorra] : masmorras.itens()) {
        if (!JS::v(masmorra["escuridao"]["sempreAberta"])) continue;
        const bool aqui = contem(masmorra["regioes"], regiao["id"].vista());
        for (const Valor& m : masmorra["monstros"].elementos()) {
            const auto e_ele = [&](const Valor& t) { return t["name"] == m["nome"]; };
            // Taken out before the door is looked at, so that a monster whose home region also has
            // the door is put back below.
            if (m["regiao"] == regiao["id"]) std::erase_if(r, e_ele);
            if (!aqui || std::ranges::any_of(r, e_ele)) continue;
            const Valor casa = Lugares::regiao(m["regiao"].vista());
            std::ranges::copy_if(casa["monsters"].elementos(), std::back_inserter(r), e_ele);
        }
    }
    return r;
}

// Needs at least one family, or the clamp's upper bound would lie under its lower one; `mora`
// comes here only when there is one. Without a box every row counts as the middle.
size_t Moradores::faixa(double y) const {
    const double altura = sul_ > norte_ ? (y - norte_) / (sul_ - norte_) : 0.5;
    const auto n = static_cast<double>(familias_.size());
    return static_cast<size_t>(std::clamp(std::floor((1 - altura) * n), 0.0, n - 1));
}

bool Moradores::mora(const Comum& quem, double x, double y) const {
    if (niveis_.size() < 3)
        return familias_.size() < 2 ||
               quem.familia == (na_beira_da_estrada(x, y) ? mansa_ : familias_[faixa(y)]);
    // Two levels live together, so that nobody meets only one kind; the south is for beginners as far as it
    // goes.
    const double longe = da_vila(x, y);
    const size_t ate = faixa(y) == 0 ? mansos_ : niveis_.size();
    // Index of the weaker of the two levels: 80 tiles away gives 0, 90 gives 1, 110 gives 2. The
    // upper bound leaves room for `fraco + 1`; should `ate` be 1, it is still 0, and the second
    // level exists because there are at least three.
    const auto fraco = static_cast<size_t>(std::clamp(std::floor((longe - PORTAO) / POR_NIVEL) + 1, 0.0,
                                                      std::max(2.0, static_cast<double>(ate)) - 2));
    return quem.nivel == niveis_[fraco] || quem.nivel == niveis_[fraco + 1];
}

double Moradores::da_vila(double x, double y) const { return std::hypot(x - vila_x_, y - vila_y_); }

bool Moradores::vem_elite(double x, double y) const {
    // The distance to the region's own town counts only where levels are kept; the rim of any town
    // counts everywhere.
    return (niveis_.empty() || da_vila(x, y) >= PORTAO) && !Lugares::perto_de_vila(x, y, SEM_ELITE);
}

std::vector<Valor> Moradores::em(double x, double y) const {
    std::vector<Valor> r;
    for (const Comum& c : todos_)
        if (mora(c, x, y)) r.push_back(c.modelo);
    return r;
}

bool Moradores::vive(std::string_view quem, double x, double y) const {
    return std::ranges::any_of(todos_, [&](const Comum& c) {
        return (c.familia == quem || c.modelo["name"].vista() == quem) && mora(c, x, y);
    });
}
