// What can be done here, in the order in which players read it.
#include "cliente/jogo/interacao/ofertas.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/chao/chao_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/interacao/regras_da_dica.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/monstros/mob.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/obras/regras_obras.h"

namespace {

using Lista = std::vector<Oferta>;
using Bolha = Oferta::Bolha;

constexpr double ESPANTALHO_NO_TOQUE = 3;
// Up is negative: a thing at y = 100 gets its bubble at 76.
constexpr Vec2 SOBRE_A_COISA{0, -24};

// --- what leaves no room for anything else ---

bool na_sala(Jogo& j, Lista& l) {
    // In a building the answer is true even when nothing is near, so that nothing from outside
    // gets into the list.
    if (!j.interacao->sala) return false;
    if (const auto o = j.interacao->na_sala()) l.push_back(*o);
    return true;
}

bool esgoto(Jogo& j, Lista& l) {
    if (!j.esgoto->perto()) return false;
    l.push_back({.texto = "Entrar: Esgoto (F)",
                 .acao =
                     [&j] {
                         // The offer may be a moment old when it is pressed, so nearness is asked
                         // again. Other offers below do the same.
                         if (j.esgoto->perto()) j.esgoto->entrar();
                     },
                 .icone = "porta"});
    return true;
}

// The entrance is looked for only from outside; without one the exit comes next, then the seller.
// Being inside is not enough for true: with none of the three at hand the list is still empty, and
// the offers of dry land get their turn.
bool masmorra(Jogo& j, Lista& l) {
    const std::string id = j.masmorras->dentro.nulo() ? j.masmorras->perto() : "";
    if (!id.empty()) {
        l.push_back(
            {.texto = frase("Entrar: %s (F)", JS::ou(dados().obter("masmorras")["masmorras"][id]["nome"],
                                                     std::string_view(id))),
             .acao = [&j] { j.masmorras->entrar_perto(); },
             .icone = "porta"});
    } else if (j.masmorras->saida_perto()) {
        l.push_back({.texto = "Sair da masmorra (F)",
                     .acao =
                         [&j] {
                             if (j.masmorras->saida_perto()) j.masmorras->sair();
                         },
                     .icone = "porta"});
    } else if (j.escuridao->vendedor_perto()) {
        l.push_back({.texto = "Falar com Ghorn (F)",
                     .acao =
                         [&j] {
                             if (j.escuridao->vendedor_perto()) j.escuridao->loja();
                         },
                     .icone = "vendedor"});
    }
    return !l.empty();
}

// Shared by sea and land. The bite gets vez 0 at once, which no later step overwrites, so F goes
// to the fish before it is gone.
bool fisgada(Jogo& j, Lista& l) {
    const auto boia = j.pesca->mordeu();
    if (boia)
        l.push_back({.texto = "Fisgar! (F)",
                     .acao = [&j] { j.pesca->puxar(); },
                     .icone = "pesca",
                     .onde = *boia + SOBRE_A_COISA,
                     .bolha = Bolha::Sempre,
                     .vez = 0});
    return boia.has_value();
}

// Of somebody else's ship he can only get off.
bool tripulando(Jogo& j, Lista& l) {
    if (j.naval->a_bordo.nulo()) return false;
    if (j.naval->terra())
        l.push_back({.texto = "Desembarcar (F)",
                     .acao = [&j] { j.naval->iniciar(j.naval->desembarcar()); },
                     .bolha = Bolha::Nunca});
    // True even far from land: as a guest aboard he is offered nothing of his own boat or the
    // shore.
    return true;
}

bool no_mar(Jogo& j, Lista& l) {
    if (!j.barco->dentro) return false;
    if (fisgada(j, l)) return true;
    // A place to fish hides the landing. While the line is out that text is left empty, so he may
    // still be offered the shore.
    if (const std::string o_que = j.pesca->pescando() ? "" : j.pesca->aqui(); !o_que.empty())
        l.push_back({.texto = o_que + " (F)", .acao = [&j] { j.pesca->lancar_aqui(); }, .icone = "pesca"});
    else if (terra_do_barco(j))
        l.push_back({.texto = "Desembarcar (F)", .acao = [&j] { j.barco->sair(); }, .bolha = Bolha::Nunca});
    return true;
}

// --- on foot, or riding ---

void barcos(Jogo& j, Lista& l) {
    // His own boat ends the search: a ship of others is offered only when it is not near.
    if (j.barco->perto()) {
        l.push_back({.texto = "Entrar no barco (F)",
                     .acao =
                         [&j] {
                             if (j.barco->perto()) j.barco->entrar();
                         },
                     .bolha = Bolha::Nunca});
        return;
    }
    const Valor navio = j.naval->perto();
    if (navio.nulo()) return;
    const std::string id = navio["id"].texto();
    // The bubble goes where its owner was seen at this look, or over the hero when that place is
    // unknown.
    l.push_back({.texto = frase("Embarcar no navio de %s (F)", JS::ou(navio["nome"], "?")),
                 .acao = [&j, id] { j.naval->lugares(id); },
                 .icone = navio["item"].texto(),
                 .onde = j.outros->onde(id).value_or(j.jogador->posicao) + SOBRE_A_COISA,
                 .bolha = Bolha::Sempre});
}

// One offer at most, the first that fits: get off another's vehicle, get off his own, enter his
// own, ride along with somebody.
void veiculos(Jogo& j, Lista& l) {
    VeiculosCliente& v = *j.veiculos;
    const auto por = [&](std::string texto, std::function<void()> acao) {
        l.push_back({.texto = std::move(texto), .acao = std::move(acao), .bolha = Bolha::Nunca});
    };
    if (!v.carona.nulo())
        return por(frase("Descer: %s (F)", JS::ou(v.carona["nome"], "veículo")),
                   [&v] { v.iniciar(v.carona_descer()); });
    if (const Valor meu = v.atual(); !meu.nulo()) {
        if (dados().obter("game")["veiculoEstacionar"]["ativo"].logico(true))
            por(frase("Descer: %s (F)", JS::ou(meu["name"], "veículo")), [&v] { v.sair(); });
        // Leaves even when getting off is switched off in the data: who is riding is not offered a
        // second vehicle.
        return;
    }
    if (v.perto())
        return por(frase("Entrar: %s (F)", JS::ou(v.fora()["name"], "veículo")), [&v] {
            if (v.perto()) v.entrar();
        });
    const Valor outro = v.carona_perto();
    if (outro.nulo()) return;
    por(frase("Entrar de passageiro: %s de %s (F)", JS::ou(outro["veic"], "veículo"),
              JS::ou(outro["nome"], "?")),
        [&v, id = outro["id"].texto()] { v.carona_entrar(id); });
}

// Above all that is written over him.
Vec2 acima_de(const NpcMapa& n) {
    // A door with porta_acima set is measured from its foot, less the bubble's radius and gap: 100
    // with 20 and 10 leaves 70. Others take the top of their label, else the figure's height, else
    // 64.
    const RegrasDaDica& r = RegrasDaDica::agora();
    if (r.porta_acima > 0 && JS::v(n.dados["door"]))
        return ponto_de(n.dados) - Vec2(0, r.porta_acima - r.raio - r.acima);
    if (n.rotulo) return n.rotulo->posicao - Vec2(0, n.rotulo->altura());
    return ponto_de(n.dados) - Vec2(0, n.ator ? n.ator->altura() : 64);
}

void pessoas(Jogo& j, Lista& l) {
    const auto perto = j.interacao->npcs_perto();
    for (size_t i = 0; i < perto.size() && i < RegrasDaDica::agora().maximo; ++i) {
        const NpcRef& n = perto[i];
        // Only the first, whom npcs_perto() puts foremost, has words. The rest have bubbles and no
        // button, and can never hold the F.
        l.push_back({.texto = i == 0 ? Pessoas::convite(n->dados) : "",
                     .acao = [&j, n] { j.interacao->falar_com(*n); },
                     .icone = Pessoas::icone(j, n->dados),
                     .onde = acima_de(*n),
                     .bolha = Bolha::Pessoa});
    }
}

void obra(Jogo& j, Lista& l) {
    const Valor o = j.obras->obra_perto();
    // Beside his own boat the site keeps silent, and boarding is offered instead.
    if (o.nulo() || j.barco->perto()) return;
    l.push_back({.texto = frase("Construção: %s — fase %s/3 (F)", ObrasCliente::nome(o), o["fase"]),
                 .acao =
                     [&j] {
                         if (const Valor agora = j.obras->obra_perto(); !agora.nulo())
                             j.obras->abrir_obra(agora);
                     },
                 .icone = "obra",
                 .bolha = Bolha::Obra});
    // On land he stands amid his work.
    if (RegrasObras::barco(o)) l.back().onde = ponto_de(o) + SOBRE_A_COISA;
}

const char* icone_da_fazenda(std::string_view tipo) {
    if (tipo == "regar" || tipo == "agua") return "regar";
    if (tipo == "colher" || tipo == "coletar" || tipo == "raio") return "colher";
    return tipo == "alimentar" ? "alimentar" : "fazenda";
}

// Above all others; but the bucket is filled only where nothing else is to be done.
void fazenda(Jogo& j, Lista& l) {
    const auto a = j.fazendas->acao();
    // The bucket gives way to whatever was found before it, and also to fishing, which has its
    // turn only after this one.
    if (!a || (a->tipo == "agua" && (!l.empty() || !j.pesca->aqui().empty()))) return;
    Oferta o{.texto = a->texto + " (F)",
             .acao =
                 [&j] {
                     if (const auto agora = j.fazendas->acao()) j.fazendas->fazer(*agora);
                 },
             .icone = icone_da_fazenda(a->tipo)};
    if (a->onde) o.onde = *a->onde + SOBRE_A_COISA;
    // Put in front for the eye only; which offer gets F is settled by vez, not by the place in the
    // list.
    l.insert(l.begin(), std::move(o));
}

void pesca(Jogo& j, Lista& l) {
    // A bite is offered whatever else is there. Casting the line is offered only when nothing else
    // has been found and no line is out.
    if (fisgada(j, l) || !l.empty() || j.pesca->pescando()) return;
    if (const std::string o_que = j.pesca->aqui(); !o_que.empty())
        l.push_back({.texto = o_que + " (F)", .acao = [&j] { j.pesca->lancar_aqui(); }, .icone = "pesca"});
}

// Under fingers it is offered beside other things, but only within its own reach, and without the
// F. With keys it comes only when the list is still empty.
void espantalho(Jogo& j, Lista& l) {
    const bool toque = j.hud() && j.hud()->toque;
    if (!toque && !l.empty()) return;
    const Valor h =
        toque ? j.fazendas->espantalho_perto(ESPANTALHO_NO_TOQUE) : j.fazendas->espantalho_perto();
    if (h.nulo()) return;
    Oferta o{.texto = toque ? "Janela da fazenda" : "Janela da fazenda (F)",
             .acao = [&j, id = h["id"].texto()] { j.fazendas->janela(id); },
             .icone = "fazenda",
             .bolha = Bolha::Sempre};
    if (const auto onde = j.fazendas->espantalho_pos(h)) o.onde = *onde - Vec2(0, 64);
    l.push_back(std::move(o));
}

void corpos(Jogo& j, Lista& l) {
    // Bodies count only where nothing else was found, so this must run after the others.
    if (!l.empty() || j.coleta->ocupada()) return;
    for (const Alvo& m : j.coleta->corpos_perto())
        l.push_back({.texto = frase("Esfolar %s%s", m->t["name"], l.empty() ? " (F)" : ""),
                     .acao = [&j, m] { j.coleta->esfolar(m); },
                     .icone = "esfolar",
                     .onde = m->cabeca(),
                     .bolha = Bolha::Corpo});
    if (l.empty() && j.coleta->raio_perto())
        l.push_back({.texto = "Coletar tronco energizado (F)", .acao = [&j] { j.coleta->pegar_raio(); }});
}

// --- whatever lies about ---

void chao(Jogo& j, Lista& l) {
    // These come after vez has been given out and keep the one they were made with. Each says (F)
    // for now; uma_so_tecla() leaves it to one.
    for (const Valor& item : j.chao->perto(static_cast<int>(RegrasDaDica::agora().maximo))) {
        const bool peixe = item["kind"].vista() == "peixe";
        const std::string nome =
            peixe ? JS::ou(dados().obter("items")["items"][item["slot"]["id"].vista()]["name"], "peixe")
                  : "pacote";
        l.push_back({.texto = frase("Pegar %s (F)", nome),
                     .acao = [&j, item] { j.chao->pegar(item); },
                     .icone = peixe ? "peixe" : "pacote",
                     .onde = ponto_de(item) - Vec2(0, 6) + SOBRE_A_COISA,
                     .bolha = Bolha::Sempre});
    }
}

using Unica = bool(Jogo&, Lista&);
// Asked in this order until one says true; the rest are then not asked, nor is anything of
// EM_TERRA.
constexpr Unica* SO_ISSO[] = {tripulando, esgoto, masmorra, no_mar};
struct Mais {
    void (*achar)(Jogo&, Lista&);
    int vez;
};
// The order here is the order of finding, and matters because fishing, scarecrow and bodies look
// at what is already in the list. The number says who gets F, the smallest first: a person is
// listed before a site, yet the site's 5 beats his 6.
constexpr Mais EM_TERRA[] = {{barcos, 2},  {veiculos, 1}, {pessoas, 6},    {obra, 5},
                             {fazenda, 4}, {pesca, 7},    {espantalho, 8}, {corpos, 3}};

// Leaves the F to the offer with the smallest vez; among equals the earlier one keeps it. Of
// "Pegar peixe (F)" and "Pegar pacote (F)", alike in vez, the second becomes "Pegar pacote". Texts
// that never had the ending are not touched.
void uma_so_tecla(Lista& l) {
    constexpr std::string_view TECLA = " (F)";
    const auto diz = [&](const Oferta& o) { return o.texto.ends_with(TECLA); };
    const Oferta* dela = nullptr;
    for (const Oferta& o : l)
        if (diz(o) && (!dela || o.vez < dela->vez)) dela = &o;
    for (Oferta& o : l)
        if (&o != dela && diz(o)) o.texto.resize(o.texto.size() - TECLA.size());
}

}  // namespace

bool terra_do_barco(Jogo& j) {
    // A longer boat reaches farther, in whole tiles: an extra of one and a half tiles gives 2 + 2
    // = 4.
    const double tiles = 2 + std::ceil(j.barco->extra() / TILE);
    return j.mundo->terra_perto(j.jogador->posicao, tiles).has_value();
}

std::vector<Oferta> ofertas(Jogo& j) {
    Lista l;
    // A room's offer goes out as it is: no things on the ground, no sorting out of the F.
    if (na_sala(j, l)) return l;
    const bool so_isso = std::ranges::any_of(SO_ISSO, [&](Unica* u) { return u(j, l); });
    // What leaves no room for others goes before the things on the ground, which are still added
    // below.
    for (Oferta& o : l) o.vez = 0;
    if (!so_isso)
        for (const Mais& m : EM_TERRA) {
            m.achar(j, l);
            // Whoever still has POR_ULTIMO was added by this finder. The mark is needed because
            // the farm puts its offer in front, so place would not tell new from old; the bite's 0
            // stays as it is.
            for (Oferta& o : l)
                if (o.vez == Oferta::POR_ULTIMO) o.vez = m.vez;
        }
    chao(j, l);
    uma_so_tecla(l);
    return l;
}
