// ConversaNpc is somebody of the world whom the player talks to: who he is, what he sells or asks, what he
// says.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct ConversaNpc {
    std::string cid, quest, loja, nome, regiao;
    bool forcar = false;                  // words even where the shop would open at once
    std::vector<std::string> falas = {};  // instead of those of the tables
    struct Botao {
        std::string texto;
        std::function<void()> acao;
        bool principal = false;
    };
    std::vector<Botao> botoes = {};
};
