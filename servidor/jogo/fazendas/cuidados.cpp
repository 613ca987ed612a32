// What the owner and his guests change on a farm: who may work there, pens, the gate; and giving it up.
#include <algorithm>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/fazendas/convidado.h"
#include "comum/regras/fazendas/quina.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr size_t CONVIDADOS_MAX = 50;
constexpr const char *NAO_ACHEI = "Fazenda não encontrada.", *SEM_DIREITO = "Sem autorização nesta fazenda.",
                     *CERCADO = "cercado",
                     *TEM_PLANTA =
                         "Tem planta onde vai ficar o cercado: colha (ou espere "
                         "secar) antes.";

}  // namespace

// Why this character may not change that farm, or "".
std::string FazendasServidor::barrado(const Conexao::Ref& cx, const Valor& f) {
    // Returns the reason as text, so callers refuse with it when it isn't empty. A missing farm is
    // answered first, before any right is asked about.
    if (f.nulo()) return NAO_ACHEI;
    return pode_mudar(cx->pers_id(), f) ? "" : SEM_DIREITO;
}

// The common end of changes to a farm: save, bring the owner's list of homes in line, then tell
// the players. Nothing is synchronised or announced if saving fails. `resposta` goes back as
// given, so an `erro` in the answer means the change was not stored.
Valor FazendasServidor::trocar(const Valor& nova, const Valor& resposta) {
    if (!salvar(nova)) return recusa(NAO_GRAVOU);
    sincronizar_homes(nova["donoId"].inteiro());
    avisar(nova["id"].texto(), nova);
    return resposta;
}

// --- who may work there ---

Valor FazendasServidor::sem_convidado(const Valor& f, const std::string& nome) {
    // Builds a new list and leaves the farm's own as it is. Upper and lower case count as the same
    // name: dropping "ANA" also drops "Ana".
    const std::string pequeno = texto::minusculo(nome);
    const Valor r = lista();
    for (const Valor& quem : f["auth"].elementos())
        if (texto::minusculo(quem.vista()) != pequeno) r.juntar(quem);
    return r;
}

// Stricter than barrado: guests who may change the farm still cannot invite others.
Valor FazendasServidor::autorizar(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = fazenda(m["id"].texto());
    if (f.nulo() || f["donoId"].inteiro() != cx->pers_id()) return recusa("Só o dono da fazenda autoriza.");
    const std::string nick = nick_do_convidado(m["nick"].vista());
    if (nick.empty()) return recusa("Digite o nick do jogador.");
    if (texto::minusculo(nick) == texto::minusculo(cx->pers->nome)) return recusa("Você já é o dono.");
    // The name is taken out in either case. Without `add` that is the whole removal; with it the
    // name is appended again, so inviting somebody twice leaves one entry, in the newest spelling.
    const Valor auth = sem_convidado(f, nick);
    if (JS::v(m["add"])) {
        // Whoever takes a free name later is somebody else.
        if (s_.social->alvo_de(dic({{"nome", nick}})).nulo()) return recusa("Jogador não encontrado.");
        // Counted after the name was taken out: with 50 guests, inviting one of them again sees 49
        // and passes, while a new one sees 50 and is refused.
        if (auth.tamanho() >= CONVIDADOS_MAX)
            return recusa(frase("No máximo %d pessoas numa fazenda.", Valor(CONVIDADOS_MAX)));
        auth.juntar(nick);
    }
    // Changed in a clone, so that a failed save leaves the farm as it was.
    const Valor nova = f.clonar();
    nova.por("auth", auth);
    return trocar(nova, feito({{"auth", auth}}));
}

// --- fields, pens and the gate ---

Valor FazendasServidor::mudar_quadra(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = fazenda(m["id"].texto());
    if (const std::string nao = barrado(cx, f); !nao.empty()) return recusa(nao);
    const auto g = RegrasCercado::grade(f["kind"].vista(), f["size"].real());
    const auto q = Quina::ler(m["key"].vista());
    // Indices run from 0 to n - 1, and the plots in `presas` cannot be switched. A key that can't
    // be read gets the same refusal as one outside the grid.
    if (!g || !q || q->i < 0 || q->j < 0 || q->i >= g->n || q->j >= g->n || g->presas.contains(q->chave()))
        return recusa("Quadra inválida.");
    const Valor nova = f.clonar(), quadras = nova.dic_em("quadras");
    // Any value other than "plantacao" asks for a pen. Only pens are written down; a field is a
    // plot without an entry, which is why going back to field removes the key.
    const bool cercado = m["val"].vista() != "plantacao";
    // A plot that already is a pen skips the search through the farmers' records.
    if (cercado && quadras[q->chave()].vista() != CERCADO && tem_planta(f, lista({q->chave()})))
        return recusa(TEM_PLANTA);
    if (cercado)
        quadras.por(q->chave(), CERCADO);
    else
        quadras.tirar(q->chave());
    return trocar(nova, feito());
}

// Plants lie in the records of those who planted them, not in the farm, so each farmer of this
// farm has to be looked up, online or not.
bool FazendasServidor::tem_planta(const Valor& f, const Valor& quadras) {
    const std::string fid = f["id"].texto();
    if (quadras.vazio()) return false;
    return std::ranges::any_of(s_.plantas->de_quem(fid), [&](int64_t quem) {
        const Valor ch = ficha_de(quem);
        return ch.eh_dic() && s_.plantas->tem_planta(ch, fid, quadras);
    });
}

Valor FazendasServidor::mudar_cercado(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = fazenda(m["id"].texto());
    if (const std::string nao = barrado(cx, f); !nao.empty()) return recusa(nao);
    const std::string_view tipo = f["kind"].vista();
    const double parte = JS::num(m["frac"]);
    const std::vector<double> opcoes = RegrasCercado::opcoes(tipo);
    // Only the exact fractions offered for this kind of farm pass; NaN equals none of them and is
    // refused as well.
    if (std::ranges::find(opcoes, parte) == opcoes.end())
        return recusa("Quantidade inválida para esse tamanho de fazenda.");
    // `quadras` replaces the old pens altogether, while `novas` holds only what has to be free of
    // plants. With pens A and B and a choice of B and C, `novas` is just C, and A becomes field
    // again.
    const Valor quadras = dic(), novas = lista();  // all pens; those that were field until now
    for (const std::string& q : RegrasCercado::quadras(tipo, f["size"].real(), parte)) {
        quadras.por(q, CERCADO);
        if (f["quadras"][q].vista() != CERCADO) novas.juntar(q);
    }
    const std::string fid = f["id"].texto();
    Valor r;
    // Uprooting and saving share one transaction, so that nobody loses plants for pens that were
    // never stored. Uprooting happens only on request and before the check; without it, any plant
    // on a new pen stops the change.
    const bool ok = s_.banco.transacao([&] {
        if (JS::v(m["arrancar"]) && !novas.vazio())
            for (const int64_t quem : s_.plantas->de_quem(fid))
                s_.mex->mexer(quem, [&](const Valor& ch) { s_.plantas->arrancar(ch, fid, novas); },
                              {.sem_aviso = true});
        if (tem_planta(f, novas)) return r = recusa(TEM_PLANTA), false;
        const Valor nova = f.clonar();
        nova.por("quadras", quadras);
        r = trocar(nova, feito({{"quadras", quadras}}));
        return !r.tem("erro");
    });
    // If `r` carries no error although the transaction failed, the steps went well but storing
    // them did not.
    if (!ok) return r.tem("erro") ? r : recusa(NAO_GRAVOU);
    s_.banco.registrar(
        cx, "fazenda:cercado",
        frase("%s: %s %s → %s", cx->pers->nome, tipo, fid, RegrasCercado::nome_da_parte(parte)));
    return r;
}

Valor FazendasServidor::virar_porteira(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = fazenda(m["id"].texto());
    if (const std::string nao = barrado(cx, f); !nao.empty()) return recusa(nao);
    const std::string lado = m["lado"].texto();
    if (lado != "baixo" && lado != "cima" && lado != "esq" && lado != "dir") return recusa("Lado inválido.");
    const Valor nova = f.clonar();
    nova.por("porteira", lado);
    const Valor r = trocar(nova, feito({{"porteira", lado}}));
    if (!r.tem("erro"))
        s_.banco.registrar(cx, "fazenda:porteira",
                           frase("%s: %s %s → porteira %s", cx->pers->nome, f["kind"], f["id"], lado));
    return r;
}

// --- giving it up ---

Valor FazendasServidor::ficha_de(int64_t id) {
    if (const Conexao::Ref cx = s_.presentes.do_personagem(id)) return cx->ch;
    const auto guardada = s_.pers->abrir(id);
    return guardada ? (*guardada)["character"] : Valor();
}

// The farm ends, and its scroll goes back to its owner.
Valor FazendasServidor::devolver(const Valor& f, DaFazenda volta, const std::string& motivo, Cheia cheia) {
    const std::string fid = f["id"].texto(), pergaminho = Obras::pergaminho_de(f["kind"].texto());
    Valor r;
    bool sobrou = false;
    const bool ok = s_.banco.transacao([&] {
        if (!leiloes.cancelar(f) || !registro_.apagar(fid)) return false;
        r = sincronizar_homes(
            f["donoId"].inteiro(),
            [&](const Valor& ch) {
                const bool cabe = RegrasItens::cabe(ch["inventory"], pergaminho, 1);
                // `cheia` decides what happens when the scroll does not fit: Recusa stops the
                // whole return, Sobra leaves the scroll out and reports `sobrou`, and otherwise
                // RegrasItens::devolver is left to place it.
                if (!cabe && cheia == Cheia::Recusa)
                    return "Mochila cheia: libere 1 espaço para o pergaminho voltar.";
                sobrou = !cabe && cheia == Cheia::Sobra;
                if (!pergaminho.empty() && !sobrou) RegrasItens::devolver(ch, pergaminho);
                if (volta.materiais)
                    for (const auto& [item, n] : f["trouxe"].itens())
                        RegrasItens::devolver(ch, item, n.real());
                s_.plantas->devolver_da_fazenda(ch, fid, volta);
                return "";
            },
            motivo);
        if (r.tem("erro")) return false;
        esvaziar(f);
        return true;
    });
    if (!ok) return r.tem("erro") ? r : recusa(NAO_GRAVOU);
    avisar(fid, {});
    return feito({{"pergaminho", pergaminho}, {"sobrou", sobrou}});
}

// An ordinary farm gives back its scroll and animals, and only if the pack has room for the
// scroll. A training farm also returns seeds and building materials and isn't stopped by a full
// pack, but its course must have been completed first.
Valor FazendasServidor::remover(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = fazenda(m["id"].texto());
    if (f.nulo() || f["donoId"].inteiro() != cx->pers_id()) return recusa("Só o dono remove a fazenda.");
    // devolver would cancel the auction by itself; here the owner has to do that first.
    if (!f["leilao"].nulo()) return recusa("Ela está no leilão: cancele o leilão antes de remover.");
    if (Obras::pergaminho_de(f["kind"].texto()).empty()) return recusa("Pergaminho não encontrado.");
    const bool de_treino = JS::v(m["treino"]);
    if (de_treino && treino.curso_feito_em(f) <= 0)
        return recusa("Esta fazenda não é de treino (ou a última missão da fazenda ainda não foi entregue).");
    const Valor r = devolver(f, {.animais = true, .sementes = de_treino, .materiais = de_treino}, "fazenda",
                             de_treino ? Cheia::Cofre : Cheia::Recusa);
    if (!r.tem("erro"))
        s_.banco.registrar(cx, "fazenda:remover", frase("%s: %s %s", cx->pers->nome, f["kind"], f["id"]));
    return r;
}
