// What passives make of the hero's blows.
#include "cliente/jogo/habilidades/passivas_jogo.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/barreira.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/jogo/habilidades/apoio_grupo.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/tabelas.h"

// Turns the hero's passives into factors on his damage and into effects that follow a hit, a
// lasting effect or a heal from his party. `de_todos` holds what counts for his whole side and
// `do_heroi` what counts for himself, and the `mult_` hooks choose which of them apply. The later
// hooks put marks on the target, and `de_todos` reads some of these again, so one blow can raise
// the next. Waiting times lie in `livre_em_` under the passive's name, and `pronto` both reads and
// sets them.
PassivasJogo::PassivasJogo(Jogo& jogo) : jogo_(jogo) { nome = "Passivas"; }

Efeito PassivasJogo::passiva(std::string_view tipo) const { return jogo_.buffs->passiva_ativa(tipo); }

// A yes has a side effect, so callers put this after their other conditions. With a wait of 8000
// at time 10000 it says no until 17999 and yes again at 18000. A name that is not in the map is
// ready at once, which is why erasing one resets its wait.
bool PassivasJogo::pronto(std::string_view qual, double cada_ms) {
    const double agora = JS::agora();
    const auto e = livre_em_.find(qual);
    if (e != livre_em_.end() && agora < e->second) return false;
    livre_em_.insert_or_assign(std::string(qual), agora + cada_ms);
    return true;
}

void PassivasJogo::icone(const Alvo& m, std::string_view tipo, double n, std::string_view texto) const {
    // The count is written from two upwards; a single stack shows the icon alone.
    jogo_.buffs->icone(m->cabeca() - Vec2(0, 22), tipo, n > 1 ? frase("×%s", JS::texto(n)) : "", texto);
}
void PassivasJogo::acima(std::string_view tipo, std::string_view rotulo, std::string_view texto) const {
    jogo_.buffs->icone(jogo_.jogador->centro() - Vec2(0, 60), tipo, rotulo, texto);
}

bool PassivasJogo::sem_ilusoes() const { return jogo_.mago->ilusoes().empty(); }

// --- factors ---

// For all damage of his side.
double PassivasJogo::de_todos(const Alvo& m, bool magico) const {
    // Each factor multiplies the one before. With `causado` 0.15 and three stacks of Embriaguez at
    // 0.02 the result is 1.15 * 1.06 = 1.219.
    double f = 1;
    if (m->estados[Estado::Queimadura] && m->estados[Estado::QueimaduraFrio])
        if (const auto p = passiva("sintese")) f *= 1 + p["danoAmbos"];
    if (const auto p = passiva("componenteProibido")) f *= 1 + p["causado"];
    if (!jogo_.buffs->tem_buff("focoEnergia").nulo()) f *= 1 + tabelas::buff("focoEnergia")["dano"].real(0.2);
    if (const auto p = passiva("vingancaAlquimista"))
        f *= 1 + estado().stats()["balanco"].real() * p["danoPorBalanco"];
    // Magic damage feeds on Ignicao and the rest on Embriaguez, so a stack of one does nothing for
    // the other kind.
    const Estado marca = magico ? Estado::Ignicao : Estado::Embriaguez;
    if (const double n = m->estados[marca])
        f *= 1 +
             n * tabelas::efeito(magico ? "ignicao" : "embriaguez")["porAcumulo"].real(magico ? 0.03 : 0.02);
    return f;
}

// For what he does himself, also when it lasts.
double PassivasJogo::do_heroi(const Alvo& m) const {
    double f = 1;
    if (const auto p = passiva("autoconfianca"); p && sem_ilusoes()) f *= 1 + p["dano"];
    if (const auto p = passiva("atiradorExperiente")) {
        // At least 1, so that the division below holds even when maximum life reads 0.
        const double cheia = std::max(1.0, estado().stats()["maxHp"].real());
        const double perdida = std::max(0.0, 1 - estado().character["hp"].real() / cheia);
        // The bonus falls in steps and stops at 0. With `dano` 0.3, `menosPor` 0.05 and `cadaVida`
        // 0.1, a quarter of life lost makes two steps and leaves 0.2. The tiny addend is for
        // rounding: 0.6 / 0.1 comes out just under 6 and would otherwise lose a step.
        f *= 1 + std::max(0.0, p["dano"] - p["menosPor"] * std::floor(perdida / p["cadaVida"] + 1e-9));
    }
    const Estados& e = m->estados;
    // One of the three states is enough, and having several does not raise it again.
    if (e[Estado::Desaceleracao] || e[Estado::Enraizado] || e[Estado::QueimaduraFrio])
        if (const auto p = passiva("ingenuidadeFeiticeiro")) f *= 1 + p["dano"];
    if (const auto p = passiva("visaoOculta"); p && m->hp < m->max_hp * p["vida"]) f *= 1 + p["dano"];
    return f;
}

double PassivasJogo::mult_final(const Alvo& m, double raw, const Golpe& g) {
    raw *= de_todos(m, g.magico);
    // A clone's blow takes the factors of the side but neither the bleeding bonus nor those of the
    // hero himself.
    if (g.clone) return raw;
    if (m->estados[Estado::Sangramento])
        if (const auto p = passiva("buscaVulnerabilidades")) raw *= 1 + p["mult"];
    return raw * do_heroi(m);
}
double PassivasJogo::mult_continuo(const Alvo& m, double raw, bool magico) {
    // Lasting damage gets both groups of factors but not the bonus against the bleeding, which
    // belongs to single blows.
    return raw * de_todos(m, magico) * do_heroi(m);
}
double PassivasJogo::mult_sem_desvio(const Alvo& m, double raw) { return raw * de_todos(m, false); }

// --- what follows a blow ---

void PassivasJogo::apos_dano(const Alvo& m, double) {
    const auto p = passiva("primeiroDisparo");
    // The target is checked before `pronto`, so a blow that kills does not use up the wait.
    // `ao_quadro` erases this wait when he has been at peace.
    if (!p || !m || m->caido() || !pronto("primeiroDisparo", p["cadaMs"])) return;
    m->estados.por(Estado::Vulnerabilidade, p["ms"], p["acumulos"]);
    // The stacks are read back after they are set, so the icon shows the new total.
    icone(m, "vulnerabilidade", m->estados[Estado::Vulnerabilidade], "Vulnerabilidade");
}

void PassivasJogo::apos_pet(double dano) {
    const auto p = passiva("conexaoEspiritual");
    // A small share still heals 1: 12 damage at 0.03 gives 0.36, which rounds to 0 and is raised.
    if (p && dano > 0) jogo_.vida->curar(std::max(1.0, JS::round(dano * p["curaPctDano"])));
}

void PassivasJogo::ao_acertar_auto(const Alvo& m, double) {
    if (!m || m->caido()) return;
    if (const auto p = passiva("incendiario"); p && sorte()() < p["chanceAuto"])
        jogo_.buffs->dot_mob(m, Estado::Queimadura, 1, p["queimaduraMs"]);
    const auto p = passiva("condutaSombria");
    if (!p || escuridao_.n < 1) return;
    // One charge buys either the poison or the weakness, never both, and places all of `acumulos`
    // at once.
    --escuridao_.n;
    mostrar(escuridao_, "escuridao");
    const double n = p["acumulos"];
    if (sorte()() < 0.5)
        jogo_.buffs->dot_mob(m, Estado::Veneno, n, p["venenoMs"]);
    else
        jogo_.buffs->aplicar(m, Estado::Fraqueza, p["fraquezaMs"], n);
}

void PassivasJogo::ao_dot_mob(const Alvo& m, std::string_view qual) {
    if (!m) return;
    if (qual == "queimadura")
        if (const auto p = passiva("incendiario")) {
            // Looked up before the mark is set, since afterwards it would always be there. A
            // target already marked is given the time again but no further stack, and no second
            // icon.
            const bool nova = !m->estados[Estado::Ignicao];
            m->estados.por(Estado::Ignicao, p["ignicaoMs"], nova ? 1 : 0);
            if (nova) icone(m, "ignicao", 1, "A Ignição");
        }
    if (qual != "veneno") return;
    if (const auto p = passiva("rastroVenenoso")) {
        m->estados.por(Estado::Embriaguez, p["embriaguezMs"], p["embriaguezAcumulos"]);
        icone(m, "embriaguez", m->estados[Estado::Embriaguez], "Embriaguez");
    }
    const auto p = passiva("sangueEnvenenado");
    if (!p) return;
    // The icon has to be decided before the next line sets the state it asks about.
    if (!m->estados[Estado::SangueEnvenenado]) icone(m, "sangueEnvenenado", 1, "Sangue Envenenado");
    m->estados.por(Estado::SangueEnvenenado, p["ms"]);
    // What it adds itself never adds more.
    if (envenenando_ || sorte()() >= p["chanceExtra"]) return;
    // If `dot_mob` comes back into this hook, the raised flag ends that inner call before it
    // draws. Without it a `chanceExtra` of 1 would go on without end, and left raised it would
    // stop the extra poison for good.
    envenenando_ = true;
    jogo_.buffs->dot_mob(m, Estado::Veneno, 1, p["extraMs"]);
    envenenando_ = false;
}

// --- the party ---

void PassivasJogo::inspirar() {
    const auto p = passiva("inspiracao");
    // Heals that follow each other closely count once per interval.
    if (!p || !pronto("inspiracao", p["intervaloMs"])) return;
    const std::string buff = p.valor()["buff"].texto("inspiracao");
    const double ms = p["duracaoMs"];
    jogo_.buffs->talent_buff(buff, ms);
    const Valor i = tabelas::buff("inspiracao");
    // Sends the party one bonus, under the field name that its message carries, for as long as his
    // own buff lasts.
    const auto contar = [&](const char* tipo, const char* campo, double quanto) {
        jogo_.apoio->enviar(tipo, jogo_.apoio->grupo(), dic({{"ms", ms}, {campo, quanto}}));
    };
    // The two skills are asked for separately, so with both on the bar both extras are given. The
    // barrier is for himself: 2000 life at the fallback of 0.1 gives 200.
    if (jogo_.buffs->na_barra(i["egide"].texto("SKL_TANK_03"))) {
        jogo_.barreira->dar(estado().stats()["maxHp"].real() * i["barreiraEgide"].real(0.1), ms);
        contar("buff:inspiracaoEgide", "resistControle", i["grupoResistControle"].real(0.1));
    }
    if (jogo_.buffs->na_barra(i["trovao"].texto("SKL_TANK_05")))
        contar("buff:inspiracaoTrovao", "dano", i["grupoDanoTrovao"].real(0.05));
}
