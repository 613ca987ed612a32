/*
 * The teleport is two questions to the server with a charge between them: `usar` checks what
 * forbids it, `carregar` asks to begin and keeps the hero at a named job, and `ir` asks for the
 * place and moves him. The end of the cooldown lies in the character as `teleUniAte`, written from
 * the replies and read before the next use. Apart from that, `ao_quadro` looks at the ground under
 * him at intervals and lets him drown.
 */
#include "cliente/jogo/teleporte/tele_universal.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr const char* TRABALHO = "teleporte";
constexpr double CARREGAR_S = 5, FOLGA_PX = 6, OLHAR_A_CADA_S = 0.3;
constexpr Vec2 MEIO{0, -30};  // of the light around him
constexpr double ACIMA_DOS_PES = 5;

Valor ajustes() { return dados().obter("game")["teleporteUniversal"]; }
std::string nome_dele() { return JS::ou(ajustes()["nome"], "Teleporte"); }

}  // namespace

// Gives the first reason against it, as text for the player; an empty text means that he may.
std::string TeleUniversal::impedido() const {
    const Valor& ch = estado().character;
    if (!jogo_.masmorras->dentro.nulo()) return "Na masmorra não dá: o teleporte é só no mundo aberto.";
    if (jogo_.barco->dentro || !jogo_.naval->a_bordo.nulo() || !jogo_.veiculos->carona.nulo())
        return "Desça do barco antes de usar o teleporte.";
    if (!jogo_.veiculos->atual().nulo()) return "Desça do transporte antes de usar o teleporte.";
    if (RegrasItens::leva_pacote(ch)) return "Teleporte bloqueado: você está levando um pacote.";
    if (Personagem::preso(ch)) return "Preso: sem teleporte até o fim da pena.";
    // `teleUniAte` is a moment in milliseconds. Rounding up keeps the text from saying 0 s: 1500
    // ms left reads as 2 s.
    if (const double falta = ch["teleUniAte"].real() - JS::agora(); falta > 0)
        return frase("%s em recarga: %d s.", nome_dele(), std::ceil(falta / 1000));
    return {};
}

void TeleUniversal::usar() {
    Trabalho& trabalho = *jogo_.jogador->trabalho;
    if (trabalho.fazendo(TRABALHO)) {
        trabalho.parar();
        return jogo_.dizer("Teleporte cancelado.");
    }
    // While the server is being asked the job has not begun yet, so only `pedindo_` keeps a second
    // press from asking twice.
    if (pedindo_ || jogo_.vida->morto) return;
    if (const std::string nao = impedido(); !nao.empty()) return jogo_.dizer(nao);
    jogo_.interromper_coleta("");
    iniciar(carregar());
}

// Asks for the job by name, so that other work of the hero goes on.
void TeleUniversal::cancelar() {
    if (Trabalho& trabalho = *jogo_.jogador->trabalho; trabalho.fazendo(TRABALHO)) trabalho.parar();
}

Tarefa<void> TeleUniversal::carregar() {
    pedindo_ = true;
    const Valor r = co_await jogo_.net->pedir("tele:iniciar");
    pedindo_ = false;
    // Taken before the error is looked at: a refusal may bring the end of the cooldown as well.
    if (r["recAte"].eh_numero()) estado().character.por("teleUniAte", r["recAte"]);
    if (JS::v(r["erro"])) co_return;

    const double segundos = ajustes()["carregarSeg"].real(CARREGAR_S);
    jogo_.dizer(frase("%s: carregando… fique parado %s s.", nome_dele(), segundos));
    const Trabalho::Fim fim = co_await jogo_.jogador->trabalho->fazer(
        {.por = TRABALHO, .ms = segundos * 1000, .cor = "#7fd8ff", .folga_px = FOLGA_PX});
    if (fim == Trabalho::Fim::Feito) co_return co_await ir();
    // `Parado` stays silent, for `usar` has then told the player itself and `cancelar` is meant to
    // say nothing.
    if (fim != Trabalho::Fim::Parado) jogo_.dizer("Teleporte cancelado: você se mexeu ou levou um golpe.");
}

Tarefa<void> TeleUniversal::ir() {
    const Valor r = co_await jogo_.net->pedir("tele:ir");
    if (JS::v(r["erro"])) co_return;
    estado().character.por("teleUniAte", r["recAte"]);
    // The bar wants the time that is left, the character keeps the moment at which it ends.
    jogo_.hud()->acoes->recarga("TELE_UNI", r["recAte"].real() - JS::agora());
    const auto& luz = Fx::parte("", JS::ou(ajustes()["fxCarga"], "FX_CUSTOM_TELETRANSPORTE_CHEGADA"));
    // The same light plays twice, where he leaves and where he arrives; `posicao` is read anew
    // after the move.
    Fx::tocar(jogo_, luz, jogo_.jogador->posicao + MEIO, {.ms = 60});
    jogo_.levar_heroi(ponto_de(r));
    Fx::tocar(jogo_, luz, jogo_.jogador->posicao + MEIO, {.ms = 60});
}

// --- drowning ---

bool TeleUniversal::na_agua() const {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo || jogo_.vida->morto || jogo_.jogador->preso() ||
        jogo_.barco->dentro || !jogo_.naval->a_bordo.nulo() || !jogo_.veiculos->carona.nulo())
        return false;
    const Vec2 pe = jogo_.jogador->posicao;
    Mapa& mapa = jogo_.mundo->mapa;
    // Both the feet and a point 5 px above them must be on open water, so the very edge of a shore
    // does not count.
    return mapa.agua_aberta(pe.x, pe.y) && mapa.agua_aberta(pe.x, pe.y - ACIMA_DOS_PES);
}

void TeleUniversal::ao_quadro(double dt) {
    olhar_em_ -= dt;
    if (olhar_em_ > 0) return;
    olhar_em_ = OLHAR_A_CADA_S;
    // One dry look starts the count again. It takes two wet ones in a row, 0.3 s apart, so
    // brushing the water for a moment does not kill.
    na_agua_ = na_agua() ? na_agua_ + 1 : 0;
    if (na_agua_ < 2) return;
    na_agua_ = 0;
    jogo_.vida->morrer("afogamento (não dá para andar sobre a água sem barco)");
}
