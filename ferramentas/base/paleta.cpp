/*
 * Builds the colour table from literal 0xRRGGBB numbers at the first request and lends out that
 * same table from then on. A name becomes an index by a walk through the table, so an index is
 * nothing but the place of a row. A row put in between moves the index of those after it.
 */
#include "ferramentas/base/paleta.h"

#include <array>

namespace {

// Each cast keeps the low eight bits, so the shifts need no mask: 0x0d0b14 gives 13, 11, 20.
Cor8 cor(unsigned rgb) {
    return {static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8), static_cast<uint8_t>(rgb), 255};
}

// The ramp keeps only a view of its name, so the text must outlive it, as string literals do.
Rampa rampa(std::string_view nome, std::initializer_list<unsigned> cores) {
    Rampa r{nome, {}};
    for (unsigned c : cores) r.cores.push_back(cor(c));
    return r;
}

}  // namespace

const std::vector<Rampa>& paleta() {
    static const std::vector<Rampa> rampas = {
        rampa("ink", {0x0d0b14, 0x1c1a29, 0x2f2d42, 0x4a4a62, 0x6b6d85, 0x9396a8, 0xbfc3cc, 0xe8eaee}),
        rampa("skinA", {0x5a2b2e, 0x8f4a3f, 0xc47a56, 0xe9a877, 0xf7d0a2, 0xffe9cb}),
        rampa("skinB", {0x35191d, 0x55291f, 0x7b4329, 0xa3653d, 0xc98c5b, 0xe6b98a}),
        rampa("grass", {0x14262b, 0x1d3f33, 0x2b5f38, 0x43853f, 0x6cab48, 0xa3cc5e, 0xd6e68a}),
        rampa("moss", {0x1f2418, 0x3a3f20, 0x5b602b, 0x838638, 0xaeab4e, 0xd4cc78}),
        rampa("teal", {0x0f2733, 0x144652, 0x1d6b70, 0x2f9488, 0x5cbfa1, 0xa4e3c0}),
        rampa("sea", {0x10183a, 0x17305f, 0x1f5189, 0x2f7bb0, 0x55a9cf, 0x93d5e6, 0xd3f3f5}),
        rampa("violet", {0x1e1233, 0x3a1d5a, 0x5f2f86, 0x8a4bb0, 0xb878d2, 0xe0b1ea}),
        rampa("rose", {0x3a0f2a, 0x6b1a3d, 0xa32a4b, 0xd84b5c, 0xf28a83, 0xffc9b5}),
        rampa("ember", {0x3b1216, 0x74201b, 0xb43c1f, 0xe2692b, 0xf79b3f, 0xffcf6b, 0xfff2b3}),
        rampa("gold", {0x3f2310, 0x704214, 0xa86c1d, 0xd99a2b, 0xf3c84d, 0xffeb96}),
        rampa("wood", {0x231519, 0x3f2426, 0x633a2d, 0x8c5838, 0xb57f4c, 0xd9ab72, 0xf0d3a0}),
        rampa("sand", {0x5a3f35, 0x8c6747, 0xba925e, 0xdcbb7f, 0xf0dca6, 0xfbf1d0}),
        rampa("stone", {0x1d1e26, 0x33363f, 0x50545a, 0x72777a, 0x989d99, 0xc0c4ba, 0xe2e3d6}),
        rampa("snow", {0x3a4a6e, 0x5d76a0, 0x8aa6c6, 0xb6cfe0, 0xdcebf2, 0xfbfdfd}),
    };
    return rampas;
}

// Names must match exactly, case included; check for -1 before using the result as an index.
int indice_rampa(std::string_view nome) {
    const auto& rampas = paleta();
    for (size_t i = 0; i < rampas.size(); ++i)
        if (rampas[i].nome == nome) return static_cast<int>(i);
    return -1;
}
