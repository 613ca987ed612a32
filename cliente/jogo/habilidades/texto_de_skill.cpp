/*
 * Works out what a skill does with the hero's present stats and writes it into texts, rows and
 * cards. `dano` and `cura` do the sums from the skill's record, the stats and the talents'
 * modifiers; the two text functions hand them to `preencher_numeros` as an answer to each place in
 * braces. `ficha_de_skill` puts picture, rows and text into a column, and `cartao_de_skill` opens
 * a card for it. Nothing is stored, so a text shows the stats of the moment when it was built.
 */
#include "cliente/jogo/habilidades/texto_de_skill.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/desenhos.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"

using namespace kit;

namespace {

// Puts numbers into the places {like} {these}; one that nobody knows stays as it is written.
using Numero = std::function<std::optional<std::string>(std::string_view chave)>;
// Plain text gathers in `solto` until a place is filled. In "a {dano}" the key is "dano" and `i`
// jumps to the closing brace. For an unknown key only the opening brace is taken as text and the
// search goes on right behind it, so the rest is still read letter by letter. A brace that never
// closes is plain text too.
Rico preencher_numeros(std::string_view texto, const Numero& numero) {
    Rico r;
    std::string solto;
    for (size_t i = 0; i < texto.size(); ++i) {
        const size_t fim = texto[i] == '{' ? texto.find('}', i) : std::string_view::npos;
        const auto n = fim == texto.npos ? std::nullopt : numero(texto.substr(i + 1, fim - i - 1));
        if (!n) {
            solto += texto[i];
            // One line break in the record becomes two in the text.
            if (texto[i] == '\n') solto += '\n';
            continue;
        }
        // The text before the place is escaped and emptied in one go, so that it cannot be added
        // twice.
        r += esc(std::exchange(solto, {})) + negrito(colorido(CIANO, esc(*n)));
        i = fim;
    }
    return r += esc(solto);
}

// A whole number without decimals, else with a comma.
std::string curto(double n) {
    // Rounded to one decimal first: 4.26 becomes "4,3" and 12.04 becomes "12".
    std::string t = texto_de_numero(std::round(n * 10) / 10);
    std::ranges::replace(t, '.', ',');
    return t;
}

// The two parts of a skill's strength: `base60` counts in full when the attribute equals its
// reference value in the spec, `coeficiente` is added for each point of the attribute.
struct Forca {
    double base60 = 0, coeficiente = 0;
};
// With base60 100, coefficient 0.5, an attribute of 50 and a reference of 100, the sum is 100 * 50
// / 100 + 50 * 0.5 = 75; a power of 0.2 makes it 90, before the factor of the level. The lower
// bound on the reference keeps a zero in the spec from dividing.
double dano(const Valor& sk, Forca f) {
    const Valor& ch = estado().character;
    const Valor st = estado().stats();
    const bool magico = sk["damageType"].vista() == "magico";
    const double s = st[magico ? "mag" : "atq"].real(),
                 s60 = RegrasHab::spec(ch)["attributes"][magico ? "mag60" : "atq60"].real(1);
    double n = (f.base60 * s / std::max(1e-6, s60) + s * f.coeficiente) *
               (1 + RegrasHab::mods(ch, sk).power) * HabilidadesCliente::stage_mult(estado().nivel());
    // These bonuses multiply one another: 0.1 and 0.2 together give 1.1 * 1.2 = 1.32, not 1.3.
    if (JS::v(sk["usaConcentracao"])) n *= 1 + st["concentracao"].real();
    if (JS::v(sk["usaEnergiaCaos"])) n *= 1 + st["energiaCaos"].real();
    return n;
}
Forca forca(const Valor& sk) { return {JS::ou(sk["base60"], 0.0), JS::ou(sk["coefficient"], 0.0)}; }

// Built like `dano`, but on `mag` whatever the skill's damage type is. When a record has both
// kinds of healing, `transfCura` wins.
double cura(Jogo& jogo, const Valor& sk) {
    const Valor& dela = sk["transfCura"].nulo() ? sk["elixirCura"] : sk["transfCura"];
    const Valor st = estado().stats();
    const double mag = st["mag"].real(), balanco = st["balanco"].real(),
                 mag60 = RegrasHab::spec(estado().character)["attributes"]["mag60"].real(1);
    const Efeito vinganca = jogo.buffs->passiva_ativa("vingancaAlquimista");
    // `balanco` normally adds to healing, but with this passive it takes away: 0.3 at a rate of 2
    // leaves 0.4 of it. From 0.5 on nothing is left, and the bound keeps healing from turning
    // negative.
    const double mult = vinganca ? std::max(0.0, 1 - balanco * vinganca["curaPorBalanco"]) : 1 + balanco;
    return (JS::ou(dela["curaBase60"], 0.0) * mag / std::max(1.0, mag60) +
            mag * JS::ou(dela["curaCoef"], 0.0)) *
           (1 + RegrasHab::mods(estado().character, sk).power) *
           HabilidadesCliente::stage_mult(estado().nivel()) * mult;
}

// A text in the record itself goes first. Then "self" and "ally" are decided before the shape, so
// a skill on oneself with an area still reads "Você".
std::string alvos(const Valor& sk) {
    if (JS::v(sk["target"])) return sk["target"].texto();
    const std::string_view t = sk["targetType"].vista(), forma = sk["areaShape"].vista();
    if (t == "self") return "Você";
    if (t == "ally") return "Aliado";
    return t == "area" || (!forma.empty() && forma != "single") ? "Área" : "Inimigo";
}

}  // namespace

Rico descricao_de_skill(Jogo& jogo, const Valor& sk) {
    return preencher_numeros(sk["description"].vista(),
                             [&](std::string_view k) -> std::optional<std::string> {
                                 // Milliseconds in the record, seconds in the text: 2000 with 500
                                 // more from modifiers reads "2,5".
                                 if (k == "atordoa")
                                     return curto((JS::ou(sk["atordoaMs"], 2000.0) +
                                                   jogo.habilidades->uso(sk).soma("atordoamentoMais", "ms")) /
                                                  1000);
                                 // Asked before the coefficient, because a skill that only heals
                                 // may have none.
                                 if (k == "cura" && !(sk["transfCura"].nulo() && sk["elixirCura"].nulo()))
                                     return fmt1(cura(jogo, sk));
                                 // Without a coefficient there is no damage to show, and the place
                                 // stays as written.
                                 if (!sk.tem("coefficient")) return {};
                                 if (k == "dano") return fmt1(dano(sk, forca(sk)));
                                 // Other places are shares of the damage: 200 with a factor of 0.5
                                 // shows 100.
                                 if (sk["descFatores"].tem(k))
                                     return fmt1(dano(sk, forca(sk)) * sk["descFatores"][k].real(1));
                                 return {};
                             });
}

Rico texto_de_talento(Jogo&, const Valor& sk, const Valor& talento) {
    const Valor& e = talento["efeito"];
    const std::string_view texto =
        talento["text"].nulo() ? talento["effect"].vista() : talento["text"].vista();
    return preencher_numeros(texto, [&](std::string_view k) -> std::optional<std::string> {
        if (sk["descFatores"].tem(k)) return fmt1(dano(sk, forca(sk)) * sk["descFatores"][k].real(1));
        if (k != "dano") return {};
        const Forca f = forca(sk);
        // `fatorDano` scales both parts of the skill, and a part that the effect names itself
        // replaces the scaled one. From 100 and 1 with a factor of 1.5 come 150 and 1.5; an effect
        // with its own base60 of 80 gives 80 and 1.5.
        const double fator = e["fatorDano"].real(1);
        return fmt1(
            dano(sk, {e["base60"].real(f.base60 * fator), e["coefficient"].real(f.coeficiente * fator)}));
    });
}

std::vector<LinhaDeSkill> numeros_de_skill(Jogo& jogo, const Valor& sk) {
    const double custo = jogo.habilidades->custo_mana(sk);
    const double pct = RegrasCombate::custo_mana_pct(sk) * (1 + RegrasHab::mods(estado().character, sk).cost);
    // Ranges come in pixels, and a skill may bring its own length of a metre: 320 at 32 px reads
    // "10 metros".
    const double lanca = JS::ou(sk["castMs"], 0.0), metro = JS::ou(sk["metroPx"], METRO);
    const double recarga = JS::v(sk["cooldownMs"]) ? RegrasHab::recarga(ficha(), sk, estado().stats()) : 0;
    std::vector<LinhaDeSkill> l = {
        {"💧 Consumo de mana", custo > 0 ? frase("%s (%s%%)", fmt(custo), curto(pct)) : "—"},
        {"⟳ Tempo de recarga", frase("%ss", curto(recarga / 1000))},
        {"◷ Tempo de lançamento", lanca > 0 ? frase("%ss", curto(lanca / 1000)) : "Instantâneo"},
        {"◎ Alvos", alvos(sk)},
    };
    // Range is left out for what one casts on oneself, and the radius below for what has none.
    if (sk["targetType"].vista() != "self")
        l.push_back({"⤢ Alcance", frase("%s metros", curto(RegrasHab::alcance(ficha(), sk) / metro))});
    if (JS::ou(sk["areaRadiusTiles"], 0.0) > 0)
        l.push_back({"◯ Raio", frase("%s metros", curto(RegrasHab::raio(ficha(), sk) / metro))});
    return l;
}

void ficha_de_skill(Jogo& jogo, Coluna& em, const Valor& sk) {
    auto& topo = em.criar<Linha>(12);
    auto& s = topo.criar<SlotV3>();
    s.por_minimo({56, 56});
    s.icone = tex(sk["icon"]);
    auto& ao_lado = topo.criar<Margem>(Quatro(0, 0, em_toque() ? 28 : 20, 0));  // the cross of the card
    // The names get the rest of the row, so a long one wraps beside the picture.
    ao_lado.crescer();
    auto& nomes = ao_lado.criar<Coluna>(0, Alinhar::Centro);
    rot(nomes, sk["name"].texto(), 17, TITULO, 800).quebrar();
    rot(nomes, sk["type"].texto(), 12, CIANO);

    auto& numeros = em.criar<Coluna>(3);
    for (const LinhaDeSkill& l : numeros_de_skill(jogo, sk)) par(numeros, l.nome, l.valor);
    texto_rico(em, descricao_de_skill(jogo, sk));
}

void cartao_de_skill(JanelasHud& janelas, std::string janela, Vec2 ponto, const Valor& sk) {
    constexpr double LARGURA = 300;
    ficha_de_skill(
        janelas.hud.jogo,
        janelas.hud.popups->abrir(
            {.especie = "cartao", .ponto = ponto, .janela = std::move(janela), .largura = LARGURA}),
        sk);
}
