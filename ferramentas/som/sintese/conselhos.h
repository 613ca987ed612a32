// A second pair of ears for whoever writes music: where a tune leaves the craft. Advice, not mistakes: a few
// are meant.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/som/sintese/partitura.h"

std::vector<std::string> conselhos(const Partitura& peca);
