// What can be done with another player, with the party, and with its loot: small menus at a point of the
// screen.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

class Hud;

struct TipoDeSaque {
    std::string_view id, icone, nome, desc;
};
double niveis_do_grupo();  // so far apart friends still share experience and loot
const TipoDeSaque& tipo_de_saque(std::string_view id);  // whom the last blow belongs to, for an unknown one

std::string nome_da_classe(const Valor& id);

// `ele` is what the server tells of him ("social:jogador").
void menu_do_jogador(Hud& hud, const Valor& ele, Vec2 ponto);
void menu_do_grupo(Hud& hud, Vec2 ponto, int64_t so_ele = 0);
void menu_do_saque(Hud& hud, Vec2 ponto);

void inspecionar(Hud& hud, int64_t id);                         // inspecionar.cpp
void denunciar(Hud& hud, int64_t id, const std::string& nome);  // denuncia.cpp
void conversar_com(Hud& hud, const std::string& nome);          // the chat speaks to him alone
