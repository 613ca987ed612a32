#include "cliente/jogo/mapa/busca.h"

#include <algorithm>
#include <map>
#include <set>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/lugares.h"
#include "comum/ponto.h"
#include "comum/regras/monstros/moradores.h"
#include "motor/palco/texto/utf8.h"

namespace {

constexpr double FAIXA_DE_NIVEIS = 5;      // monsters are looked for by so many levels at once
constexpr double REGIAO_DE_PASSAGEM = 30;  // a region of so many levels has something of everything
// The first is compared with the beginning of an area's id, the second with a region's whole
// continent.
constexpr std::string_view AREA_FECHADA = "AREA_TREINO", MARES = "Mares";

using Opcoes = std::vector<OpcaoDeBusca>;

Valor regioes() { return dados().obter("regions")["regions"]; }
double nivel_de(const Valor& monstro) { return JS::ou(monstro["level"], 1.0); }
bool eh_do_mar(const Valor& spot) { return spot["env"].vista() == "Mar"; }

std::string juntas(const std::vector<std::string>& partes) {
    std::string tudo;
    for (const std::string& p : partes) tudo += (tudo.empty() ? "" : ", ") + p;
    return tudo;
}

// Equal values keep the order they have in the data.
std::vector<Valor> ordenadas(const Valor& lista, const std::function<double(const Valor&)>& por) {
    std::vector<Valor> v(lista.elementos().begin(), lista.elementos().end());
    std::ranges::stable_sort(v, {}, por);
    return v;
}

// --- fish ---

std::vector<Valor> spots(bool mar, std::string_view peixe = {}) {
    // Without a fish every spot of that water counts; with one, only those that list its species.
    std::vector<Valor> achados;
    for (const Valor& s : dados().obter("fishing")["spots"].elementos())
        if (eh_do_mar(s) == mar &&
            (peixe.empty() || std::ranges::any_of(s["species"].elementos(),
                                                  [&](const Valor& p) { return p.vista() == peixe; })))
            achados.push_back(s);
    return achados;
}

void peixes(Opcoes& o, bool mar) {
    o.push_back({"todos", mar ? "Todos os spots do mar" : "Todos os lagos"});
    const auto nivel = [](const Valor& p) { return p["fishLevel"][0].real(); };
    // Fish with a material are offered for the lakes, those without one for the sea, and in both
    // cases only if some spot there has them.
    for (const Valor& p : ordenadas(dados().obter("fishing")["fish"], nivel))
        if (JS::v(p["material"]) != mar && !spots(mar, p["id"].vista()).empty())
            o.push_back(
                {p["id"].texto(), frase("%s (Pesca %s%s)", p["name"], p["fishLevel"][0], mar ? "+" : "")});
}

void achar_peixes(const BuscaNoMapa& b, Achados& a) {
    const bool mar = b.tipo == "mar";
    // A set, so the levels come out sorted and once each: spots of 20, 5 and 20 read "5, 20".
    std::set<double> niveis;
    for (const Valor& s : spots(mar, b.item == "todos" ? "" : std::string_view(b.item))) {
        a.cardumes.push_back({ponto_de(s), frase("%s %s", mar ? "Mar" : "Lago", s["level"])});
        niveis.insert(s["level"].real());
    }
    std::vector<std::string> textos;
    for (const double n : niveis) textos.push_back(em_texto(n));
    a.resumo = a.cardumes.empty()
                   ? "Nenhum spot tem esse peixe."
                   : frase("%s %{spot|spots} %s — nível %s. Os marcados em amarelo no mapa.",
                           a.cardumes.size(),
                           mar ? "do mar (precisa de barco e ração)" : "de lago (sem ração)", juntas(textos));
}

// --- people and farm land ---

void gente(Opcoes& o) {
    const auto todas = marcas::pessoas();
    const auto totens = std::ranges::count_if(todas, &marcas::Pessoa::totem);
    o.push_back({"teleporte", frase("Teleportadores (%s)", totens)});
    o.push_back({"todos", frase("Todos os NPCs (%s)", todas.size())});
    // The name as written is the second half of the key, so two names that differ only in case
    // stay two options.
    std::map<std::pair<std::string, std::string>, int> por_nome;  // in order, whatever is written large
    for (const marcas::Pessoa& p : todas)
        if (!p.totem) ++por_nome[{utf8::maiusculas(p.nome), p.nome}];
    for (const auto& [nome, quantos] : por_nome)
        o.push_back({nome.second, frase("%s (%s)", nome.second, quantos)});
}

void achar_gente(const BuscaNoMapa& b, Achados& a) {
    const bool totens = b.item == "teleporte";
    a.pessoas = marcas::pessoas();
    std::erase_if(a.pessoas, [&](const marcas::Pessoa& p) {
        if (b.item == "todos") return false;
        return totens ? !p.totem : p.totem || p.nome != b.item;
    });
    a.resumo = a.pessoas.empty()
                   ? "Nenhum no mapa."
                   : frase("%s no mapa (%s", a.pessoas.size(),
                           totens ? "círculos azuis): um em cada região — fale com ele para viajar."
                                  : "círculos amarelos; Teleportadores em azul).");
}

std::vector<Valor> areas() {
    std::vector<Valor> v;
    for (const Valor& a : Lugares::areas().elementos())
        if (!a["id"].vista().starts_with(AREA_FECHADA)) v.push_back(a);
    return v;
}
// Areas without a name share this one. The options and the search both go through here, so a
// choice finds exactly the areas that were counted for it.
std::string nome_da_area(const Valor& a) { return JS::ou(a["name"], "Fazendas"); }

void fazendas(Opcoes& o) {
    const auto todas = areas();
    o.push_back({"todas", frase("Todas as áreas de fazenda (%s)", todas.size())});
    // A list instead of a map, to keep the names in the order in which they first appear.
    std::vector<std::pair<std::string, int>> por_nome;
    for (const Valor& a : todas) {
        const auto i = std::ranges::find(por_nome, nome_da_area(a), &std::pair<std::string, int>::first);
        i == por_nome.end() ? void(por_nome.emplace_back(nome_da_area(a), 1)) : void(++i->second);
    }
    for (const auto& [nome, quantas] : por_nome) o.push_back({nome, frase("%s (%s)", nome, quantas)});
}

void achar_fazendas(const BuscaNoMapa& b, Achados& a) {
    for (const Valor& f : areas())
        if (b.item == "todas" || nome_da_area(f) == b.item) a.areas.push_back(ret_de(f));
    a.resumo = a.areas.empty() ? "Nenhuma área."
                               : frase(
                                     "%s %{área|áreas} de fazenda — em amarelo no mapa (aproxime para "
                                     "ver). É onde você pode construir a sua fazenda.",
                                     a.areas.size());
}

// --- what lives and grows in regions ---

void monstros(Opcoes& o) {
    // The 1 is there from the start so that rbegin() below has something to point at even if no
    // region has monsters.
    std::set<double> niveis{1};
    for (const Valor& r : regioes().elementos())
        for (const Valor& m : Moradores::da_terra(r)) niveis.insert(nivel_de(m));
    // Walks through the bands and leaves out the empty ones: levels 1, 7 and 23 give 1-5, 6-10 and
    // 21-25.
    for (double de = 1; de <= *niveis.rbegin(); de += FAIXA_DE_NIVEIS) {
        const auto primeiro = niveis.lower_bound(de);
        const double ate = de + FAIXA_DE_NIVEIS - 1;
        if (primeiro != niveis.end() && *primeiro < de + FAIXA_DE_NIVEIS)
            o.push_back({frase("%s-%s", de, ate), frase("Nível %s a %s", de, ate)});
    }
}

std::string monstros_de(const Valor& regiao, const BuscaNoMapa& b) {
    // Reads back the id made by monstros(): in "6-10" the first parse stops at the dash and gives
    // 6, the second starts after it and gives 10.
    const double de = JS::parse_int(b.item), ate = JS::parse_int(b.item.substr(b.item.find('-') + 1));
    std::vector<std::string> nomes;
    for (const Valor& m : Moradores::da_terra(regiao)) {
        const double nivel = nivel_de(m);
        if (nivel < de || nivel > ate) continue;
        // A single monster is asked for as name and level with a bar between, so one of the same
        // name but another level does not match.
        if (!b.monstro.empty() && frase("%s|%s", m["name"], nivel) != b.monstro) continue;
        const std::string nome = frase("%s %s", m["name"], nivel);
        // Three different names at most; the rest are dropped without a sign, to keep the label
        // short.
        if (nomes.size() < 3 && std::ranges::find(nomes, nome) == nomes.end()) nomes.push_back(nome);
    }
    return juntas(nomes);
}

void animais(Opcoes& o) {
    struct Animal {
        std::string id;
        Valor dele;
    };
    std::vector<Animal> todos;
    // The range must be a list, because the sorting and the labels below read its two ends.
    for (const auto& [id, a] : dados().obter("animals")["wild"].itens())
        if (!JS::v(a["guardado"]) && a["faixa"].eh_lista()) todos.push_back({std::string(id), a});
    std::ranges::stable_sort(todos, {}, [](const Animal& a) { return a.dele["faixa"][0].real(); });
    for (const Animal& a : todos)
        o.push_back({a.id, frase("%s (Nv %s–%s)", a.dele["name"], a.dele["faixa"][0], a.dele["faixa"][1])});
}

std::string animal_de(const Valor& regiao, const BuscaNoMapa& b) {
    if (regiao["continent"].vista() == MARES) return "";
    const Valor a = dados().obter("animals")["wild"][b.item];
    // Only the region's lowest level counts: an animal of 5 to 12 lives in a region of 10 to 20,
    // but not in one of 1 to 10.
    const double nivel = regiao["levelMin"].real();
    const bool vive = a["faixa"].eh_lista() && nivel >= a["faixa"][0].real() && nivel <= a["faixa"][1].real();
    return vive ? a["name"].texto() : "";
}

void materiais(Opcoes& o, std::string_view tipo) {
    struct Material {
        std::string nome;
        Valor dele;
    };
    std::vector<Material> todos;
    // tipo is itself the key in the resource data, so the ids "mining", "lumber" and "herbs" must
    // be spelt as they are there. Entries without a level are left out.
    for (const auto& [nome, m] : dados().obter("resources")[tipo].itens())
        if (JS::v(m["level"])) todos.push_back({std::string(nome), m});
    std::ranges::stable_sort(todos, {}, [](const Material& m) { return m.dele["level"].real(); });
    for (const Material& m : todos) {
        const std::string ate = JS::v(m.dele["levelMax"]) ? frase("–%s", m.dele["levelMax"]) : "";
        o.push_back({m.nome, frase("%s (Nv %s%s)", m.nome, m.dele["level"], ate)});
    }
}

std::string material_de(const Valor& regiao, const BuscaNoMapa& b) {
    // Such a region would turn up for nearly everything. One of 1 to 30 spans 29 levels and still
    // counts, one of 1 to 31 does not.
    if (regiao["levelMax"].real() - regiao["levelMin"].real() >= REGIAO_DE_PASSAGEM) return "";
    return contem(regiao["resources"][b.tipo], b.item) ? b.item : "";
}

void achar_regioes(const BuscaNoMapa& b, Achados& a) {
    // The three share one signature and one rule: an empty text means the region does not match,
    // any other becomes its label on the map.
    const auto o_que = b.tipo == "monstros" ? monstros_de : b.tipo == "animais" ? animal_de : material_de;
    std::vector<std::string> nomes;
    for (const Valor& r : regioes().elementos()) {
        const std::string achado = o_que(r, b);
        if (achado.empty()) continue;
        a.regioes.push_back({r["id"].texto(), achado});
        nomes.push_back(JS::ou(r["name"], r["id"].vista()));
    }
    // Takes the name in front of the bar: "Lobo|7" puts "Lobo: " before the summary.
    const std::string qual = b.monstro.empty() ? "" : b.monstro.substr(0, b.monstro.find('|')) + ": ";
    a.resumo = nomes.empty() ? "Nenhuma região tem isso."
                             : frase("%s%s %{região|regiões}: %s", qual, nomes.size(), juntas(nomes));
}

}  // namespace

// The entry with the empty id is the prompt; choosing it yields no options and no finds. The list
// is built once and handed out by reference.
const Opcoes& tipos_de_busca() {
    static const Opcoes TIPOS{{"", "🔍 Procurar…"},
                              {"monstros", "Monstros"},
                              {"animais", "Animais"},
                              {"mining", "Minérios"},
                              {"lumber", "Árvores"},
                              {"herbs", "Ervas"},
                              {"lago", "Peixes do lago"},
                              {"mar", "Peixes do mar"},
                              {"npcs", "NPCs e Teleportadores"},
                              {"fazendas", "Áreas de fazenda"}};
    return TIPOS;
}

// Any kind not named here is taken for a key of the resource data.
Opcoes opcoes_da_busca(std::string_view tipo) {
    Opcoes o;
    if (tipo == "lago" || tipo == "mar")
        peixes(o, tipo == "mar");
    else if (tipo == "npcs")
        gente(o);
    else if (tipo == "fazendas")
        fazendas(o);
    else if (tipo == "animais")
        animais(o);
    else if (tipo == "monstros")
        monstros(o);
    else if (!tipo.empty())
        materiais(o, tipo);
    return o;
}

// Until both kind and item are chosen the result is empty, its summary included.
Achados procurar(const BuscaNoMapa& b) {
    Achados a;
    if (b.tipo.empty() || b.item.empty()) return a;
    if (b.tipo == "lago" || b.tipo == "mar")
        achar_peixes(b, a);
    else if (b.tipo == "npcs")
        achar_gente(b, a);
    else if (b.tipo == "fazendas")
        achar_fazendas(b, a);
    else
        achar_regioes(b, a);
    return a;
}
