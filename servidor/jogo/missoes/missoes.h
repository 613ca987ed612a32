// Missoes answers what players ask about quests and deeds: take one on, leave it, hand it in, claim a prize.
// Nothing is paid on the word of a player's game: what a quest asks for is what the server saw and counted.
#pragma once

#include <functional>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;
struct ComoFazer;

class Missoes {
  public:
    explicit Missoes(Servidor& s) : s_(s) {}

    Valor aceitar(const Conexao::Ref& cx, const Valor& m);
    Valor abandonar(const Conexao::Ref& cx, const Valor& m);
    Valor entregar(const Conexao::Ref& cx, const Valor& m);
    Valor nivel(const Conexao::Ref& cx, const Valor& m);
    Valor progresso(const Conexao::Ref& cx, const Valor& m);
    Valor falar(const Conexao::Ref& cx, const Valor& m);
    Valor bestiario(const Conexao::Ref& cx, const Valor& m);
    Valor resgatar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Missoes> TIPOS[] = {
        {"missao:aceitar", &Missoes::aceitar},     {"missao:abandonar", &Missoes::abandonar},
        {"missao:entregar", &Missoes::entregar},   {"missao:nivel", &Missoes::nivel},
        {"missao:progresso", &Missoes::progresso}, {"missao:falar", &Missoes::falar},
        {"bestiario:ver", &Missoes::bestiario},    {"conquista:resgatar", &Missoes::resgatar}};

  private:
    using Trabalho = std::function<Valor(const Valor& ch)>;
    Valor pedir(const Conexao::Ref& cx, const std::string& tipo, const Trabalho& f, const ComoFazer& como);
    // Why the server does not believe that he spoke to them, or null.
    Valor longe(const Conexao::Ref& cx, const std::string& npc, const std::string& loja);
    Valor longe_de_quem(const Conexao::Ref& cx, const Valor& npc);  // … who gives or pays a quest
    std::string falta_ver(const Conexao::Ref& cx, const Valor& ch, const Valor& missao, bool testa);
    void dar_barcos(const Conexao::Ref& cx, const Valor& ch, const Valor& missao, const Valor& resposta);
    void dar_xp(const Valor& ch, const Valor& quanto, const Valor& resposta);

    Servidor& s_;
};
