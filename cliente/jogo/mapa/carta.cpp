/*
 * Turns hands into a place to look at and keeps the pictures of the land coming in. Dragging and
 * zooming change vista_, which belongs to the state of the windows and so outlives the map, and
 * end in segurar(), which holds the view inside the world. mapa() works out afresh from vista_ how
 * tiles and pixels relate, and the layers place themselves through it. Frame by frame, paintings,
 * photos of the loaded world and small shapes for trees and houses are added. Picking a person
 * opens a card, whose button writes the tracked person into the settings, where the marks read it.
 */
#include "cliente/jogo/mapa/carta.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "motor/palco/mosaico.h"
#include "motor/palco/vista.h"

using namespace kit;

namespace {

constexpr double TOQUE_PX = 6;  // a hand that moves further drags
// The zoom of a newly opened map when the settings name none, and the least that em_mim() leaves.
constexpr double PERTO_DE_MIM = 8;
constexpr double FOTO_DESDE = 3;  // so near the world itself is seen
// Below this zoom pessoa_em() finds nobody. The dots of the people start at GENTE in
// carta_marcas.cpp, which must stay equal, or dots would show that cannot be picked.
constexpr double GENTE_DESDE = 6;
// A block with 4000 things is put up in three goes: 1500, 1500 and 1000.
constexpr size_t COISAS_POR_QUADRO = 1500;
// The zoom is multiplied by this for each step of the wheel: two steps give 1.44, and two back
// divide by the same.
constexpr double RODA = 1.2;

Valor cfg() { return dados().obter("game")["mapaMundo"]; }
Valor rastreio() { return dados().obter("game")["rastreioNpc"]; }

// What stands on the land.
struct Detalhe {
    bool ativo = true, na_foto = false;
    // The shapes show from zoom `desde` on, and only while no more than `pedacos` chunks are in
    // view.
    double desde = 6, pedacos = 600, arvore = 0.9;  // the radius of a crown, in tiles
    struct Cores {
        std::string arvore = "#1d4a1f", arvore_coleta = "#3f8f3a", casa = "#8a3b22", pedra = "#8a8f99",
                    minerio = "#c9a35c", erva = "#9cf27a";
        void campos(auto&& f) {
            f.ou("arvore", arvore), f.ou("arvoreColeta", arvore_coleta), f.ou("casa", casa);
            f.ou("pedra", pedra), f.ou("minerio", minerio), f.ou("erva", erva);
        }
    } cores;
    void campos(auto&& f) {
        f("ativo", ativo), f("pontosNaFoto", na_foto), f.ou("aPartirDoZoom", desde);
        f.ou("preencherMax", pedacos), f.ou("raioArvore", arvore), f("cores", cores);
    }
};
const Detalhe& detalhe() { return ajustes<Detalhe>("game", "mapaMundo", "detalhe"); }

}  // namespace

// The world round the hero as it is now, over the painted one. It is taken in squares, one a frame, and stays
// where it lies while the map is dragged.
class Carta::Foto : public Controle {
  public:
    explicit Foto(Carta& carta) : carta_(carta) { cobrir(); }

    // False when there was nothing to take.
    bool tirar() {
        // Hiding comes first, so that the photo also goes when the zoom falls or the world is
        // gone; the world is dereferenced only after the check below.
        mostrar(carta_.vista_.zoom >= FOTO_DESDE && carta_.jogo_.mundo);
        if (!mostrado() || tamanho().x < 2) return false;  // as long as nobody has said how large it is
        const Mundo& mundo = *carta_.jogo_.mundo;
        const NoMapa m = carta_.mapa();
        const double k = transforma_global().escala() * palco().escala();
        // The edge of a square in real pixels, so that it is as sharp as the screen: 32 tiles at 8
        // pixels a tile and k = 1.5 make 384.
        const int carregados = mundo.carregados(), pixels = static_cast<int>(std::ceil(lado() * m.ppt * k));
        const Vec2 de = (m.tile_em({}) / lado()).piso(), ate = (m.tile_em(tamanho()) / lado()).piso();
        for (int y = static_cast<int>(de.y); y <= ate.y; ++y)
            for (int x = static_cast<int>(de.x); x <= ate.x; ++x) {
                if (!ha_mundo(x, y)) {
                    // A square with no chunk left gives its view back. Only squares in view are
                    // looked at, so one outside keeps its picture until it is seen again.
                    if (const auto velho = quadrados_.extract({x, y})) velho.mapped().vista->liberar();
                    continue;
                }
                Quadrado& q = quadrados_[{x, y}];
                // Dragging changes neither number, so it costs only the squares that newly come
                // into view. A new entry has pixels 0, which no size rounded up from a positive
                // one equals; it therefore goes on and gets its view, which desenhar() uses
                // without asking.
                if (q.pixels == pixels && q.carregados == carregados) continue;
                q.pixels = pixels, q.carregados = carregados;
                if (!q.vista) q.vista = &criar<Vista>(Vec2(1, 1));
                q.vista->por_tamanho({pixels + 0.0, pixels + 0.0});
                // In pixels of the world: with squares of 32 tiles, square (2, 3) has its middle
                // at tile (80, 112), times TILE. The zoom below makes the square fill the picture
                // exactly.
                q.vista->centro = Vec2(x + 0.5, y + 0.5) * lado() * TILE;
                q.vista->zoom = pixels / (lado() * TILE);
                q.vista->pedir();
                return true;
            }
        return false;
    }
    void desenhar(Pintor& p) override {
        const NoMapa m = carta_.mapa();
        // Comes in by degrees: 0.35 at zoom 3, 0.68 at 3.5 and full from about 3.98.
        const Cor forca = BRANCO.com_alfa(std::min(1.0, (carta_.vista_.zoom - FOTO_DESDE) / 1.5 + 0.35));
        for (const auto& [lugar, q] : quadrados_)
            if (const Textura& t = q.vista->textura()) por_quadrado(p, m, lugar, t, forca);
        carta_.terra_.desenhar_fundo(p, m, forca);
    }

  private:
    struct Quadrado {
        Vista* vista = nullptr;
        int pixels = 0, carregados = 0;
    };
    static constexpr int PEDACOS = 2;  // chunks to a side

    static constexpr int DEGRAUS = 16;    // in which the outermost squares fade

    // Towards where no world is known the photo gives way to the painting, over half a square.
    void por_quadrado(Pintor& p, const NoMapa& m, std::pair<int, int> onde, const Textura& t, Cor forca) const {
        // 1 when all four squares that meet at this corner have a picture, else 0. For square (5,
        // 5), canto(0, 0) asks (5, 5), (4, 5), (5, 4) and (4, 4).
        const auto canto = [&](int x, int y) {
            for (int i = 0; i < 4; ++i) {
                const auto q = quadrados_.find({onde.first + x - i % 2, onde.second + y - i / 2});
                if (q == quadrados_.end() || !q->second.vista->textura()) return 0.0;
            }
            return 1.0;
        };
        const double a = canto(0, 0), b = canto(1, 0), c = canto(0, 1), d = canto(1, 1);
        // With pictures all round, the square is drawn in one go; at an edge it takes 16 × 16
        // pieces, each with its own strength.
        const int n = a + b + c + d == 4 ? 1 : DEGRAUS;
        const double passo = lado() / n;
        const Vec2 pedaco = t.tamanho() / n, canto_dele = Vec2(onde.first, onde.second) * lado();
        for (int y = 0; y < n; ++y)
            for (int x = 0; x < n; ++x) {
                // The four corners are blended at the middle of the piece, then doubled and
                // capped. With only the left ones known, column 7 (u = 0.47) gets 0.53 and is
                // full, column 12 (u = 0.78) gets 0.22 and is drawn at 0.44.
                const double u = (x + 0.5) / n, v = (y + 0.5) / n,
                             perto = (a * (1 - u) + b * u) * (1 - v) + (c * (1 - u) + d * u) * v;
                const Vec2 i(x, y);
                p.imagem(t.regiao({i.x * pedaco.x, i.y * pedaco.y, pedaco.x, pedaco.y}),
                         p.em_pixels(m(Ret(canto_dele + i * passo, {passo, passo}))),
                         {.cor = forca.com_alfa(forca.a * std::min(1.0, 2 * perto))});
            }
    }

    double lado() const { return PEDACOS * carta_.jogo_.mundo->mapa.CH; }
    bool ha_mundo(int x, int y) const {
        // One loaded chunk of the four is enough. Square (3, -1) asks chunks (6, -2), (7, -2), (6,
        // -1) and (7, -1).
        for (int i = 0; i < PEDACOS * PEDACOS; ++i)
            if (carta_.jogo_.mundo->montado(x * PEDACOS + i % PEDACOS, y * PEDACOS + i / PEDACOS))
                return true;
        return false;
    }

    Carta& carta_;
    std::map<std::pair<int, int>, Quadrado> quadrados_;
};

// A child of its own, so that the marks lie over the shapes and the photo, which are children too
// and made before it.
class Carta::Marcas : public Controle {
  public:
    explicit Marcas(const Carta& carta) : carta_(carta) { cobrir(); }
    void desenhar(Pintor& p) override {
        carta_.marcar(p);
        borda_em_degraus(p, area(), 2, METAL_ESCURO, 2);
    }

  private:
    const Carta& carta_;
};

// Foto is handed a map that is still being built, so its constructor may keep the reference but
// not read through it.
Carta::Carta(JanelasHud& janelas)
    : janelas_(janelas),
      jogo_(janelas.hud.jogo),
      vista_(janelas.estado<VistaDaCarta>()),
      terra_(janelas.estado<Terra>()),
      gente_(marcas::pessoas()),
      coisas_(&criar<Visual>()),
      foto_(&criar<Foto>(*this)) {
    nome = "carta";
    ponteiro = Ponteiro::Passa;
    dedo_livre = true;
    crescer(1, 1);
    // The photo is made after the shapes and covers them; this turns the two round. It must happen
    // before Marcas is made, which has to stay above both.
    if (detalhe().na_foto) coisas_->para_frente();
    criar<Marcas>(*this);
    procurar();

    const Ref<Janela> janela = janelas.aberta("map");
    // A focus left for the next map wins and is used up. Otherwise a window other than the last
    // one goes to the hero, and the same window, or one without a hero, keeps its place.
    if (vista_.foco) {
        vista_.zoom = vista_.foco->zoom;
        vista_.centro = vista_.foco->tile;
        vista_.foco.reset();
    } else if (const auto eu = heroi(); eu && !(vista_.de == janela)) {
        vista_.zoom = JS::ou(cfg()["zoomAoAbrir"], PERTO_DE_MIM);
        vista_.centro = *eu;
    }
    vista_.de = janela;
}

// --- where it looks ---

std::optional<Vec2> Carta::heroi() const {
    // A result also promises that the world is there, which onde_estou() relies on.
    if (!jogo_.jogador || !jogo_.mundo) return {};
    return jogo_.no_mundo() / TILE;
}

// The world covers it: the whole width at zoom 1, or the whole height on one that stands.
NoMapa Carta::mapa() const {
    // The larger scale wins, so no edge is left bare. For 1000 × 1000 tiles at zoom 1, a map of
    // 800 × 600 takes 0.8 pixels a tile from its width, one of 600 × 900 takes 0.9 from its
    // height. The 1e-6 keeps the scale above zero while the map has no size, since others divide
    // by it.
    const Vec2 t = tamanho(), mundo = terra_.tamanho();
    return {.centro = vista_.centro,
            .ppt = std::max({vista_.zoom * t.x / mundo.x, t.y / mundo.y, 1e-6}),
            .meio = t / 2};
}

void Carta::segurar() {
    const Vec2 mundo = terra_.tamanho(), meia = tamanho() / mapa().ppt / 2;
    // In a world of 1000 tiles a half view of 100 allows 100 to 900. With a half view of 700 both
    // bounds become 500, the middle; without min and max they would cross, which std::clamp does
    // not allow.
    const auto prender = [](double v, double meia, double tudo) {
        return std::clamp(v, std::min(meia, tudo / 2), std::max(tudo - meia, tudo / 2));
    };
    vista_.centro = {prender(vista_.centro.x, meia.x, mundo.x), prender(vista_.centro.y, meia.y, mundo.y)};
}

void Carta::zoom(double fator, std::optional<Vec2> ponto) {
    // The tile under the point is read before the zoom changes; moving the centre by the
    // difference afterwards puts it back under the point. Only segurar() may shift it again, at
    // the edge of the world.
    const Vec2 onde = ponto.value_or(tamanho() / 2), tile = mapa().tile_em(onde);
    vista_.zoom = std::clamp(vista_.zoom * fator, 1.0, JS::ou(cfg()["zoomMax"], 24.0));
    vista_.centro += tile - mapa().tile_em(onde);
    segurar();
}

void Carta::em_mim() {
    // Only comes nearer: zoom 3 becomes 8, zoom 12 stays.
    if (const auto eu = heroi()) vista_.zoom = std::max(vista_.zoom, PERTO_DE_MIM), vista_.centro = *eu;
    segurar();
}

// The result is kept because the marks read it in every frame. The :: is needed, as the bare name
// means this method.
void Carta::procurar() { achados_ = ::procurar(janelas_.estado<BuscaNoMapa>()); }

std::string Carta::onde_estou() const {
    std::string regiao;
    if (const auto eu = heroi()) {
        const Vec2 p = *eu * TILE;
        regiao = Lugares::nome_da_regiao(jogo_.mundo->mapa.regiao_em(p.x, p.y));
    }
    return frase("%s • zoom %s× • arraste para mover", regiao.empty() ? "—" : regiao, fmt1(vista_.zoom));
}

// --- hands ---

void Carta::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    using T = Evento::Tipo;
    if (e.tipo == T::Toque || e.tipo == T::Arrasto) return ao_dedo(e);
    if (e.tipo == T::Roda) zoom(std::pow(RODA, e.roda.y), e.local);
    if (e.tipo == T::Pinca) zoom(e.fator, e.local);
    if (e.clicou()) pegou_ = ultimo_ = e.local;
    if (e.tipo == T::Movimento && ultimo_) {
        // The centre goes against the hand, so the land sticks to it: at 8 pixels a tile, 16
        // pixels to the right take 2 tiles off the centre.
        vista_.centro += (*ultimo_ - e.local) / mapa().ppt;
        ultimo_ = e.local;
        segurar();
    } else if (e.tipo == T::Movimento && dedos_.empty()) {
        apontada_ = pessoa_em(e.local);
    }
    if (e.soltou()) {
        // Measured from the press to the release, whatever lay between. A click where nobody
        // stands picks "" and so closes the card.
        if (pegou_ && pegou_->distancia(e.local) <= TOQUE_PX) escolher(pessoa_em(e.local));
        pegou_.reset(), ultimo_.reset();
    }
    e.consumir();
}

// A single finger arrives as mouse too, and drags. Two of them turn nearer or further.
void Carta::ao_dedo(const Evento& e) {
    const auto entre = [this] { return dedos_.begin()->second.distancia(dedos_.rbegin()->second); };
    if (e.tipo == Evento::Tipo::Toque && !e.baixo) {
        dedos_.erase(e.dedo);
        return;
    }
    // Must be measured before the new position is stored. Fingers that go from 100 to 120 pixels
    // apart zoom by 1.2 about the point between them.
    const double antes = dedos_.size() == 2 ? entre() : 0;
    dedos_[e.dedo] = e.local;
    if (dedos_.size() < 2) return;
    // A second finger ends the drag and the pending click, so that lifting the hand after a pinch
    // picks nobody.
    pegou_.reset(), ultimo_.reset();
    if (e.tipo == Evento::Tipo::Arrasto && dedos_.size() == 2 && antes > 1 && entre() > 1)
        zoom(entre() / antes, (dedos_.begin()->second + dedos_.rbegin()->second) / 2);
}

// --- people ---

std::string Carta::pessoa_em(Vec2 ponto) const {
    const Valor como = rastreio();
    if (!como.eh_dic() || vista_.zoom < GENTE_DESDE) return "";
    const NoMapa m = mapa();
    // Shrinks to each nearer person found: with 14 to start, one at 10 and then one at 6, the
    // second is taken. At equal distance the later one in the list wins.
    double perto = JS::ou(como["raioToquePx"], 14.0);
    std::string quem;
    for (const marcas::Pessoa& p : gente_)
        if (const double d = m(p.tile).distancia(ponto); !p.totem && d <= perto) perto = d, quem = p.id;
    return quem;
}

void Carta::escolher(const std::string& pessoa) {
    escolhida_ = pessoa;
    cartao();
}

void Carta::cartao() {
    if (cartao_) std::exchange(cartao_, nullptr)->liberar();
    const auto quem = std::ranges::find(gente_, escolhida_, &marcas::Pessoa::id);
    if (escolhida_.empty() || quem == gente_.end()) return;
    cartao_ = &criar<Coluna>();
    cartao_->prender({0, 1}, {12, -12});
    auto& linha = cartao_->criar<Painel>(moldura_hud({12, 12, 14, 12})).criar<Linha>(12);
    if (const std::string rosto = terra_.rosto(quem->id); !rosto.empty()) linha.criar<Retrato>(rosto, 56);
    auto& c = linha.criar<Coluna>(1);
    rot(c, quem->nome, 15, TITULO, 800);
    const std::string onde = Lugares::nome_da_regiao(quem->regiao);
    rot(c, quem->papel == quem->nome || quem->papel.empty() ? onde : quem->papel + " • " + onde, 12, APAGADO);
    espaco(c, 4);
    const bool rastreada = config().s["npcRastreado"].vista() == quem->id;
    // The button may keep `quem`: it points into gente_, which is const and lives as long as the
    // map, not into the card that is rebuilt.
    botao(
        c, rastreada ? "Parar de rastrear" : "Rastrear", [this, quem] { rastrear(*quem); },
        rastreada ? Tom::Comum : Tom::Principal);
}

void Carta::rastrear(const marcas::Pessoa& quem) {
    // Asking for the person already tracked ends the tracking.
    if (config().s["npcRastreado"].vista() == quem.id) {
        config().mudar("npcRastreado", {});
        janelas_.hud.jogo.dizer("Rastreio encerrado.");
    } else {
        config().mudar("npcRastreado", quem.id);
        janelas_.hud.jogo.dizer(
            frase("Rastreando %s%s.", quem.nome,
                  Conselheiro::ligado()
                      ? ": siga a seta e o caminho"
                      : " (a seta está desligada: ele fica marcado só no minimapa e no mapa)"));
    }
    // The words and the tone of the button follow the setting that has just changed.
    cartao();
}

// --- what stands on the land ---

namespace {

// Trees are round from afar; a few rectangles make them so.
void por_coisa(Mosaico& m, const Terra::Coisa& c, const Detalhe& como) {
    double k = 1;
    const auto caixa = [&](double x, double y, double w, double h, Cor cor) {
        m.por(Ret(c.x + x * k, c.y + y * k, w * k, h * k), cor);
    };
    using enum Terra::Tipo;
    switch (c.tipo) {
        case Arvore:
        case ArvoreColeta: {
            const Cor copa = Cor::de(c.tipo == Arvore ? como.cores.arvore : como.cores.arvore_coleta);
            // The boxes are measured for a crown of 0.9, so a radius of 1.8 doubles them. `caixa`
            // sees k by reference, hence it is set before the first box.
            k = como.arvore / 0.9;
            caixa(-0.9, -1.1, 1.8, 1.1, copa);
            caixa(-0.6, -1.4, 1.2, 1.7, copa);
            caixa(-0.5, -1.2, 0.5, 0.4, BRANCO.com_alfa(0.14));
            break;
        }
        case Casa:
            caixa(-1.6, -3.1, 3.2, 3.2, "#2a160b");
            caixa(-1.5, -3, 3, 3, Cor::de(como.cores.casa));
            caixa(-1.5, -3, 3, 1.2, "#4a1d10");
            break;
        case Pedra:
            caixa(-0.7, -0.4, 1.4, 0.8, Cor::de(como.cores.pedra));
            caixa(-0.4, -0.7, 0.8, 1.4, Cor::de(como.cores.pedra));
            break;
        // Whatever is not ore is painted as a herb, so a new kind needs a case of its own.
        default: {
            const Cor cor = Cor::de(c.tipo == Minerio ? como.cores.minerio : como.cores.erva);
            caixa(-0.8, -0.55, 1.6, 1.1, "#2a160b"), caixa(-0.55, -0.8, 1.1, 1.6, "#2a160b");
            caixa(-0.65, -0.4, 1.3, 0.8, cor), caixa(-0.4, -0.65, 0.8, 1.3, cor);
        }
    }
}

}  // namespace

// They go with the map; `mais` puts up some more of them.
void Carta::coisas(bool mais) {
    if (!jogo_.mundo) return;
    const Detalhe& como = detalhe();
    const NoMapa m = mapa();
    // At 4 pixels a tile and chunks of 16 tiles, 800 × 600 pixels show 12.5 × 9.4, about 117
    // chunks.
    const Vec2 pedacos = tamanho() / (m.ppt * jogo_.mundo->mapa.CH);
    coisas_->visivel = como.ativo && vista_.zoom >= como.desde && pedacos.x * pedacos.y <= como.pedacos;
    if (!coisas_->visivel) return;
    // The shapes are laid down in tiles from the corner of the world, so moving and scaling their
    // parent is enough. This is needed in every frame, also when nothing may be added.
    coisas_->posicao = m(Vec2());
    coisas_->escala = {m.ppt, m.ppt};
    if (!mais) return;
    const double lado = terra_.lado_do_bloco();
    const Vec2 de = (m.tile_em({}) / lado).piso(), ate = (m.tile_em(tamanho()) / lado).piso();
    for (int y = static_cast<int>(de.y); y <= ate.y; ++y)
        for (int x = static_cast<int>(de.x); x <= ate.x; ++x) {
            const Terra::Bloco* b = terra_.bloco(janelas_, {x, y});
            // A reference, so the loop below writes down how far it came, and the next go carries
            // on there. A block seen for the first time starts at 0.
            size_t& postas = postas_[{x, y}];
            if (!b || postas == b->coisas.size()) continue;
            const size_t ate_esta = std::min(b->coisas.size(), postas + COISAS_POR_QUADRO);
            auto& mosaico = coisas_->criar<Mosaico>();
            mosaico.reservar((ate_esta - postas) * 3);
            for (; postas < ate_esta; ++postas) por_coisa(mosaico, b->coisas[postas], como);
            return;
        }
}

// The land comes in piece by piece, so that opening the map never holds a frame up.
void Carta::ao_quadro(double) {
    const bool pintou = terra_.trazer_pintura(janelas_, mapa(), area());
    // One kind of work a frame: the photo is tried only if no painting came, and shapes are added
    // only if neither had anything to do. coisas() itself is always called, to keep the shapes in
    // place.
    coisas(!pintou && !foto_->tirar());
}

void Carta::desenhar(Pintor& p) { terra_.desenhar(p, mapa()); }
