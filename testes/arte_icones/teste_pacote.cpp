// What the game counts on: frames without gaps, fixed numbers of them, and a fitting picture for every thing.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/pacote/efeitos.h"
#include "ferramentas/arte_icones/pacote/regras.h"
#include "ferramentas/base/paralelo.h"

using namespace icones;

TEST(Efeitos, NenhumQuadroVazioENomesUnicos) {
    const std::vector<Efeito> todos = ler_efeitos();
    std::set<std::string> nomes;
    // insert reports false in `second` when the name was there already.
    for (const Efeito& e : todos) EXPECT_TRUE(nomes.insert(e.nome).second) << e.nome << " is there twice";
    // The game stops counting at the first frame it misses, and an empty one blinks.
    para_cada_em_paralelo(todos.size(), [&](size_t i) {
        // Runs in parallel, so the body only reads the shared list and keeps what it draws to
        // itself.
        const Sequencia s = desenhar(todos[i]);
        const auto vazio = std::ranges::find_if_not(s, [](const Quadro& q) { return q.pintada().alguma(); });
        // Frames are reported counting from 1: an empty third frame lies at index 2 and is shown
        // as 3.
        EXPECT_EQ(vazio, s.end()) << todos[i].nome << " frame " << vazio - s.begin() + 1;
    });
}

// The warlock's effects play only when exactly these frames exist, and hang by these points.
TEST(Efeitos, OBruxoTemOsQuadrosQueOJogoConta) {
    // The number of frames, and the point as a share of the picture's width and height. With .7647
    // and a first frame 34 wide, the point belongs at about 26.
    struct Parte {
        size_t quadros;
        double x, y;
    };
    const std::map<std::string, Parte> partes = {
        {"MAO", {6, .5, .5}},
        {"SETA_VOO", {6, .7647, .5}},
        {"SETA_IMPACTO", {8, .5, .5}},
        {"MALDICAO", {10, .5, .7857}},
        {"PACTO", {10, .5, .7778}},
        {"GRILHOES_ABRE", {6, .5, .5}},
        {"GRILHOES_RUNA", {6, .5, .5}},
        {"GRILHOES_FECHA", {6, .5, .5}},
        {"MAO_SOBE", {6, .5, .9062}},
        {"MAO_AGARRA", {6, .5, .9062}},
        {"MAO_DESCE", {6, .5, .9062}},
        {"ELO", {2, .5, .5}},
        {"DRENO_FIO", {6, 0, .4545}},
        {"DRENO_GOTA", {4, .5, .5}},
        {"DRENO_ALVO", {6, .5, .5}},
        {"DRENO_AURA", {6, .5, .8929}},
        {"UIVO_ONDA", {9, .5, .5}},
        {"UIVO_GRITO", {8, .5, .5}},
        {"MARCA_SURGE", {6, .5, .5}},
        {"MARCA_OLHO", {6, .5, .5}},
        {"MARCA_EXPLOSAO", {10, .5, .65}},
        {"CIRCULO_ABRE", {6, .5, .625}},
        {"CIRCULO_GIRA", {6, .5, .625}},
        {"CIRCULO_FECHA", {6, .5, .625}},
        {"ALMA_VOO", {6, .7083, .5}},
        {"ALMA_IMPACTO", {8, .5, .5}},
        {"ALMA_GANHA", {6, .5, .5}},
        {"COLHEITA_CONJURA", {8, .5, .7222}},
        {"PORTAL_FOGO", {10, .5, .7222}},
        {"FOGO_VOO", {6, .7083, .5}},
        {"FOGO_IMPACTO", {7, .5, .5}},
        {"LEVANTAR", {9, .5, .7188}},
        {"SUMIR", {8, .5, .75}},
        {"SUMIR_FOGO", {8, .5, .75}},
        {"TROCA", {10, .5, .8611}},
        {"ECLIPSE_AVISO", {6, .5, .5}},
        {"ECLIPSE_SOL", {6, .5, .5}},
        {"ECLIPSE_IMPACTO", {11, .5, .625}},
    };
    size_t achadas = 0;
    for (const Efeito& e : ler_efeitos()) {
        // The prefix has 16 characters, hence substr(16). Other effects look up "", which is no
        // key of the table, and are skipped, as are those with the prefix that the table does not
        // name.
        const auto parte = partes.find(e.nome.starts_with("FX_CUSTOM_BRUXO_") ? e.nome.substr(16) : "");
        if (parte == partes.end()) continue;
        ++achadas;
        const Sequencia s = desenhar(e);
        EXPECT_EQ(s.size(), parte->second.quadros) << e.nome;
        // Half a pixel off at most, so that the effect does not jump when the next part begins.
        EXPECT_NEAR(s[0].ponto().x, parte->second.x * s[0].largura(), 0.6) << e.nome;
        EXPECT_NEAR(s[0].ponto().y, parte->second.y * s[0].altura(), 0.6) << e.nome;
    }
    // Catches a part that is in the table but no longer among the effects; the loop alone would
    // pass over it in silence.
    EXPECT_EQ(achadas, partes.size());
}

// Id and name together have to lead to the right recipe. ITM_GEMA_VIDA_EPI is drawn as a rune
// despite GEMA in its id, and ITM_TABUA_ESPADA_v01 as a board despite ESPADA, so whoever adds or
// reorders rules should watch these cases.
TEST(Regras, AsPalavrasEscolhemAFigura) {
    const Regras regras("itens.txt");
    struct Caso {
        const char *id, *nome, *figura;
    };
    for (const auto& [id, nome, figura] :
         {Caso{"ITM_ARMA_ESPADA_N13", "Espada de Ferro", "espada ferro_batido"},
          {"ITM_GEMA_VIDA_EPI", "Runa Solar da Vida", "runa rose coracao 3"},
          {"ITM_ARMAD_PESADO_PEITO_N40", "Peitoral da Maré", "peito placa principal=teal"},
          {"ITM_BARRA_02", "Barra de Cobre", "barra skinB"},
          {"ITM_MIN_05", "Minério de Rubi", "minerio rose"},  // an ore, not a jewel
          {"ITM_TABUA_ESPADA_v01", "Tábua de Pinho", "tabua"},
          {"ITM_POCAO_MANA_G_v01", "Poção de Mana Grande", "pocao sea"},
          {"ITM_PEIXE_F07_v01", "Lambari", "peixe"},
          {"ITM_COISA_v01", "Algo sem nome", ""}}) {
        const std::string receita = regras.receita(coisa(id, nome, 1));
        // Only the beginning is compared, so a recipe may go on with further words. The empty
        // figure needs a branch of its own, because every text starts with "" and the check would
        // prove nothing.
        EXPECT_TRUE(*figura ? receita.starts_with(figura) : receita.empty())
            << id << " is drawn as: " << receita;
        if (*figura) {
            // A recipe with the right words must also compose into a picture with at least one
            // painted pixel.
            EXPECT_TRUE(compor(receita).pintada().alguma()) << id;
        }
    }
}
