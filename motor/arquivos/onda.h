// Onda is sound in memory: one number from -1 to 1 for each ear and instant. The sound workshop writes the
// game's music and effects from it; the client reads them into it before they are heard.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Onda {
    int taxa = 44100;             // instants a second
    int canais = 1;               // 1, or 2 for left and right
    std::vector<float> amostras;  // left, right, left, right …

    size_t instantes() const { return amostras.size() / static_cast<size_t>(canais); }
    double segundos() const { return static_cast<double>(instantes()) / taxa; }
};

// Ogg Vorbis, WAV and whatever else their first bytes say; nothing when the bytes are no sound, have more
// than two channels or last longer than an hour.
std::optional<Onda> decodificar_onda(std::string_view bytes);
// Ogg Vorbis; quality from 0 (small) to 1 (large). Equal sounds give equal bytes. Empty when it cannot be
// written.
std::string codificar_ogg(const Onda& onda, double qualidade = 0.3);
std::string codificar_wav(const Onda& onda);  // 16 bits

// The ending decides: ".wav" is written as WAV, anything else as Ogg Vorbis. Missing folders are made, and a
// file that is there is replaced only by a whole new one.
bool gravar_onda(const Onda& onda, const std::string& arquivo);
