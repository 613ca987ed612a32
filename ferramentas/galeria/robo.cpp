// build/robo ROTEIRO --fotos=PASTA plays the program as a person would and takes pictures. LEIAME.md tells
// what a script may say.
#include "motor/palco/robo.h"

#include "comum/argumentos.h"
#include "ferramentas/galeria/cenas/cenas.h"
#include "ferramentas/galeria/galeria.h"

int main(int argc, char** argv) {
    const Argumentos argumentos(argc, argv);
    return robo_principal(argc, argv,
                          {{"galeria", [](No& raiz) { raiz.criar<Galeria>(); }},
                           {"jogo", [&](No& raiz) { cena_jogo(raiz, argumentos); }},
                           {"hud", cena_hud}});
}
