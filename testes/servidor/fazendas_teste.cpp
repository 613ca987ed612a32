// Land: whose it is, what its owner may do with it, and how it changes hands.
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/contas/contas.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

namespace {

// Fixture for land tests, with two connected heroes and small tables of its own. Tests put farms
// in the register through fundar, send requests as a hero, move the clock with dias or horas, then
// compare the register, the heroes' records and the database.
class FazendasTeste : public Elenco {
  protected:
    FazendasTeste() {
        // Positions in a layout count from the farm's corner. P has its door at (5, 8), just below
        // its eight tiles. M is 16 wide with quadras of 4, so it has sixteen, keyed "0,0" to
        // "3,3", and its water lies in "0,0". Prices and limits asserted below come from here: tax
        // 200 or 300, auctions of 24 hours, a fee of a tenth.
        tabela(
            "farm",
            R"({"taxa": {"valor": {"P": 200, "GUILDA": 300}}, "pergaminhos": {"P": "ITM_PACOTE_v01"}, "leilao": {"duracoesHoras": [24], "taxa": 0.1},
            "plots": {"P": {"size": 8, "layout": {"quadras": {"tam": 8},
                          "predios": [{"porta": {"x": 5, "y": 8}}]}},
                      "M": {"size": 16, "layout": {"quadras": {"tam": 4}, "agua": [{"colisao": [0, 0, 2, 1]}]}},
                      "GUILDA": {"size": 64, "guilda": true, "layout": {"quadras": {"tam": 8}}}}})");
        // The settings are cloned, merged and put back whole, so the other keys of "servidor" stay
        // and just the guild's permission for the tax is set.
        const Valor s = dados().obter("servidor").clonar();
        s.fundir(j(R"({"social": {"guilda": {"permissoes": {"taxa": ["lider", "oficial"]}}}})"));
        dados().trocar("servidor", s);
    }
    // The offset of the clock is static and outlives the fixture. Left as it is, it would start
    // the next test in the future.
    ~FazendasTeste() override { JS::desloc = 0; }

    // A fatal ASSERT leaves just the function it stands in, so callers wrap this call in
    // ASSERT_NO_FATAL_FAILURE to stop as well. Lia is born before Bia, and a later test counts on
    // Bia's account having id 2.
    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    }
    FazendasServidor& fazendas() { return *servidor->fazendas; }
    // A new farm, as works end in one.
    std::string fundar(const Heroi& dono, int x, int y, const char* tipo = "P", int lado = 8) {
        // The owner must be connected, since the name is read through the connection. Nothing here
        // asks encosta whether the place is free, so the caller has to choose ground that does not
        // overlap.
        const std::string id = fazendas().novo_id("faz");
        const Valor f =
            FazendasServidor::nova(id, tipo, {x, y, lado, lado}, dono.id, conexao(dono)->pers->nome);
        // Three steps make a farm complete: salvar puts it in the register, avisar tells the
        // players, and sincronizar_homes brings the owner's own list of homes into line. Tests
        // read all three places.
        EXPECT_TRUE(fazendas().salvar(f));
        fazendas().avisar(id, f);
        EXPECT_FALSE(fazendas().sincronizar_homes(dono.id).tem("erro"));
        return id;
    }
    // Of a guild that Lia leads, and Bia belongs to.
    std::string da_guilda() {
        Banco& b = servidor->banco;
        // Leadership rests on liderId alone: Lia gets the rank 'membro' like Bia, and is still
        // treated as leader.
        b.executar("INSERT INTO guildas (id, nome, tag, liderId, criado) VALUES (7, 'Boa Gente', 'BG', ?, 0)",
                   {lia.id});
        for (const Heroi* h : {&lia, &bia})
            b.executar(
                "INSERT INTO guilda_membros (persId, guildaId, cargo, desde) VALUES (?, 7, 'membro', 0)",
                {h->id});
        // It starts as Lia's own farm and becomes the guild's when guildId is set on a clone and
        // saved. The side of 64 has to agree with the size of GUILDA in the table.
        const std::string id = fundar(lia, 100, 100, "GUILDA", 64);
        const Valor f = fazendas().fazenda(id).clonar();
        f.por("guildId", 7);
        EXPECT_TRUE(fazendas().salvar(f));
        return id;
    }
    // Sets the bronze to this amount, rather than adding to it.
    void ter(const Heroi& h, double bronze) {
        servidor->mex->mexer(h.id, [&](const Valor& ch) { ch.dic_em("currency").por("bronze", bronze); });
    }
    // Reads the stored record and not the connection, so it also answers for a hero who has left.
    double ouro(const Heroi& h) { return RegrasItens::bronze(guardada(h.id)["character"]); }
    // Takes the first lot of the list heard, which is enough as long as a test has one auction
    // open at a time.
    Valor lote(Heroi& h) { return h.ouvir("fazenda:lotes")["l"][0]["id"]; }

    Heroi lia, bia;
};

}  // namespace

TEST_F(FazendasTeste, TheRegisterAloneSaysWhoseLandItIs) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, 100, 100);
    EXPECT_EQ(bia.ouvir("fazenda:mudou")["f"]["ownerNick"].vista(), "Lia");
    EXPECT_FALSE(bia.aviso("fazenda:mudou")["f"].tem("donoId"));

    // The farm covers 100 to 107 on both axes, and two tiles must stay free between neighbours. A
    // side of 8 at x 110 leaves 108 and 109 empty and is fine, while 109 leaves one and touches.
    // On the other side, 90 ends at 97 and is fine, while 91 ends at 98 and touches.
    const struct {
        int x, y;
        bool encosta;
    } lugares[] = {{110, 100, false}, {109, 100, true},  {90, 90, false},
                   {91, 91, true},    {100, 110, false}, {104, 104, true}};
    for (const auto& l : lugares) EXPECT_EQ(fazendas().encosta(l.x, l.y, 8), l.encosta) << l.x << "," << l.y;
    // Passing an id leaves that farm out of the comparison; otherwise a farm would be in its own
    // way.
    EXPECT_FALSE(fazendas().encosta(104, 104, 8, id)) << "not with itself";
    // The door's offset (5, 8) added to the corner (100, 100) gives (105, 108).
    EXPECT_TRUE(fazendas().tem_porta(105, 108));
    EXPECT_FALSE(fazendas().tem_porta(105, 107)) << "a wall";

    // A changed game gives itself land, and leaves out what is its own.
    const Valor mentira = bia.ficha.clonar();
    mentira.por("homes", j(R"([{"id": "faz1", "kind": "M", "x": 5, "y": 5, "size": 16}])"));
    bia.salvar(mentira);
    EXPECT_TRUE(conexao(bia)->ch["homes"].vazio());
    // The opposite lie: a record sent without the farm does not take it from her, because the
    // server fills homes from the register.
    lia.ficha.por("homes", lista());
    lia.salvar(lia.ficha);
    EXPECT_EQ(conexao(lia)->ch["homes"][0]["id"].vista(), id);

    // What a transaction leaves undone, the register has never heard of.
    servidor->banco.transacao([&] {
        // The change goes to a clone, so the register can learn of it through salvar alone.
        // Returning false undoes the transaction, and both the new porteira and Bia's farm must
        // vanish from the register in memory as well as from the tables.
        const Valor f = fazendas().fazenda(id).clonar();
        f.por("porteira", "cima");
        fazendas().salvar(f);
        fundar(bia, 300, 300);
        return false;
    });
    EXPECT_EQ(fazendas().todas().size(), 1u);
    EXPECT_TRUE(fazendas().fazenda(id)["porteira"].nulo());
    EXPECT_TRUE(fazendas().minhas(bia.id).empty());
    fazendas().trocaram_jogadores();
    EXPECT_EQ(fazendas().fazenda(id)["size"], Valor(8)) << "as its row has it";
}

TEST_F(FazendasTeste, FriendsChangeTheLandButOnlyItsOwnerGivesItAway) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, 100, 100, "M", 16);
    // Sends a request about this farm and gives back the error text, or an empty string when it
    // was granted. The argument mais is the inside of a JSON object, without its braces.
    const auto pedir = [&](Heroi& h, const char* tipo, const std::string& mais) {
        const Valor m = j("{" + mais + "}");
        m.por("id", id);
        const Valor r = h.pedir(std::string("fazenda:") + tipo, m);
        return r["ok"].logico() ? "" : erro(r);
    };
    EXPECT_EQ(pedir(bia, "porteira", R"("lado": "cima")"), "Sem autorização nesta fazenda.");
    EXPECT_EQ(pedir(bia, "autorizar", R"("nick": "Bia", "add": true)"), "Só o dono da fazenda autoriza.");
    // Spaces around a nick and its case make no difference: " LIA " is still the owner.
    EXPECT_EQ(pedir(lia, "autorizar", R"("nick": " LIA ", "add": true)"), "Você já é o dono.");
    EXPECT_EQ(pedir(lia, "autorizar", R"("nick": "Ninguem", "add": true)"), "Jogador não encontrado.");
    EXPECT_EQ(pedir(lia, "autorizar", R"("nick": "bia", "add": true)"), "");
    EXPECT_EQ(pedir(lia, "autorizar", R"("nick": "BIA", "add": true)"), "");
    EXPECT_EQ(fazendas().fazenda(id)["auth"], j(R"(["BIA"])")) << "once";

    // The cases run in order on the same farm and what they change stays. Of the quadra requests
    // just "1,1" is granted, which the check after the loop relies on. With sixteen quadras the
    // indexes run from 0 to 3, so "4,1" and "-1,1" fall outside.
    const struct {
        const char *tipo, *campos, *nao;
    } casos[] = {{"porteira", R"("lado": "cima")", ""},
                 {"porteira", R"("lado": "fora")", "Lado inválido."},
                 {"quadra", R"("key": "1,1", "val": "cercado")", ""},
                 {"quadra", R"("key": "0,0", "val": "cercado")", "Quadra inválida."},  // the well
                 {"quadra", R"("key": "4,1", "val": "cercado")", "Quadra inválida."},  // outside
                 {"quadra", R"("key": "-1,1", "val": "cercado")", "Quadra inválida."},
                 {"cercado", R"("frac": 0.3)", "Quantidade inválida para esse tamanho de fazenda."},
                 {"taxa", "", "Só o dono paga a taxa."},
                 {"remover", "", "Só o dono remove a fazenda."},
                 {"leiloar", R"("minimo": 5, "horas": 24)", "Só o dono põe a fazenda no leilão."}};
    for (const auto& c : casos) EXPECT_EQ(pedir(bia, c.tipo, c.campos), c.nao) << c.tipo << c.campos;
    EXPECT_EQ(fazendas().fazenda(id)["quadras"], j(R"({"1,1": "cercado"})"));
    EXPECT_EQ(pedir(bia, "cercado", R"("frac": 0.5)"), "");
    // This counts the whole map, so the quadra fenced earlier at "1,1" adds no eighth entry: 16 *
    // 0.5 is 8, less the one under water.
    EXPECT_EQ(fazendas().fazenda(id)["quadras"].tamanho(), 7u) << "half of sixteen, without that of the well";
    EXPECT_EQ(conexao(lia)->ch["homes"][0]["porteira"].vista(), "cima")
        << "her record follows what friends do";
}

// A new farm has its first week paid. After that it can be overdue for one more week before it is
// lost, so an unpaid farm is gone after fourteen days.
TEST_F(FazendasTeste, TaxIsPaidWhenDueOrTheLandIsLost) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, 100, 100), outra = fundar(bia, 200, 100);
    const Valor qual = dic({{"id", id}});
    // Enough for one payment of 200 and not for two: 50 is left when the second falls due.
    ter(lia, 250);
    EXPECT_EQ(erro(lia.pedir("fazenda:taxa", qual)), "A taxa desta fazenda já está paga.");
    dias(7.1);
    EXPECT_EQ(lia.pedir("fazenda:taxa", qual)["valor"], Valor(200));
    EXPECT_EQ(ouro(lia), 50);
    EXPECT_EQ(erro(lia.pedir("fazenda:taxa", qual)), "A taxa desta fazenda já está paga.");
    // Now 14.2 days have passed. Bia never paid and is past her week of grace, while Lia paid at
    // 7.1 days, so hers has just fallen due again and stands.
    dias(7.1);
    EXPECT_EQ(erro(lia.pedir("fazenda:taxa", qual)), "Ouro insuficiente (a taxa é 200).");
    EXPECT_TRUE(fazendas().fazenda(outra).nulo()) << "two weeks without a word";
    EXPECT_TRUE(conexao(bia)->ch["homes"].vazio());
    EXPECT_FALSE(fazendas().fazenda(id).nulo());
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM fazendas")["n"], Valor(1));
}

// All three farms lie inside the training area and none is paid for. What sets them apart is
// whether the owner has finished the course and whether the land was bought.
TEST_F(FazendasTeste, TrainingGroundGoesBackWhenTheCourseIsDone) {
    tabela("farm_areas", R"({"areas": [{"id": "T", "x": 90, "y": 90, "w": 100, "h": 60,
        "treino": {"cadeias": [["z05", "z06"]]}}]})");
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string dela = fundar(lia, 100, 100), dele = fundar(bia, 114, 100), comprada = fundar(lia, 128, 100);
    const Valor paga = fazendas().fazenda(comprada).clonar();
    // This mark is what exempts a farm on training ground: it has the same owner and the same age
    // as the one that goes back.
    paga.por("viaLeilao", true);
    ASSERT_TRUE(fazendas().salvar(paga));
    EXPECT_EQ(erro(lia.pedir("fazenda:leiloar", dic({{"id", dela}, {"minimo", 100}, {"horas", 24}}))),
              "Terreno de treino é emprestado: não vai a leilão.");
    const Valor treino = dic({{"id", dela}, {"treino", true}});
    EXPECT_EQ(erro(lia.pedir("fazenda:remover", treino)),
              "Esta fazenda não é de treino (ou a última missão da fazenda ainda não foi entregue).");
    // The course counts as done once z06, the last of its chain, is among the paid missions.
    mudar(lia, [](const Valor& ch) { ch["missoesSrv"].dic_em("pagas").por("z06", 1); });
    dias(6.5);
    EXPECT_FALSE(fazendas().fazenda(dela).nulo()) << "there is room for others";
    // At 7.1 days the paid week is over. For an owner who has finished, training land goes back
    // then, without the further week that others get.
    dias(0.6);
    EXPECT_TRUE(fazendas().fazenda(dela).nulo());
    // One scroll, for the one farm that went back.
    EXPECT_EQ(RegrasItens::contar(conexao(lia)->ch["inventory"], "ITM_PACOTE_v01"), 1);
    EXPECT_EQ(linha("SELECT COUNT(*) AS n FROM registros WHERE tipo = 'fazenda:treino'")["n"], Valor(1));
    EXPECT_FALSE(fazendas().fazenda(dele).nulo()) << "she is still learning, and has a week of grace";
    EXPECT_FALSE(fazendas().fazenda(comprada).nulo()) << "it cost her money";
}

// Twelve have room there, and ten places are to be free.
TEST_F(FazendasTeste, NewcomersFindRoomOnTrainingGround) {
    // A farm of 8 with its gap of 2 takes 10 tiles each way, so 44 by 32 holds four columns and
    // three rows. Two farms leave the ten free places wanted, and a third leaves nine.
    tabela("farm_areas", R"({"areas": [{"id": "T", "x": 90, "y": 90, "w": 44, "h": 32,
        "treino": {"cadeias": [["z05", "z06"]]}}]})");
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string dela = fundar(lia, 91, 91), dele = fundar(bia, 101, 91);
    mudar(lia, [](const Valor& ch) { ch["missoesSrv"].dic_em("pagas").por("z06", 1); });
    horas(0.5);
    EXPECT_FALSE(fazendas().fazenda(dela).nulo());
    // With the third farm one place is missing, so one farm of the hero who has finished goes back
    // at once, without waiting for its week to end. Taking one is enough, and she keeps the other.
    fundar(lia, 111, 91);
    horas(0.5);
    EXPECT_EQ(fazendas().minhas(lia.id).size(), 1U) << "she has finished, and one place was wanted";
    EXPECT_FALSE(fazendas().fazenda(dele).nulo());

    // Without z06 Lia is learning again. Her new farm brings the count back to three, but now
    // nobody present has finished, so no land is taken.
    mudar(lia, [](const Valor& ch) { ch["missoesSrv"]["pagas"].tirar("z06"); });
    fundar(lia, 121, 91);
    horas(0.5);
    EXPECT_FALSE(fazendas().fazenda(dele).nulo()) << "both are in the middle of it";
    // Places are still wanted, and an owner who stays away loses hers after 2.1 days even in
    // mid-course, long before any tax is due. She learns of it by letter.
    bia.rede.desconectar();
    dias(2.1);
    EXPECT_TRUE(fazendas().fazenda(dele).nulo());
    EXPECT_EQ(linha("SELECT deNome FROM correio WHERE paraId = ?", {bia.id})["deNome"].vista(), "Mestre de Obras");
}

TEST_F(FazendasTeste, AtAnAuctionNobodyLosesMoneyButForLand) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    const std::string id = fundar(lia, 100, 100);
    ter(lia, 0), ter(bia, 1000), ter(ana, 1000);
    EXPECT_EQ(erro(lia.pedir("fazenda:leiloar", dic({{"id", id}, {"minimo", 100}, {"horas", 1}}))),
              "Duração inválida.");
    const Valor abrir_leilao = dic({{"id", id}, {"minimo", 100}, {"horas", 24}});
    ASSERT_TRUE(lia.pedir("fazenda:leiloar", abrir_leilao)["ok"].logico());
    EXPECT_EQ(erro(lia.pedir("fazenda:leiloar", abrir_leilao)), "Essa fazenda já está no leilão.");
    const Valor l = lote(bia);
    // Gives the error text of a bid, empty when it was accepted. The lot is fixed by l, so these
    // bids all go to the first auction.
    const auto lance = [&](Heroi& h, const Valor& valor) {
        return erro(h.pedir("fazenda:lance", dic({{"lote", l}, {"valor", valor}})));
    };
    EXPECT_EQ(lance(lia, 100), "Essa fazenda é sua.");
    EXPECT_EQ(lance(bia, 99), "O lance precisa ser de pelo menos 100 de ouro.");
    // A value that is not a number is refused like one that is too low.
    EXPECT_EQ(lance(bia, "muito"), "O lance precisa ser de pelo menos 100 de ouro.");
    EXPECT_EQ(lance(bia, 1e9), "Dinheiro insuficiente (o valor do lance fica guardado até o leilão acabar).");
    EXPECT_EQ(lance(bia, 100), "");
    EXPECT_EQ(lance(bia, 200), "");
    // A bid is taken from the purse when it is made. Raising her own from 100 to 200 costs Bia 100
    // more, so 800 remain and not 700.
    EXPECT_EQ(ouro(bia), 800) << "she pays the difference";
    EXPECT_EQ(lance(ana, 209), "O lance precisa ser de pelo menos 210 de ouro.");
    EXPECT_EQ(lance(ana, 210), "");
    // Being outbid returns the whole 200 at once, without waiting for the auction to end.
    EXPECT_EQ(ouro(bia), 1000);

    // Nobody accepts: all is as before.
    horas(49);
    EXPECT_EQ(ouro(ana), 1000);
    EXPECT_TRUE(fazendas().fazenda(id)["leilao"].nulo());
    EXPECT_EQ(erro(lia.pedir("fazenda:aceitar", dic({{"lote", l}}))), "Leilão não encontrado.");

    ASSERT_TRUE(lia.pedir("fazenda:leiloar", abrir_leilao)["ok"].logico());
    // The second auction is a new lot, so its id is asked for again. The same message serves for
    // the bid and for accepting it.
    const Valor outro = dic({{"lote", lote(bia)}, {"valor", 205}});
    ASSERT_TRUE(bia.pedir("fazenda:lance", outro)["ok"].logico());
    EXPECT_EQ(erro(lia.pedir("fazenda:remover", dic({{"id", id}}))),
              "Ela está no leilão: cancele o leilão antes de remover.");
    // A tenth of 205 is 20.5, and the seller receives a whole 185. The buyer pays the full 205,
    // from 1000 down to 795.
    EXPECT_EQ(lia.pedir("fazenda:aceitar", outro)["liquido"], Valor(185));
    EXPECT_EQ(ouro(lia), 185);
    EXPECT_EQ(ouro(bia), 795);
    EXPECT_EQ(fazendas().fazenda(id)["donoId"], Valor(bia.id));
    EXPECT_TRUE(conexao(lia)->ch["homes"].vazio());
    EXPECT_EQ(conexao(bia)->ch["homes"][0]["id"].vista(), id);
}

TEST_F(FazendasTeste, NobodyBuysAGuildsLandFromAnEarlierSale) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, 100, 100);
    ter(bia, 1000);
    ASSERT_TRUE(
        lia.pedir("fazenda:leiloar", dic({{"id", id}, {"minimo", 100}, {"horas", 24}}))["ok"].logico());
    ASSERT_TRUE(bia.pedir("fazenda:lance", dic({{"lote", lote(bia)}, {"valor", 100}}))["ok"].logico());
    // The land becomes a guild's while the auction is open, so the check made when it was put up
    // for sale is not enough and accepting has to ask again.
    const Valor f = fazendas().fazenda(id).clonar();
    f.por("guildId", 1);
    ASSERT_TRUE(fazendas().salvar(f));
    EXPECT_EQ(erro(lia.pedir("fazenda:aceitar", dic({{"lote", lote(bia)}}))),
              "A fazenda da guilda não vai a leilão.");
    // Soon afterwards the bid is given back without anybody cancelling the auction.
    horas(0.1);
    EXPECT_EQ(ouro(bia), 1000);
}

TEST_F(FazendasTeste, WhoSellsHasPaidTheTaxAndIsAnother) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, 100, 100);
    ter(lia, 1000), ter(bia, 1000);
    const Valor vender = dic({{"id", id}, {"minimo", 100}, {"horas", 24}});
    // Half a day before the tax is due, so the auction may still open. It falls due while the
    // auction runs: 6.5 + 0.7 is 7.2 days, and 0.7 of a day is less than the 24 hours.
    dias(6.5);
    ASSERT_TRUE(lia.pedir("fazenda:leiloar", vender)["ok"].logico());
    const Valor l = dic({{"lote", lote(bia)}, {"valor", 100}});

    Heroi dela;
    ASSERT_NO_FATAL_FAILURE(nascer(dela, "Lio"));
    // Just the row changes, after the hero has come in, so the refusal has to rest on what the
    // table says of her account.
    servidor->banco.executar("UPDATE personagens SET contaId = ? WHERE id = ?",
                             {conexao(lia)->conta_id(), dela.id});
    ter(dela, 1000);
    EXPECT_EQ(erro(dela.pedir("fazenda:lance", l)),
              "Personagens da mesma conta não compram fazenda um do outro.");

    ASSERT_TRUE(bia.pedir("fazenda:lance", l)["ok"].logico());
    dias(0.7);
    constexpr const char* PAGUE = "A taxa desta fazenda está vencida: pague antes de vender.";
    EXPECT_EQ(erro(lia.pedir("fazenda:aceitar", l)), PAGUE);
    ASSERT_TRUE(lia.pedir("fazenda:taxa", dic({{"id", id}}))["ok"].logico());
    // The buyer's money is already held, so the sale can go through without her. The wait matters:
    // until the server has dropped her connection, she would still count as present.
    bia.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !conexao(bia); }));
    ASSERT_TRUE(lia.pedir("fazenda:aceitar", l)["ok"].logico());
    EXPECT_EQ(linha("SELECT texto FROM correio WHERE paraId = ?", {bia.id})["texto"].vista(),
              "Lia aceitou seu lance: a fazenda é sua por 100 de ouro! Ela já está no mapa.");

    // Here the tax is overdue before any auction exists, and the same message already refuses to
    // open one.
    const std::string velha = fundar(lia, 200, 100);
    dias(7.1);
    EXPECT_EQ(erro(lia.pedir("fazenda:leiloar", dic({{"id", velha}, {"minimo", 100}, {"horas", 24}}))),
              PAGUE);
}

TEST_F(FazendasTeste, WhoIsDeletedHoldsNoLandAndBuysNone) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    fundar(lia, 100, 100);
    const std::string dela = fundar(ana, 200, 100);
    ter(lia, 1000), ter(bia, 1000);
    ASSERT_TRUE(
        ana.pedir("fazenda:leiloar", dic({{"id", dela}, {"minimo", 100}, {"horas", 24}}))["ok"].logico());
    const Valor l = lote(bia);
    const auto lance = [&](Heroi& h, int valor) {
        return erro(h.pedir("fazenda:lance", dic({{"lote", l}, {"valor", valor}})));
    };
    EXPECT_EQ(lance(bia, 100), "");
    // Lia's 500 replaces Bia's 100, which goes back to Bia. When Lia is deleted her bid goes with
    // her and the older one does not come to life again, so the lot stands without bids and starts
    // again from its minimum of 100.
    EXPECT_EQ(lance(lia, 500), "");
    ASSERT_TRUE(lia.pedir("pers:apagar", dic({{"id", lia.id}}))["ok"].logico());
    EXPECT_EQ(fazendas().todas().size(), 1u) << "hers is free ground";
    EXPECT_EQ(erro(ana.pedir("fazenda:aceitar", dic({{"lote", l}}))), "Ninguém deu lance ainda.");
    EXPECT_EQ(ouro(bia), 1000) << "her money was back long ago, and pays for nothing";
    EXPECT_EQ(lance(bia, 100), "");
    EXPECT_TRUE(ana.pedir("fazenda:aceitar", dic({{"lote", l}}))["ok"].logico());
}

// With a guest's account its heroes' names are free again.
TEST_F(FazendasTeste, WhoTakesAForgottenNameInheritsNothing) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, 100, 100);
    fundar(bia, 200, 100);
    ter(lia, 1000);
    ASSERT_TRUE(
        lia.pedir("fazenda:autorizar", dic({{"id", id}, {"nick", "bia"}, {"add", true}}))["ok"].logico());
    // This entry names the hero in its text, so a later hero with the same name is the one who
    // could wrongly be given the vehicle.
    servidor->banco.registrar("veiculo:aprender", conexao(bia)->conta_id(), {}, "Bia: carroca");
    ter(bia, 100);
    ASSERT_TRUE(bia.pedir("correio:enviar", dic({{"para", "Lia"}, {"texto", "oi"}}))["ok"].logico());
    // Shows that the letter does carry her id at first; without this the 0 expected at the end
    // would prove little.
    EXPECT_EQ(lia.pedir("correio:caixa")["cartas"][0]["deId"].inteiro(), bia.id);
    ASSERT_TRUE(bia.pedir("conta:sair")["ok"].logico());
    // A last login this far back makes the guest account one that limpar clears away. The id 2 is
    // Bia's, by the order of births in chegar.
    servidor->banco.executar("UPDATE contas SET ultimoLogin = 5 WHERE id = 2");
    servidor->contas->limpar();
    EXPECT_EQ(fazendas().todas().size(), 1u);
    EXPECT_TRUE(lia.ouvir("fazenda:mudou")["f"].nulo()) << "all see that her land is free";

    Heroi nova;
    ASSERT_NO_FATAL_FAILURE(nascer(nova, "Bia"));
    // Friends are kept by nick, so the entry must go when the hero does, or the new Bia could
    // change Lia's land.
    EXPECT_TRUE(fazendas().fazenda(id)["auth"].vazio());
    EXPECT_TRUE(nova.ficha["veiculos"].vazio());
    EXPECT_EQ(lia.pedir("correio:caixa")["cartas"][0]["deId"].inteiro(), 0)
        << "an answer would reach the wrong one";
}

TEST_F(FazendasTeste, OfficersPayForTheirGuildsLand) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = da_guilda();
    const Valor qual = dic({{"id", id}});
    ter(lia, 500), ter(bia, 500);
    dias(7.1);
    constexpr const char* NAO = "Só o líder e os oficiais da guilda pagam a taxa.";
    EXPECT_EQ(erro(bia.pedir("fazenda:taxa", qual)), NAO);
    // The rank is changed in the table alone, and the next request already goes by it.
    servidor->banco.executar("UPDATE guilda_membros SET cargo = 'oficial' WHERE persId = ?", {bia.id});
    // The farm stands in Lia's name, yet an officer can pay while she is away, out of the
    // officer's own purse.
    lia.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !conexao(lia); }));
    EXPECT_EQ(bia.pedir("fazenda:taxa", qual)["valor"], Valor(300));
    EXPECT_EQ(ouro(bia), 200);
    EXPECT_EQ(ouro(lia), 500);
    // At 14.6 days an unpaid farm would be gone, so its survival shows that the officer's payment
    // counted. Seven days later, at 21.6, the grace after that payment is over too.
    dias(7.5);
    EXPECT_FALSE(fazendas().fazenda(id).nulo());
    // Lia is offline, so her stored record must have been given the new due date.
    EXPECT_EQ(guardada(lia.id)["character"]["homes"][0]["taxaVence"], fazendas().fazenda(id)["taxaVence"]);
    dias(7);
    EXPECT_TRUE(fazendas().fazenda(id).nulo());
    EXPECT_EQ(
        linha("SELECT texto FROM correio WHERE paraId = ?", {lia.id})["texto"].vista(),
        "A fazenda da sua guilda foi perdida por falta da taxa semanal. O pergaminho voltou (mochila ou banco).");
}

TEST_F(FazendasTeste, AGuildsLandFollowsItsLeaderAndEndsWithIt) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = da_guilda();
    Banco& b = servidor->banco;
    EXPECT_TRUE(fazendas().guilda_tem_terra(7));
    EXPECT_EQ(erro(bia.pedir("fazenda:porteira", dic({{"id", id}, {"lado", "esq"}}))),
              "Sem autorização nesta fazenda.")
        << "a member works there, and leaves the land as it is";
    // Working the land and changing it are separate rights: membership gives the first, not the
    // second.
    EXPECT_TRUE(fazendas().pode_trabalhar(bia.id, fazendas().fazenda(id)));
    EXPECT_EQ(erro(lia.pedir("fazenda:leiloar", dic({{"id", id}, {"minimo", 100}, {"horas", 24}}))),
              "A fazenda da guilda não vai a leilão.");

    // Nothing but the guild's row changes here. Just over a minute later the land has moved from
    // the old leader's homes to the new one's, with no request from either.
    b.executar("UPDATE guildas SET liderId = ?", {bia.id});
    horas(0.02);
    EXPECT_TRUE(conexao(lia)->ch["homes"].vazio());
    EXPECT_EQ(conexao(bia)->ch["homes"][0]["id"].vista(), id);

    // Whoever undoes the end of the guild keeps its land.
    b.transacao([&] {
        // Inside the transaction the farm counts as given up, but returning false brings it back.
        // The second call commits unless desfazer_guilda reports an error, and just then do the
        // register, the leader's homes and the other players see the land go.
        EXPECT_EQ(fazendas().desfazer_guilda(7, bia.id)["fazendas"], Valor(1));
        return false;
    });
    EXPECT_TRUE(fazendas().guilda_tem_terra(7));
    b.transacao([&] { return !fazendas().desfazer_guilda(7, bia.id).tem("erro"); });
    EXPECT_FALSE(fazendas().guilda_tem_terra(7));
    EXPECT_TRUE(conexao(bia)->ch["homes"].vazio());
    EXPECT_TRUE(lia.ouvir("fazenda:mudou")["f"].nulo());
}
