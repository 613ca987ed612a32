// Luta plays one hero of a class, in plain gear of his level, against monsters of his own level, one after
// the other: how long it takes, and what it costs him. Everything is reckoned by the rules that the game
// plays by.
#pragma once

#include <queue>
#include <string>
#include <utility>
#include <vector>

#include "comum/acaso.h"
#include "comum/regras/habilidades/jeitos.h"
#include "motor/valores/valor.h"

struct Medida {
    double segundos = 0, dano_s = 0;  // of a fight
    double vida = 0, mana = 0;        // shares that a fight costs
    double horas_nivel = 0;           // until the next level, with ways and rests
};

class Luta {
  public:
    Luta(const Valor& classe, const Valor& spec, double nivel);
    // … against that very monster, wearing only these things (slot → id), and rested before each fight.
    Luta(const Valor& classe, const Valor& spec, double nivel, const Valor& monstro, const Valor& veste);

    // The best plain pieces that such a hero may wear.
    static Valor traje(const Valor& classe, const Valor& spec, double nivel);

    Medida medir(bool com_habilidades);
    Valor barra() const;  // the ids of the skills that he picks for it
    // What one use of each skill does to one monster, the blows that follow included.
    std::vector<std::pair<std::string, double>> por_uso() const;

  private:
    struct Habilidade {
        Valor sk;
        Jeito jeito;
        double numero, recarga, custo, preparo;  // one blow before armour; ms; mana; ms
        double pronta = 0;
    };
    struct Golpe {
        double quando, dano;
        bool fica;  // a companion's: it goes for the next monster
        bool operator<(const Golpe& o) const { return quando > o.quando; }
    };
    struct Efeito {
        double dano, velocidade, ate;
    };

    std::vector<Habilidade> abertas() const;
    void escolher_barra();
    double numero(const Valor& sk) const;
    double bater(double cru, bool magico) const;  // after armour
    double dot_por_s(const Jeito& j) const;
    double valor_de(const Habilidade& h) const;  // damage that one use adds
    void usar(Habilidade& h);
    double fator(double Efeito::*qual) const;
    void descansar();
    double acerto();  // no two blows are alike
    void uma_luta(bool com_habilidades);

    Valor ch_, spec_, st_, monstro_;
    double nivel_, basico_ = 0, cadencia_ = 1000, dura_ms_ = 0, golpe_do_monstro_ = 0, recurso_dps_ = 0;
    const ForcaDoRecurso* recurso_ = nullptr;
    bool sempre_descansa_ = true;
    std::vector<Habilidade> barra_;

    Acaso acaso_;  // the same for everybody
    double agora_ = 0, vida_ = 0, mana_ = 0;
    std::priority_queue<Golpe> golpes_;
    std::vector<Efeito> efeitos_;
};
