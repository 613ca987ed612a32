// Historia is the robot that plays a story: it looks what the quest asks for now, goes where the arrow points
// and does it there, as a player would. On the way it prints what each step was and how long it took.
//
//   missao                 # until one quest has been handed in
//   missao 10              # ten of them
//   missao 10 nivel        # hunts first wherever the hero is younger than the quest
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "ferramentas/galeria/cenas/aventura.h"

class Historia {
  public:
    explicit Historia(Robo& robo);

    static Roteiro::Verbos verbos();

    void cumprir(int quantas, bool com_nivel);

  private:
    void falar(const std::string& resposta);  // with whom the arrow points at
    void fazer(const Valor& missao);

    // One kind of goal each.
    void olhar_janela(std::string_view qual);
    void vestir(std::string_view lugar);
    void conversar();
    void matar(std::string_view quem);
    void colher();
    void pescar();
    void comprar(std::string_view item);

    std::optional<Vec2> seta() const;  // in tiles
    // To where the arrow points, however it moves; true: `chega` said that it is enough.
    bool seguir(double perto, const std::function<bool()>& chega = {});
    // Presses F and waits for what comes of it.
    bool tentar(const std::function<bool()>& deu, double segundos = 3);

    Robo& robo_;
    Aventura aventura_;
    Jogo& jogo_;
};
