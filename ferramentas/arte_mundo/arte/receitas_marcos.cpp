/*
 * Turns each landmark of the four regional lists, west, east, north and then islands, into one
 * recipe named MARCO_ plus its place.
 */
#include "ferramentas/arte_mundo/arte/marcos.h"
#include "ferramentas/arte_mundo/arte/receitas.h"

namespace arte {

// The painter gets only the picture number, never the night; a landmark without blocked width is
// marked deitado.
void receitas_dos_marcos(Receitas& r) {
    for (const auto* lista :
         {&marcos_do_oeste(), &marcos_do_leste(), &marcos_do_norte(), &marcos_das_ilhas()})
        for (const Marco& m : *lista)
            r.push_back({.familia = std::string("MARCO_").append(m.lugar),
                         .categoria = "construcao",
                         .pegada_l = m.pegada_l,
                         .pegada_a = m.pegada_a,
                         .desenhar = [f = m.pintar](int, Momento momento) { return f(momento.quadro); },
                         .quadros = m.quadros,
                         .ritmo = m.ritmo,
                         .luz = m.luz,
                         .deitado = m.pegada_l == 0});
}

}  // namespace arte
