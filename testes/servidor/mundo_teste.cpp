// Who sees whom, who hears whom, and where nobody may go.
#include <gmock/gmock.h>

#include <algorithm>
#include <random>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/jogo/masmorras/masmorras_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/portas.h"
#include "servidor/mundo/posicao_salva.h"
#include "testes/casa/elenco.h"

using testing::ElementsAre;

namespace {

// Runs a real server and drives it with heroes who speak to it over their connections, then checks
// both the notices they get and what the server itself holds about them. Positions go in through
// "pos"; the server's tick turns them into the sorted list of ids that a connection sees, and
// notices of coming and going follow from that. So a test reports places first, lets a tick pass,
// and looks afterwards. The cases go on from sight and chat to refused places, dungeon hours and
// portals, drowning, death, and messages passed between games.
class MundoTeste : public Elenco {
  protected:
    // Reports a place and waits until the server has dealt with it.
    void ir(Heroi& h, double x, double y, const Valor& mais = dic()) {
        // What is in mais is laid over x and y, so a caller can add a map or a boat and can also
        // replace x itself, even with a text, as the list of refused places does.
        const Valor m = dic({{"x", x}, {"y", y}});
        m.fundir(mais);
        // Sending "pos" doesn't wait for anything. The ping is answered after it on the same
        // connection, so once pedir returns the position has been taken or refused.
        h.rede.mandar("pos", m);
        h.pedir("ping");
    }
    bool ve(const Heroi& a, const Heroi& b) {
        const auto& vendo = conexao(a)->estado<MundoServidor::Olhar>().vendo;
        // The binary search needs vendo in ascending order of id. NobodyIsOverlooked compares it
        // with a sorted list and so guards that order too.
        return std::binary_search(vendo.begin(), vendo.end(), b.id);
    }
    int quantos(const Heroi& h, const std::string& tipo) {
        // Counts what has piled up in avisos since it was last cleared; whoever wants the count
        // from a certain moment clears it first.
        return static_cast<int>(
            std::count_if(h.avisos.begin(), h.avisos.end(), [&](const auto& a) { return a.first == tipo; }));
    }
};

}  // namespace

TEST_F(MundoTeste, PlayersSeeEachOtherTalkAndPart) {
    abrir();
    Heroi lia, bia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    // The level and the worn skin are set in the server's record. What Bia's game claims next,
    // level 700, BOSS_1 and a title, must lose against them: Lia is told level 7, ruiva_2 and no
    // title.
    conexao(bia)->ch.por("level", 7);
    dados().trocar("items", json_ou_nulo(R"({"items": {"ITM_SKIN": {"skin": {"char": "ruiva_2"}}}})"));
    conexao(bia)->ch.dic_em("equipment").por("skin", "ITM_SKIN");
    bia.rede.mandar("aparencia", dic({{"skin", "BOSS_1"}, {"nivel", 700}, {"titulo", "[Rainha]"}}));
    // Bia's arrival may have brought a jog+ before she wore anything, so wait for one whose skin
    // is a text before comparing the whole notice.
    ASSERT_TRUE(ate([&] { return lia.aviso("jog+")["skin"].eh_texto(); }));
    EXPECT_EQ(
        lia.aviso("jog+"),
        json_ou_nulo(R"({"id": "p2", "nome": "Bia", "classe": "guerreiro", "nivel": 7, "skin": "ruiva_2",
        "guilda": null, "gn": null, "gc": null, "titulo": null, "faccao": "zavivu", "cor": ""})"));
    // Coordinates reach the others as whole numbers, rounded to the nearest: 100.6 becomes 101 and
    // 900.4 becomes 900.
    ir(bia, 100.6, 900.4, dic({{"dir", "left"}, {"anim", "walk"}}));
    ASSERT_TRUE(ate([&] { return lia.aviso("vis")["j"][0][1] == Valor(101); }));
    EXPECT_EQ(lia.aviso("vis"),
              json_ou_nulo(R"({"j": [["p2", 101, 900, "left", "walk", 0, 0, 100, 100, 0, 0]]})"));

    // Outer blanks go, a run of white space becomes one blank and the control character is
    // dropped, which leaves "oi, Bia". The blank after \x7f also ends the escape.
    lia.rede.mandar("chat", dic({{"texto", "  oi,\n Bia\x7f "}}));
    ASSERT_TRUE(ate([&] { return !bia.aviso("chat").nulo() && !lia.aviso("chat").nulo(); }));
    EXPECT_EQ(bia.aviso("chat"), dic({{"de", "p1"}, {"nome", "Lia"}, {"texto", "oi, Bia"}}));
    // The speaker gets her own line back in the same form as her listeners.
    EXPECT_EQ(lia.aviso("chat"), bia.aviso("chat"));
    // The first of these is empty once trimmed, and the last comes too soon after "oi, Bia" and
    // "dois". Lia's ping makes sure that the server is done with them before Bia listens.
    for (const char* fala : {" ", "dois", "a terceira num segundo"})
        lia.rede.mandar("chat", dic({{"texto", fala}}));
    lia.pedir("ping");
    EXPECT_EQ(bia.ouvir("chat")["texto"].vista(), "dois");

    // As far as one can see, and a step further.
    ir(lia, 100, 500);
    // 1900 - 100 = 1800 px is still within sight; one pixel more and Bia is gone for Lia.
    ir(bia, 1900, 500);
    // The ping in ir proves that the position arrived, not that the lists of who sees whom were
    // made anew. That takes a tick, hence the short wait.
    passar(0.25);
    EXPECT_TRUE(ve(lia, bia) && ve(bia, lia));
    ir(bia, 1901, 500);
    ASSERT_TRUE(ate([&] { return lia.aviso("jog-") == dic({{"id", "p2"}}); }));
    EXPECT_FALSE(ve(lia, bia));
    // Both meet on one spot, then Bia steps into a house. She is 200 px away by the numbers, but
    // on another map, and that alone must hide her.
    ir(lia, 100, 300), ir(bia, 100, 300);
    ir(bia, 100, 500, dic({{"mapa", "int:casa_3_3"}}));
    passar(0.25);
    EXPECT_FALSE(ve(lia, bia));
    ir(lia, 100, 500, dic({{"mapa", "int:casa_3_3"}}));
    ASSERT_TRUE(ate([&] { return ve(bia, lia); }));

    // Lia already holds a jog- from the walk out of sight; without clearing it the count below
    // would not start at zero.
    lia.avisos.clear();
    bia.rede.desconectar();
    ASSERT_TRUE(ate([&] { return quantos(lia, "jog-") == 1; }));
}

// The grid against the plain rule: everyone compared with everyone.
TEST_F(MundoTeste, NobodyIsOverlooked) {
    abrir();
    // A fixed seed draws the same numbers on every run, so a failure can be repeated.
    std::mt19937 acaso(7);
    const auto ate_n = [&](int n) { return static_cast<int>(acaso() % static_cast<unsigned>(n)); };
    std::vector<Conexao::Ref> todos;
    for (int i = 0; i < 240; ++i) {
        const auto cx = std::make_shared<Conexao>();
        cx->id = 1000 + i;
        cx->conta = Conexao::Conta{.id = 1, .email = "", .convidado = false, .admin = i % 20 == 0};
        // Character ids fall from 9000 while connection ids rise from 1000. A list kept in the
        // order of connections would therefore come out backwards and fail the comparison with the
        // sorted ids.
        cx->pers = Conexao::Pers{.id = 9000 - i, .nome = "", .classe = "", .faccao = ""};
        servidor->presentes.por(cx);
        servidor->mundo->entrar(cx, {}, lista({3, 4}));
        todos.push_back(cx);
    }
    // A made-up rule that the check below can work out for itself: 1000 and 1002 are one group, as
    // 2002 is 7 * 286, while 1000 and 1001 are not.
    servidor->mundo->mesmo_grupo = [](const auto& a, const auto& b) { return (a->id + b->id) % 7 == 0; };
    servidor->mundo->barrado = nullptr;  // here everyone walks through walls

    const char* mapas[] = {"mundo", "mundo", "mundo", "int:casa"};
    // With radius 0 the places shrink to x 0 or 1 and y 0, so only those on the very same spot may
    // see each other.
    for (const double raio : {1800.0, 700.0, 0.0}) {
        const Valor S = dados().obter("servidor");
        S["rede"].por("raioVisaoPx", raio);
        dados().trocar("servidor", S);
        // The later rounds start from the lists of the round before, so dropping those who went
        // out of sight is tried as well as finding new ones.
        for (int volta = 0; volta < 3; ++volta) {
            for (const auto& cx : todos) {
                // Places a radius apart from each other, so that many stand just at the limit of sight.
                const double x = ate_n(9) * raio / 2 - 3 * raio + ate_n(2), y = ate_n(7) * raio / 2 - raio;
                // For radius 1800, x runs from -5400 to 1800 in steps of 900, sometimes with one
                // pixel added. Two heroes two steps apart in one row are thus 1799, 1800 or 1801
                // px from each other, on both sides of the limit. Negative places are among them.
                servidor->mundo->posicao(cx, dic({{"mapa", mapas[ate_n(4)]}, {"x", x}, {"y", y}}));
                // About one in five is hidden for a minute, longer than the round should take; 0
                // means not hidden.
                cx->estado<Presenca>().furtivo_ate = ate_n(5) == 0 ? JS::agora() + 60000 : 0;
            }
            servidor->mundo->tick();
            size_t pares = 0;
            for (const auto& a : todos) {
                std::vector<int64_t> certo;
                std::vector<Conexao::Ref> a_vista;
                for (const auto& b : todos) {
                    const auto &pa = *a->estado<Presenca>().pos, &pb = *b->estado<Presenca>().pos;
                    // A distance equal to the radius still counts as seen, which is why this
                    // leaves out only what is greater.
                    if (a == b || pa.mapa != pb.mapa || std::hypot(pa.x - pb.x, pa.y - pb.y) > raio) continue;
                    a_vista.push_back(b);
                    // Two answers are built here. a_vista holds whoever stands near enough, hidden
                    // or not; certo leaves out the hidden unless the watcher is an admin or of the
                    // same group.
                    const bool oculto = b->estado<Presenca>().furtivo_ate > JS::agora();
                    if (!oculto || a->admin() || (a->id + b->id) % 7 == 0) certo.push_back(b->pers_id());
                }
                std::sort(certo.begin(), certo.end());
                ASSERT_EQ(a->estado<MundoServidor::Olhar>().vendo, certo) << raio << " " << a->id;
                EXPECT_THAT(servidor->mundo->a_vista(a), testing::UnorderedElementsAreArray(a_vista));
                pares += certo.size();
            }
            // Empty lists would agree with each other just as well. This makes sure that there was
            // something to compare.
            EXPECT_GT(pares, 100u);
        }
    }
}

TEST_F(MundoTeste, OnlyRealPlacesAreTaken) {
    abrir();
    // One turn lasts 10 + 60 = 70 minutes and the two dungeons take turns. The clock is then set
    // one second into turn 800001, an odd number, which belongs to the second one, mina.
    dados().trocar("masmorras", json_ou_nulo(R"({"geral": {"abertaMin": 10, "fechadaMin": 60},
        "masmorras": {"cripta": {"nome": "Cripta"}, "mina": {"nome": "Mina"}}})"));
    dados().trocar(
        "quests",
        json_ou_nulo(R"({"quests": [{"id": "m1", "masmorraMissao": {"id": "toca", "nivel": 3}}]})"));
    // The second dungeon's turn has just begun.
    JS::desloc = 70 * 60000.0 * (2 * 400000 + 1) - JS::agora() + 1000;
    Heroi lia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    conexao(lia)->ch.por("missoesSrv", json_ou_nulo(R"({"aceitas": {"m1": 1}})"));

    // Refused are misspelt maps, an x that is a text and an x beyond 1e7. Refused too are mina,
    // though open, and the dungeon of the accepted mission: reporting to be inside does not let
    // her in. A map left out means "mundo", and -1e7 is just within bounds.
    const struct {
        Valor mapa, x;
        bool fica;
    } casos[] = {
        {"mundo ", 5, false},        {"masm:Mina", 5, false},     {"int:", 5, false},
        {"int:a b", 5, false},       {"mundo", "5", false},       {"mundo", 1e7 + 1, false},
        {"masm:cripta", 5, false},   {"masm:nada", 5, false},     {"masm:toca_q2", 5, false},
        {"masm:outra_q1", 5, false}, {"masm:toca_q1", 5, false},  {"masm:mina", 5, false},
        {"int:casa", 5, false},      {"int:casa_9_9", 5, false},  {"int:casa_3_3", 5, false},
        {"int:cela", 5, false},      {"int:Sala_10_20", 5, true}, {Valor(), -1e7, true},
    };
    for (const auto& c : casos) {
        // A refused message must change nothing, so both map and x are held against this copy.
        const Posicao antes = pos(lia);
        const std::string mapa = c.mapa.texto("mundo");
        // Asked twice, so that a refusal doesn't give way to mere repetition.
        for (int i = 0; i < 2; ++i) ir(lia, 0, 77, dic({{"mapa", c.mapa}, {"x", c.x}}));
        EXPECT_EQ(pos(lia).mapa, c.fica ? mapa : antes.mapa) << mapa;
        EXPECT_EQ(pos(lia).x, c.fica ? c.x.real() : antes.x) << mapa;
    }
    EXPECT_EQ(registros("seguranca:masmorra"), 10);
    // For one minute this opens a door to the room named here, and the same kind of report that
    // failed for int:casa_3_3 is now taken.
    Portas::deixar(*conexao(lia), "julgamento", JS::agora() + 60000);
    ir(lia, 0, 77, dic({{"mapa", "int:julgamento_3_3"}}));
    EXPECT_EQ(pos(lia).mapa, "int:julgamento_3_3") << "he was called there";
    // Where the map ends, nobody wants to wake up.
    EXPECT_EQ(conexao(lia)->estado<PosicaoSalva>().mundo->x, 320);

    // Open for ten minutes and one more, for clocks that go wrong.
    const auto aberta = [&](double minutos) {
        // The minutes add up from call to call: 10.5, then 11.5, then 70.1, which lies in the next
        // turn, when cripta is open.
        JS::desloc += minutos * 60000;
        return std::pair(servidor->masmorras->masmorra_aberta("cripta"),
                         servidor->masmorras->masmorra_aberta("mina"));
    };
    EXPECT_EQ(aberta(10.5), std::pair(false, true));
    EXPECT_EQ(aberta(1), std::pair(false, false));
    EXPECT_EQ(aberta(58.6), std::pair(true, false));
}

TEST_F(MundoTeste, ExtraPortalsOpenAnywhereInTheirRegions) {
    abrir();
    // Only mina is in the rotation, so cripta can't open by its hours and whatever opens it below
    // is a portal. Its region R0 is not in the world table, which leaves R1 to hold the portals.
    dados().trocar("masmorras",
                   json_ou_nulo(R"({"geral": {"abertaMin": 10, "rotacao": ["mina"]}, "masmorras": {
        "cripta": {"nome": "Cripta", "continente": "Zavivu", "regioes": ["R0", "R1"],
                   "entrada": {"tipo": "redemoinho_mar"}}, "mina": {"regioes": ["R9"]}}})"));
    dados().trocar("world", json_ou_nulo(R"({"regions": {"R1": {"tileX": 100, "tileY": 50, "widthTiles": 20,
                                                                "heightTiles": 4}}})"));
    Heroi lia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    EXPECT_EQ(servidor->masmorras->masm_invocar("nada", 1)["erro"].vista(), "Masmorra desconhecida.");
    EXPECT_EQ(servidor->masmorras->masm_invocar("mina", 1)["erro"].vista(),
              "Essa masmorra não tem região no mapa.");
    EXPECT_FALSE(servidor->masmorras->masmorra_aberta("cripta"));
    // The number wanted is cut to a whole one and kept between 1 and 20; what is no number counts
    // as 1. Together that makes 1 + 1 + 3 + 20 = 25 portals, while the last notice names just its
    // own 20.
    for (const auto& [pedidas, criadas] : {std::pair<Valor, int>{0, 1}, {"x", 1}, {3.9, 3}, {50, 20}})
        EXPECT_EQ(servidor->masmorras->masm_invocar("cripta", pedidas)["criadas"], Valor(criadas));
    EXPECT_TRUE(servidor->masmorras->masmorra_aberta("cripta"));
    const Valor todas = lia.pedir("masm:extras")["lista"];
    EXPECT_EQ(todas.tamanho(), 25u);
    EXPECT_EQ(lia.aviso("masm:extras")["novos"].tamanho(), 20u);
    for (const Valor& p : todas.elementos()) {
        // Three tiles are kept from the region's sides: x from 100 + 3 up to, but not including,
        // 100 + 20 - 3. Four tiles of height have no room for two such margins, so row 50 + 3 = 53
        // is what remains.
        EXPECT_TRUE(p["tx"].inteiro() >= 103 && p["tx"].inteiro() < 117 && p["ty"].inteiro() == 53);
        EXPECT_TRUE(p["mar"].logico() && p["resta"].real() > 0);
    }
    JS::desloc = 10.5 * 60000;
    EXPECT_EQ(servidor->masmorras->masm_remover(), 0) << "closed, though still on the way in";
    EXPECT_FALSE(servidor->masmorras->masmorra_aberta("cripta"));
}

TEST_F(MundoTeste, OpenWaterDrownsWhoWalksIntoIt) {
    abrir();
    int afogados = 0;
    servidor->mundo->ao_afogar = [&](const Conexao::Ref&) { ++afogados; };
    // Stands in for the real check of boats: one with a "t" is accepted, any other counts as no
    // boat.
    servidor->mundo->barco_ok = [](const Conexao::Ref&, const Valor& b, const Posicao&) {
        return b["t"].nulo() ? Valor() : b;
    };
    Heroi lia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    const double mar = 32 * 32 + 6, margem = 32 * 32 + 4;  // the feet are wet at the shore, the hero is not
    // Two reports from the water in a row are forgiven, and one from the shore starts the count
    // again. So four wet ones here drown nobody.
    for (const double y : {margem, mar, mar, margem, mar, mar}) ir(lia, 400, y);
    EXPECT_EQ(afogados, 0);
    ir(lia, 400, mar, dic({{"barco", dic({{"t", "bote"}})}}));
    EXPECT_EQ(pos(lia).barco["t"].vista(), "bote");
    // These boats have no "t" and are turned down. She is swimming after all, and the third report
    // drowns her.
    for (int i = 0; i < 3; ++i) ir(lia, 400, mar, dic({{"barco", dic({{"d", "N"}})}}));
    EXPECT_EQ(afogados, 1);
    ir(lia, 400, margem);
    // A leap of 400 px from the shore into the water gets no such patience: the first report is
    // enough.
    ir(lia, 800, mar);
    EXPECT_EQ(afogados, 2) << "in one leap";
}

// Until his game asks for it nobody wakes him, and nothing can strike him.
TEST_F(MundoTeste, TheDeadLieWhereTheyFellAndDoNoWork) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const Posicao antes = pos(h);
    servidor->vida->morrer(conexao(h), "um rato");
    // The step of 60 px is refused, but the pose and the side she fell on are still taken over.
    h.rede.mandar("pos", dic({{"x", antes.x + 60}, {"y", antes.y}, {"anim", "death"}, {"dir", "left"}}));
    h.pedir("ping");
    EXPECT_EQ(pos(h).x, antes.x);
    EXPECT_EQ(pos(h).anim + " " + pos(h).dir, "death left");
    // The requests carry no fields, yet the answer is that she is down: that is checked before
    // anything they ought to contain.
    for (const char* tipo :
         {"coleta:coletar", "coleta:raio", "pesca:lancar", "spot:racao", "coureiro:esfolar", "fazenda:plantar",
          "fazenda:colher", "fazenda:produto", "fazenda:alimentar", "fazenda:taxa", "fazenda:lance",
          "obra:entregar", "loja:vender", "loja:comprar", "npc:cofre", "npc:pacoteEntregar"})
        EXPECT_EQ(erro(h.pedir(tipo)), "Você está caído.") << tipo;
    // Looking things up stays open to the dead. These may fail for some other reason, so just this
    // one answer is ruled out.
    for (const char* tipo : {"spots:estado", "fazenda:lista", "coleta:cortados", "grupo:estado", "correio:caixa"})
        EXPECT_NE(erro(h.pedir(tipo)), "Você está caído.") << tipo;
}

TEST_F(MundoTeste, GamesTellEachOther) {
    abrir();
    servidor->mundo->conferir_repasse = {};  // what skills have to say to it
    const Valor S = dados().obter("servidor");
    S.por("repassar", json_ou_nulo(R"({"tipos": ["cura", "fx"]})"));
    S["rede"].por("repassePorSegundo", 4);
    dados().trocar("servidor", S);
    Heroi lia, bia, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    // Far beyond the 1800 px of sight, so Rui hears what is meant for him by name and not what
    // goes to those around.
    ir(rui, 4000, 600);
    const auto contar = [&](const char* json) {
        for (Heroi* h : {&lia, &bia, &rui}) h->avisos.clear();
        lia.rede.mandar("rede", json_ou_nulo(json));
        // Lia's ping comes first, so her message has been passed on before the others ask; their
        // own answers then arrive behind whatever was sent to them.
        for (Heroi* h : {&lia, &bia, &rui}) h->pedir("ping");
        return std::vector{quantos(lia, "rede"), quantos(bia, "rede"), quantos(rui, "rede")};
    };
    EXPECT_THAT(contar(R"({"tipo": "fx", "dados": {"id": "fogo"}})"), ElementsAre(0, 1, 0));
    EXPECT_EQ(bia.aviso("rede"), json_ou_nulo(R"({"tipo": "fx", "de": "p1", "dados": {"id": "fogo"}})"));
    EXPECT_THAT(contar(R"({"tipo": "ouro", "dados": {}})"), ElementsAre(0, 0, 0));
    // Named targets replace those in sight: Rui hears it from afar and Bia doesn't. A name given
    // twice counts once, the sender gets nothing back, and "p03", "p99" and 3 name nobody.
    EXPECT_THAT(contar(R"({"tipo": "fx", "dados": {"alvos": ["p3", "p3", "p1", "p03", "p99", 3]}})"),
                ElementsAre(0, 0, 1));
    // Too long, but it counts.
    const std::string longo = R"({"tipo": "fx", "dados": {"t": ")" + std::string(4096, 'a') + "\"}}";
    EXPECT_THAT(contar(longo.c_str()), ElementsAre(0, 0, 0));
    // The fourth within the second: the first fx, the one with targets and the long one went
    // before it, while "ouro", whose kind isn't on the list, was not counted. The next is the
    // fifth and is dropped.
    EXPECT_THAT(contar(R"({"tipo": "fx"})"), ElementsAre(0, 1, 0));
    EXPECT_THAT(contar(R"({"tipo": "fx"})"), ElementsAre(0, 0, 0));
}
