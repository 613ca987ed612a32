// Passageiros is the seats on players' mounts and carts, and a potion that makes whatever one drives faster. Who
// rides along stands where his driver stands, whatever his own game reports.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "servidor/mundo/posicao.h"
#include "servidor/rede/rotas.h"

class Servidor;

class Passageiros {
  public:
    explicit Passageiros(Servidor& s) : s_(s) {}

    // What he rides, of what his game claims: learnt, and stored as under him. "": he walks.
    std::string montado(const Conexao::Ref& cx, const std::string& veic) const;

    // The pixels a second of what he rides, and how much faster a potion makes whatever he drives just now.
    static double rapidez(const Conexao::Ref& cx, std::string_view veic);
    static double acelerado(const Conexao::Ref& cx);

    std::optional<Posicao> a_bordo(const Conexao::Ref& cx);  // where the driver takes him
    bool leva(const Conexao::Ref& cx) const;                 // somebody rides with him
    // false: he sat nowhere
    bool descer_veic(const Conexao::Ref& cx, const std::string& motivo);
    // all his passengers get off
    void encerrar_veic(const Conexao::Ref& cx, const std::string& motivo);

    void saiu(const Conexao::Ref& cx);
    void trocaram_jogadores();

    Valor embarcar(const Conexao::Ref& cx, const Valor& m);
    Valor descer(const Conexao::Ref& cx, const Valor& m);
    Valor passageiros(const Conexao::Ref& cx, const Valor& m);
    Valor acelerar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Passageiros> TIPOS[] = {{"veiculo:embarcar", &Passageiros::embarcar},
                                                    {"veiculo:descer", &Passageiros::descer},
                                                    {"veiculo:passageiros", &Passageiros::passageiros},
                                                    {"veiculo:acelerar", &Passageiros::acelerar}};

  private:
    Conexao::Ref motorista(const Conexao::Ref& cx) const;  // null: he sits in nobody's cart
    Valor quem_vai(const Conexao::Ref& dono) const;
    void avisar(const Conexao::Ref& dono) const;

    Servidor& s_;
    std::map<int64_t, std::vector<int64_t>> lugares_;  // driver → who sits with him, in the order of boarding
};
