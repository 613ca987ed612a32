// Trabalho is what the hero does with his hands for a while, with a bar over his head: felling, skinning,
// charging a scroll. One at a time; walking away or being hit ends it.
//
//   const Trabalho::Fim fim = co_await jogo.jogador->trabalho->fazer({.por = "coleta", .ms = 1400});
//   if (fim != Trabalho::Fim::Feito) co_return;
#pragma once

#include <optional>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/textura.h"
#include "motor/palco/visual.h"
#include "motor/tempo/tarefa.h"

class Jogador;

class Trabalho : public Visual {
  public:
    enum class Fim : uint8_t { Feito, Mexeu, Ferido, Parado };
    struct Feitio {
        const char* por = "";  // "coleta", "esfolar", "fazenda", "teleporte", "barco"
        double ms = 1000;
        Cor cor = "#e8c24a";
        double folga_px = 4;  // so far he may be pushed
        bool pode_andar = false;
        Textura na_mao = {};  // the tool that he swings, as its item is drawn
    };

    explicit Trabalho(Jogador& jogador);

    // Who comes second gets `Parado`.
    Tarefa<Fim> fazer(Feitio f);
    bool fazendo(std::string_view por = {}) const;
    void parar(Fim como = Fim::Parado);

    void desenhar(Pintor& p) override;

  private:
    Jogador& jogador_;
    std::optional<Feitio> atual_;
    std::optional<Fim> fim_;
    void balancar(Pintor& p) const;
    double parte_ = 0, segundos_ = 0;
};
