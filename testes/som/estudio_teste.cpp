/*
 * Renders sound effects into memory and measures them. The meter is checked first against a tone
 * of known loudness, as later tests judge length, loudness and peak with its help. One studio,
 * loaded on first use, serves the tests; ouvir turns what it renders into the two channels that
 * are measured. The last tests look at the catalogue and at the effects' stated ends rather than
 * at samples.
 */
#include "ferramentas/som/sintese/estudio.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <future>

#include "ferramentas/som/sintese/catalogo.h"
#include "ferramentas/som/sintese/medida.h"

namespace {

// Loaded at the first call and then shared. One thread builds a local static while others wait,
// which matters to the test that renders on two threads. The path is relative, so the tests must
// run from the folder that holds ferramentas.
const Estudio& estudio() {
    static const Estudio e("ferramentas/som");
    return e;
}

// An unknown id throws, so a misspelt one fails its test instead of reading past the end of the
// list.
const Efeito& efeito(const std::string& id) {
    const auto& todos = estudio().efeitos();
    const auto achado = std::ranges::find(todos, id, &Efeito::id);
    if (achado == todos.end()) throw std::runtime_error("no effect " + id);
    return *achado;
}

Estereo ouvir(const Onda& onda) {
    Estereo som(onda.instantes());
    // Samples lie frame by frame; left takes the first of a frame and right the last. With 2
    // channels frame 3 gives samples 6 and 7; with 1 channel both ears get sample 3.
    for (size_t i = 0; i < som.tamanho(); ++i) {
        som.e[i] = onda.amostras[i * static_cast<size_t>(onda.canais)];
        som.d[i] = onda.amostras[(i + 1) * static_cast<size_t>(onda.canais) - 1];
    }
    return som;
}

TEST(Medida, TomDeReferencia) {
    // By definition: 997 Hz at full scale in one ear is -3.01 LUFS.
    Estereo som(3 * TAXA);
    for (size_t i = 0; i < som.tamanho(); ++i)
        som.e[i] = static_cast<float>(std::sin(VOLTA * 997 * static_cast<double>(i) / TAXA));
    EXPECT_NEAR(volume(som), -3.01, 0.2);
    EXPECT_NEAR(volume_do_momento(som), -3.01, 0.2);
    // Silence between does not count.
    som.redimensionar(9 * TAXA);
    // Six of the nine seconds are silent now. A plain mean over the whole would read 10 *
    // log10(3), about 4.8 dB, lower and fail by far.
    EXPECT_NEAR(volume(som), -3.01, 0.5);
}

TEST(Estudio, SonsTemComprimentoEVolume) {
    struct Caso {
        const char* id;
        double segundos, lufs;
    };
    for (const auto& [id, segundos, lufs] : {Caso{"ui_click", 0.04, -30},
                                             {"SFX_MOEDA", 0.24, -27},
                                             {"level_up", 2.6, -15},
                                             {"SFX_SINO", 3.4, -24},
                                             {"SFX_VOZ_ORC", 0.26, -25}}) {
        const Estereo som = ouvir(estudio().gravar_efeito(efeito(id), 0));
        EXPECT_NEAR(static_cast<double>(som.tamanho()) / TAXA, segundos, segundos * 0.25) << id;
        EXPECT_NEAR(volume_do_momento(som), lufs, 0.5) << id;
        EXPECT_LT(pico(som), de_db(-1.4)) << id;
        // Both ends must be near zero, or the sound would start or stop with a click.
        EXPECT_LT(std::abs(som.e.front()) + std::abs(som.e.back()), 0.001) << id;
    }
}

TEST(Estudio, LacoDoClimaNaoTemEmenda) {
    const Estereo som = ouvir(estudio().gravar_efeito(efeito("LACO_AREIA"), 0));
    std::vector<float> passos;
    for (size_t i = 1; i < som.tamanho(); ++i) passos.push_back(std::abs(som.e[i] - som.e[i - 1]));
    std::ranges::sort(passos);
    // The seam is the step from the last sample back to the first. It must be smaller than the
    // 99th percentile of the steps inside the loop, so that it does not stand out.
    EXPECT_LT(std::abs(som.e.front() - som.e.back()), passos[passos.size() * 99 / 100]);
}

TEST(Estudio, MesmoSomEmQualquerFio) {
    const auto gravar = [] { return estudio().gravar_efeito(efeito("SFX_VITORIA_CHEFE"), 0).amostras; };
    auto outro = std::async(std::launch::async, gravar);
    EXPECT_EQ(gravar(), outro.get());
}

TEST(Catalogo, TemTudoOQueOJogoToca) {
    const Valor tabela = tabela_audio(estudio(), "ferramentas/som", "ferramentas/mapa/plano");
    for (const char* id : {"ui_click",
                           "ui_open",
                           "ui_close",
                           "level_up",
                           "hit",
                           "death",
                           "player_hurt",
                           "heal",
                           "attack_melee",
                           "attack_bow",
                           "attack_magic",
                           "attack_heavy",
                           "zone_enter",
                           "footstep",
                           "SFX_SINO",
                           "SFX_PESCA_LANCAR",
                           "SFX_PESCA_FISGADA",
                           "SFX_PESCA_AGUA",
                           "SFX_CARREGAR",
                           "SFX_NIVEL",
                           "SFX_UI_ERRO",
                           "SFX_BARCO",
                           "SFX_CANHAO",
                           "SFX_MADEIRA_QUEBRA",
                           "SFX_ITEM_PEGAR",
                           "SFX_CHEFE_ALERTA",
                           "SFX_VITORIA_CHEFE",
                           "SFX_PORTA_ABRIR",
                           "SFX_PORTA_FECHAR",
                           "SFX_PORTAL",
                           "SFX_OBRA"})
        EXPECT_TRUE(tabela["sons"].tem(id) || tabela["atalhos"].tem(id)) << id;
    for (const char* lugar :
         {"chefe", "titulo", "interior", "masmorra", "vila", "fazenda", "mar", "noite", "padrao"})
        EXPECT_TRUE(tabela["lugares"].tem(lugar)) << lugar;
    // A hand's choice wins over the people's music, which wins over that of the ground.
    EXPECT_EQ(tabela["lugares"]["regioes"]["REG_VYR_49"].texto(), "vyrthen_campos");
    EXPECT_EQ(tabela["lugares"]["regioes"]["REG_KAR_31"].texto(), "rerez_campos");
    EXPECT_EQ(tabela["lugares"]["regioes"]["REG_AER_13"].texto(), "pantano");
    EXPECT_EQ(tabela["lugares"]["cidades"]["REG_KAR_28"].texto(), "rerez_vila");
}

TEST(Catalogo, AvisosCabemUmAposOOutro) {
    // The game drops a notice that would wait four seconds for the one before.
    for (const Efeito& e : estudio().efeitos()) {
        if (e.grupo != "avisos") continue;
        // An effect that ends at 3.93 s still fits, with 3.99; one that ends at 3.95 s makes 4.01
        // and fails.
        EXPECT_LT(e.fim + 0.06, 4) << e.id;
    }
}

}  // namespace
