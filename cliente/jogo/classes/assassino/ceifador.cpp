// The reaper: he cuts his way to a place and stays there a while. Whoever sent him can follow at once, or is fetched
// when he has arrived.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/assassino/assassino.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "motor/palco/palco.h"

namespace {

// ALTO lifts the drawn figure above its place on the ground. The click test in ao_evento uses the
// same shift, so the two must change together.
constexpr double TOQUE_PX = 34, ALTO = 30;
constexpr double SEGUE_PX = 700;  // the server grants one step of 900, and less to who has just run fast

}  // namespace

Tarefa<void> Assassino::ceifador(Uso u) {
    if (!u.mira) co_return;
    // The older reaper is not destroyed here; its own coroutine sees the flag and clears up after
    // itself.
    if (ceifador_) ceifador_->vai_embora = true;
    // The local pointer keeps this reaper alive and known even after ceifador_ has been given to
    // another.
    const auto c = ceifador_ = std::make_shared<Ceifador>();
    c->u = u, c->pos = P();
    const Vec2 para = u.mira->onde;
    golpear(para);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx_de(u, "fxSaidaFrames", P(), {.ms = 55, .camada = CamadaDeFx::CHAO});
    const double largo = u.talento("semSaida").ou("mult", 1), v = raw(u);
    const double vel = u["velM"] * METRO * (1 - u.talento("rastrosPesados")["lento"]);
    const double escala = largo > 1 ? u["escalaGrande"] : u["escala"];
    // The drawing holds the reaper weakly: it follows him while he exists and ends when he is told
    // to leave.
    fx_de(u, "effectFrames", c->pos,
          {.ms = 80,
           .enquanto =
               [w = std::weak_ptr(c)] {
                   const auto ele = w.lock();
                   return ele && !ele->vai_embora;
               },
           .segue = [w = std::weak_ptr(c)]() -> std::optional<Vec2> {
               const auto ele = w.lock();
               if (!ele) return {};
               return ele->pos;
           },
           .desloca = {0, -ALTO},
           .escala = escala,
           .vira = para.x < P().x});
    const auto cortar = [&](const Alvo& m, double fator, Cor cor) {
        jogo.combate->dano_sem_desvio(m, v * fator, cor);
    };

    // Each monster is cut once on the way, however many frames it stays within reach. The cuts
    // after he arrives do not look at this list.
    std::vector<Alvo> cortados;
    Monotonico antes = laco().agora();
    while (!c->vai_embora && c->pos.distancia(para) > 1) {
        co_await proximo_quadro();
        const Monotonico agora = laco().agora();
        // A slow frame counts as 0.1 s at most, so he does not skip over monsters: at 400 px per
        // second, a gap of 250 ms moves him 40 px and not 100.
        const double passo = vel * std::min(0.1, static_cast<double>(agora - antes) / 1000);
        antes = agora;
        const Vec2 falta = para - c->pos;
        // The last step is cut to what is left, so he does not overshoot and swing back.
        c->pos += falta.normal() * std::min(passo, falta.comprimento());
        for (const Alvo& m : vivos(c->pos, u["meiaLarguraM"] * largo * METRO + 8)) {
            if (std::ranges::find(cortados, m) != cortados.end()) continue;
            cortados.push_back(m);
            cortar(m, 1, "#d9b4ff");
        }
    }
    // When he was sent away or replaced on the road, there is no burst, no fetching and no stay.
    if (!c->vai_embora) {
        if (const auto t = u.talento("furiaSombria")) {
            const double raio = t["raioM"] * METRO;
            fx_de(u, "fxFuriaFrames", c->pos - Vec2(0, 12), {.ms = 45, .raio = raio});
            tremer(200, 0.006);
            for (const Alvo& m : vivos(c->pos, raio)) {
                cortar(m, t["fatorDano"], "#ff9de0");
                if (m && !m->caido())
                    jogo.habilidades->atordoar(m, t["atordMs"], {.estrelas = u.sk["fxStunFrames"]});
            }
        }
        // Comes after the burst. The fetching normally sends him off, so the stay below runs only
        // if it was refused or controleAbsoluto keeps him.
        if (u.talento("chegouHora")) ir_ao_ceifador(true);
        const double fica = u["ficaMs"];
        // One cut per full second: a stay of 3500 ms gives three, at 1, 2 and 3 seconds.
        for (int i = 0; i < static_cast<int>(fica / 1000) && !c->vai_embora; ++i) {
            // Ten short waits instead of one long one, so he reacts to being sent away within
            // about 100 ms.
            for (int k = 0; k < 10 && !c->vai_embora; ++k) co_await espera_ms(100);
            if (c->vai_embora) break;
            fx_de(u, "fxFuriaFrames", c->pos - Vec2(0, 12),
                  {.ms = 35, .raio = u["raioFicaM"] * largo * METRO, .alfa = 0.8});
            for (const Alvo& m : vivos(c->pos, u["raioFicaM"] * largo * METRO)) cortar(m, 1, "#d9b4ff");
        }
    }
    c->vai_embora = true;
    fx_de(u, "fxSomeFrames", c->pos, {.ms = 60, .escala = escala});
    // Lets go only if he is still the current one; otherwise a newer reaper would be lost.
    if (ceifador_ == c) ceifador_.reset();
}

void Assassino::ir_ao_ceifador(bool buscado) {
    const auto c = ceifador_;
    if (!c || c->vai_embora || jogo.vida->morto) return;
    // With this talent he is fetched at the end of the road, so a press or a click gets just a
    // message. The coroutine passes buscado to get through.
    if (!buscado && c->u.talento("chegouHora"))
        return jogo.dizer("Viagem Automática: no fim do caminho, o Ceifador busca você.");
    if (agua(c->pos)) return jogo.dizer("Ceifador: não dá pra cair na água.");
    // A refusal leaves the reaper as he was, so the player can come closer and try again.
    if (c->pos.distancia(P()) > SEGUE_PX) return jogo.dizer("Ceifador: longe demais para ir até ele.");
    fx_de(c->u, "fxSaidaFrames", P(), {.ms = 50, .camada = CamadaDeFx::CHAO});
    ir(c->pos);
    som().efeito("SFX_MAGIA_SOMBRIA");
    fx_de(c->u, "fxSaidaFrames", c->pos, {.ms = 50, .camada = CamadaDeFx::CHAO});
    if (const auto t = c->u.talento("uivoMedonho"))
        for (const Alvo& m : vivos(c->pos, t["raioM"] * METRO)) jogo.buffs->aplicar(m, Estado::Medo, t["ms"]);
    // With controleAbsoluto he stays after being followed, and can be followed again until his
    // time ends.
    if (!c->u.talento("controleAbsoluto")) c->vai_embora = true;
}

bool Assassino::antes_de_usar(const Valor& sk) {
    // While a reaper is out, the same skill means following him. It answers true even when the
    // following is refused, so that press does not send a second one.
    if (sk["combatProfile"].vista() != "cortaAlma" || !ceifador_ || ceifador_->vai_embora) return false;
    ir_ao_ceifador();
    return true;
}

void Assassino::ao_evento(Evento& e) {
    if (!ceifador_ || ceifador_->vai_embora || !e.clicou()) return;
    // The click is brought into world coordinates and measured against the lifted figure. One that
    // misses is not consumed and stays free for others.
    if (palco().para_mundo(e.pos).distancia(ceifador_->pos - Vec2(0, ALTO)) > TOQUE_PX) return;
    e.consumir();
    ir_ao_ceifador();
}
