// MasmorrasCliente is doors that wander, and what lies behind them: Entradas knows where they stand,
// VisitaMasmorra takes the hero in and out again.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/masmorras/entradas.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;
class VisitaMasmorra;

class MasmorrasCliente : public No {
  public:
    explicit MasmorrasCliente(Jogo& jogo) : jogo_(jogo) {}

    Valor dentro;               // the visit {id, mapa}; null outside
    std::string perto() const;  // the dungeon whose door he stands at, or ""
    std::optional<Entradas::Qual> porta_ate(std::string_view chefe) const { return entradas_->ate(chefe); }
    void entrar_perto();
    void entrar(const Entradas::Qual& por);
    bool saida_perto() const;
    void sair(bool calada = false);      // without words and without the boat
    void chefe_fim(bool venceu = true);  // false: it had fallen before he came
    std::vector<MarcaDeMapa> marcas() const;
    std::vector<Vec2> faltam() const;  // tiles of those who still keep the gate of this dungeon shut

    void ao_entrar() override;

  private:
    Jogo& jogo_;
    Ref<Entradas> entradas_;
    Ref<VisitaMasmorra> visita_;
};
