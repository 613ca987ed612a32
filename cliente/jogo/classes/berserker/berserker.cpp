// Rage, and what it does in every fight.
#include "cliente/jogo/classes/berserker/berserker.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"

// The rage settings are functions, asked when needed, so a passive learned later counts at once.
// They hold this, so the object must stay where it is.
Berserker::Berserker(Jogo& j)
    : Kit(j, {.bloco = "bk", .classe = "berserker", .arte = "FX_CUSTOM_BERSERK_", .reacoes = true}),
      colera_(
          j, {.buff = "colera",
              .max = [this] { return classe()["colera"]["max"].real(); },
              .cai_depois_ms =
                  [this] { return passiva("bkContinua").ou("ms", classe()["colera"]["caiDepoisMs"].real()); },
              .cai_cada_ms = [this] { return classe()["colera"]["caiCadaMs"].real(); },
              .ganhou =
                  [this] {
                      fx("COLERA", P(), {.segue = eu({0, -22})});
                  },
              .encheu =
                  [this] {
                      fx("FURIA", P(), {.segue = eu({0, 5})});
                  }}) {
    nome = "Berserker";
    habilidade("bkFendente", &Berserker::fendente);
    habilidade("bkRasgo", &Berserker::rasgo);
    habilidade("bkBrado", &Berserker::brado);
    habilidade("bkSalto", &Berserker::salto);
    habilidade("bkRedemoinho", &Berserker::redemoinho);
    habilidade("bkFuria", &Berserker::furia);
    habilidade("bkArremesso", &Berserker::arremesso);
    habilidade("bkTalho", &Berserker::talho);
    habilidade("bkFenda", &Berserker::fenda);
    habilidade("bkSede", &Berserker::sede);
    habilidade("bkInvestida", &Berserker::investida);
    habilidade("bkMassacre", &Berserker::massacre);
}

// --- what he deals ---

double Berserker::mult_vel() {
    // The result is an addition, 0 for no change. Ten rage at 0.02 plus 0.01 each give 0.3, and
    // fury adds furia_vel_ while it lasts.
    if (!ativo()) return 0;
    const double cada = classe()["colera"]["velPorAcumulo"].real() + passiva("bkVelozes")["mais"];
    return colera_.n() * cada + (furia_ate_ > JS::agora() ? furia_vel_ : 0);
}

double Berserker::mult_dano(const Alvo&, double raw, const Golpe&) {
    const auto p = passiva("bkSangueFervente");
    return p ? raw * (1 + colera_.n() * p["porColera"]) : raw;
}

// Boiling blood counts for skills once more: it does for every hit.
double Berserker::fator_do_kit(const Uso&) const {
    // Rage adds up, full rage multiplies: ten rage at 0.02 make 1.2, and bkSenhor with 0.25 lifts
    // that to 1.5.
    double f = 1;
    if (const auto p = passiva("bkSangueFervente")) f += colera_.n() * p["porColera"];
    if (const auto p = passiva("bkSenhor"); p && colera_.cheio()) f *= 1 + p["dano"];
    return f;
}

double Berserker::ao_bater(const Uso& u, const Alvo& m, Golpe& g) {
    // Only plain white is recoloured, so a colour chosen by the skill, like the gold of massacre,
    // stays.
    if (g.cor == BRANCO) g.cor = "#ff8a5c";
    // Judged by the life before this blow: with vida 0.2, a monster of 1000 must be under 200.
    const auto t = u.talento("bkExecutar");
    return t && m->hp < m->max_hp * t["vida"] ? t["mult"] : 1;
}

// Skill hits bring no rage of their own here; the skills give it through ganho_uso and eco.
void Berserker::acertou(const Uso&, const Alvo&, double, const Golpe&) {
    colera_.lutou();
    golpe_da_sede();
}

void Berserker::ao_acertar_auto(const Alvo& m, double dano) {
    if (!ativo()) return;
    colera_.mudar(classe()["colera"]["porAuto"].real(), false);
    // Only the bleeding needs a living monster. Rage and heal are his even for a killing blow.
    const bool vive = m && !m->caido();
    if (furia_ate_ > JS::agora()) {
        const Uso f = de("bkFuria");
        // At least 1. With 120 damage, curaFrac 0.1 and 0.05 from talents he gets 18.
        jogo.vida->curar(std::max(1.0, JS::round(dano * (f["curaFrac"] + f.soma("bkCuraFuria", "frac")))));
        if (const auto t = f.talento("bkSangraAuto"); t && vive && sorteio() < t["chance"])
            jogo.buffs->sangrar(m, t["n"], t["ms"]);
    }
    // A second roll, apart from the one in fury, so one blow can cause bleeding twice.
    if (const auto p = passiva("bkAfiado"); p && vive && sorteio() < p["chance"])
        jogo.buffs->sangrar(m, p["n"], p["ms"]);
    golpe_da_sede();
}

// While he thirsts for battle, whatever lands feeds him.
void Berserker::golpe_da_sede() {
    const double agora = JS::agora();
    // Autos and skills share this gate of 250 ms, so a whirl that strikes five at once feeds him
    // once.
    if (sede_ate_ <= agora || agora < sede_em_) return;
    sede_em_ = agora + 250;
    const Uso s = de("bkSede");
    colera_.mudar(s["coleraMais"], false);
    jogo.vida->curar(
        std::max(1.0, JS::round(st("maxHp") * (s["curaPct"] + s.soma("bkCuraPctMais", "valor")))));
}

void Berserker::eco(size_t quantos) {
    const auto p = passiva("bkEco");
    const auto n = static_cast<double>(quantos);
    // Below min there is nothing; above it one rage for each struck, up to max. With min 3 and max
    // 5, seven struck give 5.
    if (p && n >= p["min"]) colera_.mudar(std::min(p["max"], n));
}

void Berserker::morreu_monstro(const Alvo&, const Valor&) {
    const auto p = passiva("bkCarnificina");
    if (!p) return;
    colera_.mudar(p["colera"]);
    jogo.buffs->talent_buff("pressa", p["pressaMs"]);
}

// --- what he takes ---

double Berserker::reduzir(double dano, const Ferida&) {
    if (!ativo() || dano <= 0) return dano;
    const double agora = JS::agora();
    // Being hit gives rage at most once per porDanoCadaMs, so a swarm can't fill it at once. It
    // comes before bkPele is asked, so this hit's rage can already reach its minimum.
    if (agora >= dano_em_) {
        dano_em_ = agora + classe()["colera"]["porDanoCadaMs"].real();
        colera_.mudar(classe()["colera"]["porDano"].real(), false);
    }
    // Reductions multiply: 0.2 and 0.3 leave 0.8 * 0.7 = 0.56, so 100 becomes 56. Whatever hurt at
    // all still costs at least 1.
    double k = 1;
    if (const auto p = passiva("bkPele"); p && colera_.n() >= p["min"]) k *= 1 - p["reducao"];
    // giro_ate_ is set by redemoinho, so this holds only while he whirls.
    if (giro_ate_ > agora)
        if (const auto t = de("bkRedemoinho").talento("bkInabalavel")) k *= 1 - t["reducao"];
    return std::max(1.0, JS::round(dano * k));
}

void Berserker::antes_de_morrer() {
    const auto p = passiva("bkImortal");
    // Life above 0 means that he isn't dying after all, so neither rage nor the cooldown is spent.
    // It needs full rage, and gastar below uses it up.
    if (!p || estado().character["hp"].real() > 0 || !colera_.cheio() || JS::agora() < imortal_em_) return;
    imortal_em_ = JS::agora() + p["cdMs"];
    colera_.gastar();
    jogo.vida->salvar("bkImortal", st("maxHp") * p["cura"]);
    texto(P() - Vec2(0, 74), "Fúria Imortal!", "#ff5a3c");
    fx("FURIA", P(), {.segue = eu({0, 5})});
}

void Berserker::ao_quadro(double) {
    if (!ativo()) return;
    // Must run each frame, with or without bkSemDor, so it stands before the return below.
    colera_.quadro();
    const double agora = JS::agora();
    const auto p = passiva("bkSemDor");
    if (!p || jogo.vida->morto || agora < sem_dor_em_ ||
        estado().character["hp"].real() >= st("maxHp") * p["vida"])
        return;
    // One gift a second while he stays low: with 2000 life and vida 0.35, that is under 700.
    sem_dor_em_ = agora + 1000;
    colera_.mudar(p["n"], false);
}

// --- to see ---

void Berserker::brandir(Vec2 onde) {
    golpear(onde);
    const Vec2 rumo = (onde - P()).normal();
    fx("HEROI", mao() + rumo * 8, {.ms = 45, .ang = rumo.angulo()});
}

// i may grow without end but must not be negative, or the index would leave the table.
void Berserker::virar(int i) {
    static constexpr const char* PARA[] = {"down", "left", "up", "right"};
    Ator* a = jogo.jogador->ator;
    if (!a) return;
    a->dir = jogo.jogador->facing = PARA[i % 4];
    // At least double speed, so that a swing fits into the short time between two turns.
    a->vel_atq = std::max(2.0, jogo.combate->vel_mult());
    a->tocar("attack", true);
}

void Berserker::sangue(Vec2 onde, double escala) const {
    fx("SANGUE", onde, {.ms = 55, .escala = escala, .vira = acaso(onde.x + onde.y) < 0.5});
}

void Berserker::poeira(Vec2 onde, int quantas, double longe) const {
    for (int i = 0; i < quantas; ++i) {
        const double ang = 2 * PI * acaso(i + onde.x), r = longe * (0.45 + 0.5 * acaso(i + onde.y));
        const Vec2 v = Vec2::do_angulo(ang, r);
        // The puffs start 40 ms apart, and y is pressed to 0.6 so that the ring looks flat on the
        // ground.
        fx("POEIRA", onde + Vec2(v.x, v.y * 0.6), {.ms = 90, .atraso = i * 40.0, .vira = v.x < 0});
    }
}

void Berserker::cortar(const Alvo& m, bool grande) const {
    fx(grande ? "TALHO" : "AUTO", m->meio(),
       {.ms = 45, .escala = grande ? 0.8 : 1, .vira = m->pos.x < P().x});
    if (grande) sangue(m->meio());
}
