// Toxin, and what she does in every fight.
#include "cliente/jogo/classes/vibora/vibora.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/palco/pintor.h"

namespace {

// Kept on each monster by lembrar. The charges in n count only while ate lies ahead, so an old n
// may remain after they have run out.
struct Toxina {
    double n = 0, ate = 0;
    bool corre = false;  // its task hurts the monster
};

Valor regras() { return RegrasHab::spec(estado().character)["toxina"]; }

}  // namespace

Vibora::Vibora(Jogo& j)
    : Kit(j, {.bloco = "vb", .classe = "vibora", .arte = "FX_CUSTOM_VIBORA_", .reacoes = true}) {
    nome = "Vibora";
    habilidade("vbGarra", &Vibora::garra);
    habilidade("vbBote", &Vibora::bote);
    habilidade("vbNevoa", &Vibora::nevoa);
    habilidade("vbPresas", &Vibora::presas);
    // The id and the method differ in name here: vbParalisia runs cuspe.
    habilidade("vbParalisia", &Vibora::cuspe);
    habilidade("vbNinho", &Vibora::ninho);
    habilidade("vbCorrosiva", &Vibora::corrosiva);
    habilidade("vbEsquiva", &Vibora::esquiva);
    habilidade("vbContagio", &Vibora::contagio);
    habilidade("vbSangueNegro", &Vibora::sangue_negro);
    habilidade("vbAbraco", &Vibora::abraco);
    habilidade("vbPraga", &Vibora::praga);
}

// --- toxin ---

double Vibora::toxina(const Alvo& m) const {
    // A fallen monster still gets an answer, because morreu_monstro asks for the charges of one
    // that has just died.
    if (!m.existe()) return 0;
    const auto& t = m->lembrar<Toxina>();
    return t.ate > JS::agora() ? t.n : 0;
}

// The passive's max takes the place of the one in the rules, and a caller may raise the ceiling
// further but not lower it.
double Vibora::teto(double outro) const {
    return std::max(outro, passiva("vbRainhaPeconha").ou("max", regras()["max"].real()));
}

void Vibora::envenenar(const Alvo& m, double n, double outro_teto) {
    if (!m || m->caido() || n <= 0) return;
    const double antes = toxina(m);
    auto& t = m->lembrar<Toxina>();
    // With a ceiling of 5, 4 charges and 3 more make 5; 8 charges from a higher ceiling drop to 5
    // at the next ordinary dose.
    t.n = std::min(teto(outro_teto), antes + n);  // less, when a plague had piled it up higher
    // Every dose renews the time of all charges together; they do not run out one by one.
    t.ate = JS::agora() + regras()["duracaoMs"].real() + passiva("vbConcentrado")["ms"];
    if (t.n != antes) jogo.buffs->icone(m->cabeca() - Vec2(0, 34), "toxina", "×" + texto_de_numero(t.n));
    // One task per monster, whatever the number of doses. The flag goes up before the task starts,
    // so a later dose cannot start a second.
    if (t.corre) return;
    t.corre = true;
    mostrar(m);
    iniciar(corroer(m));
}

void Vibora::envenenar(const Uso& u, const Alvo& m, double outro_teto) {
    envenenar(m, u["tox"] + u.soma("vbToxMais", "n"), outro_teto);
}

// Only the time is cleared. A running corroer sees it at its next tick and ends, or goes on if new
// toxin came first.
void Vibora::gastar(const Alvo& m) { m->lembrar<Toxina>().ate = 0; }

Tarefa<void> Vibora::corroer(Alvo m) {
    const double cada = regras()["tickMs"].real();
    // The next tick is reckoned from the last due time, not from now, so late frames do not add up
    // to a drift.
    for (double em = JS::agora() + cada;; em += cada) {
        // What a slow moment swallowed comes one a frame; after a long one it begins anew.
        if (JS::agora() - em > 2000) em = JS::agora();
        // At least one frame passes before each tick, even when several are overdue.
        do co_await proximo_quadro();
        while (JS::agora() < em);
        const double n = toxina(m);
        if (!m || m->caido() || n <= 0) break;
        const Uso sangue = de("vbSangueNegro");
        const bool negro = sangue_ate_ > JS::agora();
        // Bonuses add up before they multiply: 0.5 from the blood and 0.3 from the talent make
        // 1.8.
        double k = 1;
        if (negro) k += sangue["toxDano"] + sangue.soma("vbToxDanoMais", "valor");
        if (const auto t = de("vbCorrosiva").talento("vbCarneViva"); t && m->estados[Estado::Corrosao] > 0)
            k += t["mult"];
        // Healing follows the life really lost: a tick of 50 on a monster with 10 left counts as
        // 10.
        const double antes = m->hp;
        jogo.buffs->dano_continuo(
            m, st("atq") * regras()["porCargaAtq"].real() * n * k * (1 + st("artesVenenosas")), false,
            "#8fe05a");
        fx("TOX_ESTOURO", m->meio(), {.ms = 70, .segue = segue(m), .escala = 0.35 + 0.03 * std::min(6.0, n)});
        if (const double perdeu = antes - std::max(0.0, m->hp); negro && perdeu > 0 && !jogo.vida->morto)
            jogo.vida->curar(
                std::max(1.0, JS::round(perdeu * (sangue["curaFrac"] + sangue.soma("vbCuraMais", "frac")))));
    }
    // Lets the next dose start a new task and new drawings.
    m->lembrar<Toxina>().corre = false;
}

// One drop at its feet for each charge: above its head stand its name and its life.
void Vibora::mostrar(const Alvo& m) {
    // Holds its own copy of the target, since the drawings go on asking long after this call has
    // returned.
    const auto tem = [this, m] { return m && !m->caido() && toxina(m) > 0; };
    fx("BOLHAS", m->meio(), {.ms = 90, .enquanto = tem, .segue = segue(m, 0.45), .escala = 0.7});
    Fx::desenho(jogo, m->cabeca(), 0,
                [this, m](Pintor& p, double) {
                    // Charges above the ceiling widen the row, so none of them goes undrawn.
                    const int n = static_cast<int>(toxina(m)), max = std::max(n, static_cast<int>(teto()));
                    for (int i = 0; i < max; ++i) {
                        // Centres the row: five drops stand at -20, -10, 0, 10 and 20.
                        const double x = (i - (max - 1) / 2.0) * 10;
                        p.ret({x - 4, -4, 8, 8}, "#142018");
                        p.ret({x - 2, -6, 4, 2}, "#142018");
                        // Grey for an empty place, green for a charge, and orange for all once the
                        // row is full.
                        p.ret({x - 2, -2, 4, 4}, i >= n ? "#4a5a50" : n >= max ? "#ffb04c" : "#8fe05a");
                    }
                },
                {.enquanto = tem, .segue = segue(m, 0), .desloca = {0, 12}, .camada = CamadaDeFx::NOMES});
}

void Vibora::golpe_de_garra(Vec2 onde, double escala) {
    // Turns the scratch over each time, so that two in a row mirror each other.
    outro_lado_ = !outro_lado_;
    fx("GARRA", onde, {.ms = 45, .camada = CamadaDeFx::FRENTE, .escala = escala, .vira = outro_lado_});
}

// Chains of scales hold it.
void Vibora::prender(const Alvo& m, double ms) {
    // The length is stretched here, so callers pass it without controle_ms; otherwise the bonus
    // would count twice. If the stun does not take, no chains appear.
    ms = controle_ms(ms);
    if (!m || m->caido() || !jogo.habilidades->atordoar(m, ms)) return;
    fx("CORRENTE_APERTA", m->meio(),
       {.ms = 60, .segue = segue(m), .camada = CamadaDeFx::FRENTE, .escala = 0.8});
    // Takes over after the 360 ms of tightening and fills the rest: a hold of 2000 leaves 1640.
    fx("CORRENTE", m->meio(),
       {.ms = 90,
        .dur = std::max(90.0, ms - 360),
        .volta_em = 0,
        .atraso = 360,
        .segue = segue(m),
        .fica = false,
        .camada = CamadaDeFx::FRENTE,
        .escala = 0.8});
}

// --- what she deals ---

double Vibora::ao_bater(const Uso& u, const Alvo& m, Golpe& g) {
    // Only plain white is replaced, so a colour that the ability chose, as presas does, stays.
    if (g.cor == BRANCO) g.cor = "#b8f07a";
    double k = 1;
    const double n = toxina(m);
    // These bonuses multiply one another: 1.2 here and 0.25 from vbOlhos make 1.5, and a critical
    // hit brings that to 2.25.
    if (const auto t = u.talento("vbFaminta"); t && n >= t["min"]) k *= t["mult"];
    if (const auto p = passiva("vbOlhos"); p && (m->estados.preso() || m->estados[Estado::Desaceleracao] > 0))
        k *= 1 + p["dano"];
    if (const auto p = passiva("vbCerteiro"); p && n >= p["min"] && sorteio() < p["critico"])
        k *= 1.5, g.cor = "#ffe04a";
    return k;
}

void Vibora::ao_acertar_auto(const Alvo& m, double) {
    if (!ativo() || !m.existe()) return;
    if (const auto p = passiva("vbPeconha"); p && sorteio() < p["chance"]) envenenar(m, p["tox"]);
}

// Lengthens every hold that passes through it: with mais 0.2, 1000 ms become 1200.
double Vibora::controle_ms(double ms) const { return JS::round(ms * (1 + passiva("vbNo")["mais"])); }

// The patient one: toxin outlives whom it killed.
void Vibora::morreu_monstro(const Alvo& morto, const Valor&) {
    const auto p = passiva("vbPaciente");
    // The charges must be read before gastar clears them. The heir is the first that perto
    // returns, and it gets the passive's tox, not the dead one's count.
    if (!p || toxina(morto) <= 0) return;
    gastar(morto);
    if (const auto la = perto(morto->pos, p["raioM"] * METRO, morto); !la.empty())
        iniciar(herdar(morto->meio(), la.front(), p["tox"]));
}

// --- what she takes ---

double Vibora::reduzir(double dano, const Ferida& f) {
    if (!ativo() || dano <= 0) return dano;
    const double agora = JS::agora();
    // Immunity comes first, so a blow turned away here does not poison its attacker either.
    if (imune_ate_ > agora) {
        texto(P() - Vec2(0, 64), "Imune!", "#c8ff4a");
        return 0;
    }
    if (!f.de) return dano;
    double k = 1;
    if (const auto p = passiva("vbEscamas"); p && toxina(f.de) > 0) k -= p["reducao"];
    // Skin and blood share one pause. The blood answers at any distance, the skin only within 3
    // metres, and the pause starts only when toxin was really given.
    if (agora >= revida_em_) {
        const auto p = passiva("vbSangueVenenoso");
        double n = sangue_ate_ > agora ? de("vbSangueNegro").soma("vbSangueAcido", "tox") : 0;
        if (f.de->pos.distancia(P()) <= 3 * METRO) n += p["tox"];
        if (n > 0) revida_em_ = agora + p.ou("cadaMs", 1000), envenenar(f.de, n);
    }
    // A blow of 30 with reducao 0.2 becomes 24, and whatever gets this far costs at least 1.
    return std::max(1.0, JS::round(dano * k));
}

void Vibora::depois_do_golpe() {
    const auto p = passiva("vbPele");
    // Life must be below the share, not at it: with 200 at most and vida 0.3, 59 sets it off and
    // 60 does not.
    if (!p || JS::agora() < pele_em_ || estado().character["hp"].real() >= st("maxHp") * p["vida"]) return;
    pele_em_ = JS::agora() + p["cdMs"];
    jogo.barreira->dar(st("maxHp") * p["barreira"]);
    texto(P() - Vec2(0, 74), "Troca de Pele!", "#c8ff4a");
    fx("PELE", P(), {.ms = 110, .desloca = {0, -18}});
}
