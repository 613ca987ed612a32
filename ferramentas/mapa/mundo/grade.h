// Grade is a rectangle of values laid over the world: one per tile, or one per tile corner.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

template <class T>
class Grade {
  public:
    Grade() = default;
    Grade(int largura, int altura, T valor = {})
        : largura_(largura), altura_(altura), dados_(static_cast<size_t>(largura) * altura, valor) {}

    int largura() const { return largura_; }
    int altura() const { return altura_; }
    bool dentro(int x, int y) const { return x >= 0 && y >= 0 && x < largura_ && y < altura_; }

    T& em(int x, int y) { return dados_[static_cast<size_t>(y) * largura_ + x]; }
    const T& em(int x, int y) const { return dados_[static_cast<size_t>(y) * largura_ + x]; }
    // Outside the grid the nearest value at its edge counts.
    const T& perto(int x, int y) const {
        return em(std::clamp(x, 0, largura_ - 1), std::clamp(y, 0, altura_ - 1));
    }
    void por(int x, int y, T valor) {
        if (dentro(x, y)) em(x, y) = valor;
    }

    std::vector<T>& dados() { return dados_; }
    const std::vector<T>& dados() const { return dados_; }

  private:
    int largura_ = 0, altura_ = 0;
    std::vector<T> dados_;
};

using Mascara = Grade<uint8_t>;  // 0 or 1
