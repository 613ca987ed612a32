// Quina, by the name it had before.
#pragma once

#include "comum/regras/fazendas/quina.h"

using Canto = Quina;
