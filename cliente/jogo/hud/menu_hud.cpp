/*
 * Makes one button for each entry of `ENTRADAS` and lays them out in one of two ways: `grade`
 * gives a fixed grid of three rows, `fila` gives rows fitted to a width, led by an optional button
 * that folds the rest away. The buttons open nothing themselves; they emit `abrir_janela` with the
 * id of their window. Whether the menu is folded is kept in the configuration, so the fold button
 * changes it there, and the change shows once `fila` has run again.
 */
#include "cliente/jogo/hud/menu_hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/habilidades/talentos.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

// The order here is the order on the screen. Each id must be known to `JanelasHud::tipo`, because
// `fazer_botao` dereferences what it returns.
constexpr MenuHud::Entrada ENTRADAS[] = {
    {"character", "PERSONAGEM"},
    {"inventory", "INVENTARIO"},
    {"skills", "SKILLS"},
    {"professions", "PROFISSOES"},
    {"quests", "QUESTS"},
    {"bestiary", "BESTIARIO"},
    {"map", "MAPA"},
    {"social", "SOCIAL"},
    {"veiculos", "VEICULOS"},
    {"shopping", "SHOP"},
    {"settings", "CONFIG"},
};

// A button of the grid is 52 wide, so a step of 54 leaves 2 between neighbours.
constexpr double ICONE = 48, PASSO = 54, BORDA_DA_GRADE = 12;
constexpr size_t LINHAS = 3;
constexpr double DEDO = 64, VAO = 4;  // the row for fingers

// What waits for him behind that button: fragments to be spent, people who want to be his friends.
int esperam(const Hud& hud, std::string_view janela) {
    if (janela == "social" && hud.social) return static_cast<int>(hud.social->pedidos().tamanho());
    // Windows other than these two have nothing to count, and without a character there are no
    // talents to ask about.
    if (janela != "skills" || estado().character.vazio()) return 0;
    // If more is spent than earned, the answer is 0, not a negative count.
    return static_cast<int>(std::max(0.0, Talentos::ganhos() - Talentos::gastos()));
}

// Three lines, or a cross while the menu is open.
class Abre : public Botao {
  public:
    Abre(const Hud& hud, std::function<void()> f)
        : Botao("", EstiloDeBotao::novo({}), std::move(f)), hud_(hud) {}
    void desenhar(Pintor& p) override {
        // `fila` lights this button while the menu is unfolded, so `aceso` here means open.
        if (!aceso()) moldura_hud().desenhar(p, area());
        const Vec2 c = area().meio();
        const Cor cor = seguro() ? TEXTO : OURO;
        if (aceso())
            for (const double lado : {-1.0, 1.0})
                p.linha(c - Vec2(11, 11 * lado), c + Vec2(11, 11 * lado), cor, 5);
        else
            for (const double y : {-11.0, 0.0, 11.0}) p.ret({c.x - 14, c.y + y - 2.5, 28, 5}, cor);
        // One number stands for both: 2 fragments and 1 request show 3. With the menu open it is
        // left out, since the two buttons then carry their own.
        const int n = esperam(hud_, "skills") + esperam(hud_, "social");
        if (n > 0 && !aceso()) numero_no_canto(p, area(), n);
    }

  private:
    const Hud& hud_;
};

// A picture without a box; a tile lights up behind it, and its key stands in the corner.
class BotaoDoMenu : public Botao {
  public:
    BotaoDoMenu(Hud& hud, const JanelasHud::Tipo& janela, Textura icone)
        : Botao("", EstiloDeBotao::novo({}), [this] { hud_.abrir_janela.emitir(std::string(janela_.id)); }),
          hud_(hud),
          janela_(janela),
          icone_(std::move(icone)) {
        // Under fingers there is no key to name, so the corner stays empty and the tip is the
        // title alone.
        escrever_tecla(hud.toque ? "" : std::string(janela.tecla));
    }

    void ao_quadro(double) override {
        if (hud_.toque || !hud_.pad) return;
        // The gamepad's name for the key may change while playing, so it is asked for each frame,
        // but the tip is rebuilt just when the text differs.
        if (std::string t = hud_.pad->escrita(std::string(janela_.tecla)); t != tecla_)
            escrever_tecla(std::move(t));
    }

    void desenhar(Pintor& p) override {
        const bool aberta = hud_.janelas && hud_.janelas->aberta(janela_.id);
        if (sobre() || seguro() || aberta) caixa_em_degraus(p, area(), 1, seguro() ? SLOT : LINHA);
        if (aberta) p.ret({2, area().h - 2, area().w - 4, 2}, OURO);
        const Ret onde = Ret::ao_redor(area().meio(), Vec2(ICONE, ICONE) * (hud_.toque ? 1.15 : 1));
        p.imagem(icone_, onde.movido({0, 2}), {.cor = Cor(0, 0, 0, 0.35)});
        // While pressed, the picture drops by 2 and lies exactly on its own shadow.
        p.imagem(icone_, onde.movido({0, seguro() ? 2.0 : 0}));
        if (const int n = esperam(hud_, janela_.id); n > 0) numero_no_canto(p, area(), n);
        if (tecla_.empty()) return;
        const Letra l{.fonte = Fontes::de_tecla(),
                      .tamanho = 11,
                      .cor = OURO,
                      .contorno = BORDA,
                      .contorno_largura = 2};
        escrever(p, tecla_, Ret(0, 0, area().w - 1, area().h + 1), l, Alinhar::Fim, Alinhar::Fim);
    }
    // The button has no text of its own, so its tip is what there is to read out.
    std::string leitura() const override { return dica(); }

  private:
    // Corner text and tip change together here, so that both name the same key.
    void escrever_tecla(std::string tecla) {
        tecla_ = std::move(tecla);
        const std::string titulo(janela_.titulo);
        por_dica(tecla_.empty() ? titulo : frase("%s (%s)", titulo, tecla_));
    }

    Hud& hud_;
    // Held by reference: the description of the window must outlive the button.
    const JanelasHud::Tipo& janela_;
    Textura icone_;
    std::string tecla_;  // as he presses it: a key, or the gamepad's button
};

}  // namespace

std::span<const MenuHud::Entrada> MenuHud::entradas() { return ENTRADAS; }

MenuHud::MenuHud(Hud& hud) : hud_(hud) {
    fundo_ = &criar<Painel>(moldura_hud());
    fundo_->cobrir();
    for (const Entrada& e : ENTRADAS) botoes_.push_back(&fazer_botao(e));
    // Without this button `abre_` stays null, and `recolhido` then answers false whatever the
    // configuration says. A missing setting counts as switched on.
    if (!hud.toque || !JS::nz(dados().obter("game")["ui"]["menuSeta"]["ativo"], true).logico(true)) return;
    abre_ = &criar<Abre>(hud, [this] {
        config().mudar("menuRecolhido", !recolhido());
        hud_.ajustar();
    });
}

Botao& MenuHud::fazer_botao(const Entrada& e) {
    // A picture that cannot be had leaves the texture empty; for the vehicles alone another one is
    // then taken, from the game's data or the fixed path.
    Textura icone = textura(frase("assets/ui/menu/ICO_MENU_%s_v02.png", e.icone));
    if (!icone && e.janela == std::string_view("veiculos"))
        icone = tex(JS::ou(dados().obter("game")["veiculosJanela"]["icone"],
                           "assets/items/ITM_VEICULO_CARROCA_LEVE_ICONE_v01.png"));
    auto& b = criar<BotaoDoMenu>(hud_, *JanelasHud::tipo(e.janela), std::move(icone));
    b.marcar("dq", std::string("menu:") + e.janela);
    return b;
}

// At first there is only the button: the world is what a small screen is for.
bool MenuHud::recolhido() const { return abre_ && config().s["menuRecolhido"].logico(true); }

Vec2 MenuHud::grade() {
    // Rounded up: 11 buttons in 3 rows need 4 columns.
    const size_t colunas = (botoes_.size() + LINHAS - 1) / LINHAS;
    for (size_t i = 0; i < botoes_.size(); ++i) {
        const double coluna = static_cast<double>(i % colunas), linha = static_cast<double>(i / colunas);
        botoes_[i]->por_lugar({BORDA_DA_GRADE + coluna * PASSO, BORDA_DA_GRADE + linha * PASSO, 52, 52});
    }
    // The 2 taken off is the gap after the last button. Four columns and three rows give 238 by
    // 184: 12 + 3 * 54 + 52 + 12 across.
    return Vec2(static_cast<double>(colunas), LINHAS) * PASSO + Vec2(1, 1) * (2 * BORDA_DA_GRADE - 2);
}

Vec2 MenuHud::fila(double largura, bool da_direita) {
    constexpr double PASSO_DO_DEDO = DEDO + VAO, MARGEM = 8;
    const bool fechado = recolhido();
    std::vector<Botao*> pecas;
    if (abre_) pecas.push_back(abre_);
    if (!fechado) pecas.insert(pecas.end(), botoes_.begin(), botoes_.end());
    // The last piece in a row has no gap after it, hence `+ VAO`. A width of 360 holds 348 / 68,
    // so 5. At least 1 keeps the division below valid on a very narrow screen.
    const auto cabem =
        static_cast<size_t>(std::max(1.0, std::floor((largura - 2 * MARGEM + VAO) / PASSO_DO_DEDO)));
    // Twelve pieces at 5 a row need 3 rows, which are then evened out to 4 each. `pecas` is never
    // empty here: a folded menu still has the fold button.
    const size_t linhas = (pecas.size() + cabem - 1) / cabem,
                 por_linha = (pecas.size() + linhas - 1) / linhas;  // no row longer than it must be
    // Each row is read from the left all the same.
    for (size_t i = 0; da_direita && i < pecas.size(); i += por_linha)
        std::reverse(pecas.begin() + static_cast<std::ptrdiff_t>(i == 0 && abre_ ? 1 : i),
                     pecas.begin() + static_cast<std::ptrdiff_t>(std::min(i + por_linha, pecas.size())));
    const Vec2 tudo = Vec2(static_cast<double>(por_linha), static_cast<double>(linhas)) * PASSO_DO_DEDO +
                      Vec2(2 * MARGEM - VAO, 2 * MARGEM - VAO);
    fundo_->mostrar(!fechado);
    for (Botao* b : botoes_) b->mostrar(!fechado);
    for (size_t i = 0; i < pecas.size(); ++i) {
        const double x = MARGEM + static_cast<double>(i % por_linha) * PASSO_DO_DEDO;
        // From the right the places are mirrored, which would also turn the reading order round;
        // the reversal of each row above makes up for that. The fold button is left out of it and
        // so keeps the outer end.
        pecas[i]->por_lugar({da_direita ? tudo.x - x - DEDO : x,
                             MARGEM + static_cast<double>(i / por_linha) * PASSO_DO_DEDO, DEDO, DEDO});
    }
    if (abre_) {
        abre_->acender(!fechado);
        abre_->por_dica(fechado ? "Mostrar o menu" : "Esconder o menu");
        abre_->marcar("dq", fechado ? "menu" : "");
    }
    return tudo;
}
