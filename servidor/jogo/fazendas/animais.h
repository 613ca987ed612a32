// AnimaisDaFazenda are hens, sheep, cows: released on a farm, fed, and thankful for it. They lie in the record of
// whoever released them, `fazendaSrv.animais`, under their id: {cid, food, t, growT, home}. Each feeding pays for a
// few products, or lets a young one grow up.
//
// Who may work on a farm tends the animals of others there, too; only his own he slaughters.
#pragma once

#include <functional>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class AnimaisDaFazenda {
  public:
    explicit AnimaisDaFazenda(Servidor& s) : s_(s) {}

    Valor ver(const Conexao::Ref& cx,
              const Valor& m);  // his own, and those of others on the farms he asks for
    Valor soltar(const Conexao::Ref& cx, const Valor& m);
    Valor alimentar(const Conexao::Ref& cx, const Valor& m);
    Valor produto(const Conexao::Ref& cx, const Valor& m);
    Valor abater(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<AnimaisDaFazenda> TIPOS[] = {{"fazenda:animais", &AnimaisDaFazenda::ver},
                                                         {"fazenda:soltar", &AnimaisDaFazenda::soltar},
                                                         {"fazenda:alimentar", &AnimaisDaFazenda::alimentar},
                                                         {"fazenda:abater", &AnimaisDaFazenda::abater}};

    // A young one that was fed and has had its time is an adult now; true when it has just become one.
    static bool crescer(const Valor& animal, double agora);

  private:
    struct Achado {
        int64_t dono = 0;
        Valor animal, tipo;  // a copy, to be changed and stored; of the table `animals.farm`
        Valor fazenda;
    };
    Valor achar(const Conexao::Ref& cx, const Valor& ch, const Valor& m, Achado& a) const;
    Valor conferir(const Conexao::Ref& cx, const Achado& a, const char* longe) const;
    std::string guardar(const Valor& ch, const std::string& id, const Achado& a, const Valor& animal);
    std::string dar_esterco(const Valor& ch, const Valor& extras, double vezes);

    Servidor& s_;
};
