// What lies on the ground and waits: jaws, mines, a net, and a scarecrow that everybody hates.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/sobrevivente/sobrevivente.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/palco/pintor.h"

namespace {

// How long a struck scarecrow shakes, and how near to it a monster counts as arrived and loses its
// mark.
constexpr double TREME_MS = 250, JUNTO_PX = 24;

// Read from the character at each call, not kept, so a change in him shows at once.
Valor regras() { return RegrasHab::spec(estado().character)["armadilhas"]; }

}  // namespace

// --- what all traps share ---

Sobrevivente::Feitio Sobrevivente::feitio(const Uso& u) {
    // Leaves the blast radius unset: whoever hands the result to panela must fill in raio first.
    return {.arma_ms = u["armaMs"], .dura_ms = u["duraMs"], .gatilho = u["gatilhoM"] * METRO};
}

// One more than fits: the oldest goes, or this one when there may be none. Mines of a field do not count.
std::shared_ptr<Sobrevivente::Arma> Sobrevivente::nova(Vec2 onde, const Feitio& f) {
    // The lists hold only weak pointers. A trap exists as long as its own coroutine keeps the
    // pointer returned here, so the caller must hold it to the end.
    const auto a = std::make_shared<Arma>(Arma{.onde = onde});
    auto& todas = f.campo ? campo_ : armas_;
    // Traps that have ended go first; otherwise they would take up room, and the lock() below
    // would give null.
    std::erase_if(todas, [](const auto& w) { return w.expired(); });
    // A trap that neither counts nor belongs to a field enters no list, so nothing can push it out
    // or light it from afar.
    if (f.conta || f.campo) todas.push_back(a);
    const double max = std::max(0.0, passiva("svBolsa").ou("max", regras()["max"].real()));
    // With room for two, the third makes three and the first is told to go. With room for none,
    // the first in the list is the new one itself. The flag removes nothing by itself: the trap's
    // coroutine reads it while waiting for prey.
    for (; f.conta && static_cast<double>(todas.size()) > max; todas.erase(todas.begin()))
        todas.front().lock()->fora = true;
    return a;
}

void Sobrevivente::prender(const Alvo& m, double ms) {
    if (m && !m->caido()) jogo.buffs->aplicar(m, Estado::Enraizado, ms + passiva("svNo")["ms"]);
}

void Sobrevivente::marcar_presa(const Alvo& m) {
    if (const auto p = passiva("svPresa"); p && m && !m->caido())
        jogo.buffs->aplicar(m, Estado::Vulnerabilidade, p["ms"], p["n"]);
}

// Callers await this, so what follows happens on landing. The name of the picture comes by value
// because the coroutine outlives the call that started it.
Tarefa<void> Sobrevivente::arremessar(std::string parte, Vec2 para, double ms, double escala) {
    const Vec2 de = P() - Vec2(0, 14);
    // Longer throws fly higher: 100 pixels rise 46, and from about 147 on it stays at 60.
    const double alto = std::min(60.0, 16 + 0.3 * de.distancia(para));
    fx("LANCA", mao(), {.ms = 45, .camada = CamadaDeFx::FRENTE, .vira = para.x < de.x});
    fx(parte, de,
       {.ms = 70,
        .dur = ms,
        .volta_em = 0,
        .camada = CamadaDeFx::FRENTE,
        .escala = escala,
        .cada = [=](Visual& v, double t) {
            // The sine is 0 at both ends, so the thing leaves his hands and lands exactly on the
            // spot, highest halfway.
            const double k = std::clamp(t / ms, 0.0, 1.0);
            v.posicao = de + (para - de) * k - Vec2(0, std::sin(PI * k) * alto);
        }});
    co_await espera_ms(ms);
    poeira(para, 16);
}

// --- jaws ---

Tarefa<void> Sobrevivente::dentes(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    golpear(onde);
    co_await arremessar("DENTES_FECHA", onde, 360, 0.7);
    // Started on its own rather than awaited: the cast ends when the jaws land, and they wait
    // without it.
    iniciar(mordida(u, onde, feitio(u)));
}

Tarefa<void> Sobrevivente::mordida(Uso u, Vec2 onde, Feitio f) {
    // Not idle: this pointer keeps the trap alive in the lists, and fora is read through it.
    const auto eu_aqui = nova(onde, f);
    // Counted from the landing, so arming and every hold use up the same lifetime.
    const double ate = JS::agora() + f.dura_ms;
    const OpcoesDeFx no_chao{.desloca = Vec2(0, -8), .linha = onde.y - 6, .escala = f.escala};
    const auto mostrar = [&](std::string_view parte, double ms, double dur,
                             std::function<bool()> enquanto = {}) {
        OpcoesDeFx o = no_chao;
        if (parte == "DENTES_FECHA") o.linha = onde.y + 8;  // round the feet of whom they caught
        o.ms = ms, o.dur = dur, o.enquanto = std::move(enquanto), o.some = dur > 0 ? 300 : 0;
        fx(parte, onde, o);
    };
    double arma = f.arma_ms;
    // The first arming takes the skill's time, later ones 500 ms. With svRearma at 2 the jaws can
    // bite three times.
    for (double vezes = 1 + u.soma("svRearma", "n"); vezes > 0; --vezes, arma = 500) {
        mostrar("DENTES_ARMA", arma / 7, 0);
        co_await espera_ms(arma);
        // The picture of the open jaws lasts as long as this token. It watches through a weak
        // pointer, so the picture also ends when the coroutine returns early and the token dies
        // with it.
        auto pronta = std::make_shared<bool>(true);
        mostrar("DENTES_PRONTA", 160, 0, [w = std::weak_ptr(pronta)] { return !w.expired(); });
        Alvo presa;
        while (!presa.existe()) {
            // Asked only while waiting for prey. Jaws that are pushed out or expire during a hold
            // finish that hold first.
            if (eu_aqui->fora || JS::agora() >= ate) {
                poeira(onde, 14);
                co_return;
            }
            if (const auto la = perto(onde, f.gatilho); !la.empty())
                presa = la.front();
            else
                co_await proximo_quadro();
        }
        pronta.reset();
        const double segura = u["prendeMs"] + u.soma("svPrendeMais", "ms");
        mostrar("DENTES_FECHA", 55, segura);
        som().efeito("SFX_FORJA");
        // The prey is drawn to the middle first, and the bite falls 60 ms later.
        puxar(presa, onde + Vec2(0, 2), 30, 0, 160);
        co_await espera_ms(60);
        // A bite that deals nothing neither holds nor marks, yet it uses up one of the closings.
        if (bater(u, presa) > 0) prender(presa, segura), marcar_presa(presa);
        // The hold runs out before the jaws arm again, or they could close anew on the prey they
        // still have.
        co_await espera_ms(segura);
    }
}

// --- mines ---

Tarefa<void> Sobrevivente::mina(Uso u) {
    if (!u.mira) co_return;
    golpear(u.mira->onde);
    Feitio f = feitio(u);
    // feitio does not give the blast radius, and panela cannot do without it.
    f.raio = u.raio();
    iniciar(lancar_mina(u, u.mira->onde, f, 0));
}

Tarefa<void> Sobrevivente::campo(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio();
    golpear(onde);
    const int n = static_cast<int>(u["minas"] + u.soma("svMinasMais", "n"));
    Feitio f = feitio(u);
    // Out of the count, these mines never push out his other traps; campo puts them in the list
    // that the chain reaction reads. The blast has a radius of its own, since u.raio() here is the
    // size of the field.
    f.conta = false, f.campo = true, f.raio = u["raioExpM"] * METRO, f.escala = 0.75;
    for (int i = 0; i < n; ++i) {
        // Evenly spaced round a ring flattened to 0.55 of its height: four mines stand at 0.5,
        // 2.07, 3.64 and 5.21 radians. With more than three, the first lies in the middle instead.
        const double ang = 2 * PI * i / n + 0.5,
                     r = n > 3 && i == 0 ? 0 : raio * (0.5 + 0.3 * acaso(3.7 * i));
        // Thrown 90 ms apart, so the fifth leaves after 360.
        iniciar(lancar_mina(u, onde + Vec2(std::cos(ang), std::sin(ang) * 0.55) * r, f, i * 90.0));
    }
    co_return;
}

Tarefa<void> Sobrevivente::lancar_mina(Uso u, Vec2 onde, Feitio f, double atraso) {
    co_await espera_ms(atraso);
    co_await arremessar("MINA_VOA", onde, 380, f.escala);
    iniciar(panela(u, onde, f));
}

Tarefa<void> Sobrevivente::panela(Uso u, Vec2 onde, Feitio f) {
    const auto eu_aqui = nova(onde, f);
    const double ate = JS::agora() + f.dura_ms;
    const Vec2 sobe(0, -6);
    fx("MINA_ENTERRA", onde, {.ms = f.arma_ms / 8, .desloca = sobe, .linha = onde.y - 4, .escala = f.escala});
    // A neighbour's blast can cut the arming short; being pushed out is noticed only once it has
    // armed.
    for (const double pronta = JS::agora() + f.arma_ms; JS::agora() < pronta && !eu_aqui->aceso;)
        co_await proximo_quadro();
    auto deitada = std::make_shared<bool>(true);
    fx("MINA_PRONTA", onde,
       {.ms = 150,
        .enquanto = [w = std::weak_ptr(deitada)] { return !w.expired(); },
        .desloca = sobe,
        .linha = onde.y - 4,
        .escala = f.escala});
    // Three ways out: lit by another, it skips this loop or leaves it; pushed out or too old, it
    // vanishes without a blast; with someone in reach, it goes on to the fuse. Age is asked first,
    // so an expired mine does not go off even with a monster on it.
    while (!eu_aqui->aceso) {
        if (eu_aqui->fora || JS::agora() >= ate) {
            poeira(onde, 14);
            co_return;
        }
        if (!vivos(onde, f.gatilho).empty()) break;
        co_await proximo_quadro();
    }
    deitada.reset();
    // Lit by a neighbour it burns for 140 ms, stepped on for 260, which makes a chain run quicker
    // than a single mine.
    const double pavio = eu_aqui->aceso ? 140 : 260;
    fx("MINA_PAVIO", onde,
       {.ms = 60, .dur = pavio, .volta_em = 0, .desloca = sobe, .linha = onde.y - 4, .escala = f.escala});
    co_await espera_ms(pavio);
    explosao(onde, f.raio, !f.campo);
    // Whoever is in reach when it blows is hit, not whoever set it off: a monster can leave during
    // the fuse, and others can walk in.
    for (const Alvo& m : vivos(onde, f.raio))
        if (bater(u, m, 1, {.cor = "#ffb070"}) > 0 && m && !m->caido()) {
            jogo.buffs->dot_mob(m, Estado::Queimadura, u["queimaN"] + u.soma("svQueimaMais", "n"),
                                u["queimaMs"]);
            marcar_presa(m);
        }
    if (u.talento("svChaoFogo")) iniciar(chao_em_fogo(u, onde, f.raio * 0.85));
    // Only mines of a field light others, and only mines of a field are lit. Each one lit does the
    // same in its turn, so the chain can cross the field further than one radius. This mine finds
    // itself in the list too, but is already past every check of the flag.
    if (const auto t = u.talento("svCadeia"); t && f.campo)
        for (const auto& w : campo_)
            if (const auto outra = w.lock(); outra && outra->onde.distancia(onde) <= t["raioM"] * METRO)
                outra->aceso = true;
}

Tarefa<void> Sobrevivente::chao_em_fogo(Uso u, Vec2 onde, double raio) {
    const auto t = u.talento("svChaoFogo");
    const double ms = t["ms"];
    for (int i = 0; i < 9; ++i) {
        // The square root spreads the flames over the whole disc; without it they would crowd the
        // middle.
        const double ang = 2 * PI * acaso(3.7 * i + onde.x), r = raio * std::sqrt(acaso(1.3 * i + onde.y));
        const Vec2 aqui = onde + Vec2(std::cos(ang), std::sin(ang) * 0.45) * r;
        fx("FOGO_CHAO", aqui,
           {.ms = 80.0 + 7 * i,
            .dur = ms,
            .volta_em = 0,
            .some = ms * 0.2,
            .desloca = {0, -28},
            .linha = aqui.y + 1});
    }
    // Whole seconds only: 2500 ms burn at 1000 and 2000. Those inside are looked up each time, so
    // the fire hurts whoever stands in it then.
    for (double s = 1000; s <= ms; s += 1000) {
        co_await espera_ms(1000);
        for (const Alvo& m : vivos(onde, raio)) bater(u, m, t["fator"], {.cor = "#ff9a50"});
    }
}

// --- net ---

Tarefa<void> Sobrevivente::rede(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde, de = P() - Vec2(0, 18);
    const double raio = u.raio(), voo = u["vooMs"];
    const double segura = u["prendeMs"] + u.soma("svPrendeMais", "ms");
    golpear(onde);
    fx("LANCA", mao(), {.ms = 45, .camada = CamadaDeFx::FRENTE, .vira = onde.x < de.x});
    fx("REDE_VOO", de,
       {.ms = voo / 8, .camada = CamadaDeFx::FRENTE, .raio = raio, .cada = [=](Visual& v, double t) {
            // The net starts fast and brakes: at half the time it has gone 0.875 of the way. Its
            // arc is run 1.1 times as fast, so it is down at about 0.91 of the flight and slides
            // the rest.
            const double k = std::clamp(t / voo, 0.0, 1.0), e = 1 - std::pow(1 - k, 3);
            v.posicao = de + (onde - de) * e - Vec2(0, std::sin(PI * std::min(1.0, 1.1 * k)) * 50);
        }});
    co_await espera_ms(voo);
    tremer(80, 0.002);
    poeira(onde, raio);
    fx("REDE_CHAO", onde, {.ms = 140, .dur = segura, .some = 400, .linha = onde.y + 12, .raio = raio});
    // These flames are only for show; the burn itself is given to each caught monster below.
    if (u.talento("svQueima"))
        for (int i = 0; i < 7; ++i) {
            const double ang = 2 * PI * i / 7 + 0.3, r = raio * (0.3 + 0.6 * acaso(i));
            const Vec2 aqui = onde + Vec2(std::cos(ang), std::sin(ang) * 0.42) * r;
            fx("FOGO_CHAO", aqui,
               {.ms = 85.0 + 6 * i,
                .dur = segura,
                .volta_em = 0,
                .some = 300,
                .desloca = {0, -28},
                .linha = aqui.y + 13});
        }
    // It has no numbers of its own: it holds, whether it hurts or not.
    for (const Alvo& m : vivos(onde, raio)) {
        if (const auto t = u.talento("svPuxa")) puxar(m, onde, t["m"] * METRO);
        if (raw(u) > 0) bater(u, m, 1, {.cor = "#e6c25a"});
        // The hold does not depend on the blow, unlike that of the jaws, so a net without damage
        // still catches.
        prender(m, segura);
        // The talent's burn is given here only when the net has no damage of its own.
        if (const auto t = u.talento("svQueima"); t && m && !m->caido() && raw(u) <= 0)
            jogo.buffs->dot_mob(m, Estado::Queimadura, t["n"], t["ms"]);
    }
}

// --- scarecrow ---

// Those who are on their way to it have nothing else in mind.
void Sobrevivente::marcar_atraidos(Vec2 onde, double raio, double ms) const {
    Fx::desenho(jogo, onde, ms,
                [this, onde, raio](Pintor& p, double) {
                    // The clock is shared, so all the marks blink together, 180 ms in each colour.
                    const Cor pisca = std::fmod(JS::agora(), 360) < 180 ? "#fff0a8" : "#ffc23a";
                    for (const Alvo& m : vivos(onde, raio)) {
                        // Bosses get no mark, nor do those that have already arrived.
                        if (m->boss || m->pos.distancia(onde) <= JUNTO_PX) continue;
                        // The drawing has its origin at the scarecrow, so places in the world are
                        // taken relative to it.
                        const Vec2 em = m->cabeca() + Vec2(20, 14) - onde;  // above it stands its name
                        // An exclamation mark in two pieces, the stroke 10 high and the dot 4,
                        // each on a dark edge of 2 pixels.
                        for (const auto& [alto, alta] : {std::pair(18.0, 10.0), {4.0, 4.0}}) {
                            p.ret({em.x - 4, em.y - alto - 2, 8, alta + 4}, "#140e08");
                            p.ret({em.x - 2, em.y - alto, 4, alta}, pisca);
                        }
                    }
                },
                {.camada = CamadaDeFx::FRENTE});
}

void Sobrevivente::golpe_isca(const Valor& m) {
    // Only notes the time; the swaying picture in espantalho reads it on every frame.
    if (m["k"].vista() == "isca") treme_ate_ = JS::agora() + TREME_MS;
}

Tarefa<void> Sobrevivente::espantalho(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double ms = u["ms"] + u.soma("svDuracaoMais", "ms"), raio = u.raio();
    golpear(onde);
    if (u.talento("svTocaiaAoUsar")) armar_tocaia();
    co_await arremessar("TROUXA", onde, 380);
    if (u.talento("svIscaDentes")) {
        const Uso d = de("svDentes");
        Feitio f = feitio(d);
        // The jaws at its foot take no room among his traps, and their trigger is set straight in
        // pixels, in place of the one in metres.
        f.conta = false, f.gatilho = 18, f.escala = 0.8;
        iniciar(mordida(d, onde + Vec2(10, 6), f));
    }
    // Its own number tells it apart from other scarecrows that may stand at the same time.
    const int este = ++espantalho_;
    fx("ISCA_SURGE", onde, {.ms = 55, .desloca = {0, -40}, .linha = onde.y});
    fx("ISCA_BALANCA", onde,
       {.ms = 130,
        .dur = ms - 330,
        .volta_em = 0,
        .atraso = 330,
        .desloca = {0, -34},
        .linha = onde.y,
        .cada = [this, este](Visual& v, double t) {
            // Only the oldest shakes, being the one the monsters go for. The list can be empty
            // here, since the picture is made before the number goes in.
            if (JS::agora() < treme_ate_ && !espantalhos_.empty() && espantalhos_.front() == este)
                v.posicao.x += 3 * std::sin(t / 25);
        }});
    fx("ISCA_CHAMA", onde,
       {.ms = 110, .dur = ms - 330, .volta_em = 0, .atraso = 330, .desloca = {0, -62}, .linha = onde.y + 1});
    marcar_atraidos(onde, raio, ms);
    // Monsters know one scarecrow of his at a time: the oldest that stands.
    espantalhos_.push_back(este);
    // Only the oldest calls, renewing a short lure on every frame: with 8000 ms left it asks for
    // 1500, with 100 left for 200. When it falls, the next one finds itself in front and takes
    // over. The list cannot be empty here, as this one is still in it.
    for (const double ate = JS::agora() + ms; JS::agora() < ate; co_await proximo_quadro())
        if (espantalhos_.front() == este)
            jogo.monstros->isca(
                Isca::ISCA, onde,
                {.ms = std::clamp(ate - JS::agora(), 200.0, 1500.0), .raio = raio, .provoca_ms = 700});
    // Taken out before the question below, so the lure ends only when no other scarecrow stands to
    // carry it on.
    std::erase(espantalhos_, este);
    if (espantalhos_.empty()) jogo.monstros->isca_fim(Isca::ISCA);
    const auto polvora = u.talento("svIscaPolvora");
    const double longe = polvora ? polvora["raioM"] * METRO : u["estouroM"] * METRO;
    fx("ISCA_ESTOURO", onde, {.ms = 80, .desloca = {0, -40}, .linha = onde.y + 20});
    if (polvora)
        explosao(onde, longe, true);
    else
        som().efeito("SFX_QUEBRAR"), tremer(70, 0.002);
    // The end always strikes, but only gunpowder also burns, and only those the blow hurt and left
    // standing.
    for (const Alvo& m : vivos(onde, longe)) {
        if (bater(u, m, 1, {.cor = polvora ? "#ffb070" : "#e6c25a"}) <= 0 || !polvora || !m || m->caido())
            continue;
        jogo.buffs->dot_mob(m, Estado::Queimadura, polvora["n"], polvora["ms"]);
    }
}
