// EscuridaoServidor is the dungeon where only light counts: what stands outside every light cannot be hurt.
// Light comes from the campfire and from the heroes, farther from who carries a torch; its boss eats of it,
// and while he has put it out altogether only a few sparks are left.
//
// The boss comes some times a day (UTC), at hours that the day itself draws, and stays until he falls or the
// next round begins. Ghorn at the campfire sells for fragments of Lycans.
#pragma once

#include <cstdint>
#include <vector>

#include "comum/regras/masmorras/regras_esc.h"
#include "servidor/jogo/monstros/mob.h"
#include "servidor/jogo/monstros/salas.h"
#include "servidor/rede/rotas.h"

class Servidor;

class EscuridaoServidor {
  public:
    explicit EscuridaoServidor(Servidor& s) : s_(s) {}

    // Does it stand in the dark? Then hits on it do not count. Null means the boss.
    bool apagado(const MobRef& alvo);
    int64_t rodada() const;  // whose boss is there now; 0: it is away until the next one
    void marcar_morto(int64_t rodada) { morta_ = rodada; }
    // Until then only these points give light.
    void iniciar_eclipse(double ini, double fim, const std::vector<Vec2>& pontos, double raio);

    void tick();  // each second

    Valor comprar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<EscuridaoServidor> TIPOS[] = {{"escuridao:comprar", &EscuridaoServidor::comprar}};

  private:
    struct Visitante {  // of one connection
        double luz_comida = 0;
        int64_t rodada = 0;  // that he was told of last, and when
        double dito_em = 0;
    };
    struct Eclipse {
        double ini = 0, fim = 0;
        std::vector<RegrasEsc::Luz> fagulhas;
    };
    // What shines near that place.
    std::vector<RegrasEsc::Luz> luzes(const SalaDeMasmorra& sala, double x, double y) const;
    void dizer(const Conexao::Ref& cx, int64_t viva);

    Servidor& s_;
    Eclipse eclipse_;
    int64_t morta_ = 0;  // the last round whose boss fell
};
