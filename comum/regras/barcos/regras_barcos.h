// RegrasBarcos is what both halves know of ships: what one is, what is fitted to it, where it floats, how far its
// cannons reach.
//
// A ship is the record `ship` of its owner: {type: its item, hp, maxHp, velas, slots: {canhoes: [fitted or not],
// radar}}. Its item, of `items.ships`, says how fast and strong it is; its kind ("bote", "galeao"), of
// `game.barcos3.tipos`, how large.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

class Mapa;

class RegrasBarcos {
  public:
    static constexpr const char *CANHAO = "ITM_CANHAO_NAVAL_v01", *RADAR = "ITM_RADAR_NAVAL_v01";

    static Valor item(const Valor& navio);        // null
    static std::string tipo(const Valor& navio);  // "" without one
    static std::string do_tipo(std::string_view tipo);  // the item of that kind, or ""
    static bool inteiro(const Valor& navio);      // its hull carries it: nobody sails on a wreck
    static int lugares_de_canhao(const Valor& navio);
    static int canhoes(const Valor& navio);  // fitted
    static bool radar(const Valor& navio);   // fitted
    static int vagas(std::string_view tipo);  // for a crew

    static std::pair<double, double> casco(std::string_view tipo);  // how long and wide, in pixels
    // Is the whole hull over open water at that point?
    static bool flutua(Mapa& mapa, std::string_view tipo, double x, double y);
    // Where people whose ship is lost come ashore, in pixels.
    static std::optional<Vec2> porto(double x, double y);

    // A ship looks in one of eight directions, as its pictures lie: the first is north, then clockwise.
    static constexpr std::array<std::string_view, 8> RUMOS = {"N", "NE", "L", "SE", "S", "SO", "O", "NO"};
    static int rumo(std::string_view dir);           // its place; an unknown one is south
    static std::string_view rumo_de(double angulo);  // radians, clockwise from the east, as on the screen
    static double angulo(std::string_view dir);

    struct Canhao {
        double recarga_ms = 7000, alcance = 8 * 32, raio = 2.5 * 32, meio_arco = 0;  // pixels, radians
    };
    static Canhao canhao();
};
