/*
 * Turns requests away while `ocupado` holds a text, and closes players' lines around a replacement
 * of their data.
 */
#include "servidor/admin/manutencao.h"

#include "comum/dados.h"
#include "motor/tempo/laco.h"

namespace {

constexpr int CODIGO = 4012;
constexpr double ESPERA_SAIR_MS = 1500;

}  // namespace

Guarda Manutencao::guarda() const {
    return [this](const Conexao::Ref&, const Valor&, const std::string&) -> Barrado {
        if (ocupado.empty()) return {};
        return recusa("O servidor está em manutenção (" + ocupado + "): entre de novo daqui a pouco.");
    };
}

Tarefa<void> Manutencao::tirar_todos(std::string texto) {
    if (tirar_ausentes) tirar_ausentes();
    for (const Conexao::Ref& cx : rede_.conexoes())
        if (cx->pers) rede_.derrubar(cx->id, texto, CODIGO);
    // The setting is in milliseconds and `espera` is given seconds: 1500 becomes 1.5.
    co_await espera(dados().obter("servidor")["backup"]["esperaSairMs"].real(ESPERA_SAIR_MS) / 1000);
    // Whoever went meanwhile in the middle of a fight stayed behind.
    if (tirar_ausentes) tirar_ausentes();
}

// Goes by the account, not the character, so someone signed in who has not entered the world is
// cut off too.
void Manutencao::trocou_jogadores(const std::string& texto) {
    jogadores_trocados.emitir();
    for (const Conexao::Ref& cx : rede_.conexoes())
        if (cx->conta && !cx->conta->admin) rede_.derrubar(cx->id, texto, CODIGO);
}
