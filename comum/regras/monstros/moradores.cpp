#include "comum/regras/monstros/moradores.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"

namespace {

// So far before the gates live the two weakest; then each level takes so many tiles more.
constexpr double PORTAO = 90, POR_NIVEL = 20;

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
    const Valor mundo = dados().obter("world");
    const std::string_view id = regiao["id"].vista();
    const Valor &caixa = mundo["regions"][id]["bbox"], &vila = mundo["net"]["towns"][id];
    if (caixa.eh_lista())
        norte_ = caixa[1].real() * mundo["heightTiles"].real(1),
        sul_ = caixa[3].real() * mundo["heightTiles"].real(1);
    if (!vila.eh_lista() || familias_.empty() || !nascem_herois(id)) return;
    vila_x_ = vila[0].real(), vila_y_ = vila[1].real();
    for (const Comum& c : todos_) niveis_.push_back(c.nivel);
    std::ranges::sort(niveis_);
    niveis_.erase(std::ranges::unique(niveis_).begin(), niveis_.end());
    double forte = 0;
    for (const Comum& c : todos_)
        if (c.familia == familias_.front()) forte = std::max(forte, c.nivel);
    mansos_ = static_cast<size_t>(std::ranges::count_if(niveis_, [forte](double n) { return n <= forte; }));
}

size_t Moradores::faixa(double y) const {
    const double altura = sul_ > norte_ ? (y - norte_) / (sul_ - norte_) : 0.5;
    const auto n = static_cast<double>(familias_.size());
    return static_cast<size_t>(std::clamp(std::floor((1 - altura) * n), 0.0, n - 1));
}

bool Moradores::mora(const Comum& quem, double x, double y) const {
    if (niveis_.size() < 3) return familias_.size() < 2 || quem.familia == familias_[faixa(y)];
    // Two levels live together, so that nobody meets only one kind; the south is for beginners as far as it
    // goes.
    const double longe = da_vila(x, y);
    const size_t ate = faixa(y) == 0 ? mansos_ : niveis_.size();
    const auto fraco = static_cast<size_t>(std::clamp(std::floor((longe - PORTAO) / POR_NIVEL) + 1, 0.0,
                                                      std::max(2.0, static_cast<double>(ate)) - 2));
    return quem.nivel == niveis_[fraco] || quem.nivel == niveis_[fraco + 1];
}

double Moradores::da_vila(double x, double y) const { return std::hypot(x - vila_x_, y - vila_y_); }

bool Moradores::no_portao(double x, double y) const { return !niveis_.empty() && da_vila(x, y) < PORTAO; }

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
