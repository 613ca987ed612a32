// What the smith draws from when other pieces are thrown in, and what vendors and bosses may give.
#include "comum/acaso.h"
#include "comum/regras/itens/regras_itens.h"
#include "testes/comum/tabelas.h"

namespace {

using R = RegrasItens;

// Without helpers the odds are Raro 0.1 and Incomum 0.2, and Comum takes the remaining 0.7. The
// item list holds one piece for each reason to accept or refuse a helper.
class Forja : public ::testing::Test {
  protected:
    void SetUp() override {
        tabela("items", R"({"raridade": {"ordem": ["Comum", "Incomum", "Raro", "Heroico"],
                                         "porAcao": {"Raro": 0.1, "Incomum": 0.2}},
            "items": {"ESPADA": {"use": "equip", "slot": "arma", "level": 20},
                      "FACA": {"use": "equip", "slot": "arma", "level": 7},
                      "LANCA": {"use": "equip", "slot": "arma", "level": 26},
                      "ELMO": {"use": "equip", "slot": "cabeca", "level": 20},
                      "ELMO_PVP": {"use": "equip", "slot": "cabeca", "level": 20, "pvp": true},
                      "MACHADO": {"use": "equip", "slot": "machado", "level": 20, "ferramenta": "MACHADO"},
                      "RUNA": {"use": "pedraChance", "pedra": {"tipo": "gema", "chance": 1}},
                      "PEDRA": {"use": "pedraChance", "pedra": {"tipo": "equip", "chance": "0.25"}}}})");
        tabela(
            "game",
            R"({"craftAuxiliares": {"fatorPorDegrau": 0.5, "tabelas": {"Raro": {"Raro": 1}, "Incomum": {"Raro": 0.5}}}})");
    }
    // The piece being made is ESPADA, level 20, so a helper is judged against that slot and level.
    static Valor com(const char* auxiliares, double mult = 1) {
        return R::chances_aux("ESPADA", j(auxiliares), mult);
    }
    static void soma_um(const Valor& chances) {
        double soma = 0;
        for (const auto& [r, p] : chances.itens()) soma += p.real();
        EXPECT_NEAR(soma, 1, 1e-9);
    }
};

}  // namespace

TEST_F(Forja, OtherPiecesMoveChanceToTheRareOnes) {
    const Valor r = com(R"([{"id": "ESPADA", "meta": {"rarity": "Raro"}}])");
    // Each helper counts for a third of its table, even when it is thrown in alone: Raro gains 1/3
    // and Comum loses the same, while "normal" keeps the odds without helpers.
    EXPECT_NEAR(r["chances"]["Raro"].real(), 0.1 + 1 / 3.0, 1e-9);
    EXPECT_NEAR(r["chances"]["Comum"].real(), 0.7 - 1 / 3.0, 1e-9);
    EXPECT_NEAR(r["normal"]["Comum"].real(), 0.7, 1e-9);
    soma_um(r["chances"]);
    // Three steps below weighs an eighth; a table that gives only half of it takes no more away.
    const Valor faca = com(R"([{"id": "FACA", "meta": {"rarity": "Incomum"}}, {"id": "PEDRA"}])", 2);
    EXPECT_EQ(faca["n"].real(), 2);
    EXPECT_EQ(faca["rar"], Valor("Incomum+Pedra 25%"));
    // The multiplier 2 doubles the base 0.1 to 0.2 and the helper's share too: 0.5 from the table,
    // times 1/8, times 2, over 3 is about 0.042.
    EXPECT_NEAR(faca["chances"]["Raro"].real(), 0.2 + 0.25 / 3 / 2, 1e-9);
    // The stone adds its full 0.25, neither doubled nor cut to a third, and its chance may be
    // stored as text.
    EXPECT_NEAR(faca["chances"]["Heroico"].real(), 0.25, 1e-9);
    soma_um(faca["chances"]);
}

TEST_F(Forja, NotEverythingServes) {
    // A piece with no rarity in its meta counts as Comum, which is why a bare ESPADA is refused.
    // MACHADO is equipment too, but being a tool rules it out both as helper and, further down, as
    // the piece being made.
    const std::pair<const char*, const char*> casos[] = {
        {"[]", "Use de 1 a 3 itens auxiliares (ou nenhum)."},
        {R"([{"id": "ELMO"}])", "O auxiliar precisa ser da mesma categoria: para arma só arma."},
        {R"([{"id": "LANCA"}])", "Item auxiliar acima do nível do equipamento não vale."},
        {R"([{"id": "ESPADA"}])", "Itens Comum não têm bônus de craft."},
        {R"([{"id": "MACHADO"}])",
         "Só equipamentos (ou a Pedra de Equipamento Heroico) servem como auxiliares."},
    };
    for (const auto& [aux, erro] : casos) EXPECT_EQ(com(aux)["erro"], Valor(erro));
    // Only the stone of type "equip" helps; one for gems gives an error.
    EXPECT_TRUE(com(R"([{"id": "RUNA"}])").tem("erro"));
    EXPECT_EQ(R::chances_aux("MACHADO", j(R"([{"id": "ESPADA"}])"), 1)["erro"],
              Valor("Ferramenta não usa itens auxiliares."));
}

TEST_F(Forja, OneDrawFromTheRarestDown) {
    const Valor chances = j(R"({"Heroico": 0.1, "Raro": 0.3, "Comum": 0.6})");
    // The odds add up from the rarest: Heroico below 0.1, Raro below 0.4, Comum for the rest. A
    // draw of exactly 0.1 is already Raro, so each bound belongs to the next rarity.
    for (const auto& [x, nome] :
         {std::pair(0.09, "Heroico"), {0.1, "Raro"}, {0.39, "Raro"}, {0.41, "Comum"}}) {
        Acaso a({x});
        EXPECT_EQ(R::sortear_chances(chances, a), nome) << x;
        // One random number must settle the whole choice, however many rarities are passed over.
        EXPECT_EQ(a.sorteios(), 1u);
    }
}

TEST_F(Forja, VendorsAndBossesGiveNothingMadeForFightsBetweenPlayers) {
    EXPECT_EQ(R::equips_do_nivel(20), (std::vector<std::string>{"ESPADA", "ELMO"}));
    // The second argument names slots to leave out, not slots to keep. ELMO_PVP and the tool
    // MACHADO are missing from both answers although their level fits.
    EXPECT_EQ(R::equips_do_nivel(20, lista({"arma"})), std::vector<std::string>{"ELMO"});
}

TEST_F(Forja, ADrawnLineMayBeLikeThePiecesOwn) {
    tabela("game", R"({"atributos": {"vida": {"v1": 0.1, "v60": 0.1}, "aparar": {"v1": 0.1, "v60": 0.1}},
        "atributosItem": {"conjunto": {"arma": {"pve": "vida"}}, "porRaridade": {"Raro": 2},
                          "pools": {"armaFisica": {"vida": 9, "aparar": 1}}}})");
    // Raro grants two drawn lines. The pool holds only vida and aparar, and a drawn line is not
    // drawn again, so both come out. The line marked conj is added after them and may repeat vida,
    // because it does not count as drawn.
    Acaso primeira({0});
    std::vector<std::string> linhas;
    for (const Valor& l : R::garantir_attrs("ESPADA", j(R"({"rarity": "Raro"})"), primeira)["attrs"].elementos())
        linhas.push_back((l["conj"].logico() ? "own " : "") + l["k"].texto());
    EXPECT_EQ(linhas, (std::vector<std::string>{"vida", "aparar", "own vida"}));
}
