// Marked text: what rich labels show.
//
//   [b]bold[/b]  [i]leaning[/i]  [color=#f2c14e]gold[/color]  [font_size=16]large[/font_size]
//   [center]…[/center]  [right]…[/right]  for whole lines  ·  [lb] is "["  ·  "\n" ends a line
//
// Tags nest. What is no tag of this list stays in the text as it was written. Text that comes from players or
// tables goes through `sem_marcas` first.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/texto/bloco.h"

struct TextoMarcado {
    // A stretch of `texto` that looks the same throughout. Nothing means: as the label itself.
    struct Parte {
        uint32_t de, ate;
        bool negrito = false, italico = false;
        std::optional<Cor> cor;
        std::optional<double> tamanho;
        Alinhar alinhar = Alinhar::Inicio;
    };
    std::string texto;  // without the tags
    std::vector<Parte> partes;
};

TextoMarcado ler_marcas(std::string_view marcado);
// Every "[" written as "[lb]": the text shows as it is and cannot mark anything.
std::string sem_marcas(std::string_view texto);
