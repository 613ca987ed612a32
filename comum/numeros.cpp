/*
 * Writes numbers with dots between thousands and a comma before decimals. Each form rounds first
 * and then splits off sign, whole part and decimals, so a carry reaches the whole part; what is
 * not finite counts as 0.
 */
#include "comum/numeros.h"

#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"

namespace {

// Figures of a whole number that is not below zero, with dots between thousands.
std::string com_pontos(double inteiro) {
    std::string s = JS::texto(Valor(inteiro));
    // From the right, so places still to come do not shift: 1234567 becomes 1234.567, then
    // 1.234.567.
    for (int i = static_cast<int>(s.size()) - 3; i > 0; i -= 3) s.insert(static_cast<size_t>(i), ".");
    return s;
}

// Tenths, rounded with halves away from zero.
struct Decimos {
    double inteiro, decimo;
    explicit Decimos(double n) {
        // Rounding the total lets tenths carry: 9.96 gives 100 tenths, so 10 and 0.
        const double total = std::round(std::abs(n) * 10);
        inteiro = std::floor(total / 10);
        decimo = total - inteiro * 10;
    }
};

double numero(double n) { return std::isfinite(n) ? n : 0; }

}  // namespace

std::string fmt(double n) {
    // The sign is judged after rounding: -0.4 gives "0", not "-0".
    const double inteiro = std::round(numero(n));
    return (inteiro < 0 ? "-" : "") + com_pontos(std::abs(inteiro));
}

std::string fmt1(double n) {
    const Decimos d(numero(n));
    return (n < 0 ? "-" : "") + com_pontos(d.inteiro) + "," + JS::texto(Valor(d.decimo));
}

std::string fmt_curto(double n) {
    std::string r = JS::texto(Valor(std::round(numero(std::abs(n)) * 100) / 100));
    const size_t ponto = std::min(r.find('.'), r.size());
    const std::string resto = ponto < r.size() ? "," + r.substr(ponto + 1) : "";
    return (n < 0 ? "-" : "") + com_pontos(std::floor(std::round(numero(std::abs(n)) * 100) / 100)) + resto;
}

std::string fmt_pct(double fracao) {
    const Decimos d(numero(fracao) * 100);
    // No minus before a share that rounds to nothing: -0.0001 gives "0%".
    const bool menos = fracao < 0 && (d.inteiro > 0 || d.decimo > 0);
    return (menos ? "-" : "") + com_pontos(d.inteiro) +
           (d.decimo > 0 ? "," + JS::texto(Valor(d.decimo)) : "") + "%";
}

// Rounding down takes a negative sum away from zero: -12.9 becomes -13.
std::string Moeda::fmt(const Valor& v) { return milhar(std::floor(numero(JS::num(v)))) + " " + nome(); }

std::string Moeda::milhar(double n) {
    const double inteiro = std::trunc(numero(n));
    return (inteiro < 0 ? "-" : "") + com_pontos(std::abs(inteiro));
}

std::string Moeda::nome() { return JS::ou(dados().obter("game")["currency"]["nome"], "ouro"); }
