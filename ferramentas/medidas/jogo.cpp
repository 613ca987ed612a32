// The whole game on a market day: the capital, its people, the HUD, and sixty players who run about and are heard
// of ten times a second. The client's own work for a frame has to stay under 3 ms.
#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>

#include "cliente/jogador/jogador.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/hud/hud.h"
#include "comum/rede.h"
#include "motor/palco/palco.h"

namespace {

constexpr Vec2 CAPITAL(1880 * 32, 1330 * 32);
constexpr int JOGADORES = 60;

void relatar(int quadro) {
    const Valor j = lista();
    for (int i = 0; i < JOGADORES; ++i) {
        const double volta = quadro / 60.0 + i;
        const Vec2 onde = CAPITAL + Vec2::do_angulo(volta, 60 + i * 7);
        j.juntar(lista({"p" + std::to_string(i + 2), std::round(onde.x), std::round(onde.y),
                        std::cos(volta) > 0 ? "down" : "up", "walk", 0, 0, 80, 60, 0, 0}));
    }
    rede().mensagem.emitir("vis", dic({{"j", j}}));
}

void dia_de_feira(benchmark::State& medida) {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Palco palco({.titulo = "medidas", .largura = 1920, .altura = 1080, .sincronizar = false});
    estado().iniciar(dic({{"classId", "ini_mago"}, {"level", 12}}));
    auto& jogo = palco.raiz().criar<Jogo>();
    jogo.jid = "p1";
    jogo.iniciar("CHR_HEROI_INI_MAGO_v01", CAPITAL);
    jogo.jogador->nome = "Lia";
    jogo.criar<Hud>(jogo);
    const char* classes[] = {"mage", "warrior", "healer", "arqueiro", "assassin", "druida"};
    for (int i = 0; i < JOGADORES; ++i)
        rede().mensagem.emitir("jog+", dic({{"id", "p" + std::to_string(i + 2)},
                                            {"nome", "Andarilho " + std::to_string(i)},
                                            {"classe", classes[i % 6]},
                                            {"nivel", 45},
                                            {"gn", "Corvos do Vale"},
                                            {"faccao", i % 2 ? "zavivu" : "rerez"}}));
    int quadro = 0;
    const auto passar = [&] {
        if (quadro++ % 6 == 0) relatar(quadro);
        palco.quadro(1.0 / 60);
    };
    for (int i = 0; i < 60; ++i) passar();
    for (auto _ : medida) {
        passar();
        medida.SetIterationTime(palco.contas().trabalho_ms / 1000);
    }
    medida.counters["draw calls"] = palco.contas().chamadas;
    medida.counters["drawn"] = palco.contas().visuais;
    if (const char* foto = std::getenv("FOTO")) gravar_imagem(palco.foto(), foto);
}
BENCHMARK(dia_de_feira)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

}  // namespace
