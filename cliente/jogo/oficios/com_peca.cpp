/*
 * Lays out what benches for a piece of the hero's own share, and gives back references to the
 * parts so that the bench can add its own. The choice lives in the caller's `escolhida`; a click
 * on another piece drops the last result and draws the "shop" window anew from that state.
 */
#include "cliente/jogo/oficios/com_peca.h"

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_fusao.h"

using namespace kit;

bool veste(const Valor& it) { return RegrasFusao::serve(it["id"].vista()); }

std::string intocavel(const Valor& it) {
    return RegrasItens::travado(it["meta"]) ? "Comprado em loja de NPC" : "";
}

std::string sobre_a_peca(const PecaDoHeroi& p) {
    return frase("%s • Nv %s • %s", RegrasFusao::raridade(p.it),
                 JS::ou(RegrasItens::def(p.it["id"].vista())["level"], 1.0),
                 p.vestida() ? "equipado" : "mochila");
}

void comecar_com(PecaDoHeroi& escolhida, const std::function<bool(const Valor& it)>& convem) {
    // A choice already made stands, even where `convem` would not hold for it.
    if (!escolhida.ref.empty()) return;
    if (const auto l = pecas_do_heroi(convem); !l.empty()) escolhida = l.front();
}

ComPeca com_peca(JanelasHud& janelas, Coluna& corpo, PecaDoHeroi& escolhida,
                 const std::function<bool(const Valor& it)>& serve, const char* nenhuma, double lado) {
    const auto pecas = pecas_do_heroi(serve);
    if (pecas.empty()) {
        vazio(corpo, esc(nenhuma));
        // References must be bound to something, so all four point at `corpo` and `vitrine` stays
        // null. Callers test `peca.ref` before they use any of them.
        return {{}, corpo, corpo, corpo, corpo};
    }
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto& lista = metades.criar<Coluna>(6);
    lista.por_minimo({318, 0});
    if (janelas.hud.toque) lista.crescer();
    PecaDoHeroi p = escolher_peca(lista, pecas, escolhida, [&janelas] {
        largar_obra(janelas);
        janelas.render("shop");
    });
    // `p` was copied before this, so the piece is still drawn whole while the remembered item is
    // emptied; `ref` stays as it was.
    if (janelas.estado<Balcao>().gastando) escolhida.it = {};
    auto& tudo = metades.criar<Coluna>(8);
    tudo.por_minimo({420, 0}), tudo.crescer();
    auto& linha = tudo.criar<Linha>(18);
    auto& peca = linha.criar<Coluna>(4, Alinhar::Centro);
    auto& vitrine = peca.criar<Vitrine>(p.it, lado);
    ver_obra(vitrine, janelas);
    auto& dizeres = linha.criar<Coluna>(3, Alinhar::Centro);
    dizeres.crescer();
    rot(dizeres, nome_do_item(p.it["id"].vista(), p.it["meta"]), 17, RAR_NOME(RegrasFusao::raridade(p.it)),
        800)
        .quebrar();
    return {p, lista, tudo, dizeres, peca, &vitrine};
}
