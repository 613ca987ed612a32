// Lacaios is who a boss calls to its side: helpers that go after the hero and burst, and images of itself,
// which shoot, and punish whoever strikes them down. Each client has its own: what happens to them is told to
// nobody.
#pragma once

#include <vector>

#include "cliente/jogo/chefes/chefe.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/palco/no.h"

class GolpesDoChefe;

class Lacaios : public No {
  public:
    Lacaios(Chefe& c, GolpesDoChefe& golpes) : c_(c), golpes_(golpes) {}

    void chamar(const Valor& habilidade, Sementeira& sorte);
    // The boss has gone to the first point; at the others stand its images.
    void copiar(const Valor& habilidade, const std::vector<Vec2>& pontos, Sementeira& sorte);
    // One of them has fallen; false when it is none.
    bool caiu(const Alvo& m);
    void revelar(double ms);  // for so long one sees who is who
    size_t copias() const;

    void ao_quadro(double dt) override;
    void ao_sair() override;

  private:
    class Revelacao;
    struct Lacaio {
        Alvo m;
        Valor h, def;  // the ability, and its own record; an image has none
        Vec2 onde;
        double nasceu = 0, proximo = 0;  // its next shock or shot
        double lado = 0;                 // of him, where it flies
        bool so_figura = false;          // nobody can strike it
        bool copia() const { return def.nulo(); }
    };
    Alvo criar(const Valor& t, Vec2 onde, std::string_view figura, const char* sid);
    bool andar(Lacaio& l, double agora, double dt);  // false: it is over
    bool atirar(Lacaio& l, double agora);
    void tirar_copias();

    Chefe& c_;
    GolpesDoChefe& golpes_;
    std::vector<Lacaio> todos_;
    double revela_ate_ = 0;
    Ref<Revelacao> revelacao_;
    static inline int numero_ = 0;
};
