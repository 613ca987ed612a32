// Work that falls into independent pieces, spread over all cores.
#pragma once

#include <atomic>
#include <cstddef>
#include <thread>
#include <vector>

// Calls f(0) … f(n-1), each once, in no order. f must not throw.
template <class F>
void para_cada_em_paralelo(size_t n, F f) {
    std::atomic<size_t> proximo{0};
    auto trabalhar = [&] {
        for (size_t i; (i = proximo.fetch_add(1)) < n;) f(i);
    };
    std::vector<std::jthread> fios;
    const size_t quantos = std::min<size_t>(n, std::max(1U, std::thread::hardware_concurrency()));
    for (size_t k = 1; k < quantos; ++k) fios.emplace_back(trabalhar);
    trabalhar();
}
