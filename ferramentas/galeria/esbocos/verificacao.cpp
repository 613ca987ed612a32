// A retired judge wants to see a person. It interrupts, so it is short, friendly and says what is on hold.
#include <algorithm>
#include <cmath>
#include <random>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/antibot/antibot_ui.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/retrato.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Lays a verification over the whole game: a dark veil, and on it a framed card with a portrait, a
// countdown, the instruction and a task. The flag given to verificar chooses the task, either
// typing the code drawn by Codigo or pressing numbered stones in order. The countdown starts with
// part of its time already used and turns red near the end. The two entries at the bottom differ
// in that flag alone.
constexpr double LARGURA = 372, PRAZO_S = 60, POUCO_S = 15;

// What is left, red at the end.
void prazo(Hud& hud, No& em) {
    // Shown with 8 seconds gone: 52 remain, and the colour changes after 52 - 15 = 37 more, when
    // 15 are left.
    const double resta = PRAZO_S - 8;
    auto& t = contagem(em, JS::agora() + resta * 1000, duracao::relogio);
    Letra l = t.letra();
    l.tamanho = 19, l.cor = TITULO;
    t.por_letra(l);
    // The card may be gone by the time this runs, so the handler holds a Ref and tests it before
    // touching the label.
    hud.depois(resta - POUCO_S, [r = Ref<Rotulo>(t)] {
        if (r) r->por_cor(RUIM);
    });
}

// Letters that people read and programs stumble over; the same ones at every frame.
class Codigo : public Controle {
  public:
    Codigo() { por_minimo({320, 80}); }
    void desenhar(Pintor& p) override {
        constexpr Cor CORES[] = {"#ffd27a", "#8fd3ff", "#ff9ec2", "#b9f5cf", "#ffb070"};
        struct Estilo {
            const char* letra;
            double r, s, o;
        };
        constexpr Estilo LETRAS[] = {{"K", -0.6, 0.4, 0.2},
                                     {"7", 0.5, 0.8, -0.6},
                                     {"M", -0.2, 0.2, 0.5},
                                     {"P", 0.8, 0.6, -0.2},
                                     {"4", -0.7, 0.9, 0.4}};
        // Seeded afresh at each drawing, so the specks, colours and waves come out the same and
        // the picture doesn't flicker. The order of the draws matters: one more u() changes
        // whatever is drawn after it.
        std::mt19937 sorte(7);
        const auto u = [&sorte] { return std::uniform_real_distribution<>(0, 1)(sorte); };
        // Uses up one draw for the colour. u() stays below 1, so the index runs from 0 to 4, the
        // size of CORES.
        const auto matiz = [&](double alfa) {
            return misturar(CORES[static_cast<size_t>(u() * 5)], BRANCO, 0.1).com_alfa(alfa);
        };
        caixa_em_degraus(p, area(), 1, SLOT);
        borda_em_degraus(p, area(), 1, LINHA, 2);
        // dentro and k must stay named until the end of the method: the clip and the scale hold as
        // long as these objects live.
        const auto dentro = p.recortado(area().crescido(-2));
        // The coordinates below are written for a width of 320; a control 480 wide draws them at
        // 1.5.
        const auto k = p.com(Transforma::escalar(tamanho().x / 320));
        for (int i = 0; i < 90; ++i) {
            const double x = u() * 318, y = u() * 76;
            p.ret({x, y, 2, 2}, matiz(0.35));
        }
        for (size_t i = 0; i < std::size(LETRAS); ++i) {
            const Estilo& e = LETRAS[i];
            // Moves to the letter's centre, then turns and scales around it, since the box below
            // is centred on zero. The third letter lands at x = 34 + 120 + 3 = 157, y = 40 + 4 =
            // 44. g ends with the round, so the next letter starts from the plain scale again.
            const auto g =
                p.com(Transforma::mover({34 + 60.0 * static_cast<double>(i) + 6 * e.o, 40 + 8 * e.o}) *
                      Transforma::girar(0.45 * e.r) * Transforma::escalar(1 + 0.3 * e.s));
            escrever(p, e.letra, Ret(-20, -22, 40, 44),
                     {.fonte = Fontes::texto(900),
                      .tamanho = 32,
                      .cor = CORES[i],
                      .contorno = BORDA,
                      .contorno_largura = 2.5});
        }
        for (int n = 0; n < 3; ++n) {
            const double base = 15 + 46 * u();
            std::vector<Vec2> onda;
            // Runs on to 340, past the width of 320, so that the wave reaches the edge; the clip
            // cuts off the rest.
            for (double x = 0; x <= 340; x += 20)
                onda.push_back({x, base + 8 * std::sin(x / 30 + n) + 10 * (u() - 0.5)});
            p.linhas(onda, matiz(0.55), 1.5);
        }
    }
};

void codigo(Coluna& em) {
    em.criar<Codigo>();
    auto& l = em.criar<Linha>(8);
    auto& c = campo_win(l, "código");
    c.por_maximo(8), c.crescer();
    c.por_minimo({0, 44});
    // Changes a copy of the field's style and gives it back as a new one, so the size and font
    // apply to this field.
    EstiloDeCampo e = c.estilo();
    e.letra.tamanho = 24, e.letra.fonte = Fontes::texto(900), e.dica = LINHA;
    c.por_estilo(EstiloDeCampo::novo(std::move(e)));
    botao(l, "OK", {}, Tom::Principal).por_minimo({92, 0});
}

// Stones lie about on a table; each counts once.
class Pedra : public Botao {
  public:
    Pedra(int n, Vec2 onde, double torta) : Botao(fmt(n), EstiloDeBotao::novo({})) {
        por_lugar({onde, {50, 50}});
        // The pivot is the middle of the 50 by 50 stone, so the tilt doesn't shift it from its
        // place.
        pivo = {25, 25}, rotacao = torta;
        // Being inactive is the record that the stone was counted: it takes no second press, and
        // desenhar reads the same state for its colours.
        apertou.ligar([this] { por_ativo(false); });
    }
    void desenhar(Pintor& p) override {
        const Ret r = area();
        const bool foi = !ativo();
        const Cor face = foi ? Cor("#4c7a34") : Cor("#c79a5b");
        caixa_em_degraus(p, r.movido({0, 4}), 3, BORDA.com_alfa(0.5));
        caixa_em_degraus(p, r, 3, BORDA);
        // A counted stone doesn't brighten under the pointer.
        caixa_em_degraus(p, r.crescido(-2), 2, misturar(face, BRANCO, sobre() && !foi ? 0.35 : 0.2), face);
        p.ret({6, r.h - 7, r.w - 12, 3}, misturar(face, BORDA, 0.4));
        escrever(p, texto(), r.movido({0, -1}),
                 {.fonte = Fontes::texto(900), .tamanho = 26, .cor = foi ? BOM : Cor("#3a2418")});
    }
};

void numeros(Coluna& em) {
    auto& mesa = em.criar<Painel>(
        Fundo{.caixa = {.fundo = "#3a2a2a", .fundo_baixo = "#2a1d22", .borda = METAL_ESCURO, .largura = 2},
              .degrau = 1});
    mesa.por_minimo({340, 172});
    auto& m = mesa.criar<Controle>();
    struct Onde {
        int n;
        double x, y, torta;
    };
    // 7 and 9 lie among the stones though the order asked for stops at 4. The last number of an
    // entry is its tilt.
    for (const Onde& o : {Onde{3, 22, 96, -0.12},
                          {1, 96, 18, 0.08},
                          {7, 172, 92, 0.15},
                          {4, 250, 24, -0.1},
                          {2, 268, 104, 0.05},
                          {9, 18, 20, 0.13}}) {
        auto& p = m.criar<Pedra>(o.n, Vec2(o.x, o.y), o.torta);
        // Begins with the first stone already counted, so both looks can be seen side by side.
        if (o.n == 1) p.por_ativo(false);
    }
}

void verificar(Hud& hud, bool com_codigo) {
    auto& tudo = *hud.antibot;
    const Vec2 tela = palco().tamanho();
    // On touch the card grows to 94% of the screen's width, counting 36 beside its own 372: a
    // width of 800 gives 752 / 408, about 1.84. It never shrinks below 1 or grows past 2.2.
    const double k = em_toque() ? std::clamp(0.94 * tela.x / (LARGURA + 36), 1.0, 2.2) : 1;
    tudo.escala = {k, k};
    // The size is divided by the same factor, so that after scaling the layer covers the screen
    // exactly.
    tudo.por_lugar({{}, tela / k});
    // Created before the frame, so that it lies beneath it.
    auto& veu = tudo.criar<Painel>(Fundo{.caixa = {.fundo = BORDA.com_alfa(0.72)}});
    veu.cobrir();
    auto& moldura = tudo.criar<Painel>(moldura_hud(18));
    moldura.prender({0.5, 0.5});
    auto& c = moldura.criar<Coluna>(12);
    c.por_minimo({LARGURA, 0});
    auto& topo = c.criar<Linha>(14);
    topo.criar<Retrato>("CHR_JUVINA_v01", 72).encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& t = topo.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    auto& titulo = t.criar<Linha>(8);
    titulo
        .criar<Rotulo>("VERIFICAÇÃO",
                       Letra{.fonte = Fontes::arquivo("Cinzel.ttf", 800), .tamanho = 19, .cor = TITULO})
        .crescer();
    prazo(hud, titulo);
    rot(t,
        com_codigo ? "Digite o código da imagem para continuar coletando e caçando. Errou? Vem outro, sem "
                     "perder nada."
                   : "Toque nos números em ordem:\n1 → 2 → 3 → 4",
        com_codigo ? 13 : 15, TEXTO, com_codigo ? 600 : 800)
        .quebrar();
    com_codigo ? codigo(c) : numeros(c);
    auto& pe = c.criar<Linha>(10);
    auto& outro = estilo_btn(botao(pe, com_codigo ? "↻ outro código" : "↻ embaralhar de novo", {}), 12, 2, 8);
    outro.encaixar(Encaixe::Preenche, Encaixe::Centro);
    auto& pausa = rot(pe, "⏸ coleta, pesca e combate pausados até responder", 12, APAGADO, 600);
    pausa.quebrar(), pausa.crescer();
}

}  // namespace

void esboco_verificacao(Hud& hud) { verificar(hud, true); }
void esboco_verificacao_toque(Hud& hud) { verificar(hud, false); }
