// EmCurso is what the player has under way in a window while that is built anew: text, keyboard and caret
// of its fields, and how far its lists are scrolled. Controls are told apart by their `nome`; those without
// one start anew.
//
//   em_curso.guardar(janela);
//   … everything in it is thrown away and built again …
//   em_curso.devolver(janela);
#pragma once

#include <map>
#include <string>

#include "motor/palco/controles/campo.h"

class EmCurso {
  public:
    // The name of what stands in for something that is still on its way: what belongs there is kept until it
    // has come.
    static constexpr char CARREGANDO[] = "Carregando";

    void guardar(const No& ramo);
    void devolver(No& ramo) const;

  private:
    void ler(const No& no);

    std::map<std::string, Campo::Andamento, std::less<>> campos_;
    std::map<std::string, Vec2, std::less<>> listas_;
};
