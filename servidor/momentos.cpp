// What happens to everyone, and who is told, in order: a character comes in, a line closes, a second goes by,
// tables are edited. The order is part of the game.
#include "comum/dados.h"
#include "servidor/admin/backup.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/reparos_servidor.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

void Servidor::entrou(const Conexao::Ref& cx, const Valor& posicao, const Valor& nascer) {
    mundo->entrar(cx, posicao, nascer);
    if (!reparos->reparo_veiculos(cx).nulo()) entrada->gravar(cx);
    ausencia->ao_entrar(cx);
}

void Servidor::linha_caiu(const Conexao::Ref& cx) {
    vivo->gravar_pendente(cx);
    entrada->gravar(cx);
    ausencia->ao_desligar(cx);
}

void Servidor::um_segundo() {
    ausencia->tick();
    backup->tick();
}

void Servidor::tomar_saves() {
    const std::span todos(presentes.todos());
    const size_t de = todos.size() * turno_ / TURNOS, ate = todos.size() * (turno_ + 1) / TURNOS;
    turno_ = (turno_ + 1) % TURNOS;
    for (const Conexao::Ref& cx : vivo->tick(todos.subspan(de, ate - de))) recusar_save(cx, {});
}

void Servidor::tabelas_mudaram(const std::vector<std::string>& nomes) {
    for (const std::string& nome : nomes) {
        if (nome == "items") itens_ = banco.cadastrar_itens(dados().obter("items")["items"]);
        if (nome != "servidor") continue;
        sobrepor_modo_teste();
        limitar_rede();
        marcar_mundo();
    }
}
