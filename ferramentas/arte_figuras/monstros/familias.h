// The monster families of the world. Each function draws one monster of its family: the Solido knows its
// grade and its colours.
#pragma once

#include "ferramentas/arte_figuras/desenho/solido.h"

void golem(Solido& m);
void travesseiro(Solido& m);
void bigorna(Solido& m);
void panela(Solido& m);
void degrau(Solido& m);
void pagina(Solido& m);
void gota(Solido& m);
void marco(Solido& m);
void peso(Solido& m);
void esqueleto(Solido& m);
void zumbi(Solido& m);
void vampiro(Solido& m);
void fantasma(Solido& m);
void demonio(Solido& m);
void lagarto(Solido& m);
void diabrete(Solido& m);
void goblin(Solido& m);
void orc(Solido& m);
void cogumelo(Solido& m);
void planta(Solido& m);
void trepadeira(Solido& m);
void arbusto(Solido& m);
void samambaia(Solido& m);
void raiz(Solido& m);
void figo(Solido& m);
void aranha(Solido& m);
void rato(Solido& m);
void lobisomem(Solido& m);
void javali(Solido& m);
void gnoll(Solido& m);
void lich(Solido& m);
void gosma(Solido& m);

// Lords of the dungeons and what they call. They need a large frame.
void engasgo(Solido& m);
void salgrosso(Solido& m);
void melada(Solido& m);
void semfolego(Solido& m);
void vazante(Solido& m);
void ventania(Solido& m);
void nevasca(Solido& m);
void usura(Solido& m);
void morvath(Solido& m);
void sentinela(Solido& m);
void enxame(Solido& m);
void bolha(Solido& m);

void caixa_de_correio(Solido& m);
void maquina_de_pacotes(Solido& m);
void caldeirao(Solido& m);
void fogueira(Solido& m);

// Beasts of the woods, of farms and of streets. Grade 1 is a young one where there are young ones.
void coelho(Solido& m);
void raposa(Solido& m);
void lobo(Solido& m);
void cervo(Solido& m);
void cabra(Solido& m);
void onca(Solido& m);
void urso(Solido& m);
void vaca(Solido& m);
void ovelha(Solido& m);
void porco(Solido& m);
void cavalo(Solido& m);
void burro(Solido& m);
void carroca_leve(Solido& m);
void carroca(Solido& m);
void carro_de_boi(Solido& m);
void carrocao(Solido& m);
void gato(Solido& m);
void galinha(Solido& m);
