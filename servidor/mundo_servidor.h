// MundoServidor is who sees whom. Players report where their heroes stand; ten times a second everyone is
// told about those near by, and gets a card of each one that comes into view. It also carries what is said
// aloud and the small things that players' games tell each other (a heal, a spell's picture, a pet).
//
// Who wants to know where a character is reads its `Presenca`. Other modules may take a hero along (a ship, a
// cart) or judge what it claims to ride, through the functions below.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "servidor/conexao.h"
#include "servidor/presenca.h"

class Mapa;
class MasmorrasServidor;
class Presentes;
class RedeServidor;
class Seguranca;

class MundoServidor {
  public:
    MundoServidor(RedeServidor& rede, Seguranca& seg, Presentes& presentes, MasmorrasServidor& masmorras,
                  Mapa& mapa)
        : rede_(rede), seg_(seg), presentes_(presentes), masmorras_(masmorras), mapa_(mapa) {}

    // Set in criacao.cpp; one that is missing is skipped.
    std::function<bool()> em_pausa;  // the server itself stood still: nobody is judged by his steps
    std::function<bool(const Conexao::Ref&, const Conexao::Ref&)> mesmo_grupo;
    std::function<std::optional<Posicao>(const Conexao::Ref&)>
        a_bordo;  // where somebody else's ship takes it
    std::function<std::string(const Conexao::Ref&, const std::string& veic)> veic_ok;  // "": on foot
    std::function<Valor(const Conexao::Ref&, const Valor& barco)> barco_ok;            // null: not aboard
    std::function<void(const Conexao::Ref&)> ao_mover, ao_embarcar, ao_afogar;
    // May refuse a message to others' games, or take names out of its `alvos`.
    std::function<bool(const Conexao::Ref&, const std::string& tipo, const Valor& dados)> conferir_repasse;
    std::function<Valor(const Conexao::Ref&)> terceira_pub;  // more for the card

    // `pos` is the stored position or null, `nascer` the tile where the character's side begins.
    void entrar(const Conexao::Ref& cx, const Valor& pos, const Valor& nascer);
    void sair(const Conexao::Ref& cx);
    void tick();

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

    // On the same map and within sight. Ask `a_vista` for all of them, and never compare everyone with
    // everyone.
    static bool perto(const Conexao& a, const Conexao& b);
    std::vector<Conexao::Ref> a_vista(const Conexao::Ref& cx) const;
    // May the first see the second while it hides?
    bool ve_invisivel(const Conexao::Ref& a, const Conexao::Ref& b) const;

  private:
    // The world cut into squares as wide as one can see: who is near stands in the same or the next one.
    using Celula = std::vector<Conexao::Ref>;

    RedeServidor& rede_;
    Seguranca& seg_;
    Presentes& presentes_;
    MasmorrasServidor& masmorras_;
    Mapa& mapa_;
};
