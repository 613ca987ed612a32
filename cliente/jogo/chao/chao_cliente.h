// ChaoCliente is packages of trade and fish that lie about, on the ground or on the water: what somebody lost when he
// fell or his ship sank. Whoever walks over them takes them along, if he has a hand or a place free.
#pragma once

#include <map>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/relogio.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Jogo;
class SpriteAnimado;

class ChaoCliente : public No {
  public:
    explicit ChaoCliente(Jogo& jogo) : jogo_(jogo) {}

    std::vector<Valor> perto(int maximo = 4) const;  // nearest first; none for passengers and the fallen
    void pegar(const Valor& item);                   // gone meanwhile: the nearest in reach
    // all that he carries; how many
    Tarefa<int> soltar_carregado(Vec2 onde, bool com_barco = false);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    bool livre() const;
    std::vector<Valor> a_menos_de(double px) const;
    std::string destino(const Valor& item) const;  // the place that takes it; "": none
    void tentar(const Valor& item, bool pediu);
    Tarefa<void> pedir(Valor item, std::string onde);
    Tarefa<void> buscar();
    void receber(const std::string& tipo, const Valor& d);
    void desenhar();

    Jogo& jogo_;
    std::map<int64_t, Valor> coisas_;  // as the server tells them, by their number
    std::map<int64_t, Ref<SpriteAnimado>> desenhos_;
    bool pedindo_ = false;
    double relogio_ = 0;
    Monotonico calado_ate_;
};
