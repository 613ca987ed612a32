// Writes the world art's part of the game package: tile sheets, roads, bridges, water, things, farm pieces,
// totems, and the table `assets_catalog`.
#pragma once

#include <string>
#include <vector>

namespace arte {

// `acrescimos`: JSON files by which other workshops add their own entries to the catalogue. False when
// something could not be written or read; the reason is printed.
bool gravar_pacote(const std::string& pasta, const std::vector<std::string>& acrescimos);

}  // namespace arte
