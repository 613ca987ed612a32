// The card of a thing: what it is, what it is worth to this hero, what can be done with it.
//
//   cartao_item(janelas, id, meta, canto_de(lugar), {{"Equipar", [=] { … }}});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

class Controle;
class JanelasHud;
class No;
class SlotItem;

struct AcaoDeItem {
    std::string texto;
    std::function<void()> acao;
    bool de_lado = false;  // small, below the others: nobody opens the card for it
};
// Its last button is its own, wherever it opens: `missoes->acao_anotar(id)`.
void cartao_item(JanelasHud& janelas, std::string id, const Valor& meta, Vec2 ponto,
                 std::vector<AcaoDeItem> acoes = {});
// A press opens the card.
SlotItem& slot_com_cartao(No& em, JanelasHud& janelas, const Valor& it, double tam = 48);
void por_cartao(SlotItem& lugar, JanelasHud& janelas, const Valor& it);
Vec2 canto_de(const Controle& lugar);  // its upper right corner on the screen: where its card belongs
