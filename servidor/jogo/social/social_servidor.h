// Still to be built; until then it changes nothing and forbids nothing.
//
// SocialServidor knows who belongs together: friends, parties, blocks; and carries chat, trade and reports.
//
//   if (s_.social->mesmo_grupo(a->pers_id(), b->pers_id())) …
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "servidor/rede/conexao.h"

class Servidor;

// A party, as it is at this moment.
struct Grupo {
    std::string id;
    int64_t lider = 0;
    std::vector<int64_t> membros, online;  // in joining order
    std::string loot = "ultimo";           // "ultimo", "lider", "aleatorio" or "sequencia"
    std::function<int64_t()> seq;          // whose turn it is, and moves on
};

class SocialServidor {
  public:
    explicit SocialServidor(Servidor& s) : s_(s) {}

    std::optional<Grupo> party_de(int64_t /*id*/) { return {}; }
    bool mesmo_grupo(int64_t /*a*/, int64_t /*b*/) { return {}; }  // also true of oneself, when in a party
    bool bloqueou(int64_t /*quem*/, int64_t /*a_quem*/) { return {}; }
    bool eh_amigo(int64_t /*a*/, int64_t /*b*/) { return {}; }

    // Good for a minute: {ok, convite}. Who accepts a "guilda" goes to `guildas->aceitar`.
    Valor convidar(const std::string& /*tipo*/, const Conexao::Ref& /*de*/, const Conexao::Ref& /*para*/,
                   const Valor& /*extra*/ = {}) {
        return {};
    }
    // {id, nome} of whom `persId`, `jid` or `nome` means; null
    Valor alvo_de(const Valor& /*m*/) { return {}; }
    // without control and invisible characters
    std::string limpar_texto(const Valor& v, size_t /*max*/) { return v.texto(); }
    bool proibido(const Valor& /*item*/) { return {}; }  // may not change hands

    // The chat of a trial: members {persId, papel} with "reu", "juri", "juiz".
    void juri_abrir(const std::string& /*sala*/, const Valor& /*membros*/) {}
    void juri_fechar(const std::string& /*sala*/) {}
    void juri_sair(int64_t /*id*/) {}
    bool juri_entrar(const std::string& /*sala*/, int64_t /*id*/, const std::string& /*papel*/) { return {}; }

    void entrou(const Conexao::Ref& /*cx*/) {}
    void saiu(const Conexao::Ref& /*cx*/) {}           // while others still see him …
    void depois_de_sair(int64_t /*id*/) {}             // … and when he has left
    void mudou_mochila(const Conexao::Ref& /*cx*/) {}  // his game changed the bag: a trade is judged anew
    void tick_grupo() {}                               // each second
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
