// Sessoes are what lets somebody back in at a server without a password, as this device remembers them. A guest has no
// other way to his heroes.
//
//   Sessoes::em("wss://…");                    // where he plays; "" for the usual server
//   for (const std::string& s : Sessoes::todas()) …  // ask for each, until one is known there
//   Sessoes::guardar(token);
//
// No server is asked for those of another: whoever is told one can play as its owner. There may be several for one,
// which came up with the wrong database for a while and knew nobody.
#pragma once

#include <string>
#include <vector>

class Sessoes {
  public:
    static void em(std::string servidor);

    static std::string em_uso();  // "": he has left his account, or is not to be remembered
    static std::vector<std::string> todas();

    // Earlier ones are kept beside it. Those come before that of a new guest: he is one only because the server did not
    // know them.
    static void guardar(const std::string& token, bool novo_convidado = false);
    static void esquecer();  // of who leaves his account
    static bool ha_lugar();  // false: nobody would be remembered, for the disk is full

  private:
    static Sessoes ler();
    bool gravar() const;
    std::string em_uso_;
    std::vector<std::string> todas_;
};
