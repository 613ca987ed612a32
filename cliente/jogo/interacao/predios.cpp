// Going in and out of buildings, and what can be done in their rooms.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

namespace {

// The limit itself is out of reach, since `mais_perto` asks for less than this.
constexpr double ALCANCE = 2.2 * TILE;
constexpr size_t CHAVE_MAX = 24;  // of a room's name, as the server hears it

Valor salas() { return dados().obter("interiors")["rooms"]; }

// The tile of its door is what tells this house from all others that look alike inside.
std::string porta_de(Vec2 onde) {
    // Rounded to whole tiles, so a door at 10.4 by 7.6 tiles becomes "10_8".
    const Vec2 tile = (onde / TILE).arredondado();
    return frase("%s_%s", static_cast<int64_t>(tile.x), static_cast<int64_t>(tile.y));
}

std::string texto_de(const Sala::Interativo& o) {
    // A label of the thing's own replaces the usual words, and the key is added to either.
    const auto ou = [&](const char* padrao) { return (o.rotulo.empty() ? padrao : o.rotulo) + " (F)"; };
    if (o.papel == "npc") return frase("Falar com %s (F)", Pessoas::nome(o.npc));
    if (o.papel == "cama") return "Descansar (F)";
    if (o.papel == "bau") return ou("Abrir baú");
    if (o.papel == "escada") return ou("Escada");
    // Whatever has no words above is taken for a workshop, as `usar` does at its end.
    return o.papel == "saida" ? "Sair (F)" : "Oficina (F)";
}

std::string icone_de(const Jogo& jogo, const Sala::Interativo& o) {
    if (o.papel == "npc") return Pessoas::icone(jogo, o.npc);
    if (o.papel == "bau") return "banco";
    if (o.papel == "escada" || o.papel == "saida") return "porta";
    return o.papel == "caldeirao" ? o.papel : "padrao";
}

// On a phone that lies the way out would lie under the chat's handle.
double sob_a_alca(const Jogo& jogo) {
    // The handle's height goes through the scale of the HUD and then that of the stage. Without a
    // HUD or a chat nothing has to be kept free.
    const Hud* hud = jogo.hud();
    return hud && hud->chat ? hud->chat->alto_da_alca() * hud->escala_hud() * palco().escala() : 0;
}

}  // namespace

// --- in and out ---

bool Interacao::entrar(const Valor& porta, const Valor& extra) {
    const std::string qual = JS::texto(porta["room"]);
    // Nothing has been changed up to here, so a refused entry leaves the hero and the world as
    // they were.
    if (sala || !salas().tem(qual)) return false;
    const Vec2 eu = jogo_.jogador->posicao;
    const std::string onde = regiao();
    Valor dono = porta["inner"];
    // The region is written into a copy, so the map's own entry of the door does not get it.
    if (dono.eh_dic()) dono = dono.clonar(), dono.por("region", onde);
    // `predio` is the memory of the visit: the chest, the map's name, the farewell and the
    // conversations are all read from it later. A door without a place of its own takes the
    // hero's. `extra` is merged in last and can bring further keys, such as the "esgoto" that
    // `sair` asks for.
    predio = dic({{"room", qual},
                  {"label", porta["label"]},
                  {"npc", dono},
                  {"bau", porta["bau"]},
                  {"porta", porta_de({JS::ou(porta["x"], eu.x), JS::ou(porta["y"], eu.y)})},
                  {"regiao", onde}});
    predio.fundir(extra);
    volta_ = eu;
    // While he still stands at the door: places in a room are none of the world.
    jogo_.net->iniciar(jogo_.net->salvar());
    som().efeito("SFX_PORTA_ABRIR");
    // Must be kept before `montar_sala`, which clears the camera's limits; `sair` puts these back.
    limites_ = jogo_.camera->limites;
    montar_sala("");
    return true;
}

std::string Interacao::mapa_da_sala() const {
    std::string k;
    // The cast matters: `isalnum` is undefined for negative values, which a plain char may hold
    // for accented letters.
    for (const char c : sala->chave)
        if (std::isalnum(static_cast<unsigned char>(c)) || c == '_') k += c;
    // Only the room's part is cut, before the door is added. A key of 30 characters loses its last
    // 6, while "casa" behind door "10_8" gives "int:casa_10_8".
    k.resize(std::min(k.size(), CHAVE_MAX));
    // All prisoners share their cell.
    return "int:" + (sala->eh_cela() ? k : k + "_" + JS::texto(predio["porta"]));
}

void Interacao::montar_sala(std::string_view via) {
    // A room may be exchanged for another by `salaDe`. The exchange counts only if that room
    // exists; else the one asked for is laid. `predio` keeps the name that was asked for.
    const Valor trocada = dados().obter("interiors")["salaDe"][predio["room"].vista()];
    const std::string qual = JS::texto(salas().tem(trocada.vista()) ? trocada : predio["room"]);
    // When floors are changed the old room must outlive the hero's move. It is released further
    // down, once he hangs in the new pieces and the scene points to them.
    const Ref<Sala> antes = sala;
    sala = jogo_.criar<Sala>(*jogo_.mundo, qual, dic({{"npc", predio["npc"]}, {"via", via}}));

    Jogador& eu = *jogo_.jogador;
    eu.mudar_de_pai(*sala->pecas);
    eu.posicao = sala->entrada;
    eu.facing = eu.ator->dir = "up";
    jogo_.mundo->ligar(false);
    // The lights are asked for through `sala` each time, so a change of floor needs no new
    // function, and without a room the answer is empty.
    jogo_.clima->abrigar([this] { return sala ? sala->luzes : Clima::Luzes(); },
                         !sala->def["janelas"].vazio());
    // The camera lets go of the hero and of the world's limits first, so that `enquadrar` alone
    // decides what is seen.
    jogo_.camera->alvo = nullptr;
    jogo_.camera->limites.reset();
    sala->enquadrar(*jogo_.camera, sob_a_alca(jogo_));
    jogo_.trocar_cena({.tipo = Cena::Tipo::Predio,
                       .objetos = sala->pecas,
                       .nomes = sala->nomes,
                       .mapa = mapa_da_sala(),
                       .volta = volta_});
    jogo_.monstros->limpar_mapa();
    if (antes) antes->liberar();

    if (Hud* hud = jogo_.hud()) hud->em_predio(true);
    // Only a room of type "mapa" can be without a way out, and then only if it has no `exit`
    // entry.
    const bool tem_saida = sala->def["exit"].eh_dic() || sala->def["type"].vista() != "mapa";
    jogo_.dizer(frase("Você entrou: %s.%s%s", JS::ou(sala->def["name"], predio["label"]),
                      tem_saida ? " Saia pela abertura de baixo." : "",
                      sala->def["links"].vazio() ? "" : " {Escada: F|Toque na escada} pra trocar de andar."));
}

bool Interacao::sair(bool a_forca) {
    // Being outside already counts as success, so a caller may ask for it without looking first.
    if (!sala) return true;
    const bool preso = sala->eh_cela() && estado().character["jailedUntil"].real() > JS::agora();
    // In a cell he stays until his time is over, and during a session of the court he stays in any
    // room. `a_forca` passes over both.
    if (!a_forca && (preso || jogo_.crime->em_sessao())) return false;
    const std::string nome_dela = JS::texto(JS::ou(predio["label"], sala->def["name"]));
    if (JS::v(predio["esgoto"])) jogo_.esgoto->saiu();

    // He has to leave the room's pieces before they are released below.
    jogo_.jogador->mudar_de_pai(jogo_.mundo->objetos);
    jogo_.jogador->posicao = volta_;
    som().efeito("SFX_PORTA_FECHAR");
    jogo_.mundo->ligar(true);
    // The centre is set before the update, so that the world is brought up around the door and not
    // around where it stood last.
    jogo_.mundo->centro = volta_;
    jogo_.mundo->atualizar(true);
    jogo_.clima->ao_ar_livre();
    jogo_.camera->alvo = jogo_.jogador;
    jogo_.camera->limites = limites_;
    jogo_.camera->aplicar();
    jogo_.camera->posicao = volta_;
    // `sala` is emptied before the scene changes, so whoever asks from then on finds him outside;
    // `antes` holds the room until its release.
    const Ref<Sala> antes = std::exchange(sala, nullptr);
    jogo_.trocar_cena({.objetos = &jogo_.mundo->objetos, .nomes = &jogo_.mundo->nomes});
    jogo_.monstros->limpar_mapa();
    antes->liberar();

    if (Hud* hud = jogo_.hud()) hud->em_predio(false);
    jogo_.dizer(frase("Você saiu: %s.", nome_dela));
    return true;
}

void Interacao::andar_na_sala() {
    Jogador& eu = *jogo_.jogador;
    // The way out is tested with where the step led, not with the confined place, which may have
    // been pushed back from it. If `sair` refuses, he simply stays confined.
    const Vec2 pe = eu.posicao;
    eu.posicao = sala->confinar(pe);
    sala->enquadrar(*jogo_.camera, sob_a_alca(jogo_));
    if (sala->na_saida(pe)) sair();
}

// --- what is in them ---

std::string Interacao::bau_de(const Sala::Interativo& o) const {
    // The chest's own name goes first, then the building's, then the common one of houses.
    return o.bau.empty() ? JS::ou(predio["bau"], "bau_casa") : o.bau;
}

const Sala::Interativo* Interacao::mais_perto() const {
    // A chest that nobody can open yet is furniture.
    const auto serve = [this](const Sala::Interativo& i) { return i.papel != "bau" || atende(bau_de(i)); };
    const Sala::Interativo* o = nullptr;
    double menor = ALCANCE;
    for (const auto& i : sala->interativos) {
        // Measured to a point 8 above the thing's own. `menor` shrinks with each find, and of two
        // equally near the first in the list stays.
        const double d = jogo_.jogador->posicao.distancia(i.onde - Vec2(0, 8));
        if (d < menor && serve(i)) menor = d, o = &i;
    }
    return o;
}

std::optional<Oferta> Interacao::na_sala() {
    const Sala::Interativo* o = mais_perto();
    if (!o) return {};
    return Oferta{.texto = texto_de(*o),
                  .acao =
                      [this] {
                          // Looks again when pressed, for he may have walked on or left since. The
                          // pointer `o` is not captured, as its room may be gone by then.
                          if (const auto* agora = sala ? mais_perto() : nullptr) usar(*agora);
                      },
                  .icone = icone_de(jogo_, *o),
                  .onde = o->onde - Vec2(0, o->alto),
                  .bolha = Oferta::Bolha::Sempre};
}

void Interacao::usar(const Sala::Interativo& o) {
    Hud& hud = *jogo_.hud();
    if (o.papel == "saida") return void(sair());
    if (o.papel == "escada") return subir(o.elo);
    if (o.papel == "cama") return descansar();
    if (o.papel == "bau") return abrir_loja(*hud.janelas, bau_de(o), JS::texto(predio["regiao"]));
    if (o.papel == "npc")
        return hud.conversa->falar({.cid = JS::texto(o.npc["cid"]),
                                    .quest = "",
                                    .loja = JS::texto(o.npc["shop"]),
                                    .nome = Pessoas::nome(o.npc),
                                    .regiao = JS::texto(JS::ou(o.npc["region"], predio["regiao"]))});
    jogo_.dizer("Oficina da casa: a produção usa as receitas de crafting, que estão em revisão.");
}

void Interacao::subir(const Valor& elo) {
    // A link with `at` leads elsewhere in the same room, so he is only moved and nothing is built.
    if (const Valor& la = elo["at"]; la.eh_dic()) {
        jogo_.jogador->posicao = ponto_de(la);
        return;
    }
    if (!salas().tem(elo["to"].vista())) return;
    const std::string de_onde = JS::texto(predio["room"]);
    // Set once, so it keeps the room he first came in by: from "casa" to "sotao" to "porao" it
    // stays "casa". Door, `volta_` and `limites_` are not touched either, so from any floor `sair`
    // leads back to the same street door.
    if (!predio.tem("main")) predio.por("main", de_onde);
    predio.por("room", elo["to"]);
    montar_sala(de_onde);
}

void Interacao::descansar() {
    // `ch` is a reference, so what is written lands in the character itself. A maximum that the
    // stats do not have leaves its value alone.
    const Valor st = estado().stats(), &ch = estado().character;
    if (st.tem("maxHp")) ch.por("hp", st["maxHp"]);
    if (st.tem("maxMana")) ch.por("mana", st["maxMana"]);
    jogo_.dizer("Você descansou: vida e mana recuperadas.");
}
