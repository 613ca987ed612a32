// Town life: the bank, the priest, the healer, totems, and the frame that all counters share.
#include <gtest/gtest.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "testes/casa/elenco.h"

namespace {

// A pointer to the parser itself, so J(...) costs nothing beyond json_ou_nulo.
constexpr Valor (*J)(std::string_view) = json_ou_nulo;

// Builds a small town in which the prices and limits are known, then lets Lia ask at its counters.
// The tests also reach her character and state on the server through cx, to prepare a situation or
// to see what a request really did.
class Balcoes : public Elenco {
  protected:
    void SetUp() override {
        // Works on clones and hands them over with trocar, so the tables in use are not altered
        // halfway. The items are merged, which keeps others such as ITM_ESPADA_v01, while shops is
        // replaced whole.
        const Valor itens = dados().obter("items").clonar(), game = dados().obter("game").clonar();
        itens["items"].fundir(
            J(R"({"FLOR": {"name": "Flor", "stack": 9}, "ITM_MAT_C06_v01": {"name": "Cristal", "stack": 9},
            "ITM_GEMA_LAPIDADA_v01": {"name": "Runa", "stack": 9}, "SELA": {"name": "Sela", "price": 30}})"));
        itens.por(
            "shops",
            J(R"({"banco": {"bank": true}, "bau": {"bauKey": "houseChest"}, "guilda": {"bauKey": "guildChest"},
            "padre": {"bencao": true}, "cura": {"heal": true}, "mago": {"encantar": true, "lapidar": true},
            "capitais": {"teleporte": true}, "cocheira": {"montaria": true}, "cais": {"reparoNaval": true}, "permuta": {"troca": true}})"));
        // A service names the flag its shop must carry: curar needs heal, consertar needs
        // montaria. The bank numbers do not fit evenly, as 4 slots plus 2 would pass the maximum
        // of 5.
        game.fundir(J(
            R"({"bank": {"slots": 4, "max": 5, "compra": {"primeiro": 7}, "expandSlots": 2, "expandCost": [50]},
            "bencaoPadre": {"duracaoMin": 60, "precos": {"forca": 30, "producao": 20}},
            "pergaminhosBuff": {"valor": 0.1, "forca": {"nome": "Pergaminho da Força", "stats": ["atq"]},
                                "producao": {"nome": "Pergaminho do Ofício", "xpProf": true}},
            "teleporteRegioes": {"preco": 10, "tilesPorOuro": 12, "max": 150},
            "vehicles": [{"id": "burro", "name": "Burro", "item": "X", "obter": "missao"}, {"id": "egua", "item": "SELA"},
                         {"id": "boi", "item": "SELA", "level": 9}, {"id": "nada"}],
            "servicosNpc": {"curar": {"loja": "heal", "min": 2, "porPonto": 1}, "teleporte": {"loja": "teleporte"},
                "encantar": {"loja": "encantar", "materiais": {"FLOR": 5}}, "consertar": {"loja": "montaria"},
                "reparo": {"loja": "reparoNaval"}},
            "trocaMateriais": {"pares": [{"zavivu": "FLOR", "rerez": "ITM_MAT_C06_v01"}]}})"));
        dados().trocar("items", itens), dados().trocar("game", game);
        // Positions are in tiles. The two totems differ only in y, by 1200, which makes the price
        // of the journey easy to work out.
        dados().trocar("cities", J(R"({"teleportadores": {"pos": {"norte": [10, 10], "sul": [10, 1210]}}})"));
        dados().trocar(
            "classes",
            J(R"({"classes": [{"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
            "attributes": {"hp1": 100, "hp60": 100, "mana1": 50, "mana60": 50, "atq1": 10, "atq60": 10}}]}]})"));
        const Valor s = dados().obter("servidor").clonar();
        // Lets requests through without walking Lia to each NPC. The totem keeps its own check of
        // distance, as tpSalvar shows below.
        s["seguranca"].por("npcPerto", dic({{"ativo", false}}));
        s.por("combate", J(R"({"servicos": {"curar": {"cura": {"vida": 1, "mana": 1}},
                                            "encantar": {"buffs": [{"stat": "atq", "valor": 0.15}], "segundos": 30}}})"));
        dados().trocar("servidor", s);
        abrir();
        // A fatal failure inside nascer would only leave nascer; this stops SetUp as well, before
        // cx is taken from a hero who is not there.
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        cx = conexao(lia);
        cx->ch.fundir(J(R"({"currency": {"bronze": 500}, "bank": 0})"));
        // Tile 10, 12 at 32 units a tile: two tiles from the norte totem, so she starts in that
        // region.
        cx->estado<PosicaoSalva>().mundo = {10 * 32 + 16, 12 * 32};
    }
    Valor pedir(const char* tipo, const char* loja, const char* resto) {
        const Valor d = J(resto);
        d.por("loja", loja);
        return lia.pedir(std::string("npc:") + tipo, d);
    }
    std::string nega(const char* tipo, const char* loja, const char* resto) {
        return pedir(tipo, loja, resto)["erro"].texto();
    }
    double ouro() { return RegrasItens::bronze(cx->ch); }

    Heroi lia;
    Conexao::Ref cx;
};

}  // namespace

TEST_F(Balcoes, TheBankKeepsMoneyAndThings) {
    // The fraction is cut off: 100 leaves the pocket, not 100.9. Then 40, sent as text, comes
    // back, which leaves 440 in the pocket and 60 in the bank.
    EXPECT_EQ(pedir("dinheiro", "banco", R"({"acao": "depositar", "valor": 100.9})")["banco"].real(), 100);
    EXPECT_EQ(pedir("dinheiro", "banco", R"({"acao": "sacar", "valor": "40"})")["bolso"].real(), 440);
    cx->ch.por(
        "inventory",
        J(R"([{"id": "FLOR", "qty": 7}, {"id": "ITM_ESPADA_v01", "meta": {"mel": 3}}, {"id": "ITM_PACOTE_v01"}])"));
    // The sword goes in first and takes bank slot 0 with its meta; the flowers follow into slot 1.
    // Taking from the bag leaves the other indexes as they were, so the flowers are still at 0 and
    // the package at 2.
    ASSERT_EQ(pedir("cofre", "banco", R"({"acao": "guardar", "i": 1})")["id"], Valor("ITM_ESPADA_v01"));
    EXPECT_EQ(cx->ch["bankItems"][0]["meta"]["mel"].real(), 3);
    ASSERT_EQ(pedir("cofre", "banco", R"({"acao": "guardar", "i": 0})")["qtd"].real(), 7);
    ASSERT_TRUE(pedir("cofre", "banco", R"({"acao": "mover", "de": 0, "para": 3})")["ok"].logico());
    ASSERT_EQ(pedir("cofre", "banco", R"({"acao": "retirar", "j": 3})")["id"], Valor("ITM_ESPADA_v01"));
    EXPECT_EQ(pedir("cofreEspaco", "banco", "{}")["espacos"].real(), 5);

    // A clone, because cx->ch is changed in place and would otherwise be compared with itself.
    const Valor antes = cx->ch.clonar();
    // The cases build on the steps above. 0.5 is cut to 0 and so is no amount, and 61 is one more
    // than the bank holds. An index of 1e18 or -1 reads as an empty slot, not as one wrapped into
    // range. Slot 4 exists since the expansion, but nothing lies in it.
    const struct {
        const char *tipo, *loja, *resto, *erro;
    } casos[] = {
        {"dinheiro", "banco", R"({"acao": "depositar", "valor": 0.5})", "Quantidade inválida."},
        {"dinheiro", "banco", R"({"acao": "depositar", "valor": -9})", "Quantidade inválida."},
        {"dinheiro", "banco", R"({"acao": "sacar", "valor": "abc"})", "Quantidade inválida."},
        {"dinheiro", "banco", R"({"acao": "depositar", "valor": 9999})", "Você não tem esse dinheiro."},
        {"dinheiro", "banco", R"({"acao": "sacar", "valor": 61})", "O banco não tem esse dinheiro seu."},
        {"dinheiro", "banco", R"({"acao": "roubar", "valor": 1})", "Ação inválida."},
        {"dinheiro", "padre", R"({"acao": "sacar", "valor": 1})", "Esse NPC não faz isso."},
        {"dinheiro", "nada", R"({"acao": "sacar", "valor": 1})", "NPC desconhecido."},
        {"cofre", "banco", R"({"acao": "guardar", "i": 2})", "Pacote de entrega não pode ser guardado."},
        {"cofre", "banco", R"({"acao": "guardar", "i": 1e18})", "Espaço vazio."},
        {"cofre", "banco", R"({"acao": "guardar", "i": -1})", "Espaço vazio."},
        {"cofre", "banco", R"({"acao": "retirar", "j": 4})", "Espaço vazio."},
        {"cofre", "banco", R"({"acao": "mover", "de": 9, "para": 0})", "Espaço inválido."},
        {"cofre", "guilda", R"({"acao": "retirar", "j": 0})", "Esse cofre ainda não está no servidor."},
        {"cofreEspaco", "banco", "{}", "O cofre já está no máximo (5 espaços)."}};
    for (const auto& [tipo, loja, resto, erro] : casos) EXPECT_EQ(nega(tipo, loja, resto), erro) << resto;
    for (const char* parte : {"inventory", "bankItems", "currency", "bank"})
        EXPECT_EQ(cx->ch[parte], antes[parte]) << parte;
}

TEST_F(Balcoes, OneBlessingAtATime) {
    EXPECT_EQ(nega("bencao", "padre", R"({"perg": "tocha"})"), "Bênção desconhecida.");
    ASSERT_EQ(pedir("bencao", "padre", R"({"perg": "forca"})")["pago"].real(), 30);
    // Moves the clock on by 61 seconds. Of the 60 minutes, 58 and 59 seconds remain, and the
    // message rounds up to 59.
    JS::desloc = 61e3;
    EXPECT_EQ(nega("bencao", "padre", R"({"perg": "producao"})"),
              "Você já tem a Bênção da Força (faltam 59 min). Só uma bênção por vez.");
    // One second past the hour the first blessing is over, and the second takes its place in the
    // list. Paid in all: 30 + 20, so 450 of 500 is left.
    JS::desloc = 3601e3;
    ASSERT_TRUE(pedir("bencao", "padre", R"({"perg": "producao"})")["ok"].logico());
    EXPECT_EQ(ouro(), 450);
    ASSERT_EQ(cx->ch["buffsServidor"].tamanho(), 1u);
    EXPECT_EQ(cx->ch["buffsServidor"][0]["bonus"], Valor("xpProf"));
}

TEST_F(Balcoes, WhoIsPaidDoesItAndNobodyElse) {
    // Life is held by the server and handed out as const; the cast lets the test wound her without
    // a fight.
    auto& vida = const_cast<EstadoVida&>(servidor->vida->estado(cx));
    vida.hp = 40, vida.mana = 30;
    // 60 life and 20 mana are missing at 1 each, so 80 is paid. The valor of 1 in the request has
    // no say in it.
    const Valor r = pedir("pagar", "cura", R"({"servico": "curar", "valor": 1})");
    EXPECT_EQ(r["pago"].real(), 80) << "by what is missing, whatever his game says";
    EXPECT_EQ(r["hp"].real() + r["mana"].real(), 150) << escrever_json(r);
    EXPECT_EQ(vida.hp, 100);

    EXPECT_EQ(nega("pagar", "mago", R"({"servico": "encantar"})"), "Faltam 5 Flor.");
    // Exactly the materials for one enchantment and one cut stone. The second attempt at lapidar
    // therefore fails for want of a crystal.
    cx->ch.por("inventory", J(R"([{"id": "FLOR", "qty": 5}, {"id": "ITM_MAT_C06_v01", "qty": 1}])"));
    ASSERT_TRUE(pedir("pagar", "mago", R"({"servico": "encantar"})")["ok"].logico());
    EXPECT_EQ(cx->ch["buffsServidor"][0]["stat"], Valor("atq"));
    ASSERT_TRUE(pedir("lapidar", "mago", R"({"item": "ITM_MAT_C06_v01"})")["ok"].logico());
    EXPECT_EQ(RegrasItens::contar(cx->ch["inventory"], "ITM_GEMA_LAPIDADA_v01"), 1);
    EXPECT_EQ(nega("lapidar", "mago", R"({"item": "ITM_MAT_C06_v01"})"), "Faltam 1 Cristal.");
    EXPECT_EQ(nega("lapidar", "mago", R"({"item": "FLOR"})"), "Isso não se lapida.");

    cx->ch.fundir(J(
        R"({"vehicleWear": 0.93, "ship": {"hp": 3, "maxHp": 90, "canhoes": 0, "maxCanhoes": 2, "leme": 5}})"));
    EXPECT_EQ(pedir("pagar", "cocheira", R"({"servico": "consertar"})")["pago"].real(), 1);
    EXPECT_EQ(nega("pagar", "cocheira", R"({"servico": "consertar"})"), "Seu veículo já está inteiro.");
    // The repair covers more than the hull: leme goes from 5 to 100 although the ship states no
    // maximum for it.
    EXPECT_EQ(pedir("pagar", "cais", R"({"servico": "reparo"})")["ship"]["hp"].real(), 90);
    EXPECT_EQ(cx->ch["ship"]["leme"].real(), 100);

    // Being listed in vehicles is not enough: nada has neither an item nor another way to get it
    // and counts as unknown. The others are stopped by origin or level, and egua by being owned
    // already once it is bought.
    EXPECT_EQ(nega("montaria", "cocheira", R"({"veiculo": "nada"})"), "Montaria desconhecida.");
    EXPECT_EQ(nega("montaria", "cocheira", R"({"veiculo": "burro"})"), "Burro: só vem de missão.");
    EXPECT_EQ(nega("montaria", "cocheira", R"({"veiculo": "boi"})"), "Precisa do nível 9.");
    ASSERT_EQ(pedir("montaria", "cocheira", R"({"veiculo": "egua"})")["out"], Valor("SELA"));
    EXPECT_EQ(nega("montaria", "cocheira", R"({"veiculo": "egua"})"),
              "Você já tem (está na sua janela de Veículos).");

    cx->ch.por("inventory", J(R"([{"id": "FLOR", "qty": 7}])"));
    EXPECT_EQ(pedir("trocar", "permuta", R"({"par": 0, "dir": "ak", "n": -3})")["qtd"].real(), 1);
    EXPECT_EQ(pedir("trocar", "permuta", R"({"par": 0, "dir": "ak", "n": "todos"})")["qtd"].real(), 6);
    EXPECT_EQ(nega("trocar", "permuta", R"({"par": 0, "dir": "ak", "n": 1})"), "Você não tem Flor.");
    EXPECT_EQ(nega("trocar", "permuta", R"({"par": 0.5, "dir": "ak"})"), "Troca desconhecida.");

    vida.morto = true;
    EXPECT_EQ(nega("pagar", "cura", R"({"servico": "curar"})"), "Você está caído.");
}

TEST_F(Balcoes, ATotemCarriesWhoIsFree) {
    const struct {
        const char *muda, *erro;
    } casos[] = {
        {R"({"inventory": [{"id": "ITM_PACOTE_v01"}]})",
         "Teleporte bloqueado: você está carregando um pacote."},
        {R"({"vehicleCargo": [{"id": "ITM_PACOTE_v01"}]})",
         "Teleporte bloqueado: há pacote na carga do seu transporte."},
        {R"({"shipHold": [{"id": "ITM_PACOTE_v01"}]})", "Teleporte bloqueado: há pacote no porão do navio."},
        {R"({"vehicle": "burro"})", "Teleporte bloqueado: desça do transporte antes de viajar."},
        {R"({"jailedUntil": 1e15})", "Preso: sem teleporte até o fim da pena."},
        {R"({"currency": {"bronze": 109}})", "Dinheiro insuficiente."}};
    // Each obstacle is merged into a free Lia and removed again, so that one refusal cannot hide
    // another. The last has 109 bronze, one less than the fare of 110.
    for (const auto& [muda, erro] : casos) {
        const Valor antes = cx->ch.clonar();
        cx->ch.fundir(J(muda));
        EXPECT_EQ(nega("teleRegiao", "", R"({"regiao": "sul"})"), erro);
        cx->ch = antes;
    }
    cx->estado<PosicaoSalva>().em_evento = true;
    EXPECT_EQ(nega("teleRegiao", "", R"({"regiao": "sul"})"),
              "Da Arena não se foge: no fim do evento você volta para onde estava.");
    cx->estado<PosicaoSalva>().em_evento = false;
    EXPECT_EQ(nega("teleRegiao", "", R"({"regiao": "oeste"})"), "Destino desconhecido.");
    EXPECT_EQ(nega("teleRegiao", "", R"({"regiao": "norte"})"), "Você já está nessa região.");
    // Here distance does count: she stands by norte and cannot save sul from afar.
    EXPECT_EQ(nega("tpSalvar", "", R"({"regiao": "sul"})"), "Chegue perto do Teleportador para viajar.")
        << "only the one where she stands";
    ASSERT_TRUE(pedir("tpSalvar", "", R"({"regiao": "norte"})")["ok"].logico());
    EXPECT_EQ(cx->ch["tpSalvo"], Valor("norte"));

    const Posicao antes = pos(lia);
    const Valor r = pedir("teleRegiao", "", R"({"regiao": "sul"})");
    EXPECT_EQ(r["pago"].real(), 110) << "10, and one for each 12 of 1200 tiles";
    EXPECT_EQ(ouro(), 390);
    // She is there: what her game still says of the place before comes too late.
    const auto ir = [&](double x, double y) {
        // A pos message brings no answer of its own. The ping after it is answered in turn, so the
        // position is read once the server has dealt with the move.
        lia.rede.mandar("pos", dic({{"mapa", "mundo"}, {"x", x}, {"y", y}}));
        lia.pedir("ping");
        return Vec2(pos(lia));
    };
    const Vec2 la(r["x"].real(), r["y"].real());
    // The old place is 1200 tiles away. It is ignored and not logged as a jump, since an honest
    // game may have sent it before it heard of the journey.
    EXPECT_EQ(ir(antes.x, antes.y), la);
    EXPECT_EQ(ir(la.x + 40, la.y), la + Vec2(40, 0)) << "her game knows a better place beside the totem";
    EXPECT_EQ(registros("seguranca:salto"), 0);
    cx->estado<PosicaoSalva>().mundo = la;  // the map of this test ends before it
    EXPECT_EQ(nega("teleRegiao", "", R"({"regiao": "sul"})"), "Você já está nessa região.");
    // The buff makes the fare 0; without it the way back would cost 110 again.
    cx->ch.por("buffsServidor", J(R"([{"bonus": "teleLivre", "value": 1, "until": 1e15}])"));
    EXPECT_EQ(pedir("teleRegiao", "", R"({"regiao": "norte"})")["pago"].real(), 0);
    EXPECT_EQ(nega("pagar", "capitais", R"({"servico": "teleporte", "regiao": "porto"})"),
              "Escolha uma capital de destino.");
}
