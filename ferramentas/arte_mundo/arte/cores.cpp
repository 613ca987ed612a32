/*
 * Flattens the palette's ramps into one numbered table and answers every colour question by
 * lookup. Going darker or lighter stops at the end of the ramp. Negative numbers mean transparent
 * and have no darker or lighter step.
 */
#include "ferramentas/arte_mundo/arte/cores.h"

#include <array>
#include <utility>

#include "ferramentas/base/paleta.h"

namespace arte {

namespace {

struct Tabela {
    std::array<Cor, TINTAS + FOGO.size()> escura{}, clara{};
    std::array<Cor8, TINTAS + FOGO.size() + 1> valor{};  // the last one is transparent

    Tabela() {
        Cor n = 0;
        for (const Rampa& r : paleta())
            for (size_t i = 0; i < r.cores.size() && n < TINTAS; ++i, ++n) {
                escura[n] = static_cast<Cor>(i ? n - 1 : n);
                clara[n] = static_cast<Cor>(i + 1 < r.cores.size() ? n + 1 : n);
                valor[n] = r.cores[i];
            }
        // Needs the ramps already in valor. Each twin is its own neighbour, so shading leaves it
        // alone; a channel of 200 becomes 201, and 201 becomes 200.
        for (const Cor c : FOGO) {
            const auto quase = [](uint8_t v) { return static_cast<uint8_t>(v ^ 1); };
            const Cor8 v = valor[c];
            escura[n] = clara[n] = n;
            valor[n++] = {quase(v.r), quase(v.g), quase(v.b), v.a};
        }
    }
};
const Tabela tabela;

}  // namespace

Cor mais_escura(Cor c) { return c < 0 ? c : tabela.escura[c]; }
Cor mais_clara(Cor c) { return c < 0 ? c : tabela.clara[c]; }
Cor do_contorno(Cor c, bool na_luz) {
    int acima = 0;  // so far is it from the dark end
    Cor quase = c, fim = c;
    // grass4 (24) takes four steps down to 20 and leaves quase at 21; grass2 takes two, so both
    // sides get 20.
    for (; mais_escura(fim) != fim; ++acima) quase = std::exchange(fim, mais_escura(fim));
    return na_luz && acima > 2 ? quase : fim;
}
Cor8 cor8(Cor c) { return c < 0 ? tabela.valor.back() : tabela.valor[c]; }
Cor acesa(Cor c) {
    const auto i = std::find(FOGO.begin(), FOGO.end(), c);
    return i == FOGO.end() ? c : static_cast<Cor>(TINTAS + (i - FOGO.begin()));
}

}  // namespace arte
