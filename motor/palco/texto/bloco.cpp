/*
 * Breaks styled stretches of text into lines, places their shaped pieces, and translates between
 * byte positions and points for a caret. dispor cuts the text at newlines into paragraphs, shapes
 * their parts into runs and has fechar_linha add one line after another below the last; encurtar
 * then trims what exceeds the rule. Byte positions count through all stretches joined, newlines
 * included. Pieces keep only the index of their stretch, so cursor and byte_em need the same
 * stretches that dispor was given.
 */
#include "motor/palco/texto/bloco.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "motor/palco/texto/face.h"

// One glyph of the paragraph being broken: its run in `corridas`, its index in that run and its
// advance at the final size. A line may end behind a Branco or a Hifen, never behind a Letra
// unless a word alone is too wide.
struct BlocoDeTexto::Atomo {
    enum Tipo : uint8_t { Letra, Branco, Hifen };
    uint32_t corrida, glifo;
    float avanco;
    Tipo tipo;
};

namespace {

constexpr float FOLGA = 0.01f;  // what rounding may add to a text that was measured before it was placed

// One shaped stretch of the paragraph at hand.
struct Corrida {
    std::shared_ptr<const TextoModelado> modelado;
    uint16_t trecho;
    // Where the run begins in the whole text; the bytes of its glyphs count from here.
    uint32_t byte;
};
std::vector<Corrida> corridas;  // scratch, so that laying out allocates only what it keeps

// Advances are stored for size 1. The font's extra spacing goes only to glyphs that advance, so
// one without width adds none.
float avanco_de(const Trecho& t, const Glifo& g) {
    return g.avanco > 0 ? g.avanco * t.tamanho + t.fonte->espaco() : g.avanco * t.tamanho;
}

// "15 s": a blank that keeps a number and its unit on one line. The number may end the stretch before.
bool com_unidade(std::span<const Trecho> trechos, size_t trecho, size_t onde) {
    // Bytes above 127 count as letters, so an accented character counts as two or more. Hence "15
    // s" holds together, while "15 km" and "15 às" may break.
    const auto letra = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80); };
    const std::string_view t = trechos[trecho].texto;
    if (onde == 0 && trecho == 0) return false;
    const std::string_view de = onde > 0 ? t : trechos[trecho - 1].texto;
    const char antes = onde > 0 ? t[onde - 1] : de.empty() ? ' ' : de.back();
    return antes >= '0' && antes <= '9' && onde + 1 < t.size() && letra(t[onde + 1]) &&
           (onde + 2 == t.size() || !letra(t[onde + 2]));
}

}  // namespace

float BlocoDeTexto::medir(const Trecho& trecho, const TextoModelado& m, uint32_t de, uint32_t ate) {
    // A whole run is measured from its stored totals, without a walk over the glyphs; only a part
    // has to be summed.
    if (de == 0 && ate == m.glifos.size())
        return m.largura * trecho.tamanho + static_cast<float>(m.separacoes) * trecho.fonte->espaco();
    float soma = 0;
    for (uint32_t i = de; i < ate; ++i) soma += avanco_de(trecho, m.glifos[i]);
    return soma;
}

// Ends a line whose pieces already stand at the end of `pedacos_`, or are made here out of the atoms.
void BlocoDeTexto::fechar_linha(std::span<const Trecho> trechos, const RegraDeBloco& regra,
                                std::span<const Atomo> atomos, uint32_t byte_de, uint32_t byte_ate,
                                const Trecho& primeiro) {
    Linha l{};
    // Whatever was pushed since the last line was closed belongs to this one, so lines must be
    // closed in order.
    l.pedaco_de = linhas_.empty() ? 0 : linhas_.back().pedaco_ate;
    l.byte_de = byte_de, l.byte_ate = byte_ate;
    l.alinhar = primeiro.alinhar;

    // Blanks at the end stay in the pieces, where the caret can still find them, but do not count
    // in the width, which would shift aligned text. With advances 5, 5 and a blank of 3 the width
    // is 10.
    size_t fim = atomos.size();
    while (fim > 0 && atomos[fim - 1].tipo == Atomo::Branco) --fim;
    float x = 0;
    for (size_t i = 0; i < atomos.size();) {
        const uint32_t corrida = atomos[i].corrida, de = atomos[i].glifo;
        const float inicio = x;
        // Neighbouring atoms of one run become one piece. Their glyph indices follow each other,
        // so the first and the last are enough to describe it.
        for (; i < atomos.size() && atomos[i].corrida == corrida; ++i) {
            x += atomos[i].avanco;
            if (i < fim) l.largura = x;
        }
        const Corrida& c = corridas[corrida];
        pedacos_.push_back({c.modelado, de, atomos[i - 1].glifo + 1, inicio, c.trecho, c.byte});
    }
    // The unbroken way: the caller has pushed the pieces already, and the line ends where the last
    // one does, blanks included.
    if (atomos.empty() && l.pedaco_de < pedacos_.size()) {
        const Pedaco& p = pedacos_.back();
        l.largura = p.x + medir(trechos[p.trecho], *p.modelado, p.de, p.ate);
    }
    l.pedaco_ate = static_cast<uint32_t>(pedacos_.size());

    float subida = 0, descida = 0;
    // Rise and descent are maximised apart, because all pieces share one baseline. A font rising
    // 12 of 14 beside one rising 10 of 15 gives 12 + 5 = 17, more than either alone.
    const auto contar = [&](const Trecho& t) {
        const float s = t.fonte->subida(t.tamanho);
        subida = std::max(subida, s);
        descida = std::max(descida, t.fonte->altura(t.tamanho) - s);
    };
    for (uint32_t i = l.pedaco_de; i < l.pedaco_ate; ++i) contar(trechos[pedacos_[i].trecho]);
    // An empty line has no piece to measure, yet needs a height for the caret and for the lines
    // below.
    if (l.pedaco_de == l.pedaco_ate) contar(primeiro);
    l.topo = linhas_.empty() ? 0 : altura_ + regra.entrelinha;
    l.base = l.topo + subida;
    l.altura = subida + descida;
    altura_ = l.topo + l.altura;
    linhas_.push_back(l);
}

void BlocoDeTexto::dispor(std::span<const Trecho> trechos, const RegraDeBloco& regra) {
    linhas_.clear(), pedacos_.clear();
    largura_ = altura_ = 0;
    cortado_ = false;
    if (trechos.empty()) return;

    static std::vector<Atomo> atomos;
    const bool quebrar = regra.quebrar && regra.largura > 0;
    const Trecho* primeiro = &trechos[0];
    uint32_t byte_do_paragrafo = 0;
    corridas.clear();

    // Turns the collected runs into one or more lines and empties `corridas` for the next
    // paragraph. The pieces share ownership of the shaped text, so it outlives the runs.
    const auto fechar_paragrafo = [&](uint32_t byte_final) {
        if (!quebrar) {
            float x = 0;
            for (const Corrida& c : corridas) {
                const auto quantos = static_cast<uint32_t>(c.modelado->glifos.size());
                pedacos_.push_back({c.modelado, 0, quantos, x, c.trecho, c.byte});
                x += medir(trechos[c.trecho], *c.modelado, 0, quantos);
            }
            fechar_linha(trechos, regra, {}, byte_do_paragrafo, byte_final, *primeiro);
            corridas.clear();
            return;
        }
        atomos.clear();
        for (uint32_t r = 0; r < corridas.size(); ++r) {
            const Corrida& c = corridas[r];
            const Trecho& t = trechos[c.trecho];
            uint32_t antes = 0;  // of this stretch in the whole text
            for (uint16_t i = 0; i < c.trecho; ++i) antes += static_cast<uint32_t>(trechos[i].texto.size());
            for (uint32_t g = 0; g < c.modelado->glifos.size(); ++g) {
                const Glifo& glifo = c.modelado->glifos[g];
                // From a position in the whole text to one in this stretch's own text.
                const size_t onde = c.byte - antes + glifo.byte;
                const char letra = t.texto[onde];
                // A blank before a unit passes as a letter, so no line breaks there.
                const auto tipo = letra == ' ' && !com_unidade(trechos, c.trecho, onde) ? Atomo::Branco
                                  : letra == '-'                                        ? Atomo::Hifen
                                                                                        : Atomo::Letra;
                atomos.push_back({r, g, avanco_de(t, glifo), tipo});
            }
        }
        const auto byte_do_atomo = [&](size_t i) {
            return i < atomos.size() ? corridas[atomos[i].corrida].byte +
                                           corridas[atomos[i].corrida].modelado->glifos[atomos[i].glifo].byte
                                     : byte_final;
        };
        size_t inicio = 0, quebra = 0;
        float x = 0;
        for (size_t i = 0; i < atomos.size();) {
            const Atomo& a = atomos[i];
            // A blank never starts a new line; it may hang over the edge. `i > inicio` leaves at
            // least one glyph on each line, or a width below one glyph would loop forever. Width
            // 50, glyphs of 10, "abc defg": "e" would reach 60, so the line closes after the blank
            // and the next starts at "d".
            if (a.tipo != Atomo::Branco && i > inicio && x + a.avanco > regra.largura + FOLGA) {
                // Without a break since the line began, the word itself is split: "abcdefg" in
                // that width gives "abcde" and "fg".
                const size_t ate = quebra > inicio ? quebra : i;
                fechar_linha(trechos, regra, std::span(atomos).subspan(inicio, ate - inicio),
                             byte_do_atomo(inicio), byte_do_atomo(ate),
                             trechos[corridas[atomos[inicio].corrida].trecho]);
                // Goes back to the break, so the glyphs behind it are measured again from zero.
                inicio = i = ate;
                x = 0;
                continue;
            }
            x += a.avanco;
            ++i;
            if (a.tipo != Atomo::Letra) quebra = i;
        }
        // The rest, which always fits. For an empty paragraph there are no atoms, and position and
        // font come from the paragraph itself.
        fechar_linha(trechos, regra, std::span(atomos).subspan(inicio),
                     inicio < atomos.size() ? byte_do_atomo(inicio) : byte_do_paragrafo, byte_final,
                     inicio < atomos.size() ? trechos[corridas[atomos[inicio].corrida].trecho] : *primeiro);
        corridas.clear();
    };

    uint32_t byte = 0;
    for (uint16_t t = 0; t < trechos.size(); ++t) {
        std::string_view resto = trechos[t].texto;
        while (true) {
            const size_t fim = resto.find('\n');
            const std::string_view parte = resto.substr(0, fim);
            if (!parte.empty()) {
                // The first part with text sets the alignment; empty stretches before it do not
                // count.
                if (corridas.empty()) primeiro = &trechos[t];
                corridas.push_back({trechos[t].fonte->modelar(parte), t, byte});
            }
            byte += static_cast<uint32_t>(parte.size());
            // The paragraph stays open here, so the next stretch continues on the same line.
            if (fim == std::string_view::npos) break;
            fechar_paragrafo(byte);
            resto.remove_prefix(fim + 1);
            byte_do_paragrafo = ++byte;
            primeiro = &trechos[t];
        }
    }
    fechar_paragrafo(byte);

    // Must precede the loop below, so that the block's width comes from the shortened lines.
    if (regra.maximo_de_linhas > 0 || (regra.reticencias && regra.largura > 0)) encurtar(trechos, regra);
    for (const Linha& l : linhas_) largura_ = std::max(largura_, l.largura);
}

void BlocoDeTexto::encurtar(std::span<const Trecho> trechos, const RegraDeBloco& regra) {
    const auto maximo = static_cast<size_t>(regra.maximo_de_linhas);
    const bool linhas_demais = maximo > 0 && linhas_.size() > maximo;
    if (linhas_demais) {
        linhas_.resize(maximo);
        // Pieces are stored line by line, so those of the dropped lines are exactly the tail.
        pedacos_.resize(linhas_.back().pedaco_ate);
        altura_ = linhas_.back().topo + linhas_.back().altura;
        cortado_ = true;
    }
    if (!regra.reticencias) return;

    // Only the last line can lose its end without moving the pieces of the ones after it.
    Linha& l = linhas_.back();
    if (l.pedaco_de == l.pedaco_ate) return;
    // Without a width nothing is too long, and the loop below takes off only blanks before the
    // dots.
    const float limite = regra.largura > 0 ? regra.largura + FOLGA : 1e9f;
    if (!linhas_demais && l.largura <= limite) return;
    cortado_ = true;

    Pedaco* p = &pedacos_.back();
    const Trecho* t = &trechos[p->trecho];
    auto pontos = t->fonte->modelar("…");
    float largura_dos_pontos = medir(*t, *pontos, 0, static_cast<uint32_t>(pontos->glifos.size()));
    float x = p->x + medir(*t, *p->modelado, p->de, p->ate);
    const auto termina_em_branco = [&] {
        const Glifo& g = p->modelado->glifos[p->ate - 1];
        uint32_t antes = 0;
        for (uint16_t i = 0; i < p->trecho; ++i) antes += static_cast<uint32_t>(trechos[i].texto.size());
        return t->texto[p->byte - antes + g.byte] == ' ';
    };
    // Takes glyphs off the end until the dots fit and no blank stands before them. With limit 50,
    // dots of 8 and six glyphs of 10, two go: 40 + 8 = 48. A piece used up is dropped and the dots
    // are shaped anew in the font of the one before; the line's only piece stays, though empty,
    // and the dots then stand at its start.
    while (true) {
        while (p->ate > p->de && (x + largura_dos_pontos > limite || termina_em_branco()))
            x -= avanco_de(*t, p->modelado->glifos[--p->ate]);
        if (p->ate > p->de || pedacos_.size() == l.pedaco_de + 1) break;
        pedacos_.pop_back();
        p = &pedacos_.back();
        t = &trechos[p->trecho];
        pontos = t->fonte->modelar("…");
        largura_dos_pontos = medir(*t, *pontos, 0, static_cast<uint32_t>(pontos->glifos.size()));
        x = p->x + medir(*t, *p->modelado, p->de, p->ate);
    }
    const uint16_t trecho = p->trecho;
    // Carries the line's end as its byte, so a caret position among the removed glyphs is shown
    // just before the dots.
    pedacos_.push_back({pontos, 0, static_cast<uint32_t>(pontos->glifos.size()), x, trecho, l.byte_ate});
    l.pedaco_ate = static_cast<uint32_t>(pedacos_.size());
    l.largura = x + largura_dos_pontos;
}

// A byte where a wrapped line ends and the next begins belongs to the next. Inside a character of
// several bytes the caret goes to the following glyph, and past the end to the right edge of the
// last piece.
BlocoDeTexto::Cursor BlocoDeTexto::cursor(std::span<const Trecho> trechos, uint32_t byte) const {
    size_t linha = 0;
    while (linha + 1 < linhas_.size() && linhas_[linha + 1].byte_de <= byte) ++linha;
    Cursor c{linha, 0};
    if (linhas_.empty()) return c;
    for (uint32_t i = linhas_[linha].pedaco_de; i < linhas_[linha].pedaco_ate; ++i) {
        const Pedaco& p = pedacos_[i];
        float x = p.x;
        for (uint32_t g = p.de; g < p.ate; ++g) {
            if (p.byte + p.modelado->glifos[g].byte >= byte) return {linha, x};
            x += avanco_de(trechos[p.trecho], p.modelado->glifos[g]);
        }
        c.x = x;
    }
    return c;
}

// A point above the text takes the first line, one below it the last, and one in a gap the line
// over it.
uint32_t BlocoDeTexto::byte_em(std::span<const Trecho> trechos, float x, float y) const {
    if (linhas_.empty()) return 0;
    size_t linha = 0;
    while (linha + 1 < linhas_.size() && linhas_[linha + 1].topo <= y) ++linha;
    const Linha& l = linhas_[linha];
    for (uint32_t i = l.pedaco_de; i < l.pedaco_ate; ++i) {
        const Pedaco& p = pedacos_[i];
        float onde = p.x;
        for (uint32_t g = p.de; g < p.ate; ++g) {
            const float avanco = avanco_de(trechos[p.trecho], p.modelado->glifos[g]);
            // The left half of a glyph means before it, the right half behind it: with glyphs of
            // 10, x = 14 gives the second glyph and 16 the third. Those without advance are passed
            // over, as they have no halves to hit.
            if (avanco > 0 && x < onde + avanco / 2) return p.byte + p.modelado->glifos[g].byte;
            onde += avanco;
        }
    }
    // Behind a line that goes on in the next one the caret would show there: stay before its last blank.
    const bool continua = linha + 1 < linhas_.size() && linhas_[linha + 1].byte_de == l.byte_ate;
    // After a newline the next line starts one byte later, so the line's own end is returned.
    return continua && l.byte_ate > l.byte_de ? l.byte_ate - 1 : l.byte_ate;
}
