// The ranking's counter: who is first, one list at a time, and where the player himself stands.
#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"

using namespace kit;

namespace {

// The chosen list, kept in the window's state because a redraw builds the tab from nothing.
struct Lembrado {
    std::string aba = "nivel";
};

void lista_de(JanelasHud& janelas, Coluna& em, const Valor& r) {
    std::vector<Aba> quais;
    for (const Valor& a : r["abas"].elementos()) quais.push_back({a["id"].texto(), a["nome"].texto()});
    // Choosing a tab only stores its id and redraws; the redraw runs aba_ranking again, which asks
    // the server for the stored list. The highlighted tab comes from the reply, not from the
    // stored id.
    abas(em, quais, r["aba"].vista(), [&janelas](const std::string& id) {
        janelas.estado<Lembrado>().aba = id;
        for (const char* onde : {"shop", "social"}) janelas.render(onde);  // whichever shows it
    });
    if (r["l"].vazio()) vazio(em, "Ninguém na lista ainda.");
    for (const Valor& l : r["l"].elementos()) {
        // His own row is known by the character's name and drawn in cyan.
        const bool eu = l["nome"] == estado().character["name"];
        auto& linha = em.criar<Linha>(10);
        // Places 1 to 3 are gold, from 4 on they are dim. The minimum width keeps the names in
        // line.
        auto& pos = rot(linha, frase("%sº", l["pos"]), 15, l["pos"].inteiro() <= 3 ? OURO : APAGADO, 800);
        pos.por_minimo({34, 0});
        rot(linha, l["nome"].texto(), 15, eu ? CIANO : TEXTO, 800);
        // A class without a name in the rules is shown by its id.
        const Valor cls = RegrasClasses::cls(l["classe"].vista());
        rot(linha, frase("%s · Nv %s", JS::ou(cls["name"], l["classe"]), l["nivel"]), 12, APAGADO).crescer();
        rot(linha, l["extra"].texto(), 13, eu ? CIANO : TEXTO);
    }
    separador(em);
    const Valor& eu = r["eu"];
    texto_rico(em,
               eu.nulo() ? Rico("Você ainda não aparece nesta lista.")
                         : marcado("Você: [b]%sº[/b] de %s (%s)", eu["pos"], r["total"], eu["extra"]),
               13, APAGADO);
}

}  // namespace

void aba_ranking(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    nota(corpo, "Os melhores de Orvanth. As listas são do servidor e se atualizam a cada minuto.");
    // The answer is drawn later by the callback, which holds janelas by reference, so the windows
    // must outlive the request.
    janelas.carregar(corpo, "ranking:ver", dic({{"aba", janelas.estado<Lembrado>().aba}}),
                     [&janelas](Coluna& em, const Valor& r) { lista_de(janelas, em, r); });
}
