#include "comum/frase.h"

#include "comum/js.h"
#include "comum/texto.h"

std::string preencher(std::string_view molde, std::initializer_list<std::string> partes) {
    std::string saida;
    const std::string* proxima = partes.begin();
    for (size_t i = 0; i < molde.size(); ++i) {
        const char depois = molde[i] == '%' && i + 1 < molde.size() ? molde[i + 1] : '\0';
        if (depois == '%') {
            saida += '%', ++i;
        } else if ((depois == 's' || depois == 'd') && proxima != partes.end()) {
            saida += *proxima++, ++i;
            // "Missão aceita: Silêncio, Peixe!" has its end already.
            const std::string_view resto = molde.substr(i + 1);
            if ((resto.starts_with('.') || resto.starts_with('!')) && texto::fecha_frase(saida)) ++i;
        } else {
            saida += molde[i];
        }
    }
    return saida;
}

std::string texto_do_valor(const Valor& v) { return JS::texto(v); }
