// VisitaInteira is a hero's game and the server on which he plays, frame by frame on one clock.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/rede/rede.h"
#include "comum/js.h"
#include "motor/palco/palco.h"
#include "motor/valores/json.h"
#include "testes/casa/elenco.h"

class VisitaInteira : public Elenco {
  protected:
    static constexpr int QUADRO_MS = 100;

    // The tables are in place; he is a warrior.
    void SetUp() override {
        abrir();
        palco = std::make_unique<Palco>(Palco::Opcoes{.largura = 800, .altura = 600, .janela = false});
        ASSERT_TRUE(
            esperar(rede().conectar("ws://127.0.0.1:" + std::to_string(servidor->porta()), PACIENCIA_S)));
        ASSERT_TRUE(pedir("conta:convidado")["ok"].logico());
        const Valor r =
            pedir("pers:criar", dic({{"nome", "Lia"}, {"classe", "guerreiro"}, {"faccao", "zavivu"}}));
        const Valor entrou = pedir("pers:entrar", dic({{"id", r["personagem"]["id"]}}));
        ASSERT_TRUE(entrou["ok"].logico()) << escrever_json(entrou);
        cx = servidor->presentes.do_personagem(r["personagem"]["id"].inteiro());
        estado().iniciar(entrou["dados"]["character"]);
        jogo = &palco->raiz().criar<Jogo>();
        jogo->iniciar("CHR_HEROI", {400, 400});
        rede().mandar("pos", dic({{"x", 400}, {"y", 395}}));
    }
    void TearDown() override {
        JS::desloc = 0;
        if (jogo) jogo->liberar();
        rede().desconectar();
        palco.reset();
    }
    static Valor pedir(const std::string& tipo, const Valor& d = dic()) {
        return esperar(rede().pedir(tipo, d, PACIENCIA_S));
    }
    // Frames of both halves, until it is so.
    bool jogar_ate(const std::function<bool()>& pronto) {
        return ate([&] {
            palco->quadro(0.001);
            return pronto();
        });
    }
    void jogar(double segundos) {
        jogar_ate([fim = JS::agora() + segundos * 1000] { return JS::agora() >= fim; });
    }
    // Game time of both halves, faster than the clock on the wall: what one sends reaches the other in its
    // frame.
    void viver(double ms) {
        for (; ms > 0; ms -= QUADRO_MS) {
            demorar(QUADRO_MS);
            palco->quadro(QUADRO_MS / 1000.0);
            pedir("ping");
        }
    }
    std::unique_ptr<Palco> palco;
    Ref<Jogo> jogo;
    Conexao::Ref cx;
};
