// EfeitosOutros lets players see each other fight: blows, shots and skills of one player are told to those
// around him, and shown at his figure on their screens. Nobody gets hurt by what it shows.
//
//   fx.enviar("m", {.sid = mob.sid});                      // a blow at a monster
//   fx.enviar("h", {.onde = ponto}, habilidade, ponto);    // a skill
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogo/habilidades/fx.h"
#include "motor/palco/no.h"

class Ator;
class Jogo;

// What was aimed at: another player, a monster by its number, or a place.
struct AlvoDeFx {
    std::string jid = {};
    Valor sid = {};
    std::optional<Vec2> onde = {};
};
struct MiraDeFx {
    Vec2 onde;
    std::optional<double> ang = {};
};

class EfeitosOutros : public No {
  public:
    using Alvo = AlvoDeFx;
    using Mira = MiraDeFx;

    explicit EfeitosOutros(Jogo& jogo);

    // "a" a shot, "m" a blow, "h" a skill, "u" an ultimate: of that one others see the charge and its name.
    void enviar(std::string_view k, const Alvo& alvo = {}, const Valor& habilidade = {},
                const std::optional<Mira>& mira = {});
    void receber(const Valor& p, std::string_view de);
    // What others see of the hero's plain blow, for himself.
    void meu_golpe(const Fx::Alvo& alvo);

    int desenhados = 0;  // of what others sent

    void ao_entrar() override;

  private:
    using Onde = std::function<std::optional<Fx::Alvo>()>;
    struct Cena;  // who did what to whom

    Onde alvo_de(const Valor& p) const;
    void tiro(const Cena& c) const;
    void golpe(const Cena& c);
    void mostrar_golpe(const Valor& classe, const Valor& veste, const Fx::Alvo& alvo);
    void habilidade(const Cena& c);
    void conjurar(const Cena& c, const Valor& sk) const;
    void mostrar(const Valor& sk, Ator& quem, const std::optional<Vec2>& mira,
                 const std::optional<Fx::Alvo>& alvo, const Onde& segue) const;
    void ultimate(const Cena& c) const;
    void desfecho(const Cena& c, const Valor& ult) const;

    Jogo& jogo_;
    bool vira_ = false;  // blows come from both sides in turn
};
