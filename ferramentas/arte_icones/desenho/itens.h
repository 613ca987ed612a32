// The pictures of things: 24 x 24 pixels, long things on the rising diagonal with the grip at the lower left.
// Each function draws one kind of thing; its arguments give the variety.
#pragma once

#include <string_view>
#include <vector>

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones {

// What a weapon or tool is made of. The grade changes the shape, not only the colour: from plain to crested.
struct Liga {
    std::string_view nome;
    Tinta metal, guarnicao, punho, gema;
    int grau;     // 0 … 5
    Tinta haste;  // wooden parts
    Tinta arco;   // limbs of a bow
    Tinta capa;   // cover of a book
    Tinta campo;  // field of a shield
};
const std::vector<Liga>& ligas();
const Liga& liga(std::string_view nome);

Tela espada(const Liga& l);
Tela adaga(const Liga& l);
Tela punhal(const Liga& l);
Tela bordao(const Liga& l);
Tela cetro(const Liga& l);
Tela machado(const Liga& l);
Tela martelo(const Liga& l);
Tela lanca(const Liga& l);
Tela arco(const Liga& l);
Tela besta(const Liga& l);
Tela cajado(const Liga& l);
Tela varinha(const Liga& l);
Tela grimorio(const Liga& l);
Tela escudo(const Liga& l);

// Cut and colours of a piece of armour. Cloth, leather and plate have silhouettes of their own.
enum Feitio { PANO, SEDA, COURO, CACA, MALHA, PLACA };
struct Traje {
    std::string_view nome;
    Feitio feitio;
    Tinta principal, segunda, enfeite;
};
const std::vector<Traje>& trajes();
const Traje& traje(std::string_view nome);

Tela elmo(const Traje& t);
Tela peito(const Traje& t);
Tela luvas(const Traje& t);
Tela pernas(const Traje& t);
Tela botas(const Traje& t);
Tela capa(const Traje& t);

Tela gema(Tinta cor, int corte = 0);  // 0 brilliant, 1 drop, 2 square, 3 crystals
Tela runa(Tinta cor, std::string_view entalhe, int grau = 0);  // "espada", "olho" …; nicks for its rank
Tela anel(Tinta metal, Tinta pedra);
Tela colar(Tinta metal, Tinta pedra);
Tela brinco(Tinta metal, Tinta pedra);

Tela pocao(Tinta cor, int frasco = 0, double cheio = 0.62);  // 0 round, 1 square, 2 cone, 3 diamond
// Keepsakes (lembrancas.cpp).
Tela palavra(Tinta cor, Tinta borda);
Tela botao(Tinta a, Tinta b);
Tela lacre(Tinta a, Tinta b);
Tela lampiao(Tinta a, Tinta b);
Tela colher(Tinta a, Tinta b);
Tela apito(Tinta a, Tinta b);
Tela conta(Tinta a, Tinta b);
Tela lamparina(Tinta a, Tinta b);
Tela moeda(Tinta a, Tinta b);
Tela dobradica(Tinta a, Tinta b);
Tela sino(Tinta a, Tinta b);
Tela bussola(Tinta a, Tinta b);
Tela prisma(Tinta a, Tinta b);
Tela carimbo(Tinta a, Tinta b);

Tela fruta(Tinta a, Tinta folha);
Tela sopa(Tinta tigela, Tinta caldo);
Tela comida(std::string_view qual);
Tela peixe(Tinta cor, Tinta barriga = SNOW, int corpo = 0,
           Tinta listras = NENHUMA);                          // 0 plump, 1 long, 2 tall
Tela erva(Tinta folha, Tinta flor = NENHUMA, int forma = 0);  // 0 leaves and blossom, 1 bells, 2 ears
Tela minerio(Tinta veio, Tinta rocha = STONE);
Tela barra(Tinta metal);
Tela tora(Tinta casca = WOOD, Tinta cerne = SAND);
Tela tabua(Tinta cor = WOOD);
Tela couro(Tinta cor = WOOD);
Tela tecido(Tinta cor = SEA);
Tela ferramenta(std::string_view qual, const Liga& l);
Tela pergaminho(Tinta selo, bool selado = true);
Tela chave(Tinta metal, Tinta pedra = NENHUMA);
Tela barco(Tinta vela, Tinta casco = WOOD, int tamanho = 2);
Tela caixote(Tinta madeira = WOOD, Tinta fita = ROSE);
Tela bau(Tinta madeira = WOOD, Tinta ferragem = GOLD);
Tela bolsa(Tinta pano = WOOD, Tinta fita = ROSE);
Tela moedas(Tinta metal = GOLD);
Tela dente(Tinta cor = SAND, Tinta raiz = ROSE);
Tela pena(Tinta cor = SEA);
Tela gosma(Tinta cor = GRASS);
Tela semente(Tinta broto = GRASS, Tinta saco = SAND);
Tela pote(Tinta barro = EMBER, Tinta tampa = SAND);

// Spoils, stones and gear (objetos.cpp). Colours: main, second.
Tela osso(Tinta a, Tinta b);
Tela garra(Tinta a, Tinta b);
Tela chifre(Tinta a, Tinta b);
Tela escama(Tinta a, Tinta b);
Tela concha(Tinta a, Tinta b);
Tela nucleo(Tinta a, Tinta b);     // a glowing heart in a shell
Tela fragmento(Tinta a, Tinta b);  // a broken tablet
Tela po(Tinta a, Tinta b);         // powder in a bowl
Tela pedra(Tinta a, Tinta b, std::string_view sinal);  // a polished stone with a sign on it
Tela orbe(Tinta a, Tinta b);       // on a stand
Tela aljava(Tinta a, Tinta b);     // a quiver
Tela manopla(Tinta a, Tinta b);    // bladed gauntlet
Tela talisma(Tinta a, Tinta b);
Tela tocha(Tinta a, Tinta b);
Tela canhao(Tinta a, Tinta b);
Tela bala(Tinta a, Tinta b);
Tela barril(Tinta a, Tinta b);
Tela luneta(Tinta a, Tinta b);
Tela novelo(Tinta a, Tinta b);   // wool
Tela garrafa(Tinta a, Tinta b);  // milk
Tela monte(Tinta a, Tinta b);    // a heap: manure, earth, salt
Tela toca(Tinta a, Tinta b);     // a burrow of clay; somebody is at home
Tela saco(Tinta a, Tinta b);     // feed
Tela carroca(Tinta a, Tinta b);
Tela cabide(Tinta a, Tinta b);  // an outfit on a hanger
Tela ovo_de_bicho(Tinta a, Tinta b);
Tela reparo(Tinta a, Tinta b);  // planks, nails and hammer
Tela legume(Tinta a, Tinta b);  // round vegetable with leaves
Tela espiga(Tinta a, Tinta b);
Tela filete(Tinta a, Tinta b);  // raw meat
Tela prato(Tinta a, Tinta b);   // a dish with garnish
Tela caneca(Tinta a, Tinta b);
Tela bolo(Tinta a, Tinta b);

// Pieces that several pictures share.
void pedrinha(Tela& t, P2 centro, Tinta cor, double raio = 1.5);  // a small stone with a glint
Mascara haste(Tela& t, int a0, int a1, Tinta cor, int meia_largura = 1, double base = 3);
void punho(Tela& t, int a0, int a1, Tinta cor, int meia_largura = 1);  // a wrapped grip

}  // namespace icones
