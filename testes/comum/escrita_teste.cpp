// How numbers and sentences are written for players.
#include <gtest/gtest.h>

#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/numeros.h"
#include "comum/texto.h"

// Each row runs one number through three formatters that must round differently: fmt takes halves
// away from zero (2.5 gives 3, -999.5 gives -1.000), fmt1 keeps one decimal, and Moeda::fmt takes
// the floor, so 999.5 stays 999 while -0.4 becomes -1.
TEST(Numeros, CadaFormaArredondaASuaManeira) {
    struct Caso {
        double n;
        const char *inteiro, *um_decimo, *dinheiro;
    };
    for (const Caso& c : std::initializer_list<Caso>{
             {0, "0", "0,0", "0"},
             {999.4, "999", "999,4", "999"},
             {999.5, "1.000", "999,5", "999"},
             {-999.5, "-1.000", "-999,5", "-1.000"},  // money goes down, also below zero
             {-0.4, "0", "-0,4", "-1"},
             {1.5, "2", "1,5", "1"},
             {2.5, "3", "2,5", "2"},
             {0.95, "1", "1,0", "0"},
             {12345.67, "12.346", "12.345,7", "12.345"},
             {1e6, "1.000.000", "1.000.000,0", "1.000.000"},
             {123456789012, "123.456.789.012", "123.456.789.012,0", "123.456.789.012"},
         }) {
        EXPECT_EQ(fmt(c.n), c.inteiro) << c.n;
        // As a double, 0.95 lies slightly below its written value, so printf-style rounding would
        // give 0,9; the row wants 1,0.
        EXPECT_EQ(fmt1(c.n), c.um_decimo) << c.n;
        EXPECT_EQ(Moeda::fmt(c.n), std::string(c.dinheiro) + " ouro") << c.n;
    }
    EXPECT_EQ(fmt(std::nan("")), "0");
    EXPECT_EQ(Moeda::fmt("muito"), "0 ouro");

    // The input is a fraction. A decimal shows only when it is needed, and -0.01% rounds to zero
    // without keeping its minus sign.
    EXPECT_EQ(fmt_pct(0.125), "12,5%");
    EXPECT_EQ(fmt_pct(0.12), "12%");
    EXPECT_EQ(fmt_pct(-0.0001), "0%");
    EXPECT_EQ(fmt_pct(12.5), "1.250%");
}

TEST(Frase, NomesENumerosEntramNaOrdem) {
    // A number put in by frase keeps its decimal point (7.5), unlike the comma that fmt1 writes.
    EXPECT_EQ(frase("%s deu %d de %s (%s%%)", "Lia", 3, 7.5, Valor(40)), "Lia deu 3 de 7.5 (40%)");
    EXPECT_EQ(frase("Olá, %s.", Valor()), "Olá, .");
    EXPECT_EQ(frase("%s e %s", "%s", "dois"), "%s e dois") << "what was put in is not filled again";
    // Sentences of tables may have any number of places.
    EXPECT_EQ(preencher("%s, %s e %s", {"um", "dois"}), "um, dois e %s");
    EXPECT_EQ(preencher("sem lugar", {"um"}), "sem lugar");
    // A %{one|many} choice uses up no value. The one before %d goes by the count that follows, not
    // by the seconds already written; the one after it goes by the count just written. Zero takes
    // the plural.
    constexpr const char* CARTAS = "%s por %d s: %{sobra|sobram} %d %{carta|cartas} de %s.";
    EXPECT_EQ(preencher(CARTAS, {"Lia", "5", "1", "Rui"}), "Lia por 5 s: sobra 1 carta de Rui.");
    EXPECT_EQ(preencher(CARTAS, {"Lia", "1", "0", "Rui"}), "Lia por 1 s: sobram 0 cartas de Rui.");
    // Braces without a percent sign are plain text, and a choice with no number to go by takes its
    // second form.
    EXPECT_EQ(frase("{F = descer.|Um botão desce.} %{um|dois}"), "{F = descer.|Um botão desce.} dois");
    // The sentence's own full stop is dropped when the value already ends in an exclamation mark,
    // even one inside a closing quote.
    EXPECT_EQ(frase("Missão aceita: %s.", "Silêncio, Peixe!"), "Missão aceita: Silêncio, Peixe!");
    EXPECT_EQ(frase("%s.", "Alguém: “Amanhã!”"), "Alguém: “Amanhã!”");
}

TEST(Texto, ONomeDizSeEEleOuEla) {
    // The last letter of the whole name cannot decide: "Ratazana de Cais" is feminine by its first
    // word, and "Pirata Raso" is masculine although that word ends in a.
    for (const char* ela : {"Ratazana de Cais", "Flor Melada", "A Última Baixa", "Traíra"})
        EXPECT_TRUE(texto::feminino(ela)) << ela;
    for (const char* ele : {"Rato-de-Rede", "Pirata Raso", "Chupa-Manga", "O Par da Noiva"})
        EXPECT_FALSE(texto::feminino(ele)) << ele;
    EXPECT_EQ(texto::concorda("solto", "Galinha") + texto::concorda("solto", "Pato"), "soltasolto");
    EXPECT_EQ(texto::com_artigo("em", "Sala da Prova"), "na Sala da Prova");
    // An article that opens the name is merged into the preposition, not repeated.
    EXPECT_EQ(texto::com_artigo("por", "O Engasgo"), "pelo Engasgo");
    EXPECT_EQ(texto::com_artigo("", "Moinho Engasgado"), "o Moinho Engasgado");
}

TEST(Escrita, TheLastHourOfASeasonIsToldInMinutes) {
    // One second already reads as a full minute, and an exact hour carries no "0 min".
    for (const auto& [ms, diz] : {std::pair{1e3, "1 min"},
                                  {59 * MINUTO_MS, "59 min"},
                                  {HORA_MS, "1 h"},
                                  {DIA_MS + 5 * HORA_MS, "1 dia e 5 h"}})
        EXPECT_EQ(duracao::em_dias(ms), diz);
}

TEST(Escrita, WhatATableSaysIsToldInItsLargestWholeUnit) {
    // A unit is used only if it divides the time evenly: 90 minutes is no whole number of hours,
    // and 36 hours no whole number of days.
    for (const auto& [min, diz] : {std::pair{1, "1 minuto"},
                                   {90, "90 minutos"},
                                   {60, "1 hora"},
                                   {36 * 60, "36 horas"},
                                   {72 * 60, "3 dias"}})
        EXPECT_EQ(duracao::de_regra(min * MINUTO_MS), diz);
}
