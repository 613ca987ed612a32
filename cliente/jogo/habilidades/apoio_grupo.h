// Still to be built; until then it changes nothing and forbids nothing.
//
// ApoioGrupo carries help between party members. The server checks each message and passes it on.
//
//   const auto perto = jogo.apoio->aliados_lista(onde, 8 * M);
//   jogo.apoio->barreira(perto, 0.15, 5000);
#pragma once

#include <vector>

#include "cliente/jogo/combate/na_luta.h"

struct Aliado {
    std::string jid;
    Vec2 pos;  // where he was seen last
};
using Aliados = std::vector<Aliado>;

class Jogo;

class ApoioGrupo : public No, public NaLuta {
  public:
    explicit ApoioGrupo(Jogo& jogo) : jogo_(jogo) {}

    Aliados grupo() const { return {}; }  // all others of his party
    // nearest first
    Aliados aliados_lista(Vec2 /*onde*/, double /*px*/, size_t /*no_maximo*/ = 99) const { return {}; }
    std::optional<Aliado> alvo_aliado(double /*alcance_px*/) const { return {}; }

    // Nothing is sent to nobody. Heals are summed and sent at most four times a second.
    void curar(const Aliados& /*a*/, double /*vida*/, bool /*instantanea*/ = false) {}
    void curar_parte(const Aliados& /*a*/, double /*parte*/) {}  // of each one's own full life
    void barreira(const Aliados& /*a*/, double /*parte*/, double /*ms*/) {}
    void buff(const Aliados& /*a*/, std::string_view /*id*/, double /*ms*/, double /*n*/ = 1) {}
    // "protetor", "buff:adrenalina", "buff:grito" …
    void enviar(std::string_view /*tipo*/, const Valor& /*dados*/) {}
    double cura_aliado_mult() const { return 1; }  // what his passives make of heals for others

  private:
    Jogo& jogo_;
};
