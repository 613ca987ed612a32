/*
 * Builds two popups over the shop window: one shows a piece just made, the other lists the extra
 * lines a piece may still get. The first reads a concrete item, whose meta carries rarity and
 * attrs; the second has only an item definition and works from the rules under game.atributosItem.
 * There the definition picks a pool, nome_da_linha names its entries, their weights become shares,
 * and faixas words the odds and range of each level.
 */
#include "cliente/jogo/oficios/peca_pronta.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

using namespace kit;

// Anything but these two exact names counts, an empty or unknown rarity included, whereas
// peca_pronta takes a missing one for Comum.
bool vale_um_momento(std::string_view raridade) { return raridade != "Comum" && raridade != "Incomum"; }

void peca_pronta(JanelasHud& janelas, const Valor& it) {
    const Valor& meta = it["meta"];
    const std::string raridade = JS::ou(meta["rarity"], "Comum");
    Popups& popups = *janelas.hud.popups;
    auto& c = popups.abrir({.especie = "feito",
                            .ponto = popups.para_global(popups.tamanho() / 2),
                            .janela = "shop",
                            .largura = 360,
                            .no_meio = true,
                            .veu = true,
                            .risco = RAR(raridade)});
    espaco(c, 26);
    c.criar<Vitrine>(it, 168).tocar(Vitrine::Momento::Feito);
    espaco(c, 22);
    const Letra letra{.fonte = Fontes::titulo_espacado(800, 2), .tamanho = 22, .cor = RAR_NOME(raridade)};
    c.criar<Rotulo>(raridade, letra).alinhar(Alinhar::Centro);
    auto& nome = rot(c, nome_do_item(it["id"].vista(), meta), 17, TEXTO, 800);
    nome.quebrar(), nome.alinhar(Alinhar::Centro);
    if (const std::string da = bonus_do_encaixe(RegrasItens::def(it["id"].vista())); !da.empty()) {
        // Hides the function of the same name, but only inside this block, so the loop below still
        // calls the function.
        auto& bonus = rot(c, da, 14, CIANO, 800);
        bonus.quebrar(), bonus.alinhar(Alinhar::Centro);
    }
    espaco(c, 2);
    auto& linhas = c.criar<Margem>(Quatro(38, 0)).criar<Coluna>(4);
    // Each line is coloured by its own level in t, so it may differ from the colour of the piece's
    // rarity.
    for (const Valor& l : meta["attrs"].elementos()) {
        const auto parte = partes_da_linha(l, it["id"].vista(), meta);
        bonus(linhas, parte.valor, parte.nome, RAR_NOME(l["t"].vista()));
    }
    if (const double mel = RegrasItens::mel_nivel(meta); mel > 0)
        texto_rico(c, marcado("O item novo herdou a melhoria [b]+%s[/b].", mel), 13, BOM, true);
    espaco(c, 2);
    // The name must match the especie given to abrir. The capture refers to the Popups object, not
    // to a local, so it still holds once this function has returned.
    botao(c, "Continuar", [&popups] { popups.fechar("feito"); });
}

// --- before it is made ---

namespace {

// Two keys depend on the item: combate follows its type, and classe spells out the attributes of
// its class. A class without any gives an empty text, and atributos_possiveis then drops the line.
std::string nome_da_linha(const Valor& def, const std::string& k) {
    const Valor regra = dados().obter("game")["atributosItem"];
    if (k == "combate")
        return nome_do_atributo(contem(regra["distancia"], def["type"].vista()) ? "distancia"
                                                                                : "corpoACorpo");
    if (k != "classe") return nome_do_atributo(k);
    std::string delas;
    const Valor nomes = dados().obter("game")["efeitosNomes"]["nomes"];
    for (const Valor& c : regra["classeAtributos"][def["class"].vista()].elementos())
        delas += (delas.empty() ? "" : " / ") + nomes[c.vista()].texto(nome_do_atributo(c.vista()));
    return delas.empty() ? "" : "Da classe: " + delas;
}

// "Comum 35% (0,6–1,3%) · Incomum resto (1,3–2,2%) · …"
std::string faixas(const Valor& regra) {
    const Valor &niveis = regra["niveis"], &ordem = regra["ordemSorteio"];
    const std::string resto = JS::ou(regra["resto"], "Incomum");
    std::vector<std::string> r;
    const auto por = [&](const std::string& qual, const std::string& chance) {
        return frase("%s %s (%s–%s%%)", qual, chance, fmt_curto(niveis[qual]["min"].real()),
                     fmt_curto(niveis[qual]["max"].real()));
    };
    // Runs backwards; i is tested before it is lowered, so an empty order never uses a wrapped
    // index.
    for (size_t i = ordem.tamanho(); i-- > 0;)
        r.push_back(por(ordem[i].texto(), fmt_pct(niveis[ordem[i].vista()]["chance"].real())));
    // The remainder is not drawn from the order and goes in second: an order of C, B, A gives A,
    // resto, B, C.
    r.insert(r.begin() + (r.empty() ? 0 : 1), por(resto, "resto"));
    return texto::juntos(r, " · ");
}

}  // namespace

void atributos_possiveis(JanelasHud& janelas, const Valor& def, Vec2 onde) {
    const Valor game = dados().obter("game"), regra = game["atributosItem"], nomes = game["atributos"],
                niveis = regra["niveis"];
    const auto tipo = RegrasItens::attr_tipo(def);
    auto& c = janelas.hud.popups->abrir(
        {.especie = "atributos", .ponto = onde, .janela = "shop", .largura = 340, .risco = OURO});
    h4(c.criar<Margem>(Quatro(0, 0, 30, janelas.hud.toque ? 10 : 0)), "ATRIBUTOS ADICIONAIS POSSÍVEIS")
        .quebrar();
    auto& vem = c.criar<Grade>(5, 2);
    for (const auto& [r, n] : regra["porRaridade"].itens()) {
        auto& um = vem.criar<Coluna>(0);
        um.crescer();
        rot(um, n.real() > 0 ? fmt(n.real()) : "–", 17, RAR_NOME(r), 900).alinhar(Alinhar::Centro);
        rot(um, std::string(r), 11, RAR_NOME(r), 700).alinhar(Alinhar::Centro);
    }
    struct Opcao {
        double peso;
        std::string k, nome;
    };
    std::vector<Opcao> lista;
    double total = 0;
    // Only lines that get a name add to total, so the shares are of what is shown: weights 30, 10
    // and 10 give 60%, 20% and 20%.
    for (const auto& [k, peso] : regra["pools"][tipo.pool].itens())
        if (const std::string nome = nome_da_linha(def, std::string(k)); !nome.empty())
            total += peso.real(), lista.push_back({peso.real(), std::string(k), nome});
    std::ranges::stable_sort(lista, std::greater(), &Opcao::peso);
    for (const Opcao& o : lista) {
        const double escala = JS::ou(nomes[o.k]["escalaNivel"], 1.0);
        auto& l = c.criar<Linha>(8);
        if (const std::string desc = nomes[o.k]["desc"].texto(); !desc.empty()) l.por_dica(desc);
        auto& chance = rot(l, fmt_pct(std::round(o.peso / total * 100) / 100), 13, OURO, 800);
        chance.por_minimo({36, 0}), chance.alinhar(Alinhar::Fim);
        auto& nome = rot(l, o.nome, 13, TEXTO, 700);
        nome.quebrar(), nome.crescer();
        // From the floor of Comum to the ceiling of Heroico, scaled per attribute: with the
        // fallbacks 1 and 8, an escalaNivel of 0.5 spans 0.5 to 4.
        rot(l,
            frase("%s–%s%%", fmt1(niveis["Comum"]["min"].real(1) * escala),
                  fmt1(niveis["Heroico"]["max"].real(8) * escala)),
            13, CIANO, 700);
    }
    if (const std::string fixa = regra["conjunto"][tipo.cat][JS::v(def["pvp"]) ? "pvp" : "pve"].texto();
        !fixa.empty())
        texto_rico(
            c,
            marcado("Acima de Comum também vem 1 linha fixa de conjunto: [b]%s[/b].", nome_do_atributo(fixa)),
            12, APAGADO);
    texto_rico(c, marcado("Cada adicional sorteia o próprio nível e o valor dentro da faixa dele: %s.", faixas(regra)),
               12, APAGADO);
}
