// Efeitos knows the pictures of effects by their names. The effects index says which picture a name stands
// for; unknown names are skipped. Fx plays them (habilidades/fx.h), Voo lets them fly.
//
//   const std::vector<Textura> quadros = Efeitos::validos(sk["effectFrames"]);
//   Efeitos::barra_lancar(jogo, 1200);
//   Efeitos::chegar(jogo, navio);
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/sprite.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Jogo;

class Efeitos {
  public:
    // --- pictures by name ---
    static std::string caminho(std::string_view nome);        // "" when the index lacks it
    static Textura textura(std::string_view nome);            // … or a path of the package
    static std::vector<Textura> validos(const Valor& nomes);  // those that exist, in order
    // A moving picture of `assets_catalog.effects`, cut once for all; null when there is none.
    static std::shared_ptr<const Quadros> folha(std::string_view chave);

    // --- what many rooms show ---
    // Under the hero, full after `ms`.
    static void barra_lancar(Jogo& jogo, double ms, Cor cor = "#8cc2ff");
    // Where the hero's casting hand is, in the world.
    static std::optional<Vec2> ponto_mao(Jogo& jogo, const Valor& habilidade = {});
    static Vec2 mao_ou(Jogo& jogo, Vec2 reserva, const Valor& habilidade = {}) {
        return ponto_mao(jogo, habilidade).value_or(reserva);
    }

    // --- portals: vehicles and ships come and go through them ---
    static void chegar(Jogo& jogo, Visual& quem, double portal = 1.6);  // grows out of one where it stands
    // It shrinks into one, and is freed.
    static void partir(Jogo& jogo, Visual& quem, double portal = 1.6, double segundos = 0.9);
};
