/*
 * Decides what the action key and a touch do on farm land and public ground, and keeps the plants
 * in step with the server. Messages go through receber to por, which writes a plant into its lot
 * and has the view redraw it. For the action key, acao picks one offer from water, the tile
 * underfoot and its neighbours, and fazer carries that offer out by its tipo string, so a new tipo
 * needs handling in both. Touches come in through the tocar functions and use the same lots.
 * Ground that belongs to no farm in view falls to one shared public lot.
 */
#include "cliente/jogo/fazendas/lavoura.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/fazendas/balde.h"
#include "cliente/jogo/fazendas/plantas_a_vista.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/fazendas/terra_publica.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

namespace {

constexpr std::string_view POCO = "VIL_POCO";  // in towns and yards
constexpr double POCO_PX = 1.9 * TILE, LONGE_PX = 3.5 * TILE;
constexpr int MARGEM = 3;  // tiles from which one reaches water
constexpr double RAIOS_S = 0.5;
constexpr Cor AGUA = "#7ec8ff";
constexpr const char* SEM_BALDE =
    "Você precisa de um Balde de Água para pegar água e regar: compre com o Vendedor da Fazenda (dentro da casa "
    "da fazenda) ou com o Mestre de Obras na vila.";

Valor farm() { return dados().obter("farm"); }

// Floor, not a plain cast, so negative positions land in the right tile: at -0.5 tiles the result
// is -1, where a cast would give 0.
Quina tile_em(Vec2 p) {
    return {static_cast<int>(std::floor(p.x / TILE)), static_cast<int>(std::floor(p.y / TILE))};
}

}  // namespace

Lavoura::Lavoura(Jogo& jogo) : jogo_(jogo) { nome = "Lavoura"; }

void Lavoura::ao_entrar() {
    // Created before the messages are bound, because receber ends in mudou, which uses vista_
    // without a null check.
    vista_ = &criar<PlantasAVista>(jogo_, *this);
    for (const char* tipo : {"pub:add", "pub:cell", "pub:del"})
        rede().aviso(tipo).ligar(vida(), [this](const Valor& d) { receber(d); });
}

// --- what grows where ---

Lote Lavoura::lote(std::string_view id) const {
    // An id that finds no farm yields the public lot rather than an error, so callers that care
    // must compare the id of what they get back.
    const Valor h = jogo_.fazendas->fazenda(id);
    return h.nulo() ? de_todos_ : Lote{h, h["cells"]};
}

Lote Lavoura::lote_em(Quina tile) const {
    for (const Valor& h : jogo_.fazendas->a_vista())
        if (ret_de(h).contem(Vec2(tile.i, tile.j))) return {h, h["cells"]};
    return de_todos_;
}

bool Lavoura::pode(const Lote& l) const { return l.publico() || jogo_.fazendas->pode(l.fazenda); }

// The ground mask is cached per farm id and rebuilt only when the farm value passed in is no
// longer the one it was made from. Cells are stored row by row, so column i of row j sits at j * n
// + i.
const std::vector<uint8_t>& Lavoura::solo(const Valor& fazenda) const {
    auto& [de, usos] = solos_[fazenda["id"].texto()];
    if (!de.mesmo(fazenda)) de = fazenda, usos = RegrasCercado::mascara(fazenda);
    return usos;
}

// Steps left and then up, one cell at a time, to the corner of the planting block that holds c.
// Each axis is tested alone, with 0 standing in for the other.
Quina Lavoura::bloco(Quina c) {
    while (!RegrasLavoura::alinhado(c.i, 0)) --c.i;
    while (!RegrasLavoura::alinhado(0, c.j)) --c.j;
    return c;
}

// Returns the reason a square of lado cells starting at c can't be planted, or an empty string
// when it can. Callers test for empty, so a new failure must return some text.
std::string Lavoura::sem_lugar(const Lote& l, Quina c, int lado) const {
    if (!pode(l)) return "Fazenda sem autorização";
    const auto n = static_cast<int>(l.fazenda["size"].real());
    std::vector<Ret> terras;
    if (l.publico()) {
        // On public ground both building sites and farms in view count as taken land. The list is
        // gathered once here, then tested against every cell of the square.
        terras = jogo_.obras->canteiros();
        for (const Valor& h : jogo_.fazendas->a_vista()) terras.push_back(ret_de(h));
    }
    for (int i = c.i; i < c.i + lado; ++i)
        for (int j = c.j; j < c.j + lado; ++j) {
            if (l.publico()) {
                // One tile around farms is nobody's, but for their owners to walk on.
                const bool de_alguem = std::ranges::any_of(
                    terras, [&](const Ret& t) { return t.crescido(2).contem(Vec2(i, j)); });
                if (de_alguem || l.planta({i, j}) || !terra_publica(jogo_.mundo->mapa, i, j))
                    return "Aqui não dá para plantar (água, objeto, vila ou área de fazenda)";
            } else if (i < 0 || j < 0 || i >= n || j >= n) {
                // This bounds test must come before the mask lookup below. With n = 20, cell (20,
                // 0) would give index 20, which is really cell (0, 1), so a plant could cross the
                // fence unnoticed.
                return "A planta não pode atravessar a cerca da fazenda";
            } else if (l.planta({i, j}) ||
                       solo(l.fazenda)[static_cast<size_t>(j * n + i)] != RegrasCercado::TERRA_ARADA) {
                return "Canteiro ocupado ou sem terra arada";
            }
        }
    return "";
}

void Lavoura::mudou(const std::string& lote) const {
    vista_->mudou(lote);
    if (const Hud* hud = jogo_.hud()) hud->janelas->mudou("farm");  // which counts them
}

// "farm|column,row", as the server names a plant.
void Lavoura::por(const std::string& chave, const Valor& planta) {
    // Splits at the first bar: "farm|3,4" gives the lot "farm" and the cell 3,4. A key without a
    // bar is dropped.
    const size_t barra = chave.find('|');
    if (barra == std::string::npos) return;
    const std::string id = chave.substr(0, barra);
    const Lote l = lote(id);
    const auto c = Quina::ler(std::string_view(chave).substr(barra + 1));
    // Since lote falls back to the public lot, the id check keeps a plant of a farm not held here
    // from being written onto public ground.
    if (l.id() != id || !c || !l.cells.eh_dic()) return;
    // The lot gets its own clone, so it doesn't share the record with the message it came from.
    l.por(*c, planta.clonar());
    mudou(l.id());
}

// Takes two shapes: a single plant as "k" with its "rec", or a list "l". In the list a bare text
// is a key with no record, passed on as an empty value, and anything else is a pair of key and
// record.
void Lavoura::receber(const Valor& d) {
    if (d.tem("k")) return por(d["k"].texto(), d["rec"]);
    for (const Valor& v : d["l"].elementos()) v.eh_texto() ? por(v.texto(), {}) : por(v[0].texto(), v[1]);
}

// --- what F does ---

Valor Lavoura::em_valor(const Lote& l, Quina c) { return dic({{"fazenda", l.id()}, {"key", c.chave()}}); }

// The place is worked out again from lot and cell each time. If the plant has gone meanwhile, the
// target counts as a single cell.
Vec2 Lavoura::onde(const Valor& alvo) const {
    const Lote l = lote(alvo["fazenda"].vista());
    const Quina c = Quina::ler(alvo["key"].vista()).value_or(Quina());
    const auto p = l.planta(c);
    return l.meio(c, p ? p->lado : 1);
}

// An empty bucket is filled before anything else, a half full one where nothing else is to be done.
std::optional<Lavoura::Acao> Lavoura::agua_perto(bool vazio) const {
    const double ha = Balde::cheio(), max = Balde::cabe();
    // With vazio set only a completely empty bucket passes; without it any bucket that isn't full
    // does. A bucket at 3 of 10 is refused on the first call in acao and accepted on the later
    // one.
    if (ha >= max || (vazio && ha > 0)) return {};
    const Vec2 eu = jogo_.jogador->posicao;
    for (const Valor& h : jogo_.fazendas->a_vista()) {
        const Vec2 canto = ponto_de(h) * TILE;
        const double n = h["size"].real() * TILE;
        // Cheap rejection of farms whose edge is more than one tile away, before their wells are
        // looked up.
        if (eu.x < canto.x - TILE || eu.y < canto.y - TILE || eu.x > canto.x + n + TILE ||
            eu.y > canto.y + n + TILE)
            continue;
        const Valor pocos = farm()["plots"][h["kind"].vista()]["layout"]["agua"];
        for (const Valor& w : pocos.elementos()) {
            const Vec2 poco = canto + ponto_de(w) * TILE - Vec2(0, 10);
            if (poco.distancia(eu) > POCO_PX || !jogo_.fazendas->pode(h)) continue;
            // At a farm well a player without a bucket still gets an offer, which fazer answers
            // with where to buy one. Town wells and open water stay silent in that case.
            if (!Balde::tem())
                return Acao{.tipo = "semBalde",
                            .texto = "Encher — precisa de um Balde de Água",
                            .onde = poco,
                            .alvo = {}};
            return Acao{.tipo = "agua",
                        .texto = frase("Encher o balde no poço (%d/%d)", ha, max),
                        .onde = poco,
                        .alvo = {}};
        }
    }
    if (!JS::v(Balde::item()) || !Balde::tem()) return {};
    for (const Prop* p : jogo_.mundo->props_perto(eu, POCO_PX))
        if (p->pid.starts_with(POCO))
            return Acao{.tipo = "agua",
                        .texto = frase("Encher o balde no poço (%d/%d)", ha, max),
                        .onde = p->pe,
                        .alvo = {}};
    // Samples a 7 by 7 grid of points one tile apart, centred on the player, and stops at the
    // first that is water. The offer has no position of its own, as no single spot stands for the
    // water.
    for (int i = -MARGEM; i <= MARGEM; ++i)
        for (int j = -MARGEM; j <= MARGEM; ++j)
            if (jogo_.mundo->mapa.agua(eu.x + i * TILE, eu.y + j * TILE))
                return Acao{.tipo = "agua",
                            .texto = frase("Encher o balde na água (%d/%d)", ha, max),
                            .onde = {},
                            .alvo = {}};
    return {};
}

// Finds the one action a tile offers, the first match winning. With vizinho set, the offers that
// make sense only underfoot (planting, pulling up, the refusal on someone else's farm) are left
// out.
std::optional<Lavoura::Acao> Lavoura::do_canteiro(Quina tile, bool vizinho) const {
    const Lote l = lote_em(tile);
    const Quina c = l.do_mundo(tile);
    const auto p = l.planta(c);
    const auto acao = [&](const char* tipo, std::string texto) {
        // A plant may cover several cells, so the action is keyed to its corner. Any of its cells
        // then leads to the same target.
        const Quina canto = p ? p->canto : c;
        return Acao{.tipo = tipo,
                    .texto = std::move(texto),
                    .onde = l.meio(canto, p ? p->lado : 1),
                    .alvo = em_valor(l, canto)};
    };
    if (!l.publico()) {
        const auto n = static_cast<int>(l.fazenda["size"].real());
        // Comes before the permission test, so walking over untilled parts of someone else's farm
        // shows no refusal. The index relies on lote_em having found the tile inside this farm.
        if (solo(l.fazenda)[static_cast<size_t>(c.j * n + c.i)] != RegrasCercado::TERRA_ARADA) return {};
        if (!pode(l)) {
            if (vizinho) return {};
            return acao("negado",
                        frase("Fazenda de %s — sem autorização", JS::ou(l.fazenda["ownerNick"], "?")));
        }
    }
    if (!p) {
        const auto tem = sementes();
        if (vizinho || l.publico() || tem.empty()) return {};
        // The offer is for the first seed in the list, the same one fazer plants, and the fit is
        // tested on the aligned block where it will really go.
        const Valor cultura = RegrasLavoura::cultura(RegrasItens::def(tem[0].item)["crop"].vista());
        if (!sem_lugar(l, bloco(c), RegrasLavoura::lado(cultura)).empty()) return {};
        return acao("plantar", frase("Plantar %s", cultura["name"]));
    }
    // Tested before growth, so this offer replaces harvesting and watering whatever the plant's
    // stage.
    if (JS::v(p->planta["raio"])) return acao("raio", "Coletar tronco energizado");
    const Valor& cultura = p->cultura;
    const std::string nome = texto::minusculo(cultura["name"].vista()),
                      de_todos = l.publico() ? " · público" : "";
    const auto g = RegrasLavoura::crescimento(p->planta, JS::agora());
    if (g.pronta && JS::v(cultura["cargas"]))
        return acao("arvoreMenu", frase("Colher frutos de %s ou cortar%s", nome, de_todos));
    if (g.pronta)
        return acao("colher", frase("%s %s%s",
                                    JS::v(cultura["corte"])    ? "Cortar"
                                    : JS::v(cultura["perene"]) ? "Colher frutos de"
                                                               : "Colher",
                                    nome, de_todos));
    if (g.regavel) {
        if (!Balde::tem()) return acao("semBalde", "Regar — precisa de um Balde de Água");
        // An empty bucket still gives a "regar" offer, with a text saying where to refill. fazer
        // stops it before any work starts.
        if (Balde::cheio() <= 0) {
            const bool poco = !farm()["plots"][l.fazenda["kind"].vista()]["layout"]["agua"].vazio();
            return acao("regar", frase("Regar — regador vazio (encha %s)", poco ? "no poço" : "no lago"));
        }
        // fase counts from 0 and the total leaves one out: with fase 2 and fases 5 the text reads
        // "fase 3 de 4".
        return acao("regar", frase("Regar (fase %d de %d) · água %d/%d", g.fase + 1, g.fases - 1,
                                   Balde::cheio(), Balde::cabe()));
    }
    if (vizinho) return {};
    // Pulling up takes two presses. The confirming text shows only for the plant remembered in
    // arrancar_ and only until arrancar_ate_; on another plant or after that time the first
    // warning returns.
    if (arrancar_ == l.id() + p->canto.chave() && JS::agora() < arrancar_ate_)
        return acao("arrancar", frase("Confirmar: arrancar %s — perde a semente e não colhe nada", nome));
    return acao("arrancar", frase("%s crescendo — arrancar perde a semente ({aperte|toque} 2×)", cultura["name"]));
}

std::optional<Lavoura::Acao> Lavoura::acao() const {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo || jogo_.barco->dentro || jogo_.pesca->pescando() ||
        jogo_.obras->posicionando())
        return {};
    if (auto a = agua_perto(true)) return a;
    const Vec2 eu = jogo_.jogador->posicao;
    const Quina aqui = tile_em(eu);
    auto meu = do_canteiro(aqui, false);
    // Planting, pulling up and the refusal are weak offers: they wait until the neighbours have
    // been tried. Anything else underfoot wins at once.
    if (meu && meu->tipo != "plantar" && meu->tipo != "arrancar" && meu->tipo != "negado") return meu;
    std::optional<Acao> melhor;
    double menor = std::numeric_limits<double>::infinity();
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            if (!i && !j) continue;
            const Quina tile{aqui.i + i, aqui.j + j};
            const double longe = eu.distancia(Vec2(tile.i + 0.5, tile.j + 0.5) * TILE);
            // menor shrinks only when a tile has something to offer, so a nearer idle tile doesn't
            // hide a useful one further off. Standing 0.9 across a tile, the right neighbour's
            // centre is 0.6 tiles away and the left one's 1.4.
            if (longe >= menor) continue;
            if (auto a = do_canteiro(tile, true)) melhor = std::move(a), menor = longe;
        }
    if (melhor) return melhor;
    // What is left goes in this order: planting, topping up a half full bucket, then pulling up or
    // the refusal.
    if (meu && meu->tipo == "plantar") return meu;
    if (auto a = agua_perto(false)) return a;
    return meu;
}

void Lavoura::flutuar(const std::string& texto, Cor cor) const {
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->acima_dos_nomes(), texto, cor);
}

void Lavoura::fazer(const Acao& a) {
    // While a job runs, a press only sets mais_uma_ and starts no second job alongside it.
    if (ocupada_) return void(mais_uma_ = true);
    const Lote l = lote(a.alvo["fazenda"].vista());
    if (a.tipo == "negado")
        return jogo_.negar(frase(
            "Esta fazenda é de %s. Só o dono e quem ele autorizar no espantalho podem plantar, colher e mexer.",
            JS::ou(l.fazenda["ownerNick"], "?")));
    if (a.tipo == "semBalde") return jogo_.negar(SEM_BALDE);
    if (a.tipo == "agua") return encher();
    if (a.tipo == "arvoreMenu") return menu_da_arvore(a.alvo);
    if (a.tipo == "raio") return iniciar(pegar_raio(a.alvo));
    if (a.tipo == "arrancar") return iniciar(arrancar(a.alvo));
    if (a.tipo == "cortarFruta") return iniciar(cortar_fruta(a.alvo));
    if (a.tipo == "plantar") {
        // The seeds are read again, since the last one may have been used after the offer was
        // made.
        const auto tem = sementes();
        const Quina c = Quina::ler(a.alvo["key"].vista()).value_or(Quina());
        if (tem.empty()) return jogo_.negar("Você não tem sementes. Compre com o Mestre de Obras na vila.");
        // The lambda captures nothing on purpose. It is a temporary that dies with this statement,
        // while a coroutine's parameters are kept in its own frame, so everything needed after a
        // suspension must be passed as an argument.
        return iniciar([](Lavoura& eu, std::string fazenda, Quina onde, std::string semente) -> Tarefa<void> {
            co_await eu.plantar(std::move(fazenda), onde, std::move(semente));
        }(*this, l.id(), bloco(c), tem[0].item));
    }
    if (a.tipo == "regar" && Balde::cheio() <= 0) {
        const bool poco = !farm()["plots"][l.fazenda["kind"].vista()]["layout"]["agua"].vazio();
        return jogo_.dizer(
            frase("Regador vazio: encha %s.", poco ? "no poço da fazenda"
                                                   : "perto de qualquer água (ou {clique|toque} no Balde → "
                                                     "Encher balde)"));
    }
    iniciar(trabalhar(a.tipo, a.alvo));
}

// --- water ---

void Lavoura::encher() {
    // Fills without checking anything: callers must already have made sure that there is a bucket
    // and water in reach.
    Balde::por(Balde::cabe());
    flutuar("regador cheio", AGUA);
    som().efeito("SFX_REGAR");
    jogo_.dizer(frase("Regador cheio: %d regas.", Balde::cabe()));
}

void Lavoura::encher_balde() {
    if (!Balde::tem()) return jogo_.negar("Você precisa de um Balde de Água.");
    if (jogo_.vida->morto || jogo_.barco->dentro || jogo_.cena().tipo != Cena::Tipo::Mundo)
        return jogo_.dizer("Desça do barco / levante-se para encher o balde.");
    // Must come before the search for water, because agua_perto also returns nothing for a full
    // bucket and the player would be told to go nearer to water.
    if (Balde::cheio() >= Balde::cabe())
        return jogo_.negar(frase("O balde já está cheio (%d/%d).", Balde::cheio(), Balde::cabe()));
    if (!agua_perto(false))
        return jogo_.dizer("Vá para perto da água (lago, rio, mar ou poço) para coletar água.");
    encher();
}

void Lavoura::ao_quadro(double dt) {
    // Runs the rest about twice a second. With frames of 0.016 s the sum first reaches the limit
    // on the 32nd, at 0.512, and the excess is dropped.
    if ((desde_ += dt) < RAIOS_S) return;
    desde_ = 0;
    // Made on the first pass rather than on entering, which is why tocar_ponto allows for pontos_
    // being null.
    if (!pontos_) pontos_ = jogo_.mundo->nomes.criar<PontosDeSemear>(jogo_, *this);
    if (rede().conectado() && dados().obter("resources")["raio"].eh_dic()) ver_raios();
}

// --- presses ---

bool Lavoura::tocar_fruto(Vec2 mundo) {
    const auto alvo = vista_->icone_em(mundo);
    if (!alvo) return false;
    const Lote l = lote((*alvo)["fazenda"].vista());
    const auto p = l.planta(Quina::ler((*alvo)["key"].vista()).value_or(Quina()));
    // True means the touch was on a fruit icon and is used up, even when nothing is done because
    // the plant is gone, the farm is closed to the player or a job is running.
    if (!p || !pode(l) || ocupada_) return true;
    if (l.pe(p->canto, p->lado).distancia(jogo_.jogador->posicao) > LONGE_PX)
        jogo_.negar("Chegue mais perto para colher.");
    else
        iniciar(trabalhar("colher", *alvo));
    return true;
}

bool Lavoura::tocar_ponto(Vec2 mundo, Vec2 tela) {
    const auto tile = pontos_ ? pontos_->em(mundo) : std::nullopt;
    if (tile) escolher_semente(*tile, tela);
    return tile.has_value();
}

bool Lavoura::tocar_planta(Vec2 mundo) {
    const Quina tile = tile_em(mundo);
    const Lote l = lote_em(tile);
    const auto p = l.planta(l.do_mundo(tile));
    // The corner is handed over, not the touched tile, so touching any cell of a large plant shows
    // that plant.
    if (p) vista_->olhar(l, p->canto);
    return p.has_value();
}
