// PvpServidor says who may hit whom and where, and how a killing is judged.
//
//   if (const std::string nao = s_.pvp->pode_atacar(cx, alvo); !nao.empty()) return recusa(nao);
//   s_.pvp->marcar_golpe(cx, alvo);                                  // each time that it was allowed
//
// Every place is green, where nobody strikes another, or one of conflict. There a player strikes others once he
// has switched his PK on. Who strikes somebody that is no criminal has a pink name for a while, and who kills one
// that did not strike back a red one, until he has worked off his sin. In a war between the sides none of this
// counts. What a blow does is the matter of `golpes`, what follows a murder that of `justica`.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "servidor/jogo/pvp/golpes.h"
#include "servidor/rede/rotas.h"

class Servidor;

class PvpServidor {
  public:
    explicit PvpServidor(Servidor& s) : golpes(s), s_(s) {}

    Golpes golpes;

    // Why he may not; "" when he may. `alvo` may be null; `dist` -1: the usual reach; `mar`: whoever sails needs
    // no PK switch to be a target.
    std::string pode_atacar(const Conexao::Ref& cx, const Conexao::Ref& alvo, double dist = -1,
                            bool mar = false);
    static double alcance();  // the usual one, in pixels
    // Pink name; remembered if he dies.
    void marcar_golpe(const Conexao::Ref& cx, const Conexao::Ref& alvo);
    // Life that blows of `por` (as players read it) took; life that went on the word of his own game; and a harm
    // that goes on, whose share of what his game tells is `de`'s work.
    void perdeu(const Conexao::Ref& cx, double vida, std::string_view por);
    void perdeu_sozinho(const Conexao::Ref& cx, double vida);
    void sangrou(const Conexao::Ref& cx, double vida, const Conexao::Ref& de);
    void desistiu(const Conexao::Ref& cx);  // he dies now, and no blow took what is left of his life
    void navio_afundado(const Conexao::Ref& dono, const Conexao::Ref& por);  // judged like a killing
    static bool inimigos(const Conexao::Ref& a, const Conexao::Ref& b);      // sides at war
    struct Area {
        bool verde = false;
        std::string zona, motivo;
    };
    Area area_de(const Conexao::Ref& cx);
    // Tells his game how he stands, with what else there is to say: {matou}, {aviso}.
    void enviar_pk(const Conexao::Ref& cx, const Valor& extra = {});
    static double rosa_ate(const Conexao::Ref& cx) { return cx->estado<Estado>().flag_ate; }
    static std::string cor(const Conexao::Ref& cx);  // of his name: "pk" red, "flag" pink, ""
    void expiar(const Valor& ch, double xp);         // experience from monsters works off sin

    // He fell: who struck him last is judged, and a marked one stands trial. Told by `vida`.
    void caiu(const Conexao::Ref& cx);

    Valor estado(const Conexao::Ref& cx, const Valor& m);
    // His game says that he fell, and will carry him to the next town. It is told what came of it.
    Valor morri(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<PvpServidor> TIPOS[] = {{"pvp:estado", &PvpServidor::estado},
                                                    {"jogador:morri", &PvpServidor::morri}};

    void entrou(const Conexao::Ref& cx);
    void tick();  // each second
    void trocaram_jogadores() { golpes.esquecer(); }

  private:
    struct Apanhou {
        double em = 0;
        bool na_arena = false;
        std::string de;                 // his name
        double levou = 0, sozinho = 0;  // life lost since, by his blows and by no blow at all
        // Who was only scratched and then ends his own life makes nobody a murderer.
        bool matou() const { return levou >= sozinho; }
    };
    struct Estado {
        static constexpr bool DO_PERSONAGEM = true;
        bool ligado = false;                // the PK switch
        double flag_ate = 0;                // the pink name
        std::map<int64_t, Apanhou> golpes;  // who struck him, and when last
        Valor morte;                        // what came of his last death, until his game asks
    };
    // What his game was told of the ground that he stands on.
    struct Dita {
        bool dita = false, verde = false;
        std::string zona;
        double anuncio = 0;
    };

    Conexao::Ref quem_derrubou(const Conexao::Ref& cx) const;
    Valor julgar(const Conexao::Ref& por, const Conexao::Ref& vitima, const std::string& cor,
                 bool navio = false);
    void dizer_area(const Conexao::Ref& cx);
    void mostrar(const Conexao::Ref& cx);

    Servidor& s_;
};
