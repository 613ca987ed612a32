// Pintor draws shapes, pictures and letters. A Visual gets it in `desenhar` and draws in its own space; tint,
// opacity and clipping of the branch are added by themselves.
//
//   void desenhar(Pintor& p) override {
//       p.caixa({0, 0, 120, 18}, {.fundo = "#0f1420", .borda = "#2b3a5c", .largura = 2, .raio = 4});
//       p.ret({2, 2, 116 * fracao, 14}, "#e5534b");
//       p.imagem(icone, Ret(-20, 0, 16, 16));
//       p.linhas(rota, "#ffd24a", 3, {.traco = 6, .vao = 4});
//   }
//
// Edges that are not upright are smoothed. Everything that shares a material lands in few draw calls; it does
// not matter in which order shapes, pictures and letters are mixed.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/material.h"
#include "motor/palco/textura.h"

// The four corners or edges, for radii, borders and margins: one number for all, or each.
struct Quatro {
    double esquerda = 0, cima = 0, direita = 0, baixo = 0;
    constexpr Quatro() = default;
    constexpr Quatro(double todos) : Quatro(todos, todos, todos, todos) {}
    constexpr Quatro(double lados, double alto) : Quatro(lados, alto, lados, alto) {}
    constexpr Quatro(double e, double c, double d, double b) : esquerda(e), cima(c), direita(d), baixo(b) {}
    constexpr bool operator==(const Quatro&) const = default;
    constexpr bool nulo() const { return *this == Quatro(); }
    constexpr double largura() const { return esquerda + direita; }
    constexpr double altura() const { return cima + baixo; }
    constexpr Ret dentro(const Ret& r) const {
        return {r.x + esquerda, r.y + cima, std::max(0.0, r.w - largura()), std::max(0.0, r.h - altura())};
    }
    constexpr Ret fora(const Ret& r) const {
        return {r.x - esquerda, r.y - cima, r.w + largura(), r.h + altura()};
    }
};

// The look of a box: panels, buttons, bubbles.
struct Caixa {
    Cor fundo = TRANSPARENTE;
    std::optional<Cor> fundo_baixo = {};  // then the fill fades from `fundo` at the top to this
    Cor borda = TRANSPARENTE;
    Quatro largura = {};  // of the border, inside the rectangle
    Quatro raio = {};     // upper left, upper right, lower right, lower left
    Cor sombra = TRANSPARENTE;
    double sombra_tamanho = 0;  // how far it fades out beyond the box
    Vec2 sombra_desvio = {};
    bool operator==(const Caixa&) const = default;
};

struct Traco {
    double traco = 0, vao = 0;  // dashes and gaps; 0 draws the line through
    bool fechada = false;       // the end joins the beginning
    bool redonda = false;       // round ends and joints
};

// One picture put somewhere with all that may be said about it.
struct Colagem {
    Cor cor = {};
    bool espelhar_x = false, espelhar_y = false;
    double girar = 0;  // radians, around the middle
};

struct LoteDaGpu;  // what was drawn, on its way to the GPU
struct Malha;      // a drawing that lies on the GPU already

// Points or colours one after the other: a vector, an array, or written out in braces.
template <class T>
struct Serie : std::span<const T> {
    Serie() = default;
    Serie(std::initializer_list<T> l) : std::span<const T>(l.begin(), l.size()) {}
    template <class C>
    requires std::constructible_from < std::span<const T>,
    const C& > Serie(const C& c) : std::span<const T>(c) {}
};

class Pintor {
  public:
    // --- pictures ---
    void imagem(const Textura& t, Vec2 canto, Cor cor = {});  // at its own size
    void imagem(const Textura& t, const Ret& onde, const Colagem& como = {});
    // The picture's own size, repeated over the rectangle (for Feitio::Repetida), begun at `desvio`.
    void repetir(const Textura& t, const Ret& onde, Vec2 desvio = {}, Vec2 escala = {1, 1}, Cor cor = {});
    // Nine-patch: the margins, in pixels of the picture, keep their size; the rest is stretched.
    void remendo(const Textura& t, const Ret& onde, const Quatro& margens, Cor cor = {}, double escala = 1);

    // --- filled shapes ---
    void ret(const Ret& r, Cor cor);
    void degrade(const Ret& r, Cor cima, Cor baixo);
    void degrade_lado(const Ret& r, Cor esquerda, Cor direita);
    void caixa(const Ret& r, const Caixa& c);
    void disco(Vec2 meio, double raio, Cor cor);
    void disco(Vec2 meio, double raio, Cor meio_cor, Cor borda);  // fading outwards
    void elipse(Vec2 meio, Vec2 raios, Cor cor);
    // A piece of cake between two angles, clockwise from the right; with `furo` a piece of a ring.
    void fatia(Vec2 meio, double raio, double de, double ate, Cor cor, double furo = 0);
    void poligono(Serie<Vec2> pontos, Cor cor);  // any outline that does not cross itself
    // Convex, filled with a picture: `lugares[i]` is the place of corner i on it, from 0 to 1.
    void poligono(Serie<Vec2> pontos, const Textura& t, Serie<Vec2> lugares, Cor cor = {});
    // Three points each with their colours, blended between: fans and strips of one's own.
    void triangulos(Serie<Vec2> pontos, Serie<Cor> cores);

    // --- lines; the width lies half on each side ---
    void linha(Vec2 a, Vec2 b, Cor cor, double largura = 1);
    void linhas(Serie<Vec2> pontos, Cor cor, double largura = 1, const Traco& traco = {});
    void contorno(const Ret& r, Cor cor, double largura = 1);  // inside the rectangle
    void anel(Vec2 meio, double raio, Cor cor, double largura = 1);
    void arco(Vec2 meio, double raio, double de, double ate, Cor cor, double largura = 1);

    // --- letters, for the text engine ---

    // A glyph rasterised for `escala` screen pixels per point: its bitmap's corner lies `desvio` bitmap
    // pixels from `pena`. It lands on whole screen pixels unless the text is turned or in the middle of a
    // zoom.
    void glifo(const Textura& bitmap, Vec2 pena, Vec2 desvio, double escala, Cor cor);
    // Screen pixels per point of this space, now.
    double escala() const;

    // --- space ---

    // What is drawn until the returned guard goes: moved, clipped or coloured in addition.
    class Guarda;
    [[nodiscard]] Guarda com(const Transforma& t);
    [[nodiscard]] Guarda recortado(const Ret& r);
    [[nodiscard]] Guarda tingido(Cor cor);
    [[nodiscard]] Guarda com(const Material& m);
    [[nodiscard]] Guarda aditivo();

    // On a screen of any density: a rectangle with its edges on whole pixels, as `ret` would fill it, and a
    // width as so many of them, at least one. Lines measured so are equally thick on all sides.
    Ret em_pixels(const Ret& r) const;
    double em_pixels(double largura) const;

    // The part of this space that can be seen: leave out what lies beyond.
    Ret visivel() const;

    // --- for the stage ---

    // Everything that colours and places what is drawn next.
    struct Estado {
        Transforma t;      // to the pixels of the target
        Transforma mundo;  // from them to the world
        double px = 1;     // pixels per point
        Ret recorte;       // in pixels
        Cor tinta;
        Material material;
        bool aditivo = false;
        bool na_tela = false;  // not in the world: pictures keep their shape at every size of the interface
    };
    explicit Pintor(LoteDaGpu& lote) : lote_(&lote) {}
    Pintor(const Pintor&) = delete;
    Estado estado;
    LoteDaGpu& lote() { return *lote_; }
    void malha(const Malha& m);  // it must live until the frame is drawn
    // What another Pintor recorded at the same scale, once more in this space.
    void copiar(const LoteDaGpu& gravado);

  private:
    LoteDaGpu* lote_;
};

class Pintor::Guarda {
  public:
    Guarda(Pintor& p, Estado novo) : pintor_(p), antes_(std::exchange(p.estado, std::move(novo))) {}
    ~Guarda() { pintor_.estado = std::move(antes_); }
    Guarda(const Guarda&) = delete;

  private:
    Pintor& pintor_;
    Estado antes_;
};

// Draws once into a picture of its own, for costly looks that are shown often: `tamanho` in points, `escala`
// pixels per point. Smooth.
Textura assar(Vec2 tamanho, double escala, const std::function<void(Pintor&)>& desenhar);
