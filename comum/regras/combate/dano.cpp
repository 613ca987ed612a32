// What a blow takes from a character, and the most that one of its own may deal.
#include <algorithm>
#include <cmath>
#include <set>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double BUFF_MAX = 1, EVASAO_BASE = 0.03, TETO = 0.6, TETO_ELEMENTO = 0.75, APARADO = 0.85;
constexpr double FURA_MAX = 0.5;  // share of a defence that an attacker can pass by
constexpr double PERTO_M = 3.5, K_PADRAO = 100;

// What softens each kind of damage that goes on.
constexpr std::pair<std::string_view, const char*> RESISTENCIAS[] = {{"queimadura", "resFogo"},
                                                                     {"queimaduraFrio", "resGelo"},
                                                                     {"sangramentoHeroi", "resSangue"},
                                                                     {"veneno", "resVeneno"}};

void multiplicar(const Valor& d, std::string_view k, double fator) {
    if (d.tem(k)) d.por(k, JS::round(d[k].real() * fator));
}
void limitar(const Valor& d, const char* k, double teto) { d.por(k, std::min(teto, d[k].real())); }

// Buffs that the player's game keeps. However many there are, each stat at most doubles: they are its word.
void aplicar_buffs(const Valor& d, const std::vector<Valor>& buffs) {
    const Valor sem = dic();
    sem.fundir(d);
    const auto fortalecer = [&](const Valor& buff, std::string_view k) {
        multiplicar(d, k, 1 + buff["value"].real());
        if (const double teto = sem[k].real() * (1 + BUFF_MAX); d[k].real() > teto) d.por(k, teto);
    };
    for (const Valor& buff : buffs) {
        if (!buff["value"].eh_numero()) continue;
        if (!buff["stats"].eh_lista()) fortalecer(buff, buff["stat"].vista());
        for (const Valor& k : buff["stats"].elementos()) fortalecer(buff, k.vista());
    }
}

void aplicar_passiva(const Valor& d, const Valor& efeito) {
    if (efeito["tipo"].vista() == "atributo")
        multiplicar(d, efeito["stat"].vista(), 1 + efeito["valor"].real());
    if (efeito["tipo"].vista() != "atributos") return;
    for (const auto& [k, fator] : efeito["mult"].itens()) multiplicar(d, k, 1 + fator.real());
    for (const auto& [k, mais] : efeito["soma"].itens()) d.por(k, d[k].real() + mais.real());
}

double bloqueio_das_skills(const Valor& ch, const Valor& spec) {
    const Valor barra = ch["barSets"][ch["barSet"].inteiro()];
    const auto postas = barra.elementos();
    double soma = 0;
    for (const Valor& sk : spec["skills"].elementos())
        if (RegrasHab::aberta(ch, sk) && std::find(postas.begin(), postas.end(), sk["id"]) != postas.end())
            soma += sk["bloqueioPassivo"].real();
    return soma;
}

double resistencia(const Valor& d, std::string_view dot) {
    for (const auto& [tipo, stat] : RESISTENCIAS)
        if (tipo == dot) return d[stat].real();
    return 0;
}

double ao_menos_1(double dano) { return std::max(1.0, JS::round(dano)); }

}  // namespace

Valor RegrasCombate::defesa(const Valor& ch) {
    const Valor d = status(ch, JS::agora()), game = dados().obter("game");
    if (d.nulo()) return {};
    const Valor &spec = d["spec"], &combate = game["combat"];

    std::vector<Valor> buffs;
    for (const Valor& buff : ch["buffs"].elementos())
        if (buff["until"].real() > JS::agora()) buffs.push_back(buff);
    aplicar_buffs(d, buffs);

    double esquiva = EVASAO_BASE + d["evasao"].real();
    for (const Valor& passiva : RegrasHab::passivas(ch, spec)) {
        aplicar_passiva(d, passiva["efeito"]);
        esquiva += passiva["efeito"]["esquiva"].real();
    }
    double bloqueio =
        spec["attributes"]["bloqueio"].real() + d["bloqueio"].real() + bloqueio_das_skills(ch, spec);
    for (const Valor& buff : buffs) {
        const Valor& talento = game["buffsTalento"][buff["talentBuff"].vista()];
        esquiva += talento["somaEvasao"].real();
        bloqueio += talento["somaBloqueio"].real();
    }
    d.por("evasao", std::min(combate["evasionCap"].real(0.4), esquiva));
    d.por("bloqueio", std::min(combate["bloqueioCap"].real(0.5), bloqueio));
    for (const char* k : {"resist", "tenacidade", "resiliencia", "aparar", "serenidade", "equilibrio"})
        limitar(d, k, TETO);
    for (const auto& [tipo, k] : RESISTENCIAS) limitar(d, k, TETO_ELEMENTO);
    return d;
}

Valor RegrasCombate::dano_recebido(const Valor& ch, const Ataque& a, Acaso& acaso) {
    const Valor d = defesa(ch), game = dados().obter("game");
    if (d.nulo()) return dic({{"dano", ao_menos_1(a.valor)}});
    const Valor &combate = game["combat"], &balanco = game["balanco"];
    const double nivel = Personagem::nivel(ch),
                 de_quem = std::clamp(JS::round(a.nivel > 0 ? a.nivel : nivel), 1.0, 60.0);

    if (!a.dot && acaso() < d["evasao"].real() - std::max(0.0, a.precisao - 1))
        return dic({{"esquivou", true}, {"dano", 0}});
    const double chance =
        d["bloqueio"].real() * (1 - (de_quem - nivel) * combate["bloqueioPorNivel"].real(0.03));
    const bool bloqueou = !a.dot && !a.nao_bloqueavel && chance > 0 && acaso() < chance;

    double defesa = d[a.magico ? "mdef" : "def"].real() * (1 - std::min(FURA_MAX, a.penetracao));
    if (a.magico) defesa *= 1 - std::min(FURA_MAX, a.reducao_resist);
    if (!a.jogador) defesa *= f_classe(ch["classId"].vista(), nivel).def_monstro;
    const double k = JS::ou(balanco[a.magico ? "Kpm" : "Kp"][static_cast<int64_t>(de_quem) - 1], K_PADRAO);
    double dano = ao_menos_1(a.valor * k / (k + defesa) * (a.magico ? 1 - d["resist"].real() : 1) *
                             (0.9 + acaso() * 0.2));
    if (!a.jogador && !a.pet) {
        const double corte = std::clamp(balanco["reducaoMonstro"][ch["classId"].vista()].real(), 0.0, 90.0);
        dano = ao_menos_1(dano * (1 - corte / 100));
    }

    double fator = 1 - d[a.jogador ? "resiliencia" : "tenacidade"].real();
    bool aparou = false;
    if (a.dot)
        fator *= 1 - resistencia(d, a.dot_tipo);
    else if (!a.nao_bloqueavel && d["aparar"].real() > 0 && acaso() < d["aparar"].real())
        aparou = true, fator *= APARADO;
    dano = ao_menos_1(dano * fator);
    if (bloqueou) dano = ao_menos_1(dano * (1 - combate["bloqueioReduz"].real(0.5)));
    return dic({{"dano", dano}, {"bloqueou", bloqueou}, {"aparou", aparou}});
}

double RegrasCombate::golpe_cru(const Valor& status, const Valor& atributos, const Valor& habilidade) {
    const double base = JS::ou(habilidade["base60"], 0.0), coef = JS::ou(habilidade["coefficient"], 0.0);
    const auto de = [&](const char* stat, const char* no_60) {
        const double s = status[stat].real();
        return base * s / JS::ou(atributos[no_60], 1.0) + s * coef;
    };
    return std::max({status["power"].real(), de("atq", "atq60"), de("mag", "mag60")});
}

double RegrasCombate::teto_de_golpe(const Valor& ch, const Valor& status, double cru, double folga) {
    const FatorClasse f = f_classe(ch["classId"].vista(), Personagem::nivel(ch));
    return std::ceil(cru * f.dano * std::max(1.0, f.dano_monstro) * std::max(1.0, status["critDmg"].real()) *
                     folga);
}

double RegrasCombate::max_golpe(const Valor& ch, double folga) {
    const Valor s = status(ch, JS::agora());
    if (s.nulo()) return 0;
    double cru = s["power"].real();
    for (const Valor& spec : s["cls"]["specializations"].elementos())
        for (const Valor& sk : spec["skills"].elementos())
            cru = std::max(cru, golpe_cru(s, spec["attributes"], sk));
    return teto_de_golpe(ch, s, cru, folga);
}

RegrasCombate::Ofensa RegrasCombate::ofensa_pvp(const Valor& ch, double distancia_m) {
    const Valor s = status(ch, JS::agora());
    if (s.nulo()) return {};
    const auto ate_o_teto = [&](const char* k) { return std::min(TETO, s[k].real()); };
    const double lugar = ate_o_teto(distancia_m <= PERTO_M ? "corpoACorpo" : "distancia");
    return {(1 + ate_o_teto("bravura")) * (1 + lugar) - 1, s["penetracao"].real(),
            ate_o_teto("reducaoResist"), 1 + s["precisao"].real()};
}
