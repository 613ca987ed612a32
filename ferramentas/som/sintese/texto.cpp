/*
 * Reads the text format shared by scores and sounds: lines without comments, words, numbers and
 * key=value fields. Mistakes in the content throw with the place of the line. Campos remembers
 * each key it is asked for, so a caller first asks for all it knows and then calls acabar(), which
 * rejects the rest.
 */
#include "ferramentas/som/sintese/texto.h"

#include <charconv>
#include <fstream>

ErroDeTexto::ErroDeTexto(const Lugar& lugar, const std::string& falta)
    : std::runtime_error(lugar.arquivo + ":" + std::to_string(lugar.linha) + ": " + falta) {}

std::vector<Linha> ler_linhas(const std::string& arquivo) {
    std::ifstream entrada(arquivo);
    if (!entrada) throw std::runtime_error(arquivo + ": cannot be read");
    std::vector<Linha> linhas;
    std::string texto;
    for (int n = 1; std::getline(entrada, texto); ++n) {
        // "#" alone begins a comment; "#4" is a raised fourth.
        for (size_t i = 0; i < texto.size(); ++i) {
            // The cast matters for letters beyond ASCII, whose bytes may be negative as char;
            // isspace is undefined for those.
            const bool antes = i == 0 || std::isspace(static_cast<unsigned char>(texto[i - 1]));
            const bool depois =
                i + 1 == texto.size() || std::isspace(static_cast<unsigned char>(texto[i + 1]));
            if (texto[i] == '#' && antes && depois) texto.resize(i);
        }
        // Each line returned holds at least one word, so callers may take the first unchecked.
        // Skipped lines still count in n, which keeps the numbers true to the file.
        if (!palavras(texto).empty()) linhas.push_back({{arquivo, n}, texto});
    }
    return linhas;
}

std::vector<std::string> palavras(std::string_view texto) {
    std::vector<std::string> lista;
    bool dentro = false;
    for (const char c : texto) {
        const bool branco = std::isspace(static_cast<unsigned char>(c));
        if (!branco && !dentro) lista.emplace_back();
        if (!branco) lista.back() += c;
        dentro = !branco;
    }
    return lista;
}

// Empty pieces are kept: "1,,2" gives three, and an empty text gives one. numero() then refuses
// them, so a stray comma is reported.
std::vector<std::string> separar(std::string_view texto, char onde) {
    std::vector<std::string> lista{""};
    for (const char c : texto)
        if (c == onde)
            lista.emplace_back();
        else
            lista.back() += c;
    return lista;
}

double numero(std::string_view texto, const Lugar& lugar) {
    // The text is cut at the first slash and both sides are read as numbers: "3/4" gives 0.75.
    if (const size_t barra = texto.find('/'); barra != std::string_view::npos) {
        const double por = numero(texto.substr(barra + 1), lugar);
        if (por == 0) throw ErroDeTexto(lugar, "division by zero in \"" + std::string(texto) + "\"");
        return numero(texto.substr(0, barra), lugar) / por;
    }
    // from_chars takes a minus sign but no plus.
    if (texto.starts_with('+')) texto.remove_prefix(1);
    double valor = 0;
    const auto [fim, erro] = std::from_chars(texto.data(), texto.data() + texto.size(), valor);
    // The whole text must be used up, or "1.5x" would pass as 1.5.
    if (erro != std::errc{} || fim != texto.data() + texto.size())
        throw ErroDeTexto(lugar, "\"" + std::string(texto) + "\" is no number");
    return valor;
}

// The body uses lugar_, since lugar has already been moved from. The first = divides key from
// value, and a repeated key keeps its last value.
Campos::Campos(const std::vector<std::string>& palavras, Lugar lugar) : lugar_(std::move(lugar)) {
    for (const auto& p : palavras) {
        const size_t igual = p.find('=');
        if (igual == std::string::npos) throw ErroDeTexto(lugar_, "\"" + p + "\" is no key=value");
        valores_[p.substr(0, igual)] = p.substr(igual + 1);
    }
}

std::string Campos::texto(const std::string& chave, const std::string& padrao) {
    pedidos_.insert(chave);
    const auto achado = valores_.find(chave);
    return achado == valores_.end() ? padrao : achado->second;
}

double Campos::real(const std::string& chave, double padrao) {
    // Asked for before tem(), so the key counts as known.
    const std::string valor = texto(chave);
    return tem(chave) ? numero(valor, lugar_) : padrao;
}

std::vector<double> Campos::lista(const std::string& chave, std::vector<double> padrao, char entre) {
    const std::string valor = texto(chave);
    if (!tem(chave)) return padrao;
    std::vector<double> numeros;
    for (const auto& parte : separar(valor, entre)) numeros.push_back(numero(parte, lugar_));
    return numeros;
}

// A missing key yields an empty list and so fails the same check as one with too few numbers.
// Extra numbers are let through.
std::vector<double> Campos::exigida(const std::string& chave, size_t quantos, char entre) {
    auto numeros = lista(chave, {}, entre);
    if (numeros.size() < quantos)
        throw ErroDeTexto(
            lugar_, chave + "= needs " + std::to_string(quantos) + " number" + (quantos > 1 ? "s" : ""));
    return numeros;
}

// Call it after the last question: a key not yet asked for would be reported as unknown.
void Campos::acabar() const {
    for (const auto& [chave, valor] : valores_)
        if (!pedidos_.contains(chave)) throw ErroDeTexto(lugar_, "unknown key " + chave + "=");
}
