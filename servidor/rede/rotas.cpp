#include "servidor/rede/rotas.h"

namespace guarda {

std::optional<Valor> conta(const Conexao& cx) {
    if (cx.conta) return {};
    return recusa("Entre na conta primeiro.");
}

std::optional<Valor> personagem(const Conexao& cx) {
    if (cx.pers) return {};
    return recusa("Escolha um personagem primeiro.");
}

std::optional<Valor> carregado(const Conexao& cx) {
    if (cx.pers && cx.ch.eh_dic()) return {};
    return recusa("Personagem ainda não carregado.");
}

std::optional<Valor> curto(const Conexao& cx) {
    if (cx.pers) return {};
    return recusa("Sem personagem.");
}

std::optional<Valor> admin(const Conexao& cx) {
    if (cx.admin()) return {};
    return recusa("Só o administrador pode fazer isso.");
}

std::optional<Valor> calado(const Conexao& cx) {
    if (cx.pers) return {};
    return Valor();
}

}  // namespace guarda
