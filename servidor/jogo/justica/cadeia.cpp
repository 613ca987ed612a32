/*
 * Holds characters with time left to serve in the cell, and puts them out when it is over. Each
 * tick sorts those present by jailedUntil and by the map they are seen in, frees whoever still
 * stands in the cell without need, and counts the seconds that a prisoner spends elsewhere, the
 * court excepted. That count lives in the connection's state as Pena; once it is full, tick locks
 * him up and barrado refuses him other maps.
 */
#include "servidor/jogo/justica/cadeia.h"

#include <utility>
#include <vector>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/chao/chao_servidor.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr int A_CAMINHO_S = 30;     // so long, in all, may he be elsewhere
// A sentence that ends at 100000 ms opens the cell at the first tick from 98500 on.
constexpr double ANTES_MS = 1500;   // his game counts the same seconds, and must find the door open
constexpr double AO_SUL_TILES = 4;  // of the town's middle he is let out

// `ate` tells which sentence the seconds in `fora_s` belong to: when jailedUntil differs from it,
// pena_de starts again from 0.
struct Pena {
    static constexpr bool DO_PERSONAGEM = true;
    double ate = 0;
    int fora_s = 0;
};

// A new sentence begins anew.
Pena& pena_de(const Conexao::Ref& cx) {
    auto& pena = cx->estado<Pena>();
    if (const double ate = cx->ch["jailedUntil"].real(); pena.ate != ate) pena = {.ate = ate};
    return pena;
}

}  // namespace

bool Cadeia::no_tribunal(std::string_view mapa) {
    // Only the beginning of the name is compared, so a room called "int:julgamento2" would count
    // as court too.
    return mapa.starts_with("int:") && mapa.substr(4).starts_with(TRIBUNAL);
}

const char* Cadeia::barrado(const Conexao::Ref& cx, std::string_view mapa) {
    if (!Personagem::preso(cx->ch) || mapa == CELA || no_tribunal(mapa)) return nullptr;
    const auto& aqui = cx->estado<Presenca>().pos;
    // Until he has been seen in the cell he has his seconds to get there; once he is in it, only
    // the court is open to him.
    return (aqui && aqui->mapa == CELA) || pena_de(cx).fora_s >= A_CAMINHO_S ? "estando preso" : nullptr;
}

void Cadeia::tick() {
    const double agora = JS::agora();
    std::vector<Conexao::Ref> presos, soltos;
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const auto& aqui = cx->estado<Presenca>().pos;
        if (!aqui) continue;
        if (cx->ch["jailedUntil"].real() > agora + ANTES_MS)
            presos.push_back(cx);
        else if (aqui->mapa == CELA)
            soltos.push_back(cx);
    }
    for (const Conexao::Ref& cx : soltos) soltar(cx);
    for (const Conexao::Ref& cx : presos) {
        const std::string& mapa = cx->estado<Presenca>().pos->mapa;
        if (no_tribunal(mapa)) continue;
        // Asked at each tick in the cell, so that packages are also taken from one who came there
        // without trancar.
        if (mapa == CELA)
            tirar_pacotes(cx);
        else if (++pena_de(cx).fora_s >= A_CAMINHO_S)
            trancar(cx);
    }
}

void Cadeia::trancar(const Conexao::Ref& cx) {
    const Vec2 la = ponto_de(dados().obter("interiors")["rooms"]["cela"]["spawn"]);
    // The packages must fall before he is moved, or they would not lie where he was caught.
    s_.vida->renascer(cx, true);
    tirar_pacotes(cx);
    s_.naval->soltar(cx, "Você está preso.");
    Posicao cela;
    cela.mapa = CELA, cela.x = la.x, cela.y = la.y;
    s_.mundo->levar(cx, std::move(cela));
}

void Cadeia::tirar_pacotes(const Conexao::Ref& cx) {
    if (s_.chao->deixar_pacotes(cx))
        s_.rede.avisar(
            cx, "aviso",
            dic({{"texto", "Na prisão não entram pacotes: os seus ficaram no chão, onde você estava."}}));
}

// In a town, however far that is from where he was caught.
void Cadeia::soltar(const Conexao::Ref& cx) {
    const auto& mundo = cx->estado<PosicaoSalva>().mundo;
    const Valor vilas = dados().obter("world")["net"]["towns"];
    std::string qual = cx->ch["jailCity"].texto();
    // An unknown town gives way to the one nearest to his last place in the world. If that is not
    // known either, nothing happens, and the next tick tries again while he is in the cell.
    if (!vilas.tem(qual) && mundo) qual = Lugares::cidade_perto(mundo->x, mundo->y);
    // A town at tile 50,60 lets him out at 50,64.
    if (const Valor& vila = vilas[qual]; !vila.nulo())
        s_.tele->levar(cx, vila[0].real() * TILE, (vila[1].real() + AO_SUL_TILES) * TILE);
}
