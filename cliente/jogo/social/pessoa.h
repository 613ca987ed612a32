// Rows of people, as windows show them: a medal, a name, what is said of him, and what can be done.
#pragma once

#include <functional>
#include <string>

#include "cliente/ui/kit.h"

class Hud;

// `p` tells classe, nivel and online. Below his name stands `sobre`, else his level and class.
kit::Ficha& pessoa(No& em, const Valor& p, std::string nome, std::string sobre = {});
// One of several buttons in a row.
Botao& botao_de_linha(No& em, const char* diz, const char* dica, std::function<void()> acao,
                      kit::Tom tom = kit::Tom::Comum);

// A line to write in and what happens with it, by button or Enter; never with nothing. What was refused stays
// there, to be written better: `esvaziar` once it was done. The keyboard is the hero's again then, unless he
// `continua` to write.
void formulario(No& em, const char* nome, const char* dica, const char* diz, int max,
                std::function<void(const std::string&)> enviar);
void esvaziar(Hud& hud, std::string_view janela, const char* nome, bool continua = false);
