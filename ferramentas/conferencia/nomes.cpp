#include "ferramentas/conferencia/nomes.h"

#include <array>
#include <stdexcept>

#include "comum/regras/combate/atributos.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

// Where ids of a kind are defined. The last step tells how: "#" the keys, anything else the value itself.
constexpr std::array<std::pair<const char*, const char*>, 74> ONDE = {{
    {"item", "items.items.#"},
    {"loja", "items.shops.#"},
    {"barco", "items.ships.#"},
    {"bolsa", "items.bolsas.#"},
    {"lugar_do_corpo", "game.equipmentSlots.*.id"},
    {"profissao", "game.professions.gathering.*.id"},
    {"profissao", "game.professions.crafting.*.id"},
    {"atributo", "game.atributos.#"},
    {"zona", "game.zones.#"},
    {"lado", "game.faccoes.lista.#"},
    {"nome_do_lado", "game.faccoes.lista.*.nome"},
    {"veiculo", "game.vehicles.*.id"},
    {"tipo_de_barco", "game.barcos3.tipos.#"},
    {"estado", "game.buffsTalento.#"},
    {"comida", "game.comidas.tipos.#"},
    {"pergaminho", "game.pergaminhosBuff.#"},
    {"projetil", "game.mobAbilities.projectiles.#"},
    {"familia", "game.mobSystem.families.#"},
    {"parte_ult", "game.ultFx.#"},
    {"pet", "game.petsGuilda.lista.*.id"},
    {"grupo_skin", "game.shopping.gruposSkin.*.id"},
    {"classe", "classes.classes.*.id"},
    {"especializacao", "classes.classes.*.specializations.*.id"},
    {"habilidade", "classes.classes.*.specializations.*.skills.*.id"},
    {"passiva", "classes.classes.*.specializations.*.passives.*.efeito.tipo"},
    {"ultimate", "classes.terceira.classes.*.ultimates.*.id"},
    {"figura", "characters.characters.#"},
    {"coisa", "assets_catalog.props.#"},
    {"folha", "assets_catalog.tilesets.#"},
    {"efeito", "assets_catalog.effects.#"},
    {"icone", "icons.icons.#"},
    {"icone", "assets_catalog.props.#"},
    {"quadro", "icons.icons.#"},
    {"quadro", "assets_catalog.effects.#"},
    {"sala", "interiors.rooms.#"},
    {"regiao", "regions.regions.*.id"},
    {"continente", "regions.regions.*.continent"},
    {"monstro", "regions.regions.*.monsters.*.name"},
    {"vila", "world.net.towns.#"},
    {"estacao", "crafting.recipes.#"},
    {"mineracao", "resources.mining.#"},
    {"lenha", "resources.lumber.#"},
    {"erva", "resources.herbs.#"},
    {"fera", "animals.wild.#"},
    {"monstro", "animals.wild.*.name"},
    {"monstro", "animals.wild.*.visualLugar.*.nome"},
    {"animal", "animals.farm.#"},
    {"cultura", "farm.crops.#"},
    {"terreno", "farm.plots.#"},
    {"area", "farm_areas.areas.*.id"},
    {"pesqueiro", "fishing.spots.*.id"},
    {"peixe", "fishing.fish.*.id"},
    {"chefe", "bosses.chefes.#"},
    {"ajudante", "bosses.ajudantes.#"},
    {"efeito_de_chefe", "bosses.efeitos.#"},
    {"masmorra", "masmorras.masmorras.#"},
    {"missao", "quests.quests.*.id"},
    {"pessoa", "quests.npcs.#"},
    {"titulo", "achievements.conquistas.*.titulo"},
    {"pacote", "packages.packages.*.id"},
    {"som", "audio.sons.#"},
    {"som", "audio.atalhos.#"},
    {"musica", "audio.musicas.#"},
    {"raridade", "items.raridade.ordem.*"},
    {"raridade", "fishing.pesoRaridade.#"},  // fish have two ranks of their own above these
    {"bioma", "cities.teleportadores.totens.#"},
    {"agua", "game.waterAnim.biomas.#"},
    {"manha", "game.mobAbilities.skills.#"},
    {"sorteio", "game.atributosItem.pools.#"},
    {"chance", "game.melhoria.pedrasChance.drop.#"},
    {"linha_da_ficha", "game.statusDescricao.#"},
    {"peca_de_fazenda", "farm.pecas.#"},
    {"espantalho", "farm.espantalhos.#"},
    {"sigla", "esgoto.continentes.#"},
}};

// Takes one step of the path and calls itself for the rest, while onde grows into the place
// reached so far. A step that isn't there ends that branch in silence, so a misspelt path finds
// nothing and raises no error.
void descer(const Valor& v, std::string_view resto, const std::string& onde, const Visita& f) {
    if (resto.empty()) return f(v, onde);
    // find gives npos at the last step, and substr throws for a start beyond the end, hence the
    // two uses of min. For "items.*.class" passo is "items" and depois "*.class"; for the last
    // step "class" depois is empty.
    const size_t fim = std::min(resto.find('.'), resto.size());
    const std::string_view passo = resto.substr(0, fim);
    const std::string_view depois = resto.substr(std::min(fim + 1, resto.size()));
    if (passo == "#") {
        // The keys are the result, so the walk ends here and steps after "#" would be ignored.
        // onde names the table that holds the key, not the key.
        for (const std::string& chave : v.chaves()) f(chave, onde);
    } else if (passo == "*") {
        // A list and a dictionary are both served by "*", one by each loop. Entries of a list are
        // named in onde by their "id", or by their index if they have none, so that a message
        // points at something one can search for.
        for (size_t i = 0; i < v.elementos().size(); ++i) {
            const std::string id = v[i]["id"].texto(std::to_string(i));
            descer(v[i], depois, onde + "." + id, f);
        }
        // Keys with a leading underscore are not entries, as with the files that the constructor
        // passes over.
        for (const auto& [chave, valor] : v.itens())
            if (!chave.starts_with('_')) descer(valor, depois, onde + "." + std::string(chave), f);
    } else if (v.tem(passo)) {
        descer(v[passo], depois, onde + "." + std::string(passo), f);
    }
}

}  // namespace

// raiz is already the table that the first step names. That step is therefore not looked up and
// just begins the place: "items.shops.#" walks "shops.#" from raiz, with "items" as onde. A path
// without a dot means raiz itself.
void percorrer(const Valor& raiz, std::string_view caminho, const Visita& f) {
    const size_t ponto = std::min(caminho.find('.'), caminho.size());
    descer(raiz, caminho.substr(std::min(ponto + 1, caminho.size())), std::string(caminho.substr(0, ponto)),
           f);
}

Nomes::Nomes() {
    for (const std::string& arquivo : pacote().listar("dados")) {
        // The table is named by its file without the 5 characters of ".json": "items.json" becomes
        // "items", the word that paths begin with.
        if (arquivo.starts_with('_') || !arquivo.ends_with(".json")) continue;
        const std::string nome = arquivo.substr(0, arquivo.size() - 5);
        tabelas_[nome] = json_ou_nulo(pacote().ler("dados/" + arquivo).value_or(""));
        ids_["tabela"].insert(nome);
    }
    for (const auto& [tipo, caminho] : ONDE) {
        Ids& ids = de(tipo);
        const std::string_view c = caminho;
        // The table is the part before the first dot, but the whole path is passed on, since
        // percorrer drops that part itself.
        percorrer(tabela(c.substr(0, c.find('.'))), c, [&](const Valor& id, const std::string&) {
            // Ids are text. Values of other types at the end of a path are passed over.
            if (id.eh_texto()) ids.insert(id.texto());
        });
    }
    // "bkRasgo.sangraN", whatever block of the record it stands in; and its talents: "bkRasgo.bkSangraMais", "bkSangraMais"
    percorrer(tabela("classes"), "classes.classes.*.specializations.*.skills.*",
              [&](const Valor& skill, const std::string&) {
                  // Goes through all blocks of the skill because a number may stand in any of
                  // them; the name of the block is not part of the id.
                  for (const auto& [chave, bloco] : skill.itens())
                      for (const std::string& numero : bloco.chaves())
                          de("numero").insert(skill["combatProfile"].texto() + "." + numero);
                  // A talent without a type is left out, or an empty string would count as a known
                  // talent.
                  for (const Valor& talento : skill["pdfTalents"].elementos())
                      if (const std::string tipo = talento["efeito"]["tipo"].texto(); !tipo.empty())
                          de("talento").insert({tipo, skill["combatProfile"].texto() + "." + tipo});
              });
    // These three kinds come from the rules compiled into the program and not from the package, so
    // they change with atributos.h.
    for (const Atributo& a : ATRIBUTOS) de("bonus").emplace(a.nome);
    for (const Basico& b : BASICOS) de("basico").emplace(b.numero);
    for (const std::string_view extra : Extra::TODOS) de("extra").emplace(extra);
    // Joins the frames of this index to those that ONDE has already put under "quadro".
    const Valor quadros = json_ou_nulo(pacote().ler("comum/fx_indice.json").value_or(""));
    for (const std::string& quadro : quadros.chaves()) de("quadro").insert(quadro);
}

// One entry for each row, so a path that serves two kinds, such as "icons.icons.#", comes twice.
// The views point at string literals and stay valid.
std::vector<std::string_view> Nomes::definicoes() {
    std::vector<std::string_view> r;
    for (const auto& [tipo, caminho] : ONDE) r.emplace_back(caminho);
    return r;
}

// An unknown name gives a dictionary of its own instead of an error, so a caller who must know
// whether a table exists has to ask for the kind "tabela".
Valor Nomes::tabela(std::string_view nome) const {
    const auto i = tabelas_.find(nome);
    return i == tabelas_.end() ? dic() : i->second;
}

// Throws because an empty answer would make a misspelt kind look like a fault in the data. The
// reference is good for as long as this object lives.
const std::set<std::string, std::less<>>& Nomes::todos(std::string_view tipo) const {
    const auto i = ids_.find(tipo);
    if (i == ids_.end()) throw std::runtime_error("nobody knows the kind \"" + std::string(tipo) + "\"");
    return i->second;
}

bool Nomes::existe(std::string_view tipo, std::string_view id) const {
    if (tipo == "arquivo") return pacote().existe(id);
    // Pictures are named by path, or by their name in the catalogue.
    if (tipo == "icone" && id.starts_with("assets/")) return pacote().existe(id);
    return todos(tipo).contains(id);
}

// Lies outside "dados", so it is not among tabelas. It is read and parsed anew at each call; keep
// the result if it is needed more than once.
Valor Nomes::lugares() const { return json_ou_nulo(pacote().ler("mapa/lugares.json").value_or("")); }
