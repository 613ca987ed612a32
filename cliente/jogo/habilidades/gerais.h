// HabilidadesGerais plays the skills that no class has a kit for. What they do follows from their record: a
// `combatProfile` like "heal", "shield", "buff" or "cc", else damage of the shape that the record names.
//
//   if (none of the kits knew it) gerais.lancar(u);
#pragma once

#include "cliente/jogo/classes/kit.h"

class HabilidadesGerais : public Kit {
  public:
    explicit HabilidadesGerais(Jogo& jogo) : Kit(jogo, {}) { nome = "Gerais"; }

    void lancar(const Uso& u) { iniciar(fazer(u)); }
    using Kit::golpear;

  private:
    // Where its picture plays, and what that follows.
    struct Palco {
        std::string onde = "target";  // "hero", "area" or "target"
        Vec2 ponto;
        std::optional<Vec2> para{};
        Alvo segue{};
    };
    Tarefa<void> fazer(Uso u);
    Tarefa<void> saltar(const Uso& u);
    Tarefa<void> curar_aos_poucos(double quanto, int vezes);
    Tarefa<void> ferir_aos_poucos(Uso u, double raw, Mira onde, Alvo so);

    Palco curar(const Uso& u);
    Palco proteger(const Uso& u);
    Palco fortalecer(const Uso& u);
    Palco ferir(const Uso& u);
    Palco ferir_area(const Uso& u, double raw, int vezes);
    Palco ferir_faixa(const Uso& u, double raw, int vezes);
    Palco ferir_um(const Uso& u, double raw, int vezes);
    Palco so_controlar(const Uso& u);
    void mostrar(const Uso& u, const Palco& p);

    Palco adiante(const Uso& u) const;
    double bruto(const Uso& u) const;  // before strength and other factors of damage
    Mira faixa(const Uso& u) const;
    int golpear_em(const Uso& u, const Mira& m, double raw);
    double bate(const Uso& u, const Alvo& m, double raw);
    void curar_do_dano(double parte);

    double ultimo_dano_ = 0;
};
