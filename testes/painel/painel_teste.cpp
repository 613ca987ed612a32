// An operator's day: the administration page in a real browser, against a server with players in it. What he
// does stands in historia.mjs; here is the world in which he does it, and what must have come of it.
#include <atomic>
#include <cstdlib>
#include <thread>

#include "comum/dados.h"
#include "comum/lugares.h"
#include "comum/personagem.h"
#include "motor/valores/json.h"
#include "servidor/contas/contas.h"
#include "servidor/ficha/mexer.h"
#include "testes/casa/elenco.h"

namespace {

// Sets up a full world, lets a browser script work the administration page against the running
// server, and then compares what is left in the tables, the database and the players' notices.
// aumentar_tabelas comes before abrir, so that the server starts with the larger tables;
// guardar_personagens comes after it, because it needs the server's database. The script runs in a
// thread of its own through rodar while the test thread keeps the server going. The checks at the
// end lean on the starting values set here, so a change to one asks for a look at the other.
constexpr int REGIOES = 40, MONSTROS_POR_REGIAO = 5, ITENS = 1500, GUARDADOS = 300;

// Names that would like to be more than names. The same list stands in historia.mjs.
const char* const HOSTIS[] = {"<img src=x onerror=invadir()>", "</script><script>invadir()</script>",
                              "\" onmouseover=\"invadir()",    "'; DROP TABLE personagens; --",
                              "\u202Eossevaod oa emoN",        "${invadir()}"};

void aumentar_tabelas() {
    const Valor regioes = lista();
    // Level and hp follow the region, so a monster of region 7 starts with 107 hp. Together that
    // makes 200 monsters.
    for (int r = 0; r < REGIOES; ++r) {
        const Valor monstros = lista();
        for (int m = 0; m < MONSTROS_POR_REGIAO; ++m) {
            const std::string n = std::to_string(r) + "_" + std::to_string(m);
            monstros.juntar(dic({{"id", "MOB_" + n},
                                 {"name", "Goblin " + n},
                                 {"level", r + 1},
                                 {"category", "comum"},
                                 {"hp", 100 + r},
                                 {"atq", 10},
                                 {"def", 5},
                                 {"xp", 20}}));
        }
        regioes.juntar(dic({{"id", "REG_" + std::to_string(r)},
                            {"name", "Região " + std::to_string(r)},
                            {"continent", r % 2 ? "Zavivu" : "Rerez"},
                            {"monsters", monstros}}));
    }
    dados().trocar("regions", dic({{"regions", regioes}}));
    // This is the table itself and not a copy to be thrown away: what is put in below is still in
    // it when it goes to trocar.
    const Valor items = dados().obter("items");
    // The price equals the number, so an edited price stands out: ITM_79 begins at 79 and ends the
    // day at 5.
    for (int i = 0; i < ITENS; ++i)
        items["items"].por("ITM_" + std::to_string(i),
                           dic({{"name", "Coisa " + std::to_string(i)}, {"price", i}}));
    // Merges into what the table already has, where trocar puts a new table in place of the old
    // one.
    const auto juntar = [](const Valor& a, const char* json) { a.fundir(json_ou_nulo(json)); };
    juntar(items, R"({"raridade": {"ordem": ["Comum", "Raro"]}})");
    juntar(items["items"], R"({"ITM_ELMO": {"name": "Elmo", "use": "equip", "slot": "cabeca"},
        "ITM_RUNA": {"name": "Runa de Vida", "use": "gema"}})");
    juntar(dados().obter("game"),
           R"({"atributos": {"vida": {"nome": "Vida"}}, "gemas": {"encaixes": {"Raro": 1}},
        "atributosItem": {"porRaridade": {}}})");
    juntar(dados().obter("world"), R"({"widthTiles": 400, "heightTiles": 400,
        "regions": {"REG_AER_01": {"tileX": 0, "tileY": 0, "widthTiles": 128, "heightTiles": 30}}})");
    // The name comes back in the players' notices, cut off after 20 bytes as "Evento Guerra das
    // Ba".
    dados().trocar(
        "eventos",
        json_ou_nulo(R"({"eventos": {"guerra": {"nome": "Guerra das Bandeiras", "horario": "20:00"}}})"));
    juntar(items["items"], R"({"ITM_GOSMA": {"name": "Gosma"}})");
    juntar(items, R"({"shops": {"FERREIRO": {"name": "Ferreiro", "items": ["ITM_1"]},
        "PADARIA": {"name": "Padaria", "items": []}}})");
    // MEL has no price of its own here, just the common one of 5; the 0 found at the end was set
    // during the day.
    juntar(dados().obter("game"), R"({"petsGuilda": {"lista": [{"id": "MEL", "item": "ITM_GOSMA"}]},
        "shopping": {"precoPadraoPet": 5, "abas": [{"id": "pets", "nome": "Pets"}]}})");
    // Season t1 has two levels that both give gold. By the end t2 is running and its second level
    // gives an item.
    dados().trocar(
        "passe",
        json_ou_nulo(R"({"temporada": {"id": "t1", "nome": "Maré", "inicio": "2020-01-01", "niveis": 2},
        "xp": {}, "niveis": [{"n": 1, "g": {"tipo": "ouro", "nome": "Ouro", "qtd": 5}, "p": {"tipo": "ouro", "nome": "Ouro", "qtd": 9}},
            {"n": 2, "g": {"tipo": "ouro", "nome": "Ouro", "qtd": 5}, "p": {"tipo": "ouro", "nome": "Ouro", "qtd": 9}}]})"));
    dados().trocar("passe_proxima", dic());
    dados().trocar("farm_areas", dic({{"areas", lista()}}));
    dados().trocar("map_edits", dic({{"geral", lista()}}));
    dados().trocar("masmorras", dic({{"masmorras", dic()}}));
    dados().trocar("items", items);
    // The same name is the key under which the test later looks up the invitation.
    dados().obter("servidor").por("admins", lista({"dona@orvanth.test"}));
}

// Runs a program while the server goes on. Gives its exit code.
int rodar(const std::string& comando) {
    // Set by the thread and read by the loop that waits for it, hence atomic. codigo needs no such
    // care, since it is read after join.
    std::atomic<bool> pronto = false;
    int codigo = -1;
    std::thread fio([&] {
        codigo = std::system(comando.c_str());
        pronto = true;
    });
    // system blocks its thread until the program ends, so the server has to be kept going from
    // this one, or the page would wait for answers in vain.
    ate([&] { return pronto.load(); }, 600);
    // Even if the wait above gives up, join stays until the program has ended: the thread writes
    // to locals of this function.
    fio.join();
    return codigo;
}

}  // namespace

class Painel : public Elenco {
  protected:
    // People who played before.
    void guardar_personagens() {
        Banco& b = servidor->banco;
        // One transaction for the 300 accounts with their characters, instead of a commit after
        // each insert.
        b.transacao([&] {
            for (int i = 0; i < GUARDADOS; ++i) {
                // The first six bear the names from HOSTIS; from i = 6 on it is "Guardado 6" and
                // so forth.
                const std::string nome =
                    i < static_cast<int>(std::size(HOSTIS)) ? HOSTIS[i] : "Guardado " + std::to_string(i);
                // The insert gives back the id of the new row, which ties the character below to
                // its account.
                const int64_t conta = b.inserir("INSERT INTO contas (email, criado) VALUES (?, 1)",
                                                {"g" + std::to_string(i) + "@orvanth.test"});
                const Valor registro = dic({{"character", Personagem::novo(nome, "guerreiro")}});
                // atualizado is i, so no two of these characters have the same time and an order
                // by it is settled.
                b.inserir(
                    "INSERT INTO personagens (contaId, nome, classe, dados, criado, atualizado) "
                    "VALUES (?, ?, 'guerreiro', ?, 1, ?)",
                    {conta, nome, registro, i});
            }
            // A character marked as deleted, with three herbs in the bag by which one can tell
            // whether it came back whole.
            const Valor apagado = Personagem::novo("Apagado", "guerreiro");
            apagado.por("inventory", lista({dic({{"id", "ITM_ERVA_v01"}, {"qty", 3}})}));
            b.inserir(
                "INSERT INTO personagens (contaId, nome, classe, dados, criado, atualizado, apagado) "
                "VALUES (1, 'Apagado', 'guerreiro', ?, 1, 1, 1)",
                {dic({{"character", apagado}})});
            // Reporter, accused, text and the quoted chat line carry names from HOSTIS, so the
            // page has to show them as plain text in four places.
            b.inserir(
                "INSERT INTO denuncias (quando, deNome, alvoId, alvoNome, alvoContaId, motivo, texto, "
                "provas) "
                "VALUES (1, ?, 1, ?, 2, 'Outro', ?, ?)",
                {HOSTIS[0], HOSTIS[1], HOSTIS[2],
                 dic({{"falas", lista({dic({{"t", 1}, {"canal", "global"}, {"texto", HOSTIS[1]}})})}})});
        });
    }
};

TEST_F(Painel, AnOperatorsDay) {
    const std::string pacote = std::getenv("ORV_PACOTE");
    // The page is put together first, into the pack folder. This path and that of historia.mjs are
    // relative, so the test has to start in the project's root.
    ASSERT_EQ(std::system(("cmake -DSAIDA=" + pacote + "/admin/index.html -P admin/juntar.cmake").c_str()),
              0);
    aumentar_tabelas();
    abrir();
    guardar_personagens();
    Heroi tagarela, outro;
    nascer(tagarela, "Tagarela");
    nascer(outro, "Outro");
    const Valor espada =
        dic({{"id", "ITM_ESPADA_v01"}, {"qty", 1}, {"meta", dic({{"rarity", "Raro"}, {"mel", 12}})}});
    servidor->mex->mexer(outro.id, [&](const Valor& ch) -> std::string {
        ch["inventory"].por(0, espada);
        return "";
    });

    const std::string codigo = servidor->contas->convites()["dona@orvanth.test"].codigo;
    // Through rodar and not through system alone as above: this program talks to the server while
    // it runs.
    ASSERT_EQ(rodar("node testes/painel/historia.mjs http://localhost:" +
                    std::to_string(servidor->porta_painel()) + " " + PASTA_DO_NODE + " " + codigo),
              0);

    // Muted, and told so; the other player heard nothing of it. Both were called to the arena, and asked to
    // enter anew for the edited table.
    const auto lidos = [](Heroi& h) {
        std::string r;
        // One more trip to the server, so that notices sent before its answer are in before they
        // are read.
        h.pedir("ping");
        // Joins the notices in the order they came, so the comparison checks their order and
        // number too. The cut counts bytes: "Você foi silenciado" has 19 letters, but its ê takes
        // two bytes and fills the 20.
        for (const auto& [tipo, m] : h.avisos)
            if (tipo == "aviso") r += m["texto"].texto().substr(0, 20) + "|";
        return r;
    };
    EXPECT_EQ(lidos(tagarela),
              "Você foi silenciado|O mapa foi atualizad|Evento Guerra das Ba|O jogo foi atualizad|");
    EXPECT_EQ(lidos(outro), "O mapa foi atualizad|Evento Guerra das Ba|O jogo foi atualizad|");
    EXPECT_FALSE(
        linha("SELECT mudoAte FROM contas WHERE id = ?", {conexao(tagarela)->conta->id})["mudoAte"].nulo());
    EXPECT_EQ(dados().obter("game")["shopping"]["precos"]["MEL"], Valor(0));
    EXPECT_EQ(dados().obter("passe")["temporada"]["id"], Valor("t2"));
    EXPECT_EQ(dados().obter("passe")["niveis"][1]["g"]["item"], Valor("ITM_78"));
    EXPECT_EQ(outro.pedir("shopping:ver")["diamantes"], Valor(45));
    // The row belongs to t1 although t2 is running by now: what a player reached stays with its
    // season.
    EXPECT_EQ(
        escrever_json(linha("SELECT nivel, premium FROM passe_jogador WHERE persId = ? AND temporada = 't1'",
                            {outro.id})),
        R"({"nivel":2,"premium":1})");
    EXPECT_EQ(conexao(outro)->ch["antiBotSrv"]["prox"], Valor(0));
    const Valor elmo = conexao(outro)->ch["inventory"][2]["meta"];
    // Compared as written text, so the order of the keys counts as well as the values.
    EXPECT_EQ(escrever_json(elmo["attrs"]), R"([{"k":"vida","v":0.075}])");
    EXPECT_EQ(Lugares::areas()[0]["name"], Valor("Roça da Dona"));
    // Everyone's game fetches the edited table anew; the monsters' is what it was.
    EXPECT_EQ(outro.aviso("dados:mudou")["arquivos"], lista({"items"}));
    // Built with 100 + 7 = 107 hp, so 108 shows an edit made since.
    EXPECT_EQ(dados().obter("regions")["regions"][7]["monsters"][2]["hp"], Valor(108));
    EXPECT_EQ(dados().obter("items")["shops"]["FERREIRO"]["items"], lista({"ITM_2", "ITM_3"}));
    EXPECT_EQ(dados().obter("items")["items"]["ITM_79"]["price"], Valor(5)) << "what somebody else did stays";
    // The markup in the name and the nulls inside the list and the inner object must come through
    // as they were typed.
    EXPECT_EQ(escrever_json(dados().obter("items")["items"]["ITM_77"]),
              R"({"name":"Coisa <b>nova</b>","partes":[1,null,{"x":null}]})");
}
