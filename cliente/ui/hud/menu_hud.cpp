/*
 * Makes one button for each window and leaves the opening to whoever listens to `abrir_janela`.
 * The constructor builds the buttons once; after that the caller picks `grade` for four columns or
 * `fila` for rows that fit a width, and both place the buttons and return the size they take.
 * Whether the menu is folded lives in the configuration, not here.
 */
#include "cliente/ui/hud/menu_hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/config_jogo.h"
#include "cliente/ui/fontes.h"
#include "cliente/ui/hud.h"
#include "cliente/ui/hud/desenhos.h"
#include "cliente/ui/janelas.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

// The order here is the order on screen. `fazer_botao` uses what `JanelasHud::tipo` returns
// straight away, so each first word must be a window known there.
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

constexpr double ICONE = 48, PASSO = 54, BORDA_DA_GRADE = 12;
constexpr int COLUNAS = 4;
constexpr double DEDO = 48, VAO = 6, SETA = 28;  // the row for fingers

// A picture without a box; a tile lights up behind it, and its key stands in the corner.
class BotaoDoMenu : public Botao {
  public:
    // The base is built before `hud_` and `janela_`, but the handler reads them only at a press.
    // Both are references, so what they name must outlive the button.
    BotaoDoMenu(Hud& hud, const JanelasHud::Tipo& janela, Textura icone)
        : Botao("", EstiloDeBotao::novo({}), [this] { hud_.abrir_janela.emitir(std::string(janela_.id)); }),
          hud_(hud),
          janela_(janela),
          icone_(std::move(icone)) {
        const std::string titulo(janela.titulo);
        por_dica(hud.toque ? titulo : frase("%s (%s)", titulo, janela.tecla));
    }

    void desenhar(Pintor& p) override {
        const bool aberta = hud_.janelas && hud_.janelas->aberta(janela_.id);
        if (sobre() || seguro() || aberta) caixa_em_degraus(p, area(), 1, seguro() ? SLOT : LINHA);
        if (aberta) p.ret({2, area().h - 2, area().w - 4, 2}, OURO);
        const Ret onde = Ret::ao_redor(area().meio(), Vec2(ICONE, ICONE) * (area().w < ICONE ? 0.5 : 1));
        p.imagem(icone_, onde.movido({0, 2}), {.cor = Cor(0, 0, 0, 0.35)});
        // Held, the picture drops 2 points and lands exactly on its shadow.
        p.imagem(icone_, onde.movido({0, seguro() ? 2.0 : 0}));
        if (hud_.toque) return;
        const Letra l{.fonte = Fontes::texto(900),
                      .tamanho = 11,
                      .cor = OURO,
                      .contorno = BORDA,
                      .contorno_largura = 2};
        escrever(p, janela_.tecla, Ret(0, 0, area().w - 1, area().h + 1), l, Alinhar::Fim, Alinhar::Fim);
    }
    std::string leitura() const override { return dica(); }

  private:
    Hud& hud_;
    const JanelasHud::Tipo& janela_;
    Textura icone_;
};

}  // namespace

std::span<const MenuHud::Entrada> MenuHud::entradas() { return ENTRADAS; }

MenuHud::MenuHud(Hud& hud) : hud_(hud) {
    fundo_ = &criar<Painel>(moldura_hud());
    fundo_->cobrir();
    for (const Entrada& e : ENTRADAS) botoes_.push_back(&fazer_botao(e));
    // With a mouse, or where the data says no, `seta_` stays empty and the other methods test for
    // that. A missing setting counts as yes.
    if (!hud.toque || !JS::nz(dados().obter("game")["ui"]["menuSeta"]["ativo"], true).logico(true)) return;
    seta_ = &criar<Botao>("", tema().botao, [this] {
        // Only the setting changes here; the arrow's sign and the buttons' visibility follow at
        // the next `fila`.
        config().mudar("menuRecolhido", !recolhido());
        hud_.ajustar();
    });
    estilo_btn(*seta_, 12, 0, 0);
}

Botao& MenuHud::fazer_botao(const Entrada& e) {
    Textura icone = textura(frase("assets/ui/menu/ICO_MENU_%s_v02.png", e.icone));
    // Only the vehicles have a second choice of picture: the one named in the game's data, or else
    // the fixed path.
    if (!icone && e.janela == std::string_view("veiculos"))
        icone = tex(JS::ou(dados().obter("game")["veiculosJanela"]["icone"],
                           "assets/items/ITM_VEICULO_CARROCA_LEVE_ICONE_v01.png"));
    auto& b = criar<BotaoDoMenu>(hud_, *JanelasHud::tipo(e.janela), std::move(icone));
    b.marcar("dq", std::string("menu:") + e.janela);
    return b;
}

// Without an arrow the stored setting is ignored, or the menu would be hidden with nothing to
// bring it back.
bool MenuHud::recolhido() const { return seta_ && JS::v(config().s["menuRecolhido"]); }

Vec2 MenuHud::grade() {
    for (size_t i = 0; i < botoes_.size(); ++i) {
        const double coluna = static_cast<double>(i % COLUNAS), linha = static_cast<double>(i / COLUNAS);
        botoes_[i]->por_lugar({BORDA_DA_GRADE + coluna * PASSO, BORDA_DA_GRADE + linha * PASSO, 52, 52});
    }
    const double linhas = std::ceil(static_cast<double>(botoes_.size()) / COLUNAS);
    // Tiles of 52 stand 54 apart and the last needs no gap, hence the -2. Eleven buttons make
    // three rows: 24 + 4 * 54 - 2 = 238 by 24 + 3 * 54 - 2 = 184.
    return {2 * BORDA_DA_GRADE + COLUNAS * PASSO - 2, 2 * BORDA_DA_GRADE + linhas * PASSO - 2};
}

Vec2 MenuHud::fila(double largura) {
    const bool fechado = recolhido();
    const double x0 = seta_ ? SETA + VAO : 0;
    // One gap is added because the last button has none after it: 400 wide with the arrow gives
    // (400 - 34 + 6) / 54 = 6.9, so 6 in a row. The minimum of 1 keeps a narrow width from
    // dividing by zero below.
    const auto cabem = static_cast<size_t>(std::max(1.0, std::floor((largura - x0 + VAO) / (DEDO + VAO))));
    const size_t por_linha = std::min(cabem, botoes_.size());
    fundo_->mostrar(false);
    for (size_t i = 0; i < botoes_.size(); ++i) {
        botoes_[i]->mostrar(!fechado);
        const double coluna = static_cast<double>(i % por_linha), linha = static_cast<double>(i / por_linha);
        botoes_[i]->por_lugar({x0 + coluna * (DEDO + VAO), linha * (DEDO + VAO), DEDO, DEDO});
    }
    if (seta_) {
        seta_->por_texto(fechado ? "◀" : "▶");
        seta_->por_dica(fechado ? "Mostrar o menu" : "Esconder o menu");
        seta_->por_lugar({0, 1, SETA, DEDO - 2});
    }
    if (fechado) return {SETA, DEDO};
    const double linhas = std::ceil(static_cast<double>(botoes_.size()) / static_cast<double>(por_linha));
    return {x0 + static_cast<double>(por_linha) * (DEDO + VAO) - VAO, linhas * (DEDO + VAO) - VAO};
}
