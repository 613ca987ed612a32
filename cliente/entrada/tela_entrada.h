// TelaEntrada is everything between the start of the game and the hero's first step: the title with login and
// guest entry, the choice of a side, the account's heroes, the making of a new one. It connects by itself as
// soon as it stands in the window.
//
//   auto& tela = criar<TelaEntrada>(argumentos);
//   tela.entrando.ligar(vida(), [this](bool sim) { … });             // a hero is on its way: cover the screen
//   tela.entrou.ligar(vida(), [this](const QuemEntrou& e) { … });    // the server has let it in:
//                                                                    // build the game
//
// One page is shown at a time (`PaginaEntrada`). This class knows the way from one to the next, the line
// to the server and what the player has chosen so far. Texts and limits come from the tables of this device,
// which are brought in line with the server's when a hero enters.
//
// With "--autoteste" it goes its way without a person and ends the program with an exit code: 0 when a guest
// got an account and its list of heroes, and with "--entrar" only when a hero stands in the world.
#pragma once

#include <string>
#include <utility>

#include "comum/argumentos.h"
#include "motor/palco/controles/controle.h"

class PaginaEntrada;

// What the server says of the hero that it lets in.
struct QuemEntrou {
    Valor personagem;  // id, nome, classe, nivel, faccao
    Valor dados;       // {character, position} as stored, or null
    Vec2 nascer;       // where heroes of its side begin, in tiles
    std::string faccao;
    int64_t versao = 0;  // of its things and money (`NetJogo::dono_v`)
};

class TelaEntrada : public Controle {
  public:
    // Who comes back from the world finds this notice and the same hero chosen; with `entrar` that one goes
    // there again at once.
    struct Volta {
        std::string aviso = "";
        int64_t heroi = 0;
        bool entrar = false;
        std::string lado = "";
        bool despedida = false;  // wants to leave the account too
    };
    explicit TelaEntrada(Argumentos argumentos) : TelaEntrada(std::move(argumentos), Volta{}) {}
    TelaEntrada(Argumentos argumentos, Volta volta);

    Sinal<const QuemEntrou&> entrou;
    Sinal<bool> entrando;  // false: it was not let in

    void ao_entrar() override;

    // --- for its pages ---

    // What the player has chosen, kept while the pages change.
    std::string lado;  // "" before the choice, and in a world without sides
    int64_t escolhido = -1;
    struct Novo {
        std::string classe, nome;
        size_t caminho = 0, habilidade = 0;
    } novo;

    template <class P, class... A>
    P& mostrar(A&&... a) {
        return static_cast<P&>(por_pagina(std::make_unique<P>(*this, std::forward<A>(a)...)));
    }

    Tarefa<void> conectar();
    void usar_endereco(std::string endereco);  // from now on, on this device; "" for the usual one
    std::string endereco() const;              // "" for the world on this machine
    // What leads from a server that was named on this device back to the usual one; null for who plays there.
    const char* de_sempre() const;
    void voltar_ao_de_sempre();
    // Why the world on this machine did not open; "" when it is not to blame.
    std::string problema() const;
    // What somebody has asked for: on the command line, in the environment, or on this device before.
    static std::string endereco_dito(const Argumentos& argumentos);
    static std::string endereco_salvo();  // the last of the three
    // Whichever page comes now: sides, the first hero, or the list.
    Tarefa<void> personagens();
    void trocar_de_lado();
    void converter();
    Tarefa<void> sair();
    // The same for whoever presses it. A guest is asked first: he would lose his heroes.
    Tarefa<void> querer_sair();
    // Makes sure that there is a line with an account on it. Gives what is in the way, or "".
    Tarefa<std::string> religar();
    void entrar(int64_t id);

    // Comes back with the first session that the server knows, and gives its answer: with `expirada` it knows none of
    // them. Null when nothing is remembered.
    Tarefa<Valor> retomar();
    static Valor lados();        // side id to its record; null in a world without sides
    void mostrar_veu(bool sim);  // over the painted stage, for pages that bring none of their own

  private:
    PaginaEntrada& por_pagina(std::unique_ptr<PaginaEntrada> nova);
    Tarefa<bool> alcancar(double tentando_s);
    Tarefa<bool> alcancar_o_proprio();
    std::string por_que_saiu(const Valor& recusa) const;
    Tarefa<void> ir_ao_mundo(int64_t id);
    Tarefa<void> acertar_relogio();
    Tarefa<void> autoteste();

    Argumentos argumentos_;
    Volta volta_;
    std::string url_;
    PaginaEntrada* pagina_ = nullptr;
    Controle* fundo_ = nullptr;
};
