// How strings, bars, pipes, bows and throats sound.
#include <array>

#include "ferramentas/som/sintese/filtros.h"
#include "ferramentas/som/sintese/orquestra.h"

namespace {

// The sum in volta finds a sine a quarter turn ahead, 2048 / 4 = 512 points, so this must stay
// divisible by four.
constexpr size_t VOLTA_PONTOS = 2048;

// Air and picks: every note takes its own stretch of one long noise, through a filter and at level 1.
class Ar {
  public:
    // A copy of the filter gets a single impulse, and the squares of its first 4096 answers add up
    // to the power the band lets through. Dividing by the root of that sum keeps narrow and wide
    // bands equally loud. The copy matters: the impulse would otherwise still ring in filtro_ when
    // the note starts.
    Ar(double hz, double q, double onde)
        : filtro_(Filtro::passa_faixa(hz, q)), i_(static_cast<size_t>(onde * 977)) {
        Filtro prova = filtro_;
        double energia = 0;
        for (int i = 0; i < 4096; ++i) {
            const double y = prova.passar(i == 0 ? 1 : 0);
            energia += y * y;
        }
        ganho_ = 1 / std::sqrt(energia);
    }
    double proximo() { return ganho_ * filtro_.passar(chiados()[i_++ % chiados().size()]); }

  private:
    static const Mono& chiados() {
        // Built at the first call and then shared by the whole program. The fixed seed makes a
        // note sound the same at each run.
        static const Mono todos = [] {
            Sorteio sorteio(7);
            Mono m(1 << 18);
            for (float& x : m) x = static_cast<float>(chiado(sorteio));
            return m;
        }();
        return todos;
    }
    Filtro filtro_;
    size_t i_;
    double ganho_ = 1;
};

const std::vector<float>& cossenos() {
    static const std::vector<float> tabela = [] {
        std::vector<float> t(VOLTA_PONTOS);
        for (size_t i = 0; i < t.size(); ++i)
            t[i] = static_cast<float>(std::cos(VOLTA * static_cast<double>(i) / VOLTA_PONTOS));
        return t;
    }();
    return tabela;
}

}  // namespace

// Adds a fading sine to the first `ate` samples, which must exist in `som`. `morre` is a rate per
// second here, not a time. The eight lanes hold sine (x) and cosine (y) of neighbouring samples,
// and one rotation by c and s carries them eight samples on, fading included, without calling sin
// or exp again.
void somar_seno(Mono& som, size_t ate, double hz, double fase, double nivel, double morre) {
    // Eight neighbours turn together, and start afresh every block before rounding can be heard.
    constexpr size_t JUNTOS = 8, BLOCO = 2048;
    const double w = VOLTA * hz / TAXA, perda = morre / TAXA;
    const auto c = static_cast<float>(std::cos(w * JUNTOS) * std::exp(-perda * JUNTOS));
    const auto s = static_cast<float>(std::sin(w * JUNTOS) * std::exp(-perda * JUNTOS));
    for (size_t bloco = 0; bloco < ate; bloco += BLOCO) {
        std::array<float, JUNTOS> x{}, y{};
        for (size_t k = 0; k < JUNTOS; ++k) {
            const auto i = static_cast<double>(bloco + k);
            const double a = nivel * std::exp(-perda * i);
            x[k] = static_cast<float>(a * std::sin(w * i + fase));
            y[k] = static_cast<float>(a * std::cos(w * i + fase));
        }
        const size_t fim = std::min(bloco + BLOCO, ate);
        // BLOCO is a multiple of JUNTOS, so a short group can come only at the very end: with ate
        // = 2051 the second block writes three samples.
        for (size_t i = bloco; i < fim; i += JUNTOS) {
            const size_t n = std::min(JUNTOS, fim - i);
            if (n == JUNTOS)
                for (size_t k = 0; k < JUNTOS; ++k) som[i + k] += x[k];
            else
                for (size_t k = 0; k < n; ++k) som[i + k] += x[k];
            for (size_t k = 0; k < JUNTOS; ++k) {
                // y needs the old x, so the new one waits in `novo`.
                const float novo = x[k] * c + y[k] * s;
                y[k] = y[k] * c - x[k] * s;
                x[k] = novo;
            }
        }
    }
}

// Each string of `cursos` is a sum of fading partials drawn by somar_seno; the pick's noise is
// laid over them and the fades come last, so that they shape both.
Estereo Corda::tocar(double hz, double segundos, double forca) const {
    // Low notes ring longer: at 220 Hz the life is `soa`, at 440 Hz 0.68 of it, and below about 62
    // Hz it stays at twice `soa`.
    const double vida = soa * std::min(2.0, std::pow(hz / 220, -0.55));
    std::vector<double> r = razoes, a = niveis;
    // Given ratios are taken as they are, and `niveis` must then hold a level for each of them.
    // Otherwise the partials of a stiff string are worked out here.
    if (r.empty()) {
        const double queda = escuro + 0.9 * (1 - forca);
        // 440 Hz gets 20 partials, 220 Hz would get 40 and is held at 32, and a note above 9000 Hz
        // still keeps one.
        const int quantos = std::clamp(static_cast<int>(9000 / hz), 1, 32);
        for (int k = 1; k <= quantos; ++k) {
            r.push_back(k * std::sqrt(1 + rigidez * k * k));
            // The place of the pluck mutes the partials that have a node there: with toque = 0.5
            // the even ones come out near zero, and the loop below skips them. A softer touch
            // raises `queda`, which takes away the high ones.
            a.push_back(std::abs(std::sin(std::numbers::pi * k * toque)) / std::pow(k, queda));
        }
    }
    Estereo som(instantes(std::min(segundos + solta, vida * 1.1 + 0.05)));
    const auto n = static_cast<double>(cursos.size());
    for (size_t j = 0; j < cursos.size(); ++j) {
        Mono curso(som.tamanho());
        for (size_t k = 0; k < r.size(); ++k) {
            const double f = hz * r[k] * std::exp2(cursos[j] / 1200);
            if (f > 14000 || a[k] < 1e-3) continue;
            const double morre = vida / (1 + agudos_morrem * static_cast<double>(k));
            // e^-6.9 is about 0.001, so a partial has sunk to a thousandth after `morre` seconds,
            // and drawing stops a tenth later. The smaller of the two lengths keeps somar_seno
            // inside `curso`.
            somar_seno(curso, std::min(curso.size(), instantes(morre * 1.1)), f,
                       0.7 * static_cast<double>(k * (j + 1)), a[k], 6.9 / morre);
        }
        // Strings spread from -0.25 to 0.25; two of them give the left side 1.25 and 0.75. A lone
        // string stays in the middle, where the formula would divide by zero.
        const double lado = cursos.size() == 1 ? 0 : (static_cast<double>(j) / (n - 1) - 0.5) * 0.5;
        for (size_t i = 0; i < curso.size(); ++i) {
            som.e[i] += static_cast<float>(curso[i] * (1 - lado) / n);
            som.d[i] += static_cast<float>(curso[i] * (1 + lado) / n);
        }
    }
    Ar unha(estalo_hz, 1, hz);
    for (size_t i = 0; i < std::min(som.tamanho(), instantes(0.03)); ++i) {
        const auto x = static_cast<float>(unha.proximo() * estalo * 3 * forca *
                                          std::exp(-static_cast<double>(i) / (TAXA * 0.005)));
        som.e[i] += x, som.d[i] += x;
    }
    const size_t fim = som.tamanho(), dedo = instantes(segundos);
    moldar(som, 0, std::min(fim, instantes(0.0015)), [](double x) { return x; });
    if (dedo < fim)
        moldar(som, dedo, fim,
               [](double x) { return std::pow(std::cos(std::numbers::pi * x) * 0.5 + 0.5, 1.5); });
    // The sound may end while a string still rings, so the last 10 ms fade out. Taking the smaller
    // length first keeps the unsigned subtraction from wrapping on a very short sound.
    moldar(som, fim - std::min(fim, instantes(0.01)), fim, [](double x) { return 1 - x; });
    return som;
}

// One turn of the tone as a table of level 1, with its first point again at the end.
std::vector<float> Sopro::volta(const Espectro& espectro, double hz) const {
    // 440 Hz gets 27 harmonics. The upper end of 60 is reached at 200 Hz and below.
    const size_t quantos = std::clamp<size_t>(static_cast<size_t>(12000 / hz), 1, 60);
    std::vector<float> tabela(VOLTA_PONTOS + 1);
    for (size_t n = 1; n <= quantos; ++n) {
        const double k = static_cast<double>(n), f = k * hz;
        double nivel = 0;
        if (espectro.forma == Espectro::Forma::Serra)
            nivel = std::pow(k, -espectro.valores[0]);
        else if (espectro.forma == Espectro::Forma::Curva)
            nivel = std::exp(-espectro.valores[0] * (k - 1) * std::min(2.0, std::sqrt(hz / 260)));
        else if (n <= espectro.valores.size())
            nivel = espectro.valores[n - 1];
        if (!corpo.empty()) {
            // Each resonance is a bell over pitch: one width `oitavas` away from its centre it
            // gives e^-0.5, about 0.61 of its gain. The 0.35 keeps harmonics between the bells
            // audible.
            double ressoa = 0.35;
            for (const auto& r : corpo)
                ressoa += r.ganho * std::exp(-0.5 * std::pow(std::log2(f / r.hz) / r.oitavas, 2));
            nivel *= ressoa;
        }
        if (corte > 0) nivel /= std::sqrt(1 + std::pow(f / corte, 4));
        // Spread phases keep the peak low.
        const double fase = 0.37 * k * k;
        const auto a = static_cast<float>(nivel * std::cos(fase)),
                   b = static_cast<float>(nivel * std::sin(fase));
        for (size_t i = 0; i < VOLTA_PONTOS; ++i) {
            const size_t onde = n * i;
            // The second cosine runs a quarter turn ahead, which makes it a negative sine, so the
            // two terms together are nivel * cos(angle + fase).
            tabela[i] += a * cossenos()[onde % VOLTA_PONTOS] +
                         b * cossenos()[(onde + VOLTA_PONTOS / 4) % VOLTA_PONTOS];
        }
    }
    double energia = 0;
    for (const float x : tabela) energia += x * x;
    // The closing point is still zero here, so the sum covers exactly one turn. The tiny addend
    // keeps a silent spectrum from dividing by zero.
    const auto ganho = static_cast<float>(1 / (std::sqrt(energia / VOLTA_PONTOS) + 1e-9));
    for (float& x : tabela) x *= ganho;
    tabela.back() = tabela.front();
    return tabela;
}

// Two tables of the same pitch, dark and bright, are read at one shared phase and mixed by the
// breath. The musicians add up first; air joins them afterwards, and `folego` then shapes both
// together.
Estereo Sopro::tocar(double hz, double segundos, double forca) const {
    const double sobe = std::min(ataque, segundos * 0.6);
    Estereo som(instantes(segundos + solta));
    const size_t n = som.tamanho();
    const auto escuro = volta(suave, hz), aberto = volta(claro, hz);

    // Breath and vibrato move slowly: worked out at every sixteenth instant, drawn straight between.
    constexpr size_t PASSO = 16;
    // `entre` reads the point after the one it stands on, so the curves reach past the last
    // sample: n = 32 makes four points, and sample 31 reads points 1 and 2.
    const size_t pontos = n / PASSO + 2;
    std::vector<float> folego(pontos), brilho(pontos), cresce(pontos), sopro(pontos);
    for (size_t p = 0; p < pontos; ++p) {
        const double t = static_cast<double>(p * PASSO) / TAXA;
        // `::suave` is the free function; the plain name is this class's spectrum. After the
        // attack the breath sags by up to 12 percent.
        double e = ::suave(t / sobe) * (1 - 0.12 * (1 - std::exp(-std::max(0.0, t - sobe) / 0.5)));
        if (t > segundos) e *= std::exp(-4.5 * (t - segundos) / solta);
        e *= std::clamp((static_cast<double>(n) / TAXA - t) / 0.02, 0.0, 1.0);
        folego[p] = static_cast<float>(e);
        brilho[p] = static_cast<float>(std::pow(std::clamp(e * (forca * 0.95 + 0.05), 0.0, 1.0), 1.4));
        cresce[p] = static_cast<float>(std::clamp((t - vibrato_espera) / 0.5, 0.0, 1.0) *
                                       std::min(1.0, segundos / 0.6));
        sopro[p] = static_cast<float>(ar * (1 + 2.5 * std::exp(-t / 0.05)));
    }
    const auto entre = [](const std::vector<float>& v, size_t i) {
        const size_t p = i / PASSO;
        return v[p] + (v[p + 1] - v[p]) * static_cast<float>(i % PASSO) * (1.0F / PASSO);
    };

    const auto quantos = static_cast<double>(musicos.size());
    std::vector<float> passo(pontos), tremolo(pontos);
    for (size_t j = 0; j < musicos.size(); ++j) {
        const auto k = static_cast<double>(j);
        for (size_t p = 0; p < pontos; ++p) {
            const double t = static_cast<double>(p * PASSO) / TAXA;
            const double onda = cresce[p] * std::sin(VOLTA * vibrato_hz * (1 + 0.07 * k) * t + 1.9 * k);
            const double cents = musicos[j] + vibrato * onda + entra * std::exp(-t / entra_em);
            passo[p] = static_cast<float>(hz * std::exp2(cents / 1200) / TAXA * VOLTA_PONTOS);
            tremolo[p] = static_cast<float>(1 + 0.06 * onda);
        }
        const double lado = musicos.size() == 1 ? 0 : (k / (quantos - 1) - 0.5) * 1.1;
        const double nivel = std::pow(quantos, -0.7);
        const auto esquerda = static_cast<float>((1 - lado) * nivel),
                   direita = static_cast<float>((1 + lado) * nivel);
        double fase = 0;
        for (size_t i = 0; i < n; ++i) {
            fase += entre(passo, i);
            // One subtraction is enough while a step is shorter than the table, that is, while the
            // pitch stays below TAXA. It keeps q + 1 within the closing point.
            if (fase >= VOLTA_PONTOS) fase -= VOLTA_PONTOS;
            const auto q = static_cast<size_t>(fase);
            const auto resto = static_cast<float>(fase - static_cast<double>(q));
            const float baixo = escuro[q] + (escuro[q + 1] - escuro[q]) * resto;
            const float alto = aberto[q] + (aberto[q + 1] - aberto[q]) * resto;
            const float y = (baixo + (alto - baixo) * entre(brilho, i)) * entre(tremolo, i);
            som.e[i] += y * esquerda;
            som.d[i] += y * direita;
        }
    }
    Ar vento(std::min(9000.0, hz * ar_altura), 1.2, hz);
    for (size_t i = 0; i < n; ++i) {
        const auto x = static_cast<float>(vento.proximo()) * entre(sopro, i);
        som.e[i] = (som.e[i] + x) * entre(folego, i);
        som.d[i] = (som.d[i] + x) * entre(folego, i);
    }
    return som;
}
