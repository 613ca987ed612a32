// Every request that the server answers, and who answers it.
#include "comum/dados.h"
#include "comum/js.h"
#include "servidor/modo_teste.h"
#include "servidor/rotas.h"
#include "servidor/servidor.h"

namespace {

Valor impressoes() {
    const Valor hashes = dic();
    for (const std::string& nome : dados().nomes()) hashes.por(nome, dados().impressao(nome));
    return dic({{"hashes", hashes}});
}

Valor tabelas(const Valor& nomes) {
    const Valor r = dic();
    for (const Valor& v : nomes.elementos())
        if (const std::string nome = JS::texto(v); dados().tem(nome)) r.por(nome, dados().publica(nome));
    return dic({{"dados", r}});
}

}  // namespace

void Servidor::registrar_pedidos() {
    Rotas rotas(rede);

    rotas.um("ping", {}, [](const Conexao::Ref&, const Valor&) { return feito({{"agora", JS::agora()}}); });
    rotas.um("dados:hashes", {}, [](const Conexao::Ref&, const Valor&) { return impressoes(); });
    rotas.um("dados:baixar", {}, [](const Conexao::Ref&, const Valor& m) { return tabelas(m["arquivos"]); });

    if (modo_teste().ligado) registrar_testes(rotas);
}
