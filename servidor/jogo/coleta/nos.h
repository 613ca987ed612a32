// NosDeColeta is what the trees, rocks and herbs of the open world still hold. All players share it. It lives
// in memory only: after a restart everything is full.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>

#include "comum/regras/coleta/regras_coleta.h"
#include "servidor/rede/conexao.h"

class Servidor;

class NosDeColeta {
  public:
    explicit NosDeColeta(Servidor& s) : s_(s) {}

    struct Peca {
        std::string oid, pid;  // this very thing, and its kind
        double x = 0, y = 0;   // its foot
    };
    // What a request says that the player works at. `no_mapa` tells whether it stands there.
    static Peca dita(const Valor& m);
    bool no_mapa(const Peca& p) const;

    RegrasColeta::Carga agora(const std::string& oid, const RegrasColeta::Limite& limite) const;
    // After a stroke. Who stands near one that is empty now sees it go.
    void guardar(const Conexao::Ref& cx, const Peca& p, const RegrasColeta::Carga& carga);
    Valor cortados();  // [[oid, when the first charge is back]]
    bool aberto(double x, double y) const;  // what blocked the way there is cut
    auto& cargas() { return cargas_; }  // for tests

  private:
    void esquecer_cheios();

    Servidor& s_;
    std::unordered_map<std::string, RegrasColeta::Carga> cargas_;  // one without a record is full
    std::unordered_map<std::string, double> vazios_;               // until when
    std::map<std::pair<int, int>, double> abertos_;                // the tiles that they block else, as long
};
