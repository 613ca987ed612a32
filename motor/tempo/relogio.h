// The two clocks, of two types so that they cannot be mixed.
//
// Game time is a plain number of milliseconds since the Unix epoch: what records store and players see. Ask
// JS::agora() for it, which a test may shift. `Monotonico` never jumps: time-outs, rate buckets, frame times.
#pragma once

#include <atomic>
#include <compare>
#include <cstdint>

struct Monotonico {
    int64_t ms = 0;
    auto operator<=>(const Monotonico&) const = default;
};
inline int64_t operator-(Monotonico a, Monotonico b) { return a.ms - b.ms; }
inline Monotonico operator+(Monotonico a, int64_t ms) { return {a.ms + ms}; }

Monotonico monotonico();
int64_t monotonico_us();  // for measuring short stretches
double epoca_ms();        // the wall clock, whole milliseconds

// The wall clock as a game can live by it: when somebody sets it back, or the network does, it goes on as if
// nothing had happened. A step forwards it follows.
class SemVolta {
  public:
    double agora(double parede_ms, Monotonico firme);

  private:
    std::atomic<double> adiante_ = 0;  // of the steady clock
};
double epoca_sem_volta();
