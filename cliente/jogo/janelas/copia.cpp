/*
 * Hands out the kept answer at once and asks silently behind it, with one question under way per
 * `vez_`; a reply stamped with an older `vez_` is dropped.
 */
#include "cliente/jogo/janelas/copia.h"

#include "cliente/jogo/janelas/janelas.h"
#include "motor/palco/palco.h"

const Valor& Copia::pedir(JanelasHud& janelas, const std::string& janela, const std::string& tipo,
                          const Valor& dados) {
    constexpr double VALE_S = 5;
    constexpr ComoPedir CALADO{.calado = true};
    if (pedida_ == vez_ || palco().tempo() - quando_ < VALE_S) return dados_;
    pedida_ = vez_;
    janelas.pedir(
        janela, tipo, dados,
        [this, &janelas, vez = vez_](const Valor& r) {
            if (vez != vez_) return;  // something has changed since
            // Freeing `pedida_` lets the next question go out, 5 seconds on.
            dados_ = r, quando_ = palco().tempo(), pedida_ = -1;
        },
        CALADO);
    return dados_;
}
