// MasmorraSala is the room of a dungeon: floor and rock, what lies about, the walls, and the gate that keeps
// the boss's hall shut. It lies beyond the east edge of the world, in the world's own coordinates, where the
// server has it too; points of its record are measured from its corner.
//
//   Ref<MasmorraSala> sala = jogo.mundo->criar<MasmorraSala>(*jogo.mundo, "colmeia");
//   jogo.jogador->posicao = sala->ponto(sala->def["spawn"]);
#pragma once

#include <string_view>
#include <vector>

#include "cliente/mundo/clima.h"
#include "comum/ponto.h"
#include "motor/palco/corpo.h"
#include "motor/valores/valor.h"

class Letreiro;
class Mundo;

class MasmorraSala : public Visual {
  public:
    static constexpr int SOBRE_A_NOITE = 45;  // brighter than the dark

    MasmorraSala(Mundo& mundo, std::string_view id);

    const Valor def;
    const Vec2 canto;
    const double casa;  // side of a cell
    const Ret tudo;
    Vec2 ponto(const Valor& p) const { return canto + ponto_de(p); }
    Ret arena() const;
    // What shines in it: the lamps at its walls, and the place of its lord.
    const Clima::Luzes& luzes() const { return luzes_; }

    bool fechada() const { return portao_.get() != nullptr; }
    void por_vivos(int quantos);  // who must still fall before the gate opens
    void abrir_portao();

    void ao_entrar() override;
    void ao_sair() override;
    void desenhar(Pintor& p) override;
    std::optional<Ret> moldura() const override { return fundo(); }

  private:
    class Azulejos;
    class Nuvem;
    class Portao;
    Ret fundo() const { return Ret({}, tudo.tamanho()).crescido(4000); }
    void enfeitar(const Valor& s);
    void murar();
    void por_portao();
    void soltar_nuvens();

    Mundo& mundo_;
    std::vector<Ref<Visual>> coisas_;  // in the layers of the world
    Clima::Luzes luzes_;
    Ref<Portao> portao_;
    Ref<Letreiro> aviso_;
};
