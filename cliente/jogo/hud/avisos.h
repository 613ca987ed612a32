// Avisos says short things in the middle of the screen: the name of a place, what was refused, an
// achievement, an event of the world, a question that wants yes or no.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "motor/palco/controles/controle.h"
#include "motor/palco/transicao.h"

class Hud;
class Rotulo;

class Avisos : public Controle {
  public:
    explicit Avisos(Hud& hud);

    // In large letters, for the moment; a newer one takes its place.
    void toast_mostrar(std::string titulo, std::string sub);
    // What the player may not do. Not while it fights.
    void negado_tela(const std::string& texto);
    // One card after another: {nome, desc}.
    void conquista(const Valor& c);
    // {titulo, linhas, quando}: "abriu", "lembrete", "contagem" or "andamento".
    void anuncio_evento(const Valor& m);
    void clarao(Cor cor, double segundos);
    void confirmar(std::string texto, std::function<void()> ao_sim, std::string sim, std::string nao);

    void posicionar(Vec2 tela);

  private:
    void proxima_conquista();
    // Something that hangs in the middle of the width: so wide where there is room, and so far down, as a
    // share of the screen and in points.
    struct Cartao {
        Ref<Controle> painel;
        double largura = 0, fracao = 0, y = 0;
    };
    void pendurar(const Cartao& c) const;
    void centrar_pergunta();

    Hud& hud_;
    Controle* toast_;
    Rotulo *titulo_, *sub_;
    std::optional<Transicao> andando_, negando_;
    Cartao negado_, anuncio_;
    Ref<Controle> pergunta_;
    std::deque<Valor> conquistas_;
    bool mostrando_conquista_ = false;
};
