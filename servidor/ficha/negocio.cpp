/*
 * Runs the row writes and the character's change in one transaction, rows first; a refusal by
 * either side ends it.
 */
#include "servidor/ficha/negocio.h"

#include <algorithm>

#include "comum/regras/ficha/limites_da_ficha.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

Valor negocio(Servidor& s, int64_t quem, const char* motivo, const std::function<std::string()>& linhas,
              const Mexer::Mudanca& mudanca) {
    Valor r;
    const bool ok = s.banco.transacao([&] {
        const std::string nao = linhas();
        r = nao.empty() ? s.mex->mexer(quem, mudanca, {.motivo = motivo}) : recusa(nao);
        return !r.tem("erro");
    });
    // When the work went well but the transaction still failed, `r` holds no `erro`, so one takes
    // its place.
    return ok || r.tem("erro") ? r : recusa(NAO_GRAVOU);
}

double cabe_no_bolso(const Valor& ch) {
    return std::max(0.0, LimitesDaFicha::agora().bronze_max - RegrasItens::bronze(ch));
}
