// ObrasCliente is building sites (still to be built), and the mode in which the player picks a place
// (posicionar.cpp). One place is picked at a time: who asks next ends the one before.
//
//   const auto casa = co_await jogo.obras->posicionar(p);      // nothing: he gave up
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class EscolhaDeLugar;
class Jogo;

class ObrasCliente : public No {
  public:
    explicit ObrasCliente(Jogo& jogo);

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

    Valor obra_perto() const { return {}; }
    void abrir_obra(const Valor& /*obra*/) {}
    void pergaminho_fazenda(std::string /*item*/) {}
    void barco_colocar(std::string /*item*/) {}
    bool area_perto(int /*i*/, int /*j*/, int /*margem*/) const { return {}; }  // land for farms

  private:
    Jogo& jogo_;
    Ref<EscolhaDeLugar> escolha_;
};
