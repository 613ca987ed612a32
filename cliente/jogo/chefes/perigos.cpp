/*
 * Keeps the zones a boss has laid, tests them against the hero's feet once a frame and paints them
 * in two layers. por stamps a zone with this object's clock; ao_quadro sorts the zones into those
 * that go on and those that are over, and lets the latter strike afterwards. desenhar paints
 * grounds, rims, arrows and the hero's ring low down, while Bordas, a second visual kept elsewhere
 * in the scene, repeats the rims faintly on top and draws the running wall. Picture and blow read
 * the same clock, so what is seen agrees with what hurts.
 */
#include "cliente/jogo/chefes/perigos.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/jogo.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr int NO_CHAO = -40, SOBRE_AS_FIGURAS = 40;
// The blow reaches 0.7 tile to either side of the front, while parede paints the wall 24 px wide:
// changing one leaves the other as it was.
constexpr double PAREDE = 0.7 * TILE, ALEM = 2 * TILE;  // half as thick; so far it runs on
constexpr Cor SOMBRA(0.1, 0, 0.03), BRASA = "#ffe3c2", AGUA = "#bae6fd";

// The hall above the gap, the gap, and the hall below it.
struct Parede {
    // The order of declaration matters, for members are built in it: brecha starts where cima
    // ends, and baixo where brecha ends. A hall from 0 to 400 with its gap at 150 and meia 40
    // gives 0 to 110, 110 to 190 and 190 to 400.
    Ret cima, brecha, baixo;
    Parede(const Zona& z, double x, double largura)
        : cima(x, z.sala.y, largura, z.brecha - z.meia - z.sala.y),
          brecha(x, cima.baixo(), largura, 2 * z.meia),
          baixo(x, brecha.baixo(), largura, z.sala.baixo() - brecha.baixo()) {}
};

// Here f is not clamped: below 1 the warning still fills up, from 1 on the wall is under way and
// its front comes from the zone's age.
void chao_da_onda(Pintor& p, const Zona& z, double f, double idade) {
    const Parede toda(z, z.sala.x, z.sala.w);
    p.ret(toda.brecha, SALVA.com_alfa(0.18));
    const double fim = z.vel > 0 ? z.sala.x : z.sala.direita();  // where it comes from
    for (const Ret& r : {toda.cima, toda.baixo}) {
        if (f < 1) {
            p.ret(r, SOMBRA.com_alfa(0.34));
            p.ret(r, VAI_DOER.com_alfa(0.14 + 0.16 * f));
            // The fill grows from the side the wall will come from: at f = 0.5 half the hall is
            // dark. The rectangle below takes the smaller x as its left edge, so one line serves
            // both directions.
            const double x = fim + (z.vel > 0 ? 1 : -1) * r.w * f;
            p.ret({std::min(fim, x), r.y, std::abs(x - fim), r.h}, VAI_DOER.com_alfa(0.34));
            p.linha({x, r.y}, {x, r.baixo()}, BRASA.com_alfa(0.85), 2);
        } else {
            const double x = z.frente(idade), atras = z.vel > 0 ? -1 : 1;
            p.ret(r, VAI_DOER.com_alfa(0.12));
            for (int i = 4; i >= 1; --i)  // its wake
                p.ret(Ret::ao_redor({x + atras * i * 16, r.meio().y}, {20, r.h}), AGUA.com_alfa(0.3 / i));
        }
    }
}

void parede(Pintor& p, const Zona& z, double idade) {
    const Parede onde(z, z.frente(idade) - 12, 24);
    for (const Ret& r : {onde.cima, onde.baixo}) {
        p.ret(r.crescido(3), SOMBRA.com_alfa(0.35));
        p.ret(r, AGUA.com_alfa(0.85));
        p.ret(Ret::ao_redor(r.meio(), {8, r.h}), BRANCO);
        // The drops slide down at 90 px a second and start over after 26 px, which is also the gap
        // between them, so no jump is seen.
        for (double y = r.y + std::fmod(idade * 90, 26); y < r.baixo(); y += 26)
            p.disco({r.meio().x + 9 * std::sin(y * 0.7 + idade * 9), y}, 5, BRANCO.com_alfa(0.8));
    }
}

// What has already happened and stays: a puddle that burns, a place that holds the feet.
void que_fica(Pintor& p, const Zona& z, double f) {
    const bool poca = z.forma == Zona::Poca;
    const Cor cor = poca ? Cor("#b8e23c") : Cor("#cbb8ff");
    // Full strength until the last sixth of its time, then down to nothing: at f = 0.9 it is 0.6.
    const double some = std::min(1.0, (1 - f) * 6), raio = z.area.raio;
    p.disco(z.area.onde, raio, cor.com_alfa(0.16 * some), cor.com_alfa(0.38 * some));
    p.anel(z.area.onde, raio, SOMBRA.com_alfa(0.45 * some), 4);
    p.anel(z.area.onde, raio, cor.com_alfa(0.9 * some), 1.5);
    // In a puddle the ring runs outward and starts again, six times in its life; in the other kind
    // it swells and shrinks.
    const double onda = poca ? std::fmod(f * 6, 1.0) : std::abs(std::sin(f * 12));
    p.anel(z.area.onde, raio * (0.35 + 0.6 * onda), cor.com_alfa(0.7 * some * (1 - onda * 0.6)), 1.5);
}

void chao(Pintor& p, const Zona& z, double idade) {
    const double f = std::clamp((idade - z.nasce) / z.dura, 0.0, 1.0);
    if (z.forma == Zona::Area) return pintar_chao(p, z.area, VAI_DOER, f);
    if (z.forma == Zona::Sala) {
        // The floor itself beats faster and faster.
        const double bate = std::abs(std::sin(f * f * 14));
        p.ret(z.sala, SOMBRA.com_alfa(0.2));
        return p.ret(z.sala, VAI_DOER.com_alfa(0.1 + 0.26 * bate));
    }
    // The wave gets its share of time unclamped, because chao_da_onda tells warning from running
    // by whether it has passed 1.
    z.forma == Zona::Onda ? chao_da_onda(p, z, (idade - z.nasce) / z.dura, idade) : que_fica(p, z, f);
}

void borda(Pintor& p, const Zona& z, double idade, double forca) {
    const double f = std::clamp((idade - z.nasce) / z.dura, 0.0, 1.0);
    if (z.forma == Zona::Area) return pintar_beira(p, z.area, VAI_DOER, f, forca);
    if (z.forma == Zona::Sala) return p.contorno(z.sala, VAI_DOER.apagada(forca), 4);
    // Puddles and places that hold the feet have their rims from que_fica already.
    if (z.forma != Zona::Onda) return;
    const Ret brecha = Parede(z, z.sala.x, z.sala.w).brecha;
    p.contorno(brecha.crescido(2), SOMBRA.com_alfa(0.7 * forca), 5);
    p.contorno(brecha, SALVA.apagada(forca), 2.5);
}

// The gap may lie beyond the screen: arrows beside him show the way.
void para_a_brecha(Pintor& p, const Zona& z, Vec2 eu, double idade) {
    const double falta = z.brecha - eu.y, lado = falta > 0 ? 1 : -1;
    // No arrows once he is level with the gap, or once the wall has struck him, which empties fim.
    if (z.forma != Zona::Onda || std::abs(falta) <= z.meia || !z.fim) return;
    for (int i = 0; i < 3; ++i) {
        const Vec2 ponta = eu + Vec2(0, lado * (34 + 15 * i));
        // Each arrow lags one radian behind the one nearer to him, so the gleam runs away from
        // him, towards the gap.
        const double brilho = 0.45 + 0.55 * std::max(0.0, std::sin(idade * 9 - i));
        const std::vector<Vec2> seta{ponta - Vec2(14, lado * 9), ponta, ponta + Vec2(14, -lado * 9)};
        p.linhas(seta, SOMBRA.com_alfa(0.7 * brilho), 8);
        p.linhas(seta, SALVA.com_alfa(brilho), 4);
    }
}

// Among ten heroes one finds oneself by it.
void meus_pes(Pintor& p, Vec2 onde) {
    const auto g = p.com(Transforma::mover(onde) * Transforma::escalar(Vec2(1, 0.55)));
    p.disco({}, 17, Cor(1, 1, 1, 0.18));
    p.anel({}, 17, Cor(0, 0, 0, 0.55), 6);
    p.anel({}, 17, "#f4fbff", 3);
}

}  // namespace

// The wall waits one tile outside the hall until its warning is over. Born at 10 with dura 2 and
// vel 300, it has come 300 px by 13.
double Zona::frente(double idade) const {
    return (vel > 0 ? sala.x - TILE : sala.direita() + TILE) + vel * std::max(0.0, idade - nasce - dura);
}

class Perigos::Bordas : public Visual {
  public:
    explicit Bordas(const Perigos& de) : de_(de) { ordem = SOBRE_AS_FIGURAS; }
    void desenhar(Pintor& p) override {
        if (!de_) return;
        const double idade = de_->idade();
        for (const Zona& z : de_->zonas_) {
            borda(p, z, idade, 0.4);
            if (z.forma == Zona::Onda && idade > z.nasce + z.dura) parede(p, z, idade);
        }
    }

  private:
    Ref<const Perigos> de_;
};

Perigos::Perigos(Jogo& jogo) : jogo_(jogo) {
    nome = "Perigos";
    ordem = NO_CHAO;
    bordas_ = jogo.cena().nomes->criar<Bordas>(*this);
}
// Bordas was created under the scene's names and not under this object, so it has to be freed from
// here.
void Perigos::ao_sair() {
    if (bordas_) bordas_->liberar();
}

// Whatever nasce the caller has set is replaced: a zone's time begins when it is laid.
void Perigos::por(Zona z) {
    z.nasce = idade();
    zonas_.push_back(std::move(z));
}

// Steps on it, or is struck by it; true when it is over.
bool Perigos::acabou(Zona& z, Vec2 heroi) {
    const double t = idade(), passou = t - z.nasce;
    if (z.forma == Zona::Onda) {
        if (passou < z.dura) return false;
        const double x = z.frente(t);
        const bool pega = std::abs(heroi.x - x) < PAREDE && std::abs(heroi.y - z.brecha) > z.meia &&
                          heroi.y > z.sala.y && heroi.y < z.sala.baixo();
        // fim is emptied before it is called, so the wall strikes once although he may be within
        // its reach for several frames. It runs on to its end, but doi and the arrows take no more
        // notice of it.
        if (pega && z.fim) std::exchange(z.fim, {})(true);
        return z.vel > 0 ? x > z.sala.direita() + ALEM : x < z.sala.x - ALEM;
    }
    if (z.pisou && z.area.contem(heroi)) z.pisou();
    return passou >= z.dura;
}

// The zones are widened by folga and then asked about the point. For a wall it is the gap that
// counts, wherever the wall is by now: with meia 40 and folga 10, one must be within 30 px of the
// gap's middle.
bool Perigos::doi(Vec2 p, double folga) const {
    return std::ranges::any_of(zonas_, [&](const Zona& z) {
        // It strikes wherever one stands, so no spot would be better than another.
        if (z.forma == Zona::Sala) return false;
        if (z.forma == Zona::Onda) return z.fim && std::abs(p.y - z.brecha) > z.meia - folga;
        Mira m = z.area;
        m.raio += folga, m.livre -= folga, m.meia += folga, m.longe += m.longe > 0 ? folga : 0;
        // To push a cone's sides outward its tip goes back by folga / sin(cone): for 10 px and a
        // sine of 0.5, that is 20 px. The reach grows once more to make up for part of it.
        if (m.cone > 0) m.onde = m.onde - Vec2::do_angulo(m.ang, folga / std::sin(m.cone)), m.longe += folga;
        return m.contem(p);
    });
}

void Perigos::ao_quadro(double) {
    // What strikes may lay something new.
    const Vec2 heroi = jogo_.jogador->posicao;
    // The list is emptied before the loop, since pisou and the wall's blow are called inside it
    // and may call por: their new zones then land in zonas_ and do not disturb the walk through
    // estas.
    std::vector<Zona> estas = std::exchange(zonas_, {}), fim;
    for (Zona& z : estas) (acabou(z, heroi) ? fim : zonas_).push_back(std::move(z));
    // These blows come after the sorting, from a local list, so they too may lay new zones. A wall
    // is left out: it has struck on its way or has missed him.
    for (const Zona& z : fim)
        if (z.fim && z.forma != Zona::Onda) z.fim(z.forma == Zona::Sala || z.area.contem(heroi));
}

void Perigos::desenhar(Pintor& p) {
    // All grounds first: where two meet, both edges are seen.
    const double t = idade();
    for (const Zona& z : zonas_) chao(p, z, t);
    for (const Zona& z : zonas_) borda(p, z, t, 1);
    for (const Zona& z : zonas_) para_a_brecha(p, z, jogo_.jogador->posicao, t);
    meus_pes(p, jogo_.jogador->posicao);
}
