/*
 * Keeps the table of sketches and sets one of them up under a given root. The shared state gets
 * its hero first, since the player's actor is made from it; then come the game and its Hud, and
 * last the sketch's own builder, which may count on all of these.
 */
#include "ferramentas/galeria/esbocos/esbocos.h"

#include "cliente/atores/ator.h"
#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "comum/medidas.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"
#include "motor/palco/controles/rolagem.h"

namespace {

// `montar` is a plain function pointer and cannot carry a captured id, so the id is a template
// argument. That is why the ids are named arrays: a string literal cannot be one.
template <const char* ID>
void abrir(Hud& hud) {
    hud.janelas->abrir(ID);
}
template <const char* ID>
void loja(Hud& hud) {
    abrir_loja(*hud.janelas, ID);
}
constexpr char BANCO[] = "banco", TOTEM[] = "teleporte";
constexpr char MOCHILA[] = "inventory", PERSONAGEM[] = "character", SKILLS[] = "skills", MISSOES[] = "quests",
               BESTIARIO[] = "bestiary", MAPA[] = "map";

constexpr Vec2 NA_MATA{530, 990}, NA_VILA_DA_MATA{538, 965};

constexpr Esboco ESBOCOS[] = {
    {"jogando", "Jogando, com tudo o que aparece", esboco_jogando, NA_MATA},
    {"perigo", "Nomes vermelhos em terra vermelha", esboco_perigo, EM_TERRA_VERMELHA},
    {"mochila", "Inventário", abrir<MOCHILA>},
    {"personagem", "Personagem", abrir<PERSONAGEM>},
    {"loja", "Loja de um NPC", [](Hud& hud) { abrir_loja(*hud.janelas, "mercado"); }},
    {"skills", "Skills", abrir<SKILLS>},
    {"missoes", "Missões", abrir<MISSOES>},
    {"bestiario", "Bestiário", abrir<BESTIARIO>, NA_MATA},
    {"social", "Social",
     [](Hud& hud) {
         gente_de_ariana(hud);
         hud.janelas->abrir("social");
     }},
    {"guilda", "Mestre da Guilda",
     [](Hud& hud) {
         gente_de_ariana(hud);
         abrir_loja(*hud.janelas, "guildaMestre");
     }},
    {"mapa", "Mapa do mundo", abrir<MAPA>, NA_MATA},
    {"banco", "Banco", loja<BANCO>, {553, 1238}},
    {"viagem", "Viagem rápida", loja<TOTEM>, {545, 1248}},
};

}  // namespace

std::span<const Esboco> esbocos() { return ESBOCOS; }

void mostrar_esboco(No& raiz, const Esboco& e) {
    por_fonte_padrao(Fontes::texto(600), Fontes::texto(800));
    Rolagem::barras_em_toda_parte(!em_toque());
    estado().iniciar(ariana());
    const Valor st = estado().stats();
    // The maxima come from the stats of the hero just loaded, so this has to follow iniciar.
    estado().character.por("hp", st["maxHp"].real() * 0.78);
    estado().character.por("mana", st["maxMana"].real() * 0.55);

    auto& jogo = raiz.criar<Jogo>();
    // Places in the table are in tiles, the world's are not, hence the factor.
    jogo.iniciar(Ator::heroi_de(estado().character), e.tile * TILE);
    jogo.jogador->nome = "Ariana";
    jogo.clima->hora_fixa = 10;
    auto& hud = jogo.criar<Hud>(jogo);
    e.montar(hud);
}
