// A release is made from a finished game package and its program. Into the folder `saida` go
//
//   orvanth-linux/       the game for new players: the program and its package
//   atualizacao/linux/   what a web server hands to those who play already: two signed packs and
//   `versao.json`
//
// A version is the digest of what belongs to it. So the same files always make the same release, and players
// fetch only the pack in which something has changed.
#pragma once

#include <string>

struct Lancamento {
    std::string pacote, programa;  // as players shall have them
    std::string saida;
    std::string chave;     // the publisher's private key: the text, not the file
    std::string servidor;  // "wss://…": there its players play and look for updates
};

// An error text, or "". Throws when the disk refuses something; the next one begins anew.
std::string lancar(const Lancamento& l);
// Everybody may read that folder, whatever the publisher's umask is: servers run as users of their own.
void para_todos(const std::string& pasta);
