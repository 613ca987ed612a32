// The world around the player, on a map of 12 × 12 chunks of 4 × 4 tiles. In the middle of each chunk stands
// a tree that blocks its tile and closes the one beside it, a flower that does not, and a shopkeeper.
#include "cliente/mundo/mundo.h"

#include <filesystem>
#include <set>

#include "cliente/atores/ator.h"
#include "comum/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"
#include "motor/arquivos/resumo.h"
#include "motor/palco/corpo.h"
#include "motor/valores/json.h"
#include "testes/jogo/cena.h"

namespace {

namespace fs = std::filesystem;

// Writes a small pack into a temporary folder, mounts it, and walks a Mundo over its map to see
// what is loaded, dropped, closed and opened. gravar_mapa makes nine gzipped blocks of 16 chunks;
// abrir creates the world and ir moves its centre and updates it. The tests then look through
// arvore, which finds the prop, and fechado, which asks the walls, since a tree and its wall must
// come and go together. Edited tables and the set of cut trees have to be ready before abrir,
// because chunks are built from them.
constexpr int CH = 4, LADO = 12, BLOCO = 4;
constexpr char ISOLADO = 2;  // free ground that no way leads to

// The middle of tile (1, 1) of the chunk: for chunk (5, 5) that is tile (21, 21).
Vec2 arvore_de(int cx, int cy) { return Vec2(cx * CH + 1.5, cy * CH + 1.5) * TILE; }
std::string oid_de(int cx, int cy) { return "a" + std::to_string(cx) + "_" + std::to_string(cy); }

struct NoMundo : CenaDeTeste {
    std::string pasta;
    std::set<std::string> cortadas;
    // The stage owns the world; this pointer is empty until abrir has run.
    Mundo* mundo = nullptr;

    NoMundo() {
        std::string modelo = (fs::temp_directory_path() / "orvanth-mundo-XXXXXX").string();
        // mkdtemp writes the real name over the six X, so it needs a buffer it may change. A
        // folder of its own keeps tests that run side by side apart.
        pasta = mkdtemp(modelo.data());
        gravar_imagem(Imagem(32, 64, {40, 120, 40, 255}), pasta + "/assets/teste/arvore.png");
        gravar_imagem(Imagem(32, 32, {200, 90, 90, 255}), pasta + "/assets/teste/gente.png");
        gravar_imagem(Imagem(40, 20, {90, 60, 30, 255}), pasta + "/assets/farm/v3/ARV_TOCO_v01.png");
        dados().trocar("assets_catalog", json_ou_nulo(R"({"props": {
            "ARV": {"image": "assets/teste/arvore.png", "category": "arvore", "collide": true, "footprint": [1]},
            "FLO": {"image": "assets/teste/gente.png", "category": "flor"}}})"));
        // GENTE is the one character there is. The chunks also name NINGUEM, who must be passed
        // over: 25 chunks then give 25 people, not 50.
        dados().trocar("characters", json_ou_nulo(R"({"characters": {"GENTE": {"name": "Ana", "anims": {
            "idle": {"image": "assets/teste/gente.png", "frames": 1, "fps": 4}}}}})"));
        gravar_mapa();
        pacote().montar_pasta(pasta);
    }
    ~NoMundo() override { fs::remove_all(pasta); }

    void gravar_mapa() const {
        gravar_arquivo(
            pasta + "/mapa/indice.json",
            R"({"CH": 4, "larguraTiles": 48, "alturaTiles": 48, "pedacosX": 12, "pedacosY": 12, "bloco": 4})");
        std::string paredes(CH * CH, '\0');
        // Rows lie one after another, so CH + 1 is column 1 of row 1, the tree's own tile, and CH
        // is the tile to its left.
        paredes[CH + 1] = 1;
        paredes[CH] = ISOLADO;
        for (int b = 0; b < LADO / BLOCO * (LADO / BLOCO); ++b) {
            // Block 5 has bx 2 and by 1, and so holds the chunks 8 to 11 across and 4 to 7 down.
            const int bx = b % (LADO / BLOCO), by = b / (LADO / BLOCO);
            const Valor pedacos = dic();
            for (int cy = by * BLOCO; cy < (by + 1) * BLOCO; ++cy)
                for (int cx = bx * BLOCO; cx < (bx + 1) * BLOCO; ++cx) {
                    const Vec2 a = arvore_de(cx, cy);
                    pedacos.por(
                        std::to_string(cx) + "," + std::to_string(cy),
                        dic({{"COL", em_base64(paredes)},
                             {"props",
                              lista({dic({{"id", "ARV"}, {"x", a.x}, {"y", a.y}, {"oid", oid_de(cx, cy)}}),
                                     dic({{"id", "FLO"}, {"x", a.x + TILE}, {"y", a.y}, {"oid", "f"}})})},
                             {"npcs", lista({dic({{"cid", "GENTE"}, {"x", a.x}, {"y", a.y + 2 * TILE}}),
                                             dic({{"cid", "NINGUEM"}, {"x", a.x}, {"y", a.y}})})}}));
                }
            gravar_arquivo(
                pasta + "/mapa/pedacos/b_" + std::to_string(bx) + "_" + std::to_string(by) + ".json.gz",
                comprimir_gzip(escrever_json(dic({{"pedacos", pedacos}}))));
        }
    }

    void abrir(double cx, double cy, bool tudo = true) {
        mundo = &palco.raiz().criar<Mundo>();
        // Has to be set before the first update, which already asks it which trees are to stand as
        // stumps.
        mundo->cortado = [this](const std::string& oid) { return cortadas.contains(oid); };
        ir(cx, cy, tudo);
    }
    void ir(double cx, double cy, bool tudo = false) {
        // The centre is put in the middle of the chunk, half a chunk from each border.
        mundo->centro = Vec2(cx + 0.5, cy + 0.5) * CH * TILE;
        mundo->atualizar(tudo);
    }
    Prop* arvore(int cx, int cy) const {
        // A radius of 1 leaves out the flower, which stands a whole tile away. With the chunk gone
        // there is nothing to find, and the answer is null.
        for (Prop* p : mundo->props_perto(arvore_de(cx, cy), 1))
            if (p->pid == "ARV") return p;
        return nullptr;
    }
    bool fechado(int cx, int cy, Vec2 ao_lado = {}) const {
        // Tries a box as large as a walker's feet might be, 14 by 10, a little above the foot of
        // the tree; ao_lado moves it by whole tiles.
        return Muro::bloqueia(Ret::ao_redor(arvore_de(cx, cy) + ao_lado * TILE - Vec2(0, 5), {14, 10}));
    }
};

}  // namespace

TEST_F(NoMundo, ARingMoreThanNeededStays) {
    abrir(5, 5);
    // Two chunks to each side of the centre: 3 to 7 both ways, 5 × 5.
    EXPECT_EQ(mundo->carregados(), 25);
    EXPECT_EQ(mundo->pendentes(), 0);
    EXPECT_EQ(mundo->npcs.size(), 25U);
    const Ref<Prop> na_beira = arvore(3, 5);

    for (int i = 0; i < 6; ++i) ir(5 + i % 2, 5), quadros(10);
    EXPECT_TRUE(na_beira) << "walking to and fro over a border made the chunk anew";
    // From chunk 6 the columns 4 to 8 are needed. Column 3 is one ring further out and stays,
    // which makes 6 × 5.
    EXPECT_EQ(mundo->carregados(), 30);

    // Now 5 to 9 are needed and the spare ring begins at 4, so column 3 has to go.
    ir(7, 5), quadros(20);
    EXPECT_FALSE(na_beira);
    EXPECT_FALSE(arvore(3, 5));
    EXPECT_FALSE(fechado(3, 5)) << "its walls must go with it";
    EXPECT_TRUE(fechado(9, 5));
}

TEST_F(NoMundo, AtTheEdgeThereIsLess) {
    abrir(0, 11);
    // Of the columns -2 to 2 and the rows 9 to 13 the map has three each.
    EXPECT_EQ(mundo->carregados(), 9);
    ir(-20, 3), quadros(20);
    EXPECT_EQ(mundo->carregados(), 0);
    EXPECT_EQ(mundo->npcs.size(), 0U);
}

TEST_F(NoMundo, PeopleComeOnceWhereverOneRuns) {
    abrir(2, 2, false);
    // People wait in a queue of three a frame: many chunks go before their turn has come, and come again.
    for (const int x : {2, 8, 2, 8, 2}) ir(x, 2), quadros(4);
    quadros(60);
    std::set<std::pair<double, double>> lugares;
    for (const NpcRef& n : mundo->npcs) {
        EXPECT_TRUE(n->ator && n->corpo && n->rotulo);
        lugares.emplace(n->dados["x"].real(), n->dados["y"].real());
    }
    // Places in a set count once, so 25 here and 25 in the list below mean that nobody stands
    // there twice.
    EXPECT_EQ(lugares.size(), 25U);
    EXPECT_EQ(mundo->npcs.size(), 25U);
}

TEST_F(NoMundo, LandDrawnForFarmsIsClearedOfTrees) {
    // Land A covers chunk (6, 5) and B covers (5, 5). A comes with the game's table and keeps its
    // tree; B is drawn through map_edits and loses it.
    dados().trocar("farm_areas",
                   json_ou_nulo(R"({"areas": [{"id": "A", "x": 24, "y": 20, "w": 4, "h": 4}]})"));
    dados().trocar(
        "map_edits",
        json_ou_nulo(R"({"geral": [{"t": "fazenda+", "id": "B", "x": 20, "y": 20, "w": 4, "h": 4}]})"));
    abrir(5, 5);
    EXPECT_FALSE(arvore(5, 5));
    EXPECT_FALSE(fechado(5, 5));
    EXPECT_TRUE(arvore(6, 5) && fechado(6, 5)) << "what the game brought along is as it was made";
    dados().trocar("map_edits", dic());
    dados().trocar("farm_areas", dic());
}

TEST_F(NoMundo, WhereATreeWasCutOneMayWalk) {
    cortadas = {oid_de(5, 5)};
    abrir(5, 5);
    // A cut tree remains a prop of the world, merely hidden, so that it can grow again.
    Prop& cortada = *arvore(5, 5);
    EXPECT_FALSE(cortada.visivel);
    EXPECT_TRUE(cortada.toco);
    EXPECT_FALSE(fechado(5, 5));
    EXPECT_TRUE(fechado(5, 6));
    const Vec2 atras_dela(-1, 0);
    // The tile to the left is marked ISOLADO: it is closed while its tree stands and opens with
    // it, as the neighbour (5, 6) shows by contrast.
    EXPECT_FALSE(fechado(5, 5, atras_dela));
    EXPECT_TRUE(fechado(5, 6, atras_dela));

    cortadas.clear();
    mundo->prop_visivel(cortada, true);
    EXPECT_TRUE(cortada.visivel);
    EXPECT_FALSE(cortada.toco);
    EXPECT_TRUE(fechado(5, 5));
    EXPECT_TRUE(fechado(5, 5, atras_dela)) << "one would be shut in there";

    // Whoever works there is not put out of the wood, as long as he can cut his way back.
    for (const bool tem_machado : {true, false}) {
        mundo->pode_cortar = [=](const Prop&) { return tem_machado; };
        mundo->prop_visivel(cortada, false);
        // The centre must be on the tile before the tree comes back, since that is the moment when
        // it is decided whether the tile closes. With an axe it stays open and beira_da_mata has
        // no answer; without one it closes and there is a place to be put out to.
        mundo->centro = arvore_de(5, 5) + atras_dela * TILE;
        mundo->prop_visivel(cortada, true);
        EXPECT_TRUE(fechado(5, 5));
        EXPECT_EQ(fechado(5, 5, atras_dela), !tem_machado);
        EXPECT_EQ(mundo->beira_da_mata(mundo->centro).has_value(), !tem_machado);
    }

    // A flower blocks nothing, picked or not, and leaves no stump.
    for (Prop* p : mundo->props_perto(arvore_de(5, 5), 2 * TILE))
        if (p->pid == "FLO") {
            mundo->prop_visivel(*p, false);
            EXPECT_FALSE(p->toco);
        }
    // The flower was hidden one tile from the tree, and that must not open the tree's wall.
    EXPECT_TRUE(fechado(5, 5));
}
