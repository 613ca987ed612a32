// "Mapa do mundo": as much of the screen as it gets, and only what helps to find the way.
#include <algorithm>
#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/desenhos.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/arquivos/arquivos.h"

using namespace kit;

namespace {

constexpr double ZOOM_MAX = 24;

// A map to drag and zoom. centro_ and heroi_ are in tiles, and ppt and no_mapa turn tiles into
// points of this control; what is drawn on the world goes through them, so it moves and scales
// together.
class Carta : public Controle {
  public:
    explicit Carta(Vec2 heroi) : heroi_(heroi), centro_(heroi), mundo_(textura("assets/mapa/mundo.png")) {
        ponteiro = Ponteiro::Para;
        dedo_livre = true;
        crescer(1, 1);
        // A file that is absent or can't be parsed leaves lugares_ an empty value, and pessoas
        // then has nobody to draw.
        if (const auto t = pacote().ler("mapa/lugares.json")) lugares_ = ler_json(*t).value_or(Valor());
    }

    // At 1 the whole width of the world fits the control. From 8 a factor of 1.4 gives 11.2, while
    // from 20 it would give 28 and stops at 24.
    void zoom(double fator) { zoom_ = std::clamp(zoom_ * fator, 1.0, ZOOM_MAX); }
    // Comes closer if the view is far off, but leaves a zoom above 8 as it is.
    void em_mim() { centro_ = heroi_, zoom_ = std::max(zoom_, 8.0); }

    // The picture of the world is up to 24 times as wide as the control, so drawing is bounded by
    // its own area.
    std::optional<Ret> recorte() const override { return area(); }
    void ao_ponteiro(Evento& e) override {
        Controle::ao_ponteiro(e);
        // The two factors are reciprocal, so a notch up and a notch down cancel out unless a limit
        // was met.
        if (e.tipo == Evento::Tipo::Roda) zoom(e.roda.y > 0 ? 1.2 : 1 / 1.2), e.consumir();
        if (e.clicou()) puxando_ = true;
        if (e.soltou()) puxando_ = false;
        // The movement comes in points and is divided into tiles. It is subtracted because the
        // land follows the hand: 20 points to the right at 10 points a tile move the centre 2
        // tiles to the left.
        if (e.tipo == Evento::Tipo::Movimento && puxando_) centro_ = centro_ - e.movimento / ppt();
    }

    void desenhar(Pintor& p) override {
        const Vec2 t = tamanho(), vista = t / ppt();
        // Keeps the view inside the world: with 1000 tiles across and 200 in sight, the centre
        // stays between 100 and 900. The inner max keeps the upper bound from falling under the
        // lower one, which clamp forbids, when the view is larger than the world. Done while
        // drawing, so it catches a drag, a zoom and a new size alike, and before anything calls
        // no_mapa.
        centro_ = {std::clamp(centro_.x, vista.x / 2, std::max(vista.x / 2, mundo_.largura() - vista.x / 2)),
                   std::clamp(centro_.y, vista.y / 2, std::max(vista.y / 2, mundo_.altura() - vista.y / 2))};
        p.imagem(mundo_, {no_mapa({}), mundo_.tamanho() * ppt()});
        rota(p);
        regioes(p);
        pessoas(p);
        alfinete(p, no_mapa({466, 992}), "#b36bff", "M");
        alfinete(p, no_mapa({521, 968}), "#6cab48", "B");
        // Drawn after the route, names, dots and pins, so the hero isn't hidden under them.
        const Vec2 eu = no_mapa(heroi_);
        p.disco(eu, 9, BRANCO), p.disco(eu, 7, "#e8442b");
        caixa_borda(p);
    }

  private:
    // One pixel of the world's picture is one tile. With 800 points across, 1000 tiles and a zoom
    // of 8, 125 tiles are in sight at 6.4 points each. The width sets the scale for both axes, so
    // the height of the control only changes how much is seen.
    double ppt() const { return tamanho().x / (mundo_.largura() / zoom_); }  // points for a tile
    // centro_ lands in the middle of the control; at 6.4 points a tile, a place 10 tiles east of
    // it lies 64 points to the right.
    Vec2 no_mapa(Vec2 tile) const { return (tile - centro_) * ppt() + tamanho() / 2; }

    static void nome(Pintor& p, std::string_view texto, Vec2 onde, double tam, Cor cor) {
        const Letra l = Fontes::letra_do_mundo(tam, cor, "#2a160b", 3, true);
        escrever(p, texto, Ret::ao_redor(onde, {400, 24}), l);
    }
    static void alfinete(Pintor& p, Vec2 onde, Cor cor, std::string_view sinal) {
        p.disco(onde, 11, BORDA), p.disco(onde, 9, cor);
        escrever(p, sinal, Ret::ao_redor(onde, {20, 20}),
                 {.fonte = Fontes::texto(900), .tamanho = 12, .cor = BRANCO});
    }
    void rota(Pintor& p) const {
        // The way starts at the hero and goes on over fixed tiles. The last point also bears the
        // "!" pin, so its index below must follow a change in their number.
        const Vec2 pontos[] = {no_mapa(heroi_),     no_mapa({536, 978}), no_mapa({549, 966}),
                               no_mapa({571, 966}), no_mapa({590, 985}), no_mapa({612, 988})};
        // A wide dark line under the dashed one keeps the way readable on light ground.
        p.linhas(pontos, BORDA.com_alfa(0.6), 6, {.redonda = true});
        p.linhas(pontos, "#ffd24a", 3, {.traco = 10, .vao = 7, .redonda = true});
        alfinete(p, pontos[5], "#d99a2b", "!");
    }
    void regioes(Pintor& p) const {
        const Valor zonas = dados().obter("game")["zones"], tabela = dados().obter("regions")["regions"];
        const Valor mundo = dados().obter("world");
        for (const Valor& r : tabela.elementos()) {
            // Two kinds of coordinates: a town's are in tiles, whereas a region's centre is a
            // share of the world, so 0.5 on 1000 tiles means tile 500.
            const Valor &vila = mundo["net"]["towns"][r["id"].vista()],
                        &c = mundo["regions"][r["id"].vista()]["center"];
            const Vec2 tile = vila.eh_lista() ? Vec2(vila[0].real(), vila[1].real() - 30)  // above its walls
                                              : Vec2(c[0].real(), c[1].real()) * mundo_.tamanho();
            // This lift is in points, after the conversion, and so stays the same at whatever
            // zoom.
            const Vec2 onde = no_mapa(tile) - Vec2(0, 24);
            if (!area().contem(onde)) continue;
            nome(p, r["name"].vista(), onde, zoom_ > 3 ? 17 : 13, "#fff4c9");
            // From afar the names are smaller and go without levels, which leaves them room. The
            // zone gives the levels their colour.
            if (zoom_ > 3)
                nome(p, frase("Nv %s–%s", r["levelMin"], r["levelMax"]), onde + Vec2(0, 18), 13,
                     Cor::de(zonas[r["zone"].vista()].vista()));
        }
    }
    // Whoever has something to sell or to ask for is a dot; the totems that carry one away are larger.
    void pessoas(Pintor& p) const {
        for (const Valor& n : lugares_["npcs"].elementos()) {
            // People are stored in world units, so dividing by the tile size comes before no_mapa.
            const Vec2 onde = no_mapa(Vec2(n["x"].real(), n["y"].real()) / Mundo::T);
            if (!area().contem(onde)) continue;
            const bool totem = JS::v(n["teleporte"]);
            // Totems show at every zoom, the others from 6 upwards, as their dots would crowd a
            // distant view.
            if (!totem && zoom_ < 6) continue;
            p.disco(onde, totem ? 8 : 4.5, BORDA),
                p.disco(onde, totem ? 6 : 3, totem ? Cor("#7fe3ff") : Cor("#ffe27a"));
        }
    }
    void caixa_borda(Pintor& p) const { borda_em_degraus(p, area(), 2, METAL_ESCURO, 2); }

    Vec2 heroi_, centro_;
    Textura mundo_;
    Valor lugares_;
    double zoom_ = 8;
    bool puxando_ = false;
};

// Whom one has pressed: who it is, and the way there.
void cartao_do_npc(Carta& mapa) {
    // A child of the map held to its lower left corner, not to a tile, so it stays put while the
    // land moves beneath it.
    auto& painel = mapa.criar<Painel>(moldura_hud({12, 12, 14, 12}));
    painel.prender({0, 1}, {12, -12});
    auto& linha = painel.criar<Linha>(12);
    linha.criar<Retrato>("CHR_IRACE_ATALHO_v01", 56);
    auto& c = linha.criar<Coluna>(1);
    rot(c, "Iracê Atalho", 15, TITULO, 800);
    rot(c, "Missões • Mata do Meio-Passo", 12, APAGADO);
    espaco(c, 4);
    botao(c, "Rastrear", {}, Tom::Principal);
}

}  // namespace

void esboco_mapa(JanelasHud& janelas, Coluna& corpo) {
    const Jogador* heroi = janelas.hud.jogo.jogador;
    auto& topo = corpo.criar<Fluxo>(12, 6);
    abas(topo, {{"mundo", "Mundo"}, {"lista", "Regiões (teste)"}}, "mundo", [](const std::string&) {
    }).crescer();
    const auto escolha = [&](std::vector<std::string> opcoes, int qual) {
        topo.criar<Escolha>(std::move(opcoes), qual).por_minimo({180, janelas.hud.toque ? 44.0 : 34.0});
    };
    escolha({"🔍 Procurar…", "Monstros", "Minérios", "Árvores", "Ervas"}, 4);
    escolha({"Flor-de-Brejo (Nv 13)", "Arruda-Azul (Nv 20)"}, 1);

    // Carta wants tiles, hence the division. Without a hero the map opens on a fixed tile.
    auto& mapa = corpo.criar<Carta>(heroi ? heroi->posicao / Mundo::T : Vec2(530, 990));
    const Vec2 tela = janelas.tamanho();
    // The height is what the screen leaves after a fixed share for the rest of the window: a touch
    // screen of 400 by 800 is upright, so the map gets 550.
    mapa.por_minimo({0, janelas.hud.toque ? tela.y - (tela.y > tela.x ? 250 : 200) : tela.y - 228});
    auto& botoes = mapa.criar<Coluna>(4);
    botoes.prender({1, 0}, {-10, 10});
    // The buttons are children of the map, so the reference their handlers hold to it doesn't
    // outlive it.
    const auto ferramenta = [&](const char* sinal, const char* dica, std::function<void()> f) {
        auto& b = botao(botoes, sinal, std::move(f));
        estilo_btn(b, 18, 2, 6).por_minimo({42, 38});
        b.por_dica(dica);
    };
    ferramenta("+", "Aproximar", [&mapa] { mapa.zoom(1.4); });
    ferramenta("−", "Afastar", [&mapa] { mapa.zoom(1 / 1.4); });
    ferramenta("◎", "Centralizar em mim", [&mapa] { mapa.em_mim(); });
    cartao_do_npc(mapa);

    auto& pe = *janelas.aberta("map")->pe;
    rot(pe, "Mata do Meio-Passo • zoom 8,0× • arraste para mover", 13, APAGADO);
    rot(pe, "2 região(ões): Serra do Cochilo, Mata do Meio-Passo", 13, OURO).crescer();
    const auto legenda = [&](Cor cor, const char* texto) {
        auto& l = pe.criar<Linha>(6);
        auto& ponto =
            l.criar<Painel>(Fundo{.caixa = {.fundo = cor, .borda = BORDA, .largura = 2, .raio = 6}});
        ponto.por_minimo({12, 12});
        ponto.encaixar(Encaixe::Inicio, Encaixe::Centro);
        rot(l, texto, 12, TEXTO);
    };
    // These repeat the colours used in Carta for the hero, the "B" pin, the totems and the "M"
    // pin. Change them in both places.
    legenda("#e8442b", "você"), legenda("#6cab48", "grupo"), legenda("#7fe3ff", "totem"),
        legenda("#b36bff", "masmorra");
}
