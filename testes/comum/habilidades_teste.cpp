// What skills cost, how soon they are ready again, how hard they may hit; and the third class.
#include "comum/js.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "testes/comum/tabelas.h"

namespace {

class Habilidades : public ::testing::Test {
  protected:
    void SetUp() override {
        tabela("game", "{}");
        tabela("items", "{}");
        tabela("classes", R"({"classes": [{"id": "g", "specializations": [{"id": "g", "attributes": {
            "hp1": 9, "hp60": 9, "mana1": 200, "mana60": 200, "atq1": 50, "atq60": 50, "mag1": 10, "mag60": 10,
            "def1": 1, "def60": 1, "mdef1": 1, "mdef60": 1},
            "passives": [{"id": "P", "unlockLevel": 9, "efeito": {"tipo": "absorcaoEnergia", "vale": {"licencas": [{"o": "apressa", "quais": "*"}]}}}],
            "skills": [
            {"id": "A", "combatProfile": "bola", "cooldownMs": 10000, "coefficient": 2, "pdfTalents": [
                {"mod": {"stat": "cooldown", "value": -0.95}}, {"tier": 2, "efeito": {"tipo": "recargaMenos", "ms": "500"}},
                {"tier": 4, "efeito": {"tipo": "tiroDuplo", "vale": {"licencas": [{"o": "duas"}]}}}, {"tier": 1, "mod": {"stat": "power", "value": 0.5}},
                {"tier": 1, "efeito": {"tipo": "tiroDuplo", "vale": {"licencas": [{"o": "duas"}]}}}, {"tier": 3, "efeito": {"tipo": "tiroDuplo", "vale": {"licencas": [{"o": "duas"}]}}}]},
            {"id": "B", "combatProfile": "salto", "vale": {"fator": 1.3}, "talents": [
                {"stage": 5, "options": [{"key": "z", "mod": {"stat": "cost", "value": 1}}]},
                {"stage": 2, "options": [{"key": "a", "efeito": {"tipo": "recarregaSkills", "perfis": ["bola"], "vale": {"licencas": [{"o": "apressa", "campo": "perfis"}]}}}]}]},
            {"id": "C", "combatProfile": "furiaEspirito", "vale": {"fator": 0.5, "licencas": [{"o": "adianta"}]}}]}]}],
            "terceira": {"nivel": 0, "classes": {"g": {"nome": "Mestre", "ultimates": [{"id": "U"}, {"id": "V"}]}}}})");
    }
    // GoogleTest builds a new fixture for each test, so changes to this character do not leak into
    // the next one. It starts at level 5, below the 9 that opens passive P.
    const Valor ch = j(R"({"classId": "g", "level": 5, "passBar": ["P"], "talents": {}})");
    static Valor sk(const Valor& ch, const char* id) { return RegrasHab::skill(ch, id); }
    void escolher(const char* skill, const char* cores) { ch["talents"].por(skill, j(cores)); }
};

}  // namespace

TEST_F(Habilidades, TwoTalentsOfEachColourAreOfferedAndOneCounts) {
    // Writes the groups as text, with a bar closing each one, so that an empty colour still shows.
    const auto chaves = [&](const char* id) {
        std::string r;
        for (const auto& g : RegrasHab::grupos(sk(ch, id))) {
            for (const auto& o : g.opcoes) r += o.chave + " ";
            r += "| ";
        }
        return r;
    };
    // A talent key is T, tier and place within the tier. The entry without a tier counts as tier 1
    // and becomes T10; the third one of tier 1 and the one of tier 4 are not offered.
    EXPECT_EQ(chaves("A"), "T10 T11 | T20 | T30 | ");
    // Groups follow the stage, not the order in the table: 2 goes to the first colour and 5 to the
    // last, with the middle one left empty.
    EXPECT_EQ(chaves("B"), "2a | | 5z | ");

    // T99 does not exist, so two of the three choices count, and only T11 adds power.
    escolher("A", R"({"verde": "T11", "roxo": "T99", "vermelha": "T30"})");
    EXPECT_EQ(RegrasHab::escolhidos(ch, sk(ch, "A")).size(), 2u);
    EXPECT_EQ(RegrasHab::mods(ch, sk(ch, "A")).power, 0.5);
}

TEST_F(Habilidades, CostAndCooldownFollowTheTalents) {
    EXPECT_EQ(RegrasHab::recarga(ch, sk(ch, "A")), 10000);
    // B has no cooldownMs of its own and falls back to 5000.
    EXPECT_EQ(RegrasHab::recarga(ch, sk(ch, "B")), 5000);
    EXPECT_EQ(RegrasHab::custo(ch, sk(ch, "A")), 10);
    escolher("A", R"({"verde": "T10", "roxo": "T20"})");
    // T10 asks for 95% off, but the percentage stops at 80%, leaving 2000. The flat 500 of T20
    // comes off after that limit, which gives 1500.
    EXPECT_EQ(RegrasHab::recarga(ch, sk(ch, "A")), 10000 * 0.2 - 500);
    EXPECT_EQ(RegrasHab::talento_soma(ch, sk(ch, "A"), "recargaMenos", "ms"), 500);
    escolher("B", R"({"vermelha": "5z"})");
    // A cost value of 1 means 100% more, so 10 becomes 20.
    EXPECT_EQ(RegrasHab::custo(ch, sk(ch, "B")), 20);
    EXPECT_EQ(RegrasHab::custo(ch, j(R"({"semMana": true})")), 0);
}

TEST_F(Habilidades, OthersMayMakeASkillReadySooner) {
    const auto quais = [&] {
        std::string r;
        for (const char* id : {"A", "B", "C"}) r += RegrasHab::dinamica(ch, sk(ch, id)) ? id : "";
        return r;
    };
    EXPECT_EQ(quais(), "C");  // by itself
    // The talent sits on B but speeds up skills of profile "bola", which is A's. A therefore joins
    // the list while B does not.
    escolher("B", R"({"verde": "2a"})");
    EXPECT_EQ(quais(), "AC");
    ch.por("level", 9);  // the passive is open now, and speeds up everything
    EXPECT_EQ(quais(), "ABC");

    // The double use must be chosen: while T30 is only on offer, A has one use.
    EXPECT_FALSE(RegrasHab::dois_usos(ch, sk(ch, "A")));
    escolher("A", R"({"vermelha": "T30"})");
    EXPECT_TRUE(RegrasHab::dois_usos(ch, sk(ch, "A")));
}

TEST_F(Habilidades, AHitHasACeiling) {
    EXPECT_EQ(RegrasHab::max_basico(ch, 2), 50 * 1.75 * 2);
    // Attack 50 times the skill's coefficient 2, then the same factors as the basic hit. With T11
    // a further 1.5 comes from its power of 0.5.
    EXPECT_EQ(RegrasHab::max_golpe(ch, sk(ch, "A"), 2), 50 * 2 * 1.75 * 2);
    escolher("A", R"({"verde": "T11"})");
    EXPECT_EQ(RegrasHab::max_golpe(ch, sk(ch, "A"), 2), 50 * 2 * 1.5 * 1.75 * 2);
}

TEST_F(Habilidades, ItsTextSaysWhatItDoesToAPlayer) {
    // The effect is found by words in the description, whatever their case or accents. Freezing
    // wins over the burn in the same sentence, cold burn is a kind of its own, and the 900 comes
    // from the durations passed as second argument.
    for (const auto& [texto, sai] :
         {std::pair{"Congela o alvo e causa queimadura.", R"({"tipo": "atordoamento", "ms": 1500})"},
          {"ENRAÍZA? Não: enraiza.", R"({"tipo": "enraizado", "ms": 900})"},
          {"Queimadura de frio", R"({"tipo": "queimaduraFrio", "ms": 4000})"},
          {"Um tapa.", "null"}})
        EXPECT_EQ(RegrasHab::efeito_pvp(dic({{"description", texto}}), j(R"({"enraizado": 900})")), j(sai))
            << texto;
    // A duration given as a field needs no description, and a stun is cut to 3000 ms.
    EXPECT_EQ(RegrasHab::efeito_pvp(j(R"({"atordoaMs": 9000})")),
              j(R"({"tipo": "atordoamento", "ms": 3000})"));
}

TEST_F(Habilidades, TheThirdClassBringsUltimates) {
    EXPECT_EQ(RegrasTerceira::pode(j(R"({"classId": "outra"})")), "escolha a subclasse primeiro (nível 20)");
    // pode answers with the reason for refusal, so a false result means the character may go
    // ahead. Level 5 is enough here because the table sets the required level to 0.
    EXPECT_FALSE(RegrasTerceira::pode(ch));
    // An ultimate cannot be found as a skill until the third class is on.
    EXPECT_TRUE(RegrasHab::skill(ch, "V").nulo());
    ch.por("terceira", j(R"({"on": true, "ult": "sumiu"})"));
    EXPECT_EQ(RegrasTerceira::pode(ch), "você já tem a 3ª classe");
    EXPECT_EQ(RegrasHab::skill(ch, "V")["id"].vista(), "V");
    // The stored choice "sumiu" names no ultimate, so the first of the class takes the slot.
    EXPECT_EQ(RegrasTerceira::no_espaco(ch)["id"].vista(), "U");
    EXPECT_TRUE(RegrasTerceira::aura_ligada(ch));
    ch["terceira"].por("cdAte", JS::agora() + 5000);
    EXPECT_GT(RegrasTerceira::recarga_restante(ch), 0);

    // This table gives no level, so the default of 50 applies. The class must be switched off
    // first, or the answer would be that the character already has it.
    tabela("classes", R"({"terceira": {"classes": {"g": {}}}})");
    ch["terceira"].por("on", false);
    EXPECT_EQ(RegrasTerceira::pode(ch), "chegue ao nível 50");
}
