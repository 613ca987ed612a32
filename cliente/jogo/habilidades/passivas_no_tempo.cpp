// What passives gather, renew and clean as time goes by.
#include <algorithm>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/apoio_grupo.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/passivas_jogo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

// Runs once a frame from `ao_quadro`, which stops at once when he is dead or has an empty passive
// bar. `carregar` is the common clock of fire and darkness charges, `manto_gelado` raises the
// frost shield that blows wear down, and the others renew buffs or take ailments away. The counts
// in `chamas_`, `escuridao_` and `geada_` are what the rules go by; the buffs on display are
// marked anew from them. The rest is paced by `pronto`, so little happens on most frames.
constexpr double EM_PAZ_MS = 5000;

}  // namespace

void PassivasJogo::mostrar(const Cargas& c, std::string_view buff) const {
    // Charges do not run out by time, so the buff gets a very long one and the flag below.
    const Valor b = jogo_.buffs->marcar(buff, DIA_MS, c.n);
    if (!b.nulo()) b.por("semTempo", true);
    jogo_.vida->mudou.emitir();
}

void PassivasJogo::gastar_chama() {
    // Held at 0, so spending one too many cannot leave a debt for the next charge.
    chamas_.n = std::max(0.0, chamas_.n - 1);
    mostrar(chamas_, "escudoChamas");
}

// One more each time its clock comes round. Without the passive all of them go.
bool PassivasJogo::carregar(Cargas& c, const Efeito& p, std::string_view buff) {
    const double agora = JS::agora();
    if (!p) {
        // Shown just when there was something to lose; otherwise every frame without the passive
        // would emit a change.
        if (c.n > 0) c.n = 0, mostrar(c, buff);
        c.proxima = 0;
        return false;
    }
    // Zero means the clock stands still, so putting the passive on starts a wait and gives no
    // charge yet. With `cadaMs` 10000 at time 5000 the first comes at 15000.
    if (c.proxima == 0) c.proxima = agora + p["cadaMs"];
    if (agora < c.proxima) return false;
    // Counted from now and not from the moment it was due, so a long pause yields one charge and
    // not several.
    c.proxima = agora + p["cadaMs"];
    const double cheio = p["maxCargas"];
    if (c.n < cheio) c.n = std::min(cheio, c.n + 1), mostrar(c, buff);
    // Also true when the charges were already full, because `manto_igneo` cleans on this beat and
    // not on the gain.
    return true;
}

void PassivasJogo::ao_quadro(double) {
    if (estado().character["passBar"].vazio() || jogo_.vida->morto) return;
    const double agora = JS::agora();
    manto_igneo(agora);
    if (const auto p = passiva("presaFacil"); p && pronto("presaFacil", p["cadaMs"]))
        jogo_.buffs->talent_buff("coragemCacador", p["ms"]);
    manto_gelado(agora);
    // The first shot of every fight counts.
    if (jogo_.vida->em_paz(EM_PAZ_MS)) livre_em_.erase("primeiroDisparo");
    carregar(escuridao_, passiva("condutaSombria"), "escuridao");
    rastro_venenoso();
    ameaca_oculta(agora);
    tirar_um_mal();
    uniao();
    if (const auto p = passiva("ajudinha");
        p && estado().character["hp"].real() < estado().stats()["maxHp"].real() * p["vidaAbaixo"] &&
        pronto("ajudinha", p["cadaMs"]))
        jogo_.buffs->talent_buff("regeneracao", p["regenMs"]);
}

void PassivasJogo::manto_igneo(double) {
    const auto p = passiva("escudoChamas");
    if (!carregar(chamas_, p, "escudoChamas")) return;
    const Valor quais = p.valor()["purifica"].vazio()
                            ? lista({"silenciamento", "correntes", "mandinga", "corrosao"})
                            : p.valor()["purifica"];
    // The order of the list is the order of preference: the first ailment he has is taken, and the
    // return leaves the others for later beats.
    for (const Valor& id : quais.elementos()) {
        const Valor b = jogo_.buffs->tem_buff(id.vista());
        if (b.nulo()) continue;
        jogo_.buffs->tirar(id.vista());
        return acima(id.vista(), "✕", frase("Removeu %s", b["nome"]));
    }
}

void PassivasJogo::manto_gelado(double agora) {
    const auto p = passiva("escudoGelado");
    // The old shield is cleared before a new one can go up, also when the passive has left the
    // bar. One broken by blows has `ate` at 0 and is passed over.
    if (geada_.ate > 0 && (!p || agora >= geada_.ate)) geada_acaba();
    // Forgetting the wait lets the shield rise at once when the passive comes back.
    if (!p) return void(livre_em_.erase("escudoGelado"));
    if (!pronto("escudoGelado", p["cadaMs"])) return;
    const double ms = p["durMs"];
    // New points replace what is left. With 1000 life and `frac` 0.15, a shield worn down to 40
    // becomes 150 and not 190.
    geada_ = {JS::round(estado().stats()["maxHp"].real() * p["frac"]), agora + ms};
    jogo_.buffs->marcar("escudoGelado", ms, 1, "Couraça de Geada " + texto_de_numero(geada_.pontos));
    acima("escudoGelado", "+" + texto_de_numero(geada_.pontos), "Couraça de Geada");
    jogo_.vida->mudou.emitir();
}

void PassivasJogo::rastro_venenoso() {
    const auto p = passiva("rastroVenenoso");
    if (!p) return;
    const Vec2 eu = jogo_.jogador->centro();
    const bool ha = std::ranges::any_of(jogo_.monstros->mobs, [&](const Alvo& m) {
        return m && m->estados[Estado::Veneno] && m->pos.distancia(eu) <= p["raioM"] * METRO;
    });
    // Somebody poisoned has to be near before `pronto` is asked, or the wait would start for
    // nothing.
    if (ha && pronto("rastroVenenoso", p["cadaMs"])) jogo_.buffs->talent_buff("forca", p["forcaMs"]);
}

// As long as nothing has touched him he is furious and strong. Buffs that he owes to others stay his.
void PassivasJogo::ameaca_oculta(double agora) {
    const auto p = passiva("ameacaOculta");
    // False as well without the passive, so one path below ends the effect for a wound and for an
    // empty slot alike.
    const bool cheio = p && estado().character["hp"].real() >= estado().stats()["maxHp"].real();
    const Valor& buffs = estado().character["buffs"];
    if (!cheio) {
        // The exchange lets the cleaning run once, on the frame where it ends, and not on every
        // frame after.
        if (!std::exchange(ameaca_, false)) return;
        // Backwards, so that taking one out does not shift those still to be looked at.
        for (size_t i = buffs.tamanho(); i-- > 0;)
            if (JS::v(buffs[i]["ameaca"])) buffs.tirar_em(i);
        return;
    }
    if (!pronto("ameacaOculta", 500)) return;
    const double ms = p["renovaMs"], ate = agora + ms, n = p["forca"];
    ameaca_ = true;
    for (const auto& [id, quantos] : {std::pair{"furia", 1.0}, std::pair{"forca", n}}) {
        const Valor b = jogo_.buffs->tem_buff(id);
        // Marked anew when missing or too weak, and then flagged as belonging to this passive, so
        // the cleaning above finds it. The longer of both times is kept.
        if (b.nulo() || (JS::ou(b["stacks"], 1.0) < quantos)) {
            const Valor novo = jogo_.buffs->marcar(id, std::max(ms, b["until"].real() - agora), quantos);
            novo.por("ameaca", true);
        } else {
            // Strong enough already, so its time is just stretched and no flag is set. Strength
            // with 2 stacks from elsewhere, where `forca` asks for 1, therefore outlives the first
            // wound.
            b.por("until", std::max(b["until"].real(), ate));
        }
    }
}

void PassivasJogo::tirar_um_mal() {
    const auto p = passiva("removeDot");
    // The wait runs from each look, whether or not it finds anything to remove.
    if (!p || !pronto("removeDot", p["cadaMs"])) return;
    std::vector<Valor> tem;
    for (const Valor& id : p.valor()["efeitos"].elementos())
        if (const Valor b = jogo_.buffs->tem_buff(id.vista()); !b.nulo()) tem.push_back(b);
    if (tem.empty()) return;
    const Valor b = tem[sorte().qual(tem.size())];
    jogo_.buffs->tirar_buff(b["talentBuff"].vista());
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->centro() - Vec2(0, 54),
                            frase("Corpo Resiliente: −%s", b["nome"]), "#b8ffd0");
}

// Companions close by lend him some of their strength; he sees how many.
void PassivasJogo::uniao() {
    // The buff lasts three looks, so it does not flicker between them and fades by itself soon
    // after the passive is gone.
    constexpr double OLHA_MS = 500, DURA_MS = 1500;
    const auto p = passiva("uniao");
    if (!p || !pronto("uniao", OLHA_MS)) return;
    const auto n =
        static_cast<double>(jogo_.apoio->aliados_lista(jogo_.jogador->centro(), p["raioM"] * METRO).size());
    const Valor b = jogo_.buffs->marcar("uniao", DURA_MS, n);
    if (b.nulo()) return;
    // Grows with each companion up to a limit: three at 0.04 would be 0.12, but a maximum of 0.1
    // holds it there.
    const auto soma = [&](const char* por_aliado, const char* no_maximo) {
        return std::min(p[no_maximo], n * p[por_aliado]);
    };
    b.por("semTempo", true);
    b.por("bonus", soma("danoPorAliado", "maxDano"));
    // `reduzir` reads this field when a blow lands.
    b.por("reducao", soma("reducaoPorAliado", "maxReducao"));
    b.por("value", 1.0);
    b.por("soma", dic({{"frenesi", soma("frenesiPorAliado", "maxFrenesi")}}));
}
