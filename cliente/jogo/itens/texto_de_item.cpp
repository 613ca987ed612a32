/*
 * Puts item ids, stat keys and rolled lines into the Portuguese words that players read. Attribute
 * and body-place names are looked up in a short fixed list first, then in the game table, and end
 * as the key itself, so an unknown one still yields text. The longer texts build on those names
 * and write a separator only once something stands before it. What the hero lacks or carries is
 * read from estado(); the rest comes from the arguments and the rules.
 */
#include "cliente/jogo/itens/texto_de_item.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/numeros.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/obras/regras_obras.h"

namespace {

using Nomes = std::initializer_list<std::pair<std::string_view, const char*>>;

std::string achar(Nomes nomes, std::string_view chave) {
    const auto n = std::ranges::find(nomes, chave, &std::pair<std::string_view, const char*>::first);
    return n == nomes.end() ? "" : n->second;
}

}  // namespace

std::string nome_do_item(std::string_view id, const Valor& meta) {
    // A name in the meta goes before the table's, and the id stands in when both are missing.
    const std::string nome = JS::texto(JS::ou(meta["name"], JS::ou(RegrasItens::def(id)["name"], Valor(id))));
    const double mel = RegrasItens::mel_nivel(meta);
    return mel > 0 ? nome + " +" + fmt(mel) : nome;
}

std::string nome_do_atributo(std::string_view chave) {
    const std::string base = achar({{"atq", "Dano Físico"},
                                    {"mag", "Dano Mágico"},
                                    {"def", "Armadura"},
                                    {"mdef", "Resistência"},
                                    {"maxHp", "Vida"},
                                    {"maxMana", "Mana"}},
                                   chave);
    return base.empty() ? JS::ou(dados().obter("game")["atributos"][chave]["nome"], chave) : base;
}

std::string nome_do_lugar(std::string_view slot) {
    const std::string fixo = achar(
        {{"arma", "Arma principal"}, {"offhand", "Mão secundária"}, {"brinco1", "Brinco"}, {"anel1", "Anel"}},
        slot);
    if (!fixo.empty()) return fixo;
    return JS::ou(com_id(dados().obter("game")["equipmentSlots"], slot)["name"], slot);
}

std::string valores_do_item(std::string_view id) {
    std::string r;
    for (const auto& [k, v] : RegrasItens::def(id)["stats"].itens())
        if (v.real() != 0)
            r += frase("%s+%s %s", r.empty() ? "" : " · ", fmt_curto(v.real()), nome_do_atributo(k));
    return r;
}

std::string bonus_do_encaixe(const Valor& def) {
    const Valor& runa = def["gema"];
    std::string r;
    // The rune and the enchantment share this step, so the separator also falls between the last
    // of one and the first of the other.
    const auto mais = [&](std::string_view k, const Valor& v) {
        r += frase("%s+%s %s", r.empty() ? "" : " · ", fmt_pct(v.real()), nome_do_atributo(k));
    };
    if (runa.eh_dic()) mais(runa["k"].vista(), runa["v"]);
    for (const auto& [k, v] : def["encant"]["stats"].itens()) mais(k, v);
    return r;
}

std::string falta_construir(std::string_view id) {
    const Valor def = RegrasItens::def(id),
                obra = def["use"].vista() == "summonBoat"
                           ? dic({{"kind", "barco"}, {"tipo", RegrasBarcos::tipo(dic({{"type", id}}))}})
                           : dic({{"kind", "fazenda"}, {"plot", def["plot"]}}),
                tudo = dic();
    // One dictionary serves all phases, with "fase" overwritten each time. Amounts are summed per
    // item: 100 planks in one phase and 190 in another are listed once, as 290. When no phase asks
    // for anything the text stays empty, its heading included.
    for (int fase = 1; fase <= RegrasObras::FASES; ++fase) {
        obra.por("fase", fase);
        const Valor nesta = RegrasObras::material(obra);
        for (const auto& [item, n] : nesta.itens()) tudo.por(item, tudo[item].real() + n.real());
    }
    std::string r;
    for (const auto& [item, n] : tudo.itens())
        r += frase("%s%s× %s", r.empty() ? "Para construir: " : ", ", fmt(n.real()), RegrasItens::nome(item));
    return r;
}

LinhaDeAtributo partes_da_linha(const Valor& linha, std::string_view id, const Valor& meta) {
    // A line whose k is "classe" names its attribute in c; others name it in k itself.
    const std::string k = linha[linha["k"].vista() == "classe" ? "c" : "k"].texto();
    const double v = RegrasItens::attr_linha_v(linha, RegrasItens::def(id)) * RegrasItens::mel_fator(meta);
    // The grade in t is shown only for lines without conj.
    const bool com_grau = JS::v(linha["t"]) && !JS::v(linha["conj"]);
    return {"+" + fmt_pct(v), nome_do_atributo(k) + (com_grau ? frase(" (%s)", linha["t"]) : "")};
}

std::string linha_de_atributo(const Valor& linha, std::string_view id, const Valor& meta) {
    const LinhaDeAtributo l = partes_da_linha(linha, id, meta);
    return l.valor + " " + l.nome;
}

bool eh_peixe(std::string_view id) { return RegrasItens::eh_peixe(id); }
bool eh_pacote(std::string_view id) { return RegrasItens::eh_pacote(id); }

std::string falta_ouro(double preco) {
    // Rounded up, so that a fraction still counts as lacking: a price of 10.2 against 10 gives 1,
    // with the singular "Falta"; from 2 on it is "Faltam".
    const double falta = std::ceil(preco - RegrasItens::bronze(estado().character));
    return falta > 0 ? frase("%s %s", falta > 1 ? "Faltam" : "Falta", Moeda::fmt(falta)) : "";
}

double leva_inv() {
    double n = 0;
    for (const Valor& it : estado().character["inventory"].elementos()) n += RegrasItens::nos_bracos(it);
    return n;
}
