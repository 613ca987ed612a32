// LeiloesDeFazendas sells land. Players bid, and the money of the highest bid is held; the owner says when it is
// enough, or keeps his farm. Who is outbid, or bids for land that is not sold, has his money back at once, also
// while he is away: an auction whose money cannot go back stays open.
#pragma once

#include <cstdint>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class LeiloesDeFazendas {
  public:
    explicit LeiloesDeFazendas(Servidor& s) : s_(s) {}

    Valor abertos();                      // as players' games know them
    void vencer();                        // whose owner did not decide
    bool cancelar(const Valor& fazenda);  // that farm goes; false: money could not go back
    void foi_apagado(int64_t comprador);  // where his bid was the highest, bidding begins anew

    Valor leiloar(const Conexao::Ref& cx, const Valor& m);
    Valor lance(const Conexao::Ref& cx, const Valor& m);
    Valor aceitar(const Conexao::Ref& cx, const Valor& m);
    Valor desistir(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<LeiloesDeFazendas> TIPOS[] = {
        {"fazenda:leiloar", &LeiloesDeFazendas::leiloar},
        {"fazenda:lance", &LeiloesDeFazendas::lance},
        {"fazenda:aceitar", &LeiloesDeFazendas::aceitar},
        {"fazenda:cancelarLeilao", &LeiloesDeFazendas::desistir}};

  private:
    Valor lote(const Valor& id);  // its row while it is open, or null
    Valor topo(const Valor& lote);
    bool devolver(const Valor& lance);
    bool encerrar(const Valor& lote, const char* estado);
    std::string vender(const Valor& lote, const Valor& lance, double liquido, Valor& nova);
    void avisar();
    bool mesma_pessoa(int64_t vendedor, int64_t comprador);
    void dizer(const Valor& quem, const std::string& texto);

    Servidor& s_;
};
