/*
 * Draws the name, life bar and state icons above a monster, and an ellipse on the ground under a
 * chosen figure. mostrar is to be called with the current monster before each drawing: it writes
 * the name, decides what is seen and sets the places that desenhar uses. It keeps a bare pointer
 * to the monster, so that record must live as long as the marks are drawn. Between calls,
 * ao_quadro lets the bar run down to the true share of life.
 */
#include "cliente/jogo/monstros/marcas_do_mob.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/combate/regras_combate.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double LARGURA = 34, ALTURA = 4, ICONE = 14, ENTRE_ICONES = 2;
constexpr double ESVAZIA = 1.2;  // of the bar, in a second
constexpr int PARTES = 32;
constexpr Cor MOLDURA = "#2a160b", ELITE = "#ffd24a";

Valor regra() { return dados().obter("game")["selecao"]; }

}  // namespace

MarcasDoMob::MarcasDoMob(const Mob& m) {
    firme = true;
    nome_ = &criar<Letreiro>();
    const bool fauna = JS::v(m.t["fauna"]);
    cheia_ = fauna ? "#f2d230" : m.elite ? "#ffb42a" : "#d74427";
    fundo_ = fauna ? "#5e4a0c" : "#6b1d12";
}

// What is much stronger than the hero has the colour of that danger.
void MarcasDoMob::escrever(const Mob& m) {
    const double heroi = estado().nivel_ref_monstro();
    const std::pair niveis(heroi, m.t["level"].real());
    // The lines are written anew only when the hero's level or the monster's has changed; a change
    // of the name alone goes unnoticed.
    if (std::exchange(niveis_, niveis) == niveis) return;
    const Valor s = regra();
    const std::string nome = m.t["name"].texto(), nivel = "Lv" + JS::texto(m.t["level"]);
    if (m.boss) {
        const Cor dele = misturar(Cor::de(m.t["cor"].vista(), ELITE), BRANCO, 0.35);  // on a floor like it
        nome_->linha(0, m.t["titulo"].texto() + " · Nv " + JS::texto(m.t["level"]),
                     Fontes::letra_do_mundo(11, dele, MOLDURA));
        nome_->linha(1, "♛ " + nome + " ♛", Fontes::letra_do_mundo(14, dele, MOLDURA, 4));
        return;
    }
    if (m.elite) {
        nome_->linha(0, nivel, Fontes::letra_do_mundo(12, ELITE, MOLDURA, 4));
        nome_->linha(1, "♛ " + nome + " ♛", Fontes::letra_do_mundo(15, ELITE, MOLDURA, 4));
        return;
    }
    // An animal keeps this colour at any level; for the others the difficulty against the hero
    // decides, with corNomeMonstro as the fallback.
    Cor cor = Cor::de(s["corNomeFauna"].vista(), "#f2d230");
    if (!JS::v(m.t["fauna"]))
        cor = Cor::de(RegrasCombate::dificuldade(heroi, m.t["level"].real(1))["cor"].vista(),
                      Cor::de(s["corNomeMonstro"].vista(), "#fff4c9"));
    nome_->linha(0, nome + " " + nivel, Fontes::letra_do_mundo(11, cor, MOLDURA));
}

void MarcasDoMob::mostrar(const Mob& m, bool perto, bool escolhido, bool calado) {
    m_ = &m;
    escrever(m);
    nome_->vez = escolhido ? 2 : m.elite ? 1 : -1;  // people are read before monsters
    const Valor s = regra();
    const bool sempre = s["vidaSempre"].logico(true), embaixo = s["vidaEmbaixoDoNome"].logico(true);
    // Near is required of all. With vidaSempre off, an unhurt monster shows no bar unless it is an
    // elite.
    com_barra_ = !m.boss && perto && (sempre || m.hp < m.max_hp || m.elite);  // a boss has one of its own
    nome_->visivel = m.boss || ((perto || m.elite) && !calado);
    // The icons hang on this too: with neither name nor bar, desenhar has nothing to show them on.
    visivel = nome_->visivel || com_barra_;
    posicao = m.pos;
    const double alto = m.altura();
    // Up is negative. At height 40 with the bar below the name, the name stands at -54 and the bar
    // at -50. With the bar above, the name is at -48 and the bar at -64, or -84 for an elite,
    // whose name has two lines.
    nome_->posicao = {0, -alto - (com_barra_ && embaixo ? 14 : 8)};
    barra_ = {-LARGURA / 2, embaixo ? -alto - 10 : -alto - (sempre ? (m.elite ? 44.0 : 24.0) : 6.0)};
}

// The floor of 1 keeps a maximum of 0 from dividing by zero.
double MarcasDoMob::parte() const { return std::clamp(m_->hp / std::max(1.0, m_->max_hp), 0.0, 1.0); }

void MarcasDoMob::ao_quadro(double dt) {
    // A loss runs down, a gain shows at once: from 1 to 0.4 the bar takes 0.6 / 1.2 = 0.5 s.
    if (m_) mostrada_ = std::max(parte(), mostrada_ - ESVAZIA * dt);
}

void MarcasDoMob::desenhar(Pintor& p) {
    if (!m_) return;
    if (com_barra_) {
        p.ret({barra_ - Vec2(1, 1), {LARGURA + 2, ALTURA + 2}}, MOLDURA);
        p.ret({barra_, {LARGURA, ALTURA}}, fundo_);
        // Painted between the ground and the true share, so it stays visible only where mostrada_
        // is still ahead of parte().
        p.ret({barra_, {LARGURA * mostrada_, ALTURA}}, "#ffe9c8");  // what was just lost
        p.ret({barra_, {LARGURA * parte(), ALTURA}}, cheia_);
    }
    icones(p, *m_);
}

// In the order of the states, above the name.
void MarcasDoMob::icones(Pintor& p, const Mob& m) const {
    std::vector<std::pair<Textura, double>> todos;
    const Valor nomes = dados().obter("game")["iconesEfeitos"];
    for (const RegraDeEstado& r : ESTADOS) {
        const double vezes = r.icone ? m.estados[r.estado] : 0;
        if (vezes <= 0) continue;
        // A state whose picture is not to be had takes no room in the row.
        if (Textura t = kit::tex(nomes[r.nome])) todos.emplace_back(std::move(t), vezes);
    }
    if (todos.empty()) return;
    // Three icons take 3 * 14 + 2 * 2 = 46 px, so the row starts at -23 and is centred over the
    // figure.
    const double n = static_cast<double>(todos.size()), largura = n * ICONE + (n - 1) * ENTRE_ICONES;
    Vec2 onde(-largura / 2, nome_->posicao.y - nome_->altura() - ICONE - 2);
    const Letra letra = Fontes::letra_do_mundo(9, BRANCO, MOLDURA, 2.5, true);
    for (const auto& [t, vezes] : todos) {
        p.imagem(t, Ret(onde, {ICONE, ICONE}));
        if (vezes > 1)
            ::escrever(p, "×" + fmt(vezes), Ret(onde + Vec2(0, 2), {ICONE + 3, ICONE}), letra, Alinhar::Fim,
                       Alinhar::Fim);
        onde.x += ICONE + ENTRE_ICONES;
    }
}

void AnelDeAlvo::por(const Mob& m) { por(m.pos + Vec2(0, m.bh / 2), m.altura()); }

void AnelDeAlvo::por(Vec2 pe, double altura, std::optional<Cor> cor) {
    cor_ = cor;
    const Valor a = regra()["anelChao"];
    const double alto = altura > 0 ? altura : 28;
    // The ring grows with the figure but not below the minimum: height 40 gives radii of 22 and 11
    // by the fallback values, height 20 gives 12 and 6.
    const double rx = std::max(a["minimoPx"].real(12), alto * a["largura"].real(0.55));
    raio_ = {rx, rx * a["achatado"].real(0.5)};
    posicao = pe - Vec2(0, 3);
    // Also shows the ring again after it was hidden, provided the settings have an active
    // anelChao.
    visivel = a.eh_dic() && a["ativo"].logico(true);
}

void AnelDeAlvo::desenhar(Pintor& p) {
    const Valor a = regra()["anelChao"];
    const Cor cor = cor_.value_or(Cor::de(a["cor"].vista(), "#ff3b30"));
    std::vector<Vec2> volta;
    // The first point is not repeated at the end; `fechada` closes the outline.
    for (int i = 0; i < PARTES; ++i) {
        const double ang = i * 2 * M_PI / PARTES;
        volta.emplace_back(raio_.x * std::cos(ang), raio_.y * std::sin(ang));
    }
    p.poligono(volta, cor.com_alfa(a["alphaFundo"].real(0.22)));
    p.linhas(volta, cor, a["linha"].real(2), {.fechada = true});
}
