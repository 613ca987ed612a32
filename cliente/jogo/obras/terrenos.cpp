/*
 * Decides where a farm plot may stand, paints that onto the world, and runs the scroll from its
 * first use to the order for the building work. The constructor keeps the plot kind and the
 * grounds others build on; marcar then gathers the occupied ground around the player and judges
 * each near area, and desenhar paints those judgements. olhar answers for one exact place out of
 * the same occupied list. escolher_terreno ties it together: it creates the layer, lets the
 * picking mode ask olhar, frees the layer and sends the chosen corner.
 */
#include "cliente/jogo/obras/terrenos.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/palco/pintor.h"

namespace {

// LONGE_TILES limits how far from the player an area's middle may lie, ANDOU_TILES how far he
// walks before that is worked out anew. Keep the second well below the first, or areas would come
// into reach unmarked.
constexpr double LONGE_TILES = 60, ANDOU_TILES = 10;
constexpr Cor LIVRE = "#e8c24a", OUTRA = "#b9b9b9";

bool aberta(const Valor& area) {
    return RegrasObras::aberta(area, MissoesCliente::ativa, MissoesCliente::feita);
}

Valor lote_de(std::string_view qual) { return dados().obter("farm")["plots"][qual]; }
std::string lote_do_pergaminho(std::string_view item) { return RegrasItens::def(item)["plot"].texto(); }

}  // namespace

// n_ and de_guilda_ are read through the member lote_, because the parameter has been moved from
// by then. So lote_ must stay declared before them in the class.
Terrenos::Terrenos(Jogo& jogo, std::string lote, Valor canteiros)
    : jogo_(jogo),
      lote_(std::move(lote)),
      n_(static_cast<int>(lote_de(lote_)["size"].real())),
      cerca_(RegrasObras::cerca()),
      de_guilda_(JS::v(lote_de(lote_)["guilda"])),
      canteiros_(std::move(canteiros)) {
    ordem = -2;  // below the plot itself
    marcar();
}

void Terrenos::marcar() {
    // Kept in pixels, as the position is; it is divided by TILE wherever it meets farm rectangles,
    // which are in tiles.
    marcadas_de_ = jogo_.jogador->posicao;
    ocupados_.clear(), areas_.clear();
    const auto por = [&](const Valor& f) {
        const Ret q = ret_de(f).crescido(cerca_);
        // Twice the reach of the areas: an area whose middle is just within 60 tiles stretches
        // further out, and the farms at its far end still have to count.
        if (q.meio().distancia(marcadas_de_ / TILE) < 2 * LONGE_TILES) ocupados_.push_back(q);
    };
    for (const Valor& f : jogo_.fazendas->todas()) por(f);
    for (const Valor& o : canteiros_.elementos()) por(o);
    // Only now may areas be judged, as examinar asks ocupado, which reads the list filled above.
    const Valor todas = Lugares::areas();
    for (const Valor& a : todas.elementos()) {
        const Vec2 longe = ret_de(a).meio() - marcadas_de_ / TILE;
        if (std::abs(longe.x) < LONGE_TILES && std::abs(longe.y) < LONGE_TILES && aberta(a))
            areas_.push_back(examinar(a));
    }
}

// Both sides carry their fences: the stored rectangles were grown in marcar, and nao_cabe passes a
// square that includes the new plot's own fence.
bool Terrenos::ocupado(const Ret& tiles) const {
    return std::ranges::any_of(ocupados_, [&](const Ret& o) { return o.cruza(tiles); });
}

Terrenos::Area Terrenos::examinar(const Valor& a) const {
    const std::string nao = nao_cabe(a), nome = JS::ou(a["name"], "Área de fazendas");
    return {ret_de(a) * TILE, nao.empty(),
            frase("%s (%s×%s) — %s", nome, a["w"], a["h"],
                  nao.empty() ? "use o Pergaminho da Fazenda aqui dentro" : nao)};
}

// Every second place is tried: dry where its first, middle and last rows are.
std::string Terrenos::nao_cabe(const Valor& a) const {
    // lado is the plot with a fence on both sides: a plot of 16 with a fence of 1 needs 18.
    const int x0 = static_cast<int>(a["x"].real()), y0 = static_cast<int>(a["y"].real()),
              w = static_cast<int>(a["w"].real()), h = static_cast<int>(a["h"].real()),
              lado = n_ + 2 * cerca_;
    if (JS::v(a["guilda"]) && !de_guilda_) return "SÓ DE GUILDAS";
    if (!RegrasObras::recebe(a, lote_)) return "SÓ PARA O SÍTIO DAS MISSÕES";
    if (lado > w || lado > h) return "PEQUENA para este pergaminho";
    bool seca = false;
    // The last start is included, so an area exactly lado high still gets one try. With a height
    // of 20 and a lado of 18 the rows y0 and y0 + 2 are tried.
    for (int y = y0; y <= y0 + h - lado; y += 2)
        for (int x = x0; x <= x0 + w - lado; x += 2) {
            bool molha = false;
            for (const int j : {y, y + lado / 2, y + lado - 1})
                for (int i = x; i < x + lado && !molha; ++i)
                    molha = !RegrasObras::nao_serve(jogo_.mundo->mapa, a, i, j).empty();
            if (molha) continue;
            // Remembers that the ground itself would have done somewhere, which tells a taken area
            // from an unsuitable one once no place is found.
            seca = true;
            if (!ocupado(Ret(x, y, lado, lado))) return {};
        }
    return seca ? "JÁ TEM FAZENDA" : "TEM ÁGUA: não cabe";
}

// The tile is the plot's middle, so the corner lies half a plot and one fence up and left. With n_
// 16, a fence of 1 and i = 100, x is 91 and the square covers 91 to 108.
ObrasCliente::Exame Terrenos::olhar(int i, int j) const {
    const int x = i - n_ / 2 - cerca_, y = j - n_ / 2 - cerca_, lado = n_ + 2 * cerca_;
    // The area under the middle tile stands for the whole square; a reason found against it holds
    // for every tile, and nao_serve is then not asked.
    const Valor area = RegrasObras::area_em(i, j);
    std::string fora;
    if (area.nulo())
        fora = "Fora da área de fazendas (contorno amarelo)";
    else if (!aberta(area))
        fora = "Terreno de treino: só para quem está nas missões da fazenda";
    else if (!RegrasObras::recebe(area, lote_))
        fora = "Terreno de treino: só para o sítio das missões da fazenda";
    else if (JS::v(area["guilda"]) && !de_guilda_)
        fora = "Área das fazendas de guilda";
    ObrasCliente::Exame e;
    for (int b = y; b < y + lado; ++b)
        for (int a = x; a < x + lado; ++a) {
            // Unlike nao_cabe, which samples three rows, this looks at each tile, since every one
            // is painted in its own colour.
            std::string nao = fora.empty() ? RegrasObras::nao_serve(jogo_.mundo->mapa, area, a, b) : fora;
            if (nao.empty() && ocupado(Ret(a, b, 1, 1))) nao = "Bate em outra fazenda ou construção";
            e.casas.push_back({a, b, nao.empty()});
            // The first reason met is kept, row by row from the top left; later ones only colour
            // their tile. Without any, the place is good.
            if (e.motivo.empty()) e.motivo = nao;
        }
    e.ok = e.motivo.empty();
    e.contorno = Ret(x * TILE, y * TILE, lado * TILE, lado * TILE);
    return e;
}

void Terrenos::ao_quadro(double) {
    // Walking a few steps leaves the marks as they are, which spares judging all areas in every
    // frame.
    if (jogo_.jogador->posicao.distancia(marcadas_de_) > ANDOU_TILES * TILE) marcar();
}

void Terrenos::desenhar(Pintor& p) {
    for (const Area& a : areas_) {
        const Cor cor = a.livre ? LIVRE : OUTRA;
        const Ret& r = a.onde;
        const Vec2 cantos[] = {{r.x, r.y}, {r.direita(), r.y}, {r.direita(), r.baixo()}, {r.x, r.baixo()}};
        p.linhas(cantos, cor, 2, {.traco = 8, .vao = 8, .fechada = true});
        escrever(p, a.diz, Ret(r.x, r.y - 20, r.w, 16), Fontes::letra_do_mundo(12, cor));
    }
}

// --- from the scroll to the first post ---

void ObrasCliente::pergaminho_fazenda(std::string item) {
    const Valor lote = lote_de(lote_do_pergaminho(item));
    if (!lote.eh_dic()) return jogo_.negar("Esse tamanho de fazenda não existe mais.");
    // The missing guild is dealt with first, so that the rank is only read from a guild that is
    // there.
    const Valor& guilda = jogo_.hud()->social->guilda();
    if (JS::v(lote["guilda"]) && guilda.nulo())
        return jogo_.negar("A fazenda 64×64 é da guilda: só o líder de uma guilda pode colocar.");
    if (JS::v(lote["guilda"]) && guilda["meuCargo"].vista() != "lider")
        return jogo_.negar("Só o líder da guilda coloca a fazenda da guilda.");
    iniciar(escolher_terreno(std::move(item)));
}

// The item is taken by value because the coroutine still needs it after the server and the player
// have answered.
Tarefa<void> ObrasCliente::escolher_terreno(std::string item) {
    const std::string qual = lote_do_pergaminho(item);
    const Valor lote = lote_de(qual);
    const int n = static_cast<int>(lote["size"].real());
    const std::string chamado = JS::ou(lote["name"], "Fazenda");
    const Valor r = co_await rede().pedir("obra:canteiros");
    const Ref<Terrenos> terrenos = jogo_.mundo->nomes.criar<Terrenos>(jogo_, qual, r["l"]);
    Posicionar p;
    p.nome = chamado;
    // The Ref is tested at each call, as the layer may be gone while the player is still choosing.
    p.olhar = [terrenos](int i, int j) { return terrenos ? terrenos->olhar(i, j) : Exame(); };
    const auto casa = co_await posicionar(std::move(p));
    if (terrenos) terrenos->liberar();
    if (!casa) co_return;
    // The server gets the plot's corner without the fence, counted back from the middle just as in
    // olhar: for a plot of 16 on tile 100 that is 92.
    const Valor pedido =
        dic({{"kind", "fazenda"}, {"item", item}, {"x", casa->i - n / 2}, {"y", casa->j - n / 2}});
    co_await iniciar_obra(pedido,
                          frase("Construção de %s começou! Entregue os materiais das 3 fases (chegue perto e "
                                "{aperte F|toque no botão}) — no fim a fazenda aparece cercada e arada.",
                                chamado));
}
