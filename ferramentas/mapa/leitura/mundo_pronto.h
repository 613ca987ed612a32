// MundoPronto reads the finished world from a game package, as the game does: for looking at it and for
// checks.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "ferramentas/mapa/mundo/grade.h"
#include "motor/valores/valor.h"

class MundoPronto {
  public:
    explicit MundoPronto(std::string pacote);  // throws std::runtime_error when there is no world

    int largura() const { return largura_; }  // in tiles
    int altura() const { return altura_; }
    const Valor& indice() const { return indice_; }

    struct Pedaco {
        int x0 = 0, y0 = 0;
        std::array<std::vector<int32_t>, 5> camadas;  // G, G2, D, R1, R2
        std::string fechado, barco, agua, sem_portal, biomas;
        Valor bruto;
    };
    // nullptr where the map lists none.
    const Pedaco* pedaco(int cx, int cy) const;
    int colunas() const { return colunas_; }
    int linhas() const { return linhas_; }

    // Of a tile; outside the map everything is closed and dry.
    bool fechado(int tx, int ty) const;
    bool mar_aberto(int tx, int ty) const;
    bool agua(int tx, int ty) const;
    bool sem_portal(int tx, int ty) const;
    std::string regiao(int tx, int ty) const;
    std::string bioma(int tx, int ty) const;

    Valor tabela(const std::string& nome) const;   // dados/<nome>.json
    Valor json(const std::string& caminho) const;  // any JSON file, packed or not
    const std::string& pacote() const { return pacote_; }

  private:
    const Pedaco* do_tile(int tx, int ty) const;

    std::string pacote_;
    Valor indice_;
    int largura_ = 0, altura_ = 0, colunas_ = 0, linhas_ = 0;
    std::vector<std::unique_ptr<Pedaco>> pedacos_;
};

