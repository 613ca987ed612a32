// Derivado is something worked out from the game's tables, worked out again once one of them was replaced.
//
//   static thread_local Derivado<Curva> curva(montar_curva);
//   curva().custo                  // good for the moment: keep no reference
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <utility>

#include "comum/dados.h"

template <class T>
class Derivado {
  public:
    explicit Derivado(std::function<T()> montar) : montar_(std::move(montar)) {}

    const T& operator()() {
        if (!feito_ || versao_ != dados().versao()) {
            versao_ = dados().versao();
            feito_ = montar_();
        }
        return *feito_;
    }

  private:
    std::function<T()> montar_;
    std::optional<T> feito_;
    uint64_t versao_ = 0;
};
