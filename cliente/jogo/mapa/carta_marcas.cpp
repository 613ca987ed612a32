// Everything that stands on the map of the world, from below.
#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/carta.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/ponto.h"

using namespace kit;
using marcas::escrito;

namespace {

// From which zoom on something is shown.
constexpr double REGIOES = 1.8, NIVEIS = 3, PONTES = 1.5, FAZENDAS = 2, CAIS = 2.5, GENTE = 6;
constexpr double NOMES_DE_TODOS = 14;  // a whole town's names need room
constexpr Cor ACHADO = "#ffd640", VOCE = "#e8442b";
constexpr double ACIMA_DA_VILA = 30;  // tiles: over its walls

struct Continente {
    const char* nome;
    Vec2 onde;  // shares of the world
};
// Multiplied by the size of the world: {0.5, 0.2} in 1000 × 800 tiles is tile (500, 160).
constexpr Continente CONTINENTES[] = {{"ZAVIVU", {0.2, 0.5}},
                                      {"VYRTHEN", {0.5, 0.2}},
                                      {"REREZ", {0.8, 0.53}},
                                      {"Ilha Trucaí", {0.49, 0.8}},
                                      {"Ilha Sombria", {0.85, 0.15}}};

// From -1 to 1 and back in about 2.5 units of the stage's clock (2π × 0.4). As they share the
// clock, the marks beat together.
double pulso() { return std::sin(palco().tempo() / 0.4); }

// What was looked for: golden, and never quite still.
void achado(Pintor& p, Vec2 onde, double raio, Cor cor) {
    // A radius of 8 swings between 6.8 and 9.2. The dark ring goes first and is wider, so the
    // coloured one keeps a rim against light land.
    const double r = raio + 1.2 * pulso();
    p.disco(onde, r, cor.com_alfa(0.35));
    p.anel(onde, r, marcas::ESCURO, 4);
    p.anel(onde, r, cor, 2);
}

}  // namespace

// What is called later covers what came before, so the order here is the order of the layers:
// people over the pins of the routes, the hero over the found regions, and the names of the routes
// over everything.
void Carta::marcar(Pintor& p) const {
    nomes_da_terra(p);
    cidades(p);
    for (const MarcaDeMapa& m : janelas_.hud.social->marcas())
        if (const Vec2 onde = mapa()(m.tile); !fora(onde, 20)) {
            marcas::alfinete(p, onde, marcas::GRUPO, marcas::inicial(m.nome), 10);
            escrito(p, m.nome, onde - Vec2(0, 19), 13);
        }
    if (jogo_.veiculos)
        if (const auto v = jogo_.veiculos->marca()) {
            marcas::alfinete(p, mapa()(v->tile), marcas::VEICULO, v->glifo, 10);
            escrito(p, v->nome, mapa()(v->tile) - Vec2(0, 19), 13);
        }
    aguas(p);
    achados(p);
    rotas(p);
    // Both lists are fetched together, so neither is drawn unless both objects are there.
    if (jogo_.masmorras && jogo_.esgoto)
        for (const auto& lista : {jogo_.masmorras->marcas(), jogo_.esgoto->marcas()})
            for (const MarcaDeMapa& m : lista)
                if (const Vec2 onde = mapa()(m.tile); !fora(onde, 20)) {
                    marcas::alfinete(p, onde, m.cor, m.glifo, 10);
                    escrito(p, m.nome, onde - Vec2(0, 19), 13);
                }
    pessoas(p);
    regioes_achadas(p);
    if (const auto eu = heroi()) {
        const Vec2 onde = mapa()(*eu);
        p.disco(onde, 10 + 2 * std::sin(palco().tempo() / 0.3), BRANCO.com_alfa(0.35));
        // Each disc is smaller than the one before, which leaves rings: 1 pixel of border, 2 of
        // white, and a core of 5.5.
        p.disco(onde, 8.5, BORDA);
        p.disco(onde, 7.5, BRANCO);
        p.disco(onde, 5.5, Cor::de(dados().obter("game")["mapaMundo"]["corJogador"].vista(), VOCE));
    }
    nomes_das_rotas(p);
}

void Carta::nomes_da_terra(Pintor& p) const {
    const NoMapa m = mapa();
    // Far out only the continents are named, in letters that grow with the map: 1020 pixels of
    // width give 30.
    if (vista_.zoom < REGIOES) {
        for (const Continente& c : CONTINENTES)
            escrito(p, c.nome, m(c.onde * terra_.tamanho()), std::round(tamanho().x / 34), "#fff4c9", 900);
        return;
    }
    const Valor mundo = dados().obter("world"), zonas = dados().obter("game")["zones"];
    for (const auto& [id, r] : mundo["regions"].itens()) {
        const Valor& vila = mundo["net"]["towns"][id];
        // Towns are given in tiles, centres as shares of the world, so only the latter are
        // multiplied. A town at (400, 300) puts the name at tile (400, 270); a centre of (0.4,
        // 0.3) in 1000 × 1000 tiles puts it at (400, 300). The 24 taken off below are pixels and
        // stay the same at any zoom.
        const Vec2 tile = vila.eh_lista() ? ponto_de(vila) - Vec2(0, ACIMA_DA_VILA)
                                          : ponto_de(r["center"]) * terra_.tamanho();
        const Vec2 onde = m(tile) - Vec2(0, 24);
        // Where something was found, its circle bears the name.
        if (fora(onde, 60) || std::ranges::count(achados_.regioes, id, &Achados::Regiao::id)) continue;
        const bool perto = vista_.zoom >= NIVEIS;
        escrito(p, r["name"].vista(), onde, perto ? 17 : 12, "#fff4c9");
        const Valor regiao = Lugares::regiao(id);
        // The colour of the region's zone, or grey when the settings have none for it.
        const Cor zona = Cor::de(zonas[regiao["zone"].vista()].vista(), "#888888");
        const auto [de, ate] = Lugares::faixa(regiao);
        if (perto) escrito(p, frase("Nv %s–%s", de, ate), onde + Vec2(0, 18), 13, zona);
    }
}

// From near a town is seen itself.
void Carta::cidades(Pintor& p) const {
    if (vista_.zoom >= GENTE) return;
    const NoMapa m = mapa();
    const Valor capitais = dados().obter("cities")["capitals"];
    for (const auto& [id, vila] : dados().obter("world")["net"]["towns"].itens()) {
        const Vec2 onde = m(ponto_de(vila));
        if (fora(onde, 20)) continue;
        const bool capital =
            std::ranges::any_of(capitais.itens(), [&](const auto& c) { return c.valor.vista() == id; });
        // Squares grow slowly with the zoom: a capital has 7.6 pixels at zoom 1 and 10 at 5,
        // another town 4.3 and 5.5.
        const double lado =
            capital ? std::min(18.0, 7 + 0.6 * vista_.zoom) : std::min(10.0, 4 + 0.3 * vista_.zoom);
        const Ret caixa = Ret::ao_redor(onde, {lado, lado});
        p.ret(caixa.crescido(2), marcas::ESCURO);
        p.ret(caixa, capital ? Cor("#e8c24a") : Cor("#f3e3b0"));
        // Nearer, the region's name says it.
        if (capital && vista_.zoom >= 1.2 && vista_.zoom < REGIOES)
            escrito(p, Lugares::nome_da_regiao(id), onde + Vec2(0, lado + 6), 12);
    }
}

void Carta::aguas(Pintor& p) const {
    const NoMapa m = mapa();
    if (vista_.zoom >= CAIS)
        for (const Valor& c : dados().obter("world")["net"]["fishing"].elementos()) {
            // The shift is in tiles and so grows with the zoom: at 4 pixels a tile it is 56 × 40
            // pixels.
            const Vec2 onde = m(ponto_de(c) + Vec2(14, 10));
            if (!fora(onde, 20))
                escrito(p, "⚓", onde, std::round(std::min(18.0, 10 + 0.8 * vista_.zoom)), BRANCO);
        }
    if (vista_.zoom >= PONTES)
        for (const Vec2 t : marcas::pontes())
            if (!fora(m(t), 10)) marcas::ponte(p, m(t), std::min(10.0, 3 + 0.5 * vista_.zoom));
}

void Carta::achados(Pintor& p) const {
    const NoMapa m = mapa();
    const BuscaNoMapa& busca = janelas_.estado<BuscaNoMapa>();
    // Puts a name above its mark, clear of the radius, in letters from 10 up to 16: zoom 4 gives
    // 12.
    const auto dito = [&](std::string_view texto, Vec2 onde, double raio, Cor cor) {
        escrito(p, texto, onde - Vec2(0, raio + 10), std::round(10 + std::min(6.0, 0.5 * vista_.zoom)), cor);
    };
    if (vista_.zoom >= FAZENDAS)
        for (const marcas::Fazenda& f : marcas::fazendas(jogo_)) {
            Ret onde = m(f.tiles);
            // A field 10 tiles wide at 0.2 pixels a tile would be 2 pixels; it is widened to 3 so
            // as not to vanish. Whether it is in view is asked of the whole rectangle, since its
            // corner may lie outside while the rest shows.
            onde.w = std::max(3.0, onde.w), onde.h = std::max(3.0, onde.h);
            if (onde.cruza(area())) marcas::fazenda(p, onde, f.minha);
        }
    // 5.7 at zoom 1, 8.5 at 5, and 13 from about 11.4 on.
    const double raio = 5 + std::min(8.0, 0.7 * vista_.zoom);
    for (const Achados::Cardume& c : achados_.cardumes)
        if (const Vec2 onde = m(c.tile); !fora(onde, 20)) {
            achado(p, onde, raio, ACHADO);
            if (vista_.zoom >= 1.5) dito(c.texto, onde, raio, ACHADO);
        }

    // These two searches mark the teleporters among the people found below, so the plain marks are
    // left out to avoid drawing them twice.
    const bool ja = busca.tipo == "npcs" && (busca.item == "teleporte" || busca.item == "todos");
    if (!ja && dados().obter("game")["mapaMundo"]["teleportadores"]["sempre"].logico(true))
        for (const marcas::Pessoa& t : gente_)
            if (t.totem && !fora(m(t.tile), 20))
                marcas::totem(p, m(t.tile), 3 + std::min(4.0, 0.5 * vista_.zoom));

    for (const Ret& a : achados_.areas) {
        Ret onde = m(a);
        onde.w = std::max(4.0, onde.w), onde.h = std::max(4.0, onde.h);
        if (!onde.cruza(area())) continue;
        p.ret(onde, ACHADO.com_alfa(0.45));
        // One pixel further out and thicker, so a dark rim is left round the golden line drawn
        // next.
        p.contorno(onde.crescido(1), marcas::ESCURO, 3);
        p.contorno(onde, ACHADO, 1);
    }
    // Only the names wait for this zoom; the rings are drawn at any.
    const double nomes_desde = busca.item == "todos" ? NOMES_DE_TODOS : 1.5;
    for (const marcas::Pessoa& q : achados_.pessoas)
        if (const Vec2 onde = m(q.tile); !fora(onde, 20)) {
            const Cor cor = q.totem ? marcas::cor_do_totem() : ACHADO;
            achado(p, onde, raio - 1, cor);
            if (vista_.zoom < nomes_desde) continue;
            dito(q.totem ? "Teleportador • " + Lugares::nome_da_regiao(q.regiao) : q.nome, onde, raio, cor);
        }
}

void Carta::rotas(Pintor& p) const {
    const NoMapa m = mapa();
    for (const GuiaMissao::Rota& r : marcas::rotas(jogo_, "mapa")) {
        // Drawn without asking fora(): a way whose end lies outside may still cross the map.
        marcas::caminho(p, m, r.pontos, r.cor);
        if (r.pessoa) continue;  // stands among the people
        marcas::alfinete(p, m(r.alvo), r.cor, r.glifo, 10);
    }
}

// Over the dots of the people who stand there, and whole also at the map's edge.
void Carta::nomes_das_rotas(Pintor& p) const {
    constexpr double LETRA = 13, BEIRA = 6;
    if (vista_.zoom < NIVEIS) return;
    for (const GuiaMissao::Rota& r : marcas::rotas(jogo_, "mapa")) {
        Vec2 onde = mapa()(r.alvo);
        if (r.pessoa || fora(onde, 20)) continue;
        // Half the name and a margin. A name 80 pixels wide gives 46, so on a map of 800 its
        // middle stays between 46 and 754. The max below keeps the bounds in order when the map is
        // narrower than the name.
        const double metade = Fontes::letra_do_mundo(LETRA, r.cor).largura(r.nome) / 2 + BEIRA;
        onde.x = std::clamp(onde.x, metade, std::max(metade, tamanho().x - metade));
        escrito(p, r.nome, onde + Vec2(0, 19), LETRA, r.cor);
    }
}

void Carta::pessoas(Pintor& p) const {
    const Valor como = dados().obter("game")["rastreioNpc"];
    // Both switches count as on when the settings leave them out. Either one switched off hides
    // the tracked person too.
    if (!como.eh_dic() || !como["ativo"].logico(true) || !como["mapaTodosNpcs"].logico(true)) return;
    const NoMapa m = mapa();
    const std::string rastreada = config().s["npcRastreado"].texto();
    const Cor cor = Cor::de(como["cor"].vista(), "#3da5ff");
    const double raio = JS::ou(como["raioPontoMapaPx"], 3.2);
    // Only remembered in the loop and drawn after it, so that the pin lies over the dots. It stays
    // null when the tracked person is out of view.
    const marcas::Pessoa* ele = nullptr;
    const auto caminhos = marcas::rotas(jogo_, "mapa");
    const auto espera = [&](const marcas::Pessoa& q) {  // a way ends at him: its mark says enough
        return std::ranges::any_of(caminhos, [&](const auto& r) { return r.alvo.distancia(q.tile) < 1; });
    };
    for (const marcas::Pessoa& q : gente_) {
        if (q.totem || fora(m(q.tile), 8)) continue;
        // Asked before the zoom and the routes, so the tracked person is marked from far away too,
        // and also where a way ends.
        if (q.id == rastreada) {
            ele = &q;
        } else if (vista_.zoom >= GENTE && !espera(q)) {
            p.disco(m(q.tile), raio + 1.5, BORDA);
            p.disco(m(q.tile), raio, Cor::de(como["corNpcMapa"].vista(), "#ffe27a"));
        }
    }
    const double letra = std::round(11 + std::min(4.0, 0.4 * vista_.zoom));
    if (ele) {
        const Vec2 onde = m(ele->tile);
        p.disco(onde, 12 + 1.2 * pulso(), cor.com_alfa(0.33));
        marcas::alfinete(p, onde, cor, JS::ou(como["glifo"], "N"), 9);
        escrito(p, ele->nome, onde - Vec2(0, 18), letra, cor);
    }
    // No zoom is asked here: somebody picked at zoom 8 keeps ring and name when the map goes back
    // to 2. The tracked one already has a pin and a name.
    for (const marcas::Pessoa& q : gente_)
        if (&q != ele && !q.totem && (q.id == apontada_ || q.id == escolhida_) && !fora(m(q.tile), 8)) {
            p.anel(m(q.tile), raio + 3, BRANCO, 2);
            escrito(p, q.nome, m(q.tile) - Vec2(0, 16), letra);
        }
}

void Carta::regioes_achadas(Pintor& p) const {
    const NoMapa m = mapa();
    const Valor regioes = dados().obter("world")["regions"];
    for (const Achados::Regiao& r : achados_.regioes) {
        // In a sea it is on an islet.
        const Valor &la = regioes[r.id], &ilha = la["ilha"], &meio = ilha.eh_lista() ? ilha : la["center"];
        if (!meio.eh_lista()) continue;
        const Vec2 onde = m(ponto_de(meio) * terra_.tamanho());
        // An islet brings its own radius, in tiles, as the third number of its list; for the
        // others Terra knows it. At least 10 pixels are drawn: 30 tiles at 0.2 pixels a tile would
        // be 6. The circle breathes by 4 percent, so 100 goes from 96 to 104.
        const double tiles = ilha.eh_lista() ? ilha[2].real() : terra_.raio(r.id),
                     raio = std::max(10.0, tiles * m.ppt) * (1 + 0.04 * pulso());
        // The middle may lie outside while the circle still reaches in, hence the radius in the
        // margin; the 80 leave room for the names.
        if (fora(onde, raio + 80)) continue;
        p.disco(onde, raio, ACHADO.com_alfa(0.16));
        p.anel(onde, raio, marcas::ESCURO, 4);
        p.anel(onde, raio, ACHADO, 2.5);
        escrito(p, Lugares::nome_da_regiao(r.id), onde, std::round(12 + std::min(6.0, vista_.zoom)), ACHADO);
        if (vista_.zoom >= 2)
            escrito(p, r.o_que, onde + Vec2(0, 14 + std::min(6.0, vista_.zoom)),
                    std::round(11 + std::min(4.0, 0.6 * vista_.zoom)), ACHADO);
    }
}
