#include "servidor/banco/datas.h"

#include <cmath>
#include <ctime>

std::string data_utc(double ms, const char* formato) {
    const auto s = static_cast<std::time_t>(std::floor(ms / 1000));
    std::tm quando{};
    gmtime_r(&s, &quando);
    char texto[64];
    return {texto, std::strftime(texto, sizeof texto, formato, &quando)};
}
