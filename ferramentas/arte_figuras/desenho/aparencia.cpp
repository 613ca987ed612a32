/*
 * Turns a line of words into the look of a monster: separar_peca splits each word into a name and
 * colours, and the first test in the chain that fits picks the field. A later word for the same
 * field replaces the earlier one, except that hats add up.
 */
#include "ferramentas/arte_figuras/desenho/aparencia.h"

#include <algorithm>
#include <array>
#include <sstream>
#include <stdexcept>

namespace {

constexpr std::array PARTES = {"pele",  "pano",   "enfeite", "ventre", "cabelo", "asa",
                               "olhos", "queixo", "capa",    "tanga",  "arma"};
constexpr std::array MARCAS_DA_PELE = {"pintas", "listras", "coberto"};

}  // namespace

Aparencia::Aparencia(std::string_view texto, const GuardaRoupa& roupas) {
    std::istringstream palavras{std::string(texto)};
    for (std::string palavra; palavras >> palavra;) {
        const Peca peca = separar_peca(palavra);
        // The size travels in the place of a colour too. A bare "tamanho" would therefore hand
        // "gold" to std::stod, which throws std::invalid_argument.
        const std::string cor = peca.cores.empty() ? "gold" : peca.cores[0];
        const std::string_view tipo = roupas.tipo_de(peca.nome);
        if (palavra == "1" || palavra == "2" || palavra == "3")
            grau = palavra[0] - '1';
        else if (peca.nome == "tamanho")
            tamanho = std::stod(cor);
        else if (std::ranges::find(PARTES, peca.nome) != PARTES.end())
            cores[peca.nome] = tinta(cor);
        else if (std::ranges::find(MARCAS_DA_PELE, peca.nome) != MARCAS_DA_PELE.end())
            pelagem[peca.nome] = tinta(cor);
        else if (peca.nome == "scarf")
            cachecol = tinta(cor);
        else if (peca.nome == "glasses")
            oculos = true;
        else if (tipo == "hat")
            chapeus.push_back(peca);
        else if (tipo == "held")
            objeto = peca;
        else
            throw std::invalid_argument("unknown word \"" + palavra + "\"");
    }
}
