// The jeweller's and the enchantress's table: runes and enchantments, with a heroic stone beside them when he
// dares to spend one.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/peca_pronta.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// Draws one crafting table for two shop tabs, which differ in the Arte they hand to joias(). A
// draw starts again from the recipe data: joias() filters the recipes, settles level and recipe
// and lays out the choices, then uma_receita() shows the chosen one and puts the button in the
// foot. What was picked stays in NasJoias between draws; a click changes it and renders the shop
// again. Both tabs use the same state type and the bag may change in between, so level, recipe and
// stone are matched against current data on drawing.
struct NasJoias {
    double nivel = 0;
    std::string receita;
    int pedra = -1;  // the place where it lies
};

// What differs between the two.
struct Arte {
    // tipo picks the recipes and pedra the kind of stone that helps; both are compared with the
    // game data, so they must match it to the letter. The other fields are words for the screen.
    const char *tipo, *titulo, *dica, *pedra, *coisa, *heroica;
};
constexpr Arte RUNA{
    "gema", "RUNAS",        "Runas encaixam no Engastar: Raro 1, Épico 2 e Heroico 3 encaixes.",
    "gema", "Runa Heroica", "a runa sai HEROICA"};
constexpr Arte ENCANTO{
    "encantamento", "ENCANTAMENTOS",        "Encantamento: 1 por item (o novo substitui o antigo).",
    "encant",       "Encantamento Heroico", "o encantamento sai HEROICO"};

std::vector<Valor> receitas(const Arte& arte) {
    std::vector<Valor> l;
    const Valor todas = dados().obter("game")["gemas"]["receitas"];
    for (const Valor& r : todas.elementos())
        if (r["tipo"].vista() == arte.tipo) l.push_back(r);
    return l;
}

// Pairs what the recipe asks for with what the bag holds now. The counts are a snapshot, good for
// this draw.
std::vector<Precisa> precisa(const Valor& receita) {
    std::vector<Precisa> l;
    for (const auto& [id, quer] : receita["need"].itens())
        l.push_back({std::string(id), quer.real(), RegrasItens::contar(estado().character["inventory"], id)});
    return l;
}

// The highest within his reach where he can make something, else the highest within his reach, else the lowest.
double nivel_para_comecar(const std::vector<Valor>& todas, const std::vector<double>& niveis) {
    const double dele = Personagem::nivel(estado().character);
    double r = niveis.front(), faz = 0;
    for (const Valor& x : todas) {
        const double n = x["nivel"].real();
        if (n > dele) continue;
        r = std::max(r, n);
        if (std::ranges::all_of(precisa(x), [](const Precisa& p) { return p.tem >= p.quer; }))
            faz = std::max(faz, n);
    }
    return faz > 0 ? faz : r;
}

// The stones that would help, each on its own. Null when none lies beside the work.
void pedra_heroica(JanelasHud& janelas, Coluna& em, NasJoias& e, const Arte& arte) {
    const Valor bolsa = estado().character["inventory"];
    h4(em, "PEDRA HEROICA (opcional)");
    auto& linha = em.criar<Linha>(8);
    bool ha = false, escolhida = false;
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor def = RegrasItens::def(bolsa[i]["id"].vista()), &pedra = def["pedra"];
        if (def["use"].vista() != "pedraChance" || pedra["tipo"].vista() != arte.pedra) continue;
        const int este = static_cast<int>(i);
        auto& s = slot_item(linha, bolsa[i], 48, [&janelas, &e, este] {
            // A second click on the chosen stone takes it back.
            e.pedra = e.pedra == este ? -1 : este;
            janelas.render("shop");
        });
        s.escolhido = e.pedra == este;
        s.canto = fmt_pct(pedra["chance"].real());
        s.encaixar(Encaixe::Preenche, Encaixe::Centro);
        ha = true, escolhida |= s.escolhido;
    }
    // The choice is a place in the bag, not a stone. If that place no longer holds a fitting one,
    // no slot matched above and the choice is dropped, so that another item is not sent in its
    // stead.
    if (!escolhida) e.pedra = -1;
    nota(
        linha,
        ha ? frase(
                 "Coloque uma Pedra de %s: com a chance dela (25%% / 50%% / 100%%) %s; senão vale o sorteio normal. A pedra é "
                 "gasta.",
                 arte.coisa, arte.heroica)
           : "Você não tem Pedra Heroica desse tipo.")
        .crescer();
}

void criar(JanelasHud& janelas, NasJoias& e, const Valor& receita) {
    const Valor pedido = dic({{"out", receita["out"]}});
    // e.pedra may still be set from a recipe that takes stones, so it goes along just when this
    // one has raridadeGema.
    if (e.pedra >= 0 && JS::v(receita["raridadeGema"])) pedido.por("pedra", e.pedra);
    trabalhar(janelas, "npc:joia", pedido, [&janelas, &e](const Valor& r) {
        // The bag has changed, and the remembered place may now hold something else.
        e.pedra = -1;
        if (vale_um_momento(JS::ou(r["rarity"], "Comum")))
            peca_pronta(janelas, dic({{"id", r["out"]}, {"meta", dic({{"rarity", r["rarity"]}})}}));
        return Obra{frase("Criou %s!", nome_do_item(r["out"].vista()))};
    });
}

void uma_receita(JanelasHud& janelas, Coluna& em, NasJoias& e, const Arte& arte, const Valor& r) {
    const Valor &ch = estado().character, def = RegrasItens::def(r["out"].vista());
    auto peca = na_vitrine(em, janelas, r["out"].vista());
    rot(peca.texto, bonus_do_encaixe(def), 15, OURO, 800).quebrar();
    rot(peca.texto, def["desc"].texto(), 13, APAGADO, 600).quebrar();
    dizer_obra(peca.texto, janelas);
    const double custo = r["bronze"].real(), quer = r["nivelPers"].real();
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAIS").crescer();
    rot(titulo, frase("Custo: %s", Moeda::fmt(custo)), 13, custo > RegrasItens::bronze(ch) ? RUIM : OURO,
        800);
    std::string falta = materiais(em, janelas, precisa(r));
    // Must come before the light is set below, because it may clear e.pedra.
    if (JS::v(r["raridadeGema"])) pedra_heroica(janelas, em, e, arte);
    peca.peca.luz = e.pedra >= 0 ? RAR("Heroico") : CIANO;
    // One reason fits beside the button. Missing materials come before missing money, and a level
    // too low replaces both.
    if (falta.empty() && custo > RegrasItens::bronze(ch)) falta = frase("Custo: %s", Moeda::fmt(custo));
    if (quer > Personagem::nivel(ch)) falta = frase("Precisa do nível %s", quer);
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [&janelas, &e, r] { criar(janelas, e, r); });
}

void joias(JanelasHud& janelas, Coluna& corpo, const Arte& arte) {
    auto& e = janelas.estado<NasJoias>();
    const auto todas = receitas(arte);
    if (todas.empty()) return void(vazio(corpo, "Nenhuma receita por enquanto."));
    std::vector<double> niveis;
    for (const Valor& r : todas) niveis.push_back(r["nivel"].real());
    std::ranges::sort(niveis);
    // unique drops only neighbours that are equal, hence the sort before it: 20, 10, 20 becomes
    // 10, 20.
    niveis.erase(std::ranges::unique(niveis).begin(), niveis.end());
    // A level that is not in this list, as on the first draw or after coming from the other tab,
    // is chosen anew.
    if (std::ranges::find(niveis, e.nivel) == niveis.end()) e.nivel = nivel_para_comecar(todas, niveis);
    std::vector<Valor> lista;
    std::ranges::copy_if(todas, std::back_inserter(lista),
                         [&](const Valor& r) { return r["nivel"].real() == e.nivel; });
    const auto achada =
        std::ranges::find_if(lista, [&](const Valor& r) { return r["out"].vista() == e.receita; });
    // lista cannot be empty: e.nivel was taken from the recipes themselves. A remembered recipe
    // that is not of this level gives way to the first one.
    const Valor r = achada == lista.end() ? lista.front() : *achada;
    e.receita = r["out"].texto();

    auto [tipos, escolher, feito] = bancada(corpo);
    if (niveis.size() > 1) {
        h4(tipos, "NÍVEL");
        regua(tipos, niveis, e.nivel, [&janelas, &e](double n) {
            // With the recipe cleared, the next draw takes the first of the new level.
            e.nivel = n, e.receita.clear();
            largar_obra(janelas);
            janelas.render("shop");
        });
    }
    h4(escolher, arte.titulo);
    auto& icones = escolher.criar<Fluxo>(8);
    // The id is copied into the click handler, because lista is gone by the time of a click.
    for (const Valor& q : lista)
        icone_receita(icones, q["out"].vista(), q == r, "", [&janelas, &e, id = q["out"].texto()] {
            e.receita = id;
            largar_obra(janelas);
            janelas.render("shop");
        });
    nota(escolher, arte.dica);
    uma_receita(janelas, feito, e, arte, r);
}

}  // namespace

void aba_runas(JanelasHud& janelas, Coluna& corpo, const Balcao&) { joias(janelas, corpo, RUNA); }
void aba_encantamentos(JanelasHud& janelas, Coluna& corpo, const Balcao&) { joias(janelas, corpo, ENCANTO); }
