#include "motor/rede/fios.h"

#include <openssl/crypto.h>

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <atomic>
#include <thread>

namespace {

constexpr unsigned FIOS = 5;

struct Fio {
    asio::io_context io{1};
    asio::executor_work_guard<asio::io_context::executor_type> trabalho{io.get_executor()};
    std::thread fio{[this] {
        io.run();
        OPENSSL_thread_stop();  // what the library keeps for each thread
    }};

    ~Fio() {
        io.stop();
        fio.join();
    }
};

}  // namespace

asio::io_context& fio_de_rede() {
    // First the library, so that it is still there when the threads end.
    static const int biblioteca [[maybe_unused]] = OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CONFIG, nullptr);
    static Fio fios[FIOS];
    static std::atomic<unsigned> vez{0};
    return fios[vez++ % FIOS].io;
}
