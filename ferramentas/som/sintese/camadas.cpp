/*
 * Turns a line of text into a layer of sound, and layers into samples. ler_camada checks the
 * fields a kind of layer needs; tocar_camadas repeats and varies each layer and adds the takes
 * into one track, calling tocar_camada, which picks the source and lays envelope and tremolo over
 * it. One Sorteio runs through the whole playing, so the same seed gives the same sound, and one
 * draw more or less shifts those after it. Lencol and Partitura are only read here: tocar_camada
 * has no source for them.
 */
#include "ferramentas/som/sintese/camadas.h"

#include <map>

#include "ferramentas/som/sintese/orquestra.h"

namespace {

// Centre glides; the coefficients follow it every few instants.
class FiltroQueDesliza {
  public:
    // Uses only the first and last of `hz`; values between them have no effect. The filter keeps
    // memory from sample to sample, so each sound and each formant needs its own.
    FiltroQueDesliza(const std::vector<double>& hz, double q, double deslize, bool passa_baixa)
        : de_(hz.front()),
          razao_(hz.back() / hz.front()),
          k_(1 / q),
          instantes_(deslize * TAXA),
          baixa_(passa_baixa) {}

    double passar(double x) {
        if (i_ % 32 == 0) {
            // Glides by ratio, not by difference: from 400 to 1600 Hz the middle of the way is
            // 800. After `instantes_` it stays at the last value.
            const double hz = de_ * std::pow(razao_, std::min(1.0, i_ / instantes_));
            // The cap keeps a high centre from pushing the angle towards pi / 2, where the tangent
            // runs to infinity.
            g_ = std::tan(std::numbers::pi * std::min(hz, 18000.0) / TAXA);
            a_ = 1 / (1 + g_ * (g_ + k_));
        }
        ++i_;
        // Both outputs are worked out from the old memory before either part of it is renewed;
        // updating `baixo_` earlier would change the filter.
        const double banda = a_ * (faixa_ + g_ * (x - baixo_)), baixo = baixo_ + g_ * banda;
        faixa_ = 2 * banda - faixa_;
        baixo_ = 2 * baixo - baixo_;
        // The band is scaled by 1 / q, so its peak stays at 1 however narrow it is.
        return baixa_ ? baixo : k_ * banda;
    }

  private:
    double de_, razao_, k_, instantes_, g_ = 0, a_ = 0, faixa_ = 0, baixo_ = 0;
    int i_ = 0;
    bool baixa_;
};

// Frequency at every instant, gliding by equal intervals.
class Deslize {
  public:
    Deslize(const std::vector<double>& hz, double segundos) : segundos_(segundos) {
        // The logarithm needs frequencies above 0, which ler_camada demands of `f=`.
        for (const double f : hz) oitavas_.push_back(std::log2(f));
    }
    double em(double t) const { return std::exp2(na_linha(oitavas_, t / segundos_)); }

  private:
    std::vector<double> oitavas_;
    double segundos_;
};

// Rise, hold and fall as factors for each sample. `ataque` and `queda` are divisors and must be
// above 0.
Mono envoltoria(const Camada& c) {
    Mono forma(instantes(c.duracao()));
    const auto n = static_cast<double>(forma.size());
    for (size_t i = 0; i < forma.size(); ++i) {
        // `resto` drops below 1 in the last 4 ms and pulls the end down to nearly nothing, so that
        // the cut does not click.
        const double t = static_cast<double>(i) / TAXA, resto = (n - static_cast<double>(i)) / (0.004 * TAXA);
        // After `queda` seconds of falling the sound is at a thousandth, 60 dB down; after half
        // that time at about 0.032.
        const double caiu = std::max(0.0, t - c.ataque - c.sustento) / c.queda;
        forma[i] = static_cast<float>(suave(t / c.ataque) * std::pow(10, -3 * caiu) * std::min(1.0, resto));
    }
    return forma;
}

// With q = 4 and a centre of 125 Hz the gain is 1.3 * 2 * 10^0.25, about 4.6: centres below 200 Hz
// count as 200, which bounds the boost.
void ruido(const Camada& c, Mono& som, double deslize, Sorteio& sorteio) {
    FiltroQueDesliza filtro(c.frequencia, c.q, deslize, c.passa_baixa);
    // Narrow and low noise would be lost beside broad and high noise.
    const double ganho = 1.3 * std::sqrt(c.q) * std::pow(2000 / std::max(200.0, c.frequencia.front()), 0.25);
    for (float& x : som) x = static_cast<float>(ganho * filtro.passar(chiado(sorteio)));
}

// Adds up the phase step by step, because the pitch may change at each sample and a phase taken
// from t alone would jump.
void tom(const Camada& c, Mono& som, double deslize, const Mono& forma) {
    const Deslize altura(c.frequencia, deslize);
    double fase = 0;
    for (size_t i = 0; i < som.size(); ++i) {
        const double t = static_cast<double>(i) / TAXA;
        double f = altura.em(t);
        // `vibrato` is the rate in Hz and the depth in cents: 50 cents raise the pitch by at most
        // 2.9 per cent.
        if (!c.vibrato.empty()) f *= std::exp2(c.vibrato[1] / 1200 * std::sin(VOLTA * c.vibrato[0] * t));
        fase += VOLTA * f / TAXA;
        // `fm` is the modulator's frequency as a multiple of the tone's, and its depth. The depth
        // follows the envelope, so the tone loses its edge as it fades.
        const double p = c.fm.empty() ? fase : fase + c.fm[1] * forma[i] * std::sin(c.fm[0] * fase);
        double y = 0;
        for (size_t k = 0; k < c.harmonicos.size(); ++k)
            y += c.harmonicos[k] * std::sin(static_cast<double>(k + 1) * p);
        som[i] = static_cast<float>(y);
    }
}

void modos(const Camada& c, Mono& som) {
    for (size_t j = 0; j < c.razoes.size(); ++j) {
        const double razao = c.razoes[j], f = c.frequencia.front() * razao;
        // Partials this high are left out, which also keeps them from folding back as false tones.
        if (f >= 16000) continue;
        // The envelope already brings the common fall, so only the excess is added here: ratio 1
        // gets none, ratio 4 with `abafa` 0.5 falls twice as fast in all. 6.9 is about ln 1000,
        // the same 60 dB.
        const double morre = 6.9 / c.queda * (std::pow(razao, c.abafa) - 1);
        somar_seno(som, som.size(), f, static_cast<double>(j), std::pow(static_cast<double>(j + 1), -0.6),
                   morre);
    }
}

// A sawtooth with breath noise goes through one band filter for each formant. `aspereza` makes the
// pitch waver and the pulses uneven: at 0.5 they alternate between 1.4 and 0.6.
void voz(const Camada& c, Mono& som, double deslize, Sorteio& sorteio) {
    constexpr size_t PASSO_DO_TREMOR = TAXA * 12 / 1000;
    constexpr double PESOS[] = {1, 0.8, 0.5};
    const Deslize altura(c.frequencia, deslize);
    std::vector<FiltroQueDesliza> boca;
    for (const auto& f : c.formantes) boca.emplace_back(f, c.q, deslize, false);
    double ciclos = 0, treme = chiado(sorteio), tremera = chiado(sorteio);
    for (size_t i = 0; i < som.size(); ++i) {
        const size_t no_passo = i % PASSO_DO_TREMOR;
        // Every 12 ms a new random goal is drawn and the pitch moves to it in a straight line,
        // which gives a waver instead of a hiss.
        if (i > 0 && no_passo == 0) treme = tremera, tremera = chiado(sorteio);
        const double agora = treme + (tremera - treme) * static_cast<double>(no_passo) / PASSO_DO_TREMOR;
        ciclos += altura.em(static_cast<double>(i) / TAXA) * (1 + 0.05 * c.aspereza * agora) / TAXA;
        // Every second pulse of a rough throat is weaker.
        const double pulso = std::fmod(ciclos, 2) < 1 ? 1 + 0.8 * c.aspereza : 1 - 0.8 * c.aspereza;
        const double fonte = (1 - 2 * std::fmod(ciclos, 1)) * pulso + c.ar * chiado(sorteio);
        double y = 0;
        // PESOS has three entries; ler_camada refuses a fourth formant, which would read past
        // them.
        for (size_t k = 0; k < boca.size(); ++k) y += PESOS[k] * boca[k].passar(fonte);
        som[i] = static_cast<float>(y);
    }
}

}  // namespace

// The first word is the kind, the rest are its fields; the line must hold at least one word. Kinds
// that need few fields return early, so the later checks do not touch them.
Camada ler_camada(const Linha& linha) {
    static const std::map<std::string, Camada::Tipo> tipos{
        {"ruido", Camada::Tipo::Ruido},        {"tom", Camada::Tipo::Tom},
        {"modos", Camada::Tipo::Modos},        {"voz", Camada::Tipo::Voz},
        {"nota", Camada::Tipo::Nota},          {"lencol", Camada::Tipo::Lencol},
        {"partitura", Camada::Tipo::Partitura}};
    auto p = palavras(linha.texto);
    const auto tipo = tipos.find(p.front());
    if (tipo == tipos.end()) throw ErroDeTexto(linha.lugar, "unknown layer " + p.front());
    p.erase(p.begin());

    Camada c;
    c.tipo = tipo->second;
    if (c.tipo == Camada::Tipo::Partitura) {
        if (p.size() != 1) throw ErroDeTexto(linha.lugar, "partitura needs the name of one score");
        c.nome = p.front();
        return c;
    }
    Campos campos(p, linha.lugar);
    // The present value is handed over as the fallback, so a key left out keeps the default of
    // Camada.
    c.ganho = campos.real("g", c.ganho);
    c.inicio = campos.real("t", c.inicio);
    c.queda = campos.real("d", c.queda);
    if (c.tipo == Camada::Tipo::Nota) {
        c.nome = campos.texto("i");
        c.tecla = campos.exigida("m", 1).front();
        c.forca = campos.real("vel", c.forca);
        campos.acabar();
        return c;
    }
    // Several values joined by '>' make a glide, as in f=400>1600.
    c.frequencia = campos.exigida("f", 1, '>');
    for (const double f : c.frequencia)
        if (f <= 0) throw ErroDeTexto(linha.lugar, "f= must be above 0");
    if (c.tipo == Camada::Tipo::Lencol) {
        c.q = campos.real("q", 0.5);
        c.rosa = campos.real("rosa", c.rosa);
        c.ondas = campos.lista("onda");
        c.ondas_db = campos.real("db", c.ondas_db);
        campos.acabar();
        return c;
    }
    c.ataque = campos.real("a", c.ataque);
    c.sustento = campos.real("s", c.sustento);
    c.deslize = campos.real("v", c.deslize);
    // Cut to a whole number: 2.9 gives two takes.
    c.vezes = static_cast<int>(campos.real("n", c.vezes));
    c.cada = campos.real("cada", c.cada);
    c.variacao = campos.real("var", c.variacao);
    c.cai = campos.real("cai", c.cai);
    c.sobe = campos.real("sobe", c.sobe);
    if (campos.tem("am")) c.tremor = campos.exigida("am", 2);
    // envoltoria divides by both, and modos by `queda`.
    if (c.ataque <= 0 || c.queda <= 0) throw ErroDeTexto(linha.lugar, "a= and d= must be above 0");
    // The same key can differ by kind: `m` is the filter here but the key of a Nota, `r` the
    // ratios of Modos but the roughness of Voz.
    switch (c.tipo) {
        case Camada::Tipo::Ruido: {
            c.q = campos.real("q", c.q);
            const std::string modo = campos.texto("m", "bp");
            if (modo != "bp" && modo != "lp") throw ErroDeTexto(linha.lugar, "m= is bp or lp");
            c.passa_baixa = modo == "lp";
            break;
        }
        case Camada::Tipo::Tom:
            c.harmonicos = campos.lista("h", c.harmonicos);
            if (campos.tem("vib")) c.vibrato = campos.exigida("vib", 2);
            if (campos.tem("fm")) c.fm = campos.exigida("fm", 2);
            break;
        case Camada::Tipo::Modos:
            c.razoes = campos.exigida("r", 1);
            c.abafa = campos.real("k", c.abafa);
            break;
        // Only Voz gets here, the other kinds having a case or an early return. A new kind without
        // a case would be read as a voice.
        default:
            c.q = campos.real("q", 5);
            c.aspereza = campos.real("r", c.aspereza);
            c.ar = campos.real("ar", c.ar);
            // F=700>500,1200 gives two formants, the first gliding and the second fixed.
            for (const auto& f : separar(campos.texto("F"), ',')) {
                c.formantes.emplace_back();
                for (const auto& hz : separar(f, '>')) c.formantes.back().push_back(numero(hz, linha.lugar));
            }
            if (c.formantes.size() > 3) throw ErroDeTexto(linha.lugar, "a throat has at most three formants");
    }
    campos.acabar();
    return c;
}

Mono tocar_camada(const Camada& c, const Orquestra& orquestra, Sorteio& sorteio) {
    // A note brings its own shape and length from the orchestra, so envelope and tremolo are
    // passed over; its two channels are averaged into one.
    if (c.tipo == Camada::Tipo::Nota) {
        const Estereo nota = orquestra.nota(c.nome, c.tecla, c.queda, c.forca);
        Mono som(nota.tamanho());
        for (size_t i = 0; i < som.size(); ++i)
            som[i] = static_cast<float>((nota.e[i] + nota.d[i]) * 0.5 * c.ganho);
        return som;
    }
    const Mono forma = envoltoria(c);
    Mono som(forma.size());
    // Without a glide time of its own the glide lasts as long as the layer.
    const double deslize = c.deslize > 0 ? c.deslize : c.duracao();
    if (c.tipo == Camada::Tipo::Ruido) ruido(c, som, deslize, sorteio);
    if (c.tipo == Camada::Tipo::Tom) tom(c, som, deslize, forma);
    if (c.tipo == Camada::Tipo::Modos) modos(c, som);
    if (c.tipo == Camada::Tipo::Voz) voz(c, som, deslize, sorteio);
    for (size_t i = 0; i < som.size(); ++i) {
        double ganho = forma[i] * c.ganho;
        if (!c.tremor.empty()) {
            const double onda = std::sin(VOLTA * c.tremor[0] * static_cast<double>(i) / TAXA);
            // Swings between 1 and 1 minus the depth: with 0.4, between 1 and 0.6.
            ganho *= 1 - c.tremor[1] * (0.5 + 0.5 * onda);
        }
        som[i] = static_cast<float>(som[i] * ganho);
    }
    return som;
}

// `afinacao` is a factor on the pitch of all layers. The result is as long as the take that ends
// last, and empty without layers.
Mono tocar_camadas(const std::vector<Camada>& camadas, const Orquestra& orquestra, uint64_t semente,
                   double afinacao) {
    Sorteio sorteio(semente);
    Mono todas;
    for (const Camada& camada : camadas) {
        for (int vez = 0; vez < camada.vezes; ++vez) {
            // Each call draws anew, so pitch and start vary apart from each other. It draws even
            // when `variacao` is 0.
            const auto perto = [&] { return 1 + camada.variacao * sorteio.entre(-1, 1); };
            Camada c = camada;
            // `sobe` is multiplied once a take: with 1.1 the third is at 1.21. `cai` does the same
            // to the loudness below.
            const double altura = afinacao * perto() * std::pow(c.sobe, vez);
            for (double& f : c.frequencia) f *= altura;
            // Notes go by keys, twelve to an octave: a factor of 2 adds 12. The variation and
            // `sobe` do not reach them.
            c.tecla += 12 * std::log2(afinacao);
            const auto ganho = static_cast<float>((1 - c.variacao * sorteio.real()) * std::pow(c.cai, vez));
            // The variation scales the distance from `inicio`, so the first take starts exactly
            // there. With t=0.1 and cada=0.2 the third starts around 0.5 s.
            const size_t inicio = instantes(c.inicio + vez * c.cada * perto());
            const Mono som = tocar_camada(c, orquestra, sorteio);
            // Grows only when needed and fills with silence; takes that overlap are added, not
            // replaced.
            if (todas.size() < inicio + som.size()) todas.resize(inicio + som.size());
            for (size_t i = 0; i < som.size(); ++i) todas[inicio + i] += som[i] * ganho;
        }
    }
    return todas;
}
