// Textura is a picture that the GPU can draw: a whole one or a part of it. Copy it freely, it is a handle.
//
//   Textura t = textura("assets/ui/menu/ICO_MENU_MAPA_v02.png");   // loaded once; empty when missing
//   if (t) pintor.imagem(t, {10, 10});
//   Textura quadro = folha.regiao({32 * i, 0, 32, 32});
//   Textura feita = nova_textura(imagem);                          // from a picture made on the CPU
//
// Pictures are drawn with sharp pixels unless `suave()` is asked for. They share atlas pages, so that a frame
// takes few draw calls; large, tiling and off-screen ones have a page of their own.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "motor/arquivos/imagem.h"
#include "motor/palco/geometria.h"

struct Pagina;  // a texture of the GPU
struct Vaga;    // a picture's place on a page, free again when nobody holds it

class Textura {
  public:
    Textura() = default;
    explicit operator bool() const { return vaga_ != nullptr; }
    bool operator==(const Textura& o) const { return vaga_ == o.vaga_ && recorte_ == o.recorte_; }

    double largura() const { return recorte_.w; }
    double altura() const { return recorte_.h; }
    Vec2 tamanho() const { return recorte_.tamanho(); }

    // A part, in pixels of this picture; what lies outside is left out.
    Textura regiao(Ret r) const;
    // The same picture, smoothed when it is scaled.
    Textura suave(bool sim = true) const {
        Textura t = *this;
        t.suave_ = sim;
        return t;
    }
    bool eh_suave() const { return suave_; }

    // Puts other pixels into it, of the same size, for all who hold it. False when the size differs.
    bool trocar(const Imagem& imagem) const;

    const Vaga* vaga() const { return vaga_.get(); }
    const Ret& recorte() const { return recorte_; }  // on its whole picture

  private:
    friend Textura textura_da_vaga(std::shared_ptr<const Vaga> vaga, Vec2 tamanho);
    std::shared_ptr<const Vaga> vaga_;
    Ret recorte_;
    bool suave_ = false;
};

enum class Feitio : uint8_t {
    Comum,     // on an atlas page
    Repetida,  // tiles: drawn over more than its size it begins again
    Dados,     // exact numbers for a material, not a picture: opacity is left apart from the colours
};
Textura nova_textura(const Imagem& imagem, Feitio feitio = Feitio::Comum);

// A PNG, JPEG or SVG of the game package, by path. Missing and broken files give an empty one, and are
// remembered so too.
const Textura& textura(std::string_view caminho);
// An SVG drawn so many pixels high, for icons shown at other sizes than their own.
const Textura& textura_svg(std::string_view caminho, int altura);
// The pixels themselves, for reading.
std::optional<Imagem> imagem_do_pacote(std::string_view caminho);
