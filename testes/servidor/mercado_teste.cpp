// Letters, auctions and packages: what leaves a bag arrives somewhere, once, and comes back when nobody wants it.
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

namespace {

constexpr const char* ERVA = "ITM_ERVA_v01";

// Two players trade with each other: Lia comes with goods, Bia with six empty slots, and both with
// 1000 bronze. Days and hours pass by moving the clock, not by waiting.
class Mercado : public Elenco {
  protected:
    // The tables are set here and the server is opened later by chegar(), so a test can replace
    // more of them in between.
    Mercado() {
        const Valor s = dados().obter("servidor").clonar();
        // Fifty letters a minute leave room for the long row of refused ones, which might
        // otherwise meet the limit instead of their own refusal.
        s.por("correio", j(R"({"porMinuto": 50, "proibidos": {"ids": ["ITM_PACOTE_v01"]}})"));
        s.por("leilao", j(R"({"taxaPct": 7, "maxAnuncios": 3, "porPagina": 2, "duracoesHoras": [12, 48],
            "categorias": [{"id": "armas", "nome": "Armas", "slots": ["arma"]}]})"));
        dados().trocar("servidor", s);
    }
    // The clock's shift is shared by the whole program, so it goes back to zero for the next test.
    ~Mercado() override { JS::desloc = 0; }

    // Not done in SetUp, since a test may have tables of its own to put in place first. Each test
    // has to call it before it uses lia or bia.
    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia Flor"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
        por(lia,
            R"([{"id": "ITM_ERVA_v01", "qty": 10}, {"id": "ITM_ESPADA_v01", "qty": 1, "meta": {"rarity": "Raro"}},
            {"id": "ITM_PACOTE_v01", "qty": 1}, null, null, null])",
            1000);
        por(bia, "[null, null, null, null, null, null]", 1000);
    }
    // Replaces the whole bag and the bronze, so it also wipes what a test had gathered until then.
    void por(const Heroi& h, const char* bolsa, double bronze) {
        servidor->mex->mexer(h.id, [&](const Valor& ch) {
            ch.por("inventory", j(bolsa));
            ch.dic_em("currency").por("bronze", bronze);
        });
    }
    // Fills the empty slots alone; what is there already stays.
    void encher(const Heroi& h) {
        servidor->mex->mexer(h.id, [](const Valor& ch) {
            const Valor bolsa = ch["inventory"];
            for (size_t i = 0; i < bolsa.tamanho(); ++i)
                if (bolsa[i].nulo()) bolsa.por(i, dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}}));
        });
    }
    Valor bolsa(const Heroi& h) { return conexao(h)->ch["inventory"]; }
    double ervas(const Heroi& h) { return tem(h, ERVA); }
    // Asks the server each time, so letters that came or went in the meantime are seen.
    static Valor cartas(Heroi& h) { return h.pedir("correio:caixa")["cartas"]; }

    Heroi lia, bia;
};

}  // namespace

TEST_F(Mercado, ALetterTakesItsGoodsAlongAndGivesThemOnce) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    // Names are compared without regard to case and extra spaces, so " lia  flor " is Lia herself.
    // Two attachments of 5 from one slot are refused although it holds 10. The last letter would
    // need 996 and the stamp of 5, which is 1 more than she has.
    const std::pair<const char*, const char*> negadas[] = {
        {R"({"texto": "oi"})", "Escreva para quem é a carta."},
        {R"({"para": "Ninguem", "texto": "oi"})", "Ninguém se chama \"Ninguem\"."},
        {R"({"para": " lia  flor ", "texto": "oi"})", "Você não pode mandar carta para você mesmo."},
        {R"({"para": "Bia", "texto": "\t \n"})", "A carta está vazia: escreva algo ou anexe um item/ouro."},
        {R"({"para": "Bia", "ouro": -5})", "Quantidade de ouro inválida."},
        {R"({"para": "Bia", "anexos": [1, 2, 3, 4, 5]})", "No máximo 4 anexos por carta."},
        {R"({"para": "Bia", "anexos": [{"qtd": 1}]})", "Um dos anexos não está mais na mochila."},
        {R"({"para": "Bia", "anexos": [{"slot": 0, "qtd": 5}, {"slot": 0, "qtd": 5}]})",
         "Um dos anexos não está mais na mochila."},
        {R"({"para": "Bia", "anexos": [{"slot": 2, "qtd": 1}]})", "Pacote não pode ir pelo correio."},
        {R"({"para": "Bia", "anexos": [{"slot": 0, "qtd": 0.5}]})", "Quantidade inválida de Erva."},
        {R"({"para": "Bia", "ouro": 996})",
         "Ouro insuficiente: a carta custa 1001 (996 anexado + 5 de selo)."}};
    for (const auto& [carta, nao] : negadas)
        EXPECT_EQ(erro(lia.pedir("correio:enviar", j(carta))), nao) << carta;
    // None of the refusals cost her the stamp.
    ASSERT_EQ(ouro(lia), 1000);

    // The text loses its outer spaces, four line breaks become two and the tab becomes a space. Of
    // 1000 bronze, 100 are sent and 9 are the fee, which leaves 891; of 10 herbs, 7 stay.
    const Valor r = lia.pedir("correio:enviar", j(R"({"para": "BIA", "texto": " a\n\n\n\nb\tc ", "ouro": 100,
        "anexos": [{"slot": 0, "qtd": 3}, {"slot": 1, "qtd": 1}]})"));
    EXPECT_EQ(r["taxa"], Valor(9)) << escrever_json(r);
    EXPECT_EQ(r["para"].vista(), "Bia");
    EXPECT_EQ(ouro(lia), 891);
    EXPECT_EQ(ervas(lia), 7);
    EXPECT_TRUE(bolsa(lia)[1].nulo());
    EXPECT_EQ(bia.ouvir("correio:nova")["n"], Valor(1));

    const Valor carta = cartas(bia)[0], qual = dic({{"id", carta["id"]}});
    EXPECT_EQ(carta["texto"].vista(), "a\n\nb c");
    EXPECT_EQ(carta["assunto"].vista(), "Sem assunto");
    // Lia wrote this letter, but only the one who got it may open it.
    EXPECT_EQ(erro(lia.pedir("correio:retirar", qual)), "Carta não encontrada.") << "it is not hers";
    EXPECT_EQ(erro(bia.pedir("correio:apagar", qual)),
              "Retire ou devolva os anexos antes de apagar a carta.");
    // With no free slot the gold stays in the letter too: it is taken out whole or not at all.
    encher(bia);
    EXPECT_EQ(erro(bia.pedir("correio:retirar", qual)), "Mochila sem espaço para os anexos.");
    EXPECT_EQ(ouro(bia), 1000) << "nothing has moved";
    // Two slots are just enough for the herbs and the sword. The answer counts pieces, 3 herbs and
    // 1 sword, not attachments.
    por(bia, "[null, null]", 1000);
    EXPECT_EQ(bia.pedir("correio:retirar", qual)["itens"], Valor(4));
    EXPECT_EQ(erro(bia.pedir("correio:retirar", qual)), "Essa carta não tem nada para retirar.");
    EXPECT_EQ(ouro(bia), 1100);
    EXPECT_EQ(ervas(bia), 3);
    EXPECT_EQ(bolsa(bia)[1]["meta"]["rarity"].vista(), "Raro");
    EXPECT_TRUE(bia.pedir("correio:apagar", qual)["ok"].logico());
    EXPECT_TRUE(cartas(bia).vazio());
    // Bia has deleted her letter, and the sender's list still shows it as taken out.
    EXPECT_TRUE(lia.pedir("correio:caixa")["enviadas"][0]["retirada"].logico());
}

TEST_F(Mercado, WhatNobodyTakesOutComesBack) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    // Four letters go to Bia: gold from Ana, herbs and a plain one from Lia, and a present from
    // the game. They differ in what can come back and to whom.
    por(ana, "[]", 1000);
    ASSERT_TRUE(ana.pedir("correio:enviar", j(R"({"para": "Bia", "ouro": 50})"))["ok"].logico());
    ASSERT_TRUE(lia.pedir("correio:enviar", j(R"({"para": "Bia", "anexos": [{"slot": 0, "qtd": 10}]})"))["ok"]
                    .logico());
    ASSERT_TRUE(lia.pedir("correio:enviar", j(R"({"para": "Bia", "texto": "oi"})"))["ok"].logico());
    // Ana is marked as gone in the database, so her gold has nobody to return to.
    servidor->banco.executar("UPDATE personagens SET apagado = 1 WHERE id = ?", {ana.id});
    const Valor bia_ = dic({{"id", bia.id}, {"nome", "Bia"}});
    ASSERT_GT(servidor->correio->sistema(bia_, "Presente", "", lista({dic({{"itemId", ERVA}, {"qtd", 1}})})),
              0);

    // After 31 days the herbs go back to Lia, the plain letter disappears, and the other two stay
    // with Bia.
    JS::desloc += 31 * 86400e3;
    const Valor dela = cartas(lia);
    ASSERT_EQ(dela.tamanho(), 1);
    EXPECT_EQ(dela[0]["texto"].vista(), "Bia não retirou a carta a tempo: o que você mandou voltou.");
    // A returned letter cannot be sent back again, or it could go to and fro without end.
    EXPECT_EQ(erro(lia.pedir("correio:devolver", dic({{"id", dela[0]["id"]}}))),
              "Essa carta já é uma devolução: retire os itens.");
    // The newest comes first, so the herbs, sent before the plain letter, are at index 1. They
    // count as taken out because they went back, though nobody read the letter.
    const Valor mandada = lia.pedir("correio:caixa")["enviadas"][1];
    EXPECT_TRUE(mandada["retirada"].logico() && !mandada["lida"].logico()) << "Bia has never seen it";
    const Valor ficaram = cartas(bia);
    ASSERT_EQ(ficaram.tamanho(), 2) << "the game's own, and one whose sender has left";
    EXPECT_EQ(ficaram[1]["ouro"], Valor(50));
    // Sending it back by hand fails for the same reason as the automatic return: its sender is no
    // longer found.
    EXPECT_EQ(erro(bia.pedir("correio:devolver", dic({{"id", ficaram[1]["id"]}}))),
              "Ninguém se chama \"Ana\".");
    EXPECT_TRUE(lia.pedir("correio:retirar", dic({{"id", dela[0]["id"]}}))["ok"].logico());
    EXPECT_EQ(ervas(lia), 10);
}

TEST_F(Mercado, AnOfferIsSoldInPartsAndItsSellerIsPaid) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const auto vender = [&](const char* m) { return lia.pedir("leilao:vender", j(m)); };
    EXPECT_EQ(erro(vender(R"({"qtd": 1, "precoUnit": 5})")), "Quantidade inválida.");
    EXPECT_EQ(erro(vender(R"({"slot": 0, "qtd": 1, "precoUnit": 0})")),
              "Preço por unidade inválido (de 1 a 1000000000 de ouro).");
    EXPECT_EQ(erro(vender(R"({"slot": 0, "qtd": 11, "precoUnit": 5})")), "Você só tem 10.");
    // The ten herbs are split into two offers that differ in price. The sword makes the third,
    // which is the most one seller may have.
    const Valor caras = vender(R"({"slot": 0, "qtd": 5, "precoUnit": 100})"),
                baratas = vender(R"({"slot": 0, "qtd": 5, "precoUnit": 90})");
    ASSERT_TRUE(vender(R"({"slot": 1, "qtd": 1, "precoUnit": 900})")["ok"].logico());
    // The package could not have been sold anyway, but the limit of offers is what she hears about
    // here.
    EXPECT_EQ(erro(vender(R"({"slot": 2, "qtd": 1, "precoUnit": 5})")), "Você já tem 3 anúncios (máximo 3).");
    EXPECT_TRUE(bolsa(lia)[0].nulo());

    const auto achar = [&](const char* m) { return bia.pedir("leilao:listar", j(m)); };
    EXPECT_EQ(achar("{}")["total"], Valor(3));
    EXPECT_EQ(achar("{}")["anuncios"][0]["id"], baratas["id"]) << "the cheapest first";
    // Pages count from 0 and hold two, so page 1 has the third offer.
    EXPECT_EQ(achar(R"({"pagina": 1})")["anuncios"].tamanho(), 1);
    EXPECT_EQ(achar(R"({"busca": " ERV"})")["total"], Valor(2));
    EXPECT_EQ(achar(R"({"categoria": "armas", "raridade": "Raro"})")["total"], Valor(1));
    EXPECT_EQ(achar(R"({"nivelMin": 5})")["total"], Valor(0));

    const auto comprar = [&](Heroi& h, const Valor& id, int qtd) {
        return h.pedir("leilao:comprar", dic({{"id", id}, {"qtd", qtd}}));
    };
    EXPECT_EQ(erro(comprar(lia, caras["id"], 1)), "Esse anúncio é seu (cancele em \"Meus anúncios\").");
    EXPECT_EQ(erro(comprar(bia, caras["id"], 6)), "Só restam 5.");
    // The purchase fails on the full bag after it was asked for, and the offer must be whole again
    // afterwards, both for sale and on the list.
    encher(bia);
    EXPECT_EQ(erro(comprar(bia, caras["id"], 5)), "Mochila sem espaço para esse item.");
    EXPECT_EQ(achar("{}")["total"], Valor(3)) << "undone, also on the list";
    por(bia, "[null, null]", 1000);
    // Three at 100 make 300 and the other two 200, so Bia is left with 500. The offer vanishes
    // when its last piece is sold.
    ASSERT_EQ(comprar(bia, caras["id"], 3)["total"], Valor(300));
    ASSERT_TRUE(comprar(bia, caras["id"], 2)["ok"].logico());
    EXPECT_EQ(erro(comprar(bia, caras["id"], 1)), "Esse anúncio não existe mais.");
    EXPECT_EQ(ervas(bia), 5);
    EXPECT_EQ(ouro(bia), 500);
    EXPECT_TRUE(lia.ouvir("aviso")["leilao"].logico());

    // 279 and 186 for the herbs; the sword comes back after its hours, the other herbs are taken down.
    EXPECT_EQ(erro(bia.pedir("leilao:cancelar", dic({{"id", baratas["id"]}}))), "Anúncio não encontrado.");
    ASSERT_TRUE(lia.pedir("leilao:cancelar", dic({{"id", baratas["id"]}}))["ok"].logico());
    // The longest an offer can stand is 48 hours, so the sword's has run out.
    JS::desloc += 49 * 3600e3;
    EXPECT_EQ(achar("{}")["total"], Valor(0));
    // Two payments, the herbs that were taken down and the sword.
    EXPECT_EQ(lia.pedir("leilao:meus")["caixa"].tamanho(), 4);
    // The one slot holds a herb, so the 5 herbs join it and make 6, while the sword finds no place
    // and waits in the box.
    por(lia, R"([{"id": "ITM_ERVA_v01", "qty": 1}])", 0);
    const Valor r = lia.pedir("leilao:receber");
    // The tax is 7 percent: 300 less 21 is 279, 200 less 14 is 186, and together they are 465.
    EXPECT_EQ(r["bronze"], Valor(465));
    EXPECT_EQ(r["ficou"], Valor(1)) << "no place for the sword";
    EXPECT_EQ(ervas(lia), 6);
    EXPECT_EQ(erro(lia.pedir("leilao:receber")), "Mochila sem espaço para o que está na caixa.");
    por(lia, "[null]", 0);
    EXPECT_TRUE(lia.pedir("leilao:receber")["ok"].logico());
    EXPECT_EQ(bolsa(lia)[0]["meta"]["rarity"].vista(), "Raro");
    EXPECT_EQ(erro(lia.pedir("leilao:receber")), "A caixa está vazia.");
}

TEST_F(Mercado, APackageIsPaidByItsRoadAndLessEachTime) {
    // These tables are put in place before chegar() opens the server.
    tabela("packages", R"({"difficulty": {"1": {"base": 100}}, "packages": [
        {"id": "p1", "name": "Redes", "origin": "A", "originName": "Vila A", "difficulty": 1, "costGold": 10,
         "receita": [{"item": "ITM_ERVA_v01", "qtd": 4}]}]})");
    tabela("world",
           R"({"net": {"start": [1, 2], "towns": {"porto": [10, 20], "A": [0, 0], "B": [300, 0]}}})");
    const Valor itens = dados().obter("items").clonar();
    itens.por("shops", j(R"({"maquina": {"packages": true}, "guilda": {"delivery": true}})"));
    dados().trocar("items", itens);
    const Valor s = dados().obter("servidor").clonar();
    // Without the check for nearness, Lia can use machine and guild from where she stands, and the
    // request itself names the region.
    s.dic_em("seguranca").por("npcPerto", j(R"({"ativo": false})"));
    dados().trocar("servidor", s);
    ASSERT_NO_FATAL_FAILURE(chegar());
    const auto na = [&](const char* loja, const char* tipo, const char* m) {
        const Valor pedido = j(m);
        pedido.por("loja", loja);
        return lia.pedir(tipo, pedido);
    };
    const auto fazer = [&](const char* regiao) {
        return na("maquina", "npc:pacoteProduzir",
                  frase(R"({"pkg": "p1", "rapido": true, "regiao": "%s"})", regiao).c_str());
    };
    const auto retirar = [&] { return na("maquina", "npc:pacoteRetirar", R"({"pkg": "p1"})"); };
    const auto entregar = [&](const char* m) { return na("guilda", "npc:pacoteEntregar", m); };

    EXPECT_EQ(erro(fazer("B")), "Esta vila não produz esse pacote.");
    // She asks for the fast way, and still gets the five seconds of waiting.
    ASSERT_EQ(fazer("A")["segundos"], Valor(5)) << "only an administrator need not wait";
    ASSERT_TRUE(fazer("A")["ok"].logico());
    // Two packages took 8 of the 10 herbs, so 2 are missing for a third. They also cost 10 bronze
    // each, hence 980.
    EXPECT_EQ(erro(fazer("A")), "Faltam produtos: 2× Erva.");
    EXPECT_EQ(ouro(lia), 980);
    EXPECT_EQ(erro(retirar()), "Esse pacote ainda não está pronto.");
    JS::desloc += 6000;
    // Starting again from 0 bronze, what she has later is the sum of the rewards.
    por(lia, "[null, null]", 0);

    // A machine somewhere else has none of what he made in A.
    tabela("farm_areas", R"({"areas": [{"id": "F", "x": 0, "y": 0, "w": 30, "h": 30}]})");
    tabela("interiors", R"({"rooms": {"casa": {"sprites": [{"loja": "maquina"}]}}})");
    // An empty table in place of the switched-off one makes her real place count, and the region
    // she named no longer helps. The old setting returns right after this one question.
    const Valor de_perto = s.clonar();
    de_perto["seguranca"].por("npcPerto", dic());
    dados().trocar("servidor", de_perto);
    EXPECT_EQ(erro(retirar()), "Esse pacote está em Vila A: retire-o lá.");
    dados().trocar("servidor", s);

    ASSERT_TRUE(retirar()["ok"].logico());
    // The second package is ready, but the first is still in her bag, and one is all she can
    // carry.
    EXPECT_EQ(erro(retirar()),
              "Você já carrega 1 pacote ou peixe: guarde-o no seu transporte (Carga) antes de pegar outro.");
    EXPECT_EQ(erro(entregar(R"({"slot": 1, "regiao": "B"})")), "Esse espaço não tem pacote.");
    EXPECT_EQ(erro(entregar(R"({"carga": 0, "regiao": "B"})")),
              "Monte no transporte para entregar o que está na carga.");
    EXPECT_EQ(erro(entregar(R"({"slot": 0, "regiao": "A"})")),
              "Este pacote foi feito nesta cidade: entregue em outra (quanto mais longe, mais paga).");
    EXPECT_EQ(entregar(R"({"slot": 0, "regiao": "B"})")["recompensa"], Valor(175));
    ASSERT_TRUE(retirar()["ok"].logico());
    const Valor outra = entregar(R"({"slot": 0, "regiao": "B"})");
    // The second delivery on the same road pays 95 percent: 175 times 0.95 is 166.25, paid as 166.
    EXPECT_EQ(outra["demanda"], Valor(0.95));
    EXPECT_EQ(ouro(lia), 175 + 166);
    EXPECT_EQ(conexao(lia)->ch["statsSrv"]["pacotes_entregues"], Valor(2));

    // A quest lets him hand one over where it was made, for nothing: it counts for that quest alone.
    tabela("quests", R"({"quests": [
        {"id": "ali", "entregaMesmaCidade": true, "etapas": [{"objetivos": [{"t": "pacote", "alvo": "entregar"}]}]},
        {"id": "longe", "paralela": true, "etapas": [{"objetivos": [{"t": "pacote", "alvo": "entregar", "qtd": 3}]}]}]})");
    for (const char* missao : {"ali", "longe"})
        ASSERT_TRUE(lia.pedir("missao:aceitar", dic({{"id", missao}}))["ok"].logico());
    // Herbs and bronze for exactly one more package.
    por(lia, R"([{"id": "ITM_ERVA_v01", "qty": 4}, null])", 10);
    ASSERT_TRUE(fazer("A")["ok"].logico());
    JS::desloc += 6000;
    ASSERT_TRUE(retirar()["ok"].logico());
    // Making it may have emptied slot 0, so the package is looked for there first and otherwise
    // taken from slot 1.
    const Valor ali = entregar(frase(R"({"slot": %d, "regiao": "A"})", bolsa(lia)[0].nulo() ? 1 : 0).c_str());
    EXPECT_EQ(ali["recompensa"], Valor(0)) << erro(ali);
    EXPECT_EQ(conexao(lia)->ch["statsSrv"]["pacotes_entregues"], Valor(2));
    // The delivery moves "ali" forward, while "longe" and the count of delivered packages stay as
    // they were.
    EXPECT_EQ(conexao(lia)->ch["missoesSrv"]["prog"], j(R"({"ali": {"0:0": 1}, "longe": {}})"));
}
