#include "servidor/jogo/pvp/pvp_servidor.h"

#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

Valor PvpServidor::morri(const Conexao::Ref& cx, const Valor&) {
    s_.vida->morrer(cx, "aparelho");
    return feito();
}
