// Sinal is a list of functions called in the order in which they were connected: events and hook lists.
//
//   Sinal<const Valor&> mensagem;
//   mensagem.ligar(vida_, [this](const Valor& m) { … });   // ends with this object
//   mensagem.emitir(m);
//   const auto [m] = co_await mensagem.proxima();
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <tuple>
#include <vector>

#include "motor/tempo/tarefa.h"

template <class... Args>
class Sinal {
  public:
    using Funcao = std::function<void(Args...)>;

    int ligar(Funcao f) { return acrescentar({}, std::move(f)); }
    int ligar(const Vida& dono, Funcao f) { return acrescentar(dono.elo(), std::move(f)); }
    void desligar(int ligacao) {
        for (auto& l : ligados_)
            if (l->numero == ligacao) l->f = nullptr;
        limpar();
    }
    bool ligado() const { return !ligados_.empty(); }

    // Functions may connect, disconnect and emit again meanwhile; who connects now is called from the next
    // time on.
    void emitir(Args... args) {
        const size_t quantos = ligados_.size();
        ++emitindo_;
        // Another emission inside never shortens the list: places are only freed at the outermost end.
        for (size_t i = 0; i < quantos; ++i) {
            const auto l = ligados_[i];
            if (l->vivo()) l->f(args...);
        }
        --emitindo_;
        limpar();
        for (auto& e : std::exchange(esperando_, {})) {
            *e.valor = std::make_tuple(args...);
            e.retomada();
        }
    }

    struct Proxima : Aguardavel<Proxima> {
        explicit Proxima(Sinal& s) : sinal(s) {}
        void aguardar(Retomada r) { sinal.esperando_.push_back({std::move(r), &valor}); }
        auto await_resume() { return std::move(*valor); }
        Sinal& sinal;
        std::optional<std::tuple<std::decay_t<Args>...>> valor;
    };
    // Waits for the next emission and gives its arguments.
    Proxima proxima() { return Proxima(*this); }

  private:
    struct Ligado {
        int numero;
        std::optional<Vida::Elo> dono;
        Funcao f;
        bool vivo() const { return f && !(dono && dono->expired()); }
    };
    struct Esperando {
        Retomada retomada;
        std::optional<std::tuple<std::decay_t<Args>...>>* valor;
    };

    int acrescentar(std::optional<Vida::Elo> dono, Funcao f) {
        ligados_.push_back(std::make_shared<Ligado>(Ligado{++ultimo_, std::move(dono), std::move(f)}));
        return ultimo_;
    }
    void limpar() {
        if (emitindo_ == 0) std::erase_if(ligados_, [](const auto& l) { return !l->vivo(); });
    }

    std::vector<std::shared_ptr<Ligado>> ligados_;
    std::vector<Esperando> esperando_;
    int ultimo_ = 0, emitindo_ = 0;
};
