// What a player's game reports about its character, and what the server makes of it.
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "testes/casa/elenco.h"

// Plays a player's game against a running server and compares what the game told with what the
// server keeps. h.salvar sends the whole character, h.mandar_dono the part with his things and
// money. SetUp opens the server and has Lia born on h, whose ficha is the game's own copy and may
// drift from the server's. Results are read from the live character on the connection or, through
// guardada, from the stored one. JS::desloc moves the clock, so limits that depend on time can be
// tried without waiting.
class SavesTeste : public Elenco {
  protected:
    void SetUp() override {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    }

    static Valor coisa(const char* id, const Valor& qtd = 1, const Valor& meta = {}) {
        const Valor c = dic({{"id", id}, {"qty", qtd}});
        if (!meta.nulo()) c.por("meta", meta);
        return c;
    }
    // The returned Valor shares its data with the live character: a change through it reaches the
    // server's copy at once, so a state to be compared later has to be cloned first.
    Valor viva() { return conexao(h)->ch; }

    Heroi h;
};

// A whole save is sorted key by key. barSets and anotacoes are taken from the game; money,
// inventory and missions keep the server's state, although the save is answered with ok.
TEST_F(SavesTeste, TakesOverWhatThePlayerMayTellAndKeepsTheRest) {
    EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
    servidor->mex->mexer(h.id, [](const Valor& ch) {
        ch.por("missoesSrv", dic({{"aceitas", dic({{"m1", 1}})}}));
        ch.por("nivelTrava", Valor());
        ch.por("salaNova", dic({{"senha", 3}}));  // of a room that nobody has listed anywhere
        ch["currency"].por("bronze", 50);
    });
    const Valor meu = h.ficha.clonar();  // as his game knew it before
    meu.por("barSets", lista({1}));
    meu.por("anotacoes", lista({"ervas"}));
    meu["inventory"].por(0, coisa("ITM_ERVA_v01", 9));
    meu.por("currency", dic({{"bronze", 999}, {"conchas", 4}}));
    meu.por("missoesSrv", dic({{"aceitas", dic()}}));
    for (const char* chave : {"nivelTrava", "eventosSrv", "veiculos", "invExtra", "shipHold", "inventada"})
        meu.por(chave, 7);
    for (int vez = 0; vez < 2; ++vez) EXPECT_TRUE(h.salvar(meu)["ok"].logico());

    const Valor ch = guardada(h.id)["character"];
    EXPECT_EQ(ch["barSets"], lista({1}));
    EXPECT_EQ(ch["anotacoes"], lista({"ervas"}));
    EXPECT_TRUE(ch["inventory"][0].nulo());
    EXPECT_EQ(ch["currency"], dic({{"bronze", 50}}));
    EXPECT_EQ(ch["missoesSrv"]["aceitas"]["m1"].inteiro(), 1);
    EXPECT_EQ(ch["salaNova"]["senha"].inteiro(), 3);
    EXPECT_TRUE(ch["nivelTrava"].nulo());
    for (const char* chave : {"eventosSrv", "veiculos", "invExtra", "inventada"})
        EXPECT_FALSE(ch.tem(chave)) << chave;
    EXPECT_EQ(registros("save:chave-ignorada"), 1) << "for the one that nobody knows, once";

    // Leaving a key out means different things. animals, told in the first pass and missing in the
    // second, stays as last told; anotacoes is missing in both and disappears from the stored
    // character.
    for (const Valor& onde : {lista({dic({{"id", "A1"}, {"x", 3}})}), Valor()}) {  // told, and then left out
        meu.tirar("animals"), meu.tirar("anotacoes");
        if (!onde.nulo()) meu.por("animals", onde);
        EXPECT_TRUE(h.salvar(meu)["ok"].logico());
    }
    EXPECT_EQ(guardada(h.id)["character"]["animals"][0]["x"], Valor(3));
    EXPECT_FALSE(guardada(h.id)["character"].tem("anotacoes"));

    meu.por("name", "Bia");
    EXPECT_EQ(h.salvar(meu)["erro"].vista(), "Nome e classe não podem mudar.");
    EXPECT_TRUE(h.rede.conectado());
}

// The first save of a new character brings in nothing of its own: the sword and the 90 bronze are
// dropped without an error, and the empty missoesSrv does not wipe the mission noted before.
TEST_F(SavesTeste, ANewCharacterBeginsWithWhatTheServerGaveIt) {
    viva().por("missoesSrv", dic({{"aceitas", dic({{"m1", 1}})}}));  // accepted in the first seconds
    // h.dono() is built from h.ficha, so it has to be taken before the sword and the bronze are
    // put there.
    const Valor dono = h.dono();
    h.ficha["inventory"].por(0, coisa("ITM_ESPADA_v01"));
    h.ficha["currency"].por("bronze", 90);
    h.ficha.por("missoesSrv", dic());
    EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
    EXPECT_EQ(Personagem::parte_dono(viva()), dono);
    EXPECT_EQ(viva()["missoesSrv"]["aceitas"]["m1"].inteiro(), 1);
}

TEST_F(SavesTeste, ACharacterThatCannotBeTrueEndsTheLineAndChangesNothing) {
    const Valor antes = viva().clonar();
    h.ficha.por("level", 20);
    const Valor r = h.salvar(h.ficha);
    EXPECT_EQ(r["erro"].vista(), "O servidor recusou dados que não batem com o jogo.");
    EXPECT_TRUE(r["recusado"].logico());
    ASSERT_TRUE(ate([&] { return !h.rede.conectado(); }));
    EXPECT_EQ(h.aviso("aviso")["codigo"].inteiro(), 4010);
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));
    EXPECT_EQ(guardada(h.id)["character"], antes);
}

// Without forcing, the first save is taken at once and the next is answered with adiado and kept
// waiting. A tick takes it over once the interval has passed, and leaving the game stores it
// without that wait.
TEST_F(SavesTeste, ComeNoOftenerThanTheyMay) {
    JS::desloc = 0;
    h.ficha.por("barSet", 1);
    EXPECT_TRUE(h.salvar(h.ficha, false)["ok"].logico());
    h.ficha.por("barSet", 2);
    EXPECT_TRUE(h.salvar(h.ficha, false)["adiado"].logico());
    EXPECT_EQ(viva()["barSet"].inteiro(), 1);
    EXPECT_TRUE(servidor->vivo->tick(servidor->presentes.todos()).empty());
    EXPECT_EQ(viva()["barSet"].inteiro(), 1);
    JS::desloc += 5001;
    EXPECT_TRUE(servidor->vivo->tick(servidor->presentes.todos()).empty());
    EXPECT_EQ(viva()["barSet"].inteiro(), 2);

    h.ficha.por("barSet", 3);
    EXPECT_TRUE(h.salvar(h.ficha, false)["adiado"].logico());
    // The clock is not moved here, so barSet 3 can reach the store only through the departure
    // itself.
    h.rede.desconectar();
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));
    EXPECT_EQ(guardada(h.id)["character"]["barSet"].inteiro(), 3);
}

TEST_F(SavesTeste, NobodyForcesSavesWithoutEnd) {
    int agora = 0;
    // A save without adiado was taken at once, and agora counts those: forcing gets past the
    // interval, but for ten of twenty saves only. Ten seconds later one is taken at once again.
    for (int i = 0; i < 20; ++i) agora += !h.salvar(h.ficha)["adiado"].logico();
    EXPECT_EQ(agora, 10);
    JS::desloc = 10000;
    EXPECT_FALSE(h.salvar(h.ficha)["adiado"].logico());
}

// Times remembered from before now lie an hour ahead. A rule that simply waited for them to pass
// would hold back his money and his waiting save for that hour; both have to go on at once.
TEST_F(SavesTeste, AClockThatIsSetBackStopsNothing) {
    const auto mudar = [&](double bronze) {
        h.ficha["currency"].por("bronze", bronze);
        return h.mandar_dono(h.dono())["ok"].logico();
    };
    EXPECT_TRUE(mudar(50));
    EXPECT_TRUE(h.salvar(h.ficha, false)["ok"].logico());
    h.ficha.por("barSet", 1);
    EXPECT_TRUE(h.salvar(h.ficha, false)["adiado"].logico());
    JS::desloc = -3600e3;
    EXPECT_TRUE(mudar(60));
    servidor->vivo->tick(servidor->presentes.todos());
    EXPECT_EQ(viva()["barSet"].inteiro(), 1);
    JS::desloc += 5000;
    h.ficha.por("barSet", 2);
    EXPECT_FALSE(h.salvar(h.ficha, false)["adiado"].logico());
}

TEST_F(SavesTeste, WhatCouldNotBeStoredCostsNothing) {
    const Valor dono = h.dono();
    dono.por("bronze", 100);
    servidor->banco.executar(
        "CREATE TRIGGER cheio BEFORE UPDATE ON personagens BEGIN SELECT RAISE(FAIL, 'x'); END");
    for (int vez = 0; vez < 2; ++vez) {
        EXPECT_EQ(h.mandar_dono(dono)["erro"].vista(), "O servidor não conseguiu gravar: nada mudou.");
        EXPECT_EQ(viva()["currency"]["bronze"].inteiro(), 0);
    }
    servidor->banco.executar("DROP TRIGGER cheio");
    // 100 is all the bronze that may be gained at once, so this would fail if the two failed
    // attempts had been charged against it.
    EXPECT_TRUE(h.mandar_dono(dono)["ok"].logico()) << "the whole allowance is still there";
}

// Too much experience is cut down to the allowance and the save still succeeds; less than he has
// is ignored. A leap to level 60, however, is refused outright.
TEST_F(SavesTeste, ExperienceIsGrantedUpToAnAllowance) {
    EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
    servidor->mex->mexer(h.id, [](const Valor& ch) { ch.por("level", 40), ch.por("xp", 10); });
    const double um = RegrasCombate::xp_nivel(40), meio = std::floor(um / 2);
    const auto dizer = [&](double nivel, double xp) {
        h.ficha.por("level", nivel);
        h.ficha.por("xp", xp);
        EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
        return RegrasCombate::xp_entre(40, 0, viva()["level"].real(), viva()["xp"].real());
    };
    EXPECT_EQ(dizer(40, meio), meio);
    EXPECT_EQ(dizer(39, 0), meio) << "never back";
    EXPECT_EQ(registros("seguranca:xp-recusado"), 0);
    EXPECT_GT(2 * um, 1500);
    // The distance is measured from level 40 without xp, so the half level granted before counts
    // towards the two. The um / 60 leaves room for what refills while the test runs.
    EXPECT_LE(dizer(43, 0), 2 * um + um / 60) << "two levels' worth, and what the clock brought";
    EXPECT_EQ(registros("seguranca:xp-recusado"), 1);
    h.ficha.por("level", 60);
    EXPECT_TRUE(h.salvar(h.ficha)["recusado"].logico());
}

// The save is answered with ok even when the talents in it are too dear; the crystals lit before
// then stay. That is why acender returns what viva() holds and not the reply.
TEST_F(SavesTeste, CrystalsAreLitAsFarAsHisFragmentsReach) {
    const Valor classes = dados().obter("classes").clonar();
    classes["classes"][0]["specializations"].por(
        0, json_ou_nulo(
               R"({"id": "livre", "talentSystem": {"niveis": [1, 1, 9]}, "skills": [{"id": "CORTE"}]})"));
    dados().trocar("classes", classes);
    const auto acender = [&](const char* cor) {
        h.ficha.por("talents", dic({{"CORTE", dic({{cor, "T1"}})}}));
        EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
        return viva()["talents"]["CORTE"].chaves();
    };
    EXPECT_EQ(acender("roxo"), std::vector<std::string>{"roxo"});
    EXPECT_EQ(acender("vermelha"), std::vector<std::string>{"roxo"}) << "three, of which he has two";
    EXPECT_EQ(acender("verde"), std::vector<std::string>{"verde"});
}

// The server's own change raises the version by one, and the game has to name that version before
// its account is taken. An accepted move raises it no further.
TEST_F(SavesTeste, AThingIsMovedAndStaysMoved) {
    servidor->mex->mexer(h.id, [](const Valor& ch) {
        ch["inventory"].por(0, coisa("ITM_ERVA_v01", 5));
        for (const char* onde : {"shipHold", "boatFish", "vehicleCargo"})
            ch.por(onde, lista({coisa("ITM_SUMIU_v01", 1)}));  // the game knows it no longer
    });
    ASSERT_TRUE(ate([&] { return !h.aviso("pers:atualizar").nulo(); }));
    const Valor dono = h.aviso("pers:atualizar")["dono"];
    dono["inventory"].por(4, dono["inventory"][0]);
    dono["inventory"].por(0, Valor());

    // The second argument is added to the version h knows. With 0 the account is out of date, and
    // the reply brings the new version and the server's state, herbs still in place 0; with 1 it
    // is taken.
    const Valor velha = h.mandar_dono(dono, 0);
    EXPECT_EQ(velha["erro"].vista(), "desatualizado");
    EXPECT_EQ(velha["versao"].inteiro(), h.versao + 1);
    EXPECT_TRUE(velha["silencioso"].logico() && !velha["corrigir"]["inventory"][0].nulo());
    EXPECT_EQ(h.mandar_dono(dono, 1), dic({{"ok", true}}));
    EXPECT_EQ(conexao(h)->estado<EstadoFicha>().versao, h.versao + 1);
    EXPECT_EQ(guardada(h.id)["character"]["inventory"][4], coisa("ITM_ERVA_v01", 5));
    EXPECT_TRUE(guardada(h.id)["character"]["inventory"][0].nulo());
}

// A refusal must name its reason, send back the untouched state and leave the live character as it
// was. The accepted change stands last, because after it antes would no longer hold.
TEST_F(SavesTeste, OnlyThingsThatCanBeTrueAreTakenOver) {
    const Valor antes = h.dono();
    const auto mandar = [&](auto mudar) {
        const Valor dono = h.dono();
        mudar(dono);
        const Valor r = h.mandar_dono(dono);
        if (r["ok"].logico()) return std::string("ok");
        EXPECT_EQ(r["corrigir"], antes);
        EXPECT_EQ(Personagem::parte_dono(viva()), antes);
        return r["motivos"][0].texto();
    };
    // Fills the first places of a list, overwriting what is there and appending when the list is
    // shorter, so it also works on an empty hold.
    const auto com = [](const char* onde, const Valor& c, int quantos = 1) {
        return [=](const Valor& d) {
            for (int i = 0; i < quantos; ++i)
                d[onde].tamanho() > size_t(i) ? d[onde].por(i, c) : d[onde].juntar(c);
        };
    };
    EXPECT_EQ(mandar(com("inventory", coisa("ITM_PACOTE_v01"), 2)),
              "2 pacote(s) e 0 peixe(s) no inventário (cabe 1 pacote ou 1 peixe: o resto vai no transporte)");
    EXPECT_EQ(mandar(com("vehicleCargo", coisa("ITM_PACOTE_v01"))), "1 na carga do transporte (cabe 0)");
    EXPECT_EQ(mandar(com("bankItems", coisa("ITM_PACOTE_v01"))), "pacote guardado em bankItems");
    EXPECT_EQ(mandar(com("vehicleCargo", coisa("ITM_ERVA_v01"))),
              "só pacotes e peixes vão na carga do transporte");
    EXPECT_EQ(mandar(com("boatFish", coisa("ITM_ERVA_v01", "900"))), "quantidade inválida em boatFish");
    for (const Valor& mel : {Valor(3), Valor("3")})
        EXPECT_EQ(mandar(com("inventory", coisa("ITM_ESPADA_v01", 1, dic({{"mel", mel}})))),
                  "item com melhoria (+N) que o servidor não deu a você");
    // A stack holds 20 herbs at most, so it takes two full ones to get past the 20 things allowed
    // at once.
    EXPECT_EQ(mandar(com("inventory", coisa("ITM_ERVA_v01", 20), 2)),
              "ganhou 40 itens de uma vez (possível agora: 20)");
    EXPECT_EQ(mandar([](const Valor& d) { d.por("bronze", 101); }),
              "ganhou 101 de ouro de uma vez (possível agora: 100)");
    // Five single herbs stay within the allowance of 20, so what refuses them is the bank's four
    // places.
    EXPECT_EQ(mandar(com("bankItems", coisa("ITM_ERVA_v01"), 5)), "cofre com mais itens do que espaços");
    const auto vestir = [](const char* lugar, const char* o_que) {
        return [=](const Valor& d) { d["equipment"].por(lugar, o_que); };
    };
    EXPECT_EQ(mandar(vestir("x0", "ITM_ESPADA_v01")), "equipamento no lugar errado (x0)");
    EXPECT_EQ(mandar(vestir("offhand", "ITM_ESPADA_v01")), "equipamento no lugar errado (offhand)");
    EXPECT_EQ(mandar(com("boatFish", coisa("ITM_ERVA_v01"))), "só peixes vão no porão do barco de pesca");
    // One record for each refusal so far, two of them from the loop over mel. Another refused case
    // placed above has to raise this number.
    EXPECT_EQ(registros("seguranca:dono-recusado"), 13);
    EXPECT_TRUE(h.rede.conectado());
    EXPECT_EQ(mandar(vestir("arma", "ITM_ESPADA_v01")), "ok");
}

// Room is decided by the vehicle in use and by his ship, not by a bigger vehicle lying in his
// inventory.
TEST_F(SavesTeste, AHoldTakesWhatItIsMadeForWhateverElseHeOwns) {
    const auto com = [](const char* tabela, const char* mais) {
        const Valor t = dados().obter(tabela).clonar();
        t.fundir(json_ou_nulo(mais));
        dados().trocar(tabela, t);
    };
    com("game", R"({"vehicles": [{"id": "burro", "packages": 2}, {"id": "carrocao", "packages": 14}],
                    "barcos3": {"tipos": {"bote": {"porao": {"tipo": "misto", "cap": 1}}}}})");
    com("items", R"({"ships": {"BOTE": {"tipo3": "bote", "packages": 1}}})");
    dados().obter("items")["items"].por("CARROCAO", dic({{"use", "vehicle"}, {"vehicle", "carrocao"}}));
    dados().obter("items")["items"].por("ITM_PEIXE_F1", dic());
    mudar(h, [&](const Valor& ch) {
        ch.por("vehicle", "burro"), ch.por("ship", dic({{"type", "BOTE"}}));
        ch["inventory"].por(0, coisa("CARROCAO"));
    });
    const Valor peixe = coisa("ITM_PEIXE_F1"), pacote = coisa("ITM_PACOTE_v01");
    // With the burro, two parcels and a fish make 3 in a cargo of 2; the 14 of carrocao do not
    // count. In the second case the mixed hold has one place, which the fish takes, so 0 are left
    // for the parcel. In the third, two fish meet that same single place.
    const struct {
        Valor carga, navio, peixes;
        const char* erro;
    } casos[] = {
        {lista({pacote, pacote, peixe}), lista(), lista(), "3 na carga do transporte (cabe 2)"},
        {lista(), lista({pacote}), lista({peixe}), "1 pacotes no porão do navio (cabe 0)"},
        {lista(), lista(), lista({peixe, peixe}), "2 peixes no porão do barco de pesca (cabe 1)"},
    };
    for (const auto& c : casos) {
        const Valor dono = Personagem::parte_dono(viva()).clonar();
        dono.por("vehicleCargo", c.carga), dono.por("shipHold", c.navio), dono.por("boatFish", c.peixes);
        EXPECT_EQ(h.mandar_dono(dono, 1)["motivos"][0].vista(), c.erro);
    }
}

// What has been gained counts for the character, not for the line: once the 100 bronze are used
// up, neither entering again nor a new line with the same session brings a fresh allowance.
TEST_F(SavesTeste, ComingInAgainMakesNobodyRich) {
    const auto ganhar = [&](double bronze) {
        const Valor dono = h.dono();
        dono.por("bronze", dono["bronze"].real() + bronze);
        return h.mandar_dono(dono)["ok"].logico();
    };
    EXPECT_TRUE(ganhar(100));
    const std::string token = conexao(h)->token;
    for (int vez = 0; vez < 2; ++vez) {
        ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
        EXPECT_EQ(h.ficha["currency"]["bronze"].inteiro(), 100);
        EXPECT_FALSE(ganhar(50));
        h.rede.desconectar();  // the second time on a new line
        ASSERT_TRUE(h.entrar(servidor->porta()));
        ASSERT_TRUE(h.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    }
}

// The rules of each request would be worth nothing if a game could do the same by its own account of his things.
TEST_F(SavesTeste, NobodyGetsAroundTheCountersByTellingWhatHeHas) {
    const Valor itens = dados().obter("items").clonar();
    itens["items"].por("ITM_MACHADO_v01",
                       dic({{"name", "Machado"}, {"slot", "arma"}, {"use", "equip"}, {"level", 9}}));
    dados().trocar("items", itens);
    servidor->mex->mexer(h.id, [](const Valor& ch) {
        ch["inventory"].por(0, coisa("ITM_MACHADO_v01"));
        ch["inventory"].por(1, coisa("ITM_ERVA_v01", 5));
        ch["currency"].por("bronze", 50);
    });
    conexao(h)->estado<PosicaoSalva>().mundo = {3000, 300};  // far from any town
    const auto motivo = [&](const std::function<void(const Valor& dono)>& mudar) {
        const Valor dono = Personagem::parte_dono(viva()).clonar();
        mudar(dono);
        return h.pedir("pers:dono", dic({{"dono", dono}}))["motivos"][0].texto();
    };
    EXPECT_EQ(motivo([](const Valor& d) {
                  d["equipment"].por("arma", "ITM_MACHADO_v01");
                  d["inventory"].por(0, coisa("ITM_ESPADA_v01"));
              }),
              "equipamento que ele não veste: precisa do nível 9");
    EXPECT_EQ(motivo([](const Valor& d) {
                  d["bankItems"].por(0, d["inventory"][1]);
                  d["inventory"].por(1, Valor());
              }),
              "mexeu de longe em bankItems");
    // His money stays the same in sum, so no limit on gains could object; it is the distance that
    // refuses it.
    EXPECT_EQ(motivo([](const Valor& d) { d.por("bank", 50), d.por("bronze", 0); }),
              "mexeu de longe em bank");
    // A longer inventory gives no reason for refusal, but it is not taken over either: the live
    // one keeps its six places.
    EXPECT_EQ(motivo([](const Valor& d) { d["inventory"].redimensionar(60); }), "");
    EXPECT_EQ(viva()["inventory"].tamanho(), 6u);
}

// The bank has four places. A thing told at index 5 is neither lost nor refused: it moves up to
// the front, the list is cut to four, and the correction goes back along with ok.
TEST_F(SavesTeste, ABankThatWasLongerIsPutInOrder) {
    const Valor perto = dados().obter("servidor").clonar();
    // Lifts the rule about touching the bank from afar, so where the hero stands plays no part
    // here.
    perto["seguranca"].por("npcPerto", dic({{"ativo", false}}));
    dados().trocar("servidor", perto);
    const Valor dono = h.dono();
    dono["bankItems"].redimensionar(6);
    dono["bankItems"].por(5, coisa("ITM_ERVA_v01", 2));
    const Valor r = h.mandar_dono(dono);
    EXPECT_TRUE(r["ok"].logico() && r["silencioso"].logico());
    EXPECT_EQ(r["corrigir"]["bankItems"], lista({coisa("ITM_ERVA_v01", 2), Valor(), Valor(), Valor()}));
    EXPECT_EQ(viva()["bankItems"], r["corrigir"]["bankItems"]);
}
