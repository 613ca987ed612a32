/*
 * Checks the links between tables, driven by two text lists. `referencias.txt` pairs a path into a
 * table with the kinds of thing that may stand there, and `obrigatorios.txt` pairs a kind with the
 * names that must exist. palavras splits the right sides and hands its words to abrir_chaves,
 * which opens short forms. The required names are also kept as a set, against which passives and
 * talents are compared at the end.
 */
#include <algorithm>
#include <cstdio>
#include <set>
#include <sstream>
#include <stdexcept>

#include "ferramentas/conferencia/conferencias.h"
#include "motor/arquivos/arquivos.h"

namespace {

// The lines "left = right" of a list, without comments.
std::vector<std::pair<std::string, std::string>> ler_lista(const std::string& nome) {
    const std::string caminho = "ferramentas/conferencia/" + nome;
    const auto texto = ler_arquivo(caminho);
    if (!texto) throw std::runtime_error("cannot read " + caminho);
    std::vector<std::pair<std::string, std::string>> linhas;
    std::istringstream todas(*texto);
    for (std::string linha; std::getline(todas, linha);) {
        // Only the first " = " parts a line, so the right side may hold another. A line without
        // one is skipped silently, blank lines included.
        const size_t igual = linha.find(" = ");
        if (linha.starts_with('#') || igual == std::string::npos) continue;
        linhas.emplace_back(linha.substr(0, igual), linha.substr(igual + 3));
    }
    return linhas;
}

// "x{a b}y" -> "xay", "xby"; "x{01-03}" -> "x01", "x02", "x03"
void abrir_chaves(const std::string& palavra, std::vector<std::string>& saida) {
    // With no closed brace left the word is finished. Otherwise each option replaces the first
    // group and the result is opened again: "a{1 2}b{3 4}" gives "a1b3", "a1b4", "a2b3", "a2b4".
    const size_t de = palavra.find('{'), ate = palavra.find('}', de);
    if (ate == std::string::npos) return saida.push_back(palavra);
    const std::string antes = palavra.substr(0, de), depois = palavra.substr(ate + 1);
    std::istringstream opcoes(palavra.substr(de + 1, ate - de - 1));
    for (std::string opcao; opcoes >> opcao;) {
        int primeiro = 0, ultimo = 0;
        // "08-11" gives 08, 09, 10 and 11, padded to two digits; an option of another form is
        // taken as written.
        if (opcao.size() != 5 || std::sscanf(opcao.c_str(), "%2d-%2d", &primeiro, &ultimo) != 2) {
            abrir_chaves(antes + opcao + depois, saida);
            continue;
        }
        for (int n = primeiro; n <= ultimo; ++n)
            abrir_chaves(antes + (n < 10 ? "0" : "") + std::to_string(n) + depois, saida);
    }
}

std::vector<std::string> palavras(const std::string& linha) {
    std::vector<std::string> saida;
    std::string palavra;
    bool dentro = false;
    // The added space ends the last word. Spaces within braces don't part words, which keeps a
    // group whole for abrir_chaves.
    for (const char c : linha + " ") {
        if (c == '{' || c == '}') dentro = c == '{';
        if (c != ' ' || dentro)
            palavra += c;
        else if (!palavra.empty())
            abrir_chaves(palavra, saida), palavra.clear();
    }
    return saida;
}

}  // namespace

std::vector<std::string> caminhos_das_referencias() {
    std::vector<std::string> r;
    for (const auto& [caminho, tipos] : ler_lista("referencias.txt")) r.push_back(caminho);
    return r;
}

void conferir_referencias(const Nomes& nomes, Achados& achados) {
    for (const auto& [caminho, tipos_escritos] : ler_lista("referencias.txt")) {
        std::vector<std::string> tipos = palavras(tipos_escritos);
        std::erase(tipos, "|");
        const std::string regra = "unknown " + tipos.front();
        percorrer(nomes.tabela(caminho.substr(0, caminho.find('.'))), caminho,
                  [&](const Valor& id, const std::string& onde) {
                      if (!id.eh_texto() || id.vista().empty()) return;
                      // A kind that opens with a quote is a literal: 'x' accepts the id x itself
                      // and looks nothing up.
                      const auto serve = [&](const std::string& tipo) {
                          return tipo.front() == '\'' ? tipo == "'" + id.texto() + "'"
                                                      : nomes.existe(tipo, id.vista());
                      };
                      if (std::ranges::none_of(tipos, serve))
                          achados.falha(regra, id.texto() + " in " + onde);
                  });
    }
    std::set<std::string> pedidos;
    for (const auto& [tipo, quais] : ler_lista("obrigatorios.txt"))
        for (const std::string& nome : palavras(quais)) {
            pedidos.insert(tipo + " " + nome);
            if (!nomes.existe(tipo, nome)) achados.falha("missing " + tipo, nome);
        }
    // Talents and passives that no code asks for do nothing, and so does a talent of another skill.
    for (const std::string& id : nomes.todos("passiva"))
        if (!pedidos.contains("passiva " + id)) achados.falha("passive that does nothing", id);
    // An id such as "a.b" passes if the list asks for "talento a.b" or just "talento b"; ids
    // without a dot are passed over.
    for (const std::string& id : nomes.todos("talento"))
        if (const size_t ponto = id.find('.'); ponto != std::string::npos &&
                                               !pedidos.contains("talento " + id) &&
                                               !pedidos.contains("talento " + id.substr(ponto + 1)))
            achados.falha("talent that does nothing there", id);
}
