/*
 * Turns a raw blow into lost life, in three depths: hit_mob() counts everything, dano_sem_desvio()
 * keeps only armour, vulnerability and scatter, and dano_direto() takes the number as it is. All
 * three return 0 for an empty target or one the darkness blocks. Otherwise they take the life,
 * show the number and finish with acabar(), which kills the monster or lets it flinch. The
 * fighters in `na_luta` change the raw damage one after another and hear of the result afterwards,
 * so their order and the place of each call matter.
 */
#include "cliente/jogo/combate/combate_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/combate/na_luta.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/bestiario/regras_bestiario.h"
#include "comum/regras/chefes/regras_chefes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/tabelas.h"
#include "comum/texto.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double FUGA_MS = 3500;
constexpr double BRILHO_S = 0.09, EMPURRA_PX = 3;
constexpr double SOBRE_O_NOME = 36, SOBRE_O_NOME_DA_ELITE = 56;

// With a draw between 0 and 1, a blow of 100 lands between 95 and 105.
double espalha() { return 0.95 + sorte()() * 0.1; }

// Grows with each stack: 4 at the default 0.03 give 1.12.
double vulneravel(const Mob& m) {
    return 1 +
           tabelas::efeito("vulnerabilidade")["porAcumulo"].real(0.03) * m.estados[Estado::Vulnerabilidade];
}
// At the default 0.2, corrosion turns an armour of 50 into 40.
double armadura(const Mob& m) {
    return m.t["def"].real() *
           (m.estados[Estado::Corrosao] ? 1 - tabelas::efeito("corrosao")["armadura"].real(0.2) : 1);
}

}  // namespace

CombateCliente::CombateCliente(Jogo& jogo) : jogo_(jogo) {
    nome = "Combate";
    // Set only if the player is already there, so he has to exist before this object is built.
    if (jogo.jogador) jogo.jogador->golpeando = [this] { return golpeando(); };
}

// A number of its own wins, even 0. Otherwise magic resistance comes from the armour: 50 at the
// default 0.8 gives 40, and 32 under mandinga at its default.
double CombateCliente::mob_mdef(const Mob& m) const {
    const double resta =
        m.estados[Estado::Mandinga] ? 1 - tabelas::efeito("mandinga")["reducaoResist"].real(0.2) : 1;
    if (m.t["mdef"].eh_numero()) return JS::round(m.t["mdef"].real() * resta);
    const Valor regra = dados().obter("game")["combat"]["mobMdef"];
    const std::string nome_dele = texto::minusculo(m.t["name"].vista());
    double mult = regra["default"].real(0.8);
    for (const Valor& r : regra["rules"].elementos()) {
        const auto palavras = r["words"].elementos();
        // The name was put in lower case, so the words in the table must be too. The first rule
        // with a word that occurs in it ends the search.
        if (std::ranges::none_of(
                palavras, [&](const Valor& p) { return nome_dele.find(p.vista()) != std::string::npos; }))
            continue;
        mult = r["mult"].real(mult);
        break;
    }
    return JS::round(m.t["def"].real() * mult * resta);
}

// First the factors on `raw`, then defence, critical chance and rounding, then the loss of life
// and those who react to it. Damage over time skips the range bonus, the level difference and the
// flinch.
double CombateCliente::hit_mob(const Alvo& m, double raw, const Golpe& g) {
    if (!m || jogo_.escuridao->bloqueia(m)) return 0;
    const Valor& ch = estado().character;
    const Valor st = estado().stats(), combate = dados().obter("game")["combat"];
    const auto f = RegrasCombate::f_classe(ch["classId"].vista(), estado().nivel());
    raw *= f.dano * f.dano_monstro * (1 + st["compostura"].real());
    if (!m->boss) raw *= 1 + RegrasBestiario::bonus(estado().kills(m->t["name"].vista())).dano;
    if (m->boss)
        raw *= RegrasChefes::sofre(dados().obter("bosses")["chefes"][m->srv["ch"].vista()],
                                   m->estados[Estado::Atordoamento] > 0);
    if (!g.dot) {
        const double longe = jogo_.jogador->centro().distancia(m->pos) / METRO;
        raw *= 1 + st[longe <= RegrasCombate::PERTO_M ? "corpoACorpo" : "distancia"].real();
    }
    // Clones and pets don't count as the hero's own hand, so they leave the last target as it was.
    if (!g.clone && !g.pet) ultimo_golpe = JS::agora(), ultimo_golpe_alvo = m;
    if (!g.clone && !g.pet) raw *= jogo_.buffs->fraq_heroi_mult();
    // Three rounds, each starting from what the one before made of `raw`; clones sit out the
    // middle one, and mult_final has the last word.
    for (NaLuta* quem : jogo_.na_luta) raw = quem->mult_dano(m, raw, g);
    if (!g.clone)
        for (NaLuta* quem : jogo_.na_luta) raw = quem->mult_golpe(m, raw, g);
    for (NaLuta* quem : jogo_.na_luta) raw = quem->mult_final(m, raw, g);

    // The level difference weighs on the defence, not on the damage: armour 50 at 1.2 with 0.25
    // penetration counts as 45.
    const double dificil =
        g.dot ? 1 : RegrasCombate::forca_monstro(estado().nivel_ref_monstro(), JS::ou(m->t["level"], 1.0));
    double def = dificil * (1 - std::min(RegrasCombate::FURA_MAX, st["penetracao"].real()));
    def *= g.magico ? mob_mdef(*m) * (1 - std::min(RegrasCombate::FURA_MAX, st["reducaoResist"].real()))
                    : armadura(*m);
    const bool critico = sorte()() < std::min(JS::ou(combate["critCap"], 0.4), st["crit"].real());
    // Defence never stops a blow entirely: raw 200 against 100 gives 100 before scatter, and a
    // critical one at the default 1.75 gives 175.
    double dano =
        raw * (1 + m->estados.valor(Estado::Amplificado)) * vulneravel(*m) * 100 / (100 + def) * espalha();
    if (critico) dano *= JS::ou(st["critDmg"], 1.75);
    dano = std::max(1.0, JS::round(dano));
    // A guild pet is held to a share of full life, by default 50 of 5000, but the cap itself is
    // never below 1.
    if (g.pet_guilda)
        dano = std::min(
            dano,
            std::max(1.0, JS::round(m->max_hp * dados().obter("game")["pets"]["danoMaxPctVida"].real(0.01))));

    // Life goes first, so the calls below meet the monster as the blow left it.
    jogo_.monstros->tirar_vida(m, dano);
    if (!g.clone)
        for (NaLuta* quem : jogo_.na_luta) quem->apos_dano(m, dano);
    if (critico)
        for (NaLuta* quem : jogo_.na_luta) quem->ao_critico();
    if (g.pet)
        for (NaLuta* quem : jogo_.na_luta) quem->apos_pet(dano);
    if (!g.clone && !g.falcao)
        for (NaLuta* quem : jogo_.na_luta) quem->apos_golpe(m);
    // Shown before acabar(), which may kill it; the number needs its head and the flash its
    // sprite.
    mostrar(m, dano, g.cor, critico);
    if (m->passivo()) m->estados.por(Estado::Medo, FUGA_MS);
    acabar(m, !g.dot);
    return dano;
}

// Takes armour even for magic, can't be critical, and causes no flinch.
double CombateCliente::dano_sem_desvio(const Alvo& m, double raw, Cor cor) {
    if (!m || jogo_.escuridao->bloqueia(m)) return 0;
    for (NaLuta* quem : jogo_.na_luta) raw = quem->mult_sem_desvio(m, raw);
    const double dano =
        std::max(1.0, JS::round(raw * vulneravel(*m) * 100 / (100 + armadura(*m)) * espalha()));
    jogo_.monstros->tirar_vida(m, dano);
    mostrar(m, dano, cor, false);
    for (NaLuta* quem : jogo_.na_luta) quem->apos_dano(m, dano);
    acabar(m, false);
    return dano;
}

double CombateCliente::dano_direto(const Alvo& m, double dano, Cor cor) {
    // Written as a negation so that a NaN is turned away too. What passes is at least 1: 0.3
    // becomes 1.
    if (!m || jogo_.escuridao->bloqueia(m) || !(dano > 0)) return 0;
    dano = std::max(1.0, JS::round(dano));
    // No call to `na_luta` here, so a blow thrown back doesn't set off their reactions in turn.
    jogo_.monstros->tirar_vida(m, dano);
    mostrar(m, dano, cor, false);
    acabar(m, true);
    return dano;
}

// --- what one sees of it ---

void CombateCliente::acabar(const Alvo& m, bool dor) {
    if (m->hp <= 0) return jogo_.monstros->matar(m);
    // A flinch must not cut short an attack that the monster has begun.
    if (dor && m->a && !m->a->tocando("attack")) m->a->tocar("hurt", true);
}

void CombateCliente::mostrar(const Alvo& m, double dano, Cor cor, bool critico) const {
    const std::string n = texto_de_numero(dano);
    const Vec2 onde = m->cabeca() - Vec2(0, m->elite ? SOBRE_O_NOME_DA_ELITE : SOBRE_O_NOME);
    if (critico)
        TextoFlutuante::critico(*jogo_.cena().nomes, onde, n);
    else
        TextoFlutuante::mostrar(*jogo_.cena().nomes, onde, n, cor);
    if (critico) jogo_.camera->tremer(110, 0.003);
    sacudir(m);
}

// It lights up and gives way a little: a blow is felt before its number is read.
void CombateCliente::sacudir(const Alvo& m) const {
    // Pushes the sprite away from the hero, not the monster itself, so `pos` and reach stay
    // untouched. Colour and offset are set outright, not added, so quick blows don't pile up.
    SpriteAnimado* s = m->a ? m->a->sprite() : nullptr;
    if (!s) return;
    const Vec2 para = (m->pos - jogo_.jogador->posicao).normal() * EMPURRA_PX;
    s->cor = Cor(2.2, 2.0, 1.9);
    s->posicao = para;
    transicao(*s).conduzir(BRILHO_S, curva::quadrado_sai, [s, para](double t) {
        s->cor = misturar(Cor(2.2, 2.0, 1.9), BRANCO, t);
        s->posicao = para * (1 - t);
    });
}
