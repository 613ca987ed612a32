// His life: what skills, talents and passives let his game take off blows, heal, hide and save.
#include <algorithm>
#include <cmath>
#include <limits>
#include <set>
#include <string>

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
// A heal follows its cast after so long, and a blow is told late.
constexpr double CURA_DEMORA_MS = 1800, GOLPE_ATRASA_MS = 1000;
constexpr double FICA_MS = 300000;  // a shield that lasts until it is used up
// Of his life: all that he may have in store; what luck adds to it, at once and each ms; what others may lend him.
constexpr double JUNTOS_MAX = 3, SORTE = 0.15, SORTE_MS = 3e-6, EMPRESTADO = 0.8, EMPRESTADO_MS = 5e-5;
constexpr double ANOTA = 0.05;  // of his life: less is not worth a line
constexpr double SEMPRE_MS = 30000, CARGAS_MAX = 5, CARGAS_MS = 45000;

// How long after its cast it may still name this licence.
double dura_ms(const Valor& ch, const Valor& sk, const Licenca& l) {
    double ms = l.intervalo(bloco_da_skill(sk));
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
    for (const Valor& b : ch["buffs"].elementos())
        if (b["talentBuff"].vista() == recurso)
            return std::clamp(b["stacks"].real(1), 1.0, JS::ou(tabelas::buff(recurso)["maxAcumulos"], 1.0));
    return 1;
}

}  // namespace

void HabilidadesServidor::abrir_protecao(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
    auto& e = cx->estado<Estado>();
    if (const Licenca* l = licenca(Licenca::IMUNE, sk["combatProfile"].vista()))
        e.imune_ate = agora + l->valor(bloco_da_skill(sk)) +
                      RegrasHab::talento_soma(ch, sk, l->mais, l->mais_campo) + r.latencia_ms;
    for (const Valor& t : RegrasHab::efeitos(ch, sk))
        if (JS::v(t["ameacaMult"]))
            e.ameaca = t["ameacaMult"].real(), e.ameaca_ate = agora + t["ameacaMs"].real();
    const Amparo a = ampara_um_uso(ch, sk, status_vivo(cx));
    const double soltas = a.por_carga > 0 ? std::min(CARGAS_MAX, 1 + cargas(cx, agora)) : 0;
    if (soltas > 0) e.cargas = 0;
    amparar(cx, a.vida + a.por_carga * soltas, a.dura_ms + CURA_DEMORA_MS);
    amparar(cx, a.fica, FICA_MS);
    amparar(cx, 0, a.dura_ms + GOLPE_ATRASA_MS, a.reduz, a.bebe);
    regenerar(cx, a.regenera_ms);
    abrir_sumico(cx, sk, agora);
}

// Who uses a skill that hides him may be hidden for its time, a little late or longer by what he wears.
void HabilidadesServidor::abrir_sumico(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const Valor& ch = cx->ch;
    double ms = 0;
    for (const Licenca& l : LICENCAS) {
        if (l.o_que != Licenca::SOME) continue;
        if (l.onde == Licenca::PERFIL && sk["combatProfile"].vista() == l.nome)
            ms = std::max(
                ms, l.valor(bloco_da_skill(sk)) + RegrasHab::talento_soma(ch, sk, l.mais, l.mais_campo));
        if (l.onde == Licenca::TALENTO)
            for (const Valor& e : RegrasHab::efeitos(ch, sk))
                if (e["tipo"].vista() == l.nome) ms = std::max(ms, l.valor(e));
    }
    if (ms <= 0) return;
    ms *= (1 + status_vivo(cx)["cilada"].real()) * (1 + RegrasHab::mods(ch, sk).duration);
    auto& ate = cx->estado<Estado>().some_ate;
    ate = std::max(ate, agora + ms + SUMICO_ATRASA_MS);
}

// --- what strengthens him ---

// When he cast last what gives him that buff.
double HabilidadesServidor::fonte_do_buff(const Conexao::Ref& cx, const Dadiva& d) {
    if (d.skill.empty()) return usou_em(cx);
    return ultimo_uso(cx->estado<Estado>(), skill_do_perfil(cx->ch, d.skill)["id"].vista());
}

// His game knows of it at once, the server only with his next record.
bool HabilidadesServidor::cresceu(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    return cx->estado<Estado>().ajudado_ate > agora || std::ranges::any_of(dadivas(), [&](const Dadiva& d) {
               return d.cresce && agora < fonte_do_buff(cx, d) + d.ms;
           });
}

void HabilidadesServidor::conferir_buffs(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    const Valor &buffs = cx->ch["buffs"], ficam = lista(), tabela = dados().obter("game")["buffsTalento"];
    if (!RegrasHabs::agora().ativo || buffs.vazio() || RegrasHabs::medindo(cx)) return;
    const bool ajudado = cx->estado<Estado>().ajudado_ate > agora;
    std::set<std::string> ja;
    for (const Valor& b : buffs.elementos()) {
        const std::string id = b["talentBuff"].texto("");
        const Valor& def = tabela[id];
        if (!def.eh_dic() && !fortalece(RegrasHab::skill(cx->ch, b["skillId"].vista()))) continue;
        const Valor dele = b.clonar();
        const bool recurso = JS::v(def["negativo"]) || JS::v(def["maxAcumulos"]);
        if (!recurso && !ajudado) {
            const Dadiva d = dadiva(id);
            const double usou = fonte_do_buff(cx, d);
            if (usou <= 0 || agora > usou + d.ms) continue;
            dele.por("until", std::min(b["until"].real(), usou + d.ms));
        }
        // Each raises what its table says, once.
        Valor stats = lista();
        const Valor &diz = b["stats"].eh_lista() ? b["stats"] : lista({b["stat"]}),
                    pode = def["stats"].eh_lista() ? def["stats"] : lista({def["stat"]});
        for (const Valor& k : diz.elementos())
            if ((!def.eh_dic() || std::ranges::find(pode.elementos(), k) != pode.elementos().end()) &&
                ja.insert(id + "/" + JS::texto(k)).second)
                stats.juntar(k);
        const double teto =
            def.eh_dic() ? std::max(0.0, def["valor"].real()) * JS::ou(def["maxAcumulos"], 1.0) : BUFF_MAX;
        dele.por("value", stats.vazio() ? 0 : std::min(b["value"].real(), teto));
        if (b["stats"].eh_lista()) dele.por("stats", stats);
        ficam.juntar(dele);
    }
    cx->ch.por("buffs", ficam);
}

bool HabilidadesServidor::imune(const Conexao::Ref& cx) {
    return cx->estado<Estado>().imune_ate > JS::agora();
}
bool HabilidadesServidor::nao_morre(const Conexao::Ref& cx) {
    return cx->estado<Estado>().nao_morre_ate > JS::agora();
}

// --- heals and shields ---

void HabilidadesServidor::amparar(const Conexao::Ref& cx, double parte, double ms, double reduz,
                                  double bebe) {
    if (std::max({parte, reduz, bebe}) <= 0) return;
    auto& amparos = cx->estado<Estado>().amparos;
    const double agora = JS::agora(), cheia = s_.vida->inteira(cx);
    double tem = 0;
    std::erase_if(amparos, [&](const Amparado& a) {
        return a.ate <= agora || std::max({a.vida, a.reduz, a.bebe}) <= 0;
    });
    for (const Amparado& a : amparos) tem += a.vida;
    amparos.push_back({agora + ms, std::clamp(JUNTOS_MAX * cheia - tem, 0.0, parte * cheia), reduz, bebe});
}

// Friends who shield each other do not live for ever either.
void HabilidadesServidor::emprestar(const Conexao::Ref& cx, double parte, double ms) {
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    e.emprestado = std::max(0.0, e.emprestado - (agora - e.emprestado_em) * EMPRESTADO_MS);
    e.emprestado_em = agora;
    const double vale = std::clamp(EMPRESTADO - e.emprestado, 0.0, parte);
    e.emprestado += vale;
    amparar(cx, vale, ms);
}

void HabilidadesServidor::bateu(const Conexao::Ref& cx, double dano) {
    for (Amparado& a : cx->estado<Estado>().amparos)
        if (a.ate > JS::agora()) a.vida += dano * a.bebe;
}

// A second one only makes the first last longer.
void HabilidadesServidor::regenerar(const Conexao::Ref& cx, double ms) {
    double& ate = cx->estado<Estado>().regenera_ate;
    const double agora = JS::agora(), mais = agora + ms - std::max(ate, agora);
    if (mais <= 0) return;
    ate = agora + ms;
    amparar(cx, mais * AmparoConstante::REGENERA, ms + CURA_DEMORA_MS);
}

// Talents and passives are many to read, and change in peace only.
const AmparoConstante& HabilidadesServidor::sempre(const Conexao::Ref& cx, double agora) {
    auto& e = cx->estado<Estado>();
    const Valor& passivas = cx->ch["passBar"];
    if (const double ha = agora - e.sempre_em; !e.sempre_de.mesmo(passivas) || ha < 0 || ha >= SEMPRE_MS)
        e.sempre = ampara_sempre(cx->ch, status_vivo(cx)), e.sempre_de = passivas, e.sempre_em = agora;
    return e.sempre;
}

double HabilidadesServidor::ampara(const Conexao::Ref& cx, double pede, const char* anota) {
    if (!RegrasHabs::agora().ativo || !(pede > 0)) return std::max(0.0, pede);
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora(), cheia = s_.vida->inteira(cx);
    const AmparoConstante& dele = sempre(cx, agora);
    const double cabe = (SORTE + dele.cabe) * cheia,
                 junta = std::max(0.0, agora - e.folego_em) * (SORTE_MS + dele.vida_ms) * cheia;
    e.folego = e.folego < 0 ? cabe : std::min(cabe, e.folego + junta);
    e.folego_em = agora;
    regenerar(cx, dele.regenera_ms);
    double falta = pede;
    const auto tirar = [&falta](double& de) {
        const double n = std::clamp(de, 0.0, falta);
        de -= n, falta -= n;
    };
    // What ends first is used first.
    std::ranges::sort(e.amparos, {}, &Amparado::ate);
    for (Amparado& a : e.amparos)
        if (a.ate > agora) tirar(a.vida);
    tirar(e.folego);
    e.negado += falta;
    if (falta > std::max(1.0, ANOTA * cheia))
        s_.banco.registrar(
            cx, anota, frase("%s: %d (aceito %d)", cx->pers->nome, JS::round(pede), JS::round(pede - falta)));
    return pede - falta;
}

// Charges that he gathers by blocking; a skill lets them go.
void HabilidadesServidor::bloqueou(const Conexao::Ref& cx) {
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    e.cargas = std::min(CARGAS_MAX, (e.cargas_ate > agora ? e.cargas : 0) + 1);
    e.cargas_ate = agora + CARGAS_MS;
}
double HabilidadesServidor::cargas(const Conexao::Ref& cx, double agora) {
    const auto& e = cx->estado<Estado>();
    return sempre(cx, agora).carrega ? CARGAS_MAX : e.cargas_ate > agora ? e.cargas : 0;
}

bool HabilidadesServidor::da_mana(const Valor& ch) {
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos())
        for (const Valor& e : RegrasHab::efeitos(ch, sk))
            if (licenca(Licenca::MANA, e["tipo"].vista())) return true;
    return false;
}

double HabilidadesServidor::ameaca(const Conexao::Ref& cx) const {
    const auto& e = cx->estado<Estado>();
    return e.ameaca_ate > JS::agora() ? e.ameaca : 1;
}

double HabilidadesServidor::apara(const Conexao::Ref& cx, double dano, double pede, double no_maximo) {
    if (!RegrasHabs::agora().ativo || !(pede > 0)) return std::clamp(pede, 0.0, dano * no_maximo);
    const double agora = JS::agora();
    const AmparoConstante& dele = sempre(cx, agora);
    const double perdida = 1 - s_.vida->estado(cx).hp / s_.vida->inteira(cx);
    double resta = (1 - dele.reduz) * (1 - dele.dor * std::clamp(perdida, 0.0, 1.0));
    resta *= 1 - dele.por_carga * cargas(cx, agora);
    for (const Amparado& a : cx->estado<Estado>().amparos)
        if (a.ate > agora) resta *= 1 - a.reduz;
    if (cx->estado<Presenca>().furtivo_ate > agora)
        for (const Licenca& l : LICENCAS)
            if (l.o_que == Licenca::REDUZ)
                if (const Valor p = passiva_do_tipo(cx->ch, l.nome); !p.nulo()) resta *= 1 - l.valor(p);
    return std::min(pede, std::ceil(dano * std::min(no_maximo, 1 - resta) - 1e-6));
}

double HabilidadesServidor::salva(const Conexao::Ref& cx, const std::string& nome) {
    const Licenca* l = licenca(Licenca::SALVA, nome);
    if (!l || !cx->ch.eh_dic()) return 0;
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    const auto antes = e.salvou.find(nome);
    const double salvou_em = antes == e.salvou.end() ? -SEM_TETO : antes->second;
    double parte = 0;
    if (l->onde == Licenca::PASSIVA) {
        const Valor p = passiva_do_tipo(ch, nome);
        if (p.nulo()) return 0;
        const double cada = l->intervalo(p) * (1 - r.folga_recarga) - r.latencia_ms;
        if (agora - salvou_em < cada) return 0;
        parte = l->valor(p);
        if (!l->quais.empty()) parte *= acumulos(ch, l->quais);
    } else {
        // Once a use, while that still runs.
        const Valor sk = skill_do_perfil(ch, nome);
        const double usou = ultimo_uso(e, sk["id"].vista());
        if (usou <= 0 || salvou_em >= usou || agora > usou + dura_ms(ch, sk, *l) + r.latencia_ms) return 0;
        parte = l->valor(bloco_da_skill(sk)) + RegrasHab::talento_soma(ch, sk, l->mais, l->mais_campo);
    }
    e.salvou[nome] = agora;
    if (const Licenca* depois = licenca(Licenca::IMUNE, nome))
        e.imune_ate = std::max(e.imune_ate, agora + depois->valor(passiva_do_tipo(ch, nome)) + r.latencia_ms);
    return std::max(1.0, JS::round(parte * status_vivo(cx)["maxHp"].real(100)));
}

double HabilidadesServidor::some(const Conexao::Ref& cx, double ms) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !(ms > 0)) return std::max(0.0, ms);
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    for (const Licenca& l : LICENCAS) {
        if (l.o_que != Licenca::SOME || l.onde != Licenca::PASSIVA || e.some_ate >= agora + ms) continue;
        const Valor p = passiva_do_tipo(cx->ch, l.nome);
        double& antes = e.salvou.try_emplace(std::string(l.nome), -SEM_TETO).first->second;
        if (p.nulo() || agora - antes < l.intervalo(p) * (1 - r.folga_recarga) - r.latencia_ms) continue;
        antes = agora;
        e.some_ate = std::max(e.some_ate, agora + l.valor(p) + r.latencia_ms);
    }
    const double pode = std::clamp(e.some_ate - agora, 0.0, ms);
    if (pode > 0) return pode;
    const bool medindo = RegrasHabs::medindo(cx);
    ++e.recusas;
    s_.banco.registrar(cx, medindo ? "seguranca:teste-teria-recusado" : "seguranca:furtivo",
                       frase("%s: %d ms", cx->pers->nome, JS::round(ms)));
    return medindo ? ms : 0;
}

double HabilidadesServidor::desviado(const Conexao::Ref& cx, double dano) {
    auto& desvios = cx->estado<Estado>().desvios;
    const double agora = JS::agora(), no_maximo = dano / 2;
    double tirou = 0;
    for (Desvio& d : desvios) {
        if (d.ate <= agora) continue;
        const double n = std::min(d.dano, no_maximo - tirou);
        d.dano -= n, tirou += n;
    }
    std::erase_if(desvios, [&](const Desvio& d) { return d.ate <= agora || d.dano <= 0; });
    return tirou;
}
