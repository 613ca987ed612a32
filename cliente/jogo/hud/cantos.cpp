#include "cliente/jogo/hud/cantos.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/hud/barra_xp.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janela.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/controles/arranjos.h"

namespace {

constexpr double BEIRA = 12, VAO = 8, SOBRE_O_XP = 4;
constexpr double PAINEL_NO_TELEFONE = 1.25;  // its small letters must still be read there
constexpr double NO_TOPO = 560, MENOR_TOPO = 400;
constexpr double SOBRE_O_HEROI = 0.4;  // of a standing phone's height: his name begins there
constexpr double GRUPO = 176;
constexpr double AO_LADO_DO_MEIO = 54;  // the action bar: the chat is wider than the menu
constexpr double MENU_FECHADO = 100;    // no wider, on a phone: one button
// So much of its size the action bar keeps beside the chat. On a narrower screen the chat stands on it.
constexpr double MENOR_BARRA = 0.7;
constexpr double AO_LADO_DA_SAIDA = 110;
constexpr double SOB_O_RASTREADOR = 42;  // the dungeon clock stands there
constexpr double ARCO_DO_DEDO = 264;     // from the lower edge, on a phone that lies
constexpr double REGIAO_ALTA = 345;      // the region panel, with a quest; long names make it higher
constexpr double DA_BEIRA_AO_JOY = 40;
constexpr double DO_JOY_AO_PE = 36;
constexpr double POLEGARES = 350;      // from the lower edge of a phone that stands
constexpr double BARRA_DO_DEDO = 356;  // from the right edge
constexpr double BOLAS_DO_DEDO = 400;  // so far do its small buttons reach
constexpr double MENOR_BOLAS = 0.6;    // of their size: smaller ones are missed

// What stands at the lower edge stands on the bar of experience.
double do_pe() { return BarraXp::altura() + SOBRE_O_XP; }

}  // namespace

Cantos::Cantos(Hud& hud) : hud_(hud) {
    nome = "Cantos";
    cobrir();
    for (Controle*& c : colunas_) c = &criar<Coluna>(VAO);
}

void Cantos::por(Controle& painel, Canto onde, int ordem) {
    Controle& c = coluna(onde);
    if (painel.pai() != &c) painel.mudar_de_pai(c);
    painel.para_frente();
    const auto todos = c.filhos().first(c.filhos().size() - 1);
    const auto depois = std::ranges::find_if(todos, [&](const auto& f) {
        const auto dele = f->marca("canto").inteiro();
        return onde == Canto::Dicas ? dele < ordem : dele > ordem;
    });
    painel.ir_para(static_cast<int>(depois - todos.begin()));
    painel.marcar("canto", ordem);
}

// --- what stands still ---

void Cantos::posicionar() {
    tela_ = hud_.tela();
    paineis();
    if (hud_.toque) no_toque();
    hud_.chat->posicionar(tela_);
    hud_.chat->marcar("sobre a barra", false);
    if (!hud_.toque) menu_e_barra();
    colunas();
}

// With a mouse its list of quests scrolls instead.
double Cantos::regiao_alta() const {
    const double alta = hud_.toque ? hud_.regiao->altura_minima(PainelRegiao::LARGURA) : 0;
    return std::max(REGIAO_ALTA, alta);
}

// On a phone that lies the buttons of the right thumb share its height with the region panel above them, however large
// the player wants both.
double Cantos::escala_do_dedo() const {
    const double ambos = PAINEL_NO_TELEFONE * REGIAO_ALTA + ARCO_DO_DEDO;
    return em_pe() ? 1 : std::clamp((tela_.y - BEIRA) / ambos, MENOR_BOLAS, 1.0);
}

void Cantos::paineis() {
    // However large the player wants them: on a phone that stands both panels share its width, and below the
    // right one lie the menu, or on a phone the buttons of the right thumb.
    regiao_alta_ = regiao_alta();
    const double no_rato = hud_.menu->grade().y + do_pe() + SOB_O_RASTREADOR + VAO,
                 embaixo = hud_.toque ? ARCO_DO_DEDO * escala_do_dedo() : no_rato,
                 lado_a_lado = (tela_.x - 3 * BEIRA) / (PainelUnidade::TAMANHO.x + PainelRegiao::LARGURA),
                 cabem = std::min(lado_a_lado, (tela_.y - BEIRA - embaixo) / regiao_alta_);
    k_ = std::min(hud_.toque ? PAINEL_NO_TELEFONE : 1, cabem);
    hud_.unit->escala = hud_.regiao->escala = {k_, k_};
    hud_.unit->posicao = {BEIRA, BEIRA};
    hud_.regiao->por_lugar({tela_.x - BEIRA - PainelRegiao::LARGURA * k_, BEIRA, PainelRegiao::LARGURA, 0});
    hud_.xp->por_lugar({0, tela_.y - BarraXp::altura(), tela_.x, BarraXp::altura()});
}

void Cantos::menu_e_barra() {
    const Vec2 m = hud_.menu->grade();
    hud_.menu->por_lugar({tela_ - m - Vec2(BEIRA, do_pe()), m});
    hud_.regiao->por_teto((hud_.menu->posicao.y - SOB_O_RASTREADOR - BEIRA) / k_);
    const double ate = tela_.x - m.x - BEIRA - VAO, cabe = ate - BEIRA - hud_.chat->tamanho().x - VAO;
    const Vec2 b = hud_.barra->minimo();
    if (const bool sobe = cabe < MENOR_BARRA * b.x; sobe != hud_.chat->marca("sobre a barra").logico()) {
        hud_.chat->posicionar(tela_ - Vec2(0, sobe ? b.y + VAO : 0));
        hud_.chat->marcar("sobre a barra", sobe);
    }
    // A chat that was dragged to another place is not in its way.
    const Ret chat(hud_.chat->posicao, hud_.chat->tamanho());
    const bool ao_lado =
        chat.meio().x < tela_.x / 2 && chat.baixo() > tela_.y - do_pe() - hud_.barra->minimo().y;
    barra(ao_lado ? chat.direita() + VAO : BEIRA, ate);
}

// Between chat and menu, a little to the right of the middle; smaller when that is not wide enough.
void Cantos::barra(double esquerda, double direita) {
    Controle& b = *hud_.barra;
    const Vec2 t = b.minimo();
    const double x = tela_.x / 2 + AO_LADO_DO_MEIO - t.x / 2;
    b.escala = {1, 1};
    b.posicao = {x, tela_.y - do_pe() - t.y};
    if (t.x <= 0 || (x >= esquerda && x + t.x <= direita)) return;
    const double k = std::clamp((direita - esquerda) / t.x, 0.4, 1.0);
    b.escala = {k, k};
    b.posicao = {std::clamp(x, esquerda, std::max(esquerda, direita - t.x * k)),
                 tela_.y - do_pe() - t.y / 2 * (1 + k)};
}

void Cantos::no_toque() {
    const double direita = hud_.regiao->posicao.x - 10,
                 esquerda = em_pe() ? BEIRA : BEIRA + PainelUnidade::TAMANHO.x * k_ + 10;
    const Vec2 m = hud_.menu->fila(direita - esquerda, !em_pe());
    hud_.menu->por_lugar({{em_pe() ? BEIRA : direita - m.x, em_pe() ? sob_os_buffs() : BEIRA}, m});
    // Both thumbs share the width of a phone that stands, however large the player wants the interface and the stick.
    const double dos_dois = tela_.x - DA_BEIRA_AO_JOY - VAO,
                 lado = std::min(Joystick::lado(), dos_dois - MENOR_BOLAS * BOLAS_DO_DEDO),
                 k = std::clamp((dos_dois - lado) / BOLAS_DO_DEDO, MENOR_BOLAS, escala_do_dedo());
    hud_.joy->por_tamanho({lado, lado});
    hud_.trava->peca("joy", *hud_.joy, {DA_BEIRA_AO_JOY, tela_.y - DO_JOY_AO_PE - lado});
    hud_.barra->escala = {k, k};
    hud_.barra->por_lugar({tela_.x - BARRA_DO_DEDO * k, tela_.y - BarraXp::altura() - 4 - 310 * k, 330, 310});
    hud_.trava->posicionar(tela_);
    hud_.arrumar();  // groups are kept inside the screen by their size
    hud_.trava->aplicar();
}

// --- what comes and goes ---

void Cantos::ao_quadro(double) {
    if (!hud_.toque) menu_e_barra();  // the bar keeps out of the chat, whose size is known only now
    if (regiao_alta() != regiao_alta_) posicionar();
    colunas();
}

double Cantos::sob_os_buffs(double folga) const { return BEIRA + (hud_.unit->altura() + folga) * k_; }

double Cantos::altura_do_grupo() const {
    const double ate = hud_.toque ? tela_.y - POLEGARES : hud_.chat->topo_inteiro() - VAO;
    return (ate - coluna(Canto::Esquerda).posicao.y) / k_;
}

bool Cantos::so_a_luta() const {
    const ChefeCliente* chefe = hud_.jogo.chefe;
    return hud_.toque && em_pe() && chefe && chefe->lutando();
}

void Cantos::colunas() {
    for (Controle* c : colunas_) c->escala = {k_, k_};
    // Letters in the middle have their own sizes for phones.
    coluna(Canto::Meio).escala = {1, 1};
    const bool luta = so_a_luta();
    hud_.regiao->mostrar(!luta);
    coluna(Canto::Lado).mostrar(!luta);
    const Lados lados = luta ? Lados{} : por_lados();
    const double sob_o_topo = luta ? por_a_luta() : por_topo(lados);
    por_meio(lados, sob_o_topo);
    const double dicas = por_dicas();
    hud_.toque ? hud_.chat->recado_sobre(dicas) : hud_.chat->ceder(lados.grupo.baixo());
}

double Cantos::largura(Canto onde) const { return coluna(onde).largura_minima() * k_; }

double Cantos::altura(Canto onde, double largura) const {
    const double k = coluna(onde).escala.x, a = coluna(onde).altura_minima(largura / k) * k;
    return a > 0 ? a + VAO : 0;
}

Ret Cantos::estender(Canto onde, double x, double y, double largura) {
    coluna(onde).por_lugar({std::round(x), std::round(y), largura / coluna(onde).escala.x, 0});
    return {x, y, largura, altura(onde, largura)};
}

Ret Cantos::regiao() const { return {hud_.regiao->posicao, hud_.regiao->minimo() * k_}; }
Ret Cantos::menu() const { return {hud_.menu->posicao, hud_.menu->tamanho()}; }
bool Cantos::menu_aberto() const { return hud_.toque && menu().w > MENU_FECHADO; }

// The clock hangs below the region panel, the tracker beside both, the party below the hero's own panel. On a phone
// that stands they share its width; on one that lies the right thumb has its buttons there, and the clock gives way.
Cantos::Lados Cantos::por_lados() {
    const Ret regiao = this->regiao(), menu = this->menu();
    const double lado = largura(Canto::Lado), horas = largura(Canto::Direita);
    const double folga = JS::ou(dados().obter("game")["grupoQuadro"]["folgaPx"], 6.0);
    const auto grupo = [&] {
        const double y = sob_os_buffs(folga), um = GRUPO * k_;
        // On a phone that lies a large party stands in two columns, above the left thumb.
        const bool dois =
            hud_.toque && y + altura(Canto::Esquerda, um) > tela_.y - DO_JOY_AO_PE - Joystick::lado();
        return estender(Canto::Esquerda, BEIRA, y, dois ? 2 * um + VAO : um);
    };
    if (hud_.toque && !em_pe()) {
        const double x = regiao.x - VAO, y = menu.baixo() + VAO, ambos = std::max(horas, lado);
        const Ret relogio = estender(Canto::Direita, x - horas, y, horas);
        estender(Canto::Lado, x - lado, relogio.baixo(), lado);
        return {.lado = {x - ambos, y, ambos, 0}, .grupo = grupo()};
    }
    const double relogio_w = std::max(regiao.w, horas);
    const Ret relogio =
        estender(Canto::Direita, regiao.direita() - relogio_w, regiao.baixo() + VAO, relogio_w);
    if (em_pe())
        return {.lado = estender(Canto::Lado, tela_.x - BEIRA - lado, relogio.baixo(), lado),
                .grupo = estender(Canto::Esquerda, BEIRA, std::max(relogio.baixo(), menu.baixo() + VAO),
                                  tela_.x - 2 * BEIRA - (lado > 0 ? lado + VAO : 0))};
    return {.lado = estender(Canto::Lado, regiao.x - VAO - lado, BEIRA, lado), .grupo = grupo()};
}

// The clock beside the hero's own panel, the boss's bar beside the menu, and below both the party. Gives where it ends.
double Cantos::por_a_luta() {
    const Ret menu = this->menu();
    const double relogio_w = largura(Canto::Direita), relogio_x = tela_.x - BEIRA - relogio_w;
    const bool ao_lado = relogio_x >= BEIRA + PainelUnidade::TAMANHO.x * k_;
    const Ret relogio = estender(Canto::Direita, relogio_x, ao_lado ? BEIRA : menu.y, relogio_w);
    const double de = menu_aberto() ? BEIRA : menu.direita() + VAO;
    const Ret topo =
        estender(Canto::Topo, de, std::max(relogio.baixo(), menu_aberto() ? menu.baixo() + VAO : menu.y),
                 tela_.x - BEIRA - de);
    return estender(Canto::Esquerda, BEIRA, std::max(topo.baixo(), menu.baixo() + VAO), tela_.x - 2 * BEIRA)
        .baixo();
}

// Between both sides. On a phone that stands below the party, or on a short one beside the region panel: there it would
// hide the hero. Gives where it ends.
double Cantos::por_topo(const Lados& l) {
    const bool ha_lado = l.lado.w > 0;
    double de = BEIRA, ate = ha_lado ? l.lado.x - VAO : tela_.x - BEIRA, y = l.grupo.baixo();
    if (!em_pe()) {
        de += PainelUnidade::TAMANHO.x * k_ + 10;
        y = menu_aberto() ? menu().baixo() + VAO : BEIRA;
        if (!ha_lado) ate = (hud_.toque && !menu_aberto() ? menu().x : regiao().x) - 10;
    } else if (y + altura(Canto::Topo, ate - de) > SOBRE_O_HEROI * tela_.y && !menu_aberto()) {
        const double ao_lado = regiao().x - VAO, sob_o_menu = menu().baixo() + VAO;
        if (l.grupo.h <= 0 || sob_o_menu + altura(Canto::Topo, ao_lado - de) <= l.grupo.y)
            ate = ao_lado, y = sob_o_menu;
    }
    const double menor = MENOR_TOPO * k_, cabe = em_pe() ? ate - de : std::max(NO_TOPO, menor);
    const double quer = largura(Canto::Topo), largo = std::min({std::max(quer, menor), cabe, ate - de});
    if (quer > largo) coluna(Canto::Topo).escala *= largo / quer;  // a boss's bar beside large panels
    return estender(Canto::Topo, std::clamp((tela_.x - largo) / 2, de, std::max(de, ate - largo)), y, largo)
        .baixo();
}

// Between what stands at both sides, as far from the hero as the panels allow.
void Cantos::por_meio(const Lados& l, double sob_o_topo) {
    const bool ha_lado = l.lado.w > 0;
    const double centro = tela_.x / 2;
    const double metade =
        em_pe() ? centro - BEIRA
                : std::min(centro - BEIRA - l.grupo.w, (ha_lado ? l.lado.x : regiao().x) - centro) - VAO;
    double y = 0.18 * tela_.y;
    if (em_pe())
        y = std::max({0.3 * tela_.y, l.grupo.baixo(), ha_lado ? l.lado.baixo() : 0});
    else if (hud_.toque)
        y = BEIRA + PainelUnidade::TAMANHO.y * k_ + VAO;
    y = std::max(y, sob_o_topo);
    const Controle* janela = hud_.popups ? hud_.janelas->da_frente() : nullptr;
    if (hud_.popups && !janela) janela = hud_.popups->da_frente();
    if (janela) return junto_da_janela(*janela, metade, y, sob_o_topo);
    const bool ha_regiao = hud_.regiao->mostrado() && !menu_aberto();
    if (em_pe() && ha_regiao && y + altura(Canto::Meio, 2 * metade) > SOBRE_O_HEROI * tela_.y) {
        // Beside the region panel, too, and below whom he faces there.
        const bool sob_ele = coluna(Canto::Topo).posicao.y + 1 < l.grupo.y;
        const double ao_lado = sob_ele ? sob_o_topo : menu().baixo() + VAO;
        estender(Canto::Meio, BEIRA, ao_lado, regiao().x - VAO - BEIRA);
    } else {
        estender(Canto::Meio, centro - metade, y, 2 * metade);
    }
}

// Words stand above it, if there is room: what he has just been given lies in its first row. Else its title and cross
// stay free. On a phone, which it fills, they lie over its lower edge, but above its foot: there stands what he sells
// next.
void Cantos::junto_da_janela(const Controle& janela, double metade, double y, double sob_o_topo) {
    const double teto = para_local(janela.para_global({})).y;
    const double estreita =
        hud_.toque ? metade : std::min(metade, tela_.x / 2 - BEIRA - PainelUnidade::TAMANHO.x * k_ - VAO);
    const double alto = altura(Canto::Meio, 2 * estreita), acima = teto - alto;
    const auto* com_pe = dynamic_cast<const Janela*>(&janela);
    if (com_pe && com_pe->pe->filhos().empty()) com_pe = nullptr;
    if (hud_.toque)
        y = (acima >= 0 ? acima
             : com_pe   ? para_local(com_pe->pe->para_global({})).y - VAO - alto
                        : para_local(janela.para_global(janela.tamanho())).y - alto);
    else if (acima < y && acima >= sob_o_topo)
        y = acima, metade = estreita;
    else if (const Janela* aberta = hud_.janelas->da_frente(); aberta && acima < y)
        y = std::max(y, para_local(aberta->topo->para_global({})).y);
    estender(Canto::Meio, tela_.x / 2 - metade, y, 2 * metade);
}

// Around the middle of the bar, between chat and menu; who needs more room than that lies over them. Gives where they
// begin: below the screen when there are none.
double Cantos::por_dicas() {
    double centro = tela_.x / 2, ate_y = hud_.chat->posicao.y, de = BEIRA, ate = tela_.x - BEIRA;
    double livre = ate - de;
    if (!hud_.toque) {
        // The way out of a room lies in the middle of its lower edge.
        const bool na_saida = !hud_.barra->mostrado() && !hud_.conversa->aberto();
        const double chat = hud_.chat->posicao.x + hud_.chat->tamanho().x, menu_x = menu().x;
        const double esquerda = na_saida ? centro + AO_LADO_DA_SAIDA : chat + VAO;
        centro = na_saida ? (esquerda + menu_x) / 2 : centro + AO_LADO_DO_MEIO;
        livre = 2 * std::min(centro - esquerda, menu_x - VAO - centro);
        if (largura(Canto::Dicas) <= menu_x - VAO - esquerda) de = esquerda, ate = menu_x - VAO;
        ate_y = hud_.barra->mostrado() ? hud_.barra->posicao.y : tela_.y - do_pe();
    } else if (em_pe()) {
        ate_y = std::min(ate_y, tela_.y - POLEGARES);
    } else {
        livre = tela_.x - 2 * BOLAS_DO_DEDO;
    }
    const double largo = std::min(std::max(livre, largura(Canto::Dicas)), tela_.x - 2 * BEIRA);
    const double x = std::clamp(centro - largo / 2, de, std::max(de, ate - largo));
    const double alto = altura(Canto::Dicas, largo), y = ate_y - alto - 2;
    estender(Canto::Dicas, x, y, largo);
    return alto > 0 ? y : tela_.y;
}
