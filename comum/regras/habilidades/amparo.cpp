/*
 * Reckons what a skill's use, or what is always at work, is worth as protection, mostly as shares
 * of full life. Lines of `ampara` become Linha, vale turns each into an amount by its source, and
 * the two reckonings put it where its `de` says. Reductions are joined by juntar; other amounts
 * are added up or the greatest is kept. The gifts at the end come from licences instead.
 */
#include "comum/regras/habilidades/amparo.h"

#include <algorithm>

#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/regras/habilidades/vale.h"

namespace {

// Times his plain blows: all that he deals in a fight. Times a skill's own number: what luck and marks make of it.
constexpr double SKILLS_TAMBEM = 1.2, COM_SORTE = 1.1;

// A `curaCoef` above zero brings `curaBase60` with it; otherwise `base60` and `coefficient` are
// used, so the pairs are never mixed. The base grows with mag and counts in full when mag equals
// mag60.
double cura(const Valor& ch, const Valor& sk, const Valor& st) {
    const double coeficiente = numero("curaCoef", sk);
    const bool propria = coeficiente > 0;
    const double mag = st["mag"].real(), mag60 = JS::ou(st["spec"]["attributes"]["mag60"], 1.0);
    return ((propria ? numero("curaBase60", sk) : sk["base60"].real()) * mag / mag60 +
            (propria ? coeficiente : sk["coefficient"].real()) * mag) *
           (1 + std::max(0.0, RegrasHab::mods(ch, sk).power)) * RegrasHab::estagio(Personagem::nivel(ch));
}

// What companions deal each ms, as long as he calls them again and again.
double dos_pets(const Valor& ch, const Valor& st) {
    double soma = 0;
    for (const Valor& sk : st["spec"]["skills"].elementos())
        if (jeito(sk).companheiro && RegrasHab::aberta(ch, sk))
            soma += rende_um_uso(ch, sk, st) / std::max(1000.0, RegrasHab::recarga(ch, sk, st));
    // At least a second between calls, so that a tiny or missing recharge does not blow up the
    // rate.
    return soma;
}

struct Linha {
    // `vezes` counts only where the line has it; read as zero when absent, it would wipe out the
    // whole amount.
    explicit Linha(const LinhaDeVale& de)
        : de(de.linha["de"].vista()),
          n(numero(de.linha["parte"], de.dele) *
            (de.linha.tem("vezes") ? numero(de.linha["vezes"], de.dele) : 1)),
          dura_ms(numero(de.linha["duraMs"], de.dele)),
          fica(de.linha["fica"].logico()) {}

    // Only a view: the text it points to must outlive the Linha.
    std::string_view de;
    double n, dura_ms;
    bool fica;
};

// The share of his life that it is worth; for a passive, each ms.
double vale(const Linha& l, const Valor& ch, const Valor& sk, const Valor& st) {
    // At least 1, as everything below is divided by it.
    const double cheia = std::max(1.0, st["maxHp"].real(100));
    if (l.de == "cura") return l.n * cura(ch, sk, st) / cheia;
    if (l.de == "dano") return l.n * rende_um_uso(ch, sk, st) * COM_SORTE / cheia;
    // What he deals in that time: a part of 0.1 at 0.05 a ms over 4000 ms is 20, times 1.2 is 24,
    // or 0.024 of a life of 1000.
    if (l.de == "marcas") return l.n * rendimento(ch, st).por_ms() * l.dura_ms * SKILLS_TAMBEM / cheia;
    if (l.de == "pancadas") return l.n * rendimento(ch, st).por_ms() * l.dura_ms / cheia;
    // A rate for each ms, not an amount, so ampara_sempre adds it without dividing by a duration.
    if (l.de == "pets") return l.n * dos_pets(ch, st) / cheia;
    // For other sources the number is already what it should be, as with a reduction or a time in
    // ms.
    return l.n;
}

// Multiplies what still gets through, so reductions never add up past the whole: 0.5 and 0.2 give
// 0.6, not 0.7.
void juntar(double& reduz, double mais) { reduz = 1 - (1 - reduz) * (1 - std::clamp(mais, 0.0, 1.0)); }

std::vector<Linha> das_passivas(const Valor& ch) {
    std::vector<Linha> r;
    for (const LinhaDeVale& l : linhas_das_passivas(ch, "ampara")) r.emplace_back(l);
    return r;
}

bool escolheu(const Valor& ch, const Valor& sk, const Valor& talento) {
    return std::ranges::any_of(RegrasHab::efeitos(ch, sk),
                               [&](const Valor& e) { return e["tipo"] == talento; });
}

std::vector<Linha> da_skill(const Valor& ch, const Valor& sk) {
    const auto skills = RegrasHab::spec(ch)["skills"].elementos();
    std::vector<Linha> r;
    for (const LinhaDeVale& l : linhas_de_vale(ch, sk, "ampara")) {
        // `com` asks for the talent on this very skill, while `sem` drops the line if any of his
        // skills has it.
        if (l.linha.tem("com") && !escolheu(ch, sk, l.linha["com"])) continue;
        if (l.linha.tem("sem") && std::ranges::any_of(skills, [&](const Valor& outra) {
                return escolheu(ch, outra, l.linha["sem"]);
            }))
            continue;
        r.emplace_back(l);
    }
    return r;
}

// These lines are worth nothing by themselves; they raise the healing of a use, and ampara_sempre
// therefore passes over them.
double curas_crescem(const Valor& ch) {
    double mais = 0;
    for (const Linha& l : das_passivas(ch))
        if (l.de == "curas") mais += l.n;
    return mais;
}

// What all ultimates that protect say alike.
void ampara_ultimate(Amparo& a, const Valor& ch, const Valor& sk, const Valor& st) {
    constexpr double BEBE_MS = 900, EM_VOLTA = 3;
    // The life stolen is counted as one blow every 900 ms for as long as it lasts: 9000 ms are ten
    // blows, and `curaDoDano` counts each of them three times.
    const double ms = JS::ou(sk["duraMs"], sk["naoMorreMs"].real()),
                 cheia = std::max(1.0, st["maxHp"].real(100));
    a.vida += sk["curaPct"].real() + sk["escudoPct"].real() + sk["curaPctSeg"].real() * ms / 1000 +
              (sk["rouboVida"].real() + sk["curaDoDano"].real() * EM_VOLTA) * rende_um_golpe(ch, sk, st) *
                  ms / BEBE_MS / cheia;
    juntar(a.reduz, sk["reducao"].real());
    a.dura_ms = std::max(a.dura_ms, ms);
}

}  // namespace

Amparo ampara_um_uso(const Valor& ch, const Valor& sk, const Valor& st) {
    Amparo a;
    for (const Linha& l : da_skill(ch, sk)) {
        // Belongs to ampara_sempre, which would otherwise count it a second time.
        if (l.de == "carga") continue;
        const double n = vale(l, ch, sk, st);
        // What no branch names is life; with `fica` it is kept apart and so escapes the raise
        // further down.
        if (l.de == "golpe")
            juntar(a.reduz, n);
        else if (l.de == "regenera")
            a.regenera_ms = std::max(a.regenera_ms, n);
        else if (l.de == "preco")
            a.preco += n;
        else if (l.de == "solta")
            a.por_carga += n;
        else if (l.de == "tudo")
            a.bebe += n;
        else
            (l.fica ? a.fica : a.vida) += n;
        a.dura_ms = std::max(a.dura_ms, l.dura_ms);
    }
    if (sk["ult"].vista() == "def") ampara_ultimate(a, ch, sk, st);
    // Must come after the ultimate, whose healing it raises as well. With 0.2 from `curaRecebida`
    // and 0.1 from passives, life is worth 1.3 times as much.
    a.vida *= 1 + std::max(0.0, st["curaRecebida"].real()) + curas_crescem(ch);
    return a;
}

AmparoConstante ampara_sempre(const Valor& ch, const Valor& st) {
    AmparoConstante a;
    // Of the skills open to him only the charges count here; their other lines need a use.
    for (const Valor& sk : st["spec"]["skills"].elementos())
        if (RegrasHab::aberta(ch, sk))
            for (const Linha& l : da_skill(ch, sk))
                if (l.de == "carga") a.por_carga += l.n, a.carrega_ms = std::max(a.carrega_ms, l.dura_ms);
    for (const Linha& l : das_passivas(ch)) {
        // A line that no branch names gives its amount once every `duraMs`, so it is spread into a
        // rate: 0.05 every 10000 ms is 0.000005 a ms, while cabe adds up the undivided amounts.
        // Without a duration it counts for nothing.
        const double n = vale(l, ch, {}, st);
        if (l.de == "golpe")
            juntar(a.reduz, n);
        else if (l.de == "dor")
            juntar(a.dor, n);
        else if (l.de == "queda")
            a.queda += n;
        else if (l.de == "pets")
            a.vida_ms += n;
        else if (l.de == "regenera")
            a.regenera_ms = std::max(a.regenera_ms, n);
        else if (l.de != "curas" && l.dura_ms > 0)
            a.vida_ms += n / l.dura_ms, a.cabe += n;
    }
    return a;
}

std::vector<Dadiva> dadivas() {
    std::vector<Dadiva> r;
    for (const Licenca& l : licencas_de_todos("fortalece"))
        r.push_back({l.linha["quais"].texto(), l.sk["combatProfile"].texto(), l.valor(),
                     l.linha["cresce"].logico(), l.linha["valor"].real()});
    return r;
}
// The first entry with that name wins; a name that nobody gives comes back with nothing else
// filled in, so the caller gets a Dadiva either way.
Dadiva dadiva(std::string_view buff) {
    for (Dadiva& d : dadivas())
        if (d.buff == buff) return d;
    return {std::string(buff)};
}
