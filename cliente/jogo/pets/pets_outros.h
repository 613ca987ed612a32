// PetsOutros shows companions across clients: it tells the others how those of the hero look and where they
// are, and draws those of the others. What they send may be anything.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;
class Visual;

class PetsOutros : public No {
  public:
    explicit PetsOutros(Jogo& jogo) : jogo_(jogo) { nome = "PetsOutros"; }

    void receber(const Valor& p, std::string_view de);

    void ao_quadro(double dt) override;

  private:
    struct Dono {
        double em = 0;  // when he sent his last list
        std::vector<Valor> alvo;
        std::vector<Ref<Visual>> nos;
    };
    void mandar(double dt);
    void mostrar(Dono& d, double dt);
    void ator(Ref<Visual>& no, const Valor& e, double dt);
    void figura(Ref<Visual>& no, const Valor& e);
    static void largar(Dono& d, size_t desde = 0);

    Jogo& jogo_;
    std::map<std::string, Dono, std::less<>> donos_;
    double desde_ = 0;
    bool havia_ = false;
};
