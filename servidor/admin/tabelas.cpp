/*
 * Lists the game's tables, sends one of them and publishes edits to them. `DadosBanco` knows the
 * names, texts and hashes; `Balanco` makes the edit, and its answer decides whether anybody is
 * told.
 */
#include "servidor/admin/tabelas.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/texto.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/balanco.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/rede/resultado.h"

namespace {

constexpr const char* ENTRE_DE_NOVO =
    "O jogo foi atualizado pelo administrador: entre de novo para receber as mudanças.";

}  // namespace

Tabelas::Tabelas(AdminServidor& admin, DadosBanco& dados_banco, Balanco& balanco, RedeServidor& rede)
    : admin_(admin), dados_banco_(dados_banco), balanco_(balanco), rede_(rede) {
    using Cx = const Conexao::Ref&;
    admin.comando("admin:dados:lista", [this](Cx, const Valor&) { return listar(); });
    admin.comando("admin:dados:ler", [this](Cx, const Valor& m) { return ler(m); });
    admin.comando("admin:dados:publicar", [this](Cx cx, const Valor& m) { return publicar(cx, m); });
}

Valor Tabelas::listar() {
    const Valor r = lista();
    // The size is that of the table's text as `DadosBanco` holds it.
    for (const std::string& nome : dados_banco_.nomes())
        r.juntar(dic({{"arquivo", nome},
                      {"tamanho", static_cast<int64_t>(texto::tamanho(dados_banco_.texto(nome).vista()))}}));
    return dic({{"arquivos", r}});
}

Valor Tabelas::ler(const Valor& m) {
    const auto& nomes = dados_banco_.nomes();
    // The name comes from the request, so it has to be one of the known tables before `dados()` is
    // asked for it.
    if (std::find(nomes.begin(), nomes.end(), m["arquivo"].vista()) == nomes.end())
        return recusa("Arquivo desconhecido.");
    return dic({{"conteudo", dados().obter(m["arquivo"].vista())}});
}

Valor Tabelas::publicar(const Conexao::Ref& cx, const Valor& m) {
    const Valor r = balanco_.editar(cx, m["remendos"]);
    // A refused edit ends here, before any player hears of a change.
    if (r.tem("erro")) return r;
    // This goes out before the notice below and carries just the tables that `Balanco` reports as
    // edited.
    admin_.avisar_tabelas(r["arquivos"]);  // a war between the sides begins for all at once
    // Whoever published is left out of the notice.
    for (const Conexao::Ref& outra : admin_.online())
        if (outra != cx) rede_.avisar(outra, "aviso", dic({{"texto", ENTRE_DE_NOVO}}));
    // The hashes are read after the edit, so they belong to the tables as they stand now.
    return feito({{"arquivos", r["arquivos"]}, {"hashes", dados_banco_.hashes()}});
}
