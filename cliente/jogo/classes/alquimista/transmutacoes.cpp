// One thing becomes another: a beam that hurts and heals, a golden circle, a draught, and life given away.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/classes/alquimista/alquimista.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/tabelas.h"

// --- beam ---

Tarefa<void> Alquimista::feixe(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    fx_de(u, "fxCastFrames", mao(), {.ms = 60, .camada = CamadaDeFx::FRENTE});
    // One roll serves him and his allies alike. He is healed before the beam flies, so losing the
    // monster on the way costs only the damage and what follows it.
    const double vida = cura(u);
    curar(vida);
    fx_de(u, "fxCuraFrames", P(), {.ms = 90, .segue = eu({0, 5})});
    if (selo("seloApoio")) jogo.buffs->talent_buff("regeneracao", u["regenMs"]);
    if (const auto t = u.talento("curaVinculada"))
        aliados_curados(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO, static_cast<size_t>(t["aliados"])),
                        vida);
    const Voo v{.de = mao(),
                .m = m,
                .vel = u.geral("fxProjectileSpeed") * METRO,
                .quadros = Fx::nomes(u.sk["effectFrames"]),
                .some = true};
    const Chegada c = co_await voar(v);
    // The monster may have gone or fallen during the flight, so it is looked at again before the
    // blow.
    if (!c || !m || m->caido()) co_return;
    // A blow that did nothing, or that felled the monster, ends it here, so the seal and the
    // talents below are reached only with a living target that was hurt.
    if (bater(u, m, 1 + u.soma("bonusContraMonstros", "valor"), {.cor = "#9fe8ff"}) <= 0 || !m || m->caido())
        co_return;
    if (selo("seloForca")) jogo.buffs->dot_mob(m, Estado::QueimaduraFrio, 1, u["geloMs"]);
    if (const auto t = u.talento("aplicarReducao")) jogo.buffs->aplicar(m, Estado::Reducao, t["ms"]);
    if (const auto t = u.talento("aplicarVulnerabilidade"))
        jogo.buffs->aplicar(m, Estado::Vulnerabilidade, t["ms"], t["acumulos"]);
    if (const auto t = u.talento("aplicarQueimadura"))
        jogo.buffs->dot_mob(m, Estado::Queimadura, t["acumulos"], t["ms"]);
}

// --- circle ---

Tarefa<void> Alquimista::circulo(Uso u) {
    if (!u.mira) co_return;
    const Vec2 onde = u.mira->onde;
    const double raio = u.raio();
    golpear(onde);
    fx_de(u, "fxCirculoFrames", onde, {.ms = 80, .camada = CamadaDeFx::CHAO, .raio = raio});
    fx_de(u, "fxColunaFrames", onde, {.ms = 60, .atraso = 300, .linha = onde.y, .escala = 1.2});
    // Who stands in the circle is asked after this wait, so monsters and allies can still walk in
    // or out.
    co_await espera_ms(u["atrasoMs"]);
    if (jogo.vida->morto) co_return;
    som().efeito("SFX_MAGIA_VIVA");
    double fere = 1, sara = 1;
    // One seal favours its own side and takes from the other: with seloDano 0.3 and seloMenos 0.2,
    // seloForca gives 1.3 to harm and 0.8 to healing. With both seals, each side ends at 1.3 × 0.8
    // = 1.04.
    const double mais = 1 + u["seloDano"], menos = 1 - u["seloMenos"];
    if (selo("seloForca")) fere *= mais, sara *= menos;
    if (selo("seloApoio")) sara *= mais, fere *= menos;
    // His life is compared before the circle heals him, so its own healing cannot bring him over
    // the mark.
    if (const auto t = u.talento("vidaAlta"); t && estado().character["hp"].real() > st("maxHp") * t["acima"])
        fere *= 1 + t["dano"], sara *= 1 + t["cura"];
    for (const Alvo& m : vivos(onde, raio)) {
        bater(u, m, fere, {.cor = "#ffd27a"});
        // The blow may have felled it, and the controls below need a monster that still stands.
        if (!m || m->caido()) continue;
        if (const auto t = u.talento("enraizarAtingidos")) jogo.buffs->aplicar(m, Estado::Enraizado, t["ms"]);
        if (const auto t = u.talento("medoAtingidos")) jogo.buffs->aplicar(m, Estado::Medo, t["ms"]);
    }
    // Rolled once, after the monsters, and the same amount goes to him and to the allies.
    const double vida = cura(u, sara);
    const auto vidro = u.talento("barreiraCurados");
    // He gets the healing and the glass only if he stands inside himself; the allies inside get
    // theirs either way.
    if (P().distancia(onde) <= raio) {
        curar(vida);
        fx_de(u, "fxCuraFrames", P(), {.ms = 80, .segue = eu({0, 5})});
        if (vidro) jogo.barreira->dar(st("maxHp") * vidro["pctVidaMax"], vidro["ms"]);
    }
    const Aliados perto_dele = jogo.apoio->aliados_lista(onde, raio);
    aliados_curados(perto_dele, vida);
    if (vidro) jogo.apoio->barreira(perto_dele, vidro["pctVidaMax"], vidro["ms"]);
}

// --- draught ---

Tarefa<void> Alquimista::gole(Uso u) {
    // Three ways to use the draught, tried in this order: at a living enemy if the talent allows
    // it, at an ally in reach, and otherwise he drinks it.
    if (const Alvo m = alvo(); m && !m->caido() && u.talento("quintoElemento")) {
        golpear(m->pos);
        co_await arremessar(u, "effectFrames", segue(m), u.geral("fxProjectileSpeed"), 60);
        if (!m || m->caido()) co_return;
        const double dano = bater(u, m, 1, {.cor = "#c8f060"});
        if (dano <= 0) co_return;
        if (m && !m->caido()) jogo.buffs->aplicar(m, Estado::Saturacao, u["saturacaoMs"]);
        // Counts the damage dealt, so it heals him even when the blow felled the monster.
        if (const auto t = u.talento("regeneracaoAcelerada")) curar(dano * t["inimigo"]);
        co_return;
    }
    const double vida = cura(u);
    if (const auto a = jogo.apoio->alvo_aliado(u.alcance())) {
        golpear(a->pos);
        // The place is copied at the throw: the flask flies to where the ally was, and does not
        // follow.
        const Vec2 la = a->pos;
        co_await arremessar(
            u, "effectFrames", [la] { return std::optional(la); }, 12, 60);
        aliados_curados({*a}, vida);
        texto(la - Vec2(0, 40), "+" + texto_de_numero(vida), "#7CFC9A");
        fx_de(u, "fxCuraFrames", la, {.ms = 70, .desloca = {0, u.sk["fxCuraOffsetY"].real()}});
        dispersar();
        co_return;
    }
    golpear(P() + frente() * METRO);
    som().efeito("SFX_POCAO");
    const Valor efeito = tabelas::efeito("saturacao");
    // Asked before this drink gives its own saturation below; the other way round, even the first
    // would be weakened. With a factor of 0.5, a draught of 400 heals 200.
    const bool farto = !jogo.buffs->tem_buff("saturacao").nulo();
    curar(vida * (farto ? efeito["curaElixirMult"].real(0.5) : 1));
    fx_de(u, "fxCuraFrames", P(), {.ms = 70, .segue = eu(u, "fxCuraOffsetY")});
    jogo.buffs->talent_buff("saturacao", u["saturacaoMs"]);
    if (const auto t = u.talento("defesaAlvo")) jogo.buffs->talent_buff("defesa", t["ms"]);
    if (const auto t = u.talento("regeneracaoAlvo")) jogo.buffs->talent_buff("regeneracao", t["ms"]);
    if (u.talento("tiraControle")) {
        bool havia = false;
        for (const char* c : {"correntes", "silenciamento", "medo"})
            if (jogo.buffs->sofre(c)) havia = true, jogo.buffs->tirar(c);
        if (havia) texto(P() - Vec2(0, 84), "Livre!", "#ffd27a");
    }
    if (const auto t = u.talento("desintoxicacao")) {
        const Valor& dele = estado().character["buffs"];
        // Walks from the back because taking one out moves the later ones down. The test before
        // the decrement also lets the unsigned index stop at zero without wrapping.
        for (size_t i = dele.tamanho(); i-- > 0;)
            if (JS::v(tabelas::buff(dele[i]["talentBuff"].vista())["dot"])) dele.tirar_em(i);
        // The immunity comes after the clearing, so it guards against new ones while the loop
        // removes those already running.
        jogo.buffs->talent_buff("imuneDot", t["ms"]);
    }
    // The allies' share comes from the full roll, even if he was saturated and got less himself.
    if (selo("seloApoio"))
        aliados_curados(jogo.apoio->aliados_lista(P(), u["seloRaioM"] * METRO), vida * u["seloPct"]);
}

// --- life given away ---

// Without anybody near he would bleed for nothing, unless a talent guards him or hurts enemies by it.
bool Alquimista::antes_de_usar(const Valor& sk) {
    // False lets the skill go its usual way, which is also the answer for other skills, for a dead
    // hero and for one still recharging. True comes only with the refusal shown to the player.
    if (sk["combatProfile"].vista() != "transformacaoCura" || jogo.vida->morto ||
        jogo.habilidades->falta(sk) > 0)
        return false;
    const Uso u = jogo.habilidades->uso(sk);
    const double raio = u.raio();
    if (!jogo.apoio->aliados_lista(P(), raio).empty()) return false;
    if (u.talento("antevisao")) return false;
    if (const auto t = u.talento("efeitoInesperado"); t && !vivos(P(), t["raioM"] * METRO).empty())
        return false;
    jogo.negar(frase("%s: nenhum aliado por perto.", sk["name"]));
    return true;
}

Tarefa<void> Alquimista::sacrificio(Uso u) {
    golpear(P() + frente() * METRO);
    const double parte = selo("seloApoio") ? u["sacrificioSelo"] : u["sacrificio"];
    // He keeps at least 1 point. With 100 of 1000 life and a share of 0.2, 200 are asked for but
    // 99 given; with 1 left he gives nothing.
    const double deu =
        std::max(0.0, std::min(estado().character["hp"].real() - 1, JS::round(st("maxHp") * parte)));
    if (deu > 0) {
        jogo.vida->gastar_vida(deu);
        texto(P() - Vec2(0, 60), "-" + texto_de_numero(deu), "#ff6b5a");
    }
    fx_de(u, "fxSubidaFrames", P(), {.ms = 85, .segue = eu(u, "fxSubidaOffsetY")});
    const double raio = u.raio();
    const Aliados todos = jogo.apoio->aliados_lista(P(), raio);
    const auto cat = u.talento("catalisador");
    // Grows with each ally up to a limit: at 0.1 each and a maximum of 0.3, five allies give 0.3.
    const double mais = cat ? std::min(cat["max"], cat["porAliado"] * static_cast<double>(todos.size())) : 0;
    // The healing is a roll of its own and does not depend on deu, so the allies get it whole even
    // when he had little to give.
    aliados_curados(todos, cura(u, 1 + mais));
    for (const Aliado& a : todos) fx_de(u, "fxCuraFrames", a.pos, {.ms = 80, .desloca = {0, 5}});
    if (const auto t = u.talento("antevisao")) jogo.buffs->talent_buff("defesa", t["ms"]);
    if (const auto t = u.talento("efeitoInesperado"); t && deu > 0) {
        // The list is taken before the wait and its size splits the damage. If he gave 200 and pct
        // is 1, four monsters take 50 each; the part of one that falls meanwhile is not passed on.
        const auto perto_dele = vivos(P(), t["raioM"] * METRO);
        co_await espera_ms(300);
        for (const Alvo& m : perto_dele) {
            if (!m || m->caido()) continue;
            fx_de(u, "fxGolpeFrames", m->meio(), {.ms = 55});
            jogo.combate->hit_mob(m, deu * t["pct"] / static_cast<double>(perto_dele.size()),
                                  {.magico = true, .cor = "#7cffc8"});
        }
    }
    const auto volta = u.talento("recuperacaoForca");
    // Nothing comes back if nothing was paid.
    if (!volta || deu <= 0) co_return;
    co_await espera_ms(volta["ms"]);
    if (jogo.vida->morto) co_return;
    // The return is a share of what he really gave, not of what was asked, and at least 1.
    jogo.vida->curar(std::max(1.0, JS::round(deu * volta["pct"])));
    fx_de(u, "fxCuraFrames", P(), {.ms = 80, .segue = eu({0, 5})});
}
