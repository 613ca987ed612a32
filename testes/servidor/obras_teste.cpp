// From a scroll to a boat or a farm: works, their materials, and the garage in which boats lie.
#include "comum/js.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

namespace {

// Follows a deed or a boat's scroll through the server: the scroll is spent to begin a work,
// materials are handed over phase by phase, and the last phase turns the work into a farm or a
// ship. The constructor lays down small tables of its own before chegar opens the server. A work
// is kept in the character's record or in a guild's row, and the server also holds a register of
// them all, which must agree with those. The other cases cover what ends a work early: time, a
// deleted character, or a neighbour who finishes first.
class ObrasTeste : public Elenco {
  protected:
    ObrasTeste() {
        // Items and game are cloned before they are changed and then put in place whole, so the
        // tables read so far are left as they were.
        const Valor itens = dados().obter("items").clonar();
        itens.por("ships", j(R"({"ITM_BOTE": {"tipo3": "bote", "hp": 500, "packages": 1},
                                 "ITM_GALEAO": {"tipo3": "galeao", "hp": 4000, "cannonSlots": 6}})"));
        itens["items"].fundir(j(R"({
            "ITM_CAVALO": {"name": "Cavalo", "use": "vehicle", "vehicle": "cavalo"},
            "ITM_BOTE": {"name": "Bote", "use": "summonBoat", "stack": 1},
            "ITM_SITIO": {"name": "Escritura", "use": "claimPlot", "plot": "P", "stack": 1},
            "ITM_CHACARA": {"name": "Escritura M", "use": "claimPlot", "plot": "M", "stack": 1},
            "ITM_SEDE": {"name": "Escritura da Guilda", "use": "claimPlot", "plot": "GUILDA", "stack": 1}})"));
        dados().trocar("items", itens);
        const Valor game = dados().obter("game").clonar();
        // The numbers that the deliveries below are traced by: a P farm takes 3, 2 and 1 herbs, a
        // guild's 1, 1 and 5, and the small boat one in each phase.
        game.fundir(j(R"({"barcos3": {"tipos": {"bote": {"corpo": [34, 20]}}}, "construcao": {
            "fazendas": {"P": {"fases": [{"ITM_ERVA_v01": 3}, {"ITM_ERVA_v01": 2}, {"ITM_ERVA_v01": 1}]},
                         "GUILDA": {"fases": [{"ITM_ERVA_v01": 1}, {"ITM_ERVA_v01": 1}, {"ITM_ERVA_v01": 5}]}},
            "barcos": {"bote": {"fases": [{"ITM_ERVA_v01": 1}, {"ITM_ERVA_v01": 1}, {"ITM_ERVA_v01": 1}]}}}})"));
        dados().trocar("game", game);
        // The crop's seed is an item that exists already, so seeds given back can be counted in
        // the bag as ITM_CAVALO.
        tabela("farm", R"({"plots": {"P": {"size": 8}, "M": {"size": 8}, "GUILDA": {"size": 12, "guilda": true}},
                           "crops": {"TREVO": {"seed": "ITM_CAVALO"}}})");
        // The objective of q1 asks for a plot of kind P; that is what later lets her build on the
        // training ground.
        tabela("quests", R"({"quests": [
            {"id": "q1", "etapas": [{"objetivos": [{"t": "terreno", "alvo": "P"}]}]}, {"id": "q2"}]})");
        // Below row 32 lies the sea.
        tabela("farm_areas", R"({"areas": [
            {"id": "CAMPO", "x": 10, "y": 12, "w": 30, "h": 26},
            {"id": "TREINO", "x": 50, "y": 10, "w": 12, "h": 12, "treino": {"cadeias": [["q1", "q2"]]}},
            {"id": "DE_GUILDA", "x": 64, "y": 2, "w": 20, "h": 28, "guilda": true}]})");
    }
    // The shift of the clock is global. Left standing, the hours and days passed here would reach
    // into the next test.
    ~ObrasTeste() override { JS::desloc = 0; }

    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    }
    using Elenco::mudar;
    // A mudar declared here hides those of the base class, so the using line above is needed for
    // the form that takes a hero.
    void mudar(const std::function<void(const Valor&)>& f) { mudar(lia, f); }
    void dar(const char* item, int n = 1) { dar(lia, item, n); }
    void dar(const Heroi& h, const char* item, int n = 1) {
        mudar(h, [&](const Valor& ch) { RegrasItens::por(ch["inventory"], item, n); });
    }
    double tem(const char* item) { return Elenco::tem(lia, item); }
    Valor ficha() { return conexao(lia)->ch; }
    // Takes tiles, 32 px each, and writes the place straight into the server's state: no message
    // is sent and no rule of movement applies.
    void ir(const Heroi& h, double tx, double ty) { pos(h).x = tx * 32, pos(h).y = ty * 32; }
    void sair(Heroi& h) {
        h.rede.desconectar();
        // Disconnecting is not done at once; the cases that follow need her to be truly away, so
        // this waits until her connection is gone.
        ate([&] { return !conexao(h); });
    }
    Valor pedir(const std::string& tipo, const char* json) { return lia.pedir(tipo, j(json)); }

    static Valor sitio(int x, int y, const char* item = "ITM_SITIO") {
        // Farms are placed by tile, while the boats further down give their place in pixels.
        return dic({{"kind", "fazenda"}, {"item", item}, {"x", x}, {"y", y}});
    }
    Valor entregar(Heroi& h, const std::string& obra) {
        return h.pedir("obra:entregar", dic({{"id", obra}}));
    }

    Heroi lia, bia;
};

}  // namespace

TEST_F(ObrasTeste, BoatsComeBackFromTheGarageAsTheyWereLeft) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const Valor nao = pedir("barco:usar", R"({"item": "ITM_BOTE"})");
    EXPECT_EQ(erro(nao), "Esse barco ainda não foi construído.");
    // Beside the refusal stands a mark that the boat is one that can be built; ITM_CANOA, which is
    // in no table, is simply unknown.
    EXPECT_TRUE(nao["construir"].logico());
    EXPECT_EQ(erro(pedir("barco:usar", R"({"item": "ITM_CANOA"})")), "Barco desconhecido.");

    mudar([](const Valor& ch) {
        // Winning a boat that he already has changes nothing and says so with false.
        EXPECT_TRUE(Garagem::ganhar_barco(ch, "ITM_BOTE") && Garagem::ganhar_barco(ch, "ITM_GALEAO"));
        EXPECT_FALSE(Garagem::ganhar_barco(ch, "ITM_BOTE"));
    });
    EXPECT_EQ(pedir("barco:usar", R"({"item": "ITM_GALEAO"})")["ship"],
              j(R"({"type": "ITM_GALEAO", "hp": 4000, "maxHp": 4000, "leme": 100, "velas": 100, "canhoes": 0,
                    "maxCanhoes": 6, "packages": 0})"));

    // He fights with it, then calls the other one: the galleon waits as it is.
    mudar([](const Valor& ch) {
        // Damage, torn sails and a cannon make the galleon differ from a new one with 4000 and
        // 100, so a ship made afresh from the table would be noticed.
        ch["ship"].por("hp", 1200), ch["ship"].por("velas", 40);
        ch["ship"].por("slots", lista({"canhao"}));
    });
    EXPECT_EQ(pedir("barco:usar", R"({"item": "ITM_BOTE"})")["ship"]["hp"], Valor(500));
    const Valor volta = pedir("barco:usar", R"({"item": "ITM_GALEAO"})")["ship"];
    EXPECT_EQ(volta["hp"], Valor(1200));
    EXPECT_EQ(volta["velas"], Valor(40));
    EXPECT_EQ(volta["slots"], lista({"canhao"}));

    // An empty place in the hold is no obstacle, a fish is. What counts is what lies in the list
    // and not how long it is, as the next removal shows with one empty place.
    mudar([](const Valor& ch) { ch.por("boatFish", lista({Valor(), dic({{"id", "ITM_ERVA_v01"}})})); });
    EXPECT_EQ(erro(pedir("barco:remover", "{}")),
              "Tire os peixes e os pacotes do porão antes de retirar o barco.");
    mudar([](const Valor& ch) { ch.por("boatFish", lista({Valor()})); });
    EXPECT_TRUE(pedir("barco:remover", "{}")["ok"].logico());
    EXPECT_TRUE(ficha()["ship"].nulo());
    // Putting away a ship that isn't out succeeds without doing anything, and no second row is
    // written for it.
    EXPECT_TRUE(pedir("barco:remover", "{}")["ja"].logico());
    EXPECT_EQ(registros("barco:remover"), 1);
    EXPECT_EQ(pedir("barco:usar", R"({"item": "ITM_GALEAO"})")["ship"]["hp"], Valor(1200));

    // It lies out of his reach, and he gives up what it carries.
    mudar([](const Valor& ch) { ch.por("boatFish", lista({dic({{"id", "ITM_ERVA_v01"}})})); });
    // With perder the same cargo that barred the way before is thrown out along with the removal.
    EXPECT_TRUE(pedir("barco:remover", R"({"perder": true})")["ok"].logico());
    EXPECT_TRUE(ficha()["ship"].nulo() && ficha()["boatFish"].vazio());
}

TEST_F(ObrasTeste, AShipThatAChangedGameClaimsIsNotHis) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // The claim is made in the game's own copy of the record and sent as a save. The server keeps
    // its own word on ships, so there is none to put away and no galleon in the garage afterwards.
    const Valor mentira = lia.ficha.clonar();
    mentira.por("ship", dic({{"type", "ITM_GALEAO"}, {"hp", 4000}}));
    lia.salvar(mentira);
    EXPECT_TRUE(pedir("barco:remover", "{}")["ok"].logico());
    EXPECT_TRUE(ficha()["ship"].nulo());
    EXPECT_FALSE(pedir("barco:usar", R"({"item": "ITM_GALEAO"})").tem("ship"));
}

TEST_F(ObrasTeste, AVehicleIsLearntOnce) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    EXPECT_EQ(erro(pedir("veiculo:aprender", R"({"item": "ITM_CAVALO"})")), "Você não tem esse pergaminho.");
    // She has no herb either, yet is told that it is the wrong kind of thing: the kind is looked
    // at before the bag.
    EXPECT_EQ(erro(pedir("veiculo:aprender", R"({"item": "ITM_ERVA_v01"})")),
              "Isso não é pergaminho de veículo.");
    dar("ITM_CAVALO"), dar("ITM_CAVALO");
    EXPECT_EQ(pedir("veiculo:aprender", R"({"item": "ITM_CAVALO"})")["veiculo"].vista(), "cavalo");
    // Learning what is already known succeeds, but must not eat the second scroll.
    EXPECT_TRUE(pedir("veiculo:aprender", R"({"item": "ITM_CAVALO"})")["ja"].logico());
    EXPECT_EQ(tem("ITM_CAVALO"), 1) << "the second one stays";
    EXPECT_EQ(ficha()["veiculos"], lista({"cavalo"}));
    EXPECT_EQ(linha("SELECT detalhe FROM registros WHERE tipo = 'veiculo:aprender'")["detalhe"].vista(),
              "Lia: cavalo");
}

TEST_F(ObrasTeste, AFarmIsFoundedOnFreeDryFarmLandAlone) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ir(lia, 40, 20);
    EXPECT_EQ(erro(lia.pedir("obra:iniciar", sitio(12, 14))), "Você não tem esse pergaminho.");
    dar("ITM_SITIO"), dar("ITM_ERVA_v01", 5);
    const struct {
        Valor x, y;
        const char* nao;
    } lugares[] = {{100, 14, "Entre numa área de fazendas e use o pergaminho lá dentro."},
                   {10, 14, "Sai da área de fazendas."},
                   {12, 24, "Em cima da água: só em terra."},
                   {66, 12, "Esta área é das fazendas de guilda."},
                   {"além", 14, "Lugar inválido."},
                   {1e300, 14, "Lugar inválido."}};
    // (10, 14) begins right on the edge of CAMPO and is refused, so the plot wants some room
    // around it inside the area. (12, 24) ends at 24 + 8 = 32, where the water begins. 1e300 is a
    // number, but can be no tile.
    for (const auto& l : lugares)
        EXPECT_EQ(erro(lia.pedir("obra:iniciar", dic({{"item", "ITM_SITIO"}, {"x", l.x}, {"y", l.y}}))),
                  l.nao);
    // The ground at (12, 14) is good, as the success further down shows; from 115 tiles away it is
    // the distance that stops her.
    ir(lia, 127, 14);
    EXPECT_EQ(erro(lia.pedir("obra:iniciar", sitio(12, 14))), "Longe demais.");
    EXPECT_EQ(erro(pedir("obra:iniciar", R"({"item": "ITM_ERVA_v01"})")),
              "Isso não é pergaminho de fazenda.");
    // None of the refusals may cost her the deed. It goes when the work truly begins.
    EXPECT_EQ(tem("ITM_SITIO"), 1);

    ir(lia, 20, 20);
    const std::string id = lia.pedir("obra:iniciar", sitio(12, 14))["obra"]["id"].texto();
    EXPECT_EQ(tem("ITM_SITIO"), 0);

    // She goes home, and the ground is still hers.
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ir(bia, 20, 20), dar(bia, "ITM_SITIO");
    sair(lia);
    // Lia is away, and her ground is still listed for others, with its place and size but without
    // her name.
    EXPECT_EQ(bia.pedir("obra:canteiros", dic())["l"],
              lista({dic({{"id", id}, {"plot", "P"}, {"fase", 1}, {"x", 12}, {"y", 14}, {"size", 8}})}));
    const char* ocupado = "Já tem uma fazenda (ou uma construção) aqui. Ande para um espaço livre.";
    // Lia's plot covers 12 to 19, so one at 20 would touch it without overlapping and is still
    // refused. At 22 two tiles lie between them, and that is enough.
    EXPECT_EQ(erro(bia.pedir("obra:iniciar", sitio(20, 14))), ocupado);
    // Has the register of works gathered anew. Lia's must be found again from what is stored,
    // since she isn't connected.
    servidor->obras->trocaram_jogadores();
    EXPECT_EQ(erro(bia.pedir("obra:iniciar", sitio(20, 14))), ocupado);
    EXPECT_TRUE(bia.pedir("obra:iniciar", sitio(22, 14))["ok"].logico());
    // Bia is told that there is no such work, the same answer she would get for an id that doesn't
    // exist.
    EXPECT_EQ(erro(entregar(bia, id)), "Construção não encontrada.");
}

TEST_F(ObrasTeste, MaterialsBecomeAFarmInThreePhases) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // Two herbs for a phase that wants three: they are taken, and the phase stays open until the
    // third arrives.
    ir(lia, 16, 18), dar("ITM_SITIO"), dar("ITM_ERVA_v01", 2);
    const std::string id = lia.pedir("obra:iniciar", sitio(12, 14))["obra"]["id"].texto();
    EXPECT_EQ(entregar(lia, id)["deu"], Valor(2));
    EXPECT_EQ(erro(entregar(lia, id)), "Você não tem nenhum dos materiais que faltam.");
    EXPECT_EQ(lia.ouvir("pers:atualizar")["servidor"]["obras"][0]["entregue"]["ITM_ERVA_v01"], Valor(2));

    // Of these ten, 1 ends the first phase, 2 the second and 1 the third, which leaves 6.
    dar("ITM_ERVA_v01", 10);
    ir(lia, 60, 18);
    EXPECT_EQ(erro(entregar(lia, id)), "Chegue perto da construção para entregar os materiais.");
    ir(lia, 16, 18);
    EXPECT_EQ(entregar(lia, id)["fase"], Valor(2));
    EXPECT_EQ(entregar(lia, id)["fase"], Valor(3));
    PlantasPublicas& mato = servidor->plantas->publicas;
    // The plot covers 12 to 19 across and 14 to 21 down. The first plant stands in it and the
    // second well outside, so just the first is cleared and its seeds go to its owner.
    for (const char* onde : {"18,20", "28,20"})
        mato.guardar(onde, dic({{"crop", "TREVO"}, {"dono", lia.id}}));
    const Valor r = entregar(lia, id);
    EXPECT_EQ(r["pronto"].vista(), "fazenda");
    EXPECT_TRUE(mato.achar("18,20").nulo()) << "what grew wild there makes room";
    EXPECT_FALSE(mato.achar("28,20").nulo());
    EXPECT_EQ(tem("ITM_CAVALO"), RegrasLavoura::sementes(RegrasLavoura::cultura("TREVO")));
    EXPECT_EQ(tem("ITM_ERVA_v01"), 6) << "never more than is missing";
    // The finished work has to leave the character's record and the register of works, and the
    // farm has to appear in the record and among the farms. Something left behind would keep the
    // ground taken or show the place twice.
    EXPECT_TRUE(ficha()["obras"].vazio());
    EXPECT_EQ(ficha()["homes"][0]["id"], r["farm"]["id"]);
    EXPECT_EQ(lia.ouvir("fazenda:mudou")["id"], r["farm"]["id"]);
    EXPECT_TRUE(servidor->obras->todas().empty());
    EXPECT_EQ(servidor->fazendas->minhas(lia.id).size(), 1u);
}

TEST_F(ObrasTeste, TrainingGroundIsForWhoIsOnItsQuestAndNeedsNoMaterials) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ir(lia, 56, 16), dar("ITM_SITIO");
    EXPECT_TRUE(erro(lia.pedir("obra:iniciar", sitio(52, 12))).starts_with("Este terreno é só de treino"));
    mudar([](const Valor& ch) { ch.dic_em("missoesSrv").dic_em("aceitas").por("q1", 1); });
    // This plot is as large as the small farm, so it isn't its size that fails: the training
    // ground takes just the kind that its quest asks for.
    dar("ITM_CHACARA");
    EXPECT_TRUE(erro(lia.pedir("obra:iniciar", sitio(52, 12, "ITM_CHACARA")))
                    .starts_with("Terreno de treino é só para o sítio"))
        << "its material is not for every deed";
    const std::string id = lia.pedir("obra:iniciar", sitio(52, 12))["obra"]["id"].texto();
    // Her bag holds no herb at all. On this ground a delivery completes its phase even so, and
    // three of them make the farm.
    for (int fase = 1; fase <= 3; ++fase) EXPECT_GT(entregar(lia, id)["deu"].real(), 0) << fase;
    EXPECT_EQ(servidor->fazendas->minhas(lia.id).size(), 1u);
}

TEST_F(ObrasTeste, ABoatIsBuiltOnOpenWaterWithinItsTime) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ir(lia, 30, 34), dar("ITM_BOTE"), dar("ITM_ERVA_v01", 2);
    // In pixels, with the shore at 32 * 32 = 1024. The first lies 6 px beyond it, less than half
    // of the boat's 20 px of height, and the second 76 px out.
    const Valor em_terra = j(R"({"kind": "barco", "item": "ITM_BOTE", "x": 960, "y": 1030})"),
                no_mar = j(R"({"kind": "barco", "item": "ITM_BOTE", "x": 960, "y": 1100})");
    EXPECT_EQ(erro(lia.pedir("obra:iniciar", em_terra)), "O barco só pode ficar dentro da água.");
    EXPECT_TRUE(lia.pedir("obra:iniciar", no_mar)["ok"].logico());
    // Without a second scroll the refusal could have come from an empty bag. It isn't spent, and
    // the next work begins with it.
    dar("ITM_BOTE");
    EXPECT_EQ(erro(lia.pedir("obra:iniciar", no_mar)),
              "Você já tem um barco em construção. Termine ele primeiro.");

    // Nobody finishes it; the bag is full by now, so the scroll comes as a letter.
    mudar([](const Valor& ch) {
        // Fills just the empty places, so the spare scroll stays in the bag while the returned one
        // finds no room.
        for (size_t i = 0; i < ch["inventory"].tamanho(); ++i)
            if (ch["inventory"][i].vazio())
                ch["inventory"].por(i, dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}}));
    });
    // An hour is too long for a boat, while a farm below still stands after thirteen days.
    horas(1);
    EXPECT_TRUE(ficha()["obras"].vazio());
    EXPECT_NE(lia.ouvir("aviso")["texto"].texto().find("foi para o Correio"), std::string::npos);
    EXPECT_EQ(linha("SELECT deNome, anexos FROM correio")["deNome"].vista(), "Mestre de Obras");

    ASSERT_TRUE(lia.pedir("obra:iniciar", no_mar)["ok"].logico());
    const std::string id = ficha()["obras"][0]["id"].texto();
    // With the two herbs from the beginning this makes three, one for each phase.
    dar("ITM_ERVA_v01", 1);
    for (int fase = 1; fase < 3; ++fase) EXPECT_TRUE(entregar(lia, id)["pronto"].nulo());
    const Valor r = entregar(lia, id);
    EXPECT_EQ(r["ship"]["type"].vista(), "ITM_BOTE");
    // This list is what lets her call the boat later on; before it was built the garage had turned
    // her away.
    EXPECT_EQ(ficha()["barcosFeitos"], lista({"ITM_BOTE"}));
    // The words by which a lost boat is found again.
    EXPECT_EQ(linha("SELECT detalhe FROM registros WHERE tipo = 'obra:entregar' ORDER BY id DESC")["detalhe"]
                  .vista(),
              "Lia: 1 materiais em barco bote — PRONTO");
}

TEST_F(ObrasTeste, GroundThatNobodyBuildsOnIsFreeAgain) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ir(lia, 16, 18), dar("ITM_SITIO");
    ASSERT_TRUE(lia.pedir("obra:iniciar", sitio(12, 14))["ok"].logico());
    sair(lia);
    dias(13);
    // Thirteen days after the start it stands, and two days later it is gone: the limit for a farm
    // lies between 13 and 15 days.
    EXPECT_EQ(servidor->obras->todas().size(), 1u);
    dias(2);
    EXPECT_TRUE(servidor->obras->todas().empty());
    // She is away, so the record is read from storage. The deed was put back there, and a letter
    // tells her about it.
    const Valor ch = guardada(lia.id)["character"];
    EXPECT_TRUE(ch["obras"].vazio());
    EXPECT_EQ(RegrasItens::contar(ch["inventory"], "ITM_SITIO"), 1);
    EXPECT_EQ(linha("SELECT assunto FROM correio WHERE paraId = ?", {lia.id})["assunto"].vista(),
              "Pergaminho da fazenda");

    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    // The same ground as Lia's lost work; that Bia can begin here shows that it is free. Deleting
    // her character must free it once more, or it would belong to nobody and stay taken.
    ir(bia, 16, 18), dar(bia, "ITM_SITIO");
    ASSERT_TRUE(bia.pedir("obra:iniciar", sitio(12, 14))["ok"].logico());
    ASSERT_TRUE(bia.pedir("pers:apagar", dic({{"id", bia.id}}))["ok"].logico());
    EXPECT_TRUE(servidor->obras->todas().empty());
}

// An earlier server let works overlap.
TEST_F(ObrasTeste, OfTwoWhoBuildOnOneGroundTheSecondGetsAllBack) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    // Exactly what the farm takes, 3 + 2 + 1, so any herb in her bag at the end has come back from
    // another work.
    ir(lia, 16, 18), dar("ITM_SITIO"), dar("ITM_ERVA_v01", 6);
    const std::string dela = lia.pedir("obra:iniciar", sitio(12, 14))["obra"]["id"].texto();
    // Written straight into her record, because asking for it would be refused. o1 covers 15 to 22
    // and overlaps Lia's 12 to 19; o2 begins at 28 and is clear of both.
    mudar(bia, [](const Valor& ch) {
        ch.por("obras", j(R"([{"id": "o1", "kind": "fazenda", "plot": "P", "scroll": "ITM_SITIO", "size": 8,
                               "x": 15, "y": 14, "fase": 3, "entregue": {}, "criadaEm": 1},
                              {"id": "o2", "kind": "fazenda", "plot": "P", "size": 8, "x": 28, "y": 14}])"));
    });
    servidor->banco.executar(
        "INSERT INTO guildas (id, nome, tag, liderId, criado) VALUES (5, 'Boa', 'BG', ?, 1)", {lia.id});
    // Twelve tiles from (12, 20) on, so it shares rows 20 and 21 with Lia's plot. It is in its
    // third phase with 4 of 5 herbs delivered.
    servidor->banco.executar(
        "INSERT INTO obras_guilda (id, guildaId, dados, criado) VALUES ('og', 5, "
        "'{\"plot\": \"GUILDA\", \"scroll\": \"ITM_SEDE\", \"size\": 12, \"x\": 12, \"y\": 20, "
        "\"fase\": 3, \"entregue\": {\"ITM_ERVA_v01\": 4}}', 1)");
    // The register doesn't know of works written in behind its back. Without this they would not
    // be found when Lia's farm is finished.
    servidor->obras->trocaram_jogadores();
    for (int fase = 1; fase <= 3; ++fase) ASSERT_EQ(erro(entregar(lia, dela)), "");

    EXPECT_EQ(servidor->fazendas->todas().size(), 1u);
    EXPECT_EQ(conexao(bia)->ch["obras"].tamanho(), 1) << "the other one lies elsewhere";
    // o1 had nothing yet in its third phase, but the two before it had cost 3 + 2 herbs, and those
    // are returned along with the deed.
    EXPECT_EQ(Elenco::tem(bia, "ITM_ERVA_v01"), 5) << "of two phases";
    EXPECT_EQ(Elenco::tem(bia, "ITM_SITIO"), 1);
    EXPECT_NE(bia.ouvir("aviso")["texto"].texto().find("Outra fazenda ficou pronta"), std::string::npos);
    // The one left is o2; Lia's has become a farm, and both that overlapped it are gone.
    EXPECT_EQ(servidor->obras->todas().size(), 1u);
    EXPECT_EQ(tem("ITM_SEDE"), 1) << "she leads that guild";
    EXPECT_EQ(tem("ITM_ERVA_v01"), 1 + 1 + 4) << "what all of them had brought";
}

TEST_F(ObrasTeste, AGuildsGroundIsFreeAgainAndItsLeaderHasTheScroll) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    servidor->banco.executar(
        "INSERT INTO guildas (id, nome, tag, liderId, criado) VALUES (5, 'Boa', 'BG', ?, 1)", {lia.id});
    servidor->banco.executar(
        "INSERT INTO guilda_membros (persId, guildaId, cargo, desde) VALUES (?, 5, 'lider', 1)", {lia.id});
    ir(lia, 72, 10), dar("ITM_SEDE");
    ASSERT_TRUE(lia.pedir("obra:iniciar", sitio(66, 4, "ITM_SEDE"))["ok"].logico());
    sair(lia);
    dias(15);
    EXPECT_TRUE(servidor->obras->todas().empty());
    // A guild's work has no single builder, so its deed goes to the leader, even while she is
    // away, and a letter comes with it.
    EXPECT_EQ(RegrasItens::contar(guardada(lia.id)["character"]["inventory"], "ITM_SEDE"), 1);
    EXPECT_EQ(linha("SELECT deNome FROM correio WHERE paraId = ?", {lia.id})["deNome"].vista(),
              "Mestre de Obras");
}

TEST_F(ObrasTeste, AGuildBuildsTogether) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    for (const Heroi* h : {&lia, &bia}) ir(*h, 72, 10), dar(*h, "ITM_ERVA_v01", 4);
    // Two deeds, so that the second attempt below fails because of the guild's rule and not for
    // want of a scroll.
    dar("ITM_SEDE"), dar("ITM_SEDE");
    EXPECT_EQ(erro(lia.pedir("obra:iniciar", sitio(66, 4, "ITM_SEDE"))),
              "Só o líder da guilda constrói a fazenda da guilda.");
    auto& banco = servidor->banco;
    ASSERT_TRUE(banco.executar(
        "INSERT INTO guildas (id, nome, tag, liderId, criado) VALUES (5, 'Boa', 'BG', ?, 1)", {lia.id}));
    // Both are plain members by their rank. Lia may still begin the work, since she is the one
    // named in the guild's own row.
    for (const Heroi* h : {&lia, &bia})
        ASSERT_TRUE(banco.executar(
            "INSERT INTO guilda_membros (persId, guildaId, cargo, desde) VALUES (?, 5, 'membro', 1)",
            {h->id}));

    const std::string id = lia.pedir("obra:iniciar", sitio(66, 4, "ITM_SEDE"))["obra"]["id"].texto();
    EXPECT_EQ(erro(lia.pedir("obra:iniciar", sitio(66, 17, "ITM_SEDE"))),
              "Sua guilda já tem uma fazenda (ou uma em construção).");
    EXPECT_EQ(bia.ouvir("pers:atualizar")["servidor"]["obras"][0]["id"].vista(), id) << "all see it";

    // The phases take 1, 1 and 5 herbs and each of them brought 4. Bia gives 1, then Lia 1; Lia's
    // last 3 leave 2 to fill, and Bia has 3.
    EXPECT_EQ(entregar(bia, id)["fase"], Valor(2));
    EXPECT_EQ(lia.ouvir("pers:atualizar")["servidor"]["obras"][0]["fase"], Valor(2));
    // Who has helped is kept by the server and left out of the copy in the member's record.
    EXPECT_FALSE(ficha()["obras"][0].tem("ajudantes"));
    EXPECT_EQ(entregar(lia, id)["fase"], Valor(3));
    // Gathers the works again in mid-building, so the third phase goes on from what the database
    // holds and not from what was in memory.
    servidor->obras->trocaram_jogadores();  // as its row has it
    EXPECT_EQ(entregar(lia, id)["deu"], Valor(3));
    const Valor r = entregar(bia, id);
    EXPECT_EQ(r["pronto"].vista(), "fazenda");
    EXPECT_EQ(r["farm"]["ownerNick"].vista(), "Lia") << "the leader's, whoever brought the last plank";
    // The work was shown in the records of both members and must vanish from both, not just from
    // hers who finished it.
    EXPECT_TRUE(conexao(bia)->ch["obras"].vazio() && ficha()["obras"].vazio());
    EXPECT_TRUE(servidor->fazendas->guilda_tem_terra(5));
    EXPECT_EQ(servidor->fazendas->minhas(lia.id).size(), 1u);
}
