#include "cliente/jogo/oficios/bancada.h"

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/oficina.h"

Bancada bancada(Coluna& corpo) {
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto &escolher = metades.criar<Coluna>(8), &detalhe = metades.criar<Coluna>(8);
    escolher.por_minimo({430, 0}), escolher.crescer();
    detalhe.por_minimo({440, 0}), detalhe.crescer();
    auto& tipos = escolher.criar<Coluna>(8);
    return {tipos, escolher.criar<Coluna>(8), detalhe};
}

std::string materiais(Coluna& em, JanelasHud& janelas, const std::vector<Precisa>& l) {
    std::string falta;
    auto& grade = kit::grade_auto(em, 190);
    for (const Precisa& m : l) {
        por_cartao(kit::ingrediente(grade, m.id, m.tem, m.quer), janelas, dic({{"id", m.id}}));
        if (falta.empty() && m.tem < m.quer) falta = frase("Falta %s", nome_do_item(m.id));
    }
    return falta;
}

void fazer_no_pe(JanelasHud& janelas, std::string texto, const std::string& falta,
                 std::function<void()> acao) {
    No& pe = *janelas.aberta("shop")->pe;
    if (pe.filhos().empty()) pe.criar<Espaco>().crescer();  // no purse stands there
    if (!falta.empty()) kit::rot(pe, falta, 13, kit::RUIM, 700).encaixar(Encaixe::Preenche, Encaixe::Centro);
    auto& b = kit::botao(pe, std::move(texto), std::move(acao), kit::Tom::Principal);
    b.por_minimo({190, 0});
    if (janelas.hud.toque) b.crescer();
    b.por_ativo(falta.empty() && !janelas.estado<Balcao>().gastando);
}
