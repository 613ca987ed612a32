// A crowd of players for a running server. Each enters as a guest, makes a character, walks about with some
// twenty others, and saves and asks for signs of life as the game does.
//
//   build/carga --servidor-url=ws://localhost:8080 --jogadores=3000 --segundos=60 --lutam=0.5
//
// They leap to where their groups stand, as no hero can, so the server must not judge their steps:
//
//   orvanth --servidor --teste-config='{"seguranca": {"movimento": {"folgaAPe": 0}}}'
//
// `--lutam` lets that share of them fight: they go for monsters near them, kill, loot, die and get up again.
// `--colhem` lets that share stand among trees and cut them; the server must run in test mode, which gives
// them their axes. `--plantam` lets that share sow, water and uproot a bed of their own, as fast as they may.
// `--navegam` sails boats, `--negociam` puts things up for auction, looks through the offers and takes its own
// back. All of them together fill a world:
//
//   build/carga --jogadores=3000 --lutam=0.5 --colhem=0.15 --plantam=0.1 --navegam=0.1 --negociam=0.15
//
// A crowd keeps itself waiting. So some forty of them, spread among the others, play in a process of their own, and
// the pings are theirs. These forty read all that they are told, the others only what they heed.
//
// Ends with one line of JSON: `jogadores` that were in the world, `ping_p50_ms`, `ping_p99_ms`, `caidos`
// (connections lost), `abates` (monsters killed), `golpes` (strokes at trees, work on beds, deals), and of
// the server `quadro_p99_ms` and `ocupado` (null unless it runs in test mode).
#include <sys/mman.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <map>
#include <memory>
#include <new>
#include <thread>

#include "cliente/rede/rede.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/quina.h"
#include "comum/regras/fazendas/terra_publica.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/tempo/laco.h"

namespace {

constexpr int GRUPO = 21;              // each sees twenty others
constexpr double ENTRE_GRUPOS = 2500;  // pixels; nobody sees as far as from one group to the next
constexpr double PASSO_PX = 14, RODA_PX = 300, VOLTA = 2 * 3.14159265;
constexpr double POS_S = 0.1, PING_S = 1, SALVAR_S = 5;
constexpr double BRACO_PX = 60, CACA_PX = 900, GOLPE_S = 0.6, ACORDAR_S = 2.5;
constexpr double GOLPE_DE_MACHADO_S = 1.9, ALCANCE_PX = 180;
constexpr size_t ARVORES_MIN = 3;
constexpr int ENTRE_HORTAS = 8;   // tiles
constexpr int NA_PORTA_MAX = 30;  // so many come in at the same time
constexpr double ASSENTAR_S = 2;  // from the last one's entry to the first measure
constexpr int POR_FIO = 500, QUADROS_POR_SEGUNDO = 200;
constexpr int CALMOS = 40;
constexpr size_t PINGS_MAX = 1 << 17;  // those forty for an hour

// Trees that can be cut from one place.
struct Bosque {
    struct Arvore {
        std::string oid, pid;
        double x = 0, y = 0;
    };
    double x = 0, y = 0;
    std::vector<Arvore> arvores;
};

// What a player does all day.
enum class Papel { ANDA, LUTA, COLHE, PLANTA, NAVEGA, NEGOCIA };

// What has happened so far, in memory that both processes write.
struct Placar {
    std::atomic<int> na_porta{0}, no_mundo{0}, caidos{0}, recusados{0}, abates{0}, golpes{0}, sem_golpe{0};
    std::atomic<bool> medindo{false};
    std::atomic<size_t> pings{0};
    std::array<std::atomic<double>, PINGS_MAX> pings_ms{};
};
Placar& placar() {
    static auto* const memoria =
        mmap(nullptr, sizeof(Placar), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    static Placar& um = *new (memoria) Placar;
    return um;
}

// What the threads share. Values (`Valor`) belong to one thread, so these are plain texts and numbers.
struct Multidao {
    std::string url;
    std::string sorteio;  // makes names that no other run used
    std::string classe, faccao;
    std::vector<std::pair<double, double>> lugares;

    std::vector<std::pair<Papel, double>> partes;  // of all players; the others just walk
    std::vector<std::pair<double, double>> aguas;
    std::vector<Bosque> bosques;
    std::vector<Quina> hortas;

    int jogadores = 0;
    bool calmo(int i) const { return i % std::max(1, jogadores / CALMOS) == 0; }
    double parte(Papel p) const {
        for (const auto& [qual, quantos] : partes)
            if (qual == p) return quantos;
        return 0;
    }
    // Of a hundred players in a row each part has its share.
    Papel papel(int i) const {
        double ate = 0;
        for (const auto& [qual, quantos] : partes)
            if (i % 100 + 0.5 < (ate += quantos * 100)) return qual;
        return Papel::ANDA;
    }
    // Where the i-th player cuts trees; null for all others.
    const Bosque* bosque_de(int i) const {
        return papel(i) == Papel::COLHE && !bosques.empty()
                   ? &bosques[static_cast<size_t>(i) % bosques.size()]
                   : nullptr;
    }

    // The corner of the i-th player's bed; null for who has none.
    const Quina* horta_de(int i) const {
        return papel(i) == Papel::PLANTA && static_cast<size_t>(i) < hortas.size()
                   ? &hortas[static_cast<size_t>(i)]
                   : nullptr;
    }
    // Round what he walks or sails.
    std::pair<double, double> lugar_de(int i) const {
        const auto grupo = static_cast<size_t>(i / GRUPO);
        return papel(i) == Papel::NAVEGA && !aguas.empty() ? aguas[grupo % aguas.size()] : lugares[grupo];
    }
};

struct Lugar {
    double x = 0, y = 0;
    double distancia(const Lugar& o) const { return std::hypot(x - o.x, y - o.y); }
};

// One player. Its character is as the server gave it at the entry.
struct Jogador {
    Rede rede;
    Valor ch;
    bool perdido = false, morto = false;
    Lugar aqui;
    std::map<std::string, Lugar> monstros;  // alive, as he sees them
};

// The middles of groups that have only land under them, or only water.
std::vector<std::pair<double, double>> rodas(Mapa& mapa, bool agua) {
    const auto serve = [&](double x, double y) {
        for (int i = 0; i < 12; ++i)
            if (mapa.agua_aberta(x + RODA_PX * std::cos(VOLTA * i / 12),
                                 y + RODA_PX * std::sin(VOLTA * i / 12)) != agua)
                return false;
        return true;
    };
    std::vector<std::pair<double, double>> r;
    for (double y = ENTRE_GRUPOS / 2; y < mapa.altura_tiles() * TILE; y += ENTRE_GRUPOS)
        for (double x = ENTRE_GRUPOS / 2; x < mapa.largura_tiles() * TILE; x += ENTRE_GRUPOS)
            if (serve(x, y)) r.emplace_back(x, y);
    return r;
}

// One for each group, on dry land as long as there is any.
std::vector<std::pair<double, double>> escolher_lugares(size_t quantos) {
    Mapa mapa(Mapa::Uso::REGRAS);
    auto r = rodas(mapa, false);
    // They are beginners: the tamest places first.
    std::ranges::stable_sort(r, {}, [&](const auto& onde) {
        return Lugares::faixa(Lugares::regiao(mapa.regiao_em(onde.first, onde.second))).first;
    });
    for (size_t i = 0; r.size() < quantos; ++i)
        r.emplace_back(static_cast<double>(i % 20) * ENTRE_GRUPOS,
                       static_cast<double>(i / 20) * ENTRE_GRUPOS);
    return r;
}

std::vector<Bosque> escolher_bosques(size_t quantos) {
    std::vector<Bosque> r;
    Mapa mapa(Mapa::Uso::REGRAS);
    for (int cy = 0; cy * mapa.CH < mapa.altura_tiles() && r.size() < quantos; ++cy)
        for (int cx = 0; cx * mapa.CH < mapa.largura_tiles() && r.size() < quantos; ++cx) {
            const auto pedaco = mapa.pedaco(cx, cy);
            if (!pedaco) continue;
            std::vector<Bosque::Arvore> arvores;
            for (const Valor& e : pedaco->props.elementos()) {
                const std::string pid = e["id"].texto();
                const Valor regiao = Lugares::regiao(mapa.regiao_em(e["x"].real(), e["y"].real(), true));
                if (RegrasColeta::tipo_da_peca(pid) == "lumber" && regiao.eh_dic() &&
                    RegrasColeta::no_de(regiao, "lumber", pid, 1).erro.empty())
                    arvores.push_back({e["oid"].texto(), e["id"].texto(), e["x"].real(), e["y"].real()});
            }
            // Nobody cuts another's trees: who has none left does nothing that could be measured.
            while (!arvores.empty()) {
                Bosque b{arvores.back().x, arvores.back().y + 20, {}};
                std::erase_if(arvores, [&b](const Bosque::Arvore& a) {
                    const bool perto = std::hypot(a.x - b.x, a.y - b.y) < ALCANCE_PX;
                    if (perto) b.arvores.push_back(a);
                    return perto;
                });
                if (b.arvores.size() >= ARVORES_MIN) r.push_back(std::move(b));
            }
        }
    return r;
}

std::vector<Quina> escolher_hortas(size_t quantas) {
    std::vector<Quina> r;
    Mapa mapa(Mapa::Uso::REGRAS);
    for (int cy = 0; cy < mapa.linhas() && r.size() < quantas; ++cy)
        for (int cx = 0; cx < mapa.colunas() && r.size() < quantas; ++cx)
            for (int j = cy * mapa.CH; j < (cy + 1) * mapa.CH; j += ENTRE_HORTAS)
                for (int i = cx * mapa.CH; i < (cx + 1) * mapa.CH; i += ENTRE_HORTAS)
                    if (terra_publica(mapa, i, j) && terra_publica(mapa, i + 1, j) &&
                        terra_publica(mapa, i, j + 1) && terra_publica(mapa, i + 1, j + 1))
                        r.push_back({i, j});
    return r;
}

std::string classe_inicial() {
    for (const Valor& c : dados().obter("classes")["classes"].elementos())
        if (JS::v(c["inicial"]) && !(c["habilitada"].eh_logico() && !c["habilitada"].logico()))
            return c["id"].texto();
    return "warrior";
}

std::string faccao_aberta() {
    const Valor faccoes = dados().obter("game")["faccoes"];
    for (const auto& [id, f] : faccoes["lista"].itens())
        if (JS::v(faccoes["ativo"]) && !JS::v(f["fechada"])) return std::string(id);
    return "";
}

// Letters only, as names want them.
std::string nome_de(const Multidao& m, int i) {
    std::string nome = "C" + m.sorteio;
    for (int n = i; nome.size() < 14 && n >= 0; n = n / 26 - 1) nome += static_cast<char>('a' + n % 26);
    return nome;
}

std::string hora_iso() {
    const std::time_t agora = std::time(nullptr);
    std::tm partes{};
    char t[32];
    std::strftime(t, sizeof t, "%Y-%m-%dT%H:%M:%S.000Z", gmtime_r(&agora, &partes));
    return t;
}

// As a guest with a new character. Gives what the server answered last.
Tarefa<Valor> entrar(Multidao* m, int i, Jogador* j) {
    // Each its own address: the server counts guests by address.
    const std::string ip =
        "10." + std::to_string(i >> 16) + "." + std::to_string(i >> 8 & 255) + "." + std::to_string(i & 255);
    // Players have machines of their own: this one unpacks only what its heroes heed.
    if (!m->calmo(i)) j->rede.ignorar("vis");
    if (!m->calmo(i) && m->papel(i) != Papel::LUTA) j->rede.ignorar("mobs:v");
    if (!co_await j->rede.conectar_tentando(m->url + "/?ip=" + ip)) co_return dic({{"erro", "sem conexão"}});
    j->rede.conexao_mudou.ligar([j](bool ligada) { j->perdido = !ligada; });

    const Valor faccao = m->faccao.empty() ? Valor() : Valor(m->faccao);
    const Valor novo = dic({{"nome", nome_de(*m, i)}, {"classe", m->classe}, {"faccao", faccao}});
    Valor r = co_await j->rede.pedir("conta:convidado");
    if (!r.tem("erro")) r = co_await j->rede.pedir("pers:criar", novo);
    const Valor quem = dic({{"id", r["personagem"]["id"]}, {"faccao", faccao}});
    if (!r.tem("erro")) r = co_await j->rede.pedir("pers:entrar", quem);
    j->ch = r["dados"]["character"];
    co_return r;
}

// --- those who fight ---

void ver_monstros(Jogador& j, const Valor& m) {
    for (const Valor& n : m["n"].elementos())
        if (n["st"].vista() != "x") j.monstros[n["id"].texto()] = {n["x"].real(), n["y"].real()};
    for (const Valor& l : m["l"].elementos()) {
        const std::string id = l[0].texto();
        if (l[4].vista() == "x")
            j.monstros.erase(id);
        else if (const auto ele = j.monstros.find(id); ele != j.monstros.end())
            ele->second = {l[1].real(), l[2].real()};
    }
    for (const Valor& id : m["s"].elementos()) j.monstros.erase(id.texto());
}

Tarefa<void> morrer(std::shared_ptr<Jogador> j) {
    if (std::exchange(j->morto, true)) co_return;
    co_await j->rede.pedir("jogador:morri");
    co_await espera(ACORDAR_S);
    co_await j->rede.pedir("jog:renascer");
    j->morto = false;
}

void ouvir_luta(const std::shared_ptr<Jogador>& j) {
    const std::weak_ptr<Jogador> eu = j;
    j->rede.aviso("mobs:v").ligar([eu](const Valor& d) {
        if (const auto j = eu.lock()) ver_monstros(*j, d);
    });
    j->rede.aviso("jog:golpe").ligar([eu](const Valor& d) {
        const auto j = eu.lock();
        if (j && JS::v(d["id"]))
            j->rede.mandar("jog:vida", dic({{"g", lista({dic({{"id", d["id"]}, {"final", d["dano"]}})})}}));
    });
    j->rede.aviso("jog:morte").ligar([eu](const Valor&) {
        if (const auto j = eu.lock()) laco().iniciar(morrer(j));
    });
    j->rede.aviso("mob:mortes").ligar([eu](const Valor& d) {
        placar().abates += static_cast<int>(d["l"].tamanho());
        if (const auto j = eu.lock()) j->ch.por("level", d["nivel"]), j->ch.por("xp", d["xp"]);
    });
}

const std::pair<const std::string, Lugar>* mais_perto(const Jogador& j) {
    const std::pair<const std::string, Lugar>* r = nullptr;
    for (const auto& m : j.monstros)
        if (!r || m.second.distancia(j.aqui) < r->second.distancia(j.aqui)) r = &m;
    return r;
}

Tarefa<void> lutar(std::shared_ptr<Jogador> j) {
    for (int64_t k = 1; !j->perdido; ++k) {
        const auto* alvo = mais_perto(*j);
        if (alvo && !j->morto && alvo->second.distancia(j->aqui) <= BRACO_PX) {
            const double dano = std::max(1.0, std::floor(RegrasHab::max_basico(j->ch, 1) / 2));
            const Valor golpe = dic({{"id", alvo->first},
                                     {"d", dic({{"sv", 1}})},
                                     {"g", lista({dano})},
                                     {"c", 0},
                                     {"x", alvo->second.x},
                                     {"y", alvo->second.y}});
            j->rede.mandar("mob:golpes", dic({{"l", lista({golpe})}, {"k", k}}));
        }
        co_await espera(GOLPE_S);
    }
}

// --- those who cut trees, plant, sail and trade ---

template <class F>
Tarefa<void> dar(Multidao* m, Valor id, F o_que) {
    Rede mestre;
    if (!co_await mestre.conectar_tentando(m->url)) co_return;
    co_await mestre.pedir("teste:admin");
    const Valor quem = dic({{"id", id}});
    const Valor r = co_await mestre.pedir("teste:ch", quem);
    const Valor ch = r["ch"];
    o_que(ch);
    const Valor troca = dic({{"id", id}, {"ch", ch}});
    co_await mestre.pedir("teste:mexer", troca);
}

Tarefa<void> cortar(Multidao* m, const Bosque* b, std::shared_ptr<Jogador> j, Valor id) {
    co_await dar(m, id,
                 [](const Valor& ch) { ch.dic_em("equipment").por("machado", "ITM_FERR_MACHADO_N01"); });
    for (size_t i = 0; !j->perdido;) {
        const Bosque::Arvore& a = b->arvores[i % b->arvores.size()];
        const Valor golpe = dic(
            {{"tipo", "lumber"}, {"oid", a.oid}, {"asset", a.pid}, {"x", a.x}, {"y", a.y}, {"auto", true}});
        const Valor r = co_await j->rede.pedir("coleta:coletar", golpe);
        if (!r.tem("erro") && placar().medindo) ++placar().golpes;
        if (r.tem("erro") && placar().sem_golpe++ == 0)
            std::fprintf(stderr, "sem golpe: %s\n", JS::texto(r["erro"]).c_str());
        if (r.tem("erro") || r["ate"].real() > 0) ++i;
        co_await espera(GOLPE_DE_MACHADO_S);
    }
}

Tarefa<void> plantar(Multidao* m, const Quina* c, std::shared_ptr<Jogador> j, Valor id) {
    co_await dar(m, id, [](const Valor& ch) {
        const Valor bolsa = ch.lista_em("inventory");
        bolsa.por(0, dic({{"id", "ITM_SEMENTE_CENOURA_v01"}, {"qty", 999}}));
        bolsa.por(1, dic({{"id", "ITM_BALDE_AGUA_v01"}, {"qty", 1}}));
    });
    while (!j->perdido)
        for (const char* tipo : {"fazenda:plantar", "fazenda:regar", "fazenda:arrancar"}) {
            const Valor aqui = dic({{"fazenda", "PUBLICO"}, {"key", c->chave()}, {"crop", "CENOURA"}});
            const Valor r = co_await j->rede.pedir(tipo, aqui);
            if (!r.tem("erro") && placar().medindo) ++placar().golpes;
            if (r.tem("erro") && placar().sem_golpe++ == 0)
                std::fprintf(stderr, "%s: %s\n", tipo, JS::texto(r["erro"]).c_str());
            co_await espera(GOLPE_DE_MACHADO_S);
        }
}

Tarefa<void> negociar(Multidao* m, std::shared_ptr<Jogador> j, Valor id) {
    co_await dar(m, id, [](const Valor& ch) {
        ch.lista_em("inventory").por(0, dic({{"id", "ITM_SEMENTE_CENOURA_v01"}, {"qty", 999}}));
    });
    Valor anuncio;
    while (!j->perdido)
        for (const char* tipo : {"leilao:vender", "leilao:listar", "leilao:cancelar"}) {
            const Valor pedido = dic({{"slot", 0}, {"qtd", 1}, {"precoUnit", 5}, {"id", anuncio}});
            const Valor r = co_await j->rede.pedir(tipo, pedido);
            if (!r["id"].nulo()) anuncio = r["id"];
            if (!r.tem("erro") && placar().medindo) ++placar().golpes;
            if (r.tem("erro") && placar().sem_golpe++ == 0)
                std::fprintf(stderr, "%s: %s\n", tipo, JS::texto(r["erro"]).c_str());
            co_await espera(GOLPE_DE_MACHADO_S);
        }
}

Tarefa<void> medir_pings(bool calmo, std::shared_ptr<Jogador> j) {
    while (!j->perdido) {
        const int64_t inicio = monotonico_us();
        const Valor pong = co_await j->rede.pedir("ping");
        if (calmo && !pong.tem("erro") && placar().medindo)
            placar().pings_ms[placar().pings++ % PINGS_MAX] =
                static_cast<double>(monotonico_us() - inicio) / 1000;
        co_await espera(PING_S);
    }
}

// Round and round its group's place, ten steps a second; who fights turns aside to the next monster.
Tarefa<void> andar(Multidao* m, int i, std::shared_ptr<Jogador> j) {
    const Bosque* bosque = m->bosque_de(i);
    const Quina* horta = m->horta_de(i);
    const auto [cx, cy] = bosque  ? std::pair(bosque->x, bosque->y)
                          : horta ? std::pair((horta->i + 1.0) * TILE, (horta->j + 1.0) * TILE)
                                  : m->lugar_de(i);
    const bool navega = m->papel(i) == Papel::NAVEGA;
    Monotonico salvar = laco().agora() + static_cast<int64_t>(1000 * SALVAR_S * (i % 50) / 50.0);
    for (int n = i * 7; !j->perdido; ++n) {
        const double angulo = n * PASSO_PX / RODA_PX;
        const double raio = bosque || horta ? 0 : RODA_PX;
        const Lugar roda{cx + raio * std::cos(angulo), cy + raio * std::sin(angulo)};
        const auto* alvo = mais_perto(*j);
        const Lugar para = alvo && alvo->second.distancia({cx, cy}) < CACA_PX ? alvo->second : roda;
        const double falta = para.distancia(j->aqui), passo = std::min(1.0, PASSO_PX / std::max(1.0, falta));
        if (n == i * 7)
            j->aqui = roda;
        else if (!j->morto && (para.x == roda.x || falta > BRACO_PX / 2))
            j->aqui = {j->aqui.x + (para.x - j->aqui.x) * passo, j->aqui.y + (para.y - j->aqui.y) * passo};
        const double x = std::round(j->aqui.x), y = std::round(j->aqui.y);
        const char* dir = para.x < j->aqui.x ? "left" : "right";
        const Valor pos = dic({{"mapa", "mundo"}, {"x", x}, {"y", y}, {"dir", dir}, {"anim", "walk"}});
        if (navega) pos.por("barco", dic({{"t", "bote"}, {"d", para.x < j->aqui.x ? "O" : "L"}, {"s", "n"}}));
        j->rede.mandar("pos", pos);
        if (laco().agora() >= salvar) {
            salvar = laco().agora() + static_cast<int64_t>(1000 * SALVAR_S);
            const Valor tudo = dic({{"schema", 1}, {"savedAt", hora_iso()}, {"character", j->ch}});
            j->rede.mandar("pers:estado", dic({{"dados", escrever_json(tudo)}}));
        }
        co_await espera(POS_S);
    }
    ++placar().caidos;
}

Tarefa<void> jogar(Multidao* m, int i) {
    while (placar().na_porta >= NA_PORTA_MAX) co_await espera(POS_S);
    ++placar().na_porta;
    const auto j = std::make_shared<Jogador>();
    const Valor r = co_await entrar(m, i, j.get());
    --placar().na_porta;
    if (r.tem("erro")) {
        if (placar().recusados++ == 0) std::fprintf(stderr, "recusado: %s\n", JS::texto(r["erro"]).c_str());
        if (j->perdido) ++placar().caidos;
        co_return;
    }
    ++placar().no_mundo;
    laco().iniciar(medir_pings(m->calmo(i), j));
    const Valor id = r["personagem"]["id"];
    const Papel papel = m->papel(i);
    if (const Bosque* b = m->bosque_de(i)) {
        laco().iniciar(cortar(m, b, j, id));
    } else if (const Quina* c = m->horta_de(i)) {
        laco().iniciar(plantar(m, c, j, id));
    } else if (papel == Papel::NEGOCIA) {
        laco().iniciar(negociar(m, j, id));
    } else if (papel == Papel::NAVEGA) {
        co_await dar(m, id, [](const Valor& ch) {
            ch.por(
                "ship",
                dic({{"type", "ITM_PERGAMINHO_BARCO_v01"}, {"hp", 2500}, {"maxHp", 2500}, {"velas", 100}}));
        });
    } else if (papel == Papel::LUTA) {
        ouvir_luta(j);
        j->rede.mandar("mob:eu", dic({{"reset", 1}}));
        laco().iniciar(lutar(j));
    }
    co_await andar(m, i, j);
}

// The server's own figures since the last question; null when it does not tell.
Tarefa<Valor> medir_servidor(Rede* rede) {
    const Valor pedido = dic({{"mod", "servidor"}, {"fn", "medir"}});
    const Valor r = co_await rede->pedir("teste:chamar", pedido);
    co_return r["r"];
}

// Of the pings that are written down.
Valor fracao(double q) {
    const size_t n = std::min(placar().pings.load(), PINGS_MAX);
    std::vector<double> v(placar().pings_ms.begin(),
                          placar().pings_ms.begin() + static_cast<std::ptrdiff_t>(n));
    std::ranges::sort(v);
    return v.empty() ? Valor() : Valor(v[static_cast<size_t>(static_cast<double>(n - 1) * q)]);
}

void comecar(Multidao* m, bool calmos, int de, int ate) {
    for (int i = de; i < ate; ++i)
        if (m->calmo(i) == calmos) laco().iniciar(jogar(m, i));
    laco().rodar(QUADROS_POR_SEGUNDO);
}

Tarefa<void> conduzir(Multidao* m, double segundos) {
    Rede rede;
    if (!co_await rede.conectar_tentando(m->url)) {
        std::fprintf(stderr, "Sem servidor em %s\n", m->url.c_str());
        std::_Exit(1);
    }
    co_await rede.pedir("teste:admin");
    for (int i = 0; i < m->jogadores; i += POR_FIO)
        std::thread(comecar, m, false, i, std::min(m->jogadores, i + POR_FIO)).detach();

    // What counts is the full house, not the crowd at the door.
    const Placar& p = placar();
    while (p.no_mundo + p.recusados < m->jogadores) co_await espera(POS_S);
    co_await espera(ASSENTAR_S);
    co_await medir_servidor(&rede);
    placar().medindo = true;
    std::fprintf(stderr, "MEDINDO: everyone is in the world\n");
    co_await espera(segundos);
    placar().medindo = false;
    const Valor servidor = co_await medir_servidor(&rede);
    const Valor r = dic({{"jogadores", p.no_mundo.load()},
                         {"ping_p50_ms", fracao(0.5)},
                         {"ping_p99_ms", fracao(0.99)},
                         {"quadro_p99_ms", servidor["quadro_p99_ms"]},
                         {"ocupado", servidor["ocupado"]},
                         {"caidos", p.caidos.load()},
                         {"abates", p.abates.load()},
                         {"golpes", p.golpes.load()}});
    std::printf("%s\n", escrever_json(r).c_str());
    std::fflush(stdout);
    // The players vanish as real ones do: without a word.
    std::_Exit(p.no_mundo == m->jogadores && p.caidos == 0 ? 0 : 1);
}

}  // namespace

int main(int argc, char** argv) {
    // As the server: a crowd for which the kernel joins pages holds the whole machine up.
    prctl(PR_SET_THP_DISABLE, 1, 0, 0, 0);
    const Argumentos a(argc, argv);
    const auto numero = [&](const char* nome, double padrao) {
        return JS::ou(Valor(JS::num(a.valor(nome))), padrao);
    };
    Multidao m;
    m.url = JS::ou(a.valor("servidor-url"), "ws://localhost:8080");
    for (auto n = static_cast<unsigned>(std::time(nullptr)) ^ static_cast<unsigned>(getpid()); n > 0; n /= 26)
        m.sorteio += static_cast<char>('a' + n % 26);
    m.classe = classe_inicial(), m.faccao = faccao_aberta();
    m.partes = {{Papel::LUTA, numero("lutam", 0)},
                {Papel::COLHE, numero("colhem", 0)},
                {Papel::PLANTA, numero("plantam", 0)},
                {Papel::NAVEGA, numero("navegam", 0)},
                {Papel::NEGOCIA, numero("negociam", 0)}};
    const int jogadores = m.jogadores = static_cast<int>(numero("jogadores", 100));
    if (m.parte(Papel::NAVEGA) > 0) {
        Mapa mapa(Mapa::Uso::REGRAS);
        m.aguas = rodas(mapa, true);
    }
    if (m.parte(Papel::COLHE) > 0) m.bosques = escolher_bosques(static_cast<size_t>(jogadores));
    if (m.parte(Papel::PLANTA) > 0) m.hortas = escolher_hortas(static_cast<size_t>(jogadores));
    m.lugares = escolher_lugares(static_cast<size_t>(jogadores / GRUPO + 1));
    placar();
    if (fork() == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        comecar(&m, true, 0, jogadores);
    }
    laco().iniciar(conduzir(&m, numero("segundos", 30)));
    laco().rodar(QUADROS_POR_SEGUNDO);
}
