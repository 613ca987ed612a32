// Ways to be elsewhere: at once, through light, or by a door.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double PASSA = 1.6;  // so much farther than the door's step he must go before it takes him back

}  // namespace

// Works like the skill's own force, but from the base60 and coefficient of a talent, so that the
// extra blasts here scale by their own numbers.
double Mago::raw_de(const Uso& u, const Efeito& t) const {
    return base_de(u, t["base60"], t["coefficient"]) * jogo.buffs->forca_mult();
}

// --- gone here, there again ---

Tarefa<void> Mago::teleporte(Uso u) {
    if (!u.mira || jogo.vida->morto) co_return;
    // The old place is kept before ir moves him, because the first smoke and the illusion belong
    // there.
    const Vec2 de = P(), para = u.mira->onde;
    if (const auto t = u.talento("lampejo")) duas_vezes(u, t["janelaMs"]);
    olhar(para);
    // Only a fight leaves an illusion behind. The fire trail goes before the ice trail, and with
    // neither the kind falls back to "basica". criar_ilusao may refuse and return null, which does
    // not matter here.
    if (em_batalha()) {
        const auto rastro = u.talento("trilhaFogo") ? u.talento("trilhaFogo") : u.talento("trilhaGelo");
        criar_ilusao({.tipo = rastro.valor()["ilusao"].texto("basica"), .origem = de});
    }
    fx_de(u, "fxFumacaFrames", de - Vec2(0, 14), {.ms = 55});
    som().efeito("SFX_PORTAL");
    // He is moved before the next effects start, since those follow him and the wave of
    // dissonancia spreads from the arrival.
    ir(para);
    fx_de(u, "fxFumacaFrames", para, {.ms = 55, .segue = eu({0, -10}), .camada = CamadaDeFx::ATRAS});
    fx_de(u, "effectFrames", para, {.ms = 50, .segue = eu({0, 5})});
    if (const auto t = u.talento("teleSeguro")) jogo.buffs->talent_buff("defesa", t["ms"]);
    if (const auto t = u.talento("inertiaFlux")) jogo.buffs->talent_buff("pressa", t["ms"]);
    if (const auto t = u.talento("dissonancia")) {
        const double raio = t["raioM"] * METRO;
        fx_de(u, "fxDissonanciaFrames", para, {.ms = 55, .camada = CamadaDeFx::CHAO, .raio = raio});
        for (const Alvo& m : vivos(para, raio)) {
            jogo.combate->hit_mob(m, raw_de(u, t), {.magico = true, .cor = "#e0a0ff"});
            if (m && !m->caido()) jogo.habilidades->atordoar(m, t["congelarMs"], {.gelo = true});
        }
    }
}

// --- illusions run there and become light ---

Tarefa<void> Mago::troca(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), corre = u["corridaMs"];
    golpear(onde);
    // These three talents pay out before the illusions are counted, so they work with none.
    // sem_quem_correr names the same three; a talent moved above or below the empty test has to
    // change there too.
    if (const auto t = u.talento("potencialLatente")) jogo.vida->curar(JS::round(st("maxHp") * t["frac"]));
    if (const auto t = u.talento("efeitoColateral")) jogo.buffs->talent_buff("furia", t["furiaMs"]);
    if (const auto t = u.talento("energiaResidual")) jogo.habilidades->adiantar(de("sosia").sk, t["ms"]);
    const auto todas = ilusoes();
    if (todas.empty()) co_return;
    double vida = 0;
    for (Ilusao* i : todas) {
        // Life is added up now, while the illusions are certainly there; after the wait only the
        // sums vida and n are used.
        vida += std::max(0.0, i->hp);
        const Vec2 dela = i->pos;
        const Vec2 v = onde - dela;
        // Six traces lie evenly on the way, but their delays go by the square root, so the light
        // seems to gain speed: with corre at 600, the one half way (k = 3) shows after about 424
        // ms.
        for (int k = 0; k < 6; ++k)
            fx_de(u, "fxRastroFrames", dela + v * (k / 6.0) - Vec2(0, 14),
                  {.ms = 50, .atraso = corre * std::sqrt(k / 6.0)});
        i->sumir(corre);
    }
    // Emptied at once, so that from here on they neither fill a place in criar_ilusao nor count in
    // ao_quadro. absorver is not called: this skill gives its own reward.
    ilusoes_.clear();
    const auto n = static_cast<double>(todas.size());
    co_await espera_ms(corre);
    fx_de(u, "fxAbsorveFrames", onde - Vec2(0, 20), {.ms = 45});
    co_await espera_ms(80);
    fx_de(u, "effectFrames", onde, {.ms = 70, .raio = raio, .alfa = 0.9});
    // The light is lost if he is dead or outside the circle when it arrives.
    if (jogo.vida->morto || P().distancia(onde) > raio) co_return;
    // Illusions with 300 life between them and curaMais at 0.2 heal 360; the strength below grows
    // with how many ran.
    jogo.vida->curar(JS::round(vida * (1 + u.talento("excessoEnergia")["curaMais"])));
    jogo.buffs->talent_buff("forca", u["forcaMs"], n * (1 + u.talento("distorcaoEspacial")["extra"]));
}

// --- two doors ---

struct Mago::Portal {
    Vec2 onde;
    bool azul = false;
    // The two times are moments on the JS::agora() clock: before livre_em the door does not take
    // him, at pulso_em the next pulse is due.
    double hp = 0, max = 0, livre_em = 0, pulso_em = 0;
    int usos = 0;
};

namespace {
struct Bateu {
    // Kept on the monster and not on the door, so a blow at one door also delays its next blow at
    // the other.
    double livre_em = 0;
};
}  // namespace

Tarefa<void> Mago::portais(Uso u) {
    if (!u.mira) co_return;
    const Vec2 la = u.mira->onde;
    golpear(la);
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    // The end time doubles as the name of this pair: a later cast writes its own into
    // portais_ate_, and abertos() turns false for the older one.
    const double agora = JS::agora(), ate = portais_ate_ = agora + u["durMs"];
    const double vida = JS::round(st("maxHp") * u["vidaFrac"]);
    // The red door opens beside him on the side he faces, the blue one at the aimed point.
    const double lado = jogo.jogador->facing == "left" ? -1 : 1;
    // Shared because the drawing of the life bars holds the pair too and may outlast this
    // coroutine.
    const auto ps = std::make_shared<std::array<Portal, 2>>();
    (*ps)[0] = {
        .onde = P() + Vec2(lado * u["ladoM"] * METRO, 4), .hp = vida, .max = vida, .pulso_em = agora + 1000};
    (*ps)[1] = {.onde = la, .azul = true, .hp = vida, .max = vida, .pulso_em = agora + 1000};
    const auto abertos = [this, ate] { return portais_ate_ == ate && JS::agora() < ate; };
    som().efeito("SFX_PORTAL");
    for (const Portal& p : *ps) {
        fx_de(u, p.azul ? "fxPortalAzulFrames" : "fxPortalVermelhoFrames", p.onde,
              {.ms = 80, .enquanto = abertos, .linha = p.onde.y, .escala = 0.55, .ancora = Vec2(0.5, 0.82)});
        Fx::desenho(jogo, p.onde, 0,
                    [ps, i = p.azul ? 1 : 0](Pintor& pintor, double) {
                        const Portal& dele = (*ps)[static_cast<size_t>(i)];
                        pintor.ret({-16, 6, 32, 5}, "#1a0f0a");
                        // The bar is 30 wide when full, so 50 of 200 life draws 7.5. The divisor
                        // is at least 1, which avoids dividing by zero.
                        pintor.ret({-15, 7, 30 * std::clamp(dele.hp / std::max(1.0, dele.max), 0.0, 1.0), 3},
                                   "#c58cf0");
                    },
                    {.enquanto = abertos, .camada = CamadaDeFx::FRENTE});
    }
    const auto pulsa = u.talento("pulsante");
    const Portal* fora = nullptr;  // where he came out: it does not take him back at once
    bool inteiros = true;
    // One turn for each frame, until a door breaks or wears out, the time is up or a new pair
    // takes over. His death does not close the doors; it only keeps him from passing.
    while (inteiros && abertos()) {
        co_await proximo_quadro();
        for (Portal& p : *ps) {
            if (pulsa && JS::agora() >= p.pulso_em) {
                // Counted from the last due time and not from now, so a late frame does not shift
                // the beat: due at 1000, seen at 1016, next at 2000.
                p.pulso_em += 1000;
                const double raio = pulsa["raioM"] * METRO;
                fx_de(u, "fxPulsoFrames", p.onde, {.ms = 55, .camada = CamadaDeFx::CHAO, .raio = raio});
                for (const Alvo& m : vivos(p.onde, raio))
                    jogo.combate->hit_mob(m, raw_de(u, pulsa), {.magico = true, .cor = "#e0a0ff"});
            }
            for (const Alvo& m : vivos(p.onde, 1.2 * METRO)) {
                auto& b = m->lembrar<Bateu>();
                if ((m->st != 'c' && m->st != 'a') || JS::agora() < b.livre_em) continue;
                b.livre_em = JS::agora() + u["golpeMs"];
                // A blow costs the door at least 1 life, and 10 is used where the monster's data
                // give no atq.
                const double dano = std::max(1.0, JS::round(JS::ou(m->t["atq"], 10.0)));
                p.hp -= dano;
                texto(p.onde - Vec2(0, 70), "-" + texto_de_numero(dano), "#c58cf0");
            }
            // One broken door ends both, and once false this stays false, whatever the other door
            // has left.
            inteiros = inteiros && p.hp > 0;
        }
        if (!inteiros || jogo.vida->morto || jogo.jogador->passos.preso()) continue;
        for (size_t i = 0; i < 2; ++i) {
            Portal& p = (*ps)[i];
            const double longe = P().distancia(p.onde), entra = u["entraM"] * METRO;
            // Having come out here, he stands inside the door's reach and would be sent back in
            // the next frame. With entraM at 1 he enters within 1 metre, but must first go beyond
            // 1.6 to free it.
            if (fora == &p) {
                if (longe > entra * PASSA) fora = nullptr;
                continue;
            }
            if (longe > entra || !atravessar(u, p, (*ps)[1 - i])) continue;
            fora = &(*ps)[1 - i];
            // Uses are counted on the door he entered, not on the pair: with maxUsos at 3, the
            // third passage through the same door closes both.
            if (const auto t = u.talento("portalInstavel"); t && p.usos >= t["maxUsos"]) inteiros = false;
            break;
        }
    }
    // A new pair closes the old one quietly.
    if (portais_ate_ != ate) co_return;
    // Set before the closing, so that abertos() fails and the pictures end even when a door broke
    // ahead of time.
    portais_ate_ = 0;
    fechar_portais(u, ps->data());
}

// Returns true only if he was moved; the caller then bars the door of arrival.
bool Mago::atravessar(const Uso& u, Portal& p, const Portal& para) {
    const auto solto = u.talento("portalInstavel");
    // With portalInstavel there is no pause between passages; the count of uses limits them
    // instead.
    if (!solto && JS::agora() < p.livre_em) return false;
    if (u.talento("duploElemental") && em_batalha())
        criar_ilusao({.tipo = p.azul ? "gelida" : "flamejante", .origem = P()});
    fx_de(u, "effectFrames", P() - Vec2(0, 26), {.ms = 45});
    ir(para.onde + Vec2(0, 2));
    fx_de(u, "effectFrames", para.onde - Vec2(0, 26), {.ms = 45});
    som().efeito("SFX_PORTAL");
    // Only the entered door must rest; the one he comes out of keeps its own time.
    p.livre_em = JS::agora() + u["usoCdMs"];
    ++p.usos;
    if (const auto t = u.talento("portalSeguro")) jogo.buffs->talent_buff("defesa", t["ms"]);
    if (solto) jogo.buffs->talent_buff("pressa", solto["pressaMs"]);
    return true;
}

// With desestabilizacao each door bursts by itself, so a monster near both is struck twice.
void Mago::fechar_portais(const Uso& u, const Portal* ps) {
    const auto t = u.talento("desestabilizacao");
    for (size_t i = 0; i < 2; ++i) {
        fx_de(u, "effectFrames", ps[i].onde - Vec2(0, 26), {.ms = 50, .escala = 1.3});
        if (!t) continue;
        const double raio = t["raioM"] * METRO;
        fx_de(u, "fxExplodeFrames", ps[i].onde, {.ms = 60, .raio = raio});
        tremer(200, 0.005);
        for (const Alvo& m : vivos(ps[i].onde, raio)) {
            jogo.combate->hit_mob(m, raw_de(u, t), {.magico = true, .cor = "#e0a0ff"});
            if (m && !m->caido()) jogo.habilidades->atordoar(m, t["atordMs"]);
        }
    }
}
