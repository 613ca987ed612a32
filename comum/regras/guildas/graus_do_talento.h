// How often a guild may learn one of its talents.
#pragma once

#include "comum/js.h"

inline double graus_do_talento(const Valor& talento) { return JS::ou(talento["max"], 5.0); }
