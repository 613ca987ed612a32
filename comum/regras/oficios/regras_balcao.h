// RegrasBalcao is what both halves reckon alike at the counters of towns: what it costs to be healed, mended,
// blessed or carried off, and where one arrives. Points are pixels of the open world.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "comum/ajustes.h"
#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

// Who is served, and who reaches what lies in a hold: `servidor.seguranca.npcPerto`.
struct SoDePerto {
    bool ativo = true;
    double margem_tiles = 6;  // for a slow line

    void campos(auto&& f) { f("ativo", ativo), f("margemTiles", margem_tiles); }
    static const SoDePerto& agora() { return ajustes<SoDePerto>("servidor", "seguranca", "npcPerto"); }
};

struct RegrasBalcao {
    // Travelling (teleporte/viagem.cpp). A totem is known by its region.
    static Valor totens();                          // {region: [x, y] in tiles}
    static std::string totem_em(Vec2 p);            // within whose reach one stands; "" without any
    static std::string totem_perto(Vec2 p);         // the nearest of all
    static Vec2 no_totem(std::string_view regiao);  // where one arrives
    static constexpr std::array CAPITAIS{"REG_AER_11", "REG_KAR_29", "REG_VYR_49"};
    static bool capital(std::string_view regiao);
    static Vec2 na_capital(std::string_view regiao);
    static double preco_viagem(Vec2 de, Vec2 para);
    static double preco_viagem_max();  // of who stands nowhere

    // Other services (servicos.cpp).
    static double preco_cura(double falta);        // life and mana together
    static double preco_conserto(double inteiro);  // of a vehicle that is so whole: 0 to 1; 0 when it is
    static std::string nome_da_bencao(std::string_view qual);
    static constexpr std::array CRISTAIS{"ITM_DROPV2_19_v01", "ITM_MAT_C06_v01"};  // cut, they become
    static constexpr const char* LAPIDADO = "ITM_GEMA_LAPIDADA_v01";
};
