/*
 * Sets the robot's hero against the boss of a dungeon and measures what the fight costs him. The
 * heart is a loop in lutar that goes on one frame at a time: it steers, strikes, drinks, lets the
 * frame pass and books the life that was lost. Where to steer comes from rumo, which also reads
 * the lights and the end of the darkness that a listener in lutar writes down when the boss
 * announces an eclipse. The album hears the same announcements and takes its pictures from within
 * that loop. The hero has to be in the dungeon already, since the name of the map tells which
 * arena and which boss are meant.
 */
#include "ferramentas/galeria/cenas/duelo.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/chefes/perigos.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "ferramentas/galeria/cenas/mestre.h"
#include "ferramentas/medir_lutas/luta.h"

namespace {

constexpr double FOLGA = 10, PENSA_S = 0.4;  // so long he takes to see what is new
// PASSO_PX is how far ahead a direction is tried, LONGE_PX the most he stays away from the boss,
// PAREDE_PX what is cut off the arena at its walls, and PERTO_PX how near the boss may be while he
// stands still because it is busy with another.
constexpr double PASSO_PX = 48, LONGE_PX = 150, PAREDE_PX = 40, PERTO_PX = 220;
constexpr double NO_ALCANCE = 0.8;  // of his weapon
constexpr double BEBE_COM = 0.5, ENTRE_POCOES_S = 3.2, ENTRE_TOQUES_S = 0.2;
constexpr int RUMOS = 16, HABILIDADES = 5;

// "masm:prova_q7" is that hero's own.
std::string masmorra_de(const Jogo& jogo) {
    const std::string& mapa = jogo.cena().mapa;
    constexpr size_t DEPOIS = std::string_view("masm:").size();
    // The search for "_q" runs from the end, so a dungeon with "_q" in its own name keeps it
    // whole. In "masm:prova_q7" it stands at 10, and 10 - 5 leaves the five letters "prova".
    return mapa.substr(DEPOIS, mapa.rfind("_q") - DEPOIS);
}

// In his bag, for his life.
double pocoes() {
    double n = 0;
    for (const std::string& id : Pocoes::para("hp"))
        n += RegrasItens::contar(estado().character["inventory"], id);
    return n;
}

}  // namespace

Duelo::Duelo(Robo& robo) : robo_(robo), jogo_(Aventura(robo).jogo()) {}

// From one place where monsters live to the next.
void Duelo::limpar() {
    constexpr int JUNTOS = 5;
    constexpr double VE_TILES = 10;
    const std::string qual = masmorra_de(jogo_);
    const auto [x, y] = RegrasMasmorras::origem(qual);
    std::vector<Vec2> faltam;
    // The data counts in pixels from the dungeon's origin; here they become tiles of the world, as
    // ir wants them.
    for (const Valor& m : dados().obter("masmorras")["masmorras"][qual]["monstros"].elementos())
        faltam.push_back(Vec2(x + m["x"].real(), y + m["y"].real()) / TILE);
    Aventura aventura(robo_);
    while (!faltam.empty()) {
        const Vec2 aqui = jogo_.jogador->posicao / TILE;
        // This points into faltam, so the list must stay as it is until the erase below. Always
        // taking the nearest place spares him most of the walking to and fro.
        const auto perto = std::ranges::min_element(faltam, {}, [&](Vec2 p) { return p.distancia(aqui); });
        aventura.ir(*perto), aventura.defender();
        // Up to five at each place; a look that finds nobody within ten tiles simply does nothing.
        for (int i = 0; i < JUNTOS; ++i)
            if (const Alvo m = aventura.mais_perto("*", VE_TILES)) aventura.derrubar(m);
        faltam.erase(perto);
    }
}

// He is never quite still: shots fly to where he was. Out of dangers first; then as far from it as his weapon
// reaches, round it.
Vec2 Duelo::rumo(const Alvo& m, const Ret& sala) {
    const Vec2 chefe = m->pos;
    // With a reach of 60 he keeps 48 away; with one of 400 it would be 320, so the limit of 150
    // holds.
    const double longe_dele = std::min(LONGE_PX, NO_ALCANCE * jogo_.combate->alcance_auto(m));
    const auto* perigos = jogo_.mundo->achar<Perigos>("Perigos");
    const Vec2 eu = jogo_.jogador->posicao;
    if (!perigos) return {};
    if (palco().tempo() < escuro_ate_) {
        // There is at least one light here: the listener in lutar sets escuro_ate_ only together
        // with a list that is not empty.
        const Vec2 luz = *std::ranges::min_element(luzes_, {}, [&](Vec2 l) { return l.distancia(eu); });
        // Within 24 pixels of the light he stands still, else he would run across it again and
        // again.
        return luz.distancia(eu) > PASSO_PX / 2 ? (luz - eu).normal() : Vec2();
    }
    // Ring after ring, from 24 to 480 pixels, in 16 directions: the first free spot is on the
    // nearest ring that has one. Only the spot is tested, not the way to it. If there is none, the
    // choice below decides.
    if (perigos->doi(eu, FOLGA))
        for (double longe = 24; longe < 500; longe += 24)
            for (int i = 0; i < RUMOS; ++i)
                if (const Vec2 v = Vec2::do_angulo(i * 2 * PI / RUMOS);
                    sala.contem(eu + v * longe) && !perigos->doi(eu + v * longe, FOLGA))
                    return v;
    const double d = eu.distancia(chefe);
    if (!jogo_.outros->mais_perto(chefe, d, [](const Outro& o) { return o.vida > 0; }).empty() &&
        d < PERTO_PX)
        return {};  // it is after somebody else
    Vec2 melhor;
    double nota = -1e9;
    for (int i = 0; i < RUMOS; ++i) {
        const Vec2 v = Vec2::do_angulo(i * 2 * PI / RUMOS), la = eu + v * PASSO_PX;
        if (!sala.contem(la) || perigos->doi(la, FOLGA)) continue;
        // A step round the boss earns up to 40, and each pixel off the wanted distance costs 1. At
        // 150 with 150 wanted, a step sideways ends at about 157.5 and scores 32.5; one straight
        // at the boss ends at 102 and scores -48.
        const double volta = v.escalar((eu - chefe).normal().ao_lado()) * lado_,
                     n = volta * 40 - std::abs(la.distancia(chefe) - longe_dele);
        if (n > nota) nota = n, melhor = v;
    }
    // When walls or dangers make the way back the better one, he keeps to that side from now on,
    // instead of turning round at each thought. With no direction found the product is 0 and the
    // side stays.
    if (melhor.escalar((eu - chefe).normal().ao_lado()) * lado_ < 0) lado_ = -lado_;
    return melhor;
}

// Of everything that it can do, as it threatens and as it strikes: the first time in each phase.
class Duelo::Album {
  public:
    Album(Robo& robo, std::string pasta, const Valor& habilidades) : robo_(robo), pasta_(std::move(pasta)) {
        // Without a folder nothing is ever listened to, so por_tirar_ stays empty and olhar
        // returns at once.
        if (pasta_.empty()) return;
        rede().aviso("chefe:acao").ligar(vida_, [this, habilidades](const Valor& d) {
            constexpr double LOGO_S = 0.15, VOA_S = 0.9;
            const Valor h = habilidades[d["i"].inteiro()];
            const std::string nome = "/" + h["id"].texto() + "_" + JS::texto(d["fase"]);
            if (d["i"].inteiro() < 0 || !ja_.insert(nome).second) return;
            // Whichever is longer, the warning or the channelling, from milliseconds to seconds.
            const double aviso = std::max(h["aviso"].real(), h["canaliza"].real()) / 1000,
                         agora = palco().tempo();
            // Three pictures: threat, blow and aftermath. A warning of 2 s gives 1.5, 2.15 and 3.8
            // s from now; an ability with none gives 0.35, 0.9 and 1.8 s.
            por_tirar_.emplace(agora + std::max(0.35, 0.75 * aviso), nome + "a");
            por_tirar_.emplace(agora + aviso + (aviso > 0 ? LOGO_S : VOA_S), nome + "b");
            por_tirar_.emplace(agora + aviso + 2 * VOA_S, nome + "c");
        });
    }
    void olhar() {
        // The map is sorted by the time when a picture is due, so its first entry is enough to
        // look at. Each call takes one picture at most; a second one that is due waits for the
        // next frame.
        if (por_tirar_.empty() || palco().tempo() < por_tirar_.begin()->first) return;
        const std::string nome = por_tirar_.extract(por_tirar_.begin()).mapped();
        robo_.foto(pasta_ + nome + ".png");
    }

  private:
    Robo& robo_;
    const std::string pasta_;
    std::set<std::string> ja_;
    std::multimap<double, std::string> por_tirar_;
    // Declared last and so destroyed first, before the set and the map that the callback writes
    // to.
    Vida vida_;
};

// Throws if the outcome is not the one that foge asks for, so a script can use it as a test.
void Duelo::lutar(double segundos, bool foge, const std::string& fotos) {
    Alvo chefe;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && m->boss && !m->srv.nulo()) chefe = m;
    if (!chefe) throw RoboPerdido("no boss is here");
    const Valor def = dados().obter("masmorras")["masmorras"][masmorra_de(jogo_)], &a = def["arena"];
    const auto [x, y] = RegrasMasmorras::origem(def["id"].vista());
    // Moved from the dungeon's own coordinates to those of the world, and made smaller so that
    // rumo never picks a spot right at a wall.
    const Ret sala = Ret(x + a["x0"].real(), y + a["y0"].real(), a["x1"].real() - a["x0"].real(),
                         a["y1"].real() - a["y0"].real())
                         .crescido(-PAREDE_PX);
    const double de = palco().tempo(), vida_dele = chefe->hp, tinha = pocoes();
    double perdeu = 0, antes = estado().character["hp"].real();
    Vec2 indo;
    double pensou = 0, bebeu = 0, tocou = 0;
    int vez = 0;
    const Vida ouve;
    const Valor habilidades = dados().obter("bosses")["chefes"][def["chefe"].vista()]["habilidades"];
    rede().aviso("chefe:acao").ligar(ouve, [&](const Valor& d) {
        const Valor h = habilidades[d["i"].inteiro()];
        // Other abilities, and an eclipse without points, change nothing: rumo relies on having a
        // light whenever it is dark.
        if (d["i"].inteiro() < 0 || h["tipo"].vista() != "eclipse" || d["pts"].vazio()) return;
        luzes_.clear();
        for (const Valor& p : d["pts"].elementos()) luzes_.push_back(ponto_de(p));
        escuro_ate_ = palco().tempo() + (h["aviso"].real() + h["dura"].real()) / 1000;
    });
    Album album(robo_, fotos, habilidades);
    while (palco().tempo() - de < segundos && chefe && !chefe->caido() && !jogo_.vida->morto) {
        // Between two thoughts he keeps his direction. Without foge, indo stays zero and he never
        // moves.
        if (foge && palco().tempo() - pensou > PENSA_S) pensou = palco().tempo(), indo = rumo(chefe, sala);
        jogo_.jogador->joystick = indo;
        if (palco().tempo() - tocou >= ENTRE_TOQUES_S) {
            tocou = palco().tempo();
            jogo_.combate->tocar_monstro(chefe);
            // The five skills take turns, 1, 2, 3, 4, 0, so with a touch every 0.2 s each comes
            // round once a second.
            jogo_.habilidades->usar(++vez % HABILIDADES);
            jogo_.habilidades->largar_mira();
        }
        const Valor& ch = estado().character;
        const Valor cheio = estado().stats();
        const bool ferido = ch["hp"].real() < BEBE_COM * cheio["maxHp"].real(1),
                   seco = ch["mana"].real() < BEBE_COM * cheio["maxMana"].real(1);
        // Both potions share one pause, and life goes before mana when both are low.
        if (foge && (ferido || seco) && palco().tempo() - bebeu > ENTRE_POCOES_S)
            robo_.tecla(ferido ? "Q" : "E"), bebeu = palco().tempo();
        // Time passes only here; without it the loop would never end. The album looks afterwards,
        // at the frame just drawn.
        robo_.quadros(1);
        album.olhar();
        const double agora = estado().character["hp"].real();
        // Only drops count, healing does not make up for them: 100, 80, 95, 90 comes to 25 lost.
        perdeu += std::max(0.0, antes - agora), antes = agora;
    }
    // Else he would go on walking in the last direction after the fight.
    jogo_.jogador->joystick = {};
    const double t = palco().tempo() - de;
    // Losing 500 in 50 s with a maximum of 1000 prints 1.0 % a second. The potions are those for
    // life only, as pocoes counts no others.
    std::printf(
        "%s after %.0f s: lost %.1f %% of a life a second, drank %.0f times, dealt %.0f a second (%.0f %% of its "
        "life)\n",
        jogo_.vida->morto ? "DEAD" : "alive", t, 100 * perdeu / estado().stats()["maxHp"].real(1) / t,
        tinha - pocoes(), (vida_dele - chefe->hp) / t, 100 * (vida_dele - chefe->hp) / chefe->max_hp);
    // Fails when he heeded and died, or did not heed and lives. The boss's death alone does not
    // count: whoever stands still and wins has failed too.
    if (jogo_.vida->morto == foge)
        throw RoboPerdido(foge ? "he heeded all, and fell" : "he stood there, and lives");
}

Roteiro::Verbos Duelo::verbos(const std::string& servidor) {
    using Oque = Roteiro::Oque;
    const auto s = [](const Oque& o) { return o.empty() ? 60 : std::atof(o[0].c_str()); };
    return {{"duelo", [s](Robo& r, const Oque& o) { Duelo(r).lutar(s(o), true, o.size() > 1 ? o[1] : ""); }},
            {"limpar", [](Robo& r, const Oque&) { Duelo(r).limpar(); }},
            {"teimar", [s](Robo& r, const Oque& o) { Duelo(r).lutar(s(o), false); }},
            {"vestir", [servidor](Robo& r, const Oque& o) {
                 // The change of class comes first, because class and level are read from the
                 // character right after it.
                 if (!o.empty()) Mestre(r, servidor).virar(o[0]);
                 const Valor& ch = estado().character;
                 const Valor cls = RegrasClasses::cls(ch["classId"].vista()),
                             spec = cls["specializations"][0];
                 Mestre(r, servidor).vestir(Luta::traje(cls, spec, ch["level"].real(1)));
                 const Valor barra = ch["barSets"][ch["barSet"].inteiro()],
                             melhores = Luta(cls, spec, ch["level"].real(1)).barra();
                 for (size_t i = 0; i < barra.tamanho(); ++i) barra.por(i, melhores[i]);
             }}};
}
