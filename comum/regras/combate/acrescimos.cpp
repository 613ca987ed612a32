// What a hero is worth in a fight, beyond his level and what he wears: passives, running buffs, the skills on his bar.
#include <algorithm>
#include <vector>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

// Adds passives, running buffs and skills on the bar to a hero's numbers in st, and holds the sums
// to their ceilings. The constructor picks out what counts at this moment, and somar writes the
// results back under the same names. Passives that change attributes go first because later sums
// read what they leave, and the common ceilings come last. Several numbers are written as
// themselves plus something, so st has to be freshly worked out: a second pass would add the same
// again.
class Acrescimos {
  public:
    Acrescimos(const Valor& ch, const Valor& st, double agora, bool todas)
        : ch_(ch), st_(st), game_(dados().obter("game")), spec_(st["spec"]), at_(spec_["attributes"]) {
        const Valor& barra = ch["barSets"][ch["barSet"].inteiro()];
        // Skills count when they are on the bar in use and open to the hero; `todas` waives the
        // second condition.
        for (const Valor& sk : spec_["skills"].elementos())
            if (tem(barra, sk["id"]) && (todas || RegrasHab::aberta(ch, sk))) na_barra_.push_back(sk);
        for (const Valor& p : RegrasHab::passivas(ch, spec_, todas)) passivas_.push_back(p["efeito"]);
        // A buff that ends exactly at `agora` is already over.
        for (const Valor& b : ch["buffs"].elementos())
            if (b["until"].real() > agora) buffs_.push_back(b);
    }

    void somar() {
        // Has to come first: a passive that adds to crit, say, is then part of g("crit") below and
        // falls under the same cap.
        passivas_de_atributo();
        const Valor c = game_["combat"];
        por("crit", std::min(c["critCap"].real(0.4),
                             0.05 + g("crit") + da_barra("critPassivo") + talento("somaCrit")));
        por("frenesi", a("frenesi") + g("frenesi"));
        por("critDmg", g("critDmg") + talento("somaCritDmg"));
        por("precisao", 1 + g("precisao"));
        double esquiva = 0;
        for (const Valor& e : passivas_) esquiva += e["esquiva"].real();
        por("evasao",
            std::min(c["evasionCap"].real(0.4), 0.03 + g("evasao") + talento("somaEvasao") + esquiva));
        for (const char* k : {"balanco", "cilada", "ressonancia", "instinto", "energiaCaos", "concentracao"})
            por(k, a(k) + g(k));
        por("corrupcao", a("corrupcao") + g("corrupcao") + das_almas());
        // Written before the next line, so that menos_recarga is handed st_ with the class's own
        // share already in it.
        por("recargaHab", a("recargaHab") + g("recargaHab"));
        por("recargaHab", RegrasCombate::menos_recarga(st_));
        por("bloqueio",
            std::min(c["bloqueioCap"].real(0.5),
                     a("bloqueio") + g("bloqueio") + da_barra("bloqueioPassivo") + talento("somaBloqueio")));
        por("resistControle",
            std::min(c["resistControleCap"].real(0.8), a("resistControle") + g("resistControle") +
                                                           talento("somaResistControle") + da_inspiracao()));
        // Poison takes its share off once, however many such buffs are running.
        if (buff("veneno"))
            por("curaRecebida", g("curaRecebida") - game_["efeitos"]["veneno"]["reducaoCura"].real(0.2));
        // No ceiling yet; the loop at the end cuts it, so 0.3 from gear and 0.35 from buffs end as
        // 0.5.
        por("velAtaque", g("velAtaque") + talento("somaVelAtaque"));
        por("velocidade", RegrasCombate::mais_veloz(ch_, st_));
        // resist is not among ATRIBUTOS, so the loop below would miss it.
        por("resist", std::min(TETO_TRACO, g("resist")));
        // A ceiling of 0 is skipped, since it means that the number has a rule of its own. This
        // must stay behind the sums above, or they could pass the ceiling again.
        for (const Atributo& um : ATRIBUTOS)
            if (um.teto > 0) por(um.nome, std::min(um.teto, g(um.nome)));
    }

  private:
    static bool tem(const Valor& l, const Valor& id) {
        return std::ranges::any_of(l.elementos(), [&](const Valor& v) { return v == id; });
    }
    double g(std::string_view k) const { return st_[k].real(); }
    double a(std::string_view k) const { return at_[k].real(); }
    void por(std::string_view k, double v) const { st_.por(k, v); }

    void passivas_de_atributo() const {
        const auto multiplicar = [&](std::string_view k, double m) {
            // Multiplies only what st already has, so a passive cannot bring in a number by a
            // percentage. The result is rounded each time.
            if (st_.tem(k)) por(k, JS::round(g(k) * (1 + m)));
        };
        for (const Valor& e : passivas_) {
            // "atributo" names a single number, "atributos" carries whole tables of factors and
            // sums.
            if (e["tipo"].vista() == "atributo") multiplicar(e["stat"].vista(), e["valor"].real());
            if (e["tipo"].vista() != "atributos") continue;
            // Factors before sums, and each passive works on what the one before left: 200 with
            // mult 0.1 and soma 20 becomes 220, then 240.
            for (const auto& [k, m] : e["mult"].itens()) multiplicar(k, m.real());
            for (const auto& [k, s] : e["soma"].itens()) por(k, g(k) + s.real());
        }
    }
    double da_barra(std::string_view k) const {
        double soma = 0;
        for (const Valor& sk : na_barra_) soma += sk[k].real();
        return soma;
    }
    double talento(std::string_view k) const {
        double soma = 0;
        for (const Valor& b : buffs_) {
            const Valor& def = game_["buffsTalento"][b["talentBuff"].vista()];
            // Stacks count up to somaAte, and without that field just once. Five stacks of 0.02
            // with somaAte 3 give 0.06.
            soma += def[k].real() * std::clamp(b["stacks"].real(1), 1.0, JS::ou(def["somaAte"], 1.0));
        }
        return soma;
    }
    const Valor* buff(std::string_view id) const {
        // Searched from the end, so of several buffs with one name the last in the list answers.
        const auto b = std::ranges::find_if(buffs_.rbegin(), buffs_.rend(),
                                            [&](const Valor& v) { return v["talentBuff"].vista() == id; });
        return b == buffs_.rend() ? nullptr : &*b;
    }
    double das_almas() const {
        for (const Valor& e : passivas_)
            if (e["tipo"].vista() == "bxColecao") {
                const Valor* almas = buff("almaCativa");
                return almas ? (*almas)["stacks"].real() * e["corrupcaoPorAlma"].real(0.01) : 0;
            }
        return 0;
    }
    double da_inspiracao() const {
        const Valor& i = game_["buffsTalento"]["inspiracao"];
        if (!i.eh_dic() || !buff("inspiracao")) return 0;
        const Valor& barra = ch_["barSets"][ch_["barSet"].inteiro()];
        // Looks at the bar itself and not at na_barra_, so the skill counts here even if it is not
        // open to the hero.
        return tem(barra, i["egide"].texto("SKL_TANK_03")) ? i["resistControleEgide"].real(0.1) : 0;
    }

    const Valor& ch_;
    // The order of these fields is the order in which they are set: spec_ is read from st and at_
    // from spec_, so at_ must stay behind it.
    const Valor st_, game_, spec_, at_;
    std::vector<Valor> na_barra_, passivas_, buffs_;
};

}  // namespace

void RegrasCombate::acrescentar(const Valor& ch, const Valor& st, double agora, bool todas) {
    Acrescimos(ch, st, agora, todas).somar();
}
