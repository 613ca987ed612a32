/*
 * Stages fights of other players in the robot's own client by emitting the messages a server would
 * send, so that the game shows them and nobody else needs to be there. `juntar` hides the hero and
 * sets up monsters; `alheio` then brings in a stranger and lets him use one skill on the first of
 * them. Both reckon places from the hero's centre, so he must not move between them. `roda` works
 * alone and sets a crowd around the hero.
 */
#include "ferramentas/galeria/cenas/plateia.h"

#include <cmath>
#include <cstdlib>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/mundo/clima.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_terceira.h"
#include "ferramentas/galeria/cenas/aventura.h"

namespace {

// From the hero's place: where the other one stands, and where the monsters.
constexpr Vec2 ELE{-110, 30}, ALVOS[] = {{60, 30}, {112, -10}, {104, 70}};
constexpr const char* OUTRO = "p-plateia";

void dizer(const std::string& tipo, const Valor& d) { rede().mensagem.emitir(tipo, d); }

Valor da_classe(const std::string& classe) {
    const Valor classes = dados().obter("classes")["classes"];
    for (const Valor& c : classes.elementos())
        if (c["id"].vista() == classe) return c["specializations"][0];
    throw RoboPerdido("there is no class " + classe);
}

// What his game would send, but for who he is.
Valor feito(const std::string& classe, const Valor& espec, const std::string& qual, Vec2 dele, Vec2 alvo) {
    // The first monster of `juntar`, whose ids are this name with 0, 1 and 2 behind it.
    const std::string no_alvo = std::string(OUTRO) + "0";
    if (qual == "a" || qual == "m") return dic({{"k", qual}, {"sid", no_alvo}});
    const Valor def = RegrasTerceira::def(classe);
    for (const Valor& u : def["ultimates"].elementos())
        if (u["id"].vista() == qual)
            return dic({{"k", "u"}, {"s", u["id"]}, {"cj", u["conjura"]}, {"x", alvo.x}, {"y", alvo.y}});
    for (const Valor& sk : espec["skills"].elementos()) {
        if (sk["combatProfile"].vista() != qual && sk["id"].vista() != qual) continue;
        const Valor p = dic({{"k", "h"}, {"s", sk["id"]}, {"sid", no_alvo}});
        // A skill with a direction starts at his own place and carries the angle to the target;
        // another one with an area is laid on the target. From (-110, 30) to (60, 30) the way is
        // (170, 0), so the angle is 0.
        const bool reto = sk["targetType"].vista() == "direcao";
        const bool em_si = sk["targetType"].vista() == "self" || sk["areaShape"].vista() == "single";
        if (!reto && em_si) return p;
        const Vec2 onde = reto ? dele : alvo;
        p.por("px", onde.x), p.por("py", onde.y);
        if (reto) p.por("ang", (alvo - dele).angulo());
        return p;
    }
    throw RoboPerdido(classe + " has no skill " + qual);
}

}  // namespace

Plateia::Plateia(Robo& robo) : robo_(robo), jogo_(Aventura(robo).jogo()) {}

void Plateia::juntar() {
    jogo_.clima->hora_fixa = 13;
    // Nothing is to stand before it.
    Visual& hud = *jogo_.hud();
    jogo_.jogador->visivel = jogo_.guia->visivel = hud.visivel = false;
    // The first region has to have at least five monsters in the data, as the fifth is taken for
    // all three places.
    const Valor regiao = dados().obter("regions")["regions"][0], monstro = regiao["monsters"][4];
    const Valor novos = lista({});
    for (const Vec2 onde : ALVOS) {
        const Vec2 la = jogo_.jogador->centro() + onde;
        novos.juntar(dic({{"id", OUTRO + std::to_string(novos.tamanho())},
                          {"d", dic({{"r", regiao["id"]}, {"n", monstro["name"]}})},
                          {"x", la.x},
                          {"y", la.y},
                          {"hp", 100},
                          {"max", 100}}));
    }
    dizer("mobs:v", dic({{"n", novos}}));
    robo_.quadros(2);
}

// The order matters: he is announced, given a place, and only after five frames does his skill go
// out, so that there is a figure to cast it.
void Plateia::alheio(const std::string& classe, const std::string& qual) {
    const Valor espec = da_classe(classe);
    const Vec2 eu = jogo_.jogador->centro(), dele = (eu + ELE).arredondado();
    dizer("jog+", dic({{"id", OUTRO}, {"nome", ""}, {"classe", classe}, {"nivel", 60}}));
    dizer("vis", dic({{"j", lista({lista({OUTRO, dele.x, dele.y, "right", "idle"})})}}));
    robo_.quadros(5);
    const Valor p = feito(classe, espec, qual, dele, (eu + ALVOS[0]).arredondado());
    // `feito` leaves out who acts; his class and its first specialization are added here.
    p.por("c", classe), p.por("sp", espec["id"]);
    dizer("rede", dic({{"tipo", "fx"}, {"de", OUTRO}, {"dados", p}}));
}

void Plateia::roda(int quantos) {
    constexpr double LONGE = 70, MAIS = 9;
    const Valor classes = dados().obter("classes")["classes"], onde = lista({});
    for (int i = 0; i < quantos; ++i) {
        const std::string id = "p-roda" + std::to_string(i);
        // Classes take turns, so with more people than classes they begin again from the first.
        const Valor& c = classes[i % static_cast<int>(classes.tamanho())];
        dizer("jog+", dic({{"id", id},
                           {"nome", "Andarilho " + std::to_string(i + 1)},
                           {"classe", c["id"]},
                           {"nivel", 60},
                           {"gn", "Corvos do Vale"}}));
        // Each stands 2.4 radians, about the golden angle, further round and 9 further out than
        // the last, which spreads them evenly: the first at 70, the ninth at 142.
        const Vec2 la = (jogo_.jogador->centro() + Vec2::do_angulo(2.4 * i, LONGE + MAIS * i)).arredondado();
        onde.juntar(lista({id, la.x, la.y, "up", "idle", 0, 0, 80, 60, 0, 0}));
    }
    dizer("vis", dic({{"j", onde}}));
    robo_.quadros(2);
}

Roteiro::Verbos Plateia::verbos() {
    using Oque = Roteiro::Oque;
    return {
        {"roda", [](Robo& r, const Oque& o) { Plateia(r).roda(o.empty() ? 9 : std::atoi(o[0].c_str())); }},
        {"plateia", [](Robo& r, const Oque&) { Plateia(r).juntar(); }},
        {"alheio", [](Robo& r, const Oque& o) {
             if (o.size() < 2) throw RoboPerdido("of which class, and what?");
             Plateia(r).alheio(o[0], o[1]);
         }}};
}
