// His life: what skills, talents and passives let his game take off blows, heal, hide and save.
#include <algorithm>
#include <cmath>
#include <limits>
#include <set>
#include <string>
#include <utility>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/tabelas.h"
#include "comum/texto.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/habilidades/regras_habs.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double SUMICO_ATRASA_MS = 1500;  // from the cast until he is gone
constexpr double BUFF_MAX = 0.35;          // of a skill without a buff of its own in the table
constexpr double SEM_TETO = std::numeric_limits<double>::infinity();
constexpr double ANOTA = 0.05;  // of his life: less is not worth a line

// How long after its cast it may still name this licence.
double dura_ms(const Valor& ch, const Valor& sk, const Licenca& l) {
    double ms = l.intervalo();
    for (const Valor& e : RegrasHab::efeitos(ch, sk))
        if (e["tipo"].vista().ends_with("DuracaoMais")) ms += e["ms"].real();
    return ms;
}

// It strengthens without a buff of its own in the table.
bool fortalece(const Valor& sk) {
    return sk["combatProfile"].vista() == "buff" || sk["combatProfile"].vista() == "defense";
}

// He keeps what he gathered as a buff of his record.
double acumulos(const Valor& ch, std::string_view recurso) {
    // A missing count of stacks is 1, and a stated one is held between 1 and the table's
    // maxAcumulos: 9 with a maximum of 5 gives 5. Without that buff the factor is 1.
    for (const Valor& b : ch["buffs"].elementos())
        if (b["talentBuff"].vista() == recurso)
            return std::clamp(b["stacks"].real(1), 1.0, JS::ou(tabelas::buff(recurso)["maxAcumulos"], 1.0));
    return 1;
}

}  // namespace

// Turns one use of a skill into windows of time and a budget kept in his Estado; imune, ameaca,
// ampara and some later judge his claims against them.
void HabilidadesServidor::abrir_protecao(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
    auto& e = cx->estado<Estado>();
    for (const Licenca& l : licencas(ch, sk, "imune"))
        e.imune_ate = agora + l.valor() + l.mais(ch) + r.latencia_ms;
    for (const Valor& t : RegrasHab::efeitos(ch, sk))
        if (JS::v(t["ameacaMult"]))
            e.ameaca = t["ameacaMult"].real(), e.ameaca_ate = agora + t["ameacaMs"].real();
    Amparo a = ampara_um_uso(ch, sk, status_vivo(cx));
    // falta is a share of full life: with 0.7 missing the price is cut to 0.3 at most, and that
    // must happen before the budget opens.
    a.preco = std::min(a.preco, 1 - s_.vida->falta(cx));  // nobody pays with life that he has not
    e.amparos.abrir(cx, a);
    abrir_sumico(cx, sk, agora);
}

// Who uses a skill that hides him may be hidden for its time, a little late or longer by what he wears.
void HabilidadesServidor::abrir_sumico(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const Valor& ch = cx->ch;
    double ms = 0;
    bool revela = false;
    for (const Licenca& l : licencas(ch, sk, "some")) {
        ms = std::max(ms, l.valor() + l.mais(ch));
        revela = revela || JS::v(l.linha["revela"]);
    }
    if (ms <= 0) return;
    // The two bonuses multiply: 6000 ms with cilada 0.1 and duration 0.2 become 7920, so the entry
    // ends 9420 ms after the cast. It is stored under the skill's id, by which some finds it.
    ms *= (1 + status_vivo(cx)["cilada"].real()) * (1 + RegrasHab::mods(ch, sk).duration);
    cx->estado<Estado>().sumicos[sk["id"].texto()] = {agora + ms + SUMICO_ATRASA_MS, revela};
}

// --- what strengthens him ---

// When he cast last what gives him that buff.
double HabilidadesServidor::fonte_do_buff(const Conexao::Ref& cx, const Dadiva& d) {
    if (d.skill.empty()) return usou_em(cx);
    return ultimo_uso(cx->estado<Estado>(), skill_do_perfil(cx->ch, d.skill)["id"].vista());
}

bool HabilidadesServidor::tem_emprestado(const Conexao::Ref& cx, std::string_view buff) {
    const auto& dele = cx->estado<Estado>().emprestados;
    const auto este = dele.find(buff);
    return este != dele.end() && este->second > JS::agora();
}

// His game knows of it at once, the server only with his next record.
bool HabilidadesServidor::cresceu(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    return std::ranges::any_of(dadivas(), [&](const Dadiva& d) {
        return d.cresce && (tem_emprestado(cx, d.buff) || agora < fonte_do_buff(cx, d) + d.ms);
    });
}

// Checks the buffs in his record against his casts and puts the corrected list in his sinais,
// while the record itself stays as it was. A timed entry with no cast or loan behind it is
// dropped, one that claims too much is cut down.
void HabilidadesServidor::conferir_buffs(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    const Valor &buffs = cx->ch["buffs"], ficam = lista(), tabela = dados().obter("game")["buffsTalento"];
    if (!RegrasHabs::agora().ativo || buffs.vazio() || RegrasHabs::medindo(cx)) return;
    std::set<std::string> ja;
    for (const Valor& b : buffs.elementos()) {
        const std::string id = b["talentBuff"].texto("");
        const Valor& def = tabela[id];
        if (!def.eh_dic() && !fortalece(RegrasHab::skill(cx->ch, b["skillId"].vista()))) continue;
        const Valor dele = b.clonar();
        // Negative buffs and stacking ones skip the test of the cast, as lent ones do; their stats
        // and value are still limited below.
        const bool recurso = JS::v(def["negativo"]) || JS::v(def["maxAcumulos"]);
        const Dadiva d = dadiva(id);
        if (!recurso && !tem_emprestado(cx, id)) {
            const double usou = fonte_do_buff(cx, d);
            if (usou <= 0 || agora > usou + d.ms) continue;
            // The end can be brought forward but not put off: a cast at 10000 with d.ms 8000 ends
            // at 18000 even if the record says 25000.
            dele.por("until", std::min(b["until"].real(), usou + d.ms));
        }
        // Each raises what its table says, once.
        Valor stats = lista();
        const Valor &diz = b["stats"].eh_lista() ? b["stats"] : lista({b["stat"]}),
                    pode = def["stats"].eh_lista() ? def["stats"] : lista({def["stat"]});
        // The table test comes before the insert, so a stat it refuses is not marked as taken.
        // When two entries of one buff name the same stat, the second finds its key in ja and
        // loses it.
        for (const Valor& k : diz.elementos())
            if ((!def.eh_dic() || std::ranges::find(pode.elementos(), k) != pode.elementos().end()) &&
                ja.insert(id + "/" + JS::texto(k)).second)
                stats.juntar(k);
        // A stacking buff may reach its full pile: valor 0.04 with maxAcumulos 5 allows 0.2,
        // unless d.valor is higher.
        const double teto = def.eh_dic()
                                ? std::max(d.valor, def["valor"].real() * JS::ou(def["maxAcumulos"], 1.0))
                                : BUFF_MAX;
        // With no stat left the entry stays in the list but is worth 0. That matters for one with
        // a single stat, since that field is not rewritten.
        dele.por("value", stats.vazio() ? 0 : std::min(b["value"].real(), teto));
        if (b["stats"].eh_lista()) dele.por("stats", stats);
        ficam.juntar(dele);
    }
    cx->sinais().por("buffs", ficam);
}

bool HabilidadesServidor::imune(const Conexao::Ref& cx) {
    return cx->estado<Estado>().imune_ate > JS::agora();
}
bool HabilidadesServidor::nao_morre(const Conexao::Ref& cx) {
    return cx->estado<Estado>().nao_morre_ate > JS::agora();
}

// --- heals and shields ---

double HabilidadesServidor::ampara(const Conexao::Ref& cx, double pede, const char* anota) {
    if (!RegrasHabs::agora().ativo || !(pede > 0)) return std::max(0.0, pede);
    // The budget counts in shares of full life, and pagar gives back the share it did not cover.
    // With full life 1000, 300 asked and 0.1 uncovered, 200 is granted; the missing 100 is above
    // the 50 that ANOTA allows, so it is noted.
    const double cheia = s_.vida->inteira(cx),
                 falta = cheia * cx->estado<Estado>().amparos.pagar(cx, pede / cheia), vale = pede - falta;
    if (falta > std::max(1.0, ANOTA * cheia))
        s_.banco.registrar(cx, anota,
                           frase("%s: %d (aceito %d)", cx->pers->nome, JS::round(pede), JS::round(vale)));
    return vale;
}

void HabilidadesServidor::bateu(const Conexao::Ref& cx, double dano) {
    cx->estado<Estado>().amparos.bateu(dano / s_.vida->inteira(cx), s_.vida->falta(cx));
}
void HabilidadesServidor::perdeu(const Conexao::Ref& cx, double vida) {
    auto& e = cx->estado<Estado>();
    // Must come before the loop, which uses up vida.
    e.amparos.perdeu(vida / s_.vida->inteira(cx));
    // Life he loses pays off what he owes, first entry first: a loss of 120 against 50 and 100
    // clears the first and leaves 30 for devido to collect.
    for (Desvio& d : e.deve) {
        const double n = std::min(d.dano, vida);
        d.dano -= n, vida -= n;
    }
    std::erase_if(e.deve, [](const Desvio& d) { return d.dano <= 0; });
}
void HabilidadesServidor::bloqueou(const Conexao::Ref& cx) { cx->estado<Estado>().amparos.bloqueou(); }

double HabilidadesServidor::ganha_mana(const Conexao::Ref& cx, double pede) {
    double& tem = cx->estado<Estado>().traz_mana;
    // traz_mana is a share of his full mana: 0.2 left of 500 allows 100, so asking for 150 yields
    // 100 and leaves nothing.
    const double cheia = status_vivo(cx)["maxMana"].real(50), vale = std::min(pede, tem * cheia);
    tem -= vale / cheia;
    return vale;
}

double HabilidadesServidor::ameaca(const Conexao::Ref& cx) const {
    const auto& e = cx->estado<Estado>();
    return e.ameaca_ate > JS::agora() ? e.ameaca : 1;
}

double HabilidadesServidor::apara(const Conexao::Ref& cx, double dano, double pede, double no_maximo) {
    if (!RegrasHabs::agora().ativo || !(pede > 0)) return std::clamp(pede, 0.0, dano * no_maximo);
    const double perdida = 1 - s_.vida->estado(cx).hp / s_.vida->inteira(cx);
    double resta = cx->estado<Estado>().amparos.resta(cx, perdida);
    if (cx->estado<Presenca>().furtivo_ate > JS::agora())
        for (const Licenca& l : licencas_das_passivas(cx->ch, "reduz")) resta *= 1 - l.valor();
    // With dano 200, resta 0.54 and no_maximo 0.75 the share is 0.46, so he may take off 92. The
    // tiny subtraction keeps a rounding error just above 92 from being lifted to 93.
    return std::min(pede, std::ceil(dano * std::min(no_maximo, 1 - resta) - 1e-6));
}

// Answers how much life a rescue gives back, or 0 when he has no licence of that name or it is not
// ready. A passive waits out an interval; a skill serves once for each cast.
double HabilidadesServidor::salva(const Conexao::Ref& cx, const std::string& nome) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
    const auto dele = [&](const char* o) {
        for (const Licenca& l : licencas(ch, o))
            if (nome == (l.sk.nulo() ? l.dele["tipo"] : l.sk["combatProfile"]).vista()) return l;
        return Licenca();
    };
    const Licenca l = dele("salva");
    if (l.linha.nulo()) return 0;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    const auto antes = e.salvou.find(nome);
    const double salvou_em = antes == e.salvou.end() ? -SEM_TETO : antes->second;
    double parte = 0;
    if (l.sk.nulo()) {
        // With the default 0.12 and 350 ms, an interval of 60000 is held to 52450, so a rescue
        // that comes slightly early still counts.
        const double cada = l.intervalo() * (1 - r.folga_recarga) - r.latencia_ms;
        if (agora - salvou_em < cada) return 0;
        parte = l.valor();
        if (!l.quais().empty()) parte *= acumulos(ch, l.quais());
    } else {
        // Once a use, while that still runs.
        const double usou = ultimo_uso(e, l.sk["id"].vista());
        // A rescue at or after the last cast means that this cast is spent; a new cast makes usou
        // larger than salvou_em again.
        if (usou <= 0 || salvou_em >= usou || agora > usou + dura_ms(ch, l.sk, l) + r.latencia_ms) return 0;
        parte = l.valor() + l.mais(ch);
    }
    e.salvou[nome] = agora;
    if (const Licenca depois = dele("imune"); !depois.linha.nulo())
        e.imune_ate = std::max(e.imune_ate, agora + depois.valor() + r.latencia_ms);
    return std::max(1.0, JS::round(parte * status_vivo(cx)["maxHp"].real(100)));
}

// The pointer leads into e.sumicos and dies with the entry, so se_mostra reads revela before it
// erases. Null means he is not hidden, or not by an entry that is still there.
const HabilidadesServidor::Estado::Sumico* HabilidadesServidor::escondido(const Conexao::Ref& cx) {
    const auto& e = cx->estado<Estado>();
    const auto por = e.sumicos.find(e.sumiu_por);
    return por != e.sumicos.end() && cx->estado<Presenca>().furtivo_ate > JS::agora() ? &por->second : nullptr;
}

bool HabilidadesServidor::se_mostra(const Conexao::Ref& cx, bool de_antes) {
    auto& e = cx->estado<Estado>();
    const auto* por = escondido(cx);
    if (!por || !por->revela || (de_antes && !e.atirou)) return false;
    // Entry and name go together, so the same cast cannot hide him a second time.
    e.sumicos.erase(std::exchange(e.sumiu_por, {}));
    return true;
}

// Answers how many of the ms he asks for he may stay hidden: first by a cast that abrir_sumico
// noted, else by passives with an interval. If neither covers him, the request is counted and
// noted.
double HabilidadesServidor::some(const Conexao::Ref& cx, double ms, std::string_view por) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !(ms > 0)) return std::max(0.0, ms);
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    if (const auto dele = e.sumicos.find(por); dele != e.sumicos.end() && dele->second.ate > agora) {
        // A repeated request inside the same hiding keeps its start and atirou; a new source or an
        // ended hiding resets both.
        if (e.sumiu_por != por || cx->estado<Presenca>().furtivo_ate <= agora)
            e.sumiu_em = agora, e.atirou = false;
        e.sumiu_por = por;
        return std::min(ms, dele->second.ate - agora);
    }
    e.sumiu_por.clear();
    for (const Licenca& l : licencas_das_passivas(cx->ch, "some")) {
        double& antes = e.salvou.try_emplace(l.dele["tipo"].texto(), -SEM_TETO).first->second;
        // A passive is not spent while the window already covers the request, and one whose
        // interval has not passed is skipped.
        if (e.some_ate >= agora + ms || agora - antes < l.intervalo() * (1 - r.folga_recarga) - r.latencia_ms)
            continue;
        antes = agora;
        e.some_ate = std::max(e.some_ate, agora + l.valor() + r.latencia_ms);
    }
    const double pode = std::clamp(e.some_ate - agora, 0.0, ms);
    if (pode > 0) return pode;
    const bool medindo = RegrasHabs::medindo(cx);
    ++e.recusas;
    s_.banco.registrar(cx, medindo ? "seguranca:teste-teria-recusado" : "seguranca:furtivo",
                       frase("%s: %d ms", cx->pers->nome, JS::round(ms)));
    return medindo ? ms : 0;
}

// Of what he takes over for others, the share that hurts him in any case.
double HabilidadesServidor::parte_do_protetor(const Conexao::Ref& cx) {
    const Valor sk = skill_do_perfil(cx->ch, "defensores");
    const auto talento = [&](const char* tipo, const char* campo) {
        return RegrasHab::talento_soma(cx->ch, sk, tipo, campo);
    };
    const double imune = talento("imuneInicio", "ms"), conjura = sk["castMs"].real(),
                 usou = ultimo_uso(cx->estado<Estado>(), sk["id"].vista());
    if (imune > 0 && JS::agora() < usou + conjura + imune + RegrasHabs::agora().latencia_ms) return 0;
    // Each reduction works on what the one before left: 0.3, 0.1, 0 and 0.2 leave 0.7 × 0.9 × 1 ×
    // 0.8 = 0.504.
    return (1 - bloco_da_skill(sk)["atReduz"].real()) * (1 - talento("passivaAlcance", "reduz")) *
           (1 - talento("parado", "reduz")) * (1 - passiva_do_tipo(cx->ch, "negacaoDor")["max"].real());
}

double HabilidadesServidor::devido(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    double soma = 0;
    // Collects what has come due and removes it in the same pass, so a second call does not charge
    // it again. What perdeu paid off earlier is already gone.
    std::erase_if(cx->estado<Estado>().deve, [&](const Desvio& d) {
        if (d.ate > agora) return false;
        soma += d.dano;
        return true;
    });
    return soma;
}

double HabilidadesServidor::desviado(const Conexao::Ref& cx, double dano) {
    auto& desvios = cx->estado<Estado>().desvios;
    const double agora = JS::agora(), no_maximo = dano / 2;
    double tirou = 0;
    // At most half a blow is turned away: of 100, entries of 30 and 40 give 30 and 20, and the
    // second keeps 20 for a later blow.
    for (Desvio& d : desvios) {
        if (d.ate <= agora) continue;
        const double n = std::min(d.dano, no_maximo - tirou);
        d.dano -= n, tirou += n;
    }
    std::erase_if(desvios, [&](const Desvio& d) { return d.ate <= agora || d.dano <= 0; });
    return tirou;
}
