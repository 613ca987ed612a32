// The light that the guide puts on what the hero is to use next.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/texto/utf8.h"

namespace {

// The first three stand in when the game data gives no `raioTiles`, `max` or `forca`. NO_ALVO is
// how far a person may stand from the guide's destination and still be taken for the one meant.
constexpr double RAIO_TILES = 12, QUANTOS = 6, FORCA = 3, NO_ALVO = 1.5 * TILE;
constexpr std::string_view COLHER = "Colher ";

// The sprite if the actor has one, else the actor itself; null for no actor, which `juntar` below
// then passes over.
Visual* figura(const Ref<Ator>& a) {
    return a ? (a->sprite() ? a->sprite() : static_cast<Visual*>(a.get())) : nullptr;
}

}  // namespace

// Collects candidates with their distance from three sources: open steps of the quest, people at
// the destination, and plants or the like named by it. The nearest are then kept up to the limit.
std::vector<Visual*> GuiaMissao::o_que_usar(const Valor& q, const std::optional<Destino>& alvo) const {
    const Valor regras = dados().obter("game")["guiaMissao"]["contorno"];
    if (!regras["ativo"].logico(true) || q.nulo() || MissoesCliente::pronta(q)) return {};
    const Vec2 eu = objetivos_.aqui();
    const double raio = JS::ou(regras["raioTiles"], RAIO_TILES) * TILE;
    std::vector<std::pair<double, Visual*>> perto;
    const auto juntar = [&](Visual* v, Vec2 onde) {
        if (const double px = onde.distancia(eu); v && px <= raio) perto.emplace_back(px, v);
    };

    const auto passos = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    for (size_t i = 0; i < passos.size(); ++i) {
        // Progress and objectives run in step, so index i must mean the same one in both.
        const Valor& o = objetivos[i];
        const std::string_view tipo = o["t"].vista();
        if (passos[i].ok()) continue;
        if (tipo == "coletar")
            for (Prop* p : objetivos_.colheitas(o["alvo"].vista())) juntar(p, p->pe);
        if (tipo != "matar" && tipo != "esfolar") continue;
        const std::string nome = utf8::maiusculas(JS::ou(o["onde"]["monstro"], o["alvo"]).vista());
        for (const Alvo& m : jogo_.monstros->mobs) {
            // While the guide is locked on one monster, a hunt lights that one alone; skinning
            // ignores the lock and wants bodies, hence the separate tests for existence and death.
            const bool outro = trava_ && trava_->alvo.mob && !(trava_->alvo.mob == m);
            if (tipo == "matar" ? !m || outro : !m.existe() || !m->dead) continue;
            if (utf8::maiusculas(m->t["name"].vista()) == nome) juntar(figura(m->a), m->pos);
        }
    }
    const auto e_ele = [&](const auto& quem) {
        return quem && alvo && alvo->pessoa && quem->posicao.distancia(alvo->pe) <= NO_ALVO;
    };
    for (const NpcRef& n : jogo_.mundo->npcs) {
        if (e_ele(n->ator)) juntar(figura(n->ator), n->ator->posicao);
        if (e_ele(n->porta)) juntar(n->porta.get(), n->porta->posicao);
    }
    // "Colher Madeira" becomes "Madeira", and the harvest is then looked up by that name instead
    // of by an objective's target.
    if (alvo && alvo->nome.starts_with(COLHER))
        for (Prop* p : objetivos_.colheitas("", std::string_view(alvo->nome).substr(COLHER.size())))
            juntar(p, p->pe);
    // Sorted by distance alone, so equal ones keep the order in which they were found.
    std::ranges::stable_sort(perto, {}, &std::pair<double, Visual*>::first);
    std::vector<Visual*> r;
    // The same figure may have come in through an objective and through the destination; it takes
    // one place, at its nearest.
    for (const auto& [px, v] : perto)
        if (static_cast<double>(r.size()) < JS::ou(regras["max"], QUANTOS) && !std::ranges::count(r, v))
            r.push_back(v);
    return r;
}

void GuiaMissao::iluminar(const Valor& missao, const std::optional<Destino>& alvo) {
    const std::vector<Visual*> quais = o_que_usar(missao, alvo);
    // What stays chosen keeps its entry and its remembered material. The others get the old
    // material back, unless something else has replaced the outline meanwhile: that newer material
    // is left alone.
    std::erase_if(acesos_, [&](const Aceso& a) {
        if (a.quem && std::ranges::count(quais, a.quem.get())) return false;
        if (a.quem && a.quem->material == contorno_) a.quem->material = a.antes;
        return true;
    });
    const Valor regras = dados().obter("game")["guiaMissao"]["contorno"];
    contorno_.por("cor", Cor::de(regras["cor"].vista(), "#ffd24a"))
        .por("forca", JS::ou(regras["forca"], FORCA));
    for (Visual* v : quais) {
        // Lighting one twice would store the outline as its `antes`, and its real material would
        // be lost.
        if (std::ranges::any_of(acesos_, [&](const Aceso& a) { return a.quem == v; })) continue;
        acesos_.push_back({v, v->material});
        v->material = contorno_;
    }
}

// A null quest chooses nothing, so iluminar puts out whatever is lit.
void GuiaMissao::apagar() { iluminar({}, {}); }
