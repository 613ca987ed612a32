// Letra is how a text looks: type, size, colour, outline and shadow. Labels, buttons and fields hold one, and
// every control that draws itself writes with it:
//
//   const Letra numero{.fonte = forte, .tamanho = 11, .cor = "#fbf1d0", .sombra = PRETO};
//   void desenhar(Pintor& p) override {
//       escrever(p, "12", Ret({}, tamanho()), numero);             // in the middle
//       escrever(p, nome, Vec2(4, 2), numero); }                   // from its upper left corner
//
// Letters are drawn for the very size at which they appear on the screen, and kept for the next frame.
#pragma once

#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/texto/bloco.h"
#include "motor/palco/texto/fonte.h"

class Pintor;

struct Letra {
    Fonte::Ref fonte = {};  // none: `fonte_padrao()`
    double tamanho = 13;
    Cor cor = {};
    // Around the letters, and how far it reaches on every side.
    Cor contorno = TRANSPARENTE;
    double contorno_largura = 0;
    // Hard, unless it is blurred; `sombra_cresce` makes its letters thicker, for a glow all around.
    Cor sombra = TRANSPARENTE;
    Vec2 sombra_desvio{1, 1};
    double sombra_desfoque = 0, sombra_cresce = 0;

    const Fonte& tipo() const;
    double altura() const { return tipo().altura(static_cast<float>(tamanho)); }
    double largura(std::string_view linha) const {
        return tipo().largura(linha, static_cast<float>(tamanho));
    }
    Trecho trecho(std::string_view texto) const;
    bool operator==(const Letra&) const = default;
};

// What is written in when nobody says in what, and its bold sister for marked text. Never null.
const Fonte::Ref& fonte_padrao();
const Fonte::Ref& fonte_negrita_padrao();
void por_fonte_padrao(Fonte::Ref fonte, Fonte::Ref negrita = {});

// The size of a text that may hold several lines, wrapped at `largura` unless that is 0.
Vec2 medir(std::string_view texto, const Letra& letra, double largura = 0);

// One line from its upper left corner, or placed in a box. What does not fit into the box runs out of it.
void escrever(Pintor& p, std::string_view linha, Vec2 canto, const Letra& letra);
void escrever(Pintor& p, std::string_view linha, const Ret& caixa, const Letra& letra,
              Alinhar horizontal = Alinhar::Centro, Alinhar vertical = Alinhar::Centro);
// A text laid out before. Colours come from its stretches, outline and shadow from `letra`. Lines are aligned
// within `largura`: as their stretches say, and the others as `alinhar` says.
void escrever(Pintor& p, const BlocoDeTexto& bloco, std::span<const Trecho> trechos, Vec2 canto,
              double largura, const Letra& letra, Alinhar alinhar = Alinhar::Inicio);
