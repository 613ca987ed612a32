// What the table says of how skills are judged (`game.habilidadesServidor`).
#pragma once

#include "motor/valores/valor.h"
#include "servidor/rede/conexao.h"

struct RegrasHabs {
    bool ativo = true;
    double golpes_por_hab = 25, recarga_min_ms = 400, folga_recarga = 0.12, latencia_ms = 350;
    double troca_da_barra_ms = 3000;  // to put another skill on the bar
    double folga_mana = 0.15;
    double folga_forca = 1.2;                          // times what such heroes deal on average
    double golpes_juntos = 20, golpes_juntos_pvp = 2;  // so many plain blows may his hands save up
    double janela_apoio_ms = 20000, apoio_px = 640, janela_pvp_ms = 4000, pvp_golpes = 8;
    double folga_cura = 3, cura_pct_max = 0.6;
    Valor pvp_efeitos;

    void campos(auto&& f) {
        f("ativo", ativo), f("golpesPorHab", golpes_por_hab), f("recargaMinimaMs", recarga_min_ms);
        f("trocaDaBarraMs", troca_da_barra_ms);
        f("folgaRecarga", folga_recarga), f("latenciaMs", latencia_ms), f("folgaMana", folga_mana);
        f("folgaForca", folga_forca), f("golpesJuntos", golpes_juntos);
        f("golpesJuntosPvp", golpes_juntos_pvp);
        f("janelaApoioMs", janela_apoio_ms), f("apoioDistPx", apoio_px);
        f("janelaPvpHabMs", janela_pvp_ms), f("pvpGolpesPorHab", pvp_golpes), f("pvpEfeitosMs", pvp_efeitos);
        f("folgaCura", folga_cura), f("curaPctMax", cura_pct_max);
    }

    static const RegrasHabs& agora();
    // An administrator on a test server: what would be refused is only noted.
    static bool medindo(const Conexao::Ref& cx);
};
