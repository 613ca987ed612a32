// A visit to a dungeon: in, its boss, its minutes, and out again.
#include "cena.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/palco/corpo.h"
#include "motor/valores/json.h"

namespace {

// Takes one player through a small dungeon and checks its boss, its way out, its minutes, its
// walls and its gate. The constructor puts the tables in place before the game starts, sets the
// player down at PORTA and lets two frames pass. Each test then goes in through entrar and reads
// the result from the map's name, from masmorras->dentro, from the lines collected in dito or from
// Muro. Time inside is moved by JS::desloc, which is shared by all tests, so the destructor sets
// it back to 0.
struct NaMasmorra : CenaDeTeste {
    static constexpr Vec2 PORTA{500, 500};
    Jogo& jogo = palco.raiz().criar<Jogo>();
    MasmorrasCliente* masmorras = nullptr;
    std::vector<std::string> dito;

    NaMasmorra() {
        dados().trocar("bosses", *ler_json(R"({"chefes": {"urso": {"nome": "Urso", "vida": 9}}})"));
        // The map is 4 by 12 tiles of 32 px, which gives the arena of 128 by 384 px. A visit may
        // last 30 minutes, with one warning at 5.
        dados().trocar("masmorras",
                       *ler_json(R"({"geral": {"abertaMin": 45, "fechadaMin": 35, "umaPorVez": false,
            "dentroMin": 30, "avisosMin": [5]}, "masmorras": {"cova": {"id": "cova", "nome": "Cova", "chefe": "urso",
            "w": 4, "h": 12, "solid": ["####", "#..#"], "spawn": {"x": 64, "y": 64}, "chefePos": {"x": 64, "y": 320},
            "arena": {"x0": 0, "y0": 0, "x1": 128, "y1": 384}, "portao": {"casas": [[1, 5], [2, 5]]}}}})"));
        estado().character = dic({{"hp", 50}, {"mana", 5}, {"level", 1}});
        jogo.jid = "p7";
        jogo.iniciar("CHR", PORTA);
        jogo.dito.ligar(jogo.No::vida(), [this](const Dito& d) { dito.push_back(d.texto); });
        masmorras = jogo.masmorras;
        quadros(2);
    }
    ~NaMasmorra() override {
        JS::desloc = 0;
        jogo.liberar();
        palco.quadro(QUADRO);
    }
    // With neither argument he takes the common door. A number in extra or a true missao leads to
    // a place with a boss of its own. The two frames let the entry take effect before the test
    // looks.
    void entrar(int64_t extra = 0, bool missao = false) {
        masmorras->entrar({.id = "cova", .extra = extra, .missao = missao, .onde = {PORTA.x, PORTA.y}});
        quadros(2);
    }
    // The boss is found under "ch:" and its id in the bosses table, so a new boss in the table
    // above needs a new id here.
    bool ha_chefe() { return jogo.monstros->do_id("ch:urso").existe(); }
};

}  // namespace

// That a boss is beaten is remembered for the door it was beaten behind: the common door stays
// empty, while the extra door and the quest's own dungeon still have theirs.
TEST_F(NaMasmorra, ABeatenBossStaysBeatenUntilItsDoorOpensAnew) {
    entrar();
    EXPECT_EQ(jogo.cena().mapa, "masm:cova");
    EXPECT_TRUE(ha_chefe());
    masmorras->chefe_fim();
    masmorras->sair();
    EXPECT_EQ(jogo.cena().mapa, "mundo");
    EXPECT_TRUE(masmorras->dentro.nulo());
    // He comes out beside the door he used, less than two tiles of 32 px from it.
    EXPECT_LT(jogo.jogador->posicao.distancia(PORTA), 64);
    entrar();
    EXPECT_FALSE(ha_chefe());
    masmorras->sair();
    entrar(3);
    EXPECT_TRUE(ha_chefe()) << "an extra door has a boss of its own";
    masmorras->sair();
    entrar(0, true);
    // The quest's dungeon is the player's own: its map ends in q7 for the player p7.
    EXPECT_EQ(jogo.cena().mapa, "masm:cova_q7");
    EXPECT_TRUE(ha_chefe());
    masmorras->sair();
    // A whole cycle later the door has opened anew, and the earlier victory no longer counts.
    JS::desloc += RegrasMasmorras::ciclo_ms();
    entrar();
    EXPECT_TRUE(ha_chefe());
}

TEST_F(NaMasmorra, TheWayOutIsOpenFromTheStartAndTimeRunsOut) {
    entrar();
    EXPECT_FALSE(masmorras->saida_perto()) << "the same key led him in";
    segundos(1.1);
    EXPECT_TRUE(masmorras->saida_perto());
    // After 26 of the 30 minutes only 4 are left, which is past the mark of 5. The line names the
    // mark and not the true rest, and a second frame does not repeat it.
    JS::desloc += 26 * 60000;
    quadros(2);
    EXPECT_THAT(dito, testing::Contains("Faltam 5 minutos na masmorra.").Times(1));
    // 26 and 4 minutes, with the second played before, are more than the 30 allowed, so the next
    // frames put him out.
    JS::desloc += 4 * 60000;
    quadros(2);
    EXPECT_TRUE(masmorras->dentro.nulo());
    EXPECT_THAT(dito, testing::Contains("O tempo na Cova acabou: você voltou para fora."));
}

TEST_F(NaMasmorra, WallsAndAShutGateStopEverybody) {
    // Tiles are counted from the dungeon's own corner in the world. Tile (1, 1) is tested by a
    // small box around the point 48 px to the right of that corner and 48 px below it.
    const auto [x, y] = RegrasMasmorras::origem("cova");
    const auto livre = [&](double tx, double ty) {
        return !Muro::bloqueia(Ret::ao_redor(Vec2(x, y) + Vec2(tx + 0.5, ty + 0.5) * 32, {8, 8}));
    };
    entrar();
    EXPECT_TRUE(livre(1, 1) && livre(2, 1) && livre(1, 4));
    // The first two are "#" in the table. The others lie beyond the 4 by 12 tiles, where
    // everything is solid too.
    EXPECT_FALSE(livre(0, 0) || livre(3, 1) || livre(-1, 4) || livre(4, 4) || livre(1, 12));
    EXPECT_FALSE(livre(1, 5) || livre(2, 5));
    // The gate's notice goes to whoever listens, so one for another dungeon must leave this gate
    // shut.
    rede().aviso("masm:portao").emitir(dic({{"id", "outra"}, {"aberto", true}}));
    EXPECT_FALSE(livre(1, 5));
    rede().aviso("masm:portao").emitir(dic({{"id", "cova"}, {"aberto", true}}));
    EXPECT_TRUE(livre(1, 5));
}
