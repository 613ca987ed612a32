// Avisos says things over the world: in large letters the name of a place (Manchete), in red what was refused, and on
// cards whatever comes and goes: invitations, events of the world, achievements, notes. Cards stand in one
// column, none over another; achievements wait until no window lies there, no boss fights and what he left has been
// read. A question that wants yes or no stands in the middle, over everything.
//
//   hud.avisos->cartao({.chave = "grupo:" + id, .titulo = "Grupo",
//                       .texto = marcado("[b]%s[/b] chama você.", nome),
//                       .respostas = {{"Aceitar", [=] { … }, Tom::Principal}, {"Recusar"}}, .segundos = 30});
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/hud/manchete.h"
#include "cliente/ui/kit.h"

class Hud;
class Recados;
struct Dito;

struct CartaoDeAviso {
    struct Resposta {
        std::string texto;
        std::function<void()> acao = {};
        kit::Tom tom = kit::Tom::Comum;
    };
    std::string chave = {}, titulo = {};
    kit::Rico texto = {};
    Textura medalha = {};                  // of whoever asks
    std::vector<Resposta> respostas = {};  // each takes the card away
    double segundos = 0;                   // 0: until it is answered
};

class Avisos : public Coluna {
  public:
    explicit Avisos(Hud& hud);

    void cartao(CartaoDeAviso c);  // the same `chave` replaces
    bool tirar_cartao(std::string_view chave);  // false: there was none
    // A great moment, one after another.
    void centro(std::string titulo, std::string sub = "");

    Manchete& manchete;
    // The name of what he unleashes.
    void brado(const std::string& texto, Cor cor);
    // What the player may not do, or what has been done for him. Not while he fights.
    void dito_tela(const Dito& d);
    void desdizer(const std::string& texto);  // it no longer holds
    // What stood there before would cover it.
    void abriu_janela();
    // One card after another: {nome, desc, recompensa, titulo}.
    void conquista(const Valor& c);
    // {titulo, linhas, quando}: "abriu", "lembrete", "contagem" or "andamento".
    void anuncio_evento(const Valor& m);
    void clarao(Cor cor, double segundos);
    // Whoever asks may take the question back.
    Ref<Controle> confirmar(std::string texto, std::function<void()> ao_sim, std::string sim,
                            std::string nao);
    Controle* pergunta() const { return pergunta_.get(); }  // null: none waits for an answer

    // The screen has another size.
    void posicionar() { centrar_pergunta(); }
    void ao_quadro(double dt) override;

  private:
    void em_fila(CartaoDeAviso c);
    void proximo();
    bool diante_do_chefe() const;
    void centrar_pergunta();

    Hud& hud_;
    Ref<Controle> brado_;
    Recados* ditos_;
    Ref<Controle> pergunta_;
    std::deque<CartaoDeAviso> fila_;
    bool mostrando_ = false;
    double fim_ = 0;  // where the next card will stand in the column
};
