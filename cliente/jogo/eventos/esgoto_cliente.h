// EsgotoCliente is the merchant in the sewers as a player meets him: the server tells near which tile the way
// down lies hidden, and this finds it there, lets him smell it, and says so once he sees it. When anybody has, it
// stands on both maps, and he may go in. What the merchant sells: loja_esgoto.cpp.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"

class Jogo;
class Letreiro;
class Prop;
class Relogio;

class EsgotoCliente : public No {
  public:
    explicit EsgotoCliente(Jogo& jogo) : jogo_(jogo) {}

    bool perto() const;  // he stands before it
    void entrar();
    void saiu();  // when his room is left
    bool dentro() const;
    std::vector<MarcaDeMapa> marcas() const;
    const Valor& banca() const { return banca_; }  // {itens, jaComprou, jaItens}, as the server told it last

    void ao_entrar() override;

  private:
    enum class Fase { NADA, OCULTO, ACHADO, FECHADO };
    void ouvir(const std::string& tipo, const Valor& d);
    void achado(const Valor& d);
    void esquecer();  // nothing of it is to be seen any more
    void olhar();
    void farejar();
    void desenhar(Vec2 pe);
    Tarefa<void> perguntar();
    Tarefa<void> avisar();
    Tarefa<void> descer();
    void expulso(const char* porque);

    Jogo& jogo_;
    Fase fase_ = Fase::NADA;
    std::optional<Vec2> tile_, porta_;  // near which it lies; its foot, once found
    bool avisando_ = false, descendo_ = false;
    double avisar_em_ = 0, farejar_em_ = 0;
    int rumo_ = -1;  // from where it smelled last: an eighth of a turn each, from the east on
    Valor banca_;
    Ref<Prop> tampa_;
    Ref<Letreiro> nome_;
    Ref<Relogio> relogio_;
};
