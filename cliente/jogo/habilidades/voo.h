// Voo is whatever flies from one place to another: an arrow, a flask, a fireball, a cannonball. It is only
// seen. What comes of it is up to whoever let it fly, and whom it hurts is for the server to say.
//
//   Voo{.de = cano, .para = onde, .vel = 500, .quadros = …, .arco = 40, .fim = [=](const Chegada& c) { … }}
//       .lancar(jogo);
//   if (const Chegada c = co_await voar(v)) …    // in a kit, which waits for it
//
// It follows what it was aimed at: a monster, or any point that moves. With `giro` one can dodge it.
// The shots of plain attacks are made from their records: Tiro, TiroDeMonstro.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/monstros/mob.h"

enum class Postura { APONTA, DE_PE, RODA };  // along its way; upright, to the left mirrored; spinning

struct Chegada {
    bool chegou = false;  // false: what it followed is gone, or it missed
    Vec2 onde;
    double ang = 0;
    explicit operator bool() const { return chegou; }
};

struct Voo {
    // --- from where to where ---
    Vec2 de;
    Alvo m{};           // its middle; when it dies, on to where it was
    Vec2 para{};        // without a monster
    PontoDeFx segue{};  // … or a point that moves
    double vel = 400, limite_ms = 3000;
    // --- how it looks: without pictures it is a ball of light in `cor` ---
    std::string_view parte{};            // in kits: of the kit's own pictures
    std::vector<std::string> quadros{};  // … or pictures by name
    bool some = false;                   // vanishes when its target is gone
    Cor cor = BRANCO;
    double escala = 1, ms = 60;
    Postura como = Postura::APONTA;
    // --- how it flies ---
    double arco = 0;               // so high it rises on its way
    std::optional<double> giro{};  // so many radians a second can it turn after its target; 0: straight on
    double perto = 2;              // there when so near
    // --- what else ---
    std::function<void(Vec2)> cada{};  // every frame, where it is
    std::function<void(const Chegada&)> fim{};

    Sprite* lancar(Jogo& jogo) const;
};
