/*
 * Turns farm records into nodes of the world: ground, fences, gates, buildings with their doors,
 * shadows and a name. `mostrar` compares the farms it is given with those already drawn, and
 * builds anew only where the record or the hero's permission has changed. `desenhar` fills one
 * `Desenhada` step by step; whatever a step creates goes into `nos` or `portas`, which is how
 * `apagar` finds it again. Between rebuilds `ao_quadro` swings the gates and shifts the names of
 * large farms.
 */
#include "cliente/jogo/fazendas/desenho.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/fazendas/cercas.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/texto.h"
#include "motor/palco/corpo.h"
#include "motor/palco/mosaico.h"
#include "motor/palco/palco.h"
#include "motor/palco/sprite.h"

namespace {

// One picture of fence for each value of `cercas::Qual`, which serves as the index into the sheet.
constexpr int PECAS_DE_CERCA = 12, QUADROS_DA_PORTEIRA = 4;
constexpr int RELVA = 28;  // tiles of the grassland's sheet that are grass, some with a flower
constexpr double PASSO_DA_PORTEIRA_S = 0.08;
constexpr double A_VISTA = 10 * TILE;                   // a smaller farm is seen whole
constexpr double SOBRE_O_ESPANTALHO = 58;               // pixels from its foot to the name
constexpr Cor SULCO = "#3a1f14", BARRANCO = "#8a5a34";  // where tilled soil ends: above, and below
constexpr Cor BEIRA = "#8c6747", BEIRA_CLARA = "#dcbb7f", CAPIM = "#43853f";  // … and trodden earth

Valor farm() { return dados().obter("farm"); }
Valor peca(const std::string& nome) { return farm()["pecas"][nome]; }
Vec2 canto(const Valor& f) { return ponto_de(f) * TILE; }
// Places in a layout are counted in tiles from the farm's corner.
Vec2 ponto(const Valor& f, const Valor& p) { return canto(f) + ponto_de(p) * TILE; }

// The same mix of pictures at the same place, always.
uint32_t sorte(int x, int y) {
    // Unsigned on purpose: the products overflow, and only there is wrapping round well defined.
    uint32_t h = static_cast<uint32_t>(x) * 374761393U + static_cast<uint32_t>(y) * 668265263U;
    h = (h ^ (h >> 13)) * 1274126177U;
    return h ^ (h >> 16);
}

// A sheet of the table `farm`: {image, fw, fh, quadros, fps}.
std::shared_ptr<const Quadros> folha(const Valor& d) {
    // Null without a picture, and the callers then draw nothing.
    const Textura& t = textura(d["image"].vista());
    if (!t) return nullptr;
    // Without a frame size the whole picture is one frame.
    const int largura = static_cast<int>(JS::ou(d["fw"], t.largura())),
              altura = static_cast<int>(JS::ou(d["fh"], t.altura()));
    auto q = std::make_shared<Quadros>();
    (*q)[""] = {cortar_folha(t, largura, altura, static_cast<int>(JS::ou(d["quadros"], 1.0))),
                JS::ou(d["fps"], 5.0)};
    return q;
}

// One row of fence, or all that run up and down: those are covered by whoever stands beside them.
class FileiraDeCerca : public Visual {
  public:
    FileiraDeCerca(const std::vector<Textura>& folha, std::vector<cercas::Peca> pecas) : folha_(folha) {
        for (const cercas::Peca& p : pecas) {
            const Ret r(p.x * TILE, p.y * TILE, TILE, TILE);
            // The first tile starts the box; joined to an empty one at the origin, it might
            // stretch all the way from there.
            tudo_ = tudo_.vazio() ? r : tudo_.uniao(r);
        }
        // The node stands at the corner of the box, so the pieces are kept relative to it.
        posicao = tudo_.canto();
        for (const cercas::Peca& p : pecas)
            pecas_.push_back({Vec2(p.x, p.y) * TILE - posicao, static_cast<size_t>(p.qual)});
    }
    void desenhar(Pintor& p) override {
        // A sheet that is too short, or did not load, leaves gaps instead of reading past its end.
        for (const auto& [onde, qual] : pecas_)
            if (qual < folha_.size()) p.imagem(folha_[qual], onde);
    }
    std::optional<Ret> moldura() const override { return Ret({}, tudo_.tamanho()); }

  private:
    std::vector<Textura> folha_;
    std::vector<std::pair<Vec2, size_t>> pecas_;
    Ret tudo_;
};

}  // namespace

// A gate that opens and closes picture by picture. It only shows this: whether to open is decided
// by `ao_quadro`, by the distance to `meio`, which is in pixels.
class PorteiraDaFazenda : public Sprite {
  public:
    explicit PorteiraDaFazenda(const cercas::Porteira& g) : meio(g.meio() * TILE) {
        const Valor d = peca(std::string("portao") + g.folha), ajuste = farm()["portaoAjuste"];
        // The `::` is needed, since within a sprite plain `textura` is the member that `mostrar`
        // sets.
        quadros_ = cortar_folha(::textura(d["image"].vista()), static_cast<int>(d["fw"].real(TILE)),
                                static_cast<int>(d["fh"].real(TILE)), QUADROS_DA_PORTEIRA);
        // Standing gates are nudged sideways, by default 15 pixels to the right on the left side
        // and 14 to the left on the right one.
        const double lado = g.folha[0] == 'E'   ? JS::ou(ajuste["esq"], 15.0)
                            : g.folha[0] == 'D' ? JS::ou(ajuste["dir"], -14.0)
                                                : 0;
        ancora = {0, 0};
        posicao = Vec2(g.x * TILE + lado, g.y * TILE);
        // `adianta` is how far below `posicao` the line lies by which things are sorted front to
        // back: the far end of a standing gate, and for a lying one the same 24 as a row of fence.
        adianta = g.em_pe() ? 2 * TILE : 24;
        mostrar();
    }
    const Vec2 meio;

    // From shut (0) to open (3) takes three steps, at least 0.08 s apart. A gate told to turn back
    // halfway goes on from the picture it shows.
    void mover(bool abrir, double dt) {
        const int quer = abrir ? QUADROS_DA_PORTEIRA - 1 : 0;
        // Counts on while the gate rests, so after a pause the first step comes at once.
        desde_ += dt;
        if (aberta_ == quer || desde_ < PASSO_DA_PORTEIRA_S) return;
        desde_ = 0;
        aberta_ += aberta_ < quer ? 1 : -1;
        mostrar();
    }

  private:
    void mostrar() {
        if (static_cast<size_t>(aberta_) < quadros_.size()) textura = quadros_[static_cast<size_t>(aberta_)];
    }
    std::vector<Textura> quadros_;
    int aberta_ = 0;
    double desde_ = 0;
};

void DesenhoDeFazendas::apagar(const Desenhada& d) const {
    for (const auto& no : d.nos)
        if (no) no->liberar();
    // Doors are also in the world's list of NPCs and must leave it, or it would keep doors that
    // have been released.
    for (const NpcRef& porta : d.portas) {
        porta->liberar();
        std::erase(jogo_.mundo->npcs, porta);
    }
}

void DesenhoDeFazendas::mostrar(const std::vector<Valor>& fazendas) {
    std::set<std::string> ficam;
    for (const Valor& f : fazendas) {
        const std::string id = f["id"].texto();
        ficam.insert(id);
        const bool pode = jogo_.fazendas->pode(f);
        const auto ja = desenhadas_.find(id);
        if (ja != desenhadas_.end()) {
            // The permission is compared as well because the colour of the name depends on it, and
            // it may change while the record does not.
            if (ja->second.fazenda.mesmo(f) && ja->second.pode == pode) continue;
            // The old nodes go first; overwriting the entry alone would lose the references by
            // which they are released.
            apagar(ja->second);
        }
        desenhadas_[id] = desenhar(f);
    }
    // What was not in the list is taken down. `erase` gives the next entry, so the loop steps
    // forward by itself only past those that stay.
    for (auto d = desenhadas_.begin(); d != desenhadas_.end();) {
        if (ficam.contains(d->first)) {
            ++d;
            continue;
        }
        apagar(d->second);
        d = desenhadas_.erase(d);
    }
}

DesenhoDeFazendas::Desenhada DesenhoDeFazendas::desenhar(const Valor& f) const {
    Desenhada d;
    d.fazenda = f;
    // Must be set before `nomear`, which picks the colour by it.
    d.pode = jogo_.fazendas->pode(f);
    const Ret onde = ret_de(f) * TILE;
    // `raio` is the full width, not half of it, so a circle of that size holds the corners too.
    d.meio = onde.meio(), d.raio = onde.w;
    chao(d), cercar(d), casas(d), nomear(d);
    return d;
}

// --- the ground ---

void DesenhoDeFazendas::chao(Desenhada& d) const {
    using Uso = RegrasCercado::Uso;
    const Valor &f = d.fazenda, folhas = dados().obter("assets_catalog")["tilesets"]["campo"];
    const int n = static_cast<int>(f["size"].real());
    // One use for each tile, row by row: tile (i, j) is at j * n + i.
    const std::vector<uint8_t> uso = RegrasCercado::mascara(f);
    const Textura &campo = textura(folhas["image"].vista()),
                  &arado = textura(farm()["soil"]["arado"].vista());
    const int colunas = std::max(1, static_cast<int>(folhas["columns"].real(1)));
    const auto telha = [&](int numero) {
        // Whole division gives the row: in a sheet of 8 columns number 10 is column 2 of row 1.
        return campo.regiao({numero % colunas * TILE, std::floor(numero / colunas) * TILE, TILE, TILE});
    };
    // The table counts pictures from one, `telha` from zero: the fallback 3 becomes number 2.
    const int terra = static_cast<int>(folhas["gid"]["TIL_CAM_TERRA_01_v01"].real(3)) - 1;
    const auto de = [&](int i, int j, uint8_t um, uint8_t outro) {
        // Beyond the farm nothing is soil or path, so both get their edges at its border too.
        if (i < 0 || j < 0 || i >= n || j >= n) return false;
        const uint8_t u = uso[static_cast<size_t>(j * n + i)];
        return u == um || u == outro;
    };
    const auto lavrado = [&](int i, int j) { return de(i, j, Uso::TERRA_ARADA, Uso::TERRA_ARADA); };
    const auto pisado = [&](int i, int j) { return de(i, j, Uso::TERRA_BATIDA, Uso::CAMINHO); };
    // Of the pictures of soil the first half are clods alone.
    const auto terras = std::max(1U, static_cast<uint32_t>(arado.largura() / TILE));
    const auto solo = [&](uint32_t s) {
        // About one tile in 13 may take any picture, the others one of the first half. With 8
        // pictures s = 100 gives 6 % 4 = 2, and s = 26, a multiple of 13, gives 1 % 8 = 1. The
        // `max` avoids dividing by zero when the sheet has a single picture.
        const uint32_t qual = s % 13 ? s / 16 % std::max(1U, terras / 2) : s / 16 % terras;
        return arado.regiao({qual * TILE, 0, TILE, TILE});
    };

    auto& m = jogo_.mundo->criar<Mosaico>();
    m.posicao = canto(f);
    m.ordem = Solo::PRACA;
    for (int j = 0; j < n; ++j)
        for (int i = 0; i < n; ++i) {
            const Ret r(i * TILE, j * TILE, TILE, TILE);
            const uint8_t u = uso[static_cast<size_t>(j * n + i)];
            // Each tile gets one ground picture; the edges below are laid over it, hence the
            // separate passes.
            if (u == Uso::TERRA_ARADA)
                m.por(solo(sorte(i, j)), r);
            else if (u == Uso::TERRA_BATIDA || u == Uso::CAMINHO)
                m.por(telha(terra), r);
            else
                m.por(telha(static_cast<int>(sorte(i, j) % RELVA)), r);
        }
    // Soil lies a little lower than what surrounds it.
    for (int j = 0; j < n; ++j)
        for (int i = 0; i < n; ++i) {
            if (!lavrado(i, j)) continue;
            // The strips lie inside the tilled tile and only where its neighbour is not tilled, so
            // a field has an outline and no grid.
            if (!lavrado(i, j - 1)) m.por(Ret(i * TILE, j * TILE, TILE, 4), SULCO);
            if (!lavrado(i, j + 1)) m.por(Ret(i * TILE, (j + 1) * TILE - 2, TILE, 2), BARRANCO);
            if (!lavrado(i - 1, j)) m.por(Ret(i * TILE, j * TILE, 2, TILE), SULCO);
            if (!lavrado(i + 1, j)) m.por(Ret((i + 1) * TILE - 2, j * TILE, 2, TILE), SULCO);
        }
    // Trodden earth ends like a path, with grass that hangs over it.
    for (int j = 0; j < n; ++j)
        for (int i = 0; i < n; ++i) {
            if (!pisado(i, j)) continue;
            const double x = i * TILE, y = j * TILE;
            // Dark above and at the left, light below and at the right.
            if (!pisado(i, j - 1)) m.por(Ret(x, y, TILE, 2), BEIRA);
            if (!pisado(i - 1, j)) m.por(Ret(x, y, 2, TILE), BEIRA);
            if (!pisado(i, j + 1)) m.por(Ret(x, y + TILE - 2, TILE, 2), BEIRA_CLARA);
            if (!pisado(i + 1, j)) m.por(Ret(x + TILE - 2, y, 2, TILE), BEIRA_CLARA);
            // Shifted by 60 columns, or the tufts would follow the same numbers that chose the
            // ground.
            const uint32_t s = sorte(i + 60, j);
            for (int k = 0; k < 3; ++k) {
                // Each tuft reads its own four bits, which makes 0 to 30 pixels in steps of two: s
                // = 0x2A5 puts them at 10, 20 and 4.
                const double onde = 2 * (s >> (4 * k) & 15);
                // Grass hangs over only where there is grass: not from tilled soil, and just at
                // the upper and left edges. Land outside the farm counts as grass.
                if (!pisado(i, j - 1) && !lavrado(i, j - 1))
                    m.por(Ret(x + onde, y, 2, 4 + 2 * (k % 2)), CAPIM);
                if (!pisado(i - 1, j) && !lavrado(i - 1, j)) m.por(Ret(x, y + onde, 4, 2), CAPIM);
            }
        }
    d.nos.emplace_back(m);
}

// --- what stands on it ---

void DesenhoDeFazendas::cercar(Desenhada& d) const {
    const Valor& f = d.fazenda;
    std::vector<cercas::Cerca> todas{cercas::de_fora(f)};
    for (const cercas::Cercado& c : cercas::cercados(f)) todas.push_back(cercas::em_volta(f, c));

    const std::vector<Textura> folha =
        cortar_folha(textura(peca("cerca")["image"].vista()), static_cast<int>(TILE), static_cast<int>(TILE),
                     PECAS_DE_CERCA);
    // One node for each row, because a node has a single line for sorting and the rows lie at
    // different depths.
    std::map<int, std::vector<cercas::Peca>> fileiras;
    std::vector<cercas::Peca> em_pe;
    // Buildings and water block the way in any case; fences do so only if the table's
    // `cercaColisao` says so.
    std::vector<Ret> muros = cercas::paredes(f);
    const bool segura = farm()["cercaColisao"].logico();
    for (const cercas::Cerca& c : todas) {
        for (const cercas::Peca& p : c.pecas) {
            // Corners and posts go with the rows, only plain left and right pieces with those that
            // run up and down.
            const bool sobe = p.qual == cercas::ESQUERDA || p.qual == cercas::DIREITA;
            (sobe ? em_pe : fileiras[p.y]).push_back(p);
            if (segura) muros.push_back({static_cast<double>(p.x), static_cast<double>(p.y), 1, 1});
        }
        // Gates add nothing to `muros`: the opening can be walked through whatever picture the
        // gate shows.
        for (const cercas::Porteira& g : c.porteiras) {
            auto& p = jogo_.mundo->objetos.criar<PorteiraDaFazenda>(g);
            d.nos.emplace_back(p), d.porteiras.emplace_back(p);
        }
    }
    const auto por = [&](std::vector<cercas::Peca> pecas, double linha) {
        if (pecas.empty()) return;
        auto& v = jogo_.mundo->objetos.criar<FileiraDeCerca>(folha, std::move(pecas));
        v.adianta = linha;
        d.nos.emplace_back(v);
    };
    por(std::move(em_pe), 0);
    for (auto& [y, pecas] : fileiras) por(std::move(pecas), 24);

    // Everything was gathered in tiles; this is the one place where it becomes pixels.
    for (Ret& r : muros) r = Ret(r.canto() * TILE, r.tamanho() * TILE);
    d.nos.emplace_back(jogo_.mundo->criar<Muro>(std::move(muros)));
}

void DesenhoDeFazendas::casas(Desenhada& d) const {
    const Valor &f = d.fazenda, p = cercas::planta(f);
    Mundo& mundo = *jogo_.mundo;
    std::vector<Solo::Sombra> sombras;
    // The sails of a mill turn before it; `pas` is their hub, from the upper left corner of its picture.
    const auto velas = [&](const Prop& moinho, const Valor& pas) {
        const auto q = pas.eh_dic() ? folha(peca("pas")) : nullptr;
        if (!q) return;
        auto& s = mundo.objetos.criar<SpriteAnimado>(q);
        const Ret figura = *moinho.moldura();
        // The picture's corner is measured from the foot. With a corner of (-40, -96), a hub at
        // (40, 30) and scale 1, the sails turn 66 pixels above the foot.
        s.posicao = moinho.pe + (figura.canto() + ponto_de(pas)) * moinho.escala;
        // Sorted one pixel below the mill's foot, hence before it: foot 500 and hub 434 give 67,
        // and 434 + 67 = 501.
        s.adianta = moinho.pe.y + 1 - s.posicao.y;
        s.tocar("");
        d.nos.emplace_back(s);
    };
    const auto prop = [&](const Valor& e) {
        Prop* x = mundo.por_prop(e["prop"].texto(), ponto(f, e));
        if (!x) return;
        d.nos.emplace_back(x);
        velas(*x, e["pas"]);
        // Shadows are only collected here; they are drawn together into one film at the end.
        if (x->aparencia().tem_sombra()) sombras.push_back({x->aparencia_ref(), x->pe, x->escala.x});
    };
    const auto animado = [&](const Valor& como, Vec2 pe, int quadro = 0) {
        const auto q = folha(como);
        if (!q) return;
        auto& s = mundo.objetos.criar<SpriteAnimado>(q);
        s.ancora = {0.5, 1}, s.posicao = pe;
        s.tocar("", quadro);
        d.nos.emplace_back(s);
    };
    for (const Valor& e : p["predios"].elementos()) {
        prop(e);
        const Valor& porta = e["porta"];
        if (!porta.eh_dic()) continue;
        const Vec2 onde = ponto(f, porta);
        // The farm's id is part of the door's, for the same room exists on every farm with this
        // layout.
        const Valor n = dic({{"id", "door_" + porta["room"].texto() + "_" + f["id"].texto()},
                             {"door", true},
                             {"room", porta["room"]},
                             {"label", porta["label"]},
                             {"bau", porta["bau"]},
                             {"x", onde.x},
                             {"y", onde.y}});
        if (porta["npc"].eh_dic()) n.por("inner", porta["npc"].clonar());
        // The door goes into both lists: the world's, and the one by which `apagar` takes it out
        // again.
        if (NpcRef ref = NpcsMapa::criar(mundo, n)) mundo.npcs.push_back(ref), d.portas.push_back(ref);
    }
    for (const Valor& e : p["enfeites"].elementos()) prop(e);
    for (const Valor& a : p["agua"].elementos()) animado(peca(a["tipo"].texto()), ponto(f, a));

    if (const auto pe = cercas::espantalho(f)) {
        const Valor& e = p["espantalho"];
        const Valor como = e.eh_dic() ? farm()["espantalhos"][e["tipo"].vista()] : peca("placa");
        // Kept between 1 and 4, so the remainder below never divides by zero.
        const int quadros = std::clamp(static_cast<int>(JS::ou(como["quadros"], 1.0)), 1, 4);
        // The place sets the first picture, so that neighbours need not move in step: x = 10 and y
        // = 7 with 4 pictures start at 17 % 4 = 1.
        animado(como, *pe * TILE, static_cast<int>(f["x"].real() + f["y"].real()) % quadros);
    }
    // Who has animals gives them a roof: a coop at the left of the pen, a shelter at its right.
    for (const cercas::Cercado& c : cercas::cercados(f)) {
        std::map<int, std::pair<int, int>> fileiras;  // from, to
        for (const Quina& t : c) {
            const auto [l, nova] = fileiras.try_emplace(t.j, t.i, t.i);
            // Only the ends of a row are kept; a gap in a pen of odd shape is not noticed.
            if (!nova) l->second = {std::min(l->second.first, t.i), std::max(l->second.second, t.i)};
        }
        auto segunda = fileiras.begin();
        // The second row from the top if the pen has one, else the first, so that the roofs stand
        // a little inside the upper fence.
        if (const auto s = fileiras.find(segunda->first + 1); s != fileiras.end()) segunda = s;
        const auto [de, ate] = segunda->second;
        const double y = (segunda->first + 1) * TILE;
        // Over columns 3 to 8 the coop stands at 4 and the shelter at 9 - 1.25 = 7.75. The coop
        // needs two columns; the shelter needs five, which keeps the two apart.
        if (ate - de >= 1) animado(peca("galinheiro"), canto(f) + Vec2((de + 1) * TILE, y));
        if (ate - de >= 4) animado(peca("abrigo"), canto(f) + Vec2((ate + 1 - 1.25) * TILE, y));
    }
    if (sombras.empty()) return;
    auto& film = mundo.criar<Mosaico>();
    Mapa::Pedaco aqui;
    // Two tiles more on each side, hence the size plus 4, leave room for shadows that fall beyond
    // the farm.
    aqui.x0 = static_cast<int>(f["x"].real()) - 2, aqui.y0 = static_cast<int>(f["y"].real()) - 2;
    Solo::sombrear(aqui, static_cast<int>(f["size"].real()) + 4, sombras, film);
    film.posicao = Vec2(aqui.x0, aqui.y0) * TILE, film.ordem = Solo::SOMBRA;
    d.nos.emplace_back(film);
}

void DesenhoDeFazendas::nomear(Desenhada& d) const {
    const Valor& f = d.fazenda;
    const bool minha = jogo_.fazendas->minha(f);
    const std::string nome = JS::ou(FazendasCliente::tipo(f)["name"], "Fazenda");
    auto& l = jogo_.mundo->nomes.criar<Letreiro>();
    // Own farms say "sua" or "seu" by the gender of the kind's name, others name their owner. The
    // colour tells three cases apart: his own, one where he is allowed, and the rest.
    l.linha(0,
            frase("%s — %s%s", nome,
                  !minha                  ? "de " + JS::ou(f["ownerNick"], "?")
                  : texto::feminino(nome) ? "sua"
                                          : "seu",
                  f["leilao"].nulo() ? "" : " · no leilão"),
            Fontes::letra_do_mundo(12, minha    ? "#b9f5cf"
                                       : d.pode ? "#bfe3ff"
                                                : "#fff4c9"));
    d.ao_norte = canto(f) + Vec2(f["size"].real() * TILE / 2, -TILE);
    const auto pe = cercas::espantalho(f);
    // Without scarecrow or sign both places are the same, and the name never moves.
    d.no_espantalho = pe ? *pe * TILE - Vec2(0, SOBRE_O_ESPANTALHO) : d.ao_norte;
    l.posicao = d.ao_norte;
    d.nos.emplace_back(l), d.nome = l;
}

// --- gates and names ---

void DesenhoDeFazendas::ao_quadro(double dt) {
    if (!jogo_.jogador) return;
    const Vec2 eu = jogo_.jogador->centro();
    const double abre = JS::ou(farm()["portaoAbreA"], 2.2) * TILE;
    for (const auto& [id, d] : desenhadas_) {
        // A farm 20 tiles wide is passed over from 24 tiles off its middle. Its outer gate is 10.5
        // tiles out, so no gate near him is missed.
        if (eu.distancia(d.meio) > d.raio + 4 * TILE) continue;
        // From one end of a large farm the other is out of sight: the name stands where he is.
        if (d.nome && d.raio > A_VISTA)
            d.nome->posicao =
                eu.distancia(d.no_espantalho) < eu.distancia(d.ao_norte) ? d.no_espantalho : d.ao_norte;
        // References to gates can be empty, so each is tested before it is moved.
        for (const auto& g : d.porteiras)
            if (g) g->mover(eu.distancia(g->meio) < abre, dt);
    }
}
