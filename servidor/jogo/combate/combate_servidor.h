// CombateServidor judges a player's hits on monsters, and pays what a kill gives.
//
// The player's game works out its own hits and reports them in batches. Of each counts what this character
// can have dealt, by his own reach, pace and skills; a monster's true life is the server's.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "servidor/jogo/combate/consumiveis.h"
#include "servidor/jogo/combate/premios.h"
#include "servidor/jogo/monstros/mob.h"
#include "servidor/rede/rotas.h"

class Servidor;

class CombateServidor {
  public:
    explicit CombateServidor(Servidor& s) : consumiveis(s), premios(s), s_(s) {}

    double max_de(const Conexao::Ref& cx);     // largest hit accepted now
    double nivel_ref(const Conexao::Ref& cx);  // how strong monsters are to him and his party
    Valor dar_xp(const Conexao::Ref& cx, double n,
                 const std::string& motivo = "xp");  // {ok, nivel, xp, subiu}; logged
    // A hit that the server rolled on {id, d}, with all that a kill gives: {ok, hp, maxHp, morto}.
    Valor dano_servidor(const Conexao::Ref& cx, const Valor& alvo, double dano);

    // Whom a hit is on: a monster, a boss, a player. `t` knows its level and armour; `mais`: the share that he deals to
    // it beside what he is.
    struct Golpeado {
        std::string id;
        double x = 0, y = 0;
        Valor t;
        double mais = 0;
        bool jogador = false;
        bool perto = true;  // so near that what his hands gathered counts
    };
    // How much of that hit counts. 0: it is out of his reach, or he has no strength for it now.
    double conta(const Conexao::Ref& cx, const Golpeado& alvo, double dano);

    void golpes(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<CombateServidor> TIPOS[] = {{"mob:golpes", &CombateServidor::golpes}};

    Consumiveis consumiveis;
    Premios premios;

  private:
    struct Balde {
        double v = 0, t = 0;
        // What is in it now.
        double& encher(double por_s, double cabe, double agora);
        void campos(auto&& f) { f("v", v), f("t", t); }
    };
    // What he has done to one monster.
    struct Ferido {
        MobRef vivo;
        Morte morte;
        double ultimo = 0;
        double tirou = 0;  // of its life, he alone
        bool morto = false;
    };
    struct Estado {
        std::map<std::string, Ferido> feridos;
        double suspeito_em = 0;
        struct {
            double desde = 0, ultimo = 0;
            bool dito = false;
        } sem_revide;
    };
    // Hands do not rest by leaving and coming back.
    struct Maos {
        static constexpr bool DO_PERSONAGEM = true;
        Balde mortes;
        double maximo = 0, maximo_em = 0;
        void campos(auto&& f) {
            f("mortes", mortes), f("maxGolpe", maximo);
            f("maxGolpeT", maximo_em);
        }
    };
    struct Lote;

    Ferido* ferido(const Conexao::Ref& cx, const std::string& id, const Valor& desc);
    void entrada(const Conexao::Ref& cx, const Valor& e, Lote& lote);
    void ferir(const Conexao::Ref& cx, Ferido& f, const Valor& quanto, Lote& lote);
    void derrubar(const Conexao::Ref& cx, Ferido& f, Lote& lote);  // unless he kills too fast
    void no_chefe(const Conexao::Ref& cx, const Valor& e, Lote& lote);
    bool vale(const Conexao::Ref& cx, const std::string& id, double dano, double maximo, Lote& lote);
    static double bater(const Ferido& f, double dano);       // what it really took
    double custou(const Conexao::Ref& cx, const Ferido& f);  // of his strength
    // He strikes from where that monster never comes. Whoever does nothing else for a while reads it once; not
    // who only hits one across the river as well.
    void sem_revide(const Conexao::Ref& cx, double agora);
    void limpar(const Conexao::Ref& cx, double agora);
    void contar_recusas(const Conexao::Ref& cx, Lote& lote);

    Servidor& s_;
};
