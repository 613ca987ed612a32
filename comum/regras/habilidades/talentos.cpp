/*
 * Sorts the talents of a skill into three coloured groups of at most two options and finds those
 * the hero has chosen. `grupos` gives each option a key, `escolhidos` compares these keys with the
 * ones saved in `ch`, and `efeitos`, `mods` and `talento_soma` read the chosen talents. Keys must
 * therefore come out the same on every call.
 */
#include <cmath>

#include "comum/js.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr size_t POR_GRUPO = 2;
constexpr std::string_view CORES[] = {"verde", "roxo", "vermelha"};

// `por_degrau`: three steps, numbered from 1. Else stages 2 to 5, of which the last two share a group.
size_t grupo_de(double degrau, bool por_degrau) {
    // 3 is one past the last group and means none. Fractions and NaN end there too, so the cast
    // only sees 1, 2 or 3.
    if (por_degrau) return degrau == 1 || degrau == 2 || degrau == 3 ? static_cast<size_t>(degrau) - 1 : 3;
    return degrau == 2 ? 0 : degrau == 3 ? 1 : degrau == 4 || degrau == 5 ? 2 : 3;
}

}  // namespace

std::array<RegrasHab::Grupo, 3> RegrasHab::grupos(const Valor& sk) {
    std::array<Grupo, 3> tres;
    for (size_t i = 0; i < tres.size(); ++i) tres[i].cor = CORES[i];
    // The first two offered to a group stay; later ones are dropped silently.
    const auto oferecer = [&](size_t i, std::string chave, const Valor& talento) {
        if (i < tres.size() && tres[i].opcoes.size() < POR_GRUPO)
            tres[i].opcoes.push_back({std::move(chave), talento});
    };

    // Once `pdfTalents` has entries, `talents` is not looked at, even if no entry fits a group.
    if (!sk["pdfTalents"].vazio()) {
        for (const Valor& t : sk["pdfTalents"].elementos()) {
            const double degrau = JS::ou(t["tier"], 1);
            const size_t i = grupo_de(degrau, true);
            // The key holds the step and the place within its group: the first two of step 1 are
            // "T10" and "T11". Reordering the list changes what a saved key means.
            if (i < tres.size())
                oferecer(i, "T" + texto_de_numero(degrau) + std::to_string(tres[i].opcoes.size()), t);
        }
        return tres;
    }
    // Going by stage instead of list order lets options of stage 4 fill the last group before
    // those of stage 5.
    for (const double etapa : {2, 3, 4, 5})
        for (const Valor& e : sk["talents"].elementos())
            if (std::trunc(JS::num(e["stage"])) == etapa)
                for (const Valor& t : e["options"].elementos())
                    oferecer(grupo_de(etapa, false), texto_de_numero(etapa) + JS::texto(t["key"]), t);
    return tres;
}

std::vector<Valor> RegrasHab::escolhidos(const Valor& ch, const Valor& sk) {
    std::vector<Valor> r;
    const Valor& chaves = ch["talents"][sk["id"].vista()];
    if (chaves.vazio()) return r;
    for (const Grupo& g : grupos(sk))
        for (const Opcao& o : g.opcoes)
            if (chaves[g.cor].vista() == o.chave) r.push_back(o.talento);
    return r;
}

std::vector<Valor> RegrasHab::efeitos(const Valor& ch, const Valor& sk) {
    std::vector<Valor> r;
    for (const Valor& t : escolhidos(ch, sk))
        if (JS::v(t["efeito"])) r.push_back(t["efeito"]);
    return r;
}

RegrasHab::Mods RegrasHab::mods(const Valor& ch, const Valor& sk) {
    constexpr std::pair<std::string_view, double Mods::*> NOMES[] = {{"power", &Mods::power},
                                                                     {"cooldown", &Mods::cooldown},
                                                                     {"range", &Mods::range},
                                                                     {"cost", &Mods::cost},
                                                                     {"duration", &Mods::duration}};
    Mods m;
    for (const Valor& t : escolhidos(ch, sk))
        for (const auto& [nome, campo] : NOMES)
            if (t["mod"]["stat"].vista() == nome) m.*campo += t["mod"]["value"].real();
    return m;
}

double RegrasHab::talento_soma(const Valor& ch, const Valor& sk, std::string_view tipo,
                               std::string_view campo) {
    double soma = 0;
    for (const Valor& e : efeitos(ch, sk)) {
        if (e["tipo"].vista() != tipo) continue;
        // One NaN would spoil the whole sum, so whatever makes no finite number is skipped.
        const double n = JS::num(e[campo]);
        if (std::isfinite(n)) soma += n;
    }
    return soma;
}
