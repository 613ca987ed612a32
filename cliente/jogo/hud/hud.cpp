/*
 * Builds the parts of the HUD, fits them to the screen, refreshes them and shows what the game and
 * the server say. On entry the parts are made first, because the layout and the signal handlers
 * reach into them, and only afterwards does the game learn of this HUD. A new screen size or
 * setting runs the layout again. Lines from the game go to the chat and partly to the notices,
 * while each server message is sorted by its type and handed to the part or the game call that
 * deals with it.
 */
#include "cliente/jogo/hud/hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/antibot/antibot_ui.h"
#include "cliente/jogo/classes/encruzilhadas.h"
#include "cliente/jogo/combate/quadro_do_alvo.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/barra_xp.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/itens/bolsa_enchendo.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/minimapa.h"
#include "cliente/jogo/missoes/destaque.h"
#include "cliente/jogo/missoes/painel_missao.h"
#include "cliente/jogo/monstros/saque.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr double TIQUE_S = 0.1;
// The news waits this long after the HUD has entered.
constexpr double NOTAS_APOS_S = 2.5;
// The screen for which the HUD of a phone is drawn; a smaller one shrinks it, but not without end.
constexpr Vec2 TELEFONE{1280, 720};
// A screen of 640 by 360 gives 0.5. One of 480 by 270 would give 0.375 and is held at 0.42.
constexpr double ENCOLHE_MIN = 0.42;
// Windows shrink later than the HUD: at a shrink of 0.5 they would get 0.8 and are held at 0.78,
// at 0.42 they get 0.672.
constexpr double JANELA_MAX = 0.78, JANELA_POR_HUD = 1.6;

double tamanho_escolhido() { return JS::ou(config().s["uiScale"], 1); }

double encolhe() {
    // An upright screen is measured against the phone turned upright. 360 by 800 against 720 by
    // 1280 gives 0.5; against the lying phone its width alone would push it down to the minimum.
    const Vec2 tela = tela_css(), para = tela.x >= tela.y ? TELEFONE : Vec2(TELEFONE.y, TELEFONE.x);
    return std::clamp(std::min(tela.x / para.x, tela.y / para.y), ENCOLHE_MIN, 1.0);
}

// Every room says it in its own way. It only decides whether the hero holds up his sign.
bool fala_de_mochila_cheia(std::string_view t) {
    // Without accents, "inventário cheio" and "inventario cheio" are the same.
    const std::string simples = texto::sem_acentos(t);
    return simples.find("mochila cheia") != simples.npos || simples.find("inventario cheio") != simples.npos;
}

}  // namespace

Hud::Hud(Jogo& j) : jogo(j), toque(em_toque()) {
    nome = "Hud";
    camada = 60;
    cobrir();
}

// --- building ---

void Hud::montar() {
    // What hangs under `raiz` shares the scale of the HUD. Whatever is created on the Hud itself
    // further down does not.
    raiz = &criar<Controle>();
    unit = &raiz->criar<PainelUnidade>(*this);
    unit->ao_apertar_rosto = [this] { jogo.pvp->alternar_eu(); };
    regiao = &raiz->criar<PainelRegiao>(*this);
    xp = &raiz->criar<BarraXp>();
    barra = &raiz->criar<Controle>();
    menu = &raiz->criar<MenuHud>(*this);
    chat = &raiz->criar<Chat>(*this);
    fps_ = &rot(*raiz, "", 12, BOM, 800);
    Letra letra = fps_->letra();
    letra.contorno = BORDA, letra.contorno_largura = 3;  // it stands on any ground
    fps_->por_letra(letra);
    fps_->posicao = {4, -2};
    // Has to exist before the first `pendurar`, which creates its panel inside it.
    cantos = &raiz->criar<Cantos>(*this);
    pendurar<QuadroDoAlvo>(Canto::Topo, 1, *this);
    avisos = &pendurar<Avisos>(Canto::Topo, 3, *this);
    // The slots live inside `barra`, so hiding that in a building hides them too.
    acoes = &barra->criar<BarraDeAcoes>(*this);
    minimapa = &regiao->mapa->criar<Minimapa>(*this);
    painel_missao = &regiao->missoes->criar<PainelMissao>(*this);
    social = &pendurar<SocialHud>(Canto::Esquerda, 1, *this);
    conversa = &pendurar<DialogoNpc>(Canto::Dicas, 1, *this);
    destaque = &criar<Destaque>(*this);
    // Windows and popups stay outside `raiz` because `ajustar` gives them a scale of their own.
    janelas = &criar<JanelasHud>(*this);
    criar<Encruzilhadas>(*janelas);
    popups = &criar<Popups>(*this);
    criar<BolsaEnchendo>(*this);
    antibot = &criar<AntiBotUi>(*this);
    antibot->ordem = 20;  // over questions too
    pad = &criar<ControlePad>(*this);
    // With mouse and keyboard `joy` and `trava` stay null; whoever uses them has to reckon with
    // that.
    if (!toque) return;
    joy = &raiz->criar<Joystick>(*this);
    trava = &raiz->criar<TravaToque>(*this);
}

void Hud::ao_entrar() {
    // The parts must be there before anything below: `ajustar` places them, and the handlers use
    // them without asking for null.
    montar();
    ajustar();
    palco().redimensionou.ligar(vida(), [this] { ajustar(); });
    ligar_modulos();
    ligar_janelas();
    jogo.por_hud(this);

    // The size chosen by the player enters both scales, so any change of the settings lays
    // everything out again.
    config().ao_mudar.ligar(vida(), [this] {
        som().volumes();
        ajustar();
        mostrar_fps();
    });
    mostrar_fps();
    jogo.anotar(
        "Mundo contínuo: ande à vontade — os continentes estão ligados por estradas e o mar cerca tudo.");
    // The hint depends on the shop's data, so nobody is sent to buy what is not sold.
    if (RegrasItens::loja_vende("porto", "ITM_PERGAMINHO_BARCO_v01"))
        jogo.anotar("No porto das vilas de pescadores o Mestre do Porto vende o Pergaminho do Barco.");
    const std::string ola =
        std::string("Bem-vindo a Orvanth (versão de teste). ") +
        (toque
             ? "O polegar esquerdo anda, o botão da espada ataca; toque em quem estiver perto para conversar."
             : "{Espaço|A espada na barra} ataca, {F|um botão} interage.");
    // Above level 1 the greeting takes the way that `ouvir` also uses for notices marked "soLog".
    // At level 1 it goes out like an ordinary message.
    estado().nivel() > 1 ? jogo.anotar(ola) : jogo.dizer(ola);
}

void Hud::ligar_modulos() {
    jogo.dito.ligar(vida(), [this](const Dito& d) { escrever(d); });
    rede().mensagem.ligar(vida(), [this](const std::string& t, const Valor& d) { ouvir(t, d); });
}

void Hud::ligar_janelas() {
    // The signal is a member of this Hud and goes with it, so this handler is not tied to `vida()`
    // like the others.
    abrir_janela.ligar([this](const std::string& id) { janelas->alternar(id); });
    // Hangs on the closing itself, so a trade is let go whichever way its window was closed.
    janelas->fechou.ligar(vida(), [this](const std::string& id) {
        if (id == "troca") social->largar_troca();
    });
    if (jogo.net) jogo.net->mudou.ligar(vida(), [this] { janelas->atualizar(); });

    const Valor notas = dados().obter("notas");
    const bool ao_entrar = notas["mostrarAoEntrar"].logico(true);
    // No timer is started when the data forbid it, when there are no notes, or when the
    // environment variable is "1".
    if (!ao_entrar || notas["notas"].vazio() || ambiente("ORV_SEM_NOTAS") == "1") return;
    depois(NOTAS_APOS_S, [this] {
        // Asked when the time is up, since the player may have opened the window himself
        // meanwhile.
        if (!janelas->aberta("notas")) janelas->abrir("notas");
    });
}

// --- layout ---

double Hud::escala_hud() const {
    // `encolhe` reckons in CSS pixels, and dpr over the stage's scale turns those into units of
    // the stage. With a shrink of 0.5, a dpr of 3 and a stage scale of 1.5 the result is 1, times
    // the player's choice. Under a mouse the choice alone counts.
    return toque ? encolhe() * dpr() / palco().escala() * tamanho_escolhido() : tamanho_escolhido();
}

double Hud::escala_janelas() const {
    // With a mouse, windows keep their size whatever the player chose for the HUD.
    if (!toque) return 1;
    return dpr() / palco().escala() * tamanho_escolhido() * std::min(JANELA_MAX, JANELA_POR_HUD * encolhe());
}

// The smaller the scale, the more units fit: a stage of 1280 by 720 at 0.5 holds 2560 by 1440.
Vec2 Hud::tela() const { return palco().tamanho() / escala_hud(); }

void Hud::ajustar() {
    // Before `montar` there is nothing to place.
    if (!raiz) return;
    const double z = escala_hud();
    raiz->escala = {z, z};
    // The size is divided by the scale that the node carries, so after scaling it covers the stage
    // exactly. The windows below follow the same rule with `j`.
    raiz->por_lugar({{}, tela()});
    cantos->posicionar();
    avisos->posicionar();
    const double j = escala_janelas();
    for (Controle* c : {static_cast<Controle*>(janelas), static_cast<Controle*>(popups)}) {
        c->escala = {j, j};
        c->por_lugar({{}, palco().tamanho() / j});
    }
}

void Hud::em_predio(bool dentro) {
    // Under fingers the bar stays in buildings too. With a mouse it goes unless the data say
    // false; a missing entry counts as true.
    if (!toque && JS::nz(dados().obter("game")["interiorEsconderBarraPC"], true).logico(true))
        barra->mostrar(!dentro);
}

// --- every frame ---

void Hud::mostrar_fps() { fps_->mostrar(JS::v(config().s["showFps"])); }

void Hud::ao_quadro(double dt) {
    // The text is made only while it can be seen.
    if (fps_->mostrado()) fps_->por_texto(frase("%s FPS", palco().quadros_por_segundo()));
    desde_o_tique_ += dt;
    if (desde_o_tique_ < TIQUE_S) return;
    // Starts from zero instead of keeping the rest, so a long frame brings one tick and not
    // several. With frames of 0.03 s the fourth one ticks at 0.12.
    desde_o_tique_ = 0;
    tique();
}

void Hud::tique() {
    unit->personagem();
    regiao->regiao();
    unit->buffs();
    if (jogo.guia) Pocoes::tick(jogo);
}

// --- telling the player something ---

void Hud::escrever(const Dito& d) {
    // Lines can arrive while there is no hero to hold up the sign.
    if (jogo.jogador && fala_de_mochila_cheia(d.texto)) jogo.jogador->cheia_mostrar();
    const LinhaDoChat l{.canal = "sistema", .texto = d.texto, .erro = d.nega, .so_log = d.so_log};
    chat->dizer(l);
    // A refusal is shown on the screen even when the chat is open. Other lines appear there only
    // while the chat is folded, and not if they are meant for the log alone.
    if (d.nega || (chat->dobrado() && !d.so_log)) avisos->dito_tela(d);
}

void Hud::chamar(std::string texto) {
    chat->dizer({.canal = "sistema", .texto = std::move(texto), .chama = true});
}

void Hud::toast_mostrar(std::string titulo, std::string sub) {
    avisos->manchete.dizer(std::move(titulo), std::move(sub));
}
void Hud::clarao(Cor cor, double segundos) { avisos->clarao(cor, segundos); }
void Hud::confirmar(std::string texto, std::function<void()> ao_sim, std::string sim, std::string nao) {
    avisos->confirmar(std::move(texto), std::move(ao_sim), std::move(sim), std::move(nao));
}

// --- what the server says ---

void Hud::ouvir(const std::string& tipo, const Valor& d) {
    // The order of the branches matters for "aviso": "chama" goes before "soLog", and the plain
    // notice comes last, or it would catch both.
    if (tipo == "chat") {
        const std::string canal = JS::ou(d["canal"], "local");
        // A message that names no channel counts as local. Whether the line is the player's own is
        // told by the sender's id, not by the name.
        chat->dizer({.canal = canal,
                     .texto = d["texto"].texto(),
                     .nome = d["nome"].texto(),
                     .para = d["para"].texto(),
                     .papel = d["papel"].texto(),
                     .eu = d["de"].vista() == jogo.jid});
        social->renovar(canal);
    } else if (tipo == "aviso" && JS::v(d["chama"])) {
        chamar(d["texto"].texto());
    } else if (tipo == "aviso" && JS::v(d["soLog"])) {
        // The showing needs a hero; the log gets the line either way.
        if (jogo.jogador) mostrar_parte(jogo, d);
        jogo.anotar(d["texto"].texto());
    } else if (tipo == "aviso") {
        jogo.dizer(d["texto"].texto());
    } else if (tipo == "evento:anuncio") {
        avisos->anuncio_evento(d);
    } else if (tipo == "pvp:area") {
        regiao->por_area_pvp(d);
    } else if (tipo == "pvp:pk") {
        regiao->por_pk(JS::v(d["on"]));
    } else if (tipo == "passe:missao") {
        jogo.dizer(frase("⚔ Missão do passe concluída: %s (+%s XP)", d["nome"], d["xp"]));
    } else if (tipo == "passe:xp") {
        // Rising a level and extra gold are tested apart, so one message can bring both lines.
        if (d["subiu"].real() > 0)
            jogo.dizer(
                frase("⚔ Passe de Batalha: nível %s! Os prêmios do nível estão piscando na Loja (H) → Passe.",
                      d["nivel"]));
        if (JS::v(d["ouroExtra"]))
            jogo.dizer(frase("⚔ Passe de Batalha: nível extra! +%s de ouro.", d["ouroExtra"]));
    } else if (tipo == "bestiario") {
        // One message may hold several entries, and each gets its own line. The title is added
        // only where the entry has one.
        for (const Valor& m : d["l"].elementos())
            jogo.dizer(frase("Bestiário, %s %{vitória|vitórias}: %s.%s", fmt(m["kills"].real()), m["texto"],
                             JS::v(m["titulo"]) ? frase(" Título: %s.", m["titulo"]) : ""));
    } else if (tipo == "correio:nova") {
        jogo.dizer(frase("Correio: carta nova de %s — \"%s\". Abra em qualquer caixa de correio das cidades.",
                         JS::ou(d["de"], "?"), d["assunto"]));
    } else if (tipo == "correio:novas") {
        jogo.dizer(frase(
            "Correio: você tem %s %{carta não lida|cartas não lidas}. Abra em qualquer caixa de correio das cidades.",
            JS::ou(d["n"], 0)));
    }
}
