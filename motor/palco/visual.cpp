/*
 * Works out where a Visual stands, on which layer, and whether it shows, by climbing from it
 * through its parents at each call. Nothing is cached, so changed fields count at once.
 */
#include "motor/palco/visual.h"

bool Visual::contem(Vec2 local) const {
    const auto m = moldura();
    return m && m->contem(local);
}

Transforma Visual::transforma() const {
    Transforma t;
    if (rotacao != 0) t = Transforma::girar(rotacao);
    t.x *= escala.x, t.y *= escala.y;
    t.o = posicao;
    // Puts back what turning and growing did to the pivot: at scale 2 a pivot of (10, 0) would
    // land at 20, so the origin moves by -10.
    if (!pivo.nulo()) t.o += pivo - t.vetor(pivo);
    return t;
}

Visual* Visual::pai_visual() const { return acima<Visual>(); }

Transforma Visual::transforma_global() const {
    Transforma t = transforma();
    // The ancestor that names its own layer is still multiplied in; those above it are not.
    for (const Visual* v = this; v->camada == HERDADA;) {
        v = v->pai_visual();
        if (!v) break;
        t = v->transforma() * t;
    }
    return t;
}

int Visual::camada_atual() const {
    for (const Visual* v = this; v; v = v->pai_visual())
        if (v->camada != HERDADA) return v->camada;
    return 0;
}

bool Visual::visivel_na_cena() const {
    if (!na_cena()) return false;
    for (const No* n = this; n; n = n->pai()) {
        if (!n->ligado()) return false;
        const auto* v = dynamic_cast<const Visual*>(n);
        if (v && !v->visivel) return false;
    }
    return true;
}
