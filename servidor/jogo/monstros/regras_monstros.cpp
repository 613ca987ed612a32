/*
 * Turns the game's tables into one plain struct of monster rules that the rest of the server
 * reads. Reading starts from the struct's own defaults, and each setting found in the tables
 * replaces its default, with distances changed from tiles to pixels on the way. Towns and fishing
 * spots are gathered as points in pixels too, and `agora` hands out the result.
 */
#include "servidor/jogo/monstros/regras_monstros.h"

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/pesca/regras_pesca.h"

namespace {

RegrasDeMonstros ler() {
    RegrasDeMonstros r;
    const Valor game = dados().obter("game"), c = game["monstrosServidor"];
    // For distances. The default already is in pixels, so it is divided before it serves as
    // fallback and multiplied back after: with tiles of 32, a setting of 10 gives 320, and a
    // missing one leaves 320 at 320.
    const auto px = [&](const char* k, double& v) { v = c[k].real(v / TILE) * TILE; };
    // For values taken as they are: times, factors, speeds.
    const auto num = [&](const char* k, double& v) { v = c[k].real(v); };
    r.ativo = c["ativo"].logico(true);
    num("tickMs", r.tick_ms), num("envioMs", r.envio_ms);
    // Counted in chunks, so it must not go through `px`.
    r.raio_chunks = static_cast<int>(c["raioChunks"].inteiro(r.raio_chunks));
    r.gerar_por_tick = static_cast<int>(c["gerarPorTick"].inteiro(r.gerar_por_tick));
    num("esqueceChunkMs", r.esquece_chunk_ms), px("raioVisaoTiles", r.raio_visao);
    num("ameacaTrocaMult", r.ameaca_troca), num("ameacaDecaiPorSeg", r.ameaca_decai);
    num("ameacaTankMult", r.ameaca_tank), num("ameacaCuraMult", r.ameaca_cura);
    // A list replaces the default specs entirely, and an empty one leaves none; anything that is
    // not a list keeps them.
    if (c["ameacaSpecsTank"].eh_lista()) {
        r.specs_tank.clear();
        for (const Valor& s : c["ameacaSpecsTank"].elementos()) r.specs_tank.push_back(s.texto());
    }
    // Keys that end in Tiles belong to `px`; with `num` they would be too small by the factor
    // TILE.
    px("aggroTiles", r.aggro), px("aggroEliteTiles", r.aggro_elite), px("voltarTiles", r.voltar);
    px("longeJogadorTiles", r.longe_jogador), px("perseguirTiles", r.perseguir);
    num("velPerseguir", r.vel_perseguir), num("velVoltar", r.vel_voltar), num("velPassear", r.vel_passear);
    num("velFugir", r.vel_fugir), num("curaVoltaPorSeg", r.cura_volta), num("ataqueMs", r.ataque_ms);
    num("efeitoMaxMs", r.efeito_max_ms), num("furtivoMaxMs", r.furtivo_max_ms);
    num("eliteAtrasoMs", r.elite_atraso_ms), num("corpoMs", r.corpo_ms);
    num("corpoFaunaMs", r.corpo_fauna_ms), num("corpoEsfolandoMs", r.corpo_esfolando_ms);
    num("faunaChance", r.fauna_chance), px("faunaFogeTiles", r.fauna_foge);
    num("faunaFogeMs", r.fauna_foge_ms), num("faunaCorreMs", r.fauna_corre_ms);
    num("faunaCansaMs", r.fauna_cansa_ms), num("faunaVelFoge", r.fauna_vel_foge);
    px("iscaPertoTiles", r.isca_perto), num("iscaIntervaloMs", r.isca_intervalo_ms);
    num("iscaMaxMs", r.isca_max_ms), px("iscaRaioMaxTiles", r.isca_raio_max);
    num("iscaProvocaMaxMs", r.isca_provoca_max_ms), px("separadosTiles", r.separados);
    num("travadoMetaMs", r.travado_meta_ms), num("travadoAndarMs", r.travado_andar_ms);
    // These two are pixels in the table already, hence `num`.
    num("travadoAndarPx", r.travado_andar_px), num("travadoPassoPx", r.travado_passo_px);
    num("desisteTravadoMs", r.desiste_travado_ms), num("presoRealocaMs", r.preso_realoca_ms);
    r.vida_cheia_ao_voltar = c["vidaCheiaAoVoltar"].logico(true);
    num("salaVaziaMs", r.sala_vazia_ms), px("empurraPertoTiles", r.empurra_perto);
    px("empurraMaxTiles", r.empurra_max), num("empurraIntervaloMs", r.empurra_intervalo_ms);

    // These live in other branches of the game table, not under `monstrosServidor`.
    r.respawn_ms = game["combat"]["respawnMs"].real(r.respawn_ms);
    r.skill_ms = game["mobAbilities"]["skillEveryMs"].real(r.skill_ms);
    r.lentidao = game["efeitos"]["desaceleracao"]["velocidade"].real(r.lentidao);
    r.fraqueza = game["efeitos"]["fraqueza"]["reducaoDano"].real(r.fraqueza);
    r.fraqueza_max = JS::ou(game["efeitos"]["fraqueza"]["maxAcumulos"], r.fraqueza_max);

    // Added to the lists, so the struct has to be a fresh one at each reading.
    for (const auto& [id, vila] : dados().obter("world")["net"]["towns"].itens())
        r.vilas.push_back({vila[0].real() * TILE, vila[1].real() * TILE});
    // Only spots that are always open count, and one spot may have several places.
    // `NascerMonstros` lets no random monsters be born around them.
    for (const Valor& id : dados().obter("fishing")["ciclo"]["sempreAbertos"].elementos())
        for (const Valor& lugar : RegrasPesca::lugares_spot(RegrasPesca::spot(id.vista())))
            r.pesqueiros.push_back({lugar[0].real() * TILE, lugar[1].real() * TILE});
    return r;
}

}  // namespace

// Each thread keeps its own copy, made at its first call, so no lock is needed here. The reference
// must not be handed to another thread that may outlive this one.
const RegrasDeMonstros& RegrasDeMonstros::agora() {
    static thread_local Derivado<RegrasDeMonstros> regras(ler);
    return regras();
}
