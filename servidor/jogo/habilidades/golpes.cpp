// His hits on monsters: how large one may be, how much strength there is behind all of them, how far they reach.
#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/habilidades/janelas.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/rendimento.h"
#include "motor/valores/json.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/habilidades/regras_habs.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double LINHA_LENTA_PX = 250, MONSTRO_ATRASA_PX = 120;
constexpr double FORTALECIDO = 1.2;  // times his own strength, while others lend him some:
constexpr const char* DE_OUTROS[] = {"forca", "grito", "furiaNatureza"};
constexpr double MAOS_NO_JOGADOR = 1.3;
constexpr double CORPO_A_CORPO_PX = 100;  // who strikes no farther stands beside his monster
constexpr double ESTICOU_MS = 1500;       // longer than a monster takes from one blow to the next
constexpr double DESCANSO_MS = 3000;      // whoever strikes nobody gathers no more for his next fight
// So many plain blows takes a monster of his level. He wastes little on one that stands much longer.
constexpr double GOLPES_NUM_IGUAL = 25;
constexpr double NIVEL_DE_QUEM_DESPERDICA = 10;  // beginners have few skills to waste
constexpr double GOLPES_QUE_DEVE = 10;           // at most, when he had not the strength that a kill wastes
constexpr double SEM_TETO = std::numeric_limits<double>::infinity();
const std::string GOLPE_CARREGADO = "golpe";

}  // namespace

const GolpeComum& HabilidadesServidor::basico(const Conexao::Ref& cx, double agora) {
    auto& e = cx->estado<Estado>();
    if (const double ha = agora - e.basico_em; e.basico.max <= 0 || ha < 0 || ha >= GolpeComum::VALE_MS) {
        e.basico = golpe_comum(cx->ch, status_vivo(cx));
        e.basico_em = agora;
    }
    return e.basico;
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

double HabilidadesServidor::forca(const Conexao::Ref& cx, const std::string& alvo, Vec2 la, double cru,
                                  bool jogador, bool perto) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (!r.ativo || !cx->ch.eh_dic()) return cru;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    if (!jogador && e.luta_desde == 0) e.luta_desde = agora;
    const bool fortalecido =
        std::ranges::any_of(DE_OUTROS, [&](const char* buff) { return tem_emprestado(cx, buff); });
    const double ajuda = fortalecido ? FORTALECIDO : 1;
    cru /= ajuda;
    const Valor st = status_vivo(cx);
    const Rendimento comum = rendimento(cx->ch, st);
    const double vezes = jogador ? MAOS_NO_JOGADOR : r.folga_forca,
                 cabe = comum.golpe * (jogador ? r.golpes_juntos_pvp : r.golpes_juntos);
    Maos& maos = jogador ? e.maos_em_jogadores : e.maos;
    const auto* veu = jogador ? nullptr : escondido(cx);  // on monsters his poison works on
    const double ate = veu && veu->revela ? std::clamp(e.sumiu_em, maos.desde, agora) : agora;
    const double juntou = std::clamp(ate - maos.desde, 0.0, DESCANSO_MS) * comum.por_ms() * vezes;
    maos.tem = maos.desde > 0 ? std::min(cabe, maos.tem + juntou) : cabe;
    maos.desde = ate;
    double falta = jogador ? cru : cru - do_monstro(e, alvo, la, cru);
    const auto gastar = [&](double& de) {
        const double n = std::clamp(de, 0.0, falta);
        de -= n, falta -= n;
        return n;
    };
    // From beyond his hands' reach his skills strike first. What they do not pay, his hands did.
    const auto& eu = cx->estado<Presenca>().pos;
    const double d = eu && !jogador ? eu->distancia(la) : 0, alcance = alcance_do_golpe(st);
    const bool de_longe = alcance <= CORPO_A_CORPO_PX && d > alcance;
    if (de_longe) gastar(e.guardado);
    if (perto && gastar(maos.tem) > 0 && de_longe) e.esticou = d, e.esticou_em = agora;
    if (jogador)
        falta -= de_skills_no_jogador(e, alvo, falta);
    else
        gastar(e.guardado);
    const double deu = cru - falta;
    e.perdido += cru - deu;
    return deu * ajuda;
}

void HabilidadesServidor::derrubou(const Conexao::Ref& cx, double custou) {
    cx->estado<Estado>().amparos.derrubou(cx);
    desperdicou(cx, custou);
}

void HabilidadesServidor::desperdicou(const Conexao::Ref& cx, double custou) {
    auto& e = cx->estado<Estado>();
    e.luta_desde = 0;
    const double golpe = rendimento(cx->ch, status_vivo(cx)).golpe,
                 parte = desperdicio(cx->ch["classId"].vista()) *
                         std::min(1.0, Personagem::nivel(cx->ch) / NIVEL_DE_QUEM_DESPERDICA),
                 resistiu = custou / std::max(1.0, golpe * GOLPES_NUM_IGUAL),
                 perde = custou * parte * std::clamp(2 - resistiu, 0.0, 1.0),
                 das_skills = std::min(perde, e.guardado);
    e.guardado -= das_skills;
    e.maos.tem = std::max(e.maos.tem - (perde - das_skills), -GOLPES_QUE_DEVE * golpe);
}

// One cast is lucky and another is not: all of them together bring what they deal on average (`guardado`). What one does
// beside that to each further monster, which stands by the first that it struck, is for that one alone.
double HabilidadesServidor::do_monstro(Estado& e, const std::string& alvo, Vec2 la, double cru) {
    const double agora = JS::agora();
    double falta = cru;
    for (Janela& j : e.janelas) {
        if (j.ate <= agora) continue;
        if (j.atingidos.empty()) j.primeiro = la, j.junto_ate = agora + j.junto_ms;
        const auto [ele, novo] = j.atingidos.try_emplace(alvo, 0);
        if (novo && j.atingidos.size() > 1 && j.atingidos.size() <= Janela::ALVOS_DE_AREA &&
            agora < j.junto_ate && j.primeiro.distancia(la) <= j.junto_px)
            ele->second = j.para_outros;
        const double n = std::min(falta, ele->second);
        falta -= n, ele->second -= n;
    }
    return cru - falta;
}

// A player is struck once by each cast.
double HabilidadesServidor::de_skills_no_jogador(Estado& e, const std::string& alvo, double cru) {
    double falta = cru;
    for (Janela& j : e.janelas) {
        if (j.ate <= JS::agora() || (!j.deu.contains(alvo) && j.deu.size() >= j.jogadores)) continue;
        j.atingidos.try_emplace(alvo, 0);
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

double HabilidadesServidor::esticou(const Conexao::Ref& cx) {
    const auto& e = cx->estado<Estado>();
    return JS::agora() - e.esticou_em < ESTICOU_MS ? e.esticou : 0;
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
    const FolgaDosGolpes& folga = FolgaDosGolpes::agora();
    auto& e = cx->estado<Estado>();
    const double b = basico(cx, agora).max;
    double parte_hab = SEM_TETO;
    Janela* paga = nullptr;
    for (Janela& j : e.janelas) {
        if (j.ate <= agora) continue;
        parte_hab = std::min(parte_hab, v / std::max(1.0, j.max / folga.hab));
        if (j.max >= v && (!paga || j.max < paga->max)) paga = &j;
    }
    const auto subiu = [](auto& maior, auto n) { return n > maior && (maior = n, true); };
    const bool aberta = std::isfinite(parte_hab);
    bool novo = v <= b || !aberta ? subiu(e.medido_basico, v / std::max(1.0, b / folga.basico))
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
