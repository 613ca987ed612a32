/*
 * Moves three groups of touch controls by a share of the screen that is kept in the settings.
 * Pieces are registered with their home, and aplicar works out every place anew from home and
 * share, so nothing adds up over time. While the lock is open this control lies over the HUD and
 * takes the pointer; a drag writes new shares and calls aplicar, and locking saves them. Pieces
 * may sit in scaled parents, so na_raiz brings them all into the units of the HUD's root for
 * comparing.
 */
#include "cliente/jogo/hud/trava_toque.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"

using namespace kit;

namespace {

struct Grupo {
    const char *nome, *x, *y;  // the settings that keep its place
};
constexpr Grupo GRUPOS_POS[] = {
    {"joy", "hudJoyX", "hudJoyY"},
    {"acoes", "hudAcoesX", "hudAcoesY"},
    {"bolas", "hudBolasX", "hudBolasY"},
};

constexpr double CAD_TAM = 24;  // on the screen of a phone, whatever the size of the interface
constexpr double BEIRA = 2;

// A share that was never set counts as 0, which means at home. Limits of -1 and 1 allow one whole
// screen either way.
double fracao(const char* chave) { return std::clamp(JS::ou(config().s[chave], 0), -1.0, 1.0); }

class BotaoCadeado : public Botao {
  public:
    BotaoCadeado() : Botao("", EstiloDeBotao::novo({})) {}
    std::string leitura() const override { return aceso() ? "Travar os botões" : "Destravar os botões"; }
    void desenhar(Pintor& p) override {
        const double k = area().w / CAD_TAM;
        p.disco(area().meio(), area().w / 2, aceso() ? OURO : METAL_ESCURO);
        p.disco(area().meio(), area().w / 2 - 1.5 * k, SLOT);
        desenhar_cadeado(p, area().meio(), 0.7 * k, !aceso(), aceso() ? OURO : APAGADO);
    }
};

}  // namespace

TravaToque::TravaToque(Hud& hud) : hud_(hud) {
    dedo_livre = true;
    cobrir();
    cadeado_ = &criar<BotaoCadeado>();
    cadeado_->apertou.ligar([this] { hud_cadeado(!livre_); });
    volta_ = &criar<Botao>("↺", estilo_redondo(SLOT, OURO, 15), [this] { voltar(); });
    volta_->por_dica("Voltar o analógico e os botões para o lugar de antes");
    volta_->mostrar(false);
}

void TravaToque::peca(std::string_view grupo, Controle& c, Vec2 casa) {
    // Drops pieces whose control is gone and any earlier entry of this one, so that registering
    // again replaces its home. An unknown group name leaves the control unregistered.
    std::erase_if(pecas_, [&](const Peca& p) { return !p.controle || p.controle == &c; });
    for (size_t i = 0; i < std::size(GRUPOS_POS); ++i)
        if (grupo == GRUPOS_POS[i].nome) pecas_.push_back({i, c, casa});
}

void TravaToque::posicionar(Vec2 tela) {
    // Undoes the scale of the HUD and of the stage. With dpr 3, HUD scale 1.5 and stage scale 3, k
    // is 3 / 4.5 = 0.67 and the lock is 16 units wide, which makes 72 pixels, or 24 times dpr. The
    // lower bound of 0.01 keeps the division from meeting zero.
    const double k = dpr() / std::max(0.01, hud_.escala_hud() * palco().escala()), lado = CAD_TAM * k;
    cadeado_->por_lugar({tela.x - lado - 2 * k, tela.y - lado - 2 * k, lado, lado});
    volta_->por_lugar({tela.x - lado - 2 * k, tela.y - lado - 30 * k, lado, lado});
    volta_->por_estilo(estilo_redondo(SLOT, OURO, std::round(15 * k)));
}

// --- places ---

bool TravaToque::fora(const Peca& p) const {
    return !p.controle->mostrado() || (p.controle == hud_.joy && hud_.joy->flutua());
}

bool TravaToque::ocupa(const Ret& lugar) const {
    // A piece that is hidden or floating is tested at its home, because that is where it will turn
    // up again.
    return cadeado_->area().movido(cadeado_->posicao).cruza(lugar) ||
           std::ranges::any_of(pecas_, [&](const Peca& p) {
               return p.controle && na_raiz(p, fora(p) ? p.casa : p.controle->posicao).cruza(lugar);
           });
}

Ret TravaToque::na_raiz(const Peca& p, Vec2 canto) const {
    const Controle& c = *p.controle;
    Ret r(canto, c.tamanho());
    // Climbs from parent to parent, scaling first and then moving, since a parent's position is
    // not subject to its own scale. A piece at (10, 20), 40 wide, in a parent at (100, 50) with
    // scale 2 comes out at (120, 90), 80 wide.
    for (auto* em = dynamic_cast<const Controle*>(c.pai()); em && em != hud_.raiz;
         em = dynamic_cast<const Controle*>(em->pai()))
        r = Ret(r.x * em->escala.x, r.y * em->escala.y, r.w * em->escala.x, r.h * em->escala.y)
                .movido(em->posicao);
    return r;
}

// How large the HUD shows it.
double TravaToque::tamanho_de(const Peca& p) const {
    const double largura = p.controle->tamanho().x;
    // Callers divide by this, so a control without width yet counts as unscaled.
    return largura > 0 ? na_raiz(p).w / largura : 1;
}

void TravaToque::aplicar() {
    const Vec2 tela = hud_.tela();
    std::erase_if(pecas_, [](const Peca& p) { return !p.controle; });
    for (size_t g = 0; g < std::size(GRUPOS_POS); ++g) {
        // The shift is in HUD units and must be divided by the scale of each piece. A share of 0.1
        // on a screen 800 wide is 80; a piece shown at double size moves by 40 of its own units.
        const Vec2 desvio = Vec2(fracao(GRUPOS_POS[g].x), fracao(GRUPOS_POS[g].y)) * tela;
        std::optional<Ret> caixa;
        for (Peca& p : pecas_) {
            if (p.grupo != g || fora(p)) continue;
            p.controle->posicao = (p.casa + desvio / tamanho_de(p)).arredondado();
            const Ret r = na_raiz(p);
            caixa = caixa ? caixa->uniao(r) : r;
        }
        if (!caixa) continue;
        // Pushes the whole group back by one vector, so that its pieces keep their distances. A
        // box that begins at x = -10 moves 12 to the right, up to the border of 2. The stored
        // share stays as chosen and can take full effect on a larger screen.
        const Vec2 para_dentro(
            std::max(0.0, BEIRA - caixa->x) + std::min(0.0, tela.x - BEIRA - caixa->direita()),
            std::max(0.0, BEIRA - caixa->y) + std::min(0.0, tela.y - BEIRA - caixa->baixo()));
        for (Peca& p : pecas_)
            if (p.grupo == g && !fora(p)) p.controle->posicao += para_dentro / tamanho_de(p);
    }
}

void TravaToque::voltar() {
    // Removing the settings brings the shares back to 0, so aplicar puts the groups at home.
    for (const Grupo& g : GRUPOS_POS) config().s.tirar(g.x), config().s.tirar(g.y);
    config().salvar();
    aplicar();
    hud_.jogo.dizer("Analógico e botões voltaram para o lugar de antes.");
}

// --- open and closed ---

void TravaToque::hud_cadeado(bool livre) {
    livre_ = livre;
    arraste_.reset();
    // Open, it catches the pointer so that a drag does not press the buttons beneath; closed, it
    // lets everything through. Any drag under way is dropped before the switch.
    ponteiro = livre ? Ponteiro::Para : Ponteiro::Ignora;
    para_frente();
    cadeado_->acender(livre);
    cadeado_->por_dica(livre ? "Destravado: arraste o analógico, os botões e as bolinhas. Toque para travar."
                             : "Travado. Toque para destravar e mudar de lugar o analógico e os botões.");
    volta_->mostrar(livre);
    // Dragging changes the settings in memory only; they are saved here, once, on locking.
    if (!livre) config().salvar(), hud_.ajustar();  // the chat's handle keeps out of their way
    hud_.jogo.dizer(
        livre ? "Destravado: arraste o analógico, os botões de ataque e habilidades e as bolinhas para onde "
                "quiser. Toque no cadeado para travar."
              : "HUD travada nesta posição.");
}

// Takes the first group in table order with a visible piece under the finger, and notes its shares
// as they are now. A press beside all pieces starts nothing.
void TravaToque::comecar(Vec2 ponto) {
    for (size_t g = 0; g < std::size(GRUPOS_POS); ++g)
        for (const Peca& p : pecas_)
            if (p.grupo == g && p.controle && p.controle->mostrado() && na_raiz(p).contem(ponto)) {
                arraste_ = Arraste{g, ponto, {fracao(GRUPOS_POS[g].x), fracao(GRUPOS_POS[g].y)}};
                return;
            }
}

void TravaToque::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    if (!livre_ || e.consumido()) return;
    // The first finger comes as mouse.
    if (e.clicou() && !arraste_) comecar(e.local);
    if (e.soltou()) arraste_.reset();
    if (e.tipo == Evento::Tipo::Movimento && arraste_) {
        // Counts from the point of the press and the share held then, not from the last movement,
        // so rounding and limits do not pile up. On a width of 800, a finger that has gone 80 to
        // the right adds 0.1.
        const Vec2 f = arraste_->fracao + (e.local - arraste_->aperto) / tamanho();
        const auto guardar = [](const char* chave, double v) {
            config().s.por(chave, std::round(std::clamp(v, -1.0, 1.0) * 10000) / 10000);
        };
        guardar(GRUPOS_POS[arraste_->grupo].x, f.x);
        guardar(GRUPOS_POS[arraste_->grupo].y, f.y);
        aplicar();
    }
    // While open, whatever the lock and its neighbour left over ends here.
    e.consumir();
}

void TravaToque::desenhar(Pintor& p) {
    if (!livre_) return;
    p.ret(area(), BORDA.com_alfa(0.35));
    for (const Peca& peca : pecas_)
        if (peca.controle && peca.controle->mostrado())
            p.caixa(na_raiz(peca).crescido(4), {.borda = OURO, .largura = 2, .raio = 12});
}
