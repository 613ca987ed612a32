// What an administrator gives and takes by hand, and the land that he draws on the map.
#include <gmock/gmock.h>

#include <functional>
#include <utility>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/lugares.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "testes/servidor/escritorio.h"

using testing::HasSubstr;

namespace {

// json_ou_nulo gives null for a text that it cannot read, so a bare null would fail here as well.
Valor j(const std::string& texto) {
    const Valor v = json_ou_nulo(texto);
    EXPECT_FALSE(v.nulo()) << texto;
    return v;
}

}  // namespace

class Edicao : public Escritorio {
  protected:
    Heroi ana;

    void SetUp() override {
        // The tables are completed before abrir, so the server starts with these items and rules.
        // The tests lean on the numbers: trigo stacks to 99, a Raro piece has 2 sockets, upgrades
        // end at 15 and furia belongs to the class tanque.
        dados().obter("items").por("raridade", j(R"({"ordem": ["Comum", "Raro"]})"));
        dados().obter("items")["items"].fundir(j(R"({
            "ITM_TRIGO": {"name": "Trigo", "stack": 99},
            "ITM_ELMO": {"name": "Elmo", "use": "equip", "slot": "cabeca", "level": 10},
            "ITM_PA": {"name": "Pá", "use": "equip", "ferramenta": "pa"},
            "ITM_RUNA": {"name": "Runa", "use": "gema"}, "ITM_PALAVRA": {"name": "Palavra", "use": "encantamento"},
            "ITM_TRAJE": {"name": "Traje", "use": "equip", "slot": "skin", "skinTestador": true,
                "skin": {"grupo": "corpo"}}})"));
        dados().obter("game").fundir(j(R"({
            "atributos": {"_nota": 1, "vida": {"nome": "Vida"}, "furia": {"nome": "Fúria"}},
            "atributosItem": {"classeAtributos": {"tanque": ["furia"]}, "porRaridade": {}},
            "gemas": {"encaixes": {"Raro": 2}}, "melhoria": {"max": 15},
            "shopping": {"gruposSkin": [{"id": "corpo", "classes": ["guerreiro"]}]}})"));
        abrir();
        nascer(ana, "Ana");
    }
    // The hero's id is put in here, so the texts in the tests hold just what differs from one
    // request to the next.
    Valor pedir(const char* tipo, const std::string& mais) {
        const Valor m = j(mais);
        m.por("id", ana.id);
        return dona.pedir(tipo, m);
    }
    void mochila(const char* coisas) {
        servidor->mex->mexer(ana.id, [&](const Valor& ch) { ch.por("inventory", j(coisas)); });
    }
    // While she plays, the sheet of her connection is the one that counts. Once she is away it is
    // the saved one, so the same check works before and after she leaves.
    std::string na_mochila() {
        return escrever_json(conexao(ana) ? conexao(ana)->ch["inventory"]
                                          : guardada(ana.id)["character"]["inventory"]);
    }
    // The newest record comes first, so a test reads what its own last request wrote.
    std::string contou(const char* tipo) {
        return linha("SELECT detalhe FROM registros WHERE tipo = ? ORDER BY id DESC", {tipo})["detalhe"]
            .texto();
    }
};

TEST_F(Edicao, FillsTheBagOfWhoPlaysAndOfWhoIsAway) {
    // Three places that stack to 99 hold 297. With 50 there already, 49 + 99 + 99 = 247 fit and 3
    // of the 250 are left over. The log has to tell both numbers.
    mochila(R"([{"id": "ITM_TRIGO", "qty": 50}, null, null])");
    const Valor r = pedir("admin:darItem", R"({"itemId": "ITM_TRIGO", "qtd": 250})");
    EXPECT_EQ(r["entregues"], Valor(247));
    EXPECT_EQ(r["sobrou"], Valor(3));
    EXPECT_EQ(contou("admin:dar-item"),
              "pers " + std::to_string(ana.id) + " (Ana): ITM_TRIGO ×247 (3 não couberam: mochila cheia)");
    EXPECT_EQ(ana.ouvir("pers:atualizar")["motivo"], Valor("admin")) << "her game is told";

    // The test waits until the connection is gone. Until then the request would change the live
    // sheet and not the saved one.
    ana.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !conexao(ana); }));
    // The three places are full of trigo, so another item finds no room: 0 are delivered.
    EXPECT_EQ(pedir("admin:darItem", R"({"itemId": "ITM_ERVA_v01"})")["entregues"], Valor(0));
    // The place holds 99, so asking for 500 takes 99 and reports that number, not the one asked
    // for.
    const Valor tirado =
        pedir("admin:tirarItem", R"({"lugar": "inventory", "slot": 1, "itemId": "ITM_TRIGO", "qtd": 500})");
    EXPECT_EQ(tirado["tirado"]["qtd"], Valor(99));
    // An amount that is no number counts as one, and the herb goes into the place just emptied.
    EXPECT_EQ(pedir("admin:darItem", R"({"itemId": "ITM_ERVA_v01", "qtd": "x"})")["entregues"], Valor(1));
    EXPECT_EQ(na_mochila(),
              R"([{"id":"ITM_TRIGO","qty":99},{"id":"ITM_ERVA_v01","qty":1},{"id":"ITM_TRIGO","qty":99}])");
}

TEST_F(Edicao, TakesOnlyWhatWasSeen) {
    mochila(R"([{"id": "ITM_ELMO", "qty": 1, "meta": {"mel": 9}}, {"id": "ITM_TRIGO", "qty": 9}, null])");
    const std::string antes = na_mochila();
    // The request must describe what the administrator saw, as the bag may have changed since.
    // Place 0 does hold an ITM_ELMO, but one with meta, so a request without meta is refused too.
    // A place outside the bag gets the same answer as an empty one.
    const struct {
        const char *pedido, *erro;
    } casos[] = {
        {R"({"lugar": "equipment", "slot": 0})", "Lugar inválido."},
        {R"({"lugar": "inventory", "slot": 2, "itemId": "ITM_ELMO"})", "Esse espaço está vazio."},
        {R"({"lugar": "inventory", "slot": 99, "itemId": "ITM_ELMO"})", "Esse espaço está vazio."},
        {R"({"lugar": "inventory", "slot": -1, "itemId": "ITM_ELMO"})", "Esse espaço está vazio."},
        {R"({"lugar": "inventory", "slot": 1, "itemId": "ITM_ELMO"})",
         "Aí agora há outra coisa: olhe de novo."},
        {R"({"lugar": "inventory", "slot": 0, "itemId": "ITM_ELMO"})",
         "Aí agora há outra coisa: olhe de novo."},
    };
    for (const auto& c : casos)
        EXPECT_EQ(pedir("admin:tirarItem", c.pedido)["erro"], Valor(c.erro)) << c.pedido;
    // A refusal leaves neither a change nor a record.
    EXPECT_EQ(na_mochila(), antes);
    EXPECT_EQ(registros("admin:tirar-item"), 0);
    EXPECT_TRUE(pedir("admin:tirarItem",
                      R"({"lugar": "inventory", "slot": 0, "itemId": "ITM_ELMO", "meta": {"mel": 9}})")["ok"]
                    .logico());
    // The emptied place becomes null and is not cut out, so the trigo stays at place 1.
    EXPECT_EQ(na_mochila(), R"([null,{"id":"ITM_TRIGO","qty":9},null])");
}

TEST_F(Edicao, BuildsGearThatTheGameKnows) {
    // The refusals follow from the tables above. The pá is worn but is a tool. _nota stands among
    // the attributes but is no attribute. vida is not one of the class attributes. A value of 51
    // means 5100%, above the limit of 5000%.
    const struct {
        const char *peca, *erro;
    } casos[] = {
        {R"({"itemId": "ITM_NADA"})", "Item não existe no jogo."},
        {R"({"itemId": "ITM_PA", "rarity": "Raro"})",
         "Só equipamento (arma, armadura, acessório) tem raridade e status."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Divino"})", "Raridade inválida."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Raro", "attrs": [{"k": "vida", "v": 51}]})",
         "Valor inválido no status vida (use um número entre 0 e 5000%)."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Raro", "attrs": [{"k": "_nota", "v": 1}]})",
         "Status desconhecido: _nota."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Raro", "attrs": [{"k": "classe", "c": "vida", "v": 1}]})",
         "Atributo de classe inválido."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Raro", "gemas": ["ITM_RUNA", "ITM_RUNA", "ITM_RUNA"]})",
         "Essa raridade (Raro) tem 2 encaixes de runa."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Raro", "gemas": ["ITM_TRIGO"]})", "Não é uma runa: ITM_TRIGO."},
        {R"({"itemId": "ITM_ELMO", "rarity": "Raro", "encant": "ITM_RUNA"})",
         "Não é um encantamento: ITM_RUNA."},
    };
    // There is room for two pieces, so none of these refusals can come from a full bag.
    mochila("[null, null]");
    for (const auto& c : casos) EXPECT_EQ(pedir("admin:darEquip", c.peca)["erro"], Valor(c.erro)) << c.peca;
    EXPECT_EQ(na_mochila(), "[null,null]");

    EXPECT_EQ(pedir("admin:previaEquip", R"({"itemId": "ITM_ELMO", "rarity": "Raro"})")["melMax"], Valor(15));
    // Amounts that are too high are cut, not refused: mel 25 becomes 15, and 50 pieces become 20,
    // of which 2 fit and 18 are left over.
    const Valor r = pedir("admin:darEquip", R"({"itemId": "ITM_ELMO", "rarity": "Raro", "mel": 25, "qtd": 50,
        "attrs": [{"k": "furia", "v": 0.1}, {"k": "vida", "v": "0.2"}], "gemas": [null, "ITM_RUNA"],
        "encant": "ITM_PALAVRA"})");
    EXPECT_EQ(r["entregues"], Valor(2));
    EXPECT_EQ(r["sobrou"], Valor(18));
    // The second piece is looked at, as it has to be built like the first.
    const Valor meta = conexao(ana)->ch["inventory"][1]["meta"];
    // furia is a class attribute, so it is stored as k "classe" with its name in c, while vida
    // keeps its own name. The text "0.2" becomes a number.
    EXPECT_EQ(meta["attrs"][0], j(R"({"k": "classe", "c": "furia", "v": 0.1})"));
    EXPECT_EQ(meta["attrs"][1], j(R"({"k": "vida", "v": 0.2})"));
    // Runes move up to the first sockets, and the rest is filled with null up to the 2 that Raro
    // allows.
    EXPECT_EQ(meta["gemas"], j(R"(["ITM_RUNA", null])"));
    EXPECT_EQ(meta["mel"], Valor(15));
    EXPECT_EQ(pedir("admin:darEquip", R"({"itemId": "ITM_ELMO", "rarity": "Comum"})")["erro"],
              Valor("Mochila cheia: libere espaço."));
}

TEST_F(Edicao, SetsMoneyAndLevel) {
    // Fractions, negative amounts and 1e16 are refused. A request without an amount is not an
    // error.
    for (const char* nao : {R"({"bronze": 12.5})", R"({"bronze": -1})", R"({"bronze": 1e16})", "{}"})
        EXPECT_EQ(pedir("admin:dinheiro", nao)["erro"].vista(),
                  nao == std::string("{}") ? "" : "Valor inválido.")
            << nao;
    // The same request is sent twice, since a single one could not tell setting from adding. The
    // amount may come as text.
    EXPECT_TRUE(pedir("admin:dinheiro", R"({"bronze": "300"})")["ok"].logico());
    EXPECT_TRUE(pedir("admin:dinheiro", R"({"bronze": "300"})")["ok"].logico());
    EXPECT_EQ(conexao(ana)->ch["currency"]["bronze"], Valor(300)) << "set, not added";
    EXPECT_EQ(pedir("admin:nivel", R"({"nivel": 61})")["erro"], Valor("Nível de 1 a 60."));
    // A level set by hand also lifts the lock at which she had stopped learning, or she would stay
    // stuck at 30.
    conexao(ana)->ch.por("nivelTrava", 10);
    EXPECT_TRUE(pedir("admin:nivel", R"({"nivel": 30})")["ok"].logico());
    EXPECT_TRUE(conexao(ana)->ch["nivelTrava"].nulo()) << "she learns on";
    EXPECT_EQ(ana.ouvir("pers:atualizar")["nivel"], Valor(30));
    // The level also stands in a column of its own, which must follow at once and not only with
    // the next save.
    EXPECT_EQ(linha("SELECT nivel FROM personagens WHERE id = ?", {ana.id})["nivel"], Valor(30));

    // Until her game has heard of it, it tells the old level: no lie, and no way back to it.
    for (const int nivel : {28, 5}) {
        const Valor ficha = conexao(ana)->ch.clonar();
        ana.salvar(ficha);
        // This save is postponed, so it is still waiting when the administrator changes the level.
        EXPECT_TRUE(ana.salvar(ficha, false)["adiado"].logico());
        EXPECT_TRUE(pedir("admin:nivel", frase(R"({"nivel": %s})", nivel))["ok"].logico());
        EXPECT_TRUE(ana.salvar(ficha)["ok"].logico()) << "was on its way";
        EXPECT_TRUE(ana.salvar(ficha, false)["adiado"].logico());
        // Time for the postponed saves to be dealt with. They must neither be recorded as cheating
        // nor bring the old level back.
        passar(6);
        EXPECT_EQ(registros("seguranca:save-recusado"), 0);
        EXPECT_EQ(conexao(ana)->ch["level"], Valor(nivel));
    }
}

TEST_F(Edicao, ThanksATester) {
    // The error text is the whole answer here, so an empty one means that it worked. Without dar
    // the request gives the skin, with dar false it takes it back.
    const auto traje = [&](const char* mais) { return pedir("admin:skinTestador", mais)["erro"].texto(); };
    EXPECT_EQ(traje(R"({"dar": false})"), "Ele não tem a skin de testador.");
    EXPECT_EQ(traje("{}"), "");
    EXPECT_THAT(ana.ouvir("aviso")["texto"].texto(), HasSubstr("\"Traje\""));
    EXPECT_EQ(traje("{}"), "Ele já tem a skin de testador.");
    EXPECT_EQ(traje(R"({"dar": false})"), "");
    EXPECT_THAT(na_mochila(), testing::Not(HasSubstr("ITM_TRAJE")));
}

TEST_F(Edicao, WhoWasDeletedIsShownAndStaysAsSheWas) {
    ana.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !conexao(ana); }));
    // The mark is set in the database alone, so she must be away first.
    servidor->banco.executar("UPDATE personagens SET apagado = 1 WHERE id = ?", {ana.id});
    EXPECT_TRUE(pedir("admin:personagem", "{}")["personagem"]["apagado"].logico());
    // The requests carry nothing but her id. That they all give this answer shows that the
    // deletion is looked at before the missing fields are.
    for (const char* tipo : {"admin:darItem", "admin:darEquip", "admin:tirarItem", "admin:dinheiro",
                             "admin:nivel", "admin:skinTestador", "admin:diamantes", "admin:profissao",
                             "admin:titulo", "admin:antibot", "admin:passe:jogador"})
        EXPECT_EQ(pedir(tipo, "{}")["erro"], Valor("Este personagem foi apagado: nada muda nele.")) << tipo;
}

TEST_F(Edicao, ATitleIsHersAsLongAsSomethingGrantsIt) {
    // Each title needs another way to it: novata can be claimed as she is, ajuda is for an
    // administrator to give, and mare asks for 99, which she does not reach in this test.
    const char* conquistas = R"({"conquistas": [{"id": "novata", "stat": "nivel", "titulo": "Novata"},
        {"id": "ajuda", "stat": "nivel", "admin": true, "titulo": "Ajuda"},
        {"id": "mare", "stat": "nivel", "qtd": 99, "titulo": "Maré"}]})";
    dados().trocar("achievements", j(conquistas));
    // {monstro} is filled with the name of the monster, so two dead rats give "Pesadelo de Rato".
    dados().obter("game").por("bestiario",
                              j(R"({"marcos": [{"kills": 2, "titulo": "Pesadelo de {monstro}"}]})"));
    // A save with a title that is not hers is accepted all the same: the server just does not keep
    // the title. Only the sheet on the server therefore shows whether she may wear it.
    const auto usar = [&](const char* titulo) {
        const Valor ch = conexao(ana)->ch.clonar();
        ch.por("titulo", titulo);
        EXPECT_TRUE(ana.salvar(ch)["ok"].logico());
        return conexao(ana)->ch["titulo"].vista() == titulo;
    };
    const std::pair<const char*, std::function<void()>> casos[] = {
        {"Novata", [&] { ana.pedir("conquista:resgatar", j(R"({"id": "novata"})")); }},
        {"Ajuda", [&] { pedir("admin:titulo", R"({"conquista": "ajuda"})"); }},
        {"Maré", [&] { mudar(ana, [&](const Valor& ch) { servidor->progresso->dar_titulo(ch, "Maré"); }); }},
        {"Pesadelo de Rato", [&] {
             servidor->progresso->contar(conexao(ana), j(R"({"t": "matar", "nome": "Rato", "qtd": 2})"),
                                         "morte");
         }}};
    // The title is tried before it is earned as well. Otherwise a server that takes any title
    // would pass.
    for (const auto& [titulo, ganhar] : casos) {
        EXPECT_FALSE(usar(titulo)) << titulo;
        ganhar();
        EXPECT_TRUE(usar(titulo)) << titulo;
    }

    EXPECT_TRUE(pedir("admin:titulo", R"({"conquista": "ajuda", "dar": false})")["ok"].logico());
    EXPECT_FALSE(usar("Ajuda")) << "her game has not heard of it yet";
    // The claimed achievement no longer exists in the table, so its title goes too: being granted
    // once is not enough.
    dados().trocar("achievements", j(R"({"conquistas": []})"));
    EXPECT_FALSE(usar("Novata"));
    // Wearing a title that was taken away is no cheating, so none of the refused titles may leave
    // a security record.
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM registros WHERE tipo LIKE 'seguranca:%'")["n"], Valor(0));
}

using Terras = Escritorio;

TEST_F(Terras, ThatAreDrawnCanBeFarmed) {
    dados().trocar("farm_areas", j(R"({"areas": [{"id": "A", "x": 1}, {"id": "B", "x": 2}]})"));
    dados().trocar("map_edits", j(R"({"world": {}, "interiors": {"forja": [{"t": "x"}]}, "geral": []})"));
    abrir();
    const auto gravar = [&](const std::string& ops) {
        return dona.pedir("admin:mapa:gravar", j(R"({"ops": )" + ops + "}"))["erro"].texto();
    };
    // Lugares::areas is what the game farms by, so this shows an area's x and the order, such as
    // "A1 B2 ", as they are in force and not as drafted.
    const auto onde = [] {
        std::string r;
        const Valor areas = Lugares::areas();
        for (const Valor& a : areas.elementos()) r += a["id"].texto() + escrever_json(a["x"]) + " ";
        return r;
    };
    EXPECT_EQ(dona.pedir("admin:mapa:publicar")["erro"], Valor("O rascunho está vazio."));
    // A house name of 61 characters is too long. The other drafts are a list in place of an
    // object, a key with a space in it, a value that is no list, and a house without a name.
    const std::string sala(61, 'x');
    for (const std::string& ops :
         std::initializer_list<std::string>{"[]", R"({"1, 2": []})", R"({"geral": {}})", R"({"casa:": []})",
                                            R"({"casa:)" + sala + "\": []}"})
        EXPECT_EQ(gravar(ops), "Rascunho inválido.") << ops;

    // The three kinds of key are geral for the whole land, casa: with the name of an interior, and
    // a pair of numbers for a piece of the world.
    EXPECT_EQ(gravar(R"({"geral": [{"t": "fazenda+", "id": "A", "x": 7}], "casa:forja": [{"t": "y"}],
                         "-3,4": [{"t": "z"}]})"),
              "");
    EXPECT_EQ(onde(), "A1 B2 ") << "a draft changes nothing";
    // Somebody else drew after she had looked.
    for (const char* tipo : {"admin:mapa:publicar", "admin:mapa:descartar"})
        EXPECT_EQ(dona.pedir(tipo, dic({{"atualizado", Valor()}}))["erro"],
                  Valor("Outro administrador acaba de mudar o rascunho: veja de novo."));
    const Valor r = dona.pedir("admin:mapa:publicar");
    EXPECT_EQ(r["edicoes"], Valor(3));
    EXPECT_EQ(r["casas"], Valor(1));
    EXPECT_EQ(r["pedacos"], Valor(1));
    EXPECT_EQ(dados().obter("map_edits")["world"], j(R"({"-3,4": [{"t": "z"}]})"));
    // A was drawn again with its own id, so it replaces the old one and stands last. Two areas
    // with the id A would be wrong.
    EXPECT_EQ(onde(), "B2 A7 ");
    // Publishing empties the draft, or the same edits would be added a second time.
    EXPECT_EQ(dona.pedir("admin:mapa:ler")["ops"], dic());

    EXPECT_EQ(gravar(R"({"geral": [{"t": "fazenda-", "id": "B"}]})"), "");
    ASSERT_TRUE(dona.pedir("admin:mapa:publicar")["ok"].logico());
    EXPECT_EQ(onde(), "A7 ");
    // The one edit that was there before and the one published in the first round make 2. The
    // second publish must add to the table and not start it anew.
    EXPECT_EQ(dados().obter("map_edits")["interiors"]["forja"].tamanho(), 2u) << "what was published stays";
}
