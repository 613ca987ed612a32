#include "cliente/jogo/hud/hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/antibot/antibot_ui.h"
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
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/minimapa.h"
#include "cliente/jogo/missoes/destaque.h"
#include "cliente/jogo/missoes/painel_missao.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/popups.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/rede.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr double TIQUE_S = 0.1;
constexpr double NOTAS_APOS_S = 2.5;
constexpr double BEIRA = 12, DO_PE = BarraXp::ALTURA + 4;
// The screen for which the HUD of a phone is drawn; a smaller one shrinks it, but not without end.
constexpr Vec2 TELEFONE{1280, 720};
constexpr double ENCOLHE_MIN = 0.42;
constexpr double PAINEL_NO_TELEFONE = 1.25;  // its small letters must still be read there
constexpr double JANELA_MAX = 0.78, JANELA_POR_HUD = 1.6;

double tamanho_escolhido() { return JS::ou(config().s["uiScale"], 1); }

double encolhe() {
    const Vec2 tela = tela_css(), para = tela.x >= tela.y ? TELEFONE : Vec2(TELEFONE.y, TELEFONE.x);
    return std::clamp(std::min(tela.x / para.x, tela.y / para.y), ENCOLHE_MIN, 1.0);
}

bool contem_sem_caixa(std::string_view texto, std::string_view parte) {
    const auto igual = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    return std::search(texto.begin(), texto.end(), parte.begin(), parte.end(), igual) != texto.end();
}

// The texts by which modules say that nothing more goes into the bag.
bool fala_de_mochila_cheia(std::string_view t) {
    for (const char* cheia : {"mochila cheia", "inventário cheio", "INVENTÁRIO CHEIO", "inventario cheio"})
        if (contem_sem_caixa(t, cheia)) return true;
    return false;
}

}  // namespace

Hud::Hud(Jogo& j) : jogo(j), toque(em_toque()) {
    nome = "Hud";
    camada = 60;
    cobrir();
}

// --- building ---

void Hud::montar() {
    raiz = &criar<Controle>();
    unit = &raiz->criar<PainelUnidade>(*this);
    regiao = &raiz->criar<PainelRegiao>(*this);
    xp = &raiz->criar<BarraXp>();
    barra = &raiz->criar<Controle>();
    menu = &raiz->criar<MenuHud>(*this);
    chat = &raiz->criar<Chat>(*this);
    fps_ = &rot(*raiz, "", 12, BOM, 800);
    avisos = &raiz->criar<Avisos>(*this);
    acoes = &barra->criar<BarraDeAcoes>(*this);
    minimapa = &raiz->criar<Minimapa>(*this);
    painel_missao = &raiz->criar<PainelMissao>(*this);
    social = &raiz->criar<SocialHud>(*this);
    conversa = &raiz->criar<DialogoNpc>(*this);
    destaque = &criar<Destaque>(*this);
    janelas = &criar<JanelasHud>(*this);
    popups = &criar<Popups>(*this);
    antibot = &criar<AntiBotUi>(*this);
    pad = &criar<ControlePad>(*this);
    if (!toque) return;
    joy = &raiz->criar<Joystick>(*this);
    trava = &raiz->criar<TravaToque>(*this);
}

void Hud::ao_entrar() {
    montar();
    ajustar();
    palco().redimensionou.ligar(vida(), [this] { ajustar(); });
    ligar_modulos();
    ligar_janelas();
    jogo.por_hud(this);

    config().ao_mudar.ligar(vida(), [this] {
        som().volumes();
        ajustar();
        mostrar_fps();
    });
    mostrar_fps();
    sys("Bem-vindo a Orvanth (versão de teste). Espaço ataca, F interage. No porto das vilas de pescadores o "
        "Mestre do "
        "Porto vende o Pergaminho do Barco.");
    sys("Mundo contínuo: ande à vontade — os continentes estão ligados por estradas e o mar cerca tudo.");
}

void Hud::ligar_modulos() {
    if (jogo.net) jogo.net->mensagem.ligar(vida(), [this](const std::string& t) { sys(t); });
    rede().mensagem.ligar(vida(), [this](const std::string& t, const Valor& d) { ouvir(t, d); });
}

void Hud::ligar_janelas() {
    abrir_janela.ligar([this](const std::string& id) { janelas->alternar(id); });
    fechar_janela = [this] { return popups->fechar() || janelas->fechar_da_frente(); };
    if (jogo.net) jogo.net->mudou.ligar(vida(), [this] { janelas->atualizar(); });

    const Valor notas = dados().obter("notas");
    const bool ao_entrar = JS::nz(notas["mostrarAoEntrar"], true).logico(true);
    if (!ao_entrar || notas["notas"].vazio() || ambiente("ORV_SEM_NOTAS") == "1") return;
    depois(NOTAS_APOS_S, [this] {
        if (!janelas->aberta("notas")) janelas->abrir("notas");
    });
}

// --- layout ---

double Hud::escala_hud() const {
    return toque ? encolhe() * dpr() / palco().escala() * tamanho_escolhido() : tamanho_escolhido();
}

double Hud::escala_janelas() const {
    if (!toque) return 1;
    return dpr() / palco().escala() * tamanho_escolhido() * std::min(JANELA_MAX, JANELA_POR_HUD * encolhe());
}

Vec2 Hud::tela() const { return palco().tamanho() / escala_hud(); }

void Hud::ajustar() {
    if (!raiz) return;
    const double z = escala_hud();
    raiz->escala = {z, z};
    raiz->por_lugar({{}, tela()});
    posicionar();
    const double j = escala_janelas();
    for (Controle* c : {static_cast<Controle*>(janelas), static_cast<Controle*>(popups)}) {
        c->escala = {j, j};
        c->por_lugar({{}, palco().tamanho() / j});
    }
}

void Hud::posicionar() {
    const Vec2 tela = this->tela();
    // On a phone that stands, both panels share its width, however large the player wants them.
    const double cabem = (tela.x - 3 * BEIRA) / (PainelUnidade::TAMANHO.x + PainelRegiao::LARGURA);
    const double k = std::min(toque ? PAINEL_NO_TELEFONE : 1, cabem);
    unit->escala = regiao->escala = {k, k};
    unit->posicao = {BEIRA, BEIRA};
    regiao->por_lugar({tela.x - BEIRA - PainelRegiao::LARGURA * k, BEIRA, PainelRegiao::LARGURA, 0});
    xp->por_lugar({0, tela.y - BarraXp::ALTURA, tela.x, BarraXp::ALTURA});
    chat->posicionar(tela);
    avisos->posicionar(tela);
    fps_->posicao = {4, -2};
    if (!toque) {
        const Vec2 m = menu->grade();
        menu->por_lugar({tela - m - Vec2(BEIRA, DO_PE), m});
        return posicionar_barra(chat->posicao.x + chat->tamanho().x + 8, tela.x - m.x - BEIRA - 8);
    }
    // Beside the player's own panel when there is room for the whole row, else below it.
    const double direita = regiao->posicao.x - 10, esquerda = BEIRA + PainelUnidade::TAMANHO.x * k + 10;
    const bool ao_lado = tela.x > tela.y;
    const Vec2 m = menu->fila(ao_lado ? direita - esquerda : direita - BEIRA, ao_lado);
    menu->por_lugar(
        {{ao_lado ? direita - m.x : BEIRA, ao_lado ? BEIRA : 2 * BEIRA + PainelUnidade::ALTURA_COM_BUFFS * k},
         m});
    barra->por_lugar({tela.x - 356, tela.y - BarraXp::ALTURA - 314, 330, 310});
    const double lado = Joystick::lado();
    joy->por_tamanho({lado, lado});
    trava->peca("joy", *joy, {40, tela.y - 36 - lado});
    trava->posicionar(tela);
    arrumar();  // groups are kept inside the screen by their size
    trava->aplicar();
}

// Between chat and menu, a little to the right of the middle; smaller when that is not wide enough.
void Hud::posicionar_barra(double esquerda, double direita) {
    const Vec2 tela = this->tela(), t = barra->minimo();
    const double x = tela.x / 2 + 54 - t.x / 2;
    barra->escala = {1, 1};
    barra->posicao = {x, tela.y - DO_PE - t.y};
    if (t.x <= 0 || (x >= esquerda && x + t.x <= direita)) return;
    const double k = std::clamp((direita - esquerda) / t.x, 0.4, 1.0);
    barra->escala = {k, k};
    barra->posicao = {std::clamp(x, esquerda, std::max(esquerda, direita - t.x * k)),
                      tela.y - DO_PE - t.y / 2 * (1 + k)};
}

void Hud::em_predio(bool dentro) {
    if (!toque && JS::nz(dados().obter("game")["interiorEsconderBarraPC"], true).logico(true))
        barra->mostrar(!dentro);
}

// --- every frame ---

void Hud::mostrar_fps() { fps_->mostrar(JS::v(config().s["showFps"])); }

void Hud::ao_quadro(double dt) {
    if (fps_->mostrado()) fps_->por_texto(frase("%s FPS", palco().quadros_por_segundo()));
    desde_o_tique_ += dt;
    if (desde_o_tique_ < TIQUE_S) return;
    desde_o_tique_ = 0;
    tique();
}

void Hud::tique() {
    unit->personagem();
    regiao->regiao();
    unit->buffs();
}

// --- keys ---

void Hud::ao_evento(Evento& e) {
    if (e.tipo == Evento::Tipo::Tecla && e.baixo && !e.repetida && atalho(e)) e.consumir();
}

bool Hud::atalho(const Evento& e) {
    if (e.tecla == Tecla::Enter || e.tecla == Tecla::PadEnter) {
        chat->escrever();
        return true;
    }
    if (e.tecla == Tecla::Esc)
        for (const auto& fechar : {fechar_dialogo, fechar_janela})
            if (fechar && fechar()) return true;
    for (const MenuHud::Entrada& m : MenuHud::entradas())
        if (tecla_de_nome(JanelasHud::tipo(m.janela)->tecla) == e.tecla) {
            abrir_janela.emitir(m.janela);
            return true;
        }
    return false;
}

// --- telling the player something ---

void Hud::sys(std::string texto, bool erro) {
    if (texto.starts_with(NEGADA)) {
        texto.erase(0, 1);
        erro = true;
    }
    if (jogo.jogador && fala_de_mochila_cheia(texto)) jogo.jogador->cheia_mostrar();
    if (texto == "MOCHILA CHEIA") return;
    erro = erro || rede().erro_recente(texto);
    chat->dizer({"sistema", texto, erro});
    if (erro) avisos->negado_tela(texto);
}

void Hud::toast_mostrar(std::string titulo, std::string sub) {
    avisos->toast_mostrar(std::move(titulo), std::move(sub));
}
void Hud::clarao(Cor cor, double segundos) { avisos->clarao(cor, segundos); }
void Hud::confirmar(std::string texto, std::function<void()> ao_sim, std::string sim, std::string nao) {
    avisos->confirmar(std::move(texto), std::move(ao_sim), std::move(sim), std::move(nao));
}

// --- what the server says ---

void Hud::ouvir(const std::string& tipo, const Valor& d) {
    if (tipo == "chat") {
        const std::string canal = JS::ou(d["canal"], "local");
        chat->dizer({.canal = canal,
                     .texto = d["texto"].texto(),
                     .nome = d["nome"].texto(),
                     .para = d["para"].texto(),
                     .papel = d["papel"].texto(),
                     .eu = d["de"].vista() == jogo.jid});
    } else if (tipo == "aviso") {
        sys(d["texto"].texto());
    } else if (tipo == "evento:anuncio") {
        avisos->anuncio_evento(d);
    } else if (tipo == "pvp:area") {
        regiao->por_area_pvp(d);
    } else if (tipo == "pvp:pk") {
        regiao->por_pk(JS::v(d["on"]));
    } else if (tipo == "correio:nova") {
        sys(frase("Correio: carta nova de %s — \"%s\". Abra em qualquer caixa de correio das cidades.",
                  JS::ou(d["de"], "?"), d["assunto"]));
    } else if (tipo == "correio:novas") {
        sys(frase("Correio: você tem %s carta(s) não lida(s). Abra em qualquer caixa de correio das cidades.",
                  JS::ou(d["n"], 0)));
    }
}
