// `vale` says what a skill, a talent or a passive is worth beyond its own numbers. It stands in its record in the table
// `classes`; of a talent and a passive, in the record of its `efeito`. The server believes so much: whoever changes how
// a kit plays a skill changes it there, or honest blows count less.
//
//   "vale": {"golpes": ["ms", "tickMs"], "cadaMs": "tickMs", "segura": […], "ampara": […], "licencas": […]}
//
// How a skill strikes is told in jeitos.h, how it holds monsters in amarras.h, how it keeps him alive in amparo.h, what
// else it does in licencas.h. Lines of a passive that work with one skill name its profile as `skill` ("*": with all).
#pragma once

#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

// A number, or the name under which the record has it. Two names: so often fits the second into the first.
double numero(const Valor& qual, const Valor& registro);

// A line of that part (`segura` …), and the record that holds its numbers.
struct LinhaDeVale {
    Valor linha, dele;
};
std::vector<LinhaDeVale> linhas_de_vale(const Valor& ch, const Valor& sk, std::string_view parte);
// … of the passives on his bar that work by themselves.
std::vector<LinhaDeVale> linhas_das_passivas(const Valor& ch, std::string_view parte);
