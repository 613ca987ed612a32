// What he does for himself and those around him: leaves, blessings, flowers and rain.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/druida/druida.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"

Tarefa<void> Druida::rejuvenescer(Uso u) {
    const double raio = u.raio(), ms = u["ms"] + u.soma("drDuracaoMais", "ms");
    // The end is fixed as a moment on the clock, for the auras to compare with.
    const double cada = u["tickMs"], ate = JS::agora() + ms;
    gesto(P() + frente() * METRO);
    fx("ANEL_FOLHAS", P(), {.ms = 70, .camada = CamadaDeFx::CHAO, .raio = raio});
    // The allies are chosen once, at the cast; who comes near later gets nothing, and who walks
    // off is still healed.
    const Aliados aliados = jogo.apoio->aliados_lista(P(), raio);
    jogo.buffs->talent_buff("rejuvenescer", ms);
    jogo.apoio->buff(aliados, "rejuvenescer", ms);
    em_todos(aliados, "AURA_FOLHAS", {0, 5},
             {.ms = 110,
              .enquanto = [this, ate] { return JS::agora() < ate && !jogo.vida->morto; },
              .camada = CamadaDeFx::ATRAS});
    ganho_uso(u, u["seiva"]);
    const auto gotas = u.talento("drSeivaPorTick"), fim = u.talento("drFlorFim");
    // Whole ticks only: 9500 ms over 1000 makes 9.
    const int n = static_cast<int>(ms / cada);
    for (int i = 1; i <= n; ++i) {
        co_await espera_ms(cada);
        // His death ends the healing for his allies as well, since it is driven from here.
        if (jogo.vida->morto) co_return;
        // Worked out anew at each tick, so changes in his strength meanwhile count.
        const double v = cura(u);
        curar_eu(v, i > 1);
        cura_vista(P());
        jogo.apoio->curar(aliados, v * jogo.apoio->cura_aliado_mult());
        // Sap drips on the first ticks alone, up to the talent's max.
        if (gotas && i <= gotas["max"]) seiva_.mudar(gotas["n"], false);
        // With the last tick flowers grow where he stands by then, each of their ticks as strong
        // as this last healing.
        if (fim && i == n) plantar(u, P(), fim["raioM"] * METRO, fim["ms"], v);
    }
}

// Life and defence grow by numbers of their own: a second entry, which the buff bar does not show.
void Druida::abencoar(const Uso& u, double ms) {
    const Valor vida = jogo.buffs->talent_buff("bencaoBosque", ms);
    // No buff, nothing to hang the numbers on.
    if (vida.nulo()) return;
    // Cloned before the numbers go in, so that each entry has stats and a value of its own: life
    // in the shown one, both defences in the hidden one.
    const Valor defesa = vida.clonar();
    vida.por("stats", lista({"maxHp"}));
    vida.por("value", u["vidaPct"] + u.soma("drVidaMais", "valor"));
    defesa.por("stats", lista({"def", "mdef"}));
    defesa.por("value", u["defPct"]), defesa.por("oculto", true);
    // Put straight into the character's list, next to the entry that talent_buff made.
    estado().character.lista_em("buffs").juntar(defesa);
}

Tarefa<void> Druida::bencao(Uso u) {
    const double raio = u.raio(), ms = u["ms"] + u.soma("drDuracaoMais", "ms");
    gesto(P() + frente() * METRO);
    const Aliados aliados = jogo.apoio->aliados_lista(P(), raio);
    abencoar(u, ms);
    jogo.apoio->buff(aliados, "bencaoBosque", ms);
    // The talent's share is of greatest life, for him and for his allies alike.
    if (const auto t = u.talento("drBencaoCura")) {
        curar_eu(st("maxHp") * t["pct"]);
        jogo.apoio->curar_parte(aliados, t["pct"]);
    }
    fx("ARVORE", P(), {.ms = 150, .some = 300, .segue = eu({0, 5}), .camada = CamadaDeFx::ATRAS});
    ganho_uso(u, u["seiva"]);
    co_await espera_ms(500);
    fx("ANEL_FOLHAS", P(), {.ms = 75, .camada = CamadaDeFx::CHAO, .raio = raio});
    em_todos(aliados, "COROA", {0, -56}, {.ms = 120, .voltas = 3, .some = 300});
}

Tarefa<void> Druida::furia(Uso u) {
    const double raio = u.raio(), ms = u["ms"] + u.soma("drDuracaoMais", "ms");
    // The moment of ending also tells one fury from the next. Cast at 1000 for 8000 ms it is 9000;
    // cast again at 5000 it becomes 13000, and the first auras, still holding 9000, go out instead
    // of piling up.
    const double ate = furia_ate_ = JS::agora() + ms;
    // Kept for his own blows and sent to the allies as the same number.
    furia_ = u["danoPct"] + u.soma("drFuriaMais", "valor");
    gesto(P() + frente() * METRO);
    jogo.jogador->passos.segurar_por(260);
    jogo.buffs->talent_buff("furiaNatureza", ms);
    const Aliados aliados = jogo.apoio->aliados_lista(P(), raio);
    jogo.apoio->enviar("buff:furiaNatureza", aliados, dic({{"ms", ms}, {"bonus", furia_}}));
    fx("FURIA", P(), {.segue = eu({0, 5})});
    co_await espera_ms(260);
    tremer(220, 0.006);
    fx("ANEL_FOLHAS", P(), {.ms = 75, .camada = CamadaDeFx::CHAO, .raio = raio});
    em_todos(aliados, "FURIA_AURA", {0, 5},
             {.ms = 95,
              .enquanto = [this, ate] { return furia_ate_ == ate && JS::agora() < ate && !jogo.vida->morto; },
              .camada = CamadaDeFx::ATRAS});
    ganho_uso(u, u["seiva"]);
}

Tarefa<void> Druida::florescer(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), atraso = u["atrasoMs"];
    gesto(onde);
    jogo.jogador->passos.segurar_por(250);
    // The first four frames share the delay, so the flower is open when the healing falls: 800 ms
    // give 200 to each. The others take 165.
    fx("FLOR_GRANDE", onde, {.ms_de = [atraso](int i) { return i < 4 ? atraso / 4 : 165.0; }, .escala = 1.3});
    co_await espera_ms(atraso);
    tremer(90, 0.002);
    fx("PETALAS", onde - Vec2(0, 30), {.ms = 60, .escala = 1.5});
    const double v = cura(u);
    Usos usos;
    curar_area(u, onde, raio, v, &usos);
    for (const Alvo& m : vivos(onde, raio)) bater(u, m, u["danoFator"]);
    // The flowers heal with a share of this same v, so they do not change if his strength does
    // later.
    plantar(u, onde, raio, u["florMs"] + u.soma("drFlorMais", "ms"), v * u["florFator"]);
    ganho_uso(u, u["seiva"]);
}

// All his sap falls with it.
Tarefa<void> Druida::chuva(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio(), cada = u["tickMs"];
    // Parts of a pulse are dropped: talents adding 1.5 give 1 more.
    const int n = static_cast<int>(u["pulsos"] + std::floor(u.soma("drPulsosMais", "n")));
    gesto(onde);
    // Taken before the first drop falls, and its strength kept for the whole rain: 5 sap at 0.1
    // make each healing 1.5 times as strong.
    const double gasta = seiva_.gastar();
    if (gasta > 0) fx("SEIVA_GASTA", P(), {.segue = eu({0, -16})});
    const double forte = 1 + gasta * u["curaPorSeiva"];
    const Cor cor = gasta > 0 ? Cor(1.25, 1.15, 0.75) : BRANCO;
    som().efeito("SFX_REGAR");
    fx("CHUVA_FORMA", onde, {.ms = 76, .camada = CamadaDeFx::CHAO, .raio = raio, .cor = cor});
    // Showers side by side, so that it rains all over the place.
    for (int i = 0; i < 5; ++i) {
        // One in the middle and four around it a quarter turn apart, at 55% of the radius and
        // flattened like the circle.
        const Vec2 v = i == 0 ? Vec2() : Vec2::do_angulo(i * PI / 2 + 0.6, raio * 0.55);
        fx("CHUVA", onde + Vec2(v.x, v.y * 0.6),
           {.ms = 95,
            .dur = n * cada,
            .volta_em = 0,
            .atraso = 380 + i * 30.0,
            .some = 200,
            .alfa = 0.85,
            .cor = cor});
    }
    // Comes in when the showers have had their 380 ms of forming and n ticks of rain.
    fx("CHUVA_FIM", onde,
       {.ms = 80, .atraso = 380 + n * cada, .camada = CamadaDeFx::CHAO, .raio = raio, .cor = cor});
    const double dano = u["danoFator"] + u.soma("drChuvaDanoMais", "fator");
    // One for the whole rain, handed to each pulse in turn, where florescer needs it for a single
    // healing.
    Usos usos;
    for (int i = 0; i < n; ++i) {
        // Pulses fall in the middle of their ticks: with 1000 ms, at 880, 1880 and so on, the
        // first half tick after the rain has formed.
        co_await espera_ms(i ? cada : 380 + cada / 2);
        curar_area(u, onde, raio, cura(u, forte), &usos);
        // The side effects of a hit come with the first pulse alone.
        for (const Alvo& m : vivos(onde, raio)) bater(u, m, dano, {.sem_efeitos = i > 0});
    }
    // Passes 0 where the other skills here pass their sap, as the rain has spent it.
    ganho_uso(u, 0);
}

// --- flowers: each second they mend whoever stands among them ---

void Druida::plantar(const Uso& u, Vec2 onde, double raio, double ms, double quanto, bool jardim) {
    // Each patch shares one flag with its task. A patch that ended by itself has set it to false
    // and is struck off here. If there are still too many, the oldest, at the front, is put out:
    // with a max of 3, a fourth patch ends the first.
    std::erase_if(flores_, [](const auto& f) { return !*f; });
    while (!flores_.empty() && static_cast<double>(flores_.size()) >= classe()["flores"]["max"].real()) {
        *flores_.front() = false;
        flores_.erase(flores_.begin());
    }
    flores_.push_back(std::make_shared<bool>(true));
    iniciar(flor(u, onde, raio, ms, quanto, jardim, flores_.back()));
}

Tarefa<void> Druida::flor(Uso u, Vec2 onde, double raio, double ms, double quanto, bool jardim,
                          std::shared_ptr<bool> viva) {
    // Wider patches get more flowers: a radius of 70 gives 9.
    const int n = jardim ? 3 : static_cast<int>(4 + raio / 14);
    for (int i = 0; i < n; ++i) {
        // The square root spreads them evenly over the ground; without it they would crowd in the
        // middle.
        const Vec2 v =
            Vec2::do_angulo(2 * PI * acaso(i + onde.x), raio * 0.9 * std::sqrt(acaso(i * 3 + onde.y)));
        const Vec2 aqui = onde + Vec2(v.x, v.y * 0.6);
        const double atraso = 600 * acaso(i * 7.0);
        fx(i % 4 == 3 ? "FLORZINHA_OURO" : "FLORZINHA", aqui,
           {.ms = 110,
            .volta_em = 6,
            .enquanto =
                [w = std::weak_ptr(viva)] {
                    const auto f = w.lock();
                    return f && *f;
                },
            .atraso = atraso,
            .linha = aqui.y});
    }
    const double cada = classe()["flores"]["tickMs"].real();
    for (int i = 0; i < static_cast<int>(ms / cada) && *viva; ++i) {
        co_await espera_ms(cada);
        // Asked again after the wait, as plantar may have put the patch out meanwhile; then it
        // does not heal once more.
        if (!*viva) co_return;
        if (!jardim) {
            curar_area(u, onde, raio, quanto);
            continue;
        }
        // A garden heals him and his allies directly, with 8 px to spare at the edge, and not
        // through curar_area.
        if (P().distancia(onde) <= raio + 8) curar_eu(quanto, true), cura_vista(P());
        jogo.apoio->curar(jogo.apoio->aliados_lista(onde, raio + 8), quanto * jogo.apoio->cura_aliado_mult());
    }
    *viva = false;
}
