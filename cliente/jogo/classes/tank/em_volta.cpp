// The wheel of blades that throws blows back, and the colossal blow.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/medidas.h"

// --- blades ---

Tarefa<void> Tank::barreira_laminas(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    const double agora = JS::agora(), ms = u["duracaoMs"], ate = agora + ms;
    // Has to be read before laminas_ is overwritten, or the wheel would always look as if it were
    // already turning.
    const bool novas = laminas_.ate <= agora;
    // Replaces the whole state: the timers not named here go back to their defaults, and the first
    // rain of knives comes after a full interval.
    laminas_ = {.u = u, .ate = ate, .chuva_em = agora + u.talento("chuvaCanivetes")["cadaMs"]};
    jogo.buffs->marcar("laminas", ms, 1);
    for (const Valor& b : u.talento("buffsAoUsar").valor()["buffs"].elementos())
        jogo.buffs->talent_buff(b["buff"].vista(), JS::ou(b["duracaoMs"], 6000.0), JS::ou(b["mult"], 1.0));
    golpear(P() + frente() * METRO);
    // A wheel that still turns reads laminas_.ate as it goes, so the new time is enough to keep it
    // up; going on would draw a second one over it.
    if (!novas) co_return;
    Fx::Roda r{.quadros = {}, .quantos = [n = static_cast<int>(u["laminas"])] { return n; }};
    for (const Valor& q : u.sk["fxLaminaFrames"].elementos()) r.quadros.push_back(q.texto());
    r.raios = {30, 13}, r.volta_ms = 1630;
    r.alfa = [this] {
        // In the last 600 ms the blades flicker, 80 ms faint and 80 ms full, to warn that they are
        // about to end.
        return laminas_.ate - JS::agora() < 600 && std::fmod(JS::agora(), 160) < 80 ? 0.4 : 1.0;
    };
    Fx::roda(jogo, r, eu({0, -14}), [this] { return laminas_.ate > JS::agora(); });
}

// Meant to be called again and again while the blades turn. Each talent keeps the time of its next
// turn in laminas_, counted from now, so a long gap between calls brings one turn and not several
// to catch up.
void Tank::girar_laminas() {
    const double agora = JS::agora();
    if (laminas_.ate <= agora) return;
    const Uso& u = laminas_.u;
    if (const auto t = u.talento("auraLentidao"); t && agora >= laminas_.lento_em) {
        laminas_.lento_em = agora + 1000;
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO)) m->estados.por(Estado::Desaceleracao, t["ms"]);
    }
    if (const auto t = u.talento("auraSangramento"); t && agora >= laminas_.sangue_em) {
        laminas_.sangue_em = agora + t["cadaMs"];
        for (const Alvo& m : vivos(P(), t["raioM"] * METRO)) jogo.buffs->sangrar(m, 1, t["ms"]);
    }
    if (const auto t = u.talento("chuvaCanivetes"); t && agora >= laminas_.chuva_em) {
        laminas_.chuva_em = agora + t["cadaMs"];
        const double raio = t["raioM"] * METRO;
        for (int i = 0; i < 7; ++i) {
            // Seven knives, about 51 degrees apart, start 45 ms after one another, the last at
            // 270. They are only the picture: the line after the loop hits everyone in the circle
            // at once.
            const Vec2 onde = P() + Vec2::do_angulo(i * 2 * PI / 7, raio * (0.35 + 0.55 * acaso(agora + i)));
            fx_de(u, "fxCanivetesFrames", onde, {.atraso = i * 45.0});
        }
        for (const Alvo& m : vivos(P(), raio)) jogo.combate->dano_sem_desvio(m, raw(u), "#d8e0f0");
    }
}

// As hard as it came, whatever armour it wears.
void Tank::devolver(double dano, const Ferida& f) {
    // Damage over time is not thrown back, nor is a blow without an attacker who still stands.
    if (laminas_.ate <= JS::agora() || f.dot || !f.de || f.de->caido() || dano <= 0) return;
    fx_de(laminas_.u, "fxReflexoFrames", f.de->meio(), {.ms = 60, .vira = f.de->pos.x < P().x});
    // A share of the blow: 150 with reflete at 0.3 returns 45.
    jogo.combate->dano_direto(f.de, JS::round(dano * laminas_.u["reflete"]), "#d8e0f0");
}

// --- the colossal blow: all of them at his feet, then the weapon ---

Tarefa<void> Tank::ataque_colossal(Uso u) {
    const bool pronto = co_await conjurar(u);
    if (!pronto) co_return;
    // His place is kept from here on. Pull, blow, allies and earthquake all use it, even if he
    // moves meanwhile.
    const Vec2 eu_ = P();
    const double raio = u.raio();
    const double puxa = u["puxaMs"], roda = u["paraEmM"] * METRO;
    // The list is made once, before the pull. Whoever comes near afterwards is not struck by the
    // weapon.
    const std::vector<Alvo> quem = vivos(eu_, raio);
    golpear(eu_ + frente() * METRO);
    for (const Alvo& m : quem) {
        const Vec2 v = (m->pos - eu_).normal();
        if (!m->boss) m->estados.por(Estado::Atordoamento, puxa);
        // Each is drawn to a point on its own side of him, on a ring flattened by 0.7: direction
        // (0.6, 0.8) with roda 50 ends at (30, 28). Bosses are pulled too, but not stunned.
        jogo.monstros->empurrao(m, eu_ + Vec2(v.x, v.y * 0.7) * roda, puxa);
    }
    // The weapon comes down on those who have arrived.
    co_await espera_ms(puxa * 0.6);
    som().efeito("attack_heavy");
    tremer(240, 0.007);
    fx_de(u, "effectFrames", eu_ + Vec2(0, u.sk["fxOffsetY"].real()), {.camada = CamadaDeFx::CHAO});
    for (const Alvo& m : quem) {
        // Targets may vanish during the wait, so each is tested again before use.
        if (!m) continue;
        bater(u, m, 1, {.cor = "#ffcf7a"});
        if (m && !m->caido()) jogo.buffs->aplicar(m, Estado::Corrosao, u["corrosaoMs"]);
    }
    const char* nenhum = jogo.pvp->acerta(u) ? "monstro" : "inimigo";
    std::string diz = quem.empty() ? frase("%s: nenhum %s em volta", u.sk["name"], nenhum)
                                   : frase("%s: puxou %s %{inimigo|inimigos}", u.sk["name"], quem.size());
    // Counts all who were pulled, including those the blow has just felled; so does the healing
    // further down.
    if (const auto t = u.talento("recargaSeVarios"); t && quem.size() >= t["minAlvos"]) {
        jogo.habilidades->adiantar(u.sk, t["ms"]);
        diz += frase(", −%s s de recarga", t["ms"] / 1000);
    }
    if (const auto t = u.talento("defesaEForcaAliados")) {
        // He gets only the defence himself; his allies get strength and defence.
        jogo.buffs->talent_buff("defesa", t["ms"]);
        const auto aliados = jogo.apoio->aliados_lista(eu_, raio);
        jogo.apoio->buff(aliados, "forca", t["ms"]);
        jogo.apoio->buff(aliados, "defesa", t["ms"]);
    }
    if (const auto t = u.talento("choque"))
        for (const Alvo& m : quem)
            if (m && !m->caido()) {
                m->estados.por(Estado::Desaceleracao, t["ms"]);
                jogo.buffs->aplicar(m, Estado::Congelamento, t["congMs"]);
                // At least 1, so that an empty picture list does not divide by zero. A freeze of
                // 2000 ms over 8 pictures shows each for 250.
                const double quadros = std::max<double>(1, static_cast<double>(u.sk["fxGeloFrames"].tamanho()));
                fx_de(u, "fxGeloFrames", m->pos,
                      {.ms = t["congMs"] / quadros, .segue = segue(m, 0), .escala = 0.5, .alfa = 0.75});
            }
    if (u.talento("terremoto")) {
        // Not awaited: the healing and the message below come at once while the ground goes on
        // shaking.
        iniciar(terremoto(u, eu_, raio));
        diz += ", Terremoto 3 s";
    }
    // The cap is on the share of life: five targets at 0.03 would be 0.15, but with max 0.1 and
    // 1000 maxHp he heals 100.
    if (const auto t = u.talento("curaPorAlvo"); t && !quem.empty())
        jogo.vida->curar(st("maxHp") * std::min(t["max"], static_cast<double>(quem.size()) * t["porAlvo"]));
    jogo.dizer(diz + ".");
}

Tarefa<void> Tank::terremoto(Uso u, Vec2 onde, double raio) {
    const auto t = u.talento("terremoto");
    const double ms = t["ms"], cada = t["cadaMs"], fator = t["fatorDano"];
    fx_de(
        u, "fxTerremotoFrames", onde,
        {.ms = 100, .dur = ms - 300, .volta_em = 3, .atraso = 500, .some = 200, .camada = CamadaDeFx::CHAO});
    // The first tremor comes after one full interval: 3000 ms at 500 make six. Each looks up anew
    // who stands in the circle, so leaving it helps.
    for (int i = 0; i < JS::round(ms / cada); ++i) {
        co_await espera_ms(cada);
        tremer(120, 0.003);
        for (const Alvo& m : vivos(onde, raio)) bater(u, m, fator, {.cor = "#d8a060"});
    }
}
