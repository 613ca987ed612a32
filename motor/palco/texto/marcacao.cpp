/*
 * Turns text with tags in square brackets into plain text and a list of stretches, each with one
 * look. A single pass copies what stands between the tags, while a stack keeps the looks to go
 * back to when a tag closes. Stretches are byte ranges of the text written so far, so the current
 * one is closed before the look changes. The escaping function does the opposite: what it returns
 * reads back here as the text it was given.
 */
#include "motor/palco/texto/marcacao.h"

#include <charconv>

namespace {

// Sizes beyond these are mistakes in a text.
constexpr double MENOR_LETRA = 4, MAIOR_LETRA = 200;

// `nome` points into the marked text and is good only as long as that is.
struct Aberta {
    std::string_view nome;
    TextoMarcado::Parte antes;  // how it looked before the tag
};

bool de_linha(std::string_view nome) { return nome == "center" || nome == "right"; }

// Changes the look as the tag says. False when it is no tag.
bool aplicar(std::string_view nome, std::string_view valor, TextoMarcado::Parte& modo) {
    if (nome == "color") {
        const auto cor = Cor::ler(valor);
        if (cor) modo.cor = cor;
        return cor.has_value();
    }
    if (nome == "font_size") {
        double tamanho = 0;
        const auto [fim, erro] = std::from_chars(valor.data(), valor.data() + valor.size(), tamanho);
        if (erro != std::errc() || tamanho < MENOR_LETRA || tamanho > MAIOR_LETRA) return false;
        modo.tamanho = tamanho;
        // A remainder, as in "16px", makes the whole tag plain text. The size set above is lost
        // then, because the caller drops its copy of the look.
        return fim == valor.data() + valor.size();
    }
    if (!valor.empty()) return false;
    if (nome == "b") return modo.negrito = true;
    if (nome == "i") return modo.italico = true;
    if (nome == "center") return modo.alinhar = Alinhar::Centro, true;
    if (nome == "right") return modo.alinhar = Alinhar::Fim, true;
    return false;
}

}  // namespace

TextoMarcado ler_marcas(std::string_view marcado) {
    TextoMarcado saida;
    saida.texto.reserve(marcado.size());
    TextoMarcado::Parte modo{};
    std::vector<Aberta> abertas;
    bool linha_fechada = false;  // a [center] ended here: what follows stands on a line of its own

    // Stretches without length are not stored: "[b][i]x" gives one stretch, not two.
    const auto fechar_parte = [&] {
        modo.ate = static_cast<uint32_t>(saida.texto.size());
        if (modo.ate > modo.de) saida.partes.push_back(modo);
        modo.de = modo.ate;
    };
    // The line break after a closed [center] waits for more text. So none is left over at the end,
    // and text that brings its own "\n" gets no second one.
    const auto escrever = [&](std::string_view texto) {
        if (texto.empty()) return;
        if (linha_fechada && texto[0] != '\n') saida.texto += '\n';
        linha_fechada = false;
        saida.texto += texto;
    };

    for (size_t i = 0; i < marcado.size();) {
        const size_t abre = marcado.find('[', i);
        escrever(marcado.substr(i, abre - i));
        if (abre == std::string_view::npos) break;
        const size_t fecha = marcado.find(']', abre);
        if (fecha == std::string_view::npos) {
            escrever(marcado.substr(abre));
            break;
        }
        const std::string_view marca = marcado.substr(abre + 1, fecha - abre - 1);
        i = fecha + 1;
        if (marca == "lb") {
            escrever("[");
            continue;
        }
        // Only the innermost open tag can close. In "[b][i]x[/b]" the last tag matches nothing and
        // stays in the text.
        if (marca.starts_with('/') && !abertas.empty() && abertas.back().nome == marca.substr(1)) {
            fechar_parte();
            // The saved look still has its old start, which would cover text that is already in a
            // stretch.
            const uint32_t de = modo.de;
            modo = abertas.back().antes;
            modo.de = de;
            linha_fechada |= de_linha(abertas.back().nome);
            abertas.pop_back();
            continue;
        }
        const size_t igual = marca.find('=');
        const std::string_view nome = marca.substr(0, igual);
        const std::string_view valor =
            igual == std::string_view::npos ? std::string_view() : marca.substr(igual + 1);
        TextoMarcado::Parte novo = modo;
        if (!aplicar(nome, valor, novo)) {
            // Only the bracket: what follows may hold a tag.
            escrever("[");
            i = abre + 1;
            continue;
        }
        // Added before the stretch is closed, so the break belongs to the line it ends. It also
        // replaces a waiting one: "[center]a[/center][right]b" gives "a\nb".
        if (de_linha(nome) && !saida.texto.empty() && saida.texto.back() != '\n') saida.texto += '\n';
        if (de_linha(nome)) linha_fechada = false;
        fechar_parte();
        novo.de = modo.de;
        abertas.push_back({nome, modo});
        modo = novo;
    }
    fechar_parte();
    return saida;
}

std::string sem_marcas(std::string_view texto) {
    std::string saida;
    saida.reserve(texto.size());
    for (const char c : texto) {
        if (c == '[')
            saida += "[lb]";
        else
            saida += c;
    }
    return saida;
}
