// Arqueiro is the tamer: arrows, traps, and a spirit whose kind follows from what he did last. His hits mark
// prey, for falcons to take; a dragon of wind drives them apart.
#pragma once

#include "cliente/jogo/classes/arqueiro/espirito.h"
#include "cliente/jogo/classes/kit.h"

class Arqueiro : public Kit {
  public:
    explicit Arqueiro(Jogo& j);

    bool antes_de_usar(const Valor& sk) override;
    double alcance_longe(double metros) override;
    void ao_acertar_auto(const Alvo& m, double dano) override;
    double mult_golpe(const Alvo& m, double raw, const Golpe& g) override;
    double mult_continuo(const Alvo& m, double raw, bool magico) override;
    void apos_golpe(const Alvo& m) override;
    void morreu_monstro(const Alvo& m, const Valor& saque) override;

  private:
    // --- the spirit (arqueiro.cpp) ---
    Tarefa<void> evocar(Uso u);
    Tarefa<void> furia(Uso u);
    // This skill calls that kind next, and sends the one that is here.
    void chamar(const Uso& u, const char* tipo, bool avanca = true);
    Alvo presa() const;
    // --- arrows (flechas.cpp) ---
    Tarefa<void> flecha(Uso u);
    Tarefa<void> leque(Uso u);
    Tarefa<void> leque_acerta(Uso u, Alvo m, double espera);
    Tarefa<void> tempestade(Uso u);
    Tarefa<void> falcoes(Uso u);
    Tarefa<void> um_falcao(Uso u, Alvo m, double vezes, double espera);
    bool marcada_por_perto(const Uso& u) const;
    // --- ground (chao.cpp) ---
    Tarefa<void> salto(Uso u);
    Tarefa<void> armadilha(Uso u, Vec2 onde, double raw);
    Tarefa<void> chuva(Uso u);
    Tarefa<void> dragao(Uso u);
    void batida(const Uso& u, Vec2 onde, double raio, double raw);

    std::string proximo_;  // "lobo", "aranha", "javali"
    Ref<Espirito> espirito_;
    double duplo_ate_ = 0;
    struct {
        double ate = 0, alcance = 0, dano = 1;
        Efeito sangra, lento;
    } tempestade_;
    struct {
        double ate = 0, metros = 0;
    } mola_;
    struct {
        double ate = 0;
        Efeito mata;
    } dragao_;
};
