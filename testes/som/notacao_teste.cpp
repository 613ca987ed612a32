/*
 * Feeds short scores to the reader and checks the keys, times and error messages that come out.
 * ler writes the motifs, and a fixed heading followed by the lines under test, to temporary files
 * and parses them, so a test states just the lines it is about.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "ferramentas/som/sintese/partitura.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

const Orquestra& orquestra() {
    static const Orquestra o("ferramentas/som/instrumentos.txt");
    return o;
}

std::string gravar(const std::string& nome, const std::string& texto) {
    const std::string arquivo = testing::TempDir() + nome;
    // The unnamed stream closes at the end of the statement, so the text is written out before the
    // path is given back.
    std::ofstream(arquivo) << texto;
    return arquivo;
}

const std::string CABECA =
    "nome Teste\nonde Aqui\ntempo 60\ncompasso 4\ntom C maior\nforma A\n"
    "voz flauta flauta o=4\nvoz harpa harpa o=4\nvoz caixa zabumba\nparte A\n";  // ten lines

Partitura ler(const std::string& partes) {
    const Motivos motivos = ler_motivos(gravar("motivos.txt", "a = 1:1 2:1\nb = @a+1 | 5:2\n"));
    return ler_partitura(gravar("peca.txt", CABECA + partes), motivos, orquestra());
}

std::vector<int> teclas(const Voz& voz) {
    std::vector<int> lista;
    for (const auto& e : voz.eventos) lista.push_back(e.tecla);
    return lista;
}

TEST(Notacao, MelodiaSobeCitaEEspera) {
    const Partitura p = ler("acordes 1 | 5\nflauta : @a*2 | 7,:.5 #4':.5 .:1 @a+7\n");
    // In C major from octave 4, @a*2 gives the motif two beats a note: 60, 62. The 7, is the B
    // below, 59; #4' is F sharp an octave up, 78; @a+7 lies seven degrees higher, 72, 74. The
    // fifth note begins at 4 + .5 + .5 + 1 = 6.
    EXPECT_THAT(teclas(p.vozes[0]), ElementsAre(60, 62, 59, 78, 72, 74));
    EXPECT_NEAR(p.segundos, 8, 1e-9);
    EXPECT_NEAR(p.vozes[0].eventos[4].segundo, 6, 0.01);
}

TEST(Notacao, FiguraSegueOsAcordes) {
    // Bass, its fifth, and the chord in the close position; then a held chord of three strings.
    const Partitura p = ler("acordes 1 | 4\nharpa ~ 1 : 0 q 1 2 // = - - -\n");
    const auto& eventos = p.vozes[1].eventos;
    // Four single notes in the first bar and three strings in the second make seven. The held
    // chord is F, A, C: classes 5, 9 and 0, which the set sorts.
    ASSERT_EQ(eventos.size(), 7U);
    EXPECT_EQ(eventos[0].tecla % 12, 0);
    EXPECT_EQ(eventos[1].tecla - eventos[0].tecla, 7);
    std::set<int> classes;
    for (size_t i = 4; i < 7; ++i) {
        classes.insert(eventos[i].tecla % 12);
        EXPECT_NEAR(eventos[i].dura, 4, 1e-9);
    }
    EXPECT_THAT(classes, ElementsAre(0, 5, 9));
}

TEST(Notacao, ErroDizALinha) {
    const std::pair<const char*, const char*> casos[] = {
        {"acordes 1\nflauta : 1:1 2:1 3:1\n", "peca.txt:12: flauta has 3 beats, parte A has 4"},
        {"acordes 1 | 1\nflauta : 1:3 | 2:5\n", "peca.txt:12: the bar line at beat 3 cuts a bar"},
        {"acordes 1\nflauta : 1:2 9:2\n", "peca.txt:12: \"9:2\" is no note"},
        {"acordes 1\nflauta : 1:x\n", "peca.txt:12"},
        {"acordes 1\nflauta : @nada\n", "peca.txt:12: unknown motif @nada"},
        {"acordes 1\n\n# comment\nflatua : 1:4\n", "peca.txt:14: unknown voice flatua"},
        {"acordes 1\nflauta 1:4\n", "peca.txt:12: write:"},
        {"acordes 1 | 8\n", "peca.txt:11: \"8\" is no chord"},
        {"acordes 1 |\n", "peca.txt:11: a bar without a chord"},
        {"acordes 1\ncaixa ~ 1 : D D D Z\n", "peca.txt:12: zabumba has no hit Z"},
        {"acordes 1\nharpa ~ 1 : 0 1 2\n", "peca.txt:12: a pattern of 3 signs"},
        {"acordes 1\nharpa ~ 0 : 0 1 2 3\n", "peca.txt:12: the step"},
        {"parte B = C\n", "peca.txt:11: there is no parte C"},
        {"tom H maior\nacordes 1\n", "peca.txt:11: \"H maior\" is no key"},
        {"acordes 1\nvoz nova orgao\n", "peca.txt:12: unknown instrument orgao"},
        {"acordes 1\nvoz nova harpa q=2\n", "peca.txt:12: unknown key q="},
    };
    for (const auto& [partes, esperado] : casos) {
        try {
            ler(partes);
            ADD_FAILURE() << "accepted: " << partes;
        } catch (const ErroDeTexto& e) {
            EXPECT_THAT(e.what(), HasSubstr(esperado));
        }
    }
}

}  // namespace
