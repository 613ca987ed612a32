// "Inventário do barco": the ship with its places lying on it, its hull, and where its owner stands.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/na_agua.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/cifras.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/barcos/regras_barcos.h"

using namespace kit;

namespace {

// PASSO leaves 4 px between places of 42. FIGURA is how many times its size the ship is drawn, and
// porao() must reckon with the same factor to find the deck.
constexpr double LUGAR = 42, PASSO = 46, ALTO = 344, FIGURA = 4.5;

// What the slots need when they are clicked. The callbacks hold copies of it, but janelas and
// barco are references, so both must outlive the window's controls. navio is the ship as it was
// when the window was drawn.
struct Janela_ {
    JanelasHud& janelas;
    BarcoCliente& barco;
    Valor navio;

    // Takes the fish or package with that index into his arms. porao_pegar answers with the reason
    // when it cannot, and with an empty text when it could. Both windows are drawn again either
    // way, as the thing passes from one to the other.
    void pegar(bool peixe, int qual) const {
        if (peixe)
            barco.peixe_pegar(qual);
        else if (const std::string nao = barco.porao_pegar(qual); !nao.empty())
            janelas.hud.jogo.negar("Barco: " + nao + ".");
        janelas.render("barco"), janelas.render("inventory");
    }
    // The server decides what is mounted. Its answer replaces the whole ship in the record, rather
    // than the one place that was clicked.
    void instalar(const Valor& pedido) const {
        janelas.pedir("barco", "navio:instalar", pedido,
                      [](const Valor& r) { ficha().por("ship", r["ship"]); }, {.dono = true, .antes = "Barco"});
    }
    // One place lying on the sea. `para` names the item that belongs there, whose picture is
    // handed to the slot; cargo places leave it empty and get none.
    void lugar(Controle& mar, Vec2 onde, const Valor& it, std::string dica, std::function<void()> f,
               const char* para = "") const {
        auto& s = slot_item(mar, it, LUGAR, std::move(f), *para ? tex_item(para) : Textura());
        s.canto.clear();
        s.por_lugar({onde, {LUGAR, LUGAR}});
        s.opacidade = it.nulo() ? 0.55 : 1;  // the deck is seen through it
        if (!dica.empty()) s.por_dica(std::move(dica));
    }
};

// A mounted piece is just a flag in the ship's record; this makes an item of it that a slot can
// show.
Valor peca(bool posta, const char* item) { return posta ? dic({{"id", item}, {"qty", 1}}) : Valor(); }

void canhoes(const Janela_& j, Controle& mar, Vec2 t) {
    // The left side gets the odd one: of five cannons, three stand left and two right.
    const int n = static_cast<int>(j.navio["maxCanhoes"].inteiro()), esquerda = (n + 1) / 2;
    for (int k = 0; k < n; ++k) {
        const bool esq = k < esquerda;
        // The row starts again on the right side, but k goes on counting over both: with five
        // places, k = 3 is labelled "dir. 1" and still sent as 3.
        const int fila = esq ? k : k - esquerda;
        // Both columns keep 14 px from the edge, as 56 is that margin and the 42 px of a place.
        // Rows lie at 62, 128, 194 and so on.
        j.lugar(mar, {esq ? 14 : t.x - 56, 62 + 66.0 * fila},
                peca(JS::v(j.navio["slots"]["canhoes"][k]), RegrasBarcos::CANHAO),
                frase("Canhão %s %d", esq ? "esq." : "dir.", fila + 1),
                [j, k] { j.instalar(dic({{"canhao", k}})); }, RegrasBarcos::CANHAO);
    }
    if (JS::v(j.navio["radarOk"]))
        j.lugar(mar, {t.x / 2 - LUGAR / 2, t.y - 50}, peca(JS::v(j.navio["slots"]["radar"]), RegrasBarcos::RADAR),
                "Radar", [j] { j.instalar(dic({{"radar", true}})); }, RegrasBarcos::RADAR);
}

// Fish and packages on deck, two abreast. A rowing boat has one place for either.
void porao(const Janela_& j, Controle& mar, Vec2 t, double peixes, double pacotes) {
    const Valor peixe = ficha()["boatFish"], pacote = ficha()["shipHold"];
    // Room for both kinds means a single shared place here, whatever the two numbers are.
    // Otherwise at least one of them is zero, and the sum is the number of places.
    const bool misto = peixes > 0 && pacotes > 0;
    const int todos = static_cast<int>(misto ? 1 : peixes + pacotes), filas = (todos + 1) / 2;
    // Masts reach up in the picture: the deck lies lower than its middle.
    const Valor& E = j.navio["E"];
    // The rows are centred on the deck line, but pushed up where they would run past fundo, which
    // leaves space for the radar's place. With a radar fundo is 290; three rows take 138 px, so
    // topo is at most 152 and they end at 290.
    const double conves = t.y / 2 + (E["origem"][1].real(0.5) - 0.5) * E["fh"].real() * FIGURA,
                 fundo = t.y - (JS::v(j.navio["radarOk"]) ? 54 : 8),
                 topo = std::min(conves, fundo - PASSO / 2 * filas) - PASSO / 2 * filas;
    for (int k = 0; k < todos; ++k) {
        // The shared place shows the fish if there is one, and otherwise looks for a package.
        const bool e_peixe = misto ? !peixe[0].nulo() : k < peixes;
        const int qual = e_peixe || misto ? k : k - static_cast<int>(peixes);
        // A lone place is centred. Pairs leave 2 px on either side of the middle: in a sea 300
        // wide they start at 106 and 152.
        const double x = todos == 1 ? t.x / 2 - LUGAR / 2 : t.x / 2 - PASSO + 2 + PASSO * (k % 2);
        j.lugar(mar, {x, topo + PASSO * (k / 2)}, (e_peixe ? peixe : pacote)[qual], misto ? "Espaço" : "",
                [j, e_peixe, qual] { j.pegar(e_peixe, qual); });
    }
}

// Left out when he is not in the ship, or when it has neither cannon nor radar, since there would
// be no station to change to.
void posto(const Janela_& j, Coluna& c) {
    const std::string_view p = j.navio["posto"].vista();
    const bool radar = RegrasBarcos::radar(j.navio);
    const int n = static_cast<int>(j.navio["canhoes"].inteiro());
    if (!j.barco.dentro || (n < 1 && !radar)) return;
    h4(c, "Seu posto");
    rot(c, frase("Você está %s.", p == "canhao"  ? "num canhão (navio parado)"
                                  : p == "radar" ? "no radar (navio parado)"
                                  : p == "leme"  ? "no leme (o navio anda, sem atirar)"
                                                 : "no convés (tripulante)"),
        13, TEXTO, 700)
        .quebrar();
    auto& b = c.criar<Fluxo>(8, 8);
    // The place he already has gets no button. The icon's name is passed apart from the station's
    // key, which is what BarcoCliente::posto understands.
    const auto ir = [&](const char* para, const char* icone, const std::string& diz) {
        estilo_btn(botao(b, diz, [j, para] { j.barco.posto(para); }), 12, 3, 7)
            .por_icone(tex(frase("assets/icones_v3/extras/ICO_HAB_VEIC_%s_v01.png", icone)), {24, 24});
    };
    if (p != "leme") ir("leme", "LEME", "Voltar ao leme");
    if (n > 0 && p != "canhao") ir("canhao", "CANHAO", frase("Ir para um canhão (%d)", n));
    if (radar && p != "radar") ir("radar", "RADAR", "Ir para o radar");
}

// Arms hold one thing: it takes the first, and says what stays.
void retirar(const Janela_& j) {
    // Packages go first, from the front of the list; fish are reached once the hold is empty. The
    // record is read at the click, not when the window was drawn.
    j.pegar(ficha()["shipHold"].vazio(), 0);
}

}  // namespace

void win_barco(JanelasHud& janelas, Coluna& corpo) {
    Jogo& jogo = janelas.hud.jogo;
    // The ship is read once for the whole window. Without one there is a single sentence and
    // nothing else.
    const Janela_ j{janelas, *jogo.barco, jogo.barco->navio()};
    if (j.navio.nulo()) return void(vazio(corpo, "Você não tem barco. Use um pergaminho de barco no porto."));
    janelas.aberta("barco")->por_largura(720);

    const Valor &E = j.navio["E"], &tipo = E["porao"]["tipo"];
    const bool misto = tipo.vista() == "misto";
    // A mixed hold counts as one package place whatever "packages" says, which makes porao() see
    // both kinds and draw the shared place.
    const double peixes = jogo.barco->peixe_cap(), pacotes = misto ? 1 : j.navio["packages"].real();
    const auto ha = [](const char* onde) { return static_cast<double>(ficha()[onde].tamanho()); };

    auto& partes = corpo.criar<Fluxo>(20, 14);
    // On an upright screen the sea is made wider, 460 instead of 300. The slots are placed from t,
    // so they follow.
    const bool em_pe = janelas.hud.tela().y > janelas.hud.tela().x;
    const Vec2 t(em_pe ? 460 : 300, ALTO);
    auto& mar = partes.criar<NaAgua>(t, Navio::retrato(RegrasBarcos::tipo(j.navio), "N"), FIGURA);
    canhoes(j, mar, t);
    porao(j, mar, t, peixes, pacotes);

    auto& c = partes.criar<Coluna>(8);
    c.por_minimo({340, 0}), c.crescer();
    auto& nome = c.criar<Linha>(10);
    rot(nome, E["nome"].texto("Barco"), 19, TITULO, 900);
    // Whether the ship lies in the water decides the label here and, at the foot of the window,
    // whether it can be stowed or called.
    const bool na_agua = jogo.barco->onde().has_value();
    selo(nome, na_agua ? "O barco está na água." : "O barco está guardado.", "#2f5f86");
    const double hp = j.navio["hp"].real(), max = j.navio["maxHp"].real();
    auto& casco = c.criar<BarraV3>(TonsDeBarra{"#ffcf6b", "#d99a2b", "#9a5a1c", "#3a2410"});
    casco.por_minimo({0, 20});
    casco.definir(hp, max, frase("casco %s/%s", fmt(hp), fmt(max)));
    auto& n = cifras(c);
    if (j.navio["maxCanhoes"].real() > 0)
        cifra(n, frase("%s/%s", j.navio["canhoes"], j.navio["maxCanhoes"]), "canhões");
    // In the mixed hold fish and packages are added up against the one place; otherwise each kind
    // has its own figure, left out when there is no room for it.
    if (misto)
        cifra(n, frase("%s/1", fmt(ha("boatFish") + ha("shipHold"))), "peixe ou pacote");
    else if (pacotes > 0)
        cifra(n, frase("%s/%s", fmt(ha("shipHold")), fmt(pacotes)), "pacotes");
    if (!misto && peixes > 0) cifra(n, frase("%s/%s", fmt(ha("boatFish")), fmt(peixes)), "peixes");
    posto(j, c);

    // The hint is put together from what this ship has, so a boat without cannons or radar does
    // not explain them.
    std::string diz;
    if (j.navio["maxCanhoes"].real() > 0)
        diz +=
            "{Clique|Toque} numa posição de canhão para instalar/tirar um Canhão Naval (craft no Estaleiro). "
            "Cada canhão instalado é 1 lugar (1 jogador atira com ele); sem ninguém no leme o navio não anda. ";
    if (pacotes + peixes > 0)
        diz += "Carga: pegue {clicando|tocando} nela (perto do barco); guarde pelo inventário (I). ";
    if (JS::v(j.navio["radarOk"])) diz += "Quem está no radar vê os barcos por perto: aliados em azul. ";
    if (!jogo.barco->porao_perto() && !jogo.barco->peixe_perto()) diz += "Chegue perto do barco para mexer na carga.";
    nota(c, sem_teclas(diz));

    auto& pe = *janelas.aberta("barco")->pe;
    if (na_agua)
        botao(pe, "Guardar barco (portal)", [&janelas, &jogo] { janelas.fechar("barco"), jogo.barco->retirar(); });
    else
        botao(pe, frase("Chamar barco (%s s)", JS::nz(dados().obter("game")["construcao"]["evocarSeg"], 5)),
              [&janelas, &jogo] { janelas.fechar("barco"), jogo.barco->evocar(); });
    pe.criar<Espaco>().crescer();
    // Offered while something is aboard, so that retirar() finds a first item to take.
    if (ha("boatFish") + ha("shipHold") > 0)
        botao(pe, "Retirar", [j] { retirar(j); }, Tom::Principal).por_minimo({200, 0});
}
