// Crystals: what they cost, who may light them, and what comes back.
#include "cena.h"
#include "cliente/jogo/habilidades/talentos.h"
#include "motor/valores/json.h"

namespace {

// A hero of level 8 with 299 bronze, one short of the price that DevolverCustaOuro asks. Class m
// counts fragments by its points, class n by a list of levels.
struct Cristais : CenaDeTeste {
    Cristais() {
        dados().trocar("classes", json_ou_nulo(R"({"classes": [{"id": "m", "specializations": [{"id": "m",
            "talentSystem": {"points": 35, "devolverPorFragmento": 100}, "skills": [
            {"id": "BOLA", "pdfTalents": [{"tier": 1, "name": "a"}, {"tier": 1, "name": "b"}, {"tier": 2}, {"tier": 3}]},
            {"id": "GELO", "pdfTalents": [{"tier": 1}, {"tier": 2}, {"tier": 3}]}]}]},
            {"id": "n", "specializations": [{"id": "n", "talentSystem": {"niveis": [10, 20, 30, 40]}}]}]})"));
        ch.fundir(json_ou_nulo(
            R"({"classId": "m", "specId": "m", "level": 8, "currency": {"bronze": 299}, "talents": {}})"));
    }
    // Bound before the constructor's body runs, which already uses it. It is the live record, so
    // what a test changes here is what the rules read.
    const Valor& ch = estado().character;
    Valor sk(int i) const { return RegrasHab::spec(ch)["skills"][i]; }
};

}  // namespace

TEST_F(Cristais, FragmentosVemComONivel) {
    // Nothing before level 3, and from 60 on no more than the 35 points of the class.
    for (const auto& [nivel, ganhos] : {std::pair{1, 0}, {2, 0}, {3, 1}, {30, 17}, {60, 35}, {90, 35}})
        EXPECT_EQ(Talentos::ganhos(nivel), ganhos) << nivel;
    // Without an argument the hero's own level counts, and the extras are added: 1 + 2 = 3.
    ch.por("fragmentosExtra", 2), ch.por("level", 3);
    EXPECT_EQ(Talentos::ganhos(), 3);
    ch.por("classId", "n"), ch.por("specId", "n");
    // Levels 10, 20 and 30 are reached. Asked for a given level, it leaves the two extras out.
    EXPECT_EQ(Talentos::ganhos(30), 3);
}

TEST_F(Cristais, UmDeCadaCorESoComFragmentos) {  // four at level 8
    // The first digit is the tier and also the price, the second the place within that tier. T10
    // and T30 cost 1 + 3 = 4, all he has. An empty answer means that it worked.
    EXPECT_EQ(Talentos::escolher(sk(0), "verde", "T10"), "");
    EXPECT_EQ(Talentos::escolher(sk(0), "vermelha", "T30"), "");
    EXPECT_EQ(Talentos::gastos(), 4);
    EXPECT_EQ(Talentos::escolher(sk(1), "verde", "T10"), "sem Fragmentos do Caos (sobe de nível)");
    // It replaces T10 at the same price, so it works with nothing left to spend, and costs no
    // gold.
    EXPECT_EQ(Talentos::escolher(sk(0), "verde", "T11"), "");  // the other one of that colour
    EXPECT_EQ(Talentos::gastos(), 4);
    EXPECT_EQ(Talentos::aceso("BOLA", "verde"), "T11");
    // GELO has a single crystal of tier 2, so there is no place 9.
    EXPECT_EQ(Talentos::escolher(sk(1), "roxo", "T29"), "talento inválido");
    EXPECT_EQ(ch["currency"]["bronze"].real(), 299);
}

TEST_F(Cristais, DevolverCustaOuro) {
    ASSERT_EQ(Talentos::escolher(sk(0), "vermelha", "T30"), "");
    // Choosing a lit crystal again gives it back, at 100 for each fragment: 3 * 100 = 300, and he
    // has 299. After the refusal it stays lit.
    EXPECT_EQ(Talentos::escolher(sk(0), "vermelha", "T30"),
              "precisa de 300 de ouro para devolver os fragmentos");
    EXPECT_EQ(Talentos::aceso("BOLA", "vermelha"), "T30");
    ch["currency"].por("bronze", 300);
    EXPECT_EQ(Talentos::escolher(sk(0), "vermelha", "T30"), "");
    EXPECT_EQ(ch["currency"]["bronze"].real(), 0);
    EXPECT_EQ(Talentos::gastos(), 0);
}

TEST_F(Cristais, QuemGastouMaisDoQueTemRecebeTudoDeVolta) {
    // SUMIU is no skill of his class and costs nothing, so 4 spent against 4 earned is in order.
    ch.por("talents",
           json_ou_nulo(R"({"BOLA": {"verde": "T10", "vermelha": "T30"}, "SUMIU": {"roxo": "x"}})"));
    EXPECT_EQ(fragmentos::devolver(ch), "");
    // Level 3 earns one fragment. Now everything is cleared, SUMIU too, and he pays no gold for
    // it.
    ch.por("level", 3);
    EXPECT_EQ(fragmentos::devolver(ch),
              "Seus Fragmentos do Caos foram devolvidos: os cristais custavam 4 e você tem 1. Distribua de novo.");
    EXPECT_TRUE(ch["talents"].vazio());
}
