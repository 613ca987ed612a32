// What holds for guilds as they grow, by the table alone: how far to the next level, what a talent is worth,
// which day and week it is. Their clock is UTC; a week begins on Monday, a season is a month.
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/valor.h"

namespace regras_guilda {

Valor tabela();  // `social.guilda` of the server's settings

std::string dia(double t);
std::string temporada(double t);
int64_t semana(double t);

double nivel_max();
double xp_para(double nivel);  // from this level to the next
double vagas(const Valor& guilda);
double bau_espacos(const Valor& guilda);
std::string cor(double nivel);
double maestria(double renome);

Valor talento(std::string_view id);  // null for an unknown one
double grau(const Valor& guilda, const Valor& talento);
double efeito(const Valor& guilda, std::string_view qual);  // of its talents on "vagas", "bau" or "fundos"
double pontos(const Valor& guilda);
double pontos_usados(const Valor& guilda);

Valor nivel_contribuicao(double total);  // {nivel, max, total, prox}
double pontos_do_evento(const Valor& d);

Valor estandarte(std::string_view id);
Valor oferta(std::string_view item);  // of the guild's shop
Valor pet(std::string_view item);     // the creature that this thing calls

}  // namespace regras_guilda
