// The farm at its scarecrow. One sees one's land as it lies, square by square, and changes it by touching it;
// who may help and who wants to buy are the other tabs. What is owed stands in the foot, and is the one
// golden button when it is due.
#include <algorithm>
#include <cmath>
#include <set>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/cifras.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"
#include "motor/palco/sprite.h"

using namespace kit;

namespace {

// Draws a farm window over fixed figures, with a planted field in the world beside it. Each entry
// point lays the field, presets the shared NaFazenda state, and only then hands win() over under
// "farm" and opens the window. win() builds header, tabs, the body of the chosen tab and the foot
// afresh from that state. Choosing a tab writes the state first and then renders again, which is
// how the new body appears. The land itself comes from a plan of letters that Terreno turns into
// one button per square.
constexpr double H = 3600e3, DIA = 24 * H;

struct NaFazenda {
    // Holds one of the tab ids listed in win(): "terreno", "gente" or "leilao". Another value
    // would show the auction, since win() tests for the first two by name and takes the auction
    // for the rest.
    std::string aba = "terreno";
    // Changes the foot alone: pe() offers the pay button only when this is true.
    bool vencida = false;
};

// --- the land ---

enum class Uso : uint8_t { Plantacao, Cercado, Travada };
// Indexed by the integer value of Uso, so the colours must stand in the order of the enum, and a
// new use needs a colour here too. legenda() relies on the same order.
constexpr Cor COR_DO_USO[] = {"#7fbf5a", "#c9a15a", "#5a6478"};

// planta serves two kinds of path: for crops it is a piece of a file name, for animals the name of
// a folder. It is a bare pointer that owns nothing, so it must point at text that outlives the
// button, as string literals do.
struct Quadra {
    Uso uso = Uso::Plantacao;
    int quantos = 0;  // plants, or animals
    const char* planta = "TRIGO";
};

// One square of the farm: furrows, a pen with its fence, or what is built there.
class BotaoDeQuadra : public Botao {
  public:
    BotaoDeQuadra(Quadra q, double lado, int cercas) : q_(q), cercas_(cercas) { por_minimo({lado, lado}); }

    // Paints from back to front: ground, furrows or fence, picture, number, and last the ring for
    // the pointer, so that nothing painted here covers it.
    void desenhar(Pintor& p) override {
        const Ret r = p.em_pixels(area());
        const Cor cor = COR_DO_USO[static_cast<int>(q_.uso)];
        p.ret(r, misturar(cor, BORDA, sobre() ? 0.05 : 0.22));
        // The clip has to stay alive in g while the rest is painted. In a square 30 high the
        // furrows start at 4, 12, 20 and 28, and the last, 3 thick, would reach 31 without it.
        const auto g = p.recortado(r);
        if (q_.uso == Uso::Plantacao) {
            for (double y = r.y + 4; y < r.baixo(); y += 8)
                p.ret({r.x, y, r.w, 3}, Cor("#7a4a26").com_alfa(0.75));
            if (q_.quantos > 0)
                figura(p, textura(frase("assets/farm/v3/PLA_%s_F4_v01.png", q_.planta)), {16, 20});
        } else if (q_.uso == Uso::Cercado) {
            const Cor pau = "#e0b070", sombra = "#6b3d1c";
            // The order is that of the bits in cercas_: side i is drawn when bit i is set.
            const Ret lados[] = {{r.x, r.y, r.w, 3},
                                 {r.direita() - 3, r.y, 3, r.h},
                                 {r.x, r.baixo() - 3, r.w, 3},
                                 {r.x, r.y, 3, r.h}};
            // The shift binds tighter than the &, so this reads (cercas_ >> i) & 1. With cercas_ =
            // 9 the sides 0 and 3 are drawn, above and left. The shadow is one larger and goes
            // first, leaving a dark rim around the wood.
            for (int i = 0; i < 4; ++i)
                if (cercas_ >> i & 1) p.ret(lados[i].crescido(1), sombra), p.ret(lados[i], pau);
            if (q_.quantos > 0) figura(p, textura(frase("assets/figuras/%s/icone.png", q_.planta)), {24, 24});
        } else {
            escrever(p, "⌂", r, {.fonte = Fontes::texto(800), .tamanho = 20, .cor = "#c3cbe0"});
        }
        // An empty square shows no number. The strip ends 3 short of the right edge, so the digits
        // keep clear of the fence, which is 3 thick.
        if (q_.quantos > 0)
            escrever(p, std::to_string(q_.quantos), Ret(r.x, r.baixo() - 14, r.w - 3, 14),
                     {.fonte = Fontes::texto(900),
                      .tamanho = 11,
                      .cor = BRANCO,
                      .contorno = BORDA,
                      .contorno_largura = 2.5},
                     Alinhar::Fim);
        if (sobre()) p.contorno(r, OURO, 2);
    }

  private:
    // Sits 3 left of and 2 above the centre, which leaves room for the number in the lower right
    // corner. On touch the picture grows by half, as the squares are larger there too.
    void figura(Pintor& p, const Textura& t, Vec2 tamanho) const {
        const double k = em_toque() ? 1.5 : 1;
        p.imagem(t, Ret::ao_redor(area().meio() - Vec2(3, 2), tamanho * k).arredondado());
    }
    Quadra q_;
    int cercas_;  // bits: above, right, below, left
};

// The whole of it, with its gate.
class Terreno : public Controle {
  public:
    // The number of rows serves as the width as well, so the plan must be square: a row shorter
    // than the number of rows would be read past its end. Eight rows at 30 make 8 × 30 + 2 × 10 =
    // 260 a side.
    Terreno(const std::vector<std::string>& plano, double lado)
        : g_(static_cast<int>(plano.size())), lado_(lado) {
        // Outside the plan everything counts as '.', so the neighbour checks below need no case
        // for the edge, and a pen at the border gets its outer fence. The row comes first in the
        // lookup: plano[y][x].
        const auto em = [&](int x, int y) {
            return x < 0 || y < 0 || x >= g_ || y >= g_ ? '.' : plano[y][x];
        };
        // Three letters are pens: 'c' stands empty, 'v' holds cows and 'g' hens. A letter without
        // a case of its own, such as '.', stays a plantation with nothing in it.
        const auto cercado = [](char c) { return c == 'c' || c == 'v' || c == 'g'; };
        por_minimo(Vec2(1, 1) * (g_ * lado + 2 * BEIRA));
        for (int y = 0; y < g_; ++y)
            for (int x = 0; x < g_; ++x) {
                const char c = em(x, y);
                Quadra q;
                if (c == '#') q.uso = Uso::Travada;
                if (cercado(c)) {
                    q.uso = Uso::Cercado;
                    // The comma keeps both assignments under the one if. The plan has two 'v' and
                    // two 'g', so 2 × 3 + 2 × 4 = 14 animals, the number written out in topo() and
                    // aba_terreno().
                    if (c != 'c') q.quantos = c == 'v' ? 3 : 4, q.planta = c == 'v' ? "vaca" : "galinha";
                }
                // Gives 9 to 16 plants, varied from square to square yet the same at each
                // rendering: x = 0, y = 4 gives 9 + 12 % 8 = 13. Over the plan in aba_terreno()
                // this adds up to 250, which the header and the remove button state as plain text,
                // so a change here must be carried there.
                if (c == 't' || c == 'm' || c == 'a')
                    q.quantos = 9 + (x * 5 + y * 3) % 8, q.planta = c == 't'   ? "TRIGO"
                                                                    : c == 'm' ? "MILHO"
                                                                               : "ABOBORA";
                // A side is fenced only where the neighbour is no pen, so adjoining pens merge
                // into one. The 'c' at x = 2, y = 0 has the edge above (1) and a locked square at
                // its left (8), which makes 9. Plantations get bits too, but desenhar() reads them
                // for pens alone.
                int cercas = 0;
                if (!cercado(em(x, y - 1))) cercas |= 1;
                if (!cercado(em(x + 1, y))) cercas |= 2;
                if (!cercado(em(x, y + 1))) cercas |= 4;
                if (!cercado(em(x - 1, y))) cercas |= 8;
                auto& b = criar<BotaoDeQuadra>(q, lado, cercas);
                b.por_lugar({BEIRA + x * lado, BEIRA + y * lado, lado, lado});
                // A locked square cannot be pressed, but it still gets a hint that tells why.
                b.por_ativo(q.uso != Uso::Travada);
                b.por_dica(q.uso == Uso::Travada ? "Tem Casa/poço: só plantação"
                           : q.uso == Uso::Cercado
                               ? frase("Cercado%s — tocar: virar plantação",
                                       q.quantos ? frase(" (%d animais)", q.quantos) : "")
                               : frase("Plantação%s — tocar: virar cercado",
                                       q.quantos ? frase(" (%d plantas)", q.quantos) : ""));
            }
    }
    void desenhar(Pintor& p) override {
        const Ret r = area();
        caixa_em_degraus(p, r, 2, BORDA);
        borda_em_degraus(p, r.crescido(-2), 1, "#8a5a30", BEIRA - 4);
        // Starts at 1 and stops before g_, so only the inner seams get a line, seven each way for
        // eight squares. The half pixel centres a line of width 1 on its seam.
        for (int i = 1; i < g_; ++i)
            for (const Ret& l : {Ret(BEIRA + i * lado_ - 0.5, BEIRA, 1, g_ * lado_),
                                 Ret(BEIRA, BEIRA + i * lado_ - 0.5, g_ * lado_, 1)})
                p.ret(l, BORDA.com_alfa(0.5));
        // Open below: here one comes in.
        const double x = r.w / 2;
        // The opening is 40 wide in the middle of the lower margin: at a width of 260 it runs from
        // 110 to 150. Its posts overlap both ends and rise 4 above the margin. It is drawn below
        // in any case, which agrees with "Embaixo" being the chosen gate side in aba_terreno().
        p.ret({x - 20, r.h - BEIRA, 40, BEIRA}, "#7fbf5a");
        for (const double px : {x - 22, x + 18}) p.ret({px, r.h - BEIRA - 4, 5, BEIRA + 4}, "#e0b070");
    }

  private:
    // Shared by the size, the places of the squares and the painting; all three must use the same
    // margin or the lines leave the squares.
    static constexpr double BEIRA = 10;
    int g_;
    double lado_;
};

void legenda(Coluna& c) {
    texto_rico(c, Rico("Cada quadra tem 4×4. Toque para trocar:"), 12, APAGADO);
    auto& f = c.criar<Fluxo>(12, 4);
    const auto uma = [&](Cor cor, const char* nome) {
        auto& l = f.criar<Linha>(6);
        auto& q = l.criar<Painel>(Fundo{.caixa = {.fundo = cor, .borda = BORDA, .largura = 1}});
        q.por_minimo({12, 12}), q.encaixar(Encaixe::Inicio, Encaixe::Centro);
        rot(l, nome, 12, TEXTO, 600);
    };
    // The positions follow the enum Uso, as the table of colours does.
    uma(COR_DO_USO[0], "plantação");
    uma(COR_DO_USO[1], "cercado para animais");
    uma(COR_DO_USO[2], "tem Casa/poço: só plantação");
}

// One of several, the current one golden.
void escolha(No& em, std::initializer_list<const char*> nomes, size_t atual) {
    // Each name is its own id, so names within one choice must differ. atual is used as an index
    // without a check and must be below the number of names. The callback does nothing, so a press
    // changes no state here.
    std::vector<Aba> l;
    for (const char* nome : nomes) l.push_back({nome, nome});
    filtros(em, l, l[atual].id, [](const std::string&) {});
}

void aba_terreno(Coluna& corpo) {
    auto& partes = corpo.criar<Fluxo>(20, 12);
    // Eight rows of eight letters, as Terreno requires. The lower four rows are the plantation: 32
    // squares of 4 × 4 make the 512 beds named in topo().
    partes
        .criar<Terreno>(std::vector<std::string>{"##cvcc##", "##ccgc##", "cccccccc", "cvcccccg", "ttttmmmm",
                                                 "ttttmm..", "aaaa....", "aa......"},
                        em_toque() ? 55 : 30)
        .encaixar(Encaixe::Inicio, Encaixe::Inicio);
    auto& lado = partes.criar<Coluna>(6);
    lado.por_minimo({300, 0}), lado.crescer();
    h4(lado, "Quadras da fazenda (8 × 8)");
    legenda(lado);
    espaco(lado, 2);
    h4(lado, "Cercado para animais");
    escolha(lado, {"Nenhum", "1/4", "Metade", "3/4", "Tudo"}, 2);
    // The figures hang together: 8 squares of 4 make 32 a side, 32 × 32 holds sixteen blocks of 8
    // × 8, and sixteen times 10 animals is the limit of 160.
    nota(lado,
         "Quanto da fazenda vira cercado (o resto fica plantação). Animais: 14 aqui · limite 160 (10 a cada "
         "8×8).");
    espaco(lado, 2);
    h4(lado, "Porteira (entrada da fazenda)");
    escolha(lado, {"Embaixo", "Em cima", "Esquerda", "Direita"}, 0);
    nota(
        lado,
        "Escolha o lado da entrada. Se tiver pedra ou árvore em volta, vire a porteira para o lado livre e o "
        "personagem não fica preso.");
    espaco(lado, 2);
    h4(lado, "Mudar de lugar");
    nota(lado,
         "Remover a fazenda devolve o pergaminho 32×32 para a sua mochila (os animais voltam como item; a "
         "plantação se perde).");
    // The second text is the one that asks for confirmation, and it names the loss. Its 250 is the
    // sum of the plants in the plan.
    estilo_btn(botao_certeza(lado, "Remover fazenda", "Confirmar: remover (250 plantas se perdem)", {}), 12,
               2, 7)
        .encaixar(Encaixe::Inicio, Encaixe::Inicio);
}

// --- people ---

void aba_gente(Coluna& corpo) {
    nota(corpo, "Só o dono e os autorizados plantam, regam, colhem e mexem nos animais.");
    // Two names, and the tab label in win() says "(2)" as plain text; both must change together.
    const std::pair<const char*, const char*> quem[] = {{"Brás", "warrior"}, {"Lia Remendo", "healer"}};
    auto& g = grade_auto(corpo, 280);
    for (const auto& [nome, classe] : quem) {
        auto& f = ficha(g);
        f.figura.criar<Figura>(textura("assets/ui/menu/ICO_MENU_SOCIAL_v02.png"), Vec2(24, 24));
        rot(f.texto, nome, 14, TEXTO, 800);
        estilo_btn(botao(f.valor, "Tirar", {}), 12, 1.5, 6);
    }
    auto& l = corpo.criar<Linha>(8);
    campo_win(l, "Nick do jogador").crescer();
    botao(l, "Autorizar", {});
}

// --- the auction ---

void aba_leilao(Coluna& corpo) {
    auto& c = cartao_v3(corpo);
    auto& l = c.criar<Fluxo>(16, 10);
    auto& lance = l.criar<Coluna>(0);
    lance.crescer();
    rot(lance, "Maior lance", 12, APAGADO);
    auto& v = lance.criar<Linha>(8);
    // The amount is written again in the label of the sell button below, so the two must be kept
    // equal.
    dinheiro(v, 96500, 22);
    rot(v, "de Tomé", 14, TEXTO, 700).encaixar(Encaixe::Inicio, Encaixe::Centro);
    texto_rico(lance, Rico("Lance mínimo 80.000 ouro · 4 lance(s) · lances acabam em 5h 12min."), 12,
               APAGADO);
    auto& b = l.criar<Linha>(8);
    b.encaixar(Encaixe::Fim, Encaixe::Centro);
    botao(b, "Cancelar leilão", {});
    botao(b, "Vender por 96.500 ouro", {}, Tom::Principal);
    nota(c, "Enquanto você não aceitar, a fazenda continua sua.");

    espaco(corpo, 4);
    h4(corpo, "Fazendas à venda");
    // An empty quem means that nobody has bid yet. It must not be null, since its first character
    // is read below. falta is in milliseconds, being built from H.
    struct Lote {
        const char *nome, *area, *dono, *quem;
        double valor, falta;
        bool meu;
    };
    for (const Lote& o : {Lote{"Chácara", "Fazendas da Cantiga", "Rosa Vento", "Ariana", 21000, 3 * H, true},
                          Lote{"Sítio", "Fazendas da Rede", "Nico", "", 2000, 22 * H, false}}) {
        auto& f = ficha(corpo);
        f.figura.criar<Figura>(textura("assets/farm/v3/PLACA_v01.png"), Vec2(48, 48));
        rot(f.texto, o.nome, 14, TEXTO, 800);
        rot(f.texto, frase("%s · vendedor %s", o.area, o.dono), 12, APAGADO, 600);
        rot(f.texto, frase("acaba em %s", duracao::curta(o.falta)), 12, APAGADO, 600);
        rot(f.valor, *o.quem ? "maior lance" : "lance mínimo", 12, APAGADO).alinhar(Alinhar::Fim);
        dinheiro(f.valor, o.valor, 15);
        auto& p = f.baixo.criar<Linha>(8);
        // The label is made even when it has no text, because it grows and so pushes the field and
        // the button to the right in both rows.
        rot(p, o.meu ? "✔ Seu lance é o maior." : "", 12, BOM, 800).crescer();
        // With a bid standing, the field proposes 5% more, rounded up: 21000 becomes 22050.
        // Without one it proposes the minimum itself, 2000. The key contains the name of the lot,
        // which keeps the two fields apart.
        campo_num(p, std::string("lance:") + o.nome, std::ceil(o.valor * (*o.quem ? 1.05 : 1)), 1, 1e12)
            .por_minimo({110, 0});
        botao(p, "Dar lance", {});
    }
}

// --- the window ---

void topo(Coluna& corpo) {
    auto& linha = corpo.criar<Linha>(14);
    const double k = em_toque() ? 1.5 : 1.25;
    const Textura& espantalho = textura("assets/farm/v3/ESPANTALHO_PALHA_v01.png");
    // Only the upper left 42 × 50 of the picture is shown. On touch that becomes 63 × 75,
    // otherwise 52.5 × 62.5.
    linha.criar<Figura>(espantalho.regiao({0, 0, 42, 50}), Vec2(42, 50) * k)
        .encaixar(Encaixe::Inicio, Encaixe::Centro);
    auto& c = linha.criar<Coluna>(2, Alinhar::Centro);
    c.crescer();
    auto& nome = c.criar<Fluxo>(10, 2);
    rot(nome, "Fazenda", 19, TITULO, 900);
    selo(nome, "Você é o dono", "#3f6a24");
    texto_rico(c, marcado("Fazendas da Roda · Dono: [b]%s[/b] · guilda %s", "Ariana", "Sete Pontes"), 13,
               APAGADO);
    auto& n = cifras(c.criar<Margem>(Quatro(0, 6, 0, 0)));
    cifra(n, "512", "canteiros já arados");
    cifra(n, "250", "plantados");
    cifra(n, "37", "prontos para colher", BOM);
    cifra(n, "14", "animais");
    cifra(n, "12/20", "regador", CIANO);
}

void pe(JanelasHud& janelas, const NaFazenda& e) {
    // The result is used without a check, so "farm" must be open whenever this runs.
    auto& p = *janelas.aberta("farm")->pe;
    carteira(p).crescer();
    // While nothing is due the foot carries only the purse and a muted line, and returns before
    // the pay button is made.
    if (!e.vencida) {
        auto& t = texto_rico(p,
                             marcado("Taxa semanal: [b]%s[/b] · próxima cobrança em %s.", "3.000 ouro",
                                     duracao::curta(4 * DIA + 6 * H)),
                             12, APAGADO);
        t.por_minimo({em_toque() ? 210.0 : 350.0, 0}), t.encaixar(Encaixe::Fim, Encaixe::Centro);
        return;
    }
    auto& t = texto_rico(p,
                         marcado("Taxa vencida (%s): %s para pagar ou a fazenda é perdida.", "3.000 ouro",
                                 duracao::curta(2 * DIA + 3 * H)),
                         12, "#ff8a7a");
    t.por_minimo({em_toque() ? 210.0 : 400.0, 0}), t.encaixar(Encaixe::Fim, Encaixe::Centro);
    botao(p, "Pagar", {}, Tom::Principal).por_minimo({110, 0});
}

void win(JanelasHud& janelas, Coluna& corpo) {
    // A reference, not a copy: the tab callback below keeps it and writes through it after win()
    // has returned, so the state must outlive the rendering.
    auto& e = janelas.estado<NaFazenda>();
    janelas.aberta("farm")->por_largura(740);
    topo(corpo);
    abas(corpo, {{"terreno", "Terreno"}, {"gente", "Quem pode mexer (2)"}, {"leilao", "Leilão"}}, e.aba,
         [&janelas, &e](const std::string& id) { e.aba = id, janelas.render("farm"); });
    e.aba == "terreno" ? aba_terreno(corpo) : e.aba == "gente" ? aba_gente(corpo) : aba_leilao(corpo);
    pe(janelas, e);
}

// What one sees beside the window: her wheat.
void roca(Hud& hud) {
    Mundo& m = *hud.jogo.mundo;
    // Rounds the player's place down to a whole square and goes 13 left and 8 up. From square
    // (40.6, 20.3) the corner is (27, 12), which puts the player near the middle of the 26 × 17
    // field.
    const Vec2 canto = ((hud.jogo.jogador->posicao / Mundo::T).piso() - Vec2(13, 8)) * Mundo::T;
    for (int y = 0; y < 17; ++y)
        for (int x = 0; x < 26; ++x) {
            auto& t = m.criar<Sprite>(textura("assets/farm/v3/SOLO_ARADO_v01.png"));
            t.ancora = {0, 0}, t.posicao = canto + Vec2(x, y) * Mundo::T, t.ordem = -50;
            // Columns 8 and 17 and rows 5 and 11 stay without plants, as paths between the beds.
            // The soil is laid before this line, so the paths are tilled ground too.
            if (x % 9 == 8 || y % 6 == 5) continue;
            // The paths divide the columns: 0 to 7 are wheat, 9 to 16 maize, 18 to 25 pumpkin.
            auto& s = m.objetos.criar<Sprite>(textura(x < 9    ? "assets/farm/v3/PLA_TRIGO_F4_v01.png"
                                                      : x < 18 ? "assets/farm/v3/PLA_MILHO_F4_v01.png"
                                                               : "assets/farm/v3/PLA_ABOBORA_F4_v01.png"));
            s.ancora = {0.5, 1}, s.posicao = t.posicao + Vec2(16, 30);
        }
}

}  // namespace

void esboco_fazenda(Hud& hud) {
    roca(hud);
    // Must be set before the window opens, so that the first rendering already has the overdue
    // foot.
    hud.janelas->estado<NaFazenda>().vencida = true;
    hud.janelas->provar("farm", win);
    hud.janelas->abrir("farm");
}

void esboco_fazenda_leilao(Hud& hud) {
    roca(hud);
    // Leaves vencida alone; with its default of false the foot shows the next charge and no pay
    // button.
    hud.janelas->estado<NaFazenda>().aba = "leilao";
    hud.janelas->provar("farm", win);
    hud.janelas->abrir("farm");
}
