// Lavoura: where seeds go. The player points at one place after the other, or touches the dots on his soil.
#include <algorithm>
#include <cmath>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/fazendas/lavoura.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "motor/palco/pintor.h"

namespace {

// Measured from the centre of the hero's tile to the centre of the patch to be sown, so a patch
// counts as near by its middle and not by its closest edge.
constexpr double ALCANCE = 4;  // tiles
// REDUCAO stands in when the farm data names no greatest reduction, and 0.4 is shown as 40%.
// DEDO_PX exceeds PONTO_PX, so a touch up to 5 px outside the drawn disc still hits the dot.
constexpr double REDUCAO = 0.4, ENTRE_S = 0.25, PONTOS_S = 0.5, PONTO_PX = 9, DEDO_PX = 14;
// Reach of the dots to each side of the hero, so 6 means a search over 13×13 tiles.
constexpr int PERTO = 6;  // tiles
constexpr Cor FUNDO = "#0f1d31", ANEL = "#a6ffbd";

// Goes from the seed's item definition to its crop. The result is a dictionary just when the item
// leads to a known crop, which is why callers test eh_dic() first.
Valor cultura_de(std::string_view semente) {
    return RegrasLavoura::cultura(RegrasItens::def(semente)["crop"].vista());
}

}  // namespace

// One entry for each kind of seed, in the order in which the bag first shows it. Stacks of the
// same item are added up: 3 in one slot and 5 in another give a single entry with 8.
std::vector<Lavoura::Semente> Lavoura::sementes() {
    std::vector<Semente> r;
    for (const Valor& it : estado().character["inventory"].elementos()) {
        const std::string id = it["id"].texto();
        if (RegrasItens::def(id)["use"].vista() != "plant" || !cultura_de(id).eh_dic()) continue;
        const auto ja = std::ranges::find(r, id, &Semente::item);
        (ja == r.end() ? r.emplace_back(id, 0) : *ja).tem += RegrasItens::quantos(it);
    }
    return r;
}

// Checks level, seeds and room here first, so that a hopeless attempt gets its reason at once
// without asking the server. The strings come by value because the coroutine outlives the call
// that started it. True comes back just when the server accepted the planting.
Tarefa<bool> Lavoura::plantar(std::string fazenda, Quina c, std::string semente) {
    const Valor cultura = cultura_de(semente), crop = RegrasItens::def(semente)["crop"];
    const std::string prof = JS::ou(cultura["prof"], "agricultura");
    const double nivel = JS::ou(cultura["level"], 1.0),
                 tenho = RegrasOficios::nivel(estado().character, prof),
                 precisa = RegrasLavoura::sementes(cultura),
                 ha = RegrasItens::contar(estado().character["inventory"], semente);
    if (tenho < nivel) {
        jogo_.negar(frase("%s exige %s Nv %s (você: %s).", cultura["name"], prof, nivel, tenho));
        co_return false;
    }
    if (ha < precisa) {
        jogo_.dizer(frase("O bloco 2×2 precisa de %d sementes de %s (você tem %s).", precisa,
                          RegrasItens::def(semente)["name"], ha));
        co_return false;
    }
    if (const std::string nao = sem_lugar(lote(fazenda), c, RegrasLavoura::lado(cultura)); !nao.empty()) {
        jogo_.negar(nao + ".");
        co_return false;
    }
    // Whoever presses again before the server has answered means the same seeds.
    const std::string canteiro = fazenda + "|" + c.chave();
    // The entry is held from here until the answer arrives and is erased whether that is a plant
    // or an error, so a refused patch can be tried again.
    if (!semeando_.insert(canteiro).second) co_return false;
    const Valor d = dic({{"fazenda", fazenda}, {"key", c.chave()}, {"crop", crop}});
    const Valor r = co_await jogo_.net->pedir("fazenda:plantar", d);
    semeando_.erase(canteiro);
    if (r.tem("erro")) co_return false;
    // Looked up after the wait, so that the plant goes into the land as it stands when the answer
    // arrives.
    const Lote l = lote(fazenda);
    l.por(c, r["planta"].clonar());
    mudou(l.id());
    flutuar(cultura["name"].texto(), "#9be07a");
    jogo_.evento("fazenda", r["evento"]);
    jogo_.dizer(frase(
        "Plantou %s%s: %d fases, %s no total. Regar cada fase (menos a última) adianta até %d%% do tempo.",
        cultura["name"], l.publico() ? " aqui no mapa (público: qualquer um pode regar e colher)" : "",
        r["fases"], duracao::cronometro(r["faltaMs"].real()),
        JS::round(100 * JS::ou(dados().obter("farm")["fases"]["reducaoMax"], REDUCAO))));
    co_return true;
}

// --- pointing at places ---

void Lavoura::semear(std::string item) {
    // What would make pointing useless is refused before the placing mode opens: an item that
    // grows nothing, too few seeds for even one patch, or a hero who is indoors.
    const Valor cultura = cultura_de(item);
    if (!cultura.eh_dic()) return;
    const double precisa = RegrasLavoura::sementes(cultura),
                 ha = RegrasItens::contar(estado().character["inventory"], item);
    if (ha < precisa)
        return jogo_.dizer(frase("O bloco 2×2 precisa de %d sementes de %s (você tem %s).", precisa,
                                 JS::ou(RegrasItens::def(item)["name"], cultura["name"]), ha));
    if (jogo_.cena().tipo != Cena::Tipo::Mundo)
        return jogo_.dizer("Aqui dentro nada cresce: plante lá fora.");
    iniciar(semear_varias(std::move(item)));
}

// Judges the patch under the pointer for the placing mode: each of its tiles with its own verdict,
// the first reason against it, its outline, and the places elsewhere on the farm that have room.
ObrasCliente::Exame Lavoura::examinar(Quina tile, const Valor& cultura) const {
    const Lote l = lote_em(tile);
    const Quina c = bloco(l.do_mundo(tile));
    const int lado = RegrasLavoura::lado(cultura);
    const Vec2 eu = jogo_.jogador->posicao;
    // The hero is moved to the middle of his tile before measuring: at 3.8 tiles he counts as 3.5.
    // The verdict therefore stays the same while he shifts about within one tile.
    const bool perto = l.meio(c, lado).distancia({(std::floor(eu.x / TILE) + 0.5) * TILE,
                                                  (std::floor(eu.y / TILE) + 0.5) * TILE}) <= ALCANCE * TILE;
    ObrasCliente::Exame e;
    for (int j = 0; j < lado; ++j)
        for (int i = 0; i < lado; ++i) {
            // Asked for one tile at a time, with side 1, so that a single stone or plant marks its
            // own tile and not the whole patch. Distance is a reason just for tiles that are
            // otherwise free.
            std::string nao = sem_lugar(l, {c.i + i, c.j + j}, 1);
            if (nao.empty() && !perto) nao = "Longe demais: chegue mais perto";
            const Quina m = l.no_mundo({c.i + i, c.j + j});
            e.casas.push_back({m.i, m.j, nao.empty()});
            // This moves nao away, so it has to come after the line that reads nao.empty() for the
            // tile.
            if (e.motivo.empty()) e.motivo = std::move(nao);
        }
    e.ok = e.motivo.empty();
    const Quina m = l.no_mundo(c);
    e.contorno = Ret(m.i * TILE, m.j * TILE, lado * TILE, lado * TILE);
    // Where else on this farm.
    const auto n = static_cast<int>(l.fazenda["size"].real());
    // A tile is marked by whether the block it belongs to has room for this crop. Distance plays
    // no part here, so the player also sees places he would have to walk to.
    for (int j = 0; j < n; ++j)
        for (int i = 0; i < n; ++i) {
            const Quina canto = bloco({i, j}), aqui = l.no_mundo({i, j});
            e.fundo.push_back({aqui.i, aqui.j, sem_lugar(l, canto, lado).empty()});
        }
    return e;
}

// Lets the player point, plants there, and opens the pointer again on the same tile, until he
// cancels or runs short of seeds. The result of plantar is not looked at: after a refusal he
// simply points again.
Tarefa<void> Lavoura::semear_varias(std::string item) {
    const Valor cultura = cultura_de(item);
    std::optional<ObrasCliente::Casa> ultima;
    while (true) {
        ObrasCliente::Posicionar modo;
        modo.nome = cultura["name"].texto();
        modo.repete = true;
        modo.inicio = ultima;
        modo.olhar = [this, cultura](int i, int j) { return examinar({i, j}, cultura); };
        ultima = co_await jogo_.obras->posicionar(std::move(modo));
        if (!ultima) co_return;
        const Quina tile{ultima->i, ultima->j};
        const Lote l = lote_em(tile);
        co_await plantar(l.id(), bloco(l.do_mundo(tile)), item);
        // Tested after both waits, since the player may have begun to place something else
        // meanwhile; opening this mode again would then cut into that.
        if (jogo_.obras->posicionando()) co_return;  // something else is being placed by now
        // Counted anew in each round. A crop that takes 4 seeds ends the loop when 3 are left.
        if (RegrasItens::contar(estado().character["inventory"], item) < RegrasLavoura::sementes(cultura)) {
            jogo_.dizer("Acabaram as sementes.");
            co_return;
        }
        co_await espera(ENTRE_S);
        if (jogo_.obras->posicionando()) co_return;
    }
}

// --- dots under fingers ---

PontosDeSemear::PontosDeSemear(Jogo& jogo, const Lavoura& lavoura) : jogo_(jogo), lavoura_(lavoura) {
    ordem = -2;
}

// Works the dots out afresh every half second instead of every frame. The list is emptied before
// the conditions are tested, so the dots vanish when one of them fails, as when the hero goes
// indoors.
void PontosDeSemear::ao_quadro(double dt) {
    if ((desde_ += dt) < PONTOS_S) return;
    desde_ = 0;
    tiles_.clear();
    if (!jogo_.hud() || !jogo_.hud()->toque || !jogo_.jogador || jogo_.cena().tipo != Cena::Tipo::Mundo ||
        jogo_.obras->posicionando())
        return;
    const Vec2 eu = jogo_.jogador->posicao;
    // Rounded down with floor because a plain cast rounds towards zero: at -0.5 tiles the hero
    // stands on tile -1, not 0.
    const Quina aqui{static_cast<int>(std::floor(eu.x / TILE)), static_cast<int>(std::floor(eu.y / TILE))};
    const Lote l = lavoura_.lote_em(aqui);
    if (l.publico() || !lavoura_.pode(l) || Lavoura::sementes().empty()) return;
    const Quina c = l.do_mundo(aqui);
    // The search runs in tiles of the land, since alignment is counted from its corner, and what
    // is found is kept in tiles of the world for drawing and touching.
    for (int j = c.j - PERTO; j <= c.j + PERTO; ++j)
        for (int i = c.i - PERTO; i <= c.i + PERTO; ++i)
            if (RegrasLavoura::alinhado(i, j) && lavoura_.sem_lugar(l, {i, j}, LADO).empty())
                tiles_.push_back(l.no_mundo({i, j}));
}

// The middle of the two-tile block and not of its first tile: a corner at 3 gives 4, in tiles,
// before the change to pixels.
Vec2 PontosDeSemear::meio(Quina tile) { return Vec2(tile.i + LADO / 2.0, tile.j + LADO / 2.0) * TILE; }

std::optional<Quina> PontosDeSemear::em(Vec2 ponto) const {
    const auto t = std::ranges::find_if(tiles_, [&](Quina c) { return meio(c).distancia(ponto) <= DEDO_PX; });
    return t == tiles_.end() ? std::nullopt : std::optional(*t);
}

void PontosDeSemear::desenhar(Pintor& p) {
    for (const Quina& c : tiles_) {
        const Vec2 m = meio(c);
        p.disco(m, PONTO_PX, FUNDO.com_alfa(0.55));
        p.anel(m, PONTO_PX, ANEL.com_alfa(0.95), 2);
        p.ret(Ret(m.x - 4, m.y - 1, 8, 2), ANEL);
        p.ret(Ret(m.x - 1, m.y - 4, 2, 8), ANEL);
    }
}

void Lavoura::escolher_semente(Quina tile, Vec2 tela) {
    std::vector<Popups::Item> itens;
    for (const Semente& s : sementes()) {
        const Valor cultura = cultura_de(s.item);
        const int lado = RegrasLavoura::lado(cultura);
        itens.push_back(
            {frase("%s (%d×%d)  ×%d", JS::ou(RegrasItens::def(s.item)["name"], cultura["name"]), lado, lado,
                   s.tem),
             [this, tile, item = s.item] {
                 // The land is looked up when the entry is pressed, not when the menu opens, as
                 // time passes in between.
                 const Lote l = lote_em(tile);
                 // This coroutine lambda captures nothing and takes all it needs as parameters.
                 // Parameters live on in the coroutine, while captures would be gone with the
                 // temporary lambda at its first wait.
                 iniciar([](Lavoura& eu, std::string fazenda, Quina c, std::string qual) -> Tarefa<void> {
                     co_await eu.plantar(std::move(fazenda), c, std::move(qual));
                 }(*this, l.id(), l.do_mundo(tile), item));
             }});
    }
    jogo_.hud()->popups->menu(tela, "Plantar aqui", "escolha a semente ou a muda", std::move(itens));
}
