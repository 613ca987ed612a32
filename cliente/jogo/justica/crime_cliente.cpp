/*
 * Holds a convicted hero in his cell and lets him out when the sentence is over. Once a second, a
 * check compares what the character says (preso) with where he stands (na_cela): jailed but
 * outside leads through prender to trancar, inside but no longer jailed leads to soltar. The court
 * has its own way in, cumprir_pena. The other methods answer whether a window, a chat channel or a
 * skill is barred to him.
 */
#include "cliente/jogo/justica/crime_cliente.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/pocas_no_chao.h"
#include "cliente/jogo/justica/tribunal.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"

namespace {
constexpr const char* PRESO = "preso";
constexpr const char* FECHADO = "Preso: inventário, troca e skills bloqueados até o fim da pena.";
constexpr double AO_SUL_TILES = 4;  // of the town's middle he is let out
}  // namespace

void CrimeCliente::ao_entrar() {
    criar<PocasNoChao>(jogo_);
    tribunal = &criar<Tribunal>(jogo_);
    cada(1, [this] { a_cada_segundo(); });
}

bool CrimeCliente::preso() { return Personagem::preso(estado().character); }
bool CrimeCliente::em_sessao() const { return tribunal && tribunal->em_sessao(); }
bool CrimeCliente::na_cela() const { return jogo_.interacao->sala && jogo_.interacao->sala->eh_cela(); }

void CrimeCliente::a_cada_segundo() {
    // Ticks that come while prender still waits end here, so it is not started twice.
    if (!jogo_.hud() || jogo_.vida->morto || a_caminho_) return;
    if (!preso()) {
        if (na_cela()) soltar();
        return;
    }
    if (jogo_.buffs->tem_buff(PRESO).nulo())
        jogo_.buffs->marcar(PRESO, estado().character["jailedUntil"].real() - JS::agora(), 1, "Preso");
    // During a session the court has him; Tribunal::encerrar calls cumprir_pena itself after a
    // guilty verdict.
    if (!na_cela() && !em_sessao()) iniciar(prender());
}

// --- the cell ---

Tarefa<void> CrimeCliente::prender() {
    a_caminho_ = true;
    co_await jogo_.soltar_heroi();
    a_caminho_ = false;
    trancar();
}

void CrimeCliente::trancar() {
    if (jogo_.interacao->entrar(dic({{"room", "cela"}, {"label", "Prisão"}})))
        jogo_.dizer(
            "Você está preso: só pode andar dentro da cela. Sem skills, inventário, troca, chat ou teleporte até "
            "acabar a pena (o tempo corre mesmo offline).");
}

// Nothing holds him but the court itself: he is not seen on the way.
void CrimeCliente::cumprir_pena() {
    // If the sentence has already run out by the end of the session, he goes free without seeing
    // the cell.
    if (!preso()) return soltar();
    jogo_.interacao->sair(true);
    trancar();
}

void CrimeCliente::soltar() {
    // Taken before he leaves the room, since the nearest town is sought from this point.
    const Vec2 aqui = jogo_.no_mundo();
    jogo_.interacao->sair(true);
    jogo_.buffs->tirar_buff(PRESO);
    const Valor vilas = dados().obter("world")["net"]["towns"];
    const std::string do_julgamento = estado().character["jailCity"].texto();
    // The town of the trial counts if the world lists it; otherwise the nearest one takes its
    // place.
    const Valor& vila =
        vilas[vilas.tem(do_julgamento) ? do_julgamento : Lugares::cidade_perto(aqui.x, aqui.y)];
    // Towns are given in tiles, so the 4 tiles are added before the sum is turned into pixels.
    if (!vila.nulo()) jogo_.levar_heroi((ponto_de(vila) + Vec2(0, AO_SUL_TILES)) * TILE);
    jogo_.dizer("Pena cumprida: você foi solto na cidade do julgamento.");
}

// --- what a prisoner may not ---

bool CrimeCliente::bloqueia_janela(std::string_view id) {
    constexpr std::string_view FECHADAS[] = {"inventory", "shop", "barco", "skills"};
    if (!preso() || std::ranges::find(FECHADAS, id) == std::end(FECHADAS)) return false;
    jogo_.negar(FECHADO);
    return true;
}

bool CrimeCliente::antes_de_usar(const Valor&) {
    // In court the skill is refused without a word; in jail he is told why.
    if (preso()) jogo_.negar(FECHADO);
    return preso() || em_sessao();
}

bool CrimeCliente::bloqueia_chat(std::string_view canal) {
    if (!preso() || canal == "juri") return false;
    jogo_.negar("Preso: você não pode usar o chat nem mandar mensagens privadas.");
    return true;
}
