// PetsGuildaServidor is the guild's creature, which fights beside its owner for half an hour. It strengthens
// him, draws monsters to itself, and has a life of its own, as large a share of his as its kind says.
//
// It lies in the record: `petGuilda` {id, desde, ate, hp, max, def}. Its life runs on in the live record and
// is stored with the next save.
#pragma once

#include <optional>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

struct GolpeNoPet {
    bool magico = false, elite = false;
    double fn = 1;  // how strong monsters are to him
};

class PetsGuildaServidor {
  public:
    explicit PetsGuildaServidor(Servidor& s) : s_(s) {}

    struct Provocacao {
        double raio = 0, ms = 0;  // px
    };
    std::optional<Provocacao> provocacao(const Conexao::Ref& cx);  // while one is out
    // true: it died
    bool golpe(const Conexao::Ref& cx, double dano, double nivel, GolpeNoPet g = {});

    // Its life comes back for so many seconds, while its owner is in no fight. Test servers ask for it.
    void curar(const Conexao::Ref& cx, double dt, bool dono_em_luta);

    // What his game shows to others of who fights beside him: leaves out of `dados.l` what cannot be his.
    static bool companheiros(const Conexao::Ref& cx, const Valor& dados);

    Valor invocar(const Conexao::Ref& cx, const Valor& m);
    Valor ferir(const Conexao::Ref& cx, const Valor& m);
    Valor guardar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<PetsGuildaServidor> TIPOS[] = {{"pet:invocar", &PetsGuildaServidor::invocar},
                                                           {"pet:dano", &PetsGuildaServidor::ferir},
                                                           {"pet:guardar", &PetsGuildaServidor::guardar}};

  private:
    void acompanhar(const Conexao::Ref& cx);  // his strength is its own
    void avisar(const Conexao::Ref& cx, double dano);
    Valor acabar(const Conexao::Ref& cx, bool morreu);

    Servidor& s_;
};
