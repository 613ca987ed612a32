// Names over a crowd.
#include "cena.h"
#include "cliente/atores/letreiro.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/mundo/camera_jogo.h"

namespace {

// Overlapping texts give way by rule: names fade according to closeness to the hero, and floating
// numbers move off a name only while it is visible.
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
    // With the hero at (38, 2), perto is about 2.8 away and longe about 5.4, so perto stays lit.
    auto &longe = nomear(nomes, {43, 0}), &perto = nomear(nomes, {40, 0});
    auto& heroi = nomear(palco.raiz(), {38, 2});
    const auto lidos = [&] {
        Letreiro::acalmar(nomes, heroi, 1);
        return std::array{longe.opacidade, perto.opacidade, heroi.opacidade};
    };
    EXPECT_THAT(lidos(), testing::ElementsAre(0, 1, 0)) << "he knows his own name";
    // Moved 45 apart each way, nothing overlaps, so the same call must restore the faded labels.
    longe.posicao.y = 45, heroi.posicao.y = -45;
    EXPECT_THAT(lidos(), testing::ElementsAre(1, 1, 1));
}

TEST_F(CenaDeTeste, NumerosAbremCaminhoParaNomesQueSeLeem) {
    auto& nomes = palco.raiz().criar<Visual>();
    auto& nome = nomes.criar<Letreiro>();
    nome.linha(0, "Rato-de-Rede", {});
    // Half a height above the name's origin; a number left here unmoved should fail the first
    // check.
    const Vec2 no_nome(0, -nome.altura() / 2);
    const Ret dele = nome.area();
    EXPECT_FALSE(dele.contem(TextoFlutuante::mostrar(nomes, no_nome, "12", BRANCO).posicao));
    nome.opacidade = 0;
    EXPECT_EQ(TextoFlutuante::mostrar(nomes, no_nome, "12", BRANCO).posicao, no_nome);
}

}  // namespace
