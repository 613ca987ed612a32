// Guildas is the companies that players found: who belongs, with which rank, and what each rank may do. The
// name over every member's head comes from here.
//
// A guild has one leader, whom its row names. Only he hands the rank on, and he leaves by handing it on or by
// ending the guild: then everything from its chests goes back to whoever put it there.
#pragma once

#include <initializer_list>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "servidor/jogo/guildas/bau.h"
#include "servidor/rede/rotas.h"

class Guildas {
  public:
    explicit Guildas(Servidor& s) : bau(s), s_(s) {}

    BauDaGuilda bau;

    // {id, nome, tag, cargo, guildaId, liderId} of his guild, or null
    Valor guilda_de(int64_t id);
    std::vector<int64_t> membros(int64_t guilda);
    Valor membro_de(
        int64_t id);  // his row {persId, guildaId, cargo, desde, bauRetirar}, with {nome, tag, liderId}
    bool pode(const std::string& cargo, const std::string& acao);
    bool pode_retirar(const Valor& membro);
    Valor info(int64_t id);          // the window of his guild as he sees it, or null
    void atualizar_tag(int64_t id);  // the name over his head, then the bonuses
    // These parts of it (see `comum`) have changed, for all members.
    using Partes = std::initializer_list<std::string_view>;
    void avisar_guilda(int64_t guilda, Partes partes);
    Valor aceitar(const Conexao::Ref& cx, const Valor& convite);  // {ok, guilda}

    void entrou(const Conexao::Ref& cx);
    void depois_de_sair(int64_t id) { moveu(id); }
    void foi_apagado(int64_t id);  // the lead passes on, and his place is free
    void tick();  // each second: who has come and gone

    Valor pedir_info(const Conexao::Ref& cx, const Valor& m);
    Valor criar(const Conexao::Ref& cx, const Valor& m);
    Valor convidar(const Conexao::Ref& cx, const Valor& m);
    Valor sair(const Conexao::Ref& cx, const Valor& m);
    Valor desfazer(const Conexao::Ref& cx, const Valor& m);
    Valor expulsar(const Conexao::Ref& cx, const Valor& m);
    Valor mudar_cargo(const Conexao::Ref& cx, const Valor& m);
    Valor permitir_bau(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Guildas> TIPOS[] = {
        {"guilda:info", &Guildas::pedir_info},   {"guilda:criar", &Guildas::criar},
        {"guilda:convidar", &Guildas::convidar}, {"guilda:sair", &Guildas::sair},
        {"guilda:desfazer", &Guildas::desfazer}, {"guilda:expulsar", &Guildas::expulsar},
        {"guilda:cargo", &Guildas::mudar_cargo}, {"guilda:bauPermissao", &Guildas::permitir_bau}};

  private:
    // What all members read alike: who the guild is, with all its parts or some of them.
    Valor comum(int64_t guilda, Partes partes = {});
    Valor lista_de_membros(int64_t guilda);
    void avisar_membro(int64_t id);  // what he himself may do has changed
    void moveu(int64_t id);          // came or went: his guild hears of it at the next second
    bool cheia(int64_t guilda);
    bool nome_sobre(const Conexao::Ref& cx);  // true: it is another one
    void saiu_da_guilda(int64_t id, int64_t guilda);
    // Another member of the same guild, or null.
    Valor colega(const Valor& eu, const Valor& m);
    Valor apagar(const Valor& eu, const BauDaGuilda::Partes& partes, std::vector<int64_t>& receberam);
    Valor acabar(const Valor& lider);  // with all that follows

    Servidor& s_;
    std::set<int64_t> movidas_;  // guilds whose members came or went since the last second
};
