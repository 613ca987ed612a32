/*
 * Leads two players from the request for a trade to the exchange of their goods. pedir sends an
 * invitation, abrir makes a trade of the accepted one, oferta sets what a side gives, and the
 * second confirmation runs executar, which checks all again and has gravar write it in one
 * transaction. Offers are promises: the goods stay in the bags until then, so each offer is held
 * against the bag again and again. trocas_ keeps the trades by number and de_quem_ leads from a
 * player to his, so the two must change together. Each change raises `ver` and takes back both
 * confirmations, so a yes counts for exactly what was on the screen.
 */
#include "servidor/jogo/social/trocas.h"

#include <algorithm>

#include "comum/ajustes.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* NAO_TROCA = "Você não está numa troca.";

struct Regras {
    // The same fallback that SocialServidor::estado tells the client.
    double itens_max = 12;
    Valor proibidos;

    void campos(auto&& f) { f.ou("itensMax", itens_max), f("proibidos", proibidos); }
};
const Regras& regras() { return ajustes<Regras>("servidor", "social", "troca"); }

// What the row of the trade keeps of one side. The slot is left out, as it means nothing once the
// bag has changed.
Valor dado(const Valor& itens, double bronze) {
    const Valor r = lista();
    for (const Valor& l : itens.elementos())
        r.juntar(dic({{"id", l["id"]}, {"qtd", l["qtd"]}, {"meta", l["meta"]}}));
    return dic({{"itens", r}, {"bronze", bronze}});
}

// One side in words for the log, such as "A ×2, B ×1", or "nada" for a side that gives nothing.
std::string por_extenso(const Valor& itens, double bronze) {
    std::string r;
    for (const Valor& l : itens.elementos())
        r += (r.empty() ? "" : ", ") + frase("%s ×%s", RegrasItens::nome(l["id"].vista()), l["qtd"]);
    if (bronze > 0) r += (r.empty() ? "" : ", ") + frase("%s ouro", Valor(bronze));
    return r.empty() ? "nada" : r;
}

}  // namespace

Valor Trocas::Lado::valor() const {
    return dic({{"persId", id}, {"nome", nome}, {"itens", itens.clonar()}, {"bronze", bronze}, {"ok", ok}});
}

// All lines are taken from one copy of the bag, so what one line used is gone for the next. The
// real bag is untouched.
bool Trocas::Lado::vale(const Valor& ch) const {
    const Valor bolsa = ch["inventory"].clonar();
    return RegrasItens::bronze(ch) >= bronze && std::ranges::all_of(itens.elementos(), [&](const Valor& l) {
               return RegrasItens::tirar_linha(bolsa, l);
           });
}

// Cuts the offer down to what the bag still covers. A line that no longer comes off whole is
// dropped, not reduced; money shrinks to what is left, so 100 offered with 60 in the pocket
// becomes 60. The confirmations stay as they are: the caller follows with rever.
void Trocas::Lado::aparar(const Valor& ch) {
    const Valor bolsa = ch["inventory"].clonar(), restam = lista();
    for (const Valor& l : itens.elementos())
        if (RegrasItens::tirar_linha(bolsa, l)) restam.juntar(l);
    itens = restam, bronze = std::min(bronze, RegrasItens::bronze(ch));
}

// The pointer leads into trocas_ and is dead once acabar has run. A player in de_quem_ whose trade
// is missing from trocas_ would make `at` throw.
Trocas::Troca* Trocas::troca(int64_t quem) {
    const auto it = de_quem_.find(quem);
    return it == de_quem_.end() ? nullptr : &trocas_.at(it->second);
}

bool Trocas::proibido(const Valor& item) const {
    return RegrasItens::proibido(item.vista(), regras().proibidos);
}

Valor Trocas::estado(int64_t id) const {
    const auto it = de_quem_.find(id);
    if (it == de_quem_.end()) return {};
    const Troca& t = trocas_.at(it->second);
    // Side 0 asked for the trade and side 1 accepted it; each player sees himself as "eu" and the
    // other as "outro".
    const size_t eu = t.lados[0].id == id ? 0 : 1;
    return dic(
        {{"id", t.id}, {"ver", t.ver}, {"eu", t.lados[eu].valor()}, {"outro", t.lados[1 - eu].valor()}});
}

// Each side gets its own view, and the state goes out before the line in the log that speaks of
// it.
void Trocas::contar(const Troca& t, const std::string& aviso) {
    for (const Lado& l : t.lados) {
        s_.social->avisar(l.id, "troca:estado", estado(l.id));
        if (!aviso.empty()) s_.social->dizer(l.id, aviso);
    }
}

void Trocas::rever(Troca& t, const std::string& aviso) {
    // Count and confirmations change before contar, which sends both. A confirmation for version 4
    // that arrives when this has made it 5 is turned down by confirmar.
    ++t.ver;
    for (Lado& l : t.lados) l.ok = false;
    contar(t, aviso);
}

void Trocas::acabar(const Troca& t, const Valor& fim) {
    // The number and both players are copied first, because t lives in trocas_ and dies with the
    // erase. Each player is out of the trade before he hears that it ended. `fim` must be a
    // dictionary, for the number is written into it.
    const int64_t id = t.id;
    const std::array<int64_t, 2> quem = {t.lados[0].id, t.lados[1].id};
    fim.por("id", id);
    trocas_.erase(id);
    for (const int64_t q : quem) de_quem_.erase(q), s_.social->avisar(q, "troca:fim", fim);
}

// --- coming together ---

Valor Trocas::pedir(const Conexao::Ref& cx, const Valor& m) {
    // Somebody who is not found has no name to show, and is answered as "Esse jogador" who is not
    // online.
    const Valor alvo = s_.social->alvo_de(m);
    const std::string nome = JS::ou(alvo["nome"], "Esse jogador");
    const Conexao::Ref outro = s_.presentes.do_personagem(alvo["id"].inteiro());
    if (!outro) return recusa(frase("%s não está online.", nome));
    if (outro == cx) return recusa("Você não pode trocar com você mesmo.");
    // abrir asks all this again, since much can change between the invitation and the yes.
    if (Personagem::preso(cx->ch) || Personagem::preso(outro->ch)) return recusa("Preso não troca.");
    if (troca(cx->pers_id())) return recusa("Você já está numa troca.");
    if (troca(outro->pers_id())) return recusa(frase("%s já está numa troca.", nome));
    if (!s_.social->perto(cx, outro)) return recusa(frase("Chegue perto de %s para trocar.", nome));
    return s_.social->convidar("troca", cx, outro);
}

Valor Trocas::abrir(const Conexao::Ref& cx, const Valor& convite) {
    const std::string nome = convite["deNome"].texto();
    // `cx` is the one who accepts; the invitation names the one who asked.
    const Conexao::Ref quem_pediu = s_.presentes.do_personagem(convite["de"].inteiro());
    if (!quem_pediu) return recusa(frase("%s não está mais online.", nome));
    // de_quem_ has room for one trade per player: a second would overwrite the first and leave it
    // in trocas_ with nobody able to reach it.
    if (troca(cx->pers_id()) || troca(quem_pediu->pers_id()))
        return recusa("Um dos dois já está numa troca.");
    if (!s_.social->perto(cx, quem_pediu)) return recusa(frase("Chegue perto de %s para trocar.", nome));
    if (Personagem::preso(cx->ch) || Personagem::preso(quem_pediu->ch)) return recusa("Preso não troca.");

    // Nothing is refused from here on, so no half-made trade stays behind.
    Troca& t = trocas_[++ultima_];
    t.id = ultima_;
    t.lados[0].id = quem_pediu->pers_id(), t.lados[0].nome = quem_pediu->pers->nome;
    t.lados[1].id = cx->pers_id(), t.lados[1].nome = cx->pers->nome;
    // Must come before contar: estado finds the trade through de_quem_, and would send null to
    // both.
    for (const Lado& l : t.lados) de_quem_[l.id] = t.id;
    contar(t);
    s_.banco.registrar(cx, "troca:abrir", frase("%s × %s", t.lados[0].nome, t.lados[1].nome));
    return feito({{"troca", t.id}});
}

// --- what each gives ---

Valor Trocas::oferta(const Conexao::Ref& cx, const Valor& m) {
    // An offer replaces the one before as a whole. It is gathered apart and set at the end, so a
    // refusal halfway leaves the old offer and the confirmations as they were.
    Troca* t = troca(cx->pers_id());
    if (!t) return recusa(NAO_TROCA);
    const double max = regras().itens_max;
    if (static_cast<double>(m["itens"].elementos().size()) > max)
        return recusa(frase("No máximo %d itens de cada lado.", Valor(max)));

    const Valor itens = lista(), &bolsa = cx->ch["inventory"];
    std::vector<int64_t> usados;
    for (const Valor& l : m["itens"].elementos()) {
        // The request names just slot and amount; what the item is gets read from the bag, never
        // from the client.
        const auto slot = SocialServidor::inteiro(l["slot"]), qtd = SocialServidor::inteiro(l["qtd"]);
        // A slot may come once. With 5 in it, two lines of 5 would each pass the check of the
        // amount below.
        if (!slot || std::ranges::count(usados, *slot) > 0) return recusa("Oferta inválida.");
        usados.push_back(*slot);
        const Valor& lugar = bolsa[*slot];
        if (!lugar["id"].eh_texto() || lugar["id"].vista().empty())
            return recusa("Esse espaço da mochila está vazio.");
        if (RegrasItens::travado(lugar["meta"])) return recusa(RegrasItens::MSG_TRAVADO);
        // A missing amount reads as 0 and is refused like any below 1.
        if (!qtd || *qtd < 1 || static_cast<double>(*qtd) > RegrasItens::quantos(lugar))
            return recusa(frase("Quantidade inválida de %s.", RegrasItens::nome(lugar["id"].vista())));
        if (const std::string nome = RegrasItens::nome(lugar["id"].vista()); proibido(lugar["id"]))
            return recusa(frase("%s não pode ser %s.", nome, texto::concorda("trocado", nome)));
        // The details are cloned, so the offer keeps them as they were when it was made.
        itens.juntar(
            dic({{"slot", *slot}, {"id", lugar["id"]}, {"qtd", *qtd}, {"meta", lugar["meta"].clonar()}}));
    }
    // Missing money reads as 0, so an offer of items alone needs no such field.
    const auto bronze = SocialServidor::inteiro(m["bronze"]);
    if (!bronze || *bronze < 0) return recusa("Dinheiro inválido.");
    if (static_cast<double>(*bronze) > RegrasItens::bronze(cx->ch))
        return recusa("Você não tem esse dinheiro.");

    Lado& eu = t->lado(cx->pers_id());
    eu.itens = itens, eu.bronze = static_cast<double>(*bronze);
    // Also takes back the other side's yes, so nobody can change his goods after it was given.
    rever(*t, "");
    return feito({{"ver", t->ver}});
}

void Trocas::mudou_mochila(const Conexao::Ref& cx) {
    Troca* t = troca(cx->pers_id());
    // A bag that still covers the offer changes nothing: picking up something else costs nobody
    // his confirmation.
    if (!t || !cx->ch.eh_dic() || t->lado(cx->pers_id()).vale(cx->ch)) return;
    t->lado(cx->pers_id()).aparar(cx->ch);
    rever(*t, frase("A mochila de %s mudou: confiram a troca de novo.", cx->pers->nome));
}

void Trocas::tick() {
    // Finds changes that nobody reported through mudou_mochila. That rewrites a trade in place and
    // removes none, so the walk over trocas_ stays valid.
    for (const auto& [_, t] : trocas_)
        for (const Lado& l : t.lados)
            if (const Conexao::Ref cx = s_.presentes.do_personagem(l.id)) mudou_mochila(cx);
}

Valor Trocas::confirmar(const Conexao::Ref& cx, const Valor& m) {
    Troca* t = troca(cx->pers_id());
    if (!t) return recusa(NAO_TROCA);
    // The client sends back the version he saw. If it is another, or no whole number, he is shown
    // the present one; contar and not rever, because nothing changed and the other's yes still
    // stands.
    if (SocialServidor::inteiro(m["ver"]) != t->ver) {
        contar(*t);
        return recusa("A troca mudou: confira de novo antes de confirmar.");
    }
    Lado& eu = t->lado(cx->pers_id());
    if (!eu.vale(cx->ch)) {
        // The offer itself is not cut here; mudou_mochila does that at its next turn.
        rever(*t, frase("A mochila de %s mudou: confiram a troca de novo.", eu.nome));
        return recusa("A sua mochila mudou: confira a oferta.");
    }
    eu.ok = true;
    // executar may end the trade, and then `t` points nowhere, so its answer is returned at once.
    if (t->lados[0].ok && t->lados[1].ok) return executar(*t);
    contar(*t);
    return feito({{"esperando", true}});
}

// --- changing hands ---

// Takes out before it puts in: what goes makes room for what comes.
std::string Trocas::aplicar(const Valor& ch, const Lado& meu, const Lado& dele) {
    // A handle on the bag inside ch, not a clone as in vale: what is taken and put here changes
    // ch. An empty text means success. After any other, ch may be half changed and must not be
    // kept.
    const Valor bolsa = ch["inventory"];
    for (const Valor& l : meu.itens.elementos())
        if (!RegrasItens::tirar_linha(bolsa, l))
            return frase("A mochila de %s mudou: confiram a troca de novo.", meu.nome);
    for (const Valor& l : dele.itens.elementos()) {
        const std::string_view id = l["id"].vista();
        const double qtd = l["qtd"].real();
        const Valor meta = l["meta"].clonar();
        // The whole amount has to go in; a part of it counts as no room.
        if (!RegrasItens::cabe(bolsa, id, qtd, meta) || RegrasItens::por(bolsa, id, qtd, meta) < qtd)
            return frase("A mochila de %s não tem espaço para a troca.", meu.nome);
    }
    RegrasItens::aparar(ch);
    // Paying comes before the limit is measured, so what goes out makes room: a full pocket that
    // gives 100 can take 80.
    if (!RegrasItens::pagar(ch, meu.bronze)) return frase("%s não tem esse dinheiro.", meu.nome);
    if (dele.bronze > cabe_no_bolso(ch)) return frase("%s passaria do máximo de dinheiro.", meu.nome);
    RegrasItens::receber(ch, dele.bronze);
    return "";
}

Valor Trocas::executar(Troca& t) {
    std::array<Conexao::Ref, 2> cx;
    for (size_t i = 0; i < 2; ++i) cx[i] = s_.presentes.do_personagem(t.lados[i].id);
    // Without both players the trade is over. The later refusals keep it open and just ask for new
    // confirmations.
    if (!cx[0] || !cx[1] || !cx[0]->ch.eh_dic() || !cx[1]->ch.eh_dic()) {
        acabar(t, dic({{"ok", false}, {"motivo", "Um dos dois saiu do jogo: troca cancelada."}}));
        return recusa("Troca cancelada.");
    }
    // Distance is not looked at when a side confirms, so this is where walking away stops the
    // trade.
    if (!s_.social->perto(cx[0], cx[1])) {
        rever(t, "Vocês se afastaram: cheguem perto e confirmem de novo.");
        return recusa("Longe demais para trocar.");
    }
    // The first side may have confirmed long before the second, so both bags are checked again,
    // not just that of the last to confirm.
    for (size_t i = 0; i < 2; ++i)
        if (!t.lados[i].vale(cx[i]->ch)) {
            rever(t, frase("A mochila de %s mudou: confiram a troca e confirmem de novo.", t.lados[i].nome));
            return recusa("A oferta mudou.");
        }
    // On copies first, so that the players read what is in the way.
    for (size_t i = 0; i < 2; ++i)
        if (const std::string nao = aplicar(cx[i]->ch.clonar(), t.lados[i], t.lados[1 - i]); !nao.empty()) {
            // Full bags and full pockets come to light here, before anything is written.
            rever(t, nao);
            return recusa(nao);
        }

    const auto& [a, b] = t.lados;
    int64_t numero = 0;
    std::string motivo;
    // A failure leaves the trade open for another try. The log gets the reason, the players a
    // general sentence.
    if (!gravar(t, numero, motivo)) {
        s_.banco.registrar(cx[0], "seguranca:troca-falhou", frase("%s × %s: %s", a.nome, b.nome, motivo));
        rever(t, "O servidor não conseguiu gravar a troca: nada mudou. Confirmem de novo.");
        return recusa("Não foi possível gravar a troca: nada mudou.");
    }
    // Written before acabar, because a and b are references into the trade that it erases.
    const std::string feita = frase("troca %d: %s deu %s · %s deu %s", numero, a.nome,
                                    por_extenso(a.itens, a.bronze), b.nome, por_extenso(b.itens, b.bronze));
    for (const Conexao::Ref& quem : cx) s_.banco.registrar(quem, "troca:feita", feita);
    acabar(t, dic({{"ok", true}, {"motivo", "Troca feita!"}, {"trocaId", numero}}));
    return feito({{"feita", true}, {"trocaId", numero}});
}

// Both characters and the row of the trade, or nothing.
bool Trocas::gravar(const Troca& t, int64_t& numero, std::string& motivo) {
    return s_.banco.transacao([&] {
        const auto& [a, b] = t.lados;
        // deA and deB are what each side gave; a is the one who asked for the trade. Without a
        // number the row was not written, and no character is touched.
        numero =
            s_.banco.inserir("INSERT INTO trocas (quando, aId, bId, deA, deB) VALUES (?, ?, ?, ?, ?)",
                             {Banco::agora(), a.id, b.id, dado(a.itens, a.bronze), dado(b.itens, b.bronze)});
        if (!numero) return motivo = s_.banco.erro(), false;
        for (size_t i = 0; i < 2; ++i) {
            // The same steps that were tried on copies, now on the characters themselves: side i
            // gives its own lines and receives those of 1 - i.
            const Valor r = s_.mex->mexer(
                t.lados[i].id, [&](const Valor& ch) { return aplicar(ch, t.lados[i], t.lados[1 - i]); },
                {.motivo = "troca"});
            // A character who is not in the world counts as a failure too. False on the second
            // side has to undo the row and the first side with it.
            if (r.tem("erro") || !JS::v(r["online"])) return motivo = JS::ou(r["erro"], "offline"), false;
        }
        return true;
    });
}

// --- the end ---

Valor Trocas::cancelar(const Conexao::Ref& cx, const Valor&) {
    // Either side may cancel, even after confirming. There is nothing to hand back, since the
    // goods never left the bags.
    const Troca* t = troca(cx->pers_id());
    if (!t) return recusa(NAO_TROCA);
    acabar(*t, dic({{"ok", false}, {"motivo", frase("%s cancelou a troca.", cx->pers->nome)}}));
    return feito();
}

void Trocas::saiu(const Conexao::Ref& cx) {
    // Leaving without a trade is the common case and does nothing.
    if (const Troca* t = troca(cx->pers_id()))
        acabar(*t,
               dic({{"ok", false}, {"motivo", frase("%s saiu do jogo: troca cancelada.", cx->pers->nome)}}));
}

void Trocas::separar(int64_t a, int64_t b) {
    Troca* t = troca(a);
    // Ends the trade only if the two are in the same one. If a trades with a third player, or
    // neither trades at all, nothing happens.
    if (t && t == troca(b)) acabar(*t, dic({{"ok", false}, {"motivo", "Troca cancelada."}}));
}
