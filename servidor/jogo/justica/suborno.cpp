// What the accused offers his judge. Nothing is held back meanwhile: it changes hands when the judge says yes, all of
// it or nothing, and binds him to nothing.
#include <algorithm>
#include <cmath>

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/justica/juri.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

// Lines of an offer beyond this number are ignored, not refused.
constexpr size_t ITENS_MAX = 12;

// Rounds down, so 2.9 becomes 2; anything that is not a finite number gives the default.
double inteiro(const Valor& v, double padrao) { return JS::finito(v) ? std::floor(JS::num(v)) : padrao; }

// Fills the judge's sheet line by line, so each line must fit beside those before it. A refusal
// may come when some lines are already in, so the caller must discard the change on any text
// returned.
std::string receber(const Valor& ch, const Julgamento::Suborno& s) {
    const Valor bolsa = ch["inventory"];
    for (const Valor& l : s.itens.elementos()) {
        const std::string_view id = l["id"].vista();
        const double qtd = l["qtd"].real();
        const Valor meta = l["meta"].clonar();
        if (!RegrasItens::cabe(bolsa, id, qtd, meta) || RegrasItens::por(bolsa, id, qtd, meta) < qtd)
            return "Sua mochila não tem espaço.";
    }
    if (s.bronze > cabe_no_bolso(ch)) return "Você passaria do máximo de dinheiro.";
    RegrasItens::receber(ch, s.bronze);
    return "";
}

// Takes money and items from the accused as they are now, which may differ from when he offered
// them. It stops at the first line that is no longer there.
std::string dar(const Valor& ch, const Julgamento::Suborno& s) {
    const auto itens = s.itens.elementos();
    const bool tem = RegrasItens::pagar(ch, s.bronze) && std::ranges::all_of(itens, [&](const Valor& l) {
                         return RegrasItens::tirar_linha(ch["inventory"], l);
                     });
    return tem ? "" : "O réu não tem mais o que ofereceu.";
}

}  // namespace

Valor Juri::oferecer(const Conexao::Ref& cx, const Valor& m) {
    Julgamento* j = em_fase(cx->pers_id(), Fase::Oferta);
    if (!j || j->reu != cx->pers_id()) return recusa("Não é hora de oferecer.");
    // A negative amount becomes 0, so an offer can't draw money from the judge.
    const double bronze = std::max(0.0, inteiro(m["bronze"], 0));
    if (bronze > RegrasItens::bronze(cx->ch)) return recusa("Ouro insuficiente.");

    const Valor itens = lista(), &bolsa = cx->ch["inventory"];
    const auto pedidos = m["itens"].elementos();
    std::vector<int64_t> usados;
    for (const Valor& l : pedidos.first(std::min(pedidos.size(), ITENS_MAX))) {
        const double slot = inteiro(l["slot"], -1), qtd = std::max(1.0, inteiro(l["qtd"], 1));
        const bool ha = slot >= 0 && slot < static_cast<double>(bolsa.tamanho());
        const auto qual = ha ? static_cast<int64_t>(slot) : 0;
        const Valor lugar = ha ? bolsa[qual] : Valor();
        // A slot outside the bag gives an empty place, whose unknown item is refused here. A slot
        // counts once: 5 pieces could otherwise be offered as 4 and again 4.
        if (RegrasItens::def(lugar["id"].vista()).nulo() || qtd > RegrasItens::quantos(lugar) ||
            std::ranges::count(usados, qual) > 0 || RegrasItens::travado(lugar["meta"]) ||
            s_.social->trocas.proibido(lugar["id"]))
            return recusa("Item inválido na oferta.");
        usados.push_back(qual);
        itens.juntar(
            dic({{"slot", qual}, {"id", lugar["id"]}, {"qtd", qtd}, {"meta", lugar["meta"].clonar()}}));
    }

    // With nothing on the table the judge has nothing to answer, so the trial skips that phase.
    if (bronze <= 0 && itens.vazio()) {
        j->anotar("Nenhum ouro ou item na negociação: não houve suborno.");
        passar(*j, Fase::Decide);
        return feito({{"nada", true}});
    }
    // Stored before the phase changes, because the judge's answer reads it there.
    j->suborno = {.bronze = bronze, .itens = itens};
    j->anotar("O réu ofereceu uma negociação ao juiz.");
    passar(*j, Fase::Suborno);
    return feito();
}

Valor Juri::responder_suborno(const Conexao::Ref& cx, const Valor& m) {
    Julgamento* j = em_fase(cx->pers_id(), Fase::Suborno);
    if (!j || j->papel(cx->pers_id()) != "juiz") return recusa("Não há negociação.");
    const bool aceita = JS::v(m["aceitar"]);
    // Delivery comes before the answer is noted. If it fails, the trial stays in this phase, and
    // the judge can make room and accept again, or decline.
    if (const std::string nao = aceita ? entregar(*j) : ""; !nao.empty()) return recusa(nao);
    j->suborno->aceito = aceita;
    j->anotar(frase("%s (JUIZ): %s", cx->pers->nome,
                    aceita ? "Aceito. Mas a decisão continua sendo minha." : "Recuso. Isto não muda nada."));
    passar(*j, Fase::Decide);
    return feito();
}

// Both sheets change in one transaction, the judge's first, and a failure of either fails it as a
// whole. r keeps the answer of the last change tried; if both went well and only the saving
// failed, it holds no error and the general message is given.
std::string Juri::entregar(const Julgamento& j) {
    Valor r;
    const auto mudar = [&](int64_t quem, std::string (*como)(const Valor&, const Julgamento::Suborno&)) {
        r = s_.mex->mexer(quem, [&](const Valor& ch) { return como(ch, *j.suborno); }, {.motivo = "suborno"});
        return !r.tem("erro");
    };
    const bool ok = s_.banco.transacao([&] { return mudar(j.juiz()->id, receber) && mudar(j.reu, dar); });
    return ok ? "" : JS::ou(r["erro"], std::string_view(NAO_GRAVOU));
}
