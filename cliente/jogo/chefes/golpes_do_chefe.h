// GolpesDoChefe plays what a boss does, as the server has announced it: each kind of ability is a function
// here, and the table `bosses` says how it is set. What is drawn by lot comes out of the seed that the server
// sent, in a fixed order, so that all players see the same dangers at the same places. Pictures and shakes
// never draw from it.
//
// It lives as long as the boss fights: when it is freed, every danger, shot to come, helper and spell goes
// with it.
//
// A new kind: a function that takes a Feito, and a line in `FEITOS` (golpes_do_chefe.cpp).
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "cliente/jogo/chefes/dominio.h"
#include "cliente/jogo/chefes/lacaios.h"
#include "cliente/jogo/chefes/olhar.h"
#include "cliente/jogo/chefes/perigos.h"

class GolpesDoChefe : public No {
  public:
    explicit GolpesDoChefe(Chefe& c);

    void usar(const Valor& acao);  // "chefe:acao"
    void ao_sair() override;

    struct Tiro {
        double tiles = 0;  // how far; 0: as its record says
        bool magico = false;
        double ang = 0;  // beside the mark
    };
    // `h` says how it flies and looks; it hits only the hero, at the height of his chest.
    void atirar(Vec2 de, Vec2 para, const Valor& h, Tiro t);

    Dominio& dominio;
    Lacaios& lacaios;

    // One deed while it is played.
    struct Feito {
        Valor h, acao;
        bool fase2 = false;
        Sementeira& sorte;                                         // only until the function returns
        Vec2 la;                                                   // whom it aimed at
        std::shared_ptr<bool> ja = std::make_shared<bool>(false);  // it has struck the hero: once is enough

        double n(const char* k, double padrao = 0) const { return h[k].real(padrao); }
        double ou(const char* k, double padrao) const { return JS::ou(h[k], padrao); }
        double na_fase(const char* k, const char* k2) const { return fase2 ? JS::ou(h[k2], n(k)) : n(k); }
        std::string_view efeito() const { return h["efeito"].vista(); }
        double rumo(Vec2 de) const { return (la - de).angulo(); }
    };

  private:
    struct Habilidade;
    static const Habilidade* achar(std::string_view tipo);
    void basico(Vec2 la);
    void preparar(const std::string& nome, double ms);
    void em(double ms, std::function<void()> f) { depois(ms / 1000, std::move(f)); }
    // A place that strikes after its warning: first the hero, then `depois` shows it.
    void area(const Feito& f, const Mira& m, bool magico, std::function<void()> depois);
    std::vector<Mira> areas(const Feito& f) const;
    void ferir(const Valor& h, bool magico) const;
    void rastro(std::string_view efeito, Vec2 de, double ang, double longe, int quantos, double ms) const;

    void marcar(const Valor& h, const Mira& m, bool fere);
    void ficar(const Valor& h, const Mira& m);

    void marcas(const Feito& f);
    void leque(const Feito& f);
    void investida(const Feito& f);
    void eclipse(const Feito& f);
    void nova(const Feito& f);
    void cruz(const Feito& f);
    void cone(const Feito& f);
    void projetil_lento(const Feito& f);
    void terremoto(const Feito& f);
    void avalanche(const Feito& f);
    void onda(const Feito& f);
    void tinta(const Feito& f);
    void pesadelo(const Feito& f);
    void cortes(const Feito& f);
    void ajudantes(const Feito& f);
    void ilusoes(const Feito& f);
    void empurrao(const Feito& f);
    void redemoinho(const Feito& f);
    void inverter(const Feito& f);

    Chefe& c_;
    Ref<Perigos> perigos_;
    Ref<Olhar> olhar_;
};
