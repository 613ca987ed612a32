// The jeweller's table: at the left what can be made, at the right one of it with what goes in.
#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Draws the jeweller's rune tab in three areas: kinds and level, the runes to choose from, and the
// chosen rune with its materials and an optional stone. A press changes the remembered entry and
// renders "shop" again, so the tab is rebuilt from that entry and holds no state of its own. The
// materials step returns what is missing as text, and that text goes on to the create button at
// the foot. The create button here marks the moment to play and renders; it does not touch the
// bag.
struct NaBancada {
    std::string filtro = "todos", receita;
    int pedra = -1;
    Rico dito;
    Vitrine::Momento momento = Vitrine::Momento::Nenhum;
};
// The handlers below keep references to an entry of this map; a std::map leaves its entries where
// they are when other keys are added.
std::map<std::string, NaBancada, std::less<>>& bancadas(JanelasHud& janelas) {
    return janelas.estado<std::map<std::string, NaBancada, std::less<>>>();
}

// What goes in; "" when nothing is missing.
std::string o_que_vai(Coluna& em, JanelasHud& janelas, const Valor& receita,
                      std::optional<double> custo = {}) {
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAIS").crescer();
    if (custo) rot(titulo, frase("Custo: %s", Moeda::fmt(*custo)), 13, OURO, 800);
    std::vector<Precisa> l;
    for (const auto& [id, quer] : receita["need"].itens())
        l.push_back({std::string(id), quer.real(), RegrasItens::contar(estado().character["inventory"], id)});
    return materiais(em, janelas, l);
}

// --- runes ---

void aba_runas(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = bancadas(janelas)["gema"];
    // The & binds to ch alone, so bolsa is a Valor of its own and not a reference.
    const Valor &ch = estado().character, bolsa = ch["inventory"];
    auto [tipos, escolher, feito] = bancada(corpo);
    std::vector<Valor> lista;
    for (const Valor& r : dados().obter("game")["gemas"]["receitas"].elementos())
        if (r["tipo"].vista() == "gema") lista.push_back(r);
    // What is remembered is the id of the item that comes out, because the slots below compare it
    // with the recipe's "out".
    if (e.receita.empty()) e.receita = "ITM_GEMA_MAGIA";

    h4(tipos, "NÍVEL");
    auto& niveis = regua(tipos.criar<Linha>(), {20}, 20, [](double) {});
    niveis.por_minimo({56, 0});
    h4(escolher, "RUNAS");
    Valor r;
    auto& icones = escolher.criar<Fluxo>(8);
    for (const Valor& q : lista) {
        auto& s =
            slot_item(icones, dic({{"id", q["out"]}, {"qty", 1}}), 60, [&janelas, &e, id = q["out"].texto()] {
                e.receita = id;
                janelas.render("shop");
            });
        s.canto.clear();
        s.escolhido = q["out"].vista() == e.receita;
        if (s.escolhido) r = q;
    }
    nota(escolher,
         "Runas encaixam no Engastar: Raro 1, Épico 2 e Heroico 3 encaixes. As Magias só valem para as "
         "classes delas.");

    const Valor def = RegrasItens::def(r["out"].vista());
    auto& linha = feito.criar<Linha>(18);
    auto& v = linha.criar<Vitrine>(dic({{"id", r["out"]}}), 124);
    // The exchange reads the moment and clears it in one step, so the effect plays in the render
    // right after the press and not again when something else renders.
    v.tocar(std::exchange(e.momento, Vitrine::Momento::Nenhum));
    v.luz = e.pedra >= 0 ? RAR("Heroico") : CIANO;
    auto& t = linha.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    rot(t, def["name"].texto(), 17, TEXTO, 800).quebrar();
    rot(t, def["desc"].texto(), 13, APAGADO, 600).quebrar();
    const std::string falta = o_que_vai(feito, janelas, r, r["bronze"].real());

    h4(feito, "PEDRA HEROICA (opcional)");
    auto& pedra = feito.criar<Linha>(12);
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor p = RegrasItens::def(bolsa[i]["id"].vista());
        // Other items are skipped but i still counts them, so e.pedra is a position in the bag and
        // not among the stones.
        if (p["use"].vista() != "pedraChance" || p["pedra"]["tipo"].vista() != "gema") continue;
        auto& s = slot_item(pedra, bolsa[i], 48, [&janelas, &e, i] {
            // A second press on the same stone takes it back: with e.pedra at 3, pressing place 3
            // gives -1, which means no stone.
            e.pedra = e.pedra == static_cast<int>(i) ? -1 : static_cast<int>(i);
            janelas.render("shop");
        });
        s.escolhido = e.pedra == static_cast<int>(i);
        s.canto = fmt_pct(p["pedra"]["chance"].real());
        s.encaixar(Encaixe::Preenche, Encaixe::Centro);
    }
    auto& dica = nota(pedra,
                      "Coloque uma Pedra de Runa Heroico: com a chance dela (25% / 50% / 100%) a runa sai "
                      "HEROICA; senão vale o sorteio normal. A pedra é gasta.");
    dica.crescer();
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [&janelas, &e] {
        e.momento = Vitrine::Momento::Feito;
        janelas.render("shop");
    });
}

}  // namespace

void esboco_runas(Hud& hud) {
    esboco_engaste(hud);
    // The tab is handed over under "gemas" before the shop is opened with that same key.
    provar_aba({"gemas", aba_runas});
    abrir_loja(*hud.janelas, "joalheiro", "REG_AER_11", "gemas");
}
