// The forge with other pieces thrown in: they move chance from plain pieces to rare ones. Null is nobody's help.
#include <algorithm>
#include <array>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr const char *COMUM = "Comum", *HEROICO = "Heroico";
constexpr double SLOTS = 3, ABAIXO_MAX = 8, POR_DEGRAU = 0.7, NADA = 1e-12;

Valor erro(std::string texto) { return dic({{"erro", std::move(texto)}}); }

// What the smith makes without them: the same chances that `roll_raridade` draws from.
Valor chances_normais(double mult) {
    const Valor r = dados().obter("items")["raridade"], &nomes = r["ordem"],
                &tabela = r[JS::v(r["porItem"]) ? "porItem" : "porAcao"], chances = dic();
    // Walks the order from its end; each rarity takes its chance times `mult`, but no more than is
    // left. Comum gets the remainder, so the chances add up to 1 however large `mult` is.
    double resto = 1;
    for (size_t i = nomes.tamanho(); i-- > 0;) {
        if (nomes[i].vista() == COMUM) continue;
        const double p = std::clamp(tabela[nomes[i].vista()].real() * mult, 0.0, resto);
        chances.por(nomes[i].vista(), p);
        resto -= p;
    }
    chances.por(COMUM, resto);
    return chances;
}

double degrau(double nivel) {
    constexpr std::array DE_SEMPRE{1, 7, 13, 20, 26, 33, 40, 46, 53, 60};
    const Valor degraus = dados().obter("game")["craftAuxiliares"]["degraus"];
    // Counts the thresholds reached, starting at -1 to give an index: level 22 reaches 1, 7, 13
    // and 20, so it is 3. A level below the first threshold also gives 0.
    double n = -1;
    if (degraus.eh_lista())
        for (const Valor& d : degraus.elementos()) n += d.real() <= nivel;
    else
        for (const int d : DE_SEMPRE) n += d <= nivel;
    return std::max(0.0, n);
}

std::string nome_da_categoria(const std::string& cat) { return cat == "acessorio" ? "acessório" : cat; }

void somar(const Valor& chances, std::string_view raridade, double quanto) {
    chances.por(raridade, chances[raridade].real() + quanto);
}

// One piece: why it will not do, or how heavily it weighs.
struct Peso {
    // Ask `erro` first: when it is filled, the other fields are only defaults.
    std::string erro = {}, raridade = {};
    double degraus = 0, quanto = 0;
};
Peso pesar(const Valor& alvo, const Valor& auxiliar) {
    const Valor regra = dados().obter("game")["craftAuxiliares"],
                def = RegrasItens::def(auxiliar["id"].vista());
    if (RegrasItens::travado(auxiliar["meta"])) return {RegrasItens::MSG_TRAVADO};
    if (!RegrasItens::de_vestir(def))
        return {"Só equipamentos (ou a Pedra de Equipamento Heroico) servem como auxiliares."};
    const std::string cat = RegrasItens::attr_tipo(alvo).cat, nome = nome_da_categoria(cat);
    if (RegrasItens::attr_tipo(def).cat != cat)
        return {frase("O auxiliar precisa ser da mesma categoria: para %s só %s.", nome, nome)};
    const double nivel = JS::ou(alvo["level"], 1), dele = JS::ou(def["level"], 1);
    if (dele > nivel) return {"Item auxiliar acima do nível do equipamento não vale."};
    // The check above keeps this from going negative, so the power below never makes a piece weigh
    // more than its share. By the built-in steps, a target of level 40 stands at 6 and a helper of
    // level 22 at 3: three steps.
    Peso r{.degraus = degrau(nivel) - degrau(dele)};
    const double max = regra["degrausAbaixoMax"].real(ABAIXO_MAX);
    if (r.degraus > max) return {frase("Item auxiliar com mais de %d degraus abaixo não vale.", max)};
    // The rarity rolled on the piece goes before the one in its definition.
    r.raridade = JS::ou(auxiliar["meta"]["rarity"], std::string_view(JS::ou(def["rarity"], "Comum")));
    if (!regra["tabelas"][r.raridade].eh_dic())
        return {frase("Itens %s não têm bônus de craft.", r.raridade)};
    // Three steps down with the defaults weigh 0.7^3 / 3, about 0.114. Divided by the slots, a
    // full set of helpers on the target's own step weighs 1 together.
    r.quanto = std::pow(regra["fatorPorDegrau"].real(POR_DEGRAU), r.degraus) / JS::ou(regra["slots"], SLOTS);
    return r;
}

}  // namespace

Valor RegrasItens::chances_aux(std::string_view id, const Valor& auxiliares, double mult) {
    const Valor regra = dados().obter("game")["craftAuxiliares"], alvo = def(id),
                nomes = RegrasItens::raridades();
    // Comes before the switch, so that forging without helpers works while they are turned off. An
    // empty list is not the same as null and is refused below.
    if (auxiliares.nulo()) return dic({{"ok", true}, {"chances", chances_normais(mult)}});
    if (!regra.eh_dic() || !regra["ativo"].logico(true)) return erro("Os itens auxiliares estão desligados.");
    if (alvo.nulo() || JS::v(alvo["ferramenta"])) return erro("Ferramenta não usa itens auxiliares.");
    const double slots = JS::ou(regra["slots"], SLOTS), quantos = static_cast<double>(auxiliares.tamanho());
    if (!auxiliares.eh_lista() || quantos < 1 || quantos > slots)
        return erro(frase("Use de 1 a %d itens auxiliares (ou nenhum).", slots));

    // The clone is needed: `somar` changes the record it is given, and `normal` goes back to the
    // caller untouched.
    const Valor normal = chances_normais(mult), chances = normal.clonar();
    std::string raridades;
    double soma = 0, degraus = 0;
    for (const Valor& a : auxiliares.elementos()) {
        const Valor d = def(a["id"].vista()), &pedra = d["pedra"];
        std::string etiqueta;
        // A stone skips `pesar`: neither category nor level matters, and its chance, held between
        // 0 and 1, goes to Heroico alone.
        if (d["use"].vista() == "pedraChance") {
            if (pedra["tipo"].vista() != "equip")
                return erro(
                    "Essa pedra é de runa ou encantamento: no craft de equipamento só vale a Pedra de "
                    "Equipamento Heroico.");
            const double dita = JS::num(pedra["chance"]), p = dita > 0 ? std::min(dita, 1.0) : 0;
            somar(chances, HEROICO, p);
            soma += p;
            etiqueta = frase("Pedra %d%%", JS::round(p * 100));
        } else {
            const Peso peso = pesar(alvo, a);
            // One piece that will not do refuses the whole set; nothing of the sum so far is
            // returned.
            if (!peso.erro.empty()) return erro(peso.erro);
            const Valor& da_raridade = regra["tabelas"][peso.raridade];
            for (const Valor& r : nomes.elementos())
                somar(chances, r.vista(), peso.quanto * da_raridade[r.vista()].real());
            soma += peso.quanto;
            // Only the piece furthest below counts for the reported steps.
            degraus = std::max(degraus, peso.degraus);
            etiqueta = peso.raridade;
        }
        raridades += (raridades.empty() ? "" : "+") + etiqueta;
    }

    // What they brought is taken from the plainest first, so that it stays one piece.
    double sobra = 0;
    // With Comum 0.7 and 0.3 added to rarer ones, the sum is 1.3 and Comum falls to 0.4. Had 0.8
    // been added, Comum would fall to 0 and the next rarity give up the last 0.1.
    for (const auto& [r, p] : chances.itens()) sobra += p.real();
    sobra -= 1;
    for (const Valor& r : nomes.elementos()) {
        // Rounding leaves tiny remainders; below this they count as nothing.
        if (sobra <= NADA) break;
        const double tira = std::min(chances[r.vista()].real(), sobra);
        somar(chances, r.vista(), -tira);
        sobra -= tira;
    }
    return dic({{"ok", true},
                {"rar", raridades},
                {"n", degraus},
                {"fator", soma},
                {"chances", chances},
                {"normal", normal}});
}

std::string RegrasItens::sortear_chances(const Valor& chances, Acaso& acaso) {
    const Valor nomes = RegrasItens::raridades();
    // One draw serves for all: with Heroico 0.1 and Épico 0.2 next, 0.25 misses the first, leaves
    // 0.15 and hits the second. The walk runs from the end of the order down to Comum, which takes
    // whatever is left without its own chance being read.
    double x = acaso(), resto = 1;
    for (size_t i = nomes.tamanho(); i-- > 0 && nomes[i].vista() != COMUM;) {
        const double p = std::min(chances[nomes[i].vista()].real(), resto);
        if (x < p) return nomes[i].texto();
        x -= p, resto -= p;
    }
    return COMUM;
}
