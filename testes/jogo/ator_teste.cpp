// How figures are cut out of their sheets, and what a hero looks like.
#include <cstdlib>
#include <filesystem>

#include "cena.h"
#include "cliente/atores/ator.h"
#include "motor/arquivos/arquivos.h"

namespace {

// Writes figure tables over one small sheet and checks which frames an actor cuts from it, how it
// stands and how fast it plays, and which figure a hero gets. Each test first fills the
// "characters" table through por and only then asks for sequences or creates an actor. The corner
// of a frame tells its place in the sheet: x divided by 10 is the column, y divided by 12 the row.
struct Figuras : CenaDeTeste {
    // A sheet of 3 × 4 frames of 10 × 12 pixels lies in the package.
    Figuras() {
        // Static, so the folder is made and mounted once for all these tests. mkdtemp writes the
        // final name over the X's in place, which is why it gets the string's own buffer.
        static const std::string pasta = [] {
            std::string p = std::filesystem::temp_directory_path() / "orvanth_figuras_XXXXXX";
            if (!mkdtemp(p.data())) std::abort();
            gravar_imagem(Imagem(30, 48, {9, 9, 9, 255}), p + "/folha.png");
            pacote().montar_pasta(p);
            return p;
        }();
    }
    static Valor anim(int quadros, const Valor& mais = dic()) {
        const Valor a = dic({{"image", "folha.png"}, {"frames", quadros}, {"fps", 8}});
        a.fundir(mais);
        return a;
    }
    static void por(const Valor& figuras) { dados().trocar("characters", dic({{"characters", figuras}})); }
    static const Sequencia& sequencia(const char* id, const char* qual) {
        return Ator::frames_de(id)->find(qual)->second;
    }
    static Vec2 canto(const char* id, const char* qual, size_t i) {
        return sequencia(id, qual).quadros[i].recorte().canto();
    }
};

TEST_F(Figuras, QuadrosSeguemPelasFileirasDaFolha) {
    const Valor corpo = dic({{"frame", 12}, {"frameW", 10}});
    const auto com = [&](const Valor& mais) {
        const Valor c = corpo.clonar();
        c.fundir(mais);
        return c;
    };
    // With two frames to a direction, each starts at its number times two, even if a row before it
    // is short. Left is number 1 and starts at frame 2, at (20, 0); right is number 2, so its
    // second frame is 5: column 2, row 1, at (20, 12).
    por(dic({{"A", com(dic({{"anims", dic({{"idle", anim(2, dic({{"framesPorLinha", lista({2, 1})}}))}})}}))},
             {"DULR", com(dic({{"dirOrder", "DULR"}, {"anims", dic({{"idle", anim(3)}})}}))},
             {"UMA", com(dic({{"oneRow", true}, {"anims", dic({{"idle", anim(3)}})}}))},
             {"OITO", com(dic({{"dirs", lista({"S", "O"})}, {"anims", dic({{"idle", anim(3)}})}}))}}));
    EXPECT_EQ(canto("A", "idle:left", 0), Vec2(20, 0)) << "third frame of the sheet";
    EXPECT_EQ(canto("A", "idle:right", 1), Vec2(20, 12));
    EXPECT_EQ(sequencia("A", "idle:left").quadros.size(), 1U);
    // One frame where two are usual: 8 per second is halved to 4, so both last a quarter of a
    // second.
    EXPECT_EQ(sequencia("A", "idle:left").por_segundo, 4) << "a short row lasts as long as a full one";
    EXPECT_EQ(canto("DULR", "idle:up", 0), Vec2(0, 12));
    // With a single row every direction shares it, so up starts where down does.
    EXPECT_EQ(canto("UMA", "idle:up", 0), Vec2(0, 0));
    auto& carro = palco.raiz().criar<Ator>("OITO");
    EXPECT_EQ(carro.anim(), "idle:S");
    carro.dir = "left";
    carro.tocar("run");
    EXPECT_EQ(carro.anim(), "idle:O") << "it can neither run nor walk";
}

TEST_F(Figuras, OsPesFicamDoisPontosAcimaDaBorda) {
    por(dic({{"A", dic({{"frame", 12},
                        {"frameW", 10},
                        {"bbox", lista({2, 1, 8, 11})},
                        {"anims", dic({{"idle", anim(1)}})}})}}));
    auto& a = palco.raiz().criar<Ator>("A");
    EXPECT_EQ(a.altura(), 20);
    // The box ends at row 11 and the feet stand two points above that, so the frame begins at 2 -
    // 11 = -9.
    EXPECT_EQ(a.sprite()->caixa(), Ret(-5, -9, 10, 12));
}

TEST_F(Figuras, UmGolpeVaiDepressaUmaVez) {
    por(dic(
        {{"A",
          dic({{"frame", 12}, {"frameW", 10}, {"anims", dic({{"attack", anim(1)}, {"idle", anim(1)}})}})}}));
    auto& a = palco.raiz().criar<Ator>("A");
    a.vel_atq = 1.5;
    a.tocar("attack");
    EXPECT_EQ(a.sprite()->velocidade, 1.5);
    a.tocar("attack", true);
    // The faster pace was spent on the first strike; the second goes at the normal one although
    // the test did not touch vel_atq.
    EXPECT_EQ(a.sprite()->velocidade, 1);
}

// An administrator edits the figures while people play.
TEST_F(Figuras, AndaTambemDepoisDeTabelasNovas) {
    const Valor anims = dic({{"idle", anim(1)}, {"walk", anim(2)}});
    // Builds a new table at each call, so the second por really replaces the one from which the
    // actor was made. The actor must then walk with the new sequences and not lean on the old
    // ones.
    const auto tabela = [&] { return dic({{"A", dic({{"frame", 12}, {"frameW", 10}, {"anims", anims}})}}); };
    por(tabela());
    auto& a = palco.raiz().criar<Ator>("A");
    por(tabela());
    a.tocar("walk");
    a.andar_a(60);
    EXPECT_EQ(a.anim(), "walk:down");
    EXPECT_TRUE(a.sprite()->tocando());
}

TEST_F(Figuras, UmHeroiSePareceComOQueE) {
    const Valor corpo = dic({{"anims", dic({{"idle", anim(1)}})}});
    // This figure is in the table but its image is not in the package, so a skin that names it is
    // passed over and the hero keeps the look of his class.
    const Valor sem_foto = dic({{"anims", dic({{"idle", dic({{"image", "nada.png"}})}})}});
    por(dic({{"JOVEM", corpo},
             {"NOVA", corpo},
             {"DRAGAO", corpo},
             {"FANTASMA", sem_foto},
             {"CHR_HEROI_S2_v01", corpo}}));
    // The second specialization names no skin, so its figure is found by its id: "s2" leads to
    // CHR_HEROI_S2_v01.
    const Valor um = dic({{"id", "s1"}, {"heroSkinNovo", "NOVA"}}), dois = dic({{"id", "s2"}});
    const Valor classe =
        dic({{"id", "c"}, {"heroSkinNv20", "JOVEM"}, {"specializations", lista({um, dois})}});
    dados().trocar("classes", dic({{"classes", lista({classe})}, {"spritesPorNivel", dic({{"final", 40}})}}));
    const auto skin = [](const char* char_) { return dic({{"skin", dic({{"char", char_}})}}); };
    dados().trocar("items", dic({{"items", dic({{"DR", skin("DRAGAO")}, {"FA", skin("FANTASMA")}})}}));
    const struct {
        // Level 39 is still below the final 40 and gives the class's figure; from 40 on the
        // specialization decides, and without one the first in the list stands in. A skin that is
        // worn goes before both.
        int nivel;
        const char *spec, *pele, *parece;
    } casos[] = {{39, "s1", "", "JOVEM"},   {40, "s1", "", "NOVA"},
                 {40, "", "", "NOVA"},      {40, "s2", "", "CHR_HEROI_S2_v01"},
                 {5, "s1", "DR", "DRAGAO"}, {5, "s1", "FA", "JOVEM"}};
    for (const auto& c : casos)
        EXPECT_EQ(Ator::heroi_de(dic({{"classId", "c"},
                                      {"specId", c.spec},
                                      {"level", c.nivel},
                                      {"equipment", dic({{"skin", c.pele}})}})),
                  c.parece)
            << c.nivel << c.spec << c.pele;
    // A class that no table knows falls back to a fixed figure, though that one is not in the
    // table here either.
    EXPECT_EQ(Ator::heroi_de(dic({{"classId", "outra"}})), "CHR_HEROI_ESPADA_v01");
}

}  // namespace
