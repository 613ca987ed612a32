// EventosServidor holds the arena's games: every day, at their hours, players sign up, are taken to its field,
// fight, are paid and come back to where they were. The war is one team against the other; in the hunt each
// hunter has his own prey, which earns by keeping away from the middle of the field.
//
// Inside a game nothing else counts: `pvp` asks here first who may strike whom, and nobody loses anything by
// falling. Who leaves in the middle of it comes back to his old place and is out of the game, but not unpaid.
//
// All of it lives in memory; a server that ends takes the games of the moment with it.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "servidor/jogo/eventos/arena.h"
#include "servidor/rede/rotas.h"

class Servidor;

class EventosServidor {
  public:
    explicit EventosServidor(Servidor& s) : s_(s) {}

    // May a hit b? Nothing: no game has a say.
    std::optional<bool> permite(const Conexao::Ref& a, const Conexao::Ref& b);
    // What his game is told of a death in the arena, {evento, renascerSeg}; null: it was none. `por` may be null.
    Valor morreu(const Conexao::Ref& cx, const Conexao::Ref& por);
    bool jogando(int64_t id) const;     // is not called to a jury
    void agiu(const Conexao::Ref& cx);  // he struck somebody, or healed

    Valor entrar(const Conexao::Ref& cx, const Valor& m);
    Valor sair(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<EventosServidor> TIPOS[] = {{"evento:entrar", &EventosServidor::entrar},
                                                        {"evento:sair", &EventosServidor::sair}};
    // The administrator's page asks as well, and it has no character.
    Valor estado(const Conexao::Ref& cx, const Valor& m);
    Valor forcar(const Conexao::Ref& cx, const Valor& m);
    Valor encerrar(const Conexao::Ref& cx, const Valor& m);

    void saiu(const Conexao::Ref& cx);
    void tick();  // each second
    void trocaram_jogadores() { rodadas_.clear(); }

  private:
    static constexpr const char *VERMELHO = "vermelho", *AZUL = "azul", *CACADOR = "cacador",
                                *PRESA = "presa";
    static constexpr double AUSENTE = 3;  // radii from the middle: who is there never came to the field
    static bool caca(std::string_view tipo) { return tipo == "cacada"; }
    static bool guerra(std::string_view tipo) { return tipo == "guerra"; }

    struct Lutador {
        int64_t id = 0;
        std::string lado;       // VERMELHO, AZUL; in the hunt CACADOR, PRESA
        int64_t par = 0;        // whom he hunts, or who hunts him
        double pontos = 0;      // of the hunt
        double levanta_em = 0;  // he fell, and is up again then
        Vec2 posto = {};        // where he was put last
        bool jogou = false;     // he left it, struck or healed: who only stands there wins nothing
        std::string rede = {};  // from where he plays
    };
    enum class Fase { FECHADO, INSCRICAO, CONTAGEM, JOGANDO };
    struct Rodada {
        Fase fase = Fase::FECHADO;
        double ate = 0;                       // the end of that phase
        std::vector<int64_t> inscritos = {};  // in the order in which they came
        std::vector<Lutador> lutadores = {};
        std::map<std::string, int> placar = {{VERMELHO, 0}, {AZUL, 0}};
        int64_t dia = -1;                    // of the last opening by the clock
        bool forcada = false;                // an operator opened it
        double lembrete = 0, pontos_em = 0;  // the minutes told last; when preys earned last

        Lutador* de(int64_t id);
        bool inscrito(int64_t id) const;
    };
    // Somebody is on the field, in that game, until he leaves the world.
    struct NoCampo {
        std::string tipo;
    };

    // rodadas.cpp
    void abrir(const std::string& tipo, Rodada& r, double ate);
    void contar(const std::string& tipo, Rodada& r);
    void comecar(const std::string& tipo, Rodada& r);
    void andar(const std::string& tipo, Rodada& r);
    void pontuar(const std::string& tipo, Rodada& r);
    void terminar(const std::string& tipo, Rodada& r);
    std::string resultado(const std::string& tipo, Rodada& r, const Lutador& l) const;
    void pagar(const std::string& tipo, const Lutador& l, const std::string& resultado, const Valor& premio);

    Conexao::Ref online(int64_t id) const;
    Conexao::Ref no_campo(const std::string& tipo, int64_t id) const;
    std::vector<Conexao::Ref> online(const std::vector<int64_t>& ids) const;
    void levar(const Conexao::Ref& cx, Vec2 la, const Valor& porque);
    static bool saiu_do_posto(const Conexao::Ref& cx, const Lutador& l);
    std::optional<Vec2> de_volta(const Conexao::Ref& cx) const;
    void devolver(const Conexao::Ref& cx);

    Valor ficha(const std::string& tipo, Rodada& r, const Conexao::Ref& cx) const;
    void mostrar(const std::string& tipo, Rodada& r);  // to all who take part
    void dizer(const std::vector<Conexao::Ref>& a_quem, const std::string& texto);
    void anunciar(const std::string& tipo, const char* quando, const std::vector<Conexao::Ref>& a_quem,
                  double falta = 0);

    Servidor& s_;
    std::map<std::string, Rodada, std::less<>> rodadas_;
};
