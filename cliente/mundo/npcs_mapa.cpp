/*
 * Turns one entry of the map into nodes on the stage. `criar` sends doors to `porta`; for people
 * it makes the figure, then its body, its name, the teleport stone and at last the quest mark.
 * That order matters: `por_totem` moves the name up over the stone, and the mark's place is
 * measured from where the name then is. Each step adds its nodes to `nos`, which is how `liberar`
 * can take them away together.
 */
#include "cliente/mundo/npcs_mapa.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/colisao.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "motor/palco/controles/rotulo.h"
#include "motor/palco/corpo.h"
#include "motor/palco/sprite.h"

namespace {

constexpr int ACIMA_DE_TODOS = 2;          // people on balconies and roofs
constexpr double NOME = 11, OFICIO = 8.5;  // sizes of what is written over people
constexpr Cor COR_DO_OFICIO = "#d9cfae";

// The rectangle lies around the node's own origin, so `meio` is the middle of the wall and not its
// corner. Callers pass the foot point less half the height, which puts the lower edge on the foot
// point.
Muro& caixa(No& pai, Vec2 meio, Vec2 tamanho) {
    auto& muro = pai.criar<Muro>(std::vector{Ret::ao_redor({}, tamanho)});
    muro.posicao = meio;
    return muro;
}

// What somebody is called, over what he does or sells; "" leaves that out.
Letreiro& nomear(Mundo& mundo, Vec2 baixo, const std::string& nome, const std::string& oficio = "",
                 double tam = NOME) {
    auto& l = mundo.nomes.criar<Letreiro>();
    l.linha(0, oficio, Fontes::letra_do_mundo(OFICIO, COR_DO_OFICIO));
    l.linha(1, nome, Fontes::letra_do_mundo(tam));
    l.espaco = -1;
    l.posicao = baixo;
    return l;
}

// The parent takes over the label, and the caller gets a plain reference to it. `baixo` is in the
// parent's coordinates.
Rotulo& escrever_em(Visual& nomes, std::unique_ptr<Rotulo> rotulo, Vec2 baixo) {
    auto& r = nomes.juntar(std::move(rotulo));
    Fontes::ancorar_baixo(r, baixo.x, baixo.y);
    return r;
}

NpcRef porta(Mundo& mundo, const Valor& dados) {
    auto n = std::make_shared<NpcMapa>();
    n->dados = dados;
    const Vec2 pe = ponto_de(dados);
    auto& sinal = mundo.objetos.criar<Visual>();
    // The node stands one pixel below the foot point and its glyph is anchored one pixel above the
    // node, so the two cancel out: for y 640 that is 641 - 1 = 640.
    sinal.posicao = pe + Vec2(0, 1);
    escrever_em(sinal, Fontes::rotulo("⌂", 16, "#ffe9a8", "#2a160b", 4), {0, -1});
    n->porta = sinal;
    n->rotulo = nomear(mundo, pe - Vec2(0, 18), JS::ou(dados["label"], "Entrada"), "", 10);
    // The caption hangs under `mundo.nomes` and not under the sign, so it has to be listed by
    // itself.
    n->nos = {sinal, *n->rotulo};
    return n;
}

// A teleport stone on its paving, among trees. The figure itself stays, unseen: it is what one talks to.
void por_totem(Mundo& mundo, NpcMapa& n) {
    const Valor cfg = dados().obter("cities")["teleportadores"];
    const Valor& tp = n.dados["tp"];
    const std::string estilo = JS::ou(tp["pk"], "campo");
    const Valor& caminho = JS::ou(cfg["totens"][estilo], cfg["totens"]["padrao"]);
    // With neither a picture for this land nor a default one, the figure stays visible, because
    // this comes before its opacity is lowered.
    if (!JS::v(caminho)) return;
    const Vec2 pe = ponto_de(n.dados);
    n.ator->opacidade = 0.001;

    auto& chao =
        mundo.criar<Sprite>(NpcsMapa::praca(mundo, estilo, JS::ou(cfg["praca"]["raioTiles"], 4) * TILE));
    chao.posicao = pe - Vec2(0, 8);
    // `praca` gives the picture at half size; doubling it brings back the radius asked for.
    chao.escala = {2, 2};
    chao.ordem = Solo::PRACA;
    n.nos.emplace_back(chao);

    if (const Textura& t = textura(JS::texto(caminho))) {
        auto& totem = mundo.objetos.criar<Sprite>(t);
        // Tall pictures shrink to the wanted height and small ones are never enlarged: with 150
        // wanted, one of 300 gets 0.5 and one of 100 stays at 1.
        const double escala = std::min(1.0, JS::ou(cfg["praca"]["alturaPx"], 150) / t.altura());
        totem.ancora = {0.5, 1};
        totem.escala = {escala, escala};
        totem.posicao = pe;
        n.nos.emplace_back(totem);
        // Until now the name hung 64 pixels over the foot point; it goes 6 pixels above the top of
        // the stone as drawn.
        if (n.rotulo) n.rotulo->posicao = pe - Vec2(0, t.altura() * escala + 6);
    }
    for (const Valor& a : tp["arvores"].elementos()) {
        const Vec2 onde = ponto_de(a);
        Prop* arvore = mundo.por_prop(JS::texto(a["id"]), onde);
        // Without a tree there must be no box either, or one would bump into nothing.
        if (!arvore) continue;
        n.nos.emplace_back(arvore);
        n.nos.emplace_back(caixa(mundo, onde - Vec2(0, 6), {18, 12}));
    }
}

}  // namespace

void NpcMapa::liberar() {
    for (const auto& no : nos)
        if (no) no->liberar();
    // With the list empty, a second call does nothing.
    nos.clear();
}

NpcRef NpcsMapa::criar(Mundo& mundo, const Valor& dados) {
    if (JS::v(dados["door"])) return porta(mundo, dados);
    const std::string cid = JS::texto(dados["cid"]);
    if (!Ator::existe(cid)) return nullptr;

    auto n = std::make_shared<NpcMapa>();
    n->dados = dados;
    const Vec2 pe = ponto_de(dados);
    const bool em_cima = JS::v(dados["top"]), decor = JS::v(dados["decor"]);
    auto& ator = (em_cima ? static_cast<Visual&>(mundo) : mundo.objetos).criar<Ator>(cid);
    ator.posicao = pe;
    if (SpriteAnimado* s = ator.sprite()) {
        s->desvio.y -= 1;
        // The value comes from the place alone, so a person gets the same one each time: at (100,
        // 50) it is 1350 % 60 / 10 = 3.
        s->por_quadro(static_cast<int>(pe.x * 7 + pe.y * 13) % 60 / 10);  // not all breathe at once
    }
    n->ator = ator;
    n->nos.emplace_back(ator);
    if (em_cima) {
        ator.ordem = ACIMA_DE_TODOS;
    } else {
        // Only people on the ground get a body; whoever is above would otherwise block those who
        // walk below.
        n->corpo = caixa(mundo, pe - Vec2(0, 6), {22, 12});
        n->corpo->camadas |= PESSOA;
        n->nos.emplace_back(*n->corpo);
    }
    if (!decor) {
        const std::string nome = JS::ou(ator.c()["name"], std::string_view(cid));
        const std::string oficio = JS::ou(dados["label"], "");
        // `soLabel` counts only when there is a label; the label then takes the line of the name
        // and the line above stays empty.
        const bool so_ele = !oficio.empty() && JS::v(dados["soLabel"]);
        n->rotulo = nomear(mundo, pe - Vec2(0, 64), so_ele ? oficio : nome, so_ele ? "" : oficio);
        n->nos.emplace_back(*n->rotulo);
    }
    if (JS::v(dados["teleporte"])) por_totem(mundo, *n);
    // Decoration has no name to measure from, so it must not get here.
    if (!decor && !dados["quest"].nulo()) {
        n->marca_lugar = n->rotulo->posicao - Vec2(0, n->rotulo->altura() + 6);
        n->marca =
            escrever_em(mundo.nomes, Fontes::rotulo("", 22, "#ffd24a", "#2a160b", 5, true), n->marca_lugar);
        n->nos.emplace_back(*n->marca);
    }
    return n;
}
