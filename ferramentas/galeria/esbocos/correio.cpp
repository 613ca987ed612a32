// The post: a list of envelopes, a letter on its paper with the goods that came with it, and one to write.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/ui/oficina.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/valores/json.h"

using namespace kit;

namespace {

// Builds the post as a tab of the shop window: a list of letters, one letter opened on its paper,
// and a form to write one. This state says which of them is seen, who is written to and what goes
// along; it is kept by the windows, so it outlives each drawing of the tab. Callbacks change it
// and then ask the window to render again, and aba_correio chooses the view from it. The letters
// themselves are fixed sample data that nothing here alters.
struct NoCorreio {
    std::string aba = "caixa", para = "Lia Remendo";
    // Index into cartas(), or -1 while no letter is open.
    int aberta = -1;
    // Places in the bag, not item ids, in the order in which they were added.
    std::vector<int> anexos{12, 19};
};

constexpr Cor PAPEL = "#ecd9a8", PAPEL_CLARO = "#f7ebc8", TINTA = "#3a2418", TINTA_FRACA = "#7d6244",
              LACRE = "#a32a4b";

// Parsed on the first call and kept for the whole run, so references to it stay good. Fields such
// as "nova", "ouro" and "devolvida" may be absent and then count as false or zero. The raw string
// passes \n on untouched, and the JSON parser turns it into a line break.
const Valor& cartas() {
    static const Valor l = json_ou_nulo(R"([
        {"de": "Lia Remendo", "assunto": "Para a sua próxima caçada", "quando": 1798749900000, "nova": true, "ouro": 350,
         "texto": "Ariana,\n\nsobraram poções da última feira, e a Mata do Meio-Passo não perdoa quem vai de bolso vazio. Leve também o anel: ele nunca serviu no meu dedo.\n\nMe conte depois como foi com a Raiz Rasteira.\n\nLia",
         "anexos": [{"id": "ITM_POCAO_MANA_M_v01", "qty": 20}, {"id": "ITM_JOIA_CONTROLE_ANEL_N20", "qty": 1, "meta": {"rarity": "Raro"}}, {"id": "ITM_COMIDA_TORTA_DO_JURADO_v01", "qty": 3}]},
        {"de": "Correio", "assunto": "Seu pergaminho de barco", "quando": 1798731000000, "nova": true, "texto": "",
         "anexos": [{"id": "ITM_PERGAMINHO_XP_v01", "qty": 1}]},
        {"de": "Brás", "assunto": "Re: grupo hoje à noite?", "quando": 1798668300000, "texto": "Fechado. Levo o escudo.", "anexos": []},
        {"de": "Tomé", "assunto": "Pagamento das 120 barras", "quando": 1798581600000, "ouro": 7400, "texto": "", "anexos": []},
        {"de": "Dona Custódia", "assunto": "Não era para mim", "quando": 1798491000000, "devolvida": true, "texto": "",
         "anexos": [{"id": "ITM_ERV_N20_v01", "qty": 30}]}])");
    return l;
}

// Closed by a seal until somebody has read it.
class Envelope : public Controle {
  public:
    explicit Envelope(bool fechado, double lado = 48) : fechado_(fechado) { por_minimo({lado, lado}); }
    void desenhar(Pintor& p) override {
        // Everything below is drawn on a grid of 48 and scaled to the real width, so one drawing
        // serves all sizes.
        const double k = tamanho().x / 48;
        const auto guarda = p.com(Transforma::escalar(k));
        // A letter already read is paler, at 60 percent, besides being open.
        const auto fraco = p.tingido(BRANCO.com_alfa(fechado_ ? 1 : 0.6));
        p.ret({4, 12, 40, 28}, BORDA);
        p.ret({6, 14, 36, 24}, PAPEL);
        p.ret({6, 34, 36, 4}, misturar(PAPEL, TINTA, 0.3));
        if (fechado_) {
            // The darker triangle reaches 3 lower than the light one and shows as the shadow under
            // the flap. The seal comes last, over the tip at 26.
            p.poligono({{6, 14}, {42, 14}, {24, 29}}, misturar(PAPEL, TINTA, 0.35));
            p.poligono({{6, 14}, {42, 14}, {24, 26}}, PAPEL_CLARO);
            p.disco({24, 26}, 7, BORDA);
            p.disco({24, 26}, 5.5, LACRE);
            p.disco({23, 25}, 2, "#d84b5c");
        } else {
            // The flap points up now; the sheet is painted over it and so seems to come out of the
            // envelope.
            p.poligono({{4, 14}, {44, 14}, {24, 2}}, BORDA);
            p.poligono({{8, 14}, {40, 14}, {24, 5}}, misturar(PAPEL, TINTA, 0.25));
            p.ret({12, 9, 24, 14}, PAPEL_CLARO);
            for (const double y : {12.0, 16.0}) p.ret({15, y, 18, 1.5}, TINTA_FRACA);
            p.poligono({{6, 20}, {24, 31}, {42, 20}, {42, 38}, {6, 38}}, PAPEL);
        }
    }

  private:
    bool fechado_;
};

// What came with a letter, in one row: the goods, then the gold if there is any. Both the list and
// the touch view of a letter use it, and the size of the slots also picks the size of the sum, 17
// above 40 and 14 otherwise.
void anexos(No& em, JanelasHud& janelas, const Valor& c, double tam) {
    auto& linha = em.criar<Linha>(6);
    for (const Valor& it : c["anexos"].elementos()) slot_com_cartao(linha, janelas, it, tam);
    if (const double ouro = c["ouro"].real(); ouro > 0) {
        auto& d = dinheiro(linha, ouro, tam > 40 ? 17 : 14);
        d.encaixar(Encaixe::Preenche, Encaixe::Centro);
    }
}

std::string de_quem(const Valor& c) {
    return frase("de %s · %s%s", c["de"], duracao::data(c["quando"].real()),
                 JS::v(c["devolvida"]) ? " · devolvida" : "");
}

void caixa(JanelasHud& janelas, Coluna& corpo, NoCorreio& e) {
    nota(corpo, frase("Toque numa carta para ler. Itens e ouro ficam guardados na carta até você retirar (%s "
                      "dias; depois voltam para quem mandou).",
                      30));
    auto& lista = corpo.criar<Coluna>(8);
    // One row for each letter. The callback takes i by value, since the loop has moved on when
    // somebody clicks; e is a reference to the state the windows keep, not to anything local.
    for (size_t i = 0; i < cartas().tamanho(); ++i) {
        const Valor& c = cartas()[i];
        const bool nova = JS::v(c["nova"]);
        auto& f = ficha(lista, false, [&janelas, &e, i] {
            e.aberta = static_cast<int>(i);
            janelas.render("shop");
        });
        f.figura.criar<Envelope>(nova);
        auto& topo = f.texto.criar<Linha>(8);
        if (nova)
            rot(topo.criar<Painel>(Fundo{.caixa = {.fundo = OURO}, .degrau = 1, .margem = {6, 1}}), "NOVA",
                11, BORDA, 900);
        auto& assunto = rot(topo, c["assunto"].texto(), 15, nova ? TITULO : TEXTO, 800);
        assunto.quebrar(), assunto.crescer();
        rot(f.texto, de_quem(c), 12, APAGADO, 600).quebrar();
        // Gold alone is enough for the row, as in the letter that has a payment and no goods. On
        // touch it goes under the text, where there is more width.
        if (!c["anexos"].vazio() || JS::v(c["ouro"]))
            anexos(janelas.hud.toque ? f.texto : f.valor, janelas, c, 36);
    }
}

// --- a letter ---

// Broken when the letter was opened, and still on the paper.
class Lacre : public Controle {
  public:
    Lacre() { por_minimo({52, 52}); }
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        // Nine uneven radii, 40 degrees apart, make the edge of poured wax. The largest is 25,
        // which just stays inside the half width of 26.
        constexpr double GOTAS[] = {24, 21, 25, 22, 23, 25, 21, 24, 22};
        std::vector<Vec2> pontos;
        for (size_t i = 0; i < std::size(GOTAS); ++i)
            pontos.push_back(m +
                             Vec2::do_angulo(2 * PI * static_cast<double>(i) / std::size(GOTAS), GOTAS[i]));
        // The same outline serves twice: moved by (1, 3) for the shadow, then moved back for the
        // wax itself.
        for (Vec2& q : pontos) q += Vec2(1, 3);
        p.poligono(pontos, TINTA.com_alfa(0.35));
        for (Vec2& q : pontos) q -= Vec2(1, 3);
        p.poligono(pontos, LACRE);
        p.disco(m, 16, "#6b1a3d");
        p.disco(m + Vec2(0, 1), 15, "#8a2340");
        p.anel(m, 11, "#d84b5c", 1.5);
        escrever(p, "✉", area(), {.tamanho = 15, .cor = "#f28a83"});
        // The break: a jagged line in the colour of the paper from top to bottom. It is drawn
        // last, so that it splits the mark as well.
        p.linhas({m + Vec2(4, -25), m + Vec2(-2, -9), m + Vec2(4, 3), m + Vec2(-3, 25)}, PAPEL, 2.5);
    }
};

// Needs e.aberta to be a real index; aba_correio calls it only when that is zero or more. The
// paper takes one half, the goods the other, and the buttons go to the foot of the window.
void ler(JanelasHud& janelas, Coluna& corpo, NoCorreio& e) {
    const Valor& c = cartas()[e.aberta];
    auto& metades = corpo.criar<Fluxo>(20, 16);
    auto& papel = metades.criar<Painel>(Fundo{.caixa = {.fundo = PAPEL_CLARO,
                                                        .fundo_baixo = PAPEL,
                                                        .borda = misturar(PAPEL, TINTA, 0.45),
                                                        .largura = 2,
                                                        .sombra = BORDA.com_alfa(0.8),
                                                        .sombra_tamanho = 8},
                                              .degrau = 0,
                                              .margem = {28, 22}});
    papel.por_minimo({460, 320}), papel.crescer();
    auto& t = papel.criar<Coluna>(6);
    t.criar<Rotulo>(c["assunto"].texto(),
                    Letra{.fonte = Fontes::arquivo("Cinzel.ttf", 800), .tamanho = 20, .cor = TINTA})
        .quebrar();
    texto_rico(t, marcado("de [b]%s[/b] · %s", c["de"], duracao::data(c["quando"].real())), 13, TINTA_FRACA);
    espaco(t, 6);
    texto_rico(t, esc(c["texto"].texto()), 15, TINTA).por_entrelinha(3);
    auto& lacre = papel.criar<Lacre>();
    lacre.encaixar(Encaixe::Fim, Encaixe::Fim);

    auto& lado = metades.criar<Coluna>(12);
    lado.por_minimo({250, 0});
    if (janelas.hud.toque) lado.crescer();
    h4(lado, "ANEXOS");
    if (janelas.hud.toque) anexos(lado, janelas, c, 48);
    // On touch the compact row above has already shown everything. An empty value here makes the
    // loop and the gold below find nothing, so that nothing appears twice.
    const Valor por_extenso = janelas.hud.toque ? Valor() : c;
    for (const Valor& it : por_extenso["anexos"].elementos()) {
        auto& l = lado.criar<Linha>(10);
        slot_com_cartao(l, janelas, it);
        // Goods without a rarity in their data are coloured as common ones.
        auto& n = rot(l, RegrasItens::nome(it["id"].vista()), 14,
                      RAR_NOME(JS::ou(it["meta"]["rarity"], "Comum")), 800);
        n.quebrar(), n.crescer();
    }
    if (JS::v(por_extenso["ouro"])) {
        auto& l = lado.criar<Linha>(10);
        auto& m = l.criar<Margem>(Quatro(10, 0, 0, 0));
        dinheiro(m, c["ouro"].real(), 19);
    }

    auto& pe = *janelas.aberta("shop")->pe;
    // Back to -1, which brings the list back at the next render.
    botao(pe, "Voltar", [&janelas, &e] {
        e.aberta = -1;
        janelas.render("shop");
    });
    botao(pe, "Responder", {});
    botao(pe, "DEVOLVER", {});
    auto& b = botao(pe, "RETIRAR", {}, Tom::Principal);
    b.por_minimo({180, 0});
    if (janelas.hud.toque) b.crescer();
}

// --- one of her own ---

void escrever_carta(JanelasHud& janelas, Coluna& corpo, NoCorreio& e) {
    const Valor bolsa = estado().character["inventory"];
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto& form = metades.criar<Coluna>(8);
    form.por_minimo({430, 0}), form.crescer();
    // Adds a row to the form with its label and hands the row back for the caller to put the field
    // in. The label has a minimum width of 84, so that the fields line up.
    const auto campo = [&](const std::string& nome) -> Linha& {
        auto& l = form.criar<Linha>(12);
        auto& r = rot(l, nome, 13, APAGADO, 700);
        r.por_minimo({84, 0}), r.quebrar();
        r.encaixar(Encaixe::Preenche, Encaixe::Inicio);
        return l;
    };
    auto& para = campo("Para").criar<Coluna>(6);
    para.crescer();
    campo_win(para, "Nome do personagem").por_texto(e.para);
    filtros(para,
            {{"Brás", "Brás"}, {"Candeia", "Candeia"}, {"Jurema", "Jurema"}, {"Lia Remendo", "Lia Remendo"}},
            e.para, [&janelas, &e](const std::string& nome) {
                e.para = nome;
                janelas.render("shop");
            });
    auto& assunto = campo_win(campo("Assunto"), "Assunto");
    assunto.comecar_com("Obrigada pelas poções"), assunto.crescer();
    auto& texto = campo("Mensagem").criar<CampoLongo>("Escreva a sua mensagem");
    texto.comecar_com("A Raiz Rasteira mandou lembranças. Segue uma parte do que ela deixou cair.");
    texto.por_minimo({0, 84}), texto.crescer();
    if (janelas.hud.toque) {
        // The style is copied, given larger letters and set anew; the other settings of the field
        // stay as they were.
        EstiloDeCampo estilo = texto.estilo();
        estilo.letra.tamanho = 16;
        texto.por_estilo(EstiloDeCampo::novo(std::move(estilo)));
    }
    campo_num(campo("Ouro"), "correio:ouro", 0, 0, 1e9).por_minimo({120, 0});
    // The limit of 4 written here is the same that the bag below enforces; change both together.
    auto& l = campo(frase("Anexos (%d/%s)", e.anexos.size(), 4));
    for (const int i : e.anexos) {
        // The corner of the slot is emptied, because the field beside it tells the amount for a
        // stack.
        slot_item(l, bolsa[i], 36).canto.clear();
        // An item without "qty" counts as one and gets no amount field. A stack starts with all
        // she has, 1 being the least.
        const double tem = JS::ou(bolsa[i]["qty"], 1.0);
        if (tem > 1) {
            auto& c = campo_num(l, frase("correio:%d", i), tem, 1, tem);
            c.por_minimo({48, 0}), c.encaixar(Encaixe::Preenche, Encaixe::Centro);
        }
        auto& x = cruz(l, [&janelas, &e, i] {
            // Erases by value: i is the place in the bag. From {12, 19}, the cross on the first
            // leaves {19}.
            std::erase(e.anexos, i);
            janelas.render("shop");
        });
        x.encaixar(Encaixe::Preenche, Encaixe::Centro), x.por_minimo({24, 24});
    }

    auto& lado = metades.criar<Coluna>(8);
    lado.por_minimo({372, 0});
    if (janelas.hud.toque) lado.crescer();
    rot(lado, "Sua mochila — toque para anexar", 13, TITULO, 800);
    grade_de_itens(lado, janelas,
                   {.quantos =
                        [&e, bolsa](int i) {
                            const bool vai = std::ranges::find(e.anexos, i) != e.anexos.end();
                            return vai ? JS::ou(bolsa[i]["qty"], 1.0) : 0.0;
                        },
                    .apertou =
                        [&janelas, &e](int i) {
                            // A tap toggles. std::erase tells how many it removed: if one was
                            // there, it is now gone and the rest is skipped; if none, the item is
                            // added while fewer than 4 are attached. With {12, 19}, a tap on 12
                            // leaves {19}, and another gives {19, 12}.
                            if (!std::erase(e.anexos, i) && e.anexos.size() < 4) e.anexos.push_back(i);
                            janelas.render("shop");
                        },
                    .tam = 43});

    auto& pe = *janelas.aberta("shop")->pe;
    rot(pe, "Selo", 13, APAGADO, 700);
    // Postage is 5 and 2 more for each thing attached: 9 for the two at the start, 13 at the
    // limit.
    dinheiro(pe, 5 + 2 * static_cast<double>(e.anexos.size()), 15);
    auto& b = botao(pe, "ENVIAR", {}, Tom::Principal);
    b.por_minimo({180, 0});
    if (janelas.hud.toque) b.crescer();
}

void aba_correio(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NoCorreio>();
    abas(*janelas.aberta("shop")->topo,
         {{"caixa", "Caixa de entrada (2)"}, {"escrever", "Escrever"}, {"enviadas", "Enviadas"}}, e.aba,
         [&janelas, &e](const std::string& id) {
             // The open letter is closed along with the change of tab, or coming back would lead
             // into it and not to the list.
             e.aba = id, e.aberta = -1;
             janelas.render("shop");
         });
    // Writing is asked first, then an open letter; the list is what remains.
    if (e.aba == "escrever") return escrever_carta(janelas, corpo, e);
    if (e.aberta >= 0) return ler(janelas, corpo, e);
    caixa(janelas, corpo, e);
}

}  // namespace

void esboco_correio(Hud& hud) {
    oficios_de_ariana();
    // The tab has to be known before the shop is opened on it by the same name.
    provar_aba({"correio", aba_correio});
    abrir_loja(*hud.janelas, "correio", "REG_AER_11", "funcao");
}
