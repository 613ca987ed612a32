/*
 * Plays effects in the scene, either as a strip of pictures or as something a function paints each
 * frame. Both kinds are visuals that leave their delay, following, fading and end to an Andamento:
 * it is started once, then asked every frame, and when it says the effect is over the visual
 * releases itself and calls `fim`. Picture names are turned into textures first, and names without
 * one drop out. Wheels, ropes and lightning are painted effects that ask for their end points
 * again while they run, so they keep up with whoever moves.
 */
#include "cliente/jogo/habilidades/fx.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "cliente/jogo/jogo.h"
#include "comum/js.h"
#include "motor/palco/pintor.h"
#include "motor/palco/sprite.h"
#include "motor/tempo/cronometro.h"

namespace {

// ESCALA undoes Fx::PIXEL: an `escala` of Fx::PIXEL shows a picture at one unit per texture pixel.
// GRADE is the grid that drawn effects snap to.
constexpr double ESCALA = 1 / Fx::PIXEL, GRADE = 2, SUMICO_MS = 220;
// Lines of the world by which it is sorted, from its own point.
constexpr double EM_PE = 60, ATRAS = -3, NA_FRENTE = 4000;

// When it begins, where it stands and when it is over, for pictures and drawings alike.
class Andamento {
  public:
    // The clock starts here, together with the effect, and the delay is subtracted from it.
    explicit Andamento(OpcoesDeFx o) : o(std::move(o)) {}
    OpcoesDeFx o;
    double t = 0;  // ms since it began; below 0 it waits

    // Places the visual at once, so it is right before its first frame; with a delay, t is
    // negative and it stays hidden.
    void comecar(Visual& v, Vec2 onde) {
        t = -o.atraso;
        v.rotacao = o.ang;
        v.opacidade = o.alfa;
        v.visivel = t >= 0;
        onde_ = o.segue ? o.segue().value_or(onde) : onde;
        v.posicao = onde_ + o.desloca;
    }
    // `dura`: how long it takes by itself; 0 without end. False when it is over.
    bool andar(Visual& v, double dura) {
        t = relogio_.ms() - o.atraso;
        v.visivel = t >= 0;
        // While it waits, neither `segue` nor `enquanto` is asked, so neither can end it before it
        // begins.
        if (t < 0) return true;
        // When the followed point is gone, `fica` leaves the effect at the last known place;
        // without it the effect ends at once, with no fading.
        if (o.segue) {
            const auto aqui = o.segue();
            if (aqui)
                onde_ = *aqui;
            else if (!o.fica)
                return false;
        }
        v.posicao = onde_ + o.desloca;
        // The first cause to end sets the start of the fading, and it is never taken back, even if
        // `enquanto` turns true again.
        if (!some_em_ && o.enquanto && !o.enquanto()) some_em_ = t;
        // The fading lies inside the duration: with 1000 ms and `some` 200 it starts at 800 and is
        // over at 1000.
        if (!some_em_ && dura > 0 && t >= dura - o.some) some_em_ = t;
        if (some_em_) {
            // An effect tied to a condition fades for SUMICO_MS if it names no time of its own;
            // any other without `some` is cut off. With 200 ms, 50 ms in leaves three quarters of
            // `alfa`.
            const double resto = o.enquanto && o.some <= 0 ? SUMICO_MS : o.some;
            if (resto <= 0 || t - *some_em_ >= resto) return false;
            v.opacidade = o.alfa * (1 - (t - *some_em_) / resto);
        }
        // Last, so that it may override the place and opacity set above.
        if (o.cada) o.cada(v, t);
        return true;
    }
    // `topo`: how far it reaches above its point.
    void ordenar(Visual& v, double topo, int quadro) const {
        // From picture `frente` on, the effect sinks to the ground layer, whatever its own layer
        // is.
        const CamadaDeFx onde = o.frente > 0 && quadro >= o.frente ? CamadaDeFx::CHAO : o.camada;
        v.adianta = o.linha                      ? *o.linha - v.posicao.y
                    : onde == CamadaDeFx::ATRAS  ? ATRAS
                    : onde == CamadaDeFx::CHAO   ? -topo - 4
                    : onde >= CamadaDeFx::FRENTE ? NA_FRENTE
                                                 : EM_PE;
    }

  private:
    Cronometro relogio_;
    Vec2 onde_;
    std::optional<double> some_em_;
};

// Needs at least one picture, since the constructor takes the first; Fx::tocar sees to that.
class EmQuadros : public Sprite {
  public:
    EmQuadros(std::vector<Textura> quadros, Vec2 onde, OpcoesDeFx o)
        : Sprite(quadros[0]), quadros_(std::move(quadros)), p_(std::move(o)) {
        const OpcoesDeFx& como = p_.o;
        const double largura = std::max(1.0, textura.largura());
        // A given radius decides the width, whatever the picture's size: radius 40 on a texture 32
        // wide scales by 2.5.
        escala = Vec2(1, como.estica) * (como.raio > 0 ? 2 * como.raio / largura : ESCALA * como.escala);
        espelhada = como.vira;
        cor = como.cor;
        if (como.ancora) ancora = *como.ancora;
        double fim = 0;
        // Running sum of the end times: three pictures of 70 ms give 70, 140, 210. At least 1 ms
        // each, so the list always rises, as the search in `quadro` needs.
        for (size_t i = 0; i < quadros_.size(); ++i)
            fins_.push_back(fim += std::max(1.0, como.ms_de ? como.ms_de(static_cast<int>(i)) : como.ms));
        p_.comecar(*this, onde);
        ordenar(0);
    }
    void ao_quadro(double) override {
        const OpcoesDeFx& o = p_.o;
        // `dur` goes first; without it a condition means no end by itself, and otherwise the strip
        // runs `voltas` times: 210 ms twice is 420.
        const double dura = o.dur > 0 ? o.dur : o.enquanto ? 0 : fins_.back() * std::max(1, o.voltas);
        if (!p_.andar(*this, dura)) {
            // Copied out before the release, because the original belongs to this object.
            const auto fim = o.fim;
            liberar();
            if (fim) fim();
            return;
        }
        const size_t i = quadro(std::max(0.0, p_.t));
        textura = quadros_[i];
        ordenar(static_cast<int>(i));
    }

  private:
    // Finds the picture for a time, looping when the strip is through. With ends 70, 140, 210 and
    // volta_em 1 the loop starts at 70: at 250 the time becomes 70 + 180 mod 140 = 110, the second
    // picture.
    size_t quadro(double t) const {
        const double volta = fins_.back();
        // With a fixed duration and no loop asked for, the last picture stays until the end.
        const bool preso = p_.o.dur > 0 && !p_.o.enquanto && p_.o.volta_em < 0 && p_.o.voltas <= 1;
        if (t >= volta && preso) return quadros_.size() - 1;
        const double de =
            p_.o.volta_em > 0 ? fins_[std::min(fins_.size() - 1, size_t(p_.o.volta_em)) - 1] : 0;
        if (t >= volta) t = de + std::fmod(t - de, std::max(1.0, volta - de));
        // The first end later than t, so at exactly 70 the second picture is already showing.
        const auto i = std::ranges::upper_bound(fins_, t) - fins_.begin();
        return std::min(quadros_.size() - 1, static_cast<size_t>(i));
    }
    // Only what lies above the anchor counts as height. It runs again after each change of
    // picture, since textures may differ in size.
    void ordenar(int i) { p_.ordenar(*this, textura.altura() * escala.y * ancora.y, i); }

    std::vector<Textura> quadros_;
    std::vector<double> fins_;
    Andamento p_;
};

// Its `comecar` must be called once after creation, as Fx::desenho does; the constructor only
// stores and scales.
class Desenhado : public Visual {
  public:
    Desenhado(double ms, std::function<void(Pintor&, double)> f, OpcoesDeFx o)
        : ms_(ms), f_(std::move(f)), p_(std::move(o)) {
        escala = Vec2(1, p_.o.estica) * p_.o.escala;
    }
    void comecar(Vec2 onde) {
        p_.comecar(*this, onde);
        na_grade();
    }
    void ao_quadro(double) override {
        if (!p_.andar(*this, ms_)) {
            const auto fim = p_.o.fim;
            liberar();
            if (fim) fim();
            return;
        }
        na_grade();
    }
    // The function gets its progress from 0 to 1, or a steady 0 when the drawing has no duration.
    void desenhar(Pintor& p) override { f_(p, ms_ > 0 ? std::clamp(p_.t / ms_, 0.0, 1.0) : 0); }

  private:
    // 6.6 becomes 6. The rounding does not add up, because `andar` sets the place afresh from the
    // exact point each frame. Sorting comes after it, as it uses the rounded y.
    void na_grade() {
        posicao = (posicao / GRADE).arredondado() * GRADE;
        p_.ordenar(*this, 0, 0);
    }
    double ms_;
    std::function<void(Pintor&, double)> f_;
    Andamento p_;
};

std::vector<Textura> texturas(const std::vector<std::string>& nomes) {
    std::vector<Textura> r;
    for (const std::string& nome : nomes)
        if (Textura t = Efeitos::textura(nome)) r.push_back(std::move(t));
    return r;
}

// Without a layer to play in, `fim` still runs, so whatever was to follow the effect is not lost.
Visual* na_cena(Jogo& jogo, std::vector<Textura> quadros, Vec2 onde, const OpcoesDeFx& o) {
    if (jogo.cena().objetos) return Fx::tocar(*jogo.cena().objetos, std::move(quadros), onde, o);
    if (o.fim) o.fim();
    return nullptr;
}

}  // namespace

// Tries the numbers _01_v01, _02_v01 and on up to 99, stopping at the first gap. The list is kept,
// even an empty one, so each name is searched once; the reference stays good because a std::map
// does not move its entries.
const std::vector<std::string>& Fx::parte(std::string_view prefixo, std::string_view parte) {
    static std::map<std::string, std::vector<std::string>, std::less<>> todas;
    const std::string nome = std::string(prefixo) + std::string(parte);
    const auto [e, nova] = todas.try_emplace(nome);
    for (int i = 1; nova && i < 100; ++i) {
        std::string quadro = nome + (i < 10 ? "_0" : "_") + std::to_string(i) + "_v01";
        if (Efeitos::caminho(quadro).empty()) break;
        e->second.push_back(std::move(quadro));
    }
    return e->second;
}

std::vector<std::string> Fx::nomes(const Valor& quadros) {
    std::vector<std::string> r;
    for (const Valor& q : quadros.elementos()) r.push_back(q.texto());
    return r;
}

Visual* Fx::tocar(Jogo& jogo, const std::vector<std::string>& nomes, Vec2 onde, const OpcoesDeFx& o) {
    return na_cena(jogo, texturas(nomes), onde, o);
}

Visual* Fx::tocar(Jogo& jogo, const Valor& nomes, Vec2 onde, const OpcoesDeFx& o) {
    return na_cena(jogo, Efeitos::validos(nomes), onde, o);
}

// With no pictures `fim` has already run when this returns null. Otherwise the layer owns the
// visual, and the pointer is good only until the effect releases itself.
Visual* Fx::tocar(Visual& camada, std::vector<Textura> quadros, Vec2 onde, const OpcoesDeFx& o) {
    if (!quadros.empty()) return &camada.criar<EmQuadros>(std::move(quadros), onde, o);
    if (o.fim) o.fim();
    return nullptr;
}

Visual* Fx::desenho(Jogo& jogo, Vec2 onde, double ms, std::function<void(Pintor&, double)> f, OpcoesDeFx o) {
    // Chosen before `o` is moved into the drawing.
    Visual* em = o.camada == CamadaDeFx::NOMES ? jogo.cena().nomes : jogo.cena().objetos;
    if (!em) return nullptr;
    auto& d = em->criar<Desenhado>(ms, std::move(f), std::move(o));
    d.comecar(onde);
    return &d;
}

// The wheel is two drawings, one behind the point and one before it, so that what circles passes
// around the figure.
void Fx::roda(Jogo& jogo, Roda r, PontoDeFx segue, std::function<bool()> enquanto) {
    const std::vector<Textura> quadros = texturas(r.quadros);
    const auto onde = segue();
    if (quadros.empty() || !onde) return;
    for (const bool na_frente : {false, true})
        desenho(
            jogo, *onde, 0,
            [=](Pintor& p, double) {
                const int n = r.quantos();
                const double t = JS::agora(), alfa = r.alfa ? r.alfa() : 1;
                for (int k = 0; k < n; ++k) {
                    // The turn comes from the common clock, so both halves agree without sharing
                    // anything. At 500 of 2000 ms, picture 1 of 4 stands at 0.25 + 0.25, half a
                    // turn.
                    const Vec2 v =
                        Vec2::do_angulo(2 * PI * (std::fmod(t, r.volta_ms) / r.volta_ms + double(k) / n));
                    // Each picture is painted by just one half: below the centre in front, the
                    // rest behind.
                    if ((v.y > 0) != na_frente) continue;
                    // Shifted by k, so neighbours show different moments of the strip.
                    const Textura& q = quadros[(static_cast<size_t>(t / r.ms) + size_t(k)) % quadros.size()];
                    const Vec2 lado = q.tamanho() * (ESCALA * r.escala);
                    const Vec2 meio = (Vec2(v.x * r.raios.x, v.y * r.raios.y) / GRADE).arredondado() * GRADE;
                    p.imagem(q, Ret(meio - lado / 2, lado), {.cor = BRANCO.com_alfa(alfa)});
                }
            },
            {.enquanto = enquanto,
             .segue = segue,
             .camada = na_frente ? CamadaDeFx::EM_PE : CamadaDeFx::ATRAS});
}

void Fx::corda(Jogo& jogo, Corda c, PontoDeFx de, PontoDeFx para, std::function<bool()> enquanto) {
    std::vector<Textura> quadros = texturas(c.quadros);
    const auto aqui = de(), la = para();
    if (quadros.empty() || !aqui || !la) return;
    desenho(jogo, *aqui, 0,
            [=, relogio = Cronometro(), fim = *la, comeco = *aqui](Pintor& p, double) mutable {
                // A point that is gone for a moment leaves its last place standing; that is why
                // the lambda is mutable.
                comeco = de().value_or(comeco), fim = para().value_or(fim);
                const Vec2 toda = fim - comeco;
                // A length of 100 with `passo` 16 makes 6 pieces; a very short rope still has one.
                const int n = std::max(1, static_cast<int>(std::lround(toda.comprimento() / c.passo)));
                // A point at share k of the way, sagging most in the middle and not at all at the
                // ends.
                const auto ponto = [&](double k) { return toda * k + Vec2(0, c.cai * std::sin(PI * k)); };
                // The share grown so far: with a delay of 100 and 300 ms to grow, 250 ms gives
                // 0.5, which shows 3 of 6 pieces.
                const double chega =
                    c.cresce_ms > 0 ? std::clamp((relogio.ms() - c.atraso) / c.cresce_ms, 0.0, 1.0) : 1;
                // With `fio_ms` all pieces show the same picture, changing in time and stretched
                // to the piece's length; without it each piece has its own, at its natural width.
                const auto vez = static_cast<size_t>(c.fio_ms > 0 ? relogio.ms() / c.fio_ms : 0);
                for (int i = 0; i < static_cast<int>(std::ceil(n * chega)); ++i) {
                    const Vec2 a = ponto(double(i) / n), pedaco = ponto(double(i + 1) / n) - a;
                    const Textura& q = quadros[(c.fio_ms > 0 ? vez : size_t(i)) % quadros.size()];
                    const Vec2 lado(c.fio_ms > 0 ? pedaco.comprimento() : q.largura() * ESCALA,
                                    q.altura() * ESCALA);
                    p.imagem(q, Ret(a + pedaco / 2 - lado / 2, lado), {.girar = pedaco.angulo()});
                }
            },
            {.enquanto = std::move(enquanto), .atraso = c.atraso, .segue = de, .camada = CamadaDeFx::FRENTE});
}

void Fx::raio(Jogo& jogo, PontoDeFx de, PontoDeFx para, double ms, double atraso) {
    const auto a = de(), b = para();
    if (!a || !b) return;
    desenho(jogo, *a, ms,
            [de, para, a = *a, b = *b](Pintor& p, double t) {
                const Vec2 aqui = de().value_or(a), la = para().value_or(b) - aqui;
                // One bend for every 16 of length, at least three. The start is the drawing's own
                // origin, since it follows `de`.
                const int n = std::max(3, static_cast<int>(la.comprimento() / 16));
                // The seed changes every 40 ms, so the lightning jumps at that pace and not with
                // each frame.
                const double vez = std::floor(JS::agora() / 40);
                Vec2 antes;
                for (int i = 1; i <= n; ++i) {
                    // The last point is not bent, so the bolt ends exactly on its target.
                    const double torto = i == n ? 0 : (acaso(vez + i * 7) - 0.5) * 18;
                    const Vec2 q = la * (double(i) / n) + la.normal().ao_lado() * torto;
                    // The darker line goes first, 2 lower, so that the bright one lies over it.
                    fio(p, antes + Vec2(0, 2), q + Vec2(0, 2), Cor("#5a6bff").com_alfa(0.55 * (1 - t)));
                    fio(p, antes, q, Cor("#eaf4ff").com_alfa(1 - t));
                    if (i % 3 == 0)
                        fio(p, q, q + la.normal().ao_lado() * torto * 1.4 + la.normal() * 8,
                            Cor("#9ad8ff").com_alfa(0.7 * (1 - t)));
                    antes = q;
                }
            },
            {.atraso = atraso, .segue = de, .camada = CamadaDeFx::FRENTE});
}

void Fx::anel(Pintor& p, Vec2 meio, Vec2 raios, Cor cor) {
    // About one step for each grid cell of the outline: radius 20 gives 62.
    const int passos = std::max(8, static_cast<int>(std::max(raios.x, raios.y) * PI));
    // Far from everything, so the first cell is painted. Later ones equal to the one before are
    // skipped, or a translucent colour would darken there.
    Vec2 antes(1e9, 1e9);
    for (int i = 0; i < passos; ++i) {
        const Vec2 v = Vec2::do_angulo(2 * PI * i / passos);
        const Vec2 q = ((meio + Vec2(v.x * raios.x, v.y * raios.y)) / GRADE).arredondado() * GRADE;
        if (q.distancia(antes) > 0) p.ret({q, {GRADE, GRADE}}, cor);
        antes = q;
    }
}

void Fx::fio(Pintor& p, Vec2 de, Vec2 para, Cor cor) {
    // Both ends are painted: a length of 20 makes 10 steps and 11 cells, and a length of 0 still
    // takes one step.
    const int passos = std::max(1, static_cast<int>(de.distancia(para) / GRADE));
    for (int i = 0; i <= passos; ++i)
        p.ret({((de + (para - de) * (double(i) / passos)) / GRADE).arredondado() * GRADE, {GRADE, GRADE}},
              cor);
}
