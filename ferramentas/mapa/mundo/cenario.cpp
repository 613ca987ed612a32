/*
 * Keeps the rules for what may stand where, and puts things down. A builder asks um_de for an
 * object, cabe tests its ground, and por adds it to coisas and marks its tiles, so that the next
 * cabe sees them. por itself refuses nothing but a doubled name. Roads lie on corners and uses on
 * tiles, so a tile is tested for roads at its four corners.
 */
#include "ferramentas/mapa/mundo/cenario.h"

#include <array>
#include <cmath>
#include <map>

#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

// What people look for.
bool procuram(const arte::Objeto& o) {
    constexpr std::array<std::string_view, 3> FAMILIAS = {"VIL_POCO", "VIL_PLACA", "MOV_CALDEIRAO"};
    return std::ranges::any_of(FAMILIAS, [&](std::string_view f) { return o.familia.starts_with(f); });
}

bool colhivel(std::string_view categoria) {
    constexpr std::array<std::string_view, 7> nos = {"arvore",   "pedra", "flor",   "grama",
                                                     "cogumelo", "junco", "arbusto"};
    return std::find(nos.begin(), nos.end(), categoria) != nos.end();
}

}  // namespace

namespace {
// The place in this list is the value of the Via, so both must keep one order: "barro" is at 7, as
// Via::Barro is.
constexpr std::array<std::string_view, 9> FOLHAS_DAS_VIAS = {"",      "terra", "areia", "gelo", "nevada",
                                                             "cinza", "pedra", "barro", "laje"};
}

std::string_view folha_da_via(Via via) { return FOLHAS_DAS_VIAS[static_cast<size_t>(via)]; }

Via via_por_nome(std::string_view folha) {
    const auto* i = std::find(FOLHAS_DAS_VIAS.begin(), FOLHAS_DAS_VIAS.end(), folha);
    return i == FOLHAS_DAS_VIAS.end() ? Via::Nenhuma : static_cast<Via>(i - FOLHAS_DAS_VIAS.begin());
}

// Plan, terrain and roads are held by reference and must outlive the Cenario. Corner grids are one
// larger than tile grids, as the last tile has a far corner, too.
Cenario::Cenario(const Plano& p, Terreno& t, const Estradas& e)
    : plano(p),
      terreno(t),
      estradas(e),
      chao(LARGURA_MUNDO + 1, ALTURA_MUNDO + 1),
      via(LARGURA_MUNDO + 1, ALTURA_MUNDO + 1, Via::Nenhuma),
      alto(LARGURA_MUNDO + 1, ALTURA_MUNDO + 1),
      uso(LARGURA_MUNDO, ALTURA_MUNDO),
      encosta(LARGURA_MUNDO, ALTURA_MUNDO),
      isolado(LARGURA_MUNDO, ALTURA_MUNDO),
      a_vista(LARGURA_MUNDO, ALTURA_MUNDO),
      procurado(LARGURA_MUNDO, ALTURA_MUNDO) {}

void Cenario::marcar(int x0, int y0, int x1, int y1, uint8_t marcas) {
    for (int y = y0; y <= y1; ++y)
        for (int x = x0; x <= x1; ++x) marcar(x, y, marcas);
}

// A tree with its foot here or up to three rows below could hold its crown before the opening.
// With tx 10 and a half width of 1 this marks columns 7 to 12.
void Cenario::deixar_a_vista(int tx, int ty, int meia_largura) {
    constexpr int COPA = 2, TRONCO = 3;  // tiles
    for (int y = ty; y <= ty + TRONCO; ++y)
        for (int x = tx - meia_largura - COPA; x < tx + meia_largura + COPA; ++x)
            if (a_vista.dentro(x, y)) a_vista.em(x, y) = 1;
}

bool Cenario::tem_via(int tx, int ty) const {
    return via.perto(tx, ty) != Via::Nenhuma || via.perto(tx + 1, ty) != Via::Nenhuma ||
           via.perto(tx, ty + 1) != Via::Nenhuma || via.perto(tx + 1, ty + 1) != Via::Nenhuma;
}

// An odd building stands on the line between tiles and covers half a tile at each end: one 3 broad
// blocks tx-2 to tx+1, while any other thing 3 broad blocks tx-1 to tx+1.
Cenario::Pegada Cenario::pegada(const arte::Objeto& o, int tx, int ty) {
    const int direita = o.pegada_l - o.pegada_l / 2 - 1;
    const bool casa = o.categoria == "construcao" && o.pegada_l % 2 && o.pegada_l > 1;
    return {tx - o.pegada_l / 2 - casa, ty - o.pegada_a + 1, tx + direita, ty};
}

bool Cenario::fechado(int tx, int ty) const {
    if (tx < BORDA_MUNDO || ty < BORDA_MUNDO || tx >= LARGURA_MUNDO - BORDA_MUNDO ||
        ty >= ALTURA_MUNDO - BORDA_MUNDO)
        return true;
    // Cut-off ground is asked before bridges and stairs, and these before what is solid or wet,
    // because they lead over it.
    if (isolado.em(tx, ty)) return true;
    if (uso.em(tx, ty) & (PASSARELA | ESCADA)) return false;
    return (uso.em(tx, ty) & SOLIDO) || terreno.molhado(tx, ty);
}

bool Cenario::tapa(const arte::Objeto& o, int tx, int ty) const {
    const Pegada p = pegada(o, tx, ty);
    // The picture counts with 0.8 of its width. At 32 pixels to a tile, a width of 160 gives 2
    // columns to each side, and a pe_y of 112 gives 3 rows up.
    const int lado = static_cast<int>(std::lround(0.4 * o.largura / PONTOS_TILE)),
              topo = ty - (o.pe_y - PONTOS_TILE / 2) / PONTOS_TILE;
    for (int y = topo; y < p.y0; ++y)
        for (int x = std::min(p.x0, tx - lado); x <= std::max(p.x1, tx + lado); ++x)
            if (procurado.dentro(x, y) && procurado.em(x, y)) return true;
    return false;
}

bool Cenario::cabe(const arte::Objeto& o, int tx, int ty) const {
    if (o.categoria == "arvore" && a_vista.perto(tx, ty)) return false;
    const Pegada p = pegada(o, tx, ty);
    const auto proibido =
        static_cast<uint8_t>(SOLIDO | CONSTRUCAO | (o.colide ? LIVRE : 0) | (procuram(o) ? COBERTO : 0));
    for (int y = p.y0; y <= p.y1; ++y)
        for (int x = p.x0; x <= p.x1; ++x) {
            if (!uso.dentro(x, y) || (uso.em(x, y) & proibido) || terreno.molhado(x, y)) return false;
            if (tem_via(x, y)) return false;
        }
    return !tapa(o, tx, ty);
}

void Cenario::por(const arte::Objeto& pedido, int tx, int ty, int dx, int dy) {
    const arte::Objeto* em_terra =
        terreno.molhado(tx, ty) ? nullptr : um_de(pedido.familia + "_EM_TERRA", tx, ty);
    const arte::Objeto& o = em_terra ? *em_terra : pedido;  // boats lie otherwise on land
    // An even width has its middle on a line between two tiles, so the foot goes to the tile's
    // left edge. This must agree with pegada.
    const bool na_linha = o.pegada_l % 2 == 0 || (o.categoria == "construcao" && o.pegada_l > 1);
    // Only the pointer is kept, so the object must live as long as coisas.
    Coisa c{&o, tx * PONTOS_TILE + (na_linha ? 0 : PONTOS_TILE / 2) + dx, pe_y(ty) + dy, ""};
    if (colhivel(o.categoria)) {
        // The name comes from the tile, not from the shifted foot. It stays taken even where it is
        // cleared below, so a second of the kind is dropped there as well, before it marks
        // anything.
        c.oid = o.categoria + "_" + std::to_string(tx) + "_" + std::to_string(ty);
        if (!nomes_.insert(c.oid).second) return;  // two of a kind on one tile could not be told apart
        const int px = c.x / PONTOS_TILE, py = c.y / PONTOS_TILE;
        // Seas have nothing to give, and nobody fells what grows in a town.
        if (regiao(px, py).mar() ||
            std::ranges::any_of(plano.vilas, [&](const Vila& v) { return v.contem(px, py); }))
            c.oid.clear();
    }
    if (o.colide) {
        const Pegada p = pegada(o, tx, ty);
        marcar(p.x0, p.y0, p.x1, p.y1, o.categoria == "construcao" ? SOLIDO | CONSTRUCAO : SOLIDO);
    }
    if (procuram(o)) {
        const Pegada p = pegada(o, tx, ty);
        for (int y = p.y0; y <= p.y1; ++y)
            for (int x = p.x0; x <= p.x1; ++x) procurado.por(x, y, 1);
    }
    coisas.push_back(std::move(c));
}

bool Cenario::por_se_couber(const arte::Objeto* o, int tx, int ty, int dx, int dy) {
    if (!o || !cabe(*o, tx, ty)) return false;
    por(*o, tx, ty, dx, dy);
    return true;
}

const arte::Objeto* Cenario::um_de(std::string_view familia, int tx, int ty) {
    // Built at the first call and kept. A family is in it only with at least one object, so the
    // remainder never divides by zero.
    static const auto familias = [] {
        std::map<std::string, std::vector<const arte::Objeto*>, std::less<>> f;
        for (const arte::Objeto& o : arte::objetos()) f[o.familia].push_back(&o);
        return f;
    }();
    const auto f = familias.find(familia);
    return f == familias.end() ? nullptr : f->second[sorte_do_lugar(tx, ty, 77) % f->second.size()];
}
