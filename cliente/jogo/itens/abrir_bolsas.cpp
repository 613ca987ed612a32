// Pouches are opened, and what was in them lies on the table for a moment.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/itens/usar.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

using namespace kit;

namespace {

constexpr double LARGURA = 280, ALTO = 0.22;  // of the screen's height

// Kept in the state of the windows, so that each call of abrir sees the same flag, also while an
// earlier one waits for the server.
struct Abrindo {
    bool agora = false;  // one after the other
};

// The best first.
std::vector<std::pair<std::string, double>> em_ordem(const Valor& ganho) {
    std::vector<std::pair<std::string, double>> r;
    for (const auto& [id, n] : ganho.itens()) r.emplace_back(id, n.real());
    // Things of the same level keep the order in which they came, because the sort is stable.
    std::ranges::stable_sort(r, std::ranges::greater(),
                             [](const auto& p) { return RegrasItens::def(p.first)["nivel"].real(); });
    return r;
}

void mostrar(JanelasHud& janelas, const std::string& id, const Valor& r) {
    const double abertas = r["abertas"].real(), ouro = r["dinheiro"].real();
    const Vec2 tela = palco().tamanho();
    auto& c = janelas.hud.popups->abrir({.especie = "saque",
                                         .ponto = {tela.x / 2, tela.y * ALTO},
                                         .largura = LARGURA,
                                         .no_meio = true,
                                         .risco = OURO});
    auto& titulo = c.criar<Margem>(Quatro(0, 0, 28, 0));
    rot(titulo, abertas > 1 ? frase("%d× %s", abertas, nome_do_item(id)) : nome_do_item(id), 14, TITULO, 800)
        .quebrar();
    if (ouro > 0) rot(c, frase("+ %s", Moeda::fmt(ouro)), 14, OURO, 800);
    auto& coisas = c.criar<Fluxo>(6);
    for (const Valor& e : r["equips"].elementos())
        slot_com_cartao(coisas, janelas, dic({{"id", e["id"]}, {"qty", 1}, {"meta", e["meta"]}}), 40);
    // The same loot as one line of text: the money, then the stacks, then the pieces. If it is
    // still empty at the end, nothing came out, and another sentence is said.
    std::string ganhou = ouro > 0 ? Moeda::fmt(ouro) : "";
    const auto mais = [&ganhou](const std::string& t) { ganhou += (ganhou.empty() ? "" : ", ") + t; };
    for (const auto& [item, n] : em_ordem(r["ganho"])) {
        slot_com_cartao(coisas, janelas, dic({{"id", item}, {"qty", n}}), 40);
        mais(frase("%s× %s", n, nome_do_item(item)));
    }
    for (const Valor& e : r["equips"].elementos()) mais(nome_do_item(e["id"].vista()));
    const double nivel = RegrasOficios::nivel(estado().character, "saqueador");
    rot(c, frase("Saqueador Nv %s", nivel), 12, APAGADO);
    som().efeito("ui_open");
    if (ganhou.empty()) return janelas.hud.jogo.dizer("Saque: nada desta vez.");
    janelas.hud.jogo.anotar(frase("Saque: %s.", ganhou));
}

// What came out of more of them goes to what came before.
void juntar(const Valor& todas, const Valor& r) {
    // Changes `em` in place, through a const handle. The key need not stand there yet: the sum in
    // abrir starts with `ganho` and `equips` alone.
    const auto mais = [](const Valor& em, std::string_view k, const Valor& n) {
        em.por(k, em[k].real() + n.real());
    };
    for (const char* k : {"abertas", "dinheiro"}) mais(todas, k, r[k]);
    for (const auto& [item, n] : r["ganho"].itens()) mais(todas["ganho"], item, n);
    for (const Valor& e : r["equips"].elementos()) todas["equips"].juntar(e);
    if (const Valor& prof = r["prof"]; prof.eh_dic()) {
        // The newest state of the profession replaces the older one, but the rises are summed
        // first: 1 before and 1 now leave `subiu` at 2.
        mais(prof, "subiu", todas["prof"]["subiu"]);
        todas.por("prof", prof);
    }
    // These two are not summed. The last answer decides, and abrir stops at the first that carries
    // one of them.
    for (const char* k : {"cheio", "erro"}) todas.por(k, r[k]);
}

// The id is taken by value, since this goes on after abrir_bolsas has returned and its reference
// may be gone by then.
Tarefa<void> abrir(JanelasHud& janelas, std::string id, double quantas) {
    Jogo& jogo = janelas.hud.jogo;
    auto& abrindo = janelas.estado<Abrindo>();
    if (abrindo.agora) co_return;
    // Set before the first wait, so that a second press in the meantime returns at once and
    // doesn't ask for the same pouches.
    abrindo.agora = true;
    const Valor r = dic({{"ganho", dic()}, {"equips", lista()}});
    // The server opens so many at a time.
    for (double faltam = std::max(1.0, quantas); faltam > 0;) {
        // Asks for all that are left, and the answer tells how many were opened. With 25 wanted
        // and 10 opened at a time, `faltam` goes 25, 15, 5, and then the loop ends. A count of 0
        // still asks for one.
        const Valor pedido = dic({{"id", id}, {"vezes", faltam}});
        const Valor estas = co_await jogo.net->pedir("bolsa:abrir", pedido, {.dono = true, .calado = true});
        juntar(r, estas);
        // Comes after juntar, so that what was opened before the bag was full is counted and
        // shown.
        if (JS::v(estas["erro"]) || JS::v(estas["cheio"])) break;
        // At least 1 is taken off, or an answer without opened pouches would keep the loop going
        // for ever.
        faltam -= std::max(1.0, estas["abertas"].real());
    }
    abrindo.agora = false;
    // A full bag or an error is told even if some were opened, and then the loot is shown as well.
    const double abertas = r["abertas"].real();
    if (JS::v(r["cheio"]))
        jogo.negar(abertas > 0 ? frase("Mochila cheia: abriu %d, as outras ficaram fechadas.", abertas)
                               : "Mochila cheia: libere espaço para abrir a bolsinha.");
    else if (JS::v(r["erro"]))
        jogo.negar(JS::texto(r["erro"]));
    if (!(abertas > 0)) co_return;
    const Valor feito = dic({{"item", id}, {"qtd", abertas}});
    jogo.evento("bolsa", feito);
    mostrar(janelas, id, r);
    jogo.coleta->subiu(r["prof"]);
}

}  // namespace

void abrir_bolsas(JanelasHud& janelas, const std::string& id, double quantas) {
    janelas.iniciar(abrir(janelas, id, quantas));
}
