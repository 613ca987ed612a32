// ColetaServidor judges each stroke at a tree, a rock or a herb: is it there, is he near, has he the tool and
// the skill, was there time for it, is anything left? Then it gives what the stroke brings.
//
// A player's game may go on at the same node by itself (`auto`): such a chain ends when he walks off, is
// struck or has no room left.
#pragma once

#include <optional>
#include <string>

#include "comum/js.h"
#include "servidor/jogo/coleta/nos.h"
#include "servidor/jogo/coleta/troncos.h"
#include "servidor/rede/rotas.h"

class ColetaServidor {
  public:
    explicit ColetaServidor(Servidor& s) : s_(s), nos_(s), troncos_(s) {}

    NosDeColeta& nos() { return nos_; }
    Valor coletar(const Conexao::Ref& cx, const Valor& m);

    // He has one pair of hands for wood, ore, herbs and hides. The refusal when work that takes `dur` ms is
    // done sooner than hands can, else null; then `trabalhou`, once it is stored.
    Valor depressa(const Conexao::Ref& cx, double dur) const;
    static void trabalhou(const Conexao::Ref& cx, double dur) {
        cx->estado<Ritmo>() = {cx->estado<Ritmo>().acabou(dur), {}, JS::agora()};
    }
    static double trabalhou_em(const Conexao::Ref& cx) { return cx->estado<Ritmo>().em; }

    Valor ver_cargas(const Conexao::Ref& cx, const Valor& m);  // what a node holds, how long a stroke takes
    Valor cortados(const Conexao::Ref& cx, const Valor& m);
    Valor ver_raios(const Conexao::Ref& cx, const Valor& m);
    Valor pegar_raio(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<ColetaServidor> TIPOS[] = {{"coleta:cargas", &ColetaServidor::ver_cargas},
                                                       {"coleta:cortados", &ColetaServidor::cortados},
                                                       {"coleta:raios", &ColetaServidor::ver_raios},
                                                       {"coleta:raio", &ColetaServidor::pegar_raio}};

  private:
    struct Corrente {
        std::string oid;
        double t = 0, dur = 0;  // of the last stroke
        double x = 0, y = 0;    // where he began
    };
    struct Ritmo {
        static constexpr bool DO_PERSONAGEM = true;
        double ult = 0;  // when the last stroke was done, by the pace of honest hands
        std::optional<Corrente> corrente;
        double em = 0;  // when it was told
        // One that came early is not done before its time: so a slow line is forgiven once, not at each
        // stroke.
        double acabou(double dur) const { return ult > 0 ? std::max(ult + dur, JS::agora()) : JS::agora(); }
    };
    // Somebody at a node: what may come of it, and with what in his hands.
    struct Trabalho {
        const RegrasColeta::Oficio* oficio = nullptr;
        NosDeColeta::Peca peca;
        RegrasColeta::No no;
        RegrasColeta::Limite limite;
        double nivel = 1;  // his, in that profession
        std::string ferramenta;
        double dur = 0;
    };
    std::string ler(const Valor& m, Trabalho& t) const;
    std::string olhar(const Valor& ch, const Valor& m, Trabalho& t) const;
    Valor golpe(const Conexao::Ref& cx, const Valor& ch, const Valor& m);
    // Everything that may speak against it, else null; `t` and `carga` are then what he works at.
    Valor impedido(const Conexao::Ref& cx, const Valor& ch, const Valor& m, Trabalho& t,
                   RegrasColeta::Carga& carga);
    // Does it go on by itself? The answer tells his game.
    std::optional<Corrente> encadear(const Conexao::Ref& cx, const Valor& ch, const Valor& m,
                                     const Trabalho& t, double restam, const Valor& resposta) const;
    Valor longe(const Conexao::Ref& cx, const Trabalho& t);  // the refusal, else null
    // Why a chain ends before the next stroke; "" when it goes on.
    std::string parou(const Conexao::Ref& cx, const Trabalho& t) const;
    // The same after a stroke, which left so much.
    std::string vai_parar(const Conexao::Ref& cx, const Valor& ch, const Trabalho& t, double restam) const;

    Servidor& s_;
    NosDeColeta nos_;
    TroncosDeRaio troncos_;
};
