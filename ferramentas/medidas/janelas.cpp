// Opening each window of the game, built, laid out and drawn. A frame of 60 a second has 16 ms for
// everything, also when its letters are drawn for the first time.
#include <benchmark/benchmark.h>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/medidas.h"
#include "ferramentas/medidas/trabalhado.h"

namespace {

// Of the largest bag, every place holds something else.
Valor mochila_cheia() {
    const Valor r = lista(), itens = dados().obter("items")["items"];
    for (const auto& [id, def] : itens.itens())
        if (r.tamanho() < 60) r.juntar(dic({{"id", id}, {"qty", 1}}));
    return r;
}

double abrir_ms(Palco& palco, JanelasHud& janelas, const std::string& id) {
    const double antes = trabalhado_ms();
    janelas.abrir(id);
    const double construir = trabalhado_ms() - antes;
    palco.quadro(1.0 / 60);
    const double ms = construir + palco.contas().trabalho_ms;
    janelas.fechar(id);
    palco.quadro(1.0 / 60);
    return ms;
}

void abrir_janela(benchmark::State& medida, const std::string& id) {
    Palco palco({.titulo = "medidas", .largura = 1920, .altura = 1080, .sincronizar = false});
    estado().iniciar(dic({{"classId", "mage"}, {"level", 30}, {"inventory", mochila_cheia()}}));
    auto& jogo = palco.raiz().criar<Jogo>();
    jogo.iniciar(Ator::heroi_de(estado().character), Vec2(430, 1541) * TILE);
    auto& hud = jogo.criar<Hud>(jogo);
    for (int i = 0; i < 10; ++i) palco.quadro(1.0 / 60);
    medida.counters["first time, ms"] = abrir_ms(palco, *hud.janelas, id);
    for (auto _ : medida) medida.SetIterationTime(abrir_ms(palco, *hud.janelas, id) / 1000);
}

[[maybe_unused]] const int REGISTRADAS = [] {
    int quantas = 0;
    for (const auto& t : JanelasHud::tipos()) {
        if (!t.win) continue;
        const std::string id(t.id);
        benchmark::RegisterBenchmark(("abrir_janela/" + id).c_str(), abrir_janela, id)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond)
            ->Iterations(100);
        ++quantas;
    }
    return quantas;
}();

}  // namespace
