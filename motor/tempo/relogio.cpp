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
