// Duelo lets two heroes of a level fight each other in plain gear until one falls, by the rules that the server
// rolls players' blows with. Both walk up as far as they must, use what their class is good at, and heal
// themselves; neither runs away, drinks or has friends.
#pragma once

#include <string>
#include <vector>

#include "comum/acaso.h"
#include "motor/valores/valor.h"

class Duelista {
  public:
    Duelista(const Valor& classe, const Valor& spec, double nivel);

    const std::string& nome() const { return nome_; }
    // Did the first one win?
    static bool lutar(Duelista& a, Duelista& b, Acaso& acaso);

  private:
    struct Habilidade {
        Valor sk;
        double dano = 0;                // claimed by one use
        double cura = 0, escudo = 0;    // points
        double por_s = 0, dura_ms = 0;  // heals on, so long
        double mais_dano = 0, mais_vel = 0;
        Valor efeito;  // on the other
        double recarga = 0, custo = 0, preparo = 0, alcance = 0;
        double pronta = 0;
    };
    struct Estado {
        double vida = 0, escudo = 0, mana = 0, x = 0, livre = 0, golpe = 0;
        double parado = 0, preso = 0, lento = 0, medo = 0;      // until then
        double forca = 0, forca_ate = 0, vel = 0, vel_ate = 0;  // of buffs
        double regenera = 0, regenera_ate = 0, sangra_ate = 0, um_s = 0;
    };

    Habilidade ler(const Valor& sk) const;
    double vale(const Habilidade& h) const;
    void comecar(double x);
    void passo(Duelista& outro, double agora, Acaso& acaso);
    bool usar(Duelista& outro, double agora, double longe, Acaso& acaso);
    double bater(Duelista& outro, double dano, bool magico, double longe, Acaso& acaso);
    void sofrer(const Valor& efeito, double agora);
    void curar(double pontos);

    std::string nome_;
    Valor ch_, st_;
    double vida_max_ = 1, ataque_ = 0, cadencia_ = 1000, alcance_ = 0;
    bool magico_ = false;
    std::vector<Habilidade> barra_;
    Estado e_;
};
