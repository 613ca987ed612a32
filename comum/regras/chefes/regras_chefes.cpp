/*
 * Works out the ground a boss's blow strikes, and a few numbers of the fight. The shape named in
 * `tipo` decides which fields of the ability are read; lengths in the table are tiles and become
 * pixels here. "cruz" and "marcas" also draw from the seed, so the order of the draws is part of
 * the result.
 */
#include "comum/regras/chefes/regras_chefes.h"

#include <cmath>
#include <numbers>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/masmorras/regras_masmorras.h"

std::vector<Mira> RegrasChefes::areas_do_golpe(const Valor& h, int64_t semente, Vec2 de, Vec2 la,
                                               bool fase2) {
    constexpr double VOLTA = 2 * std::numbers::pi;
    const std::string_view tipo = h["tipo"].vista();
    const auto tiles = [&](const char* k) { return h[k].real() * TILE; };
    const double rumo = (la - de).angulo(), longe = tiles("comprimento"), meia = h["meia"].real();
    Sementeira sorte(semente);

    if (tipo == "nova") return {{.onde = de, .raio = tiles("raio"), .livre = tiles("interno")}};
    if (tipo == "cone") return {{.onde = de, .ang = rumo, .longe = longe, .cone = meia}};
    if (tipo == "investida")
        return {{.onde = de, .ang = rumo, .longe = longe, .meia = JS::ou(h["largura"], 1.0) * TILE / 2}};
    std::vector<Mira> r;
    if (tipo == "cruz") {
        // Half the time the cross is turned by an eighth: four arms point to 0, 90, 180 and 270
        // degrees, or to 45, 135, 225 and 315.
        const double primeiro = sorte() < 0.5 ? 0 : VOLTA / 8, bracos = h["bracos"].real();
        for (int i = 0; i < bracos; ++i)
            r.push_back({.onde = de, .ang = primeiro + i * VOLTA / bracos, .longe = longe, .cone = meia});
    }
    if (tipo == "marcas") {
        const double n = fase2 ? JS::ou(h["nFase2"], h["n"].real()) : h["n"].real(),
                     espalha = JS::ou(h["espalha"], 3.0) * TILE;
        const auto desvio = [&] { return std::lerp(-espalha, espalha, sorte()); };
        for (int i = 0; i < n; ++i) {
            r.push_back({.onde = la, .raio = tiles("raio")});
            // The first mark stays exactly on the target; the others shift by up to `espalha` on
            // each axis.
            if (i > 0) r.back().onde.x += desvio(), r.back().onde.y += desvio();
        }
    }
    return r;
}

double RegrasChefes::sofre(const Valor& chefe, bool atordoado) {
    // A boss without `passivo` takes plain damage even while stunned; with one, stunning doubles
    // it unless the table says otherwise.
    const Valor& passivo = chefe["passivo"];
    if (!passivo.eh_dic()) return 1;
    return atordoado ? passivo["atordoado"].real(2) : passivo["danoRecebido"].real(1);
}

double RegrasChefes::pausa_ms() {
    return dados().obter("bosses")["geral"]["grupo"]["saqueIntervaloMs"].real(30000);
}
