/*
 * Spreads a pattern of signs over a part and turns it into timed sounds. estender repeats the
 * pattern to the length of the part, and tocar_figura walks the signs in order, keeping time in
 * beats. A Mao carries hand position and bass from chord to chord, so chords must come in order of
 * time: the choice for one depends on the one before. Tones are looked up in that hand, while a
 * drum passes its letter on.
 */
#include "ferramentas/som/sintese/figura.h"

#include <algorithm>
#include <cmath>

namespace {

// Beats are summed sign by sign, so steps such as a third drift a little; comparisons of times and
// lengths allow this much.
constexpr double QUASE = 1e-6;
constexpr double RASGUEADO = 0.018;  // beats between the strings of one chord

// True when `parte` goes into `inteiro` a whole number of times, at least once.
bool cabe(double inteiro, double parte) {
    const double vezes = inteiro / parte;
    return vezes > 0.5 && std::abs(vezes - std::round(vezes)) < QUASE;
}

// The hand of a player: moves as little as it can from chord to chord.
class Mao {
  public:
    explicit Mao(int base) : base_(base), baixo_(base + 4) {}

    // Must run before voz, which divides by the number of fingers.
    void tomar(const Acorde& acorde) {
        dedos_ = melhor_posicao(acorde.notas);
        baixo_ = melhor_baixo(acorde.baixo, baixo_);
        const int quinta = acorde.notas[acorde.notas.size() > 2 ? 2 : 1] - acorde.raiz;
        // Over another bass the fifth of the chord may rub: its octave is safe.
        quinta_ = baixo_ + (acorde.baixo == acorde.raiz ? ((quinta % 12) + 12) % 12 : 12);
        // With base 60 and bass 72 the fifth would be 79, above 76, so it drops to 67, under the
        // bass.
        if (quinta_ > base_ + 16) quinta_ -= 12;
    }
    int dedos() const { return static_cast<int>(dedos_.size()); }
    int baixo() const { return baixo_; }
    int quinta() const { return quinta_; }
    // Chord voices upwards from 0, on into the next octave.
    int voz(int k) const { return dedos_[static_cast<size_t>(k % dedos())] + 12 * (k / dedos()); }

  private:
    // Tries each chord tone as the lowest, the others stacked above it, where the lowest key lies
    // from base - 3 to base + 9, and keeps the cheapest. With base 60 a first C major {0, 4, 7}
    // becomes 64 67 72, whose mean of 67.67 is nearest to 68.
    std::vector<int> melhor_posicao(const std::vector<int>& classes) const {
        std::vector<int> melhor;
        double menor = 0;
        for (size_t primeira = 0; primeira < classes.size(); ++primeira) {
            std::vector<int> posicao{classes[primeira]};
            for (size_t k = 1; k < classes.size(); ++k) {
                int tecla = classes[(primeira + k) % classes.size()];
                while (tecla <= posicao.back()) tecla += 12;
                posicao.push_back(tecla);
            }
            for (int oitava = 0; oitava < 10; ++oitava) {
                auto alta = posicao;
                for (int& t : alta) t += 12 * oitava;
                const int centro = base_ + 5;
                if (alta.front() < centro - 8 || alta.front() > centro + 4) continue;
                const double custo = esforco(alta, centro + 3);
                if (melhor.empty() || custo < menor) menor = custo, melhor = alta;
            }
        }
        return melhor;
    }
    // The keys the fingers travel, plus a weak pull to the centre; a first chord has just the
    // pull. From 64 67 72 to F major, 65 69 72 costs 3 + 0.35 * 0.67, about 3.2, and 60 65 69
    // about 10.2.
    double esforco(const std::vector<int>& posicao, int centro) const {
        double meio = 0, caminho = 0;
        for (const int t : posicao) meio += t;
        const double fora = std::abs(meio / static_cast<double>(posicao.size()) - centro);
        if (dedos_.empty()) return fora * 1.35;
        for (size_t k = 0; k < std::min(posicao.size(), dedos_.size()); ++k)
            caminho += std::abs(posicao[k] - dedos_[k]);
        return caminho + fora * 0.35;
    }
    int melhor_baixo(int classe, int perto) const {
        int melhor = 0;
        double menor = 1e9;
        // These 23 neighbouring keys hold every pitch class, so a bass is found. The 0.3 keeps a
        // long row of chords from wandering away.
        for (int t = base_ - 8; t < base_ + 15; ++t) {
            const double custo = std::abs(t - perto) + 0.3 * std::abs(t - base_ - 4);
            if (t % 12 == classe && custo < menor) menor = custo, melhor = t;
        }
        return melhor;
    }

    int base_, baixo_, quinta_ = 0;
    std::vector<int> dedos_;
};

// The pattern, repeated to the end of the part, with its ending laid over.
std::vector<std::string> estender(const Figura& figura, double tempos, double compasso, const Lugar& lugar) {
    const size_t corte = figura.texto.find("//");
    auto sinais = palavras(figura.texto.substr(0, corte));
    auto fim = corte == std::string::npos ? sinais : palavras(figura.texto.substr(corte + 2));
    if (corte == std::string::npos) fim.clear();
    std::erase(sinais, "|");
    std::erase(fim, "|");
    const double dura = static_cast<double>(sinais.size()) * figura.passo;
    // A pattern may span several bars, or a bar several patterns. With 4 beats a bar and half-beat
    // signs, 4, 8 or 16 signs fit, but 6 do not.
    if (sinais.empty() || (!cabe(dura, compasso) && !cabe(compasso, dura)))
        throw ErroDeTexto(lugar,
                          "a pattern of " + std::to_string(sinais.size()) + " signs does not fill its bars");
    const auto lugares = static_cast<size_t>(std::lround(tempos / figura.passo));
    if (fim.size() > lugares) throw ErroDeTexto(lugar, "the ending is longer than the part");
    std::vector<std::string> todos(lugares);
    for (size_t i = 0; i < lugares; ++i) todos[i] = sinais[i % sinais.size()];
    // The ending replaces the last signs: 4 signs on 32 places take 28 to 31, counted from 0.
    std::ranges::copy(fim, todos.end() - static_cast<std::ptrdiff_t>(fim.size()));
    return todos;
}

int tecla_de(const std::string& sinal, const Mao& mao, const Lugar& lugar) {
    if (sinal == "0") return mao.baixo();
    if (sinal == "q") return mao.quinta();
    if (sinal == "8") return mao.baixo() + 12;
    if (sinal.size() == 1 && sinal[0] >= '1' && sinal[0] <= '9') return mao.voz(sinal[0] - '1');
    throw ErroDeTexto(lugar, "\"" + sinal + "\" is no tone of a pattern");
}

}  // namespace

std::vector<Toque> tocar_figura(const Figura& figura, const std::vector<Acorde>& acordes, double tempos,
                                double compasso, const Lugar& lugar) {
    const int base = static_cast<int>(std::lround(12 * (figura.oitava + 1)));
    Mao mao(base);
    std::vector<Toque> toques;
    size_t proximo = 0;  // chord to come
    size_t soando = 0;   // how many of the last sounds a hold makes longer
    double agora = 0;
    for (std::string sinal : estender(figura, tempos, compasso, lugar)) {
        // Chords due by now are taken before the sign is read, so that it sounds on the new chord.
        for (; proximo < acordes.size() && acordes[proximo].inicio <= agora + QUASE; ++proximo)
            mao.tomar(acordes[proximo]);
        const double inicio = agora;
        agora += figura.passo;
        if (sinal == ".") {
            soando = 0;
            continue;
        }
        // A hold lengthens the whole last chord: "1 - -" at half a beat a sign lasts 1.5 beats.
        // After a rest `soando` is 0 and the silence goes on.
        if (sinal == "-") {
            for (size_t k = 0; k < soando; ++k) toques[toques.size() - 1 - k].dura += figura.passo;
            continue;
        }
        double acento = 1;
        if (sinal.back() == '!')
            acento = 1.2, sinal.pop_back();
        else if (sinal.back() == '?')
            acento = 0.72, sinal.pop_back();
        if (figura.tambor) {
            if (sinal.size() != 1) throw ErroDeTexto(lugar, "\"" + sinal + "\" is no hit of a drum");
            toques.push_back({inicio, figura.passo, 0, sinal[0], acento});
            soando = 1;
            continue;
        }
        std::vector<int> teclas;
        if (sinal == "=")
            for (int k = 0; k < mao.dedos(); ++k) teclas.push_back(mao.voz(k));
        else
            for (const auto& tom : separar(sinal, '+')) teclas.push_back(tecla_de(tom, mao, lugar));
        // The more strings together, the softer each.
        constexpr double CADA[] = {1, 0.8, 0.6, 0.55};
        // Multiplies with the accent of the sign: three strings marked ! get 1.2 * 0.6 = 0.72
        // each.
        acento *= CADA[std::min<size_t>(3, teclas.size() - 1)];
        for (size_t k = 0; k < teclas.size(); ++k)
            toques.push_back(
                {inicio + static_cast<double>(k) * RASGUEADO, figura.passo, teclas[k], 0, acento});
        soando = teclas.size();
    }
    return toques;
}
