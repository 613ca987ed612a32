// IconePronto is what floats over a ripe plant or an animal that has something to give: the thing itself, going up
// and down. It is drawn in the space of whoever holds it; `base` is the middle of its lower edge at rest.
#pragma once

#include "motor/palco/pintor.h"
#include "motor/palco/textura.h"

struct IconePronto {
    Textura figura;
    Vec2 base;
    double fase = 0;  // so that not all go up together

    static IconePronto de(std::string_view item, Vec2 base, double fase);  // none: its `figura` is empty
    explicit operator bool() const { return static_cast<bool>(figura); }
    Ret lugar() const;
    void desenhar(Pintor& p) const;
};
