// The threads that do the program's network work. Each serves its share of the lines.
#pragma once

namespace asio {
class io_context;
}

// The next thread in turn.
asio::io_context& fio_de_rede();
