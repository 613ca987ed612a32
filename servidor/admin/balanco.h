// Balanco is the tuning desk: an administrator turns the game's numbers while people play. How strong
// monsters and bosses are, what things cost and do, what quests pay, what a class can take.
//
// Numbers are turned one at a time or by a rule over many ("everything in the swamp, × 1.2"). Each change is
// live at once for everyone, and can be undone later.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "servidor/rede/conexao.h"

class AdminServidor;
class Banco;
class DadosBanco;

class Balanco {
  public:
    Balanco(AdminServidor& admin, Banco& banco, DadosBanco& dados_banco);

    using Caminho = std::vector<Valor>;  // keys as text, indexes as numbers
    // One monster, thing, quest or class, and where its numbers stand.
    struct Linha {
        std::string id, nome;
        Valor meta;  // by what it can be filtered
        Caminho base;
        std::vector<std::pair<std::string, Caminho>> campos;  // below `base`

        Caminho caminho(const std::string& campo) const;  // empty: it has no such field
    };
    // A value that a table is to have; null takes the key away.
    struct Mudanca {
        std::string arquivo;
        Caminho caminho;
        Valor valor;
    };

    // An edit of whatever tables, which can be undone like any other change: {table: patch}. Players are not
    // told. Without a title the history names what was changed.
    Valor editar(const Conexao::Ref& cx, const Valor& remendos, const std::string& titulo = "");

    // One patch out of many changes of the same table.
    static Valor remendo(const std::vector<Mudanca>& mudancas);

  private:
    Valor ler(const Valor& m);
    Valor um(const Conexao::Ref& cx, const Valor& m);
    Valor massa(const Conexao::Ref& cx, const Valor& m);
    Valor loja(const Conexao::Ref& cx, const Valor& m);
    Valor historico();
    Valor desfazer(const Conexao::Ref& cx, const Valor& m);
    // Publishes the changes and remembers how to undo them: both or neither.
    Valor gravar(const Conexao::Ref& cx, const Valor& remendos, const std::vector<Mudanca>& inverso,
                 const std::string& titulo, const std::string& lote = "");
    Valor mudar(const Conexao::Ref& cx, const std::vector<Mudanca>& mudancas, const std::string& titulo,
                const std::string& lote = "");
    // The same for what the desk itself turns: numbers, and lists of names.
    Valor publicar(const Conexao::Ref& cx, const std::vector<Mudanca>& mudancas, const std::string& titulo,
                   const std::string& lote = "");
    Valor previa_de_desfazer(const std::vector<Valor>& grupo);
    Valor desfazer_uma(const Conexao::Ref& cx, const Valor& linha);

    AdminServidor& admin_;
    Banco& banco_;
    DadosBanco& dados_banco_;
};
