// Montaria is what carries somebody, the hero or another: he sits on it as long as it is kept. It walks below his
// figure, so it stands and goes where he does; what of it lies before his legs is drawn over him.
//
//   montaria_ = std::make_unique<Montaria>(jogo, *ator, "carroca");
//   montaria_->acompanhar(dir, px_por_s);                       // every frame
#pragma once

#include <string>
#include <string_view>

#include "cliente/atores/ator.h"
#include "motor/palco/sprite.h"

class Jogo;

class Montaria {
  public:
    Montaria(Jogo& jogo, Ator& quem, std::string_view veic);
    ~Montaria();
    Montaria(const Montaria&) = delete;
    Montaria& operator=(const Montaria&) = delete;

    void acompanhar(std::string_view dir, double px_por_s);
    double altura() const;    // of the whole, for the names above it
    double a_frente() const;  // so far before him reaches the animal that pulls his cart, in pixels
    // Still that one below that figure; else it is time for another.
    bool serve(const Ator* quem, std::string_view veic) const { return quem_.get() == quem && veic_ == veic; }

  private:
    void sentar();

    std::string veic_;
    Ref<Ator> quem_, ela_;
    Ref<Sprite> frente_;
    double cabeca_ = 0;  // how high the rider's lies
    bool no_lombo_;      // of an animal, with no cart behind it
};
