// Robo plays the client as a person does: it looks for a thing by the text that is written on it, moves the
// pointer there, presses, types, waits. Tests and scripts use it, and whoever wants to see what was built.
//
//   Robo robo(palco());
//   robo.esperar("Entrar");
//   robo.apertar("Entrar como convidado");
//   robo.digitar("Lia");
//   robo.tecla("ENTER");
//   robo.foto("/tmp/entrada.png");
//
// What it cannot do, because the text is not there or something lies over it, throws RoboPerdido with a
// sentence that says what it saw instead. Time passes meanwhile as it does for a player; `passo` makes it
// pass faster.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/palco.h"

class PadVirtual;

struct RoboPerdido : std::runtime_error {
    using runtime_error::runtime_error;
};

class Robo {
  public:
    explicit Robo(Palco& p) : palco_(&p) {}

    // How long it looks for a text, and waits until it can be pressed, before it gives up.
    double paciencia_s = 5;
    // Seconds that each frame lasts, for tests without a server: then nothing waits for the clock.
    std::optional<double> passo;
    std::function<void(double segundos)> relogio;  // then also moves a clock that the test gave its loop

    // --- looking ---

    // What is seen on the screen with this text, from the front to the back: the whole text, in capitals or
    // not, else a part of one as it is written. A number after "#" takes another one: "Comprar#2".
    Visual* achar(std::string_view texto) const;
    Ret lugar(const Visual& v) const;  // on the screen, in interface points
    // Every text on the screen, in reading order.
    std::vector<std::string> textos() const;

    // --- waiting ---

    void esperar(double segundos);
    Visual& esperar(std::string_view texto);
    void esperar_sumir(std::string_view texto);
    void quadros(int n);

    // --- hands ---

    void apertar(std::string_view texto);  // a click in its middle
    void apertar(Vec2 ponto, Mouse b = Mouse::Esquerdo);
    void mover(Vec2 ponto);
    void arrastar(Vec2 de, Vec2 para);
    void rolar(std::string_view texto, double passos);
    void tocar(std::string_view texto);  // with a finger
    void tocar(Vec2 ponto, int dedo = 0);
    void deslizar(Vec2 de, Vec2 para, double segundos = 0);  // and stays there for so long
    void digitar(std::string_view texto);
    void tecla(std::string_view nome, double segundos = 0);  // held for so long
    // On a gamepad, which is plugged in at the first use: buttons and sticks as Palco::Pad numbers them.
    void pad(int botao, double segundos = 0);
    void alavanca(bool direita, Vec2 para, double segundos);
    void mirar(Vec2 ponto);  // bends the right stick until the pointer lies there

    void foto(const std::string& arquivo);
    // From here on a picture every so many seconds, named after the time; 0 ends that.
    void album(const std::string& pasta, double cada_s);

  private:
    void clicar(Vec2 ponto, Mouse b);
    Visual& alvo(std::string_view texto);
    PadVirtual& na_mao();
    Palco* palco_;
    std::shared_ptr<PadVirtual> pad_;
    std::string album_;
    double cada_s_ = 0, proxima_s_ = 0;
};

// A script, one action a line, as ferramentas/galeria/LEIAME.md lists them:
//
//   apertar "Jogar como convidado"
//   esperar "Volume geral"
//   arrastar "Profissões" 100 40
//   foto profissoes
class Roteiro {
  public:
    // What a program teaches the robot beside that, by the first word of the line: the other words are `oque`.
    using Oque = std::vector<std::string>;
    using Verbos = std::map<std::string, std::function<void(Robo&, const Oque& oque)>, std::less<>>;

    // Throws RoboPerdido with the line that it does not understand.
    static Roteiro ler(std::string_view texto, const Verbos& verbos = {});
    // Plays it; pictures go into the folder. False, with the reason on the error stream, when it got lost.
    bool tocar(Robo& robo, const std::string& pasta_das_fotos) const;

  private:
    struct Linha {
        int numero;
        std::string texto;
        std::function<void(Robo&, const std::string& pasta)> acao;
    };
    std::vector<Linha> linhas_;
};

// What build/robo does: `cenas` are the programs that a script can play, by name; the first one is played
// unless `--cena=` asks for another. `preparar` gets the robot before it begins. Gives the exit code.
struct CenaDoRobo {
    std::string nome;
    std::function<void(No& raiz)> montar;
    Roteiro::Verbos verbos = {};
};
int robo_principal(int argc, char** argv, const std::vector<CenaDoRobo>& cenas,
                   const std::function<void(Robo&)>& preparar = {});
