/*
 * Holds the farms in one list sorted by founding time, with two indexes of positions into it, by
 * id and by owner. Saving and deleting both go through mudar, which swaps the entry in memory and
 * writes the row inside one transaction, and leaves word how to swap it back. Since the indexes
 * hold positions, they are rebuilt after every change of the list.
 */
#include "servidor/jogo/fazendas/registro.h"

#include <algorithm>

#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/banco/banco.h"

namespace {

// What has a column of its own, or is worked out from one.
constexpr const char* COM_COLUNA[] = {"id",      "kind",      "x",      "y",    "size",
                                      "ownerId", "ownerNick", "donoId", "cells"};

// The columns are laid over the stored JSON and so win over it. Owner 7 becomes ownerId "p7". The
// founding time comes from the column criado only where the JSON has none.
Valor da_linha(const Valor& l) {
    const Valor guardado = json_ou_nulo(l["dados"].vista()), f = guardado.eh_dic() ? guardado : dic();
    for (const char* coluna : {"id", "kind", "x", "y", "size", "donoId"}) f.por(coluna, l[coluna]);
    f.por("ownerId", "p" + JS::texto(l["donoId"]));
    f.por("ownerNick", l["donoNome"]);
    if (!l["guildaId"].nulo()) f.por("guildId", l["guildaId"]);
    if (!JS::v(f["criadaEm"])) f.por("criadaEm", l["criado"]);
    return f;
}

bool antes(const Valor& a, const Valor& b) { return a["criadaEm"].real() < b["criadaEm"].real(); }

}  // namespace

void RegistroDeFazendas::ler() {
    todas_.clear();
    for (const Valor& l : banco_.linhas("SELECT * FROM fazendas")) todas_.push_back(da_linha(l));
    // Stable, so farms founded at the same moment keep the order of their rows.
    std::ranges::stable_sort(todas_, antes);
    indexar();
}

// Inserting or erasing shifts the positions behind it, hence both indexes are built from scratch.
// An owner's positions come out in list order, his oldest farm first.
void RegistroDeFazendas::indexar() {
    por_id_.clear(), por_dono_.clear();
    for (size_t i = 0; i < todas_.size(); ++i) {
        por_id_[todas_[i]["id"].texto()] = i;
        por_dono_[todas_[i]["donoId"].inteiro()].push_back(i);
    }
}

Valor RegistroDeFazendas::achar(std::string_view id) const {
    const auto i = por_id_.find(std::string(id));
    return i == por_id_.end() ? Valor() : todas_[i->second];
}

std::vector<Valor> RegistroDeFazendas::de(int64_t dono) const {
    std::vector<Valor> r;
    if (const auto dele = por_dono_.find(dono); dele != por_dono_.end())
        for (const size_t i : dele->second) r.push_back(todas_[i]);
    return r;
}

// Replaces, removes or inserts, depending on whether the id is known and the new value null. A
// replacement keeps its position, so its founding time must not change; a new farm goes behind
// those of the same time.
void RegistroDeFazendas::trocar(const std::string& id, const Valor& por) {
    const auto i = por_id_.find(id);
    if (i != por_id_.end() && !por.nulo())
        todas_[i->second] = por;
    else if (i != por_id_.end())
        todas_.erase(todas_.begin() + static_cast<ptrdiff_t>(i->second));
    else if (!por.nulo())
        todas_.insert(std::ranges::upper_bound(todas_, por, antes), por);
    indexar();
}

bool RegistroDeFazendas::mudar(const std::string& id, const Valor& por, const std::function<bool()>& linha) {
    return banco_.transacao([&] {
        // The old farm is looked up before the swap. For a new farm it is null, so undoing takes
        // the entry out again; a deleted one is inserted back by its founding time.
        banco_.ao_desfazer([this, id, velha = achar(id)] { trocar(id, velha); });
        trocar(id, por);
        return linha();
    });
}

bool RegistroDeFazendas::salvar(const Valor& fazenda) {
    // Cloned, so that later writes by the caller do not reach the register; resto is what ends up
    // in the column dados.
    const Valor f = fazenda.clonar(), resto = f.clonar();
    f.tirar("cells");
    for (const char* chave : COM_COLUNA) resto.tirar(chave);
    const Valor criado = JS::v(f["criadaEm"]) ? f["criadaEm"] : Valor(Banco::agora());
    // Set on f after resto was split off: a time given here reaches only the column criado, from
    // where da_linha fetches it.
    f.por("criadaEm", criado);
    return mudar(f["id"].texto(), f, [&] {
        return banco_.executar(
            "INSERT INTO fazendas (id, donoId, donoNome, kind, x, y, size, dados, criado, guildaId) "
            "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (id) DO UPDATE SET donoId = excluded.donoId, "
            "donoNome = excluded.donoNome, dados = excluded.dados, guildaId = excluded.guildaId",
            {f["id"], f["donoId"].inteiro(), f["ownerNick"], f["kind"], f["x"].inteiro(), f["y"].inteiro(),
             f["size"].inteiro(), escrever_json(resto), criado.inteiro(),
             f["guildId"].nulo() ? Valor() : Valor(f["guildId"].inteiro())});
    });
}

bool RegistroDeFazendas::apagar(const std::string& id) {
    return mudar(id, {}, [&] { return banco_.executar("DELETE FROM fazendas WHERE id = ?", {id}); });
}
