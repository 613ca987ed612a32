// Boxes, discs and polygons.
#include <array>
#include <cmath>

#include "motor/palco/pintor/contornos.h"
#include "motor/palco/pintor/peca.h"

using namespace pintura;

namespace {

// Shared by the shapes below. `sombra` and `caixa_redonda` both overwrite them, which works
// because the shadow is finished before the box begins.
std::vector<Vec2> contorno_a, contorno_b;  // scratch

// Rectangles in whole pixels; thinner ones are one pixel wide.
void ret_em_pixels(Pintor& p, double x0, double y0, double x1, double y1, const Tinta& cima,
                   const Tinta& baixo) {
    x0 = std::round(x0), y0 = std::round(y0), x1 = std::round(x1), y1 = std::round(y1);
    // Each edge is rounded on its own, so rectangles that share an edge meet without a gap. 10.2
    // and 10.4 both become 10, and the right edge is pushed to 11.
    if (x1 <= x0) x1 = x0 + 1;
    if (y1 <= y0) y1 = y0 + 1;
    const Ret r(x0, y0, x1 - x0, y1 - y0);
    if (!r.cruza(p.estado.recorte)) return;
    Peca peca(p, nullptr, LISO);
    const uint32_t a = peca.ponto({x0, y0}, cima, {0, 0});
    peca.ponto({x1, y0}, cima, {1, 0});
    peca.ponto({x1, y1}, baixo, {1, 1});
    peca.ponto({x0, y1}, baixo, {0, 1});
    peca.quadro(a, a + 1, a + 2, a + 3);
}

// A box's four corners: how round they are, and of how many points.
struct Cantos {
    std::array<Vec2, 4> raios;
    std::array<int, 4> n;

    bool redondos() const { return n[0] + n[1] + n[2] + n[3] > 0; }
};

Cantos cantos_de(const Pintor& p, const Ret& r, const Quatro& raio) {
    // A radius reaches at most half the shorter side, so neighbouring corners cannot overlap: a
    // box of 120 by 18 allows 9.
    const double maior = std::min(r.w, r.h) / 2;
    const double pedidos[4] = {raio.esquerda, raio.cima, raio.direita, raio.baixo};
    Cantos c;
    for (size_t i = 0; i < 4; ++i) {
        const double k = std::clamp(pedidos[i], 0.0, maior);
        c.raios[i] = {k, k};
        // Under half a pixel a corner counts as square and gets 0 steps. Otherwise it takes a
        // quarter of the circle's corners, at least 2: radius 5 at 2 pixels per point is 10
        // pixels, 16 corners, 4 steps.
        c.n[i] = k * p.estado.px < 0.5 ? 0 : std::max(2, cantos(k * p.estado.px) / 4);
    }
    return c;
}

bool tem_borda(const Caixa& c) { return c.borda.a > 0 && !c.largura.nulo(); }
// Without `fundo_baixo` the upper colour answers for both; a fill that is transparent only at the
// top still counts.
bool tem_fundo(const Caixa& c) { return c.fundo.a > 0 || c.fundo_baixo.value_or(c.fundo).a > 0; }

// Rings that fade out softly, from the box's own outline.
void sombra(Pintor& p, const Ret& r, const Caixa& c, const Cantos& da_caixa) {
    constexpr int ANEIS = 4;
    // The strength at the ring edges is 1, 0.5625, 0.25, 0.0625 and 0; within a ring the colours
    // are blended evenly.
    const auto forca = [](double f) { return (1 - f) * (1 - f); };
    const Transforma& t = p.estado.t;
    const Ret s = r.movido(c.sombra_desvio);
    std::array<int, 4> n = da_caixa.n;
    // All rings share these counts because `faixa` joins them point by point. Square corners need
    // steps too, since the rings around them are round.
    for (int& k : n) k = std::max(k, std::max(3, cantos(c.sombra_tamanho * p.estado.px) / 4));
    auto &fora = contorno_a, &dentro = contorno_b;
    dentro.clear();
    juntar_caixa(dentro, t, s, da_caixa.raios, n);
    encher(p, dentro, c.sombra);
    for (int i = 1; i <= ANEIS; ++i) {
        const double f = static_cast<double>(i) / ANEIS, d = c.sombra_tamanho * f;
        std::array<Vec2, 4> maiores = da_caixa.raios;
        for (Vec2& k : maiores) k += {d, d};
        fora.clear();
        juntar_caixa(fora, t, s.crescido(d), maiores, n);
        faixa(p, fora, dentro, c.sombra.apagada(forca(f)), c.sombra.apagada(forca(f - 1.0 / ANEIS)));
        // The ring just built becomes the inner edge of the next one, so the two meet exactly.
        std::swap(fora, dentro);
    }
}

// Borders of equal numbers get equally many pixels, wherever the box stands.
void caixa_reta(Pintor& p, const Ret& r, const Caixa& c) {
    const Ret em_px = p.estado.t.caixa(r);
    const double x0 = std::round(em_px.x), y0 = std::round(em_px.y), x1 = std::round(em_px.direita()),
                 y1 = std::round(em_px.baixo());
    const Quatro l = tem_borda(c) ? c.largura : Quatro();
    // A side without width gets nothing, any other at least one whole pixel: 1.5 points at 1.5
    // pixels per point are 2.25 and become 2.
    const auto px = [&](double w) { return w <= 0 ? 0.0 : std::max(1.0, std::round(w * p.estado.px)); };
    const double e = px(l.esquerda), d = px(l.direita), a = px(l.cima), b = px(l.baixo);
    const Cor &tinta = p.estado.tinta, baixo = c.fundo_baixo.value_or(c.fundo);
    // Tested here because `ret_em_pixels` would widen an empty inside to one pixel and paint it.
    if (tem_fundo(c) && x1 - d > x0 + e && y1 - b > y0 + a)
        ret_em_pixels(p, x0 + e, y0 + a, x1 - d, y1 - b, codificar(c.fundo * tinta),
                      codificar(baixo * tinta));
    const Tinta k = codificar(c.borda * tinta);
    // The upper and lower strips take the corners and the side strips what lies between, so a
    // half-transparent border is not laid twice on a corner.
    if (a > 0) ret_em_pixels(p, x0, y0, x1, y0 + a, k, k);
    if (b > 0) ret_em_pixels(p, x0, y1 - b, x1, y1, k, k);
    if (e > 0) ret_em_pixels(p, x0, y0 + a, x0 + e, y1 - b, k, k);
    if (d > 0) ret_em_pixels(p, x1 - d, y0 + a, x1, y1 - b, k, k);
}

// Fills an outline in pixels; from `r`'s upper edge to its lower one, one colour becomes the other.
void encher_em_degrade(Pintor& p, const std::vector<Vec2>& contorno, const Ret& r, const Cor& cima,
                       const Cor& baixo) {
    // The outline is in pixels but the gradient belongs to the box's own space; mapping each point
    // back lets the fade turn with the box. `r.h` must not be 0, and the fan below needs a convex
    // outline.
    const Transforma volta = p.estado.t.inversa();
    Peca peca(p, nullptr, LISO);
    uint32_t primeiro = 0;
    for (size_t i = 0; i < contorno.size(); ++i) {
        const Cor cor = misturar(cima, baixo, ((volta * contorno[i]).y - r.y) / r.h);
        const uint32_t k = peca.ponto(contorno[i], codificar(cor * p.estado.tinta));
        if (i == 0) primeiro = k;
        if (i >= 2) peca.tri(primeiro, k - 1, k);
    }
}

void caixa_redonda(Pintor& p, const Ret& r, const Caixa& c, const Cantos& cantos) {
    const Transforma& t = p.estado.t;
    const bool borda = tem_borda(c);
    const double m = 0.5 / p.estado.px;  // half a pixel
    auto &fora = contorno_a, &dentro = contorno_b;
    Ret miolo = r;
    // Inner corners lose the border's width on each axis: radius 4 with a border of 2 leaves 2,
    // and with a border of 6 it leaves 0, a square corner.
    std::array<Vec2, 4> menores = cantos.raios;
    if (borda) {
        const Quatro& l = c.largura;
        miolo = l.dentro(r);
        const Vec2 tira[4] = {
            {l.esquerda, l.cima}, {l.direita, l.cima}, {l.direita, l.baixo}, {l.esquerda, l.baixo}};
        for (size_t i = 0; i < 4; ++i)
            menores[i] = {std::max(0.0, menores[i].x - tira[i].x), std::max(0.0, menores[i].y - tira[i].y)};
    }
    if (tem_fundo(c) && !miolo.vazio()) {
        dentro.clear();
        // A little under the border, so that nothing shines through between them.
        juntar_caixa(dentro, t, miolo.crescido(borda ? m : 0), menores, cantos.n);
        if (c.fundo_baixo && *c.fundo_baixo != c.fundo)
            encher_em_degrade(p, dentro, miolo, c.fundo, *c.fundo_baixo);
        else
            encher(p, dentro, c.fundo);
    }
    if (!borda) return;
    // The border is faded over one pixel on either side.
    const auto contorno_em = [&](std::vector<Vec2>& v, const Ret& q, const std::array<Vec2, 4>& k,
                                 double cresce) {
        std::array<Vec2, 4> z = k;
        for (Vec2& u : z) u = {std::max(0.0, u.x + cresce), std::max(0.0, u.y + cresce)};
        v.clear();
        juntar_caixa(v, t, q.crescido(cresce), z, cantos.n);
    };
    const Cor nada = c.borda.com_alfa(0);
    // Three bands over four outlines. At 1 pixel per point, a border of 2 has them 0.5 outside,
    // then 0.5, 1.5 and 2.5 inside; the alpha rises, stays and falls. The two buffers take turns,
    // so the order matters: each call overwrites the outline that the next band no longer needs.
    contorno_em(fora, r, cantos.raios, m);
    contorno_em(dentro, r, cantos.raios, -m);
    faixa(p, fora, dentro, nada, c.borda);
    contorno_em(fora, miolo, menores, m);
    faixa(p, dentro, fora, c.borda, c.borda);
    contorno_em(dentro, miolo, menores, -m);
    faixa(p, fora, dentro, c.borda, nada);
}

}  // namespace

void Pintor::ret(const Ret& r, Cor cor) { degrade(r, cor, cor); }

void Pintor::degrade(const Ret& r, Cor cima, Cor baixo) {
    if (r.vazio() || (cima.a <= 0 && baixo.a <= 0)) return;
    const Transforma& t = estado.t;
    if (t.reta()) {
        const Ret c = t.caixa(r);
        ret_em_pixels(*this, c.x, c.y, c.direita(), c.baixo(), codificar(cima * estado.tinta),
                      codificar(baixo * estado.tinta));
        return;
    }
    const Vec2 px[] = {t * r.canto(), t * Vec2(r.direita(), r.y), t * Vec2(r.direita(), r.baixo()),
                       t * Vec2(r.x, r.baixo())};
    if (cima == baixo) return encher(*this, px, cima);
    // `triangulos` transforms and tints by itself, so it gets the plain corners and colours; `px`
    // is for `encher`, which does not transform.
    triangulos({r.canto(),
                {r.direita(), r.y},
                {r.direita(), r.baixo()},
                r.canto(),
                {r.direita(), r.baixo()},
                {r.x, r.baixo()}},
               {cima, cima, baixo, cima, baixo, baixo});
}

void Pintor::degrade_lado(const Ret& r, Cor e, Cor d) {
    const Vec2 a = r.canto(), b(r.direita(), r.y), c(r.direita(), r.baixo()), f(r.x, r.baixo());
    triangulos({a, b, c, a, c, f}, {e, d, d, e, d, e});
}

void Pintor::caixa(const Ret& r, const Caixa& c) {
    if (r.vazio() || longe(*this, r.crescido(c.sombra_tamanho).uniao(r.movido(c.sombra_desvio)))) return;
    const Cantos cantos = cantos_de(*this, r, c.raio);
    // The shadow comes first so that the box covers it. A hard one is a second box with a fill but
    // no shadow of its own, so the recursion ends after one step.
    if (c.sombra.a > 0 && c.sombra_tamanho > 0)
        sombra(*this, r, c, cantos);
    else if (c.sombra.a > 0)
        caixa(r.movido(c.sombra_desvio), {.fundo = c.sombra, .raio = c.raio});
    if (!cantos.redondos() && estado.t.reta())
        caixa_reta(*this, r, c);
    else
        caixa_redonda(*this, r, c, cantos);
}

void Pintor::disco(Vec2 meio, double raio, Cor cor) { elipse(meio, {raio, raio}, cor); }

void Pintor::elipse(Vec2 meio, Vec2 raios, Cor cor) {
    if (raios.x <= 0 || raios.y <= 0 || longe(*this, Ret::ao_redor(meio, raios * 2))) return;
    contorno_a.clear();
    juntar_circulo(contorno_a, estado.t, meio, raios, estado.px);
    encher(*this, contorno_a, cor);
}

void Pintor::disco(Vec2 meio, double raio, Cor cor, Cor borda) {
    if (raio <= 0 || longe(*this, Ret::ao_redor(meio, {raio * 2, raio * 2}))) return;
    contorno_a.clear();
    juntar_circulo(contorno_a, estado.t, meio, {raio, raio}, estado.px);
    Peca peca(*this, nullptr, LISO);
    // The centre comes first and the rim follows as c + 1 to c + n. The colours blend along each
    // triangle, and the last rim point wraps around to the first.
    const uint32_t c = peca.ponto(estado.t * meio, codificar(cor * estado.tinta));
    const Tinta fim = codificar(borda * estado.tinta);
    const auto n = static_cast<uint32_t>(contorno_a.size());
    for (const Vec2 p : contorno_a) peca.ponto(p, fim);
    for (uint32_t i = 0; i < n; ++i) peca.tri(c, c + 1 + i, c + 1 + (i + 1) % n);
}

void Pintor::fatia(Vec2 meio, double raio, double de, double ate, Cor cor, double furo) {
    // Radius 10 with a hole of 6 becomes an arc of radius 8 and width 4, reaching from 6 to 10.
    if (furo > 0) return arco(meio, (raio + furo) / 2, de, ate, cor, raio - furo);
    if (raio <= 0 || longe(*this, Ret::ao_redor(meio, {raio * 2, raio * 2}))) return;
    const double volta = std::min(std::abs(ate - de), 2 * PI);
    if (volta >= 2 * PI - 1e-6) return disco(meio, raio, cor);
    // The slice takes its share of the full circle's corners: a quarter of 16 makes 4 steps.
    const int n = std::max(1, static_cast<int>(std::ceil(cantos(raio * estado.px) * volta / (2 * PI))));
    contorno_a.clear();
    juntar_arco(contorno_a, estado.t, meio, {raio, raio}, de, ate, n);
    contorno_a.push_back(estado.t * meio);
    // Up to half a turn the slice is convex. Beyond that it is dented at the centre, so `poligono`
    // has to choose the filling; it transforms its points again, hence the way back into local
    // ones.
    if (volta <= PI) return encher(*this, contorno_a, cor);
    std::vector<Vec2> locais;
    const Transforma inversa = estado.t.inversa();
    for (const Vec2 p : contorno_a) locais.push_back(inversa * p);
    poligono(locais, cor);
}

void Pintor::poligono(Serie<Vec2> pontos, Cor cor) {
    if (pontos.size() < 3) return;
    std::vector<Vec2> px;
    px.reserve(pontos.size());
    for (const Vec2 p : pontos) px.push_back(estado.t * p);
    bool convexo = true;
    double giro = 0;
    for (size_t i = 0; convexo && i < px.size(); ++i) {
        const Vec2 a = px[(i + 1) % px.size()] - px[i], b = px[(i + 2) % px.size()] - px[(i + 1) % px.size()];
        const double c = a.x * b.y - a.y * b.x;
        // Convex as long as all corners turn the same way. `giro` keeps the last turn that was not
        // 0, so points along a straight side change nothing, and the small tolerance swallows
        // rounding noise.
        if (c * giro < -1e-9) convexo = false;
        if (c != 0) giro = c;
    }
    encher(*this, px, cor, convexo);
}

void Pintor::poligono(Serie<Vec2> pontos, const Textura& t, Serie<Vec2> lugares, Cor cor) {
    const Vaga* v = t.vaga();
    const size_t n = std::min(pontos.size(), lugares.size());
    if (n < 3 || !v || !v->pagina) return;
    const double pw = v->pagina->largura, ph = v->pagina->altura;
    // The picture's part of its page, from 0 to 1. On a page 1024 wide, a picture 128 wide at 256
    // gives x = 0.25 and w = 0.125, so a place of 0.5 lands on 0.3125.
    const Ret regiao((v->x + t.recorte().x) / pw, (v->y + t.recorte().y) / ph, t.largura() / pw,
                     t.altura() / ph);
    Peca peca(*this, v, t.eh_suave() ? SUAVE : NITIDO, regiao);
    const Tinta c = codificar(cor * estado.tinta);
    uint32_t base = 0;
    for (size_t i = 0; i < n; ++i) {
        const uint32_t k =
            peca.ponto(estado.t * pontos[i], c,
                       {regiao.x + regiao.w * lugares[i].x, regiao.y + regiao.h * lugares[i].y});
        if (i == 0) base = k;
        if (i >= 2) peca.tri(base, k - 1, k);
    }
}

void Pintor::triangulos(Serie<Vec2> pontos, Serie<Cor> cores) {
    Peca peca(*this, nullptr, LISO);
    // Rounded down to whole triangles: 8 points draw 2 of them, and the last 2 points are left
    // out.
    const size_t n = std::min(pontos.size(), cores.size()) / 3 * 3;
    for (size_t i = 0; i < n; ++i) {
        const uint32_t k = peca.ponto(estado.t * pontos[i], codificar(cores[i] * estado.tinta));
        if (i % 3 == 2) peca.tri(k - 2, k - 1, k);
    }
}
