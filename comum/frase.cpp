#include "comum/frase.h"

#include "comum/js.h"

std::string preencher(std::string_view molde, std::initializer_list<std::string> partes) {
    std::string saida;
    const std::string* proxima = partes.begin();
    for (size_t i = 0; i < molde.size(); ++i) {
        const char depois = molde[i] == '%' && i + 1 < molde.size() ? molde[i + 1] : '\0';
        if (depois == '%') {
            saida += '%', ++i;
        } else if ((depois == 's' || depois == 'd') && proxima != partes.end()) {
            saida += *proxima++, ++i;
        } else {
            saida += molde[i];
        }
    }
    return saida;
}

std::string texto_do_valor(const Valor& v) { return JS::texto(v); }
