// MissoesCliente is what is asked of the player, how far he is, and who has something for him. It answers at
// once, by the same rules as the server (RegrasMissoes), whose counts win whenever both compare.
//
//   for (const Valor& q : jogo.missoes->do_npc("juvina").disponiveis) …
//   if (const std::string nao = jogo.missoes->aceitar("z01"); !nao.empty()) …
//
// In the record: `quests` are his, `questsDone` those he has handed in, `questProg` {id: {e: stage, c:
// counts, ok}}.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/interacao/conversa_npc.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/missoes/conquistas.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Jogo;

class MissoesCliente : public No {
  public:
    explicit MissoesCliente(Jogo& jogo);

    Conquistas& conquistas;

    bool falar(const ConversaNpc& n);               // his talk, if he gives quests; else false
    std::string marca(std::string_view npc) const;  // "?", "!", "…" or "" over his head
    // its materials join the tracker
    std::optional<AcaoDeItem> acao_anotar(std::string_view item);
    // The player has done it: goals and statistics hear it from `Jogo::evento`.
    void evento(std::string_view tipo, const Valor& d);
    Sinal<std::string> subclasse_liberada;  // by that quest
    Sinal<> mudou;                          // quests, goals or counts

    // --- what is there ---
    // Whom quests know: {nome, cidade, dx, dy, falas}, below ground {nome, masmorra, falas}; or null.
    static Valor pessoa(std::string_view npc);
    static bool ativa(std::string_view id);
    static bool feita(std::string_view id);
    bool liberada(const Valor& q) const;           // he may take it on now
    std::string falta_para(const Valor& q) const;  // "depois de “Ratos”", or ""
    bool visivel(const Valor& q) const;            // ever meant for a character like him
    bool do_outro_lado(const Valor& q) const;
    static bool eh_caca(const Valor& q);
    struct DoNpc {
        std::vector<Valor> prontas, disponiveis, ativas;
        std::vector<Valor> por_nivel;  // for which he is too young, the nearest first
    };
    const DoNpc& do_npc(std::string_view npc) const;

    // --- how far he is (progresso_da_missao.cpp) ---
    static Valor etapa(const Valor& q);
    struct Passo {
        std::string texto;
        double fez = 0, quer = 1;
        bool ok() const { return fez >= quer; }
    };
    static std::vector<Passo> progresso(const Valor& q);  // the goals of that stage
    static bool pronta(const Valor& q);
    static bool pedem(const Valor& feito);    // a goal that is still open asks for that deed
    static Valor recompensa(const Valor& q);  // {xp, bronze, itens} as this hero gets them

    // --- what he does. Why not, or "": then the server is asked ---
    std::string aceitar(const std::string& id);
    std::string abandonar(const std::string& id);
    std::string entregar(const std::string& id);
    bool pedindo(const std::string& id) const { return pedindo_.contains(id); }

    void ao_entrar() override;

  private:
    static size_t qual_etapa(const Valor& q);
    static bool na_ultima(const Valor& q);
    RegrasMissoes::Quem quem() const;
    bool no_nivel(const Valor& q) const;
    DoNpc& de(std::string_view npc) const;
    void olhar_todas() const;
    void conferir();
    void subiu_nivel(double antes);  // full life, sound, quests that open
    void celebrar(double antes);
    bool avancar(const std::string& id);  // false: that quest does not move on for now
    void contar_do_grupo(const Valor& aviso);
    // --- conversa_missao.cpp ---
    void conversar(ConversaNpc n, size_t oferta);
    void responder(const ConversaNpc& n, const std::string& id, bool entrega);
    Tarefa<void> continuar(ConversaNpc n, std::string id, bool entregou);
    Tarefa<void> pedir_aceite(std::string id, bool com_kit);
    Tarefa<void> pedir_entrega(std::string id);
    Tarefa<void> sincronizar();
    Tarefa<void> ver_nivel();
    Tarefa<void> aceitar_de_novo(Valor missao);

    Jogo& jogo_;
    std::set<std::string, std::less<>> pedindo_;
    bool conferindo_ = false, agendado_ = false;
    int abandonou_ = 0;  // how often
    int nivel_em_ = 0;  // the timer of the next look at his level
    // Who has something for him: worked out once, until something changes.
    mutable std::map<std::string, DoNpc, std::less<>> por_npc_;
    mutable bool por_npc_vale_ = false;
    ConversaNpc conversa_;  // the last one
};
