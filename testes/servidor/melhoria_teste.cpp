// Pieces are improved, reforged, fused, set with runes and enchanted.
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/contas/personagens.h"
#include "testes/servidor/no_balcao.h"

namespace {

constexpr Valor (*J)(std::string_view) = json_ou_nulo;

// The piece under work is the sword that Lia wears. A test writes its details with vestir(), sends
// a request to a shop and reads them back with vestida(), while acaso() fixes the draw where
// chance decides.
class MelhoriaTeste : public NoBalcao {
  protected:
    void SetUp() override {
        // Each shop offers its own services, so a request can reach one that does not do the work.
        // The ranks end at Heroico, beyond which nothing can be fused.
        dados().trocar("items", J(R"({
            "raridade": {"ordem": ["Comum", "Raro", "Heroico"]},
            "items": {
              "ESPADA": {"name": "Espada", "use": "equip", "slot": "arma", "level": 60}, "MACHADO": {"use": "equip", "slot": "arma"},
              "PICARETA": {"use": "equip", "slot": "picareta", "ferramenta": "PICARETA"}, "SOPA": {"name": "Sopa", "stack": 5},
              "AMOLAR": {"name": "Pedra de Amolar", "stack": 99}, "PROTETORA": {"name": "Pedra Protetora", "stack": 99},
              "PERFEITA": {"name": "Pedra Perfeita", "stack": 99}, "BARRA": {"name": "Barra", "stack": 99},
              "FORCA": {"gema": {"k": "forca", "v": 0.1}, "stack": 1}, "VIDA": {"gema": {"k": "vida", "v": 0.1}, "stack": 1},
              "PALAVRA": {"encant": {"stats": {}}, "stack": 9}},
            "shops": {"ferreiro": {"melhoria": true, "fusao": true}, "joalheiro": {"gemas": true}, "encantadora": {"encantamentos": true}}})"));
        // A clone is changed and then put in place, so the table that others may hold is left
        // alone.
        const Valor game = dados().obter("game").clonar();
        // The place in chances is the step the piece stands on: the third number, 0.5, is for
        // going from +2 to +3. The list ends after +7, and a step beyond it has no chance without
        // the perfect stone.
        game.fundir(J(R"({"inventory": {"slots": 6},
            "melhoria": {"max": 20, "marcos": [5, 10, 15], "chances": [1, 1, 0.5, 0, 0, 0, 0, 0.5],
                         "pedras": {"arma": "AMOLAR", "naoRegredir": "PROTETORA"}, "pedrasChance": {"perfeita": "PERFEITA"}},
            "atributosItem": {"pools": {"armaFisica": {"forca": 1, "vida": 1, "sorte": 1}}, "porRaridade": {"Raro": 2, "Heroico": 2},
                              "conjunto": {"arma": {"pve": "vida"}}, "reforjar": {"barras": {"1": "BARRA"}, "qtdBarras": 4, "custoOuro": {"custoMax": 30}}},
            "gemas": {"encaixes": {"Raro": 1, "Heroico": 3}}, "fusao": {"quantidades": {"Comum": 2, "Raro": 2, "Heroico": 2}}})"));
        dados().trocar("game", game);
        chegar(R"({"currency": {"bronze": 100}, "equipment": {"arma": "ESPADA"}, "equipMeta": {}})");
    }
    void vestir(const char* meta) { cx->ch["equipMeta"].por("arma", J(meta)); }
    // What it gives back is the worn piece's own data, so a change through it changes the piece.
    Valor vestida() { return cx->ch["equipMeta"]["arma"]; }
    std::string erro(const char* tipo, const char* loja, const std::string& json) {
        return pedir(tipo, loja, json)["erro"].texto();
    }
};

}  // namespace

TEST_F(MelhoriaTeste, OneMoreStepOrBackToTheLastLandmark) {
    // A draw succeeds when it is below the chance: 0.49 takes +2 to +3, and 0.5 does not. A
    // failure falls to the last landmark at or below the step, so +7 goes to 5, +2 goes to 0 and
    // +5 stays. The protective stone holds +12 where it is. The perfect one lifts +19 to +20, and
    // neither of the other stones is spent.
    const struct {
        double de, sorteio;
        const char* pedras;
        double para;
        double amolar, protetora, perfeita;  // left of one each
    } casos[] = {
        {2, 0.49, "", 3, 0, 1, 1},
        {2, 0.5, "", 0, 0, 1, 1},
        {7, 0.9, "", 5, 0, 1, 1},
        {5, 0, "", 5, 0, 1, 1},  // no chance is written down for +6
        {12, 0.9, R"(, "naoRegredir": true)", 12, 0, 0, 1},
        {19, 0.9, R"(, "naoRegredir": true, "perfeita": true)", 20, 1, 1, 0},
    };
    for (const auto& c : casos) {
        // Bag and piece are made anew for each case, so what is left counts that case alone.
        bolsa(R"([{"id": "AMOLAR", "qty": 1}, {"id": "PROTETORA", "qty": 1}, {"id": "PERFEITA", "qty": 1}])");
        vestir("{}");
        vestida().por("mel", c.de);
        acaso({c.sorteio});
        const Valor r =
            pedir("npc:melhorar", "ferreiro", std::string(R"({"ref": "eq:arma")") + c.pedras + "}");
        ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
        EXPECT_EQ(vestida()["mel"].real(), c.para) << escrever_json(r);
        EXPECT_EQ(r["voltou"].logico(), c.para < c.de);
        EXPECT_EQ(r["evento"].eh_dic(), c.para > c.de) << "only what succeeds counts";
        EXPECT_EQ(tem("AMOLAR"), c.amolar);
        EXPECT_EQ(tem("PROTETORA"), c.protetora);
        EXPECT_EQ(tem("PERFEITA"), c.perfeita);
    }
    // The piece is still at +20 from the last case, and the first refusal needs that. Only
    // afterwards are its details cleared.
    bolsa(
        R"([{"id": "AMOLAR", "qty": 1}, {"id": "PICARETA", "qty": 1}, {"id": "MACHADO", "qty": 1, "meta": {"travadoLoja": true}}])");
    EXPECT_EQ(erro("npc:melhorar", "ferreiro", R"({"ref": "eq:arma", "perfeita": true})"),
              "Esse item já está no máximo (+20).");
    vestir("{}");
    EXPECT_EQ(erro("npc:melhorar", "ferreiro", R"({"ref": "eq:arma", "naoRegredir": true})"),
              "Você não tem Pedra Protetora.");
    EXPECT_EQ(tem("AMOLAR"), 1) << "a refusal costs nothing";
    // The pickaxe can be worn too, but it is a tool, and so it is refused.
    EXPECT_EQ(erro("npc:melhorar", "ferreiro", R"({"ref": "inv:1"})"),
              "Esse item não pode ser melhorado (só arma, armadura e acessório).");
    EXPECT_TRUE(
        erro("npc:melhorar", "ferreiro", R"({"ref": "inv:2"})").starts_with("Este item foi comprado"));
    EXPECT_EQ(erro("npc:melhorar", "joalheiro", R"({"ref": "eq:arma"})"), "Esse NPC não faz isso.");
    // The bag ends at slot 2. A slot past it, a negative one, a number with a letter behind it, a
    // missing prefix and values that are not text are all answered alike.
    for (const char* ref :
         {R"("inv:3")", R"("inv:-1")", R"("inv:1x")", R"("arma")", "7", "null", R"(["eq:arma"])"})
        EXPECT_EQ(erro("npc:melhorar", "ferreiro", std::string(R"({"ref": )") + ref + "}"),
                  "Item não encontrado.")
            << ref;
}

TEST_F(MelhoriaTeste, ALineIsDrawnAnewAndNeverOneThatThePieceHas) {
    bolsa(R"([{"id": "BARRA", "qty": 5}])");
    // The pool has three kinds. The line drawn anew loses forca, and vida is on the other line
    // already, so sorte is the only one left and the result is certain.
    vestir(
        R"({"rarity": "Raro", "attrs": [{"k": "forca", "v": 0.1}, {"k": "vida", "v": 0.1, "conj": true}]})");
    acaso({0});
    const Valor r = pedir("npc:reforjar", "ferreiro", R"({"ref": "eq:arma", "idx": 0})");
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    EXPECT_EQ(r["antes"]["k"], Valor("forca"));
    EXPECT_EQ(vestida()["attrs"][0]["k"], Valor("sorte"));
    EXPECT_EQ(vestida()["attrs"].tamanho(), 2);
    // Four of the 5 bars and 30 of the 100 bronze are spent.
    EXPECT_EQ(tem("BARRA"), 1);
    EXPECT_EQ(cx->ch["currency"]["bronze"].real(), 70);
    for (const char* idx : {"1", "2", "-1", "0.5", R"("0")", "null"})
        EXPECT_EQ(erro("npc:reforjar", "ferreiro", std::string(R"({"ref": "eq:arma", "idx": )") + idx + "}"),
                  "Essa linha não pode ser reforjada.")
            << idx;
    // Four bars are needed and one is left.
    EXPECT_EQ(erro("npc:reforjar", "ferreiro", R"({"ref": "eq:arma", "idx": 0})"), "Faltam 3 Barra.");
}

TEST_F(MelhoriaTeste, AnOldPieceGetsItsLinesOnce) {
    vestir(R"({"rarity": "Raro"})");
    const Valor um = pedir("npc:revelar", "ferreiro", R"({"ref": "eq:arma"})");
    EXPECT_EQ(um["attrs"].tamanho(), 3) << "two and the fixed one: " << escrever_json(um);
    // Asked again, even at another shop, the piece shows the lines it got the first time, so
    // nobody can ask until better ones come.
    EXPECT_EQ(pedir("npc:revelar", "joalheiro", R"({"ref": "eq:arma"})")["attrs"], um["attrs"]);
    EXPECT_EQ(vestida()["attrs"], um["attrs"]);
}

TEST_F(MelhoriaTeste, EqualPiecesMeltIntoARarerOne) {
    // Slots 0 and 2 are the pair that fits. Slot 1 is empty, 3 has no rarity, 4 is another item,
    // and 5 is bound to the shop it came from.
    const char* DUAS =
        R"([{"id": "ESPADA", "qty": 1, "meta": {"rarity": "Raro", "mel": 3, "gemas": ["FORCA"], "attrs": []}}, null,
                           {"id": "ESPADA", "qty": 1, "meta": {"rarity": "Raro", "mel": 7, "attrs": []}},
                           {"id": "ESPADA", "qty": 1}, {"id": "MACHADO", "qty": 1, "meta": {"rarity": "Raro"}},
                           {"id": "ESPADA", "qty": 1, "meta": {"rarity": "Raro", "travadoLoja": true}}])";
    bolsa(DUAS);
    // A clone, because the inventory itself would change along with the bag and the comparison
    // below would then prove nothing.
    const Valor antes = cx->ch["inventory"].clonar();
    // A slot named twice counts once, and entries that are not usable slot numbers are dropped, so
    // the first two lists are left with a single piece.
    for (const auto& [slots, erro_] :
         {std::pair("[0, 0]", "Escolha os itens para fundir."),
          {R"([0, "2", null, 99, -1, 0.5])", "Escolha os itens para fundir."},
          {"7", "Escolha os itens para fundir."},
          {"[0, 1]", "Item não encontrado."},
          {"[0, 3]", "Os itens têm que ser iguais: o mesmo item e a mesma raridade."},
          {"[0, 4]", "Os itens têm que ser iguais: o mesmo item e a mesma raridade."}})
        EXPECT_EQ(erro("npc:fusao", "ferreiro", std::string(R"({"slots": )") + slots + "}"), erro_) << slots;
    EXPECT_TRUE(erro("npc:fusao", "ferreiro", R"({"slots": [0, 5]})").starts_with("Este item foi comprado"));
    EXPECT_EQ(cx->ch["inventory"], antes);

    // The second 2 is ignored. The new piece takes slot 0 and slot 2 is emptied. It is one rank
    // higher, keeps the better step of 3 and 7, and gets two lines of its own and the fixed one.
    // The rune is lost.
    const Valor r = pedir("npc:fusao", "ferreiro", R"({"slots": [0, 2, 2]})");
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    const Valor nova = cx->ch["inventory"][0];
    EXPECT_EQ(nova["meta"]["rarity"], Valor("Heroico"));
    EXPECT_EQ(nova["meta"]["mel"].real(), 7);
    EXPECT_EQ(nova["meta"]["attrs"].tamanho(), 3);
    EXPECT_TRUE(nova["meta"]["gemas"].nulo());
    EXPECT_TRUE(cx->ch["inventory"][2].nulo());

    bolsa(
        R"([{"id": "ESPADA", "qty": 1, "meta": {"rarity": "Heroico"}}, {"id": "ESPADA", "qty": 1, "meta": {"rarity": "Heroico"}}])");
    EXPECT_EQ(erro("npc:fusao", "ferreiro", R"({"slots": [0, 1]})"), "Itens Heroico não se fundem mais.");
}

TEST_F(MelhoriaTeste, RunesGoInAndComeOut) {
    bolsa(R"([{"id": "FORCA", "qty": 1}, {"id": "VIDA", "qty": 1}, {"id": "SOPA", "qty": 1}])");
    // A Heroico piece has three sockets, so index 2 is the last and 3 is refused.
    vestir(R"({"rarity": "Heroico", "attrs": []})");
    ASSERT_EQ(
        pedir("npc:engastar", "joalheiro", R"({"ref": "eq:arma", "gema": "FORCA", "idx": 1})")["evento"]["t"],
        Valor("gema"));
    EXPECT_EQ(vestida()["gemas"], J(R"([null, "FORCA", null])"));
    EXPECT_EQ(erro("npc:engastar", "joalheiro", R"({"ref": "eq:arma", "gema": "FORCA", "idx": 1})"),
              "Você não tem essa runa.");
    EXPECT_EQ(erro("npc:engastar", "joalheiro", R"({"ref": "eq:arma", "gema": "VIDA", "idx": 3})"),
              "Encaixe inválido.");
    EXPECT_EQ(erro("npc:engastar", "joalheiro", R"({"ref": "eq:arma", "gema": "SOPA", "idx": 0})"),
              "Isso não é uma runa.");
    // Socket 1 is taken already: VIDA goes in over FORCA, which does not return to the bag.
    ASSERT_TRUE(
        pedir("npc:engastar", "joalheiro", R"({"ref": "eq:arma", "gema": "VIDA", "idx": 1})")["ok"].logico());
    EXPECT_EQ(tem("FORCA"), 0) << "the old one is lost";

    bolsa(R"([{"id": "SOPA", "qty": 1}])");
    cx->ch["inventory"].redimensionar(6);
    // Five is a full stack of soup, so with six full slots no rune finds a place. The refusal must
    // leave the rune in the piece, or it would be gone from both.
    for (size_t i = 0; i < 6; ++i) cx->ch["inventory"].por(i, J(R"({"id": "SOPA", "qty": 5})"));
    EXPECT_EQ(erro("npc:desengastar", "joalheiro", R"({"ref": "eq:arma", "idx": 1})"), "Inventário cheio.");
    EXPECT_EQ(vestida()["gemas"][1], Valor("VIDA"));
    cx->ch["inventory"].por(size_t{0}, Valor());
    EXPECT_EQ(pedir("npc:desengastar", "joalheiro", R"({"ref": "eq:arma", "idx": 1})")["gema"],
              Valor("VIDA"));
    EXPECT_EQ(tem("VIDA"), 1);
    EXPECT_EQ(erro("npc:desengastar", "joalheiro", R"({"ref": "eq:arma", "idx": 1})"),
              "Não há runa nesse encaixe.");
}

TEST_F(MelhoriaTeste, OneEnchantmentAPieceAndItIsLostWhenItGoes) {
    bolsa(R"([{"id": "PALAVRA", "qty": 2}])");
    // The reference points at the enchantment itself, which cannot be worn.
    EXPECT_EQ(erro("npc:encantarItem", "encantadora", R"({"ref": "inv:0", "enc": "PALAVRA"})"),
              "Só equipamentos se encantam.");
    ASSERT_TRUE(
        pedir("npc:encantarItem", "encantadora", R"({"ref": "eq:arma", "enc": "PALAVRA"})")["ok"].logico());
    EXPECT_EQ(vestida()["encant"], Valor("PALAVRA"));
    EXPECT_EQ(tem("PALAVRA"), 1);
    // One of the two was spent on the piece, and taking it off destroys it: the bag still has one.
    EXPECT_TRUE(pedir("npc:desencantar", "encantadora", R"({"ref": "eq:arma"})")["destruido"].logico());
    EXPECT_EQ(tem("PALAVRA"), 1);
    EXPECT_EQ(erro("npc:desencantar", "encantadora", R"({"ref": "eq:arma"})"),
              "Esse item não tem encantamento.");
}

TEST_F(MelhoriaTeste, AChangedGameGainsNothingFromAfarOrByAskingTwice) {
    bolsa(R"([{"id": "AMOLAR", "qty": 1}])");
    vestir("{}");
    const Valor m = dic({{"loja", "ferreiro"}, {"ref", "eq:arma"}});
    int certas = 0, prontas = 0;
    // The three requests leave without waiting for one another, and there is one stone. What the
    // coroutine uses comes as parameters, because captures would die with the temporary lambda
    // while it is still suspended. The two counters are references to locals, so the test must
    // wait for all three answers before it goes on.
    for (int i = 0; i < 3; ++i)
        laco().iniciar([](Rede& rede, Valor pedido, int& certo, int& pronto) -> Tarefa<void> {
            certo += (co_await rede.pedir("npc:melhorar", pedido, PACIENCIA_S))["ok"].logico();
            ++pronto;
        }(lia.rede, m, certas, prontas));
    ASSERT_TRUE(ate([&] { return prontas == 3; }));
    // The step from +0 has chance 1, so the one request that gets the stone is sure to succeed,
    // and the others find none.
    EXPECT_EQ(certas, 1);
    EXPECT_EQ(vestida()["mel"].real(), 1);

    // From here on the shop asks for nearness. The position goes out before the request on the
    // same connection, so the server already knows that she is far away.
    const Valor de_perto = dados().obter("servidor").clonar();
    de_perto["seguranca"]["npcPerto"].por("ativo", true);
    dados().trocar("servidor", de_perto);
    lia.rede.mandar("pos", dic({{"mapa", "mundo"}, {"x", 100}, {"y", 100}}));
    EXPECT_EQ(erro("npc:melhorar", "ferreiro", R"({"ref": "eq:arma"})"), "Chegue perto do NPC para usar.");
}
