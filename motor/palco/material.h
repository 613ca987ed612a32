// Material is a way of colouring what a Visual draws: water, a grey veil, an outline that glows. It belongs
// to the pictures themselves, not to their position: the same one may be given to many.
//
//   Material cinza = Material::cinza(0.85);
//   slot.material = cinza;
//   Material agua("agua");
//   agua.por("base", Cor("#4d64aa")).por("fundo", textura_fundo).por("quadros", 3);
//   telhas.material = agua;
//
// Copies share their parameters; `clonar` gives one with its own. Each change of material costs a draw call.
// The list of materials with their parameters stands in materiais.cpp, and the gallery shows them all.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/textura.h"

class Material {
  public:
    Material() = default;  // none: plain pictures
    // By name; an unknown one is reported once and draws plainly.
    explicit Material(std::string_view nome);

    // Mixed with its own grey: 0 full colour, 1 grey. Equal strengths share one material.
    static Material cinza(double forca);

    explicit operator bool() const { return dados_ != nullptr; }
    bool operator==(const Material& o) const { return dados_ == o.dados_; }
    Material clonar() const;

    // A parameter that the material does not have changes nothing.
    const Material& por(std::string_view nome, double valor) const;
    const Material& por(std::string_view nome, Vec2 valor) const;
    const Material& por(std::string_view nome, Cor valor) const;
    const Material& por(std::string_view nome, const Ret& valor) const;
    const Material& por(std::string_view nome, const Textura& valor) const;
    const Material& por(std::string_view nome, std::span<const Cor> valores) const;  // four numbers each

    // --- for the stage ---
    struct Dados;
    const Dados* dados() const { return dados_.get(); }
    std::string_view nome() const;
    bool usa_lugar() const;
    double margem() const;  // pixels that it adds around a picture

  private:
    const Material& por_numeros(std::string_view nome, std::initializer_list<double> valores) const;
    std::shared_ptr<Dados> dados_;
};
