/*
 * Trades packages between towns in three steps: goods and gold become a timed row in `pkgQueue`, a
 * ready row becomes one package item in the bag, and that item is handed over for money elsewhere.
 * The `meta` of the item carries the package id and the town of origin from the second step to the
 * third, which works out the price from them. A paid delivery also raises a count for that town
 * and package in `farturas_`; it lowers the next price there and fades with time. That count is
 * held in memory, while rows and items belong to the character.
 */
#include "servidor/jogo/oficios/pacotes_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "servidor/jogo/itens/itens_servidor.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/servidor.h"

namespace {

constexpr const char *PACOTE = "ITM_PACOTE_v01", *DESCONHECIDO = "Pacote desconhecido.";
// Least number of minutes that `fartura` divides by, so that a setting of 0 can't make it divide
// by zero.
constexpr double RECUPERA_MIN = 0.01;

struct Regras {
    double producao_s = 5;
    void campos(auto&& f) { f.ou("producaoSeg", producao_s); }
};
// With these defaults a recent delivery takes 5% off the price, the price stops falling at half,
// and one delivery is forgotten every 6 minutes.
struct Procura {
    bool ativo = true;
    double por_entrega = 0.05, minimo = 0.5, recupera_min = 6;
    void campos(auto&& f) {
        f("ativo", ativo), f.ou("porEntrega", por_entrega), f.ou("minimo", minimo);
        f.ou("recuperaMin", recupera_min);
    }
};
const Procura& ajuste() { return ajustes<Procura>("packages", "regras", "demanda"); }

// Turns the lines of `confere` into the reason for a refusal. A package without a recipe gets just
// the amount lacking in the first short line; one with a recipe gets a list: wanting 10 and having
// 4 adds "6× name".
std::string o_que_falta(const Valor& pacote, const Valor& linhas) {
    const bool generico = pacote["receita"].vazio();
    std::string r;
    for (const Valor& l : linhas.elementos()) {
        const double falta = l["qtd"].real() - l["tem"].real();
        if (falta <= 0) continue;
        if (generico) return frase("Faltam insumos: %s.", falta);
        r += frase("%s%s× %s", r.empty() ? "" : ", ", falta,
                   l["grupo"].vista() == "peixe" ? "peixe" : RegrasItens::nome(l["item"].vista()));
    }
    return frase("Faltam produtos: %s.", r);
}

// Some quests are about a package that stays in its town: it is handed over for nothing. Null without one.
Valor missao_da_vila(const Valor& ch) {
    const Valor missoes = dados().obter("quests")["quests"], aceitas = ch["missoesSrv"]["aceitas"];
    for (const Valor& q : missoes.elementos())
        if (JS::v(q["entregaMesmaCidade"]) && JS::v(aceitas[q["id"].vista()])) return q["id"];
    return {};
}

}  // namespace

// --- the machine ---

bool PacotesServidor::na_vila(const Atendimento& a, const std::string& regiao) {
    // Admins pass, and so does everybody while the rule is off. Otherwise a hero without a stored
    // position counts as being in no town.
    const SoDePerto& regra = SoDePerto::agora();
    if (a.cx->admin() || !regra.ativo) return true;
    const auto& onde = a.cx->estado<PosicaoSalva>().mundo;
    if (!onde) return false;
    const auto cidades = s_.itens->lugar(onde->x, onde->y, regra.margem_tiles).cidades;
    return std::ranges::find(cidades, regiao) != cidades.end();
}

Valor PacotesServidor::produzir(const Atendimento& a) {
    const Valor pacote = RegrasPacotes::pacote(a.m["pkg"].vista());
    const std::string regiao = a.m["regiao"].texto();
    if (pacote.nulo()) return recusa(DESCONHECIDO);
    if (regiao.empty() || regiao != pacote["origin"].vista() || !na_vila(a, regiao))
        return recusa("Esta vila não produz esse pacote.");
    // Goods are checked before gold is asked for, and taken only once it is paid, so neither
    // refusal comes after goods were used up. `pagar` answers with an empty text when it has
    // worked.
    const Valor bolsa = a.ch["inventory"], confere = RegrasPacotes::confere(pacote, bolsa);
    if (!confere["ok"].logico()) return recusa(o_que_falta(pacote, confere["linhas"]));
    if (const std::string nao = a.pagar(pacote["costGold"].real()); !nao.empty()) return recusa(nao);
    RegrasPacotes::consome(pacote, bolsa);

    // `rapido` counts for admins only; from others it is ignored and the normal time holds.
    // `ready` is a moment in milliseconds: 5 seconds of work are stored as now + 5000.
    const bool ja = JS::v(a.m["rapido"]) && a.cx->admin();
    const double segundos = ja ? 0 : ajustes<Regras>("packages", "regras").producao_s;
    a.ch.lista_em("pkgQueue").juntar(dic({{"pkg", pacote["id"]}, {"ready", JS::agora() + segundos * 1000}}));
    return dic({{"pkg", pacote["id"]},
                {"segundos", segundos},
                {"minutos", 0},
                {"evento", dic({{"t", "pacote"}, {"alvo", "fazer"}, {"item", pacote["id"]}})}});
}

Valor PacotesServidor::retirar(const Atendimento& a) {
    const Valor fila = a.ch.lista_em("pkgQueue");
    // Finds the first row of this package whose time has come. Rows still in work are passed over,
    // so they don't block a later one that is ready.
    size_t i = 0;
    while (i < fila.tamanho() && !(fila[i]["pkg"] == a.m["pkg"] && fila[i]["ready"].real() <= JS::agora()))
        ++i;
    if (i == fila.tamanho()) return recusa("Esse pacote ainda não está pronto.");
    const Valor pacote = RegrasPacotes::pacote(fila[i]["pkg"].vista());
    if (pacote.nulo()) return recusa(DESCONHECIDO);
    if (!na_vila(a, pacote["origin"].texto()))
        return recusa(frase("Esse pacote está em %s: retire-o lá.", pacote["originName"]));
    const Valor bolsa = a.ch["inventory"];
    if (std::ranges::any_of(bolsa.elementos(), RegrasItens::nos_bracos))
        return recusa(
            "Você já carrega 1 pacote ou peixe: guarde-o no seu transporte (Carga) antes de pegar outro.");
    const Valor meta =
        dic({{"pkg", pacote["id"]},
             {"name", pacote["name"]},
             {"origin", pacote["origin"]},
             {"originName", pacote["originName"]},
             {"dif", pacote["difficulty"]},
             {"box", frase("assets/items/ITM_CAIXA_PACOTE_D%s_v01.png", pacote["difficulty"])}});
    // The row leaves the queue only after the item was handed over: with no room for it, the
    // package stays in the machine for another try.
    if (const std::string nao = a.dar(PACOTE, 1, meta); !nao.empty()) return recusa(nao);
    fila.tirar_em(i);
    return dic({{"pkg", pacote["id"]}, {"nome", pacote["name"]}, {"origem", pacote["originName"]}});
}

// --- at the other end ---

double PacotesServidor::fartura(const Onde& onde) const {
    // The stored amount is never lowered by a timer; its fading is worked out at each reading.
    // With 3 deliveries stored, 12 minutes gone and 6 minutes to forget one, 3 - 12 / 6 leaves 1.
    const auto f = farturas_.find(onde);
    if (f == farturas_.end()) return 0;
    const double minutos = (JS::agora() - f->second.quando) / MINUTO_MS;
    return std::max(0.0, f->second.quanto - minutos / std::max(RECUPERA_MIN, ajuste().recupera_min));
}

double PacotesServidor::procura(const Onde& onde) const {
    if (!ajuste().ativo) return 1;
    // Rounded to whole hundredths, then held at the minimum. At 0.05 for each delivery, 4 recent
    // ones give 0.8, and from 10 on it stays at 0.5.
    const double resta = 1 - fartura(onde) * ajuste().por_entrega;
    return std::max(ajuste().minimo, JS::round(resta * 100) / 100);
}

Valor PacotesServidor::entregar(const Atendimento& a) {
    const bool da_carga = !a.m["carga"].nulo();
    if (da_carga && !JS::v(a.ch["vehicle"]))
        return recusa("Monte no transporte para entregar o que está na carga.");
    if (da_carga && !poroes::alcanca(a.cx, "vehicleCargo", *s_.mapa)) return recusa(poroes::LONGE);
    const Valor lugares = a.ch[da_carga ? "vehicleCargo" : "inventory"];
    const double qual = JS::num(a.m[da_carga ? "carga" : "slot"]);
    // The number must be a whole index within the list before it is cast: NaN and negatives fail
    // the first test, 1.5 the second, one past the end the third. Casting NaN or a negative number
    // to size_t would be undefined.
    const bool ha = qual >= 0 && qual == std::floor(qual) && qual < static_cast<double>(lugares.tamanho());
    const size_t i = ha ? static_cast<size_t>(qual) : 0;
    const Valor peca = ha ? lugares[i] : Valor();
    if (!RegrasItens::eh_pacote(peca["id"].vista())) return recusa("Esse espaço não tem pacote.");
    const Valor pacote = RegrasPacotes::pacote(peca["meta"]["pkg"].vista());
    if (pacote.nulo()) return recusa(DESCONHECIDO);

    const std::string regiao = a.m["regiao"].texto(),
                      origem = JS::texto(JS::ou(peca["meta"]["origin"], pacote["origin"]));
    auto paga = RegrasPacotes::valor(pacote, origem, regiao);
    const Valor da_vila = missao_da_vila(a.ch), entrega = dic({{"t", "pacote"}, {"alvo", "entregar"}});
    // With such a quest accepted, the hold is refused whatever the town. From the bag, the town of
    // origin gets a price of 0, which is still a value and so passes the test for an empty `paga`
    // below.
    if (!da_vila.nulo()) {
        if (da_carga)
            return recusa("Retire o pacote do burro (caixa da barra do veículo) antes de entregar.");
        if (regiao == origem) paga = 0, entrega.por("missao", da_vila);
    }
    if (!paga)
        return recusa(
            regiao == origem
                ? "Este pacote foi feito nesta cidade: entregue em outra (quanto mais longe, mais paga)."
                : "Não há entrega de pacotes nesta região.");
    double procurado = 1;
    if (*paga > 0) {
        const Onde onde{regiao, pacote["id"].texto()};
        procurado = procura(onde);
        // A base price of 100 at a demand of 0.8 pays 80, and a paid delivery never brings less
        // than 1. The count goes up only once the record is stored, so this delivery doesn't lower
        // its own price. `onde` is copied into the callback because the local is gone by then.
        paga = std::max(1.0, JS::round(*paga * procurado));
        s_.banco.depois_de_gravar([this, onde] { farturas_[onde] = {fartura(onde) + 1, JS::agora()}; });
    }
    // The hold closes up when a package leaves it; in the bag the slot is emptied instead, so that
    // the other pieces keep their numbers.
    if (da_carga)
        lugares.tirar_em(i);
    else
        lugares.por(i, Valor());
    RegrasItens::receber(a.ch, *paga);
    return dic(
        {{"recompensa", *paga}, {"nome", pacote["name"]}, {"demanda", procurado}, {"evento", entrega}});
}
