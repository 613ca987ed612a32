/*
 * Keeps the places of murders in memory and turns reports about them into a count on the killer's
 * sheet. A new place or a new report sends the whole map its list again, while drying only removes
 * entries. Reports are remembered per place, but the count in pkSrv adds up over all murders and
 * leads to the mark. The scroll works on the same pkSrv and lowers only the number of murders.
 */
#include "servidor/jogo/justica/pocas.h"

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* SECOU = "Essa poça já secou.";

struct Regras {
    double molhada_min = 30, distancia_px = 96, denuncias_para_marcar = 10;
    void campos(auto&& f) {
        f("pocaMin", molhada_min), f("pocaDistanciaPx", distancia_px);
        f("denunciasParaMarcar", denuncias_para_marcar);
    }
};
const Regras& regras() { return ajustes<Regras>("servidor", "pvp"); }

// The map is returned by reference, so it must be used before the position changes. Who has no
// position yet counts as being in the world map.
const std::string& mapa_de(const Conexao::Ref& cx) {
    static const std::string MUNDO = Posicao::MUNDO;
    const auto& pos = cx->estado<Presenca>().pos;
    return pos ? pos->mapa : MUNDO;
}

}  // namespace

void Pocas::marcar(const Conexao::Ref& vitima, const Conexao::Ref& por, bool navio) {
    const auto& onde = vitima->estado<Presenca>().pos;
    // Without a position there is nowhere to put it, and the murder leaves nothing to report.
    if (!onde) return;
    // The number is raised before use, so the first one is 1 and 0 stays free to mean none. The
    // killer's name is copied, so it can be shown and logged when he is gone.
    pocas_[++ultima_] = {.mapa = onde->mapa,
                         .tipo = navio ? "destrocos" : "sangue",
                         .x = onde->x,
                         .y = onde->y,
                         .assassino = por->pers_id(),
                         .nome = por->pers->nome,
                         .ate = JS::agora() + regras().molhada_min * MINUTO_MS,
                         .denunciaram = {}};
    avisar(onde->mapa);
}

void Pocas::secar() {
    std::erase_if(pocas_, [agora = JS::agora()](const auto& p) { return p.second.ate <= agora; });
}

// --- what is seen of them ---

Valor Pocas::as_de(const std::string& mapa, int64_t para) const {
    const Valor r = lista();
    for (const auto& [id, p] : pocas_) {
        // Dried ones may still be in the map until the next sweep, so each reader checks the time
        // for itself.
        if (p.mapa != mapa || p.ate <= JS::agora()) continue;
        r.juntar(dic({{"id", id},
                      {"x", JS::round(p.x)},
                      {"y", JS::round(p.y)},
                      {"nome", p.nome},
                      {"ate", p.ate},
                      {"n", p.denunciaram.size()},
                      {"tipo", p.tipo}}));
        // The key is set on the entry just added and is simply absent for everybody else.
        if (p.assassino == para) r[r.tamanho() - 1].por("meu", true);
    }
    return r;
}

void Pocas::mostrar_a(const Conexao::Ref& cx) {
    s_.rede.avisar(cx, "pvp:pocas", dic({{"l", as_de(mapa_de(cx), cx->pers_id())}}));
}

// A killer sees which are his; to all others the same is told.
void Pocas::avisar(const std::string& mapa) {
    // Killers get a list built for them alone. The others share a single one, built for id 0,
    // which spares a list for each player.
    std::set<int64_t> assassinos;
    for (const auto& [id, p] : pocas_) assassinos.insert(p.assassino);
    std::vector<Conexao::Ref> outros;
    for (const Conexao::Ref& cx : s_.mundo->todos_em(mapa))
        assassinos.contains(cx->pers_id()) ? mostrar_a(cx) : outros.push_back(cx);
    s_.rede.avisar(outros, "pvp:pocas", dic({{"l", as_de(mapa, 0)}}));
}

Valor Pocas::ver(const Conexao::Ref& cx, const Valor&) {
    return feito({{"l", as_de(mapa_de(cx), cx->pers_id())}});
}

// --- what comes of them ---

Valor Pocas::denunciar(const Conexao::Ref& cx, const Valor& m) {
    // A number that is not finite becomes 0, which no place ever has, and ends in the same refusal
    // as a dried one.
    const auto achada = pocas_.find(JS::finito(m["poca"]) ? m["poca"].inteiro() : 0);
    if (achada == pocas_.end() || achada->second.ate <= JS::agora()) return recusa(SECOU);
    Poca& p = achada->second;
    if (!MundoServidor::perto_de(cx, p.mapa, p.x, p.y, regras().distancia_px))
        return recusa("Chegue perto da poça para denunciar.");
    // Accounts are compared, not characters: another character of the same account can neither
    // report twice nor report its own killer.
    const int64_t conta = cx->conta->id;
    if (s_.pers->conta(p.assassino) == conta) return recusa("Você não pode denunciar a si mesmo.");
    if (p.denunciaram.contains(conta)) return recusa("Você já denunciou esta morte.");

    double denuncias = 0;
    bool marcou = false;
    const Valor r =
        s_.mex->mexer(p.assassino,
                      [&](const Valor& ch) {
                          const Valor pk = ch.dic_em("pkSrv");
                          // With 9 reports before and a threshold of 10, this one makes 10 and
                          // sets the mark. The eleventh still counts, but marcou stays false, so
                          // the mark is announced once.
                          pk.por("denuncias", denuncias = pk["denuncias"].real() + 1);
                          marcou = !JS::v(pk["marcado"]) && denuncias >= regras().denuncias_para_marcar;
                          if (marcou) pk.por("marcado", true);
                      },
                      {.motivo = "denuncia"});
    if (r.tem("erro")) return r;
    // Noted only after the sheet has changed, so a failed report can be tried again, and before
    // the map is told, so the number shown includes it.
    p.denunciaram.insert(conta);
    s_.banco.registrar("pvp:denuncia", cx->conta_id(), {},
                       frase("%s denunciou %s (%s)%s", cx->pers->nome, p.nome, denuncias,
                             marcou ? " — MARCADO para julgamento" : ""));
    avisar(p.mapa);
    // The count has already been changed by character id; only this notice needs him to be
    // present.
    if (const auto ele = s_.presentes.do_personagem(p.assassino))
        s_.pvp->enviar_pk(
            ele, marcou
                     ? dic({{"aviso",
                             "Você foi MARCADO para julgamento: na próxima morte vai direto para o júri."}})
                     : dic());
    return feito({{"denuncias", denuncias}, {"marcado", marcou}});
}

// Fewer murders make the next one weigh less. Red name and mark stay.
Valor Pocas::redencao(const Conexao::Ref& cx, const Valor& m) {
    const std::string item = m["id"].texto();
    if (RegrasItens::def(item)["use"].vista() != "redencao")
        return recusa("Isso não é Pergaminho de Redenção.");
    // Refused before anything is taken, so no scroll is spent on a count that is already zero.
    if (cx->ch["pkSrv"]["mortes"].real() <= 0) return recusa("Sua contagem de PK já está zerada.");
    const double menos = JS::ou(dados().obter("game")["pvp"]["pergaminhoReduz"], 10.0);
    // The scroll is taken and the count lowered in one change of the sheet. A text returned from
    // it refuses the change.
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      if (!RegrasItens::tirar(ch["inventory"], item, 1))
                                          return "A mochila mudou: tente de novo.";
                                      const Valor& pk = ch["pkSrv"];
                                      // Never below zero: with a reduction of 10, 14 murders
                                      // become 4, and 4 become 0.
                                      pk.por("mortes", std::max(0.0, pk["mortes"].real() - menos));
                                      return "";
                                  },
                                  {.motivo = "redencao"});
    if (r.tem("erro")) return r;
    s_.pvp->enviar_pk(cx);
    return feito({{"pk", cx->ch["pkSrv"].clonar()}});
}
