/*
 * Runs timers, posted functions and waiting coroutines on one thread, and hands heavy work to a
 * few worker threads. `quadro` fixes the order of a frame: posted functions, end-of-frame
 * functions, timers, tasks waiting for the frame, end-of-frame functions again. Workers share the
 * job queue and the posted list with the loop under `trava_`; the timers and the waiting tasks
 * have no lock and belong to the loop's thread.
 */
#include "motor/tempo/laco.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdint>
#include <cstdio>

namespace {

constexpr int FIOS_DE_TRABALHO = 3;
constexpr size_t FATIA = 64;                 // turns that a thread takes at a time
constexpr size_t DURACOES_MAX = 1 << 14;     // some minutes of frames
constexpr int64_t DE_TEMPORIZADORES_MS = 5;  // in a frame, where they run in slices

// Loops add themselves when made and leave when destroyed; `laco()` answers with the last.
thread_local std::vector<Laco*> lacos;

// The outermost frame of every started task: it frees itself when the task ends.
struct Solta {
    struct promise_type : PromessaBase {
        Solta get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
        // The frame frees itself here, so the root must forget its handle first; otherwise
        // `derrubar` would destroy it a second time.
        std::suspend_never final_suspend() noexcept {
            raiz->corrotina = nullptr;
            return {};
        }
        void return_void() {}
    };
    std::coroutine_handle<promise_type> c;
};

Solta soltar(Tarefa<void> tarefa) {
    try {
        co_await tarefa;
    } catch (const std::exception& e) {
        std::fprintf(stderr, "[tarefa] terminou com erro: %s\n", e.what());
    } catch (...) {
        std::fprintf(stderr, "[tarefa] terminou com erro\n");
    }
}

// One that fails must not take the others, or the program, down.
void cuidar(const std::function<void()>& f) {
    try {
        f();
    } catch (const std::exception& e) {
        std::fprintf(stderr, "[laco] terminou com erro: %s\n", e.what());
    } catch (...) {
        std::fprintf(stderr, "[laco] terminou com erro\n");
    }
}

// The coroutine starts suspended, which leaves time to put the root into its promise; each awaited
// task copies it from there. Resuming comes last, because the task may end in it and `solta.c`
// then points to a freed frame.
void comecar(std::optional<Vida::Elo> dono, Tarefa<void> tarefa) {
    const Solta solta = soltar(std::move(tarefa));
    auto raiz = std::make_shared<RaizDeTarefa>(RaizDeTarefa{solta.c, std::move(dono)});
    solta.c.promise().raiz = raiz;
    solta.c.resume();
}

int64_t em_us(double segundos) { return static_cast<int64_t>(std::clamp(segundos, 0.0, 1e9) * 1e6); }

}  // namespace

Laco& laco() {
    if (lacos.empty()) {
        static thread_local Laco padrao;  // adds itself
    }
    return *lacos.back();
}

Laco::Laco(Relogio relogio) : relogio_(std::move(relogio)) { lacos.push_back(this); }

// Workers are joined first: they finish the jobs still queued and may post results, which are then
// dropped with the rest. `exchange` empties the member before anything is destroyed, so a
// destructor that sets a timer does not change the container being cleared.
Laco::~Laco() {
    {
        std::lock_guard trava(trava_);
        fechando_ = true;
    }
    sinal_fios_.notify_all();
    for (std::thread& fio : fios_) fio.join();
    // What waits is dropped while the loop still answers: a destructor may call it.
    std::exchange(temporizadores_, {}).clear();
    std::exchange(no_proximo_, {}).clear();
    std::exchange(postados_, {}).clear();
    std::erase(lacos, this);
}

// The number in the key separates timers due at the same microsecond and keeps them in order of
// age. At 1000 ms, a wait of 0.25 s is filed under 1250000.
int Laco::marcar(std::optional<Vida::Elo> dono, double segundos, double periodo, std::function<void()> f) {
    const int numero = ++ultimo_;
    temporizadores_.emplace(
        std::pair(agora().ms * 1000 + em_us(segundos), numero),
        std::make_shared<Temporizador>(Temporizador{numero, periodo, std::move(dono), std::move(f)}));
    return numero;
}

int Laco::depois(double s, std::function<void()> f) { return marcar({}, s, 0, std::move(f)); }
// A period of 0 means "once", so a repeating timer gets at least a millisecond.
int Laco::cada(double s, std::function<void()> f) { return marcar({}, s, std::max(s, 1e-3), std::move(f)); }
int Laco::depois(const Vida& d, double s, std::function<void()> f) {
    return marcar(d.elo(), s, 0, std::move(f));
}
int Laco::cada(const Vida& d, double s, std::function<void()> f) {
    return marcar(d.elo(), s, std::max(s, 1e-3), std::move(f));
}

// Searches by the timer's own number: a periodic one gets a new number in its key at each turn,
// but keeps the one its caller knows.
void Laco::cancelar(int temporizador) {
    for (auto it = temporizadores_.begin(); it != temporizadores_.end(); ++it) {
        if (it->second->numero != temporizador) continue;
        temporizadores_.erase(it);
        return;
    }
}

void Laco::iniciar(Tarefa<void> tarefa) { comecar({}, std::move(tarefa)); }
void Laco::iniciar(const Vida& dono, Tarefa<void> tarefa) { comecar(dono.elo(), std::move(tarefa)); }

void Laco::Sono::aguardar(Retomada r) {
    // std::function wants something that can be copied.
    laco.depois(segundos, [r = std::make_shared<Retomada>(std::move(r))] { (*r)(); });
}

void Laco::postar(std::function<void()> f) {
    std::lock_guard trava(trava_);
    postados_.push_back(std::move(f));
}

void Laco::ao_fim_do_quadro(const Vida& dono, std::function<void()> f) {
    fim_do_quadro_.emplace_back(dono.elo(), std::move(f));
}

void Laco::rodar_temporizadores() {
    const Monotonico inicio = agora();
    // The clock gives whole milliseconds, so all that falls within the current one is due: at 1250
    // ms, up to 1250999.
    const int64_t limite = inicio.ms * 1000 + 999;
    // Timers set meanwhile, even those of 0 seconds, wait for the next frame.
    const int ate = ultimo_;
    sobraram_ = false;
    auto it = temporizadores_.begin();
    while (it != temporizadores_.end() && it->first.first <= limite) {
        if (it->first.second > ate) {
            ++it;
            continue;
        }
        // Those left over keep their place in the map and so come first next time; `rodar` then
        // skips its sleep.
        sobraram_ = em_fatias_ && agora() - inicio >= DE_TEMPORIZADORES_MS;
        if (sobraram_) return;
        const auto [vence, idade] = it->first;
        const auto t = it->second;
        temporizadores_.erase(it);
        const bool vivo = !(t->dono && t->dono->expired());
        if (vivo && t->periodo > 0) {
            // Filed again before the call, so that the function can cancel its own timer. If it
            // was due at 1000 ms with a period of 100 ms and it is now 1350 ms, the next turn is
            // 1350, not 1100: missed turns are not made up for.
            const int64_t proximo = std::max(vence + em_us(t->periodo), agora().ms * 1000);
            temporizadores_.emplace(std::pair(proximo, ++ultimo_), t);
        }
        if (vivo) cuidar(t->f);
        // The function may have cancelled any timer, so no iterator is kept across the call.
        it = temporizadores_.begin();
    }
}

void Laco::anotar_quadro(int64_t us) {
    trabalho_us_ += us;
    // A ring: once it is full, the newest duration overwrites the oldest.
    const auto lugar = static_cast<size_t>(medidos_++) % DURACOES_MAX;
    if (lugar >= duracoes_us_.size()) duracoes_us_.emplace_back();
    duracoes_us_[lugar] = static_cast<int32_t>(std::min<int64_t>(us, INT32_MAX));
}

Laco::Medida Laco::medir() {
    const int64_t agora = monotonico_us();
    Medida m{medidos_,
             static_cast<double>(trabalho_us_) /
                 static_cast<double>(std::max<int64_t>(1, agora - medindo_desde_us_)),
             0};
    if (!duracoes_us_.empty()) {
        // Of 200 durations this picks index 198. Only that place needs to be in order, and the
        // list is emptied afterwards anyway.
        const auto p99 = duracoes_us_.begin() + static_cast<std::ptrdiff_t>(duracoes_us_.size() * 99 / 100);
        std::nth_element(duracoes_us_.begin(), p99, duracoes_us_.end());
        m.quadro_p99_ms = *p99 / 1000.0;
    }
    duracoes_us_.clear();
    trabalho_us_ = medidos_ = 0;
    medindo_desde_us_ = agora;
    return m;
}

void Laco::quadro() {
    const int64_t inicio = monotonico_us();
    std::vector<std::function<void()>> postados;
    {
        std::lock_guard trava(trava_);
        // Swapped out under the lock and run without it, so a posted function can itself call
        // `postar`; what it posts waits for the next frame.
        postados.swap(postados_);
    }
    const auto entregar = [this] {
        for (size_t i = 0; i < fim_do_quadro_.size(); ++i) {
            // Copied, because the function may register another one and make the vector move its
            // elements.
            const auto [dono, f] = fim_do_quadro_[i];
            if (!dono.expired()) cuidar(f);
        }
    };
    for (const auto& f : postados) cuidar(f);
    postados.clear();
    entregar();  // who asked for something does not wait for the timers
    rodar_temporizadores();
    // A task that waits for the next frame again lands in the fresh list, not in this round.
    for (Retomada& r : std::exchange(no_proximo_, {})) r();
    entregar();
    std::erase_if(fim_do_quadro_, [](const auto& f) { return f.first.expired(); });
    anotar_quadro(monotonico_us() - inicio);
}

void Laco::rodar(int quadros_por_segundo) {
    using namespace std::chrono;
    const auto intervalo = microseconds(1000000 / std::max(1, quadros_por_segundo));
    parando_ = false;
    while (!parando_) {
        const auto inicio = steady_clock::now();
        quadro();
        if (!parando_ && !sobraram_) std::this_thread::sleep_until(inicio + intervalo);
    }
}

void Laco::entregar_ao_fio(std::function<void()> f) {
    {
        std::lock_guard trava(trava_);
        trabalhos_.push_back(std::move(f));
    }
    // Threads are made on demand. `fios_` is not under the lock, so this must be called on the
    // loop's thread only.
    if (fios_.size() < FIOS_DE_TRABALHO) fios_.emplace_back([this] { trabalhar(); });
    sinal_fios_.notify_one();
}

void Laco::lado_a_lado(size_t n, const std::function<void(size_t)>& f) {
    struct Andamento {
        std::atomic<size_t> proximo{0}, feitos{0};
    };
    // A worker that comes too late finds nothing left to do, and does not touch `f`.
    const auto fazer = [a = std::make_shared<Andamento>(), n, &f]() noexcept {
        for (size_t de; (de = a->proximo.fetch_add(FATIA)) < n;) {
            const size_t ate = std::min(n, de + FATIA);
            for (size_t i = de; i < ate; ++i) f(i);
            a->feitos += ate - de;
        }
        return a->feitos == n;
    };
    // One helper for each further slice, up to the limit: 64 turns need none, 100 need one, 200
    // need three. This thread works too, so it gets done even when the workers are busy.
    for (size_t i = 0; i < FIOS_DE_TRABALHO && (i + 1) * FATIA < n; ++i) entregar_ao_fio(fazer);
    while (!fazer()) std::this_thread::yield();
}

void Laco::trabalhar() {
    while (true) {
        std::function<void()> trabalho;
        {
            std::unique_lock trava(trava_);
            sinal_fios_.wait(trava, [&] { return fechando_ || !trabalhos_.empty(); });
            // Leaves only when the queue is empty, so closing still carries out the jobs handed
            // in.
            if (trabalhos_.empty()) return;
            trabalho = std::move(trabalhos_.front());
            trabalhos_.pop_front();
        }
        trabalho();
    }
}
