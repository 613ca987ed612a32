/*
 * Keeps three views of plants and farm animals in agreement: the character record that owns them
 * (`fazendaSrv`), the plants of public land and the index `lavradores`. A change goes into the
 * record first; `mudou` then tells the index once the database has stored it, so the index doesn't
 * run ahead of what is saved. A player who enters has his record completed and converted before it
 * is noted in the index. When land is cleared or a farm ends, plants leave their record, and
 * depending on the method their seeds go back to the sower.
 */
#include "servidor/jogo/fazendas/plantas.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas_antigas.h"
#include "servidor/servidor.h"

namespace {

// What gives that animal when it is released; its young one where grown ones are not sold.
std::string item_do_animal(std::string_view cid) {
    const Valor todos = dados().obter("animals")["farm"];
    std::string filhote;
    for (const auto& [id, def] : dados().obter("items")["items"].itens()) {
        if (def["use"].vista() != "placeAnimal") continue;
        if (def["animal"].vista() == cid) return std::string(id);
        // Only the first such young one is remembered and the search goes on, since an item for
        // the grown animal itself may stand later in the list and wins.
        if (filhote.empty() && todos[def["animal"].vista()]["growsInto"].vista() == cid) filhote = id;
    }
    return filhote;
}

// Every plant of that farm in a record, that touches one of these squares; all of them without any.
std::vector<std::string> nas_quadras(const Valor& ch, const std::string& fid, const Valor& fazenda,
                                     const Valor& quadras) {
    // A farm whose kind and size have no grid has no squares, so nothing is found on it.
    const auto g = RegrasCercado::grade(fazenda["kind"].vista(), fazenda["size"].real());
    std::vector<std::string> r;
    if (!g) return r;
    // A plant counts when one tile of its block lies in a wanted square. With squares four tiles
    // wide, a block of two tiles at column 3 covers columns 3 and 4, and so touches squares 0 and
    // 1.
    const auto dentro = [&](const Quina& c, int lado) {
        for (int i = c.i; i < c.i + lado; ++i)
            for (int j = c.j; j < c.j + lado; ++j) {
                const std::string quadra = Quina{static_cast<int>(std::floor(i / g->lado)),
                                                 static_cast<int>(std::floor(j / g->lado))}
                                               .chave();
                // Callers may give the squares as a dictionary keyed by square or as a plain list
                // of such keys.
                if (quadras.eh_dic()
                        ? quadras.tem(quadra)
                        : std::ranges::find(quadras.elementos(), Valor(quadra)) != quadras.elementos().end())
                    return true;
            }
        return false;
    };
    for (const auto& [chave, planta] : ch["fazendaSrv"]["plantas"].itens()) {
        if (Lavradores::fazenda_de(chave) != fid) continue;
        const auto c = Quina::ler(chave.substr(fid.size() + 1));
        if (c && dentro(*c, RegrasLavoura::lado(RegrasLavoura::cultura(planta["crop"].vista()))))
            r.emplace_back(chave);
    }
    return r;
}

// What no longer has room goes back into the bag.
plantas_antigas::Devolver para_a_bolsa(const Valor& ch) {
    // A seed that the item rules no longer define is dropped instead of being put into the bag.
    return [ch](const std::string& semente) {
        if (RegrasItens::def(semente).eh_dic()) RegrasItens::por(ch.lista_em("inventory"), semente, 1);
    };
}

}  // namespace

// The three members get the parameter `s`, not `s_`: `s_` is declared last, so it is not yet bound
// while they are built.
Plantas::Plantas(Servidor& s) : lavradores(*s.pers), publicas(s), animais(s), s_(s) {}

void Plantas::trocaram_jogadores() { lavradores.ler(), publicas.ler(); }

void Plantas::foi_apagado(int64_t quem) {
    // The index forgets him only after the write, as in `mudou`.
    s_.banco.depois_de_gravar([this, quem] { lavradores.esquecer(quem); });
}

// --- the record of a planter ---

bool Plantas::garantir_fazenda(const Valor& ficha, const Valor& nova, int64_t id) {
    if (const Valor& srv = ficha["fazendaSrv"]; srv["plantas"].eh_dic() && srv["animais"].eh_dic())
        return false;
    // Only a record without any `fazendaSrv`, of a character that is not new, is built from the
    // older fields. One that is half complete keeps what it has, and `atualizar` adds the missing
    // parts.
    const bool antiga = !ficha["fazendaSrv"].eh_dic() && !JS::v(nova);
    const Valor srv = antiga ? plantas_antigas::da_ficha(ficha, id) : ficha.dic_em("fazendaSrv");
    ficha.por("fazendaSrv", srv);
    // Must come after `da_ficha`, which still reads these plants.
    ficha.tirar("publicPlants");
    atualizar(ficha);
    return true;
}

void Plantas::atualizar(const Valor& ficha) {
    plantas_antigas::converter(ficha["fazendaSrv"], para_a_bolsa(ficha));
}

void Plantas::entrou(const Conexao::Ref& cx) {
    const int64_t id = cx->pers_id();
    const Valor& ch = cx->ch;
    garantir_fazenda(ch, false, id);
    const Valor srv = ch["fazendaSrv"];
    // Needed although `garantir_fazenda` converts too: that one returns early when both parts
    // exist, even if the plants in them are of an older form.
    atualizar(ch);
    // Those of the open world once lay in records, too.
    for (const std::string& chave : srv["plantas"].chaves()) {
        if (Lavradores::fazenda_de(chave) != PlantasPublicas::TERRA) continue;
        const std::string canto = chave.substr(chave.find('|') + 1);
        const Valor planta = srv["plantas"][chave];
        // On public land a plant no longer lies in the record of its sower, so it has to name him;
        // `limpar_terreno` finds him by this to return the seeds.
        planta.por("dono", id);
        srv["plantas"].tirar(chave);
        // Where something already grows at that corner, it stays, and his plant is not stored over
        // it.
        if (publicas.achar(canto).nulo()) publicas.guardar(canto, planta);
    }
    // Comes after the loop, so that the index does not get the plants that have just moved to
    // public land.
    lavradores.anotar(id, srv);
    publicas.mostrar(cx);
}

void Plantas::mudou(int64_t quem, const Valor& ch, const std::string& fazenda) {
    // The farm's name is copied into the task, because the caller's string may be gone when it
    // runs.
    s_.banco.depois_de_gravar(
        [this, quem, srv = ch["fazendaSrv"], fazenda] { lavradores.anotar(quem, srv, fazenda); });
}

// --- farms that change or end ---

std::vector<int64_t> Plantas::de_quem(const std::string& fazenda) const {
    std::vector<int64_t> r;
    // The index gives the candidates; each one counts only if a plant key or an animal's `home`
    // really names the farm.
    for (const int64_t quem : lavradores.de(fazenda)) {
        const Valor& srv = lavradores.srv(quem);
        const auto plantas = srv["plantas"].itens(), bichos = srv["animais"].itens();
        if (std::ranges::any_of(
                plantas, [&](const auto& p) { return Lavradores::fazenda_de(p.chave()) == fazenda; }) ||
            std::ranges::any_of(bichos, [&](const auto& a) { return a.valor["home"].vista() == fazenda; }))
            r.push_back(quem);
    }
    return r;
}

void Plantas::devolver_da_fazenda(const Valor& ch, const std::string& fazenda, DaFazenda o) {
    const Valor srv = ch["fazendaSrv"], plantas = srv["plantas"], bichos = srv["animais"];
    // Items without a definition are passed over, such as the empty name that `item_do_animal`
    // gives when no item fits.
    const auto voltar = [&](const std::string& item, double n = 1) {
        if (RegrasItens::def(item).eh_dic()) RegrasItens::devolver(ch, item, n);
    };
    // Goes through a list of keys, since the loop takes entries out of the dictionary; the same
    // holds for the animals below.
    for (const std::string& chave : plantas.chaves()) {
        if (Lavradores::fazenda_de(chave) != fazenda) continue;
        if (const Valor c = RegrasLavoura::cultura(plantas[chave]["crop"].vista()); o.sementes)
            voltar(c["seed"].texto(), RegrasLavoura::sementes(c));
        plantas.tirar(chave);
    }
    for (const std::string& id : bichos.chaves()) {
        if (bichos[id]["home"].vista() != fazenda) continue;
        if (o.animais) voltar(item_do_animal(bichos[id]["cid"].vista()));
        bichos.tirar(id);
    }
    // `ch` has to be the record of the character being changed now, as it is noted under his id.
    // When there is none, the index is left as it is.
    if (const int64_t quem = s_.mex->atual()) mudou(quem, ch, fazenda);
}

void Plantas::limpar_terreno(Quina onde, int lado) {
    for (const std::string& canto : publicas.em(onde, lado)) {
        const Valor planta = publicas.achar(canto), cultura = RegrasLavoura::cultura(planta["crop"].vista());
        // Each plant may have another sower, so each return of seeds is a change of its own, in
        // the record of its `dono`.
        s_.mex->mexer(planta["dono"].inteiro(),
                      [&](const Valor& ch) {
                          RegrasItens::devolver(ch, cultura["seed"].vista(),
                                                RegrasLavoura::sementes(cultura));
                      },
                      {.motivo = "fazenda"});
        publicas.guardar(canto, {});
    }
}

bool Plantas::tem_planta(const Valor& ch, const std::string& fazenda, const Valor& quadras) const {
    // Looks at this one record only. Others may have plants on the same squares, in their own
    // records; `de_quem` names them.
    return !nas_quadras(ch, fazenda, s_.fazendas->fazenda(fazenda), quadras).empty();
}

void Plantas::arrancar(const Valor& ch, const std::string& fazenda, const Valor& quadras) {
    // The keys are collected before the first one is removed. No seeds come back here, unlike in
    // `devolver_da_fazenda`.
    for (const std::string& chave : nas_quadras(ch, fazenda, s_.fazendas->fazenda(fazenda), quadras))
        ch["fazendaSrv"]["plantas"].tirar(chave);
    if (const int64_t quem = s_.mex->atual()) mudou(quem, ch, fazenda);
}
