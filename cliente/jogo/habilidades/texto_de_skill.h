// What players read about a skill: its text and those of its talents hold places like {dano}, which are
// filled with what it does in this hero's hands now. Strength of buffs, criticals and defence are not in
// them.
//
//   texto_rico(corpo, descricao_de_skill(jogo, sk));
//   cartao_de_skill(janelas, "subclasse", canto_de(icone), sk);   // all about it, beside what was pressed
#pragma once

#include "cliente/ui/kit.h"

class JanelasHud;
class Jogo;

kit::Rico descricao_de_skill(Jogo& jogo, const Valor& sk);
kit::Rico texto_de_talento(Jogo& jogo, const Valor& sk, const Valor& talento);

// One line each: {"Consumo de mana", "11 (4,3%)"} …
struct LinhaDeSkill {
    std::string nome, valor;
};
std::vector<LinhaDeSkill> numeros_de_skill(Jogo& jogo, const Valor& sk);

// Its picture, name, numbers and text; as a card, it closes with the window that opened it.
void ficha_de_skill(Jogo& jogo, Coluna& em, const Valor& sk);
void cartao_de_skill(JanelasHud& janelas, std::string janela, Vec2 ponto, const Valor& sk);
