// The strokes of the signs that sinais.h gives by name. Each draws on a canvas in 24-pixel units.
#pragma once

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones::tracos {

using Traco = void(Tela& t, Tinta cor, Tinta segunda);

Traco lobo, urso, javali, falcao, aranha, morcego, dragao, escorpiao;
Traco raio, nuvem, vento, ondas, portal, flor, espinhos;
Traco alvo, sobe, desce, bomba, rede, fantasma, mascara, ampulheta, silencio, muro, espadas, coroa;
Traco martelo, totem, barricada, eclipse, espantalho, pedregulho, lamina, estatua, ceifador;
Traco carta, cadeado, espadim, mais;

}  // namespace icones::tracos
