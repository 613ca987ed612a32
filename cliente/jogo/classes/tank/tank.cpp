// The charges, and the Égide that lets them go.
#include "cliente/jogo/classes/tank/tank.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

// In their last 5 seconds the small shields blink; one turn around him takes 5.6 seconds.
constexpr double PISCA_MS = 5000, GIRO_MS = 5600;

}  // namespace

Tank::Tank(Jogo& j) : Kit(j, {}) {
    nome = "Tank";
    habilidade("egide", &Tank::soltar, "egide");
    habilidade("provocacao", &Tank::provocacao, "provocacao");
    habilidade("trovao", &Tank::trovao, "trovao");
    habilidade("lancarEscudo", &Tank::lancar_escudo, "lancarEscudo");
    habilidade("barreiraLaminas", &Tank::barreira_laminas, "barreiraLaminas");
    habilidade("ataqueColossal", &Tank::ataque_colossal, "ataqueColossal");
    habilidade("iraGladiador", &Tank::ira_gladiador, "iraGladiador");
    habilidade("armaduraViva", &Tank::armadura_viva, "armaduraViva");
    habilidade("defensores", &Tank::defensores, "defensores");
    habilidade("arsenalCelestial", &Tank::arsenal, "arsenal");
}

// An empty Alvo tells the caller to stop, and by then the player has already been given the
// refusal.
Alvo Tank::alvo_ou_nada(const Uso& u) const {
    const Alvo m = alvo();
    if (m && !m->caido()) return m;
    jogo.negar(frase("%s: o alvo já caiu.", u.sk["name"]));
    return {};
}

// --- charges: they stand in the record by the skill's name, and lapse together ---

Uso Tank::egide() const { return jogo.habilidades->de("egide", "egide"); }

// Lapsed charges stay in the record and merely read as zero once cargasAte has passed, so the raw
// count under "cargas" must not be used without this check. A character without the skill has
// none.
double Tank::cargas() const {
    const Uso e = egide();
    if (!e) return 0;
    const Valor& ch = estado().character;
    const std::string nome = e.sk["name"].texto();
    return ch["cargasAte"][nome].real() > JS::agora() ? ch["cargas"][nome].real() : 0;
}

// Makes no check for the skill, so the caller must know that it is there: ganhar tests it, and
// soltar_cargas comes here only with a count above zero, which implies it.
void Tank::por_cargas(double n, double ms) {
    const Uso e = egide();
    const Valor& ch = estado().character;
    const std::string nome = e.sk["name"].texto();
    ch.dic_em("cargas").por(nome, n);
    // One end for all charges: with ms at 10000, a charge gained at 4000 moves the end of every
    // earlier one from 10000 to 14000. An ms of 0 ends them at once.
    ch.dic_em("cargasAte").por(nome, JS::agora() + ms);
    jogo.buffs->marcar("egide", ms, n);
    mostrar_cargas();
}

void Tank::ganhar(double ms) {
    const Uso e = egide();
    if (!e) return;
    // At the cap the count stands still but the time is still renewed: with maxCargas 5 and 5
    // held, min(5, 6) gives 5.
    const double n = std::min(e["maxCargas"], cargas() + 1);
    por_cargas(n, ms > 0 ? ms : e["cargaMs"]);
    const Ator* a = jogo.jogador->ator;
    const Vec2 cabeca(0, -(a ? a->altura() : 40) - 8);
    fx_de(e, "fxCargaFrames", P() + cabeca, {.segue = eu(cabeca)});
    jogo.buffs->icone(P() + cabeca - Vec2(0, 26), "egide", frase("×%s", n));
    if (const auto t = e.talento("buffAoGanharCarga"); t && sorteio() < t["chance"])
        jogo.buffs->talent_buff(t.valor()["buff"].vista(), t["duracaoMs"], t["mult"]);
}

// One small shield for each; they blink before they go.
void Tank::mostrar_cargas() {
    // orbita_ keeps a second ring from starting over the first. The ring lives until the flag
    // falls, which ao_quadro sees to; the count is handed over as a function so that it can change
    // without a restart.
    if (orbita_ || cargas() <= 0) return;
    orbita_ = true;
    const auto resta = [this] {
        return egide() ? jogo.buffs->tem_buff("egide")["until"].real() - JS::agora() : 0;
    };
    Fx::roda(
        jogo,
        {.quadros = {egide().sk["fxCargaIcone"].texto()},
         .quantos = [this] { return static_cast<int>(cargas()); },
         .raios = {20, 8},
         .volta_ms = GIRO_MS,
         .escala = 0.25,
         .alfa = [resta] { return resta() < PISCA_MS && std::fmod(JS::agora(), 300) < 150 ? 0.4 : 1.0; }},
        eu({0, -12}), [this] { return orbita_; });
}

double Tank::mult_raw(const Valor&) {
    const double n = cargas();
    return n > 0 ? std::max(0.1, 1 - n * egide()["reducaoCausado"]) : 1;
}

// The less life he has left, the less it hurts.
double Tank::sem_dor() const {
    const auto p = passiva("negacaoDor");
    if (!p) return 0;
    const double max = p["max"];
    // With max 0.3 and a quarter of his life left, this gives 0.3 * 0.75 = 0.225. The clamp holds
    // it at 0 should his life stand above maxHp.
    return std::clamp(max * (1 - estado().character["hp"].real() / std::max(1.0, st("maxHp"))), 0.0, max);
}

double Tank::reduzir(double dano, const Ferida& f) {
    // Comes first, so that what is thrown back is reckoned from the blow before his own
    // reductions.
    devolver(dano, f);
    const double n = cargas(), dor = sem_dor();
    const Uso e = n > 0 ? egide() : Uso();
    // Charges can take off nine tenths at most. The two reductions then multiply: 200 with three
    // charges at 0.05 and a dor of 0.2 becomes 200 * 0.85 * 0.8 = 136.
    const double r = std::min(0.9, n * (e["reducaoRecebido"] + e.soma("reducaoPorCarga", "valor")));
    return r > 0 || dor > 0 ? std::max(1.0, JS::round(dano * (1 - r) * (1 - dor))) : dano;
}

void Tank::ao_bloquear() {
    ganhar();
    const Valor& ch = estado().character;
    // Every skill of his spec is asked, since the talent may sit on several; those whose sum is 0
    // are left alone.
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos())
        if (const double ms = RegrasHab::talento_soma(ch, sk, "recargaAoBloquear", "ms"); ms > 0)
            jogo.habilidades->adiantar(sk, ms);
}

void Tank::ao_apanhar() {
    const Uso e = egide();
    if (const auto t = e.talento("recargaAoApanhar"); t && sorteio() < t["chance"])
        jogo.habilidades->adiantar(e.sk, t["ms"]);
}

void Tank::ao_quadro(double) {
    const double agora = JS::agora();
    // Once he is more than 3 away from the centre of the zone the flag falls, and coming back does
    // not raise it; only a new cast does.
    if (defesa_.parado && P().distancia(defesa_.onde) > 3) defesa_.parado = false;
    oferecer_protecao(false);
    girar_laminas();
    // Goes before the restart below: the old ring is let go when the charges lapse, and a new one
    // can begin when the next charge comes.
    if (orbita_ && cargas() <= 0) orbita_ = false;
    if (!orbita_) mostrar_cargas();
    const auto t = egide().talento("cargaACada");
    if (!t) {
        carga_em_ = 0;
    } else if (carga_em_ == 0 || agora >= carga_em_) {
        // The exchange returns the old time, and 0 means that the clock was not yet running. With
        // ms 6000 and a first frame at 1000, nothing is gained until 7000, then again about every
        // 6 seconds.
        if (std::exchange(carga_em_, agora + t["ms"]) > 0) ganhar();
    }
}

// --- the Égide ---

Tarefa<void> Tank::soltar(Uso u) {
    // A broken cast leaves the charges as they were.
    const bool pronto = co_await conjurar(u);
    if (pronto) soltar_cargas(u);
}

void Tank::soltar_cargas(const Uso& u) {
    // Read before they are cleared, for the talent and the barrier below both depend on the count.
    const double n = cargas();
    if (n > 0) por_cargas(0, 0);
    if (const auto t = u.talento("recargaComCargas"); t && n >= t["cargas"]) {
        jogo.habilidades->adiantar(u.sk, t["ms"]);
        texto(P() - Vec2(0, 80), frase("Muralha Pronta −%s s", t["ms"] / 1000), "#ffe08a");
    }
    // Without charges the skill still works as if he had one: 0 becomes 1, 3 stays 3. With maxHp
    // 1000 and 0.05 for each, three charges make a barrier of 150.
    const double vezes = std::clamp(n, 1.0, u["maxCargas"]);
    jogo.barreira->dar(
        st("maxHp") * u["barreiraHpPorAcumulo"] * vezes, u["barreiraMs"],
        {.nome = vezes > 1 ? frase("Barreira ×%s", vezes) : "Barreira", .quebra = u.sk, .troca = true});
    golpear(P() + frente() * METRO);
    const double raio = u.raio();
    Fx::desenho(jogo, P(), 320,
                [raio](Pintor& p, double t) {
                    for (const double k : {0.0, 6.0})
                        Fx::anel(p, {}, Vec2(raio - k, (raio - k) * 0.6) * t, Cor("#ffe08a").com_alfa(1 - t));
                },
                {.camada = CamadaDeFx::CHAO});
    tremer(140, 0.004);
    for (const Alvo& m : vivos(P(), raio)) bater(u, m, 1, {.cor = "#ffe08a"});
    const auto p = passiva("sobProtecao");
    if (!p) return;
    const auto perto = jogo.apoio->aliados_lista(P(), p["raioM"] * METRO, static_cast<size_t>(p["aliados"]));
    if (perto.empty()) return;
    jogo.apoio->barreira(perto, p["pctVidaMax"], p["ms"]);
    texto(P() - Vec2(0, 94), frase("Escudo Compartilhado: %s %{aliado|aliados}", perto.size()), "#ffe08a");
}
