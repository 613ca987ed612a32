/*
 * Draws everything through OpenGL: it keeps pictures in texture pages, compiles materials to
 * programs and plays batches of commands into a target. Small pictures share the layers of one
 * atlas, while larger, repeated and data pictures get pages of their own. A LoteDaGpu gathers
 * vertices, indices and Comandos, and Gpu::desenhar uploads them in one go and runs the commands
 * in order, switching program, page and vertex array only where they change. The global gpu_atual
 * is null without a window, so pictures and meshes can be made without one and then carry only
 * their sizes. Colours are kept with their opacity multiplied in, from upload to blending.
 */
#include "motor/palco/gpu.h"

#include <cstdio>
#include <cstring>
#include <string_view>

#include "motor/palco/material_interno.h"
#include "motor/palco/palco.h"

namespace {

constexpr int LADO_DO_ATLAS = 2048;
// Layers that the atlas gets when it first grows.
constexpr int CAMADAS_DE_UM_JOGO = 6;
constexpr int MAIOR_NO_ATLAS = 1024;         // larger pictures get a page of their own
// Makes 65536 vertices and 98304 indices. The indices are the same for each mesh, so one buffer
// serves them all.
constexpr uint32_t QUADROS_PRONTOS = 16384;  // rectangles that one static drawing may have

// Set by the constructor and cleared at the end of the destructor. Destructors of pages, slots and
// programs look at it before they touch OpenGL.
Gpu* gpu_atual = nullptr;
// Tells the objects of this window from those of an earlier one, whose names may now belong to
// something else.
int janelas_abertas = 0;  // so far

// Places a corner in pixels of the target and then between -1 and 1: x = 600 on a target 800 wide
// gives 0.5. Colours are stored as an eighth of their value, so that tints above 1 fit into
// normalised 16-bit numbers; the factor 8 brings them back. From the pixel, two further transforms
// find the place in the Visual and in the world for materials that want it.
constexpr std::string_view VERTICES = R"(
layout(location = 0) in vec2 a_pos;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_cor;
layout(location = 3) in vec2 a_modo;
uniform vec4 u_tela;      // size of the target; 1 or -1 when its rows run upwards or downwards
uniform vec4 u_eixos;
uniform vec2 u_origem;
uniform vec4 u_tinta;
uniform vec4 u_local_eixos;
uniform vec2 u_local_origem;
uniform vec4 u_mundo_eixos;
uniform vec2 u_mundo_origem;
out vec2 v_uv;
out vec4 v_cor;
out vec2 v_px;
out vec2 v_ponto;
out vec2 v_mundo;
flat out vec2 v_modo;
void main() {
    vec2 p = u_eixos.xy * a_pos.x + u_eixos.zw * a_pos.y + u_origem;
    vec2 n = p / u_tela.xy * 2.0 - 1.0;
    gl_Position = vec4(n.x, n.y * u_tela.z, 0.0, 1.0);
    v_uv = a_uv;
    v_cor = a_cor * 8.0 * u_tinta;
    v_px = p;
    v_ponto = u_local_eixos.xy * p.x + u_local_eixos.zw * p.y + u_local_origem;
    v_mundo = u_mundo_eixos.xy * p.x + u_mundo_eixos.zw * p.y + u_mundo_origem;
    v_modo = a_modo;
}
)";

// What a material may use: `imagem()`, the picture's colour here with its opacity multiplied in;
// `figura(uv)`, the same elsewhere on its page; `lugar`, 0 to 1 across the picture; `ponto`, in the Visual's
// own space; `v_mundo`, in the world; `tingir`, which adds the tint.
constexpr std::string_view PONTOS = R"(
in vec2 v_uv;
in vec4 v_cor;
in vec2 v_px;
in vec2 v_ponto;
in vec2 v_mundo;
flat in vec2 v_modo;
uniform sampler2DArray u_pagina;
uniform vec4 u_tela;
uniform vec4 u_regiao;
uniform float u_tempo;
out vec4 saida;
#define ponto v_ponto
#define lugar ((v_uv - u_regiao.xy) / u_regiao.zw)
float modo() { return v_modo.y > 3.5 ? v_modo.y - 4.0 : v_modo.y; }
vec4 figura(vec2 uv) {
    if (modo() < 1.5) {
        vec2 lados = vec2(textureSize(u_pagina, 0).xy);
        uv = (floor(uv * lados) + 0.5) / lados;
    } else if (modo() > 2.5) {
        vec2 lados = vec2(textureSize(u_pagina, 0).xy), p = uv * lados, beira = floor(p + 0.5);
        uv = (beira + clamp((p - beira) / max(fwidth(p), 1e-4), -0.5, 0.5)) / lados;
    }
    return textureLod(u_pagina, vec3(uv, v_modo.x), 0.0);
}
vec4 imagem() { return modo() < 0.5 ? vec4(1.0) : figura(v_uv); }
vec4 tingir(vec4 c) { return c * vec4(v_cor.rgb * v_cor.a, v_cor.a); }
)";
// Added only for materials that call atras(). The copy of a window has its rows upside down, hence
// the turn of y when u_tela.z is negative.
constexpr std::string_view TELA = R"(
uniform sampler2DArray u_atras;
vec4 atras() {
    vec2 uv = v_px / u_tela.xy;
    return texture(u_atras, vec3(uv.x, u_tela.z < 0.0 ? 1.0 - uv.y : uv.y, 0.0));
}
)";
// Ends each fragment program around the material's own function. A mode of 4 or more writes
// opacity 0, and with the blending of desenhar the colour is then added to what lies beneath and
// covers nothing. Mode 5 thus reads its picture as mode 1 does, but shines.
constexpr std::string_view FIM = R"(
void main() {
    vec4 c = material();
    saida = v_modo.y > 3.5 ? vec4(c.rgb, 0.0) : c;
}
)";
// The plain material, also used for names that have no recipe.
constexpr std::string_view COMUM = "vec4 material() { return tingir(imagem()); }\n";

GLuint compilar_parte(GLenum tipo, const std::string& fonte, const std::string& nome) {
    const GLuint s = glCreateShader(tipo);
    const char* texto = fonte.c_str();
    glShaderSource(s, 1, &texto, nullptr);
    glCompileShader(s);
    GLint certo = 0;
    glGetShaderiv(s, GL_COMPILE_STATUS, &certo);
    // The broken shader is returned all the same: linking then fails, and compilar answers with
    // null.
    if (!certo) {
        char erro[2048] = "";
        glGetShaderInfoLog(s, sizeof erro, nullptr, erro);
        std::fprintf(stderr, "[palco] material %s: %s\n", nome.c_str(), erro);
    }
    return s;
}

// The two axes travel together in one vec4, x first, as the vertex program takes them apart.
void por_transforma(GLint eixos, GLint origem, const Transforma& t) {
    glUniform4f(eixos, static_cast<float>(t.x.x), static_cast<float>(t.x.y), static_cast<float>(t.y.x),
                static_cast<float>(t.y.y));
    glUniform2f(origem, static_cast<float>(t.o.x), static_cast<float>(t.o.y));
}

// The vertex array and the vertex buffer must be bound before: OpenGL notes both in the array.
// Colours arrive as 0 to 1, while layer and mode are bytes that keep their whole numbers.
void ligar_atributos() {
    const auto em = [](size_t n) { return reinterpret_cast<const void*>(n); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertice), em(offsetof(Vertice, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertice), em(offsetof(Vertice, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertice), em(offsetof(Vertice, cor)));
    glVertexAttribPointer(3, 2, GL_UNSIGNED_BYTE, GL_FALSE, sizeof(Vertice), em(offsetof(Vertice, camada)));
    for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
}

std::shared_ptr<Pagina> nova_pagina(int largura, int altura, int camadas, bool repetida) {
    auto p = std::make_shared<Pagina>();
    p->largura = largura, p->altura = altura, p->camadas = camadas;
    glGenTextures(1, &p->textura);
    glBindTexture(GL_TEXTURE_2D_ARRAY, p->textura);
    // Only reserves the room; the contents are undefined until somebody writes them. The new page
    // stays bound, and callers that copy into it at once rely on that.
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, largura, altura, camadas, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 nullptr);
    // There is a single level, and OpenGL's default filter expects mipmaps, without which the page
    // could not be sampled.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    const GLint borda = repetida ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, borda);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, borda);
    return p;
}

uint8_t vezes(uint8_t a, uint8_t b) {
    // a * b / 255, rounded, without a division: for 200 and 128, n is 25728 and the result 100.
    const unsigned n = a * b + 128u;
    return static_cast<uint8_t>((n + (n >> 8)) >> 8);
}

}  // namespace

Comando& LoteDaGpu::abrir(const std::shared_ptr<Pagina>& pagina, const Material& material) {
    if (!comandos.empty()) {
        Comando& c = comandos.back();
        const bool mesma = !pagina || !c.pagina || c.pagina == pagina;
        // Joins the last command when one draw call can do both. A material that uses `lugar`
        // needs a region of its own, which is one uniform for the whole command; meshes bring
        // their own vertices.
        if (!c.malha && c.material == material && mesma && !(material && material.usa_lugar())) {
            // A command without a picture so far takes the page of the first one that joins it.
            if (pagina && !c.pagina) c.pagina = pagina;
            return c;
        }
    }
    Comando& c = comandos.emplace_back();
    // The indices pushed from now on belong to this command. The reference holds until the next
    // command is added.
    c.indice = static_cast<uint32_t>(indices.size());
    c.pagina = pagina;
    c.material = material;
    return c;
}

int NaGpu::vez() { return janelas_abertas; }
// False after the window has closed or another has opened; then the names must not be deleted.
bool NaGpu::da_janela() const { return gpu_atual && vez_ == janelas_abertas; }

Pagina::~Pagina() {
    if (da_janela()) glDeleteTextures(1, &textura);
}

Vaga::~Vaga() {
    // Only places in the atlas are given back. A page of its own goes with its last holder.
    if (gpu_atual && pagina && pagina->atlas) gpu_atual->devolver(*this);
}

Malha::~Malha() {
    if (!da_janela() || !vao) return;
    // The index buffer stays: it belongs to the Gpu and serves the other meshes.
    glDeleteVertexArrays(1, &vao);
    glDeleteBuffers(1, &vertices);
}

void Malha::encher(const std::vector<Vertice>& pontos) {
    // Four points make a rectangle, and a loose rest is dropped: 10 points give 2. What exceeds
    // the shared index buffer is not drawn.
    quadros = std::min(static_cast<uint32_t>(pontos.size() / 4), QUADROS_PRONTOS);
    if (!gpu_atual) return;
    if (!vao) {
        glGenVertexArrays(1, &vao);
        glGenBuffers(1, &vertices);
        glBindVertexArray(vao);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        // The vertex array remembers this binding, so drawing the mesh needs no index buffer of
        // its own.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gpu_atual->quadros_);
        ligar_atributos();
    }
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quadros * 4 * sizeof(Vertice)), pontos.data(),
                 GL_STATIC_DRAW);
}

AlvoDaGpu::~AlvoDaGpu() {
    // Frame 0 is the window itself and not ours to delete.
    if (da_janela() && quadro) glDeleteFramebuffers(1, &quadro);
}

Programa::~Programa() {
    if (gpu_atual) glDeleteProgram(id);
}

Gpu* Gpu::atual() { return gpu_atual; }

std::map<std::string, Textura, std::less<>>& Gpu::texturas_do_pacote() {
    // Without a window the callers still get a map that they may fill; it is not the one that a
    // later window uses.
    static std::map<std::string, Textura, std::less<>> sem_janela;
    return gpu_atual ? gpu_atual->texturas_ : sem_janela;
}

Gpu::Gpu(bool es) : es_(es) {
    // These two lines come first: the pages made below count as this window's only once the number
    // has gone up. An OpenGL context must already be current.
    gpu_atual = this;
    ++janelas_abertas;
    GLint maximo = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maximo);
    maximo_ = maximo;
    atlas_ = nova_pagina(LADO_DO_ATLAS, LADO_DO_ATLAS, 1, false);
    atlas_->atlas = true;
    // One record for each layer of the atlas; crescer_atlas keeps the two numbers equal.
    andares_.resize(1);

    glGenVertexArrays(1, &vao_);
    glGenBuffers(1, &vertices_);
    glGenBuffers(1, &indices_);
    glGenBuffers(1, &quadros_);
    glBindVertexArray(vao_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    ligar_atributos();

    std::vector<uint32_t> i;
    i.reserve(QUADROS_PRONTOS * 6);
    // Two triangles for each four corners: the second rectangle gets 4, 5, 6 and 4, 6, 7.
    for (uint32_t q = 0; q < QUADROS_PRONTOS * 4; q += 4)
        i.insert(i.end(), {q, q + 1, q + 2, q, q + 2, q + 3});
    // Let go first, or vao_ would take quadros_ for its index buffer in place of indices_.
    glBindVertexArray(0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadros_);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(i.size() * 4), i.data(), GL_STATIC_DRAW);

    // Under the empty name lies the fallback that desenhar takes when a material has no working
    // program.
    programas_.emplace("", compilar("", std::string(COMUM)));
}

Gpu::~Gpu() {
    // The order matters. Textures that die here give their places back through gpu_atual and
    // atlas_, and pages and programs are deleted only while gpu_atual is set, so it becomes null
    // last.
    texturas_.clear();
    tela_ = nullptr;
    programas_.clear();
    atlas_ = nullptr;
    const GLuint b[] = {vertices_, indices_, quadros_};
    glDeleteBuffers(3, b);
    glDeleteVertexArrays(1, &vao_);
    gpu_atual = nullptr;
}

// --- pictures ---

std::shared_ptr<const Vaga> Gpu::guardar(const Imagem& imagem, Feitio feitio) {
    auto v = std::make_shared<Vaga>();
    v->w = imagem.largura(), v->h = imagem.altura(), v->feitio = feitio;
    Gpu* g = gpu_atual;
    // Without a window or without pixels the slot knows its size but has no page.
    if (!g || imagem.vazia()) return v;
    const bool cabe = v->w <= MAIOR_NO_ATLAS && v->h <= MAIOR_NO_ATLAS;
    // Evaluated from left to right: achar_lugar runs only for common pictures that are small
    // enough, and on success it has already filled in the slot.
    if (feitio != Feitio::Comum || !cabe || !g->achar_lugar(*v)) {
        if (v->w > g->maximo_ || v->h > g->maximo_) {
            std::fprintf(stderr, "[palco] picture of %d x %d is too large for this GPU\n", v->w, v->h);
            return v;
        }
        v->pagina = nova_pagina(v->w, v->h, 1, feitio == Feitio::Repetida);
    }
    g->enviar(*v, imagem);
    return v;
}

void Gpu::enviar(const Vaga& v, const Imagem& imagem) {
    if (!v.pagina) return;
    const bool com_borda = v.pagina->atlas;
    // In the atlas a border of one pixel surrounds the picture, so 16 x 16 uploads 18 x 18. Pages
    // of their own need none.
    const int m = com_borda ? 1 : 0, w = v.w + 2 * m, h = v.h + 2 * m;
    // The outermost pixels once more around the picture: a smoothed one takes nothing from its neighbours.
    std::vector<Cor8> pontos(static_cast<size_t>(w) * h);
    for (int y = 0; y < h; ++y) {
        // Clamping makes the row above the picture a copy of the first one, and the row below a
        // copy of the last.
        const Cor8* de = &imagem.em(0, std::clamp(y - m, 0, v.h - 1));
        Cor8* para = &pontos[static_cast<size_t>(y) * w];
        // Data keeps its numbers as they are. Colours are multiplied by their opacity here,
        // because the blending in desenhar expects it.
        if (v.feitio == Feitio::Dados)
            std::copy(de, de + v.w, para + m);
        else
            for (int x = 0; x < v.w; ++x) {
                const Cor8 c = de[x];
                para[x + m] = c.a == 255 ? c : Cor8{vezes(c.r, c.a), vezes(c.g, c.a), vezes(c.b, c.a), c.a};
            }
        if (m) para[0] = para[1], para[w - 1] = para[w - 2];
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, v.pagina->textura);
    // x and y of a slot point at the picture, not at its border, so the upload starts one pixel
    // before.
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, v.x - m, v.y - m, v.camada, w, h, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                    pontos.data());
}

Textura Gpu::com_pagina_propria(const Textura& t) {
    const Vaga* de = t.vaga();
    // Repetition wraps around a whole page, so a part of the atlas cannot repeat. What already has
    // its own page, or none, comes back unchanged.
    if (!gpu_atual || !de || !de->pagina || !de->pagina->atlas) return t;
    auto v = std::make_shared<Vaga>();
    v->w = static_cast<int>(t.largura()), v->h = static_cast<int>(t.altura());
    // Leaves the new page bound, which is where the copy below lands.
    v->pagina = nova_pagina(v->w, v->h, 1, true);
    GLuint quadro = 0;
    GLint antes = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &antes);
    glGenFramebuffers(1, &quadro);
    glBindFramebuffer(GL_FRAMEBUFFER, quadro);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, de->pagina->textura, 0, de->camada);
    // The clip of the texture counts from its slot, the slot from the layer, hence the sum. The
    // pixels are already multiplied by their opacity and stay as they are.
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, 0, de->x + static_cast<int>(t.recorte().x),
                        de->y + static_cast<int>(t.recorte().y), v->w, v->h);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(antes));
    glDeleteFramebuffers(1, &quadro);
    return textura_da_vaga(std::move(v), t.tamanho());
}

Textura Gpu::do_alvo(const AlvoDaGpu& alvo) {
    auto v = std::make_shared<Vaga>();
    // Shares the target's page without a copy: the texture shows what is drawn there later and
    // keeps the page alive.
    v->pagina = alvo.pagina, v->w = alvo.largura, v->h = alvo.altura;
    return textura_da_vaga(std::move(v),
                           {static_cast<double>(alvo.largura), static_cast<double>(alvo.altura)});
}

// Shelves: pictures of about the same height side by side.
bool Gpu::achar_lugar(Vaga& v) {
    const int w = v.w + 2, h = v.h + 2;
    // Rounded up to steps of 8, so that similar heights meet on one shelf: a picture 33 high needs
    // 35 with its border and makes a shelf of 40.
    const int alta = (h + 7) / 8 * 8;
    const auto por = [&](size_t andar, Prateleira& p, int x) {
        // The place itself starts inside the border, one pixel right and down; devolver reckons
        // back with the same numbers.
        v.pagina = atlas_, v.camada = static_cast<int>(andar), v.x = x + 1, v.y = p.y + 1;
        ++andares_[andar].ocupadas;
        return true;
    };
    for (size_t a = 0; a < andares_.size(); ++a)
        for (auto& p : andares_[a].prateleiras) {
            // Too low, or so high that much of it would lie empty. With alta at 40, shelves up to
            // 50 are taken.
            if (p.altura < h || p.altura > alta + alta / 4) continue;
            for (size_t i = 0; i < p.livres.size(); ++i) {
                // A copy, because the entry is erased or overwritten before x is used.
                auto [x, largura] = p.livres[i];
                if (largura < w) continue;
                // A rest of less than 4 pixels goes with the place. A gap of 30 for a width of 18
                // leaves one of 12, starting 18 further right.
                if (largura - w < 4)
                    p.livres.erase(p.livres.begin() + static_cast<long>(i));
                else
                    p.livres[i] = {x + w, largura - w};
                return por(a, p, x);
            }
            // No gap fits, so the picture goes to the shelf's open end: the exchange hands out the
            // old end and moves it on by w.
            if (p.x + w <= LADO_DO_ATLAS) return por(a, p, std::exchange(p.x, p.x + w));
        }
    for (;;) {
        for (size_t a = 0; a < andares_.size(); ++a) {
            Andar& andar = andares_[a];
            // Shelves are stacked downwards, and altura is where the next one would begin.
            if (andar.altura + alta > LADO_DO_ATLAS) continue;
            auto& p = andar.prateleiras.emplace_back(Prateleira{andar.altura, alta, 0, {}});
            andar.altura += alta;
            return por(a, p, std::exchange(p.x, w));
        }
        // The layer travels in one byte of the vertex, so 256 is the end. guardar then gives the
        // picture a page of its own.
        if (andares_.size() >= 256) return false;
        // The next round finds an empty layer. The highest shelf, 1032 for a picture of 1024, fits
        // there.
        crescer_atlas();
    }
}

void Gpu::crescer_atlas() {
    // This stops a frame. So the first time, while a game is loading, it makes room for hours; later by half:
    // a layer is 16 MB.
    const int antes = atlas_->camadas;
    // From 1 layer to 6, then to 9, 13 and so on, up to 256.
    const int depois = std::min(256, std::max(CAMADAS_DE_UM_JOGO, antes + antes / 2));
    auto nova = nova_pagina(LADO_DO_ATLAS, LADO_DO_ATLAS, depois, false);
    GLuint quadro = 0;
    GLint de_antes = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &de_antes);
    glGenFramebuffers(1, &quadro);
    glBindFramebuffer(GL_FRAMEBUFFER, quadro);
    for (int i = 0; i < antes; ++i) {
        // The old layer is read through the frame and copied into nova, which is still bound.
        // Layer numbers and places stay the same, so the slots given out remain valid.
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, atlas_->textura, 0, i);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, i, 0, 0, LADO_DO_ATLAS, LADO_DO_ATLAS);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(de_antes));
    glDeleteFramebuffers(1, &quadro);
    // Everybody holds the old page object: it takes over the new texture.
    std::swap(atlas_->textura, nova->textura);
    // nova now owns the old texture and deletes it at the end of this function.
    atlas_->camadas = depois;
    andares_.resize(static_cast<size_t>(depois));
}

void Gpu::devolver(const Vaga& v) {
    if (v.pagina != atlas_) return;  // of an earlier window
    Andar& andar = andares_[static_cast<size_t>(v.camada)];
    // When the last picture leaves a layer, its shelves are dropped as a whole, and narrow gaps
    // become one free area again.
    if (--andar.ocupadas == 0) {
        andar = {};
        return;
    }
    for (auto& p : andar.prateleiras)
        if (p.y == v.y - 1) {
            // The whole place with its border, the reverse of what achar_lugar handed out.
            // Neighbouring gaps are not joined.
            p.livres.emplace_back(v.x - 1, v.w + 2);
            return;
        }
}

// --- materials ---

std::unique_ptr<Programa> Gpu::compilar(const std::string& nome, const std::string& fonte) {
    const std::string versao = es_ ? "#version 300 es\nprecision highp float;\nprecision highp "
                                     "int;\nprecision highp sampler2DArray;\n"
                                   : "#version 330 core\n";
    auto p = std::make_unique<Programa>();
    // Decided by the text of the material. It adds the function atras() to the program and makes
    // desenhar copy the target before each use.
    p->usa_tela = fonte.find("atras()") != std::string::npos;
    const GLuint v = compilar_parte(GL_VERTEX_SHADER, versao + std::string(VERTICES), nome);
    // The version line must stand first; the material's source comes after the helpers that it
    // calls and before the main that calls it.
    const GLuint f = compilar_parte(
        GL_FRAGMENT_SHADER,
        versao + std::string(PONTOS) + (p->usa_tela ? std::string(TELA) : "") + fonte + std::string(FIM),
        nome);
    p->id = glCreateProgram();
    glAttachShader(p->id, v);
    glAttachShader(p->id, f);
    glLinkProgram(p->id);
    // OpenGL only marks them: they live on until the program that they are attached to goes.
    glDeleteShader(v);
    glDeleteShader(f);
    GLint certo = 0;
    glGetProgramiv(p->id, GL_LINK_STATUS, &certo);
    // Returns before glUseProgram, so a failed material leaves the program in use untouched, and
    // desenhar's note of it stays true.
    if (!certo) return nullptr;

    glUseProgram(p->id);
    // Uniforms that the compiler dropped give -1. OpenGL ignores writes to that, and aplicar skips
    // them.
    const auto lugar = [&](const char* n) { return glGetUniformLocation(p->id, n); };
    p->tela = lugar("u_tela"), p->eixos = lugar("u_eixos"), p->origem = lugar("u_origem");
    p->tinta = lugar("u_tinta"), p->regiao = lugar("u_regiao"), p->tempo = lugar("u_tempo");
    p->local_eixos = lugar("u_local_eixos"), p->local_origem = lugar("u_local_origem");
    p->mundo_eixos = lugar("u_mundo_eixos"), p->mundo_origem = lugar("u_mundo_origem");
    // Unit 0 holds the picture's page, 1 the copy of the target, and the material's own textures
    // count on from 2.
    glUniform1i(lugar("u_pagina"), 0);
    glUniform1i(lugar("u_atras"), 1);
    GLint quantos = 0;
    glGetProgramiv(p->id, GL_ACTIVE_UNIFORMS, &quantos);
    int unidade = 2;
    for (GLint i = 0; i < quantos; ++i) {
        char n[96] = "";
        GLint tamanho = 0;
        GLenum tipo = 0;
        glGetActiveUniform(p->id, static_cast<GLuint>(i), sizeof n, nullptr, &tamanho, &tipo, n);
        std::string_view curto = n;
        // Names with this prefix are set by the engine; the others are the material's parameters.
        if (curto.starts_with("u_")) continue;
        // OpenGL reports an array as "nome[0]", while materials set it as "nome".
        curto = curto.substr(0, curto.find('['));
        Programa::Parametro parametro{glGetUniformLocation(p->id, n), tipo, tamanho, 0};
        if (tipo == GL_SAMPLER_2D_ARRAY) {
            parametro.unidade = unidade++;
            glUniform1i(parametro.lugar, parametro.unidade);
        }
        p->parametros.emplace(curto, parametro);
    }
    return p;
}

const Programa* Gpu::programa(std::string_view nome) {
    const auto achado = programas_.find(nome);
    if (achado != programas_.end()) return achado->second.get();
    const auto* receita = receita_de_material(nome);
    auto p = compilar(std::string(nome), receita ? std::string(receita->fonte) : std::string(COMUM));
    // A null is stored as well, so a material that does not compile is tried and reported once and
    // not in each frame.
    return programas_.emplace(nome, std::move(p)).first->second.get();
}

// --- drawing ---

std::shared_ptr<AlvoDaGpu> Gpu::novo_alvo(int largura, int altura) {
    auto a = std::make_shared<AlvoDaGpu>();
    // Neither empty nor larger than the GPU can hold, so the target may differ from the size asked
    // for.
    a->largura = std::clamp(largura, 1, maximo_), a->altura = std::clamp(altura, 1, maximo_);
    a->pagina = nova_pagina(a->largura, a->altura, 1, false);
    glGenFramebuffers(1, &a->quadro);
    // The new frame stays bound; desenhar and ler bind the one that they need.
    glBindFramebuffer(GL_FRAMEBUFFER, a->quadro);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, a->pagina->textura, 0, 0);
    return a;
}

void Gpu::copiar_tela(const AlvoDaGpu& alvo) {
    // One copy is kept and made anew only when the size of the target changes.
    if (!tela_ || tela_->largura != alvo.largura || tela_->altura != alvo.altura)
        tela_ = nova_pagina(alvo.largura, alvo.altura, 1, false);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D_ARRAY, tela_->textura);
    // A program may not read the texture that it is drawing into, so it reads this copy. The
    // source is the bound frame, which desenhar has set.
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, 0, 0, 0, alvo.largura, alvo.altura);
    glActiveTexture(GL_TEXTURE0);
}

void Gpu::desenhar(LoteDaGpu& lote, const AlvoDaGpu& alvo, std::optional<Cor> fundo) {
    // Sets all the state that it relies on, because others may have changed it. The scissor must
    // be off before the clear, which would otherwise obey it.
    glBindFramebuffer(GL_FRAMEBUFFER, alvo.quadro);
    glViewport(0, 0, alvo.largura, alvo.altura);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Fits colours with their opacity multiplied in; the background below is multiplied for the
    // same reason.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (fundo) {
        glClearColor(fundo->r * fundo->a, fundo->g * fundo->a, fundo->b * fundo->a, fundo->a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glBindVertexArray(vao_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(lote.vertices.size() * sizeof(Vertice)),
                 lote.vertices.data(), GL_STREAM_DRAW);
    // Goes into indices_, which the vertex array bound above remembers.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(lote.indices.size() * 4),
                 lote.indices.data(), GL_STREAM_DRAW);

    // What is bound right now, so that equal neighbours cost no switch.
    const Programa* antes = nullptr;
    GLuint ligado = vao_, textura = 0;
    glActiveTexture(GL_TEXTURE0);
    for (const Comando& c : lote.comandos) {
        if (!c.malha && !c.quantos) continue;
        const Programa* p = c.material ? programa(c.material.nome()) : nullptr;
        // A material that failed to compile draws as the plain one.
        if (!p) p = programas_.at("").get();
        if (p != antes) {
            glUseProgram(p->id);
            // Frame 0 is the window, whose rows OpenGL counts from below; targets of our own keep
            // the first row at 0.
            glUniform4f(p->tela, static_cast<float>(alvo.largura), static_cast<float>(alvo.altura),
                        alvo.quadro ? 1 : -1, 0);
        }
        // Uniforms live in the program, so a new one needs them. A mesh brings its own, and after
        // a mesh they must be set back. Batch commands in a row are not checked: without a mesh
        // they must all carry the same t and tinta.
        if (p != antes || c.malha || ligado != vao_) {
            por_transforma(p->eixos, p->origem, c.t);
            glUniform4f(p->tinta, c.tinta.r, c.tinta.g, c.tinta.b, c.tinta.a);
        }
        antes = p;
        // For each such command anew, so that it also sees what the commands before it have drawn.
        if (p->usa_tela) copiar_tela(alvo);
        if (c.material) aplicar(c, *p);
        if (c.pagina && c.pagina->textura != textura) {
            textura = c.pagina->textura;
            glBindTexture(GL_TEXTURE_2D_ARRAY, textura);
        }
        const GLuint vao = c.malha ? c.malha->vao : vao_;
        if (vao != ligado) glBindVertexArray(ligado = vao);
        if (c.malha) {
            const Ret todo(0, 0, alvo.largura, alvo.altura);
            // Only meshes are cut here, since their vertices are fixed.
            const Ret r = c.recorte.intersecao(todo);
            if (r != todo) {
                // The edges are rounded, not the width, so that two clips side by side meet
                // without a gap: 10.4 to 20.6 becomes 10 to 21, a width of 11.
                const int x = static_cast<int>(std::round(r.x)), y = static_cast<int>(std::round(r.y));
                const int w = static_cast<int>(std::round(r.direita())) - x;
                const int h = static_cast<int>(std::round(r.baixo())) - y;
                glEnable(GL_SCISSOR_TEST);
                // The window counts from its lower edge: y = 100 with a height of 50 in a window
                // of 600 gives 450.
                glScissor(x, alvo.quadro ? y : alvo.altura - y - h, w, h);
            }
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(c.malha->quadros * 6), GL_UNSIGNED_INT,
                           nullptr);
            glDisable(GL_SCISSOR_TEST);
        } else {
            // The offset is in bytes, four for each index: a command that starts at index 12 reads
            // from byte 48.
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(c.quantos), GL_UNSIGNED_INT,
                           reinterpret_cast<const void*>(static_cast<size_t>(c.indice) * 4));
        }
        ++chamadas;
    }
    // Nothing bound from here on can then change vao_ by accident.
    glBindVertexArray(0);
}

// Expects the program to be in use and the command to have a material.
void Gpu::aplicar(const Comando& c, const Programa& p) {
    if (p.regiao >= 0)
        glUniform4f(p.regiao, static_cast<float>(c.regiao.x), static_cast<float>(c.regiao.y),
                    static_cast<float>(c.regiao.w), static_cast<float>(c.regiao.h));
    if (p.local_eixos >= 0) por_transforma(p.local_eixos, p.local_origem, c.para_local);
    if (p.mundo_eixos >= 0) por_transforma(p.mundo_eixos, p.mundo_origem, c.para_mundo);
    // Starts again from 0 each hour, so 3725 seconds arrive as 125. A float would grow too coarse
    // for smooth motion in a long session.
    if (p.tempo >= 0) glUniform1f(p.tempo, static_cast<float>(std::fmod(palco().tempo(), 3600)));
    const Material::Dados& m = *c.material.dados();
    for (const auto& [nome, onde] : p.parametros) {
        if (onde.tipo == GL_SAMPLER_2D_ARRAY) {
            const auto t = m.texturas.find(nome);
            const Vaga* vaga = t == m.texturas.end() ? nullptr : t->second.vaga();
            glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(onde.unidade));
            glBindTexture(GL_TEXTURE_2D_ARRAY, vaga && vaga->pagina ? vaga->pagina->textura : 0);
            // Smooth only for the names that the recipe lists; other textures show hard pixels.
            const bool suave = std::ranges::count(m.receita->suaves, nome) > 0;
            const GLint filtro = suave ? GL_LINEAR : GL_NEAREST;
            glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, filtro);
            glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, filtro);
            // Back to unit 0, where desenhar binds its pages.
            glActiveTexture(GL_TEXTURE0);
            continue;
        }
        const auto achado = m.numeros.find(nome);
        // Without numbers nothing is sent, and the uniform keeps the value that the program holds.
        if (achado == m.numeros.end() || achado->second.empty()) continue;
        const auto& n = achado->second;
        // Whole vectors only, and no more than the array in the program has: 7 numbers for a vec2
        // make 3.
        const auto cheios = [&](int por_vez) {
            return std::min(onde.quantos, static_cast<int>(n.size()) / por_vez);
        };
        switch (onde.tipo) {
            case GL_FLOAT:
                glUniform1fv(onde.lugar, cheios(1), n.data());
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(onde.lugar, cheios(2), n.data());
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(onde.lugar, n.size() == 4 ? 1 : cheios(3), n.data());
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(onde.lugar, cheios(4), n.data());
                break;
            case GL_INT:
            case GL_BOOL:
                // Takes the first number alone, without its fraction.
                glUniform1i(onde.lugar, static_cast<GLint>(n[0]));
                break;
            default:
                break;
        }
    }
}

// The colours come back as they lie in the target, with their opacity multiplied in.
Imagem Gpu::ler(const AlvoDaGpu& alvo) {
    Imagem imagem(alvo.largura, alvo.altura);
    glBindFramebuffer(GL_FRAMEBUFFER, alvo.quadro);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, alvo.largura, alvo.altura, GL_RGBA, GL_UNSIGNED_BYTE, imagem.dados());
    if (alvo.quadro) return imagem;
    // The window is read from its lowest row up, so the rows trade places in pairs: of 5, 0 with 4
    // and 1 with 3, while the middle one stays.
    for (int y = 0; y < alvo.altura / 2; ++y)
        std::swap_ranges(&imagem.em(0, y), &imagem.em(0, y) + alvo.largura,
                         &imagem.em(0, alvo.altura - 1 - y));
    return imagem;
}
