// All heroes of an account, deleted ones too, are one person: nobody gains by having many.
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/contas/personagens.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "testes/casa/elenco.h"

namespace {

// Adds a way to give one account several heroes, each on a line of its own, which is what these
// tests are about.
class UmaPessoa : public Elenco {
  protected:
    // A box for eight letters and three letters a minute, set before the server opens, so that
    // both limits are reached within a few requests.
    UmaPessoa() {
        const Valor s = dados().obter("servidor").clonar();
        s.fundir(json_ou_nulo(R"({"correio": {"caixaMax": 8, "porMinuto": 3}})"));
        dados().trocar("servidor", s);
    }
    ~UmaPessoa() override { JS::desloc = 0; }

    // Takes any visitor and not only a hero, since an account makes its characters before one of
    // them has entered. The whole answer is returned, so a refusal can be read from it.
    static Valor criar(Visita& quem, const std::string& nome) {
        return quem.pedir("pers:criar", dic({{"nome", nome}, {"classe", "guerreiro"}, {"faccao", "zavivu"}}));
    }
    // Another hero of hers, on a line of his own.
    void outro(Heroi& h, const Heroi& dela, const std::string& nome) {
        ASSERT_TRUE(h.entrar(servidor->porta()));
        // The token of her open connection leads the new line into the same account.
        ASSERT_TRUE(h.pedir("sessao", dic({{"token", conexao(dela)->token}}))["ok"].logico());
        ASSERT_TRUE(entrar(h, criar(h, nome)["personagem"]["id"].inteiro())["ok"].logico());
    }
    bool convidado(Heroi& h) { return !h.ouvir("juri:convite").nulo(); }
};

}  // namespace

TEST_F(UmaPessoa, MakesTenHeroesADayAndNoMoreByDeletingThem) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    ASSERT_TRUE(j.pedir("conta:convidado")["ok"].logico());
    // Ten names, from Heroia to Heroij. Each hero is deleted at once, so it is the number made
    // today that refuses the eleventh and not the number she still has.
    for (char nome = 'a'; nome < 'a' + 10; ++nome) {
        const Valor r = criar(j, std::string("Heroi") + nome);
        ASSERT_TRUE(r["ok"].logico()) << nome << erro(r);
        j.pedir("pers:apagar", dic({{"id", r["personagem"]["id"]}}));
    }
    EXPECT_EQ(erro(criar(j, "Outro")), "Você já criou 10 personagens hoje: amanhã dá para criar outro.");
    // A little more than one day, so that the date has surely changed.
    dias(1.1);
    EXPECT_TRUE(criar(j, "Outro")["ok"].logico());
}

TEST_F(UmaPessoa, HasOneSeatInCourtAndNoneInHerOwn) {
    abrir();
    Heroi lia, dela, rui, dele, nico;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(outro(dela, lia, "Lio"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    ASSERT_NO_FATAL_FAILURE(outro(dele, rui, "Rua"));
    ASSERT_NO_FATAL_FAILURE(nascer(nico, "Nico"));
    // The order of signing up is the order of the queue, which the position at the end depends on.
    for (Heroi* h : {&dela, &rui, &dele, &nico}) h->pedir("juri:cadastrar");
    servidor->justica->iniciar_julgamento(conexao(lia), "");
    // Lio belongs to the accused's own account, so he gets no invitation although he is first in
    // the queue.
    EXPECT_FALSE(convidado(dela));
    EXPECT_TRUE(convidado(rui));
    // Rui has been invited already, and a second hero of his account gets no second seat.
    EXPECT_FALSE(convidado(dele));
    EXPECT_TRUE(convidado(nico)) << "from the same house, but somebody else";

    // Who is deleted judges nobody.
    ASSERT_TRUE(nico.pedir("pers:apagar", dic({{"id", nico.id}}))["ok"].logico());
    // Four signed up and Nico is gone, which leaves three. Rua stands behind Lio and Rui, so she
    // is third.
    EXPECT_EQ(dele.pedir("juri:fila")["total"].inteiro(), 3);
    EXPECT_EQ(dele.pedir("juri:fila")["posicao"].inteiro(), 3);
}

TEST_F(UmaPessoa, FindsJudgesFromElsewhereBeforeThoseOfHerHouse) {
    const Valor s = dados().obter("servidor").clonar();
    s.dic_em("pvp").por("juri", dic({{"jurados", 1}}));
    dados().trocar("servidor", s);
    abrir();
    Heroi lia, rui, nico, bia;
    for (const auto& [h, nome] : {std::pair(&lia, "Lia"), {&rui, "Rui"}, {&nico, "Nico"}, {&bia, "Bia"}}) {
        ASSERT_NO_FATAL_FAILURE(nascer(*h, nome));
        if (h != &lia) h->pedir("juri:cadastrar");
    }
    // All heroes of the test connect from the same machine. Bia's address is changed on her
    // connection before the trial begins, since the judges are picked then.
    conexao(bia)->ip = "10.1.2.3";
    servidor->justica->iniciar_julgamento(conexao(lia), "");
    EXPECT_TRUE(convidado(bia)) << "though she came last";
    // Two are invited for a single seat. After Bia the next is Rui, who signed up before Nico.
    EXPECT_TRUE(convidado(rui));
    EXPECT_FALSE(convidado(nico));
}

TEST_F(UmaPessoa, FillsNobodysLetterBox) {
    abrir();
    Heroi lia, dela, rui, bia;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(outro(dela, lia, "Lio"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    // Money for all who write, so that a refusal below comes from a limit and not from an empty
    // purse.
    for (Heroi* h : {&lia, &dela, &bia})
        mudar(*h, [](const Valor& ch) { ch["currency"].por("bronze", 900); });
    // Gives the text of the error, which is empty when the letter went out; that is why several
    // calls can be joined and compared at once.
    const auto escrever = [](Heroi& h) {
        return erro(h.pedir("correio:enviar", dic({{"para", "Rui"}, {"texto", "oi"}})));
    };
    constexpr const char *CALMA = "Calma: espere um pouco para mandar outra carta.",
                         *CHEIA = "A caixa de correio de Rui está cheia.";
    // Two heroes of one account share the three letters a minute, so the fourth is refused
    // whichever of them writes it.
    EXPECT_EQ(escrever(lia) + escrever(dela) + escrever(lia), "");
    EXPECT_EQ(escrever(dela), CALMA);
    JS::desloc += 61000;
    EXPECT_EQ(escrever(lia), "");
    // Four letters lie in the box, half of its eight places, and that is all that strangers may
    // fill.
    EXPECT_EQ(escrever(dela), CHEIA) << "half of it is for friends";
    servidor->banco.executar("INSERT INTO amigos (persId, amigoId, desde) VALUES (?, ?, 0), (?, ?, 0)",
                             {rui.id, bia.id, bia.id, rui.id});
    // As a friend Bia may use the other half: 4 + 3 = 7 still fits into eight. Her account has its
    // own three letters a minute.
    EXPECT_EQ(escrever(bia) + escrever(bia) + escrever(bia), "");
}
