// The line between players and server, over real sockets.
#include "servidor/rede/rede_servidor.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <random>
#include <stdexcept>

#include "cliente/rede/tabelas.h"
#include "comum/dados.h"
#include "motor/rede/quadro_ws.h"
#include "servidor/rede/resultado.h"
#include "testes/casa/casa.h"

using testing::HasSubstr;

// Tries the server's network side with server and clients in one process, sharing one loop, so a
// test can add its own handlers and read the server's state directly. Visita speaks the protocol:
// numbered requests, answers that carry the number, and notices without one. Ponta writes raw
// bytes, for what a well-behaved client would not send. Each test starts with abrir, connects,
// provokes something and, where the outcome takes time, waits with ate until the server has dealt
// with it.
class RedeDoServidor : public Casa {};

TEST_F(RedeDoServidor, GreetsAndAnswers) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    // Milliseconds since 1970; in seconds it would be a thousand times too small.
    EXPECT_TRUE(j.pedir("ping")["agora"].real() > 1.6e12);
    EXPECT_EQ(j.aviso("ola"), dic({{"versao", 3}, {"itens", 2}}));
    // An unknown name is sent back cut short: 100 characters asked, 40 returned.
    EXPECT_EQ(j.pedir(std::string(100, 'x'))["erro"], Valor("Pedido desconhecido: " + std::string(40, 'x')));

    EXPECT_EQ(j.pedir("admin:nada")["erro"], Valor("Entre na conta primeiro."))
        << "one answers for the family";
    // A name has one handler; a second one is refused when it is registered, not when it is
    // called.
    EXPECT_THROW(servidor->rede.servir("ping", [](const Conexao::Ref&, const Valor&) {}), std::logic_error);
}

TEST_F(RedeDoServidor, NoticesComeBeforeTheAnswerAndLateAnswersFindTheirRequest) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    servidor->rede.servir("avisa", [&](const Conexao::Ref& cx, const Valor&) {
        servidor->rede.avisar(cx, "antes", dic({{"n", 1}}));
        return feito();
    });
    Ponta p(servidor->porta());
    p.abrir_ws("/");
    p.mandar_texto(R"([7,"avisa",{}])");
    const std::string tudo = p.ate_receber(R"([7,{"ok":true}])");
    // Reads the raw bytes because their order is the point. If the notice were missing, find would
    // give npos, the largest number, and this would fail as well.
    EXPECT_LT(tudo.find(R"(["antes",{"n":1}])"), tudo.find("[7,"));

    struct Lento {
        // Takes its arguments by value: they are used after the pause, when references to the
        // caller's could be gone.
        static Tarefa<Valor> responder(Conexao::Ref, Valor m) {
            co_await espera(m["s"].real());
            co_return feito({{"s", m["s"]}});
        }
    };
    servidor->rede.servir("lento", Lento::responder);
    std::vector<double> ordem;
    struct Pedido {
        static Tarefa<void> fazer(Visita* j, double s, std::vector<double>* ordem) {
            const Valor m = dic({{"s", s}});
            const Valor r = co_await j->rede.pedir("lento", m);
            ordem->push_back(r["s"].real());
        }
    };
    // The slow one is asked first and answered last; each answer comes back to its own request and
    // not to the oldest.
    laco().iniciar(Pedido::fazer(&j, 0.2, &ordem));
    laco().iniciar(Pedido::fazer(&j, 0.01, &ordem));
    ASSERT_TRUE(ate([&] { return ordem.size() == 2; }));
    EXPECT_EQ(ordem, (std::vector<double>{0.01, 0.2}));
}

TEST_F(RedeDoServidor, WhatAHandlerThrowsIsAnsweredAndUndone) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    servidor->rede.servir("quebra", [&](const Conexao::Ref&, const Valor&) -> Valor {
        // The row is written before the throw, so finding none afterwards shows that the
        // transaction was taken back.
        servidor->banco.transacao([&]() -> bool {
            servidor->banco.registrar("teste:quebra");
            throw std::runtime_error("de propósito");
        });
        return feito();
    });
    struct Depois {
        static Tarefa<Valor> quebrar(Conexao::Ref, Valor) {
            // Throws after a pause, when the call that started it has already returned; a catch
            // around that call alone would miss it.
            co_await proximo_quadro();
            throw std::runtime_error("de propósito, mais tarde");
        }
    };
    servidor->rede.servir("quebra depois", Depois::quebrar);
    for (const char* tipo : {"quebra", "quebra depois"})
        EXPECT_EQ(j.pedir(tipo)["erro"], Valor("Erro no servidor."));
    EXPECT_EQ(servidor->banco.valor("SELECT COUNT(*) FROM registros WHERE tipo = 'teste:quebra'"), Valor(0));
    EXPECT_FALSE(servidor->banco.em_transacao());
    EXPECT_TRUE(j.pedir("ping")["ok"].logico());
}

TEST_F(RedeDoServidor, FloodEndsTheLineWithAReason) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    int contados = 0;
    servidor->rede.servir("conta", [&](const Conexao::Ref&, const Valor&) { ++contados; });
    bool perdeu = false;
    j.rede.conexao_mudou.ligar([&](bool ligado) { perdeu = !ligado; });
    // Nobody waits for an answer here, so all 500 go out in a row; 80 reach the handler and then
    // the line ends. The ping after them finds no line, and its request ends with an error instead
    // of waiting on.
    for (int i = 0; i < 500; ++i) j.rede.mandar("conta");
    const Valor pendente = j.pedir("ping");
    EXPECT_EQ(pendente["erro"], Valor("Conexão perdida."));
    EXPECT_TRUE(perdeu);
    EXPECT_EQ(contados, 80);
    EXPECT_EQ(j.aviso("aviso"), dic({{"texto", "Mensagens demais: conexão encerrada."}, {"codigo", 4008}}));
    EXPECT_EQ(servidor->banco.valor("SELECT COUNT(*) FROM registros WHERE tipo = 'rede:excesso'"), Valor(1));

    Ponta surda(servidor->porta());
    surda.abrir_ws("/");
    for (int i = 0; i < 500; ++i) surda.mandar_texto("[]");
    EXPECT_THAT(surda.ate_fechar(), HasSubstr("Mensagens demais"));

    // After a stall of the server what piled up is forgiven, but only once.
    Visita outro;
    ASSERT_TRUE(outro.entrar(servidor->porta()));
    // Pretends a stall of 10 s that keeps the same numero. The first 500 are let through, making
    // 80 + 500 = 580; the second 500 meet a pause already used up.
    servidor->rede.pausa = [] { return Batida::Pausa{.numero = 1, .ms = 10000}; };
    for (int i = 0; i < 500; ++i) outro.rede.mandar("conta");
    EXPECT_TRUE(outro.pedir("ping")["ok"].logico());
    EXPECT_EQ(contados, 580);
    for (int i = 0; i < 500; ++i) outro.rede.mandar("conta");
    EXPECT_EQ(outro.pedir("ping")["erro"], Valor("Conexão perdida."));
}

TEST_F(RedeDoServidor, WhoseLineHungMayCatchUpOnce) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    ASSERT_TRUE(j.pedir("conta:convidado")["ok"].logico());
    // After 8 quiet seconds 201 messages pass, more than the 80 of the flood test; the next 200
    // come without such a silence before them.
    passar(8);
    for (int i = 0; i < 200; ++i) j.rede.mandar("ping");
    EXPECT_TRUE(j.pedir("ping")["ok"].logico());
    for (int i = 0; i < 200; ++i) j.rede.mandar("ping");
    EXPECT_EQ(j.pedir("ping")["erro"], Valor("Conexão perdida."));
}

TEST_F(RedeDoServidor, WhoKeepsItBusyWaitsForTheOthers) {
    abrir();
    Visita pesado, leve;
    ASSERT_TRUE(pesado.entrar(servidor->porta()) && leve.entrar(servidor->porta()));
    std::vector<int> feitos;
    servidor->rede.servir("pesado", [&](const Conexao::Ref&, const Valor& m) {
        // Sixty of these make three seconds of work. The light player's ping has to get in before
        // ten are done, so one line's queue must not be emptied in one go.
        demorar(50);
        feitos.push_back(static_cast<int>(m["n"].inteiro()));
    });
    constexpr int TODOS = 60;
    for (int i = 0; i < TODOS; ++i) pesado.rede.mandar("pesado", dic({{"n", i}}));
    ASSERT_TRUE(ate([&] { return !feitos.empty(); }));
    EXPECT_TRUE(leve.pedir("ping")["ok"].logico());
    EXPECT_LT(feitos.size(), 10u);
    // In their order, and before the goodbye of whoever hangs up at once.
    pesado.rede.desconectar();
    ASSERT_TRUE(ate([&] { return feitos.size() == TODOS; }));
    EXPECT_TRUE(std::ranges::is_sorted(feitos));
    EXPECT_TRUE(ate([&] { return servidor->rede.conexoes().size() == 1; }));
}

TEST_F(RedeDoServidor, WhoSaysNothingMakesRoom) {
    abrir();
    Visita calado, convidado;
    ASSERT_TRUE(calado.entrar(servidor->porta()) && convidado.entrar(servidor->porta()));
    ASSERT_TRUE(convidado.pedir("conta:convidado")["ok"].logico());
    // Both are silent for 61 s, but only the one without an account has to go.
    demorar(61000);
    EXPECT_TRUE(ate([&] { return !calado.rede.conectado(); }));
    EXPECT_TRUE(convidado.pedir("ping")["ok"].logico());
}

TEST_F(RedeDoServidor, PagesOfOtherSitesGetNoLine) {
    abrir();
    const auto pedir = [](int porta, const std::string& origem) {
        Ponta p(porta);
        p.mandar("GET /ws HTTP/1.1\r\nHost: localhost:81\r\nUpgrade: websocket\r\nOrigin: " + origem +
                 "\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n");
        return p.ate_receber("\r\n\r\n").substr(9, 3);
    };
    for (const int porta : {servidor->porta(), servidor->porta_painel()}) {
        EXPECT_EQ(pedir(porta, "http://localhost:81"), "101");
        // Held against the Host sent above, port included: another host, another port, the port
        // left out, which means 80, and the null that browsers send for pages without an origin of
        // their own.
        for (const char* outro : {"https://evil.example", "http://localhost:82", "http://localhost", "null"})
            EXPECT_EQ(pedir(porta, outro), "403") << outro;
    }
}

TEST_F(RedeDoServidor, AnswersThatNobodyReadsDoNotPileUp) {
    abrir();
    Ponta p(servidor->porta());
    p.abrir_ws("/");
    std::string ping;
    // A control frame may carry 125 bytes at most, so 126 ends the line.
    ws::acrescentar_quadro(ping, ws::PING, std::string(126, 'a'), true);
    p.mandar(ping);
    p.ate_fechar();  // such a long one is none

    // Its answers go nowhere: the line is closed long before they fill the memory.
    Ponta surda(servidor->porta());
    surda.abrir_ws("/");
    ping.clear();
    // Each ping asks for a pong with the same 125 bytes, about a megabyte for 8000. The loop stops
    // once the line is closed, or after some 40 MB.
    for (int i = 0; i < 8000; ++i) ws::acrescentar_quadro(ping, ws::PING, std::string(125, 'a'), true);
    for (int i = 0; i < 40 && servidor->rede.conexoes().size() > 0; ++i) surda.mandar(ping);
    EXPECT_TRUE(ate([&] { return servidor->rede.conexoes().empty(); }));
}

TEST_F(RedeDoServidor, OnlySavesMayBeLong) {
    abrir({R"(--teste-config={"personagem": {"salvarMaxBytes": 200000}})"});
    const Valor longo = dic({{"x", std::string(100000, 'a')}});
    const auto fica = [&](const char* tipo, const Valor& dados) {
        Visita j;
        EXPECT_TRUE(j.entrar(servidor->porta()));
        // Any other answer, even a refusal for lack of an account, means that the line held.
        const bool ficou = j.pedir(tipo, dados)["erro"].texto() != "Conexão perdida.";
        EXPECT_TRUE(j.aviso("aviso").nulo());
        return ficou;
    };
    EXPECT_TRUE(fica("pers:estado", longo));
    EXPECT_FALSE(fica("chat", longo));
    EXPECT_FALSE(fica("pers:estado", dic({{"x", std::string(300000, 'a')}})));
    // Two lines were cut, the long chat and the save of 300000, but one row is expected.
    EXPECT_EQ(
        servidor->banco.valor("SELECT COUNT(*) FROM registros WHERE tipo = 'seguranca:mensagem-grande'"),
        Valor(1));
}

TEST_F(RedeDoServidor, OneAddressHasSoManyPlaces) {
    abrir({R"(--teste-config={"rede": {"conexoesPorIp": 2}})"});
    std::vector<std::string> entraram, sairam;
    servidor->rede.entrou.ligar([&](const Conexao::Ref& cx) { entraram.push_back(cx->ip); });
    servidor->rede.saiu.ligar([&](const Conexao::Ref& cx) { sairam.push_back(cx->ip); });
    Visita a, b, c, d, e;
    ASSERT_TRUE(a.entrar(servidor->porta(), "/?ip=10.0.0.7"));
    ASSERT_TRUE(b.entrar(servidor->porta(), "/jogo?x=1&ip=10.0.0.7"));
    // The third gets through the handshake and is then closed without a greeting. entrou is not
    // raised for it, yet saiu is, so whoever listens to saiu must cope with a line it never met.
    ASSERT_TRUE(c.entrar(servidor->porta(), "/?ip=10.0.0.7"));
    ASSERT_TRUE(d.entrar(servidor->porta(), "/?ip=7"));  // too short to be an address
    ASSERT_TRUE(ate([&] { return !c.rede.conectado(); }));
    EXPECT_TRUE(c.aviso("ola").nulo());
    EXPECT_EQ(entraram, (std::vector<std::string>{"10.0.0.7", "10.0.0.7", "127.0.0.1"}));
    EXPECT_EQ(sairam, std::vector<std::string>{"10.0.0.7"});
    a.rede.desconectar();
    ASSERT_TRUE(ate([&] { return sairam.size() == 2; }));
    ASSERT_TRUE(e.entrar(servidor->porta(), "/?ip=10.0.0.7"));
    EXPECT_TRUE(e.pedir("ping")["ok"].logico());
}

TEST_F(RedeDoServidor, GarbageChangesNothing) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    // A fixed seed, so each run sends the same garbage. Rounds alternate between the two ports and
    // take turns at bytes without a handshake, bytes after one, and proper frames with senseless
    // contents.
    std::mt19937 acaso(7);
    const auto lixo = [&](size_t n) {
        std::string t(n, 0);
        for (char& c : t) c = static_cast<char>(acaso());
        return t;
    };
    for (int volta = 0; volta < 60; ++volta) {
        const int porta = volta % 2 ? servidor->porta() : servidor->porta_painel();
        Ponta p(porta);
        if (volta % 3 == 0) {
            p.mandar(lixo(acaso() % 20000));
        } else {
            p.abrir_ws();
            if (volta % 3 == 1) {
                p.mandar(lixo(acaso() % 5000));
            } else {
                for (const char* m :
                     {"null", "[]", "[1]", "[1,2,3]", "[1e300,\"ping\",{}]", "[\"a\",\"b\",{}]", "{}",
                      "{\"t\":5}", "{\"t\":\"ping\",\"r\":{}}", "[1,\"ping\",[]]", "[1,\"\",{}]", "{"})
                    p.mandar_texto(m);
                p.mandar_texto(lixo(200));
            }
        }
        laco().quadro();
    }
    EXPECT_TRUE(j.pedir("ping")["ok"].logico());
    EXPECT_THAT(pedir_http(servidor->porta_painel(), "/saude"), HasSubstr("200 OK"));
    ASSERT_TRUE(ate([&] { return servidor->rede.conexoes().size() == 1; }));
}

TEST_F(RedeDoServidor, SlowReadersAreClosedAndHoldNobodyUp) {
    abrir();
    Visita rapido;
    ASSERT_TRUE(rapido.entrar(servidor->porta()));
    Ponta lento(servidor->porta());
    lento.abrir_ws();
    ASSERT_TRUE(ate([&] { return servidor->rede.conexoes().size() == 2; }));
    // The slow one came last, so it is at the back. Sixty notices of 1 MiB go to it while it reads
    // nothing; the Ref held here still gives its id after the line is closed.
    const Conexao::Ref cx = servidor->rede.conexoes().back();
    const Valor grande = dic({{"x", std::string(1 << 20, 'a')}});
    for (int i = 0; i < 60; ++i) {
        servidor->rede.avisar(cx, "cheio", grande);
        laco().quadro();
    }
    EXPECT_TRUE(rapido.pedir("ping")["ok"].logico());
    EXPECT_TRUE(ate([&] { return !servidor->rede.conexao(cx->id); }));
}

TEST_F(RedeDoServidor, TablesComeInLineWithTheServer) {
    abrir();
    Visita j;
    Dados meus;
    meus.carregar();
    EXPECT_EQ(esperar(sincronizar(meus, j.rede))["erro"], Valor("Sem conexão com o servidor."));
    ASSERT_TRUE(j.entrar(servidor->porta()));
    EXPECT_EQ(esperar(sincronizar(meus, j.rede))["erro"], Valor("Entre na conta primeiro."));
    ASSERT_TRUE(j.pedir("conta:convidado")["ok"].logico());

    // The player's copy names administrators, the server's answer never does.
    const Valor r = esperar(sincronizar(meus, j.rede));
    EXPECT_EQ(r["trocados"], lista({"servidor"}));
    EXPECT_FALSE(meus.obter("servidor").tem("admins"));
    EXPECT_TRUE(dados().obter("servidor").tem("admins"));

    // Changed in a clone and then swapped in, so the table in use is not written to. The new table
    // beside it is unknown to the player and must not reach him.
    const Valor itens = dados().obter("items").clonar();
    itens["items"]["ITM_ERVA_v01"].por("price", 7);
    dados().trocar("items", itens);
    dados().trocar("so_do_servidor", dic());
    EXPECT_EQ(esperar(sincronizar(meus, j.rede))["trocados"], lista({"items"}));
    EXPECT_EQ(meus.obter("items"), itens);
    EXPECT_FALSE(meus.tem("so_do_servidor"));
    EXPECT_EQ(esperar(sincronizar(meus, j.rede))["trocados"], lista());
    // A name the server does not have is left out, so two asked for make one.
    EXPECT_EQ(j.pedir("dados:baixar", dic({{"arquivos", lista({"items", "nada"})}}))["dados"].tamanho(), 1u);
}
