// Windows empty and rebuild themselves whole at every change: 1,000 controls have to stand in under 5 ms, with the
// old ones cleared away and everything laid out.
#include <benchmark/benchmark.h>

#include <string>

#include "motor/palco/controles/controles.h"

namespace {

constexpr int LINHAS = 200;  // five controls each

void encher(Coluna& corpo, int volta) {
    for (int i = 0; i < LINHAS; ++i) {
        auto& linha = corpo.criar<Linha>(8);
        linha.criar<Figura>(Textura(), Vec2(32, 32));
        auto& nome = linha.criar<Rotulo>("Espada de Aço de Vyrthen");
        nome.cortar(), nome.crescer();
        // Numbers change from one build to the next, and are new to the text engine.
        linha.criar<Rotulo>(std::to_string(i * 37 + volta));
        linha.criar<Botao>("Comprar", [] {});
    }
}

void reconstruir_janela(benchmark::State& estado) {
    Palco palco({.janela = false});
    auto& janela = palco.raiz().criar<Painel>(tema().moldura);
    janela.por_lugar({40, 40, 560, 500});
    auto& corpo = janela.criar<Rolagem>().criar<Coluna>(4);
    int volta = 0;
    for (auto _ : estado) {
        corpo.liberar_filhos();
        encher(corpo, ++volta);
        palco.quadro(0.016);
    }
}
BENCHMARK(reconstruir_janela)->Unit(benchmark::kMillisecond);

// A text that stays where it is costs nothing; one that changes is measured, and its window laid out again.
void mudar_um_texto(benchmark::State& estado) {
    Palco palco({.janela = false});
    auto& corpo = palco.raiz().criar<Coluna>(4);
    encher(corpo, 0);
    auto& relogio = corpo.criar<Rotulo>();
    int64_t n = 0;
    for (auto _ : estado) {
        relogio.por_texto(std::to_string(++n));
        corpo.arrumar();
    }
}
BENCHMARK(mudar_um_texto)->Unit(benchmark::kMicrosecond);

}  // namespace
