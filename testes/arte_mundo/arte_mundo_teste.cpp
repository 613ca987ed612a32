#include <gmock/gmock.h>

#include <set>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/mostra/mostra.h"

namespace arte {

namespace {

uint64_t impressao(const Quadro& q) {
    uint64_t h = 1469598103934665603ULL;
    for (int y = 0; y < q.altura(); ++y)
        for (int x = 0; x < q.largura(); ++x) h = (h ^ static_cast<uint16_t>(q.em(x, y))) * 1099511628211ULL;
    return h;
}

}  // namespace

// These four pictures are how the world is meant to look; they were compared point by point with the drawings
// that set the style. Whoever changes a ground, a house or a tree on purpose looks at `--mostra`, then writes
// the new number here.
TEST(ArteMundo, DesenhaComoOsModelos) {
    EXPECT_EQ(impressao(mostra_de_tiles()), 11215651322983822690u);
    EXPECT_EQ(impressao(vila(Povo::zavivu).desenhar()), 6597076065905554920u);
    EXPECT_EQ(impressao(vila(Povo::vyrthen, true).desenhar()), 15710852138482558454u);
    EXPECT_EQ(impressao(mato("rochoso").desenhar()), 11807488571733040707u);
}

// An id holding one of these words can be mined, whatever it is.
TEST(ArteMundo, SoPedrasTemNomeDePedra) {
    std::set<std::string> ids;
    for (const Objeto& o : objetos()) {
        EXPECT_TRUE(ids.insert(o.id).second) << o.id << " twice";
        if (o.categoria == "pedra") continue;
        for (const char* palavra : {"CRISTAL", "CRYSTAL", "ROCHA", "STONE", "ROCK"})
            EXPECT_THAT(o.id, testing::Not(testing::HasSubstr(palavra)));
    }
}

TEST(ArteMundo, TudoQueAFloraNomeiaExiste) {
    for (const Chao& c : chaos()) {
        const Flora& f = flora(c.nome);
        for (const auto& lista :
             {f.fundo, f.arvores, f.claras, f.destaque, f.arbustos, f.ervas, f.pedras, f.margem, f.enfeites})
            for (const auto nome : lista) EXPECT_FALSE(familia(nome).empty()) << nome;
    }
}

TEST(ArteMundo, NasCasasSeEntraPelaFrente) {
    for (const Objeto& o : objetos()) {
        if (!o.id.starts_with("CAS_")) continue;
        ASSERT_FALSE(o.portas.empty()) << o.id;
        for (const Porta& p : o.portas) {
            EXPECT_LE(std::abs(p.dx), o.pegada_l * 16) << o.id << ": the door is beside the house";
            EXPECT_GT(p.dy, 0) << o.id << ": one would stand inside the wall";
        }
    }
}

}  // namespace arte
