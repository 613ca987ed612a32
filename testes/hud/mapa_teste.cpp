// The map of the world: where it looks, how it is moved, and what it finds.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/mapa/carta.h"
#include "testes/hud/na_hud.h"

using testing::ElementsAre;

namespace {

// Checks the searches over the world's tables and the view of the map window, in a world of 1000
// by 1000 tiles with two regions, two ores and four fishing spots. The search test calls the
// search functions directly and opens no window. The view tests open the window, run a few frames
// so that the map is laid out, and then zoom it or send wheel, drag and touch events through the
// stage. Events carry places on the screen while the map counts from its own corner, so that
// corner is added to every place sent.
Valor monstro(const char* nome, int nivel) { return dic({{"name", nome}, {"level", nivel}}); }

struct NoMapaDoMundo : NaHud {
    // The base has emptied "world", "game" and "regions" by now, so they must be filled here and
    // not earlier. The HUD already stands at this point; the map window is opened later and finds
    // the full tables.
    NoMapaDoMundo() {
        dados().trocar("world", dic({{"widthTiles", 1000}, {"heightTiles", 1000}}));
        dados().trocar("game", dic({{"mapaMundo", dic({{"zoomMax", 20}})}}));
        // Both regions get the same ore, so a search for Cobre that finds Praia alone must have
        // dropped Mata for its wide range, 10 to 45.
        const Valor materiais = dic({{"mining", lista({"Cobre"})}});
        const Valor praia =
            dic({{"id", "R1"},
                 {"name", "Praia"},
                 {"levelMin", 1},
                 {"levelMax", 6},
                 {"resources", materiais},
                 {"monsters", lista({monstro("Rato", 1), monstro("Siri", 5), monstro("Siri", 6)})}});
        const Valor mata = dic({{"id", "R2"},
                                {"name", "Mata"},
                                {"levelMin", 10},
                                {"levelMax", 45},
                                {"resources", materiais},
                                {"monsters", lista({monstro("Onça", 30)})}});
        dados().trocar("regions", dic({{"regions", lista({praia, mata})}}));
        dados().trocar("resources",
                       dic({{"mining", dic({{"Ferro", dic({{"level", 9}})},
                                            {"Cobre", dic({{"level", 1}, {"levelMax", 8}})}})}}));
        const auto peixe = [](const char* id, int nivel) {
            return dic({{"id", id}, {"name", id}, {"fishLevel", lista({nivel, 31})}});
        };
        const Valor lambari = peixe("Lambari", 1);
        lambari.por("material", true);
        const auto spot = [](const char* agua, const char* especie, int nivel) {
            return dic({{"env", agua}, {"species", lista({especie})}, {"level", nivel}, {"x", 1}, {"y", 2}});
        };
        dados().trocar(
            "fishing",
            dic({{"fish", lista({peixe("Tainha", 9), peixe("Sardinha", 1), peixe("Sumido", 1), lambari})},
                 {"spots", lista({spot("Mar", "Tainha", 20), spot("Mar", "Sardinha", 5),
                                  spot("Mar", "Sardinha", 5), spot("Lago", "Lambari", 1)})}}));
    }
    Carta& abrir() {
        hud.janelas->abrir("map");
        quadro(4);
        return *carta();
    }
    Carta* carta() const { return achar(*hud.janelas->aberta("map")); }
    // Goes depth first through the children and gives the first map, or null; the node passed in
    // is not tested itself.
    static Carta* achar(const No& em) {
        for (const auto& f : em.filhos()) {
            if (auto* c = dynamic_cast<Carta*>(f.get())) return c;
            if (Carta* c = achar(*f)) return c;
        }
        return nullptr;
    }
};

TEST_F(NoMapaDoMundo, AchaOQueSeProcura) {
    struct Caso {
        BuscaNoMapa busca;
        const char* resumo;
    };
    for (const Caso& c : {
             Caso{{"monstros", "1-5", ""}, "1 região: Praia"},
             {{"monstros", "6-10", ""}, "1 região: Praia"},
             {{"monstros", "26-30", "Onça|30"}, "Onça: 1 região: Mata"},
             {{"monstros", "26-30", "Rato|1"}, "Nenhuma região tem isso."},
             // A region of so many levels has something of everything: it tells nothing.
             {{"mining", "Cobre", ""}, "1 região: Praia"},
             {{"mar", "Sardinha", ""},
              "2 spots do mar (precisa de barco e ração) — nível 5. Os marcados em amarelo no mapa."},
             {{"mar", "todos", ""},
              "3 spots do mar (precisa de barco e ração) — nível 5, 20. Os marcados em amarelo no mapa."},
             {{"lago", "Sardinha", ""}, "Nenhum spot tem esse peixe."},
             {{"mining", "", ""}, ""},
         })
        EXPECT_EQ(procurar(c.busca).resumo, c.resumo) << c.busca.tipo << " " << c.busca.item;

    const auto textos = [](const char* tipo) {
        std::vector<std::string> t;
        for (const OpcaoDeBusca& o : opcoes_da_busca(tipo)) t.push_back(o.texto);
        return t;
    };
    // Monsters of levels 1, 5, 6 and 30 fill three bands of five; the empty bands from 11 to 25
    // are not offered.
    EXPECT_THAT(textos("monstros"), ElementsAre("Nível 1 a 5", "Nível 6 a 10", "Nível 26 a 30"));
    EXPECT_THAT(textos("mining"), ElementsAre("Cobre (Nv 1–8)", "Ferro (Nv 9)"));
    EXPECT_THAT(textos("mar"),
                ElementsAre("Todos os spots do mar", "Sardinha (Pesca 1+)", "Tainha (Pesca 9+)"));
}

TEST_F(NoMapaDoMundo, OPontoSobAMaoFicaSobAMao) {
    Carta& carta = abrir();
    // Zoomed in first, so that the edges of the world leave the view room to move.
    carta.zoom(6);
    const Vec2 canto = na_tela(carta).canto(), onde(300, 200);
    const Vec2 tile = carta.mapa().tile_em(onde);
    palco.enviar(Evento::da_roda(canto + onde, 2));
    quadro();
    EXPECT_LT(carta.mapa().tile_em(onde).distancia(tile), 0.01);

    robo.arrastar(canto + onde, canto + onde + Vec2(80, -40));
    EXPECT_LT(carta.mapa().tile_em(onde + Vec2(80, -40)).distancia(tile), 0.5);

    robo.arrastar(canto + Vec2(20, 20), canto + carta.tamanho() - Vec2(20, 20));
    // Twenty halvings would shrink the scale about a millionfold, so only the lower limit can
    // explain the scale found below. That limit makes the longer side span the whole world: 800
    // pixels over 1000 tiles give 0.8.
    for (int i = 0; i < 20; ++i) carta.zoom(0.5);
    EXPECT_GE(carta.mapa().tile_em({}).x, -0.01) << "nothing beyond the world is shown";
    EXPECT_NEAR(carta.mapa().ppt, std::max(carta.tamanho().x, carta.tamanho().y) / 1000, 1e-6);
}

TEST_F(NoMapaDoMundo, DoisDedosAproximam) {
    Carta& carta = abrir();
    carta.zoom(4);
    const Vec2 canto = na_tela(carta).canto(), meio = carta.tamanho() / 2;
    const Vec2 tile = carta.mapa().tile_em(meio);
    const double antes = carta.mapa().ppt;
    const auto dedo = [&](Evento e) { palco.enviar(std::move(e)), quadro(); };
    dedo(Evento::do_toque(0, canto + meio - Vec2(50, 0), true));
    dedo(Evento::do_toque(1, canto + meio + Vec2(50, 0), true));
    // The fingers move one after the other: their distance goes from 100 to 150 to 200, which
    // doubles the scale, while their middle slips 25 to the left and comes back.
    dedo(Evento::do_arrasto(0, canto + meio - Vec2(100, 0), {-50, 0}));
    dedo(Evento::do_arrasto(1, canto + meio + Vec2(100, 0), {50, 0}));
    EXPECT_NEAR(carta.mapa().ppt, 2 * antes, 0.01 * antes);
    EXPECT_LT(carta.mapa().tile_em(meio).distancia(tile), 15) << "about the middle between them";
    dedo(Evento::do_toque(0, canto + meio - Vec2(100, 0), false));
    dedo(Evento::do_toque(1, canto + meio + Vec2(100, 0), false));
}

TEST_F(NoMapaDoMundo, QuemOAbreNumLugarOVeUmaVez) {
    mapa_em(*hud.janelas, {400, 300}, 5);
    quadro(4);
    EXPECT_LT(carta()->mapa().centro.distancia({400, 300}), 0.01);
    carta()->zoom(2);
    // The window's content is rebuilt here, so the map is fetched again through carta() and no
    // earlier pointer is kept.
    hud.janelas->render("map");
    quadro(4);
    EXPECT_LT(carta()->mapa().centro.distancia({400, 300}), 0.01) << "built anew, it stands still";
    // Opened at 5 and doubled by hand, the scale must still be 10 after the rebuild. Had the
    // request been applied a second time, it would be back at 5.
    EXPECT_NEAR(carta()->mapa().ppt, 10 * carta()->tamanho().x / 1000, 1e-6);
}

}  // namespace
