// The farm: soil, fences and gates, scarecrows, sheds, and every crop from seed to harvest.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ferramentas/arte_mundo/arte/quadro.h"

namespace arte {

struct PecaDaRoca {
    std::string nome;  // file name without ending, below assets/farm/v3/ unless it holds a folder itself
    std::function<Quadro()> pintar;
};
// What a farm is made of. LEIAME.md tells frame sizes for whoever writes the table `farm`.
std::vector<PecaDaRoca> pecas_da_roca();

}  // namespace arte
