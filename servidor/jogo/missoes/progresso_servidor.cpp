/*
 * Turns what a hero does into quest progress, statistics, guild and season counts, and wraps paid
 * requests in a single change of his record. evento works inside a running change; contar and
 * fazer open one through s_.mex->mexer, and fazer passes the events in the work's answer on to
 * evento. Before quest data is touched, garantir completes the record, so that later code can
 * index missoesSrv, statsSrv and professions without asking. The constructor hooks arrivals,
 * boarding and two administrator requests up to this object.
 */
#include "servidor/jogo/missoes/progresso_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/fragmentos.h"
#include "comum/regras/itens/espacos.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/texto.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/banco/banco.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/guildas/guilda_evo_servidor.h"
#include "servidor/jogo/missoes/chegadas.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

// Caps the JSON of an answer in the log row; the hero's name stands before it and is not counted.
constexpr size_t RESPOSTA_NO_LOG = 300;

// {id: now} for every text of a list.
Valor datados(const Valor& ids) {
    // The time is that of the conversion, since a bare list holds none. An id that stands twice in
    // the list ends up as one key.
    const Valor r = dic();
    for (const Valor& id : ids.elementos())
        if (id.eh_texto()) r.por(id.vista(), JS::agora());
    return r;
}

// From before the server kept quests itself.
Valor missoes_antigas(const Valor& ch) {
    // kits becomes the union of both lists: quests [a, b] and questsDone [c] give kits {a, b, c}.
    // It starts as a clone because fundir writes into it, and the paid quests would otherwise land
    // in aceitas too.
    const Valor aceitas = datados(ch["quests"]), pagas = datados(ch["questsDone"]), kits = aceitas.clonar(),
                conquistas = dic();
    kits.fundir(pagas);
    for (const std::string& id : ch["conquistas"].chaves()) conquistas.por(id, JS::agora());
    return dic({{"aceitas", aceitas}, {"pagas", pagas}, {"kits", kits}, {"conquistas", conquistas}});
}

// Carries over only numbers whose key chave_do_servidor accepts; the rest stays behind in stats.
Valor contas_antigas(const Valor& ch) {
    const Valor r = dic();
    for (const auto& [conta, quanto] : ch["stats"].itens())
        if (quanto.eh_numero() && RegrasMissoes::chave_do_servidor(conta)) r.por(conta, quanto);
    return r;
}

// The bag and the bank once had more places than they are given now: who filled them keeps what lies there.
void ajustar_espacos(const Valor& ch, const char* onde, bool encolher) {
    // Shrinking needs both the flag and a list longer than maximo, so a list between lugares() and
    // maximo keeps its length.
    const Espacos& regra = Espacos::de(onde);
    if (encolher && static_cast<double>(ch[onde].tamanho()) > regra.maximo)
        ch.por(onde, RegrasItens::encolher_espacos(ch[onde], regra.lugares()));
    // The list is fetched again because the shrink may have put another one in its place. Filling
    // up happens on every call, with or without a shrink.
    if (const Valor todos = ch.lista_em(onde); todos.tamanho() < regra.lugares())
        todos.redimensionar(regra.lugares());
}

// Whoever has been paid for one of these has learned how the game goes.
std::vector<std::string> que_destravam() {
    std::vector<std::string> r;
    for (const Valor& m : dados().obter("quests")["quests"].elementos())
        if (JS::v(m["destrava"])) r.push_back(JS::texto(m["id"]));
    return r;
}

// Every change of a character asks for these.
const Valor& profissoes_novas() {
    // Kept per thread, so the table is not made afresh on each call. The reference points at the
    // shared value: whoever stores a part of it in a record must clone it first, as garantir does.
    static thread_local Derivado<Valor> todas(RegrasColeta::profs_padrao);
    return todas();
}
bool destravou(const Valor& pagas) {
    static thread_local Derivado<std::vector<std::string>> missoes(que_destravam);
    return std::ranges::any_of(missoes(), [&](const std::string& id) { return JS::v(pagas[id]); });
}

}  // namespace

// The callbacks keep `this` inside other parts of the server, so the object has to outlive them,
// and chegadas, mundo and admin must exist before it is built.
ProgressoServidor::ProgressoServidor(Servidor& s) : missoes(s), s_(s) {
    s_.chegadas->contar = [this](const Conexao::Ref& cx, const Valor& d, const std::string& motivo) {
        contar(cx, d, motivo);
    };
    s_.mundo->ao_embarcar = [this](const Conexao::Ref& cx) {
        contar(cx, dic({{"t", "embarcar"}}), "embarque");
    };
    s_.admin->muda_heroi("admin:profissao",
                         [this](const Conexao::Ref& cx, const Valor& m) { return admin_profissao(cx, m); });
    s_.admin->muda_heroi("admin:titulo",
                         [this](const Conexao::Ref& cx, const Valor& m) { return admin_titulo(cx, m); });
}

void ProgressoServidor::evento(const Valor& ch, const Valor& d) {
    if (!ch.eh_dic() || !JS::v(d["t"])) return;
    const int64_t quem = s_.mex->atual();
    // An event marked `missao` moves quests only; guild, season and statistics do not hear of it.
    const bool so_missoes = JS::v(d["missao"]);
    // This comes before the conta_servidor test, so guild and season also get kinds of events that
    // quests do not count.
    if (!so_missoes) s_.evo->evento(quem, d), s_.passe->ao_evento(quem, ch, d);
    if (!RegrasMissoes::conta_servidor(d["t"].vista())) return;
    garantir(ch, false);
    if (!so_missoes) RegrasMissoes::estatistica(ch["statsSrv"], d);
    avancar(ch, d);
}

// All stages of a quest move on together: which one the player sees is the matter of his game.
void ProgressoServidor::avancar(const Valor& ch, const Valor& d) {
    const std::string_view feito = d["t"].vista();
    if (RegrasMissoes::de_estado(feito)) return;
    const Valor srv = ch["missoesSrv"];
    for (const auto& [id, quando] : srv["aceitas"].itens()) {
        // A quest gains nothing here until it has its own dictionary in prog; none is made on the
        // way.
        const Valor& prog = srv["prog"][id];
        if (!prog.eh_dic() || !RegrasMissoes::vale_para(d, id)) continue;
        const Valor missao = RegrasMissoes::missao(id);
        const auto etapas = missao["etapas"].elementos();
        for (size_t e = 0; e < etapas.size(); ++e)
            for (size_t i = 0; i < etapas[e]["objetivos"].tamanho(); ++i) {
                const Valor& o = etapas[e]["objetivos"][i];
                // casa says how much the event adds to this goal. The negated test below also
                // throws out NaN, which would otherwise spoil the stored count for good.
                const double n = o["t"].vista() == feito ? RegrasMissoes::casa(o, d) : 0;
                if (!(n > 0)) continue;
                // Both numbers start at zero: the first goal of the second stage is "1:0".
                // Reordering the stages or goals of a quest would hand running counts to other
                // goals.
                const std::string onde = std::to_string(e) + ":" + std::to_string(i);
                // The count stops at the goal's amount: with qtd 5, 4 already done and 3 more,
                // min(5, 7) stores 5. A goal without qtd asks for 1.
                prog.por(onde, std::min(JS::ou(o["qtd"], 1.0), JS::ou(prog[onde], 0.0) + n));
            }
    }
}

void ProgressoServidor::contar(const Conexao::Ref& cx, const Valor& d, const std::string& motivo) {
    s_.mex->mexer(cx->pers_id(), [&](const Valor& ch) { evento(ch, d); }, {.motivo = motivo});
}

Valor ProgressoServidor::fazer(const Conexao::Ref& cx, const std::string& tipo, const Trabalho& f,
                               ComoFazer o) {
    if (!cx->pers || !cx->ch.eh_dic()) return recusa("Personagem ainda não carregado.");
    const Valor resposta = feito();
    // The clone is thrown away, so neither what garantir completes nor what `f` changes is kept.
    // Events in the answer are not counted, and there is no versao and no log row.
    if (o.so_olhar) {
        const Valor ch = cx->ch.clonar();
        garantir(ch, cx->estado<EstadoFicha>().nova);
        const Valor r = f(ch);
        if (r.tem("erro")) return r;
        resposta.fundir(r);
        return resposta;
    }
    Valor r;
    // The motive is the type up to its colon, so "coleta:coletar" becomes "coleta"; without a
    // colon find gives npos and the whole type is used.
    const Valor mudou = s_.mex->mexer(cx->pers_id(),
                                      [&](const Valor& ch) -> std::string {
                                          garantir(ch, cx->estado<EstadoFicha>().nova);
                                          r = f(ch);
                                          // A text given back here makes mexer drop the change,
                                          // including what garantir has just completed.
                                          if (r.tem("erro")) return JS::texto(r["erro"]);
                                          // `evento` may be a single dictionary or a list: this
                                          // line takes the one, the loop below the other. Both run
                                          // after `f`, so they see the record as the work left it.
                                          if (const Valor& um = r["evento"]; um.eh_dic()) evento(ch, um);
                                          for (const Valor& um : r["evento"].elementos()) evento(ch, um);
                                          return {};
                                      },
                                      {.motivo = tipo.substr(0, tipo.find(':'))});
    // The answer of `f` goes first, as it may carry more fields than the bare error text that
    // mexer was given. The next test catches a failure of the change itself.
    if (r.tem("erro")) return r;
    if (mudou.tem("erro")) return mudou;
    resposta.fundir(r);
    resposta.por("versao", mudou["versao"]);
    if (!o.sem_registro)
        s_.banco.registrar(
            cx, tipo,
            cx->pers->nome + ": " + std::string(texto::primeiros(escrever_json(resposta), RESPOSTA_NO_LOG)));
    return resposta;
}

bool ProgressoServidor::garantir(const Valor& ch, const Valor& nova) {
    if (!ch.eh_dic()) return false;
    const bool faltava = !ch["missoesSrv"].eh_dic();
    if (faltava) {
        // A new character starts with nothing, while an older one has his lists converted. This
        // must happen once only: a second conversion would overwrite what the server has counted
        // since.
        ch.por("missoesSrv", JS::v(nova) ? dic() : missoes_antigas(ch));
        if (JS::v(nova)) ch.por("professions", profissoes_novas().clonar());
    }
    const Valor srv = ch["missoesSrv"];
    for (const char* parte : {"aceitas", "pagas", "kits", "ajuda", "conquistas", "prog"}) srv.dic_em(parte);
    // Only a null is replaced, so a value that is already there stays, even false.
    if (srv["tutorial"].nulo() && RegrasClasses::inicial(ch["classId"].vista())) srv.por("tutorial", true);
    // travar reads both `tutorial` and `pagas`, so it has to come after they are in place.
    travar(ch);
    if (!ch["statsSrv"].eh_dic()) ch.por("statsSrv", JS::v(nova) ? dic() : contas_antigas(ch));
    const Valor profissoes = ch.dic_em("professions");
    // A profession that the rules have and the record lacks is added at its starting value; those
    // already there keep level and xp.
    for (const auto& [id, prof] : profissoes_novas().itens())
        if (!profissoes[id].eh_dic()) profissoes.por(id, prof.clonar());

    // The mark makes the shrink a matter of one time per record; afterwards bag and bank are only
    // filled up.
    const bool encolher = !JS::v(ch["espacos3010"]);
    ajustar_espacos(ch, "inventory", encolher);
    ajustar_espacos(ch, "bankItems", encolher);
    ch.por("espacos3010", true);
    return faltava;
}

void ProgressoServidor::travar(const Valor& ch) {
    const Valor& srv = ch["missoesSrv"];
    const double max = JS::ou(dados().obter("quests")["tutorial"]["nivelMax"], 0.0);
    // The level limit is inclusive: with nivelMax 10, a hero of level 10 is held and one of level
    // 11 is not. A missing nivelMax becomes 0 and holds nobody.
    const bool preso =
        JS::v(srv["tutorial"]) && max > 0 && Personagem::nivel(ch) <= max && !destravou(srv["pagas"]);
    // Written on every call, as the null is what lifts an earlier lock once an unlocking quest is
    // in `pagas`.
    ch.por("nivelTrava", preso ? Valor(max) : Valor());
}

int ProgressoServidor::dar_xp(const Valor& ch, double n, bool com_bonus) {
    const double bonus = com_bonus ? RegrasCombate::bonus_perg(ch, "xp") : 0;
    // The bonus is a fraction: 100 xp with a bonus of 0.1 gives 110.
    return RegrasCombate::somar_xp(ch, JS::round(n * (1 + bonus)));
}

Valor ProgressoServidor::dar_xp_prof(const Valor& ch, const std::string& prof, double n) {
    if (!ch.eh_dic() || prof.empty() || !(n > 0)) return {};
    if (!ch["professions"].eh_dic()) ch.por("professions", RegrasColeta::profs_padrao());
    // This is the record's own entry and not a copy, so somar_xp_prof below changes the hero.
    const Valor registro = ch["professions"][prof];
    if (!registro.eh_dic()) return {};
    // Only food raises this xp: 40 with a bonus of 0.25 gives 50. `ganho` in the answer is the
    // raised amount.
    const double ganho = JS::round(n * (1 + RegrasCombate::bonus_comida(ch, "xpProf")));
    const int subiu = RegrasColeta::somar_xp_prof(registro, prof, ganho);
    return dic({{"id", prof},
                {"ganho", ganho},
                {"nivel", registro["level"]},
                {"xp", registro["xp"]},
                {"subiu", subiu}});
}

void ProgressoServidor::dar_titulo(const Valor& ch, const std::string& titulo) {
    garantir(ch, false);
    const Valor todas = dados().obter("achievements")["conquistas"];
    // The first deed with that title is marked and the search ends; a title that no deed has
    // changes nothing.
    for (const Valor& c : todas.elementos())
        if (c["titulo"].vista() == titulo)
            return void(ch["missoesSrv"]["conquistas"].por(c["id"].vista(), JS::agora()));
}

std::string ProgressoServidor::raro_da_missao(const Valor& ch) {
    const Valor srv = ch["missoesSrv"], todas = dados().obter("quests")["quests"];
    for (const Valor& m : todas.elementos()) {
        const Valor& promete = m["craftRaro"];
        const std::string id = JS::texto(m["id"]);
        if (!JS::v(promete) || !JS::v(srv["aceitas"][id])) continue;
        const Valor feitos = srv.dic_em("craftRaroFeito");
        const double ja = JS::ou(feitos[id], 0.0);
        // With qtd 2, the first two calls store 1 and 2 and give the rarity, the third gives an
        // empty text. Asking already uses one up, so ask only when a piece is really forged.
        if (ja >= JS::ou(promete["qtd"], 1.0)) return {};
        feitos.por(id, ja + 1);
        return JS::ou(promete["raridade"], "Raro");
    }
    return {};
}

void ProgressoServidor::entrou(const Conexao::Ref& cx) {
    // Works straight on the connection's record, without a change through mexer.
    garantir(cx->ch, cx->estado<EstadoFicha>().nova);
    // Crystals that he cannot pay for any more would go on working.
    if (const std::string devolvidos = fragmentos::devolver(cx->sinais()); !devolvidos.empty())
        s_.rede.avisar(cx, "aviso", dic({{"texto", devolvidos}}));
}

// --- the administrator's page ---

Valor ProgressoServidor::admin_profissao(const Conexao::Ref& cx, const Valor& m) {
    const double teto = RegrasColeta::teto_prof(), nivel = JS::num(m["nivel"]);
    // Written as a negated test so that NaN, which fails each comparison, is refused as well; 2.5
    // falls at the floor.
    if (!(nivel >= 1 && nivel <= teto && nivel == std::floor(nivel)))
        return recusa(frase("Nível de 1 a %s.", teto));
    const Valor todas = RegrasColeta::profs_padrao();
    const std::string qual = JS::texto(m["prof"]);
    if (qual != "*" && !todas.tem(qual)) return recusa("Profissão desconhecida.");
    const Valor id = AdminServidor::inteiro(m["id"]).value_or(0);
    const Valor r = s_.mex->mexer(id.inteiro(), [&](const Valor& ch) {
        garantir(ch, false);
        // The whole entry is replaced, so the xp gathered towards the next level is gone too. "*"
        // stands for all professions.
        for (const std::string& prof : todas.chaves())
            if (qual == "*" || qual == prof) ch["professions"].por(prof, dic({{"level", nivel}, {"xp", 0}}));
    });
    if (r.tem("erro")) return r;
    const std::string quais = qual == "*" ? frase("todas as %s profissões", todas.tamanho()) : qual;
    s_.admin->registrar("admin:profissao", cx, frase("pers %s: %s nível %s", id, quais, nivel));
    return r;
}

// Titles that nobody can earn.
Valor ProgressoServidor::admin_titulo(const Conexao::Ref& cx, const Valor& m) {
    Valor conquista;
    const Valor todas = dados().obter("achievements")["conquistas"];
    for (const Valor& c : todas.elementos())
        if (c["id"] == m["conquista"] && JS::v(c["admin"])) conquista = c;
    if (conquista.nulo()) return recusa("Esse título não é de administrador.");
    // Only an explicit false takes the title away; a message without `dar` gives it.
    const bool dar = m["dar"] != Valor(false);
    const std::string qual = conquista["id"].texto(), titulo = conquista["titulo"].texto();
    const int64_t id = AdminServidor::inteiro(m["id"]).value_or(0);
    const Valor r = s_.mex->mexer(id, [&](const Valor& ch) {
        garantir(ch, false);
        const Valor ganhas = ch["missoesSrv"]["conquistas"];
        if (dar) return void(ganhas.por(qual, JS::agora()));
        // Taking away has to reach the server's deeds, the older `conquistas` dictionary and the
        // title he wears, or it would live on in one of them.
        ganhas.tirar(qual);
        if (ch["conquistas"].eh_dic()) ch["conquistas"].tirar(qual);
        if (!titulo.empty() && ch["titulo"].vista() == titulo) ch.por("titulo", Valor());
    });
    if (r.tem("erro")) return r;
    s_.admin->registrar(dar ? "admin:dar-titulo" : "admin:tirar-titulo", cx,
                        frase("pers %s: %s", id, titulo.empty() ? conquista["nome"].texto() : titulo));
    // Nobody is told when he is not connected; the record has been changed all the same.
    if (const Conexao::Ref dele = s_.mex->conexao_do(id)) {
        // Presenca holds a title of its own beside the record, so it is cleared separately.
        if (auto* p = dele->estado_ou_nada<Presenca>(); p && !dar && p->titulo == titulo) p->titulo.clear();
        s_.rede.avisar(
            dele, "aviso",
            dic({{"texto", dar ? frase("Você recebeu o título \"%s\"! Abra Missões e conquistas (L) "
                                       "para usar.",
                                       titulo)
                               : frase("O título \"%s\" foi retirado.", titulo)}}));
    }
    const Valor resposta = r.clonar();
    resposta.por("titulo", titulo), resposta.por("dar", dar);
    return resposta;
}
