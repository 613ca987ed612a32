// Premios is what a kill brings: things, coins, experience; for the killer and for his party near by.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "servidor/jogo/social/social_servidor.h"
#include "servidor/rede/conexao.h"

// One monster that was killed.
struct Morte {
    std::string id;
    Valor tipo;  // as `RegrasCombate::tipo` gives it
    bool sem_drop = false;  // a quest's elite
    bool missao = false;    // in the dungeon of a quest
};

class Premios {
  public:
    explicit Premios(Servidor& s) : s_(s) {}

    // Everything for a whole batch, in one change of the killer.
    void dar(const Conexao::Ref& cx, const std::vector<Morte>& mortes);

    struct Perto {
        double mult = 1;  // of the experience
        std::vector<Conexao::Ref> outros;
    };
    Perto grupo_perto(const Conexao::Ref& cx);

  private:
    // Whose the next thing is.
    struct Dono {
        std::string modo = "ultimo";
        std::function<Conexao::Ref()> proximo;
    };
    struct DeOutro {
        Conexao::Ref cx;
        Valor itens = lista();
        double bronze = 0;
    };
    Dono dono_do_saque(const Conexao::Ref& cx, const Perto& perto);
    Valor uma(const Conexao::Ref& cx, const Valor& ch, const Morte& m, double mult, const Dono& dono,
              std::vector<DeOutro>& de_outros, double& para_o_grupo);
    Valor marcos(const Valor& ch, const Valor& t, double antes);
    void dar_aos_outros(const Conexao::Ref& cx, const Dono& dono, const std::vector<DeOutro>& de_outros);
    void dar_ao_grupo(const Conexao::Ref& cx, const Perto& perto, const std::vector<Morte>& mortes,
                      double xp);

    Servidor& s_;
};
