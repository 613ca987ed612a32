/*
 * Keeps one stage going: it opens the SDL window with its OpenGL context, runs the frames and
 * turns the tree of nodes into batches for the GPU. Each call of quadro passes input, timers, node
 * updates and drawing in a fixed order. The lists in Listas are shared by these steps and rebuilt
 * lazily: mexeram_na_arvore marks them old, percorrer renews the node lists before walking them.
 * Sizes are kept in pixels in pixels_, and escala_ converts them to interface points. The GPU
 * object depends on the context, so setup and teardown run in opposite orders.
 */
#include "motor/palco/palco.h"

#include <langinfo.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "motor/palco/palco_interno.h"

namespace {

// Stages are not owned here. Each constructor adds its stage at the end and each destructor takes
// it out, so an older stage becomes current again when a newer one goes.
thread_local std::vector<Palco*> palcos;

// After a stop of the program (a breakpoint, a sleeping laptop) the game goes on where it was.
constexpr double MAIOR_QUADRO = 0.25;
// Stands in for a missing limit while the window is hidden, when no swap would hold the loop back.
constexpr int QUADROS_ESCONDIDA = 60;

// Microseconds that this thread has worked: other programs on the machine do not count.
int64_t trabalhado_us() {
#ifdef CLOCK_THREAD_CPUTIME_ID
    timespec t{};
    if (clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t) == 0)
        return int64_t{t.tv_sec} * 1'000'000 + t.tv_nsec / 1000;
#endif
    // Without a thread clock elapsed time is used, and then waiting does count as work.
    return monotonico_us();
}

}  // namespace

Palco& palco() {
    if (palcos.empty()) throw std::logic_error("there is no stage yet");
    return *palcos.back();
}
bool ha_palco() { return !palcos.empty(); }

// A window 800 points wide with 1600 drawable pixels gives 2. Without a window, or with a width of
// zero, it gives 1, so that callers can divide by it.
double Palco::Janela::pixels_por_ponto_da_janela() const {
    if (!janela) return 1;
    int w = 0, pw = 0;
    SDL_GetWindowSize(janela, &w, nullptr);
    SDL_GL_GetDrawableSize(janela, &pw, nullptr);
    return w > 0 && pw > 0 ? static_cast<double>(pw) / w : 1;
}

Palco::Janela::~Janela() {
    for (const auto& [n, c] : controles) SDL_GameControllerClose(c);
    for (const auto& [n, s] : setas) SDL_FreeCursor(s);
    // The Gpu object goes first, because what it holds in OpenGL belongs to the context deleted
    // below.
    gpu = nullptr;
    // The graphics driver keeps some memory until the process ends. Once it is unloaded, the leak checker
    // takes that for lost.
#ifndef __SANITIZE_ADDRESS__
    if (contexto) SDL_GL_DeleteContext(contexto);
    if (janela) SDL_DestroyWindow(janela);
    if (iniciou_sdl) SDL_Quit();
#endif
}

Palco::Palco(const Opcoes& o)
    : janela_(std::make_unique<Janela>()),
      listas_(std::make_unique<Listas>()),
      raiz_(std::make_unique<No>()) {
    pixels_ = Vec2(o.largura, o.altura);
    if (o.janela) abrir_janela(o);
    // Registered after the window is open: when abrir_janela throws, the destructor does not run
    // and a dead pointer would stay in the list. It still comes before the root enters the scene,
    // so that palco() already answers there.
    palcos.push_back(this);
    raiz_->nome = "raiz";
    raiz_->entrar_na_cena();
}

// Nodes go first, while the lists, the window and palco() still work for their hooks. Then the
// lists go, and from there on esquecer returns at once because listas_ is null. The window goes
// last, since textures and batches need its context.
Palco::~Palco() {
    raiz_->sair_da_cena(true);
    raiz_ = nullptr;
    No::enterrar();
    listas_ = nullptr;
    janela_ = nullptr;
    // Erased by value and not popped, so stages may be destroyed in any order.
    std::erase(palcos, this);
}

void Palco::abrir_janela(const Opcoes& o) {
    // Mesa keeps shaders in a file that it maps: on a full disk that ends the program without a word.
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
    // SDL would otherwise make mouse events out of touches and the reverse, and one contact would
    // arrive twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    const bool iniciou = SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) == 0;
    // Where there is no screen SDL draws for nobody. Only who asks for that gets it.
    const char* onde = iniciou ? SDL_GetCurrentVideoDriver() : nullptr;
    const bool para_ninguem =
        onde && (onde == std::string_view("offscreen") || onde == std::string_view("dummy"));
    // The hint also covers the environment variable of the same purpose, so a test can ask for a
    // driver without a screen from outside.
    if (!iniciou || (para_ninguem && !SDL_GetHint(SDL_HINT_VIDEODRIVER))) {
        // The message is copied into the exception before SDL_Quit ends SDL. iniciou_sdl is still
        // false here, so Janela does not quit a second time.
        const SemJanela erro(std::string("no window: ") + (iniciou ? "no screen" : SDL_GetError()));
        SDL_Quit();
        throw erro;
    }
    Janela& j = *janela_;
    // From here on Janela owns SDL: if something below throws, its destructor cleans up.
    j.iniciou_sdl = true;
    bool es = false;
    // Desktop OpenGL 3.3 is tried first, then ES 3.0. The window is made anew for each try,
    // because SDL takes these attributes over when it creates a window.
    for (const bool tentar_es : {false, true}) {
        es = tentar_es;
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK,
                            es ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, es ? 0 : 3);
        SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
        j.janela =
            SDL_CreateWindow(o.titulo.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, o.largura,
                             o.altura, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (j.janela) j.contexto = SDL_GL_CreateContext(j.janela);
        if (j.contexto) break;
        // The exchange leaves null behind, so the destructor does not destroy this window again if
        // the second try fails too.
        if (j.janela) SDL_DestroyWindow(std::exchange(j.janela, nullptr));
    }
    if (!j.contexto) {
        SemJanela erro(std::string("no OpenGL 3.3 or ES 3.0: ") + SDL_GetError());
        erro.ha_tela = true;
        throw erro;
    }
    SDL_GL_SetSwapInterval(o.sincronizar ? 1 : 0);
    // SDL may start with text input on; here it waits for teclado_de_texto.
    SDL_StopTextInput();
    j.gpu = std::make_unique<Gpu>(es);
    medir_janela();
}

bool Palco::escondida() const {
    return janela_->janela &&
           (SDL_GetWindowFlags(janela_->janela) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) != 0;
}

void Palco::medir_janela() {
    int w = 0, h = 0;
    SDL_GL_GetDrawableSize(janela_->janela, &w, &h);
    // A size of zero is ignored and the last good one kept, so nothing divides by an empty window.
    // An unchanged size sends no signal.
    if (w <= 0 || h <= 0 || pixels_ == Vec2(w, h)) return;
    pixels_ = Vec2(w, h);
    redimensionou.emitir();
}

// --- a frame ---

bool Palco::quadro(std::optional<double> passo) {
    const int64_t agora = monotonico_us();
    // The first frame has no predecessor and lasts 0 seconds. After that, 16,667 microseconds
    // between two calls give about 0.0167.
    const double dt = passo.value_or(ultimo_us_ ? static_cast<double>(agora - ultimo_us_) / 1e6 : 0);
    ultimo_us_ = agora;
    contar_quadros(agora);

    // This clock counts processor time and `agora` counts elapsed time; the two must not be mixed.
    const int64_t comeco = trabalhado_us();
    ler_entrada();
    laco().quadro();
    // The cap holds for a given step too: a test that passes 1.0 moves the nodes by 0.25 seconds.
    atualizar(std::min(dt, MAIOR_QUADRO));
    desenhar(comeco);
    if (!passo) esperar_a_vez(agora);
    return !fechando_;
}

void Palco::contar_quadros(int64_t agora) {
    ++contados_;
    if (agora - contando_desde_ < 1'000'000) return;
    // The real length of the count is divided out: 61 frames in 1,016,667 microseconds give 60.
    // The very first count has no start and gives 0.
    fps_ = contando_desde_
               ? static_cast<int>(std::lround(contados_ * 1e6 / static_cast<double>(agora - contando_desde_)))
               : 0;
    contando_desde_ = agora, contados_ = 0;
}

void Palco::esperar_a_vez(int64_t comeco) {
    // The screen sets the pace only while something is drawn on it.
    const int limite = limite_ <= 0 && escondida() ? QUADROS_ESCONDIDA : limite_;
    if (limite <= 0) return;
    // With a limit of 60 a frame may take 16,666 microseconds; if 4,000 are gone, the thread
    // sleeps for 12,666. A late frame does not sleep, and its delay is not made up later.
    const int64_t resta = 1'000'000 / limite - (monotonico_us() - comeco);
    if (resta > 0) std::this_thread::sleep_for(std::chrono::microseconds(resta));
}

// Calls `f` for the nodes of one list, until it returns false. `do_fim` goes from the last node to
// the first.
void Palco::percorrer(std::vector<No*> Listas::*qual, bool do_fim, const std::function<bool(No&)>& f) {
    if (listas_->velhas) {
        listas_->velhas = false;
        listas_->quadro.clear(), listas_->cru.clear(), listas_->evento.clear();
        listas_->juntar(*raiz_);
        // Stable, so nodes of equal priority keep their order in the tree. The two event lists
        // stay in tree order.
        std::ranges::stable_sort(listas_->quadro, {}, &No::prioridade);
    }
    // Hooks change the tree, and with it the lists: go through a copy, from which destroyed nodes drop out.
    std::vector<No*> nos = (*listas_).*qual;
    if (do_fim) std::ranges::reverse(nos);
    // Registered so that esquecer can reach this copy. Walks may nest; each puts its own copy on
    // top and takes it off again.
    listas_->percorrendo.push_back(&nos);
    for (size_t i = 0; i < nos.size(); ++i)
        if (nos[i] && nos[i]->na_cena_ && !f(*nos[i])) break;
    listas_->percorrendo.pop_back();
}

void Palco::esquecer(No& no) {
    if (!listas_ || !no.entrou_) return;
    // Entries are set to null and not erased, so the index of a walk in progress still points at
    // the right place.
    for (auto* nos : listas_->percorrendo) std::ranges::replace(*nos, &no, nullptr);
}

void Palco::mexeram_na_arvore() { listas_->velhas = listas_->itens_velhos = true; }

void Palco::atualizar(double dt) {
    tempo_ += dt;
    percorrer(&Listas::quadro, false, [dt](No& n) {
        n.ao_quadro(dt);
        return true;
    });
    No::enterrar();
}

void Palco::desenhar(int64_t comeco) {
    // Sent before the items are collected, so that what its listeners move is drawn in this same
    // frame.
    antes_de_desenhar.emitir();
    std::erase_if(listas_->vistas, [](const auto& v) { return !v; });
    listas_->mundo_visto = mundo_em_pixels().inversa().caixa(Ret({}, pixels_));
    // What the extra views show must count as seen too, or their things would be left out of the
    // sorting. A view 200 pixels wide at zoom 2 covers 100 units, plus half a unit, one pixel, on
    // each side.
    for (const auto& v : listas_->vistas)
        if ((v->pedida_ || v->sempre) && v->zoom > 0)
            listas_->mundo_visto = listas_->mundo_visto.uniao(
                Ret::ao_redor(v->centro, v->tamanho_ / v->zoom).crescido(1 / v->zoom));
    // A view asked for while nobody looks keeps its request until a frame is painted again.
    if (as_cegas || escondida()) {
        listas_->itens_velhos = true;  // whoever looks for something lays them out
        return;
    }
    listas_->montar(*raiz_);
    Gpu* gpu = janela_->gpu.get();
    if (!gpu) return;
    int64_t no_gpu = 0;
    gpu->chamadas = 0;
    contas_.visuais = 0;
    // Time spent handing batches to the GPU is summed up apart, to be taken off the program's own
    // work below.
    const auto mandar = [&](const AlvoDaGpu& alvo, const std::optional<Cor>& cor) {
        const int64_t antes = trabalhado_us();
        gpu->desenhar(listas_->lote, alvo, cor);
        no_gpu += trabalhado_us() - antes;
    };

    // Views are painted before the window, so a picture of a view that the window shows is from
    // this frame.
    for (const auto& v : listas_->vistas) {
        if (!v->pedida_ && !v->sempre) continue;
        v->pedida_ = false;
        if (!v->papel_->alvo) {
            v->papel_->alvo =
                gpu->novo_alvo(static_cast<int>(v->tamanho_.x), static_cast<int>(v->tamanho_.y));
            v->textura_ = Gpu::do_alvo(*v->papel_->alvo);
        }
        listas_->lote.limpar();
        // Puts the view's centre in the middle of its picture. With size (200, 100), centre (10,
        // 20) and zoom 2 the shift is (80, 10), and the centre lands on (100, 50).
        const Transforma t{{v->zoom, 0}, {0, v->zoom}, (v->tamanho_ / 2 - v->centro * v->zoom).arredondado()};
        pintar(t, v->tamanho_, true);
        mandar(*v->papel_->alvo, v->fundo);
    }

    listas_->lote.limpar();
    pintar(mundo_em_pixels(), pixels_, false);
    janela_->tela.largura = static_cast<int>(pixels_.x), janela_->tela.altura = static_cast<int>(pixels_.y);
    mandar(janela_->tela, fundo);
    contas_.chamadas = gpu->chamadas;
    // 9,000 microseconds in all with 3,000 spent in `mandar` give 6 ms. It is measured before the
    // swap, which may wait for the screen.
    contas_.trabalho_ms = static_cast<double>(trabalhado_us() - comeco - no_gpu) / 1000;
    SDL_GL_SwapWindow(janela_->janela);
}

// Sets the painter's state for each item in drawing order, drops what lies outside and lets the
// rest draw, directly or from its recording. With `so_mundo` the layers of the interface are left
// out.
void Palco::pintar(const Transforma& mundo, Vec2 alvo, bool so_mundo) {
    Pintor p(listas_->lote);
    const Ret tudo({}, alvo);
    const Transforma tela = Transforma::escalar(escala_);
    const Transforma volta = mundo.inversa();
    for (const auto& [lugar, numero] : listas_->ordem) {
        const auto& i = listas_->itens[numero];
        if (so_mundo && i.camada != 0) continue;
        const Transforma& base = i.camada == 0 ? mundo : tela;
        auto& e = p.estado;
        // A width of 2e9 or more means unclipped. Real clips are rounded to whole pixels and stay
        // within the target.
        e.recorte = i.recorte.w >= 2e9 ? tudo : base.caixa(i.recorte).arredondado().intersecao(tudo);
        if (e.recorte.vazio()) continue;
        e.t = base * i.t;
        // Moves the whole item by less than a pixel: an anchor at (10.3, 5.8) shifts it by (-0.3,
        // 0.2), so that it lands on (10, 6).
        if (i.firme) {
            const Vec2 ponto = base * *i.firme;
            e.t.o += ponto.arredondado() - ponto;
        }
        Visual& v = *i.visual;
        // A Visual without a frame cannot be tested and is drawn. The margin leaves room for soft
        // edges and for what a material paints outside.
        if (const auto m = v.moldura();
            m && !e.t.caixa(*m).crescido(2 + v.material.margem()).cruza(e.recorte))
            continue;
        e.px = e.t.escala();
        e.mundo = volta;
        e.tinta = i.tinta;
        e.aditivo = v.aditivo;
        e.na_tela = i.camada != 0;
        e.material = v.material;
        ++contas_.visuais;
        if (!v.guardado_) {
            v.desenhar(p);
            continue;
        }
        auto& g = *v.guardado_;
        // A recording serves while its scale is within a thousandth: one made at 2 is renewed
        // beyond about 2.002.
        if (g.velho || std::abs(g.px - e.px) > 0.001 * e.px) {
            g.lote.limpar();
            Pintor gravador(g.lote);
            // Recorded at the right scale but without place, rotation, tint or clipping. Those
            // change often and are applied by copiar, so moving an item needs no new recording.
            gravador.estado.t = Transforma::escalar(e.px);
            gravador.estado.px = e.px;
            gravador.estado.recorte = {-1e9, -1e9, 2e9, 2e9};
            gravador.estado.aditivo = v.aditivo;
            v.desenhar(gravador);
            g.px = e.px, g.velho = false;
        }
        // The recorded points are already in pixels. At scale 1.5 a local 10 was stored as 15, and
        // this factor takes it back to 10 before the transform applies.
        e.t = e.t * Transforma::escalar(1 / e.px);
        p.copiar(g.lote);
    }
}

// Switching it on again throws the old recording away; the new one starts as old and is filled
// when next painted.
void Visual::desenho_guardado(bool sim) { guardado_ = sim ? std::make_shared<Guardado>() : nullptr; }
void Visual::redesenhar() {
    if (guardado_) guardado_->velho = true;
}

Imagem Palco::foto() {
    Gpu* gpu = janela_->gpu.get();
    if (!gpu) return {};
    // Drawn once more: what a window shows cannot be read back after it was handed over.
    listas_->montar(*raiz_);
    listas_->lote.limpar();
    pintar(mundo_em_pixels(), pixels_, false);
    const auto alvo = gpu->novo_alvo(static_cast<int>(pixels_.x), static_cast<int>(pixels_.y));
    gpu->desenhar(listas_->lote, *alvo, fundo);
    Imagem imagem = gpu->ler(*alvo);
    // The alpha left over from blending has no meaning in a window, so the picture is made opaque.
    for (int i = 0; i < imagem.largura() * imagem.altura(); ++i) imagem.dados()[i].a = 255;
    return imagem;
}

// --- size and space ---

Vec2 Palco::tamanho() const { return pixels_ / escala_; }

void Palco::por_escala(double escala) {
    // Written this way round, the test turns away NaN as well as zero and negative values, by
    // which tamanho would divide.
    if (!(escala > 0) || escala == escala_) return;
    escala_ = escala;
    redimensionou.emitir();
}

double Palco::densidade_do_sistema() const { return std::max(1.0, janela_->pixels_por_ponto_da_janela()); }

double Palco::pontos_por_polegada() const {
    float dpi = 0;
    if (!janela_->janela ||
        SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(janela_->janela), &dpi, nullptr, nullptr) != 0)
        return 96;
    return dpi;
}

// With a window the numbers are points, and the pixels are measured afterwards since there may be
// more of them. Without one they are taken as pixels directly.
void Palco::por_tamanho(int largura, int altura) {
    if (janela_->janela) {
        SDL_SetWindowSize(janela_->janela, largura, altura);
        medir_janela();
    } else if (pixels_ != Vec2(largura, altura)) {
        pixels_ = Vec2(largura, altura);
        redimensionou.emitir();
    }
}

// Without a camera the world has the same scale as the interface.
Transforma Palco::mundo_em_pixels() const {
    const Camera* c = camera_.get();
    return c ? c->para_pixels(pixels_) : Transforma::escalar(escala_);
}
Transforma Palco::mundo_na_tela() const { return Transforma::escalar(1 / escala_) * mundo_em_pixels(); }
Vec2 Palco::para_tela(Vec2 mundo) const { return mundo_na_tela() * mundo; }
Vec2 Palco::para_mundo(Vec2 tela) const { return mundo_na_tela().inversa() * tela; }

// --- the system's window ---

void Palco::por_seta(Seta seta) {
    Janela& j = *janela_;
    if (!j.janela || j.seta == seta) return;
    j.seta = seta;
    SDL_ShowCursor(seta == Seta::Nenhuma ? SDL_DISABLE : SDL_ENABLE);
    // Nenhuma has no entry in the table below, whose order must follow that of Seta. The last
    // shape set stays hidden until another is asked for.
    if (seta == Seta::Nenhuma) return;
    constexpr SDL_SystemCursor DELAS[] = {SDL_SYSTEM_CURSOR_ARROW,  SDL_SYSTEM_CURSOR_HAND,
                                          SDL_SYSTEM_CURSOR_IBEAM,  SDL_SYSTEM_CURSOR_SIZEALL,
                                          SDL_SYSTEM_CURSOR_NO,     SDL_SYSTEM_CURSOR_CROSSHAIR,
                                          SDL_SYSTEM_CURSOR_SIZEWE, SDL_SYSTEM_CURSOR_SIZENS};
    auto& pronta = j.setas[seta];
    if (!pronta) pronta = SDL_CreateSystemCursor(DELAS[static_cast<size_t>(seta)]);
    if (pronta) SDL_SetCursor(pronta);
}

void Palco::avisar(const std::string& titulo, const std::string& texto) {
    // With the letters of a machine that knows English only, the text would end before its first accent.
    std::setlocale(LC_CTYPE, "");
    // Goes into the environment over any value there and stays for the rest of the process.
    if (nl_langinfo(CODESET) != std::string_view("UTF-8")) setenv("LC_ALL", "C.UTF-8", 1);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, titulo.c_str(), texto.c_str(), nullptr);
}

std::string Palco::area_de_transferencia() const {
    if (!janela_->janela) return copiado_;
    char* t = SDL_GetClipboardText();
    std::string texto = t ? t : "";
    SDL_free(t);
    return texto;
}

void Palco::copiar(const std::string& texto) {
    // Kept in any case; without a window this copy is the clipboard.
    copiado_ = texto;
    if (janela_->janela) SDL_SetClipboardText(texto.c_str());
}

void Palco::abrir_pagina(const std::string& endereco) {
    if (janela_->janela) SDL_OpenURL(endereco.c_str());
}

void Palco::teclado_de_texto(bool ligado, Ret perto) {
    if (!janela_->janela) return;
    if (!ligado) return SDL_StopTextInput();
    // From interface points to window points: at a scale of 3 with 2 pixels per window point, x =
    // 100 becomes 150.
    const double k = escala_ / janela_->pixels_por_ponto_da_janela();
    const SDL_Rect r{static_cast<int>(perto.x * k), static_cast<int>(perto.y * k),
                     static_cast<int>(perto.w * k), static_cast<int>(perto.h * k)};
    SDL_SetTextInputRect(&r);
    SDL_StartTextInput();
}
