// Ausencia is what happens to a character whose player left in the middle of a fight: it stays in the world
// for a while, others see it and may still kill it. Pulling the plug saves nobody.
//
// Whoever comes back meanwhile finds the character as it is; one that was killed dies at the next entry.
#pragma once

#include <functional>
#include <string>

#include "servidor/rede/conexao.h"

class Banco;
class Entrada;
class Personagens;
class Presentes;

class Ausencia {
  public:
    // Set while the player is gone. In game time.
    struct Estado {
        double desde = 0, ate = 0;
        void campos(auto&& f) { f("desde", desde), f("ate", ate); }
    };

    Ausencia(Banco& banco, Presentes& presentes, Personagens& pers, Entrada& entrada)
        : banco_(banco), presentes_(presentes), pers_(pers), entrada_(entrada) {}

    // Puts a character to death for what happened while its player was away, without counting it.
    std::function<void(const Conexao::Ref&, const std::string& por_quem)> morrer;

    static bool ausente(const Conexao::Ref& cx);

    // The line has closed and the character is stored: it goes, or stays behind.
    void ao_desligar(const Conexao::Ref& cx);
    void entrou(const Conexao::Ref& cx);
    void tick();  // once a second

    // Stores the character and takes it out of the world. Nothing for one whose player is there.
    void acabar(const Conexao::Ref& cx);
    void acabar_todas();

  private:
    Banco& banco_;
    Presentes& presentes_;
    Personagens& pers_;
    Entrada& entrada_;
};
