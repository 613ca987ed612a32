// The small services that every room leans on: chance, who is near, who fights, rate windows, timed effects.
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/rotas.h"
#include "testes/casa/elenco.h"

namespace {

// Two helpers on top of Elenco: one puts a hero on a spot by way of its own line, the other turns
// a lookup result into names that can be compared.
class Servicos : public Elenco {
  protected:
    // The position is only sent, with no answer to wait for. The ping after it on the same line
    // has one, so by the time it returns the server has read the position too.
    void ir(Heroi& h, const char* mapa, double x, double y) {
        h.rede.mandar("pos", dic({{"mapa", mapa}, {"x", x}, {"y", y}}));
        h.pedir("ping");
    }
    using Nomes = std::vector<std::string>;
    // Sorted, because the lookups promise no order. Each connection must have a character entered,
    // since pers is followed without a check.
    static Nomes nomes(const std::vector<Conexao::Ref>& cxs) {
        Nomes r;
        for (const Conexao::Ref& cx : cxs) r.push_back(cx->pers->nome);
        std::ranges::sort(r);
        return r;
    }
};

// DO_PERSONAGEM marks a state that belongs to the character. The first test relies on the
// difference: Recarga follows the hero from line to line, while Passeio, without the mark, starts
// at 0 again with the next entry.
struct Recarga {
    static constexpr bool DO_PERSONAGEM = true;
    double ate = 0;
};
struct Passeio {
    int passos = 0;
};

}  // namespace

TEST_F(Servicos, WhatBelongsToACharacterIsThereWhenItComesBack) {
    abrir();
    Heroi lia, volta;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    // Taken while the line is still open; the second connection uses it to get into the same
    // account.
    const std::string token = conexao(lia)->token;
    const auto mexer = [&](const Heroi& h) {
        conexao(h)->estado<Recarga>().ate = 99;
        conexao(h)->estado<Passeio>().passos = 3;
    };
    mexer(lia);
    ASSERT_TRUE(entrar(lia, lia.id)["ok"].logico());
    EXPECT_EQ(conexao(lia)->estado<Recarga>().ate, 99) << "in again on the same line";
    EXPECT_EQ(conexao(lia)->estado<Passeio>().passos, 0);

    // Both are set once more, then the line is cut. The server notices that in its own time, so
    // the test waits until nobody is present before it comes back on another line.
    mexer(lia);
    lia.rede.desconectar();
    ASSERT_TRUE(ate([&] { return servidor->presentes.todos().empty(); }));
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    // A second hero of the same account on the same line. It finds 0, which shows that the state
    // is kept by character and not by account or connection.
    const int64_t outro =
        volta
            .pedir("pers:criar",
                   dic({{"nome", "Bia"}, {"classe", "guerreiro"}, {"faccao", "zavivu"}}))["personagem"]["id"]
            .inteiro();
    ASSERT_TRUE(entrar(volta, outro)["ok"].logico());
    EXPECT_EQ(conexao(volta)->estado<Recarga>().ate, 0) << "another character";
    ASSERT_TRUE(entrar(volta, lia.id)["ok"].logico());
    EXPECT_EQ(conexao(volta)->estado<Recarga>().ate, 99);

    // Entering the other hero puts Lia's state away. The signal then comes while it is only
    // stored, and her next entry must begin from 0.
    ASSERT_TRUE(entrar(volta, outro)["ok"].logico());
    servidor->manutencao.jogadores_trocados.emitir();
    ASSERT_TRUE(entrar(volta, lia.id)["ok"].logico());
    EXPECT_EQ(conexao(volta)->estado<Recarga>().ate, 0) << "the data was replaced";
}

TEST_F(Servicos, DaysGoByWithAllThatIsDueMeanwhile) {
    abrir();
    Heroi lia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    // An entry made now is fifteen days old after the jump, old enough to be cleared from the log
    // by the work that falls due in between.
    servidor->banco.registrar("teste:velho", {});
    const double antes = lia.pedir("ping")["agora"].real();
    dias(15);
    // Fifteen days in milliseconds, with a minute of tolerance for the time the test itself takes.
    EXPECT_NEAR(lia.pedir("ping")["agora"].real() - antes, 15 * 86400e3, 60e3);
    EXPECT_EQ(registros("teste:velho"), 0) << "the log has forgotten it";
    EXPECT_TRUE(conexao(lia)) << "nobody is sent away";
}

TEST_F(Servicos, WhoIsNear) {
    // The heroes below cross thousands of units in a single message, so the movement settings are
    // replaced before the server starts.
    abrir({R"(--teste-config={"seguranca": {"movimento": {"acao": ""}}})"});
    Heroi lia, bia, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    // Rui first stands exactly where Lia is and then goes into a house. If the lookup kept his old
    // place, he would turn up in the lists for "mundo".
    ir(lia, "mundo", 100, 100), ir(bia, "mundo", 2500, 100), ir(rui, "mundo", 100, 100),
        ir(rui, "int:casa_3_3", 100, 100);
    const MundoServidor& mundo = *servidor->mundo;
    // Bia is 2500 - 100 = 2400 away: a radius of 2399 misses her and 2400 takes her in, so the
    // edge belongs to the circle.
    EXPECT_EQ(nomes(mundo.em_volta("mundo", 100, 100, 2399)), Nomes{"Lia"});
    EXPECT_EQ(nomes(mundo.em_volta("mundo", 100, 100, 2400)), (Nomes{"Bia", "Lia"}));
    // A centre far outside the map with an enormous radius must still give both, without the
    // search range overflowing.
    EXPECT_EQ(nomes(mundo.em_volta("mundo", -4e9, 0, 1e12)), (Nomes{"Bia", "Lia"}));
    EXPECT_EQ(nomes(mundo.todos_em("int:casa_3_3")), Nomes{"Rui"});
    // His coordinates are the same, but the map is another one.
    EXPECT_FALSE(MundoServidor::perto_de(conexao(rui), "mundo", 100, 100, 50));
    EXPECT_EQ(servidor->presentes.do_jid(MundoServidor::jid(*conexao(rui))), conexao(rui));
    // In turn: nothing, a prefix without a number, a number without its prefix, a letter behind
    // it, a number too large for 64 bits, and zero. None may be read as somebody's id.
    for (const char* jid : {"", "p", "1", "p1x", "p99999999999999999999", "p0"})
        EXPECT_FALSE(servidor->presentes.do_jid(jid)) << jid;
}

TEST_F(Servicos, TooOftenAndTooOdd) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // At most two calls within 1000 ms, counted for this connection under the name "coleta".
    const auto pode = [&] { return Seguranca::janela(conexao(h), "coleta", 2, 1000); };
    EXPECT_TRUE(pode() && pode());
    EXPECT_FALSE(pode());
    // With the clock a full window ahead, the two earlier calls no longer count.
    JS::desloc = 1000;
    EXPECT_TRUE(pode());
    JS::desloc = -3600e3;
    EXPECT_TRUE(pode()) << "a clock that was set back locks nobody out";
    JS::desloc = 0;

    // The refusal undoes the change in which it was noticed, and stays in the log.
    const Valor r = servidor->mex->mexer(h.id, [&](const Valor&) {
        // The text returned here is what mexer hands back under "erro"; that is how a change
        // refuses itself from within.
        return servidor->seg->suspeita(conexao(h), "coleta", "coletas demais")["erro"].texto();
    });
    EXPECT_EQ(r["erro"].vista(), "coletas demais");
    EXPECT_EQ(linha("SELECT detalhe, ip FROM registros WHERE tipo = 'seguranca:coleta'"),
              dic({{"detalhe", "Lia: coletas demais"}, {"ip", conexao(h)->ip}}));
}

TEST_F(Servicos, InAFight) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const Conexao::Ref cx = conexao(h);
    // Three letters for three questions: a for apanhou, l for lutando and g for agitado, the last
    // two asked about the past 5000 ms. A dash means no.
    const auto luta = [&] {
        return std::string(em_luta::apanhou(cx) ? "a" : "-") + (em_luta::lutando(cx, 5000) ? "l" : "-") +
               (em_luta::agitado(cx, 5000) ? "g" : "-");
    };
    EXPECT_EQ(luta(), "---");
    // Striking sets l and g but not a: who hits has not been hit. Winning then takes l away at
    // once and leaves g to run out by itself.
    em_luta::bateu(cx);
    EXPECT_EQ(luta(), "-lg");
    em_luta::venceu(cx);
    EXPECT_EQ(luta(), "--g");
    auto& vida = cx->estado<EstadoVida>();
    vida.hp = 50, vida.pend = dic({{"1", 7}});
    EXPECT_EQ(luta(), "alg") << "a blow is on its way";
    vida.pend = dic();
    // One millisecond ahead, so that the damage is surely later than the win recorded above, even
    // if both fall into the same tick.
    JS::desloc = 1;
    vida.ult_dano = JS::agora();
    EXPECT_EQ(luta(), "alg");
    // Since the damage was stamped at an offset of 1, this is 5000 ms after it: l and g are over,
    // a lasts longer. At 15001, which is 15000 ms after it, a ends too.
    JS::desloc = 5001;
    EXPECT_EQ(luta(), "a--");
    JS::desloc = 15001;
    EXPECT_EQ(luta(), "---");
}

TEST_F(Servicos, WhatACharacterIsWorthIsKeptUntilSomethingChanges) {
    abrir();
    // The attributes are the same at both ends of the level range, so the bare attack is 10 and
    // each later number can be worked out by hand.
    dados().trocar("classes", json_ou_nulo(R"({"classes": [{"id": "guerreiro", "inicial": true,
        "specializations": [{"id": "livre", "attributes": {"hp1": 100, "hp60": 100, "atq1": 10, "atq60": 10}}]}]})"));
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const auto atq = [&] { return status_vivo(conexao(h))["atq"].real(); };
    EXPECT_EQ(atq(), 10);
    // Saved once before the reference is taken, so that the second save surely brings nothing new.
    EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
    const Valor antes = status_vivo(conexao(h));
    EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
    EXPECT_TRUE(antes.mesmo(status_vivo(conexao(h)))) << "a save that changes nothing of it";

    const double fim = JS::agora() + 1000;
    servidor->mex->mexer(h.id, [&](const Valor& ch) {
        // One entry is read in two ways: as attack, 10 * 1.5 = 15, and as a food bonus of 0.5 for
        // "coleta".
        const Valor buff = dic({{"stat", "atq"}, {"value", 0.5}, {"until", fim}, {"comida", "coleta"}});
        // The predicate picks the old entries to be dropped; false for each of them means that
        // this one is only added.
        RegrasCombate::trocar_buffs(
            ch, [](const Valor&) { return false; }, lista({buff}));
    });
    EXPECT_EQ(atq(), 15);
    EXPECT_EQ(RegrasCombate::bonus_comida(conexao(h)->ch, "coleta"), 0.5);
    // Nothing is saved or changed here. Time alone must make the kept value invalid.
    JS::desloc = 1001;
    EXPECT_EQ(atq(), 10) << "the effect ran out";

    const Valor itens = dados().obter("items").clonar();
    itens["items"]["ITM_ESPADA_v01"].por("stats", dic({{"atq", 7}}));
    dados().trocar("items", itens);
    // 10 from the class and 7 from the sword make 17. Later only the table changes, 7 to 9, and
    // the character is not touched, yet the value must follow to 19.
    const Valor dono = h.dono();
    dono["equipment"].por("arma", "ITM_ESPADA_v01");
    EXPECT_TRUE(h.mandar_dono(dono, 0)["ok"].logico());
    EXPECT_EQ(atq(), 17) << "the player put something on";
    itens["items"]["ITM_ESPADA_v01"].por("stats", dic({{"atq", 9}}));
    dados().trocar("items", itens);
    EXPECT_EQ(atq(), 19) << "the tables were edited";
}

TEST_F(Servicos, TimedEffectsReplaceOnlyTheirOwn) {
    const double agora = JS::agora();
    const auto entrada = [&](const char* chave, const char* qual, double falta) {
        return dic({{chave, qual}, {"value", 0.2}, {"until", agora + falta}});
    };
    const Valor ch =
        dic({{"buffsServidor", lista({entrada("comida", "xp", 9000), entrada("perg", "xp", 9000),
                                      entrada("perg", "xp", 9000), entrada("bonus", "drop", -1)})}});
    // The food gives its 0.2 and the two "perg" entries together 0.1, although each of them says
    // 0.2. Once the food is replaced below, that 0.1 is what remains.
    EXPECT_DOUBLE_EQ(RegrasCombate::bonus_perg(ch, "xp"), 0.1 + 0.2);
    EXPECT_EQ(RegrasCombate::bonus_comida(ch, "drop"), 0);
    RegrasCombate::trocar_buffs(
        ch, [](const Valor& b) { return b["comida"].vista() == "xp"; },
        lista({entrada("comida", "venda", 5000)}));
    // Of four entries the matching food goes and so does the one that had run out; the new one
    // comes in: 4 - 2 + 1 = 3.
    EXPECT_EQ(ch["buffsServidor"].tamanho(), 3u);
    EXPECT_DOUBLE_EQ(RegrasCombate::bonus_perg(ch, "xp"), 0.1);
}

TEST_F(Servicos, MoneyIsPaidWholeOrNotAtAll) {
    const Valor ch = dic();
    // A character without any purse counts as having nothing; it is not an error.
    EXPECT_FALSE(RegrasItens::pagar(ch, 1));
    RegrasItens::receber(ch, 10);
    // A negative price would hand out money, and NaN compares false with everything, so a mere
    // "has too little" check would let it through. The 6 at the end shows that none of these took
    // anything.
    EXPECT_FALSE(RegrasItens::pagar(ch, 11) || RegrasItens::pagar(ch, -5) || RegrasItens::pagar(ch, NAN));
    EXPECT_TRUE(RegrasItens::pagar(ch, 4));
    EXPECT_EQ(RegrasItens::bronze(ch), 6);
}

TEST_F(Servicos, GuardsSeeWhatIsAskedAndTestsSayWhatIsDrawn) {
    abrir();
    Heroi h;
    ASSERT_TRUE(h.entrar(servidor->porta()));
    // An empty Barrado lets the request through and a refusal stops it before the handler runs.
    // The guard sees the message and its type.
    const Guarda perto = [](const Conexao::Ref&, const Valor& m, const std::string& tipo) -> Barrado {
        if (m["npc"].vista() == "ferreiro") return {};
        return recusa(tipo + ": longe");
    };
    // The braces are evaluated from left to right, so the die takes its draw before the coin. The
    // queue of draws below depends on this order.
    Rotas(servidor->rede).um("npc:dado", {perto}, [this](const Conexao::Ref&, const Valor&) {
        return feito({{"dado", servidor->acaso.inteiro(1, 6)}, {"moeda", servidor->acaso()}});
    });
    EXPECT_EQ(h.pedir("npc:dado")["erro"].vista(), "npc:dado: longe");
    // Queued only after the refused request. 0.99 of six faces gives a 6, 0.25 goes to the coin,
    // and 0.0 gives the 1 of the next request, whose coin is not looked at.
    acaso({0.99, 0.25, 0.0});
    const Valor r = h.pedir("npc:dado", dic({{"npc", "ferreiro"}}));
    EXPECT_EQ(r["dado"].inteiro(), 6);
    EXPECT_EQ(r["moeda"].real(), 0.25);
    EXPECT_EQ(h.pedir("npc:dado", dic({{"npc", "ferreiro"}}))["dado"].inteiro(), 1);
}
