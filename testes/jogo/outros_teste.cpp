// The other players: how smoothly they go, what is heard and seen of them.
#include "cena.h"
#include "cliente/atores/ator.h"
#include "cliente/atores/balao.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "motor/valores/json.h"

using testing::DoubleNear;

namespace {

// Shows the other players from the server's messages alone, which dizer emits straight into rede()
// without a connection. A neighbour needs a card from chega and a place from esta, and a frame has
// to pass before he has an actor. The tests then follow his actor, or count the nodes that names,
// speech balloons, shots and effects leave on the stage. The player himself is p1 and stands at
// (500, 500), which decides what is near enough to be seen.
struct Vizinhos : CenaDeTeste {
    Jogo& jogo = palco.raiz().criar<Jogo>();

    Vizinhos() {
        jogo.jid = "p1";
        jogo.iniciar("CHR", {500, 500});
    }
    ~Vizinhos() override {
        jogo.liberar();
        palco.quadro(QUADRO);
    }
    static void dizer(const char* tipo, const Valor& d) { rede().mensagem.emitir(tipo, d); }
    // What mais holds is merged into the usual card, so a test states only what is special about
    // this player.
    static void chega(const char* jid, const Valor& mais = dic()) {
        const Valor ficha = dic({{"id", jid}, {"nome", "Bento"}, {"classe", "mago"}, {"nivel", 3}});
        ficha.fundir(mais);
        dizer("jog+", ficha);
    }
    static void esta(const char* jid, Vec2 onde, const char* anim = "idle") {
        dizer("vis", dic({{"j", lista({lista({jid, onde.x, onde.y, "right", anim, 0, 0, 50, 100, 0, 0})})}}));
    }
    // ator gives nullptr for somebody without an actor, so this may be asked only after his card,
    // his place and a frame.
    double x() const { return jogo.outros->ator("p2")->posicao.x; }
    // The names layer also holds other nodes, among them names and shots, so the balloons are told
    // apart by their type.
    size_t baloes() const {
        size_t n = 0;
        for (const auto& f : jogo.mundo->nomes.filhos()) n += dynamic_cast<Balao*>(f.get()) != nullptr;
        return n;
    }
};

TEST_F(Vizinhos, VemEmPassosIguaisEmboraOsRelatosVenhamDezVezesPorSegundo) {
    chega("p2");
    double onde = 0, maior = 0, menor = 1e9, antes = 0;
    for (int i = 0; i < 180; ++i) {
        // Reports come every sixth frame, and every third one is late by two frames.
        onde += 140 * QUADRO;
        // The report due at frame 12 of each 18 comes at 14, so the gaps are 6, 8 and 4 frames
        // while he himself walks evenly.
        if (i % 18 == 0 || i % 18 == 6 || i % 18 == 14) esta("p2", {onde, 0}, "walk");
        quadros(1);
        // The first frames, in which his walk still settles, are not measured. After them each
        // step must stay between 0.6 and 1.5 times the even one.
        if (i > 60) maior = std::max(maior, x() - antes), menor = std::min(menor, x() - antes);
        antes = x();
    }
    EXPECT_GT(menor, 140 * QUADRO * 0.6);
    EXPECT_LT(maior, 140 * QUADRO * 1.5);

    // The last report has him standing. He may have been drawn ahead or behind, and must come to
    // this place without going back.
    esta("p2", {onde, 0});
    for (int i = 0; i < 60; ++i) {
        quadros(1);
        EXPECT_GE(x(), antes - 0.01) << "nobody slides back when he stops";
        antes = x();
    }
    EXPECT_THAT(x(), DoubleNear(onde, 0.5));
}

TEST_F(Vizinhos, DeLongeSaltamDePertoVao) {
    chega("p2");
    esta("p2", {0, 0});
    quadros(1);
    esta("p2", {1000, 0});
    quadros(1);
    // A gap of 1000 px is not walked: he is there within one frame.
    EXPECT_THAT(x(), DoubleNear(1000, 0.01));
    esta("p2", {1300, 0});
    quadros(1, 0.016);
    // A gap of 300 px is walked. One frame of 0.016 s covers 0.16 of it, so he gets to 1048.
    EXPECT_THAT(x(), DoubleNear(1000 + 300 * 0.16, 0.5));
}

TEST_F(Vizinhos, AparecemComAFichaESomemComOAdeus) {
    esta("p2", {10, 10});
    quadros(1);
    EXPECT_EQ(jogo.outros->ator("p2"), nullptr) << "nobody knows who that is";
    chega("p2");
    esta("p2", {10, 10});
    quadros(1);
    // Counted while he is there: when he leaves, his name must go from the layer along with his
    // actor.
    const size_t nomes = jogo.mundo->nomes.filhos().size();
    EXPECT_NE(jogo.outros->ator("p2"), nullptr);
    EXPECT_EQ(jogo.outros->circulos().size(), 1U);
    dizer("jog-", dic({{"id", "p2"}}));
    quadros(1);
    EXPECT_EQ(jogo.outros->ator("p2"), nullptr);
    EXPECT_LT(jogo.mundo->nomes.filhos().size(), nomes);
}

TEST_F(Vizinhos, AchaSeOMaisPertoQueServe) {
    chega("p2"), chega("p3", dic({{"guilda", "ABC"}}));
    esta("p2", {100, 100}), esta("p3", {140, 100});
    quadros(1);
    // Measured from p2's own place, p2 is 0 px away and p3 is 40.
    const Vec2 aqui = jogo.outros->onde("p2").value();
    const auto perto = [&](double px, bool da_guilda) {
        return jogo.outros->mais_perto(aqui, px,
                                       [&](const Outro& o) { return !da_guilda || o.ficha.tem("guilda"); });
    };
    EXPECT_EQ(perto(50, false), "p2");
    // The nearer one has no guild and is passed over, so the next who fits is taken. Within 30 px
    // nobody is left, and the answer is an empty id.
    EXPECT_EQ(perto(50, true), "p3");
    EXPECT_EQ(perto(30, true), "");
}

TEST_F(Vizinhos, FalamEmBaloesQueSeTrocamEAcabam) {
    chega("p2");
    esta("p2", {10, 10});
    quadros(1);
    const auto fala = [](const char* de, const char* texto, Valor canal = {}) {
        dizer("chat", dic({{"de", de}, {"texto", texto}, {"canal", canal}}));
    };
    fala("p2", "oi");
    fala("p2", "alguém aí?");
    fala("p1", "eu");
    fala("p2", "segredo", "guilda");
    fala("p9", "quem sou?");
    quadros(1);
    // One for p2, whose second line took the place of the first, and one for the player himself.
    // What is said in the guild and what comes from somebody unknown gets no balloon.
    EXPECT_EQ(baloes(), 2U);
    segundos(5.1);
    EXPECT_EQ(baloes(), 0U);
}

TEST_F(Vizinhos, OsTirosDosOutrosVoamEAcabamSemFerir) {
    chega("p2");
    chega("p3");
    esta("p2", {450, 495});
    // p2 stands 50 px from the player, p3 1500 px away.
    esta("p3", {2000, 495});
    quadros(1);
    const auto atira = [&](const char* de) {
        const Valor tiro = dic({{"k", "a"}, {"c", "mago"}, {"j", "p1"}});
        dizer("rede", dic({{"tipo", "fx"}, {"de", de}, {"dados", tiro}}));
    };
    const auto voando = [&] {
        size_t n = 0;
        for (const auto& f : jogo.mundo->nomes.filhos()) n += f->nome == "Voo";
        return n;
    };
    atira("p2");
    EXPECT_EQ(voando(), 0U) << "a class without shots";
    // Only a class with a "tiro" in this table sends something flying, which is why the same
    // message showed nothing before.
    const Valor classes = dic({{"mago", dic({{"tiro", dic({{"velM", 9}})}})}});
    dados().trocar("game", dic({{"fxRemoto", dic({{"classes", classes}})}}));
    atira("p2");
    atira("p3");  // too far away to be seen
    atira("p9");
    segundos(0.25);  // it takes shape in his hand first
    // Only the shot of p2: p3 is too far away, and p9 has no card.
    EXPECT_EQ(voando(), 1U);
    segundos(1);
    EXPECT_EQ(voando(), 0U);
}

// Skills end by the clock. A stage that is slower than four frames a second counts less than passes.
TEST_F(Vizinhos, OQueSeVeDeUmaHabilidadeAcabaComElaTambemEmMaquinasLentas) {
    const Ref<Visual> aura = Fx::desenho(jogo, {500, 500}, 2000, [](Pintor&, double) {});
    // Three frames of 0.6 s make 1.8 s, less than the 2000 ms of the effect. The fourth makes 2.4
    // s, and the reference turns empty as the effect goes.
    quadros(3, 0.6);
    EXPECT_TRUE(aura);
    quadros(1, 0.6);
    EXPECT_FALSE(aura);
}

TEST_F(Vizinhos, ORaioDeOutroSaltaDeUmMonstroAoMaisPerto) {
    dados().trocar("classes",
                   json_ou_nulo(R"({"classes": [{"id": "mago", "specializations": [{"id": "a", "skills": [
        {"id": "RAIO", "combatProfile": "relampago", "targetType": "enemy", "fxAt": "target", "effectFrames": ["X"]}
        ]}]}]})"));
    chega("p2");
    esta("p2", {450, 495});
    // The gaps are 80, 80 and 280 px, so the lightning reaches three of the four.
    for (const double x : {560, 640, 720, 1000})  // the last one is too far to jump to
        jogo.monstros->criar(dic({{"name", "Rato"}, {"level", 1}, {"hp", 10}}), {x, 500});
    quadros(2);
    const auto vistos = [&] { return jogo.cena().objetos->filhos().size(); };
    // Counted once the monsters stand on the stage, so that the difference below is the lightning
    // alone.
    const size_t antes = vistos();
    const Valor raio = dic({{"k", "h"}, {"c", "mago"}, {"s", "RAIO"}, {"px", 560}, {"py", 500}});
    dizer("rede", dic({{"tipo", "fx"}, {"de", "p2"}, {"dados", raio}}));
    // One new node for each of the three monsters that are reached.
    EXPECT_EQ(vistos(), antes + 3);
    segundos(1);
    EXPECT_EQ(vistos(), antes);
}

TEST_F(Vizinhos, InimigoSoEmGuerraEDoOutroLado) {
    // Without factions switched on in the table there is no war, and so no enemies.
    dados().trocar("game", dic({{"faccoes", dic({{"ativo", true}})}}));
    chega("p2", dic({{"faccao", "rerez"}}));
    const Outro& o = jogo.outros->jogadores["p2"];
    EXPECT_FALSE(jogo.outros->inimigo(o)) << "of no side yet";
    jogo.outros->minha_faccao = "zavivu";
    EXPECT_TRUE(jogo.outros->inimigo(o));
    // The same neighbour, now of the player's own side: only the comparison of the two has
    // changed.
    jogo.outros->minha_faccao = "rerez";
    EXPECT_FALSE(jogo.outros->inimigo(o));
}

}  // namespace
