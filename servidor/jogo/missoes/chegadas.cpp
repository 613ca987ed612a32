#include "servidor/jogo/missoes/chegadas.h"

#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "motor/tempo/laco.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr int64_t ENTRE_OLHADAS_MS = 1000;
constexpr double RAIO_TILES = 4;

bool esta_em(const Posicao& pos, const Valor& objetivo) {
    if (objetivo["t"].vista() != "chegar" || !objetivo["ponto"].eh_lista()) return false;
    const double dx = pos.x / TILE - objetivo["ponto"][0].real();
    const double dy = pos.y / TILE - objetivo["ponto"][1].real();
    return std::hypot(dx, dy) <= JS::ou(objetivo["raio"], RAIO_TILES);
}

}  // namespace

void Chegadas::chegou_ponto(const Conexao::Ref& cx) {
    auto& estado = cx->estado<Estado>();
    const Monotonico agora = laco().agora();
    if (!contar || agora - estado.vez < ENTRE_OLHADAS_MS) return;
    estado.vez = agora;
    const Valor& aceitas = cx->ch["missoesSrv"]["aceitas"];
    const auto* presenca = cx->estado_ou_nada<Presenca>();
    if (aceitas.vazio() || !presenca || !presenca->pos || !presenca->pos->no_mundo()) return;

    const Posicao pos = *presenca->pos;
    std::vector<std::string> alvos;
    const Valor missoes = dados().obter("quests")["quests"];
    for (const Valor& missao : missoes.elementos()) {
        const Valor& aceita = aceitas[missao["id"].vista()];
        if (!JS::v(aceita)) continue;
        for (const Valor& etapa : missao["etapas"].elementos())
            for (const Valor& objetivo : etapa["objetivos"].elementos()) {
                const std::string alvo = JS::texto(objetivo["alvo"]);
                if (esta_em(pos, objetivo) &&
                    estado.feitas.insert(JS::texto(missao["id"]) + ":" + JS::texto(aceita) + ":" + alvo)
                        .second)
                    alvos.push_back(alvo);
            }
    }
    for (const std::string& alvo : alvos) contar(cx, dic({{"t", "chegar"}, {"alvo", alvo}}), "chegar");
}
