/*
 * Answers what a counter asks while it serves: does the shop do this, can he pay, has he the
 * materials, is there room, which piece does he mean. The helpers change the hero's record
 * directly and report trouble as a sentence, so a handler calls them one after another and stops
 * at the first that is not empty.
 */
#include "servidor/jogo/oficios/atendimento.h"

#include <algorithm>
#include <charconv>

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr const char* NAO_ACHOU = "Item não encontrado.";

bool equipamento(std::string_view id) { return RegrasItens::def(id)["use"].vista() == "equip"; }

}  // namespace

std::string Atendimento::faz(std::string_view servico) const {
    return JS::v(loja[servico]) ? "" : "Esse NPC não faz isso.";
}

std::string Atendimento::pagar(double quanto) const {
    return RegrasItens::pagar(ch, quanto) ? "" : "Dinheiro insuficiente.";
}

// Only looks, and stops at the first shortage: with 5 needed and 3 in the bag, `falta` is 2 and
// later items are not counted.
std::string Atendimento::falta(const Valor& need) const {
    const Valor bolsa = ch["inventory"];
    for (const auto& [id, qtd] : need.itens())
        if (const double falta = qtd.real() - RegrasItens::contar_need(bolsa, id); falta > 0)
            return frase("Faltam %s %s%s.", falta, RegrasItens::nome(id),
                         equipamento(id) ? " (na mochila, não equipado)" : "");
    return {};
}

// The whole list is checked before anything is taken, so a shortage further down leaves the
// earlier items alone.
std::string Atendimento::gastar(const Valor& need) const {
    if (std::string nao = falta(need); !nao.empty()) return nao;
    const Valor bolsa = ch["inventory"];
    for (const auto& [id, qtd] : need.itens())
        if (!RegrasItens::tirar_need(bolsa, id, qtd.real())) return frase("Falta %s.", RegrasItens::nome(id));
    return {};
}

std::string Atendimento::dar(std::string_view id, double qtd, const Valor& meta) const {
    // Rarity and lines are rolled only for what is worn and does not stack.
    const bool peca = RegrasItens::de_vestir(RegrasItens::def(id)) && RegrasItens::pilha(id) == 1;
    const Valor com = peca ? RegrasItens::garantir_attrs(id, meta, acaso) : meta;
    return RegrasItens::por_missao(ch, id, qtd, com) < qtd ? "Inventário cheio." : "";
}

Atendimento::Peca Atendimento::peca(const Valor& ref) const {
    // "eq:arma" splits into "eq" and "arma"; without a colon the `min` keeps the cut inside the
    // text and `lugar` is empty.
    const std::string_view qual = ref.vista(), onde = qual.substr(0, qual.find(':')),
                           lugar = qual.substr(std::min(qual.size(), onde.size() + 1));
    const auto pronta = [&](const std::string& id, const Valor& de, const Valor& em, auto chave) -> Peca {
        if (RegrasItens::travado(de)) return {RegrasItens::MSG_TRAVADO, {}, {}};
        if (!equipamento(id)) return {{}, id, de};
        const Valor meta = RegrasItens::garantir_attrs(id, de, acaso);
        // Stored back under its place, so that later changes to the returned `meta` reach the
        // record.
        em.por(chave, meta);
        return {{}, id, meta};
    };
    if (onde == "eq") {
        const std::string id = ch["equipment"][lugar].texto();
        if (id.empty()) return {"Nada equipado aí.", {}, {}};
        const Valor metas = ch.dic_em("equipMeta");
        return pronta(id, metas[lugar], metas, lugar);
    }
    size_t i = 0;
    const auto lido = std::from_chars(lugar.data(), lugar.data() + lugar.size(), i);
    const Valor bolsa = ch["inventory"];
    // The whole rest must be digits: "3x" stops early and "-1" does not parse.
    if (onde != "inv" || lugar.empty() || lido.ec != std::errc() || lido.ptr != lugar.data() + lugar.size() ||
        i >= bolsa.tamanho() || !bolsa[i]["id"].eh_texto())
        return {NAO_ACHOU, {}, {}};
    return pronta(bolsa[i]["id"].texto(), bolsa[i]["meta"], bolsa[i], std::string_view("meta"));
}
