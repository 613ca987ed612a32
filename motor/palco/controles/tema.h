// Tema is the look that controls have when nobody gives them another: the game sets it once, when it starts.
//
//   tema().botao = EstiloDeBotao::novo({…});
//
// Colours by what they are for. The dark field, one metal, and bright colour only for what must be read.
#pragma once

#include "motor/palco/controles/botao.h"
#include "motor/palco/controles/campo.h"

struct CoresDoTema {
    Cor fundo = "#0d0b14";    // edges, shadows, letters on bright buttons
    Cor poco = "#0d0b14";     // what lies deeper: fields, wells of bars
    Cor painel = "#1c1a29";   // every surface
    Cor elevado = "#2f2d42";  // heads, buttons
    Cor linha = "#4a4a62";    // edges of empty things
    Cor metal_escuro = "#704214", metal = "#a86c1d";
    Cor realce = "#f3c84d";  // chosen, focused, ticked
    Cor texto = "#fbf1d0", apagado = "#9396a8", titulo = "#ffcf6b";

    Cor trilho = "#0d0b1499", puxador = "#4a4a62";  // bars of lists
};

struct Tema : CoresDoTema {
    EstiloDeBotao::Ref botao, botao_ouro, botao_azul, marca, escolha, opcao;
    EstiloDeCampo::Ref campo;
    Letra letra;  // labels and everything else that is read
    Fundo dica, lista, moldura;

    Tema();
};
Tema& tema();
