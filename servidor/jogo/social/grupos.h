// Grupos is the parties: up to six heroes of one side who go out together, one of them the leader. They share
// what a fight brings and see each other's life wherever they are. A party lives in memory and ends with the
// server, or when only one is left.
//
// Joining, leaving, leader and loot reach the members at once; life and steps at most once a second.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

// A party, as it is at this moment.
struct Grupo {
    std::string id;
    int64_t lider = 0;
    std::vector<int64_t> membros, online;  // in joining order
    std::string loot = "ultimo";           // "ultimo", "lider", "aleatorio" or "sequencia"
    std::function<int64_t()> seq;          // whose turn it is, and moves on
};

class Grupos {
  public:
    explicit Grupos(Servidor& s) : s_(s) {}

    std::optional<Grupo> de(int64_t id);
    bool mesmo(int64_t a, int64_t b) const;
    Valor info(int64_t id);  // the party as its members' games get it, or null
    Valor aceitar(const Conexao::Ref& cx, const Valor& convite);

    void entrou(int64_t id);
    void saiu(int64_t id);
    void tick();  // each second
    void esquecer() { grupos_.clear(), de_quem_.clear(); }

    Valor pedir_info(const Conexao::Ref& cx, const Valor& m);
    Valor convidar(const Conexao::Ref& cx, const Valor& m);
    Valor sair(const Conexao::Ref& cx, const Valor& m);
    Valor expulsar(const Conexao::Ref& cx, const Valor& m);
    Valor passar_lider(const Conexao::Ref& cx, const Valor& m);
    Valor escolher_loot(const Conexao::Ref& cx, const Valor& m);
    Valor vida(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Grupos> TIPOS[] = {
        {"grupo:info", &Grupos::pedir_info},    {"grupo:convidar", &Grupos::convidar},
        {"grupo:sair", &Grupos::sair},          {"grupo:expulsar", &Grupos::expulsar},
        {"grupo:lider", &Grupos::passar_lider}, {"grupo:loot", &Grupos::escolher_loot},
        {"social:vida", &Grupos::vida}};

  private:
    struct Membro {
        int64_t id = 0;
        double fora_desde = 0;  // 0 while he is in the world
    };
    struct Vivo {
        int64_t id = 0, lider = 0, vez = 0;
        std::vector<Membro> membros;
        std::string loot = "ultimo";
        std::string onde;   // where all stood when their games were told last
        bool sujo = false;  // they have something to be told
        Membro* achar(int64_t quem);
    };

    Vivo* vivo(int64_t id);
    Valor info(const Vivo& g);
    Valor membro(const Membro& m);
    void contar(Vivo& g);  // to all members
    std::string onde(const Vivo& g) const;
    void tirar(int64_t id, const std::string& motivo);
    void soltar(int64_t id, const std::string& motivo);
    int64_t proximo_lider(const Vivo& g, int64_t menos) const;  // 0 when nobody else is here
    // The member whom a leader's request names, or the refusal.
    Valor conferir_lider(const Conexao::Ref& cx, const Valor& m, std::string_view so_o_lider);

    Servidor& s_;
    std::map<int64_t, Vivo> grupos_;
    std::unordered_map<int64_t, int64_t> de_quem_;  // character to party
    int64_t ultimo_ = 0;
};
