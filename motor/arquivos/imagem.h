// Imagem is a picture in memory: 8 bits for red, green, blue and opacity, row by row from the top.
// The workshops draw the game's art into it; the client loads pictures through it before they go to the GPU.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Cor8 {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Cor8&) const = default;
};

class Imagem {
  public:
    Imagem() = default;
    Imagem(int largura, int altura, Cor8 fundo = {});

    int largura() const { return largura_; }
    int altura() const { return altura_; }
    bool vazia() const { return pontos_.empty(); }
    bool dentro(int x, int y) const { return x >= 0 && y >= 0 && x < largura_ && y < altura_; }

    Cor8& em(int x, int y) { return pontos_[static_cast<size_t>(y) * largura_ + x]; }
    const Cor8& em(int x, int y) const { return pontos_[static_cast<size_t>(y) * largura_ + x]; }
    // Outside the picture: nothing is written, and reading gives a transparent point.
    void pintar(int x, int y, Cor8 cor) {
        if (dentro(x, y)) em(x, y) = cor;
    }
    Cor8 ler(int x, int y) const { return dentro(x, y) ? em(x, y) : Cor8{}; }

    const Cor8* dados() const { return pontos_.data(); }
    Cor8* dados() { return pontos_.data(); }

    Imagem recorte(int x, int y, int largura, int altura) const;
    Imagem ampliada(int vezes) const;
    // Lays `outra` on top, mixing by its opacity.
    void colar(const Imagem& outra, int x, int y);

  private:
    int largura_ = 0, altura_ = 0;
    std::vector<Cor8> pontos_;
};

// PNG and JPEG by their first bytes; nothing when the bytes are no such picture or larger than 16384 a side.
std::optional<Imagem> decodificar_imagem(std::string_view bytes);
std::string codificar_png(const Imagem& imagem);
std::string codificar_jpeg(const Imagem& imagem, int qualidade = 90);

std::optional<Imagem> ler_imagem(const std::string& arquivo);
// The ending decides: ".jpg" is written as JPEG, anything else as PNG. Missing folders are made.
bool gravar_imagem(const Imagem& imagem, const std::string& arquivo);
