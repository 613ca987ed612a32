// What ties monsters to him or to the ground: the drain's thread, hands of shadow, and a howl.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/bruxo/amarras.h"
#include "cliente/jogo/classes/bruxo/bruxo.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

// --- drain ---

Tarefa<void> Bruxo::dreno(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    // The number of this cast. A later drain raises the member, and the older loop sees the
    // difference after its next wait and ends without a message.
    const int este = ++dreno_;
    const double cada = u["tickMs"], ms = u["ticks"] * cada;
    // The talent's reach replaces the usual one; it is not added to it.
    const double longe = u.talento("bxFioFirme").ou("m", u["rompeM"]) * METRO;
    // A soul is welcome but not needed: without one the drain runs the same and merely lacks the
    // "almaCura" share.
    const bool com_alma = almas_.gastar(1) > 0;
    std::vector<Alvo> alvos{m};
    if (const auto t = u.talento("bxDividido"))
        for (const Alvo& outro : vizinhos(m, t["raioM"], 1)) alvos.push_back(outro);
    conjura(m->pos, true);
    som().efeito("SFX_MAGIA_SOMBRIA");
    const auto anda = u.talento("bxAndar");
    // Lives as long as the coroutine. Without the talent the speed is 0, so he stands still until
    // the drain ends, however it ends.
    const auto preso = jogo.jogador->passos.segurar(anda ? anda["vel"] : 0);
    Efeitos::barra_lancar(jogo, ms);
    // Gone with this task, whatever ends it: the pictures end too.
    const auto vivo = std::make_shared<bool>(true);
    // The pictures hold only a weak pointer. A shared one would keep the flag alive by itself, and
    // they would never see the end.
    const auto corre = [w = std::weak_ptr(vivo)] { return !w.expired(); };
    fx("DRENO_AURA", P(), {.ms = 90, .enquanto = corre, .segue = eu({0, -50})});
    for (const Alvo& dele : alvos)
        Amarras::fio(
            jogo, segue(dele), [this] { return std::optional(mao()); }, corre);
    const auto acabou = [&](const char* por) {
        jogo.dizer(std::string(u.sk["name"].vista()) + ": " + por + ".");
    };
    // The bonuses are added together before they multiply: 0.5 with a soul of 0.4 and a talent of
    // 0.1 heals 0.5 * 1.5 = 0.75 of the damage.
    const double cura = u["curaFrac"] * (1 + (com_alma ? u["almaCura"] : 0) + u.soma("bxCuraMais", "valor"));
    for (int i = 0; i < u["ticks"]; ++i) {
        // The wait comes first, so six ticks of 500 ms hurt from 500 to 3000 and the last falls as
        // the cast bar runs out.
        co_await espera_ms(cada);
        if (dreno_ != este) co_return;
        if (jogo.vida->morto || jogo.buffs->sofre("atordoamento")) {
            acabou("interrompido");
            co_return;
        }
        double total = 0;
        bool algum = false;
        for (const Alvo& dele : alvos) {
            // Tested on each tick. One who is too far is merely passed over and counts again on
            // coming back, as long as the thread still holds another.
            if (!dele || dele->caido() || dele->pos.distancia(P()) > longe) continue;
            algum = true;
            total += bater(u, dele);
            if (const auto t = u.talento("bxVeias")) agonia(dele, 1, t["ms"]);
        }
        if (!algum) {
            // A first target that died is no broken thread, so the message is kept for one that is
            // still alive.
            if (m && !m->caido()) acabou("o fio rompeu");
            co_return;
        }
        // curar heals at least 1 even for 0, so a tick without damage must not get there.
        if (total <= 0) continue;
        const double sobra = curar(total * cura);
        // What the heal could not use becomes a barrier, if it comes to at least 1.
        if (u.talento("bxSobraBarreira") && sobra >= 1) jogo.barreira->dar(JS::round(sobra));
    }
}

// --- shackles ---

Tarefa<void> Bruxo::grilhoes(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), raiz = u["raizMs"] + u.soma("bxRaizMais", "ms");
    conjura(onde);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx("GRILHOES_ABRE", onde, {.ms = 63, .camada = CamadaDeFx::CHAO, .raio = raio});
    co_await espera_ms(380);
    // Looked up after the 380 ms in which the rune opens, so there is time to step out. The same
    // list is used for the picture and for the blows.
    const auto alvos = vivos(onde, raio);
    // The picture outlasts the root by 500 ms. The floor of 1200 keeps it long enough for the
    // hands to rise, grip and sink even when the root is short.
    Amarras::grilhoes(jogo, onde, raio, std::max(1200.0, raiz + 500), alvos);
    tremer(120, 0.003);
    // The complaint needs both to fail: no monster in the circle and no hit on the PvP side, which
    // is asked only when the circle is empty.
    if (alvos.empty() && !jogo.pvp->acerta(u))
        jogo.negar(std::string(u.sk["name"].vista()) + ": nenhum inimigo na área.");
    for (const Alvo& m : alvos) {
        if (const auto t = u.talento("bxPuxa")) puxar(m, onde, t["m"] * METRO);
        const auto contra = u.talento("bxContraAgonia");
        // Agony is read before the blow lands, so the bonus goes by what the target already
        // carried.
        bater(u, m, contra && m->estados[Estado::Agonia] > 0 ? 1 + contra["valor"] : 1);
        // The blow may have killed it, and the states below are meant for the living.
        if (!m || m->caido()) continue;
        jogo.buffs->aplicar(m, Estado::Enraizado, raiz);
        jogo.buffs->aplicar(m, Estado::Correntes, u["correntesMs"]);
        if (const auto t = u.talento("bxSangra")) jogo.buffs->sangrar(m, t["n"], t["ms"]);
        if (const auto t = u.talento("bxSilencia")) jogo.buffs->aplicar(m, Estado::Silenciamento, t["ms"]);
    }
}

// --- howl ---

Tarefa<void> Bruxo::uivo(Uso u) {
    const double raio = u.raio(), medo = u["medoMs"] + u.soma("bxMedoMais", "ms");
    conjura(P() + frente() * METRO);
    som().efeito("SFX_VOZ_LYCAN");
    tremer(180, 0.004);
    fx("UIVO_GRITO", P(), {.ms = 90, .segue = eu({0, -15}), .camada = CamadaDeFx::FRENTE});
    fx("UIVO_ONDA", P(), {.ms = 75, .camada = CamadaDeFx::CHAO, .raio = raio});
    // A howl with no damage type or no raw damage skips the blow, but fear and weakness are still
    // laid on those in the circle.
    const bool fere = u.sk["damageType"].vista() != "nenhum" && raw(u) > 0;
    for (const Alvo& m : vivos(P(), raio)) {
        if (fere) bater(u, m);
        if (!m || m->caido()) continue;
        jogo.buffs->aplicar(m, Estado::Medo, medo);
        jogo.buffs->aplicar(m, Estado::Fraqueza, u["fraqMs"], u["fraqN"]);
        if (const auto t = u.talento("bxSilencia")) jogo.buffs->aplicar(m, Estado::Silenciamento, t["ms"]);
        if (const auto t = u.talento("bxTerror"))
            jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t["ms"], t["n"]);
    }
    // Does not depend on anyone having been caught. Haste and vanishing get the same time.
    if (const auto t = u.talento("bxFuga")) {
        jogo.buffs->talent_buff("pressa", t["ms"], 2);
        jogo.furtividade->sumir(t["ms"], u.sk["id"]);
        jogo.buffs->icone(P() - Vec2(0, 46), "invisibilidade", {}, "Invisibilidade");
    }
    co_return;
}
