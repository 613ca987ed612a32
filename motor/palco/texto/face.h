// Face is one type face file at one weight: it knows which signs it has, how they stand beside each other,
// and draws them as small grey or coloured spots. Inner room of the text engine; labels hold a Fonte.
//
// All measures are shares of the type size, so that a text is shaped once for every size.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

// One sign on its way into a line.
struct Glifo {
    uint32_t indice = 0;  // in the face
    uint32_t byte = 0;    // where its character begins in the text
    float avanco = 0;
    float dx = 0, dy = 0;
    uint8_t face = 0;  // which of the Fonte's faces
};

// How a sign is drawn. Lengths in points of the picture.
struct Talhe {
    float tamanho = 16;
    float desvio = 0;      // share of a point to the right
    float inclinacao = 0;  // share of the height by which the upper end leans over
    float contorno = 0;    // how far the shape grows on every side
    float desfoque = 0;    // how far its edge is blurred
};

// The drawn sign. Coverage in `pontos`, one byte a point; four bytes, colours not multiplied by the opacity,
// when it is a coloured picture.
struct Mancha {
    int largura = 0, altura = 0;
    int esquerda = 0, topo = 0;  // from the pen to the upper left corner; `topo` grows upwards
    bool colorida = false;
    std::vector<uint8_t> pontos;
};

class Face {
  public:
    // From the game package, or from the disk when the path begins with "/". Null when it is no type face.
    // The same file and weight give the same Face; a file without a weight axis has only weight 0.
    static std::shared_ptr<Face> abrir(const std::string& arquivo, int peso);
    ~Face();
    Face(const Face&) = delete;

    bool tem(char32_t c) const;
    uint32_t numero() const { return numero_; }  // never given twice
    bool colorida() const { return colorida_; }
    float subida() const { return subida_; }    // above the base line
    float descida() const { return descida_; }  // below it

    struct Caractere {
        char32_t codigo;
        uint32_t byte;
    };
    // Puts the signs of the characters at the end of `saida`.
    void modelar(const Caractere* inicio, const Caractere* fim, std::vector<Glifo>& saida) const;
    Mancha desenhar(uint32_t glifo, const Talhe& talhe) const;

  private:
    Face() = default;
    Mancha desenhar_forma(uint32_t glifo, const Talhe& talhe) const;
    Mancha desenhar_figura(uint32_t glifo, const Talhe& talhe) const;

    std::shared_ptr<const std::string> bytes_;
    FT_FaceRec_* ft_ = nullptr;
    hb_font_t* hb_ = nullptr;
    uint32_t numero_ = 0;
    float por_unidade_ = 0;
    float subida_ = 0, descida_ = 0;
    bool colorida_ = false;
};
