/*
 * Plays the hero of a running game from scripted words: he walks, hunts, fights, drinks and sails
 * mostly by the keys and presses a player would send. The table in verbos() builds an Aventura for
 * each word, which finds the Jogo in the scene tree and listens for kills. Most deeds rest on
 * ir(), which plans with Caminho, steers with rumo() and breaks off to fight whoever attacks. The
 * hunting words repeat a round of resting, choosing a monster and either bringing it down or
 * wandering on. Time moves on when the robot runs frames or waits, and a deed that fails throws
 * RoboPerdido.
 */
#include "ferramentas/galeria/cenas/aventura.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <queue>
#include <unordered_map>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/estradas.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/terras.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/palco/controles/campo.h"

namespace {

constexpr double LONGE = 150;  // tiles: from there on it keeps to the roads,
constexpr double VOLTA = 1.4;  // unless they are so many times as long as the shortest way
// Tiles: how near enfrentar() comes before it engages, and how far ajudar() lets the other player
// get.
constexpr double PERTO = 7;
constexpr double VE = 14;  // tiles: monsters on the screen
// Seconds: without moving a tile before a new way is sought, for one fight, and for one rest.
constexpr double PRESO_S = 1.5, DESISTE_S = 40, DESCANSA_S = 120;
// Parts of the maximum below which cuidar_de_si() presses the key for life or for mana.
constexpr double POUCA_VIDA = 0.7, POUCA_MANA = 0.2;
constexpr double ALVEJA = 10 * TILE;  // from so far somebody may throw things at him
// beber() has him hurt down to the first after a death; a rest ends at the second.
constexpr double POUCO_FERIDO = 0.8, DESCANSADO = 0.95;
constexpr double MAIS_FORTE = 2;  // levels above the hero: whoever is stronger is left alone
constexpr int PROCURA = 5;        // chunks round the hero where it looks for wild land
// Land cells a chunk must have before passear() takes it for a goal.
constexpr size_t POUCA_TERRA = 160;

// Depth first, the node itself before its children; null when the tree holds no Jogo.
Jogo* achar_jogo(No& no) {
    if (auto* j = dynamic_cast<Jogo*>(&no)) return j;
    for (const auto& f : no.filhos())
        if (Jogo* j = achar_jogo(*f)) return j;
    return nullptr;
}
// Throws unless there is a game with a HUD, so an Aventura cannot be built before the hero is in
// the world.
Jogo& jogo_de(Robo&) {
    Jogo* j = achar_jogo(palco().raiz());
    if (!j || !j->hud()) throw RoboPerdido("no hero is in the world");
    return *j;
}

struct Tile {
    int x = 0, y = 0;
    bool operator==(const Tile&) const = default;
    // x fills the upper 32 bits and y the lower. y goes through uint32_t because a negative one
    // would otherwise spread its sign over x: {1, -1} gives 0x00000001FFFFFFFF.
    uint64_t chave() const { return static_cast<uint64_t>(x) << 32 | static_cast<uint32_t>(y); }
    Vec2 meio() const { return {(x + 0.5) * TILE, (y + 0.5) * TILE}; }
};
// Rounds down, not towards zero: half a tile left of the origin is tile -1, where a bare cast
// would give 0.
Tile tile_de(Vec2 px) {
    return {static_cast<int>(std::floor(px.x / TILE)), static_cast<int>(std::floor(px.y / TILE))};
}

// His way over free ground and round whoever stands there, in pixels; empty when there is none. It keeps a
// little away from walls.
class Caminho {
  public:
    // The search runs here, so pontos is ready once the object exists. The goal is a whole tile,
    // and a distance below 0.5 is raised to 0.5, which means that very tile.
    Caminho(Mundo& mundo, const Corpo& quem, Vec2 ate, double perto_tiles)
        : mundo_(mundo), quem_(quem), ate_(tile_de(ate)), perto_(std::max(0.5, perto_tiles)) {
        procurar(tile_de(quem.posicao));
    }
    std::vector<Vec2> pontos;

  private:
    // Tests his own collision box moved to the middle of the tile. The answer is kept for this one
    // search, since the same tile is asked about from many neighbours; a new Caminho asks again
    // and so sees who has moved meanwhile.
    bool livre(Tile t) {
        const auto [onde, nova] = livres_.try_emplace(t.chave(), false);
        const Vec2 m = t.meio();  // beyond the map lie dungeons, which have walls alone
        if (nova)
            onde->second = !(mundo_.mapa.dentro(m.x, m.y) && mundo_.bloqueado(m)) &&
                           !Muro::bloqueia(quem_.caixa.movido(m), quem_.bate_em);
        return onde->second;
    }
    // Tiles as the crow flies to the goal: both the guess that leads the search and the measure of
    // having arrived.
    double falta(Tile t) const { return std::hypot(t.x - ate_.x, t.y - ate_.y); }

    void procurar(Tile de) {
        // A detour may be long; who is shut in is not looked for all over the world.
        const size_t muito = static_cast<size_t>(std::pow(2 * falta(de) + 80, 2));
        // The comparison is turned round because priority_queue hands out the greatest first, and
        // here the lowest note must come first.
        struct No {
            double nota;
            Tile t;
            bool operator<(const No& o) const { return nota > o.nota; }
        };
        std::priority_queue<No> abertos;
        // For each tile reached, the cheapest cost so far and the tile he came from. The start
        // points to itself.
        std::unordered_map<uint64_t, std::pair<double, Tile>> veio{{de.chave(), {0, de}}};
        abertos.push({falta(de), de});
        // The nearest tile to the goal taken up so far; the way leads there if the goal itself is
        // not reached.
        Tile melhor = de;
        while (!abertos.empty() && veio.size() < muito) {
            const Tile t = abertos.top().t;
            abertos.pop();
            if (falta(t) < falta(melhor)) melhor = t;
            if (falta(t) <= perto_) break;
            // A tile can wait in the queue several times with older notes. The cost is read from
            // veio, so a late copy brings no improvement and does no harm.
            const double custo = veio.at(t.chave()).first;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) {
                    const Tile n{t.x + dx, t.y + dy};
                    // A diagonal step needs both tiles beside it free as well, or his body would
                    // catch on the corner.
                    if ((!dx && !dy) || !livre(n) || !livre({t.x + dx, t.y}) || !livre({t.x, t.y + dy}))
                        continue;
                    const bool parede = !livre({n.x - 1, n.y}) || !livre({n.x + 1, n.y}) ||
                                        !livre({n.x, n.y - 1}) || !livre({n.x, n.y + 1});
                    // A tile with something blocked on one of its four sides costs 0.6 more: a
                    // straight step is 1 in the open and 1.6 along a wall. He still takes a narrow
                    // passage when the way round is longer than that.
                    const double c = custo + std::hypot(dx, dy) + (parede ? 0.6 : 0);
                    const auto [onde, nova] = veio.try_emplace(n.chave(), c, t);
                    if (!nova && onde->second.first <= c) continue;
                    onde->second = {c, t};
                    // The distance left weighs 1.2 times, which draws the search towards the goal
                    // and opens fewer tiles; in return the way may be a little dearer than the
                    // cheapest.
                    abertos.push({c + 1.2 * falta(n), n});
                }
        }
        // A way may end up to 3 tiles short of what was asked: with 0.5 wanted, 3.5 still passes.
        // Beyond that pontos stays empty.
        if (falta(melhor) > perto_ + 3) return;
        // Followed back from the end to the start and then reversed. The start is left out, so
        // pontos is also empty when he already stands on the best tile.
        for (Tile t = melhor; !(t == de); t = veio.at(t.chave()).second) pontos.push_back(t.meio());
        std::ranges::reverse(pontos);
    }

    Mundo& mundo_;
    const Corpo& quem_;
    const Tile ate_;
    const double perto_;
    std::unordered_map<uint64_t, bool> livres_;
};

// Nobody looks for a fight with them.
bool forte_demais(const Mob& m) { return m.elite || m.t["level"].real() > estado().nivel() + MAIS_FORTE; }

// "*" is whoever is not too strong, "bicho" goes by the fauna mark, "elite" takes elites up to
// four levels above him, and other words are looked for within the name, whatever the level. At
// level 10, "*" goes up to level 12 without elites, and "elite" up to 14.
bool serve(const Mob& m, const std::string& nome) {
    return nome == "*"       ? !forte_demais(m)
           : nome == "bicho" ? JS::v(m.t["fauna"])
           : nome == "elite" ? m.elite && m.t["level"].real() <= estado().nivel() + 2 * MAIS_FORTE
                             : m.t["name"].texto().find(nome) != std::string::npos;
}

double na_mochila(std::string_view id) { return RegrasItens::contar(estado().character["inventory"], id); }

// A missing word gives the default; a word that is no number gives 0, as atoi does.
int inteiro(const Roteiro::Oque& oque, size_t i, int padrao) {
    return i < oque.size() ? std::atoi(oque[i].c_str()) : padrao;
}
// For words that must be there. The reference points into oque and lives no longer than it.
const std::string& texto(const Roteiro::Oque& oque, size_t i) {
    if (i >= oque.size()) throw RoboPerdido("a word is missing");
    return oque[i];
}

}  // namespace

Aventura::Aventura(Robo& robo) : robo_(robo), jogo_(jogo_de(robo)) {
    // Kills are counted here and not in lutar(). A monster counts if it still exists and fits
    // caca_, so caca_ has to be set before the hunt. Of several things dropped, saque_ keeps the
    // last.
    jogo_.monstros->matou.ligar(vida_, [this](const Alvo& m, const Valor& morte) {
        mortes_ += m.existe() && serve(*m, caca_);
        for (const Valor& it : morte["itens"].elementos()) saque_ = it["id"].texto();
    });
}

// In tiles with fractions, whereas the positions of the hero and of monsters are in pixels.
Vec2 Aventura::aqui() const { return jogo_.jogador->posicao / TILE; }

// --- walking ---

void Aventura::rumo(Vec2 para) {
    // Within this much on an axis no key is held for it, or he would tremble to and fro about the
    // line: (100, 3) holds D alone.
    constexpr double FOLGA = 5;  // pixels
    std::vector<std::string> quer;
    if (para.x > FOLGA) quer.push_back("D");
    if (para.x < -FOLGA) quer.push_back("A");
    if (para.y > FOLGA) quer.push_back("S");
    if (para.y < -FOLGA) quer.push_back("W");
    const auto mudar = [](const std::vector<std::string>& de, const std::vector<std::string>& outros,
                          bool desce) {
        // Sends an event for the keys in the first list that are missing from the second.
        for (const auto& t : de)
            if (!std::ranges::count(outros, t)) palco().enviar(Evento::da_tecla(tecla_de_nome(t), desce));
    };
    // Released keys go first, then the new ones, and a key in both lists is left alone: from D to
    // D and S, just S goes down. A zero vector lets go of everything.
    mudar(segurando_, quer, false), mudar(quer, segurando_, true);
    // Must match the keys really down, since the next call works out its releases from it.
    segurando_ = quer;
}

// Takes tiles. True when he is there or as near as can be had, false when chega stopped him;
// throws when no way is found. He fights attackers on the way, so the walk can take far longer
// than the distance suggests.
bool Aventura::ir(Vec2 tile, double perto, const std::function<bool()>& chega) {
    std::vector<Vec2> passos{tile};
    // With 200 tiles on foot the roads may be up to 280 long; at 300 he goes across country.
    if (tile.distancia(aqui()) > LONGE) {
        passos = Estradas::do_mundo().rota(aqui(), tile);
        const auto a_pe = Terras::do_mundo().a_pe(aqui(), tile);
        if (!a_pe.empty() && Terras::comprimento(passos) > VOLTA * Terras::comprimento(a_pe)) passos = a_pe;
    }
    for (const Vec2 passo : passos) {
        // Points along the way need to be passed within 3 tiles; the distance asked for holds for
        // the last.
        const double basta = passo == passos.back() ? perto : 3;
        int tentativas = 0, ao_todo = 0;  // who goes to and fro gets nowhere either
        std::vector<Vec2> pontos;
        size_t n = 0;
        Vec2 estava = jogo_.jogador->posicao;
        double desde = palco().tempo();
        double largo = 12;  // pixels: who runs on a slow machine steps over a point
        while (aqui().distancia(passo) > basta) {
            // The keys are let go before leaving, or he would run on after the call.
            if (chega && chega()) return parar(), false;
            // He rises somewhere else, where the old points are of no use, so the whole journey is
            // planned again from there.
            if (jogo_.vida->morto) {
                levantar();  // far from here
                return ir(tile, perto, chega);
            }
            // The fight has moved him, so the points are dropped and the next lines plan anew from
            // where he stands.
            if (const Alvo m = quem_ataca()) parar(), lutar(m), pontos.clear();
            // A new way is due when the points are used up or he has not got a tile further within
            // PRESO_S.
            if (n >= pontos.size() || palco().tempo() - desde > PRESO_S) {
                // Whoever stands beside the place cannot be walked through: near enough.
                if (++ao_todo > 8 && aqui().distancia(passo) <= basta + 1) break;
                if (++tentativas > 12 || ao_todo > 100)
                    throw RoboPerdido("no way from " + std::to_string(int(aqui().x)) + ", " +
                                      std::to_string(int(aqui().y)) + " to " + std::to_string(int(passo.x)) +
                                      ", " + std::to_string(int(passo.y)));
                // Somebody stands in the way: a step aside helps.
                if (tentativas > 1) {
                    // Each try turns the side step by 2.4 radians, well over a third of a circle,
                    // so one try after another pushes in a clearly different direction.
                    const double a = tentativas * 2.4;
                    rumo(Vec2(std::cos(a), std::sin(a)) * 100), robo_.esperar(0.4);
                }
                // The way is measured from tile to tile, he from his feet: a wide berth is taken narrower.
                const double meta = basta > 2.5 ? basta - 0.8 : basta;
                pontos = Caminho(*jogo_.mundo, *jogo_.jogador, passo * TILE, meta).pontos, n = 0;
                estava = jogo_.jogador->posicao, desde = palco().tempo();
                // Nothing to walk and no more than 3 tiles too far off: this counts as arrived,
                // matching the shortfall Caminho itself accepts.
                if (pontos.empty() && aqui().distancia(passo) <= basta + 3) break;
            }
            // A tile gained restarts the clock and brings tentativas down to 3 at most, so
            // progress wins new patience while the next time he is stuck still begins with a side
            // step. ao_todo is not lowered, which ends an endless to and fro.
            if (jogo_.jogador->posicao.distancia(estava) > TILE) {
                estava = jogo_.jogador->posicao, desde = palco().tempo(),
                tentativas = std::min(tentativas, 3);
            }
            // Goes on without a frame, so several points close by are ticked off at once.
            if (n < pontos.size() && jogo_.jogador->posicao.distancia(pontos[n]) < largo) {
                ++n;
                continue;
            }
            if (n < pontos.size()) rumo(pontos[n] - jogo_.jogador->posicao);
            const Vec2 antes = jogo_.jogador->posicao;
            robo_.quadros(1);
            // The reach follows the last frame's step: after 30 pixels it is 21, and never below
            // 12. With a fixed one he could leap past a point and turn back for it.
            largo = std::max(12.0, 0.7 * antes.distancia(jogo_.jogador->posicao));
        }
    }
    parar();
    return true;
}

// Part of the name is enough, and the first that fits is taken. He walks to where that person
// stands at the moment of the call.
void Aventura::ir(const std::string& pessoa) {
    for (const NpcRef& n : jogo_.mundo->npcs) {
        if (Pessoas::nome(n->dados).find(pessoa) == std::string::npos) continue;
        ir(ponto_de(n->dados) / TILE, 1.6);
        return;
    }
    throw RoboPerdido("nobody here is called " + pessoa);
}

// Steers straight for the place without looking for a way, so the water between must be open.
// Being aboard is asked again before every frame.
void Aventura::navegar(Vec2 tile) {
    const double ate = palco().tempo() + robo_.paciencia_s;
    while (aqui().distancia(tile) > 0.5) {
        if (!jogo_.barco->dentro || palco().tempo() > ate) throw RoboPerdido("his ship does not come there");
        rumo((tile - aqui()) * TILE);
        robo_.quadros(1);
    }
    parar();
}

void Aventura::lugar(const std::string& qual) {
    // The middle of the first visible button with one of these two words that lies inside the
    // given node.
    const auto botao = [](const No& em) -> std::optional<Vec2> {
        for (const auto& v : palco().vistos())
            if (const std::string t = v.visual->leitura();
                (t == "Entrar" || t == "Ir") && v.visual->esta_em(em))
                return v.onde.meio();
        return {};
    };
    const double ate = palco().tempo() + robo_.paciencia_s;
    do {
        // The button nearest to that name in the tree is the one on its card.
        const No* em = &robo_.esperar(qual);
        while (em && !botao(*em)) em = em->pai();
        // From the label the search climbed to the first ancestor that holds such a button. With
        // none found yet nothing is pressed, and the next round looks again.
        if (em) jogo_.hud()->toque ? robo_.tocar(*botao(*em)) : robo_.apertar(*botao(*em));
        robo_.esperar(1);
    } while (robo_.achar(qual) && palco().tempo() < ate);
    // The label vanishing is the sign of success; if it is still there when the patience ends, the
    // press did nothing.
    if (robo_.achar(qual)) throw RoboPerdido("he does not get that place: " + qual);
}

// Follows the first arrow that does not point to a person, and ends at the first goal he reaches.
// Running out of time throws, but an arrow that points nowhere just ends it.
void Aventura::seguir(double segundos) {
    const double ate = palco().tempo() + segundos;
    std::string nome;
    // Also notes the name, so the messages speak of the latest goal.
    const auto seta = [&]() -> std::optional<Vec2> {
        for (const auto& r : jogo_.guia->rotas())
            if (!r.pessoa) return nome = r.nome, r.alvo;
        return {};
    };
    for (int parado = 0; palco().tempo() < ate;) {
        const auto alvo = seta();
        if (!alvo) {
            // Counts frames without an arrow over the whole call, not in a row; the 61st ends it.
            if (++parado > 60) return void(std::printf("the arrow points nowhere\n"));
            robo_.quadros(1);
            continue;
        }
        if (aqui().distancia(*alvo) < 2) return void(std::printf("followed the arrow to %s\n", nome.c_str()));
        // The walk is broken off when the time is up, the arrow is gone or it has moved more than
        // 2 tiles; the loop then reads the new goal.
        ir(*alvo, 1.5, [&] {
            const auto agora = seta();
            return palco().tempo() > ate || !agora || agora->distancia(*alvo) > 2;
        });
        // ir() can return at once without running a frame, and then the clock would stand still
        // and this loop would never end.
        robo_.quadros(1);  // he may stand as near as the shore lets him
    }
    throw RoboPerdido("still on the way to " + nome);
}

// --- fighting ---

Alvo Aventura::mais_perto(const std::string& nome, double tiles, bool que_morda) const {
    // The radius is in tiles, the positions in pixels. The fallen are passed over, and with
    // que_morda the passive too; an empty Alvo means nobody.
    Alvo melhor;
    for (const Alvo& m : jogo_.monstros->mobs) {
        if (!m || m->caido() || (que_morda && m->passivo()) || !serve(*m, nome)) continue;
        const double d = m->pos.distancia(jogo_.jogador->posicao);
        if (d <= tiles * TILE && (!melhor.existe() || d < melhor->pos.distancia(jogo_.jogador->posicao)))
            melhor = m;
    }
    return melhor;
}

// Who rides or sails goes on: his keys are the vehicle's.
Alvo Aventura::quem_ataca() const {
    // The first attacker in the list, not the nearest. quieto_ hides them all, which is how
    // apanhar() and cercar() keep ir() from hitting back.
    if (quieto_ || !jogo_.veiculos->modo().nulo()) return {};
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && !m->caido() && m->st == 'a' && m->pos.distancia(jogo_.jogador->posicao) < ALVEJA) return m;
    return {};
}

// Goes to where the monster stood at the start, and no nearer than 4 tiles; lutar() closes the
// rest if it has moved.
void Aventura::derrubar(const Alvo& m) {
    ir(m->pos / TILE, 4, [&] { return !m || m->caido(); });
    lutar(m);
}

void Aventura::defender() {
    while (const Alvo m = quem_ataca()) lutar(m);
}

// Ends with life at 95 %, an attacker, his death or DESCANSA_S, whichever comes first. It does not
// fight back; that is left to the caller.
void Aventura::descansar() {
    const double ate = palco().tempo() + DESCANSA_S;
    while (parte_da_vida() < DESCANSADO && !quem_ataca() && palco().tempo() < ate) {
        if (jogo_.vida->morto) return levantar();
        robo_.esperar(0.5);
    }
}

void Aventura::cuidar_de_si() {
    // The & belongs to ch alone: ch is a reference, st a value of its own. With 200 life at most,
    // Q is pressed below 140.
    const Valor &ch = estado().character, st = estado().stats();
    if (ch["hp"].real() < POUCA_VIDA * st["maxHp"].real()) robo_.tecla("Q");
    if (ch["mana"].real() < POUCA_MANA * st["maxMana"].real()) robo_.tecla("E");
}

// Reports the fall and runs frames until the game has him alive again; there is no limit of its
// own on that wait. Keys are let go first so that he does not rise running.
void Aventura::levantar() {
    parar();
    // Gathered by name and level, so that three alike are printed as one entry with the number 3.
    std::map<std::string, int> deles;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && (m->st == 'a' || m->st == 'c') && m->pos.distancia(jogo_.jogador->posicao) < ALVEJA)
            ++deles[m->t["name"].texto() + " " + JS::texto(m->t["level"])];
    std::string quem;
    for (const auto& [nome, n] : deles)
        quem += (quem.empty() ? ", by " : ", ") + std::to_string(n) + " " + nome;
    std::printf("fell at %d, %d%s; had %.0f %% as the fight began\n", int(aqui().x), int(aqui().y),
                quem.c_str(), vida_antes_ * 100);
    while (jogo_.vida->morto) robo_.quadros(1);
    robo_.esperar(1);
}

double Aventura::parte_da_vida() {
    return estado().character["hp"].real() / estado().stats()["maxHp"].real(1);
}

// True when the monster is down or gone, false when he died or DESISTE_S ran out. The monster may
// vanish in any frame, so m is tested before each use.
bool Aventura::lutar(const Alvo& m) {
    // Kept for levantar(), which tells how healthy he was when the fight that felled him began.
    vida_antes_ = parte_da_vida();
    const double comeca = palco().tempo(), ate = comeca + DESISTE_S;
    double cuidou = 0, usou = 0, menos_vida = 1;
    // Taken now because the monster may no longer exist when the report is printed; for others it
    // stays empty and nothing is printed.
    const std::string elite = m && m->elite ? m->t["name"].texto() : "";
    int skill = 0;
    while (m && !m->caido() && palco().tempo() < ate) {
        if (jogo_.vida->morto) return levantar(), false;
        // A text field in focus would swallow the keys meant for skills and potions.
        if (dynamic_cast<Campo*>(palco().foco())) palco().focar(nullptr);
        const double agora = palco().tempo();
        menos_vida = std::min(menos_vida, parte_da_vida());
        // The choice can be lost or pass to another monster during the fight, so it is checked
        // every round and made again.
        if (jogo_.combate->auto_alvo != m) {
            const Vec2 onde = palco().para_tela(m->meio());
            // Not where the chat lies: whoever writes there neither fights nor drinks.
            const Vec2 tela = palco().tamanho();
            if (Ret(80, 80, tela.x - 300, tela.y - 300).contem(onde)) {
                robo_.apertar(onde);
                // Somebody else stands before it.
                if (jogo_.combate->auto_alvo != m) robo_.tecla("ESPAÇO"), robo_.esperar(0.3);
            } else {
                // Too near the edge or off the screen: a few steps towards it bring it to where it
                // can be pressed.
                rumo(m->pos - jogo_.jogador->posicao), robo_.esperar(0.2), parar();
            }
        }
        if (agora - cuidou > 1) cuidar_de_si(), cuidou = agora;
        if (agora - usou > 0.7) {
            // Goes round 1 to 5 and back to 1; the bar counts from 0, so key 1 is place 0. The
            // turn is spent even if the skill is not ready, and that place comes up again some 3.5
            // seconds later.
            skill = skill % 5 + 1, usou = agora;
            const Valor sk = jogo_.habilidades->skill_da_barra(skill - 1);
            // The test for null comes first, so an empty place is not asked for its wait or its
            // mana.
            if (!sk.nulo() && HabilidadesCliente::liberada(sk) && jogo_.habilidades->falta(sk) <= 0 &&
                estado().character["mana"].real() >= jogo_.habilidades->custo_mana(sk))
                robo_.tecla(std::to_string(skill));
        }
        robo_.quadros(2);
    }
    if (!elite.empty())
        std::printf("        %s: %.0f s, life never below %.0f %%\n", elite.c_str(), palco().tempo() - comeca,
                    menos_vida * 100);
    return !m || m->caido();
}

// To the nearest wild land of that region where it has not looked yet.
void Aventura::passear(const std::string& regiao, const std::string& procura) {
    Mapa& mapa = jogo_.mundo->mapa;
    const Tile eu = tile_de(jogo_.jogador->posicao);
    // Tiles to chunks: CH is the side of a chunk in tiles.
    const int cx = eu.x / mapa.CH, cy = eu.y / mapa.CH;
    // In each region the weaker families live further south.
    const auto longe = [eu = aqui()](Vec2 p) { return p.distancia(eu) - (p.y - eu.y) / 2; };
    std::optional<Vec2> para;
    for (int y = cy - PROCURA; y <= cy + PROCURA; ++y)
        for (int x = cx - PROCURA; x <= cx + PROCURA; ++x) {
            // A goal must be a chunk of the wanted region without cid, with land enough, and not
            // yet in vistos_.
            const Mapa::PedacoRef p = mapa.pedaco(x, y);
            if (!p || p->sp.cid || p->sp.rid != regiao || p->sp.land.size() < POUCA_TERRA ||
                vistos_.contains({x, y}))
                continue;
            // The middle entry of the land list is sure to be land, which the middle of the chunk
            // is not. Cells are numbered row by row: if CH were 32, cell 100 would be column 4 of
            // row 3.
            const int celula = p->sp.land[p->sp.land.size() / 2];
            const Vec2 meio(p->x0 + celula % mapa.CH + 0.5, p->y0 + celula / mapa.CH + 0.5);
            // Going south earns back half the way: 40 tiles south count as 20 and beat 25 tiles
            // north, which count as 37.5.
            if (!para || longe(meio) < longe(*para)) para = meio;
        }
    // Everything round here has been seen, so the next call may start over. The second's wait lets
    // time pass for callers that loop until a deadline.
    if (!para) return vistos_.clear(), robo_.esperar(1);
    // Marked before the walk, so a place he cannot reach is not chosen again on the next call.
    vistos_.insert({static_cast<int>(para->x) / mapa.CH, static_cast<int>(para->y) / mapa.CH});
    try {
        // He stops as soon as prey comes within sight, though the caller has to look for it again.
        ir(*para, 2, [&] { return mais_perto(procura, VE).existe(); });
    } catch (const RoboPerdido&) {  // an island or a yard: the next place will do
    }
}

void Aventura::passear(const std::string& procura) {
    // Hides the method of the same name and is in pixels, as regiao_em() is given elsewhere too.
    const Vec2 aqui = jogo_.jogador->posicao;
    passear(jogo_.mundo->mapa.regiao_em(aqui.x, aqui.y), procura);
}

// The region is fixed at the start, so a chase across its border does not shift the hunt. The
// limit is ten times the robot's patience but at least a minute: 5 seconds give 60, 20 give 200.
// chega is asked between rounds, not during a fight.
void Aventura::cacar_ate(const std::string& nome, const std::function<bool()>& chega) {
    const Vec2 casa = jogo_.jogador->posicao;
    const std::string regiao = jogo_.mundo->mapa.regiao_em(casa.x, casa.y);
    const double ate = palco().tempo() + std::max(60.0, robo_.paciencia_s * 10);
    for (; !chega(); robo_.quadros(1)) {
        if (palco().tempo() > ate)
            throw RoboPerdido("hunted too long for " + nome + ": he defeated " + std::to_string(mortes_));
        descansar();
        if (const Alvo m = mais_perto(nome, VE))
            derrubar(m);
        else
            passear(regiao, nome);
    }
}

void Aventura::cacar(const std::string& nome, int quantos) {
    // Set before the hunt begins, because the listener in the constructor compares each kill with
    // caca_.
    mortes_ = 0, caca_ = nome;
    cacar_ate(nome, [&] { return mortes_ >= quantos; });
}
void Aventura::nivel(int ate) {
    cacar_ate("*", [&] { return estado().nivel() >= ate; });
}

// Opens the fight and returns without waiting for its end, unlike cacar().
void Aventura::enfrentar(const std::string& nome) {
    const Vec2 casa = jogo_.jogador->posicao;
    const std::string regiao = jogo_.mundo->mapa.regiao_em(casa.x, casa.y);
    const double ate = palco().tempo() + robo_.paciencia_s;
    Alvo m;
    while (!(m = mais_perto(nome, VE))) {
        if (palco().tempo() > ate) throw RoboPerdido("nobody to fight is called " + nome);
        passear(regiao, nome);
    }
    ir(m->pos / TILE, PERTO, [&] { return !m || m->caido(); });
    jogo_.combate->tocar_monstro(m);
}

// Any kill that drops something will do. saque_ is filled by the listener in the constructor, and
// the bag is then checked to see that the thing really arrived.
void Aventura::saquear() {
    cacar_ate("*", [&] { return !saque_.empty(); });
    if (na_mochila(saque_) < 1) throw RoboPerdido(saque_ + " fell and is not in the bag");
    std::printf("found %s\n", saque_.c_str());
}

// Lets himself be hit until no more than that part of his life is left: 0.5 of 200 stops at 100.
// Death ends it too, and he is then raised.
void Aventura::apanhar(double resta) {
    const Vec2 casa = jogo_.jogador->posicao;
    const std::string regiao = jogo_.mundo->mapa.regiao_em(casa.x, casa.y);
    jogo_.combate->limpar_alvo();
    // Without it ir() would turn on the first attacker and he would win instead of being hurt.
    quieto_ = true;
    const auto chega = [&] {
        return jogo_.vida->morto ||
               estado().character["hp"].real() <= resta * estado().stats()["maxHp"].real();
    };
    while (!chega()) {
        // Passive monsters are left out, since they would not hurt him. Once the nearest attacks,
        // he just stands and lets frames pass.
        const Alvo m = mais_perto("*", VE, true);
        if (!m)
            passear(regiao, "*");
        else if (m->st != 'a')
            ir(m->pos / TILE, 0.5, [&] { return chega() || !m || m->st == 'a'; });
        robo_.quadros(1);
    }
    // Back to normal, or he would not defend himself on later walks.
    quieto_ = false;
    if (jogo_.vida->morto) levantar();
}

void Aventura::beber() {
    const auto potes = [] {
        double n = 0;
        for (const std::string& id : Pocoes::para("hp")) n += na_mochila(id);
        return n;
    };
    // A potion counts as drunk when the number in the bag falls. With none to begin with it cannot
    // fall, so the call ends in the throw after the patience runs out.
    const double havia = potes(), ate = palco().tempo() + robo_.paciencia_s;
    while (potes() >= havia) {
        if (palco().tempo() > ate) throw RoboPerdido("no potion was drunk");
        // After a death he is first hurt down to 80 % again before the next try.
        if (jogo_.vida->morto) levantar(), apanhar(POUCO_FERIDO);
        robo_.tecla("Q");
        robo_.esperar(1);
    }
}

// He puts it in the first place of his bar.
void Aventura::skill(const std::string& qual) {
    // Fits by combat profile or by id; if several fit, the last one stays.
    Valor sk;
    for (const Valor& s : RegrasHab::spec(estado().character)["skills"].elementos())
        if (s["combatProfile"].vista() == qual || s["id"].vista() == qual) sk = s;
    if (sk.nulo() || !HabilidadesCliente::liberada(sk)) throw RoboPerdido("he has no skill " + qual);
    const Valor& ch = estado().character;
    // Place 0 of the bar in use is what key 1 casts at the end.
    ch["barSets"][ch["barSet"].inteiro()].por(0, sk["id"]);
    const double ate = palco().tempo() + 60;
    // Both the wait and the mana must be met. cuidar_de_si() helps with the mana, for up to a
    // minute.
    while (jogo_.habilidades->falta(sk) > 0 || ch["mana"].real() < jogo_.habilidades->custo_mana(sk)) {
        if (palco().tempo() > ate) throw RoboPerdido("it is never ready");
        if (jogo_.vida->morto) levantar();
        cuidar_de_si(), robo_.esperar(0.5);
    }
    constexpr double AO_ALCANCE = 4;  // tiles
    const Vec2 casa = jogo_.jogador->posicao;
    const std::string regiao = jogo_.mundo->mapa.regiao_em(casa.x, casa.y);
    Alvo m;
    // He walks to 3 tiles although 4 suffice, so that a monster moving a little is still within
    // reach.
    while (!(m = mais_perto("*", AO_ALCANCE)))
        if (const Alvo longe = mais_perto("*", VE))
            ir(longe->pos / TILE, AO_ALCANCE - 1, [&] { return !longe || longe->caido(); });
        else
            passear(regiao, "*");
    if (jogo_.monstros->selecionado != m) jogo_.combate->tocar_monstro(m, false);
    // Without a pause: a film of it may begin with the cast.
    for (const bool desce : {true, false}) palco().enviar(Evento::da_tecla(Tecla::N1, desce));
}

// He runs up to one after the other until so many fight him.
void Aventura::cercar(int quantos) {
    // Gives up quietly after a minute, even with fewer round him than asked.
    jogo_.combate->limpar_alvo();
    quieto_ = true;
    const double ate = palco().tempo() + 60;
    const Vec2 casa = jogo_.jogador->posicao;
    const std::string regiao = jogo_.mundo->mapa.regiao_em(casa.x, casa.y);
    const auto longe = [&](const Alvo& m) { return m->pos.distancia(jogo_.jogador->posicao) / TILE; };
    while (palco().tempo() < ate) {
        if (jogo_.vida->morto) levantar();
        // Those already after him count within 4 tiles; of the rest, the nearest within sight is
        // the next to be roused.
        int n = 0;
        Alvo outro;
        for (const Alvo& m : jogo_.monstros->mobs) {
            if (!m || m->caido() || m->passivo()) continue;
            const bool luta = m->st == 'c' || m->st == 'a';
            if (luta && longe(m) < 4)
                ++n;
            else if (!luta && longe(m) < VE && (!outro || longe(m) < longe(outro)))
                outro = m;
        }
        if (n >= quantos) break;
        // The walk ends the moment that monster turns on him, and the count begins again.
        if (outro)
            ir(outro->pos / TILE, 1, [&] { return !outro || outro->st == 'c' || outro->st == 'a'; });
        else
            passear(regiao, "*");
        robo_.quadros(1);
    }
    quieto_ = false;
    parar();
}

// Beside that player, until he casts a skill.
void Aventura::vigiar(const std::string& nome) {
    bool usou = false;
    rede().mensagem.ligar(vida_, [&](const std::string& tipo, const Valor& d) {
        // Other kinds of message are ignored, and so is a sender not among the known players.
        const std::string_view k = d["dados"]["k"].vista();  // a skill, an ultimate
        if (tipo != "rede" || (k != "h" && k != "u")) return;
        const auto quem = jogo_.outros->jogadores.find(d["de"].vista());
        usou = usou || (quem != jogo_.outros->jogadores.end() && quem->second.ficha["nome"].vista() == nome);
    });
    for (const double ate = palco().tempo() + 120; !usou && palco().tempo() < ate;) {
        for (const auto& [jid, outro] : jogo_.outros->jogadores)
            if (outro.visto && outro.ficha["nome"].vista() == nome) {
                // His place is 40 pixels below the other. Within 50 pixels of it the zero vector
                // lets the keys go, so he does not jostle; farther off he runs straight, without
                // planning a way.
                const Vec2 falta = outro.pos + Vec2(0, 40) - jogo_.jogador->posicao;
                rumo(falta.comprimento() > 50 ? falta : Vec2());
            }
        robo_.quadros(1);
    }
    parar();
}

void Aventura::ajudar(const std::string& nome, double segundos) {
    // The frame stands in the loop's step so that continue runs it too; while that player is out
    // of sight, time still passes.
    for (const double ate = palco().tempo() + segundos; palco().tempo() < ate; robo_.quadros(1)) {
        const auto& todos = jogo_.outros->jogadores;
        const auto ele = std::ranges::find_if(
            todos, [&](const auto& o) { return o.second.visto && o.second.ficha["nome"].vista() == nome; });
        if (ele == todos.end()) continue;
        const Vec2 la = ele->second.pos / TILE;
        // He lets the other get 7 tiles away and then closes to 3.5, so he does not set off again
        // at every step.
        if (aqui().distancia(la) > PERTO) ir(la, PERTO / 2, [&] { return palco().tempo() > ate; });
        const Alvo m = mais_perto("*", PERTO, true);
        // Joins in just when the nearest one that bites is already attacking; he starts no fight
        // himself.
        if (m && m->st == 'a') derrubar(m);
    }
}

// They have plenty of life, and are new each time.
void Aventura::bonecos(const std::string& nome, int quantos) {
    // A copy, because remover() is called while going through it.
    const auto todos = jogo_.monstros->mobs;
    // Those that belong to the server stay.
    for (const Alvo& m : todos)
        if (!m->servidor()) jogo_.monstros->remover(m);
    // The first monster whose name contains the word, cloned so that the life set below does not
    // change the shared data.
    Valor modelo;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& r : regioes.elementos())
        for (const Valor& m : r["monsters"].elementos())
            if (modelo.nulo() && m["name"].texto().find(nome) != std::string::npos) modelo = m.clonar();
    if (modelo.nulo()) throw RoboPerdido("no monster is called " + nome);
    modelo.por("hp", 1e6);
    // Pixels from his centre. There are seven places, so asking for ten gives seven.
    constexpr Vec2 LUGARES[] = {{70, 6}, {100, -22}, {104, 34}, {62, 52}, {-76, 20}, {-50, -34}, {20, 80}};
    for (int i = 0; i < std::min<int>(quantos, std::size(LUGARES)); ++i)
        jogo_.monstros->criar(modelo, jogo_.jogador->centro() + LUGARES[i]);
    robo_.quadros(3);
}

void Aventura::onde() const {
    const Valor &ch = estado().character, st = estado().stats();
    std::printf("%.0f s · %d, %d · life %.0f/%.0f · mana %.0f/%.0f · level %.0f · xp %.0f · bronze %.0f\n",
                palco().tempo(), int(aqui().x), int(aqui().y), ch["hp"].real(), st["maxHp"].real(),
                ch["mana"].real(), st["maxMana"].real(), estado().nivel(), ch["xp"].real(),
                ch["currency"]["bronze"].real());
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && m->pos.distancia(jogo_.jogador->posicao) < VE * TILE)
            std::printf("    %s %s at %d, %d\n", m->t["name"].texto().c_str(),
                        JS::texto(m->t["level"]).c_str(), int(m->pos.x / TILE), int(m->pos.y / TILE));
    for (const auto& r : jogo_.guia->rotas())
        std::printf("    the arrow: %s at %.0f, %.0f\n", r.nome.c_str(), r.alvo.x, r.alvo.y);
    if (const Alvo m = jogo_.monstros->selecionado)
        std::printf("    against %s %s, life %.0f/%.0f\n", m->t["name"].texto().c_str(), m->sid.c_str(),
                    m->hp, m->max_hp);
}

void Aventura::hora(double qual) { jogo_.clima->hora_fixa = qual; }

void Aventura::paisagem() {
    // HUD and guide are hidden and the camera moved for a clear view; nothing here brings them
    // back.
    Visual& hud = *jogo_.hud();
    hud.visivel = jogo_.guia->visivel = false;
    jogo_.camera->trocar("longe");
}

Roteiro::Verbos Aventura::verbos() {
    using Oque = Roteiro::Oque;
    // Numbers left out take a default: 1 kill for cacar, level 2 for nivel, 4 for bonecos, 60
    // seconds for seguir, 3 for cercar. A required word that is missing throws through texto().
    return {
        {"ir",
         [](Robo& r, const Oque& o) {
             // Exactly two words are read as a tile; otherwise the first is a person's name.
             if (o.size() == 2)
                 Aventura(r).ir(Vec2(std::atof(o[0].c_str()), std::atof(o[1].c_str())));
             else
                 Aventura(r).ir(texto(o, 0));
         }},
        {"cacar", [](Robo& r, const Oque& o) { Aventura(r).cacar(texto(o, 0), inteiro(o, 1, 1)); }},
        {"nivel", [](Robo& r, const Oque& o) { Aventura(r).nivel(inteiro(o, 0, 2)); }},
        {"enfrentar", [](Robo& r, const Oque& o) { Aventura(r).enfrentar(texto(o, 0)); }},
        {"saquear", [](Robo& r, const Oque&) { Aventura(r).saquear(); }},
        {"apanhar", [](Robo& r, const Oque& o) { Aventura(r).apanhar(std::atof(texto(o, 0).c_str())); }},
        {"beber", [](Robo& r, const Oque&) { Aventura(r).beber(); }},
        {"bonecos", [](Robo& r, const Oque& o) { Aventura(r).bonecos(texto(o, 0), inteiro(o, 1, 4)); }},
        {"skill", [](Robo& r, const Oque& o) { Aventura(r).skill(texto(o, 0)); }},
        {"seguir", [](Robo& r, const Oque& o) { Aventura(r).seguir(inteiro(o, 0, 60)); }},
        {"cercar", [](Robo& r, const Oque& o) { Aventura(r).cercar(inteiro(o, 0, 3)); }},
        {"navegar",
         [](Robo& r, const Oque& o) {
             Aventura(r).navegar({std::atof(texto(o, 0).c_str()), std::atof(texto(o, 1).c_str())});
         }},
        {"lugar", [](Robo& r, const Oque& o) { Aventura(r).lugar(texto(o, 0)); }},
        {"vigiar", [](Robo& r, const Oque& o) { Aventura(r).vigiar(texto(o, 0)); }},
        {"ajudar",
         [](Robo& r, const Oque& o) { Aventura(r).ajudar(texto(o, 0), std::atof(texto(o, 1).c_str())); }},
        {"onde", [](Robo& r, const Oque&) { Aventura(r).onde(); }},
        {"paisagem", [](Robo& r, const Oque&) { Aventura(r).paisagem(); }},
        {"hora", [](Robo& r, const Oque& o) { Aventura(r).hora(std::atof(texto(o, 0).c_str())); }},
    };
}
