/*
 * Parses keys, motifs, melodies and chord rows. A Cursor eats a word from the left and anything
 * left over is an error, so the order in which parts are tried is the grammar of the word. Motifs
 * are read before the tunes that quote them, because ler_melodia copies their notes in. Melodies
 * stay in scale steps, whereas chords become pitch classes at once through an Escala.
 */
#include "ferramentas/som/sintese/notacao.h"

#include <algorithm>

namespace {

constexpr std::array TONICAS{0, 2, 4, 5, 7, 9, 11};  // C D E F G A B

const std::map<std::string, std::array<int, 7>> MODOS{
    {"maior", {0, 2, 4, 5, 7, 9, 11}},     {"dorico", {0, 2, 3, 5, 7, 9, 10}},
    {"frigio", {0, 1, 3, 5, 7, 8, 10}},    {"lidio", {0, 2, 4, 6, 7, 9, 11}},
    {"mixolidio", {0, 2, 4, 5, 7, 9, 10}}, {"menor", {0, 2, 3, 5, 7, 8, 10}},
    {"harmonico", {0, 2, 3, 5, 7, 8, 11}}, {"sertao", {0, 2, 4, 6, 7, 9, 10}},
    {"mouro", {0, 1, 4, 5, 7, 8, 10}}};

// The remainder of a negative number is negative in C++; the second step brings -1 to 11.
int classe(int tecla) { return ((tecla % 12) + 12) % 12; }

// Reads a word from left to right.
class Cursor {
  public:
    // The cursor only views the word, which must outlive it.
    explicit Cursor(std::string_view palavra) : resto_(palavra) {}

    // Moves on only when the text matches, so that several tries can be chained on the same place.
    bool pegar(std::string_view texto) {
        if (!resto_.starts_with(texto)) return false;
        resto_.remove_prefix(texto.size());
        return true;
    }
    // Sharps count up, flats down.
    int alteracao() { return pegar("b") ? -1 : pegar("#") ? 1 : 0; }
    // A scale step from 0, or -1.
    int grau() {
        if (resto_.empty() || resto_[0] < '1' || resto_[0] > '7') return -1;
        const int g = resto_[0] - '1';
        resto_.remove_prefix(1);
        return g;
    }
    std::string enquanto(std::string_view letras) {
        // When all that is left matches, the search gives npos and the minimum takes the whole
        // rest.
        const size_t n = std::min(resto_.find_first_not_of(letras), resto_.size());
        const std::string achado(resto_.substr(0, n));
        resto_.remove_prefix(n);
        return achado;
    }
    bool fim() const { return resto_.empty(); }

  private:
    std::string_view resto_;
};

double ler_tempos(Cursor& c, const Lugar& lugar) {
    if (!c.pegar(":")) return 0;
    const double tempos = numero(c.enquanto("0123456789./"), lugar);
    if (tempos <= 0) throw ErroDeTexto(lugar, "a length must be above 0");
    return tempos;
}

Escrito ler_nota(const std::string& palavra, const Lugar& lugar) {
    Cursor c(palavra);
    Escrito nota;
    if (c.pegar("|")) {
        nota.tipo = Escrito::Tipo::Compasso;
    } else if (c.pegar(".")) {
        nota.tipo = Escrito::Tipo::Pausa;
        nota.tempos = ler_tempos(c, lugar);
    } else {
        nota.alteracao = c.alteracao();
        const int grau = c.grau();
        if (grau < 0) throw ErroDeTexto(lugar, "\"" + palavra + "\" is no note");
        const std::string oitavas = c.enquanto("',");
        const auto acima = std::ranges::count(oitavas, '\''), abaixo = std::ranges::count(oitavas, ',');
        // Opposite octave marks cancel out. "#4'':1!" has alteracao 1, passo 3 + 14 = 17 and
        // acento 1.18.
        nota.passo = grau + 7 * static_cast<int>(acima - abaixo);
        nota.tempos = ler_tempos(c, lugar);
        nota.acento = c.pegar("!") ? 1.18 : c.pegar("?") ? 0.75 : 1;
    }
    if (!c.fim()) throw ErroDeTexto(lugar, "\"" + palavra + "\" is no note");
    return nota;
}

// "@name+2*1.5": a motif, two steps higher and half as long again.
std::vector<Escrito> ler_citacao(const std::string& palavra, const Motivos& motivos, const Lugar& lugar) {
    const size_t fim_nome = std::min(palavra.find_first_of("+-*"), palavra.size());
    const auto motivo = motivos.find(palavra.substr(1, fim_nome - 1));
    if (motivo == motivos.end()) throw ErroDeTexto(lugar, "unknown motif " + palavra.substr(0, fim_nome));
    const size_t vezes = palavra.find('*');
    const std::string sobe = palavra.substr(fim_nome, vezes == std::string::npos ? vezes : vezes - fim_nome);
    const int passos = sobe.empty() ? 0 : static_cast<int>(numero(sobe, lugar));
    const double demora = vezes == std::string::npos ? 1 : numero(palavra.substr(vezes + 1), lugar);
    // A copy, so the motif itself stays as written for the next quotation. A length of 0 remains 0
    // when stretched and still means the length of the note before.
    auto notas = motivo->second;
    for (Escrito& n : notas) n.passo += passos, n.tempos *= demora;
    return notas;
}

std::vector<int> terca_e_quinta(const std::string& tipo) {
    if (tipo == "M") return {0, 4, 7};
    if (tipo == "m") return {0, 3, 7};
    if (tipo == "o") return {0, 3, 6};
    if (tipo == "s4") return {0, 5, 7};
    if (tipo == "s2") return {0, 2, 7};
    // Reached for "5": no third, but the root again an octave up, so that there are three tones
    // here too.
    return {0, 7, 12};
}

Acorde ler_acorde(const std::string& palavra, const Escala& escala, const Lugar& lugar) {
    Cursor c(palavra);
    const int alteracao = c.alteracao(), grau = c.grau();
    if (grau < 0) throw ErroDeTexto(lugar, "\"" + palavra + "\" is no chord");
    std::string tipo;
    for (const char* t : {"M", "m", "o", "s4", "s2", "5"})
        if (tipo.empty() && c.pegar(t)) tipo = t;
    // Semitones from the root to a tone some scale steps higher. On step 2 of C major, two steps
    // up is 5 - 2 = 3 and four steps up 9 - 2 = 7: a minor chord without being told.
    const auto da_escala = [&](int passos) { return escala.altura(grau + passos) - escala.altura(grau); };
    std::vector<int> forma;
    if (!tipo.empty())
        forma = terca_e_quinta(tipo);
    else if (alteracao)
        forma = {0, 4, 7};
    else
        forma = {0, da_escala(2), da_escala(4)};
    // A plain chord takes its seventh from the scale: in C major 11 on step 1, 10 on step 5. With
    // a written quality or an altered root it is 10. A 9 adds the second and no seventh.
    if (c.pegar("7"))
        forma.push_back(tipo.empty() && !alteracao ? da_escala(6) : 10);
    else if (c.pegar("9"))
        forma.push_back(2);

    Acorde acorde;
    const int raiz = escala.altura(grau) + alteracao;
    acorde.raiz = acorde.baixo = classe(raiz);
    if (c.pegar("/")) {
        const int outra = c.alteracao(), baixo = c.grau();
        if (baixo < 0) throw ErroDeTexto(lugar, "\"" + palavra + "\" has no bass after /");
        acorde.baixo = classe(escala.altura(baixo) + outra);
    }
    if (!c.fim()) throw ErroDeTexto(lugar, "\"" + palavra + "\" is no chord");
    // Octaves are dropped here and left to the player. In C major "5/7" has root 7, bass 11 and
    // notes 7, 11, 2.
    for (const int f : forma) acorde.notas.push_back(classe(raiz + f));
    return acorde;
}

}  // namespace

int Escala::altura(int passo) const {
    // Brings negative steps into 0 to 6 too, and makes the division below exact. Step -1 is grau 6
    // with (-1 - 6) / 7 = -1, so the seventh step less an octave: 11 - 12 = -1 in C major.
    const int grau = ((passo % 7) + 7) % 7;
    return tonica + graus[static_cast<size_t>(grau)] + 12 * ((passo - grau) / 7);
}

Escala ler_escala(const std::string& texto, const Lugar& lugar) {
    const auto p = palavras(texto);
    const auto modo = p.size() == 2 ? MODOS.find(p[1]) : MODOS.end();
    // The place of the letter is the index into TONICAS, so both must keep the same order. "Bb
    // menor" gives 11 - 1 = 10.
    const size_t tonica = p.empty() ? std::string::npos : std::string_view("CDEFGAB").find(p[0][0]);
    Cursor alteracao(p.empty() ? "" : std::string_view(p[0]).substr(1));
    const int altera = alteracao.alteracao();
    if (modo == MODOS.end() || tonica == std::string::npos || !alteracao.fim())
        throw ErroDeTexto(lugar, "\"" + texto + "\" is no key and mode");
    return {TONICAS[tonica] + altera, modo->second};
}

Motivos ler_motivos(const std::string& arquivo) {
    Motivos motivos;
    for (const Linha& linha : ler_linhas(arquivo)) {
        const size_t igual = linha.texto.find('=');
        const auto nome = palavras(linha.texto.substr(0, igual));
        if (igual == std::string::npos || nome.size() != 1)
            throw ErroDeTexto(linha.lugar, "a motif is name = notes");
        // The right side is worked out before the name is entered, so a motif can quote those
        // above it but not itself. A name given twice keeps its last notes from there on.
        motivos[nome[0]] = ler_melodia(linha.texto.substr(igual + 1), motivos, linha.lugar);
    }
    return motivos;
}

std::vector<Escrito> ler_melodia(const std::string& texto, const Motivos& motivos, const Lugar& lugar) {
    std::vector<Escrito> notas;
    for (const std::string& palavra : palavras(texto)) {
        if (palavra[0] == '@') {
            const auto citadas = ler_citacao(palavra, motivos, lugar);
            notas.insert(notas.end(), citadas.begin(), citadas.end());
        } else {
            notas.push_back(ler_nota(palavra, lugar));
        }
    }
    return notas;
}

std::vector<Acorde> ler_acordes(const std::string& texto, const Escala& escala, double compasso,
                                const Lugar& lugar) {
    std::vector<Acorde> acordes;
    double agora = 0;
    for (const std::string& trecho : separar(texto, '|')) {
        const auto nomes = palavras(trecho);
        if (nomes.empty()) throw ErroDeTexto(lugar, "a bar without a chord");
        // A hold takes a share of the bar like a chord. With 4 beats, "1 - 5 | 4" makes shares of
        // 4/3: the first chord lasts 8/3, the second starts there, and the third starts at 4. A
        // hold may also carry a chord over the bar line.
        const double dura = compasso / static_cast<double>(nomes.size());
        for (const std::string& nome : nomes) {
            if (nome == "-") {
                if (acordes.empty()) throw ErroDeTexto(lugar, "no chord to hold before -");
                acordes.back().dura += dura;
            } else {
                acordes.push_back(ler_acorde(nome, escala, lugar));
                acordes.back().inicio = agora;
                acordes.back().dura = dura;
            }
            agora += dura;
        }
    }
    return acordes;
}
