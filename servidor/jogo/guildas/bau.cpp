/*
 * Runs the two chests of a guild, one in the city and one on the farm, each with a table of places
 * and a log. Putting in and taking out work alike: the rights and the request are checked, the
 * change is made on a list freshly read from the database, and negocio receives the writing of
 * that list together with the change to the player's bag. When a guild ends, repartir replays the
 * logs to find out whose the remaining things are.
 */
#include "servidor/jogo/guildas/bau.h"

#include <algorithm>
#include <deque>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/guildas/guilda_evo_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

using Qual = BauDaGuilda::Qual;

// Whatever is not "fazenda", a missing value included, means the city chest.
Qual qual_de(const Valor& m) { return m["onde"].vista() == "fazenda" ? Qual::FAZENDA : Qual::CIDADE; }
// Table names are joined into the SQL text, so they come from these two constants and not from the
// request.
std::string tabela(Qual q) { return q == Qual::FAZENDA ? "guilda_bau_faz" : "guilda_bau"; }
std::string diario(Qual q) { return tabela(q) + "_log"; }
const char* nome(Qual q) { return q == Qual::FAZENDA ? "baú da guilda da fazenda" : "baú da guilda"; }

// All of the place when the request names no quantity; 0 when that is not there.
double pedida(const Valor& qtd, const Valor& lugar) {
    // With 20 in the place, no quantity gives 20, 5 gives 5, and 0, 25 or something that is no
    // whole number gives 0, which the callers refuse.
    if (qtd.nulo()) return RegrasItens::quantos(lugar);
    const auto n = SocialServidor::inteiro(qtd);
    return n && *n >= 1 && static_cast<double>(*n) <= RegrasItens::quantos(lugar) ? static_cast<double>(*n)
                                                                                  : 0;
}

// What somebody put in and nobody has taken out since.
struct Deposito {
    int64_t quem = 0;
    double qtd = 0;
};
using Depositos = std::map<std::string, std::deque<Deposito>>;

// Whoever takes something out uses up his own deposits first, then those of others, the oldest
// first each time. With A 5, B 10, A 3 in the queue and B taking 12, B's 10 go and A's first 5
// become 3. Anything beyond what the queue holds is ignored.
void gastar(std::deque<Deposito>& fila, double qtd, int64_t quem) {
    for (const bool dele : {true, false})
        for (Deposito& d : fila) {
            if ((d.quem == quem) != dele) continue;
            const double sai = std::min(d.qtd, qtd);
            d.qtd -= sai, qtd -= sai;
        }
    std::erase_if(fila, [](const Deposito& d) { return d.qtd <= 0; });
}

void somar(BauDaGuilda::Partes& partes, int64_t quem, const Valor& lugar, double qtd) {
    auto it = std::ranges::find(partes, quem, &BauDaGuilda::Parte::de_quem);
    // A person has one share, opened at his first item and added to from then on.
    if (it == partes.end()) it = partes.insert(it, {.de_quem = quem});
    const Valor coisa = dic({{"id", lugar["id"]}, {"qty", qtd}});
    // Cloned, because one place may be split among several people and each gets his own copy.
    if (!lugar["meta"].nulo()) coisa.por("meta", lugar["meta"].clonar());
    it->coisas.juntar(coisa);
}

}  // namespace

Valor BauDaGuilda::ler(int64_t guilda, Qual qual) {
    const std::vector<Valor> linhas = s_.banco.linhas(
        "SELECT slot, itemId, qtd, meta FROM " + tabela(qual) + " WHERE guildaId = ?", {guilda});
    auto espacos = static_cast<size_t>(s_.evo->bau_espacos(guilda));
    // A row beyond the guild's present number of places still gets room: 20 places and a row in
    // slot 24 give a list of 25. Since gravar replaces the rows with this list, anything left out
    // here would be lost at the next change.
    for (const Valor& l : linhas) espacos = std::max(espacos, static_cast<size_t>(l["slot"].inteiro()) + 1);
    const Valor r = lista();
    r.redimensionar(espacos);
    for (const Valor& l : linhas) {
        const Valor lugar = dic({{"id", l["itemId"]}, {"qty", l["qtd"]}});
        if (const Valor meta = json_ou_nulo(l["meta"].vista()); !meta.nulo()) lugar.por("meta", meta);
        r.por(static_cast<size_t>(l["slot"].inteiro()), lugar);
    }
    return r;
}

// Deletes the guild's rows and writes the whole list anew, the index serving as slot and empty
// places left out. A failure halfway leaves rows missing, so it has to run where false undoes
// everything.
bool BauDaGuilda::gravar(int64_t guilda, Qual qual, const Valor& lugares) {
    if (!s_.banco.executar("DELETE FROM " + tabela(qual) + " WHERE guildaId = ?", {guilda})) return false;
    for (size_t i = 0; i < lugares.tamanho(); ++i)
        if (lugares[i]["id"].eh_texto() &&
            !s_.banco.executar(
                "INSERT INTO " + tabela(qual) + " (guildaId, slot, itemId, qtd, meta) VALUES (?, ?, ?, ?, ?)",
                {guilda, i, lugares[i]["id"], RegrasItens::quantos(lugares[i]), lugares[i]["meta"]}))
            return false;
    return true;
}

Valor BauDaGuilda::registro(int64_t guilda, Qual qual) {
    const Valor r = lista();
    // Newest first, and 30 entries when the game data sets no limit.
    const double max = JS::ou(dados().obter("servidor")["social"]["guilda"]["bauLog"], 30.0);
    for (const Valor& l : s_.banco.linhas("SELECT quando, persNome, acao, itemId, qtd FROM " + diario(qual) +
                                              " WHERE guildaId = ? ORDER BY id DESC LIMIT ?",
                                          {guilda, max}))
        r.juntar(l);
    return r;
}

// More than a record to read: repartir works out the owners from these rows. It knows a deposit by
// the exact word "guardou" and takes any other for a withdrawal.
bool BauDaGuilda::anotar(const Conexao::Ref& cx, int64_t guilda, Qual qual, const char* acao,
                         const Valor& item, double qtd) {
    return s_.banco.executar(
        "INSERT INTO " + diario(qual) +
            " (guildaId, quando, persId, persNome, acao, itemId, qtd) VALUES (?, ?, ?, ?, ?, ?, ?)",
        {guilda, Banco::agora(), cx->pers_id(), cx->pers->nome, acao, item, qtd});
}

void BauDaGuilda::avisar(int64_t guilda, Qual qual) {
    if (qual == Qual::FAZENDA)
        s_.guildas->avisar_guilda(guilda, {"bauFaz", "bauFazLog"});
    else
        s_.guildas->avisar_guilda(guilda, {"bau", "bauLog"});
}

// --- putting in and taking out ---

Valor BauDaGuilda::guardar(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = s_.guildas->membro_de(cx->pers_id());
    if (eu.nulo()) return recusa("Você não está numa guilda.");
    if (!s_.guildas->pode(eu["cargo"].texto(), "guardar"))
        return recusa("O seu cargo não pode guardar no baú.");
    // A slot that is missing or no whole number becomes -1.
    const int64_t slot = SocialServidor::inteiro(m["slot"]).value_or(-1), guilda = eu["guildaId"].inteiro();
    // Cloned, so item and meta stay as they were seen here whatever happens to the bag afterwards.
    const Valor lugar = cx->ch["inventory"][slot].clonar(), item = lugar["id"], meta = lugar["meta"];
    if (!item.eh_texto() || item.vista().empty()) return recusa("Esse espaço da mochila está vazio.");
    const double qtd = pedida(m["qtd"], lugar);
    if (!(qtd > 0)) return recusa("Quantidade inválida.");
    if (s_.social->proibido(item))
        return recusa(frase("%s não pode ir para o baú da guilda.", RegrasItens::nome(item.vista())));
    if (RegrasItens::travado(meta)) return recusa(RegrasItens::MSG_TRAVADO);
    const Qual qual = qual_de(m);
    const Valor lugares = ler(guilda, qual);
    // The second call really puts the things into the list and returns how many found room.
    // Nothing is written yet, so on refusal the list is simply dropped.
    if (!RegrasItens::cabe(lugares, item.vista(), qtd, meta) ||
        RegrasItens::por(lugares, item.vista(), qtd, meta) < qtd)
        return recusa("O baú da guilda está cheio.");

    // Describes the place as it was just seen, so that the bag can be checked against it when the
    // things are taken out.
    const Valor linha = dic({{"slot", slot}, {"id", item}, {"qtd", qtd}, {"meta", meta}});
    // Gives an empty text for success and a message for failure, as the function for the bag does.
    // Chest and log belong together: without its log entry a deposit would later count as the
    // leader's.
    const auto linhas = [&] {
        return gravar(guilda, qual, lugares) && anotar(cx, guilda, qual, "guardou", item, qtd) ? ""
                                                                                               : NAO_GRAVOU;
    };
    const Valor r = negocio(s_, cx->pers_id(), "guilda", linhas, [&](const Valor& ch) {
        // The checks above read the connection's own record, while this works on the one negocio
        // passes in; if the line can't be taken from it, the deposit is refused.
        if (!RegrasItens::tirar_linha(ch["inventory"], linha)) return "A mochila mudou: tente de novo.";
        RegrasItens::aparar(ch);
        return "";
    });
    // The server's log and the notice to the guild come only after success.
    if (r.tem("erro")) return r;
    s_.banco.registrar(
        cx, "guilda:bau-guardar",
        frase("%s guardou %s ×%s no %s de %s", cx->pers->nome, item, Valor(qtd), nome(qual), eu["nome"]));
    avisar(guilda, qual);
    return feito();
}

Valor BauDaGuilda::retirar(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = s_.guildas->membro_de(cx->pers_id());
    if (eu.nulo()) return recusa("Você não está numa guilda.");
    if (!s_.guildas->pode_retirar(eu))
        return recusa("Você não pode retirar do baú da guilda: só quem o líder escolher.");
    const Qual qual = qual_de(m);
    const int64_t j = SocialServidor::inteiro(m["j"]).value_or(-1), guilda = eu["guildaId"].inteiro();
    // The place is cloned before the next step takes things out of the same list; otherwise
    // quantity and meta could change under it.
    const Valor lugares = ler(guilda, qual), lugar = lugares[j].clonar(), item = lugar["id"],
                meta = lugar["meta"];
    if (!item.eh_texto()) return recusa("Esse espaço do baú está vazio.");
    const double qtd = pedida(m["qtd"], lugar);
    if (!(qtd > 0)) return recusa("Quantidade inválida.");
    RegrasItens::tirar_linha(lugares, dic({{"slot", j}, {"id", item}, {"qtd", qtd}, {"meta", meta}}));

    const auto linhas = [&] {
        return gravar(guilda, qual, lugares) && anotar(cx, guilda, qual, "retirou", item, qtd) ? ""
                                                                                               : NAO_GRAVOU;
    };
    const Valor r = negocio(s_, cx->pers_id(), "guilda", linhas, [&](const Valor& ch) {
        // The whole quantity must fit: if 3 of 5 find room, that is an error too.
        return RegrasItens::por(ch["inventory"], item.vista(), qtd, meta) == qtd ? "" : "Mochila sem espaço.";
    });
    if (r.tem("erro")) return r;
    s_.banco.registrar(
        cx, "guilda:bau-retirar",
        frase("%s retirou %s ×%s do %s de %s", cx->pers->nome, item, Valor(qtd), nome(qual), eu["nome"]));
    avisar(guilda, qual);
    return feito();
}

// --- the end of a guild ---

void BauDaGuilda::repartir(int64_t guilda, int64_t lider, Qual qual, Partes& partes) {
    Depositos depositos;
    // In the order of the entries, oldest first, since a withdrawal can only use up deposits
    // already in the queue. Queues go by item id alone, so things that differ only in meta share
    // one.
    for (const Valor& l : s_.banco.linhas(
             "SELECT persId, acao, itemId, qtd FROM " + diario(qual) + " WHERE guildaId = ? ORDER BY id",
             {guilda})) {
        auto& fila = depositos[l["itemId"].texto()];
        const int64_t quem = l["persId"].inteiro();
        if (l["acao"].vista() == "guardou")
            fila.push_back({.quem = quem, .qtd = l["qtd"].real()});
        else
            gastar(fila, l["qtd"].real(), quem);
    }
    // What is handed out comes from the real contents; the log only says to whom.
    const Valor lugares = ler(guilda, qual);
    for (const Valor& lugar : lugares.elementos()) {
        if (lugar.nulo()) continue;
        auto& fila = depositos[lugar["id"].texto()];
        double resta = RegrasItens::quantos(lugar);
        // The oldest remaining deposit is served first. With 10 in the place and a queue of A 4, B
        // 3, A gets 4, B gets 3 and the last 3 go to the leader.
        while (resta > 0 && !fila.empty()) {
            Deposito& d = fila.front();
            const double dele = std::min(resta, d.qtd);
            // The share of a character who no longer exists goes to the leader.
            if (dele > 0) somar(partes, s_.social->personagem(d.quem).nulo() ? lider : d.quem, lugar, dele);
            // The deposit shrinks as well, so another place with the same item goes on where this
            // one stopped.
            resta -= dele, d.qtd -= dele;
            if (d.qtd <= 0) fila.pop_front();
        }
        if (resta > 0) somar(partes, lider, lugar, resta);
    }
}

BauDaGuilda::Partes BauDaGuilda::repartir(int64_t guilda, int64_t lider) {
    Partes r;
    // Both chests add to the same list, so somebody who gave to each still ends up with one share.
    for (const Qual qual : {Qual::CIDADE, Qual::FAZENDA}) repartir(guilda, lider, qual, r);
    return r;
}
