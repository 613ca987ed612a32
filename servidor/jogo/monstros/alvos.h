// AlvosDeMonstros decides whom monsters may go for, and whom each of them does: the nearest who comes too
// close, the one who hurts it most, who taunts it, or a decoy in his stead. Towns, houses and ships are safe;
// so are the fields and who plays in the arena, until he strikes a monster; who hides is lost, unless a monster
// finds him. An elite that a quest asks for waits beside the fields: whoever is to beat it has no peace there.
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "servidor/jogo/monstros/mob.h"
#include "servidor/mundo/posicao.h"
#include "servidor/mundo/vizinhanca.h"

class MonstrosServidor;
class Servidor;

class AlvosDeMonstros {
  public:
    // Somebody or something that a monster could go for, in this step.
    struct Candidato {
        AlvoDeMob alvo;
        Vizinhanca::Quadra quadra;
        Vec2 pos;
        double d = 0;  // from the monster that asked
        bool na_roca = false, na_arena = false;
    };
    // A player's body in this step, for monsters that walk around it.
    struct Corpo {
        const Conexao::Ref* cx = nullptr;
        Vizinhanca::Quadra quadra;
        Vec2 pos;
    };
    // What a player's game says of him: hidden, since when, and who has found him meanwhile.
    struct Escondido {
        double ate = 0;
        bool invisivel = false;
        int sessao = 0;
        std::vector<std::string> achado_por;
    };

    AlvosDeMonstros(Servidor& s, MonstrosServidor& m);

    // Once a step: who is where.
    void preparar(double agora);
    const std::vector<Corpo>& corpos() const { return corpos_; }
    // Has the i-th monster nothing to do in this step? Most have nobody near.
    bool dorme(size_t i) const { return dormem_[i] != 0; }
    // Those near enough to that monster, with their distance.
    void perto_de(MobDoServidor& m, double agora, std::vector<Candidato>& achados);
    Vizinhanca::Quadra quadra_de(const MobDoServidor& m) const;

    // Whom it goes for now; `perto` is the list of `perto_de`.
    AlvoDeMob escolher(MobDoServidor& m, double agora, double dt, const std::vector<Candidato>& perto);

    bool valido(const Conexao::Ref& cx, double agora);
    static bool em_paz(const Posicao& p);  // where nothing wild strikes, whatever he does to it
    bool perto_de_fazenda(int tx, int ty, int margem);
    // Where it stands; nothing when it has no place, or its decoy is over.
    struct Lugar {
        const std::string* mapa = nullptr;
        Vec2 pos;
    };
    static std::optional<Lugar> onde(const AlvoDeMob& a);

    // --- what happens in a fight ---
    void atingido(MobDoServidor& m, const Conexao::Ref& cx, double dano);
    void curou(const Conexao::Ref& quem, const Conexao::Ref& a_quem, double n);
    // Who leaves in the middle of a fight and comes back at once finds it as it was.
    void saiu(const Conexao::Ref& cx);
    void entrou(const Conexao::Ref& cx);
    // That decoy is over: who struck at it turns to its owner, or goes home.
    void acabou_isca(const std::shared_ptr<IscaViva>& isca, double agora);

    // --- what his game reports ---
    void isca(const Conexao::Ref& cx, const Valor& m);
    void eu(const Conexao::Ref& cx, const Valor& m);

  private:
    void adormecer();
    bool exposto(const Conexao::Ref& cx, double agora) const;  // `valido`, but for the fields
    bool na_roca(const Conexao::Ref& cx);
    static bool na_arena(const Conexao::Ref& cx);
    static bool e_de_missao(const MobDoServidor& m, const Conexao::Ref& cx);
    bool pode_atacar(const MobDoServidor& m, const Conexao::Ref& cx, double agora);

    using Iscas = std::map<std::string, std::shared_ptr<IscaViva>>;
    static bool viva(const IscaViva& i, double agora);
    std::shared_ptr<IscaViva> clone_de(const Conexao::Ref& cx, double agora) const;
    void descobrir(MobDoServidor& m, double agora, std::vector<Candidato>& achados);
    void largar(MobDoServidor& m, const Conexao::Ref& dono, double agora);
    static void atacar_ja(MobDoServidor& m, const AlvoDeMob& alvo);
    void provocar(const std::shared_ptr<IscaViva>& isca, double raio, double ms, double agora);
    void reaver(const Conexao::Ref& cx, const std::shared_ptr<IscaViva>& isca, double agora);

    struct Oculto {
        Conexao::Ref cx;
        const std::string* mapa = nullptr;
        Vizinhanca::Quadra quadra;
        Vec2 pos;
        double raio = 0, chance = 0, cada = 0;
    };
    struct Descobre {
        double raio = 0, chance = 0, cada = 0;
    };
    std::optional<Descobre> descobre_de(const Conexao::Ref& cx) const;

    Servidor& s_;
    MonstrosServidor& m_;
    Vizinhanca grade_;
    std::vector<Candidato> candidatos_;  // in the order of their squares
    // Those of one square: thousands of monsters ask, and most have nobody near.
    struct Juntos {
        Vizinhanca::Quadra quadra;
        size_t de = 0, ate = 0;  // in `candidatos_`
    };
    std::vector<Juntos> juntos_;
    std::vector<Corpo> corpos_;
    // Where a living monster stands, and whether it is busy with something.
    struct Toca {
        Vizinhanca::Quadra quadra;
        uint32_t qual = 0;
        bool ocupado = false;
    };
    std::vector<Toca> tocas_;  // in the order of squares
    std::vector<char> dormem_;
    std::vector<Oculto> ocultos_;
    std::unordered_map<int64_t, Iscas> iscas_;  // by connection
    // What monsters felt for who has left, until then.
    struct Ido {
        struct De {
            std::weak_ptr<MobDoServidor> mob;
            double ameaca = 0;
            bool atras = false;  // it was after him
        };
        double ate = 0;
        std::vector<De> de = {};
    };
    std::unordered_map<int64_t, Ido> idos_;  // by character
    struct Quadrado {
        int x = 0, y = 0, w = 0, h = 0;
    };
    std::map<std::pair<int, int>, std::vector<Quadrado>> fazendas_;  // by chunk
    double fazendas_em_ = 0;
};
