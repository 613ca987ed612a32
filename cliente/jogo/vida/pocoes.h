// Still to be built. Pocoes drinks what lies in the bubbles of the bar.
#pragma once

#include <string>
#include <string_view>

class Pocoes {
  public:
    // "hp", "mana"; "" or why not
    static std::string usar(std::string_view /*tipo*/, std::string_view /*item*/ = {}) { return {}; }
};
