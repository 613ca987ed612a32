// ChaoServidor is packages of trade and fish that a death or a sinking leaves behind: they lie there for a while,
// and are whose who takes them first. Nothing else is ever dropped.
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/vec2.h"
#include "servidor/rede/rotas.h"

class Servidor;

class ChaoServidor {
  public:
    explicit ChaoServidor(Servidor& s) : s_(s) {}

    void entrou(const Conexao::Ref& cx);
    void limpar();  // each minute
    // Whoever fell wakes without them, whether his game has said so or not. Before he is taken to a town.
    void deixar_carga(const Conexao::Ref& cx);
    // Nobody is a carter who is taken elsewhere: packages stay where he stood, those on his parked cart as well. False:
    // he had none.
    bool deixar_pacotes(const Conexao::Ref& cx);

    Valor soltar(const Conexao::Ref& cx, const Valor& m);
    Valor pegar(const Conexao::Ref& cx, const Valor& m);
    Valor listar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<ChaoServidor> TIPOS[] = {{"chao:soltar", &ChaoServidor::soltar},
                                                     {"chao:pegar", &ChaoServidor::pegar},
                                                     {"chao:lista", &ChaoServidor::listar}};

  private:
    // Does he carry that hold with him, or stand beside it?
    bool ao_alcance(const Conexao::Ref& cx, std::string_view lugar) const;
    Valor largar(const Conexao::Ref& cx, const Valor& itens, const std::string& mapa, Vec2 la, bool agua);
    Valor em(const std::string& mapa) const;  // what lies there, as players' games know it
    void avisar(const std::string& mapa, const std::string& tipo, const Valor& d) const;

    Servidor& s_;
};
