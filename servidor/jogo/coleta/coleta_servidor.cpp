/*
 * Judges one stroke of gathering and carries it out: the request becomes a `Trabalho`, the
 * objections are heard, then the yield goes into the bag and a charge is spent. `coletar` runs
 * this inside `progresso->fazer`, which hands over the sheet to change. What lives in memory only,
 * such as charges, trunks and the pace of his hands, is written in a callback after the save. The
 * answer also tells his game whether the chain goes on, and the next chained request is judged
 * again by `parou`. The other requests show the state of nodes or pass on to the trunks.
 */
#include "servidor/jogo/coleta/coleta_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/texto.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/lida.h"
#include "servidor/ficha/sorte_guardada.h"
#include "servidor/jogo/coleta/ganho.h"
#include "servidor/jogo/coleta/limites_de_coleta.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* COLETAR = "coleta:coletar";
constexpr double MOVER_PX = 48;
constexpr size_t PERGUNTAS = 60;
// A chain that nobody continues for so long is over: strokes, and a slow line.
constexpr double GOLPES = 4, FOLGA_MS = 15000;

Valor automatica() { return dados().obter("game")["coletaAutomatica"]; }

std::string texto_de_parada(const std::string& motivo) {
    return JS::ou(automatica()["textos"][motivo], "Coleta automática parada.");
}

bool em_combate(const Conexao::Ref& cx) {
    // A `combateS` of 0 means that fighting never ends a chain.
    const double s = automatica()["combateS"].real();
    return s > 0 && em_luta::lutando(cx, s * 1000);
}

Posicao onde(const Conexao::Ref& cx) { return cx->estado<Presenca>().pos.value_or(Posicao()); }

const char* com_artigo(std::string_view slot) {
    return slot == "machado" ? "a Machadinha" : slot == "picareta" ? "a Picareta" : "a Foice";
}

}  // namespace

// --- what he works at ---

std::string ColetaServidor::ler(const Valor& m, Trabalho& t) const {
    // Must succeed before anything else reads `t`: the other steps follow `t.oficio` without
    // asking whether it is null.
    t.oficio = RegrasColeta::oficio(m["tipo"].vista());
    if (!t.oficio) return "Tipo de coleta desconhecido.";
    t.peca = NosDeColeta::dita(m);
    return t.peca.oid.empty() ? "Ponto de coleta inválido." : "";
}

// Whose land it is says the map, where there is one.
std::string ColetaServidor::olhar(const Valor& ch, const Valor& m, Trabalho& t) const {
    const Valor regiao = Lugares::regiao(s_.mapa->pronto() ? s_.mapa->regiao_em(t.peca.x, t.peca.y, true)
                                                           : m["regiao"].texto());
    if (!regiao.eh_dic()) return "Região desconhecida.";
    // The order matters: his level helps to choose the node, and the node's level then sets both
    // the charges and the time of a stroke. A missing or weak tool is no refusal here, so
    // `ver_cargas` can answer without one.
    t.nivel = RegrasOficios::nivel(ch, t.oficio->prof);
    t.no = RegrasColeta::no_de(regiao, t.oficio->tipo, t.peca.pid, t.nivel);
    if (!t.no.erro.empty()) return t.no.erro;
    t.limite = RegrasColeta::cargas_de(t.no.nivel);
    t.ferramenta = ch["equipment"][t.oficio->slot].texto();
    t.dur = RegrasColeta::work_time(t.oficio->tipo, t.no.nivel, t.nivel) *
            RegrasColeta::ferr_lenta(t.ferramenta, t.nivel);
    return "";
}

// --- a stroke ---

Valor ColetaServidor::coletar(const Conexao::Ref& cx, const Valor& m) {
    // A stroke that succeeds is noted by `anotar_lida` below, with its name and amount, so `fazer`
    // is told `sem_registro`.
    const Valor r = s_.progresso->fazer(cx, COLETAR, [&](const Valor& ch) { return golpe(cx, ch, m); },
                                        {.sem_registro = true});
    if (!r.tem("erro")) anotar_lida(s_.banco, cx, COLETAR, r["nome"].texto(), r["qtd"].real());
    return r;
}

Valor ColetaServidor::impedido(const Conexao::Ref& cx, const Valor& ch, const Valor& m, Trabalho& t,
                               RegrasColeta::Carga& carga) {
    if (const std::string nao = ler(m, t); !nao.empty()) return recusa(nao);
    // The kind named in the request must belong to the trade, and the map must have that piece at
    // that spot. When `suspeita` returns null the stroke goes on; the same holds for distance and
    // haste.
    if (RegrasColeta::tipo_da_peca(t.peca.pid) != t.oficio->tipo || !nos_.no_mapa(t.peca))
        if (const Valor nao = s_.seg->suspeita(
                cx, "coleta-ponto", frase("peça %s não é ponto de %s", t.peca.pid, t.oficio->tipo));
            !nao.nulo())
            return nao;
    if (const std::string nao = olhar(ch, m, t); !nao.empty()) return recusa(nao);
    // What counts is the slot in the definition of the item he wears, not merely that something
    // lies in the slot.
    if (RegrasItens::def(t.ferramenta)["slot"].vista() != t.oficio->slot)
        return recusa(frase("Equipe %s para coletar aqui (Inventário → tocar na ferramenta → Equipar).",
                            com_artigo(t.oficio->slot)));
    if (const std::string nao = RegrasColeta::ferr_falta(t.ferramenta, t.no.nivel); !nao.empty())
        return recusa(nao);

    // Only a request marked `encadeada` is held to the rules of a chain; a stroke by hand skips
    // them.
    if (const std::string motivo = JS::v(m["encadeada"]) ? parou(cx, t) : ""; !motivo.empty()) {
        // With the record gone, further chained requests end in "cancelou" until a stroke sent
        // with `auto` begins a new chain.
        cx->estado<Ritmo>().corrente.reset();
        const Valor r = recusa(texto_de_parada(motivo));
        r.por("auto", dic({{"continua", false}, {"motivo", motivo}}));
        return r;
    }
    if (const Valor nao = longe(cx, t); !nao.nulo()) return nao;
    // Filled in for the caller too: `golpe` spends from this same reading.
    carga = nos_.agora(t.peca.oid, t.limite);
    if (carga.n < 1) {
        const Valor r = recusa("Esse ponto está sem carga. Volta daqui a pouco.");
        r.por("ate", carga.prox.value_or(0));
        return r;
    }
    // Comes last, so that strokes refused above do not reach the count per minute.
    return depressa(cx, t.dur);
}

std::optional<ColetaServidor::Corrente> ColetaServidor::encadear(const Conexao::Ref& cx, const Valor& ch,
                                                                 const Valor& m, const Trabalho& t,
                                                                 double restam, const Valor& resposta) const {
    const bool encadeada = JS::v(m["encadeada"]);
    // `auto` begins a chain and `encadeada` continues one. With neither, or for a trade that does
    // not run by itself, the answer keeps its null `auto` and no chain is stored.
    if ((!encadeada && !JS::v(m["auto"])) || !RegrasColeta::sozinha(t.oficio->tipo)) return {};
    const std::string motivo = vai_parar(cx, ch, t, restam);
    const double dur = JS::round(t.dur);
    resposta.por("auto", dic({{"continua", motivo.empty()},
                              {"motivo", motivo.empty() ? Valor() : Valor(motivo)},
                              {"restam", restam},
                              {"durMs", dur}}));
    // Returning nothing here also ends the chain on the server, because the caller stores this
    // result over the old record.
    if (!motivo.empty()) return {};
    Corrente c{t.peca.oid, JS::agora(), dur, onde(cx).x, onde(cx).y};
    // He may drift a little in a long chain, but not away.
    if (const auto& antes = cx->estado<Ritmo>().corrente; encadeada && antes) c.x = antes->x, c.y = antes->y;
    return c;
}

Valor ColetaServidor::golpe(const Conexao::Ref& cx, const Valor& ch, const Valor& m) {
    Trabalho t;
    RegrasColeta::Carga carga;
    if (const Valor nao = impedido(cx, ch, m, t, carga); !nao.nulo()) return nao;

    // The key is made of the request and the node's pool, so strokes at nodes with the same pool
    // share one and other pools have their own.
    Acaso acaso = sorte_guardada(s_, cx, COLETAR + (":" + texto::juntos(t.no.pool)));
    const Valor recurso = RegrasColeta::sortear_recurso(t.oficio->tipo, t.no, acaso);
    const double dobro = RegrasColeta::chance_dobro(t.nivel, t.ferramenta, t.no.nivel,
                                                    RegrasCombate::bonus_comida(ch, "coleta")),
                 qtd = RegrasColeta::qtd_golpe(dobro, acaso);
    // The bag comes before the charge: when there is no room, the node loses nothing.
    if (const std::string nao = guardar_ganho(ch, recurso["id"].vista(), qtd); !nao.empty())
        return recusa(nao);
    // Spends from the local copy only. Other players see the node change when the callback hands
    // this copy to `nos_`.
    RegrasColeta::gastar_carga(carga, t.limite, JS::agora(), s_.acaso);

    const bool arvore = t.oficio->tipo == std::string_view("lumber");
    // Zero while something is left, even if a charge is already on its way back. With 2 left `ate`
    // is 0; with none left it is the time in `prox`.
    const double ate = carga.n < 1 ? carga.prox.value_or(0) : 0;
    const Valor r = dic({{"item", recurso["id"]},
                         {"nome", recurso["name"]},
                         {"qtd", qtd},
                         {"ate", ate},
                         {"restam", carga.n},
                         {"max", t.limite.max},
                         {"prox", carga.prox ? Valor(*carga.prox) : Valor()},
                         {"dobro", dobro},
                         {"auto", Valor()}});

    // Needs the answer built, since it replaces `auto` there, and the bag filled, since it asks
    // whether one more would fit.
    const std::optional<Corrente> corrente = encadear(cx, ch, m, t, carga.n, r);
    if (arvore && troncos_.para_missao(cx, ch, t.peca)) r.por("raioMissao", true);
    r.por("prof", s_.progresso->dar_xp_prof(ch, t.oficio->prof, RegrasColeta::xp_coleta(recurso)));
    r.por("evento", dic({{"t", "coletar"}, {"tipo", t.oficio->tipo}, {"item", recurso["id"]}, {"qtd", qtd}}));

    // Runs after this function has returned, so it captures copies and nothing of `t` or `ch` by
    // reference. Until then charges and pace stay as they were.
    s_.banco.depois_de_gravar([this, cx, peca = t.peca, carga, corrente, arvore, ate, dur = t.dur] {
        nos_.guardar(cx, peca, carga);
        // Only the stroke that empties a tree can leave a trunk.
        if (arvore && ate > 0) troncos_.sortear(peca, ate);
        // `acabou` reads the old pace before it is replaced. With `ult` 10000 and a stroke of 2000
        // ms told at 11300, the new `ult` is 12000, not 11300.
        cx->estado<Ritmo>() = {cx->estado<Ritmo>().acabou(dur), corrente, JS::agora()};
    });
    return r;
}

Valor ColetaServidor::longe(const Conexao::Ref& cx, const Trabalho& t) {
    if (MundoServidor::perto_de(cx, Posicao::MUNDO, t.peca.x, t.peca.y,
                                LimitesDeColeta::agora().distancia_px))
        return {};
    // The distance is measured only for the report; `perto_de` has already decided.
    const double px = onde(cx).distancia({t.peca.x, t.peca.y});
    return s_.seg->suspeita(cx, "coleta-longe", frase("ponto longe demais (%s px)", JS::round(px)));
}

Valor ColetaServidor::depressa(const Conexao::Ref& cx, double dur) const {
    // Whoever uses a skill begins the stroke anew.
    const double ult = std::max(cx->estado<Ritmo>().ult, HabilidadesServidor::usou_em(cx)),
                 passou = JS::agora() - ult, min = dur * LimitesDeColeta::agora().fator_tempo_min;
    if (ult > 0 && passou < min)
        if (const Valor nao =
                s_.seg->suspeita(cx, "coleta-rapida",
                                 frase("coletou em %s ms (mínimo %s ms)", JS::round(passou), JS::round(min)));
            !nao.nulo())
            return nao;
    if (Seguranca::janela(cx, "coleta", LimitesDeColeta::agora().por_minuto, MINUTO_MS)) return {};
    return s_.seg->suspeita(cx, "coleta-rapida", "coletas demais por minuto");
}

// --- chains ---

std::string ColetaServidor::parou(const Conexao::Ref& cx, const Trabalho& t) const {
    // The first reason that holds is the one he reads, so the order of these checks decides the
    // text.
    if (!RegrasColeta::sozinha(t.oficio->tipo)) return "desligada";
    const auto& c = cx->estado<Ritmo>().corrente;
    // The wait allowed grows with the stroke: at 3000 ms each it is 4 × 3000 + 15000 = 27000 ms.
    // Another node, or no record at all, counts as cancelled too.
    if (!c || c->oid != t.peca.oid || JS::agora() > c->t + GOLPES * c->dur + FOLGA_MS) return "cancelou";
    if (cx->estado<EstadoVida>().morto) return "morreu";
    if (em_combate(cx)) return "combate";
    const double px = onde(cx).distancia({c->x, c->y});
    // Measured from where the chain began, not from the last stroke, so small steps add up.
    // Exactly at the limit he still goes on.
    return px > JS::ou(automatica()["moverMaxPx"], MOVER_PX) ? "mexeu" : "";
}

std::string ColetaServidor::vai_parar(const Conexao::Ref& cx, const Valor& ch, const Trabalho& t,
                                      double restam) const {
    if (restam < 1) return "fim";
    const Valor recursos = dados().obter("resources")[t.oficio->tipo];
    // The next draw may bring anything from the pool, so one of each must fit. If there is room
    // for one wood but not for another, the chain ends with "mochila".
    const bool cabe = std::ranges::all_of(t.no.pool, [&](const std::string& nome) {
        return RegrasItens::cabe(ch["inventory"], recursos[nome]["id"].vista(), 1);
    });
    return !cabe ? "mochila" : em_combate(cx) ? "combate" : "";
}

// --- what players' games ask, to show it ---

Valor ColetaServidor::ver_cargas(const Conexao::Ref& cx, const Valor& m) {
    Trabalho t;
    // A request that cannot be read is refused before it reaches the count of questions per
    // minute.
    if (const std::string nao = ler(m, t); !nao.empty()) return recusa(nao);
    if (!Seguranca::janela(cx, "coletaInfo", PERGUNTAS, MINUTO_MS)) return recusa("Calma: pedidos demais.");
    if (const std::string nao = olhar(cx->ch, m, t); !nao.empty()) return recusa(nao);
    // Only looks: no charge is spent, and neither his distance nor his tool is judged.
    const RegrasColeta::Carga carga = nos_.agora(t.peca.oid, t.limite);
    return feito({{"restam", carga.n},
                  {"max", t.limite.max},
                  {"prox", carga.prox ? Valor(*carga.prox) : Valor()},
                  {"durMs", JS::round(t.dur)},
                  {"auto", RegrasColeta::sozinha(t.oficio->tipo)}});
}

Valor ColetaServidor::cortados(const Conexao::Ref&, const Valor&) { return feito({{"l", nos_.cortados()}}); }

Valor ColetaServidor::ver_raios(const Conexao::Ref& cx, const Valor&) {
    return feito({{"raios", troncos_.ver(cx, cx->ch)}});
}

Valor ColetaServidor::pegar_raio(const Conexao::Ref& cx, const Valor& m) {
    // Taking a trunk changes bag and experience, so it goes through `fazer` like a stroke, while
    // looking does not.
    return s_.progresso->fazer(cx, "coleta:raio", [&](const Valor& ch) { return troncos_.pegar(cx, ch, m); });
}
