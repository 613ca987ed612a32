// Chegadas notices when a hero reaches a place that one of its quests sends it to. Whether that counts is for
// the quests to say.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "motor/tempo/relogio.h"
#include "servidor/rede/conexao.h"

class Chegadas {
  public:
    // Reports something the character did: {t: "chegar", alvo}.
    std::function<void(const Conexao::Ref&, const Valor& evento, const std::string& motivo)> contar;

    void chegou_ponto(const Conexao::Ref& cx);  // after every report of where it is

  private:
    struct Estado {
        Monotonico vez;                // of the last look
        std::set<std::string> feitas;  // told once on each connection
    };
};
