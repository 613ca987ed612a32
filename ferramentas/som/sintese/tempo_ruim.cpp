/*
 * Makes loops of noise that repeat without a seam. A layer is either a sheet of noise, drawn as a
 * spectrum over exactly the length of the loop, or a scatter of short sounds that wrap around its
 * end. All layers add into one buffer and the level is set once afterwards, which keeps their
 * balance. They share one random source, so the order of layers and of draws decides the result.
 */
#include "ferramentas/som/sintese/tempo_ruim.h"

#include <complex>

#include "ferramentas/som/sintese/medida.h"

namespace {

using Complexo = std::complex<double>;

// The sound of a whole spectrum. Any length does whose prime factors are small.
class Transformada {
  public:
    explicit Transformada(size_t n) : giros_(n) {
        for (size_t i = 0; i < n; ++i)
            giros_[i] = std::polar(1.0, VOLTA * static_cast<double>(i) / static_cast<double>(n));
    }
    // The spectrum needs as many values as the transform was built for. The result is not divided
    // by that number; lencol() makes up for it in its gain.
    std::vector<Complexo> em_som(const std::vector<Complexo>& espectro) const {
        std::vector<Complexo> som(giros_.size());
        juntar(espectro.data(), 1, som.data(), som.size());
        return som;
    }

  private:
    // Splits n values by the smallest prime factor p into p interleaved groups, transforms each
    // and joins them; 6 values become the groups 0 2 4 and 1 3 5. At each depth n * salto equals
    // the full length, so one table of turns serves them all. The work grows with the sum of the
    // prime factors: 34 per value for 44100, but n per value if n is prime.
    void juntar(const Complexo* de, size_t salto, Complexo* para, size_t n) const {
        if (n == 1) {
            *para = *de;
            return;
        }
        size_t p = 2;
        while (n % p) ++p;
        const size_t m = n / p;
        for (size_t k = 0; k < p; ++k) juntar(de + k * salto, salto * p, para + k * m, m);
        // Holds the p values that belong together, because the joined ones are written over the
        // same places.
        std::vector<Complexo> ramo(p);
        for (size_t i = 0; i < m; ++i) {
            for (size_t k = 0; k < p; ++k) ramo[k] = para[k * m + i] * giros_[k * i * salto % giros_.size()];
            for (size_t j = 0; j < p; ++j) {
                Complexo soma = ramo[0];
                for (size_t k = 1; k < p; ++k) soma += ramo[k] * giros_[j * k * m * salto % giros_.size()];
                para[j * m + i] = soma;
            }
        }
    }
    std::vector<Complexo> giros_;
};

// Noise drawn as a spectrum has no seam. One transform gives two: its real part for the left ear, its
// imaginary part for the right.
void lencol(const Camada& c, const Transformada& transformada, Sorteio& sorteio, Estereo& som) {
    const size_t n = som.tamanho();
    std::vector<Complexo> espectro(n);
    double energia = 0;
    for (size_t i = 0; i < n; ++i) {
        // The upper half of the spectrum mirrors the lower: with n = 44100, places 100 and 44000
        // both mean 100 Hz. The floor of 20 keeps the power and the division finite at place 0.
        const double hz =
            std::max(20.0, static_cast<double>(std::min(i, n - i)) * TAXA / static_cast<double>(n));
        const double f = c.frequencia.front();
        // A slope times a resonance that is 1 at f. With q = 1, one octave away gives 1 / hypot(1,
        // 1.5), about 0.55; q = 0 leaves the slope alone.
        const double nivel = std::pow(hz, -c.rosa) / std::hypot(1, c.q * (hz / f - f / hz));
        espectro[i] = std::polar(nivel, VOLTA * sorteio.real());
        energia += nivel * nivel;
    }
    const auto ruido = transformada.em_som(espectro);
    // Each ear receives about half of the energy, so its mean level comes out near c.ganho before
    // the waves.
    const double ganho = c.ganho / std::sqrt(energia / 2);
    for (size_t i = 0; i < n; ++i) {
        double onda = 0;
        // Only a whole number of turns brings the wave back to its starting value at the seam.
        for (const double voltas : c.ondas)
            onda += std::sin(VOLTA * voltas * static_cast<double>(i) / static_cast<double>(n) + 2.1 * voltas);
        const double agora =
            c.ondas.empty() ? ganho : ganho * de_db(c.ondas_db * onda / static_cast<double>(c.ondas.size()));
        som.e[i] += static_cast<float>(ruido[i].real() * agora);
        som.d[i] += static_cast<float>(ruido[i].imag() * agora);
    }
}

// Drops and grains, anywhere in the loop; one that crosses the end goes on at the start.
void pingos(const Camada& camada, const Orquestra& orquestra, Sorteio& sorteio, Estereo& som) {
    for (int k = 0; k < camada.vezes; ++k) {
        // A fresh copy each time, so that the shifts of up to an octave do not pile up from drop
        // to drop.
        Camada pingo = camada;
        for (double& f : pingo.frequencia) f *= std::exp2(sorteio.entre(-1, 1));
        const Mono gota = tocar_camada(pingo, orquestra, sorteio);
        const double ganho = sorteio.entre(0.2, 1), lado = sorteio.entre(0.15, 0.85);
        const size_t onde = sorteio.abaixo_de(static_cast<uint32_t>(som.tamanho()));
        for (size_t i = 0; i < gota.size(); ++i) {
            const size_t j = (onde + i) % som.tamanho();
            som.e[j] += static_cast<float>(gota[i] * ganho * (1 - lado));
            som.d[j] += static_cast<float>(gota[i] * ganho * lado);
        }
    }
}

}  // namespace

Estereo gravar_laco(const Efeito& efeito, const Orquestra& orquestra, uint64_t semente) {
    Sorteio sorteio(semente);
    Estereo som(instantes(efeito.laco));
    const Transformada transformada(som.tamanho());
    for (const Camada& c : efeito.camadas) {
        if (c.tipo == Camada::Tipo::Lencol)
            lencol(c, transformada, sorteio, som);
        else
            pingos(c, orquestra, sorteio, som);
    }
    // The smaller gain wins, so peaks stay at -3 dB even if the loudness falls short. With a peak
    // of 0.5 and 6 dB to go, the factor is 1.42 and not 2.
    const auto ganho = static_cast<float>(std::min(de_db(-3) / pico(som), de_db(efeito.lufs - volume(som))));
    for (Mono* ouvido : {&som.e, &som.d})
        for (float& x : *ouvido) x *= ganho;
    return som;
}
