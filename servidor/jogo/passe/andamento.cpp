/*
 * Loads a hero's season from the database, judges how far an event moves a mission, and writes the
 * changes back. ler fills the whole record and ends by building an index from event names to
 * places in `missoes`, so that an event finds its open missions without a walk through the list.
 * Mission and activity rows go out through gravar, guided by their change flags; level and
 * experience go out through gravar_nivel.
 */
#include "servidor/jogo/passe/andamento.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/banco/banco.h"
#include "servidor/jogo/passe/sorteio_do_passe.h"
#include "servidor/jogo/passe/temporada.h"

namespace {

constexpr double NIVEIS_ABAIXO = 2, EQUIP_ABAIXO = 5;
// The order is the ranking, since posto compares places: Raro is 2 and outranks Incomum at 1. A
// new name belongs at its rank, not at the end.
constexpr std::string_view RARIDADES[] = {"Comum",   "Incomum",  "Raro",     "Épico",
                                          "Heroico", "Lendário", "Ancestral"};

// Below all of them for a name that is none.
auto posto(const Valor& raridade) {
    const auto i = std::ranges::find(RARIDADES, raridade.vista());
    return i == std::end(RARIDADES) ? -1 : std::distance(std::begin(RARIDADES), i);
}

// Two rules go by another name than their event: `guilda` waits for `guildaContrib`, `masmorra`
// for `chefe`. arrumar and casa must translate alike, or a mission would be filed under an event
// that casa then turns down.
std::string_view evento_da_regra(const Valor& regra) {
    const std::string_view ev = regra["ev"].vista();
    return ev == "guilda" ? "guildaContrib" : ev == "masmorra" ? "chefe" : ev;
}

// A rule may name what it wants; without that anything will do.
bool quer(const Valor& lista, const Valor& o_que) {
    return !lista.eh_lista() || contem(lista, o_que.vista());
}

bool equipamento_dele(const Valor& item, double nivel) {
    const Valor def = RegrasItens::def(item.vista());
    return JS::v(def["slot"]) && def["slot"].vista() != "skin" && def["level"].real() >= nivel - EQUIP_ABAIXO;
}

}  // namespace

const Atividade& Atividade::regras() { return ajustes<Atividade>("passe", "xp"); }
int64_t Atividade::janela(double quando) const {
    return static_cast<int64_t>(std::floor(quando / (minutos * MINUTO_MS)));
}

double Andamento::casa(const Valor& r, const Valor& d, const Valor& ch) {
    const std::string_view ev = r["ev"].vista();
    if (ev.empty() || evento_da_regra(r) != d["t"].vista()) return 0;
    // An amount counts as at least 1 and loses its fraction: 2.7 gives 2, 0 gives 1, and so does
    // one that is not finite.
    const double n = std::floor(d["qtd"].real()), qtd = std::isfinite(n) ? std::max(1.0, n) : 1,
                 nivel = RegrasCombate::nivel_comum(Personagem::nivel(ch));
    const auto se = [](bool sim, double quanto) { return sim ? quanto : 0; };
    if (ev == "matar")
        return se((!JS::v(r["elite"]) || JS::v(d["elite"])) &&
                      (!JS::v(r["rel"]) || d["nivel"].real() >= nivel - NIVEIS_ABAIXO),
                  qtd);
    if (ev == "coletar") {
        const std::string_view tipo = r["tipo"].vista(), feito = d["tipo"].vista();
        return se(tipo.empty() || tipo == feito || (tipo == "lumber" && feito == "raio"), 1);
    }
    if (ev == "esfolar" || ev == "vender") return qtd;
    if (ev == "pescar")
        return se(!JS::v(r["raridadeMin"]) || posto(d["raridade"]) >= posto(r["raridadeMin"]), qtd);
    if (ev == "fazenda") return se(quer(r["acao"], d["acao"]), qtd);
    if (ev == "craft")
        return se(quer(r["loja"], d["loja"]) && (!JS::v(r["equip"]) || equipamento_dele(d["item"], nivel)),
                  qtd);
    if (ev == "pacote") return se(!JS::v(r["alvo"]) || r["alvo"] == d["alvo"], 1);
    if (ev == "masmorra") return se(JS::v(d["masm"]), 1);
    if (ev == "regiao") return se(JS::v(d["id"]), 1);
    // A rule name found nowhere above or here gives 0, so its mission stands still.
    return se(ev == "missaoFeita" || ev == "guilda" || ev == "evento" || ev == "chefe", 1);
}

// --- which missions are open ---

void Andamento::arrumar() {
    // Done missions are left out, and what is stored are places in `missoes`. The index is
    // therefore stale as soon as one is finished or that list changes its order.
    por_evento_.clear();
    for (size_t i = 0; i < missoes.size(); ++i)
        if (const Missao& m = missoes[i]; !m.feita)
            por_evento_[std::string(evento_da_regra(m.def["regra"]))].push_back(i);
}

// The result points into the index that arrumar clears, so nobody may finish a mission while
// walking through it.
const std::vector<size_t>& Andamento::abertas_para(std::string_view evento) const {
    static const std::vector<size_t> NENHUMA;
    const auto i = por_evento_.find(evento);
    return i == por_evento_.end() ? NENHUMA : i->second;
}

// Turns experience at the last level into extra levels: with 1200 points at 500 each, `extras`
// grows by 2 and 200 points stay. Below the last level nothing happens. extra_xp is the divisor
// and must be at least 1.
void Andamento::contar_extras(const Temporada& t) {
    const auto cada = static_cast<int64_t>(t.extra_xp);
    if (static_cast<double>(nivel) < t.niveis) return;
    extras += xp / cada, xp %= cada;
}

// --- rows ---

Andamento Andamento::ler(Banco& banco, int64_t quem, const Temporada& t) {
    // Later updates of passe_jogador count on this row being there; for a hero who has one already
    // it changes nothing.
    banco.executar("INSERT OR IGNORE INTO passe_jogador (persId, temporada, criado) VALUES (?, ?, ?)",
                   {quem, t.id, Banco::agora()});
    const Valor l =
        banco.linha("SELECT * FROM passe_jogador WHERE persId = ? AND temporada = ?", {quem, t.id});
    Andamento a;
    a.temporada = t.id, a.dia = t.dia();
    a.nivel = l["nivel"].inteiro(), a.xp = l["xp"].inteiro(), a.xp_total = l["xpTotal"].inteiro();
    a.extras = l["extras"].inteiro(), a.extras_pagos = l["extrasPagos"].inteiro();
    a.comprados = l["comprados"].inteiro(), a.premium = JS::v(l["premium"]);
    a.contar_extras(t);  // the last level may have been bought
    a.ativa = t.fase() == Temporada::Fase::Ativa;
    // Outside the running season the level is enough, for prizes can still be fetched; missions
    // and activity stay empty.
    if (!a.ativa) return a;

    banco.transacao([&] {
        for (const SorteioDoPasse::Vaga& v : SorteioDoPasse::sortear(quem, t, a.premium))
            banco.executar(
                "INSERT OR IGNORE INTO passe_missoes (persId, temporada, tipo, periodo, slot, missaoId) VALUES "
                "(?, ?, ?, ?, ?, ?)",
                {quem, t.id, v.tipo, v.periodo, v.lugar, v.missao});
    });
    // Kinds `s`, `t` and `sp` come from whatever period they belong to, the others from today.
    // Without Premium just `d`, `s` and `t` are read, even if rows of the other kinds exist.
    const auto linhas = banco.linhas(
        "SELECT tipo, periodo, slot, missaoId, prog, extra, feita FROM passe_missoes WHERE persId = ? AND "
        "temporada = ? AND (tipo IN ('s', 't', 'sp') OR periodo = ?) AND (? OR tipo IN ('d', 's', 't')) ORDER BY "
        "tipo, periodo, slot",
        {quem, t.id, a.dia, a.premium ? 1 : 0});
    // A row whose mission is no longer in the table is passed over here and stays in the database.
    for (const Valor& m : linhas)
        if (const Valor& def = SorteioDoPasse::missao(m["missaoId"].vista()); !def.nulo())
            a.missoes.push_back({.tipo = m["tipo"].texto(),
                                 .periodo = m["periodo"].inteiro(),
                                 .lugar = m["slot"].inteiro(),
                                 .def = def,
                                 .progresso = m["prog"].real(),
                                 .vistos = json_ou_nulo(m["extra"].vista()),
                                 .feita = JS::v(m["feita"])});
    a.arrumar();

    const Atividade& r = Atividade::regras();
    // Days run from the start of the season, not from midnight. BETWEEN includes both ends, hence
    // the last millisecond of the day is taken and not the first of the next.
    const double hoje = t.ini + static_cast<double>(a.dia) * DIA_MS;
    a.janela = r.janela(JS::agora());
    const Valor agora = banco.linha(
        "SELECT acoes, pago FROM passe_atividade WHERE persId = ? AND temporada = ? AND janela = ?",
        {quem, t.id, a.janela});
    a.acoes = agora["acoes"].inteiro(), a.janela_paga = JS::v(agora["pago"]);
    a.blocos_hoje = banco
                        .valor(
                            "SELECT SUM(pago) FROM passe_atividade WHERE persId = ? AND temporada = ? AND "
                            "janela BETWEEN ? AND ?",
                            {quem, t.id, r.janela(hoje), r.janela(hoje + DIA_MS - 1)})
                        .inteiro();
    return a;
}

// Also false when the season has begun or ended since, or another one has taken its place.
bool Andamento::vale(const Temporada& t) const {
    return dia == t.dia() && ativa == (t.fase() == Temporada::Fase::Ativa) && temporada == t.id;
}

// Finished rows are shielded by `feita = 0` in the condition: a later write cannot open them again
// or change their time. Progress is stored without its fraction.
void Andamento::gravar(Banco& banco, int64_t quem) {
    for (Missao& m : missoes) {
        if (!m.mudou) continue;
        m.mudou = false;
        banco.executar(
            "UPDATE passe_missoes SET prog = ?, extra = ?, feita = ?, quando = ? WHERE persId = ? AND temporada = "
            "? AND tipo = ? AND periodo = ? AND slot = ? AND feita = 0",
            {static_cast<int64_t>(m.progresso), m.vistos.nulo() ? Valor() : Valor(escrever_json(m.vistos)),
             m.feita ? 1 : 0, m.feita ? Valor(Banco::agora()) : Valor(), quem, temporada, m.tipo, m.periodo,
             m.lugar});
    }
    if (!acoes_mudaram) return;
    acoes_mudaram = false;
    // The count in memory replaces the one in the row and is not added to it, so writing twice
    // does no harm.
    banco.executar(
        "INSERT INTO passe_atividade (persId, temporada, janela, acoes, pago) VALUES (?, ?, ?, ?, ?) ON CONFLICT "
        "DO UPDATE SET acoes = excluded.acoes, pago = excluded.pago",
        {quem, temporada, janela, acoes, janela_paga ? 1 : 0});
}

// `premium` and `comprados` are left out on purpose of the statement: they change by direct
// updates of the row.
void Andamento::gravar_nivel(Banco& banco, int64_t quem) const {
    banco.executar(
        "UPDATE passe_jogador SET nivel = ?, xp = ?, xpTotal = ?, extras = ?, extrasPagos = ? WHERE persId = ? AND "
        "temporada = ?",
        {nivel, xp, xp_total, extras, extras_pagos, quem, temporada});
}
