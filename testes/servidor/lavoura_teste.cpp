// What grows and lives on the land: crops and trees on farms and in the open world, and animals.
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

namespace {

// The tables are filled when the fixture is built, but the server starts in chegar(), so a test
// can add a table of its own in between. Every test has to call chegar() before it uses a hero.
class LavouraTeste : public Elenco {
  protected:
    LavouraTeste() {
        tabela("items", R"({"items": {
            "SEM_MILHO": {"name": "Semente de Milho", "use": "plant", "crop": "MILHO", "stack": 99},
            "SEM_MACA": {"name": "Muda", "use": "plant", "crop": "MACA", "stack": 99},
            "MILHO": {"name": "Milho", "stack": 99}, "MACA": {"name": "Maçã", "stack": 99}, "TORA": {"name": "Tora", "stack": 99},
            "BALDE": {"name": "Balde"}, "TRONCO": {"name": "Tronco"}, "OVO": {"name": "Ovo", "stack": 99},
            "CARNE": {"name": "Carne", "stack": 99}, "PINTO": {"name": "Pintinho", "use": "placeAnimal", "animal": "pintinho", "stack": 99},
            "GALINHA": {"name": "Galinha", "use": "placeAnimal", "animal": "galinha", "stack": 99}}})");
        // A block of vegetables is 2×2 tiles, takes four seeds and yields four times as much.
        // Watering shortens growth by at most 0.4. Plot M has water at 6,0, where nothing can be
        // sown.
        tabela(
            "farm",
            R"({"agua": {"balde": "BALDE"}, "blocoVerdura": {"ativo": true, "tam": 2, "sementes": 4, "colheitaMult": 4},
            "fases": {"reducaoMax": 0.4}, "seedReturn": {"byLevel": [[10, 0.5]], "wateredBonus": 0.1},
            "crops": {
                "MILHO": {"name": "Milho", "seed": "SEM_MILHO", "harvest": "MILHO", "growMinutes": 60, "tipo": "verdura", "yield": [1, 3], "xp": 2, "stages": ["a", "b", "c", "d"]},
                "MACA": {"name": "Macieira", "seed": "SEM_MACA", "harvest": "MACA", "growMinutes": 120, "rebrotaMin": 60, "arvore": true, "tam": 2, "cargas": true, "perene": true, "madeira": "TORA", "stages": ["a", "b", "c", "d"]}},
            "plots": {"P": {"size": 8, "layout": {"quadras": {"tam": 8}}},
                      "M": {"size": 16, "layout": {"quadras": {"tam": 4}, "agua": [{"terra": [6, 0, 2, 2], "colisao": [6, 0, 2, 1]}]}}}})");
        // A chick needs 20 minutes to become a hen, and a hen 30 for each product.
        tabela("animals", R"({"farm": {
                "pintinho": {"name": "Pintinho", "growsInto": "galinha", "growMinutes": 20},
                "galinha": {"name": "Galinha", "product": "OVO", "minutes": 30, "qtd": [1, 2], "carne": "CARNE", "favorita": "MILHO"}},
            "feeding": {"items": ["MACA"], "anyCrop": true}})");
        // Lightning has a chance of 0.01, and a tree at level 1 bears two loads.
        tabela(
            "resources",
            R"({"raio": {"item": "TRONCO", "chanceFazenda": 0.01}, "cargas": {"niveis": [{"nivel": 1, "max": 2, "min": 5, "maxMin": 5}]}})");
        // Tiles 60 to 79 across and 0 to 19 down are kept for farms.
        tabela("farm_areas", R"({"areas": [{"id": "A1", "x": 60, "y": 0, "w": 20, "h": 20}]})");
        const Valor game = dados().obter("game").clonar();
        game.fundir(j(R"({"xpCurve": {"base": 100, "growth": 1},
            "professions": {"gathering": [{"id": "lenhador"}, {"id": "agricultura"}, {"id": "criacao"}], "crafting": []}})"));
        dados().trocar("game", game);
    }
    // Most of these tests move the clock, and its offset outlives them unless it is reset.
    ~LavouraTeste() override { JS::desloc = 0; }

    void chegar() {
        abrir();
        // A fixed draw of 0.5 makes yields, returned seeds and lightning predictable.
        acaso({0.5});
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
        for (Heroi* h : {&lia, &bia}) {
            // The JSON is parsed once for each hero, so the two bags share nothing.
            conexao(*h)->ch.por(
                "inventory",
                j(R"([{"id": "SEM_MILHO", "qty": 8}, {"id": "SEM_MACA", "qty": 2}, {"id": "BALDE", "qty": 1},
                                                   {"id": "PINTO", "qty": 2}, null, null, null, null, null])"));
            ir(*h, 10, 10);
        }
    }
    // Takes tiles and stores pixels, directly in the server's state.
    void ir(const Heroi& h, double i, double j) { pos(h).x = i * 32, pos(h).y = j * 32; }

    // Stores a farm as the server keeps it, with its dues paid for a week. The id comes from x
    // alone, so two farms in one test need different x.
    std::string fundar(const Heroi& dono, const char* nome, int x, int y, const char* auth = "[]",
                       const char* tipo = "P", int lado = 8) {
        const std::string id = "faz" + std::to_string(x);
        const Valor f = dic({{"id", id},
                             {"kind", tipo},
                             {"x", x},
                             {"y", y},
                             {"size", lado},
                             {"donoId", dono.id},
                             {"ownerId", "p" + std::to_string(dono.id)},
                             {"ownerNick", nome},
                             {"auth", j(auth)},
                             {"criadaEm", JS::agora()},
                             {"taxaVence", JS::agora() + 7 * 24 * HORA_MS}});
        EXPECT_TRUE(servidor->fazendas->salvar(f));
        // The owner's record has its own list of farms, which must follow what was just stored.
        servidor->fazendas->sincronizar_homes(dono.id);
        return id;
    }
    // Keys on a farm count from its corner; on "PUBLICO" they are tiles of the world.
    static Valor em(const std::string& fazenda, const char* key) {
        return dic({{"fazenda", fazenda}, {"key", key}});
    }
    static Valor semear(const std::string& fazenda, const char* key, const char* crop = "MILHO") {
        const Valor m = em(fazenda, key);
        m.por("crop", crop);
        return m;
    }

    Heroi lia, bia;
};

}  // namespace

TEST_F(LavouraTeste, PublicLandFeedsWhoeverComesBy) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // Tile 10,12 is the corner of a block, two tiles from where both heroes stand. The block takes
    // four of her eight seeds.
    const Valor plantou = lia.pedir("fazenda:plantar", semear("PUBLICO", "10,12"));
    ASSERT_TRUE(plantou["ok"].logico()) << erro(plantou);
    EXPECT_EQ(tem(lia, "SEM_MILHO"), 4);
    EXPECT_EQ(bia.ouvir("pub:cell")["k"].vista(), "PUBLICO|10,12");
    EXPECT_EQ(erro(bia.pedir("fazenda:plantar", semear("PUBLICO", "10,12"))),
              "canteiro PUBLICO|10,12 já plantado");
    EXPECT_EQ(erro(bia.pedir("fazenda:arrancar", em("PUBLICO", "10,12"))),
              "Só quem plantou pode arrancar uma planta pública. Você pode regar e colher.");

    // Each phase but the last is watered once: so it is ripe after 36 minutes.
    EXPECT_EQ(bia.pedir("fazenda:regar", em("PUBLICO", "10,12"))["fase"], Valor(0));
    // Bia's watering counts for the phase, whoever comes next.
    EXPECT_EQ(erro(lia.pedir("fazenda:regar", em("PUBLICO", "10,12"))), "Esta fase já foi regada.");
    // Three waterings share the cut of 0.4 × 60 minutes, 8 each, and a phase is 15. So 8 + 7
    // minutes reach the second phase and another 8 + 7 the third; the extra millisecond steps over
    // the border.
    for (const int minutos : {7, 7}) {
        demorar(minutos * 60000 + 1);
        EXPECT_TRUE(lia.pedir("fazenda:regar", em("PUBLICO", "10,12"))["ok"].logico());
    }
    EXPECT_EQ(erro(bia.pedir("fazenda:colher", em("PUBLICO", "10,12"))),
              "colheu PUBLICO|10,12 antes de crescer");
    // A harvest that comes too early is refused and recorded as well.
    EXPECT_EQ(registros("seguranca:fazenda-cedo"), 1);

    // It stands there after a restart, too.
    servidor->plantas->trocaram_jogadores();
    // 7 + 7 + 22 makes the 36 minutes.
    demorar(22 * 60000);
    const Valor colheu = bia.pedir("fazenda:colher", em("PUBLICO", "10,12"));
    // The draw of 0.5 takes 2 from the yield of 1 to 3, and the block multiplies it by 4. On
    // public land the harvest goes to whoever reaps it.
    EXPECT_EQ(colheu["qtd"], Valor(8)) << erro(colheu);
    EXPECT_EQ(colheu["semente"], Valor(4)) << "well watered: 0.5 of 0.6";
    EXPECT_EQ(colheu["prof"]["ganho"], Valor(8));
    EXPECT_EQ(tem(bia, "MILHO"), 8);
    EXPECT_EQ(linha("SELECT detalhe FROM registros WHERE tipo = 'fazenda:colher'")["detalhe"].vista(),
              "Bia: 8× Milho de Lia");
    const Valor sumiu = lia.ouvir("pub:cell");
    // A null "rec" tells the games to remove the plant. The key has to be there, since a missing
    // one would also read as null.
    EXPECT_TRUE(sumiu.tem("rec") && sumiu["rec"].nulo());
    EXPECT_EQ(linha("SELECT COUNT(*) AS n FROM plantas_publicas")["n"], Valor(0));
}

TEST_F(LavouraTeste, NothingIsSownWhereItMayNotStand) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // Bia's farm covers tiles 16 to 23 across and Lia's 0 to 15, both from 8 down.
    const std::string dela = fundar(bia, "Bia", 16, 8), minha = fundar(lia, "Lia", 0, 8, "[]", "M", 16);
    lia.pedir("fazenda:plantar", semear("PUBLICO", "10,4"));
    // The rows go from bad names to bad places. The 679 pixels run from the hero at 320,320 to the
    // middle of tile 30,4 at 976,144, which is 656 across and 176 up. Tile 14,8 is near enough but
    // lies on Lia's own farm, so it is not public.
    const struct {
        std::string fazenda;
        const char *key, *crop, *nao;
    } casos[] = {
        {"PUBLICO", "10,4x", "MILHO", "Canteiro inválido."},
        {"PUBLICO", "10,4", "OURO", "Planta desconhecida."},
        {"PUBLICO", "11,4", "MILHO", "Plante no bloco 2×2 (toque no \"+\" no meio do bloco)."},
        {"PUBLICO", "30,4", "MILHO", "longe demais (679 px)"},
        {"PUBLICO", "14,8", "MILHO", "Aqui não se planta: é cidade, água, pedra ou terra de alguém."},
        {"nenhuma", "0,0", "MILHO", "Fazenda desconhecida."},
        {dela, "0,0", "MILHO", "Sem autorização nesta fazenda."},
        {minha, "6,-2", "MILHO", "Milho precisa de terra arada livre."},
        {minha, "6,0", "MILHO", "Milho precisa de terra arada livre."},  // the well
    };
    for (const auto& c : casos)
        EXPECT_EQ(erro(lia.pedir("fazenda:plantar", semear(c.fazenda, c.key, c.crop))), c.nao)
            << c.fazenda << " " << c.key;
    // Just the planting before the table took seeds; the refusals took none.
    EXPECT_EQ(tem(lia, "SEM_MILHO"), 4);
    // She walks there first, so that distance cannot be the reason for the refusal.
    ir(lia, 62, 4);
    EXPECT_EQ(erro(lia.pedir("fazenda:plantar", semear("PUBLICO", "62,4"))),
              "Aqui não se planta: é cidade, água, pedra ou terra de alguém.")
        << "land for farms";

    // With three seeds for a block of four; with none.
    ir(lia, 10, 10);
    // Three seeds remain. The block is refused as a whole instead of being sown in part.
    RegrasItens::tirar(conexao(lia)->ch["inventory"], "SEM_MILHO", 1);
    EXPECT_EQ(erro(lia.pedir("fazenda:plantar", semear(minha, "10,4"))),
              "O bloco 2×2 precisa de 4 sementes de Semente de Milho (você tem 3).");
}

TEST_F(LavouraTeste, AFriendWorksWhileTheOwnerIsAway) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // The list of friends has the name in capitals, while the hero is called Bia.
    const std::string fid = fundar(lia, "Lia", 8, 8, R"(["BIA"])");
    ASSERT_TRUE(lia.pedir("fazenda:plantar", semear(fid, "2,2"))["ok"].logico());
    EXPECT_EQ(bia.ouvir("pub:cell")["k"].vista(), fid + "|2,2");
    EXPECT_EQ(erro(bia.pedir("fazenda:plantar", semear(fid, "2,2", "MACA"))),
              "canteiro " + fid + "|2,2 já plantado");
    // A friend's plant on the farm belongs to the friend: it is missing from Lia's record below,
    // and its seed is not given back at the end.
    ASSERT_TRUE(bia.pedir("fazenda:plantar", semear(fid, "4,2", "MACA"))["ok"].logico());
    ASSERT_TRUE(lia.pedir("fazenda:soltar", dic({{"item", "PINTO"}, {"id", "Aab1"}, {"fazenda", fid}}))["ok"]
                    .logico());

    // From here on the owner is away, and what her friend does must reach her stored record.
    lia.rede.desconectar();
    ate([&] { return !servidor->presentes.do_personagem(lia.id); });
    // Nobody watered the maize, so it needs its full 60 minutes.
    demorar(61 * 60000);
    // The farm is named twice, next to an unknown one and a number. It is answered once, with its
    // two plants, and the rest is passed over.
    const Valor l = bia.pedir("fazenda:plantas", dic({{"fazendas", lista({fid, fid, "nada", 7})}}));
    EXPECT_EQ(l["l"].tamanho(), 2u);
    EXPECT_EQ(l["fids"], lista({fid}));
    const Valor colheu = bia.pedir("fazenda:colher", em(fid, "2,2"));
    EXPECT_EQ(colheu["qtd"], Valor(8)) << erro(colheu);
    EXPECT_TRUE(guardada(lia.id)["character"]["fazendaSrv"]["plantas"].vazio());
    EXPECT_EQ(erro(bia.pedir("fazenda:colher", em(fid, "2,2"))), "Não há planta aqui.") << "once";

    // Her chick, too: it grows and thanks with an egg.
    const Valor comida = dic({{"id", "Aab1"}, {"fazenda", fid}, {"item", "MILHO"}});
    // Fed with the maize that Bia has just reaped.
    EXPECT_EQ(bia.pedir("fazenda:alimentar", comida)["food"], Valor(3));
    // 20 minutes to grow and 30 for the egg, with one to spare.
    demorar(51 * 60000);
    EXPECT_EQ(bia.pedir("fazenda:animais", dic({{"fazendas", lista({fid})}}))["outros"][0]["cid"].vista(),
              "galinha");
    const Valor ovo = bia.pedir("fazenda:produto", comida);
    EXPECT_EQ(ovo["item"].vista(), "OVO") << erro(ovo);
    demorar(30000);  // so long another friend's game may show that egg
    EXPECT_EQ(erro(bia.pedir("fazenda:produto", comida)), "Galinha ainda não produziu");
    // Too late by half a minute is an honest mistake between friends, so it is refused without a
    // record.
    EXPECT_EQ(registros("seguranca:fazenda-ocupado") + registros("seguranca:fazenda-cedo"), 0)
        << "two friends reach for one thing at once";
    EXPECT_EQ(erro(bia.pedir("fazenda:abater", comida)), "Só dá para abater um animal seu.");
    // Three were fed; growing up used one and the egg another.
    EXPECT_EQ(guardada(lia.id)["character"]["fazendaSrv"]["animais"]["Aab1"]["food"], Valor(1));

    // The land is given up: who had something there gets his animals back as things.
    servidor->fazendas->devolver(servidor->fazendas->fazenda(fid), {.animais = true, .sementes = true});
    const Valor dela = guardada(lia.id)["character"];
    EXPECT_TRUE(dela["fazendaSrv"]["animais"].vazio());
    // The chick comes back as a hen, into the stored bag of an owner who is away.
    EXPECT_EQ(RegrasItens::contar(dela["inventory"], "GALINHA"), 1) << "as grown as it was";
    EXPECT_TRUE(servidor->plantas->de_quem(fid).empty());
    // She had two, and a tree takes a single one.
    EXPECT_EQ(tem(bia, "SEM_MACA"), 1) << "a guest's seed does not come back";
}

TEST_F(LavouraTeste, AFruitTreeGivesAgainAndLightningIsDrawnOnceAGrowth) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ASSERT_TRUE(lia.pedir("fazenda:plantar", semear("PUBLICO", "10,12", "MACA"))["ok"].logico());
    const Valor aqui = em("PUBLICO", "10,12");
    EXPECT_EQ(erro(lia.pedir("fazenda:cortarFruta", aqui)), "Macieira ainda está crescendo.");
    demorar(2 * HORA_MS);
    // Asking for the cycle draws the lightning. The default of true makes a missing answer fail
    // the test. At 0.5 against a chance of 0.01 nothing strikes.
    EXPECT_FALSE(bia.pedir("fazenda:ciclo", aqui)["raio"].logico(true));
    // This draw would strike, but the result for this growth is settled and must not be drawn
    // again.
    acaso({0.001});
    EXPECT_FALSE(bia.pedir("fazenda:ciclo", aqui)["raio"].logico(true)) << "already drawn";
    EXPECT_EQ(erro(bia.pedir("fazenda:raio", aqui)), "O raio não caiu nessa árvore.");
    // The tree bears two loads. Bia takes one, and Lia's, the last, starts the regrowth.
    EXPECT_EQ(bia.pedir("fazenda:colher", aqui)["restam"], Valor(1));
    const Valor ultima = lia.pedir("fazenda:colher", aqui);
    EXPECT_TRUE(ultima["rebrota"].logico()) << erro(ultima);
    EXPECT_EQ(erro(lia.pedir("fazenda:colher", aqui)), "colheu PUBLICO|10,12 antes de crescer");
    EXPECT_EQ(erro(bia.pedir("fazenda:cortarFruta", aqui)), "Macieira ainda está crescendo.");

    // Regrowth takes 60 minutes instead of the first 120. It is a new growth with a draw of its
    // own, and 0.001 lies below 0.01.
    demorar(HORA_MS);
    EXPECT_TRUE(lia.pedir("fazenda:colher", aqui)["raio"].logico()) << "struck in its next growth";
    EXPECT_EQ(lia.pedir("fazenda:raio", aqui)["item"].vista(), "TRONCO");
    EXPECT_EQ(tem(lia, "TRONCO"), 1);
    // Collecting from a struck tree removes it.
    EXPECT_EQ(erro(lia.pedir("fazenda:raio", aqui)), "Não há árvore aqui.");
}

TEST_F(LavouraTeste, ARefusedHarvestDrawsNoOtherLightning) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ASSERT_TRUE(lia.pedir("fazenda:plantar", semear("PUBLICO", "10,12", "MACA"))["ok"].logico());
    demorar(2 * HORA_MS);
    // The bag is cloned because the next step overwrites its places one by one.
    const Valor aqui = em("PUBLICO", "10,12"), bolsa = conexao(lia)->ch["inventory"].clonar();
    // Buckets do not stack here, so nine of them leave no room for fruit.
    mudar(lia, [](const Valor& ch) {
        for (size_t i = 0; i < ch["inventory"].tamanho(); ++i)
            ch["inventory"].por(i, dic({{"id", "BALDE"}, {"qty", 1}}));
    });
    // This refused attempt comes at a draw of 0.5, without lightning, and settles the matter for
    // this growth.
    EXPECT_EQ(erro(lia.pedir("fazenda:colher", aqui)), "Inventário cheio.");
    // If a refusal allowed another draw, repeated attempts could force the lightning. Now 0.001
    // would strike, yet both requests still fail.
    acaso({0.001});
    for (const char* pedido : {"fazenda:colher", "fazenda:raio"})
        EXPECT_TRUE(lia.pedir(pedido, aqui).tem("erro")) << pedido;
    mudar(lia, [&](const Valor& ch) { ch.por("inventory", bolsa); });
    // With room again the tree gives its fruit, untouched by lightning.
    EXPECT_EQ(lia.pedir("fazenda:colher", aqui)["item"].vista(), "MACA");
}

TEST_F(LavouraTeste, AnimalsGrowEatAndGive) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string fid = fundar(lia, "Lia", 8, 8);
    // Returns the text of the refusal, or an empty one when the animal was let loose.
    const auto soltar = [&](Heroi& h, const char* item, const char* id) {
        return erro(h.pedir("fazenda:soltar", dic({{"item", item}, {"id", id}, {"fazenda", fid}})));
    };
    EXPECT_EQ(soltar(lia, "MILHO", "A1"), "Isso não é um animal.");
    EXPECT_EQ(soltar(lia, "PINTO", "A_1"), "Animal inválido.");
    EXPECT_EQ(soltar(bia, "PINTO", "A1"), "Sem autorização nesta fazenda.");
    // The player's game chooses the animal's id. It is refused when malformed, as "A_1" was, and
    // when already in use, as the next line shows.
    EXPECT_EQ(soltar(lia, "PINTO", "A1"), "");
    EXPECT_EQ(soltar(lia, "PINTO", "A1"), "Animal inválido.");
    // The farm covers tiles 8 to 15; from tile 40 she is too far away.
    ir(lia, 40, 40);
    EXPECT_EQ(soltar(lia, "PINTO", "A2"), "soltou animal longe da fazenda");
    ir(lia, 10, 10);

    // No farm is named: for her own animals the id is enough.
    const Valor este = dic({{"id", "A1"}, {"item", "MILHO"}});
    EXPECT_EQ(erro(lia.pedir("fazenda:alimentar", este)), "Você não tem esse alimento.");
    RegrasItens::por(conexao(lia)->ch["inventory"], "MILHO", 5);
    EXPECT_EQ(erro(lia.pedir("fazenda:produto", este)), "Esse animal não dá produto.");
    EXPECT_EQ(lia.pedir("fazenda:alimentar", este)["food"], Valor(3));
    EXPECT_EQ(erro(lia.pedir("fazenda:abater", este)), "Filhote não é abatido: espere ele crescer.");
    // After 20 minutes the chick is a hen, and growing has used one of its three portions.
    demorar(20 * 60000);
    const Valor bicho = lia.pedir("fazenda:animais")["l"][0];
    EXPECT_EQ(bicho["cid"].vista(), "galinha");
    EXPECT_EQ(bicho["food"], Valor(2));
    // The time spent as a chick does not count towards the egg; the hen needs her own 30 minutes.
    EXPECT_EQ(erro(lia.pedir("fazenda:produto", este)), "Galinha ainda não produziu");
    demorar(30 * 60000);
    // With a draw of 0.5, the range of 1 to 2 gives 2.
    EXPECT_EQ(lia.pedir("fazenda:produto", este)["qtd"], Valor(2));
    // The egg took one of the two portions left, and the favourite food brings 6 instead of 3: 1 +
    // 6 = 7.
    EXPECT_EQ(lia.pedir("fazenda:alimentar", este)["food"], Valor(7)) << "it likes maize: 6 more";
    // Just below the most that still teaches anything. Of the next 6 portions only the 3 up to 48
    // bring experience.
    conexao(lia)->ch["fazendaSrv"]["animais"]["A1"].por("food", 45);
    EXPECT_EQ(lia.pedir("fazenda:alimentar", este)["prof"]["ganho"], Valor(3));
    // 51 + 6 = 57: she still eats, but beyond 48 there is nothing more to learn from it.
    const Valor farta = lia.pedir("fazenda:alimentar", este);
    EXPECT_EQ(farta["food"], Valor(57)) << erro(farta);
    EXPECT_TRUE(farta["prof"].nulo()) << "a hen lays 48 times a day at most";
    EXPECT_EQ(lia.pedir("fazenda:abater", este)["item"].vista(), "CARNE");
    EXPECT_EQ(erro(lia.pedir("fazenda:produto", este)), "Animal desconhecido.");
}

// Each quest hurries four times what it asks for, and no more for who gives it up and takes it on again.
TEST_F(LavouraTeste, AQuestsHelpEnds) {
    // Put in place before the server starts. One quest speeds farming 12 times, the other animals
    // 30 times.
    tabela("quests", R"({"quests": [
        {"id": "roca", "acelera": {"fazenda": 12}, "etapas": [{"objetivos": [{"t": "fazenda", "alvo": "colher"}]}]},
        {"id": "ovo", "paralela": true, "acelera": {"animal": 30}, "etapas": [{"objetivos": [{"t": "animal", "alvo": "OVO"}]}]}]})");
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string fid = fundar(lia, "Lia", 8, 8);
    // Abandoning may fail the first time, when the quest is not held yet, so just the acceptance
    // is checked.
    const auto de_novo = [&](const char* missao) {
        lia.pedir("missao:abandonar", dic({{"id", missao}}));
        ASSERT_TRUE(lia.pedir("missao:aceitar", dic({{"id", missao}}))["ok"].logico());
    };
    // Six blocks take 24 seeds, and she arrived with 8.
    mudar(lia, [](const Valor& ch) { RegrasItens::por(ch["inventory"], "SEM_MILHO", 20); });
    std::string pressas;
    for (const char* key : {"0,0", "2,0", "4,0", "6,0", "0,2", "2,2"}) {
        de_novo("roca");
        // A plant without "vel" grows at normal speed and is read as 1.
        pressas += JS::texto(lia.pedir("fazenda:plantar", semear(fid, key))["planta"]["vel"].real(1)) + " ";
    }
    // One harvest is asked for, so four plantings are hurried. Taking the quest on again before
    // each one does not start the count anew.
    EXPECT_EQ(pressas, "12 12 12 12 1 1 ");

    // A grown hen is put straight into the record, with food enough for all the rounds.
    mudar(lia, [&](const Valor& ch) {
        ch["fazendaSrv"].dic_em("animais").por(
            "A1", dic({{"cid", "galinha"}, {"food", 9}, {"t", JS::agora()}, {"home", fid}}));
    });
    int ovos = 0;
    for (int i = 0; i < 6; ++i) {
        de_novo("ovo");
        // At 30 times the speed, 30 minutes become one; the millisecond steps over the border.
        demorar(60001);
        ovos += lia.pedir("fazenda:produto", dic({{"id", "A1"}}))["ok"].logico();
    }
    // The last two rounds run at normal speed, and a minute is too short for an egg.
    EXPECT_EQ(ovos, 4);
}

TEST_F(LavouraTeste, WhatGrewInEarlierVersionsGrowsOn) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string fid = fundar(lia, "Lia", 8, 8);
    const double agora = JS::agora();
    // Four single plants of one block become one, and the stranger among them a seed. Fruits left stay.
    servidor->mex->mexer(lia.id, [&](const Valor& ch) {
        const Valor plantas = dic();
        const auto por = [&](const char* onde, const char* planta) {
            const Valor p = j(planta);
            p.por("t0", agora - HORA_MS);
            // Public keys already carry their place, while farm keys are given the farm's id in
            // front.
            plantas.por(onde[0] == 'P' ? std::string(onde) : fid + "|" + onde, p);
        };
        // Tiles 1,0 and 0,1 both belong to the block whose corner is 0,0, which is where the
        // single plant is expected below.
        por("1,0", R"({"crop": "MILHO", "regas": 1, "ultRega": 1})");
        por("0,1", R"({"crop": "MILHO"})");
        // Twelve fruits are more than the two loads that a tree can bear today.
        por("4,4", R"({"crop": "MACA", "readyAt": 5, "frutos": {"n": 12}})");
        por("PUBLICO|20,20", R"({"crop": "MILHO"})");
        ch.por("fazendaSrv", dic({{"plantas", plantas}}));
    });
    // The record is left and the plants are read again from what is stored, as after a restart.
    lia.rede.desconectar();
    ate([&] { return !servidor->presentes.do_personagem(lia.id); });
    servidor->plantas->trocaram_jogadores();
    const Valor l = bia.pedir("fazenda:plantas", dic({{"fazendas", lista({fid})}}))["l"];
    // The tree and the joined block. The public plant does not belong in the farm's list.
    ASSERT_EQ(l.tamanho(), 2u) << escrever_json(l);
    EXPECT_EQ(l[0][1]["frutos"]["n"], Valor(2)) << "as many as such a tree holds";
    EXPECT_EQ(l[1][0].vista(), fid + "|0,0");
    EXPECT_EQ(l[1][1]["v"], Valor(2));
}

TEST_F(LavouraTeste, NoHandsAreTooQuickForTheLand) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string fid = fundar(lia, "Lia", 5, 5);
    // Five stacks of 99 are 495 seeds, enough for 480 plantings even if none comes back. The
    // clones keep the stacks from being one and the same object.
    const Valor mudas = dic({{"id", "SEM_MACA"}, {"qty", 99}});
    conexao(lia)->ch.por("inventory",
                         lista({mudas, mudas.clonar(), mudas.clonar(), mudas.clonar(), mudas.clonar()}));
    for (int i = 0; i < 8 * 60; ++i) {  // eight presses a second, for a minute
        // 125 milliseconds pass between presses.
        demorar(1000 / 8);
        // An empty text means that it was planted. The first refusal ends the test, and the number
        // shows which press it was.
        ASSERT_EQ(erro(lia.pedir("fazenda:plantar", semear(fid, "2,2", "MACA"))), "") << i;
        lia.pedir("fazenda:arrancar", em(fid, "2,2"));
    }
}

// A changed game asks for anything.
TEST_F(LavouraTeste, NonsenseIsRefusedAndChangesNothing) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string fid = fundar(lia, "Lia", 8, 8);
    ASSERT_TRUE(
        lia.pedir("fazenda:soltar", dic({{"item", "PINTO"}, {"id", "A1"}, {"fazenda", fid}}))["ok"].logico());
    // Cloned from the stored record, to be compared after all the requests.
    const Valor antes = guardada(lia.id)["character"]["fazendaSrv"].clonar();
    const char* pedidos[] = {"plantar", "regar",  "colher",    "cortarFruta", "arrancar", "ciclo",
                             "raio",    "soltar", "alimentar", "produto",     "abater"};
    // Wrong types, a huge negative number, half a key, a coordinate beyond the range of 32 bits,
    // and among them two good values, a real key and the farm's id.
    const Valor coisas[] = {Valor(), 7,     -1e300,          true, lista({lista()}), dic({{"a", 1}}), "",
                            "|",     "2,2", "99999999999,0", fid};
    for (const char* p : pedidos)
        for (size_t k = 0; k < std::size(coisas); ++k) {
            // The second value lies three further on, wrapping at the end, so one request mixes
            // different kinds. The farm's id is paired with -1e300, and never with the good key.
            const Valor &a = coisas[k], &b = coisas[(k + 3) % std::size(coisas)];
            const Valor r = lia.pedir(std::string("fazenda:") + p,
                                      dic({{"fazenda", a}, {"key", b}, {"crop", b}, {"item", a}, {"id", b}}));
            // Uprooting where nothing stands may be answered without an error. The record compared
            // at the end shows that it did no harm.
            EXPECT_TRUE(r.tem("erro") || std::string_view(p) == "arrancar") << p << escrever_json(a);
            passar(0.03);  // no faster, or the line is closed
        }
    // Lists are answered even for nonsense, since what is unknown is passed over.
    for (const Valor& a : coisas)
        EXPECT_TRUE(lia.pedir("fazenda:plantas", dic({{"fazendas", a}}))["ok"].logico() &&
                    lia.pedir("fazenda:animais", dic({{"fazendas", a}}))["ok"].logico());
    EXPECT_EQ(guardada(lia.id)["character"]["fazendaSrv"], antes);
    // One of the two chicks was let loose at the start; the other is still in the bag.
    EXPECT_EQ(tem(lia, "PINTO"), 1);
}

// The oldest records have them within his farms.
TEST_F(LavouraTeste, WhatGrewInAnOldRecordGrowsOn) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string fazenda = fundar(lia, "Lia", 62, 4);
    mudar(lia, [](const Valor& ch) {
        // Without fazendaSrv, the old "cells" of the farm are the one place where the plant is
        // recorded.
        ch.tirar("fazendaSrv");
        ch["homes"][0].por("cells", j(R"({"2,4": {"crop": "MILHO", "t": 1, "wet": true}})"));
    });
    // Entering again is what brings the record up to date. The plant then stands under the farm's
    // id and its old tile.
    ASSERT_TRUE(entrar(lia, lia.id)["ok"].logico());
    EXPECT_EQ(lia.ficha["fazendaSrv"]["plantas"][fazenda + "|2,4"]["crop"].vista(), "MILHO");
}
