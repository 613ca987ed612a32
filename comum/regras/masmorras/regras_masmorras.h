// RegrasMasmorras is what both halves reckon alike about dungeons: whose turn it is, where their rooms lie,
// and the draws by which every player's game puts a door, and a boss's blow, at the same place.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "motor/valores/valor.h"

class Mapa;

// A cycle is the time in which doors are open and then closed; cycles are counted since the epoch. The order
// of dungeons in their table tells whose turn it is.
struct RegrasMasmorras {
    static int64_t indice(
        std::string_view id);  // its place in the table; how many there are when it is not there
    static double ciclo_ms();
    static int64_t ciclo();                                        // the one that runs now
    static bool aberta(std::string_view id, double folga_ms = 0);  // `folga_ms`: so much longer
    static int64_t proximo(std::string_view id);                   // the next cycle in which it opens
    static std::pair<double, double> origem(std::string_view id);  // its room's corner, px of the world

    // A door in the open world. Nobody is told of it: every game finds the same place by the same search,
    // which may read many chunks of the map. Keep what it gives until the cycle ends.
    struct Porta {
        double x = 0, y = 0;  // its foot, px
        bool mar = false;     // a whirl at sea
        std::string regiao = {};
        bool operator==(const Porta&) const = default;
    };
    // Of that dungeon, in the cycle that runs; nothing while it is closed, or where no place was found.
    // `lido` is asked before a tile is looked at: with false the search ends there, to be begun anew once it
    // has been read.
    static std::optional<Porta> porta(Mapa& mapa, std::string_view id, double folga_ms = 0,
                                      const std::function<bool(int tx, int ty)>& lido = {});
    // An extra one or a quest's, as near to that tile as it can stand.
    static std::optional<Porta> porta_perto(Mapa& mapa, int tx, int ty, bool mar = false);
    // The hidden way down into the sewers: in the open, and nothing tall before it. `serve_ao_esgoto`: such a tile.
    static std::optional<Porta> esgoto_perto(Mapa& mapa, int tx, int ty);
    static bool serve_ao_esgoto(Mapa& mapa, int tx, int ty);
};

// Draws that come out alike everywhere.
class Sementeira {
  public:
    explicit Sementeira(int64_t semente) : s_(static_cast<uint32_t>(semente)) {}
    double operator()() {  // from 0 up to 1
        s_ += 0x6D2B79F5U;
        uint32_t t = (s_ ^ (s_ >> 15)) * (s_ | 1U);
        t = (t + (t ^ (t >> 7)) * (t | 61U)) ^ t;
        return static_cast<double>(t ^ (t >> 14)) / 4294967296.0;
    }

  private:
    uint32_t s_;
};
