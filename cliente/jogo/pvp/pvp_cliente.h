// PvpCliente is other players as targets: whom the hero has chosen, whether he may strike him, and what their
// blows do to each other. The server judges and rolls every blow.
//
//   jogo.pvp->selecionar("p17");                                   // and at him, where that is possible
//   if (const std::string jid = jogo.pvp->alvo_jogador(m); !jid.empty()) jogo.pvp->golpe_jogador(jid, dano);
//
// Who has not chosen anybody strikes only those who are somebody's enemies already: the other side in a war, and
// red and pink names. One of his own party he strikes only when he has chosen him in the world, not on his card, and
// attacks him.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class AnelDeAlvo;
class Jogo;

class PvpCliente : public No {
  public:
    explicit PvpCliente(Jogo& jogo);

    bool pk() const;                                              // the switch of the region panel
    std::string alvo;                                             // the selected player's jid
    void selecionar(const std::string& jid, bool atacar = true);  // then no monster is chosen
    void membro(const std::string& jid);                          // of his party: chosen, or no longer
    void limpar();                                                // himself too
    void alternar_eu();  // what helps goes to himself, until he chooses another
    bool em_si() const { return em_si_; }
    void redimir(std::string item);  // a scroll that makes his murders fewer

    bool atacavel(std::string_view jid) const;             // as far as his game knows
    std::optional<Vec2> onde(std::string_view jid) const;  // the middle of that body, while he is seen
    bool caido(std::string_view jid) const;
    // The chosen one's, when he may be struck: skills are aimed at him.
    std::optional<Vec2> na_mira() const;
    // Selected, or nearer than the monster, and he may be struck. `alcance` in px, 0: the bare hands'.
    std::string alvo_jogador(const Alvo& m, double alcance = 0) const;

    // --- he strikes by himself, as he does with monsters (CombateCliente) ---
    bool atacar();             // the chosen one; false: nobody to strike
    bool atacar_mais_perto();  // of those whom nobody has to choose; false: none is near
    std::string atacando() const { return atacando_ && atacavel(alvo) ? alvo : ""; }
    void parar() { atacando_ = false; }

    void golpe_jogador(const std::string& jid, double dano);
    void hab_pvp(const Uso& u);  // all who stand in that skill
    // Would it strike a player? Then it is not wasted, though no monster is near.
    bool acerta(const Uso& u) const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    bool do_grupo(std::string_view jid) const;
    bool inimigo(std::string_view jid) const;
    bool fere(std::string_view jid) const;
    std::vector<std::string> atingidos(const Uso& u) const;
    Tarefa<void> golpear(std::string jid, Valor pedido, bool critico);
    Tarefa<void> pedir_redencao(std::string item);
    void recusado(const std::string& jid, const std::string& porque);
    void apanhar(const Valor& d);
    void marcar_chao();

    Jogo& jogo_;
    bool atacando_ = false, so_ajuda_ = false, em_si_ = false;
    std::string recusa_;  // told last, and when
    double recusa_em_ = 0;
    Ref<AnelDeAlvo> anel_;
};
