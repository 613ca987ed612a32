#include "servidor/jogo/pvp/pvp_servidor.h"

#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr int64_t ATE_ACORDAR_MS = 30000;

}  // namespace

Valor PvpServidor::morri(const Conexao::Ref& cx, const Valor&) {
    Seguranca::liberar_salto(*cx, ATE_ACORDAR_MS);
    s_.vida->morrer(cx, "aparelho");
    return feito();
}
