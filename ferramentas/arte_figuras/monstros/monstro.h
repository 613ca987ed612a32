// A monster, from its family and its looks to a drawn body.
#pragma once

#include <optional>
#include <string_view>

#include "ferramentas/arte_figuras/desenho/solido.h"

struct Familia {
    void (*desenhar)(Solido&) = nullptr;
    bool grande = false;  // needs the large frame

    Moldura moldura() const { return grande ? MOLDURA_GRANDE : MOLDURA_COMUM; }
    explicit operator bool() const { return desenhar != nullptr; }
};

// The family of an art id: "RATO", "GOLEM", …; empty when there is none.
Familia familia_de(std::string_view arte);

Camada desenhar_monstro(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                        Lado lado);
// Where a rider sits; nothing on what carries nobody.
std::optional<Lugar> assento_de(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                                Lado lado);
// One of the four frames of a thing that stands still, before its outline.
Camada animar_coisa(const GuardaRoupa& roupas, const Familia& familia, int quadro);
// One frame of an animation, before its outline.
Camada animar_monstro(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                      Lado lado, std::string_view animacao, int quadro);
