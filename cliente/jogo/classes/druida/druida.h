// Druida heals by what grows: sap gathers as he casts and mends, and some of his skills drink it. Flowers,
// seeds and a bear stand by his party; thorns, roots and swarms do the rest.
#pragma once

#include <set>

#include "cliente/jogo/classes/druida/urso.h"
#include "cliente/jogo/classes/kit.h"

class Druida : public Kit {
  public:
    explicit Druida(Jogo& j);

    bool ataque_longe(const Valor& ataque, const Alvo& m, double dano) override;
    double reduzir(double dano, const Ferida& f) override;
    void antes_de_morrer() override;
    void morreu_monstro(const Alvo& m, const Valor& saque) override;
    void ao_quadro(double dt) override;

  protected:
    double fator_do_kit(const Uso& u) const override;
    double ao_bater(const Uso& u, const Alvo& m, Golpe& g) override;
    void acertou(const Uso& u, const Alvo& m, double dano, const Golpe& g) override;

  private:
    // --- sap and heals (druida.cpp) ---
    double dano_mult(bool de_skill) const;
    double cura(const Uso& u, double fator = 1) const;
    double curar_eu(double quanto, bool quieto = false);
    void ganho_uso(const Uso& u, double base);
    using Usos = std::set<std::string>;  // who has had his barrier from this cast
    int curar_area(const Uso& u, Vec2 onde, double raio, double quanto, Usos* usos = nullptr);
    void gesto(Vec2 onde);  // turns there and casts, with leaves in his hand
    void dois(std::string_view parte, Vec2 onde, OpcoesDeFx o = {}) const;  // behind and before
    // On him and on each of them, wherever they go.
    void em_todos(const Aliados& a, std::string_view parte, Vec2 desloca, OpcoesDeFx o) const;
    void cura_vista(Vec2 onde) const;
    void presa_em_raizes(const Alvo& m, double ms) const;

    // --- help (apoio.cpp) ---
    Tarefa<void> rejuvenescer(Uso u);
    Tarefa<void> bencao(Uso u);
    void abencoar(const Uso& u, double ms);
    Tarefa<void> furia(Uso u);
    Tarefa<void> florescer(Uso u);
    Tarefa<void> chuva(Uso u);
    void plantar(const Uso& u, Vec2 onde, double raio, double ms, double quanto, bool jardim = false);
    Tarefa<void> flor(Uso u, Vec2 onde, double raio, double ms, double quanto, bool jardim,
                      std::shared_ptr<bool> viva);
    // --- guard (guarda.cpp) ---
    Tarefa<void> casca(Uso u);
    Tarefa<void> espetar(Alvo m, double dano);
    Tarefa<void> ciclo(Uso u);
    void semente_gira(PontoDeFx em, std::function<bool()> enquanto) const;
    Tarefa<void> semente_do_aliado(Uso u, Aliado a, double ms);
    void abrir_semente();
    Tarefa<void> virar_arvore(double ms, double parte);
    Tarefa<void> urso(Uso u);
    // --- harm (ataque.cpp) ---
    Tarefa<void> espinhos(Uso u);
    Tarefa<void> raizes(Uso u);
    Tarefa<void> enxame(Uso u);
    Tarefa<void> tempestade(Uso u);
    Tarefa<void> semente(Alvo m, double fator, double vel);

    Recurso seiva_;
    std::vector<std::shared_ptr<bool>> flores_;
    struct Enxame {
        Vec2 onde;
        double raio = 0, ate = 0;
        Uso u;
    };
    std::vector<std::weak_ptr<Enxame>> enxames_;
    struct {
        Uso u;
        double ate = 0;
    } guarda_;  // the seed that watches over him
    Ref<Urso> urso_;
    double furia_ate_ = 0, furia_ = 0, casca_ate_ = 0, arvore_ate_ = 0;
    double seiva_cura_em_ = 0, natural_em_ = 0, coracao_em_ = 0;  // not again before
    int sementes_ = 0;
};
