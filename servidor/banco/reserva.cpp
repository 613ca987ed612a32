/*
 * Keeps a file of 16 MiB beside the database and deletes it when less than 8 MiB are free.
 * `cuidar` handles both directions, and whether the file exists is the only state.
 */
#include "servidor/banco/reserva.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdint>
#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

constexpr uintmax_t MIB = 1024 * 1024, TAMANHO = 16 * MIB, POUCO = 8 * MIB, BASTANTE = 4 * TAMANHO;

std::string dela(const std::string& banco) { return banco + ".reserva"; }

bool ha(const std::string& banco) {
    std::error_code erro;
    return fs::exists(dela(banco), erro);
}

uintmax_t livres(const std::string& banco) {
    std::error_code erro;
    const auto disco = fs::space(fs::absolute(banco).parent_path(), erro);
    // A disk that cannot be measured counts as roomy, so the reserve is not given up for an error.
    return erro ? BASTANTE : disco.available;
}

}  // namespace

void reserva::soltar_se_preciso(const std::string& banco) {
    std::error_code erro;
    if (livres(banco) >= POUCO || !fs::remove(dela(banco), erro)) return;
    std::fprintf(stderr,
                 "[banco] o disco está cheio: o jogo gasta a sua reserva de %d MB. Libere espaço em %s\n",
                 static_cast<int>(TAMANHO / MIB), fs::path(banco).parent_path().c_str());
}

void reserva::cuidar(const std::string& banco) {
    if (ha(banco)) return soltar_se_preciso(banco);
    // 64 MiB, far above the 8 at which it is given up: the 16 just freed do not bring it back at
    // once.
    if (livres(banco) < BASTANTE) return;
    const int f = open(dela(banco).c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    const bool certo = f >= 0 && posix_fallocate(f, 0, TAMANHO) == 0;
    if (f >= 0) close(f);
    std::error_code erro;
    // A half-made file would pass for a whole reserve in `ha`.
    if (!certo) fs::remove(dela(banco), erro);
}

bool reserva::gasta(const std::string& banco) { return !ha(banco) && livres(banco) < BASTANTE; }
