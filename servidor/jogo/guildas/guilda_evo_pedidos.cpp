// What members ask of their guild's growth: talents, gifts, the week's orders, banners, the shop for its
// coins.
#include <algorithm>
#include <cmath>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/guildas/graus_do_talento.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/guildas/guilda_evo_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/guildas/regras_guilda.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace rg = regras_guilda;

namespace {

// A purchase is capped at 99 pieces and a gift at 1e15 gold. Doubles hold whole numbers exactly up
// to 2^53, about 9e15, so sums at that limit are still exact.
constexpr double TROCA_MAX = 99, OURO_MAX = 1e15;
constexpr const char *FORA = "Você não está numa guilda.", *SEM_ESPACO = "Mochila sem espaço.";
constexpr int RANKING = 50;

std::string moedas() { return JS::ou(rg::tabela()["moedaNome"], "Moedas da Guilda"); }

// Whole and finite, or the default.
double inteiro(const Valor& v, double padrao) {
    // Rounds down, so 2.7 gives 2, and 0.5 gives 0, which counts as nothing asked and yields the
    // default. Negative numbers pass through (-3.5 gives -4): callers must check the range
    // themselves.
    const double n = std::floor(JS::num(v));
    return std::isfinite(n) && n != 0 ? n : padrao;
}

// Adds the guild's bonus on funds, then rounds half up: 50 with an effect of 0.25 is 62.5 and
// becomes 63.
double fundos_por(const Valor& guilda, double quanto) {
    return std::floor(quanto * (1 + rg::efeito(guilda, "fundos")) + 0.5);
}

bool guardado(const Valor& ch, std::string_view item) {
    // Looks through the bag, the bank and the house chest in turn and stops at the first entry
    // with that id, whatever its quantity.
    return std::ranges::any_of(
        std::initializer_list<const char*>{"inventory", "bankItems", "houseChest"}, [&](const char* onde) {
            return std::ranges::any_of(ch[onde].elementos(),
                                       [&](const Valor& l) { return l["id"].vista() == item; });
        });
}

}  // namespace

Valor GuildaEvoServidor::ver(const Conexao::Ref& cx, const Valor&) {
    // Without a guild the number is 0 and evo goes out null. The coins are sent all the same,
    // since they are kept by character and outlast a change of guild.
    const int64_t guilda = s_.guildas->membro_de(cx->pers_id())["guildaId"].inteiro();
    return dic(
        {{"evo", guilda ? info(guilda, cx->pers_id()) : Valor()}, {"moedas", moedas_de(cx->pers_id())}});
}

double GuildaEvoServidor::moedas_de(int64_t id) {
    // Gifts can earn fractions of a point, and a coin comes with every point, so the stored sum
    // may be fractional. Only whole coins are shown or counted as money to spend.
    return std::floor(s_.banco.valor("SELECT moedas FROM guilda_contrib WHERE persId = ?", {id}).real());
}

// --- talents ---

Valor GuildaEvoServidor::talento(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = s_.guildas->membro_de(cx->pers_id());
    // The checks run from rank to talent, guild level, free points and highest grade, and the
    // first that fails gives the answer. Nothing is changed before the last has passed.
    if (!s_.guildas->pode(eu["cargo"].texto(), "talentos"))
        return recusa("Só o líder distribui os talentos.");
    const Valor t = rg::talento(m["id"].vista());
    if (t.nulo()) return recusa("Talento desconhecido.");
    const int64_t guilda = eu["guildaId"].inteiro();
    const Valor g = ler(guilda);
    const double pede = JS::ou(t["nivel"], 1.0), grau = rg::grau(g, t);
    if (g["nivel"].real() < pede)
        return recusa(frase("%s libera no nível %s da guilda.", t["nome"], Valor(pede)));
    // Free points are worked out from the guild's row each time, earned less used, so there is no
    // separate counter to keep in step.
    if (rg::pontos(g) - rg::pontos_usados(g) < 1)
        return recusa("Sem pontos de talento: a guilda ganha 1 por nível.");
    if (grau >= graus_do_talento(t)) return recusa(frase("%s já está no máximo.", t["nome"]));
    // ler has made talentos a dictionary even where the column was empty, so there is something to
    // write into. This alters just the copy in memory; the UPDATE below stores the whole
    // dictionary.
    g["talentos"].por(t["id"].vista(), grau + 1);
    if (!s_.banco.executar("UPDATE guildas SET talentos = ? WHERE id = ?", {g["talentos"], guilda}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:talento",
                       frase("%s: %s %d em %s", cx->pers->nome, t["nome"], Valor(grau + 1), eu["nome"]));
    // Must come after the UPDATE: what follows is worked out from the stored row, and info reads
    // it again for the answer.
    aplicar_todos(guilda);
    return feito({{"evo", info(guilda, cx->pers_id())}});
}

Valor GuildaEvoServidor::trocar_talentos(const Conexao::Ref& cx, const Valor&) {
    const Valor eu = s_.guildas->membro_de(cx->pers_id());
    if (!s_.guildas->pode(eu["cargo"].texto(), "talentos")) return recusa("Só o líder troca os talentos.");
    const int64_t guilda = eu["guildaId"].inteiro();
    // The price falls back to 1000 when the table has none. The check uses the exact funds; they
    // are rounded down only for the message, so 999.6 is refused and shown as 999.
    const double custo = JS::ou(rg::tabela()["trocarTalentosFundos"], 1000.0),
                 tem = ler(guilda)["fundos"].real();
    if (tem < custo)
        return recusa(frase("Trocar os talentos custa %s Fundos (a guilda tem %s).", Valor(custo),
                            Valor(std::floor(tem))));
    // One statement both empties the talents and takes the price, so neither can happen alone. The
    // points come free by themselves, because they are counted from the talents the row holds.
    if (!s_.banco.executar("UPDATE guildas SET talentos = '{}', fundos = fundos - ? WHERE id = ?",
                           {custo, guilda}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(
        cx, "guilda:talentos-trocar",
        frase("%s devolveu os talentos de %s (%s Fundos)", cx->pers->nome, eu["nome"], Valor(custo)));
    aplicar_todos(guilda);
    return feito({{"evo", info(guilda, cx->pers_id())}});
}

// --- gifts: what leaves his bag and what the guild gains land together, or neither ---

Valor GuildaEvoServidor::doar(const Conexao::Ref& cx, const Valor& m) {
    // The gift is worked out first, then paid and credited inside one change of the record, and
    // logged only once that has gone through.
    const int64_t id = cx->pers_id(), guilda = s_.guildas->membro_de(id)["guildaId"].inteiro();
    if (!guilda) return recusa(FORA);
    const double ouro = inteiro(m["bronze"], 0);
    // A missing or unreadable amount has become 0 by now, so the lower bound refuses it together
    // with negative ones.
    if (ouro < 1 || ouro > OURO_MAX) return recusa("Quanto de ouro?");
    const Valor g = ler(guilda);
    // Funds follow the whole gift plus the guild's bonus, points follow the rate. With 2 gold a
    // point and an effect of 0.25, 100 gold gives 125 funds and 50 points; 5 gold gives 2.5
    // points.
    const double fundos = fundos_por(g, ouro),
                 pontos = ouro / JS::ou(rg::tabela()["contrib"]["ouroPorPonto"], 2.0);
    // The text the function returns decides the outcome: an empty one accepts the change, another
    // one refuses it and comes back under erro.
    const Valor r = s_.mex->mexer(id,
                                  [&](const Valor& ch) -> std::string {
                                      if (!RegrasItens::pagar(ch, ouro)) return "Você não tem esse ouro.";
                                      // contribuir answers with the points it credited. Gifts by
                                      // hand have no daily limit, so a different number means that
                                      // nothing was saved, and the gold must not leave the bag
                                      // either.
                                      if (contribuir(id, pontos, Como::A_MAO, fundos) != pontos)
                                          return NAO_GRAVOU;
                                      s_.progresso->evento(ch, dic({{"t", "guildaContrib"}}));
                                      return "";
                                  },
                                  {.motivo = "guilda"});
    if (r.tem("erro")) return recusa(r["erro"].vista());
    s_.banco.registrar(cx, "guilda:doar",
                       frase("%s doou %s de ouro para %s (+%s Fundos)", cx->pers->nome, Valor(ouro),
                             g["nome"], Valor(fundos)));
    return feito({{"fundos", fundos}, {"pontos", pontos}, {"evo", info(guilda, id)}});
}

// The same all week for one guild: drawn by its number and the week's.
Valor GuildaEvoServidor::pedidos(const Valor& g) {
    // A small linear congruential generator. For guild 7 in week 100 the start is (7 × 9301 + 100
    // × 49297) % 233280 = 95927, and the first number drawn is 203604.
    constexpr int64_t MODULO = 233280, VEZES = 9301, MAIS = 49297;
    const int64_t semana = rg::semana(JS::agora());
    // The week's stored list is returned as it is, with the progress made on it. A guild that has
    // none reads as week -1, which never matches, and goes on to the draw.
    if (g["pedidos"]["semana"].inteiro(-1) == semana) return g["pedidos"];
    const Valor R = rg::tabela()["pedidos"];
    int64_t estado = (g["id"].inteiro() * VEZES + semana * MAIS) % MODULO;
    std::vector<std::pair<int64_t, Valor>> sorteio;
    for (const Valor& p : R["lista"].elementos()) {
        // Orders above the guild's level, or for items with no definition, are left out before a
        // number is drawn. The outcome thus depends on the level at the time of the draw; a level
        // won later in the week does not change the stored list.
        if (g["nivel"].real() < JS::ou(p["nivelMin"], 1.0) || RegrasItens::def(p["item"].vista()).nulo())
            continue;
        estado = (estado * VEZES + MAIS) % MODULO;
        sorteio.emplace_back(estado, p);
    }
    // The numbers drawn serve as sorting keys, and the lowest ones win the places, four by
    // default. Being stable, the sort leaves equal keys in table order.
    std::ranges::stable_sort(sorteio, {}, &std::pair<int64_t, Valor>::first);
    const Valor todos = lista();
    for (const auto& [ordem, p] : sorteio)
        if (static_cast<double>(todos.tamanho()) < JS::ou(R["porSemana"], 4.0))
            todos.juntar(
                dic({{"item", p["item"]}, {"qtd", p["qtd"]}, {"pontos", p["pontos"]}, {"feito", 0}}));
    const Valor r = dic({{"semana", semana}, {"lista", todos}});
    // Storing the list fixes it for the week and gives entregar the positions it refers to. If the
    // write fails, the next call draws the same list from the same level and table.
    s_.banco.executar("UPDATE guildas SET pedidos = ? WHERE id = ?", {r, g["id"]});
    return r;
}

Valor GuildaEvoServidor::entregar(const Conexao::Ref& cx, const Valor& m) {
    const int64_t id = cx->pers_id();
    const Valor eu = s_.guildas->membro_de(id);
    if (!s_.guildas->pode(eu["cargo"].texto(), "pedidos")) return recusa(FORA);
    const int64_t guilda = eu["guildaId"].inteiro(), i = SocialServidor::inteiro(m["i"]).value_or(-1);
    const Valor g = ler(guilda), todos = pedidos(g).clonar(), p = todos["lista"][i];
    if (i < 0 || p.nulo()) return recusa("Pedido não encontrado.");
    const std::string item = p["item"].texto();
    // What is still missing and what he holds are measured before the change begins; the bag is
    // checked again inside it.
    const double falta = p["qtd"].real() - p["feito"].real(),
                 tem = RegrasItens::contar(cx->ch["inventory"], item);
    if (!(falta > 0)) return recusa("Esse pedido já foi completado.");
    // The least of what is missing, what he holds and what he asked for. With 10 wanted, 4
    // delivered, 8 in the bag and 20 asked, it takes 6. No amount means as many as he has; an
    // empty bag gives 0 and is refused next.
    const double qtd = std::min({falta, tem, std::max(1.0, inteiro(m["qtd"], tem))});
    if (qtd < 1) return recusa(frase("Você não tem %s.", RegrasItens::nome(item)));
    p.por("feito", p["feito"].real() + qtd);
    // Points go by the piece, funds by the points: 6 pieces at 5 points are 30 points, and at 1
    // fund a point 30 funds before the guild's bonus.
    const double pontos = qtd * JS::nz(p["pontos"], Valor(1)).real(),
                 fundos = fundos_por(g, pontos * JS::ou(rg::tabela()["pedidos"]["fundosPorPonto"], 1.0));
    const Valor r = s_.mex->mexer(
        id,
        [&](const Valor& ch) -> std::string {
            // The record may have changed since the count above. When the pieces can no longer be
            // taken, he is told to try again and the order does not advance.
            if (!RegrasItens::tirar(ch["inventory"], item, qtd)) return "A mochila mudou: tente de novo.";
            RegrasItens::aparar(ch);
            // The order's progress and the credit succeed or fail with the items. contribuir reads
            // the guild's row afresh and does not write the pedidos column, so it leaves the list
            // just stored alone.
            if (!s_.banco.executar("UPDATE guildas SET pedidos = ? WHERE id = ?", {todos, guilda}) ||
                contribuir(id, pontos, Como::A_MAO, fundos) != pontos)
                return NAO_GRAVOU;
            s_.progresso->evento(ch, dic({{"t", "guildaContrib"}}));
            return "";
        },
        {.motivo = "guilda"});
    if (r.tem("erro")) return recusa(r["erro"].vista());
    s_.banco.registrar(cx, "guilda:pedido",
                       frase("%s entregou %s× %s para %s", cx->pers->nome, Valor(qtd), item, eu["nome"]));
    return feito({{"qtd", qtd}, {"pontos", pontos}, {"fundos", fundos}, {"evo", info(guilda, id)}});
}

// --- banners ---

Valor GuildaEvoServidor::estandarte(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = s_.guildas->membro_de(cx->pers_id());
    if (!s_.guildas->pode(eu["cargo"].texto(), "estandarte"))
        return recusa("Só o líder e os oficiais erguem estandartes.");
    const Valor e = rg::estandarte(m["id"].vista());
    if (e.nulo()) return recusa("Estandarte desconhecido.");
    const int64_t guilda = eu["guildaId"].inteiro();
    const Valor g = ler(guilda);
    // One banner at a time, and a new one must wait for the old to run out. The minutes left are
    // rounded up: 90 seconds are announced as 2 min.
    if (const double resta = g["estandarte"]["ate"].real() - JS::agora(); resta > 0)
        return recusa(
            frase("Já tem um estandarte erguido (mais %d min).", Valor(std::ceil(resta / MINUTO_MS))));
    const double custo = e["fundos"].real(), tem = g["fundos"].real();
    if (tem < custo)
        return recusa(
            frase("%s custa %s Fundos (a guilda tem %s).", e["nome"], Valor(custo), Valor(std::floor(tem))));
    // The end is stored as a moment, not as time left, so the banner lapses by itself when the
    // clock passes it. Without a length in the table it lasts 60 minutes.
    const Valor novo = dic({{"id", e["id"]},
                            {"ate", JS::agora() + JS::ou(e["min"], 60.0) * MINUTO_MS},
                            {"por", cx->pers->nome}});
    // Price and banner go in the same statement: the guild never pays for one that was not raised.
    if (!s_.banco.executar("UPDATE guildas SET fundos = fundos - ?, estandarte = ? WHERE id = ?",
                           {custo, novo, guilda}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:estandarte",
                       frase("%s ergueu %s em %s", cx->pers->nome, e["nome"], eu["nome"]));
    aplicar_todos(guilda);
    std::string desc = e["desc"].texto();
    if (desc.ends_with('.')) desc.pop_back();  // the sentence has its own
    for (const int64_t id : s_.guildas->membros(guilda))
        s_.social->dizer(id, frase("⚑ %s ergueu o %s: %s.", cx->pers->nome, e["nome"], desc));
    return feito({{"evo", info(guilda, cx->pers_id())}});
}

// --- the shop ---

Valor GuildaEvoServidor::pet_a_venda(const Conexao::Ref& cx, const Valor& oferta, const Valor& pet) {
    // Answers null when the sale may go on, otherwise the refusal to send. comprar depends on
    // that, and calls this before working out the price.
    const int64_t id = cx->pers_id();
    // The total starts again at zero in a new guild, so the level asked for here has to be earned
    // in the present one.
    const Valor c = contribuicao(id, s_.guildas->membro_de(id)["guildaId"].inteiro());
    const Valor nivel = rg::nivel_contribuicao(c["total"].real())["nivel"];
    const double pede = JS::ou(oferta["contribNivel"], 1.0),
                 por_dia = JS::ou(rg::tabela()["loja"]["petsPorDia"], 1.0);
    if (nivel.real() < pede)
        return recusa(
            frase("%s pede o nível de contribuição %s (você está no %d). Contribua com a guilda para subir.",
                  pet["nome"], Valor(pede), nivel));
    // The count is valid just for the day stored beside it. One from an earlier day is ignored
    // here, so no nightly reset is needed.
    const Valor compras = cx->ch["petCompras"];
    if (compras["dia"].vista() == rg::dia(JS::agora()) && compras["n"].real() >= por_dia)
        return recusa(frase("Você já comprou %d pet hoje. Volte amanhã.", Valor(por_dia)));
    // One of each pet: owning it in the bag, the bank or the house chest bars a second.
    return guardado(cx->ch, oferta["item"].vista()) ? recusa(frase("Você já tem %s.", pet["nome"])) : Valor();
}

Valor GuildaEvoServidor::comprar(const Conexao::Ref& cx, const Valor& m) {
    const int64_t id = cx->pers_id(), guilda = s_.guildas->membro_de(id)["guildaId"].inteiro();
    if (!guilda) return recusa("Só quem está numa guilda compra na Loja da Guilda.");
    const std::string item = m["item"].texto();
    const Valor o = rg::oferta(item), pet = rg::pet(item);
    if (o.nulo()) return recusa("Esse item não está na Loja da Guilda.");
    if (const double pede = JS::ou(o["nivel"], 1.0); ler(guilda)["nivel"].real() < pede)
        return recusa(frase("Libera no nível %s da guilda.", Valor(pede)));
    if (!pet.nulo())
        if (const Valor nao = pet_a_venda(cx, o, pet); !nao.nulo()) return nao;
    // Pets are sold singly. For other items a missing amount or 0 becomes 1, -5 becomes 1 and 500
    // becomes 99, so the price can't turn negative; 3 pieces at 30 coins cost 90.
    const double qtd = pet.nulo() ? std::clamp(inteiro(m["qtd"], 1), 1.0, TROCA_MAX) : 1,
                 custo = o["moedas"].real() * qtd, tem = moedas_de(id);
    if (tem < custo) return recusa(frase("Custa %s %s (você tem %s).", Valor(custo), moedas(), Valor(tem)));

    const Valor r = s_.mex->mexer(
        id,
        [&](const Valor& ch) -> std::string {
            // por tells how many pieces went in. Fewer than were bought refuses the whole
            // purchase, so he never pays for part of it.
            if (!RegrasItens::cabe(ch["inventory"], item, qtd) ||
                RegrasItens::por(ch["inventory"], item, qtd) < qtd)
                return SEM_ESPACO;
            if (!pet.nulo()) {
                // The day's count is written in the same change as the pet, so a purchase that
                // fails uses up nothing. On a new day it starts from 0 and becomes 1.
                const std::string hoje = rg::dia(JS::agora());
                const Valor antes = ch["petCompras"];
                ch.por(
                    "petCompras",
                    dic({{"dia", hoje}, {"n", (antes["dia"].vista() == hoje ? antes["n"].real() : 0) + 1}}));
            }
            // The coins live in the database, not in the record, so they are taken here, inside
            // the change: if the write fails, the refusal undoes the item too.
            return s_.banco.executar("UPDATE guilda_contrib SET moedas = moedas - ? WHERE persId = ?",
                                     {custo, id})
                       ? ""
                       : NAO_GRAVOU;
        },
        {.motivo = "guilda"});
    if (r.tem("erro")) return recusa(r["erro"].vista());
    s_.banco.registrar(
        cx, "guilda:loja",
        frase("%s comprou %d× %s por %s %s", cx->pers->nome, Valor(qtd), item, Valor(custo), moedas()));
    return feito({{"item", item}, {"qtd", qtd}, {"moedas", moedas_de(id)}});
}

Valor GuildaEvoServidor::ranking(const Conexao::Ref&, const Valor&) {
    const std::string temporada = rg::temporada(JS::agora());
    const Valor todas = lista();
    // A guild whose stored season is not the present one counts as 0 until it next earns
    // something. The order uses this season's renome, the alias, not the lifetime column of that
    // name; equal guilds are ranked by level.
    for (const Valor& g : s_.banco.linhas(
             "SELECT nome, tag, nivel, CASE WHEN temporada = ? THEN renomeTemp ELSE 0 END AS renome, "
             "(SELECT COUNT(*) FROM guilda_membros m WHERE m.guildaId = g.id) AS membros "
             "FROM guildas g ORDER BY renome DESC, nivel DESC LIMIT ?",
             {temporada, RANKING})) {
        g.por("renome", std::floor(g["renome"].real())), g.por("cor", rg::cor(g["nivel"].real(1)));
        todas.juntar(g);
    }
    return dic({{"temporada", temporada}, {"guildas", todas}});
}
