/*
 * Gives the boss's blows their view of the hero and their means to act on him. Places come from
 * the hero, the other players or the last deed told. A hit is never settled here: ferir asks the
 * server, and the answer goes to the hero's vida. Effects, floating texts, notices and shakes are
 * handed on to the game's own parts.
 */
#include "cliente/jogo/chefes/chefe.h"

#include <algorithm>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double TELA_PX = 900;  // a shake is a share of what is seen

// The strings are taken by value because the coroutine outlives the call: references to them could
// be dead after the wait.
Tarefa<void> perguntar(Jogo& jogo, std::string de, std::string nome, Valor d) {
    const Valor r = co_await rede().pedir("chefe:acerto", d);
    // Asked again, since he may have died while the answer was on its way.
    if (!JS::v(r["ok"]) || jogo.vida->morto) co_return;
    const Valor golpe = r.clonar();
    // The same "ch:" name under which the boss is known among the monsters.
    golpe.por("id", r["golpeId"]), golpe.por("de", "ch:" + de), golpe.por("nome", nome);
    jogo.vida->golpe(golpe);
}

}  // namespace

double Chefe::alcance() const { return JS::ou(def["alcance"], 2.0) * TILE; }

Vec2 Chefe::heroi() const { return jogo.jogador->posicao; }
bool Chefe::sou_alvo() const { return alvo.empty() || alvo == jogo.jid; }

// Falls back step by step: the hero himself, the other player where he is shown, the place of his
// last deed, and the hero again if there is none.
Vec2 Chefe::mira() const {
    if (sou_alvo()) return heroi();
    if (const auto ele = jogo.outros->onde(alvo)) return *ele;
    return alvo_onde.nulo() ? heroi() : alvo_onde;
}

// The arena must be at least two tiles wide and high, or the lower bound of the clamp would pass
// the upper one.
Vec2 Chefe::dentro(Vec2 p) const {
    return {std::clamp(p.x, arena.x + TILE, arena.direita() - TILE),
            std::clamp(p.y, arena.y + TILE, arena.baixo() - TILE)};
}

// Every call sends a request, so a blow should call it once for each hit. The id and name go along
// as copies, and the answer needs no Chefe any more.
void Chefe::ferir(const GolpeSofrido& g) const {
    if (g.mult <= 0 || jogo.vida->morto) return;
    const Valor d = dic({{"chefe", id}, {"mult", g.mult}, {"magico", g.magico}});
    if (!g.habilidade.empty()) d.por("hab", g.habilidade);
    jogo.vida->iniciar(perguntar(jogo, id, def["nome"].texto(), d));
}

Visual* Chefe::fx(std::string_view efeito, Vec2 p, OpcoesDeFx o) const {
    constexpr double OUVE_PX = 480;
    const Valor bosses = dados().obter("bosses");
    const std::string_view som_dele = bosses["sons"][efeito].vista();
    if (!som_dele.empty() && p.distancia(heroi()) < OUVE_PX) som().efeito(som_dele);
    return efeito.empty() ? nullptr : Fx::tocar(jogo, bosses["efeitos"][efeito], p, o);
}

void Chefe::escrever(Vec2 p, std::string_view texto, Cor cor) const {
    TextoFlutuante::mostrar(*jogo.cena().nomes, p, texto, cor);
}

// There is one notice at a time: a new one removes the old, and an empty text only removes.
void Chefe::avisar(std::string texto, double ms) {
    if (aviso) aviso->liberar();
    if (texto.empty() || !jogo.hud()) return;
    aviso = jogo.hud()->pendurar<Rotulo>(Canto::Meio, 3, std::move(texto),
                                         Letra{.fonte = Fontes::texto(900),
                                               .tamanho = 26,
                                               .cor = "#ffe08a",
                                               .contorno = kit::BORDA.com_alfa(0.9),
                                               .contorno_largura = 3});
    aviso->alinhar(Alinhar::Centro), aviso->quebrar();
    // Holds the label and not this, so it can run after the boss is gone and won't touch a newer
    // notice.
    aviso->depois(ms / 1000, [r = aviso] { r->liberar(); });
}

// tremer(0.3, 6) becomes 300 ms and a share of about 0.0067.
void Chefe::tremer(double segundos, double px) const { jogo.camera->tremer(segundos * 1000, px / TELA_PX); }
