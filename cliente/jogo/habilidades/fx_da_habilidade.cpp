// What the record of a skill says of its looks.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/voo.h"
#include "cliente/jogo/jogo.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double ESCALA = 1.4 * Fx::PIXEL, VOO_MAXIMO_MS = 6000;
constexpr Vec2 PEITO{0, -25};  // of whoever casts, from the feet

using Seguir = std::function<std::optional<Fx::Alvo>()>;

// Builds a Voo from the record and sends it off. A followed monster is asked for anew through
// `monstro`, so the flight aims at its present middle, and gets nothing once the monster is gone.
// The closure for the end takes `sk` by value because it outlives this call.
void lancar(Jogo& jogo, const Valor& sk, Vec2 de, Vec2 para, const Seguir& monstro) {
    const double quadro_ms = JS::ou(sk["fxFrameMs"], 70.0);
    Voo v{.de = de, .para = para, .vel = JS::ou(sk["fxProjectileSpeed"], 10.0) * METRO};
    if (monstro)
        v.segue = [monstro] {
            const auto m = monstro();
            return m ? std::optional(m->meio()) : std::nullopt;
        };
    v.limite_ms = VOO_MAXIMO_MS, v.ms = quadro_ms;
    v.quadros = Fx::nomes(sk["effectFrames"]);
    // fxScale 2 with fxAreaEscala 1.5 gives 1.4 * 2 * 1.5 = 4.2 times Fx::PIXEL. The impact below
    // has a scale of its own, falls back to fxScale and leaves fxAreaEscala out.
    v.escala = ESCALA * JS::ou(sk["fxScale"], 1.0) * JS::nz(sk["fxAreaEscala"], 1).real();
    if (!sk["fxRotate"].logico(true)) v.como = Postura::DE_PE;
    v.fim = [&jogo, sk, quadro_ms](const Chegada& c) {
        const double escala = ESCALA * JS::ou(sk["fxImpactScale"], JS::ou(sk["fxScale"], 1.0));
        Fx::tocar(jogo, sk["fxImpactFrames"], c.onde,
                  {.ms = quadro_ms, .camada = CamadaDeFx::FRENTE, .escala = escala});
    };
    v.lancar(jogo);
}

}  // namespace

void Fx::da_habilidade(Jogo& jogo, const Valor& sk, const Lugar& lugar, Ator* quem) {
    if (!jogo.na_cena() || !jogo.mundo || !jogo.jogador) return;
    const std::string pedido = JS::texto(sk["fxAt"]);
    // The record's own fxAt wins over the caller's place, unless it is empty or "auto".
    const std::string onde = pedido.empty() || pedido == "auto" ? lugar.where : pedido;
    const Ref<Visual> de = quem ? static_cast<Visual*>(quem) : jogo.jogador;
    const bool esquerda = (quem ? quem->dir : jogo.jogador->facing) == "left";
    // Facing left mirrors the sideways offset too: an fxOffsetX of 12 becomes -12, while fxOffsetY
    // stays.
    const bool vira = sk["fxFlip"].logico() && esquerda;
    const Vec2 desvio(sk["fxOffsetX"].real() * (vira ? -1 : 1), sk["fxOffsetY"].real());
    const auto peito = [de] { return de->posicao_global() + PEITO; };
    // Asked once beforehand: a follow that already yields nothing counts as none, and the picture
    // keeps to its fixed point.
    const Seguir monstro = lugar.follow && lugar.follow() ? lugar.follow : nullptr;

    if (onde == "projectile") {
        if (sk["effectFrames"].vazio()) return;
        // Only the hero's own cast starts from the hand. Another caster, or a hand that can't be
        // found, starts from the chest plus the offset.
        const auto mao = quem ? std::nullopt : Efeitos::ponto_mao(jogo, sk);
        const Vec2 saida = mao.value_or(peito() + desvio);
        return lancar(jogo, sk, saida, lugar.tgt.value_or(saida), monstro);
    }

    OpcoesDeFx o{.ms = JS::ou(sk["fxFrameMs"], 70.0),
                 .voltas = static_cast<int>(JS::ou(sk["fxLoops"], 1.0)),
                 .desloca = desvio,
                 .camada = CamadaDeFx::FRENTE,
                 .escala = ESCALA * JS::ou(sk["fxScale"], 1.0) * JS::nz(sk["fxAreaEscala"], 1).real(),
                 .vira = vira};
    if (sk["fxLayer"].vista() == "behind") {
        // A picture "behind" lies on the ground layer only if no front frames are asked for. With
        // some, it stays in front and their number goes along in `frente`.
        o.frente = static_cast<int>(sk["fxFrontFrames"].inteiro());
        if (o.frente <= 0) o.camada = CamadaDeFx::CHAO;
    }
    Vec2 ponto = lugar.onde;
    if (onde == "hero") {
        ponto = peito();
        o.segue = [de, peito] { return de ? std::optional(peito()) : std::nullopt; };
    } else if (onde == "area" || onde == "target") {
        if (lugar.where == "hero" && lugar.tgt) ponto = *lugar.tgt;
        if (onde == "target" && monstro)
            o.segue = [monstro] {
                const auto m = monstro();
                return m ? std::optional(m->pe - Vec2(0, m->altura)) : std::nullopt;
            };
    }
    tocar(jogo, sk["effectFrames"].tamanho() > 0 ? sk["effectFrames"] : lista({sk["icon"]}), ponto, o);
}
