// Seals, the law of his heals, and what he does in every fight.
#include "cliente/jogo/classes/alquimista/alquimista.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

// ao_absorver and ao_quadro look up two of these skills by the same pair of strings, so a change
// to such a pair has to be made there as well.
Alquimista::Alquimista(Jogo& j) : Kit(j, {.magico = true}) {
    nome = "Alquimista";
    habilidade("transformacaoDirecional", &Alquimista::feixe, "transformacao");
    habilidade("circuloTransmutacao", &Alquimista::circulo, "circulo");
    habilidade("elixirCura", &Alquimista::gole, "elixirCura");
    habilidade("transformacaoCura", &Alquimista::sacrificio, "transfCura");
    habilidade("elixirVida", &Alquimista::elixir, "elixir");
    habilidade("poderAntigo", &Alquimista::poder, "poderAntigo");
    habilidade("barreiraProtetora", &Alquimista::redoma, "barreiraProt");
    habilidade("misturaAcida", &Alquimista::acida, "mistura");
    habilidade("misturaInstavel", &Alquimista::instavel, "misturaInst");
    habilidade("frascoNitrogenio", &Alquimista::gelado, "frasco");
    habilidade("fazerPocoes", &Alquimista::feira, "pocoes");
    habilidade("seloDistorcao", &Alquimista::tapete, "seloDist");
}

// All or nothing: with too few seals none is taken, and the caller goes on without the extra.
bool Alquimista::selo(std::string_view qual, double quantos) {
    const Valor b = jogo.buffs->tem_buff(qual);
    const double n = jogo.buffs->n(qual);
    if (b.nulo() || n < quantos) return false;
    // The time left is handed over again, so spending does not make the rest last longer: 5 seals
    // with 3000 ms to go become 3 seals with 3000 ms to go.
    jogo.buffs->marcar(qual, b["until"].real() - JS::agora(), n - quantos);
    return true;
}

// --- heals ---

double Alquimista::cura(const Uso& u, double fator) const {
    const double vida = base_de(u, u["curaBase60"], u["curaCoef"]);
    return std::max(1.0, JS::round(lei(vida) * fator));
}

double Alquimista::lei(double vida) const {
    // Balance helps a heal, unless the passive turns it round. With balanco 0.2 a heal of 100
    // becomes 120; with the passive and curaPorBalanco 0.5 it becomes 90, and it cannot fall below
    // 0.
    const double balanco = st("balanco");
    if (const auto p = passiva("vingancaAlquimista"))
        vida *= std::max(0.0, 1 - balanco * p["curaPorBalanco"]);
    else
        vida *= 1 + balanco;
    // His own life decides this, whoever the heal is meant for.
    if (const auto p = passiva("curaVidaBaixa");
        p && estado().character["hp"].real() < st("maxHp") * p["abaixo"])
        vida *= 1 + p["valor"];
    return vida;
}

// lei is not applied here: callers bring a number that is already worked out. Even the smallest
// heal gives 1, and each may wash something away.
void Alquimista::curar(double vida) {
    if (jogo.vida->morto) return;
    jogo.vida->curar(std::max(1.0, JS::round(vida)));
    dispersar();
}

// Healing washes one stack of something bad away.
void Alquimista::dispersar() {
    const auto p = passiva("dispersao");
    if (!p || JS::agora() < dispersa_em_) return;
    std::vector<Valor> ruins;
    for (const Valor& id : p.valor()["efeitos"].elementos())
        if (const Valor b = jogo.buffs->tem_buff(id.vista()); !b.nulo()) ruins.push_back(b);
    // The wait begins after this check, so a heal that finds nothing to wash away does not use it
    // up.
    if (ruins.empty()) return;
    dispersa_em_ = JS::agora() + p["cadaMs"];
    // A draw in three effects gives the index 0, 1 or 2; the smaller of the two keeps it inside
    // the list even if the product came out as 3.
    const Valor b =
        ruins[std::min(ruins.size() - 1, static_cast<size_t>(sorteio() * static_cast<double>(ruins.size())))];
    const std::string id = b["talentBuff"].texto("");
    // A record without stacks counts as one stack, so it goes altogether; three stacks become two.
    if (const double n = JS::ou(b["stacks"], 1.0) - 1; n > 0)
        b.por("stacks", n);
    else
        jogo.buffs->tirar_buff(id);
    jogo.buffs->icone(P() - Vec2(0, 70), id, "−1");
}

void Alquimista::aliados_curados(const Aliados& a, double vida) {
    if (!a.empty()) jogo.apoio->curar(a, JS::round(vida * jogo.apoio->cura_aliado_mult()), true);
}

// --- what he takes ---

double Alquimista::reduzir(double dano, const Ferida& f) {
    // Blows from nobody pass unchanged. The weakenings of the one who strikes multiply: 0.2 from
    // Supressao and 0.1 from the talent let 0.72 through, so 100 becomes 72. A weakened blow still
    // does at least 1.
    if (!f.de || dano <= 0) return dano;
    double passa = 1 - f.de->estados.valor(Estado::Supressao);
    if (f.de->estados[Estado::Reducao])
        passa *= 1 - de("transformacaoDirecional").talento("aplicarReducao")["reduz"];
    return passa < 1 ? std::max(1.0, JS::round(dano * passa)) : dano;
}

// What the glass dome holds heals a little. The number is that of level 60.
void Alquimista::ao_absorver(double) {
    if (redoma_ate_ <= JS::agora()) return;
    const auto t = jogo.habilidades->de("barreiraProtetora", "barreiraProt").talento("curandoFeridas");
    if (!t) return;
    // The talent's number shrinks with his life below that of level 60: a valor of 50 at 2000 of
    // 8000 life is 12.5 before lei. Without hp60 in the record the divisor is 1, and the cap then
    // leaves the number whole.
    const double hp60 = JS::ou(RegrasHab::spec(estado().character)["attributes"]["hp60"], 1.0);
    jogo.vida->curar(std::max(1.0, JS::round(lei(t["valor"] * std::min(1.0, st("maxHp") / hp60)))));
}

// The wait of the giving skill is shortened by the talent's surplus alone: with mult 1.5, a frame
// of 16 ms takes off 8 ms more. Frames count for 100 ms at most, so a long halt brings no leap.
void Alquimista::ao_quadro(double dt) {
    if (jogo.vida->morto) return;
    const double agora = JS::agora(), hp = estado().character["hp"].real();
    // At full life he is ready to give some away sooner.
    if (const Uso u = jogo.habilidades->de("transformacaoCura"))
        if (const auto t = u.talento("tranquilidade"); t && hp >= st("maxHp"))
            jogo.habilidades->adiantar(u.sk, std::min(100.0, dt * 1000) * (t["mult"] - 1));
    if (agora < chuva_em_) return;
    const Uso u = jogo.habilidades->de("fazerPocoes", "pocoes");
    const auto t = u.talento("diaChuvoso");
    if (!t || hp >= st("maxHp") * t["vidaAbaixo"]) return;
    // The wait begins when a flask is really laid, so being in good health does not use it up.
    chuva_em_ = agora + t["cadaMs"];
    iniciar(no_chao(u, P() + Vec2(jogo.jogador->facing == "left" ? -34 : 34, 8)));
}

// --- flasks in the air ---

// They turn over on their way, and are where they should be when the time is over.
Tarefa<void> Alquimista::arremessar(Uso u, std::string_view chave, PontoDeFx para, double vel_m,
                                    double alto) {
    const Vec2 de = mao(), fim = para().value_or(de);
    // The time is fixed by the distance at the throw. If the target moves, the flask flies faster
    // or slower but still arrives when the time is over.
    const double longe = de.distancia(fim), ms = std::max(120.0, longe / (vel_m * METRO) * 1000);
    // Short throws stay flat: 200 px rise by 60, while 400 px would rise by 120 and are held at
    // alto.
    const double sobe = std::min(alto, longe * 0.3);
    fx_de(u, chave, de,
          {.ms = 70,
           .dur = ms,
           .volta_em = 0,
           .camada = CamadaDeFx::FRENTE,
           .escala = 0.7,
           .cada = [=, ultimo = fim](Visual& v, double t) mutable {
               const double k = std::clamp(t / ms, 0.0, 1.0);
               // When the target no longer has a point, the flask goes on to the last one known.
               ultimo = para().value_or(ultimo);
               v.posicao = de + (ultimo - de) * k - Vec2(0, std::sin(PI * k) * sobe);
           }});
    // Waits as long as the flight takes, so whoever awaits this goes on at the landing.
    co_await espera_ms(ms);
}
