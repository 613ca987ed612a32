/*
 * Puts a character's boats on the water and away again, and teaches land vehicles from scrolls.
 * Each request checks the record in `cx->ch` first and refuses early; the change itself runs
 * inside `mexer`, on the record handed to it. Whatever replaces or clears `ship` calls `guardar`
 * first, so the outgoing boat is stored under its type in `barcosGuardados`, and `por_na_agua`
 * reads it back from there. Ownership is kept apart from that, in the lists `barcosFeitos` and
 * `veiculos`.
 */
#include "servidor/jogo/obras/garagem.h"

#include <algorithm>
#include <vector>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/servidor.h"

namespace {

constexpr double CASCO = 1000, INTEIRO = 100;
constexpr const char* TEM_CARGA = "Tire os peixes e os pacotes do porão antes de retirar o barco.";
// The fields that are stored for a boat and laid over it again. `type` is not among them because
// it is the key of the store; any other field on `ship` is lost when the boat is put away.
constexpr const char* DO_BARCO[] = {"hp",      "maxHp",      "leme",     "velas",
                                    "canhoes", "maxCanhoes", "packages", "slots"};

Valor modelo(std::string_view barco) { return dados().obter("items")["ships"][barco]; }

Valor novo_barco(const std::string& barco) {
    const Valor m = modelo(barco);
    const double casco = JS::ou(m["hp"], CASCO);
    return dic({{"type", barco},
                {"hp", casco},
                {"maxHp", casco},
                {"leme", INTEIRO},
                {"velas", INTEIRO},
                {"canhoes", 0},
                {"maxCanhoes", JS::ou(m["cannonSlots"], 0)},
                {"packages", JS::ou(m["packages"], 0)}});
}

// The search comes before the append, so gaining the same thing twice leaves one entry and gives
// false.
bool ganhar(const Valor& ch, const char* onde, const std::string& qual) {
    const Valor suas = ch.lista_em(onde);
    return !contem(suas, qual) && suas.juntar(qual);
}

// A boat that he never built is only the word of his game: nothing is kept of it.
void guardar(const Valor& ch) {
    const Valor fora = ch["ship"];
    if (!contem(ch["barcosFeitos"], fora["type"].vista())) return;
    const Valor como_ficou = dic();
    // Absent fields are skipped, so the model's own value stands for them later. The clones keep a
    // nested value such as `slots` from being shared between the store and the boat.
    for (const char* k : DO_BARCO)
        if (fora.tem(k)) como_ficou.por(k, fora[k].clonar());
    ch.dic_em("barcosGuardados").por(fora["type"].texto(), como_ficou);
}

// Empty places in the two holds are null and are passed over. The ids serve twice in `remover`: to
// tell whether anything is aboard, and to name in the log what was lost.
std::vector<std::string> no_porao(const Valor& ch) {
    std::vector<std::string> r;
    for (const char* onde : {"shipHold", "boatFish"})
        for (const Valor& it : ch[onde].elementos())
            if (!it.nulo()) r.push_back(it["id"].texto());
    return r;
}

}  // namespace

bool Garagem::ganhar_barco(const Valor& ch, const std::string& barco) {
    // False also for a boat that the catalogue does not know, so the caller cannot tell that from
    // one he already has.
    return modelo(barco).eh_dic() && ganhar(ch, "barcosFeitos", barco);
}

Valor Garagem::por_na_agua(const Valor& ch, const std::string& barco, Estado estado) {
    // This must come before the store is read. If the boat asked for is the one already out, with
    // 400 of 1000 hp, the 400 is stored here and laid over the new boat below; otherwise an older
    // state would come back.
    guardar(ch);
    const Valor navio = novo_barco(barco), como_ficou = ch["barcosGuardados"][barco];
    for (const char* k : DO_BARCO)
        if (como_ficou.tem(k) && (estado == Estado::ComoFicou || k == std::string_view("slots")))
            navio.por(k, como_ficou[k].clonar());
    ch.por("ship", navio);
    return navio;
}

Valor Garagem::usar(const Conexao::Ref& cx, const Valor& m) {
    const std::string barco = m["item"].texto();
    if (!modelo(barco).eh_dic()) return recusa("Barco desconhecido.");
    if (!contem(cx->ch["barcosFeitos"], barco)) {
        const Valor r = recusa("Esse barco ainda não foi construído.");
        r.por("construir", true);
        return r;
    }
    // Its cargo would come along.
    if (JS::v(cx->ch["ship"]["type"]) && !poroes::vazio(cx->ch)) return recusa(TEM_CARGA);
    // Filled inside the change and cloned, so that the answer carries the boat just made without
    // sharing it with the record.
    Valor navio;
    const Valor r =
        s_.mex->mexer(cx->pers_id(), [&](const Valor& ch) { navio = por_na_agua(ch, barco).clonar(); },
                      {.motivo = "barco"});
    if (r.tem("erro")) return r;
    return feito({{"ship", navio}});
}

Valor Garagem::remover(const Conexao::Ref& cx, const Valor& m) {
    const std::string barco = cx->ch["ship"]["type"].texto();
    // With no boat out the request counts as done, so sending it twice does no harm.
    if (barco.empty()) return feito({{"ja", true}});
    const auto carga = no_porao(cx->ch);
    if (!carga.empty() && !JS::v(m["perder"])) return recusa(TEM_CARGA);
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) {
                                      guardar(ch);
                                      ch.por("ship", {}), ch.por("barcoEstacionado", {}), ch.tirar("ancora");
                                      // Cargo gets this far only when the player agreed with
                                      // `perder`, and then both holds are emptied.
                                      if (carga.empty()) return;
                                      ch.por("shipHold", lista()), ch.por("boatFish", lista());
                                  },
                                  {.motivo = "barco"});
    if (r.tem("erro")) return r;
    const std::string perdeu = carga.empty() ? "" : frase(" (perdeu %s)", texto::juntos(carga));
    s_.banco.registrar(cx, "barco:remover", frase("%s: %s%s", cx->pers->nome, barco, perdeu));
    return feito();
}

// The log's words are read back when a character comes in: nothing may follow the vehicle.
Valor Garagem::aprender(const Conexao::Ref& cx, const Valor& m) {
    const std::string item = m["item"].texto();
    const Valor def = RegrasItens::def(item);
    const std::string veiculo = def["vehicle"].texto();
    if (def["use"].vista() != "vehicle" || veiculo.empty())
        return recusa("Isso não é pergaminho de veículo.");
    // Tested before the scroll is counted: who knows the vehicle already gets a plain yes and
    // keeps his scroll.
    if (contem(cx->ch["veiculos"], veiculo)) return feito({{"ja", true}, {"veiculo", veiculo}});
    if (RegrasItens::contar(cx->ch["inventory"], item) < 1) return recusa("Você não tem esse pergaminho.");
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      // The scroll is taken before the vehicle is given. A text
                                      // returned here refuses the change, and "" lets it pass.
                                      if (!RegrasItens::tirar(ch["inventory"], item, 1))
                                          return "A mochila mudou: tente de novo.";
                                      ganhar(ch, "veiculos", veiculo);
                                      return "";
                                  },
                                  {.motivo = "veiculo"});
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "veiculo:aprender", frase("%s: %s", cx->pers->nome, veiculo));
    return feito({{"veiculo", veiculo}});
}
