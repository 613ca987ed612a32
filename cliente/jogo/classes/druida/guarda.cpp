// Bark, seeds that catch him when he falls, and the bear.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/druida/druida.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// --- blows that land on him ---

double Druida::reduzir(double dano, const Ferida& f) {
    if (!ativo() || dano <= 0) return dano;
    const double agora = JS::agora();
    // Has to come before the floor of 1 below, or the tree would still lose a point with each
    // blow.
    if (arvore_ate_ > agora) return 0;
    if (const auto p = passiva("drCouraca"); p && seiva_.n() >= p["min"]) dano *= 1 - p["reducao"];
    // What gets through is a whole number and at least 1: 40 with a reducao of 0.15 becomes 34.
    dano = std::max(1.0, JS::round(dano));
    seiva_.lutou();
    // Bark answers only a living attacker, and not damage over time. The thorns use the reduced
    // damage: 34 with espinhosFrac 0.5 returns 17. They run as their own task, so this blow
    // doesn't wait for them.
    if (casca_ate_ > agora && f.de && !f.de->caido() && !f.dot)
        iniciar(espetar(f.de, std::max(1.0, JS::round(dano * de("drCasca")["espinhosFrac"]))));
    return dano;
}

// Three spines are drawn but the damage falls once, in a single blow.
Tarefa<void> Druida::espetar(Alvo m, double dano) {
    const Vec2 peito = P() - Vec2(0, 20);
    for (int i = 0; i < 3; ++i) {
        const Vec2 de = peito + Vec2(acaso(i) * 18 - 9, acaso(i + 5) * 20 - 10), para = m->meio();
        fx("ESPINHO", de,
           {.ms = 50,
            .dur = 160,
            .volta_em = 0,
            .atraso = i * 25.0,
            .ang = (para - de).angulo(),
            .cada = [=](Visual& s, double t) {
                // The squared time makes the spine start slowly and speed up: at 80 of 160 ms it
                // has gone a quarter of the way. The clamp holds it at the target afterwards.
                s.posicao = de + (para - de) * std::min(1.0, t * t / (160.0 * 160));
            }});
    }
    co_await espera_ms(150);
    // The attacker was alive when the spines left, but 150 ms have passed. It is asked again after
    // the blow, before the bleeding.
    if (!m || m->caido()) co_return;
    jogo.combate->hit_mob(m, dano, {.magico = true, .cor = "#c89a5a"});
    if (const auto t = de("drCasca").talento("drCascaSangra"); t && m && !m->caido())
        jogo.buffs->sangrar(m, t["n"], t["ms"]);
}

Tarefa<void> Druida::casca(Uso u) {
    const double ms = u["ms"] + u.soma("drDuracaoMais", "ms");
    // ate also marks this cast. A second bark writes a new casca_ate_, and the older coroutine
    // sees the difference after each wait and leaves the field to it.
    const double ate = casca_ate_ = JS::agora() + ms;
    gesto(P() + frente() * METRO);
    jogo.buffs->talent_buff("peleCasca", ms);
    if (const auto t = u.talento("drCascaAliado"))
        jogo.apoio->barreira(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO, 1), t["pct"], ms);
    ganho_uso(u, 0);
    som().efeito("SFX_RAIZES");
    dois("CASCA_FORMA", P(), {.ms = 56, .segue = eu({0, 5})});
    co_await espera_ms(450);
    if (casca_ate_ != ate) co_return;
    // The barrier waits until the bark has formed, but thorns and the healing bonus count from the
    // cast, since they look only at casca_ate_.
    jogo.barreira->dar(base(u));
    dois("CASCA", P(),
         {.ms = 120,
          .dur = std::max(1.0, ate - JS::agora()),
          .volta_em = 0,
          .segue = eu({0, 5}),
          .alfa = 0.5});  // he stays in sight
    co_await espera_ms(ate - JS::agora());
    if (casca_ate_ == ate) dois("CASCA_QUEBRA", P(), {.ms = 70, .segue = eu({0, 5})});
}

// --- the seed of life ---

Tarefa<void> Druida::ciclo(Uso u) {
    const double ms = u["ms"] + u.soma("drDuracaoMais", "ms"), ate = JS::agora() + ms;
    gesto(P() + frente() * METRO);
    // ate serves as the mark of this seed: a new cast replaces it and abrir_semente sets it to 0,
    // and either one ends the effect and the wait below.
    guarda_ = {u, ate};
    jogo.buffs->talent_buff("cicloVida", ms);
    for (const Aliado& a : jogo.apoio->aliados_lista(P(), u["raioM"] * METRO, 1)) {
        jogo.apoio->buff({a}, "cicloVida", ms);
        iniciar(semente_do_aliado(u, a, ms));
    }
    semente_gira(eu(), [this, ate] { return guarda_.ate == ate && JS::agora() < ate; });
    co_await espera_ms(ms);
    // A seed that has opened, or was replaced, gives no closing heal. Only one that ran its full
    // time unused gets past here.
    if (guarda_.ate != ate) co_return;
    guarda_ = {};
    curar_eu(st("maxHp") * u["fimFrac"]);
    fx("FLORZINHA_OURO", P() + Vec2(12, 4), {.ms = 110, .some = 400});
    cura_vista(P());
}

// em may have no place to give: the effect then starts at his own position, and segue hands the
// emptiness on.
void Druida::semente_gira(PontoDeFx em, std::function<bool()> enquanto) const {
    constexpr double VOLTA_MS = 3267;
    fx("SEMENTE_VIDA", em().value_or(P()),
       {.ms = 90, .enquanto = std::move(enquanto), .segue = [em]() -> std::optional<Vec2> {
            const auto la = em();
            // One turn every VOLTA_MS on a flat ellipse, 18 wide and 6 high, 24 above the point. A
            // quarter turn in, the seed hangs at (0, -18).
            const double t = std::fmod(JS::agora(), VOLTA_MS) / VOLTA_MS * 2 * PI;
            return la ? std::optional(*la + Vec2(std::cos(t) * 18, std::sin(t) * 6 - 24)) : std::nullopt;
        }});
}

// An ally's seed only heals when its time is up; it doesn't catch a fall. It keeps its own end, so
// it runs on when his seed opens or is cast again.
Tarefa<void> Druida::semente_do_aliado(Uso u, Aliado a, double ms) {
    const PontoDeFx nele = segue(a);
    semente_gira(nele, [ate = JS::agora() + ms] { return JS::agora() < ate; });
    co_await espera_ms(ms);
    jogo.apoio->curar_parte({a}, u["fimFrac"]);
    if (const auto la = nele()) {
        fx("FLORZINHA_OURO", *la + Vec2(12, 4), {.ms = 110, .some = 400});
        cura_vista(*la);
    }
}

void Druida::antes_de_morrer() {
    const double agora = JS::agora();
    if (!ativo() || estado().character["hp"].real() > 0) return;
    // The seed goes first, so that the heart and its long cooldown are kept for a fall without
    // one.
    if (guarda_.ate > agora) return abrir_semente();
    const auto p = passiva("drCoracao");
    if (!p || agora < coracao_em_) return;
    coracao_em_ = agora + p["cdMs"];
    // Just 1 here: the real healing comes at the end of virar_arvore, and until then reduzir turns
    // every blow to 0.
    jogo.vida->salvar("drCoracao", 1);
    texto(P() - Vec2(0, 74), "Coração da Floresta!", "#7dffb0");
    iniciar(virar_arvore(p["ms"], p["cura"]));
}

// A tree feels nothing. Then he steps out of it.
Tarefa<void> Druida::virar_arvore(double ms, double parte) {
    arvore_ate_ = JS::agora() + ms;
    if (Ator* a = jogo.jogador->ator) a->opacidade = 0.35;
    fx("ARVORE", P(), {.ms = 80, .dur = ms, .some = 300, .segue = eu({0, 5}), .escala = 0.8});
    co_await espera_ms(ms);
    // The actor is fetched again, since the pointer from before the wait may no longer hold.
    if (Ator* a = jogo.jogador->ator) a->opacidade = 1;
    if (jogo.vida->morto) co_return;
    // Fills up to a share of his life instead of adding it: with maxHp 1000, parte 0.5 and 1 hp
    // left, it heals 499. It doesn't go through curar_eu, so it brings no sap and no healing
    // bonus.
    const double falta = JS::round(st("maxHp") * parte) - estado().character["hp"].real();
    jogo.vida->curar(falta);
    fx("PETALAS", P() - Vec2(0, 20), {.ms = 60});
    cura_vista(P());
}

void Druida::abrir_semente() {
    // Taken out before guarda_ is wiped, because every talent below is read from it. The wipe also
    // tells the waiting ciclo to stop.
    const Uso u = std::exchange(guarda_.u, Uso());
    guarda_ = {};
    // Base and talent add up before they multiply: 0.3 and 0.1 of 1000 make 400.
    jogo.vida->salvar("drCiclo", st("maxHp") * (u["curaFrac"] + u.soma("drCicloMais", "valor")));
    texto(P() - Vec2(0, 74), "Semente da Vida!", "#7dffb0");
    jogo.buffs->tirar_buff("cicloVida");
    if (const auto t = u.talento("drBarreira")) jogo.barreira->dar(st("maxHp") * t["pct"]);
    if (const auto t = u.talento("drCicloArea"))
        jogo.apoio->curar_parte(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO), t["pct"]);
    if (const auto t = u.talento("drCicloRaiz"))
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO)) {
            jogo.buffs->aplicar(m, Estado::Enraizado, t["ms"]);
            presa_em_raizes(m, t["ms"]);
        }
    tremer(120, 0.003);
    fx("CICLO_ABRE", P(), {.ms = 70, .segue = eu({0, 5})});
    fx("PETALAS", P() - Vec2(0, 20), {.ms = 60, .escala = 1.4});
}

// --- the bear ---

Tarefa<void> Druida::urso(Uso u) {
    // One bear at a time: the old one is sent off before urso_ points to the new.
    if (urso_) urso_->sumir();
    const double gasta = seiva_.gastar();
    if (gasta > 0) fx("SEIVA_GASTA", P(), {.segue = eu({0, -16})});
    const auto laco_ = passiva("drVinculo");
    // Sap buys time, not strength: 10000 ms with 5 sap at msPorSeiva 1000 lasts 15 s before the
    // passive's share.
    const double ms = u["durMs"] + gasta * u["msPorSeiva"] + laco_["ms"];
    const Vec2 onde = P() + Vec2(jogo.jogador->facing == "left" ? -40 : 40, 6);
    gesto(onde);
    fx("CIRCULO", onde, {.ms = 75, .camada = CamadaDeFx::CHAO});
    // The bear calls this long after the cast has ended, so u and forte are held by copy.
    urso_ = &criar<Urso>(jogo, u, onde, ms, [this, u, forte = 1 + laco_["dano"]](const Alvo& m) {
        fx("GARRAS", m->meio(), {.ms = 45});
        bater(u, m, forte, {.pet = true});
        if (const auto t = u.talento("drUrsoArea"))
            for (const Alvo& outro : perto(m->pos, t["raioM"] * METRO, m)) {
                fx("GARRAS", outro->meio(), {.ms = 45, .escala = 0.8});
                bater(u, outro, forte * t["fator"], {.pet = true});
            }
        // Quiet, so the bear's steady blows don't feed him sap through porCura.
        if (const auto t = u.talento("drUrsoCura")) curar_eu(st("maxHp") * t["pct"], true);
    });
    co_await espera_ms(700);
    // The bear may have left during the wait, and then there is nobody to roar.
    if (!urso_ || urso_->indo) co_return;
    tremer(160, 0.004);
    som().efeito("SFX_VOZ_GNOLL");
    const bool esquerda = urso_->para_a_esquerda();
    fx("RUGIDO", urso_->pos + Vec2(esquerda ? -54 : 54, -33), {.ms = 60, .vira = esquerda});
    // Fear spreads from where the bear stands now, which may not be where it was called.
    if (const auto t = u.talento("drRugido"))
        for (const Alvo& m : vivos(urso_->pos, t["raioM"] * METRO))
            jogo.buffs->aplicar(m, Estado::Medo, t["ms"]);
}
