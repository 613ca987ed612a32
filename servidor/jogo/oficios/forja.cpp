/*
 * Forges one piece from a recipe. The request passes through a chain: conditions and tax, the
 * auxiliary pieces noted down, the older piece taken and its +N kept, the remaining materials
 * spent, the rarity drawn, the result put into the bag. The order matters because the steps take
 * things from the same bag, and the auxiliary places are only right as long as nothing has moved.
 * Refusals can come late, after money and materials have gone, so the caller must drop the changed
 * record when one is returned.
 */
#include "servidor/jogo/oficios/forja.h"

#include <algorithm>
#include <set>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr double CHANCE_PVP = 0.5;

// Runs from skill to hammer, materials and room, and ends by charging the tax. It is therefore no
// mere check: an empty result means the tax is paid, and it must be called only once.
std::string impede(const Atendimento& a, const Valor& receita) {
    if (!RegrasOficios::sabe(a.ch, receita))
        return frase("Precisa do Ferreiro nível %s (você: %s).", receita["nivelCraft"],
                     RegrasOficios::nivel(a.ch, "ferreiro"));
    if (std::string nao = RegrasItens::martelo_falta(a.ch, receita); !nao.empty()) return nao;
    if (std::string nao = a.falta(receita["need"]); !nao.empty()) return nao;
    // Asks for an empty place now, even where the materials would free one later.
    if (std::ranges::none_of(a.ch["inventory"].elementos(), [](const Valor& l) { return l.nulo(); }))
        return "Inventário cheio.";
    if (const double taxa = RegrasOficios::taxa(a.ch, receita); !a.pagar(taxa).empty())
        return frase("Taxa do craft: %s de ouro (você tem %s).", taxa, RegrasItens::bronze(a.ch));
    return {};
}

// The older piece leaves the bag, and its +N goes over to the new one.
struct Heranca {
    // A non-null `recusada` ends the forging; otherwise `need` and `mel` count. `mel` stays 0 when
    // no older piece was singled out.
    Valor recusada = {}, need = {};  // `need`: what is still to be taken
    double mel = 0;
};
Heranca herdar(const Atendimento& a, const Valor& receita) {
    const Valor base = RegrasItens::base_craft(receita, a.ch["inventory"]), &pedida = a.m["base"];
    const auto cands = base["cands"].elementos();
    Valor usada;
    // A place named by the request must be among the recipe's candidates, or it is refused instead
    // of being swapped for another.
    if (!pedida.nulo() && !base.nulo()) {
        for (const Valor& c : cands)
            if (pedida.eh_numero() && c["i"].real() == pedida.real()) usada = c;
        if (usada.nulo()) return {recusa("Escolha o item anterior da receita (o que vai ser usado).")};
    } else if (base["escolher"].logico()) {
        const Valor quais = lista();
        for (const Valor& c : cands)
            quais.juntar(dic({{"slot", c["i"]},
                              {"id", c["s"]["id"]},
                              {"mel", c["mel"]},
                              {"rarity", c["s"]["meta"]["rarity"]}}));
        const Valor nao = recusa("Escolha qual item anterior usar: um deles tem melhoria.");
        nao.por("escolherBase", quais);
        return {nao};
    } else if (cands.size() == 1) {
        usada = cands.front();
    }
    // Nothing was singled out, so the full list stands and `gastar` takes all of it.
    if (usada.nulo()) return {{}, receita["need"]};

    a.ch["inventory"].por(static_cast<size_t>(usada["i"].inteiro()), Valor());
    const Valor need = receita["need"].clonar();
    const std::string id = base["id"].texto();
    // The piece just removed covers one of its kind: a need of 3 becomes 2, and a need of 1 drops
    // out of the list.
    if (const double resto = need[id].real() - 1; resto > 0)
        need.por(id, resto);
    else
        need.tirar(id);
    return {{}, need, usada["mel"].real()};
}

// The pieces thrown in, as they lay there before anything was taken: {slot, id, qtd, meta} each.
struct Auxiliares {
    std::string nao;
    Valor linhas = lista();
};
// Called before `herdar` and `gastar` touch the bag. The meta is cloned so that each line still
// describes the piece as it was, and `sortear` can later tell whether it is still there.
Auxiliares auxiliares(const Atendimento& a) {
    const Valor &aux = a.m["aux"], bolsa = a.ch["inventory"];
    Auxiliares r;
    std::set<double> ja;
    for (const Valor& i : aux.elementos()) {
        const double onde = i.real();
        // The set refuses a place named twice, which would let one piece count for two. In an
        // empty bag the upper bound is -1, so no place passes.
        if (!inteiro_entre(i, 0, static_cast<double>(bolsa.tamanho()) - 1) || !ja.insert(onde).second)
            return {"Itens auxiliares inválidos."};
        const Valor& la = bolsa[static_cast<size_t>(onde)];
        r.linhas.juntar(dic({{"slot", onde}, {"id", la["id"]}, {"qtd", 1}, {"meta", la["meta"].clonar()}}));
    }
    return r;
}

// The account of a helped draw, given to the player and written to the log: what went in, the
// chances that came of it and the rarity drawn.
Valor conta_dos_auxiliares(const Valor& linhas, const Valor& sorte, const std::string& resultado) {
    const Valor itens = lista();
    for (const Valor& l : linhas.elementos())
        itens.juntar(dic({{"id", l["id"]},
                          {"raridade", l["meta"]["rarity"]},
                          {"nivel", JS::ou(RegrasItens::def(l["id"].vista())["level"], 1.0)}}));
    return dic({{"itens", itens},
                {"nivelAbaixo", sorte["n"]},
                {"fator", sorte["fator"]},
                {"raridadeAux", sorte["rar"]},
                {"chances", sorte["chances"]},
                {"resultado", resultado}});
}

// One draw, which the pieces thrown in have helped: they are spent then. Gives {rarity, aux?} or a refusal.
Valor sortear(const Atendimento& a, const Valor& receita, const Valor& aux, const std::string& prometida) {
    // Worked out even when the rarity is promised, so that unsuitable pieces are refused in both
    // cases.
    const Valor sorte = RegrasItens::chances_aux(receita["out"].vista(), aux.vazio() ? Valor() : aux,
                                                 RegrasOficios::sorte(a.ch, receita));
    if (sorte.tem("erro")) return sorte;
    if (!prometida.empty()) return dic({{"rarity", prometida}});  // needs no help: they stay
    // Taken by the lines noted earlier. If the recipe has consumed one of these pieces meanwhile,
    // its line no longer matches and the forging is refused.
    for (const Valor& l : aux.elementos())
        if (!RegrasItens::tirar_linha(a.ch["inventory"], l))
            return recusa(
                "Um item auxiliar não está mais na mochila (ou é o que a receita consome): escolha outro.");
    const std::string raridade = RegrasItens::sortear_chances(sorte["chances"], a.acaso);
    const Valor r = dic({{"rarity", raridade}});
    if (!aux.vazio()) r.por("aux", conta_dos_auxiliares(aux, sorte, raridade));
    return r;
}

}  // namespace

Valor Forja::forjar(const Atendimento& a, const Valor& receita) {
    if (const std::string nao = impede(a, receita); !nao.empty()) return recusa(nao);
    const Auxiliares aux = auxiliares(a);
    if (!aux.nao.empty()) return recusa(aux.nao);
    const Heranca base = herdar(a, receita);
    if (!base.recusada.nulo()) return base.recusada;
    if (const std::string nao = a.gastar(base.need); !nao.empty()) return recusa(nao);

    const Valor def = RegrasItens::def(receita["out"].vista());
    // Luck is asked only if the item has a duel version. Without a `chancePvp` of its own the
    // limit is 0.5: a draw of 0.3 gives the duel piece, 0.7 the ordinary one.
    const bool duelo = JS::v(def["pvpId"]) && a.acaso() < def["chancePvp"].real(CHANCE_PVP);
    const std::string id = (duelo ? def["pvpId"] : receita["out"]).texto();
    const Valor feito = dic({{"out", id}, {"qtd", 1}});
    Valor meta;
    // Tools have no rarity: they skip the draw and go into the bag with a null `meta`.
    if (JS::v(def["ferramenta"])) {
        if (!aux.linhas.vazio()) return recusa("Ferramenta não usa itens auxiliares.");
    } else {
        // The odds come from the recipe's ordinary `out`, even when the duel version is what he
        // gets.
        const Valor sorte = sortear(a, receita, aux.linhas, s_.progresso->raro_da_missao(a.ch));
        if (sorte.tem("erro")) return sorte;
        meta = dic({{"rarity", sorte["rarity"]}});
        if (base.mel > 0) meta.por("mel", base.mel), feito.por("herdou", base.mel);
        // Merging brings `rarity` and, if pieces were spent, `aux` into the answer.
        feito.fundir(sorte), feito.por("meta", meta);
    }
    if (const std::string nao = a.dar(id, 1, meta); !nao.empty()) return recusa(nao);
    // Present only when auxiliary pieces were really spent, so plain forgings leave no entry.
    if (const Valor& conta = feito["aux"]; !conta.nulo())
        s_.banco.registrar(a.cx, "craft:auxiliares", a.cx->pers->nome + ": " + escrever_json(conta));
    return feito;
}
