// Personagens is the register of all characters: who has which, what names are taken, and each one's record
// as it was last stored. A deleted character keeps its row and its name.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "servidor/rede/conexao.h"

class Banco;

class Personagens {
  public:
    explicit Personagens(Banco& banco) : banco_(banco) {}

    // One was deleted, by who holds that line (null: its account has ended); it may be in the world. Set in
    // criacao.cpp.
    std::function<void(const Conexao::Ref& cx, int64_t id)> ao_apagar;
    // A name that may have been somebody else's: with an account that ends its heroes' names are free. Set there, too.
    std::function<void(const std::string& nome)> ao_criar;

    // The requests of the character list.
    Valor lista(const Conexao::Ref& cx);                   // "pers:lista"
    Valor criar(const Conexao::Ref& cx, const Valor& m);   // "pers:criar"
    Valor apagar(const Conexao::Ref& cx, const Valor& m);  // "pers:apagar"

    void apagar_de(int64_t conta);  // all of its heroes: the account ends

    // One of the account's own, as a request names it; nothing for any other.
    std::optional<Conexao::Pers> achar(int64_t conta_id, const Valor& id);
    std::string nome(int64_t id);  // also of who is away; "" when there is none
    // Whose hero it is. All heroes of an account, deleted ones too, are one person.
    int64_t conta(int64_t id);
    // The stored record {character, position}, of deleted characters too: null when it was never in the
    // world, nothing when there is no such character, or its record is damaged.
    std::optional<Valor> abrir(int64_t id);
    bool gravar(int64_t id, const Valor& registro, const Valor& antes = {});
    // One part of every stored character that has it, {id: value}: for an index of what lies in records.
    // Reads them all: once at the start.
    std::vector<std::pair<int64_t, Valor>> parte_de_todos(const std::string& chave);
    // The one way to store a character that is in the world: its live record, with its life and the place
    // where it will stand. False, and nothing, without one. `antes`: the character as it was stored last,
    // when the caller has changed it since.
    bool gravar(const Conexao::Ref& cx, const Valor& antes = {});
    // For a character that came to be before the game had sides.
    bool por_faccao(int64_t id, const Valor& faccao);

    // While the game has sides, a character must belong to an open one.
    static bool com_faccoes();
    static bool faccao_valida(const Valor& faccao);

  private:
    Banco& banco_;
    std::unordered_map<int64_t, int64_t> visto_em_;  // when `atualizado` was written last, by character
};
