// LotesDeGolpes gathers what the hero does to monsters and tells the server in small batches: hits, effects,
// pushes, decoys, and whether he hides. It knows what has not been answered yet, so that the server's word
// about a monster's life and the hits that are still on their way fit together.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "cliente/jogo/monstros/mob.h"

class Jogo;

// A decoy of the hero's: how long one report keeps it, and how far (px) and how long it draws monsters.
enum class Isca { CLONE, URSO, ISCA, PET, ULT };
struct Chama {
    double ms = 1500, raio = 0, provoca_ms = 0;
};

class LotesDeGolpes {
  public:
    explicit LotesDeGolpes(Jogo& jogo) : jogo_(jogo) {}

    void golpe(const Mob& m, double dano);
    void empurrao(const Mob& m, Vec2 para, double ms);
    void isca(Isca tipo, Vec2 onde, Chama c);
    void isca_fim(Isca tipo);
    void enviar_golpes();
    void quadro(const std::vector<Alvo>& mobs);

    // What the hero did to it that the server had not counted when it answered that batch.
    double por_contar(std::string_view sid, int64_t lote);

  private:
    struct Entrada {
        Valor d;
        std::vector<double> g;
        Vec2 onde;
    };
    struct Pendente {
        int64_t lote = 0;
        double dano = 0, em = 0;
    };
    void efeitos(const std::vector<Alvo>& mobs, double agora);
    void eu(double agora);

    Jogo& jogo_;
    std::map<std::string, Entrada, std::less<>> fila_;
    std::vector<std::string> ordem_;  // in which monsters were hit
    std::map<std::string, std::vector<Pendente>, std::less<>> pendentes_;
    int64_t lote_ = 0;
    double enviado_em_ = 0, efeitos_em_ = 0;
    std::vector<Valor> efeitos_, empurroes_;
    std::map<Isca, double> iscas_;
    std::string dito_;  // of himself
};
