// What the table `game.monstrosServidor` says about monsters, read once after each publication. Distances of
// the table are tiles; here they are pixels.
#pragma once

#include <string>
#include <vector>

#include "comum/medidas.h"
#include "servidor/jogo/monstros/mob.h"

struct RegrasDeMonstros {
    bool ativo = true;
    double tick_ms = 100, envio_ms = 200;
    int raio_chunks = 1, gerar_por_tick = 2;
    double esquece_chunk_ms = 45000;
    double raio_visao = 26 * TILE;
    double ameaca_troca = 1.15, ameaca_decai = 0.04, ameaca_tank = 1.6, ameaca_cura = 0.5;
    std::vector<std::string> specs_tank{"tank"};
    double aggro = 5 * TILE, aggro_elite = 6 * TILE, voltar = 12 * TILE, longe_jogador = 8 * TILE,
           perseguir = 16 * TILE;
    double vel_perseguir = 95, vel_voltar = 110, vel_passear = 40, vel_fugir = 110;
    double cura_volta = 0.2, ataque_ms = 1400;
    double efeito_max_ms = 20000, furtivo_max_ms = 20000;
    double elite_atraso_ms = 700, corpo_ms = 2000, corpo_fauna_ms = 60000, corpo_esfolando_ms = 20000;
    double fauna_chance = 0.45, fauna_foge = 4 * TILE, fauna_foge_ms = 2500, fauna_corre_ms = 2800,
           fauna_cansa_ms = 1500, fauna_vel_foge = 120;
    double isca_perto = 14 * TILE, isca_intervalo_ms = 120, isca_max_ms = 25000, isca_raio_max = 8 * TILE,
           isca_provoca_max_ms = 4000;
    double separados = 0;
    double travado_meta_ms = 2000, travado_andar_ms = 1000, travado_andar_px = 12, travado_passo_px = 24,
           desiste_travado_ms = 4000, preso_realoca_ms = 2500;
    bool vida_cheia_ao_voltar = true;
    double sala_vazia_ms = 60000;
    double empurra_perto = 16 * TILE, empurra_max = 9 * TILE, empurra_intervalo_ms = 250;

    // Of other tables.
    double respawn_ms = 25000, skill_ms = 8000, lentidao = 0.5, fraqueza = 0.03, fraqueza_max = 8;

    std::vector<Vec2> vilas;  // towns: nobody is attacked beside them
    // In waters that are never without a school beginners learn to fish, their backs to the land: no pack lives
    // around them.
    std::vector<Vec2> pesqueiros;

    // Good for the moment: keep no reference.
    static const RegrasDeMonstros& agora();
};
