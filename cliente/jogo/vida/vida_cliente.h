// VidaCliente is the hero's life: what hurts it, what heals it, what the server hears of it.
//
//   jogo.vida->curar(0.05 * max_hp);
//   void antes_de_morrer() override { if (caiu() && …) jogo.vida->salvar("bkImortal", 0.2 * max_hp); }
//
// Every change of life or mana that is made in a frame is found at its end and reported. What the server
// knows already is noted in `estado().vs` (`ign`, `ignM`) and left out. Reports and casts are numbered, and
// the server's word tells which one it heard last: what it has not heard of yet is taken off that word.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/combate/golpe.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class VidaCliente : public No {
  public:
    explicit VidaCliente(Jogo& jogo);

    void ferir(const Ferida& f);
    // One that the server rolled {id, dano, esquivou, bloqueou, aparou, verdadeiro, de, nome}; it hears what
    // became of it.
    void golpe(const Valor& d);
    // What his life gained; at most up to full. Nothing while he lies dead. His received-healing bonus comes
    // on top by itself. `quieto`: no number.
    double curar(double quanto, bool quieto = false);
    // Something like a shield has held back so much of the hit that is being taken.
    void absorveu(double quanto) { absorvido_ += quanto; }
    void mostrar_cura(double quanto) const;  // the number alone, of a heal that the server has given
    // The price of a skill: no hit, no reduction. It leaves at least `piso`.
    void gastar_vida(double quanto, double piso = 1);
    // The mana of a cast, which the server takes as well when it hears of it under this number.
    double pagar(double mana);
    // Out of `antes_de_morrer`: he stands up again with that much. `licenca` is the kind of the passive or
    // talent that allows it; the server looks it up and does the same.
    void salvar(std::string_view licenca, double vida);

    bool morto = false;
    // He stands up again, and the server has not said yes yet.
    bool levantando() const;
    Alvo atacante;  // of the hit that is being taken, when a monster did it
    double ultimo_dano = 0;
    // No hit, no blow within the last so many ms.
    bool em_paz(double ms = 5000) const;
    Sinal<> mudou;  // life, mana or shield

    // The server has changed them itself: not reported again.
    void do_servidor(double hp, double mana);
    void morrer(const std::string& causa);  // by what players read
    void renascer();
    void levantar();              // where he lies: the server has raised him
    Vec2 ponto_renascer() const;  // in the nearest town

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Medida {
        double hp = 0, mana = 0;
    };
    void acertar(const Medida& diz);
    void vida_do_servidor(const Valor& d);
    void recusa(const Valor& d);
    void doer();
    void tirar_ruins();
    void medir();
    void relatar();
    double numerar(double hp, double mana);
    Tarefa<void> acordar();
    Tarefa<void> pedir_renascer();
    void texto(double acima, std::string_view t, Cor cor) const;

    Jogo& jogo_;
    std::optional<Medida> antes_;  // when it was measured last
    // What has been sent, and what it makes of the server's word on life and mana.
    struct Dito {
        double n = 0, hp = 0, mana = 0;
    };
    std::vector<Dito> a_caminho_;
    double ditos_ = 0;
    double dano_ = 0, cura_ = 0, mana_gasta_ = 0, mana_ganha_ = 0;
    std::vector<std::string> salvo_por_;
    double absorvido_ = 0, tirou_ = 0;  // of the hit that is being taken; it may take more than he had left
    double relatado_em_ = 0, protegido_ate_ = 0, renascendo_ate_ = 0, doeu_em_ = 0;
    double mana_do_dano_ = 0, mostrou_mana_em_ = 0;
    std::shared_ptr<const void> caido_;  // he cannot walk
};
