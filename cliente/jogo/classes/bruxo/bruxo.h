// Bruxo is the warlock: souls that he gathers and spends, agony that keeps hurting, and beings that fight for
// him by contract.
#pragma once

#include "cliente/jogo/classes/bruxo/servos.h"
#include "cliente/jogo/classes/kit.h"

class Bruxo : public Kit {
  public:
    explicit Bruxo(Jogo& j);

    bool antes_de_usar(const Valor& sk) override;
    void ao_acertar_auto(const Alvo& m, double dano) override;
    double mult_dot(const Alvo& m, std::string_view efeito, bool magico) override;
    double reduzir(double dano, const Ferida& f) override;
    void antes_de_morrer() override;
    void morreu_monstro(const Alvo& m, const Valor& saque) override;
    void ao_quadro(double dt) override;
    double ao_bater(const Uso& u, const Alvo& m, Golpe& g) override;
    void acertou(const Uso& u, const Alvo& m, double dano, const Golpe& g) override;

  private:
    // --- what several skills do ---
    double curar(double vida);  // what was too much
    void dar_mana(double parte);
    void agonia(const Alvo& m, double n, double ms);
    void mandinga(const Alvo& m, double ms);
    void queimar(const Alvo& m, double n, double ms);       // keeps the fire going; does not pile it up
    void passar_adiante(const Alvo& de, const Alvo& para);  // a bolt, to be seen only
    double senhor() const;                                  // what his corruption adds to what bursts
    void conjura(Vec2 onde, bool sangue = false);
    // Others around it, in the mirror's order: curses do not choose whom they jump to.
    std::vector<Alvo> vizinhos(const Alvo& m, double raio_m, double quantos) const;
    // --- curses (maldicoes.cpp) ---
    Tarefa<void> seta(Uso u);
    Tarefa<void> fendida(Uso u, Vec2 de, Alvo m);
    double acertar_seta(const Uso& u, const Alvo& m, double fator);
    Tarefa<void> maldicao(Uso u);
    Tarefa<void> pacto(Uso u);
    Tarefa<void> marca(Uso u);
    Tarefa<void> ruina(Uso u, Alvo m);
    // --- bonds (lacos.cpp) ---
    Tarefa<void> dreno(Uso u);
    Tarefa<void> grilhoes(Uso u);
    Tarefa<void> uivo(Uso u);
    // --- places (lugares.cpp) ---
    Tarefa<void> circulo(Uso u);
    Tarefa<void> zona(Uso u, Vec2 onde, double raio, double ms, double fator);
    Tarefa<void> colheita(Uso u);
    Tarefa<void> alma(Uso u, Alvo m, Vec2 de, double fator, double atraso);
    std::function<void(Vec2)> rastro(const Uso& u, const Alvo& m, double fator);  // of a soul on its way
    Tarefa<void> troca(Uso u);
    Tarefa<void> eclipse(Uso u);
    Tarefa<void> noite(Uso u, Vec2 onde, double raio, double ms);
    // --- beings (servos.cpp) ---
    Tarefa<void> servo(Uso u);
    Tarefa<void> fogo(Uso u, Vec2 de, Alvo m);
    void levantar(Vec2 onde);
    Tarefa<void> garra(Ref<const Servo> de, Alvo m, double fator);

    Recurso almas_;
    Ref<Diabrete> diabrete_;
    std::vector<Ref<Esqueleto>> mortos_;
    double penhora_em_ = 0;
    int dreno_ = 0, marcas_ = 0;
};
