// His life: what skills, talents and passives let his game take off blows, heal, hide and save.
#include <algorithm>
#include <limits>
#include <regex>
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
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double SUMICO_ATRASA_MS = 1500;  // from the cast until he is gone
constexpr double BUFF_MAX = 0.35;          // of a skill without a buff of its own in the table
// Of his life: no cast gives more. Some last until they are used up, so they may gather in times of peace.
constexpr double ESCUDO_MAX = 0.5, ESCUDOS_MAX = 3;
constexpr double SEM_TETO = std::numeric_limits<double>::infinity();
const std::string DE_ESCUDO = "escudo:";

// "Restaura {cura} de vida": what the text promises decides how much healing is believed.
bool promete_cura(const Valor& sk) {
    static const std::regex frase(R"(restaur\S*\s+\{(dano|cura)\}\s+de\s+vida)");
    return std::regex_search(texto::minusculo(sk["description"].vista()), frase);
}

bool da_escudo(const Valor& ch, const Valor& sk) {
    if (licenca(Licenca::ESCUDA, sk["combatProfile"].vista()) || sk["ult"].vista() == "def") return true;
    const auto efeitos = RegrasHab::efeitos(ch, sk);
    return std::ranges::any_of(
        efeitos, [](const Valor& e) { return licenca(Licenca::ESCUDA, e["tipo"].vista()) != nullptr; });
}

// How long after its cast it may still name this licence.
double dura_ms(const Valor& ch, const Valor& sk, const Licenca& l) {
    double ms = l.intervalo(bloco_da_skill(sk));
    for (const Valor& e : RegrasHab::efeitos(ch, sk))
        if (e["tipo"].vista().ends_with("DuracaoMais")) ms += e["ms"].real();
    return ms;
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
    if (promete_cura(sk) || RegrasHab::protege(sk)) e.protege_ate = agora + r.janela_protecao_ms;
    if (const Licenca* l = licenca(Licenca::IMUNE, sk["combatProfile"].vista()))
        e.imune_ate = agora + l->valor(bloco_da_skill(sk)) +
                      RegrasHab::talento_soma(ch, sk, l->mais, l->mais_campo) + r.latencia_ms;
    for (const Valor& t : RegrasHab::efeitos(ch, sk))
        if (JS::v(t["ameacaMult"]))
            e.ameaca = t["ameacaMult"].real(), e.ameaca_ate = agora + t["ameacaMs"].real();
    if (da_escudo(ch, sk)) dar_escudo(cx, ESCUDO_MAX);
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

bool HabilidadesServidor::protegendo(const Conexao::Ref& cx) {
    return cx->estado<Estado>().protege_ate > JS::agora();
}
void HabilidadesServidor::conferir_buffs(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    const Valor &buffs = cx->ch["buffs"], ficam = lista(), tabela = dados().obter("game")["buffsTalento"];
    if (!RegrasHabs::agora().ativo || buffs.vazio() || RegrasHabs::medindo(cx)) return;
    const bool pode = usou_ha_pouco(cx) || cx->estado<Estado>().ajudado_ate > agora;
    for (const Valor& b : buffs.elementos()) {
        const Valor& def = tabela[b["talentBuff"].vista()];
        if (!pode && !JS::v(def["negativo"]) && !JS::v(def["maxAcumulos"])) continue;
        const Valor dele = b.clonar();
        const double teto =
            def.eh_dic() ? std::max(0.0, def["valor"].real()) * JS::ou(def["maxAcumulos"], 1.0) : BUFF_MAX;
        dele.por("value", std::min(b["value"].real(), teto));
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

// Some shields last until they are used up, and he may have brought one along.
double& HabilidadesServidor::escudo_de(const Conexao::Ref& cx) {
    double& tem = cx->estado<Estado>().escudo;
    if (tem < 0)
        tem = std::clamp(cx->ch["shield"].real(), 0.0, ESCUDO_MAX * status_vivo(cx)["maxHp"].real(100));
    return tem;
}

void HabilidadesServidor::dar_escudo(const Conexao::Ref& cx, double parte) {
    const double vida = status_vivo(cx)["maxHp"].real(100);
    double& tem = escudo_de(cx);
    tem = std::max(tem, std::min(ESCUDOS_MAX * vida, tem + parte * vida));
}

double HabilidadesServidor::escudo(const Conexao::Ref& cx, double pede) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !(pede > 0)) return std::max(0.0, pede);
    auto& e = cx->estado<Estado>();
    double& tem = escudo_de(cx);
    const double agora = JS::agora();
    for (const Licenca& l : LICENCAS) {
        if (tem >= pede) break;
        if (l.o_que != Licenca::ESCUDA || l.onde != Licenca::PASSIVA) continue;
        const Valor p = passiva_do_tipo(cx->ch, l.nome);
        if (p.nulo()) continue;
        double& antes = e.salvou.try_emplace(DE_ESCUDO + std::string(l.nome), -SEM_TETO).first->second;
        if (agora - antes < l.intervalo(p) * (1 - r.folga_recarga) - r.latencia_ms) continue;
        antes = agora;
        dar_escudo(cx, l.valor(p));
    }
    const double vale = std::min(pede, tem);
    tem -= vale;
    if (vale < pede - 1)
        s_.banco.registrar(
            cx, "seguranca:escudo",
            frase("%s: escudo de %d (aceito %d)", cx->pers->nome, JS::round(pede), JS::round(vale)));
    return vale;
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

double HabilidadesServidor::reducao(const Conexao::Ref& cx, double normal) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || protegendo(cx)) return normal;
    double resta = 1 - r.reducao_sem_hab;
    if (cx->estado<Presenca>().furtivo_ate > JS::agora())
        for (const Licenca& l : LICENCAS)
            if (l.o_que == Licenca::REDUZ)
                if (const Valor p = passiva_do_tipo(cx->ch, l.nome); !p.nulo()) resta *= 1 - l.valor(p);
    return std::min(normal, 1 - resta);
}

double HabilidadesServidor::cura_pct_seg(const Conexao::Ref& cx, double normal) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !cx->ch.eh_dic()) return normal;
    const double agora = JS::agora();
    const auto& e = cx->estado<Estado>();
    if (e.cura_ate > agora || e.ajudado_ate > agora) return normal;
    return std::min(normal, ao_longo(cx->ch).cuida);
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
