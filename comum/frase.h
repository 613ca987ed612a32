// frase puts names and numbers into a sentence that the game says. Every %s or %d takes the next one, as
// players read it; the compiler counts them.
//
//   frase("Correio: carta nova de %s — \"%s\".", de, assunto)          // texts, numbers and Valor alike
//   frase("%{Sobra|Sobram} %d %{carta|cartas}.", n)                    // words that agree with the nearest number
//   preencher(tabela["texto"].texto(), {nome})                         // for a sentence from a table
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

#include "motor/valores/valor.h"

// What has no text to put in stays as it is written; texts beyond the last place are left out. "%%" is "%".
std::string preencher(std::string_view molde, std::initializer_list<std::string> partes);

// One part as players read it: nothing for null, 3 and 0.25 for numbers.
std::string texto_do_valor(const Valor& v);
template <class T>
std::string em_texto(const T& parte) {
    if constexpr (std::convertible_to<const T&, std::string_view>)
        return std::string(std::string_view(parte));
    else
        return texto_do_valor(parte);
}

template <size_t N>
struct MoldeDeFrase {
    std::string_view texto;
    template <class T>
    requires std::convertible_to<const T&, std::string_view>
    consteval MoldeDeFrase(const T& t) : texto(t) {
        size_t lugares = 0;
        for (size_t i = 0; i + 1 < texto.size(); ++i) {
            if (texto[i] != '%') continue;
            lugares += texto[i + 1] == 's' || texto[i + 1] == 'd';
            ++i;
        }
        if (lugares != N) throw "the sentence has another number of %s than parts to put in";
    }
};

template <class... P>
std::string frase(std::type_identity_t<MoldeDeFrase<sizeof...(P)>> molde, const P&... partes) {
    return preencher(molde.texto, {em_texto(partes)...});
}
