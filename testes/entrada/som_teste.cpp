// What the player hears, and when; and how settings are kept.
#include "cliente/som/som.h"

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/onda.h"
#include "testes/entrada/sala.h"

using testing::ElementsAre;

namespace {

// `falta.wav` is never written, so `mudo` and `sumida` stand for sounds whose file is missing.
// Three tracks share one file, which is why the tests tell them apart by name. An empty name, as
// for `noite`, means silence was chosen and is not the same as having no entry.
constexpr const char* AUDIO = R"({
    "sons": {"passo": {"arquivos": ["som/um.wav", "som/dois.wav"]}, "mago": {"arquivos": ["som/um.wav"]},
             "aviso": {"arquivos": ["som/um.wav"], "grupo": "avisos"}, "mudo": {"arquivos": ["som/falta.wav"]}},
    "atalhos": {"clique": "passo"}, "porClasse": {"mage": {"clique": "mago"}},
    "eventos": {"q:matar": "passo", "q:matar:lobo": "mago"},
    "musicas": {"vila": {"arquivo": "som/longa.wav"}, "campo": {"arquivo": "som/longa.wav"},
                "luta": {"arquivo": "som/longa.wav"}, "sumida": {"arquivo": "som/falta.wav"}},
    "lugares": {"vila": "vila", "chefe": "luta", "padrao": "campo", "mar": "sumida", "noite": "", "fazenda": "campo",
                "regioes": {"praia": "vila"}, "masmorras": {"torre": "luta"}, "interior": "vila"}})";

struct NoSom : Sala {
    NoSom() {
        // Only the length matters: 0.5 s at 8000 samples a second is 4000 samples of silence.
        const auto tom = [](double segundos) {
            return Onda{8000, 1, std::vector<float>(size_t(8000 * segundos))};
        };
        const std::string pasta = no_usuario("pacote");
        gravar_onda(tom(0.5), pasta + "/som/um.wav");
        gravar_onda(tom(0.5), pasta + "/som/dois.wav");
        gravar_onda(tom(20), pasta + "/som/longa.wav");
        pacote().montar_pasta(pasta);
        dados().trocar("audio", json_ou_nulo(AUDIO));
        som().volumes();
    }
    // What was played since the last question.
    std::vector<std::string> ouvido() {
        // Taking the log also empties it, so each call starts a new question. Entries of other
        // kinds are dropped with it.
        std::vector<std::string> r;
        for (const auto& l : std::exchange(som().log, {}))
            if (l.como == std::string_view("arquivo") || l.como == std::string_view("musica"))
                r.push_back(l.som);
        return r;
    }
};

// Four sounds come of six calls. The class's own `clique` gives `mago`, and without a class the
// general shortcut gives `passo`, once for the two calls. The event has an entry for `lobo`, so
// that gives `mago`, while `urso` has none and falls back to `q:matar`. `mudo` leaves no trace.
TEST_F(NoSom, CadaClasseTemOsSeus) {
    estado().character = dic({{"classId", "ini_mago"}});  // begins as what it may become first
    som().efeito("clique");
    estado().character = dic();
    som().efeito("clique");
    som().efeito("clique");  // at once again: heard as one
    passar(0.1);
    som().evento("q:matar", dic({{"alvo", "lobo"}}));
    passar(0.1);
    som().evento("q:matar", dic({{"alvo", "urso"}}));
    som().efeito("mudo");
    EXPECT_THAT(ouvido(), ElementsAre("mago", "passo", "mago", "passo"));
}

// The clip lasts 0.5 s, and three notices are asked for at once. The first starts immediately. At
// 0.5 s the second has not started yet, but by 0.7 s it has, so there is a short gap between them.
// None of the three is lost.
TEST_F(NoSom, AvisosFazemFila) {
    for (int i = 0; i < 3; ++i) som().efeito("aviso");
    EXPECT_THAT(ouvido(), ElementsAre("aviso"));
    passar(0.5);
    EXPECT_THAT(ouvido(), ElementsAre());
    passar(0.2);
    EXPECT_THAT(ouvido(), ElementsAre("aviso"));
    passar(1);
    EXPECT_THAT(ouvido(), ElementsAre("aviso"));
}

// The cases pin down the order of precedence: darkness beats the region, a town beats sea and
// farm, and a boss beats the town. `serra` has no entry and gets `padrao`; the dungeon `poço` has
// none either and gets `interior`.
TEST_F(NoSom, OPrimeiroLugarQueServeDecide) {
    const std::pair<LugarDoSom, const char*> CASOS[] = {
        {{.regiao = "praia"}, "vila"},
        {{.regiao = "serra"}, "campo"},
        {{.regiao = "praia", .escuro = 0.9}, ""},  // silence, though the region has a track
        {{.cidade = "porto", .mar = true, .fazenda = true}, "vila"},
        {{.cidade = "porto", .chefe = true}, "luta"},
        {{.cena = "masmorra", .masmorra = "torre"}, "luta"},
        {{.cena = "masmorra", .masmorra = "poço"}, "vila"}};
    for (const auto& [lugar, faixa] : CASOS) EXPECT_EQ(som().musica_do_lugar(lugar), faixa);
}

TEST_F(NoSom, MusicaTrocaSemPressa) {
    som().lugar({.regiao = "serra"});
    EXPECT_THAT(ouvido(), ElementsAre("campo"));
    passar(1);
    som().lugar({.cidade = "porto"});
    passar(1);
    // The 6 s that follow are long enough to show that the change was dropped and not merely
    // delayed.
    som().lugar({.regiao = "serra"});  // back before anything changed
    passar(6);
    EXPECT_THAT(ouvido(), ElementsAre());
    som().chefe(true);
    passar(3);
    // The place is remembered though it is not heard: when the fight ends, the music is that of
    // the town and not of `serra`, where the fight began.
    som().lugar({.cidade = "porto"});  // the fight goes on
    passar(6);
    EXPECT_THAT(ouvido(), ElementsAre("luta"));
    som().chefe(false);
    passar(3);
    EXPECT_THAT(ouvido(), ElementsAre("vila"));
    // Turning back while a track fades out brings it up again.
    passar(4);
    som().lugar({.regiao = "serra"});
    passar(1);
    som().lugar({.cidade = "porto"});
    // The log stays empty because `vila` was never started a second time, only made louder again.
    passar(6);
    EXPECT_THAT(ouvido(), ElementsAre());
}

// A preview outlasts a change of place within the world. Only passing through the title scene ends
// it, after which the town gets its own track.
TEST_F(NoSom, APreviaFicaNoMundo) {
    som().tocar_previa("luta");
    passar(5);
    som().lugar({.cidade = "porto"});
    passar(5);
    EXPECT_THAT(ouvido(), ElementsAre("luta"));
    som().lugar({.cena = "titulo"});
    som().lugar({.cidade = "porto"});
    passar(5);
    EXPECT_THAT(ouvido(), ElementsAre("vila"));
}

// The track lasts 20 s, so after 21 s it has ended. It is logged once in all that time, and starts
// again as soon as a place that wants it is entered.
TEST_F(NoSom, FaixaQueAcabaVoltaDepoisDaPausa) {
    som().lugar({.regiao = "serra"});
    passar(21);
    som().lugar({.mar = true});  // its file is missing: nothing new, and the old one has ended
    passar(8);
    EXPECT_THAT(ouvido(), ElementsAre("campo"));
    som().lugar({.regiao = "serra"});
    EXPECT_THAT(ouvido(), ElementsAre("campo"));
}

// Each change starts the wait anew: eleven changes 0.2 s apart write nothing, although the loop
// takes over two seconds. The file is there 0.5 s after the last one, 0.2 s of it spent in the
// loop.
TEST_F(Sala, AjustesGuardamDepoisDoUltimoToque) {
    for (int i = 0; i <= 10; ++i) {
        config().mudar("music", i / 10.0);
        passar(0.2);
        EXPECT_EQ(guardado("config.json"), "");
    }
    passar(0.3);
    EXPECT_EQ(guardado("config.json"), R"({"music":1})");
    // Loading lays the file over what is in memory: `music` comes back from it, while `sfx`, which
    // the file lacks, keeps its 0.
    config().s = dic({{"sfx", 0}});
    config().carregar_local();
    EXPECT_EQ(config().get_("music", 0.5).real(), 1);
    EXPECT_EQ(config().get_("sfx", 0.8).real(), 0) << "0 is a setting";
    EXPECT_EQ(config().get_("chatW", 1.3).real(), 1.3);
    config().mudar("sfx", 0.3);
    config().concluir();
    EXPECT_EQ(guardado("config.json"), R"({"sfx":0.3,"music":1})") << "nobody waits for a game that ends";
}

}  // namespace
