/*
 * Guards how persons and monsters are drawn: by a fingerprint of their pixels, by words that a
 * recipe must refuse, by outlines and frame edges, and by the seat on a mount. The tests share one
 * wardrobe and one set of poses, each loaded on first use. Both are found by relative paths, so
 * the tests must be started from the folder that holds `ferramentas`.
 */
#include <gtest/gtest.h>

#include "ferramentas/arte_figuras/desenho/pessoa.h"
#include "ferramentas/arte_figuras/monstros/monstro.h"

namespace {

const GuardaRoupa& roupas() {
    static const GuardaRoupa guarda("ferramentas/arte_figuras/dados");
    return guarda;
}

const Poses& poses() {
    static const Poses todas("ferramentas/arte_figuras/dados/poses.txt");
    return todas;
}

// Folds each pixel into `h` row by row, four bytes at a time. A pixel with alpha 0 counts as four
// zeros whatever colour lies beneath, so invisible differences do not matter. Handing in the
// previous result chains several pictures into one number, which then depends on their order too.
uint64_t impressao(const Imagem& imagem, uint64_t h = 1469598103934665603U) {
    for (int y = 0; y < imagem.altura(); ++y)
        for (int x = 0; x < imagem.largura(); ++x) {
            const Cor8 c = imagem.em(x, y);
            for (uint8_t b : {c.a, c.a ? c.r : uint8_t{0}, c.a ? c.g : uint8_t{0}, c.a ? c.b : uint8_t{0}})
                h = (h ^ b) * 1099511628211U;
        }
    return h;
}

constexpr const char* LADINO =
    "skinB spiky:ink bold:gold leather:wood:ink:gold sleeve:ink pants:ink boots:wood dagger dagger band:rose";

// The art must come out the same on every machine. After a change of style that is meant, take over the new
// numbers from the failure.
TEST(Desenho, IgualEmTodaMaquina) {
    const Receita ladino(LADINO, roupas());
    uint64_t h = 0;
    for (const Animacao& a : animacoes())
        for (int q = 0; q < a.quadros; ++q)
            h = impressao(desenhar_pessoa(roupas(), ladino, Lado::Esquerda,
                                          poses().de(a.nome, Lado::Esquerda, q, ladino))
                              .revelar(),
                          h);
    EXPECT_EQ(h, 12046091631474264097U);

    // Starts afresh, so the monsters have a number of their own and a change to the persons alone
    // fails only the check above.
    h = 0;
    for (const char* familia : {"ORC", "ARANHA", "PLANTA", "GOLEM"})
        h = impressao(desenhar_monstro(roupas(), familia_de(familia), {}, Lado::Baixo).revelar(), h);
    EXPECT_EQ(h, 9470444935657586509U);
}

TEST(Desenho, PalavraDesconhecidaNaoPassa) {
    // One unknown word is enough to refuse the whole recipe, even next to a word like skinA that
    // other recipes here use.
    EXPECT_THROW(Receita("skinA chapeu_que_nao_ha", roupas()), std::invalid_argument);
    EXPECT_THROW(Aparencia("2 pele:azul", roupas()), std::invalid_argument);
}

// Light always comes from the upper left, so the right side is the left one mirrored except for the shades.
TEST(Desenho, DireitaEEsquerdaTemOMesmoContorno) {
    const Receita ladino(LADINO, roupas());
    // Mirrored first, so that the same x and y mean the same spot of the body in both layers.
    const Camada esquerda = desenhar_pessoa(roupas(), ladino, Lado::Esquerda).camada.espelhada();
    const Camada direita = desenhar_pessoa(roupas(), ladino, Lado::Direita).camada;
    int tons_diferentes = 0;
    for (int y = 0; y < direita.lado(); ++y) {
        for (int x = 0; x < direita.lado(); ++x) {
            // The ramp must agree at every point, empty ones included; the tone may differ and is
            // only counted. Stopping at the first mismatch names one spot instead of flooding the
            // output.
            ASSERT_EQ(direita.em(x, y).rampa, esquerda.em(x, y).rampa) << x << "," << y;
            tons_diferentes += direita.em(x, y).tom != esquerda.em(x, y).tom;
        }
    }
    // Without this, a right side that was merely the left one flipped would pass, with its light
    // from the wrong side.
    EXPECT_GT(tons_diferentes, 0);
}

// Nothing may be cut off by the frame, whatever a hero swings.
TEST(Desenho, HeroiCabeNoQuadro) {
    const Receita gigante("tall skinA wizard:violet greatsword pants:ink", roupas());
    for (const Animacao& a : animacoes()) {
        for (int q = 0; q < a.quadros; ++q) {
            const Imagem i =
                desenhar_pessoa(roupas(), gigante, Lado::Cima, poses().de(a.nome, Lado::Cima, q, gigante))
                    .revelar();
            // One `k` walks all four edges at once, which counts on a picture as high as it is
            // wide. The alphas are added as int, so four times 255 gives 1020 and cannot wrap
            // round to 0.
            for (int k = 0; k < i.largura(); ++k)
                ASSERT_EQ(
                    i.em(k, 0).a + i.em(0, k).a + i.em(k, i.altura() - 1).a + i.em(i.largura() - 1, k).a, 0)
                    << a.nome << " " << q;
        }
    }
}

// The lords strike far and wide.
TEST(Desenho, ChefeCabeNoQuadro) {
    for (const char* chefe : {"ENGASGO", "SALGROSSO", "MELADA", "SEMFOLEGO", "VAZANTE", "VENTANIA", "NEVASCA",
                              "USURA", "SENTINELA", "MORVATH"}) {
        for (Lado lado : {Lado::Baixo, Lado::Esquerda, Lado::Cima}) {
            const Camada golpe = animar_monstro(roupas(), familia_de(chefe), {}, lado, "attack", 2);
            // `fim` is the last index and not the size: a layer with side 64 is walked from 0 to
            // 63 along each edge.
            for (int k = 0, fim = golpe.lado() - 1; k <= fim; ++k)
                ASSERT_FALSE(golpe.cheio(k, 0) || golpe.cheio(0, k) || golpe.cheio(k, fim) ||
                             golpe.cheio(fim, k))
                    << chefe << " " << nome_do_lado(lado);
        }
    }
}

// A seat or an eye that wanders off would tear rider and horse apart.
TEST(Desenho, QuemCarregaTemAssentoSobreOLombo) {
    const Familia cavalo = familia_de("CAVALO");
    for (Lado lado : {Lado::Baixo, Lado::Esquerda, Lado::Direita, Lado::Cima}) {
        const auto assento = assento_de(roupas(), cavalo, {}, lado);
        // Must stop the test on failure, because the seat is dereferenced in the next line.
        ASSERT_TRUE(assento);
        // Two pixels below the seat there has to be body, in each of the four views; a seat
        // floating over the back fails here.
        EXPECT_TRUE(desenhar_monstro(roupas(), cavalo, {}, lado).cheio(assento->x, assento->y + 2));
    }
    EXPECT_FALSE(assento_de(roupas(), familia_de("RATO"), {}, Lado::Baixo));
}

}  // namespace
