// Fonte is the type that a label, a button or a name over a head is written in: a face at a weight, with its
// letter spacing and slant, and the faces that lend the signs it lacks.
//
// Every control that shows text holds a shared Fonte. `apontar` turns the very same object into another type:
// all texts written in it change at the next frame, and no control has to be built again.
//
//   auto corpo = Fonte::nova({.arquivo = "assets/fontes/Nunito.ttf", .peso = 600, .reservas = {…}});
//   corpo->largura("Inventário", 13);
//   corpo->apontar({.arquivo = "assets/fontes/PixelifySans.ttf", .peso = 600});
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class Face;
struct Glifo;

// One line of text turned into signs, in shares of the type size.
struct TextoModelado {
    std::vector<Glifo> glifos;
    float largura = 0;
    uint32_t separacoes = 0;  // after how many signs the letter spacing comes in
};

class Fonte {
  public:
    using Ref = std::shared_ptr<Fonte>;

    struct Molde {
        std::string arquivo;
        int peso = 0;                            // 0: as the file stands
        int espaco = 0;                          // points between letters
        float inclinacao = 0;                    // share of the height by which letters lean over
        std::vector<std::string> reservas = {};  // asked in order for signs that the face lacks
        std::string algarismos = {};  // writes the digits, where those of the face are hard to read

        bool operator==(const Molde&) const = default;
    };

    explicit Fonte(Molde molde);
    static Ref nova(Molde molde) { return std::make_shared<Fonte>(std::move(molde)); }

    void apontar(Molde molde);
    const Molde& molde() const { return molde_; }
    // False when the face could not be read; texts are then empty.
    bool legivel() const { return !faces_.empty(); }

    float subida(float tamanho) const;  // from the base line to the top of the line
    float altura(float tamanho) const;  // of a line
    float largura(std::string_view linha, float tamanho) const;

    // Shaped once and kept while it is in use. The text is one line.
    std::shared_ptr<const TextoModelado> modelar(std::string_view linha) const;
    const Face& face(uint8_t qual) const { return *faces_[qual]; }
    float espaco() const { return static_cast<float>(molde_.espaco); }

    // Grows whenever any Fonte is re-pointed: whoever keeps measures of texts asks this.
    static uint32_t mudancas();
    static void avisar();  // makes everybody measure again

  private:
    struct Resumo {
        using is_transparent = void;
        size_t operator()(std::string_view s) const { return std::hash<std::string_view>{}(s); }
    };
    using Modelados =
        std::unordered_map<std::string, std::shared_ptr<const TextoModelado>, Resumo, std::equal_to<>>;

    void abrir();
    std::shared_ptr<const TextoModelado> modelar_agora(std::string_view linha) const;
    uint8_t face_para(char32_t c, bool em_cores, bool sem_cores) const;

    Molde molde_;
    std::vector<std::shared_ptr<Face>> faces_;
    uint8_t algarismos_ = 0;  // the face that writes digits; 0 when they are nothing special
    float subida_ = 0, descida_ = 0;
    // Two generations: what was not asked for while a whole generation filled up is forgotten.
    mutable Modelados novos_, velhos_;
};
