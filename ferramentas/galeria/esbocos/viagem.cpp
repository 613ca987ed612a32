// A totem sends one to another. The map shows where that is, the list says how dangerous, the button how
// dear.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/mapa/rumo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

// Kept by the window system between renders: each render builds the tab anew from it, and the
// choosing callbacks write to it.
struct NoTotem {
    std::string para = "REG_KAR_30", busca;
};

// A totem's position is stored as an array; its first two numbers are x and y in tiles.
Vec2 tile_de(const Valor& v) { return {v[0].real(), v[1].real()}; }

// Builds the whole tab from the data and the kept choice: map on one side, list on the other, name
// and price in the foot. Nothing is updated in place; a new choice renders the window again.
void aba_viagem(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NoTotem>();
    const Valor totens = dados().obter("cities")["teleportadores"]["pos"],
                zonas = dados().obter("game")["zones"], vilas = dados().obter("world")["net"]["towns"],
                t = dados().obter("game")["teleporteRegioes"];
    const Vec2 aqui = tile_de(totens[b.regiao]);
    // A base price plus one gold for each `tilesPorOuro` tiles of the way, rounded to whole gold
    // and only then capped. With a base of 10, 50 tiles to the gold and a way of 420, it is
    // round(10 + 8.4) = 18; with a max of 15 it would be 15.
    const auto preco = [&](const std::string& id) {
        return std::min(t["max"].real(), std::round(t["preco"].real() + aqui.distancia(tile_de(totens[id])) /
                                                                            t["tilesPorOuro"].real()));
    };
    std::vector<Valor> regioes;
    // Only regions that have a totem go on. The map and the price look up `totens[id]` for each of
    // them without asking again.
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        if (totens.tem(r["id"].vista())) regioes.push_back(r);
    // The map and the cards share this, so both ways of choosing end in the same state. It holds
    // `e` by reference and runs long after this call, so the state has to outlive the render.
    const auto escolher = [&janelas, &e](const std::string& id) {
        e.para = id;
        janelas.render("shop");
    };

    auto& metades = corpo.criar<Fluxo>(20, 12);
    std::vector<Rumo::Lugar> lugares;
    Valor para;
    for (const Valor& r : regioes) {
        const std::string id = r["id"].texto();
        if (id == e.para) para = r;
        // The region one stands in is no destination; the map gets it apart, as `aqui`.
        if (id != b.regiao)
            lugares.push_back(
                {id, r["name"].texto(), tile_de(totens[id]), Cor::de(zonas[r["zone"].vista()].vista())});
    }
    auto& carta = metades.criar<Rumo>(janelas, aqui, lugares, e.para);
    carta.por_minimo({430, janelas.hud.toque ? 400.0 : 346.0}), carta.crescer();
    carta.escolheu.ligar(escolher);

    auto& lado = metades.criar<Coluna>(8);
    lado.por_minimo({440, 0}), lado.crescer(1.05);
    auto& salvo = lado.criar<Linha>(10);
    auto& local = texto_rico(salvo, marcado("📍 Local salvo: [b]%s[/b]", "Baía da Rede"), 13);
    local.crescer(), local.encaixar(Encaixe::Preenche, Encaixe::Centro);
    estilo_btn(botao(salvo, "Salvar este local", {}), 12, 2, 8);
    auto& campo = campo_win(lado, "Procurar região…");
    campo.nome = "viagem:busca";

    // On a touch screen the cards go straight into the column; otherwise they get a scroll of
    // their own, and `lista` points into that.
    No* lista = &lado;
    if (!janelas.hud.toque) {
        auto& rola = lado.criar<Rolagem>();
        rola.nome = "viagem:lista", rola.ate(268), rola.barras_por_cima(true);
        rola.comecar_em({0, 700});  // where the chosen one stands
        lista = &rola.criar<Margem>(Quatro(0, 0, 12, 0)).criar<Coluna>(6);
    }
    // Continents stand in the order in which the regions first name them.
    std::vector<std::string> continentes;
    for (const Valor& r : regioes)
        if (const std::string c = r["continent"].texto();
            std::ranges::find(continentes, c) == continentes.end())
            continentes.push_back(c);
    for (const std::string& c : continentes) {
        h4(*lista, c);
        std::vector<Valor> daqui;
        for (const Valor& r : regioes)
            if (r["continent"].vista() == c) daqui.push_back(r);
        // Stable, so regions of equal level keep the order of the data: levels 20, 10, 20 become
        // 10, then the first 20, then the second.
        std::ranges::stable_sort(daqui, {}, [](const Valor& r) { return r["levelMin"].real(); });
        for (const Valor& r : daqui) {
            const std::string id = r["id"].texto();
            const bool estou = id == b.regiao;
            // `id` is copied, as the loop's own is gone by the time of a click. A click on the
            // region one stands in does nothing, not even a render.
            auto& f = ficha(*lista, id == e.para, [escolher, id, estou] {
                if (!estou) escolher(id);
            });
            auto& zona = f.figura.criar<Painel>(
                Fundo{.caixa = {.fundo = Cor::de(zonas[r["zone"].vista()].vista())}, .degrau = 1});
            // The strip of zone colour lets touches through, so that the card beneath it still
            // gets them.
            zona.por_minimo({8, 30}), zona.toques_passam = true;
            rot(f.texto, r["name"].texto(), 14, estou ? APAGADO : TEXTO, 800).quebrar();
            rot(f.texto,
                frase("nível %s–%s%s%s", r["levelMin"], r["levelMax"], vilas.tem(id) ? " • cidade" : "",
                      r["zone"].vista() == "verde" ? " • zona verde" : ""),
                12, APAGADO, 600);
            if (estou)
                rot(f.valor, "você está aqui", 12, CIANO, 700);
            else
                dinheiro(f.valor, preco(id), 14);
        }
    }

    // Needs "shop" to be open: the window is dereferenced unasked. The button takes its price from
    // the same `preco` as the cards, so the two agree.
    auto& pe = *janelas.aberta("shop")->pe;
    rot(pe, para["name"].texto(), 14, TEXTO, 800);
    fazer_no_pe(janelas, frase("Viajar (%s)", Moeda::fmt(preco(e.para))), "", {});
}

}  // namespace

void esboco_viagem(Hud& hud) {
    // The tab is registered first, under the name by which the shop is then opened.
    provar_aba({"teleporte", aba_viagem});
    abrir_loja(*hud.janelas, "teleporte", "REG_AER_11", "teleporte");
}
