// ObrasCliente is what the hero builds: farms on land that he claims (terrenos.cpp), boats on open water. A work
// stands in his record (`obras`) as RegrasObras tells it, and grows with what he brings.
//
// Here is also the mode in which the player picks a place (posicionar.cpp). One place is picked at a time: who asks
// next ends the one before.
//
//   const auto casa = co_await jogo.obras->posicionar(p);      // nothing: he gave up
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Canteiro;
class EscolhaDeLugar;
class Jogo;

class ObrasCliente : public No {
  public:
    explicit ObrasCliente(Jogo& jogo);
    ~ObrasCliente() override;

    struct Casa {
        int i = 0, j = 0;
        bool livre = true;
    };
    struct Roda {
        Vec2 centro;  // in pixels
        double raio = 0;
        bool livre = true, cheia = false;
    };
    struct Exame {
        bool ok = false;
        std::vector<Casa> casas, fundo;
        Ret contorno;
        std::string motivo;
        std::vector<Roda> circulos;
    };
    struct Posicionar {
        std::string nome;
        std::function<Exame(int i, int j)> olhar;
        std::optional<Casa> inicio = {};
        bool repete = false;
    };
    Tarefa<std::optional<Casa>> posicionar(Posicionar p);
    void fim_posicionar();  // without a word
    void desistir();        // the player does not want to any more
    void confirmar();       // takes the place that is shown
    bool posicionando() const;

    static std::string nome(const Valor& obra);  // "Sítio", "Bote"
    std::vector<Ret> ocupados() const;           // by farms and works that he knows of: in tiles, with fences
    std::vector<Ret> canteiros() const;          // where somebody builds a farm: in tiles
    Valor obra_perto() const;                    // his own or his guild's, at which he stands; null
    void abrir_obra(const Valor& obra);
    void entregar(const std::string& obra);  // all that it needs and he carries
    void pergaminho_fazenda(std::string item);
    void barco_colocar(std::string item);

    void ao_quadro(double dt) override;

  private:
    Valor achar(std::string_view obra) const;
    void desenhar_obras();
    void olhar_em_volta();  // what others build
    Tarefa<void> ver_canteiros();
    void entregue(const Valor& antes, const Valor& r);
    void lancar(const Valor& obra, const Valor& r);
    Tarefa<void> escolher_terreno(std::string item);
    Tarefa<void> escolher_agua(std::string item);
    Tarefa<void> iniciar_obra(Valor pedido, std::string comecou);

    Jogo& jogo_;
    Ref<EscolhaDeLugar> escolha_;
    std::vector<std::unique_ptr<Canteiro>> canteiros_;
    std::string desenhadas_;  // what stands there now, and how far it is
    Valor dos_outros_ = lista();
    Vec2 vistos_de_;
    double olhar_em_ = 0, perguntar_em_ = 0;
};
