// RegrasObras is where a farm or a boat may be built, and what it takes. The player's game paints the ground by
// these rules while he looks for a place, and the server judges by them.
//
// A work is a record {id, kind: "fazenda" or "barco", fase: 1 to 3, entregue: {item: how many}, x, y …}. The
// place of a farm is its first tile, and `size` its side; that of a boat is a point in pixels.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

class Mapa;

class RegrasObras {
  public:
    static constexpr int FASES = 3;

    static bool barco(const Valor& obra) { return obra["kind"].vista() == "barco"; }
    static Vec2 centro(const Valor& obra);     // in pixels
    static Valor material(const Valor& obra);  // {item: how many} in its phase; null when no table knows it
    // So many minutes a boat may stay unfinished, then it is gone with all that was brought; less than 0: for ever.
    static double minutos_do_barco();
    // So many days without anything brought, and a farm's ground is free again; less than 0: never.
    static double dias_da_fazenda();

    // Farm land. A plot needs so many tiles around it for its fence.
    static int cerca();
    static Valor area_em(int i, int j);  // that tile; null
    // Land that administrators drew, in tiles: what grew there is cleared away.
    static const std::vector<Ret>& clareiras();
    // Some training grounds are only for who is on their quests.
    using Missao = std::function<bool(const std::string& id)>;
    static bool aberta(const Valor& area, const Missao& aceita, const Missao& feita);
    // They take but the plot that their quests ask for: all its material is there for nothing.
    static bool recebe(const Valor& area, std::string_view lote);
    // How many more plots of that side have room in the area. What is taken there, and the plots, with their fences.
    static int vagas(const Valor& area, int lado, std::vector<Ret> ocupados);
    // Why that tile can be no part of a plot in that area; "" when it can.
    static std::string nao_serve(Mapa& mapa, const Valor& area, int i, int j);
    // … and why a whole plot with its fence cannot stand there, whose first tile that is.
    static std::string nao_serve(Mapa& mapa, const Valor& area, int x, int y, int lado);

    struct Tile {
        int i = 0, j = 0;
        bool livre = true;
    };
    // What the hull of a boat covers around that point: free where the water is open.
    static std::vector<Tile> casco(Mapa& mapa, std::string_view tipo, double x, double y);
};
