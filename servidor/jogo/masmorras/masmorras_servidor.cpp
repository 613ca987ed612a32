/*
 * Decides whether a player may be in a dungeon map and keeps the extra portals. barrado is the
 * gate: it reads the map's name, tells a quest's dungeon from one that opens by the clock, and
 * compares the player's saved world position with the door that the search in RegrasMasmorras
 * finds. Search results are cached in two maps, failures included. Portals live in extras_, which
 * masm_invocar fills and masm_extras_lista rids of the expired ones; after a change the whole list
 * goes out again.
 */
#include "servidor/jogo/masmorras/masmorras_servidor.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <random>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/rede/presentes.h"
#include "servidor/rede/rede_servidor.h"
#include "servidor/rede/resultado.h"

namespace {

constexpr double MINUTOS_DO_PORTAL = 10;
// PORTAIS_MAX limits one call of masm_invocar, not the portals open at once. BEIRA_TILES is kept
// free along each side of a region.
constexpr int PORTAIS_MAX = 20, BEIRA_TILES = 3;
constexpr int SORTEIOS = 30;  // for each portal: much of a region may be open water
constexpr std::string_view PREFIXO = "masm:";
constexpr double ALCANCE = 8 * TILE;  // he may have run on since his last report

Valor tabela() { return dados().obter("masmorras"); }
double folga_ms() { return tabela()["geral"]["folgaRelogioMin"].real(1) * MINUTO_MS; }

// Each thread seeds a generator of its own, so no lock is needed. The range is half open, [0, 1),
// which keeps the region index in masm_invocar below the number of regions.
double sorteio() {
    static thread_local std::mt19937_64 acaso{std::random_device{}()};
    return std::uniform_real_distribution<double>(0, 1)(acaso);
}

bool esteve_em(const Conexao::Ref& cx, const std::optional<RegrasMasmorras::Porta>& porta) {
    const auto& esteve = cx->estado<PosicaoSalva>().mundo;
    return porta && esteve && esteve->distancia({porta->x, porta->y}) <= ALCANCE;
}

}  // namespace

// A portal counts for the clock slack beyond its end: with a slack of one minute, one that ends at
// 12:10 still opens the dungeon until 12:11. Where the player stands is not asked here.
bool MasmorrasServidor::masmorra_aberta(std::string_view id) const {
    const double agora = JS::agora(), folga = folga_ms();
    return RegrasMasmorras::aberta(id, folga) ||
           std::ranges::any_of(extras_, [&](const Portal& p) { return p.k == id && p.ate + folga > agora; });
}

const char* MasmorrasServidor::barrado(const Conexao::Ref& cx, const std::string& mapa) {
    if (!mapa.starts_with(PREFIXO)) return nullptr;
    constexpr const char* LONGE = "longe da porta";
    if (!cx->admin() && JS::v(cx->ch["vehicle"])) return "montado";
    if (!cx->admin() && RegrasItens::leva_pacote(cx->ch)) return "com um pacote";
    if (const auto missao = masm_missao(mapa)) {
        // The quest is looked up only when the number in the map's name is his own, so another's
        // dungeon leaves `dele` null. That test comes before the administrator's exit: he is
        // spared the walk to the door, not the quest.
        const Valor dele = missao->pers_id == cx->pers_id() ? masm_missao_cfg(cx->ch, missao->id) : Valor(),
                    &ponto = dele["ponto"];
        if (dele.nulo()) return "sem a missão";
        if (cx->admin()) return nullptr;
        return ponto.eh_lista() && esteve_em(cx, porta_perto(ponto[0].inteiro(), ponto[1].inteiro(), false))
                   ? nullptr
                   : LONGE;
    }
    const std::string id = mapa.substr(PREFIXO.size());
    if (cx->admin()) return nullptr;
    if (!masmorra_aberta(id)) return "com a entrada fechada";
    // The same slack as in masmorra_aberta, moved to the other side of the comparison. The end
    // must be tested again because expired portals stay in extras_ until the next listing.
    const double abertas_desde = JS::agora() - folga_ms();
    const bool na_porta =
        esteve_em(cx, porta(id)) || std::ranges::any_of(extras_, [&](const Portal& p) {
            return p.k == id && p.ate > abertas_desde && esteve_em(cx, porta_perto(p.tx, p.ty, p.mar));
        });
    return na_porta ? nullptr : LONGE;
}

const MasmorrasServidor::Porta& MasmorrasServidor::porta(const std::string& id) {
    const int64_t ciclo = RegrasMasmorras::ciclo();
    const auto ja = portas_.find(id);
    // A new cycle overwrites the entry, so a reference returned earlier then shows the new door.
    if (ja != portas_.end() && ja->second.first == ciclo) return ja->second.second;
    auto& nova = portas_[id];
    nova = {ciclo, RegrasMasmorras::porta(mapa_, id, folga_ms())};
    return nova.second;
}

const MasmorrasServidor::Porta& MasmorrasServidor::porta_perto(int64_t tx, int64_t ty, bool mar) {
    // An empty result is stored too, so a tile without a door is not searched twice. `mar` belongs
    // to the key because land and sea are searched differently from the same tile.
    const auto [onde, nova] = de_perto_.try_emplace({tx, ty, mar});
    if (nova)
        onde->second = RegrasMasmorras::porta_perto(mapa_, static_cast<int>(tx), static_cast<int>(ty), mar);
    return onde->second;
}

std::optional<MasmorrasServidor::DeMissao> MasmorrasServidor::masm_missao(std::string_view mapa) {
    if (!mapa.starts_with(PREFIXO)) return {};
    mapa.remove_prefix(PREFIXO.size());
    // "masm:cripta_q12" gives the id "cripta" and the number 12. The last "_q" splits the name,
    // and since an id holds only a-z and 0-9, "masm:a_q1_q2" is refused for the underscore left in
    // "a_q1".
    const size_t q = mapa.rfind("_q");
    if (q == mapa.npos || q == 0 || q + 2 == mapa.size()) return {};
    const std::string_view id = mapa.substr(0, q), numero = mapa.substr(q + 2);
    if (!std::all_of(id.begin(), id.end(),
                     [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); }))
        return {};
    DeMissao r{std::string(id), 0, {}};
    const auto [fim, erro] = std::from_chars(numero.data(), numero.data() + numero.size(), r.pers_id);
    // The number must be used up to its end: "12x" fails here, and so does one too large for 64
    // bits. from_chars accepts a minus sign, hence the last test; front() is valid because an
    // empty number was refused above.
    if (erro != std::errc() || fim != numero.data() + numero.size() || numero.front() == '-') return {};
    return r;
}

Valor MasmorrasServidor::masm_missao_cfg(const Valor& ch, std::string_view id) {
    const Valor& aceitas = ch["missoesSrv"]["aceitas"];
    const Valor missoes = dados().obter("quests")["quests"];
    for (const Valor& missao : missoes.elementos())
        if (missao["masmorraMissao"]["id"].vista() == id && JS::v(aceitas[missao["id"].vista()]))
            return missao["masmorraMissao"];
    return {};
}

std::optional<MasmorrasServidor::DeMissao> MasmorrasServidor::masm_missao_de(std::string_view mapa) const {
    auto r = masm_missao(mapa);
    if (!r) return r;
    if (const auto dono = presentes_.do_personagem(r->pers_id)) r->cfg = masm_missao_cfg(dono->ch, r->id);
    // Reached when the owner is not found among those present or no longer has the quest accepted.
    // `cfg` is thus never null in a result.
    if (r->cfg.nulo()) r->cfg = dic({{"nivel", 40}, {"vidaChefe", 0.5}});
    return r;
}

Valor MasmorrasServidor::masm_extras_lista() {
    const double agora = JS::agora(), folga = folga_ms();
    // Portals are dropped only after the slack, but listed only until their real end. In between
    // they still let people in without being shown. `resta` is the time left, so the receiver need
    // not share the server's clock.
    std::erase_if(extras_, [&](const Portal& p) { return p.ate + folga <= agora; });
    const Valor r = lista();
    for (const Portal& p : extras_)
        if (p.ate > agora)
            r.juntar(dic({{"uid", p.uid},
                          {"k", p.k},
                          {"tx", p.tx},
                          {"ty", p.ty},
                          {"mar", p.mar},
                          {"resta", p.ate - agora}}));
    return r;
}

void MasmorrasServidor::avisar_todos(const Valor& novos) {
    rede_.avisar(presentes_.todos(), "masm:extras", dic({{"lista", masm_extras_lista()}, {"novos", novos}}));
}

Valor MasmorrasServidor::masm_invocar(const std::string& k, const Valor& qtd) {
    const Valor masmorra = tabela()["masmorras"][k];
    if (masmorra.nulo()) return recusa("Masmorra desconhecida.");
    const Valor do_mundo = dados().obter("world")["regions"];
    std::vector<Valor> regioes;
    for (const Valor& id : masmorra["regioes"].elementos())
        if (const Valor& r = do_mundo[id.vista()]; r.eh_dic()) regioes.push_back(r);
    if (regioes.empty()) return recusa("Essa masmorra não tem região no mapa.");

    const double pedidas = JS::num(qtd), minutos = tabela()["geral"]["abertaMin"].real(MINUTOS_DO_PORTAL);
    // Anything that is not a finite number of at least 1 gives one portal; 2.9 gives 2, and 50
    // gives 20.
    const int quantas =
        std::isfinite(pedidas) && pedidas >= 1 ? static_cast<int>(std::min<double>(pedidas, PORTAIS_MAX)) : 1;
    // For a region that starts at 100 and is 50 wide, 44 tiles are free and the result lies
    // between 103 and 146. A side of 7 or less leaves a single choice, the start plus 3.
    const auto tile = [](const Valor& inicio, const Valor& lado) {
        const double livre = std::max(1.0, lado.real() - 2 * BEIRA_TILES);
        return static_cast<int64_t>(inicio.real() + BEIRA_TILES + sorteio() * livre);
    };
    const bool mar = masmorra["entrada"]["tipo"].vista() == "redemoinho_mar";
    const Valor novos = lista();
    // The tries are shared: two portals have 60 draws between them. Fewer than asked may come out,
    // and only none at all is refused.
    for (int i = 0; i < quantas * SORTEIOS && novos.tamanho() < static_cast<size_t>(quantas); ++i) {
        const Valor& r = regioes[static_cast<size_t>(sorteio() * static_cast<double>(regioes.size()))];
        const int64_t tx = tile(r["tileX"], r["widthTiles"]), ty = tile(r["tileY"], r["heightTiles"]);
        // The portal keeps the drawn tile, not the door found from it. barrado later repeats this
        // search with the same three values and so gets the same door from the cache.
        if (!porta_perto(tx, ty, mar)) continue;
        extras_.push_back({.uid = ++ultimo_uid_,
                           .k = k,
                           .tx = tx,
                           .ty = ty,
                           .mar = mar,
                           .ate = JS::agora() + minutos * MINUTO_MS});
        novos.juntar(ultimo_uid_);
    }
    if (novos.vazio()) return recusa("Não achei lugar para um portal nas regiões dessa masmorra.");
    avisar_todos(novos);
    return feito({{"criadas", static_cast<int64_t>(novos.tamanho())},
                  {"nome", masmorra["nome"]},
                  {"continente", masmorra["continente"]},
                  {"minutos", minutos}});
}

int64_t MasmorrasServidor::masm_remover() {
    // Counted before clearing, and by the listing, so portals already in their slack are not
    // included.
    const auto quantas = static_cast<int64_t>(masm_extras_lista().tamanho());
    extras_.clear();
    avisar_todos(lista());
    return quantas;
}
