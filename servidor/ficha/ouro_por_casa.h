// OuroPorCasa shares out the gold of one game, trial or boss: at most four heroes of an address get theirs. Friends of
// one house do; thirty guests of one player don't.
//
//   OuroPorCasa ouro;
//   for (const auto& quem : todos) if (ouro.cabe(quem.rede)) …     // rede: rede_de(cx->ip)
#pragma once

#include <map>
#include <string>

class OuroPorCasa {
  public:
    bool cabe(const std::string& rede) { return ++pagos_[rede] <= HEROIS; }

  private:
    static constexpr int HEROIS = 4;
    std::map<std::string, int> pagos_;
};
