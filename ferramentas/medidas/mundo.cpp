// The world itself, from the game package: a frame in its busiest town, and a ride through its thickest wood,
// where chunks come and go. Mounting must not take more than 4 ms of a frame.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "cliente/jogador/jogador.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/cores_vivas.h"
#include "cliente/mundo/mundo.h"
#include "comum/medidas.h"
#include "ferramentas/medidas/trabalhado.h"
#include "motor/palco/palco.h"
#include "motor/palco/vista.h"

namespace {

constexpr Vec2 CAPITAL{1880, 1330}, MATA{464, 880};  // tiles
constexpr double RAPIDEZ = 400;                      // pixels a second: as fast as anybody rides

class Lugar : public Visual {
  public:
    Mundo* mundo = nullptr;
    Visual* alvo = nullptr;

    void ao_entrar() override {
        mundo = &criar<Mundo>();
        alvo = &mundo->objetos.criar<Visual>();
        camera_ = &criar<Camera>();
        camera_->tornar_atual();
        criar<Clima>(*mundo, alvo).hora_fixa = 20;
        CoresVivas::aplicar(*this);
    }
    void ir(Vec2 onde) { alvo->posicao = camera_->posicao = mundo->centro = onde; }

  private:
    Camera* camera_ = nullptr;
};

struct Janela {
    Palco palco{{.titulo = "medidas", .largura = 1920, .altura = 1080, .sincronizar = false}};
    Lugar& lugar = palco.raiz().criar<Lugar>();

    static Janela& unica() {
        static Janela* j = new Janela();  // it goes with the program
        return *j;
    }
};

// All that the client does for a frame, but for GPU and screen.
void quadros(benchmark::State& estado) {
    Palco& p = Janela::unica().palco;
    for (int i = 0; i < 5; ++i) p.quadro(1.0 / 60);
    for (auto _ : estado) {
        p.quadro(1.0 / 60);
        estado.SetIterationTime(p.contas().trabalho_ms / 1000);
    }
    estado.counters["draw calls"] = p.contas().chamadas;
    estado.counters["drawn"] = p.contas().visuais;
}

void cidade_a_noite(benchmark::State& estado) {
    Janela& j = Janela::unica();
    j.lugar.ir(CAPITAL * TILE);
    j.lugar.mundo->atualizar(true);
    quadros(estado);
}
BENCHMARK(cidade_a_noite)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(100);

// Having walked to and fro, a player has the most chunks around him; here full of trees.
void mata_fechada(benchmark::State& estado) {
    Janela& j = Janela::unica();
    for (const Vec2 d : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1), Vec2(0, 0)}) {
        j.lugar.ir((MATA + d * 32) * TILE);
        j.lugar.mundo->atualizar(true);
    }
    quadros(estado);
    estado.counters["chunks"] = j.lugar.mundo->carregados();
}
BENCHMARK(mata_fechada)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(100);

// Only the world's own share of each frame: reading, making and letting go of chunks.
void cavalgada(benchmark::State& estado) {
    Janela& j = Janela::unica();
    j.lugar.ligar(false);  // nothing is drawn, and the world moves when it is told to
    Vec2 onde = MATA * TILE;
    j.lugar.ir(onde);
    j.lugar.mundo->atualizar(true);
    double pior = 0;
    int acima = 0;
    for (auto _ : estado) {
        onde.x += RAPIDEZ / 60;
        j.lugar.ir(onde);
        const double comeco = trabalhado_ms();
        j.lugar.mundo->ao_quadro(1.0 / 60);
        const double ms = trabalhado_ms() - comeco;
        pior = std::max(pior, ms), acima += ms > Mundo::orcamento_ms;
        estado.SetIterationTime(ms / 1000);
        j.palco.quadro(1.0 / 60);
    }
    estado.counters["worst ms"] = pior;
    estado.counters["frames over 4 ms"] = acima;
    j.lugar.ligar(true);
}
BENCHMARK(cavalgada)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1500);

}  // namespace
