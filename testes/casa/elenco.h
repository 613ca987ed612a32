// A small game in which characters live: a few classes and things, a town, and players who enter it.
#pragma once

#include <string>

#include "servidor/mundo/posicao.h"
#include "testes/casa/casa.h"

class Elenco : public Casa {
  protected:
    Elenco();

    struct Heroi : Visita {
        int64_t id = 0;
        Valor ficha, onde;   // the character and its place, as the last entry gave them
        int64_t versao = 0;  // of its things and money then: each change by the server adds one

        // A save as the player's game sends it.
        Valor salvar(const Valor& ch, bool forcar = true);
        // The things and money of `ficha`, to change and send.
        Valor dono() const;
        Valor mandar_dono(const Valor& dono, int64_t mudancas = 0);  // of the server, since the entry
    };

    // Connects, becomes a guest, makes a character and brings it into the world.
    void nascer(Heroi& h, const std::string& nome, const std::string& classe = "guerreiro");
    Valor entrar(Heroi& h, int64_t id);
    Conexao::Ref conexao(const Heroi& h);
    // In the world, as the server knows her: where she stands, what she has.
    Posicao& pos(const Heroi& h);
    double ouro(const Heroi& h);
    double tem(const Heroi& h, std::string_view item);  // in her bag
    // The server changes her record.
    void mudar(const Heroi& h, const std::function<void(const Valor& ch)>& f);
    static std::string erro(const Valor& resposta) { return resposta["erro"].texto(); }

    Valor linha(const std::string& sql, const std::vector<Valor>& valores = {}) {
        return servidor->banco.linha(sql, valores);
    }
    // The stored record.
    Valor guardada(int64_t id);
    int registros(const std::string& tipo);
};
