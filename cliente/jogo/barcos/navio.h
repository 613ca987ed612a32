// Navio is a ship on the water, the hero's or another's: hull, wake, rocking. Its point is the ship's.
//
//   auto& n = jogo.mundo->objetos.criar<Navio>("galeao");
//   n.mostrar("SE", navegando, 190);                            // every frame
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/sprite.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Navio : public Visual {
  public:
    explicit Navio(std::string tipo);
    // Of `barcos3.tipos`, with the look that it shares; null.
    static Valor dados_de(std::string_view tipo);
    static Textura retrato(std::string_view tipo, std::string_view dir);  // at rest, for windows

    const std::string tipo;

    void mostrar(std::string_view dir, bool navegando, double px_por_s = 0);
    void atirar();   // a broadside
    void afundar();  // then it is gone
    double altura() const { return altura_; }  // of its masts over its point

    void ao_quadro(double dt) override;

  private:
    class Esteira;
    std::string animacao(const char* qual) const;
    void onda();

    double comprido_ = 0, altura_ = 0;
    SpriteAnimado& casco_;
    Esteira& esteira_;
    int rumo_ = 4;
    bool navega_ = false, afunda_ = false, atira_ = false;
    double px_por_s_ = 0, idade_, marola_em_ = 0;
    std::optional<Vec2> caiu_em_;  // where foam fell last
};
