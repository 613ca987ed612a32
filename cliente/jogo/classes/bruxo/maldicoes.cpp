// What he wishes on somebody: a bolt of agony, a registered curse, a pact, and a mark that remembers.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/bruxo/bruxo.h"
#include "cliente/jogo/classes/bruxo/sentenca.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/medidas.h"

// --- bolt ---

Tarefa<void> Bruxo::seta(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    conjura(m->pos);
    const Voo v{.de = mao(), .m = m, .vel = u["velM"] * METRO, .parte = "SETA_VOO", .some = true};
    const Chegada c = co_await voar(v);
    // The bolt may not arrive, or may find its target gone or fallen; then it does not split
    // either.
    if (!c || !m || m->caido()) co_return;
    const double dano = acertar_seta(u, m, 1);
    // Only the first bolt gives life back; the split ones do not pass through here.
    if (const auto t = u.talento("bxSangria"); t && dano > 0) curar(dano * t["frac"]);
    const auto t = u.talento("bxFendida");
    if (!t) co_return;
    // The split bolts start where the first one struck, and do so even if it did no damage. They
    // cannot split again, because the splitting is done here and not in acertar_seta.
    for (const Alvo& outro : vizinhos(m, t["raioM"], t["alvos"])) iniciar(fendida(u, c.onde, outro));
}

Tarefa<void> Bruxo::fendida(Uso u, Vec2 de, Alvo m) {
    const Voo v{.de = de, .m = m, .vel = u["velM"] * METRO, .parte = "SETA_VOO", .some = true, .escala = 0.7};
    const Chegada c = co_await voar(v);
    // The strength is the talent's fator, handed on to the same blow that the first bolt uses.
    if (c && m) acertar_seta(u, m, u.talento("bxFendida")["fator"]);
}

// The blow shared by the first bolt and the split ones. Agony follows only a blow that did damage,
// and the damage goes back to seta, which reckons the life for bxSangria from it.
double Bruxo::acertar_seta(const Uso& u, const Alvo& m, double fator) {
    fx("SETA_IMPACTO", m->meio(), {.ms = 50, .segue = segue(m)});
    const double dano = bater(u, m, fator);
    if (dano > 0) agonia(m, u["agoniaN"] + u.soma("bxAgoniaMais", "n"), u["agoniaMs"]);
    return dano;
}

// --- curse ---

namespace {
constexpr double ESPALHA_M = 4;  // where neither skill nor talent says how far
}

Tarefa<void> Bruxo::maldicao(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    conjura(m->pos);
    som().efeito("SFX_MAGIA_SOMBRIA");
    const double ms = u["agoniaMs"] + u.soma("bxDuracaoMais", "ms");
    std::vector<Alvo> todos{m};
    const Valor& base = u.bloco()["espalhaBase"];
    const auto t = u.talento("bxEspalha");
    // The wider of the two reaches counts, but the numbers of neighbours add up: 5 m and 7 m give
    // 7 m, while 1 and 2 targets give 3. ESPALHA_M steps in when both reaches are 0.
    const double raio = std::max(base["raioM"].real(), t["raioM"]);
    for (const Alvo& outro : vizinhos(m, raio > 0 ? raio : ESPALHA_M, base["alvos"].real() + t["alvos"])) {
        passar_adiante(m, outro);
        todos.push_back(outro);
    }
    for (const Alvo& dele : todos) {
        // Asked for each one, the first target included, since some may have fallen or gone by
        // now.
        if (!dele || dele->caido()) continue;
        fx("MALDICAO", dele->pos, {.ms = 70, .segue = segue(dele, 0), .ancora = Vec2(0.5, 0.7857)});
        // Must be read before agonia adds to it. Only the chosen target can be renewed, with
        // renovaMais; a neighbour gets the full agoniaN even if it had agony before.
        const bool renova = dele == m && dele->estados[Estado::Agonia] > 0;
        agonia(dele, renova ? u["renovaMais"] : u["agoniaN"], ms);
        mandinga(dele, u["mandingaMs"]);
        if (const auto t = u.talento("bxFraqueza"))
            jogo.buffs->aplicar(dele, Estado::Fraqueza, t["ms"], t["n"]);
        // Written over whatever sentence the monster carried. Its end is a moment on the clock,
        // not a length, and lasts as long as the agony unless the talent names a time.
        if (const auto t = u.talento("bxSentenca"))
            dele->lembrar<Sentenca>() = {JS::agora() + t.ou("ms", ms), t["vida"], t["mult"]};
    }
}

// --- pact ---

Tarefa<void> Bruxo::pacto(Uso u) {
    conjura(P() + frente() * METRO, true);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx("PACTO", P(), {.ms = 70, .segue = eu({0, -20})});
    // The life is read before the price is taken, because the price is measured against it.
    const double ms = u["ms"] + u.soma("bxDuracaoMais", "ms"), hp = estado().character["hp"].real();
    // An imp that is already on its way out does not count.
    const bool servo_paga = diabrete_ && !diabrete_->indo && de("bxServo").talento("bxLaco");
    const double frac = u.talento("bxCustoVida").ou("frac", u["vidaFrac"]);
    // The price may not kill him: with 30 life left, 500 at most and a share of 0.1, the 50 asked
    // become 29. At 1 life it is 0.
    const double custo = servo_paga ? 0 : std::max(0.0, std::min(hp - 1, JS::round(st("maxHp") * frac)));
    if (custo > 0) {
        jogo.vida->gastar_vida(custo);
        texto(P() - Vec2(0, 60), "-" + texto_de_numero(custo), "#ff6a85");
    }
    // The mark may come back null, and then there is nothing to write the extra agony on.
    if (Valor b = jogo.buffs->marcar("pactoSangue", ms, 1, u.sk["name"].vista()); !b.nulo())
        b.por("agoniaMais", u["agoniaMais"]);
    jogo.buffs->talent_buff("forca", ms, u["forcaN"]);
    almas_.mudar(u["almas"]);
    if (const auto t = u.talento("bxMana")) {
        dar_mana(t["frac"]);
        texto(P() - Vec2(0, 76), frase("+%d mana", JS::round(st("maxMana") * t["frac"])), "#8cc2ff");
    }
    // Given whether he paid with life or not.
    if (const auto p = passiva("bxPelePalida")) jogo.barreira->dar(JS::round(st("maxHp") * p["frac"]));
    if (const auto t = u.talento("bxPartilhado"))
        jogo.apoio->buff(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO), "forca", t["ms"]);
    const auto juros = u.talento("bxJuros");
    // Without a price there is nothing to return. Otherwise the task sleeps until the pact is
    // over: 40 life paid and a frac of 0.5 bring 20 back, if he still lives.
    if (!juros || custo <= 0) co_return;
    co_await espera_ms(ms);
    if (!jogo.vida->morto) curar(custo * juros["frac"]);
}

// --- mark of ruin ---

namespace {
// Kept on the monster itself: the number of the mark laid on it last, by which ruina learns
// whether it has been replaced.
struct Marcado {
    int qual = 0;
};
}  // namespace

Tarefa<void> Bruxo::marca(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    conjura(m->pos, true);
    som().efeito("SFX_MAGIA_SOMBRIA");
    // Runs apart, as eclipse and the chain at the end of ruina also start it.
    iniciar(ruina(u, m));
}

// It remembers what the marked one loses, whoever takes it, and gives a share of that back at once. A new
// mark on the same monster takes the place of the old one.
Tarefa<void> Bruxo::ruina(Uso u, Alvo m) {
    // Lasts at least two seconds, whatever the numbers say.
    const double ms = std::max(2000.0, u["ms"] + u.soma("bxDuracaoMais", "ms"));
    const int esta = ++marcas_;
    // From here on an older mark on this monster no longer finds its own number. If 7 lies there
    // and 8 comes, the task of 7 ends without exploding.
    m->lembrar<Marcado>().qual = esta;
    m->estados.por(Estado::MarcaRuina, ms);
    // Holds m and the number by value, because the picture below goes on asking after this line is
    // long past.
    const auto corre = [m, esta] { return m && !m->caido() && m->lembrar<Marcado>().qual == esta; };
    const Vec2 sobre_os_sinais(0, -58);
    fx("MARCA_SURGE", m->cabeca(),
       {.ms = 60, .segue = segue(m, 1), .desloca = sobre_os_sinais, .camada = CamadaDeFx::FRENTE});
    fx("MARCA_OLHO", m->cabeca(),
       {.ms = 110,
        .enquanto = [corre, ate = JS::agora() + ms] { return corre() && JS::agora() < ate; },
        .atraso = 300,
        .segue = segue(m, 1),
        .desloca = sobre_os_sinais,
        .camada = CamadaDeFx::FRENTE});
    double guardado = 0, antes = m->hp;
    for (const double ate = JS::agora() + ms; JS::agora() < ate && corre(); co_await proximo_quadro())
        guardado += std::max(0.0, antes - m->hp), antes = m->hp;
    // Another mark took its place, or it went out of sight as it was.
    if (m->lembrar<Marcado>().qual != esta || (!m && m->hp > 0)) co_return;
    // The loop stops as soon as the monster falls, so its last loss is added here. Life below zero
    // counts as zero: from 50 to -30 adds 50, not 80.
    guardado += std::max(0.0, antes - std::max(0.0, m->hp));
    m->estados.tirar(Estado::MarcaRuina);
    const Vec2 onde = m->pos;
    const double raio = u.raio();
    fx("MARCA_EXPLOSAO", onde, {.ms = 55, .linha = onde.y + 1, .raio = raio});
    som().efeito("attack_heavy");
    tremer(140, 0.004);
    const double guarda = u.talento("bxGuarda").ou("frac", u["guardaFrac"]);
    // What was stored becomes a multiplier of the plain blow: 400 stored, a share of 0.25 and a
    // raw blow of 200 give 1.5. The floor of 1 keeps the division from a zero.
    const double fator = (1 + guardado * guarda / std::max(1.0, raw(u))) * senhor();
    double acertados = 0;
    // The chain needs a death: the marked one before the blast, or someone struck by it.
    bool caiu = !m || m->caido();
    for (const Alvo& dele : vivos(onde, raio)) {
        if (bater(u, dele, fator, {.cor = "#ff6a85"}) > 0) ++acertados;
        caiu = caiu || !dele || dele->caido();
    }
    if (const auto t = u.talento("bxAlmasPorAlvo"); t && acertados > 0)
        almas_.mudar(std::min(t["max"], acertados));
    const auto t = u.talento("bxCadeia");
    if (!t || !caiu) co_return;
    for (const Alvo& outro : perto(onde, t["raioM"] * METRO, m)) {
        // Skips those already marked, so that their running mark is not replaced. The break lets
        // one new mark out, and that one may pass on again in its turn.
        if (outro->estados[Estado::MarcaRuina] > 0) continue;
        iniciar(ruina(u, outro));
        break;
    }
}
