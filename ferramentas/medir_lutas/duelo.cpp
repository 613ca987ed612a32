/*
 * Plays out duels between two heroes who stand on a line, in small steps of simulated time. The
 * constructor turns class, spec and level into fixed numbers and a short bar of skills, best
 * first; `lutar` then lets both act in turn until one falls or time runs out. In each step `passo`
 * settles what has run out, then tries a skill through `usar`, and otherwise walks or strikes.
 * What changes in a fight is in `e_` and in each skill's `pronta`, and `comecar` resets both, so
 * the same hero can fight again and again.
 */
#include "ferramentas/medir_lutas/duelo.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/ataque_automatico.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "ferramentas/medir_lutas/luta.h"

namespace {

constexpr size_t NA_BARRA = 5;
// `LONGE_PX` serves twice: the two start that far apart, and shields and strengthening wait until
// the other is at least that near. The longest duel is 180000 / 50 = 3600 steps.
constexpr double PASSO_MS = 50, GESTO_MS = 250, LONGE_PX = 8 * METRO, MAOS_PX = 2 * METRO - 7,
                 EM_VOLTA_PX = 2.2 * METRO, SANGRA_S = 10, FIM_MS = 180000;
// Resistance takes at most 80% off a control effect, a recharge counts as at least 8 s when skills
// are compared, and healing waits until life is at 70% or less.
constexpr double RESISTE_MAX = 0.8, MENOR_RECARGA_MS = 8000, FERIDO = 0.7;

// What keeps him alive: shares of his full life, or of the skill's own number.
struct Amparo {
    std::string_view perfil;
    double cura = 0, escudo = 0;  // shares of his life
    double numero = 0;            // times the number of the skill, healed at once …
    double escuda = 0;            // … or as a shield
    double por_s = 0, ms = 0;     // shares of his life each second
    double numero_s = 0;          // the skill's number each second
};
constexpr Amparo AMPAROS[] = {{.perfil = "elixirCura", .numero = 1.1},
                              {.perfil = "barreiraProtetora", .escudo = 0.25},
                              {.perfil = "elixirVida", .cura = 0.2},
                              {.perfil = "egide", .escudo = 0.1},
                              {.perfil = "armaduraViva", .cura = 0.2, .por_s = 0.03, .ms = 10000},
                              {.perfil = "drRejuvenescer", .ms = 8000, .numero_s = 1},
                              {.perfil = "drChuva", .ms = 3000, .numero_s = 1.33},
                              {.perfil = "drCasca", .escuda = 1},
                              {.perfil = "drBencao", .cura = 0.1},
                              {.perfil = "drFlorescer", .numero = 1},
                              {.perfil = "drCiclo", .cura = 0.3},
                              {.perfil = "svEsconderijo", .por_s = 0.04, .ms = 4000}};

}  // namespace

Duelista::Duelista(const Valor& classe, const Valor& spec, double nivel) : nome_(spec["id"].texto()) {
    ch_ = dic({{"classId", classe["id"]},
               {"specId", spec["id"]},
               {"level", nivel},
               {"equipment", Luta::traje(classe, spec, nivel)}});
    st_ = RegrasCombate::defesa(ch_);
    vida_max_ = st_["maxHp"].real(1);
    const Valor ap = spec["ataquePadrao"];
    const bool maos = ap["tipo"].vista() == "garra";
    magico_ = ap["tipo"].vista() == "semente";
    ataque_ = magico_ ? st_["mag"].real() * ap["fatorMag"].real(0.55) : st_["power"].real();
    alcance_ = maos ? MAOS_PX : ap["alcanceM"].real() * METRO * AtaqueAutomatico::agora().folga_longe;
    cadencia_ = cadencia_ms(classe["id"].vista()) / (1 + st_["velAtaque"].real());
    // The floor comes after attack speed, so that speed cannot push a weapon below its own pace.
    // The haste of a skill is applied later, in `passo`, and can. Bare hands have no floor.
    if (!maos) cadencia_ = std::max(cadencia_, JS::ou(ap["cadenciaMs"], 1500));

    for (const Valor& sk : spec["skills"].elementos())
        if (RegrasHab::aberta(ch_, sk)) barra_.push_back(ler(sk));
    // Written as "not above zero" so that a NaN is dropped too; it would break the order that the
    // sort relies on.
    std::erase_if(barra_, [&](const Habilidade& h) { return !(vale(h) > 0); });
    // This order is also the order in which `usar` tries them. Equals stay as the spec lists them.
    std::ranges::stable_sort(barra_, std::greater(), [&](const Habilidade& h) { return vale(h); });
    if (barra_.size() > NA_BARRA) barra_.resize(NA_BARRA);
}

Duelista::Habilidade Duelista::ler(const Valor& sk) const {
    const Jeito j = jeito(sk);
    Habilidade h;
    h.sk = sk;
    // A skill on himself alone deals no damage, while one on himself with an area strikes those
    // around him.
    const bool em_si = sk["targetType"].vista() == "self" && sk["areaShape"].vista() == "single";
    // Divided by what a blow of 1 becomes in a duel, so that healing and shields start from the
    // number without that scale.
    const double numero = RegrasPvp::da_skill(ch_, sk, st_) / RegrasPvp::do_golpe(1);
    if (!em_si) h.dano = RegrasPvp::da_skill(ch_, sk, st_);
    if (h.dano > 0)
        h.efeito = RegrasHab::efeito_pvp(sk, dados().obter("game")["habilidadesServidor"]["pvpEfeitosMs"]);
    h.mais_dano = j.dano, h.mais_vel = j.velocidade, h.dura_ms = j.dura_ms;
    for (const Amparo& a : AMPAROS) {
        if (a.perfil != sk["combatProfile"].vista()) continue;
        // The alchemist's elixir is for an ally or himself: its number is no damage.
        const double base = numero > 0 ? numero : st_["mag"].real() * (sk["coefficient"].real() + 0.5);
        h.cura = a.cura * vida_max_ + a.numero * base;
        h.escudo = a.escudo * vida_max_ + a.escuda * base;
        h.por_s = a.por_s * vida_max_ + a.numero_s * base;
        // Strengthening and healing over time share one duration: the longer one holds for both.
        h.dura_ms = std::max(h.dura_ms, a.ms);
    }
    h.recarga = RegrasHab::recarga(ch_, sk, st_), h.custo = RegrasHab::custo(ch_, sk, st_);
    h.preparo = std::max(GESTO_MS, sk["castMs"].real());
    h.alcance = sk["targetType"].vista() == "self" ? EM_VOLTA_PX : JS::ou(sk["rangeTiles"], 3.0) * METRO;
    return h;
}

// What it brings for each moment that it keeps him waiting.
double Duelista::vale(const Habilidade& h) const {
    // Damage per millisecond, so that times a duration in ms it gives points. Healing and stopping
    // the other count half, a shield in full, and the blows missed while casting are taken off.
    // With 0.1 per ms, a skill of 300 damage, 250 ms of casting and 5 s of recharge is worth (300
    // - 25) / 8000, about 0.034.
    const double dps = ataque_ / cadencia_;
    const double cura = (h.cura + h.por_s * h.dura_ms / 1000) * 0.5 + h.escudo;
    const double para = h.efeito.eh_dic() && !h.efeito["ms"].nulo() ? h.efeito["ms"].real() * dps * 0.5 : 0;
    return (h.dano + cura + para + dps * (h.mais_dano + h.mais_vel) * h.dura_ms - dps * h.preparo) /
           std::max(h.recarga, MENOR_RECARGA_MS);
}

void Duelista::comecar(double x) {
    e_ = {.vida = vida_max_, .mana = st_["maxMana"].real(), .x = x};
    for (Habilidade& h : barra_) h.pronta = 0;
}

void Duelista::curar(double pontos) {
    const Valor b = dados().obter("game")["pvp"]["balanco"];
    const double classe = RegrasCombate::f_classe(ch_["classId"].vista(), JS::ou(ch_["level"], 1.0)).vida;
    // The class's own factor for healing in duels comes first, then the general one, then 1.
    const double f =
        JS::nz(b["curaEmPvpPorClasse"][ch_["classId"].vista()], JS::nz(b["curaEmPvp"], 1)).real(1);
    e_.vida = std::min(vida_max_, e_.vida + pontos * f * classe);
}

double Duelista::bater(Duelista& outro, double dano, bool magico, double longe, Acaso& acaso) {
    if (e_.forca > 0) dano *= 1 + e_.forca;
    const Valor r = RegrasPvp::rolar(ch_, outro.ch_,
                                     {.dano = std::max(1.0, JS::round(dano * RegrasPvp::critico(st_, acaso))),
                                      .magico = magico,
                                      .metros = longe / METRO},
                                     acaso);
    double feito = r["dano"].real();
    // Must come before life is taken off: mana is earned at most for the life that the other still
    // had, not for the excess of a last blow.
    e_.mana =
        std::min(st_["maxMana"].real(),
                 e_.mana + RegrasCombate::mana_por_dano(st_["manaPorDano"], std::min(feito, outro.e_.vida)));
    // The shield takes it first: 120 against a shield of 50 costs 70 life. The result is still
    // 120, so a skill's effect also lands when the shield swallowed everything.
    const double no_escudo = std::min(feito, outro.e_.escudo);
    outro.e_.escudo -= no_escudo, outro.e_.vida -= feito - no_escudo;
    return feito;
}

void Duelista::sofrer(const Valor& ef, double agora) {
    const std::string_view tipo = ef["tipo"].vista();
    const double ms = ef["ms"].real(),
                 curto = ms * (1 - std::clamp(st_["resistControle"].real(), 0.0, RESISTE_MAX));
    if (tipo == "atordoamento")
        e_.parado = std::max(e_.parado, agora + curto);
    else if (tipo == "enraizado")
        e_.preso = std::max(e_.preso, agora + curto);
    else if (tipo == "medo")
        e_.medo = std::max(e_.medo, agora + curto);
    else if (tipo == "desaceleracao")
        e_.lento = std::max(e_.lento, agora + curto);
    else if (!tipo.empty())
        e_.sangra_ate = std::max(e_.sangra_ate, agora + ms);
}

// The best one that is ready and does something now.
bool Duelista::usar(Duelista& outro, double agora, double longe, Acaso& acaso) {
    for (Habilidade& h : barra_) {
        // A skill that both heals and harms counts as an attack, so it does not wait for wounds.
        const bool cura = h.cura + h.por_s > 0 && h.dano <= 0;
        if (agora < h.pronta || e_.mana < h.custo || (cura && e_.vida > vida_max_ * FERIDO) ||
            (h.dano > 0 && longe > h.alcance) || (h.dano <= 0 && !cura && longe > LONGE_PX))
            continue;
        h.pronta = agora + h.recarga;
        e_.mana -= h.custo;
        e_.livre = agora + h.preparo;
        // Set before the blow below, so the skill's own damage already gains by it. A new
        // strengthening replaces the old one even when it is weaker, whereas the larger shield
        // stays.
        if (h.mais_dano > 0) e_.forca = h.mais_dano, e_.forca_ate = agora + h.dura_ms;
        if (h.mais_vel > 0) e_.vel = h.mais_vel, e_.vel_ate = agora + h.dura_ms;
        if (h.por_s > 0) e_.regenera = h.por_s, e_.regenera_ate = agora + h.dura_ms;
        e_.escudo = std::max(e_.escudo, h.escudo);
        curar(h.cura);
        if (h.dano > 0 && bater(outro, h.dano, h.sk["damageType"].vista() == "magico", longe, acaso) > 0 &&
            h.efeito.eh_dic())
            outro.sofrer(h.efeito, agora);
        return true;
    }
    return false;
}

void Duelista::passo(Duelista& outro, double agora, Acaso& acaso) {
    if (agora >= e_.forca_ate) e_.forca = 0;
    if (agora >= e_.vel_ate) e_.vel = 0;
    // Once a second, and above the return for stunned or casting heroes: healing and bleeding go
    // on while he cannot act.
    if (agora >= e_.um_s) {
        e_.um_s = agora + 1000;
        if (agora < e_.regenera_ate) curar(e_.regenera);
        if (agora < e_.sangra_ate) e_.vida -= SANGRA_S;
    }
    if (agora < e_.parado || agora < e_.livre) return;
    // At 140 px a second one step is 7 px, or 3.5 when slowed.
    const double px =
        dados().obter("game")["player"]["speedPx"].real(140) * PASSO_MS / 1000 * (agora < e_.lento ? 0.5 : 1);
    const double longe = std::abs(outro.e_.x - e_.x), rumo = outro.e_.x > e_.x ? 1 : -1;
    // Fear drives him away and allows nothing else; when rooted as well, he just stands. Rooted
    // without fear, he can still use skills and strike.
    if (agora < e_.medo) {
        if (agora >= e_.preso) e_.x -= rumo * px;
        return;
    }
    if (usar(outro, agora, longe, acaso)) return;
    if (longe > alcance_) {
        // Never walks further than his reach demands, so he stops exactly where he can strike.
        if (agora >= e_.preso) e_.x += rumo * std::min(px, longe - alcance_);
    } else if (agora >= e_.golpe) {
        e_.golpe = agora + cadencia_ / (1 + e_.vel);
        bater(outro, RegrasPvp::do_golpe(ataque_), magico_, longe, acaso);
    }
}

bool Duelista::lutar(Duelista& a, Duelista& b, Acaso& acaso) {
    a.comecar(0), b.comecar(LONGE_PX);
    // Drawn once for the whole duel, so that being first in each step favours neither side over
    // many duels.
    const bool a_antes = acaso() < 0.5;
    for (double agora = 0; agora < FIM_MS && a.e_.vida > 0 && b.e_.vida > 0; agora += PASSO_MS) {
        (a_antes ? a : b).passo(a_antes ? b : a, agora, acaso);
        // Whoever has fallen in the first half of the step does not strike back.
        if (a.e_.vida > 0 && b.e_.vida > 0) (a_antes ? b : a).passo(a_antes ? a : b, agora, acaso);
    }
    // Compares shares, not points: 300 of 1000 loses to 200 of 500. This also settles a duel that
    // ran out of time; a tie goes to `b`.
    return a.e_.vida / a.vida_max_ > b.e_.vida / b.vida_max_;
}
