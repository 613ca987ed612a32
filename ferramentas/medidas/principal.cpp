// The bars are in ARCHITECTURE.md: cloning a character under 60 µs, for one.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/personagem.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/jogo/coleta/coleta_servidor.h"
#include "servidor/jogo/leilao/leilao_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/oficios/servicos_servidor.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

// A character that has played for a while: about 20 KB of JSON.
Valor ficha() {
    const Valor ch =
        dic({{"name", "Lia das Brumas"}, {"level", 87}, {"xp", 123456.5}, {"hp", 812}, {"mana", 301}});
    // Both lists are handles into `ch`: what is added to `bolsa` or `banco` lands in the character
    // itself, so neither has to be put back.
    const Valor bolsa = ch.lista_em("inventory"), banco = ch.lista_em("bankItems");
    // Sixty stacks: where `i` divides by three they go to the bank, which gets 20, and the bag
    // gets 40. Odd `i` carry rolled attributes, so plain and nested slots mix. The fourth in the
    // bag is `i` = 5, a stack of 6, which `mexer_coisas` changes.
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
    // Bounded by the size of the character, not by `i`: filler keys are added until there are 90
    // at the top, so a new field above means one filler less.
    for (int i = 0; ch.tamanho() < 90; ++i) ch.por("chave" + std::to_string(i), i * 1.5);
    return ch;
}

void clonar_ficha(benchmark::State& estado) {
    const Valor ch = ficha();
    // DoNotOptimize keeps the compiler from throwing away a copy that nobody reads. The size in
    // bytes is taken after the loop, outside the measured time.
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
    // The text is written once, before the loop, so that parsing alone is timed.
    const std::string texto = escrever_json(ficha());
    for (auto _ : estado) benchmark::DoNotOptimize(ler_json(texto));
}
BENCHMARK(ler_ficha)->Unit(benchmark::kMicrosecond);

// A server with a new database and one player, on one loop.
struct Mesa {
    // The process id keeps two runs at the same time out of each other's database. Members are
    // built in the order in which they stand here, so this must stay above `servidor`, whose
    // arguments read it.
    std::string arquivo =
        (std::filesystem::temp_directory_path() / ("medidas-" + std::to_string(getpid()))).string();
    // Port 0 lets the system choose a free one; `ligar` asks the server afterwards which it
    // became.
    Servidor servidor{Argumentos({"--porta=0", "--porta-painel=0", "--banco=" + arquivo,
                                  R"(--teste-config={"rede":{"rajada":1e12}})"})};
    Rede rede;
    bool pronta = false;
    Conexao::Ref cx;

    // Static, with a plain pointer: the coroutine is still running while the constructor turns the
    // loop, and it reports back through `pronta`.
    static Tarefa<void> ligar(Mesa* m) {
        const std::string endereco = "ws://127.0.0.1:" + std::to_string(m->servidor.porta());
        m->pronta = co_await m->rede.conectar(endereco);
    }
    // Client and server share this one loop, so nothing moves unless it is turned here. Both sides
    // must be through: the client's `pronta` says that it has connected, and the server must have
    // the connection in its list before `front()` may be read.
    Mesa() {
        if (!servidor.iniciar()) std::exit(1);
        laco().iniciar(ligar(this));
        while (!pronta || servidor.rede.conexoes().empty()) laco().quadro();
        cx = servidor.rede.conexoes().front();
        cx->conta.emplace();  // strangers are shown the door
        // The same 1 is the id of the account and of the character that `com_personagem` inserts,
        // and the one that the benchmarks pass to `mexer` and `ao_evento`.
        cx->conta->id = 1;
    }
    // Built at the first call and kept until the program ends. The benchmarks share it, so what
    // one does to the character or the tables is still there for the next.
    static Mesa& unica() {
        static Mesa mesa;
        return mesa;
    }
    // The body runs before the members are destroyed, so the database is closed by hand before its
    // files go. SQLite may leave a -wal and a -shm beside the main file; removing one that does
    // not exist is no error.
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
        // The arguments are copied into the coroutine's frame, so they outlive the loop that
        // started it. `faltam` itself lives in the caller's iteration, which does not end before
        // each question has counted it down.
        static Tarefa<void> perguntar(Rede* rede, int* faltam) {
            co_await rede->pedir("ping");
            --*faltam;
        }
    };
    for (auto _ : estado) {
        int faltam = juntos;
        // All questions are started before the loop turns again, so with 500 they are under way
        // together. One iteration is the whole batch: its time is that of the last answer.
        for (int i = 0; i < juntos; ++i) laco().iniciar(Um::perguntar(&mesa.rede, &faltam));
        while (faltam > 0) laco().quadro();
    }
    // Counts questions, not batches, so that the rates for 1 and for 500 can be compared.
    estado.SetItemsProcessed(estado.iterations() * juntos);
}
// Real time, because waiting for the socket is part of the answer and would not show in CPU time.
BENCHMARK(pergunta_e_resposta)->Arg(1)->Arg(500)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The player of `Mesa` with that character in the world.
Conexao::Ref com_personagem() {
    Servidor& servidor = Mesa::unica().servidor;
    const Conexao::Ref cx = Mesa::unica().cx;
    // Google Benchmark may call a function several times to find its number of iterations, and
    // several benchmarks come here. Later calls must not insert the rows with id 1 again; they get
    // the character as the last one left him.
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

// A tree that a beginner can cut.
Valor arvore_de_iniciante(Mapa& mapa) {
    // Goes through the map row by row, skips pieces that are not there and props that are no
    // resource, and takes the first one called "Pinho". Without any, the result is an empty value.
    for (int cy = 0; cy < mapa.linhas(); ++cy)
        for (int cx = 0; cx < mapa.colunas(); ++cx) {
            const auto pedaco = mapa.pedaco(cx, cy);
            if (!pedaco) continue;
            for (const Valor& e : pedaco->props.elementos())
                if (const auto m = RegrasColeta::recurso(e["id"].vista()); m && m->nome == "Pinho") return e;
        }
    return {};
}

// The notices leave. The hero stays in the world, though his player never says a word.
void passar_quadro() {
    Mesa& mesa = Mesa::unica();
    laco().quadro();
    if (!mesa.servidor.presentes.tem(mesa.cx)) mesa.servidor.presentes.por(mesa.cx);
}

// A price is paid: the change, the stored record and the notice to the player.
void mexer(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    int64_t bronze = 0;
    for (auto _ : estado) {
        // The number grows with each round, so no round writes what is stored already.
        Mesa::unica().servidor.mex->mexer(
            1, [&](const Valor& ch) { ch.dic_em("currency").por("bronze", ++bronze); }, {.motivo = "loja"});
        // The loop turns while the clock stands: delivering the notices is not part of the price.
        estado.PauseTiming();
        passar_quadro();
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
        passar_quadro();
        estado.ResumeTiming();
    }
}
BENCHMARK(mexer_coisas)->Unit(benchmark::kMicrosecond);

// A tree that never ends, and hands that never tire.
void sem_medida() {
    // Works on copies and swaps them in whole, so the tables in use are not changed under
    // anybody's hands. They stay swapped for the rest of the run, also for the benchmarks after
    // this one; calling it again gives the same tables.
    const Valor recursos = dados().obter("resources").clonar(), regras = dados().obter("servidor").clonar();
    recursos.por("cargas",
                 dic({{"niveis", lista({dic({{"nivel", 1}, {"max", 1e9}, {"min", 5}, {"maxMin", 15}})})}}));
    regras.dic_em("coleta").fundir(dic({{"porMinuto", 1e9}, {"fatorTempoMin", 1e-9}}));
    dados().trocar("resources", recursos);
    dados().trocar("servidor", regras);
}

// One stroke of somebody who cuts a tree.
void golpe_de_machado(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    Servidor& s = Mesa::unica().servidor;
    // The new warrior is not taken back: benchmarks that run later in this process find him in
    // place of the old character.
    if (estado.range(0)) cx->ch = Personagem::novo("Lia", "warrior");  // else one who has played for long
    cx->ch.dic_em("equipment").por("machado", "ITM_FERR_MACHADO_N01");
    sem_medida();
    const Valor arvore = arvore_de_iniciante(*s.mapa);
    const Valor golpe = dic({{"tipo", "lumber"},
                             {"asset", arvore["id"]},
                             {"oid", arvore["oid"]},
                             {"x", arvore["x"]},
                             {"y", arvore["y"]},
                             {"auto", true}});
    for (auto _ : estado) {
        // Each stroke needs its own preparation, off the clock: the game's time moves on without
        // anybody waiting, the first slot is emptied, and he stands at the very spot of the tree.
        estado.PauseTiming();
        passar_quadro();
        JS::desloc += 3000;  // as long as a stroke takes
        cx->ch["inventory"].por(0, Valor());
        auto& pos = cx->estado<Presenca>().pos.emplace();
        pos.x = arvore["x"].real(), pos.y = arvore["y"].real();
        estado.ResumeTiming();
        // A refusal may take far less time than a stroke, so the first one ends the benchmark with
        // its message and no misleading number is left.
        if (const Valor r = s.coleta->coletar(cx, golpe); r.tem("erro"))
            return estado.SkipWithError(r["erro"].texto().c_str());
    }
}
BENCHMARK(golpe_de_machado)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Sixty stacks of ore go into the furnace at once.
void bolsa_cheia_na_fornalha(benchmark::State& estado) {
    constexpr int LUGARES = 60;
    const Conexao::Ref cx = com_personagem();
    Servidor& s = Mesa::unica().servidor;
    const Valor pedido = dic({{"receita", "BARRA_N01"}, {"vezes", "todos"}}),
                ferreiro = dados().obter("items")["shops"]["ferreiro"];
    for (auto _ : estado) {
        estado.PauseTiming();
        passar_quadro();
        const Valor minerio = lista();
        for (int i = 0; i < LUGARES; ++i) minerio.juntar(dic({{"id", "ITM_MIN_N01_v01"}, {"qty", 999}}));
        cx->ch.por("inventory", minerio);
        estado.ResumeTiming();
        // The furnace is reached through `fazer`, so what `progresso` does around it is measured
        // as well.
        const Valor r = s.progresso->fazer(cx, "npc:fundir", [&](const Valor& ch) {
            return s.servicos->producao.fundir({cx, ch, pedido, ferreiro, s.acaso});
        });
        if (r.tem("erro")) return estado.SkipWithError(r["erro"].texto().c_str());
    }
}
BENCHMARK(bolsa_cheia_na_fornalha)->Unit(benchmark::kMicrosecond);

// What the season adds to it.
void golpe_no_passe(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    Servidor& s = Mesa::unica().servidor;
    const Valor golpe = dic({{"t", "coletar"}, {"tipo", "lumber"}, {"qtd", 1}});
    // Each event has a transaction of its own, whose cost is part of the result.
    for (auto _ : estado) s.banco.transacao([&] { s.passe->ao_evento(1, cx->ch, golpe); });
}
BENCHMARK(golpe_no_passe)->Unit(benchmark::kMicrosecond);

// What the player's game sends every few seconds.
void salvar(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    const Valor ch = ficha();
    // Name and class are made to agree with the row that `com_personagem` inserted. The character
    // then travels as JSON text inside the message, built once, so each round saves the same
    // content.
    ch.por("name", "Lia"), ch.por("classId", "");
    const Valor m =
        dic({{"dados", escrever_json(dic({{"character", ch}}))}, {"forcar", true}});
    VivoServidor& vivo = *Mesa::unica().servidor.vivo;
    for (auto _ : estado) {
        vivo.salvar(cx, m);
        vivo.gravar_pendente(cx);  // when it had to wait its turn
    }
}
BENCHMARK(salvar)->Unit(benchmark::kMicrosecond);

// A hundred thousand offers of everything that there is, searched by all that players may ask for.
void procurar_no_leilao(benchmark::State& estado) {
    const Conexao::Ref cx = com_personagem();
    Servidor& s = Mesa::unica().servidor;
    const auto itens = dados().obter("items")["items"].chaves();
    const char* raridades[] = {"Incomum", "Raro", "Épico"};
    // Filled at the first call and kept for the second argument and for repeated calls. One
    // transaction holds all the rows, which spares a commit for each.
    if (s.banco.valor("SELECT COUNT(*) FROM leilao").inteiro() == 0) {
        s.banco.transacao([&] {
            // Even rows have a rarity: 0 is Incomum, 2 Épico, 4 Raro; odd ones have none. 7919
            // shares no factor with 100000, so each price from 0 to 99,999 comes up once, in
            // scattered order: 0, 7919, 15838 …
            for (size_t i = 0; i < 100000; ++i)
                s.banco.inserir(
                    "INSERT INTO leilao (persId, persNome, itemId, meta, qtdInicial, qtd, precoUnit, criado, "
                    "expira) VALUES (1, 'Lia', ?, ?, 9, 9, ?, 1, 9e15)",
                    {itens[i * 7 % itens.size()], i % 2 ? Valor() : dic({{"rarity", raridades[i % 3]}}),
                     i * 7919 % 100000});
        });
        s.leilao->trocaram_jogadores();
    }
    const Valor tudo = dic(), busca = dic({{"busca", "de"},
                                           {"categoria", "armas"},
                                           {"raridade", "Raro"},
                                           {"nivelMin", 5},
                                           {"nivelMax", 50},
                                           {"pagina", 3}});
    for (auto _ : estado) benchmark::DoNotOptimize(s.leilao->listar(cx, estado.range(0) ? busca : tudo));
    // One more search, off the clock. It shows how many offers matched, for a time means little
    // without it.
    estado.counters["found"] = s.leilao->listar(cx, estado.range(0) ? busca : tudo)["total"].real();
}
BENCHMARK(procurar_no_leilao)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    // What the GPU does is not measured. Where there is none, it would take most of the time.
    if (!std::getenv("FOTO")) setenv("GALLIUM_NOOP", "true", 0);
    // The last argument 0 leaves alone what the caller has set already. These must come before the
    // benchmarks, since the libraries read them when they start.
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
