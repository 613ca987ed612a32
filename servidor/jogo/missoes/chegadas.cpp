#include "servidor/jogo/missoes/chegadas.h"

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "motor/tempo/laco.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr int64_t ENTRE_OLHADAS_MS = 1000;

// A place that a quest sends people to.
struct Destino {
    double x = 0, y = 0, raio = 0;  // tiles
    std::string missao, alvo;

    bool tem(const Posicao& pos) const {
        const double dx = pos.x / TILE - x, dy = pos.y / TILE - y;
        return dx * dx + dy * dy <= raio * raio;
    }
};

std::vector<Destino> ler_destinos() {
    std::vector<Destino> r;
    for (const Valor& missao : dados().obter("quests")["quests"].elementos())
        for (const Valor& etapa : missao["etapas"].elementos())
            for (const Valor& o : etapa["objetivos"].elementos())
                if (o["t"].vista() == "chegar" && o["ponto"].eh_lista())
                    r.push_back({o["ponto"][0].real(), o["ponto"][1].real(), RegrasMissoes::raio(o),
                                 JS::texto(missao["id"]), JS::texto(o["alvo"])});
    return r;
}

}  // namespace

// Thousands report ten times a second, and hardly anybody stands at such a place: that is asked first.
void Chegadas::chegou_ponto(const Conexao::Ref& cx) {
    static thread_local Derivado<std::vector<Destino>> destinos(ler_destinos);
    const auto* presenca = cx->estado_ou_nada<Presenca>();
    if (!contar || !presenca || !presenca->pos || !presenca->pos->no_mundo()) return;
    std::vector<Destino> aqui;
    for (const Destino& d : destinos())
        if (d.tem(*presenca->pos)) aqui.push_back(d);
    if (aqui.empty()) return;

    auto& estado = cx->estado<Estado>();
    const Monotonico agora = laco().agora();
    if (agora - estado.vez < ENTRE_OLHADAS_MS) return;
    estado.vez = agora;
    const Valor aceitas = cx->ch["missoesSrv"]["aceitas"];
    for (const Destino& d : aqui) {
        const Valor& aceita = aceitas[d.missao];
        if (JS::v(aceita) && estado.feitas.insert(d.missao + ":" + JS::texto(aceita) + ":" + d.alvo).second)
            contar(cx, dic({{"t", "chegar"}, {"alvo", d.alvo}}), "chegar");
    }
}
