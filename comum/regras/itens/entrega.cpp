/*
 * Takes things out of a hero's lists, gives them back, and tells what may be moved, how much cargo
 * still fits and which equipment belongs to a level. Lists and places are handles into the record,
 * so writing to them changes `ch` itself. An empty place is a null entry, which is why places are
 * counted by what is not null.
 */
#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"

namespace {

// Whatever order its marks were written in.
bool mesma_peca(const Valor& a, const Valor& b) {
    return escrever_json_ordenado(a) == escrever_json_ordenado(b);
}

}  // namespace

bool RegrasItens::proibido(std::string_view id, const Valor& regra) {
    const Valor d = def(id);
    // An id without a definition is forbidden whatever the rule says.
    if (!d.eh_dic()) return true;
    return contem(regra["uses"], d["use"].vista()) || contem(regra["ids"], id) ||
           std::ranges::any_of(regra["campos"].elementos(),
                               [&](const Valor& campo) { return JS::v(d[campo.vista()]); });
}

bool RegrasItens::tirar_linha(const Valor& lugares, const Valor& linha) {
    // A missing slot becomes -1 and, as size_t, a huge index; it fails the bounds check and ends
    // as an empty place.
    const auto slot = static_cast<size_t>(linha["slot"].inteiro(-1));
    const Valor lugar = slot < lugares.tamanho() ? lugares[slot] : Valor();
    const double qtd = linha["qtd"].real(), resto = RegrasItens::quantos(lugar) - qtd;
    // Everything is checked before anything is written, so false means the list is unchanged.
    // `!(qtd > 0)` also turns away NaN.
    if (!lugar["id"].eh_texto() || lugar["id"] != linha["id"] || !(qtd > 0) || resto < 0 ||
        !mesma_peca(lugar["meta"], linha["meta"]))
        return false;
    if (resto > 0)
        lugar.por("qty", resto);
    else
        lugares.por(slot, Valor());
    return true;
}

void RegrasItens::devolver(const Valor& ch, std::string_view id, double qtd, const Valor& meta) {
    // `por` tells how much the bag took: of 10 with room for 7, 3 go on to the bank.
    const double resto = qtd - por(ch.lista_em("inventory"), id, qtd, meta);
    if (!(resto > 0)) return;
    const Valor banco = ch.lista_em("bankItems"), sobra = dic({{"id", id}, {"qty", resto}});
    // A copy, so that later changes to the caller's marks do not reach the piece in the bank.
    if (!meta.nulo()) sobra.por("meta", meta.clonar());
    size_t livre = 0;
    while (livre < banco.tamanho() && !banco[livre].nulo()) ++livre;
    if (livre < banco.tamanho())
        banco.por(livre, sobra);
    else
        banco.juntar(sobra), ch.por(COFRE_EXTRA, JS::ou(ch[COFRE_EXTRA], 0.0) + 1);
}

double RegrasItens::vagas_de_carga(const Valor& ch, std::string_view onde) {
    const auto cheias = [&](std::string_view lista) {
        return static_cast<double>(
            std::ranges::count_if(ch[lista].elementos(), [](const Valor& l) { return !l.nulo(); }));
    };
    const Valor game = dados().obter("game");
    if (onde == "vehicleCargo") {
        const Valor &monta = ch["vehicle"], &parado = ch["veicEstacionado"]["vid"];
        // The vehicle he rides and the one he parked both count; the first with room for packages
        // decides.
        for (const Valor& v : game["vehicles"].elementos())
            if (JS::v(v["packages"]) && (v["id"] == monta || v["id"] == parado))
                return v["packages"].real() - cheias(onde);
        // Without such a vehicle there is no room at all, so whatever is loaded makes the answer
        // negative.
        return -cheias(onde);
    }
    const Valor navio = dados().obter("items")["ships"][ch["ship"]["type"].vista()],
                porao = game["barcos3"]["tipos"][navio["tipo3"].vista()]["porao"];
    // A mixed hold shares one capacity: 20 with 5 packages and 3 fish leaves 12 for either.
    if (porao["tipo"].vista() == "misto")
        return porao["cap"].real() - cheias("shipHold") - cheias("boatFish");
    const bool serve = porao["tipo"].vista() == (onde == "boatFish" ? "peixe" : "carga");
    return (serve ? porao["cap"].real() : 0) - cheias(onde);
}

std::vector<std::string> RegrasItens::equips_do_nivel(double nivel, const Valor& menos) {
    std::vector<std::string> r;
    const Valor todos = dados().obter("items")["items"];
    for (const auto& [id, d] : todos.itens()) {
        const std::string_view slot = d["slot"].vista();
        const bool de_luta = de_vestir(d) && slot != "skin";
        // Pieces for PVP are told by their flag or by their id; either is enough to leave them
        // out.
        const bool de_todos = !JS::v(d["legacy"]) && !JS::v(d["pvp"]) && id.find("PVP") == id.npos;
        if (de_luta && de_todos && JS::ou(d["level"], 1.0) == nivel &&
            std::ranges::none_of(menos.elementos(), [&](const Valor& m) { return m.vista() == slot; }))
            r.emplace_back(id);
    }
    return r;
}
