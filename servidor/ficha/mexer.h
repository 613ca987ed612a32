// Mexer is how the server changes a character, whether it is in the world or not: a price is paid, loot
// arrives, a quest moves on. Only what changes with every blow has a way of its own: `Conexao::sinais`.
//
//   const Valor r = mex.mexer(id, [&](const Valor& ch) -> std::string {
//       if (!RegrasItens::tirar(ch["inventory"], "ITM_ERVA_v01", 3)) return "Faltam ervas.";
//       somar_bronze(ch, 20);
//       return "";                                          // "" accepts; a text refuses
//   }, {.motivo = "loja"});
//   if (r.tem("erro")) return r;
//
// The function works on a copy, inside a transaction. Only when all is stored does the copy become the live
// record, and the player's game is told. After a refusal, an exception, or when storing failed, nothing has
// changed: neither the record, nor the rows that the function wrote, nor other characters that it changed.
// What a module keeps in memory changes in `Banco::depois_de_gravar`.
//
// Several changes that must land together go into one `Banco::transacao` around the calls: later ones see the
// earlier ones, a rollback takes the live records back too, and players hear of it only after the commit.
//
// A change may change other characters. A change of the same character inside it joins it: both land or none.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "servidor/rede/conexao.h"

class Banco;
class Personagens;
class Presentes;
class RedeServidor;

struct OpcoesDeMexer {
    // What for, as the player's game knows it ("loja", "missao", "troca"). Without one the player reads that
    // an administrator changed the character.
    std::string motivo = "admin";
    bool sem_aviso = false;  // the caller's own answer tells the player's game what is new
};

class Mexer {
  public:
    using Mudanca = std::function<std::string(const Valor& ch)>;

    Mexer(Banco& banco, RedeServidor& rede, Presentes& presentes, Personagens& pers)
        : banco_(banco), rede_(rede), presentes_(presentes), pers_(pers) {}

    // Gives {ok, online} with `versao` of the owner part when the character is in the world, or {erro,
    // falha}. A function that returns nothing always accepts.
    template <class F>
    Valor mexer(int64_t id, F f, const OpcoesDeMexer& o = {}) {
        if constexpr (std::is_void_v<std::invoke_result_t<F&, const Valor&>>)
            return mudar(
                id, [&f](const Valor& ch) { return f(ch), std::string(); }, o);
        else
            return mudar(
                id, [&f](const Valor& ch) -> std::string { return f(ch); }, o);
    }

    // Null when that character is not in the world.
    Conexao::Ref conexao_do(int64_t pers_id) const;
    // Whose change is running now, the innermost one; 0 outside of any.
    int64_t atual() const { return pilha_.empty() ? 0 : pilha_.back().id; }
    // Runs after the outermost change has ended, at once when none is running: for work that wants to change
    // the same character.
    void depois(std::function<void()> f);

  private:
    struct Andando {
        int64_t id = 0;
        Valor ch;
        std::vector<std::string> avisos;  // of changes that joined this one
    };
    Valor mudar(int64_t id, const Mudanca& f, const OpcoesDeMexer& o);
    Valor mudar_viva(const Conexao::Ref& cx, const Mudanca& f, const OpcoesDeMexer& o);
    Valor mudar_guardada(int64_t id, const Mudanca& f);
    Valor juntar(size_t fora, const Mudanca& f, const OpcoesDeMexer& o);
    std::string rodar(int64_t id, const Valor& ch, const Mudanca& f,
                      std::vector<std::string>* avisos = nullptr);
    Valor negado(const std::function<bool(std::string& motivo)>& mudar);
    void avisar(const Conexao::Ref& cx, const std::string& motivo);
    void acabou();

    Banco& banco_;
    RedeServidor& rede_;
    Presentes& presentes_;
    Personagens& pers_;
    std::vector<Andando> pilha_;
    std::vector<std::function<void()>> depois_;
};
