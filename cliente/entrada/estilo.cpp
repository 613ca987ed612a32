/*
 * Builds the parts of the entry screens: labels, buttons, option rows, text fields, heroes and
 * backgrounds. The building functions create their part under the node they are given, and what
 * they return is meant for further adjusting. Button looks are copied from the theme or made here,
 * and `clicar` then joins sound and action. `heroi` takes its pictures and measures from `Ator`
 * and the place of the feet from CLASSES. The classes at the top paint with plain shapes and keep
 * only the few numbers they need.
 */
#include "cliente/entrada/estilo.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "cliente/atores/ator.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/entrada/quadro_vivo.h"
#include "cliente/som/som.h"
#include "comum/js.h"
#include "motor/palco/sprite.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr double INCLINADO = 0.22;
constexpr double DEDO = 44;  // a finger finds nothing smaller
constexpr Cor LETRAS_NO_OURO = "#3a1f08";
constexpr Cor VERDE = "#6cab48";

struct ClasseNaEntrada {
    std::string_view id, icone, papel;
    Vec2 pes;  // between the feet, in pixels of the sprite
};
// Serves the classes without a measure of their own, and in `heroi` also those that the table
// lacks.
constexpr Vec2 PES(31, 44);
// Looked up by `id`; `icone` goes into a file name and can differ from it, as with "mage" and
// ARCANISTA. An empty `papel` gives an empty role text.
constexpr ClasseNaEntrada CLASSES[] = {
    {"ini_mago", "MAGO", "Magia à distância", {30.9, 44}},
    {"ini_guerreiro", "GUERREIRO", "Combate corpo a corpo", {30.9, 44}},
    {"ini_curandeiro", "CURANDEIRO", "Cura e apoio", {28.9, 44}},
    {"ini_arqueiro", "ARQUEIRO", "Ataque à distância", {32.4, 44}},
    {"ini_ladino", "LADINO", "Velocidade e furtividade", PES},
    {"mage", "ARCANISTA", "", PES},
    {"bruxo", "BRUXO", "", PES},
    {"warrior", "CRUZADO", "", PES},
    {"berserker", "BERSERKER", "", PES},
    {"healer", "ALQUIMISTA", "", PES},
    {"druida", "DRUIDA", "", PES},
    {"arqueiro", "DOMADOR", "", PES},
    {"sobrevivente", "SOBREVIVENTE", "", PES},
    {"assassin", "ASSASSINO", "", PES},
    {"vibora", "VIBORA", "", PES},
};
// The pointer leads into the constant table and stays good. An unknown id gives null, which
// callers must test for.
const ClasseNaEntrada* classe_na_entrada(std::string_view id) {
    const auto c = std::ranges::find(CLASSES, id, &ClasseNaEntrada::id);
    return c == std::end(CLASSES) ? nullptr : c;
}

// The same look in other letters, with other room around them.
EstiloDeBotao::Ref com_letra(const EstiloDeBotao::Ref& de, Fonte::Ref fonte, double tam,
                             const Quatro& margem) {
    // Works on a copy, because the theme's style is shared with other buttons.
    EstiloDeBotao e = *de;
    e.letra.fonte = std::move(fonte);
    e.letra.tamanho = tam;
    e.normal.margem = margem;
    // These states are optional. Those that exist need the same margin, or the text would shift
    // when the pointer comes or presses.
    for (auto* f : {&e.sobre, &e.apertado, &e.aceso, &e.desligado})
        if (*f) (*f)->margem = margem;
    return EstiloDeBotao::novo(std::move(e));
}

// Rings of colour from the middle to the corners.
class Vinheta : public Controle {
  public:
    // The three strengths are opacities at the middle, at 0.55 of the way out and at the corners.
    Vinheta(double meio, double caminho, double cantos) : forca_{meio, caminho, cantos} { cobrir(); }
    void desenhar(Pintor& p) override {
        constexpr int PARTES = 48;
        constexpr std::array<double, 3> ONDE{0, 0.55, 1};
        const auto corte = p.recortado(area());
        // Half the size times the root of two gives an ellipse that runs exactly through the
        // corners. It reaches beyond the sides, which is why drawing is clipped to the area first.
        const Vec2 meio = tamanho() / 2, ate_o_canto = meio * std::numbers::sqrt2;
        std::vector<Vec2> pontos;
        std::vector<Cor> cores;
        const auto ponto = [&](int angulo, size_t anel) {
            pontos.push_back(meio + Vec2::do_angulo(angulo * 2 * PI / PARTES) * ate_o_canto * ONDE[anel]);
            cores.push_back(BORDA.com_alfa(forca_[anel]));
        };
        // Each slice of 7.5 degrees takes three triangles: one from the middle to the inner ring
        // and two for the band outside it. Neighbours share their points, so no gap opens.
        for (int i = 0; i < PARTES; ++i) {
            ponto(i, 0), ponto(i, 1), ponto(i + 1, 1);
            ponto(i, 1), ponto(i, 2), ponto(i + 1, 2);
            ponto(i, 1), ponto(i + 1, 2), ponto(i + 1, 1);
        }
        p.triangulos(pontos, cores);
    }

  private:
    std::array<double, 3> forca_;
};

// The spot of ground that a hero of the entry screens stands on.
class Sombra : public Visual {
  public:
    Sombra(Vec2 pes, double k) : k_(k) { posicao = pes; }
    void desenhar(Pintor& p) override {
        // The smaller ellipse lies on the larger, so the middle gets about 0.64 dark: 1 - 0.65 *
        // 0.55.
        p.elipse({0, -0.6 * k_}, Vec2(11, 2.6) * k_, BORDA.com_alfa(0.35));
        p.elipse({0, -0.6 * k_}, Vec2(8, 1.8) * k_, BORDA.com_alfa(0.45));
    }

  private:
    double k_;
};

// A flat round stone, of squares as large as those of who stands on it.
class Pedestal : public Visual {
  public:
    // `largura` is in the parent's units and is kept as half a width in squares: 240 at k = 4
    // gives 30.
    Pedestal(Vec2 pes, double k, double largura) : k_(k), meia_(largura / k / 2) { posicao = pes; }
    void desenhar(Pintor& p) override {
        // Painted from the bottom up, each disc over the last: first the dark outline, one square
        // wider, then the side, then the top with its rings. Another order would hide the upper
        // parts.
        for (int y = GROSSO; y >= 0; --y) disco(p, y, 1, BORDA);
        for (int y = GROSSO; y > 0; --y) disco(p, y, 0, y == GROSSO ? "#33363f" : "#50545a");
        disco(p, 0, 0, "#c0c4ba");
        disco(p, 0, -1, "#989d99");
        disco(p, 0, -3, "#72777a");
        disco(p, 0, -4, "#989d99");
    }

  private:
    static constexpr int GROSSO = 4;
    // Row by row, its middle `y` squares lower and its rim `mais` squares farther out.
    void disco(Pintor& p, int y, int mais, Cor cor) const {
        const double largo = meia_ + mais, alto = 5 + mais * 0.6;
        for (int i = -6; i < 6; ++i) {
            // The middle of the row as a share of the half height. With `mais` = 0 the rows -5 to
            // 4 are drawn; row -6 gives -1.1 and is skipped, as the root below would be of a
            // negative number. Row -5 gives -0.9, so a half width of 30 shrinks to 13 squares.
            const double d = (i + 0.5) / alto;
            if (std::abs(d) >= 1) continue;
            const double w = std::round(largo * std::sqrt(1 - d * d));
            p.ret({-w * k_, (i + y - 1) * k_, 2 * w * k_, k_}, cor);
        }
    }
    double k_, meia_;
};

class JanelaInteira : public Controle {
  public:
    void ao_entrar() override {
        // Bound to `vida()`, so the window's signal does not outlast this node. The call after it
        // sets the first size, as no resize has to come.
        palco().redimensionou.ligar(vida(), [this] { ajustar(); });
        ajustar();
    }

  private:
    void ajustar() {
        constexpr Vec2 DESENHO(1280, 720);
        // A window of 1920 by 1080 gives 1.5, and one of 1366 by 768 gives 1.07, cut down to 1.
        // Below the drawing's size the scale stays 1, and the content gets less room instead.
        const Vec2 janela = palco().tamanho(), cabe = janela / DESENHO;
        // In quarters: pictures made of squares stay even.
        const double k = std::max(1.0, std::floor(std::min(cabe.x, cabe.y) * 4) / 4);
        escala = {k, k};
        // Divided by the scale, so that the enlarged node covers the window exactly: 1920 / 1.5 =
        // 1280.
        por_lugar(Ret({}, janela / k));
    }
};

class Divisa : public Controle {
  public:
    Divisa() { por_minimo({0, 10}); }
    void desenhar(Pintor& p) override {
        // Rounded down to whole units, so the thin lines do not fall between pixels. At a width of
        // 400 they run from 50 to 188 and from 212 to 350, with the diamond in the gap.
        const Vec2 meio = (tamanho() / 2).piso();
        const double ponta = std::min(meio.x, 150.0), vao = 12;
        p.ret({meio.x - ponta, meio.y - 1, ponta - vao, 2}, METAL);
        p.ret({meio.x + vao, meio.y - 1, ponta - vao, 2}, METAL);
        p.poligono({meio + Vec2(-5, 0), meio + Vec2(0, -5), meio + Vec2(5, 0), meio + Vec2(0, 5)}, OURO);
    }
};

class Etapas : public Controle {
  public:
    explicit Etapas(int ativa) : ativa_(ativa) { por_minimo({470, ALTURA}); }
    void desenhar(Pintor& p) override {
        static constexpr std::pair<const char*, double> PASSOS[] = {
            {"1 - LADO", 150}, {"2 - CLASSE", 160}, {"3 - NOME", 150}};
        double x = 0;
        for (int i = 0; i < 3; ++i) {
            const auto& [texto, largura] = PASSOS[i];
            seta(p, x, largura, i > 0, i == ativa_);
            // Keeps the text off the notch and the tip: the second arrow starts at 146 and is 160
            // wide, so its text gets 132 from 160 on.
            const double entalhe = i > 0 ? PONTA : 0;
            escrever(p, texto, Ret(x + entalhe, 0, largura - entalhe - PONTA, ALTURA),
                     {.fonte = Estilo::nun(800), .tamanho = 18, .cor = i == ativa_ ? LETRAS_NO_OURO : TEXTO});
            // The next arrow begins 4 before this tip, but its notch is 14 deep, so a gap of 10
            // stays between them. The three end at 452, within the minimum width of 470.
            x += largura - 4;
        }
    }

  private:
    static constexpr double ALTURA = 36, PONTA = 14;
    static void seta(Pintor& p, double x, double w, bool entalhada, bool acesa) {
        const double meio = ALTURA / 2, direita = x + w;
        const Cor cheia = acesa ? "#dd9b2b" : "#142a52", borda = acesa ? METAL_ESCURO : Cor("#2f7bb0");
        std::vector<Vec2> contorno{
            {x, 0}, {direita - PONTA, 0}, {direita, meio}, {direita - PONTA, ALTURA}, {x, ALTURA}};
        // The notch has to be the last point: it lies between the lower left corner and the first
        // point, where the outline closes.
        if (entalhada) contorno.push_back({x + PONTA, meio});
        p.poligono(contorno, cheia);
        p.linhas(contorno, borda, 1.5, {.fechada = true});
    }
    int ativa_;
};

}  // namespace

// --- letters ---

Fonte::Ref Estilo::cin(int peso, int espaco, bool italico) {
    // Taken by file, so these letters do not change with the player's choice of type. Italics are
    // the same file, slanted.
    return Fontes::arquivo("Cinzel.ttf", peso, espaco, italico ? INCLINADO : 0);
}
Fonte::Ref Estilo::nun(int peso) { return Fontes::arquivo("Nunito.ttf", peso); }

Rotulo& Estilo::rot(No& em, std::string txt, double tam, Cor cor, Fonte::Ref fonte, Alinhar h, bool quebra,
                    bool sombra) {
    Letra letra{.fonte = std::move(fonte), .tamanho = tam, .cor = cor};
    if (sombra) letra.sombra = PRETO.com_alfa(0.75), letra.sombra_desvio = {0, 2};
    auto& l = em.criar<Rotulo>(std::move(txt), std::move(letra));
    l.alinhar(h);
    l.quebrar(quebra);
    return l;
}

Rotulo& Estilo::rotulo_campo(No& em, std::string txt) { return rot(em, std::move(txt), 12, OURO, nun(900)); }

std::string Estilo::limpa_desc(std::string t, size_t n) {
    // Longer patterns stand before the shorter ones that they contain. Were "{dano}" first,
    // "{dano} de dano" would become "dano de dano".
    static constexpr std::pair<std::string_view, std::string_view> SEM_NUMERO[] = {
        {"{total} de dano ao todo", "dano"},
        {"{dano} de dano", "dano"},
        {"{total} de dano", "dano"},
        {"{dano} de vida", "vida"},
        {"{dano}", "dano"},
        {"{cura} de vida", "vida"},
        {"{cura}", "vida"}};
    for (const auto& [de, para] : SEM_NUMERO)
        for (size_t i; (i = t.find(de)) != std::string::npos;) t.replace(i, de.size(), para);
    // Other placeholders become an ellipsis. One that is never closed ends the search and stays in
    // the text.
    for (size_t i = 0; (i = t.find('{', i)) != std::string::npos;) {
        const size_t fim = t.find('}', i);
        if (fim == std::string::npos) break;
        t.replace(i, fim - i + 1, "…");
    }
    // Counts characters, not bytes, so accented letters do not shorten the text.
    if (utf8::contar(t) <= n) return t;
    std::string curto(utf8::cortar(t, n));
    // A whole sentence is the better ending. `curto` is the beginning of `t`, so the same index
    // finds the mark in both; a semicolon is turned into a full stop.
    if (const size_t fim = curto.find_last_of(".;!?"); fim != std::string::npos) {
        curto.resize(fim);
        return curto + (t[fim] == ';' ? '.' : t[fim]);
    }
    curto = utf8::cortar(t, n - 1);
    if (const size_t espaco = curto.rfind(' '); espaco != std::string::npos && espaco > 0)
        curto.resize(espaco);
    return curto + "…";
}

// --- pictures ---

Textura Estilo::tex(std::string_view nome) {
    // A bare name is looked for in the folder of the entry screens; a path from "assets/" on is
    // taken as it is.
    return kit::tex(nome.starts_with("assets/") ? std::string(nome)
                                                : "assets/ui/entrada/" + std::string(nome));
}

Textura Estilo::icone_classe(std::string_view id) {
    const auto* c = classe_na_entrada(id);
    // An unknown class gives an empty texture, which `linha` takes as having no icon.
    return c ? tex("assets/ui/classes/ICO_CLASSE_" + std::string(c->icone) + "_v01.png") : Textura();
}

std::string Estilo::role_curto(std::string_view id) {
    const auto* c = classe_na_entrada(id);
    return c ? std::string(c->papel) : "";
}

Figura& Estilo::imagem(No& em, const Textura& t, const Ret& onde, bool cobrir) {
    auto& f = em.criar<Figura>(t.suave(), onde.tamanho(), cobrir ? Ajuste::Cobrir : Ajuste::Esticar);
    f.por_lugar(onde);
    return f;
}

void Estilo::pedestal(No& em, Vec2 pes, double k, double largura) { em.criar<Pedestal>(pes, k, largura); }

SpriteAnimado* Estilo::heroi(No& em, std::string_view classe, Vec2 pes, double k, double nivel) {
    const std::string cid = Ator::heroi_de(dic({{"classId", classe}, {"level", nivel}}));
    const Valor d = Ator::dados_de(cid);
    // Without data nothing is created, not even the shadow, so callers must be ready for null.
    if (d.nulo()) return nullptr;
    const double lado = JS::ou(d["frame"], 64.0);
    // Small frames are enlarged by whole steps to match those of 64: a side of 32 gives 2, while
    // 64 and 128 give 1. The data's own scale comes on top.
    const double zoom = std::max(1.0, std::round(64 / lado)) * JS::ou(d["scale"], 1.0);
    const auto* c = classe_na_entrada(classe);

    constexpr int GRANDE = 256;  // side of a frame on the enlarged sheets
    std::shared_ptr<const Quadros> quadros;
    double escala = zoom * k;
    // An enlarged sheet is preferred where there is one. It holds the idle pose facing down and
    // nothing else, so the returned sprite has no other animation to play then.
    if (const Textura folha = tex("assets/heroi_selecao/" + cid + ".png")) {
        const Valor& parado = d["anims"]["idle"];
        Quadros q;
        q["idle:down"] = {cortar_folha(folha, GRANDE, GRANDE, static_cast<int>(JS::ou(parado["frames"], 1))),
                          JS::ou(parado["fps"], 8.0)};
        quadros = std::make_shared<const Quadros>(std::move(q));
        // Undoes the enlargement: at k = 4 a frame of 64 gives 4 * 64 / 256 = 1, and the hero is
        // as tall as from the ordinary sheet.
        escala *= lado / GRANDE;
    } else {
        quadros = Ator::frames_de(cid);
    }
    // Created before the sprite, so that it lies under the feet.
    em.criar<Sombra>(pes, k);
    auto& s = em.criar<SpriteAnimado>(std::move(quadros));
    // A share of the frame instead of pixels, 44 / 64 = 0.6875 down, so it fits both sizes of
    // sheet.
    s.ancora = (c ? c->pes : PES) / lado;
    s.posicao = pes;
    s.escala = {escala, escala};
    s.tocar("idle:down");
    return &s;
}

// --- behind everything ---

Controle& Estilo::fundo(No& em) {
    // One node holds picture and vignette, so the caller can handle the whole background as one.
    // The vignette comes second and darkens the picture.
    auto& tudo = em.criar<Controle>();
    tudo.cobrir();
    tudo.criar<QuadroVivo>(QuadroVivo::Cena::PorDoSol);
    tudo.criar<Vinheta>(0.25, 0.45, 0.88);
    return tudo;
}

// Leaves the middle clear; `forca` = 1 gives 0.18 on the way and 0.78 at the corners.
Controle& Estilo::vinheta(No& em, double forca) { return em.criar<Vinheta>(0, 0.18 * forca, 0.78 * forca); }

// --- frames ---

Controle& Estilo::mesa(No& em) { return em.criar<JanelaInteira>(); }

Coluna& Estilo::cartao(No& em) {
    // A copy of the theme's frame, so the changes stay with this card. The column inside is
    // returned, not the panel: what the caller creates there is stacked within the margins.
    Fundo f = tema().moldura;
    f.caixa.fundo = FILL;
    f.margem = {22, 18, 22, 20};
    return em.criar<Painel>(std::move(f)).criar<Coluna>(10);
}

Controle& Estilo::divisa(No& em) { return em.criar<Divisa>(); }

void Estilo::ajustar(Controle& c, Vec2 desenho, Vec2 area, bool cobrir) {
    const Vec2 razao = area / desenho;
    // The larger ratio fills the area and lets the rest hang over; the smaller one shows the whole
    // drawing. For 1280 by 720 in 800 by 600 that is 0.83 or 0.625.
    const double k = cobrir ? std::max(razao.x, razao.y) : std::min(razao.x, razao.y);
    // In an area taller than 0.6 of its width the fitted drawing stands on the lower edge. In 800
    // by 600 it is 450 high, so the free 150 all goes above it.
    const bool no_chao = !cobrir && area.y > 0.6 * area.x;
    c.escala = {k, k};
    const Vec2 sobra = area - desenho * k;
    // The place keeps the drawing's own size, because the scale is applied on top. When covering,
    // the rest is negative and is cut evenly from both sides.
    c.por_lugar(Ret({sobra.x / 2, no_chao ? sobra.y : sobra.y / 2}, desenho));
}

// --- things to press ---

void Estilo::clicar(Botao& b, Acao ao_apertar) {
    b.apertou.ligar([] { som().efeito("ui_click"); });
    // Without an action the button still clicks.
    if (ao_apertar) b.apertou.ligar(std::move(ao_apertar));
}

Botao& Estilo::btn_ouro(No& em, std::string txt, Acao ao_apertar, double tam) {
    auto& b =
        em.criar<Botao>(std::move(txt), com_letra(tema().botao_ouro, cin(900, 1), tam, {18, 11, 18, 15}));
    clicar(b, std::move(ao_apertar));
    return b;
}

Botao& Estilo::btn_azul(No& em, std::string txt, std::string_view icone, Acao ao_apertar) {
    auto& b = em.criar<Botao>(std::move(txt), com_letra(tema().botao_azul, cin(800, 1), 14, {10, 6, 10, 10}));
    b.mudar_estilo([](EstiloDeBotao& e) { e.vao = 10; });
    if (!icone.empty()) b.por_icone(tex(icone), {20, 20});
    b.por_minimo({0, 46});
    clicar(b, std::move(ao_apertar));
    return b;
}

Botao& Estilo::btn_contorno(No& em, std::string txt, Acao ao_apertar) {
    auto& b = em.criar<Botao>(std::move(txt), com_letra(tema().botao, nun(800), 14, {16, 8, 16, 12}));
    b.por_minimo({0, DEDO});
    clicar(b, std::move(ao_apertar));
    return b;
}

Botao& Estilo::btn_link(No& em, std::string txt, Acao ao_apertar, double tam, Cor cor) {
    EstiloDeBotao e{.letra = {.fonte = nun(700), .tamanho = tam, .cor = cor}, .normal = {.margem = {4, 4}}};
    e.letra.sombra = PRETO.com_alfa(0.75);
    e.cor_sobre = BRANCO;
    auto& b = em.criar<Botao>(std::move(txt), EstiloDeBotao::novo(std::move(e)));
    // Links stay low under a mouse and grow only for fingers, unlike `btn_contorno`, which has
    // this height on every screen.
    if (em_toque()) b.por_minimo({0, DEDO});
    clicar(b, std::move(ao_apertar));
    return b;
}

namespace {

// Only the resting and the hover look are set. A chosen option keeps `cor_on` as its border in
// both, so the pointer over it does not hide the choice.
EstiloDeBotao::Ref estilo_da_opcao(bool ligada, Cor cor_on, const Quatro& margem) {
    const auto caixa = [&](Cor fundo, Cor borda) {
        return Fundo{.caixa = {.fundo = fundo, .borda = borda, .largura = 2}, .degrau = 2, .margem = margem};
    };
    EstiloDeBotao e;
    e.normal = ligada ? caixa(Cor("#3b2a12").com_alfa(0.94), cor_on) : caixa(SLOT.com_alfa(0.82), LINHA);
    e.sobre = caixa(Cor("#1d2f57").com_alfa(0.92), ligada ? cor_on : CLARO);
    return EstiloDeBotao::novo(std::move(e));
}

Figura& icone_da_opcao(No& em, const Textura& icone, double tam) {
    auto& f = em.criar<Figura>(icone, Vec2(tam, tam));
    f.encaixar(Encaixe::Centro, Encaixe::Centro);
    return f;
}

}  // namespace

Botao& Estilo::linha(No& em, const Opcao& o, Acao ao_apertar) {
    // The button has no text of its own; icon and labels are laid inside it as children, and the
    // whole row can be pressed.
    auto& b = em.criar<Botao>("", estilo_da_opcao(o.ligado, o.cor_on, {10, 6}));
    b.por_minimo({0, o.altura});
    clicar(b, std::move(ao_apertar));
    auto& dentro = b.criar<Linha>(10);
    if (o.icone) icone_da_opcao(dentro, o.icone, o.tam_ico);
    auto& textos = dentro.criar<Coluna>(0, Alinhar::Centro);
    // The texts take the width that the icon leaves, which gives the name a limit to be cut at.
    textos.crescer();
    rot(textos, o.nome, 16, o.ligado ? TITULO : TEXTO, nun(800)).cortar();
    if (o.sub.empty()) return b;
    auto& sub = rot(textos, o.sub, 12, APAGADO, nun(600), Alinhar::Inicio, true);
    sub.por_linhas(2), sub.por_minimo({80, 0});  // two stand side by side on a phone
    return b;
}

Botao& Estilo::habilidade(No& em, const Opcao& o, std::string tipo, std::string nivel, Acao ao_apertar) {
    auto& b = em.criar<Botao>("", estilo_da_opcao(o.ligado, o.cor_on, {8, 4}));
    b.por_minimo({0, o.altura});
    clicar(b, std::move(ao_apertar));
    auto& dentro = b.criar<Linha>(10);
    icone_da_opcao(dentro, o.icone, o.tam_ico);
    auto& textos = dentro.criar<Coluna>(0, Alinhar::Centro);
    textos.crescer();
    auto& cima = textos.criar<Linha>(8);
    auto& nome = rot(cima, o.nome, 14, o.ligado ? TITULO : TEXTO, nun(800));
    // Only the name gives way when room is short: it grows into the free width and is cut, while
    // type and level keep theirs at the right.
    nome.cortar();
    nome.crescer();
    rot(cima, std::move(tipo), 12, CIANO, nun(700));
    rot(cima, std::move(nivel), 12, OURO, nun(800));
    if (!o.sub.empty()) rot(textos, o.sub, 12, APAGADO, nun(600), Alinhar::Inicio, true).por_linhas(2);
    return b;
}

Botao& Estilo::quadro(No& em, Textura icone, std::string nome, bool ligado, Acao ao_apertar) {
    auto& b = em.criar<Botao>("", estilo_da_opcao(ligado, OURO, {2, 6}));
    clicar(b, std::move(ao_apertar));
    auto& c = b.criar<Coluna>(2, Alinhar::Centro);
    icone_da_opcao(c, icone, 34);
    rot(c, std::move(nome), 12, ligado ? TITULO : TEXTO, nun(800), Alinhar::Centro).cortar();
    return b;
}

// --- things to write in ---

CampoComIcone& Estilo::campo(No& em, std::string_view icone, bool segredo, int maximo, std::string dica) {
    return em.criar<CampoComIcone>(icone, segredo, maximo, std::move(dica));
}

CampoComIcone::CampoComIcone(std::string_view icone, bool segredo, int maximo, std::string dica)
    : Painel({}) {
    constexpr double ALTURA = 46;
    por_minimo({0, ALTURA});
    auto& linha = criar<Linha>(10);
    if (!icone.empty())
        linha.criar<Figura>(Estilo::tex(icone), Vec2(20, 20)).encaixar(Encaixe::Centro, Encaixe::Centro);

    const Letra letra{.fonte = Estilo::nun(600), .tamanho = 15, .cor = TEXTO};
    // The input has no border of its own. The panel around it carries the frame, so icon, text and
    // eye look like one field.
    edit = &linha.criar<Campo>(std::move(dica), EstiloDeCampo::novo({.letra = letra,
                                                                     .dica = APAGADO.com_alfa(0.8),
                                                                     .normal = {.margem = {0, 9}},
                                                                     .selecao = OURO.com_alfa(0.35)}));
    edit->por_maximo(maximo);
    edit->por_segredo(segredo);
    edit->crescer();
    // The frame belongs to the panel, so it has to be painted anew whenever the input gains or
    // loses focus.
    edit->focou.ligar(vida(), [this](bool) { moldar(); });
    ponteiro = Ponteiro::Passa;
    // A touch on the icon or the margin also starts writing.
    ao_tocar([this] { edit->focar(); });
    // The eye comes only with a secret field that has an icon.
    if (segredo && !icone.empty()) {
        olho = &linha.criar<Botao>("", EstiloDeBotao::novo({.normal = {.margem = 4}}));
        olho->por_icone(Estilo::tex("ic_olho.svg"), {20, 20}, Cor(1, 1, 1, 0.55));
        if (em_toque()) olho->por_minimo({DEDO, 0});
        Estilo::clicar(*olho, [this] {
            // Flipped first, then read for the picture: pale while the text is hidden, full once
            // it shows.
            edit->por_segredo(!edit->segredo());
            olho->por_icone(Estilo::tex("ic_olho.svg"), {20, 20}, Cor(1, 1, 1, edit->segredo() ? 0.55 : 1));
        });
    }
    // Has to come after `edit` is set, because `moldar` may read it.
    moldar();
}

void CampoComIcone::certo(bool sim) {
    // Stays until the next call, whatever is typed or focused meanwhile.
    certo_ = sim;
    moldar();
}

void CampoComIcone::moldar() {
    // Focus is asked for only within the scene; before that the field counts as not focused.
    const bool focado = na_cena() && edit->focado();
    // Green goes before gold: a field marked as right does not show its focus in the border.
    const Cor borda = certo_ ? VERDE : focado ? OURO : LINHA;
    por_fundo({.caixa = {.fundo = SLOT.com_alfa(0.9), .borda = borda, .largura = 2},
               .degrau = 2,
               .margem = {14, 2}});
}

// `ativa` counts from 0, so 1 lights "2 - CLASSE"; a number outside 0 to 2 lights none.
Controle& Estilo::etapas(No& em, int ativa) { return em.criar<Etapas>(ativa); }
