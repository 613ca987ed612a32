/*
 * Measures, cuts, joins and folds UTF-8 text, and makes Portuguese words agree with the gender of
 * a name. Characters are told apart by their first byte, since the bytes that continue one have
 * the form 10xxxxxx. sem_acentos builds on minusculo, concorda and com_artigo on feminino, and
 * casa widens text and pattern so that an accented letter is one character to the expression.
 */
#include "comum/texto.h"

#include <algorithm>
#include <cstdint>
#include <regex>
#include <utility>

namespace {

bool comeca(char c) { return (c & 0xC0) != 0x80; }

// Character by character; a broken byte counts as one.
std::wstring largo(std::string_view t) {
    std::wstring r;
    for (size_t i = 0; i < t.size();) {
        const auto b = static_cast<unsigned char>(t[i++]);
        const int mais = b >= 0xF0 ? 3 : b >= 0xE0 ? 2 : b >= 0xC0 ? 1 : 0;
        // The mask strips the length bits: 0xC3 leaves 3, and a following 0xA1 makes 3 << 6 | 0x21
        // = 0xE1, which is á.
        uint32_t c = mais ? b & (0x3F >> mais) : b;
        // Stopping at the next first byte keeps a character that was cut short from swallowing the
        // one after it.
        for (int k = 0; k < mais && i < t.size() && !comeca(t[i]); ++k) c = c << 6 | (t[i++] & 0x3F);
        r += static_cast<wchar_t>(c);
    }
    return r;
}

}  // namespace

namespace texto {

// The result points into the text handed in and must not outlive it.
std::string_view aparado(std::string_view t) {
    constexpr const char* BRANCOS = " \t\r\n\f\v";
    const size_t a = t.find_first_not_of(BRANCOS), b = t.find_last_not_of(BRANCOS);
    return a == t.npos ? std::string_view() : t.substr(a, b - a + 1);
}

size_t tamanho(std::string_view t) {
    size_t n = 0;
    for (const char c : t) n += comeca(c);
    return n;
}

std::string_view primeiros(std::string_view t, size_t n) {
    size_t i = 0;
    // It stops where the character after the last wanted one begins: for "ação" and 2 that is byte
    // 3, as ç takes two.
    for (; i < t.size(); ++i)
        if (comeca(t[i]) && n-- == 0) break;
    return t.substr(0, i);
}

std::string juntos(const std::vector<std::string>& partes, std::string_view entre, size_t ate) {
    std::string r;
    for (size_t i = 0; i < std::min(ate, partes.size()); ++i) r.append(i ? entre : "").append(partes[i]);
    return r;
}

std::string minusculo(std::string_view t) {
    std::string r(t);
    for (size_t i = 0; i < r.size(); ++i) {
        if (r[i] >= 'A' && r[i] <= 'Z') r[i] = static_cast<char>(r[i] + 32);
        // À to Þ, without the sign × that stands between them.
        const auto depois = static_cast<unsigned char>(i + 1 < r.size() ? r[i + 1] : 0);
        // Á is C3 81 and á is C3 A1, so adding 32 to the second byte is enough, and ++i steps over
        // it. Letters beyond this range and A to Z stay as they are.
        if (static_cast<unsigned char>(r[i]) == 0xC3 && depois >= 0x80 && depois <= 0x9E && depois != 0x97)
            ++i, r[i] = static_cast<char>(depois + 32);
    }
    return r;
}

std::string sem_acentos(std::string_view texto) {
    constexpr std::pair<std::string_view, char> LETRAS[] = {{"áàâãäå", 'a'}, {"éèêë", 'e'}, {"íìîï", 'i'},
                                                            {"óòôõö", 'o'},  {"úùûü", 'u'}, {"ç", 'c'},
                                                            {"ñ", 'n'},      {"ýÿ", 'y'}};
    const std::string t = minusculo(texto);
    std::string r;
    for (size_t i = 0; i < t.size(); ++i) {
        const std::string_view duas = std::string_view(t).substr(i, 2);  // these letters are two bytes long
        // Asking for 0xC3 in front keeps a match from starting in the middle of a letter, at its
        // second byte.
        const auto* letra = std::ranges::find_if(LETRAS, [&](const auto& l) {
            return static_cast<unsigned char>(duas[0]) == 0xC3 && l.first.find(duas) != l.first.npos;
        });
        r += letra == std::end(LETRAS) ? t[i] : letra->second;
        i += letra != std::end(LETRAS);
    }
    return r;
}

bool fecha_frase(std::string_view t) {
    if (constexpr std::string_view ASPAS = "”"; t.ends_with(ASPAS)) t.remove_suffix(ASPAS.size());
    return t.ends_with('.') || t.ends_with('!') || t.ends_with('?') || t.ends_with("…");
}

bool feminino(std::string_view nome) {
    constexpr std::string_view ELAS[] = {"A",  "Flor",   "Raiz",  "Mãe",        "Mão",
                                         "Vó", "Capitã", "Lebre", "Liquidação", "Bagagem"},
                               ELES[] = {"Pirata", "Vigia",  "Recruta",  "Guia", "Contrabandista",
                                         "Chupa",  "Quebra", "Fantasma", "Data"};
    // The lists hold the exceptions to the ending: "Flor" is feminine without a final a, "Pirata"
    // is not in spite of it. Capitals must agree with the lists.
    const std::string_view primeira = nome.substr(0, nome.find_first_of(" -"));
    return std::ranges::count(ELAS, primeira) ||
           (primeira.ends_with('a') && !std::ranges::count(ELES, primeira));
}

std::string concorda(std::string_view palavra, std::string_view nome) {
    std::string t(palavra);
    if (feminino(nome) && t.ends_with('o')) t.back() = 'a';
    return t;
}

std::string com_artigo(std::string_view preposicao, std::string_view nome) {
    // Other prepositions keep their first letter: "de" gives "d", and "" stays empty, which leaves
    // the bare article.
    const std::string_view junta = preposicao == "em"    ? "n"
                                   : preposicao == "por" ? "pel"
                                                         : preposicao.substr(0, 1);
    // Asked before the article is cut off, because a leading "A" settles the gender by itself.
    const bool ela = feminino(nome);
    if (nome.starts_with("O ") || nome.starts_with("A ")) nome.remove_prefix(2);
    return std::string(junta) + (ela ? "a " : "o ") + std::string(nome);
}

bool casa(std::string_view t, std::string_view padrao) {
    try {
        // The pattern is compiled anew at each call, which counts in long loops.
        return std::regex_search(largo(t), std::wregex(largo(padrao)));
    } catch (const std::regex_error&) {
        return false;
    }
}

}  // namespace texto
