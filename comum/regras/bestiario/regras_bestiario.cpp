/*
 * Turns kill counts into bonuses, milestones and titles, and builds the book of monsters with
 * their loot chances. Milestones are read from the `game` table on each call, and a character's
 * counts from `statsSrv` under "best:" plus the monster's name, so titles are worked out anew
 * instead of being looked up. For the book, criaturas() merges the regions' monsters by name;
 * Achados then takes one of them and estimates its loot by repeated draws, matar() gathering
 * counts that lista() turns into shares.
 */
#include "comum/regras/bestiario/regras_bestiario.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

constexpr std::string_view NOME = "{monstro}";

Valor os_marcos() { return dados().obter("game")["bestiario"]["marcos"]; }

std::string com_nome(std::string texto, std::string_view monstro) {
    // The search goes on behind the inserted name, so a name that itself held the placeholder
    // could not keep the loop running for ever.
    for (size_t i = texto.find(NOME); i != std::string::npos; i = texto.find(NOME, i + monstro.size()))
        texto.replace(i, NOME.size(), monstro);
    return texto;
}

// As people sort names: whatever the case, and 2 before 10.
bool antes_no_alfabeto(std::string_view a, std::string_view b) {
    const auto digito = [](char c) { return std::isdigit(static_cast<unsigned char>(c)) != 0; };
    // Takes the digits off the front of the view it is given, so the comparison goes on behind the
    // number. "Lobo 2" comes before "Lobo 10" because 2 < 10, though '1' sorts before '2'.
    const auto numero = [&](std::string_view& t) {
        double n = 0;
        for (; !t.empty() && digito(t[0]); t.remove_prefix(1)) n = n * 10 + (t[0] - '0');
        return n;
    };
    while (!a.empty() && !b.empty()) {
        if (digito(a[0]) && digito(b[0])) {
            const double na = numero(a), nb = numero(b);
            if (na != nb) return na < nb;
            continue;
        }
        const int ca = std::tolower(static_cast<unsigned char>(a[0])),
                  cb = std::tolower(static_cast<unsigned char>(b[0]));
        if (ca != cb) return ca < cb;
        a.remove_prefix(1), b.remove_prefix(1);
    }
    // One name has run out here, and the one with nothing left comes first: "Lobo" before "Lobo
    // 2". Equal names give false, as sorting requires.
    return a.size() < b.size();
}

}  // namespace

RegrasBestiario::Bonus RegrasBestiario::bonus(double mortes) {
    Bonus b;
    // All milestones reached add up, not just the highest: shares of 0.01 at 10 kills and 0.02 at
    // 50 make 0.03 at 60 kills.
    for (const Valor& m : os_marcos().elementos())
        if (m["kills"].real() <= mortes) b.dano += m["dano"].real(), b.drop += m["drop"].real();
    return b;
}

std::vector<Valor> RegrasBestiario::cruzou(double antes, double depois) {
    std::vector<Valor> r;
    // The start is left out and the end counts, so a milestone at 10 is reported going from 9 to
    // 10 and not again from 10 to 11.
    for (const Valor& m : os_marcos().elementos())
        if (const double k = m["kills"].real(); antes < k && k <= depois) r.push_back(m);
    return r;
}

Valor RegrasBestiario::proximo(double mortes) {
    // Takes the first match in table order, which is the nearest milestone as long as the table
    // lists them by rising `kills`.
    for (const Valor& m : os_marcos().elementos())
        if (m["kills"].real() > mortes) return m;
    return {};
}

std::string RegrasBestiario::texto(const Valor& marco, std::string_view monstro) {
    return com_nome(marco["texto"].texto(), monstro);
}

Valor RegrasBestiario::titulo(const Valor& marco, std::string_view monstro) {
    return JS::v(marco["titulo"]) ? Valor(com_nome(marco["titulo"].texto(), monstro)) : Valor();
}

bool RegrasBestiario::ganhou_titulo(const Valor& ch, std::string_view qual) {
    constexpr std::string_view CONTA = "best:";
    const Valor contas = ch["statsSrv"];
    // The title is rebuilt for the monster in each counter's key and compared as finished text, so
    // `qual` must be the title with the name already filled in.
    return std::ranges::any_of(contas.itens(), [&](const auto& c) {
        const std::string_view nome = c.chave();
        return nome.starts_with(CONTA) &&
               std::ranges::any_of(os_marcos().elementos(), [&](const Valor& m) {
                   return m["kills"].real() <= c.valor.real() &&
                          titulo(m, nome.substr(CONTA.size())).vista() == qual;
               });
    });
}

double RegrasBestiario::mortes(const Valor& ch, std::string_view monstro) {
    return ch["statsSrv"]["best:" + std::string(monstro)].real();
}

std::vector<Valor> RegrasBestiario::marcos() {
    std::vector<Valor> r;
    for (const Valor& m : os_marcos().elementos()) r.push_back(m);
    return r;
}

// --- the book ---

double RegrasBestiario::Criatura::nivel() const { return *std::ranges::min_element(niveis); }
// Like nivel(), needs at least one entry in `niveis`, since there is nothing to dereference in an
// empty vector. criaturas() adds a level to each creature it makes.
double RegrasBestiario::Criatura::nivel_max() const { return *std::ranges::max_element(niveis); }

std::vector<RegrasBestiario::Criatura> RegrasBestiario::criaturas() {
    std::vector<Criatura> todas;
    std::map<std::string, size_t, std::less<>> por_nome;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& r : regioes.elementos())
        for (const Valor& m : r["monsters"].elementos()) {
            const std::string nome = m["name"].texto();
            if (nome.empty() || JS::v(m["boss"])) continue;
            // Remembers a position rather than a pointer, because `todas` may move its elements as
            // it grows. For a new name, the current size is the place push_back fills next.
            const auto [achado, nova] = por_nome.try_emplace(nome, todas.size());
            if (nova)
                todas.push_back({.nome = nome,
                                 .familia = m["familia"].texto(),
                                 .elite = m["category"].vista() == "elite",
                                 .naval = JS::v(m["naval"]),
                                 .niveis = {},
                                 .regioes = {},
                                 .regiao = {},
                                 .modelo = {}});
            Criatura& c = todas[achado->second];
            const double nivel = JS::ou(m["level"], 1.0);
            // Must run before the level is added, or nivel() would already include it and the
            // comparison could never succeed. Met at level 12 and later at 8, the creature takes
            // region and model from the second place; an equal level keeps the earlier one.
            if (c.niveis.empty() || nivel < c.nivel()) c.regiao = r["id"].texto(), c.modelo = m;
            c.niveis.push_back(nivel);
            if (const std::string onde = JS::ou(r["name"], r["id"]).texto();
                !std::ranges::count(c.regioes, onde))
                c.regioes.push_back(onde);
        }
    std::ranges::stable_sort(todas, [](const Criatura& a, const Criatura& b) {
        if (a.nivel() != b.nivel()) return a.nivel() < b.nivel();
        // At the same level, ordinary monsters come before elites.
        if (a.elite != b.elite) return b.elite;
        return antes_no_alfabeto(a.nome, b.nome);
    });
    return todas;
}

Valor RegrasBestiario::status(const Criatura& c) { return RegrasCombate::efetivo(c.modelo); }

RegrasBestiario::Achados::Achados(const Criatura& c)
    : tipo_(RegrasCombate::tipo(dic({{"r", c.regiao}, {"n", c.nome}}))) {}

void RegrasBestiario::Achados::matar(int vezes, Acaso& acaso) {
    // Counted even when there is no type to draw from, so a caller looping until mortes() reaches
    // a number still gets there.
    mortes_ += vezes;
    if (tipo_.nulo()) return;
    for (; vezes > 0; --vezes) {
        const Valor saque = RegrasCombate::saque(tipo_, {}, acaso);
        // Holds the ids already seen in this one kill: an item dropped three times at once counts
        // once, which makes the result the share of kills that gave it.
        std::set<std::string> destes;
        for (const Valor& it : saque["itens"].elementos()) {
            const std::string id = it["id"].texto();
            // Stones for improving fall everywhere: they say nothing about the monster.
            if (it["de"].vista() == "melhoria" || !destes.insert(id).second) continue;
            if (vezes_[id]++ == 0) ordem_.push_back(id);
        }
    }
}

std::vector<RegrasBestiario::Achados::Achado> RegrasBestiario::Achados::lista() const {
    std::vector<Achado> r;
    // The cast avoids whole-number division: 5 finds in 200 kills give 0.025. Without kills
    // `ordem_` is empty, so nothing is divided by zero.
    for (const std::string& id : ordem_) r.push_back({id, static_cast<double>(vezes_.at(id)) / mortes_});
    std::ranges::stable_sort(r, std::ranges::greater(), &Achado::chance);
    return r;
}
