// "Lugares do navio": who stands where on a ship, and which place is free.
#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/na_agua.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr Cor EU = "#7cf29a";

// A row of the list. `posto` is the key sent to the server, and `canhao` the cannon's number, with
// -1 for places that are not cannons. `aberto` decides whether the button can be pressed.
struct Lugar {
    const char *icone, *posto;
    std::string nome, quem, diz;
    bool aberto = false;
    int canhao = -1;
};

// Three ways to a place: a crew member changes station, the owner takes one on his own ship, and
// anyone else boards. a_bordo is read at the click, since r may be old by then.
void ir(JanelasHud& janelas, const Valor& r, const Lugar& l) {
    Jogo& jogo = janelas.hud.jogo;
    janelas.fechar("lugares");
    if (!jogo.naval->a_bordo.nulo())
        jogo.naval->posto(l.posto, l.canhao);
    else if (JS::v(r["eDono"]))
        jogo.barco->posto(l.posto);
    else
        jogo.naval->embarcar(r["dono"].texto(), l.posto, l.canhao);
}

void mostrar(JanelasHud& janelas, Controle& em, const Valor& r, const Lugar& l) {
    // The answer gives names, not ids, so he knows his own row by his character's name.
    const bool eu = !l.quem.empty() && l.quem == estado().character["name"].vista();
    auto& f = ficha(em, eu);
    f.figura.criar<Figura>(tex(frase("assets/icones_v3/extras/ICO_HAB_VEIC_%s_v01.png", l.icone)), Vec2(48, 48));
    rot(f.texto, l.nome, 14, TEXTO, 800);
    rot(f.texto, eu ? "você" : l.quem.empty() ? "livre" : l.quem, 13, eu ? EU : l.quem.empty() ? APAGADO : CIANO, 700);
    if (!l.diz.empty()) rot(f.texto, l.diz, 12, APAGADO, 600).quebrar();
    // His own place needs no button to go there.
    if (eu) return;
    const bool nele = !r["meu"].nulo();
    // The button keeps copies of r and l: the list they come from is gone once the window is
    // built.
    estilo_btn(botao(f.valor, nele ? "Ir" : "Entrar", [&janelas, r, l] { ir(janelas, r, l); }), 13, 2, 8)
        .por_ativo(l.aberto);
}

// Turns the answer into rows: the helm first, then the cannons, the radar if there is one, and for
// those who do not own the ship a place on deck.
std::vector<Lugar> lugares(const Valor& r) {
    const Valor& p = r["postos"];
    const bool dono = JS::v(r["eDono"]), livre = JS::v(p["lemeLivre"]);
    const std::string leme = p["leme"].texto();
    // The owner may take the helm whoever has it. Others need his leave, and then find it open
    // when it is empty or when the owner himself stands there; another crew member at the helm
    // keeps it closed.
    std::vector<Lugar> l{{.icone = "LEME",
                          .posto = "leme",
                          .nome = "Leme",
                          .quem = leme,
                          .diz = dono    ? ""
                                 : livre ? "(o dono deixa pilotar)"
                                         : "(só com a permissão do dono)",
                          .aberto = dono || (livre && (leme.empty() || p["leme"] == r["donoNome"]))}};
    int k = 0;
    // Null means that nobody mans the cannon. The rows are numbered from 1 and the requests from
    // 0, so "Canhão 1" sends 0.
    for (const Valor& quem : p["canhao"].elementos()) {
        l.push_back({.icone = "CANHAO",
                     .posto = "canhao",
                     .nome = frase("Canhão %d", k + 1),
                     .quem = quem.texto(),
                     .diz = "",
                     .aberto = quem.nulo(),
                     .canhao = k});
        ++k;
    }
    if (JS::v(p["temRadar"]))
        l.push_back({.icone = "RADAR",
                     .posto = "radar",
                     .nome = "Luneta (radar)",
                     .quem = p["radar"].texto(),
                     .diz = "",
                     .aberto = p["radar"].nulo()});
    // The deck takes any number of rows' worth of people but is shown as one. It bears his name
    // just when he stands there, which makes mostrar() write "você" and leave out the button.
    if (!dono)
        l.push_back({.icone = "PASSAGEIRO",
                     .posto = "conves",
                     .nome = "Tripulante",
                     .quem = r["meu"].vista() == "conves" ? estado().character["name"].texto() : "",
                     .diz = "anda junto no convés",
                     .aberto = true});
    return l;
}

}  // namespace

void win_lugares(JanelasHud& janelas, Coluna& corpo) {
    // NavalCliente::lugares sets this before it opens the window. Without it there is no ship to
    // ask the server about.
    const std::string dono = janelas.hud.jogo.naval->lugares_dono;
    if (dono.empty()) return void(vazio(corpo, "Nenhum navio."));
    janelas.aberta("lugares")->por_largura(620);
    // The rows are built when the answer arrives. An error takes the place of the whole list.
    janelas.carregar(corpo, "navio:lugares", dic({{"dono", dono}}), [&janelas](Coluna& em, const Valor& r) {
        if (r.tem("erro")) return void(vazio(em, esc(r["erro"])));
        const Valor& p = r["postos"];
        const std::string tipo = r["tipo"].texto();
        auto& topo = em.criar<Linha>(14);
        topo.criar<NaAgua>(Vec2(150, 92), Navio::retrato(tipo, "L"), 1.5);
        auto& c = topo.criar<Coluna>(4, Alinhar::Centro);
        c.crescer();
        rot(c, frase("%s de %s", Navio::dados_de(tipo)["nome"].texto("Navio"), r["donoNome"]), 19, TITULO, 900);
        auto& n = c.criar<Linha>(8);
        rot(n, "tripulantes", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
        rot(n, frase("%s/%s", p["tripulantes"], p["vagas"]), 18, TEXTO, 900);
        auto& g = grade_auto(em, 270);
        for (const Lugar& l : lugares(r)) mostrar(janelas, g, r, l);
        if (p["canhao"].vazio() && !JS::v(p["temRadar"]))
            nota(em, "Este navio não tem canhão nem radar instalados: só o leme e os tripulantes.");
        // The rest is for the owner, and just when the ship has room for a crew to give the helm
        // to.
        if (!JS::v(r["eDono"]) || p["vagas"].real() < 1) return;
        const bool livre = JS::v(p["lemeLivre"]);
        auto& deixa = em.criar<Linha>(8);
        rot(deixa, "Deixar a tripulação pilotar (leme)", 13).crescer();
        // The label gives the present state first and then what a press does, which is why the
        // opposite of livre is sent.
        botao(deixa, livre ? "Sim — tirar" : "Não — deixar",
              [&janelas, livre] { janelas.pedir("lugares", "navio:permitirLeme", dic({{"on", !livre}})); });
    });
}
