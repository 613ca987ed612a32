// Tentativas counts what an address tried lately: logins, new accounts, guest entries.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "motor/tempo/relogio.h"

class Tentativas {
  public:
    // Fewer than `maximo` attempts in the last `janela_ms`? Counts nothing.
    bool tem_vaga(const std::string& chave, double maximo, double janela_ms);
    void gastar_vaga(const std::string& chave);
    // Both at once; a refused attempt is not counted.
    bool permitido(const std::string& chave, double maximo, double janela_ms);

  private:
    void esquecer_velhas();
    std::unordered_map<std::string, std::vector<Monotonico>> tentativas_;
    size_t limpar_em_ = 1024;
};
