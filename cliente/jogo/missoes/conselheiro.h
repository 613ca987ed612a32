// Conselheiro says what the hero should do next: the quest that he follows, one that somebody near offers, or
// monsters of his level while he is too young for either. Where that is, Objetivos knows.
//
//   const Conselheiro::Rumo r = conselheiro.rumo();
//   if (r.alvo) seta_para(r.alvo->pe);
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "cliente/jogo/missoes/objetivos.h"

class Conselheiro {
  public:
    static constexpr double VIAJA = 18;  // from that level on a totem's fare is small change

    Conselheiro(Jogo& jogo, Objetivos& objetivos) : jogo_(jogo), objetivos_(objetivos) {}

    // What leads him on now. While he would only fall there, whatever makes him grow.
    struct Rumo {
        Valor missao = {}, oferta = {};  // his own, or one that he should take on
        std::optional<Destino> alvo = {};
        std::string chave = {};  // changes when the guide has to look anew
        bool pacote = false;     // to where the package goes that he carries
        double ate_nivel = 0;    // he grows until then,
        std::string como = {};   // in so many words, when it is not that quest itself
    };
    Rumo rumo();
    void mudaram_ofertas() { ofertas_valem_ = false; }

    static bool ligado();  // the player wants to be led
    // The quest that he follows; null when he follows none.
    static Valor seguida();
    // The one that the arrow serves: the player's choice, or whatever comes first; null while it serves none.
    static Valor da_seta(const Rumo& rumo);
    // The level that he should have for what that quest asks next; 0 when he is old enough.
    static double cedo(const Valor& missao);
    // Which offer comes first: the story, what is near his level, hunts, what he has outgrown, and last what
    // he is too young for.
    static int vez(const Valor& missao);

  private:
    struct Oferta {
        Valor missao;
        Destino quem;
    };
    int vez_dela(const Oferta& o) const;
    Rumo escolher();
    Rumo crescer(double ate, const Valor& missao = {});  // for that one, or for the next offer
    // Another quest than that one, his own or offered, no further away than so many tiles.
    std::optional<Rumo> outro(const Valor& missao, double tiles);
    // The nearest of those whose turn it is. Within so many tiles only one that he can bear now and has not refused.
    std::optional<Oferta> oferta(std::optional<double> tiles = {});
    static Rumo a_quem_oferece(const Oferta& o);
    void ouvir();

    Jogo& jogo_;
    Objetivos& objetivos_;
    std::vector<Oferta> ofertas_;
    bool ofertas_valem_ = false;
    std::string ate_oferta_;  // the quest to whose giver he is being led
    std::string adiado_;      // the long way that waits until he has heard a neighbour
    std::string ouve_;        // of which he is being told now
    std::set<std::string> recusadas_;
};
