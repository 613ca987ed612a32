// Still to be built; until then it changes nothing and forbids nothing.
//
// Montaria is what carries somebody, the hero or another: he sits on it as long as it is kept.
//
//   montaria_ = std::make_unique<Montaria>(jogo, *ator, "carroca");
//   montaria_->acompanhar(dir, px_por_s);                       // every frame
#pragma once

#include <string_view>

#include "cliente/atores/ator.h"

class Jogo;

class Montaria {
  public:
    Montaria(Jogo& /*jogo*/, Ator& quem, std::string_view /*veic*/) : quem_(&quem) {}
    Montaria(const Montaria&) = delete;
    Montaria& operator=(const Montaria&) = delete;

    void acompanhar(std::string_view /*dir*/, double /*px_por_s*/) {}
    double altura() const { return quem_ ? quem_->altura() : 0; }  // of the whole, for the names above it

  private:
    Ref<Ator> quem_;
};
