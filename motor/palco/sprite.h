// Sprite shows one picture; SpriteAnimado plays pictures one after the other, from a sheet cut in frames.
//
//   auto& arvore = objetos.criar<Sprite>(textura("assets/…/arvore.png"));
//   arvore.ancora = {0.5, 1};                       // its foot stands at `posicao`
//
//   Quadros q;                                      // made once for all heroes of that look
//   q["walk:down"] = {cortar_folha(folha, 32, 48, 8, 0), 10};
//   auto& heroi = objetos.criar<SpriteAnimado>(std::make_shared<const Quadros>(q));
//   heroi.tocar("walk:down");
//   heroi.terminou.ligar(vida(), [] { … });         // of an animation that does not repeat
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "motor/palco/pintor.h"
#include "motor/palco/textura.h"
#include "motor/palco/visual.h"

class Sprite : public Visual {
  public:
    Sprite() = default;
    explicit Sprite(Textura t) : textura(std::move(t)) {}

    Textura textura;
    Vec2 ancora{0.5, 0.5};  // the point of the picture that lies at `posicao`, in parts of its size
    Vec2 desvio;            // then moved by so many of its pixels
    bool espelhada = false;
    Cor cor;  // of this picture alone, not of its children

    Ret caixa() const { return {desvio - ancora * textura.tamanho(), textura.tamanho()}; }
    void desenhar(Pintor& p) override;
    std::optional<Ret> moldura() const override { return caixa(); }
};

struct Sequencia {
    std::vector<Textura> quadros;
    double por_segundo = 8;
    bool repete = true;
};
using Quadros = std::map<std::string, Sequencia, std::less<>>;

// `quantos` frames from number `primeiro` on, read like a text: left to right, then the next row.
std::vector<Textura> cortar_folha(const Textura& folha, int largura, int altura, int quantos,
                                  int primeiro = 0);

class SpriteAnimado : public Sprite {
  public:
    SpriteAnimado() = default;
    explicit SpriteAnimado(std::shared_ptr<const Quadros> quadros) : quadros_(std::move(quadros)) {}

    double velocidade = 1;
    Sinal<> terminou;

    void por_quadros(std::shared_ptr<const Quadros> quadros);
    const Quadros* quadros() const { return quadros_.get(); }
    // From the beginning, or from another frame. False when there is no such animation: the old one goes on.
    bool tocar(std::string_view animacao, int quadro = 0);
    void parar() { tocando_ = false; }
    void continuar() { tocando_ = sequencia_ != nullptr; }
    bool tocando() const { return tocando_; }
    const std::string& animacao() const { return animacao_; }
    int quadro() const { return quadro_; }
    void por_quadro(int quadro);

    void ao_quadro(double dt) override;

  private:
    std::shared_ptr<const Quadros> quadros_;
    const Sequencia* sequencia_ = nullptr;
    std::string animacao_;
    int quadro_ = 0;
    double resto_ = 0;  // of a frame, already shown
    bool tocando_ = false;
};
