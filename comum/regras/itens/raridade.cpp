/*
 * Draws a rarity with a single random number, going from the last name of the order to the first,
 * with Comum for whatever no share covers.
 */
#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

std::string RegrasItens::roll_raridade(Origem origem, double mult, Acaso& acaso) {
    constexpr const char* COMUM = "Comum";
    const Valor r = dados().obter("items")["raridade"];
    if (!JS::v(r)) return COMUM;
    const bool por_item = JS::v(r["porItem"]);
    const double divisor = !por_item && origem == Origem::Saque ? JS::ou(r["dropArma"], 1) : 1;

    double resto = acaso();
    for (size_t i = r["ordem"].tamanho(); i-- > 0;) {
        const std::string_view nome = r["ordem"][i].vista();
        const double p = r[por_item ? "porItem" : "porAcao"][nome].real() * mult / divisor;
        if (nome != COMUM && resto < p) return std::string(nome);
        // Subtracting lays the shares end to end: with 0.01 and then 0.05, a draw of 0.03 becomes
        // 0.02 and hits the second.
        resto -= p;
    }
    return COMUM;
}
