/*
 * Turns a quest into the place where he should go next, with a name for it. `de` takes the open
 * goals of the current stage in order, sends each by its kind through `do_tipo`, and falls back in
 * `de_onde` on the place that the quest names. Finders with several candidates measure them with
 * `Perto` from where he stands and keep the nearest. Tables mostly speak in tiles while a
 * `Destino` is in pixels, so the conversion happens on the way out. An empty answer means that no
 * place is known, and `chave` gives a text that tells one target from another.
 */
#include "cliente/jogo/missoes/objetivos.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/missoes/destaque.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/terras.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/obras/regras_obras.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/tabelas.h"
#include "comum/texto.h"

namespace {

constexpr double EM_VISTA = 64;  // tiles
// Marks a `falar` goal that means a kind of shop, not one person: "loja:porto" leads to the
// nearest harbour.
constexpr std::string_view LOJA = "loja:";

Destino no_tile(const Valor& ponto, std::string nome) {
    return {meio_do_tile(ponto_de(ponto)), std::move(nome)};
}

Valor ponto_de_pesca(const Valor& id) { return com_id(dados().obter("fishing")["spots"], id.vista()); }
// These people already carry their place in pixels, so it is taken as it stands, unlike the tiles
// in `no_tile`.
Destino alguem(const Valor& npc, std::string nome) { return {ponto_de(npc), std::move(nome), {}, true}; }
Destino em_ponto(const Valor& p) {
    return {.pe = meio_do_tile(ponto_de(p)),
            .nome = JS::ou(p["name"], "Ponto de pesca"),
            .lugar = p["env"].vista() != "Mar"};
}

bool entrega_pacote(const Valor& o) { return o["t"].vista() == "pacote" && o["alvo"].vista() == "entregar"; }
// Whoever fell with it has lost it, and packs another one.
bool falta_pacote(const Valor& o) { return entrega_pacote(o) && !RegrasItens::leva_pacote(ficha()); }

// `oficio` has to be a gathering trade that the rules know, as its entry is read without a test.
double sabe_colher(std::string_view oficio) {
    return RegrasOficios::nivel(ficha(), RegrasColeta::oficio(oficio)->prof);
}

// How often the recipe has to be made, in whole rounds: 7 missing at 3 a time are 3 rounds.
double vezes(const Valor& receita, double faltam) { return std::ceil(faltam / JS::ou(receita["qty"], 1.0)); }

// His craft must be high enough, and every ingredient must be there for all rounds: at 4 a round
// and 3 rounds, 12 of it.
bool pode_fazer(const Valor& receita, double faltam) {
    if (RegrasOficios::nivel(ficha(), receita["profissao"].vista()) < receita["nivelCraft"].real())
        return false;
    for (const auto& [id, quer] : receita["need"].itens())
        if (RegrasItens::contar(ficha()["inventory"], id) < quer.real() * vezes(receita, faltam))
            return false;
    return true;
}

// Only if the one he has parked is the very one asked for; the record holds a single parked
// vehicle.
std::optional<Destino> veiculo_parado(std::string_view qual) {
    const Valor& parado = ficha()["veicEstacionado"];
    if (!parado["x"].eh_numero() || parado["vid"].vista() != qual) return {};
    const std::string nome = JS::ou(tabelas::veiculo(qual)["name"], "veículo");
    return Destino{ponto_de(parado), (texto::feminino(nome) ? "Sua " : "Seu ") + nome};
}

std::string quem_recebe(const Valor& q) { return JS::ou(q["npcFim"], q["npc"]).texto(); }

}  // namespace

Vec2 Objetivos::aqui() const { return jogo_.jogador->posicao; }

// --- where it leads ---

std::string Objetivos::chave(const Valor& q) {
    // Built from the first open goal: index, kind and target, but not the count, so progress
    // within a goal leaves it the same. "|fazer" is added where a lost parcel or something not yet
    // worn changes the way without changing the goal, as in "z01|1|pacote|entregar|fazer".
    if (MissoesCliente::pronta(q)) return frase("%s|pronta", q["id"]);
    const auto passos = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    for (size_t i = 0; i < passos.size(); ++i)
        if (!passos[i].ok())
            return frase("%s|%s|%s|%s%s", q["id"], i, objetivos[i]["t"], objetivos[i]["alvo"],
                         falta_pacote(objetivos[i]) || Destaque::falta_vestir(objetivos[i]) ? "|fazer" : "");
    return frase("%s|fim", q["id"]);
}

std::optional<Destino> Objetivos::de(const Valor& q) {
    if (MissoesCliente::pronta(q)) return pessoa(quem_recebe(q));
    const auto passos = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    // A goal for which no place is found does not end the search; the next open one is tried.
    for (size_t i = 0; i < passos.size(); ++i) {
        if (passos[i].ok()) continue;
        Talvez d = do_tipo(q, objetivos[i], passos[i].fez);
        if (!d) d = de_onde(objetivos[i]);
        if (d) return d;
    }
    return {};
}

std::optional<Destino> Objetivos::do_tipo(const Valor& q, const Valor& o, double fez) {
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    const Valor& onde = o["onde"];
    // Where the goal names its monster in `onde`, that one is hunted, since `alvo` may be the
    // thing wanted from it.
    const std::string_view bicho = JS::v(onde["monstro"]) ? onde["monstro"].vista() : alvo;
    if (tipo == "falar") {
        if (alvo.starts_with(LOJA)) return loja(alvo.substr(LOJA.size()));
        // People below ground have no place on the surface. The way to them is the door of their
        // dungeon, which is looked up by its boss.
        const Valor& masmorra = MissoesCliente::pessoa(alvo)["masmorra"];
        if (!JS::v(masmorra)) return pessoa(alvo);
        return masmorra_de(dados().obter("masmorras")["masmorras"][masmorra.vista()]["chefe"].vista());
    }
    // Before the other kinds: a point on the high sea is no use to him on foot, so he is led to a
    // ship first.
    if (no_mar(o)) return jogo_.barco->dentro ? no_tile(o["ponto"], o["texto"].texto()) : navio();
    if (tipo == "matar") return cacada.de(o);
    if (tipo == "esfolar") return cacada.monstro(bicho);
    if (tipo == "coletar") return coleta(alvo);
    if (tipo == "pescar") return pesca(o);
    if (tipo == "craft") return material(o, fez);
    if (tipo == "regiao") {
        // At sea it is enough to be aboard, on his own ship or as a guest on another.
        if (Lugares::regiao(alvo)["continent"].vista() == "Mares")
            return jogo_.barco->dentro || !jogo_.naval->a_bordo.nulo() ? mar(alvo) : navio();
        // A whole continent has no one place to point at; what the quest says in `onde` may still
        // help.
        return alvo.starts_with("cont:") ? Talvez() : regiao(alvo);
    }
    // Without the parcel he must fetch one before he can deliver it. The flag of the quest tells
    // whether the town it came from will do.
    if (entrega_pacote(o))
        return falta_pacote(o) ? loja("pacotes") : loja("entrega", JS::v(q["entregaMesmaCidade"]));
    if (Destaque::falta_vestir(o)) return quem_vende(o);
    if (tipo == "chefe") return masmorra_de(alvo);
    if (tipo == "peixeTirar") {
        const auto barco = jogo_.barco->onde();
        return barco ? Talvez({*barco, "Seu barco"}) : Talvez();
    }
    if (tipo == "montaria") return veiculo_parado(alvo);
    if (tipo == "terreno") return terreno(q["id"].vista(), alvo);
    if (tipo == "cercado" || tipo == "animal" || tipo == "abater" || tipo == "fazenda" ||
        (tipo == "ter" && alvo == "ITM_ESTERCO_v01")) {
        const auto m = jogo_.fazendas->onde(tipo);
        return m ? Talvez({m->tile * TILE, m->nome}) : Talvez();
    }
    // A thing to have that names its own source is left to `de_onde`.
    if (tipo != "ter" || !onde.vazio()) return {};
    if (JS::v(o["entrega"])) return pessoa(quem_recebe(q));
    // What another goal of this stage yields.
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    // The first goal of these kinds decides, even if it is done already or leads nowhere; no
    // further one is tried.
    for (const Valor& outro : objetivos.elementos()) {
        const std::string_view t = outro["t"].vista();
        if (t == "coletar") return coleta(outro["alvo"].vista());
        if (t == "matar" || t == "esfolar")
            return cacada.monstro(JS::ou(outro["onde"]["monstro"], outro["alvo"]).vista());
    }
    return {};
}

// To his own work, else to the nearest ground with room: first that on which this quest teaches.
std::optional<Destino> Objetivos::terreno(std::string_view missao, std::string_view lote) const {
    for (const Valor& o : ficha()["obras"].elementos())
        if (o["plot"].vista() == lote) return Destino{RegrasObras::centro(o), "Sua construção"};
    const int lado = static_cast<int>(dados().obter("farm")["plots"][lote]["size"].real());
    // Asked once, as it serves for every area in both rounds.
    const std::vector<Ret> ocupados = jogo_.obras->ocupados();
    for (const bool treino : {true, false}) {
        std::vector<std::pair<double, Valor>> areas;
        const Valor todas = Lugares::areas();
        for (const Valor& a : todas.elementos()) {
            const Valor cadeias = a["treino"]["cadeias"];
            // `cadeias` is a list of lists of quest ids, so the quest may stand in any of them.
            const bool dela = std::ranges::any_of(
                cadeias.elementos(), [&](const Valor& cadeia) { return contem(cadeia, missao); });
            // The first round takes training ground meant for this quest, the second ordinary
            // ground that belongs neither to training nor to a guild.
            if (treino ? dela : cadeias.vazio() && !JS::v(a["guilda"]))
                areas.emplace_back((ret_de(a).meio() * TILE).distancia(jogo_.no_mundo()), a);
        }
        // Nearest first, so the count of free places can stop at the first area that has one for
        // this size.
        std::ranges::sort(areas, {}, [](const auto& a) { return a.first; });
        for (const auto& [longe, a] : areas)
            if (RegrasObras::vagas(a, lado, ocupados) > 0)
                return Destino{ret_de(a).meio() * TILE, treino ? "Terreno de treino" : a["name"].texto()};
    }
    return {};
}

// Where the quest itself says that it can be done.
std::optional<Destino> Objetivos::de_onde(const Valor& o) {
    // A point given in `onde` goes before the goal's own.
    const Valor &onde = o["onde"], &ponto = onde["ponto"].eh_lista() ? onde["ponto"] : o["ponto"];
    // Shop, person, point, fishing spot and monster are tried in this order. A shop or person that
    // cannot be found gives way to the next.
    if (JS::v(onde["loja"]))
        if (Talvez d = loja(onde["loja"].vista())) return d;
    if (JS::v(onde["npc"]))
        if (Talvez d = pessoa(onde["npc"].vista())) return d;
    if (ponto.eh_lista()) {
        Destino d = no_tile(ponto, JS::ou(o["texto"], "Objetivo"));
        d.lugar = true;
        return d;
    }
    if (const Valor p = ponto_de_pesca(onde["spot"]); !p.nulo()) return em_ponto(p);
    return JS::v(onde["monstro"]) ? cacada.monstro(onde["monstro"].vista()) : Talvez();
}

// --- people ---

std::optional<Destino> Objetivos::pessoa(std::string_view npc) {
    const Valor quem = MissoesCliente::pessoa(npc);
    // Without an offset from a town there is no place to show. That is so for people below ground,
    // whom `do_tipo` handles.
    if (!quem["dx"].eh_numero()) return {};
    const std::string posto = frase("npc_%s_q_%s", quem["cidade"], npc);
    const Valor mudado = dados().obter("cities")["npcAjuste"]["pos"][posto];
    // A moved post goes before town and offset, and is in pixels already.
    if (mudado.eh_lista()) return Destino{ponto_de(mudado), quem["nome"].texto(), {}, true};
    const Valor c = com_id(Lugares::cidades(), quem["cidade"]);
    if (c.nulo()) return {};
    // Town and offset are added in tiles. Half a tile to the right and two pixels above the lower
    // edge put the mark at the feet of who stands there.
    return Destino{
        (ponto_de(c) + Vec2(quem["dx"].real(), quem["dy"].real())) * TILE + Vec2(TILE / 2, TILE - 2),
        quem["nome"].texto(),
        {},
        true};
}

std::optional<Destino> Objetivos::loja(std::string_view qual, bool fica_na_vila) const {
    std::vector<std::string> origens;
    // A parcel is not to be delivered where it was packed, so the towns of origin of all he
    // carries, in the bag or on the vehicle, are ruled out. `fica_na_vila` lifts that.
    if (qual == "entrega" && !fica_na_vila)
        for (const char* onde : {"inventory", "vehicleCargo"})
            for (const Valor& it : ficha()[onde].elementos())
                if (it["id"].vista() == "ITM_PACOTE_v01") origens.push_back(it["meta"]["origin"].texto());
    Perto perto(aqui());
    Talvez r;
    const Valor pessoas = Lugares::npcs();
    for (const Valor& n : pessoas.elementos()) {
        const bool serve =
            n["shop"].vista() == qual || (qual == "juri" && n["id"].vista().ends_with("_prisao"));
        const Vec2 pe = ponto_de(n);
        // `ganha` goes last: when it says yes it also keeps the new distance, so asking it about
        // somebody unfit would shut out the right ones behind him.
        if (serve && !std::ranges::count(origens, n["region"].texto()) && perto.ganha(pe))
            r = alguem(n, Lugares::nome_do_npc(n));
    }
    return r;
}

// Goes by kind of shop: each kind that sells something fitting offers its nearest keeper, and the
// nearest of those wins.
std::optional<Destino> Objetivos::quem_vende(const Valor& o) const {
    Perto perto(aqui());
    Talvez r;
    const Valor lojas = dados().obter("items")["shops"];
    for (const auto& [qual, l] : lojas.itens())
        if (std::ranges::any_of(l["items"].elementos(),
                                [&](const Valor& id) { return Destaque::item_serve(id.vista(), o); }))
            if (Talvez d = loja(qual); d && perto.ganha(d->pe)) r = d;
    return r;
}

std::optional<Destino> Objetivos::pacote() const {
    const std::string para = config().s["pacoteDestino"].texto();
    // The arrow is on unless the tables switch it off. It needs both a chosen destination and a
    // parcel on him.
    if (para.empty() || !RegrasItens::leva_pacote(ficha()) ||
        !dados().obter("game")["pacotesGrade"]["seta"].logico(true))
        return {};
    const std::string nome = "Guilda de Transportes — " + Lugares::nome_da_regiao(para);
    const Valor pessoas = Lugares::npcs(), cidade = com_id(Lugares::cidades(), para);
    for (const Valor& n : pessoas.elementos())
        if (n["region"].vista() == para && n["shop"].vista() == "entrega") return alguem(n, nome);
    if (cidade.nulo()) return {};
    // With nobody there to receive it, the town itself has to do; its place is in tiles.
    return Destino{ponto_de(cidade) * TILE, nome};
}

std::optional<Destino> Objetivos::pessoa_rastreada() {
    const Valor cfg = dados().obter("game")["rastreioNpc"];
    const std::string id = config().s["npcRastreado"].texto();
    if (id.empty() || !cfg.eh_dic() || !cfg["ativo"].logico(true)) return {};
    const Valor n = com_id(Lugares::npcs(), id);
    if (n.nulo()) return {};
    return alguem(n, Lugares::nome_do_npc(n));
}

// --- work ---

std::vector<Prop*> Objetivos::colheitas(std::string_view tipo, std::string_view recurso) const {
    std::vector<Prop*> r;
    // Many plants in sight are alike. The rule depends only on thing, region and his skill, so
    // each pair is worked out once.
    std::map<std::pair<std::string, std::string>, bool> sabe;  // by thing and region
    for (Prop* p : jogo_.mundo->props_perto(aqui(), EM_VISTA * TILE)) {
        if (p->oid.empty() || !p->visivel || ColetaCliente::cortado(p->oid)) continue;
        const std::string oficio = ColetaCliente::oficio(p->pid);
        // An empty kind or "*" takes any trade.
        if (oficio.empty() || (!tipo.empty() && tipo != "*" && oficio != tipo)) continue;
        if (!recurso.empty())
            if (const auto materia = ColetaCliente::recurso(p->pid); !materia || materia->nome != recurso)
                continue;
        const std::string regiao = jogo_.mundo->mapa.regiao_em(p->pe.x, p->pe.y, true);
        // `novo` is true only the first time a pair appears; after that the stored answer is used.
        const auto [pode, novo] = sabe.try_emplace({p->pid, regiao});
        if (novo)
            pode->second = RegrasColeta::no_de(Lugares::regiao(regiao), oficio, p->pid, sabe_colher(oficio))
                               .erro.empty();
        if (pode->second) r.push_back(p);
    }
    return r;
}

// What he can take already, in sight; else in the nearest region that has some.
std::optional<Destino> Objetivos::coleta(std::string_view tipo, std::string_view recurso) {
    Perto perto(aqui());
    Talvez r;
    for (const Prop* p : colheitas(tipo, recurso))
        if (perto.ganha(p->pe)) r = Destino{.pe = p->pe, .nome = "Coleta", .planta = true};
    const RegrasColeta::Oficio* o = RegrasColeta::oficio(tipo);
    // Something in sight ends the search. So does a kind that is no single trade, such as "*",
    // because the regions are listed by trade.
    if (r || !o) return r;
    const Valor regioes = dados().obter("regions")["regions"], todos = dados().obter("resources")[tipo];
    // A region counts only if it has something of this trade within his skill. With `recurso`
    // given, it must be that very one.
    const auto tem = [&](const Valor& nome) {
        return (recurso.empty() || nome.vista() == recurso) &&
               JS::ou(todos[nome.vista()]["level"], 1.0) <= sabe_colher(tipo);
    };
    // The round with `longe` comes only when the first has found no ground in any region.
    for (const bool longe : {false, true}) {
        for (const Valor& la : regioes.elementos())
            if (std::ranges::any_of(la["resources"][tipo].elementos(), tem))
                if (const auto pe = terra_.onde({.regiao = la["id"].texto(), .longe = longe});
                    pe && perto.ganha(*pe))
                    r = Destino{*pe, frase("%s — %s", o->nome, la["name"])};
        if (r) return r;
    }
    return r;
}

std::optional<Destino> Objetivos::pesca(const Valor& o) const {
    const double nivel = RegrasOficios::nivel(ficha(), "pesca");
    const auto abertos = jogo_.pesca->lista();
    // The distance is tested first because it is cheap; `vale` then runs only for spots nearer
    // than the best so far.
    const auto mais_perto = [&](auto vale) {
        Perto perto(aqui());
        Talvez r;
        for (const Valor& p : abertos) {
            const Vec2 pe = ponto_de(p) * TILE;
            if (pe.distancia(aqui()) < perto.px && vale(p) && perto.ganha(pe)) r = em_ponto(p);
        }
        return r;
    };
    // For a spot that the quest names: itself if it is open, else the nearest in the same region
    // and kind of water, else its place from the table, open or not.
    if (const Valor pedido = ponto_de_pesca(o["onde"]["spot"]); !pedido.nulo()) {
        if (Talvez d = mais_perto([&](const Valor& p) { return p["id"] == pedido["id"]; })) return d;
        if (Talvez d = mais_perto(
                [&](const Valor& p) { return p["region"] == pedido["region"] && p["env"] == pedido["env"]; }))
            return d;
        return em_ponto(pedido);
    }
    const auto pode = [&](const Valor& p) { return JS::ou(p["minFishing"], 1.0) <= nivel; };
    const auto em_terra = [&](const Valor& p) { return pode(p) && p["env"].vista() != "Mar"; };
    const auto em_paz = [&](const Valor& p) {
        return em_terra(p) && Cacada::em_paz(p["region"].vista(), ponto_de(p));
    };
    // Without a ship the sea comes last, and before it the waters among monsters that he cannot bear.
    if (!jogo_.barco->dentro && jogo_.naval->a_bordo.nulo()) {
        if (Talvez d = mais_perto(em_paz)) return d;
        if (Talvez d = mais_perto(em_terra)) return d;
    }
    if (Talvez d = mais_perto(pode)) return d;
    Perto perto(aqui());
    Talvez r;
    const Valor aguas = dados().obter("world")["net"]["fishing"];
    for (const Valor& a : aguas.elementos()) {
        // The table gives a corner in tiles, with 16 by 10 where no size is stated: at 100, 50 the
        // middle is 108, 55.
        const Vec2 meio = ponto_de(a) + Vec2(JS::ou(a["w"], 16.0), JS::ou(a["h"], 10.0)) / 2;
        if (perto.ganha(meio * TILE)) r = Destino{meio * TILE, "Ponto de pesca"};
    }
    return r;
}

// The first thing that is still missing to make it, when it grows or lies in sight. Where many things would do, that
// is the first of them, unless he has already what another takes.
std::optional<Destino> Objetivos::material(const Valor& o, double feitos) {
    const Valor receitas = dados().obter("crafting")["recipes"], recursos = dados().obter("resources");
    // At least one, so that the number of rounds never falls to nothing.
    const double faltam = std::max(1.0, JS::ou(o["qtd"], 1.0) - feitos);
    Valor receita;
    for (const auto& [oficio, delas] : receitas.itens())
        for (const Valor& r : delas.elementos()) {
            if (!JS::v(o["alvo"]) || !RegrasMissoes::serve(o["alvo"], r["out"].vista())) continue;
            // The first fitting recipe is kept for the search below, while the loop goes on to see
            // whether he can make any other right now.
            if (receita.nulo()) receita = r;
            // He has everything for this one, so there is nothing to gather and no place to go.
            if (pode_fazer(r, faltam)) return {};
        }
    for (const auto& [id, quer] : receita["need"].itens()) {
        // Enough for all rounds already: on to the next ingredient.
        if (RegrasItens::contar(ficha()["inventory"], id) >= quer.real() * vezes(receita, faltam)) continue;
        for (const char* tipo : {"herbs", "mining", "lumber"})
            for (const auto& [nome, recurso] : recursos[tipo].itens()) {
                if (recurso["id"].vista() != id) continue;
                // First that very resource, then any work of the same trade. An ingredient that
                // nobody gathers is passed over.
                Talvez d = coleta(tipo, nome);
                if (!d) d = coleta(tipo);
                if (d) return d->nome = "Colher " + std::string(nome), d->antes = true, d;
            }
    }
    return {};
}

// --- land ---

bool Objetivos::no_mar(const Valor& o) {
    const Valor& ponto = o["ponto"];
    // Only `chegar` goals with a point of their own can be at sea.
    return o["t"].vista() == "chegar" && ponto.eh_lista() && Terras::do_mundo().alto_mar(ponto_de(ponto));
}

// His own, or a harbour where he can call it.
std::optional<Destino> Objetivos::navio() const {
    if (const auto barco = jogo_.barco->onde()) return Destino{*barco, "Seu barco"};
    return loja("porto");
}

// While its door is open.
std::optional<Destino> Objetivos::masmorra_de(std::string_view chefe) const {
    const auto porta = jogo_.masmorras->porta_ate(chefe);
    if (!porta) return {};
    // A door in the water is out of reach without a ship, so the ship comes first.
    if (porta->onde.mar && !jogo_.barco->dentro) return navio();
    return Destino{{porta->onde.x, porta->onde.y},
                   JS::ou(dados().obter("masmorras")["masmorras"][porta->id]["nome"], "Masmorra")};
}

// Its middle may lie far beyond the land: the nearest shoal is where it begins for him.
std::optional<Destino> Objetivos::mar(std::string_view id) const {
    Perto perto(aqui());
    Talvez r;
    for (const Valor& p : dados().obter("fishing")["spots"].elementos())
        if (p["region"].vista() == id && perto.ganha(ponto_de(p) * TILE))
            r = Destino{em_ponto(p).pe, Lugares::nome_da_regiao(id)};
    // Empty if the table has no fishing spot in this sea.
    return r;
}

std::optional<Destino> Objetivos::regiao(std::string_view id) {
    // Regions for which no middle can be found give no place.
    const auto meio = TerraDeCaca::meio(id);
    return meio ? Talvez({*meio, Lugares::nome_da_regiao(id)}) : Talvez();
}
