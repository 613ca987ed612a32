// How long this thread has worked: a busy machine does not count.
#pragma once

#include <ctime>

inline double trabalhado_ms() {
    timespec t{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return static_cast<double>(t.tv_sec) * 1e3 + static_cast<double>(t.tv_nsec) / 1e6;
}
