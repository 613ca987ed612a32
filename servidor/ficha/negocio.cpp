#include "servidor/ficha/negocio.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {
constexpr double BOLSO_MAX = 2e9;
}

Valor negocio(Servidor& s, int64_t quem, const char* motivo, const std::function<std::string()>& linhas,
              const Mexer::Mudanca& mudanca) {
    Valor r;
    const bool ok = s.banco.transacao([&] {
        const std::string nao = linhas();
        r = nao.empty() ? s.mex->mexer(quem, mudanca, {.motivo = motivo}) : recusa(nao);
        return !r.tem("erro");
    });
    return ok || r.tem("erro") ? r : recusa(NAO_GRAVOU);
}

double bolso_max() {
    return JS::ou(dados().obter("servidor")["seguranca"]["save"]["bronzeMax"], BOLSO_MAX);
}

double cabe_no_bolso(const Valor& ch) { return std::max(0.0, bolso_max() - RegrasItens::bronze(ch)); }
