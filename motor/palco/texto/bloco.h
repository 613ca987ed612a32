// BlocoDeTexto is a text broken into lines and measured: what a label, a rich text and a field have in
// common. `escrever` (letra.h) shows it.
//
// A text is made of stretches (Trecho), each with a Fonte, a size and a colour; "\n" ends a line.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/texto/fonte.h"

enum class Alinhar : uint8_t { Inicio, Centro, Fim };

struct Trecho {
    std::string_view texto;
    const Fonte* fonte = nullptr;
    float tamanho = 16;
    Cor cor = {};
    bool inclinado = false;
    Alinhar alinhar = Alinhar::Inicio;  // of the lines that begin in this stretch
};

struct RegraDeBloco {
    float largura = 0;         // where lines end; 0: only at "\n"
    bool quebrar = true;       // at words, and inside a word that is longer than a line
    bool reticencias = false;  // what does not fit into the width or the lines ends in "…"
    int maximo_de_linhas = 0;  // 0: all
    float entrelinha = 0;      // added between lines
};

class BlocoDeTexto {
  public:
    // Signs [de, ate) of one shaped stretch, `x` from the left end of the line.
    struct Pedaco {
        std::shared_ptr<const TextoModelado> modelado;
        uint32_t de, ate;
        float x;
        uint16_t trecho;
        uint32_t byte;  // of the whole text, where the shaped stretch begins
    };
    struct Linha {
        float topo, base, altura, largura;
        uint32_t pedaco_de, pedaco_ate;
        uint32_t byte_de, byte_ate;  // of the whole text, without the "\n"
        Alinhar alinhar;
    };

    void dispor(std::span<const Trecho> trechos, const RegraDeBloco& regra = {});

    float largura() const { return largura_; }  // of the longest line
    float altura() const { return altura_; }
    const std::vector<Linha>& linhas() const { return linhas_; }
    const std::vector<Pedaco>& pedacos() const { return pedacos_; }
    // True when something was cut off.
    bool cortado() const { return cortado_; }

    // For fields: where the caret stands before a byte of the text, and the byte nearest to a point.
    struct Cursor {
        size_t linha;
        float x;
    };
    Cursor cursor(std::span<const Trecho> trechos, uint32_t byte) const;
    uint32_t byte_em(std::span<const Trecho> trechos, float x, float y) const;

    // The room that the signs [de, ate) of a piece take.
    static float medir(const Trecho& trecho, const TextoModelado& m, uint32_t de, uint32_t ate);

  private:
    struct Atomo;
    void fechar_linha(std::span<const Trecho> trechos, const RegraDeBloco& regra,
                      std::span<const Atomo> atomos, uint32_t byte_de, uint32_t byte_ate,
                      const Trecho& primeiro);
    void encurtar(std::span<const Trecho> trechos, const RegraDeBloco& regra);

    std::vector<Linha> linhas_;
    std::vector<Pedaco> pedacos_;
    float largura_ = 0, altura_ = 0;
    bool cortado_ = false;
};
