/*
 * Runs a change on a copy or on an opened record, inside a transaction, and stores the result.
 * `mudar` picks the way: `juntar` when that character is already being changed, `mudar_viva` when
 * it is in the world, `mudar_guardada` otherwise. All go through `negado` for the transaction and
 * `rodar` for the call, which keeps `pilha_` as the list of running changes, innermost last. Undo
 * hooks bring memory back in step with the rows, and messages wait for the commit.
 */
#include "servidor/ficha/mexer.h"

#include <algorithm>
#include <utility>

#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/banco/banco.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/mesmas_partes.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/rede/presentes.h"
#include "servidor/rede/rede_servidor.h"
#include "servidor/rede/resultado.h"

namespace {

// Decides whether `versao` goes up: things and bronze count, while a change of level or xp alone
// leaves the number as it is.
bool mesmo_dono(const Valor& a, const Valor& b) {
    for (const char* lugar : Personagem::DONO)
        if (a[lugar] != b[lugar]) return false;
    return a["equipment"] == b["equipment"] && a["equipMeta"] == b["equipMeta"] && a["bank"] == b["bank"] &&
           a["currency"]["bronze"] == b["currency"]["bronze"];
}

Valor recusado(const std::string& texto) { return dic({{"erro", texto}, {"falha", texto}}); }

// What a player's game has been told of the longest parts. Who owns much land would else get half a megabyte
// for each bed that he sows, and for each egg.
struct Contado {
    Valor partes = dic();
};
constexpr const char* LONGAS[] = {"missoesSrv", "statsSrv"};

// Trims `servidor` in place and notes in `contado` what goes out. The first message carries both
// long parts, later ones only a part that differs from the one noted.
void so_o_novo(const Valor& contado, const Valor& servidor) {
    servidor.tirar("fazendaSrv");  // his game asks the farms themselves
    for (const char* chave : LONGAS) {
        const Valor agora = servidor[chave];
        if (contado.tem(chave) && contado[chave] == agora)
            servidor.tirar(chave);
        else
            contado.por(chave, agora);
    }
}

}  // namespace

Conexao::Ref Mexer::conexao_do(int64_t pers_id) const { return presentes_.do_personagem(pers_id); }

void Mexer::depois(std::function<void()> f) {
    if (pilha_.empty())
        f();
    else
        depois_.push_back(std::move(f));
}

void Mexer::acabou() {
    if (!pilha_.empty()) return;
    // The list is emptied before it runs: a function in it may call `mudar`, which ends here again
    // and must not find the same functions or alter the list being walked.
    for (const auto& f : std::exchange(depois_, {})) f();
}

// The function runs inside the transaction, so that the rows which it wrote go with a refusal.
Valor Mexer::negado(const std::function<bool(std::string& motivo)>& mudar) {
    // Null means accepted. A failure with a reason is the function's refusal; one without a reason
    // means that storing failed.
    std::string motivo;
    if (banco_.transacao([&] { return mudar(motivo); })) return {};
    if (!motivo.empty()) return recusado(motivo);
    return dic({{"erro", NAO_GRAVOU}, {"falha", "banco: " + banco_.erro()}});
}

Valor Mexer::mudar(int64_t id, const Mudanca& f, const OpcoesDeMexer& o) {
    // Searches the whole stack, not just its top: when 7 changes 9 and that changes 7 again, the
    // last one joins the first.
    for (size_t i = pilha_.size(); i-- > 0;)
        if (pilha_[i].id == id) return juntar(i, f, o);
    try {
        const auto cx = conexao_do(id);
        const Valor r = cx ? mudar_viva(cx, f, o) : mudar_guardada(id, f);
        acabou();
        return r;
    } catch (...) {
        // Work that was put off runs after an exception too; it would otherwise lie there until
        // some later change ended.
        acabou();
        throw;
    }
}

// The stack stays right whatever the function throws.
std::string Mexer::rodar(int64_t id, const Valor& ch, const Mudanca& f, std::vector<std::string>* avisos) {
    // `ch` goes in as a handle on the same dictionary, which is how a joining change finds the
    // copy that `f` is working on.
    pilha_.push_back({id, ch, {}});
    std::string motivo;
    try {
        motivo = f(ch);
    } catch (...) {
        pilha_.pop_back();
        throw;
    }
    if (avisos) *avisos = std::move(pilha_.back().avisos);
    pilha_.pop_back();
    return motivo;
}

Valor Mexer::mudar_viva(const Conexao::Ref& cx, const Mudanca& f, const OpcoesDeMexer& o) {
    const int64_t id = cx->pers_id();
    const Valor antes = cx->ch, ch = antes.clonar();
    const Valor nao = negado([&](std::string& motivo) {
        std::vector<std::string> avisos;
        if (motivo = rodar(id, ch, f, &avisos); !motivo.empty()) return false;
        RegrasItens::aparar(ch);
        // One message is enough for the whole change, under its own reason. When the outer change
        // is silent, the first reason of those that joined it is used: "loja" silent with "missao"
        // inside tells "missao".
        if (!o.sem_aviso) avisos = {o.motivo};

        auto& ficha = cx->estado<EstadoFicha>();
        // Registered before anything live changes. `ficha` is captured as a copy and so keeps the
        // old `versao`, for instance 41 when the line below makes it 42.
        banco_.ao_desfazer([cx, antes, ficha] { cx->ch = antes, cx->estado<EstadoFicha>() = ficha; });
        manter_mesmas_partes(antes, ch);
        cx->ch = ch;
        if (!mesmo_dono(antes, ch)) ++ficha.versao;
        if (!avisos.empty())
            banco_.depois_de_gravar([this, cx, motivo = avisos.front()] { avisar(cx, motivo); });
        // `false` from here rolls back, and the hook above returns the old record to the
        // connection.
        return pers_.gravar(cx, antes);
    });
    if (!nao.nulo()) return nao;
    return feito({{"online", true}, {"versao", cx->estado<EstadoFicha>().versao}});
}

Valor Mexer::mudar_guardada(int64_t id, const Mudanca& f) {
    const auto registro = pers_.abrir(id);
    if (!registro) return recusa("Personagem não encontrado.");
    const Valor ch = (*registro)["character"];
    if (!ch.eh_dic()) return recusa("Esse personagem ainda não entrou no jogo nenhuma vez.");
    const Valor nao = negado([&](std::string& motivo) {
        if (motivo = rodar(id, ch, f); !motivo.empty()) return false;
        RegrasItens::aparar(ch);
        // `ch` is a handle into `registro`, so storing the record stores the change. There is no
        // live copy, no `versao` and nobody to tell.
        return pers_.gravar(id, *registro);
    });
    return nao.nulo() ? feito({{"online", false}}) : nao;
}

Valor Mexer::juntar(size_t fora, const Mudanca& f, const OpcoesDeMexer& o) {
    const int64_t id = pilha_[fora].id;
    const Valor ch = pilha_[fora].ch, antes = ch.clonar();
    const Valor nao = negado([&](std::string& motivo) {
        // The outer function holds this same dictionary, so it is emptied and refilled in place;
        // replacing the handle would leave the outer one with the refused change. Trimming and
        // storing are left to the outer change.
        banco_.ao_desfazer([ch, antes] { ch.esvaziar(), ch.fundir(antes); });
        motivo = rodar(id, ch, f);
        return motivo.empty();
    });
    if (!nao.nulo()) return nao;
    // Handed to the change that it joined, which decides after its own end what the player is
    // told.
    if (!o.sem_aviso) pilha_[fora].avisos.push_back(o.motivo);
    const auto cx = conexao_do(id);
    if (!cx) return feito({{"online", false}});
    return feito({{"online", true}, {"versao", cx->estado<EstadoFicha>().versao}});
}

// Reads the record when the message goes out, not when the change was made: after two changes in
// one transaction both messages show the final state.
void Mexer::avisar(const Conexao::Ref& cx, const std::string& motivo) {
    const Valor servidor = dic();
    for (const char* chave : Personagem::DO_SERVIDOR) servidor.por(chave, cx->ch[chave]);
    so_o_novo(cx->estado<Contado>().partes, servidor);
    rede_.avisar(cx, "pers:atualizar",
                 dic({{"dono", Personagem::parte_dono(cx->ch)},
                      {"nivel", cx->ch["level"]},
                      {"xp", cx->ch["xp"]},
                      {"versao", cx->estado<EstadoFicha>().versao},
                      {"motivo", motivo},
                      {"servidor", servidor}}));
}
