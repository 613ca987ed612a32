// Folha turns a drawn figure into what the game loads: one sheet of frames for each animation, and the
// measures that the table `characters` gives for it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ferramentas/arte_figuras/desenho/pose.h"
#include "motor/arquivos/imagem.h"

// Everything needed to draw one figure of the package.
struct Pedido {
    std::string id, nome;
    std::string papel{};  // service kind that code knows by itself: "banco", "correio", …
    std::vector<std::string_view> animacoes{};
    std::function<Imagem(std::string_view animacao, Lado lado, int quadro)> desenhar{};
    std::function<Lugar(Lado lado)> assento{};  // where a rider sits
    std::function<Lugar(Lado lado)> mao{};      // where missiles and spells start; only heroes have it
    std::function<Imagem()> silhueta{};         // what is measured, when it is not what is drawn
    Moldura moldura = MOLDURA_COMUM;
    double vagar = 1;             // how much slower it moves than others
    int desvio = 0;               // the entry screens want some heroes a little to the side
    bool quadro_inteiro = false;  // keeps the whole frame: the entry screens count on its size
    bool uma_fila = false;        // looks the same from every side
    bool vitrine = false;         // also enlarged, for the entry screens
    bool retrato = false;         // has a face where people have it
    bool icone = false;           // also a small picture, for the thing in a bag that calls it
    int altura_do_rosto = 0;      // children's faces are lower
};

struct Medidas {
    struct Caixa {
        int esquerda = 0, topo = 0, direita = 0, base = 0;
    };
    int largura = 0, altura = 0;  // of a frame
    Caixa corpo;                  // in a frame
    Lugar origem;                 // of the frame in the drawing
    int meia_sombra = 0;          // half the width of the shadow on the ground
    // Of a mount or cart seen from the side; how far its middle lies before the rider's.
    int meia_sombra_de_lado = 0, sombra_a_frente = 0;
};

// Draws and writes every sheet of the figure below the package folder.
Medidas gravar_folhas(const Pedido& pedido, const std::string& pacote);
// Shadows are pictures of their own, laid on the ground under the feet, and shared by figures of one width.
void gravar_sombra(int meia, const std::string& pacote);
std::string caminho_da_sombra(int meia);
std::string caminho_do_icone(const Pedido& pedido);
std::string caminho_da_folha(const Pedido& pedido, std::string_view animacao);
