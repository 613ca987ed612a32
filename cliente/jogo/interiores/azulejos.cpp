// A room that is laid of tiles, with its door in the middle of the lower wall.
#include <algorithm>

#include "cliente/jogo/interiores/sala.h"
#include "cliente/mundo/mundo.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "motor/palco/pintor.h"

namespace {

class Vao : public Visual {  // the dark doorway
    void desenhar(Pintor& p) override { p.ret({0, 0, 2 * TILE, TILE}, "#241408"); }
};

}  // namespace

void Sala::montar_de_azulejos() {
    const double W = tamanho.x, H = tamanho.y, meio = W / 2;
    // Part rows are dropped, so 2.7 gives 2. The solid part is at least one tile high, even with
    // no rows at all.
    const double fileiras = std::floor(def["wallRows"].real()), alto = std::max(TILE, TILE * fileiras);
    const bool fora = JS::v(def["outdoor"]);
    const auto imagem = [&](const char* qual) {
        const auto a = mundo_.aparencia(JS::texto(def[qual]));
        return a ? a->imagem : Textura();
    };
    const Textura piso = imagem("floor"), muro = imagem("wall");
    for (double y = 0; y < H; y += TILE)
        for (double x = 0; x < W; x += TILE) {
            // Outdoors only the first row is edge; indoors it is as many rows as the wall has.
            const bool beira =
                x == 0 || x >= W - TILE || y >= H - TILE || (fora ? y == 0 : y < TILE * fileiras);
            // Two tiles of the lowest row around the middle: in a room 10 tiles wide, columns 4
            // and 5. The walls below leave the same gap, so the two must be changed together.
            const bool porta = y >= H - TILE && x >= meio - TILE && x < meio + TILE;
            por_imagem(beira && !porta ? muro : piso, {x, y}, CHAO);
        }
    if (!fora) {
        auto& v = criar<Vao>();
        v.posicao = {meio - TILE, H - TILE};
        v.ordem = CHAO + 1;
    }
    escrever("Saída", {meio, H - 4});
    for (const Ret& r :
         {Ret(0, 0, W, alto), Ret(0, 0, TILE, H), Ret(W - TILE, 0, TILE, H),
          Ret(0, H - TILE, meio - TILE, TILE), Ret(meio + TILE, H - TILE, W - meio - TILE, TILE)})
        parede(r);

    for (const Valor& i : def["items"].elementos()) {
        auto m = movel(JS::texto(i["id"]), i["scale"].real(1));
        // Furniture without a picture is left out whole, with its wall and its role.
        if (!m) continue;
        const bool deitado = JS::v(i["flat"]);
        // Flat things lie under all that is sorted by its y, and never get a wall.
        por(std::move(m), ponto_de(i), deitado ? -500 : i["y"].real(), i);
        // `coll` holds two corners, `parede` wants a size: 10, 20, 42, 32 becomes a wall at 10, 20
        // that is 32 wide and 12 high.
        const Valor& c = i["coll"];
        if (c.eh_lista() && !deitado)
            parede({c[0].real(), c[1].real(), c[2].real() - c[0].real(), c[3].real() - c[1].real()});
        if (JS::v(i["role"])) interativos.push_back({.papel = JS::texto(i["role"]), .onde = ponto_de(i)});
    }
    for (const Valor& n : def["extraNpcs"].elementos()) ator(n, n["cid"].vista()), pe_de_pessoa(ponto_de(n));
    for (const Valor& c : def["collExtra"].elementos())
        if (JS::v(c["v"])) parede({TILE * c["i"].real(), TILE * c["j"].real(), TILE, TILE});

    // The owner comes with the building and his place with the room; without either nobody is put
    // there.
    if (JS::v(predio_["npc"]["cid"]) && JS::v(def["npc"])) por_dono(ponto_de(def["npc"]), def["npc"]);
    entrada = {meio, H - 46};
}
