#include "motor/rede/fios.h"

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <atomic>
#include <thread>

namespace {

constexpr unsigned FIOS = 3;

struct Fio {
    asio::io_context io{1};
    asio::executor_work_guard<asio::io_context::executor_type> trabalho{io.get_executor()};
    std::thread fio{[this] { io.run(); }};

    ~Fio() {
        io.stop();
        fio.join();
    }
};

}  // namespace

asio::io_context& fio_de_rede() {
    static Fio fios[FIOS];
    static std::atomic<unsigned> vez{0};
    return fios[vez++ % FIOS].io;
}
