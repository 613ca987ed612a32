/*
 * Checks helpers that give Valor the loose rules of JavaScript: what counts as true, how text
 * turns into numbers, how halves round, and how values are read, sorted and cloned. The tests
 * share no state and can run in any order. Most walk a table of inputs and expected results.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "comum/js.h"

TEST(JS, Verdade) {
    for (const Valor& falso : {Valor(), Valor(false), Valor(0), Valor(0.0), Valor(std::nan("")), Valor("")})
        EXPECT_FALSE(JS::v(falso)) << escrever_json(falso);
    for (const Valor& certo : {Valor("0"), Valor(" "), lista(), dic(), Valor(-1), Valor(true)})
        EXPECT_TRUE(JS::v(certo)) << escrever_json(certo);
    EXPECT_EQ(JS::ou(Valor(0), 5), 5);
    EXPECT_EQ(JS::ou(Valor(""), "x"), "x");
    // ou replaces whatever counts as false, but nz keeps a real zero.
    EXPECT_EQ(JS::nz(0, 5).inteiro(), 0);
}

TEST(JS, Numeros) {
    const double nada = std::nan("");
    const std::pair<Valor, double> casos[] = {
        {"  12.5\t", 12.5}, {"", 0},       {"   ", 0},     {"12abc", nada}, {true, 1},
        {lista({1}), nada}, {nullptr, 0},  {"-3e2", -300}, {"+.5", 0.5},    {"5.", 5},
        {"+-5", nada},      {"inf", nada}, {"0x10", nada}, {"1 2", nada}};
    // NaN never equals itself, so it needs its own check. Blanks around a number are fine, but num
    // rejects trailing letters where parse_int stops at them.
    for (const auto& [valor, esperado] : casos) {
        const double n = JS::num(valor);
        EXPECT_TRUE(std::isnan(esperado) ? std::isnan(n) : n == esperado) << escrever_json(valor) << " " << n;
    }
    EXPECT_EQ(JS::parse_int("  -42abc"), -42);
    EXPECT_EQ(JS::parse_int("3.9"), 3);
    EXPECT_EQ(JS::parse_int(7.8), 7);
    EXPECT_TRUE(std::isnan(JS::parse_int("abc")));
}

TEST(JS, ArredondaMeiosParaCima) {
    // Halves go up, not away from zero: -2.5 gives -2, where std::round gives -3.
    const std::pair<double, double> casos[] = {{2.5, 3},     {-2.5, -2}, {-2.6, -3},
                                               {0.49999, 0}, {1.5, 2},   {-0.5, 0}};
    for (const auto& [x, esperado] : casos) EXPECT_EQ(JS::round(x), esperado);
}

TEST(JS, LeituraPorChaveOuIndice) {
    const Valor l = lista({0, 1, "dois"}), d = dic({{"a", dic({{"b", 0}})}, {"7", "sete"}});
    EXPECT_EQ(JS::g(l, 2.7).texto(), "dois");
    // A fraction above zero is cut off, but -0.5 must not become index 0.
    EXPECT_EQ(JS::g(l, -0.5, 9).inteiro(), 9);
    EXPECT_EQ(JS::g(l, 3, 9).inteiro(), 9);
    EXPECT_EQ(JS::g("texto", 0, 9).inteiro(), 9);
    EXPECT_EQ(JS::g(d, 7).texto(), "sete");
    // The stored 0 is found and must not be replaced by the fallback.
    EXPECT_EQ(JS::caminho(d, {"a", "b"}, 9).inteiro(9), 0);
    EXPECT_EQ(JS::caminho(d, {"a", "c"}, 9).inteiro(), 9);
}

TEST(JS, OrdenarGuardaAOrdemDosIguais) {
    const Valor l =
        lista({lista({2, "a"}), lista({1, "b"}), lista({2, "c"}), lista({1, "d"}), lista({0, "e"})});
    // Sorting returns a new list and leaves l as it was.
    const Valor s = JS::ordenar(l, [](const Valor& a, const Valor& b) { return a[0].real() - b[0].real(); });
    EXPECT_EQ(escrever_json(s), R"([[0,"e"],[1,"b"],[1,"d"],[2,"a"],[2,"c"]])");
    EXPECT_EQ(l[0][1].texto(), "a");
    // Cloning turns a whole number into a Real.
    EXPECT_EQ(JS::clonar(lista({5}))[0].tipo(), Valor::Tipo::Real);
}
