// What stands at the counter of the guild's master: the guild's window for its members, for others the form
// to found one. Each tab is a function, and all of them read the guild as the server told it last
// (`social->guilda()`).
#pragma once

#include <functional>
#include <string>

#include "cliente/ui/kit.h"

class JanelasHud;

using AbaDaGuilda = void(JanelasHud&, Coluna&, const Valor& guilda);
AbaDaGuilda membros_da_guilda;   // membros.cpp
AbaDaGuilda talentos_da_guilda;  // crescimento.cpp
AbaDaGuilda contribuicao_da_guilda;
AbaDaGuilda tesouro_da_guilda;  // tesouro.cpp
AbaDaGuilda loja_da_guilda;
void ranking_das_guildas(JanelasHud& janelas, Coluna& em);  // ranking.cpp
// The chest with the bag below it, also at the counters in town and on the farm (bau.cpp).
void bau_da_guilda(JanelasHud& janelas, Coluna& em, bool da_fazenda);

Valor regras_da_guilda();  // `social.guilda` of the server's settings
std::string nome_das_moedas();
// Asks, takes over how the guild has grown, and tells the player what `dito` makes of the answer.
void pedir_na_guilda(JanelasHud& janelas, std::string tipo, Valor dados = dic(),
                     std::function<std::string(const Valor&)> dito = {}, std::function<void()> certo = {});
