/*
 * Converts between tiles of a lot and of the world, and keeps the lot's cells consistent when a
 * plant is set, replaced or removed. A plant's data lie under its upper left corner, and its other
 * tiles only point there, so reading goes through planta() and writing through por(). Both take
 * coordinates of the lot, not of the world.
 */
#include "cliente/jogo/fazendas/lote.h"

#include "comum/medidas.h"
#include "comum/regras/fazendas/regras_lavoura.h"

Quina Lote::no_mundo(Quina c) const {
    return {static_cast<int>(fazenda["x"].real()) + c.i, static_cast<int>(fazenda["y"].real()) + c.j};
}
Quina Lote::do_mundo(Quina tile) const {
    return {tile.i - static_cast<int>(fazenda["x"].real()), tile.j - static_cast<int>(fazenda["y"].real())};
}

// A square of side 2 whose corner is world tile (10, 5) has its foot at x = 11 tiles and y = 7
// tiles less 2 pixels.
Vec2 Lote::pe(Quina c, int lado) const {
    const Quina m = no_mundo(c);
    return {(m.i + lado / 2.0) * TILE, (m.j + lado) * TILE - 2};
}
Vec2 Lote::meio(Quina c, int lado) const {
    const Quina m = no_mundo(c);
    return {(m.i + lado / 2.0) * TILE, (m.j + lado / 2.0) * TILE};
}

// Any tile of a larger plant leads to its corner first. Bare ground, stubble, an unreadable corner
// and an unknown crop all give nothing.
std::optional<Lote::Planta> Lote::planta(Quina c) const {
    Valor casa = cells[c.chave()];
    if (casa.tem("parte")) {
        const auto canto = Quina::ler(casa["parte"].vista());
        if (!canto) return {};
        c = *canto, casa = cells[c.chave()];
    }
    const Valor cultura = RegrasLavoura::cultura(casa["crop"].vista());
    if (!cultura.eh_dic()) return {};
    return Planta{c, casa, cultura, RegrasLavoura::lado(cultura)};
}

void Lote::limpar_restos(const Valor& cells, Quina c, const Valor& planta) {
    const auto lado = [](const Valor& cultura) { return RegrasLavoura::lado(RegrasLavoura::cultura(cultura.vista())); };
    const int n = lado(planta["crop"]);
    for (const std::string& k : cells.chaves())
        if (const auto r = cells[k].tem("resto") ? Quina::ler(k) : std::nullopt) {
            const int m = lado(cells[k]["resto"]);
            // Two squares overlap when they do on both axes. Stubble of side 2 at (0,0) goes when
            // a plant of side 1 comes to (1,1), but stays for one at (2,0), as 2 < 0 + 2 fails.
            if (r->i < c.i + n && c.i < r->i + m && r->j < c.j + n && c.j < r->j + m) cells.tirar(k);
        }
}

// Const holds for the handle only: the cells behind it change for everyone who shares them.
void Lote::por(Quina c, const Valor& planta) const {
    const std::string chave = c.chave();
    const auto cada_parte = [&](int lado, auto f) {
        for (int j = 0; j < lado; ++j)
            for (int i = 0; i < lado; ++i)
                if (i || j) f(Quina{c.i + i, c.j + j}.chave());
    };
    // The old plant's tiles are freed first, while its crop still tells how large it was. Tiles
    // that point to another corner are left alone.
    if (const auto antes = this->planta(c); antes && antes->canto == c)
        cada_parte(antes->lado, [&](const std::string& k) {
            if (cells[k]["parte"].vista() == chave) cells.tirar(k);
        });
    if (planta.nulo()) return void(cells.tirar(chave));
    if (planta.tem("crop")) limpar_restos(cells, c, planta);
    cells.por(chave, planta);
    // Stubble has no crop, so it takes up its corner alone, whatever its side was.
    const Valor cultura = RegrasLavoura::cultura(planta["crop"].vista());
    if (cultura.eh_dic())
        cada_parte(RegrasLavoura::lado(cultura), [&](const std::string& k) {
            cells.por(k, dic({{"parte", chave}}));
        });
}
