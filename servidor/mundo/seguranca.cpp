/*
 * Weighs reported steps and saved records against limits from the data tables and answers with
 * violations or reasons, leaving it to the caller to refuse. Steps share one `Movimento` per
 * character: `conferir_pos` pays pixels into `pode` as time passes and takes out what a step
 * costs, while `por_em`, `levar` and `liberar_salto` change that state when the hero is moved by
 * other means. Saves are checked first for what is possible at all, then for growth since the
 * record before. `janela` limits how often something is done; `suspeita` and `violou` write to the
 * log, and `violou` may also close the connection.
 */
#include "servidor/mundo/seguranca.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <unordered_map>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/duracao.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/ficha/limites_da_ficha.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "motor/valores/espelho.h"
#include "servidor/banco/banco.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/rede/rede_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/teste/modo_teste.h"

namespace {

constexpr int CODIGO = 4011;
constexpr size_t ID_NO_MOTIVO = 40;
// The stack check, the earlier stacks and the item count all walk this same list, so a place added
// here is judged by all three.
constexpr const char* LUGARES[] = {"inventory", "bankItems", "houseChest"};

constexpr int64_t AVISAR_MS = 3000;  // so long his game has to hear where he stands
constexpr double CHEGADA_PX = 400;   // from where a teleport ends: there may be a wall
constexpr int64_t SEM_RELATO_MAX_MS = 2000, CALADO_MS = 3000, CALADO_MAX_MS = 10000;
constexpr int64_t CHEGAM_MS = 1000;  // in which a line that hung brings all at once

struct Regras {
    struct Andar {
        double salto = 900, velocidade = 1000, folga_a_pe = 0, para_agir = 3;
        std::string acao;
        struct Corrida {
            double vel = 0, duracao_ms = 3000, recupera_ms = 4000, folga_ms = 2000;
            void campos(auto&& f) {
                f("velPx", vel), f("duracaoMs", duracao_ms), f("recuperaMs", recupera_ms),
                    f("folgaMs", folga_ms);
            }
        } corrida;
        void campos(auto&& f) {
            f("saltoPx", salto), f("velocidadeMaxPx", velocidade), f("folgaAPe", folga_a_pe);
            f("violacoesParaAgir", para_agir), f("acao", acao), f("corrida", corrida);
        }
    } andar;
    void campos(auto&& f) { f("movimento", andar); }

    // Of other tables.
    double a_pe = 0;       // pixels a second; 0: nobody is judged
    double carregado = 1;  // times that, with a parcel in his arms
};

Regras ler_regras() {
    Regras r;
    de_valor(r, dados().obter("servidor")["seguranca"]);
    const Valor pernas = dados().obter("game")["player"];
    // Without a `folgaAPe` above 0 the pace is 0 and `conferir_pos` lets every step pass. With 1.5
    // and a speed of 140 the limit on foot is 210 pixels a second.
    r.a_pe = pernas["speedPx"].real(140) * r.andar.folga_a_pe;
    // A slowdown of 0.3 leaves 0.7 of the pace, so 210 pixels a second become 147.
    r.carregado = 1 - pernas["lentidaoCarga"].real(0.3);
    return r;
}

const Regras& regras() {
    static thread_local Derivado<Regras> r(ler_regras);
    return r();
}

template <class... A>
std::string formatar(const char* forma, A... a) {
    // Longer text is cut to 399 bytes. The types of `a` must fit the marks in `forma`, for nothing
    // here checks them.
    char t[400];
    std::snprintf(t, sizeof t, forma, a...);
    return t;
}

std::string n(double numero) { return JS::texto(numero); }
std::string curto(const Valor& id) { return std::string(texto::primeiros(JS::texto(id), ID_NO_MOTIVO)); }

bool xp_valida(const Valor& xp) {
    // A record without XP passes. Numbers in text form pass too, as long as they are finite and
    // not negative.
    if (xp.nulo()) return true;
    const double x = JS::num(xp);
    return (xp.eh_numero() || xp.eh_texto()) && std::isfinite(x) && x >= 0;
}

// A place without `qty` holds one piece.
double qtd_de(const Valor& lugar) { return lugar["qty"].nulo() ? 1 : lugar["qty"].real(); }

// The largest plain stack of each item.
std::map<std::string, double, std::less<>> maiores_pilhas(const Valor& ch) {
    std::map<std::string, double, std::less<>> r;
    for (const char* onde : LUGARES)
        for (const Valor& lugar : ch[onde].elementos())
            if (lugar["id"].eh_texto() && !JS::v(lugar["meta"])) {
                // A new id starts at 0, so its first stack sets the mark.
                double& maior = r[lugar["id"].texto()];
                maior = std::max(maior, qtd_de(lugar));
            }
    return r;
}

// Adds up pieces, not stacks. Equipment is not in the list, so a piece taken off and put in the
// bag counts as one more.
double contar_itens(const Valor& ch) {
    double soma = 0;
    for (const char* onde : LUGARES)
        for (const Valor& lugar : ch[onde].elementos())
            if (lugar.eh_dic()) soma += qtd_de(lugar);
    return soma;
}

// Purse and bank are added up, so money moved from one to the other is no gain.
double dinheiro(const Valor& ch) { return ch["currency"]["bronze"].real() + ch["bank"].real(); }

// What the game no longer knows may lie with him as before, wherever he puts it.
bool tinha(const Valor& ch, std::string_view id) {
    // An entry may be a bare id or a dictionary with an `id`; both forms are compared.
    const auto ele = [&](const Valor& l) { return !l.nulo() && (l.eh_dic() ? l["id"] : l).vista() == id; };
    const auto postos = ch["equipment"].itens();
    return std::ranges::any_of(postos, [&](const auto& p) { return ele(p.valor); }) ||
           std::ranges::any_of(Personagem::DONO, [&](const char* onde) {
               return std::ranges::any_of(ch[onde].elementos(), ele);
           });
}

// Things that do not exist, or more of them in one place than fit there.
void conferir_lugares(const Valor& ch, const Valor& base, std::vector<std::string>& motivos) {
    const Valor itens = dados().obter("items")["items"];
    const auto ja_tinha = maiores_pilhas(base);
    for (const char* onde : LUGARES) {
        if (!ch.tem(onde)) continue;
        const Valor& lugares = ch[onde];
        // A place of the wrong kind or size gives one reason for the whole of it, and its entries
        // are not looked at.
        if (!lugares.eh_lista() ||
            static_cast<double>(lugares.tamanho()) > LimitesDaFicha::agora().lugares_max) {
            motivos.push_back(std::string(onde) + " inválido");
            continue;
        }
        for (size_t i = 0; i < lugares.tamanho(); ++i) {
            const Valor &lugar = lugares[i], &id = lugar["id"];
            if (lugar.nulo()) continue;
            if (!id.eh_texto() || (!itens.tem(id.vista()) && !tinha(base, id.vista()))) {
                motivos.push_back(formatar("item que não existe no jogo em %s[%d] (%s)", onde,
                                           static_cast<int>(i), curto(id).c_str()));
                continue;
            }
            // A stack that was larger than the rules allow may stay, but not grow: with a limit of
            // 20 and 50 in the base, 50 passes and 51 does not.
            const auto antes = ja_tinha.find(id.vista());
            const double maximo =
                std::max(RegrasItens::pilha(id.vista()), antes == ja_tinha.end() ? 0 : antes->second);
            const Valor qtd = lugar["qty"].nulo() ? Valor(1) : lugar["qty"];
            if (!inteiro_entre(qtd, 1, maximo))
                motivos.push_back("quantidade inválida de " + curto(id) + " (" + curto(qtd) + ", máximo " +
                                  n(maximo) + ")");
        }
    }
    // Here too a slot holds a bare id or a dictionary; an empty id means that nothing is worn
    // there.
    for (const auto& [slot, posto] : ch["equipment"].itens()) {
        const Valor id = posto.eh_dic() ? posto["id"] : posto;
        if (JS::v(id) && !itens.tem(JS::texto(id)) && !tinha(base, JS::texto(id)))
            motivos.push_back("equipamento que não existe no jogo (" +
                              std::string(texto::primeiros(slot, ID_NO_MOTIVO)) + ": " + curto(id) + ")");
    }
}

void conferir_crescimento(const Valor& antes, const Valor& ch, double ms, std::vector<std::string>& motivos) {
    const LimitesDaFicha& r = LimitesDaFicha::agora();
    // Two saves close together are judged as if `minutos_min` had passed, so a reward just before
    // a quick save is not measured against almost no time.
    const double minutos = std::max(r.minutos_min, ms / MINUTO_MS);

    const double niveis = ch["level"].real() - antes["level"].real();
    // Rounded up before the slack is added: at 10 levels an hour, 3 minutes and a slack of 1,
    // ceil(0.5) + 1 allows 2 levels.
    const double niveis_max = std::ceil(r.niveis_hora * minutos / 60) + r.niveis_folga;
    if (niveis > niveis_max)
        motivos.push_back(
            formatar("subiu %.0f níveis em %.1f min (máximo %.0f)", niveis, minutos, niveis_max));

    const double ouro = dinheiro(ch) - dinheiro(antes);
    const double ouro_max = JS::round(r.bronze_minuto * minutos) + r.bronze_folga;
    if (ouro > ouro_max)
        motivos.push_back(formatar("ganhou %s de ouro em %.1f min (máximo %s)", n(ouro).c_str(), minutos,
                                   n(ouro_max).c_str()));

    const double itens = contar_itens(ch) - contar_itens(antes);
    const double itens_max = JS::round(r.itens_minuto * minutos) + r.itens_folga;
    if (itens > itens_max)
        motivos.push_back(formatar("ganhou %s itens em %.1f min (máximo %s)", n(itens).c_str(), minutos,
                                   n(itens_max).c_str()));
}

// How often a character did what may not be done too often.
struct Janelas {
    static constexpr bool DO_PERSONAGEM = true;
    // By the name of the action, the times in milliseconds at which it was allowed.
    std::unordered_map<std::string, std::vector<double>> vezes;
};

using Movimento = Seguranca::Movimento;

// The player's own stamina bar, reckoned along: who runs on after it was empty for a while runs too far.
bool sem_folego(Movimento& m, double d, int64_t passou, bool veic, double veloz) {
    // Needs `passou` above 0, since the pace is divided by it; `conferir_pos` sees to that. Riding
    // refills the bar. On foot, a pace above `vel` times `veloz` drains it and a slower one
    // refills it, and one report moves it by two seconds' worth at most.
    const Regras::Andar::Corrida& r = regras().andar.corrida;
    if (veic) {
        m.folego = std::min(1.0, m.folego + static_cast<double>(passou) / r.recupera_ms);
        return false;
    }
    const auto dt = static_cast<double>(std::min(SEM_RELATO_MAX_MS, passou));
    if (d / (dt / 1000) > r.vel * veloz)
        m.folego -= dt / r.duracao_ms;
    else
        m.folego = std::min(1.0, m.folego + dt / r.recupera_ms);
    // The bar may sink below empty by the slack. With 3000 ms of running and 2000 ms of slack the
    // floor is about -0.67, so from a full bar some 5 seconds of running pass.
    if (m.folego >= -r.folga_ms / r.duracao_ms) return false;
    // Back to empty, not to full: whoever keeps running is reported again once the slack is used
    // up, not at every step.
    m.folego = 0;
    return true;
}

// What he wears and has eaten makes of his pace; food ends by itself.
double mais_veloz(Conexao& cx, Monotonico agora) {
    struct Pernas {
        double veloz = 1;
        Monotonico ate;
    };
    auto& p = cx.estado<Pernas>();
    // Reckoned anew at most once a second, so new gear or food may take that long to count.
    if (agora >= p.ate) p = {1 + RegrasCombate::mais_veloz(cx.ch, status_vivo(cx)), agora + SEGUNDO_MS};
    return p.veloz;
}

}  // namespace

// Asked ten times a second, so only a new record is looked through.
bool Seguranca::carrega(Conexao& cx) {
    struct Bolsa {
        Valor vista;
        bool tem = false;
    };
    auto& b = cx.estado<Bolsa>();
    if (b.vista.mesmo(cx.ch)) return b.tem;
    b.vista = cx.ch;
    b.tem = std::ranges::any_of(cx.ch["inventory"].elementos(), [](const Valor& lugar) {
        return RegrasItens::eh_pacote(lugar["id"].vista());
    });
    return b.tem;
}

// Judges one reported step. When it is accepted `ult` moves to the new place; when it is refused
// `ult` keeps the old one, and the next report is measured from there. At 210 pixels a second, a
// report every 100 ms pays in 21 pixels.
std::optional<Seguranca::Violacao> Seguranca::conferir_pos(Conexao& cx, const Posicao& pos, Monotonico agora,
                                                           double levado, bool por_cima) {
    const Regras& r = regras();
    auto& m = cx.estado<Movimento>();
    // The first report has nothing to be measured against, so it is taken as it is.
    if (!m.ult || r.a_pe <= 0) {
        por_em(cx, pos, agora);
        return {};
    }
    const Movimento::Ponto antes = *m.ult, aqui{pos, pos.mapa, agora};
    // Silence pays for 10 seconds at most, and a time that lies before the last one pays nothing.
    const int64_t passou = std::clamp<int64_t>(agora - antes.t, 0, CALADO_MAX_MS);
    const double veloz = mais_veloz(cx, agora);
    // On a ride the pace comes from the caller, cut to the highest speed of the rules; food, gear
    // and a parcel count only on foot.
    const double px_s = levado > 0 ? std::min(levado, r.andar.velocidade)
                                   : r.a_pe * veloz * (carrega(cx) ? r.carregado : 1);
    // The savings are cut before the new time is paid in. After 5 silent seconds at 210 pixels a
    // second, up to 900 + 1050 pixels are there, and for the next second they are not cut again,
    // so the delayed steps can use them.
    if (agora >= m.chegam_ate) m.pode = std::min(m.pode, r.andar.salto);
    if (passou >= CALADO_MS) m.chegam_ate = agora + CHEGAM_MS;
    m.pode += px_s * static_cast<double>(passou) / 1000;
    // The time moves on even if the step is refused below; otherwise the next report would be paid
    // for the same span again.
    m.ult->t = agora;
    if (antes.mapa != pos.mapa) {
        // The last place outdoors is kept as the door, because the way back out is measured from
        // it.
        if (antes.mapa == Posicao::MUNDO) m.porta = antes;
        // Going into a room is accepted without measuring, since its coordinates have nothing to
        // do with those outside.
        if (!pos.no_mundo()) {  // a room has places of its own
            m.ult = aqui;
            return {};
        }
        // Nobody gets ahead by walking through a house.
        if (m.porta) m.ult = Movimento::Ponto{*m.porta, m.porta->mapa, agora};
        m.porta.reset();
    }

    const double d = pos.distancia(*m.ult);
    // Who was silent for long has still come step by step.
    if (!por_cima && d <= std::min(m.pode, r.andar.salto)) {
        m.pode -= d;
        m.ult = aqui;
        m.violacoes = 0;
        if (r.andar.corrida.vel <= 0 || passou <= 0 || !sem_folego(m, d, passou, levado > 0, veloz))
            return {};
        const double segundos = static_cast<double>(std::min(SEM_RELATO_MAX_MS, passou)) / 1000;
        // `ult` has moved already, so the step stands. `violacoes` stays 0 in this answer, which
        // keeps `violou` from closing the connection over it at the usual threshold of 3.
        return Violacao{.tipo = "corrida",
                        .detalhe = formatar("correu além do fôlego (%.0f px/s)", JS::round(d / segundos)),
                        .fica = true};
    }
    const bool livre = agora < m.salto_livre_ate, perto = m.salto_para && m.salto_para->mapa == pos.mapa &&
                                                          pos.distancia(*m.salto_para) <= CHEGADA_PX;
    // A free jump serves once. If its end was named, a step that lands elsewhere is judged like
    // any other and leaves the jump open until its time is up.
    if (livre && (!m.salto_para || perto)) {
        m.salto_livre_ate = {};
        m.avisado_em = agora;  // what his game sent before it knew is still on its way
        m.ult = aqui;
        return {};
    }
    const bool calada = m.avisado_em.ms > 0 && agora - m.avisado_em < AVISAR_MS;
    // The count rises at most once in 3 seconds: of refusals at 0, 1, 2 and 3 seconds, the first
    // and the last count, so a threshold of 3 takes at least 6 seconds. An accepted step sets it
    // back to 0.
    if (!calada) m.avisado_em = agora, ++m.violacoes;
    return Violacao{.tipo = d > r.andar.salto ? "salto" : "velocidade",
                    .detalhe = formatar("%.0f px", JS::round(d)),
                    .violacoes = m.violacoes,
                    .calada = calada};
}

// Sets the place without judging it. The door is noted as in `conferir_pos`, so that a hero put
// into a room is still measured from where he left the open world. Any wait begun by `levar` ends
// here.
void Seguranca::por_em(Conexao& cx, const Posicao& pos, Monotonico agora) {
    auto& m = cx.estado<Movimento>();
    if (m.ult && m.ult->mapa == Posicao::MUNDO && !pos.no_mundo()) m.porta = m.ult;
    m.ult = Movimento::Ponto{pos, pos.mapa, agora};
    m.chega_ate = {};
}

void Seguranca::levar(Conexao& cx, const Posicao& la, Monotonico agora) {
    // Must come first: `por_em` clears `chega_ate`, which is set anew below.
    por_em(cx, la, agora);
    auto& m = cx.estado<Movimento>();
    // A free jump still open is withdrawn, for it was meant for the place he has been taken from.
    m.salto_livre_ate = {}, m.violacoes = 0;
    m.chega_ate = agora + AVISAR_MS;
}

bool Seguranca::ainda_nao_sabe(Conexao& cx, const Posicao& pos, Monotonico agora) {
    auto& m = cx.estado<Movimento>();
    if (agora >= m.chega_ate || !m.ult) return false;
    // Another map, or more than 400 pixels away: this report was sent from the old place, and is
    // to be passed over rather than judged.
    if (m.ult->mapa != pos.mapa || pos.distancia(*m.ult) > CHEGADA_PX) return true;
    m.chega_ate = {};
    // His first report from there may be up to 400 pixels off, so at least that much is put in the
    // savings; otherwise `conferir_pos` could refuse it.
    m.pode = std::max(m.pode, CHEGADA_PX);
    return false;
}

void Seguranca::liberar_salto(Conexao& cx, int64_t ms, const std::optional<Posicao>& para) {
    auto& m = cx.estado<Movimento>();
    // `conferir_pos` compares this with the `agora` it is given, so that time must come from the
    // same clock.
    m.salto_livre_ate = laco().agora() + ms;
    // An end named for an earlier jump must not bind this one.
    m.salto_para.reset();
    if (para) m.salto_para = Movimento::Ponto{*para, para->mapa, {}};
}

// Gathers every reason instead of stopping at the first, so the caller gets the whole list.
std::vector<std::string> Seguranca::conferir_save(const Valor& anterior, const Valor& ch, double ms_desde,
                                                  const Valor& base) const {
    const double bronze_max = LimitesDaFicha::agora().bronze_max;
    std::vector<std::string> motivos;
    if (!inteiro_entre(ch["level"], 1, RegrasCombate::nivel_max()))
        motivos.push_back("nível inválido (" + curto(ch["level"]) + ")");
    if (!xp_valida(ch["xp"])) motivos.push_back("XP inválida");
    if (!inteiro_entre(ch["currency"]["bronze"], 0, bronze_max))
        motivos.push_back("ouro inválido (" + curto(ch["currency"]["bronze"]) + ")");
    if (!ch["bank"].nulo() && !inteiro_entre(ch["bank"], 0, bronze_max))
        motivos.push_back("banco inválido (" + curto(ch["bank"]) + ")");
    conferir_lugares(ch, base.nulo() ? anterior : base, motivos);
    // Without a record before there is nothing to compare, and only the fixed limits above apply.
    if (anterior.eh_dic()) conferir_crescimento(anterior, ch, ms_desde, motivos);
    return motivos;
}

bool Seguranca::janela(const Conexao::Ref& cx, const std::string& nome, size_t max, double ms) {
    auto& vezes = cx->estado<Janelas>().vezes[nome];
    const double agora = JS::agora();
    // A clock that was set back leaves times behind that lie ahead.
    std::erase_if(vezes, [&](double t) { return agora - t >= ms || t > agora; });
    // A refused try is not noted, so trying on does not lengthen the wait. With 40 in 60000 ms,
    // the 41st passes once the oldest is 60000 ms old.
    if (vezes.size() >= max) return false;
    vezes.push_back(agora);
    return true;
}

Valor Seguranca::suspeita(const Conexao::Ref& cx, const std::string& tipo, const std::string& texto) {
    const std::string quem = cx->pers ? cx->pers->nome : "?";
    // In test mode the note goes under a name of its own, and the empty answer tells the caller to
    // go on.
    if (modo_teste().so_mede(cx->admin())) {
        banco_.registrar("seguranca:teste-teria-recusado", cx->conta_id(), {},
                         quem + " (" + tipo + "): " + texto);
        return {};
    }
    banco_.registrar(cx, "seguranca:" + tipo, quem + ": " + texto);
    return recusa(texto);
}

// Does not look at `calada`: the caller must leave such violations out, or each late report is
// written down.
void Seguranca::violou(const Conexao::Ref& cx, const Violacao& v) {
    banco_.registrar("seguranca:" + v.tipo, cx->conta_id(), cx->ip,
                     (cx->pers ? cx->pers->nome : "?") + ": " + v.detalhe);
    // Any other `acao`, the empty default included, leaves it at the note.
    if (regras().andar.acao == "expulsar" && v.violacoes >= regras().andar.para_agir)
        rede_.derrubar(cx->id, "Movimento impossível detectado: conexão encerrada.", CODIGO);
}
