/*
 * Checks the value type that carries the game's data, the hash of its texts, and the reading and
 * writing of JSON. A Valor can be null, a number, a text, a list or a dictionary; reading from it
 * does not fail, and copies share the same content. The JSON tests go both ways: what is written
 * must read back to the same text, and what is not whole JSON must be refused.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include <functional>
#include <set>

#include "motor/valores/dispersao.h"
#include "motor/valores/json.h"
#include "motor/valores/valor.h"

TEST(Valor, LeituraETotalENadaInsere) {
    const Valor v = dic({{"a", dic({{"b", 0}})}, {"l", lista({1, "dois"})}});
    EXPECT_EQ(v["a"]["b"].inteiro(9), 0);
    // Each step through something missing gives null again, so a long path needs no checks in
    // between and ends in the given 9.
    EXPECT_EQ(v["x"]["y"][3].inteiro(9), 9);
    EXPECT_EQ(v["l"][1].texto(), "dois");
    EXPECT_TRUE(v["l"][-1].nulo());
    EXPECT_TRUE(v["l"][2].nulo());
    // A text is not taken for an index, even if it looks like one.
    EXPECT_TRUE(v["l"]["1"].nulo());
    EXPECT_EQ(v.tamanho(), 2u);
}

TEST(Valor, ListasEDicionariosSaoPartilhadosSoCloneCopia) {
    const Valor a = dic({{"bolsa", lista({1})}});
    const Valor b = a, c = a.clonar();
    // const holds the handle and not the content, so the list can grow through b, and a sees it.
    // The clone has a list of its own.
    b["bolsa"].juntar(2);
    EXPECT_EQ(a["bolsa"].tamanho(), 2u);
    EXPECT_EQ(c["bolsa"].tamanho(), 1u);
}

TEST(Valor, DicionarioGrandeGuardaAOrdemEAchaDepoisDeTirar) {
    const Valor d = dic();
    for (int i = 0; i < 500; ++i) d.por("uma chave comprida numero " + std::to_string(i), i);
    for (int i = 0; i < 500; i += 2) EXPECT_TRUE(d.tirar("uma chave comprida numero " + std::to_string(i)));
    d.por("nova", -1);
    // 500 less the 250 even ones, and the new one. The odd numbers must then still come in the
    // order they were put in, and be found by their keys.
    ASSERT_EQ(d.tamanho(), 251u);
    int esperado = 1;
    for (const auto& [chave, valor] : d.itens()) {
        if (chave == "nova") continue;
        EXPECT_EQ(valor.inteiro(), esperado);
        EXPECT_EQ(d[chave].inteiro(), esperado);
        esperado += 2;
    }
    EXPECT_TRUE(d["uma chave comprida numero 2"].nulo());
}

// Texts of 16 bytes that the standard library's hash cannot tell apart: its second half undoes the first.
std::string texto_que_colide(uint64_t i) {
    // The 16 is the length of the text, which the hash mixes into its starting value. FIM is the
    // state that every text shall end in.
    constexpr uint64_t MUL = 0xc6a4a7935bd1e995, SEMENTE = 0xc70f6907 ^ 16 * MUL, FIM = 0x0123456789abcdef;
    uint64_t inverso = MUL;
    // Finds the number that undoes the multiplication modulo 2^64. An odd number is its own
    // inverse in the lowest 3 bits, and each round doubles the bits that are right: 6, 12, 24, 48,
    // then all 64. The sixth is to spare.
    for (int n = 0; n < 6; ++n) inverso *= 2 - MUL * inverso;
    const auto mexer = [](uint64_t k) {
        k *= MUL;
        return (k ^ k >> 47) * MUL;
    };
    // mexer run backwards. The shift undoes itself when done twice, because 47 + 47 is more than
    // 64 bits.
    const auto desfazer = [&](uint64_t k) {
        k *= inverso;
        return (k ^ k >> 47) * inverso;
    };
    // After the first half the state is (SEMENTE ^ mexer(i)) * MUL. The second half is chosen so
    // that its mixed form turns exactly this into FIM, whatever i was.
    const uint64_t partes[] = {i, desfazer((SEMENTE ^ mexer(i)) * MUL ^ FIM)};
    return {reinterpret_cast<const char*>(partes), sizeof partes};
}

TEST(Dispersao, NinguemEscolheTextosQueCaemNoMesmoLugar) {
    std::set<size_t> padrao, nossa;
    for (uint64_t i = 0; i < 1000; ++i) {
        const std::string t = texto_que_colide(i);
        padrao.insert(std::hash<std::string_view>{}(t));
        // Just the lowest 28 bits are kept, which must spread as well. A thousand texts over 2^28
        // places hardly ever meet, so more than 990 leaves ample room.
        nossa.insert(Dispersao{}(t)&0xFFFFFFF);
    }
    EXPECT_EQ(padrao.size(), 1u) << "then these texts prove nothing";
    EXPECT_GT(nossa.size(), 990u);
    EXPECT_EQ(Dispersao{}({}), Dispersao{}(""));
    // The length counts, not the first zero byte, so ab and ab with a zero behind it are different
    // texts.
    EXPECT_NE(Dispersao{}("ab"), Dispersao{}(std::string_view("ab\0", 3)));
}

TEST(Valor, PorNoLugarDoQueContemOProprioValor) {
    Valor d = dic({{"filho", dic({{"neto", lista({7})}})}});
    // The new value lives inside the one that it replaces. If the old one were let go first, the
    // list would be gone before it was stored.
    d.por("filho", d["filho"]["neto"]);
    EXPECT_EQ(d["filho"][0].inteiro(), 7);
    d = d["filho"];
    EXPECT_EQ(d[0].inteiro(), 7);
}

TEST(Json, NumerosTemUmaSoForma) {
    const std::pair<Valor, const char*> casos[] = {
        {5, "5"},
        {5.0, "5"},
        {-0.0, "0"},
        {0.1, "0.1"},
        {1.5e300, "1.5e+300"},
        {1767182400000.0, "1767182400000"},
        {2.5, "2.5"},
        {std::nan(""), "null"},
        {std::numeric_limits<double>::infinity(), "null"},
        {int64_t{1} << 60, "1152921504606846976"},
    };
    for (const auto& [valor, texto] : casos) {
        EXPECT_EQ(escrever_json(valor), texto);
        // Back from the text to the same text, so that a saved file does not change by being read
        // and saved again.
        EXPECT_EQ(escrever_json(json_ou_nulo(texto)), texto);
    }
}

TEST(Json, TextoVaiEVolta) {
    const char* texto = R"({"b":["\"\\\n\u0001","ção 🌀",null,true],"a":{"z":1,"c":[]}})";
    EXPECT_EQ(escrever_json(json_ou_nulo(texto)), texto);
    EXPECT_EQ(escrever_json_ordenado(json_ou_nulo(texto)),
              R"({"a":{"c":[],"z":1},"b":["\"\\\n\u0001","ção 🌀",null,true]})");
    EXPECT_EQ(json_ou_nulo(R"("\ud83c\udf00\ud800")").texto(), "🌀\xEF\xBF\xBD");
}

TEST(Json, RecusaOQueNaoEJsonInteiro) {
    // Among these are a raw control character, a byte that UTF-8 does not know, and half of a
    // surrogate pair written as UTF-8 bytes.
    for (const char* texto : {"", "{", "[1,]", "{\"a\" 1}", "{a:1}", "01x", "1 2", "\"\x01\"", "\"\xff\"",
                              "nul", "-", "1.", "\"\\x\"", "\"\xed\xa0\x80\""})
        EXPECT_FALSE(ler_json(texto)) << texto;
    // So many open brackets must end in a refusal, not in a stack that overflows.
    EXPECT_FALSE(ler_json(std::string(100000, '[')));
    ErroJson erro;
    EXPECT_FALSE(ler_json("{\n\"a\":1,\n oi}", &erro));
    EXPECT_EQ(erro.linha, 3);
}

TEST(Json, WhatWasWrittenCanBeReadHoweverDeep) {
    Valor fundo = lista({7});
    // This makes 301 lists, one in another, each with a 7 behind the inner one, so the reader must
    // also find its way back out of each. Its limit of depth may not lie below what the writer
    // puts out.
    for (int i = 0; i < 300; ++i) fundo = lista({fundo, 7});
    const std::string texto = escrever_json(fundo);
    EXPECT_EQ(escrever_json(json_ou_nulo(texto)), texto);
}
