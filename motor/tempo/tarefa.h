// Tarefa<T> is a coroutine of the game thread: code that waits without holding up the frame.
//
//   Tarefa<Valor> Contas::entrar(Conexao::Ref cx, Valor dados) {
//       const auto conferir = [senha, hash] { return conferir_senha(senha, hash); };
//       const bool certa = co_await laco().em_fio(conferir);
//       co_await espera(0.05);
//       co_return dic({{"ok", certa}});
//   }
//
// A task begins when it is awaited, or when `laco().iniciar` gets it. Started with a Vida it ends with that
// life: where it stands waiting it is dropped, with every task it awaits, and never resumed. So code after a
// `co_await` may use `this`.
//
// Take parameters by value, and never make a lambda that captures a coroutine: both would be gone after the
// first wait. And what an awaited call is given has a name of its own: a {…} list or a lambda with captures
// written inside the `co_await` is destroyed twice, or refused, by g++ 12.
#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>

#include "motor/tempo/vida.h"

// One started task with all that it awaits.
struct RaizDeTarefa {
    std::coroutine_handle<> corrotina;  // null once it has ended
    std::optional<Vida::Elo> dono;

    bool abandonada() const { return !corrotina || (dono && dono->expired()); }
    void derrubar() {
        if (auto c = std::exchange(corrotina, nullptr)) c.destroy();
    }
};

// The right to go on with a waiting task, once. Dropped unused, it drops the task.
class Retomada {
  public:
    Retomada() = default;
    Retomada(std::shared_ptr<RaizDeTarefa> raiz, std::coroutine_handle<> onde)
        : raiz_(std::move(raiz)), onde_(onde) {}
    Retomada(Retomada&& o) noexcept : raiz_(std::move(o.raiz_)), onde_(std::exchange(o.onde_, nullptr)) {}
    Retomada& operator=(Retomada&& o) noexcept {
        Retomada velha(std::move(*this));
        raiz_ = std::move(o.raiz_);
        onde_ = std::exchange(o.onde_, nullptr);
        return *this;
    }
    ~Retomada() {
        if (onde_ && raiz_) raiz_->derrubar();
    }

    explicit operator bool() const { return static_cast<bool>(onde_); }
    bool abandonada() const { return !raiz_ || raiz_->abandonada(); }
    void operator()() {
        const auto raiz = std::move(raiz_);
        const auto onde = std::exchange(onde_, nullptr);
        if (!onde || !raiz) return;
        if (raiz->abandonada())
            raiz->derrubar();
        else
            onde.resume();
    }

  private:
    std::shared_ptr<RaizDeTarefa> raiz_;
    std::coroutine_handle<> onde_;
};

// Base for everything that can be awaited: the derived class takes the Retomada and calls it when it is time.
//   struct Sono : Aguardavel<Sono> { void aguardar(Retomada r); void await_resume() {} };
template <class Derivada>
struct Aguardavel {
    bool await_ready() const noexcept { return false; }
    template <class Promessa>
    void await_suspend(std::coroutine_handle<Promessa> onde) {
        static_cast<Derivada*>(this)->aguardar(Retomada(onde.promise().raiz, onde));
    }
};

struct PromessaBase {
    std::shared_ptr<RaizDeTarefa> raiz;
    std::coroutine_handle<> quem_espera;
    std::exception_ptr erro;

    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Fim {
        bool await_ready() noexcept { return false; }
        template <class P>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<P> c) noexcept {
            return c.promise().quem_espera;
        }
        void await_resume() noexcept {}
    };
    Fim final_suspend() noexcept { return {}; }
    void unhandled_exception() { erro = std::current_exception(); }
};

template <class T>
struct PromessaDe : PromessaBase {
    std::optional<T> resultado;
    template <class U>
    void return_value(U&& v) {
        resultado.emplace(std::forward<U>(v));
    }
    T tirar() {
        if (erro) std::rethrow_exception(erro);
        return std::move(*resultado);
    }
};
template <>
struct PromessaDe<void> : PromessaBase {
    void return_void() {}
    void tirar() {
        if (erro) std::rethrow_exception(erro);
    }
};

template <class T = void>
class [[nodiscard]] Tarefa {
  public:
    struct promise_type : PromessaDe<T> {
        Tarefa get_return_object() {
            return Tarefa(std::coroutine_handle<promise_type>::from_promise(*this));
        }
    };

    Tarefa(Tarefa&& o) noexcept : c_(std::exchange(o.c_, nullptr)) {}
    Tarefa& operator=(Tarefa&&) = delete;
    ~Tarefa() {
        if (c_) c_.destroy();
    }

    bool await_ready() const noexcept { return false; }
    template <class P>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<P> pai) {
        c_.promise().raiz = pai.promise().raiz;
        c_.promise().quem_espera = pai;
        return c_;
    }
    T await_resume() { return c_.promise().tirar(); }

  private:
    explicit Tarefa(std::coroutine_handle<promise_type> c) : c_(c) {}
    std::coroutine_handle<promise_type> c_;
};
