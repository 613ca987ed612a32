/*
 * Keeps a square of map chunks around `centro` built and lets distant ones go. Each frame queues
 * missing chunks by nearness, builds a few within a time budget, creates some waiting people,
 * fades crowns that hide the hero and reads pictures ahead if time is left. A built chunk
 * remembers its props and people, which hang elsewhere in the tree, so that they can be freed with
 * it. Cutting or regrowing a thing changes the chunk's open cells, from which its walls are made
 * again, and redraws the shadows around. Set `centro` before updating, as the window, the queue
 * and the fading are measured from it.
 */
#include "cliente/mundo/mundo.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "cliente/atores/ator.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/palco/corpo.h"
#include "motor/palco/palco.h"
#include "motor/palco/sprite.h"
#include "motor/tempo/relogio.h"

namespace {

constexpr int ADIANTE = 3;       // chunks beyond the window whose files are read already
constexpr double ALCANCE = 160;  // how far a thing's shadow reaches, at most
constexpr const char* TOCO = "assets/farm/v3/ARV_TOCO_v01.png";
constexpr double LARGURA_COM_TOCO_INTEIRO = 110;
// The hero's body over his feet, and how far away stands what may hide it.
constexpr Ret CORPO{-10, -46, 20, 40};
constexpr double TAPA_DE_LONGE = 320;
// Crowns keep a fifth of their opacity. SUMIR_S is the time for a change of 1, so the way from 1
// down to 0.2 takes 0.2 s.
constexpr double QUASE_NADA = 0.2, SUMIR_S = 0.25;

Visual& fazer(No& pai, std::string nome, int ordem, bool ordenar) {
    auto& v = pai.criar<Visual>();
    v.nome = std::move(nome);
    v.ordem = ordem;
    v.ordenar_filhos = ordenar;
    return v;
}

// The line by which a thing is sorted: `dabs` wins outright, otherwise `depth`, or the foot if
// there is none, is shifted by `dz`. por_prop puts a negative line into the flat layer.
double linha_de(const Valor& e, double y) {
    if (!e["dabs"].nulo()) return e["dabs"].real();
    return e["depth"].real(y) + e["dz"].real();
}

// Where farms may stand on land that was wild, no trees stand in their beds.
bool na_clareira(Mundo& mundo, const Valor& e) {
    // Clearings are compared in tiles. This test comes before the catalogue is asked, since it
    // settles the matter for things outside them.
    const Vec2 tile = ponto_de(e) / TILE;
    if (std::ranges::none_of(RegrasObras::clareiras(), [&](const Ret& r) { return r.contem(tile); }))
        return false;
    const auto a = mundo.aparencia(e["id"].vista());
    return a && (JS::v(e["oid"]) || a->categoria == "arvore" || a->categoria == "arbusto" ||
                 a->categoria == "pedra");
}

}  // namespace

// What one built chunk holds. montados_ shares ownership, while waiting people point to it weakly.
// Where the map holds nothing, `pedaco`, `muro` and `sombras` stay null, so test them before use.
struct Mundo::Montado {
    Mapa::PedacoRef pedaco;  // null where the map holds nothing
    Visual* no = nullptr;
    Muro* muro = nullptr;
    Mosaico* sombras = nullptr;
    std::set<int> furos;  // cells where one may walk because what stood there is cut
    std::vector<Ref<Prop>> props;
    std::vector<NpcRef> npcs;

    std::set<int> abertas(int lado, std::vector<int> fila) const;
    std::vector<Ret> paredes(int lado, std::vector<int> sob_o_heroi) const;
};

// Whoever cuts his way into a wood also walks in the gaps between its trees, which are closed otherwise: a
// leap must not end there.
std::set<int> Mundo::Montado::abertas(int lado, std::vector<int> fila) const {
    // A flood fill: the hero's cells and the holes are the seeds, and it spreads to the four sides
    // through ISOLADO cells of this chunk. Cells are numbered by row: with `lado` 16, cell 35 is
    // column 3, row 2.
    fila.insert(fila.end(), furos.begin(), furos.end());
    std::set<int> todas(fila.begin(), fila.end());
    while (!fila.empty()) {
        const int n = fila.back(), x = n % lado, y = n / lado;
        fila.pop_back();
        for (const auto& [i, j] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}}) {
            const int la = j * lado + i;
            if (i < 0 || j < 0 || i >= lado || j >= lado) continue;
            // Inserting into `todas` also marks the cell as visited, which ends the loop.
            if (pedaco->COL[static_cast<size_t>(la)] == Mapa::Pedaco::ISOLADO && todas.insert(la).second)
                fila.push_back(la);
        }
    }
    return todas;
}

// One rectangle for each run of blocked cells in a row.
std::vector<Ret> Mundo::Montado::paredes(int lado, std::vector<int> sob_o_heroi) const {
    std::vector<Ret> r;
    // Without a full grid there are no walls; abertas and fechada index COL relying on this check.
    if (pedaco->COL.size() < static_cast<size_t>(lado) * lado) return r;
    const std::set<int> livres = abertas(lado, std::move(sob_o_heroi));
    const auto fechada = [&](int n) {
        return pedaco->COL[static_cast<size_t>(n)] != 0 && !livres.contains(n);
    };
    for (int y = 0; y < lado; ++y)
        for (int x = 0; x < lado;) {
            // Closed cells 2 to 4 give one rectangle from 2 * TILE, 3 * TILE wide, relative to the
            // chunk's corner. When no run starts at x, the else branch must step on, or the loop
            // would stand still.
            const int de = x;
            while (x < lado && fechada(y * lado + x)) ++x;
            if (x > de)
                r.emplace_back(de * TILE, y * TILE, (x - de) * TILE, TILE);
            else
                ++x;
        }
    return r;
}

// Members are initialised in the order of their declaration, and solo_ receives mapa, so mapa must
// stay declared before it.
Mundo::Mundo(std::string pasta)
    : mapa(Mapa::Uso::DESENHO, std::move(pasta)),
      objetos(fazer(*this, "Objetos", 0, true)),
      nomes(fazer(*this, "Nomes", 50, false)),
      rente_(fazer(*this, "Rente", Solo::PONTE, false)),
      solo_(mapa) {
    nome = "Mundo";
}

Mundo::~Mundo() = default;

void Mundo::ao_quadro(double dt) {
    const int64_t comeco = monotonico_us();
    const auto gastou = [&] { return static_cast<double>(monotonico_us() - comeco) / 1000; };
    mapa.recolher();
    atualizar();
    for (int i = 0; i < por_quadro && !fila_.empty(); ++i) {
        const Chave k = fila_.front();
        fila_.erase(fila_.begin());
        montar(k, false);
        // Checked after building, so at least one waiting chunk is made per frame however slow it
        // is.
        if (gastou() > orcamento_ms) break;
    }
    criar_npcs(npcs_por_quadro);
    mostrar_heroi(dt);
    // The clock runs from the start of the frame: with a budget of 4 ms, reading ahead goes on
    // until 1 ms has passed in all, so a frame that built something heavy skips it.
    while (!(imagens_.empty() && figuras_.empty()) && gastou() < orcamento_ms / 4) {
        if (!imagens_.empty())
            aparencia(imagens_.extract(imagens_.begin()).value());
        else
            Ator::frames_de(figuras_.extract(figuras_.begin()).value());
    }
}

// In a thick wood crowns and bushes before the hero let him be seen, and the ground around him. So it is with
// whom he fights.
void Mundo::mostrar_heroi(double dt) {
    const auto na_frente = [](const Prop& p, Vec2 dele) {
        // Before him means a sorting line below his feet and a picture that crosses his body.
        return p.pe.y + p.adianta > dele.y && p.cheio().cruza(CORPO.movido(dele));
    };
    const auto tapa = [&](const Prop& p) { return na_frente(p, centro) || (alvo && na_frente(p, *alvo)); };
    const double passo = dt / SUMIR_S;
    bool tapado = false;
    for (Prop* p : props_perto(centro, TAPA_DE_LONGE)) {
        if (!p->visivel || !tapa(*p)) continue;
        // Everything that covers the hero counts for heroi_encoberto, houses too, but just trees
        // and bushes turn transparent. What covers `alvo` alone does not count.
        tapado = tapado || na_frente(*p, centro);
        const bool folhas = p->arvore() || p->aparencia().categoria == "arbusto";
        // Full opacity means that it is not in the list yet, which keeps duplicates out; a second
        // entry would fade it twice as fast.
        if (folhas && p->opacidade == 1) transparentes_.emplace_back(p);
    }
    heroi_encoberto = std::clamp(heroi_encoberto + (tapado ? passo : -passo), 0.0, 1.0);
    std::erase_if(transparentes_, [&](const Ref<Prop>& p) {
        if (!p) return true;
        p->opacidade = std::clamp(p->opacidade + (tapa(*p) ? -passo : passo), QUASE_NADA, 1.0);
        // The clamp yields exactly 1, so this comparison is reliable.
        return p->opacidade == 1;
    });
}

void Mundo::procurar_imagens() {
    const Chave meio = chave_de(centro);
    const int longe = raio + 2;
    // Forgetting what lies far off lets those chunks be searched again when the player returns.
    std::erase_if(procurados_, [&](const Chave& k) {
        return std::max(std::abs(k.first - meio.first), std::abs(k.second - meio.second)) > longe;
    });
    for (int y = meio.second - longe; y <= meio.second + longe; ++y)
        for (int x = meio.first - longe; x <= meio.first + longe; ++x) {
            // A chunk that has not been read yet is not marked, so a later frame tries it again.
            if (procurados_.contains({x, y}) || !mapa.lido(x, y)) continue;
            procurados_.emplace(x, y);
            const auto p = mapa.pedaco(x, y);
            if (!p || montados_.contains({x, y})) continue;
            for (const Valor& e : p->props.elementos())
                if (!aparencias_.contains(e["id"].vista())) imagens_.insert(JS::texto(e["id"]));
            // People with a `door` get no figure read ahead.
            for (const Valor& n : p->npcs.elementos())
                if (!JS::v(n["door"])) figuras_.insert(JS::texto(n["cid"]));
        }
}

Mundo::Chave Mundo::chave_de(Vec2 p) const {
    const Vec2 c = (p / (TILE * mapa.CH)).piso();
    return {static_cast<int>(c.x), static_cast<int>(c.y)};
}

Mundo::Montado* Mundo::montado_em(Vec2 ponto) const {
    const auto m = montados_.find(chave_de(ponto));
    return m == montados_.end() ? nullptr : m->second.get();
}

void Mundo::atualizar(bool tudo) {
    const Chave meio = chave_de(centro);
    const auto longe = [&](const Chave& k) {
        return std::max(std::abs(k.first - meio.first), std::abs(k.second - meio.second));
    };
    // Chunks that left the window while waiting are not built at all.
    std::erase_if(fila_, [&](const Chave& k) { return longe(k) > raio; });
    for (int y = std::max(0, meio.second - raio); y <= std::min(mapa.linhas() - 1, meio.second + raio); ++y)
        for (int x = std::max(0, meio.first - raio); x <= std::min(mapa.colunas() - 1, meio.first + raio);
             ++x)
            if (!montados_.contains({x, y}) && std::ranges::find(fila_, Chave{x, y}) == fila_.end())
                fila_.emplace_back(x, y);
    // One more ring stays, so that walking to and fro over a border makes nothing anew. What lies beyond
    // goes, one chunk a frame: a thick wood takes its time.
    for (auto it = montados_.begin(); it != montados_.end();) {
        if (longe(it->first) <= raio + 1) {
            ++it;
            continue;
        }
        desmontar(*it->second);
        it = montados_.erase(it);
        if (!tudo) break;
    }
    // Nearest first, since ao_quadro takes from the front: an offset of (1, 0) counts 1, one of
    // (2, 2) about 2.8.
    std::ranges::sort(
        fila_, {}, [&](const Chave& k) { return std::hypot(k.first - meio.first, k.second - meio.second); });

    const auto bloco = [&](int pedaco) {
        // Chunk numbers left of or above the map are negative, and integer division would round
        // them towards zero: with 8 chunks to a block, -1 must give block -1, not 0.
        return static_cast<int>(std::floor(static_cast<double>(pedaco) / mapa.bloco));
    };
    for (int by = bloco(meio.second - raio - ADIANTE); by <= bloco(meio.second + raio + ADIANTE); ++by)
        for (int bx = bloco(meio.first - raio - ADIANTE); bx <= bloco(meio.first + raio + ADIANTE); ++bx)
            mapa.pre_carregar(bx, by);

    if (!tudo) return procurar_imagens();
    // The exchange empties the queue first, so that nothing built here is built again next frame.
    for (const Chave& k : std::exchange(fila_, {})) montar(k, true);
    // Needed when no chunk was waiting but people from earlier frames still are.
    criar_npcs(fila_npcs_.size());
}

void Mundo::montar(const Chave& k, bool npcs_agora) {
    auto m = std::make_shared<Montado>();
    // Entered before it is filled: sombrear looks this very chunk up in montados_ and would
    // otherwise take its things from the map data.
    montados_[k] = m;
    m->no = &criar<Visual>();
    m->no->nome = "P_" + std::to_string(k.first) + "_" + std::to_string(k.second);
    m->pedaco = mapa.pedaco(k.first, k.second);
    // An empty chunk stays in montados_, or atualizar would queue it again in every frame.
    if (!m->pedaco) return;

    // Ground, walls and shadows are children of this node and count from the chunk's corner; props
    // use world positions.
    m->no->posicao = Vec2(m->pedaco->x0, m->pedaco->y0) * TILE;
    solo_.montar(*m->pedaco, *m->no);
    criar_props(*m);
    // After criar_props, which records the holes that the walls must leave open.
    murar(*m);
    m->sombras = &m->no->criar<Mosaico>();
    m->sombras->ordem = Solo::SOMBRA;
    sombrear(*m);
    for (const Valor& n : m->pedaco->npcs.elementos()) fila_npcs_.emplace_back(m, n);
    if (npcs_agora) criar_npcs(fila_npcs_.size());
}

void Mundo::criar_props(Montado& m) {
    for (const Valor& e : m.pedaco->props.elementos()) {
        const Vec2 pe = ponto_de(e);
        const Valor& s = e["s"];
        Prop* p = por_prop(JS::texto(e["id"]), pe, s.nulo() ? std::nullopt : std::optional(s.real()),
                           linha_de(e, pe.y));
        if (!p) continue;
        if (na_clareira(*this, e)) {
            // The prop is made just to learn which cells its foot blocks, and is freed at once.
            abrir_pegada(m, *p, true);
            p->liberar();
            continue;
        }
        p->oid = JS::texto(e["oid"]);
        m.props.emplace_back(p);
        // Without an `oid`, or while nobody has set `cortado`, a thing counts as standing. Cut
        // ones remain in m.props, hidden, so that they can be shown again.
        if (p->oid.empty() || !cortado || !cortado(p->oid)) continue;
        p->visivel = false;
        por_toco(*p);
        abrir_pegada(m, *p, true);
    }
}

void Mundo::criar_npcs(size_t quantos) {
    for (; quantos > 0 && !fila_npcs_.empty(); --quantos) {
        const auto [elo, dados] = std::move(fila_npcs_.front());
        fila_npcs_.pop_front();
        const auto m = elo.lock();
        // An entry whose chunk has gone uses up one of `quantos` as well.
        if (!m) continue;
        if (NpcRef n = NpcsMapa::criar(*this, dados)) {
            // Listed twice, for the whole world and for the chunk; desmontar takes it out of the
            // first by way of the second.
            npcs.push_back(n);
            m->npcs.push_back(std::move(n));
        }
    }
}

void Mundo::desmontar(Montado& m) {
    // Props hang under the shared layers and not under the chunk's node, so freeing the node would
    // leave them standing.
    for (const auto& p : m.props)
        if (p) p->liberar();
    for (const NpcRef& n : m.npcs) {
        std::erase(npcs, n);
        n->liberar();
    }
    m.no->liberar();
}

std::shared_ptr<const Aparencia> Mundo::aparencia(std::string_view id) {
    // New tables empty the cache. Props made earlier keep their old look alive through the shared
    // pointer.
    if (versao_ != dados().versao()) aparencias_.clear(), versao_ = dados().versao();
    if (const auto a = aparencias_.find(id); a != aparencias_.end()) return a->second;
    const std::string nome_dela(id);
    // A null answer is kept too, so a kind without a picture is read once for each version of the
    // tables.
    return aparencias_[nome_dela] = Aparencia::ler(nome_dela, dados().obter("assets_catalog")["props"]);
}

Prop* Mundo::por_prop(const std::string& id, Vec2 pe, std::optional<double> escala_dele,
                      std::optional<double> depth) {
    auto a = aparencia(id);
    if (!a) return nullptr;
    const double e = escala_dele.value_or(a->escala);
    const double linha = depth.value_or(pe.y);
    return &(linha < 0 ? rente_ : objetos).criar<Prop>(*this, std::move(a), id, pe, linha, e);
}

std::optional<Vec2> Mundo::terra_perto(Vec2 ponto, double tiles) {
    std::optional<Vec2> melhor;
    const auto olhar = [&](Vec2 p) {
        if (mapa.bloqueado(p.x, p.y) || mapa.agua(p.x, p.y)) return;
        if (!melhor || ponto.distancia(p) < ponto.distancia(*melhor)) melhor = p;
    };
    olhar(ponto);
    if (melhor) return melhor;
    // If the point itself is no good, tile centres in a circle are tried and the one nearest to
    // `ponto` wins. With `tiles` 1.5 the offsets (1, 1) count, at 1.41, and (2, 0) does not.
    const Vec2 meio((std::floor(ponto.x / TILE) + 0.5) * TILE, (std::floor(ponto.y / TILE) + 0.5) * TILE);
    const int n = static_cast<int>(std::ceil(tiles));
    for (int j = -n; j <= n; ++j)
        for (int i = -n; i <= n; ++i)
            if (std::hypot(i, j) <= tiles) olhar(meio + Vec2(i, j) * TILE);
    return melhor;
}

std::vector<Prop*> Mundo::props_perto(Vec2 ponto, double distancia) const {
    std::vector<Prop*> r;
    // Goes through the chunks that the square around the point touches, then measures each foot.
    // What others put there with por_prop is in no chunk's list and is not found.
    const Chave de = chave_de(ponto - Vec2(distancia, distancia)),
                ate = chave_de(ponto + Vec2(distancia, distancia));
    for (int y = de.second; y <= ate.second; ++y)
        for (int x = de.first; x <= ate.first; ++x) {
            const auto m = montados_.find({x, y});
            if (m == montados_.end()) continue;
            for (const auto& p : m->second->props)
                if (p && p->pe.distancia(ponto) <= distancia) r.push_back(p.get());
        }
    return r;
}

void Mundo::prop_visivel(Prop& prop, bool visivel_agora) {
    prop.visivel = visivel_agora;
    // Freed in both cases, so hiding a thing twice leaves one stump.
    if (prop.toco) prop.toco->liberar();
    if (!visivel_agora) por_toco(prop);
    // Its shadow may reach into the chunks around.
    std::set<Montado*> ao_redor;
    // The four points may fall into one chunk or into several; the set has each redrawn once. This
    // must follow the change of `visivel`, which sombrear reads.
    for (const Vec2 d : {Vec2(-1, -1), Vec2(1, -1), Vec2(-1, 1), Vec2(1, 1)})
        if (Montado* m = montado_em(prop.pe + d * ALCANCE); m && m->pedaco) ao_redor.insert(m);
    for (Montado* m : ao_redor) sombrear(*m);
    Montado* m = montado_em(prop.pe);
    // Walls are made anew just when a cell really changed.
    if (m && m->muro && abrir_pegada(*m, prop, !visivel_agora)) murar(*m);
}

void Mundo::por_toco(Prop& prop) {
    const Aparencia& a = prop.aparencia();
    if (a.categoria != "arvore") return;
    const Textura& t = textura(TOCO);
    if (!t) return;
    const double largura = a.imagem.largura() * std::abs(prop.escala.x);
    auto& toco = objetos.criar<Sprite>(t);
    // A tree drawn 66 wide gets a stump at 0.6 of its size; below 55 it stays at a half, from 110
    // on it is whole.
    const double e = std::clamp(largura / LARGURA_COM_TOCO_INTEIRO, 0.5, 1.0);
    toco.escala = {e, e};
    toco.ancora = {0.5, 1};
    toco.posicao = prop.pe;
    // Half a unit behind the tree's own line, so the two never tie in the sorting.
    toco.adianta = prop.adianta - 0.5;
    prop.toco = toco;
}

void Mundo::murar(Montado& m) {
    // Worked out before the exchange, because sob_o_heroi asks which cells the present walls
    // close.
    std::vector<Ret> paredes = m.paredes(mapa.CH, sob_o_heroi(m));
    if (m.muro)
        m.muro->trocar(std::move(paredes));
    else
        m.muro = &m.no->criar<Muro>(std::move(paredes));
}

// Trees grow back around whoever works among them, also while he is away. The gap in which he stands, or the one beside
// the tree that grew under his feet, stays open as long as he can cut his way out.
std::vector<int> Mundo::sob_o_heroi(const Montado& m) const {
    std::vector<int> vaos;
    const auto& chao = m.pedaco->COL;
    // His own cell and its four neighbours; those across the chunk's border are left to the chunk
    // they belong to.
    for (const Vec2 lado : {Vec2(), Vec2(-1, 0), Vec2(1, 0), Vec2(0, -1), Vec2(0, 1)}) {
        const Vec2 tile = (centro / TILE).piso() + lado;
        const int x = static_cast<int>(tile.x) - m.pedaco->x0, y = static_cast<int>(tile.y) - m.pedaco->y0;
        if (x < 0 || y < 0 || x >= mapa.CH || y >= mapa.CH) continue;
        const int n = y * mapa.CH + x;
        // One that is closed now he has leapt into.
        if (static_cast<size_t>(n) < chao.size() && chao[static_cast<size_t>(n)] == Mapa::Pedaco::ISOLADO &&
            !(m.muro && Muro::bloqueia(Ret::ao_redor((tile + Vec2(0.5, 0.5)) * TILE, {1, 1}))))
            vaos.push_back(n);
    }
    // Empty for a hero who cannot cut a tree nearby, so his gap closes with the rest.
    return !vaos.empty() && abre_caminho(centro) ? vaos : std::vector<int>();
}

bool Mundo::abre_caminho(Vec2 ponto) const {
    const auto arvores = props_perto(ponto, 2 * TILE);
    // An unset std::function throws when called, hence the test before it.
    return pode_cortar &&
           std::ranges::any_of(arvores, [this](Prop* p) { return p->arvore() && pode_cortar(*p); });
}

std::optional<Vec2> Mundo::beira_da_mata(Vec2 ponto) {
    const Vec2 meio = ((ponto / TILE).piso() + Vec2(0.5, 0.5)) * TILE;
    // Nothing to do if the tile is free, or if he can cut his way out.
    if (!mapa.bloqueado(meio.x, meio.y) || abre_caminho(ponto)) return {};
    // One slips through between two trees that touch at a corner.
    std::set<std::pair<int, int>> vistos{{0, 0}};
    std::deque<std::pair<int, int>> fila{{0, 0}};
    // A search in widening rings over eight neighbours, so the first open cell found takes the
    // fewest steps. It goes on just through isolated cells: water and other obstacles end it.
    for (; !fila.empty(); fila.pop_front())
        for (int j = -1; j <= 1; ++j)
            for (int i = -1; i <= 1; ++i) {
                const std::pair la(fila.front().first + i, fila.front().second + j);
                const Vec2 p = meio + Vec2(la.first, la.second) * TILE;
                if (!vistos.insert(la).second) continue;
                if (!mapa.bloqueado(p.x, p.y) && !mapa.agua(p.x, p.y)) return p;
                if (mapa.isolado(p.x, p.y)) fila.push_back(la);
            }
    return {};
}

// The cells that a thing blocks with its foot. True when that changed something.
bool Mundo::abrir_pegada(Montado& m, const Prop& prop, bool aberta) {
    const int largura = prop.aparencia().solido;
    if (!largura) return false;
    const int y = static_cast<int>(std::floor(prop.pe.y / TILE)) - m.pedaco->y0;
    // The foot is one row of `solido` cells centred on its column: width 3 at column 10 covers 9
    // to 11, width 2 covers 9 and 10.
    const int x = static_cast<int>(std::floor(prop.pe.x / TILE)) - m.pedaco->x0 - largura / 2;
    bool mudou = false;
    // Cut off at the chunk's sides, because column CH would be numbered like column 0 of the next
    // row.
    for (int i = std::max(0, x); i < std::min(mapa.CH, x + largura); ++i) {
        const int n = y * mapa.CH + i;
        mudou |= aberta ? m.furos.insert(n).second : m.furos.erase(n) > 0;
    }
    return mudou;
}

// Shadows reach over the borders of chunks, so those of the neighbours' things are drawn as well.
void Mundo::sombrear(Montado& m) {
    // Needs a chunk with map data and a `sombras` layer, so callers check `pedaco` first.
    const Mapa::Pedaco& p = *m.pedaco;
    const Ret alcance = Ret(Vec2(p.x0, p.y0) * TILE, Vec2(mapa.CH, mapa.CH) * TILE).crescido(ALCANCE);
    std::vector<Solo::Sombra> coisas;
    const auto juntar = [&](std::shared_ptr<const Aparencia> a, Vec2 pe, double escala_dela) {
        if (a && a->tem_sombra() && alcance.contem(pe)) coisas.push_back({std::move(a), pe, escala_dela});
    };
    for (int cy = p.cy - 1; cy <= p.cy + 1; ++cy)
        for (int cx = p.cx - 1; cx <= p.cx + 1; ++cx) {
            if (const auto v = montados_.find({cx, cy}); v != montados_.end()) {
                // A built neighbour answers with its live props, whose `visivel` already tells
                // what is cut.
                for (const auto& prop : v->second->props)
                    if (prop && prop->visivel) juntar(prop->aparencia_ref(), prop->pe, prop->escala.x);
                continue;
            }
            const auto vizinho = mapa.pedaco(cx, cy);
            if (!vizinho) continue;
            for (const Valor& e : vizinho->props.elementos()) {
                const Vec2 pe = ponto_de(e);
                // An unbuilt neighbour is judged from the map data by the tests of criar_props, so
                // that its shadows match the things that will stand there. Keep the two in step.
                if (!alcance.contem(pe) || (cortado && cortado(JS::texto(e["oid"]))) || na_clareira(*this, e))
                    continue;
                auto a = aparencia(e["id"].vista());
                // Its own scale before the catalogue's, as in por_prop; the 1 has no effect, since
                // juntar drops a thing without a look.
                const double escala_dela = e["s"].real(a ? a->escala : 1);
                juntar(std::move(a), pe, escala_dela);
            }
        }
    Solo::sombrear(p, mapa.CH, coisas, *m.sombras);
    m.sombras->preparar();
}
