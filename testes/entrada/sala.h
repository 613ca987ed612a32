// Where the game begins, for tests: a stage without a window, a user's folder of its own, small tables, and a
// server that says what the test tells it to and remembers what it was asked.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "comum/dados.h"
#include "motor/palco/robo.h"
#include "motor/rede/porta_web.h"
#include "motor/valores/json.h"

struct ServidorFalso {
    PortaWeb porta;
    // By request; one that has none here is answered with nothing but `ok`.
    std::map<std::string, std::function<Valor(const Valor&)>> respostas;
    std::vector<std::string> pedidos;  // "pers:lista {}"
    int64_t linha = 0;

    ServidorFalso();
    std::string endereco() const { return "ws://127.0.0.1:" + std::to_string(porta.porta()); }
    void responder(const std::string& tipo, const char* json);
    void avisar(const char* tipo, const char* json);
    void cair() { porta.fechar(linha, 1000); }
};

struct Sala : testing::Test {
    // Time goes on with the frames: a busy machine makes nobody late.
    static constexpr double QUADRO = 0.005;
    static inline int64_t us = 1'000'000;
    static Laco& o_laco() {
        static thread_local Laco unico{[] { return Monotonico{us / 1000}; }};
        return unico;
    }

    Laco& tempo = o_laco();
    Palco palco{{.janela = false}};
    Robo robo{palco};
    ServidorFalso servidor;

    Sala();
    ~Sala() override;
    static std::string guardado(const std::string& arquivo);  // in the user's folder; "" when missing
    // So many seconds at once, in steps of `passo`.
    void passar(double segundos, double passo = 0.1);
};
