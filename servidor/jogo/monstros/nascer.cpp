/*
 * Keeps the open world alive around the heroes and lets it go again behind them. The tick turns
 * the heroes' positions into chunks, wakes those within reach and erases the ones left alone for
 * too long; a woken chunk gets its fixed monsters first, then perhaps an animal and a band on its
 * free land. What is born there carries the chunk's key in `casa`, and that key decides later
 * whether a dead one may return or a called elite may still come. Quest elites run beside this on
 * a slower beat, with one place per quest in `missoes_` and a home that is no chunk.
 */
#include "servidor/jogo/monstros/nascer.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/monstros/moradores.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr int CH = 32;
constexpr size_t TERRA_FARTA = 615;  // of the 1024 tiles of a chunk
constexpr int TENTATIVAS = 16, SEM_MONSTROS_TILES = 14;
constexpr double ELITES_MS = 2000, ELITE_DE_MISSAO_MS = 5 * MINUTO_MS, ESPERA_TILES = 40;

// An elite comes for nobody who is more levels below it than this.
constexpr double INICIANTE = 10;
// A hero of level 9 draws elites up to level 11, one of level 10 already up to 14.
constexpr double elite_acima(double nivel) { return nivel < INICIANTE ? 2 : 4; }

Valor modelo(const Valor& regiao, std::string_view nome) {
    for (const Valor& t : regiao["monsters"].elementos())
        if (t["name"].vista() == nome) return t;
    return {};
}
bool eh_elite(const Valor& t) { return t["category"].vista() == "elite"; }

// Cells are numbered row by row, 32 to a row: cell 70 is column 6 of row 2. The chunk's origin is
// in tiles, the result in pixels.
Vec2 meio_do_tile(const Mapa::Pedaco& p, uint16_t celula) {
    return {(p.x0 + celula % CH) * TILE + TILE / 2, (p.y0 + celula / CH) * TILE + TILE / 2};
}

bool num_pesqueiro(Vec2 onde) {
    return std::ranges::any_of(RegrasDeMonstros::agora().pesqueiros, [onde](const Vec2& p) {
        return p.distancia(onde) < SEM_MONSTROS_TILES * TILE;
    });
}

// For log texts. It looks like a chunk's `casa` but counts tiles, so it must not be used as one.
std::string tile(Vec2 p) {
    return std::to_string(static_cast<int64_t>(JS::round(p.x / TILE))) + "," +
           std::to_string(static_cast<int64_t>(JS::round(p.y / TILE)));
}

}  // namespace

// --- chunks ---

void NascerMonstros::tick(double agora) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    // One budget for all chunks of this tick: `ativar` takes it by reference and lowers it for
    // each chunk it wakes, which spreads the work when many players arrive at once.
    int sobram = r.gerar_por_tick;
    // Players stand in crowds: each chunk of theirs is looked at once.
    std::vector<std::pair<int, int>> onde;
    // Rounding down puts a place just left of the map into chunk -1, which `ativar` refuses; a
    // bare cast would make it chunk 0.
    for (const auto& h : m_.herois())
        if (h.no_mundo)
            onde.emplace_back(static_cast<int>(std::floor(h.pos->x / TILE / CH)),
                              static_cast<int>(std::floor(h.pos->y / TILE / CH)));
    // `unique` drops only equal neighbours, so the list has to be sorted first.
    std::ranges::sort(onde);
    onde.erase(std::ranges::unique(onde).begin(), onde.end());
    // A reach of 2 means 5 by 5 chunks around each. Squares of neighbouring players may overlap;
    // the second visit only writes the same time again.
    for (const auto& [cx, cy] : onde)
        for (int y = cy - r.raio_chunks; y <= cy + r.raio_chunks; ++y)
            for (int x = cx - r.raio_chunks; x <= cx + r.raio_chunks; ++x) ativar(x, y, agora, sobram);
    // Comes after the loop above, so chunks with somebody near already bear this tick's time and
    // stay. Setting the time back to 0 is what lets `ativar` fill the chunk anew when somebody
    // returns.
    std::erase_if(ativos_, [&](const auto& a) {
        if (agora - visto_[a.second] <= r.esquece_chunk_ms) return false;
        visto_[a.second] = 0;
        m_.apagar_de(a.first);
        return true;
    });
}

// Wakes a chunk, or only notes that somebody is near if it is awake. Chunks outside the map are
// refused before the index is worked out.
void NascerMonstros::ativar(int cx, int cy, double agora, int& sobram) {
    if (cx < 0 || cy < 0 || cx * CH >= s_.mapa->largura_tiles() || cy * CH >= s_.mapa->altura_tiles()) return;
    // Row by row: with 10 columns, chunk 3,2 has index 23. The times for the whole map are laid
    // out at first use, all 0.
    const auto pedaco = static_cast<size_t>(cy * s_.mapa->colunas() + cx);
    if (visto_.size() <= pedaco) visto_.resize(static_cast<size_t>(s_.mapa->colunas() * s_.mapa->linhas()));
    // Stands before the budget check on purpose: a living chunk costs nothing, and it would grow
    // old and be erased under the players' feet if a spent budget stopped this.
    if (visto_[pedaco] > 0) {
        visto_[pedaco] = agora;
        return;
    }
    // The chunk keeps its 0, so a later tick tries it again.
    if (sobram <= 0) return;
    --sobram;
    // Marked even when the map has no data for it below; otherwise it would eat the budget tick
    // after tick.
    visto_[pedaco] = agora;
    const std::string casa = std::to_string(cx) + "," + std::to_string(cy);
    ativos_.emplace(casa, pedaco);
    if (const auto p = s_.mapa->pedaco(cx, cy)) povoar(casa, *p);
}

// Fixed monsters come in any chunk that lists them; the random ones need a `cid` of 0 and enough
// free land.
void NascerMonstros::povoar(const std::string& casa, const Mapa::Pedaco& p) {
    for (const Valor& fixo : p.mobs.elementos()) {
        const Valor t = modelo(Lugares::regiao(fixo["region"].vista()), fixo["name"].vista());
        // A fixed one whose model is no longer in its region's table is passed over, and the
        // others still come.
        if (t.nulo()) continue;
        // The description only names region and model. `renascer` hands the same one to `criar`
        // again, so the elite mark has to be in it and not just on the monster.
        const Valor desc = dic({{"r", fixo["region"]}, {"n", fixo["name"]}});
        if (eh_elite(t)) desc.por("el", 1);
        m_.criar(desc, ponto_de(fixo), [&](MobDoServidor& m) {
            m.casa = casa;
            m.fixo = true;
        });
    }
    if (p.sp.cid != 0) return;

    const int fm = static_cast<int>(dados().obter("farm")["semMonstros"].inteiro(SEM_MONSTROS_TILES));
    std::vector<uint16_t> terra;
    // Leaves out tiles near farms and fishing spots. The farm distance is asked in tiles of the
    // whole map, the fishing one in pixels.
    for (const uint16_t celula : p.sp.land)
        if (!m_.alvos.perto_de_fazenda(p.x0 + celula % CH, p.y0 + celula / CH, fm) &&
            !num_pesqueiro(meio_do_tile(p, celula)))
            terra.push_back(celula);
    // Counts what the filter left, not the raw land. It also keeps the draws in `caca` and `bando`
    // from choosing out of an empty list.
    if (terra.size() < Moradores::TERRA_MINIMA || Lugares::regiao(p.sp.rid)["monsters"].vazio()) return;
    caca(casa, p, terra);
    bando(casa, p, terra);
}

// Keeps monsters from appearing right beside a player.
bool NascerMonstros::longe_de_todos(Vec2 onde) const {
    return s_.mundo->em_volta(Posicao::MUNDO, onde.x, onde.y, RegrasDeMonstros::agora().longe_jogador)
        .empty();
}

// At most one animal, with a single try: if the drawn tile is too near a player, the chunk goes
// without until it is forgotten and filled again.
void NascerMonstros::caca(const std::string& casa, const Mapa::Pedaco& p,
                          const std::vector<uint16_t>& terra) {
    const auto bichos = RegrasCombate::fauna_da_regiao(Lugares::regiao(p.sp.rid), p.sp.pack);
    if (bichos.empty() || s_.acaso() >= RegrasDeMonstros::agora().fauna_chance) return;
    const std::string qual(bichos[s_.acaso.qual(bichos.size())].first);
    const Vec2 onde = meio_do_tile(p, terra[s_.acaso.qual(terra.size())]);
    if (!longe_de_todos(onde)) return;
    m_.criar(dic({{"f", qual}, {"r", p.sp.rid}}), onde, [&](MobDoServidor& m) {
        m.casa = casa;
        m.fauna = qual;
    });
}

// Two or more monsters, each on its own tile, kept apart from each other and from those already
// living around. Big land of 615 free tiles or more gets one extra.
void NascerMonstros::bando(const std::string& casa, const Mapa::Pedaco& p,
                           const std::vector<uint16_t>& terra) {
    const double sep = RegrasDeMonstros::agora().separados;
    // Takes the living within one chunk's width of the middle on both axes, that is, this chunk
    // and 16 tiles beyond each edge, so that bands of neighbouring chunks do not crowd each other
    // at the border. With a distance of 0 nothing is ever too close.
    std::vector<Vec2> vizinhos;
    if (sep > 0) {
        const Vec2 meio{(p.x0 + CH / 2) * TILE, (p.y0 + CH / 2) * TILE};
        for (const MobRef& m : m_.todos())
            if (!m->morto && m->mapa == Posicao::MUNDO && std::abs(m->pos.x - meio.x) < CH * TILE &&
                std::abs(m->pos.y - meio.y) < CH * TILE)
                vizinhos.push_back(m->pos);
    }
    const int64_t quantos = 2 + s_.acaso.inteiro(0, 2) + (terra.size() >= TERRA_FARTA ? 1 : 0);
    for (int64_t i = 0; i < quantos; ++i) {
        std::optional<Vec2> onde;
        // After 16 failed draws this member is dropped, so narrow or crowded land gets a smaller
        // band instead of a long search.
        for (int k = 0; k < TENTATIVAS && !onde; ++k) {
            const Vec2 q = meio_do_tile(p, terra[s_.acaso.qual(terra.size())]);
            const bool apertado =
                std::ranges::any_of(vizinhos, [&](const Vec2& v) { return v.distancia(q) < sep; });
            if (m_.aberto(q.x, q.y) && !apertado && longe_de_todos(q)) onde = q;
        }
        if (!onde) continue;
        std::string regiao;
        const Valor t = modelo_em(p.sp.rid, *onde, regiao);
        if (t.nulo()) continue;
        m_.criar(dic({{"r", regiao}, {"n", t["name"]}}), *onde, [&](MobDoServidor& m) { m.casa = casa; });
        // The list was gathered before the loop; without this the band's own members could stand
        // on one another.
        vizinhos.push_back(*onde);
    }
}

// The region under the tile itself decides, since a chunk can lie across a border; the chunk's
// region serves only when that one is not in the tables. `regiao` is filled in even if no model is
// found.
Valor NascerMonstros::modelo_em(const std::string& do_pedaco, Vec2 onde, std::string& regiao) {
    regiao = s_.mapa->regiao_em(onde.x, onde.y, true);
    if (Lugares::regiao(regiao).nulo()) regiao = do_pedaco;
    const std::vector<Valor> dali = Moradores(Lugares::regiao(regiao)).em(onde.x / TILE, onde.y / TILE);
    return dali.empty() ? Valor() : dali[s_.acaso.qual(dali.size())];
}

// --- who comes back ---

void NascerMonstros::renascer(const MobRef& m) {
    // The dead one goes in any case; only the return depends on the chunk. A quest elite's home is
    // never among the chunks, so here it is just removed.
    m_.apagar(m);
    if (!casa_existe(m->casa)) return;
    // Born at its home place, not where it fell.
    m_.criar(m->desc, m->lar, [&](MobDoServidor& novo) {
        novo.casa = m->casa;
        novo.fixo = m->fixo;
        novo.fauna = m->fauna;
    });
}

// Measures how far out a place lies: 0 at the town, or at the region's middle if it has none, and
// near 1 at half the longer side. In a region of 200 by 100 tiles, 85 tiles away gives 0.85.
bool NascerMonstros::subzona_elite(Vec2 onde, std::string_view regiao) {
    const Valor world = dados().obter("world"), r = world["regions"][regiao],
                zonas = dados().obter("game")["regionSubzones"];
    if (!r.eh_dic() || zonas.vazio()) return false;
    const Valor vila = world["net"]["towns"][regiao];
    const double w = r["widthTiles"].real(), h = r["heightTiles"].real();
    const Vec2 meio =
        vila.eh_lista() ? ponto_de(vila) : Vec2{r["tileX"].real() + w / 2, r["tileY"].real() + h / 2};
    // The cap keeps far corners inside a zone that ends at 1; the lower bound of 1 avoids dividing
    // by zero for a region without size.
    const double f =
        std::min(0.999, meio.distancia({onde.x / TILE, onde.y / TILE}) / std::max(1.0, 0.5 * std::max(w, h)));
    for (const Valor& z : zonas.elementos())
        if (f >= z["from"].real() && f < z["to"].real()) return z["id"].vista() == "elite";
    // For a fraction that falls between zones the last one counts. The list is known not to be
    // empty from the check above.
    return zonas.elementos().back()["id"].vista() == "elite";
}

// Nobody has to fight two of them at once.
bool NascerMonstros::ja_veio_elite(Vec2 onde) const {
    constexpr double PERTO_TILES = 30;
    // Only called ones count, and those of quests are called too. A fixed elite nearby does not
    // keep another away.
    return std::ranges::any_of(m_.todos(), [&](const MobRef& m) {
        return m->elite && m->chamado && !m->morto && m->mapa == Posicao::MUNDO &&
               m->pos.distancia(onde) < PERTO_TILES * TILE;
    });
}

// Now and then the strongest of its family comes to see who did it; sooner if a quest of his waits for that.
void NascerMonstros::talvez_elite(const MobDoServidor& m, const Conexao::Ref& matador, double agora) {
    const std::string regiao = m.regiao;
    if (!Moradores(Lugares::regiao(regiao)).vem_elite(m.pos.x / TILE, m.pos.y / TILE)) return;
    // The region's first elite stands in until one of the dead monster's own family is found,
    // which ends the search.
    Valor elite;
    for (const Valor& t : Lugares::regiao(regiao)["monsters"].elementos()) {
        if (!eh_elite(t)) continue;
        if (elite.nulo()) elite = t;
        if (!m.familia.empty() && t["familia"].vista() == m.familia) {
            elite = t;
            break;
        }
    }
    if (elite.nulo()) return;
    const Valor ch = matador ? matador->ch : Valor();
    // Without a killer there is no character, and the level check is skipped.
    if (const double dele = Personagem::nivel(ch);
        ch.eh_dic() && elite["level"].real() > dele + elite_acima(dele))
        return;
    const Valor regra = dados().obter("game")["elite"];
    // 0 stands for nobody; otherwise the character whose quest raises the chance.
    const int64_t ajuda = RegrasMissoes::procura_elite(ch) ? matador->pers_id() : 0;
    // With the defaults 1 in 100 becomes 4 in 100 for such a quest, and five times that, 20 in
    // 100, in an elite subzone.
    const double chance = regra["spawnChance"].real(0.01) * (ajuda ? regra["comMissao"].real(4) : 1);
    if (s_.acaso() >= chance * (subzona_elite(m.pos, regiao) ? 5 : 1)) return;
    // Runs later, when the dead monster may be gone, so it takes copies of all it needs.
    m_.golpes.depois(agora + RegrasDeMonstros::agora().elite_atraso_ms,
                     [this, casa = m.casa, onde = m.pos, regiao, nome = elite["name"], ajuda] {
                         // Checked only now, because during the delay the chunk may be forgotten
                         // or another elite may arrive. The help is noted after this, so it is not
                         // spent on one that is stopped here.
                         if (!casa_existe(casa) || ja_veio_elite(onde)) return;
                         if (ajuda) ajudou(ajuda, nome);
                         m_.criar(dic({{"r", regiao}, {"n", nome}, {"el", 1}}), onde,
                                  [&](MobDoServidor& novo) {
                                      novo.casa = casa;
                                      novo.chamado = true;
                                  });
                         s_.banco.registrar("mob:elite", {}, {}, nome.texto() + " apareceu em " + tile(onde));
                     });
}

// --- elites that quests ask for ---

void NascerMonstros::ajudou(int64_t quem, const Valor& elite) {
    // Written under the same key that `mandar_elite` asks about before it sends one early.
    s_.mex->mexer(quem,
                  [&](const Valor& ch) { RegrasMissoes::ajudou(ch, RegrasMissoes::venceu_elite(elite)); },
                  {.motivo = "missao"});
}

void NascerMonstros::morreu_elite(const MobDoServidor& m, double agora) {
    // Cuts off the six letters of "quest:" to get the quest's id, then frees its place and starts
    // the wait from this moment. Other elites pass through untouched.
    if (m.casa.starts_with("quest:")) missoes_[m.casa.substr(6)] = {"", agora};
}

void NascerMonstros::elites_de_missao(double agora) {
    if (agora - elites_em_ < ELITES_MS) return;
    elites_em_ = agora;
    // Who still needs that quest's elite.
    std::map<std::string, std::vector<Conexao::Ref>, std::less<>> procuram;
    const Valor todas = dados().obter("quests")["quests"];
    // Quests that nobody follows get an empty list too, so that the last loop reaches them and can
    // remove their elite.
    for (const Valor& q : todas.elementos())
        if (q["eliteQuest"].eh_dic()) procuram[q["id"].texto()];
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const Valor& missoes = cx->ch["missoesSrv"];
        // Counts players who accepted the quest and whose progress on its first goal, "0:0", is
        // still below 1.
        for (const auto& [id, aceita] : missoes["aceitas"].itens())
            if (const auto quem = procuram.find(id);
                quem != procuram.end() && JS::v(aceita) && missoes["prog"][id]["0:0"].real() < 1)
                quem->second.push_back(cx);
    }
    for (const auto& [id, quem] : procuram) {
        // A quest seen for the first time gets a place whose fall time is 0, so its wait is as
        // long as `agora` itself.
        DeMissao& vaga = missoes_[id];
        // One living elite per quest at most. If nobody seeks it any more it is taken away,
        // without touching the fall time, as it was not beaten.
        if (const MobRef viva = m_.mob(vaga.id); viva && !viva->morto) {
            if (quem.empty()) m_.apagar(viva), vaga.id.clear();
            continue;
        }
        if (!quem.empty()) mandar_elite(id, vaga, quem, agora - vaga.caiu);
    }
}

// Before `respawnMin` nobody gets it; from then until five minutes only a player who waits there
// does; after that it comes for anyone who seeks it. With `respawnMin` at 1 the middle stretch
// runs from 60000 to 300000 ms; with the default of 5 there is none.
void NascerMonstros::mandar_elite(const std::string& id, DeMissao& vaga,
                                  const std::vector<Conexao::Ref>& quem, double ha_ms) {
    const Valor P = RegrasMissoes::missao(id)["eliteQuest"];
    const Valor t = modelo(Lugares::regiao(P["regiao"].vista()), P["elite"].vista());
    const double cedo_ms = P["respawnMin"].real(5) * MINUTO_MS;
    if (t.nulo() || ha_ms < cedo_ms) return;
    const auto onde = lugar_de_missao(P);
    if (!onde) return;
    // Sooner only for somebody who waits there, and whom the quest still helps.
    if (ha_ms < ELITE_DE_MISSAO_MS) {
        const auto espera = std::ranges::find_if(quem, [&](const Conexao::Ref& cx) {
            return MundoServidor::perto_de(cx, Posicao::MUNDO, onde->x, onde->y, ESPERA_TILES * TILE) &&
                   RegrasMissoes::ajuda(cx->ch, id, RegrasMissoes::venceu_elite(t["name"]));
        });
        if (espera == quem.end()) return;
        // Only the first one found is charged with the help, even if several wait.
        ajudou((*espera)->pers_id(), t["name"]);
    }
    const MobRef nova =
        m_.criar(dic({{"r", P["regiao"]}, {"n", t["name"]}, {"el", 1}}), *onde, [&](MobDoServidor& m) {
            // No chunk has a home of this form, so forgetting land does not erase it, and
            // `morreu_elite` knows it by the prefix.
            m.casa = "quest:" + id;
            m.chamado = m.sem_drop = true;
        });
    if (!nova) return;
    vaga.id = nova->id;
    s_.banco.registrar("mob:elite-quest", {}, {}, nova->nome + " em " + tile(*onde) + " (" + id + ")");
}

// Aims above the middle of the area's top edge: for x 100, w 10, y 50 and the default 3, tile
// 105,47. From there it searches open ground up to ring 8. Empty if the area is unknown or nothing
// is open, and then the next round tries again.
std::optional<Vec2> NascerMonstros::lugar_de_missao(const Valor& P) const {
    for (const Valor& a : dados().obter("farm_areas")["areas"].elementos())
        if (a["id"] == P["area"]) {
            const double x = JS::round(a["x"].real() + a["w"].real() / 2),
                         y = a["y"].real() - P["acimaTiles"].real(3);
            return m_.aberto_perto({x * TILE + TILE / 2, y * TILE + TILE / 2}, 0, 8);
        }
    return {};
}
