// Cardumes draws the schools of fish near the hero: shadows and waves on the water, a fish that jumps now and
// then, and close by what the place is called and who lives there.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/atores/letreiro.h"
#include "motor/palco/no.h"
#include "motor/tempo/relogio.h"

class Jogo;

class Cardumes : public No {
  public:
    explicit Cardumes(Jogo& jogo) : jogo_(jogo) {}
    ~Cardumes() override;

    void arrumar(const std::vector<Valor>& lista);  // a few times a second
    static Vec2 meio(const Valor& spot);            // where in the world it lies
    void saltar(const Valor& especie, Vec2 onde, double escala = 1) const;

  private:
    struct Cardume {
        std::string assinatura;  // place and phase: another one is drawn anew
        Ref<Visual> agua;
        Ref<Letreiro> nome;
        Monotonico salta_em;
        void tirar() const;
    };
    Cardume novo(const Valor& spot) const;
    void escrever_nome(Letreiro& l, const Valor& spot) const;
    void por_a_vista(Letreiro& l, const Valor& spot) const;
    void pular(Cardume& c, const Valor& spot) const;

    Jogo& jogo_;
    std::map<std::string, Cardume> cardumes_;
};
