// Consumiveis is what a hero uses up out of his bag: pouches, potions, food, scrolls, stones of chance. Thing
// and effect go together, or neither does.
#pragma once

#include <map>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class Consumiveis {
  public:
    explicit Consumiveis(Servidor& s) : s_(s) {}

    Valor abrir_bolsa(const Conexao::Ref& cx, const Valor& m);  // "bolsa:abrir"
    Valor usar_pedra(const Conexao::Ref& cx, const Valor& m);
    Valor beber(const Conexao::Ref& cx, const Valor& m);
    Valor comer(const Conexao::Ref& cx, const Valor& m);
    Valor ler(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Consumiveis> TIPOS[] = {{"pedra:usar", &Consumiveis::usar_pedra},
                                                    {"pocao:usar", &Consumiveis::beber},
                                                    {"comida:usar", &Consumiveis::comer},
                                                    {"pergaminho:usar", &Consumiveis::ler}};

  private:
    struct Recargas {
        static constexpr bool DO_PERSONAGEM = true;
        std::map<std::string, double> ate;  // by potion
        void campos(auto&&) {}
    };
    Servidor& s_;
};
