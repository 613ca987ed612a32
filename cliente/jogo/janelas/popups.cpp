/*
 * Opens small panels over the game, places each beside what was pressed and takes it away again.
 * `abrir` clears the panels of the same kind, makes a Cartao and hands back its scrolling column
 * for the caller to fill; `menu` is built on top of that. A Cartao measures its content first and
 * then chooses its own place from those sizes. All closing ends in `liberar`, and `abertos_` may
 * hold dead entries until `fechar` sweeps them, so its readers test for null.
 */
#include "cliente/jogo/janelas/popups.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/tela.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

constexpr double VAO_DO_PE = 8;
constexpr double DA_TELA = 8;  // between a panel and the edge of the screen

Fundo face() {
    Fundo f = moldura_hud({14, 14, 14, 12});
    f.caixa.fundo = FILL.com_alfa(1);
    return f;
}

}  // namespace

// Finds its place by itself, again whenever its content changes.
class Popups::Cartao : public Controle {
  public:
    // The foot is a sibling of the scroll area, not a child, which is why it stays in view. `x` is
    // still null here: `abrir` must set it before the first layout, as `arrumar_filhos` uses it
    // without asking.
    explicit Cartao(Feitio f) : feitio(std::move(f)), face_(face()) {
        ponteiro = Ponteiro::Para;
        rola_ = &criar<Rolagem>();
        rola_->barras_por_cima(true);
        corpo = &rola_->criar<Coluna>(8);
        pe = &criar<Coluna>(8);
    }

    const Feitio feitio;
    Coluna *corpo, *pe;
    Botao* x = nullptr;

    void desenhar(Pintor& p) override {
        // Drawing starts at the panel's own corner, so the veil goes back by `posicao` to cover
        // the whole parent.
        if (feitio.veu) p.ret({posicao * -1, pai_controle()->tamanho()}, BORDA.com_alfa(0.72));
        face_.desenhar(p, area());
        if (feitio.risco.a > 0) p.ret({6, 6, tamanho().x - 12, 3}, feitio.risco);
    }

  protected:
    double medir_largura() const override {
        // With 236 asked for, 300 needed and a parent 400 wide this gives 300; content of 500
        // would stop at 384, 8 free on each side.
        const double inteiro =
            std::max(corpo->largura_minima(), pe->largura_minima()) + face_.margem.largura();
        // Nothing in it is cut off, be it a long name or a row of buttons; and it never runs out of the screen.
        return std::min(std::max(feitio.largura, inteiro), pai_controle()->tamanho().x - 2 * DA_TELA);
    }
    double medir_altura(double largura) const override {
        // Text wraps, so the height can only be asked for with the inner width, without the
        // frame's margins.
        const double dentro = largura - face_.margem.largura(),
                     alta = corpo->altura_minima(dentro) + alto_do_pe(dentro) + face_.margem.altura();
        return std::min(alta, pai_controle()->tamanho().y - 2 * DA_TELA);
    }
    void arrumar_filhos() override {
        const Ret dentro = face_.margem.dentro(area());
        // The foot takes its share first and the scroll area gets the rest. A foot of 30 makes
        // `alto` 38: the list ends 38 above the lower edge, then come 8 of gap and the 30.
        const double alto = alto_do_pe(dentro.w);
        colocar(*rola_, {dentro.x, dentro.y, dentro.w, dentro.h - alto});
        colocar(*pe,
                {dentro.x, dentro.baixo() - alto + VAO_DO_PE, dentro.w, std::max(0.0, alto - VAO_DO_PE)});
        const Vec2 lado = x->minimo();
        colocar(*x, {tamanho().x - lado.x - 8, 8 + (feitio.risco.a > 0 ? 3.0 : 0), lado.x, lado.y});
        const Vec2 tela = pai_controle()->tamanho(), t = tamanho();
        // `ponto` is global and has to be brought into the parent's coordinates before it is
        // compared with windows and edges.
        Vec2 quer = pai_visual()->para_local(feitio.ponto) + (feitio.no_meio ? t / -2 : Vec2(12, -20));
        // What was pressed, and all that lies around it, stays in view where there is room beside the window.
        if (const Janela* j = static_cast<Popups*>(pai())->hud_.janelas->aberta(feitio.janela);
            j && !feitio.no_meio) {
            // The right side is tried first. A window at x 100, 302 wide, puts a panel of 236 at
            // 406, if the screen reaches at least 650. When neither side has room, x stays near
            // the point.
            const double direita = j->posicao.x + j->tamanho().x + 4, esquerda = j->posicao.x - t.x - 4;
            if (direita + t.x <= tela.x - DA_TELA)
                quer.x = direita;
            else if (esquerda >= DA_TELA)
                quer.x = esquerda;
        }
        // `std::clamp` demands an upper bound no lower than the lower one; the inner `max` keeps
        // that so on a tiny screen.
        const auto segurar = [](double v, double maior) {
            return std::clamp(v, DA_TELA, std::max(DA_TELA, maior));
        };
        posicao =
            Vec2(segurar(quer.x, tela.x - t.x - DA_TELA), segurar(quer.y, tela.y - t.y - DA_TELA)).piso();
    }

  private:
    double alto_do_pe(double largura) const {
        // An empty foot costs nothing, not even the gap.
        return pe->filhos().empty() ? 0 : pe->altura_minima(largura) + VAO_DO_PE;
    }
    Fundo face_;
    Rolagem* rola_;
};

Popups::Popups(Hud& hud) : hud_(hud) {
    nome = "Popups";
    hud.janelas->fechou.ligar(vida(), [this](const std::string& id) {
        for (const auto& p : abertos_)
            if (p && p->feitio.janela == id) p->liberar();
    });
}

// An empty `especie` closes every open panel, because `fechar` reads it as "all".
Coluna& Popups::abrir(Feitio f) {
    fechar(f.especie);
    if (hud_.avisos) hud_.avisos->abriu_janela();
    auto& p = criar<Cartao>(std::move(f));
    abertos_.push_back(p);
    p.x = &botao_x(p, [&p] { p.liberar(); });
    return *p.corpo;
}

// Call it right after `abrir`: it relies on the last entry being a live panel.
Coluna& Popups::pe() const { return *abertos_.back()->pe; }

void Popups::menu(Vec2 ponto, std::string titulo, std::string sub, std::vector<Item> itens, double largura) {
    auto& corpo = abrir({.especie = "menu", .ponto = ponto, .largura = std::max(210.0, largura)});
    auto& cabeca = corpo.criar<Margem>(Quatro(0, 0, 28, 4)).criar<Coluna>(0);
    rot(cabeca, std::move(titulo), 15, TITULO, 800).quebrar();
    if (!sub.empty()) rot(cabeca, std::move(sub), 12, APAGADO, 700).quebrar();
    auto& lista = corpo.criar<Coluna>(em_toque() ? 6 : 2);
    for (Item& item : itens) {
        if (!item.acao) {
            rot(lista.criar<Margem>(Quatro(8, 4)), std::move(item.texto), 13, APAGADO, 600);
            continue;
        }
        auto& b = kit::botao(lista, std::move(item.texto), [this, acao = std::move(item.acao)] {
            // Closing comes first, or an action that opens a menu of its own would see it closed
            // at once.
            fechar("menu");
            acao();
        });
        b.mudar_estilo([](EstiloDeBotao& e) {
            e.alinhar = Alinhar::Inicio;
            const Quatro margem(8, em_toque() ? 9 : 5);
            e.normal = {.margem = margem};
            e.sobre = Fundo{.caixa = {.fundo = ELEVADO}, .degrau = 1, .margem = margem};
            e.apertado = Fundo{.caixa = {.fundo = SLOT}, .degrau = 1, .margem = margem};
        });
    }
}

bool Popups::aberto(std::string_view especie) const {
    return std::ranges::any_of(abertos_, [&](const auto& p) { return p && p->feitio.especie == especie; });
}

Controle* Popups::da_frente() const {
    // The newest stands last, so the search runs backwards and passes over entries already gone.
    const auto ultimo = std::ranges::find_if(abertos_.rbegin(), abertos_.rend(), &Ref<Cartao>::get);
    return ultimo == abertos_.rend() ? nullptr : ultimo->get();
}

bool Popups::fechar(std::string_view especie) {
    bool havia = false;
    for (const auto& p : abertos_)
        if (p && (especie.empty() || p->feitio.especie == especie)) havia = true, p->liberar();
    // Swept only after the loop, since erasing inside it would upset the iteration.
    std::erase_if(abertos_, [](const auto& p) { return !p; });
    return havia;
}

void Popups::ao_evento_cru(Evento& e) {
    const bool apertou = (e.tipo == Evento::Tipo::Botao || e.tipo == Evento::Tipo::Toque) && e.baixo;
    if (!apertou) return;
    // Forgotten at each new press, so `fechou_agora` speaks of the current one alone. If one press
    // closes several kinds, the last of them is remembered.
    fechado_.clear();
    const Visual* sob = palco().sob(e.pos);
    // Walks over a copy, so that a change to `abertos_` while panels close can't disturb the loop.
    // With nothing under the pointer, all of them close.
    for (const auto& p : std::vector(abertos_))
        if (p && !(sob && sob->esta_em(*p))) fechado_ = p->feitio.especie, p->liberar();
}
