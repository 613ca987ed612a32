// What players read about things.
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/valor.h"

std::string nome_do_item(std::string_view id,
                         const Valor& meta = {});      // "Espada Longa +3"; the id when unknown
std::string nome_do_atributo(std::string_view chave);  // base values, attributes, class attributes
std::string nome_do_lugar(std::string_view slot);      // of the body: "Arma principal"
std::string valores_do_item(std::string_view id);      // "+4 Dano Físico · +20 Vida"
// What a rune or an enchantment adds to the piece that holds it: "+1,9% Vida · +0,9% Esquiva".
std::string bonus_do_encaixe(const Valor& def);

// What must still be brought to build what a plan or a deed stands for: "Para construir: 290 Tábua de Pinho, …"; "" for
// everything else.
std::string falta_construir(std::string_view id);

// What one rolled line adds: how much, and of what.
struct LinhaDeAtributo {
    std::string valor, nome;
};
LinhaDeAtributo partes_da_linha(const Valor& linha, std::string_view id = {}, const Valor& meta = {});
std::string linha_de_atributo(const Valor& linha, std::string_view id = {}, const Valor& meta = {});

bool eh_peixe(std::string_view id);  // by flag or id: tables use either
bool eh_pacote(std::string_view id);
// "Faltam 410 ouro"; "" when he can pay so much.
std::string falta_ouro(double preco);
double leva_inv();  // packages and fish in the bag; one may be carried
