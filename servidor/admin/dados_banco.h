// DadosBanco lets an administrator change the game's tables while people play. It keeps every table in the
// database, so that an edit outlives restarts and new versions of the game, and it is the only way in which
// an edit reaches the tables in memory.
//
//   dados_banco.publicar(dic({{"game", dic({{"levelCap", 70}})}}), cx->conta_id());
//
// An edit is a patch: dictionaries merge, null takes a key away, {"$replace": v} puts v in the place of what
// was there. On a list the keys of a patch are indexes.
//
// Who works something out from tables does it again after each edit: by `Derivado`, or when `publicou` is
// emitted.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "motor/tempo/sinal.h"
#include "motor/valores/valor.h"

class Banco;

class DadosBanco {
  public:
    explicit DadosBanco(Banco& banco) : banco_(banco) {}

    // Tables were replaced, all of them by now; their names.
    Sinal<const std::vector<std::string>&> publicou;
    // Set in criacao.cpp: why an account may not publish this new version of a table; empty when it may.
    std::function<std::string(const std::string& nome, const Valor& tabela, const Valor& conta_id)> recusar;

    struct Semeadura {
        bool guardou = false;  // all of it; else the database is of no use
        int novos = 0, atualizados = 0, mantidos = 0;
        std::vector<std::string> conflitos;  // edited here, and changed by the new version of the game
        Valor forcados = lista();            // [{id, valores}]
    };
    // At start, before any other module exists: brings the database in line with the package, then puts the
    // edited tables into memory. Of an edited table stays what was changed; the rest is the new version's.
    Semeadura semear();
    // Corrections that a version of the game presses into edited tables, each once in a database's life. See
    // dados_forcados/LEIAME.md.
    Valor forcar(const std::string& pasta = "dados_forcados");

    // {table: patch}. All of them, or none and `erro`. Inside a transaction the tables in memory change once
    // it is stored.
    Valor publicar(const Valor& remendos, const Valor& conta_id);

    const std::vector<std::string>& nomes() const { return nomes_; }  // the tables that may be edited
    Valor hashes();
    Valor texto(const std::string& nome);  // as it is stored; null when there is none
    Valor versao() const;                  // how often each was published since the start

    // Changes `alvo` in place where it can; use the result. Throws std::invalid_argument for what is no index
    // of a list.
    static Valor aplicar_remendo(const Valor& alvo, const Valor& remendo);
    // The new version of a table with what an administrator had changed in the one before it.
    static Valor refazer_edicao(const Valor& base, const Valor& editada, const Valor& nova);
    // The same when it is not known from what he began: his table with what only the shipped one has.
    static Valor mesclar_novo(const Valor& admin, const Valor& semente);
    static std::string hash_de(const Valor& valor);

  private:
    struct Linha;
    Linha ler(const std::string& nome);
    bool gravar(const std::string& nome, const Linha& linha);
    bool semear_tabela(const std::string& nome, Semeadura& r);
    int64_t forcar_tabela(const std::string& nome, const Valor& arquivo);
    void carregar_editadas();

    Banco& banco_;
    std::vector<std::string> nomes_;
    std::map<std::string, std::string> sementes_;             // hashes of the shipped tables
    std::map<std::string, std::vector<std::string>> cheias_;  // lists that no edit may leave empty
    std::map<std::string, int64_t> versao_;
};
