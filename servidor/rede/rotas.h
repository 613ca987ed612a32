// Rotas is how requests find their way: which type goes to whom, and what must be true of the player first.
// The whole table stands in pedidos.cpp.
//
//   rotas.modulo(itens->comercio, {guarda::carregado});    // all of its TIPOS
//   rotas.um("ping", {}, [](const Conexao::Ref&, const Valor&) { return feito(); });
//
// Guards are asked in their order, and the first refusal is the answer.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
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
            servir(std::string(p.tipo), guardas,
                   [&m, &p](const Conexao::Ref& cx, const Valor& d) { return p.responder(m, cx, d); });
    }

    // One request; `f` may be any function that `tratador` takes.
    template <class F>
    void um(const std::string& tipo, std::vector<Guarda> guardas, F f) {
        servir(tipo, std::move(guardas), tratador(std::move(f)));
    }

  private:
    void servir(const std::string& tipo, std::vector<Guarda> guardas, Tratador t);

    RedeServidor& rede_;
};
