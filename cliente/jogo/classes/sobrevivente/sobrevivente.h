// Sobrevivente is the survivor: a crossbow, traps on the ground, and patience. Whoever waits in ambush hits
// harder with his next bolt, basic attack or skill.
#pragma once

#include "cliente/jogo/classes/kit.h"

class Sobrevivente : public Kit {
  public:
    explicit Sobrevivente(Jogo& j);

    bool ataque_longe(const Valor& ataque, const Alvo& m, double dano) override;
    void depois_do_golpe() override;
    void morreu_monstro(const Alvo& m, const Valor& saque) override;
    void golpe_isca(const Valor& m) override;
    void ao_quadro(double dt) override;
    double ao_bater(const Uso& u, const Alvo& m, Golpe& g) override;

  private:
    // --- ambush and hiding ---
    void armar_tocaia(double mais = 0);
    double usar_tocaia();  // what the next bolt deals: 1 without an ambush
    void esconder(double ms, double cura_por_s, const Uso& u);
    Tarefa<void> descansar(double ate, double cura_por_s);
    void revelar();
    // --- bolts (virotes.cpp) ---
    struct Tiro {
        Vec2 onde;
        double ang = 0, mult = 0;
        explicit operator bool() const { return mult > 0; }
    };
    Tarefa<Tiro> atirar(Alvo m, std::string parte, double vel);
    Tarefa<void> virote(Alvo m, double dano, bool segundo);
    Tarefa<void> pesado(Uso u);
    Tarefa<void> pesado_com(Uso u, double fator);
    Tarefa<void> explosivo(Uso u);
    void estourar(const Uso& u, const Alvo& certo, Vec2 onde, double fator, bool forte);
    Tarefa<void> rombudo(Uso u);
    Tarefa<void> ricochete(Uso u, Vec2 de, Alvo m);
    void bater_rombudo(const Uso& u, const Alvo& m, double fator);
    Tarefa<void> perfurante(Uso u);
    Tarefa<void> saraivada(Uso u);
    void cair_virotes(const Uso& u, Vec2 onde, double raio, int onda, double queda);
    // --- on the ground (armadilhas.cpp) ---
    struct Arma {
        Vec2 onde;
        bool fora = false;   // has to make room
        bool aceso = false;  // its fuse burns: another one went off beside it
    };
    struct Feitio {
        double arma_ms, dura_ms, gatilho;
        bool conta = true, campo = false;
        double raio = 0;  // of a mine
        double escala = 1;
    };
    static Feitio feitio(const Uso& u);
    std::shared_ptr<Arma> nova(Vec2 onde, const Feitio& f);
    void prender(const Alvo& m, double ms);
    void marcar_presa(const Alvo& m);  // what a trap has caught is easier to hurt
    Tarefa<void> arremessar(std::string parte, Vec2 para, double ms, double escala = 1);
    Tarefa<void> dentes(Uso u);
    Tarefa<void> mordida(Uso u, Vec2 onde, Feitio f);
    Tarefa<void> mina(Uso u);
    Tarefa<void> panela(Uso u, Vec2 onde, Feitio f);
    Tarefa<void> chao_em_fogo(Uso u, Vec2 onde, double raio);
    Tarefa<void> campo(Uso u);
    Tarefa<void> lancar_mina(Uso u, Vec2 onde, Feitio f, double atraso);
    Tarefa<void> rede(Uso u);
    Tarefa<void> espantalho(Uso u);
    void marcar_atraidos(Vec2 onde, double raio, double ms) const;
    // --- away from here ---
    Tarefa<void> rolamento(Uso u);
    Tarefa<void> esconderijo(Uso u);
    void poeira(Vec2 onde, double raio) const;
    void explosao(Vec2 onde, double raio, bool forte) const;

    std::vector<std::weak_ptr<Arma>> armas_, campo_;  // traps, and mines of a field; oldest first
    std::vector<int> espantalhos_;                    // that stand, oldest first
    int espantalho_ = 0;
    double treme_ate_ = 0;  // somebody tears at it
    double tocaia_ = 0.5, escondido_ate_ = 0, ultimo_em_ = 0;
    Uso escondido_com_;  // false: the last resort, which gives no ambush
};
