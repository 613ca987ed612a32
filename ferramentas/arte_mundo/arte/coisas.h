// Things that people made and left outside: lamps, wells, stalls, fences, boats.
#pragma once

#include <array>

#include "ferramentas/arte_mundo/arte/partes.h"

namespace arte {

Quadro lampiao(Povo povo, bool aceso = true, int quadro = 0);
Quadro poco(Povo povo);
Quadro fonte(Escala tons = STONE, int base = 4, int quadro = 0);
Quadro totem(bool ligado = true, Escala tons = TEAL);  // teleport stone: rune rings round a floating crystal

enum class Cerca { madeira, branca, pedra, osso };
Quadro cerca(int postes, Cerca tipo = Cerca::madeira);
Quadro cerca_em_pe(int postes, Cerca tipo = Cerca::madeira);  // runs away from the player

// One tile of a great bridge's edge, by which of its corners are bridge (1 NW, 2 NE, 4 SW, 8 SE): a parapet, and
// under it the arches that one sees from the south.
Quadro beira_de_ponte(int cantos);

Quadro placa_de_caminho(int bracos = 2);
Quadro barril(Cor dentro = nada);
Quadro caixote(Cor dentro = nada);
Quadro barraca(Escala pano = ROSE, const std::array<Cor, 3>& mercadoria = {ember3, grass4, gold4});
Quadro banco();
Quadro feno();
Quadro carroca();
Quadro canteiro(int largura, const std::array<Cor, 4>& flores = {rose4, gold4, sand5, violet4});

Quadro barco(Cor vela = nada, bool em_terra = false);
Quadro pier(int tiles);

// Yards, camps and squares.
Quadro varal(int semente);  // washing on a line
Quadro rede(int semente);   // a hammock between two posts
Quadro lenha(int semente);
Quadro vaso(int semente);
Quadro tenda(int semente);
Quadro fogueira(int quadro = 0);
Quadro ossada(int forma);
Quadro mastro(Povo povo);   // a tall banner
Quadro estatua(Povo povo);  // the keeper of the light whom each people remembers
Quadro bueiro();            // the way into the sewer

}  // namespace arte
