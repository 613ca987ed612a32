/*
 * Reads, counts, cuts and writes UTF-8 on two levels: single characters, and signs that may be
 * made of several. Walking forward goes through `proximo`, which moves on by at least one byte, so
 * the loops end on damaged text too. The beginning of a sign is found by walking forward from the
 * start of its line.
 */
#include "motor/palco/texto/utf8.h"

namespace {

constexpr char32_t JUNTA = 0x200D;

bool bandeira(char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }
// Signs that stand on the one before them: accents, the choice between coloured and plain, tones of skin.
bool acompanha(char32_t c) {
    return (c >= 0x300 && c <= 0x36F) || (c >= 0x1AB0 && c <= 0x1AFF) || (c >= 0x20D0 && c <= 0x20FF) ||
           (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0020 && c <= 0xE007F);
}

}  // namespace

namespace utf8 {

// `i` must lie inside the text. For the bytes C3 A9 the mask leaves 3 of the first, and (3 << 6) |
// 0x29 gives 0xE9, "é".
char32_t proximo(std::string_view texto, size_t& i) {
    const auto b = static_cast<unsigned char>(texto[i]);
    // C0 and C1 could only begin overlong forms, and F5 upwards would go beyond 0x10FFFF.
    const int mais = b < 0x80                ? 0
                     : b >= 0xC2 && b < 0xE0 ? 1
                     : b >= 0xE0 && b < 0xF0 ? 2
                     : b >= 0xF0 && b < 0xF5 ? 3
                                             : -1;
    if (mais == 0) return ++i, b;
    if (mais < 0 || i + static_cast<size_t>(mais) >= texto.size()) return ++i, U'\uFFFD';
    char32_t c = b & (0x3F >> mais);
    for (int k = 1; k <= mais; ++k) {
        const auto m = static_cast<unsigned char>(texto[i + static_cast<size_t>(k)]);
        // Only the first byte is given up, so a sound character right behind a broken one is still
        // read.
        if ((m & 0xC0) != 0x80) return ++i, U'\uFFFD';
        c = (c << 6) | (m & 0x3F);
    }
    // Overlong forms of three and four bytes; those of two were ruled out by the first byte.
    const bool curto = (mais == 2 && c < 0x800) || (mais == 3 && c < 0x10000);
    if (curto || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) return ++i, U'\uFFFD';
    i += static_cast<size_t>(mais) + 1;
    return c;
}

size_t anterior(std::string_view texto, size_t i) {
    if (i == 0) return 0;
    // The longest character that ends here; otherwise the byte stands alone.
    for (size_t tras = 1; tras <= 4 && tras <= i; ++tras) {
        size_t j = i - tras;
        proximo(texto.substr(0, i), j);
        if (j == i && (tras == 1 || (static_cast<unsigned char>(texto[i - tras]) & 0xC0) == 0xC0))
            return i - tras;
        if ((static_cast<unsigned char>(texto[i - tras]) & 0xC0) != 0x80) break;
    }
    return i - 1;
}

size_t fim_do_signo(std::string_view texto, size_t i) {
    if (i >= texto.size()) return texto.size();
    const char32_t primeira = proximo(texto, i);
    // Most text is plain, and nothing that follows its letters has a byte below 0xC0.
    if (i >= texto.size() || static_cast<unsigned char>(texto[i]) < 0xC0) return i;
    // Two of these letters make one flag, and a third begins the next sign.
    bool par = bandeira(primeira);
    for (size_t j = i; j < texto.size(); i = j) {
        const char32_t c = proximo(texto, j);
        if (par && bandeira(c)) {
            par = false;
        } else if (c == JUNTA && primeira > 0x2000) {
            // The joiner takes the character behind it along, whatever that is. After a first
            // character up to 0x2000 it ends the sign instead.
            if (j < texto.size()) proximo(texto, j);
        } else if (!acompanha(c)) {
            break;
        }
    }
    return i;
}

// The line break found is a sign of its own, so from the start of a line this steps onto the break
// before it. Inside a sign it gives the beginning of that sign.
size_t signo_anterior(std::string_view texto, size_t i) {
    // Signs can only be counted from a beginning that is certain: that of the line.
    size_t aqui = i == 0 ? 0 : texto.rfind('\n', i - 1);
    if (aqui == std::string_view::npos) aqui = 0;
    while (true) {
        const size_t fim = fim_do_signo(texto, aqui);
        // The second test ends the loop at the end of the text, where no sign leads further.
        if (fim >= i || fim <= aqui) return aqui;
        aqui = fim;
    }
}

// Characters, not signs: an "e" with a separate accent counts as two.
size_t contar(std::string_view texto) {
    size_t quantos = 0;
    for (size_t i = 0; i < texto.size(); ++quantos) proximo(texto, i);
    return quantos;
}

// A view into `texto`, all of it when it is shorter. The cut may part a letter from its accent.
std::string_view cortar(std::string_view texto, size_t quantos) {
    size_t i = 0;
    for (; quantos > 0 && i < texto.size(); --quantos) proximo(texto, i);
    return texto.substr(0, i);
}

void juntar(std::string& texto, char32_t c) {
    if (c < 0x80) {
        texto += static_cast<char>(c);
    } else if (c < 0x800) {
        texto += static_cast<char>(0xC0 | (c >> 6));
        texto += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        texto += static_cast<char>(0xE0 | (c >> 12));
        texto += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
        texto += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        texto += static_cast<char>(0xF0 | (c >> 18));
        texto += static_cast<char>(0x80 | ((c >> 12) & 0x3F));
        texto += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
        texto += static_cast<char>(0x80 | (c & 0x3F));
    }
}

std::string maiusculas(std::string_view texto) {
    std::string saida;
    saida.reserve(texto.size());
    for (size_t i = 0; i < texto.size();) {
        const char32_t c = proximo(texto, i);
        // These letters lie 32 above their capitals, as "é" 0xE9 and "É" 0xC9. 0xF7 is the
        // division sign; "ß" and "ÿ" lie outside the range and stay.
        const bool letra = (c >= 'a' && c <= 'z') || (c >= 0xE0 && c <= 0xFE && c != 0xF7);
        juntar(saida, letra ? c - 32 : c);
    }
    return saida;
}

}  // namespace utf8
