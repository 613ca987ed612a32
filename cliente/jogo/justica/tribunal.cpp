#include "cliente/jogo/justica/tribunal.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/rede/rede.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

namespace {

constexpr const char *JANELA = "julgamento", *CONVITE = "JuriConvite", *CANAL = "juri", *FILA = "social";
constexpr double ATRAS_DA_MESA = 10;  // the judge sits so far below his point
constexpr double SOBRE_A_CABECA = 60;
constexpr double SILENCIO_S = 15;            // past the end of a phase: then the server is asked
constexpr double BEIRA = 12, DO_FUNDO = 64;  // around the window; below it lies the handle of the chat

}  // namespace

void Tribunal::ao_entrar() {
    rede().aviso("juri:convite").ligar(vida(), [this](const Valor& d) { convidar(d); });
    rede().aviso("juri:reu").ligar(vida(), [this](const Valor&) {
        jogo_.dizer("Você foi levado a julgamento: o júri está sendo convocado.");
    });
    for (const char* tipo : {"juri:inicio", "juri:estado"})
        rede().aviso(tipo).ligar(vida(), [this](const Valor& d) { ouvir(d); });
}

// --- who is asked ---

void Tribunal::convidar(const Valor& d) {
    Avisos& avisos = *jogo_.hud()->avisos;
    avisos.tirar_cartao(CONVITE);
    if (JS::v(d["fim"])) return;
    const double seg = JS::ou(d["seg"], 60.0);
    avisos.cartao({.chave = CONVITE,
                   .titulo = "Júri",
                   .texto = kit::marcado("Você foi convocado para o júri de [b]%s[/b]. Aceita? (%s s)",
                                         JS::ou(d["reu"], "?"), seg),
                   .respostas = {{"Aceitar", [this, d] { iniciar(responder(d, true)); }, kit::Tom::Principal},
                                 {"Recusar (sai da fila)", [this, d] { iniciar(responder(d, false)); }}},
                   .segundos = seg});
}

Tarefa<void> Tribunal::responder(Valor convite, bool aceita) {
    const Valor resposta = dic({{"id", convite["id"]}, {"aceitar", aceita}});
    const Valor r = co_await jogo_.net->pedir("juri:responder", resposta);
    jogo_.hud()->janelas->mudou(FILA);  // he is in it no longer
    // Whoever was the last to come sits there already.
    if (aceita && !r["erro"].eh_texto() && !sessao_ && !a_caminho_)
        jogo_.dizer("Você aceitou: aguarde o júri completar.");
}

// --- the court ---

void Tribunal::ouvir(const Valor& d) {
    const Valor& j = d["j"];
    if (!j.eh_dic()) return;
    calado_s_ = 0;
    const bool chamado = j["fase"].vista() != "convocando" || d.tem("id");
    if (!sessao_ && !a_caminho_) {
        // A verdict without a jury, or one that he has left already.
        if (!chamado || d.tem("fimJulgamento")) return;
        papel_ = d["papel"].texto(), j_ = j, fim_ = {}, votou = false;
        return iniciar(sentar());
    }
    // Whoever closed its window to talk is left alone until something else begins.
    const bool avancou = j_["fase"] != j["fase"];
    j_ = j;
    if (d["fimJulgamento"].eh_dic()) fim_ = d["fimJulgamento"], fim_.por("recebe", d["recebe"]);
    if (sessao_ && (avancou || jogo_.hud()->janelas->aberta(JANELA))) abrir_janela();
}

Tarefa<void> Tribunal::sentar() {
    a_caminho_ = true;
    while (jogo_.vida->morto) co_await espera(0.2);  // he wakes first
    de_barco_ = jogo_.barco->dele();
    co_await jogo_.soltar_heroi();
    if (de_barco_) jogo_.barco->esperar();
    a_caminho_ = false;
    // Each trial has a room of its own.
    const double numero = j_["id"].real() * TILE;
    if (!jogo_.interacao->entrar(
            dic({{"room", "julgamento"}, {"label", "Julgamento"}, {"x", TILE}, {"y", numero}})))
        co_return;
    sessao_ = true;
    amarra_ = jogo_.jogador->prender({.por = "juri", .sem_corpo = true});
    if (jogo_.hud()->social->no_juri())
        jogo_.hud()->janelas->fechar(FILA);  // the jailer's: it would hide the court
    jogo_.hud()->janelas->dar_lugar();
    rotular();
    jogo_.hud()->chat->abrir_aba(CANAL);
    abrir_janela();
}

Vec2 Tribunal::lugar() const {
    const Valor& sala = jogo_.interacao->sala->def;
    if (papel_ == "reu") return ponto_de(sala["reu"]);
    if (papel_ == "juiz") return ponto_de(sala["juiz"]) + Vec2(0, ATRAS_DA_MESA);
    size_t eu = 0, jurados = 0;
    for (const Valor& m : j_["membros"].elementos()) {
        if (m["papel"].vista() != "juri") continue;
        if ("p" + JS::texto(m["persId"]) == jogo_.jid) eu = jurados;
        ++jurados;
    }
    const Valor& cadeiras = sala["juri"];
    return ponto_de(cadeiras[eu % std::max<size_t>(1, cadeiras.tamanho())]);
}

// Who sits where, over the heads. Jurors sit too close for their names.
void Tribunal::rotular() {
    const Valor& sala = jogo_.interacao->sala->def;
    const auto um = [&](const char* texto, Vec2 onde, const Valor& nome, Cor cor) {
        const bool eu = onde.distancia(lugar()) <= ATRAS_DA_MESA;
        auto& l = jogo_.cena().nomes->criar<Letreiro>();
        l.linha(0, eu ? "" : nome.texto(), Fontes::letra_do_mundo(11, "#ffffff", "#1a0f08"));
        l.linha(1, eu ? frase("%s (você)", texto) : texto, Fontes::letra_do_mundo(10, cor, "#1a0f08"));
        l.posicao = onde - Vec2(0, SOBRE_A_CABECA);
        l.vez = 10;
    };
    um("RÉU", ponto_de(sala["reu"]), j_["reu"], "#ff8080");
    um("JUIZ", ponto_de(sala["juiz"]) + Vec2(0, ATRAS_DA_MESA), j_["juiz"], "#ffd84a");
    for (const Valor& v : sala["juri"].elementos()) um("JÚRI", ponto_de(v), {}, "#cfe3ff");
}

void Tribunal::ao_quadro(double dt) {
    if (!sessao_) return;
    if (!jogo_.interacao->sala) {  // something stronger took him out: he is not held
        sessao_ = false, amarra_.reset();
        return;
    }
    jogo_.jogador->posicao = lugar();
    jogo_.jogador->facing = jogo_.jogador->ator->dir = "down";
    jogo_.jogador->ator->tocar("idle");
    encostar();
    // A closed window comes back when it is his turn to say something.
    if (minha_vez() && !jogo_.hud()->janelas->aberta(JANELA)) abrir_janela();
    if (fim_.nulo() && JS::agora() > j_["fim"].real() && (calado_s_ += dt) > SILENCIO_S) {
        calado_s_ = 0;
        iniciar(conferir());
    }
}

bool Tribunal::minha_vez() const {
    if (!fim_.nulo()) return true;
    const std::string_view fase = j_["fase"].vista();
    if (papel_ == "juri") return fase == "voto" && !votou;
    return papel_ == "reu" ? fase == "oferta" : fase == "suborno" || fase == "decide";
}

// Nobody sits in a court that the server knows nothing of.
Tarefa<void> Tribunal::conferir() {
    const Valor r = co_await rede().pedir("juri:estado");
    if (!r["ok"].logico() || !sessao_) co_return;
    if (r["j"].eh_dic())
        ouvir(r);
    else if (fim_.nulo())
        encerrar();
}

// --- its window ---

void Tribunal::abrir_janela() {
    JanelasHud& janelas = *jogo_.hud()->janelas;
    janelas.aberta(JANELA) ? janelas.mudou(JANELA) : janelas.abrir(JANELA);
}

// At the side, or below on a phone that stands, and the court in the middle of what is left.
void Tribunal::encostar() {
    const JanelasHud& janelas = *jogo_.hud()->janelas;
    Janela* j = janelas.aberta(JANELA);
    if (!j) return void(janela_ = {});
    const Vec2 tela = janelas.tamanho(), t = j->tamanho();
    const bool em_pe = tela.y > tela.x;
    if (t != janela_) {
        janela_ = t;
        j->posicao = em_pe ? Vec2((tela.x - t.x) / 2, tela.y - t.y - DO_FUNDO)
                           : Vec2(tela.x - t.x - BEIRA, std::max(BEIRA, (tela.y - t.y) / 2 - 40));
    }
    CameraJogo& camera = *jogo_.camera;
    const double ponto_px = palco().pixels().x / tela.x;
    const Vec2 sala = jogo_.interacao->sala->tamanho * camera.zoom, fica = (palco().pixels() + sala) / 2;
    if (em_pe)
        camera.posicao.y += std::max(0.0, fica.y - (j->posicao.y - BEIRA) * ponto_px) / camera.zoom;
    else
        camera.posicao.x += std::max(0.0, fica.x - (j->posicao.x - BEIRA) * ponto_px) / camera.zoom;
}

// --- the end ---

void Tribunal::encerrar() {
    const bool reu = papel_ == "reu", culpado = JS::v(fim_["culpado"]), pago = JS::v(fim_["recebe"]);
    sessao_ = false;
    amarra_.reset();
    j_ = fim_ = {};
    jogo_.hud()->janelas->fechar(JANELA);
    if (jogo_.hud()->chat->aba() == CANAL) jogo_.hud()->chat->abrir_aba("geral");
    if (reu && culpado) {
        jogo_.barco->largar();
        return jogo_.crime->cumprir_pena();
    }
    jogo_.interacao->sair(true);
    if (de_barco_)
        jogo_.barco->voltar_a(jogo_.barco->onde().value_or(jogo_.jogador->posicao));
    else
        jogo_.levar_heroi(jogo_.jogador->posicao);
    jogo_.dizer(reu    ? "Inocente: você foi liberado."
                : pago ? "Sessão encerrada: você voltou e recebeu a recompensa do júri."
                       : "Sessão encerrada: você voltou.");
}
