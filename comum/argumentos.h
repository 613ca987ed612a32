// What the person who started the program asked for: "--porta=9000" or "--servidor" on the command line, and
// environment variables. These are all:
//
//   --servidor               a server, without a window
//   --porta=9000             for players; also PORT               (0: any free one)
//   --porta-painel=9001      for administrators; also PAINEL_PORT (0: none)
//   --banco=FILE             its database; also ORV_DB
//   ORV_ADMINS=you@name      who administrates it, beside those of the table `servidor`
//   --teste-config={…}       a test server (servidor/teste/modo_teste.h)
//   ORV_LADOS_TESTE=1        factions that the table closes are open, to server and player
//
//   --servidor-url=ws://…    the server on which the game plays, in place of its own; also ORV_SERVIDOR
//   --autoteste [--entrar]   the game opens, makes a guest [and a hero who enters the world], and ends
//   ORV_TOQUE=1              a computer as a phone; ORV_DPR and ORV_DENSIDADE: how dense its screen is
//   ORV_SEM_LIMITE_FPS=1     as many frames as the machine can draw
//   ORV_SEM_NOTAS=1          no news of the version at the entry
//
//   ORV_PACOTE=FOLDER        another game package; ORV_INSTALADO tells a program that an update brought where the
//                            game lies
//   ORV_ATUALIZACAO=URL      where updates come from; ORV_SEM_ATUALIZAR, ORV_FORCAR_ATUALIZAR, ORV_SEMPRE_REABRIR
//                            and ORV_SEM_REINICIAR=1 try them out (ferramentas/lancamento/LEIAME.md)
#pragma once

#include <string>
#include <string_view>
#include <vector>

class Argumentos {
  public:
    Argumentos() = default;
    Argumentos(int argc, char** argv) : textos_(argv + (argc > 0), argv + argc) {}
    explicit Argumentos(std::vector<std::string> textos) : textos_(std::move(textos)) {}

    bool tem(std::string_view nome) const;           // "servidor": was "--servidor" given?
    std::string valor(std::string_view nome) const;  // "porta": the text after "--porta=", or ""

    void juntar(std::string texto) { textos_.push_back(std::move(texto)); }

  private:
    std::vector<std::string> textos_;
};

// "" when it is not set.
std::string ambiente(const char* nome);
