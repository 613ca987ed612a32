// Vibora is the viper: each of her touches leaves a charge of toxin, the charges hurt every second, and what
// she does next counts them.
#pragma once

#include "cliente/jogo/classes/kit.h"

class Vibora : public Kit {
  public:
    explicit Vibora(Jogo& j);

    void ao_acertar_auto(const Alvo& m, double dano) override;
    double reduzir(double dano, const Ferida& f) override;
    void depois_do_golpe() override;
    void morreu_monstro(const Alvo& m, const Valor& saque) override;
    double ao_bater(const Uso& u, const Alvo& m, Golpe& g) override;
    double controle_ms(double ms) const override;

  private:
    // --- toxin (vibora.cpp) ---
    double toxina(const Alvo& m) const;  // charges on it
    double teto(double outro = 0) const;
    void envenenar(const Alvo& m, double n, double outro_teto = 0);
    void envenenar(const Uso& u, const Alvo& m, double outro_teto = 0);
    void gastar(const Alvo& m);    // all of it
    Tarefa<void> corroer(Alvo m);  // hurts it every second, as long as there is any
    void mostrar(const Alvo& m);
    void golpe_de_garra(Vec2 onde, double escala = 1);
    void prender(const Alvo& m, double ms);
    // --- close (presas.cpp) ---
    Tarefa<void> garra(Uso u);
    Tarefa<void> bote(Uso u);
    Tarefa<void> presas(Uso u);
    Tarefa<void> abraco(Uso u);
    void enrolar(const Alvo& m, double ms, double escala);
    Tarefa<void> esquiva(Uso u);
    Tarefa<void> poca(Uso u, Vec2 onde);
    // --- far and around (pragas.cpp) ---
    Tarefa<void> nevoa(Uso u);
    Tarefa<void> cuspe(Uso u);
    Tarefa<void> corrosiva(Uso u);
    Tarefa<void> ninho(Uso u);
    Tarefa<void> escorpiao(Uso u, Vec2 ninho, double ang, bool rainha);
    Tarefa<void> contagio(Uso u);
    Tarefa<void> herdar(Vec2 de, Alvo m, double n);
    Tarefa<void> pular(Uso u, Vec2 de, Alvo m, double n);
    Tarefa<void> sangue_negro(Uso u);
    Tarefa<void> praga(Uso u);

    double imune_ate_ = 0, sangue_ate_ = 0, revida_em_ = 0, pele_em_ = 0;
    bool outro_lado_ = false;  // of the next scratch
};
