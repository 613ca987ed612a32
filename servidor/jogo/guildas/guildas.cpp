/*
 * Answers what players ask about guilds: founding, inviting, leaving, ranks, leave to use the
 * chest, and ending. A request reads the caller's row afresh through membro_de, refuses with a
 * sentence when a rule fails, writes, logs, and then tells the players who are online. Founding,
 * rank changes and ending take several writes, so each runs in one transaction. What is alike for
 * all members comes from comum; info adds what one member may do. Who leads is written twice, in
 * guildas.liderId and in the member's cargo, and the two must change together. Comings and goings
 * gather in movidas_ until the next tick.
 */
#include "servidor/jogo/guildas/guildas.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/contas/nomes_reservados.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/guildas/guilda_evo_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

// posto takes its numbers from this order, so moving a name changes who may expel whom.
constexpr const char* CARGOS[] = {"membro", "veterano", "oficial", "lider"};  // the lowest first
constexpr const char *FORA = "Você não está numa guilda.", *JA = "Você já está numa guilda.",
                     *NAO_E_COLEGA = "Essa pessoa não está na sua guilda.",
                     *LIDER_FICA =
                         "O líder só sai da guilda depois de passar a liderança para outro membro. Para "
                         "acabar com a guilda, use \"Desfazer a guilda\".";
constexpr size_t NOME_LIDO = 60, TAG_LIDA = 20;  // characters; longer ones are refused by the limits

Valor regras() { return dados().obter("servidor")["social"]["guilda"]; }

// From 1 for membro to 4 for lider. A text that is no rank gives 0, which mudar_cargo uses to
// refuse it.
int posto(std::string_view cargo) {
    const auto* it = std::ranges::find(CARGOS, cargo);
    return it == std::end(CARGOS) ? 0 : static_cast<int>(it - CARGOS) + 1;
}

// Goes by the guild's row, not by cargo. It needs a row from membro_de, which carries liderId;
// callers rule out a null row first.
bool lidera(const Valor& membro) { return membro["liderId"] == membro["persId"]; }

struct Limites {
    double min = 0, max = 0;
    std::string padrao;
    // Both bounds are allowed values, and an empty pattern accepts every text of the right length.
    bool serve(const std::string& t) const {
        const auto n = static_cast<double>(texto::tamanho(t));
        return n >= min && n <= max && (padrao.empty() || texto::casa(t, padrao));
    }
};

}  // namespace

// --- who is who ---

Valor Guildas::membro_de(int64_t id) {
    // The inner join means that a member row without its guild's row counts as no membership at
    // all.
    return s_.banco.linha(
        "SELECT m.persId, m.guildaId, m.cargo, m.desde, m.bauRetirar, g.nome, g.tag, g.liderId "
        "FROM guilda_membros m JOIN guildas g ON g.id = m.guildaId WHERE m.persId = ?",
        {id});
}

Valor Guildas::guilda_de(int64_t id) {
    const Valor m = membro_de(id);
    if (m.nulo()) return {};
    return dic({{"id", m["guildaId"]},
                {"nome", m["nome"]},
                {"tag", m["tag"]},
                {"cargo", m["cargo"]},
                {"guildaId", m["guildaId"]},
                {"liderId", m["liderId"]}});
}

std::vector<int64_t> Guildas::membros(int64_t guilda) {
    std::vector<int64_t> r;
    for (const Valor& l : s_.banco.linhas("SELECT persId FROM guilda_membros WHERE guildaId = ?", {guilda}))
        r.push_back(l["persId"].inteiro());
    return r;
}

// The data lists the ranks for each action by name, so a higher rank does not inherit what a lower
// one may do: it must stand in the list itself.
bool Guildas::pode(const std::string& cargo, const std::string& acao) {
    return std::ranges::count(regras()["permissoes"][acao].elementos(), Valor(cargo)) > 0;
}

// Two ways lead here: the rank is listed for "retirar", or the leader gave this member leave. The
// second counts only while bauRetirarEscolhido is on, and it is on when the data says nothing.
bool Guildas::pode_retirar(const Valor& membro) {
    const Valor escolhidos = regras()["bauRetirarEscolhido"];
    return pode(membro["cargo"].texto(), "retirar") ||
           (JS::v(membro["bauRetirar"]) && escolhidos.logico(true));
}

// Not an exact match on purpose: should the places shrink below the number of members, nobody is
// put out, but nobody else gets in.
bool Guildas::cheia(int64_t guilda) {
    return static_cast<int>(membros(guilda).size()) >= s_.evo->vagas(guilda);
}

// Reads persId from the request; one that is no number becomes 0. A stranger, somebody without a
// guild and the caller himself all give null, so nobody can expel himself or change his own rank
// through the methods that use this.
Valor Guildas::colega(const Valor& eu, const Valor& m) {
    const Valor ele = membro_de(SocialServidor::inteiro(m["persId"]).value_or(0));
    return !ele.nulo() && ele["guildaId"] == eu["guildaId"] && ele["persId"] != eu["persId"] ? ele : Valor();
}

// --- what members see ---

Valor Guildas::lista_de_membros(int64_t guilda) {
    const Valor todos = lista();
    for (const Valor& l : s_.banco.linhas(
             "SELECT m.persId, p.nome, p.classe, p.nivel, m.cargo, m.bauRetirar FROM guilda_membros m "
             "JOIN personagens p ON p.id = m.persId WHERE m.guildaId = ? "
             "ORDER BY CASE m.cargo WHEN 'lider' THEN 0 WHEN 'oficial' THEN 1 WHEN 'veterano' THEN 2 "
             "ELSE 3 END, p.nome",
             {guilda})) {
        // For somebody online the level comes from his connection, not from the saved row.
        const Conexao::Ref cx = s_.presentes.do_personagem(l["persId"].inteiro());
        if (cx) l.por("nivel", SocialServidor::nivel_de(cx));
        // The column holds only the leader's personal leave. It is replaced by the full answer,
        // rank included, so pode_retirar has to read it before it is overwritten.
        l.por("online", cx != nullptr), l.por("bauRetirar", pode_retirar(l));
        todos.juntar(l);
    }
    return todos;
}

// With no parts named, everything goes in. Each part is a function, so what was not asked for
// costs no query. The names must match the texts below exactly: an unknown one is left out without
// a word. The fields id, nome, tag and liderId go out every time.
Valor Guildas::comum(int64_t guilda, Partes partes) {
    const Valor g = s_.banco.linha("SELECT id, nome, tag, liderId FROM guildas WHERE id = ?", {guilda});
    const auto parte = [&](std::string_view nome, auto f) {
        if (partes.size() == 0 || std::ranges::count(partes, nome)) g.por(nome, f());
    };
    using enum BauDaGuilda::Qual;
    // A copy, so that nothing done to the answer can reach the shared data table.
    parte("cargos", [] { return regras()["cargos"].eh_dic() ? regras()["cargos"].clonar() : dic(); });
    parte("membros", [&] { return lista_de_membros(guilda); });
    parte("membrosMax", [&] { return s_.evo->vagas(guilda); });
    parte("bau", [&] { return bau.ler(guilda, CIDADE); });
    parte("bauFaz", [&] { return bau.ler(guilda, FAZENDA); });
    parte("bauLog", [&] { return bau.registro(guilda, CIDADE); });
    parte("bauFazLog", [&] { return bau.registro(guilda, FAZENDA); });
    parte("evo", [&] { return s_.evo->info(guilda); });
    return g;
}

Valor Guildas::info(int64_t id) {
    Valor eu = membro_de(id);
    if (eu.nulo()) return {};
    const int64_t guilda = eu["guildaId"].inteiro();
    // The question itself may pass the lead on. The row read before would then show an old rank
    // and old rights, so it is read again.
    if (s_.evo->lider_inativo(guilda)) eu = membro_de(id);
    const Valor r = comum(guilda), permissoes = dic();
    const std::string cargo = eu["cargo"].texto();
    for (const std::string& acao : regras()["permissoes"].chaves()) permissoes.por(acao, pode(cargo, acao));
    // Must come after the loop: it replaces the answer by rank alone with the one that also knows
    // the leader's personal leave.
    permissoes.por("retirar", pode_retirar(eu));
    r.por("meuCargo", cargo), r.por("permissoes", permissoes);
    // Needs the "evo" part, which is there because comum was called without naming parts. His own
    // share is added here and not in comum, which is the same for all.
    r["evo"].por("eu", s_.evo->proprio(guilda, id));
    return r;
}

// Sends the whole window with his own rights, which avisar_guilda leaves out when it sends parts.
// Who is offline gets nothing.
void Guildas::avisar_membro(int64_t id) {
    if (const Conexao::Ref cx = s_.presentes.do_personagem(id))
        s_.rede.avisar(cx, "guilda", dic({{"guilda", info(id)}}));
}

// A large guild hears much: what is alike for all is gathered and written once.
void Guildas::avisar_guilda(int64_t guilda, Partes partes) {
    std::vector<Conexao::Ref> aqui;
    for (const int64_t id : membros(guilda))
        if (const Conexao::Ref cx = s_.presentes.do_personagem(id)) aqui.push_back(cx);
    // With nobody online, neither the leader is checked nor the parts gathered.
    if (aqui.empty()) return;
    if (!s_.evo->lider_inativo(guilda))
        return s_.rede.avisar(aqui, "guilda", dic({{"guilda", comum(guilda, partes)}}));
    // The lead has just passed on, so rights have changed too: everybody gets his own full window
    // instead of the parts that were asked for.
    for (const Conexao::Ref& cx : aqui) avisar_membro(cx->pers_id());
}

bool Guildas::nome_sobre(const Conexao::Ref& cx) {
    const Valor g = membro_de(cx->pers_id());
    auto& p = cx->estado<Presenca>();
    const auto sobre = [&p] { return std::tie(p.guilda, p.guilda_nome, p.guilda_cor); };
    // The type is spelled out because sobre gives references. These strings are copies of the old
    // values; with auto, both sides of the comparison below would be the same strings and no
    // change would ever show.
    const std::tuple<std::string, std::string, std::string> antes = sobre();
    p.guilda = g["tag"].texto(), p.guilda_nome = g["nome"].texto();
    p.guilda_cor = g.nulo() ? "" : s_.evo->cor(g["guildaId"].inteiro());
    return sobre() != antes;
}

// Reads the membership anew, so call it after the rows have changed. Around him it is announced
// only if the name, tag or colour differs; the bonuses are applied either way. Who is offline gets
// both in entrou.
void Guildas::atualizar_tag(int64_t id) {
    const Conexao::Ref cx = s_.presentes.do_personagem(id);
    if (!cx) return;
    if (nome_sobre(cx)) s_.mundo->anunciar(cx);
    s_.evo->aplicar(id);
}

// Unlike atualizar_tag, this announces and applies without asking whether anything changed, since
// a game that has just arrived has heard nothing yet.
void Guildas::entrou(const Conexao::Ref& cx) {
    nome_sobre(cx);
    s_.mundo->anunciar(cx);
    s_.evo->aplicar(cx->pers_id(), true);
    moveu(cx->pers_id());
}

void Guildas::moveu(int64_t id) {
    if (const Valor g = membro_de(id); !g.nulo()) movidas_.insert(g["guildaId"].inteiro());
}

// All of a large guild may come within a moment: their games are told once.
void Guildas::tick() {
    // The set is emptied before anybody is told, so a move noted meanwhile waits for the next tick
    // and does not disturb this loop.
    for (const int64_t guilda : std::exchange(movidas_, {})) avisar_guilda(guilda, {"membros"});
}

// --- coming and going ---

Valor Guildas::pedir_info(const Conexao::Ref& cx, const Valor&) {
    return dic({{"guilda", info(cx->pers_id())}});
}

Valor Guildas::criar(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    if (!membro_de(eu).nulo()) return recusa(JA);
    const Valor R = regras();
    // Where the data gives no bounds, a name has 3 to 20 characters and a tag 2 to 5.
    const Limites nomes{JS::ou(R["nomeMin"], 3.0), JS::ou(R["nomeMax"], 20.0), R["nomeRegex"].texto()},
        tags{JS::ou(R["tagMin"], 2.0), JS::ou(R["tagMax"], 5.0), R["tagRegex"].texto()};
    const std::string nome = s_.social->limpar_texto(m["nome"], NOME_LIDO),
                      tag = s_.social->limpar_texto(m["tag"], TAG_LIDA);
    if (!nomes.serve(nome))
        return recusa(
            frase("Nome da guilda: de %d a %d letras ou números.", Valor(nomes.min), Valor(nomes.max)));
    if (!tags.serve(tag))
        return recusa(
            frase("Tag: de %d a %d letras ou números, sem espaço.", Valor(tags.min), Valor(tags.max)));
    if (!cx->admin() && (nome_reservado(nome) || nome_reservado(tag)))
        return recusa("Esse nome é de quem cuida do jogo.");
    if (quem_se_chama(s_.banco, "guildas", nome)) return recusa("Já existe uma guilda com esse nome.");
    if (!s_.banco.valor("SELECT 1 FROM guildas WHERE tag = ?", {tag}).nulo())
        return recusa("Já existe uma guilda com essa tag.");
    // A negative price in the data counts as 0, so founding can never pay the founder.
    const double custo = std::max(0.0, JS::ou(R["custoBronze"], 0.0));
    const std::string caro = frase("Criar uma guilda custa %s de ouro.", Valor(custo));
    if (RegrasItens::bronze(cx->ch) < custo) return recusa(caro);

    // Carries the reason out of the transaction. It starts as the general one and is replaced
    // where a step knows better.
    std::string nao = NAO_GRAVOU;
    const bool ok = s_.banco.transacao([&] {
        const int64_t id =
            s_.banco.inserir("INSERT INTO guildas (nome, tag, liderId, criado, custo) VALUES (?, ?, ?, ?, ?)",
                             {nome, tag, eu, Banco::agora(), custo});
        // The checks above ran before the transaction, so the insert has the last word on whether
        // name and tag are still free.
        if (!id) return nao = "Nome ou tag de guilda já usados.", false;
        if (!s_.banco.executar(
                "INSERT INTO guilda_membros (persId, guildaId, cargo, desde) VALUES (?, ?, 'lider', ?)",
                {eu, id, Banco::agora()}))
            return false;
        // Payment is the last step. The earlier look at his coins only spares the work; pagar
        // decides here, and an empty text means that it worked. A refusal makes the transaction
        // fail, so no unpaid guild remains.
        const Valor r = s_.mex->mexer(
            eu, [&](const Valor& ch) { return RegrasItens::pagar(ch, custo) ? std::string() : caro; },
            {.motivo = "guilda"});
        if (r.tem("erro")) nao = r["erro"].texto();
        return !r.tem("erro");
    });
    if (!ok) return recusa(nao);
    s_.banco.registrar(cx, "guilda:criar",
                       frase("%s criou %s [%s] por %s de ouro", cx->pers->nome, nome, tag, Valor(custo)));
    atualizar_tag(eu);
    return feito({{"guilda", info(eu)}});
}

Valor Guildas::convidar(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = membro_de(cx->pers_id());
    if (eu.nulo()) return recusa(FORA);
    if (!pode(eu["cargo"].texto(), "convidar")) return recusa("O seu cargo não pode convidar.");
    const Valor alvo = s_.social->alvo_de(m);
    const std::string nome = JS::ou(alvo["nome"], "Esse jogador");
    const Conexao::Ref outro = s_.presentes.do_personagem(alvo["id"].inteiro());
    if (!outro) return recusa(frase("%s não está online.", nome));
    if (!membro_de(outro->pers_id()).nulo()) return recusa(frase("%s já está numa guilda.", nome));
    const int64_t guilda = eu["guildaId"].inteiro();
    if (cheia(guilda))
        return recusa(frase("A guilda está cheia (%d %{vaga|vagas}: sobe com o nível da guilda).",
                            Valor(s_.evo->vagas(guilda))));
    // Nothing is written yet. The invitation carries the guild's number, with which aceitar finds
    // it again.
    return s_.social->convidar(
        "guilda", cx, outro,
        dic({{"guildaId", guilda}, {"guilda", dic({{"nome", eu["nome"]}, {"tag", eu["tag"]}})}}));
}

Valor Guildas::aceitar(const Conexao::Ref& cx, const Valor& convite) {
    const int64_t eu = cx->pers_id(), guilda = convite["guildaId"].inteiro();
    // Time has passed since the invitation: he may have joined another guild, this one may have
    // ended, or its last place may be taken. So all three are tested again.
    if (!membro_de(eu).nulo()) return recusa(JA);
    const Valor g = s_.banco.linha("SELECT nome, tag FROM guildas WHERE id = ?", {guilda});
    if (g.nulo()) return recusa("Essa guilda não existe mais.");
    if (cheia(guilda)) return recusa("A guilda está cheia.");
    if (!s_.banco.executar(
            "INSERT INTO guilda_membros (persId, guildaId, cargo, desde) VALUES (?, ?, 'membro', ?)",
            {eu, guilda, Banco::agora()}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:entrar",
                       frase("%s entrou em %s [%s] (convite de %s)", cx->pers->nome, g["nome"], g["tag"],
                             convite["deNome"]));
    atualizar_tag(eu);
    avisar_guilda(guilda, {"membros"});
    return feito({{"guilda", info(eu)}});
}

// Call it once his row is deleted: the name over his head and the members' list are both read
// anew. The guild's number is passed in because his row can no longer give it. The null guild
// tells his game that he has none.
void Guildas::saiu_da_guilda(int64_t id, int64_t guilda) {
    atualizar_tag(id);
    avisar_guilda(guilda, {"membros"});
    s_.social->avisar(id, "guilda", dic({{"guilda", Valor()}}));
}

Valor Guildas::sair(const Conexao::Ref& cx, const Valor&) {
    const Valor eu = membro_de(cx->pers_id());
    if (eu.nulo()) return recusa(FORA);
    if (lidera(eu)) return recusa(JS::ou(regras()["lider"]["sairAviso"], std::string_view(LIDER_FICA)));
    if (!s_.banco.executar("DELETE FROM guilda_membros WHERE persId = ?", {cx->pers_id()}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:sair", frase("%s saiu de %s", cx->pers->nome, eu["nome"]));
    saiu_da_guilda(cx->pers_id(), eu["guildaId"].inteiro());
    return feito();
}

void Guildas::foi_apagado(int64_t id) {
    const Valor eu = membro_de(id);
    if (eu.nulo()) return;
    const int64_t guilda = eu["guildaId"].inteiro();
    // eu was read before the lead could pass on, so lidera(eu) means that he led until now, here
    // and at the end of the method. If somebody takes over, only his own row goes; otherwise the
    // guild ends with him.
    if (lidera(eu) && !s_.evo->lider_inativo(guilda)) return void(acabar(eu));  // nobody else is left
    s_.banco.executar("DELETE FROM guilda_membros WHERE persId = ?", {id});
    saiu_da_guilda(id, guilda);
    if (lidera(eu))
        avisar_membro(s_.banco.valor("SELECT liderId FROM guildas WHERE id = ?", {guilda}).inteiro());
}

// --- ranks ---

Valor Guildas::expulsar(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = membro_de(cx->pers_id());
    if (!pode(eu["cargo"].texto(), "expulsar")) return recusa("O seu cargo não pode expulsar.");
    const Valor ele = colega(eu, m);
    if (ele.nulo()) return recusa(NAO_E_COLEGA);
    // Equal ranks are refused too: an oficial (3) may expel a veterano (2) but not another
    // oficial. The leader is tested apart, since the guild's row names him whatever his cargo
    // says.
    if (lidera(ele) || posto(ele["cargo"].vista()) >= posto(eu["cargo"].vista()))
        return recusa("Você só expulsa quem tem cargo menor que o seu.");
    const int64_t quem = ele["persId"].inteiro();
    if (!s_.banco.executar("DELETE FROM guilda_membros WHERE persId = ?", {quem})) return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:expulsar",
                       frase("%s tirou %d de %s", cx->pers->nome, ele["persId"], eu["nome"]));
    saiu_da_guilda(quem, eu["guildaId"].inteiro());
    s_.correio->noticia(quem, "Guilda", frase("Você foi tirado da guilda %s.", eu["nome"]));
    return feito();
}

Valor Guildas::mudar_cargo(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = membro_de(cx->pers_id());
    const std::string cargo = m["cargo"].texto();
    constexpr const char* SO_LIDER = "Só o líder muda cargos.";
    if (!pode(eu["cargo"].texto(), "cargos")) return recusa(SO_LIDER);
    const Valor ele = colega(eu, m);
    if (ele.nulo()) return recusa(NAO_E_COLEGA);
    if (!posto(cargo)) return recusa("Cargo inválido.");
    // Whatever the table lets other ranks do: the lead is the leader's to give, and nobody takes it from him.
    const bool passa = cargo == "lider";
    if (lidera(ele) || (passa && !lidera(eu))) return recusa(SO_LIDER);
    const int64_t guilda = eu["guildaId"].inteiro();
    const bool ok = s_.banco.transacao([&] {
        // Handing on the lead takes three writes: the old leader becomes oficial, the guild's row
        // names the new one, and the update that every change shares gives him the rank lider. If
        // one fails, all are undone, so liderId and cargo keep agreeing.
        if (passa &&
            !(s_.banco.executar("UPDATE guilda_membros SET cargo = 'oficial' WHERE persId = ?",
                                {eu["persId"]}) &&
              s_.banco.executar("UPDATE guildas SET liderId = ? WHERE id = ?", {ele["persId"], guilda})))
            return false;
        return s_.banco.executar("UPDATE guilda_membros SET cargo = ? WHERE persId = ?",
                                 {cargo, ele["persId"]});
    });
    if (!ok) return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:cargo",
                       frase("%s: %d agora é %s em %s", cx->pers->nome, ele["persId"], cargo, eu["nome"]));
    avisar_guilda(guilda, {"membros"});
    // The list sent to all carries no rights, so whoever's rights changed gets his own window as
    // well: the one with the new rank and, when the lead passed, the old leader.
    avisar_membro(ele["persId"].inteiro());
    if (passa) avisar_membro(cx->pers_id());
    return feito();
}

Valor Guildas::permitir_bau(const Conexao::Ref& cx, const Valor& m) {
    const Valor eu = membro_de(cx->pers_id());
    // Decided by who leads, not by the table of permissions: no rank can be given this right in
    // the data.
    if (eu.nulo() || !lidera(eu)) return recusa("Só o líder escolhe quem retira do baú da guilda.");
    const Valor ele = colega(eu, m);
    if (ele.nulo()) return recusa(NAO_E_COLEGA);
    const bool deixa = JS::v(m["pode"]);
    // The leave is kept in his member row, so it goes when that row is deleted.
    if (!s_.banco.executar("UPDATE guilda_membros SET bauRetirar = ? WHERE persId = ?",
                           {deixa ? 1 : 0, ele["persId"]}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "guilda:bau-permissao",
                       frase("%s: %d %s retirar do baú de %s", cx->pers->nome, ele["persId"],
                             deixa ? "pode" : "não pode", eu["nome"]));
    if (deixa)
        s_.social->dizer(ele["persId"].inteiro(),
                         frase("O líder deixou você retirar do baú da guilda %s.", eu["nome"]));
    avisar_guilda(eu["guildaId"].inteiro(), {"membros"});
    avisar_membro(ele["persId"].inteiro());
    return feito({{"persId", ele["persId"]}, {"pode", deixa}});
}

// --- the end ---

// Everything in one transaction: the farms while the members' rows still stand, the rows, then what lay in
// the chests. Gives how many things the leader got, or the refusal that undoes it all.
Valor Guildas::apagar(const Valor& eu, const BauDaGuilda::Partes& partes, std::vector<int64_t>& receberam) {
    const int64_t guilda = eu["guildaId"].inteiro(), lider = eu["persId"].inteiro();
    const Valor terras = s_.fazendas->desfazer_guilda(guilda, lider);
    if (terras.tem("erro")) return terras;
    for (const char* tabela : {"guilda_bau_log", "guilda_bau_faz_log", "guilda_bau", "guilda_bau_faz",
                               "guilda_membros", "obras_guilda"})
        if (!s_.banco.executar("DELETE FROM " + std::string(tabela) + " WHERE guildaId = ?", {guilda}))
            return recusa(NAO_GRAVOU);
    // Everybody's coins are his own, and what he has done today still counts.
    if (!s_.banco.executar("UPDATE guilda_contrib SET guildaId = 0, total = 0, semana = 0 WHERE guildaId = ?",
                           {guilda}))
        return recusa(NAO_GRAVOU);
    if (!s_.banco.executar("DELETE FROM guildas WHERE id = ?", {guilda})) return recusa(NAO_GRAVOU);

    // Gives back what mexer answers; the field "erro" in it means that this person did not get his
    // things.
    const auto entregar = [&](int64_t quem, const Valor& coisas) {
        return s_.mex->mexer(quem,
                             [&](const Valor& ch) {
                                 for (const Valor& c : coisas.elementos())
                                     RegrasItens::devolver(ch, c["id"].vista(), c["qty"].real(), c["meta"]);
                             },
                             {.motivo = "guilda"});
    };
    const Valor do_lider = lista();
    for (const BauDaGuilda::Parte& p : partes) {
        // The leader's part is not handed out here but gathered, so that his record changes once.
        // Whatever another person could not be given joins it, so nothing is lost. If A has 3
        // entries, B 2 and the leader 1, and B fails, the leader gets 3.
        if (p.de_quem != lider && !entregar(p.de_quem, p.coisas).tem("erro")) {
            receberam.push_back(p.de_quem);
            continue;
        }
        for (const Valor& coisa : p.coisas.elementos()) do_lider.juntar(coisa);
    }
    if (!do_lider.vazio()) {
        const Valor r = entregar(lider, do_lider);
        // Nobody is left to take these things, so the refusal undoes the whole ending and the
        // guild stays.
        if (r.tem("erro")) return r;
        receberam.push_back(lider);
    }
    // Counts entries, not quantities: a stack of 50 is one.
    return feito({{"devolvidos", do_lider.tamanho()}});
}

Valor Guildas::desfazer(const Conexao::Ref& cx, const Valor&) {
    const Valor eu = membro_de(cx->pers_id());
    if (eu.nulo()) return recusa(FORA);
    return lidera(eu) ? acabar(eu) : recusa("Só o líder da guilda pode desfazer a guilda.");
}

Valor Guildas::acabar(const Valor& eu) {
    const int64_t guilda = eu["guildaId"].inteiro(), lider = eu["persId"].inteiro();
    // Members and chests must be read now: apagar deletes the rows that both come from.
    const std::vector<int64_t> todos = membros(guilda);
    const BauDaGuilda::Partes partes = bau.repartir(guilda, lider);
    std::vector<int64_t> receberam;
    Valor r = recusa(NAO_GRAVOU);
    // The comma keeps the answer in r while the transaction learns only whether to go through. If
    // r holds no error and it still fails, the general refusal is given.
    if (!s_.banco.transacao([&] { return r = apagar(eu, partes, receberam), !r.tem("erro"); }))
        return r.tem("erro") ? r : recusa(NAO_GRAVOU);

    size_t coisas = 0;
    for (const BauDaGuilda::Parte& p : partes) coisas += p.coisas.tamanho();
    s_.banco.registrar("guilda:desfazer", s_.pers->conta(lider), {},
                       frase("%s desfez %s [%s] (%d itens devolvidos a %d pessoas)", s_.pers->nome(lider),
                             eu["nome"], eu["tag"], Valor(coisas), Valor(receberam.size())));
    for (const int64_t id : todos) {
        atualizar_tag(id);
        s_.social->avisar(id, "guilda", dic({{"guilda", Valor()}}));
    }
    // A set, so that a member who also got things back hears of it once. The leader is taken out
    // and gets no such letter.
    std::set<int64_t> ouvem(todos.begin(), todos.end());
    ouvem.insert(receberam.begin(), receberam.end());  // also who had left it
    ouvem.erase(lider);
    for (const int64_t id : ouvem) {
        // Somebody whose things went to the leader instead is not in receberam, so his letter does
        // not say that they came back.
        const bool recebeu = std::ranges::count(receberam, id) > 0;
        s_.correio->noticia(id, "Guilda",
                            frase("A guilda %s foi desfeita pelo líder.%s", eu["nome"],
                                  recebeu ? " Os itens que você guardou nos baús voltaram para você." : ""));
    }
    return r;
}
