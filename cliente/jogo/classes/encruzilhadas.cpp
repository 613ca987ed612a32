/*
 * Opens the window for the subclass or the third class by itself: shortly after entering, after a
 * rise in level, and after a mission frees the subclass. All three lead to abrir_se, which puts
 * itself off during a fight and opens at most one window, the subclass first.
 */
#include "cliente/jogo/classes/encruzilhadas.h"

#include <algorithm>
#include <utility>

#include "cliente/base/estado.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/classes/regras_terceira.h"

namespace {

constexpr double AO_CHEGAR_S = 2.5, DEPOIS_DA_MISSAO_S = 0.6, OLHAR_S = 0.9, DEPOIS_DE_SUBIR_S = 1.1;

}  // namespace

std::vector<std::string> Encruzilhadas::subclasses() {
    const Valor& id = estado().character["classId"];
    if (!RegrasClasses::inicial(id.vista())) return {};
    auto todas = RegrasClasses::de(id.vista());
    todas.erase(todas.begin());  // what he is
    return todas;
}

bool Encruzilhadas::subclasse_pendente() {
    return std::ranges::any_of(subclasses(), [](const std::string& id) {
        // The rule answers with what stands in the way, so a false answer means that he may
        // choose.
        return !RegrasClasses::pode_escolher(estado().character, id);
    });
}

double Encruzilhadas::nivel_da_subclasse() { return RegrasClasses::cfg()["nivelEscolha"].real(20); }

void Encruzilhadas::ao_entrar() {
    // Noted before the watch starts, so the level he arrives with does not count as a rise.
    nivel_ = estado().nivel();
    depois(AO_CHEGAR_S, [this] { abrir_se(); });
    cada(OLHAR_S, [this] { olhar_nivel(); });
    if (MissoesCliente* missoes = janelas_.hud.jogo.missoes)
        missoes->subclasse_liberada.ligar(
            vida(), [this](const std::string&) { depois(DEPOIS_DA_MISSAO_S, [this] { abrir_se(); }); });
}

void Encruzilhadas::olhar_nivel() {
    // The new level is stored in any case; a rise of several levels between two looks asks once.
    const double antes = std::exchange(nivel_, estado().nivel());
    if (nivel_ > antes) depois(DEPOIS_DE_SUBIR_S, [this] { abrir_se(); });
}

void Encruzilhadas::abrir_se() {
    // Nobody chooses for good in the middle of a fight, not even between two blows of a boss.
    const Jogo& jogo = janelas_.hud.jogo;
    if (jogo.em_batalha() || (jogo.chefe && jogo.chefe->lutando())) {
        // espera_ keeps a single retry in line however many callers come during the fight. It is
        // lowered before the retry, which can then line up the next one.
        if (!std::exchange(espera_, true)) depois(OLHAR_S, [this] { espera_ = false, abrir_se(); });
        return;
    }
    const auto abrir = [this](const char* id) {
        if (!janelas_.aberta(id)) janelas_.abrir(id);
    };
    if (subclasse_pendente()) return abrir("subclasse");
    if (!RegrasTerceira::pode(estado().character)) abrir("terceira");
}
