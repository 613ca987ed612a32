// The whole game as one player sees it: the capital on a market day, where sixty people run about, a fight
// against thirty monsters at the side of ten others, a boss with forty heroes around it, and forty ships under
// sail. The client's own work for a frame has to stay under 3 ms. With FOTO=FOLDER each of them leaves a picture.
#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>
#include <functional>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "motor/palco/palco.h"

namespace {

constexpr Vec2 CAPITAL(1880 * 32, 1330 * 32), CAMPO(399 * 32, 1519 * 32), MAR(482 * 32, 1630 * 32);
constexpr double QUADRO = 1.0 / 60;

// Lia in the world, and what the server would tell her.
class Partida {
  public:
    Partida(Vec2 onde, int jogadores) : onde_(onde), jogadores_(jogadores) {
        estado().iniciar(dic({{"classId", "ini_mago"}, {"level", 12}, {"hp", 400}, {"mana", 200}}));
        jogo.jid = "p1";
        jogo.iniciar("CHR_HEROI_INI_MAGO_v01", onde);
        jogo.jogador->nome = "Lia";
        jogo.criar<Hud>(jogo);
        const char* classes[] = {"mage", "warrior", "healer", "arqueiro", "assassin", "druida"};
        for (int i = 0; i < jogadores; ++i)
            rede().mensagem.emitir("jog+", dic({{"id", "p" + std::to_string(i + 2)},
                                                {"nome", "Andarilho " + std::to_string(i)},
                                                {"classe", classes[i % 6]},
                                                {"nivel", 45},
                                                {"gn", "Corvos do Vale"},
                                                {"faccao", i % 2 ? "zavivu" : "rerez"}}));
    }

    void passar() {
        if (quadro++ % 6 == 0) andar();
        palco.quadro(QUADRO);
    }

    // `cada` is what happens before each frame.
    void medir(
        benchmark::State& medida, const char* nome, const std::function<void()>& cada = [] {}) {
        for (int i = 0; i < 60; ++i) cada(), passar();
        for (auto _ : medida) {
            cada(), passar();
            medida.SetIterationTime(palco.contas().trabalho_ms / 1000);
        }
        medida.counters["draw calls"] = palco.contas().chamadas;
        medida.counters["drawn"] = palco.contas().visuais;
        if (const char* pasta = std::getenv("FOTO"))
            gravar_imagem(palco.foto(), std::string(pasta) + "/" + nome + ".png");
    }

    Palco palco{{.titulo = "medidas", .largura = 1920, .altura = 1080, .sincronizar = false}};
    Jogo& jogo = palco.raiz().criar<Jogo>();
    int quadro = 0;
    std::string navio;  // what the others sail

  private:
    void andar() const {
        const Valor j = lista();
        for (int i = 0; i < jogadores_; ++i) {
            const double volta = quadro / 60.0 + i;
            const Vec2 p = onde_ + Vec2::do_angulo(volta, 60 + i * 7);
            j.juntar(lista({"p" + std::to_string(i + 2), std::round(p.x), std::round(p.y),
                            std::cos(volta) > 0 ? "down" : "up", "walk", barco(volta), 0, 80, 60, 0, 0}));
        }
        rede().mensagem.emitir("vis", dic({{"j", j}}));
    }

    // They go round her, each with his bow ahead.
    Valor barco(double volta) const {
        if (navio.empty()) return 0;
        return dic({{"t", navio}, {"d", RegrasBarcos::rumo_de(std::remainder(volta + PI / 2, 2 * PI))}, {"s", "n"}});
    }

    const Vec2 onde_;
    const int jogadores_;
};

void dia_de_feira(benchmark::State& medida) { Partida(CAPITAL, 60).medir(medida, "dia_de_feira"); }
BENCHMARK(dia_de_feira)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

// All of them press in on her; she hits five times a second and is hit three times.
void luta_com_trinta(benchmark::State& medida) {
    constexpr int MONSTROS = 30;
    constexpr double VIDA = 1e6;
    Partida p(CAMPO, 10);
    const char* nomes[] = {"Rato-de-Rede", "Ratazana de Cais", "Goblin Pidão", "Goblin de Bodoque",
                           "Goblin Fiscal de Praia"};
    const auto lugar = [&](int i) {
        return CAMPO + Vec2::do_angulo(i * 2.4 + p.quadro / 400.0, 34 + i * 6).arredondado();
    };
    const Valor novos = lista();
    for (int i = 0; i < MONSTROS; ++i)
        novos.juntar(dic({{"id", "w" + std::to_string(i)},
                          {"d", dic({{"r", "REG_AER_10"}, {"n", nomes[i % 5]}})},
                          {"x", lugar(i).x},
                          {"y", lugar(i).y},
                          {"hp", VIDA},
                          {"max", VIDA},
                          {"st", "a"},
                          {"dir", "down"}}));
    rede().mensagem.emitir("mobs:v", dic({{"mapa", "mundo"}, {"n", novos}}));
    p.medir(medida, "luta_com_trinta", [&] {
        if (p.quadro % 12 == 0) {
            const Valor l = lista();
            for (int i = 0; i < MONSTROS; ++i)
                l.juntar(lista({"w" + std::to_string(i), lugar(i).x, lugar(i).y, VIDA * (1 - i / 40.0), "a",
                                "down", i % 5 == p.quadro / 12 % 5}));
            rede().mensagem.emitir("mobs:v", dic({{"mapa", "mundo"}, {"l", l}}));
            const auto& mobs = p.jogo.monstros->mobs;
            p.jogo.monstros->selecionado = mobs[0];
            p.jogo.combate->hit_mob(mobs[static_cast<size_t>(p.quadro / 12 % 4)], 40);
        }
        if (p.quadro % 20 == 0) {
            estado().character.por("hp", 300.0);
            rede().mensagem.emitir("jog:golpe", dic({{"de", "w1"}, {"dano", 7}, {"k", "m"}}));
        }
    });
}
BENCHMARK(luta_com_trinta)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

// It does one thing after the other, twice as fast as in the game; she strikes, and is struck.
void chefe_com_quarenta(benchmark::State& medida) {
    Partida p(CAMPO, 40);
    const Vec2 dele = CAMPO - Vec2(0, 120);
    p.jogo.chefe->chamar("melada", dele, Ret::ao_redor(CAMPO, {900, 600}));
    const Valor onde = dic({{"chefe", "melada"}, {"x", dele.x}, {"y", dele.y}, {"agg", true}, {"fase", 1}});
    rede().mensagem.emitir("chefe:pos", onde);
    p.medir(medida, "chefe_com_quarenta", [&] {
        if (p.quadro % 12 == 0) {
            rede().mensagem.emitir("chefe:pos", onde);
            p.jogo.combate->hit_mob(p.jogo.monstros->do_id("ch:melada"), 40);
            rede().mensagem.emitir("chefe:vida", dic({{"chefe", "melada"}, {"hp", 50000}, {"max", 65000}}));
        }
        if (p.quadro % 50) return;
        estado().character.por("hp", 300.0);
        const Valor acao = onde.clonar();
        acao.por("i", p.quadro / 50 % 3), acao.por("seed", p.quadro);
        acao.por("bx", dele.x), acao.por("by", dele.y), acao.por("alvo", "p1");
        acao.por("ax", CAMPO.x), acao.por("ay", CAMPO.y);
        rede().mensagem.emitir("chefe:acao", acao);
    });
}
BENCHMARK(chefe_com_quarenta)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

// She is at the helm of a galleon herself.
void quarenta_navios(benchmark::State& medida) {
    Partida p(MAR, 40);
    p.navio = "galeao";
    estado().character.por("ship", dic({{"type", "CHR_NAVIO_GALEAO_v01"}, {"hp", 20000}, {"maxHp", 20000}}));
    p.jogo.barco->voltar_a(MAR);
    p.medir(medida, "quarenta_navios");
}
BENCHMARK(quarenta_navios)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

// So many farms as fit within sight, half of each a pen. They may add 1 ms to the frame without them.
void entre_fazendas(benchmark::State& medida) {
    Partida p(CAMPO, 0);
    const Valor l = lista();
    for (int i = 0; i < medida.range(0); ++i) {
        const bool grande = i % 4 == 0;
        l.juntar(dic({{"id", "faz" + std::to_string(i)},
                      {"kind", grande ? "M" : "P"},
                      {"size", grande ? 16 : 8},
                      {"x", CAMPO.x / 32 - 88 + i % 10 * 18},
                      {"y", CAMPO.y / 32 - 86 + i / 10 * 18},
                      {"ownerId", "p9"},
                      {"ownerNick", "Rosa Vento"},
                      {"quadras",
                       grande ? dic({{"2,1", "cercado"}, {"2,2", "cercado"}, {"3,2", "cercado"}}) : dic()}}));
    }
    rede().aviso("fazenda:lista").emitir(dic({{"l", l}}));
    p.medir(medida, medida.range(0) ? "entre_fazendas" : "sem_fazendas");
}
BENCHMARK(entre_fazendas)->Arg(0)->Arg(95)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);

}  // namespace
