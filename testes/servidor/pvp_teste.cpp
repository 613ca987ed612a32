// Who may strike whom, what a blow counts, and how a death is judged.
#include <gtest/gtest.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/valores/json.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

// Sets two players, Lia and Rui, against each other on a live server and checks who may strike,
// how much a blow counts and who is blamed for a death. Most tests switch PK on for both, let Lia
// strike through bater, move the clock, and read the results from the answers or straight from the
// server's state. The table test asks pode_atacar directly instead. Death tests also play Rui's
// game, which reports its own losses and the blows that landed. Positions, sins and jail are
// written straight into the connections to reach each situation quickly.
constexpr const char* CLASSES =
    R"({"classes": [{"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
    "attributes": {"hp1": 1000, "hp60": 1000, "mana1": 100, "mana60": 100, "atq1": 50, "atq60": 50, "mag1": 10,
                   "mag60": 10, "def1": 1, "def60": 1, "mdef1": 1, "mdef60": 1},
    "skills": [{"id": "CORTE", "cooldownMs": 5000, "coefficient": 1, "base60": 50, "rangeTiles": 5, "costPercent": 1,
                "targetType": "enemy", "description": "Causa {dano} de dano e atordoa."},
               {"id": "FUMACA", "cooldownMs": 5000, "costPercent": 1, "combatProfile": "invisibilidade", "baseMs": 9000,
                "vale": {"golpes": 0, "licencas": [{"o": "some", "revela": true, "quanto": "baseMs"}]}}]}]}]})";

class PvpTeste : public Elenco {
  protected:
    // The clock shift is global and would otherwise reach the next test.
    ~PvpTeste() override { JS::desloc = 0; }
    void SetUp() override {
        // Every attribute is the same at level 1 and at 60, so the level does not change the
        // numbers.
        dados().trocar("classes", json_ou_nulo(CLASSES));
        dados().trocar("regions", json_ou_nulo(R"({"regions": [{"id": "campo", "monsters": [
            {"name": "Rato", "level": 1, "xp": 200, "category": "comum"}]}]})"));
        const Valor game = dados().obter("game").clonar();
        // With pvpGolpesPorHab at 1, one cast may strike a player once, which the test on blows
        // relies on.
        game.fundir(json_ou_nulo(R"({"pvp": {"areas": {"muralhas": {"porto": [-5, -5, 5, 5]}},
            "balanco": {"golpeMaxPctVida": 0.35}}, "habilidadesServidor": {"pvpGolpesPorHab": 1}})"));
        dados().trocar("game", game);
        guerra(false);
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
        // The connections exist once both heroes are born, so they are fetched here and not
        // earlier.
        eu = conexao(lia), ele = conexao(rui);
        acaso({0.5});  // nobody dodges
        por(eu, 50), por(ele, 51);
    }
    // Also called while the server is running: the table test turns war on and off between
    // questions, and the next answer has to follow.
    static void guerra(bool ha) {
        const Valor game = dados().obter("game").clonar();
        game["faccoes"].por("guerra", ha);
        dados().trocar("game", game);
    }
    // Moves a player without walking, always to row 20. It also takes him off any ship, so callers
    // must set bordo afterwards.
    static void por(const Conexao::Ref& cx, double tx, const char* mapa = "mundo") {
        auto& pos = cx->estado<Presenca>().pos;
        pos->x = tx * TILE, pos->y = 20 * TILE, pos->mapa = mapa;
        pos->bordo.clear();
    }
    static Valor ligar(Heroi& h, bool on = true) { return h.pedir("pvp:estado", dic({{"on", on}})); }
    // Lia always strikes and Rui is always the target. The number d is what her game claims, and
    // an empty hab is a plain blow.
    Valor bater(double d, const std::string& hab = "") {
        return lia.pedir("pvp:golpe", dic({{"alvo", "p" + std::to_string(rui.id)}, {"d", d}, {"hab", hab}}));
    }
    double pecado(const Conexao::Ref& cx) { return cx->ch["pkSrv"]["pecado"].real(); }

    Heroi lia, rui;
    Conexao::Ref eu, ele;
};

}  // namespace

TEST_F(PvpTeste, WhoMayStrikeWhomAndWhere) {
    constexpr const char *SIM = "", *LIGUE = "Ative o PK (botão no minimapa) para atacar jogadores.",
                         *LONGE = "Longe demais.",
                         *VERDE = "Zona verde (área verde): aqui ninguém ataca jogador.",
                         *AQUI_NAO = "Aqui não há PvP.", *NINGUEM = "Jogador não encontrado.";
    // Of each: p PK on, s sinful, j jailed, o of the other side, f hidden.
    struct Caso {
        // The letters for each player, the place, and the refusal expected; SIM means that the
        // blow is allowed.
        const char *eu, *ele, *onde, *nao;
        // The flag mar goes to pode_atacar as its last argument and lets a target with PK off be
        // struck. It is separate from the place called mar, where both stand on a ship.
        bool guerra = false, mar = false;
    };
    // A sinful target does not spare the striker from switching PK on. War opens the other side to
    // attack even inside walls and houses, but not from jail or against a jailed player, and it
    // changes nothing between players of the same side.
    const Caso CASOS[] = {
        {"", "", "campo", LIGUE},
        {"", "s", "campo", LIGUE},
        {"p", "", "campo", "Rui está com o PK desligado."},
        {"p", "", "campo", SIM, false, true},
        {"p", "p", "campo", SIM},
        {"p", "s", "campo", SIM},
        {"p", "po", "campo", SIM},
        {"p", "p", "longe", LONGE},
        {"p", "p", "muralha", VERDE},
        {"p", "p", "portao", VERDE},  // one of them stands inside
        {"p", "p", "porto", VERDE},   // a ship within the walls
        {"p", "p", "mar", SIM},
        {"p", "p", "casa", AQUI_NAO},
        {"p", "p", "masmorra", SIM},
        {"p", "p", "outra sala", AQUI_NAO},
        {"pj", "p", "campo", "Preso não ataca."},
        {"p", "pj", "campo", "Esse jogador está preso."},
        {"p", "pf", "campo", NINGUEM},
        {"", "o", "campo", LIGUE},
        // In a war neither switches nor walls count.
        {"", "o", "campo", SIM, true},
        {"", "o", "muralha", SIM, true},
        {"", "o", "casa", SIM, true},
        {"", "o", "outra sala", LONGE, true},
        {"", "oj", "campo", "Esse jogador está preso.", true},
        {"j", "o", "campo", "Preso não ataca.", true},
        {"", "", "campo", LIGUE, true},
    };
    for (const Caso& c : CASOS) {
        SCOPED_TRACE(std::string(c.eu) + "|" + c.ele + "|" + c.onde + (c.guerra ? "|war" : ""));
        guerra(c.guerra);
        const std::string onde = c.onde;
        // One tile apart is near enough; seven tiles, from 50 to 57, is too far.
        por(eu, 50), por(ele, onde == "longe" ? 57 : 51);
        if (onde == "muralha" || onde == "porto") por(eu, 14), por(ele, 15);
        // Rui stands on tile 15, which is inside the walls in the cases above, and Lia one tile
        // further out.
        if (onde == "portao") por(eu, 16), por(ele, 15);
        if (onde == "casa" || onde == "masmorra")
            for (const auto& um : {eu, ele}) por(um, 50, onde == "casa" ? "int:casa" : "masm:poco");
        if (onde == "outra sala") por(ele, 50, "int:casa");
        // Must come after the moves, since por clears the ship.
        if (onde == "mar" || onde == "porto")
            for (const auto& um : {eu, ele}) um->estado<Presenca>().pos->bordo = "p99";
        for (auto [h, cx, como] :
             {std::tuple(&lia, eu, std::string(c.eu)), std::tuple(&rui, ele, std::string(c.ele))}) {
            const auto tem = [&](char letra) { return como.find(letra) != como.npos; };
            // Any jail from the case before is lifted first, so that the switch can be set, and
            // the jail of this case comes after it.
            cx->sinais().por("jailedUntil", 0);
            ligar(*h, tem('p'));
            cx->sinais().por("jailedUntil", tem('j') ? JS::agora() + 60000 : 0);
            cx->sinais().por("pkSrv", dic({{"pecado", tem('s') ? 5 : 0}}));
            cx->pers->faccao = tem('o') ? "rerez" : "zavivu";
            cx->estado<Presenca>().furtivo_ate = tem('f') ? JS::agora() + 60000 : 0;
        }
        // All of the state is set anew for each case, so the order of the rows does not matter.
        EXPECT_EQ(servidor->pvp->pode_atacar(eu, ele, -1, c.mar), c.nao);
    }
    // With PK off, the striker's own switch is the first complaint, even when there is no target
    // at all. With it on, a missing target and she herself get the same answer.
    EXPECT_EQ(servidor->pvp->pode_atacar(eu, nullptr), LIGUE);
    ligar(lia);
    EXPECT_EQ(servidor->pvp->pode_atacar(eu, nullptr), NINGUEM);
    EXPECT_EQ(servidor->pvp->pode_atacar(eu, eu), NINGUEM);
}

TEST_F(PvpTeste, APinkNameFadesAndOnlyThenThePkGoesOff) {
    ligar(lia), ligar(rui);
    ASSERT_TRUE(bater(10)["ok"].logico());
    EXPECT_EQ(eu->estado<Presenca>().cor, "flag");
    // 17.7 seconds after the blow the name is still pink and the answer asks for 13 more. Waiting
    // those makes 30.7, by which time the colour must be gone.
    JS::desloc += 17700;
    EXPECT_EQ(ligar(lia, false)["erro"].vista(), "Com o nome rosa não dá para desativar o PK: espere 13 s.");
    JS::desloc += 13000;
    // The running server takes the colour away in its own time, so the test waits for it.
    ASSERT_TRUE(ate([&] { return eu->estado<Presenca>().cor.empty(); }));
    EXPECT_TRUE(ligar(lia, false)["ok"].logico());
}

// His game may claim what it likes.
TEST_F(PvpTeste, BlowsCountNoMoreThanHisHandsAreWorth) {
    ligar(lia), ligar(rui);
    // Nothing, less than nothing and an absurd amount are all refused, and each attempt leaves a
    // record.
    for (const double d : {0.0, -5.0, 1e9}) EXPECT_EQ(bater(d)["erro"].vista(), "Golpe recusado.") << d;
    EXPECT_EQ(registros("seguranca:pvp"), 3);
    const double um = bater(40)["dano"].real();
    EXPECT_GT(um, 0);
    double todos = um;
    // No time passes between these blows, so the hands tire: all 31 together must come to less
    // than three times the first.
    for (int i = 0; i < 30; ++i) todos += bater(40)["dano"].real();
    EXPECT_LT(todos, 3 * um) << "thirty at once";
    passar(10);
    // After the pause a blow is worth as much as the first one, give or take one.
    EXPECT_NEAR(bater(40)["dano"].real(), um, 1) << "hands that have rested";

    EXPECT_EQ(bater(40, "DE_OUTRO")["erro"].vista(), "Habilidade que não é sua.");
    // The ability is hers, but a blow in its name needs a cast before it.
    EXPECT_EQ(bater(40, "CORTE")["erro"].vista(), "Golpe recusado.") << "never cast";
    ASSERT_TRUE(lia.pedir("hab:usar", dic({{"id", "CORTE"}}))["ok"].logico());
    EXPECT_GT(bater(80, "CORTE")["dano"].real(), 0);
    EXPECT_EQ(rui.ouvir("pvp:dano")["ef"]["tipo"].vista(), "atordoamento");
    // The first strike used up the single blow that this cast allowed.
    EXPECT_EQ(bater(80, "CORTE")["erro"].vista(), "Golpe recusado.") << "one cast strikes him once";
}

TEST_F(PvpTeste, WhoStrikesOutOfHidingStrikesAsHardAsWhoWaited) {
    ligar(lia), ligar(rui);
    // Both runs take the same time: a long rest, nine blows to tire the hands, then four seconds.
    // Hiding in between is the one difference.
    const auto depois_de_uma_pausa = [&](bool escondida) {
        demorar(20000);
        for (int i = 0; i < 9; ++i) bater(50);  // all that her hands can
        if (escondida) {
            EXPECT_TRUE(lia.pedir("hab:usar", dic({{"id", "FUMACA"}}))["ok"].logico());
            // Nine seconds of hiding outlast the four-second wait, so she is still hidden when she
            // strikes.
            servidor->monstros->alvos.eu(eu, dic({{"furtivoMs", 9000}, {"inv", 1}, {"por", "FUMACA"}}));
        }
        demorar(4000);
        // Rui is healed so that the nine blows before do not leave too little life to measure the
        // last one.
        servidor->vida->curar(ele, 1000);
        return bater(50)["dano"].real();
    };
    const double esperou = depois_de_uma_pausa(false);
    EXPECT_GT(esperou, 0);
    // Exactly equal: hiding must neither give strength back nor take any away.
    EXPECT_EQ(depois_de_uma_pausa(true), esperou);
}

TEST_F(PvpTeste, ADeathIsJudgedByWhoDealtTheBlowsAndHow) {
    // Who is killed, after what; what it makes of the killer.
    struct Caso {
        const char* nome;
        bool revidou;
        double depois_ms;
        double mortes, pvp;
    };
    // Lia's deaths so far, carried from case to case because an earlier death makes the next one
    // heavier.
    double mortes = 0;
    for (const Caso& c :
         {Caso{"somebody who did not strike back", false, 100, 1, 0},
          Caso{"the second weighs twice", false, 100, 1, 0}, Caso{"he struck, too", true, 100, 0, 1},
          Caso{"it was long ago", false, 21000, 0, 0}}) {
        SCOPED_TRACE(c.nome);
        servidor->vida->renascer(ele, true);
        // A minute between cases lets the marks of the last fight run out.
        JS::desloc += 60000;
        ligar(lia), ligar(rui);
        // Sin and fair kills start from nothing and just the count of deaths is kept. The first
        // death then gives 200 and the second 400.
        eu->sinais().por("pkSrv", dic({{"mortes", mortes}}));
        // Records that Rui struck Lia first, which turns the death into a fair fight that counts
        // under pvp.
        if (c.revidou) servidor->pvp->marcar_golpe(ele, eu);
        ASSERT_TRUE(bater(10)["ok"].logico());
        JS::desloc += c.depois_ms;
        // The name given is the same in every case, so the verdict has to come from the recorded
        // blows.
        servidor->vida->morrer(ele, "Lia");
        const Valor pk = eu->ch["pkSrv"];
        EXPECT_EQ(pk["mortes"].real(), mortes + c.mortes);
        mortes += c.mortes;
        EXPECT_EQ(pk["pvp"].real(), c.pvp);
        EXPECT_EQ(pk["pecado"].real(), c.mortes > 0 ? 200 * mortes : 0);
        // A blow 21 seconds old no longer makes a murderer, but the name is still pink from it.
        EXPECT_EQ(eu->estado<Presenca>().cor, c.mortes > 0 ? "pk" : "flag");
        const Valor r = rui.pedir("jogador:morri");  // his game hears what came of it, once
        EXPECT_EQ(r["pk"].logico(), c.mortes > 0);
        EXPECT_FALSE(rui.pedir("jogador:morri").tem("pk"));
    }
}

// Another strikes while the blow that fells him is on its way.
TEST_F(PvpTeste, HeIsTheMurdererWhoseBlowLandedLast) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    por(conexao(bia), 50);
    for (Heroi* h : {&lia, &rui, &bia}) ligar(*h);
    // Returns the id of the blow, which Rui's game later sends back to say that this very blow
    // landed.
    const auto golpe = [&](Heroi& h) {
        h.pedir("pvp:golpe", dic({{"alvo", "p" + std::to_string(rui.id)}, {"d", 40}}));
        return rui.ouvir("pvp:dano")["srv"]["golpeId"];
    };
    const Valor mata = golpe(lia);
    demorar(100);
    golpe(bia);
    demorar(100);
    // One point of life left, so the next blow that lands must kill.
    ele->estado<EstadoVida>().hp = 1;
    rui.rede.mandar("jog:vida", dic({{"g", lista({dic({{"id", mata}, {"final", 40}})})}}));
    // The message before it has no answer. Waiting for the ping makes sure that the server has
    // handled it.
    rui.pedir("ping");
    rui.pedir("jogador:morri");
    // Bia struck later, but it was Lia's blow that landed, so the death is Lia's alone.
    EXPECT_EQ(eu->ch["pkSrv"]["mortes"].real(), 1);
    EXPECT_EQ(conexao(bia)->ch["pkSrv"]["mortes"].real(), 0);
}

// Who was struck once can't make a murderer of it by ending his own life.
TEST_F(PvpTeste, HeIsNoMurdererWhoDidNotTakeTheLife) {
    struct Caso {
        const char* nome;
        // Zero loses nothing, a positive number is lost as it stands, and a negative one leaves
        // that much life.
        double antes, depois;  // life that went on Rui's word, before the blow and after it
        bool na_agua, crime;
    };
    for (const Caso& c : {Caso{"his game just says that he fell", 0, 0, false, false},
                          {"it says what he lost", 0, 5000, false, false},
                          {"the blow is to finish him", 0, -1, false, false},
                          {"he walks into the sea", 0, 0, true, false},
                          {"the blow was the last that he could take", -1, 0, false, true},
                          {"his game counts a little less life", -20, 0, false, true}}) {
        SCOPED_TRACE(c.nome);
        servidor->vida->renascer(ele, true);
        JS::desloc += 60000;
        ligar(lia), ligar(rui);
        eu->sinais().por("pkSrv", dic());
        // Less than nothing: all but so much.
        const auto perder = [&](double d) {
            const double tem = servidor->vida->estado(ele).hp;
            rui.rede.mandar("jog:vida", dic({{"d", d < 0 ? tem + d : d}}));
            rui.pedir("ping");
        };
        // Ten points more are left before the blow: -1 leaves 11 and -20 leaves 30.
        perder(c.antes < 0 ? c.antes - 10 : c.antes);
        // More than 11, so that the blow can really kill when 11 are left.
        ASSERT_GT(bater(40)["dano"].real(), 11);
        const Valor id = rui.ouvir("pvp:dano")["srv"]["golpeId"];
        // What Rui's game gives away after the blow is his own doing. If he drops to 1 by his word
        // and the blow then finishes him, Lia is not to blame.
        perder(c.depois);
        // The claimed 1000 is far more than the blow was worth and must not by itself make it
        // deadly.
        rui.rede.mandar("jog:vida", dic({{"g", lista({dic({{"id", id}, {"final", 1000}})})}}));
        rui.pedir("ping");
        if (c.na_agua) servidor->mundo->ao_afogar(ele);
        rui.pedir("jogador:morri");
        // He is dead in every case; what differs is whether Lia answers for it.
        EXPECT_TRUE(servidor->vida->morto(ele));
        EXPECT_EQ(eu->ch["pkSrv"]["mortes"].real(), c.crime ? 1 : 0);
    }
}

TEST_F(PvpTeste, MonstersWorkOffSin) {
    const Valor ch = dic({{"pkSrv", dic({{"pecado", 300}, {"mortes", 2}})}});
    // Works on a bare character, with no connection needed. Taking 250 off 300 leaves 50, and the
    // second time it stops at 0 instead of falling to -200. The count of deaths stays, so later
    // murders still weigh more.
    servidor->pvp->expiar(ch, 250);
    EXPECT_EQ(ch["pkSrv"]["pecado"].real(), 50);
    servidor->pvp->expiar(ch, 250);
    EXPECT_EQ(ch["pkSrv"]["pecado"].real(), 0);
    EXPECT_EQ(ch["pkSrv"]["mortes"].real(), 2);
}
