#include "cliente/jogo/jogo.h"

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/efeitos_outros.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/som_jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/cores_vivas.h"
#include "cliente/mundo/mundo.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/palco.h"

bool Jogo::modo_leve() { return config().get_("modoLeve").logico(); }

void Jogo::aplicar_fps() {
    if (ambiente("ORV_SEM_LIMITE_FPS") == "1") return;
    const Valor r = dados().obter("game")["render"];
    double fps = r["fpsMax"].real();
    if (const double leve = r["modoLeve"]["fpsMax"].real(); modo_leve() && leve > 0)
        fps = leve;
    else if (em_toque() && r["fpsMaxCelular"].eh_numero())
        fps = r["fpsMaxCelular"].real();
    palco().limitar_quadros(static_cast<int>(fps));
}

void Jogo::iniciar(const std::string& cid, Vec2 pos, const std::string& dir) {
    aplicar_fps();
    net = &criar<NetJogo>(*this);
    net->mudou.ligar(vida(), [this] { trocar_skin(); });

    mundo = &criar<Mundo>();
    jogador = &mundo->objetos.criar<Jogador>(cid);
    jogador->facing = jogador->ator->dir = dir;
    jogador->posicao = pos;
    camera = &criar<CameraJogo>(jogador);
    camera->limites =
        Ret(0, 0, mundo->mapa.largura_tiles() * Mundo::T, mundo->mapa.altura_tiles() * Mundo::T);
    camera->posicao = pos;
    camera->tornar_atual();
    clima = &criar<Clima>(*mundo, jogador);
    mostrar_como_escolhido();
    config().ao_mudar.ligar(vida(), [this] {
        aplicar_fps();
        mostrar_como_escolhido();
    });
    outros = &criar<Outros>(*this);

    mundo->centro = pos;
    mundo->atualizar(true);
    criar<SomJogo>(*this);
    fx_outros = &criar<EfeitosOutros>(*this);
}

// Only what was set anew: the wheel may have moved the camera since.
void Jogo::mostrar_como_escolhido() {
    const Valor& s = config().s;
    if (const std::string zoom = s["zoomNivel"].texto(); std::exchange(zoom_, zoom) != zoom)
        camera->trocar(zoom);
    const std::tuple cores(s["colorPreset"].texto(), s["colorFx"].real(-1), modo_leve());
    if (std::exchange(cores_, cores) != cores)
        CoresVivas::aplicar(*this, std::get<0>(cores), std::get<1>(cores));
}

void Jogo::ao_quadro(double dt) {
    if (!mundo || !jogador) return;
    mundo->centro = jogador->posicao_global();
    jogador->encoberto = mundo->heroi_encoberto;
    Letreiro::acalmar(mundo->nomes, jogador->letreiro(), dt);
}

void Jogo::trocar_skin() {
    if (!jogador) return;
    const std::string cid = Ator::heroi_de(estado().character);
    if (!jogador->ator || jogador->ator->cid() != cid) jogador->trocar_desenho(cid);
}
