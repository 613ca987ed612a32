/*
 * Ties the services of all five trades to their message names and runs each through one frame:
 * find the shop, open the change of the character, check what the shop offers, then call the
 * trade's method.
 */
#include "servidor/jogo/oficios/servicos_servidor.h"

#include "comum/dados.h"
#include "comum/js.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/servidor.h"

void ServicosServidor::registrar(Rotas& rotas, const std::vector<Guarda>& guardas) {
    servir(rotas, balcao, guardas);
    servir(rotas, viagens, guardas);
    servir(rotas, producao, guardas);
    servir(rotas, melhoria, guardas);
    servir(rotas, pacotes, guardas);
}

template <class M>
void ServicosServidor::servir(Rotas& rotas, M& quem, const std::vector<Guarda>& guardas) {
    // The handler keeps references to the trade and to its row in `TIPOS`. The rows are static,
    // but this object must live as long as the routes.
    for (const Servico<M>& um : M::TIPOS)
        rotas.um(std::string(um.tipo), guardas, [this, &quem, &um](const Conexao::Ref& cx, const Valor& m) {
            return atender(cx, m, um.tipo, um.exige,
                           [&](const Atendimento& a) { return (quem.*um.servir)(a); });
        });
}

Valor ServicosServidor::atender(const Conexao::Ref& cx, const Valor& m, std::string_view tipo,
                                const char* exige, const std::function<Valor(const Atendimento&)>& servir) {
    // An unknown shop is refused before any change is opened. `SEM_LOJA` skips both shop and
    // offer, while an empty `exige` needs the shop alone.
    const Valor loja = exige == SEM_LOJA ? Valor() : dados().obter("items")["shops"][m["loja"].vista()];
    if (exige != SEM_LOJA && !loja.eh_dic()) return recusa("NPC desconhecido.");
    return s_.progresso->fazer(cx, std::string(tipo), [&](const Valor& ch) -> Valor {
        const Atendimento a{cx, ch, m, loja, s_.acaso};
        if (exige != SEM_LOJA && *exige)
            if (const std::string nao = a.faz(exige); !nao.empty()) return recusa(nao);
        return servir(a);
    });
}
