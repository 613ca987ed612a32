// RaiosCliente is the trunks that lightning struck: where a tree stood something glows, and who comes first
// takes it. The server is asked for them now and then.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "motor/palco/no.h"
#include "motor/palco/textura.h"
#include "motor/tempo/relogio.h"

class Jogo;
class Prop;
class Visual;

class RaiosCliente : public No {
  public:
    explicit RaiosCliente(Jogo& jogo) : jogo_(jogo) { nome = "Raios"; }

    void pedir_ja() { pedido_em_.reset(); }
    void arrumar();  // a few times a second
    // A trunk stands there instead of the tree.
    bool no_lugar_de(const std::string& oid) const { return troncos_.contains(oid); }

    bool perto() const { return !achar_perto().empty(); }
    bool pegar();

    // A trunk with its glow, at `pe` of that layer; and the bolt that strikes there. Farms use them too.
    static Visual& tronco(Visual& em, Vec2 pe, const Textura& figura, double escala);
    static void clarao(Jogo& jogo, Vec2 pe, std::string_view aviso = {});

  private:
    struct Tronco {
        Ref<Prop> arvore;
        Ref<Visual> visual;
        Vec2 pe;
    };
    std::string achar_perto() const;
    Tarefa<void> pedir();
    Tarefa<void> pedir_um(std::string oid);
    void cair(Prop& arvore);
    void por(Prop& arvore);

    Jogo& jogo_;
    std::map<std::string, double> raios_;  // since when they are there
    std::map<std::string, Tronco> troncos_;
    std::map<std::string, double> caindo_;
    std::optional<Monotonico> pedido_em_;
    bool pedindo_ = false, pegando_ = false;
};
