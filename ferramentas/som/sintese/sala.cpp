#include "ferramentas/som/sintese/sala.h"

#include <array>
#include <deque>

#include "ferramentas/som/sintese/filtros.h"
#include "ferramentas/som/sintese/medida.h"

namespace {

// Ways of the echo between the walls, in instants: no two share a measure, so no tone stands out.
constexpr std::array<size_t, 8> CAMINHOS{1499, 1777, 2053, 2371, 2659, 2953, 3257, 3547};
constexpr double ATRASO = 0.018, ABAFADO = 0.28;
constexpr double TETO_DA_MUSICA = -2;

// The smallest value within `raio` instants to either side.
Mono menor_em_volta(const Mono& x, size_t raio) {
    Mono menor(x.size());
    std::deque<size_t> fila;  // places of ever larger values
    for (size_t i = 0; i < x.size() + raio; ++i) {
        if (i < x.size()) {
            while (!fila.empty() && x[fila.back()] >= x[i]) fila.pop_back();
            fila.push_back(i);
        }
        if (i < raio) continue;
        while (fila.front() + 2 * raio < i) fila.pop_front();
        menor[i - raio] = x[fila.front()];
    }
    return menor;
}

// The mean within `raio` instants to either side; the ends go on as they are.
Mono media_em_volta(const Mono& x, size_t raio) {
    Mono media(x.size());
    const auto em = [&](size_t i) { return static_cast<double>(x[std::min(i, x.size() - 1)]); };
    double soma = em(0) * static_cast<double>(raio + 1);
    for (size_t i = 0; i < raio; ++i) soma += em(i);
    for (size_t i = 0; i < x.size(); ++i) {
        soma += em(i + raio) - em(i > raio ? i - raio - 1 : 0);
        media[i] = static_cast<float>(soma / static_cast<double>(2 * raio + 1));
    }
    return media;
}

// A hand on the fader: quiet parts come a little nearer and the loudest step back, so that the music neither
// drowns under a fight nor covers it. What lies far below the piece is an ending or a rest, and stays there.
void guiar_volume(Estereo& mistura) {
    constexpr double PARTE = 0.4, SILENCIO = -24, QUASE_SILENCIO = -14;
    const double meio = volume(mistura);
    std::vector<double> ganhos = volume_ao_longo(mistura);
    for (double& g : ganhos) {
        const double fora = g - meio;
        g = de_db(-PARTE * fora * suave((fora - SILENCIO) / (QUASE_SILENCIO - SILENCIO)));
    }
    constexpr size_t PASSO = TAXA / 10;
    for (size_t i = 0; i < mistura.tamanho(); ++i) {
        const size_t p = i / PASSO, seguinte = std::min(p + 1, ganhos.size() - 1);
        const double agora =
            ganhos[p] + (ganhos[seguinte] - ganhos[p]) * static_cast<double>(i % PASSO) / PASSO;
        mistura.e[i] = static_cast<float>(mistura.e[i] * agora);
        mistura.d[i] = static_cast<float>(mistura.d[i] * agora);
    }
}

}  // namespace

Estereo eco_da_sala(const Estereo& som, double cauda) {
    constexpr size_t N = CAMINHOS.size();
    std::array<Mono, N> anel;
    std::array<double, N> perda{}, antes{};
    std::array<size_t, N> onde{};
    for (size_t k = 0; k < N; ++k) {
        anel[k].resize(CAMINHOS[k]);
        perda[k] = std::pow(10, -3 * static_cast<double>(CAMINHOS[k]) / (TAXA * cauda));
    }
    Estereo eco(som.tamanho());
    const size_t atraso = instantes(ATRASO);
    for (size_t i = atraso; i < som.tamanho(); ++i) {
        std::array<double, N> volta{};
        double soma = 0;
        for (size_t k = 0; k < N; ++k) {
            const double agora = anel[k][onde[k]];
            volta[k] = (agora * (1 - ABAFADO) + antes[k] * ABAFADO) * perda[k];
            antes[k] = agora;
            soma += volta[k];
        }
        for (size_t k = 0; k < N; ++k) {
            const double entra = (k % 2 ? som.d : som.e)[i - atraso] * (k % 4 < 2 ? 1 : -1);
            anel[k][onde[k]] = static_cast<float>(volta[k] - soma / 4 + entra);
            if (++onde[k] == anel[k].size()) onde[k] = 0;
        }
        eco.e[i] = static_cast<float>(0.35 * (volta[0] - volta[2] + volta[4] - volta[6]));
        eco.d[i] = static_cast<float>(0.35 * (volta[1] - volta[3] + volta[5] - volta[7]));
    }
    Filtro::graves(240, -7).sobre(eco);
    return eco;
}

void limitar(Estereo& som, double teto) {
    if (pico(som) <= teto) return;
    constexpr size_t RAIO = TAXA / 400;
    Mono ganho(som.tamanho());
    for (size_t i = 0; i < som.tamanho(); ++i) {
        const double alto = std::max(std::abs(som.e[i]), std::abs(som.d[i]));
        ganho[i] = static_cast<float>(alto > teto ? teto / alto : 1.0);
    }
    // Two means one after the other make a gain without corners that has arrived when the peak comes.
    ganho = media_em_volta(media_em_volta(menor_em_volta(ganho, 2 * RAIO), RAIO), RAIO);
    for (size_t i = 0; i < som.tamanho(); ++i) som.e[i] *= ganho[i], som.d[i] *= ganho[i];
}

void acabar_mistura(Estereo& mistura, double lufs) {
    Filtro::passa_alta(38).sobre(mistura);
    Filtro::agudos(1150, 6).sobre(mistura);
    Filtro::graves(95, -2).sobre(mistura);
    moldar(mistura, 0, std::min(mistura.tamanho(), instantes(0.008)), [](double x) { return x; });
    guiar_volume(mistura);
    // Limiting takes a little loudness away, so the level is set again.
    for (int vez = 0; vez < 3; ++vez) {
        const auto ganho = static_cast<float>(de_db(lufs - volume(mistura)));
        for (Mono* ouvido : {&mistura.e, &mistura.d})
            for (float& x : *ouvido) x *= ganho;
        limitar(mistura, de_db(TETO_DA_MUSICA));
    }
}
