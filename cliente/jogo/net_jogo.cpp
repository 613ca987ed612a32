/*
 * Keeps the hero's record in step with the server. Out go a save every five seconds and, when
 * needed, what he owns; in come notices and answers that rewrite parts of estado().character. The
 * belongings carry a version, dono_v: a reported change is mirrored here only if it is the very
 * next one, else dono_enviar settles the difference. Level and XP pass through xp_do_servidor
 * unless an administrator's update forces them. The bag's requests go through pedir, which tells
 * the player of a refusal, and mudou lets listeners know that the record changed.
 */
#include "cliente/jogo/net_jogo.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <thread>
#include <utility>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/rede/rede.h"
#include "cliente/rede/tabelas.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/missoes/regras_missoes.h"

namespace {

constexpr double SALVAR_A_CADA_S = 5;
constexpr int64_t CONCLUIR_MS = 2000;  // nobody waits longer for a window to close

std::string agora_iso() {
    const std::time_t t = std::time(nullptr);
    std::tm utc{};
    gmtime_r(&t, &utc);
    char texto[32];
    std::strftime(texto, sizeof texto, "%Y-%m-%dT%H:%M:%SZ", &utc);
    return texto;
}

bool pronto() { return !estado().character.vazio() && rede().conectado(); }

// Level counts before XP: level 12 with 0 XP is ahead of level 11 with 900. A tie counts as ahead,
// so in profs_mesclar the server's value wins it.
bool mais_longe(const Valor& a, const Valor& b) {  // or as far
    const double na = a["level"].real(), nb = b["level"].real();
    return na > nb || (na == nb && a["xp"].real() >= b["xp"].real());
}

// His record without what the server never takes from a save: large farms alone would fill the line. Where his
// animals stand is told when he leaves.
Valor o_que_e_dele(bool com_animais) {
    // The keys are taken out of a new dictionary, because the live record must keep them.
    const Valor r = dic();
    r.fundir(estado().character);
    for (const char* chave : Personagem::DONO) r.tirar(chave);
    // A key that stands in both lists, the server's and the player's, stays in the save.
    for (const char* chave : Personagem::DO_SERVIDOR)
        if (std::ranges::find(Personagem::DO_JOGADOR, std::string_view(chave)) ==
            std::end(Personagem::DO_JOGADOR))
            r.tirar(chave);
    if (!com_animais) r.tirar(Personagem::ANIMAIS);
    return r;
}

std::string com(const char* antes, const Valor& meio, const char* depois) {
    return antes + JS::texto(meio) + depois;
}

}  // namespace

NetJogo::NetJogo(Jogo& jogo) : jogo_(jogo) { nome = "Net"; }

void NetJogo::ao_entrar() {
    rede().aviso("pers:atualizar").ligar(vida(), [this](const Valor& d) { atualizar(d); });
    rede().aviso("pvp:pk").ligar(vida(), [this](const Valor& d) { ao_pk(d); });
    // The handler only starts the task and returns; the tables arrive later.
    rede().aviso("dados:mudou").ligar(vida(), [this](const Valor&) { iniciar(trocar_tabelas()); });
    rede().aviso("guilda:bonus").ligar(vida(), [this](const Valor& d) { bonus_da_guilda(d); });
}

void NetJogo::ao_quadro(double dt) {
    desde_o_salvamento_ += dt;
    if (desde_o_salvamento_ < SALVAR_A_CADA_S) return;
    // Reset before the save starts, not when it ends: a slow or failed answer does not bring the
    // next one forward.
    desde_o_salvamento_ = 0;
    iniciar(salvar());
}

// --- what goes to the server ---

Tarefa<void> NetJogo::salvar(bool forcar) {
    if (!pronto()) co_return;
    // A forced save is also the one that carries the animals. The record travels as JSON text
    // inside the request.
    const Valor tudo = dic({{"schema", 1}, {"savedAt", agora_iso()}, {"character", o_que_e_dele(forcar)}});
    const Valor pedido = dic({{"dados", escrever_json(tudo)}, {"forcar", forcar}});
    const Valor r = co_await rede().pedir("pers:estado", pedido);
    if (JS::v(r["recusado"]))
        jogo_.negar(JS::ou(r["erro"], "O servidor recusou dados que não batem com o jogo."));
}

// Saves for the last time and waits for it, by turning the network loop by hand until the answer
// comes or two seconds are over. With no character or no connection salvar ends at once, and so
// does the wait.
void NetJogo::concluir() {
    const auto salvo = std::make_shared<bool>(false);
    // The task may outlive this function when time runs out, so the flag is shared and not a
    // local. It comes in as a parameter, not a capture: the lambda is a temporary and its captures
    // would be gone when the coroutine resumes.
    iniciar([](NetJogo& net, std::shared_ptr<bool> feito) -> Tarefa<void> {
        co_await net.salvar(true);
        *feito = true;
    }(*this, salvo));
    // The line only: the world stands still while it is being saved.
    for (const int64_t ate = monotonico_us() + CONCLUIR_MS * 1000; !*salvo && monotonico_us() < ate;) {
        laco().quadro();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

// Sends what he owns together with the version it is based on. True means that the server named no
// error; a correction may come with either outcome and is applied here before the caller goes on.
Tarefa<bool> NetJogo::dono_enviar() {
    if (!pronto()) co_return false;
    const Valor pedido =
        dic({{"dono", Personagem::parte_dono(estado().character)}, {"motivo", "jogo"}, {"versao", dono_v}});
    const Valor r = co_await rede().pedir("pers:dono", pedido);
    if (!r["corrigir"].eh_dic()) co_return !JS::v(r["erro"]);
    // The version is taken over with the copy it belongs to. Left at the old number, the next
    // change would look like a gap to espelhar.
    if (r["versao"].eh_numero()) dono_v = r["versao"].inteiro();
    dono_aplicar(r["corrigir"]);
    if (!JS::v(r["silencioso"]))
        jogo_.negar("O servidor não aceitou uma mudança nos seus itens ou dinheiro: voltou ao que vale.");
    mudou.emitir();
    co_return !JS::v(r["erro"]);
}

Tarefa<Valor> NetJogo::pedir(std::string tipo, Valor dados, ComoPedir como) {
    // What he owns goes first, and its answer is awaited, so that the request itself is judged
    // after any correction.
    if (como.dono) co_await dono_enviar();
    const Valor r = co_await rede().pedir(tipo, dados);
    if (!JS::v(r["erro"]) || como.calado) co_return r;
    const std::string motivo = JS::texto(r["erro"]), antes = como.antes;
    // With "Equipar" before and "Nível baixo" as the reason he reads "Equipar: Nível baixo."; a
    // full stop that is already there is not doubled.
    jogo_.negar((antes.empty() ? "" : antes + ": ") + motivo + (motivo.ends_with('.') ? "" : "."));
    co_return r;
}

// Repeats on our copy a change that the server has already made. With dono_v at 7, version 8 runs
// mudanca and moves on to 8; version 7 is already held and does nothing; version 9, a missing
// version, or a mudanca that returns false leads to acertar_dono.
void NetJogo::espelhar(const Valor& versao, const std::function<bool(const Valor& ch)>& mudanca) {
    const bool proxima = versao.eh_numero() && versao.inteiro() == dono_v + 1;
    if (proxima && mudanca(estado().character)) {
        dono_v = versao.inteiro();
        return mudou.emitir();
    }
    // What we hold is not what the server holds: an old version is answered with its copy.
    if (!versao.eh_numero() || versao.inteiro() != dono_v) iniciar(acertar_dono());
}

// Drops the verdict: a correction has been applied inside dono_enviar by then.
Tarefa<void> NetJogo::acertar_dono() { co_await dono_enviar(); }

// --- what the server decides ---

void NetJogo::bonus_da_guilda(const Valor& d) {
    const Valor& ch = estado().character;
    if (ch.vazio()) return;
    // They stand among what the server granted, and only there: else they would count twice.
    RegrasCombate::trocar_buffs(
        ch, [](const Valor& b) { return JS::v(b["guilda"]); }, d["bonus"]);
    mudou.emitir();
}

void NetJogo::atualizar(const Valor& d) {
    const Valor& ch = estado().character;
    // An update that gives no motive counts as the administrator's.
    const bool do_admin = !JS::v(d["motivo"]) || d["motivo"].vista() == "admin";
    // Must be worked out before dono_v is overwritten on the next line, or the versions would
    // always agree. If we already hold this version, the belongings stay untouched and only level
    // and XP are looked at.
    const bool com_dono = !d["versao"].eh_numero() || d["versao"].inteiro() != dono_v || do_admin;
    if (d["versao"].eh_numero()) dono_v = d["versao"].inteiro();
    if (!ch.vazio()) {
        for (const auto& [k, valor] : d["servidor"].itens()) {
            // A null here leaves the field as it is and does not erase it.
            if (valor.nulo()) continue;
            // Professions are merged, because some may be further on here than at the server. The
            // title is checked after this loop, against the values just received.
            ch.por(k, k == "professions" ? profs_mesclar(ch[k], valor) : valor);
        }
        // It may have been taken from him.
        if (JS::v(ch["titulo"]) && !RegrasMissoes::ganhou_titulo(ch, ch["titulo"].vista()))
            ch.por("titulo", Valor());
    }
    if (com_dono)
        dono_aplicar(d["dono"], d["nivel"], d["xp"], do_admin);
    else
        xp_do_servidor(d["nivel"], d["xp"]);
    if (do_admin) jogo_.dizer("O administrador atualizou o seu personagem.");
    mudou.emitir();
}

void NetJogo::dono_aplicar(const Valor& c, const Valor& nivel, const Valor& xp, bool forcar_xp) {
    const Valor& ch = estado().character;
    if (ch.vazio() || !c.eh_dic()) return;
    Personagem::por_dono(ch, c);
    // Without force xp_do_servidor decides, and it ignores a level that is not a number. With
    // force the level is written as it comes, even a lower one, with neither a message nor subiu.
    if (!forcar_xp) return xp_do_servidor(nivel, xp);
    if (!nivel.eh_numero()) return;
    ch.por("level", nivel);
    if (xp.eh_numero()) ch.por("xp", xp);
}

void NetJogo::xp_do_servidor(const Valor& nivel, const Valor& xp) {
    const Valor& ch = estado().character;
    if (ch.vazio() || !nivel.eh_numero()) return;
    const double antes = Personagem::nivel(ch);
    // The signed distance in XP from our standing to the server's: above zero he gains, below zero
    // he would lose.
    const double a_mais = RegrasCombate::xp_entre(antes, std::max(0.0, ch["xp"].real()), nivel.real(),
                                                  std::max(0.0, xp.real()));
    const bool desce = dados().obter("servidor")["combate"]["nivelDoServidorDesce"].logico(true);
    // A loss is accepted only if the table allows it, which it does when it says nothing.
    if (a_mais == 0 || (a_mais < 0 && !desce)) return;
    ch.por("level", nivel);
    // On a loss a missing XP is written as 0, so that the old XP does not stay beside the lower
    // level; on a gain it leaves ours as it is.
    if (xp.eh_numero() || a_mais < 0) ch.por("xp", JS::nz(xp, 0));
    if (nivel.real() <= antes) return;
    jogo_.anotar(com("Você alcançou o nível ", nivel, "."));
    // Listeners get the old level, since the record already holds the new one and several levels
    // may have been gained at once.
    subiu.emitir(antes);
}

void NetJogo::experiencia(const Valor& nivel, const Valor& xp, const Valor& profissoes) {
    const Valor& ch = estado().character;
    xp_do_servidor(nivel, xp);
    if (profissoes.eh_dic()) ch.por("professions", profs_mesclar(ch["professions"], profissoes));
    mudou.emitir();
}

// Merges into a clone, so the caller's value is unchanged until it stores the result. The server's
// entry wins, except for a profession listed in "profsDoAparelho" where ours is strictly ahead:
// ours at level 4 with 50 XP stays against 4 with 20, but gives way to 4 with 50. Professions the
// server does not mention are kept.
Valor NetJogo::profs_mesclar(const Valor& local, const Valor& srv) {
    const Valor profs = local.eh_dic() ? local.clonar() : dic();
    const Valor do_aparelho = dados().obter("servidor")["coleta"]["profsDoAparelho"];
    for (const auto& [id, valor] : srv.itens()) {
        bool daqui = false;
        for (const Valor& p : do_aparelho.elementos()) daqui |= p.vista() == id;
        if (!daqui || !profs[id].eh_dic() || mais_longe(valor, profs[id])) profs.por(id, valor.clonar());
    }
    return profs;
}

Tarefa<void> NetJogo::trocar_tabelas() {
    // A function, not a value: the season is read once before the tables are exchanged and again
    // after.
    const auto temporada = [] { return dados().obter("passe")["temporada"]; };
    const std::string antes = temporada()["id"].texto();
    const Valor r = co_await sincronizar(dados(), rede()), &trocados = r["trocados"];
    if (trocados.vazio()) co_return;
    // The season that an operator prepares concerns nobody yet, and a new one is more than an adjustment.
    const std::string id = temporada()["id"].texto();
    const bool nova = id != antes;
    // The exchange notes the season even as it compares, so the same one is not announced twice in
    // a row.
    if (nova && std::exchange(temporada_dita_, id) != id)
        jogo_.dizer(frase("Passe de Batalha: a nova temporada é %s.", temporada()["nome"]));
    // A change of "passe_proxima" alone says nothing, nor does "passe" when it brought the new
    // season. If another table changed along with them, this message comes too.
    if (std::ranges::any_of(trocados.elementos(), [nova](const Valor& t) {
            return t.vista() != "passe_proxima" && !(nova && t.vista() == "passe");
        }))
        jogo_.dizer("O administrador ajustou o balanceamento do jogo: valores atualizados na hora.");
    if (const Hud* hud = jogo_.hud()) hud->janelas->atualizar_todas();
}

void NetJogo::ao_pk(const Valor& d) {
    const Valor &ch = estado().character, &matou = d["matou"];
    if (!ch.vazio() && d["pk"].eh_dic()) ch.por("pkSrv", d["pk"]);
    if (matou.eh_dic()) {
        // Tested first: a kill marked as PK is told as one even if it also carries a faction.
        if (JS::v(matou["pk"])) {
            jogo_.anotar(com("Você matou ", matou["nome"], ", que não revidou: PK! Pecado +") +
                         com("", matou["add"], " XP."));
            if (Hud* hud = jogo_.hud())
                hud->toast_mostrar(com("Você matou ", matou["nome"], ""),
                                   "Quem não revida é vítima: o seu nome ficou vermelho.");
        } else if (JS::v(matou["faccao"]))
            jogo_.dizer(
                com("Você derrotou ", matou["nome"], ", do lado inimigo. Guerra não é crime: sem pecado."));
        else
            jogo_.dizer(com("Você venceu ", matou["nome"], " no PvP."));
    }
    if (JS::v(d["aviso"])) {  // what he must not miss in the middle of a fight
        jogo_.anotar(JS::texto(d["aviso"]));
        if (Hud* hud = jogo_.hud()) hud->toast_mostrar("Você foi denunciado", JS::texto(d["aviso"]));
    }
    mudou.emitir();
}

// --- the bag ---

Tarefa<void> NetJogo::equipar(int lugar) {
    // The id is read before the request, as the place in the bag may hold something else when the
    // answer comes.
    const Valor id = estado().character["inventory"][lugar]["id"];
    if (!JS::v(id)) co_return;
    const Valor pedido = dic({{"id", id}, {"i", lugar}});
    const Valor r = co_await pedir("inv:equipar", pedido, {.antes = "Equipar"});
    // pedir has told him the reason already; skin and event wait for a success.
    if (JS::v(r["erro"])) co_return;
    const Valor item = dados().obter("items")["items"][id.vista()];
    jogo_.dizer(com("Equipou ", JS::ou(item["name"], id), "."));
    jogo_.trocar_skin();
    jogo_.evento("equipou", dic({{"item", id}, {"alvo", item["slot"]}}));
}

Tarefa<void> NetJogo::tirar(std::string slot) {
    // The item is noted before the request, because after a success the slot no longer tells what
    // was in it.
    const Valor pedido = dic({{"slot", slot}}), item = estado().character["equipment"][slot];
    const Valor r = co_await pedir("inv:tirar", pedido, {.antes = "Tirar"});
    if (JS::v(r["erro"])) co_return;
    jogo_.trocar_skin();
    jogo_.evento("tirou", dic({{"item", item}, {"alvo", slot}}));
}

Tarefa<void> NetJogo::organizar() {
    const Valor r = co_await pedir("inv:organizar", dic(), {.antes = "Organizar"});
    // Nothing is rearranged here; this only reports that the server agreed.
    if (!JS::v(r["erro"])) jogo_.dizer("Mochila organizada.");
}

Tarefa<void> NetJogo::mover(int de, int para) {
    const Valor pedido = dic({{"de", de}, {"para", para}});
    // The answer needs no look: pedir reports a refusal, and our copy is not touched here.
    co_await pedir("inv:mover", pedido, {.antes = "Mover"});
}
