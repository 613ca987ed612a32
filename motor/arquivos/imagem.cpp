/*
 * Decodes PNG and JPEG bytes into Imagem, encodes it back, and cuts, scales and blends its points.
 * Decoding picks the format by the first bytes, and writing to disk picks it by the name's ending.
 * In between there is one layout, four bytes a point with rows packed without gaps, which libpng
 * fills directly while JPEG rows pass through a three-byte buffer. While decoding, libjpeg reports
 * errors through a callback that jumps back to the decoder's own cleanup. A failed decode gives
 * nullopt, and encoding an empty picture gives an empty string.
 */
#include "motor/arquivos/imagem.h"

#include <png.h>
// jpeglib.h needs stdio before it.
#include <jpeglib.h>
#include <cstdio>

#include <algorithm>
#include <csetjmp>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <span>
#include <unordered_map>

namespace {

// Bounds the memory that a small file can ask for: 16384 by 16384 points of four bytes are 1 GiB.
constexpr int LADO_MAXIMO = 16384;

std::optional<Imagem> decodificar_png(std::string_view bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) return std::nullopt;
    if (png.width > LADO_MAXIMO || png.height > LADO_MAXIMO) {
        png_image_free(&png);
        return std::nullopt;
    }
    // libpng converts what the file holds to this layout, so palettes, greys and missing opacity
    // need no code here. The row stride of 0 below means rows without gaps.
    png.format = PNG_FORMAT_RGBA;
    Imagem imagem(static_cast<int>(png.width), static_cast<int>(png.height));
    if (!png_image_finish_read(&png, nullptr, imagem.dados(), 0, nullptr)) return std::nullopt;
    return imagem;
}

struct ErroJpeg {
    // Must stay the first member: the handler gets a pointer to `base` and casts it to the whole
    // ErroJpeg.
    jpeg_error_mgr base;
    std::jmp_buf volta;
};

std::optional<Imagem> decodificar_jpeg(std::string_view bytes) {
    jpeg_decompress_struct jpeg{};
    ErroJpeg erro{};
    jpeg.err = jpeg_std_error(&erro.base);
    erro.base.error_exit = [](j_common_ptr c) {
        // The library's own handler would end the process, and error_exit must not return to its
        // caller, so this jumps to the setjmp below.
        std::longjmp(reinterpret_cast<ErroJpeg*>(c->err)->volta, 1);
    };
    erro.base.output_message = [](j_common_ptr) {};
    // Both live outside the jump's reach, so that a broken file frees them.
    Imagem imagem;
    std::vector<uint8_t> linha;
    if (setjmp(erro.volta)) {
        jpeg_destroy_decompress(&jpeg);
        return std::nullopt;
    }
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    if (jpeg.image_width > LADO_MAXIMO || jpeg.image_height > LADO_MAXIMO) {
        jpeg_destroy_decompress(&jpeg);
        return std::nullopt;
    }
    // Must be set after the header is read, which chooses a default, and before decompression
    // starts.
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    imagem = Imagem(static_cast<int>(jpeg.output_width), static_cast<int>(jpeg.output_height));
    linha.resize(static_cast<size_t>(jpeg.output_width) * 3);
    while (jpeg.output_scanline < jpeg.output_height) {
        const int y = static_cast<int>(jpeg.output_scanline);
        JSAMPROW fila = linha.data();
        jpeg_read_scanlines(&jpeg, &fila, 1);
        for (int x = 0; x < imagem.largura(); ++x) {
            const uint8_t* p = &linha[static_cast<size_t>(x) * 3];
            imagem.em(x, y) = {p[0], p[1], p[2], 255};
        }
    }
    jpeg_finish_decompress(&jpeg);
    jpeg_destroy_decompress(&jpeg);
    return imagem;
}

// A picture of few colours as indices into them: a quarter smaller, and faster to unpack.
struct Indexada {
    std::vector<Cor8> cores;
    std::vector<uint8_t> pontos;
};
std::optional<Indexada> indexar(const Imagem& imagem) {
    constexpr size_t MAXIMO = 256;
    Indexada i;
    std::unordered_map<uint32_t, uint8_t> indices;
    const size_t pontos = static_cast<size_t>(imagem.largura()) * imagem.altura();
    i.pontos.reserve(pontos);
    for (const Cor8& c : std::span(imagem.dados(), pontos)) {
        // Packs the four bytes into one number, so that a colour can be a map key: {1, 2, 3, 255}
        // gives 0xFF030201.
        const uint32_t chave = c.r | c.g << 8 | c.b << 16 | static_cast<uint32_t>(c.a) << 24;
        const auto [achada, nova] = indices.try_emplace(chave, static_cast<uint8_t>(i.cores.size()));
        // The 257th colour arrives when 256 are stored, and its index has wrapped to 0; giving up
        // here keeps that index from being used.
        if (nova && i.cores.size() == MAXIMO) return std::nullopt;
        if (nova) i.cores.push_back(c);
        i.pontos.push_back(achada->second);
    }
    return i;
}

void por_paleta(png_structp png, png_infop info, const std::vector<Cor8>& cores) {
    std::vector<png_color> paleta;
    std::vector<png_byte> opacidades;
    for (const Cor8& c : cores) {
        paleta.push_back({c.r, c.g, c.b});
        opacidades.push_back(c.a);
    }
    png_set_PLTE(png, info, paleta.data(), static_cast<int>(paleta.size()));
    png_set_tRNS(png, info, opacidades.data(), static_cast<int>(opacidades.size()), nullptr);
}

}  // namespace

// Negative sides become 0. The point count is worked out from the clamped members, so they must
// stay declared before pontos_.
Imagem::Imagem(int largura, int altura, Cor8 fundo)
    : largura_(std::max(0, largura)),
      altura_(std::max(0, altura)),
      pontos_(static_cast<size_t>(largura_) * altura_, fundo) {}

Imagem Imagem::recorte(int x, int y, int largura, int altura) const {
    Imagem parte(largura, altura);
    // ler gives transparent points outside the picture, so a cut that hangs over the edge keeps
    // its full size.
    for (int j = 0; j < parte.altura(); ++j)
        for (int i = 0; i < parte.largura(); ++i) parte.em(i, j) = ler(x + i, y + j);
    return parte;
}

Imagem Imagem::ampliada(int vezes) const {
    // With `vezes` 3, columns 0 to 2 come from 0 and columns 3 to 5 from 1. At 0 or below the
    // result is empty, and the loops with their division do not run.
    Imagem grande(largura_ * vezes, altura_ * vezes);
    for (int y = 0; y < grande.altura(); ++y)
        for (int x = 0; x < grande.largura(); ++x) grande.em(x, y) = em(x / vezes, y / vezes);
    return grande;
}

void Imagem::colar(const Imagem& outra, int x, int y) {
    // Clips to both pictures: at x = -3 the first column taken is 3, which lands on 0.
    for (int j = std::max(0, -y); j < outra.altura() && y + j < altura_; ++j) {
        for (int i = std::max(0, -x); i < outra.largura() && x + i < largura_; ++i) {
            const Cor8 s = outra.em(i, j);
            if (s.a == 0) continue;
            Cor8& d = em(x + i, y + j);
            if (s.a == 255 || d.a == 0) {
                d = s;
                continue;
            }
            // For s.a 128 over an opaque point, a = 128 * 255 + 255 * 127 = 65025, which gives
            // opacity 255. A red of 200 over 100 then becomes (6528000 + 3238500 + 32512) / 65025
            // = 150. Neither opacity is 0 here, so `a` is above 0.
            const int a = s.a * 255 + d.a * (255 - s.a);  // opacity of the result, times 255
            auto mistura = [&](int de, int para) {
                return static_cast<uint8_t>((de * s.a * 255 + para * d.a * (255 - s.a) + a / 2) / a);
            };
            d = {mistura(s.r, d.r), mistura(s.g, d.g), mistura(s.b, d.b),
                 static_cast<uint8_t>((a + 127) / 255)};
        }
    }
}

std::optional<Imagem> decodificar_imagem(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG")) return decodificar_png(bytes);
    if (bytes.starts_with("\xff\xd8")) return decodificar_jpeg(bytes);
    return std::nullopt;
}

std::string codificar_png(const Imagem& imagem) {
    std::string saida;
    if (imagem.vazia()) return saida;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_write_fn(
        png, &saida,
        [](png_structp p, png_bytep dados, png_size_t n) {
            static_cast<std::string*>(png_get_io_ptr(p))->append(reinterpret_cast<char*>(dados), n);
        },
        nullptr);
    png_set_compression_level(png, 6);
    // Comes before the header is set, since the number of colours decides the PNG colour type.
    const auto indexada = indexar(imagem);
    png_set_IHDR(png, info, imagem.largura(), imagem.altura(), 8,
                 indexada ? PNG_COLOR_TYPE_PALETTE : PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    if (indexada) por_paleta(png, info, indexada->cores);
    // Pixel art packs best unfiltered, and much faster.
    png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_FILTER_NONE);
    png_write_info(png, info);
    for (int y = 0; y < imagem.altura(); ++y) {
        const size_t inicio = static_cast<size_t>(y) * imagem.largura();
        png_write_row(png, indexada ? &indexada->pontos[inicio]
                                    : reinterpret_cast<png_const_bytep>(imagem.dados() + inicio));
    }
    png_write_end(png, nullptr);
    png_destroy_write_struct(&png, &info);
    return saida;
}

std::string codificar_jpeg(const Imagem& imagem, int qualidade) {
    if (imagem.vazia()) return {};
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr erro{};
    jpeg.err = jpeg_std_error(&erro);
    jpeg_create_compress(&jpeg);
    unsigned char* memoria = nullptr;
    unsigned long tamanho = 0;
    jpeg_mem_dest(&jpeg, &memoria, &tamanho);
    jpeg.image_width = imagem.largura();
    jpeg.image_height = imagem.altura();
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    // Needs the colour space set above, and resets quality and sampling, so those two are set
    // after it.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, qualidade, TRUE);
    // Full colour resolution: pixel art has hard edges between colours.
    jpeg.comp_info[0].h_samp_factor = jpeg.comp_info[0].v_samp_factor = 1;
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<uint8_t> linha(static_cast<size_t>(imagem.largura()) * 3);
    for (int y = 0; y < imagem.altura(); ++y) {
        for (int x = 0; x < imagem.largura(); ++x) {
            const Cor8 c = imagem.em(x, y);
            // Opacity is dropped, as JPEG has none: transparent points show the colour they hold.
            linha[x * 3] = c.r, linha[x * 3 + 1] = c.g, linha[x * 3 + 2] = c.b;
        }
        JSAMPROW fila = linha.data();
        jpeg_write_scanlines(&jpeg, &fila, 1);
    }
    jpeg_finish_compress(&jpeg);
    // The library allocates this buffer and leaves it to the caller to free. Its address and
    // length are final only after the finish call.
    std::string saida(reinterpret_cast<char*>(memoria), tamanho);
    jpeg_destroy_compress(&jpeg);
    std::free(memoria);
    return saida;
}

std::optional<Imagem> ler_imagem(const std::string& arquivo) {
    std::ifstream f(arquivo, std::ios::binary);
    if (!f) return std::nullopt;
    const std::string bytes{std::istreambuf_iterator<char>(f), {}};
    return decodificar_imagem(bytes);
}

bool gravar_imagem(const Imagem& imagem, const std::string& arquivo) {
    const std::filesystem::path caminho(arquivo);
    std::error_code ignorado;
    if (caminho.has_parent_path()) std::filesystem::create_directories(caminho.parent_path(), ignorado);
    std::ofstream f(caminho, std::ios::binary);
    const std::string bytes = caminho.extension() == ".jpg" ? codificar_jpeg(imagem) : codificar_png(imagem);
    f.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // An empty picture counts as a failure, as its encoding is empty.
    return f.good() && !bytes.empty();
}
