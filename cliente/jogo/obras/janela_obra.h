// "Construção": a work as it stands, what its phase still needs, and the button that brings it.
#pragma once

#include <string>

struct ObraNaJanela {
    std::string id;
};
