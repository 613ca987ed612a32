// terra_publica says whether something may grow on a tile of the open world that belongs to nobody: dry ground
// where one can stand, in no town, and not kept for farms. Both halves ask it; farms themselves each of them knows.
#pragma once

class Mapa;

bool terra_publica(Mapa& mapa, int i, int j);
