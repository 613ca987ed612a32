// The season: how far she has come, what waits to be fetched, and what brings her further.
#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/vitrine_de_diamantes.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

// Builds the battle pass window in four pages: progress, missions, rewards and the season's rules.
// Level and XP are fixed here, while names, prizes and missions come from the "passe" data. What
// the player picks lives in one NoPasse kept by the windows; handlers change it and render
// "shopping" again, and the page is then rebuilt from it. The progress page also fills the foot of
// the window, so that window must be open before the page is built.
constexpr double NIVEL = 14, XP = 640, CELA = 72, VAO = 6;
constexpr Cor GRATIS = "#2f7bb0", PREMIUM = "#8a4bb0", EXTRA = "#6cab48";

struct NoPasse {
    std::string pagina = "prog", missoes = "d";
    // nivel and trilha together name the cell picked on the track, 'g' for the free row and 'p'
    // for the premium one; the foot of the window shows that prize.
    int nivel = 14;
    char trilha = 'g';
    // The level the diamonds should reach; the slider keeps it between NIVEL + 1 and 60.
    int alvo = 20;
    bool resgatou = false;
};

// --- the banner: embers over a burning town ---

class Bandeira : public Controle {
  public:
    Bandeira() { por_minimo({300, 112}); }
    void ao_quadro(double dt) override { t_ += dt; }
    // The glow below has a radius of 260 and its centre 30 under the bottom edge, far larger than
    // the banner, so the drawing is bounded to the banner's own area.
    std::optional<Ret> recorte() const override { return area(); }
    void desenhar(Pintor& p) override {
        const Ret r = area();
        p.degrade(r, "#240b1c", "#8a2d2a");
        p.disco({r.w * 0.72, r.h + 30}, 260, Cor("#f79b3f").com_alfa(0.55), Cor("#f79b3f").com_alfa(0));
        for (int i = 0; i < 34; ++i) {
            // i % 5 gives five speeds, from 0.15 to 0.47 in steps of 0.08, so neighbouring embers
            // do not move in step; the quicker three kinds, above 0.3, are also larger and
            // brighter.
            const double v = 0.15 + 0.08 * (i % 5), sobe = std::fmod(29.0 * i + 64 * 8 - t_ * 30 * v, 66.0);
            const double x = std::fmod(53.0 * i + 6 * std::sin(0.2 * sobe), 320.0);
            const double lado = v > 0.3 ? 4 : 3;
            // Places are worked out on a field of 320 by 64 and stretched to the real size: at a
            // width of 640, x = 100 lands on 200. The floor keeps the little squares on whole
            // pixels.
            p.ret(Ret(std::floor(x / 320 * r.w), std::floor(sobe / 64 * r.h), lado, lado),
                  (v > 0.3 ? Cor("#ffcf6b") : Cor("#f79b3f")).com_alfa(0.85));
        }
        // Four units of the 320 wide field, so the 80 columns of the skyline fill the width
        // exactly.
        const double w = 4 * r.w / 320;
        for (int i = 0; i < 80; ++i) {
            // The two waves swing this between -3 and 23 units, which is why the drawing below
            // holds it to at least 4 pixels: the town never sinks out of sight.
            const double h = (10 + 8 * std::sin(0.09 * i * 4) + 5 * std::sin(0.31 * i * 4)) * r.h / 64;
            // Starts are rounded down and widths up, so no seam opens between columns. At a width
            // of 300, w is 3.75: column 1 starts at 3 and is 4 wide, and column 2 starts at 7.
            p.ret({std::floor(i * w), r.h - std::max(4.0, h), std::ceil(w), std::max(4.0, h)}, "#160a16");
        }
        // Darkens the left side, where the seal and the words stand, and fades out at four fifths
        // of the width.
        p.degrade_lado({0, 0, r.w * 0.8, r.h}, Cor("#160a16").com_alfa(0.75), Cor("#160a16").com_alfa(0));
        borda_em_degraus(p, r, 1, METAL, 2);
    }

  private:
    double t_ = 0;
};

// The level, as a seal.
class Selo : public Controle {
  public:
    Selo() { por_minimo({88, 88}); }
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        p.disco(m, 52, OURO.com_alfa(0.4), OURO.com_alfa(0));
        p.disco(m, 42, BORDA);
        p.disco(m, 40, METAL);
        p.disco(m, 36, BORDA);
        // The slice starts at the top, a quarter turn before zero, and covers 640 / 1000 of the
        // circle, about 230 degrees. Its inner radius of 35 leaves a ring, and the disc of 33
        // drawn next keeps clear of it.
        p.fatia(m, 39, -PI / 2, -PI / 2 + 2 * PI * XP / 1000, OURO, 35);
        p.disco(m, 33, ELEVADO, SLOT);
        escrever(p, "Nível", m - Vec2(0, 16), 12, APAGADO);
        escrever(p, fmt(NIVEL), m + Vec2(0, 6), 30, TITULO);
    }

  private:
    // This name hides the free function inside the class, so the call in the body needs the
    // leading :: to reach it.
    static void escrever(Pintor& p, const std::string& t, Vec2 onde, double tam, Cor cor) {
        ::escrever(p, t, Ret::ao_redor(onde, {80, 34}),
                   {.fonte = Fontes::texto(900), .tamanho = tam, .cor = cor});
    }
};

void bandeira(JanelasHud& janelas, Coluna& em) {
    const Valor temporada = dados().obter("passe")["temporada"];
    auto& b = em.criar<Bandeira>();
    // Replaces the minimum set in the constructor; touch screens get a taller banner.
    b.por_minimo({300, janelas.hud.toque ? 150.0 : 112.0});
    auto& tudo = b.criar<Linha>(16);
    tudo.cobrir({16, 10, 16, 10});
    tudo.criar<Selo>().encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& t = tudo.criar<Coluna>(2, Alinhar::Centro);
    t.crescer();
    auto& topo = t.criar<Fluxo>(8, 0);
    rot(topo, frase("TEMPORADA %s · %s", 1, temporada["nome"]), 12, TITULO, 800).crescer();
    rot(topo, frase("⏳ Termina em %d dias", 76), 13, TEXTO, 800);
    t.criar<Rotulo>("PASSE DE BATALHA", Letra{.fonte = Fontes::arquivo("Cinzel.ttf", 800),
                                              .tamanho = 23,
                                              .cor = BRANCO,
                                              .sombra = BORDA,
                                              .sombra_desvio = {2, 2}});
    espaco(t, 3);
    auto& barra = t.criar<BarraV3>(TonsDeBarra::XP);
    barra.por_minimo({0, 20});
    barra.definir(XP, 1000, frase("XP: %s / %s", fmt(XP), fmt(1000)));
}

// --- the track ---

enum class Premio : uint8_t { Resgatada, Pronta, SemPremium, Longe };
// The order of the tests decides: a premium prize at level 20 is Longe, not SemPremium, because
// the distance is asked first. On the free row levels 12, 13 and 14 are Pronta until resgatou is
// set, which makes the three that the button at the foot counts; levels up to 11 count as fetched
// from the start.
Premio estado_de(const NoPasse& e, int n, char trilha) {
    if (n > NIVEL) return Premio::Longe;
    if (trilha == 'p') return Premio::SemPremium;
    return n > 11 && !e.resgatou ? Premio::Pronta : Premio::Resgatada;
}

// One prize on the track. Its state and whether it is picked are fixed when it is built, so a
// change shows after a render has built new cells; only the clock for the pulse runs on inside it.
class Cela : public Botao {
  public:
    Cela(const Valor& premio, Cor trilha, Premio estado, bool escolhida)
        : Botao("", EstiloDeBotao::novo({})),
          premio_(premio),
          figura_(textura(premio["icone"].vista())),
          trilha_(trilha),
          estado_(estado),
          escolhida_(escolhida) {
        por_minimo({CELA, CELA});
        por_dica(premio["nome"].texto());
    }
    void ao_quadro(double dt) override { t_ += dt; }
    void desenhar(Pintor& p) override {
        const Ret r = area();
        const bool pronta = estado_ == Premio::Pronta, longe = estado_ == Premio::Longe;
        // Swings between 0.5 and 1 once in 1.3 seconds, and stays at 1 for the other states.
        const double pulso = pronta ? 0.75 + 0.25 * std::sin(2 * PI * t_ / 1.3) : 1;
        if (pronta) p.disco(r.meio(), CELA * 0.78, BOM.com_alfa(0.75 * pulso), BOM.com_alfa(0));
        // The tint object is kept in a name so that it lasts to the end of the method; a bare
        // temporary would be gone at the semicolon, before anything is drawn. Fetched prizes get
        // 0.5, distant ones 0.75.
        const auto guarda = p.tingido(BRANCO.com_alfa(estado_ == Premio::Resgatada ? 0.5 : longe ? 0.75 : 1));
        caixa_em_degraus(p, r, 1, BORDA);
        caixa_em_degraus(p, r.crescido(-1), 1, misturar(FILL, trilha_, pronta ? 0.55 : 0.34).com_alfa(1),
                         misturar(FILL, trilha_, 0.12).com_alfa(1));
        // Being picked wins over being ready for the colour, but the thicker rim of 3 still tells
        // a ready prize that is also picked.
        borda_em_degraus(p, r.crescido(-1), 1,
                         escolhida_ ? OURO
                         : pronta   ? BOM
                                    : misturar(FILL, trilha_, 0.6).com_alfa(1),
                         pronta ? 3 : 2);
        const Vec2 arte(48, 48);
        // The picture is drawn twice: first in black one pixel low as a shadow, then in its own
        // colours one pixel high.
        p.imagem(figura_, Ret::ao_redor(r.meio() + Vec2(0, 1), arte), {.cor = Cor(0, 0, 0, 0.4)});
        p.imagem(figura_, Ret::ao_redor(r.meio() - Vec2(0, 1), arte));
        // A prize without a rarity counts as "Comum". Ready cells go without this stripe.
        if (!pronta) p.ret({4, r.h - 6, r.w - 8, 3}, RAR(JS::ou(premio_["rar"], "Comum")));
        const Letra l{.fonte = Fontes::texto(900),
                      .tamanho = 13,
                      .cor = TEXTO,
                      .contorno = BORDA,
                      .contorno_largura = 1.5};
        // A single piece gets no number; "×" appears from above 1.
        if (const double n = premio_["qtd"].real(); n > 1)
            escrever(p, "×" + fmt(n), Ret(0, 0, r.w - 6, r.h - 7), l, Alinhar::Fim, Alinhar::Fim);
        if (estado_ == Premio::Resgatada)
            escrever(p, "✔", Ret(r.w - 22, 2, 20, 20), {.tamanho = 16, .cor = BOM});
        if (estado_ == Premio::SemPremium) escrever(p, "👑", Ret(r.w - 24, 2, 22, 20), {.tamanho = 13});
        if (longe) desenhar_cadeado(p, {r.w - 13, 14}, 0.7, true, APAGADO);
    }

  private:
    Valor premio_;
    Textura figura_;
    Cor trilha_;
    Premio estado_;
    bool escolhida_;
    double t_ = 0;
};

// The way from level to level, gold as far as she has come.
class Marco : public Controle {
  public:
    explicit Marco(int n) : n_(n) { por_minimo({CELA, 26}); }
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        const bool aqui = n_ == NIVEL, passou = n_ <= NIVEL;
        // The line reaches half a gap past both sides, so neighbouring pieces meet. With cells of
        // 72 and gaps of 6 it runs from -3 to 75, which is 78 long, the step from one column to
        // the next.
        const double de = -VAO / 2, ate = tamanho().x + VAO / 2;
        p.ret({de, m.y - 3, ate - de, 6}, BORDA);
        p.ret({de, m.y - 1.5, ate - de, 3}, passou && !aqui ? OURO : LINHA);
        // At the current level the line under it was drawn plain, and gold is laid over the left
        // half alone, from -3 to 36: the way here is done, the way onward is not.
        if (aqui) p.ret({de, m.y - 1.5, m.x - de, 3}, OURO);
        p.disco(m, aqui ? 13 : 11, BORDA);
        p.disco(m, aqui ? 12 : 9.5, aqui ? OURO : passou ? METAL : ELEVADO);
        escrever(p, fmt(n_), area(),
                 {.fonte = Fontes::texto(900),
                  .tamanho = aqui ? 14.0 : 12.0,
                  .cor = aqui     ? BORDA
                         : passou ? TEXTO
                                  : APAGADO});
    }

  private:
    int n_;
};

// Lays the row names beside a scrolling line of columns, one per level, each with its mark on top
// and the free and premium cells below. After the last level come the columns for extra gold.
void trilhas(JanelasHud& janelas, Coluna& em, NoPasse& e) {
    const Valor niveis = dados().obter("passe")["niveis"];
    auto& linha = em.criar<Linha>(8);
    auto& nomes = linha.criar<Coluna>(VAO);
    // As tall as a Marco, so the names start level with the first row of cells.
    nomes.criar<Espaco>(26);
    // The first element spells out std::pair and so settles the type; the second can then be bare
    // braces.
    for (const auto& [nome, cor] : {std::pair("GRÁTIS", misturar(GRATIS, BRANCO, 0.35)),
                                    {"👑\nPREMIUM", misturar(PREMIUM, BRANCO, 0.35)}}) {
        auto& r = rot(nomes, nome, 12, cor, 900);
        r.por_minimo({62, CELA}), r.alinhar(Alinhar::Centro);
    }
    auto& rola = linha.criar<Rolagem>(Rolagem::Sentido::Horizontal);
    rola.nome = "passe:trilha", rola.crescer();
    // The mark's 26 plus two cells with their gaps make 182; 4 more are added on touch screens and
    // 12 elsewhere, giving 186 or 194.
    rola.por_minimo({0, 26 + 2 * (CELA + VAO) + (janelas.hud.toque ? 4 : 12)});
    auto& colunas = rola.criar<Linha>(VAO);
    for (const Valor& n : niveis.elementos()) {
        const int qual = static_cast<int>(n["n"].inteiro());
        auto& c = colunas.criar<Coluna>(VAO);
        c.criar<Marco>(qual);
        // The letter is at once the key of the prize in the level's data and the value kept in
        // e.trilha, so both must stay the same two letters.
        for (const char trilha : {'g', 'p'})
            c.criar<Cela>(n[std::string(1, trilha)], trilha == 'g' ? GRATIS : PREMIUM,
                          estado_de(e, qual, trilha), qual == e.nivel && trilha == e.trilha)
                .apertou.ligar([&janelas, &e, qual, trilha] {
                    // qual and trilha are captured by value because they change with the loop; e
                    // is a reference and outlives this function, since the windows keep it.
                    e.nivel = qual, e.trilha = trilha;
                    janelas.render("shopping");
                });
    }
    auto& fim = colunas.criar<Coluna>(VAO);
    fim.por_minimo({190, 0});
    rot(fim, "EXTRA", 14, BOM, 900).por_minimo({0, 26});
    texto_rico(fim, "Depois do 60: só [b]ouro[/b], até o fim da temporada", 13, BOM);
    // Has no "rar", so it reads as "Comum", and borrows the picture of the first level's free
    // prize.
    const Valor ouro =
        dic({{"nome", "Ouro extra (cai sozinho)"}, {"qtd", 300}, {"icone", niveis[0]["g"]["icone"]}});
    for (int i = 1; i <= 8; ++i) {
        auto& c = colunas.criar<Coluna>(VAO);
        rot(c, frase("+%d", i), 14, BOM, 900).alinhar(Alinhar::Centro);
        // Two cells and the gap between them, 150 in all, so one extra prize spans both rows.
        c.criar<Cela>(ouro, EXTRA, Premio::Longe, false).por_minimo({CELA, 2 * CELA + VAO});
    }
    // Starts with the current level in view and some fetched ones before it: (14 - 5) * 78 = 702
    // skips nine columns, so level 10 stands at the left edge and 14 is the fifth.
    rola.comecar_em({(NIVEL - 5) * (CELA + VAO), 0});
}

// --- what brings her further ---

void missao(No& em, const Valor& m, double tem, double xp, bool larga) {
    const double quer = m["qtd"].real();
    const bool feita = tem >= quer;
    auto& linha = em.criar<Linha>(10);
    linha.opacidade = feita ? 0.6 : 1;
    linha.criar<Figura>(textura(m["icone"].vista()), Vec2(24, 24) * (larga ? 2 : 1))
        .encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& c = linha.criar<Coluna>(3, Alinhar::Centro);
    c.crescer();
    auto& topo = c.criar<Linha>(6);
    auto& n = rot(topo, m["nome"].texto() + (feita ? " ✔" : ""), larga ? 15 : 13, feita ? BOM : TEXTO, 800);
    n.quebrar(), n.crescer();
    rot(topo, frase("+%s XP", fmt(xp)), 12, OURO, 800).encaixar(Encaixe::Preenche, Encaixe::Inicio);
    auto& baixo = c.criar<Linha>(8);
    auto& d = rot(baixo, m["desc"].texto(), 12, APAGADO, 600);
    d.quebrar(), d.crescer();
    // The count is held at the goal, so 12 of 10 would read 10/10.
    rot(baixo, frase("%s/%s", fmt(std::min(tem, quer)), fmt(quer)), 12, feita ? BOM : CIANO, 800)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    barra_fina(c, tem / quer, feita ? BOM : CIANO).por_minimo({40, 5});
}

// A kind of mission: id is the filter's key, tabela the list in the data, xp what a single mission
// gives and quantas how many are shown.
struct Secao {
    const char *id, *nome, *tabela;
    double xp;
    size_t quantas;
};
constexpr Secao SECOES[] = {{"d", "Diárias", "diarias", 250, 3},
                            {"s", "Semanais", "semanais", 900, 5},
                            {"t", "Desafio da semana", "desafios", 2500, 1}};
// How far the missions shown have come, as parts of the goal: three places for the daily ones,
// then five for the weekly and one for the challenge, matching the quantas above.
constexpr double FEITO[] = {1, 0.65, 0.2, 0.41, 0.5, 0.12, 0.33, 0.74, 0.3};

void secao(No& em, const Secao& s, bool larga) {
    const Valor todas = dados().obter("passe")["missoes"][s.tabela];
    for (size_t i = 0; i < s.quantas; ++i) {
        // Steps by three to mix the choice: entries 0, 3, 6 and so on, wrapping round in a shorter
        // table. The remainder needs a table that is not empty.
        const Valor& m = todas[i * 3 % todas.tamanho()];
        // The offsets 0, 3 and 8 lead each kind to its own stretch of FEITO. The third weekly
        // mission has i = 2, so place 5 and 0.12; with a goal of 40 that is 4.8, rounded down to
        // 4.
        missao(em, m,
               std::floor(m["qtd"].real() * FEITO[(i + (s.id[0] == 's'   ? 3
                                                        : s.id[0] == 't' ? 8
                                                                         : 0)) %
                                                  9]),
               s.xp, larga);
    }
}

void objetivos(JanelasHud& janelas, Fluxo& em) {
    auto& lado = em.criar<Coluna>(0);
    lado.por_minimo({272, 0});
    // Points to wherever the sections go, so the loop below is the same for both layouts: straight
    // into the column on touch screens, inside a scrolling box elsewhere.
    No* lista = &lado;
    if (janelas.hud.toque) {
        lado.crescer();
        lista = &lado.criar<Coluna>(10);
    } else {
        auto& rola = lado.criar<Rolagem>();
        rola.nome = "passe:objetivos", rola.ate(312), rola.barras_por_cima(true);
        // The bar lies over the content, so 14 are left free beside the list to keep it off the
        // words.
        lista = &rola.criar<Margem>(Quatro(0, 0, 14, 0)).criar<Coluna>(10);
    }
    for (const Secao& s : SECOES) {
        auto& t = lista->criar<Linha>(8);
        h4(t, s.nome).crescer();
        rot(t, s.quantas > 1 ? frase("%s × %s XP", s.quantas, fmt(s.xp)) : frase("%s XP", fmt(s.xp)), 12,
            APAGADO, 700);
        secao(*lista, s, false);
    }
    h4(*lista, "👑 Extras do Premium");
    texto_rico(
        *lista,
        "Só quem tem o [b]Passe Premium[/b] recebe missões extras (mais XP para os níveis extras de ouro).",
        13, APAGADO);
}

// Prices the way from the next level to e.alvo. The price of level n is 10 + 2 * (n - 1), so 15
// costs 38 and 20 costs 48; with the target at 20 the sum is 38 + 40 + 42 + 44 + 46 + 48 = 258.
void avancar(JanelasHud& janelas, Coluna& em, NoPasse& e) {
    const auto custo = [](double n) { return 10 + 2 * (n - 1); };
    double total = 0;
    for (double n = NIVEL + 1; n <= e.alvo; ++n) total += custo(n);
    auto& c = cartao_v3(em);
    texto_rico(c,
               marcado("%s  sem fazer as missões · quanto mais alto o nível, mais caro",
                       negrito(colorido(TITULO, "⚡ Avançar com diamantes"))),
               13, APAGADO);
    auto& l = c.criar<Linha>(12);
    texto_rico(l, marcado("Até o nível %s", negrito(colorido(TITULO, esc(fmt(e.alvo))))), 14)
        .por_minimo({110, 0});
    // Begins one above the current level, so at least one level is always being bought and the sum
    // is never empty.
    auto& d = l.criar<Deslizador>(NIVEL + 1, 60, 1, e.alvo);
    d.crescer();
    // Hangs on letting go of the handle, because the render that follows builds the whole page
    // again.
    d.soltou.ligar([&janelas, &e](double v) {
        e.alvo = static_cast<int>(v);
        janelas.render("shopping");
    });
    texto_rico(
        c,
        marcado("%d %s: do %d ao %d · cada um custa de %s a %s 💎 · total %s (seu saldo %s)", e.alvo - NIVEL,
                e.alvo - NIVEL > 1 ? "níveis" : "nível", NIVEL + 1, e.alvo, custo(NIVEL + 1), custo(e.alvo),
                negrito(colorido(CIANO, esc(fmt(total) + " 💎"))), 340),
        13, APAGADO);
    auto& b = c.criar<Fluxo>(8);
    botao(b, frase("Avançar até o nível %d", e.alvo), {}, Tom::Segundo);
    botao(b, frase("Completar o passe todo (nível %s)", 60), {});
}

void progressao(JanelasHud& janelas, Coluna& corpo, NoPasse& e) {
    auto& metades = corpo.criar<Fluxo>(20, 16);
    auto& tudo = metades.criar<Coluna>(10);
    tudo.por_minimo({janelas.hud.toque ? 300.0 : 600.0, 0}), tudo.crescer();
    bandeira(janelas, tudo);
    trilhas(janelas, tudo, e);
    objetivos(janelas, metades);
    avancar(janelas, corpo, e);

    // Levels count from 1 and the list from 0. The track's letter is made into a string of one
    // character to serve as the key.
    const Valor premio = dados().obter("passe")["niveis"][e.nivel - 1][std::string(1, e.trilha)];
    auto& pe = *janelas.aberta("shopping")->pe;
    auto& qual = pe.criar<Linha>(10);
    qual.crescer();
    auto& s = slot_item(qual, {}, 40, {}, textura(premio["icone"].vista()));
    // This slot holds no item, just a picture, and must not look faded like a vacant one.
    s.apagado = false;
    auto& t = qual.criar<Coluna>(0, Alinhar::Centro);
    t.crescer();
    const std::string rar = JS::ou(premio["rar"], "Comum");
    rot(t,
        premio["nome"].texto() + (premio["qtd"].real() > 1 ? frase(" ×%s", fmt(premio["qtd"].real())) : ""),
        14, RAR_NOME(rar), 800);
    rot(t, frase("Nível %d · %s · %s", e.nivel, e.trilha == 'g' ? "Grátis" : "Premium", rar), 12, APAGADO,
        700);
    botao(pe, "👑 Comprar Passe Premium", {}, Tom::Segundo);
    auto& b = botao(
        pe, e.resgatou ? "Resgatar tudo" : "Resgatar tudo (3)",
        [&janelas, &e] {
            // The render after this makes estado_de turn the three ready cells into fetched ones,
            // and the button loses its number and goes inactive.
            e.resgatou = true;
            janelas.render("shopping");
        },
        Tom::Principal);
    b.por_ativo(!e.resgatou);
    if (janelas.hud.toque) b.crescer();
}

void missoes(JanelasHud& janelas, Coluna& corpo, NoPasse& e) {
    filtros(corpo, {{"d", "Diárias"}, {"s", "Semanais"}, {"t", "Desafio"}, {"p", "👑 Premium"}}, e.missoes,
            [&janelas, &e](const std::string& id) {
                e.missoes = id;
                janelas.render("shopping");
            });
    nota(corpo,
         e.missoes == "s" ? "As semanais abertas. Se não der tempo, continuam abertas até o fim da temporada."
         : e.missoes == "t"
             ? "Um desafio por semana: os que você ainda não fez continuam abertos."
             : "Hoje o servidor sorteou 3 diárias (1 de combate, 1 de coleta/produção, 1 livre). Novas às "
               "00:00 (horário de Brasília).");
    auto& grade = grade_auto(corpo, 420, 18);
    for (const Secao& s : SECOES)
        if (s.id == e.missoes) secao(grade, s, true);
    separador(corpo);
    texto_rico(corpo,
               marcado("⏱ Atividade normal: %s XP a cada 15 min de atividade de verdade (matar, coletar, "
                       "pescar, plantar, fabricar), no máximo %s XP por dia · hoje: [b]%s/%s[/b] blocos.",
                       20, 100, 3, 5),
               13, APAGADO);
}

// --- what there is to win, and the rules ---

void cartaz(No& em, const Valor& premio, const std::string& onde) {
    auto& f = ficha(em);
    // The card's usual row is hidden; the place, picture and name are stacked in its lower part,
    // in the order of the calls below.
    f.linha.mostrar(false);
    const std::string rar = JS::ou(premio["rar"], "Comum");
    const auto escrito = [&f](const std::string& txt, double tam, Cor cor, int peso) {
        auto& r = rot(f.baixo, txt, tam, cor, peso);
        r.quebrar(), r.alinhar(Alinhar::Centro);
    };
    escrito(onde, 12, APAGADO, 700);
    f.baixo.criar<Vitrine>(textura(premio["icone"].vista()), RAR(rar), 96);
    escrito(premio["nome"].texto(), 14, RAR_NOME(rar), 800);
}

void recompensas(Coluna& corpo) {
    const Valor niveis = dados().obter("passe")["niveis"];
    h4(corpo, "Recompensas em destaque");
    auto& grade = grade_auto(corpo, 150);
    // Every tenth level: index 9 is level 10, index 19 is level 20, and so on while the list
    // lasts, hence the n + 1 in the caption.
    for (size_t n = 9; n < niveis.tamanho(); n += 10)
        cartaz(grade, niveis[n]["p"], frase("Nível %d · Premium", n + 1));
    texto_rico(corpo,
               marcado("[b]Depois do nível %s (só ouro):[/b] o XP continua contando. A cada [b]%s XP[/b] "
                       "você ganha um [b]nível extra[/b] e recebe [b]%s de ouro[/b] na hora, sem resgatar, "
                       "até o fim da temporada.",
                       60, 800, 300),
               13, APAGADO);
}

void temporada(Coluna& corpo) {
    const Valor t = dados().obter("passe")["temporada"];
    texto_rico(cartao_v3(corpo),
               marcado("[b]%s[/b] — %s dias · %s níveis · %s XP por nível · %s recompensas (%s grátis + %s "
                       "Premium).\nFaltam %s. Quando acabar: sem novo XP, %s dias para resgatar o que já "
                       "conquistou; depois só consulta.",
                       t["nome"], t["dias"], t["niveis"], fmt(1000), 120, 60, 60, "76 dias e 5 h",
                       t["carenciaDias"]),
               14);
    texto_rico(cartao_v3(corpo),
               marcado("[b]Regras:[/b] o progresso é do seu personagem · ao comprar o Premium você resgata "
                       "[b]todos[/b] os prêmios Premium dos níveis que já passou · o XP é contado pelo "
                       "servidor (não duplica) · [b]Premium nunca dá poder[/b]: só visual, mais material e "
                       "missões extras · dá para avançar com diamantes (cada nível mais caro que o anterior) "
                       "· depois do nível %s, só ouro.",
                       60),
               14);
}

}  // namespace

void aba_passe(JanelasHud& janelas, Coluna& corpo) {
    // Kept by the windows and not by this call, so handlers may hold a reference to it after the
    // function has returned and the choices survive a render.
    auto& e = janelas.estado<NoPasse>();
    abas(*janelas.aberta("shopping")->topo,
         {{"prog", "Progressão"}, {"miss", "Missões"}, {"rec", "Recompensas"}, {"temp", "Temporada"}},
         e.pagina, [&janelas, &e](const std::string& id) {
             e.pagina = id;
             janelas.render("shopping");
         });
    if (e.pagina == "miss") return missoes(janelas, corpo, e);
    if (e.pagina == "rec") return recompensas(corpo);
    if (e.pagina == "temp") return temporada(corpo);
    // Any page other than the three above ends here, "prog" among them.
    progressao(janelas, corpo, e);
}
