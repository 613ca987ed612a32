// The bars are in ARCHITECTURE.md: cloning a character under 60 µs, for one.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "comum/js.h"
#include "comum/rede.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/mexer.h"
#include "servidor/servidor.h"
#include "servidor/ficha/vivo_servidor.h"

namespace {

// A character that has played for a while: about 20 KB of JSON.
Valor ficha() {
    const Valor ch =
        dic({{"name", "Lia das Brumas"}, {"level", 87}, {"xp", 123456.5}, {"hp", 812}, {"mana", 301}});
    const Valor bolsa = ch.lista_em("inventory"), banco = ch.lista_em("bankItems");
    for (int i = 0; i < 60; ++i) {
        const Valor slot = dic({{"id", "ITM_ESPADA_" + std::to_string(i)}, {"qty", 1 + i % 20}});
        if (i % 2)
            slot.por("meta", dic({{"rarity", "Épico"},
                                  {"up", i % 20},
                                  {"attrs", lista({dic({{"k", "atq"}, {"v", 0.12}, {"t", 3}}),
                                                   dic({{"k", "vida"}, {"v", 0.07}, {"t", 2}})})}}));
        (i % 3 ? bolsa : banco).juntar(slot);
    }
    const Valor missoes = ch.dic_em("missoesSrv").dic_em("aceitas"), bestiario = ch.dic_em("bestiario");
    for (int i = 0; i < 190; ++i) {
        missoes.por("missao_da_regiao_" + std::to_string(i), dic({{"e", i % 4}, {"c", lista({i, 0, 3})}}));
        bestiario.por("monstro_do_vale_" + std::to_string(i), i * 17);
    }
    for (int i = 0; ch.tamanho() < 90; ++i) ch.por("chave" + std::to_string(i), i * 1.5);
    return ch;
}

void clonar_ficha(benchmark::State& estado) {
    const Valor ch = ficha();
    for (auto _ : estado) benchmark::DoNotOptimize(ch.clonar());
    estado.counters["bytes"] = static_cast<double>(escrever_json(ch).size());
}
BENCHMARK(clonar_ficha)->Unit(benchmark::kMicrosecond);

void escrever_ficha(benchmark::State& estado) {
    const Valor ch = ficha();
    for (auto _ : estado) benchmark::DoNotOptimize(escrever_json(ch));
}
BENCHMARK(escrever_ficha)->Unit(benchmark::kMicrosecond);

void ler_ficha(benchmark::State& estado) {
    const std::string texto = escrever_json(ficha());
    for (auto _ : estado) benchmark::DoNotOptimize(ler_json(texto));
}
BENCHMARK(ler_ficha)->Unit(benchmark::kMicrosecond);

// A server with a new database and one player, on one loop.
struct Mesa {
    std::string arquivo =
        (std::filesystem::temp_directory_path() / ("medidas-" + std::to_string(getpid()))).string();
    Servidor servidor{Argumentos({"--porta=0", "--porta-painel=0", "--banco=" + arquivo,
                                  R"(--teste-config={"rede":{"rajada":1e12}})"})};
    Rede rede;
    bool pronta = false;

    static Tarefa<void> ligar(Mesa* m) {
        const std::string endereco = "ws://127.0.0.1:" + std::to_string(m->servidor.porta());
        m->pronta = co_await m->rede.conectar(endereco);
    }
    Mesa() {
        if (!servidor.iniciar()) std::exit(1);
        laco().iniciar(ligar(this));
        while (!pronta || servidor.rede.conexoes().empty()) laco().quadro();
    }
    static Mesa& unica() {
        static Mesa mesa;
        return mesa;
    }
    ~Mesa() {
        servidor.banco.fechar();
        for (const char* fim : {"", "-wal", "-shm"}) std::filesystem::remove(arquivo + fim);
    }
};

// From the player's question to the answer in hand, over a real socket; `juntos` players' questions at once.
void pergunta_e_resposta(benchmark::State& estado) {
    Mesa& mesa = Mesa::unica();
    const auto juntos = static_cast<int>(estado.range(0));
    struct Um {
        static Tarefa<void> perguntar(Rede* rede, int* faltam) {
            co_await rede->pedir("ping");
            --*faltam;
        }
    };
    for (auto _ : estado) {
        int faltam = juntos;
        for (int i = 0; i < juntos; ++i) laco().iniciar(Um::perguntar(&mesa.rede, &faltam));
        while (faltam > 0) laco().quadro();
    }
    estado.SetItemsProcessed(estado.iterations() * juntos);
}
BENCHMARK(pergunta_e_resposta)->Arg(1)->Arg(500)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The player of `Mesa` with that character in the world.
Conexao::Ref com_personagem() {
    Servidor& servidor = Mesa::unica().servidor;
    const Conexao::Ref cx = servidor.rede.conexoes().front();
    if (cx->pers) return cx;
    servidor.banco.executar("INSERT INTO contas (id, criado) VALUES (1, 1)");
    servidor.banco.executar(
        "INSERT INTO personagens (id, contaId, nome, classe, criado, atualizado) VALUES (1, 1, 'Lia', '', 1, "
        "1)");
    cx->pers.emplace();
    cx->pers->id = 1, cx->pers->nome = "Lia";
    cx->ch = ficha();
    servidor.presentes.por(cx);
    return cx;
}

// A price is paid: the change, the stored record and the notice to the player.
void mexer(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    int64_t bronze = 0;
    for (auto _ : estado) {
        Mesa::unica().servidor.mex->mexer(
            1, [&](const Valor& ch) { ch.dic_em("currency").por("bronze", ++bronze); }, {.motivo = "loja"});
        estado.PauseTiming();
        laco().quadro();  // the notices leave
        estado.ResumeTiming();
    }
}
BENCHMARK(mexer)->Unit(benchmark::kMicrosecond);

// The same for one stack in the bag.
void mexer_coisas(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    int64_t vez = 0;
    for (auto _ : estado) {
        Mesa::unica().servidor.mex->mexer(
            1, [&](const Valor& ch) { ch["inventory"][3].por("qty", 1 + ++vez % 9); }, {.motivo = "loja"});
        estado.PauseTiming();
        laco().quadro();
        estado.ResumeTiming();
    }
}
BENCHMARK(mexer_coisas)->Unit(benchmark::kMicrosecond);

// What the player's game sends every few seconds.
void salvar(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    const Valor ch = ficha();
    ch.por("name", "Lia"), ch.por("classId", "");
    const Valor m =
        dic({{"dados", escrever_json(dic({{"character", ch}, {"position", Valor()}}))}, {"forcar", true}});
    VivoServidor& vivo = *Mesa::unica().servidor.vivo;
    for (auto _ : estado) {
        vivo.salvar(cx, m);
        vivo.gravar_pendente(cx);  // when it had to wait its turn
    }
}
BENCHMARK(salvar)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
