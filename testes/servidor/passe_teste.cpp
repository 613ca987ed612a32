// Diamonds and the season: what is paid arrives once, and what heroes do counts once.
#include <array>
#include <chrono>
#include <cmath>

#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/passe/andamento.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/jogo/passe/shopping_servidor.h"
#include "servidor/jogo/passe/sorteio_do_passe.h"
#include "servidor/jogo/passe/temporada.h"
#include "testes/comum/tabelas.h"
#include "testes/servidor/escritorio.h"

namespace {

// Takes the whole UTC days since 1970 from JS::agora(), adds dias (negative for the past) and
// writes the result as YYYY-MM-DD. The calendar types carry month and year ends, so -1 on the
// first of March gives the last of February. The buffer of 16 holds the ten characters and the
// closing zero.
std::string hoje_mais(int dias) {
    const std::chrono::sys_days dia{std::chrono::days(static_cast<int>(JS::agora() / DIA_MS) + dias)};
    const std::chrono::year_month_day d(dia);
    char r[16];
    std::snprintf(r, sizeof r, "%04d-%02u-%02u", static_cast<int>(d.year()), static_cast<unsigned>(d.month()),
                  static_cast<unsigned>(d.day()));
    return r;
}

// Gives each test a running server, a small shop and a season of three levels, with Ana as the
// player and dona for the admin requests. The helpers change the bag, the events or the pass level
// on the server, and the tests then read the outcome from answers, pushed messages and tables. The
// numbers in the tables are small so that sums can be checked by hand: 100 experience make a
// level, and levels cost 10, 12 and 14 diamonds.
class Passe : public Escritorio {
  protected:
    Heroi ana;

    // The tables come first because comecar clones the passe table, and the server should find a
    // season already begun when it opens. Ana is born last, since she needs the open server.
    void SetUp() override {
        dados().obter("items")["items"].fundir(j(R"({
            "ITM_GOSMA": {"name": "Gosma", "stack": 1}, "ITM_FITA": {"name": "Fita", "stack": 1},
            "ITM_GALA": {"name": "Gala", "slot": "skin", "use": "equip", "skin": {"grupo": "magia"}},
            "ITM_PIRATA": {"name": "Pirata", "slot": "skin", "use": "equip", "skin": {"grupo": "corpo"}}})"));
        // MEL has no price of its own, so it costs precoPadraoPet, 40. The product P has an id
        // that differs from its item, while ITM_GALA is sold under its item's name; both ways of
        // naming a product are used below.
        dados().obter("game").fundir(j(R"({
            "petsGuilda": {"lista": [{"id": "MEL", "item": "ITM_GOSMA"}]},
            "shopping": {"precoPadraoPet": 40, "precos": {}, "precosPacotes": {},
                "gruposSkin": [{"id": "corpo", "nome": "Corpo", "classes": ["guerreiro"]}, {"id": "magia", "nome": "Magia", "classes": []}],
                "abas": [{"id": "pets"}, {"id": "skins", "itens": [{"item": "ITM_GALA", "preco": 9},
                    {"id": "P", "item": "ITM_PIRATA", "preco": 9}]}],
                "pacotes": [{"id": "bau", "diamantes": 10, "centavos": 500}]}})"));
        tabela("achievements", R"({"conquistas": [{"id": "mare", "titulo": "Maré"}]})");
        tabela("passe_proxima", "{}");
        // Each level has a prize on the free track g and one on the premium track p, and the kinds
        // differ: gold, diamonds, items, skin, title and blessing. The skin of level 2 exists for
        // the group magia alone, which lists no classes, so Ana has no use for it.
        tabela("passe", R"({
            "temporada": {"id": "t1", "nome": "Maré", "dias": 28, "carenciaDias": 2, "niveis": 3, "xpNivel": 100,
                "extraXp": 50, "extraOuro": 7, "premiumPreco": 20, "compraBase": 10, "compraPasso": 2, "compraTeto": 36},
            "xp": {"diaria": 100, "semanal": 30, "desafio": 0, "premDiaria": 10, "premSemanal": 10, "atividadeAcoesBloco": 3},
            "sorteio": {"diariasPorDia": 1, "semanaisPorSemana": 1},
            "missoes": {
                "diarias": [{"id": "d_matar", "nome": "Matar", "qtd": 4, "tipo": "livre", "regra": {"ev": "matar", "rel": true}}],
                "semanais": [{"id": "s_ver", "nome": "Ver", "qtd": 2, "regra": {"ev": "regiao", "distinto": true}}]},
            "niveis": [
                {"n": 1, "g": {"tipo": "ouro", "nome": "Ouro", "qtd": 100},
                    "p": {"tipo": "diamante", "nome": "Diamantes", "qtd": 15}},
                {"n": 2, "g": {"tipo": "item", "nome": "Fitas", "item": "ITM_FITA", "qtd": 2},
                    "p": {"tipo": "skin", "nome": "Traje", "itensPorGrupo": {"magia": "ITM_GALA"}}},
                {"n": 3, "g": {"tipo": "titulo", "nome": "Título: Maré", "titulo": "Maré"},
                    "p": {"tipo": "bencao", "nome": "Bênção", "efeito": {"bonus": "leilaoIsento"}}}]})");
        comecar(0);
        abrir();
        nascer(ana, "Ana");
    }
    // JS::desloc is global and shifts the clock for the whole process. Without the reset, a test
    // that moves time forward would hand its shift to the next one.
    ~Passe() override { JS::desloc = 0; }

    // The season began so many days ago.
    static void comecar(int ha) {
        // The change is made on a clone, which then replaces the table as a whole. Before 03:00
        // UTC the calendar date has already changed but the season's day has not, so the start
        // goes back one more day: at 01:00 on the 10th, comecar(0) writes the 9th, which began 22
        // hours ago. Otherwise the season would still lie in the future.
        const Valor p = dados().obter("passe").clonar();
        // The day of a season begins at 03:00.
        const bool cedo = std::fmod(JS::agora(), DIA_MS) < 3 * HORA_MS;
        p["temporada"].por("inicio", hoje_mais(-ha - (cedo ? 1 : 0)));
        dados().trocar("passe", p);
    }
    void diamantes(int64_t n) {
        ASSERT_TRUE(dona.pedir("admin:diamantes", dic({{"id", ana.id}, {"diamantes", n}}))["ok"].logico());
    }
    int64_t saldo() { return ana.pedir("shopping:ver")["diamantes"].inteiro(); }
    // Replaces the whole inventory. The length of the list is the number of slots and null is a
    // free one, so "[null]" is a bag with room for a single thing.
    void bolsa(const char* coisas) {
        servidor->mex->mexer(ana.id, [&](const Valor& ch) { ch.por("inventory", j(coisas)); });
    }
    double tem(const char* item) { return Elenco::tem(ana, item); }
    double ouro() { return Elenco::ouro(ana); }
    // Sends an event through the progress service inside a change to Ana's record. An empty text
    // from the lambda keeps the change; any other text refuses it, and mexer has to take back what
    // the event did. Tests use fica = false to prove that mission progress goes back too.
    Valor fazer(const char* evento, bool fica = true) {
        return servidor->mex->mexer(ana.id, [&](const Valor& ch) -> std::string {
            servidor->progresso->evento(ch, j(evento));
            return fica ? "" : "undone";
        });
    }
    // Sets the pass level through the admin request, without earning experience. The ASSERT leaves
    // just this helper when it fails, so the test itself would go on.
    void nivel(int n) {
        const Valor r = dona.pedir("admin:passe:jogador", dic({{"id", ana.id}, {"nivel", n}}));
        ASSERT_TRUE(r["ok"].logico()) << erro(r);
    }
};

}  // namespace

TEST_F(Passe, DiamondsBuyEachThingOnceOrNothingIsPaid) {
    const auto comprar = [&](const char* aba, const char* id) {
        return ana.pedir("shopping:comprar", dic({{"aba", aba}, {"id", id}}));
    };
    EXPECT_EQ(erro(comprar("pets", "MEL")), "Custa 40 diamantes (você tem 0).");
    diamantes(49);
    EXPECT_EQ(ana.ouvir("shopping:saldo")["diamantes"], Valor(49));
    // P is on sale, but in the skins tab: a product is looked up within the tab that was named.
    EXPECT_EQ(erro(comprar("pets", "P")), "Esse produto não está à venda.");
    EXPECT_EQ(erro(comprar("skins", "ITM_GALA")), "Não dá para comprar: essa skin é de magia.");
    // The ribbon stacks to 1 and fills the single slot. The purchase must fail before anything is
    // paid, which is why the balance is still 49 afterwards.
    bolsa(R"([{"id": "ITM_FITA", "qty": 1}])");
    EXPECT_EQ(erro(comprar("pets", "MEL")), "Mochila sem espaço.");
    EXPECT_EQ(saldo(), 49);
    // Two free slots take the pet and then the skin: 49 - 40 = 9, and 9 - 9 = 0. The refused
    // second purchase of MEL between them must neither cost anything nor use up the second slot.
    bolsa("[null, null]");
    EXPECT_EQ(comprar("pets", "MEL")["diamantes"], Valor(9));
    EXPECT_EQ(erro(comprar("pets", "MEL")), "Você já tem Gosma.");
    EXPECT_EQ(tem("ITM_GOSMA"), 1);
    EXPECT_EQ(comprar("skins", "P")["diamantes"], Valor(0)) << "all that she had";

    // The new bag no longer holds the pet, so MEL may be bought again, while the skin moves from
    // the bag to the body. Owning has to count what is worn, or P could be bought twice.
    servidor->mex->mexer(ana.id, [](const Valor& ch) {
        ch.por("inventory", j("[null]"));
        ch.dic_em("equipment").por("skin", "ITM_PIRATA");
    });
    // A stored 0 must not be taken for a missing price, or MEL would fall back to the default of
    // 40.
    ASSERT_TRUE(dona.pedir("admin:shopping:preco",
                           j(R"({"precos": [{"id": "P", "preco": 0}, {"id": "MEL", "preco": 0}]})"))["ok"]
                    .logico());
    EXPECT_EQ(erro(comprar("skins", "P")), "Você já tem Pirata.") << "she wears it";
    EXPECT_EQ(comprar("pets", "MEL")["preco"], Valor(0)) << "a price of 0 set by hand is free";
    EXPECT_EQ(erro(dona.pedir("admin:shopping:preco", j(R"({"id": "X", "preco": 1})"))),
              "Produto que não está na loja: X.");
    EXPECT_EQ(erro(dona.pedir("admin:shopping:pacote", j(R"({"id": "bau", "centavos": 1.5})"))),
              "Preço inválido (centavos inteiros de 0 a 100.000.000).");
    // The same request that works for dona has to fail for a player. Any error text will do here.
    EXPECT_NE(erro(ana.pedir("admin:diamantes", dic({{"id", ana.id}, {"diamantes", 5}}))), "");
}

TEST(SorteioDoPasse, LuckIsDecidedByItsText) {
    // The same text must give the same seed and the same row of numbers, so that a draw can be
    // worked out again from its text. The fixed values catch a change in the arithmetic, which
    // would change the draws. They are rounded to nine places, hence the tolerance of 1e-9.
    EXPECT_EQ(SorteioDoPasse::Sorte::semente("abc"), 50696745U);
    SorteioDoPasse::Sorte sorte("abc");
    for (const double n : {0.839755729, 0.370647335, 0.200236335}) EXPECT_NEAR(sorte(), n, 1e-9);
}

TEST(Temporada, ItsDaysBeginAtMidnightInBrasilia) {
    // Midnight in Brasília is 03:00 UTC, so the second day of 1970 begins one day and three hours
    // after the epoch.
    EXPECT_EQ(Temporada::comeco_de("1970-01-02"), DIA_MS + 3 * HORA_MS);
    // A date must be four, two and two digits with hyphens, have nothing after them and exist in
    // the calendar. All else gives NaN, not a nearby date: February 30 does not become March 2.
    for (const char* data : {"", "2026/12/31", "2026-02-30", "2026-12-31x", "2026-12", "2027-1-5"})
        EXPECT_TRUE(std::isnan(Temporada::comeco_de(data))) << data;
}

TEST_F(Passe, WhoHasOutgrownAllMonstersHuntsTheStrongest) {
    // Asks the matching rule directly how much one kill counts for a hero of level 90, without
    // going through missions. For him the border lies between monsters of level 57 and 58, far
    // below his own level, so the relative rule can still be met.
    const auto conta = [](int monstro) {
        return Andamento::casa(j(R"({"ev": "matar", "rel": true})"),
                               dic({{"t", "matar"}, {"nivel", monstro}}), j(R"({"level": 90})"));
    };
    EXPECT_EQ(conta(57), 0);
    EXPECT_EQ(conta(58), 1);
}

TEST_F(Passe, WhatHeroesDoBringsThemOnAndIsUndoneWithTheirChange) {
    const auto missao = [&](const char* tipo, int qual = 0) {
        return ana.pedir("passe:ver")["missoes"][tipo][qual];
    };
    EXPECT_EQ(missao("d")["id"].vista(), "d_matar") << "nobody fishes in the sea yet";
    // The mission wants 4 kills. Three in a refused change leave 0, and the same three in a kept
    // change leave 3.
    fazer(R"({"t": "matar", "nivel": 1, "qtd": 3})", false);
    EXPECT_EQ(missao("d")["prog"], Valor(0));
    fazer(R"({"t": "matar", "nivel": 1, "qtd": 3})");
    EXPECT_EQ(missao("d")["prog"], Valor(3));
    // An event without qtd counts as one, so this kill would be the fourth and finish the mission.
    // Since the change is refused, neither the level nor the message to the player may come; the
    // same kill, kept, then brings 100 experience and level 1.
    fazer(R"({"t": "matar", "nivel": 1})", false);
    EXPECT_EQ(ana.pedir("passe:ver")["nivel"], Valor(0));
    EXPECT_TRUE(ana.ouvir("passe:missao").nulo());
    fazer(R"({"t": "matar", "nivel": 1})");
    EXPECT_EQ(ana.ouvir("passe:missao")["xp"], Valor(100));
    EXPECT_EQ(ana.pedir("passe:ver")["nivel"], Valor(1));
    EXPECT_TRUE(missao("d")["feita"].logico());

    // The weekly rule has distinto, so visiting region A twice counts once and the progress is 1
    // of 2.
    fazer(R"({"t": "regiao", "id": "A"})");
    fazer(R"({"t": "regiao", "id": "A"})");
    EXPECT_EQ(missao("s")["prog"], Valor(1));
    // Reads the table itself once Ana has gone and some time has passed, to show that the progress
    // reached the database and not just the memory of the server.
    ana.rede.desconectar();
    passar(12);
    EXPECT_EQ(linha("SELECT prog FROM passe_missoes WHERE persId = ? AND tipo = 's'", {ana.id})["prog"],
              Valor(1));
}

TEST_F(Passe, OneDeedMovesAllEqualMissions) {
    // Twenty days after the start the season is in its third week (days 0 to 6, 7 to 13, 14 to
    // 20). The server was opened with another start date, so the pass has to forget what it holds
    // before Ana asks for her missions.
    comecar(20);
    servidor->passe->esquecer();
    const Valor antes = ana.pedir("passe:ver")["missoes"]["s"];
    ASSERT_EQ(antes.tamanho(), 3U) << "all weeks until today are open";
    // The table has one weekly mission, so all three weeks drew the same one. A, A and B are two
    // distinct regions, which completes each of them: 3 times 30 makes 90 experience, just short
    // of a level.
    for (const char* onde : {"A", "A", "B"})
        fazer(("{\"t\": \"regiao\", \"id\": \"" + std::string(onde) + "\"}").c_str());
    const Valor e = ana.pedir("passe:ver");
    for (size_t i = 0; i < 3; ++i) EXPECT_TRUE(e["missoes"]["s"][i]["feita"].logico()) << i;
    EXPECT_EQ(e["xp"], Valor(90));
}

TEST_F(Passe, PlainPlayPaysOnceAQuarterOfAnHour) {
    // Three actions fill a block, and nine would fill three, but within one quarter of an hour a
    // single block is paid.
    for (int i = 0; i < 9; ++i) fazer(R"({"t": "coletar", "tipo": "mining"})");
    EXPECT_EQ(ana.pedir("passe:ver")["xp"], Valor(20));
    // Each turn moves the clock into the next quarter and fills a block there, eight with the
    // first, against a limit of five a day. The check asks for at most five: the 105 minutes may
    // run past 03:00, where a new day begins.
    for (int janela = 0; janela < 7; ++janela) {
        JS::desloc += 15 * 60e3;
        for (int i = 0; i < 3; ++i) fazer(R"({"t": "coletar", "tipo": "mining"})");
    }
    EXPECT_LE(ana.pedir("passe:ver")["atividade"]["blocos"].real(), 5) << "so many a day, whatever he does";
}

TEST_F(Passe, APrizeIsClaimedOnceAndWhole) {
    const auto resgatar = [&](Valor n, const char* trilha) {
        return ana.pedir("passe:resgatar", dic({{"nivel", n}, {"trilha", trilha}}));
    };
    EXPECT_EQ(erro(resgatar(1, "g")), "Chegue ao nível 1 para resgatar.");
    nivel(3);
    // Level and track are checked before the prize: zero, text and an unknown track are all
    // invalid. The premium prize of level 1 is refused although the level is reached, because she
    // has not bought the premium track yet.
    const std::tuple<Valor, const char*, const char*> negados[] = {
        {0, "g", "Pedido inválido."},
        {"x", "g", "Pedido inválido."},
        {1, "x", "Pedido inválido."},
        {1, "p", "Esse prêmio é do Passe Premium."}};
    for (const auto& [n, trilha, nao] : negados) EXPECT_EQ(erro(resgatar(n, trilha)), nao);
    diamantes(20);
    EXPECT_EQ(ana.pedir("passe:premium")["diamantes"], Valor(0));
    EXPECT_EQ(erro(ana.pedir("passe:premium")), "Você já tem o Passe Premium.");

    // With one slot, gold and diamonds of level 1 are paid and then two ribbons find no room. One
    // ribbon alone must not be handed out, and the claiming ends there: the title and the blessing
    // of level 3 wait, though they need no slot.
    bolsa("[null]");
    const double antes = ouro();
    Valor r = ana.pedir("passe:resgatarTudo");
    EXPECT_EQ(r["resgatados"].tamanho(), 2U) << "then there was no room for two ribbons";
    EXPECT_EQ(r["aviso"].vista(), "Mochila sem espaço: libere lugar e toque de novo.");
    EXPECT_EQ(r["diamantes"], Valor(15));
    EXPECT_EQ(ouro(), antes + 100);
    EXPECT_EQ(tem("ITM_FITA"), 0);
    EXPECT_EQ(linha("SELECT COUNT(*) AS n FROM registros WHERE tipo = 'passe:resgatar'")["n"], Valor(2))
        << "a line for each prize";

    // The second call goes on where the first one stopped and brings the ribbons, the title and
    // the blessing. The skin of level 2 is passed over, because no item in it is meant for her
    // class, and it is not marked as claimed.
    bolsa("[null, null]");
    r = ana.pedir("passe:resgatarTudo");
    EXPECT_EQ(r["resgatados"].tamanho(), 3U) << escrever_json(r);
    EXPECT_EQ(tem("ITM_FITA"), 2);
    EXPECT_EQ(erro(resgatar(2, "p")), "Esse prêmio não tem nada para você.") << "and stays unclaimed";
    EXPECT_EQ(erro(resgatar(2, "g")), "Já resgatado.");
    // The title is stored as the achievement whose titulo has the same text, here mare.
    EXPECT_TRUE(JS::v(conexao(ana)->ch["missoesSrv"]["conquistas"]["mare"]));
    EXPECT_TRUE(servidor->passe->tem_beneficio(ana.id, "leilaoIsento"));
    // The season lasts 28 days and is then over, but two days of grace follow in which prizes can
    // still be claimed. The blessing ends with the season, not with the grace, and levels can no
    // longer be bought.
    JS::desloc += 28 * DIA_MS;
    EXPECT_FALSE(servidor->passe->tem_beneficio(ana.id, "leilaoIsento"));
    EXPECT_EQ(ana.pedir("passe:ver")["fase"].vista(), "resgate");
    EXPECT_TRUE(conexao(ana)->ch["buffsServidor"].vazio());
    EXPECT_EQ(erro(ana.pedir("passe:comprarNivel", j(R"({"alvo": 3})"))),
              "Só dá para avançar durante a temporada.");
}

// Else who makes heroes to throw them away would live on their first levels.
TEST_F(Passe, FromTheFourthHeroOnNothingComesThatCanBePassedOn) {
    // Each hero is born with an account of its own. The update moves all three into Ana's account,
    // and the inserts record their claims of the free prizes directly, so that she is the fourth
    // there.
    std::array<Heroi, 3> outros;
    for (size_t i = 0; i < outros.size(); ++i) {
        ASSERT_NO_FATAL_FAILURE(nascer(outros[i], "Outro" + std::string(1, static_cast<char>('a' + i))));
        servidor->banco.executar("UPDATE personagens SET contaId = ? WHERE id = ?",
                                 {conexao(ana)->conta_id(), outros[i].id});
        for (const int n : {1, 2, 3})
            servidor->banco.executar(
                "INSERT INTO passe_resgates (persId, temporada, nivel, trilha, quando) VALUES (?, 't1', ?, 'g', 1)",
                {outros[i].id, n});
    }
    nivel(3);
    const double antes = ouro();
    const Valor r = ana.pedir("passe:resgatarTudo");
    // Gold and ribbons could be given to others and are held back, while the title stays with its
    // hero and is still paid. The notice tells her why the rest is missing.
    ASSERT_EQ(r["resgatados"].tamanho(), 1U) << erro(r);
    EXPECT_EQ(r["resgatados"][0]["tipo"].vista(), "titulo");
    EXPECT_TRUE(r["aviso"].vista().starts_with("Três personagens da sua conta já trouxeram"));
    EXPECT_EQ(ouro(), antes);
    EXPECT_EQ(tem("ITM_FITA"), 0);
}

// One guest after the other would do the same.
TEST_F(Passe, FourBeginnersOfAHouseFetchAPrizeWithinAnHour) {
    tabela("quests", R"({"tutorial": {"nivelMax": 10}, "quests": []})");
    std::array<Heroi, 6> todos;
    for (size_t i = 0; i < todos.size(); ++i) {
        ASSERT_NO_FATAL_FAILURE(nascer(todos[i], "Novo" + std::string(1, static_cast<char>('a' + i))));
        ASSERT_TRUE(dona.pedir("admin:passe:jogador", dic({{"id", todos[i].id}, {"nivel", 2}}))["ok"].logico());
    }
    // Claims the ribbons of level 2 and returns the error text, empty on success. It also checks
    // that a hero holds both ribbons or none, whatever the answer was.
    const auto buscar = [&](Heroi& h) {
        const std::string nao = erro(h.pedir("passe:resgatar", dic({{"nivel", 2}, {"trilha", "g"}})));
        EXPECT_EQ(Elenco::tem(h, "ITM_FITA"), nao.empty() ? 2 : 0);
        return nao;
    };
    // Five attempts with a full bag must not use up the four claims of the house; if they did, the
    // four successes that follow would fail.
    mudar(todos[0], [](const Valor& ch) { ch.por("inventory", j(R"([{"id": "ITM_GOSMA", "qty": 1}])")); });
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(buscar(todos[0]).starts_with("Mochila sem espaço")) << i;
    mudar(todos[0], [](const Valor& ch) { ch.por("inventory", j("[null, null]")); });
    for (size_t i = 0; i < 4; ++i) EXPECT_EQ(buscar(todos[i]), "") << i;
    EXPECT_TRUE(buscar(todos[4]).starts_with("Quatro iniciantes da sua casa"));
    // Without nivelTrava he no longer counts as a beginner and may claim although the four places
    // are taken.
    mudar(todos[5], [](const Valor& ch) { ch.por("nivelTrava", Valor()); });
    EXPECT_EQ(buscar(todos[5]), "") << "no beginner any more";
    demorar(HORA_MS);
    EXPECT_EQ(buscar(todos[4]), "") << "it has waited for him";
}

TEST_F(Passe, LevelsAreBoughtOnceAndThoseBeyondTheLastPayGold) {
    // The request names the level to reach, not how many to buy. That makes a repeated click
    // harmless: once level 2 is bought, asking for 2 again is out of range and costs nothing.
    const auto comprar = [&](int alvo) { return ana.pedir("passe:comprarNivel", dic({{"alvo", alvo}})); };
    // The price grows by 2 with each level: 10 + 12 + 14 = 36 up to level 3, one more than she
    // has. Up to level 2 it is 10 + 12 = 22, which leaves 13.
    diamantes(35);
    EXPECT_EQ(erro(comprar(3)), "Avançar até o nível 3 custa 36 diamantes (você tem 35).");
    EXPECT_EQ(erro(comprar(4)), "Escolha um nível de 1 a 3.");
    EXPECT_EQ(comprar(2)["diamantes"], Valor(13));
    EXPECT_EQ(erro(comprar(2)), "Escolha um nível de 3 a 3.") << "the second click";
    nivel(3);
    const double antes = ouro();
    // Four kills finish the daily mission for 100 experience. Beyond the last level each 50 are
    // worth 7 gold, so that is two extras and 14 gold.
    fazer(R"({"t": "matar", "nivel": 1, "qtd": 4})");
    EXPECT_EQ(ouro(), antes + 14);
    EXPECT_EQ(ana.pedir("passe:ver")["extras"], Valor(2));
    EXPECT_EQ(erro(comprar(3)), "Passe completo: os níveis extras de ouro só vêm das missões.");
}

TEST_F(Passe, WhoBuysTheLastLevelIsPaidAtOnceForWhatHisExperienceBringsBeyondIt) {
    diamantes(36);
    // She has 80 experience towards level 1 when she buys all three levels. It is kept, and at the
    // last level it is worth one extra of 50 with 30 left over.
    ASSERT_TRUE(dona.pedir("admin:passe:jogador", dic({{"id", ana.id}, {"xp", 80}}))["ok"].logico());
    const double antes = ouro();
    const Valor r = ana.pedir("passe:comprarNivel", dic({{"alvo", 3}}));
    EXPECT_EQ(r["xp"], Valor(30));
    EXPECT_EQ(r["extras"], Valor(1));
    EXPECT_EQ(ouro(), antes + 7);
    EXPECT_EQ(ana.ouvir("passe:xp")["ouroExtra"], Valor(7));
    // Asking for the pass again must not pay the same extra a second time.
    ana.pedir("passe:ver");
    EXPECT_EQ(ouro(), antes + 7);
}

TEST_F(Passe, TheNextSeasonIsPreparedAndStarted) {
    const auto preparar = [&](const std::string& inicio, const Valor& niveis) {
        return dona.pedir(
            "admin:passe:proxima",
            dic({{"proxima", dic({{"nome", "Sol"}, {"inicio", inicio}, {"dias", 30}, {"niveis", niveis}})}}));
    };
    // A clone, so that the edits below do not reach the levels of the running season. Index 1 is
    // level 2, which the error names as 2g with the item.
    const Valor niveis = dona.pedir("admin:passe:ver")["niveis"].clonar();
    EXPECT_EQ(erro(dona.pedir("admin:passe:ativarProxima")), "Salve a próxima temporada antes.");
    EXPECT_EQ(erro(preparar("2027/01/01", niveis)), "Data de início inválida.");
    niveis[1]["g"].por("item", "ITM_NADA");
    EXPECT_EQ(erro(preparar(hoje_mais(-2), niveis)), "Item que não existe no jogo: 2g:ITM_NADA.");
    niveis[1]["g"].por("item", "ITM_FITA");
    // The start lies two days back, so the new season is active as soon as it replaces the old
    // one.
    ASSERT_TRUE(preparar(hoje_mais(-2), niveis)["ok"].logico());
    nivel(2);
    // Starting it would cut the current season short, hence the refusal without forcar. The id
    // counts on from t1 to t2, and Ana's level 2 does not carry over.
    EXPECT_NE(erro(dona.pedir("admin:passe:ativarProxima")), "") << "the old one still runs";
    EXPECT_EQ(dona.pedir("admin:passe:ativarProxima", j(R"({"forcar": true})"))["id"].vista(), "t2");
    const Valor e = ana.pedir("passe:ver");
    EXPECT_EQ(e["nivel"], Valor(0));
    EXPECT_EQ(e["fase"].vista(), "ativa");
    // With a base of 11 the three levels cost 11 + 13 + 15 = 39, more than the ceiling of 36. The
    // present settings reach exactly 36, so any higher base is refused.
    EXPECT_EQ(
        erro(dona.pedir("admin:passe:config", j(R"({"temporada": {"compraBase": 11}})"))),
        "Os 60 níveis somam 39 diamantes e passam do teto de 36 (pacote de R$ 60). Diminua o custo (ou mude o teto).");
    EXPECT_EQ(erro(dona.pedir("admin:passe:config", j(R"({"temporada": {"dias": 6}})"))),
              "Duração inválido (7 a 400).");
    ASSERT_TRUE(dona.pedir("admin:passe:config", j(R"({"ativo": false})"))["ok"].logico());
    EXPECT_EQ(erro(ana.pedir("passe:ver")), "O passe está desligado.");
}
