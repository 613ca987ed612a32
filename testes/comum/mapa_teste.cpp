// The ground of the world, on a map of three chunks of 2 × 2 tiles in two blocks.
#include "comum/mapa.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "comum/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"

namespace {

namespace fs = std::filesystem;

// Packs small numbers as raw bytes in base64, the form in which the chunk files below carry their
// grids. The cast keeps the bit pattern, so 255 becomes the byte 0xFF.
std::string bytes(std::initializer_list<int> v) {
    std::string s;
    for (const int b : v) s += static_cast<char>(b);
    return em_base64(s);
}

// Writes a tiny map into a directory of its own and mounts it before the test body runs. Google
// Test builds a new fixture for each test, so no test sees another's files.
class MapaPequeno : public ::testing::Test {
  protected:
    MapaPequeno() {
        // mkdtemp overwrites the six X in place, hence a string that can be changed and a pointer
        // to its own buffer.
        std::string modelo = (fs::temp_directory_path() / "orvanth-mapa-XXXXXX").string();
        pasta = mkdtemp(modelo.data());
        // 5 × 3 tiles: the chunks reach one tile beyond both edges. The block of chunk 2,0 has no file.
        gravar_arquivo(pasta + "/mapa/indice.json", R"({"CH": 2, "larguraTiles": 5, "alturaTiles": 3,
            "pedacosX": 3, "pedacosY": 2, "bloco": 2, "offsets": {"campo": 1}})");
        // Grids run row by row: index 1 is tile 1,0 and index 2 is tile 0,1. So COL puts a wall at
        // 1,0 and BCOL 0 puts water at 0,1, where pk also picks the second pack, "praia". In sp,
        // rg picks a name from gl: tile 0,0 gets the empty one, the other three REG_A.
        const Valor cheio = dic({{"G", bytes({1, 0, 0, 0, 0, 1, 0, 0, 255, 255, 255, 255, 0, 0, 0, 0})},
                                 {"COL", bytes({0, 1, 0, 0})},
                                 {"BCOL", bytes({1, 1, 0, 1})},
                                 {"V", bytes({1, 1, 1, 0, 1, 1})},
                                 {"nomob", bytes({0, 0, 0, 1})},
                                 {"packs", lista({"campo", "praia"})},
                                 {"pk", bytes({0, 0, 1, 0})},
                                 {"props", lista({dic({{"id", "arvore"}, {"x", 9}})})},
                                 {"sp", dic({{"cid", 3},
                                             {"land", bytes({0, 0, 3, 0})},
                                             {"gl", lista({"", "REG_A"})},
                                             {"rg", bytes({0, 1, 1, 1})},
                                             {"rl", lista({"REG_B"})},
                                             {"f4", bytes({0, 0, 0, 1})}})}});
        // Water everywhere, also below the map's edge. At 2,2 somebody's boat lies.
        const Valor mar = dic({{"COL", bytes({1, 1, 1, 1})},
                               {"BCOL", bytes({2, 0, 0, 0})},
                               {"V", bytes({0, 0, 0, 0, 0, 0})},
                               {"packs", lista({"praia"})}});
        // Chunks are keyed by their own column and row. With two chunks to a block side, this
        // block could also hold 1,0 and 0,1; both are left out so that a gap inside an existing
        // file is tested too.
        const Valor bloco = dic({{"pedacos", dic({{"0,0", cheio}, {"1,1", mar}})}});
        gravar_arquivo(pasta + "/mapa/pedacos/b_0_0.json.gz", comprimir_gzip(escrever_json(bloco)));
        pacote().montar_pasta(pasta);
    }
    ~MapaPequeno() override { fs::remove_all(pasta); }

    std::string pasta;
};

}  // namespace

TEST_F(MapaPequeno, AnswersForEveryPoint) {
    struct Caso {
        const char* onde;
        double x, y;  // in tiles
        bool bloqueado, agua, mar;
        const char *regiao, *recursos, *terra;
        bool fazenda;
    };
    // The points are turned into tiles by rounding down: 1.99 is still tile 1, and -0.01 must
    // become -1, since cutting off the fraction would give tile 0 and let it pass as grass. The
    // huge number and NaN fit no integer, so they have to be turned away before any conversion.
    const Caso casos[] = {
        {"grass", 0.5, 0.5, false, false, false, "", "REG_B", "campo", false},
        {"wall", 1.99, 0, true, false, false, "REG_A", "REG_B", "campo", false},
        {"open water", 0, 1.5, false, true, true, "REG_A", "REG_B", "praia", false},
        {"near a farm", 1, 1, false, false, false, "REG_A", "REG_B", "campo", true},
        {"left of the map", -0.01, 0, true, false, false, "", "", "", false},
        {"a chunk that the block leaves out", 2, 0, true, false, false, "", "", "", false},
        {"under a moored boat", 2, 2, true, true, true, "", "", "praia", false},
        {"a chunk without regions", 3, 2, true, true, true, "", "", "praia", false},
        {"a block without a file", 4, 0, true, false, false, "", "", "", false},
        {"below the edge, but in a chunk", 3, 3, true, true, false, "", "", "", false},
        {"far away", 1e300, 0, true, false, false, "", "", "", false},
        {"nowhere", std::nan(""), 0, true, false, false, "", "", "", false},
    };
    // Both uses of the map have to give the same answers, otherwise drawing and rules would
    // disagree about the same ground.
    for (const auto uso : {Mapa::Uso::DESENHO, Mapa::Uso::REGRAS}) {
        Mapa m(uso);
        ASSERT_TRUE(m.pronto());
        for (const Caso& c : casos) {
            SCOPED_TRACE(c.onde);
            const double x = c.x * TILE, y = c.y * TILE;
            EXPECT_EQ(m.bloqueado(x, y), c.bloqueado);
            EXPECT_EQ(m.agua(x, y), c.agua);
            EXPECT_EQ(m.agua_aberta(x, y), c.mar);
            // Only the moored boat tells the two kinds of water apart. The std::string makes this
            // a comparison of text, not of pointers.
            EXPECT_EQ(m.agua_vazia(x, y), c.mar && c.onde != std::string("under a moored boat"));
            EXPECT_EQ(m.regiao_em(x, y), c.regiao);
            // With true the name comes from the list rl, not gl. The chunk gives no index grid for
            // it, and REG_B holds on its four tiles.
            EXPECT_EQ(m.regiao_em(x, y, true), c.recursos);
            EXPECT_EQ(m.pack_em(x, y), c.terra);
            EXPECT_EQ(m.perto_fazenda(x, y), c.fazenda);
        }
    }
}

TEST_F(MapaPequeno, KnowsWhatIsFreeForADoor) {
    Mapa m;
    EXPECT_TRUE(m.livre(0, 0, 0));
    // The third argument widens the area that must be free: 1 around tile 0,0 already reaches
    // column -1.
    EXPECT_FALSE(m.livre(0, 0, 1)) << "beyond the edge";
    EXPECT_FALSE(m.livre(1, 0, 0)) << "a wall";
    EXPECT_FALSE(m.livre(1, 1, 0)) << "no place for doors";
    EXPECT_FALSE(m.livre(0, 1, 0)) << "water";
    // The fourth argument turns the question round: now water is wanted, and the grass that was
    // free above is refused.
    EXPECT_TRUE(m.livre(0, 1, 0, true));
    EXPECT_FALSE(m.livre(0, 0, 0, true));
}

TEST_F(MapaPequeno, GivesWholeChunksAlsoWhenReadAhead) {
    Mapa m;
    m.pre_carregar(0, 0);
    // Reading ahead off the map must do no harm, as column -1 does not exist.
    m.pre_carregar(-1, 7);
    m.recolher();
    const auto p = m.pedaco(0, 0);
    ASSERT_TRUE(p);
    // Four bytes make one number, the lowest first: 0, 1, 0, 0 is 256, and four times 255 is -1.
    // The land grid does the same with two bytes.
    EXPECT_EQ(p->G, (std::vector<int32_t>{1, 256, -1, 0}));
    EXPECT_EQ(p->sp.land, (std::vector<uint16_t>{0, 3}));
    EXPECT_EQ(p->sp.cid, 3);
    EXPECT_EQ(p->props[0]["id"], Valor("arvore"));
    EXPECT_EQ(m.pedaco(1, 1)->x0, 2);
    EXPECT_FALSE(m.pedaco(1, 0));
    // The index promises chunk columns 0 to 2, so 3 lies outside, while 1,0 above is inside but
    // absent from its block.
    EXPECT_FALSE(m.pedaco(3, 0));
    EXPECT_FALSE(Mapa(Mapa::Uso::DESENHO, "nada").pronto());
}
