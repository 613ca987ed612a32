/*
 * Shows a fight with a fish and turns clicks or buttons into pulls. It has two layouts: with keys
 * the panel itself takes the click, on touch two round buttons do, and whether puxar_ is set tells
 * the rest of the code which one is in use. Each frame moves the fight on and checks its time. The
 * outcome leaves through signals: venceu, escapou with the life that was left, or soltou when the
 * player lets go.
 */
#include "cliente/jogo/pesca/painel_da_luta.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/sorte.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/texto.h"

using namespace kit;

namespace {

constexpr double BRILHO_S = 0.2, FALA_S = 0.8, SOBE_PX = 26, BORDA_PX = 12;
constexpr Vec2 COM_TECLAS{460, 138}, COM_DEDOS{260, 100};
constexpr double COLUNA = 400, SOBRE_A_COLUNA = 12;  // as wide as that it is where there is room
constexpr Cor VERDE = "#5fae4b", VERMELHO = "#e2493f", CURSOR = "#ffd93b", ERROU = "#cfd6e6";

Valor no_toque() { return dados().obter("fishing")["minigame"]["celular"]; }
double ou(const char* chave, double padrao) { return JS::ou(no_toque()[chave], padrao); }
// How much further down than usual the touch panel sits: a "topo" of 20 gives 8 pixels, 12 or less
// gives none.
double desce() { return std::max(0.0, ou("topo", SOBRE_A_COLUNA) - SOBRE_A_COLUNA); }

void barra(Pintor& p, const Ret& onde, double parte, const TonsDeBarra& tons) {
    caixa_em_degraus(p, onde, 1, BORDA);
    const Ret dentro = onde.crescido(-2);
    p.ret(dentro, tons.vazio);
    // Parts outside 0 to 1 are cut off, and the filling is rounded to whole pixels; if that leaves
    // none, only the empty track shows.
    const double cheio = std::round(dentro.w * std::clamp(parte, 0.0, 1.0));
    if (cheio < 1) return;
    p.ret({dentro.x, dentro.y, cheio, dentro.h}, tons.corpo);
    p.ret({dentro.x, dentro.y, cheio, 2}, tons.luz);
}

}  // namespace

PainelDaLuta& PainelDaLuta::abrir(Hud& hud, const RegrasPesca::Peixe& peixe, const std::string& vara,
                                  double dano) {
    // The constructor makes the same test to choose its size and buttons. The two must agree, or a
    // panel hung in one corner would be laid out for the other.
    const bool toque = hud.toque && no_toque()["ativo"].logico(true);
    return toque ? hud.pendurar<PainelDaLuta>(Canto::Topo, 4, hud, peixe, vara, dano)
                 : hud.pendurar<PainelDaLuta>(Canto::Dicas, 3, hud, peixe, vara, dano);
}

PainelDaLuta::PainelDaLuta(Hud& hud, const RegrasPesca::Peixe& peixe, const std::string& vara, double dano)
    : hud_(hud), peixe_(peixe), vara_(vara), luta_(peixe, dano, sorte()) {
    nome = "LutaComPeixe";
    if (!hud.toque || !no_toque()["ativo"].logico(true)) {
        // Narrow screens keep 20 pixels free on either side.
        por_minimo({std::min(COM_TECLAS.x, hud.tela().x - 40), COM_TECLAS.y});
        ponteiro = Ponteiro::Para;
        return;
    }
    // As wide as its column, which fits between its neighbours.
    const double largo = ou("largura", COLUNA);
    // Up to 400 it asks only for a small minimum and takes what the column gives, which desenhar()
    // then limits; a greater width has to be asked for outright. The height includes the shift
    // downwards.
    por_minimo({largo > COLUNA ? largo : COM_DEDOS.x, COM_DEDOS.y + desce()});
    // The skill bar gives way because the pull button takes its place. What esconder() returns is
    // held in a member for as long as the panel lives.
    sem_barra_ = hud.acoes->esconder();
    por_botoes();
}

// The buttons hang on the root of the HUD, not on this panel, and their actions hold `this`: left
// behind, they would call into a panel that is gone. With keys there are none.
PainelDaLuta::~PainelDaLuta() {
    if (puxar_) puxar_->liberar();
    if (soltar_) soltar_->liberar();
}

// Under the thumb, where the attack is otherwise.
void PainelDaLuta::por_botoes() {
    const double raio = ou("botaoRaio", 58), menor = ou("soltarRaio", 30);
    const Vec2 tela = hud_.tela();
    // On one that lies, no thumb reaches the middle.
    const double x = tela.x > tela.y ? tela.x - 2 * (raio + 2 * menor) : tela.x * ou("botaoX", 0.5);
    const Vec2 meio(x, tela.y - ou("botaoBaixo", 92));
    const auto novo = [&](const char* texto, Cor anel, double r, Vec2 onde, std::function<void()> acao) {
        auto& b =
            hud_.raiz->criar<Botao>(texto, estilo_redondo(ELEVADO, anel, r > 40 ? 17 : 10), std::move(acao));
        b.ao_descer(true);
        b.por_lugar(Ret::ao_redor(onde, {2 * r, 2 * r}));
        return Ref<Botao>(b);
    };
    puxar_ = novo("PUXAR", OURO, raio, meio, [this] { tentar(); });
    soltar_ = novo("SOLTAR", CIANO, menor, meio + Vec2(raio + menor + 14, 0), [this] {
        // After a win or an escape, letting go no longer counts, so the fight is not reported
        // twice.
        if (!esperando_) soltou.emitir();
    });
}

// The sentence follows the grammatical gender of the fish's name. It asks puxar_ which way of
// pulling to explain, so it is right only once the constructor has run.
std::string PainelDaLuta::convite() const {
    const bool ela = texto::feminino(peixe_.especie["name"].vista());
    return frase("%s %s! Tire os %d de vida %s em %s s (%s; centro vermelho = dano ×%s).",
                 peixe_.especie["name"], ela ? "fisgada" : "fisgado", luta_.max, ela ? "dela" : "dele",
                 luta_.tempo, puxar_ ? "toque em PUXAR com o cursor no verde" : "{F ou toque|toque} no verde",
                 luta_.critico);
}

std::string PainelDaLuta::leitura() const {
    return frase("%s (%s)", peixe_.especie["name"], peixe_.especie["rarity"]);
}

// --- the game ---

void PainelDaLuta::tentar() {
    // After the end further pulls are ignored; otherwise each one would report the win again.
    if (esperando_) return;
    const double onde = luta_.cursor;
    const auto golpe = luta_.tentar();
    if (golpe.dano > 0) brilho_ = BRILHO_S;
    const std::string tirou = frase("-%d", golpe.dano);
    // The slack line has to be asked about first: its damage is 0 too, and it would pass for a
    // miss.
    if (golpe.cedo)
        falas_.push_back({"calma!", onde, FALA_S, ERROU});
    else if (golpe.dano <= 0)
        falas_.push_back({"errou", onde, FALA_S, ERROU});
    else if (golpe.critico)
        falas_.push_back({"CRÍTICO " + tirou, onde, FALA_S, CURSOR});
    else
        falas_.push_back({tirou, onde, FALA_S, BOM});
    if (!luta_.venceu()) return;
    // Set before the signal goes out, so a listener that comes back in here finds the fight
    // closed.
    esperando_ = true;
    venceu.emitir();
}

// Cursor, flash and words go on after the end, so the last hit can still fade out. Only the
// verdict stops: a fish already beaten cannot escape when the time runs out.
void PainelDaLuta::ao_quadro(double dt) {
    luta_.andar(dt);
    brilho_ -= dt;
    for (Fala& f : falas_) f.resta -= dt;
    std::erase_if(falas_, [](const Fala& f) { return f.resta <= 0; });
    if (esperando_ || !luta_.acabou_o_tempo()) return;
    esperando_ = true;
    escapou.emitir(luta_.hp);
}

void PainelDaLuta::ao_ponteiro(Evento& e) {
    // With buttons on the screen a tap on the panel is no pull, and it is left unconsumed.
    if (puxar_ || !e.clicou()) return;
    tentar();
    e.consumir();
}

// --- how it looks ---

// Where the tables want a point of it to cover whole pixels of the screen, it is drawn a little smaller or larger.
double PainelDaLuta::nitidez() const {
    const Valor r = dados().obter("game")["render"];
    if (!r[puxar_ ? "nitidoCelular" : "nitidoPC"].logico()) return 1;
    // Screen pixels for each point of the panel. Keys round down, touch rounds to the nearest but
    // no higher than the table allows, 2 by default.
    const double pixels = transforma_global().escala() * palco().escala(),
                 inteiros = puxar_ ? std::min(std::round(pixels), JS::ou(r["celularPontosPorPixel"], 2.0))
                                   : std::floor(pixels);
    // At 2.6 pixels a point and a goal of 2 it shrinks to 2 / 2.6 = 0.77; at 0.8 the goal is at
    // least 1, and it grows to 1.25.
    return std::max(1.0, inteiros) / pixels;
}

void PainelDaLuta::desenhar(Pintor& p) {
    const double k = nitidez();
    const auto guarda = p.com(Transforma::escalar(k));
    // Divided by the scale that is about to apply, so the panel still fills its own size: 460 /
    // 0.8 = 575 points, drawn at 0.8, are 460 again.
    Ret tudo({}, tamanho() / k);
    if (puxar_) {
        const double largo = std::min(tudo.w, ou("largura", COLUNA)), y = desce();
        // Centred in the column and pushed down by what the constructor added to the height.
        tudo = {(tudo.w - largo) / 2, y, largo, tudo.h - y};
    }
    moldura_hud().desenhar(p, tudo);
    const Ret dentro = tudo.crescido(-BORDA_PX);
    // The clock of the fight runs on past its limit, so the rest is held at zero.
    const double resta = std::max(0.0, luta_.tempo - luta_.passou);
    const Letra titulo{.fonte = Fontes::texto(800), .tamanho = 14, .cor = TITULO},
        menor{.fonte = Fontes::texto(700), .tamanho = 11, .cor = APAGADO},
        numero{.fonte = Fontes::texto(800), .tamanho = 11, .cor = TEXTO};
    escrever(p, leitura(), {dentro.x, dentro.y, dentro.w, 16}, titulo, Alinhar::Inicio);

    if (puxar_) {
        escrever(p, frase("%d s", std::ceil(resta)), {dentro.x, dentro.y, dentro.w, 16}, numero,
                 Alinhar::Fim);
        const Ret vida(dentro.x, dentro.y + 20, dentro.w, 15);
        barra(p, vida, luta_.hp / luta_.max, TonsDeBarra::VIDA);
        escrever(p, frase("%d / %d", luta_.hp, luta_.max), vida, numero);
        desenhar_pista(p, {dentro.x, dentro.y + 40, dentro.w, 22});
        barra(p, {dentro.x, dentro.baixo() - 8, dentro.w, 8}, resta / luta_.tempo, TonsDeBarra::MANA);
        // On touch the words start from 40 pixels under the panel; with keys they rise from its
        // upper edge.
        return desenhar_falas(p, {dentro.x, tudo.baixo() + 40, dentro.w, 0});
    }
    escrever(p, frase("Nv %s · %s (dano %s)", peixe_.nivel, vara_, fmt1(luta_.dano)),
             {dentro.x, dentro.y, dentro.w, 16}, menor, Alinhar::Fim);
    const Ret vida(dentro.x, dentro.y + 21, dentro.w, 16);
    barra(p, vida, luta_.hp / luta_.max, TonsDeBarra::VIDA);
    escrever(p, frase("Vida %d / %d", luta_.hp, luta_.max), vida, numero);
    const Ret pista(dentro.x, dentro.y + 45, dentro.w, 26);
    desenhar_pista(p, pista);
    const Ret tempo(dentro.x, dentro.y + 79, dentro.w, 12);
    barra(p, tempo, resta / luta_.tempo, TonsDeBarra::MANA);
    escrever(p, fmt1(resta) + " s", tempo, numero);
    escrever(p, sem_teclas("{F ou toque|Toque}: acerte o verde — o centro VERMELHO dá dano extra"),
             {dentro.x, dentro.baixo() - 14, dentro.w, 14}, menor);
    desenhar_falas(p, {dentro.x, tudo.y, dentro.w, 0});
}

void PainelDaLuta::desenhar_pista(Pintor& p, const Ret& onde) const {
    caixa_em_degraus(p, onde, 1, BORDA);
    const Ret d = onde.crescido(-2);
    p.ret(d, SLOT);
    // Fractions of the track become pixels: on 400, a green from 0.5 with width 0.24 starts at 200
    // and is 96 wide; a red of 0.072 is 28.8 wide and starts at 233.6.
    const double zona = d.x + luta_.zona * d.w, largura = luta_.largura * d.w, miolo = luta_.vermelho * d.w;
    // After a hit that did not end the fight, the flash lights the new green, since tentar() has
    // already moved it: it also shows where to aim next.
    p.ret({zona, d.y, largura, d.h}, brilho_ > 0 ? BRANCO : VERDE);
    p.ret({zona + (largura - miolo) / 2, d.y, miolo, d.h}, VERMELHO);
    const double x = d.x + luta_.cursor * d.w;
    p.ret({x - 3, onde.y - 3, 6, onde.h + 6}, BORDA);
    // The bright stroke goes over a wider dark one, so the cursor stands out on each colour; it is
    // grey while the line is slack.
    p.ret({x - 1.5, onde.y - 2, 3, onde.h + 4}, luta_.frouxa() ? APAGADO : CURSOR);
}

void PainelDaLuta::desenhar_falas(Pintor& p, const Ret& pista) const {
    for (const Fala& f : falas_) {
        // From 0 to 1 over the life of the word. Squared, it fades late: halfway it has risen 13
        // pixels and still has 0.75 of its strength.
        const double foi = 1 - f.resta / FALA_S;
        const Letra letra =
            Fontes::letra_do_mundo(16, f.cor.com_alfa(1 - foi * foi), BORDA.com_alfa(1 - foi * foi), 3, true);
        // With keys a word rises where the cursor stood at the pull; on touch it is centred.
        const double x = puxar_ ? pista.meio().x : pista.x + f.x * pista.w;
        escrever(p, f.texto, Ret::ao_redor({x, pista.y - 14 - SOBE_PX * foi}, {120, 20}), letra);
    }
}
