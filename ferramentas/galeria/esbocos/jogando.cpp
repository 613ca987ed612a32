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
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/hud/relogio.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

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

void convite(Hud& hud) {
    hud.avisos->cartao(
        {.chave = "guilda",
         .texto = marcado("[b]%s[/b] convidou você para a guilda [b]%s[/b].", "Tomé", "Sete Pontes"),
         .respostas = {{"Aceitar", {}, Tom::Principal}, {"Recusar"}}});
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

    alvo(hud.pendurar<Coluna>(Canto::Topo, 1));
    convite(hud);
    hud.pendurar<Relogio>(Canto::Direita, 1, "Moinho Engasgado", JS::agora() + 1445000);
    gente_de_ariana(hud);
    dicas(hud.pendurar<Linha>(Canto::Dicas, 1, 8, Alinhar::Centro), hud.toque);
    falar(*hud.chat);
    hud.arrumar();  // the bar asks how wide the chat is
    hud.ajustar();
}
