// Souls, agony, and what they do in every fight.
#include "cliente/jogo/classes/bruxo/bruxo.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/bruxo/sentenca.h"
#include "comum/medidas.h"

// Ties the warlock's skills to their keys and holds the rules that work across casts. Agony is the
// common thread: agonia lays it, mult_dot raises its damage, and a monster that dies with it can
// yield a soul, pass it on and rise as a skeleton. Souls gather in almas_ and can buy him back
// from death in antes_de_morrer, while a living imp takes part of his wounds in reduzir. The soul
// limit is a function, so it is worked out from the passive when asked.
Bruxo::Bruxo(Jogo& j)
    : Kit(j, {.bloco = "bx", .classe = "bruxo", .arte = "FX_CUSTOM_BRUXO_", .magico = true}),
      almas_(j, {.buff = "almaCativa",
                 .max = [this] { return passiva("bxColecao").ou("max", classe()["almas"]["max"].real()); },
                 .ganhou =
                     [this] {
                         fx("ALMA_GANHA", P(), {.segue = eu({0, -26})});
                     },
                 .anuncia = Recurso::Anuncia::TAMBEM_CHEIO}) {
    nome = "Bruxo";
    habilidade("bxSeta", &Bruxo::seta);
    habilidade("bxMaldicao", &Bruxo::maldicao);
    habilidade("bxPacto", &Bruxo::pacto);
    habilidade("bxMarca", &Bruxo::marca);
    habilidade("bxDreno", &Bruxo::dreno);
    habilidade("bxGrilhoes", &Bruxo::grilhoes);
    habilidade("bxUivo", &Bruxo::uivo);
    habilidade("bxCirculo", &Bruxo::circulo);
    habilidade("bxColheita", &Bruxo::colheita);
    habilidade("bxServo", &Bruxo::servo);
    habilidade("bxTroca", &Bruxo::troca);
    habilidade("bxEclipse", &Bruxo::eclipse);
}

// --- what several skills do ---

double Bruxo::curar(double vida) {
    // Judged on his life before this heal, so the bonus covers the whole amount even if the heal
    // lifts him over the limit.
    if (const auto p = passiva("bxVidaEmprestada");
        p && estado().character["hp"].real() < st("maxHp") * p["vida"])
        vida *= 1 + p["cura"];
    // Asks for a whole number of at least 1 and returns what found no room. For 3.6 it asks for 4;
    // if all 4 are taken the difference is -0.4, and the max turns that into 0.
    return std::max(0.0, vida - jogo.vida->curar(std::max(1.0, JS::round(vida))));
}

// parte is a share of the maximum, not an amount: 0.1 with 300 mana adds 30, and the bar stops at
// its maximum.
void Bruxo::dar_mana(double parte) {
    Valor ch = estado().character;
    const double max = st("maxMana");
    ch.por("mana", std::min(max, ch["mana"].real() + max * parte));
}

void Bruxo::agonia(const Alvo& m, double n, double ms) {
    if (!m || m->caido()) return;
    // Read before dot_mob, which may change it. With the passive the count is then set to the old
    // one plus n: 3 and 1 give 4, unless "max" is lower.
    const double antes = m->estados[Estado::Agonia];
    jogo.buffs->dot_mob(m, Estado::Agonia, n, ms);
    if (const auto p = passiva("bxAgoniaProfunda"))
        m->estados.por_n(Estado::Agonia, std::min(p["max"], antes + n));
}

void Bruxo::mandinga(const Alvo& m, double ms) {
    // If the curse is not taken, the particles are not given either.
    if (!jogo.buffs->aplicar(m, Estado::Mandinga, ms)) return;
    if (const auto p = passiva("bxCorrupcaoTotal")) m->estados.por(Estado::Particula, p["ms"], p["n"]);
}

void Bruxo::queimar(const Alvo& m, double n, double ms) {
    const double ja = m->estados[Estado::Queimadura];
    // Hands over just what is lacking: with 2 burning and 5 wanted, it asks for 3. At 5 or more it
    // passes a strength of 0 along with the time.
    if (ja < n)
        jogo.buffs->dot_mob(m, Estado::Queimadura, n - ja, ms);
    else
        m->estados.por(Estado::Queimadura, ms, 0);
}

void Bruxo::passar_adiante(const Alvo& de, const Alvo& para) {
    const Voo v{.de = de->pos - Vec2(0, 20),
                .m = para,
                .vel = 14 * METRO,
                .quadros = Fx::parte("FX_CUSTOM_BRUXO_", "SETA_VOO"),
                .some = true,
                .escala = 0.6,
                .fim = [this, para](const Chegada& c) {
                    if (c) fx("SETA_IMPACTO", c.onde, {.ms = 50, .segue = segue(para), .escala = 0.6});
                }};
    // Launched without being awaited. In morreu_monstro the agony has already been laid by then,
    // so nothing depends on the bolt arriving.
    v.lancar(jogo);
}

std::vector<Alvo> Bruxo::vizinhos(const Alvo& m, double raio_m, double quantos) const {
    auto r = vivos(m->pos, raio_m * METRO);
    // Taken out before the list is cut, so that m does not use up one of the places. The max keeps
    // a negative count from reaching the unsigned cast, and the min keeps resize from adding empty
    // targets.
    std::erase(r, m);
    r.resize(std::min(r.size(), static_cast<size_t>(std::max(0.0, quantos))));
    return r;
}

double Bruxo::senhor() const {
    const auto p = passiva("bxSenhor");
    // A plain multiplier, 1 without the passive. Corruption of 0.3 at 2 per point would add 0.6;
    // with a "max" of 0.5 the result is 1.5.
    return p ? 1 + std::min(p["max"], st("corrupcao") * p["porCorrupcao"]) : 1;
}

void Bruxo::conjura(Vec2 onde, bool sangue) {
    golpear(onde);
    fx(sangue ? "MAO_SANGUE" : "MAO", mao(), {.ms = 60, .camada = CamadaDeFx::FRENTE});
}

// --- what he deals ---

double Bruxo::ao_bater(const Uso&, const Alvo& m, Golpe& g) {
    // Only a blow still in plain white is tinted, so a colour chosen earlier stays.
    if (g.cor == BRANCO) g.cor = "#c58cf0";
    double k = 1;
    if (const auto p = passiva("bxFome"); p && m->estados.controlado()) k *= 1 + p["dano"];
    if (const auto p = passiva("bxCorrupcaoTotal"); p && m->estados[Estado::Particula] > 0)
        k *= 1 + p["dano"];
    return k;
}

void Bruxo::acertou(const Uso&, const Alvo& m, double, const Golpe&) {
    // Each hit uses up one particle, and ao_bater grants its bonus while any are left.
    if (const double n = m->estados[Estado::Particula]; n > 0) m->estados.por_n(Estado::Particula, n - 1);
}

void Bruxo::ao_acertar_auto(const Alvo& m, double) {
    if (const auto p = passiva("bxSussurros"); p && sorteio() < p["chance"]) agonia(m, 1, p["ms"]);
}

double Bruxo::mult_dot(const Alvo& m, std::string_view efeito, bool) {
    if (!ativo()) return 1;
    double k = 1;
    // Corruption is added for effects named in the class data, while the agony bonuses further
    // down multiply. If agony is listed, corruption of 0.2 and a pact of 0.25 give 1.2 * 1.25 =
    // 1.5.
    for (const Valor& v : classe()["corrupcaoDots"].elementos())
        if (v.vista() == efeito) k += st("corrupcao");
    if (efeito != "agonia") return k;
    if (const Valor pacto = jogo.buffs->tem_buff("pactoSangue"); !pacto.nulo())
        k *= 1 + pacto["agoniaMais"].real(0.25);
    if (const auto p = passiva("bxAgoniaProfunda")) k *= 1 + p["dano"];
    const auto& s = m->lembrar<Sentenca>();
    // The sentence counts only while its time runs and the monster is below the given share of its
    // life; otherwise k goes back unchanged.
    return s.ate > JS::agora() && m->hp < m->max_hp * s.vida ? k * s.mult : k;
}

void Bruxo::morreu_monstro(const Alvo& morto, const Valor&) {
    if (!ativo() || !morto.existe()) return;
    const double n = morto->estados[Estado::Agonia];
    // Soul, contagion and skeleton alike need agony on the monster at its death.
    if (n <= 0) return;
    if (de("bxPacto")) almas_.mudar(1);
    if (const auto p = passiva("bxContagio")) {
        auto outros = perto(morto->pos, p["raioM"] * METRO, morto);
        outros.resize(std::min(outros.size(), static_cast<size_t>(p["alvos"])));
        for (const Alvo& m : outros) {
            // The heirs get the full count and the time that was left, but at least a second: 300
            // ms left becomes 1000.
            agonia(m, n, std::max(1000.0, morto->estados.resta(Estado::Agonia)));
            passar_adiante(morto, m);
        }
    }
    const Valor mortos = classe()["mortos"];
    if (sorteio() < mortos["chance"].real()) levantar(morto->pos);
}

void Bruxo::ao_quadro(double) {
    // Asked on each frame, but it acts only while he is dead: his beings do not outlast him.
    if (!jogo.vida->morto) return;
    if (diabrete_) diabrete_->sumir();
    for (const Ref<Esqueleto>& e : mortos_)
        if (e) e->sumir();
}

// --- what he takes ---

double Bruxo::reduzir(double dano, const Ferida&) {
    if (!diabrete_ || diabrete_->indo || dano <= 0) return dano;
    const auto t = de("bxServo").talento("bxCarne");
    if (!t) return dano;
    // The imp takes no more than its own life, rounded up. Of 100 damage at a "frac" of 0.3, an
    // imp with 12.4 life takes 13 and he takes 87. At least 1 still reaches him.
    const double dele = std::min(JS::round(dano * t["frac"]), std::ceil(diabrete_->hp()));
    diabrete_->ferir(dele);
    return std::max(1.0, dano - dele);
}

void Bruxo::antes_de_morrer() {
    const auto p = passiva("bxAlmaPenhorada");
    // Read before the souls are spent, since the healing is per soul: 4 souls at 0.05 of 1000 life
    // give 200. All conditions are tested first, so a refusal costs neither souls nor cooldown.
    const double n = almas_.n();
    if (!p || estado().character["hp"].real() > 0 || n < p["min"] || JS::agora() < penhora_em_) return;
    penhora_em_ = JS::agora() + p["cdMs"];
    almas_.gastar();
    jogo.vida->salvar("bxAlmaPenhorada", st("maxHp") * p["curaPorAlma"] * n);
    texto(P() - Vec2(0, 74), "Alma Penhorada!", "#d8ccff");
    fx("SUMIR", P(), {.ms = 60, .segue = eu({0, -14})});
    fx("COLHEITA_CONJURA", P(), {.ms = 80, .segue = eu({0, 2}), .frente = 6});
}
