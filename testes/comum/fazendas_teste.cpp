// How plots are divided.
#include <numeric>

#include "comum/regras/fazendas/regras_cercado.h"
#include "testes/comum/tabelas.h"

namespace {

using R = RegrasCercado;

// Three kinds of plot: P has no pen blocks, C has blocks of one tile, and G has blocks of two with
// a house and a path. Rectangles are column, row, width, height.
class Cercado : public ::testing::Test {
  protected:
    void SetUp() override {
        tabela("farm", R"({"plots": {"P": {"layout": {}}, "C": {"layout": {"quadras": {"tam": 1}}},
            "G": {"layout": {"quadras": {"tam": 2}, "predios": [{"nome": "Casa", "reserva": [1, 1, 4, 4],
                "terra": [2, 2, 2, 2], "colisao": [2, 2, 1, 1]}], "caminho": [[0, 15, 16, 1]]}}}})");
    }
    static size_t cercadas(const char* tipo, double tamanho, double parte) {
        return R::quadras(tipo, tamanho, parte).size();
    }
};

}  // namespace

TEST_F(Cercado, PensTakeQuartersAndSpareTheHouse) {
    // Size 16 in blocks of 2 makes 64. A quarter is 16, less the block under the house leaves 15;
    // the half and the whole lose the same one.
    EXPECT_EQ(cercadas("G", 16, 0.25), 15u);
    EXPECT_EQ(cercadas("G", 16, 0.5), 31u);
    EXPECT_EQ(cercadas("G", 16, 1), 63u);
    EXPECT_EQ(cercadas("C", 5, 1), 16u) << "the odd row and column stay field";
    // Keys are column,row, and blocks are taken row by row; half of 9 is 4.5, which becomes 5.
    EXPECT_EQ(R::quadras("C", 3, 0.5), (std::vector<std::string>{"0,0", "1,0", "2,0", "0,1", "1,1"}));
    EXPECT_EQ(cercadas("P", 8, 1), 0u);
    EXPECT_FALSE(R::grade("P", 8));
    EXPECT_EQ(R::grade("G", 16)->predio, "Casa");
}

TEST_F(Cercado, AFarmKnowsWhichPartOfItIsPen) {
    // The farm is const, yet writing through its quadras changes what later calls read.
    const Valor fazenda = dic({{"kind", "G"}, {"size", 16}, {"quadras", dic()}});
    EXPECT_EQ(R::parte_atual(fazenda), 0);
    for (const std::string& q : R::quadras("G", 16, 0.5)) fazenda["quadras"].por(q, "cercado");
    EXPECT_EQ(R::parte_atual(fazenda), 0.5);
    // This block lies outside the first half, so the stored set matches no share that can be sold
    // as a whole.
    fazenda["quadras"].por("7,7", "cercado");
    EXPECT_FALSE(R::parte_atual(fazenda));
    EXPECT_EQ(R::nome_da_parte(0.75), "3/4");
    EXPECT_EQ(R::nome_da_parte(0.125), "13%");
}

TEST_F(Cercado, EachTileHasOneUse) {
    // Block 0,0 covers tiles 0 and 1 both ways, so (0,0) is pasture while (1,1) falls in the
    // house's reserve, which wins. Key 99,0 lies off the plot and must not disturb the mask of 16
    // by 16 tiles, stored row by row.
    const Valor fazenda =
        j(R"({"kind": "G", "size": 16, "quadras": {"0,0": "cercado", "1,1": "cercado", "99,0": "cercado"}})");
    const auto m = R::mascara(fazenda);
    ASSERT_EQ(m.size(), 256u);
    const auto uso = [&](int i, int j) { return m[static_cast<size_t>(j * 16 + i)]; };
    EXPECT_EQ(uso(0, 0), R::PASTO);
    EXPECT_EQ(uso(1, 1), R::RESERVADA) << "the house keeps its distance";
    EXPECT_EQ(uso(3, 3), R::TERRA_BATIDA) << "what a house stands on is no pen, whatever was stored";
    EXPECT_EQ(uso(2, 2), R::PAREDE);
    EXPECT_EQ(uso(9, 15), R::CAMINHO);
    EXPECT_EQ(uso(9, 9), R::TERRA_ARADA);
}
