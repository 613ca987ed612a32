/*
 * Reads loosely typed values by fixed rules: `v` decides what counts as true, `num` and `texto`
 * convert, and the fallbacks rest on these. Lookups give a default where data is absent or of
 * another shape, so a chain of them needs no checks between its steps. The clock is the shared
 * state here: `agora` adds an offset to a replaceable time source, both of them plain globals.
 */
#include "comum/js.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <numeric>
#include <vector>

#include "comum/texto.h"
#include "motor/tempo/relogio.h"

namespace JS {

namespace {

constexpr double NAN_ = std::numeric_limits<double>::quiet_NaN();

}  // namespace

double desloc = 0;
double (*relogio)() = epoca_sem_volta;

bool v(const Valor& a) {
    switch (a.tipo()) {
        case Valor::Tipo::Nulo:
            return false;
        case Valor::Tipo::Logico:
            return a.logico();
        case Valor::Tipo::Inteiro:
            return a.inteiro() != 0;
        case Valor::Tipo::Real:
            return a.real() != 0 && !std::isnan(a.real());
        case Valor::Tipo::Texto:
            return !a.vista().empty();
        default:
            return true;
    }
}

// Returns one of its own arguments by reference: a temporary given as the default is gone once the
// full expression ends.
const Valor& ou(const Valor& a, const Valor& b) { return v(a) ? a : b; }
// Truth is asked before conversion, so the text "abc" gives NaN and not b, while "" gives b.
double ou(const Valor& a, double b) { return v(a) ? num(a) : b; }
std::string ou(const Valor& a, std::string_view b) { return v(a) ? texto(a) : std::string(b); }
const Valor& nz(const Valor& a, const Valor& b) { return a.nulo() ? b : a; }

double num(const Valor& a) {
    switch (a.tipo()) {
        case Valor::Tipo::Nulo:
            return 0;
        case Valor::Tipo::Logico:
            return a.logico() ? 1 : 0;
        case Valor::Tipo::Inteiro:
        case Valor::Tipo::Real:
            return a.real();
        case Valor::Tipo::Texto:
            break;
        default:
            return NAN_;
    }
    std::string_view s = texto::aparado(a.vista());
    if (s.empty()) return 0;
    if (s.front() == '+') {
        s.remove_prefix(1);
        // `from_chars` takes no leading "+", so it was cut off; without this check "+-5" would now
        // pass as -5.
        if (s.starts_with('-')) return NAN_;
    }
    // The library also reads "inf" and "nan", which are no numbers here.
    if (s.find_first_not_of("0123456789+-.eE") != std::string_view::npos) return NAN_;
    double n = 0;
    const auto [fim, erro] = std::from_chars(s.data(), s.data() + s.size(), n);
    // The whole text must be used up: "1-2" passes the check of characters, but reading stops at
    // the "-", so it is NaN.
    return erro == std::errc() && fim == s.data() + s.size() ? n : NAN_;
}

bool finito(const Valor& a) { return a.eh_numero() && std::isfinite(a.real()); }

double parse_int(const Valor& a) {
    // Numbers go through their written form as well: 3.9 becomes "3.9" and gives 3, just as "12px"
    // gives 12.
    const std::string inteiro = texto(a);
    std::string_view s = texto::aparado(inteiro);
    const bool negativo = s.starts_with('-');
    if (negativo || s.starts_with('+')) s.remove_prefix(1);
    s = s.substr(0, std::min(s.find_first_not_of("0123456789"), s.size()));
    if (s.empty()) return NAN_;
    double n = 0;
    std::from_chars(s.data(), s.data() + s.size(), n);
    return negativo ? -n : n;
}

std::string texto(const Valor& a) {
    if (a.nulo()) return "";
    if (a.eh_texto()) return a.texto();
    return a.eh_numero() ? texto_de_numero(a.real()) : escrever_json(a);
}

Valor g(const Valor& d, const Valor& chave, const Valor& padrao) {
    // A key that is no text is sought by its written form, so 7 finds "7".
    if (d.eh_dic()) return nz(d[chave.eh_texto() ? chave.vista() : std::string_view(texto(chave))], padrao);
    // A negative fraction is below 0, though it would be cut to 0.
    if (d.eh_lista() && chave.eh_numero() && chave.real() >= 0) return nz(d[chave.inteiro()], padrao);
    return padrao;
}

Valor caminho(const Valor& d, std::initializer_list<Valor> chaves, const Valor& padrao) {
    Valor atual = d;
    for (const Valor& chave : chaves) {
        atual = g(atual, chave);
        // Nothing can be found below a null, so the first one ends the walk. Without keys the loop
        // does not run and `d` itself comes back.
        if (atual.nulo()) return padrao;
    }
    return atual;
}

double round(double x) { return std::floor(x + 0.5); }

Valor clonar(const Valor& a) { return a.clonar_com_reais(); }

Valor ordenar(const Valor& lista, const std::function<double(const Valor&, const Valor&)>& comparar) {
    // Not std::stable_sort: it may run out of bounds when a comparison contradicts itself.
    std::vector<Valor> e(lista.elementos().begin(), lista.elementos().end()), outra(e.size());
    // A merge sort from the bottom up: sorted runs of 1, 2, 4 and so on are joined in pairs. 3, 1,
    // 2 becomes 1, 3 and 2 after the first pass, then 1, 2, 3.
    for (size_t largura = 1; largura < e.size(); largura *= 2) {
        for (size_t a = 0; a < e.size(); a += 2 * largura) {
            // Both ends are clamped, because the last pair may be short or lack its right run;
            // that run is then copied as it stands.
            const size_t meio = std::min(a + largura, e.size()), fim = std::min(a + 2 * largura, e.size());
            for (size_t i = a, j = meio, k = a; k < fim; ++k) {
                // The right one goes first only when strictly smaller, which keeps equals in
                // order; a NaN also takes the left. The bounds are checked apart from the
                // comparison, so a contradictory one can spoil the order but not the indices.
                const bool da_direita = i >= meio || (j < fim && comparar(e[j], e[i]) < 0);
                outra[k] = std::move(e[da_direita ? j++ : i++]);
            }
        }
        e.swap(outra);
    }
    Valor saida = Valor::nova_lista(e.size());
    for (Valor& x : e) saida.juntar(std::move(x));
    return saida;
}

double agora() { return relogio() + desloc; }

}  // namespace JS
