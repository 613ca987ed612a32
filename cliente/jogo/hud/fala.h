// Fala understands what a player types into the chat: to whom it goes, and the short commands for channels.
//
//   /g all · /p party · /gu guild · /l who is near · /w Name message · /r answers · /j jury
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cliente/ui/kit.h"

// A line of the log: somebody speaks, or the game does (`canal` "sistema").
struct LinhaDoChat {
    std::string canal, texto;
    bool erro = false;
    std::string nome = {}, para = {}, papel = {};  // who speaks, to whom in private, as what before the jury
    bool eu = false;
    bool chama = false;   // somebody means him: a folded chat shows it
    int vezes = 1;        // the same again
    bool so_log = false;  // the screen tells it in another way

    bool repete(const LinhaDoChat& o) const {
        return canal == o.canal && texto == o.texto && nome == o.nome && para == o.para && erro == o.erro;
    }
};

class Fala {
  public:
    struct Envio {
        std::string canal = {}, texto = {}, para = {};  // nothing is sent without a text
        std::string aviso = {};                         // said to the player instead
        bool talvez = false;  // `para` is the first word after /w: the name may go on in the text
    };
    // `aba` is the tab that the player has open. Names may hold blanks: those of whom he knows are found
    // whole.
    Envio ler(std::string_view digitado, std::string_view aba,
              const std::vector<std::string>& conhecidos = {});

    std::string dica(std::string_view aba) const;  // what the empty field says

    std::string privado;   // to whom private words go
    std::string respondo;  // who wrote in private last

    static Cor cor_do_canal(std::string_view canal);
    static kit::Rico prefixo(const LinhaDoChat& l);
    static kit::Rico escrita(const LinhaDoChat& l);  // the whole line as the log shows it
};
