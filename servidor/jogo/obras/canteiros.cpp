#include "servidor/jogo/obras/canteiros.h"

#include <algorithm>

#include "comum/js.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/valores/json.h"
#include "servidor/banco/banco.h"
#include "servidor/contas/personagens.h"

namespace {

Canteiros::Canteiro canteiro(const Valor& obra, int64_t dono) {
    return {static_cast<int>(obra["x"].real()),
            static_cast<int>(obra["y"].real()),
            static_cast<int>(obra["size"].real()),
            obra["id"].texto(),
            obra["plot"].texto(),
            JS::ou(obra["fase"], 1.0),
            dono,
            JS::ou(obra["mexidaEm"], obra["criadaEm"].real())};
}

// Members carry a copy of what their guild builds.
std::vector<Canteiros::Canteiro> seus(int64_t dono, const Valor& obras) {
    std::vector<Canteiros::Canteiro> r;
    for (const Valor& o : obras.elementos())
        if (!RegrasObras::barco(o) && o["guildId"].nulo()) r.push_back(canteiro(o, dono));
    return r;
}

}  // namespace

void Canteiros::ler() {
    de_quem_.clear(), das_guildas_.clear();
    desde_ = banco_.valor("SELECT quando FROM ajustes_mapa WHERE nome = 'veiculos'").real();
    for (const auto& [id, obras] : pers_.parte_de_todos("obras"))
        if (auto r = seus(id, obras); !r.empty()) de_quem_[id] = std::move(r);
    for (const Valor& l : banco_.linhas("SELECT * FROM obras_guilda")) {
        // A row whose text cannot be read still gives a work with its id and guild. Both come from
        // the columns, whatever the text says.
        const Valor guardado = json_ou_nulo(l["dados"].vista()), obra = guardado.eh_dic() ? guardado : dic();
        obra.por("id", l["id"]), obra.por("guildId", l["guildaId"]);
        das_guildas_[l["guildaId"].inteiro()] = obra;
    }
}

std::vector<Canteiros::Canteiro> Canteiros::todos() const {
    std::vector<Canteiro> r;
    for (const auto& [dono, dele] : de_quem_) r.insert(r.end(), dele.begin(), dele.end());
    for (const auto& [guilda, obra] : das_guildas_) r.push_back(canteiro(obra, 0));
    // No work looks older than desde_: with desde_ at 5000, one last touched at 3000 counts as
    // 5000, and one at 8000 keeps its own time.
    for (Canteiro& c : r) c.mexido = std::max(c.mexido, desde_);
    return r;
}

void Canteiros::seguir(int64_t dono, const Valor& obras) {
    // The old list is copied here, before the new one replaces it.
    banco_.ao_desfazer([this, dono, antes = de_quem_[dono]] { de_quem_[dono] = antes; });
    if (auto r = seus(dono, obras); r.empty())
        de_quem_.erase(dono);
    else
        de_quem_[dono] = std::move(r);
}

// --- works of guilds ---

Valor Canteiros::da_guilda(int64_t guilda) const {
    const auto o = das_guildas_.find(guilda);
    return o == das_guildas_.end() ? Valor() : o->second;
}

Valor Canteiros::achar(std::string_view obra) const {
    for (const auto& [guilda, o] : das_guildas_)
        if (o["id"].vista() == obra) return o;
    return {};
}

bool Canteiros::trocar(int64_t guilda, const Valor& por, std::string_view sql,
                       const std::vector<Valor>& valores) {
    const auto agora = [this, guilda](const Valor& o) {
        o.nulo() ? void(das_guildas_.erase(guilda)) : void(das_guildas_[guilda] = o);
    };
    return banco_.transacao([&] {
        // The state before is taken first, then memory changes, then the table. A null work stands
        // for none and removes the guild's entry.
        banco_.ao_desfazer([agora, antes = da_guilda(guilda)] { agora(antes); });
        agora(por);
        return banco_.executar(sql, valores);
    });
}

bool Canteiros::salvar(const Valor& obra) {
    const int64_t guilda = obra["guildId"].inteiro();
    // For an id that is there already only dados is replaced; the row's guild and date of creation
    // stay.
    return trocar(guilda, obra,
                  "INSERT INTO obras_guilda (id, guildaId, dados, criado) VALUES (?, ?, ?, ?) "
                  "ON CONFLICT (id) DO UPDATE SET dados = excluded.dados",
                  {obra["id"], guilda, escrever_json(obra), Valor(obra["criadaEm"].inteiro(Banco::agora()))});
}

bool Canteiros::apagar(int64_t guilda) {
    return trocar(guilda, {}, "DELETE FROM obras_guilda WHERE guildaId = ?", {guilda});
}
