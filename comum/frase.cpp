/*
 * Fills a sentence in one pass from left to right, taking the next part at each place. For a
 * choice between singular and plural it weighs the last number written against the next one to
 * come, which it finds by reading ahead without using up any parts.
 */
#include "comum/frase.h"

#include <limits>

#include "comum/js.h"
#include "comum/texto.h"

namespace {

bool lugar(std::string_view molde, size_t i) {
    return i + 1 < molde.size() && molde[i] == '%' && (molde[i + 1] == 's' || molde[i + 1] == 'd');
}
bool numero(std::string_view parte) {
    const size_t i = parte.find_first_not_of("+-");
    return i != std::string_view::npos && parte[i] >= '0' && parte[i] <= '9';
}
// "1", "+1" and "1 dia", but not "10" or "1,5".
bool um(std::string_view parte) {
    // Only for a part that passed `numero`: with nothing but signs in it, there would be no
    // position to cut at. "-1" counts as one too.
    parte.remove_prefix(parte.find_first_not_of("+-"));
    return parte.substr(0, parte.find(' ')) == "1";
}

// The first number that comes after that place, and how far from it.
std::pair<const std::string*, size_t> adiante(std::string_view molde, size_t de, const std::string* parte,
                                              const std::string* fim) {
    for (size_t i = de; i < molde.size() && parte != fim; ++i) {
        if (lugar(molde, i)) {
            if (numero(*parte)) return {parte, i - de};
            ++parte;
        }
        // Steps over the character after a "%", so that in "%%d" the "d" does not make a place.
        i += molde[i] == '%';
    }
    return {nullptr, std::numeric_limits<size_t>::max()};
}

}  // namespace

std::string preencher(std::string_view molde, std::initializer_list<std::string> partes) {
    std::string saida;
    const std::string *proxima = partes.begin(), *contou = nullptr;
    size_t contou_em = 0;  // where the last number ended
    for (size_t i = 0; i < molde.size(); ++i) {
        const char depois = molde[i] == '%' && i + 1 < molde.size() ? molde[i + 1] : '\0';
        if (depois == '%') {
            saida += '%', ++i;
        } else if (lugar(molde, i) && proxima != partes.end()) {
            // The position is one in the template, not in the output, so that it can be compared
            // with the distance that `adiante` gives.
            if (numero(*proxima)) contou = proxima, contou_em = i + 2;
            saida += *proxima++, ++i;
            // "Missão aceita: Silêncio, Peixe!" has its end already.
            const std::string_view resto = molde.substr(i + 1);
            if ((resto.starts_with('.') || resto.starts_with('!')) && texto::fecha_frase(saida)) ++i;
        } else if (const size_t meio = depois == '{' ? molde.find('|', i) : molde.npos,
                   fim = meio < molde.npos ? molde.find('}', i) : molde.npos;
                   meio < fim && fim < molde.npos) {
            const auto [vem, longe] = adiante(molde, fim + 1, proxima, partes.end());
            // The nearer number decides, and the earlier one on a tie. In "%{Sobra|Sobram} %d
            // %{carta|cartas}" the first choice has only the number ahead, the second only the one
            // behind.
            const std::string* conta = !contou || longe < i - contou_em ? vem : contou;
            // With "1" the text from after "{" up to "|" is taken, otherwise that from after "|"
            // up to "}". Without any number it is the plural.
            const size_t de = conta && um(*conta) ? i + 2 : meio + 1;
            saida += molde.substr(de, (de == meio + 1 ? fim : meio) - de);
            i = fim;
        } else {
            saida += molde[i];
        }
    }
    return saida;
}

std::string texto_do_valor(const Valor& v) { return JS::texto(v); }
