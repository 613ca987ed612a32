// The server changes a character: all of it lands, or none, and the player's game hears of what landed.
#include "servidor/ficha/mexer.h"

#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/estado_vida.h"
#include "testes/casa/elenco.h"

// Each test changes a character through the server's Mexer and then compares what the connection
// holds live, what the database stored and what the player was told. A change is a function given
// the sheet: returning a text refuses it, while returning nothing or an empty text lets it stand.
// The server must be opened with abrir and the hero born before a change can be asked for. The
// later tests nest changes, or wrap them in a transaction, to see what is undone together and when
// the notice leaves.
class MexerTeste : public Elenco {
  protected:
    static std::string dar_erva(const Valor& ch) {
        return RegrasItens::por(ch["inventory"], "ITM_ERVA_v01", 1) == 1 ? "" : "Mochila cheia.";
    }
    double ervas(const Valor& ch) { return RegrasItens::contar(ch["inventory"], "ITM_ERVA_v01"); }
    // Nothing of it anywhere: not live, not stored, not on its way to the player.
    void sem_nada(Heroi& h, double quantas, int64_t versao) {
        // Live and stored sheets are checked apart, since an undo could reach one and miss the
        // other.
        EXPECT_EQ(ervas(conexao(h)->ch), quantas);
        EXPECT_EQ(ervas(guardada(h.id)["character"]), quantas);
        // The version is counted from the one the hero was born with, so 0 means that no number
        // was used up.
        EXPECT_EQ(conexao(h)->estado<EstadoFicha>().versao, h.versao + versao);
        EXPECT_TRUE(h.ouvir("pers:atualizar").nulo());
    }
};

TEST_F(MexerTeste, StoresTheChangeAndTellsThePlayer) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    Mexer& mex = *servidor->mex;
    EXPECT_EQ(mex.mexer(h.id, dar_erva, {.motivo = "loja"}),
              dic({{"ok", true}, {"online", true}, {"versao", h.versao + 1}}));
    // The notice arrives some time after mexer returns, so it is waited for. The ASSERT keeps the
    // lines below from reading a null one.
    ASSERT_TRUE(ate([&] { return !h.aviso("pers:atualizar").nulo(); }));
    const Valor aviso = h.aviso("pers:atualizar");
    EXPECT_EQ(aviso["dono"]["inventory"][0], dic({{"id", "ITM_ERVA_v01"}, {"qty", 1}}));
    EXPECT_EQ(aviso["versao"].inteiro(), h.versao + 1);
    EXPECT_EQ(aviso["motivo"].vista(), "loja");
    EXPECT_TRUE(aviso["servidor"]["professions"].eh_dic() && aviso["servidor"].tem("eventosSrv"));
    // The bag is also kept as rows of its own, which must follow the sheet.
    EXPECT_EQ(linha("SELECT itemId FROM personagem_itens WHERE lugar = 'mochila'")["itemId"].vista(),
              "ITM_ERVA_v01");

    // Experience is no owner matter; the row's level ends at the cap.
    h.avisos.clear();
    // The notices were cleared first because this one carries the same number as the last,
    // h.versao + 1: a level does not raise the version, so an old notice would pass for the new
    // one.
    mex.mexer(h.id, [](const Valor& ch) { ch.por("level", 75); });
    ASSERT_TRUE(ate([&] { return !h.aviso("pers:atualizar").nulo(); }));
    EXPECT_EQ(h.aviso("pers:atualizar")["versao"].inteiro(), h.versao + 1);
    EXPECT_EQ(linha("SELECT nivel FROM personagens")["nivel"].inteiro(), 60);
    EXPECT_EQ(guardada(h.id)["character"]["level"].inteiro(), 75);
}

TEST_F(MexerTeste, ChangesThoseWhoAreAwayToo) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    h.rede.mandar("pos", dic({{"x", 700}, {"y", 800}}));
    ASSERT_TRUE(h.pedir("conta:sair")["ok"].logico());
    // Read after leaving, so it is the position that the exit stored. The change below must write
    // the sheet and leave this alone.
    const Valor onde = guardada(h.id)["position"];
    Mexer& mex = *servidor->mex;
    // There is no versao in the answer for someone away, unlike the one for a live player.
    EXPECT_EQ(mex.mexer(h.id, dar_erva), dic({{"ok", true}, {"online", false}}));
    EXPECT_EQ(ervas(guardada(h.id)["character"]), 1);
    EXPECT_EQ(guardada(h.id)["position"], onde);
    EXPECT_EQ(mex.mexer(h.id, [](const Valor&) -> std::string { return "nada"; }),
              dic({{"erro", "nada"}, {"falha", "nada"}}));
    EXPECT_EQ(mex.mexer(99, dar_erva)["erro"].vista(), "Personagem não encontrado.");
    // The row stays but has no sheet, which must give a different answer from an id that does not
    // exist.
    servidor->banco.executar("UPDATE personagens SET dados = NULL");
    EXPECT_EQ(mex.mexer(h.id, dar_erva)["erro"].vista(),
              "Esse personagem ainda não entrou no jogo nenhuma vez.");
}

TEST_F(MexerTeste, ARefusalOrAFailureChangesNothing) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    Mexer& mex = *servidor->mex;
    // The comma puts the herb in the bag before the refusal is returned, so there is something to
    // undo.
    const auto meio = [](const Valor& ch) -> std::string { return dar_erva(ch), "Sem ouro."; };
    EXPECT_EQ(mex.mexer(h.id, meio)["erro"].vista(), "Sem ouro.");
    sem_nada(h, 0, 0);
    // An exception reaches the caller instead of becoming an erro, but the herb must be gone by
    // then.
    EXPECT_THROW(mex.mexer(h.id, [](const Valor& ch) { dar_erva(ch), throw std::runtime_error("x"); }),
                 std::runtime_error);
    sem_nada(h, 0, 0);
    EXPECT_EQ(mex.atual(), 0);
    // In SQLite, RAISE(FAIL) stops the UPDATE without rolling back the transaction, so undoing the
    // rest is left to the server.
    servidor->banco.executar(
        "CREATE TRIGGER cheio BEFORE UPDATE ON personagens BEGIN SELECT RAISE(FAIL, 'x'); END");
    EXPECT_EQ(mex.mexer(h.id, dar_erva)["erro"].vista(), "O servidor não conseguiu gravar: nada mudou.");
    sem_nada(h, 0, 0);
}

TEST_F(MexerTeste, WhatARefusedChangeWroteGoesWithIt) {
    abrir();
    Heroi a, b;
    ASSERT_NO_FATAL_FAILURE(nascer(a, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(b, "Bia"));
    Mexer& mex = *servidor->mex;
    bool contado = false;
    // Leaves four traces: a row in another table, a callback for after the save, a herb for Bia
    // and a herb for whoever is being changed. A refusal has to take back all four.
    const auto tudo = [&](const Valor& ch) {
        servidor->banco.executar("INSERT INTO ajustes_mapa (nome, quando) VALUES ('x', 1)");
        servidor->banco.depois_de_gravar([&] { contado = true; });
        EXPECT_TRUE(mex.mexer(b.id, dar_erva)["ok"].logico());
        return dar_erva(ch);
    };
    const auto ficou = [&] { return linha("SELECT nome FROM ajustes_mapa WHERE nome = 'x'").eh_dic(); };
    // dar_erva gives an empty text when the herb fits, so the sum is exactly "não". Any other text
    // would mean that the bag had refused first.
    EXPECT_EQ(mex.mexer(a.id, [&](const Valor& ch) { return tudo(ch) + "não"; })["erro"].vista(), "não");
    EXPECT_FALSE(ficou() || contado);
    sem_nada(a, 0, 0), sem_nada(b, 0, 0);
    // The same inside a change that goes on without it.
    EXPECT_TRUE(mex.mexer(a.id,
                          [&](const Valor&) {
                              // Only the inner change is refused. The outer one returns nothing
                              // and so succeeds, without keeping anything the inner one wrote.
                              mex.mexer(a.id, [&](const Valor& ch) { return tudo(ch) + "não"; });
                          })["ok"]
                    .logico());
    EXPECT_FALSE(ficou() || contado);
    EXPECT_EQ(ervas(conexao(a)->ch) + ervas(conexao(b)->ch), 0);
    // The same function without the refusal leaves every trace, which shows that the checks above
    // failed to find them because of the undo.
    EXPECT_TRUE(mex.mexer(a.id, tudo)["ok"].logico());
    EXPECT_TRUE(ficou() && contado);
    EXPECT_EQ(ervas(guardada(a.id)["character"]) + ervas(guardada(b.id)["character"]), 2);
}

TEST_F(MexerTeste, BelongsToTheTransactionAroundIt) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    Mexer& mex = *servidor->mex;
    // The value returned from the body decides: false rolls the transaction back, true keeps it.
    const auto duas = [&](bool fica) {
        return servidor->banco.transacao([&] {
            mex.mexer(h.id, dar_erva);
            EXPECT_EQ(ervas(conexao(h)->ch), 1);
            mex.mexer(h.id, dar_erva);
            EXPECT_EQ(ervas(conexao(h)->ch), 2);
            // Both herbs are already on the live sheet, yet the player must hear nothing while the
            // transaction can still be undone.
            EXPECT_TRUE(h.ouvir("pers:atualizar").nulo());
            return fica;
        });
    };
    EXPECT_FALSE(duas(false));
    sem_nada(h, 0, 0);
    EXPECT_TRUE(duas(true));
    ASSERT_TRUE(ate([&] { return !h.aviso("pers:atualizar").nulo(); }));
    // Four changes ran but the first two were rolled back, so the version is h.versao + 2 and not
    // + 4.
    EXPECT_EQ(h.aviso("pers:atualizar")["versao"].inteiro(), h.versao + 2);
}

TEST_F(MexerTeste, AChangeInsideAChange) {
    abrir();
    Heroi a, b;
    ASSERT_NO_FATAL_FAILURE(nascer(a, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(b, "Bia"));
    Mexer& mex = *servidor->mex;
    bool depois = false;
    const Valor r = mex.mexer(a.id, [&](const Valor& ch) {
        EXPECT_EQ(mex.atual(), a.id);
        // Registered before any herb is given, but run only once the outermost change is done, so
        // it sees both.
        mex.depois([&] {
            depois = true;
            EXPECT_EQ(ervas(conexao(a)->ch), 2);
        });
        mex.mexer(b.id, [&](const Valor& outro) {
            EXPECT_EQ(mex.atual(), b.id);
            dar_erva(outro);
            mex.mexer(a.id, dar_erva);  // the one that is being changed already
        });
        EXPECT_EQ(mex.atual(), a.id);
        // The herb given through Bia's change shows up in the sheet the outer function already
        // holds. Both must work on the same one, or the last to save would lose the other's herb.
        EXPECT_EQ(ervas(ch), 1);
        // This empties the whole sheet and then refuses. The undo must go back to the state with
        // one herb, not to the start of the outer change, so that the next herb makes two.
        mex.mexer(a.id, [](const Valor& mesmo) -> std::string { return mesmo.esvaziar(), "não"; });
        EXPECT_FALSE(depois);
        return dar_erva(ch);
    });
    EXPECT_TRUE(r["ok"].logico() && depois);
    EXPECT_EQ(ervas(guardada(a.id)["character"]), 2);
    EXPECT_EQ(ervas(guardada(b.id)["character"]), 1);
}

TEST_F(MexerTeste, AutomatedPlayersReachCharactersOfATestServer) {
    abrir({"--teste-config={}"});
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    Visita robo;
    ASSERT_TRUE(robo.entrar(servidor->porta()));
    // The same request is refused before teste:admin and answered after it, on the same
    // connection.
    EXPECT_TRUE(robo.pedir("teste:ch", dic({{"id", h.id}})).tem("erro"));
    ASSERT_TRUE(robo.pedir("teste:admin")["ok"].logico());
    const Valor r = robo.pedir("teste:ch", dic({{"id", h.id}}));
    EXPECT_TRUE(r["online"].logico());
    EXPECT_EQ(r["ch"], h.ficha);
    // A const Valor can still have its contents changed, so the level is set on a clone and
    // h.ficha stays as it was.
    const Valor outra = h.ficha.clonar();
    outra.por("level", 30);
    EXPECT_TRUE(robo.pedir("teste:mexer", dic({{"id", h.id}, {"ch", outra}}))["ok"].logico());
    EXPECT_EQ(guardada(h.id)["character"], outra);
    const Valor cx = robo.pedir("teste:conexoes")["lista"][0];
    EXPECT_TRUE(cx["vida"].nulo() && cx["novoS4"].logico());
    // Asked with estado_ou_nada, which can answer that there is no such state. Listing the
    // connections must not have created one.
    EXPECT_FALSE(conexao(h)->estado_ou_nada<EstadoVida>()) << "looking changes nothing";
    // Each entry of caminhos pairs a path with its new value: here vida, then hp, becomes 10.
    robo.pedir("teste:cx",
               dic({{"id", cx["id"]}, {"caminhos", lista({lista({lista({"vida", "hp"}), 10})})}}));
    EXPECT_EQ(conexao(h)->estado<EstadoVida>().hp, 10);
}
