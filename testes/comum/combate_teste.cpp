// Blows, monsters, loot, potions: on small tables, with luck that is written down.
#include <cmath>
#include <set>

#include "comum/acaso.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/rendimento.h"
#include "testes/comum/tabelas.h"

namespace {

class Combate : public ::testing::Test {
  protected:
    void SetUp() override {
        // Each attribute has the same value at levels 1 and 60, so the level of a hero changes
        // none of the figures below. What is locked until 50 shows whether the level is looked at.
        tabela("classes", R"({"classes": [{"id": "g", "specializations": [{"id": "g", "attributes": {
            "hp1": 1000, "hp60": 1000, "mana1": 200, "mana60": 200, "atq1": 50, "atq60": 50, "mag1": 10, "mag60": 10,
            "def1": 100, "def60": 100, "mdef1": 300, "mdef60": 300, "bloqueio": 0.1},
            "skills": [{"id": "S", "bloqueioPassivo": 0.2, "base60": 40, "coefficient": 2},
                       {"id": "ALTA", "unlockLevel": 50, "bloqueioPassivo": 0.2}],
            "passives": [{"id": "P", "efeito": {"tipo": "atributo", "stat": "maxHp", "valor": 0.1, "esquiva": 0.05}},
                         {"id": "Q", "unlockLevel": 50, "efeito": {"tipo": "atributo", "stat": "maxHp", "valor": 9}}]}]}]})");
        // Nothing worn and no title may add to the numbers here. A test that needs things or
        // titles puts in its own table.
        tabela("items", "{}");
        tabela("achievements", "{}");
        tabela("game", R"({"buffsTalento": {"agil": {"somaEvasao": 0.1}}})");
    }
};

}  // namespace

// S on the active bar adds 0.2 to the block of 0.1, while ALTA is still locked at level 10. P lies
// on the bar twice but counts once: 1000 * 1.1 = 1100 life. Q would multiply it and is locked too.
TEST_F(Combate, DefenceAddsBuffsPassivesAndWhatLiesOnTheBar) {
    const double depois = JS::agora() + 60000;
    const Valor ch = j(R"({"classId": "g", "level": 10, "barSets": [[], ["S", "ALTA", null]], "barSet": 1,
        "passBar": ["P", null, "P", "Q"], "buffs": [{"stats": ["def", "nada"], "value": 1.5},
        {"stat": "mdef", "value": 1}, {"value": 0.1, "stat": "atq", "talentBuff": "agil"}, {"stat": "def", "value": 1}]})");
    // All but the second buff get an end in the future. A buff without one counts as run out,
    // which is why `mdef` stays at 300.
    for (const int corre : {0, 2, 3}) ch["buffs"][corre].por("until", depois);

    const Valor d = RegrasCombate::defesa(ch);
    // The two on `def` come to 1.5 + 1 = 2.5, and the cap of 1 leaves 100 * 2.
    EXPECT_EQ(d["def"].real(), 200);   // buffs at most double, however many
    EXPECT_EQ(d["mdef"].real(), 300);  // that one has no end: it is over
    EXPECT_EQ(d["maxHp"].real(), 1100);
    // 0.03 is there without any help, 0.05 comes with P, and 0.1 from the talent `agil`, which the
    // third buff names.
    EXPECT_DOUBLE_EQ(d["evasao"].real(), 0.03 + 0.05 + 0.1);
    EXPECT_DOUBLE_EQ(d["bloqueio"].real(), 0.3);
    // A buff on an unknown attribute must not create it.
    EXPECT_FALSE(d.tem("nada"));
}

// Each case writes down its luck, so the result can be told beforehand. At 100 defence a blow of
// 100 does 50, and the other cases start from there. The order of the draws is part of the rule: a
// rule that does not apply makes no draw, so the lists differ in length.
TEST_F(Combate, BlowsAreDodgedBlockedAndSoftened) {
    using A = RegrasCombate::Ataque;
    struct Caso {
        const char* nome;
        A ataque;
        std::vector<double> sorte;  // one for each draw that must be made
        const char* sai;
    };
    // These factors belong to the blows of monsters. Those marked as a player's come out as if the
    // table were empty, while the monster's 20 shrinks to 1.
    tabela("game", R"({"balanco": {"reducaoMonstro": {"g": 99}, "fClasse": {"g": {"defMonstro": [3]}}}})");
    const Valor ch =
        j(R"({"classId": "g", "buffsServidor": [{"soma": {"aparar": 0.2, "resVeneno": 0.5}, "value": 1}]})");
    ch["buffsServidor"][0].por("until", JS::agora() + 60000);
    // Takes the blow by value and hands it back marked as a player's, so that the list of cases
    // can stay in one expression.
    const auto jogador = [](A a) { return a.jogador = true, a; };
    for (const Caso& c : {
             Caso{"dodged", jogador({.valor = 100}), {0.02}, R"({"esquivou": true, "dano": 0})"},
             {"plain",
              jogador({.valor = 100}),
              {0.5, 0.5, 0.5, 0.5},
              R"({"dano": 50, "bloqueou": false, "aparou": false})"},
             {"too exact to dodge",
              jogador({.valor = 100, .precisao = 1.2}),
              {0, 0.5, 0.5, 0.5},
              R"({"dano": 50, "bloqueou": false, "aparou": false})"},
             {"blocked and parried",
              jogador({.valor = 100}),
              {0.5, 0.05, 0.5, 0.1},
              R"({"dano": 22, "bloqueou": true, "aparou": true})"},
             {"far above him: no block",
              jogador({.valor = 100, .nivel = 40}),
              {0.5, 0.5, 0.5},
              R"({"dano": 50, "bloqueou": false, "aparou": false})"},
             {"magic",
              jogador({.valor = 100, .magico = true, .penetracao = 0.9, .reducao_resist = 0.9}),
              {0.5, 0.5, 0.5, 0.5},
              R"({"dano": 57, "bloqueou": false, "aparou": false})"},
             {"poison",
              jogador({.valor = 100, .dot = true, .dot_tipo = "veneno"}),
              {0.5},
              R"({"dano": 25, "bloqueou": false, "aparou": false})"},
             {"cannot be blocked",
              jogador({.valor = 100, .nao_bloqueavel = true}),
              {0.5, 0.5},
              R"({"dano": 50, "bloqueou": false, "aparou": false})"},
             {"a monster, all factors",
              {.valor = 20, .nao_bloqueavel = true},
              {0.5, 0.5},
              R"({"dano": 1, "bloqueou": false, "aparou": false})"},
             {"on his pet",
              {.valor = 100, .nao_bloqueavel = true, .pet = true},
              {0.5, 0.5},
              R"({"dano": 25, "bloqueou": false, "aparou": false})"},
         }) {
        // The draws are read in order. A dodge needs less than 0.03, so 0.02 ends the first case
        // after one draw. In the fourth, 0.05 is below the block of 0.1, and the last 0.1 is below
        // the 0.2 of `aparar`, so both happen and 50 falls to 22. For poison, 25 is half the plain
        // blow, in keeping with `resVeneno` of 0.5.
        Acaso acaso(c.sorte);
        EXPECT_EQ(RegrasCombate::dano_recebido(ch, c.ataque, acaso), j(c.sai)) << c.nome;
        // The result alone would not show a draw too many, yet it would shift the luck of
        // everything after it.
        EXPECT_EQ(acaso.sorteios(), c.sorte.size()) << c.nome;
    }
}

// All that a hero is worth to the rules: what blows cost him, what his own do, what heals him, how he walks.
static std::string o_que_vale(const Valor& ch) {
    // The numbers are joined into one text, so that two heroes are compared at once and any
    // difference shows, however small.
    std::string r;
    const auto anotar = [&](double v) { r += JS::texto(v) + " "; };
    using A = RegrasCombate::Ataque;
    std::vector<A> golpes{{.valor = 1000}, {.valor = 1000, .magico = true}, {.valor = 1000, .jogador = true}};
    for (const char* dot : {"queimadura", "queimaduraFrio", "sangramentoHeroi", "veneno"})
        golpes.push_back({.valor = 1000, .dot = true, .dot_tipo = dot, .jogador = true});
    // One value serves for all the draws of a blow. 0.12 lies just above the block chance of 0.1
    // and above the dodge of 0.03, so an attribute that raises either of them changes the outcome.
    for (const A& golpe : golpes)
        for (const double sorte : {0.12, 0.3, 0.9}) {
            Acaso acaso({sorte});
            anotar(RegrasCombate::dano_recebido(ch, golpe, acaso)["dano"].real());
        }
    const Valor st = RegrasCombate::defesa(ch);
    // Once close by and once from afar, as some bonuses may depend on the distance.
    for (const double longe : {1, 50}) {
        const auto o = RegrasCombate::ofensa_pvp(ch, longe);
        anotar(o.bonus), anotar(o.penetracao), anotar(o.reducao_resist), anotar(o.precisao);
    }
    const Rendimento rende = rendimento(ch, st);
    anotar(rende.golpe), anotar(rende.por_ms());
    anotar(RegrasCombate::pocao(ch, "CHA")["cura"].real()), anotar(RegrasCombate::menos_recarga(st));
    anotar(RegrasCombate::mana_por_dano(st["manaPorDano"], 1000)), anotar(st["regenVida"].real());
    anotar(st["mag"].real());
    anotar(RegrasCombate::golpe_cru(st, st["spec"]["attributes"], dic({{"coefficient", 9}})));
    anotar(RegrasCombate::mais_veloz(ch, RegrasCombate::status(ch, JS::agora())));
    return r;
}

TEST_F(Combate, EveryAttributeIsWorthSomething) {
    // Skills, bosses and other players ask for these: see the tests of each.
    const std::set<std::string_view> FORA{"resistControle", "serenidade",  "equilibrio",    "frenesi",
                                          "concentracao",   "energiaCaos", "balanco",       "ressonancia",
                                          "instinto",       "cilada",      "magiaSangue",   "corrupcao",
                                          "magiaFogo",      "magiaGelo",   "artesVenenosas"};
    // The potion must exist here, because the fixture leaves the table of things empty and
    // `o_que_vale` drinks it.
    tabela("items", R"({"items": {"CHA": {"heal": {"hp": 50}}}})");
    // Gives the hero a title worth 0.2 of one attribute and nothing else. The title counts because
    // he also has the achievement it belongs to.
    const auto com = [&](std::string_view k) {
        // Written anew each time: the next line changes the table in place, and the attribute of
        // the round before would otherwise still be there.
        tabela("achievements", R"({"conquistas": [{"id": "c", "titulo": "T", "tituloBonus": {}}]})");
        dados().obter("achievements")["conquistas"][0]["tituloBonus"].por(k, 0.2);
        return o_que_vale(j(R"({"classId": "g", "titulo": "T", "conquistas": {"c": true}})"));
    };
    // The measure for all others is a title with an attribute that nobody knows. So the title
    // itself is the same in every round, and a difference can come from the attribute alone.
    const std::string sem = com("nada");
    // Holds both ways: an attribute outside FORA must change the text, and one inside it must not.
    // Whoever makes one of those count in `o_que_vale` has to take it off the list, and a new
    // attribute without effect fails until it gets one or is listed.
    for (const Atributo& a : ATRIBUTOS) EXPECT_NE(com(a.nome) == sem, !FORA.contains(a.nome)) << a.nome;
}

// S does 40 + 50 * 2 = 140, and with 1.75 and the factor of 2 that is 490. Of the class's two
// factors, 2 and 0.5, the larger one is used, not their product, so the bound becomes 980. It has
// to be an upper bound, whichever target is hit.
TEST_F(Combate, TheLargestHitCountsEverySkill) {
    const Valor ch = j(R"({"classId": "g"})");
    EXPECT_EQ(RegrasCombate::max_golpe(ch, 2), std::ceil((40 + 50 * 2) * 1.75 * 2));
    tabela("game", R"({"balanco": {"fClasse": {"g": {"dano": [2], "danoMonstro": [0.5]}}}})");
    EXPECT_EQ(RegrasCombate::max_golpe(ch, 2), std::ceil((40 + 50 * 2) * 2 * 1.75 * 2));
}

TEST_F(Combate, LevelsAgainstEachOther) {
    tabela("game",
           R"({"dificuldadeMonstro": {"faixas": [{"min": 5, "forca": 1.5, "porNivel": 0.1, "cor": "r"},
                                                         {"min": 0}, {"min": -100, "forca": 0.5}]},
        "pvp": {"balanco": {"danoPorClasse": {"g": 3, "h": 2}, "danoPorClasseNivel": {"g": [[1, 1], [20, 2]]}}}})");
    // The monster is 7 above him, and the first row whose `min` is reached applies. Its 1.5 grows
    // by 0.1 for each level beyond 5: 1.5 + 2 * 0.1 = 1.7.
    EXPECT_EQ(RegrasCombate::dificuldade(10, 17),
              j(R"({"min": 5, "forca": 1.5, "porNivel": 0.1, "cor": "r", "dif": 7, "mult": 1.7})"));
    // Three levels above falls into the row from 0, which names no strength and so means 1. Nine
    // below falls into the last one.
    EXPECT_EQ(RegrasCombate::forca_monstro(10, 13), 1);
    EXPECT_EQ(RegrasCombate::forca_monstro(10, 1), 0.5);
    // A level that is no number has no difficulty, and the answer is null instead of a row picked
    // by chance.
    EXPECT_TRUE(RegrasCombate::dificuldade(10, std::nan("")).nulo());
    // The lowest of the levels counts, but 0 means unknown and is skipped.
    EXPECT_EQ(RegrasCombate::nivel_ref(30, {12, 0, 40}), 12);

    // Between two rows the value runs in a straight line: level 10 is 9 of the 19 steps from 1 to
    // 20. Outside the rows the nearest end holds. The row by level also goes before the flat 3 of
    // the same class.
    for (const auto& [nivel, dano] : {std::pair{10, 1 + 9 / 19.0}, {60, 2.0}, {0, 1.0}})
        EXPECT_DOUBLE_EQ(RegrasCombate::pvp_classe("g", nivel).dano, dano) << nivel;
    EXPECT_EQ(RegrasCombate::pvp_classe("h", 9).dano, 2);
    EXPECT_FALSE(RegrasCombate::pvp_classe("h", 9).por_nivel);
}

// A short description names a creature, and the tables supply the rest: its key, level, life and
// marks. The factors rise with the level, so a wrong level shows in the life.
TEST_F(Combate, ADescriptionBecomesAMonster) {
    tabela("regions", R"({"regions": [{"id": "R", "name": "Charco", "levelMin": 3, "monsters": [
        {"name": "Sapo", "level": 2, "hp": 100, "atq": 10, "def": 0, "xp": 9, "category": "comum", "sprite": "s"},
        {"name": "Rei", "level": 3, "hp": 50, "atq": 40, "category": "elite"}]}, {"id": "VAZIA"}]})");
    tabela("animals", R"({"wild": {"lobo": {"name": "Lobo", "aggressive": true, "faixa": [3, 5]},
        "gato": {"name": "Gato", "biomes": ["mata"]}, "velho": {"guardado": true, "biomes": ["mata"]}}})");
    tabela("servidor",
           R"({"combate": {"fauna": {"vidaBase": 10, "vidaPorNivel": 5,
        "defesaBase": 0, "defesaPorNivel": 1, "xpBase": 2, "xpPorNivel": 1}}})");
    tabela(
        "game",
        R"({"balanco": {"fHP": [1, 2, 3], "fDEF": [9, 9, 9], "pveRitmo": {"categorias": ["comum"], "xp": [1, 10, 1]}},
        "naval": {"fallback": {"name": "Polvo", "hpPerLv": 10}, "pirate": {"name": "Corsário", "hpBase": 5, "hpPerLv": 1}}})");
    struct Caso {
        const char *descritor, *chave, *nome;
        double nivel, vida;
        bool elite, naval;
    };
    // Frog: 100 life times the factor 2 of level 2 is 200. Asking for an elite goes into the key,
    // but only a creature of that category becomes one. The wolf starts at the region's level 3:
    // 10 + 3 * 5 = 25, times 3 is 75. The pirate alone takes level 3, (5 + 3) * 3 = 24; with the
    // frog named he takes its level 2, (5 + 2) * 2 = 14.
    for (const Caso& c :
         {Caso{R"({"r": "R", "n": "Sapo"})", "r:R:Sapo:0", "Sapo", 2, 200, false, false},
          {R"({"r": "R", "n": "Sapo", "el": 1, "nv": 1})", "r:R:Sapo:1", "Sapo", 2, 200, false, true},
          {R"({"r": "R", "n": "Rei", "el": 1})", "r:R:Rei:1", "Rei", 3, 150, true, false},
          {R"({"r": "R", "n": "Rei", "nivel": 2})", "r:R:Rei:0", "Rei", 2, 150, false, false},
          {R"({"f": "lobo", "r": "R"})", "f:lobo:R", "Lobo", 3, 75, false, false},
          {R"({"nf": "R"})", "nf:R", "Polvo de Charco", 3, 270, false, true},
          {R"({"pi": "R"})", "pi:R:", "Corsário Lv3", 3, 24, false, true},
          {R"({"pi": "R", "n": "Sapo"})", "pi:R:Sapo", "Corsário Lv2", 2, 14, false, true}}) {
        const Valor k = RegrasCombate::tipo(j(c.descritor));
        EXPECT_EQ(k["chave"].vista(), c.chave);
        EXPECT_EQ(k["t"]["name"].vista(), c.nome);
        EXPECT_EQ(k["t"]["level"].real(), c.nivel) << c.chave;
        EXPECT_EQ(k["t"]["hp"].real(), c.vida) << c.chave;
        EXPECT_EQ(k["elite"].logico(), c.elite) << c.chave;
        EXPECT_EQ(k["naval"].logico(), c.naval) << c.chave;
    }
    const std::string longo = R"({"r": "R", "n": ")" + std::string(81, 'a') + "\"}";
    // Each of these leads to no creature: no dictionary, a name the region does not have, a region
    // without monsters, an unknown region, an unknown kind of description, and a name of 81
    // letters.
    for (const char* nada : {"3", R"({"r": "R", "n": "Rã"})", R"({"pi": "VAZIA"})",
                             R"({"f": "lobo", "r": "X"})", R"({"sv": 1})", longo.c_str()})
        EXPECT_TRUE(RegrasCombate::tipo(j(nada)).nulo()) << nada;

    const Valor sapo = RegrasCombate::tipo(j(R"({"r": "R", "n": "Sapo"})"))["t"];
    // The wolf's row has no attack, and it ends up with the same as the common frog of its region.
    EXPECT_EQ(RegrasCombate::tipo(j(R"({"f": "lobo", "r": "R"})"))["t"]["atq"], sapo["atq"]);
    // 9 times the 10 that stands for level 2.
    EXPECT_EQ(sapo["xp"].real(), 90);
    EXPECT_EQ(sapo["def"].real(), 0);
    // The factors are already in it. The same object comes back, so a second call does not
    // multiply the life again.
    EXPECT_TRUE(RegrasCombate::efetivo(sapo).mesmo(sapo));
    // Scaled to its own level it keeps its life, but it is worth no experience any more.
    const Valor igual = RegrasCombate::escalar_para(sapo, 2);
    EXPECT_EQ(igual["hp"].real(), 200);
    EXPECT_EQ(igual["xp"].real(), 0);

    const auto da = [](const char* regiao, const char* bioma) {
        std::string nomes;
        for (const auto& [chave, animal] : RegrasCombate::fauna_da_regiao(j(regiao), bioma))
            nomes += chave + " ";
        return nomes;
    };
    // The wolf comes through its range, 3 to 5, and the cat through its biome. `velho` has the
    // right biome too, but is held back by `guardado`.
    EXPECT_EQ(da(R"({"levelMin": 5})", "mata"), "lobo gato ");
    EXPECT_EQ(da("null", "gelo"), "");
}

class Saque : public Combate {
  protected:
    void SetUp() override {
        // Must come first, since it empties the table of things that the next line fills.
        Combate::SetUp();
        // CHA ends at level 5, so the monsters of level 9 below can give only BOM as a potion. The
        // order of the rarities and the weights of the pouch are chosen so that one draw decides
        // between two outcomes.
        tabela("items", R"({"raridade": {"ordem": ["Comum", "Raro"], "porAcao": {"Raro": 0.1}, "dropArma": 2},
            "items": {"PEDRA": {}, "BOLSA": {}, "COURO": {}, "OSSO": {}, "FORA": {}, "CHA": {"use": "potion", "heal": {"hp": 1}, "nivelMax": 5},
                "BOM": {"use": "potion", "heal": {"hp": 1}}, "ESPADA": {"use": "equip", "level": 7, "plano": true}, "ITM_DROPM_X": {"kind": "drop", "nivel": 9}},
            "bolsas": {"BOLSA": {"nivel": 7, "dinheiroBase": 10, "equipChance": 0.1, "extra": {"itens": ["COURO", "OSSO"], "pesos": [1, 3], "chance": 0.5}}},
            "armasDrop": {"7": {"chance": 0.2, "itens": ["ESPADA"]}}})");
        tabela(
            "bosses",
            R"({"chefes": {"x": {"saque": [{"item": "ITM_DROPM_X"}]}}, "geral": {"saqueAleatorio": {"incluir": {"equipamento": false}}}})");
        tabela(
            "drop_tables",
            R"({"tables": {"t": [{"item": "COURO", "chance": 0.1, "qty": [1, 1]}, {"item": "OSSO", "chance": 0.4, "qty": [2, 3]}]}})");
        tabela(
            "materials",
            R"({"dropsMonstro": [{"monstro": "Lobo cinzento", "chance": "50%", "id": "OSSO", "qtd": "2-4", "nome": "Osso"},
                                                 {"monstro": "lobo", "chance": "sempre", "id": "COURO"}]})");
    }
    // Writes the loot as `id*quantity:source`, in the order in which it was given, so a case also
    // checks the order of the rules.
    static std::string itens(const Valor& saque) {
        std::string r;
        for (const Valor& i : saque["itens"].elementos())
            r += i["id"].texto() + "*" + JS::texto(i["q"]) + ":" + i["de"].texto() + " ";
        return r;
    }
};

TEST_F(Saque, AKillGivesPouchOwnMaterialAndMoney) {
    tabela("game", R"({"melhoria": {"pedras": {"arma": "PEDRA"}, "drop": {"arma": 0.1}},
        "drops": {"taxaDrop": 0, "bolsaChance": 0.5, "eliteCoinMult": 4, "ouroMonstroPorNivel": {"10": 20, "1": 5}, "retirados": ["FORA"],
                  "materialProprio": {"ativo": true, "cadeia": [0.6, 0.2], "faunaSemOuro": true}, "pocoes": {"chance": 0.3, "modo": "uma"}}})");
    // FORA is on the list of the dead creature and the level is above its `acima`, but `retirados`
    // takes it out of the game.
    const Valor t = j(
        R"({"level": 9, "bolsa": "BOLSA", "xp": 7, "matsKill": [{"item": "FORA", "acima": 1}, {"item": "COURO"}]})");
    struct Caso {
        const char *nome, *mais;
        std::vector<double> sorte;
        const char* itens;
        double bronze;
    };
    // Ordinary: 0.05 is below 0.1 for the stone, 0.2 below 0.3 for a potion, 0.9 picks the potion,
    // and 0.4 is below 0.5 for the pouch. The last draw settles the material: 0.1 lies below both
    // links, 0.6 and 0.2, and gives two; 0.5 passes the first and gives one; 0.9 gives none. For
    // the elite a draw of 0.2 is enough for the stone, and the pouch is tried twice.
    for (const Caso& c : {Caso{"ordinary",
                               "{}",
                               {0.05, 0.2, 0.9, 0.4, 0.1},
                               "PEDRA*1:melhoria BOM*1:pocao BOLSA*1:bolsa COURO*2:mats ",
                               5},
                          {"unlucky", "{}", {0.5}, "COURO*1:mats ", 5},
                          {"elite: two pouches",
                           R"({"elite": true})",
                           {0.2, 0.5, 0.4, 0.4, 0.9},
                           "PEDRA*1:melhoria BOLSA*2:bolsa ",
                           20},
                          {"wild animal", R"({"t": {"fauna": true, "level": 60}})", {0}, "", 0}}) {
        const Valor morte = dic({{"t", t}});
        morte.fundir(j(c.mais));
        Acaso acaso(c.sorte);
        const Valor s = RegrasCombate::saque(morte, {}, acaso);
        EXPECT_EQ(itens(s), c.itens) << c.nome;
        // Level 9 has not reached the entry for 10, so the one for 1 holds: 5, or 5 * 4 = 20 for
        // the elite. `faunaSemOuro` leaves the wild animal without money, even at level 60.
        EXPECT_EQ(s["bronze"].real(), c.bronze) << c.nome;
    }
}

TEST_F(Saque, WithoutAPouchTheCreatureItselfIsWorthSomething) {
    tabela(
        "game",
        R"({"drops": {"words": {"": "FORA", "couro": "COURO", "carne": "OSSO"}, "coinByLevel": [[5, 1, 1], [60, 2, 4]]}})");
    struct Caso {
        const char* t;
        std::vector<double> sorte;
        const char* itens;
    };
    // The old wolf takes the row of another wolf: 0.4 is below 50%, and 0.9 gives 4 out of 2 to 4.
    // No word fits `nada`, and the rat leaves OSSO. In table `t`, 0.3 misses the 0.1 of COURO,
    // 0.39 hits the 0.4 of OSSO, and 0.9 gives 3 out of 2 to 3. The last rat, with an empty list
    // of its own, still gets the level 7 sword, as 0.1 is below 0.2.
    for (const Caso& c :
         {// row, its quantity; the second row's chance is no number; nothing on its list; no weapon; money
          Caso{R"({"name": "Lobo velho", "level": 6, "drops": "COURO / pele", "chance": "70%"})",
               {0.4, 0.9, 0, 0, 0, 0.6, 0.5},
               "OSSO*4:mat COURO*1:criatura "},
          {R"({"name": "Rato", "level": 6, "drops": "nada", "chance": "70%"})",
           {0.5, 0.9, 0.69, 0.9},
           "OSSO*2:criatura "},
          {R"({"name": "Rato", "level": 6, "dropTable": "t"})", {0.3, 0.39, 0.9}, "OSSO*3:criatura "},
          {R"({"name": "Rato", "level": 8, "ownDrops": []})", {0.1, 0, 0.04, 0.5}, "ESPADA*1:arma "}}) {
        Acaso acaso(c.sorte);
        EXPECT_EQ(itens(RegrasCombate::saque(dic({{"t", j(c.t)}}), {}, acaso)), c.itens) << c.t;
    }
}

TEST_F(Saque, PouchesAndBossesGiveMore) {
    tabela("game", R"({"drops": {}})");
    // material: yes, the second by weight, two links; a sword, rare; the only band of money, in its middle
    Acaso sorte({0.4, 0.3, 0.4, 0.05, 0, 0.04, 0.5, 0.5});
    // The weights 1 and 3 put the border at a quarter, so 0.3 takes OSSO. The table of drops is
    // empty here, so the built-in values apply to the rest.
    EXPECT_EQ(
        RegrasCombate::bolsa("BOLSA", 0, 0, sorte),
        j(R"({"itens": {"OSSO": 2}, "equips": [{"id": "ESPADA", "rarity": "Raro"}], "dinheiro": 20, "xpSaqueador": 8})"));
    // A thing that is no pouch gives null, not an empty pouch.
    EXPECT_TRUE(RegrasCombate::bolsa("PEDRA", 0, 0, sorte).nulo());

    Acaso premio({0, 0.99});
    // Equipment is shut out by `incluir`, which leaves the one drop of level 9. It still serves a
    // boss of 12, but not one of 13.
    EXPECT_EQ(RegrasCombate::boss_item(12, "g", premio),
              j(R"({"id": "ITM_DROPM_X", "q": 6, "de": "chefeAleatorio"})"));
    EXPECT_TRUE(RegrasCombate::boss_item(13, "g", premio).nulo());
}

// A blessing first, then the same scroll twice. The second scroll takes the place of the first,
// and neither touches the blessing: 0.2 remains, not 0.3 and not 0.1.
TEST_F(Combate, AScrollOfTradeTeachesAndEndsNoBlessing) {
    tabela("game", R"({"pergaminhosBuff": {"valor": 0.1, "producao": {"nome": "Ofício", "xpProf": true}}})");
    const Valor ch = dic();
    for (const bool bencao : {true, false, false}) {
        const Valor buff = RegrasCombate::buff_pergaminho("producao");
        buff.por("until", JS::agora() + 60000), buff.por("bencao", bencao);
        RegrasCombate::trocar_buffs(ch, lista({buff}));
    }
    EXPECT_DOUBLE_EQ(RegrasCombate::bonus_comida(ch, "xpProf"), 0.1 + 0.1) << "the blessing, and one scroll";
}

TEST_F(Combate, FoodScrollsAndServicesRunAndReplaceTheirOwn) {
    const double agora = JS::agora();
    const Valor ch = j(
        R"({"classId": "g", "buffsServidor": [{"perg": "xp"}, {"perg": "xp"}, {"comida": "coleta", "bonus": "xp", "value": 0.2},
                                                             {"skillId": "banho"}]})");
    // Without an end in the future none of them would count.
    for (const Valor& b : ch["buffsServidor"].elementos()) b.por("until", agora + 60000);
    EXPECT_DOUBLE_EQ(RegrasCombate::bonus_perg(ch, "xp"), 0.1 + 0.2);  // two scrolls count once
    EXPECT_DOUBLE_EQ(RegrasCombate::bonus_comida(ch, "coleta"), 0.2);

    tabela("servidor",
           R"({"combate": {"servicos": {"banho": {"buffs": [{"stat": "def", "valor": 0.1}], "segundos": 60},
                                                    "cura": {"cura": {"vida": 0.5}}}}})");
    // The first scroll is over now, and using a service clears it away.
    ch["buffsServidor"][0].por("until", 1);
    // Twice, because a second bath must replace the first and not add to it. Of the four entries
    // the spent scroll goes and the old bath gives way to the new one, so three remain.
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_EQ(
            RegrasCombate::efeito_servico(ch, "banho"),
            j(R"({"buff": {"segundos": 60, "buffs": [{"stat": "def", "value": 0.1, "skillId": "banho"}]}})"));
    EXPECT_EQ(ch["buffsServidor"].tamanho(), 3u);
    // Half of the 1000 life. The mana that the service does not mention becomes 0 and is not left
    // out.
    EXPECT_EQ(RegrasCombate::efeito_servico(ch, "cura"), j(R"({"cura": {"hp": 500, "mana": 0}})"));

    tabela(
        "items",
        R"({"items": {"CHA": {"heal": {"hp": 30}}, "BOLO": {"name": "Bolo", "comida": {"k": "vida", "v": 0.1, "min": 2,
        "mais": [{"k": "nada"}, {"k": "xp", "v": 0.2, "tb": "festa"}]}}}})");
    tabela("game", R"({"comidas": {"tipos": {"vida": {"stats": ["maxHp"]}, "xp": {"bonus": "xp"}}}})");
    ch.por("buffsServidor", j(R"([{"soma": {"curaRecebida": 0.1}, "value": 1}])"));
    ch["buffsServidor"][0].por("until", agora + 60000);
    // The 30 is a percentage of the full life: 300 of 1000, and 0.1 more through `curaRecebida`
    // makes 330.
    EXPECT_EQ(RegrasCombate::pocao(ch, "CHA"), j(R"({"kind": "hp", "cura": 330})"));
    const Valor bolo = RegrasCombate::buffs_comida("BOLO");
    // The cake names three effects, but `nada` is no kind that the table knows, and it is dropped
    // without spoiling the others.
    ASSERT_EQ(bolo.tamanho(), 2u);
    // Without a `tb` of its own an effect is named after its kind. The 2 minutes of the cake hold
    // for what stands in `mais` as well, hence 120000 ms below.
    EXPECT_EQ(bolo[0]["talentBuff"].vista(), "comida_vida");
    EXPECT_EQ(
        bolo[1],
        j(R"({"nome": "Bolo", "comida": "xp", "talentBuff": "festa", "stats": null, "bonus": "xp", "value": 0.2, "icon": null, "ms": 120000})"));
    EXPECT_TRUE(RegrasCombate::buffs_comida("CHA").nulo());
}
