// SpotsServidor moves the schools of fish: they come up somewhere, stay a while, and are gone to another
// place of their waters. At sea they stay below until somebody throws feed; then all may fish there.
//
// It lives in memory only: after a restart every school comes up anew.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class SpotsServidor {
  public:
    explicit SpotsServidor(Servidor& s);

    bool aberto(const std::string& spot) const;  // may one fish there?

    void entrou(const Conexao::Ref& cx);
    void tick();  // each ten seconds

    Valor estado(const Conexao::Ref& cx, const Valor& m);
    Valor racao(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<SpotsServidor> TIPOS[] = {{"spots:estado", &SpotsServidor::estado},
                                                      {"spot:racao", &SpotsServidor::racao}};

  private:
    enum class Fase : uint8_t { Aberto, Fechado, Sumido };
    struct Cardume {
        double x = 0, y = 0;  // its tile
        Fase fase = Fase::Fechado;
        double ate = 0;  // when that ends; 0: somebody has to end it
        Valor valor() const;
    };
    Cardume nascer(const Valor& spot) const;
    Valor todos() const;
    void avisar(const std::vector<std::string>& ids) const;

    Servidor& s_;
    std::unordered_map<std::string, Cardume> cardumes_;
};
