// Personagem is what both halves know of the character record (`Ficha`): how a new one looks, and which part
// of it belongs to whom.
//
// Things and money are the owner part. Server and player's game each hold a copy, and the server's counts.
// Of all else a save writes only what `DO_JOGADOR` names; a key that stands nowhere here is the server's own.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

class Personagem {
  public:
    // The places for things.
    static constexpr const char* DONO[] = {"inventory", "bankItems", "houseChest",
                                           "shipHold",  "boatFish",  "vehicleCargo"};
    // What the player's game writes, and the server keeps for him.
    static constexpr const char* DO_JOGADOR[] = {
        // The server judges it (`VivoServidor`).
        "level", "xp", "hp", "mana", "professions", "talents", "vehicle", "veicEstacionado", "titulo",
        // What he has set and noted, and what his game remembers.
        "barSets", "barSet", "passBar", "atalhoPot", "atalhoComida", "anotacoes", "quests",
        "questsDone", "questProg", "stats", "visitou", "bestiary", "masmChefes", "nodesCut", "skillUses",
        "usosSerie", "animals", "agua", "barcoEstacionado", "party", "guild",
        // What he is under for the moment.
        "buffs", "shield", "cargas", "cargasAte", "rootUntil", "slowUntil", "atordAte"};
    // Of these, where his animals stand. A save may leave it out, and it stays as it was: full pens are long.
    static constexpr std::string_view ANIMAIS = "animals";
    // What the player is told whenever the server changes his character; `fazendaSrv` his game asks of the farms.
    static constexpr const char* DO_SERVIDOR[] = {
        "antiBotSrv",  "fragmentosExtra", "nivelTrava",      "pkgQueue", "pergaminhos", "buffsServidor",
        "professions", "missoesSrv",      "fazendaSrv",      "pkSrv",    "jailedUntil", "jailCity",
        "obras",       "saqueChefe",      "masmSaque",       "statsSrv", "vehicleWear", "petGuilda",
        "petCompras",  "barcosFeitos",    "barcosGuardados", "veiculos", "teleUniAte",  "tpSalvo",
        "espacos3010", "comprasUnicas",   "invExtra",        "terceira", "eventosSrv",  "ship"};

    // The record of a character that has never been in the world.
    static Valor novo(std::string_view nome, std::string_view classe);

    static double nivel(const Valor& ch);  // at least 1
    static bool preso(const Valor& ch);    // in jail until later

    // The owner part: the places, `equipment`, `equipMeta`, `bronze` and `bank`. It shares its lists with the
    // record: clone it to keep or change it.
    static Valor parte_dono(const Valor& ch);
    // Gives the record that owner part. The record takes over its lists.
    static void por_dono(const Valor& ch, const Valor& dono);
};
