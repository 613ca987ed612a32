/*
 * Compares the fingerprints of the player's tables with the server's and downloads those that
 * differ. A request that fails ends it with erro before a table is replaced.
 */
#include "cliente/rede/tabelas.h"

#include "cliente/rede/rede.h"
#include "comum/dados.h"

Tarefa<Valor> sincronizar(Dados& meus, Rede& rede) {
    if (!rede.conectado()) co_return dic({{"erro", "Sem conexão com o servidor."}});
    const Valor resposta = co_await rede.pedir("dados:hashes");
    if (resposta.tem("erro")) co_return resposta;

    co_await meus.tirar_impressoes();
    const Valor deles = resposta["hashes"];
    const Valor diferentes = lista();
    // Tables that the player does not have are passed over.
    for (const auto& [nome, impressa] : deles.itens())
        if (meus.tem(nome) && impressa.vista() != meus.impressao(nome)) diferentes.juntar(nome);
    if (diferentes.vazio()) co_return dic({{"ok", true}, {"trocados", diferentes}});

    const Valor pedido = dic({{"arquivos", diferentes}});
    const Valor novas = co_await rede.pedir("dados:baixar", pedido);
    if (novas.tem("erro") || !novas["dados"].eh_dic())
        co_return dic({{"erro", novas["erro"].texto("Não veio nada do servidor.")}});
    // The server's own fingerprint is stored with the table, so the next comparison finds the two
    // equal.
    for (const auto& [nome, tabela] : novas["dados"].itens())
        if (meus.tem(nome)) meus.trocar(nome, tabela, deles[nome].texto());
    co_return dic({{"ok", true}, {"trocados", diferentes}});
}
