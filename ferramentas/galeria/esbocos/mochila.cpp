// "Inventário": the bag, and the card of what lies in it.
#include "cliente/base/estado.h"
#include "cliente/ui/popups.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// What the tables call a base value; the workshop of things has the whole list.
std::string nome_do_valor(std::string_view k) {
    // These short names win over the game's own table, which is asked only for keys not listed
    // here. A key that neither knows is shown as it is.
    constexpr std::pair<std::string_view, const char*> NOMES[] = {
        {"atq", "Poder de Ataque"}, {"mag", "Poder da Habilidade"},
        {"def", "Armadura"},        {"mdef", "Resistência"},
        {"maxHp", "Vida"},          {"maxMana", "Mana"}};
    for (const auto& [id, nome] : NOMES)
        if (id == k) return nome;
    return JS::ou(dados().obter("game")["atributos"][k]["nome"], k);
}

// A slot missing from the table is shown by its id, so the card's subtitle still has something to
// say.
std::string nome_do_slot(const Valor& slot) {
    for (const Valor& s : dados().obter("game")["equipmentSlots"].elementos())
        if (s["id"] == slot) return s["name"].texto();
    return slot.texto();
}

void valores(Coluna& em, const Valor& def, const Valor& meta) {
    const double fator = RegrasItens::mel_fator(meta), mel = RegrasItens::mel_nivel(meta);
    auto& c = em.criar<Coluna>(2);
    for (const auto& [k, v] : def["stats"].itens())
        if (v.real() > 0) bonus(c, "+" + JS::texto(JS::round(v.real() * fator * 10) / 10), nome_do_valor(k));
    // Attribute lines are percentages, unlike the base values above, and take their colour from
    // their own tier `t`, not from the item's rarity.
    for (const Valor& l : meta["attrs"].elementos())
        bonus(c, "+" + fmt_pct(RegrasItens::attr_linha_v(l, def) * fator),
              frase("%s (%s)", nome_do_valor(l["k"].vista()), l["t"]), RAR_NOME(l["t"].vista()));
    // This looks at `c` alone. Runes and the enchantment go straight into `em`, so an item that
    // has nothing but a rune still gets this line.
    if (c.filhos().empty()) rot(c, "Sem status", 12, APAGADO);

    const auto sinal = [&](const char* s, Cor cor, const Rico& texto) {
        auto& linha = em.criar<Linha>(6);
        rot(linha, s, 13, cor, 800).encaixar(Encaixe::Preenche, Encaixe::Inicio);
        texto_rico(linha, texto, 12, cor).crescer();
    };
    // Counts just the entries whose gem has a definition, while the footer takes the length of
    // `gemas` as the number of places. Three entries with one known gem read "1/3 runas".
    size_t runas = 0;
    for (const Valor& g : meta["gemas"].elementos())
        if (const Valor gema = RegrasItens::def(g.texto()); !gema.nulo()) {
            sinal("◆", "#b878d2",
                  marcado("%s — +%s %s", gema["name"], fmt_pct(gema["gema"]["v"].real()),
                          nome_do_valor(gema["gema"]["k"].vista())));
            ++runas;
        }
    if (const Valor e = RegrasItens::def(meta["encant"].texto()); !e.nulo()) {
        std::string stats;
        for (const auto& [k, v] : e["encant"]["stats"].itens())
            stats += frase("%s+%s %s", stats.empty() ? "" : ", ", fmt_pct(v.real()), nome_do_valor(k));
        sinal("✦", "#5cbfa1", marcado("%s — %s", e["encant"]["nome"], stats));
    }
    // Either half of the footer may be absent. The dot goes in only when the improvement came
    // first, and with neither half no note is made. A factor of 1.2 passes 0.2 to the percentage.
    std::string pe;
    if (mel > 0) pe = frase("Melhoria +%s: +%s nos atributos", mel, fmt_pct(fator - 1));
    if (const size_t lugares = meta["gemas"].tamanho())
        pe += frase("%s%s/%s runas", pe.empty() ? "" : " · ", runas, lugares);
    if (!pe.empty()) nota(em, pe);
}

}  // namespace

// Opens the card at `ponto` for one item, with a button for each entry of `acoes`. An item without
// a definition returns before the popup is asked for, so no empty card appears.
void cartao_item(JanelasHud& janelas, const Valor& it, Vec2 ponto, const std::vector<AcaoDeItem>& acoes) {
    const Valor def = RegrasItens::def(it["id"].texto()), meta = it["meta"];
    if (def.nulo()) return;
    const bool equipa = def["use"].vista() == "equip";
    // The rarity of this very item goes before the one in its definition, and "Comum" stands in
    // when neither has one.
    const std::string raridade = JS::ou(JS::ou(meta["rarity"], def["rarity"]), "Comum");
    const double mel = RegrasItens::mel_nivel(meta);
    // The `especie` given here is the name the buttons below close by, so the two must stay the
    // same.
    auto& c = janelas.hud.popups->abrir({.especie = "cartao",
                                         .ponto = ponto,
                                         .janela = "inventory",
                                         .largura = 260,
                                         .risco = equipa ? RAR(raridade) : LINHA});
    auto& topo = c.criar<Linha>(10);
    // The slot is built anew with a quantity of 1: the card speaks of one piece, whatever the pile
    // holds.
    slot_item(topo, dic({{"id", it["id"]}, {"qty", 1}, {"meta", meta}}), 56)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    auto& ao_lado = topo.criar<Margem>(Quatro(0, 0, 18, 0));  // the cross
    ao_lado.crescer();
    auto& nomes = ao_lado.criar<Coluna>(1);
    rot(nomes, def["name"].texto() + (mel > 0 ? " +" + fmt(mel) : ""), 15,
        equipa ? RAR_NOME(raridade) : TEXTO, 800)
        .quebrar();
    std::string sub;
    // Joins the parts of the subtitle and passes over empty ones, so callers needn't test first.
    // "Raro", an empty class and "Arma" give "Raro • Arma", with no doubled dot.
    const auto parte = [&](const std::string& p) {
        if (!p.empty()) sub += (sub.empty() ? "" : "\u00a0• ") + p;  // no line begins with a dot
    };
    if (equipa) parte(raridade);
    if (JS::v(def["level"])) parte(frase("Nv %s", def["level"]));
    // The class name comes first; the set's name is used when there is no class to show.
    parte(JS::ou(RegrasClasses::cls(def["class"].texto())["name"], def["conjuntoNome"]).texto());
    if (equipa) parte(nome_do_slot(def["slot"]));
    nota(nomes, sub);

    if (equipa)
        valores(c, def, meta);
    else if (JS::v(def["desc"]))
        rot(c, def["desc"].texto(), 13, TEXTO, 600).quebrar();

    if (const double venda = def["sell"].real(); venda > 0) {
        auto& linha = c.criar<Linha>(6);
        rot(linha, "Vende por", 12, APAGADO);
        dinheiro(linha, venda);
    }
    if (acoes.empty()) return;
    auto& botoes = c.criar<Fluxo>(6);
    // The first action gets the main tone, so the order of `acoes` matters. Each action is copied
    // into its button because the list belongs to the caller, and it may be empty, in which case
    // the button only closes the card.
    for (size_t i = 0; i < acoes.size(); ++i)
        botao(
            botoes, acoes[i].texto,
            [&janelas, acao = acoes[i].acao] {
                // Closing comes before the action, so a card that the action itself opens under
                // this name is not shut again.
                janelas.hud.popups->fechar("cartao");
                if (acao) acao();
            },
            i == 0 ? Tom::Principal : Tom::Comum)
            .crescer();
}

void esboco_mochila(JanelasHud& janelas, Coluna& corpo) {
    const Valor lugares = estado().character["inventory"];
    auto& grade = corpo.criar<Grade>(5, 6);
    for (const Valor& it : lugares.elementos()) {
        // The slot is made before the test for emptiness: free places must still fill their cell
        // in the grid, but they get no handler.
        auto& s = slot_item(grade, it, 48);
        if (it.nulo()) continue;
        const Valor def = RegrasItens::def(it["id"].texto());
        // The kinds are tried in order: equipment, bags to open, things that heal. Whatever fits
        // none keeps an empty list, and its card shows no buttons.
        std::vector<AcaoDeItem> acoes;
        if (def["use"].vista() == "equip")
            acoes = {{"Equipar"}};
        else if (def["use"].vista() == "bolsa")
            acoes = {{"Abrir"}, {frase("Abrir todas (%s)", it["qty"])}};
        else if (def["heal"].eh_dic())
            acoes = {{"Usar"}, {"Pôr na bolinha Q"}};
        // The item and its actions are copied, since both end with this turn of the loop. The slot
        // is held by reference, and its corner is worked out at the tap, when the layout has given
        // it its place.
        s.apertou.ligar([&janelas, &s, it, acoes] { cartao_item(janelas, it, canto_de(s), acoes); });
    }
    auto& mais = grade.criar<SlotItem>(48);
    mais.canto_meio = "+", mais.rodape = "200";
    mais.por_dica("Comprar 1 espaço na mochila");

    // The footer belongs to the window and not to `corpo`, so "inventory" must already be open
    // when this runs.
    auto& pe = *janelas.aberta("inventory")->pe;
    carteira(pe).crescer();
    estilo_btn(botao(pe, "⇅ Organizar", {}), 12, 2, 6)
        .por_dica("Junta as pilhas e agrupa por tipo (equipamentos, poções, comidas, materiais…)");
}
