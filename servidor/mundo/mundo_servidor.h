// MundoServidor is who sees whom. Players report where their heroes stand; ten times a second everyone is
// told about those near by, and gets a card of each one that comes into view. It also carries what is said
// aloud and the small things that players' games tell each other (a heal, a spell's picture, a pet).
//
// Who wants to know where a character is reads its `Presenca`. Other modules may take a hero along (a ship, a
// cart) or judge what it claims to ride, through the functions below.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "servidor/mundo/presenca.h"
#include "servidor/mundo/vizinhanca.h"
#include "servidor/rede/conexao.h"

class Mapa;
class Presentes;
class RedeServidor;
class Seguranca;

class MundoServidor {
  public:
    MundoServidor(RedeServidor& rede, Seguranca& seg, Presentes& presentes, Mapa& mapa);

    // Set in criacao.cpp; one that is missing is skipped.
    // Why somebody may not be in that map; nothing when he may.
    std::function<const char*(const Conexao::Ref&, const std::string& mapa)> barrado;
    std::function<bool(double x, double y)> aberto;  // what stands there on the map is cut
    std::function<bool(const Conexao::Ref&, const Conexao::Ref&)> mesmo_grupo;
    // Where somebody else's ship or cart takes it; nothing for who moves by himself.
    std::function<std::optional<Posicao>(const Conexao::Ref&)> a_bordo;
    std::function<std::string(const Conexao::Ref&, const std::string& veic)> veic_ok;  // "": on foot
    // Null: he is not aboard, whatever his game says.
    std::function<Valor(const Conexao::Ref&, const Valor& barco, const Posicao& onde)> barco_ok;
    // Of what carries him, in pixels a second, when all is well with it.
    std::function<double(const Conexao::Ref&, const Posicao&)> rapidez;
    std::function<bool(const Conexao::Ref&)> resgatado;  // the sea spares him for a moment
    std::function<void(const Conexao::Ref&)> ao_mover, ao_embarcar, ao_afogar;
    // May refuse a message to others' games, or take names out of its `alvos`.
    std::function<bool(const Conexao::Ref&, const std::string& tipo, const Valor& dados)> conferir_repasse;
    std::function<Valor(const Conexao::Ref&)> terceira_pub;  // more for the card

    // `pos` is the stored position or null, `nascer` the tile where the character's side begins.
    void entrar(const Conexao::Ref& cx, const Valor& pos, const Valor& nascer);
    void sair(const Conexao::Ref& cx);
    void tick();

    // He stands there from this moment on, and his game follows. Whatever carried him has let go of him.
    void levar(const Conexao::Ref& cx, Posicao la);

    void posicao(const Conexao::Ref& cx, const Valor& m);    // "pos"
    void aparencia(const Conexao::Ref& cx, const Valor& m);  // "aparencia"
    void repassar(const Conexao::Ref& cx, const Valor& m);   // "rede"
    // `aceita` leaves out listeners who do not want to hear this player.
    void chat(const Conexao::Ref& cx, const Valor& m,
              const std::function<bool(const Conexao::Ref&)>& aceita = nullptr);

    // By what name players' games know the character.
    static std::string jid(const Conexao& cx) { return "p" + std::to_string(cx.pers_id()); }
    Valor pub(const Conexao::Ref& cx) const;  // the card
    // Sends the card again to everyone who sees the character.
    void anunciar(const Conexao::Ref& cx);

    // Inside the open world; without any map everything is.
    bool no_mapa(double x, double y) const;
    // On the same map and within sight. Ask `a_vista` for all of them, and never compare everyone with
    // everyone.
    static bool perto(const Conexao& a, const Conexao& b);
    std::vector<Conexao::Ref> a_vista(const Conexao::Ref& cx) const;
    // Everyone within `px` pixels of a place, however far that is; whether one character is; a whole map.
    std::vector<Conexao::Ref> em_volta(const std::string& mapa, double x, double y, double px) const;
    static bool perto_de(const Conexao::Ref& cx, const std::string& mapa, double x, double y, double px);
    std::vector<Conexao::Ref> todos_em(const std::string& mapa) const;
    // May the first see the second while it hides?
    bool ve_invisivel(const Conexao::Ref& a, const Conexao::Ref& b) const;

    // What it remembers about a player.
    struct Olhar {
        std::vector<int64_t> vendo;  // characters that this player sees, ascending
        int afogando = 0;            // reports from open water in a row
        std::string recusado;        // the dungeon that it tries to be in
        Valor dito;                  // what others were told of his looks

        // Written anew in each step:
        std::string entrada;                     // the character as it stands in what others are told
        std::vector<int64_t> vejo, novos, idos;  // what `vendo` becomes; who comes into view, who goes
        std::string vis;                         // what the player is told

        void campos(auto&& f) { f("vendo", vendo), f("afogando", afogando); }
    };

  private:
    // Somebody in the photograph that `tick` takes of the world.
    struct Vulto {
        const Conexao::Ref* cx = nullptr;
        Olhar* olhar = nullptr;
        int64_t id = 0, linha = 0;
        Vizinhanca::Quadra quadra;
        bool mudou = false;  // stands in another square than his last report said
        const std::string* mapa = nullptr;
        double x = 0, y = 0;
        bool oculto = false;
    };
    // These two are done for many players side by side.
    Vulto fotografar(const Conexao::Ref& cx, double agora) const;
    void ver(const Vulto& eu, double raio) const;
    void contar(const Vulto& eu);

    void por_em(const Conexao::Ref& cx, Posicao pos);
    void lembrar(const Conexao::Ref& cx, const Posicao& pos);
    bool pode_entrar(const Conexao::Ref& cx, const std::string& mapa);
    bool barra(double x, double y) const;
    bool passo_possivel(const Conexao::Ref& cx, const Posicao& pos);
    bool pulou(const Conexao::Ref& cx, const Posicao& pos);
    void montar(const Conexao::Ref& cx, const Valor& m, Posicao& pos);
    std::vector<Conexao::Ref> alvos_de(const Conexao::Ref& cx, const Valor& alvos) const;
    void conferir_agua(const Conexao::Ref& cx, const Posicao& pos);

    RedeServidor& rede_;
    Seguranca& seg_;
    Presentes& presentes_;
    Mapa& mapa_;
    Vizinhanca vizinhanca_;
    std::vector<Vulto> foto_;                            // in the order of squares
    std::set<std::pair<int64_t, int64_t>> descobertos_;  // who sees whom, although that one hides
};
