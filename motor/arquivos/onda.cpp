/*
 * Turns sound files into float samples and back, with libsndfile working on memory instead of
 * disk. The callbacks from portas let the library read and write a Memoria, whose address it
 * passes back to them. Encoding feeds the samples in blocks, closes the library's handle and then
 * takes the bytes; Ogg output gets its pages renumbered afterwards. Decoding reads blocks until
 * the library gives no more. One or two channels are accepted, and failure gives an empty string,
 * nullopt or false.
 */
#include "motor/arquivos/onda.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>

namespace {

constexpr size_t SEGUNDOS_MAXIMOS = 3600;
constexpr size_t INSTANTES_POR_BYTE = 16;  // of a well packed sound: more room is not set aside for it
// libsndfile 1.2.0 overruns its stack when a long Vorbis sound is written in one call.
constexpr size_t BLOCO = 4000;

// Bytes in memory that libsndfile takes for a file.
struct Memoria {
    std::string_view lidos;
    std::string escritos;
    size_t lugar = 0;

    // Reading fills one of the two and writing the other, so the larger size is the size of the
    // file.
    size_t tamanho() const { return std::max(lidos.size(), escritos.size()); }
};

SF_VIRTUAL_IO portas() {
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* m) { return static_cast<sf_count_t>(static_cast<Memoria*>(m)->tamanho()); };
    io.seek = [](sf_count_t passo, int de, void* p) {
        auto& m = *static_cast<Memoria*>(p);
        const auto inicio = static_cast<sf_count_t>(de == SEEK_SET   ? 0
                                                    : de == SEEK_CUR ? m.lugar
                                                                     : m.tamanho());
        // A place past the end is allowed: a read there gives 0 bytes, and a write fills the gap
        // with zeros through resize.
        if (inicio + passo < 0) return sf_count_t{-1};
        m.lugar = static_cast<size_t>(inicio + passo);
        return inicio + passo;
    };
    io.read = [](void* destino, sf_count_t quantos, void* p) {
        auto& m = *static_cast<Memoria*>(p);
        if (quantos <= 0 || m.lugar >= m.lidos.size()) return sf_count_t{0};
        const size_t n = std::min(static_cast<size_t>(quantos), m.lidos.size() - m.lugar);
        std::memcpy(destino, m.lidos.data() + m.lugar, n);
        m.lugar += n;
        return static_cast<sf_count_t>(n);
    };
    io.write = [](const void* origem, sf_count_t quantos, void* p) {
        auto& m = *static_cast<Memoria*>(p);
        const auto n = static_cast<size_t>(quantos);
        // Grows but does not shrink, because the library may go back to rewrite a header in front
        // of data already there.
        if (m.escritos.size() < m.lugar + n) m.escritos.resize(m.lugar + n);
        std::memcpy(m.escritos.data() + m.lugar, origem, n);
        m.lugar += n;
        return quantos;
    };
    io.tell = [](void* m) { return static_cast<sf_count_t>(static_cast<Memoria*>(m)->lugar); };
    return io;
}

using Arquivo = std::unique_ptr<SNDFILE, decltype(&sf_close)>;

std::string codificar(const Onda& onda, int formato, double qualidade) {
    if (onda.canais < 1 || onda.canais > 2) return {};
    SF_INFO info{};
    info.samplerate = onda.taxa;
    info.channels = onda.canais;
    info.format = formato;
    // Must be declared before `arquivo`, so that it outlives the handle: closing may still write
    // into it.
    Memoria memoria;
    SF_VIRTUAL_IO io = portas();
    Arquivo arquivo(sf_open_virtual(&io, SFM_WRITE, &info, &memoria), sf_close);
    if (!arquivo) return {};
    sf_command(arquivo.get(), SFC_SET_VBR_ENCODING_QUALITY, &qualidade, sizeof qualidade);
    // Without clipping, samples beyond full scale could wrap round when turned into whole numbers.
    sf_command(arquivo.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
    for (size_t i = 0; i < onda.instantes(); i += BLOCO) {
        const auto n = static_cast<sf_count_t>(std::min(BLOCO, onda.instantes() - i));
        // The offset counts floats, not instants: the second block of a stereo sound starts at
        // instant 4000, float 8000.
        const float* de = onda.amostras.data() + i * static_cast<size_t>(onda.canais);
        if (sf_writef_float(arquivo.get(), de, n) != n) return {};
    }
    // Closing writes what the encoder still holds, so it must happen before the bytes are moved
    // out.
    arquivo.reset();
    return std::move(memoria.escritos);
}

uint32_t soma_ogg(std::string_view pagina) {
    static const auto tabela = [] {
        std::array<uint32_t, 256> t{};
        for (uint32_t i = 0; i < 256; ++i) {
            uint32_t r = i << 24;
            // Highest bit first, as Ogg pages require; with the start value 0 and no final
            // inversion below, zlib's crc32 would give other numbers.
            for (int k = 0; k < 8; ++k) r = (r << 1) ^ (r & 0x80000000U ? 0x04c11db7U : 0U);
            t[i] = r;
        }
        return t;
    }();
    uint32_t soma = 0;
    for (const char c : pagina) soma = (soma << 8) ^ tabela[(soma >> 24) ^ static_cast<uint8_t>(c)];
    return soma;
}

void por_32(std::string& bytes, size_t onde, uint32_t v) {
    for (size_t k = 0; k < 4; ++k) bytes[onde + k] = static_cast<char>(v >> (8 * k));
}

// The library numbers every stream by chance. A fixed number lets the same sound give the same file, so that
// players do not fetch it again after every build.
void numerar_paginas(std::string& ogg) {
    constexpr size_t CABECA = 27, SERIE = 14, SOMA = 22, SEGMENTOS = 26;
    for (size_t i = 0; i + CABECA <= ogg.size() && ogg.compare(i, 4, "OggS") == 0;) {
        const auto segmentos = static_cast<uint8_t>(ogg[i + SEGMENTOS]);
        // A page is its header, a table of segment lengths and the segments: lengths 255 and 10
        // make 27 + 2 + 265 = 294 bytes.
        size_t fim = i + CABECA + segmentos;
        for (size_t k = 0; k < segmentos && i + CABECA + k < ogg.size(); ++k)
            fim += static_cast<uint8_t>(ogg[i + CABECA + k]);
        if (fim > ogg.size()) return;
        por_32(ogg, i + SERIE, 1);
        // The checksum is counted over the page with its own field at zero. It must follow the new
        // stream number, or decoders would reject the page.
        por_32(ogg, i + SOMA, 0);
        por_32(ogg, i + SOMA, soma_ogg(std::string_view(ogg).substr(i, fim - i)));
        i = fim;
    }
}

}  // namespace

std::optional<Onda> decodificar_onda(std::string_view bytes) {
    SF_INFO info{};
    Memoria memoria{bytes, {}, 0};
    SF_VIRTUAL_IO io = portas();
    const Arquivo arquivo(sf_open_virtual(&io, SFM_READ, &info, &memoria), sf_close);
    if (!arquivo || info.channels < 1 || info.channels > 2 || info.samplerate < 1) return std::nullopt;
    Onda onda{info.samplerate, info.channels, {}};
    // The length that a file claims is a guess at the room it needs. What can be read is the sound.
    const size_t maximo = SEGUNDOS_MAXIMOS * static_cast<size_t>(info.samplerate);
    std::vector<float> bloco(BLOCO * static_cast<size_t>(info.channels));
    const size_t dita = static_cast<size_t>(std::max<sf_count_t>(0, info.frames));
    // Takes the smallest of three bounds, so a false length in a small file claims little memory:
    // 1000 bytes set aside 16000 instants at most.
    onda.amostras.reserve(std::min({dita, maximo, bytes.size() * INSTANTES_POR_BYTE}) *
                          static_cast<size_t>(info.channels));
    while (true) {
        const sf_count_t n = sf_readf_float(arquivo.get(), bloco.data(), BLOCO);
        if (n <= 0) break;
        onda.amostras.insert(onda.amostras.end(), bloco.begin(), bloco.begin() + n * info.channels);
        // Tested after a block is added, so at most 4000 instants are held beyond the limit.
        if (onda.instantes() > maximo) return std::nullopt;
    }
    return onda;
}

std::string codificar_ogg(const Onda& onda, double qualidade) {
    std::string ogg = codificar(onda, SF_FORMAT_OGG | SF_FORMAT_VORBIS, qualidade);
    numerar_paginas(ogg);
    return ogg;
}

std::string codificar_wav(const Onda& onda) { return codificar(onda, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0); }

bool gravar_onda(const Onda& onda, const std::string& arquivo) {
    const std::string bytes = arquivo.ends_with(".wav") ? codificar_wav(onda) : codificar_ogg(onda);
    // Comes before the disk is touched, so a failed encoding leaves the existing file as it was.
    if (bytes.empty()) return false;
    std::error_code erro;
    const std::filesystem::path destino(arquivo), novo(arquivo + ".novo");
    if (destino.has_parent_path()) std::filesystem::create_directories(destino.parent_path(), erro);
    std::ofstream saida(novo, std::ios::binary);
    saida.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    saida.close();
    if (!saida) return false;
    // The old file stays in place until the new one is written and closed. rename resets `erro`,
    // so a folder error from above does not decide the result.
    std::filesystem::rename(novo, destino, erro);
    return !erro;
}
