/*
 * Twice a second the hero's position is turned into quest events. A look first reports a change of
 * region, then measures how near he is to the points that his running quests name. The count of
 * looks at each point is carried from one look to the next, and a point is reported only after
 * enough of them in a row. Nothing happens until player, world and character are there.
 */
#include "cliente/jogo/missoes/lugares_da_missao.h"

#include <vector>

#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/missoes/regras_missoes.h"

namespace {

// Three looks half a second apart span a full second from first to last. NA_BEIRA narrows the
// circle: a radius of 3 tiles counts only within 2.5.
constexpr double OLHAR_S = 0.5, NA_BEIRA = 0.5;  // tiles
constexpr int OLHADAS = 3;

}  // namespace

void LugaresDaMissao::ao_entrar() {
    cada(OLHAR_S, [this] { olhar(); });
}

void LugaresDaMissao::olhar() {
    if (!jogo_.jogador || !jogo_.mundo || ficha().vazio()) return;
    MissoesCliente& missoes = *jogo_.missoes;
    const Vec2 pe = jogo_.no_mundo();
    const std::string regiao(jogo_.mundo->mapa.regiao_em(pe.x, pe.y));
    // Ground without a region leaves the last one remembered, so stepping out and back reports
    // nothing. The memory starts empty, so the first look reports where he begins.
    if (!regiao.empty() && regiao != regiao_) {
        regiao_ = regiao;
        const Valor la = Lugares::regiao(regiao), &continente = la["continent"];
        const Valor visitou = ficha().dic_em("visitou");
        // Marked before the event goes out, so that whoever handles it finds the visit already
        // noted. The "cont:" prefix keeps continents apart from regions in the same dictionary.
        visitou.por(regiao, true);
        if (JS::v(continente)) visitou.por("cont:" + continente.texto(), true);
        missoes.evento("regiao", dic({{"id", regiao},
                                      {"continente", continente},
                                      {"mar", la["name"].vista().starts_with("Mar ")}}));
    }
    // The server looks once a second: who only brushes the place was not there.
    std::map<std::string, int> la;
    // Events are sent only after the loop, since handling one may change the quests that are being
    // walked through.
    std::vector<std::string> chegou;
    for (const Valor& id : ficha()["quests"].elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista());
        if (q.nulo()) continue;
        const std::vector<MissoesCliente::Passo> passos = MissoesCliente::progresso(q);
        const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
        // Steps and goals belong together by index.
        for (size_t i = 0; i < passos.size(); ++i) {
            const Valor &o = objetivos[i], &ponto = o["ponto"];
            if (o["t"].vista() != "chegar" || !ponto.eh_lista() || passos[i].ok()) continue;
            const Vec2 onde = ponto_de(ponto);
            if ((pe / TILE).distancia(onde) > RegrasMissoes::raio(o) - NA_BEIRA) continue;
            const std::string alvo = o["alvo"].texto();
            // Counts from the previous look's map into a fresh one, so a goal he has left drops
            // out and starts again at 1. From the third look on it is reported at each look until
            // the step is done.
            if ((la[alvo] = chegando_[alvo] + 1) >= OLHADAS) chegou.push_back(alvo);
        }
    }
    chegando_ = std::move(la);
    for (const std::string& alvo : chegou) missoes.evento("chegar", dic({{"alvo", alvo}}));
}
