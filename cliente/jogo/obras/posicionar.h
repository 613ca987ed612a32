// EscolhaDeLugar is the mode in which the player picks a tile of the world: for a farm, a ship, an animal,
// feed for fish. What may stand where, the caller says; here it is painted green and red, and one click takes
// it.
//
// It is the drawing itself, over the things of the world, and ends when it is freed.
#pragma once

#include <string>

#include "cliente/jogo/obras/obras_cliente.h"
#include "motor/palco/visual.h"

class Botao;

class EscolhaDeLugar : public Visual {
  public:
    using Casa = ObrasCliente::Casa;
    enum class Fim : uint8_t { Ainda, Escolheu, Desistiu };

    EscolhaDeLugar(Jogo& jogo, ObrasCliente::Posicionar p);
    ~EscolhaDeLugar() override;

    Fim fim() const { return fim_; }
    Casa casa() const { return casa_; }
    void confirmar();
    void desistir();

    void ao_evento_cru(Evento& e) override;
    void ao_evento(Evento& e) override;
    void desenhar(Pintor& p) override;
    std::string leitura() const override { return dica_; }

  private:
    void ir(Casa onde);
    void ir_ao_ponteiro(Vec2 pos);
    bool cedo() const;

    Jogo& jogo_;
    ObrasCliente::Posicionar p_;
    Casa casa_;
    ObrasCliente::Exame exame_;
    std::string dica_;
    Monotonico desde_;
    Fim fim_ = Fim::Ainda;
    Ref<Botao> parar_;
};
