// Dados holds the game's tables: balance, items, classes, monsters, quests, the regions of the world. One
// JSON file of the package's folder "dados" is one table; both halves read the same.
//
//   const Valor espada = dados().obter("items")["items"]["ITM_ESPADA_v01"];
//
// An administrator may replace a table while the game runs. So ask for a table when you use it and keep
// neither the table nor a setting from it; what is worked out from tables is worked out again when `versao`
// has grown.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Dados {
  public:
    using Impressoes = std::map<std::string, std::string, std::less<>>;

    // Reads every table of the package anew.
    void carregar();

    // The live table; a new empty dictionary when there is none, never null.
    Valor obter(std::string_view nome) const;
    bool tem(std::string_view nome) const { return tabelas_.find(nome) != tabelas_.end(); }
    std::vector<std::string> nomes() const;
    void trocar(std::string_view nome, Valor tabela, const std::string& impressao = {});  // if known
    // Grows whenever a table is replaced.
    uint64_t versao() const { return versao_; }

    const Valor& motor() const { return motor_; }  // config/motor.json: settings of the machine, not the game
    const std::vector<std::string>& erros() const { return erros_; }  // files that could not be read

    // A table's fingerprint: MD5 of its JSON with sorted keys. Remembered until the table is replaced.
    std::string impressao(std::string_view nome);
    // The table as players may see it: without the list of administrators.
    Valor publica(std::string_view nome) const;

    // Has a thread take the fingerprints of all tables, before somebody needs them at once.
    Tarefa<void> tirar_impressoes();

  private:
    std::map<std::string, Valor, std::less<>> tabelas_;
    Impressoes impressoes_;
    std::set<std::string, std::less<>> do_pacote_;  // tables as the package has them, not fingerprinted yet
    Valor motor_ = dic();
    std::vector<std::string> erros_;
    uint64_t versao_ = 0;
};

// Loaded at the first use.
Dados& dados();
