// What the server's tests share: a small game package, a running server with a new database, and ways to talk
// to it. Server and players live on one loop, so a test waits with `ate`, which lets the frames go by. What
// the sockets bring takes no time; whoever waits longer sees a millisecond go by with each frame, whatever
// the clock says. So it makes no difference to the game how busy the machine is.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/rede/rede.h"
#include "motor/tempo/laco.h"
#include "servidor/servidor.h"

// What must happen may take this long on a machine that does many other things too.
inline constexpr double PACIENCIA_S = 120;

// Lets frames go by until it is true; false when it took too long.
bool ate(const std::function<bool()>& pronto, double segundos = PACIENCIA_S);
void passar(double segundos);
// The clock jumps, as if whoever calls this had taken so long.
void demorar(int64_t ms);

// Runs a task to its end and gives the result.
template <class T>
T esperar(Tarefa<T> tarefa) {
    struct Caixa {
        std::optional<T> r;
        static Tarefa<void> guardar(std::shared_ptr<Caixa> caixa, Tarefa<T> t) { caixa->r = co_await t; }
    };
    auto caixa = std::make_shared<Caixa>();
    laco().iniciar(Caixa::guardar(caixa, std::move(tarefa)));
    EXPECT_TRUE(ate([&] { return caixa->r.has_value(); }));
    return caixa->r ? std::move(*caixa->r) : T();
}

// A player that remembers the notices it got.
struct Visita {
    Rede rede;
    std::vector<std::pair<std::string, Valor>> avisos;

    Visita() {
        rede.mensagem.ligar([this](const std::string& t, const Valor& d) { avisos.emplace_back(t, d); });
    }
    bool entrar(int porta, const std::string& caminho = "/") {
        return esperar(rede.conectar("ws://127.0.0.1:" + std::to_string(porta) + caminho, PACIENCIA_S));
    }
    Valor pedir(const std::string& tipo, const Valor& dados = dic()) {
        return esperar(rede.pedir(tipo, dados, PACIENCIA_S));
    }
    Valor aviso(std::string_view tipo) const;  // the last one of its type; null when none came
    // The same, once all has come that the server has sent until now.
    Valor ouvir(std::string_view tipo) {
        pedir("ping");
        return aviso(tipo);
    }
};

// A bare socket, for everything that a well-behaved player never does.
class Ponta {
  public:
    explicit Ponta(int porta);
    ~Ponta();
    Ponta(const Ponta&) = delete;

    void mandar(std::string_view bytes);
    // Everything received so far, once it holds `texto`, or once the server closed the line.
    std::string ate_receber(std::string_view texto);
    std::string ate_fechar();
    bool fechada() const { return fechada_; }
    // Becomes a WebSocket. Frames are then sent masked, as a browser does.
    void abrir_ws(const std::string& caminho = "/ws", const std::string& campos = "");
    void mandar_texto(std::string_view json);

  private:
    void ler();
    int s_;
    std::string recebido_;
    bool fechada_ = false;
};

std::string pedir_http(int porta, const std::string& caminho);

// A disk goes bad: the page of a database in which that text begins holds something else.
void estragar(const std::string& banco, const std::string& texto);

class Casa : public ::testing::Test {
  protected:
    Casa();
    ~Casa() override;
    void abrir(std::vector<std::string> argumentos = {});
    // What the server draws from now on, over and over.
    void acaso(const std::vector<double>& sorteios) { servidor->acaso = Acaso(sorteios); }
    // The game's clock runs on, with all that is due meanwhile: crops ripen, taxes fall due, doors close.
    void horas(double n) { esperar(servidor->adiantar(n * 3600e3)); }
    void dias(double n) { horas(24 * n); }

    std::string pasta_;  // for files of this test
    std::unique_ptr<Servidor> servidor;
};
