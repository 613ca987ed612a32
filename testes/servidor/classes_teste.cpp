// A hero's crossroads: his subclass with what becomes of his weapons, his third class, and who is first.
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/classes/terceira_servidor.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

// Plays the server's class rules from the client's side: the choice of a subclass and the quest
// that can guard it, the third class with its ultimates, the ranking lists, and the return of
// crystals a hero cannot pay for. The constructor swaps small class and item tables in before a
// test calls abrir() and brings its heroes to life. Requests go through a hero's connection, while
// mudar() and mexer() write to his sheet on the server, so a test can set up a state or tell a
// client's claim from the server's own record.
class ClassesTeste : public Elenco {
  protected:
    ClassesTeste() {
        // The two skills of guerreiro part ways here: tanque keeps corte and furioso keeps giro.
        // That split decides which talents survive a choice.
        dados().trocar("classes", j(R"({
            "iniciante": {"ligado": true, "criarSoIniciais": true, "nivelEscolha": 10, "exigeMissao": false},
            "classes": [
                {"id": "guerreiro", "inicial": true, "subclasses": ["tanque", "furioso"],
                 "specializations": [{"id": "livre", "skills": [{"id": "corte"}, {"id": "giro"}]}]},
                {"id": "tanque", "specializations": [{"id": "escudo", "skills": [{"id": "corte"}, {"id": "muro"}]}]},
                {"id": "furioso", "specializations": [{"id": "furia", "skills": [{"id": "giro"}]}]}],
            "terceira": {"nivel": 50, "classes": {"tanque": {"nome": "Marechal", "titulo": "O Marechal", "aura": "AURA",
                "ultimates": [{"id": "MARTELO"}, {"id": "BASTIAO"}]}}}})"));
        // The change is made on a clone that is then swapped in whole, so the new weapons join the
        // items already there.
        const Valor items = dados().obter("items").clonar();
        items.por("armasIniciais",
                  j(R"({"tanque": ["ESPADA_N01", "ESCUDO_N01"], "furioso": ["MACHADO_N01"]})"));
        // Twins share slot and step: MACHADO_N07_PVP answers to ESPADA_N07, while LUVA_v01 has no
        // offhand of tanque to match it.
        items["items"].fundir(j(R"({
            "ESPADA_N01": {"slot": "arma", "class": "tanque"}, "ESPADA_N07": {"slot": "arma", "class": "tanque"},
            "ESCUDO_N01": {"slot": "offhand", "class": "tanque"},
            "MACHADO_N07_PVP": {"slot": "arma", "class": "furioso"},
            "LUVA_v01": {"slot": "offhand", "class": "furioso"}})"));
        dados().trocar("items", items);
    }
    // The clock offset outlives a test, so it goes back to zero here; otherwise the 61 s added for
    // the rankings would leak into the next one.
    ~ClassesTeste() override { JS::desloc = 0; }

    // Gives the live sheet of the connection, not a copy: what is written through it is what the
    // server reads next. Clone it before keeping or changing a version apart.
    Valor ch(const Heroi& h) { return conexao(h)->ch; }
    Valor virar(Heroi& h, const char* classe) {
        return h.pedir("classe:escolher", dic({{"classe", classe}}));
    }
    // Merges the JSON into the sheet on the server's side, so keys it does not name keep their
    // value.
    void mudar(const Heroi& h, const char* json) {
        servidor->mex->mexer(h.id, [&](const Valor& ch) { ch.fundir(j(json)); });
    }
    Heroi lia;
};

TEST_F(ClassesTeste, AChoiceIsForGoodAndTakesTheWeaponsAlong) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    EXPECT_EQ(erro(virar(lia, "tanque")), "Só no nível 10.");
    // He wears the weapons of furioso and has a talent in each skill, so a turn to tanque must
    // swap, keep and drop something at once.
    mudar(lia, R"({"level": 10, "talents": {"corte": {"a": 1}, "giro": {"a": 1}},
        "barSets": [["giro", null, null, null, null], [null], [null]], "barSet": 0,
        "equipment": {"arma": "MACHADO_N07_PVP", "offhand": "LUVA_v01"}, "equipMeta": {"arma": {"up": 4}}})");
    EXPECT_EQ(erro(virar(lia, "guerreiro")), "Essa subclasse não é da sua classe.");

    // The glove has no twin, and the bag is full: nothing changes at all.
    const Valor bolsa = ch(lia)["inventory"].clonar();
    // Six filled slots leave no room for the glove. The bag was cloned just before, so it can be
    // put back for the second try.
    servidor->mex->mexer(lia.id, [](const Valor& ch) {
        for (size_t i = 0; i < 6; ++i) ch["inventory"].por(i, dic({{"id", "ITM_ESPADA_v01"}, {"qty", 1}}));
    });
    EXPECT_EQ(erro(virar(lia, "tanque")),
              "Abra espaço na mochila: as armas da outra classe voltam para ela.");
    EXPECT_EQ(ch(lia)["classId"].vista(), "guerreiro");
    EXPECT_EQ(ch(lia)["equipment"]["arma"].vista(), "MACHADO_N07_PVP");

    servidor->mex->mexer(lia.id, [&](const Valor& ch) { ch.por("inventory", bolsa); });
    const Valor r = virar(lia, "tanque");
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    EXPECT_EQ(r["equipment"]["arma"].vista(), "ESPADA_N07");  // its step, without a twin for players
    EXPECT_EQ(r["equipMeta"]["arma"]["up"].inteiro(), 4);
    // Without a twin the glove gives way to the offhand from armasIniciais.
    EXPECT_EQ(r["equipment"]["offhand"].vista(), "ESCUDO_N01");
    EXPECT_EQ(r["specId"].vista(), "escudo");
    // The talent of giro is gone, since the skills of escudo are corte and muro.
    EXPECT_EQ(escrever_json(r["talents"]), R"({"corte":{"a":1}})");
    EXPECT_EQ(erro(virar(lia, "furioso")), "Você já tem subclasse.");
    // The class is already in the database column, without a save from the client.
    EXPECT_EQ(linha("SELECT classe FROM personagens WHERE id = ?", {lia.id})["classe"].vista(), "tanque");

    // The game goes on saving as what he is now, not as what he was.
    Valor nova = ch(lia).clonar();
    EXPECT_TRUE(lia.salvar(nova)["ok"].logico());
    nova = nova.clonar(), nova.por("classId", "guerreiro");
    EXPECT_EQ(erro(lia.salvar(nova)), "Nome e classe não podem mudar.");
}

TEST_F(ClassesTeste, OnlyAPaidQuestOpensTheChoice) {
    const Valor classes = dados().obter("classes").clonar();
    classes["iniciante"].por("exigeMissao", true);
    dados().trocar("classes", classes);
    dados().trocar("quests", j(R"({"quests": [{"id": "elite", "subclasse": true}]})"));
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    mudar(lia, R"({"level": 10})");
    const Valor mentira = ch(lia).clonar();
    // The client claims the quest as done. The save is accepted, yet the choice stays shut,
    // because questsDone is not what the server goes by.
    mentira.por("questsDone", lista({"elite"}));
    EXPECT_TRUE(lia.salvar(mentira)["ok"].logico());
    EXPECT_EQ(erro(virar(lia, "tanque")), "Entregue antes a missão da subclasse (o elite do nível 10).");
    // What counts is the payment noted in missoesSrv, written here on the server's side.
    servidor->mex->mexer(lia.id,
                         [](const Valor& ch) { ch["missoesSrv"].dic_em("pagas").por("elite", JS::agora()); });
    EXPECT_TRUE(virar(lia, "tanque")["ok"].logico());
}

// The steps build on each other: no third class without a subclass, no aura without a third class.
// The first ultimate of the list is the one he starts with.
TEST_F(ClassesTeste, TheThirdClassBringsTitleAuraAndOneUltimateAtATime) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    mudar(lia, R"({"level": 50})");
    EXPECT_EQ(erro(lia.pedir("classe:terceira")), "Escolha a subclasse primeiro (nível 10).");
    ASSERT_TRUE(virar(lia, "tanque")["ok"].logico());
    EXPECT_EQ(erro(lia.pedir("aura:ligar")), "Você ainda não tem a 3ª classe.");
    const Valor r = lia.pedir("classe:terceira");
    EXPECT_EQ(r["nome"].vista(), "Marechal") << escrever_json(r);
    EXPECT_EQ(r["terceira"]["ult"].vista(), "MARTELO");
    // Asks for the public card anew at each call, so it shows the aura before and after it is
    // turned off: the title stays and the aura becomes null.
    const auto cartao = [&] { return escrever_json(servidor->terceira->pub(conexao(lia))); };
    EXPECT_EQ(cartao(), R"({"t3":"O Marechal","aura":"AURA"})");
    EXPECT_TRUE(lia.pedir("aura:ligar", dic({{"on", false}}))["ok"].logico());
    EXPECT_EQ(cartao(), R"({"t3":"O Marechal","aura":null})");

    const auto por = [&](const char* id) { return lia.pedir("ult:por", dic({{"id", id}})); };
    EXPECT_EQ(erro(por("METEORO")), "Essa Ultimate não é da sua classe.");
    EXPECT_EQ(por("BASTIAO")["ult"].vista(), "BASTIAO");
    // Puts the end of the cooldown 30000 ms ahead, which the refusal shows as 30 s.
    ch(lia)["terceira"].por("cdAte", JS::agora() + 30000);
    EXPECT_TRUE(por("BASTIAO")["ok"].logico());  // where it is already
    EXPECT_EQ(erro(por("MARTELO")), "Ultimate em recarga: espere 30 s para trocar.");
    EXPECT_EQ(ch(lia)["terceira"]["ult"].vista(), "BASTIAO");
}

TEST_F(ClassesTeste, ListsCountWhoIsThereAndWhoIsNot) {
    abrir();
    Heroi ana, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "lia 10"));
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Lia 2"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    mudar(rui, R"({"level": 7, "pkSrv": {"pvp": 3}})");
    // Rui leaves, so his place in the lists must come from what was stored and not from a
    // connection.
    rui.pedir("conta:sair");
    const auto ver = [&](const char* aba) { return lia.pedir("ranking:ver", dic({{"aba", aba}})); };
    const auto nomes = [](const Valor& r) {
        std::string s;
        for (const Valor& l : r["l"].elementos()) s += l["nome"].texto() + ", ";
        return s;
    };
    Valor r = ver("nivel");
    // Level 7 comes first. The other two are tied and stand by name, with 2 before 10, although
    // "lia 10" was born earlier.
    EXPECT_EQ(nomes(r), "Rui, Lia 2, lia 10, ");
    EXPECT_EQ(r["eu"]["pos"].inteiro(), 3);
    EXPECT_EQ(r["abas"].tamanho(), 6);
    EXPECT_FALSE(r["l"][0].tem("id"));
    r = ver("pvp");
    EXPECT_EQ(nomes(r), "Rui, ");
    // She has no pvp points, so she has no row and no place of her own.
    EXPECT_TRUE(r["eu"].nulo());

    // Kept for a minute; a blocked account is in no list.
    servidor->banco.executar(
        "UPDATE contas SET bloqueado = 1 WHERE id = "
        "(SELECT contaId FROM personagens WHERE id = ?)",
        {rui.id});
    EXPECT_EQ(ver("pvp")["total"].inteiro(), 1);
    // 61 s is just past the minute for which a list is kept, so the next request counts again and
    // misses the blocked account.
    JS::desloc = 61000;
    EXPECT_EQ(ver("pvp")["total"].inteiro(), 0);
    const Valor game = dados().obter("game").clonar();
    game.por("ranking", j(R"({"abas": ["pk", "nada"], "top": 1})"));
    dados().trocar("game", game);
    // The tab "nivel" is no longer offered, and the answer falls back to "pk", the first one
    // configured.
    EXPECT_EQ(ver("nivel")["aba"].vista(), "pk");
}

TEST_F(ClassesTeste, CrystalsThatHeCannotPayForAreOutWhenHeComesIn) {
    abrir();
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    // Changes the sheet, enters again with the same hero and returns the talents that survived,
    // since the cost is checked on the way in.
    const auto voltar = [&](const char* json) {
        mudar(lia, json);
        EXPECT_TRUE(entrar(lia, lia.id)["ok"].logico());
        return ch(lia)["talents"];
    };
    EXPECT_FALSE(voltar(R"({"level": 3, "talents": {"corte": {"verde": "T10"}}})").vazio());
    // Level 3 remains from the call before and gives 1 point. T10 alone fitted into it, but with
    // T30 the cost is 4, so both crystals go and not just the dearer one.
    EXPECT_TRUE(voltar(R"({"talents": {"corte": {"verde": "T10", "vermelha": "T30"}}})").vazio());
    EXPECT_TRUE(lia.ficha["talents"].vazio()) << "his game knows of none either";
    EXPECT_EQ(lia.ouvir("aviso")["texto"].vista(),
              "Seus Fragmentos do Caos foram devolvidos: os cristais custavam 4 e você tem 1. Distribua de novo.");
}
