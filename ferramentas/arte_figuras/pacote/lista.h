// Everybody in the game: reads the lists that a person edits and says how each figure is drawn.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/arte_figuras/pacote/folha.h"

class Lista {
  public:
    // Throws std::runtime_error naming file and line when a recipe means nothing.
    explicit Lista(const std::string& pasta);
    // The orders draw with this list's wardrobe, so it stays where it is.
    Lista(const Lista&) = delete;
    Lista& operator=(const Lista&) = delete;

    const std::vector<Pedido>& pedidos() const { return pedidos_; }

  private:
    struct Linha {
        std::string chave, papel, nome, receita;
    };
    // Calls f(line) for each line "key @role | name | recipe".
    template <class F>
    void ler(const std::string& arquivo, F f);

    void por_pessoa(std::string id, const Linha& linha, bool heroi);
    void por_monstro(std::string id, const Linha& linha);

    std::string pasta_;
    GuardaRoupa roupas_;
    Poses poses_;
    std::vector<Pedido> pedidos_;
};
