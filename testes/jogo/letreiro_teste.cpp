// Names over a crowd.
#include "cena.h"
#include "cliente/atores/letreiro.h"
#include "cliente/mundo/camera_jogo.h"

namespace {

TEST_F(CenaDeTeste, NomesQueSeCobremDaoLugarAoMaisPerto) {
    auto& camera = palco.raiz().criar<CameraJogo>();
    camera.tornar_atual();
    auto& nomes = palco.raiz().criar<Visual>();
    const auto nomear = [](No& em, Vec2 onde) -> Letreiro& {
        auto& l = em.criar<Letreiro>();
        l.linha(0, "Lia", {});
        l.posicao = onde;
        return l;
    };
    auto &longe = nomear(nomes, {43, 0}), &perto = nomear(nomes, {40, 0});
    auto& heroi = nomear(palco.raiz(), {38, 2});
    const auto lidos = [&] {
        Letreiro::acalmar(nomes, heroi, 1);
        return std::array{longe.opacidade, perto.opacidade, heroi.opacidade};
    };
    EXPECT_THAT(lidos(), testing::ElementsAre(0, 1, 0)) << "he knows his own name";
    longe.posicao.y = 45, heroi.posicao.y = -45;
    EXPECT_THAT(lidos(), testing::ElementsAre(1, 1, 1));
}

}  // namespace
