// Sap, and the laws of his heals.
#include "cliente/jogo/classes/druida/druida.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"

// The cap and the decay times are lambdas, so they are read when needed and follow changes in
// passives and class data. They hold this, so the object has to stay where it was built.
Druida::Druida(Jogo& j)
    : Kit(j,
          {.bloco = "dr", .classe = "druida", .arte = "FX_CUSTOM_DRUIDA_", .magico = true, .reacoes = true}),
      seiva_(j, {.buff = "seiva",
                 .max = [this] { return passiva("drSeivaMax").ou("max", classe()["seiva"]["max"].real()); },
                 .cai_depois_ms = [this] { return classe()["seiva"]["caiDepoisMs"].real(); },
                 .cai_cada_ms = [this] { return classe()["seiva"]["caiCadaMs"].real(); },
                 .ganhou =
                     [this] {
                         fx("SEIVA_GANHA", P(), {.segue = eu({0, -16})});
                     },
                 .encheu =
                     [this] {
                         fx("SEIVA_CHEIA", P(), {.segue = eu({0, -16})});
                     },
                 .anuncia = Recurso::Anuncia::CADA_UM}) {
    nome = "Druida";
    habilidade("drEspinhos", &Druida::espinhos);
    habilidade("drRejuvenescer", &Druida::rejuvenescer);
    habilidade("drBencao", &Druida::bencao);
    habilidade("drRaizes", &Druida::raizes);
    habilidade("drChuva", &Druida::chuva);
    habilidade("drUrso", &Druida::urso);
    habilidade("drCasca", &Druida::casca);
    habilidade("drEnxame", &Druida::enxame);
    habilidade("drFuria", &Druida::furia);
    habilidade("drFlorescer", &Druida::florescer);
    habilidade("drCiclo", &Druida::ciclo);
    habilidade("drTempestade", &Druida::tempestade);
}

// --- damage ---

double Druida::dano_mult(bool de_skill) const {
    // The bonuses multiply: furia_ 0.2 with 5 sap at porSeiva 0.02 gives 1.2 * 1.1 = 1.32. Sap is
    // read at the moment of the call, so a skill that drinks it first strikes without that part.
    if (!ativo()) return 1;
    double f = furia_ate_ > JS::agora() ? 1 + furia_ : 1;
    if (const auto p = passiva("drSeivaFervente")) f *= 1 + seiva_.n() * p["porSeiva"];
    if (de_skill)
        if (const auto p = passiva("drGuardiao"); p && seiva_.cheio()) f *= 1 + p["valor"];
    return f;
}
double Druida::fator_do_kit(const Uso&) const { return dano_mult(true); }

double Druida::ao_bater(const Uso&, const Alvo&, Golpe& g) {
    // Only white is replaced, so a blow that came with its own colour keeps it. Returning 1 leaves
    // the damage as it was.
    if (g.cor == BRANCO) g.cor = "#9dff8a";
    return 1;
}
void Druida::acertou(const Uso&, const Alvo&, double, const Golpe&) { seiva_.lutou(); }

// --- heals ---

double Druida::cura(const Uso& u, double fator) const {
    double f = 1 + passiva("drMaosVerdes")["cura"];
    if (const auto p = passiva("drGuardiao"); p && seiva_.cheio()) f *= 1 + p["valor"];
    return base(u, fator) * f;
}

double Druida::curar_eu(double quanto, bool quieto) {
    if (jogo.vida->morto) return 0;
    const double agora = JS::agora();
    const double casca = casca_ate_ > agora ? de("drCasca").talento("drCascaCura")["valor"] : 0;
    const auto natural = passiva("drCicloNatural");
    // Measured before the heal, which could otherwise lift him over the threshold and hide that he
    // was weak.
    const bool fraco = estado().character["hp"].real() < st("maxHp") * natural["vida"];
    // Bonuses multiply and the result is rounded: 100 with 0.1 received and 0.2 from bark gives
    // 132. Even a tiny heal is worth at least 1.
    const double ganho =
        jogo.vida->curar(std::max(1.0, JS::round(quanto * (1 + st("curaRecebida")) * (1 + casca))));
    // Has its own cooldown and ignores quieto, so silent heals can set it off too.
    if (fraco && natural && agora >= natural_em_) {
        natural_em_ = agora + natural["cdMs"];
        seiva_.mudar(natural["n"]);
    }
    // Heals that come in quick ticks pay sap only once per porCuraCadaMs. Quiet ones pay none and
    // don't start the wait.
    if (!quieto && agora >= seiva_cura_em_) {
        seiva_cura_em_ = agora + classe()["seiva"]["porCuraCadaMs"].real();
        seiva_.mudar(classe()["seiva"]["porCura"].real(), false);
    }
    return ganho;
}

void Druida::ganho_uso(const Uso& u, double base) {
    double n = base + u.soma("drSeivaMais", "n");
    // The fury bonus is for skills with a coefficient above zero, so casts without one don't earn
    // it.
    if (furia_ate_ > JS::agora() && u.geral("coefficient") > 0)
        n += de("drFuria").talento("drFuriaSeiva")["n"];
    seiva_.mudar(n);
}

// Heals him and the allies in reach and returns how many that was. A cast that heals in several
// ticks passes the same usos each time, so each one gets the barrier once; without a set nobody
// gets it.
int Druida::curar_area(const Uso& u, Vec2 onde, double raio, double quanto, Usos* usos) {
    int n = 0;
    const auto barreira = u.talento("drBarreira");
    if (P().distancia(onde) <= raio && !jogo.vida->morto) {
        const auto fraco = u.talento("drVidaBaixa");
        // Read before healing, and for him alone: allies get no extra for low life.
        const bool pouca = fraco && estado().character["hp"].real() < st("maxHp") * fraco["vida"];
        curar_eu(quanto * (pouca ? fraco["mult"] : 1));
        cura_vista(P());
        // The insert comes last in the test, so he is marked as served only when a barrier is
        // really given.
        if (barreira && usos && usos->insert("eu").second) jogo.barreira->dar(st("maxHp") * barreira["pct"]);
        ++n;
    }
    const Aliados todos = jogo.apoio->aliados_lista(onde, raio);
    jogo.apoio->curar(todos, quanto * jogo.apoio->cura_aliado_mult());
    Aliados novos;
    for (const Aliado& a : todos) {
        cura_vista(a.pos);
        if (barreira && usos && usos->insert(a.jid).second) novos.push_back(a);
    }
    jogo.apoio->barreira(novos, barreira["pct"], barreira["ms"]);
    return n + static_cast<int>(todos.size());
}

// --- frames ---

void Druida::ao_quadro(double) {
    // While the class isn't active neither the sap nor the bear is looked after here.
    if (!ativo()) return;
    seiva_.quadro();
    if (jogo.vida->morto && urso_) urso_->sumir();
}

// --- to see ---

void Druida::gesto(Vec2 onde) {
    golpear(onde);
    fx("MAO", mao(), {.ms = 45, .camada = CamadaDeFx::FRENTE, .escala = 0.5});
}

// Draws one half behind and one before, so the target stands inside the effect. fim is dropped for
// the second half, or the callback would run twice.
void Druida::dois(std::string_view parte, Vec2 onde, OpcoesDeFx o) const {
    o.camada = CamadaDeFx::ATRAS;
    fx(std::string(parte) + "_TRAS", onde, o);
    o.camada = CamadaDeFx::EM_PE, o.fim = nullptr;
    fx(std::string(parte) + "_FRENTE", onde, o);
}

// o is a copy, so segue can be rewritten for each person without touching the caller's options.
void Druida::em_todos(const Aliados& a, std::string_view parte, Vec2 desloca, OpcoesDeFx o) const {
    o.segue = eu(desloca);
    fx(parte, P(), o);
    for (const Aliado& quem : a) {
        o.segue = segue(quem, desloca);
        fx(parte, quem.pos, o);
    }
}

void Druida::cura_vista(Vec2 onde) const { fx("CURA", onde, {.ms = 75, .escala = 0.7, .alfa = 0.8}); }

void Druida::presa_em_raizes(const Alvo& m, double ms) const {
    dois("RAIZ", m->pos,
         {.ms = 80,
          .dur = ms,
          .volta_em = 5,
          .some = 300,
          .segue = segue(m, 0),
          .fica = false,
          .escala = 0.7});
}
