// Vida is a member that lets others ask whether the object that holds it still lives: tasks, timers and
// signal connections tied to a Vida end with it.
#pragma once

#include <memory>

class Vida {
  public:
    using Elo = std::weak_ptr<const void>;

    Vida() : ficha_(std::make_shared<char>()) {}
    // A life is not copied with its object: the copy lives its own.
    Vida(const Vida&) : Vida() {}
    Vida& operator=(const Vida&) { return *this; }

    Elo elo() const { return ficha_; }
    // Ends everything tied to this life so far; the object goes on with a new one.
    void recomecar() { ficha_ = std::make_shared<char>(); }

  private:
    std::shared_ptr<const void> ficha_;
};
