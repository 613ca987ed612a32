// Still to be built; until then it changes nothing and forbids nothing.
//
// ChefesServidor keeps the ledger of each boss fight, and pays what it brings.
#pragma once

#include <memory>
#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class ChefesServidor {
  public:
    explicit ChefesServidor(Servidor& s) : s_(s) {}

    // One entry {id, d, g, c} of a batch of hits on a boss; why it did not count, or "".
    std::string golpe(const Conexao::Ref& /*cx*/, const Valor& /*entrada*/, double /*max*/) { return {}; }
    // One fight with one boss on one map. Whoever holds it keeps it from being forgotten.
    struct Luta {
        std::string chefe, mapa;
        double hp = 0, max = 0, ataque = 0, fim_em = 0;
        bool fim = false;
        int64_t rodada = 0;  // of the dark dungeon
        size_t quem_luta = 0;
    };
    using LutaRef = std::shared_ptr<Luta>;
    // Opened when there is none; `nova` drops the old one first. Null for an unknown boss.
    LutaRef luta_de(const std::string& /*mapa*/, const std::string& /*chefe*/, bool /*nova*/ = false) {
        return {};
    }
    void recomecar(const LutaRef& /*luta*/) {}  // whole again, and nobody has taken part
    void curar(const LutaRef& /*luta*/, double /*n*/) {}
    void cura_no_mapa(const Conexao::Ref& /*cx*/, double /*n*/) {}  // healing counts as taking part
    void entregar_saque(const Conexao::Ref& /*cx*/) {}              // loot that found no room before

    void tick_grupo() {}  // each second
    void limpar() {}      // each minute
    void esquecer() {}    // tables were published
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
