// Ambush, hiding, and what he does in every fight.
#include "cliente/jogo/classes/sobrevivente/sobrevivente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

Sobrevivente::Sobrevivente(Jogo& j)
    : Kit(j, {.bloco = "sv",
              .classe = "sobrevivente",
              .arte = "FX_CUSTOM_SOBREV_",
              .reacoes = true,
              .arco = true}) {
    nome = "Sobrevivente";
    // These names are also the keys by which de() finds a skill from within another, as the roll
    // does with svMina and svPesado. Changing one here means changing it there.
    habilidade("svPesado", &Sobrevivente::pesado);
    habilidade("svDentes", &Sobrevivente::dentes);
    habilidade("svRolamento", &Sobrevivente::rolamento);
    habilidade("svExplosivo", &Sobrevivente::explosivo);
    habilidade("svMina", &Sobrevivente::mina);
    habilidade("svRede", &Sobrevivente::rede);
    habilidade("svAtordoante", &Sobrevivente::rombudo);
    habilidade("svCampo", &Sobrevivente::campo);
    habilidade("svEsconderijo", &Sobrevivente::esconderijo);
    habilidade("svPerfurante", &Sobrevivente::perfurante);
    habilidade("svIsca", &Sobrevivente::espantalho);
    habilidade("svSaraivada", &Sobrevivente::saraivada);
}

// --- ambush ---

void Sobrevivente::armar_tocaia(double mais) {
    if (!ativo()) return;
    const Valor t = RegrasHab::spec(estado().character)["tocaia"];
    const auto p = passiva("svTocaiaMais");
    // Set anew, not added up, so a second ambush replaces the first. With 0.5 from the rules and
    // 0.1 from the passive it holds 0.6, and usar_tocaia returns 1.6.
    tocaia_ = t["mult"].real() + p["mult"] + mais;
    // Asked before the buff is given, as afterwards it would always be there. An eye already over
    // his head goes on by itself while the buff lasts, and a second would lie on top of it.
    const bool nova = jogo.buffs->tem_buff("tocaia").nulo();
    jogo.buffs->talent_buff("tocaia", t["duracaoMs"].real() + p["ms"]);
    fx("TOCAIA_ANEL", P(), {.ms = 55, .segue = eu({0, 5}), .camada = CamadaDeFx::CHAO});
    if (nova)
        fx("TOCAIA_OLHO", P(),
           {.ms = 120,
            .enquanto = [this] { return !jogo.vida->morto && !jogo.buffs->tem_buff("tocaia").nulo(); },
            .segue = eu({0, -64}),
            .camada = CamadaDeFx::FRENTE});
}

double Sobrevivente::usar_tocaia() {
    // Returns 1 without an ambush, so the result can be multiplied in unasked. With one it is
    // spent by this call.
    if (jogo.buffs->tem_buff("tocaia").nulo()) return 1;
    jogo.buffs->tirar_buff("tocaia");
    return 1 + tocaia_;
}

// --- hiding ---

void Sobrevivente::esconder(double ms, double cura_por_s, const Uso& u) {
    // The end time also serves as the name of this hiding. The aura and the rest keep their copy
    // and stop once the field differs, so hiding again leaves no old healing running beside the
    // new.
    escondido_ate_ = JS::agora() + ms, escondido_com_ = u;
    jogo.furtividade->sumir(ms, u.sk["id"]);
    jogo.combate->auto_alvo = {};  // his next shot by itself would give him away
    jogo.buffs->talent_buff("esconderijo", ms);
    fx("ESC_AURA", P(),
       {.ms = 130,
        .enquanto = [this, ate = escondido_ate_] { return escondido_ate_ == ate && !jogo.vida->morto; },
        .segue = eu({0, -40}),
        .alfa = 0.85});
    if (cura_por_s > 0) iniciar(descansar(escondido_ate_, cura_por_s));
}

Tarefa<void> Sobrevivente::descansar(double ate, double cura_por_s) {
    while (true) {
        co_await espera_ms(1000);
        // A tick in the last 100 ms does not heal: 3000 ms of hiding heal at 1000 and 2000, not at
        // the very end.
        if (escondido_ate_ != ate || JS::agora() > ate - 100 || jogo.vida->morto) co_return;
        jogo.vida->curar(std::max(1.0, JS::round(st("maxHp") * cura_por_s)));
        for (const double x : {-10.0, 10.0})
            fx("CURA", P(), {.ms = 110, .segue = eu({x, -22}), .escala = 0.8});
    }
}

// A shot, or the end of his time, gives him away; it also gives him his ambush.
void Sobrevivente::revelar() {
    if (escondido_ate_ <= 0) return;
    // Cleared first, so that a further call finds nothing to reveal.
    escondido_ate_ = 0;
    const Uso com = std::exchange(escondido_com_, Uso());
    jogo.furtividade->aparecer();
    jogo.buffs->tirar_buff("esconderijo");
    fx("FUMACA_VERDE", P(), {.ms = 60, .segue = eu({0, -14})});
    // The last resort hides him with an empty Uso, and that hiding ends without an ambush.
    if (!com) return;
    const auto t = com.talento("svEmboscada");
    const double de_sempre = RegrasHab::spec(estado().character)["tocaia"]["mult"].real();
    // armar_tocaia adds the usual multiplier itself, so only the difference is passed: with 0.5 as
    // usual and 0.8 from the talent, 0.3 goes in and 0.8 comes out, before the passive.
    armar_tocaia(t ? t["mult"] - de_sempre : 0);
    if (const auto p = passiva("svPesLeves")) jogo.buffs->talent_buff("pressa", p["ms"]);
}

void Sobrevivente::ao_quadro(double) {
    if (escondido_ate_ > 0 && JS::agora() >= escondido_ate_) revelar();
}

Tarefa<void> Sobrevivente::esconderijo(Uso u) {
    const double ms = u["ms"] + u.soma("svDuracaoMais", "ms");
    golpear(P() + frente() * METRO);
    jogo.jogador->passos.segurar_por(200);
    co_await espera_ms(160);
    // He may have died during the throw, and the dead must not vanish.
    if (jogo.vida->morto) co_return;
    som().efeito("SFX_QUEBRAR");
    fx("ESC_BOMBA", P(), {.ms = 90, .desloca = {0, -58}, .linha = P().y + 20});
    esconder(ms, u["curaPctSeg"] + u.soma("svCuraMais", "valor"), u);
    if (const auto t = u.talento("svCegaSaida"))
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO))
            jogo.buffs->aplicar(m, Estado::Cegueira, t["ms"]);
    if (u.talento("svPressaEscondido")) jogo.buffs->talent_buff("pressa", ms);
}

// --- what he deals and takes ---

double Sobrevivente::ao_bater(const Uso& u, const Alvo& m, Golpe& g) {
    // Only the default white is tinted; a blow that brought its own colour keeps it.
    if (g.cor == BRANCO) g.cor = "#ffd27a";
    const std::string_view perfil = u.sk["combatProfile"].vista();
    // Traps gain from svEngrenagem alone and leave here, before the bonuses meant for shots.
    if (perfil == "svDentes" || perfil == "svMina" || perfil == "svCampo" || perfil == "svIsca") {
        const auto p = passiva("svEngrenagem");
        return p ? 1 + p["dano"] : 1;
    }
    // A net and the blast beside his target are no bolts.
    if (g.respinga || perfil == "svRede") return 1;
    double k = 1;
    const bool lento = m->estados.preso() || m->estados[Estado::Desaceleracao] > 0;
    // The passive adds and the talent multiplies: 0.2 against a slowed or held target and 1.5
    // against a held one make 1.8. A target that is only slowed gets 1.2.
    if (const auto p = passiva("svOlho"); p && lento) k += p["dano"];
    const auto t = u.talento("svContraPreso");
    return t && m->estados.preso() ? k * t["mult"] : k;
}

// The last resort: he is gone before the next blow.
void Sobrevivente::depois_do_golpe() {
    const auto p = passiva("svSobreviver");
    const double hp = estado().character["hp"].real(), agora = JS::agora();
    // It comes too late for a blow that has already killed him, and waits out its own cooldown
    // after each use.
    if (!p || hp <= 0 || hp > st("maxHp") * p["vida"] || agora < ultimo_em_) return;
    ultimo_em_ = agora + p["cdMs"];
    jogo.vida->curar(JS::round(st("maxHp") * p["cura"]));
    fx("FUMACA_VERDE", P(), {.ms = 90, .segue = eu({0, -14}), .escala = 1.5});
    // Without healing per second no rest is started; the cure above is all he gets.
    esconder(p["ms"], 0, {});
    texto(P() - Vec2(0, 74), "Último Recurso!", "#9fe08a");
}

// Every kill brings his traps back sooner.
void Sobrevivente::morreu_monstro(const Alvo&, const Valor&) {
    const auto p = passiva("svMestre");
    if (!p || !ativo()) return;
    // The passive names the skills. Those for which de() finds nothing are passed over.
    for (const Valor& perfil : p.valor()["perfis"].elementos())
        if (const Uso u = de(perfil.vista())) jogo.habilidades->adiantar(u.sk, p["ms"]);
}

// --- roll ---

Tarefa<void> Sobrevivente::rolamento(Uso u) {
    const Vec2 de = P();
    const Alvo m = alvo();
    const bool perto_dele = m && !m->caido() && m->pos.distancia(de) <= 9 * METRO;
    // Away from a target within 9 m, otherwise backwards from where he looks. On the very spot of
    // the target there is no direction to take, hence the 1 pixel.
    const Vec2 rumo = perto_dele && m->pos.distancia(de) > 1 ? (de - m->pos).normal() : frente() * -1;
    double longe = (u["distM"] + u.soma("svDistMais", "m")) * METRO;
    // The way is felt out every 8 pixels. Water at 40 cuts it to 32, which also ends the loop, as
    // the next step is already beyond it. Water at the first step leaves him rolling on the spot.
    for (double d = 8; d <= longe; d += 8)
        if (agua(de + rumo * d)) longe = d - 8;
    if (perto_dele) olhar(m->pos);
    poeira(de, 20);
    som().efeito("SFX_PASSO_TERRA");
    Ator* a = jogo.jogador->ator;
    if (a) a->tocar("walk", true);
    const Ref<Ator> figura = a;
    const double ms = u["rolaMs"], volta = rumo.x >= 0 ? 2 * PI : -2 * PI;
    const Vec2 para = de + rumo * longe;
    {
        // Holds his steps until the end of this block, so that walking does not fight with the
        // roll over his place.
        const auto preso = jogo.jogador->passos.segurar();
        // Upright again, however it ends.
        const std::shared_ptr<void> em_pe(nullptr, [figura](void*) {
            if (figura && figura->sprite()) figura->sprite()->rotacao = 0;
        });
        for (Percurso rola(ms); rola && !jogo.vida->morto; co_await proximo_quadro()) {
            // Place and turn follow the same braking curve, so the one full turn ends just as he
            // stops.
            ir(de + (para - de) * rola.freando());
            if (figura && figura->sprite()) figura->sprite()->rotacao = volta * rola.freando();
        }
    }
    if (jogo.vida->morto) co_return;
    poeira(P(), 24);
    som().efeito("SFX_PASSO_TERRA");
    const Uso da_mina = this->de("svMina");
    if (const auto t = u.talento("svDeixaMina"); t && da_mina) {
        Feitio f = feitio(da_mina);
        // Left where the roll began, with the numbers of svMina but the talent's arming time. It
        // takes no room among his traps.
        f.arma_ms = t["armaMs"], f.conta = false, f.raio = da_mina.raio(), f.escala = 0.85;
        iniciar(panela(da_mina, de, f));
    }
    if (const auto t = u.talento("svCegaSaida"))
        for (const Alvo& outro : vivos(de, t["raioM"] * METRO))
            jogo.buffs->aplicar(outro, Estado::Cegueira, t["ms"]);
    // Before the shot below, so that the ambush is ready when it leaves.
    armar_tocaia();
    if (const auto p = passiva("svPesLeves")) jogo.buffs->talent_buff("pressa", p["ms"]);
    const auto t = u.talento("svTiroFuga");
    const Uso tiro = this->de("svPesado");
    if (!t || !tiro) co_return;
    co_await espera_ms(80);
    // The target is asked for again, since he has rolled away and waited: it may have changed or
    // be out of range.
    if (const Alvo m = alvo(); m && m->pos.distancia(P()) <= tiro.alcance())
        iniciar(pesado_com(tiro, t["fator"]));
}

// --- to see ---

void Sobrevivente::poeira(Vec2 onde, double raio) const {
    // A radius of 18 shows the dust at its own size; it stays between half of that and 2.6 times.
    fx("POEIRA", onde,
       {.ms = 75, .desloca = {0, -8}, .linha = onde.y + 3, .escala = std::clamp(raio / 18, 0.5, 2.6)});
}

// Only picture, sound and shaking. The damage is up to the caller, with the same radius.
void Sobrevivente::explosao(Vec2 onde, double raio, bool forte) const {
    // A radius of 42 gives size 1, and the weaker blast is a tenth smaller. Very small or large
    // radii are held between 0.8 and 1.4, so the picture then no longer shows the true reach.
    const double e = std::clamp(raio / 42, 0.8, 1.4) * (forte ? 1 : 0.9);
    tremer(forte ? 200 : 120, forte ? 0.006 : 0.003);
    som().efeito(forte ? "SFX_CANHAO" : "attack_heavy");
    fx("CHAMUSCADO", onde,
       {.ms = 120, .dur = 1900, .some = 600, .camada = CamadaDeFx::CHAO, .escala = e, .alfa = 0.75});
    fx("EXPLOSAO", onde,
       {.ms = forte ? 62.0 : 55.0, .desloca = {0, -18 * e}, .linha = onde.y + 20, .escala = e});
}
