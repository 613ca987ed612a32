/*
 * Runs the illegal merchant's sewer, at most one at a time, held in `ev_`. `tick` follows the
 * stored schedule and lets it appear hidden; `visto` turns it to found when a player's game
 * reports the way down; `fechar` shuts the entrance, and `encerrar` clears it away. Buyers pass
 * through `entrar`, which notes them in `dentro`, and then `comprar`, which asks for that note and
 * for their place in the room. `ler` has to run first, since it loads the schedule; the sewer
 * itself is kept in memory and not written with it.
 */
#include "servidor/jogo/eventos/esgoto_servidor.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/ficha/mexer.h"
#include "servidor/mundo/portas.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double DESCE_MS = 15000;  // he goes down now, not later from somewhere else
constexpr double QTD_MAX = 1000000;
constexpr double ALEM_DA_VISTA = 1.3, LONGE_DE_NOVO = 1.6;  // beyond those distances, for who moves on
constexpr double BUSCA_TILES = 90;                          // so far from its tile the way down may lie
constexpr int TENTATIVAS = 40, BEIRA = 3;
constexpr const char *NADA_ABERTO = "Não há esgoto aberto agora.", *SEM_OURO = "Ouro insuficiente.",
                     *CHEIO = "Inventário cheio.";

// Distances are in pixels, and `_min` marks minutes. From the moment it is found the entrance
// stays open for `achado_min`, and `extra_min` more is left to those inside: 5 and then 5, so they
// are put out after 10.
struct Regras {
    std::string nome = "Esgoto do Comerciante Ilegal", sala = "esgoto";
    double achado_min = 5, extra_min = 5, oculto_min = 60;
    double perto_px = 3200, visao_px = 560, entrar_px = 200;
    AgendaDoEsgoto::Regras agenda;
    std::vector<std::string> regioes_fora;
    Valor continentes;

    void campos(auto&& f) {
        f("nome", nome), f.ou("sala", sala), f("achadoMin", achado_min), f("dentroExtraMin", extra_min);
        f("ocultoMaxMin", oculto_min), f("raioPertoPx", perto_px), f("raioVisaoPx", visao_px);
        f("raioEntrarPx", entrar_px), f("agenda", agenda), f("regioesFora", regioes_fora);
        f("continentes", continentes);
    }
};
const Regras& regras() { return ajustes<Regras>("esgoto"); }

std::string continente_de(const std::string& regiao) {  // "REG_AER_01"
    // Takes the three letters after "REG_": "REG_AER_01" looks up "AER". A shorter id would make
    // `substr` throw or give too little, so it looks up nothing and ends at the default.
    return JS::ou(regras().continentes[regiao.size() >= 7 ? regiao.substr(4, 3) : ""], "Orvanth");
}

}  // namespace

// --- who is where ---

double EsgotoServidor::distancia(const Conexao::Ref& cx, double x, double y) const {
    // Who has no place in the open world is infinitely far away, so the checks against a radius
    // turn him down without a case of their own.
    const auto* p = cx->estado_ou_nada<Presenca>();
    return p && p->pos && p->pos->no_mundo() ? p->pos->distancia({x, y})
                                             : std::numeric_limits<double>::infinity();
}

// The note in `dentro` alone is not enough, as it stays when he leaves the room without `sair`. It
// reads `ev_`, so callers make sure first that there is a sewer.
bool EsgotoServidor::la_dentro(const Conexao::Ref& cx) const {
    const auto* p = cx->estado_ou_nada<Presenca>();
    return ev_->dentro.contains(cx->pers_id()) && p && p->pos &&
           p->pos->mapa.starts_with("int:" + regras().sala + "_");
}

std::vector<Conexao::Ref> EsgotoServidor::os_de_dentro() const {
    std::vector<Conexao::Ref> r;
    // Who has gone offline is left out here but keeps his place in `dentro`.
    for (const int64_t id : ev_->dentro)
        if (auto cx = s_.presentes.do_personagem(id)) r.push_back(std::move(cx));
    return r;
}

// --- it comes and goes ---

void EsgotoServidor::ler() {
    // Emptied first, so that nothing of the schedule in memory lives on where the stored one has
    // no value. `planejar` then drops times that went by while the server was down; such an
    // opening is not made up for.
    agenda_ = {};
    de_valor(agenda_, json_ou_nulo(s_.banco.valor("SELECT json FROM esgoto_estado WHERE id = 1").texto()));
    planejar();
}

void EsgotoServidor::planejar() {
    // New times are stored as soon as they are drawn, so a restart cannot draw them again. The
    // table holds a single row, which is written over.
    agenda_.completar(JS::agora(), regras().agenda, s_.acaso);
    s_.banco.executar(
        "INSERT INTO esgoto_estado (id, json) VALUES (1, ?) ON CONFLICT (id) DO UPDATE SET json = "
        "excluded.json",
        {escrever_json(em_valor(agenda_))});
}

void EsgotoServidor::trocaram_jogadores() {
    // The sewer is dropped without `encerrar`: nobody is told and no end is registered.
    ev_.reset();
    ler();
}

void EsgotoServidor::tick() {
    const double agora = JS::agora();
    // Has to be read before `planejar`, which removes times that have come from the queue; asked
    // afterwards, the opening would be lost. While a sewer is there, a new one does not start.
    const bool chegou = !ev_ && !agenda_.fila.empty() && agenda_.fila.front() <= agora;
    if (chegou || agenda_.falta()) planejar();
    if (chegou) aparecer();
    if (!ev_) return;
    if (ev_->fase == Fase::OCULTO) {
        if (agora >= ev_->some_em) return encerrar("ninguem-achou");
        chamar_quem_passa();
    } else if (ev_->fase == Fase::ACHADO) {
        if (agora >= ev_->fecha_em) fechar();
    } else if (agora >= ev_->expulsa_em) {
        encerrar("fim");
    }
}

// Somewhere on land where there is a place for it.
std::optional<EsgotoServidor::Tile> EsgotoServidor::sortear_lugar(std::string& regiao) {
    const Valor todas = dados().obter("world")["regions"];
    std::vector<std::string> servem;
    for (const auto& [id, r] : todas.itens())
        if (const auto& fora = regras().regioes_fora; std::ranges::find(fora, id) == fora.end())
            servem.emplace_back(id);
    // Regions are drawn with equal odds whatever their size. `regiao` is written at each try, so
    // it fits the tile that is returned.
    for (int i = 0; i < TENTATIVAS && !servem.empty(); ++i) {
        regiao = servem[s_.acaso.qual(servem.size())];
        const Valor& r = todas[regiao];
        const auto em = [&](const char* de, const char* lado) {
            // Keeps 3 tiles from the edges: a region that starts at 200 and is 100 wide gives 200
            // + 3 up to 296. In a very narrow one the span is held at 1, so the tile is the start
            // plus 3.
            return static_cast<int>(r[de].real() + BEIRA +
                                    s_.acaso() * std::max(1.0, r[lado].real() - 2 * BEIRA));
        };
        const int x = em("tileX", "widthTiles"), y = em("tileY", "heightTiles");
        // As long as the map is not ready there is nothing to check against, and the first draw is
        // taken.
        if (!s_.mapa->pronto() || (s_.mapa->livre(x, y, 0) && RegrasMasmorras::esgoto_perto(*s_.mapa, x, y)))
            return Tile{x, y};
    }
    return {};
}

Valor EsgotoServidor::aparecer(std::optional<Tile> onde) {
    std::string regiao = onde ? s_.mapa->regiao_em(onde->x * TILE, onde->y * TILE) : "";
    if (!onde) onde = sortear_lugar(regiao);
    if (!onde) return recusa("Sem região de terra no mapa.");
    // Comes after the place is known, so a failed search leaves a running sewer alone, and before
    // `ev_` is filled, so that those in the old one are still told.
    encerrar("substituido");
    ev_ = Esgoto{.id = ++ultimo_,
                 .some_em = JS::agora() + regras().oculto_min * MINUTO_MS,
                 .regiao = regiao,
                 .continente = continente_de(regiao),
                 .tile = *onde,
                 .banca = BancaIlegal::sortear(s_.acaso)};
    s_.banco.registrar("esgoto:aparece", {}, {},
                       frase("%s %s (%d,%d)", ev_->continente, regiao, onde->x, onde->y));
    // Everyone learns the continent and no more; the tile goes to those who come near, through
    // `chamar_quem_passa`.
    s_.rede.avisar(s_.presentes.todos(), "esgoto:apareceu",
                   dic({{"id", ev_->id}, {"nome", regras().nome}, {"continente", ev_->continente}}));
    return feito({{"id", ev_->id},
                  {"continente", ev_->continente},
                  {"regiao", regiao},
                  {"tx", onde->x},
                  {"ty", onde->y}});
}

void EsgotoServidor::chamar_quem_passa() {
    const double x = ev_->tile.x * TILE, y = ev_->tile.y * TILE;
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const double longe = distancia(cx, x, y);
        if (!std::isfinite(longe)) continue;
        // Two distances keep one who walks along the border from being told again and again. He is
        // called below 3200 px and forgotten beyond 3200 * 1.6 = 5120; in between nothing changes.
        // Who is in a room was skipped above and keeps his mark.
        if (longe < regras().perto_px && ev_->avisados.insert(cx->pers_id()).second)
            s_.rede.avisar(
                cx, "esgoto:perto",
                dic({{"id", ev_->id}, {"tx", ev_->tile.x}, {"ty", ev_->tile.y}, {"nome", regras().nome}}));
        else if (longe > regras().perto_px * LONGE_DE_NOVO && ev_->avisados.erase(cx->pers_id()) > 0)
            s_.rede.avisar(cx, "esgoto:longe", dic({{"id", ev_->id}}));
    }
}

void EsgotoServidor::fechar() {
    // Only the way in shuts: those inside can go on buying until `expulsa_em`, which `tick` waits
    // for.
    ev_->fase = Fase::FECHADO;
    s_.rede.avisar(s_.presentes.todos(), "esgoto:fechou",
                   dic({{"id", ev_->id}, {"extra", std::max(0.0, ev_->expulsa_em - JS::agora())}}));
}

void EsgotoServidor::encerrar(const char* motivo) {
    // Does nothing without a sewer, so callers need not ask.
    if (!ev_) return;
    // Has to come before the exchange, because `os_de_dentro` reads `ev_`. What follows works on
    // the copy `era`, with `ev_` already empty.
    const auto dentro = os_de_dentro();
    const Esgoto era = *std::exchange(ev_, {});
    s_.rede.avisar(dentro, "esgoto:fim", dic({{"id", era.id}}));
    s_.rede.avisar(s_.presentes.todos(), "esgoto:sumiu", dic({{"id", era.id}, {"motivo", motivo}}));
    s_.banco.registrar("esgoto:fim", {}, {},
                       frase("%s: entraram %d; itens vendidos %d/%d", motivo, era.dentro.size(),
                             era.banca.vendidas(), era.banca.ofertas.size()));
}

// --- what players do ---

Valor EsgotoServidor::estado(const Conexao::Ref& cx, const Valor&) {
    const Valor nada = feito({{"fase", "nada"}});
    if (!ev_) return nada;
    const double agora = JS::agora();
    const Valor r = feito({{"id", ev_->id}, {"nome", regras().nome}});
    if (ev_->fase == Fase::OCULTO) {
        // Who is too far away gets the same answer as when there is no sewer, so asking does not
        // give away that one is hidden.
        if (distancia(cx, ev_->tile.x * TILE, ev_->tile.y * TILE) > regras().perto_px) return nada;
        r.fundir(dic({{"fase", "oculto"}, {"tx", ev_->tile.x}, {"ty", ev_->tile.y}}));
        return r;
    }
    // Times go out as milliseconds left, not as a moment, so the player's clock need not agree
    // with the server's.
    r.fundir(dic({{"fase", ev_->fase == Fase::ACHADO ? "achado" : "fechado"},
                  {"x", ev_->x},
                  {"y", ev_->y},
                  {"por", ev_->por},
                  {"continente", ev_->continente},
                  {"expulsa", ev_->expulsa_em - agora},
                  {"dentro", ev_->dentro.contains(cx->pers_id())}}));
    if (ev_->fase == Fase::ACHADO) r.por("resta", ev_->fecha_em - agora);
    return r;
}

// Only a place where it could lie: else one changed game would hide it from all others.
Valor EsgotoServidor::visto(const Conexao::Ref& cx, const Valor& m) {
    if (!ev_) return recusa(NADA_ABERTO);
    // Reports may cross when several players see it; the later ones get a success and the first
    // finder stays.
    if (ev_->fase != Fase::OCULTO) return feito({{"jaAchado", true}});
    if (!JS::finito(m["x"]) || !JS::finito(m["y"])) return recusa("Ponto inválido.");
    const double x = JS::round(m["x"].real()), y = JS::round(m["y"].real());
    // The sight of 560 px is stretched to 560 * 1.3 = 728, since he may have walked on before the
    // report arrived.
    if (distancia(cx, x, y) > regras().visao_px * ALEM_DA_VISTA)
        return recusa("Você está longe demais da entrada do esgoto.");
    const bool perto = std::hypot(x - ev_->tile.x * TILE, y - ev_->tile.y * TILE) <= BUSCA_TILES * TILE;
    // A y right on the line between two rows counts for the row above: y of 10 tiles gives row 9,
    // and 10.5 gives row 10. For x the line belongs to the tile on its right.
    const int tx = static_cast<int>(std::floor(x / TILE)), ty = static_cast<int>(std::ceil(y / TILE)) - 1;
    if (!perto || (s_.mapa->pronto() && !RegrasMasmorras::serve_ao_esgoto(*s_.mapa, tx, ty)))
        return recusa("Essa não é a entrada do esgoto.");

    ev_->fase = Fase::ACHADO;
    // From here on the reported point is the entrance that `entrar` measures from, not the drawn
    // tile. `expulsa_em` builds on `fecha_em`, so the order of these lines matters.
    ev_->x = x, ev_->y = y, ev_->por = cx->pers->nome;
    ev_->fecha_em = JS::agora() + regras().achado_min * MINUTO_MS;
    ev_->expulsa_em = ev_->fecha_em + regras().extra_min * MINUTO_MS;
    s_.banco.registrar(cx, "esgoto:achado", frase("%s em %s,%s", ev_->por, x, y));
    s_.rede.avisar(s_.presentes.todos(), "esgoto:achado",
                   dic({{"id", ev_->id},
                        {"nome", regras().nome},
                        {"por", ev_->por},
                        {"x", x},
                        {"y", y},
                        {"resta", regras().achado_min * MINUTO_MS},
                        {"continente", ev_->continente}}));
    return feito();
}

Valor EsgotoServidor::entrar(const Conexao::Ref& cx, const Valor&) {
    if (!ev_) return recusa(NADA_ABERTO);
    const double agora = JS::agora();
    // The time is checked besides the phase, because the phase changes only with the next `tick`.
    if (ev_->fase != Fase::ACHADO || agora >= ev_->fecha_em) return recusa("A entrada do esgoto já sumiu.");
    if (distancia(cx, ev_->x, ev_->y) > regras().entrar_px)
        return recusa("Chegue perto da entrada do esgoto.");
    // `comprar` asks for this note. It goes by hero, while the limits of the stall go by account.
    ev_->dentro.insert(cx->pers_id());
    Portas::deixar(*cx, regras().sala, agora + DESCE_MS);
    const Valor r = feito({{"expulsa", ev_->expulsa_em - agora}});
    r.fundir(ev_->banca.vista_por(cx->conta->id));
    return r;
}

Valor EsgotoServidor::sair(const Conexao::Ref& cx, const Valor&) {
    if (!ev_) return recusa(NADA_ABERTO);
    // Ends his right to buy, even if he still stands in the room; `entrar` gives it back while the
    // entrance is open.
    ev_->dentro.erase(cx->pers_id());
    return feito();
}

Valor EsgotoServidor::comprar(const Conexao::Ref& cx, const Valor& m) {
    if (!ev_ || ev_->fase == Fase::OCULTO) return recusa("O Comerciante Ilegal não está aqui.");
    // `la_dentro` reads `ev_`, so the question whether there is a sewer has to come first.
    if (!la_dentro(cx) || JS::agora() >= ev_->expulsa_em)
        return recusa("Você não está no esgoto (ou o tempo acabou).");
    const int64_t conta = cx->conta->id;  // whose heroes are one player
    BancaIlegal& banca = ev_->banca;
    BancaIlegal::Oferta* o = banca.de(m["itemId"].vista());
    if (!o) return recusa("Ele não vende isso agora.");
    if (!inteiro_entre(m["qtd"], 1, QTD_MAX)) return recusa("Quantidade inválida.");
    const double qtd = m["qtd"].real();
    if (o->qtd <= 0) return recusa("Esgotado: outro jogador já levou.");
    // Stock is compared before the limit of one: with 5 left, asking for 6 tells him what remains,
    // and asking for 3 tells him that one is the most.
    if (o->qtd < qtd) return recusa(frase("Só %{resta|restam} %s.", o->qtd));
    if (qtd != 1) return recusa("Só dá para levar 1 de cada item por jogador.");
    if (const auto dele = banca.levou.find(conta); dele != banca.levou.end() && dele->second.contains(o->id))
        return recusa("Você já levou este item (1 de cada por jogador).");
    // Gear is limited across the whole stall: who took the heroic piece gets no epic one, but may
    // still take one of each thing that stacks.
    if (!o->pilha && banca.levou_equipamento(conta))
        return recusa("Você já levou 1 item (cada jogador leva só 1 item que não empilha).");

    // The price is for one piece, which the checks above have made sure of. An operator who sends
    // `infinito` pays nothing.
    const double total = cx->admin() && JS::v(m["infinito"]) ? 0 : o->preco;
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            // Gold is taken before it is known whether the thing fits, so `CHEIO` counts on
            // `mexer` to drop the whole change when a text comes back.
            if (!RegrasItens::pagar(ch, total)) return SEM_OURO;
            const Valor meta = o->raridade.empty() ? Valor()
                                                   : RegrasItens::garantir_attrs(
                                                         o->id, dic({{"rarity", o->raridade}}), s_.acaso);
            return RegrasItens::por(ch["inventory"], o->id, 1, meta) < 1 ? CHEIO : "";
        },
        {.motivo = "esgoto"});
    // Stock and `levou` change only after the hero's own goods have, so a refused purchase uses up
    // neither the offer nor his turn.
    if (r.tem("erro")) return r;
    --o->qtd;
    banca.levou[conta].insert(o->id);
    s_.banco.registrar(cx, "esgoto:comprar", frase("%s: %s ×%s por %s", cx->pers->nome, o->id, qtd, total));
    // Each gets a view of his own, because what he has already taken differs by account.
    for (const Conexao::Ref& outro : os_de_dentro()) {
        const Valor aviso = banca.vista_por(outro->conta->id);
        aviso.por("id", ev_->id);
        s_.rede.avisar(outro, "esgoto:loja", aviso);
    }
    return feito({{"total", total}});
}

// --- what an operator does ---

// Where an operator wants it; nothing: anywhere.
std::optional<EsgotoServidor::Tile> EsgotoServidor::lugar_pedido(const Conexao::Ref& cx, const Valor& m) {
    // A given tile wins over `perto`. Nothing returned makes `aparecer` draw a place.
    if (JS::finito(m["tx"]) && JS::finito(m["ty"]))
        return Tile{static_cast<int>(m["tx"].inteiro()), static_cast<int>(m["ty"].inteiro())};
    const auto* p = cx->estado_ou_nada<Presenca>();
    if (!JS::v(m["perto"]) || !p || !p->pos || !p->pos->no_mundo()) return {};
    // A step of 0 counts as not given: `dx` 0 puts it 6 tiles to the east, while `dy` stays at 0.
    const auto passos = [&](const char* k, int padrao) {
        return static_cast<int>(JS::finito(m[k]) && m[k].real() != 0 ? m[k].inteiro() : padrao);
    };
    return Tile{static_cast<int>(p->pos->x / TILE) + passos("dx", 6),
                static_cast<int>(p->pos->y / TILE) + passos("dy", 0)};
}

Valor EsgotoServidor::operar(const Conexao::Ref& cx, const Valor& m) {
    const std::string_view acao = m["acao"].vista();
    const auto anotar = [&](const std::string& que) { s_.admin->registrar("admin:esgoto", cx, que); };
    if (acao == "aparecer") {
        const Valor r = aparecer(lugar_pedido(cx, m));
        if (!r.tem("erro"))
            anotar(frase("chamou o comerciante: %s (%d,%d)", r["continente"], r["tx"], r["ty"]));
        return r;
    }
    if (acao == "fechar" && ev_ && ev_->fase == Fase::ACHADO) {
        // Set into the past, so that the time agrees with the phase. `expulsa_em` stays: shut 1
        // minute after the find, it leaves those inside the other 9.
        ev_->fecha_em = JS::agora() - 1;
        fechar();
        anotar("fechou a entrada");
        return feito();
    }
    if (acao == "encerrar") {
        // Noted before `encerrar`, which empties `ev_`; without a sewer there is nothing to note.
        if (ev_) anotar("mandou o comerciante embora");
        encerrar("admin");
        return feito();
    }
    if (acao != "estado") return recusa("Ação desconhecida.");
    const Valor r = feito({{"ev", Valor()}, {"fila", em_valor(agenda_.fila)}});
    if (!ev_) return r;
    // Indexed by the number of the phase, so the order here must follow that of `Fase`.
    constexpr const char* FASES[] = {"oculto", "achado", "fechado"};
    // The account passed for `loja` makes no difference, since `itens` is the same for everyone.
    r.por("ev", dic({{"id", ev_->id},
                     {"fase", FASES[static_cast<int>(ev_->fase)]},
                     {"continente", ev_->continente},
                     {"tx", ev_->tile.x},
                     {"ty", ev_->tile.y},
                     {"x", ev_->x},
                     {"y", ev_->y},
                     {"loja", ev_->banca.vista_por(0)["itens"]},
                     {"dentro", em_valor(std::vector(ev_->dentro.begin(), ev_->dentro.end()))}}));
    return r;
}
