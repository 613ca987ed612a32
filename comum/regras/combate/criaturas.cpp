// What the creature itself leaves, where no pouch and no material of its own is set: rows of a table, or what
// the words of its description say.
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/combate/sorteio_saque.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

namespace {

// Elite equipment is drawn among the twelve highest pieces at most, and a word of a monster's name
// must have more than three letters to count.
constexpr size_t MELHORES = 12, PALAVRA_MIN = 3;
// The chance of each item in a plain list, and the chance that replaces the described one for a
// marked monster.
constexpr double DA_LISTA = 0.8, ELITE_LARGA = 0.9;

// Lower-cases the text, cuts it at any of the divisores, trims the parts and drops empty ones:
// "Couro / Carne,," cut at "/;," gives "couro" and "carne".
std::vector<std::string> pedacos(const Valor& texto, std::string_view divisores) {
    std::vector<std::string> r;
    const std::string todo = texto::minusculo(texto.vista());
    for (size_t i = 0; i <= todo.size();) {
        const size_t fim = std::min(todo.find_first_of(divisores, i), todo.size());
        if (const auto p = texto::aparado(std::string_view(todo).substr(i, fim - i)); !p.empty())
            r.emplace_back(p);
        // After the last part fim equals the size, so this step takes i past it and ends the loop.
        i = fim + 1;
    }
    return r;
}

// "60–85%": both numbers as shares, or twice the only one.
std::pair<double, double> faixa_de_chance(const Valor& texto) {
    const std::string t = JS::ou(texto, "60–85%");
    const auto numero = [&](size_t de) { return t.find_first_of("0123456789", de); };
    const size_t a = numero(0);
    // Missing text takes the default range above, but text without a single digit becomes a flat
    // 0.6.
    if (a == t.npos) return {0.6, 0.6};
    const double um = std::strtod(t.c_str() + a, nullptr);
    // Whatever lies between the numbers is skipped up to the next digit, so the kind of dash does
    // not matter. "40%" has no second number and gives 0.4 twice.
    const size_t fim = t.find_first_not_of("0123456789.", a), b = fim == t.npos ? fim : numero(fim);
    return {um / 100, (b == t.npos ? um : std::strtod(t.c_str() + b, nullptr)) / 100};
}

}  // namespace

// The first source that applies wins: own lines or a table, then words, then a plain list of ids.
// An ownDrops list counts even when empty, which keeps the monster away from the words and still
// lets da_tabela give the elite extras.
void SorteioSaque::criatura() {
    if (t_["ownDrops"].eh_lista() || JS::v(t_["ownDrops"]) || JS::v(t_["dropTable"])) return da_tabela();
    if (!drops_.vazio() && !t_["drops"].eh_lista()) return por_palavras();
    for (const Valor& id : t_["drops"].elementos())
        if (sorte(DA_LISTA)) dar(id.vista(), 1, "criatura");
}

// The chance is scaled by both bonus_ and taxa_: 0.2 with factors 1.5 and 2 is rolled at 0.6.
void SorteioSaque::rolar(const Valor& linha) {
    if (sorte(linha["chance"].real() * bonus_ * taxa_))
        dar(linha["item"].vista(), entre(linha["qty"]), "criatura");
}

// Own lines are rolled independently of each other, the shared table then yields at most one line,
// and elites go on to family items, the elite table and perhaps equipment.
void SorteioSaque::da_tabela() {
    const Valor tabelas = dados().obter("drop_tables")["tables"];
    for (const Valor& linha : t_["ownDrops"].elementos()) rolar(linha);

    if (const Valor& tabela = tabelas[t_["dropTable"].vista()]; !tabela.vazio()) {
        double soma = 0;
        for (const Valor& linha : tabela.elementos()) soma += linha["chance"].real();
        // The chances serve as weights first. With lines of 0.1 and 0.3, a draw of 0.5 leaves 0.2,
        // which the second line brings below zero. The chosen line must then still pass its own
        // chance in rolar.
        double resto = acaso_() * soma;
        const auto linhas = tabela.elementos();
        const auto certa = std::find_if(linhas.begin(), linhas.end(),
                                        [&](const Valor& l) { return (resto -= l["chance"].real()) < 0; });
        // If no line brings the remainder below zero, as when all chances are 0, the first line is
        // taken.
        rolar(certa != linhas.end() ? *certa : linhas.front());
    }
    if (!elite_) return;
    da_familia();
    for (const Valor& linha : tabelas["elite"].elementos()) rolar(linha);
    if (!JS::v(t_["bolsa"])) equipamento_elite(JS::ou(drops_["eliteEquipChance"], 0.1), false);
}

void SorteioSaque::da_familia() {
    // The family list is cloned because drawn entries are removed from it below, and the shared
    // item data must keep them.
    const Valor &cfg = t_["dropFamilia"], da_familia = itens_["familiaDrops"][t_["familia"].vista()].clonar();
    if (!JS::v(cfg) || da_familia.vazio() || !sorte(cfg["chance"].real() * taxa_)) return;
    // Each entry can be drawn once, so a quantity of 5 from a list of 3 gives three items, each in
    // a stack of one or two.
    for (double n = entre(cfg["qtd"]); n > 0 && !da_familia.vazio(); --n) {
        const size_t i = acaso_.qual(da_familia.tamanho());
        dar(da_familia[i].vista(), static_cast<double>(acaso_.inteiro(1, 2)), "criatura");
        da_familia.tirar_em(i);
    }
}

// One of the best pieces up to the monster's level.
void SorteioSaque::equipamento_elite(double chance, bool tambem_antigos) {
    if (!sorte(chance)) return;
    std::vector<std::pair<double, std::string_view>> pecas;
    for (const auto& [id, def] : itens_["items"].itens()) {
        const double nivel = JS::ou(def["level"], 1);
        // Pieces marked chefe are barred in either mode; tambem_antigos only lets in those marked
        // legacy or pvp.
        if (def["use"].vista() == "equip" && !JS::v(def["chefe"]) && nivel <= t_["level"].real() &&
            (tambem_antigos || (!JS::v(def["legacy"]) && !JS::v(def["pvp"]))))
            pecas.emplace_back(nivel, id);
    }
    if (pecas.empty()) return;
    // Highest level first. The stable sort keeps pieces of equal level in data order, so which of
    // them fall within the cut does not vary.
    std::stable_sort(pecas.begin(), pecas.end(),
                     [](const auto& a, const auto& b) { return a.first > b.first; });
    dar(pecas[acaso_.qual(std::min(MELHORES, pecas.size()))].second, 1, "criatura");
}

// Picks one known word at random from the parts, or an empty text. A word found in several parts
// is entered several times and is that much likelier.
std::string SorteioSaque::palavra_de(const std::vector<std::string>& pedacos) {
    const auto ignoradas = drops_["ignore"].elementos();
    std::vector<std::string_view> achadas;
    for (const std::string& p : pedacos)
        for (const auto& [palavra, item] : drops_["words"].itens()) {
            if (palavra.empty() || p.find(palavra) == p.npos) continue;
            if (std::find(ignoradas.begin(), ignoradas.end(), Valor(palavra)) == ignoradas.end())
                achadas.push_back(palavra);
            // Only the first table word found in a part is considered, even when it is to be
            // ignored. The order of the words in the data therefore matters.
            break;
        }
    return achadas.empty() ? "" : std::string(achadas[acaso_.qual(achadas.size())]);
}

// Settles the word, the chance and the quantity before rolling. The region is searched only if the
// roll succeeds and the monster's own text named nothing definite.
void SorteioSaque::por_palavras() {
    std::string palavra = palavra_de(pedacos(t_["drops"], "/;,"));
    const auto [de, ate] = faixa_de_chance(t_["chance"]);
    // Any point of the range is possible: between 0.6 and 0.85 a draw of 0.4 gives 0.7.
    const double chance = de + acaso_() * (ate - de);
    const std::string categoria = marcada_ ? "elite" : JS::ou(t_["category"], "comum");
    const Valor& qtd = drops_["qty"][categoria];
    const double q = entre(JS::v(qtd) ? qtd : lista({1, 2}));

    if (sorte(marcada_ ? ELITE_LARGA : chance)) {
        // "regional" names no item of its own; clearing the word sends it down the same path as a
        // text without known words.
        if (drops_["words"][palavra].vista() == "regional") palavra.clear();
        // Gathers the drops of the region's monsters that are not elite and draws among them, so
        // what many of them leave comes up more often. With nothing found there either, "carne" is
        // used.
        if (palavra.empty()) {
            std::vector<std::string> da_regiao;
            const Valor regiao = Lugares::regiao(morte_["rid"].vista());
            for (const Valor& m : regiao["monsters"].elementos())
                if (m["category"].vista() != "elite")
                    for (std::string& p : pedacos(m["drops"], "/")) da_regiao.push_back(std::move(p));
            palavra = palavra_de(da_regiao);
        }
        dar(drops_["words"][palavra.empty() ? "carne" : palavra].vista(), q, "criatura");
    }
    if (!marcada_) return;
    // Marked monsters get these whether or not the word roll succeeded, and here older pieces are
    // admitted too.
    equipamento_elite(drops_["eliteEquipChance"].real(), true);
    dar("ITM_DROP_ELITE_v01", 1, "criatura");
}

// Tries every material line whose monster text shares a word with this monster's name, each with
// its own roll, so several materials can come from one kill. Monsters with drops of their own are
// left out.
void SorteioSaque::linhas_de_material() {
    if (JS::v(t_["ownDrops"])) return;
    const std::string nome = texto::minusculo(t_["name"].vista());
    const Valor linhas = dados().obter("materials")["dropsMonstro"];
    for (const Valor& linha : linhas.elementos()) {
        const auto palavras = pedacos(linha["monstro"], " ");
        // Short words such as "do" would match almost any name. A longer one may match anywhere
        // inside it: "lobo" is found in "lobos".
        if (std::none_of(palavras.begin(), palavras.end(), [&](const std::string& p) {
                return texto::tamanho(p) > PALAVRA_MIN && nome.find(p) != nome.npos;
            }))
            continue;
        // A chance that is no number never comes true.
        if (!sorte(JS::parse_int(linha["chance"]) / 100 * taxa_ * masmorra_)) continue;
        const auto partes = pedacos(JS::ou(linha["qtd"], linha["quantidade"]), "-");
        // Only two positive numbers make a range, as in "2-4"; any other text gives a quantity of
        // 1.
        const bool faixa = partes.size() == 2 && JS::num(partes[0]) > 0 && JS::num(partes[1]) > 0;
        dar(linha["id"].vista(), faixa ? entre(lista({JS::num(partes[0]), JS::num(partes[1])})) : 1, "mat",
            dic({{"nome", linha["nome"]}}));
    }
}

// Chooses the tier with the highest starting level that the monster reaches: with tiers at 1, 10
// and 20, level 17 uses 10. One weapon of that tier may then drop with a rolled rarity.
void SorteioSaque::arma() {
    double nivel = 0;
    for (const auto& [de, faixa] : itens_["armasDrop"].itens())
        if (const double n = JS::num(de); n <= JS::ou(t_["level"], 1)) nivel = std::max(nivel, n);
    const Valor& faixa = itens_["armasDrop"][texto_de_numero(nivel)];
    // An empty tier ends this before any chance is drawn. A marked monster has twice the chance.
    if (faixa["itens"].vazio() || !sorte(faixa["chance"].real() * (marcada_ ? 2 : 1) * taxa_ * masmorra_))
        return;

    std::string id = um_de(faixa["itens"]).texto();
    const Valor& def = itens_["items"][id];
    // The swap to the pvpId piece comes before the rarity roll and happens half the time unless
    // the item says otherwise.
    if (JS::v(def["pvpId"]) && sorte(def["chancePvp"].real(0.5))) id = def["pvpId"].texto();
    const std::string raridade = RegrasItens::roll_raridade(RegrasItens::Origem::Saque, 1, acaso_);
    dar(id, 1, "arma", dic({{"meta", dic({{"rarity", raridade}})}}));
}
