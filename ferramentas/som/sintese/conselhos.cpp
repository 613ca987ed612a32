#include "ferramentas/som/sintese/conselhos.h"

#include <algorithm>

namespace {

constexpr double QUASE = 1e-6;

const Acorde& acorde_em(const Melodia& m, double tempo) {
    const auto proximo =
        std::ranges::find_if(m.acordes, [&](const Acorde& a) { return a.inicio > tempo + QUASE; });
    return *std::prev(proximo);
}

// The key that sounds at a moment, or -1.
int tecla_em(const Melodia& m, double tempo) {
    for (const Toque& t : m.notas)
        if (t.inicio <= tempo && tempo < t.inicio + t.dura) return t.tecla;
    return -1;
}

int classe(int teclas) { return ((teclas % 12) + 12) % 12; }

void alcance(const Melodia& m, std::vector<std::string>& lista) {
    const auto [grave, aguda] = std::ranges::minmax_element(m.notas, {}, &Toque::tecla);
    if (aguda->tecla - grave->tecla > 19)
        lista.push_back(m.onde + " spans " + std::to_string(aguda->tecla - grave->tecla) + " semitones");
    int salto = 0;
    for (size_t i = 1; i < m.notas.size(); ++i)
        salto = std::max(salto, std::abs(m.notas[i].tecla - m.notas[i - 1].tecla));
    if (salto > 12) lista.push_back(m.onde + " leaps " + std::to_string(salto) + " semitones");
}

// First beats and long notes should belong to their chord.
void repouso(const Melodia& m, std::vector<std::string>& lista) {
    int fortes = 0, estranhas = 0;
    for (const Toque& t : m.notas) {
        if (std::fmod(t.inicio, m.compasso) > QUASE && t.dura < 2) continue;
        const Acorde& acorde = acorde_em(m, t.inicio);
        ++fortes;
        if (classe(t.tecla) != acorde.baixo &&
            std::ranges::find(acorde.notas, classe(t.tecla)) == acorde.notas.end())
            ++estranhas;
    }
    if (estranhas > 0.34 * fortes)
        lista.push_back(m.onde + ": " + std::to_string(estranhas) + " of " + std::to_string(fortes) +
                        " strong notes are foreign to their chord");
}

// Tune and bass that move together in fifths or octaves sound like one voice.
void paralelas(const Melodia& m, std::vector<std::string>& lista) {
    for (size_t i = 1; i < m.acordes.size(); ++i) {
        const Acorde &de = m.acordes[i - 1], &para = m.acordes[i];
        const int antes = tecla_em(m, para.inicio - 0.01), depois = tecla_em(m, para.inicio + 0.01);
        if (antes < 0 || depois < 0 || antes == depois) continue;
        const int distancia = classe(depois - para.baixo);
        const int passo_do_baixo = classe(para.baixo - de.baixo + 5) - 5;
        if (distancia == classe(antes - de.baixo) && (distancia == 0 || distancia == 7) &&
            passo_do_baixo * (depois - antes) > 0)
            lista.push_back(m.onde + " runs parallel to the bass into bar " +
                            std::to_string(static_cast<int>(para.inicio / m.compasso) + 1));
    }
}

void atritos(const Melodia& a, const Melodia& b, std::vector<std::string>& lista) {
    const double fim = a.acordes.back().inicio + a.acordes.back().dura;
    for (double tempo = 0; tempo < fim; ++tempo) {
        const int um = tecla_em(a, tempo), outro = tecla_em(b, tempo);
        const int distancia = classe(um - outro);
        if (um >= 0 && outro >= 0 && (distancia == 1 || distancia == 11))
            lista.push_back(a.onde + " rubs against " + b.onde + " on beat " +
                            std::to_string(static_cast<int>(tempo)));
    }
}

}  // namespace

std::vector<std::string> conselhos(const Partitura& peca) {
    std::vector<std::string> lista;
    for (size_t i = 0; i < peca.melodias.size(); ++i) {
        const Melodia& m = peca.melodias[i];
        if (m.notas.empty()) continue;
        alcance(m, lista);
        repouso(m, lista);
        paralelas(m, lista);
        const std::string parte = m.onde.substr(0, m.onde.find('.') + 1);
        for (size_t j = i + 1; j < peca.melodias.size() && peca.melodias[j].onde.starts_with(parte); ++j)
            atritos(m, peca.melodias[j], lista);
    }
    return lista;
}
