/*
 * Reads the steady and the system clock, and joins them into a wall time that ignores steps
 * backwards.
 */
#include "motor/tempo/relogio.h"

#include <chrono>
#include <cmath>

using namespace std::chrono;

Monotonico monotonico() { return {monotonico_us() / 1000}; }

int64_t monotonico_us() {
    return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

double epoca_ms() {
    return static_cast<double>(floor<milliseconds>(system_clock::now()).time_since_epoch().count());
}

double SemVolta::agora(double parede_ms, Monotonico firme) {
    const auto ms = static_cast<double>(firme.ms);
    double adiante = adiante_;
    // Only a larger lead is stored: after 1000, one of 800 changes nothing. A failed exchange
    // reloads `adiante` and compares again.
    while (parede_ms - ms > adiante && !adiante_.compare_exchange_weak(adiante, parede_ms - ms))
        ;
    return ms + adiante_;
}

double epoca_sem_volta() {
    static SemVolta relogio;
    return relogio.agora(epoca_ms(), monotonico());
}
