/*
 * Finds out whether the player uses fingers, keys or a gamepad and words sentences to suit.
 * `sem_teclas` settles the pairs in braces first and then the bracketed keys of NOMEADAS; both go
 * through `escolher`, which asks the function set by `chamar_teclas`. Touch and density can be set
 * from the environment, and `tela_css` divides the stage's pixels by that density.
 */
#include "cliente/base/tela.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <utility>

#include "comum/argumentos.h"
#include "motor/palco/palco.h"

namespace {

constexpr bool TELEFONE =
#ifdef __ANDROID__
    true;
#else
    false;
#endif

// Keys that stand in brackets behind what they do.
constexpr const char* NOMEADAS[] = {" (F)", " (Espaço)", " (H)", " (I)", " (K)",
                                    " (L)", " (M)",      " (T)", " (V)"};

// What a sentence may name and a gamepad has a button for, or not.
constexpr std::string_view TECLAS[] = {
    "botão direito", "Espaço", "Enter", "Esc", "F", "H", "I", "K", "L", "M", "T", "U", "V"};

NomeDaTecla& no_controle() {
    static NomeDaTecla nome;
    return nome;
}

// Where it stands there as a word.
size_t onde_diz(std::string_view texto, std::string_view tecla) {
    // For i = 0 the caller's i - 1 wraps to a huge index, which fails the size test and counts as
    // no letter.
    const auto letra = [&](size_t i) {
        return i < texto.size() && (texto[i] < 0 || std::isalnum(static_cast<unsigned char>(texto[i])));
    };
    // "F" is passed over in "Fale" and found in "(F)".
    size_t i = texto.find(tecla);
    while (i != texto.npos && (letra(i - 1) || letra(i + tecla.size()))) i = texto.find(tecla, i + 1);
    return i;
}

std::string clicado(std::string dedos) {
    for (const auto& [toca, clica] : {std::pair("Toque", "Clique"), std::pair("toque", "clique")})
        if (const size_t i = dedos.find(toca); i != dedos.npos) dedos.replace(i, 5, clica);
    return dedos;
}

// The one of both that he can follow.
std::string escolher(std::string teclas, std::string dedos) {
    // The order of TECLAS decides, not that of the sentence: the first key found settles the
    // wording, and only its first mention is renamed.
    if (no_controle())
        for (const std::string_view t : TECLAS) {
            const size_t i = onde_diz(teclas, t);
            if (i == teclas.npos) continue;
            const std::string botao = no_controle()(t);
            if (!botao.empty()) return teclas.replace(i, t.size(), botao);
            return em_toque() ? dedos : clicado(std::move(dedos));
        }
    return em_toque() ? dedos : teclas;
}

}  // namespace

bool em_telefone() { return TELEFONE; }
bool em_toque() { return TELEFONE || ambiente("ORV_TOQUE") == "1"; }

void chamar_teclas(NomeDaTecla nome) { no_controle() = std::move(nome); }

std::string sem_teclas(std::string texto) {
    for (size_t abre = 0; (abre = texto.find('{', abre)) != texto.npos;) {
        const size_t ou = texto.find('|', abre), fecha = texto.find('}', abre);
        // Braces without a bar, such as {dano}, are left for others to fill. Stepping past the
        // brace keeps the search from finding it again.
        if (fecha == texto.npos || ou > fecha) {
            ++abre;
            continue;
        }
        const std::string uma =
            escolher(texto.substr(abre + 1, ou - abre - 1), texto.substr(ou + 1, fecha - ou - 1));
        texto.replace(abre, fecha + 1 - abre, uma);
        // Goes on behind the inserted words, so they are not searched again.
        abre += uma.size();
    }
    // The empty second wording removes the key for fingers. A key that stays as it is must be
    // skipped, or the inner loop would find it again forever.
    for (const std::string tecla : NOMEADAS)
        if (const std::string agora = escolher(tecla, ""); agora != tecla)
            for (size_t onde; (onde = texto.find(tecla)) != texto.npos;)
                texto.replace(onde, tecla.size(), agora);
    return texto;
}

double dpr() {
    // A value that is no number reads as 0 and so becomes 0.5, which also keeps `tela_css` from
    // dividing by zero.
    if (const std::string v = ambiente("ORV_DPR"); !v.empty()) return std::max(0.5, std::atof(v.c_str()));
    return !TELEFONE && em_toque() ? 3 : 1;
}

Vec2 tela_css() { return palco().pixels() / dpr(); }
