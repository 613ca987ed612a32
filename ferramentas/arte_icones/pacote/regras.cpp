/*
 * Turns a thing, given by id, name and level, into the recipe text of its picture. coisa() reduces
 * it to a set of plain words and a band of levels; Regras::receita() takes the first rule whose
 * words fit and has preencher() fill each gap in braces from the band, the words or a lot. The lot
 * comes from the id alone, so a thing keeps its picture from run to run, and a higher attempt
 * number asks for another choice. Rules and colours are read once by the constructor and not
 * changed by these methods afterwards.
 */
#include "ferramentas/arte_icones/pacote/regras.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/pacote/encomendas.h"

namespace icones {
namespace {

// The lowest level of each band, ascending as the binary search in coisa() needs. The tables of
// alloys, metals, cloths, hides and suits are indexed by the same band, so all must keep the same
// ten entries.
constexpr std::array NIVEIS = {1, 7, 13, 20, 26, 33, 40, 46, 53, 60};
constexpr std::array LIGAS = {"cobre",   "estanho", "ferro_batido", "prata",     "azulita",
                              "rubrita", "geadita", "brumita",      "cinzalume", "lumita"};
// What metal, cloth and hide of each level look like.
constexpr std::array METAIS = {"skinB", "stone", "ink",    "snow",  "sea",
                               "rose",  "teal",  "violet", "ember", "gold"};
constexpr std::array TECIDOS = {"sand",  "rose",  "sea",  "snow", "moss",
                                "ember", "stone", "teal", "ink",  "gold"};
constexpr std::array COUROS = {"skinB", "sand", "ember", "wood", "moss",
                               "stone", "gold", "snow",  "rose", "ink"};
// The main colour of a suit of mixed stuff, its second, its trim.
constexpr std::array<std::array<const char*, 3>, 10> PANOS = {{{"wood", "sand", "skinB"},
                                                               {"stone", "rose", "skinB"},
                                                               {"sea", "sand", "gold"},
                                                               {"moss", "wood", "gold"},
                                                               {"ember", "sand", "gold"},
                                                               {"rose", "snow", "gold"},
                                                               {"teal", "sand", "gold"},
                                                               {"snow", "sea", "gold"},
                                                               {"violet", "ink", "ember"},
                                                               {"ink", "gold", "rose"}}};
// For things none of whose words has a colour of its own.
constexpr std::array OUTRAS = {"rose", "sea",  "grass", "gold",  "violet", "ember",
                               "teal", "snow", "moss",  "stone", "skinB"};

// The plain letter of a two-byte Latin letter with an accent.
char sem_acento(unsigned char segundo) {
    // Second byte of a UTF-8 letter after 0xC3. Small and capital letters lie 32 apart, so the
    // mask folds them together: 0xA9 (é) and 0x89 (É) both give 9, an E.
    constexpr std::string_view LETRAS = "AAAAAAACEEEEIIIIDNOOOOO*OUUUUY*S";
    return LETRAS[segundo & 31];
}

// Builds the settings of a suit from its weight and band; f must be 0 to 9. A weight other than
// the four known ones gets the cuts of cloth, with the main colour from PANOS.
std::string traje_da_faixa(std::string_view peso, int f) {
    const char* corte = peso == "PESADO"  ? (f < 2 ? "malha" : "placa")
                        : peso == "MEDIO" ? (f % 2 ? "caca" : "malha")
                        : peso == "LEVE"  ? "couro"
                        : f % 2           ? "seda"
                                          : "pano";
    const auto& [a, b, c] = PANOS[f];
    // The second colour tells the weights apart where the cut does not.
    const std::string_view segunda = peso == "PESADO"  ? b
                                     : peso == "MEDIO" ? "skinB"
                                     : peso == "LEVE"  ? "sand"
                                                       : "snow";
    const std::string_view principal = peso == "PESADO"                    ? METAIS[f]
                                       : peso == "TECIDO"                  ? TECIDOS[f]
                                       : peso == "MEDIO" || peso == "LEVE" ? COUROS[f]
                                                                           : a;
    // No second colour or trim may vanish into the main one. LEVE in band 1 has sand for both main
    // and second, so the second becomes gold: "couro principal=sand segunda=gold enfeite=skinB".
    return std::string(corte) + " principal=" + std::string(principal) +
           " segunda=" + std::string(segunda == principal ? "gold" : segunda) +
           " enfeite=" + (principal == std::string_view(c) ? "snow" : c);
}

}  // namespace

// The 32-bit FNV-1a hash, wrapping on purpose. Unlike std::hash it gives the same number with any
// library, and the uint8_t cast makes it independent of the sign of char. The final shift mixes
// high bits into the low ones, on which the remainders of the callers depend. Any change here
// redraws whatever was chosen by lot.
size_t numero_de(std::string_view texto) {
    uint32_t h = 2166136261U;
    for (const char c : texto) h = (h ^ static_cast<uint8_t>(c)) * 16777619U;
    return h ^ (h >> 15);
}

// Capital words without accents: "Poção de Gelo" gives POCAO, DE, GELO. The last entry is the word
// being built; a separator opens a new one only if that is not empty, so double separators leave
// no empty words.
std::vector<std::string> em_palavras(std::string_view texto) {
    std::vector<std::string> v(1);
    for (size_t i = 0; i < texto.size(); ++i) {
        const auto c = static_cast<unsigned char>(texto[i]);
        if (c == 0xC3 && i + 1 < texto.size())
            v.back() += sem_acento(static_cast<unsigned char>(texto[++i]));
        else if (std::isalnum(c))
            v.back() += static_cast<char>(std::toupper(c));
        else if (!v.back().empty())
            v.emplace_back();
    }
    // Text that is empty or ends in a separator leaves an open word behind.
    if (v.back().empty()) v.pop_back();
    return v;
}

// The whole id counts as a word too, so that a rule can be written for one single thing.
Coisa coisa(std::string_view id, std::string_view nome, int nivel) {
    Coisa c{std::string(id), {std::string(id)}, -1};
    for (const std::string& p : em_palavras(id)) {
        c.palavras.insert(p);
        // A word such as N20 in the id overrides the level passed in.
        if (p.size() == 3 && p[0] == 'N' && std::isdigit(p[1]) && std::isdigit(p[2]))
            nivel = std::stoi(p.substr(1));
    }
    for (std::string& p : em_palavras(nome)) c.palavras.insert(std::move(p));
    // upper_bound finds the first band that begins above the level, and the one before it is
    // right: for 20 that is index 4 (26), so band 3. Levels above 60 stay in band 9; without a
    // positive level the band remains -1.
    if (nivel > 0) c.faixa = static_cast<int>(std::ranges::upper_bound(NIVEIS, nivel) - NIVEIS.begin()) - 1;
    return c;
}

// "ESPADA/SABRE !PVP" asks for one of the first two words and forbids the third. Rules keep the
// order of the file, and since the first that fits wins, special ones must stand before general
// ones.
Regras::Regras(const std::string& arquivo) {
    for (const Linha& l : ler_receitas(arquivo)) {
        std::vector<std::string> termos = palavras(l.antes);
        if (l.depois.empty()) throw std::runtime_error("a rule without a picture: " + l.antes);
        if (termos[0] == "cor") {  // cor FERRO = stone
            for (size_t i = 1; i < termos.size(); ++i) cores_.emplace_back(termos[i], l.depois);
            continue;
        }
        Regra r{{}, {}, l.depois};
        for (const std::string& t : termos)
            if (t[0] == '!')
                r.proibidas.push_back(t.substr(1));
            else
                r.termos.push_back(palavras(t, '/'));
        regras_.push_back(std::move(r));
    }
}

// Gives the text for one gap, passed without its braces; the first word says what kind it is.
// `sorte` matters only for the kinds that leave a choice.
std::string Regras::preencher(const std::string& lacuna, const Coisa& c, size_t sorte) const {
    const std::vector<std::string> p = palavras(lacuna);
    // Things without a level are drawn as those of the lowest band, which also keeps -1 out of the
    // tables.
    const int faixa = std::max(0, c.faixa);
    if (p[0] == "liga")
        return LIGAS[faixa] +
               std::string(c.palavras.contains("PVP") ? " guarnicao=rose punho=ink gema=rose" : "");
    if (p[0] == "metal") return METAIS[faixa];
    if (p[0] == "tecido") return TECIDOS[faixa];
    if (p[0] == "couro") return COUROS[faixa];
    if (p[0] == "se") {
        // "se FOGO=ember GELO=sea stone" gives sea for a thing with GELO and stone for one with
        // neither. The last word is the default, which is why the loop stops before it.
        for (size_t i = 1; i + 1 < p.size(); ++i)
            if (const size_t igual = p[i].find('='); c.palavras.contains(p[i].substr(0, igual)))
                return p[i].substr(igual + 1);
        return p.back();
    }
    // Wants one word for each band; if the list is too short for the band, at() throws.
    if (p[0] == "faixa") return p.at(1 + faixa);
    if (p[0] == "traje")
        return traje_da_faixa(p.at(1), faixa) + (c.palavras.contains("PVP") ? " enfeite=rose" : "");
    if (p[0] == "n") return std::to_string(sorte % std::stoul(p.at(1)));
    // With "um a b c" and a lot of 10 this takes word 1 + 10 % 3 = 2, which is b.
    if (p[0] == "um") return p.at(1 + sorte % (p.size() - 1));
    if (p[0] != "cor") throw std::runtime_error("nothing is called {" + lacuna + "}");
    // The order of the colour lines decides, not the order of words in the name: the first listed
    // word that the thing has wins.
    for (const auto& [palavra, tinta] : cores_)
        if (c.palavras.contains(palavra)) return tinta;
    return OUTRAS[sorte % OUTRAS.size()];
}

// Returns "" when no rule fits, which the caller must handle. The same thing and attempt give the
// same text each time.
std::string Regras::receita(const Coisa& c, int tentativa) const {
    // Every term needs one of its alternatives among the words, and no forbidden word may be
    // there. A rule with only forbidden words fits everything that lacks them.
    const auto cabe = [&](const Regra& r) {
        return std::ranges::all_of(r.termos,
                                   [&](const auto& t) {
                                       return std::ranges::any_of(
                                           t, [&](const std::string& p) { return c.palavras.contains(p); });
                                   }) &&
               std::ranges::none_of(r.proibidas,
                                    [&](const std::string& p) { return c.palavras.contains(p); });
    };
    const auto achada = std::ranges::find_if(regras_, cabe);
    if (achada == regras_.end()) return "";
    // Each gap draws its own lot, so that siblings differ in more than one thing.
    size_t sorte = numero_de(c.id) + static_cast<size_t>(tentativa) * 7;
    std::string texto = achada->receita;
    // From a lot of 100 at attempt 0 the gaps get 100, 33 and 11. Attempt 1 starts at 107 and goes
    // on with 107 / 3 + 5 = 40, so even the first gap changes. The search restarts at the front,
    // so a brace in a filled text would be filled as well.
    for (size_t de; (de = texto.find('{')) != std::string::npos;
         sorte = sorte / 3 + static_cast<size_t>(tentativa) * 5) {
        const size_t ate = texto.find('}', de);
        if (ate == std::string::npos) throw std::runtime_error("an open brace in: " + achada->receita);
        texto.replace(de, ate - de + 1, preencher(texto.substr(de + 1, ate - de - 1), c, sorte));
    }
    return texto;
}

}  // namespace icones
