// AdaptadorTeste lets an automated player drive a test server: become an administrator, move the clock, call
// what modules do by its name, read and change what they remember. It exists only in test mode.
//
// What it reaches stands in operacoes_teste.cpp, one line each:
//
//   teste.operacao("vida", "morrer", *vida, &VidaServidor::morrer);
//   teste.operacao("pets", "golpe", [this](Conexao::Ref cx, Valor m) { return pets->golpe(cx, m); });
//   teste.estado("vida", [](Conexao& cx) -> auto& { return cx.estado<EstadoDeVida>(); });
#pragma once

#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "motor/valores/espelho.h"
#include "servidor/rede/rotas.h"

class Mexer;
class Personagens;

class AdaptadorTeste {
  public:
    static constexpr const char* SEM_CONEXAO = "Conexão não encontrada.";
    // Gives the connection that an argument {"$cx": number} means.
    using Achar = std::function<Conexao::Ref(const Valor&)>;
    using Operacao = std::function<Resposta(const Valor& args, const Achar&)>;

    explicit AdaptadorTeste(RedeServidor& rede) : rede_(rede) {}

    // Connections in the world, those that linger after their player left among them.
    std::function<std::vector<Conexao::Ref>()> no_mundo;

    template <class M, class R, class... A>
    void operacao(const std::string& modulo, const std::string& nome, M& m, R (M::*f)(A...)) {
        por(modulo, nome,
            std::function<R(A...)>([&m, f](A... a) -> R { return (m.*f)(std::forward<A>(a)...); }));
    }
    template <class M, class R, class... A>
    void operacao(const std::string& modulo, const std::string& nome, const M& m, R (M::*f)(A...) const) {
        por(modulo, nome,
            std::function<R(A...)>([&m, f](A... a) -> R { return (m.*f)(std::forward<A>(a)...); }));
    }
    template <class F>
    void operacao(const std::string& modulo, const std::string& nome, F f) {
        por(modulo, nome, std::function(std::move(f)));
    }
    // What players may ask of these rooms, as one operation "tratar" of the module: (connection, {t: type, …}).
    template <class... M>
    void pedidos(const std::string& modulo, M&... salas) {
        auto& todos = pedidos_[modulo];
        const auto de = [&](auto& sala) {
            for (const auto& p : std::decay_t<decltype(sala)>::TIPOS)
                todos[std::string(p.tipo)] = [&sala, &p](const Conexao::Ref& cx, const Valor& m) {
                    return p.responder(sala, cx, m);
                };
        };
        (de(salas), ...);
        operacoes_[modulo]["tratar"] = [&todos](const Valor& args, const Achar& achar) {
            return tratar(todos, args, achar);
        };
    }
    // Something that a module remembers by key: all of it is read, and written back when an entry has changed.
    void mapa(const std::string& modulo, const std::string& nome, std::function<Valor()> ler,
              std::function<void(const Valor&)> escrever) {
        mapas_[modulo + "." + nome] = {std::move(ler), std::move(escrever)};
    }

    // Something a module remembers about a connection, under the name by which tests know it. `onde` gives a
    // reference to it.
    template <class F>
    void estado(const std::string& nome, F onde) {
        membros_.emplace_back(nome, Membro{[onde](Conexao& cx) { return em_valor(onde(cx)); },
                                           [onde](Conexao& cx, const Valor& v) { de_valor(onde(cx), v); }});
    }
    // A state that not every connection has: then it reads as null, and writing null ends it.
    template <class T>
    void estado(const std::string& nome) {
        membros_.emplace_back(nome, Membro{[](Conexao& cx) {
                                               const T* e = cx.estado_ou_nada<T>();
                                               return e ? em_valor(*e) : Valor();
                                           },
                                           [](Conexao& cx, const Valor& v) {
                                               if (v.nulo())
                                                   cx.largar_estado<T>();
                                               else
                                                   de_valor(cx.estado<T>(), v);
                                           }});
    }
    // Each member of such a state under its own name.
    template <class T>
    void membros() {
        T modelo;
        modelo.campos([&](const char* nome, auto&) {
            membros_.emplace_back(nome, Membro{[nome](Conexao& cx) {
                                                   const T* e = cx.estado_ou_nada<T>();
                                                   return e ? em_valor(*e)[nome] : Valor();
                                               },
                                               [nome](Conexao& cx, const Valor& v) {
                                                   de_valor(cx.estado<T>(), dic({{nome, v}}));
                                               }});
        });
    }
    // Something worked out for the dump of each connection whose character is loaded.
    void extra(const std::string& nome, std::function<Valor(const Conexao::Ref&)> f) {
        extras_.emplace_back(nome, std::move(f));
    }
    // Something that the dump tells about the whole server.
    void geral(const std::string& nome, std::function<Valor()> f) {
        gerais_.emplace_back(nome, std::move(f));
    }

    void ligar(Rotas& rotas);
    // Requests that read and change characters.
    void ligar_fichas(Rotas& rotas, Mexer& mex, Personagens& pers);
    Conexao::Ref achar(const Valor& id) const;
    // Finds an operation by "maxAgora" as well as by "max_agora"; null when there is none.
    const Operacao* procurar(const std::string& modulo, const std::string& nome) const;

    // Guard of every request of this family but the first.
    static Barrado so_admin(const Conexao::Ref& cx, const Valor&, const std::string&);

  private:
    using Pedidos = std::map<std::string, Tratador>;
    static Resposta tratar(const Pedidos& todos, const Valor& args, const Achar& achar);
    struct Mapa {
        std::function<Valor()> ler;
        std::function<void(const Valor&)> escrever;
    };
    struct Membro {
        std::function<Valor(Conexao&)> ler;
        std::function<void(Conexao&, const Valor&)> escrever;
    };

    template <class... A>
    static constexpr bool sobre_alguem() {
        if constexpr (sizeof...(A) == 0)
            return false;
        else
            return std::is_same_v<std::decay_t<std::tuple_element_t<0, std::tuple<A...>>>, Conexao::Ref>;
    }
    template <class T>
    static T argumento(const Valor& v, const Achar& achar) {
        if constexpr (std::is_same_v<T, Conexao::Ref>) {
            return achar(v["$cx"]);
        } else {
            T t{};
            de_valor(t, v);
            return t;
        }
    }
    template <class T>
    static Tarefa<Valor> esperar(Tarefa<T> tarefa) {
        if constexpr (std::is_void_v<T>) {
            co_await tarefa;
            co_return Valor();
        } else {
            const T r = co_await tarefa;
            co_return em_valor(r);
        }
    }
    template <class T>
    static Resposta resultado(Tarefa<T> tarefa) {
        return esperar(std::move(tarefa));
    }
    template <class T>
    static Resposta resultado(const T& t) {
        return em_valor(t);
    }
    template <class R, class... A>
    void por(const std::string& modulo, const std::string& nome, std::function<R(A...)> f) {
        operacoes_[modulo][nome] = [f = std::move(f)](const Valor& args, const Achar& achar) -> Resposta {
            // Whom it is about must be there; others that it names may be missing.
            if constexpr (sobre_alguem<A...>())
                if (!achar(args[0]["$cx"])) return recusa(SEM_CONEXAO);
            return [&]<size_t... I>(std::index_sequence<I...>)->Resposta {
                if constexpr (std::is_void_v<R>) {
                    f(argumento<std::decay_t<A>>(args[I], achar)...);
                    return Valor();
                } else {
                    return resultado(f(argumento<std::decay_t<A>>(args[I], achar)...));
                }
            }
            (std::index_sequence_for<A...>{});
        };
    }

    Tarefa<Valor> chamar(Valor m);
    Valor conexoes();
    Valor mudar_conexao(const Valor& m);
    Valor mudar_mapa(const Valor& m);
    const Membro* membro(std::string_view nome) const;

    RedeServidor& rede_;
    std::map<std::string, std::map<std::string, Operacao>> operacoes_;
    std::map<std::string, Pedidos> pedidos_;
    std::map<std::string, Mapa> mapas_;
    std::vector<std::pair<std::string, Membro>> membros_;
    std::vector<std::pair<std::string, std::function<Valor(const Conexao::Ref&)>>> extras_;
    std::vector<std::pair<std::string, std::function<Valor()>>> gerais_;
};
