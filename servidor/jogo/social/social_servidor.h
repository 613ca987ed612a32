// SocialServidor knows who belongs together: friends, parties, blocks; and carries chat, trade and reports.
// Each of these matters has a class of its own; here stands what they share and what other rooms ask.
//
//   if (s_.social->mesmo_grupo(a->pers_id(), b->pers_id())) …
#pragma once

#include <optional>
#include <string>

#include "servidor/jogo/social/amigos.h"
#include "servidor/jogo/social/bloqueios.h"
#include "servidor/jogo/social/conversas.h"
#include "servidor/jogo/social/convites.h"
#include "servidor/jogo/social/grupos.h"
#include "servidor/jogo/social/reportes.h"
#include "servidor/jogo/social/trocas.h"

class SocialServidor {
  public:
    explicit SocialServidor(Servidor& s);

    Convites convites;
    Amigos amigos;
    Bloqueios bloqueios;
    Grupos grupos;
    Conversas conversas;
    Trocas trocas;
    Reportes reportes;

    std::optional<Grupo> party_de(int64_t id) { return grupos.de(id); }
    bool mesmo_grupo(int64_t a, int64_t b) {
        return grupos.mesmo(a, b);
    }  // also true of oneself, when in a party
    bool bloqueou(int64_t quem, int64_t a_quem) { return bloqueios.bloqueou(quem, a_quem); }
    bool eh_amigo(int64_t a, int64_t b) { return amigos.eh_amigo(a, b); }

    // Good for a minute: {ok, convite}. Who accepts a "guilda" goes to `guildas->aceitar`.
    Valor convidar(const std::string& tipo, const Conexao::Ref& de, const Conexao::Ref& para,
                   const Valor& extra = {}) {
        return convites.mandar(tipo, de, para, extra);
    }
    bool proibido(const Valor& item) { return trocas.proibido(item); }  // may not change hands

    // The chat of a trial: members {persId, papel} with "reu", "juri", "juiz".
    void juri_abrir(const std::string& sala, const Valor& membros) { conversas.abrir_sala(sala, membros); }
    void juri_fechar(const std::string& sala) { conversas.fechar_sala(sala); }

    // A stored character that was not deleted, in the world or not: {id, nome, classe, nivel, contaId}, or
    // null.
    Valor personagem(int64_t id);
    // The same of whom a request means: `persId` counts before `jid`, and that before `nome`. A wrong one
    // finds nobody, whatever else is given.
    Valor alvo_de(const Valor& m);
    // What a player wrote, without control and invisible characters.
    std::string limpar_texto(const Valor& v, size_t max) const;
    // A whole number out of a request; a missing one is 0, anything else nothing.
    static std::optional<int64_t> inteiro(const Valor& v);

    void avisar(int64_t id, std::string_view tipo, const Valor& dados);  // nothing while he is away
    void dizer(int64_t id, const std::string& texto);                    // a line in his log
    static int64_t nivel_de(const Conexao::Ref& cx);
    static bool perto(const Conexao::Ref& a, const Conexao::Ref& b);  // as near as for a trade
    bool lados_opostos(int64_t a, int64_t b);

    void entrou(const Conexao::Ref& cx);
    void saiu(const Conexao::Ref& cx);                              // while others still see him …
    void depois_de_sair(int64_t id) { amigos.depois_de_sair(id); }  // … and when he has left
    void mudou_mochila(const Conexao::Ref& cx) { trocas.mudou_mochila(cx); }  // a trade is judged anew
    void tick_grupo() { grupos.tick(); }                                      // each second
    void tick_trocas() { trocas.tick(); }
    void trocaram_jogadores();

    Valor estado(const Conexao::Ref& cx, const Valor& m);
    Valor jogador(const Conexao::Ref& cx, const Valor& m);
    Valor inspecionar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<SocialServidor> TIPOS[] = {{"social:estado", &SocialServidor::estado},
                                                       {"social:jogador", &SocialServidor::jogador},
                                                       {"social:inspecionar", &SocialServidor::inspecionar}};

  private:
    Servidor& s_;
};
