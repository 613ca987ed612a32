/*
 * Makes two players fight each other in two processes and measures how much life the winner keeps.
 * Ringue holds the server and plays one side; Canto joins that server over a local websocket and
 * plays the other. On the line between them the port goes first, then the second player's
 * character id comes back, and after that each order is answered by an empty sentence. Every order
 * begins with Ringue's clock, and Canto moves its own clock forward to it before acting, so the
 * two games stay in step. A fight dresses, raises, places and heals both players before their
 * Duelistas take turns.
 */
#include "ferramentas/duelos/ringue.h"

#include <poll.h>
#include <unistd.h>

#include <array>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <sstream>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "ferramentas/duelos/duelista.h"
#include "motor/arquivos/arquivos.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"

namespace {

constexpr double QUADRO = 80, DESCANSO = 250;         // ms of a frame: while they fight, and else
constexpr double LONGE = 8 * METRO, FIM_MS = 150000;  // so far apart they begin; nobody waits longer
constexpr Vec2 MEIO{60 * TILE, 16 * TILE};

// The game's own, and its two sides at war: then one may strike the other without being a criminal.
void por_tabelas() {
    // These three tables stay as this process already has them; the other files of the folder
    // replace the table of their name.
    constexpr std::array DO_TESTE{"servidor", "world", "masmorras"};
    for (const auto& arquivo : std::filesystem::directory_iterator("build/pacote/dados")) {
        const std::string nome = arquivo.path().stem().string();
        if (std::ranges::find(DO_TESTE, nome) == DO_TESTE.end())
            dados().trocar(nome, json_ou_nulo(ler_arquivo(arquivo.path().string()).value_or("")));
    }
    // The war is set after the loop, on a copy of the table: a "game" file read later would put
    // its own value back.
    const Valor jogo = dados().obter("game").clonar();
    jogo["faccoes"].por("guerra", true);
    dados().trocar("game", jogo);
}

}  // namespace

// --- the line ---

void Linha::dizer(const std::string& frase) const {
    const std::string tudo = frase + "\n";
    if (write(fd_, tudo.data(), tudo.size()) != std::ssize(tudo)) std::_Exit(0);
}

// Waits without limit for a whole sentence, read byte by byte so that nothing of the next one is
// taken from the line and lost.
std::string Linha::ouvir() const {
    std::string frase;
    for (char c = 0;;) {
        pollfd chegou{fd_, POLLIN, 0};
        // The other process often waits for an answer of the server that lives here. If this one
        // slept until a sentence came, both would wait for each other.
        if (poll(&chegou, 1, 1) <= 0) {
            laco().quadro();
            continue;
        }
        if (read(fd_, &c, 1) != 1) std::_Exit(0);  // the other one has ended
        if (c == '\n') return frase;
        frase += c;
    }
}

// --- the first player, and the ring ---

Ringue::Ringue(Linha linha) : linha_(linha) {
    // Called directly, as the destructor calls TearDown: the ring is used as a plain object.
    SetUp();
    por_tabelas();
    jogo->net->ligar(false);  // their records are not to be saved: they become others again and again
    linha_.dizer(std::to_string(servidor->porta()));
    // Canto sends its id after it has entered the world, so it can already be looked up among
    // those present.
    ele_ = servidor->presentes.do_personagem(std::atoll(linha_.ouvir().c_str()));
    // Client and server each keep the faction. Canto sets its own client's to "rerez" by itself.
    ele_->pers->faccao = "rerez", cx->pers->faccao = jogo->outros->minha_faccao = "zavivu";
    servidor->mundo->anunciar(ele_), servidor->mundo->anunciar(cx);
}

// Returns when the order has been carried out; the answer carries nothing. Sending the clock with
// it is what moves time in the other process.
void Ringue::pedir_ao_outro(const std::string& oque) {
    linha_.dizer(frase("%s %s", JS::relogio(), oque));
    linha_.ouvir();
}

// Time moves here first, so that the order takes the new clock along. Frames are whole: 1000 ms in
// frames of 250 makes four, and a rest shorter than a frame still costs a full one.
void Ringue::passar_juntos(double ms, double quadro_ms, bool lutando) {
    for (; ms > 0; ms -= quadro_ms) {
        demorar(static_cast<int64_t>(quadro_ms));
        laco().quadro();
        palco->quadro(quadro_ms / 1000);
        pedir("ping");
        pedir_ao_outro(lutando ? "lutar" : "passar");
    }
}

// Who fell wakes, and what helped or hurt them ends.
void Ringue::levantar_todos() {
    constexpr int SEGUNDOS = 16;
    // Death is looked at again each second, so one who falls while old harm runs out is raised
    // too. The other client gets up by itself on "passar".
    for (int i = 0; i < SEGUNDOS; ++i) {
        for (const Conexao::Ref& um : {cx, ele_})
            if (servidor->vida->morto(um)) servidor->vida->renascer(um, true);
        passar_juntos(1000, DESCANSO);
        if (jogo->vida->morto) jogo->vida->levantar();
    }
}

double Ringue::lutar(const std::string& meu, const std::string& dele, double nivel, size_t jeito) {
    const auto ser = [&](const Conexao::Ref& um, const std::string& classe) {
        um->estado<HabilidadesServidor::Estado>() = {};
        um->ch.fundir(Duelista::ficha(classe, jeito, nivel));
        um->ch = um->ch.clonar();  // the server looks again only at a new record
    };
    // The sheet goes to the server's two records, to this client and, through "ser", to the other
    // client: both sides must reckon with the same one.
    ser(cx, meu), ser(ele_, dele);
    estado().character.fundir(Duelista::ficha(meu, jeito, nivel));
    pedir_ao_outro(frase("ser %s %s %s", dele, jeito, nivel));
    levantar_todos();

    const auto por_em = [&](const Conexao::Ref& um, Vec2 onde) {
        // The player is set down at once and does not walk there, so the jump is allowed before
        // the new position.
        Seguranca::liberar_salto(*um);
        servidor->mundo->posicao(um, dic({{"mapa", "mundo"}, {"x", onde.x}, {"y", onde.y}}));
    };
    const Vec2 la = MEIO + Vec2(LONGE, 0);
    por_em(cx, MEIO), por_em(ele_, la);
    // The client's posicao lies CENTRO away from the point that the server is given; "estar" takes
    // off the same.
    jogo->jogador->posicao = MEIO - Jogador::CENTRO;
    pedir_ao_outro(frase("estar %s %s", la.x, la.y));
    passar_juntos(1000, DESCANSO);
    // Full life by player: place 0 is the first one's, place 1 the second's. It must be filled
    // before vida is called, which divides by it.
    std::array<double, 2> cheia{};
    const auto vida = [&](const Conexao::Ref& um) {
        return servidor->vida->morto(um) ? 0 : servidor->vida->estado(um).hp / cheia[um == ele_];
    };
    for (const Conexao::Ref& um : {cx, ele_}) {
        servidor->vida->dar_mana(um, 1e9);
        for (int i = 0; i < 8; ++i) servidor->vida->curar(um, 1e9);  // none heals well who has just fought
        cheia[um == ele_] = servidor->vida->estado(um).hp;
    }
    // One frame between healing and the first step.
    passar_juntos(DESCANSO, DESCANSO);

    Duelista eu(*jogo, MundoServidor::jid(*ele_));
    // At 80 ms a frame, 150000 ms are at most 1875 turns. In each turn the first player steps
    // before the other is told to.
    for (const double fim = JS::agora() + FIM_MS; vida(cx) > 0 && vida(ele_) > 0 && JS::agora() < fim;) {
        eu.passo();
        passar_juntos(QUADRO, QUADRO, true);
    }
    jogo->combate->limpar_alvo();
    // Shares of full life, so classes can be compared: 300 left of 1000 against a fallen one gives
    // 0.3, and the reverse gives -0.3. If time runs out, 0.6 against 0.5 gives 0.1.
    return vida(cx) - vida(ele_);
}

// --- the second one ---

void Canto::jogar(Linha linha) {
    por_tabelas();
    const auto pedir = [](const std::string& tipo, const Valor& d = dic()) {
        return esperar(rede().pedir(tipo, d, PACIENCIA_S));
    };
    Palco palco({.largura = 800, .altura = 600, .janela = false});
    // The first sentence on the line is the server's port.
    esperar(rede().conectar("ws://127.0.0.1:" + linha.ouvir(), PACIENCIA_S));
    pedir("conta:convidado");
    // "zavivu" holds for the creation; Ringue turns the record to "rerez" when it hears the id.
    const Valor id =
        pedir("pers:criar",
              dic({{"nome", "Rui"}, {"classe", "ini_guerreiro"}, {"faccao", "zavivu"}}))["personagem"]["id"];
    estado().iniciar(pedir("pers:entrar", dic({{"id", id}}))["dados"]["character"]);
    Jogo& jogo = palco.raiz().criar<Jogo>();
    jogo.iniciar("CHR_HEROI", MEIO);
    jogo.net->ligar(false);
    jogo.outros->minha_faccao = "rerez";
    rede().mandar("pos", dic({{"x", MEIO.x}, {"y", MEIO.y}}));
    linha.dizer(JS::texto(id));

    // The empty answer goes out after the order is done, never before the first one.
    for (std::unique_ptr<Duelista> eu;; linha.dizer("")) {
        std::istringstream dito(linha.ouvir());
        double relogio = 0;
        std::string oque;
        dito >> relogio >> oque;
        // With 5080 sent and 5000 here, 80 ms go by and the stage gets 0.08 s. A clock that is
        // already ahead is not turned back.
        const double passou = std::max(0.0, relogio - JS::relogio());
        demorar(static_cast<int64_t>(passou));
        if (oque == "ser") {
            std::string classe;
            size_t jeito = 0;
            double nivel = 0;
            dito >> classe >> jeito >> nivel;
            estado().character.fundir(Duelista::ficha(classe, jeito, nivel));
            // The next "lutar" builds a new Duelista for the new class.
            eu.reset();
        } else if (oque == "estar") {
            Vec2 onde;
            dito >> onde.x >> onde.y;
            jogo.jogador->posicao = onde - Jogador::CENTRO;
        } else {
            // During a fight the fallen stay down, so that its result stands.
            if (jogo.vida->morto && oque == "passar") jogo.vida->levantar();
            if (oque == "lutar") {
                // The ring holds two players, so the first of the others is the opponent.
                if (!eu) eu = std::make_unique<Duelista>(jogo, jogo.outros->jogadores.begin()->first);
                eu->passo();
            }
            laco().quadro();
            palco.quadro(passou / 1000);
            // The answer is awaited, so the server has heard from this client before Ringue goes
            // on.
            pedir("ping");
        }
    }
}
