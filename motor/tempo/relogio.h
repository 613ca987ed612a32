// The two clocks, of two types so that they cannot be mixed.
//
// Game time is a plain number of milliseconds since the Unix epoch: what records store and players see. Ask
// JS::agora() for it, which a test may shift. `Monotonico` never jumps: time-outs, rate buckets, frame times.
#pragma once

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
