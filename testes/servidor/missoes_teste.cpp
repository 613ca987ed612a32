// Quests on the server: taken on in their order, counted by what it saw, paid once.
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

// Plays quests through the messages a player sends, against small tables written before the server
// opens. Kills and finished works are reported straight to the server's progress counter, and the
// answers, the live sheet and the stored one show what was counted and paid. Tests that need other
// quests or an elite replace the tables before abrir. Those about places move the hero by writing
// her Presenca, in pixels of 32 to a tile.
class MissoesTeste : public Elenco {
  protected:
    MissoesTeste() {
        // The order in the list matters: a2 waits for a1, while the quests marked paralela can be
        // taken at any time. The tests lean on these numbers: two rats, a kit of two herbs, 200
        // bronze, and level 10 as the beginner's lock.
        tabela("quests",
               R"({"tutorial": {"nivelMax": 10},
            "npcs": {"lia": {"cidade": "porto", "dx": 2, "dy": 0}, "rui": {"masmorra": "toca"}},
            "quests": [
            {"id": "a1", "nome": "Ratos", "aoAceitar": {"itens": {"ITM_ERVA_v01": 2}, "bronze": 5},
             "etapas": [{"objetivos": [{"t": "matar", "alvo": "familia:RATO", "qtd": 2, "texto": "Derrote 2 ratos"}]},
                        {"objetivos": [{"t": "ter", "alvo": "ITM_ERVA_v01", "qtd": 2, "entrega": true}]}],
             "recompensa": {"xp": 30, "bronze": 200, "porClasse": {"guerreiro": {"ITM_ERVA_v01": 1}}}},
            {"id": "a2", "nome": "Conversa", "npc": "lia", "destrava": true, "subclasse": true,
             "etapas": [{"objetivos": [{"t": "falar", "alvo": "lia", "texto": "Fale com Lia"}]}]},
            {"id": "bote", "nome": "Bote", "paralela": true, "aoAceitar": {"itens": {"ITM_ERVA_v01": 2}},
             "etapas": [{"objetivos": [{"t": "barco", "alvo": "BOTE", "texto": "Construa um bote"}]}]},
            {"id": "caca", "nome": "Caça", "paralela": true, "nivelMin": 5,
             "etapas": [{"objetivos": [{"t": "matar"}]}]}]})");
        tabela("achievements",
               R"({"conquistas": [{"id": "dois", "stat": "mortes", "qtd": 2, "titulo": "Caça-Ratos",
            "recompensa": {"bronze": 50}}]})");
    }
    Valor pedir(Heroi& h, const char* tipo, const char* id) { return h.pedir(tipo, dic({{"id", id}})); }
    void matar(Heroi& h, const char* familia) {
        // No monster is involved. The name is Rato whatever the family, so the family alone
        // decides whether a kill counts for a1, while the bestiary goes by the name.
        servidor->progresso->contar(conexao(h), dic({{"t", "matar"}, {"nome", "Rato"}, {"familia", familia}}),
                                    "morte");
    }
    Valor ficha(Heroi& h) { return conexao(h)->ch; }
    double ervas(Heroi& h) { return RegrasItens::contar(ficha(h)["inventory"], "ITM_ERVA_v01"); }
};

TEST_F(MissoesTeste, AQuestIsPaidOnceForWhatTheServerSaw) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    EXPECT_EQ(pedir(h, "missao:aceitar", "a2")["erro"].vista(), "Primeiro conclua “Ratos”.");
    // A parallel quest skips the order but not its own minimum level.
    EXPECT_EQ(pedir(h, "missao:aceitar", "caca")["erro"].vista(), "Essa caça pede nível 5.");
    const Valor aceita = pedir(h, "missao:aceitar", "a1");
    EXPECT_TRUE(aceita["ok"].logico()) << escrever_json(aceita);
    EXPECT_EQ(ervas(h), 2);

    // Begun anew, it starts from nothing and brings no second kit.
    matar(h, "RATO");
    ASSERT_TRUE(pedir(h, "missao:abandonar", "a1")["ok"].logico());
    // kitJa says that the kit was handed out before. Without that memory, abandoning and accepting
    // again would yield two herbs each time.
    EXPECT_TRUE(pedir(h, "missao:aceitar", "a1")["kitJa"].logico());
    EXPECT_EQ(ervas(h), 2);

    // The count is 1 of 2: the rat killed before the quest was abandoned is forgotten, and the ORC
    // is of another family.
    matar(h, "RATO"), matar(h, "ORC");
    EXPECT_EQ(pedir(h, "missao:entregar", "a1")["erro"].vista(),
              "O servidor ainda não viu: Derrote 2 ratos (1/2).");
    // This ends the first stage. The second asks for two herbs in hand, which the kit already
    // gave, so the quest can be handed in at once.
    matar(h, "RATO");
    // Read only now, because accepting the quest gives bronze as well.
    const double tinha = RegrasItens::bronze(ficha(h));
    const Valor paga = pedir(h, "missao:entregar", "a1");
    EXPECT_EQ(paga["recompensa"]["bronze"].real(), 200) << escrever_json(paga);
    EXPECT_EQ(RegrasItens::bronze(ficha(h)), tinha + 200);
    EXPECT_EQ(ervas(h), 1);  // two handed over, one for his class
    EXPECT_EQ(pedir(h, "missao:entregar", "a1")["erro"].vista(), "Essa missão já foi entregue.");
    EXPECT_EQ(pedir(h, "missao:aceitar", "a1")["erro"].vista(), "Essa missão já foi concluída.");
    EXPECT_EQ(guardada(h.id)["character"]["missoesSrv"]["pagas"].chaves(), std::vector<std::string>{"a1"});
}

TEST_F(MissoesTeste, AQuestToBuildWaitsForTheWork) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    ASSERT_TRUE(pedir(h, "missao:aceitar", "bote")["ok"].logico());
    EXPECT_EQ(erro(pedir(h, "missao:entregar", "bote")), "Falta: Construa um bote.");
    // The report matches the objective by its t and its alvo. The objective names no qtd, and one
    // report is enough.
    servidor->progresso->contar(conexao(h), dic({{"t", "barco"}, {"alvo", "BOTE"}}), "obra");
    EXPECT_EQ(erro(pedir(h, "missao:entregar", "bote")), "");
}

TEST_F(MissoesTeste, TheEliteOfAQuestAppearsForWhoIsToBeatIt) {
    // The quest finds its elite by region and name, and the area says where it is to appear, so
    // the three tables have to agree.
    tabela("regions",
           R"({"regions": [{"id": "VALE", "monsters": [{"name": "Tabelião", "category": "elite"}]}]})");
    tabela("farm_areas", R"({"areas": [{"id": "ROCA", "x": 10, "y": 10, "w": 4, "h": 4}]})");
    tabela("quests", R"({"quests": [{"id": "e1", "nome": "Torto",
        "eliteQuest": {"regiao": "VALE", "elite": "Tabelião", "area": "ROCA"},
        "etapas": [{"objetivos": [{"t": "matar", "alvo": "Tabelião"}]}]}]})");
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const auto apareceu = [&] { return registros("mob:elite-quest") > 0; };
    // A wait that is meant to fail runs its full length, so it is shorter than the one below.
    EXPECT_FALSE(ate(apareceu, 3));
    ASSERT_TRUE(pedir(h, "missao:aceitar", "e1")["ok"].logico());
    EXPECT_TRUE(ate(apareceu, 10));
}

// She only waits there while others kill it: four times it is back at once, then it takes its time.
TEST_F(MissoesTeste, TheEliteOfAQuestComesBackSoonerOnlyForWhoWaitsThere) {
    tabela("regions",
           R"({"regions": [{"id": "VALE", "monsters": [{"name": "Tabelião", "category": "elite"}]}]})");
    tabela("farm_areas", R"({"areas": [{"id": "ROCA", "x": 10, "y": 10, "w": 4, "h": 4}]})");
    // respawnMin is half a minute, or 30000 ms, so the clock jump of 31000 further down just
    // passes it.
    tabela("quests", R"({"quests": [{"id": "e1", "nome": "Torto",
        "eliteQuest": {"regiao": "VALE", "elite": "Tabelião", "area": "ROCA", "respawnMin": 0.5},
        "etapas": [{"objetivos": [{"t": "matar", "alvo": "Tabelião"}]}]}]})");
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    ASSERT_TRUE(pedir(h, "missao:aceitar", "e1")["ok"].logico());
    // The quest's elite is told from other monsters by sem_drop. A dead one may still be in the
    // list, so it is skipped.
    const auto vivo = [&]() -> MobRef {
        const auto& todos = servidor->monstros->todos();
        const auto m = std::ranges::find_if(todos, [](const MobRef& um) { return um->sem_drop && !um->morto; });
        return m == todos.end() ? nullptr : *m;
    };
    // One round: stand at the tile, wait for a living elite, kill it, move the clock past the
    // short respawn and tell whether it came back.
    const auto volta_logo = [&](double tile_x) {
        auto& aqui = conexao(h)->estado<Presenca>().pos.emplace();
        aqui.x = tile_x * 32, aqui.y = 10 * 32;
        if (!ate([&] { return vivo() != nullptr; }, 10)) return false;
        // With no killer given, the kill is not hers and her objective stays open.
        servidor->monstros->morreu(vivo(), nullptr);
        JS::desloc += 31000;
        const bool veio = ate([&] { return vivo() != nullptr; }, 5);
        // When the short respawn did not apply, five more minutes are added so that the long one
        // can pass too. The next round then starts with a living elite.
        if (!veio) JS::desloc += 300000;
        return veio;
    };
    // The area covers tiles 10 to 13, so 90 is far outside it and 12 is within.
    EXPECT_FALSE(volta_logo(90)) << "she is elsewhere";
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(volta_logo(12)) << i;
    // Taking the quest anew must not bring four fresh quick returns.
    ASSERT_TRUE(pedir(h, "missao:abandonar", "e1")["ok"].logico());
    ASSERT_TRUE(pedir(h, "missao:aceitar", "e1")["ok"].logico());
    EXPECT_FALSE(volta_logo(12));
    EXPECT_TRUE(ate([&] { return vivo() != nullptr; }, 10)) << "but she can still beat it";
    // The clock offset is global and would carry over into the tests that follow.
    JS::desloc = 0;
}

// Nobody is hunted beside the fields, and that is where it waits.
TEST_F(MissoesTeste, TheEliteOfAQuestFightsWhoIsToBeatItEvenBesideTheFields) {
    // Every tile of a layer has the same value, so the outcome does not hang on which tile anyone
    // stands on.
    const auto campo = [](char c) { return em_base64(std::string(40 * 40, c)); };
    gravar_arquivo(pasta_ + "/mapa/indice.json", R"({"CH": 32, "larguraTiles": 32, "alturaTiles": 32,
        "pedacosX": 1, "pedacosY": 1, "bloco": 1})");
    const Valor rocas =
        dic({{"COL", campo(0)}, {"BCOL", campo(1)}, {"V", campo(1)}, {"sp", dic({{"f4", campo(1)}})}});
    gravar_arquivo(pasta_ + "/mapa/pedacos/b_0_0.json.gz",
                   comprimir_gzip(escrever_json(dic({{"pedacos", dic({{"0,0", rocas}})}}))));
    // The package outlives this test, so its layers are remembered here and put back at the end.
    const auto antes = pacote().camadas();
    // Mounted before abrir, so that the server starts with this map.
    pacote().montar_pasta(pasta_);
    tabela("regions", R"({"regions": [{"id": "VALE", "monsters": [
        {"name": "Tabelião", "category": "elite", "level": 1, "hp": 900, "atq": 1}]}]})");
    tabela("farm_areas", R"({"areas": [{"id": "ROCA", "x": 10, "y": 13, "w": 4, "h": 4}]})");
    tabela("quests", R"({"quests": [{"id": "e1", "nome": "Torto",
        "eliteQuest": {"regiao": "VALE", "elite": "Tabelião", "area": "ROCA"},
        "etapas": [{"objetivos": [{"t": "matar", "alvo": "Tabelião"}]}]}]})");
    abrir();
    Heroi lia, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    // Both stand on the same spot, tile 12, 11, two rows above the area that begins at row 13. The
    // accepted quest is then the only thing that sets Lia apart.
    for (const Heroi* h : {&lia, &rui}) {
        auto& pos = conexao(*h)->estado<Presenca>().pos;
        pos->x = 12 * 32, pos->y = 11 * 32;
    }
    ASSERT_TRUE(pedir(lia, "missao:aceitar", "e1")["ok"].logico());
    EXPECT_TRUE(ate([&] { return !lia.aviso("mob:ataque").nulo(); }, 30));
    // Checked after Lia was attacked, when the elite is surely there and fighting.
    EXPECT_TRUE(rui.ouvir("mob:ataque").nulo());
    pacote().por_camadas(antes);
}

TEST_F(MissoesTeste, ARewardWithoutRoomLeavesAllAsItWas) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    ASSERT_TRUE(pedir(h, "missao:aceitar", "a1")["ok"].logico());
    matar(h, "RATO"), matar(h, "RATO");
    // The herbs share slot 0 with a rarity and the other 39 slots are taken. Handing over two of
    // the three leaves one, so the slot does not come free, and the plain herb of the reward does
    // not stack onto a rare one.
    servidor->mex->mexer(h.id, [](const Valor& ch) {
        const Valor cheia = lista();
        for (int i = 0; i < 40; ++i) cheia.juntar(dic({{"id", "ITM_OUTRA_v01"}, {"qty", 1}}));
        cheia.por(0, dic({{"id", "ITM_ERVA_v01"}, {"qty", 3}, {"meta", dic({{"rarity", "Raro"}})}}));
        ch.por("inventory", cheia);
    });
    EXPECT_EQ(pedir(h, "missao:entregar", "a1")["erro"].vista(),
              "Inventário cheio: libere espaço para receber a recompensa.");
    // Three again: the two handed over came back when the reward did not fit.
    EXPECT_EQ(ficha(h)["inventory"][0]["qty"].real(), 3);
    EXPECT_TRUE(JS::v(ficha(h)["missoesSrv"]["aceitas"]["a1"]));
}

TEST_F(MissoesTeste, TalkingCountsOnlyBesideThePerson) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // Marks a1 as paid directly on the sheet, since a2 cannot be accepted before it.
    servidor->mex->mexer(h.id, [](const Valor& ch) { ch["missoesSrv"]["pagas"].por("a1", 1); });
    const auto ir = [&](double tile_x) {
        // emplace makes a whole new position, so it also drops any map set before.
        auto& pos = conexao(h)->estado<Presenca>().pos.emplace();
        pos.x = tile_x * 32, pos.y = 20 * 32;
    };
    const auto falar = [&](const char* npc, double tile_x) {
        ir(tile_x);
        return h.pedir("missao:falar", dic({{"npc", npc}}));
    };
    // Lia is in reach from tile 17 but not from 19, and accepting her quest needs that closeness
    // too.
    ir(19);
    EXPECT_EQ(pedir(h, "missao:aceitar", "a2")["erro"].vista(), "Chegue perto de lia.");
    ir(17);
    ASSERT_TRUE(pedir(h, "missao:aceitar", "a2")["ok"].logico());
    EXPECT_EQ(falar("ninguem", 12)["erro"].vista(), "NPC desconhecido.");
    EXPECT_EQ(falar("lia", 19)["erro"].vista(), "falou com lia de longe");
    // The talk from afar was refused, and it must not have been counted either.
    EXPECT_EQ(pedir(h, "missao:entregar", "a2")["erro"].vista(),
              "O servidor ainda não viu: Fale com Lia (0/1).");
    EXPECT_TRUE(falar("lia", 17)["ok"].logico());
    // Rui is placed in a dungeon, so no tile of the open map is near him.
    EXPECT_EQ(falar("rui", 17)["erro"].vista(), "falou com rui de longe");
    conexao(h)->estado<Presenca>().pos->mapa = "masm:toca";
    // Sent directly, because falar would call ir and lose the dungeon set on the line above.
    EXPECT_TRUE(h.pedir("missao:falar", dic({{"npc", "rui"}}))["ok"].logico());

    // Back on the open map and too far again: the talk is done, but handing in has its own check
    // of distance.
    ir(19);
    EXPECT_EQ(pedir(h, "missao:entregar", "a2")["erro"].vista(), "Chegue perto de lia.");
    ir(17);
    // A beginner grows no further than the lock until a quest lifts it.
    EXPECT_EQ(ficha(h)["nivelTrava"].real(), 10);
    // a2 carries both destrava and subclasse: the first lifts the lock, the second is passed on in
    // the answer.
    const Valor paga = pedir(h, "missao:entregar", "a2");
    EXPECT_TRUE(paga["subclasse"].logico()) << escrever_json(paga);
    EXPECT_TRUE(paga["nivelTrava"].nulo() && ficha(h)["nivelTrava"].nulo());
}

TEST_F(MissoesTeste, DeedsArePaidWhenTheirCountIsReached) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    matar(h, "RATO");
    EXPECT_EQ(pedir(h, "conquista:resgatar", "dois")["erro"].vista(),
              "O servidor ainda não vê essa conquista cumprida.");
    // Kills count towards the deed with no quest accepted. The second one reaches its qtd of 2.
    matar(h, "RATO");
    EXPECT_EQ(pedir(h, "conquista:resgatar", "dois")["recompensa"]["bronze"].real(), 50);
    EXPECT_EQ(pedir(h, "conquista:resgatar", "dois")["erro"].vista(), "Essa conquista já foi resgatada.");
    EXPECT_EQ(h.pedir("bestiario:ver")["kills"], dic({{"Rato", 2}}));
}
