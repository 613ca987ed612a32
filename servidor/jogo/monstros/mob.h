// MobDoServidor is one monster of the world or of a dungeon room; IscaViva is something that a player has put
// in his own place, for monsters to strike at: a clone, a bear, a bait. AlvoDeMob is whom a monster is after:
// a player or such a decoy.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "motor/valores/vec2.h"
#include "servidor/rede/conexao.h"

struct IscaViva {
    std::string k;  // "urso", "isca", "pet", "ult"; "" is the rogue's clone
    Conexao::Ref dono;
    std::string mapa;
    Vec2 pos;
    double contada = 0, ate = 0;  // last report, and until when it stands
};

struct AlvoDeMob {
    Conexao::Ref jogador;  // one of the two
    std::shared_ptr<IscaViva> isca;

    explicit operator bool() const { return jogador || isca; }
    bool operator==(const AlvoDeMob&) const = default;
    const Conexao::Ref& dono() const { return isca ? isca->dono : jogador; }
};

// What players' skills do to a monster: until when, in game time.
struct EfeitosNoMob {
    double atordoado = 0, raiz = 0, lento = 0, medo = 0, provocado = 0, silencio = 0, correntes = 0, gelo = 0,
           fraco = 0;
    double fraqueza = 0;  // stacks
    AlvoDeMob foge_de, provocou;

    double preso_ate() const { return std::max({atordoado, raiz, medo}); }
};

struct MobDoServidor {
    uint64_t numero = 0;
    std::string id, mapa, nome, familia, regiao;
    Valor desc;  // how it was made; players' games hear of it so
    Valor tipo;  // as `RegrasCombate::tipo` gives it
    Valor t;     // its template, fitted to its level
    double nivel = 1, atq = 0;
    bool elite = false, passivo = false;
    bool fixo = false;     // stands where the map says
    bool masm = false;     // in a dungeon room
    bool chamado = false;  // an elite that appeared: it does not come back in its place
    bool sem_drop = false, missao = false;  // a quest's elite; in the dungeon of a quest
    std::string fauna;                      // which wild animal
    std::string casa;                       // what it belongs to: a chunk, a dungeon's map, a quest
    int64_t dono = 0;                       // only this character sees and meets it

    Vec2 pos, lar;
    double hp = 1, max = 1;
    char st = 'i', st_antes = 'i';  // i idle, c chasing, a attacking, r returning, f fleeing, x dead
    const char* dir = "down";
    AlvoDeMob alvo;
    EfeitosNoMob ef;
    std::vector<std::pair<int64_t, double>> ameaca;  // by connection

    Valor proj, skill;  // what it throws; null: it strikes
    bool tem_skill = false;
    double alcance = 0, raio = 0;  // px
    double atq_em = 0, skill_em = 0, atacou = 0;

    // --- where it goes ---
    double decide_em = 0;
    std::optional<Vec2> passeio;
    struct Medida {  // how far it was from its goal, and when
        Vec2 pos;
        double d = 0, t = 0;
    };
    std::optional<Medida> perto, passo, meta;
    // Since when it is beside whom it is after, and does not reach him.
    double ao_lado_desde = 0;
    struct Volta {  // around what is between it and whom it is after; the next tile last
        std::vector<Vec2> por;
        double vista_em = 0;
    } volta;
    int lado = 0;  // of a detour
    double lado_ate = 0;
    bool preso = false;
    double preso_desde = 0;
    struct Empurrao {
        Vec2 de, para;
        double t0 = 0, dur = 0;
    };
    std::optional<Empurrao> empurra;
    double empurrado_em = 0;
    double foge_desde = 0, cansado_ate = 0;
    double vida_antes = 0, voltou_em = 0;
    struct Chega {  // could it come to who struck it, by connection?
        int64_t quem = 0;
        double t = 0;
        bool sim = false;
    };
    std::vector<Chega> chega;
    int64_t perdeu_de = 0;  // whom it lost, by connection
    double perdeu_em = 0;
    struct Descoberta {  // of a hidden player
        int64_t quem = 0;
        int sessao = 0;
        double ate = 0, prox = 0;
    };
    std::vector<Descoberta> descobriu;

    // --- dead ---
    bool morto = false;
    double morto_em = 0, renasce_em = 0, apagar_em = 0;
    std::string matador;
    double cargas_esf = -1;  // skinnings left; below 0: nobody has begun
    std::string esfolado;    // who took the last one

    // --- as players' games hear of it, written once for all of them ---
    std::string linha, ficha;
    bool fora = false;  // taken out of the world

    // Stands still, cannot walk.
    bool parado(double agora) const { return ef.atordoado > agora || ef.raiz > agora; }
    double ameaca_de(int64_t cx) const;
    void ameacar(int64_t cx, double mais);
    // Who has struck it keeps it for a while: it must not keep him in turn, once it has left the world.
    void largar_todos() { alvo = ef.foge_de = ef.provocou = {}; }
};
using MobRef = std::shared_ptr<MobDoServidor>;
