#include "servidor/jogo/coleta/troncos.h"

#include <algorithm>
#include <vector>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "servidor/jogo/coleta/ganho.h"
#include "servidor/jogo/coleta/limites_de_coleta.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr double CHANCE = 0.001, XP = 40;
constexpr size_t TRONCOS_MAX = 5000;

Valor regra() { return dados().obter("resources")["raio"]; }

std::vector<std::string> missoes_com_tronco() {
    std::vector<std::string> r;
    for (const Valor& m : dados().obter("quests")["quests"].elementos())
        if (JS::v(m["raioMissao"])) r.push_back(m["id"].texto());
    return r;
}

// Every stroke at a tree asks for this.
bool pede_tronco(const Valor& ch) {
    static thread_local Derivado<std::vector<std::string>> quais(missoes_com_tronco);
    const Valor& aceitas = ch["missoesSrv"]["aceitas"];
    return std::ranges::any_of(quais(), [&](const std::string& id) { return aceitas.tem(id); });
}

}  // namespace

void TroncosDeRaio::sortear(const NosDeColeta::Peca& arvore, double ate) {
    // Without an item in the data nothing is drawn. With a chance of 0.001, a draw of 0.0005
    // leaves a trunk and one of 0.001 does not.
    if (!JS::v(regra()["item"]) || s_.acaso() >= JS::ou(regra()["chance"], CHANCE)) return;
    // `ate` is in the future: it becomes `desde`, and the trunk stays hidden until the tree's
    // first charge is back.
    todos_[arvore.oid] = {ate, arvore.x, arvore.y};
    // Over the cap, those that have been open for a day or longer go; younger ones stay, even if
    // the table remains too large.
    if (todos_.size() > TRONCOS_MAX)
        std::erase_if(todos_,
                      [velho = JS::agora() - DIA_MS](const auto& t) { return t.second.desde <= velho; });
}

bool TroncosDeRaio::para_missao(const Conexao::Ref& cx, const Valor& ch, const NosDeColeta::Peca& arvore) {
    if (!JS::v(regra()["item"]) || !pede_tronco(ch)) return false;
    // Taking the trunk sets `pego` but leaves `oid`, so no second one is made for him while this
    // state lasts.
    if (!cx->estado<DaMissao>().oid.empty()) return false;
    s_.banco.depois_de_gravar([cx, arvore] {
        // Open from this moment, unlike a shared one, and at the tree he has just struck.
        cx->estado<DaMissao>() = {arvore.oid, {JS::agora(), arvore.x, arvore.y}, false};
    });
    return true;
}

const TroncosDeRaio::DaMissao* TroncosDeRaio::da_missao(const Conexao::Ref& cx, const Valor& ch) const {
    const auto* t = cx->estado_ou_nada<DaMissao>();
    // The mission is asked for again, so his trunk disappears from view once the mission is no
    // longer among the accepted.
    return t && !t->oid.empty() && !t->pego && pede_tronco(ch) ? t : nullptr;
}

Valor TroncosDeRaio::ver(const Conexao::Ref& cx, const Valor& ch) const {
    const Valor r = dic();
    for (const auto& [oid, t] : todos_)
        if (t.desde <= JS::agora()) r.por(oid, t.desde);
    if (const auto* dele = da_missao(cx, ch)) r.por(dele->oid, dele->tronco.desde);
    return r;
}

Valor TroncosDeRaio::pegar(const Conexao::Ref& cx, const Valor& ch, const Valor& m) {
    const Valor r = regra(), def = RegrasItens::def(r["item"].vista());
    if (!def.eh_dic()) return recusa("Sem raio nos dados.");
    // Only the id is taken from the request; the place comes from the stored trunk.
    const std::string oid = NosDeColeta::dita(m).oid;
    if (oid.empty()) return recusa("Ponto inválido.");

    const auto* dele = da_missao(cx, ch);
    // His own goes first: if a shared trunk lies at the same tree, it stays for the next taker.
    const bool da_missao_dele = dele && dele->oid == oid;
    const auto t = todos_.find(oid);
    if (!da_missao_dele && (t == todos_.end() || t->second.desde > JS::agora()))
        return recusa("Não há tronco energizado aqui.");

    const LimitesDeColeta& regras = LimitesDeColeta::agora();
    // `t` may be the end of the table when the trunk is his, so it is followed only in the other
    // case.
    const Tronco onde = da_missao_dele ? dele->tronco : t->second;
    if (!MundoServidor::perto_de(cx, Posicao::MUNDO, onde.x, onde.y, regras.distancia_px))
        if (const Valor nao = s_.seg->suspeita(cx, "raio-longe", "tronco energizado longe demais");
            !nao.nulo())
            return nao;
    if (!Seguranca::janela(cx, "raio", regras.raios_por_hora, HORA_MS))
        if (const Valor nao = s_.seg->suspeita(cx, "raio-rapido", "troncos energizados demais por hora");
            !nao.nulo())
            return nao;

    const double qtd = JS::ou(r["qtd"], 1.0);
    // A full bag refuses before the callback is set, and the trunk stays where it is.
    if (const std::string nao = guardar_ganho(ch, r["item"].vista(), qtd); !nao.empty()) return recusa(nao);
    // Keeps the id rather than the iterator, which another erase could make invalid before the
    // save is done.
    s_.banco.depois_de_gravar([this, cx, oid, da_missao_dele] {
        if (da_missao_dele)
            cx->estado<DaMissao>().pego = true;
        else
            todos_.erase(oid);
    });
    return dic({{"item", r["item"]},
                {"nome", def["name"]},
                {"qtd", qtd},
                {"ate", da_missao_dele ? 0 : JS::agora() + RegrasColeta::rebrota_ms()},
                {"prof", s_.progresso->dar_xp_prof(ch, "lenhador", JS::ou(r["xp"], XP))},
                {"evento", dic({{"t", "coletar"}, {"tipo", "raio"}, {"item", r["item"]}, {"qtd", qtd}})}});
}
