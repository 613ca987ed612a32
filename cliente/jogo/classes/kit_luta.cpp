// What skills do to others: casts, damage, flights, pushes, and the pictures that records name.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogo/classes/kit.h"
#include "cliente/jogo/combate/na_luta.h"
#include "cliente/jogo/efeitos.h"
#include "comum/acaso.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double ESCALA_DE_FX = 2, ESCALA_DE_REGISTRO = 1.4;

// Only his picture rises: the shadow stays on the ground. However the leap ends, he stands again.
class NoAr {
  public:
    // A null actor is allowed and makes every call do nothing; saltar() relies on this for a move
    // without height.
    explicit NoAr(Ator* a) : ator_(a), chao_(a && a->sprite() ? a->sprite()->desvio.y : 0) {}
    ~NoAr() { erguer(0); }
    NoAr(const NoAr&) = delete;
    void erguer(double px) const {
        // The offset is divided by the sprite's vertical scale, so 40 px at scale 2 move it by 20.
        // The floor of 0.1 keeps a sprite squeezed flat from dividing by zero.
        if (ator_ && ator_->sprite())
            ator_->sprite()->desvio.y = chao_ - px / std::max(0.1, ator_->sprite()->escala.y);
    }

  private:
    Ref<Ator> ator_;
    double chao_;
};

}  // namespace

// --- casting ---

Tarefa<bool> Kit::conjurar(double ms) {
    // `preso` must stay a named local: it lives in the coroutine across the wait and holds his
    // steps until the cast is over.
    const auto preso = jogo.jogador->passos.segurar();
    Efeitos::barra_lancar(jogo, ms);
    co_await espera_ms(ms);
    co_return !jogo.vida->morto;
}

Tarefa<bool> Kit::conjurar(Uso u) {
    const double ms = u.geral("castMs");
    // The frames share out the cast time, but none is shorter than 40 ms: 1200 ms over 8 frames
    // give 150 each, 400 ms over 20 would give 20 and are raised to 40. A record without frames
    // counts as one, which avoids a division by zero.
    const double n = std::max<double>(1, static_cast<double>(u.sk["fxCastFrames"].tamanho()));
    const Vec2 pes(0, u.sk["fxCastOffsetY"].real(0));
    fx_de(u, "fxCastFrames", P() + pes,
          {.ms = std::max(40.0, ms / n), .segue = eu(pes), .camada = CamadaDeFx::ATRAS});
    co_return co_await conjurar(ms);
}

Tarefa<void> Kit::saltar(Vec2 para, double ms, double altura) {
    const auto preso = jogo.jogador->passos.segurar();
    const Vec2 de = P();
    const NoAr no_ar(altura > 0 ? jogo.jogador->ator : nullptr);
    // Testing `voo` is what moves the time on. The body still runs once with the part at 1, so an
    // undisturbed move ends exactly on `para`; death stops it where he is.
    for (Percurso voo(ms); voo && !jogo.vida->morto; co_await proximo_quadro()) {
        ir(de + (para - de) * voo.freando());
        // The height follows half a sine wave: 0 at the start, `altura` at half time, 0 on
        // landing. The way along the ground is eased instead, so at half time he has already
        // covered 1 - 0.5^3 = 87.5% of it.
        no_ar.erguer(std::sin(PI * voo.parte()) * altura);
    }
}

// --- damage ---

double Kit::base(const Uso& u, double fator) const {
    return u ? base_de(u, u.geral("base60"), u.geral("coefficient")) * fator : 0;
}

double Kit::base_de(const Uso& u, double base60, double coeficiente) const {
    const Valor& ch = estado().character;
    const double s = st(jeito_.magico ? "mag" : "atq");
    const double s60 = JS::ou(RegrasHab::spec(ch)["attributes"][jeito_.magico ? "mag60" : "atq60"], 1.0);
    // With base60 100, coefficient 0.5, a stat of 200 and a reference of 100, this is 100 * 200 /
    // 100 + 200 * 0.5 = 300. A talent power of 0.1 makes it 330, before the multiplier for his
    // level.
    return (base60 * s / s60 + s * coeficiente) * (1 + RegrasHab::mods(ch, u.sk).power) *
           HabilidadesCliente::stage_mult(estado().nivel());
}

double Kit::raw(const Uso& u, double fator) const {
    // The buffs count as they stand at this call. A skill that calls raw() before it waits fixes
    // its damage at the cast, while bater() reckons it at the moment of the hit.
    double r = base(u, fator) * jogo.buffs->forca_mult() * fator_do_kit(u);
    for (NaLuta* quem : jogo.na_luta) r *= quem->mult_raw(u.sk);
    return r;
}

// ao_bater() runs first because it may still change the blow as well as scale it. When no damage
// lands, neither the talents nor acertou() follow. The monster may be dead on return, so callers
// must test it again before they put anything more on it.
double Kit::bater(const Uso& u, const Alvo& m, double fator, Golpe g) {
    if (!m) return 0;
    if (jeito_.magico) g.magico = true;
    const double mais = ao_bater(u, m, g);
    const double dano = jogo.combate->hit_mob(m, raw(u, fator) * mais, g);
    if (dano <= 0) return 0;
    if (jeito_.reacoes) reagir(u, m, dano, g);
    acertou(u, m, dano, g);
    return dano;
}

// In the order in which they were chosen, as long as there is somebody to act on.
void Kit::reagir(const Uso& u, const Alvo& m, double dano, const Golpe& g) {
    for (const Valor& v : u.talentos()) {
        std::string_view tipo = v["tipo"].vista();
        // A talent's type carries the kit's own prefix: for the block "bk", "bkSangra" is read as
        // "Sangra". Talents with another prefix are passed over.
        if (!tipo.starts_with(jeito_.bloco)) continue;
        tipo.remove_prefix(jeito_.bloco.size());
        const Efeito t(v);
        // Healing needs no living target, so it stands ahead of the two checks below. With `frac`
        // 0.05 a hit of 200 gives back 10, and a hit of 5 still gives 1.
        if (tipo == "CuraDano") jogo.vida->curar(std::max(1.0, JS::round(dano * t["frac"])));
        if (g.sem_efeitos) continue;
        if (!m || m->caido()) return;
        const double n = t["n"];
        if (tipo == "Sangra") jogo.buffs->sangrar(m, n, t["ms"]);
        if (tipo == "Atordoa") jogo.habilidades->atordoar(m, controle_ms(t["ms"]));
        if (tipo == "Lento") jogo.buffs->aplicar(m, Estado::Desaceleracao, controle_ms(t["ms"]));
        if (tipo == "Fraqueza") jogo.buffs->aplicar(m, Estado::Fraqueza, t["ms"], n);
        if (tipo == "Vulneravel") jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t["ms"], n);
        if (tipo == "Corrosao") jogo.buffs->aplicar(m, Estado::Corrosao, t["ms"]);
        if (tipo == "Queima") jogo.buffs->dot_mob(m, Estado::Queimadura, n, t["ms"]);
        if (tipo == "Medo") jogo.buffs->aplicar(m, Estado::Medo, t["ms"]);
        if (tipo == "Cego") jogo.buffs->aplicar(m, Estado::Cegueira, t["ms"]);
        if (tipo == "Silencia") jogo.buffs->aplicar(m, Estado::Silenciamento, t["ms"]);
    }
}

// --- what flies ---

Tarefa<Chegada> Kit::voar(Voo v) {
    if (!v.parte.empty()) v.quadros = Fx::parte(jeito_.arte, v.parte);
    // The result is shared with the callback because the flight may still hold that callback when
    // this coroutine is gone. A `fim` set by the caller is replaced here.
    const auto fim = std::make_shared<std::optional<Chegada>>();
    v.fim = [fim](const Chegada& c) { *fim = c; };
    const Ref<Visual> voando = v.lancar(jogo);
    while (!*fim && voando) co_await proximo_quadro();
    // If the picture vanishes without reporting an arrival, the wait ends too, and the answer is a
    // miss at the starting point.
    co_return fim->value_or(Chegada{false, v.de});
}

double Kit::sorteio() { return sorte()(); }

// --- pushing and pulling ---

void Kit::puxar(const Alvo& m, Vec2 centro, double px, double folga, double ms) {
    if (!m) return;
    const Vec2 v = centro - m->pos;
    // From 100 px away with a `folga` of 30, a pull of 200 moves it 70 and a pull of 50 moves it
    // 50. Closer than `folga` the result is negative and it stays put, instead of being pushed
    // away.
    const double anda = std::min(px, v.comprimento() - folga);
    if (anda > 0) jogo.monstros->empurrao(m, m->pos + v.normal() * anda, ms);
}

void Kit::empurrar(const Alvo& m, Vec2 rumo, double px, double ms) {
    if (m && px > 0) jogo.monstros->empurrao(m, m->pos + rumo.normal() * px, ms);
}

// --- to see ---

Visual* Kit::fx_de(const Uso& u, std::string_view chave, Vec2 onde, OpcoesDeFx o) const {
    // Scales multiply: a record without `fxScale` is drawn at 1.4 / 2 = 0.7, and a caller's 0.6 on
    // top of that gives 0.42.
    o.escala *= ESCALA_DE_REGISTRO * u.geral("fxScale", 1) / ESCALA_DE_FX;
    return Fx::tocar(jogo, Fx::nomes(u.sk[chave]), onde, o);
}
