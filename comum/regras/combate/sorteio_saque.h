// SorteioSaque rolls what one killed monster leaves, step by step. `RegrasCombate::saque` puts the steps in
// their order; nobody else needs them.
#pragma once

#include "comum/acaso.h"
#include "comum/regras/combate/regras_combate.h"

class SorteioSaque {
  public:
    SorteioSaque(const Valor& morte, const RegrasCombate::Saque& como, Acaso& acaso);
    Valor tudo();

    static double taxa(const Valor& drops);  // how generous the whole game is

  private:
    // Stones, potions, pouches, money (saque.cpp).
    void pedras_melhoria();
    void pedra_cambiante();
    void pocoes();
    void pedras_chance();
    void material_chefe();
    void bolsas(std::string_view bolsa);
    void material_proprio();
    void mats_kill();
    double moedas();

    // What the creature itself leaves (criaturas.cpp).
    void linhas_de_material();
    void criatura();
    void arma();
    void da_tabela();
    void por_palavras();
    void rolar(const Valor& linha);
    void da_familia();
    void equipamento_elite(double chance, bool tambem_antigos);
    std::string palavra_de(const std::vector<std::string>& pedacos);

    void dar(std::string_view id, double q, const char* de, const Valor& mais = {});
    bool sorte(double chance) { return chance > 0 && acaso_() < chance; }
    double entre(const Valor& de_ate);  // a whole number
    const Valor& um_de(const Valor& lista) { return lista[acaso_.qual(lista.tamanho())]; }

    const Valor game_, itens_;
    const Valor& drops_;
    const Valor morte_, t_;
    const RegrasCombate::Saque& como_;
    Acaso& acaso_;
    const bool elite_;                 // itself, or by its kind
    const bool marcada_;               // met as an elite
    double masmorra_ = 1, bonus_ = 1;  // factors
    const double taxa_;
    Valor saiu_ = lista();
};
