// Names over a crowd.
#include "cena.h"
#include "cliente/atores/letreiro.h"
#include "cliente/mundo/camera_jogo.h"

namespace {

TEST_F(Cena, nomes_que_se_cobrem_dao_lugar_ao_mais_perto) {
    auto& camera = palco.raiz().criar<CameraJogo>();
    camera.tornar_atual();
    auto& nomes = palco.raiz().criar<Visual>();
    const auto nomear = [&](Vec2 onde) -> Letreiro& {
        auto& l = nomes.criar<Letreiro>();
        l.linha(0, "Lia", {});
        l.posicao = onde;
        return l;
    };
    auto &longe = nomear({43, 0}), &perto = nomear({40, 0}), &sozinho = nomear({40, 90});
    Letreiro::acalmar(nomes, {}, 1);
    EXPECT_THAT((std::array{longe.opacidade, perto.opacidade, sozinho.opacidade}),
                testing::ElementsAre(0, 1, 1));
    longe.posicao.y = 45;
    Letreiro::acalmar(nomes, {}, 1);
    EXPECT_EQ(longe.opacidade, 1);
}

}  // namespace
