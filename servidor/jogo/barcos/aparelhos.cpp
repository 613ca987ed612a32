/*
 * Changes a ship with things from its owner's bag. Both requests first check what can be told from
 * the record, then move the thing and change the ship inside a single mexer call, and answer with
 * a copy of the ship. instalar works as a switch, fitting a piece or taking it out, and tells
 * NavalServidor of the change; reparar spends a kit for part of the hull and starts a waiting time
 * kept with the character.
 */
#include "servidor/jogo/barcos/aparelhos.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/servidor.h"

namespace {

struct Kit {
    static constexpr bool DO_PERSONAGEM = true;
    // The time in milliseconds from which the next kit may be used.
    double pronto = 0;
};

// Out of the bag into its place, or back. "" when it is done.
std::string trocar(const Valor& bolsa, const char* item, bool posto, const char* falta) {
    if (posto) return RegrasItens::por(bolsa, item, 1) < 1 ? "mochila cheia" : "";
    return RegrasItens::tirar(bolsa, item, 1) ? "" : falta;
}

}  // namespace

Valor Aparelhos::instalar(const Conexao::Ref& cx, const Valor& m) {
    const bool radar = JS::v(m["radar"]);
    // A missing cannon number becomes -1, which the check of the places below refuses.
    const int64_t k = m["canhao"].inteiro(-1), lugares = RegrasBarcos::lugares_de_canhao(cx->ch["ship"]);
    if (radar && !JS::v(RegrasBarcos::item(cx->ch["ship"])["radar"])) return recusa("este barco não leva radar");
    if (!radar && (k < 0 || k >= lugares)) return recusa("este barco não tem canhões");
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            const Valor navio = ch["ship"], slots = navio.dic_em("slots"), velhos = slots["canhoes"],
                        canhoes = lista();
            // Rebuilt with exactly as many places as the ship has, so that k, already checked
            // against lugares, is in range whatever the old list held.
            for (int64_t i = 0; i < lugares; ++i) canhoes.juntar(JS::v(velhos[static_cast<size_t>(i)]));
            slots.por("canhoes", canhoes);
            // What is there now decides the direction: a fitted piece goes back into the bag, an
            // empty place takes one out of it.
            const bool posto = radar ? JS::v(slots["radar"]) : canhoes[static_cast<size_t>(k)].logico();
            const std::string nao =
                radar ? trocar(ch["inventory"], RegrasBarcos::RADAR, posto,
                               "você não tem Radar Naval (craft no Estaleiro)")
                      : trocar(ch["inventory"], RegrasBarcos::CANHAO, posto,
                               "você não tem Canhão Naval (craft no Estaleiro)");
            if (!nao.empty()) return nao;
            // Turned only after the bag has given or taken the thing, so that a piece is not in
            // both places.
            radar ? slots.por("radar", !posto) : canhoes.por(static_cast<size_t>(k), !posto);
            // Counted after the turn, or the stored number would be one piece behind.
            navio.por("canhoes", RegrasBarcos::canhoes(navio)), navio.por("maxCanhoes", lugares);
            return "";
        },
        {.motivo = "barco"});
    if (r.tem("erro")) return r;
    s_.naval->mudou(cx);
    return feito({{"ship", cx->ch["ship"].clonar()}});
}

Valor Aparelhos::reparar(const Conexao::Ref& cx, const Valor& m) {
    const std::string item = m["item"].texto();
    const Valor kit = dados().obter("game")["naval"]["kit"], &navio = cx->ch["ship"];
    const double agora = JS::agora(), espera = kit["cooldownMs"].real(60000), cheio = navio["maxHp"].real();
    double& pronto = cx->estado<Kit>().pronto;
    if (RegrasItens::def(item)["use"].vista() != "repairShip") return recusa("Isso não repara navios.");
    if (!navio.eh_dic()) return recusa("Você não tem navio.");
    if (navio["hp"].real() >= cheio) return recusa("Casco já está cheio.");
    // A wait longer than the whole cooldown is ignored: with 60000 ms, a pronto 70 seconds ahead,
    // as after the clock was set back, does not block.
    if (pronto > agora && pronto - agora <= espera)
        return recusa(frase("Kit em recarga (%d s).", std::ceil((pronto - agora) / 1000)));
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      if (!RegrasItens::tirar(ch["inventory"], item, 1))
                                          return "Você não tem um Kit de Reparo.";
                                      // At 0.2 a hull of 1000 gains 200; from 900 it stops at
                                      // 1000.
                                      const double mais = JS::round(cheio * kit["pct"].real(0.2));
                                      ch["ship"].por("hp", std::min(cheio, ch["ship"]["hp"].real() + mais));
                                      return "";
                                  },
                                  {.motivo = "barco"});
    if (r.tem("erro")) return r;
    // Set only after success, so a kit that was not in the bag costs no wait.
    pronto = agora + espera;
    return feito({{"ship", cx->ch["ship"].clonar()}});
}
