// MonstrosServidor is the monsters of the world and of dungeon rooms: where they are born, whom they chase,
// how they strike. They live in memory only: after a restart the land fills again around the players.
//
//   if (const auto m = s_.monstros->mob(id); m && !m->morto) s_.monstros->atingido(m, cx, dano);
//
// Ten times a second each of them thinks, if somebody is near. Its matters are classes of their own: who
// comes into the world (NascerMonstros), dungeon rooms (SalasDeMonstros), whom they go for (AlvosDeMonstros),
// whom they could strike back (RevideDeMonstros), what they do (ComportamentoDeMonstros), how they strike
// (GolpesDeMonstros), what players see (VisaoDeMonstros).
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "comum/js.h"
#include "motor/tempo/vida.h"
#include "servidor/jogo/monstros/alvos.h"
#include "servidor/jogo/monstros/comportamento.h"
#include "servidor/jogo/monstros/esfolar.h"
#include "servidor/jogo/monstros/golpes.h"
#include "servidor/jogo/monstros/mob.h"
#include "servidor/jogo/monstros/nascer.h"
#include "servidor/jogo/monstros/revide.h"
#include "servidor/jogo/monstros/salas.h"
#include "servidor/jogo/monstros/visao.h"
#include "servidor/mundo/posicao.h"
#include "servidor/rede/rotas.h"

class MonstrosServidor {
  public:
    using Mob = MobDoServidor;
    using MobRef = ::MobRef;
    using Sala = SalaDeMasmorra;

    explicit MonstrosServidor(Servidor& s);
    ~MonstrosServidor();

    // --- for other rooms ---

    MobRef mob(const std::string& mid) const;  // null when there is none; combat lowers its `hp`
    void atingido(const MobRef& m, const Conexao::Ref& cx, double dano) { alvos.atingido(*m, cx, dano); }
    void morreu(const MobRef& m, const Conexao::Ref& cx);
    // Healing draws anger.
    void curou(const Conexao::Ref& quem, const Conexao::Ref& a_quem, double n) {
        alvos.curou(quem, a_quem, n);
    }
    // Of a dungeon's map. Built when needed; without `criar` null when none stands. A rebuilt room is another
    // object.
    SalaRef sala(const std::string& mapa, bool criar = true) { return salas.sala(mapa, criar); }
    bool ignora(const Conexao::Ref& cx) { return !alvos.valido(cx, JS::agora()); }
    int atualizar_tipos();  // monsters that changed with their tables
    void depois_de_sair(const Conexao::Ref& cx);
    void entrou(const Conexao::Ref& cx) { alvos.entrou(cx); }
    bool andavel(double px, double py) const;  // in the open world
    bool aberto(double px, double py) const;   // … with room around

    // --- what players' games report: nobody waits for an answer ---

    void efeito(const Conexao::Ref& cx, const Valor& m);
    void empurrar(const Conexao::Ref& cx, const Valor& m);
    void isca(const Conexao::Ref& cx, const Valor& m) { alvos.isca(cx, m); }
    void eu(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<MonstrosServidor> TIPOS[] = {{"mob:efeito", &MonstrosServidor::efeito},
                                                         {"mob:empurrar", &MonstrosServidor::empurrar},
                                                         {"mob:isca", &MonstrosServidor::isca},
                                                         {"mob:eu", &MonstrosServidor::eu}};

    // --- its matters; for this folder, but `esfolar`, which has requests of its own ---

    AlvosDeMonstros alvos;
    RevideDeMonstros revide;
    GolpesDeMonstros golpes;
    ComportamentoDeMonstros comportamento;
    NascerMonstros nascer;
    SalasDeMonstros salas;
    VisaoDeMonstros visao;
    Esfolar esfolar;

    const std::vector<MobRef>& todos() const { return todos_; }
    // Who stands where in this step, found once for all that ask.
    struct Heroi {
        const Conexao::Ref* cx = nullptr;
        const Posicao* pos = nullptr;
        bool no_mundo = false;
    };
    const std::vector<Heroi>& herois() const { return herois_; }
    // Null when the description means no monster. `feitio` completes it before anybody hears of it.
    MobRef criar(const Valor& desc, Vec2 onde, const std::function<void(Mob&)>& feitio = {});
    void usar_modelo(Mob& m, const Valor& t) const;
    double pode_segurar(const Conexao::Ref& cx, const Mob& m, double ms) const;
    void apagar(const MobRef& m);
    void apagar_de(const std::string& casa);  // all that belong there
    bool pode(const Mob& m, double x, double y);
    // The first open place around, in rings from the smallest.
    std::optional<Vec2> aberto_perto(Vec2 meio, int de, int ate) const;

    void tick();

  private:
    struct Onde {  // what a player was told last
        std::string mapa, regiao;
    };
    void olhar_jogadores();
    void depois_do_passo();
    void passo(const MobRef& m, double agora, double dt);

    Vida vida_;
    Servidor& s_;
    std::vector<MobRef> todos_;
    std::unordered_map<std::string, MobRef> por_id_;
    uint64_t ultimo_ = 0;
    int64_t passos_ = 0;
    double antes_ = 0, enviado_em_ = 0;
    std::vector<Heroi> herois_;
    std::vector<AlvosDeMonstros::Candidato> perto_;
    std::vector<MobDoServidor*> acordados_;  // those with somebody near, in this step
};
