// Which Visual is drawn where, over what, and what the pointer touches: the list that one frame is made from.
#include <algorithm>

#include "motor/palco/palco_interno.h"

namespace {

// Reaches from -1e9 to 1e9 on both axes, so the first real clip that is intersected with it
// decides the result.
constexpr Ret SEM_LIMITE{-1e9, -1e9, 2e9, 2e9};
constexpr double BEIRA = 8;  // pixels of the world by which a thing may stand out of its frame

// Packs both numbers into one key, with the layer in the high half so that it outweighs the order.
// Each is clamped and shifted by 2^20, which keeps negatives below positives: order -100 becomes
// 1048476, order 0 becomes 1048576.
uint64_t lugar(int camada, int ordem) {
    const auto n = [](int v) {
        return static_cast<uint64_t>(std::clamp(v, -(1 << 20), 1 << 20) + (1 << 20));
    };
    return n(camada) << 32 | n(ordem);
}

Transforma transforma_de(const Transforma& pai, const Visual& v) {
    // Most things are neither turned nor scaled.
    if (v.rotacao == 0 && v.escala == Vec2(1, 1)) return {pai.x, pai.y, pai * v.posicao};
    return pai * v.transforma();
}

}  // namespace

// Walks depth first and appends in painting order: children behind the node, the node itself, then
// its other children. `aqui` is a copy of the parent's state, so changes reach only this branch.
// An invisible or fully transparent node drops everything below it too.
void Palco::Listas::colher(No& no, const Item& pai) {
    if (!no.ligado()) return;
    Visual* v = no.visual();
    if (!v) return colher_filhos(no, pai, false);
    if (!v->visivel || v->opacidade <= 0) return;
    Item aqui = pai;
    aqui.visual = v;
    // A layer of its own cuts the node loose from the parent's transform, order, clip and `firme`;
    // tint and opacity are still inherited below.
    if (v->camada != Visual::HERDADA) {
        aqui.camada = v->camada;
        aqui.ordem = 0;
        aqui.t = v->transforma();
        aqui.recorte = SEM_LIMITE;
        aqui.firme.reset();
    } else {
        aqui.t = transforma_de(pai.t, *v);
    }
    // The outermost `firme` node of a branch sets the origin; those deeper inside keep it.
    if (v->firme && !aqui.firme) aqui.firme = aqui.t.o;
    aqui.ordem += v->ordem;
    aqui.tinta = pai.tinta * v->tinta;
    aqui.tinta.a *= static_cast<float>(v->opacidade);
    // Done before the children are collected, so they inherit the narrowed clip.
    if (const auto r = v->recorte()) aqui.recorte = aqui.recorte.intersecao(aqui.t.caixa(*r));

    const bool tem_filhos = !v->filhos().empty();
    if (tem_filhos) colher_filhos(*v, aqui, true);
    itens.push_back(aqui);
    if (!tem_filhos) return;
    if (v->ordenar_filhos)
        colher_ordenados(*v, aqui);
    else
        colher_filhos(*v, aqui, false);
}

void Palco::Listas::colher_filhos(No& no, const Item& pai, bool atras) {
    for (const auto& f : no.filhos()) {
        Visual* v = f->visual();
        if ((v && v->atras_do_pai) == atras) colher(*f, pai);
    }
}

void Palco::Listas::colher_ordenados(Visual& v, const Item& aqui) {
    // Only a leaf that stays in layer 0 and has a known frame may be skipped. A node with children
    // is kept, since they may reach into view when it does not.
    const auto longe = [&](const Visual& u) {
        if (aqui.camada != 0 || u.camada != Visual::HERDADA || !u.filhos().empty()) return false;
        const auto m = u.moldura();
        return m &&
               !transforma_de(aqui.t, u).caixa(*m).crescido(BEIRA + u.material.margem()).cruza(mundo_visto);
    };
    struct Linha {
        double y;
        No* no;
    };
    std::vector<Linha> linhas;
    linhas.reserve(v.filhos().size());
    for (const auto& f : v.filhos()) {
        Visual* u = f->visual();
        // Children that are not Visuals have no y to sort by, so they are collected at once, ahead
        // of the sorted ones.
        if (!u)
            colher(*f, aqui);
        else if (!u->atras_do_pai && u->visivel && !longe(*u))
            linhas.push_back({u->posicao.y + u->adianta, u});
    }
    // Stable, so equal heights keep tree order and do not swap between frames. With y 100 and
    // `adianta` 8 a child counts as 108 and comes after one at 105.
    std::ranges::stable_sort(linhas, {}, &Linha::y);
    for (const Linha& l : linhas) colher(*l.no, aqui);
}

void Palco::Listas::montar(No& raiz) {
    itens.clear();
    colher(raiz, {nullptr, {}, {}, SEM_LIMITE, 0, 0, {}});
    ordem.resize(itens.size());
    // `itens` stays in collection order; only these small pairs of key and index are sorted.
    for (uint32_t i = 0; i < itens.size(); ++i) ordem[i] = {lugar(itens[i].camada, itens[i].ordem), i};
    if (!std::ranges::is_sorted(ordem)) std::ranges::sort(ordem);
    itens_velhos = false;
}

void Palco::Listas::juntar(No& no) {
    if (!no.ligado()) return;
    // The flags go false once a node's base hook has run, so nodes that override nothing drop out
    // of the next collection.
    if (no.quer_quadro_) quadro.push_back(&no);
    if (no.quer_cru_) cru.push_back(&no);
    if (no.quer_evento_) evento.push_back(&no);
    for (const auto& f : no.filhos()) juntar(*f);
}
