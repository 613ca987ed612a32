// Alquimista is the alchemist: flasks for everybody. Two skills give him seals, the others spend them and do
// more for it. His heals follow one law, `cura`, for himself and for allies.
#pragma once

#include "cliente/jogo/classes/kit.h"

class Alquimista : public Kit {
  public:
    explicit Alquimista(Jogo& j);

    bool antes_de_usar(const Valor& sk) override;
    double reduzir(double dano, const Ferida& f) override;
    void ao_absorver(double quanto) override;
    void ao_quadro(double dt) override;

  private:
    // --- seals and heals ---
    bool selo(std::string_view qual, double quantos = 1);  // were they there to spend?
    double cura(const Uso& u, double fator = 1) const;     // of the record's own healing numbers
    double lei(double vida) const;                         // what balance and passives make of it
    void curar(double vida);
    void dispersar();
    void aliados_curados(const Aliados& a, double vida);
    // --- flasks in the air ---
    Tarefa<void> arremessar(Uso u, std::string_view chave, PontoDeFx para, double vel_m, double alto);
    // --- transmutations (transmutacoes.cpp) ---
    Tarefa<void> feixe(Uso u);
    Tarefa<void> circulo(Uso u);
    Tarefa<void> gole(Uso u);
    Tarefa<void> sacrificio(Uso u);
    // --- elixirs (elixires.cpp) ---
    Tarefa<void> elixir(Uso u);
    Tarefa<void> poder(Uso u);
    Tarefa<void> redoma(Uso u);
    void aura(const Uso& u, std::string_view buff);
    Tarefa<void> tingir(Cor cor, std::string buff);
    // --- mixtures (misturas.cpp) ---
    Tarefa<void> acida(Uso u);
    Tarefa<void> instavel(Uso u);
    void cair_em(const Uso& u, const Alvo& m);
    Tarefa<void> gelado(Uso u);
    // --- on the ground (chao.cpp) ---
    Tarefa<void> feira(Uso u);
    Tarefa<void> frasco(Uso u, Vec2 onde, double atraso);
    Tarefa<void> no_chao(Uso u, Vec2 onde);
    void pegar(const Uso& u, Vec2 onde);
    Tarefa<void> tapete(Uso u);
    void manter(std::string_view buff);

    double dispersa_em_ = 0, chuva_em_ = 0, redoma_ate_ = 0, pegou_em_ = 0;
    int seguidos_ = 0;  // flasks picked up one after the other
};
