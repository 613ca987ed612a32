/*
 * Turns millisecond time stamps into text: whole seconds are split into UTC calendar fields, and
 * strftime writes them.
 */
#include "servidor/banco/datas.h"

#include <cmath>
#include <ctime>

#include "comum/duracao.h"
#include "comum/js.h"

// Rounding down also holds before 1970: -1 ms belongs to second -1, not 0. Text that does not fit
// in the 64 bytes gives "", because strftime then returns 0.
std::string data_utc(double ms, const char* formato) {
    const auto s = static_cast<std::time_t>(std::floor(ms / 1000));
    std::tm quando{};
    gmtime_r(&s, &quando);
    char texto[64];
    return {texto, std::strftime(texto, sizeof texto, formato, &quando)};
}

// Shifts the time three hours back and formats it as if it were UTC. Both years are compared after
// the shift: 01:00 UTC on 1 January still counts as the old year.
std::string data_para_jogador(double ms) {
    constexpr double BRASILIA_MS = -3 * HORA_MS;
    const auto ano = [](double t) { return data_utc(t + BRASILIA_MS, "%Y"); };
    const bool este_ano = ano(ms) == ano(JS::agora());
    return data_utc(ms + BRASILIA_MS, este_ano ? "%d/%m às %H:%M" : "%d/%m/%Y às %H:%M");
}
