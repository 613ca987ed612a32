#include "cliente/jogo/oficios/bancada.h"

#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"

Bancada bancada(Coluna& corpo) {
    No& lugar = em_toque() ? static_cast<No&>(corpo.criar<Coluna>(14)) : corpo.criar<Linha>(16);
    auto &tipos = lugar.criar<Coluna>(6), &receitas = lugar.criar<Coluna>(8),
         &detalhe = lugar.criar<Coluna>(8);
    receitas.crescer(), detalhe.crescer();
    return {tipos, receitas, detalhe};
}

std::string materiais(Coluna& em, JanelasHud& janelas, const std::vector<Precisa>& l) {
    std::string falta;
    for (const Precisa& m : l) {
        const std::string nome = nome_do_item(m.id);
        auto& linha = em.criar<Linha>(8);
        slot_com_cartao(linha, janelas, dic({{"id", m.id}}), 36);
        auto& ao_lado = linha.criar<Coluna>();
        ao_lado.crescer();
        kit::objetivo(ao_lado, nome, m.tem, m.quer);
        if (falta.empty() && m.tem < m.quer) falta = frase("Falta %s", nome);
    }
    return falta;
}

void fazer_no_pe(JanelasHud& janelas, std::string texto, const std::string& falta,
                 std::function<void()> acao) {
    auto& b = kit::botao(*janelas.aberta("shop")->pe, falta.empty() ? std::move(texto) : falta,
                         std::move(acao), kit::Tom::Principal);
    b.por_ativo(falta.empty());
    if (janelas.hud.toque) b.crescer();
}
