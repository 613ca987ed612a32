// Mago is the arcanist: fire that fuses, ice that stops, lightning that gossips, and illusions that fight,
// explode or turn into light. Portals and leaps take him elsewhere.
#pragma once

#include "cliente/jogo/classes/kit.h"
#include "cliente/jogo/classes/mago/ilusao.h"

class Mago : public Kit {
  public:
    explicit Mago(Jogo& j);

    std::vector<Ilusao*> ilusoes() const;  // oldest first
    // Null while he is dead, or with the gravity well on his bar. The oldest makes room.
    Ilusao* criar_ilusao(const Ilusao::Feitio& f = {});

    bool antes_de_usar(const Valor& sk) override;
    double mult_dano(const Alvo& m, double raw, const Golpe& g) override;
    double mult_continuo(const Alvo& m, double raw, bool magico) override;
    void ao_quadro(double dt) override;

  private:
    // --- illusions (ilusoes.cpp) ---
    Tarefa<void> sosia(Uso u);
    Uso arte() const;  // whose numbers hold for all of them
    void absorver();
    void barreira_mental(double parte, double ms);
    bool poco_na_barra() const;
    void aura();
    void mandinga(const Alvo& m, double ms);  // one on top of the other lasts longer
    bool em_batalha() const;
    bool sem_quem_correr(const Valor& sk) const;
    // --- one target (alvos.cpp) ---
    Tarefa<void> bola_fogo(Uso u);
    Tarefa<void> esfera_gelo(Uso u);
    Tarefa<void> nevasca(Uso u, Vec2 onde, double raw);
    Tarefa<void> relampago(Uso u);
    // --- places (areas.cpp) ---
    Tarefa<void> destruicao(Uso u);
    Tarefa<void> explodir(Uso u, Vec2 onde, double fator);
    Tarefa<void> cometa(Uso u);
    Tarefa<void> poco(Uso u);
    void puxao(const Uso& u, Vec2 onde, double raio, double raw);
    // --- waves (ondas.cpp) ---
    Tarefa<void> genio(Uso u);
    Tarefa<void> anel_de_fogo(Uso u, double raw);
    Tarefa<void> onda(Uso u);
    // --- ways (caminhos.cpp) ---
    Tarefa<void> teleporte(Uso u);
    Tarefa<void> troca(Uso u);
    Tarefa<void> portais(Uso u);
    struct Portal;
    bool atravessar(const Uso& u, Portal& de, const Portal& para);
    void fechar_portais(const Uso& u, const Portal* ps);
    double raw_de(const Uso& u, const Efeito& t) const;  // of a talent with numbers of its own

    std::vector<Ref<Ilusao>> ilusoes_;
    double batalha_em_ = 0, portais_ate_ = 0, aura_em_ = 0;
    int bolas_ = 0;
};
