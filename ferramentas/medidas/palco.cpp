// A busy town as the client draws it: 49 chunks of ground, 600 figures sorted by depth, 200 names with outlines,
// 500 controls of the HUD. Its own work for a frame has to stay under 3 ms, in under 150 draw calls.
#include <benchmark/benchmark.h>

#include <random>

#include "motor/arquivos/arquivos.h"
#include "motor/palco/controles/controles.h"
#include "motor/palco/corpo.h"
#include "motor/palco/sprite.h"
#include "motor/palco/mosaico.h"
#include "motor/palco/vista.h"

namespace {

// Builds one crowded scene of ground, figures, names and HUD, and measures two things on it. One
// benchmark sways the figures and takes the time the stage reports for its own work in each frame;
// the other adds a single chunk, prepares its layers and takes it away again. Both get the scene
// from Vila::unica(), so either can run alone, and whichever comes first builds it.
constexpr int PEDACO = 32, CAMADAS = 5;

// The generator starts from semente, so the same number gives the same picture in every run. Red
// stays within 0 to 89, green within 80 to 169.
Imagem manchas(int largura, int altura, int semente) {
    Imagem imagem(largura, altura);
    std::minstd_rand sorte(static_cast<unsigned>(semente) + 1);
    for (int i = 0; i < largura * altura; ++i)
        imagem.dados()[i] = {static_cast<uint8_t>(sorte() % 90), static_cast<uint8_t>(80 + sorte() % 90), 60, 255};
    return imagem;
}

struct Vila {
    Palco janela{{.titulo = "medidas", .largura = 1920, .altura = 1080, .sincronizar = false}};
    Telhas telhas;
    std::vector<int32_t> chao = std::vector<int32_t>(PEDACO * PEDACO);
    // Plain pointers to nodes in the tree, good only while the figures stay there.
    std::vector<Sprite*> figuras;

    Vila() {
        const Textura folha = nova_textura(manchas(512, 512, 1));
        // Cuts the sheet into 16 by 16 tiles, numbered from 1: i = 17 gives tile 18, at (32, 32).
        for (int i = 0; i < 256; ++i) telhas.por(i + 1, folha.regiao(Ret(i % 16 * 32, i / 16 * 32, 32, 32)));
        // 7 shares no factor with 256, so every 256 cells in a row use each tile once; cell 37
        // gets 259 % 256 + 1 = 4.
        for (size_t i = 0; i < chao.size(); ++i) chao[i] = 1 + static_cast<int32_t>(i * 7 % 256);

        auto& mundo = janela.raiz().criar<Visual>();
        for (int i = 0; i < 49; ++i) pedaco(mundo, Vec2(i % 7, i / 7) * 1024);
        auto& objetos = mundo.criar<Visual>();
        objetos.ordenar_filhos = true;
        auto& nomes = mundo.criar<Visual>();
        nomes.ordem = 50;
        std::minstd_rand sorte(7);
        auto quadros = std::make_shared<Quadros>();
        (*quadros)["anda"] = {cortar_folha(folha, 32, 64, 16), 10};
        for (int i = 0; i < 600; ++i) {
            auto& f = objetos.criar<SpriteAnimado>(quadros);
            f.tocar("anda", i);
            f.ancora = {0.5, 1};
            // Spreads them over x 2600 to 4499 and y 3000 to 4059, about the size of the window,
            // with the camera set near the middle.
            f.posicao = Vec2(sorte() % 1900, sorte() % 1060) + Vec2(2600, 3000);
            figuras.push_back(&f);
            // Every third figure gets a name, 200 in all.
            if (i % 3) continue;
            auto& nome = nomes.criar<Rotulo>("Aventureira " + std::to_string(i), Letra{.tamanho = 12, .contorno = "#05070c", .contorno_largura = 3});
            nome.posicao = f.posicao - Vec2(30, 70);
        }
        auto& camera = mundo.criar<Camera>();
        camera.posicao = {3550, 3540};
        camera.tornar_atual();

        auto& hud = janela.raiz().criar<Controle>();
        hud.camada = 60;
        hud.cobrir();
        auto& grade = hud.criar<Grade>(25, 4);
        for (int i = 0; i < 250; ++i) {
            auto& painel = grade.criar<Painel>(Fundo(Caixa{.fundo = "#0f1420cc", .borda = "#2b3a5c", .largura = 2, .raio = 4}));
            painel.criar<Rotulo>(std::to_string(i * 37));
        }
    }
    void pedaco(No& mundo, Vec2 onde) {
        auto& p = mundo.criar<Visual>();
        p.posicao = onde;
        for (int c = 0; c < CAMADAS; ++c) {
            auto& m = p.criar<Mosaico>();
            m.ordem = -100 + c;
            m.por_telhas(telhas, chao, PEDACO);
        }
    }
    static Vila& unica() {
        static Vila* vila = new Vila();  // it goes with the program
        return *vila;
    }
};

// The whole frame but for GPU and screen.
void quadro_da_vila(benchmark::State& estado) {
    Vila& vila = Vila::unica();
    // Frames outside the measured loop, so that first-time work does not count.
    for (int i = 0; i < 5; ++i) vila.janela.quadro(1.0 / 60);
    double passo = 0;
    for (auto _ : estado) {
        passo += 0.1;
        // Adding i puts the figures out of step, so neighbours change places in depth and the
        // sorting has real work.
        for (size_t i = 0; i < vila.figuras.size(); ++i) vila.figuras[i]->posicao.y += std::sin(passo + static_cast<double>(i));
        vila.janela.quadro(1.0 / 60);
        estado.SetIterationTime(vila.janela.contas().trabalho_ms / 1000);
    }
    // The counters tell of the last frame only.
    estado.counters["draw calls"] = vila.janela.contas().chamadas;
    estado.counters["drawn"] = vila.janela.contas().visuais;
}
BENCHMARK(quadro_da_vila)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(120);

// The ground of one chunk, from the map's numbers to the GPU.
void montar_pedaco(benchmark::State& estado) {
    Vila& vila = Vila::unica();
    for (auto _ : estado) {
        auto& mundo = vila.janela.raiz().criar<Visual>();
        vila.pedaco(mundo, {});
        // Relies on pedaco() adding one child that holds nothing but Mosaico; another kind of
        // layer there would make the cast wrong. No frame runs in this loop, so preparar() is
        // called by hand.
        for (const auto& camada : mundo.filhos()[0]->filhos()) static_cast<Mosaico&>(*camada).preparar();
        // Clearing away stays out of the time, but has to happen in each pass, or chunks would
        // pile up under the root.
        estado.PauseTiming();
        mundo.liberar();
        No::enterrar();
        estado.ResumeTiming();
    }
}
BENCHMARK(montar_pedaco)->Unit(benchmark::kMicrosecond);

}  // namespace
