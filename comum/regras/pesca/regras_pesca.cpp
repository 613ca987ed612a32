/*
 * Draws what bites at a fishing spot and answers small questions about spots and species.
 * roll_fish keeps the species within reach of the level, weighs them by rarity and then takes the
 * weight band, the place in it and the level from the same Acaso, so the order of its draws is
 * part of the result. Both tables by rarity go through por_raridade, which knows the built-in
 * numbers as well.
 */
#include "comum/regras/pesca/regras_pesca.h"

#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"

namespace {

constexpr double PESO = 1, XP = 6;  // of a rarity that the table leaves out
constexpr double RAIO = 6;

Valor achar(const char* lista, std::string_view id) { return com_id(dados().obter("fishing")[lista], id); }

// A table of the data replaces the default one whole.
double por_raridade(const char* tabela, const Valor& padrao, std::string_view raridade, double senao) {
    const Valor dita = dados().obter("fishing")[tabela];
    return JS::ou((dita.eh_dic() ? dita : padrao)[raridade], senao);
}

double peso(const Valor& especie) {
    static const Valor PADRAO = dic(
        {{"Comum", 10}, {"Incomum", 6}, {"Raro", 3}, {"Épico", 1.5}, {"Lendário", 0.8}, {"Ancestral", 0.5}});
    return por_raridade("pesoRaridade", PADRAO, especie["rarity"].vista(), PESO);
}

}  // namespace

Valor RegrasPesca::spot(std::string_view id) { return achar("spots", id); }
double RegrasPesca::raio(const Valor& spot) { return JS::ou(spot["radius"], RAIO); }
Valor RegrasPesca::especie(std::string_view id) { return achar("fish", id); }

RegrasPesca::Peixe RegrasPesca::roll_fish(const Valor& spot, double nivel_pesca, Acaso& acaso) {
    // The spot's own level counts as a minimum: at a spot of level 20 an angler of level 5 still
    // gets species that begin at 20.
    const double nivel = std::max(nivel_pesca, spot["level"].real());
    std::vector<Valor> mordem;
    double soma = 0;
    for (const Valor& id : spot["species"].elementos()) {
        const Valor e = especie(id.vista());
        if (!e.eh_dic() || e["fishLevel"][0].real() > nivel) continue;
        mordem.push_back(e);
        soma += peso(e);
    }
    if (mordem.empty()) return {};

    // The first one stands by in case rounding leaves r a little above 0 after the last
    // subtraction.
    Peixe p{.especie = mordem.front()};
    double r = acaso() * soma;
    // Weights 10, 6 and 3 make 19; a draw of 0.6 gives 11.4, which is 1.4 after the first and
    // below 0 at the second, so the second bites.
    for (const Valor& e : mordem)
        if ((r -= peso(e)) <= 0) {
            p.especie = e;
            break;
        }

    const Valor faixas = dados().obter("fishing")["weightBands"];
    Valor faixa = faixas[0];
    double q = acaso();
    // A band is [from, to, chance]. With chances 0.7, 0.2 and 0.1 a q of 0.75 has 0.05 left at the
    // second band and takes it. A q beyond the sum of all chances keeps the first band.
    for (const Valor& f : faixas.elementos()) {
        if (q < f[2].real()) {
            faixa = f;
            break;
        }
        q -= f[2].real();
    }
    const double parte = faixa[0].real() + acaso() * (faixa[1].real() - faixa[0].real());
    const Valor& e = p.especie;
    const double leve = e["wMin"].real(), de = e["fishLevel"][0].real(), ate = e["fishLevel"][1].real();
    p.kg = JS::round((leve + (e["wMax"].real() - leve) * parte) * 100) / 100;
    // The 1 makes the upper level reachable: from 10 to 14 there are five levels, and a draw of
    // 0.9 gives 10 + 4.
    p.nivel = de + std::floor(acaso() * (ate - de + 1));
    p.valor = std::floor(e["priceMinBronze"].real() * (1 + parte) + 0.5);
    return p;
}

double RegrasPesca::xp_pesca(std::string_view raridade) {
    static const Valor PADRAO = dic(
        {{"Comum", 6}, {"Incomum", 14}, {"Raro", 30}, {"Épico", 60}, {"Lendário", 120}, {"Ancestral", 250}});
    return por_raridade("xpRaridade", PADRAO, raridade, XP);
}

std::vector<Valor> RegrasPesca::lugares_spot(const Valor& spot) {
    std::vector<Valor> r{lista({spot["x"], spot["y"]})};
    const Valor todos = dados().obter("fishing")["spots"];
    for (const Valor& s : todos.elementos()) {
        if (!(s["region"] == spot["region"] && s["env"] == spot["env"])) continue;
        // A spot with a pool gives the tiles of the pool in place of its own. The given spot's
        // tile may stand in the result twice.
        if (!s["pool"].eh_lista()) r.push_back(lista({s["x"], s["y"]}));
        for (const Valor& lugar : s["pool"].elementos()) r.push_back(lugar);
    }
    return r;
}

bool RegrasPesca::da_comida(const Valor& spot) {
    return std::ranges::any_of(spot["species"].elementos(),
                               [](const Valor& id) { return JS::v(especie(id.vista())["material"]); });
}
