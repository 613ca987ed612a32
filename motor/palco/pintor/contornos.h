// Outlines in pixels, and how they are filled. Only the painter's own sources include this.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "motor/palco/pintor.h"

namespace pintura {

// How many corners a circle of so many pixels needs to look round.
int cantos(double raio_px);

void juntar_arco(std::vector<Vec2>& v, const Transforma& t, Vec2 meio, Vec2 raios, double de, double ate,
                 int n);
void juntar_circulo(std::vector<Vec2>& v, const Transforma& t, Vec2 meio, Vec2 raios, double px);
// A box with round corners: always the same number of points for the same counts, so that two of them can be
// joined to a border.
void juntar_caixa(std::vector<Vec2>& v, const Transforma& t, const Ret& r, const std::array<Vec2, 4>& raios,
                  const std::array<int, 4>& n);

// Fills an outline; its edge fades over one pixel.
void encher(Pintor& p, std::span<const Vec2> px, const Cor& cor, bool convexo = true);
// The band between two closed outlines of equally many points; `a` outside.
void faixa(Pintor& p, std::span<const Vec2> a, std::span<const Vec2> b, const Cor& ca, const Cor& cb);

}  // namespace pintura
