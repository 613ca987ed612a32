#include "cliente/jogo/itens/cartao_item.h"

#include "cliente/ui/kit.h"

void cartao_item(JanelasHud&, std::string, const Valor&, Vec2, std::vector<AcaoDeItem>) {}

SlotItem& slot_com_cartao(No& em, JanelasHud&, const Valor& it, double tam) {
    return kit::slot_item(em, it, tam);
}
