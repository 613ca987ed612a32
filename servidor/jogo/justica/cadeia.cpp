#include "servidor/jogo/justica/cadeia.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

constexpr int A_CAMINHO_S = 30;          // so long, in all, may he be elsewhere
constexpr int64_t SAIR_ATE_MS = 600000;  // his game may sleep when his time is over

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

bool no_tribunal(std::string_view mapa) {
    return mapa.starts_with("int:") && mapa.substr(4).starts_with(Cadeia::TRIBUNAL);
}

}  // namespace

const char* Cadeia::barrado(const Conexao::Ref& cx, std::string_view mapa) {
    if (!Personagem::preso(cx->ch) || mapa == CELA || no_tribunal(mapa)) return nullptr;
    const auto& aqui = cx->estado<Presenca>().pos;
    return (aqui && aqui->mapa == CELA) || pena_de(cx).fora_s >= A_CAMINHO_S ? "estando preso" : nullptr;
}

void Cadeia::tick() {
    std::vector<Conexao::Ref> presos;
    std::ranges::copy_if(s_.presentes.todos(), std::back_inserter(presos),
                         [](const Conexao::Ref& cx) { return Personagem::preso(cx->ch); });
    for (const Conexao::Ref& cx : presos) {
        const auto& aqui = cx->estado<Presenca>().pos;
        if (!aqui || no_tribunal(aqui->mapa)) continue;
        if (aqui->mapa == CELA)
            abrir_caminho(cx);
        else if (++pena_de(cx).fora_s >= A_CAMINHO_S)
            trancar(cx);
    }
}

void Cadeia::trancar(const Conexao::Ref& cx) {
    const Valor la = dados().obter("interiors")["rooms"]["cela"]["spawn"];
    s_.vida->renascer(cx, true);
    s_.naval->soltar(cx, "Você está preso.");
    s_.mundo->posicao(cx, dic({{"mapa", CELA}, {"x", la["x"].real()}, {"y", la["y"].real()}}));
}

// From the cell he comes out in a town, however far that is from where he was caught.
void Cadeia::abrir_caminho(const Conexao::Ref& cx) const {
    const auto& mundo = cx->estado<PosicaoSalva>().mundo;
    const Valor vilas = dados().obter("world")["net"]["towns"];
    std::string qual = cx->ch["jailCity"].texto();
    if (!vilas.tem(qual) && mundo) qual = Lugares::cidade_perto(mundo->x, mundo->y);
    const Valor& vila = vilas[qual];
    if (vila.nulo()) return;
    Posicao la;
    la.x = vila[0].real() * TILE, la.y = (vila[1].real() + 4) * TILE;
    Seguranca::liberar_salto(*cx, SAIR_ATE_MS, la);
}
