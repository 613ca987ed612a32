/*
 * Measures how late a repeating timer comes and turns a long delay into a numbered pause, which
 * callers read through `pausa()`. `comecar` must run first; until then no pause is reported.
 */
#include "servidor/rede/batida.h"

#include <cstdio>

#include "motor/tempo/laco.h"

namespace {

constexpr int64_t ENTRE_BATIDAS_MS = 250, PAUSA_MS = 800, PERDAO_MS = 3000;

}  // namespace

void Batida::comecar() {
    ultima_ = laco().agora();
    ligada_ = true;
    laco().cada(vida_, ENTRE_BATIDAS_MS / 1000.0, [this] { bater(laco().agora()); });
}

void Batida::bater(Monotonico agora) {
    const int64_t atraso = agora - ultima_ - ENTRE_BATIDAS_MS;
    ultima_ = agora;
    if (atraso <= PAUSA_MS) return;
    // A new number is given only if the last pardon had ended before this standstill began. After
    // 5000 ms the pardon lasts 8000; another 2000 ms within it keeps the number and makes `ms`
    // 7000.
    if (agora - perdao_ate_ >= atraso) pausa_ = {pausa_.numero + 1, 0};
    pausa_.ms += atraso;
    perdao_ate_ = agora + atraso + PERDAO_MS;
    std::printf("[servidor] pausa de %lld ms: perdão de excesso por %lld ms\n",
                static_cast<long long>(atraso), static_cast<long long>(atraso + PERDAO_MS));
}

// Works out what `bater` would store, without storing it, so the number stays the same after the
// beat.
Batida::Pausa Batida::pausa() const {
    if (!ligada_) return {};
    const Monotonico agora = laco().agora();
    // The process stands still at this very moment, and the next beat will say so.
    const int64_t atraso = agora - ultima_ - ENTRE_BATIDAS_MS;
    if (atraso > PAUSA_MS)
        return agora - perdao_ate_ >= atraso ? Pausa{pausa_.numero + 1, atraso}
                                             : Pausa{pausa_.numero, pausa_.ms + atraso};
    return agora < perdao_ate_ ? pausa_ : Pausa{};
}
