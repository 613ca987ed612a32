// A server started with "--teste-config=" is a test server: settings of its tables are overridden, and an
// automated player may drive it. Without that argument everything here is off, whatever a table says.
#pragma once

#include <string>

#include "motor/valores/valor.h"

struct ModoTeste {
    bool ligado = false;
    bool todos_admin = false;      // every account is an administrator, and each is judged like a player
    bool como_jogadores = false;   // … who gives orders only: every rule takes him for a player
    bool criar_subclasse = false;  // characters may begin with an advanced class

    // What would be refused him as a player is only written down.
    bool so_mede(bool admin) const { return admin && todos_admin; }
    // A real administrator may do what he likes.
    bool isento(bool admin) const { return admin && !todos_admin; }
};

const ModoTeste& modo_teste();

// Reads the argument and merges its settings into the live table `servidor`. What is no JSON object changes
// nothing but the mode itself.
void ligar_modo_teste(const std::string& json);
// The same settings again, over a table `servidor` that was replaced meanwhile.
void sobrepor_modo_teste();
void desligar_modo_teste();
