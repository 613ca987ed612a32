/*
 * Puts the old lists and dictionaries back into `nova` where they are equal but not the same
 * object.
 */
#include "servidor/ficha/mesmas_partes.h"

void manter_mesmas_partes(const Valor& antes, const Valor& nova) {
    for (const auto& [chave, parte] : nova.itens()) {
        const Valor& velha = antes[chave];
        // Only the top level is compared: one changed entry deep inside keeps the whole part new.
        if ((parte.eh_dic() || parte.eh_lista()) && !parte.mesmo(velha) && parte == velha)
            nova.por(chave, velha);
    }
}
