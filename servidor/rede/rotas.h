// Rotas is how requests find their way: which type goes to whom, and what must be true of the player first.
// The whole table stands in pedidos.cpp.
//
//   rotas.um("ping", {}, [](const Conexao::Ref&, const Valor&) { … });
//   rotas.todos(CorreioServidor::TIPOS, {guarda::personagem}, [this](Conexao::Ref cx, Valor m) {
//       return correio->tratar(cx, m);                      // the type stands in m["t"]
//   });
//   rotas.todos(VidaServidor::TIPOS, {guarda::calado}, [this](Conexao::Ref cx, Valor m, std::string tipo) {
//       vida->tratar(cx, m, tipo);                          // a third argument takes it instead
//   });
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "servidor/rede/rede_servidor.h"
#include "servidor/rede/resultado.h"

// Judges a request by who asks, what the message says and its type. Nothing lets it pass; a value is the
// answer instead (null: none at all).
using Barrado = std::optional<Valor>;
using Guarda = std::function<Barrado(const Conexao::Ref& cx, const Valor& m, const std::string& tipo)>;

namespace guarda {
Barrado conta(const Conexao::Ref& cx, const Valor&, const std::string&);  // "Entre na conta primeiro."
Barrado admin(const Conexao::Ref& cx, const Valor&, const std::string&);  // "Só o administrador pode …"
// One test, four answers. Past it `cx->pers` and `cx->ch` are there.
Barrado personagem(const Conexao::Ref& cx, const Valor&, const std::string&);  // "Escolha um personagem …"
Barrado carregado(const Conexao::Ref& cx, const Valor&, const std::string&);   // "Personagem ainda não …"
Barrado curto(const Conexao::Ref& cx, const Valor&, const std::string&);       // "Sem personagem."
Barrado calado(const Conexao::Ref& cx, const Valor&, const std::string&);      // none
}  // namespace guarda

// One request of a module, beside the member function that answers it:
//
//   static constexpr Pedido<CorreioServidor> TIPOS[] = {{"correio:caixa", &CorreioServidor::caixa}, …};
template <class M>
class Pedido {
  public:
    using Cx = const Conexao::Ref&;
    constexpr Pedido(std::string_view t, Valor (M::*f)(Cx, const Valor&)) : tipo(t), logo_(f) {}
    constexpr Pedido(std::string_view t, Tarefa<Valor> (M::*f)(Conexao::Ref, Valor)) : tipo(t), depois_(f) {}
    constexpr Pedido(std::string_view t, void (M::*f)(Cx, const Valor&)) : tipo(t), calado_(f) {}

    std::string_view tipo;
    Resposta responder(M& m, Cx cx, const Valor& dados) const {
        if (logo_) return (m.*logo_)(cx, dados);
        if (depois_) return (m.*depois_)(cx, dados);
        (m.*calado_)(cx, dados);
        return Valor();
    }

  private:
    Valor (M::*logo_)(Cx, const Valor&) = nullptr;
    Tarefa<Valor> (M::*depois_)(Conexao::Ref, Valor) = nullptr;
    void (M::*calado_)(Cx, const Valor&) = nullptr;
};

class Rotas {
  public:
    explicit Rotas(RedeServidor& rede) : rede_(rede) {}

    // All requests of one module, behind the same guards.
    template <class M>
    void modulo(M& m, const std::vector<Guarda>& guardas) {
        for (const Pedido<M>& p : M::TIPOS)
            um(std::string(p.tipo), guardas,
               [&m, &p](const Conexao::Ref& cx, const Valor& d) { return p.responder(m, cx, d); });
    }

    template <class F>
    void um(const std::string& tipo, std::vector<Guarda> guardas, F f) {
        rede_.servir(tipo,
                     [tipo, guardas = std::move(guardas), t = tratador(std::move(f))](
                         const Conexao::Ref& cx, const Valor& m) -> Resposta {
                         for (const Guarda& g : guardas)
                             if (Barrado recusa = g(cx, m, tipo)) return std::move(*recusa);
                         return t(cx, m);
                     });
    }

    template <class Tipos, class F>
    void todos(const Tipos& tipos, const std::vector<Guarda>& guardas, F f) {
        for (const auto& t : tipos) {
            const std::string tipo(t);
            if constexpr (std::is_invocable_v<const F&, const Conexao::Ref&, const Valor&, std::string>)
                um(tipo, guardas,
                   [f, tipo](const Conexao::Ref& cx, const Valor& m) { return f(cx, m, tipo); });
            else
                um(tipo, guardas, [f, tipo](const Conexao::Ref& cx, const Valor& m) {
                    m.por("t", tipo);
                    return f(cx, m);
                });
        }
    }

  private:
    RedeServidor& rede_;
};
