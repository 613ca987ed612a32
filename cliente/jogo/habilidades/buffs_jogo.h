// BuffsJogo keeps what works for a while: on the hero as buffs of his record, on monsters as their `estados`.
//
//   jogo.buffs->talent_buff("pressa", 5000);
//   jogo.buffs->aplicar(m, Estado::Fraqueza, 5000, 2);
//   if (const auto p = jogo.buffs->passiva_ativa("bkPele")) …
#pragma once

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/combate/golpe.h"

class Jogo;

class BuffsJogo : public No {
  public:
    explicit BuffsJogo(Jogo& jogo);

    // --- on the hero ---
    // A buff of `game.buffsTalento`; an id that is not there does nothing. Gives the entry, or null.
    Valor talent_buff(std::string_view id, double ms = 6000, double mult = 1);
    // A kit's own entry: one per id, it replaces the old one. 0 stacks remove it.
    Valor marcar(std::string_view id, double ms, double n, std::string_view nome = {});
    Valor tem_buff(std::string_view id) const;  // the running entry, or null
    double n(std::string_view id) const;        // its stacks, 0 without one
    void tirar_buff(std::string_view id);
    // A control or something that lasts, from a monster or a player. `do_servidor`: its time is final.
    bool aplicar_no_heroi(std::string_view tipo, double ms, double n = 1, double dano = 10,
                          bool do_servidor = false);
    bool sofre(std::string_view tipo) const;  // it works on him now
    void tirar(std::string_view tipo);        // ends it
    double forca_mult() const;                // what his buffs make of his damage
    double fraq_heroi_mult() const;
    bool cego_erra(Vec2 onde);  // a blinded hero misses; it says so there

    // On the passive bar and unlocked.
    Efeito passiva_ativa(std::string_view tipo) const;
    bool na_barra(std::string_view id_da_habilidade) const;  // on any of the bars

    // --- on monsters: with the icon; false for a dead one (buffs_no_mob.cpp) ---
    bool aplicar(const Alvo& m, Estado e, double ms = 4000, double n = 1);
    void sangrar(const Alvo& m, double n, double ms);
    void dot_mob(const Alvo& m, Estado e, double n, double ms);  // burning, poison, agony …
    // Of what lasts: one hit, without critical chance or spread.
    void dano_continuo(const Alvo& m, double raw, bool magico, Cor cor, std::string_view efeito = {});

    // A picture that rises and fades; the text when there is none.
    void icone(Vec2 onde, std::string_view tipo, std::string_view rotulo = {}, std::string_view texto = {});

    void ao_quadro(double dt) override;

  private:
    void anunciar(const Valor& def, std::string_view id, double n);
    bool imune(std::string_view tipo);
    void machucar_heroi(double agora);
    void machucar(const Alvo& m, double agora);
    bool fora_de_alcance(const Alvo& m) const;
    void um_dot(const Alvo& m, Estado e, double agora);

    Jogo& jogo_;
    struct {
        std::string buff;
        double frac = 0, ate = 0, proximo = 0;
    } regen_;  // the newest buff that heals
    double dot_em_ = 0;
    double anunciado_em_ = 0;
    int fila_ = 0;  // names that rise at the same moment stand above each other
};
