// What the table says of how skills are judged (`game.habilidadesServidor`).
#pragma once

#include "motor/valores/valor.h"
#include "servidor/rede/conexao.h"

struct RegrasHabs {
    bool ativo = true;
    double golpes_por_hab = 40, recarga_min_ms = 400, folga_recarga = 0.12, latencia_ms = 350;
    double folga_mana = 0.15, folga_hab = 8, folga_basico = 8;
    double janela_protecao_ms = 20000, reducao_sem_hab = 0.45, cura_sem_hab = 0.05;
    double janela_apoio_ms = 20000, apoio_px = 640, janela_pvp_ms = 4000, pvp_golpes = 8;
    double folga_cura = 3, cura_pct_max = 0.6, cura_mult = 3;
    Valor pvp_efeitos;

    static const RegrasHabs& agora();
    // An administrator on a test server: what would be refused is only noted.
    static bool medindo(const Conexao::Ref& cx);
};
