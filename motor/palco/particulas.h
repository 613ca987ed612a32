// Particulas lets many small pictures fly: rain, snow, sand, sparks.
//
//   auto& neve = camada.criar<Particulas>(floco);
//   neve.quantas = 110, neve.vida_s = 6, neve.area = tela / 2;
//   neve.direcao = {0, 1}, neve.abertura = 30;
//   neve.velocidade = {40, 90}, neve.tamanho = {1, 2.2};
//   neve.adiantar();                       // as if it had been snowing for long
//
// Without a picture they are small squares. They are born in `area`, half its width and height to each side
// of `posicao`, and move in this node's own space.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "motor/palco/textura.h"
#include "motor/palco/visual.h"

class Particulas : public Visual {
  public:
    struct Faixa {
        double de = 1, ate = 1;
        constexpr Faixa(double um = 1) : de(um), ate(um) {}
        constexpr Faixa(double de_, double ate_) : de(de_), ate(ate_) {}
    };

    Particulas() = default;
    explicit Particulas(Textura t) : textura(std::move(t)) {}

    Textura textura;
    int quantas = 8;    // alive at a time
    double vida_s = 1;  // seconds that each one lives
    bool emitindo = true;
    bool de_uma_vez = false;  // all at once, then no more: a burst
    Vec2 area;
    Vec2 direcao{0, 1};
    double abertura = 0;  // degrees to either side of the direction
    Faixa velocidade{0};  // pixels a second
    Vec2 gravidade;
    Faixa tamanho{1};
    double tamanho_final = 1;  // times that at the end of its life
    Cor cor;
    std::optional<Cor> cor_final;  // fades to it from birth to death
    Faixa giro{0};                 // radians a second

    // Lets so much time pass at once; one whole life unless told otherwise.
    void adiantar(double segundos = -1);
    void limpar() { vivas_.clear(); }
    bool acabou() const { return vivas_.empty() && (!emitindo || estourou_); }

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    struct Viva {
        Vec2 pos, vel;
        double idade, tamanho, angulo, giro;
    };
    void nascer(double idade);
    double sortear();
    double sortear(Faixa f) { return f.de + (f.ate - f.de) * sortear(); }

    std::vector<Viva> vivas_;
    double a_nascer_ = 0;
    bool estourou_ = false;
    uint64_t sorte_ = 0;
};
