/*
 * Starts the running program again as a child, puts another program in its own place, and holds
 * lock files. The child is forked and turned at once into the same executable, with its output
 * appended to a log; its process number then serves to poll it and to end it. A lock belongs to
 * the open file behind its descriptor, so a child that inherits the descriptor through exec keeps
 * the lock held.
 */
#include "motor/arquivos/processo.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "motor/arquivos/arquivos.h"

namespace {

constexpr std::chrono::milliseconds PACIENCIA(3000), PASSO(20);

}  // namespace

Processo::Processo(const std::vector<std::string>& argumentos, const std::string& registro,
                   const Trava* segura) {
    std::error_code sem_pasta;  // then it prints where this program does
    std::filesystem::create_directories(std::filesystem::path(registro).parent_path(), sem_pasta);
    std::vector<char*> lista{const_cast<char*>(ESTE_PROGRAMA)};
    for (const std::string& a : argumentos) lista.push_back(const_cast<char*>(a.c_str()));
    lista.push_back(nullptr);
    const int saida = open(registro.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    const int pai = getpid();
    // Between fork and exec only calls that are safe there: other threads may hold any lock.
    numero_ = fork();
    if (numero_ == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        // A parent that died before the signal was asked for would never cause it; a changed
        // parent number shows that case.
        if (getppid() != pai) _exit(1);
        if (saida >= 0) dup2(saida, STDOUT_FILENO), dup2(saida, STDERR_FILENO);
        close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);  // the window of this one
        // Has to come after close_range, which marks this descriptor too: the mark is taken off
        // again so that the lock survives exec.
        if (segura) fcntl(segura->aberto_, F_SETFD, 0);
        execv(ESTE_PROGRAMA, lista.data());
        _exit(127);
    }
    if (saida >= 0) close(saida);
}

Processo::~Processo() {
    if (!vivo()) return;
    kill(numero_, SIGTERM);
    for (const auto ate = std::chrono::steady_clock::now() + PACIENCIA; vivo();
         std::this_thread::sleep_for(PASSO))
        if (std::chrono::steady_clock::now() > ate) kill(numero_, SIGKILL);
}

bool Processo::vivo() {
    // Zero means still running. After anything else the number is forgotten, since the system may
    // give it to another process, which a later kill would hit.
    if (numero_ > 0 && waitpid(numero_, nullptr, WNOHANG) != 0) numero_ = -1;
    return numero_ > 0;
}

void virar(const std::string& programa) {
    std::string texto = ler_arquivo("/proc/self/cmdline").value_or("");
    std::vector<char*> lista;
    // Each argument ends with a zero byte: "a\0bc\0" gives pointers at 0 and 2. They point into
    // texto, which has to live until execv.
    for (size_t i = 0; i < texto.size(); i = texto.find('\0', i) + 1) lista.push_back(texto.data() + i);
    lista.push_back(nullptr);
    std::fflush(nullptr);
    close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);  // windows, sockets and files of this one
    execv(programa.c_str(), lista.data());
}

Trava::Trava(const std::string& arquivo) : arquivo_(arquivo) {
    std::filesystem::create_directories(std::filesystem::path(arquivo).parent_path(), erro_);
    if (erro_) return;
    aberto_ = open(arquivo.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    minha_ = aberto_ >= 0 && flock(aberto_, LOCK_EX | LOCK_NB) == 0;
    // EWOULDBLOCK only says that another holder has the lock, so it is not kept as an error.
    if (!minha_ && errno != EWOULDBLOCK) erro_ = {errno, std::generic_category()};
}

Trava::~Trava() {
    if (aberto_ >= 0) close(aberto_);
}

void Trava::escrever(const std::string& recado) const {
    if (!minha_ || ftruncate(aberto_, 0) != 0) return;
    if (pwrite(aberto_, recado.data(), recado.size(), 0) < 0) return;  // then the others find no word
}

std::string Trava::recado() const { return ler_arquivo(arquivo_).value_or(""); }
