// The furnace refines what was gathered: ore, wood, herbs. One picks by the raw thing, not by what comes of it.
#include <algorithm>
#include <map>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

using namespace kit;

namespace {

constexpr Cor BRASA = "#e2692b";

// What the tab remembers for one shop: the kind of furnace that is open and the id of the chosen
// recipe. aba_fornalha corrects both on each drawing, so a stale or unset value lasts only until
// then.
struct NaFornalha {
    std::string tipo, receita;
};
using Fornalhas =
    std::map<std::string, NaFornalha, std::less<>>;  // a mill is no sawmill: each shop keeps its own

// The first entry of "need" counts as the raw thing, so the order of the entries in the recipe
// data matters. "need" must not be empty; aba_fornalha keeps such recipes out of the list.
std::string cru(const Valor& receita) { return std::string(receita["need"].itens()[0].chave()); }

// What he chose, else what he can make now, else what he has anything for.
Valor qual(const std::vector<Valor>& lista, const std::string& escolhida) {
    const Valor &ch = estado().character, &bolsa = ch["inventory"];
    // Gives the first recipe that passes the test, or a null Valor when none does; that null is
    // what sends qual on to its next test.
    const auto primeira = [&](const auto& serve) {
        const auto r = std::ranges::find_if(lista, serve);
        return r == lista.end() ? Valor() : *r;
    };
    if (const Valor r = primeira([&](const Valor& x) { return x["id"].vista() == escolhida; }); !r.nulo())
        return r;
    if (const Valor r = primeira([&](const Valor& x) {
            return RegrasOficios::fornadas(bolsa, x) >= 1 && RegrasOficios::sabe(ch, x);
        });
        !r.nulo())
        return r;
    // Owning a single unit of the raw material is enough here, even if it is too little for a
    // batch or his level is too low.
    if (const Valor r = primeira([&](const Valor& x) { return RegrasItens::contar(bolsa, cru(x)) > 0; });
        !r.nulo())
        return r;
    // Needs a list with something in it; aba_fornalha returns early when it is empty.
    return lista.front();
}

// Draws one icon for each recipe, under its raw material. The heading takes its profession from
// the first recipe alone, so the list should hold recipes of one profession.
void materias(JanelasHud& janelas, Coluna& em, NaFornalha& e, const std::vector<Valor>& lista) {
    const Valor& ch = estado().character;
    const std::string prof = RegrasOficios::profissao(lista.front());
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAL").crescer();
    rot(titulo, RegrasOficios::nome(prof), 13, APAGADO, 700);
    rot(titulo, frase("Nv %s", RegrasOficios::nivel(ch, prof)), 13, CIANO, 800);
    auto& icones = em.criar<Fluxo>(8);
    for (const Valor& r : lista) {
        const std::string material = cru(r);
        const double tem = RegrasItens::contar(ch["inventory"], material);
        auto& s = icone_receita(icones, material, r["id"].vista() == e.receita,
                                RegrasOficios::sabe(ch, r) ? "" : frase("Nv %s", r["nivelCraft"]),
                                [&janelas, &e, id = r["id"].texto()] {
                                    // The choice is stored before the redraw because the next
                                    // drawing reads it from e. The id is captured by value, while
                                    // e stays in the window's state, in a map whose references
                                    // survive the insertion of other shops.
                                    e.receita = id;
                                    largar_obra(janelas);
                                    janelas.render("shop");
                                });
        // The count shows only when the footer is free, that is, when he knows the recipe;
        // otherwise the footer tells the level needed.
        if (tem > 0 && s.rodape.empty()) s.canto = fmt(tem);
        if (tem <= 0) s.apagado = true;
    }
    texto_rico(em,
               marcado("Do 2º nível em diante o refino pede também %s.",
                       negrito(colorido(CIANO, esc("1 refinado do nível de baixo")))),
               12, APAGADO);
}

void refinar(JanelasHud& janelas, const Valor& receita, const Valor& vezes) {
    trabalhar(janelas, "npc:fundir", dic({{"receita", receita["id"]}, {"vezes", vezes}}),
              [nome = nome_do_item(receita["out"].vista())](const Valor& r) {
                  return Obra{frase("Fundição: +%s %s.", r["qtd"], nome)};
              });
}

}  // namespace

// Settles the furnace first, then the recipes it takes, then the chosen recipe, and only then
// draws the materials, the result and the buttons. Each click changes the remembered state and
// draws the shop again through these same steps.
void aba_fornalha(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<Fornalhas>()[b.loja];
    const auto fornos = RegrasOficios::fornos(b.ficha);
    // A remembered kind that this shop does not offer, as on a first visit, gives way to the one
    // named in "fundir", or else to the first furnace. The shop must have at least one.
    if (std::ranges::find(fornos, e.tipo, &RegrasOficios::Forno::tipo) == fornos.end()) {
        const auto da_casa =
            std::ranges::find(fornos, b.ficha["fundir"].vista(), &RegrasOficios::Forno::tipo);
        e.tipo = (da_casa == fornos.end() ? fornos.front() : *da_casa).tipo;
    }
    std::vector<Valor> lista;
    const Valor todas = dados().obter("crafting")["recipes"]["fundicao"];
    for (const Valor& r : todas.elementos())
        if (RegrasOficios::tipo_do_forno(r) == e.tipo && !r["need"].vazio()) lista.push_back(r);

    auto [tipos, escolher, feito] = bancada(corpo);
    std::vector<Aba> l;
    for (const auto& f : fornos) l.push_back({f.tipo, f.nome});
    filtros(tipos, l, e.tipo, [&janelas, &e](const std::string& id) {
        // Another furnace has other recipes, so the old choice is dropped and qual picks anew.
        e = {id, {}};
        largar_obra(janelas);
        janelas.render("shop");
    });
    if (lista.empty()) return void(vazio(feito, "Nada para fundir aqui."));
    const Valor r = qual(lista, e.receita), &ch = estado().character;
    // Written back before materias runs, since it marks the icon whose id equals e.receita.
    e.receita = r["id"].texto();
    materias(janelas, escolher, e, lista);

    const std::string prof = RegrasOficios::profissao(r);
    const double nivel = RegrasOficios::nivel(ch, prof), n = RegrasOficios::fornadas(ch["inventory"], r);
    const bool sabe = RegrasOficios::sabe(ch, r);
    auto peca = na_vitrine(feito, janelas, r["out"].vista());
    peca.peca.luz = BRASA;
    std::string conta;
    std::vector<Precisa> precisa;
    // One pass builds both the sum in words and the list for materiais. A need of 3 ore and 1 coal
    // reads "3 ore + 1 coal", followed by the yield, which is 1 when the recipe gives no "qty".
    for (const auto& [id, quer] : r["need"].itens()) {
        conta += frase("%s%s %s", conta.empty() ? "" : " + ", quer, RegrasItens::nome(id));
        precisa.push_back({std::string(id), quer.real(), RegrasItens::contar(ch["inventory"], id)});
    }
    rot(peca.texto, frase("%s → %s", conta, JS::ou(r["qty"], 1.0)), 13, APAGADO, 700).quebrar();
    rot(peca.texto,
        frase("%s Nv %s (você: %s)", RegrasOficios::nome(prof), JS::ou(r["nivelCraft"], 1.0), nivel), 12,
        sabe ? BOM : RUIM, 700);
    dizer_obra(peca.texto, janelas);
    h4(feito, "MATERIAIS");
    std::string falta = materiais(feito, janelas, precisa);
    // Too low a level replaces whatever materiais reported missing, as more material would not
    // help him.
    if (!sabe) falta = frase("Precisa %s Nv %s", RegrasOficios::nome(prof), r["nivelCraft"]);

    auto& pe = *janelas.aberta("shop")->pe;
    pe.criar<Espaco>().crescer();
    auto& todos = botao(pe, frase("Todos (%d)", n), [&janelas, r] { refinar(janelas, r, "todos"); });
    // With a single batch at hand this would do the same as the button beside it, so it asks for
    // two or more.
    todos.por_ativo(sabe && n >= 2 && !b.gastando);
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [&janelas, r] { refinar(janelas, r, 1); });
}
