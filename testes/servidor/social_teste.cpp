// Players among themselves: parties, friends, blocks, words, and a trade that gives and takes exactly once.
#include <map>

#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

// Two heroes, the social rules in small numbers and the steps the trade tests repeat. Changes
// meant to come from the server go through mexer; what a player does goes through her own line.
class SocialTeste : public Elenco {
  protected:
    // The limits are put into the tables before any test opens the server. They are small enough
    // to be reached in a few messages: twelve characters and three messages a minute on the global
    // channel.
    SocialTeste() {
        const Valor s = dados().obter("servidor").clonar();
        s.por("social", j(R"({"chat": {"filtro": ["abc"], "global": {"max": 12, "porMinuto": 3}},
            "denuncia": {"motivos": ["Ofensa"]}, "troca": {"proibidos": {"ids": ["ITM_PACOTE_v01"]}}})"));
        dados().trocar("servidor", s);
    }
    // The clock offset is static and outlives the test. Reset here, it is undone even when an
    // ASSERT leaves a test halfway.
    ~SocialTeste() override { JS::desloc = 0; }

    // The order matters: Lia is born first and Bia second, and the tests below count on ids 1 and
    // 2, as in "p2", NEW.id = 2 or the account with id 1. An ASSERT in here leaves only this
    // function, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia Flor"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    }
    // One asks, the other says yes.
    Valor convidar(Heroi& de, Heroi& para, const char* tipo) {
        const Valor r = de.pedir(tipo, dic({{"persId", para.id}}));
        EXPECT_TRUE(r["ok"].logico()) << escrever_json(r);
        // The id comes from the answer the asker got. What is returned is the other one's reply,
        // so the caller sees whether the party or the trade really began.
        return para.pedir("social:responder", dic({{"id", r["convite"]}, {"aceitar", true}}));
    }
    Valor bolsa(const Heroi& h) { return conexao(h)->ch["inventory"]; }
    double ervas(const Heroi& h) { return tem(h, "ITM_ERVA_v01"); }
    // Goes through the server's own way of changing a character, not through a claim by the
    // player's game. Zero herbs are fine when only money is meant.
    void dar(const Heroi& h, int ervas, double bronze) {
        servidor->mex->mexer(h.id, [&](const Valor& ch) {
            RegrasItens::por(ch["inventory"], "ITM_ERVA_v01", ervas);
            RegrasItens::receber(ch, bronze);
        });
    }
    Valor oferecer(Heroi& h, const char* json) { return h.pedir("troca:oferta", j(json)); }
    // Agrees to the version in the last trade state this hero has heard. It needs such a message
    // among her notices, so it cannot be used right after they were cleared.
    Valor confirmar(Heroi& h) {
        return h.pedir("troca:confirmar", dic({{"ver", h.ouvir("troca:estado")["ver"]}}));
    }

    Heroi lia, bia;
};

TEST_F(SocialTeste, APartyOutlivesItsLeadersLineButNotItsLastMember) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_TRUE(convidar(lia, bia, "grupo:convidar")["ok"].logico());
    EXPECT_EQ(erro(bia.pedir("grupo:convidar", dic({{"persId", ana.id}}))), "Só o líder do grupo convida.");
    ASSERT_TRUE(convidar(lia, ana, "grupo:convidar")["ok"].logico());
    SocialServidor& social = *servidor->social;
    // Everybody is in the same party as herself, too.
    EXPECT_TRUE(social.mesmo_grupo(ana.id, bia.id) && social.mesmo_grupo(lia.id, lia.id));
    EXPECT_EQ(bia.ouvir("grupo")["grupo"]["membros"].tamanho(), 3);

    // Leaving the game is not leaving the party: Lia stays among the three members, but the lead
    // passes to Bia, who is the first still online.
    ASSERT_TRUE(lia.pedir("conta:sair")["ok"].logico());
    EXPECT_EQ(social.party_de(bia.id)->lider, bia.id);
    EXPECT_EQ(social.party_de(bia.id)->membros.size(), 3);
    EXPECT_EQ(social.party_de(bia.id)->online, (std::vector<int64_t>{bia.id, ana.id}));

    // Away for too long, and then there is one alone.
    JS::desloc = 601000;
    social.tick_grupo();
    EXPECT_EQ(social.party_de(bia.id)->membros.size(), 2);
    // With Ana gone only Bia would be left, and a party of one is dissolved: party_de gives
    // nothing and Bia is told why.
    ASSERT_TRUE(ana.pedir("grupo:sair")["ok"].logico());
    EXPECT_FALSE(social.party_de(bia.id));
    EXPECT_EQ(bia.ouvir("grupo")["motivo"].vista(), "O grupo acabou.");
}

TEST_F(SocialTeste, AnAnswerUsesTheInvitationUp) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // Found by name in small letters here and by jid in the next request. Both mean Bia, so the
    // second counts as the same invitation.
    const Valor id = lia.pedir("grupo:convidar", dic({{"nome", "bia"}}))["convite"];
    const Valor sim = dic({{"id", id}, {"aceitar", true}});
    EXPECT_EQ(erro(lia.pedir("grupo:convidar", dic({{"jid", "p2"}}))),
              "Você já mandou esse convite: espere a resposta.");
    EXPECT_EQ(erro(lia.pedir("social:responder", sim)), "Esse convite não existe mais.");  // not hers
    // At sixty seconds the invitation has run out. The late answer still uses it up, so the same
    // answer given again finds none.
    JS::desloc = 60000;
    EXPECT_EQ(erro(bia.pedir("social:responder", sim)), "O convite venceu.");
    EXPECT_EQ(erro(bia.pedir("social:responder", sim)), "Esse convite não existe mais.");
    // A number that means nobody is not made good by a name.
    for (const Valor& quem : {Valor(99), Valor("2"), Valor("Bia")})
        EXPECT_EQ(erro(lia.pedir("social:jogador", dic({{"persId", quem}, {"nome", "Bia"}}))),
                  "Jogador não encontrado.");
}

TEST_F(SocialTeste, ATradeGivesAndTakesAtOnce) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    dar(lia, 120, 500), dar(bia, 0, 70);  // her bag is full
    // Six swords fill Bia's six slots, then slot 0 gets the one with a rarity and an upgrade,
    // whose meta must survive the trade.
    servidor->mex->mexer(bia.id, [](const Valor& ch) {
        for (size_t i = 0; i < 6; ++i) ch["inventory"].por(i, dic({{"id", "ITM_ESPADA_v01"}, {"qty", 1}}));
        ch["inventory"].por(0,
                            j(R"({"id": "ITM_ESPADA_v01", "qty": 1, "meta": {"rarity": "Raro", "up": 2}})"));
    });
    // Read after the gifts, so that the checks below compare differences and do not depend on what
    // a new hero starts with.
    const double antes = ouro(lia), dela = ouro(bia);
    ASSERT_TRUE(convidar(lia, bia, "troca:pedir")["ok"].logico());
    // Each line would be possible by itself, but a slot may be named only once; otherwise the same
    // herbs could be promised twice.
    EXPECT_EQ(erro(oferecer(lia, R"({"itens": [{"slot": 1, "qtd": 1}, {"slot": 1, "qtd": 1}]})")),
              "Oferta inválida.");
    // Slot 0 holds 20 of her 120 herbs: 21 is refused here and 20 is accepted below. The rest of
    // the bag does not count towards a slot.
    EXPECT_EQ(erro(oferecer(lia, R"({"itens": [{"slot": 0, "qtd": 21}]})")), "Quantidade inválida de Erva.");
    EXPECT_EQ(erro(oferecer(lia, R"({"bronze": 1e7})")), "Você não tem esse dinheiro.");
    EXPECT_EQ(erro(oferecer(lia, R"({"bronze": 0.5})")), "Dinheiro inválido.");

    ASSERT_TRUE(oferecer(lia, R"({"itens": [{"slot": 0, "qtd": 20}], "bronze": 100})")["ok"].logico());
    ASSERT_TRUE(confirmar(lia)["esperando"].logico());
    // Bia gives nothing yet, so her six slots stay taken and the herbs have nowhere to go. The
    // trade stays open after this refusal.
    EXPECT_EQ(erro(confirmar(bia)), "A mochila de Bia não tem espaço para a troca.");
    // The version is kept from before Bia's offer, to be sent again once it is out of date.
    const Valor velha = dic({{"ver", lia.ouvir("troca:estado")["ver"]}});
    ASSERT_TRUE(lia.pedir("troca:confirmar", velha)["esperando"].logico());
    // This also solves the lack of space: the sword leaves slot 0 in the same step in which the
    // herbs arrive. Any change to an offer withdraws the agreement already given.
    ASSERT_TRUE(oferecer(bia, R"({"itens": [{"slot": 0, "qtd": 1}]})")["ok"].logico());
    EXPECT_FALSE(lia.ouvir("troca:estado")["eu"]["ok"].logico());  // she has not seen the sword yet
    EXPECT_EQ(erro(lia.pedir("troca:confirmar", velha)),
              "A troca mudou: confira de novo antes de confirmar.");

    ASSERT_TRUE(confirmar(lia)["esperando"].logico());
    const Valor r = confirmar(bia);
    EXPECT_TRUE(r["feita"].logico()) << escrever_json(r);
    // Only Lia offered money, so exactly 100 moves from one purse to the other. Of the herbs 20
    // move, leaving 120 - 20 = 100.
    EXPECT_EQ(ouro(lia), antes - 100);
    EXPECT_EQ(ouro(bia), dela + 100);
    EXPECT_EQ(ervas(lia), 100);
    EXPECT_EQ(ervas(bia), 20);
    // The sword lies in the slot her herbs left free, and its meta came along.
    EXPECT_EQ(bolsa(lia)[0]["meta"]["up"].inteiro(), 2);
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM trocas")["n"].inteiro(), 1);
    EXPECT_TRUE(lia.ouvir("troca:fim")["ok"].logico());
    // The trade is over once it is done, so a late confirmation cannot carry it out a second time.
    EXPECT_EQ(erro(confirmar(lia)), "Você não está numa troca.");
}

TEST_F(SocialTeste, ATradeThatCannotBeStoredChangesNobody) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    dar(lia, 5, 500), dar(bia, 3, 0);
    ASSERT_TRUE(convidar(lia, bia, "troca:pedir")["ok"].logico());
    ASSERT_TRUE(oferecer(lia, R"({"itens": [{"slot": 0, "qtd": 5}], "bronze": 200})")["ok"].logico());
    ASSERT_TRUE(oferecer(bia, R"({"itens": [{"slot": 0, "qtd": 1}]})")["ok"].logico());
    // Taken once both offers stand; como_antes measures against these two numbers after each
    // failed attempt.
    const double antes = ouro(lia), dela = ouro(bia);
    // The disk fails at the worst moment: the first has her goods already.
    servidor->banco.executar(
        "CREATE TRIGGER falha BEFORE UPDATE ON personagens WHEN NEW.id = 2 "
        "BEGIN SELECT RAISE(ABORT, 'disco'); END");
    // The trigger stops only the row with id 2, Bia's. In SQLite, RAISE(ABORT) undoes just the
    // failing statement, so Lia's row goes back only if the whole transaction is rolled back.
    confirmar(lia);
    // Emptied so that the check for "pers:atualizar" below sees only what was sent during the
    // failed trade.
    lia.avisos.clear(), bia.avisos.clear();
    // The version is written out because the notices confirmar would read it from have just been
    // cleared. After two offers it stands at 3.
    EXPECT_EQ(erro(bia.pedir("troca:confirmar", dic({{"ver", 3}}))),
              "Não foi possível gravar a troca: nada mudou.");
    // Looks at all three places: the characters in memory, Lia's stored row and the table of
    // trades. A rollback that forgot one of them would create or lose goods.
    const auto como_antes = [&] {
        EXPECT_EQ(ervas(lia), 5);
        EXPECT_EQ(ervas(bia), 3);
        EXPECT_EQ(ouro(lia), antes);
        EXPECT_EQ(ouro(bia), dela);
        EXPECT_EQ(RegrasItens::contar(guardada(lia.id)["character"]["inventory"], "ITM_ERVA_v01"), 5);
        EXPECT_EQ(linha("SELECT COUNT(*) n FROM trocas")["n"].inteiro(), 0);
    };
    como_antes();
    // Her game must not be shown goods which she then does not have.
    EXPECT_TRUE(lia.ouvir("pers:atualizar").nulo());

    // Both may try again, unless one has spent meanwhile what he offered …
    servidor->banco.executar("DROP TRIGGER falha");
    // She has to wait for Bia again, so the failed attempt used up both agreements but not the
    // trade.
    ASSERT_TRUE(confirmar(lia)["esperando"].logico());
    // One herb goes after she agreed: 4 are left where 5 are offered. The offer is checked against
    // the bag once more at the moment of the exchange.
    servidor->mex->mexer(lia.id,
                         [](const Valor& ch) { RegrasItens::tirar(ch["inventory"], "ITM_ERVA_v01", 1); });
    EXPECT_EQ(erro(confirmar(bia)), "A oferta mudou.");
    // Puts the missing herb back, so that distance is the only obstacle in the next attempt and
    // como_antes finds five again.
    dar(lia, 1, 0);
    // … or goes away.
    ASSERT_TRUE(confirmar(lia)["esperando"].logico());
    // Moved directly in the server's state, without a position message. The distance is measured
    // again when the trade is carried out, not only when it is asked for.
    conexao(bia)->estado<Presenca>().pos->x += 400;
    EXPECT_EQ(erro(confirmar(bia)), "Longe demais para trocar.");
    como_antes();
    // Leaving the game ends the trade for the other one as well, and she is told who left.
    bia.pedir("conta:sair");
    EXPECT_EQ(lia.ouvir("troca:fim")["motivo"].vista(), "Bia saiu do jogo: troca cancelada.");
}

TEST_F(SocialTeste, NobodyStaysAgreedToWhatIsGone) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ASSERT_TRUE(convidar(lia, bia, "troca:pedir")["ok"].logico());
    // Runs the same trade with different ways of losing the herbs. Each run brings five new ones,
    // since the last run emptied the slot, and checks first that Bia's agreement stood.
    const auto some = [&](auto como) {
        dar(lia, 5, 0);
        ASSERT_TRUE(oferecer(lia, R"({"itens": [{"slot": 0, "qtd": 5}]})")["ok"].logico());
        ASSERT_TRUE(confirmar(bia)["esperando"].logico());
        ASSERT_TRUE(bia.ouvir("troca:estado")["eu"]["ok"].logico());
        como();
        // Neither way of losing the herbs is a trade message, so the server is given a moment to
        // notice. Then the offer is empty and Bia's agreement withdrawn.
        passar(1.1);
        EXPECT_FALSE(bia.ouvir("troca:estado")["eu"]["ok"].logico());
        EXPECT_TRUE(bia.ouvir("troca:estado")["outro"]["itens"].vazio());
    };
    some([&] {  // her game says so
        // A copy of the part that the player's game may send, with slot 0 emptied; the character
        // in memory is not touched by the test itself.
        const Valor dono = Personagem::parte_dono(conexao(lia)->ch).clonar();
        dono["inventory"].por(0, Valor());
        ASSERT_TRUE(lia.pedir("pers:dono", dic({{"dono", dono}}))["ok"].logico());
    });
    some([&] {  // the server took it: eaten, sold, stored
        servidor->mex->mexer(lia.id, [](const Valor& ch) { ch["inventory"].por(0, Valor()); });
    });
}

TEST_F(SocialTeste, AGameThatLiesMovesNothing) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    dar(lia, 5, 500), dar(bia, 3, 0);
    const double antes = ouro(lia);
    ASSERT_TRUE(convidar(lia, bia, "troca:pedir")["ok"].logico());
    // Places that do not exist, one of them far beyond any integer; amounts that are negative or
    // broken; things that are no objects; and money as text, as a list, too large or below zero.
    // Each must be answered with an error.
    for (const char* oferta :
         {R"({"itens": [{"slot": -1, "qtd": 1}]})", R"({"itens": [{"slot": 1e300, "qtd": 1}]})",
          R"({"itens": [{"slot": 0, "qtd": -4}]})", R"({"itens": [{"slot": 0, "qtd": 0.5}]})",
          R"({"itens": [null, 5, "x"]})", R"({"bronze": "muito"})", R"({"bronze": 1e308})",
          R"({"bronze": [1]})", R"({"bronze": -5})"})
        EXPECT_FALSE(erro(oferecer(lia, oferta)).empty()) << oferta;

    // What it says of a thing counts for nothing: the bag does.
    oferecer(lia, R"({"itens": [{"slot": 0, "qtd": 1, "id": "ITM_ESPADA_v01", "meta": {"up": 9}}]})");
    // What Bia is shown is built from Lia's bag: slot 0 holds a herb without meta, whatever id and
    // upgrade the offer claimed.
    const Valor vista = bia.ouvir("troca:estado")["outro"]["itens"][0];
    EXPECT_EQ(vista["id"].vista(), "ITM_ERVA_v01");
    EXPECT_TRUE(vista["meta"].nulo());

    // Bia agrees first, so a single version wrongly accepted from Lia would carry out the trade at
    // once and show in the checks at the end.
    ASSERT_TRUE(confirmar(bia)["esperando"].logico());
    // Old versions, a text, nothing, a huge number, and a list with a number in it, which must not
    // be unwrapped into that number.
    for (const Valor& ver : {Valor(0), Valor(1), Valor("x"), Valor(), Valor(1e99), lista({2})})
        EXPECT_EQ(erro(lia.pedir("troca:confirmar", dic({{"ver", ver}}))),
                  "A troca mudou: confira de novo antes de confirmar.");
    EXPECT_EQ(ouro(lia), antes);
    EXPECT_EQ(ervas(lia), 5);
    EXPECT_TRUE(linha("SELECT 1 FROM trocas").nulo());
}

TEST_F(SocialTeste, ANameIsFoundWhateverItsCapitals) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    Heroi erica;
    ASSERT_NO_FATAL_FAILURE(nascer(erica, "Érica Sá"));
    // Capitals are evened out for accented letters too, which a comparison of ASCII letters alone
    // would miss.
    for (const char* nome : {"Érica Sá", "érica sá", "ÉRICA SÁ", "éRICA sÁ"})
        EXPECT_EQ(lia.pedir("social:jogador", dic({{"nome", nome}}))["persId"], Valor(erica.id)) << nome;
    // An accent is part of the name, half a name is not enough, and the signs * ? [ ] stand for
    // themselves and not for a pattern.
    for (const char* nome : {"Erica Sá", "érica", "é*", "[é]rica sá", "érica s?"})
        EXPECT_EQ(erro(lia.pedir("social:jogador", dic({{"nome", nome}}))), "Jogador não encontrado.")
            << nome;
}

// A changed game asks, takes it back and asks again, forty times a second.
TEST_F(SocialTeste, WhoWantsToBeAFriendSaysSoOnce) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    bia.avisos.clear();
    for (int i = 0; i < 40; ++i) {
        lia.pedir("amigos:pedir", dic({{"persId", bia.id}}));
        lia.pedir("amigos:remover", dic({{"persId", bia.id}}));
    }
    // Asked on Bia's own line, so that whatever the server sent her before the answer has been
    // received when the counting starts.
    bia.pedir("ping");
    std::map<std::string, int> ouviu;
    for (const auto& [tipo, d] : bia.avisos) ++ouviu[tipo];
    // Forty requests make one notice. The changes of her friends list are held back as well: at
    // most 30 for 80 messages from Lia.
    EXPECT_EQ(ouviu["aviso"], 1);
    EXPECT_LE(ouviu["social:amigos"], 30);
}

TEST_F(SocialTeste, WhoIsBlockedIsNotHeardAndNoFriendAnyMore) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // The first request only waits. Bia's request in the other direction counts as a yes, without
    // a separate answer.
    ASSERT_TRUE(lia.pedir("amigos:pedir", dic({{"nome", "Bia"}}))["pedido"].logico());
    EXPECT_TRUE(bia.pedir("amigos:pedir", dic({{"persId", lia.id}}))["amigos"].logico());  // both asked
    EXPECT_EQ(lia.ouvir("social:amigos")["amigos"][0]["nome"].vista(), "Bia");
    EXPECT_TRUE(servidor->social->eh_amigo(bia.id, lia.id));

    const auto dizer = [&](Heroi& h, const char* canal, const char* texto, const char* para = "") {
        return h.pedir("chat", dic({{"canal", canal}, {"texto", texto}, {"para", para}}));
    };
    // The spaces around the name and its small letters do not matter.
    EXPECT_TRUE(dizer(bia, "privado", "oi", " lia flor ")["ok"].logico());
    EXPECT_EQ(lia.ouvir("chat")["texto"].vista(), "oi");
    // "/w Lia Flor tudo bem?", typed by somebody who does not know where her name ends
    bia.pedir("chat", j(R"({"canal": "privado", "para": "Lia", "texto": "Flor tudo bem?", "talvez": true})"));
    // Nobody is called Lia, so the first word of the text is tried as the rest of the name. "Lia
    // Flor" fits, and "Flor" is cut from what she reads.
    EXPECT_EQ(lia.ouvir("chat")["texto"].vista(), "tudo bem?");

    // Opened just before the block, to show that blocking ends a running trade as well as the
    // friendship.
    ASSERT_TRUE(convidar(lia, bia, "troca:pedir")["ok"].logico());
    const Valor r = lia.pedir("social:bloquear", dic({{"persId", bia.id}}));
    EXPECT_TRUE(r["bloqueados"].tamanho() == 1 && r["amigos"].vazio()) << escrever_json(r);
    EXPECT_EQ(bia.ouvir("troca:fim")["motivo"].vista(), "Troca cancelada.");
    EXPECT_FALSE(servidor->social->eh_amigo(bia.id, lia.id));
    EXPECT_EQ(erro(dizer(bia, "privado", "oi?", "Lia Flor")), "Lia Flor não aceita mensagens suas.");
    EXPECT_EQ(erro(bia.pedir("grupo:convidar", dic({{"persId", lia.id}}))),
              "Lia Flor não aceita convites seus.");
    lia.avisos.clear();
    // On the open channels Bia gets a normal yes and hears her own words; only Lia does not
    // receive them. The notices were cleared first because older chat messages would spoil that
    // check.
    EXPECT_TRUE(dizer(bia, "global", "oi!!")["ok"].logico() && dizer(bia, "local", "oi!!!")["ok"].logico());
    EXPECT_TRUE(lia.ouvir("chat").nulo());
    EXPECT_FALSE(bia.ouvir("chat").nulo());
}

TEST_F(SocialTeste, WordsAreCutThenFilteredAndMutedIsMuted) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const auto gritar = [&](const std::string& texto) {
        return lia.pedir("chat", dic({{"canal", "global"}, {"texto", texto}}));
    };
    // Cut to twelve first: a word that is cut in two is no longer that word.
    ASSERT_TRUE(gritar("xABCx  \u202eabc éab")["ok"].logico());
    // Without the direction mark and the doubled space it is "xABCx abc éab", thirteen characters.
    // Cut to twelve it ends in "éa", and then the filter covers "abc" in any capitals, inside a
    // word too. The é counts as one character, not as two bytes.
    EXPECT_EQ(bia.ouvir("chat")["texto"].vista(), "x***x *** éa");
    EXPECT_EQ(erro(gritar("\x01\u200b")), "Mensagem vazia.");
    // Characters that show as nothing, though not all of them count as spaces. A message made only
    // of these is empty.
    EXPECT_EQ(erro(gritar("\u3164\u00ad\u2800\U000e0041\U0001d173")), "Mensagem vazia.");
    // Of four accents piled on one letter two remain, so nobody can draw over the lines around.
    EXPECT_EQ(servidor->social->limpar_texto("a\u0301\u0302\u0303\u0304b", 12), "a\u0301\u0302b");
    // With the first message these make three, the limit for a minute. The two empty ones were
    // refused and did not count.
    gritar("2"), gritar("3");
    EXPECT_EQ(erro(gritar("4")), "Mensagens demais neste canal: espere um pouco.");

    const Valor denuncia = dic({{"persId", lia.id}, {"motivo", "Ofensa"}, {"texto", "gritou"}});
    ASSERT_TRUE(bia.pedir("social:denunciar", denuncia)["ok"].logico());
    EXPECT_EQ(erro(bia.pedir("social:denunciar", denuncia)), "Você já denunciou Lia Flor agora há pouco.");
    // The report keeps what the accused said, in the form in which others read it, after the
    // filter.
    const Valor provas = json_ou_nulo(linha("SELECT provas FROM denuncias")["provas"].vista());
    EXPECT_EQ(provas["falas"][0]["texto"].vista(), "x***x *** éa");

    // A minute later the rate limit is free again and cannot hide the answer about the mute.
    JS::desloc = 60000;
    // Written straight into the database while Lia is online, so her next message must already
    // meet it. The moment is midnight UTC at the start of the year 3000, which the message shows
    // as 21:00 of the day before, three hours behind UTC.
    servidor->banco.executar(
        "UPDATE contas SET mudoAte = 32503680000000, mudoMotivo = 'gritou' WHERE id = 1");
    for (const char* canal : {"global", "local", "juri"})
        EXPECT_EQ(erro(lia.pedir("chat", dic({{"canal", canal}, {"texto", "oi"}}))),
                  "Você está silenciado até 31/12/2999 às 21:00: gritou");
}
