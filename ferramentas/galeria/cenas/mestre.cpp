/*
 * Puts the hero into the state that a scene needs, by the test commands of a server, so that
 * nothing has to be earned by playing. Most requests run as coroutines over a second connection,
 * which first asks for `teste:admin`; meanwhile the robot lets frames pass until a shared flag, an
 * answer or the client's own state shows the result, and gives up when its patience ends. Changes
 * to the hero himself fetch his record, alter it and send it back whole. Moves have two halves, as
 * both the server and this client must know where he is. The verbs at the end tie the words of a
 * script to all this.
 */
#include "ferramentas/galeria/cenas/mestre.h"

#include <cmath>
#include <cstdlib>
#include <ctime>
#include <memory>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/antibot/antibot_ui.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "ferramentas/galeria/cenas/aventura.h"

namespace {

// How far from his goal `estar` may find him after a leap and still take it as done.
constexpr double PERTO_TILES = 12;

// For words that a verb cannot do without; `numero` is for those that may be left out.
const std::string& palavra(const Roteiro::Oque& oque, size_t i) {
    if (i >= oque.size()) throw RoboPerdido("a word is missing");
    return oque[i];
}
// Only a missing word gives `padrao`. One that is no number gives 0, as `atof` does.
double numero(const Roteiro::Oque& oque, size_t i, double padrao = 1) {
    return i < oque.size() ? std::atof(oque[i].c_str()) : padrao;
}

using Pronto = std::shared_ptr<bool>;

// The coroutine goes on after its caller has returned or thrown, so it takes its arguments by
// value and shares the flag. Without a connection it ends quietly, the flag stays false, and
// `esperar` reports it once patience is over.
Tarefa<void> mudar_ficha(std::string servidor, int64_t quem, std::function<void(const Valor&)> f,
                         Pronto pronto) {
    Rede mestre;
    if (!co_await mestre.conectar(servidor)) co_return;
    co_await mestre.pedir("teste:admin");
    const Valor ele = dic({{"id", quem}});
    const Valor r = co_await mestre.pedir("teste:ch", ele);
    // `f` has to change the record in place, since the same `r["ch"]` is sent back just below.
    f(r["ch"]);
    const Valor troca = dic({{"id", quem}, {"ch", r["ch"]}});
    co_await mestre.pedir("teste:mexer", troca);
    *pronto = true;
}

Tarefa<void> abrir_portao(std::string servidor, std::string mapa, Pronto pronto) {
    Rede mestre;
    if (!co_await mestre.conectar(servidor)) co_return;
    co_await mestre.pedir("teste:admin");
    const Valor qual = dic({{"mapa", mapa}});
    const Valor r = co_await mestre.pedir("teste:portao", qual);
    *pronto = r["ok"].logico();
}

// Has no flag to set: `fazenda` sees the result in the client's own list of farms.
Tarefa<void> dar_fazenda(std::string servidor, Valor qual) {
    Rede mestre;
    if (!co_await mestre.conectar(servidor)) co_return;
    co_await mestre.pedir("teste:admin");
    co_await mestre.pedir("teste:fazenda", qual);
}

// `resposta` stays null until the answer is there, and that is what `mandar` waits for.
Tarefa<void> mandar_pedido(std::string servidor, std::string tipo, Valor dados,
                           std::shared_ptr<Valor> resposta) {
    Rede mestre;
    if (!co_await mestre.conectar(servidor)) co_return;
    co_await mestre.pedir("teste:admin");
    *resposta = co_await mestre.pedir(tipo, dados);
}

// Goes over the player's own connection, unlike the others, because it is he who chooses.
Tarefa<void> escolher(std::string classe, std::shared_ptr<Valor> resposta) {
    const Valor qual = dic({{"classe", classe}});
    *resposta = co_await rede().pedir("classe:escolher", qual);
}

// Afterwards this player's clock goes with the server's, wherever that runs.
Tarefa<void> adiantar(std::string servidor, double ms, Pronto pronto) {
    // A leap in time may keep the server busy far longer than an ordinary request.
    constexpr double PACIENCIA_S = 600;
    Rede mestre;
    if (!co_await mestre.conectar(servidor)) co_return;
    co_await mestre.pedir("teste:admin");
    const Valor quanto = dic({{"ms", ms}});
    const Valor r = co_await mestre.pedir("teste:adiantar", quanto, PACIENCIA_S);
    // An answer without a clock leaves the flag false, so `horas` fails instead of going on with a
    // wrong time.
    if (!JS::finito(r["agora"])) co_return;
    // Adds the gap between both clocks rather than `ms`, so a difference that was there before
    // goes away too.
    JS::desloc += r["agora"].real() - JS::agora();
    *pronto = true;
}

// The number that lies there on the table of a check.
const Controle* achar_pedra(const No& em, Vec2 onde) {
    // Null for a node that is no Controle; its children are searched all the same.
    const auto* c = dynamic_cast<const Controle*>(&em);
    if (c && c->nome == "pedra" && c->contem(onde - c->posicao)) return c;
    // `onde` goes down unchanged, so it is compared with the stone's own `posicao` and not with
    // its place on the screen.
    for (const auto& f : em.filhos())
        if (const Controle* p = achar_pedra(*f, onde)) return p;
    return nullptr;
}

}  // namespace

Mestre::Mestre(Robo& robo, std::string servidor)
    : robo_(robo), jogo_(Aventura(robo).jogo()), servidor_(std::move(servidor)) {}

// Connections and coroutines get on only while frames pass, hence one frame between two looks.
void Mestre::esperar(const std::function<bool()>& pronto) {
    // The deadline is fixed here, so whoever needs more time must raise `paciencia_s` before the
    // call.
    const double ate = palco().tempo() + robo_.paciencia_s;
    while (!pronto()) {
        if (palco().tempo() > ate) throw RoboPerdido("nothing changes: is it a test server?");
        robo_.quadros(1);
    }
}

// `f` is copied into a coroutine that may outlive this call if `esperar` throws, so it must
// capture by value. `pronto` runs only during the wait and may refer to locals.
void Mestre::mudar(const Mudanca& f, const std::function<bool()>& pronto) {
    // Also when he has it already: the next change begins with what this one leaves.
    const auto feita = std::make_shared<bool>(false);
    // The id is what follows the first character of `jid`: one letter and 42 give 42.
    laco().iniciar(mudar_ficha(servidor_, std::atoll(jogo_.jid.c_str() + 1), f, feita));
    // Two conditions: the server has answered, and the change has come back to this client's
    // state.
    esperar([&] { return *feita && pronto(); });
}

void Mestre::horas(double n) {
    const auto pronto = std::make_shared<bool>(false);
    laco().iniciar(adiantar(servidor_, n * HORA_MS, pronto));
    // One more second of patience for each hour to be skipped: `dias 1` may take 24 s longer than
    // other verbs.
    const double paciencia = std::exchange(robo_.paciencia_s, robo_.paciencia_s + n);
    esperar([&] { return *pronto; });
    robo_.paciencia_s = paciencia;
}

void Mestre::ganhar(const std::string& item, double quantos, const std::string& raridade) {
    if (RegrasItens::def(item).nulo()) throw RoboPerdido("there is no " + item);
    // The rarity may carry a number after a plus: `raro+3` gives the rarity `raro` and a `mel` of
    // 3. Without a plus the whole word is the rarity.
    const size_t mais = std::min(raridade.find('+'), raridade.size());
    const Valor meta = raridade.empty() ? Valor() : dic({{"rarity", raridade.substr(0, mais)}});
    // `atoi` starts at the plus itself and reads it as a sign. With an empty `raridade` this is
    // never reached, so `meta` may stay null.
    if (mais < raridade.size()) meta.por("mel", std::atoi(raridade.c_str() + mais));
    const auto tem = [item] { return RegrasItens::contar(estado().character["inventory"], item); };
    // Waits for more than he had, not for a certain number, as he may own some already; `antes` is
    // counted before the request starts.
    mudar([=](const Valor& ch) { RegrasItens::por(ch["inventory"], item, quantos, meta); },
          [tem, antes = tem()] { return tem() > antes; });
}

// Sets the purse to this amount; it does not add to it.
void Mestre::dinheiro(double bronze) {
    mudar([=](const Valor& ch) { ch.dic_em("currency").por("bronze", bronze); },
          [=] { return RegrasItens::bronze(estado().character) == bronze; });
}

void Mestre::ser(int nivel) {
    mudar([=](const Valor& ch) { ch.por("level", nivel), ch.por("xp", 0); },
          [=] { return estado().nivel() == nivel; });
}

// Marks the quests below this level as paid, as if he had played up to there. The level itself
// stays open: `contada 10` pays those up to 9.
void Mestre::contada(int nivel) {
    std::vector<std::string> antes;
    const Valor todas = dados().obter("quests")["quests"];
    for (const Valor& q : todas.elementos())
        if (q["nivel"].real() < nivel) antes.push_back(q["id"].texto());
    // The ids arrive together in one record, so seeing the last of them is enough.
    mudar(
        [=](const Valor& ch) {
            for (const std::string& id : antes) ch.dic_em("missoesSrv").dic_em("pagas").por(id, 1);
        },
        [&] { return JS::v(estado().character["missoesSrv"]["pagas"][antes.back()]); });
}

// He has done what was asked for it, and chooses.
void Mestre::virar(const std::string& classe) {
    const Valor& ch = estado().character;
    // The quest that leads to a subclass is found by its field, so no id has to stand here.
    const auto missao = [] {
        for (const Valor& q : dados().obter("quests")["quests"].elementos())
            if (JS::v(q["subclasse"])) return q["id"].texto();
        return std::string();
    }();
    // This must have arrived before the choice is sent, since the choice goes the way of a player.
    mudar([=](const Valor& c) { c.dic_em("missoesSrv").dic_em("pagas").por(missao, 1); },
          [&] { return JS::v(ch["missoesSrv"]["pagas"][missao]); });
    const auto resposta = std::make_shared<Valor>();
    laco().iniciar(escolher(classe, resposta));
    esperar([&] { return !resposta->nulo(); });
    if (resposta->tem("erro")) throw RoboPerdido(classe + ": " + (*resposta)["erro"].texto());
    // The answer is only checked for an error; the client applies the choice to its own character,
    // and then skin and action bar are renewed to match.
    RegrasClasses::aplicar_escolha(ch, classe);
    jogo_.trocar_skin();
    jogo_.hud()->acoes->refazer();
}

void Mestre::saber(const std::string& profissao, int nivel) {
    // Asked first, because `por` below would otherwise put a misspelt profession into his record.
    if (!estado().character["professions"].tem(profissao))
        throw RoboPerdido("there is no profession " + profissao);
    mudar(
        [=](const Valor& ch) {
            ch["professions"].por(profissao, dic({{"level", nivel}, {"xp", 0}}));
        },
        [=] { return estado().character["professions"][profissao]["level"].inteiro() == nivel; });
}

// Two steps in this order: the mark is on his record and seen here before his own connection
// reports the death.
void Mestre::reu() {
    mudar([](const Valor& ch) { ch.dic_em("pkSrv").por("marcado", true); },
          [] { return estado().character["pkSrv"]["marcado"].logico(); });
    rede().mandar("jogador:morri");
}

// Sends one administrator's request about this hero and returns its answer. `dados` must be a
// dictionary even when there is nothing to say, as his id is written into it, over any `id` that
// the caller gave.
Valor Mestre::mandar(const std::string& tipo, const Valor& dados) {
    dados.por("id", std::atoll(jogo_.jid.c_str() + 1));
    const auto resposta = std::make_shared<Valor>();
    laco().iniciar(mandar_pedido(servidor_, tipo, dados, resposta));
    esperar([&] { return !resposta->nulo(); });
    // A refusal by the server ends the script with the name of the request and the reason.
    if (resposta->tem("erro")) throw RoboPerdido(tipo + ": " + (*resposta)["erro"].texto());
    return *resposta;
}

void Mestre::temporada(const std::string& nome, int dias) {
    constexpr int64_t MEIA_NOITE_S = 3 * 3600;  // of Brasília
    // Three hours are taken off and the rest is read as UTC: at 01:00 UTC it is still 22:00 of the
    // day before there, and that date is used.
    const std::time_t hoje = static_cast<int64_t>(JS::agora() / 1000) - MEIA_NOITE_S;
    char inicio[16];
    std::strftime(inicio, sizeof inicio, "%Y-%m-%d", std::gmtime(&hoje));
    // The new season takes over the levels of the one that the server shows now.
    const Valor niveis = mandar("admin:passe:ver", dic())["niveis"];
    mandar("admin:passe:proxima",
           dic({{"proxima", dic({{"nome", nome}, {"inicio", inicio}, {"dias", dias}, {"niveis", niveis}})}}));
    // It can only be made the current season after it has been stored as the next.
    mandar("admin:passe:ativarProxima", dic({{"forcar", true}}));
}

// Gets the right answer from the test server and enters it as a player would, by keys or by touch,
// so the window itself is tried too.
void Mestre::verificar() {
    const Valor certa = mandar("teste:verificacao", dic())["certa"];
    if (certa.nulo()) throw RoboPerdido("nobody asks him");
    // There are two kinds of check: one has an answer to type, the other gives places to touch in
    // their order.
    if (certa.tem("resp")) {
        robo_.digitar(certa["resp"].vista());
        return robo_.tecla("ENTER");
    }
    for (const Valor& onde : certa["toques"].elementos()) {
        // The places are in the table's own measure. The stone found there is then looked up on
        // the screen, where the finger has to go.
        const Controle* pedra = achar_pedra(*jogo_.hud()->antibot, ponto_de(onde));
        if (!pedra) throw RoboPerdido("a number is not on the table");
        robo_.tocar(robo_.lugar(*pedra).meio());
        robo_.esperar(0.2);
    }
}

void Mestre::estar(Vec2 tile) {
    // A tile's numbers name its corner, so half a tile is added to stand in its middle: 10 becomes
    // 10.5 tiles. Callers who know the exact spot take that half off first.
    const Vec2 px = (tile + Vec2(0.5, 0.5)) * TILE;
    // The server hears of it before the client moves him.
    mandar("teste:levar", dic());
    jogo_.levar_heroi(px);
    robo_.esperar(1);  // the server has a say
    // If the server has put him back, he is far from the goal by now; a few tiles of difference do
    // not matter.
    if (jogo_.jogador->posicao.distancia(px) > PERTO_TILES * TILE)
        throw RoboPerdido("he may not leap: is everybody an administrator there?");
}

// Its coroutine reports nothing, so one more farm in the client's list is the sign of success. The
// count has to be taken before the request starts.
void Mestre::fazenda(const std::string& tipo, Vec2 canto) {
    const size_t antes = jogo_.fazendas->todas().size();
    laco().iniciar(dar_fazenda(
        servidor_,
        dic({{"id", std::atoll(jogo_.jid.c_str() + 1)}, {"kind", tipo}, {"x", canto.x}, {"y", canto.y}})));
    esperar([&] { return jogo_.fazendas->todas().size() > antes; });
}

// Replaces the whole outfit: a slot that `pecas` does not name is empty afterwards. The record
// gets its own copy, and the wait compares the contents.
void Mestre::vestir(const Valor& pecas) {
    mudar([=](const Valor& ch) { ch.por("equipment", pecas.clonar()); },
          [=] { return estado().character["equipment"] == pecas; });
}

// First the boat is entered among those he has built, then the client calls it as a player would,
// and the wait lasts until it has a place in the world.
void Mestre::barco(const std::string& item) {
    mudar([=](const Valor& ch) { ch.lista_em("barcosFeitos").juntar(item); },
          [=] { return contem(estado().character["barcosFeitos"], item); });
    jogo_.barco->invocar(item);
    const double paciencia =
        std::exchange(robo_.paciencia_s, robo_.paciencia_s + 10);  // the portal takes its time
    esperar([&] { return jogo_.barco->onde().has_value(); });
    robo_.paciencia_s = paciencia;
    robo_.esperar(1);
}

// Puts him into the dungeon, `tiles` away from its boss along y. If he is there already, he is
// only moved.
void Mestre::covil(const std::string& masmorra, double tiles) {
    const Valor def = dados().obter("masmorras")["masmorras"][masmorra];
    if (def.nulo()) throw RoboPerdido("there is no dungeon " + masmorra);
    // When doors open or close, everybody is put out.
    constexpr double LUTA_MS = 10 * MINUTO_MS;
    // Doors are open for the first `aberta` of each cycle and closed for the rest.
    const double aberta = dados().obter("masmorras")["geral"]["abertaMin"].real() * MINUTO_MS,
                 ciclo = RegrasMasmorras::ciclo_ms(), passou = std::fmod(JS::agora(), ciclo);
    const bool dentro = jogo_.masmorras->dentro["id"].vista() == masmorra;
    // If the next change is less than ten minutes off, a quarter of an hour is skipped. With doors
    // open for 20 minutes of 60, minute 15 would leave only 5, so he goes on to minute 30.
    if (!dentro && (passou < aberta ? aberta : ciclo) - passou < LUTA_MS) horas(0.25);
    const auto pronto = std::make_shared<bool>(false);
    laco().iniciar(abrir_portao(servidor_, "masm:" + masmorra, pronto));
    esperar([&] { return *pronto; });
    const auto [x, y] = RegrasMasmorras::origem(masmorra);
    // Places in the dungeon's data count from its origin on the map.
    const Vec2 la(x + def["chefePos"]["x"].real(), y + def["chefePos"]["y"].real() + tiles * TILE);
    mandar("teste:levar", dic({{"mapa", "masm:" + masmorra}, {"x", la.x}, {"y", la.y}}));
    // His place in the world is read before he leaves or enters anything, since `entrar` is given
    // it as `onde`.
    if (const Vec2 eu = jogo_.no_mundo(); !dentro) {
        // Leaves whatever dungeon the client still has him in before it enters this one.
        jogo_.masmorras->sair(true);
        jogo_.masmorras->entrar({.id = masmorra, .onde = {eu.x, eu.y}});
    }
    jogo_.jogador->posicao = la;
    jogo_.camera->posicao = jogo_.jogador->posicao;
}

// Calls up a door and stands him before it, with `segundos` left of the cycle.
void Mestre::portal(const std::string& masmorra, double segundos) {
    const double ciclo = RegrasMasmorras::ciclo_ms();
    // Skips to shortly before the cycle ends: at minute 20 of 60, with 60 s to be left, that is 39
    // minutes or 0.65 hours.
    horas((ciclo - std::fmod(JS::agora(), ciclo) - segundos * SEGUNDO_MS) / HORA_MS);
    const Valor abertas = mandar("admin:masmInvocar", dic({{"k", masmorra}, {"qtd", 1}}))["ativas"];
    // The answer lists the open ones, and the new one is taken to be the last.
    const Valor& nova = abertas[abertas.tamanho() - 1];
    const auto p = RegrasMasmorras::porta_perto(jogo_.mundo->mapa, static_cast<int>(nova["tx"].inteiro()),
                                                static_cast<int>(nova["ty"].inteiro()));
    if (!p) throw RoboPerdido("no room for a door there: " + masmorra);
    // One tile below the door. `estar` adds half a tile, so it is taken off here and his feet come
    // exactly under it.
    estar(Vec2(p->x, p->y + TILE) / TILE - Vec2(0.5, 0.5));
}

// The next time that its door opens, if it is closed.
void Mestre::porta(const std::string& masmorra, const std::string& navio) {
    constexpr int TENTATIVAS = 12;
    constexpr double PASSO_H = 0.25;
    // Looks first and then skips a quarter of an hour, so twelve looks span two hours and three
    // quarters.
    for (int i = 0; i < TENTATIVAS; ++i, horas(PASSO_H))
        if (const auto p = RegrasMasmorras::porta(jogo_.mundo->mapa, masmorra)) {
            // A door at sea can only be reached by boat, so he sails to one tile above it; on land
            // he stands below it.
            if (p->mar) return velejar(Vec2(p->x, p->y) / TILE - Vec2(0, 1), navio);
            return estar(Vec2(p->x, p->y + TILE) / TILE - Vec2(0.5, 0.5));
        }
    throw RoboPerdido("its door does not open: " + masmorra);
}

// From the nearest shore that has open water all the way.
void Mestre::velejar(Vec2 tile, const std::string& navio) {
    constexpr int RUMOS = 32;
    constexpr double LONGE_TILES = 400;
    Mapa& mapa = jogo_.mundo->mapa;
    double margem = LONGE_TILES;
    Vec2 rumo;
    // Tries 32 directions around the goal. Each ray goes out tile by tile while there is water and
    // stops once it is as long as the best so far.
    for (int i = 0; i < RUMOS; ++i) {
        const Vec2 v = Vec2::do_angulo(i * 2 * PI / RUMOS);
        double longe = 0;
        const auto la = [&] { return (tile + v * longe) * TILE; };
        while (longe < margem && mapa.agua(la().x, la().y)) ++longe;
        // A ray counts only if it ends on ground where he can stand; a rock or wall at its end
        // does not do. `margem` shrinks with each find, so the shortest wins.
        if (longe < margem && !mapa.bloqueado(la().x, la().y)) margem = longe, rumo = v;
    }
    estar(tile + rumo * margem);
    barco(navio);
    // He walks towards the boat and stops as soon as it is near enough to board.
    Aventura(robo_).ir(*jogo_.barco->onde() / TILE, 1, [this] { return jogo_.barco->perto(); });
    jogo_.barco->entrar();  // key F might cut a tree beside him
    esperar([&] { return jogo_.barco->dentro; });
    Aventura(robo_).navegar(tile);
}

void Mestre::bueiro() {
    // The marks may not have reached the client yet.
    esperar([&] { return !jogo_.esgoto->marcas().empty(); });
    // Cancels the half tile that `estar` adds across, but not the one downwards.
    estar(jogo_.esgoto->marcas().front().tile + Vec2(-0.5, 0));
}

// Sets what is left of the ship's `hp`. The number comes back as it was sent, so it can be
// compared exactly.
void Mestre::casco(double resta) {
    mudar([=](const Valor& ch) { ch["ship"].por("hp", resta); },
          [=] { return estado().character["ship"]["hp"].real() == resta; });
}

Roteiro::Verbos Mestre::verbos(const std::string& servidor) {
    using Oque = Roteiro::Oque;
    // Turns a method into a verb. The server's name is captured by value because verbs are used
    // after this call; each verb builds its own Mestre, so nothing is kept there from one to the
    // next.
    const auto com = [servidor](auto f) {
        return [servidor, f](Robo& r, const Oque& o) {
            Mestre mestre(r, servidor);
            f(mestre, o);
        };
    };
    return {
        {"dias", com([](Mestre& m, const Oque& o) { m.horas(24 * numero(o, 0)); })},
        {"horas", com([](Mestre& m, const Oque& o) { m.horas(numero(o, 0)); })},
        {"ganhar", com([](Mestre& m, const Oque& o) {
             m.ganhar(palavra(o, 0), numero(o, 1), o.size() > 2 ? o[2] : "");
         })},
        {"dinheiro", com([](Mestre& m, const Oque& o) { m.dinheiro(numero(o, 0)); })},
        {"contada", com([](Mestre& m, const Oque& o) { m.contada(static_cast<int>(numero(o, 0))); })},
        {"ser", com([](Mestre& m, const Oque& o) { m.ser(static_cast<int>(numero(o, 0))); })},
        {"saber",
         com([](Mestre& m, const Oque& o) { m.saber(palavra(o, 0), static_cast<int>(numero(o, 1))); })},
        {"reu", com([](Mestre& m, const Oque&) { m.reu(); })},
        {"portal", com([](Mestre& m, const Oque& o) { m.portal(palavra(o, 0), numero(o, 1, 60)); })},
        {"covil", com([](Mestre& m, const Oque& o) { m.covil(palavra(o, 0), numero(o, 1, 8)); })},
        {"barco", com([](Mestre& m, const Oque& o) { m.barco(palavra(o, 0)); })},
        {"casco", com([](Mestre& m, const Oque& o) { m.casco(numero(o, 0)); })},
        {"porta", com([](Mestre& m, const Oque& o) { 
             // Without a second word he takes this ship, which matters only if the door lies at
             // sea.
             m.porta(palavra(o, 0), o.size() > 1 ? o[1] : "CHR_NAVIO_EXPLORADOR_v01");
         })},
        {"bueiro", com([](Mestre& m, const Oque&) { m.bueiro(); })},
        {"fazenda", com([](Mestre& m, const Oque& o) {
             m.fazenda(palavra(o, 0), {numero(o, 1), numero(o, 2)});
         })},
        {"mandar", com([](Mestre& m, const Oque& o) {
             const Valor dados = dic();
             // The words after the request's name are pairs of key and value; a last key without a
             // value is left out.
             for (size_t i = 1; i + 1 < o.size(); i += 2) {
                 // What reads as JSON is sent as such, anything else as text: `5` goes as a
                 // number, `true` as a truth value, `Lia` as a string.
                 const Valor valor = json_ou_nulo(o[i + 1]);
                 dados.por(o[i], valor.nulo() ? Valor(o[i + 1]) : valor);
             }
             m.mandar(palavra(o, 0), dados);
         })},
        {"temporada", com([](Mestre& m, const Oque& o) {
             m.temporada(palavra(o, 0), static_cast<int>(numero(o, 1, 14)));
         })},
        {"verificar", com([](Mestre& m, const Oque&) { m.verificar(); })},
        {"estar", com([](Mestre& m, const Oque& o) {
             m.estar({numero(o, 0), numero(o, 1)});
         })},
    };
}
