/*
 * Lends places beyond the bag's size for things that accepted quests still want, and takes them
 * back. por_missao fills the ordinary places first, asks falta_missao how much is still wanted,
 * and appends marked places for that much. Lent places are the last ones of a list, as many as the
 * counter on the character says, so list and counter have to change together; aparar and
 * espacos_base both rely on it.
 */
#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"

namespace {

double extras_de(const Valor& ch) { return JS::ou(ch["invExtra"], 0.0); }

// What lies in lent places moves up where there is room, and those that nothing lies in any more are gone.
void aparar_lista(const Valor& ch, const char* onde, const char* conta) {
    const Valor lugares = ch[onde];
    if (!lugares.eh_lista()) return;
    const double extras = JS::ou(ch[conta], 0.0);
    // A counter that is zero, or not smaller than the list, cannot tell where lent places begin,
    // so it goes back to 0 and the list stays.
    if (!(extras > 0 && extras < static_cast<double>(lugares.tamanho()))) {
        if (ch.tem(conta)) ch.por(conta, 0);
        return;
    }
    const size_t base = lugares.tamanho() - static_cast<size_t>(extras);
    std::vector<Valor> sobra;
    for (size_t i = 0; i < lugares.tamanho(); ++i) {
        // A mark left below the base would keep por from adding to that stack.
        if (i < base)
            lugares[i].tirar("extra");
        else if (lugares[i].eh_dic() && !lugares[i].vazio())
            sobra.push_back(lugares[i]);
    }
    lugares.redimensionar(base);
    size_t livre = 0;
    for (const Valor& coisa : sobra) {
        while (livre < base && lugares[livre].eh_dic() && !lugares[livre].vazio()) ++livre;
        if (livre < base) {
            coisa.tirar("extra");
            lugares.por(livre, coisa);
        } else {
            lugares.juntar(coisa);
        }
    }
    // With 12 places of which 3 were lent, the base is 9. If two lent ones held things and one
    // ordinary place was free, 10 places and a count of 1 remain.
    ch.por(conta, lugares.tamanho() - base);
}

}  // namespace

double RegrasItens::falta_missao(const Valor& ch, std::string_view id) {
    const Valor &aceitas = ch["missoesSrv"]["aceitas"], &pagas = ch["missoesSrv"]["pagas"];
    if (!aceitas.eh_dic()) return 0;
    // The largest single demand counts, not the sum: quests that want 5 and 8, with 3 in the bag,
    // leave 5.
    double pede = 0;
    const Valor missoes = dados().obter("quests")["quests"];
    for (const Valor& missao : missoes.elementos()) {
        const std::string qual = JS::texto(missao["id"]);
        if (!JS::v(aceitas[qual]) || JS::v(pagas[qual])) continue;
        for (const Valor& etapa : missao["etapas"].elementos())
            for (const Valor& objetivo : etapa["objetivos"].elementos())
                if (objetivo["t"].vista() == "ter" && RegrasMissoes::serve(objetivo["alvo"], id))
                    pede = std::max(pede, JS::ou(objetivo["qtd"], 1));
    }
    double tem = 0;
    for (const Valor& lugar : ch["inventory"].elementos())
        if (lugar["id"].eh_texto() && lugar["id"].vista() == id) tem += RegrasItens::quantos(lugar);
    return std::max(0.0, pede - tem);
}

double RegrasItens::por_missao(const Valor& ch, std::string_view id, double qtd, const Valor& meta) {
    const Valor bolsa = ch.lista_em("inventory");
    const double postos = por(bolsa, id, qtd, meta);
    if (postos >= qtd || meta.eh_dic()) return postos;
    // Asked after por, so what was just placed already counts as held.
    const double emprestar = std::min(qtd - postos, falta_missao(ch, id));
    if (!(emprestar > 0)) return postos;

    const double limite = pilha(id);
    double resto = emprestar;
    for (const Valor& lugar : bolsa.elementos()) {
        // por passes over marked stacks, so lent ones are topped up here before another place is
        // added.
        if (!JS::v(lugar["extra"]) || lugar["id"].vista() != id) continue;
        const double tem = RegrasItens::quantos(lugar), mais = std::clamp(limite - tem, 0.0, resto);
        lugar.por("qty", tem + mais);
        resto -= mais;
    }
    double extras = extras_de(ch);
    for (; resto > 0; ++extras) {
        const double mais = std::min(limite, resto);
        bolsa.juntar(dic({{"id", id}, {"qty", mais}, {"extra", true}}));
        resto -= mais;
    }
    ch.por("invExtra", extras);
    return postos + emprestar;
}

void RegrasItens::aparar(const Valor& ch) {
    aparar_lista(ch, "inventory", "invExtra");
    aparar_lista(ch, "bankItems", COFRE_EXTRA);
}

size_t RegrasItens::espacos_base(const Valor& ch) {
    const auto todos = static_cast<double>(ch["inventory"].tamanho());
    return static_cast<size_t>(std::clamp(todos - extras_de(ch), 0.0, todos));
}

Valor RegrasItens::encolher_espacos(const Valor& lugares, size_t base) {
    if (!lugares.eh_lista()) return lugares;
    const Valor r = lista();
    for (const Valor& lugar : lugares.elementos())
        if (!lugar.nulo()) r.juntar(lugar);
    // Shorter lists are filled up to the base, but one with more things than that keeps them all.
    r.redimensionar(std::max(base, r.tamanho()));
    return r;
}
