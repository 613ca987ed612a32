/*
 * Brings pictures from the game package, or from memory, onto the GPU and hands out handles to
 * them. A path is looked up among the finished textures first; only when it is new is the file
 * read, then drawn if it is an SVG or decoded if not, and given a place by `Gpu`. A handle is that
 * shared place together with a rectangle on it, so parts of a picture cost no pixels of their own.
 */
#include "motor/palco/textura.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <map>
#include <string>

#include "motor/arquivos/arquivos.h"
#include "motor/palco/gpu.h"

namespace {

// For either side, in pixels. A larger drawing gives no picture at all.
constexpr int MAIOR_SVG = 4096;

// An SVG picture `altura` pixels high; 0 for its own size.
std::optional<Imagem> desenhar_svg(const std::string& texto, int altura) {
    GError* erro = nullptr;
    RsvgHandle* svg =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(texto.data()), texto.size(), &erro);
    if (!svg) {
        g_clear_error(&erro);
        return {};
    }
    double w = 0, h = 0;
    // There is no size in pixels when the file leaves it out or gives it in percent. Its view box
    // stands in then, and 64 by 64 without one.
    if (!rsvg_handle_get_intrinsic_size_in_pixels(svg, &w, &h) || w <= 0 || h <= 0) {
        gboolean tem_vista = FALSE;
        RsvgRectangle vista{};
        rsvg_handle_get_intrinsic_dimensions(svg, nullptr, nullptr, nullptr, nullptr, &tem_vista, &vista);
        w = tem_vista ? vista.width : 64, h = tem_vista ? vista.height : 64;
    }
    // Only the height is asked for and the width follows: 24 by 16 drawn 32 high becomes 48 by 32.
    const double escala = altura > 0 && h > 0 ? altura / h : 1;
    const int largura = static_cast<int>(std::ceil(w * escala)),
              alto = static_cast<int>(std::ceil(h * escala));
    std::optional<Imagem> imagem;
    if (largura > 0 && alto > 0 && largura <= MAIOR_SVG && alto <= MAIOR_SVG) {
        cairo_surface_t* papel = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, largura, alto);
        cairo_t* c = cairo_create(papel);
        const RsvgRectangle tudo{0, 0, static_cast<double>(largura), static_cast<double>(alto)};
        if (rsvg_handle_render_document(svg, c, &tudo, &erro)) {
            // Cairo may still hold back drawing; the pixels can be read only after this.
            cairo_surface_flush(papel);
            const unsigned char* linhas = cairo_image_surface_get_data(papel);
            const int passo = cairo_image_surface_get_stride(papel);
            imagem.emplace(largura, alto);
            for (int y = 0; y < alto; ++y)
                for (int x = 0; x < largura; ++x) {
                    const unsigned char* p = linhas + y * passo + x * 4;
                    const int a = p[3];
                    // Cairo stores colours already multiplied by the opacity, and `Imagem` gets
                    // them without: 64 at opacity 128 becomes 127. Opacity 0 must not divide.
                    const auto pura = [a](int v) {
                        return static_cast<uint8_t>(a ? std::min(255, v * 255 / a) : 0);
                    };
                    imagem->em(x, y) = {pura(p[2]), pura(p[1]), pura(p[0]), static_cast<uint8_t>(a)};
                }
        }
        g_clear_error(&erro);
        cairo_destroy(c);
        cairo_surface_destroy(papel);
    }
    g_object_unref(svg);
    return imagem;
}

std::optional<Imagem> ler_do_pacote(std::string_view caminho, int altura) {
    const auto bytes = pacote().ler(caminho);
    if (!bytes) return {};
    return caminho.ends_with(".svg") ? desenhar_svg(*bytes, altura) : decodificar_imagem(*bytes);
}

}  // namespace

Textura textura_da_vaga(std::shared_ptr<const Vaga> vaga, Vec2 tamanho) {
    Textura t;
    t.vaga_ = std::move(vaga);
    t.recorte_ = {{}, tamanho};
    return t;
}

// `r` counts from the corner of this part. On the part {32, 0, 32, 32}, {8, 8, 40, 40} becomes
// {40, 8, 24, 24}.
Textura Textura::regiao(Ret r) const {
    Textura t = *this;
    t.recorte_ = r.movido(recorte_.canto()).intersecao(recorte_);
    return t;
}

// The size that counts is that of the whole picture, even when this handle shows a part. Without a
// current `Gpu` nothing is sent, and the answer is still true.
bool Textura::trocar(const Imagem& imagem) const {
    if (!vaga_ || vaga_->w != imagem.largura() || vaga_->h != imagem.altura()) return false;
    if (Gpu* g = Gpu::atual()) g->enviar(*vaga_, imagem);
    return true;
}

Textura nova_textura(const Imagem& imagem, Feitio feitio) {
    if (imagem.vazia()) return {};
    return textura_da_vaga(Gpu::guardar(imagem, feitio),
                           {static_cast<double>(imagem.largura()), static_cast<double>(imagem.altura())});
}

const Textura& textura(std::string_view caminho) { return textura_svg(caminho, 0); }

const Textura& textura_svg(std::string_view caminho, int altura) {
    static const Textura nenhuma;
    if (caminho.empty()) return nenhuma;
    auto& prontas = Gpu::texturas_do_pacote();
    std::string chave(caminho);
    // Each height is a texture of its own, "a.svg|32" beside "a.svg".
    if (altura) chave += "|" + std::to_string(altura);
    if (const auto achada = prontas.find(chave); achada != prontas.end()) return achada->second;
    const auto imagem = ler_do_pacote(caminho, altura);
    return prontas.emplace(std::move(chave), imagem ? nova_textura(*imagem) : Textura()).first->second;
}

// Not remembered: every call reads and decodes the file again.
std::optional<Imagem> imagem_do_pacote(std::string_view caminho) { return ler_do_pacote(caminho, 0); }
