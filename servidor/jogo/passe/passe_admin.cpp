/*
 * Lets administrators look at the season, tune it, prepare and start the next one, and correct a
 * single hero. The table edits share one path: the input is checked, a patch holding the wanted
 * fields is built, publicar applies it and tells the players, and then the deed is logged. A
 * refusal during the checks therefore leaves the tables as they were. The correction of a hero
 * goes to his row instead, and has to drop his remembered progress first, as that would otherwise
 * overwrite it.
 */
#include "servidor/jogo/passe/passe_admin.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "motor/valores/espelho.h"
#include "motor/valores/json.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/balanco.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/jogo/passe/temporada.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr size_t NOME_MAX = 60, LOG_MAX = 400, PROBLEMAS_MAX = 6;
constexpr double DIAS_MIN = 7, DIAS_MAX = 400, MILHAO = 1e6, XP_MAX = 1e7;
constexpr const char* DATA_INVALIDA = "Data de início inválida.";

// A number that may be set: its key in the table, its name for messages, and limits that both
// belong to the range. Where `inteiro` is true, conferir cuts the fraction off.
struct Faixa {
    const char *chave, *nome;
    double de, ate;
    bool inteiro = true;
};
constexpr Faixa TEMPORADA[] = {{"premiumPreco", "Preço do Premium", 0, MILHAO},
                               {"compraBase", "Custo do 1º nível", 0, 1e5, false},
                               {"compraPasso", "Aumento por nível", 0, 1e4, false},
                               {"compraTeto", "Teto", 0, 1e7},
                               {"extraOuro", "Ouro do nível extra", 0, 1e7},
                               {"extraXp", "XP do nível extra", 1, MILHAO},
                               {"xpNivel", "XP por nível", 1, MILHAO},
                               {"dias", "Duração", DIAS_MIN, DIAS_MAX}};
constexpr Faixa XP[] = {{"diaria", "diaria", 0, MILHAO},
                        {"semanal", "semanal", 0, MILHAO},
                        {"desafio", "desafio", 0, MILHAO},
                        {"premDiaria", "premDiaria", 0, MILHAO},
                        {"premSemanal", "premSemanal", 0, MILHAO},
                        {"atividadeBloco", "atividadeBloco", 0, MILHAO},
                        {"atividadeMaxDia", "atividadeMaxDia", 0, MILHAO},
                        {"atividadeAcoesBloco", "atividadeAcoesBloco", 0, MILHAO}};

// Takes what was sent over into `em`, or says what is wrong with it.
template <size_t N>
std::string conferir(const Faixa (&faixas)[N], const Valor& de, const Valor& em) {
    for (const Faixa& f : faixas) {
        // What was not sent is skipped and keeps its present value, so a form may send a single
        // field.
        if (de[f.chave].nulo()) continue;
        const double n = JS::num(de[f.chave]);
        // Written as a negation so that NaN is refused too: it fails both comparisons. On a
        // refusal `em` may already hold earlier fields, and the callers throw it away.
        if (!(n >= f.de && n <= f.ate)) return frase("%s inválido (%s a %s).", f.nome, f.de, f.ate);
        em.por(f.chave, f.inteiro ? std::floor(n) : n);
    }
    return {};
}

std::string cortado(const Valor& v, size_t max) { return std::string(texto::primeiros(JS::texto(v), max)); }

// Things that the game does not have, in a prize and all that lies in it.
void estranhos(const Valor& premio, const std::string& onde, std::vector<std::string>& r) {
    // The note joins place and item, as in "12p:" and the id. A prize inside another is noted
    // under the place of the outer one, since `onde` is handed down unchanged.
    const auto olhar = [&](const Valor& item) {
        if (JS::v(item) && !RegrasItens::def(JS::texto(item)).eh_dic())
            r.push_back(onde + ":" + JS::texto(item));
    };
    olhar(premio["item"]);
    for (const auto& [grupo, item] : premio["itensPorGrupo"].itens()) olhar(item);
    for (const Valor& dentro : premio["conteudo"].elementos()) estranhos(dentro, onde, r);
}

}  // namespace

// The handlers keep `this`, so this object must live as long as the commands can be called.
PasseAdmin::PasseAdmin(Servidor& s) : s_(s) {
    using Cx = const Conexao::Ref&;
    s_.admin->comando("admin:passe:ver", [this](Cx, const Valor& m) { return ver(m); });
    s_.admin->comando("admin:passe:config", [this](Cx cx, const Valor& m) { return configurar(cx, m); });
    s_.admin->comando("admin:passe:proxima", [this](Cx cx, const Valor& m) { return preparar(cx, m); });
    s_.admin->comando("admin:passe:ativarProxima", [this](Cx cx, const Valor& m) { return ativar(cx, m); });
    s_.admin->muda_heroi("admin:passe:jogador", [this](Cx cx, const Valor& m) { return jogador(cx, m); });
}

// Players hear of the changed files after an edit that went through. The result is handed back as
// it is, and callers must look for "erro" before they log or go on.
Valor PasseAdmin::publicar(const Conexao::Ref& cx, const Valor& remendos, const std::string& titulo) {
    const Valor r = s_.balanco->editar(cx, remendos, titulo);
    if (!r.tem("erro")) s_.admin->avisar_tabelas(r["arquivos"]);
    return r;
}

Valor PasseAdmin::ver(const Valor& m) {
    const Temporada& t = Temporada::atual();
    const Valor passe = dados().obter("passe"), custos = lista(), jogadores = lista();
    const auto ultimo = static_cast<int64_t>(t.niveis);
    // Levels are counted from 1 here: the list holds the price of each single level, while
    // `totalCusto` below is the sum from 0 to the last one.
    for (int64_t n = 1; n <= ultimo; ++n) custos.juntar(t.custo(n));
    // The outer join keeps rows whose hero is no longer there; his id then stands where the name
    // would be.
    for (
        const Valor& l : s_.banco.linhas(
            "SELECT j.persId, j.nivel, j.xp, j.xpTotal, j.extras, j.premium, j.comprados, COALESCE(p.nome, "
            "j.persId) AS nome FROM passe_jogador j LEFT JOIN personagens p ON p.id = j.persId WHERE j.temporada = ? "
            "ORDER BY j.xpTotal DESC LIMIT 50",
            {t.id}))
        jogadores.juntar(l);
    const Valor r = feito(
        {{"niveis", passe["niveis"]},
         {"xp", passe["xp"]},
         {"xpTemp", passe["xp"]},
         {"ativo", passe["ativo"].logico(true)},
         {"temporada", passe["temporada"]},
         {"sorteio", passe["sorteio"]},
         {"fase", t.nome_da_fase()},
         {"dia", t.dia()},
         {"proxima", dados().obter("passe_proxima")},
         {"tabelaCusto", custos},
         {"totalCusto", t.custo(0, ultimo)},
         {"jogadores", jogadores},
         {"totais", s_.banco.linha("SELECT COUNT(*) AS jogadores, COALESCE(SUM(premium), 0) AS premium, "
                                   "COALESCE(SUM(comprados), 0) AS niveisComprados FROM passe_jogador WHERE "
                                   "temporada = ?",
                                   {t.id})},
         {"diamantesGastos",
          s_.banco.valor("SELECT COALESCE(SUM(diamantes), 0) FROM passe_compras WHERE temporada = ?",
                         {t.id})}});
    // The catalogue holds an entry for each item of the game and is sent on request alone. Entries
    // are bare lists, so the reader depends on their order: id, name, icon, rarity, description.
    if (JS::v(m["catalogo"])) {
        const Valor itens = dados().obter("items")["items"], todos = lista();
        for (const auto& [id, item] : itens.itens())
            todos.juntar(lista(
                {id, item["name"], item["icon"], JS::ou(item["rarity"], "Comum"), JS::ou(item["desc"], "")}));
        r.por("catalogo", todos);
    }
    return r;
}

Valor PasseAdmin::configurar(const Conexao::Ref& cx, const Valor& m) {
    const Valor passe = dic(), nova = dic(), xp = dic(), &pedida = m["temporada"];
    if (const std::string nao = conferir(TEMPORADA, pedida, nova); !nao.empty()) return recusa(nao);
    // The date is read once as a trial, but stored as the text that was sent; Temporada turns it
    // into a time when it loads the table.
    if (const Valor& inicio = pedida["inicio"]; !inicio.nulo()) {
        if (!std::isfinite(Temporada::comeco_de(JS::texto(inicio)))) return recusa(DATA_INVALIDA);
        nova.por("inicio", JS::texto(inicio));
    }
    if (!pedida["nome"].nulo()) nova.por("nome", cortado(pedida["nome"], NOME_MAX));
    if (const std::string nao = conferir(XP, m["xp"], xp); !nao.empty()) return recusa(nao);

    // The new values are tried on a clone, because the price of all levels depends on old and new
    // fields together: a changed step alone can push the sum over the cap. With a cap of 5000, a
    // sum of 5001 is refused and 5000 passes. Merging into the table itself would change the
    // season before the check.
    const Valor toda = dados().obter("passe")["temporada"].clonar();
    toda.fundir(nova);
    Temporada t;
    de_valor(t, toda);
    const int64_t total = t.custo(0, static_cast<int64_t>(t.niveis));
    if (const double teto = toda["compraTeto"].real(); static_cast<double>(total) > teto)
        return recusa(
            frase("Os 60 níveis somam %d diamantes e passam do teto de %s (pacote de R$ 60). Diminua o "
                  "custo (ou mude o teto).",
                  total, teto));

    if (!nova.vazio()) passe.por("temporada", nova);
    if (!xp.vazio()) passe.por("xp", xp);
    if (!m["ativo"].nulo()) passe.por("ativo", JS::v(m["ativo"]));
    // With nothing to change no edit is made and nothing logged, but the caller still gets the
    // total price.
    if (!passe.vazio()) {
        const Valor r = publicar(cx, dic({{"passe", passe}}), "passe: regras da temporada");
        if (r.tem("erro")) return r;
        s_.admin->registrar("admin:passe-config", cx, cortado(escrever_json(passe), LOG_MAX));
    }
    return feito({{"totalCusto", total}});
}

// The date is tested here: an unreadable one would close the season that it opens.
Valor PasseAdmin::preparar(const Conexao::Ref& cx, const Valor& m) {
    const Valor& p = m["proxima"];
    // The next season must have as many levels as the running one, whose `niveis` also bounds the
    // level that can be reached or claimed.
    const double quer = Temporada::atual().niveis;
    if (static_cast<double>(p["niveis"].tamanho()) != quer || !p["niveis"].eh_lista())
        return recusa(frase("A próxima temporada precisa ter %d níveis.", quer));
    if (!std::isfinite(Temporada::comeco_de(JS::texto(p["inicio"])))) return recusa(DATA_INVALIDA);
    const Valor nova = dic();
    // A missing length becomes 30 days and passes the same check as a given one, 7 to 400.
    if (const std::string nao = conferir(TEMPORADA, dic({{"dias", JS::ou(p["dias"], 30.0)}}), nova);
        !nao.empty())
        return recusa(nao);

    std::vector<std::string> problemas;
    const Valor niveis = lista();
    for (size_t i = 0; i < p["niveis"].tamanho(); ++i) {
        const Valor& nivel = p["niveis"][i];
        // Both tracks need a prize on every level. An absent or empty one is noted by its place
        // alone, such as "7p"; an unknown item adds its id. All levels are looked through before
        // the refusal, so that several mistakes can be mended in one go.
        for (const char* trilha : {"g", "p"}) {
            const std::string onde = std::to_string(i + 1) + trilha;
            if (nivel[trilha].eh_dic() && !nivel[trilha].vazio())
                estranhos(nivel[trilha], onde, problemas);
            else
                problemas.push_back(onde);
        }
        // Levels are numbered by their place in the list, and a number that was sent along is
        // ignored. Just the two tracks are taken over.
        niveis.juntar(dic({{"n", i + 1}, {"g", nivel["g"]}, {"p", nivel["p"]}}));
    }
    if (!problemas.empty()) {
        std::string quais;
        for (size_t i = 0; i < std::min(problemas.size(), PROBLEMAS_MAX); ++i)
            quais += (i ? ", " : "") + problemas[i];
        return recusa(
            frase("Item que não existe no jogo: %s%s.", quais, problemas.size() > PROBLEMAS_MAX ? "…" : ""));
    }
    nova.por("nome", cortado(p["nome"], NOME_MAX));
    nova.por("inicio", JS::texto(p["inicio"]));
    nova.por("niveis", niveis);
    // The draft is handed over as a replacement and not as fields to be merged, so it has to be
    // complete at this point.
    const Valor r =
        publicar(cx, dic({{"passe_proxima", dic({{"$replace", nova}})}}), "passe: a próxima temporada");
    if (r.tem("erro")) return r;
    s_.admin->registrar("admin:passe-proxima", cx, frase("%s: %d níveis", nova["nome"], niveis.tamanho()));
    return feito();
}

Valor PasseAdmin::ativar(const Conexao::Ref& cx, const Valor& m) {
    const Valor proxima = dados().obter("passe_proxima");
    if (proxima["niveis"].vazio()) return recusa("Salve a próxima temporada antes.");
    const Temporada& t = Temporada::atual();
    const auto fase = t.fase();
    // Without `forcar` a season may be followed by the next one when it is over or has not begun.
    // While it runs or prizes can still be fetched, the administrator has to confirm.
    if (!JS::v(m["forcar"]) && fase != Temporada::Fase::Encerrada && fase != Temporada::Fase::Antes)
        return recusa(
            "A temporada atual ainda está aberta (ou no prazo de resgate). Espere acabar ou confirme \"forçar\".");

    // The next id is the number in the present one plus 1: "t7" leads to "t8", and an id without
    // digits to "t2". Heroes' rows are looked up by this id, so a new one lets them all begin at
    // level 0 while the old rows stay.
    std::string digitos = t.id;
    std::erase_if(digitos, [](char c) { return c < '0' || c > '9'; });
    const int64_t n = digitos.empty() ? 2 : std::atoll(digitos.c_str()) + 1;
    const std::string id = "t" + std::to_string(n),
                      nome = JS::ou(proxima["nome"], std::string_view(frase("Temporada %d", n)));
    const Valor nova = dic(
        {{"id", id}, {"nome", nome}, {"inicio", proxima["inicio"]}, {"dias", JS::ou(proxima["dias"], 30.0)}});
    // The start and the emptying of the draft are one edit. Split in two, a failure in between
    // could leave the draft ready to be started a second time.
    const Valor r = publicar(
        cx,
        dic({{"passe", dic({{"temporada", nova}, {"niveis", dic({{"$replace", proxima["niveis"]}})}})},
             {"passe_proxima", dic({{"$replace", dic()}})}}),
        frase("passe: começa %s", nome));
    if (r.tem("erro")) return r;
    s_.admin->registrar("admin:passe-ativar", cx,
                        frase("%s \"%s\" começa em %s", id, nome, proxima["inicio"]));
    return feito({{"id", id}});
}

Valor PasseAdmin::jogador(const Conexao::Ref& cx, const Valor& m) {
    // An unusable id becomes -1 and ends in the same refusal as a hero who does not exist.
    const int64_t id = AdminServidor::inteiro(m["id"]).value_or(-1);
    if (s_.banco.valor("SELECT id FROM personagens WHERE id = ?", {id}).nulo())
        return recusa("Personagem não encontrado.");
    const Temporada& t = Temporada::atual();
    // A copy and not a reference, because esquecer below erases the remembered entry and the old
    // values are still needed for the log. The call also makes sure that the hero has a row in
    // this season, which the update relies on.
    const Andamento antes = s_.passe->andamento(id);
    const double nivel =
                     m["nivel"].nulo() ? static_cast<double>(antes.nivel) : std::floor(JS::num(m["nivel"])),
                 xp = m["xp"].nulo() ? static_cast<double>(antes.xp) : std::floor(JS::num(m["xp"]));
    const bool premium = m["premium"].nulo() ? antes.premium : JS::v(m["premium"]);
    // Written as a negation, so that NaN from unreadable input is refused as well.
    if (!(nivel >= 0 && nivel <= t.niveis && xp >= 0 && xp < XP_MAX)) return recusa("Valores inválidos.");

    // Pending mission progress is written and the entry dropped before the row changes. If it
    // stayed, the hero's next experience would be added to the old level and gravar_nivel would
    // undo the correction.
    s_.passe->esquecer(id);
    const std::string mudou = frase("nível %d→%d, xp %d→%d, premium %d→%d", antes.nivel, nivel, antes.xp, xp,
                                    antes.premium ? 1 : 0, premium ? 1 : 0);
    // The time of the first Premium is kept when it is granted again, and it also stays when
    // Premium is taken away.
    const bool ok = s_.banco.executar(
        "UPDATE passe_jogador SET nivel = ?, xp = ?, premium = ?, premiumQuando = CASE WHEN ? THEN "
        "COALESCE(premiumQuando, ?) ELSE premiumQuando END WHERE persId = ? AND temporada = ?",
        {static_cast<int64_t>(nivel), static_cast<int64_t>(xp), premium ? 1 : 0, premium ? 1 : 0,
         Banco::agora(), id, t.id});
    if (!ok) return recusa(NAO_GRAVOU);
    // Written twice for two readers: into the hero's own pass history, with the account that did
    // it, and into the administrators' log.
    s_.passe->anotar(id, "admin", 0, frase("%s (por conta %s)", mudou, cx->conta_id()));
    s_.admin->registrar("admin:passe-jogador", cx, frase("pers %d: %s", id, mudou));
    return feito();
}
