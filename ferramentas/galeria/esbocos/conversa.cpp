// Somebody speaks: the face, the words, and what can be answered. The panel stands above the action bar and
// takes the place of the hints.
#include <algorithm>

#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/desenhos.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Shows one quest giver's speech in a panel: portrait and name, the words a page at a time, a card
// with the quest and its reward, and three answers that all just close it. The constructor builds
// everything with an empty speech and fills in the first page at the end, once the label it writes
// to exists. After that a click on the continue button turns the page, while each frame measures
// the panel again and sets it above the bottom of the screen.
class Conversa : public Painel {
  public:
    Conversa(Hud& hud, const Valor& missao)
        : Painel(moldura_hud({16, 16, 16, 14})), hud_(hud), falas_(missao["falaInicio"]) {
        const Valor npc = quem_pede(missao);
        auto& linha = criar<Fluxo>(18, 12);  // the answers below, on a phone that stands
        linha.criar<Retrato>(npc["cid"].vista(), 120).encaixar(Encaixe::Preenche, Encaixe::Inicio);

        auto& meio = linha.criar<Coluna>(6);
        meio.por_minimo({320, 0}), meio.crescer();
        auto& nomes = meio.criar<Linha>(10);
        nomes.criar<Rotulo>(npc["nome"].texto(),
                            Letra{.fonte = Fontes::titulo_espacado(800, 1), .tamanho = 17, .cor = TITULO});
        rot(nomes, "Mata do Meio-Passo", 12, APAGADO).crescer();
        fala_ = &rot(meio, "", hud.toque ? 19 : 17, TEXTO, 600);
        fala_->quebrar(), fala_->alinhar(Alinhar::Inicio, Alinhar::Inicio);
        // Two lines keep their room: nothing jumps while one reads on.
        fala_->por_minimo({0, 2 * fala_->letra().altura()});
        // A speech of a single page gets no button, as there is nothing to turn to.
        if (falas_.tamanho() > 1) {
            auto& b = meio.criar<Botao>(
                "▸ toque para continuar",
                EstiloDeBotao::novo({.letra = {.fonte = Fontes::texto(700), .tamanho = 13, .cor = CIANO},
                                     .cor_sobre = TEXTO}),
                [this] { mostrar(i_ + 1); });
            b.encaixar(Encaixe::Inicio, Encaixe::Preenche);
            b.seta = Palco::Seta::Mao;
        }
        cartao(meio, missao);

        const Vec2 tela = hud.tela();
        const bool em_pe = tela.y > tela.x;
        // The answers stand in a row on an upright screen and in a column otherwise. The cast
        // gives both branches one type, which the conditional needs.
        auto& botoes = em_pe ? static_cast<Controle&>(linha.criar<Linha>(8)) : linha.criar<Coluna>(8);
        botoes.por_minimo({em_pe ? 400.0 : 160.0, 0});
        if (em_pe) botoes.crescer();
        const auto fechar = [this] { liberar(); };
        kit::botao(botoes, "ACEITAR", fechar, Tom::Principal).crescer();
        kit::botao(botoes, "OUTRA MISSÃO", fechar).crescer();
        kit::botao(botoes, "TCHAU", fechar).crescer();
        mostrar(0);
    }

    // Done each frame, since the screen, the scale of the unit panel and the height of the text
    // can all change while the panel is open.
    void ao_quadro(double) override {
        const double k = hud_.unit->escala.x;
        const Vec2 tela = hud_.tela();
        escala = {k, k};
        // The wish is 700 wide with a mouse, less when the 600 kept free leave no room, but not
        // under 560 while the screen allows it. A screen 1000 wide gives max(400, 560) = 560. On
        // touch, 412 gives 388. Dividing by k turns screen units into the panel's own.
        const double largura =
            std::max(std::min(hud_.toque ? 900.0 : 700.0, tela.x - (hud_.toque ? 24 : 600)),
                     std::min(560.0, tela.x - 24)) /
            k;
        const double meio = tela.x / 2 + (hud_.toque ? 0 : 54), pe = hud_.toque ? 96 : 108;
        // The height is asked for at this very width, because the text wraps, and is scaled back
        // to find the top edge. The foot therefore stays put and the panel grows upwards.
        por_lugar({std::round(meio - largura * k / 2), std::round(tela.y - altura_minima(largura) * k - pe),
                   largura, 0});
    }

  private:
    void mostrar(size_t qual) {
        // Past the last page it starts over: with three pages, 3 becomes 0. The max keeps the
        // remainder from dividing by zero when there is no speech.
        i_ = qual % std::max<size_t>(1, falas_.tamanho());
        fala_->por_texto(falas_[i_].texto());
    }

    // The quest in two lines: what it is and brings, and what is to be done.
    static void cartao(No& em, const Valor& q) {
        auto& c = cartao_v3(em);
        c.por_vao(4);
        auto& topo = c.criar<Linha>(10);
        rot(topo, q["nome"].texto(), 15, TITULO, 800);
        rot(topo, frase("Nv %s", q["nivel"]), 12, APAGADO).crescer();
        rot(topo, frase("%s XP", fmt(q["recompensa"]["xp"].real())), 13, CIANO, 800);
        dinheiro(topo, q["recompensa"]["bronze"].real());
        for (const auto& [id, n] : q["recompensa"]["itens"].itens())
            slot_item(topo, dic({{"id", id}, {"qty", n}}), 28);
        std::string fazer;
        // A progress with nothing done yet, so the objectives read as they do before the quest is
        // taken.
        const Andamento nada{q, {}};
        // Only the first stage is told, its objectives joined in one line with a dot before each.
        for (size_t i = 0; i < q["etapas"][0]["objetivos"].tamanho(); ++i)
            fazer += (i ? "   • " : "• ") + nada.texto(i);
        // Escaped, since the label would read markup in the text.
        texto_rico(c, esc(fazer), 13);
    }

    Hud& hud_;
    Valor falas_;
    size_t i_ = 0;
    Rotulo* fala_;
};

}  // namespace

void esboco_conversa(Hud& hud) { hud.raiz->criar<Conversa>(hud, achar_missao("s09")); }
