/*
 * Turns the text of a score into timed events for its voices, in two passes. The first sorts the
 * lines into head, voices and parts, and checks what can be judged from a line and those above it.
 * The second walks the parts in the order given by forma, reads their chords and notes, and adds
 * the events to the voices at the running total of seconds. Places travel with the texts, so a
 * mistake found in the second pass still points to its line. A reader serves for one score, since
 * the result is moved out of it.
 */
#include "ferramentas/som/sintese/partitura.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <sstream>

namespace {

// Room for rounding in sums of beats: a length such as 1/3 has no exact double, so a run of them
// may miss the bar by a hair.
constexpr double QUASE = 1e-6;
constexpr double ATRASO_DE_GENTE = 0.006;  // nobody plays exactly on the beat

// One line of a part: what a voice plays, or what the part changes.
struct Pauta {
    // Kept with the text because notes and chords are read only when the part is played, long
    // after its line has gone by.
    Lugar lugar;
    double passo = 0;  // of a pattern; 0 for written notes
    std::string texto;
};
using Parte = std::map<std::string, Pauta>;

// A stream drops trailing zeros, so a message says 4.5 where std::to_string would say 4.500000.
std::string curto(double x) {
    std::ostringstream s;
    s << x;
    return s.str();
}

class Leitor {
  public:
    Leitor(const std::string& arquivo, const Motivos& motivos, const Orquestra& orquestra)
        : motivos_(motivos), orquestra_(orquestra), inicio_{arquivo, 1} {
        peca_.id = std::filesystem::path(arquivo).stem().string();
        // The part that takes the lines from here on, null while the head is read. It stays valid
        // as more parts are added, since a std::map does not move its elements.
        Parte* parte = nullptr;
        for (const Linha& linha : ler_linhas(arquivo)) {
            const auto p = palavras(linha.texto);
            // Before the first part, any other word counts as a head entry, even a misspelt one;
            // tocar() rejects those at the end. A repeated key keeps its last line.
            if (p[0] == "parte")
                parte = &nova_parte(p, linha.lugar);
            else if (p[0] == "voz")
                nova_voz(p, linha.lugar);
            else if (parte)
                pauta(*parte, linha);
            else
                cabeca_[p[0]] = {linha.lugar, 0, depois_de(linha.texto, p[0])};
        }
    }

    Partitura tocar() {
        peca_.nome = cabeca("nome").texto;
        peca_.onde = cabeca("onde").texto;
        if (cabeca_.contains("segue")) peca_.segue = palavras(cabeca("segue").texto);
        peca_.lufs = numero_da_cabeca("nivel", peca_.lufs);
        peca_.sala = numero_da_cabeca("sala", peca_.sala);
        peca_.cauda = numero_da_cabeca("cauda", peca_.cauda);
        peca_.fim = numero_da_cabeca("fim", peca_.fim);
        compasso_ = numero_da_cabeca("compasso", 0);
        // A missing compasso fails here too, but with another message: cabeca() throws that the
        // head lacks it before this error is built.
        if (compasso_ <= 0) throw ErroDeTexto(cabeca("compasso").lugar, "a bar needs beats");
        // A part named twice is played twice, the second time later in the piece.
        for (const std::string& nome : palavras(cabeca("forma").texto)) {
            const auto parte = partes_.find(nome);
            if (parte == partes_.end()) throw ErroDeTexto(cabeca("forma").lugar, "there is no parte " + nome);
            tocar_parte(nome, parte->second);
        }
        // Must come last, because tom and tempo are asked for only while a part is played.
        for (const auto& [chave, valor] : cabeca_)
            if (!pedidas_.contains(chave)) throw ErroDeTexto(valor.lugar, "unknown word " + chave);
        return std::move(peca_);
    }

  private:
    // The word has to be the first of its line, so that find() meets it before any later place
    // with the same letters.
    static std::string depois_de(const std::string& texto, const std::string& palavra) {
        const size_t i = texto.find(palavra) + palavra.size();
        const size_t de = texto.find_first_not_of(" \t", i), ate = texto.find_last_not_of(" \t\r");
        return de == std::string::npos ? "" : texto.substr(de, ate + 1 - de);
    }

    const Pauta& cabeca(const std::string& chave) {
        pedidas_.insert(chave);
        const auto achada = cabeca_.find(chave);
        if (achada == cabeca_.end()) throw ErroDeTexto(inicio_, "the head lacks " + chave);
        return achada->second;
    }
    double numero_da_cabeca(const std::string& chave, double padrao) {
        if (!cabeca_.contains(chave)) return padrao;
        return numero(cabeca(chave).texto, cabeca(chave).lugar);
    }

    // A copy takes the other part as it stands at this line. After "parte B = A", a line "tempo
    // 90" changes B and leaves A alone.
    Parte& nova_parte(const std::vector<std::string>& p, const Lugar& lugar) {
        const bool copia = p.size() == 4 && p[2] == "=";
        if (p.size() != 2 && !copia) throw ErroDeTexto(lugar, "write: parte NAME, or parte NAME = OTHER");
        Parte nova;
        if (copia) {
            const auto outra = partes_.find(p[3]);
            if (outra == partes_.end()) throw ErroDeTexto(lugar, "there is no parte " + p[3] + " above");
            nova = outra->second;
        }
        return partes_[p[1]] = nova;
    }

    void nova_voz(const std::vector<std::string>& p, const Lugar& lugar) {
        if (p.size() < 3) throw ErroDeTexto(lugar, "write: voz NAME INSTRUMENT key=value …");
        if (!orquestra_.tem(p[2])) throw ErroDeTexto(lugar, "unknown instrument " + p[2]);
        Campos c({p.begin() + 3, p.end()}, lugar);
        Voz v;
        v.nome = p[1];
        v.instrumento = p[2];
        v.nivel = c.real("v", v.nivel);
        v.lado = c.real("p", v.lado);
        v.eco = c.real("s", v.eco);
        // Stays unset when not written, because the default differs: toques() takes 4 for patterns
        // and 5 for written notes.
        if (c.tem("o")) v.oitava = c.real("o", 0);
        c.acabar();
        peca_.vozes.push_back(v);
    }

    // Checks the form of one line and stores it; the notes themselves stay unread until
    // tocar_parte(). A voice must be declared above the lines that use it. A second line for the
    // same name replaces the first, which is how a copied part is varied, and "-" silences a voice
    // that came with the copy.
    void pauta(Parte& parte, const Linha& linha) {
        const std::string nome = palavras(linha.texto)[0];
        std::string texto = depois_de(linha.texto, nome);
        Pauta nova{linha.lugar, 0, texto};
        const bool da_parte = nome == "acordes" || nome == "tom" || nome == "tempo" || nome == "forca";
        if (!da_parte) {
            const bool existe =
                std::ranges::any_of(peca_.vozes, [&](const Voz& v) { return v.nome == nome; });
            if (!existe) throw ErroDeTexto(linha.lugar, "unknown voice " + nome);
            const size_t dois_pontos = texto.find(':');
            const bool figura = texto.starts_with('~');
            if (texto != "-" && (dois_pontos == std::string::npos || (!figura && dois_pontos != 0)))
                throw ErroDeTexto(linha.lugar,
                                  "write: " + nome + " : notes, or " + nome + " ~ beats : pattern");
            if (figura) {
                // In "~ 1/2 : …" the text between ~ and the colon gives a step of 0.5 beats.
                const auto passo = palavras(texto.substr(1, dois_pontos - 1));
                if (passo.size() != 1) throw ErroDeTexto(linha.lugar, "a pattern needs its step after ~");
                nova.passo = numero(passo[0], linha.lugar);
                if (nova.passo <= 0) throw ErroDeTexto(linha.lugar, "the step of a pattern must be above 0");
            }
            if (texto != "-") nova.texto = texto.substr(dois_pontos + 1);
        }
        parte[nome] = nova;
    }

    // "84>66": values at the start and the end of a part.
    static std::vector<double> curva(const Parte& parte, const std::string& chave,
                                     std::vector<double> padrao) {
        const auto achada = parte.find(chave);
        if (achada == parte.end()) return padrao;
        // No spaces may stand around the sign: "84 > 66" would hand "84 " to numero(), which
        // refuses it.
        std::vector<double> pontos;
        for (const auto& p : separar(achada->second.texto, '>'))
            pontos.push_back(numero(p, achada->second.lugar));
        return pontos;
    }

    void tocar_parte(const std::string& nome, const Parte& parte) {
        const Pauta& tom = parte.contains("tom") ? parte.at("tom") : cabeca("tom");
        // A tom in the head counts as known even when every part brings its own.
        pedidas_.insert("tom");
        const Escala escala = ler_escala(tom.texto, tom.lugar);
        if (!parte.contains("acordes"))
            throw ErroDeTexto(cabeca("forma").lugar, "parte " + nome + " has no acordes");
        const auto acordes =
            ler_acordes(parte.at("acordes").texto, escala, compasso_, parte.at("acordes").lugar);
        // The chords alone set the length of the part; written melodies are measured against it.
        const double tempos = acordes.back().inicio + acordes.back().dura;
        // The default is worked out before the call, so the head needs a tempo even if this part
        // has its own.
        const auto passo = curva(parte, "tempo", {numero(cabeca("tempo").texto, cabeca("tempo").lugar)});
        const auto forcas = curva(parte, "forca", {0.8});
        if (std::ranges::min(passo) <= 0)
            throw ErroDeTexto(parte.at("tempo").lugar, "a tempo must be above 0");
        // Seconds from the start of the part to a given beat. The tempo moves in a straight line
        // from the first value to the last, and the time is the integral of 60 / tempo, hence the
        // logarithm. From 60 to 120 over 16 beats, cresce is 3.75 and the part lasts 16 * ln 2,
        // about 11.1 seconds. A steady tempo would divide by zero there and takes the plain
        // formula.
        const auto relogio = [&](double tempo) {
            const double de = passo.front(), cresce = (passo.back() - de) / tempos;
            return cresce == 0 ? 60 * tempo / de : 60 / cresce * std::log((de + cresce * tempo) / de);
        };
        for (Voz& voz : peca_.vozes) {
            const auto pauta = parte.find(voz.nome);
            if (pauta == parte.end() || pauta->second.texto == "-") continue;
            // Seeded by names, so a voice keeps its small irregularities when other voices or
            // parts are added, and a repeated part sounds the same each time.
            Sorteio sorteio(semente_de(peca_.id + "." + nome + "." + voz.nome));
            for (const Toque& t : toques(voz, nome, pauta->second, escala, acordes, tempos)) {
                const double no_compasso = std::fmod(t.inicio, compasso_);
                // The first beat of a bar is stressed and places between beats are eased. In a bar
                // of 4, beat 4 weighs 1.06, beat 4.5 weighs 0.95 and beat 5 weighs 1.
                const double peso = no_compasso < 0.05 ? 1.06 : std::fmod(no_compasso, 1) > 0.05 ? 0.95 : 1;
                const double forca =
                    t.acento * peso * (1 + 0.04 * sorteio.entre(-1, 1)) * na_linha(forcas, t.inicio / tempos);
                // The length is the difference of two clock times without the random delay, so the
                // delay shifts a note but does not stretch it.
                const double inicio = relogio(t.inicio);
                voz.eventos.push_back({peca_.segundos + inicio + ATRASO_DE_GENTE * sorteio.real(),
                                       relogio(t.inicio + t.dura) - inicio, t.tecla, t.batida, forca});
            }
        }
        // Moves on only after the last voice, since all voices of a part share one start.
        peca_.segundos += relogio(tempos);
    }

    std::vector<Toque> toques(const Voz& voz, const std::string& parte, const Pauta& pauta,
                              const Escala& escala, const std::vector<Acorde>& acordes, double tempos) {
        if (pauta.passo > 0) {
            const bool tambor = orquestra_.eh_tambor(voz.instrumento);
            const auto lista = tocar_figura({pauta.texto, pauta.passo, voz.oitava.value_or(4), tambor},
                                            acordes, tempos, compasso_, pauta.lugar);
            for (const Toque& t : lista)
                if (tambor && !orquestra_.tem_batida(voz.instrumento, t.batida))
                    throw ErroDeTexto(pauta.lugar, voz.instrumento + " has no hit " + t.batida);
            return lista;
        }
        if (orquestra_.eh_tambor(voz.instrumento))
            throw ErroDeTexto(pauta.lugar, "a drum plays patterns only");
        // The key of the octave's C: octave 5 gives 72, octave 4 gives 60, on the scale where 69
        // is the A of 440 Hz.
        const int base = 12 * (static_cast<int>(voz.oitava.value_or(5)) + 1);
        std::vector<Toque> lista;
        double agora = 0, dura = 1;
        for (const Escrito& nota : ler_melodia(pauta.texto, motivos_, pauta.lugar)) {
            if (nota.tipo == Escrito::Tipo::Compasso) {
                // The remainder is the distance to the nearest bar, on either side. With fmod, a
                // sum just short of 4 would look like almost a whole bar too much.
                if (std::abs(std::remainder(agora, compasso_)) > QUASE)
                    throw ErroDeTexto(pauta.lugar, "the bar line at beat " + curto(agora) + " cuts a bar");
                continue;
            }
            // An entry without a length keeps the last one given, 1 beat at the start. Entries
            // that are not notes still move the time on.
            if (nota.tempos > 0) dura = nota.tempos;
            if (nota.tipo == Escrito::Tipo::Nota)
                lista.push_back(
                    {agora, dura, base + escala.altura(nota.passo) + nota.alteracao, 0, nota.acento});
            agora += dura;
        }
        if (std::abs(agora - tempos) > QUASE)
            throw ErroDeTexto(pauta.lugar, voz.nome + " has " + curto(agora) + " beats, parte " + parte +
                                               " has " + curto(tempos));
        // Patterns have returned above, so only written melodies are kept. A part played twice
        // leaves two entries of the same name.
        peca_.melodias.push_back({parte + "." + voz.nome, lista, acordes, compasso_});
        return lista;
    }

    // Held by reference, so both must outlive the reader; ler_partitura() uses it within a single
    // expression.
    const Motivos& motivos_;
    const Orquestra& orquestra_;
    Lugar inicio_;
    Partitura peca_;
    std::map<std::string, Pauta> cabeca_;
    std::set<std::string> pedidas_;
    std::map<std::string, Parte> partes_;
    double compasso_ = 4;
};

}  // namespace

Partitura ler_partitura(const std::string& arquivo, const Motivos& motivos, const Orquestra& orquestra) {
    return Leitor(arquivo, motivos, orquestra).tocar();
}
