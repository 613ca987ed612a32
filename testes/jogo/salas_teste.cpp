// Rooms behind doors: who is where, how one comes out again, what administrators change in them.
#include "cena.h"
#include "cliente/atores/ator.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/interiores/passeio.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "motor/valores/json.h"

namespace {

// One player, p1, stands before a door at PORTA with three rooms to go into. The house and sotao
// link to each other, and cela is marked as a cell. Tiles are 32 wide, so the right wall of the
// house, column 4, begins at x 128.
struct Predios : CenaDeTeste {
    Jogo& jogo = palco.raiz().criar<Jogo>();
    static constexpr Vec2 PORTA{333, 659};

    Predios() {
        dados().trocar("map_edits", dic());
        dados().trocar("assets_catalog", dic());
        dados().trocar("characters",
                       *ler_json(R"({"characters": {"DONA": {"name": "Berê"}, "RATO": {"frame": 32}}})"));
        dados().trocar("interiors", *ler_json(R"({"rooms": {
            "casa-azul 1": {"type": "mapa", "w": 5, "h": 4, "name": "Casa",
                "solid": ["#####", "#...#", "#...#", "##.##"],
                "sprites": [{"ref": "dona", "cid": "DONA", "x": 60, "y": 60}],
                "links": [{"x": 112, "y": 60, "label": "Subir", "to": "sotao"}],
                "spawn": {"x": 80, "y": 90}, "exit": {"x0": 64, "x1": 96, "y": 110}},
            "sotao": {"type": "mapa", "w": 5, "h": 4, "spawn": {"x": 40, "y": 40},
                "links": [{"x": 100, "y": 70, "label": "Descer", "to": "casa-azul 1"}]},
            "cela": {"type": "mapa", "cela": true, "w": 5, "h": 4}}})"));
        estado().character = dic({{"hp", 50}, {"mana", 5}, {"level", 1}});
        jogo.jid = "p1";
        jogo.iniciar("CHR", PORTA);
        jogo.criar<Hud>(jogo);
        quadros(2);
    }
    // The game is released and one more frame runs while the stage still exists: the base class is
    // destroyed only after this body.
    ~Predios() override {
        jogo.liberar();
        palco.quadro(QUADRO);
    }
    Interacao& i() { return *jogo.interacao; }
    // Makes the door by hand instead of walking up to one. Its x and y are where he stands again
    // when he comes out.
    bool entrar(const char* sala) {
        return i().entrar(dic({{"room", sala}, {"label", "Casa"}, {"x", PORTA.x}, {"y", PORTA.y}}));
    }
    Vec2 eu() { return jogo.jogador->posicao; }
};

}  // namespace

TEST_F(Predios, OneGoesInMeetsOthersAndComesOutAtTheDoor) {
    EXPECT_FALSE(entrar("nenhuma"));
    ASSERT_TRUE(entrar("casa-azul 1"));
    EXPECT_FALSE(entrar("sotao")) << "he is inside already";
    // Letters and digits stay, the hyphen and the space go. The door in tiles follows, rounded:
    // 333 / 32 = 10.4 gives 10 and 659 / 32 = 20.6 gives 21.
    EXPECT_EQ(jogo.cena().mapa, "int:casaazul1_10_21") << "houses alike are told apart by their doors";
    EXPECT_EQ(eu(), Vec2(80, 90));
    // Inside he has room coordinates, while his place in the world stays at the door.
    EXPECT_EQ(jogo.no_mundo(), PORTA);

    rede().mensagem.emitir("jog+", dic({{"id", "p2"}, {"nome", "Bento"}}));
    // The first message introduces p2, this one says where he is: each row begins with the id, x
    // and y.
    rede().mensagem.emitir("vis",
                           dic({{"j", lista({lista({"p2", 70, 50, "down", "idle", 0, 0, 50, 100, 0, 0})})}}));
    quadros(2);
    ASSERT_TRUE(jogo.outros->ator("p2"));
    // He hangs below the room's own pieces, not in the world outside, and is gone once the room is
    // left.
    EXPECT_EQ(jogo.outros->ator("p2")->pai(), i().sala->pecas);

    tecla(Tecla::D, true), segundos(3), tecla(Tecla::D, false);
    EXPECT_LT(eu().x, 128) << "walls hold";
    jogo.jogador->posicao = {80, 90};
    // The gap in the bottom row is column 2, x 64 to 96, the same span as the exit. He is put back
    // to x 80 so that he walks through it, and crossing y 110 takes him out without a call to
    // sair.
    tecla(Tecla::S, true), segundos(2), tecla(Tecla::S, false);
    EXPECT_FALSE(i().sala);
    EXPECT_NEAR(eu().x, PORTA.x, 1);
    EXPECT_EQ(jogo.cena().mapa, "mundo");
    EXPECT_FALSE(jogo.outros->ator("p2"));
}

TEST_F(Predios, StairsLeadUpAndDownAndFUsesWhatIsNearest) {
    ASSERT_TRUE(entrar("casa-azul 1"));
    // The stair is 2 away and the woman at 60, 60 more than 50, so the stair wins.
    jogo.jogador->posicao = {112, 62};
    i().interagir();
    EXPECT_EQ(i().sala->chave, "sotao");
    // He arrives at the link of sotao that names the room he came from, not at its spawn of 40,
    // 40.
    EXPECT_EQ(eu(), Vec2(100, 70)) << "on the stair that leads back";
    i().interagir();
    EXPECT_EQ(eu(), Vec2(112, 60));
    jogo.jogador->posicao = {60, 70};
    i().interagir();
    EXPECT_TRUE(jogo.hud()->conversa->aberto());
    // The door is remembered through both changes of room.
    EXPECT_TRUE(i().sair());
    EXPECT_EQ(eu(), PORTA);
}

TEST_F(Predios, ACellHoldsUntilTheSentenceEnds) {
    // A minute ahead, much longer than the test takes. The sentence does not keep him from going
    // in, only from coming out, and sair(true) overrides it.
    estado().character.por("jailedUntil", JS::agora() + 60'000);
    ASSERT_TRUE(entrar("cela"));
    EXPECT_EQ(jogo.cena().mapa, "int:cela") << "prisoners share it";
    EXPECT_FALSE(i().sair());
    EXPECT_TRUE(i().sala);
    EXPECT_TRUE(i().sair(true));
    EXPECT_EQ(eu(), PORTA);
}

TEST_F(Predios, WhoHasAQuestForHimComesFirst) {
    dados().trocar("quests", *ler_json(R"({"npcs": {"lia": {"nome": "Lia"}}, "quests": [
        {"id": "a1", "nome": "Ratos", "npc": "lia", "etapas": [{"objetivos": [{"t": "falar"}]}]}]})"));
    const auto por = [&](const char* nome, double longe, const Valor& mais) {
        const auto n = std::make_shared<NpcMapa>();
        n->dados = dic({{"label", nome}, {"x", PORTA.x + longe}, {"y", PORTA.y}});
        n->dados.fundir(mais);
        jogo.mundo->npcs.push_back(n);
    };
    // Enfeite is nearest but mere decoration, and Rui at 97 is not listed either. Lia at 90 comes
    // before Bento at 20 because of her quest.
    por("Bento", 20, dic()), por("Enfeite", 5, dic({{"decor", true}}));
    por("Lia", 90, dic({{"quest", "lia"}})), por("Rui", 97, dic());
    std::vector<std::string> nomes;
    for (const NpcRef& n : i().npcs_perto()) nomes.push_back(n->dados["label"].texto());
    EXPECT_THAT(nomes, testing::ElementsAre("Lia", "Bento"));
    EXPECT_EQ(ofertas(jogo)[0].texto, "Falar com Lia (F)");
    // These were put into the world by hand, and are taken out before the teardown runs its last
    // frame.
    jogo.mundo->npcs.clear();
}

TEST_F(Predios, ATapChoosesWhoMayBeStruck) {
    const Vec2 ali = PORTA - Vec2(0, 60);
    const Alvo m =
        jogo.monstros->criar(dic({{"name", "Rato"}, {"level", 1}, {"hp", 10}}), ali, false, "RATO");
    quadros(3);
    // Presses and lets go at one spot on the screen, 10 above the feet, with ms between. How long
    // it was held decides whether it counts as a tap: 600 does not, 50 does.
    const auto tocar = [&](double ms) {
        const Vec2 onde = palco.para_tela(ali - Vec2(0, 10));
        palco.enviar(Evento::do_botao(onde, true));
        segundos(ms / 1000);
        palco.enviar(Evento::do_botao(onde, false));
        quadros(1);
    };
    tocar(600);
    EXPECT_FALSE(jogo.monstros->selecionado) << "held: no tap";
    rede().mensagem.emitir("jog+", dic({{"id", "p2"}, {"nome", "Bento"}, {"skin", "RATO"}}));
    // p2 now stands exactly where the monster is, so the next tap meets both.
    rede().mensagem.emitir(
        "vis", dic({{"j", lista({lista({"p2", ali.x, ali.y, "down", "idle", 0, 0, 50, 100, 0, 0})})}}));
    quadros(3);
    tocar(50);
    EXPECT_TRUE(jogo.monstros->selecionado == m) << "a friend is not in the way";
    // Position and goal are moved together, so that it has no way left to walk back. Now p2 is
    // alone under the finger, and the tap takes him as the target.
    m->pos = m->alvo_pos = ali + Vec2(200, 0);
    tocar(50);
    EXPECT_EQ(jogo.pvp->alvo, "p2");
    EXPECT_FALSE(jogo.monstros->selecionado) << "one at a time";
}

TEST_F(Predios, EditsTakeTheWallsOfAThingAlong) {
    dados().trocar("assets_catalog", *ler_json(R"({"props": {"MESA": {"width": 200, "collide": true}}})"));
    // Both blocks cover the same ground, but only the second names an owner. The first counts as
    // belonging to the table standing there, which is s0, the sprite with index 0.
    const Valor base = *ler_json(R"({"type": "mapa", "solid": ["...", "..."],
        "sprites": [{"prop": "MESA", "x": 50, "y": 50}], "blocks": [[40, 40, 60, 50], [40, 40, 60, 50, "outra"]]})");
    const auto com = [&](const char* edicoes) { return Sala::aplicar_edicoes(base, *ler_json(edicoes)); };
    // The table goes 10 right and 5 down, and its block with it, from 40, 40, 60, 50 to 50, 45,
    // 70, 55. From then on the block carries the name s0, by which a later deletion finds it.
    EXPECT_EQ(com(R"([{"t": "mov", "ref": "s0", "x": 60, "y": 55}])")["blocks"],
              *ler_json(R"([[50, 45, 70, 55, "s0"], [40, 40, 60, 50, "outra"]])"));
    EXPECT_EQ(com(R"([{"t": "mov", "ref": "s0", "x": 60, "y": 55}, {"t": "del", "ref": "s0"}])")["blocks"],
              *ler_json(R"([[40, 40, 60, 50, "outra"]])"));
    const Valor mais = com(R"([{"t": "add", "prop": "MESA", "x": 100, "y": 90, "oid": "e1"},
                               {"t": "add", "prop": "NADA", "x": 1, "y": 1, "oid": "e2"}])");
    // The one from before and e1: a prop that the catalogue does not know is not added.
    EXPECT_EQ(mais["sprites"].tamanho(), 2U);
    // The new block comes after the two old ones. It is centred on x 100, 96 wide, and ends at the
    // table's y of 90.
    EXPECT_EQ(mais["blocks"][2], *ler_json(R"([52, 78, 148, 90, "e1"])"));
    // i is the column and j the row. Tile 1, 1 spans 32 to 64 both ways and so holds both blocks;
    // setting it free removes them, whoever owns them.
    const Valor aberta =
        com(R"([{"t": "coll", "i": 1, "j": 0, "v": 1}, {"t": "coll", "i": 1, "j": 1, "v": 0}])");
    EXPECT_EQ(aberta["solid"], *ler_json(R"([".#.", "..."])"));
    EXPECT_EQ(aberta["blocks"].tamanho(), 0U) << "free floor has no furniture walls";
    EXPECT_EQ(base["blocks"].tamanho(), 2U) << "the shipped room stays as it is";
}

TEST(Passeio, TheShortestWayGoesRoundWalls) {
    using Casa = Passeio::Casa;
    // Three by three tiles, with the middle column walled except at the bottom, so every way
    // across leads through 1, 2.
    const auto livre = [](Casa c) {
        return c.i >= 0 && c.i < 3 && c.j >= 0 && c.j < 3 && !(c.i == 1 && c.j < 2);
    };
    // Two down, two across and two up make 6: the start is not counted.
    EXPECT_EQ(Passeio::caminho({0, 0}, {2, 0}, livre)->size(), 6U);
    // Being there already gives an empty way, while a goal inside a wall gives no way at all.
    EXPECT_TRUE(Passeio::caminho({0, 0}, {0, 0}, livre)->empty());
    EXPECT_FALSE(Passeio::caminho({0, 0}, {1, 0}, livre));
}
