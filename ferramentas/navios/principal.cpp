// oficina_navios --saida=PACKAGE: draws the ships sheet by sheet, what stands on the slipway while they are
// built, and what happens on the water round them. With --mostra=FILE, for people: all of it on one picture.
#include <array>
#include <cstdio>
#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/navios/agua.h"
#include "ferramentas/navios/estaleiro.h"

namespace {

constexpr int LADO = 72;                                                     // game.barcos3.tipos.*.fw
constexpr std::array<int, 8> RUMOS = {-90, -45, 0, 45, 90, 135, 180, -135};  // game.barcos3.dirs

// One kind of sheet. `momento` is a plain function pointer, so its lambdas may capture nothing;
// the frame number is all that a moment can depend on.
struct Folha {
    std::string_view estado;
    int quadros;
    Momento (*momento)(int quadro);
};

// `mostra` picks these by position and `escrever` names its files by `estado`, so a new entry
// belongs at the end. The phase is q / quadros and stops short of 1, so that the last frame runs
// on into the first: 0, 0.25, 0.5, 0.75 for four frames. Sinking takes the middle of each step,
// from 0.08 to 0.92, so no frame is fully afloat or wholly gone.
constexpr std::array<Folha, 4> FOLHAS = {{
    {"parado", 2, [](int q) { return Momento{.fase = q / 2.0}; }},
    {"navegando", 4, [](int q) { return Momento{.fase = q / 4.0, .velas = true}; }},
    {"afundando", 6, [](int q) { return Momento{.fase = q / 6.0, .afundado = (q + 0.5) / 6.0}; }},
    {"atirando", 3, [](int q) { return Momento{.fase = q / 3.0, .velas = true, .fumaca = q + 1}; }},
}};

// One row for each heading in the order of RUMOS, one column for each frame.
Imagem folha(const Navio& navio, const Folha& f) {
    Imagem p(LADO * f.quadros, LADO * static_cast<int>(RUMOS.size()));
    for (size_t r = 0; r < RUMOS.size(); ++r)
        for (int q = 0; q < f.quadros; ++q)
            p.colar(retratar(navio, f.momento(q), RUMOS[r], LADO), q * LADO, static_cast<int>(r) * LADO);
    return p;
}

Imagem mostra() {
    const int n = static_cast<int>(navios().size());
    // A row for each ship, two more for the last ship's other states, and 150 pixels that become
    // 300 for the water once the picture is doubled.
    Imagem p(LADO * 8, LADO * (n + 2) + 150, {0x2f, 0x7b, 0xb0, 255});
    for (int i = 0; i < n; ++i)
        for (int r = 0; r < 8; ++r)
            p.colar(retratar(navios()[static_cast<size_t>(i)], FOLHAS[1].momento(r % 4),
                             RUMOS[static_cast<size_t>(r)], LADO),
                    r * LADO, i * LADO);
    const Navio& maior = navios().back();
    for (int q = 0; q < 6; ++q) p.colar(retratar(maior, FOLHAS[2].momento(q), 25, LADO), q * LADO, n * LADO);
    for (int q = 0; q < 2; ++q)
        p.colar(retratar(maior, FOLHAS[0].momento(q), q * 45, LADO), (6 + q) * LADO, n * LADO);
    for (int q = 0; q < 3; ++q)
        p.colar(retratar(maior, FOLHAS[3].momento(q), 0, LADO), q * LADO, (n + 1) * LADO);
    for (int q = 0; q < 3; ++q)
        p.colar(retratar(maior, {.obra = q + 1}, 0, LADO), (q + 3) * LADO, (n + 1) * LADO);
    // The water sheets are pasted after the doubling, so they keep the size that `folha_de` gives
    // them and `y` counts in doubled pixels.
    p = p.ampliada(2);
    int x = 0, y = LADO * (n + 2) * 2;
    for (const EfeitoDeAgua& e : efeitos_de_agua()) {
        const Imagem f = folha_de(e);
        if (x + f.largura() > p.largura()) x = 0, y += 64;
        p.colar(f, x, y);
        x += f.largura() + 16;
    }
    return p;
}

void escrever(const std::string& saida) {
    const size_t n = navios().size();
    // Not vector<bool>: that packs several flags into one byte, and the parallel jobs below each
    // write their own element.
    std::vector<char> certo(n * (FOLHAS.size() + 3));
    para_cada_em_paralelo(certo.size(), [&](size_t k) {
        // k % n is the ship and k / n the picture. With 5 ships, k = 22 is ship 2 and picture 4,
        // the first after the four sheets: `obra` 1, saved as _f1.
        const Navio& navio = navios()[k % n];
        const std::string tipo(navio.tipo);
        const size_t que = k / n;
        certo[k] =
            que < FOLHAS.size()
                ? gravar_imagem(folha(navio, FOLHAS[que]), saida + "/assets/navios/" + tipo + "_" +
                                                               std::string(FOLHAS[que].estado) + ".png")
                : gravar_imagem(retratar(navio, {.obra = static_cast<int>(que - FOLHAS.size()) + 1}, 0, LADO)
                                    .ampliada(2),
                                saida + "/assets/obras/barco_" + tipo + "_f" +
                                    std::to_string(que - FOLHAS.size() + 1) + ".png");
    });
    // Only after the parallel part, since push_back may move the flags that the jobs write to.
    for (const EfeitoDeAgua& e : efeitos_de_agua())
        certo.push_back(
            gravar_imagem(folha_de(e), saida + "/assets/navios/agua_" + std::string(e.nome) + ".png"));
    for (char c : certo)
        if (!c) throw std::runtime_error("the ships cannot be written to " + saida);
}

}  // namespace

int main(int argc, char** argv) try {
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        if (a.starts_with("--saida=")) escrever(std::string(a.substr(8)));
        if (a.starts_with("--mostra=") && !gravar_imagem(mostra(), std::string(a.substr(9)))) return 1;
    }
    return 0;
} catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
}
