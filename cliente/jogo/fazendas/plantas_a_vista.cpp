/*
 * Shows the plants near the camera as one node for each row of tiles, with a further node for each
 * lot's soil. Every quarter of a second the lots in view are checked: one marked as old is rebuilt
 * whole, otherwise only the rows in which a plant has reached its next look. Rebuilding first
 * sorts the lot's cells into rows, then fills each row's node with pictures, drops and ripe icons,
 * which the nodes draw by themselves until the next change. Lots out of view give up their nodes.
 * The icons also answer presses, and labels count down the time to ripeness.
 */
#include "cliente/jogo/fazendas/plantas_a_vista.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/coleta/raios.h"
#include "cliente/jogo/fazendas/icone_pronto.h"
#include "cliente/jogo/fazendas/lavoura.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "motor/palco/palco.h"
#include "motor/palco/particulas.h"
#include "motor/palco/vista.h"

namespace {

constexpr double OLHAR_S = 0.25, MARGEM = 6 * TILE;
constexpr double ACIMA = 150;  // pixels: no plant is taller, with what floats over it
constexpr double GOTA_SOBE = 4, GOTA_S = 0.4, FPS = 6;
constexpr double FOCO_S = 6, RAIO_TILES = 12, FONTE_PX = 9;
constexpr int SOBRE_A_TERRA = Solo::RELEVO_CIMA;
constexpr Cor REGAR = "#8fd3ff", CONTORNO_DA_TERRA = "#4a2c18", TERRA_MOLHADA = Cor(0.12, 0.09, 0.13, 0.4);

Valor farm() { return dados().obter("farm"); }

// Rows above the picture's content that are empty.
double vazio_em_cima(const std::string& caminho) {
    static std::map<std::string, double> sabidos;
    // The entry is made with 0 before the picture is read, so one that is missing or wholly
    // transparent is not searched again. If the first visible pixel lies in row 12, the result is
    // 12.
    const auto [s, novo] = sabidos.try_emplace(caminho, 0);
    if (!novo) return s->second;
    const auto imagem = imagem_do_pacote(caminho);
    if (!imagem) return 0;
    for (int y = 0; y < imagem->altura(); ++y)
        for (int x = 0; x < imagem->largura(); ++x)
            if (imagem->em(x, y).a > 0) return s->second = y;
    return 0;
}

// What a plant looks like in a phase; of a sheet, all its frames.
struct Figura {
    std::vector<Textura> quadros;
    double por_segundo = FPS, altura = 0;
};
Figura figura_de(const Valor& cultura, int fase) {
    const Valor fases = cultura["stages"];
    if (fases.vazio()) return {};
    // The phase is held within the table: with three stages, phase 5 shows the last. A stage is
    // either a path or a dictionary with a sheet or image.
    const Valor f = fases[std::clamp<int>(fase, 0, static_cast<int>(fases.tamanho()) - 1)];
    const std::string caminho = f.eh_dic() ? JS::ou(f["sheet"], f["image"]).texto() : f.texto();
    const Textura& t = textura(caminho);
    if (!t) return {};
    const double vazio = vazio_em_cima(caminho);
    if (!f.eh_dic()) return {{t}, FPS, t.altura() - vazio};
    // Without a frame width the sheet is divided evenly: 96 pixels and 4 frames give 24 each.
    const double n = JS::ou(f["quadros"], 1.0), w = JS::ou(f["fw"], t.largura() / n),
                 h = JS::ou(f["fh"], t.altura());
    return {cortar_folha(t, static_cast<int>(w), static_cast<int>(h), static_cast<int>(n)),
            JS::ou(f["fps"], FPS), h - vazio};
}

// When it looks otherwise than now: in its next phase, as the clock on the wall has it.
double muda_em(const Lote::Planta& p, const RegrasLavoura::Crescimento& g, double agora) {
    if (g.pronta) return std::numeric_limits<double>::infinity();
    // A speed below 1 counts as 1, so the table's growing time is never stretched.
    const double vel = std::max(1.0, p.planta["vel"].real(1)),
                 total = RegrasLavoura::cresce_ms(p.cultura, JS::v(p.planta["colhida"])) / vel,
                 passou = total - g.falta_ms;
    // Of 100 s in 4 phases with 60 s left, 40 s have passed; phase 1 ends at 50 s, so the change
    // is 10 s away. Ripeness caps the wait, and the 20 ms put the next check just past the
    // boundary instead of on it.
    return agora + std::min(g.falta_ms, (g.fase + 1) * total / g.fases - passou) + 20;
}

}  // namespace

// --- a row of plants ---

class FileiraDePlantas : public Visual {
  public:
    struct Pe {
        Figura figura;
        double x = 0, escala = 1;  // of its foot
        // Added to the frame number, so that plants side by side do not sway in step.
        int comeca = 0;
    };
    struct Fruto {
        IconePronto icone;
        double perto = 0;  // seen only from so near; 0: always
        Valor alvo;
    };
    struct Gota {
        Textura figura;
        Vec2 base;
    };
    std::vector<Pe> pes;
    std::vector<Fruto> frutos;
    std::vector<Gota> gotas;  // over those that want water
    Vec2 heroi;
    Ret tudo;

    // Side by side on each of its tiles; a tree stands in their middle.
    void plantar(const Lote::Planta& p, const Figura& figura, double x) {
        const double escala = JS::ou(p.cultura["escala"], 1.0);
        // Taken from the corner instead of chance, so a rebuilt row goes on with the same frames.
        // The absolute value keeps the index from going negative on negative tiles.
        const int comeca = std::abs(p.canto.i * 7 + p.canto.j * 3),
                  n = JS::v(p.cultura["arvore"]) ? 1 : p.lado;
        // Offsets are centred on x: a side of 2 gives -0.5 and +0.5 tiles, a side of 3 gives -1, 0
        // and +1.
        for (int i = 0; i < n; ++i)
            pes.push_back({figura, x + (i - (n - 1) / 2.0) * TILE, escala, comeca + i});
    }
    // What it wants or has to give floats over a tree, and in the middle of a bed, where it cannot be taken for that
    // of its neighbour.
    void marcar(const std::string& lote, const Lote::Planta& p, const RegrasLavoura::Crescimento& g,
                double alta, double x) {
        const bool arvore = JS::v(p.cultura["arvore"]), no_meio = !arvore && p.lado > 1;
        // Heights count upwards from the foot of the plant's last row, hence the minus signs.
        const double topo = no_meio ? -p.lado * TILE / 2 + 6 : -alta;
        // Only the first frame of the drop's sheet is cut out; its bobbing is done while drawing.
        if (const Valor gota = farm()["pecas"]["gota"]; g.regavel && gota.eh_dic()) {
            const Textura t = textura(gota["image"].vista())
                                  .regiao({0, 0, JS::ou(gota["fw"], 16.0), JS::ou(gota["fh"], 20.0)});
            if (t) gotas.push_back({t, {x, topo}});
        }
        // A ripe crop on a single tile gets no icon unless it has `cargas`.
        if (!g.pronta || (!no_meio && !JS::v(p.cultura["cargas"]))) return;
        // Spreads the icons over the cycle by their corner: (1,1) gives 150 of 900, a sixth of a
        // turn. The same corner keeps its phase through every rebuild.
        const double fase = std::abs(p.canto.i * 97 + p.canto.j * 53) % 900 / 900.0 * 2 * PI;
        // Zero lifts the limit, so the icon of a bed shows from any distance while that of a tree
        // waits for the hero.
        const double de_perto = arvore ? farm()["iconePronta"]["pertoTiles"].real(3) * TILE : 0;
        if (const auto icone =
                IconePronto::de(p.cultura["harvest"].vista(), {x, topo + (no_meio ? 4 : -8)}, fase))
            frutos.push_back({icone, de_perto, dic({{"fazenda", lote}, {"key", p.canto.chave()}})});
    }

    // To be called whenever `pes` has changed, as moldura() only hands out this result. The height
    // is the fixed bound ACIMA, which leaves room for drops and icons without measuring them.
    void medir() {
        tudo = {};
        for (const Pe& pe : pes) {
            const double w = pe.figura.quadros.empty() ? TILE : pe.figura.quadros[0].largura() * pe.escala;
            const Ret r(pe.x - w / 2, -ACIMA, w, ACIMA + 8);
            tudo = tudo.vazio() ? r : tudo.uniao(r);
        }
    }
    std::optional<Ret> moldura() const override { return tudo; }
    void desenhar(Pintor& p) override {
        const Ret ve = p.visivel();
        const double s = static_cast<double>(laco().agora().ms) / 1000;
        for (const Pe& pe : pes) {
            if (pe.figura.quadros.empty()) continue;
            const auto n = static_cast<int>(pe.figura.quadros.size());
            // With an offset of 5, 6 frames a second, 2 seconds and 4 frames this is (5 + 12) % 4,
            // frame 1.
            const Textura& t = pe.figura.quadros[static_cast<size_t>(
                (pe.comeca + static_cast<int>(s * pe.figura.por_segundo)) % n)];
            const Vec2 tamanho = t.tamanho() * pe.escala;
            const Ret r(pe.x - tamanho.x / 2, -tamanho.y, tamanho.x, tamanho.y);
            if (r.cruza(ve)) p.imagem(t, r);
        }
        // A triangle wave: 0 at the start, 4 pixels after 0.4 s and 0 again at 0.8 s. Rounding at
        // the draw keeps the drop on whole pixels.
        const double sobe = GOTA_SOBE * (1 - std::abs(std::fmod(s / GOTA_S, 2) - 1));
        for (const Gota& g : gotas)
            if (ve.contem(g.base))
                p.imagem(g.figura,
                         g.base - Vec2(g.figura.largura() / 2, g.figura.altura() + std::round(sobe)));
        for (const Fruto& f : frutos)
            if (ve.contem(f.icone.base) && a_vista(f)) f.icone.desenhar(p);
    }
    // Measured from the foot of the row below the icon, so the icon's height does not count as
    // distance. Drawing and pressing both ask this, and thus agree on what is there.
    bool a_vista(const Fruto& f) const {
        return f.perto <= 0 || (posicao + Vec2(f.icone.base.x, 0)).distancia(heroi) <= f.perto;
    }
};

// --- the soil they stand in ---

class CanteirosNoChao : public Visual {
  public:
    struct Canteiro {
        Ret onde;
        bool publico = false, molhado = false, arvore = false;
    };
    // By row of the lot, so that a single row can be replaced or removed.
    std::map<int, std::vector<Canteiro>> fileiras;

    void desenhar(Pintor& p) override {
        const Ret ve = p.visivel();
        const Valor solo = farm()["soil"];
        const Textura &arado = textura(solo["arado"].vista()), &molhado = textura(solo["molhado"].vista());
        for (const auto& [linha, canteiros] : fileiras)
            for (const Canteiro& c : canteiros) {
                if (!c.onde.cruza(ve)) continue;
                if (c.arvore) {  // wet round its foot
                    p.elipse({c.onde.meio().x, c.onde.baixo() - 8}, {24, 10}, TERRA_MOLHADA);
                    continue;
                }
                const Textura& t = c.molhado ? molhado : arado;
                if (c.publico) cavar(p, c.onde);
                // On a farm a dry bed adds nothing to the ground; in the open world it shows the
                // ploughed texture too.
                if (!c.publico && !c.molhado) continue;
                for (double y = c.onde.y; y < c.onde.baixo(); y += TILE)
                    for (double x = c.onde.x; x < c.onde.direita(); x += TILE) {
                        // An open bed is drawn 3 pixels smaller all round, while its dark base is
                        // only 1 smaller, which leaves a 2-pixel rim.
                        const Ret tile =
                            Ret(x, y, TILE, TILE).intersecao(c.publico ? c.onde.crescido(-3) : c.onde);
                        // The region is the same cut in the tile's own coordinates. A piece that
                        // starts 3 pixels into the tile also starts 3 pixels into the texture, so
                        // clipping does not squeeze it.
                        p.imagem(t.regiao(tile.movido({-x, -y})), tile);
                    }
            }
    }

  private:
    // In the open world a bed is dug for them.
    static void cavar(Pintor& p, const Ret& r) {
        p.caixa(r.crescido(-1), {.fundo = CONTORNO_DA_TERRA, .raio = 5});
    }
};

// Frees the nodes but leaves the maps as they are, so the entry must be dropped afterwards.
void PlantasAVista::Mostrado::tirar() const {
    for (const auto& [linha, f] : fileiras)
        if (f.no) f.no->liberar();
    for (const auto& [canto, t] : troncos)
        if (t) t->liberar();
    if (chao) chao->liberar();
}

// The nodes hang in the world and not under this object, so they have to be released by hand.
PlantasAVista::~PlantasAVista() {
    for (const auto& [id, m] : lotes_) m.tirar();
    for (const auto& t : tempos_)
        if (t) t->liberar();
}

// --- making them ---

void PlantasAVista::refazer(const Lote& l, Mostrado& m) const {
    m.velho = false;
    // Only the lists are emptied; the nodes stay and are filled again if their row still has
    // plants.
    for (auto& [linha, f] : m.fileiras) f.plantas.clear();
    std::set<std::string> com_raio;
    for (const auto& [k, casa] : l.cells.itens()) {
        const auto c = Quina::ler(k);
        if (!c || casa.tem("parte")) continue;
        const auto p = l.planta(*c);
        if (!p) {
            // Stubble: it stands as a plant of that kind did.
            const Valor cultura = RegrasLavoura::cultura(casa["resto"].vista());
            // Entered in each row it covers, with its own cell as the plant. The row's rebuild
            // knows it by its `resto`.
            if (cultura.eh_dic())
                for (int j = 0; j < RegrasLavoura::lado(cultura); ++j)
                    m.fileiras[c->j + j].plantas.push_back({*c, casa, cultura, RegrasLavoura::lado(cultura)});
            continue;
        }
        // A tree struck by lightning stands as a trunk and enters no row, so it gets no drop, icon
        // or soil. An existing trunk is kept; if its look was not found, the next rebuild tries
        // again.
        if (JS::v(p->planta["raio"])) {
            com_raio.emplace(k);
            auto& tronco = m.troncos[std::string(k)];
            const auto prop = jogo_.mundo->aparencia(dados().obter("resources")["raio"]["prop"].vista());
            if (!tronco && prop)
                tronco = RaiosCliente::tronco(jogo_.mundo->objetos, l.pe(*c, p->lado) - Vec2(0, 2),
                                              prop->imagem, 0.8 * prop->escala);
            continue;
        }
        for (int j = 0; j < p->lado; ++j) m.fileiras[c->j + j].plantas.push_back(*p);
    }
    // Trunks whose tree is no longer struck, or is gone, are released before their entry is
    // dropped.
    std::erase_if(m.troncos, [&](const auto& t) {
        const bool foi = !com_raio.contains(t.first);
        if (foi && t.second) t.second->liberar();
        return foi;
    });
    for (auto f = m.fileiras.begin(); f != m.fileiras.end();) {
        if (!f->second.plantas.empty()) {
            // The row is already in the map, so the lookup in there adds nothing while this loop
            // walks it.
            refazer(l, m, f->first);
            ++f;
            continue;
        }
        if (f->second.no) f->second.no->liberar();
        // The soil is keyed by the same row and would stay visible without its plants.
        if (m.chao) m.chao->fileiras.erase(f->first);
        f = m.fileiras.erase(f);
    }
}

void PlantasAVista::refazer(const Lote& l, Mostrado& m, int linha) const {
    Fileira& f = m.fileiras[linha];
    const double agora = JS::agora();
    if (!f.no) f.no = jogo_.mundo->objetos.criar<FileiraDePlantas>();
    if (!m.chao) {
        m.chao = jogo_.mundo->criar<CanteirosNoChao>();
        m.chao->ordem = SOBRE_A_TERRA;
    }
    FileiraDePlantas& no = *f.no;
    // The foot of this row, at the height Lote::pe gives for a plant that ends here. As x is 0,
    // positions inside the node are world pixels across and offsets from the foot in height.
    const Vec2 origem(0, (l.no_mundo({0, linha}).j + 1) * TILE - 2);
    no.posicao = origem;
    no.pes.clear(), no.frutos.clear(), no.gotas.clear();
    auto& canteiros = m.chao->fileiras[linha];
    canteiros.clear();
    // Starts at infinity, so a row of stubble or ripe plants is not rebuilt by the clock.
    f.muda_em = std::numeric_limits<double>::infinity();

    for (const Lote::Planta& p : f.plantas) {
        const double x = l.pe(p.canto, p.lado).x;
        if (p.planta.tem("resto")) {
            no.plantar(p, {{textura(p.cultura["resto"].vista())}}, x);
            continue;
        }
        const auto g = RegrasLavoura::crescimento(p.planta, agora);
        f.muda_em = std::min(f.muda_em, muda_em(p, g, agora));
        const Figura figura = figura_de(p.cultura, g.sprite);
        const bool arvore = JS::v(p.cultura["arvore"]), ultima = linha == p.canto.j + p.lado - 1;
        // A bed of side 2 puts two plants in each of its two rows, four in all. A tree is drawn
        // once, in its lowest row, where its foot is.
        if (!arvore || ultima) no.plantar(p, figura, x);
        const Quina casa = l.no_mundo({p.canto.i, linha});
        // The soil covers the whole square and is therefore entered once, by the first row. A tree
        // has soil only when watered, and a bed no longer counts as wet once it is ripe.
        if (linha == p.canto.j && (!arvore || g.regada))
            canteiros.push_back(
                {Ret(casa.i, casa.j, p.lado, p.lado) * TILE, l.publico(), g.regada && !g.pronta, arvore});
        // Marked once, from the last row, because the heights in marcar() start at the plant's
        // foot.
        if (ultima) no.marcar(l.id(), p, g, figura.altura * JS::ou(p.cultura["escala"], 1.0), x);
    }
    no.medir();
}

void PlantasAVista::ao_quadro(double dt) {
    if (!jogo_.jogador || !palco().camera()) return;
    const Vec2 eu = jogo_.jogador->posicao;
    // Passed on every frame, outside the slower check, so that icons over trees appear as soon as
    // the hero is near enough.
    for (auto& [id, m] : lotes_)
        for (auto& [linha, f] : m.fileiras)
            if (f.no) f.no->heroi = eu;
    if ((desde_ += dt) < OLHAR_S) return;
    desde_ = 0;

    const Ret ve = palco().camera()->visivel().crescido(MARGEM);
    // Nobody's ground has no rectangle to test against the view, so it always stays.
    std::set<std::string> ficam{Lote::DE_TODOS};
    const auto olhar_lote = [&](const Lote& l) {
        Mostrado& m = lotes_[l.id()];
        // A lot seen for the first time gets its entry here. A full rebuild covers every row, so
        // their times need no look.
        if (m.velho) return refazer(l, m);
        const double agora = JS::agora();
        for (auto& [linha, f] : m.fileiras)
            if (f.muda_em <= agora) refazer(l, m, linha);
    };
    for (const Valor& h : jogo_.fazendas->a_vista()) {
        if (!(ret_de(h) * TILE).cruza(ve)) continue;
        ficam.insert(h["id"].texto());
        olhar_lote({h, h["cells"]});
    }
    olhar_lote(lavoura_.de_todos());
    // Nodes are released before the entry goes, as nothing else refers to them by lot. A farm that
    // comes back into view is built anew.
    std::erase_if(lotes_, [&](const auto& m) {
        const bool longe = !ficam.contains(m.first);
        if (longe) m.second.tirar();
        return longe;
    });
    cronometrar();
}

// --- what is asked of them ---

std::optional<Valor> PlantasAVista::icone_em(Vec2 ponto) const {
    for (const auto& [id, m] : lotes_)
        for (const auto& [linha, f] : m.fileiras) {
            if (!f.no) continue;
            // The icon's place is relative to its row, so the row's position is added; 6 pixels
            // more on each side make it easier to hit.
            for (const auto& o : f.no->frutos)
                if (f.no->a_vista(o) && o.icone.lugar().movido(f.no->posicao).crescido(6).contem(ponto))
                    return o.alvo;
        }
    return {};
}

void PlantasAVista::molhar(const Lote& l, Quina c) const {
    const auto p = l.planta(c);
    if (!p) return;
    auto& agua = jogo_.mundo->objetos.criar<Particulas>();
    agua.posicao = l.pe(c, p->lado) - Vec2(0, 44);
    agua.adianta = 60;
    agua.quantas = 26, agua.vida_s = 0.5, agua.de_uma_vez = true;
    agua.area = {p->lado * TILE / 2.4, 10};
    agua.velocidade = {20, 60}, agua.gravidade = {0, 260};
    agua.tamanho = {2, 3}, agua.tamanho_final = 0.6;
    agua.cor = "#bfe6ff", agua.cor_final = Cor("#5aa9e6").com_alfa(0.2);
    // The drops live 0.5 s, so at 0.8 s the burst is over and its node can go. The reference is
    // tested because the world may have removed the node earlier.
    agua.depois(0.8, [a = Ref<Particulas>(agua)] {
        if (a) a->liberar();
    });
}

void PlantasAVista::olhar(const Lote& l, Quina c) {
    olhada_ = {l.id(), c};
    olhada_ate_ = JS::agora() + JS::nz(farm()["cronometro"]["focoSeg"], FOCO_S).real() * 1000;
    // Makes the next frame do the check, so that the countdown appears without waiting for the
    // quarter second.
    desde_ = OLHAR_S;
}

// How long it still takes, over the plant that was touched; over all, where the table says so.
void PlantasAVista::cronometrar() {
    const Valor regra = farm()["cronometro"];
    const double agora = JS::agora(), raio = regra["raioTiles"].real(RAIO_TILES) * TILE;
    // Unless the table says otherwise, only the plant last touched shows its time.
    const bool so_essa = regra["soAoTocar"].logico(true);
    size_t n = 0;
    const auto mostrar = [&](const Lote& l, const Lote::Planta& p) {
        const Vec2 acima = l.pe(p.canto, p.lado) - Vec2(0, p.lado * TILE);
        if (acima.distancia(jogo_.jogador->posicao) > raio || JS::v(p.planta["raio"])) return;
        const auto g = RegrasLavoura::crescimento(p.planta, agora);
        if (g.pronta) return;
        // Labels are used again from one check to the next; `n` counts those taken, and a new one
        // is made only when all are in use.
        if (n == tempos_.size()) tempos_.emplace_back(jogo_.mundo->nomes.criar<Letreiro>());
        Letreiro& t = *tempos_[n++];
        const double letra = regra["fontePx"].real(FONTE_PX);
        // The upper edge of the plant's square, which is also where the distance to the hero is
        // measured.
        t.posicao = acima;
        t.linha(0, duracao::cronometro(g.falta_ms), Fontes::letra_do_mundo(letra));
        t.linha(1, g.regavel ? JS::ou(regra["textoRegar"], "regar") : "",
                Fontes::letra_do_mundo(letra, REGAR));
    };
    const auto olhar_lote = [&](const Lote& l) {
        for (const auto& [k, casa] : l.cells.itens())
            if (const auto c = Quina::ler(k); c && !casa.tem("parte"))
                if (const auto p = l.planta(*c)) mostrar(l, *p);
    };
    if (regra["ligado"].logico(true) && !so_essa)
        for (const auto& [id, m] : lotes_) olhar_lote(lavoura_.lote(id));
    else if (regra["ligado"].logico(true) && agora < olhada_ate_)
        if (const Lote l = lavoura_.lote(olhada_.first); const auto p = l.planta(olhada_.second))
            mostrar(l, *p);
    // Whatever was not taken this time is released; with the countdown switched off that is every
    // label.
    while (tempos_.size() > n) {
        if (tempos_.back()) tempos_.back()->liberar();
        tempos_.pop_back();
    }
}
