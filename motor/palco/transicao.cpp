/*
 * Moves things over time: curves that shape a progress from 0 to 1, and a schedule of steps that a
 * task plays frame by frame. The calls on `Transicao` only write into the schedule, and the task,
 * started with the object on its owner, reads it after the next frame. Both share it, so it lasts
 * as long as either needs it.
 */
#include "motor/palco/transicao.h"

#include <cmath>
#include <vector>

#include "motor/palco/palco.h"

namespace curva {

namespace {
constexpr double IMPULSO = 1.70158;  // a tenth beyond the end
// Plays a curve backwards, so a slow start becomes a slow end: `quadrado_sai(0.25)` is 1 - 0.75 *
// 0.75 = 0.4375.
template <Curva entra>
double sair(double t) {
    return 1 - entra(1 - t);
}
// Half the curve, then its mirror image. Both meet at 0.5 because the curves reach 1 at 1.
template <Curva entra>
double dos_dois_lados(double t) {
    return t < 0.5 ? entra(2 * t) / 2 : 1 - entra(2 - 2 * t) / 2;
}
}  // namespace

double linear(double t) { return t; }
double seno_entra(double t) { return 1 - std::cos(t * PI / 2); }
double quadrado_entra(double t) { return t * t; }
double cubo_entra(double t) { return t * t * t; }
// Falls below 0 first, to about -0.09 at 0.5, so what `andar` receives may leave the range from 0
// to 1.
double volta_entra(double t) { return t * t * ((IMPULSO + 1) * t - IMPULSO); }
double seno_sai(double t) { return sair<seno_entra>(t); }
double quadrado_sai(double t) { return sair<quadrado_entra>(t); }
double cubo_sai(double t) { return sair<cubo_entra>(t); }
double volta_sai(double t) { return sair<volta_entra>(t); }
double seno(double t) { return (1 - std::cos(t * PI)) / 2; }
double quadrado(double t) { return dos_dois_lados<quadrado_entra>(t); }
double cubo(double t) { return dos_dois_lados<cubo_entra>(t); }
double volta(double t) { return dos_dois_lados<volta_entra>(t); }

}  // namespace curva

struct Transicao::Roteiro {
    struct Passo {
        double inicio, duracao;
        Curva curva;
        std::function<void()> comecar;
        std::function<void(double)> andar;
        bool comecou = false, acabou = false;
    };
    std::vector<Passo> passos;
    double ultimo_inicio = 0, fim = 0;
    bool junto = false, parado = false, acabou = false;
    int vezes = 1;
};

Transicao::Transicao(No& dono) : roteiro_(std::make_shared<Roteiro>()) { dono.iniciar(correr(roteiro_)); }

// A step begins where the schedule ends, or together with the step before it after `junto`. Steps
// of 1 and 0.5 seconds and a joined one of 2 begin at 0, 1 and 1; the next begins at 3.
Transicao& Transicao::passo(double segundos, Curva c, std::function<void()> comecar,
                            std::function<void(double)> andar) {
    Roteiro& r = *roteiro_;
    const double inicio = r.junto ? r.ultimo_inicio : r.fim;
    r.passos.push_back({inicio, std::max(0.0, segundos), c, std::move(comecar), std::move(andar)});
    r.ultimo_inicio = inicio;
    r.fim = std::max(r.fim, inicio + std::max(0.0, segundos));
    r.junto = false;
    return *this;
}

Transicao& Transicao::junto() {
    roteiro_->junto = true;
    return *this;
}

// 0 repeats without end, provided the schedule has a length; negative numbers play it once.
Transicao& Transicao::repetir(int vezes) {
    roteiro_->vezes = vezes;
    return *this;
}

void Transicao::parar() { roteiro_->parado = true; }
bool Transicao::ativa() const { return !roteiro_->parado && !roteiro_->acabou; }

// Steps are put in until the first frame; so the task waits for that.
Tarefa<void> Transicao::correr(std::shared_ptr<Roteiro> r) {
    double inicio = palco().tempo();
    for (int volta = 0; (r->vezes == 0 && r->fim > 0) || volta < std::max(1, r->vezes); ++volta) {
        for (auto& p : r->passos) p.comecou = p.acabou = false;
        bool resta = true;
        while (resta) {
            co_await proximo_quadro();
            const double t = palco().tempo() - inicio;
            resta = false;
            for (size_t i = 0; i < r->passos.size(); ++i) {
                auto& p = r->passos[i];
                // Asked before each step, so a `parar` called by one step also holds back the rest
                // of this frame.
                if (r->parado) co_return;
                if (p.acabou) continue;
                if (t < p.inicio) {
                    resta = true;
                    continue;
                }
                if (!std::exchange(p.comecou, true) && p.comecar) p.comecar();
                // Steps without duration are finished at once and must not divide by it.
                const double f = p.duracao > 0 ? std::min(1.0, (t - p.inicio) / p.duracao) : 1;
                // The last call gets exactly 1, free of the curve's rounding.
                if (p.andar) p.andar(f >= 1 ? 1 : p.curva(f));
                p.acabou = f >= 1;
                resta |= !p.acabou;
            }
        }
        // Counted from the planned end, not from this frame, so that late frames do not add up
        // over the rounds.
        inicio += r->fim;
    }
    r->acabou = true;
}
