/*
 * Shows the surroundings of the hero in a round picture with marks over it. At most ten times a
 * second the frame step chooses a centre and a span in tiles, asks the view for a new picture and
 * gives the same two values to the layer of marks, so that both agree. The view reckons in world
 * units, the marks in tiles, with TILE between them. Zooming only changes the stored span, which
 * the next refresh takes up. Inside a building the room replaces hero and span.
 */
#include "cliente/jogo/mapa/minimapa.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/marcas.h"
#include "cliente/jogo/mapa/terra.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "motor/palco/vista.h"

using namespace kit;

namespace {

constexpr double LADO = 172, NO_TOQUE = 146;
constexpr double REFAZER_S = 0.1;
constexpr double TERRA_APOS_S = 3;  // the arrival needs the processor for itself
constexpr double ARO = 7;           // from the edge to the picture
constexpr double NA_BEIRA = 12;     // what waits at the rim stays so far inside
constexpr double AO_LADO = 13;      // so far apart two marks are read
constexpr double NITIDO = 2;        // pixels of the picture for a point
constexpr double DA_SETA = 14;      // from the arrow to its number
constexpr double FOLGA_DA_SALA = 0.95;
constexpr double MESMO_RUMO = 0.9;  // cosine
constexpr Cor INIMIGO = "#e8402c";

}  // namespace

// Drawn ten times a second with the picture, not with every frame.
class Minimapa::Marcas : public Controle {
  public:
    // The list of people is read once here, not at each redraw; the drawing is kept until refazer
    // asks for another.
    explicit Marcas(Hud& hud) : hud_(hud), pessoas_(marcas::pessoas()) {
        cobrir();
        desenho_guardado(true);
    }

    void refazer(Vec2 centro, Vec2 heroi, double tiles) {
        // Points for a tile follow from the width: 172 points over 43 tiles give 4.
        mapa_ = {.centro = centro, .ppt = tamanho().x / tiles, .meio = tamanho() / 2};
        heroi_ = heroi;
        redesenhar();
    }

    void desenhar(Pintor& p) override {
        Jogo& jogo = hud_.jogo;
        if (!jogo.guia) return;
        // Inside, the land's marks would point to nowhere.
        if (jogo.cena().tipo == Cena::Tipo::Mundo) lugares(p, jogo);
        // These are drawn outside the world's branch, so they show in rooms as well, held at the
        // rim when too far.
        for (const Vec2 t : jogo.masmorras->faltam()) {
            const Vec2 onde = na_beira(mapa_(t));
            p.disco(onde, 3.5, BORDA), p.disco(onde, 2.5, INIMIGO);
        }
        // Last, to lie over everything else. The hero need not be in the middle: in a room the
        // centre is that of the room.
        p.disco(mapa_(heroi_), 5, BORDA);
        p.disco(mapa_(heroi_), 3.5, BRANCO);
    }

  private:
    double raio() const { return tamanho().x / 2 - ARO; }
    // A negative `folga` keeps room for the size of the mark. At a width of 172 the radius is 79,
    // and -3 admits centres up to 76.
    bool dentro(Vec2 onde, double folga = 0) const { return onde.distancia(mapa_.meio) <= raio() + folga; }
    Vec2 na_beira(Vec2 onde) const {
        // Shortens the offset from the middle and keeps its direction; at a width of 172 nothing
        // goes beyond 74, and nearer points stay where they are.
        return mapa_.meio + (onde - mapa_.meio).limitado(tamanho().x / 2 - NA_BEIRA);
    }

    void lugares(Pintor& p, Jogo& jogo) const {
        // The order of the calls is the order of covering: people lie lowest, the quest routes on
        // top.
        for (const NpcRef& n : jogo.mundo->npcs)
            if (const Vec2 onde = mapa_(ponto_de(n->dados) / TILE); n->ator && dentro(onde))
                p.ret(Ret::ao_redor(onde, {3, 3}), "#ffe27a");
        totens(p, jogo);
        for (const marcas::Fazenda& f : marcas::fazendas(jogo)) terreno(p, mapa_(f.tiles), f.minha);
        for (const Vec2 t : marcas::pontes())
            if (const Vec2 onde = mapa_(t); dentro(onde, -3)) marcas::ponte(p, onde, 4);
        cardumes(p, jogo);
        marcar(p, jogo.masmorras->marcas());
        marcar(p, jogo.esgoto->marcas());
        for (const MarcaDeMapa& m : hud_.social->marcas())
            marcas::alfinete(p, na_beira(mapa_(m.tile)), marcas::GRUPO, marcas::inicial(m.nome));
        if (const auto v = jogo.veiculos->marca())
            marcas::alfinete(p, na_beira(mapa_(v->tile)), marcas::VEICULO, "", 6);
        rotas(p, jogo);
    }

    // A large farm reaches beyond the rim: what lies within it is drawn, strip by strip.
    void terreno(Pintor& p, const Ret& r, bool minha) const {
        constexpr double FAIXA = 4;
        const auto [x, y] = mapa_.meio;
        // Distance from the middle to the farthest corner. If even that one lies within the
        // circle, the farm needs no clipping.
        const double canto = Vec2(std::max(std::abs(r.x - x), std::abs(r.direita() - x)),
                                  std::max(std::abs(r.y - y), std::abs(r.baixo() - y)))
                                 .comprimento();
        if (canto <= raio()) return marcas::fazenda(p, r, minha);
        for (double j = -raio(); j < raio(); j += FAIXA) {
            // Half the width of the circle at the strip's upper edge, by Pythagoras: with radius
            // 79 it is 79 at j = 0 and 0 at j = -79.
            const double meia = std::sqrt(std::max(0.0, raio() * raio() - j * j));
            const Ret faixa(x - meia, y + j, 2 * meia, FAIXA);
            if (!faixa.cruza(r)) continue;
            // The clip lasts as long as this variable, so it must keep its name and scope. The
            // whole farm is drawn in each strip, but the strips do not overlap, so its translucent
            // fill is not laid on twice.
            const auto so_aqui = p.recortado(faixa);
            marcas::fazenda(p, r, minha);
        }
    }

    // The nearest one is pointed at while none is in sight.
    void totens(Pintor& p, Jogo& jogo) const {
        const Valor como = dados().obter("game")["mapaMundo"]["teleportadores"];
        if (!como["minimapa"].logico(true)) return;
        const marcas::Pessoa* perto = nullptr;
        bool a_vista = false;
        const auto longe = [&](const marcas::Pessoa& t) { return t.tile.distancia(mapa_.centro); };
        for (const marcas::Pessoa& t : pessoas_) {
            if (!t.totem) continue;
            // The nearest is sought among all totems, in sight or not, while those in sight are
            // drawn in the same pass. The pointer stays good because pessoas_ is constant.
            if (!perto || longe(t) < longe(*perto)) perto = &t;
            if (!dentro(mapa_(t.tile), -4)) continue;
            a_vista = true;
            marcas::totem(p, mapa_(t.tile), 4);
        }
        if (perto && !a_vista && como["setaNoMinimapa"].logico(true))
            seta(p, jogo, perto->tile, longe(*perto));
    }

    void seta(Pintor& p, Jogo& jogo, Vec2 tile, double tiles) const {
        const Vec2 para = (tile - mapa_.centro).normal(), lado = para.ao_lado();
        const Vec2 ponta = mapa_.meio + para * (raio() - 2);
        // Drawn twice, the larger one as a rim: k = 2 reaches 1 beyond `ponta` with a half width
        // of 6, k = 0 stops 1 short of it with 4.
        const auto cabeca = [&](double k, Cor cor) {
            p.poligono({ponta + para * (k - 1), ponta - para * (7 + k) + lado * (4 + k),
                        ponta - para * (7 + k) - lado * (4 + k)},
                       cor);
        };
        cabeca(2, BORDA), cabeca(0, marcas::cor_do_totem());
        // A quest's mark that lies there would cover them.
        const bool livre = std::ranges::none_of(marcas::rotas(jogo, "minimapa"), [&](const auto& r) {
            // Both directions have length 1, so the product is the cosine between them; above 0.9
            // means less than about 26 degrees apart. Only the number is then left out, the arrow
            // is already drawn.
            return (r.alvo - mapa_.centro).normal().escalar(para) > MESMO_RUMO;
        });
        if (livre)
            marcas::escrito(p, frase("%sm", std::round(tiles)), ponta - para * (DA_SETA + 4), 10,
                            marcas::cor_do_totem());
    }

    void cardumes(Pintor& p, Jogo& jogo) const {
        for (const Valor& c : jogo.pesca->lista()) {
            // Shoals are stored in tiles, so there is no division by TILE as for the people.
            const Vec2 onde = mapa_(ponto_de(c));
            if (!dentro(onde, -3)) continue;
            const bool aberto = c["fase"].vista() == "aberto";
            marcas::escrito(p, frase("%s%s", aberto ? "◎" : "○", c["level"]), onde, 10,
                            aberto ? Cor("#a8f0ff") : Cor("#a9adb8"));
        }
    }

    // At the rim the nearest one stands for those that lie behind it.
    void marcar(Pintor& p, std::vector<MarcaDeMapa> lista) const {
        // Nearest first, so that whichever mark takes a spot at the rim is the nearest in that
        // direction. The list comes by value to be sorted here.
        std::ranges::sort(lista, {}, [&](const MarcaDeMapa& m) { return m.tile.distancia(mapa_.centro); });
        std::vector<Vec2> postas;
        for (const MarcaDeMapa& m : lista) {
            const Vec2 onde = mapa_(m.tile), la = na_beira(onde);
            const bool atras = std::ranges::any_of(postas, [&](Vec2 o) { return o.distancia(la) < AO_LADO; });
            // What is within the circle is drawn even close to another mark. Two dungeons 100 and
            // 200 tiles away in one direction, both beyond the rim, fall on the same spot, and the
            // second is skipped. Each call starts with an empty `postas`, so dungeons and sewer do
            // not hide one another.
            if (!dentro(onde) && (!m.na_beira || atras)) continue;
            marcas::alfinete(p, la, m.cor, m.glifo);
            postas.push_back(la);
        }
    }

    void rotas(Pintor& p, Jogo& jogo) const {
        for (const GuiaMissao::Rota& r : marcas::rotas(jogo, "minimapa")) {
            marcas::caminho(p, mapa_, ate_a_beira(r.pontos), r.cor, 2);
            marcas::alfinete(p, na_beira(mapa_(r.alvo)), r.cor, r.glifo);
        }
    }

    // The part of a way that begins at the hero and ends where it leaves the picture.
    std::vector<Vec2> ate_a_beira(const std::vector<Vec2>& tiles) const {
        std::vector<Vec2> parte;
        for (const Vec2 t : tiles) {
            if (dentro(mapa_(t))) {
                parte.push_back(t);
                continue;
            }
            // Points before the first visible one are passed over. After the way has left the
            // circle once, the rest is dropped even if it comes back.
            if (parte.empty()) continue;
            // Where the last stretch crosses the rim.
            double de = 0, ate = 1;
            // Halves the stretch between a point inside and one outside. `de` stays inside and
            // `ate` outside, so ending at `de` never oversteps the rim; twelve halvings leave
            // 1/4096 of the stretch, about 0.01 of a tile on 40.
            for (int i = 0; i < 12; ++i) {
                const double meio = (de + ate) / 2;
                (dentro(mapa_(misturar(parte.back(), t, meio))) ? de : ate) = meio;
            }
            parte.push_back(misturar(parte.back(), t, de));
            break;
        }
        return parte;
    }

    Hud& hud_;
    const std::vector<marcas::Pessoa> pessoas_;
    NoMapa mapa_;
    Vec2 heroi_;
};

Minimapa::Minimapa(Hud& hud) : hud_(hud), vista_(criar<Vista>(Vec2(1, 1))), marcas_(&criar<Marcas>(hud)) {
    const double lado = hud.toque ? NO_TOQUE : LADO;
    por_minimo({lado, lado});
    // The picture has two pixels for each point: a side of 172 is rendered at 344.
    vista_.por_tamanho(Vec2(lado, lado) * NITIDO);
    encaixar(Encaixe::Centro, Encaixe::Inicio);
    ao_tocar([this] { hud_.abrir_janela.emitir("map"); });
    const auto botao_de_zoom = [this](const char* sinal, const char* dica, double fator, Vec2 onde) {
        auto& b = criar<Botao>(sinal, estilo_redondo(FILL.com_alfa(1), METAL, 14),
                               [this, fator] { mudar_zoom(fator); });
        b.por_minimo(hud_.toque ? Vec2(34, 34) : Vec2(26, 26));
        b.por_dica(dica);
        b.prender(onde);
    };
    // The factor applies to the tiles shown, so the smaller one brings the land nearer.
    botao_de_zoom("+", "Aproximar", 0.7, hud.toque ? Vec2(1.1, 0.7) : Vec2(1, 0.78));
    botao_de_zoom("−", "Afastar", 1.4, hud.toque ? Vec2(1, 1) : Vec2(0.88, 1));
}

void Minimapa::ao_entrar() {
    depois(TERRA_APOS_S, [this] { hud_.janelas->estado<Terra>().preparar(*hud_.janelas); });
}

// The button factors are not quite reciprocal: 100 tiles become 70 and then 98, as long as neither
// limit is met.
void Minimapa::mudar_zoom(double fator) { tiles_ = std::clamp(tiles_ * fator, MENOS, MAIS); }

void Minimapa::ao_quadro(double dt) {
    desde_ += dt;
    // The time goes on adding up while the minimap is hidden or there is no player, so the first
    // frame that can draw does so without waiting, once the interval has passed.
    if (desde_ < REFAZER_S || !hud_.jogo.jogador || !visivel_na_cena()) return;
    desde_ = 0;
    // A room is shown whole.
    const Sala* sala =
        hud_.jogo.cena().tipo == Cena::Tipo::Predio ? hud_.jogo.interacao->sala.get() : nullptr;
    const Vec2 eu = hud_.jogo.jogador->posicao;
    // The room's diagonal, slightly shortened, must fit across the circle: 12 by 9 tiles have a
    // diagonal of 15, which gives 14.25. The zoom buttons have no effect in there.
    const double tiles = sala ? sala->tamanho.comprimento() / TILE * FOLGA_DA_SALA : tiles_;
    vista_.centro = sala ? sala->tamanho / 2 : eu;
    // Pixels for a world unit. With 344 pixels over 43 tiles a tile takes 8 pixels, which are the
    // 4 points the marks reckon with.
    vista_.zoom = vista_.tamanho().x / (tiles * TILE);
    vista_.pedir();
    marcas_->refazer(vista_.centro / TILE, eu / TILE, tiles);
}

void Minimapa::desenhar(Pintor& p) {
    const Vec2 meio = tamanho() / 2;
    const double r = meio.x;
    // From the largest to the smallest, each disc leaves only a ring of the one before. The
    // innermost dark one shows until the view has a texture.
    p.disco(meio + Vec2(0, 3), r, BORDA.com_alfa(0.35));
    p.disco(meio, r, BORDA);
    p.disco(meio, r - 2, METAL_ESCURO);
    p.disco(meio - Vec2(0.5, 0.5), r - 2.5, METAL);
    p.disco(meio, r - 5, "#12233a");
    // The picture's radius uses the same ARO as the circle test of the marks; changing one alone
    // would let them overlap the ring or stop short of it.
    if (vista_.textura()) imagem_redonda(p, vista_.textura(), meio, r - ARO);
}
