// The numbers of a character, by the names that players know: as the sheet lists them, and as the card of a
// thing tells what it would change.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "motor/valores/valor.h"

struct NumeroDoHeroi {
    enum Forma : uint8_t { Inteiro, Parte, ParteInteira, Ganho, PorSegundo, DoDano };
    const char *nome, *chave;  // the key in a status
    Forma forma = Parte;

    std::string escrito(double v) const;
    static std::span<const NumeroDoHeroi> todos();
    static const NumeroDoHeroi* de_nome(std::string_view nome);
};

// The status of any record, as `estado().stats()` gives that of the hero's own.
Valor status_da_ficha(const Valor& ch);

// The hero, had he put that on; or why he cannot.
struct Prova {
    std::string nao;
    Valor ch;
};
Prova provar(const std::string& id, const Valor& meta);
