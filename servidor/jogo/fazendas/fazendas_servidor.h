// Still to be built; until then it changes nothing and forbids nothing.
//
// FazendasServidor says whose land is where: farms, pens, tax, auctions of farms.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "servidor/rede/conexao.h"

class Servidor;

// In tiles.
struct Retangulo {
    int x = 0, y = 0, w = 0, h = 0;
};

class FazendasServidor {
  public:
    explicit FazendasServidor(Servidor& s) : s_(s) {}

    Valor fazenda(const std::string& /*fid*/) { return {}; }  // null for an unknown one
    std::vector<Valor> todas() { return {}; }
    std::vector<Valor> minhas(int64_t /*id*/) { return {}; }
    // owner, guest, member of its guild
    bool pode_trabalhar(int64_t /*id*/, const Valor& /*fazenda*/) { return {}; }
    // Does a square of n tiles touch land or works, one tile around both included?
    bool encosta(int /*x*/, int /*y*/, int /*n*/, const std::string& /*menos*/ = "",
                 const std::string& /*menos_obra*/ = "") {
        return {};
    }
    std::string novo_id(const std::string& /*prefixo*/) { return {}; }
    bool salvar(const Valor& /*fazenda*/) { return {}; }                  // a new farm: stored …
    void avisar(const std::string& /*fid*/, const Valor& /*fazenda*/) {}  // … and shown to all
    Valor sincronizar_homes(int64_t /*id*/, const std::function<void(const Valor&)>& /*f*/ = {},
                            const std::string& /*motivo*/ = "fazenda") {
        return {};
    }
    std::vector<Retangulo> retangulos() { return {}; }  // no monster is born there
    // puts the true `homes` into what his game sent
    void reconciliar(const Conexao::Ref& /*cx*/, const Valor& /*novo*/) {}
    // {fazendas, obra, pergaminhos} or {erro}
    Valor desfazer_guilda(int64_t /*guilda*/, int64_t /*lider*/) { return dic(); }
    bool guilda_tem_terra(int64_t /*guilda*/) { return {}; }

    void entrou(const Conexao::Ref& /*cx*/) {}
    void relogio() {}  // each minute
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
