/*
 * Plays a skill as a coroutine: it turns the hero, waits out the gesture, and lets one branch
 * chosen by the record heal, shield, strengthen, wound or control. The branch acts at once and
 * returns a Palco, which says where the picture then plays; a leap shows its picture on the way
 * instead. Blows that go through `bate` leave their damage in `ultimo_dano_`, from which healing
 * by damage is reckoned, so `ferir` clears it before the first blow. Healing and damage over time
 * run on as coroutines of their own after the cast has ended.
 */
#include "cliente/jogo/habilidades/gerais.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double ADIANTE_PX = 116, INVESTIDA_PX = 87, FRACO = 0.3;
constexpr double LEQUE = 0.988;  // half its opening: a cosine of 0.55
constexpr double FAIXA_M = 0.8;
constexpr int AOS_POUCOS = 5;
constexpr Cor CURA = "#7dff9a", ESCUDO = "#cdd8ff", BUFF = "#ffe066", GRITO = "#ff9a5c";

bool um_de(std::string_view s, std::initializer_list<std::string_view> lista) {
    return std::ranges::find(lista, s) != lista.end();
}
std::string_view perfil(const Uso& u) { return u.sk["combatProfile"].vista(); }
bool magica(const Uso& u) { return u.sk["damageType"].vista() == "magico"; }

}  // namespace

// --- a cast ---

Tarefa<void> HabilidadesGerais::fazer(Uso u) {
    const Alvo m = alvo();
    // An aim with a length is a direction, so a point one metre along its angle is enough to look
    // at. An aim without length is a place. With no aim he looks at his target, else straight
    // ahead.
    const Vec2 para = u.mira && u.mira->longe > 0 ? P() + Vec2::do_angulo(u.mira->ang, METRO)
                      : u.mira                    ? u.mira->onde
                      : m                         ? m->pos
                                                  : P() + frente() * METRO;
    const std::string gesto = JS::ou(u.sk["heroAnim"], "attack");
    olhar(para);
    if (gesto == "attack")
        golpear(para);
    else if (Ator* a = jogo.jogador->ator; a && gesto != "none")
        a->tocar(gesto, true);
    const bool salta = JS::v(u.sk["teleporte"]) && u.mira;
    if (salta)
        co_await saltar(u);
    else
        co_await espera_ms(u.sk["fxDelayMs"].real(140));

    // The order decides: healing, shield and buff profiles come before the question for a
    // coefficient, so a "heal" that has one still heals. A "cc" with a coefficient wounds through
    // `ferir`, and only one without it goes to `so_controlar`.
    const std::string_view p = perfil(u);
    const Palco palco = um_de(p, {"heal", "hot", "aoe_heal", "cleanse"}) ? curar(u)
                        : p == "shield"                                  ? proteger(u)
                        : um_de(p, {"buff", "defense"})                  ? fortalecer(u)
                        : u.sk.tem("coefficient")                        ? ferir(u)
                        : um_de(p, {"cc", "taunt"})                      ? so_controlar(u)
                                                                         : adiante(u);
    if (!salta) mostrar(u, palco);
    jogo.vida->mudou.emitir();
}

// He fades where he stands, and is there.
Tarefa<void> HabilidadesGerais::saltar(const Uso& u) {
    const Vec2 para = u.mira->onde;
    const double quadro = u.sk["fxFrameMs"].real(70);
    fx_de(u, "fxPartidaFrames", P() + Vec2(0, u.sk["fxPartidaOffsetY"].real(-38)),
          {.ms = quadro, .camada = CamadaDeFx::FRENTE});
    // Kept across the waits and tested before each use, as he may have no actor.
    const Ref<Ator> a(jogo.jogador->ator);
    if (a) transicao(*a).ate(a->opacidade, 0.1, quadro / SEGUNDO_MS, curva::linear);
    // One frame to fade, then the picture at the landing place, then two frames until he is there:
    // with an fxFrameMs of 70 the picture starts after 70 ms and he moves after 210.
    co_await espera_ms(quadro);
    mostrar(u, {.onde = "area", .ponto = para, .para = para});
    co_await espera_ms(2 * quadro);
    ir(para);
    if (a) transicao(*a).ate(a->opacidade, 1.0, quadro / SEGUNDO_MS, curva::linear);
    if (a) a->tocar("attack", true);
    tremer(160, 0.005);
}

void HabilidadesGerais::mostrar(const Uso& u, const Palco& p) {
    Fx::Lugar l{.where = p.onde, .onde = p.ponto, .tgt = p.para};
    // The closure keeps its own handle on the target and yields nothing once that is gone.
    // Position and height go together, so that a picture can be placed over the head.
    if (p.segue.existe())
        l.follow = [m = p.segue]() -> std::optional<Fx::Alvo> {
            if (!m) return {};
            return Fx::Alvo{m->pos, m->altura()};
        };
    Fx::da_habilidade(jogo, u.sk, l);
}

// The place for a cast that struck nobody: straight ahead, as far as the skill reaches but at most
// 116 px, and 10 px higher. A reach of 87 gives 87 px, a reach of 300 gives 116.
HabilidadesGerais::Palco HabilidadesGerais::adiante(const Uso& u) const {
    const Vec2 onde = P() + frente() * std::min(u.alcance(), ADIANTE_PX) - Vec2(0, 10);
    return {.ponto = onde, .para = onde};
}

// --- for himself ---

HabilidadesGerais::Palco HabilidadesGerais::curar(const Uso& u) {
    const Valor& ch = estado().character;
    const Valor atributos = RegrasHab::spec(ch)["attributes"];
    // base60 counts in the proportion of his mag to mag60: a base60 of 200 with 50 of 100 gives
    // 100. The lower bound keeps the division from a zero.
    const double mag = st("mag"),
                 forca = u.geral("base60") * mag / std::max(1e-9, atributos["mag60"].real(1));
    // With forca 100, mag 50 and maxHp 1000 the sum is 100 + 30 + 80 = 210, before power, stage
    // and healing received multiply it. It is at least 1.
    const double cura = std::max(
        1.0, JS::round((forca + 0.6 * mag + 0.08 * st("maxHp")) * (1 + RegrasHab::mods(ch, u.sk).power) *
                       HabilidadesCliente::stage_mult(estado().nivel()) * (1 + st("curaRecebida"))));
    const Vec2 eu = P() - Vec2(0, 20);
    if (perfil(u) == "cleanse") {
        jogo.buffs->tirar("desaceleracao");
        texto(eu, "Purificado", CURA);
    }
    // "hot" splits the same healing into five rounded portions: 212 becomes 42 each, 210 in all.
    if (perfil(u) == "hot")
        iniciar(curar_aos_poucos(std::max(1.0, JS::round(cura / AOS_POUCOS)), AOS_POUCOS));
    else
        jogo.vida->curar(cura);
    return {.onde = "hero", .ponto = eu};
}

// The first portion comes at once and the others a second apart. Death ends it, and what was left
// is lost.
Tarefa<void> HabilidadesGerais::curar_aos_poucos(double quanto, int vezes) {
    for (int i = 0; i < vezes && !jogo.vida->morto; ++i) {
        jogo.vida->curar(quanto);
        co_await espera_ms(SEGUNDO_MS);
    }
}

HabilidadesGerais::Palco HabilidadesGerais::proteger(const Uso& u) {
    // A maxHp of 1000 and a def of 50 give 100 + 10 = 110 points, before power and stage.
    const double pontos = JS::round((0.1 * st("maxHp") + 0.2 * st("def")) *
                                    (1 + RegrasHab::mods(estado().character, u.sk).power) *
                                    HabilidadesCliente::stage_mult(estado().nivel()));
    jogo.barreira->dar(pontos);
    const Vec2 eu = P() - Vec2(0, 20);
    texto(eu, frase("+%d escudo", pontos), ESCUDO);
    return {.onde = "hero", .ponto = eu};
}

HabilidadesGerais::Palco HabilidadesGerais::fortalecer(const Uso& u) {
    const Valor& ch = estado().character;
    const auto mods = RegrasHab::mods(ch, u.sk);
    // Magic is asked first: a "defense" skill of magic damage raises mag, not def, yet it still
    // gives the healing of that profile below.
    const std::string qual = magica(u) ? "mag" : perfil(u) == "defense" ? "def" : "atq";
    // A fraction, not points: 0.12 with no power and a stage factor of 1 shows as +12%. Likewise a
    // duration mod of 0.25 makes the 8000 ms below 10000.
    const double valor = 0.12 * (1 + mods.power) * HabilidadesCliente::stage_mult(estado().nivel());
    ch.lista_em("buffs").juntar(dic({{"stat", qual},
                                     {"value", valor},
                                     {"until", JS::agora() + 8000 * (1 + mods.duration)},
                                     {"skillId", u.sk["id"]}}));
    if (perfil(u) == "defense") jogo.vida->curar(JS::round(0.08 * st("maxHp")));
    const Vec2 eu = P() - Vec2(0, 20);
    texto(eu,
          frase("+%d%% %s", JS::round(valor * 100),
                qual == "mag"   ? "MAG"
                : qual == "def" ? "DEF"
                                : "ATQ"),
          BUFF);
    return {.onde = "hero", .ponto = eu};
}

// --- damage ---

double HabilidadesGerais::bruto(const Uso& u) const {
    const Valor& ch = estado().character;
    const char *qual = magica(u) ? "mag" : "atq", *qual60 = magica(u) ? "mag60" : "atq60";
    const double s = st(qual), s60 = std::max(1e-9, RegrasHab::spec(ch)["attributes"][qual60].real(1));
    return (u.geral("base60") * s / s60 + s * u.geral("coefficient")) *
           (1 + RegrasHab::mods(ch, u.sk).power) * HabilidadesCliente::stage_mult(estado().nivel());
}

// A blow that does nothing leaves `ultimo_dano_` as it was, so after several blows it holds the
// last one that hurt, not their sum.
double HabilidadesGerais::bate(const Uso& u, const Alvo& m, double raw) {
    const double dano = jogo.combate->hit_mob(m, raw, {.magico = magica(u)});
    if (dano > 0) ultimo_dano_ = dano;
    return dano;
}

// Counts whom it hurt, not whom it reached: zero can also mean that every blow came to nothing.
int HabilidadesGerais::golpear_em(const Uso& u, const Mira& m, double raw) {
    int n = 0;
    for (const Alvo& quem : na_mira(m)) n += bate(u, quem, raw) > 0;
    return n;
}

// A share of one blow, even when the skill struck many: 80 at 0.5 heals 40. Without damage it
// heals nothing, otherwise at least 1.
void HabilidadesGerais::curar_do_dano(double parte) {
    if (parte > 0 && ultimo_dano_ > 0) jogo.vida->curar(std::max(1.0, JS::round(ultimo_dano_ * parte)));
}

// The same blow once more each second: there, or wherever that one monster goes.
Tarefa<void> HabilidadesGerais::ferir_aos_poucos(Uso u, double raw, Mira onde, Alvo so) {
    // Starts at 1 because the caller has already given the first of the five blows.
    for (int i = 1; i < AOS_POUCOS; ++i) {
        co_await espera_ms(SEGUNDO_MS);
        // `existe` tells a target that was given but is gone from none given at all. Without this
        // line the blows meant for a vanished monster would go on to `onde`, which is empty in
        // that case.
        if (so.existe() && !so) co_return;
        if (so)
            bate(u, so, raw);
        else
            golpear_em(u, onde, raw);
    }
}

HabilidadesGerais::Palco HabilidadesGerais::ferir(const Uso& u) {
    double raw = bruto(u) * jogo.buffs->forca_mult();
    for (NaLuta* quem : jogo.na_luta) raw *= quem->mult_raw(u.sk);
    raw *= 1 + u.soma("bonusContraMonstros", "valor");
    // Nothing waits between here and the healing in the branches, so the slow blows of an earlier
    // cast can't slip their damage in between.
    ultimo_dano_ = 0;
    // Below 30% of its life the damage doubles: 29 of 100 does, 30 of 100 does not. The bound of 1
    // keeps a zero max_hp out of the division.
    if (const Alvo m = alvo(); perfil(u) == "execute" && m && m->hp / std::max(1.0, m->max_hp) < FRACO) {
        raw *= 2;
        texto(m->cabeca(), "EXECUÇÃO!", GRITO);
    }
    const int vezes = um_de(perfil(u), {"dot", "hybrid"}) ? AOS_POUCOS : 1;
    const std::string_view forma = u.sk["areaShape"].vista();
    // The order matters: an aim without length is a circle, any other aim a band or cone. Unaimed
    // cones, lines and dashes find their own direction in `faixa`, and the rest strikes one
    // monster.
    if (u.mira && u.mira->longe <= 0) return ferir_area(u, raw / vezes, vezes);
    if (u.mira || um_de(forma, {"cone", "line"}) || perfil(u) == "mobility")
        return ferir_faixa(u, raw / vezes, vezes);
    // The damage goes in whole, unlike above: `ferir_um` divides it itself, because its shock wave
    // is reckoned from the undivided value.
    return ferir_um(u, raw, vezes);
}

HabilidadesGerais::Palco HabilidadesGerais::ferir_area(const Uso& u, double raw, int vezes) {
    const Mira onde = *u.mira;
    const int n = golpear_em(u, onde, raw);
    // Only when no monster was hurt is the player fight asked, and the refusal shows only if the
    // skill strikes nobody there either.
    if (n == 0 && !jogo.pvp->acerta(u)) jogo.negar(frase("%s: nenhum inimigo na área.", u.sk["name"]));
    if (n > 0) curar_do_dano(u.geral("healOnHit"));
    // The place goes on hurting even if the first blow found nobody; each later blow looks anew at
    // who stands in it.
    if (vezes > 1) iniciar(ferir_aos_poucos(u, raw, onde, {}));
    // The stun doesn't ask whether the blow did damage, while the control of a "cc" further down
    // needs at least one that did.
    if (const double para = u.geral("atordoaMs"); para > 0) {
        const Efeito depois = u.talento("lentoAposAtordoar");
        for (const Alvo& m : vivos(onde.onde, onde.raio))
            jogo.habilidades->atordoar(m, para + u.soma("atordoamentoMais", "ms"),
                                       {.lento_depois_ms = depois["ms"]});
    }
    if (n > 0 && perfil(u) == "cc")
        for (const Alvo& m : vivos(onde.onde, onde.raio)) jogo.habilidades->controle(m, 2500, 0);
    return {.onde = "area", .ponto = onde.onde, .para = onde.onde};
}

// A band or a cone: as it was aimed, else towards his target or ahead.
Mira HabilidadesGerais::faixa(const Uso& u) const {
    if (u.mira) return *u.mira;
    Mira m{.onde = P(), .ang = frente().angulo(), .longe = u.alcance()};
    // He turns to a target up to a metre beyond the reach; one farther off doesn't change where he
    // faces.
    if (const Alvo ele = alvo(); ele && ele->pos.distancia(m.onde) <= m.longe + METRO)
        m.ang = (ele->pos - m.onde).angulo();
    if (u.sk["areaShape"].vista() == "cone")
        m.cone = LEQUE;
    else
        m.meia = FAIXA_M * METRO;
    return m;
}

HabilidadesGerais::Palco HabilidadesGerais::ferir_faixa(const Uso& u, double raw, int vezes) {
    Mira m = faixa(u);
    // The dash comes before the blow, so the band starts where he lands. He goes as far as his
    // target or the reach, without a target at most 87 px, and stays where he is if the end lies
    // in water.
    if (perfil(u) == "mobility") {
        const Alvo ele = alvo();
        const double ate =
            ele ? std::min(ele->pos.distancia(m.onde), m.longe) : std::min(m.longe, INVESTIDA_PX);
        if (const Vec2 fim = m.onde + Vec2::do_angulo(m.ang, ate); !agua(fim)) ir(fim), m.onde = fim;
    }
    const int n = golpear_em(u, m, raw);
    const Vec2 meio = m.onde + Vec2::do_angulo(m.ang, m.longe / 2) - Vec2(0, 10);
    if (n == 0)
        jogo.negar(m.cone > 0 ? "Nenhum inimigo no leque." : "Nenhum inimigo na linha.");
    else if (vezes > 1)
        iniciar(ferir_aos_poucos(u, raw, {.onde = meio, .raio = m.longe * (m.cone > 0 ? 0.5 : 0.4)}, {}));
    return {.onde = "area", .ponto = meio, .para = m.onde + Vec2::do_angulo(m.ang, m.longe)};
}

HabilidadesGerais::Palco HabilidadesGerais::ferir_um(const Uso& u, double raw, int vezes) {
    const double longe = u.alcance();
    Alvo m = alvo();
    // The chosen one or nobody: never another in its stead.
    if (!m) {
        const auto todos = perto(P(), longe);
        if (!todos.empty()) m = todos.front();
    } else if (m->pos.distancia(P()) > longe) {
        m = {};
    }
    // With nobody in reach, or a blow that does nothing, all that follows is left out: wave,
    // control, healing and later blows.
    if (!m || bate(u, m, raw / vezes) <= 0) return adiante(u);
    if (const Efeito onda = u.talento("ondaDeChoque")) {
        int n = 0;
        // The wave takes its share of the whole damage: 500 at a valor of 0.2 is 100 for each. It
        // calls `hit_mob` and not `bate`, so the healing below still goes by the main blow.
        for (const Alvo& outro : perto(m->pos, onda["raioM"] * METRO, m))
            n += jogo.combate->hit_mob(outro, raw * onda["valor"]) > 0;
        if (n > 0) texto(m->cabeca(), frase("Tremor do Impacto ×%d", n), GRITO);
    }
    if (um_de(perfil(u), {"cc", "debuff"})) jogo.habilidades->controle(m, 2500, 0);
    if (perfil(u) == "drain") curar_do_dano(0.5);
    curar_do_dano(u.geral("healOnHit"));
    // The later blows are tied to this monster and go with it, so the aim stays empty.
    if (vezes > 1) iniciar(ferir_aos_poucos(u, raw / vezes, {}, m));
    return {.ponto = m->pos, .para = m->pos, .segue = m};
}

// --- controls without damage ---

HabilidadesGerais::Palco HabilidadesGerais::so_controlar(const Uso& u) {
    // Without an aim it holds his target alone, and only within reach; otherwise just the picture
    // ahead plays. With an aim it holds all whom the aim covers.
    if (!u.mira) {
        const Alvo m = alvo();
        if (!m || m->pos.distancia(P()) > u.alcance()) return adiante(u);
        jogo.habilidades->controle(m, 2000, 0);
        return {.ponto = m->pos, .para = m->pos, .segue = m};
    }
    const auto todos = na_mira(*u.mira);
    for (const Alvo& m : todos) jogo.habilidades->controle(m, 2000, 0);
    if (todos.empty()) jogo.negar(frase("%s: nenhum inimigo na área.", u.sk["name"]));
    return {.onde = "area", .ponto = u.mira->onde, .para = u.mira->onde};
}
