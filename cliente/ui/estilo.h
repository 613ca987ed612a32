// Estilo makes the plain pieces of the screens before the game, and of the few panels that look like them.
// Colours come from `tema()`. Every button clicks when it is pressed.
//
//   auto& b = coluna.juntar(Estilo::botao_principal("Tentar de novo"));
//   b.apertou.ligar([this] { conectar(); });
//   auto& email = coluna.juntar(Estilo::campo(false, 120, "voce@exemplo.com"));
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "motor/palco/controles/botao.h"
#include "motor/palco/controles/campo.h"
#include "motor/palco/controles/rotulo.h"
#include "motor/palco/controles/tema.h"

class Estilo {
  public:
    static Fonte::Ref pixel(int peso = 400);  // reading; never thinner than 500
    static Fonte::Ref titulo_pixel();

    static Fundo caixa(Cor fundo, Cor borda, double largura = 2, double raio = 0);
    static Fundo margem(Fundo s, double h, double v);

    static std::unique_ptr<Rotulo> rotulo(std::string txt, double tam = 16, Cor cor = tema().texto,
                                          Fonte::Ref fonte = {}, bool centro = false, bool quebra = true);
    static Rotulo& sombra(Rotulo& l, Cor cor, double d);

    static std::unique_ptr<Botao> botao(std::string txt, Fundo normal, Cor cor = tema().texto,
                                        double tam = 16, Fonte::Ref fonte = {},
                                        std::optional<Fundo> em_cima = {});
    static std::unique_ptr<Botao> botao(std::string txt, EstiloDeBotao::Ref estilo);
    static std::unique_ptr<Botao> botao_principal(std::string txt);  // the one thing to do on this screen
    static std::unique_ptr<Botao> botao_contorno(std::string txt);   // what else can be done

    static std::unique_ptr<Campo> campo(bool segredo = false, int maximo = 120, std::string dica = "");

    // Night blue, lighter above the middle, over the whole of its parent.
    static std::unique_ptr<Controle> fundo_radial();
};
