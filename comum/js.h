// JS holds the loose rules by which the game reads its data: tables, records, messages. Much of the balance
// rests on them: above all, `ou` treats 0, false and "" as missing, so a setting of 0 often falls back to the
// default.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "motor/valores/json.h"
#include "motor/valores/valor.h"

namespace JS {

// Truth: false for null, false, 0, NaN and ""; true for all else, empty lists and dictionaries too.
bool v(const Valor& a);
// a when it is true, else b.
const Valor& ou(const Valor& a, const Valor& b);
double ou(const Valor& a, double b);
std::string ou(const Valor& a, std::string_view b);
template <size_t N>
std::string ou(const Valor& a, const char (&b)[N]) {
    return ou(a, std::string_view(b));
}
// b only when a is null.
const Valor& nz(const Valor& a, const Valor& b);

// Number: null 0, bool 0 or 1, text by its whole decimal number ("" is 0), anything else NaN.
double num(const Valor& a);
// A finite number; a text never is.
bool finito(const Valor& a);
// The leading whole number of a text, NaN without one.
double parse_int(const Valor& a);
// As players and logs read it: numbers in their written form, texts plain, null empty, the rest as JSON.
std::string texto(const Valor& a);

// The value under a key, or at an index cut to a whole number; the default when missing or null.
Valor g(const Valor& d, const Valor& chave, const Valor& padrao = {});
Valor caminho(const Valor& d, std::initializer_list<Valor> chaves, const Valor& padrao = {});

// Halves go up, also below zero: -2.5 gives -2.
double round(double x);
// A deep copy as a trip through JSON gives it: every number a real.
Valor clonar(const Valor& a);
// A sorted copy; elements that compare equal (0) keep their order.
Valor ordenar(const Valor& lista, const std::function<double(const Valor&, const Valor&)>& comparar);

// Milliseconds since the Unix epoch, by the server's clock: the client sets `desloc` as it enters. Else only tests do.
// While a program runs it never goes back, whatever is done to the machine's clock.
double agora();
extern double desloc;
extern double (*relogio)();

}  // namespace JS
