// The screen in the middle of a fight, with everything that may stand on it at once. In the middle nothing
// lies but the world: panels keep to the edges, and each edge has its matter. Left: us. Right: where, and
// what for. Below: what can be done. Above: whom we face.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/desenhos.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/palco/vista.h"

using namespace kit;

namespace {

constexpr double BEIRA = 12;

// --- the world around her ---

void povoar(Jogo& jogo) {
    const auto por = [&](const char* cid, const char* nome, Vec2 desvio, Cor cor, const char* dir = "down") {
        auto& a = jogo.mundo->objetos.criar<Ator>(cid);
        a.posicao = jogo.jogador->posicao + desvio;
        a.dir = dir;
        a.tocar("idle", true);
        auto& l = jogo.mundo->nomes.criar<Letreiro>();
        l.linha(0, nome, Fontes::letra_do_mundo(12, cor));
        l.posicao = a.posicao - Vec2(0, a.altura() + 6);
    };
    por("MOB_RAIZ_RASTEIRA_v01", "Raiz Rasteira", {92, -26}, "#ffc9b5", "left");
    por("MOB_CIPO_EMBRULHAO_v01", "Cipó Embrulhão", {150, 34}, "#ffc9b5", "left");
    por("CHR_HEROI_WARRIOR_v01", "Brás", {38, 26}, "#bfe3ff", "right");
    por("CHR_HEROI_HEALER_v01", "Lia Remendo", {-62, 30}, "#bfe3ff", "right");
}

// --- the minimap: the world itself, seen from above ---

class MinimapaEsboco : public Controle {
  public:
    MinimapaEsboco(Jogo& jogo, double lado) : jogo_(jogo), vista_(criar<Vista>(Vec2(lado, lado) * 2)) {
        por_minimo({lado, lado});
        encaixar(Encaixe::Centro, Encaixe::Inicio);
        ao_tocar([&jogo] { jogo.hud()->abrir_janela.emitir("map"); });
        const auto botao_de_zoom = [this](const char* sinal, double fator, Vec2 onde) {
            auto& b = criar<Botao>(sinal, estilo_redondo(FILL.com_alfa(1), METAL, 14),
                                   [this, fator] { tiles_ = std::clamp(tiles_ * fator, 24.0, 150.0); });
            b.por_minimo({26, 26});
            b.prender(onde);
        };
        botao_de_zoom("+", 0.7, {1, 0.78});
        botao_de_zoom("−", 1.4, {0.88, 1});
    }
    void ao_quadro(double dt) override {
        if ((desde_ += dt) < 0.1 && vista_.textura()) return;
        desde_ = 0;
        vista_.centro = jogo_.jogador->posicao;
        vista_.zoom = vista_.tamanho().x / (tiles_ * Mundo::T);
        vista_.pedir();
    }
    void desenhar(Pintor& p) override {
        const double r = tamanho().x / 2;
        const Vec2 c = tamanho() / 2;
        p.disco(c + Vec2(0, 3), r, BORDA.com_alfa(0.35));
        p.disco(c, r, BORDA), p.disco(c, r - 2, METAL_ESCURO), p.disco(c - Vec2(0.5, 0.5), r - 2.5, METAL);
        p.disco(c, r - 5, BORDA);
        if (vista_.textura()) imagem_redonda(p, vista_.textura(), c, r - 7);
        marca(p, {-9, -26}, "#7fe3ff", "");
        marca(p, {8, -25}, "#d99a2b", "!");
        marca(p, {8, 5}, "#6cab48", "B"), marca(p, {-8, 6}, "#6cab48", "L");
        marca(p, {-60, 30}, "#b36bff", "M");
        p.disco(c, 5, BORDA), p.disco(c, 3.5, BRANCO);
    }

  private:
    // What lies beyond the rim waits there, in its direction.
    void marca(Pintor& p, Vec2 tile, Cor cor, std::string_view sinal) const {
        const double r = tamanho().x / 2 - 12;
        const Vec2 onde = tamanho() / 2 + (tile * (tamanho().x / tiles_)).limitado(r);
        p.disco(onde, sinal.empty() ? 6 : 8, BORDA), p.disco(onde, sinal.empty() ? 4 : 6.5, cor);
        escrever(p, sinal, Ret::ao_redor(onde, {16, 16}),
                 {.fonte = Fontes::texto(900), .tamanho = 11, .cor = BRANCO});
    }
    Jogo& jogo_;
    Vista& vista_;
    double tiles_ = 80, desde_ = 1;
};

// --- whom we face ---

void alvo(Coluna& em) {
    auto& linha = em.criar<Painel>(moldura_hud({10, 8, 14, 8})).criar<Linha>(10);
    linha.criar<Retrato>("MOB_RAIZ_RASTEIRA_v01", 52).por_nivel(22);
    auto& c = linha.criar<Coluna>(4, Alinhar::Centro);
    c.por_minimo({230, 0}), c.crescer();
    auto& topo = c.criar<Linha>(6);
    rot(topo, "Raiz Rasteira", 15, "#ffc9b5", 800).crescer();
    for (const char* efeito : {"ICO_BUFF_DESACELERACAO_v01", "ICO_BUFF_IGNICAO_v01"})
        topo.criar<Figura>(tex(efeito), Vec2(20, 20));
    auto& vida = c.criar<BarraV3>(TonsDeBarra::VIDA);
    vida.por_minimo({0, 18});
    vida.definir(251, 386, "251 / 386");
}

void relogio(Coluna& em) {
    auto& linha = em.criar<Painel>(plaqueta()).criar<Linha>(8);
    rot(linha, "Moinho Engasgado", 12, TEXTO, 700);
    rot(linha, "24:05", 13, OURO, 900);
}

void convite(Hud& hud) {
    hud.avisos->cartao(
        {.chave = "guilda",
         .texto = marcado("[b]%s[/b] convidou você para a guilda [b]%s[/b].", "Tomé", "Sete Pontes"),
         .respostas = {{"Aceitar", {}, Tom::Principal}, {"Recusar"}}});
}

// --- us ---

class Membro : public Botao {
  public:
    Membro(const char* nome, const char* classe, double vida, double mana, bool escolhido)
        : Botao("", EstiloDeBotao::novo(
                        {.normal = {
                             .caixa = {.fundo = FILL, .borda = escolhido ? OURO : METAL_ESCURO, .largura = 2},
                             .degrau = 1,
                             .aro = BORDA,
                             .margem = {6, 5, 8, 6}}})) {
        por_minimo({176, 0});
        por_dica("Clique para selecionar (cura e buff saem nele)");
        auto& linha = criar<Linha>(7);
        linha.criar<Retrato>(PainelUnidade::icone_da_classe(classe), 36);
        auto& c = linha.criar<Coluna>(3, Alinhar::Centro);
        c.crescer();
        rot(c, nome, 13, TEXTO, 800).cortar();
        const auto barra = [&](TonsDeBarra tons, double quanto, double altura) {
            auto& b = c.criar<BarraV3>(tons);
            b.definir(quanto, 1, "");
            b.por_minimo({0, altura});
        };
        barra(TonsDeBarra::VIDA, vida, 11), barra(TonsDeBarra::MANA, mana, 7);
    }
};

void grupo(No& em) {
    em.criar<Membro>("Brás ★", "warrior", 0.46, 0.8, false);
    em.criar<Membro>("Lia Remendo", "healer", 0.92, 0.31, true);
}

// --- what can be done ---

void dicas(Linha& em, bool toque) {
    for (const char* t : {"Esfolar Cipó Embrulhão (F)", "Pegar Bolsa do Jurado"})
        botao(em, t, {}).mudar_estilo(
            [toque](EstiloDeBotao& e) { e.letra.cor = OURO, e.letra.tamanho = toque ? 16 : 13; });
}

void falar(Chat& chat) {
    chat.dizer({.canal = "global", .texto = "compro couro de cervo, pago bem", .nome = "Tomé"});
    chat.dizer({.canal = "grupo", .texto = "segura a da esquerda, eu curo", .nome = "Lia Remendo"});
    chat.dizer({.canal = "grupo", .texto = "segurando!", .nome = "Brás"});
    chat.dizer({.canal = "sistema", .texto = "Você recebeu Arruda-Azul ×3."});
    chat.dizer({.canal = "grupo", .texto = "cometa em 3… 2…", .nome = "Ariana", .eu = true});
}

}  // namespace

void esboco_jogando(Hud& hud) {
    povoar(hud.jogo);
    auto& mapa = *hud.regiao->mapa;
    mapa.criar<MinimapaEsboco>(hud.jogo, hud.toque ? 146 : 172);

    alvo(hud.pendurar<Coluna>(Canto::Topo, 1));
    convite(hud);
    relogio(hud.pendurar<Coluna>(Canto::Direita, 1));
    grupo(hud.pendurar<Fluxo>(Canto::Esquerda, 1, 6));
    dicas(hud.pendurar<Linha>(Canto::Dicas, 1, 8, Alinhar::Centro), hud.toque);
    falar(*hud.chat);
    hud.arrumar();  // the bar asks how wide the chat is
    hud.ajustar();
}
