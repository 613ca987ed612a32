/*
 * Measures loudness from the energy of both ears, filtered to imitate hearing and summed over
 * short stretches. The three loudness functions share that sum and differ in the stretches they
 * average; em_lufs turns a mean into LUFS. The peak is read from the plain samples and is no
 * decibel value.
 */
#include "ferramentas/som/sintese/medida.h"

#include "ferramentas/som/sintese/filtros.h"

namespace {

constexpr double MINIMO = -70;
constexpr size_t PASSO = TAXA / 10;  // a measure lasts four steps

// Energy as the ear weighs it, summed over stretches of `passo` instants.
std::vector<double> energia(const Estereo& som, size_t passo) {
    std::vector<double> soma(som.tamanho() / passo + 1);
    Filtro cabeca_e = Filtro::agudos(1499, 4), grave_e = Filtro::passa_alta(38.1, 0.5);
    // Filters remember what has passed, so each ear has its own pair, which runs on from stretch
    // to stretch.
    Filtro cabeca_d = cabeca_e, grave_d = grave_e;
    for (size_t trecho = 0; trecho < soma.size(); ++trecho) {
        const size_t fim = std::min(som.tamanho(), (trecho + 1) * passo);
        for (size_t i = trecho * passo; i < fim; ++i) {
            const double e = grave_e.passar(cabeca_e.passar(som.e[i])),
                         d = grave_d.passar(cabeca_d.passar(som.d[i]));
            soma[trecho] += e * e + d * d;
        }
    }
    return soma;
}

// The tiny addend keeps the logarithm finite: silence gives about -120.7, well below MINIMO.
double em_lufs(double energia_media) { return -0.691 + 10 * std::log10(energia_media + 1e-12); }

double media_acima(const std::vector<double>& medidas, double limite) {
    double soma = 0;
    int quantas = 0;
    for (const double m : medidas)
        if (em_lufs(m) > limite) soma += m, ++quantas;
    return quantas ? soma / quantas : 0;
}

}  // namespace

double volume(const Estereo& som) {
    const auto e = energia(som, PASSO);
    std::vector<double> medidas;
    // `i == 0` yields one measure even for a sound shorter than 0.4 s.
    for (size_t i = 0; i == 0 || i + 4 <= som.tamanho() / PASSO; ++i) {
        double soma = 0;
        for (size_t k = i; k < std::min(i + 4, e.size()); ++k) soma += e[k];
        medidas.push_back(soma / (4 * PASSO));
    }
    const double todas = media_acima(medidas, MINIMO);
    if (todas == 0) return MINIMO;
    // The second pass drops what lies 10 below the first mean. With half the measures at -20 and
    // half at -40, the mean is about -23, the limit -33 and the result -20.
    return em_lufs(media_acima(medidas, std::max(MINIMO, em_lufs(todas) - 10)));
}

std::vector<double> volume_ao_longo(const Estereo& som) {
    constexpr size_t RAIO = 15;
    const auto e = energia(som, PASSO);
    std::vector<double> lista(e.size());
    for (size_t i = 0; i < e.size(); ++i) {
        // Near the ends fewer stretches are in reach, and the mean below divides by their real
        // number.
        const size_t de = i - std::min(i, RAIO), ate = std::min(e.size(), i + RAIO + 1);
        double soma = 0;
        for (size_t k = de; k < ate; ++k) soma += e[k];
        lista[i] = em_lufs(soma / static_cast<double>((ate - de) * PASSO));
    }
    return lista;
}

double volume_do_momento(const Estereo& som) {
    constexpr size_t FINO = TAXA / 100, JANELA = 40;
    const auto e = energia(som, FINO);
    double soma = 0, maior = 0;
    for (size_t i = 0; i < e.size(); ++i) {
        // A running sum of the last 40 stretches. A sound of 0.1 s is still averaged over 0.4 s,
        // so it reads about 6 dB below a steady one that fills the window.
        soma += e[i] - (i >= JANELA ? e[i - JANELA] : 0);
        maior = std::max(maior, soma);
    }
    return em_lufs(maior / (FINO * JANELA));
}

double pico(const Estereo& som) {
    float maior = 0;
    for (const Mono* ouvido : {&som.e, &som.d})
        for (const float x : *ouvido) maior = std::max(maior, std::abs(x));
    return maior;
}
