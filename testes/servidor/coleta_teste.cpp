// Hands at work: trees, hides and fish, on a meadow with two trees and a rock.
#include <gtest/gtest.h>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/pesca/spots_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/mundo/seguranca.h"
#include "testes/casa/elenco.h"

namespace {

// Drives gathering, skinning and fishing through the same requests a client sends, and checks what
// lands in the bag, what is refused and what the other player hears. SetUp() replaces the tables,
// opens the server, fixes the random draws and puts two heroes with tools within reach of the
// trees and the rock. From there a test moves heroes with ir(), strikes with golpe() and lets time
// pass with demorar(), because charges, haste and bites all hang on the clock. Places are in
// pixels, while the fishing table counts in tiles of 32.
constexpr Valor (*J)(std::string_view) = json_ou_nulo;
// Milliseconds between two strokes. It must agree with tempo.base in the resources table, where
// porNivel 0 keeps it the same at higher levels.
constexpr int64_t GOLPE = 1800;

// A meadow with two heroes, lia and rui, whose sheets and places the tests write to directly. cx
// is the connection of lia, kept so that her sheet is at hand.
class ColetaTeste : public Elenco {
  protected:
    void SetUp() override {
        // ESPADA has no "ferramenta", so it can sit in a tool's slot and still not work as the
        // tool.
        dados().trocar("items", J(R"({"ships": {"BOTE": {"tipo3": "bote"}}, "items": {
            "MACHADO": {"name": "Machado", "slot": "machado", "ferramenta": "MACHADO", "tier": 0, "level": 1},
            "ESPADA": {"slot": "arma"}, "PICARETA": {"slot": "picareta"},
            "VARA": {"slot": "vara"}, "FACA": {"slot": "faca", "ferramenta": "FACA", "tier": 0, "level": 1},
            "TORA": {"stack": 20}, "PEDRA": {"stack": 20}, "TRONCO": {"name": "Tronco energizado"},
            "COURO": {"name": "Couro", "stack": 20}, "ATUM": {"fish": true}, "LAMBARI": {"stack": 20}, "RACAO": {"stack": 20}}})"));
        // Small numbers keep the sums easy: at level 1 a tree holds 2 charges, and one comes back
        // in 10 minutes. Cobre asks for level 5, which a new hero does not have.
        dados().trocar("resources", J(R"({
            "lumber": {"Pinho": {"id": "TORA", "level": 1, "nodes": ["PINHEIRO"]}, "Ipê": {"id": "TORA", "level": 7}},
            "mining": {"Cobre": {"id": "PEDRA", "level": 5}},
            "tempo": {"base": 1800, "porNivel": 0}, "cargas": {"niveis": [{"nivel": 1, "max": 2, "min": 10, "maxMin": 10}]},
            "raio": {"item": "TRONCO", "chance": 0.3}})"));
        dados().trocar(
            "regions",
            J(R"({"regions": [{"id": "VALE", "levelMin": 1, "resources": {"lumber": ["Pinho", "Ipê"], "mining": ["Cobre"]}}]})"));
        dados().trocar(
            "assets_catalog",
            J(R"({"props": {"ARVORE": {"category": "arvore", "collide": true, "footprint": [1]}, "ROCHA": {"category": "pedra"}}})"));
        // The coelho has a hide and the urubu has none, for the refusal in the skinning test.
        dados().trocar(
            "animals",
            J(R"({"wild": {"coelho": {"name": "Coelho", "couro": "COURO"}, "urubu": {"name": "Urubu"}}})"));
        // The four spots differ on purpose: LAGO is always open, RIO comes and goes, MAR needs
        // feed and a boat, and SECO has no species at all.
        dados().trocar("fishing", J(R"({"weightBands": [[0, 1, 1]],
            "ciclo": {"racao": "RACAO", "sempreAbertos": ["LAGO"]},
            "fish": [{"id": "L", "itemId": "LAMBARI", "name": "Lambari", "rarity": "Comum", "fishLevel": [1, 1], "material": true},
                     {"id": "A", "itemId": "ATUM", "name": "Atum", "rarity": "Raro", "fishLevel": [1, 9], "wMin": 1, "wMax": 3, "priceMinBronze": 10}],
            "spots": [{"id": "LAGO", "env": "Lago", "region": "VALE", "x": 12, "y": 12, "radius": 1, "level": 1, "species": ["L"]},
                      {"id": "RIO", "env": "Rio", "region": "VALE", "x": 12, "y": 10, "radius": 1, "level": 1, "species": ["A"]},
                      {"id": "MAR", "env": "Mar", "region": "VALE", "x": 12, "y": 40, "radius": 1, "level": 1, "species": ["A"]},
                      {"id": "SECO", "env": "Poço", "region": "VALE", "x": 12, "y": 12, "level": 1, "species": []}]})"));
        const Valor game = dados().obter("game").clonar();
        // Merged into a clone, so the rest of the game table stays as it was. Only "mexeu" gets a
        // text of its own here; the other reasons for stopping fall back to a common one.
        game.fundir(J(
            R"({"xpCurve": {"base": 100, "growth": 1}, "coureiro": {"cargas": {"niveis": [{"nivel": 1, "max": 2, "min": 10, "maxMin": 10}]}},
            "coletaAutomatica": {"combateS": 5, "textos": {"mexeu": "Você andou."}},
            "barcos3": {"tipos": {"bote": {"porao": {"tipo": "misto", "cap": 1}}}},
            "professions": {"gathering": [{"id": "lenhador"}, {"id": "mineracao"}, {"id": "pesca"}], "crafting": []}})"));
        dados().trocar("game", game);
        abrir();
        // A draw of 0.5 misses the 0.3 chance of a struck trunk and gives a fish of 1 to 3 kg the
        // middle weight, 2.
        acaso({0.5});
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
        for (Heroi* h : {&lia, &rui}) {
            conexao(*h)->ch.fundir(J(R"({"inventory": [null, null, null],
                "equipment": {"machado": "MACHADO", "picareta": "PICARETA", "vara": "VARA", "faca": "FACA"}})"));
            ir(*h, 330, 330);
        }
        cx = conexao(lia);
    }
    // Sets the place on the server at once, without a step being sent or checked.
    void ir(const Heroi& h, double x, double y) { pos(h).x = x, pos(h).y = y; }
    // Strikes once and returns the answer. The oid picks the piece, and a name other than "rocha"
    // or "pinho" gets the ARVORE at 400, 320. What is in mais is merged last, so it can replace
    // the type or the place to make a false request.
    Valor golpe(Heroi& h, const char* mais = "{}", const char* oid = "arvore") {
        const std::string_view qual = oid;
        const Valor m = qual == "rocha" ? J(R"({"tipo": "mining", "asset": "ROCHA", "x": 320, "y": 400})")
                        : qual == "pinho"
                            ? J(R"({"tipo": "lumber", "asset": "PINHEIRO", "x": 320, "y": 320})")
                            : J(R"({"tipo": "lumber", "asset": "ARVORE", "x": 400, "y": 320})");
        m.por("oid", oid);
        m.fundir(J(mais));
        return h.pedir("coleta:coletar", m);
    }
    // Six items without a stack fill the bag, so nothing more can go in.
    void encher() {
        const Valor cheia = lista();
        for (int i = 0; i < 6; ++i) cheia.juntar(dic({{"id", "ESPADA"}}));
        cx->ch.por("inventory", cheia);
    }
    const Valor& bolsa() { return cx->ch["inventory"]; }

    Heroi lia, rui;
    Conexao::Ref cx;
};

}  // namespace

// The charges belong to the tree and not to the hero: the first stroke leaves 1 of 2, and the
// stroke of the other hero empties it for both.
TEST_F(ColetaTeste, TwoAtOneTreeShareWhatItHolds) {
    const double comeco = JS::agora();
    const Valor um = golpe(lia);
    ASSERT_TRUE(um["ok"].logico()) << escrever_json(um);
    EXPECT_EQ(um["restam"], Valor(1));
    EXPECT_EQ(um["prof"], J(R"({"id": "lenhador", "ganho": 6, "nivel": 1, "xp": 6, "subiu": 0})"));
    EXPECT_EQ(bolsa()[0], J(R"({"id": "TORA", "qty": 1})"));
    EXPECT_EQ(registros("coleta:coletar"), 1);

    const Valor dois = golpe(rui);
    EXPECT_NEAR(dois["ate"].real(), comeco + 10 * MINUTO_MS, 2000);
    EXPECT_EQ(lia.ouvir("coleta:cortado"), dic({{"oid", "arvore"}, {"ate", dois["ate"]}}));
    EXPECT_EQ(lia.pedir("coleta:cortados")["l"], lista({lista({"arvore", dois["ate"]})}));

    // One stroke's time goes by first, so the refusal that follows is for the empty tree and not
    // for haste.
    demorar(GOLPE);
    const Valor nada = golpe(lia);
    EXPECT_EQ(nada["erro"], Valor("Esse ponto está sem carga. Volta daqui a pouco."));
    EXPECT_EQ(nada["ate"], dois["ate"]);
    demorar(10 * MINUTO_MS);
    // Ten minutes brought back one charge, not both, so this stroke leaves 0 again.
    EXPECT_EQ(golpe(lia)["restam"], Valor(0));
    EXPECT_EQ(bolsa()[0]["qty"], Valor(2));
}

TEST_F(ColetaTeste, WhereATreeIsCutOneWalksUntilItIsBack) {
    constexpr double ANTES = 117.5 * 32, AQUI = 118.5 * 32, Y = 19.5 * 32;
    // Tries to step from one tile onto the next, where the tree stands, and tells whether the
    // server took the step. The place is sent without waiting for an answer, so the ping that
    // follows makes sure it was handled before it is read.
    const auto passa = [&] {
        ir(lia, ANTES, Y);
        Seguranca::liberar_salto(*cx);
        lia.rede.mandar("pos", dic({{"x", AQUI}, {"y", Y}}));
        lia.pedir("ping");
        return pos(lia).x == AQUI;
    };
    EXPECT_FALSE(passa());
    for (const double restam : {1, 0}) {
        // A refused stroke has no "restam", and the fallback of -1 keeps it from passing for the 0
        // of an emptied tree.
        EXPECT_EQ(golpe(lia, R"({"x": 3792, "y": 620})", "no muro")["restam"].real(-1), restam);
        demorar(GOLPE);
    }
    EXPECT_TRUE(passa());
    demorar(10 * MINUTO_MS);
    // One charge is back after ten minutes, and that is enough for the tree to block the way
    // again.
    EXPECT_FALSE(passa());
}

// Each refusal must leave the tree as it was. The proof comes at the end, where the first good
// stroke still finds both charges and leaves 1.
TEST_F(ColetaTeste, WhatHandsCannotDoIsRefusedAndSpendsNothing) {
    const struct {
        const char *oid, *mais, *erro;
    } casos[] = {
        {"arvore", R"({"tipo": "pesca"})", "Tipo de coleta desconhecido."},
        {"", "{}", "Ponto de coleta inválido."},
        {"arvore", R"({"tipo": "mining"})", "peça ARVORE não é ponto de mining"},
        {"outra", "{}", "peça ARVORE não é ponto de lumber"},                        // no such tree
        {"arvore", R"({"x": 330, "y": 330})", "peça ARVORE não é ponto de lumber"},  // it stands elsewhere
        {"rocha", "{}", "Os recursos desta região pedem Mineração nível 5 (você tem 1)."}};
    for (const auto& [oid, mais, erro] : casos)
        EXPECT_EQ(golpe(lia, mais, oid)["erro"].texto(), erro) << oid << mais;

    cx->ch["equipment"].por("machado", "ESPADA");
    EXPECT_TRUE(golpe(lia)["erro"].vista().starts_with("Equipe a Machadinha"));
    cx->ch["equipment"].por("machado", "MACHADO");
    ir(lia, 700, 320);
    // The tree stands at x 400 and the hero at 700, hence the 300 px in the answer.
    EXPECT_EQ(golpe(lia)["erro"], Valor("ponto longe demais (300 px)"));
    ir(lia, 330, 330);
    encher();
    EXPECT_EQ(golpe(lia)["erro"], Valor("Inventário cheio."));
    cx->ch.por("inventory", J("[null]"));

    EXPECT_EQ(golpe(lia)["restam"], Valor(1));
    // A different tree right after a stroke is still too early: the wait belongs to the hand, not
    // to the tree.
    EXPECT_EQ(golpe(lia, "{}", "pinho")["erro"].vista().substr(0, 10), "coletou em");
    // The four are the three pieces that did not match and the one stroke from too far. The other
    // refusals do not add to these two records.
    EXPECT_EQ(registros("seguranca:coleta-ponto") + registros("seguranca:coleta-longe"), 4);
}

TEST_F(ColetaTeste, AChainEndsWhenHeWalksOffFightsOrComesTooLate) {
    const Valor segue = golpe(lia, R"({"auto": true})", "pinho")["auto"];
    EXPECT_TRUE(segue["continua"].logico());
    // A chained stroke must go to the tree where the chain began.
    EXPECT_EQ(golpe(lia, R"({"encadeada": true})")["auto"]["motivo"], Valor("cancelou"));  // another tree

    // Starts a chain on a full tree, lets o_que happen and sends the next chained stroke. It
    // returns error and reason joined in one text, so a stroke that was accepted shows the reason
    // alone. 21 minutes cover the two charges at 10 minutes each.
    const auto parou = [&](const std::function<void()>& o_que) {
        demorar(21 * MINUTO_MS);  // the tree is full again
        EXPECT_TRUE(golpe(lia, R"({"auto": true})", "pinho")["auto"]["continua"].logico());
        demorar(GOLPE);
        o_que();
        const Valor r = golpe(lia, R"({"encadeada": true})", "pinho");
        ir(lia, 330, 330);
        return r["erro"].texto() + r["auto"]["motivo"].texto();
    };
    EXPECT_EQ(parou([] {}), "fim");  // it was accepted, and the tree is empty
    // After 49 px he is still near enough to strike, so what stops the chain is that he moved.
    EXPECT_EQ(parou([&] { ir(lia, 330 + 49, 330); }), "Você andou.mexeu");
    EXPECT_EQ(parou([&] { em_luta::bateu(cx); }), "Coleta automática parada.combate");
    // Together with the stroke's time already passed, this is 24 s of silence, too long for a
    // chain to be held open.
    EXPECT_EQ(parou([] { demorar(4 * GOLPE + 15000); }), "Coleta automática parada.cancelou");
}

TEST_F(ColetaTeste, AStruckTrunkIsForWhoComesFirst) {
    // 0.2 is below the chance of 0.3, so this time the emptied tree will be struck.
    acaso({0.2});
    golpe(lia), golpe(rui);
    const Valor qual = J(R"({"oid": "arvore", "x": 400, "y": 320})");
    // The trunk is not there while the tree is still down; it shows only once the ten minutes are
    // over.
    EXPECT_TRUE(lia.pedir("coleta:raios")["raios"].vazio());
    EXPECT_EQ(lia.pedir("coleta:raio", qual)["erro"], Valor("Não há tronco energizado aqui."));
    demorar(10 * MINUTO_MS);
    EXPECT_TRUE(rui.pedir("coleta:raios")["raios"].tem("arvore"));
    ir(lia, 900, 320);
    EXPECT_EQ(lia.pedir("coleta:raio", qual)["erro"], Valor("tronco energizado longe demais"));
    EXPECT_EQ(rui.pedir("coleta:raio", qual)["item"], Valor("TRONCO"));
    ir(lia, 330, 330);
    // Back within reach, she finds nothing: the one trunk went to rui.
    EXPECT_EQ(lia.pedir("coleta:raio", qual)["erro"], Valor("Não há tronco energizado aqui."));
}

TEST_F(ColetaTeste, AnAnimalGivesItsHideAsOftenAsItLasts) {
    // Creates the animal 20 px from the heroes. Its kind goes into fauna inside the callback, on
    // the new mob itself.
    const auto bicho = [&](const char* qual) {
        const auto m = servidor->monstros->criar(dic({{"f", qual}, {"r", "VALE"}}), {330, 350},
                                                 [&](MobDoServidor& novo) { novo.fauna = qual; });
        EXPECT_TRUE(m);
        return m;
    };
    const MobRef coelho = bicho("coelho"), urubu = bicho("urubu");
    const auto esfolar = [&](const MobRef& m) { return lia.pedir("coureiro:esfolar", dic({{"id", m->id}})); };
    EXPECT_EQ(esfolar(coelho)["erro"], Valor("Só dá para esfolar um animal morto."));
    coelho->morto = urubu->morto = true;
    // Both would be back in one minute. The last line of the test checks that this time is moved
    // once the hide is used up.
    coelho->renasce_em = urubu->renasce_em = JS::agora() + MINUTO_MS;
    EXPECT_TRUE(esfolar(urubu)["erro"].vista().starts_with("Monstro não tem couro"));
    ir(lia, 330, 500);
    EXPECT_EQ(esfolar(coelho)["erro"], Valor("Chegue mais perto do animal."));
    ir(lia, 330, 330);
    encher();
    EXPECT_EQ(esfolar(coelho)["erro"], Valor("Mochila cheia."));
    cx->ch.por("inventory", J("[null]"));

    // Neither the distance nor the full bag cost a charge: the first hide leaves 1 of 2.
    const Valor r = esfolar(coelho);
    EXPECT_EQ(r["restam"], Valor(1)) << escrever_json(r);
    EXPECT_EQ(cx->ch["professions"]["coureiro"]["xp"], Valor(18));
    EXPECT_TRUE(esfolar(coelho)["erro"].vista().starts_with("coletou em "));  // hands are not so quick
    demorar(GOLPE);
    EXPECT_EQ(esfolar(coelho)["restam"], Valor(0));
    // No time has passed since the last cut, yet the answer speaks of the empty hide: that is
    // checked before haste.
    EXPECT_EQ(esfolar(coelho)["erro"], Valor("Esse já foi esfolado."));
    EXPECT_EQ(bolsa()[0], J(R"({"id": "COURO", "qty": 2})"));
    // Emptied, the animal stays away for the 10 minutes of its charges instead of the one minute
    // set above.
    EXPECT_NEAR(coelho->renasce_em, JS::agora() + 10 * MINUTO_MS, 2000);
}

// A catch takes two requests, the cast that names the fish and the landing that pays it. A landing
// uses up the line, so a second one finds nothing.
TEST_F(ColetaTeste, AFishIsPaidOnceAndNotBeforeItCanBeLanded) {
    ir(lia, 380, 380);
    const auto lancar = [&](const char* spot) { return lia.pedir("pesca:lancar", dic({{"spot", spot}})); };
    const auto fisgar = [&] { return lia.pedir("pesca:fisgar"); };
    EXPECT_EQ(fisgar()["erro"], Valor("Nenhum peixe na linha."));
    EXPECT_EQ(lancar("RIO")["peixe"], Valor("A"));
    // Asked at once, the landing is refused but the fish stays on the line, and the same cast pays
    // out after 9 s.
    EXPECT_TRUE(fisgar()["erro"].vista().starts_with("fisgou em "));
    demorar(9000);
    const Valor r = fisgar();
    EXPECT_EQ(r["onde"], Valor("inv")) << escrever_json(r);
    EXPECT_EQ(bolsa()[0], J(R"({"id": "ATUM", "qty": 1, "meta": {"kg": 2, "value": 15, "spot": "RIO"}})"));
    EXPECT_EQ(fisgar()["erro"], Valor("Nenhum peixe na linha."));

    // One such fish at a time, unless a boat takes it; what goes into the pot does not count.
    EXPECT_TRUE(lancar("RIO")["erro"].vista().starts_with("Peixe de alto mar: só 1"));
    // LAMBARI is not marked as "fish" among the items, so the ATUM already in the bag does not
    // stand in its way.
    EXPECT_EQ(lancar("LAGO")["peixe"], Valor("L"));
    demorar(9000);
    EXPECT_TRUE(fisgar()["material"].logico());
    cx->ch.por("ship", dic({{"type", "BOTE"}}));
    // The boat is set in two places, as the ship on the sheet and as what he is seen sailing. With
    // both, the fish goes to the hold, which has room for 1.
    cx->estado<Presenca>().pos->barco = dic({{"t", "bote"}});
    EXPECT_EQ(lancar("RIO")["peixe"], Valor("A"));
    demorar(9000);
    EXPECT_EQ(fisgar()["onde"], Valor("porao"));
    EXPECT_EQ(cx->ch["boatFish"].tamanho(), 1u);
    EXPECT_TRUE(lancar("RIO")["erro"].vista().starts_with("Peixe de alto mar: só 1"));  // it holds one

    ir(rui, 380, 380);
    EXPECT_EQ(rui.pedir("pesca:lancar", dic({{"spot", "SECO"}}))["erro"],
              Valor("Nada morde aqui com o seu nível de Pesca."));
    EXPECT_TRUE(lancar("LAGO")["ok"].logico());
    // 121 s is past the time a fish waits; it is then gone, and a new cast is free to follow.
    demorar(121000);
    EXPECT_EQ(fisgar()["erro"], Valor("O peixe escapou (tempo demais)."));
    EXPECT_TRUE(lancar("LAGO")["ok"].logico());
    lia.pedir("pesca:perder");
    EXPECT_EQ(fisgar()["erro"], Valor("Nenhum peixe na linha."));
    ir(lia, 2000, 380);
    EXPECT_EQ(lancar("LAGO")["erro"], Valor("longe do ponto LAGO"));
}

TEST_F(ColetaTeste, CastingAnewBeforeItBitesBringsNoOtherFish) {
    const Valor pesca = dados().obter("fishing").clonar();
    pesca["spots"][1].por("species", J(R"(["L", "A"])"));  // 10 to 3
    dados().trocar("fishing", pesca);
    // The draws come in groups of five, one for each cast that draws anew. With weights 10 and 3,
    // 0.1 gives 1.3 of 13 and so L, while 0.9 gives 11.7 and so A.
    acaso({0.1, 0.5, 0.5, 0.5, 0.5, 0.9, 0.5, 0.5, 0.5, 0.5});
    ir(lia, 380, 380);
    const auto morde = [&] { return lia.pedir("pesca:lancar", dic({{"spot", "RIO"}}))["peixe"].texto(); };
    EXPECT_EQ(morde(), "L");
    lia.pedir("pesca:perder");
    // Giving the fish up and casting again brings the same L. A new draw would have met the 0.9
    // and given A.
    EXPECT_EQ(morde(), "L");
    demorar(5000);
    EXPECT_EQ(morde(), "L") << "he could not have landed it yet";
    demorar(2000);
    // Seven seconds after the first cast the fish could have been landed, so now the draw is a new
    // one.
    EXPECT_EQ(morde(), "A");
}

TEST_F(ColetaTeste, SchoolsComeAndGoAndFeedCallsThoseOfTheSea) {
    const auto fase = [&](const char* id) { return lia.pedir("spots:estado")["s"][id]["fase"].texto(); };
    EXPECT_EQ(fase("LAGO") + fase("RIO") + fase("MAR"), "abertoabertofechado");
    demorar(31 * MINUTO_MS);
    // The phases move on in tick(), which the test calls itself once the clock is past the 30
    // minutes of a phase.
    servidor->spots->tick();
    EXPECT_EQ(fase("LAGO") + fase("RIO") + fase("MAR"), "abertosumidofechado");
    // What is sent out after a change holds only part of the spots, and "tudo" says so.
    EXPECT_EQ(lia.ouvir("spots:estado")["tudo"], Valor(false));
    demorar(31 * MINUTO_MS);
    servidor->spots->tick();
    EXPECT_EQ(fase("RIO"), "aberto");

    const auto racao = [&](const char* id) { return lia.pedir("spot:racao", dic({{"spot", id}})); };
    // An open spot is refused before distance, boat and feed are looked at. The calls below then
    // clear these one by one, in that order.
    EXPECT_EQ(racao("RIO")["erro"], Valor("Este spot já está aberto (fecha em 30 min)."));
    EXPECT_EQ(racao("MAR")["erro"], Valor("Chegue perto do cardume."));
    // The spot MAR at 12, 40 in tiles, times 32.
    ir(lia, 384, 1280);
    EXPECT_TRUE(racao("MAR")["erro"].vista().starts_with("No mar só se pesca de barco"));
    cx->estado<Presenca>().pos->barco = dic({{"t", "bote"}});
    EXPECT_EQ(racao("MAR")["erro"], Valor("Você não tem Ração para Peixe."));
    cx->ch.por("inventory", J(R"([{"id": "RACAO", "qty": 2}])"));
    EXPECT_TRUE(racao("MAR")["ok"].logico());
    // Two rations in the bag and one left: the refusals before took none.
    EXPECT_EQ(bolsa()[0]["qty"], Valor(1));
    EXPECT_EQ(fase("MAR"), "aberto");
}

// A changed game asks again and again, and is early whenever it can.
TEST_F(ColetaTeste, HastyHandsWinLittle) {
    const Valor recursos = dados().obter("resources").clonar();
    // With 999 charges the tree never runs out in this test, so only the pace of the hand limits
    // the wood.
    recursos.por("cargas", J(R"({"niveis": [{"nivel": 1, "max": 999, "min": 1, "maxMin": 1}]})"));
    dados().trocar("resources", recursos);
    int golpes = 0;
    for (int64_t ms = 0; ms < MINUTO_MS; ms += 100) {
        demorar(100);
        golpes += golpe(lia)["ok"].logico();
    }
    // An honest hand gets 33 strokes into a minute at 1800 ms each. Asking ten times a second may
    // win at most a third more, 44.
    EXPECT_GE(golpes, std::floor(MINUTO_MS / GOLPE));
    EXPECT_LE(golpes, MINUTO_MS / GOLPE * 4 / 3);
    EXPECT_EQ(registros("coleta:coletar"), 1) << "what one hand does all day is written down together";

    constexpr int MINUTOS = 5, BOA_MAO = 7;  // the best honest hand lands so many a minute
    ir(lia, 380, 380);
    int peixes = 0;
    bool na_agua = false;
    for (int64_t ms = 0; ms < MINUTOS * MINUTO_MS; ms += 100) {
        demorar(100);
        if (!na_agua) na_agua = lia.pedir("pesca:lancar", dic({{"spot", "LAGO"}}))["ok"].logico();
        if (lia.pedir("pesca:fisgar")["ok"].logico()) ++peixes, na_agua = false;
        // Empties the bag at the ninth fish of each ten, so that a full bag does not hold back the
        // count.
        if (peixes % 10 == 9) cx->ch.por("inventory", J("[null, null, null]"));
    }
    // Five minutes at 7 fish make 35 at least, and a third more plus one makes 47 at most.
    EXPECT_GE(peixes, MINUTOS * BOA_MAO);
    EXPECT_LE(peixes, MINUTOS * BOA_MAO * 4 / 3 + 1);

    int madeira = 0;
    peixes = 0;
    for (int64_t ms = 0; ms < MINUTO_MS; ms += 100) {
        demorar(100);
        if (!na_agua) na_agua = lia.pedir("pesca:lancar", dic({{"spot", "LAGO"}}))["ok"].logico();
        // The stroke comes between the cast and the landing, so wood is won while no fish is ever
        // landed.
        madeira += golpe(lia)["ok"].logico();
        if (lia.pedir("pesca:fisgar")["ok"].logico()) ++peixes, na_agua = false;
    }
    EXPECT_GT(madeira, 0);
    EXPECT_EQ(peixes, 0) << "both at once takes four hands";
}
