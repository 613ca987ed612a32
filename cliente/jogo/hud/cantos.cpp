#include "cliente/jogo/hud/cantos.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/hud/barra_xp.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "motor/palco/controles/arranjos.h"

namespace {

constexpr double BEIRA = 12, VAO = 8, SOBRE_O_XP = 4;
constexpr double PAINEL_NO_TELEFONE = 1.25;  // its small letters must still be read there
constexpr double NO_TOPO = 560, MENOR_TOPO = 400;
constexpr double GRUPO = 176;
// So much of its size the action bar keeps beside the chat. On a narrower screen the chat stands on it.
constexpr double MENOR_BARRA = 0.7;
constexpr double AO_LADO_DA_SAIDA = 110;
constexpr double SOB_O_RASTREADOR = 42;  // the dungeon clock stands there
constexpr double ARCO_DO_DEDO = 255;     // from the lower edge, on a phone that lies
constexpr double REGIAO_ALTA = 345;      // the region panel of a phone, with a quest
constexpr double DA_BEIRA_AO_JOY = 40;
constexpr double POLEGARES = 350;      // from the lower edge of a phone that stands
constexpr double BARRA_DO_DEDO = 356;  // from the right edge
constexpr double BOLAS_DO_DEDO = 400;  // so far do its small buttons reach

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
    hud_.chat->posicionar(tela_);
    hud_.chat->marcar("sobre a barra", false);
    hud_.toque ? no_toque() : menu_e_barra();
    colunas();
}

void Cantos::paineis() {
    // However large the player wants them: on a phone that stands both panels share its width, and on one
    // that lies the right thumb finds its buttons below.
    const double lado_a_lado = (tela_.x - 3 * BEIRA) / (PainelUnidade::TAMANHO.x + PainelRegiao::LARGURA),
                 sobre_o_polegar = (tela_.y - BEIRA - ARCO_DO_DEDO) / REGIAO_ALTA,
                 cabem = std::min(lado_a_lado, hud_.toque ? sobre_o_polegar : 1);
    k_ = std::min(hud_.toque ? PAINEL_NO_TELEFONE : 1, cabem);
    hud_.unit->escala = hud_.regiao->escala = {k_, k_};
    hud_.unit->posicao = {BEIRA, BEIRA};
    hud_.regiao->por_lugar({tela_.x - BEIRA - PainelRegiao::LARGURA * k_, BEIRA, PainelRegiao::LARGURA, 0});
    hud_.xp->por_lugar({0, tela_.y - BarraXp::altura(), tela_.x, BarraXp::altura()});
}

void Cantos::menu_e_barra() {
    const Vec2 m = hud_.menu->grade();
    hud_.menu->por_lugar({tela_ - m - Vec2(BEIRA, do_pe()), m});
    hud_.regiao->por_teto(hud_.menu->posicao.y - SOB_O_RASTREADOR - BEIRA);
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
    const double x = tela_.x / 2 + 54 - t.x / 2;
    b.escala = {1, 1};
    b.posicao = {x, tela_.y - do_pe() - t.y};
    if (t.x <= 0 || (x >= esquerda && x + t.x <= direita)) return;
    const double k = std::clamp((direita - esquerda) / t.x, 0.4, 1.0);
    b.escala = {k, k};
    b.posicao = {std::clamp(x, esquerda, std::max(esquerda, direita - t.x * k)),
                 tela_.y - do_pe() - t.y / 2 * (1 + k)};
}

void Cantos::no_toque() {
    const bool em_pe = tela_.y > tela_.x;
    const double direita = hud_.regiao->posicao.x - 10,
                 esquerda = em_pe ? BEIRA : BEIRA + PainelUnidade::TAMANHO.x * k_ + 10;
    const Vec2 m = hud_.menu->fila(direita - esquerda, !em_pe);
    hud_.menu->por_lugar({{em_pe ? BEIRA : direita - m.x, em_pe ? sob_os_buffs() : BEIRA}, m});
    const double lado = Joystick::lado();
    hud_.joy->por_tamanho({lado, lado});
    hud_.trava->peca("joy", *hud_.joy, {DA_BEIRA_AO_JOY, tela_.y - 36 - lado});
    // Both thumbs share the width of a phone that stands, however large the player wants the interface.
    const double k = std::clamp((tela_.x - DA_BEIRA_AO_JOY - lado - VAO) / BOLAS_DO_DEDO, 0.6, 1.0);
    hud_.barra->escala = {k, k};
    hud_.barra->por_lugar({tela_.x - BARRA_DO_DEDO * k, tela_.y - BarraXp::altura() - 4 - 310 * k, 330, 310});
    hud_.trava->posicionar(tela_);
    hud_.arrumar();  // groups are kept inside the screen by their size
    hud_.trava->aplicar();
}

// --- what comes and goes ---

void Cantos::ao_quadro(double) {
    if (!hud_.toque) menu_e_barra();  // the bar keeps out of the chat, whose size is known only now
    colunas();
}

double Cantos::sob_os_buffs() const { return BEIRA + (hud_.unit->altura() + 6) * k_; }

double Cantos::altura_do_grupo() const {
    const double ate = hud_.toque ? tela_.y - POLEGARES : hud_.chat->topo_inteiro() - VAO;
    return (ate - coluna(Canto::Esquerda).posicao.y) / k_;
}

void Cantos::colunas() {
    const bool em_pe = tela_.y > tela_.x;
    for (Controle* c : colunas_) c->escala = {k_, k_};
    // Letters in the middle have their own sizes for phones.
    coluna(Canto::Meio).escala = {1, 1};
    const auto por = [this](Canto onde, double x, double y, double largura) {
        coluna(onde).por_lugar({std::round(x), std::round(y), largura / coluna(onde).escala.x, 0});
    };
    const auto largura = [this](Canto onde) { return coluna(onde).largura_minima() * k_; };
    const auto altura = [this](Canto onde, double l) {
        const double a = coluna(onde).altura_minima(l / k_) * k_;
        return a > 0 ? a + VAO : 0;
    };

    const Ret regiao(hud_.regiao->posicao, hud_.regiao->minimo() * k_);
    const Ret menu(hud_.menu->posicao, hud_.menu->tamanho());
    const bool menu_aberto = hud_.toque && menu.w > 100;
    const double sob_a_regiao = regiao.baixo() + VAO;

    const double relogio = std::max(regiao.w, largura(Canto::Direita));
    por(Canto::Direita, regiao.direita() - relogio, sob_a_regiao, relogio);

    const double lado = largura(Canto::Lado);
    double lado_x = regiao.x - VAO - lado, lado_y = hud_.toque ? menu.baixo() + VAO : BEIRA;
    if (em_pe) lado_x = tela_.x - BEIRA - lado, lado_y = sob_a_regiao + altura(Canto::Direita, relogio);
    por(Canto::Lado, lado_x, lado_y, lado);

    const double grupo = em_pe ? tela_.x - 2 * BEIRA - (lado > 0 ? lado + VAO : 0) : GRUPO * k_;
    const double grupo_y =
        em_pe ? std::max(sob_a_regiao + altura(Canto::Direita, relogio), menu.baixo() + VAO) : sob_os_buffs();
    por(Canto::Esquerda, BEIRA, grupo_y, grupo);

    double de = BEIRA, ate = lado > 0 ? lado_x - VAO : tela_.x - BEIRA;
    double y = grupo_y + altura(Canto::Esquerda, grupo);
    if (!em_pe) {
        de += PainelUnidade::TAMANHO.x * k_ + 10;
        y = menu_aberto ? menu.baixo() + VAO : BEIRA;
        if (lado <= 0) ate = (hud_.toque && !menu_aberto ? menu.x : regiao.x) - 10;
    }
    const double menor = MENOR_TOPO * k_, cabe = em_pe ? ate - de : std::max(NO_TOPO, menor);
    const double topo = std::min({std::max(largura(Canto::Topo), menor), cabe, ate - de});
    por(Canto::Topo, std::clamp((tela_.x - topo) / 2, de, std::max(de, ate - topo)), y, topo);

    // Between what stands at both sides.
    const double metade =
        em_pe ? tela_.x / 2 - BEIRA
              : std::min(tela_.x / 2 - BEIRA - grupo, (lado > 0 ? lado_x : regiao.x) - tela_.x / 2) - VAO;
    double meio = tela_.y * (em_pe ? 0.3 : hud_.toque ? 0.24 : 0.18);
    if (em_pe && lado > 0) meio = std::max(meio, lado_y + altura(Canto::Lado, lado));
    // Over a window of a phone they cover its head, and nothing that he reads. Else they stand above it, if there is
    // room: what he has just been given lies in its first row.
    const Controle* janela = hud_.popups ? hud_.janelas->da_frente() : nullptr;
    if (hud_.popups && !janela) janela = hud_.popups->da_frente();
    double meia = metade, meio_y = std::max(meio, y + altura(Canto::Topo, topo));
    if (janela) {
        const double teto = para_local(janela->para_global({})).y;
        const double ao_lado = tela_.x / 2 - BEIRA - PainelUnidade::TAMANHO.x * k_ - VAO;
        const double acima = teto - altura(Canto::Meio, 2 * std::min(metade, ao_lado));
        if (hud_.toque)
            meio_y = teto;
        else if (acima < meio_y && acima >= y + altura(Canto::Topo, topo))
            meio_y = acima, meia = std::min(metade, ao_lado);
    }
    por(Canto::Meio, tela_.x / 2 - meia, meio_y, 2 * meia);

    // Around the middle of the bar, as wide as its neighbours leave it; who needs more lies over them.
    const Ret conversa(hud_.chat->posicao, hud_.chat->tamanho());
    double centro = tela_.x / 2, ate_y = conversa.y;
    double livre = tela_.x - 2 * BEIRA;
    if (!hud_.toque) {
        // The way out of a room lies in the middle of its lower edge.
        const bool na_saida = !hud_.barra->mostrado() && !hud_.conversa->aberto();
        centro = na_saida ? (centro + AO_LADO_DA_SAIDA + menu.x) / 2 : centro + 54;
        const double esquerda = na_saida ? tela_.x / 2 + AO_LADO_DA_SAIDA : conversa.direita() + VAO;
        livre = 2 * std::min(centro - esquerda, menu.x - VAO - centro);
        ate_y = hud_.barra->mostrado() ? hud_.barra->posicao.y : tela_.y - do_pe();
    } else if (em_pe) {
        ate_y = std::min(ate_y, tela_.y - POLEGARES);
    } else {
        livre = tela_.x - 2 * BOLAS_DO_DEDO;
    }
    const double dicas = std::min(std::max(livre, largura(Canto::Dicas)), tela_.x - 2 * BEIRA);
    const double x = std::clamp(centro - dicas / 2, BEIRA, std::max(BEIRA, tela_.x - BEIRA - dicas));
    const double dicas_alto = altura(Canto::Dicas, dicas);
    por(Canto::Dicas, x, ate_y - dicas_alto - 2, dicas);

    if (hud_.toque)
        hud_.chat->recado_sobre(dicas_alto > 0 ? ate_y - dicas_alto - 2 : tela_.y);
    else
        hud_.chat->ceder(grupo_y + altura(Canto::Esquerda, grupo));
}
