// Trees, bushes and herbs. Crowns are clumps whose edge is made of small discs: leaves without drawing a
// leaf. `semente` chooses one of the many shapes of a kind.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "ferramentas/arte_mundo/arte/quadro.h"

class Sorteio;

namespace arte {

struct Folhagem {
    std::array<Cor, 5> tons;  // dark to light
    bool tronco_escuro = false;
};
inline constexpr Folhagem CAMPO{{grass1, grass2, grass3, grass4, grass5}};
inline constexpr Folhagem FRESCO{{grass1, grass3, grass4, grass5, grass6}};  // young trees, edge of clearings
inline constexpr Folhagem FUNDO{{grass0, grass1, grass2, grass3, grass4}};   // deep wood, northern pines
inline constexpr Folhagem MAR{{teal0, teal1, teal2, teal3, teal4}};
inline constexpr Folhagem OUTONO{{ember1, ember2, ember3, ember4, ember5}};
inline constexpr Folhagem OURO{{gold1, gold2, gold3, gold4, gold5}};
inline constexpr Folhagem ROSA{{rose1, rose2, rose3, rose4, rose5}};
inline constexpr Folhagem MUSGO{{moss0, moss1, moss2, moss3, moss4}};
inline constexpr Folhagem VIOLETA{{violet0, violet1, violet2, violet3, violet4}, true};
inline constexpr Folhagem SANGUE{{rose0, rose0, rose1, rose2, rose3}, true};
inline constexpr Folhagem CINZA{{ink1, ink2, ink3, ink4, ink5}, true};
inline constexpr Folhagem BORRALHO{{ink3, stone3, stone4, stone5, stone6}, true};  // under ash

// A clump of leaves; `luz` -1 moves it one tone into the shade.
struct Tufo {
    double cx, cy, rx, ry;
    int luz;
};
void folhagem(Quadro& p, const std::vector<Tufo>& tufos, const Folhagem& folhas, Sorteio& r,
              double bico = 2.3);
Mascara recorte_de_folhas(const Quadro& p, double cx, double cy, double rx, double ry, Sorteio& r,
                          double bico);
void tronco(Quadro& p, int cx, int topo, int chao, int largura, Escala tons = WOOD, int raizes = 2);

Quadro carvalho(int semente, const Folhagem& folhas = CAMPO, double tamanho = 1, Cor fruta = nada);
Quadro arvore_velha(int semente, const Folhagem& folhas = CAMPO);  // one in a whole landscape
Quadro arvore_alta(int semente, const Folhagem& folhas = CAMPO);
Quadro betula(int semente, const Folhagem& folhas = FRESCO);
Quadro pinheiro(int semente, const Folhagem& folhas = FUNDO, int neve = 0, int altura = 48, int largura = 30,
                int saias = 4);
Quadro pinheiro_manso(int semente, const Folhagem& folhas = FUNDO);  // of hot coasts
Quadro palmeira(int semente, const Folhagem& folhas = CAMPO);
Quadro salgueiro(int semente, const Folhagem& folhas = MUSGO);

struct Pendente {
    Cor fio = nada, ponta = nada;  // strands that hang from the twigs
};
Quadro arvore_seca(int semente, Escala tons = WOOD, Pendente pendente = {}, Cor olhos = nada);

Quadro bambu(int semente);
Quadro cacto(int semente);
Quadro arbusto(int semente, const Folhagem& folhas = CAMPO, int largura = 20, Cor bagas = nada);
Quadro capim(int semente, Escala tons = GRASS, int topo = 5);
Quadro junco(int semente);
Quadro toco(int semente, bool neve = false);
Quadro toco_com_caneca(int semente, bool usada);
Quadro tronco_caido();
Quadro tronco_de_raio(int quadro = 0);  // struck by lightning, which is still in it

// Small herbs: erva flor cogumelo lotus gelo raiz.
Quadro erva(std::string_view nome);

}  // namespace arte
