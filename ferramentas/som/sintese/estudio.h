// The sound workshop itself: its texts read and checked, ready to play any track or effect of the game.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ferramentas/som/sintese/efeitos.h"
#include "ferramentas/som/sintese/partitura.h"
#include "motor/arquivos/onda.h"

class Estudio {
  public:
    // Reads instrumentos.txt, efeitos.txt and partituras/ in the folder. Throws std::runtime_error with every
    // text that has a mistake, one a line.
    explicit Estudio(const std::string& pasta);

    const std::vector<Efeito>& efeitos() const { return efeitos_; }
    const std::map<std::string, Partitura>& partituras() const { return partituras_; }
    // Scores that are tracks of their own: neither short cues nor later pieces of a suite.
    std::vector<std::string> faixas() const;

    Onda gravar_faixa(const std::string& id) const;
    Onda gravar_efeito(const Efeito& efeito, int tomada) const;

    // Where a sound lies in the game package.
    static std::string arquivo_da_faixa(const std::string& id) { return "assets/musica/" + id + ".ogg"; }
    static std::string arquivo_do_efeito(const std::string& id, int tomada) {
        return "assets/som/" + id + "_" + std::to_string(tomada + 1) + ".ogg";
    }

  private:
    Orquestra orquestra_;
    std::map<std::string, Partitura> partituras_;
    std::vector<Efeito> efeitos_;
};

Onda para_onda(const Estereo& som, bool mono = false);
