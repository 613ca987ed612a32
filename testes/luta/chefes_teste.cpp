// A boss of the server strikes at a hero, and his game judges whether it has met him.
#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/visita_inteira.h"

namespace {

constexpr double SALA = 20 * TILE;
// Each value is the same at level 1 and at 60, so his level cannot shift what a blow costs him.
constexpr const char* CLASSES = R"({"iniciante": {"ligado": true, "criarSoIniciais": true}, "classes": [
    {"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
    "attributes": {"hp1": 5000, "hp60": 5000, "mana1": 9, "mana60": 9, "atq1": 9, "atq60": 9, "def1": 1, "def60": 1,
                   "mdef1": 1, "mdef60": 1}}]}]})";

// One thing that a boss does, where the hero stands (tiles from the boss), and how he gets out of it.
struct Golpe {
    // The inside of a JSON object without its braces; SetUp adds what all abilities share and
    // closes it.
    const char* habilidade;
    // An empty foge means that no way out is tried.
    Vec2 onde, foge;
    bool anda = false;  // he keeps walking
};
// The key is at once the kind of ability, the name of its boss and the name of its room. Distances
// are in tiles: nova hurts between 1 and 3, so 2 is in it and 4 is out. The eight arms of cruz are
// 45 degrees apart, and 2.8, 1.15 lies at about 22 degrees, halfway between two of them.
const std::map<std::string, Golpe> GOLPES{
    {"nova", {R"("raio": 3, "interno": 1, "aviso": 800, "dano": 6)", {2, 0}, {4, 0}}},
    {"cone", {R"("meia": 0.5, "comprimento": 5, "aviso": 800, "dano": 6)", {3, 0}, {3, 4}}},
    {"cruz", {R"("bracos": 8, "meia": 0.2, "comprimento": 5, "aviso": 800, "dano": 6)", {3, 0}, {2.8, 1.15}}},
    {"cortes",
     {R"("n": 3, "intervalo": 200, "abertura": 0.3, "meia": 0.2, "comprimento": 5, "aviso": 800, "dano": 6)",
      {3, 0},
      {0, 3}}},
    {"marcas", {R"("n": 1, "raio": 1, "aviso": 800, "dano": 6)", {3, 0}, {5, 0}}},
    {"investida", {R"("comprimento": 6, "aviso": 800, "dano": 6)", {3, 0}, {3, 2}}},
    {"avalanche",
     {R"("n": 12, "intervalo": 100, "passo": 2, "raio": 1.5, "aviso": 500, "dano": 6)", {3, 0}, {}}},
    {"terremoto", {R"("aviso": 800, "dano": 6)", {3, 0}, {3, 0}, true}},
    // So fast that from one frame to the next they are beyond him.
    {"leque", {R"("n": 3, "abertura": 0.3, "velocidade": 80, "dano": 6)", {4, 0}, {2, 4}}},
    {"projetilLento", {R"("canaliza": 500, "velocidade": 6, "dano": 6)", {4, 0}, {2, 4}}},
    {"ajudantes",
     {R"("qual": "bolha", "n": 1, "velocidade": 3, "raio": 1.4, "dura": 2000, "dano": 2)", {3, 1}, {-8, -8}}},
    {"empurrao", {R"("velocidade": 9, "dura": 1200, "danoParede": 6)", {3, 0}, {}}},
};

class Chefes : public VisitaInteira {
  protected:
    // Builds one boss with one ability, and one room, for each entry of GOLPES. The tables are
    // swapped before the visit is set up, so that it starts with them.
    void SetUp() override {
        const Valor chefes = dic(), salas = dic();
        for (const auto& [tipo, g] : GOLPES) {
            // A recharge of a minute keeps the blow from coming twice while levar measures it.
            const Valor h = json_ou_nulo(R"({"id": "h", "nome": "Golpe", "recarga": 60000, )" +
                                         std::string(g.habilidade) + "}");
            EXPECT_TRUE(h.eh_dic()) << tipo;
            h.por("tipo", tipo);
            chefes.por(tipo, dic({{"nome", "Chefe"},
                                  {"nivel", 1},
                                  {"vida", 1000},
                                  {"ataque", 20},
                                  {"habilidades", lista({h})}}));
            salas.por(tipo, dic({{"nome", "Sala"},
                                 {"chefe", tipo},
                                 {"chefePos", dic({{"x", SALA / 2}, {"y", SALA / 2}})},
                                 {"arena", dic({{"x0", 0}, {"y0", 0}, {"x1", SALA}, {"y1", SALA}})}}));
        }
        dados().trocar("bosses",
                       dic({{"chefes", chefes},
                            {"geral", dic({{"perceber", 30}})},
                            {"ajudantes", dic({{"bolha", dic({{"nome", "Bolha"}, {"dano", 2}})}})}}));
        dados().trocar("masmorras", dic({{"masmorras", salas}}));
        dados().trocar("classes", json_ou_nulo(CLASSES));
        VisitaInteira::SetUp();
        jogo->outros->ligar(false);  // the test says where he stands
        jogo->jid = "p" + std::to_string(cx->pers_id());
        acaso({0.7});  // he dodges nothing
        viver(1000);   // what it has reported until now has arrived
    }
    // What it cost him.
    double levar(const std::string& tipo, const Golpe& g, bool foge) {
        // Each room has its own place in the world, and the boss stands in the middle of it.
        const auto [x, y] = RegrasMasmorras::origem(tipo);
        const Vec2 canto(x, y), chefe = canto + Vec2(SALA, SALA) / 2;
        // Puts him there in his game and on the server alike, because nothing reports his steps
        // while outros is switched off. The server gets his centre, not his posicao.
        const auto ficar = [&](Vec2 tiles) {
            jogo->jogador->posicao = chefe + tiles * TILE;
            auto& pos = cx->estado<Presenca>().pos;
            pos->mapa = "masm:" + tipo;
            pos->x = jogo->jogador->centro().x, pos->y = jogo->jogador->centro().y;
        };
        jogo->jogador->joystick = {};
        ficar(g.onde);
        jogo->chefe->chamar(tipo, chefe, Ret(canto, {SALA, SALA}));
        // Far more than he can hold, so each fight starts with full life.
        servidor->vida->curar(cx, 1e6);
        Valor acao;
        // The listener lives as long as ouve. It writes to acao, a local, and so must end with
        // this call.
        const Vida ouve;
        rede().aviso("chefe:acao").ligar(ouve, [&](const Valor& d) { acao = d; });
        // Waits for the boss to announce its blow, 80 frames at most. He moves only after that, so
        // the blow is aimed at where he stood and he really has to get out of it.
        for (int i = 0; i < 80 && acao.nulo(); ++i) viver(QUADRO_MS);
        EXPECT_FALSE(acao.nulo()) << tipo;
        viver(QUADRO_MS);
        if (foge) ficar(g.foge);
        if (foge && g.anda) jogo->jogador->joystick = {0, 1};
        double menos = 1e9;
        const double antes = cx->estado<EstadoVida>().hp;
        // The lowest life within 30 frames counts, not the last, so that healing afterwards cannot
        // hide a blow.
        for (int i = 0; i < 30; ++i) viver(QUADRO_MS), menos = std::min(menos, cx->estado<EstadoVida>().hp);
        jogo->chefe->sumir();
        EXPECT_TRUE(jogo->camera->alvo == Ref<Visual>(jogo->jogador)) << "the camera stays where it was";
        // Back in the world, with one frame for the server to notice that the room is empty.
        cx->estado<Presenca>().pos->mapa = "mundo";
        viver(QUADRO_MS);
        return antes - menos;
    }
};

}  // namespace

TEST_F(Chefes, WhoStandsInADangerIsHurtAndWhoGetsOutOfItIsNot) {
    // Rooms are made anew by the hour: that is not to fall between two fights.
    horas(1.01 - std::fmod(JS::agora(), HORA_MS) / HORA_MS);
    for (const auto& [tipo, g] : GOLPES) {
        // First he stays where he is and must be hurt: otherwise escaping unhurt would prove
        // nothing.
        const double parado = levar(tipo, g, false);
        EXPECT_GT(parado, 1) << tipo;
        if (g.foge.nulo()) continue;
        horas(0.05);  // nobody is left: the boss sleeps, and wakes anew
        EXPECT_LT(levar(tipo, g, true), 1) << tipo;
    }
}

TEST_F(Chefes, WhoOnlyRunsAgainstAWallStandsStill) {
    horas(1.01 - std::fmod(JS::agora(), HORA_MS) / HORA_MS);
    Golpe g = GOLPES.at("terremoto");
    const auto [x, y] = RegrasMasmorras::origem("terremoto");
    const Vec2 pes = Vec2(x, y) + Vec2(SALA, SALA) / 2 + g.onde * TILE;
    // The wall begins right at his feet and reaches a tile to either side. The stick pushes him
    // down against it, so he gets nowhere, and pushing alone does not count as walking.
    jogo->mundo->criar<Muro>(std::vector<Ret>{Ret(pes.x - TILE, pes.y, 2 * TILE, TILE)});
    g.foge = g.onde;  // he runs on the spot
    EXPECT_GT(levar("terremoto", g, true), 1);
}

// This ability has no damage of its own, only danoParede, so he loses life only if he reaches the
// wall. From 3 tiles off the middle the edge of the arena is 7 away.
TEST_F(Chefes, WhoKeepsHisBalanceIsNotThrownAgainstTheWall) {
    horas(1.01 - std::fmod(JS::agora(), HORA_MS) / HORA_MS);
    Heroi eu;
    eu.id = cx->pers_id();
    mudar(eu, [](const Valor& ch) {
        const Valor firme = json_ou_nulo(R"({"soma": {"equilibrio": 0.6}, "value": 1})");
        // Lasts an hour from now, so it is set after the clock was moved on.
        firme.por("until", JS::agora() + HORA_MS);
        ch.por("buffsServidor", lista({firme}));
    });
    // Time for the change to get from the record to the server and his game before the fight.
    viver(1000);
    EXPECT_LT(levar("empurrao", GOLPES.at("empurrao"), false), 1);
}
