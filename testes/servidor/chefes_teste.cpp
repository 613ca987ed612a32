// Boss fights, as honest players and changed games meet them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/valores/json.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

// The map of the dungeon "cova" from the table in SetUp(), and the key under which its fight is
// looked up. A quest's own copy has another map, this name with "_q" and the hero's id.
constexpr const char* COVA = "masm:cova";

// The heroes are put in place with por(), the server is run on with passar(), and bater() strikes
// as a game would; urso() and vida() then look straight into the server's fight. Placing a hero
// does nothing by itself: the boss notices only when the server has run, hence the short passar()
// after most moves.
class ChefesTeste : public Elenco {
  protected:
    // This is not done in a constructor because the ASSERT macros return from the function they
    // stand in, which a constructor does not allow.
    void SetUp() override {
        // Open for a hundred million minutes, some 190 years, and never closed: an hour passed in
        // a test stays in the same cycle unless it shortens "abertaMin".
        dados().trocar(
            "masmorras",
            json_ou_nulo(R"({"geral": {"abertaMin": 100000000, "fechadaMin": 0, "umaPorVez": false},
            "masmorras": {"cova": {"nome": "Cova", "chefe": "urso", "chefePos": {"x": 640, "y": 640},
                "arena": {"x0": 0, "y0": 0, "x1": 1280, "y1": 1280}}}})"));
        // Nothing is left to chance: both pieces of loot have chance 1, and [3, 3] is always
        // three. With 100 life and no defence, a blow of 10 takes ten in a hundred. "lobo" is in
        // the table, but no dungeon has it as its boss.
        dados().trocar(
            "bosses",
            json_ou_nulo(R"({"geral": {"danoBase": 5}, "ajudantes": {"cria": {"dano": 2}}, "chefes": {
            "urso": {"nome": "Urso", "nivel": 1, "vida": 100, "ataque": 20, "defesa": 0, "xp": 50, "estilo": "corpo",
                "basico": {"tipo": "corpo", "recarga": 1000, "dano": 5},
                "saque": [{"item": "ITM_ERVA_v01", "chance": 1, "qtd": [3, 3]}, {"item": "ITM_PACOTE_v01", "chance": 1}],
                "habilidades": [
                    {"id": "u1", "tipo": "nova", "nome": "Patada", "recarga": 5000, "raio": 3, "aviso": 1000, "dano": 7},
                    {"id": "u2", "tipo": "marcas", "nome": "Mel", "recarga": 9000, "fase": 2, "n": 1, "aviso": 900,
                     "raio": 1, "depois": {"tipo": "poca", "dura": 900, "danoPorSegundo": 3}}]},
            "lobo": {"nome": "Lobo", "vida": 9, "habilidades": []}}})"));
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    }
    // So many tiles below the boss's lair.
    void por(const Heroi& h, double tiles, const char* mapa = COVA) {
        const auto [x, y] = RegrasMasmorras::origem("cova");
        // Writes the server's own record of where she is, with no report sent, so no check on
        // movement comes into it. For "mundo" the coordinates stay the same and only the map
        // differs, which is enough to be out of the lair.
        auto& pos = conexao(h)->estado<Presenca>().pos;
        pos->mapa = mapa, pos->x = x + 640, pos->y = y + 640 + tiles * TILE;
    }
    // The id always says "ch:urso"; chefe changes only the boss named in the details, so a test
    // can send a blow that does not fit its target. The ping waits until the blow has been dealt
    // with.
    void bater(Heroi& h, double dano, const char* chefe = "urso") {
        const Valor golpe =
            dic({{"id", "ch:urso"}, {"d", dic({{"ch", chefe}})}, {"g", lista({dano})}, {"c", 99999}});
        h.rede.mandar("mob:golpes", dic({{"k", 1}, {"l", lista({golpe})}}));
        h.pedir("ping");
    }
    // Null while there is no fight on that map, so a test must know that there is one before it
    // calls vida().
    const ChefeDiretor::Encontro* urso() { return servidor->diretor->encontro(COVA); }
    double vida() { return urso()->luta->hp; }
    // Her game goes on talking meanwhile.
    bool falando_ate(const std::function<bool()>& pronto) {
        constexpr double CADA_MS = 500;
        // "disse" starts at 0, so the first look sends a ping at once and the rest follow every
        // half second. Without them the server would take her line to have hung and treat the
        // boss's blows otherwise. It gives up after 30 s.
        return ate(
            [&, disse = 0.0]() mutable {
                if (JS::agora() - disse >= CADA_MS) disse = JS::agora(), lia.rede.mandar("ping");
                return pronto();
            },
            30);
    }
    Heroi lia, bia;
};

}  // namespace

TEST_F(ChefesTeste, ABossWakesForWhoComesNearAndIsWholeAgainWhenAllHaveLeft) {
    // At ten tiles the fight is there but the boss sleeps; at three it wakes.
    por(lia, 10);
    passar(1);
    ASSERT_TRUE(urso());
    EXPECT_FALSE(urso()->acordado);
    por(lia, 3);
    passar(1);
    EXPECT_TRUE(urso()->acordado);
    EXPECT_EQ(lia.aviso("chefe:pos")["alvo"].texto(), "p" + std::to_string(lia.id));
    passar(4);
    const Valor acao = lia.aviso("chefe:acao");
    EXPECT_EQ(acao["chefe"].vista(), "urso");
    EXPECT_GE(acao["n"].real(), 2);
    EXPECT_LT(urso()->pos.distancia(
                  {conexao(lia)->estado<Presenca>().pos->x, conexao(lia)->estado<Presenca>().pos->y}),
              2 * TILE);  // it went after her

    bater(lia, 60);
    EXPECT_EQ(vida(), 40);  // what a game says that the boss gained counts for nothing
    passar(0.3);
    // 40 of 100 left brings the second phase, but only when the server next runs, not with the
    // blow itself.
    EXPECT_EQ(urso()->fase, 2);
    por(lia, 3, "mundo");
    // Sixty tiles down is the right map but far past the arena's edge, so being on the map is not
    // enough to keep the boss awake. Asleep again, it has all its life and has forgotten who hurt
    // it.
    por(bia, 60);
    passar(0.3);
    EXPECT_FALSE(urso()->acordado);
    EXPECT_EQ(vida(), 100);
    EXPECT_TRUE(urso()->luta->partes.empty());
}

TEST_F(ChefesTeste, OnlyWhoStandsBeforeALivingBossHurtsIt) {
    por(lia, 3);
    passar(0.3);
    // Two kinds of wrong name: "lobo" is in the table but is not the boss here, "nenhum" is
    // nowhere. Neither may touch the bear's life.
    bater(lia, 10, "lobo");
    bater(lia, 10, "nenhum");
    EXPECT_TRUE(lia.aviso("mob:recusa")["l"][0].vista().ends_with("chefe que não existe"));
    bater(bia, 10);  // from the open world
    // Just inside the arena, whose edge is 20 tiles below the lair, so it is the distance that
    // stops this blow and not the map or the room.
    por(bia, 19.9);
    bater(bia, 10);  // farther than a weapon reaches
    EXPECT_EQ(vida(), 100);
    bater(lia, 10);
    EXPECT_EQ(vida(), 90);
}

TEST_F(ChefesTeste, ABossStrikesAsHardAsItsTableSays) {
    por(lia, 3);
    const auto acerto = [&](const char* json) { return lia.pedir("chefe:acerto", json_ou_nulo(json)); };
    // She already stands in the lair, but the server has not run yet, so there is no fight to be
    // struck in.
    EXPECT_EQ(acerto(R"({"chefe": "urso", "mult": 5})")["erro"].vista(), "Sem luta com esse chefe aqui.");
    passar(1);
    struct Caso {
        const char *golpe, *erro;
    };
    // A blow must match a number in the table: 5 is the basic one, 7 belongs to "u1", 2 is the
    // helper's and 1.5 is half of the puddle's 3 per second. The 5 is good by itself but not under
    // "u1", and "5x" must not be read as 5.
    for (const Caso& c : {Caso{R"({"chefe": "urso", "mult": 5})", ""},
                          {R"({"chefe": "urso", "mult": 7, "hab": "u1"})", ""},
                          {R"({"chefe": "urso", "mult": 2, "magico": true})", ""},    // a helper's
                          {R"({"chefe": "urso", "mult": 1.5, "magico": true})", ""},  // a beat of a puddle
                          {R"({"chefe": "urso", "mult": 5, "hab": "u1"})", "Golpe que o chefe não tem."},
                          {R"({"chefe": "urso", "mult": 0.001})", "Golpe que o chefe não tem."},
                          {R"({"chefe": "urso", "mult": "5x"})", "Golpe que o chefe não tem."},
                          {R"({"chefe": "lobo", "mult": 5})", "Sem luta com esse chefe aqui."}})
        EXPECT_EQ(acerto(c.golpe)["erro"].vista(), c.erro) << c.golpe;
    // Each of these blows is a true one; it is their number in so short a time that is refused.
    // Once that has been seen, || stops further asking.
    bool demais = false;
    for (int i = 0; i < 20; ++i)
        demais = demais || acerto(R"({"chefe": "urso", "mult": 5})")["erro"].vista() == "Golpes demais.";
    EXPECT_TRUE(demais);
}

TEST_F(ChefesTeste, WhoGotAwayWhileHisLineHungIsNotStruck) {
    por(lia, 1);
    // Action -1 is the basic blow; skills go by their place in the list.
    ASSERT_TRUE(falando_ate([&] { return lia.aviso("chefe:acao")["i"] == Valor(-1); }));
    // No ping goes out in these three seconds, so her line hangs just as the blow falls. Her first
    // word afterwards comes from nine tiles away, and the server must neither strike her late nor
    // note her down for silence.
    passar(3);
    por(lia, 9), lia.pedir("ping");
    passar(0.5);
    por(lia, 3, "mundo");
    EXPECT_TRUE(lia.aviso("jog:golpe").nulo());
    EXPECT_EQ(registros("seguranca:chefe"), 0);
}

TEST_F(ChefesTeste, AGameThatKeepsQuietAboutABlowIsStruckAllTheSame) {
    // With four seconds between basic blows, one can be told of or kept quiet about before the
    // next begins.
    dados().obter("bosses")["chefes"]["urso"]["basico"].por("recarga", 4000);
    por(lia, 1), por(bia, 8);
    passar(0.3);
    ASSERT_TRUE(urso()->acordado);
    const auto calou = [&] { return registros("seguranca:chefe"); };
    const auto ate_a_acao = [&](double i) {
        // Life enough to outlast all the blows of the test, and no old notices, so that what is
        // heard next belongs to a new action.
        conexao(lia)->estado<EstadoVida>().hp = 1000;
        lia.avisos.clear();
        EXPECT_TRUE(falando_ate([&] { return lia.aviso("chefe:acao")["i"] == Valor(i); }));
    };
    ate_a_acao(-1);
    // She stands before it, and may dodge one.
    EXPECT_TRUE(falando_ate([&] { return !lia.aviso("jog:golpe").nulo(); }));
    EXPECT_EQ(lia.aviso("jog:golpe")["de"].vista(), "ch:urso");
    EXPECT_TRUE(bia.aviso("jog:golpe").nulo());
    const auto contar = [&] {
        return erro(lia.pedir("chefe:acerto", json_ou_nulo(R"({"chefe": "urso", "mult": 5})")));
    };
    // The server has already struck her for this blow, so telling of it now must not make her pay
    // twice.
    EXPECT_EQ(contar(), "Golpe repetido.") << "her line had hung";

    // One that she never tells of takes none of those that she does.
    lia.avisos.clear();
    EXPECT_TRUE(falando_ate([&] { return !lia.aviso("jog:golpe").nulo(); }));
    ate_a_acao(-1);
    // The blow before was never told and was charged by the server. This is a new one and is
    // accepted, so the earlier charge does not use it up.
    EXPECT_EQ(contar(), "");

    ate_a_acao(-1);
    const int antes = calou();
    EXPECT_EQ(contar(), "");
    por(lia, 9);
    passar(4);
    EXPECT_LE(calou(), antes + 1) << "told, or run away from";

    // Who has lost the line has no game that could tell.
    por(lia, 3, "mundo"), por(bia, 1);
    // Holding the connection keeps her state readable after the line is cut; "dela" refers into
    // it.
    const Conexao::Ref fica = conexao(bia);
    auto& dela = fica->estado<EstadoVida>();
    // Hurt a moment ago, she is kept in the world as absent when her line drops, which is awaited
    // below.
    dela.ult_dano = JS::agora();
    bia.rede.desconectar();
    ASSERT_TRUE(ate([&] { return Ausencia::ausente(fica); }));
    const int ate_ali = calou();
    const double hp = dela.hp;
    // The boss goes on hurting her, yet no silence is noted against her.
    EXPECT_TRUE(ate([&] { return dela.hp < hp; }, 30));
    passar(1);
    EXPECT_EQ(calou(), ate_ali);
}

TEST_F(ChefesTeste, EachGetsHisPrizeOnceAndWhatDoesNotFitWaits) {
    por(lia, 3), por(bia, 4);
    passar(0.3);
    // The Valor is shared with the record, so filling it fills her real bag, and not one place is
    // left for loot.
    const Valor mochila = conexao(bia)->ch["inventory"];
    for (size_t i = 0; i < mochila.tamanho(); ++i)
        mochila.por(i, dic({{"id", "ITM_ESPADA_v01"}, {"qty", 1}}));
    bater(lia, 45), bater(bia, 10);
    // 45 and 10 leave 45, so this 60 kills.
    bater(lia, 60);  // more than it has left
    ASSERT_TRUE(urso()->luta->fim);
    EXPECT_EQ(tem(lia, "ITM_ERVA_v01"), 3);
    EXPECT_EQ(lia.ouvir("chefe:morte")["itens"].tamanho(), 2u);
    EXPECT_EQ(conexao(lia)->ch["chefes"]["urso"], Valor(1.0));

    EXPECT_EQ(tem(bia, "ITM_ERVA_v01"), 0);
    EXPECT_TRUE(bia.ouvir("chefe:morte")["itens"][0]["guardado"].logico());
    conexao(bia)->ch["inventory"].por(0, Valor());
    // One place was freed for two pieces: the herbs go in, and the package goes on waiting in
    // "saqueChefe".
    passar(11);
    EXPECT_EQ(tem(bia, "ITM_ERVA_v01"), 3);
    EXPECT_EQ(conexao(bia)->ch["saqueChefe"].tamanho(), 1u);

    // The same boss again within the cycle: nobody is paid twice, and is told so.
    por(lia, 3, "mundo"), por(bia, 3, "mundo");
    // With everyone gone, an hour clears the dead boss away, but the cycle is still the same.
    horas(1);
    passar(1);
    ASSERT_FALSE(urso());
    por(lia, 3), por(bia, 3);
    passar(1);
    ASSERT_TRUE(urso() && !urso()->morto);
    bater(bia, 60);
    bater(lia, 60);
    ASSERT_TRUE(urso()->luta->fim);
    EXPECT_EQ(lia.ouvir("chefe:morte")["motivo"].vista(), "tarde");
    EXPECT_EQ(bia.ouvir("chefe:morte")["motivo"].vista(), "ja");
    EXPECT_EQ(tem(lia, "ITM_ERVA_v01"), 3);
}

// Else who never hands that quest in would beat a boss of hardly any life again and again.
TEST_F(ChefesTeste, TheWeakBossOfAQuestIsADeedOnlyForWhoStillNeedsIt) {
    // A tenth of the life: the bear has 10 here, just what 4 and 6 add up to. Bia has no such
    // quest.
    dados().trocar("quests", json_ou_nulo(R"({"quests": [{"id": "m1",
        "masmorraMissao": {"id": "cova", "nivel": 1, "vidaChefe": 0.1},
        "etapas": [{"objetivos": [{"t": "chefe", "alvo": "urso"}]}]}]})"));
    ASSERT_TRUE(lia.pedir("missao:aceitar", dic({{"id", "m1"}}))["ok"].logico());
    const std::string la = "masm:cova_q" + std::to_string(lia.id);
    for (Heroi* h : {&lia, &bia}) por(*h, 3, la.c_str());
    passar(1);
    bater(bia, 4), bater(lia, 6);
    EXPECT_FALSE(bia.ouvir("chefe:morte").nulo());
    EXPECT_EQ(conexao(lia)->ch["statsSrv"]["chefes"], Valor(1));
    // The key is the stage and the objective within it, both counted from 0.
    EXPECT_EQ(conexao(lia)->ch["missoesSrv"]["prog"]["m1"]["0:0"], Valor(1));
    EXPECT_TRUE(conexao(bia)->ch["statsSrv"]["chefes"].nulo());
}

TEST_F(ChefesTeste, WhoHasHardlyScratchedItGetsNothing) {
    const Valor chefes = dados().obter("bosses").clonar();
    // The least share is a tenth. Bia's 9 of 100 fall just short, and Lia finishes the 91 that are
    // left.
    chefes["geral"].dic_em("grupo").por("saqueParteMin", 0.1);
    dados().trocar("bosses", chefes);
    por(lia, 3), por(bia, 4);
    passar(0.3);
    bater(bia, 9), bater(lia, 95);
    ASSERT_TRUE(urso()->luta->fim);
    EXPECT_EQ(tem(lia, "ITM_ERVA_v01"), 3);
    EXPECT_EQ(tem(bia, "ITM_ERVA_v01"), 0);
    EXPECT_EQ(bia.ouvir("chefe:morte")["motivo"].vista(), "pouco");
}

TEST_F(ChefesTeste, ItComesAgainWhoeverStillStrikesInItsRoom) {
    const Valor masmorras = dados().obter("masmorras").clonar();
    // Now an hour is enough to pass into another cycle.
    masmorras["geral"].por("abertaMin", 60);
    dados().trocar("masmorras", masmorras);
    por(lia, 3);
    passar(0.3);
    bater(lia, 60);
    horas(1);
    bater(lia, 10);
    passar(1);
    EXPECT_EQ(vida(), 30) << "a fight goes on into the next cycle";
    bater(lia, 60);
    EXPECT_TRUE(urso()->luta->fim);
    // These blows name the wrong boss, so they keep her striking in the room without hurting
    // anything. The bear must come back whole though she never left.
    for (int s = 0; s < 20; ++s) demorar(1000), bater(lia, 10, "lobo");
    passar(1);
    EXPECT_EQ(vida(), 100);
}

// A boss is worth a thousand gold to each: nobody brings thirty guests who scratch it for a minute.
TEST_F(ChefesTeste, ItsLootIsForFourWeakHeroesOfAHouse) {
    // Level 12 makes heroes who were just born weak beside it.
    dados().obter("bosses")["chefes"]["urso"].por("nivel", 12);
    Heroi ana, rui, eva;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    ASSERT_NO_FATAL_FAILURE(nascer(eva, "Eva"));
    const std::vector<Heroi*> todos{&ana, &rui, &lia, &bia, &eva};
    for (const Heroi* h : todos) por(*h, 3);
    passar(0.3);
    // Five blows of 8 leave 60 for Lia to finish. Eva has done as much as Ana, Rui and Bia but
    // struck last, and is the fifth: she has the experience and no loot.
    for (Heroi* h : todos) bater(*h, 8);
    bater(lia, 95);
    ASSERT_TRUE(urso()->luta->fim);
    for (const Heroi* h : todos) EXPECT_EQ(tem(*h, "ITM_ERVA_v01"), h == &eva ? 0 : 3);
    EXPECT_GT(eva.ouvir("chefe:morte")["xp"].real(), 0);
}

TEST_F(ChefesTeste, WhoseLineBreaksAtTheKillHasHisPrizeWhenHeIsBack) {
    por(lia, 3), por(bia, 4);
    passar(0.3);
    bater(lia, 45), bater(bia, 10);
    // Taken before the line is cut, since the new connection needs it to go on with the same
    // session.
    const std::string token = conexao(bia)->token;
    bia.rede.desconectar();
    bater(lia, 60);
    ASSERT_TRUE(urso()->luta->fim);
    Heroi volta;
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    ASSERT_TRUE(entrar(volta, bia.id)["ok"].logico());
    EXPECT_EQ(volta.ouvir("correio:novas")["n"], Valor(1));
    const std::string carta = linha("SELECT texto FROM correio WHERE paraId = ?", {bia.id})["texto"].texto();
    EXPECT_THAT(carta, testing::StartsWith("Urso caiu enquanto você estava fora. Seu saque: "));
    EXPECT_THAT(carta, testing::HasSubstr(" XP, 3× Erva, 1× Pacote."));
    passar(6);  // what waits is handed out by then
    // The game's copy of the bag and the server's must agree, or the next save would bring the old
    // one back.
    EXPECT_EQ(RegrasItens::contar(volta.ficha["inventory"], "ITM_ERVA_v01"), 3);
    EXPECT_EQ(tem(volta, "ITM_ERVA_v01"), 3);
    EXPECT_EQ(conexao(volta)->ch["chefes"]["urso"], Valor(1.0));

    // The ping makes sure that she has been sent the news of the kill before she leaves, so there
    // is no need to write to her.
    lia.pedir("ping");
    lia.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !conexao(lia); }));
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM correio")["n"], Valor(1)) << "she has seen it herself";
}

TEST_F(ChefesTeste, WhereTheTableSaysSoAllThrowDiceForOnePile) {
    const Valor masmorras = dados().obter("masmorras").clonar();
    masmorras["geral"].por("saqueDados", true);
    dados().trocar("masmorras", masmorras);
    por(lia, 3), por(bia, 4);
    passar(0.3);
    bater(bia, 10), bater(lia, 95);
    const Valor dela = lia.ouvir("chefe:morte"), da_outra = bia.ouvir("chefe:morte");
    // There is one pile of three herbs, not three for each, whoever wins it.
    EXPECT_EQ(tem(lia, "ITM_ERVA_v01") + tem(bia, "ITM_ERVA_v01"), 3);
    EXPECT_EQ(dela["dados"], da_outra["dados"]);
    // Both are told the same throws, the highest first. The winner is the first name, and the
    // strict comparison means that no tie is left standing.
    for (const Valor& lance : dela["dados"].elementos()) {
        EXPECT_EQ(lance["rol"].tamanho(), 2u);
        EXPECT_EQ(lance["venc"], lance["rol"][0]["nome"]);
        EXPECT_GT(lance["rol"][0]["v"].real(), lance["rol"][1]["v"].real());
    }
}
