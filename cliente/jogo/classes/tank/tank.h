// Tank is the crusader. Behind his shield he gathers charges, which soften what he takes and what he deals,
// and lets them go as a barrier and a blow. He draws monsters to himself, throws their blows back, and takes
// over part of what his party suffers.
#pragma once

#include "cliente/jogo/classes/kit.h"

class Tank : public Kit {
  public:
    explicit Tank(Jogo& j);

    void ganhar(double ms = 0);               // one more charge; 0: they last as long as the record says
    void receber_redirecionado(double dano);  // what an ally did not have to take

    double mult_raw(const Valor& sk) override;
    void ao_critico() override;
    void ao_bloquear() override;
    void ao_apanhar() override;
    double reduzir(double dano, const Ferida& f) override;
    void ao_quadro(double dt) override;

  private:
    // --- charges and the Égide (tank.cpp) ---
    Uso egide() const;
    double cargas() const;
    void por_cargas(double n, double ms);
    void mostrar_cargas();
    double sem_dor() const;
    Tarefa<void> soltar(Uso u);
    void soltar_cargas(const Uso& u);

    // --- single targets (golpes.cpp) ---
    Tarefa<void> provocacao(Uso u);
    Tarefa<void> desafiar(Uso u, Alvo m);
    void erguer_muro(const Uso& u, double ms);
    Tarefa<void> trovao(Uso u);
    Tarefa<void> lancar_escudo(Uso u);
    void escudo_acerta(const Uso& u, const Alvo& m, int qual);

    // --- around him (em_volta.cpp) ---
    Tarefa<void> barreira_laminas(Uso u);
    void girar_laminas();
    void devolver(double dano, const Ferida& f);
    Tarefa<void> ataque_colossal(Uso u);
    Tarefa<void> terremoto(Uso u, Vec2 onde, double raio);

    // --- strength and shelter (apoio.cpp) ---
    Tarefa<void> ira_gladiador(Uso u);
    Tarefa<void> armadura_viva(Uso u);
    Tarefa<void> limpar_males(Uso u);

    // --- places (zonas.cpp) ---
    Tarefa<void> defensores(Uso u);
    void oferecer_protecao(bool ja);
    Tarefa<void> arsenal(Uso u);
    Tarefa<void> chover_espadas(Uso u, Mira onde, double ate);

    Alvo alvo_ou_nada(const Uso& u) const;

    struct Laminas {
        Uso u;
        double ate = 0, lento_em = 0, sangue_em = 0, chuva_em = 0;
    } laminas_;
    struct Defesa {
        Vec2 onde;
        double raio = 0, desde = 0, ate = 0;
        bool parado = false;
    } defesa_;
    double carga_em_ = 0, oferta_em_ = 0, ira_ate_ = 0, armadura_ate_ = 0, portador_ate_ = 0,
           arsenal_ate_ = 0;
    bool orbita_ = false;
};
