// Still to be built, but for dying; until then it changes nothing and forbids nothing.
//
// PvpServidor says who may hit whom and where, and how a killing is judged.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class PvpServidor {
  public:
    explicit PvpServidor(Servidor& s) : s_(s) {}

    // `dist` -1: the usual reach; `mar`: who sails needs no PK switch. "" when he may.
    std::string pode_atacar(const Conexao::Ref& /*cx*/, const Conexao::Ref& /*alvo*/, double /*dist*/ = -1,
                            bool /*mar*/ = false) {
        return {};
    }
    // pink name; remembered if he dies
    void marcar_golpe(const Conexao::Ref& /*cx*/, const Conexao::Ref& /*alvo*/) {}
    // judged like a killing
    void navio_afundado(const Conexao::Ref& /*dono*/, const Conexao::Ref& /*por*/) {}
    bool inimigos(const Conexao::Ref& /*a*/, const Conexao::Ref& /*b*/) { return {}; }  // sides at war
    struct Area {
        bool verde = false;
        std::string zona, motivo;
    };
    Area area_de(const Conexao::Ref& /*cx*/) { return {}; }
    void enviar_pk(const Conexao::Ref& /*cx*/, const Valor& /*extra*/ = {}) {}
    void expiar(const Valor& /*ch*/, double /*xp*/) {}  // experience from monsters works off sin

    // He fell: who struck him last is judged, and a marked one stands trial. Told by `vida`.
    void caiu(const Conexao::Ref& /*cx*/) {}
    // "jogador:morri": his game says so, and will carry him to the next town.
    Valor morri(const Conexao::Ref& cx, const Valor& m);

    void entrou(const Conexao::Ref& /*cx*/) {}
    void tick() {}  // each second
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
