// ChefeDiretor is the hand that moves the bosses. Ten times a second it looks at every dungeon room with
// players in it: the boss wakes, picks whom it goes for, walks, and chooses what to do next. Each deed goes out
// with a seed (`Sementeira`), by which all players' games put the same dangers at the same places. Whether
// one of them struck a hero, his own game sees and reports; how hard is reckoned here. What it keeps quiet about
// is the matter of GolpesDevidos.
//
//   if (const auto* e = s_.diretor->encontro("masm:colmeia"); e && !e->morto) …
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "comum/js.h"
#include "motor/tempo/vida.h"
#include "servidor/jogo/chefes/golpe_de_chefe.h"
#include "servidor/jogo/chefes/golpes_devidos.h"
#include "servidor/jogo/chefes/luta.h"
#include "servidor/jogo/monstros/salas.h"
#include "servidor/rede/rotas.h"

class Servidor;

class ChefeDiretor {
  public:
    explicit ChefeDiretor(Servidor& s);

    // A boss as it stands in its room.
    struct Encontro {
        SalaRef sala;
        std::string chefe;
        Vec2 pos;
        int fase = 1;
        bool acordado = false, morto = false;
        LutaRef luta;
    };
    const Encontro* encontro(const std::string& mapa) const;  // null where none is
    bool segue(const Conexao::Ref& cx) const;  // is he so near to a boss that it does not give him up?
    void contar(const Conexao::Ref& cx);       // he hears now how it stands

    void trocaram_jogadores() { salas_.clear(); }

    // A blow of the boss landed, as his own game saw.
    Valor acerto(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<ChefeDiretor> TIPOS[] = {{"chefe:acerto", &ChefeDiretor::acerto}};

  private:
    struct Arena {
        double x0 = 0, y0 = 0, x1 = 0, y1 = 0;
        Vec2 dentro(Vec2 p) const;  // a tile from its walls
        bool contem(Vec2 p, double folga) const;
    };
    struct Chefe : Encontro {
        Valor def, geral;  // as they were when it came: an edit reaches the next one
        Vec2 casa;
        Arena arena;
        Conexao::Ref alvo;
        std::vector<double> prontas;  // each ability, in game time
        double qualquer_em = 0, basico_em = 0;
        double tonto_ate = 0, prepara_ate = 0;
        std::string prepara;
        struct Salto {
            double em = 0;
            Vec2 para;
        };
        std::optional<Salto> salto;  // the end of a charge
        int64_t feitos = 0, rodada = 0;
        GolpesDevidos devidos;

        Valor habilidades() const { return def["habilidades"]; }
        double solta_px() const;  // whom it has so far away it gives up
        // Of its second phase, where that says something of its own.
        double da_fase(const char* k, double padrao) const {
            return fase > 1 ? JS::ou(def["fase2"][k], padrao) : padrao;
        }
    };
    struct Presente {
        Conexao::Ref cx;
        Vec2 pos;
        double d = 0;
    };
    struct Baldes {
        static constexpr bool DO_PERSONAGEM = true;
        double acertos = 0, em = 0, pct_em = 0;
        void campos(auto&& f) { f("acertos", acertos), f("em", em), f("pctEm", pct_em); }
    };

    void tick();
    Chefe* da_sala(const SalaRef& sala);
    void passo(Chefe& b, const std::vector<Conexao::Ref>& quem, double agora, double ms);
    void acordar(Chefe& b, const Presente& perto, double agora);
    void desistir(Chefe& b);
    void andar(Chefe& b, Vec2 para, double velocidade, double ms);
    void mover(Chefe& b, const Presente& alvo, double agora, double ms);
    bool usar(Chefe& b, const Presente& alvo, double agora);
    void bater(Chefe& b, const Presente& alvo, double agora);
    // What an ability does on the server beside being told; more for the notice.
    Valor efeito(Chefe& b, const Valor& h, const Presente& alvo, double agora);
    Valor pontos(const Arena& a, size_t quantos, int tentativas, double longe, double embaixo,
                 const Vec2* menos_perto);
    void dizer_acao(Chefe& b, int64_t i, const Presente& alvo, const Valor& mais = dic());
    // What such a blow takes from him, sent to the one who is to lose it; a refusal without a character.
    Valor ferir(const Chefe& b, const Conexao::Ref& cx, const GolpeDeChefe& golpe, bool magico);
    void cobrar(Chefe& b, double agora);  // blows that somebody's game has not told of
    Valor situacao(const Chefe& b) const;
    void dizer_pos(const Chefe& b, const char* evento = nullptr);

    Vida vida_;
    Servidor& s_;
    std::map<std::string, Chefe> salas_;
    double antes_ = 0, dito_em_ = 0;
    bool par_ = false;
};
