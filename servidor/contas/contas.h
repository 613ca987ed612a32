// Contas is the register of players: accounts with an e-mail address and a password, guests, and the sessions
// by which a player's game comes back without asking for the password.
//
// The requests put the account on the connection. A password is checked on a worker thread, and an address
// that nobody has takes as long as a wrong password.
//
// Administrators are named by address (`admins` of the table `servidor`, and the environment variable
// ORV_ADMINS). Addresses are not verified: whoever makes or opens such an account becomes one only with a code
// that works once, and that only the server's own log tells. A list that names somebody is the whole list.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "comum/argumentos.h"
#include "motor/tempo/tarefa.h"
#include "servidor/rede/conexao.h"

class Banco;
class Tentativas;

class Contas {
  public:
    // "--limite-contas=" and "--limite-login=" take the place of the table's limits for each address. With
    // "--convidados-ficam" guests never end: it is the world of one player.
    Contas(Banco& banco, Tentativas& tentativas, const Argumentos& argumentos);

    // Set in criacao.cpp: takes the open character out of the world, or refuses while it must stay.
    std::function<Valor(const Conexao::Ref&)> largar_personagem;
    // This account is about to end, and its heroes with it. Set there, too.
    std::function<void(int64_t conta)> ao_esquecer;

    Tarefa<Valor> criar(Conexao::Ref cx, Valor m);          // "conta:criar"
    Tarefa<Valor> entrar(Conexao::Ref cx, Valor m);         // "conta:entrar"
    Tarefa<Valor> converter(Conexao::Ref cx, Valor m);      // "conta:converter": a guest gets an address
    Valor convidado(const Conexao::Ref& cx);                // "conta:convidado"
    Valor retomar(const Conexao::Ref& cx, const Valor& m);  // "sessao"
    Valor sair(const Conexao::Ref& cx);                     // "conta:sair"

    void limpar();  // once an hour: old sessions, and guests that nobody remembers

    // Who is no longer on the list is a player from now on. Gives their accounts.
    std::vector<int64_t> conferir_admins();
    std::vector<std::string> admins_com_direito();  // their addresses
    struct Convite {
        std::string codigo;
        Valor criada;  // the account that has the address already, or null
    };
    // Who is on the list and no administrator yet, by address.
    std::map<std::string, Convite> convites();
    // Would this table `servidor` make a player of that administrator, at the next start?
    bool tira_o_direito(const Valor& tabela, const Valor& conta_id);

  private:
    struct Limites {
        double contas = 6, convidados = 6, login = 12;
    };
    Limites limites() const;
    // An address that is still free, and its password as it is stored; or why not.
    struct Cadastro {
        std::string email, hash, erro;
    };
    Tarefa<Cadastro> cadastrar(Conexao::Ref cx, Valor m);
    void esquecer_convidados(int64_t antes_de);
    bool convidado_a_admin(const std::string& email, const Valor& codigo);
    // Why nobody may register the address; empty when he may.
    std::string recusar_email(const std::string& email, const Valor& codigo);
    bool entrou_daqui(const std::string& email, const std::string& rede);
    std::string banida(int64_t id);  // what its owner reads; empty when it is not
    Conexao::Conta conta_de(int64_t id);
    Valor abrir(const Conexao::Ref& cx, int64_t id);  // with a new session
    Valor por(const Conexao::Ref& cx, int64_t id, const std::string& token);
    Valor largar(const Conexao::Ref& cx);

    Vida vida_;
    Banco& banco_;
    Tentativas& tentativas_;
    std::optional<double> contas_ditas_, login_dito_;  // limits that the command line named
    bool convidados_ficam_ = false;
    std::string hash_de_ninguem_;                      // checked in place of an account that does not exist
    std::map<std::string, std::string> codigos_;       // of invitations, by address
};
