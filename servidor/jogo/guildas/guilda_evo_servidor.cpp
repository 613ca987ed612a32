/*
 * Turns what members contribute into guild levels, renown and funds, and turns the guild's growth
 * into bonuses on their records. Points arrive through evento or from the requests, contribuir
 * credits the member, and render credits the guild in the same transaction. Once that is saved,
 * subiu announces new levels and has the bonuses renewed. The state lives in the guildas and
 * guilda_contrib rows, which are read afresh for each step, so a change must be stored before
 * bonuses or window are worked out. The rest builds the window's contents and replaces a leader
 * who stays away.
 */
#include "servidor/jogo/guildas/guilda_evo_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/guildas/regras_guilda.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace rg = regras_guilda;

namespace {

constexpr double LONGE = 4102444800000;  // 2100: as good as for ever

// This mark separates the guild's bonuses from the others on a record, so that aplicar replaces
// its own and leaves the rest alone.
bool da_guilda(const Valor& buff) { return JS::v(buff["guilda"]); }

// One bonus as a member's record holds it. `de` names its source, `o_que` says what it does.
Valor entrada(const std::string& nome, const std::string& de, const Valor& o_que, double v, double ate) {
    // The guilda flag is what da_guilda looks for later; without it the entry would never be
    // removed. Entries start out hidden, and bonus uncovers the banner's.
    return dic({{"nome", nome},
                {"comida", "g_" + de},
                {"talentBuff", "guilda_" + de},
                {"bonus", o_que["bonus"]},
                {"stats", o_que["stats"]},
                {"soma", o_que["soma"]},
                {"value", v},
                {"until", ate},
                {"guilda", true},
                {"oculto", true}});
}

// Goes by the end time alone, so a banner stops counting the moment it runs out, even while the
// row still holds it.
bool erguido(const Valor& guilda) { return guilda["estandarte"]["ate"].real() > JS::agora(); }
double renome_do_mes(const Valor& g) {
    // renomeTemp belongs to the season stored with it. In a later season it reads as 0, and render
    // writes the new season when points next come in.
    return g["temporada"].vista() == rg::temporada(JS::agora()) ? g["renomeTemp"].real() : 0;
}

}  // namespace

Valor GuildaEvoServidor::ler(int64_t guilda) {
    // An unknown guild gives null, which callers must expect. For others the three text columns
    // are parsed, talentos is a dictionary even when empty or unreadable, and the level is at
    // least filled in as 1.
    const Valor g = s_.banco.linha("SELECT * FROM guildas WHERE id = ?", {guilda});
    if (g.nulo()) return {};
    for (const char* chave : {"talentos", "estandarte", "pedidos"})
        g.por(chave, json_ou_nulo(g[chave].vista()));
    if (!g["talentos"].eh_dic()) g.por("talentos", dic());
    g.por("nivel", JS::ou(g["nivel"], Valor(1)));
    return g;
}

int GuildaEvoServidor::vagas(int64_t guilda) { return static_cast<int>(rg::vagas(ler(guilda))); }
int GuildaEvoServidor::bau_espacos(int64_t guilda) { return static_cast<int>(rg::bau_espacos(ler(guilda))); }
// For a guild that doesn't exist the level falls back to 1, so a colour is still looked up.
std::string GuildaEvoServidor::cor(int64_t guilda) { return rg::cor(ler(guilda)["nivel"].real(1)); }

// --- contributions ---

Valor GuildaEvoServidor::contribuicao(int64_t id, int64_t guilda) {
    // Gives a member's row as it stands today in this guild, creating it if needed. Being a read
    // that may write, it must be given the guild he is really in: another number would wipe his
    // total.
    const double agora = JS::agora();
    const std::string hoje = rg::dia(agora);
    const int64_t semana = rg::semana(agora);
    const auto linha = [&] { return s_.banco.linha("SELECT * FROM guilda_contrib WHERE persId = ?", {id}); };
    Valor c = linha();
    if (c.nulo()) {
        s_.banco.executar("INSERT INTO guilda_contrib (persId, guildaId, semanaId, dia) VALUES (?, ?, ?, ?)",
                          {id, guilda, semana, hoje});
        // Read again after the insert, so that the columns not named there come with the values
        // the database gave them.
        c = linha();
    }
    if (c["guildaId"].inteiro() != guilda) {  // his coins stay his own
        // Total and week restart with the new guild, and this is saved at once. hoje is kept as
        // well, so changing guild brings no fresh daily allowance.
        s_.banco.executar("UPDATE guilda_contrib SET guildaId = ?, total = 0, semana = 0 WHERE persId = ?",
                          {guilda, id});
        c.por("guildaId", guilda), c.por("total", 0.0), c.por("semana", 0.0);
    }
    // A past day or week is zeroed just in this copy. The row keeps the old figures until
    // contribuir writes it, so code that reads the table directly has to compare dia and semanaId
    // itself.
    if (c["dia"].vista() != hoje) c.por("dia", hoje), c.por("hoje", 0.0);
    if (c["semanaId"].inteiro(-1) != semana) c.por("semanaId", semana), c.por("semana", 0.0);
    return c;
}

double GuildaEvoServidor::hoje_da_conta(int64_t id) {
    // Adds up the automatic points of the whole account, since its characters share one limit: 250
    // on one and 100 on another leave 50 of 400. The filter on dia drops rows that still hold an
    // earlier day's sum.
    return s_.banco
        .valor(
            "SELECT SUM(c.hoje) FROM personagens p JOIN guilda_contrib c ON c.persId = p.id "
            "WHERE p.contaId = (SELECT contaId FROM personagens WHERE id = ?) AND c.dia = ?",
            {id, rg::dia(JS::agora())})
        .real();
}

void GuildaEvoServidor::evento(int64_t id, const Valor& d) {
    // With no connection the cheap test below can't be made, and the event goes on to contribuir,
    // which looks the membership up itself.
    const Conexao::Ref cx = id ? s_.presentes.do_personagem(id) : nullptr;
    // Whoever belongs to a guild bears its name: all others cost nothing here.
    if (cx && cx->estado<Presenca>().guilda.empty()) return;
    if (const double pontos = id ? rg::pontos_do_evento(d) : 0; pontos > 0)
        contribuir(id, pontos, Como::SOZINHO);
}

double GuildaEvoServidor::contribuir(int64_t id, double pontos, Como como, double fundos) {
    const int64_t guilda = s_.guildas->membro_de(id)["guildaId"].inteiro();
    // Written as a negation so that NaN is turned away together with zero and negative points.
    if (!guilda || !(pontos > 0)) return 0;
    const Valor c = contribuicao(id, guilda);
    const bool sozinho = como == Como::SOZINHO;
    // Only points earned by playing are limited. With 400 a day and 380 used, a gain of 50 is cut
    // to 20; once the limit is reached it becomes 0 and the next check stops it.
    if (sozinho)
        pontos = std::min(
            pontos, std::max(0.0, JS::ou(rg::tabela()["contrib"]["limiteDia"], 400.0) - hoje_da_conta(id)));
    if (!(pontos > 0)) return 0;
    // The member's row and the guild's are saved together or not at all. The coins grow by one a
    // point; hoje grows only for automatic points, so gifts by hand don't use up the limit.
    const bool ok = s_.banco.transacao([&] {
        return s_.banco.executar(
                   "UPDATE guilda_contrib SET total = ?, semana = ?, semanaId = ?, hoje = ?, dia = ?, "
                   "moedas = ? WHERE persId = ?",
                   {c["total"].real() + pontos, c["semana"].real() + pontos, c["semanaId"],
                    c["hoje"].real() + (sozinho ? pontos : 0), c["dia"], c["moedas"].real() + pontos, id}) &&
               render(ler(guilda), pontos, fundos);
    });
    // The points really credited, after the limit, or 0 if nothing was saved. The gift and the
    // delivery compare this with what they asked for.
    return ok ? pontos : 0;
}

bool GuildaEvoServidor::render(const Valor& g, double pontos, double fundos) {
    // g must be freshly read, because level, xp and renown are written back as full values worked
    // out from it. Only the funds are added within the SQL.
    const double max = rg::nivel_max(), antes = g["nivel"].real(1);
    // One gain can bring several levels, each paid at the price of the level being left. If levels
    // 1 and 2 cost 100 and 200, a guild at level 1 with 80 xp that gains 250 ends at level 3 with
    // 30.
    double nivel = antes, xp = g["xp"].real() + pontos, renome = 0;
    while (nivel < max && xp >= rg::xp_para(nivel)) xp -= rg::xp_para(nivel++);
    // At the highest level points become renown. A guild already there turns them all over and
    // keeps its xp; one that has just arrived turns over what was left, say 30, and its xp goes to
    // 0.
    if (nivel >= max) renome = antes >= max ? pontos : xp, xp = antes >= max ? g["xp"].real() : 0;
    const Valor &id = g["id"], temporada = rg::temporada(JS::agora());
    if (!s_.banco.executar(
            "UPDATE guildas SET nivel = ?, xp = ?, renome = ?, renomeTemp = ?, temporada = ?, "
            "fundos = fundos + ? WHERE id = ?",
            {nivel, xp, g["renome"].real() + renome, renome_do_mes(g) + renome, temporada, fundos, id}))
        return false;
    if (nivel > antes) {
        // subiu takes the new level from g, so it is set before g is captured. The announcement
        // waits for the save, so a level that was rolled back is not proclaimed.
        g.por("nivel", nivel);
        s_.banco.depois_de_gravar([this, g, niveis = nivel - antes] { subiu(g, niveis); });
    }
    return true;
}

void GuildaEvoServidor::subiu(const Valor& g, double niveis) {
    s_.banco.registrar("guilda:nivel", {}, {},
                       frase("%s [%s] subiu para o nível %d", g["nome"], g["tag"], g["nivel"]));
    // Counts the places for all the levels won at once: 3 levels at 2 places are 6.
    const double lugares = JS::ou(rg::tabela()["niveis"]["vagasPorNivel"], 2.0) * niveis;
    const std::string texto =
        frase("★ A guilda %s subiu para o nível %d! +%s %{vaga|vagas} e +%d %{ponto|pontos} de talento.",
              g["nome"], g["nivel"], Valor(lugares), Valor(niveis));
    for (const int64_t id : s_.guildas->membros(g["id"].inteiro())) s_.social->dizer(id, texto);
    // The record of who won the level is being changed: what is written into it now would be lost.
    s_.mex->depois([this, id = g["id"].inteiro()] { aplicar_todos(id); });
}

// --- bonuses ---

Valor GuildaEvoServidor::bonus(int64_t guilda) {
    // Built anew from the stored row: talents, then banner, then mastery. With no guild the list
    // is empty, and aplicar uses that to strip the bonuses from someone who left.
    const Valor g = ler(guilda), r = lista();
    if (g.nulo()) return r;
    for (const Valor& t : rg::tabela()["talentos"].elementos()) {
        const double grau = rg::grau(g, t);
        // Talents marked guilda are not put on members' records, and those still without a grade
        // give nothing.
        if (JS::v(t["guilda"]) || !(grau > 0)) continue;
        // Keeps four decimals, which removes the noise of floating point: 0.1 at grade 3 is
        // 0.30000000000000004 and becomes 0.3.
        const double v = JS::round(t["v"].real() * grau * 1e4) / 1e4;
        r.juntar(entrada(frase("Guilda: %s %d", t["nome"], Valor(grau)), t["id"].texto(), t, v, LONGE));
    }
    // A lapsed banner, or one whose id the table no longer has, gives null and adds nothing.
    const Valor e = erguido(g) ? rg::estandarte(g["estandarte"]["id"].vista()) : Valor();
    if (!e.nulo()) {
        // Unlike the talents, which run until LONGE, this entry carries the banner's own end, so
        // it expires on the record too.
        const Valor b = entrada(e["nome"].texto(), "est_" + e["id"].texto(), e, e["v"].real(),
                                g["estandarte"]["ate"].real());
        b.por("oculto", false), b.por("icon", e["icone"]);
        r.juntar(b);
    }
    // Mastery comes from the lifetime renown, not the season's, and gives the same value to xp,
    // drop and coleta.
    if (const double v = rg::maestria(g["renome"].real()); v > 0)
        for (const char* tipo : {"xp", "drop", "coleta"})
            r.juntar(entrada("Maestria da guilda", "maestria_" + std::string(tipo), dic({{"bonus", tipo}}), v,
                             LONGE));
    return r;
}

void GuildaEvoServidor::aplicar(int64_t id, bool sempre) {
    const Conexao::Ref cx = s_.presentes.do_personagem(id);
    // Needs a connected character with a loaded record; for others nothing is done here.
    if (!cx || !cx->ch.eh_dic()) return;
    const Valor novos = bonus(s_.guildas->membro_de(id)["guildaId"].inteiro()), tinha = lista();
    // Gathers the guild bonuses he already has, in their order. As bonus always builds in the same
    // order, an unchanged set compares equal and the record isn't rewritten.
    for (const Valor& b : cx->ch["buffsServidor"].elementos())
        if (da_guilda(b)) tinha.juntar(b);
    if (tinha != novos) {
        // The record gets a clone, so later changes to it can't reach novos, which is still to be
        // sent below.
        const Valor r = s_.mex->mexer(
            id, [&](const Valor& ch) { RegrasCombate::trocar_buffs(ch, da_guilda, novos.clonar()); },
            {.motivo = "guilda", .sem_aviso = true});
        if (r.tem("erro")) return;
    } else if (!sempre) {
        // Nothing new: he is told again only if the caller insists with sempre.
        return;
    }
    s_.rede.avisar(cx, "guilda:bonus", dic({{"bonus", novos}}));
}

void GuildaEvoServidor::aplicar_todos(int64_t guilda) {
    // The members come first and the window's notice last. Places and chest space are on the list
    // because they too are worked out from the guild's row.
    for (const int64_t id : s_.guildas->membros(guilda)) s_.guildas->atualizar_tag(id);
    s_.guildas->avisar_guilda(guilda, {"membrosMax", "bau", "bauFaz", "evo"});
}

// --- what the window shows ---

Valor GuildaEvoServidor::info(int64_t guilda, int64_t id) {
    const Valor g = ler(guilda);
    if (g.nulo()) return {};
    const double agora = JS::agora(), nivel = g["nivel"].real(1),
                 livres = rg::pontos(g) - rg::pontos_usados(g);
    const std::string hoje = rg::dia(agora);
    const int64_t semana = rg::semana(agora);
    // Has to come before the query below: proprio may create his row or reset it for this guild,
    // and the list should show it so. With id 0 there is no one to describe and eu stays null.
    const Valor meu = id ? proprio(guilda, id) : Valor(), todos = lista();
    // Members who have no contribution row yet are missing from this list. The others' figures for
    // a past week or day are sent as 0, since the rows may still hold them.
    for (const Valor& c :
         s_.banco.linhas("SELECT c.* FROM guilda_contrib c JOIN guilda_membros m ON m.persId = c.persId "
                         "WHERE m.guildaId = ?",
                         {guilda}))
        todos.juntar(
            dic({{"persId", c["persId"]},
                 {"total", std::floor(c["total"].real())},
                 {"semana", c["semanaId"].inteiro(-1) == semana ? std::floor(c["semana"].real()) : 0.0},
                 {"hoje", c["dia"].vista() == hoje ? std::floor(c["hoje"].real()) : 0.0}}));
    // xpProx is 0 at the highest level, where there is no next one, and a lapsed banner goes out
    // as null. Asking for pedidos may draw and store the week's orders, so opening the window can
    // write to the guild's row.
    return dic({{"nivel", nivel},
                {"max", rg::nivel_max()},
                {"xp", std::floor(g["xp"].real())},
                {"xpProx", nivel >= rg::nivel_max() ? 0 : rg::xp_para(nivel)},
                {"fundos", std::floor(g["fundos"].real())},
                {"renome", std::floor(g["renome"].real())},
                {"renomeTemp", std::floor(renome_do_mes(g))},
                {"temporada", rg::temporada(agora)},
                {"maestria", rg::maestria(g["renome"].real())},
                {"cor", rg::cor(nivel)},
                {"vagas", rg::vagas(g)},
                {"bauEspacos", rg::bau_espacos(g)},
                {"talentos", g["talentos"]},
                {"pontos", rg::pontos(g)},
                {"pontosLivres", livres},
                {"estandarte", erguido(g) ? g["estandarte"] : Valor()},
                {"pedidos", pedidos(g)},
                {"contrib", todos},
                {"limiteDia", JS::ou(rg::tabela()["contrib"]["limiteDia"], 400.0)},
                {"eu", meu}});
}

Valor GuildaEvoServidor::proprio(int64_t guilda, int64_t id) {
    const Valor c = contribuicao(id, guilda);
    const Conexao::Ref cx = s_.presentes.do_personagem(id);
    // The pets bought today are read from the live record, so for someone offline the count is 0.
    const Valor compras = cx ? cx->ch["petCompras"] : Valor();
    const bool hoje = compras["dia"].vista() == rg::dia(JS::agora());
    // hoje is the sum of the account and not of this character, to match the limit that contribuir
    // applies.
    return dic({{"total", std::floor(c["total"].real())},
                {"semana", std::floor(c["semana"].real())},
                {"hoje", std::floor(hoje_da_conta(id))},
                {"moedas", std::floor(c["moedas"].real())},
                {"nivelContrib", rg::nivel_contribuicao(c["total"].real())},
                {"petsHoje", hoje ? compras["n"] : Valor(0)}});
}

// --- a leader who no longer comes ---

bool GuildaEvoServidor::lider_inativo(int64_t guilda) {
    const Valor g = s_.banco.linha(
        "SELECT g.nome, g.liderId, p.nome AS lider, p.apagado, c.ultimoLogin FROM guildas g "
        "JOIN personagens p ON p.id = g.liderId JOIN contas c ON c.id = p.contaId WHERE g.id = ?",
        {guilda});
    const int64_t lider = g["liderId"].inteiro();
    const double dias = JS::ou(rg::tabela()["contrib"]["liderInativoDias"], 14.0),
                 desde = JS::agora() - dias * DIA_MS;
    // Whoever logged in within the limit, 14 days by default, or is connected now counts as
    // present. The second test covers someone who has stayed online since an old login.
    const auto vem = [&](int64_t id, const Valor& visto) {
        return visto.real() > desde || s_.presentes.do_personagem(id);
    };
    const bool apagado = JS::v(g["apagado"]);
    // A deleted leader is replaced no matter how recent the last login of the account, which may
    // live on with other characters.
    if (g.nulo() || (!apagado && vem(lider, g["ultimoLogin"]))) return false;
    // By rank, then by what they gave.
    const std::vector<Valor> outros = s_.banco.linhas(
        "SELECT m.persId, p.nome, a.ultimoLogin FROM guilda_membros m JOIN personagens p ON p.id = m.persId "
        "JOIN contas a ON a.id = p.contaId LEFT JOIN guilda_contrib c ON c.persId = m.persId "
        "WHERE m.guildaId = ? AND m.persId <> ? AND p.apagado = 0 "
        "ORDER BY CASE m.cargo WHEN 'oficial' THEN 0 WHEN 'veterano' THEN 1 ELSE 2 END, "
        "COALESCE(c.total, 0) DESC",
        {guilda, lider});
    // The first in that order who still comes: an officer away for 20 days is passed over for a
    // veteran seen yesterday.
    auto novo = std::ranges::find_if(
        outros, [&](const Valor& m) { return vem(m["persId"].inteiro(), m["ultimoLogin"]); });
    if (novo == outros.end() && apagado) novo = outros.begin();  // somebody has to
    // If the leader merely stays away and nobody else comes either, the guild remains as it is.
    if (novo == outros.end()) return false;
    const Valor &id = (*novo)["persId"], &nome = (*novo)["nome"];
    // Leadership is kept twice, as the member's cargo and as the guild's liderId, so both change
    // in one transaction. A deleted leader loses the membership; one who is only away becomes an
    // officer.
    const bool ok = s_.banco.transacao([&] {
        return s_.banco.executar(apagado ? "DELETE FROM guilda_membros WHERE persId = ?"
                                         : "UPDATE guilda_membros SET cargo = 'oficial' WHERE persId = ?",
                                 {lider}) &&
               s_.banco.executar("UPDATE guilda_membros SET cargo = 'lider' WHERE persId = ?", {id}) &&
               s_.banco.executar("UPDATE guildas SET liderId = ? WHERE id = ?", {id, guilda});
    });
    if (!ok) return false;
    const std::string fora = apagado ? frase("%s deixou o jogo", g["lider"])
                                     : frase("%s ficou %s dias fora", g["lider"], Valor(dias));
    s_.banco.registrar("guilda:lider-auto", {}, {}, frase("%s: %s; agora é %d", g["nome"], fora, id));
    constexpr const char* ASSUNTO = "Liderança da guilda";
    s_.correio->noticia(id.inteiro(), ASSUNTO,
                        frase("%s: a liderança da guilda %s passou para você.", fora, g["nome"]),
                        "Mestre da Guilda");
    s_.correio->noticia(
        lider, ASSUNTO,
        frase("Você ficou %s dias fora: a liderança da guilda %s passou para %s. Você agora é oficial.",
              Valor(dias), g["nome"], nome),
        "Mestre da Guilda");
    return true;
}
