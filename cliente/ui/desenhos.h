// What the HUD is drawn with: its panels, bars, plates and round buttons.
#pragma once

#include <string>

#include "motor/palco/controles/arranjos.h"
#include "motor/palco/controles/botao.h"

// A panel over the world: the frame of windows, with less room inside.
Fundo moldura_hud(const Quatro& margem = 10);
// The small plate that carries a level, a key or a count.
Fundo plaqueta();

// How many wait there: a red spot in the upper right corner.
void numero_no_canto(Pintor& p, const Ret& onde, int quantos);

// Three tones of one colour, from the light upper edge to the dark foot, and the empty well.
struct TonsDeBarra {
    Cor luz, corpo, pe, vazio;
    static const TonsDeBarra VIDA, MANA, XP;
};

// A share of something: life, mana, experience.
class BarraV3 : public Controle {
  public:
    explicit BarraV3(TonsDeBarra tons);

    double maior_letra = 13;  // its text follows the bar's height up to here

    // `v` of at most `maximo`; a shield covers its share of the bar.
    void definir(double v, double maximo, std::string texto, double escudo = 0);
    double fracao() const { return fracao_; }
    double escudo() const { return escudo_; }
    std::string leitura() const override { return texto_; }
    void desenhar(Pintor& p) override;

  private:
    TonsDeBarra tons_;
    double fracao_ = 1, escudo_ = 0;
    std::string texto_;
};

// A place of the action bar: square under the mouse, round under a finger.
class SlotV3 : public Botao {
  public:
    explicit SlotV3(bool redondo = false);

    bool redondo, ataque = false;  // the attack is ringed with gold
    bool pronta = false;           // ready, or held down: a bright ring
    Textura icone;
    Cor icone_cor;
    std::string tecla, quantos;  // the upper corners; of a round one the count stands below
    double recarga = 0;          // share of the wait that is left
    std::string espera;          // seconds, in what is free between them

    void desenhar(Pintor& p) override;
    bool contem(Vec2 local) const override;

  private:
    void desenhar_redondo(Pintor& p) const;
    void desenhar_quadrado(Pintor& p) const;
    void desenhar_recarga(Pintor& p) const;
};

// A square picture in a round hole.
void imagem_redonda(Pintor& p, const Textura& t, Vec2 meio, double raio, Cor cor = {});
// A round face with a ring: the buttons of the touch screen, the stick, the PK switch.
void desenhar_redonda(Pintor& p, Vec2 meio, double raio, Cor anel, bool apertada = false);
// A small round button with a word or a sign.
EstiloDeBotao::Ref estilo_redondo(Cor fundo, Cor anel, double tamanho_da_letra = 12);
// Closed or open; `k` times 14 points wide.
void desenhar_cadeado(Pintor& p, Vec2 meio, double k, bool fechado, Cor cor);
