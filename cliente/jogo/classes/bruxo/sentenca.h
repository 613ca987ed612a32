// Sentenca is what a cursed monster carries: once it is nearly down, agony hurts it more.
#pragma once

struct Sentenca {
    double ate = 0, vida = 0, mult = 1;
};
