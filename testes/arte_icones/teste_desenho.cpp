// The pictures are the game's look: a change of the canvas or of a recipe shows here before players see it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/arte_icones/desenho/emblemas.h"
#include "ferramentas/arte_icones/desenho/itens.h"

using namespace icones;

namespace {

// Adds up whole canvases into one number. Each << goes on from the last, so order counts, and a
// single changed colour is meant to change the result.
class Impressao {
  public:
    Impressao& operator<<(const Tela& t) {
        // The size goes in before the colours; otherwise 2 by 3 and 3 by 2 with the same run of
        // colours would give the same number.
        somar(t.largura());
        somar(t.altura());
        for (const Cor c : t.cores()) somar(c);
        return *this;
    }
    uint32_t valor() const { return h_; }

  private:
    // The added one makes a 0 enter as 1 and a -1 as 0. The product wraps at 32 bits, which is
    // well defined for unsigned numbers.
    void somar(int v) { h_ = (h_ ^ static_cast<uint32_t>(v + 1)) * 16777619U; }
    uint32_t h_ = 2166136261U;
};

// Draws each line, crops it and sums the cropped frames, so a change in the cropping shows up as
// well.
uint32_t de_efeitos(std::initializer_list<std::string_view> linhas) {
    Impressao p;
    for (const std::string_view linha : linhas) {
        Sequencia s = efeito(linha);
        for (const Quadro& q : recortar(s)) p << q;
    }
    return p.valor();
}

}  // namespace

TEST(Desenho, CadaFamiliaMantemSuaForma) {
    // Weapons, clothes and scene are summed apart, so that a failure tells which family changed.
    Impressao armas, trajes_;
    for (size_t i = 0; i < 6; ++i)
        for (const auto f :
             {espada, adaga, machado, martelo, lanca, arco, besta, cajado, varinha, grimorio, escudo})
            armas << f(ligas()[i]);
    for (const Traje& t : trajes())
        for (const auto f : {elmo, peito, luvas, pernas, botas, capa}) trajes_ << f(t);
    Impressao cena;
    cena << palco() << bandeira(Povo::ZAVIVU) << bandeira(Povo::REREZ);
    EXPECT_EQ(armas.valor(), 1898003220U);
    EXPECT_EQ(trajes_.valor(), 125766547U);
    EXPECT_EQ(cena.valor(), 3654551791U);
    EXPECT_EQ(de_efeitos({"corte aco 7 22 giro=3.3 largura=0.62", "explosao fogo 10 20", "cristais gelo 9 20",
                          "raio raio 7 56", "circulo_magico arcano 9 32 gira=0.13"}),
              364441601U);
}

TEST(Composicao, LinhasQueNaoSePodeDesenharDizemPorQue) {
    using testing::HasSubstr;
    // Gives the text of the exception, or "" if none came, in which case the HasSubstr checks
    // below fail. The return type is spelled out because what() belongs to the exception: the text
    // must be copied before that is gone.
    const auto motivo = [](auto f) -> std::string {
        try {
            f();
        } catch (const std::exception& e) {
            return e.what();
        }
        return "";
    };
    EXPECT_THAT(motivo([] { compor("espadinha aco"); }), HasSubstr("espadinha"));
    EXPECT_THAT(motivo([] { compor("gema azul"); }), HasSubstr("azul"));
    EXPECT_THAT(motivo([] { compor("fx 9 corte aco 7 22"); }), HasSubstr("no frame 9"));
    EXPECT_THAT(motivo([] { efeito("corte aco 7"); }), HasSubstr("corte aco 7"));
    EXPECT_THAT(motivo([] { efeito("corte aco 7 22 giro=muito"); }), HasSubstr("giro=muito"));
    EXPECT_THAT(motivo([] { icone_de_habilidade("fogueira golpe | sinal chama"); }), HasSubstr("school"));
}

TEST(Composicao, EfeitosSeJuntamPeloPonto) {
    const Sequencia raio = efeito("impacto luz 4 8 raios=6"),
                    junto = efeito("anel_chao luz 6 20 + impacto luz 4 8 raios=6");
    // Played together with "+", 4 and 6 frames last as long as the longer one: 6.
    ASSERT_EQ(junto.size(), 6U);
    // The middle of the flash lies on the effect's point, whatever is played with it.
    EXPECT_EQ(raio[0].em(static_cast<int>(raio[0].ponto().x), static_cast<int>(raio[0].ponto().y)),
              junto[0].em(static_cast<int>(junto[0].ponto().x), static_cast<int>(junto[0].ponto().y)));
    // With ">" one follows the other, so 4 and 6 frames make 10.
    EXPECT_EQ(efeito("impacto luz 4 8 > anel_chao luz 6 20").size(), 10U);
    // Cuts a piece out of 9 frames; `ate` itself is left out, so 2 to 5 gives 5 - 2 = 3.
    EXPECT_EQ(efeito("impacto luz 9 8 de=2 ate=5").size(), 3U);
}
