#include "servidor/jogo/habilidades/regras_habs.h"

#include "comum/dados.h"
#include "comum/derivado.h"
#include "servidor/teste/modo_teste.h"

namespace {

RegrasHabs ler() {
    RegrasHabs r;
    const Valor c = dados().obter("game")["habilidadesServidor"];
    r.ativo = c["ativo"].logico(true);
    for (const auto& [k, v] : {std::pair{"golpesPorHab", &r.golpes_por_hab},
                               {"recargaMinimaMs", &r.recarga_min_ms},
                               {"folgaRecarga", &r.folga_recarga},
                               {"latenciaMs", &r.latencia_ms},
                               {"folgaMana", &r.folga_mana},
                               {"folgaHab", &r.folga_hab},
                               {"folgaBasico", &r.folga_basico},
                               {"janelaProtecaoMs", &r.janela_protecao_ms},
                               {"reducaoSemHab", &r.reducao_sem_hab},
                               {"curaSemHabPctSeg", &r.cura_sem_hab},
                               {"janelaApoioMs", &r.janela_apoio_ms},
                               {"apoioDistPx", &r.apoio_px},
                               {"janelaPvpHabMs", &r.janela_pvp_ms},
                               {"pvpGolpesPorHab", &r.pvp_golpes},
                               {"folgaCura", &r.folga_cura},
                               {"curaPctMax", &r.cura_pct_max},
                               {"curaSkillMult", &r.cura_mult}})
        *v = c[k].real(*v);
    r.pvp_efeitos = c["pvpEfeitosMs"];
    return r;
}

}  // namespace

const RegrasHabs& RegrasHabs::agora() {
    static thread_local Derivado<RegrasHabs> r(ler);
    return r();
}

bool RegrasHabs::medindo(const Conexao::Ref& cx) { return cx->admin() && modo_teste().todos_admin; }
