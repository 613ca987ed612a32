// "Veículos": mounts, carts and ships, which of them are his, and which one is out. One picks by the picture; what
// can be done with the chosen one stands in the foot.
#include <algorithm>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/veiculos/figura.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/ui/cifras.h"
#include "cliente/ui/kit.h"
#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// Only estado_dele uses these three; a state that takes none of them stays APAGADO.
constexpr Cor PARADO = "#ffd27a", NELE = "#9fe39f", DESTRUIDO = "#ff9a8d";

// Kept by the window between renders. fora holds the id seen out at the last render, so the choice
// jumps only when another one comes out; a pick made by hand stays until then.
struct NaGaragem {
    std::string escolhido, fora;
};

// A limit of zero or less turns the going home off just as the flag does.
// VeiculosCliente::esquecer makes the same test, so the two must change together or the window
// promises what does not happen.
struct Volta {
    bool volta_sozinho = true;
    double esquecido_min = 30, longe_min = 10;
    bool sozinho() const { return volta_sozinho && esquecido_min > 0; }
    void campos(auto&& f) {
        f("voltaSozinho", volta_sozinho), f("esquecidoMin", esquecido_min);
        f.ou("retirarLongeMin", longe_min);
    }
};
const Volta& volta() { return ajustes<Volta>("game", "veiculosJanela"); }

// One row for cart and ship alike. como is told as long as it is not his, and agua decides which
// buttons the foot gets.
struct Linha_ {
    std::string id, nome, como;
    double nivel = 1;
    bool agua = false;
    std::vector<std::pair<std::string, std::string>> cifras;  // what players compare
};

// Only exactly 1 takes the singular, so 0 reads as plural.
std::string um_ou_mais(double n, const char* um, const char* mais) { return n == 1 ? um : mais; }

std::vector<Linha_> da_terra() {
    std::vector<Linha_> r;
    const Valor todos = dados().obter("game")["vehicles"];
    for (const Valor& v : todos.elementos()) {
        // This entry stands in the same table but is not offered as a vehicle.
        if (v["id"].vista() == "personagem") continue;
        const double pacotes = v["packages"].real();
        r.push_back({.id = v["id"].texto(),
                     .nome = v["name"].texto(),
                     .como = "Leia o pergaminho deste veículo para liberar.",
                     .nivel = JS::ou(v["level"], 1.0),
                     .cifras = {{fmt(pacotes), um_ou_mais(pacotes, "pacote", "pacotes")},
                                {"×" + fmt_curto(JS::ou(v["speedMult"], 1.0)), "velocidade"}}});
    }
    return r;
}

// A ship's row is gathered from three places: its figures from items.ships, its name and hold from
// game.barcos3.tipos by way of tipo3, and its level from the item's definition. With no name in
// tipos, the item's own name serves.
std::vector<Linha_> da_agua() {
    std::vector<Linha_> r;
    const Valor navios = dados().obter("items")["ships"], tipos = dados().obter("game")["barcos3"]["tipos"];
    for (const auto& [id, s] : navios.itens()) {
        Linha_ l{.id = std::string(id),
                 .nome = JS::ou(tipos[s["tipo3"].vista()]["nome"], std::string_view(RegrasItens::nome(id))),
                 .como = "Use o pergaminho e termine a construção na água para liberar.",
                 .nivel = JS::ou(RegrasItens::def(id)["level"], 1.0),
                 .agua = true,
                 .cifras = {{fmt(s["hp"].real()), "casco"}}};
        const double canhoes = s["cannonSlots"].real(), pacotes = s["packages"].real();
        // Cannons and packages are told only above zero, so a ship without them shows no empty
        // figure.
        if (canhoes > 0) l.cifras.emplace_back(fmt(canhoes), um_ou_mais(canhoes, "canhão", "canhões"));
        if (pacotes > 0) l.cifras.emplace_back(fmt(pacotes), um_ou_mais(pacotes, "pacote", "pacotes"));
        // The hold is counted in fish only where its kind says so; other kinds get no figure here.
        if (const Valor porao = tipos[s["tipo3"].vista()]["porao"]; porao["tipo"].vista() == "peixe")
            l.cifras.emplace_back(fmt(porao["cap"].real()), "peixes");
        r.push_back(std::move(l));
    }
    return r;
}

// With no desde the fallback is the same now, so the result is zero and the waiting starts in
// full. That holds for a cart he is riding, for which fora() gives no desde.
double parado_ms(const Valor& fora) { return JS::agora() - fora["desde"].real(JS::agora()); }

// Until it may be sent home from afar, in minutes.
int falta_para_retirar(const Valor& fora) {
    // Nothing to wait for while he is in it, nor where a forgotten one goes home by itself; then
    // Retirar is open at once.
    if (volta().sozinho() || JS::v(fora["dentro"])) return 0;
    // Rounded up, so the lock opens only when the whole time has passed. With a limit of 10 and
    // 3.5 minutes parked, 6.5 are left and 7 are told; after 12 minutes the -2 is held at 0.
    return static_cast<int>(std::ceil(std::max(0.0, volta().longe_min - parado_ms(fora) / MINUTO_MS)));
}

std::string volta_em(const Valor& fora) {
    // The order of the cases counts. Being inside comes first, since no time runs then.
    if (JS::v(fora["dentro"])) return "Você está nele";
    // Must come before the countdown, which would otherwise promise the return of a loaded boat.
    if (volta().sozinho() && JS::v(fora["agua"]) && BarcoCliente::carregado())
        return "leva carga: não volta sozinho";
    if (volta().sozinho()) {
        // Of 30 minutes with 12.2 gone, 17.8 are left and 18 are told. Past the limit a ship gets
        // its own sentence, while a cart shows 0 until esquecer takes it.
        const double falta = std::ceil(volta().esquecido_min - parado_ms(fora) / MINUTO_MS);
        if (falta <= 0 && JS::v(fora["agua"])) return "volta sozinho na sua próxima visita";
        return frase("volta sozinho em %d min", std::max(0.0, falta));
    }
    // Reached only with the return by itself turned off, so falta_para_retirar does not give 0 for
    // that reason here.
    const int falta = falta_para_retirar(fora);
    return falta > 0 ? frase("Retirar de longe libera em %d min", falta) : "já pode Retirar daqui";
}

void estado_dele(No& em, const Linha_& l, bool livre, const Valor& fora) {
    const bool este = fora["id"].vista() == l.id;
    // "Outro veículo está fora" is set for whatever is out, and the cases below overwrite it when
    // that one is this row's.
    std::string diz = livre ? fora.nulo() ? "Pronto para invocar" : "Outro veículo está fora" : l.como;
    Cor cor = APAGADO;
    // Being inside outranks a destroyed hull, and that outranks being parked. The hull is read
    // from the character's ship, which is this row's only because este holds.
    if (este && JS::v(fora["dentro"]))
        diz = "Você está nele", cor = NELE;
    else if (este && l.agua && !RegrasBarcos::inteiro(estado().character["ship"]))
        diz = "Casco destruído: quer reparo", cor = DESTRUIDO;
    else if (este)
        diz = frase("%s invocado · parado no mapa", l.agua ? "Barco" : "Veículo"), cor = PARADO;
    rot(em, diz, 12, cor, este ? 800 : 600).quebrar();
}

void grupo(JanelasHud& janelas, Coluna& corpo, const char* titulo, const std::vector<Linha_>& todos) {
    const VeiculosCliente& v = *janelas.hud.jogo.veiculos;
    auto& e = janelas.estado<NaGaragem>();
    h4(corpo, titulo);
    auto& g = grade_auto(corpo, 330);
    for (const Linha_& l : todos) {
        // Asked of VeiculosCliente at each render, so a newly learnt one loses its shadow with the
        // next.
        const bool livre = v.liberado(l.id);
        // The id is copied into the handler because the rows are gone once win_veiculos returns. e
        // and janelas are taken by reference and must outlast the card. A click draws the whole
        // window anew, foot included.
        auto& f = ficha(g, e.escolhido == l.id,
                        [&janelas, &e, id = l.id] { e.escolhido = id, janelas.render("veiculos"); });
        f.figura.criar<FiguraDeVeiculo>(l.id, livre ? FiguraDeVeiculo::Jeito::Inteira : FiguraDeVeiculo::Jeito::Sombra);
        auto& nome = f.texto.criar<Linha>(8);
        rot(nome, l.nome, 14, livre ? TEXTO : APAGADO, 800);
        rot(nome, frase("Nv %s", l.nivel), 12, APAGADO, 600).encaixar(Encaixe::Inicio, Encaixe::Fim);
        estado_dele(f.texto, l, livre, v.fora());
        auto& n = f.texto.criar<Fluxo>(9, 0);
        for (const auto& [valor, diz] : l.cifras) {
            auto& c = n.criar<Linha>(3);
            rot(c, valor, 13, livre ? CIANO : APAGADO, 900);
            rot(c, diz, 12, APAGADO, 600);
        }
    }
}

// What can be done with the chosen one.
void no_pe(JanelasHud& janelas, const Linha_& l) {
    Jogo& jogo = janelas.hud.jogo;
    VeiculosCliente& v = *jogo.veiculos;
    const Valor fora = v.fora();
    const bool este = fora["id"].vista() == l.id, livre = v.liberado(l.id);
    // The window must be open already, since aberta() is used without a test; win_veiculos calls
    // this while building it.
    auto& pe = *janelas.aberta("veiculos")->pe;
    auto& quem = pe.criar<Coluna>(0, Alinhar::Centro);
    quem.por_minimo({janelas.hud.toque ? 300.0 : 190.0, 0}), quem.crescer();
    rot(quem, l.nome, 15, TITULO, 900);
    if (este) rot(quem, volta_em(fora), 12, APAGADO, 600);
    // One that is not his gets its name and no buttons.
    if (!livre) return;

    auto& b = pe.criar<Linha>(8);
    if (janelas.hud.toque) b.crescer();
    const auto principal = [&](const char* texto, std::function<void()> f) -> Botao& {
        auto& p = botao(b, texto, std::move(f), Tom::Principal);
        p.por_minimo({120, 0}), p.crescer();
        return p;
    };
    if (!este) {
        // Only one may be out, so the button is dead while another is. invocar refuses that too,
        // in case things change between drawing and click.
        principal("Invocar", [&v, id = l.id] { v.invocar(id); }).por_ativo(fora.nulo());
        return;
    }
    auto& retirar = botao(b, "Retirar", [&v] { v.retirar(); });
    // The same number locks the button and stands in its hint, so they cannot disagree.
    if (const int falta = falta_para_retirar(fora); falta > 0) {
        retirar.por_ativo(false);
        retirar.por_dica(frase("Parado há menos de %s min: entre nele e use Retirar na barra, ou espere %d min",
                               volta().longe_min, falta));
    }
    // A ship's load has a window of its own, while a cart's opens through VeiculosCliente.
    if (l.agua)
        botao(b, "Inventário", [&janelas] { janelas.alternar("barco"); });
    else
        botao(b, "Carga", [&v] { v.abrir_carga(); });
    // Whoever sits in it needs neither to call nor to find it.
    if (JS::v(fora["dentro"])) return;
    // The ship is out but has no place on the map. invocar knows this case and has the boat called
    // again instead of refusing.
    if (l.agua && !jogo.barco->onde()) return void(principal("Chamar", [&v, id = l.id] { v.invocar(id); }));
    // One button for both ways, since rastrear() is a toggle and redraws the window through
    // mudou().
    principal(v.rastreando() ? "Parar de rastrear" : "Rastrear", [&v] { v.rastrear(); })
        .por_dica("Mostra onde ele está: seta azul em volta de você, no minimapa e no mapa (M)");
}

}  // namespace

void win_veiculos(JanelasHud& janelas, Coluna& corpo) {
    janelas.aberta("veiculos")->por_largura(760);
    auto& e = janelas.estado<NaGaragem>();
    const VeiculosCliente& v = *janelas.hud.jogo.veiculos;
    const auto terra = da_terra(), agua = da_agua();
    // Land first, then water; the choice below depends on this order.
    std::vector<Linha_> todos = terra;
    todos.insert(todos.end(), agua.begin(), agua.end());
    // The one that has come out is meant, else the best that is his.
    if (const std::string fora = v.fora()["id"].texto(); std::exchange(e.fora, fora) != fora && !fora.empty())
        e.escolhido = fora;
    // The loop does not stop at a hit, so the last that is his wins, and a ship wins over any
    // cart. With none his, the choice stays empty and no foot is drawn.
    if (e.escolhido.empty())
        for (const Linha_& l : todos)
            if (v.liberado(l.id)) e.escolhido = l.id;

    texto_rico(corpo, Rico("Um veículo por vez. Terra: invoca na terra · Barco: invoca na beira da água."), 12,
               APAGADO);
    // Who has ships alone, or is at sea, need not leaf through carts.
    const auto ha = [&v](const Linha_& l) { return v.liberado(l.id); };
    // Water goes on top when the one out is a ship, or when he has ships and not a single land
    // vehicle.
    const bool do_mar =
        JS::v(v.fora()["agua"]) || (std::ranges::none_of(terra, ha) && std::ranges::any_of(agua, ha));
    if (do_mar) grupo(janelas, corpo, "Água", agua), espaco(corpo, 4);
    grupo(janelas, corpo, "Terra", terra);
    if (!do_mar) espaco(corpo, 4), grupo(janelas, corpo, "Água", agua);
    // Tells the same rule that falta_para_retirar and volta_em go by, so the text follows the
    // settings.
    const Rico some =
        volta().sozinho()
            ? marcado("Parado e esquecido mais de %s min, ele volta sozinho (um barco, só sem carga).",
                      volta().esquecido_min)
            : marcado(
                  "Dentro dele, Retirar na barra a qualquer hora; esquecido longe, o Retirar "
                  "daqui libera %s min depois que ele ficou parado.",
                  volta().longe_min);
    texto_rico(corpo,
               Rico("[b]Sair[/b] (na barra do veículo, ou F) = você desce e ele fica parado; [b]Retirar[/b] = ele "
                    "some e volta para cá. ") +
                   some,
               12, APAGADO);
    // The foot is found by id; an id that is in neither table leaves it empty.
    for (const Linha_& l : todos)
        if (l.id == e.escolhido) no_pe(janelas, l);
}
