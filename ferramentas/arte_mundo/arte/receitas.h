// How each family of things is drawn and what the map and the game need to know of it. A new thing is a new
// line here.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

struct Momento {
    bool noite = false;
    int quadro = 0;  // of a moving picture
};

struct Receita {
    std::string familia;
    int quantos = 1;
    std::string categoria = {}, cultura = {};
    int pegada_l = 0, pegada_a = 1;                         // blocked tiles; 0 broad: one walks through it
    std::function<Quadro(int n, Momento m)> desenhar = {};  // n from 1 to `quantos`
    bool noite = false;  // looks different at night: lit windows, burning lamps
    int quadros = 1;     // more than one: it moves
    double ritmo = 7;    // pictures a second
    int luz = 0;         // radius of its light at night, in world pixels
    bool deitado = false;
    int vao = 0;
    bool sem_numero = false;  // the game knows it by its family alone
};

// A drawing that depends on the number alone.
inline std::function<Quadro(int, Momento)> cada(std::function<Quadro(int)> f) {
    return [f = std::move(f)](int n, Momento) { return f(n); };
}

// What a family of houses is called in a style of its own: "", "_B", "_C" …
inline std::string fim_do_estilo(int estilo) {
    return estilo ? std::string{'_', static_cast<char>('A' + estilo)} : "";
}

using Receitas = std::vector<Receita>;
void receitas_da_mata(Receitas& r);  // trees, bushes, herbs, rocks
void receitas_dos_recursos(Receitas& r);
void receitas_da_vila(Receitas& r);  // what stands about in towns and camps
void receitas_das_casas(Receitas& r);
void receitas_da_roca(Receitas& r);     // fields
void receitas_da_praca(Receitas& r);    // what a town has and no other
void receitas_dos_moveis(Receitas& r);  // rooms and what stands in them
void receitas_dos_marcos(Receitas& r);  // landmarks

// The drawn things, in the order of `objetos()`.
struct Peca {
    const Receita* receita;
    int n;
    Quadro dia;
};
const std::vector<Peca>& pecas();

}  // namespace arte
