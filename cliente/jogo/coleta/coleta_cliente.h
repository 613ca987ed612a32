// ColetaCliente is the work of the hero's hands in the open world: trees, ore and herbs, hides of dead
// animals, and trunks that lightning struck (RaiosCliente). It shows what the server will decide and asks it
// for every stroke; both reckon by RegrasColeta.
//
// A node that has been emptied is gone from the world for a while. Where the hero did it himself his record
// remembers it (`nodesCut`); what others emptied the server tells.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "motor/palco/no.h"

class Bolinha;
class Botao;
class Jogo;
class Prop;
class RaiosCliente;

class ColetaCliente : public No {
  public:
    explicit ColetaCliente(Jogo& jogo);

    static bool cortado(std::string_view oid);  // gone for this hero
    using Materia = RegrasColeta::Materia;      // "lumber", "mining" or "herbs"; the resource's name
    static std::optional<Materia> recurso(std::string_view pid) { return RegrasColeta::recurso(pid); }
    // The kind also of trees, stones and plants without a resource; or "".
    static std::string oficio(std::string_view pid) { return RegrasColeta::tipo_da_peca(pid); }

    bool ocupada() const { return lavra_ != nullptr; }
    void parar();         // and says so
    bool largar();        // without a word; false: his hands were free
    Prop* perto() const;  // what F works at: in reach, and best what he looks at and has a tool for
    bool colher_perto();  // false: nothing in reach
    bool pode_cortar(Prop& arvore);  // he has what it takes, and room for what comes of it

    bool mostrar_nivel(Vec2 ponto) const;  // of the node at that point of the world; false: there is none

    std::vector<Alvo> corpos_perto() const;  // dead animals that can be skinned, the nearest first
    void esfolar(Alvo corpo);
    bool raio_perto() const;
    bool pegar_raio();

    void bater(Vec2 onde);  // turns there and strikes, for the eye only
    // Out of sight until then, with its stump where a tree stood.
    void marcar_cortado(const std::string& oid, double ate);
    void arrumar_nos();                   // shows and hides what has changed
    void subiu(const Valor& prof) const;  // says so when a profession has risen

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Lavra;  // what his hands are at
    using LavraRef = std::shared_ptr<Lavra>;

    std::vector<Prop*> nos_ate(double px) const;

    void esconder(const std::string& oid, double ate);

    // lavra.cpp
    Tarefa<void> colher(Ref<Prop> no);
    std::string comecar(Lavra& l, bool encadeado);
    Tarefa<void> ver_cargas(LavraRef l);
    bool golpe_dado(const LavraRef& l, const Valor& r);  // true: on to the next one
    void recusado(const Lavra& l, const Valor& r);
    void acabou(const LavraRef& l);
    void mostrar_resto();

    // esfolar.cpp
    Tarefa<void> tirar_couro(Alvo corpo);
    bool couro_tirado(const Alvo& corpo, const Valor& r);

    void mostrar_dica();
    void cintilar() const;  // veios.cpp
    Tarefa<void> pedir_cortados();
    void rebrotar();

    Jogo& jogo_;
    RaiosCliente* raios_ = nullptr;
    LavraRef lavra_;
    Ref<Botao> resto_;  // how long until the node is empty
    class Tecla;
    Ref<Tecla> tecla_;
    Ref<Bolinha> bolinha_;
    Ref<Prop> ao_alcance_;
    double desde_ = 0;
};
