/*
 * Keeps the test mode and its settings per thread and lays those settings over the live `servidor`
 * table. ligar_modo_teste parses and stores them, then has sobrepor_modo_teste merge them, which
 * can be called again once the table was replaced. desligar_modo_teste clears mode and settings
 * but does not take the merged values out of the table.
 */
#include "servidor/teste/modo_teste.h"

#include <cstdio>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"

namespace {

constexpr const char* SECOES[] = {"rede",    "conta",   "personagem", "social",
                                  "correio", "combate", "backup",     "pvp"};

ModoTeste& modo() {
    static thread_local ModoTeste unico;
    return unico;
}

// What the argument said, for tables that come later.
Valor& sobreposto() {
    static thread_local Valor unico;
    return unico;
}

}  // namespace

const ModoTeste& modo_teste() { return modo(); }
void desligar_modo_teste() {
    modo() = {};
    sobreposto() = {};
}

void sobrepor_modo_teste() {
    const Valor t = sobreposto();
    if (!t.eh_dic()) return;
    const Valor S = dados().obter("servidor");
    for (const char* secao : SECOES)
        if (t[secao].eh_dic()) S.dic_em(secao).fundir(t[secao]);
    // One level deeper than the sections above: a dictionary is merged into one already there,
    // anything else replaces the entry under its key.
    if (t["seguranca"].eh_dic()) {
        const Valor seguranca = S.dic_em("seguranca");
        for (const auto& [chave, valor] : t["seguranca"].itens()) {
            if (valor.eh_dic() && seguranca[chave].eh_dic())
                seguranca[chave].fundir(valor);
            else
                seguranca.por(chave, valor);
        }
    }
    dados().trocar("servidor", S);
}

void ligar_modo_teste(const std::string& json) {
    modo() = {};
    modo().ligado = true;
    // Stored even when it is no dictionary; then `ligado` stays true and the three flags stay
    // false.
    const Valor t = sobreposto() = json_ou_nulo(json);
    if (!t.eh_dic()) return;
    sobrepor_modo_teste();

    modo().todos_admin = JS::v(t["testeTodosAdmin"]);
    modo().como_jogadores = JS::v(t["testeComoJogadores"]);
    modo().criar_subclasse = JS::v(t["criarSubclasse"]);
    std::printf("[servidor] configuração de TESTE ligada\n");
}
