// Historia's hands: how it does one kind of goal each, and what it wears, eats, buys and sells on the way.
#include "ferramentas/galeria/cenas/historia.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/personagem/numeros_do_heroi.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/obras/regras_obras.h"
#include "ferramentas/galeria/cenas/duelo.h"
#include "ferramentas/galeria/cenas/oficios.h"

namespace {

// Plays the game through its own interface, with one method for each kind of quest goal: fighting,
// gathering, crafting, trading, farming, sailing. A typical goal follows the guide's arrow, walks
// up to what it points at, presses buttons by their visible text and closes the window again.
// Results are read back from estado() after a wait. NaoSabe says that the goal cannot be done as
// things stand; RoboPerdido says that the screen was not as expected, and some methods catch it to
// go on. Arrow and walking targets are in tiles, positions in the world are tiles times TILE.
constexpr double VE = 14, LOJAS_PERTO = 30;  // tiles
constexpr int VAI = 9;                       // … to open water
// LAVRA_S limits the wait for work in progress; CRESCE_S is spent on the land when nothing there
// is ready yet.
constexpr double LAVRA_S = 60, CRESCE_S = 15;

// He may wear it, and it is of a higher level than what he wears there; what he buys also of the same kind.
bool melhora(const std::string& id, const Valor& meta, bool compra = false) {
    const Valor def = RegrasItens::def(id), usa = estado().character["equipment"];
    const std::string_view lugar = def["slot"].vista();
    if (def["use"].vista() != "equip" || def["grupo"].vista() == "ferramenta" || !usa.tem(lugar) ||
        !provar(id, meta).nao.empty())
        return false;
    // A worn thing is held either as a record with an id or as the bare id, so both forms are
    // read.
    const Valor tem = usa[lugar].eh_dic() ? usa[lugar]["id"] : usa[lugar];
    if (!JS::v(tem)) return true;
    const Valor velha = RegrasItens::def(tem.vista());
    // Bought armour must belong to the set he already wears in that place; weapons, off-hand
    // pieces and things he found are free of this rule. The level must be strictly higher, so an
    // equal piece never replaces the worn one: 5 against 5 is no gain.
    const bool qualquer = !compra || lugar == "arma" || lugar == "offhand";
    return (qualquer || velha["conjunto"] == def["conjunto"]) && velha["level"].real() < def["level"].real();
}
// One level above his own is still accepted: at level 5 he takes on a 6 and leaves a 7.
bool forte_demais(const Mob& m) { return m.t["level"].real() > estado().nivel() + 1; }

}  // namespace

void Historia::olhar_janela(std::string_view qual) {
    const JanelasHud::Tipo* tipo = JanelasHud::tipo(qual);
    // Handled before the check for a missing type, because this window is reached through a person
    // and not by a key.
    if (qual == "juri") {  // a jailer shows it
        seguir(AO_LADO);
        if (const auto quem = seta(); quem && abordar(*quem * TILE))
            robo_.apertar("JÚRI E RANKING"), robo_.esperar(1);
        return jogo_.hud()->janelas->fechar("shop");
    }
    if (!tipo) throw NaoSabe("no key opens " + std::string(qual));
    robo_.tecla(tipo->tecla), robo_.esperar(0.4);
    // The same key opens and closes, so it is pressed again only if the window did open; otherwise
    // the second press would open it.
    if (jogo_.hud()->janelas->aberta(qual)) robo_.tecla(tipo->tecla);
    robo_.esperar(0.3);
}

void Historia::da_mochila(const Valor& item, const std::string& que) {
    aventura_.defender();  // nobody rummages in his bag while he is struck
    JanelasHud& janelas = *jogo_.hud()->janelas;
    // The key is skipped when the bag is already open, since it might close it. The item is then
    // found by its displayed name, so only its id is needed here.
    if (!janelas.aberta("inventory")) robo_.tecla("I"), robo_.esperar(0.4);
    robo_.apertar(RegrasItens::nome(item["id"].vista())), robo_.apertar(que), robo_.esperar(1);
    janelas.fechar("inventory"), robo_.esperar(0.3);
}
void Historia::vestir(const Valor& item) { da_mochila(item, "Equipar"); }

void Historia::vestir(std::string_view lugar) {
    const Valor bolsa = estado().character["inventory"];
    // Takes the first fitting thing and stops there; its level or quality is not compared.
    for (const Valor& it : bolsa.elementos())
        if (RegrasItens::def(it["id"].vista())["slot"].vista() == lugar) return vestir(it);
    throw RoboPerdido("nothing in the bag to wear as " + std::string(lugar));
}

// The first of the two: this robot has no taste.
void Historia::escolher_subclasse() {
    robo_.esperar(1);  // the window opens by itself
    // Leaves quietly when no choice is on offer, so it can be called without knowing whether one
    // is due.
    if (!jogo_.hud()->janelas->aberta("subclasse")) return;
    robo_.apertar("Escolher "), robo_.apertar("Confirmar "), robo_.esperar(2);
    jogo_.hud()->janelas->fechar("subclasse");
}

void Historia::vestir_o_melhor() {
    // Dressing changes the bag, so the loop walks over a copy. melhora compares with what he wears
    // at that moment: finding levels 3 and then 5 he puts on both in turn, finding 5 first he
    // leaves the 3.
    const Valor bolsa = estado().character["inventory"].clonar();
    for (const Valor& it : bolsa.elementos())
        if (melhora(it["id"].texto(), it["meta"])) vestir(it);
}

// Whoever keeps a counter may have a story as well: he hears that first.
bool Historia::ao_balcao(Vec2 pe) {
    if (!abordar(pe)) return false;
    // An offered story covers the counter, so he accepts it, ends the talk and walks up again.
    // True means that he now stands before the counter itself.
    if (!robo_.achar("ACEITAR")) return true;
    responder("ACEITAR");
    jogo_.hud()->conversa->fechar();
    return abordar(pe);
}

// What shops near by have for him, while that leaves him half of his money.
void Historia::comprar_roupa() {
    const Valor lojas = dados().obter("items")["shops"];
    const auto pessoas = jogo_.mundo->npcs;  // others may stand there when he has walked
    for (const NpcRef& n : pessoas) {
        const Vec2 pe = ponto_de(n->dados);
        if (pe.distancia(jogo_.jogador->posicao) > LOJAS_PERTO * TILE) continue;
        const std::string loja = n->dados["shop"].texto();
        for (const Valor& id : lojas[loja]["items"].elementos()) {
            const auto oferta = RegrasItens::loja_vende(loja, id.vista());
            // Money is read anew for each item. With 100 he buys at 50 but not at 60, and after
            // that the next piece may cost at most 25.
            if (!oferta || !melhora(id.texto(), {}, true) ||
                oferta->preco * 2 > RegrasItens::bronze(estado().character))
                continue;
            ir(pe / TILE, AO_LADO);
            if (!ao_balcao(pe)) break;
            comprar_no_balcao(id.vista());
            // Worn at once, so the next comparison counts this piece; otherwise he could buy two
            // for the same place.
            vestir_o_melhor();
        }
    }
}

void Historia::abastecer() {
    constexpr double POUCAS = 6, TROCO = 150;
    for (const char* pote : {"ITM_POCAO_VIDA_P_v01", "ITM_POCAO_MANA_P_v01"}) {
        const Valor& ch = estado().character;
        // Each potion is judged by itself: six in the bag are enough, and below 150 in bronze he
        // buys none.
        if (RegrasItens::contar(ch["inventory"], pote) >= POUCAS || RegrasItens::bronze(ch) < TROCO) continue;
        for (const NpcRef& n : jogo_.mundo->npcs) {
            const Vec2 pe = ponto_de(n->dados);
            if (pe.distancia(jogo_.jogador->posicao) > LOJAS_PERTO * TILE ||
                !RegrasItens::loja_vende(n->dados["shop"].texto(), pote))
                continue;
            ir(pe / TILE, AO_LADO);
            if (ao_balcao(pe)) comprar_no_balcao(pote, 10);
            // Leaving after the first seller, whether he sold or not, also means that the live
            // list of people is not read further once he has walked.
            break;
        }
    }
}

// Neither used nor worn, nor asked for or lent by a quest.
bool Historia::sobra(const Valor& it) {
    const std::string_view id = it["id"].vista();
    const Valor def = RegrasItens::def(id);
    // Healing, food, tools and whatever is used in another way than by wearing it count as useful
    // and are kept.
    const bool serve = JS::v(def["heal"]) || JS::v(def["comida"]) || JS::v(def["ferramenta"]) ||
                       (JS::v(def["use"]) && def["use"].vista() != "equip");
    const Valor minhas = estado().character["quests"];
    // An unknown id is not surplus either, so what has no definition stays in the bag.
    return !def.nulo() && !serve && !RegrasItens::travado(it["meta"]) && !pedido(id) &&
           std::ranges::none_of(minhas.elementos(), [&](const Valor& q) {
               return RegrasMissoes::missao(q.vista())["aoAceitar"]["itens"].tem(id);
           });
}

// What monsters left lies in purses.
void Historia::abrir_bolsas() {
    const Valor bolsa = estado().character["inventory"].clonar();
    // The button for a whole stack reads differently from that for a single purse, so the quantity
    // decides which text is sought. Purses may hold gear, hence the change of clothes afterwards.
    for (const Valor& it : bolsa.elementos())
        if (it["id"].vista().starts_with("ITM_BOLSA_"))
            da_mochila(it, it["qty"].real() > 1 ? "Abrir tod" : "Abrir");
    vestir_o_melhor();
}

void Historia::esvaziar() {
    constexpr int POUCOS = 4;
    const auto vagos = [] {
        return std::ranges::count_if(estado().character["inventory"].elementos(), &Valor::nulo);
    };
    if (vagos() <= POUCOS) abrir_bolsas();
    // Free places are counted again after the purses. sobraram_ is what the last sale left: if
    // that was 3, he tries again at 2 but not at 3, since what remained then could not be sold.
    if (vagos() > POUCOS || vagos() >= sobraram_) return;
    const Valor bolsa = estado().character["inventory"].clonar();
    const auto vende = [&](std::string_view loja) {
        return std::ranges::any_of(bolsa.elementos(), [&](const Valor& it) {
            return sobra(it) && RegrasItens::loja_compra(loja, it["id"].vista());
        });
    };
    const Vec2 eu = jogo_.jogador->posicao;
    std::optional<Vec2> quem;
    const Valor pessoas = Lugares::npcs();
    // Looks through the people of all known places and keeps the nearest whose shop buys at least
    // one surplus thing, so he does not walk to a counter in vain.
    for (const Valor& n : pessoas.elementos())
        if (const Vec2 pe = ponto_de(n);
            (!quem || pe.distancia(eu) < quem->distancia(eu)) && vende(n["shop"].vista()))
            quem = pe;
    if (!quem) return;
    const auto vender = [&](const std::string& nome) {
        robo_.apertar(nome), robo_.quadros(3);
        // The button for the whole stack is tried first, and the first one found ends the search.
        for (const char* botao : {"Vender todos ·", "Vender ·"})
            if (robo_.achar(botao)) return robo_.apertar(botao), robo_.esperar(0.5);
    };
    // A short patience, because a name that is not on the screen should cost one second and not
    // the usual wait.
    const double paciencia = std::exchange(robo_.paciencia_s, 1);
    try {
        ir(*quem / TILE, AO_LADO);
        if (!abordar(*quem)) return;
        robo_.esperar(0.5), robo_.apertar("VENDER"), robo_.esperar(0.5);
        // The inner try stands around each item, so one that cannot be found scrolls the list and
        // the sale goes on with the next.
        for (const Valor& it : bolsa.elementos()) try {
                if (sobra(it)) vender(RegrasItens::nome(it["id"].vista()));
            } catch (const RoboPerdido&) {  // it lies further down
                robo_.mover(palco().tamanho() / 2);
                palco().enviar(Evento::da_roda(palco().tamanho() / 2, -4)), robo_.esperar(0.3);
            }
    } catch (const RoboPerdido& e) {
        std::printf("        %s\n", e.what());
    }
    robo_.paciencia_s = paciencia;
    jogo_.hud()->conversa->fechar(), jogo_.hud()->janelas->fechar("shop");
    const Valor resta = estado().character["inventory"];
    // Kept for the check at the top of the next call, even when the sale broke off halfway.
    sobraram_ = std::ranges::count_if(resta.elementos(), &Valor::nulo);
    std::printf("        sold; %d places are free\n", static_cast<int>(sobraram_));
}

void Historia::conversar() {
    seguir(AO_LADO);
    Hud& hud = *jogo_.hud();
    const auto quem = seta();
    if (!quem || !abordar(*quem * TILE)) return;
    robo_.esperar(1.5);
    // Both are closed because a person may open either a talk or a counter, and what stays open
    // would stand in the way of the next goal.
    hud.conversa->fechar(), hud.janelas->fechar("shop");
}

void Historia::vencer_masmorra(const std::string& qual) {
    constexpr double LUTA_S = 400, DIANTE_TILES = 5;
    seguir(AO_LADO);
    // Without this check he would look for the boss while still outside.
    if (!tentar([&] { return jogo_.masmorras->dentro.eh_dic(); })) return;
    robo_.esperar(2);
    Duelo duelo(robo_);
    // The lesser monsters are cleared first and he rests, so the boss fight begins at full
    // strength and undisturbed.
    duelo.limpar();
    aventura_.descansar();
    const Valor chefe = dados().obter("masmorras")["masmorras"][qual]["chefePos"];
    const auto [x, y] = RegrasMasmorras::origem(qual);
    // The boss's place is counted from the dungeon's origin, both in world units; their sum is
    // turned into tiles, and he stops five tiles below it.
    aventura_.ir(Vec2(x + chefe["x"].real(), y + chefe["y"].real()) / TILE + Vec2(0, DIANTE_TILES));
    duelo.lutar(LUTA_S, true);
    robo_.esperar(3);  // it falls, and pays
    jogo_.masmorras->sair(true);
    robo_.esperar(2);
}

void Historia::matar(std::string_view quem) {
    // A goal with a colon names a kind and not one monster. Only where he has such a choice does
    // he pass over those too strong for him; a monster named outright is taken at any level.
    const bool qualquer = quem.find(':') != quem.npos;  // he may choose whom
    const auto perto = [&] {
        const auto& seta = jogo_.guia->rumo().alvo;
        // The arrow still points at whoever has just fallen.
        if (seta && seta->mob && !seta->mob->caido() && como_ != Como::Salto) return seta->mob;
        // When something must be done first, any monster that is not passive serves in place of
        // the one asked for.
        const bool outros = seta && seta->antes;  // until an elite comes
        // Starts at the 14 tiles he can see and shrinks with each better find, so the nearest
        // within sight remains.
        double melhor = VE * TILE;
        Alvo r;
        for (const Alvo& m : jogo_.monstros->mobs)
            if (m && !m->caido() && (outros ? !m->passivo() : Cacada::serve(quem, m)) &&
                !((qualquer || outros) && forte_demais(*m)))
                if (const double d = m->pos.distancia(jogo_.jogador->posicao); d < melhor) melhor = d, r = m;
        return r;
    };
    try {
        // The walk ends as soon as something suitable is near. It is sought again afterwards,
        // since it may have fallen or moved in the meantime.
        if (!perto()) seguir(1, [&] { return static_cast<bool>(perto()); });
        if (const Alvo m = perto()) return aventura_.derrubar(m);
        const Vec2 eu = jogo_.jogador->posicao / TILE;
        std::printf("        nothing to hunt at %.0f, %.0f\n", eu.x, eu.y);
    } catch (const RoboPerdido& e) {  // behind water or a fence, or something lies open before him
        std::printf("        %s\n", e.what());
        jogo_.hud()->conversa->fechar(), jogo_.hud()->voltar();
    }
    robo_.esperar(1);  // the arrow goes on
}

void Historia::esfolar(std::string_view quem) {
    matar(quem);
    Oficios(robo_).esfolar(1);
}

void Historia::colher() {
    seguir(1, {});
    ColetaCliente& coleta = *jogo_.coleta;
    // Getting busy is the sign that the work has begun; without it there is nothing to wait for.
    if (!tentar([&] { return coleta.ocupada(); }, 1)) return;
    // Time passes only as frames are run, so the wait runs them one by one, for at most 60
    // seconds.
    for (const double ate = palco().tempo() + LAVRA_S; coleta.ocupada() && palco().tempo() < ate;)
        robo_.quadros(1);
}

void Historia::pescar() {
    PescaCliente& pesca = *jogo_.pesca;
    // If a fishing place is already at hand, the walk is left out.
    if (pesca.aqui().empty()) seguir(1, [&] { return !pesca.aqui().empty(); });
    if (pesca.aqui().empty()) return;  // meanwhile the arrow may lead elsewhere
    Oficios(robo_).pescar(1);
}

// At a counter he presses what makes the thing, in this order.
void Historia::fabricar(std::string_view loja, std::string_view o_que) {
    // Tabs and choices come before the button that makes the thing. "#2" asks for the second
    // button with that text. A counter that is not listed makes the lookup below throw.
    static const std::map<std::string_view, std::vector<std::string>> BALCOES = {
        {"cozinha", {"🍲 COZINHAR"}},
        {"tecelagem", {"⚒ CRIAR"}},
        {"carpintaria", {"Tocha", "⚒ CRIAR"}},
        {"serraria", {"Serraria", "⚒ CRIAR"}},
        {"alquimia", {"Frasco Vazio", "Comprar 1×", "Preparar", "⚗ PREPARAR"}},
        {"ferreiro", {"Fornalha", "⚒ CRIAR"}},
        {"joalheiro", {"Runas", "⚒ CRIAR"}},
        {"encantadora", {"Encantar item", "Encantar"}},
        {"pergaminhos", {"Escrever", "⚒ CRIAR"}},
        {"troca", {"1 →#2", "1 →#3", "1 →#4", "← 1#2"}}};
    seguir(AO_LADO);
    JanelasHud& janelas = *jogo_.hud()->janelas;
    if (const auto quem = seta()) abordar(*quem * TILE);
    robo_.esperar(0.5);
    // Tries the known ways from talk to counter and stops pressing once the shop window is open.
    for (const char* abre : {"COZINHAR", "TECER", "PRODUZIR", "TROCAR", "COMPRAR"})
        if (!janelas.aberta("shop") && robo_.achar(abre)) robo_.apertar(abre), robo_.esperar(0.5);
    std::vector<std::string> botoes = BALCOES.at(loja);
    if (o_que == "melhorar") botoes = {"Melhoria", "Melhorar para"};
    const double paciencia = std::exchange(robo_.paciencia_s, 3);
    // A copy from before the work. Buttons can be pressed without effect, and an unchanged bag is
    // how that is noticed.
    const Valor tinha = estado().character["inventory"].clonar();
    std::string falta;
    try {
        for (const std::string& b : botoes) robo_.apertar(b), robo_.esperar(1);
        robo_.esperar(1);
    } catch (const RoboPerdido& e) {
        falta = e.what();
    }
    // Who swaps there and back has what he had.
    if (falta.empty() && o_que != "troca" && estado().character["inventory"] == tinha)
        falta = "nothing comes of it";
    // Patience and window are put back before the throw, so the next goal does not inherit them.
    robo_.paciencia_s = paciencia;
    janelas.fechar("shop");
    if (!falta.empty()) throw NaoSabe("he has not what it takes: " + falta);
}

void Historia::comprar(std::string_view item) {
    seguir(AO_LADO);
    if (const auto quem = seta()) abordar(*quem * TILE);
    comprar_no_balcao(item);
}
void Historia::comprar_no_balcao(std::string_view item, int mais) {
    JanelasHud& janelas = *jogo_.hud()->janelas;
    if (!janelas.aberta("shop")) robo_.esperar(0.5), robo_.apertar("COMPRAR"), robo_.esperar(0.5);
    constexpr int PAGINAS = 12;
    // Scrolls until the item's name shows, for at most 12 turns. Without a row marked "Nv " there
    // is no list to scroll, so it stops at once.
    for (int i = 0; i < PAGINAS && !robo_.achar(RegrasItens::nome(item)) && robo_.achar("Nv "); ++i)
        robo_.rolar("Nv ", -4), robo_.esperar(0.3);
    robo_.apertar(RegrasItens::nome(item));
    if (mais > 0) robo_.apertar("+" + std::to_string(mais));
    // The button knows how many it was last time; of what one wears there is only one, and its tab reads the same.
    const double havia = RegrasItens::bronze(estado().character);
    // Tries the texts in turn until his money changes. If he had 500 and holds 380 after the first
    // press, the other two are skipped and nothing is bought twice.
    for (const char* botao : {"× · ", "Comprar", "Comprar#2"})
        if (robo_.achar(botao) && RegrasItens::bronze(estado().character) == havia)
            robo_.apertar(botao), robo_.esperar(1);
    janelas.fechar("shop");
}

void Historia::depositar() {
    seguir(AO_LADO);
    if (const auto quem = seta()) abordar(*quem * TILE);
    // The field is pressed first so that the digits go into it.
    robo_.apertar("Quantidade"), robo_.digitar("10"), robo_.apertar("Depositar");
    robo_.esperar(1);
    jogo_.hud()->janelas->fechar("shop");
}

// He is asked where to put something.
void Historia::por_aqui() {
    constexpr Vec2 EM_VOLTA[] = {
        {0, 20}, {120, 20}, {-120, 20}, {0, -100}, {0, 140}};  // points of the screen
    // A spot may be refused, so the next point is tried while the game still asks; after the first
    // accepted one the rest are passed over.
    for (const Vec2 ali : EM_VOLTA)
        if (jogo_.obras->posicionando()) robo_.apertar(palco().tamanho() / 2 + ali), robo_.esperar(1);
}

bool Historia::entregar_materiais() {
    constexpr double OBRA_S = 4;
    // False means that no request for materials appeared. Otherwise it delivers until the button
    // is gone, giving the building time between two presses.
    if (!tentar([&] { return robo_.achar("Entregar materiais") != nullptr; }, 1)) return false;
    while (robo_.achar("Entregar materiais")) robo_.apertar("Entregar materiais"), robo_.esperar(OBRA_S);
    jogo_.hud()->voltar();
    return true;
}

// The deed asks for a place, and what is built there for materials.
void Historia::ter_terreno() {
    seguir(1);
    // If a building already waits here, delivering is enough and no deed is used up.
    if (entregar_materiais()) return;
    const Valor bolsa = estado().character["inventory"].clonar();
    for (const Valor& it : bolsa.elementos())
        if (it["id"].vista().starts_with("ITM_ESCRITURA_")) {
            da_mochila(it, "Usar"), por_aqui();
            entregar_materiais();
            return;
        }
    throw NaoSabe("he has no deed");
}

std::optional<Vec2> Historia::agua_para(const std::string& barco) const {
    const std::string tipo = dados().obter("items")["ships"][barco]["tipo3"].texto();
    const Vec2 eu = (jogo_.jogador->posicao / TILE).arredondado();
    std::optional<Vec2> agua;
    for (int y = -VAI; y <= VAI; ++y)
        for (int x = -VAI; x <= VAI; ++x) {
            // Tests the middles of 19 by 19 tiles around him: from (40, 25) the centre one is
            // (40.5, 25.5).
            const Vec2 ali = (eu + Vec2(x + 0.5, y + 0.5)) * TILE;
            // Land must lie within two tiles, so that he can board, and each tile under the hull
            // must be free; of the places that pass, the nearest wins.
            if (jogo_.mundo->terra_perto(ali, 2) &&
                std::ranges::all_of(RegrasObras::casco(jogo_.mundo->mapa, tipo, ali.x, ali.y),
                                    &RegrasObras::Tile::livre) &&
                (!agua || ali.distancia(eu * TILE) < agua->distancia(eu * TILE)))
                agua = ali;
        }
    return agua;
}

// On the nearest open water beside the master of the port; then he steps ashore again.
void Historia::ter_barco(const std::string& pergaminho) {
    seguir(AO_LADO);
    const auto obra = [] {
        const Valor todas = estado().character["obras"];
        const auto o = std::ranges::find_if(todas.elementos(), RegrasObras::barco);
        return o == todas.elementos().end() ? Valor() : *o;
    };
    // A boat already begun is carried on with, so a repeated call does not spend a second scroll.
    if (obra().nulo()) {
        const auto agua = agua_para(pergaminho);
        if (!agua || !RegrasItens::contar(estado().character["inventory"], pergaminho))
            throw NaoSabe("he cannot build a boat here");
        // A record with nothing but the id is enough, as the bag is searched by the name that
        // follows from it.
        da_mochila(dic({{"id", pergaminho}}), "Usar");
        robo_.apertar(palco().para_tela(*agua)), robo_.esperar(1);
    }
    // Asked again, because the work exists only after the scroll has been used.
    const Valor o = obra();
    if (const auto beira = jogo_.mundo->terra_perto(ponto_de(o), VAI)) ir(*beira / TILE, 0.5);
    entregar_materiais();
    // He may be aboard when it is finished, and must be ashore for what comes next.
    if (jogo_.barco->dentro) tentar([&] { return !jogo_.barco->dentro; });
}

void Historia::embarcar() {
    if (!jogo_.barco->onde()) {  // it comes when he calls it from the water's edge
        constexpr double CHEGA_S = 8;
        seguir(AO_LADO);
        const Valor dele = estado().character["barcosFeitos"];
        const auto agua = agua_para(dele[0].texto());
        if (dele.vazio() || !agua) throw NaoSabe("he has no boat, or no water for it");
        // Calling works from the shore, so he first walks to the land nearest to the water that
        // was found.
        ir(*jogo_.mundo->terra_perto(*agua, VAI) / TILE, 0.5);
        robo_.tecla("V"), robo_.esperar(0.5), robo_.apertar("Invocar");
        jogo_.hud()->janelas->fechar("veiculos"), robo_.esperar(CHEGA_S);
    }
    // Its place is read again after the call; if the boat has not come, the goal is given up.
    const auto barco = jogo_.barco->onde();
    if (!barco) throw NaoSabe("he has no boat here");
    if (const auto beira = jogo_.mundo->terra_perto(*barco, VE)) ir(*beira / TILE, 0.5);
    tentar([&] { return jogo_.barco->dentro; });
}

// Where the arrow points until that counts, and back to the quay.
void Historia::navegar(const std::string& chave) {
    constexpr double TRECHO = 8;  // tiles
    if (!jogo_.barco->dentro) embarcar();
    const auto aqui = [this] { return jogo_.jogador->posicao / TILE; };
    // Keeps the points he has passed, so that he can sail back through water already known to be
    // open, from the last to the first.
    std::vector<Vec2> volta{aqui()};
    while (Objetivos::chave(Conselheiro::seguida()) == chave) {
        const auto la = proximo_passo();
        if (!la) throw NaoSabe("no arrow leads over the sea");
        const double falta = la->distancia(aqui());
        // Goes at most 8 tiles at a time and then asks the arrow again. At a distance of 20 the
        // share is 0.4; at 5 it is capped at 1. The lower bound of 1 avoids dividing by zero.
        aventura_.navegar(misturar(aqui(), *la, std::min(1.0, TRECHO / std::max(falta, 1.0))));
        volta.push_back(aqui()), robo_.esperar(0.5);
    }
    while (!volta.empty()) aventura_.navegar(volta.back()), volta.pop_back();
    // He steps off first; only then is the boat put away.
    tentar([&] { return !jogo_.barco->dentro; });
    guardar_barco();
}

void Historia::guardar_barco() {
    robo_.tecla("V"), robo_.esperar(0.5);
    robo_.apertar("Retirar"), robo_.esperar(2);
    jogo_.hud()->janelas->fechar("veiculos");
}

Valor Historia::sua_terra() const {
    for (const Valor& h : jogo_.fazendas->todas())
        if (jogo_.fazendas->minha(h)) return h;
    // Throws when he has none, so callers can use the result without a check.
    throw NaoSabe("he has no land");
}

// From bed to bed of his own land, until that has been done once.
void Historia::lavrar(std::string_view como) {
    const Valor terra = sua_terra();
    if (como != "plantar" && terra["cells"].vazio()) throw NaoSabe("nothing grows on his land");
    const double lado = terra["size"].real();
    // Stops lie two tiles apart, beginning at 1: a side of 6 gives 1, 3 and 5, nine stops in all,
    // with no bed far from one of them.
    for (double y = 1; y < lado; y += 2)
        for (double x = 1; x < lado; x += 2) {
            ir(Vec2(terra["x"].real() + x, terra["y"].real() + y), 0.5);
            // One piece of work is enough, so the round ends there. If none of the stops offers
            // it, he waits for growth and a later call tries again.
            if (trabalhar({como})) return;
        }
    robo_.esperar(CRESCE_S);
}

// His whole land becomes a pen for the animals that he was given. They are fed, and asked for what they give.
void Historia::criar_bichos() {
    const Valor terra = sua_terra();
    const double meia = terra["size"].real() / 2;
    const Vec2 meio(terra["x"].real() + meia, terra["y"].real() + meia);
    // The found animal points into this copy, which therefore has to last until the animal is used
    // at the end.
    const Valor bolsa = estado().character["inventory"].clonar();
    const auto bicho = std::ranges::find_if(bolsa.elementos(), [](const Valor& it) {
        return JS::v(RegrasItens::def(it["id"].vista())["animal"]);
    });
    // Without an animal to place, or with one already living there, he only tends what is there.
    if (bicho == bolsa.elementos().end() || !estado().character["animals"].vazio()) {  // one will do
        const auto onde = jogo_.fazendas->onde("animal");
        ir(onde ? onde->tile : meio, 0.5);
        if (!trabalhar({"coletar", "alimentar"})) robo_.esperar(CRESCE_S);
        return;
    }
    // 1 stands for the whole land. The pen is widened to that before the animal is set down, and
    // left alone if it is already so.
    if (RegrasCercado::parte_atual(terra) != 1) {
        // Both the scarecrow's place and the fallback are in world units, so the division applies
        // to either.
        const Vec2 espantalho = jogo_.fazendas->espantalho_pos(terra).value_or(meio * TILE) / TILE;
        ir(espantalho + Vec2(0, 1), 0.4);  // out of reach of the beds, or the key F would work on them
        robo_.tecla("F"), robo_.apertar("Tudo"), robo_.esperar(1);
        if (robo_.achar("Confirmar")) robo_.apertar("Confirmar"), robo_.esperar(1);
        jogo_.hud()->voltar();
    }
    ir(meio, 0.5);
    da_mochila(*bicho, "Usar"), por_aqui();
}

// With the key F, what lies at hand on his land.
bool Historia::trabalhar(std::initializer_list<std::string_view> como) {
    constexpr double TRABALHA_S = 1.5;
    const auto a = jogo_.fazendas->acao();
    // The key F does whatever lies at hand, so it is pressed only when that is one of the wanted
    // kinds; false tells the caller that nothing was done.
    if (!a || std::ranges::find(como, a->tipo) == como.end()) return false;
    return robo_.tecla("F"), robo_.esperar(TRABALHA_S), true;
}

// At the machine, to whoever stands first in its list.
void Historia::embalar() {
    seguir(AO_LADO);
    if (const auto maquina = seta(); !maquina || !abordar(*maquina * TILE)) return;
    const std::string pronto = "Retirar";
    robo_.esperar(0.5);
    // A package left ready from before is simply taken, without starting another.
    if (!robo_.achar(pronto)) robo_.apertar("PRODUZIR");
    // Waits for the button to appear, at most 60 seconds; after that there is taken to be nothing
    // to pack.
    for (const double ate = palco().tempo() + LAVRA_S; !robo_.achar(pronto) && palco().tempo() < ate;)
        robo_.quadros(1);
    if (!robo_.achar(pronto)) throw NaoSabe("he has nothing left to pack");
    robo_.apertar(pronto), robo_.esperar(1);
    jogo_.hud()->janelas->fechar("shop");
}
void Historia::levar_pacote() {
    seguir(AO_LADO);
    if (const auto quem = seta(); !quem || !abordar(*quem * TILE)) return;
    robo_.esperar(0.5);
    // The answer in the talk comes first, then the button in the window. Each is pressed only if
    // it shows, so either step may be absent.
    for (const char* botao : {"ENTREGAR", "Entregar"})
        if (robo_.achar(botao)) robo_.apertar(botao), robo_.esperar(1);
    jogo_.hud()->conversa->fechar(), jogo_.hud()->janelas->fechar("shop");
}
