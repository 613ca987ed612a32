// VidaServidor has the last word on a hero's life and mana, on dying and waking up.
//
//   const Valor numero = s_.vida->golpe(cx, rolagem, "Lobo");      // waits until the player's game settles it
//   if (!s_.vida->gastar_mana(cx, 12)) return recusa("Mana insuficiente.");
//
// A blow is worked out by the server. What the player's game then makes of it (shields, blocks, skills)
// counts within bounds; one that it never reports lands whole, a moment later. What it says it healed is
// metered.
#pragma once

#include <string>

#include "comum/js.h"
#include "motor/tempo/vida.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/rede/rotas.h"

class Servidor;

struct ComoMorrer {
    bool avisar = false;      // repeats it until he gets up, also for somebody who came back dead
    bool sem_contar = false;  // no death in his statistics
};

class VidaServidor {
  public:
    explicit VidaServidor(Servidor& s);

    // A blow {dano, esquivou, verdadeiro, …} waits until the player's game settles it, or lands by itself.
    // Gives its number for the notice; null when nothing waits.
    Valor golpe(const Conexao::Ref& cx, const Valor& rolagem, const std::string& por);
    void morrer(const Conexao::Ref& cx, const std::string& por,
                ComoMorrer como = {});                             // `por`: as players read it
    Valor renascer(const Conexao::Ref& cx, bool forcado = false);  // {ok, hp}; does not move him

    void curar(const Conexao::Ref& cx, double n);  // nothing for the dead
    void dar_mana(const Conexao::Ref& cx, double n);
    // False and untouched when less than `minimo` is there.
    bool gastar_mana(const Conexao::Ref& cx, double custo, double minimo = 0);
    double mana_por_dano(const Conexao::Ref& cx, double dano);  // what his gear turns into mana

    bool morto(const Conexao::Ref& cx);
    // Woke up just now.
    static bool protegido(const Conexao::Ref& cx, double agora = JS::agora());
    bool cheia(const Conexao::Ref& cx, std::string_view qual);           // "hp" or "mana"
    double inteira(const Conexao::Ref& cx) { return maximos(cx).vida; }  // with passives and buffs
    // The share of it that he lacks, blows that he has not settled yet counted.
    double falta(const Conexao::Ref& cx);
    void marcar_pvp(const Conexao::Ref& cx);  // heals count less for a while
    const EstadoVida& estado(const Conexao::Ref& cx) { return vida_de(cx); }
    // His game numbers all that it says of his life and mana, casts too. The server's word names the last one
    // that it holds, so he knows what to take off it.
    void ouvir(const Conexao::Ref& cx, const Valor& m);

    void relatorio(const Conexao::Ref& cx, const Valor& m);  // "jog:vida"
    static constexpr Pedido<VidaServidor> TIPOS[] = {{"jog:vida", &VidaServidor::relatorio}};
    Valor pedir_renascer(const Conexao::Ref& cx, const Valor&);  // "jog:renascer": up again, in the town

  private:
    struct Balde {
        double v = 0, t = 0;
        void campos(auto&& f) { f("v", v), f("t", t); }
    };
    // What it remembers beside the life itself.
    struct Vital {
        static constexpr bool DO_PERSONAGEM = true;
        double descansa_ate = 0;  // he is whole, and nothing awaits him: until then nobody looks after him
        bool comecou = false;
        Balde mana, cama;  // what a bed may still give him
        double morte_em = 0, regen_em = 0, enviado_em = 0, protegido_ate = 0;
        double pvp_em = 0, pvp_desde = 0;
        double mana_do_dano = 0;  // gained, and not told yet
        double nivel = 1;         // a higher one makes him whole
        void acordar(double agora);
        bool avisar_morte = false, mudou = false, invencivel = false;
        void campos(auto&& f) {
            f("comecou", comecou), f("balM", mana), f("morteT", morte_em), f("regenT", regen_em);
            f("envio", enviado_em), f("protAte", protegido_ate), f("pvpT", pvp_em), f("pvpIni", pvp_desde);
            f("manaDanoPend", mana_do_dano), f("avisarMorte", avisar_morte), f("mudou", mudou);
            f("inv", invencivel), f("nivel", nivel);
        }
    };
    // Full life and mana; `max` is more than the server knows of, for what only the player's game counts.
    struct Maximos {
        double max = 1, max_mana = 1, vida = 1, mana = 1, regen = 0;
    };
    struct Guardados;
    // The record with which he was found whole. It ends with the visit: nobody keeps records of who has left.
    struct Inteiro {
        Valor com;
    };
    struct Ouvido {
        double n = 0;
    };

    EstadoVida& vida_de(const Conexao::Ref& cx);
    void crescer(const Conexao::Ref& cx, EstadoVida& v, Vital& vital);
    const Maximos& maximos(const Conexao::Ref& cx);
    double acertar(const Conexao::Ref& cx, const Valor& golpe, const Valor& relato);
    void tirar(const Conexao::Ref& cx, double quanto, const std::string& por, double piso = 0);
    static bool em_casa(const Conexao::Ref& cx);
    void curar_relatada(const Conexao::Ref& cx, double quanto);
    void ganhar_mana(const Conexao::Ref& cx, double quanto);
    double fator_pvp(const Conexao::Ref& cx);
    double na_cama(const Conexao::Ref& cx, double mana);  // so much of it a bed gives him back
    static bool descansa(const Conexao::Ref& cx, double agora);
    void regenerar(const Conexao::Ref& cx, double agora);
    void mandar(const Conexao::Ref& cx, bool ja = false);
    void tick();

    Vida vida_;
    Servidor& s_;
    uint64_t ultimo_golpe_ = 0;
};
