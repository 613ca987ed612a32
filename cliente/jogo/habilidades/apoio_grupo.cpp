/*
 * Carries support between party members over the network, in both directions. Outgoing heals are
 * summed per ally and sent in batches from `ao_quadro`, while shields and buffs leave at once.
 * What comes in is checked for sender and target, queued, and applied in `ao_quadro` as long as
 * the player lives; nothing arrives before `ao_entrar` has subscribed. Offers of protection skip
 * the queue: they are kept by sender with their time, and `reduzir` uses them to pass part of a
 * wound on to the protector.
 */
#include "cliente/jogo/habilidades/apoio_grupo.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/barreira.h"
#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/jogo/eventos/eventos_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/passivas_jogo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pets/pets_outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/tabelas.h"

namespace {

constexpr double CURAS_MS = 250, OFERTA_MS = 2500;

}  // namespace

// --- who ---

// In the Arena some of them may stand on the other side.
Aliados ApoioGrupo::grupo() const {
    Aliados r;
    for (const Valor& v : estado().character["party"]["members"].elementos()) {
        const std::string jid = JS::texto(v);
        const auto o = jogo_.outros->jogadores.find(jid);
        // Only members this client has among the other players and marks as `visto` count, since a
        // position is needed. The player himself is left out.
        if (jid != jogo_.jid && o != jogo_.outros->jogadores.end() && o->second.visto &&
            !jogo_.eventos->inimigo(jid))
            r.push_back({jid, o->second.pos});
    }
    return r;
}

// The cut comes after sorting, so the nearest remain: of allies at 50, 300 and 120 with a reach of
// 200 and room for one, the one at 50 is returned.
Aliados ApoioGrupo::aliados_lista(Vec2 onde, double px, size_t no_maximo) const {
    Aliados r = grupo();
    std::erase_if(r, [&](const Aliado& a) { return a.pos.distancia(onde) > px; });
    std::ranges::sort(r, {}, [onde](const Aliado& a) { return a.pos.distancia(onde); });
    if (r.size() > no_maximo) r.resize(no_maximo);
    return r;
}

// The chosen target counts only if he is an ally within reach; otherwise the result is empty and
// the caller has to decide what to do instead.
std::optional<Aliado> ApoioGrupo::alvo_aliado(double px) const {
    for (const Aliado& a : aliados_lista(jogo_.jogador->centro(), px))
        if (a.jid == jogo_.pvp->alvo) return a;
    return {};
}

// --- what he gives ---

void ApoioGrupo::enviar(std::string_view tipo, const Valor& d) {
    // Offline the message is dropped, not kept for later.
    if (rede().conectado()) rede().mandar("rede", dic({{"tipo", tipo}, {"dados", d}}));
}

void ApoioGrupo::enviar(std::string_view tipo, const Aliados& a, const Valor& d) {
    if (a.empty()) return;
    // The targets are written into the `d` that was passed in, so every call needs a value of its
    // own. One used twice would still carry the first call's targets.
    for (const Aliado& quem : a) d.lista_em("alvos").juntar(quem.jid);
    enviar(tipo, d);
}

void ApoioGrupo::curar(const Aliados& a, double vida, bool instantanea) {
    // Turns away zero, less, and what is no number. The last matters to `mandar_curas`, whose loop
    // relies on a sum being equal to itself.
    if (!(vida > 0)) return;
    for (const Aliado& quem : a) {
        Soma& s = curas_[quem.jid];
        // Heals of 30 and 12.5 before the next sending become one of 42.5. A single instant heal
        // marks the whole sum as instant.
        s.vida += vida, s.instantanea |= instantanea;
    }
}

// Who is healed alike is told in one message.
void ApoioGrupo::mandar_curas() {
    const double agora = JS::agora();
    // After a quiet spell the first heal goes out with the next frame; those that follow are
    // gathered for 250 ms.
    if (curas_.empty() || agora - curas_em_ < CURAS_MS) return;
    curas_em_ = agora;
    while (!curas_.empty()) {
        // A copy, because the entry it comes from is erased just below. Each round removes at
        // least that entry, so the loop ends. Sums of 40, 40 and 25 make two messages, the first
        // with two targets.
        const Soma s = curas_.begin()->second;
        const Valor alvos = lista();
        std::erase_if(curas_, [&](const auto& c) {
            const bool igual = c.second.vida == s.vida && c.second.instantanea == s.instantanea;
            if (igual) alvos.juntar(c.first);
            return igual;
        });
        // Rounded only here, on the sum: ten heals of 0.4 arrive as 4, whereas rounded one by one
        // they would be nothing.
        const Valor d = dic({{"alvos", alvos}, {"valor", JS::round(s.vida)}});
        if (s.instantanea) d.por("instantanea", true);
        enviar("cura", d);
    }
}

void ApoioGrupo::curar_parte(const Aliados& a, double parte) {
    enviar("cura", a, dic({{"pctVidaMax", parte}}));
}
void ApoioGrupo::barreira(const Aliados& a, double parte, double ms) {
    enviar("buff:barreira", a, dic({{"pctVidaMax", parte}, {"ms", ms}}));
}
void ApoioGrupo::buff(const Aliados& a, std::string_view id, double ms, double n) {
    // "forca" travels as its own type because it carries stacks; for any other buff `n` is not
    // sent. The duration is also named differently, `ms` here and `duracaoMs` below, just as
    // `aplicar` reads them.
    if (id == "forca") return enviar("buff:forca", a, dic({{"ms", ms}, {"acumulos", n}}));
    enviar("buff", a, dic({{"buff", id}, {"duracaoMs", ms}}));
}

// A passive of 0.2 gives 1.2. While "poderAntigo" is on, that is multiplied by the factor of the
// skill, so with 0.5 it falls to 0.6.
double ApoioGrupo::cura_aliado_mult() const {
    double m = 1 + jogo_.buffs->passiva_ativa("curaAliados")["valor"];
    if (!jogo_.buffs->tem_buff("poderAntigo").nulo())
        for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
            if (sk["combatProfile"].vista() == "poderAntigo")
                m *= sk["poderAntigo"]["curaAliadosMult"].real(0.5);
    return m;
}

// --- what he is given ---

void ApoioGrupo::ao_entrar() {
    rede().aviso("rede").ligar(
        vida(), [this](const Valor& m) { receber(m["tipo"].vista(), m["dados"], m["de"].texto()); });
}

void ApoioGrupo::receber(std::string_view tipo, const Valor& d, const std::string& de) {
    // Stands before the party test, so pets of players outside the party get through as well.
    if (tipo == "pets") return jogo_.pets_outros->receber(d, de);
    const auto membros = estado().character["party"]["members"].elementos();
    if (std::ranges::none_of(membros, [&](const Valor& v) { return JS::texto(v) == de; })) return;
    if (tipo == "protetor") {
        // A new offer replaces the sender's last one and is stamped with the local clock, so its
        // age doesn't depend on the sender's.
        protetores_[de] = {d, JS::agora()};
        return;
    }
    const bool para_mim = std::ranges::any_of(d["alvos"].elementos(),
                                              [&](const Valor& v) { return JS::texto(v) == jogo_.jid; });
    // "buff:forca" is queued as "forca"; a plain "buff" has no colon and keeps its name, which
    // `aplicar` treats as the general case.
    if (para_mim) pendentes_.emplace_back(tipo.starts_with("buff:") ? tipo.substr(5) : tipo, d);
}

// Turns one queued message into its effect. Durations missing from it fall back to the value given
// at each case, and an unknown type does nothing.
void ApoioGrupo::aplicar(std::string_view tipo, const Valor& d) {
    BuffsJogo& b = *jogo_.buffs;
    const auto ms = [&](double padrao) { return JS::ou(d["ms"], padrao); };
    if (tipo == "cura") return curado(d);
    // The other end of `reduzir`: here this player is the protector and takes the share that was
    // passed on.
    if (tipo == "redirect") return jogo_.tank->receber_redirecionado(d["dano"].real());
    if (tipo == "barreira")
        return jogo_.barreira->dar(estado().stats()["maxHp"].real() * d["pctVidaMax"].real(0.15), ms(5000));
    if (tipo == "forca") return void(b.talent_buff("forca", ms(6000), JS::ou(d["acumulos"], 1.0)));
    if (tipo == "defesa") return void(b.talent_buff("defesa", ms(10000)));
    if (tipo == "pressa" || tipo == "regeneracao")
        return void(b.talent_buff(tipo, ms(tipo == "pressa" ? 5000 : 6000)));
    if (tipo == "buff") return void(b.talent_buff(d["buff"].vista(), JS::ou(d["duracaoMs"], 6000.0)));
    if (tipo == "adrenalina") {
        b.tirar_buff("correntes"), b.tirar_buff("silenciamento");
        b.talent_buff("pressa", ms(5000)), b.talent_buff("vontadeFerro", ms(5000));
    } else if (tipo == "grito") {
        // Has no effect while "ira" is on.
        if (b.tem_buff("ira").nulo()) b.talent_buff("gritoFuria", ms(10000)).por("bonus", d["bonus"].real());
    } else if (tipo == "furiaNatureza") {
        b.talent_buff(tipo, ms(12000)).por("bonus", d["bonus"].real());
    } else if (tipo == "invisMassa") {
        if (JS::agora() < sumiu_ate_) return;
        // The lock covers the effect and the pause after it: with 5000 ms and a `bloqueioMs` of 30
        // 000, another one is ignored for 35 s, whoever sends it.
        sumiu_ate_ = JS::agora() + ms(5000) + d["bloqueioMs"].real();
        jogo_.furtividade->sumir(ms(5000));
    } else if (tipo == "inspiracaoEgide") {
        const Valor e = b.marcar("inspiracaoEgide", ms(7000), 1, "Inspiração: firmeza");
        e.por("value", 1.0), e.por("soma", dic({{"resistControle", d["resistControle"]}}));
    } else if (tipo == "inspiracaoTrovao") {
        b.marcar("inspiracaoTrovao", ms(7000), 1, "Inspiração: trovão").por("bonus", d["dano"]);
    }
}

// The server has given him `valor` already, and said so; what an elixir adds to it, it hears from him.
void ApoioGrupo::curado(const Valor& d) {
    const double valor = JS::round(d["valor"].real());
    const double mais =
        jogo_.buffs->tem_buff("elixirVida").nulo() ? 0 : tabelas::buff("elixirVida")["curaAliados"].real(0.5);
    const bool dele = JS::v(d["srv"]);
    // With a `valor` of 100 and the elixir at 0.5, a heal marked `srv` adds only the missing 50
    // here, and an unmarked one gives 150. The number shown in the first case is still 150, the
    // heal as a whole.
    jogo_.vida->curar(JS::round(valor * (dele ? mais : 1 + mais)), dele);
    if (dele && valor > 0) jogo_.vida->mostrar_cura(valor * (1 + mais));
    if (JS::v(d["instantanea"])) jogo_.passivas->inspirar();
}

void ApoioGrupo::ao_quadro(double) {
    mandar_curas();
    // Tested before each entry, as one of them may be damage that kills him. What is left waits in
    // the queue until he lives again.
    while (!pendentes_.empty() && !jogo_.vida->morto) {
        // Copied and taken out of the queue before it is applied, so the entry stays valid after
        // the erase.
        const auto [tipo, d] = pendentes_.front();
        pendentes_.erase(pendentes_.begin());
        aplicar(tipo, d);
    }
}

// --- who stands in for him ---

std::optional<ApoioGrupo::Desvio> ApoioGrupo::protetor(double dano) const {
    const double agora = JS::agora();
    const Vec2 eu = jogo_.jogador->centro();
    for (const auto& [jid, o] : protetores_) {
        // An offer lasts 2500 ms, so a protector has to keep repeating it. One that is withdrawn,
        // too old or from someone now on the other side is passed over.
        if (!JS::v(o.d["ok"]) || agora - o.em > OFERTA_MS || jogo_.eventos->inimigo(jid)) continue;
        const Valor &zona = o.d["ativo"], &perto = o.d["passivo"];
        double parte = 0;
        // The zone goes first and needs only the player inside its circle. Failing that, the
        // passive one asks for the protector himself to be near, and so to be in `grupo()`.
        if (zona.eh_dic() && eu.distancia(ponto_de(zona)) <= zona["raio"].real())
            parte = zona["pct"].real();
        else if (perto.eh_dic())
            for (const Aliado& a : grupo())
                if (a.jid == jid && a.pos.distancia(eu) <= perto["raio"].real()) parte = perto["pct"].real();
        // The first protector whose share rounds above zero takes it; shares are not added up. At
        // 200 damage and 0.3 he takes 60, while at 1 damage 0.3 rounds to 0 and the next one is
        // tried.
        if (const double leva = JS::round(dano * parte); leva > 0) return Desvio{jid, leva};
    }
    return {};
}

double ApoioGrupo::reduzir(double dano, const Ferida& f) {
    // Damage already passed on is not passed on again, or two protectors could send it back and
    // forth. Offline the share would reach nobody, so the wound stays whole.
    if (f.redirecionado || f.dot || !rede().conectado()) return dano;
    const auto p = protetor(dano);
    if (!p) return dano;
    enviar("redirect", dic({{"alvos", lista({p->para})}, {"dano", p->dano}}));
    // At least 1 remains with the player: 200 less 60 leaves 140, and a protector who takes it all
    // still leaves 1.
    return std::max(1.0, dano - p->dano);
}
