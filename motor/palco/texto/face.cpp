/*
 * Opens type faces with FreeType and HarfBuzz side by side: HarfBuzz turns characters into placed
 * signs, FreeType draws each sign into a small picture. Both read the same bytes and are set to
 * the same weight, so that measures and pictures agree. Opened faces and file bytes are remembered
 * through weak pointers: they are shared while somebody holds them and go with the last holder.
 * Drawing takes one of two paths, outlines that can be slanted, grown and blurred, or stored
 * coloured pictures that are scaled. Caches and shaping buffer have no lock, so calls must not
 * overlap between threads.
 */
#include "motor/palco/texto/face.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MULTIPLE_MASTERS_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>

#include "motor/arquivos/arquivos.h"

namespace {

// One library serves all faces, created at the first call and kept until the program ends.
FT_Library biblioteca() {
    static FT_Library b = [] {
        FT_Library nova = nullptr;
        FT_Init_FreeType(&nova);
        return nova;
    }();
    return b;
}

// Several weights of one file share a single copy of its bytes. A failed read leaves an expired
// entry behind, so the next call tries the file again.
std::shared_ptr<const std::string> ler_bytes(const std::string& arquivo) {
    static std::map<std::string, std::weak_ptr<const std::string>> lidos;
    auto& lido = lidos[arquivo];
    if (auto ja = lido.lock()) return ja;
    auto bytes = arquivo.starts_with('/') ? ler_arquivo(arquivo) : pacote().ler(arquivo);
    if (!bytes) return nullptr;
    auto novo = std::make_shared<const std::string>(std::move(*bytes));
    lido = novo;
    return novo;
}

// Sets the weight within what the face offers. False when it has no weight axis.
bool por_peso(FT_Face ft, hb_font_t* hb, int peso) {
    // FreeType allocates this description when FT_Get_MM_Var succeeds, so from there on the way
    // out must pass FT_Done_MM_Var.
    FT_MM_Var* eixos = nullptr;
    if (!FT_HAS_MULTIPLE_MASTERS(ft) || FT_Get_MM_Var(ft, &eixos) != 0) return false;
    std::vector<FT_Fixed> valores(eixos->num_axis);
    bool achou = false;
    for (FT_UInt i = 0; i < eixos->num_axis; ++i) {
        const FT_Var_Axis& eixo = eixos->axis[i];
        // FreeType takes the values of all axes at once and in order, so the axes other than
        // weight are filled with their defaults.
        valores[i] = eixo.def;
        if (eixo.tag != FT_MAKE_TAG('w', 'g', 'h', 't')) continue;
        achou = true;
        // FreeType counts in 16.16 fixed point, HarfBuzz in plain numbers: weight 600 is 39321600
        // here and 600.0 below. Both get the clamped value; otherwise advances would belong to
        // another weight than the drawn letters.
        valores[i] = std::clamp<FT_Fixed>(FT_Fixed{peso} * 65536, eixo.minimum, eixo.maximum);
        const hb_variation_t v{HB_TAG('w', 'g', 'h', 't'), static_cast<float>(valores[i]) / 65536.f};
        hb_font_set_variations(hb, &v, 1);
    }
    if (achou) FT_Set_Var_Design_Coordinates(ft, eixos->num_axis, valores.data());
    FT_Done_MM_Var(biblioteca(), eixos);
    return achou;
}

// Grows the picture by `margem` on every side.
void alargar(Mancha& m, int margem) {
    // The new points start at zero, so the added border is empty. `topo` grows with the margin
    // because it counts upwards, while `esquerda` shrinks; the old picture thus keeps its place
    // relative to the pen.
    Mancha nova;
    nova.largura = m.largura + 2 * margem;
    nova.altura = m.altura + 2 * margem;
    nova.esquerda = m.esquerda - margem;
    nova.topo = m.topo + margem;
    nova.pontos.resize(static_cast<size_t>(nova.largura) * nova.altura);
    for (int y = 0; y < m.altura; ++y)
        std::memcpy(&nova.pontos[static_cast<size_t>(y + margem) * nova.largura + margem],
                    &m.pontos[static_cast<size_t>(y) * m.largura], static_cast<size_t>(m.largura));
    m = std::move(nova);
}

// One pass of a running mean along a row or a column.
void borrar(const uint8_t* de, uint8_t* para, int quantos, int passo, int raio) {
    // The sum covers i - raio to i + raio, and what lies beyond the ends counts as zero. With raio
    // 1 the row 0 0 255 0 0 becomes 0 85 85 85 0. `de` and `para` must be different memory, since
    // points already passed are read again when they leave the window.
    const int janela = 2 * raio + 1;
    int soma = 0;
    for (int i = 0; i < std::min(raio, quantos); ++i) soma += de[i * passo];
    for (int i = 0; i < quantos; ++i) {
        if (i + raio < quantos) soma += de[(i + raio) * passo];
        if (i - raio - 1 >= 0) soma -= de[(i - raio - 1) * passo];
        para[i * passo] = static_cast<uint8_t>(soma / janela);
    }
}

void borrar(Mancha& m, float desfoque) {
    // Three means in a row come close to a bell curve.
    const int raio = std::max(1, static_cast<int>(std::lround(desfoque / 2)));
    // Each of the three rounds carries ink `raio` points further, so this margin holds all of it.
    // A desfoque of 4 gives raio 2 and a margin of 6.
    alargar(m, 3 * raio);
    std::vector<uint8_t> outra(m.pontos.size());
    for (int vez = 0; vez < 3; ++vez) {
        // Rows go from the picture into `outra` and columns come back from it, so each round ends
        // with the result in `m.pontos`.
        for (int y = 0; y < m.altura; ++y)
            borrar(&m.pontos[static_cast<size_t>(y) * m.largura], &outra[static_cast<size_t>(y) * m.largura],
                   m.largura, 1, raio);
        for (int x = 0; x < m.largura; ++x) borrar(&outra[x], &m.pontos[x], m.altura, m.largura, raio);
    }
}

// Lets the shape grow by `raio` points on every side. The coverage of a point says how far the edge lies
// inside it, so edges stay as smooth as they were.
void engrossar(Mancha& m, float raio) {
    const int margem = static_cast<int>(std::ceil(raio + 0.5f));
    alargar(m, margem);
    // Spreading has to read the picture as it was. Reading from `m.pontos` would let freshly grown
    // points grow again.
    const std::vector<uint8_t> antes = m.pontos;
    for (int dy = -margem; dy <= margem; ++dy) {
        for (int dx = -margem; dx <= margem; ++dx) {
            // What a fully covered point loses or gains on its way to a neighbour at this
            // distance. With raio 1, the point beside it gets 0 and keeps the full 255; the
            // diagonal one gets -105 and ends at 150.
            const auto alcance = static_cast<int16_t>(
                255 * (raio - std::hypot(static_cast<float>(dx), static_cast<float>(dy))));
            // From here on even a full point would arrive with nothing.
            if (alcance <= -255) continue;
            // These bounds keep both x and x + dx inside the picture; the loop over y does the
            // same for rows.
            const int x0 = std::max(0, -dx), x1 = std::min(m.largura, m.largura - dx);
            for (int y = std::max(0, -dy); y < std::min(m.altura, m.altura - dy); ++y) {
                const uint8_t* de = &antes[static_cast<size_t>(y) * m.largura];
                uint8_t* para = &m.pontos[static_cast<size_t>(y + dy) * m.largura + dx];
                for (int x = x0; x < x1; ++x) {
                    // Empty points must stay out of it: near the centre `alcance` is positive and
                    // would turn blank paper into ink. The sum is capped at 255, and the strongest
                    // contribution wins.
                    const int16_t cheio = de[x] == 0 ? int16_t{0} : static_cast<int16_t>(de[x] + alcance);
                    para[x] = static_cast<uint8_t>(std::max<int16_t>(para[x], std::min<int16_t>(cheio, 255)));
                }
            }
        }
    }
}

}  // namespace

// A Face is looked up by file and weight, and made only when nobody holds one. Failures are not
// remembered.
std::shared_ptr<Face> Face::abrir(const std::string& arquivo, int peso) {
    static std::map<std::pair<std::string, int>, std::weak_ptr<Face>> abertas;
    const auto chave = std::make_pair(arquivo, peso);
    if (auto ja = abertas[chave].lock()) return ja;

    auto bytes = ler_bytes(arquivo);
    if (!bytes) return nullptr;
    FT_Face ft = nullptr;
    if (FT_New_Memory_Face(biblioteca(), reinterpret_cast<const FT_Byte*>(bytes->data()),
                           static_cast<FT_Long>(bytes->size()), 0, &ft) != 0)
        return nullptr;

    static uint32_t quantas = 0;
    std::shared_ptr<Face> f(new Face);
    // Numbers start at 1 and are also spent on a Face that is given up below. Stores of drawn
    // letters use them as keys, so a number used twice would bring up letters of another face.
    f->numero_ = ++quantas;
    // Neither FreeType nor HarfBuzz copies the bytes, so the Face has to hold them for as long as
    // `ft_` and `hb_` exist.
    f->bytes_ = bytes;
    f->ft_ = ft;
    hb_blob_t* blob = hb_blob_create(bytes->data(), static_cast<unsigned>(bytes->size()),
                                     HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* hb_face = hb_face_create(blob, 0);
    f->hb_ = hb_font_create(hb_face);
    const int unidades = static_cast<int>(hb_face_get_upem(hb_face));
    // With the scale at units per em, HarfBuzz answers in the face's own units, and `por_unidade_`
    // turns them into shares. In a face of 1000 units an advance of 550 becomes 0.55, which is 8.8
    // at size 16.
    hb_font_set_scale(f->hb_, unidades, unidades);
    // The font keeps its own references to face and blob, so ours can go at once.
    hb_face_destroy(hb_face);
    hb_blob_destroy(blob);
    f->por_unidade_ = 1.f / static_cast<float>(unidades);

    if (peso != 0 && !por_peso(ft, f->hb_, peso)) {
        // Without a weight axis all weights look alike. The fresh Face is dropped for the one of
        // weight 0, and that one is entered under this weight too.
        f = abrir(arquivo, 0);
        abertas[chave] = f;
        return f;
    }
    // Only faces made purely of stored pictures count as coloured. They cannot be set to a free
    // size, so their first stored size is selected once and `desenhar_figura` scales from it.
    f->colorida_ = FT_HAS_COLOR(ft) && !FT_IS_SCALABLE(ft);
    if (f->colorida_) FT_Select_Size(ft, 0);
    hb_font_extents_t medidas;
    if (hb_font_get_h_extents(f->hb_, &medidas)) {
        f->subida_ = static_cast<float>(medidas.ascender) * f->por_unidade_;
        // HarfBuzz gives the descender as a negative number below the base line; `descida_` is
        // positive.
        f->descida_ = static_cast<float>(-medidas.descender) * f->por_unidade_;
    } else {
        f->subida_ = 0.8f, f->descida_ = 0.2f;
    }
    abertas[chave] = f;
    return f;
}

Face::~Face() {
    // Both still read from `bytes_`, which as a member is released only after this body has run.
    if (hb_) hb_font_destroy(hb_);
    if (ft_) FT_Done_Face(ft_);
}

// Index 0 is the face's sign for missing characters.
bool Face::tem(char32_t c) const { return FT_Get_Char_Index(ft_, c) != 0; }

void Face::modelar(const Caractere* inicio, const Caractere* fim, std::vector<Glifo>& saida) const {
    // The buffer is kept from call to call to spare its allocation, hence the clearing before each
    // use.
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    // The byte travels as the cluster value and comes back with each sign, which ties signs to
    // places in the text even when their numbers differ.
    for (const Caractere* c = inicio; c != fim; ++c) hb_buffer_add(buffer, c->codigo, c->byte);
    // The direction is set before the guess, which fills in only what is still unset: script and
    // language.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    // Joined letters would leave a caret no place between them.
    constexpr hb_feature_t SEPARADAS{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    // Coloured faces keep the feature, since they may use it to join a sequence into one picture.
    hb_shape(hb_, buffer, &SEPARADAS, colorida_ ? 0 : 1);

    unsigned quantos = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &quantos);
    const hb_glyph_position_t* lugares = hb_buffer_get_glyph_positions(buffer, &quantos);
    for (unsigned i = 0; i < quantos; ++i) {
        Glifo g;
        g.indice = infos[i].codepoint;
        g.byte = infos[i].cluster;
        g.avanco = static_cast<float>(lugares[i].x_advance) * por_unidade_;
        g.dx = static_cast<float>(lugares[i].x_offset) * por_unidade_;
        g.dy = static_cast<float>(lugares[i].y_offset) * por_unidade_;
        saida.push_back(g);
    }
}

Mancha Face::desenhar(uint32_t glifo, const Talhe& talhe) const {
    return colorida_ ? desenhar_figura(glifo, talhe) : desenhar_forma(glifo, talhe);
}

Mancha Face::desenhar_forma(uint32_t glifo, const Talhe& talhe) const {
    Mancha m;
    // At 72 dots per inch a point is a pixel, and FreeType counts in 64ths. The size stays set in
    // the shared `ft_`, so it is set again for each sign.
    if (FT_Set_Char_Size(ft_, 0, static_cast<FT_F26Dot6>(std::lround(talhe.tamanho * 64)), 72, 72) != 0)
        return m;
    if (FT_Load_Glyph(ft_, glifo, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return m;
    FT_GlyphSlot vaga = ft_->glyph;
    if (vaga->format != FT_GLYPH_FORMAT_OUTLINE) return m;
    if (talhe.inclinacao != 0) {
        // Moves x by the slant times the height: at 0.2, a spot 10 above the base line goes 2 to
        // the right, and the base line itself stays.
        const FT_Matrix inclinar{0x10000, static_cast<FT_Fixed>(talhe.inclinacao * 0x10000), 0, 0x10000};
        FT_Outline_Transform(&vaga->outline, &inclinar);
    }
    FT_Outline_Translate(&vaga->outline, std::lround(talhe.desvio * 64), 0);

    if (FT_Render_Glyph(vaga, FT_RENDER_MODE_NORMAL) != 0 || vaga->bitmap.width == 0) return m;
    const FT_Bitmap& mapa = vaga->bitmap;
    m.largura = static_cast<int>(mapa.width), m.altura = static_cast<int>(mapa.rows);
    m.esquerda = vaga->bitmap_left, m.topo = vaga->bitmap_top;
    m.pontos.resize(static_cast<size_t>(m.largura) * m.altura);
    // Row by row, because `pitch` may be larger than the width.
    for (int y = 0; y < m.altura; ++y)
        std::memcpy(&m.pontos[static_cast<size_t>(y) * m.largura], mapa.buffer + y * mapa.pitch, mapa.width);
    // Growing comes first, so that the blur softens the edge of the grown shape.
    if (talhe.contorno > 0) engrossar(m, talhe.contorno);
    if (talhe.desfoque > 0) borrar(m, talhe.desfoque);
    return m;
}

// Coloured signs are stored as pictures of one size; each point of the result is the mean of what it covers.
Mancha Face::desenhar_figura(uint32_t glifo, const Talhe& talhe) const {
    // Of the Talhe only size and shift count here; slant, outline and blur leave a coloured
    // picture as it is.
    Mancha m;
    if (FT_Load_Glyph(ft_, glifo, FT_LOAD_COLOR) != 0) return m;
    const FT_GlyphSlot vaga = ft_->glyph;
    const FT_Bitmap& mapa = vaga->bitmap;
    if (mapa.pixel_mode != FT_PIXEL_MODE_BGRA || mapa.width == 0 || mapa.rows == 0) return m;
    const float escala = talhe.tamanho / static_cast<float>(std::max<int>(1, ft_->size->metrics.y_ppem));
    const float x0 = static_cast<float>(vaga->bitmap_left) * escala + talhe.desvio;
    const float y0 = static_cast<float>(vaga->bitmap_top) * escala;
    m.colorida = true;
    // Rounded outwards, so that partly covered points at the edges belong to the result. From x0 =
    // 1.3 and a scaled width of 5, `esquerda` is 1 and `largura` 6.
    m.esquerda = static_cast<int>(std::floor(x0));
    m.topo = static_cast<int>(std::ceil(y0));
    m.largura = static_cast<int>(std::ceil(x0 + static_cast<float>(mapa.width) * escala)) - m.esquerda;
    m.altura = m.topo - static_cast<int>(std::floor(y0 - static_cast<float>(mapa.rows) * escala));
    m.pontos.resize(static_cast<size_t>(m.largura) * m.altura * 4);

    // Both are zero or negative: the result begins a little before the picture does. They lead
    // from a point of the result back to the stretch of stored points under it.
    const float recuo_x = static_cast<float>(m.esquerda) - x0, recuo_y = y0 - static_cast<float>(m.topo);
    const int colunas = static_cast<int>(mapa.width), linhas = static_cast<int>(mapa.rows);
    for (int y = 0; y < m.altura; ++y) {
        const float de_y = (static_cast<float>(y) + recuo_y) / escala;
        const float ate_y = (static_cast<float>(y + 1) + recuo_y) / escala;
        for (int x = 0; x < m.largura; ++x) {
            const float de_x = (static_cast<float>(x) + recuo_x) / escala;
            const float ate_x = (static_cast<float>(x + 1) + recuo_x) / escala;
            float soma[4] = {}, area = 0;
            for (int j = static_cast<int>(std::floor(de_y)); static_cast<float>(j) < ate_y; ++j) {
                // Overlap of the stored row with the stretch. A stretch from 0.5 to 2.25 takes
                // 0.5, 1 and 0.25 of three rows.
                const float peso_y =
                    std::min(ate_y, static_cast<float>(j + 1)) - std::max(de_y, static_cast<float>(j));
                for (int i = static_cast<int>(std::floor(de_x)); static_cast<float>(i) < ate_x; ++i) {
                    const float peso = peso_y * (std::min(ate_x, static_cast<float>(i + 1)) -
                                                 std::max(de_x, static_cast<float>(i)));
                    // Area outside the picture counts as well, which makes points at the border
                    // fainter instead of hard.
                    area += peso;
                    if (i < 0 || j < 0 || i >= colunas || j >= linhas) continue;
                    const uint8_t* p = mapa.buffer + j * mapa.pitch + i * 4;
                    for (int k = 0; k < 4; ++k) soma[k] += peso * p[k];
                }
            }
            // Stays fully transparent, and the division by the opacity below is spared a zero.
            if (soma[3] <= 0) continue;
            uint8_t* q = &m.pontos[(static_cast<size_t>(y) * m.largura + x) * 4];
            // FreeType stores blue, green, red with the opacity multiplied in. The order is turned
            // round and the opacity divided out: 0, 0, 128, 128 becomes 255, 0, 0 at opacity 128.
            for (int k = 0; k < 3; ++k)
                q[k] = static_cast<uint8_t>(std::min(255.f, soma[2 - k] * 255.f / soma[3] + 0.5f));
            q[3] = static_cast<uint8_t>(std::min(255.f, soma[3] / area + 0.5f));
        }
    }
    return m;
}
