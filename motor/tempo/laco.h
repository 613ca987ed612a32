// Laco is the beat of the program: one thread, one frame after the other. Each frame it takes over what other threads
// handed in and hands out the answers, runs the timers that are due, in order, and resumes the tasks that wait for it.
//
// The server calls `rodar`, which sleeps between frames; the client calls `quadro` before it draws.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <type_traits>
#include <vector>

#include "motor/tempo/relogio.h"
#include "motor/tempo/tarefa.h"

class Laco {
  public:
    using Relogio = std::function<Monotonico()>;

    // A test hands in a clock of its own.
    explicit Laco(Relogio relogio = monotonico);
    ~Laco();
    Laco(const Laco&) = delete;

    Monotonico agora() const { return relogio_(); }

    // Timers. A periodic one that fell behind fires once, not once for every missed turn.
    int depois(double segundos, std::function<void()> f);
    int cada(double segundos, std::function<void()> f);
    int depois(const Vida& dono, double segundos, std::function<void()> f);
    int cada(const Vida& dono, double segundos, std::function<void()> f);
    void cancelar(int temporizador);

    // Runs a task up to its first wait, now. An exception that it lets out is written to the error stream.
    void iniciar(Tarefa<void> tarefa);
    void iniciar(const Vida& dono, Tarefa<void> tarefa);

    // From any thread: `f` runs on this loop in its next frame.
    void postar(std::function<void()> f);

    // How busy the loop was since the last question.
    struct Medida {
        int64_t quadros = 0;
        double ocupado = 0;        // share of the time in which it worked
        double quadro_p99_ms = 0;  // 99 of 100 frames took no longer
    };
    Medida medir();

    void quadro();
    void rodar(int quadros_por_segundo);  // until `parar`
    // For a loop on which thousands wait: timers that would make a frame long come first in the next one, which begins at
    // once. Each still runs in one piece, and none overtakes another.
    void fatiar_temporizadores() { em_fatias_ = true; }
    void parar() { parando_ = true; }
    // Called at the end of each frame, and before its timers, in order of registration: to hand out what it produced.
    void ao_fim_do_quadro(const Vida& dono, std::function<void()> f);

    // Awaited: the result of `f`, run on a worker thread. `f` must own all that it touches.
    template <class F>
    auto em_fio(F&& f);

    // f(0) to f(n - 1), side by side on this thread and the workers; all is done when it returns. A turn
    // reads what it likes, writes only what no other one touches, and copies no Valor.
    void lado_a_lado(size_t n, const std::function<void(size_t)>& f);

    struct Sono : Aguardavel<Sono> {
        Sono(Laco& l, double s) : laco(l), segundos(s) {}
        void aguardar(Retomada r);
        void await_resume() {}
        Laco& laco;
        double segundos;
    };
    struct Quadro : Aguardavel<Quadro> {
        explicit Quadro(Laco& l) : laco(l) {}
        void aguardar(Retomada r) { laco.no_proximo_.push_back(std::move(r)); }
        void await_resume() {}
        Laco& laco;
    };

  private:
    struct Temporizador {
        int numero;
        double periodo;  // seconds; 0 fires once
        std::optional<Vida::Elo> dono;
        std::function<void()> f;
    };
    int marcar(std::optional<Vida::Elo> dono, double segundos, double periodo, std::function<void()> f);
    void rodar_temporizadores();
    void anotar_quadro(int64_t us);
    void trabalhar();
    void entregar_ao_fio(std::function<void()> f);

    Relogio relogio_;
    int ultimo_ = 0;
    bool parando_ = false;
    bool em_fatias_ = false, sobraram_ = false;  // timers that the last frame left to the next one
    std::vector<int32_t> duracoes_us_;  // of the frames since `medindo_desde_us_`, the newest ones
    int64_t trabalho_us_ = 0, medidos_ = 0, medindo_desde_us_ = monotonico_us();
    // By due time in microseconds, then by age.
    std::map<std::pair<int64_t, int>, std::shared_ptr<Temporizador>> temporizadores_;
    std::vector<Retomada> no_proximo_;
    std::vector<std::pair<Vida::Elo, std::function<void()>>> fim_do_quadro_;

    std::mutex trava_;
    std::condition_variable sinal_fios_;
    std::vector<std::function<void()>> postados_;
    std::deque<std::function<void()>> trabalhos_;
    std::vector<std::thread> fios_;
    bool fechando_ = false;

    template <class F>
    friend struct EmFio;
};

// The loop of this thread: the newest Laco made on it, or one made at the first call.
Laco& laco();

inline Laco::Sono espera(double segundos) { return {laco(), segundos}; }
inline Laco::Quadro proximo_quadro() { return Laco::Quadro(laco()); }

template <class F>
struct EmFio : Aguardavel<EmFio<F>> {
    using R = std::invoke_result_t<F>;
    struct Caixa {
        F f;
        std::optional<std::conditional_t<std::is_void_v<R>, char, R>> resultado;
        std::exception_ptr erro;
        Retomada retomada;
        Caixa(F f_) : f(std::move(f_)) {}
    };

    EmFio(Laco& l, F f) : laco(l), caixa(std::make_shared<Caixa>(std::move(f))) {}
    void aguardar(Retomada r) {
        caixa->retomada = std::move(r);
        // The worker gives its share of the box back through the loop, so that values die on the game thread.
        laco.entregar_ao_fio([c = caixa, &l = laco]() mutable {
            try {
                if constexpr (std::is_void_v<R>)
                    c->f(), c->resultado.emplace();
                else
                    c->resultado.emplace(c->f());
            } catch (...) {
                c->erro = std::current_exception();
            }
            // The right to resume travels with the message: if the loop ends first, the task is dropped.
            auto r = std::make_shared<Retomada>(std::move(c->retomada));
            l.postar([c = std::move(c), r = std::move(r)] { (*r)(); });
        });
    }
    R await_resume() {
        if (caixa->erro) std::rethrow_exception(caixa->erro);
        if constexpr (!std::is_void_v<R>) return std::move(*caixa->resultado);
    }

    Laco& laco;
    std::shared_ptr<Caixa> caixa;
};

template <class F>
auto Laco::em_fio(F&& f) {
    using Funcao = std::decay_t<F>;
    static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_copyable_v<Funcao>,
                  "give the function a name first: see the end of tarefa.h's introduction");
    return EmFio<Funcao>(*this, std::forward<F>(f));
}
