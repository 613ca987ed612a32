/*
 * Decides whether a player may be in the room his game names. The constructor gathers the tiles of
 * doors from the map's pieces, and `barrado` reads the door's tile out of the room name and
 * compares it with the last place remembered in the open world. A pass left by `deixar` goes
 * before that check until it runs out.
 */
#include "servidor/mundo/portas.h"

#include <charconv>
#include <cmath>

#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "servidor/mundo/posicao_salva.h"

namespace {

constexpr std::string_view SALA = "int:", CELA = "int:cela";
constexpr double ALCANCE = 8 * TILE;  // he may have run on since his last report

// A connection holds one pass; a new one replaces it.
struct Chamado {
    std::string sala;
    double ate = 0;
};

int tile(const Valor& px) { return static_cast<int>(JS::round(px.real() / TILE)); }

// The number behind the last "_", which it takes off; -1 without one.
int numero_do_fim(std::string_view& t) {
    // A tail that is not wholly a number, such as "_7a", also gives -1 and leaves the text as it
    // was.
    const size_t i = t.rfind('_');
    if (i == t.npos) return -1;
    int n = -1;
    const char* fim = t.data() + t.size();
    if (std::from_chars(t.data() + i + 1, fim, n).ptr != fim) return -1;
    t.remove_suffix(t.size() - i);
    return n;
}

}  // namespace

Portas::Portas(Mapa& mapa) {
    for (int cy = 0; cy < mapa.linhas(); ++cy)
        for (int cx = 0; cx < mapa.colunas(); ++cx)
            if (const auto p = mapa.pedaco(cx, cy))
                for (const Valor& n : p->npcs.elementos())
                    if (JS::v(n["door"])) portas_.emplace(tile(n["x"]), tile(n["y"]));
}

void Portas::deixar(Conexao& cx, const std::string& sala, double ate) { cx.estado<Chamado>() = {sala, ate}; }

const char* Portas::barrado(const Conexao::Ref& cx, std::string_view mapa) const {
    if (!mapa.starts_with(SALA)) return nullptr;
    if (const auto* c = cx->estado_ou_nada<Chamado>();
        c && c->ate > JS::agora() && mapa.substr(SALA.size()).starts_with(c->sala + "_"))
        return nullptr;
    if (mapa == CELA) return cx->ch["jailedUntil"].real() > JS::agora() ? nullptr : "sem estar preso";
    // The order matters, as each call shortens the name: "int:casa_12_7" gives y 7 first, then x
    // 12.
    const int y = numero_do_fim(mapa), x = numero_do_fim(mapa);
    if (!portas_.contains({x, y}) && !(outra && outra(x, y))) return "sem porta";
    const auto& esteve = cx->estado<PosicaoSalva>().mundo;
    const bool perto = esteve && esteve->distancia(Vec2(x, y) * TILE) <= ALCANCE;
    return perto ? nullptr : "longe da porta";
}
