// Ships: what the server believes of them, who crews them, and what their cannons do.
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/mundo/seguranca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

namespace {

// Below row 32 lies the sea.
constexpr double MAR = 36 * 32, TERRA = 30 * 32;

// The tables for ships are laid in the constructor, before a test calls abrir(), so the assertions
// rest on the numbers below. A test then has its heroes born, writes ships straight into their
// records with dar_navio(), and moves them with ir(), which sends a report over the line as a game
// would; navega() and pos() tell what the server made of it. A third hero, where one is needed, is
// a local of the test.
class BarcosTeste : public Elenco {
  protected:
    BarcosTeste() {
        const Valor itens = dados().obter("items").clonar();
        // A kind of ship goes by two names: the key, such as GALEAO, is what stands in
        // ch["ship"]["type"], while tipo3, such as galeao, is what a position report carries. Only
        // the GALEAO has cannonSlots, so the cannon tests use it.
        itens.por("ships", j(R"({"BOTE": {"tipo3": "bote", "hp": 500},
            "GALEAO": {"tipo3": "galeao", "hp": 900, "cannonSlots": 2, "radar": true}})"));
        itens["items"].fundir(j(R"({"ITM_CANHAO_NAVAL_v01": {"name": "Canhão"}, "ITM_RADAR_NAVAL_v01": {"name": "Radar"},
            "ITM_MUNICAO_CANHAO_v01": {"name": "Bala", "stack": 50}, "KIT": {"name": "Kit", "use": "repairShip"}})"));
        dados().trocar("items", itens);
        const Valor game = dados().obter("game").clonar();
        // The repair test counts on this kit: 0.2 of the GALEAO's 900 is 180 points of hull, and
        // 60000 ms are the 60 s named in the refusal.
        game.fundir(j(R"({"barcos3": {"tipos": {"bote": {"corpo": [34, 20], "porao": {"tipo": "misto", "cap": 2}}, "galeao": {"corpo": [74, 44]}}},
                          "naval": {"tripulacao": {"galeao": 2}, "kit": {"pct": 0.2, "cooldownMs": 60000}},
                          "pvp": {"areas": {"ativo": false}}})"));
        dados().trocar("game", game);
    }
    // The clock's offset outlives the fixture, so it is put back here; else a test that moved time
    // on would hand its shift to the next one.
    ~BarcosTeste() override { JS::desloc = 0; }

    // Writes the ship into the server's record with a whole hull, past any shop or shipyard. The
    // list of cannons is only as long as the number asked for: with 1, a GALEAO has [true] though
    // it has places for two.
    void dar_navio(Heroi& h, const char* tipo, int canhoes = 0) {
        const Valor item = dados().obter("items")["ships"][tipo], postos = lista();
        for (int i = 0; i < canhoes; ++i) postos.juntar(true);
        mudar(h, [&](const Valor& ch) {
            ch.por("ship", dic({{"type", tipo}, {"hp", item["hp"]}, {"maxHp", item["hp"]},
                                {"slots", dic({{"canhoes", postos}, {"radar", false}})}}));
        });
    }
    // Reports a place, as his game does while he sails, or on foot.
    void ir(Heroi& h, double x, double y, const char* tipo = "", const char* dir = "S") {
        // Tests move heroes hundreds of pixels in a single report, which no walk could do, so the
        // leap is allowed beforehand.
        Seguranca::liberar_salto(*conexao(h));
        servidor->vida->renascer(conexao(h), true);  // she may have drowned
        const Valor m = dic({{"x", x}, {"y", y}});
        // Without a kind the report has no "barco" at all, and that is what being on foot means
        // here.
        if (*tipo) m.por("barco", dic({{"t", tipo}, {"d", dir}, {"s", "n"}}));
        h.rede.mandar("pos", m);
        // "pos" is sent without waiting for an answer. The ping after it does wait, so when ir()
        // returns the server has dealt with the report and its effect can be asserted.
        h.pedir("ping");
    }
    bool navega(const Heroi& h) { return !pos(h).barco.nulo(); }
    static std::string jid(const Heroi& h) { return "p" + std::to_string(h.id); }
    // The invitation's id comes back to the one who invites, and the other must accept that very
    // id. Boarding a friend's ship depends on this, so it has to come before "navio:embarcar".
    void juntar(Heroi& a, Heroi& b) {
        const Valor id = a.pedir("grupo:convidar", dic({{"persId", b.id}}))["convite"];
        EXPECT_TRUE(b.pedir("social:responder", dic({{"id", id}, {"aceitar", true}}))["ok"].logico());
    }

    Heroi ana, bia;
};

}  // namespace

// Each refusal breaks one condition while the others hold: a ship of one's own, of the kind
// reported, on water, with some hull left. Only the report that meets them all makes her sail.
TEST_F(BarcosTeste, AShipCountsOnlyWhereOneCouldFloat) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ir(ana, 400, MAR, "bote");
    EXPECT_FALSE(navega(ana)) << "he has none";
    dar_navio(ana, "BOTE");
    ir(ana, 400, MAR, "galeao");
    EXPECT_FALSE(navega(ana)) << "another's kind";
    ir(ana, 400, TERRA, "bote");
    EXPECT_FALSE(navega(ana)) << "over land";
    // "X" is no direction; the report still counts, but the server keeps "S" in its place.
    ir(ana, 400, MAR, "bote", "X");
    EXPECT_EQ(pos(ana).barco, j(R"({"t": "bote", "d": "S", "s": "n"})"));
    mudar(ana, [](const Valor& ch) { ch["ship"].por("hp", 0); });
    ir(ana, 410, MAR, "bote");
    EXPECT_FALSE(navega(ana)) << "a wreck";

    // What his game says of the ship changes nothing: hull and cannons are the server's own word.
    const Valor mentira = conexao(ana)->ch.clonar();
    mentira.por("ship", j(R"({"type": "GALEAO", "hp": 900, "slots": {"canhoes": [true, true]}})"));
    // The save goes through without an error, and the false ship in it is passed over in silence.
    // So both fields are read from the server's record afterwards: still a BOTE, still a wreck
    // with 0 hull.
    EXPECT_FALSE(ana.salvar(mentira).tem("erro"));
    EXPECT_EQ(conexao(ana)->ch["ship"]["type"].vista(), "BOTE");
    EXPECT_EQ(conexao(ana)->ch["ship"]["hp"].real(), 0);
}

// One request both mounts and takes down a cannon, depending on whether its place is filled, and
// the bag must make up the difference each time.
TEST_F(BarcosTeste, CannonsAndRepairsComeOutOfTheBag) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    dar_navio(ana, "GALEAO");
    const Valor primeiro = dic({{"canhao", 0}});
    EXPECT_EQ(erro(ana.pedir("navio:instalar", primeiro)), "você não tem Canhão Naval (craft no Estaleiro)");
    // A GALEAO has two places, numbered 0 and 1, so 2 is the first number past the end.
    EXPECT_EQ(erro(ana.pedir("navio:instalar", dic({{"canhao", 2}}))), "este barco não tem canhões");
    mudar(ana, [](const Valor& ch) {
        RegrasItens::por(ch["inventory"], RegrasBarcos::CANHAO, 1), RegrasItens::por(ch["inventory"], "KIT", 2);
        ch["ship"].por("hp", 100);
    });
    const auto tem = [&](const char* item) { return RegrasItens::contar(conexao(ana)->ch["inventory"], item); };
    // The cannon goes from the bag to the ship, and the same request once more brings it back: 1
    // mounted and 0 in the bag, then 0 and 1. Nothing is lost or doubled on the way.
    EXPECT_EQ(RegrasBarcos::canhoes(ana.pedir("navio:instalar", primeiro)["ship"]), 1);
    EXPECT_EQ(tem(RegrasBarcos::CANHAO), 0);
    EXPECT_EQ(RegrasBarcos::canhoes(ana.pedir("navio:instalar", primeiro)["ship"]), 0);
    EXPECT_EQ(tem(RegrasBarcos::CANHAO), 1);

    const Valor kit = dic({{"item", "KIT"}});
    // 100 of hull and a fifth of 900 make 280. The share is of the full hull, not of what was
    // left.
    EXPECT_EQ(ana.pedir("navio:reparar", kit)["ship"]["hp"].real(), 280);
    EXPECT_EQ(erro(ana.pedir("navio:reparar", kit)), "Kit em recarga (60 s).");
    // Two kits were given; the first was spent and the refused one stays in the bag.
    EXPECT_EQ(tem("KIT"), 1);
}

TEST_F(BarcosTeste, ABallFallsWhereTheMonsterSwimsWhateverHisGameSays) {
    // So much life that no ball kills the rat, which keeps "was it hurt" a plain comparison of hp
    // with max.
    tabela("regions", R"({"regions": [{"id": "VALE", "monsters": [{"name": "Rato", "level": 1, "hp": 100000}]}]})");
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    dar_navio(ana, "GALEAO", 1);
    mudar(ana, [](const Valor& ch) { RegrasItens::por(ch["inventory"], "ITM_MUNICAO_CANHAO_v01", 9); });
    ir(ana, 400, MAR, "galeao");
    // In every case her game claims the rat swims at x 420, close to the ship. The first really is
    // at 4000, 3600 pixels off against a reach of 8 tiles; the second belongs to Bia; the third is
    // on another map. Only the last is where she says, hers and within reach.
    const struct {
        double x;
        int64_t dono;
        const char *mapa, *erro;
    } casos[] = {{4000, 0, "mundo", "Alvo fora do alcance do canhão (8 tiles)."},
                 {420, bia.id, "mundo", "Sem alvo."},
                 {420, 0, "masm:1", "Sem alvo."},
                 {420, ana.id, "mundo", ""}};
    for (const auto& c : casos) {
        const MobRef rato = servidor->monstros->criar(j(R"({"r": "VALE", "n": "Rato"})"), {c.x, MAR + 40});
        ASSERT_TRUE(rato);
        rato->dono = c.dono, rato->mapa = c.mapa;
        const Valor r = ana.pedir("navio:disparo", dic({{"posto", "canhao"},
            {"alvo", dic({{"id", rato->id}, {"d", dic({{"sv", 1}})}, {"x", 420}, {"y", MAR + 40}})}}));
        EXPECT_EQ(erro(r), c.erro);
        // Ties the answer to the effect: a rat has lost life exactly when the shot was accepted,
        // so neither a refusal that hurts nor a hit that does nothing gets by.
        EXPECT_EQ(rato->hp < rato->max, r["ok"].logico()) << c.erro;
    }
    // Four shots were asked for and one was fired: 9 balls less 1. Refused shots must cost none.
    EXPECT_EQ(tem(ana, "ITM_MUNICAO_CANHAO_v01"), 8);
}

TEST_F(BarcosTeste, ACrewSailsWithItsCaptainAndFiresHisCannons) {
    abrir();
    Heroi caio;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(caio, "Caio"));
    dar_navio(ana, "GALEAO", 1), dar_navio(caio, "BOTE");
    const Valor no_dela = dic({{"dono", jid(ana)}, {"posto", "canhao"}});
    ir(bia, 400, TERRA);
    EXPECT_EQ(erro(bia.pedir("navio:embarcar", no_dela)), "Ana não está navegando.");
    ir(ana, 400, MAR, "galeao");
    // The ship must sail before the group is looked at, and the group is looked at before the
    // distance: Bia stands in the same spot for both refusals, and only what changes between them
    // moves the answer on.
    EXPECT_EQ(erro(bia.pedir("navio:embarcar", no_dela)), "Só quem é do grupo de Ana pode embarcar no navio dele.");
    juntar(ana, bia);
    ir(bia, 700, TERRA);
    // From (700, 960) to the ship at (400, 1152) are about 356 pixels, which is too far. From
    // (400, 960) they are 192, and she may board.
    EXPECT_EQ(erro(bia.pedir("navio:embarcar", no_dela)), "Chegue mais perto do navio.");
    ir(bia, 400, TERRA);
    const Valor r = bia.pedir("navio:embarcar", no_dela);
    EXPECT_EQ(r["posto"].vista(), "canhao");
    EXPECT_EQ(ana.ouvir("navio:tripulacao")["postos"]["canhao"][0].vista(), "Bia");

    // She is where the ship is, whatever her game reports; the helm is hers only with leave.
    ir(ana, 430, MAR + 40, "galeao");
    ir(bia, 10, TERRA);
    // Both the place she is seen at and the one that would be saved must follow the ship. If only
    // the first did, leaving and coming back would put her at the 10 she reported.
    EXPECT_EQ(conexao(bia)->estado<PosicaoSalva>().para_gravar()["x"], Valor(430)) << "nor would she come back there";
    EXPECT_EQ(pos(bia).x, 430);
    EXPECT_EQ(pos(bia).bordo, jid(ana));
    EXPECT_NE(erro(bia.pedir("navio:posto", dic({{"posto", "leme"}}))), "");
    // 1e10 is beyond any cannon and beyond a 32-bit integer too, so the number must be turned down
    // before it is used as an index.
    EXPECT_EQ(erro(bia.pedir("navio:posto", dic({{"posto", "canhao"}, {"k", 1e10}}))), "Esse canhão não existe.");

    // A ball ahead of the ship, none behind it, and one for each cannon.
    mudar(bia, [](const Valor& ch) { RegrasItens::por(ch["inventory"], "ITM_MUNICAO_CANHAO_v01", 3); });
    ir(caio, 430, MAR + 200, "bote");
    const auto em = [](double x, double y) { return dic({{"ponto", dic({{"x", x}, {"y", y}})}}); };
    // Ana's ship lies at MAR + 40 and faces south, the default of ir(), where y grows. MAR - 100
    // is therefore behind it, while Caio at MAR + 200 is 160 pixels ahead.
    EXPECT_EQ(erro(bia.pedir("navio:disparo", em(430, MAR - 100))), "O canhão só atira para a frente do navio (180°).");
    const Valor tiro = em(430, MAR + 200);
    tiro.por("jogador", jid(caio));
    EXPECT_EQ(erro(bia.pedir("navio:disparo", tiro)), "Ative o PK (botão no minimapa) para atacar jogadores.");
    bia.pedir("pvp:estado", dic({{"on", true}}));
    mudar(caio, [](const Valor& ch) { ch["ship"].por("hp", 10); });
    // The damage told is that of the ball, over 100, and not the 10 of hull that were left; the
    // hull itself stops at 0.
    EXPECT_GT(bia.pedir("navio:disparo", tiro)["dano"].real(), 100);
    EXPECT_EQ(caio.ouvir("navio:dano")["hp"].real(), 0);
    EXPECT_EQ(bia.ouvir("navio:afundouPerto")["jid"].vista(), jid(caio));
    // Any error will do here: the ship's one cannon has just fired and its target has sunk.
    EXPECT_TRUE(bia.pedir("navio:disparo", tiro).tem("erro"));

    // The captain lands: his crew goes by itself again.
    ir(ana, 400, TERRA);
    EXPECT_EQ(bia.ouvir("navio:fora")["motivo"].vista(), "O capitão desembarcou.");
    ir(bia, 400, TERRA + 10);
    EXPECT_EQ(pos(bia).bordo, "");
}

// The rat has 1 point of life, so the first ball kills it. Ana steers, Bia fires and Caio only
// stands on deck; the experience goes by post and not by being aboard or in the group.
TEST_F(BarcosTeste, WhoMansAShipSharesWhatHerCannonsKill) {
    tabela("regions",
           R"({"regions": [{"id": "VALE", "monsters": [{"name": "Rato", "level": 1, "hp": 1, "xp": 9}]}]})");
    abrir();
    Heroi caio;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(caio, "Caio"));
    dar_navio(ana, "GALEAO", 1);
    ir(ana, 400, MAR, "galeao");
    for (Heroi* h : {&bia, &caio}) {
        juntar(ana, *h);
        ir(*h, 400, TERRA);
        const Valor onde = dic({{"dono", jid(ana)}, {"posto", h == &bia ? "canhao" : "conves"}});
        ASSERT_TRUE(h->pedir("navio:embarcar", onde)["ok"].logico());
    }
    mudar(bia, [](const Valor& ch) { RegrasItens::por(ch["inventory"], "ITM_MUNICAO_CANHAO_v01", 1); });
    demorar(61000);  // they have come a long way

    const MobRef rato = servidor->monstros->criar(j(R"({"r": "VALE", "n": "Rato"})"), {420, MAR + 40});
    ASSERT_TRUE(rato);
    const auto xp = [&](const Heroi& h) { return conexao(h)->ch["xp"].real(); };
    const Valor alvo = dic({{"id", rato->id}, {"d", dic({{"sv", 1}})}, {"x", 420}, {"y", MAR + 40}});
    ASSERT_TRUE(bia.pedir("navio:disparo", dic({{"alvo", alvo}}))["morto"].logico());
    EXPECT_GT(xp(bia), 0);
    EXPECT_EQ(xp(ana), xp(bia)) << "at the helm";
    EXPECT_EQ(xp(caio), 0) << "on deck";
}

// Two cannons let Ana and Bia fire one after the other without waiting. Caio's hull of 10 is less
// than a ball takes, so the second shot finds the ship already sunk: it is accepted, but must not
// add another death to Ana's count.
TEST_F(BarcosTeste, AShipIsSunkOnceHoweverManyBallsHitIt) {
    abrir();
    Heroi caio;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(caio, "Caio"));
    dar_navio(ana, "GALEAO", 2), dar_navio(caio, "BOTE");
    juntar(ana, bia);
    ir(ana, 400, MAR, "galeao");
    ir(bia, 400, TERRA);
    ASSERT_TRUE(bia.pedir("navio:embarcar", dic({{"dono", jid(ana)}, {"posto", "canhao"}}))["ok"].logico());
    ir(caio, 400, MAR + 200, "bote");
    mudar(caio, [](const Valor& ch) { ch["ship"].por("hp", 10); });
    const Valor tiro =
        dic({{"posto", "canhao"}, {"jogador", jid(caio)}, {"ponto", dic({{"x", 400}, {"y", MAR + 200}})}});
    for (Heroi* h : {&ana, &bia}) {
        mudar(*h, [](const Valor& ch) { RegrasItens::por(ch["inventory"], "ITM_MUNICAO_CANHAO_v01", 1); });
        h->pedir("pvp:estado", dic({{"on", true}}));
        EXPECT_EQ(erro(h->pedir("navio:disparo", tiro)), "");
    }
    EXPECT_EQ(conexao(ana)->ch["pkSrv"]["mortes"], Valor(1));
}

// Her friend's ship sails on meanwhile.
TEST_F(BarcosTeste, WhoIsCalledToCourtFromAFriendsShipComesBackToLand) {
    // With one juror and a judge, the two who sign up below are just enough for a court.
    tabela("servidor", R"({"pvp": {"juri": {"jurados": 1}}})");
    abrir();
    Heroi caio, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(caio, "Caio"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    acaso({0});  // the first who came is judge
    dar_navio(ana, "GALEAO");
    juntar(ana, bia);
    ir(ana, 400, MAR, "galeao");
    ir(bia, 400, TERRA);
    ASSERT_TRUE(bia.pedir("navio:embarcar", dic({{"dono", jid(ana)}}))["ok"].logico());
    for (Heroi* h : {&bia, &caio}) h->pedir("juri:cadastrar");
    // Rui is already a marked man with accusations against him, so his death is what calls the
    // court together.
    mudar(rui, [](const Valor& ch) { ch.por("pkSrv", j(R"({"marcado": true, "denuncias": 9})")); });
    servidor->vida->morrer(conexao(rui), "um rato");
    for (Heroi* h : {&bia, &caio})
        h->pedir("juri:responder", dic({{"id", h->ouvir("juri:convite")["id"]}, {"aceitar", true}}));
    ASSERT_EQ(bia.ouvir("juri:inicio")["papel"].vista(), "juiz");
    // The ship lies at MAR, and y shrinks away from the sea, so a y below TERRA puts her inland.
    // Her game must be told the same place, or it would go on reporting the old one.
    EXPECT_LT(pos(bia).y, TERRA);
    EXPECT_EQ(bia.ouvir("pos:fica")["y"].real(), pos(bia).y);
}

// Goods go in and out beside the ship, and it stays where it was left, whatever his game says of it.
TEST_F(BarcosTeste, NobodyReachesIntoAHoldFromAfar) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    dar_navio(ana, "BOTE");
    mudar(ana, [](const Valor& ch) { ch["inventory"].por(0, dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}})); });
    // Saves a record that claims the ship is parked at this place. The save succeeds even when the
    // claim is not believed, so only a later passar() shows whether it was.
    const auto dizer_que_esta = [&](double x, double y) {
        const Valor ch = conexao(ana)->ch.clonar();
        ch.por("barcoEstacionado", dic({{"x", x}, {"y", y}}));
        EXPECT_FALSE(ana.salvar(ch, true).tem("erro"));
    };
    // From the bag's first place into the hold, or back.
    const auto passar = [&](bool guardar) {
        const Valor dono = Personagem::parte_dono(conexao(ana)->ch).clonar(),
                    coisa = dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}});
        // Bag and hold change in the same message, so the package is moved and never made or lost;
        // a refusal can then only be about where she stands.
        dono["inventory"].por(0, guardar ? Valor() : coisa);
        dono.por("shipHold", guardar ? lista({coisa}) : lista());
        const Valor r = ana.pedir("pers:dono", dic({{"dono", dono}}));
        return r["ok"].logico() ? std::string("ok") : r["motivos"][0].texto();
    };
    const std::string longe = "mexeu de longe em shipHold";

    ir(ana, 400, TERRA);
    EXPECT_EQ(passar(true), longe) << "it is nowhere";
    dizer_que_esta(400, TERRA);
    EXPECT_EQ(passar(true), longe) << "no ship lies on land";
    dizer_que_esta(400, MAR);
    // An empty ship may be called to the shore she stands on. From now on it has cargo, and its
    // place is settled until it is sailed elsewhere.
    EXPECT_EQ(passar(true), "ok") << "called to this shore";

    ir(ana, 1400, TERRA);
    dizer_que_esta(1400, MAR);
    EXPECT_EQ(passar(false), longe) << "loaded, it does not follow him";
    // This y is MAR written out, so the spot is the very one where she has just claimed the ship
    // to be.
    const Valor tudo = j(R"({"x": 1400, "y": 1152, "agua": true, "itens": [{"lugar": "shipHold", "idx": 0}]})");
    EXPECT_EQ(erro(ana.pedir("chao:soltar", tudo)), "Nada para soltar.") << "nor does its cargo fall here";
    ir(ana, 1400, MAR, "bote");
    EXPECT_FALSE(navega(ana)) << "nor can he board it there";
    // Entering anew must not make the server forget where the ship was left and take her word for
    // it.
    ASSERT_TRUE(entrar(ana, ana.id)["ok"].logico());
    ir(ana, 1400, MAR, "bote");
    EXPECT_FALSE(navega(ana)) << "on a new line either";
    ir(ana, 400, MAR, "bote");
    EXPECT_TRUE(navega(ana));
    // The ship is boarded at 400, where it was left, and sailed to 1400; only that trip moves it,
    // and the hold opens from the shore there.
    ir(ana, 1400, MAR, "bote");
    ir(ana, 1400, TERRA);
    EXPECT_EQ(passar(false), "ok") << "he has sailed it here";

    // What he finds goes only into the hold that is made for it, and only there.
    servidor->banco.executar("INSERT INTO chao_itens (id, mapa, x, y, itemId, qtd, deId, deNome, criado, vence, agua) "
                             "VALUES (7, 'mundo', 1400, ?, 'ITM_PACOTE_v01', 1, 1, 'Bia', 0, 9e15, 0)", {TERRA});
    // The package lies on the spot where she stands, so no refusal can come from her being too far
    // from it.
    const auto pegar = [&](const char* onde) {
        return erro(ana.pedir("chao:pegar", dic({{"id", 7}, {"onde", onde}})));
    };
    EXPECT_EQ(pegar("boatFish"), "Sem espaço.");
    EXPECT_EQ(pegar("vehicleCargo"), "Chegue perto do seu transporte.");
}

TEST_F(BarcosTeste, WhoLeavesAtSeaComesBackAboard) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    dar_navio(ana, "BOTE");
    ir(ana, 400, MAR, "bote");
    const Valor ch = conexao(ana)->ch.clonar();
    // The saved record puts the ship at 380 with her in it, while she sails at 400. On entering,
    // her own place wins over the record's.
    ch.por("barcoEstacionado", dic({{"x", 380}, {"y", MAR}, {"desde", 1}, {"dentro", true}}));
    ana.salvar(ch);
    const int64_t id = ana.id;
    const Valor r = entrar(ana, id);
    EXPECT_EQ(r["dados"]["character"]["barcoEstacionado"]["x"].real(), 400) << "the ship is where he is";
    EXPECT_EQ(r["dados"]["position"]["y"].real(), MAR);

    // Who has died since comes in on land, and the ship stays out there.
    ir(ana, 400, TERRA);
    // The same record is saved again, still saying that she is inside, but now she is on foot. The
    // ship keeps its 380 and "dentro" is dropped, so she does not come in aboard a ship that is
    // elsewhere.
    ana.salvar(ch);
    const Valor em_terra = entrar(ana, id)["dados"]["character"]["barcoEstacionado"];
    EXPECT_EQ(em_terra["x"].real(), 380);
    EXPECT_FALSE(em_terra.tem("dentro"));
}
