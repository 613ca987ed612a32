// Efeitos plays short moving pictures in the world: a blow, a spell, a flying arrow, a portal. Frames are
// named; the effects index says which picture a name stands for, and unknown names are skipped.
//
//   Efeitos::tocar(jogo.mundo, p, quadros, 1.4, {.frameMs = 60, .follow = [&] { return …; }});
//   Efeitos::da_habilidade(jogo, skill, {.where = "target", .x = m.x, .y = m.y, .follow = …});
//   Efeitos::barra_lancar(jogo, 1200);
//
// Everything removes itself when it has played.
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

class Ator;
class Jogo;
class Mundo;

struct OpcoesDeEfeito {
    double frameMs = 70;
    int loops = 1;
    bool flipX = false;
    double alpha = 1;
    bool behind = false;                               // behind what stands at the same point …
    int frontFrames = 0;                               // … but not before so many pictures have shown
    std::optional<double> depth = {};                  // sorted at this line of the world instead
    std::function<std::optional<Vec2>()> follow = {};  // asked every frame; nothing leaves it where it is
    std::function<bool()> alive = {};                  // asked at every new picture; false ends it
};

class Efeitos {
  public:
    // --- pictures by name ---
    static std::string caminho(std::string_view nome);  // "" when the index lacks it
    static Textura textura(std::string_view nome);
    static std::vector<Textura> validos(const Valor& nomes);  // those that exist, in order
    // A moving picture of `assets_catalog.effects`, cut once for all; null when there is none.
    static std::shared_ptr<const Quadros> folha(std::string_view chave);

    // --- playing ---
    using Opcoes = OpcoesDeEfeito;
    // Null when there is nothing to show. Keep the node in a Ref to end it early.
    static Visual* tocar(Mundo* mundo, Vec2 ponto, const Valor& nomes, double escala = 1.4, Opcoes o = {});
    static Visual* tocar(Mundo* mundo, Vec2 ponto, std::vector<Textura> quadros, double escala = 1.4,
                         Opcoes o = {});

    // --- skills ---
    struct Alvo {
        Vec2 pe;
        double altura = 0;
    };
    struct Lugar {
        std::string where = "hero";  // "hero", "area" or "target"
        double x = 0, y = 0;
        std::optional<Vec2> tgt = {};  // what was aimed at
        std::function<std::optional<Alvo>()> follow =
            {};  // a monster: where it stands, nothing once it is dead
    };
    // `quem` is another player's figure; without it the hero casts.
    static void da_habilidade(Jogo& jogo, const Valor& habilidade, const Lugar& lugar, Ator* quem = nullptr);

    // Under the hero, full after `ms`.
    static void barra_lancar(Jogo& jogo, double ms, Cor cor = "#8cc2ff");
    // Where the hero's casting hand is, in the world.
    static std::optional<Vec2> ponto_mao(Jogo& jogo, const Valor& habilidade = {});
    static Vec2 mao_ou(Jogo& jogo, Vec2 reserva, const Valor& habilidade = {}) {
        return ponto_mao(jogo, habilidade).value_or(reserva);
    }
    static Vec2 cabeca(const Ator& ator, Vec2 pe);

    // --- portals: vehicles and ships come and go through them ---
    static void chegar(Jogo& jogo, Visual& quem, double portal = 1.6);  // grows out of one where it stands
    // It shrinks into one, and is freed.
    static void partir(Jogo& jogo, Visual& quem, double portal = 1.6, double segundos = 0.9);
};
