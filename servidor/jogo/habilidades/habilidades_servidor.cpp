#include "servidor/jogo/habilidades/habilidades_servidor.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/combate/atributos.h"
#include "comum/regras/habilidades/amarras.h"
#include "comum/regras/habilidades/janelas.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/texto.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/habilidades/regras_habs.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double ULTIMATE_MS = 60000;
// On a player: times a skill's own number, for a critical blow of somebody strengthened; and how much sooner it may be
// ready again.
constexpr double NO_JOGADOR = 2.5, SOBRE_A_RECARGA = 2;
constexpr double JUNTOS_MS = 3000;  // so much later than the first it strikes the last of a crowd
// Marks, statuses and stacks make his skills stronger while a fight goes on, and end with whom he fells.
constexpr double AQUECE_MS = 4000;
constexpr double GOLPES_GUARDADOS = 200;  // so many plain blows may casts save up
constexpr double ULTIMATE_VALE = 2;       // times the largest hit that is taken from it
constexpr int TROCAS_SEGUIDAS = 10;
constexpr double LINHA_PAROU_MS = 3000;  // so long a line may hang between two casts
constexpr size_t USOS_LEMBRADOS = 3, PVP_LEMBRADOS = 300;
constexpr double RESISTE_MAX = 0.8;
constexpr double LINHA_LENTA_PX = 2 * METRO, LONGE = 1.3;  // players stand where they were a moment ago
constexpr double SEGURA_SEM_HAB = 0.03;  // the share of the time in which what his blows do holds monsters
constexpr double SEGURA_JUNTOS = 0.5;    // what a further one costs while he holds others: areas hold a crowd
constexpr double ESTADO_TARDA_MS = 5000;  // so long after its cast a skill may still reach a monster
constexpr double MANA_REDONDA = 1.1;      // his game tells each bit of it as a whole number

// The share of all his mana that one use brings back: some with each blow, and talents let it strike longer.
double devolve_mana(const Valor& ch, const Valor& sk, const Jeito& como) {
    double parte = 0;
    for (const Licenca& l : licencas(ch, sk, "mana"))
        parte += l.valor() * std::max(1.0, como.golpes + l.mais(ch) / std::max(1.0, como.cada_ms));
    return parte * MANA_REDONDA;
}

// Some talents do so as long as he has what they ask for.
bool recarga_em_metade(const Valor& ch, const Valor& sk) {
    return std::ranges::any_of(RegrasHab::efeitos(ch, sk), [](const Valor& e) {
        return e["tipo"].vista() == "recargaComElixir" || e["tipo"].vista() == "recargaMetadeComCargas";
    });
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

// How often he may use it.
double HabilidadesServidor::ritmo(const Conexao::Ref& cx, const Valor& sk) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (RegrasHab::dinamica(cx->ch, sk)) return r.recarga_min_ms;
    return std::max(r.recarga_min_ms,
                    RegrasHab::recarga(cx->ch, sk, status_vivo(cx)) * (1 - r.folga_recarga));
}

// When he may use it again. What may be used twice in a row waits after each of both by itself.
double& HabilidadesServidor::pronta_em(const Conexao::Ref& cx, const Valor& sk) {
    auto& pronta = cx->estado<Estado>().pronta;
    const std::string id = sk["id"].texto();
    double& uma = pronta[id];
    if (!RegrasHab::dois_usos(cx->ch, sk)) return uma;
    double& outra = pronta[id + " 2"];
    return outra < uma ? outra : uma;
}

// His bar holds five skills. Whoever casts another one has put it there, which takes him a moment: he may do so ten
// times in a row, but not all the time.
bool HabilidadesServidor::outra_barra(const Conexao::Ref& cx, const Valor& sk) {
    const auto& e = cx->estado<Estado>();
    const double antes = ultimo_uso(e, sk["id"].vista());
    const auto outras = std::ranges::count_if(e.usos, [&](const auto& uso) {
        return ultimo_uso(e, uso.first) > antes && !(cx->ch["terceira"]["ult"] == uso.first);
    });
    return !JS::v(sk["ult"]) && outras >= static_cast<long>(RegrasHab::NA_BARRA);
}

// All that speaks against it.
std::vector<HabilidadesServidor::Falta> HabilidadesServidor::faltas(const Conexao::Ref& cx, const Valor& sk,
                                                                    const Valor& m, double custo) {
    const RegrasHabs& r = RegrasHabs::agora();
    const Valor& ch = cx->ch;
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
    } else if (const double falta = pronta_em(cx, sk) - agora; !liberado("semCd") && falta > 0) {
        nao.push_back({"recarga", JS::round(falta)});
    } else if (!liberado("semCd") && outra_barra(cx, sk) &&
               agora - cx->estado<Estado>().trocou < r.troca_da_barra_ms) {
        nao.push_back({"não está na sua barra"});
    }
    if (!liberado("semMana") && s_.vida->estado(cx).mana < custo * (1 - r.folga_mana) - 1)
        nao.push_back({"mana insuficiente"});
    return nao;
}

// Some talents make a skill ready sooner, and only his game knows when. Such a cast costs as much mana and does as much,
// but whoever casts it sooner again and again brings only a part each time.
double HabilidadesServidor::quanto_vale(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const bool adianta = RegrasHab::dinamica(cx->ch, sk);
    const double cada = RegrasHab::recarga(cx->ch, sk, status_vivo(cx)) / (adianta ? SOBRE_A_RECARGA : 1) /
                        (recarga_em_metade(cx->ch, sk) ? 2 : 1);
    const double juntos = adianta || RegrasHab::dois_usos(cx->ch, sk) ? 2 : 1;
    double& desde = cx->estado<Estado>().vale_desde[sk["id"].texto()];
    desde = std::max(desde, agora - juntos * cada - LINHA_PAROU_MS);
    const double parte = std::min(1.0, (agora - desde) / cada);
    desde += parte * cada;
    return parte;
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
    if (outra_barra(cx, sk))
        e.trocou = std::max(e.trocou, agora - TROCAS_SEGUIDAS * r.troca_da_barra_ms) + r.troca_da_barra_ms;
    auto& usos = e.usos[id];
    usos.push_back(agora);
    if (usos.size() > USOS_LEMBRADOS) usos.erase(usos.begin());
    const double cada = ritmo(cx, sk);
    double& pronta = pronta_em(cx, sk);
    // A line that hung holds casts back, so that one seems to follow too soon on another: some may, but not all of
    // them. Not farther ahead, however often an administrator uses it without waiting.
    pronta = std::max(std::min(pronta, agora + cada), agora - LINHA_PAROU_MS) + cada;
    const double parte = quanto_vale(cx, sk, agora);
    e.segura = std::min(SEGURA_MAX_MS, e.segura + amarra_um_uso(cx->ch, sk) * parte);
    abrir(cx, sk, agora, parte);
    em_luta::agiu(cx);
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
    const double vezes = ao_longo(ch["classId"].vista(), Personagem::nivel(ch)),
                 quente = e.luta_desde > 0 ? std::clamp((agora - e.luta_desde) / AQUECE_MS, 0.0, 1.0) : 0;
    double traz = 0;
    for (const JanelaDeDano& j : janelas_de_dano(ch, sk, st)) {
        const bool ultimate = JS::v(sk["ult"]);
        const Jeito como = jeito(j.sk);
        const double inteira = j.max * ULTIMATE_VALE,
                     uso = rende_um_uso(ch, j.sk, st) * parte * r.folga_forca,
                     raio = RegrasHab::raio(ch, j.sk);
        traz += ultimate ? inteira : uso * std::lerp(1.0, vezes, quente);
        e.traz_mana = std::min(1.0, e.traz_mana + devolve_mana(ch, j.sk, como));
        // A trap and a companion strike by themselves.
        e.atirou = e.atirou || (como.golpes > 0 && j.max > 0 && !como.companheiro &&
                                licencas(ch, j.sk, "janela").empty());
        e.janelas.push_back({.id = j.sk["id"].texto(),
                             .ate = agora + j.dura_ms,
                             .max = j.max,
                             .golpes = static_cast<int64_t>(JS::ou(j.sk["golpesHab"], r.golpes_por_hab)),
                             .alcance = RegrasHab::alcance(ch, j.sk) + raio,
                             .x = onde.x,
                             .y = onde.y,
                             .para_outros = ultimate ? inteira : uso * vezes * rende_nos_outros(j.sk),
                             .junto_px = 2 * raio,
                             .junto_ms = JUNTOS_MS + como.golpes * como.cada_ms,
                             .primeiro = {},
                             .junto_ate = 0,
                             .atingidos = {},
                             .no_jogador = ultimate ? inteira
                                                    : rende_um_golpe(ch, j.sk, st) * NO_JOGADOR *
                                                          std::min(1.0, parte * SOBRE_A_RECARGA),
                             .jogadores = de_area(j.sk) ? Janela::ALVOS_DE_AREA : Janela::ALVOS_DE_UM,
                             .deu = {}});
    }
    const double cabe = GOLPES_GUARDADOS * rendimento(ch, st).golpe;
    e.guardado = std::max(e.guardado, std::min(e.guardado + traz, cabe));

    abrir_protecao(cx, sk, agora);
    if (JS::v(sk["ult"])) abrir_ultimate(cx, sk, agora);
}

void HabilidadesServidor::abrir_ultimate(const Conexao::Ref& cx, const Valor& sk, double agora) {
    const RegrasHabs& r = RegrasHabs::agora();
    auto& e = cx->estado<Estado>();
    cx->sinais()["terceira"].por("cdAte",
                                 agora + JS::ou(sk["cooldownMs"], ULTIMATE_MS) * (1 - r.folga_recarga));
    const double imune = JS::ou(sk["imuneMs"], 0.0), nao_morre = JS::ou(sk["naoMorreMs"], 0.0);
    if (imune > 0) e.imune_ate = agora + imune + r.latencia_ms;
    if (nao_morre > 0) e.nao_morre_ate = agora + nao_morre + r.latencia_ms;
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
    const bool sabe = JS::v(cx->ch["terceira"]["ult"]) || !skill_do_perfil(cx->ch, "provocacao").nulo();
    return sabe && usou_ha_pouco(cx);
}

double HabilidadesServidor::gastar_controle(const Conexao::Ref& cx, double ms) {
    if (!RegrasHabs::agora().ativo || ms <= 0) return ms;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    if (e.segura_em > 0)
        e.segura = std::min(SEGURA_MAX_MS, e.segura + SEGURA_SEM_HAB * std::max(0.0, agora - e.segura_em));
    e.segura_em = agora;
    const double junto = std::clamp(e.segurando_ate - agora, 0.0, ms),
                 custa = ms - junto * (1 - SEGURA_JUNTOS), n = ms * std::min(1.0, e.segura / custa);
    e.segura -= std::min(e.segura, custa);
    e.segurando_ate = std::max(e.segurando_ate, agora + n);
    return n;
}

// His skill or its talent says how long the cold lasts.
bool HabilidadesServidor::esfria(const Conexao::Ref& cx) {
    if (!RegrasHabs::agora().ativo) return true;
    const bool sabe =
        std::ranges::any_of(RegrasHab::spec(cx->ch)["skills"].elementos(), [&](const Valor& sk) {
            return JS::v(sk["ilusao"]["gelMs"]) ||
                   std::ranges::any_of(RegrasHab::efeitos(cx->ch, sk),
                                       [](const Valor& e) { return JS::v(e["congMs"]); });
        });
    return sabe && usou_ha_pouco(cx);
}

double HabilidadesServidor::atrai(const Conexao::Ref& cx) {
    constexpr double SEM_FIM = std::numeric_limits<double>::infinity();
    if (!RegrasHabs::agora().ativo) return SEM_FIM;
    const double agora = JS::agora();
    const auto& usos = cx->estado<Estado>().usos;
    double px = 0;
    for (const Licenca& l : licencas(cx->ch, "atrai")) {
        const auto dele = usos.find(l.sk["id"].vista());
        if (dele != usos.end() && !dele->second.empty() &&
            agora - dele->second.back() <= l.valor() + ESTADO_TARDA_MS)
            px = std::max(px, l.linha["px"].real(SEM_FIM));
    }
    return px;
}

HabilidadesServidor::Deixa HabilidadesServidor::deixa(const Conexao::Ref& cx, std::string_view estado) {
    constexpr double SEM_FIM = std::numeric_limits<double>::infinity();
    constexpr std::string_view COM_DONO[] = {"fraqAte", "silAte", "correntesAte"};
    const bool tem_dono = std::ranges::find(COM_DONO, estado) != std::end(COM_DONO);
    if (!RegrasHabs::agora().ativo || !tem_dono) return {SEM_FIM, SEM_FIM};
    const double agora = JS::agora();
    const auto& usos = cx->estado<Estado>().usos;
    Deixa r;
    // Cast after cast adds up, as long as they work.
    for (const Licenca& l : licencas(cx->ch, "deixa")) {
        if (l.quais() != estado || (!l.sk.nulo() && !RegrasHab::aberta(cx->ch, l.sk))) continue;
        const auto somar = [&](double ms) {
            if (ms > 0) r.ms = std::max(r.ms, ms), r.n += l.valor();
        };
        if (!l.linha.tem("cada"))
            somar(SEM_FIM);
        else if (const auto dele = usos.find(l.sk["id"].vista()); dele != usos.end())
            for (const double usou : dele->second) somar(usou + l.intervalo() + ESTADO_TARDA_MS - agora);
    }
    return r;
}

// --- players against players ---

double HabilidadesServidor::alcance_px(const Conexao::Ref& cx, const std::string& hab) {
    const Valor sk = RegrasHab::skill(cx->ch, hab);
    if (sk.nulo()) return 0;
    return (RegrasHab::alcance(cx->ch, sk) + RegrasHab::raio(cx->ch, sk) + LINHA_LENTA_PX) * LONGE;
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
        // A line that hung brings several casts in one moment.
        const std::string chave = hab + texto_de_numero(usou) + alvo;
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
    if (outro && ef.eh_dic()) {
        const Valor& st = status_vivo(outro);
        const bool controla = std::ranges::find(CURTOS, ef["tipo"].vista()) != std::end(CURTOS);
        const double resiste = controla ? std::clamp(st["resistControle"].real(), 0.0, RESISTE_MAX) : 0,
                     sereno = std::clamp(st["serenidade"].real(), 0.0, TETO_TRACO);
        ef.por("ms", JS::round(ef["ms"].real() * (1 - resiste) * (1 - sereno)));
    }
    return feito({{"max", RegrasHab::max_golpe(cx->ch, sk, FolgaDosGolpes::agora().hab, status_vivo(cx))},
                  {"ef", ef}});
}
