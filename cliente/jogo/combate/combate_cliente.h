// CombateCliente works out what the hero's hits do, and lets him strike by himself: he walks up to the
// monster that the player has chosen, stops where he reaches it, and goes on until it lies there. Each hit
// gives the damage that landed, 0 for none.
//
//   if (jogo.combate->hit_mob(m, raw, {.magico = true, .cor = "#c58cf0"})) …
#pragma once

#include <functional>

#include "cliente/jogo/combate/golpe.h"

class Jogo;

class CombateCliente : public No {
  public:
    explicit CombateCliente(Jogo& jogo);

    // A hit with all that it depends on.
    double hit_mob(const Alvo& m, double raw, const Golpe& g = {});
    // One that ignores level, critical chance and the factors of the class.
    double dano_sem_desvio(const Alvo& m, double raw, Cor cor = BRANCO);
    // Just that much: a blow thrown back.
    double dano_direto(const Alvo& m, double dano, Cor cor = BRANCO);
    double mob_mdef(const Mob& m) const;

    // --- the basic attack (ataque.cpp) ---

    Valor AP() const;         // as the hero carries it, with his skin
    double vel_mult() const;  // how fast he strikes, 1 to 4: his attack pictures follow
    void atacar();            // once, when his hands are free
    // Stops, turns that way and strikes; for who steers while he fights.
    void parada_golpe(Vec2 rumo);
    bool golpeando() const;
    double alcance_perto() const;
    double alcance_auto(const Alvo& m) const;
    // Flies a shot of that attack.
    void bolha(const Valor& ap, const Alvo& m, std::function<void()> ao_acertar,
               std::function<Vec2()> mao = {});

    // A press on it. Not to be followed: a skill chose it.
    void tocar_monstro(const Alvo& m, bool seguir = true);
    void atacar_mais_proximo();         // again: the next one
    void limpar_alvo();

    Alvo auto_alvo;          // whom he strikes by himself
    Alvo ultimo_golpe_alvo;  // whom he hit last, clones aside
    double ultimo_golpe = 0;

    void ao_quadro(double dt) override;

  private:
    void mostrar(const Alvo& m, double dano, Cor cor, bool critico) const;
    void sacudir(const Alvo& m) const;
    void acabar(const Alvo& m, bool dor);

    double velocidade(bool com_ultra) const;
    void animar_ataque(double recarga_ms);
    void de_perto(Vec2 de, Vec2 rumo, double dano);
    void de_longe(const Valor& ap, double dano);
    void atirar_em_jogador(const Valor& ap, const std::string& jid, double dano);
    void acertou_auto(const Alvo& m, double dano) const;

    Jogo& jogo_;
    Vec2 desviar(Vec2 rumo);
    // How near he has come to whom he follows, and since when no nearer.
    struct Perseguicao {
        Alvo quem;
        std::string jogador;
        double menor = 0;
        Monotonico desde;
        double lado = 1;
    };
    Perseguicao perseguindo_;
    bool sem_seguir_ = false;
    double pronto_em_ = 0, tiro_em_ = 0;
};
