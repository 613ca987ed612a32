// build/robo ROTEIRO --fotos=PASTA plays the program as a person would and takes pictures. The README tells
// what a script may say.
#include "motor/palco/robo.h"

#include "ferramentas/galeria/galeria.h"

int main(int argc, char** argv) {
    return robo_principal(argc, argv, {{"galeria", [](No& raiz) { raiz.criar<Galeria>(); }}});
}
