/*
 * Reads the text grids of four files into one map and answers lookups by kind, name and direction.
 * A line that starts with `@` opens a grid and the lines after it become its rows, until an empty
 * line or one that starts with `#` closes it. Lookups never load anything, so the pointers and
 * views they hand out last as long as the wardrobe itself.
 */
#include "ferramentas/arte_figuras/desenho/guarda_roupa.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

std::string chave(std::string_view tipo, std::string_view nome, std::string_view direcao) {
    std::string c(tipo);
    c.append(" ").append(nome).append(" ").append(direcao);
    return c;
}

}  // namespace

GuardaRoupa::GuardaRoupa(const std::string& pasta) {
    for (const char* arquivo : {"cabecas.txt", "chapeus.txt", "roupas.txt", "objetos.txt"})
        ler(pasta + "/" + arquivo);
}

void GuardaRoupa::ler(const std::string& arquivo) {
    std::ifstream f(arquivo);
    if (!f) throw std::runtime_error("cannot read " + arquivo);
    Molde* atual = nullptr;
    for (std::string linha; std::getline(f, linha);) {
        if (linha.starts_with('@')) {
            std::istringstream palavras(linha.substr(1));
            std::string tipo, nome, direcao;
            palavras >> tipo >> nome >> direcao;
            // A map never moves its entries, so this pointer stays good while more grids are
            // added. A header that comes twice adds its numbers and rows to the same grid.
            atual = &moldes_[chave(tipo, nome, direcao)];
            for (int n; palavras >> n;) atual->numeros.push_back(n);
            // Kept by name alone: when two kinds share a name, the one read last stays.
            tipos_[nome] = tipo;
        } else if (linha.empty() || linha.starts_with('#')) {
            atual = nullptr;
        } else if (atual) {
            atual->linhas.push_back(linha);
        }
    }
}

const Molde* GuardaRoupa::procurar(std::string_view tipo, std::string_view nome,
                                   std::string_view direcao) const {
    const auto achado = moldes_.find(chave(tipo, nome, direcao));
    return achado == moldes_.end() ? nullptr : &achado->second;
}

const Molde& GuardaRoupa::achar(std::string_view tipo, std::string_view nome,
                                std::string_view direcao) const {
    if (const Molde* m = procurar(tipo, nome, direcao)) return *m;
    if (const Molde* m = procurar(tipo, nome, "down")) return *m;
    throw std::out_of_range("no grid for " + chave(tipo, nome, direcao));
}

std::string_view GuardaRoupa::tipo_de(std::string_view nome) const {
    const auto achado = tipos_.find(nome);
    return achado == tipos_.end() ? std::string_view() : achado->second;
}
