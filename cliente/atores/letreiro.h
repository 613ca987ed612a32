// Letreiro is what is written over a head: the name, and above it guild and title. Its point is the middle of
// the lowest line's lower edge.
//
//   auto& l = nomes.criar<Letreiro>();
//   l.linha(0, "Lia", Fontes::letra_do_mundo(12, "#bfe3ff"));
//   l.linha(1, guilda, Fontes::letra_do_mundo(10));              // "" leaves a line out
//   l.posicao = cabeca;
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/texto/letra.h"
#include "motor/palco/visual.h"

class Letreiro : public Visual {
  public:
    Letreiro() { firme = true; }

    double espaco = 0;  // between the lines; below 0 they overlap
    int vez = 0;        // in a crowd: who has more is read first

    void linha(size_t qual, std::string_view texto, const Letra& letra);
    double altura() const;  // of all lines
    double largura(size_t qual) const;

    // Where many stand together their names would lie one over the other. Then only the one nearest to the
    // hero is read, and his own gives way to all: he knows it. For the children of `nomes`, boards and those
    // whose first child is one, every frame.
    static void acalmar(const No& nomes, Letreiro& do_heroi, double dt);
    // Whether a name can be read there.
    static bool ocupa(const No& nomes, const Ret& lugar);

    void desenhar(Pintor& p) override;
    std::optional<Ret> moldura() const override;
    std::string leitura() const override;

  private:
    struct Linha {
        std::string texto;
        Letra letra;
    };
    std::vector<Linha> linhas_;
};
