/*
 * Lays items from a player's record on the ground as rows of chao_itens with an expiry time, and
 * hands them to whoever takes them first. Every way of dropping ends in largar, which in one
 * transaction takes the items out of the record through tirar, scatters them with espalhar and
 * inserts the rows. pegar goes the other way: it deletes the row and puts the item into a hold
 * with guardar. The table is the state they share: listing and taking skip expired rows, and
 * limpar deletes those later. Players on the map hear of a change through avisar, after the write.
 */
#include "servidor/jogo/chao/chao_servidor.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <vector>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/ponto.h"
#include "comum/regras/itens/carga.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* NADA = "Nada para soltar.";
constexpr std::string_view BOLSA = "inventory", CARGA = "vehicleCargo";
constexpr std::string_view LUGARES[] = {BOLSA, "shipHold", "boatFish", CARGA};

struct Regras {
    double soltar_px = 400, pegar_px = 72;
    // Upper limit on the entries tirar looks at in one drop; refused entries count too, and
    // whatever comes after the limit stays with the player without an error.
    size_t por_soltar = 40;
    Valor espalhar_agua;
    void campos(auto&& f) {
        f("soltarDistanciaPx", soltar_px), f("pegarDistanciaPx", pegar_px), f("porSoltar", por_soltar);
        f("espalharAgua", espalhar_agua);
    }
};
const Regras& regras() { return ajustes<Regras>("servidor", "chao"); }

Vec2 em_elipse(double angulo, double raio, double achatar) {
    return {std::cos(angulo) * raio, std::sin(angulo) * raio * achatar};
}

// Where they come to lie, round the place where they fell.
std::vector<Vec2> espalhar(size_t n, bool agua) {
    constexpr double VOLTA = 2 * std::numbers::pi, COMECA = 0.4, GIRA = 0.35;
    const Valor& mar = regras().espalhar_agua;
    std::vector<Vec2> r;
    // On land there is a single ring, flattened to 0.6 of its height. Up to six items lie at
    // radius 34; with more, odd ones go to 48 and even ones to 30, so that neighbours do not
    // crowd.
    if (!agua || !mar.eh_dic()) {
        for (size_t i = 0; i < n; ++i)
            r.push_back(em_elipse(static_cast<double>(i) / static_cast<double>(n) * VOLTA + COMECA,
                                  n <= 6  ? 34
                                  : i % 2 ? 48
                                          : 30,
                                  0.6));
        return r;
    }
    // On water the rings grow outwards until all have a place. With the fallback numbers the first
    // has radius 80 and room for floor(2π·80/36) = 13, the second radius 118 and room for 20. The
    // floor of one place per ring keeps the loop moving.
    for (int anel = 0; r.size() < n; ++anel) {
        const double raio = mar["raio"].real(80) + anel * mar["anel"].real(38);
        const auto cabem =
            static_cast<size_t>(std::max(1.0, std::floor(VOLTA * raio / mar["espaco"].real(36))));
        // The last ring spreads what remains over the whole circle: of 15 items, 13 fill the first
        // ring and 2 lie opposite each other on the second.
        const size_t neste = std::min(cabem, n - r.size());
        for (size_t j = 0; j < neste; ++j)
            r.push_back(
                em_elipse(static_cast<double>(j) / static_cast<double>(neste) * VOLTA + COMECA + anel * GIRA,
                          raio, mar["achatar"].real(0.7)));
    }
    return r;
}

bool eh_lugar(std::string_view nome) { return std::ranges::find(LUGARES, nome) != std::end(LUGARES); }

// Turns a row back into the shape a hold keeps. meta is JSON text in the table, and the key is
// left out when there was none.
Valor coisa(const Valor& linha) {
    const Valor r = dic({{"id", linha["itemId"]}, {"qty", linha["qtd"]}});
    if (!linha["meta"].nulo()) r.por("meta", json_ou_nulo(linha["meta"].vista()));
    return r;
}

// Takes a row read from the table as well as the one largar builds by hand, so both need the same
// column names.
Valor pub(const Valor& linha) {
    return dic({{"id", linha["id"]},
                {"x", JS::round(linha["x"].real())},
                {"y", JS::round(linha["y"].real())},
                {"kind", RegrasItens::eh_peixe(linha["itemId"].vista()) ? "peixe" : "pacote"},
                {"slot", coisa(linha)},
                {"until", linha["vence"]},
                {"agua", JS::v(linha["agua"])}});
}

// Takes them out of the record: {lugar, idx}, each once, and only what may fall.
std::vector<Valor> tirar(const Valor& ch, const Valor& itens) {
    std::vector<Valor> caiu;
    std::set<std::pair<std::string, int64_t>> vistos;
    const auto todos = itens.elementos();
    for (const Valor& quer : todos.first(std::min(todos.size(), regras().por_soltar))) {
        const std::string lugar = quer["lugar"].texto();
        // A missing index becomes -1 and is refused like a negative or fractional one, before the
        // cast to size_t could turn it into something else.
        const double k = quer["idx"].real(-1);
        if (!eh_lugar(lugar) || k < 0 || k != std::floor(k)) continue;
        const auto i = static_cast<size_t>(k);
        if (i >= ch[lugar].tamanho() || !RegrasItens::nos_bracos(ch[lugar][i])) continue;
        // The set lets a place named twice fall once; without it one item would become two on the
        // ground.
        if (vistos.emplace(lugar, static_cast<int64_t>(i)).second) caiu.push_back(ch[lugar][i]);
    }
    // Removal waits until everything is picked, since the indices refer to the holds as they were.
    // Dropping 0 and 2 of [a, b, c] leaves [b] in a cargo hold, but [null, b, null] in the bag.
    for (const std::string_view lugar : LUGARES) {
        const Valor antes = ch[lugar];
        if (std::ranges::none_of(vistos, [&](const auto& v) { return v.first == lugar; })) continue;
        const Valor ficam = lista();
        for (size_t i = 0; i < antes.tamanho(); ++i) {
            const bool foi = vistos.contains({std::string(lugar), static_cast<int64_t>(i)});
            if (!foi)
                ficam.juntar(antes[i]);
            else if (lugar == BOLSA)
                ficam.juntar(Valor());  // places of the bag stay where they are
        }
        ch.por(lugar, ficam);
    }
    return caiu;
}

// Whether it found room there.
bool guardar(const Valor& ch, const std::string& onde, const Valor& it) {
    if (onde != BOLSA) {
        // A cargo hold must accept this kind of item and have a vacancy; the item then goes at the
        // end of the list.
        if (!carga::serve(onde, it["id"].vista()) || RegrasItens::vagas_de_carga(ch, onde) < 1)
            return false;
        ch.lista_em(onde).juntar(it);
        return true;
    }
    const Valor bolsa = ch.lista_em(BOLSA);
    const auto lugares = bolsa.elementos();
    if (std::ranges::any_of(lugares, RegrasItens::nos_bracos)) return false;  // one is carried by hand
    // The bag does not grow here: the item needs an empty place among those it already has, and
    // the first one is used.
    for (size_t i = 0; i < lugares.size(); ++i)
        if (lugares[i].nulo()) return bolsa.por(i, it), true;
    return false;
}

}  // namespace

Valor ChaoServidor::em(const std::string& mapa) const {
    const Valor r = lista();
    // Expired rows may still be in the table until limpar runs, so the query filters them by time.
    for (const Valor& l :
         s_.banco.linhas("SELECT * FROM chao_itens WHERE mapa = ? AND vence > ?", {mapa, JS::agora()}))
        r.juntar(pub(l));
    return r;
}

void ChaoServidor::avisar(const std::string& mapa, const std::string& tipo, const Valor& d) const {
    // The message waits for the write, so nobody hears of an item whose transaction failed. The
    // arguments are captured by value because the call outlives this one, and the listeners are
    // looked up when it runs.
    s_.banco.depois_de_gravar([this, mapa, tipo, d] { s_.rede.avisar(s_.mundo->todos_em(mapa), tipo, d); });
}

void ChaoServidor::entrou(const Conexao::Ref& cx) {
    s_.rede.avisar(cx, "chao:lista", dic({{"l", em(Posicao::MUNDO)}}));
}

// Sends no message: players were given the expiry time as "until" with each item.
void ChaoServidor::limpar() { s_.banco.executar("DELETE FROM chao_itens WHERE vence <= ?", {JS::agora()}); }

Valor ChaoServidor::listar(const Conexao::Ref& cx, const Valor&) {
    const auto& p = cx->estado<Presenca>().pos;
    return feito({{"l", em(p ? p->mapa : Posicao::MUNDO)}});
}

Valor ChaoServidor::soltar(const Conexao::Ref& cx, const Valor& m) {
    const auto& p = cx->estado<Presenca>().pos;
    if (!p || !JS::finito(m["x"]) || !JS::finito(m["y"])) return recusa("Lugar inválido.");
    const double x = m["x"].real(), y = m["y"].real();
    if (p->distancia({x, y}) > regras().soltar_px) return recusa("Longe demais.");
    // They fall with him, or with his ship: nobody throws them ahead.
    const bool agua = JS::v(m["agua"]) && s_.mapa->agua(x, y);
    // On water the claim in the message counts only if the map has water at that point. Otherwise
    // the player must be dead.
    if (!agua && !s_.vida->morto(cx)) return recusa(NADA);
    // Entries from holds out of his reach are dropped quietly; if none is left, largar answers
    // with NADA.
    const Valor com_ele = lista();
    for (const Valor& it : m["itens"].elementos())
        if (ao_alcance(cx, it["lugar"].vista())) com_ele.juntar(it);
    return largar(cx, com_ele, p->mapa, {x, y}, agua);
}

bool ChaoServidor::ao_alcance(const Conexao::Ref& cx, std::string_view lugar) const {
    // The name is checked against LUGARES first, so poroes is not asked about names from a message
    // that are no hold.
    return lugar == BOLSA || (eh_lugar(lugar) && poroes::alcanca(cx, lugar, *s_.mapa));
}

void ChaoServidor::deixar_carga(const Conexao::Ref& cx) {
    const auto& p = cx->estado<Presenca>().pos;
    const Valor itens = lista();
    for (const std::string_view lugar : {BOLSA, CARGA})
        for (size_t i = 0; i < cx->ch[lugar].tamanho(); ++i)
            if (RegrasItens::nos_bracos(cx->ch[lugar][i]) && (lugar == BOLSA || JS::v(cx->ch["vehicle"])))
                itens.juntar(dic({{"lugar", lugar}, {"idx", i}}));
    // Without a position nothing is dropped and the items stay in the record.
    if (p && !itens.vazio()) largar(cx, itens, p->mapa, *p, false);
}

bool ChaoServidor::deixar_pacotes(const Conexao::Ref& cx) {
    const auto& la = cx->estado<PosicaoSalva>().mundo;  // a room behind a door is not his to leave them in
    const Valor itens = lista();
    for (const std::string_view lugar : {BOLSA, CARGA})
        for (size_t i = 0; i < cx->ch[lugar].tamanho(); ++i)
            if (RegrasItens::eh_pacote(cx->ch[lugar][i]["id"].vista()))
                itens.juntar(dic({{"lugar", lugar}, {"idx", i}}));
    // False also comes back when no world position is saved or when largar refuses, so it does not
    // prove that he had no packages.
    return la && !itens.vazio() &&
           !largar(cx, itens, Posicao::MUNDO, *la, s_.mapa->agua(la->x, la->y)).tem("erro");
}

Valor ChaoServidor::largar(const Conexao::Ref& cx, const Valor& itens, const std::string& mapa, Vec2 la,
                           bool agua) {
    // What falls behind a door lies before it: a court brings together people from everywhere, and would carry it.
    if (const auto& porta = cx->estado<PosicaoSalva>().mundo; porta && mapa.starts_with("int:"))
        return largar(cx, itens, Posicao::MUNDO, *porta, s_.mapa->agua(porta->x, porta->y));
    const double agora = JS::agora(),
                 vence = agora + JS::ou(dados().obter("game")["barcos3"]["pacoteMinutos"], 15.0) * MINUTO_MS;
    std::vector<Valor> caiu;
    const Valor novas = lista();
    Valor r;
    // Taking from the record and inserting the rows succeed or fail together; apart, a failure
    // between them would lose the items or double them.
    const bool ok = s_.banco.transacao([&] {
        r = s_.mex->mexer(cx->pers_id(),
                          [&](const Valor& ch) -> std::string {
                              caiu = tirar(ch, itens);
                              return caiu.empty() ? NADA : "";
                          },
                          {.motivo = "chao"});
        if (r.tem("erro")) return false;
        // Must follow mexer, for the number of items that really fell is known only then.
        const auto onde = espalhar(caiu.size(), agua);
        for (size_t i = 0; i < caiu.size(); ++i) {
            const Valor& it = caiu[i];
            const Valor linha = dic({{"x", la.x + onde[i].x},
                                     {"y", la.y + onde[i].y},
                                     {"itemId", it["id"]},
                                     {"qtd", RegrasItens::quantos(it)},
                                     {"meta", it["meta"].nulo() ? Valor() : Valor(escrever_json(it["meta"]))},
                                     {"vence", vence},
                                     {"agua", agua ? 1 : 0}});
            const int64_t id = s_.banco.inserir(
                "INSERT INTO chao_itens (mapa, x, y, itemId, qtd, meta, deId, deNome, criado, vence, agua) "
                "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                {mapa, linha["x"], linha["y"], linha["itemId"], linha["qtd"], linha["meta"], cx->pers_id(),
                 cx->pers->nome, agora, vence, linha["agua"]});
            if (!id) return false;
            linha.por("id", id);
            novas.juntar(pub(linha));
        }
        return true;
    });
    // A refusal from mexer is passed on as it is; any other failure, such as an insert without an
    // id, becomes NAO_GRAVOU.
    if (!ok) return r.tem("erro") ? r : recusa(NAO_GRAVOU);

    std::string quais;
    for (const Valor& it : caiu)
        quais += (quais.empty() ? "" : ", ") + frase("%s× %s", RegrasItens::quantos(it), it["id"]);
    s_.banco.registrar(
        cx, "chao:soltar",
        frase("%s: %s em %s (%d, %d)", cx->pers->nome, quais, mapa, JS::round(la.x), JS::round(la.y)));
    avisar(mapa, "chao:add", dic({{"l", novas}}));
    return feito({{"l", novas}});
}

Valor ChaoServidor::pegar(const Conexao::Ref& cx, const Valor& m) {
    const auto& p = cx->estado<Presenca>().pos;
    // An unknown or missing hold name means the bag.
    const std::string onde = eh_lugar(m["onde"].vista()) ? m["onde"].texto() : std::string(BOLSA);
    const auto achadas = s_.banco.linhas("SELECT * FROM chao_itens WHERE id = ? AND vence > ?",
                                         {m["id"].inteiro(), JS::agora()});
    // No position, an expired or taken item and one on another map get the same answer.
    if (!p || achadas.empty() || achadas[0]["mapa"].vista() != p->mapa) return recusa("Já não está aqui.");
    const Valor& linha = achadas[0];
    if (s_.vida->morto(cx)) return recusa("Você está caído.");
    // Whoever is on a boat reaches twice as far: 144 px instead of 72 with the default.
    const double alcance = regras().pegar_px * (p->barco.nulo() ? 1 : 2);
    if (p->distancia(ponto_de(linha)) > alcance) return recusa("Chegue mais perto.");
    if (!ao_alcance(cx, onde)) return recusa(poroes::LONGE);

    Valor r;
    const bool ok = s_.banco.transacao([&] {
        // The delete decides who gets the item. If it reports no row, somebody else was first and
        // nothing is put into the record.
        if (!s_.banco.executar("DELETE FROM chao_itens WHERE id = ?", {linha["id"]})) return false;
        r = s_.mex->mexer(cx->pers_id(),
                          [&](const Valor& ch) -> std::string {
                              // A full hold fails the transaction, so the row deleted above must
                              // come back with it; hence both are in one.
                              return guardar(ch, onde, coisa(linha)) ? "" : "Sem espaço.";
                          },
                          {.motivo = "chao"});
        return !r.tem("erro");
    });
    if (!ok) return r.tem("erro") ? r : recusa(NAO_GRAVOU);
    s_.banco.registrar(
        cx, "chao:pegar",
        frase("%s: %s× %s (de %s)", cx->pers->nome, linha["qtd"], linha["itemId"], linha["deNome"]));
    avisar(p->mapa, "chao:del", dic({{"id", linha["id"]}}));
    return feito({{"id", linha["id"]}, {"onde", onde}});
}
