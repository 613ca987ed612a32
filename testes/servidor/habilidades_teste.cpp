// Which casts the server accepts, and what each lets a player's game claim.
#include <gmock/gmock.h>

#include <array>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "motor/valores/json.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/teste/modo_teste.h"
#include "testes/casa/elenco.h"

namespace {

// The one class that these tests know. Attributes are equal at level 1 and 60, so that life stays
// 1000 and mana 100, and a costPercent reads as mana points. Under vale an entry says what the
// skill, passive or talent entitles its owner to; a word there can name a field beside it, as
// quanto: cura points at the 0.3 of IMORTAL. The tests choose a tier 1 talent with verde: T10 and
// put passives on passBar. Many expected values below come straight from these numbers, so a
// change here moves them.
constexpr const char* CLASSES =
    R"({"classes": [{"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
    "attributes": {"hp1": 1000, "hp60": 1000, "mana1": 100, "mana60": 100, "atq1": 50, "atq60": 50, "mag1": 10,
                   "mag60": 10, "def1": 1, "def60": 1, "mdef1": 1, "mdef60": 1},
    "passives": [{"id": "IMORTAL", "efeito": {"tipo": "bkImortal", "cura": 0.3, "cdMs": 60000, "vale": {"licencas": [{"o": "salva", "quanto": "cura", "cada": "cdMs"}]}}},
                 {"id": "VEU", "efeito": {"tipo": "veuSombras", "reducao": 0.5, "vale": {"licencas": [{"o": "reduz", "quanto": "reducao"}]}}},
                 {"id": "PELE", "efeito": {"tipo": "vbEscamas", "reducao": 0.1, "vale": {"ampara": [{"de": "golpe", "parte": "reducao"}]}}},
                 {"id": "GEADA", "efeito": {"tipo": "escudoGelado", "frac": 0.2, "cadaMs": 60000, "vale": {"ampara": [{"de": "vida", "parte": "frac", "duraMs": "cadaMs"}]}}},
                 {"id": "JARDIM", "efeito": {"tipo": "drJardim", "vale": {"licencas": [{"o": "socorre"}]}}},
                 {"id": "DURA", "efeito": {"tipo": "componenteProibido", "causado": 0.2, "vale": {"licencas": [{"o": "bate", "quanto": "causado"}]}}},
                 {"id": "PRESA", "efeito": {"tipo": "presaFacil", "mult": 3, "cadaMs": 15000, "vale": {"licencas": [{"o": "carrega", "quanto": "mult", "cada": "cadaMs"}]}}},
                 {"id": "ALTA", "unlockLevel": 9, "efeito": {"tipo": "taticasSobrevivencia", "vale": {"ampara": [{"de": "vida", "parte": "barreiraFrac", "vezes": "barreiraN", "duraMs": "cadaMs"}], "licencas": [{"o": "salva", "quanto": "vida", "cada": "cadaMs"}]}}}],
    "skills": [
        {"id": "CORTE", "cooldownMs": 5000, "coefficient": 1, "base60": 10, "golpesHab": 2, "costPercent": 1},
        {"id": "CURTO", "cooldownMs": 2400, "costPercent": 1},
        {"id": "MARTELO", "cooldownMs": 5000, "coefficient": 40, "base60": 10, "golpesHab": 2, "costPercent": 1},
        {"id": "DUPLO", "cooldownMs": 5000, "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "tiroDuplo", "vale": {"licencas": [{"o": "duas"}]}}}]},
        {"id": "PRONTA", "cooldownMs": 5000, "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "recargaSeMatar", "vale": {"licencas": [{"o": "adianta"}]}}}]},
        {"id": "CARA", "cooldownMs": 1, "costPercent": 110},
        {"id": "CARISSIMA", "cooldownMs": 1, "costPercent": 120},
        {"id": "ALTA", "unlockLevel": 7},
        {"id": "CURA", "description": "Restaura {cura} de vida.", "targetType": "self", "costPercent": 1, "combatProfile": "elixirCura", "vale": {"golpes": 0, "ampara": [{"de": "cura", "parte": 1}]},
         "elixirCura": {"curaBase60": 200, "curaCoef": 1}},
        {"id": "MINA", "combatProfile": "svMina", "vale": {"dot": "queimadura", "acumulos": "queimaN", "dotMs": "queimaMs", "licencas": [{"o": "janela", "quanto": 10000}]}, "coefficient": 40, "costPercent": 1},
        {"id": "ROLA", "cooldownMs": 1, "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "svDeixaMina", "vale": {"licencas": [{"o": "abre", "quais": "svMina"}]}}}]},
        {"id": "CICLO", "cooldownMs": 1, "costPercent": 1, "combatProfile": "drCiclo", "vale": {"ampara": [{"de": "vida", "parte": "fimFrac", "duraMs": "ms"}], "licencas": [{"o": "salva", "quanto": "curaFrac", "cada": "ms", "mais": ["drCicloMais", "valor"]}, {"o": "empresta", "quanto": "ms", "quais": "cicloVida", "mais": ["drDuracaoMais", "ms"]}]}, "dr": {"ms": 10000, "curaFrac": 0.3},
         "pdfTalents": [{"tier": 1, "efeito": {"tipo": "drDuracaoMais", "ms": 3000}}]},
        {"id": "DESAFIO", "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "corrosaoEAmeaca", "ameacaMult": 3, "ameacaMs": 6000}}]},
        {"id": "ONDA", "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "energiaGelo", "congMs": 4000, "vale": {"licencas": [{"o": "deixa", "cada": "correntesMs", "quais": "correntesAte"}]}}}]},
        {"id": "BRADO", "cooldownMs": 1, "costPercent": 1, "combatProfile": "bkBrado", "vale": {"golpes": 0, "velocidade": 0.2, "duraMs": "impulsoMs", "outros": 0, "licencas": [{"o": "deixa", "quanto": "fraqN", "cada": "fraqMs", "quais": "fraqAte"}]}, "bk": {"fraqN": 2, "fraqMs": 6000}},
        {"id": "ALGEMA", "cooldownMs": 1, "costPercent": 1, "combatProfile": "bxGrilhoes", "vale": {"segura": [{"ms": "raizMs", "quantos": 1.2}], "licencas": [{"o": "deixa", "cada": "correntesMs", "quais": "correntesAte"}]}, "bx": {"raizMs": 4000},
         "pdfTalents": [{"tier": 1, "efeito": {"tipo": "bxRaizMais", "ms": 2000, "vale": {"segura": [{"ms": "ms", "quantos": 1.2}]}}}]},
        {"id": "PACTO", "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "bxMana", "frac": 0.4, "vale": {"licencas": [{"o": "mana", "quanto": "frac"}]}}}]},
        {"id": "REDOMA", "costPercent": 1, "combatProfile": "barreiraProtetora", "vale": {"ampara": [{"de": "vida", "parte": "pctPorAcumulo", "vezes": "acumulos", "duraMs": "duracaoMs"}]},
         "barreiraProt": {"acumulos": 2, "pctPorAcumulo": 0.125, "duracaoMs": 6000}},
        {"id": "GIRO", "costPercent": 1, "combatProfile": "bkRedemoinho", "vale": {"golpes": "golpes", "cadaMs": "tickMs"},
         "pdfTalents": [{"tier": 1, "efeito": {"tipo": "bkInabalavel", "reducao": 0.2, "vale": {"ampara": [{"de": "golpe", "parte": "reducao", "duraMs": 3000}]}}}]},
        {"id": "IRA", "costPercent": 1, "pdfTalents": [{"tier": 1, "efeito": {"tipo": "defesaEForcaAliados", "ms": 6000, "vale": {"licencas": [{"o": "empresta", "quanto": "ms", "quais": "forca"}, {"o": "empresta", "quanto": "ms", "quais": "defesa"}]}}}]},
        {"id": "BENCAO", "cooldownMs": 1, "costPercent": 1, "combatProfile": "drBencao", "vale": {"licencas": [{"o": "empresta", "quanto": "ms", "quais": "bencaoBosque", "mais": ["drDuracaoMais", "ms"]}, {"o": "fortalece", "quais": "bencaoBosque", "quanto": 22000, "cresce": true}]}, "dr": {"ms": 15000}},
        {"id": "FURIA", "cooldownMs": 1, "costPercent": 1, "combatProfile": "drFuria", "vale": {"dano": "danoPct", "duraMs": "ms", "licencas": [{"o": "empresta", "quanto": "ms", "quais": "furiaNatureza", "mais": ["drDuracaoMais", "ms"]}]}, "dr": {"ms": 12000}},
        {"id": "FUMACA", "cooldownMs": 1, "costPercent": 1, "combatProfile": "invisibilidade", "vale": {"golpes": 0, "licencas": [{"o": "some", "revela": true, "quanto": "baseMs"}]}, "baseMs": 4000},
        {"id": "FUGA", "cooldownMs": 1, "costPercent": 1, "vale": {"golpes": 0, "licencas": [{"o": "some", "quanto": 2000}]}},
        {"id": "GANCHO", "cooldownMs": 1, "costPercent": 1, "vale": {"licencas": [{"o": "atrai"}, {"o": "empresta", "quanto": 9000, "quais": "bencaoBosque"}]}},
        {"id": "REFRAO", "pdfTalents": [{"tier": 1, "efeito": {"tipo": "auraPeriodica", "ms": 8000, "cadaMs": 20000, "vale": {"licencas": [{"o": "empresta", "quanto": "ms", "cada": "cadaMs", "quais": "furia"}]}}}]},
        {"id": "SOME", "costPercent": 1, "combatProfile": "vbEsquiva", "vale": {"golpes": 0, "licencas": [{"o": "imune", "quanto": "imuneMs", "mais": ["vbImuneMais", "ms"]}]}, "vb": {"imuneMs": 2000}}]}]}]})";

// Fixture for the tests of casting, damage, protection and help. They mostly call the server's
// services directly with cx, Lia's connection, and go through lia where a message has to travel.
// Time is shifted by hand through JS::desloc, so a long wait costs nothing and its edges can be
// tested to the millisecond.
class HabilidadesTeste : public Elenco {
  protected:
    // The clock shift and the test mode live outside the fixture and would reach into the next
    // test.
    ~HabilidadesTeste() override {
        JS::desloc = 0;
        desligar_modo_teste();
    }
    void SetUp() override {
        // The table has to stand before the hero is born, who takes the class marked inicial from
        // it.
        dados().trocar("classes", json_ou_nulo(CLASSES));
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        cx = conexao(lia);
    }
    Valor usar(const char* id) { return servidor->habs->usar(cx, dic({{"id", id}})); }
    void esperar_ms(double ms) { JS::desloc += ms; }
    void cheia() { cx->estado<EstadoVida>().mana = 100; }
    // Asks max_golpe instead of writing a number down, so the tests follow a change of stats or
    // formula; the factor 0.9 keeps the hit under that ceiling.
    double pago_por(const char* id, double parte = 0.9) {  // a hit that this skill alone covers
        return RegrasHab::max_golpe(cx->ch, RegrasHab::skill(cx->ch, id), 8, status_vivo(cx)) * parte;
    }
    MobRef monstro_ao_lado() {
        // The monster is named by region and name, so the region is put in place first. It stands
        // 30 px beside him and has 500 life.
        dados().trocar("regions", json_ou_nulo(R"({"regions": [{"id": "campo", "levelMin": 1, "levelMax": 3,
        "monsters": [{"name": "Raiz", "level": 1, "hp": 500, "atq": 1, "category": "comum"}]}]})"));
        const auto& eu = *cx->estado<Presenca>().pos;
        return servidor->monstros->criar(dic({{"r", "campo"}, {"n", "Raiz"}}), {eu.x + 30, eu.y});
    }

    Heroi lia;
    Conexao::Ref cx;
};

}  // namespace

TEST_F(HabilidadesTeste, CastsAreJudgedByCooldownManaAndLevel) {
    struct Uso {
        // Counted from the entry before it in the same case, refused casts included.
        double depois_de_ms;
        const char* id;
        std::string motivo;  // "" accepted
    };
    // A cast may come early, but the time gained is remembered. CORTE waits 5000 ms: after one
    // cast, 1300 is refused and 1500 accepted. With casts at 0 and 2000, the one at 5600 is
    // refused although it comes 3600 after the second; 5900 passes. CURTO, 2400, may even arrive
    // twice at once, and is then refused at 1000 and accepted at 2000. tiroDuplo lets two casts
    // share one wait. PRONTA passes eight times in one moment, then at 210 but not at 590. Mana
    // may fall 10 short of the price, not 20.
    const struct {
        const char* nome;
        const char* talentos;
        std::vector<Uso> usos;
    } CASOS[] = {
        {"cooldown, less its tolerance",
         "{}",
         {{0, "CORTE", ""}, {1300, "CORTE", "recarga"}, {200, "CORTE", ""}}},
        {"each skill for itself", "{}", {{0, "CORTE", ""}, {0, "MARTELO", ""}}},
        {"a refused cast does not begin the wait anew",
         "{}",
         {{0, "CORTE", ""}, {1000, "CORTE", "recarga"}, {500, "CORTE", ""}}},
        {"twice in a row, then the wait since the first",
         R"({"DUPLO": {"verde": "T10"}})",
         {{0, "DUPLO", ""}, {100, "DUPLO", ""}, {100, "DUPLO", "recarga"}, {3900, "DUPLO", ""}}},
        {"twice in a row after each wait",
         R"({"DUPLO": {"verde": "T10"}})",
         {{0, "DUPLO", ""},
          {100, "DUPLO", ""},
          {5000, "DUPLO", ""},
          {100, "DUPLO", ""},
          {100, "DUPLO", "recarga"}}},
        {"what was cast while the line hung comes at once",
         "{}",
         {{0, "CURTO", ""}, {0, "CURTO", ""}, {1000, "CURTO", "recarga"}, {1000, "CURTO", ""}}},
        {"twice in a row, also when the line hung",
         R"({"DUPLO": {"verde": "T10"}})",
         {{0, "DUPLO", ""},
          {0, "DUPLO", ""},
          {2000, "DUPLO", ""},
          {0, "DUPLO", ""},
          {3600, "DUPLO", "recarga"},
          {300, "DUPLO", ""}}},
        {"what a slow line held back may come close to the next one, but not again and again",
         "{}",
         {{0, "CORTE", ""}, {2000, "CORTE", ""}, {3600, "CORTE", "recarga"}, {300, "CORTE", ""}}},
        {"ready sooner by a talent, but not all the time",
         R"({"PRONTA": {"verde": "T10"}})",
         {{0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {0, "PRONTA", ""},
          {190, "PRONTA", "recarga"},
          {20, "PRONTA", ""},
          {380, "PRONTA", "recarga"}}},
        {"a little short of mana is enough", "{}", {{0, "CARA", ""}}},
        {"far too short is not", "{}", {{0, "CARISSIMA", "mana insuficiente"}}},
        {"too high", "{}", {{0, "ALTA", "libera no nível 7"}}},
        {"somebody else's", "{}", {{0, "BOLA", "habilidade que não é da sua especialização"}}},
    };
    for (const auto& c : CASOS) {
        // A minute apart and with full mana, cases that follow each other share neither a cooldown
        // nor an empty pool.
        esperar_ms(60000);
        cheia();
        cx->ch.por("talents", json_ou_nulo(c.talentos));
        for (const Uso& u : c.usos) {
            esperar_ms(u.depois_de_ms);
            const Valor r = usar(u.id);
            EXPECT_EQ(r["motivo"].texto(), u.motivo) << c.nome << ": " << escrever_json(r);
            EXPECT_EQ(r["ok"].logico(), u.motivo.empty()) << c.nome;
        }
    }
    // A refusal also reaches the hero's game as a message of its own; the last one was for BOLA.
    EXPECT_EQ(lia.ouvir("hab:recusa")["id"].vista(), "BOLA");
    servidor->vida->morrer(cx, "um teste");
    // After a minute CORTE is ready again, which leaves his being down as the reason to refuse.
    esperar_ms(60000);
    EXPECT_EQ(usar("CORTE")["motivo"].vista(), "você está caído");
}

// He may arrange his bar even in a fight, but a changed game does not cast all that his class can do.
TEST_F(HabilidadesTeste, ABarHoldsFiveSkills) {
    constexpr std::array TODAS{"CORTE",  "MARTELO", "GIRO", "DESAFIO", "PACTO",
                               "REDOMA", "MINA",    "SOME", "CURA",    "DUPLO"};
    // Casts sixty times in rotation through the first quantas skills and counts refusals for the
    // bar alone, since a cooldown may refuse as well. Each round begins with the longer wait: with
    // five skills the same one returns after 5000 + 4 * 1000 = 9000 ms.
    const auto recusadas = [&](size_t quantas, double pausa_ms) {
        int nao = 0;
        for (size_t i = 0; i < 60; ++i) {
            cheia();
            esperar_ms(i % quantas == 0 ? 5000 + pausa_ms : 1000);
            nao += usar(TODAS[i % quantas])["motivo"].vista() == "não está na sua barra";
        }
        return nao;
    };
    EXPECT_EQ(recusadas(5, 0), 0);
    EXPECT_EQ(recusadas(10, 40000), 0) << "one set before each fight, another one in it";
    // The same ten skills passed when each round began with a break of 45 s; with 5 s, more than a
    // third of the casts must fail.
    EXPECT_GT(recusadas(10, 0), 20);
}

// The player's game walks him there; a changed one would rather go on fighting where he fell.
TEST_F(HabilidadesTeste, WhoFellWakesInTheTown) {
    // Where the fallen wake, in pixels: tile 10, 20 at 32 px each. From (9000, 9000) that is some
    // 12000 px away, so a distance above 9000 means that he has not moved.
    constexpr double VILA_X = 10 * 32, VILA_Y = 20 * 32;
    const auto longe = [&] {
        const auto& pos = *cx->estado<Presenca>().pos;
        return std::hypot(pos.x - VILA_X, pos.y - VILA_Y);
    };
    servidor->mundo->posicao(cx, dic({{"x", 9000}, {"y", 9000}}));
    servidor->vida->pedir_renascer(cx, {});  // alive he stays where he is
    EXPECT_GT(longe(), 9000);
    servidor->vida->morrer(cx, "um teste");
    EXPECT_TRUE(servidor->vida->pedir_renascer(cx, {}).tem("erro"));  // too early
    EXPECT_GT(longe(), 9000);
    // pedir_renascer looks at the time since the fall: refused at once, granted after 3000 ms. He
    // must then land within one tile of the point.
    esperar_ms(3000);
    EXPECT_FALSE(servidor->vida->pedir_renascer(cx, {}).tem("erro"));
    EXPECT_LT(longe(), 32);
}

TEST_F(HabilidadesTeste, ManaIsTakenOnce) {
    const double antes = servidor->vida->estado(cx).mana;
    const double custo = usar("CORTE")["custo"].real();
    EXPECT_GT(custo, 0);
    // The clock stands still in this test, so nothing comes back between the readings and they can
    // be compared exactly.
    EXPECT_EQ(servidor->vida->estado(cx).mana, antes - custo);
    usar("CORTE");  // refused
    EXPECT_EQ(servidor->vida->estado(cx).mana, antes - custo);
}

TEST_F(HabilidadesTeste, LargeHitsArePaidByTheTightestWindow) {
    HabilidadesServidor& habs = *servidor->habs;
    const double grande = pago_por("MARTELO"), pequeno = pago_por("CORTE");
    // MARTELO differs from CORTE in its coefficient, 40 against 1. The gap must be wide, or
    // CORTE's own allowance could pay for the hit and the refusals below would prove nothing.
    ASSERT_GT(grande, pequeno * 2);
    EXPECT_TRUE(habs.golpe_grande(cx, 1));  // a plain attack
    EXPECT_FALSE(habs.golpe_grande(cx, grande));
    usar("CORTE");
    usar("CORTE");  // refused: it opens nothing
    const double so_corte = habs.max_agora(cx);
    EXPECT_FALSE(habs.golpe_grande(cx, grande));
    usar("MARTELO");
    EXPECT_GT(habs.max_agora(cx), so_corte);
    // golpesHab is 2, so one cast pays for two hits of this size and the third finds nothing left.
    for (const bool paga : {true, true, false}) EXPECT_EQ(habs.golpe_grande(cx, grande), paga);
    esperar_ms(5000);
    usar("MARTELO");
    // A cast pays for 30 s: the hit at 29999 still counts, the one at 30001 does not.
    esperar_ms(29999);
    EXPECT_TRUE(habs.golpe_grande(cx, grande));
    esperar_ms(2);
    EXPECT_FALSE(habs.golpe_grande(cx, grande));
}

TEST_F(HabilidadesTeste, WhatASkillLeavesBehindIsBelievedLonger) {
    HabilidadesServidor& habs = *servidor->habs;
    const double golpe = pago_por("MINA");
    cx->ch.por("talents", json_ou_nulo(R"({"ROLA": {"verde": "T10"}})"));
    // ROLA opens the window of the profile svMina, though MINA itself was not cast. The janela of
    // MINA adds 10000 to the usual 30000, so 39000 is inside and 40100 outside.
    usar("ROLA");  // the talent lays a mine
    esperar_ms(39000);
    EXPECT_TRUE(habs.golpe_grande(cx, golpe));
    esperar_ms(1100);
    EXPECT_FALSE(habs.golpe_grande(cx, golpe));
}

TEST_F(HabilidadesTeste, ProtectionIsBelievedAsLargeAsItIsWhileItLasts) {
    HabilidadesServidor& habs = *servidor->habs;
    const auto apara = [&] { return habs.apara(cx, 100, 100, 0.8); };
    EXPECT_EQ(apara(), 0);
    cx->ch.por("passBar", lista({"PELE", "VEU"}));
    // Shares multiply on what is left. PELE alone spares 10 of 100. VEU counts while he is hidden:
    // 1 - 0.9 * 0.5 = 0.55. The talent of GIRO gives 0.2 for 3000 ms: 1 - 0.9 * 0.8 = 0.28. Before
    // PELE was on passBar the answer was 0, although his class has it.
    EXPECT_EQ(apara(), 10);
    cx->estado<Presenca>().furtivo_ate = JS::agora() + 1000;
    EXPECT_EQ(apara(), 55);
    esperar_ms(1000);
    cx->ch.por("talents", json_ou_nulo(R"({"GIRO": {"verde": "T10"}})"));
    usar("GIRO");
    EXPECT_EQ(apara(), 28);
    esperar_ms(5000);
    EXPECT_EQ(apara(), 10);
    EXPECT_FALSE(habs.imune(cx));
    usar("SOME");
    // imuneMs is 2000, and the check allows a little longer: 2300 passes, 2400 does not.
    esperar_ms(2300);
    EXPECT_TRUE(habs.imune(cx));
    esperar_ms(100);
    EXPECT_FALSE(habs.imune(cx));
}

// His game may say that nothing hurts him, and that he heals all the time: over a fight he loses what others lose.
TEST_F(HabilidadesTeste, NobodyLivesOnHisGamesWord) {
    constexpr int GOLPES = 100;
    const double vida = status_vivo(cx)["maxHp"].real(), dano = vida / 5;
    double perdeu = 0;
    for (int i = 0; i < GOLPES; ++i) {
        esperar_ms(1000);
        usar("CURA");
        // Fills him up on the server's side before each blow, so that a fifth of his life cannot
        // kill him. antes is read after it, which keeps the healing out of perdeu.
        servidor->vida->curar(cx, 1e6);
        const double antes = servidor->vida->estado(cx).hp;
        const Valor id = servidor->vida->golpe(cx, dic({{"dano", dano}}), "um teste"),
                    mente = dic({{"id", id}, {"final", 0}, {"e", dano}});
        servidor->vida->relatorio(cx, dic({{"g", lista({mente})}, {"c", 1e6}}));
        perdeu += antes - servidor->vida->estado(cx).hp;
    }
    // A sum is tested, because a single claim may be believed. Three quarters of the full damage
    // leaves room for that, but not for a game that says the same every time.
    EXPECT_GT(perdeu, GOLPES * dano * 0.75);
}

// A changed client may say that a shield took the blow: whoever could have none bleeds all the same.
TEST_F(HabilidadesTeste, OnlyShieldsThatSomebodyGaveTakeBlows) {
    // Heals him, strikes, then reports as a lying game would: no damage taken, the shield took the
    // whole blow. The result is what he lost all the same. Blows stay below 1000, his full life,
    // so that the loss can be read from hp.
    const auto perde = [&](double dano) {
        servidor->vida->curar(cx, 1e6);
        const double antes = servidor->vida->estado(cx).hp;
        const Valor id = servidor->vida->golpe(cx, dic({{"dano", dano}}), "um teste");
        servidor->vida->relatorio(cx, dic({{"g", lista({dic({{"id", id}, {"final", 0}, {"e", dano}})})}}));
        return antes - servidor->vida->estado(cx).hp;
    };
    perde(900);  // nobody is lucky for long
    EXPECT_EQ(perde(100), 100);
    usar("CORTE");
    EXPECT_EQ(perde(100), 100);
    // REDOMA gives 2 * 0.125 of 1000 life, 250 in all. The first blow uses 200, so 50 are left for
    // the next 100.
    ASSERT_TRUE(usar("REDOMA")["ok"].logico());
    EXPECT_EQ(perde(200), 0);
    EXPECT_EQ(perde(100), 50);  // it is used up
    ASSERT_TRUE(usar("CURA")["ok"].logico());
    esperar_ms(30000);
    EXPECT_GT(perde(250), 100) << "it healed nobody then, and is of no use later";
    cx->ch.por("passBar", lista({"GEADA"}));
    perde(900);
    // GEADA gives 0.2 of his life, 200, once in 60000 ms. The blow of 900 spends what is there;
    // after the wait the shield takes 200 whole and has nothing for the 300.
    esperar_ms(60000);
    EXPECT_EQ(perde(200), 0);
    EXPECT_GT(perde(300), 100);
}

TEST_F(HabilidadesTeste, ManaComesBackOnlyToWhomATalentOrABedGivesIt) {
    // Reports 30 mana gained and returns how much was credited. Mana is set to 10 each time, so a
    // full pool cannot swallow the gift.
    const auto ganha = [&] {
        cx->estado<EstadoVida>().mana = 10;
        servidor->vida->relatorio(cx, dic({{"cm", 30}}));
        return servidor->vida->estado(cx).mana - 10;
    };
    servidor->vida->estado(cx);
    EXPECT_EQ(ganha(), 0);
    EXPECT_EQ(registros("seguranca:mana"), 1);
    cx->ch.por("talents", json_ou_nulo(R"({"PACTO": {"verde": "T10"}})"));
    EXPECT_EQ(ganha(), 0) << "not before its skill is used";
    // The calls before left little mana, so it is filled for the cast. frac 0.4 of 100 is 40; with
    // a tenth on top, three claims of 30 get 44 together instead of 90.
    cheia(), usar("PACTO");
    EXPECT_NEAR(ganha() + ganha() + ganha(), 44, 1e-6) << "as much as it gives, told in whole numbers";
    cx->ch.por("talents", dic());
    // The talent is gone by now; being inside a house is enough for the full 30.
    cx->estado<Presenca>().pos->mapa = "int:casa";
    EXPECT_EQ(ganha(), 30);
}

TEST_F(HabilidadesTeste, ACastStrikesSeveralOnlyWhereTheyStandTogether) {
    const auto no_segundo = [&](Vec2 la) {
        esperar_ms(60000);
        usar("MARTELO");
        // Drains his allowance on the first target, so that what the second gets must come from
        // the same cast striking several. 40 px away it does, 400 px away it does not.
        servidor->habs->forca(cx, "um", {100, 100}, 1e9);  // all that he has for one
        return servidor->habs->forca(cx, "outro", la, 1e9);
    };
    EXPECT_GT(no_segundo({140, 100}), 0);
    EXPECT_EQ(no_segundo({500, 100}), 0);
}

// Hits that fit exactly leave him no more for the next one than an honest hero has.
TEST_F(HabilidadesTeste, AMonsterThatFallsSoonCostsWhatHeroesWasteOnIt) {
    HabilidadesServidor& habs = *servidor->habs;
    // The level is changed on a clone, so that the value the connection held before is left as it
    // was.
    cx->ch = cx->ch.clonar();
    cx->ch.por("level", 10);
    const auto tudo = [&](const char* alvo) { return habs.forca(cx, alvo, {100, 100}, 1e9); };
    const double golpe = rendimento(cx->ch, status_vivo(cx)).golpe;
    // Spends all he has on one monster, lets 3 s pass and reports its fall, with golpes ordinary
    // blows as its measure. The result is what he may deal to the next one: a monster worth few
    // blows took more from him than it was worth, and the difference is charged.
    const auto para_o_proximo = [&](double golpes) {
        tudo("um");
        esperar_ms(3000);
        habs.derrubou(cx, golpes * golpe);
        return tudo("outro");
    };
    const double de_um_duro = para_o_proximo(100);
    EXPECT_GT(de_um_duro, 0);
    EXPECT_LT(para_o_proximo(10), de_um_duro - golpe);
    // The monster of 10 blows has already cost him. After this one the answer stops at 0 instead
    // of turning negative.
    EXPECT_EQ(para_o_proximo(25), 0);  // he owes some: nobody is healed by his blows
    // Fifteen seconds pay the debt back, and a hard monster gives the first result again, so no
    // charge lingers.
    for (int i = 0; i < 5; ++i) esperar_ms(3000), tudo("outro");
    EXPECT_NEAR(para_o_proximo(100), de_um_duro, 1);
}

// … whoever of those who struck it felled it.
TEST_F(HabilidadesTeste, AMonsterThatFallsToAnotherCostsAsMuch) {
    cx->ch = cx->ch.clonar();
    cx->ch.por("level", 10);
    auto& eu = *cx->estado<Presenca>().pos;
    eu.x = eu.y = 330;
    const auto para_o_proximo = [&](bool cai) {
        const MobRef m = monstro_ao_lado();
        const Valor golpe = dic({{"id", m->id}, {"d", dic({{"sv", 1}})}, {"g", lista({60, 60, 60, 60})}});
        servidor->combate->golpes(cx, dic({{"l", lista({golpe})}}));
        EXPECT_NEAR(m->hp, 260, 1);
        // Four hits of 60 brought it from 500 to 260; now it is dead without a further blow of
        // his. The empty message that follows gives the server its occasion to settle the fall.
        m->morto = cai;
        servidor->combate->golpes(cx, dic({{"l", lista()}}));
        const double tem = servidor->habs->forca(cx, "outro", {100, 100}, 1e9);
        // Twenty rounds of 3 s, asking for next to nothing, restore his allowance. Thus both calls
        // below start alike, whichever argument is evaluated first.
        for (int i = 0; i < 20; ++i) esperar_ms(3000), servidor->habs->forca(cx, "outro", {100, 100}, 1);
        return tem;
    };
    EXPECT_LT(para_o_proximo(true), para_o_proximo(false) - 60);
}

// Whoever stands idle in his party, far away, does not make him stronger.
TEST_F(HabilidadesTeste, APartyStrengthensByItsSkillsAlone) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const Conexao::Ref ela = conexao(bia);
    // Works in two steps: the call itself rests him until old buffs have run out and his allowance
    // has settled, and the function it returns takes the measure. Help can be cast between the
    // two, so the long rest does not use it up.
    const auto forte = [&] {
        esperar_ms(1000000);
        for (int i = 0; i < 20; ++i) esperar_ms(3000), servidor->habs->forca(cx, "um", {100, 100}, 1);
        return [&] { return servidor->habs->forca(cx, "um", {100, 100}, 1e9); };
    };
    const double so = forte()();
    const Valor convite = lia.pedir("grupo:convidar", dic({{"persId", bia.id}}));
    ASSERT_TRUE(
        bia.pedir("social:responder", dic({{"id", convite["convite"]}, {"aceitar", true}}))["ok"].logico());
    EXPECT_NEAR(forte()(), so, 1);

    const auto ajudado = [&](const char* talentos) {
        // Bia casts IRA and then claims the buff for Lia with an absurd length. Without the talent
        // the claim moves nothing; with it, since its vale lends forca, the result rises by more
        // than a tenth.
        ela->ch.por("talents", json_ou_nulo(talentos));
        const auto tudo = forte();
        ela->estado<EstadoVida>().mana = 100;
        servidor->habs->usar(ela, dic({{"id", "IRA"}}));
        servidor->habs->apoio(ela, "buff:forca",
                              dic({{"ms", 1e9}, {"alvos", lista({"p" + std::to_string(lia.id)})}}));
        return tudo();
    };
    EXPECT_NEAR(ajudado("{}"), so, 1) << "she says so, but has no such skill";
    EXPECT_GT(ajudado(R"({"IRA": {"verde": "T10"}})"), 1.1 * so);
}

// Who has a passive for it strikes harder once in a while.
TEST_F(HabilidadesTeste, PlainBlowsAreAsLargeAsHisPassivesMakeThem) {
    HabilidadesServidor& habs = *servidor->habs;
    const auto maior = [&](const char* passiva) {
        cx->ch.por("passBar", lista({passiva}));
        esperar_ms(60000);
        return habs.max_agora(cx);
    };
    const double so = maior("nenhuma");
    EXPECT_LT(so, 50 * 1.75 * 2.5);  // attack, critical; marks and buffs
    EXPECT_NEAR(maior("DURA"), so * 1.2, 1);
    // causado 0.2 raises the ceiling by a fifth. mult 3 triples it, but for one blow in each
    // cadaMs, 15000: the second blow at 2.9 times fails while an ordinary one still passes.
    EXPECT_NEAR(maior("PRESA"), so * 3, 3);
    EXPECT_TRUE(habs.golpe_grande(cx, so * 2.9));
    EXPECT_FALSE(habs.golpe_grande(cx, so * 2.9));
    EXPECT_TRUE(habs.golpe_grande(cx, so));
    esperar_ms(15000);
    EXPECT_TRUE(habs.golpe_grande(cx, so * 2.9));
}

// Poison that he threw before bites on, and does not show him.
TEST_F(HabilidadesTeste, WhoHidesByASkillIsSeenWhenHeStrikes) {
    HabilidadesServidor& habs = *servidor->habs;
    // Asks some() for 2000 ms of hiding and writes what it grants into furtivo_ate, since the
    // checks that follow need him hidden. The 20 s before it keep the casts apart.
    const auto sumir = [&](const char* por) {
        esperar_ms(20000);
        usar(por);
        const double ms = habs.some(cx, 2000, por);
        cx->estado<Presenca>().furtivo_ate = JS::agora() + ms;
        return ms;
    };
    ASSERT_EQ(sumir("FUMACA"), 2000);
    // true marks damage from poison thrown earlier. It leaves him hidden here, but no longer once
    // he has cast CORTE in hiding, as the later check shows.
    EXPECT_FALSE(habs.se_mostra(cx, true));
    // This request empties his allowance. The next one, 1500 ms later, gets less than a hundredth
    // of it, because hiding does not refill it as ordinary time would.
    const double antes = habs.forca(cx, "M1", {}, 1e9);
    esperar_ms(1500);
    EXPECT_LT(habs.forca(cx, "M1", {}, 1e9), antes / 100) << "his hands rest meanwhile";
    EXPECT_TRUE(habs.se_mostra(cx, false));
    EXPECT_EQ(habs.some(cx, 1000, "FUMACA"), 0) << "once for each cast";

    sumir("FUMACA");
    usar("CORTE");
    EXPECT_TRUE(habs.se_mostra(cx, true)) << "that was no poison";
    // FUGA lacks the revela that FUMACA has, so a blow does not end this hiding.
    EXPECT_EQ(sumir("FUGA"), 2000);
    EXPECT_FALSE(habs.se_mostra(cx, false)) << "this one lasts";
}

TEST_F(HabilidadesTeste, OnlyASkillForItDrawsMonstersNear) {
    esperar_ms(20000);
    EXPECT_EQ(servidor->habs->atrai(cx), 0);
    usar("GANCHO");
    // The right to draw monsters comes from the atrai entry of GANCHO. It belongs to the cast and
    // has lapsed 6 s later.
    EXPECT_GT(servidor->habs->atrai(cx), 1000);
    esperar_ms(6000);
    EXPECT_EQ(servidor->habs->atrai(cx), 0);
}

TEST_F(HabilidadesTeste, MonstersLoseOnlyWhoHidesByASkill) {
    EXPECT_EQ(servidor->habs->some(cx, 4000), 0);
    // A claim without a cast is not just refused but also written to the log.
    EXPECT_FALSE(linha("SELECT id FROM registros WHERE tipo = 'seguranca:furtivo'").nulo());
    usar("FUMACA");
    EXPECT_EQ(servidor->habs->some(cx, 4000, "FUMACA"), 4000);
    esperar_ms(4000);
    // FUMACA hides for baseMs, 4000. A claim that comes 4000 ms later gets less than 2000, and one
    // after 6000 gets nothing, so repeating it does not stretch one cast.
    EXPECT_LT(servidor->habs->some(cx, 4000, "FUMACA"), 2000);
    esperar_ms(2000);
    EXPECT_EQ(servidor->habs->some(cx, 4000, "FUMACA"), 0);
}

// A changed game could else make them harmless by saying again and again that they are stunned: one of them, …
TEST_F(HabilidadesTeste, NobodyHoldsAMonsterForLong) {
    const MobRef m = monstro_ao_lado();
    ASSERT_TRUE(m);
    // For 15 s it claims three kinds of hold every second and counts the seconds in which the
    // monster is really held for more than another 500 ms. The three have to draw on one
    // allowance; if each had its own, a game could take them in turn.
    const auto presa_de_15 = [&] {
        int s = 0;
        for (int i = 0; i < 15; ++i, esperar_ms(1000)) {
            for (const char* como : {"frozenUntil", "raizAte", "fleeUntil"})
                servidor->monstros->efeito(cx, dic({{"l", lista({dic({{"id", m->id}, {como, 1000}})})}}));
            s += m->ef.preso_ate() > JS::agora() + 500;
        }
        return s;
    };
    EXPECT_LE(presa_de_15(), 5);
    usar("CORTE");
    EXPECT_LE(presa_de_15(), 1) << "it holds nobody";
    usar("ALGEMA");
    // raizMs 4000 comes to about 5 held seconds of the 15, and the talent's 2000 more to about 8.
    EXPECT_NEAR(presa_de_15(), 5, 1);
    cx->ch.por("talents", json_ou_nulo(R"({"ALGEMA": {"verde": "T10"}})"));
    usar("ALGEMA");
    EXPECT_NEAR(presa_de_15(), 8, 1) << "its talent holds it for longer";
    // Half a minute of casts must not pile up holding time: even then the monster is free for at
    // least two of the next fifteen seconds.
    for (int i = 0; i < 30; ++i, esperar_ms(1000)) usar("ALGEMA");
    EXPECT_LE(presa_de_15(), 13) << "nor does anybody save it up for ever";
}

// … or one after the other: they fall within seconds.
TEST_F(HabilidadesTeste, NobodyHoldsOneMonsterAfterTheOther) {
    int presas = 0;
    for (int i = 0; i < 30; ++i) {
        const MobRef m = monstro_ao_lado();
        ASSERT_TRUE(m);
        // The clock does not move, so thirty monsters are claimed in one instant. At most five are
        // held: the allowance is the player's, not a fresh one for each monster.
        servidor->monstros->efeito(cx, dic({{"l", lista({dic({{"id", m->id}, {"frozenUntil", 1000}})})}}));
        presas += m->ef.preso_ate() > JS::agora();
    }
    EXPECT_LE(presas, 5);
}

// A cold monster strikes half as often.
TEST_F(HabilidadesTeste, OnlyWhoKnowsColdMakesMonstersCold) {
    const MobRef m = monstro_ao_lado();
    ASSERT_TRUE(m);
    const auto esfria = [&] {
        usar("ONDA");
        servidor->monstros->efeito(cx, dic({{"l", lista({dic({{"id", m->id}, {"congAte", 8000}})})}}));
        return m->ef.gelo > JS::agora();
    };
    EXPECT_FALSE(esfria());
    // ONDA itself has no entry for cold. The deixa entry sits in its talent, so the same cast and
    // claim work once that is chosen.
    cx->ch.por("talents", json_ou_nulo(R"({"ONDA": {"verde": "T10"}})"));
    EXPECT_TRUE(esfria());
}

// A weak monster strikes more softly, a silent one uses no skill.
TEST_F(HabilidadesTeste, MonstersAreWeakOrSilentOnlyByACastThatDoesIt) {
    const MobRef m = monstro_ao_lado();
    ASSERT_TRUE(m);
    // Clears the monster's effects, claims 20000 ms of one state with strength 8 and returns the
    // time left in the field that ate points to. Zero or less means that the claim was refused.
    const auto fica = [&](const char* estado, double EfeitosNoMob::*ate) {
        m->ef = {};
        servidor->monstros->efeito(
            cx, dic({{"l", lista({dic({{"id", m->id}, {estado, 20000}, {"fraqN", 8}})})}}));
        return m->ef.*ate - JS::agora();
    };
    usar("CORTE");
    EXPECT_LE(fica("fraqAte", &EfeitosNoMob::fraco), 0);
    usar("BRADO");
    // BRADO leaves fraqAte and nothing else, so silence is refused. The strength comes from its
    // fraqN, 2, not from the claimed 8.
    EXPECT_LE(fica("silAte", &EfeitosNoMob::silencio), 0);
    EXPECT_GE(fica("fraqAte", &EfeitosNoMob::fraco), 6000);
    EXPECT_EQ(m->ef.fraqueza, 2);
    esperar_ms(4500);  // it comes late on a slow line
    // 4500 ms after the cast a claim still brings the full 6000 from now on; at 11500 the cast is
    // too old for another.
    EXPECT_GE(fica("fraqAte", &EfeitosNoMob::fraco), 6000);
    esperar_ms(7000);
    EXPECT_LE(fica("fraqAte", &EfeitosNoMob::fraco), 0);
}

// What others see of a blow: never one at who stands far away, nor in another one's clothes.
TEST_F(HabilidadesTeste, OthersSeeOnlyBlowsThatHeCanStrike) {
    const MobRef perto = monstro_ao_lado();
    ASSERT_TRUE(perto);
    const auto& eu = *cx->estado<Presenca>().pos;
    const MobRef longe = servidor->monstros->criar(dic({{"r", "campo"}, {"n", "Raiz"}}), {eu.x + 900, eu.y});
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const auto mostra = [&](const Valor& p) { return servidor->habs->mostra(cx, p); };
    const Valor tiro = dic({{"k", "a"}, {"c", "mage"}, {"sk", "SKIN_REI"}, {"sid", perto->id}});
    EXPECT_TRUE(mostra(tiro));
    // mostra rewrites the message in place: class and skin come from his record and specId is
    // added, so the false mage and SKIN_REI vanish. Whoever passes p on afterwards sends the
    // corrected one.
    EXPECT_EQ(tiro, dic({{"k", "a"},
                         {"c", "guerreiro"},
                         {"sk", cx->ch["equipment"]["skin"]},
                         {"sid", perto->id},
                         {"sp", cx->ch["specId"]}}));
    EXPECT_FALSE(mostra(dic({{"k", "a"}, {"sid", longe->id}})));
    EXPECT_FALSE(mostra(dic({{"k", "a"}, {"j", "p" + std::to_string(bia.id)}}))) << "in peace";
    EXPECT_FALSE(mostra(dic({{"k", "m"}, {"x", eu.x}, {"y", eu.y}})));
    int vistos = 0;
    // Sixty blows in six seconds, ten each second, are more than he may show; 35 at most get
    // through.
    for (int i = 0; i < 60; ++i, esperar_ms(100)) vistos += mostra(dic({{"k", "a"}, {"sid", perto->id}}));
    EXPECT_LE(vistos, 35);
}

// Else nobody would ever be bitten who says that a scarecrow stands beside him.
TEST_F(HabilidadesTeste, MonstersGoForADecoyOnlyOfWhoHasThatSkill) {
    const MobRef m = monstro_ao_lado();
    ASSERT_TRUE(m);
    const auto atrai = [&] {
        const auto& eu = *cx->estado<Presenca>().pos;
        servidor->monstros->isca(
            cx, dic({{"k", "isca"}, {"x", eu.x + 60}, {"y", eu.y}, {"ms", 1500}, {"r", 200}, {"p", 700}}));
        return m->ef.provocado > JS::agora();
    };
    EXPECT_FALSE(atrai());
    // obter hands out the table itself, so the added skill is in force at once, without trocar.
    // The claim that failed before now provokes the monster.
    dados().obter("classes")["classes"][0]["specializations"][0]["skills"].juntar(
        json_ou_nulo(R"({"id": "ESPANTALHO", "combatProfile": "svIsca"})"));
    EXPECT_TRUE(atrai());
}

TEST_F(HabilidadesTeste, MonstersMindWhoHasChallengedThem) {
    usar("DESAFIO");
    EXPECT_EQ(servidor->habs->ameaca(cx), 1);
    cx->ch.por("talents", json_ou_nulo(R"({"DESAFIO": {"verde": "T10"}})"));
    esperar_ms(60000);
    // ameaca is a factor, 1 without a challenge. The talent makes it 3 for ameacaMs, 6000, and at
    // 6100 it is 1 again.
    usar("DESAFIO");
    EXPECT_EQ(servidor->habs->ameaca(cx), 3);
    esperar_ms(6100);
    EXPECT_EQ(servidor->habs->ameaca(cx), 1);
}

TEST_F(HabilidadesTeste, SavesFromDeathAreTheirsWhoHaveThemAndTakeTime) {
    HabilidadesServidor& habs = *servidor->habs;
    // Asks for a rescue and gives the life it restores as a share of the maximum, to compare with
    // cura and curaFrac. Asking spends it: a rescue granted here begins its wait.
    const auto salva = [&](const char* qual) {
        return habs.salva(cx, qual) / status_vivo(cx)["maxHp"].real();
    };
    EXPECT_EQ(salva("bkImortal"), 0);  // not on his bar
    cx->ch.por("passBar", lista({"IMORTAL", "ALTA"}));
    EXPECT_NEAR(salva("bkImortal"), 0.3, 0.01);
    EXPECT_EQ(salva("taticasSobrevivencia"), 0);  // still locked
    esperar_ms(50000);
    EXPECT_EQ(salva("bkImortal"), 0);
    // cdMs is 60000. 50000 was too soon, but 55000 passes, so the check gives some seconds of
    // leeway.
    esperar_ms(5000);
    EXPECT_NEAR(salva("bkImortal"), 0.3, 0.01);

    // One that a skill gives: once a use, as long as that runs.
    cx->ch.por("talents", json_ou_nulo(R"({"CICLO": {"verde": "T10"}})"));
    EXPECT_EQ(salva("drCiclo"), 0);
    usar("CICLO");
    // The save lasts as long as the cycle, ms 10000 plus the talent's 3000. At 12900 it works,
    // once; after the second cast 14000 is past the end.
    esperar_ms(12900);
    EXPECT_NEAR(salva("drCiclo"), 0.3, 0.01);
    EXPECT_EQ(salva("drCiclo"), 0);
    usar("CICLO");
    esperar_ms(14000);
    EXPECT_EQ(salva("drCiclo"), 0);
    EXPECT_EQ(salva("qualquer"), 0);
}

TEST_F(HabilidadesTeste, AUseHitsAPlayerSoOftenAndControlsHimOnce) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const std::string alvo = "p" + std::to_string(bia.id);
    HabilidadesServidor& habs = *servidor->habs;
    EXPECT_EQ(habs.pvp_hab(cx, "BOLA", alvo)["erro"].vista(), "Habilidade que não é sua.");
    EXPECT_EQ(habs.pvp_hab(cx, "CORTE", alvo)["erro"].vista(), "Golpe recusado.");
    // Gives her two resistances that multiply: of 1000 ms of stun, 1000 * 0.8 * 0.75 = 600 are
    // left.
    mudar(bia, [](const Valor& ch) {
        const Valor firme =
            json_ou_nulo(R"({"soma": {"resistControle": 0.2, "serenidade": 0.25}, "value": 1})");
        firme.por("until", JS::agora() + 60000);
        ch.por("buffsServidor", lista({firme}));
    });
    usar("CORTE");
    RegrasHab::skill(cx->ch, "CORTE").por("atordoaMs", 1000);
    EXPECT_EQ(habs.pvp_hab(cx, "CORTE", alvo)["ef"]["ms"].real(), 600) << "she resists, and is serene";
    // Hits 2 to 8 of the same cast still land but carry no control, and the ninth is refused, so
    // one cast cannot hold her again and again.
    for (int i = 2; i <= 8; ++i) {
        const Valor r = habs.pvp_hab(cx, "CORTE", alvo);
        EXPECT_TRUE(r["ok"].logico() && r["ef"].nulo()) << i;
    }
    EXPECT_TRUE(habs.pvp_hab(cx, "CORTE", alvo).tem("erro"));

    // A line that hung brings several casts in one moment.
    auto& usos = cx->estado<HabilidadesServidor::Estado>().usos;
    // Copying the entry makes MARTELO look cast in the same moment as CORTE. Each must be found by
    // its own name and not as the latest cast.
    usos["MARTELO"] = usos["CORTE"];
    EXPECT_TRUE(habs.pvp_hab(cx, "MARTELO", alvo)["ok"].logico());
    for (const char* qual : {"CORTE", "MARTELO"})
        EXPECT_TRUE(habs.apoio(cx, "fx", dic({{"k", "h"}, {"s", qual}}))) << "others see both";
    EXPECT_FALSE(habs.apoio(cx, "fx", dic({{"k", "h"}, {"s", "INVENTADA"}})));
    EXPECT_EQ(cx->estado<HabilidadesServidor::Estado>().mostrou.size(), 2)
        << "nothing is kept of names made up";
}

TEST_F(HabilidadesTeste, HelpReachesOnlyWhomItMayAndNeverTooMuch) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const Conexao::Ref ela = conexao(bia);
    const std::string jid = "p" + std::to_string(bia.id);
    HabilidadesServidor& habs = *servidor->habs;
    const auto cura = [&](const Valor& d) {
        // p999 belongs to nobody here; it is added to see that the server strikes it from the
        // list.
        d.por("alvos", lista({jid, "p999"}));
        return habs.apoio(cx, "cura", d);
    };
    cx->ch.por("passBar", lista({"JARDIM"}));
    EXPECT_FALSE(habs.apoio(cx, "fx", dic({{"k", "?"}}))) << "nobody's game shows it";
    EXPECT_FALSE(cura(dic({{"valor", 10}})));  // he has cast nothing
    const auto mostra = [&] { return habs.apoio(cx, "fx", dic({{"k", "h"}, {"s", "CORTE"}})); };
    EXPECT_FALSE(mostra());
    usar("CORTE");
    EXPECT_TRUE(mostra());
    EXPECT_FALSE(mostra()) << "once is enough";
    EXPECT_FALSE(cura(dic({{"valor", 10}})));  // a stranger
    EXPECT_EQ(registros("seguranca:apoio"), 2);

    // An administrator who measures passes, and heals no more than anybody.
    ligar_modo_teste(R"({"testeTodosAdmin": true})");
    // The administrator needs no party for his help to arrive, while the limits on the amount hold
    // for him too.
    cx->conta->admin = true;
    const double cheia_dela = status_vivo(ela)["maxHp"].real();
    servidor->vida->estado(ela);  // her life has begun
    const auto ferir = [&] { ela->estado<EstadoVida>().hp = 1; };
    ferir();
    const Valor parte = dic({{"pctVidaMax", 0.8}});
    EXPECT_TRUE(cura(parte));
    // A share of 0.8 is cut to 0.6, and the message is rewritten with the amount in points and the
    // target that was really reached.
    EXPECT_EQ(parte["valor"].real(), JS::round(cheia_dela * 0.6));
    EXPECT_EQ(servidor->vida->estado(ela).hp, 1 + JS::round(cheia_dela * 0.6));
    EXPECT_EQ(parte["alvos"], lista({jid}));
    ferir();
    const Valor muito = dic({{"valor", 1e9}});
    EXPECT_TRUE(cura(muito));
    EXPECT_LT(muito["valor"].real(), 1e6);
    EXPECT_EQ(muito["srv"].real(), 1);
    const Valor sem_fim = dic({{"ms", 1e12}, {"pctVidaMax", 50}});
    EXPECT_FALSE(habs.apoio(cx, "buff:barreira", sem_fim)) << "to nobody";
    sem_fim.por("alvos", lista({jid}));
    EXPECT_TRUE(habs.apoio(cx, "buff:barreira", sem_fim));
    // Length and share are cut down in the message itself, to 60000 ms and 0.6, instead of the
    // whole being refused.
    EXPECT_EQ(sem_fim, dic({{"ms", 60000}, {"pctVidaMax", 0.6}, {"alvos", lista({jid})}}));
}

TEST_F(HabilidadesTeste, FriendsAreLentOnlyWhatASkillGivesAndOnceACast) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const Conexao::Ref ela = conexao(bia);
    const Valor convite = lia.pedir("grupo:convidar", dic({{"persId", bia.id}}));
    ASSERT_TRUE(
        bia.pedir("social:responder", dic({{"id", convite["convite"]}, {"aceitar", true}}))["ok"].logico());
    HabilidadesServidor& habs = *servidor->habs;
    const auto dar = [&](const char* tipo, const Valor& d) {
        d.por("alvos", lista({"p" + std::to_string(bia.id)}));
        return habs.apoio(cx, tipo, d);
    };
    const auto buff = [&](const char* qual) {
        return dar("buff", dic({{"buff", qual}, {"duracaoMs", 12000}}));
    };
    dados().obter("game").por("buffsTalento", json_ou_nulo(R"({"bencaoBosque": {}, "armaduraViva": {}})"));
    // Writes a buff into Bia's record as her own game might claim it. conferir_buffs must throw it
    // out unless somebody has lent it to her.
    const auto tem = [&](const char* qual) {
        ela->ch.por("buffs", lista({dic({{"talentBuff", qual}, {"until", JS::agora() + 5000}})}));
        habs.conferir_buffs(ela);
        return !ela->ch["buffs"].vazio();
    };

    usar("CORTE");
    for (const char* mal : {"atordoamento", "silenciamento", "ultravelocidade", "bencaoBosque", ""})
        EXPECT_FALSE(buff(mal)) << mal;
    EXPECT_FALSE(tem("bencaoBosque"));
    usar("BENCAO");
    EXPECT_TRUE(buff("bencaoBosque"));
    EXPECT_FALSE(buff("bencaoBosque")) << "one cast, one blessing";
    EXPECT_TRUE(tem("bencaoBosque"));
    EXPECT_FALSE(tem("armaduraViva")) << "nobody lent her that";
    esperar_ms(1000);
    usar("BENCAO"), usar("GANCHO");
    // Two casts stand open, one from each skill, and each pays for one loan; the third claim finds
    // none.
    EXPECT_TRUE(buff("bencaoBosque") && buff("bencaoBosque")) << "each of both gives it";
    EXPECT_FALSE(buff("bencaoBosque"));

    usar("FURIA");
    const Valor furia = dic({{"bonus", 1e6}, {"ms", 1e6}});
    EXPECT_TRUE(dar("buff:furiaNatureza", furia));
    // Claims beyond the skill are cut down, not refused: the bonus to 0.25 and the time to the
    // 12000 of dr.ms. The message that was passed in carries the lower values afterwards.
    EXPECT_EQ(furia["bonus"].real(), 0.25) << "her honest blows would be refused";
    EXPECT_EQ(furia["ms"].real(), 12000);
    EXPECT_FALSE(dar("protetor", dic({{"ok", true}}))) << "he cannot stand in for her";

    // Some give it by themselves, once in a while.
    esperar_ms(60000);
    EXPECT_FALSE(buff("furia"));
    // REFRAO is not cast at all. Its aura entitles him by itself once in cadaMs, 20000, so the
    // claim after 10 s fails and the one after 20 s passes.
    cx->ch.por("talents", json_ou_nulo(R"({"REFRAO": {"verde": "T10"}})"));
    EXPECT_TRUE(buff("furia"));
    esperar_ms(10000);
    EXPECT_FALSE(buff("furia")) << "too soon";
    esperar_ms(10000);
    EXPECT_TRUE(buff("furia"));
}

TEST_F(HabilidadesTeste, NobodyIsHealedFasterThanGamesSendIt) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const Valor convite = lia.pedir("grupo:convidar", dic({{"persId", bia.id}}));
    bia.pedir("social:responder", dic({{"id", convite["convite"]}, {"aceitar", true}}));
    usar("CORTE");
    // Sends n healing messages in one instant and counts those that are let through; quanto
    // chooses between points and a share of her full life.
    const auto curas = [&](int n, const char* quanto = "valor", double cada = 1) {
        int chegaram = 0;
        for (int i = 0; i < n; ++i) {
            const Valor d = dic({{quanto, cada}, {"alvos", lista({"p" + std::to_string(bia.id)})}});
            chegaram += servidor->habs->apoio(cx, "cura", d);
        }
        return chegaram;
    };
    EXPECT_EQ(curas(1), 0) << "he has not learnt it";
    cx->ch.por("passBar", lista({"JARDIM"}));
    // Eight in a row pass, and of the next hundred fewer than eight. One second later there is
    // room for four again.
    EXPECT_EQ(curas(8), 8);
    EXPECT_LT(curas(100), 8);
    JS::desloc += 1000;
    EXPECT_EQ(curas(4), 4);

    // Shares of her full life are worth more: a large one, or a small one each second.
    EXPECT_EQ(curas(20, "pctVidaMax", 0.6), 1);
    // One share of 0.6 has exhausted the allowance. After 6 s, small shares of 0.05 pass at one a
    // second; CORTE is tried again each time, so that a recent cast stands behind them.
    JS::desloc += 6000;
    for (int i = 0; i < 8; ++i, JS::desloc += 1000) {
        usar("CORTE");
        EXPECT_EQ(curas(1, "pctVidaMax", 0.05), 1);
    }
}

TEST_F(HabilidadesTeste, AProtectorTakesPartOfAHitFromHisParty) {
    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const Valor convite = lia.pedir("grupo:convidar", dic({{"persId", bia.id}}));
    ASSERT_TRUE(
        bia.pedir("social:responder", dic({{"id", convite["convite"]}, {"aceitar", true}}))["ok"].logico());
    HabilidadesServidor& habs = *servidor->habs;
    const Conexao::Ref ela = conexao(bia);
    // A redirect needs a blow that still waits for its answer, so he is struck for 60 first. The
    // message then says how much of it Bia takes over.
    const auto passar_dano = [&](double dano) {
        servidor->vida->golpe(cx, dic({{"dano", 60}}), "Rato");
        return habs.apoio(cx, "redirect",
                          dic({{"alvos", lista({"p" + std::to_string(bia.id)})}, {"dano", dano}}));
    };
    const auto perto = [&](double px) {
        ela->estado<Presenca>().pos->x = cx->estado<Presenca>().pos->x + px;
    };

    perto(500);
    EXPECT_TRUE(passar_dano(30));          // also without a skill of his own
    EXPECT_EQ(habs.desviado(cx, 100), 0);  // she does not know how to stand in for him

    const Valor protege = json_ou_nulo(
        R"({"id": "TESTEMUNHAS", "combatProfile": "defensores", "vale": {"licencas": [{"o": "empresta", "quanto": "duracaoMs", "quais": "defesa"}, {"o": "fortalece", "quais": "posicoesProximas", "quanto": 14000, "cresce": true}]}})");
    // Added to the class that both share, so Bia has the skill as well; from here on her taking
    // over a hit counts for him.
    dados().obter("classes")["classes"][0]["specializations"][0]["skills"].juntar(protege);
    passar_dano(30);
    EXPECT_EQ(habs.desviado(cx, 40), 20);  // half of a hit at most
    // The first 40 was eased by 20 of the 30 that she took. That leaves 10, so this hit is eased
    // by 10 although half of it would be 20.
    EXPECT_EQ(habs.desviado(cx, 40), 10);  // and not more than she took
    passar_dano(30);
    // This redirect is not used in time: after 2600 ms it eases nothing for him, though Bia still
    // owes it.
    esperar_ms(2600);
    EXPECT_EQ(habs.desviado(cx, 100), 0);
    habs.perdeu(ela, 25);  // her game took that off
    EXPECT_EQ(habs.devido(ela), 0);
    esperar_ms(5000);
    // Her debt stays open for a while, in which her own game can report the loss. What is missing
    // then is charged once: 30 + 30 - 25 = 35.
    EXPECT_EQ(habs.devido(ela), 35) << "the rest of both";
    EXPECT_EQ(habs.devido(ela), 0);
    const Valor muito = dic({{"alvos", lista({"p" + std::to_string(bia.id)})}, {"dano", 1e9}});
    servidor->vida->golpe(cx, dic({{"dano", 60}}), "Rato");
    EXPECT_TRUE(habs.apoio(cx, "redirect", muito));
    // A claim of 1e9 is cut to the blow that waits, 60, and uses it up, so the same message fails
    // the second time.
    EXPECT_EQ(muito["dano"].real(), 60);
    EXPECT_FALSE(habs.apoio(cx, "redirect", muito)) << "no blow waits any more";
    // 500 px apart was near enough, 700 is not.
    perto(700);
    EXPECT_FALSE(passar_dano(30));
}

TEST_F(HabilidadesTeste, ABedMakesWholeAtOnceButOnlyInAHouse) {
    const double cheia = servidor->vida->estado(cx).hp;
    EstadoVida& vida = cx->estado<EstadoVida>();
    // Wounds him to 1, has his game claim full healing, then sends a ping and waits for the
    // answer. The claim went out before the ping, so it has been handled by the time hp is read.
    const auto deitar = [&](const char* mapa) {
        cx->estado<Presenca>().pos->mapa = mapa;
        vida.hp = 1;
        lia.rede.mandar("jog:vida", dic({{"c", cheia}}));
        lia.pedir("ping");
        return vida.hp;
    };
    EXPECT_LT(deitar("mundo"), cheia * 0.9);
    vida.ult_dano = JS::agora();
    // Damage a moment ago does not spoil the first bed. A second one right after it fails to fill
    // him, and 15 s later it works again.
    EXPECT_EQ(deitar("int:casa_1"), cheia) << "whoever has just come in, too";
    EXPECT_LT(deitar("int:casa_1"), cheia * 0.9) << "nobody fights on from a doorstep";
    demorar(15000);
    EXPECT_EQ(deitar("int:casa_1"), cheia);
}
