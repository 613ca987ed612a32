/*
 * Leads the player from the entry screens into the world and back again, and holds what joins the
 * two: the loading screen, the running game and the veil that covers it when the line falls.
 * ao_entrar sets scale, fonts, sound and the listeners on the line, then mostrar_entrada puts up a
 * login whose signals lead to cobrir_tela and to the coroutine entrar, which builds the world.
 * voltar tears that down and ends in mostrar_entrada, so the two close a circle. heroi_ and lado_
 * outlast a world, so that the next entry screen can start from them.
 */
#include "cliente/principal.h"

#include <cstdio>
#include <cstdlib>

#include "cliente/atores/ator.h"
#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/entrada/carregando.h"
#include "cliente/entrada/sessoes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/rede/rede.h"
#include "cliente/servidor_proprio.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

using namespace kit;

namespace {

constexpr int QUADROS_DA_ENTRADA = 60;
constexpr Vec2 PES(0, 5);                      // from the body's centre, which is what is stored, to the feet
constexpr int CAMADA_DA_QUEDA = 90;            // over the HUD, under the loading screen
constexpr double PONTOS_DE_UM_TELEFONE = 160;  // dots an inch at which a point is a pixel

// A stored place counts only with its world and both coordinates; otherwise entrar begins at the
// birthplace.
bool guardada(const Valor& pos) { return !pos["world"].nulo() && pos.tem("x") && pos.tem("y"); }

}  // namespace

double Principal::densidade() {
    // Text that is no number becomes 0 and falls through to the screen's own measure. On a phone,
    // 400 dots an inch give 400 / 160 = 2.5, and fewer than 160 still give 1.
    if (const double dita = std::atof(ambiente("ORV_DENSIDADE").c_str()); dita > 0) return dita;
    if (em_telefone()) return std::max(1.0, palco().pontos_por_polegada() / PONTOS_DE_UM_TELEFONE);
    return palco().densidade_do_sistema();
}

void Principal::ao_entrar() {
    nome = "Principal";
    por_fonte_padrao(Fontes::texto(600), Fontes::texto(800));
    palco().por_escala(densidade());
    Rolagem::barras_em_toda_parte(!em_toque());
    // The title is heard and read as the player has set it, before anybody logs in.
    config().carregar_local();
    config().aplicar();
    som().volumes();
    // A loss raises the veil only once jogo_ is set; entrar asks again at its end for a line that
    // fell before that. A new line forgets why the last one ended.
    rede().conexao_mudou.ligar(vida(), [this](bool ligada) {
        if (ligada)
            ultimo_aviso_.clear();
        else if (jogo_)
            conexao_caiu();
    });
    // The server says why before it closes the line; only that notice has a code.
    rede().mensagem.ligar(vida(), [this](const std::string& tipo, const Valor& d) {
        if (tipo == "aviso" && d.tem("codigo")) ultimo_aviso_ = d["texto"].texto();
    });
    mostrar_entrada({});
}

void Principal::mostrar_entrada(TelaEntrada::Volta volta) {
    auto& tela = criar<TelaEntrada>(argumentos_, std::move(volta));
    tela.entrando.ligar(vida(), [this](bool sim) { cobrir_tela(sim); });
    tela.entrou.ligar(vida(), [this](const QuemEntrou& e) { iniciar(entrar(e)); });
    tela_ = &tela;
    palco().limitar_quadros(QUADROS_DA_ENTRADA);  // in the world the game sets its own
}

void Principal::cobrir_tela(bool sim) {
    if (tela_) tela_->ligar(!sim);  // nobody sees what lies under it
    if (!sim && carregando_) carregando_->liberar();
    // A second call with true keeps the loading screen that is already up.
    if (!sim || carregando_) return;
    // The loading screen, the game and the veil hang from the root and not from this node, so
    // voltar has to release each of them itself.
    auto& c = palco().raiz().criar<Carregando>();
    c.desistiu.ligar(vida(), [this] { voltar(); });
    // Only now can the player read the name of the place, which was announced under this screen.
    c.pronto.ligar(vida(), [this] {
        if (const Hud* hud = jogo_ ? jogo_->hud() : nullptr) hud->regiao->esquecer();
    });
    if (argumentos_.tem("autoteste"))
        c.pronto.ligar(vida(), [&c] {
            std::printf("[orvanth] autoteste: mundo pronto em %lld ms (desde a tela de carregamento)\n",
                        static_cast<long long>(c.ms()));
            palco().fechar(0);
        });
    carregando_ = &c;
}

// Takes its argument by value, because the coroutine goes on in later frames, when the signal that
// brought it has long returned.
Tarefa<void> Principal::entrar(QuemEntrou e) {
    const Valor ch = JS::nz(e.dados["character"], dic()), pos = e.dados["position"];
    // A saved position is in pixels, a birthplace in tiles: tile (10, 5) becomes (10 * TILE, 5 *
    // TILE).
    const Vec2 onde = guardada(pos) ? ponto_de(pos) : e.nascer * TILE;
    const Valor aparencia = dic({{"classId", ch.tem("classId") ? ch["classId"] : e.personagem["classe"]},
                                 {"specId", ch["specId"]},
                                 {"level", ch["level"]},
                                 {"equipment", JS::nz(ch["equipment"], dic())}});
    const std::string cid = Ator::heroi_de(aparencia);
    cobrir_tela(true);
    carregando_->conta_ok = true;
    // Two frames let the loading screen show itself before the work below, which runs to its end
    // without giving the loop another turn.
    co_await proximo_quadro();
    co_await proximo_quadro();

    estado().iniciar(ch);
    config().carregar_local();
    config().do_heroi(e.personagem["id"].inteiro());
    laco().iniciar(config().carregar_servidor());

    auto& jogo = palco().raiz().criar<Jogo>();
    jogo_ = &jogo;
    heroi_ = e.personagem["id"].inteiro();
    lado_ = e.faccao;
    jogo.jid = "p" + std::to_string(heroi_);
    // From body to feet: a stored (100, 200) starts at (100, 205).
    jogo.iniciar(cid, onde + PES, pos["facing"].texto("down"));
    jogo.net->dono_v = e.versao;
    jogo.jogador->nome = e.personagem["nome"].texto();
    jogo.outros->minha_faccao = e.faccao;
    auto& hud = jogo.criar<Hud>(jogo);
    hud.sair.ligar(vida(), [this] { voltar(); });
    hud.despedir.ligar(vida(), [this] { voltar("", false, true); });
    if (carregando_) {
        carregando_->jogo = &jogo;
        carregando_->para_frente();
    }
    if (tela_) tela_->liberar();
    // Now there is somebody to hear what the server has said since it let the hero in.
    rede().segurar_avisos(false);
    // The line may have fallen while jogo_ was still empty, and then the listener in ao_entrar did
    // nothing. This comes after the held notices are let go, so that a reason among them is
    // already in ultimo_aviso_ when the veil is written.
    if (!rede().conectado()) conexao_caiu();
}

// --- out of the world ---

std::string Principal::por_que_caiu() const {
    // The server's own words come first. Failing those, a world on this machine is asked what
    // hinders it, but only if no address was given in the arguments; the general sentence is what
    // remains.
    if (!ultimo_aviso_.empty()) return ultimo_aviso_;
    const bool no_proprio = ServidorProprio::deste_jogo() && TelaEntrada::endereco_dito(argumentos_).empty();
    const std::string obstaculo = no_proprio ? ServidorProprio::obstaculo() : "";
    return obstaculo.empty() ? "A ligação com o servidor caiu. Seu herói ficou guardado onde estava."
                             : frase("O mundo deste computador fechou: %s.", obstaculo);
}

void Principal::conexao_caiu() {
    // Both the signal and entrar can lead here for the same loss, and one veil is enough. jogo_
    // must be set.
    if (queda_) return;
    // The hero is held until voltar resets parado_.
    parado_ = jogo_->jogador->prender({.por = "queda"});
    auto& veu = palco().raiz().criar<Painel>(Fundo{.caixa = {.fundo = BORDA.com_alfa(0.72)}});
    queda_ = &veu;
    veu.camada = CAMADA_DA_QUEDA;
    veu.cobrir();
    auto& c = Estilo::cartao(Estilo::mesa(veu.criar<Controle>()));
    auto& painel = static_cast<Controle&>(*c.pai());
    // At most 420 wide, with 28 kept free on a narrow screen: 360 gives 332.
    painel.por_minimo({std::min(420.0, palco().tamanho().x - 28), 0});
    painel.prender({0.5, 0.5});
    Estilo::rot(c, "CONEXÃO PERDIDA", 22, TITULO, Estilo::cin(900, 1), Alinhar::Centro);
    Estilo::divisa(c);
    Estilo::rot(c, por_que_caiu(), 14, TEXTO, Estilo::nun(600), Alinhar::Centro, true);
    Estilo::btn_ouro(c, "VOLTAR AO MUNDO", [this] { voltar("", true); });
    Estilo::btn_contorno(c, "Ver os personagens", [this] { voltar(); });
}

void Principal::concluir() {
    if (jogo_ && jogo_->net) jogo_->net->concluir();
}

// The old world goes before the new entry screen comes. Disconnecting raises no conexao_mudou, so
// leaving on purpose does not bring up the veil. With no session in use, the hero and his side are
// both forgotten; otherwise they go along to the entry screen, which with mesmo_heroi is told to
// enter at once.
void Principal::voltar(const std::string& aviso, bool mesmo_heroi, bool despedida) {
    if (queda_) queda_->liberar();
    parado_.reset();
    if (carregando_) carregando_->liberar();
    if (jogo_) jogo_->liberar();
    if (tela_) tela_->liberar();
    rede().desconectar();
    rede().segurar_avisos(false);
    // Who logs in next may be somebody else.
    if (Sessoes::em_uso().empty()) lado_.clear(), heroi_ = 0;
    mostrar_entrada({.aviso = aviso,
                     .heroi = heroi_,
                     .entrar = mesmo_heroi,
                     .lado = lado_,
                     .despedida = despedida});
}
