/*
 * Checks a hero's wish to travel, takes the fare and has him carried to another totem. A request
 * names a region, and the code looks it up, asks preso_aqui whether something holds him back, and
 * leaves payment and departure to viajar. Where he stands is read from the position kept with his
 * connection, not from the request. Refusals come before the payment, so they cost him nothing.
 */
#include "servidor/jogo/oficios/viagens.h"

#include <algorithm>

#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/servidor.h"

namespace {

// Without a known position the answer is "", so such a hero counts as standing at no totem.
std::string totem_aqui(const Conexao::Ref& cx) {
    const auto& onde = cx->estado<PosicaoSalva>().mundo;
    return onde ? RegrasBalcao::totem_em(*onde) : "";
}

// What keeps him where he is, or "": before a totem he reads where that package lies.
std::string preso_aqui(const Atendimento& a) {
    const Valor& ch = a.ch;
    const auto ha_em = [&](const char* onde) {
        return std::ranges::any_of(ch[onde].elementos(),
                                   [](const Valor& l) { return RegrasItens::eh_pacote(l["id"].vista()); });
    };
    // leva_pacote decides whether he is held; the two searches merely pick the sentence. What is
    // neither in the bag nor in the vehicle's load is reported as lying in the ship.
    if (RegrasItens::leva_pacote(ch))
        return ha_em("inventory")      ? "Teleporte bloqueado: você está carregando um pacote."
               : ha_em("vehicleCargo") ? "Teleporte bloqueado: há pacote na carga do seu transporte."
                                       : "Teleporte bloqueado: há pacote no porão do navio.";
    if (JS::v(ch["vehicle"])) return "Teleporte bloqueado: desça do transporte antes de viajar.";
    return TeleServidor::impedido(*a.cx);
}

}  // namespace

Valor Viagens::salvar(const Atendimento& a) {
    const std::string regiao = a.m["regiao"].texto();
    if (!RegrasBalcao::totens().tem(regiao)) return recusa("Totem desconhecido.");
    // An administrator may save a totem from afar, but the region must exist for him too.
    if (regiao != totem_aqui(a.cx) && !a.cx->admin())
        return recusa("Chegue perto do Teleportador para viajar.");
    a.ch.por("tpSalvo", regiao);
    return dic({{"regiao", regiao}});
}

Valor Viagens::a_regiao(const Atendimento& a) {
    const std::string regiao = a.m["regiao"].texto();
    if (!RegrasBalcao::totens().tem(regiao)) return recusa("Destino desconhecido.");
    if (const std::string nao = preso_aqui(a); !nao.empty()) return recusa(nao);
    if (regiao == totem_aqui(a.cx)) return recusa("Você já está nessa região.");
    return viajar(a, regiao, RegrasBalcao::no_totem(regiao));
}

Valor Viagens::a_capital(const Atendimento& a) {
    if (const std::string nao = preso_aqui(a); !nao.empty()) return recusa(nao);
    const std::string regiao = a.m["regiao"].texto();
    if (!RegrasBalcao::capital(regiao)) return recusa("Escolha uma capital de destino.");
    return viajar(a, regiao, RegrasBalcao::na_capital(regiao));
}

Valor Viagens::viajar(const Atendimento& a, const std::string& regiao, Vec2 la) {
    const auto& aqui = a.cx->estado<PosicaoSalva>().mundo;
    // The food bonus makes the trip free; otherwise the fare depends on both ends. With no known
    // position the highest fare is asked.
    const double custo = RegrasCombate::bonus_comida(a.ch, "teleLivre") > 0 ? 0
                         : aqui ? RegrasBalcao::preco_viagem(*aqui, la)
                                : RegrasBalcao::preco_viagem_max();
    if (const std::string nao = a.pagar(custo); !nao.empty()) return recusa(nao);
    // He is carried once the payment is written, so a change that is undone does not move him. The
    // connection is captured by value because the step runs later, when `a` may be gone.
    s_.banco.depois_de_gravar([this, cx = a.cx, la] { s_.tele->levar(cx, la.x, la.y); });
    return dic({{"pago", custo}, {"regiao", regiao}, {"x", la.x}, {"y", la.y}});
}
