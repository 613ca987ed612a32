// Parts of which every house is made: walls, roofs, gables, domes, doors, windows. A wall's y is its upper
// edge. Widths are whole tiles of wall; a door is 12 x 20, a storey 27 to 29 high.
#pragma once

#include <cmath>
#include <string_view>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

// Zavivu: white lime, timber, blue scales. Rerez: sandstone terraces and domes. Vyrthen: dark stone, slate,
// snow.
enum class Povo { zavivu, rerez, vyrthen };
inline constexpr Povo POVOS[] = {Povo::zavivu, Povo::rerez, Povo::vyrthen};
std::string_view nome_do_povo(Povo povo);

template <class T>
T de(Povo povo, T zavivu, T rerez, T vyrthen) {
    return povo == Povo::zavivu ? zavivu : povo == Povo::rerez ? rerez : vyrthen;
}

// The houses of a place share the colours of their roofs, domes and awnings; 0 is what the people is known
// for. While a EstiloDaCasa lives, its thread draws houses in that style.
inline constexpr int ESTILOS_DE_CASA = 4;
class EstiloDaCasa {
  public:
    explicit EstiloDaCasa(int estilo);
    ~EstiloDaCasa();
    EstiloDaCasa(const EstiloDaCasa&) = delete;
    EstiloDaCasa& operator=(const EstiloDaCasa&) = delete;
};
Escala cor_da_cupula();
Escala cor_do_toldo();

enum class Muro { reboco, arenito, pedra_escura, pedra_clara };
Muro muro_do_povo(Povo povo);

void muro(Quadro& p, int x, int y, int w, int h, Muro tipo, int semente = 1, bool vigas = true);
void poste(Quadro& p, int x, int y, int h, int w = 3, Escala tons = WOOD);

// Fish-scale tiles inside a mask; only the lower line is dark and few tiles are lighter, so that a roof stays
// calm.
void escamas(Quadro& p, const Mascara& m, Escala tons, int base, int x0, int y0, int semente = 1);
void palha(Quadro& p, const Mascara& m, int x0, int y0, int semente = 1);

enum class Cobertura { telha, palha };
// The slope that faces the player; returns the ridge's y.
int telhado(Quadro& p, int x, int w, int beiral, Povo povo, int semente, Cobertura c = Cobertura::telha);

struct Empena {
    int subida = 0;  // height of the gable, 0: the people's own
    int fundo = 18;  // length of the ridge on the screen
    int volta = -1;  // the same at the eaves: small where the gable runs into another roof
    Cobertura cobertura = Cobertura::telha;
};
void empena(Quadro& p, int cx, int meia, int beiral, Povo povo, int semente, const Empena& e);

void cupula(Quadro& p, int cx, int base, int rx, int h, Escala tons = cor_da_cupula(), int tom = 2);
void terraco(Quadro& p, int x, int w, int topo, int fundo, bool dentes = true);
void cone(Quadro& p, int cx, int base, int rx, int h, Povo povo, int semente);

struct Janela {
    int w = 9, h = 11;
    bool venezianas = false, flores = false;
};
void janela(Quadro& p, int x, int y, Povo povo, bool acesa = false, const Janela& j = {});
void porta(Quadro& p, int x, int chao, Povo povo, int h = 20);  // remembers its place in Quadro::portas
void chamine(Quadro& p, int x, int y, Povo povo, int h = 13, int w = 8);
// Signs: bigorna caneca escudo livro pocao peixe pao …
void placa(Quadro& p, int x, int y, std::string_view oficio, Povo povo);
void toldo(Quadro& p, int x, int y, int w, int h = 9, Escala tons = cor_do_toldo());
void estandarte(Quadro& p, int x, int y, Escala tons = ROSE, int h = 22, int w = 9);
void lanterna(Quadro& p, int x, int y, bool acesa = true);

// A tower that tapers from `base` to `topo` (half breadths); `tom(u, y, x)` gives the colour, u from -1 at
// the left edge to 1, y counted from the ground.
template <class Tom>
void torre_conica(Quadro& p, int cx, int chao, int h, int base, int topo, Tom tom) {
    for (int y = 0; y < h; ++y) {
        const double k = static_cast<double>(y) / h, meia = base + (topo - base) * std::pow(k, .8);
        for (int x = static_cast<int>(-meia); x <= static_cast<int>(meia); ++x)
            p.ponto(cx + x, chao - 1 - y, tom(x / meia, y, x));
    }
}

// The four sails of a mill round (cx, cy), a quarter of the way on with each of four steps.
void pas_de_moinho(Quadro& p, int cx, int cy, Escala pano, int passo);

Escala pano_do_povo(Povo povo);  // sea, rose, violet

enum class Telhado { lado, frente };
// One body of a house, wall and roof: the slope or the gable to the player (a terrace or a dome in Rerez).
int corpo(Quadro& p, int x, int w, int chao, int h, Povo povo, Telhado t, int semente,
          Cobertura c = Cobertura::telha);
// A gable that grows out of a main roof.
void ala(Quadro& p, int x, int w, int chao, int h, Povo povo, int semente, Cobertura c = Cobertura::telha);

}  // namespace arte
