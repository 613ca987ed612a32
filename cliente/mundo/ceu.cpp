/*
 * Paints the tints, the night film, the sand veils and the particles of the weather, from pictures
 * it computes itself. `ao_entrar` builds these children once, and the other methods reach them
 * through plain pointers, so nothing may be asked of the sky before it has entered. `tarde` and
 * `noite` pass colours and lights straight on, while `tempo` keeps the weather in `qual_`, from
 * which `emitir` switches the particles. `ao_quadro` fits the particles to the screen again and
 * lets the sand come in gusts.
 */
#include "cliente/mundo/ceu.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "motor/palco/palco.h"
#include "motor/palco/particulas.h"
#include "motor/palco/pintor.h"
#include "motor/palco/vista.h"

namespace {

constexpr int CAMADA = 10;                    // over the world, under its colours
constexpr int ATE_ONDE_ESCURECE = 40;         // names and numbers over the world are read at night too
constexpr double ALTURA_DE_REFERENCIA = 540;  // of the screen for which the particles are meant
constexpr Cor COR_DA_NEVOA{0.81, 0.6, 0.32};

Cor8 oito(Cor c) {
    const auto canal = [](float v) {
        return static_cast<uint8_t>(std::lround(std::clamp(v, 0.0F, 1.0F) * 255));
    };
    return {canal(c.r), canal(c.g), canal(c.b), canal(c.a)};
}

// A spot of light: full in the middle, 0.6 halfway, nothing at the edge.
Imagem clarao() {
    constexpr int LADO = 128;
    Imagem luz(LADO, LADO);
    for (int y = 0; y < LADO; ++y)
        for (int x = 0; x < LADO; ++x) {
            // Measured from the middle of each pixel, with 1 at the edge of the circle. Both
            // slopes meet at 0.6 where d is 0.5; in the corners d passes 1, and `max` keeps the
            // opacity from going negative.
            const double d = Vec2(x + 0.5 - LADO / 2.0, y + 0.5 - LADO / 2.0).comprimento() / (LADO / 2.0);
            luz.em(x, y) = oito(BRANCO.com_alfa(d < 0.5 ? 1 - 0.8 * d : std::max(0.0, 1.2 * (1 - d))));
        }
    return luz;
}

// It falls a little to the left.
Imagem pingo() {
    constexpr int ALTO = 14;
    Imagem p(3, ALTO);
    // The upper half is set one column to the right, which is why a drop two pixels wide needs a
    // picture of three.
    for (int y = 0; y < ALTO; ++y)
        for (int x = 0; x < 2; ++x) p.em(x + (y < ALTO / 2), y) = oito(Cor(0.66, 0.78, 1, 0.8));
    return p;
}

Imagem floco() {
    Imagem f(6, 6);
    const auto bloco = [&](int x0, int x1, int y0, int y1, Cor cor) {
        for (int y = y0; y <= y1; ++y)
            for (int x = x0; x <= x1; ++x) f.em(x, y) = oito(cor);
    };
    const Cor borda(0.5, 0.58, 0.72, 0.9);
    // Two crossed blocks make a square without its corners. The white ones come second because
    // they paint over the border.
    bloco(1, 4, 0, 5, borda), bloco(0, 5, 1, 4, borda);
    bloco(2, 3, 1, 4, BRANCO), bloco(1, 4, 2, 3, BRANCO);
    return f;
}

Imagem risco() {
    Imagem r(120, 3);
    // Forty steps of three pixels: the opacity follows half a sine wave, from 0 at the left end to
    // 0.35 at k = 20 and down again.
    for (int k = 0; k < 40; ++k)
        for (int x = 3 * k; x < 3 * k + 3; ++x)
            r.em(x, 0) = r.em(x, 1) = oito(Cor(0.94, 0.81, 0.58, 0.35 * std::sin(PI * k / 40)));
    return r;
}

// Clouds of sand that join at their edges.
Imagem poeira() {
    constexpr int LADO = 128;
    std::vector<double> alfa(static_cast<size_t>(LADO) * LADO);
    for (int k = 0; k < 70; ++k) {
        // Multiples and remainders scatter the clouds the same way in every run. For k = 1 the
        // centre is (97, 53), rx is 25 + 31 = 56 and ry is 4 + 17 % 11 = 10.
        const int cx = 97 * k % LADO, cy = 53 * k % LADO, rx = 25 + 31 * k % 45, ry = 4 + 17 * k % 11;
        for (int y = -ry; y <= ry; ++y)
            for (int x = -rx; x <= rx; ++x) {
                const double d = std::hypot(static_cast<double>(x) / rx, static_cast<double>(y) / ry);
                if (d >= 1) continue;
                // What leaves one side comes in at the other, so the picture can be repeated
                // without a seam. Adding LADO once is enough to stay above zero, since rx is at
                // most 69 and ry at most 14.
                double& a = alfa[static_cast<size_t>((cy + y + LADO) % LADO * LADO + (cx + x + LADO) % LADO)];
                a = std::min(0.5, a + 0.2 * (1 - d));
            }
    }
    Imagem p(LADO, LADO);
    for (size_t i = 0; i < alfa.size(); ++i) p.dados()[i] = oito(Cor(0.84, 0.65, 0.38, alfa[i]));
    return p;
}

Particulas& chover(Visual& em, const Imagem& imagem, int quantas, double vida_s, Vec2 direcao,
                   double abertura, Particulas::Faixa velocidade, Particulas::Faixa tamanho) {
    auto& p = em.criar<Particulas>(nova_textura(imagem));
    p.quantas = quantas, p.vida_s = vida_s, p.direcao = direcao, p.abertura = abertura;
    p.velocidade = velocidade, p.tamanho = tamanho;
    // Nothing flies until `emitir` finds that its weather has come.
    p.emitindo = false;
    return p;
}

}  // namespace

// The window as a rectangle of the world; empty for pictures of other parts of it, where the sky is clear.
static Ret janela_do_mundo(Palco& palco, const Pintor& p) {
    const Ret janela = palco.camera() ? palco.camera()->visivel() : Ret();
    return p.visivel().canto().distancia(janela.canto()) < 1 ? janela : Ret();
}

// One colour over everything, or over the world but under its names.
class Ceu::Tinta : public Visual {
  public:
    Cor cor = TRANSPARENTE;
    void sob_os_nomes() { camada = 0, ordem = ATE_ONDE_ESCURECE; }
    void desenhar(Pintor& p) override {
        // On a layer of its own the colour is laid out in screen points; on layer 0 it is drawn in
        // the world and needs the window's rectangle there.
        if (cor.a > 0) p.ret(camada ? Ret({}, palco().tamanho()) : janela_do_mundo(palco(), p), cor);
    }
};

class Ceu::Noite : public Visual {
  public:
    Noite() {
        camada = 0;
        ordem = ATE_ONDE_ESCURECE;
        material = Material("noite");
        material.por("luz", nova_textura(clarao(), Feitio::Dados));
        visivel = false;
    }
    void escurecer(Cor cor, std::span<const Clima::Lume> lumes) {
        visivel = cor.a > 0.005;
        // An invisible film keeps the values of its last night; they are set anew before it shows
        // again.
        if (!visivel) return;
        // Red, green, blue and opacity here hold a place, a radius and a strength.
        std::array<Cor, Clima::MAXIMO> furos, brilhos, cores;
        // The material gets at most MAXIMO lights and is told how many count. Those further back
        // in the list are dropped, so its order matters.
        const size_t n = std::min(lumes.size(), Clima::MAXIMO);
        for (size_t i = 0; i < n; ++i) {
            const auto& l = lumes[i];
            furos[i] = {l.onde.x, l.onde.y, l.raio, l.forca};
            brilhos[i] = {l.onde.x, l.onde.y, l.brilho_raio, l.brilho};
            cores[i] = l.cor;
        }
        material.por("cor_noite", cor).por("tela", palco().tamanho());
        material.por("n_furos", static_cast<double>(n)).por("n_brilhos", static_cast<double>(n));
        material.por("furo", furos).por("brilho", brilhos).por("brilho_cor", cores);
    }
    void desenhar(Pintor& p) override { p.ret(janela_do_mundo(palco(), p), BRANCO); }
};

class Ceu::Veu : public Visual {
  public:
    Veu(const Textura& t, Vec2 tamanho, double velocidade)
        : textura_(t), tamanho_(tamanho), velocidade_(velocidade) {
        camada = 0;
        ordem = ATE_ONDE_ESCURECE;
    }
    void andar(double dt, double y) {
        // Shifting by a whole tile changes nothing to the eye, so the offset stays small. With a
        // tile 256 wide, -250 less 9.6 becomes -3.6.
        desvio_.x = std::fmod(desvio_.x - velocidade_ * dt, textura_.largura() * tamanho_.x);
        desvio_.y = y;
    }
    void desenhar(Pintor& p) override {
        // World units per screen point: the sand keeps its size and speed on the screen at any
        // zoom.
        const double ponto = 1 / palco().mundo_na_tela().escala();
        p.repetir(textura_, janela_do_mundo(palco(), p), desvio_ * ponto, tamanho_ * ponto);
    }

  private:
    Textura textura_;
    Vec2 tamanho_, desvio_;
    double velocidade_;
};

Ceu::Ceu() {
    nome = "Ceu";
    camada = CAMADA;
}

void Ceu::ao_entrar() {
    tarde_ = &criar<Tinta>();
    noite_ = &criar<Noite>();
    nevoa_ = &criar<Tinta>();
    nevoa_->sob_os_nomes();
    // Both veils share this picture; different sizes and speeds keep them from moving as one.
    const Textura sujeira = nova_textura(poeira(), Feitio::Repetida).suave();
    veus_[0] = &criar<Veu>(sujeira, Vec2(2, 1.4), 192);
    veus_[1] = &criar<Veu>(sujeira, Vec2(3, 2), 312);
    for (Veu* v : veus_) v->visivel = false;

    const Cor grao(0.89, 0.71, 0.42, 0.85);
    chuva_ = &chover(*this, pingo(), 260, 0.7, {-0.12, 1}, 4, {700, 900}, 1);
    neve_ = &chover(*this, floco(), 110, 6, {0, 1}, 30, {40, 90}, {1, 2.2});
    riscos_ = &chover(*this, risco(), 80, 0.9, {1, 0}, 4, {1300, 1900}, {1, 2.6});
    graos_ = &chover(*this, Imagem(3, 2, oito(grao)), 190, 1.1, {1, 0.03}, 4, {900, 1400}, {0.8, 1.6});
}

void Ceu::tarde(Cor cor) { tarde_->cor = cor; }
void Ceu::noite(Cor cor, std::span<const Clima::Lume> lumes) { noite_->escurecer(cor, lumes); }

void Ceu::tempo(std::string_view qual) {
    // `qual_` is only a view, so it is pointed at one of these literals and not at the caller's
    // string, which may change or go away. An unknown word leaves the weather as it was.
    for (const char* q : {"", "chuva", "neve", "areia"})
        if (qual == q) qual_ = q;
    emitir();
}

void Ceu::emitir() {
    // The areas must fit the screen before `adiantar` fills them.
    caber();
    const auto ligar_ou_nao = [&](Particulas* p, const char* quando) {
        const bool sim = qual_ == quando;
        // Only a kind that was off is started afresh; asking for the same weather again does not
        // make it jump.
        const bool comeca = sim && !p->emitindo;
        p->emitindo = sim;
        if (comeca) p->limpar(), p->adiantar();  // as if it had rained for long
    };
    ligar_ou_nao(chuva_, "chuva");
    ligar_ou_nao(neve_, "neve");
    ligar_ou_nao(riscos_, "areia");
    ligar_ou_nao(graos_, "areia");
}

void Ceu::limpar() {
    // The sources are stopped first, then what is still in the air is removed.
    tempo("");
    for (Particulas* p : {chuva_, neve_, riscos_, graos_}) p->limpar();
}

// The particles are born where they cross the whole screen, however large it is.
void Ceu::caber() {
    const Vec2 s = palco().tamanho();
    // On a screen 1080 high k is 2: the particles are drawn twice as large, and their area is
    // given in halved units because `escala` enlarges it again. A screen lower than the reference
    // does not shrink them.
    const double k = std::max(1.0, s.y / ALTURA_DE_REFERENCIA);
    const Vec2 u = s / k;
    const auto por = [&](Particulas* p, Vec2 onde, Vec2 area) {
        p->escala = {k, k};
        p->posicao = onde;
        p->area = area;
    };
    por(chuva_, Vec2(u.x / 2 + 60, 0.35 * u.y) * k, {u.x / 2 + 100, 0.65 * u.y});
    por(neve_, s / 2, u / 2 + Vec2(40, 10));
    por(riscos_, Vec2(-140, u.y / 2) * k, {4, u.y / 2});
    por(graos_, Vec2(-140, u.y / 2) * k, {4, u.y / 2});
}

void Ceu::ao_quadro(double dt) {
    t_ += dt;
    caber();
    // A gust swings between 0.5 and 1 in about 8 seconds, so the haze goes from 0.08 to 0.16 and
    // never quite clears during a sandstorm.
    const double rajada = qual_ == "areia" ? 0.75 + 0.25 * std::sin(t_ * 1000 / 1300) : 0;
    nevoa_->cor = COR_DA_NEVOA.com_alfa(0.16 * rajada);
    for (int i = 0; i < 2; ++i) {
        veus_[i]->visivel = rajada > 0;
        veus_[i]->opacidade = (i ? 0.4 : 0.6) * rajada;
        if (rajada > 0) veus_[i]->andar(dt, 6 * std::sin(t_ + i));
    }
}
