// Berserker fights by his rage: blows given and taken raise it, peace lets it fall. It makes him fast, and
// some of his skills burn it.
#pragma once

#include "cliente/jogo/classes/kit.h"

class Berserker : public Kit {
  public:
    explicit Berserker(Jogo& j);

    double mult_vel() override;
    double mult_dano(const Alvo& m, double raw, const Golpe& g) override;
    void ao_acertar_auto(const Alvo& m, double dano) override;
    double reduzir(double dano, const Ferida& f) override;
    void antes_de_morrer() override;
    void morreu_monstro(const Alvo& m, const Valor& saque) override;
    void ao_quadro(double dt) override;

  protected:
    double fator_do_kit(const Uso& u) const override;
    double ao_bater(const Uso& u, const Alvo& m, Golpe& g) override;
    void acertou(const Uso& u, const Alvo& m, double dano, const Golpe& g) override;

  private:
    // --- strikes at one (golpes.cpp) ---
    Tarefa<void> fendente(Uso u);
    Tarefa<void> rasgo(Uso u);
    Tarefa<void> talho(Uso u);
    Tarefa<void> arremesso(Uso u);
    // --- himself (gritos.cpp) ---
    Tarefa<void> brado(Uso u);
    Tarefa<void> furia(Uso u);
    Tarefa<void> sede(Uso u);
    // --- over ground (saltos.cpp) ---
    Tarefa<void> salto(Uso u);
    Tarefa<void> fenda(Uso u);
    Tarefa<void> investida(Uso u);
    void trombada(const Uso& u, const Alvo& m, Vec2 rumo);
    // --- all around (giros.cpp) ---
    Tarefa<void> redemoinho(Uso u);
    Tarefa<void> massacre(Uso u);

    void ganho_uso(const Uso& u, double base) { colera_.mudar(base + u.soma("bkColeraMais", "n")); }
    void eco(size_t quantos);  // an area skill struck that many
    void golpe_da_sede();
    void brandir(Vec2 onde);  // turns there and swings the axe
    void virar(int i);        // down, left, up, right: as he spins
    void sangue(Vec2 onde, double escala = 1) const;
    void poeira(Vec2 onde, int quantas = 4, double longe = 34) const;
    void cortar(const Alvo& m, bool grande = false) const;

    Recurso colera_;
    double furia_ate_ = 0, furia_vel_ = 0, sede_ate_ = 0, giro_ate_ = 0;
    double dano_em_ = 0, sede_em_ = 0, sem_dor_em_ = 0, imortal_em_ = 0;  // not again before
};
