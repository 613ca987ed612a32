// Encomendas is the list of everything the workshop has to make for the game package: one order a file, drawn
// on all cores. Names that the game looks up without a path are entered in the tables `icons` and
// `fx_indice`.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones {

class Encomendas {
  public:
    using Fazer = std::function<std::string()>;  // gives the bytes of the file; may throw with the reason

    void arquivo(const std::string& caminho, Fazer fazer);
    void png(const std::string& caminho, std::function<Tela()> desenhar, int vezes = 1);
    // A picture with a name of its own.
    void icone(const std::string& nome, const std::string& caminho) { icones_[nome] = caminho; }
    void quadro(const std::string& nome, const std::string& caminho) { quadros_[nome] = caminho; }
    bool tem(const std::string& caminho) const { return pedidos_.contains(caminho); }
    size_t quantas() const { return pedidos_.size(); }

    // Makes everything, the tables too. The reasons why something could not be made; empty when all went
    // well.
    std::vector<std::string> entregar(const std::string& pasta) const;

  private:
    void tirar_velhos(const std::string& pasta) const;

    std::map<std::string, Fazer> pedidos_;
    std::map<std::string, std::string> icones_, quadros_;
};

// What each part of the workshop orders. The texts are read from ferramentas/arte_icones/receitas.
void pedir_interface(Encomendas& e);
void pedir_efeitos(Encomendas& e);
// Icons that the game's tables name: of things, skills and effects.
void pedir_icones(Encomendas& e, const std::string& pasta_de_dados);

// Lines of a recipe file, without comments and blank lines, cut at the first " = ".
struct Linha {
    std::string antes, depois;
};
std::vector<Linha> ler_receitas(const std::string& arquivo);

}  // namespace icones
