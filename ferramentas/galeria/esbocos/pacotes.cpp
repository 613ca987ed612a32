// Parcels: what a town's machine packs, how far one carries it, and what is paid for that at the other end.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/mapa/rumo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

// What both tabs remember between renders. The machine uses the parcel and the destination; the
// delivery uses only `entregou`.
struct NaMaquina {
    std::string pacote = "PKG_AER_11_1", destino = "REG_KAR_34";
    bool entregou = false;
};

// Indexed directly by a parcel's difficulty, so that must lie between 0 and 5. The two blanks keep
// the places aligned: 2 is "Fácil", 5 "Muito difícil".
constexpr const char* DIFICULDADES[] = {"", "", "Fácil", "Média", "Difícil", "Muito difícil"};
// The destinations on offer. Their order is that of the map's places, and it also settles ties in
// the list of routes.
constexpr const char* GUILDAS[] = {"REG_AER_10", "REG_AER_14", "REG_AER_16", "REG_AER_17", "REG_KAR_28",
                                   "REG_KAR_29", "REG_KAR_32", "REG_KAR_34", "REG_KAR_35", "REG_TRU_60",
                                   "REG_VYR_45", "REG_VYR_46", "REG_VYR_49"};

Vec2 vila(std::string_view regiao) {
    const Valor v = dados().obter("world")["net"]["towns"][regiao];
    return {v[0].real(), v[1].real()};
}

// One destination as the list shows it: `tiles` is the distance between the two towns in a
// straight line, `faixa` the name of its distance band, and `paga` what the delivery brings.
struct Rota {
    std::string id, nome, zona, faixa;
    double tiles = 0, paga = 0;
    Cor cor;
};
// Works out all that is shown of a journey from the parcel and the two regions. Zone, colour and
// zone multiplier all follow the region of arrival; the one left behind counts only for the
// distance.
Rota rota(const Valor& pacote, std::string_view de, std::string_view para) {
    const Valor p = dados().obter("packages"), regras = p["regras"], r = Lugares::regiao(para);
    constexpr std::pair<std::string_view, const char*> ZONAS[] = {
        {"verde", "Paz"}, {"amarela", "Neutra"}, {"vermelha", "PvP"}};
    Rota x{std::string(para), r["name"].texto(), "", "", vila(de).distancia(vila(para)), 0, {}};
    // A zone outside this short list leaves the word empty.
    for (const auto& [k, nome] : ZONAS)
        if (r["zone"].vista() == k) x.zona = nome;
    x.cor = Cor::de(dados().obter("game")["zones"][r["zone"].vista()].vista());
    // The first band that reaches far enough wins, so the bands must run from short to long. A
    // distance beyond the last leaves the name empty.
    for (const Valor& f : regras["faixas"].elementos())
        if (x.faixa.empty() && x.tiles <= f["ate"].real()) x.faixa = f["rota"].texto();
    // Base pay for the difficulty, times distance, times zone. The distance factor is held between
    // 1 and 5: with a base of 100, 200 tiles per step and a zone factor of 1.2, 500 tiles pay 100
    // × 2.5 × 1.2 = 300, while 50 tiles count as 1 and pay 120.
    x.paga = std::round(p["difficulty"][fmt(pacote["difficulty"].real())]["base"].real() *
                        std::clamp(x.tiles / regras["tilesPorMult"].real(), 1.0, 5.0) *
                        regras["zonaMult"][r["zone"].vista()].real(1));
    return x;
}

Textura caixa(const Valor& pacote) {
    return textura(frase("assets/items/ITM_CAIXA_PACOTE_D%s_v01.png", pacote["difficulty"]));
}
// The ingredient needed in the largest amount stands for the parcel. Only a strictly larger one
// replaces it, so with 3, 5 and 5 the second is kept.
Textura produto(const Valor& pacote) {
    Valor maior;
    for (const Valor& l : pacote["receita"].elementos())
        if (l["qtd"].real() > maior["qtd"].real()) maior = l;
    return tex_item(maior["item"].vista());
}

void com_produto(Controle& em, const Valor& pacote, double lado) {
    em.criar<Figura>(produto(pacote), Vec2(lado, lado)).prender({1, 1}, {-2, -2});
}

// A box, and in its corner what is in it.
class Caixote : public Controle {
  public:
    explicit Caixote(const Valor& pacote) : figura_(caixa(pacote)) {
        // The control asks for 56 but draws the box at 48, which leaves the product in the corner
        // room to stick out.
        por_minimo({56, 56});
        com_produto(*this, pacote, 24);
    }
    void desenhar(Pintor& p) override { p.imagem(figura_, Ret(0, 0, 48, 48)); }

  private:
    Textura figura_;
};

// --- the machine ---

// Tells what is missing for it.
std::string o_que_embalar(JanelasHud& janelas, Coluna& em, NaMaquina& e, const Balcao& b,
                          const Valor& escolhido) {
    h4(em, frase("MÁQUINA DE %s", "ZAVIVU"));
    for (const Valor& p : dados().obter("packages")["packages"].elementos()) {
        // A machine packs only what starts in its own region.
        if (p["origin"].vista() != b.regiao) continue;
        // The id is copied, as `p` ends with the loop, while `e` is the window's state and
        // outlives it. Choosing redraws the whole window, so materials, fee and routes follow the
        // new parcel.
        auto& f = ficha(em, p["id"].vista() == e.pacote, [&janelas, &e, id = p["id"].texto()] {
            e.pacote = id;
            janelas.render("shop");
        });
        f.figura.criar<Caixote>(p);
        rot(f.texto, p["name"].texto(), 14, TEXTO, 800).quebrar();
        rot(f.texto,
            frase("D%s · %s · pronto em 5 s", p["difficulty"], DIFICULDADES[p["difficulty"].inteiro()]), 12,
            APAGADO, 600)
            .quebrar();
    }
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "PRODUTOS").crescer();
    rot(titulo, frase("Taxa: %s", Moeda::fmt(escolhido["costGold"])), 13, OURO, 800);
    // Each need carries the amount asked and the amount in the bag. What comes back from
    // `materiais` travels on to the footer, where an empty text means nothing is missing.
    std::vector<Precisa> l;
    for (const Valor& x : escolhido["receita"].elementos())
        l.push_back({x["item"].texto(), x["qtd"].real(),
                     RegrasItens::contar(estado().character["inventory"], x["item"].vista())});
    return materiais(em, janelas, l);
}

// Shows the same destinations twice, on a map and in a list, tied together by region id. Sorting
// the list therefore does not disturb the map.
void rotas(JanelasHud& janelas, Fluxo& em, NaMaquina& e, const Balcao& b, const Valor& pacote) {
    std::vector<Rota> todas;
    std::vector<Rumo::Lugar> lugares;
    for (const char* g : GUILDAS) {
        todas.push_back(rota(pacote, b.regiao, g));
        // Takes name and colour from the route just added, so this has to happen before the sort
        // moves the routes about.
        lugares.push_back({g, todas.back().nome, vila(g), todas.back().cor});
    }
    // Best paid first; routes that pay the same keep the order of GUILDAS.
    std::ranges::stable_sort(todas, std::greater(), &Rota::paga);
    // Map and list share this one handler, so both ways of choosing do the same. It is copied into
    // each, since the local one ends with this function.
    const auto escolher = [&janelas, &e](const std::string& id) {
        e.destino = id;
        janelas.render("shop");
    };
    auto& carta = em.criar<Rumo>(janelas, vila(b.regiao), lugares, e.destino);
    carta.por_minimo({340, janelas.hud.toque ? 330.0 : 346.0}), carta.crescer();
    carta.escolheu.ligar(escolher);

    auto& lado = em.criar<Coluna>(8);
    lado.por_minimo({290, 0});
    if (janelas.hud.toque) lado.crescer();
    h4(lado, "ROTAS — ONDE ENTREGAR");
    // On touch the cards go straight into the column and the page grows with them. Elsewhere they
    // go into a scrolling box limited to 318, with 12 of margin on the right because its bars are
    // drawn over the content.
    No* lista = &lado;
    if (!janelas.hud.toque) {
        auto& rola = lado.criar<Rolagem>();
        rola.nome = "pacotes:rotas", rola.ate(318), rola.barras_por_cima(true);
        lista = &rola.criar<Margem>(Quatro(0, 0, 12, 0)).criar<Coluna>(6);
    }
    for (const Rota& r : todas) {
        auto& f = ficha(*lista, r.id == e.destino, [escolher, id = r.id] { escolher(id); });
        rot(f.texto, r.nome, 14, TEXTO, 800).quebrar();
        texto_rico(f.texto, marcado("%s %s · %s · %s m", colorido(r.cor, "■"), r.zona, r.faixa, fmt(r.tiles)),
                   12, APAGADO);
        dinheiro(f.valor, r.paga, 15);
    }
}

void aba_maquina(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NaMaquina>();
    // Stays null if the remembered id is not in the table; the materials, the fee and the routes
    // are all read from it.
    Valor pacote;
    for (const Valor& p : dados().obter("packages")["packages"].elementos())
        if (p["id"].vista() == e.pacote) pacote = p;
    auto& tudo = corpo.criar<Fluxo>(20, 14);
    auto& escolher = tudo.criar<Coluna>(8);
    escolher.por_minimo({286, 0});
    if (janelas.hud.toque) escolher.crescer();
    // The left column has to be built first: it is what finds out which materials are missing, and
    // the footer needs that answer.
    const std::string falta = o_que_embalar(janelas, escolher, e, b, pacote);
    rotas(janelas, tudo, e, b, pacote);

    // The destination appears in the footer only when the parcel can be made; otherwise `falta` is
    // handed on to explain itself.
    if (falta.empty())
        rot(*janelas.aberta("shop")->pe, frase("Destino: %s", Lugares::regiao(e.destino)["name"]), 14, CIANO,
            800);
    fazer_no_pe(janelas, "📦 PRODUZIR", falta, {});
}

// --- at the other end ---

void aba_entregar(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    // The far end of a journey: a parcel from a fixed town is handed in at the counter's own
    // region, and the same tab is drawn before and after, told apart by `entregou`.
    auto& e = janelas.estado<NaMaquina>();
    constexpr const char* DE = "REG_KAR_32";
    Valor pacote;
    // The loop does not stop at a match, so the last parcel from that town is the one shown.
    for (const Valor& p : dados().obter("packages")["packages"].elementos())
        if (p["origin"].vista() == DE) pacote = p;
    // Priced by the same function as the machine's list, so both ends name the same sum for the
    // same parcel and towns.
    const Rota r = rota(pacote, DE, b.regiao);

    auto& tudo = corpo.criar<Fluxo>(28, 16);
    auto& lado = tudo.criar<Coluna>(6, Alinhar::Centro);
    lado.por_minimo({400, 0}), lado.crescer();
    espaco(lado, 8);
    auto& v = lado.criar<Vitrine>(caixa(pacote), OURO, 168);
    com_produto(v, pacote, 48);
    // Runs on any render after the delivery, not just on the one the button caused.
    if (e.entregou) v.tocar(Vitrine::Momento::Feito);
    espaco(lado, 6);
    const auto meio = [](Rotulo& t) { t.alinhar(Alinhar::Centro), t.quebrar(); };
    meio(rot(lado, pacote["name"].texto(), 17, TEXTO, 800));
    meio(rot(lado, frase("de %s · %s, %s m", Lugares::regiao(DE)["name"], r.faixa, fmt(r.tiles)), 13, APAGADO,
             700));
    auto& paga = dinheiro(lado, r.paga, 30);
    paga.encaixar(Encaixe::Centro, Encaixe::Centro);
    if (e.entregou)
        desfecho(lado, marcado("Entregue! Recebeu [b]%s[/b].", Moeda::fmt(r.paga)), Desfecho::Bom);

    auto& carta = tudo.criar<Rumo>(janelas, vila(DE),
                                   std::vector<Rumo::Lugar>{{r.id, r.nome, vila(b.regiao), r.cor}}, r.id);
    carta.por_minimo({440, janelas.hud.toque ? 260.0 : 346.0}), carta.crescer();
    // Leaving here keeps the button out of the footer once the parcel is delivered, so it can't be
    // handed in twice.
    if (e.entregou) return;
    fazer_no_pe(janelas, "Entregar", "", [&janelas, &e] {
        // The flag is set before the render, which reads it to show the outcome and drop the
        // button.
        e.entregou = true;
        janelas.render("shop");
    });
}

}  // namespace

void esboco_pacotes(Hud& hud) {
    oficios_de_ariana();
    // The ingredients go into the hero's bag before the shop opens, because the tab counts the bag
    // while it is being drawn.
    const Valor& bolsa = estado().character["inventory"];
    RegrasItens::por(bolsa, "ITM_OVO_v01", 7), RegrasItens::por(bolsa, "ITM_LEITE_v01", 4);
    RegrasItens::por(bolsa, "ITM_COLHEITA_MILHO_v01", 12);
    // The tab is registered first, and the name given here is the one the shop is then told to
    // open.
    provar_aba({"pacotes", aba_maquina});
    abrir_loja(*hud.janelas, "pacotes", "REG_AER_11", "pacotes");
}

void esboco_entrega(Hud& hud) {
    provar_aba({"entregar", aba_entregar});
    // The region passed here becomes the place of arrival, whereas in the machine's sketch it is
    // the place of departure.
    abrir_loja(*hud.janelas, "entrega", "REG_AER_11", "entregar");
}
