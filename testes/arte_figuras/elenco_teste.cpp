/*
 * Checks how names turn into figure ids, and that the ids which lookups return are on the list of
 * figures to draw. The set of ids is read from that list once and shared by the later tests; its
 * path is relative, so the working directory matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/arte_figuras/pacote/lista.h"

namespace {

using testing::Contains;

const std::set<std::string>& figuras() {
    static const std::set<std::string> todas = [] {
        const Lista lista("ferramentas/arte_figuras/dados");
        std::set<std::string> ids;
        for (const Pedido& p : lista.pedidos()) ids.insert(p.id);
        return ids;
    }();
    return todas;
}

TEST(Elenco, NomesViramFiguras) {
    EXPECT_EQ(figura_de_pessoa("dona_cica"), "CHR_DONA_CICA_v01");
    // Accents go, and apostrophe, space and hyphen become underscores. The figure given second is
    // passed over here, but wins for the Lycan below.
    EXPECT_EQ(figura_de_monstro("Gota d'Água", "MOB_DIABRETE_03_v01"), "MOB_GOTA_D_AGUA_v01");
    EXPECT_EQ(figura_de_monstro("Comodoro Papo-Amarelo", ""), "MOB_COMODORO_PAPO_AMARELO_v01");
    EXPECT_EQ(figura_de_monstro("Lycan Uivador", "MOB_LYCAN_02_v01"), "MOB_LYCAN_02_v01");
    EXPECT_EQ(figura_de_heroi("ini_mago"), "CHR_HEROI_INI_MAGO_v01");
}

// Whatever the map asks for must have been drawn.
TEST(Elenco, TodaFiguraPedidaExiste) {
    const auto& desenhadas = figuras();
    for (std::string_view servico : servicos_com_figura())
        for (int cidade : {-1, 0, 7, 100})
            EXPECT_THAT(desenhadas, Contains(figura_de_oficio(servico, cidade)));
    for (std::string_view coisa : servicos_de_coisas())
        EXPECT_THAT(desenhadas, Contains(figura_de_oficio(coisa)));
    for (int n : {-5, 0, 23, 24, 1000}) EXPECT_THAT(desenhadas, Contains(figura_de_morador(n)));
    // An unknown service has to fall back to a listed figure, too.
    EXPECT_THAT(desenhadas, Contains(figura_de_oficio("servico_que_nao_existe", 3)));
}

// Last resorts and figures that the game's code asks for by name.
TEST(Elenco, FigurasQueOCodigoNomeia) {
    const auto& desenhadas = figuras();
    for (const char* id :
         {"CHR_HEROI_ESPADA_v01", "MOB_RATO_01_v01", "MOB_DIABRETE_01_v01", "MOB_ESQUELETO_01_v01",
          "BOSS_MORVATH_v01", "BOSS_MORVATH_OLHOS_v01", "MOB_LYCAN_01_v01", "MOB_LYCAN_OLHOS_01_v01",
          "MOB_LYCAN_02_v01", "MOB_LYCAN_OLHOS_02_v01"})
        EXPECT_THAT(desenhadas, Contains(id));
}

}  // namespace
