// Oficios is what the robot's hands can do in the world: it looks for a tree, a vein, herbs, a carcass or a
// school of fish, walks there and works as a player does, with the key F or with a finger. With fish it
// fights as a person: it sees the cursor, aims at the green and is a little off now and then.
//
//   colher lumber 3        # three strokes: "lumber", "mining", "herbs"
//   esfolar 2              # two hides of animals nearby, dead or yet alive
//   cardume                # to the nearest school, aboard of his ship too
//   fisgar                 # casts, and strikes when it bites: the fight has begun
//   pescar 1               # so many fish
//   profissao lenhador 2   # works on until that level
//   posicionar             # he is to pick a place for something of 2 × 2 tiles; prints where it came to
//   stand
#pragma once

#include <functional>
#include <set>
#include <string>

#include "ferramentas/galeria/cenas/aventura.h"

class PainelDaLuta;
class Prop;

class Oficios {
  public:
    explicit Oficios(Robo& robo);

    static Roteiro::Verbos verbos();

    void colher(const std::string& tipo, int golpes);
    void esfolar(int couros);
    void ao_cardume();
    void fisgar();
    void pescar(int peixes);
    void profissao(const std::string& prof, int nivel);
    void profissao(const std::string& prof, const std::function<bool()>& chega);
    void posicionar();

  private:
    // Does `uma_vez` until the profession has gained experience so many times, or `chega`.
    void trabalhar(const std::string& prof, int vezes, const std::function<void()>& uma_vez,
                   const std::function<bool()>& chega = {});
    void ao_no(const std::string& tipo);
    void ao_corpo();
    void ao_peixe();
    void lutar_com_peixe();
    void usar(const std::string& bolinha);  // F, the gamepad's button for it, or that round one
    Prop* no_mais_perto(const std::string& tipo) const;
    bool toque() const;

    Robo& robo_;
    Aventura pernas_;
    Jogo& jogo_;
    std::set<std::string> esfolados_;  // nothing is left on them
    std::set<std::string> negou_;      // trees and rocks behind others, at which he cannot work
};
