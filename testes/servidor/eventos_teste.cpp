// The arena's games, from the call to the prizes, and the merchant in the sewers.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <set>
#include <utility>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "motor/valores/espelho.h"
#include "motor/valores/json.h"
#include "servidor/jogo/eventos/agenda_do_esgoto.h"
#include "servidor/jogo/eventos/esgoto_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

// The side of a tile in the units of a position: the tests think in tiles, the server in these.
constexpr double T = 32;

class ArenaTeste : public Elenco {
  protected:
    // The first DA_CASA heroes share one connection address. It is by this that the gold of a
    // house is limited.
    static constexpr size_t TODOS = 20, DA_CASA = 6;

    // It is noon, and both games begin at twenty past.
    ArenaTeste() {
        // The shift is cleared first, so that agora gives the real time. Taking off the part of
        // the day that has passed leads to midnight, and a day and a half more to the next noon.
        JS::desloc = 0;
        JS::desloc = DIA_MS * 1.5 - std::fmod(JS::agora(), DIA_MS);
        tabela("20");
        dados().trocar("classes", json_ou_nulo(R"({"classes": [{"id": "guerreiro", "inicial": true,
            "specializations": [{"id": "livre", "attributes": {"hp1": 100, "hp60": 100}}]}]})"));
    }
    // The shift is shared by the whole program and would otherwise carry over into the next test.
    ~ArenaTeste() override { JS::desloc = 0; }
    // Places in nascer are tiles counted from the centre of the field (90, 15): red begins 8 tiles
    // to the left of it, blue 8 to the right.
    static void tabela(const std::string& minuto) {
        const Valor t = json_ou_nulo(R"({"fuso": "UTC", "inscricaoMin": 15, "onde": "no campo. Longe daqui",
            "inscricaoOnde": "o Mestre", "campo": {"centro": [90, 15], "raioTiles": 10, "raioFolgaTiles": 6}, "eventos": {
            "guerra": {"nome": "Guerra", "min": 4, "max": 20, "premios": {"vencedor": {"ouro": 300, "xp": 10},
                "perdedor": {"ouro": 100}}, "nascer": {"vermelho": [[-8, 0], [-8, 1]], "azul": [[8, 0], [8, 1]]}},
            "cacada": {"nome": "Caçada", "pontosAbate": 40, "premios": {"vencedor": {"ouro": 300}, "perdedor": {"ouro": 100}},
                "nascer": {"cacador": [[0, 0]], "presa": [[12, 0]]}}}})");
        for (const char* tipo : {"guerra", "cacada"}) t["eventos"][tipo].por("horario", "12:" + minuto);
        dados().trocar("eventos", t);
    }
    void chamar(size_t quantos = TODOS) {
        abrir();
        for (size_t i = 0; i < quantos; ++i) {
            ASSERT_NO_FATAL_FAILURE(nascer(gente[i], "Gente" + std::string(1, static_cast<char>('a' + i))));
            // The first six live in one house.
            conexao(gente[i])->ip = "10.0.0." + std::to_string(i < DA_CASA ? 0 : i);
            // Each hero stands on a tile of his own, 5 + i, so that a test can tell whether he
            // came back to his own place.
            por(gente[i], 5 + static_cast<double>(i), 5);
        }
    }
    // The place is set on the server without walking. In the open it also becomes the last open
    // place to return to. In a house that one stays as it was, which the test about houses relies
    // on.
    void por(const Heroi& h, double tx, double ty, const char* mapa = "mundo") {
        auto& pos = conexao(h)->estado<Presenca>().pos;
        pos->x = tx * T, pos->y = ty * T, pos->mapa = mapa;
        if (pos->no_mundo()) conexao(h)->estado<PosicaoSalva>().mundo = {pos->x, pos->y};
    }
    // Time goes by, and the second in which it is seen.
    void andar(double ms) {
        // However long the jump, the games see it as a single tick. What a player did before it
        // must be shown to them by a short step first.
        JS::desloc += ms;
        servidor->eventos->tick();
    }
    void jogar(const char* tipo) {
        // Six minutes past noon, the sign-up that opens at 12:05 is open. Fifteen more lead past
        // 12:20.
        andar(6 * MINUTO_MS);
        for (Heroi& h : gente)
            if (h.id) {
                ASSERT_TRUE(h.pedir("evento:entrar", dic({{"tipo", tipo}}))["ok"].logico());
            }
        andar(15 * MINUTO_MS);  // the count begins …
        andar(31000);           // … and ends
        // Their games take them to where they were sent.
        for (Heroi& h : gente)
            if (const Valor la = h.id ? h.ouvir("evento:ir") : Valor(); la["inicio"].logico())
                por(h, la["x"].real() / T, la["y"].real() / T);
    }
    Valor eu(Heroi& h) { return h.ouvir("evento:estado")["eu"]; }
    // The events name a player as "p" and his id. The id must belong to one of gente.
    Heroi& de(const Valor& jid) {
        return *std::ranges::find_if(
            gente, [&](const Heroi& h) { return "p" + std::to_string(h.id) == jid.vista(); });
    }
    // The blow has to be marked first: morrer is not told who struck, so the fall is credited by
    // that mark.
    void derrubar(Heroi& quem, Heroi& por_quem) {
        servidor->pvp->marcar_golpe(conexao(por_quem), conexao(quem));
        servidor->vida->morrer(conexao(quem), "alguém");
    }

    std::array<Heroi, TODOS> gente;
};

}  // namespace

TEST_F(ArenaTeste, AWarOfTwentyFromTheCallToThePrizes) {
    ASSERT_NO_FATAL_FAILURE(chamar());
    Heroi& ela = gente[0];
    // It is still noon, and the sign-up opens 15 minutes before 12:20, so nobody gets in yet.
    servidor->eventos->tick();
    EXPECT_EQ(ela.pedir("evento:entrar", dic({{"tipo", "guerra"}}))["erro"].vista(),
              "As inscrições da Guerra abrem 15 min antes das 12:20.");
    ASSERT_NO_FATAL_FAILURE(jogar("guerra"));
    EXPECT_EQ(ela.pedir("evento:entrar", dic({{"tipo", "cacada"}}))["erro"].vista(),
              "Você já está inscrito num evento.");
    EXPECT_EQ(ela.pedir("tele:iniciar")["erro"].vista(),
              "Da Arena não se foge: no fim do evento você volta para onde estava.");

    // times[1] is red and times[0] is blue, as the index is the answer to whether he is red.
    std::set<std::string> times[2];
    for (Heroi& h : gente) {
        const Valor meu = eu(h);
        const bool vermelho = meu["time"].vista() == "vermelho";
        times[vermelho].insert("p" + std::to_string(h.id));
        EXPECT_EQ(meu["inimigos"].tamanho(), 10);
        EXPECT_EQ(meu["aliados"].tamanho(), 9);
        // The middle of the tile where the side begins: red at 82 * 32 + 16 = 2640, blue at 98 *
        // 32 + 16 = 3152.
        EXPECT_EQ(h.ouvir("evento:ir")["x"].real(), (90 + (vermelho ? -8 : 8)) * T + T / 2);
    }
    EXPECT_EQ(times[0].size(), 10);

    // Who strikes whom, and what a fall is worth.
    Heroi &inimigo = de(eu(ela)["inimigos"][0]), &amigo = de(eu(ela)["aliados"][0]);
    EXPECT_EQ(servidor->eventos->permite(conexao(ela), conexao(inimigo)), true);
    EXPECT_EQ(servidor->eventos->permite(conexao(ela), conexao(amigo)), false);
    derrubar(inimigo, ela);
    // The game reports the death as usual and learns that it belongs to the event.
    EXPECT_TRUE(inimigo.pedir("jogador:morri")["evento"].logico());
    EXPECT_EQ(servidor->eventos->permite(conexao(ela), conexao(inimigo)), false) << "he lies there";
    const auto golpe = [&](const Heroi& em) {
        return ela.pedir("pvp:golpe", dic({{"alvo", "p" + std::to_string(em.id)}, {"d", 1}}))["erro"].texto();
    };
    EXPECT_EQ(golpe(inimigo), "O alvo já caiu.");
    EXPECT_EQ(golpe(amigo), "No evento você só ataca o seu adversário.");
    derrubar(amigo, ela);
    const std::string meu_time = eu(ela)["time"].texto(), outro = meu_time == "azul" ? "vermelho" : "azul";
    // The enemy's fall gave a point and the friend's gave none, so the score of her side is 1.
    EXPECT_EQ(ela.ouvir("evento:estado")["placar"][meu_time].inteiro(), 1) << "not for a friend";
    // Five seconds later the fallen one lives again and is sent back into the field.
    andar(5000);
    EXPECT_FALSE(servidor->vida->morto(conexao(inimigo)));
    EXPECT_TRUE(inimigo.ouvir("evento:ir")["renascer"].logico());
    EXPECT_TRUE(conexao(ela)->ch["pkSrv"]["mortes"].real() == 0) << "no murder";

    // All but one leave the place where they were put.
    Heroi* parado = &gente[1];
    while (parado == &inimigo || parado == &amigo) ++parado;
    size_t sem_ouro = 0;
    for (Heroi& h : gente)
        if (&h != parado) por(h, 90, 15);
    // This short tick lets the server see that the others have moved. In the long step alone the
    // war would end before that was noticed.
    andar(1000);
    andar(5 * MINUTO_MS);
    // Standing where he was put earns him nothing, neither gold nor a prize of any other kind.
    EXPECT_TRUE(parado->ouvir("evento:fim")["premio"].vazio());
    EXPECT_EQ(ouro(*parado), 0);
    for (size_t i = 0; i < TODOS; ++i) {
        Heroi& h = gente[i];
        if (&h == parado) continue;
        const Valor fim = h.ouvir("evento:fim"), volta = h.aviso("evento:ir"), &ch = conexao(h)->ch;
        // Her side leads by 1 to 0, so the winners are those in her set, whichever colour that is.
        const bool venceu = times[meu_time == "vermelho"].contains("p" + std::to_string(h.id));
        EXPECT_EQ(fim["resultado"].vista(), venceu ? "vencedor" : "perdedor");
        // Gold and experience are told apart: a winner without gold still gets his 10 xp. Only
        // somebody from the shared house may go without gold.
        const bool pago = fim["premio"]["ouro"].real() > 0;
        EXPECT_EQ(ch["currency"]["bronze"].real(), !pago ? 0 : venceu ? 300 : 100);
        EXPECT_EQ(fim["premio"]["xp"].real(), venceu ? 10 : 0) << "for everybody";
        EXPECT_TRUE(pago || i < DA_CASA);
        sem_ouro += !pago;
        EXPECT_EQ(ch["eventosSrv"]["vitorias"].real(), venceu);
        EXPECT_TRUE(volta["fim"].logico());
        EXPECT_EQ(volta["x"].real(), (5 + static_cast<double>(i)) * T);
    }
    // Six live there and four are paid, which leaves 2 without gold. If the idle one is among
    // those six he is not counted, so it is 1.
    EXPECT_EQ(sem_ouro, DA_CASA - 4 - (parado < &gente[DA_CASA])) << "gold for four of a house";
    EXPECT_FALSE(servidor->eventos->jogando(ela.id));
    andar(1000);
    EXPECT_EQ(ela.pedir("evento:estado")["l"][1]["fase"].vista(), "fechado") << "once a day";
}

TEST_F(ArenaTeste, AGameThatAnOperatorCallsSaysWhenItReallyBegins) {
    ASSERT_NO_FATAL_FAILURE(chamar(1));
    // 185 seconds after noon is 12:03:05, so the call must name 12:03 and not the 12:20 of the
    // table.
    servidor->eventos->forcar(conexao(gente[0]), dic({{"tipo", "guerra"}, {"inscricaoSeg", 185}}));
    EXPECT_EQ(gente[0].ouvir("evento:anuncio")["linhas"][0].vista(),
              "Começa às 12:03. Inscreva-se com o Mestre.");
}

TEST_F(ArenaTeste, TheLogSaysWhoCallsAGameAndWhoEndsIt) {
    ASSERT_NO_FATAL_FAILURE(chamar(4));
    const Conexao::Ref ela = conexao(gente[0]);
    // Ending a game that is not running changes nothing and must not be recorded as if it did.
    servidor->eventos->encerrar(ela, dic({{"tipo", "guerra"}}));
    EXPECT_EQ(registros("admin:evento"), 0) << "there was none";
    ASSERT_NO_FATAL_FAILURE(jogar("guerra"));
    servidor->eventos->encerrar(ela, dic({{"tipo", "guerra"}}));
    // An operator can open a game again on the same day, after it was ended. The record keeps both
    // acts in order, with the account behind them.
    servidor->eventos->forcar(ela, dic({{"tipo", "guerra"}}));
    EXPECT_EQ(linha("SELECT group_concat(detalhe) d, contaId FROM registros WHERE tipo = 'admin:evento'"),
              dic({{"d", "terminou Guerra,abriu Guerra"}, {"contaId", ela->conta->id}}));
}

TEST_F(ArenaTeste, AHuntOfTwentyIsTenDuels) {
    ASSERT_NO_FATAL_FAILURE(chamar());
    ASSERT_NO_FATAL_FAILURE(jogar("cacada"));
    std::vector<Heroi*> cacadores;
    for (Heroi& h : gente)
        if (eu(h)["papel"].vista() == "cacador") cacadores.push_back(&h);
    ASSERT_EQ(cacadores.size(), 10);
    Heroi &cacador = *cacadores[0], &presa = de(eu(cacador)["alvo"]), &outra = de(eu(*cacadores[1])["alvo"]);
    // The pairs are mutual: the prey's target is her hunter, so neither may strike somebody from
    // another duel.
    EXPECT_EQ(eu(presa)["alvo"].vista(), "p" + std::to_string(cacador.id));
    EXPECT_EQ(servidor->eventos->permite(conexao(cacador), conexao(outra)), false);

    por(outra, 60, 60, "int:casa");  // a game that never took him there earns him nothing
    andar(4000);
    // The prey still stands where she began, beyond the radius of 10 tiles but within the 6 of
    // slack, and scores.
    EXPECT_EQ(eu(presa)["pontos"].real(), 1) << "twelve tiles from the middle";
    EXPECT_EQ(eu(outra)["pontos"].real(), 0);
    derrubar(presa, cacador);
    // A kill is worth the 40 points of pontosAbate.
    EXPECT_EQ(eu(cacador)["pontos"].real(), 40);

    andar(5 * MINUTO_MS);
    EXPECT_EQ(cacador.ouvir("evento:fim")["resultado"].vista(), "vencedor");
    EXPECT_EQ(presa.ouvir("evento:fim")["resultado"].vista(), "perdedor");
    // This pair has no kill, and the prey was not even in the field. The win still goes to her and
    // not to a hunter who did nothing.
    EXPECT_EQ(outra.ouvir("evento:fim")["resultado"].vista(), "vencedor") << "the hunter must do something";
}

TEST_F(ArenaTeste, WhoLeavesTheHuntHasLostIt) {
    ASSERT_NO_FATAL_FAILURE(chamar(4));
    ASSERT_NO_FATAL_FAILURE(jogar("cacada"));
    std::vector<Heroi*> presas, cacadores;
    for (size_t i = 0; i < 4; ++i)
        if (eu(gente[i])["papel"].vista() == "presa") presas.push_back(&gente[i]);
    // The hunters are listed in the order of their prey, so the same index in both lists is one
    // duel.
    for (Heroi* presa : presas) cacadores.push_back(&de(eu(*presa)["alvo"]));
    // Everybody is moved away from where he began, and the tick after it sees that. They have then
    // taken part and can be paid.
    for (size_t i = 0; i < 4; ++i) por(gente[i], 96, 15);
    andar(1000);
    const auto ir_embora = [&](Heroi& h) {
        h.rede.desconectar();
        return ate([&] { return !servidor->presentes.do_personagem(h.id); });
    };
    // With this prey gone the first duel is decided, but the second still has both its players, so
    // the game goes on.
    ASSERT_TRUE(ir_embora(*presas[0]));
    andar(1000);
    EXPECT_TRUE(servidor->eventos->jogando(cacadores[0]->id)) << "two others still hunt";
    // The other duel loses its hunter. No pair is whole now, and the game ends at once without
    // waiting for its time.
    ASSERT_TRUE(ir_embora(*cacadores[1]));
    andar(1000);
    EXPECT_FALSE(servidor->eventos->jogando(cacadores[0]->id)) << "nobody has anybody left";
    EXPECT_EQ(cacadores[0]->ouvir("evento:fim")["resultado"].vista(), "vencedor");
    EXPECT_EQ(presas[1]->ouvir("evento:fim")["resultado"].vista(), "vencedor");
    // Who left has lost, but gets the loser's 100 into the saved sheet.
    for (const Heroi* h : {presas[0], cacadores[1]})
        EXPECT_EQ(guardada(h->id)["character"]["currency"]["bronze"].real(), 100) << "he has played, too";
    // The result reaches the absent by mail. Who saw the end for himself gets no letter.
    const auto cartas = [&](const Heroi* h) {
        return linha("SELECT COUNT(*) n FROM correio WHERE paraId = ?", {h->id})["n"].inteiro();
    };
    EXPECT_EQ(cartas(presas[0]), 1) << "and is told when he is back";
    EXPECT_EQ(cartas(cacadores[0]), 0);
}

TEST_F(ArenaTeste, AWarEndsOnceOneSideHasLeft) {
    ASSERT_NO_FATAL_FAILURE(chamar(4));
    ASSERT_NO_FATAL_FAILURE(jogar("guerra"));
    // The sides are drawn, so the test sorts the heroes by what they were told and does not assume
    // who is where.
    std::map<std::string, std::vector<Heroi*>> lados;
    for (size_t i = 0; i < 4; ++i) lados[eu(gente[i])["time"].texto()].push_back(&gente[i]);
    Heroi& fica = *lados["azul"].front();
    for (Heroi* sai : lados["vermelho"]) {
        andar(1000);
        // Four players make two a side. One of them leaving still leaves an opponent, so the war
        // must run on until the second has gone.
        EXPECT_TRUE(servidor->eventos->jogando(fica.id));
        sai->rede.desconectar();
        ASSERT_TRUE(ate([&] { return !servidor->presentes.do_personagem(sai->id); }));
    }
    andar(1000);
    EXPECT_FALSE(servidor->eventos->jogando(fica.id)) << "against whom?";
}

TEST_F(ArenaTeste, WhoCameFromAHouseOrLeavesIsBackAtHisLastPlaceInTheOpen) {
    ASSERT_NO_FATAL_FAILURE(chamar(5));
    // He is indoors now, but his last open place is still tile 5, and that is where he must
    // return.
    por(gente[0], 3, 3, "int:casa_3_3");
    // A jailedUntil of 0 is no sentence and must not keep him out.
    conexao(gente[1])->sinais().por("jailedUntil", 0);
    // Who lies dead when the game begins is raised for it.
    servidor->vida->morrer(conexao(gente[2]), "um lobo");
    ASSERT_NO_FATAL_FAILURE(jogar("guerra"));
    EXPECT_FALSE(servidor->vida->morto(conexao(gente[2])));

    // He has fought, and pulls the plug: no way out of the place, nor out of the pay.
    const int64_t id = gente[1].id;
    por(gente[1], 90, 15);
    // The server must have seen him in the field before he leaves, or he would count as one who
    // did nothing.
    andar(1000);
    gente[1].rede.desconectar();
    ASSERT_TRUE(ate([&] { return !servidor->presentes.do_personagem(id); }));
    // What is saved when he leaves is tile 6, his place before the war, and not the field.
    EXPECT_EQ(guardada(id)["position"]["x"].real(), 6 * T);
    ASSERT_TRUE(gente[1].entrar(servidor->porta()));
    andar(1000);
    andar(5 * MINUTO_MS);
    // He has come back and is paid at the end. The side was drawn, so 100 is the least that he can
    // have.
    EXPECT_GE(guardada(id)["character"]["currency"]["bronze"].real(), 100);
    EXPECT_EQ(gente[0].ouvir("evento:ir")["x"].real(), 5 * T) << "where he went in";
    EXPECT_FALSE(conexao(gente[0])->estado<PosicaoSalva>().em_evento);
}

TEST_F(ArenaTeste, NoPackageTravelsWithIt) {
    ASSERT_NO_FATAL_FAILURE(chamar(7));
    const auto carregar = [&](const Heroi& h, const char* onde) {
        mudar(h, [&](const Valor& ch) { ch.por(onde, json_ou_nulo(R"([{"id": "ITM_PACOTE_v01"}])")); });
    };
    // Packages are looked for within 60 units, less than two tiles. The places used below are ten
    // tiles apart, so none is counted twice.
    const auto no_chao = [&](double tx) {
        return linha("SELECT COUNT(*) n FROM chao_itens WHERE ABS(x - ?) < 60", {tx * T})["n"].inteiro();
    };
    // This one has a package before the game begins, in the transport and not in the bag, and that
    // alone keeps him out.
    carregar(gente[0], "vehicleCargo");
    ASSERT_NO_FATAL_FAILURE(jogar("guerra"));
    EXPECT_FALSE(servidor->eventos->jogando(gente[0].id));
    EXPECT_EQ(gente[0].ouvir("aviso")["texto"].vista(),
              "Guerra: você ficou de fora desta rodada. Quem leva pacotes, mesmo no transporte, não entra na Arena.");

    // They leave the field, and make some elsewhere.
    for (size_t i = 1; i < 4; ++i) por(gente[i], 30 + 10 * static_cast<double>(i), 15);
    carregar(gente[1], "inventory"), carregar(gente[2], "vehicleCargo"), carregar(gente[3], "inventory");
    const int64_t id = gente[3].id;
    gente[3].rede.desconectar();
    ASSERT_TRUE(ate([&] { return !servidor->presentes.do_personagem(id); }));
    // The package is gone from the sheet already when he is saved, so he cannot bring it home by
    // leaving.
    EXPECT_TRUE(guardada(id)["character"]["inventory"][0].nulo()) << "nor with who pulls the plug";
    andar(1000), andar(5 * MINUTO_MS);
    for (size_t i = 1; i < 3; ++i) {
        EXPECT_EQ(pos(gente[i]).x, (5 + static_cast<double>(i)) * T) << "back";
        EXPECT_TRUE(conexao(gente[i])->ch["inventory"][0].nulo());
        EXPECT_TRUE(conexao(gente[i])->ch["vehicleCargo"].vazio());
    }
    // Each package lies where its carrier stood, and not at the place to which he was brought
    // back.
    for (const double tx : {40, 50, 60}) EXPECT_EQ(no_chao(tx), 1) << tx;
}

TEST_F(ArenaTeste, MonstersBesideTheFieldLeaveItsPlayersAloneUntilTheyAreStruck) {
    // With so much health the wolf outlives the blow that it gets below.
    dados().trocar("regions", json_ou_nulo(R"({"regions": [{"id": "VALE", "levelMin": 1, "monsters": [
        {"name": "Lobo", "level": 30, "hp": 100000, "category": "comum"}]}]})"));
    ASSERT_NO_FATAL_FAILURE(chamar(4));
    // One tile to the side is near enough for the wolf to notice the hero, as the first one proves
    // before the war.
    const auto lobo_ao_lado_de = [&](const Heroi& h) {
        const auto& p = *conexao(h)->estado<Presenca>().pos;
        return servidor->monstros->criar(dic({{"r", "VALE"}, {"n", "Lobo"}}), {p.x + T, p.y});
    };
    const MobRef antes = lobo_ao_lado_de(gente[0]);
    ASSERT_TRUE(antes);
    passar(1);
    EXPECT_TRUE(antes->alvo) << "who only came to sign up is prey like everybody";
    ASSERT_NO_FATAL_FAILURE(jogar("guerra"));
    // The heroes have been moved, so a new wolf is put beside the place in the arena.
    const MobRef lobo = lobo_ao_lado_de(gente[0]);
    passar(1);
    EXPECT_FALSE(lobo->alvo);
    // A blow from the player lifts the protection: the wolf may turn on who struck it.
    servidor->monstros->atingido(lobo, conexao(gente[0]), 10);
    passar(1);
    EXPECT_EQ(lobo->alvo.jogador, conexao(gente[0]));
}

TEST_F(ArenaTeste, TooFewOrLockedUpPlayersStayWhereTheyAre) {
    ASSERT_NO_FATAL_FAILURE(chamar(4));
    andar(6 * MINUTO_MS);
    // The sentence ends an hour from now, so it is still running when he asks to enter.
    conexao(gente[3])->sinais().por("jailedUntil", JS::agora() + HORA_MS);
    EXPECT_EQ(gente[3].pedir("evento:entrar", dic({{"tipo", "guerra"}}))["erro"].vista(),
              "Preso não participa de eventos.");
    // Three get in where at least 4 are needed.
    for (size_t i = 0; i < 3; ++i) gente[i].pedir("evento:entrar", dic({{"tipo", "guerra"}}));
    // The kind of game comes from the player and may be no text at all, which must end in a plain
    // refusal.
    EXPECT_EQ(gente[0].pedir("evento:entrar", dic({{"tipo", lista()}}))["erro"].vista(),
              "Evento desconhecido.");
    andar(15 * MINUTO_MS), andar(31000);
    // When a game is cancelled nobody may be moved, not even those who had signed up.
    EXPECT_TRUE(gente[0].ouvir("evento:ir").nulo());
    EXPECT_EQ(gente[0].aviso("aviso")["texto"].vista(),
              "Guerra: cancelada, precisa de pelo menos 4 inscritos online.");
    EXPECT_EQ(gente[0].pedir("evento:forcar", dic({{"tipo", "guerra"}}))["erro"].vista(),
              "Só o administrador pode fazer isso.");
}

// --- the merchant in the sewers ---

TEST(AgendaDoEsgoto, TwiceADayAndNeverSoonAfterTheTimeBefore) {
    const AgendaDoEsgoto::Regras r{-3, 8};
    // The lots are fixed and not drawn: the lowest, the middle and nearly the highest, since the
    // gaps are tightest and widest at the ends.
    for (const double sorte : {0.0, 0.5, 0.999}) {
        AgendaDoEsgoto a;
        Acaso acaso({sorte, 1 - sorte});
        double agora = 1000 * DIA_MS + 20 * HORA_MS, antes = 0;
        for (int i = 0; i < 20; ++i) {
            a.completar(agora, r, acaso);
            ASSERT_GE(a.fila.size(), 2);
            EXPECT_GT(a.fila[0], agora);
            // The gap is 8 hours. One millisecond is allowed for rounding.
            EXPECT_GE(a.fila[0] - antes, 8 * HORA_MS - 1);
            EXPECT_GE(a.fila[1] - a.fila[0], 8 * HORA_MS - 1);
            // The clock jumps to the visit itself, so completar has to drop it and find a later
            // one, with at least two in the list again.
            antes = agora = a.fila[0];
        }
        // At two a day, twenty visits take ten days. The first day is not whole, and the lots move
        // the hours, hence the day and a half.
        EXPECT_NEAR(agora, 1000 * DIA_MS + 10 * DIA_MS, 1.5 * DIA_MS) << "twenty times in ten days";
        // Visits missed during the thirty days are dropped and not made up for. Asking again at
        // the same time must not push the next one away either: it stays within two days.
        a.completar(agora + 30 * DIA_MS, r, acaso);  // the server was away
        for (int i = 0; i < 5; ++i) a.completar(agora + 30 * DIA_MS, r, acaso);
        EXPECT_GT(a.fila.at(0), agora + 30 * DIA_MS);
        EXPECT_LT(a.fila.at(0), agora + 32 * DIA_MS);
    }
}

namespace {

// The merchant is called in SetUp and his entrance lies at tile 86, six from where both heroes
// stand. It is not found yet, so a test that needs the shop begins with ver.
class EsgotoTeste : public Elenco {
  protected:
    EsgotoTeste() {
        JS::desloc = 0;
        dados().trocar("esgoto", json_ou_nulo(R"({"continentes": {"AER": "Zavivu"},
            "loja": {"heroico": {"preco": 50}, "epico": {"preco": 30}, "tronco": {"id": "ITM_ERVA_v01", "qtd": 1, "preco": 5}}})"));
        dados().trocar("items", json_ou_nulo(R"({"items": {"ITM_ERVA_v01": {"name": "Erva", "stack": 20},
            "ELMO": {"name": "Elmo", "use": "equip", "slot": "cabeca", "level": 60},
            "BOTA": {"name": "Bota", "use": "equip", "slot": "pes", "level": 60}}})"));
        // The world is cloned, changed and then swapped in, so the table that was there is not
        // altered in place. The region ends at row 29, which puts row 31 outside it.
        const Valor mundo = dados().obter("world").clonar();
        mundo.por("regions",
                  json_ou_nulo(
                      R"({"REG_AER_01": {"tileX": 0, "tileY": 0, "widthTiles": 128, "heightTiles": 30}})"));
        dados().trocar("world", mundo);
    }
    ~EsgotoTeste() override { JS::desloc = 0; }
    void SetUp() override {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
        for (const Heroi* h : {&lia, &rui}) {
            conexao(*h)->sinais().por("currency", dic({{"bronze", 60}}));
            por(*h, 80, 15);
        }
        // Lia is an administrator just for the call. Afterwards she has to be a player like Rui,
        // or the tests would not show the ordinary rules.
        conexao(lia)->conta->admin = true;
        ASSERT_TRUE(lia.pedir("esgoto:admin", dic({{"acao", "aparecer"}, {"perto", true}}))["ok"].logico());
        conexao(lia)->conta->admin = false;
        servidor->esgoto->tick();
    }
    void por(const Heroi& h, double tx, double ty, const char* mapa = "mundo") {
        auto& pos = conexao(h)->estado<Presenca>().pos;
        pos->x = tx * T, pos->y = ty * T, pos->mapa = mapa;
    }
    // The point is the middle of the tile across and its lower edge down.
    static Valor ver(Heroi& h, double tx, double ty) {
        return h.pedir("esgoto:visto", dic({{"x", tx * T + T / 2}, {"y", (ty + 1) * T}}));
    }
    // An empty text means that the purchase went through.
    static std::string comprar(Heroi& h, const char* id, const Valor& qtd = 1) {
        return h.pedir("loja:comprar", dic({{"loja", "ilegal"}, {"itemId", id}, {"qtd", qtd}}))["erro"]
            .texto();
    }
    Heroi lia, rui;
};

}  // namespace

TEST_F(EsgotoTeste, TheLogSaysWhoCalledHimAndWhoSentHimAway) {
    const Conexao::Ref ela = conexao(lia);
    const auto contou = [&] {
        return linha("SELECT detalhe, contaId FROM registros WHERE tipo = 'admin:esgoto' ORDER BY id DESC");
    };
    // The call made in SetUp is already in the log, with the place and the account.
    EXPECT_EQ(contou(),
              dic({{"detalhe", "chamou o comerciante: Orvanth (86,15)"}, {"contaId", ela->conta->id}}));
    ver(lia, 86, 15);
    servidor->esgoto->operar(ela, dic({{"acao", "fechar"}}));
    EXPECT_EQ(contou()["detalhe"].vista(), "fechou a entrada");
    // He can be sent away once. The second request finds nobody and leaves no record, so call,
    // closing and farewell make 3.
    for (int i = 0; i < 2; ++i) servidor->esgoto->operar(ela, dic({{"acao", "encerrar"}}));
    EXPECT_EQ(contou()["detalhe"].vista(), "mandou o comerciante embora");
    EXPECT_EQ(registros("admin:esgoto"), 3);
}

TEST_F(EsgotoTeste, TheFirstToSeeItShowsItToAllAndOnlyOnFirmGround) {
    // Whoever is near gets a hint of where it is, but nobody can enter until somebody has reported
    // it.
    EXPECT_EQ(lia.ouvir("esgoto:perto")["tx"].inteiro(), 86);
    EXPECT_EQ(lia.pedir("esgoto:entrar")["erro"].vista(), "A entrada do esgoto já sumiu.");
    constexpr const char *LONGE = "Você está longe demais da entrada do esgoto.",
                         *NAO = "Essa não é a entrada do esgoto.";
    EXPECT_EQ(lia.pedir("esgoto:visto", dic({{"x", "ali"}}))["erro"].vista(), "Ponto inválido.");
    EXPECT_EQ(ver(lia, 30, 15)["erro"].vista(), LONGE);
    EXPECT_EQ(ver(lia, 80, 31)["erro"].vista(), NAO) << "beside the water";
    // The numbers of his place are right, but he is inside a house, so he counts as far away.
    por(rui, 86, 15, "int:casa_1_1");
    EXPECT_EQ(ver(rui, 86, 15)["erro"].vista(), LONGE);
    EXPECT_TRUE(ver(lia, 86, 15)["ok"].logico());
    // Once it is found the point no longer matters: even a wrong one gets the answer that it is
    // already known.
    EXPECT_TRUE(ver(lia, 80, 15)["jaAchado"].logico());
    EXPECT_EQ(rui.ouvir("esgoto:achado")["por"].vista(), "Lia");
}

TEST_F(EsgotoTeste, HeSellsLittleToEachAndOnlyInThere) {
    EXPECT_EQ(comprar(lia, "ELMO"), "O Comerciante Ilegal não está aqui.");
    ASSERT_TRUE(ver(lia, 86, 15)["ok"].logico());
    for (Heroi* h : {&lia, &rui}) {
        por(*h, 86, 16);
        const Valor r = h->pedir("esgoto:entrar");
        ASSERT_EQ(r["itens"].tamanho(), 3);
    }
    // Asking to enter opened the shop's list for her, but her place is still in the open. Buying
    // goes by where she really is.
    EXPECT_EQ(comprar(lia, "ELMO"), "Você não está no esgoto (ou o tempo acabou).") << "he never went down";
    for (Heroi* h : {&lia, &rui}) por(*h, 5, 5, "int:esgoto_86_16");

    EXPECT_EQ(comprar(lia, "ITM_PACOTE_v01"), "Ele não vende isso agora.");
    // The amount must be a whole number from 1 up. The text "1" is refused too, and so is 1e9,
    // which would swamp any stock.
    for (const Valor& qtd : {Valor(0), Valor(-1), Valor(0.5), Valor("1"), Valor(1e9)})
        EXPECT_EQ(comprar(lia, "ITM_ERVA_v01", qtd), "Quantidade inválida.");
    // There is one herb for everybody and not one for each: Lia is told how many are left, and
    // once she has it Rui finds it sold out.
    EXPECT_EQ(comprar(lia, "ITM_ERVA_v01", 2), "Só resta 1.");
    EXPECT_EQ(comprar(lia, "ITM_ERVA_v01"), "");
    EXPECT_EQ(comprar(rui, "ITM_ERVA_v01"), "Esgotado: outro jogador já levou.");
    // The herb cost 5 of her 60. The 55 that are left pay either price for gear, 50 or 30.
    EXPECT_EQ(comprar(lia, "ELMO"), "");
    const Valor levou = conexao(lia)->ch["inventory"][1];
    EXPECT_EQ(levou["id"].vista(), "ELMO");
    EXPECT_FALSE(levou["meta"]["rarity"].vista().empty());
    // With 25 at most she could not pay for the boots, yet she hears of the limit: it is checked
    // before the money.
    EXPECT_EQ(comprar(lia, "BOTA"), "Você já levou 1 item (cada jogador leva só 1 item que não empilha).");
    conexao(rui)->sinais().por("currency", dic({{"bronze", 3}}));
    EXPECT_EQ(comprar(rui, "BOTA"), "Ouro insuficiente.");
    // Rui borrows Lia's account for one purchase. The limit follows the account and not the hero,
    // and afterwards he has his own again.
    const auto dele = std::exchange(conexao(rui)->conta, conexao(lia)->conta);
    EXPECT_EQ(comprar(rui, "BOTA"), "Você já levou 1 item (cada jogador leva só 1 item que não empilha).")
        << "Lia's other hero is the same player";
    conexao(rui)->conta = dele;
    EXPECT_TRUE(rui.ouvir("esgoto:loja")["itens"].eh_lista());

    JS::desloc += 5 * MINUTO_MS + 1000;
    servidor->esgoto->tick();
    EXPECT_FALSE(rui.ouvir("esgoto:fechou").nulo());
    // The entrance is shut, but the answer is about his money and not about his place: he got as
    // far as paying.
    EXPECT_EQ(comprar(rui, "BOTA"), "Ouro insuficiente.") << "who is in there may still buy";
    // Another five minutes end the visit for those inside as well, and the shop is gone.
    JS::desloc += 5 * MINUTO_MS;
    servidor->esgoto->tick();
    EXPECT_FALSE(rui.ouvir("esgoto:fim").nulo());
    EXPECT_EQ(comprar(rui, "BOTA"), "O Comerciante Ilegal não está aqui.");
}
