/*
 * Keeps the `fazendaSrv` records in memory, by character, with an index from farm to the people
 * who may have something there. `ler` fills both, `anotar` keeps them up to date, and a search
 * goes from `de` to the `srv` of those people.
 */
#include "servidor/jogo/fazendas/lavradores.h"

#include "servidor/contas/personagens.h"
#include "servidor/jogo/fazendas/plantas_antigas.h"

void Lavradores::ler() {
    srv_.clear(), por_fazenda_.clear();
    for (const auto& [quem, srv] : pers_.parte_de_todos("fazendaSrv")) {
        if (!srv.eh_dic()) continue;
        // As it will be once he comes back, or somebody touches his plants.
        plantas_antigas::converter(srv, [](const std::string&) {});
        anotar(quem, srv);
    }
}

void Lavradores::anotar(int64_t quem, const Valor& srv) {
    srv_[quem] = srv;
    // People are added and not taken out until the next `ler`: who has cleared his last bed stays
    // listed, so look into his record.
    for (const auto& [chave, planta] : srv["plantas"].itens()) por_fazenda_[fazenda_de(chave)].insert(quem);
    for (const auto& [id, animal] : srv["animais"].itens()) por_fazenda_[animal["home"].texto()].insert(quem);
}

void Lavradores::anotar(int64_t quem, const Valor& srv, const std::string& fazenda) {
    srv_[quem] = srv;
    por_fazenda_[fazenda].insert(quem);
}

std::optional<Lavradores::Planta> Lavradores::planta(const std::string& fazenda,
                                                     std::string_view chave) const {
    for (const int64_t quem : de(fazenda))
        if (const Valor& p = srv(quem)["plantas"][chave]; p.eh_dic()) return Planta{quem, p};
    return {};
}

std::optional<Lavradores::Animal> Lavradores::animal(const std::string& fazenda, std::string_view id) const {
    // `home` is compared because the index says who, not which animal.
    for (const int64_t quem : de(fazenda))
        if (const Valor& a = srv(quem)["animais"][id]; a.eh_dic() && a["home"].vista() == fazenda)
            return Animal{quem, a};
    return {};
}

const std::set<int64_t>& Lavradores::de(const std::string& fazenda) const {
    // Lives on, so that a miss can return a reference, too.
    static const std::set<int64_t> ninguem;
    const auto f = por_fazenda_.find(fazenda);
    return f == por_fazenda_.end() ? ninguem : f->second;
}

const Valor& Lavradores::srv(int64_t quem) const {
    static const Valor nada;
    const auto s = srv_.find(quem);
    return s == srv_.end() ? nada : s->second;
}
