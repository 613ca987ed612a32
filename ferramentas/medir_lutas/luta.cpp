/*
 * Simulates a hero hunting monsters of his level in steps of 50 ms, to measure how long a fight
 * takes, what it costs him and how many hours a level needs. The constructor boils character, gear
 * and monster down to a few averages and picks the skills for the bar; medir then runs 200 fights
 * in a row. A skill does not hurt at once: usar puts its hits into a queue ordered by time, and
 * uma_luta takes them out when they are due. Clock, life, mana, recharge times and running buffs
 * pass from one fight to the next unless he rests fully.
 */
#include "ferramentas/medir_lutas/luta.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <random>

#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr int LUTAS = 200;
constexpr double EM_LUTA = 0.6;  // share of a buff that does not fall between two fights
constexpr double COM_SKILLS = 0.3;  // share of the time that plain blows alone need
// Walk to the next monster, shortest time for a skill, pause between the monster's blows, and step
// of the clock.
constexpr double CAMINHO_MS = 4000, GESTO_MS = 250, ATAQUE_DO_MONSTRO_MS = 1400, PASSO_MS = 50;
// He sits down at 30 % and gets up at 90 %: 30 seconds for life at 2 % a second, 20 for mana at 3
// %.
constexpr double DESCANSA_COM = 0.3, DESCANSADO = 0.9, VIDA_POR_S = 0.02, MANA_POR_S = 0.03, ESPERA_MS = 5000;

// A fixed seed gives the same series in every run, so two results differ through what is measured
// and not through luck. The values lie between 0 and 0.9999.
std::vector<double> sorte_de_todos() {
    std::minstd_rand sorteio(7);
    std::vector<double> r(9973);
    for (double& x : r) x = static_cast<double>(sorteio() % 10000) / 10000;
    return r;
}

// What all common ones of that level are on average: families differ, and each suits other classes.
Valor monstro_do_nivel(double nivel) {
    std::vector<Valor> todos;
    double falta = HUGE_VAL;
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : r["monsters"].elementos()) {
            const double longe = std::abs(m["level"].real() - nivel);
            if (m["category"].vista() == "elite" || longe > falta) continue;
            // A nearer level throws out all found so far. Equal distance keeps both, so for 20
            // monsters of 19 and 21 are averaged together when there are none of 20.
            if (longe < falta) todos.clear(), falta = longe;
            todos.push_back(m);
        }
    // The averages are written into a copy, which keeps the shared game data unchanged; fields
    // that are not averaged stay those of the first monster.
    const Valor medio = todos.at(0).clonar();
    for (const char* k : {"hp", "atq", "def", "mdef", "xp"}) {
        double soma = 0;
        for (const Valor& m : todos) soma += m[k].real();
        medio.por(k, soma / static_cast<double>(todos.size()));
    }
    return RegrasCombate::efetivo(medio);
}

}  // namespace

Luta::Luta(const Valor& classe, const Valor& spec, double nivel)
    : Luta(classe, spec, nivel, monstro_do_nivel(nivel), traje(classe, spec, nivel)) {
    // Here life, mana and recharge carry over between fights, and he rests only when he has to.
    sempre_descansa_ = false;
}

// The order of the steps counts: blow and cadence give the length of a fight, and the choice of
// skills at the end needs all of them and the monster's blow.
Luta::Luta(const Valor& classe, const Valor& spec, double nivel, const Valor& monstro, const Valor& veste)
    : spec_(spec), monstro_(monstro), nivel_(nivel), acaso_(sorte_de_todos()) {
    ch_ = dic({{"classId", classe["id"]}, {"specId", spec["id"]}, {"level", nivel}, {"equipment", veste}});
    st_ = RegrasCombate::status(ch_, JS::agora());
    for (const ForcaDoRecurso& r : RECURSOS)
        if (spec[r.bloco].eh_dic() && classe["id"].vista() == r.bloco) recurso_ = &r;

    // A seed attack hits with a share of magic power and against magic defence, the other kinds
    // with power and as physical damage.
    const Valor ataque = spec["ataquePadrao"];
    const bool semente = ataque["tipo"].vista() == "semente";
    const double cru = semente ? st_["mag"].real() * ataque["fatorMag"].real(0.55) : st_["power"].real();
    basico_ = bater(cru, semente);
    // Speed bonuses are added before dividing: 0.1 and 0.2 turn 1950 ms into 1950 / 1.3 = 1500.
    cadencia_ = cadencia_ms(classe["id"].vista()) /
                (1 + st_["velAtaque"].real() + (recurso_ ? recurso_->velocidade : 0));
    // Except for claws, speed cannot push the pause between blows below the attack's own, or below
    // 1500 ms where it names none.
    if (ataque["tipo"].vista() != "garra")
        cadencia_ = std::max(cadencia_, JS::ou(ataque["cadenciaMs"], 1500));
    // Counted as if the stacks were always full.
    if (recurso_ && recurso_->acumulos > 0)
        recurso_dps_ =
            bater(st_["atq"].real() * spec[recurso_->dot]["porCargaAtq"].real() * recurso_->acumulos, false);

    // A first guess, needed before any fight has run: 1000 life at 50 a blow and 1500 ms make 30
    // seconds, and with skills 30 % of that, 9 seconds.
    dura_ms_ = monstro_["hp"].real() / basico_ * cadencia_ * COM_SKILLS;

    // Averaged once, so that each blow of the monster in the simulation costs the same.
    for (int i = 0; i < LUTAS; ++i)
        golpe_do_monstro_ +=
            RegrasCombate::dano_recebido(
                ch_, {.valor = monstro_["atq"].real(), .nivel = monstro_["level"].real()}, acaso_)["dano"]
                .real() /
            LUTAS;
    escolher_barra();
}

Valor Luta::traje(const Valor& cls, const Valor& spec, double nivel) {
    const std::string classe = RegrasClasses::base(cls["id"].vista());
    const Valor itens = dados().obter("items")["items"], equipamento = dic();
    const bool magico = spec["attributes"]["mag60"].real() > spec["attributes"]["atq60"].real();
    std::map<std::string, std::pair<double, double>> melhor;
    for (const auto& [id, def] : itens.itens()) {
        const std::string lugar = def["slot"].texto();
        if (!RegrasItens::de_vestir(def) || lugar == "skin" || JS::v(def["pvp"]) ||
            def["level"].real() > nivel || (JS::v(def["class"]) && def["class"].vista() != classe))
            continue;
        const Valor& s = def["stats"];
        // Pairs compare the level first, so a piece of level 20 with 80 points beats one of level
        // 18 with 120. On a full tie the piece found first stays.
        const std::pair<double, double> nota = {
            def["level"].real(), s[magico ? "mag" : "atq"].real() * 10 + s["def"].real() + s["mdef"].real()};
        if (const auto m = melhor.find(lugar); m != melhor.end() && m->second >= nota) continue;
        melhor[lugar] = nota;
        equipamento.por(lugar, id);
    }
    return equipamento;
}

// Takes raw damage and returns the average after class factors, critical hits and defence.
// Whatever is weighed against the monster's life has to pass through here once.
double Luta::bater(double cru, bool magico) const {
    const auto f = RegrasCombate::f_classe(ch_["classId"].vista(), nivel_);
    const double mdef =
        monstro_["mdef"].nulo()
            ? monstro_["def"].real() * dados().obter("game")["combat"]["mobMdef"]["default"].real(0.8)
            : monstro_["mdef"].real();
    // Critical hits become an average bonus, with the chance capped at 40 %: 0.5 with damage 1.75
    // gives 0.4 * 0.75 = 0.3 more.
    const double critico = std::min(0.4, st_["crit"].real()) * (st_["critDmg"].real(1.75) - 1);
    // Defence shrinks damage without ever bringing it to 0: 25 leaves 100 / 125, or 80 %.
    return cru * f.dano * f.dano_monstro * (1 + critico) * 100 /
           (100 + (magico ? mdef : monstro_["def"].real()));
}

double Luta::numero(const Valor& sk) const {
    const bool magico = st_["mag"].real() > st_["atq"].real();
    const double s = st_[magico ? "mag" : "atq"].real(),
                 no_60 = JS::ou(spec_["attributes"][magico ? "mag60" : "atq60"], 1);
    // The base is meant for level 60 and scales with the share of that level's attribute he has:
    // 200 at 50 of 100 gives 100, and a coefficient of 0.5 adds 25. The result is still raw,
    // before bater.
    return (sk["base60"].real() * s / no_60 + s * sk["coefficient"].real()) *
           HabilidadesCliente::stage_mult(nivel_);
}

double Luta::dot_por_s(const Jeito& j) const {
    const Valor e = dados().obter("game")["efeitos"][j.dot];
    // Effects without a value for attack are taken from magic.
    const double por_s = e.tem("danoPorAcumuloAtq") ? st_["atq"].real() * e["danoPorAcumuloAtq"].real()
                                                    : st_["mag"].real() * e["danoPorAcumuloMag"].real(0.12);
    return bater(por_s * j.acumulos, e["dano"].vista() == "magico");
}

// What one use is worth in damage, less the plain blows lost while casting. A damage buff counts
// double, since it lifts skills and plain blows, while speed helps only the latter. At 0.1 damage
// a ms, 0.3 speed for 10 seconds brings 0.1 * 0.3 * 10000 * 0.6 = 180, and a second of casting
// costs 100.
double Luta::valor_de(const Habilidade& h) const {
    const Jeito& j = h.jeito;
    const double dps = basico_ / cadencia_;
    // What burns on when the monster has fallen is lost.
    return h.numero * j.golpes * j.fator + dot_por_s(j) * std::min(j.dot_ms, dura_ms_) / 1000 +
           golpe_do_monstro_ * j.devolve +
           dps * (j.velocidade + 2 * j.dano) * j.dura_ms * EM_LUTA - dps * h.preparo;
}

std::vector<Luta::Habilidade> Luta::abertas() const {
    std::vector<Habilidade> r;
    for (const Valor& sk : spec_["skills"].elementos()) {
        if (!RegrasHab::aberta(ch_, sk)) continue;
        const Jeito j = jeito(sk);
        // basico_ has been through bater already, so only the skill's own number is sent there.
        const double um = j.do_basico ? basico_ : bater(numero(sk), sk["damageType"].vista() == "magico");
        r.push_back({sk, j, um, RegrasHab::recarga(ch_, sk, st_), RegrasHab::custo(ch_, sk, st_),
                     std::max(GESTO_MS, sk["castMs"].real())});
    }
    return r;
}

std::vector<std::pair<std::string, double>> Luta::por_uso() const {
    std::vector<std::pair<std::string, double>> r;
    for (const Habilidade& h : abertas())
        r.emplace_back(
            h.sk["id"].texto() + " " + h.sk["name"].texto(),
            h.numero * h.jeito.golpes * h.jeito.fator + dot_por_s(h.jeito) * h.jeito.dot_ms / 1000);
    // Unlike valor_de this counts the whole burning time, even where the monster would fall
    // sooner.
    return r;
}

// The five that bring most, as somebody would pick them who knows his class.
void Luta::escolher_barra() {
    barra_ = abertas();
    // Recharge counts as at least 5 seconds, so a very short one does not lift a weak skill to the
    // top.
    const auto rende = [&](const Habilidade& h) { return valor_de(h) / std::max(h.recarga, 5000.0); };
    // Written as a negation so that a result that is not a number is removed as well; it would
    // break the sorting below.
    std::erase_if(barra_, [&](const Habilidade& h) { return !(rende(h) > 0); });
    // The order stays important after the choice: uma_luta uses the first skill that is ready.
    // Equal ones keep the order of the specialization.
    std::stable_sort(barra_.begin(), barra_.end(),
                     [&](const Habilidade& a, const Habilidade& b) { return rende(a) > rende(b); });
    if (barra_.size() > RegrasHab::NA_BARRA) barra_.resize(RegrasHab::NA_BARRA);
}

Valor Luta::barra() const {
    const Valor ids = lista();
    for (const Habilidade& h : barra_) ids.juntar(h.sk["id"]);
    return ids;
}

// Bonuses add up and do not multiply: 0.2 and 0.3 give 1.5. The member pointer says whether damage
// or speed is summed.
double Luta::fator(double Efeito::*qual) const {
    double f = 1;
    for (const Efeito& e : efeitos_)
        if (e.ate > agora_) f += e.*qual;
    return f;
}

// Spreads each hit evenly from 95 to 105 %.
double Luta::acerto() { return 0.95 + acaso_() * 0.1; }

void Luta::usar(Habilidade& h) {
    const Jeito& j = h.jeito;
    // Read before the skill's own buff is added at the end, so a skill never strengthens itself.
    const double comeca = agora_ + h.preparo, forca = fator(&Efeito::dano);
    h.pronta = agora_ + h.recarga;
    mana_ -= h.custo;
    // Hits may be a fraction: 2.5 gives two full ones and a last one at half strength.
    for (double i = 0; i < j.golpes; ++i)
        golpes_.push({comeca + i * j.cada_ms, h.numero * j.fator * std::min(1.0, j.golpes - i) * forca,
                      j.companheiro});
    if (j.acumulos > 0) {
        const double por_s = dot_por_s(j);
        // The first tick comes a second after the cast, and only full seconds count: 3500 ms give
        // three.
        for (double t = 1000; t <= j.dot_ms; t += 1000) golpes_.push({comeca + t, por_s, false});
    }
    // The monster's blows thrown back at it, one for each time that it would strike.
    for (double i = 1; i <= j.devolve; ++i)
        golpes_.push({comeca + i * ATAQUE_DO_MONSTRO_MS, golpe_do_monstro_, false});
    if (j.dura_ms > 0) efeitos_.push_back({j.dano, j.velocidade, comeca + j.dura_ms});
}

// One hunts what is there: monsters a little below and above one's level.
void Luta::uma_luta(bool com_habilidades) {
    // The monster's life varies from 85 to 115 % of the average.
    double resta = monstro_["hp"].real() * (0.85 + 0.3 * acaso_()), livre = agora_, proximo = agora_,
           monstro = agora_ + ATAQUE_DO_MONSTRO_MS, recurso = agora_ + 2000;
    while (resta > 0) {
        while (!golpes_.empty() && golpes_.top().quando <= agora_) {
            resta -= golpes_.top().dano * acerto();
            golpes_.pop();
        }
        // With no more than two plain blows to go he saves mana and recharge for the next monster.
        if (com_habilidades && agora_ >= livre && resta > 2 * basico_)
            for (Habilidade& h : barra_)
                if (agora_ >= h.pronta && mana_ >= h.custo) {
                    usar(h);
                    livre = agora_ + h.preparo;
                    break;
                }
        // Plain blows wait until a cast is over, which is the loss that valor_de subtracts.
        if (agora_ >= proximo && agora_ >= livre) {
            resta -= basico_ * fator(&Efeito::dano) * acerto();
            proximo = agora_ + cadencia_ / fator(&Efeito::velocidade);
        }
        if (com_habilidades && recurso_dps_ > 0 && agora_ >= recurso) resta -= recurso_dps_, recurso += 1000;
        // Life may fall below 0 without ending the fight; the loss then shows in the result as
        // more than a whole life.
        if (agora_ >= monstro) vida_ -= golpe_do_monstro_, monstro += ATAQUE_DO_MONSTRO_MS;
        agora_ += PASSO_MS;
    }
    // What was meant for this monster ends with it.
    std::vector<Golpe> ficam;
    // The queue can only be read from its top, so it is emptied and the companion's hits, which
    // stay for the next monster, are put back.
    for (; !golpes_.empty(); golpes_.pop())
        if (golpes_.top().fica) ficam.push_back(golpes_.top());
    for (const Golpe& g : ficam) golpes_.push(g);
}

// Nothing of the last fight is left.
void Luta::descansar() {
    vida_ = st_["maxHp"].real(), mana_ = st_["maxMana"].real();
    golpes_ = {};
    efeitos_.clear();
    // 0 is ready at any time, as the clock starts there and only runs forward.
    for (Habilidade& h : barra_) h.pronta = 0;
}

Medida Luta::medir(bool com_habilidades) {
    const double vida = st_["maxHp"].real(), mana = st_["maxMana"].real();
    agora_ = 0;
    descansar();

    Medida m;
    for (int i = 0; i < LUTAS; ++i) {
        const double antes = agora_, vida_antes = vida_, mana_antes = mana_;
        uma_luta(com_habilidades);
        m.segundos += (agora_ - antes) / 1000 / LUTAS;
        m.vida += (vida_antes - vida_) / vida / LUTAS;
        m.mana += (mana_antes - mana_) / mana / LUTAS;
        // With a full rest after each fight, walking and sitting cost no time, so the hours at the
        // end hold fighting alone.
        if (sempre_descansa_) {
            descansar();
            continue;
        }
        // Hits of a companion that fall due on the way strike nobody and are dropped.
        agora_ += CAMINHO_MS;
        while (!golpes_.empty() && golpes_.top().quando < agora_) golpes_.pop();
        if (vida_ > vida * DESCANSA_COM && mana_ > mana * DESCANSA_COM) continue;
        // The slower of the two decides: at 20 % life and 50 % mana it takes 0.7 / 0.02 = 35
        // seconds against 13, so he sits for 35.
        const double s = std::max({(vida * DESCANSADO - vida_) / vida / VIDA_POR_S,
                                   (mana * DESCANSADO - mana_) / mana / MANA_POR_S, 0.0});
        // The walk is already on the clock, so only the difference is added: a break costs 5
        // seconds in place of 4, and then the sitting.
        agora_ += ESPERA_MS - CAMINHO_MS + s * 1000;
        vida_ = std::min(vida, vida_ + vida * VIDA_POR_S * s);
        mana_ = std::min(mana, mana_ + mana * MANA_POR_S * s);
    }
    m.dano_s = monstro_["hp"].real() / m.segundos;
    // Time for 200 kills, scaled to the experience of the level: 2 hours at 50 points a kill bring
    // 10000, so a level of 30000 takes 6 hours.
    m.horas_nivel = agora_ / 3600000 * RegrasCombate::xp_nivel(nivel_) / (monstro_["xp"].real() * LUTAS);
    return m;
}
