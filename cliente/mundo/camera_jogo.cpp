/*
 * Works out how large the world is drawn and where the view stands in each frame. `trocar`, the
 * wheel and a resize of the window all lead to `aplicar`, which takes `zoom` from
 * `pontos_por_pixel`; `ao_quadro` then reads that zoom to place the view on its target and to size
 * a shake. `tremer` only notes strength and end, and the next frames carry it out.
 */
#include "cliente/mundo/camera_jogo.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/sorte.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/palco.h"

namespace {

constexpr std::array ORDEM{"longe", "medio", "perto"};
constexpr Vec2 NO_CORPO{0, -5};  // the target's point stands between its feet
constexpr double DENSA = 1.6;    // from so many screen pixels a point on, things would be too small to touch

double entre_menos_um_e_um() { return 2 * sorte()() - 1; }

}  // namespace

Valor CameraJogo::cfg() {
    // Only a missing table is replaced; one with gaps is passed on as it is, so callers bring
    // defaults of their own.
    const Valor c = dados().obter("game")["camera"]["zoomPixel"];
    if (c.eh_dic()) return c;
    return dic({{"niveis", dic({{"perto", 2}, {"medio", 1.5}, {"longe", 1}})},
                {"padrao", "perto"},
                {"alturaBase", 1080}});
}

void CameraJogo::ao_entrar() {
    const Valor c = cfg();
    if (nivel_.empty()) nivel_ = c["padrao"].texto("perto");
    desvio = NO_CORPO;
    palco().redimensionou.ligar(vida(), [this] { aplicar(); });
    aplicar();
}

double CameraJogo::pontos_por_pixel(double altura) const {
    const Valor c = cfg(), niveis = c["niveis"];
    // A phone held upright shows things as large as the same phone on its side.
    const Vec2 janela = palco().pixels();
    if (altura < 0) altura = janela.y > 0 ? std::min(janela.x, janela.y) : 1080;
    const double n = niveis[nivel_].real(niveis[c["padrao"].texto("perto")].real(1.5));
    // At a scale of 1, a window 2160 high gives 2, and level 1.5 becomes 3.
    const double vezes = std::max(
        {1.0, std::round(altura / std::max(1.0, c["alturaBase"].real(1080))), palco().escala() / DENSA});
    return std::round(n * vezes * 2) / 2;  // what is drawn has squares of two pixels
}

void CameraJogo::aplicar() { zoom = pontos_por_pixel(); }

void CameraJogo::trocar(std::string_view nivel) {
    if (nivel == nivel_ || !cfg()["niveis"].tem(nivel)) return;
    nivel_ = nivel;
    aplicar();
    nivel_mudou.emitir(nivel_);
}

void CameraJogo::ao_evento(Evento& e) {
    if (e.tipo != Evento::Tipo::Roda || e.roda.y == 0) return;
    std::vector<std::string_view> ha;
    const Valor niveis = cfg()["niveis"];
    for (const char* n : ORDEM)
        if (niveis.tem(n)) ha.emplace_back(n);
    if (ha.empty()) return;
    const auto aqui = std::ranges::find(ha, nivel_);
    const auto i = aqui == ha.end() ? 0 : aqui - ha.begin();
    const auto novo = std::clamp<ptrdiff_t>(i + (e.roda.y > 0 ? 1 : -1), 0, std::ssize(ha) - 1);
    // At either end this is the level he has already: nothing changes, yet the wheel is consumed.
    trocar(ha[static_cast<size_t>(novo)]);
    e.consumir();
}

void CameraJogo::ao_quadro(double) {
    if (alvo) {
        posicao = alvo->posicao_global();
        // At zoom 3 an x of 10.4 becomes 31 / 3 = 10.33, a whole screen pixel.
        if (zoom > 0 && dados().obter("game")["render"]["gradePixel"].logico(true))
            posicao = (posicao * zoom).arredondado() / zoom;
    }
    if (treme_ <= 0) return;
    // Back to rest first, so that offsets do not pile up and the last frame leaves none.
    desvio = NO_CORPO;
    if (JS::agora() >= treme_ate_) {
        treme_ = 0;
        return;
    }
    const Vec2 visto = palco().pixels() / std::max(zoom, 1e-4);
    desvio += Vec2(entre_menos_um_e_um(), entre_menos_um_e_um()) * visto * treme_;
}

void CameraJogo::tremer(double ms, double intensidade) {
    const double agora = JS::agora();
    // An equal or stronger shake takes over with its own end, even a sooner one.
    if (agora < treme_ate_ && intensidade < treme_) return;
    treme_ate_ = agora + ms;
    treme_ = intensidade;
}
