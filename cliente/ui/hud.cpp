/*
 * Ties the HUD to its game: the constructor keeps the reference, asks once whether there is touch
 * and covers the parent on layer 60, and on entering the stage it hands itself over through
 * `por_hud`.
 */
#include "cliente/ui/hud.h"

#include "cliente/jogo/jogo.h"
#include "cliente/ui/tela.h"

Hud::Hud(Jogo& j) : jogo(j), toque(em_toque()) {
    camada = 60;
    cobrir();
}

void Hud::ao_entrar() { jogo.por_hud(this); }
void Hud::ao_quadro(double) {}
void Hud::ao_evento(Evento&) {}

void Hud::sys(std::string, bool) {}
void Hud::toast_mostrar(std::string, std::string) {}
void Hud::clarao(Cor, double) {}
void Hud::confirmar(std::string, std::function<void()>, std::string, std::string) {}
std::vector<Hud::Marca> Hud::grupo_marcas() const { return {}; }
std::optional<Hud::Marca> Hud::rastreio_marca() const { return {}; }
void Hud::em_predio(bool) {}
void Hud::ajustar() {}
double Hud::escala_hud() const { return 1; }
double Hud::escala_janelas() const { return 1; }
