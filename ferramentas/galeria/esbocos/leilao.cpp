// The auction. Tabs and search stay above the list; whoever has found something has one button, in the foot.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/valores/json.h"

using namespace kit;

namespace {

// Shows an auction tab in the shop window from written-out offers, with a part for buying, one for
// selling and one for what waits to be fetched. The open part and the choices made in it live in
// one state object held by the windows; most callbacks change it and render the shop again. The
// tab row is built first, then the chosen part fills the body and the foot. Only the buying part
// adds a search row under the tabs.
struct NoLeilao {
    std::string aba = "comprar";
    // anuncio is an index from 0 into the offers, but raridade counts from 1 and keeps 0 for any
    // rarity.
    size_t anuncio = 0, raridade = 0;
    double quantos = 20;
    // -1 means that nothing from the bag is chosen.
    int lugar = -1;
    // Has to be one of the steps of the ruler in vender: 12, 24, 48 or 72.
    double horas = 48;
};

// One hour in milliseconds, to turn falta into a duration.
constexpr double HORA = 3600e3;

// As the server would tell them: `falta` in hours.
const Valor& anuncios() {
    // Parsed once, on the first call, and kept for the whole run, so references to single offers
    // stay valid between renders.
    static const Valor l = json_ou_nulo(R"([
        {"id": "ITM_BARRA_N26_v01", "qtd": 180, "preco": 62, "de": "Tomé", "falta": 41},
        {"id": "ITM_ARMA_CAJADO_N26", "qtd": 1, "preco": 5400, "de": "Lia Remendo", "falta": 11.5, "meta": {"rarity": "Épico", "mel": 3}},
        {"id": "ITM_JOIA_DESTRUICAO_ANEL_N20", "qtd": 1, "preco": 2150, "de": "Brás", "falta": 3.2, "meta": {"rarity": "Raro"}},
        {"id": "ITM_GEMA_MAGIA_RAR", "qtd": 4, "preco": 880, "de": "Candeia", "falta": 26},
        {"id": "ITM_ARMAD_TECIDO_PEITO_N26", "qtd": 1, "preco": 12900, "de": "Dona Custódia", "falta": 47, "meta": {"rarity": "Heroico"}},
        {"id": "ITM_POCAO_MANA_M_v01", "qtd": 60, "preco": 24, "de": "Jurema", "falta": 8},
        {"id": "ITM_COMIDA_TORTA_DO_JURADO_v01", "qtd": 12, "preco": 35, "de": "Zeca Rédea", "falta": 70},
        {"id": "ITM_PEDRA_MELHORIA_ARMA_v01", "qtd": 9, "preco": 210, "de": "Ariana", "falta": 19, "meu": true},
        {"id": "ITM_DROP_Z26_v01", "qtd": 33, "preco": 118, "de": "Tomé", "falta": 0.6},
        {"id": "ITM_FERR_PICARETA_N26", "qtd": 1, "preco": 940, "de": "Brás", "falta": 55}])");
    return l;
}

std::string raridade_de(const Valor& a) {
    // The piece's own rarity goes first, then that of its definition, then Comum. The bars in the
    // list have no meta and so take the second or third step.
    return JS::ou(JS::ou(a["meta"]["rarity"], RegrasItens::def(a["id"].vista())["rarity"]), "Comum");
}

void topo(JanelasHud& janelas, NoLeilao& e) {
    abas(*janelas.aberta("shop")->topo,
         {{"comprar", "Comprar itens"},
          {"vender", "Vender itens"},
          {"meus", "Meus anúncios"},
          {"caixa", "Caixa (4)"},
          {"lotes", "Lotes do Leiloeiro"},
          {"fazendas", "Fazendas"}},
         e.aba, [&janelas, &e](const std::string& id) {
             e.aba = id;
             janelas.render("shop");
         });
}

// A thing with its name, whatever list it stands in.
Ficha& coisa(No& em, JanelasHud& janelas, const Valor& a, bool escolhida, std::function<void()> ao_escolher) {
    auto& f = ficha(em, escolhida, std::move(ao_escolher));
    // The quantity is fixed at 1 because each list writes the real amount in its own line of text.
    auto& s = slot_com_cartao(f.figura, janelas, dic({{"id", a["id"]}, {"qty", 1}, {"meta", a["meta"]}}));
    // The corner is kept only for improved pieces: the staff with mel 3 keeps it, the ring without
    // mel loses it.
    if (!JS::v(a["meta"]["mel"])) s.canto.clear();
    rot(f.texto, nome_do_item(a["id"].vista(), a["meta"]), 14, RAR_NOME(raridade_de(a)), 800).quebrar();
    return f;
}

void preco(Coluna& em, double quanto, bool cada) {
    dinheiro(em, quanto, 15).encaixar(Encaixe::Fim, Encaixe::Centro);
    if (cada) rot(em, "cada", 11, APAGADO, 700).alinhar(Alinhar::Fim);
}

// --- buying ---

void busca(JanelasHud& janelas, NoLeilao& e) {
    // Appended to the same top area as the tabs, so topo has to run first for the search to stand
    // below them.
    auto& linha = janelas.aberta("shop")->topo->criar<Fluxo>(8, 8);
    const Valor regras = dados().obter("servidor")["leilao"];
    auto& nome = campo_win(linha, "Filtrar: nome do item");
    nome.nome = "leilao:nome", nome.por_minimo({180, 0}), nome.crescer();
    std::vector<std::string> cats{"Todas as categorias"};
    for (const Valor& c : regras["categorias"].elementos()) cats.push_back(c["nome"].texto());
    linha.criar<Escolha>(cats, 0).encaixar(Encaixe::Preenche, Encaixe::Preenche);
    auto& niveis = linha.criar<Linha>(6);
    rot(niveis, "Nível", 13, APAGADO, 700);
    for (const char* dica : {"de", "até"}) {
        auto& c = campo_win(niveis, dica);
        c.nome = std::string("leilao:") + dica, c.por_minimo({50, 0});
    }
    auto& estrelas = linha.criar<Linha>(0);
    const Valor raridades = regras["raridades"];
    for (size_t i = 1; i <= raridades.tamanho(); ++i) {
        // All stars up to the chosen one light up: raridade 3 lights 1, 2 and 3, and 0 lights
        // none.
        const bool acesa = i <= e.raridade;
        auto& b = estrelas.criar<Botao>(
            "★", EstiloDeBotao::novo(
                     {.letra = {.tamanho = janelas.hud.toque ? 24.0 : 19.0, .cor = acesa ? OURO : LINHA},
                      .normal = {.margem = {1, 0}},
                      .cor_sobre = TITULO}));
        b.por_dica(raridades[i - 1].texto());
        b.apertou.ligar([&janelas, &e, i] {
            // Pressing the chosen star again takes the filter back to 0.
            e.raridade = e.raridade == i ? 0 : i;
            janelas.render("shop");
        });
    }
    // The test for 0 comes first, since raridade is unsigned and 0 - 1 would wrap to a huge index.
    const std::string qual = e.raridade ? raridades[e.raridade - 1].texto() : "Toda raridade";
    rot(estrelas, " " + qual, 12, e.raridade ? RAR_NOME(qual) : APAGADO, 700);
    auto& b = botao(linha, "BUSCAR", [&janelas] { janelas.render("shop"); });
    if (janelas.hud.toque) b.crescer();
}

void comprar(JanelasHud& janelas, Coluna& corpo, NoLeilao& e) {
    busca(janelas, e);
    auto& grade = grade_auto(corpo, 380);
    for (size_t i = 0; i < anuncios().tamanho(); ++i) {
        const Valor& a = anuncios()[i];
        auto& f = coisa(grade, janelas, a, i == e.anuncio, [&janelas, &e, i] {
            // The quantity goes back to 1, because the new lot may be smaller: 20 fits the lot of
            // 180 but not the one of 4.
            e.anuncio = i, e.quantos = 1;
            janelas.render("shop");
        });
        // For a falta of 0.6 this is 2,160,000, less than HORA, so the line turns to the warning
        // colour.
        const double resta = a["falta"].real() * HORA;
        rot(f.texto, frase("Quantidade: %sx · de %s · %s", a["qtd"], a["de"], duracao::de_anuncio(resta)), 12,
            resta < HORA ? RUIM : APAGADO, 600)
            .quebrar();
        preco(f.valor, a["preco"].real(), a["qtd"].real() > 1);
    }
    auto& paginas = corpo.criar<Linha>(10, Alinhar::Centro);
    estilo_btn(botao(paginas, "◀", {}), 13, 1, 6).por_ativo(false);
    rot(paginas, frase("Página %d de %d · %d anúncios", 1, 3, 104), 12, APAGADO, 700);
    estilo_btn(botao(paginas, "▶", {}), 13, 1, 6);

    auto& pe = *janelas.aberta("shop")->pe;
    const Valor a = anuncios()[e.anuncio];
    rot(pe, RegrasItens::nome(a["id"].vista()), 14, TEXTO, 800);
    // One's own offer ends here, with a label in the foot and neither quantity nor buying button.
    if (JS::v(a["meu"])) return void(rot(pe, "Seu anúncio", 14, APAGADO, 700));
    const double um = a["preco"].real();
    // Takes the price by value, as the quantity callback goes on using it after this function has
    // ended. For 20 pieces at 62 it writes the sum for 1240.
    const auto dizer = [um](double n) { return frase("COMPRAR · %s", Moeda::fmt(um * n)); };
    Botao* compra = nullptr;
    // The quantity field sits in a column of its own, so buttons inside it are not direct children
    // of the foot and the loop below leaves their text alone.
    if (a["qtd"].real() > 1)
        quantidade(pe.criar<Coluna>(), "leilao:quantos", e.quantos, a["qtd"].real(),
                   [&e, &pe, dizer](double n) {
                       e.quantos = n;
                       // Changes the label in place instead of rendering again. It searches the
                       // foot for the button because that is created only after this callback.
                       for (const auto& f : pe.filhos())
                           if (auto* b = dynamic_cast<Botao*>(f.get())) b->por_texto(dizer(n));
                   });
    // A single piece ignores e.quantos, which may still be 20 from the start.
    compra = &botao(pe, dizer(a["qtd"].real() > 1 ? e.quantos : 1), {}, Tom::Principal);
    compra->por_minimo({200, 0});
    compra->por_ativo(um <= RegrasItens::bronze(estado().character));
    if (janelas.hud.toque) compra->crescer();
}

// --- selling ---

void vender(JanelasHud& janelas, Coluna& corpo, NoLeilao& e) {
    const Valor bolsa = estado().character["inventory"];
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto& form = metades.criar<Coluna>(10);
    form.por_minimo({400, 0}), form.crescer();
    // The sign is tested before indexing. An empty place in the bag also gives a null item and
    // leads to the same hint as no choice.
    const Valor it = e.lugar >= 0 ? bolsa[e.lugar] : Valor();
    if (it.nulo()) {
        vazio(form, textura("assets/ui/menu/ICO_MENU_INVENTARIO_v02.png"),
              "Escolha na mochila o item que quer vender.");
    } else {
        const std::string id = it["id"].texto();
        // A missing qty counts as one piece, and the suggested price never falls below 1, the
        // lower bound of the price field.
        const double tem = JS::ou(it["qty"], 1.0),
                     cada = std::max(1.0, JS::ou(RegrasItens::def(id)["price"], 1.0));
        auto& linha = form.criar<Linha>(18);
        linha.criar<Vitrine>(it, 112);
        auto& t = linha.criar<Coluna>(3, Alinhar::Centro);
        t.crescer();
        rot(t, nome_do_item(id, it["meta"]), 17, TEXTO, 800).quebrar();
        rot(t, frase("você tem %d", tem), 13, APAGADO, 700);
        // Runs f at once, so the callers may capture locals by reference; only callbacks kept by
        // the controls must hold things that live longer. The fixed label width lines the fields
        // up.
        const auto campo = [&](const char* nome, const std::function<void(No&)>& f) {
            auto& l = form.criar<Linha>(12);
            auto& r = rot(l, nome, 13, APAGADO, 700);
            r.por_minimo({96, 0});
            f(l);
        };
        campo("Preço de cada", [&](No& l) {
            campo_num(l, "leilao:preco", cada, 1, 1e9).por_minimo({120, 0});
        });
        campo("Quantidade", [&](No& l) { quantidade(l, "leilao:vende", tem, tem, [](double) {}); });
        campo("Duração", [&](No& l) {
            auto& g = regua(l, {12, 24, 48, 72}, e.horas, [&janelas, &e](double h) {
                e.horas = h;
                janelas.render("shop");
            });
            g.por_minimo({200, 0});
            rot(l, "h", 13, APAGADO, 700);
        });
        campo("Taxa", [&](No& l) { rot(l, "5%", 13, TEXTO, 800); });
        campo("Total", [&](No& l) {
            dinheiro(l, cada * tem, 17);
            // The 5% fee comes off the whole sum, rounded down: 3 pieces at 10 make 30, less the
            // fee 28.5, shown as 28. Both sums use the suggested price and the full stack.
            rot(l, frase("(você recebe %s)", Moeda::fmt(std::floor(cada * tem * 0.95))), 13, APAGADO, 700);
        });
        nota(form, "Se ninguém comprar até acabar o tempo, o item volta para a sua Caixa.");
        auto& b = botao(*janelas.aberta("shop")->pe, "ANUNCIAR", {}, Tom::Principal);
        b.por_minimo({200, 0});
        if (janelas.hud.toque) b.crescer();
    }
    auto& lado = metades.criar<Coluna>(8);
    lado.por_minimo({380, 0});
    if (janelas.hud.toque) lado.crescer();
    rot(lado, "Sua mochila — toque no item para vender", 13, TITULO, 800).quebrar();
    // The grid asks for a number for each place: the chosen one answers with its whole stack, the
    // others with 0. The bag is captured by value because the local one ends with this function.
    grade_de_itens(
        lado, janelas,
        {.quantos = [&e, bolsa](int i) { return e.lugar == i ? JS::ou(bolsa[i]["qty"], 1.0) : 0.0; },
         .apertou =
             [&janelas, &e](int i) {
                 e.lugar = i;
                 janelas.render("shop");
             },
         .tam = 44});
}

// --- what waits to be fetched ---

void caixa(JanelasHud& janelas, Coluna& corpo) {
    nota(corpo,
         "O dinheiro das suas vendas e os itens que voltaram (anúncio cancelado ou vencido) ficam aqui até "
         "você receber.");
    auto& grade = grade_auto(corpo, 380);
    auto& f = ficha(grade);
    f.figura.criar<Vitrine>(textura("assets/ui/UI_ICONE_OURO_v01.png"), OURO, 48);
    rot(f.texto, "Dinheiro das vendas", 14, TEXTO, 800);
    // Without "cada", as this is one sum and not a price per piece.
    preco(f.valor, 8420, false);
    const Valor voltou = json_ou_nulo(R"([{"id": "ITM_BARRA_N20_v01", "qtd": 40, "por": "anúncio vencido"},
                                         {"id": "ITM_ARMA_ARCO_N20", "qtd": 1, "por": "anúncio cancelado", "meta": {"rarity": "Raro"}}])");
    // These rows reuse the look of the offers but pass no callback and are never marked as chosen,
    // since everything is fetched with the one button.
    for (const Valor& a : voltou.elementos())
        rot(coisa(grade, janelas, a, false, {}).texto, frase("Quantidade: %sx · %s", a["qtd"], a["por"]), 12,
            APAGADO, 600);
    auto& b = botao(*janelas.aberta("shop")->pe, "RECEBER TUDO", {}, Tom::Principal);
    b.por_minimo({200, 0});
    if (janelas.hud.toque) b.crescer();
}

void aba_leilao(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NoLeilao>();
    // Comes before the parts because comprar appends its search row to the same top area.
    topo(janelas, e);
    if (e.aba == "vender") return vender(janelas, corpo, e);
    if (e.aba == "caixa") return caixa(janelas, corpo);
    comprar(janelas, corpo, e);
}

}  // namespace

void esboco_leilao(Hud& hud) {
    oficios_de_ariana();
    // The tab is registered before the shop is opened on it, and both calls must use the same id,
    // "leilao".
    provar_aba({"leilao", aba_leilao});
    abrir_loja(*hud.janelas, "leiloeiro", "REG_AER_11", "leilao");
}
