#include "servidor/jogo/habilidades/habilidades_servidor.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <regex>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/janelas.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/tabelas.h"
#include "comum/texto.h"
#include "motor/valores/json.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/habilidades/regras_habs.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double BASICO_MS = 2000, AO_LONGO_MS = 30000, ULTIMATE_MS = 60000;
constexpr double SUMICO_ATRASA_MS = 1500;             // from the cast until he is gone
constexpr size_t ALVOS_DE_UM = 3, ALVOS_DE_AREA = 8;  // whom one cast may strike
constexpr double LINHA_LENTA_PX = 250, MONSTRO_ATRASA_PX = 120;
constexpr double EM_GRUPO = 1.3;
// On players: times a skill's own number, for a critical blow of somebody strengthened; how much sooner it may be
// ready again; and times his plain blows.
constexpr double NO_JOGADOR = 2.5, SOBRE_A_RECARGA = 2, MAOS_NO_JOGADOR = 1.3;
constexpr double DESCANSO_MS = 3000;      // whoever strikes nobody gathers no more for his next fight
constexpr double JUNTOS_MS = 15000;       // whom a cast strikes later it did not find in the same crowd
constexpr double GOLPES_GUARDADOS = 200;  // so many plain blows may casts save up
constexpr double ULTIMATE_VALE = 2;       // times the largest hit that is taken from it
constexpr double BUFF_MAX = 0.35;         // of a skill without a buff of its own in the table
constexpr size_t USOS_LEMBRADOS = 3, PVP_LEMBRADOS = 300;
constexpr double RESISTE_MAX = 0.8;
// Of his life: no cast gives more. Some last until they are used up, so they may gather in times of peace.
constexpr double ESCUDO_MAX = 0.5, ESCUDOS_MAX = 3;
const std::string GOLPE_CARREGADO = "golpe", DE_ESCUDO = "escudo:";
constexpr double SEM_TETO = std::numeric_limits<double>::infinity();

// "Restaura {cura} de vida": what the text promises decides how much healing is believed.
bool promete_cura(const Valor& sk) {
    static const std::regex frase(R"(restaur\S*\s+\{(dano|cura)\}\s+de\s+vida)");
    return std::regex_search(texto::minusculo(sk["description"].vista()), frase);
}

// A skill's own numbers stand in a block whose name begins its profile ("vb" for "vbEsquiva", "invis"), or beside
// it.
Valor bloco(const Valor& sk) {
    for (const auto& [nome, dele] : sk.itens())
        if (dele.eh_dic() && sk["combatProfile"].vista().starts_with(nome)) return dele;
    return sk;
}

const Licenca* licenca(Licenca::O_que o_que, std::string_view nome) {
    const auto l = std::ranges::find_if(
        LICENCAS, [&](const Licenca& um) { return um.o_que == o_que && um.nome == nome; });
    return l == std::end(LICENCAS) ? nullptr : l;
}

Valor do_perfil(const Valor& ch, std::string_view perfil) {
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos())
        if (sk["combatProfile"].vista() == perfil) return sk;
    return {};
}
Valor passiva(const Valor& ch, std::string_view tipo) {
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        if (p["efeito"]["tipo"].vista() == tipo) return p["efeito"];
    return {};
}

bool da_escudo(const Valor& ch, const Valor& sk) {
    if (licenca(Licenca::ESCUDA, sk["combatProfile"].vista()) || sk["ult"].vista() == "def") return true;
    const auto efeitos = RegrasHab::efeitos(ch, sk);
    return std::ranges::any_of(
        efeitos, [](const Valor& e) { return licenca(Licenca::ESCUDA, e["tipo"].vista()) != nullptr; });
}

// How long after its cast it may still name this licence.
double dura_ms(const Valor& ch, const Valor& sk, const Licenca& l) {
    double ms = l.intervalo(bloco(sk));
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

HabilidadesServidor::HabilidadesServidor(Servidor& s) : s_(s) {
    s.mundo->conferir_repasse = [this](const Conexao::Ref& cx, const std::string& tipo, const Valor& dados) {
        return apoio(cx, tipo, dados);
    };
}

// --- a cast ---

double HabilidadesServidor::ultimo_uso(const Estado& e, std::string_view id) {
    const auto usos = e.usos.find(id);
    return usos == e.usos.end() || usos->second.empty() ? 0 : usos->second.back();
}

// How often he may use it. A slow line holds casts back, so that one seems to follow too soon on another: one
// by one they may come earlier by `folga`, but not all of them.
HabilidadesServidor::Ritmo HabilidadesServidor::ritmo(const Conexao::Ref& cx, const Valor& sk) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (RegrasHab::dinamica(cx->ch, sk)) return {r.recarga_min_ms, 0};
    const double cada =
        std::max(r.recarga_min_ms, RegrasHab::recarga(cx->ch, sk, status_vivo(cx)) * (1 - r.folga_recarga));
    return {cada, std::min(r.latencia_ms, cada - r.recarga_min_ms)};
}

// All that speaks against it.
std::vector<HabilidadesServidor::Falta> HabilidadesServidor::faltas(const Conexao::Ref& cx, const Valor& sk,
                                                                    const Valor& m, double custo) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
    const Estado& e = cx->estado<Estado>();
    const auto liberado = [&](const char* marca) { return cx->admin() && JS::v(m[marca]); };
    const double agora = JS::agora();
    std::vector<Falta> nao;
    if (s_.vida->morto(cx)) nao.push_back({"você está caído"});
    if (!liberado("livre") && !RegrasHab::aberta(ch, sk))
        nao.push_back({frase("libera no nível %s", sk["unlockLevel"])});

    if (JS::v(sk["ult"])) {
        if (!(ch["terceira"]["ult"] == sk["id"]))
            nao.push_back({"essa Ultimate não está no espaço da barra"});
        if (const double resta = JS::ou(ch["terceira"]["cdAte"], 0.0) - agora;
            !liberado("semCd") && resta > r.latencia_ms)
            nao.push_back({"recarga", JS::round(resta)});
    } else if (const auto pronta = e.pronta.find(sk["id"].vista());
               !liberado("semCd") && pronta != e.pronta.end()) {
        const double duas = RegrasHab::dois_usos(ch, sk) ? ritmo(cx, sk).cada : 0;
        if (const double falta = pronta->second - duas - agora; falta > 0)
            nao.push_back({"recarga", JS::round(falta)});
    }
    if (!liberado("semMana") && s_.vida->estado(cx).mana < custo * (1 - r.folga_mana) - 1)
        nao.push_back({"mana insuficiente"});
    return nao;
}

Valor HabilidadesServidor::usar(const Conexao::Ref& cx, const Valor& m) {
    const RegrasHabs& r = RegrasHabs::agora();
    s_.vida->ouvir(cx, m);
    if (!r.ativo) return feito();
    const std::string id = JS::texto(m["id"]);
    const Valor sk = RegrasHab::skill(cx->ch, id);
    const double custo = sk.nulo() ? 0 : RegrasHab::custo(cx->ch, sk, status_vivo(cx));
    const std::vector<Falta> nao = sk.nulo()
                                       ? std::vector<Falta>{{"habilidade que não é da sua especialização"}}
                                       : faltas(cx, sk, m, custo);
    auto& e = cx->estado<Estado>();
    const auto anotar = [&](const char* tipo, const Falta& f) {
        ++e.recusas;
        s_.banco.registrar(cx, tipo,
                           frase("%s: %s — %s", cx->pers->nome, texto::primeiros(id, 60), f.motivo));
    };
    if (RegrasHabs::medindo(cx)) {
        for (const Falta& f : nao) anotar("seguranca:teste-teria-recusado", f);
        if (sk.nulo()) return feito();
    } else if (!nao.empty()) {
        anotar("seguranca:habilidade", nao[0]);
        const Valor aviso =
            dic({{"id", m["id"]}, {"motivo", nao[0].motivo}, {"mana", JS::round(s_.vida->estado(cx).mana)}});
        if (nao[0].ms >= 0) aviso.por("ms", nao[0].ms);
        s_.rede.avisar(cx, "hab:recusa", aviso);
        const Valor resposta = dic({{"recusa", true}});
        resposta.fundir(aviso);
        return resposta;
    }

    if (!(cx->admin() && JS::v(m["semMana"])))
        s_.vida->gastar_mana(cx, custo, custo * (1 - r.folga_mana) - 1);
    const double agora = JS::agora();
    auto& usos = e.usos[id];
    // Some talents make it ready sooner, and only his game knows when: such a cast brings only its part.
    const double recarga = RegrasHab::recarga(cx->ch, sk, status_vivo(cx));
    const bool outra_vez = RegrasHab::dois_usos(cx->ch, sk) && usos.size() > 1;
    const double antes = usos.empty() ? 0 : outra_vez ? usos[usos.size() - 2] : usos.back();
    const double parte = recarga > 0 ? std::clamp((agora - antes) / recarga, 0.0, 1.0) : 1;
    usos.push_back(agora);
    if (usos.size() > USOS_LEMBRADOS) usos.erase(usos.begin());
    const Ritmo como = ritmo(cx, sk);
    double& pronta = e.pronta[id];
    // Not farther ahead, however often an administrator uses it without waiting.
    pronta = std::max(std::min(pronta, agora + como.cada), agora - como.folga) + como.cada;
    abrir(cx, sk, agora, parte);
    return feito({{"custo", custo}});
}

// Every skill opens a window for its damage, healing ones too.
void HabilidadesServidor::abrir(const Conexao::Ref& cx, const Valor& sk, double agora, double parte) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
    auto& e = cx->estado<Estado>();
    std::erase_if(e.janelas, [&](const Janela& j) { return j.ate <= agora; });
    const Posicao onde = cx->estado<Presenca>().pos.value_or(Posicao());
    const Valor st = status_vivo(cx);
    const AoLongo& longo = faz_ao_longo(cx, agora);
    double traz = 0;
    for (const JanelaDeDano& j : janelas_de_dano(ch, sk, st)) {
        const bool area = j.sk["areaShape"].vista() != "single" || JS::v(j.sk["areaRadiusTiles"]);
        const bool ultimate = JS::v(sk["ult"]);
        const double uso = rende_um_uso(ch, j.sk, st) * parte * r.folga_forca,
                     inteira = j.max * ULTIMATE_VALE;
        traz += ultimate ? inteira : uso * longo.vezes;
        e.janelas.push_back({.id = j.sk["id"].texto(),
                             .ate = agora + j.dura_ms,
                             .max = j.max,
                             .golpes = static_cast<int64_t>(JS::ou(j.sk["golpesHab"], r.golpes_por_hab)),
                             .alcance = alcance_da_skill(j.sk),
                             .x = onde.x,
                             .y = onde.y,
                             .para_outros = ultimate ? inteira : uso * longo.outros,
                             .junto_ate = agora + JUNTOS_MS,
                             .atingidos = {},
                             .no_jogador = ultimate ? inteira
                                                    : rende_um_golpe(ch, j.sk, st) * NO_JOGADOR *
                                                          std::min(1.0, parte * SOBRE_A_RECARGA),
                             .jogadores = area ? ALVOS_DE_AREA : ALVOS_DE_UM,
                             .deu = {}});
    }
    const double cabe = GOLPES_GUARDADOS * rendimento(ch, st).golpe;
    e.guardado = std::max(e.guardado, std::min(e.guardado + traz, cabe));

    if (promete_cura(sk) || RegrasHab::protege(sk)) e.protege_ate = agora + r.janela_protecao_ms;
    if (const Licenca* l = licenca(Licenca::IMUNE, sk["combatProfile"].vista()))
        e.imune_ate = agora + l->valor(bloco(sk)) + RegrasHab::talento_soma(ch, sk, l->mais, l->mais_campo) +
                      r.latencia_ms;
    for (const Valor& t : RegrasHab::efeitos(ch, sk))
        if (JS::v(t["ameacaMult"]))
            e.ameaca = t["ameacaMult"].real(), e.ameaca_ate = agora + t["ameacaMs"].real();
    if (da_escudo(ch, sk)) dar_escudo(cx, ESCUDO_MAX);
    abrir_sumico(cx, sk, agora);
    if (JS::v(sk["ult"])) abrir_ultimate(cx, sk, agora);
}

// Who uses a skill that hides him may be hidden for its time, a little late or longer by what he wears.
void HabilidadesServidor::abrir_sumico(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const Valor& ch = cx->ch;
    double ms = 0;
    for (const Licenca& l : LICENCAS) {
        if (l.o_que != Licenca::SOME) continue;
        if (l.onde == Licenca::PERFIL && sk["combatProfile"].vista() == l.nome)
            ms = std::max(ms, l.valor(bloco(sk)) + RegrasHab::talento_soma(ch, sk, l.mais, l.mais_campo));
        if (l.onde == Licenca::TALENTO)
            for (const Valor& e : RegrasHab::efeitos(ch, sk))
                if (e["tipo"].vista() == l.nome) ms = std::max(ms, l.valor(e));
    }
    if (ms <= 0) return;
    ms *= (1 + status_vivo(cx)["cilada"].real()) * (1 + RegrasHab::mods(ch, sk).duration);
    auto& ate = cx->estado<Estado>().some_ate;
    ate = std::max(ate, agora + ms + SUMICO_ATRASA_MS);
}

void HabilidadesServidor::abrir_ultimate(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const RegrasHabs& r = RegrasHabs::agora();
    auto& e = cx->estado<Estado>();
    cx->sinais()["terceira"].por("cdAte",
                                 agora + JS::ou(sk["cooldownMs"], ULTIMATE_MS) * (1 - r.folga_recarga));
    const double imune = JS::ou(sk["imuneMs"], 0.0), nao_morre = JS::ou(sk["naoMorreMs"], 0.0);
    if (imune > 0) e.imune_ate = agora + imune + r.latencia_ms;
    if (nao_morre > 0) e.nao_morre_ate = agora + nao_morre + r.latencia_ms;
    if (sk["ult"].vista() != "def") return;
    const double dura = std::max({imune, nao_morre, JS::ou(sk["duraMs"], 0.0)}) + r.latencia_ms;
    for (double* ate : {&e.protege_ate, &e.cura_ate})
        *ate = std::max(*ate, agora + std::max(r.janela_protecao_ms, dura));
}

// --- his hits on monsters ---

const GolpeComum& HabilidadesServidor::basico(const Conexao::Ref& cx, double agora) {
    auto& e = cx->estado<Estado>();
    if (const double ha = agora - e.basico_em; e.basico.max <= 0 || ha < 0 || ha >= BASICO_MS) {
        e.basico = golpe_comum(cx->ch, status_vivo(cx));
        e.basico_em = agora;
    }
    return e.basico;
}

// Talents are many to read, and change in peace only.
const AoLongo& HabilidadesServidor::faz_ao_longo(const Conexao::Ref& cx, double agora) {
    auto& e = cx->estado<Estado>();
    if (const double ha = agora - e.ao_longo_em; e.ao_longo_em <= 0 || ha < 0 || ha >= AO_LONGO_MS)
        e.ao_longo = ao_longo(cx->ch), e.ao_longo_em = agora;
    return e.ao_longo;
}

// Has he had the time to gather strength for a larger one?
bool HabilidadesServidor::carregado(const Conexao::Ref& cx, double agora) {
    const RegrasHabs& r = RegrasHabs::agora();
    const GolpeComum& g = basico(cx, agora);
    const auto& salvou = cx->estado<Estado>().salvou;
    const auto antes = salvou.find(GOLPE_CARREGADO);
    return g.carregado > 0 && (antes == salvou.end() ||
                               agora - antes->second >= g.cada_ms * (1 - r.folga_recarga) - r.latencia_ms);
}

double HabilidadesServidor::max_agora(const Conexao::Ref& cx) {
    if (!RegrasHabs::agora().ativo || !cx->ch.eh_dic()) return SEM_TETO;
    const double agora = JS::agora();
    const GolpeComum& comum = basico(cx, agora);
    double maior = carregado(cx, agora) ? comum.carregado : comum.max;
    for (const Janela& j : cx->estado<Estado>().janelas)
        if (j.ate > agora) maior = std::max(maior, j.max);
    return maior;
}

bool HabilidadesServidor::golpe_grande(const Conexao::Ref& cx, double v) {
    if (!RegrasHabs::agora().ativo || !cx->ch.eh_dic()) return true;
    const double agora = JS::agora();
    if (RegrasHabs::medindo(cx)) medir(cx, v, agora);
    const GolpeComum& comum = basico(cx, agora);
    if (v <= comum.max) return true;
    // The tightest one that covers it pays.
    Janela* paga = nullptr;
    for (Janela& j : cx->estado<Estado>().janelas)
        if (j.ate > agora && j.max >= v && j.golpes > 0 && (!paga || j.max < paga->max)) paga = &j;
    if (paga) {
        --paga->golpes;
        return true;
    }
    if (v > comum.carregado || !carregado(cx, agora)) return false;
    cx->estado<Estado>().salvou.insert_or_assign(GOLPE_CARREGADO, agora);
    return true;
}

double HabilidadesServidor::forca(const Conexao::Ref& cx, const std::string& alvo, double cru, bool jogador,
                                  bool perto) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !cx->ch.eh_dic()) return cru;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    // Others strengthen him, and weaken what he strikes.
    const auto grupo = s_.social->party_de(cx->pers_id());
    const double ajuda = grupo && grupo->online.size() > 1 ? EM_GRUPO : 1;
    cru /= ajuda;
    const Rendimento comum = rendimento(cx->ch, status_vivo(cx));
    const AoLongo& longo = faz_ao_longo(cx, agora);
    const double vezes = jogador ? MAOS_NO_JOGADOR : longo.vezes * r.folga_forca,
                 cabe = comum.golpe * (jogador ? r.golpes_juntos_pvp : r.golpes_juntos);
    Maos& maos = jogador ? e.maos_em_jogadores : e.maos;
    const double juntou = std::clamp(agora - maos.desde, 0.0, DESCANSO_MS) * comum.por_ms() * vezes;
    maos.tem = maos.desde > 0 ? std::min(cabe, maos.tem + juntou) : cabe;
    maos.desde = agora;
    const double das_maos = perto ? std::min(cru, maos.tem) : 0;
    maos.tem -= das_maos;
    const double deu = das_maos + (jogador ? de_skills_no_jogador(e, alvo, cru - das_maos)
                                           : de_skills(e, alvo, cru - das_maos));
    e.perdido += cru - deu;
    return deu * ajuda;
}

// One cast is lucky and another is not: all of them together bring what they deal on average, and more of it for each
// monster that stands near.
double HabilidadesServidor::de_skills(Estado& e, const std::string& alvo, double cru) {
    const double agora = JS::agora();
    for (Janela& j : e.janelas)
        if (j.ate > agora && j.atingidos.insert(alvo).second && agora < j.junto_ate &&
            j.atingidos.size() > 1 && j.atingidos.size() <= ALVOS_DE_AREA)
            e.guardado += j.para_outros;
    const double deu = std::min(cru, e.guardado);
    e.guardado -= deu;
    return deu;
}

// A player is struck once by each cast.
double HabilidadesServidor::de_skills_no_jogador(Estado& e, const std::string& alvo, double cru) {
    double falta = cru;
    for (Janela& j : e.janelas) {
        if (j.ate <= JS::agora() || (!j.deu.contains(alvo) && j.deu.size() >= j.jogadores)) continue;
        j.atingidos.insert(alvo);
        double& nele = j.deu[alvo];
        const double n = std::clamp(j.no_jogador - nele, 0.0, falta);
        falta -= n, nele += n;
    }
    return cru - falta;
}

bool HabilidadesServidor::maos_alcancam(const Conexao::Ref& cx, double x, double y) {
    const auto& eu = cx->estado<Presenca>().pos;
    return eu && std::hypot(eu->x - x, eu->y - y) - MONSTRO_ATRASA_PX <= alcance_do_golpe(status_vivo(cx));
}

// His game shows monsters where they were half a second ago, and his blow comes half a second late.
bool HabilidadesServidor::alcanca(const Conexao::Ref& cx, const std::string& alvo, double x, double y,
                                  bool monstro) {
    const auto& eu = cx->estado<Presenca>().pos;
    if (!eu || !RegrasHabs::agora().ativo) return eu.has_value();
    const double atrasa = monstro ? MONSTRO_ATRASA_PX : LINHA_LENTA_PX,
                 d = std::hypot(eu->x - x, eu->y - y) - atrasa, agora = JS::agora();
    return d <= alcance_do_golpe(status_vivo(cx)) ||
           std::ranges::any_of(cx->estado<Estado>().janelas, [&](const Janela& j) {
               if (j.ate <= agora) return false;
               // Who burns may run away.
               return d <= j.alcance || j.atingidos.contains(alvo) ||
                      std::hypot(j.x - x, j.y - y) - atrasa <= j.alcance;
           });
}

// How near honest hits come to what is allowed: for whoever sets the numbers.
void HabilidadesServidor::medir(const Conexao::Ref& cx, double v, double agora) {
    const RegrasHabs& r = RegrasHabs::agora();
    auto& e = cx->estado<Estado>();
    const double b = basico(cx, agora).max;
    double parte_hab = SEM_TETO;
    Janela* paga = nullptr;
    for (Janela& j : e.janelas) {
        if (j.ate <= agora) continue;
        parte_hab = std::min(parte_hab, v / std::max(1.0, j.max / r.folga_hab));
        if (j.max >= v && (!paga || j.max < paga->max)) paga = &j;
    }
    const auto subiu = [](auto& maior, auto n) { return n > maior && (maior = n, true); };
    const bool aberta = std::isfinite(parte_hab);
    bool novo = v <= b || !aberta ? subiu(e.medido_basico, v / std::max(1.0, b / r.folga_basico))
                                  : subiu(e.medido_hab, parte_hab);
    if (v > b && paga) novo = subiu(e.medidos_usos, ++paga->usados) || novo;
    if (!novo) return;
    const auto duas = [](double x) { return std::round(x * 100) / 100; };
    s_.banco.registrar(cx, "medida:golpe",
                       escrever_json(dic({{"nome", cx->pers->nome},
                                          {"basico", duas(e.medido_basico)},
                                          {"hab", duas(e.medido_hab)},
                                          {"usos", e.medidos_usos}})));
}

// --- his life ---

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
        const Valor p = passiva(cx->ch, l.nome);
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
                if (const Valor p = passiva(cx->ch, l.nome); !p.nulo()) resta *= 1 - l.valor(p);
    return std::min(normal, 1 - resta);
}

double HabilidadesServidor::cura_pct_seg(const Conexao::Ref& cx, double normal) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !cx->ch.eh_dic()) return normal;
    const double agora = JS::agora();
    const auto& e = cx->estado<Estado>();
    if (e.cura_ate > agora || e.ajudado_ate > agora) return normal;
    return std::min(normal, faz_ao_longo(cx, agora).cuida);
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
        const Valor p = passiva(ch, nome);
        if (p.nulo()) return 0;
        const double cada = l->intervalo(p) * (1 - r.folga_recarga) - r.latencia_ms;
        if (agora - salvou_em < cada) return 0;
        parte = l->valor(p);
        if (!l->quais.empty()) parte *= acumulos(ch, l->quais);
    } else {
        // Once a use, while that still runs.
        const Valor sk = do_perfil(ch, nome);
        const double usou = ultimo_uso(e, sk["id"].vista());
        if (usou <= 0 || salvou_em >= usou || agora > usou + dura_ms(ch, sk, *l) + r.latencia_ms) return 0;
        parte = l->valor(bloco(sk)) + RegrasHab::talento_soma(ch, sk, l->mais, l->mais_campo);
    }
    e.salvou[nome] = agora;
    if (const Licenca* depois = licenca(Licenca::IMUNE, nome))
        e.imune_ate = std::max(e.imune_ate, agora + depois->valor(passiva(ch, nome)) + r.latencia_ms);
    return std::max(1.0, JS::round(parte * status_vivo(cx)["maxHp"].real(100)));
}

double HabilidadesServidor::some(const Conexao::Ref& cx, double ms) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !(ms > 0)) return std::max(0.0, ms);
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    for (const Licenca& l : LICENCAS) {
        if (l.o_que != Licenca::SOME || l.onde != Licenca::PASSIVA || e.some_ate >= agora + ms) continue;
        const Valor p = passiva(cx->ch, l.nome);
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

bool HabilidadesServidor::usou_ha_pouco(const Conexao::Ref& cx) {
    const RegrasHabs& r = RegrasHabs::agora();
    return !r.ativo || usou_em(cx) >= JS::agora() - r.janela_apoio_ms;
}

double HabilidadesServidor::usou_em(const Conexao::Ref& cx) {
    double em = 0;
    for (const auto& [_, usos] : cx->estado<Estado>().usos)
        if (!usos.empty()) em = std::max(em, usos.back());
    return em;
}

bool HabilidadesServidor::provoca(const Conexao::Ref& cx) {
    if (!RegrasHabs::agora().ativo) return true;
    const bool sabe = JS::v(cx->ch["terceira"]["ult"]) || !do_perfil(cx->ch, "provocacao").nulo();
    return sabe && usou_ha_pouco(cx);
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

// --- players against players ---

double HabilidadesServidor::alcance_px(const Conexao::Ref& cx, const std::string& hab) {
    const Valor sk = RegrasHab::skill(cx->ch, hab);
    if (sk.nulo()) return 0;
    return (JS::ou(sk["rangeTiles"], 3.0) + JS::ou(sk["areaRadiusTiles"], 2.2) + 2) *
           JS::ou(sk["metroPx"], METRO) * 1.3;
}

Valor HabilidadesServidor::pvp_hab(const Conexao::Ref& cx, const std::string& hab, const std::string& alvo) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor sk = RegrasHab::skill(cx->ch, hab);
    if (sk.nulo()) return recusa("Habilidade que não é sua.");
    const Conexao::Ref outro = s_.presentes.do_jid(alvo);
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora(), usou = ultimo_uso(e, hab);
    std::string nao;
    int n = 1;
    if (r.ativo) {
        if (usou <= 0 || agora - usou > r.janela_pvp_ms) nao = "habilidade não foi solta (hab:usar)";
        const std::string chave = texto_de_numero(usou) + ":" + alvo;
        auto conta = std::ranges::find(e.pvp, chave, &std::pair<std::string, int>::first);
        if (conta == e.pvp.end()) conta = e.pvp.insert(e.pvp.end(), {chave, 0});
        n = ++conta->second;
        if (e.pvp.size() > PVP_LEMBRADOS) e.pvp.erase(e.pvp.begin());
        if (nao.empty() && n > r.pvp_golpes) nao = frase("golpes demais no mesmo alvo (%d)", n);
    }
    if (!nao.empty()) {
        const bool medindo = RegrasHabs::medindo(cx);
        s_.banco.registrar(cx, medindo ? "seguranca:teste-teria-recusado" : "seguranca:pvp",
                           frase("%s: %s em %s — %s", cx->pers->nome, hab,
                                 outro && outro->pers ? outro->pers->nome : alvo, nao));
        if (!medindo) return recusa("Golpe recusado.");
    }
    Valor ef = n == 1 ? RegrasHab::efeito_pvp(sk, r.pvp_efeitos) : Valor();
    constexpr std::string_view CURTOS[] = {"atordoamento", "enraizado", "medo", "desaceleracao"};
    if (outro && std::ranges::find(CURTOS, ef["tipo"].vista()) != std::end(CURTOS)) {
        const double resiste = std::clamp(status_vivo(outro)["resistControle"].real(), 0.0, RESISTE_MAX);
        ef.por("ms", JS::round(ef["ms"].real() * (1 - resiste)));
    }
    return feito({{"max", RegrasHab::max_golpe(cx->ch, sk, r.folga_hab, status_vivo(cx))}, {"ef", ef}});
}
