/*
 * Turns characters into polylines that are bent a little differently at each call. palavra lays
 * out a word and sinal a single sign; both have escrever scale, slant, turn and shake the strokes
 * of the table, and end in misturadas, which shuffles the lines. The randomness comes from the
 * Acaso that the caller hands over, and no character is ever put into the result.
 */
#include "servidor/jogo/antibot/letras_tortas.h"

#include <cmath>
#include <utility>
#include <vector>

#include "comum/acaso.h"

namespace {

constexpr double COLUNAS = 4, LINHAS = 6;  // of the grid on which letters are drawn

// Their strokes: two digits a point, column and row, a blank between two strokes.
constexpr std::pair<char, std::string_view> TRACOS[] = {
    {'A', "062046 1434"},
    {'C', "413010010516364544"},
    {'D', "00062645412000"},
    {'E', "40000646 0333"},
    {'F', "400006 0333"},
    {'H', "0006 4046 0343"},
    {'J', "404536160504"},
    {'K', "0006 400346"},
    {'L', "000646"},
    {'M', "0600234046"},
    {'N', "06004640"},
    {'P', "06003041423303"},
    {'R', "06003041423303 2346"},
    {'T', "0040 2026"},
    {'U', "000516364540"},
    {'V', "002640"},
    {'W', "0016233640"},
    {'X', "0046 4006"},
    {'Y', "002340 2326"},
    {'1', "022026 0646"},
    {'2', "01103041420646"},
    {'3', "01103041423313 334445361605"},
    {'4', "36300444"},
    {'5', "400002324345361605"},
    {'6', "403010010516364544331304"},
    {'7', "004016"},
    {'8', "103041423313020110 1304051636454433"},
    {'9', "423313020110304142453616"},
};

std::string_view tracos(char letra) {
    for (const auto& [qual, t] : TRACOS)
        if (qual == letra) return t;
    // A character missing from the table has no strokes, so escrever draws nothing for it and
    // leaves a gap.
    return {};
}

double entre(double de, double ate, Acaso& acaso) { return de + (ate - de) * acaso(); }

// The middle of the letter, its height over all six rows, and its turn in radians.
struct Jeito {
    double x, y, altura, giro;
};

void escrever(char letra, const Jeito& j, Acaso& acaso, std::vector<Valor>& linhas) {
    const double k = j.altura / LINHAS, c = std::cos(j.giro), s = std::sin(j.giro),
                 deita = entre(-0.15, 0.15, acaso);
    Valor linha = lista();
    const auto fechar = [&] {
        // Hands the stroke over and begins an empty one. Nothing is added for a stroke without
        // points.
        if (linha.tamanho() > 0) linhas.push_back(std::exchange(linha, lista()));
    };
    const std::string_view t = tracos(letra);
    for (size_t i = 0; i < t.size();) {
        if (t[i] == ' ') {
            fechar(), ++i;
            continue;
        }
        // Points are read as pairs, so each stroke needs an even number of digits. At height 48 a
        // step is 8: the point 46 lies at x 16, y 24 from the middle, before up to 0.8 of shake
        // each way and the slant.
        const double y = (t[i + 1] - '0' - LINHAS / 2) * k + entre(-1, 1, acaso) * k * 0.1,
                     x = (t[i] - '0' - COLUNAS / 2) * k + entre(-1, 1, acaso) * k * 0.1 - y * deita;
        linha.juntar(std::round((j.x + c * x - s * y) * 10) / 10);
        linha.juntar(std::round((j.y + s * x + c * y) * 10) / 10);
        i += 2;
    }
    fechar();
}

// Strokes are written letter by letter, and that order would tell which belong together. Each draw
// fills its gap with the last line, so every line comes out once.
Valor misturadas(std::vector<Valor> linhas, Acaso& acaso) {
    const Valor r = lista();
    while (!linhas.empty()) {
        const size_t i = acaso.qual(linhas.size());
        r.juntar(linhas[i]);
        linhas[i] = linhas.back();
        linhas.pop_back();
    }
    return r;
}

}  // namespace

Valor letras_tortas::palavra(std::string_view letras, Acaso& acaso) {
    constexpr int ONDAS = 1, RISCOS = 6;
    std::vector<Valor> linhas;
    // Five letters get 64 each, with middles at 32, 96 and so on, before they are shifted by up to
    // 5.
    const double passo = LARGURA / static_cast<double>(letras.size());
    for (size_t i = 0; i < letras.size(); ++i)
        escrever(letras[i],
                 {passo * (static_cast<double>(i) + 0.5) + entre(-5, 5, acaso),
                  ALTURA / 2 + entre(-6, 6, acaso), entre(44, 54, acaso), entre(-0.3, 0.3, acaso)},
                 acaso, linhas);
    for (int n = 0; n < ONDAS; ++n) {
        const Valor onda = lista();
        const double y = entre(12, ALTURA - 12, acaso), fase = entre(0, 6, acaso);
        // Steps of 20 from 0 to 320 give 17 points, so the wave crosses the whole width.
        for (double x = 0; x <= LARGURA; x += 20) {
            onda.juntar(x);
            onda.juntar(std::round(y + 7 * std::sin(x / 30 + fase) + entre(-3, 3, acaso)));
        }
        linhas.push_back(onda);
    }
    for (int n = 0; n < RISCOS; ++n) {
        const double x = entre(6, LARGURA - 20, acaso), y = entre(6, ALTURA - 6, acaso);
        linhas.push_back(lista({std::round(x), std::round(y), std::round(x + entre(5, 13, acaso)),
                                std::round(y + entre(-8, 8, acaso))}));
    }
    // Shuffled only after wave and dashes are in, or they would stand together at the end.
    return misturadas(std::move(linhas), acaso);
}

Valor letras_tortas::sinal(char letra, double tamanho, Acaso& acaso) {
    std::vector<Valor> linhas;
    escrever(letra, {0, 0, tamanho, entre(-0.25, 0.25, acaso)}, acaso, linhas);
    return misturadas(std::move(linhas), acaso);
}
