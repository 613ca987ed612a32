/*
 * Puts guards in front of a handler: `Rotas::servir` binds both into one function and registers
 * that under the type, so a request meets the guards first and reaches the handler when none
 * objects.
 */
#include "servidor/rede/rotas.h"

namespace guarda {

namespace {

using Cx = const Conexao::Ref&;
using M = const Valor&;
using Tipo = const std::string&;

bool joga(Cx cx) { return cx->pers && cx->ch.eh_dic(); }

Barrado so_se(bool passa, std::string_view texto) {
    if (passa) return {};
    return recusa(texto);
}

}  // namespace

Barrado conta(Cx cx, M, Tipo) { return so_se(cx->conta.has_value(), "Entre na conta primeiro."); }
Barrado admin(Cx cx, M, Tipo) { return so_se(cx->manda(), "Só o administrador pode fazer isso."); }
Barrado personagem(Cx cx, M, Tipo) { return so_se(joga(cx), "Escolha um personagem primeiro."); }
Barrado carregado(Cx cx, M, Tipo) { return so_se(joga(cx), "Personagem ainda não carregado."); }
Barrado curto(Cx cx, M, Tipo) { return so_se(joga(cx), "Sem personagem."); }
// An empty Barrado lets the request pass; one that holds a null Valor stops it, and the player
// gets no answer.
Barrado calado(Cx cx, M, Tipo) { return joga(cx) ? Barrado() : Barrado(Valor()); }

}  // namespace guarda

void Rotas::servir(const std::string& tipo, std::vector<Guarda> guardas, Tratador t) {
    rede_.servir(tipo, [tipo, guardas = std::move(guardas), t = std::move(t)](const Conexao::Ref& cx,
                                                                              const Valor& m) -> Resposta {
        // Guards see the type as it was registered: for "admin:*" that text, not the type the
        // player sent.
        for (const Guarda& g : guardas)
            if (Barrado recusa = g(cx, m, tipo)) return std::move(*recusa);
        return t(cx, m);
    });
}
