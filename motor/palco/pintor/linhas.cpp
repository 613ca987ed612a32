// Lines, rings and arcs.
#include <cmath>

#include "motor/palco/pintor/contornos.h"
#include "motor/palco/pintor/peca.h"

using namespace pintura;

namespace {

std::vector<Vec2> redondo;  // scratch

// A line in pixels, smoothed on both sides. Gentle joints are mitred; sharp ones are cut off, or round.
void riscar(Pintor& p, std::span<const Vec2> px, const Cor& cor, double largura, bool fechada,
            bool redonda = false) {
    if (px.size() < 2) return;
    Cor c = cor * p.estado.tinta;
    // A line thinner than a pixel is drawn one pixel wide but paler: 0.4 becomes 1 with 0.4 of the
    // alpha.
    if (largura < 1) c.a *= static_cast<float>(largura), largura = 1;
    const Tinta cheia = codificar(c), fim = codificar(c.com_alfa(0));
    // Half the width, plus and minus half a pixel of fade: width 3 is solid up to 1 from the
    // middle and gone at 2.
    const double fora = largura / 2 + 0.5, dentro = largura / 2 - 0.5;
    Peca peca(p, nullptr, LISO);
    const size_t n = px.size();
    const auto direcao = [&](size_t i) { return (px[(i + 1) % n] - px[i]).normal(); };
    // Four points across the line: clear, full, full, clear. The first index stands for the whole
    // row, and `ligar` spans three quads from one row to the next.
    const auto par = [&](Vec2 q, Vec2 lado) {
        const uint32_t k = peca.ponto(q + lado * fora, fim);
        peca.ponto(q + lado * dentro, cheia);
        peca.ponto(q - lado * dentro, cheia);
        peca.ponto(q - lado * fora, fim);
        return k;
    };
    const auto ligar = [&](uint32_t a, uint32_t b) {
        for (uint32_t k = 0; k < 3; ++k) peca.quadro(a + k, a + k + 1, b + k + 1, b + k);
    };
    // Fills the gap on the outer side between two square ends that meet in `q`.
    const auto canto = [&](Vec2 q, Vec2 de, Vec2 para) {
        const double giro = std::atan2(de.x * para.y - de.y * para.x, de.escalar(para));
        const Vec2 lado = de.ao_lado() * (giro > 0 ? -1 : 1);
        // One step cuts the corner off straight. Round corners take more steps as the line gets
        // wider: a right angle at width 16 gives 1.57 * 4 = 6.28, so 6.
        const int passos = redonda ? std::max(2, static_cast<int>(std::abs(giro) * std::sqrt(largura))) : 1;
        const uint32_t meio = peca.ponto(q, cheia);
        uint32_t antes = 0;
        for (int i = 0; i <= passos; ++i) {
            const Vec2 l = lado.girado(giro * i / passos);
            const uint32_t k = peca.ponto(q + l * dentro, cheia);
            peca.ponto(q + l * fora, fim);
            if (i > 0) peca.tri(meio, antes, k), peca.quadro(antes, antes + 1, k + 1, k);
            antes = k;
        }
    };
    const size_t trechos = fechada ? n : n - 1;
    uint32_t primeiro = 0, antes = 0;
    for (size_t i = 0; i < trechos; ++i) {
        const Vec2 d = direcao(i), lado = d.ao_lado();
        const bool tem_antes = i > 0 || fechada, tem_depois = i + 1 < trechos || fechada;
        // An open end has no neighbour and takes its own direction, which makes its joint a plain
        // square end.
        const Vec2 da = tem_antes ? direcao((i + n - 1) % n) : d, dd = tem_depois ? direcao((i + 1) % n) : d;
        const auto junta = [&](Vec2 outra) {
            const Vec2 meio = (lado + outra.ao_lado()) / 2;
            const double q = meio.escalar(meio);
            // q is the squared cosine of half the turn, and meio / q the mitre that keeps the
            // line's width. A right angle has q = 0.5, so it is mitred, but rounded with
            // `redonda`. The limits lie at turns of about 134 degrees, and about 37 with
            // `redonda`.
            return q > (redonda ? 0.9 : 0.15) ? std::optional(meio / q) : std::nullopt;
        };
        const auto inicio = junta(da), final = junta(dd);
        if (!inicio) canto(px[i], da, d);
        // A mitred joint reuses the row on which the previous piece ended. Any other joint starts
        // a square row of its own, and `canto` has filled the gap between the two.
        if (i == 0 || !inicio) antes = par(px[i], inicio.value_or(lado));
        if (i == 0) primeiro = antes;
        // If its joint is mitred, the last piece of a closed line ends on the very first row, so
        // the seam needs no second set of points.
        const bool volta = fechada && i + 1 == trechos && final;
        const uint32_t b = volta ? primeiro : par(px[(i + 1) % n], final.value_or(lado));
        ligar(antes, b);
        antes = b;
    }
}

}  // namespace

void Pintor::linha(Vec2 a, Vec2 b, Cor cor, double largura) {
    // Level and upright lines become a filled rectangle whose width is whole pixels, so they stay
    // sharp instead of being smoothed.
    if (estado.t.reta() && (a.x == b.x || a.y == b.y)) {
        largura = em_pixels(largura);
        const double m = largura / 2;
        const Ret r = Ret(std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y));
        const Ret cheio = a.x == b.x ? Ret(r.x - m, r.y, largura, r.h) : Ret(r.x, r.y - m, r.w, largura);
        return ret(cheio, cor);
    }
    const Vec2 px[] = {estado.t * a, estado.t * b};
    riscar(*this, px, cor, largura * estado.px, false);
}

void Pintor::linhas(Serie<Vec2> pontos, Cor cor, double largura, const Traco& traco) {
    if (pontos.size() < 2) return;
    std::vector<Vec2> px;
    if (traco.traco > 0 && traco.vao > 0) {
        // Dashes run on around the corners.
        const size_t n = pontos.size(), trechos = traco.fechada ? n : n - 1;
        // What is left of the current dash or gap, carried on from side to side. With dash 6, gap
        // 4 and a side of 15 the cuts fall at 6 and 10; the next dash uses up 5, and 1 is left for
        // the next side.
        double resta = traco.traco;
        bool cheio = true;
        px.push_back(estado.t * pontos[0]);
        for (size_t i = 0; i < trechos; ++i) {
            const Vec2 a = pontos[i], b = pontos[(i + 1) % n];
            const double comprimento = a.distancia(b);
            double feito = 0;
            while (comprimento - feito > resta) {
                feito += resta;
                const Vec2 q = estado.t * misturar(a, b, feito / comprimento);
                px.push_back(q);
                if (cheio) riscar(*this, px, cor, largura * estado.px, false);
                // Points are gathered during gaps too but dropped undrawn here; the cut itself
                // begins the next stretch.
                px.assign(1, q);
                cheio = !cheio;
                resta = cheio ? traco.traco : traco.vao;
            }
            resta -= comprimento - feito;
            if (comprimento - feito > 0.3) px.push_back(estado.t * b);
        }
        if (cheio) riscar(*this, px, cor, largura * estado.px, false);
        return;
    }
    px.reserve(pontos.size());
    for (const Vec2 p : pontos) {
        const Vec2 q = estado.t * p;
        // Points that fall together in pixels would make a piece without a direction.
        if (px.empty() || px.back().distancia(q) > 0.05) px.push_back(q);
    }
    if (traco.fechada && px.size() > 2 && px.front().distancia(px.back()) < 0.05) px.pop_back();
    riscar(*this, px, cor, largura * estado.px, traco.fechada && px.size() > 2, traco.redonda);
    if (!traco.redonda || traco.fechada) return;
    for (const auto& [ponta, vizinho] : {std::pair(px.front(), px[std::min<size_t>(1, px.size() - 1)]),
                                         std::pair(px.back(), px[px.size() > 1 ? px.size() - 2 : 0])}) {
        // Round ends are half discs facing away from the neighbouring point. The points are in
        // pixels already, hence `{}` instead of `estado.t`, and `cor` goes on untinted because
        // `encher` tints it.
        const double a = (ponta - vizinho).angulo(), r = largura * estado.px / 2;
        redondo.clear();
        juntar_arco(redondo, {}, ponta, {r, r}, a - PI / 2, a + PI / 2, std::max(4, cantos(r) / 2));
        encher(*this, redondo, cor);
    }
}

void Pintor::contorno(const Ret& r, Cor cor, double largura) { caixa(r, {.borda = cor, .largura = largura}); }

void Pintor::anel(Vec2 meio, double raio, Cor cor, double largura) {
    if (raio <= 0 || longe(*this, Ret::ao_redor(meio, Vec2(2, 2) * (raio + largura)))) return;
    redondo.clear();
    juntar_circulo(redondo, estado.t, meio, {raio, raio}, estado.px);
    riscar(*this, redondo, cor, largura * estado.px, true);
}

void Pintor::arco(Vec2 meio, double raio, double de, double ate, Cor cor, double largura) {
    if (raio <= 0 || de == ate) return;
    if (std::abs(ate - de) >= 2 * PI - 1e-6) return anel(meio, raio, cor, largura);
    // The same trade as in `riscar`, but in points: the width becomes one pixel and the alpha
    // takes the loss.
    if (largura * estado.px < 1) cor.a *= static_cast<float>(largura * estado.px), largura = 1 / estado.px;
    const Cor c = cor * estado.tinta;
    const Tinta cheia = codificar(c), fim = codificar(c.com_alfa(0));
    const double dentro = raio - largura / 2, fora = raio + largura / 2, m = 0.5 / estado.px;
    const int n =
        std::max(2, static_cast<int>(std::ceil(cantos(fora * estado.px) * std::abs(ate - de) / (2 * PI))));
    Peca peca(*this, nullptr, LISO);
    uint32_t antes = 0;
    for (int i = 0; i <= n; ++i) {
        const Vec2 d = Vec2::do_angulo(de + (ate - de) * i / n);
        // Held at 0, since a wide arc with a small radius would otherwise run through the centre
        // and out on the other side.
        const auto em = [&](double r) { return estado.t * (meio + d * std::max(0.0, r)); };
        // Radius 8 and width 4 at 1 pixel per point give clear at 5.5, full at 6.5 and 9.5, and
        // clear again at 10.5.
        const uint32_t k = peca.ponto(em(dentro - m), fim);
        peca.ponto(em(dentro + m), cheia);
        peca.ponto(em(fora - m), cheia);
        peca.ponto(em(fora + m), fim);
        for (uint32_t j = 0; i > 0 && j < 3; ++j) peca.quadro(antes + j, antes + j + 1, k + j + 1, k + j);
        antes = k;
    }
}
