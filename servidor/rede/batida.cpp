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
    perdao_ate_ = agora + atraso + PERDAO_MS;
    std::printf("[servidor] pausa de %lld ms: perdão de excesso/velocidade por %lld ms\n",
                static_cast<long long>(atraso), static_cast<long long>(atraso + PERDAO_MS));
}

// The second case: the process stands still at this very moment.
bool Batida::em_pausa() const {
    if (!ligada_) return false;
    const Monotonico agora = laco().agora();
    return agora < perdao_ate_ || agora - ultima_ > ENTRE_BATIDAS_MS + PAUSA_MS;
}
