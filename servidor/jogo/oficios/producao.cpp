/*
 * Turns materials into things and forged things back into materials. Each service finds its
 * recipe, checks shop and level, takes what it costs, hands over the result and lets `feito_de`
 * add trade experience and the event that is counted; only `destruir` builds its own event.
 * Kitchens and workshops take materials first and look for room afterwards, while the furnace
 * tries it all on a copy of the bag and swaps that in when it fits. In `joia` chance decides the
 * rarity, and a stone from the bag can better it.
 */
#include "servidor/jogo/oficios/producao.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char *CHEIO = "Inventário cheio.", *HEROICO = "Heroico";
constexpr std::string_view NA_MOCHILA = "inv:";
constexpr double XP_DA_FORNADA = 5;

// How many he wants: a number from 1 on, or "todos".
double quantas(const Valor& pedido, double ha) {
    // Expects `ha` to be at least 1. With 4 possible, 2.9 gives 2, 10 gives 4, and 0 or -3 gives
    // 1; what isn't a finite number also counts as 1.
    if (pedido.vista() == "todos") return ha;
    const double n = JS::num(pedido);
    return std::min(ha, std::isfinite(n) ? std::max(1.0, std::trunc(n)) : 1);
}

std::string falta_nivel(const Atendimento& a, const Valor& receita) {
    const double quer = receita["nivelPers"].real(), tem = Personagem::nivel(a.ch);
    return quer > tem ? frase("Precisa do nível %s (você: %s).", quer, tem) : "";
}

// The stone that the request puts beside a rune: taken, whether it helps or not. Gives its chance.
struct PedraHeroica {
    std::string nao;
    double chance = 0;
};
PedraHeroica gastar_pedra(const Atendimento& a, const Valor& receita) {
    // Without a stone both fields stay empty: no refusal and a chance of 0. A stone beside a
    // recipe without rarity is refused rather than used up for nothing.
    if (a.m["pedra"].nulo()) return {};
    if (!JS::v(receita["raridadeGema"])) return {"Essa receita não usa pedra."};
    const bool encanto = receita["tipo"].vista() == "encantamento";
    const Valor bolsa = a.ch["inventory"];
    // What isn't a number becomes -1 and so an empty id, which ends in the refusal below. The kind
    // of stone must match the recipe: "encant" for enchantments, "gema" for runes.
    const int64_t onde = a.m["pedra"].inteiro(-1);
    const std::string id = onde < 0 ? "" : bolsa[onde]["id"].texto();
    const Valor def = RegrasItens::def(id), &pedra = def["pedra"];
    if (def["use"].vista() != "pedraChance" || pedra["tipo"].vista() != (encanto ? "encant" : "gema"))
        return {frase("Para %s só vale a Pedra de %s Heroico.", encanto ? "encantamento" : "runa",
                      encanto ? "Encantamento" : "Runa")};
    RegrasItens::tirar_linha(bolsa,
                             dic({{"slot", onde}, {"id", id}, {"qtd", 1}, {"meta", bolsa[onde]["meta"]}}));
    return {{}, JS::num(pedra["chance"])};
}

}  // namespace

// --- benches ---

Valor Producao::produzir(const Atendimento& a) {
    const Valor r = RegrasOficios::receita(a.loja["craft"].vista(), a.m["receita"].vista());
    if (r.nulo()) return recusa("Receita não encontrada.");
    if (JS::v(r["guardado"])) return recusa("Essa receita não é mais feita.");
    if (!RegrasItens::receita_liberada(r, a.ch))
        return recusa("Essa receita só vale durante a missão do tutorial que a pede.");
    if (RegrasItens::def(r["out"].vista()).nulo()) return recusa("Item da receita não existe.");
    // Recipes with `armaPlano` go to the smith's own rules, all others to `cozinhar`. Either may
    // answer with a refusal, which `feito_de` hands on untouched.
    const Valor feito = JS::v(r["armaPlano"]) ? forja_.forjar(a, r) : cozinhar(a, r);
    return feito_de(a, r, feito, r["xp"].real(), a.m["loja"].vista());
}

Valor Producao::cozinhar(const Atendimento& a, const Valor& r) {
    const std::string prof = RegrasOficios::profissao(r);
    if (!RegrasOficios::sabe(a.ch, r))
        return recusa(frase("Precisa de %s nível %s (você: %s).", RegrasOficios::nome(prof), r["nivelCraft"],
                            RegrasOficios::nivel(a.ch, prof)));
    if (const std::string nao = falta_nivel(a, r); !nao.empty()) return recusa(nao);
    if (const std::string nao = a.gastar(r["need"]); !nao.empty()) return recusa(nao);
    // The reason that `pagar` gives is replaced by one that names the price and what he has.
    if (const double custo = r["bronze"].real(); !a.pagar(custo).empty())
        return recusa(frase("Custa %s de ouro (você tem %s).", custo, RegrasItens::bronze(a.ch)));
    const double qtd = JS::ou(r["qty"], 1.0);
    if (const std::string nao = a.dar(r["out"].vista(), qtd); !nao.empty()) return recusa(nao);
    return dic({{"out", r["out"]}, {"qtd", qtd}});
}

Valor Producao::feito_de(const Atendimento& a, const Valor& receita, const Valor& feito, double xp,
                         std::string_view loja) {
    // A refusal gets neither experience nor event, so work that failed isn't counted. Otherwise
    // the fields are added to `feito` itself, which the caller built.
    if (feito.tem("erro")) return feito;
    const std::string prof = receita["profissao"].texto(),
                      classe = RegrasItens::def(feito["out"].vista())["class"].texto();
    if (xp > 0) {
        feito.por("xp", dic({{"prof", prof}, {"v", xp}}));
        feito.por("prof", s_.progresso->dar_xp_prof(a.ch, prof, xp));
    }
    // `daClasse` is true for a thing without a class as well as for one that the hero's class can
    // use.
    feito.por(
        "evento",
        dic({{"t", "craft"},
             {"item", feito["out"]},
             {"qtd", feito["qtd"]},
             {"loja", loja},
             {"daClasse", classe.empty() || RegrasClasses::pode_usar(a.ch["classId"].vista(), classe)}}));
    return feito;
}

// --- the furnace ---

// All at once, however many: a full bag holds nobody up. Where not everything finds room, as much as does.
Valor Producao::fundir(const Atendimento& a) {
    const Valor r = RegrasOficios::receita("fundicao", a.m["receita"].vista());
    const auto fornos = RegrasOficios::fornos(a.loja);
    // The recipe must belong to a kind of furnace that this shop has; otherwise the answer is the
    // same as for an unknown recipe.
    if (r.nulo() || std::ranges::find(fornos, RegrasOficios::tipo_do_forno(r), &RegrasOficios::Forno::tipo) ==
                        fornos.end())
        return recusa("Receita não encontrada.");
    const std::string prof = RegrasOficios::profissao(r);
    if (!RegrasOficios::sabe(a.ch, r))
        return recusa(frase("Precisa do %s nível %s (você: %s).", RegrasOficios::nome(prof), r["nivelCraft"],
                            RegrasOficios::nivel(a.ch, prof)));
    const double ha = RegrasOficios::fornadas(a.ch["inventory"], r), qtd = JS::ou(r["qty"], 1.0);
    if (ha < 1) return recusa(a.falta(r["need"]));
    // Each round starts from a fresh copy of the bag, because fewer batches also free less room by
    // the materials they use. If 10 batches of 2 are wanted and 13 pieces fit, 6 whole batches
    // remain and are tried anew. `vezes` falls with each retry, so the loop ends, at worst below 1
    // with a full bag. His real bag is replaced only by a copy in which all fits.
    for (double vezes = quantas(a.m["vezes"], ha); vezes >= 1;) {
        const Valor bolsa = a.ch["inventory"].clonar();
        for (const auto& [id, quer] : r["need"].itens()) RegrasItens::tirar(bolsa, id, quer.real() * vezes);
        const double cabem = std::floor(RegrasItens::por(bolsa, r["out"].vista(), qtd * vezes) / qtd);
        if (cabem < vezes) {
            vezes = cabem;
            continue;
        }
        a.ch.por("inventory", bolsa);
        const Valor feito = dic({{"out", r["out"]}, {"qtd", qtd * vezes}, {"vezes", vezes}});
        // Experience grows with the batches: 4 of a recipe without `xp` of its own bring 4 × 5 =
        // 20.
        return feito_de(a, r, feito, JS::ou(r["xp"], XP_DA_FORNADA) * vezes, "fundir");
    }
    return recusa(CHEIO);
}

// --- runes and enchantments ---

Valor Producao::joia(const Atendimento& a) {
    const Valor gemas = dados().obter("game")["gemas"];
    const auto todas = gemas["receitas"].elementos();
    // `out` must be a text: otherwise a request without `out` could match a recipe that has none.
    const auto achada = std::ranges::find_if(
        todas, [&](const Valor& r) { return r["out"].eh_texto() && r["out"] == a.m["out"]; });
    if (achada == todas.end()) return recusa("Receita não encontrada.");
    const Valor r = *achada;
    const bool encanto = r["tipo"].vista() == "encantamento", com_raridade = JS::v(r["raridadeGema"]);
    // What the shop must offer depends on the recipe, so it is asked here and not in the list of
    // services.
    if (const std::string nao = a.faz(encanto ? "encantamentos" : "gemas"); !nao.empty()) return recusa(nao);
    if (const double quer = r["nivelPers"].real(), tem = Personagem::nivel(a.ch); quer > tem)
        return recusa(frase("Precisa do nível %s para fazer isto (você: %s).", quer, tem));
    if (const std::string nao = a.gastar(r["need"]); !nao.empty()) return recusa(nao);
    if (const std::string nao = a.pagar(r["bronze"].real()); !nao.empty()) return recusa(nao);

    const PedraHeroica pedra = gastar_pedra(a, r);
    if (!pedra.nao.empty()) return recusa(pedra.nao);

    // Gives the id with the suffix of that rarity, or the plain id where no such item is defined.
    const auto sai = [&](std::string_view raridade) {
        const std::string id = r["out"].texto(), rara = id + gemas["raridadeGema"][raridade]["suf"].texto();
        return RegrasItens::def(rara).nulo() ? id : rara;
    };
    // Whichever comes must find room: else a full bag would tell which it is before he has paid.
    const auto cabe = [&](const std::string& id) {
        return RegrasItens::cabe(a.ch["inventory"], id, 1) || RegrasItens::falta_missao(a.ch, id) > 0;
    };
    if (!cabe(sai(""))) return recusa(CHEIO);
    if (com_raridade)
        for (const auto& [raridade, _] : gemas["raridadeGema"].itens())
            if (!cabe(sai(raridade))) return recusa(CHEIO);

    std::string raridade =
        com_raridade ? RegrasItens::roll_raridade(RegrasItens::Origem::Oficio, 1, a.acaso) : "";
    // The stone has a draw of its own after the normal roll: with a chance of 0.25, a draw below
    // 0.25 replaces the rolled rarity. Without a stone nothing more is drawn.
    if (pedra.chance > 0 && a.acaso() < pedra.chance) raridade = HEROICO;
    const std::string id = sai(raridade);
    if (const std::string nao = a.dar(id); !nao.empty()) return recusa(nao);
    const Valor feito = dic({{"out", id}, {"qtd", 1}});
    if (com_raridade) feito.por("rarity", JS::ou(RegrasItens::def(id)["rarity"], "Comum"));
    // An experience of 0 makes `feito_de` add the event alone.
    return feito_de(a, r, feito, 0, "joalheiro");
}

// --- and taken apart again ---

Valor Producao::destruir(const Atendimento& a) {
    if (!contem(dados().obter("game")["destruir"]["lojas"], a.m["loja"].vista()))
        return recusa("Esse NPC não destrói itens.");
    if (!a.m["ref"].vista().starts_with(NA_MOCHILA))
        return recusa("Tire o item do corpo e destrua pela mochila.");
    const Atendimento::Peca peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    const Valor volta = RegrasItens::destruir(peca.id);
    if (volta.nulo()) return recusa("Esse item não tem receita no Ferreiro: não dá para destruir.");

    const Valor bolsa = a.ch["inventory"];
    // The slot number follows the prefix: "inv:7" empties slot 7. That happens before the
    // materials are put in, so the slot of the piece counts as room for them.
    const double lugar = JS::parse_int(a.m["ref"].vista().substr(NA_MOCHILA.size()));
    bolsa.por(static_cast<size_t>(lugar), Valor());
    // `por` tells how many found room; a single one short of what is due refuses the whole.
    for (const auto& [id, qtd] : volta["itens"].itens())
        if (RegrasItens::por(bolsa, id, qtd.real()) < qtd.real())
            return recusa("Mochila cheia: libere espaço para os materiais.");
    return dic({{"item", peca.id},
                {"rarity", peca.meta["rarity"]},
                {"devolve", volta["itens"]},
                {"evento", dic({{"t", "destruir"}, {"item", peca.id}})}});
}
