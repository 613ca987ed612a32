// Pictures, letters, and the space in which all is drawn.
#include "motor/palco/pintor.h"

#include <cmath>

#include "motor/palco/pintor/peca.h"

using namespace pintura;

namespace {

// A picture over a parallelogram given in pixels.
void figura(Pintor& p, const Textura& t, bool suave, Vec2 canto, Vec2 x, Vec2 y, const Cor& cor,
            Vec2 uv0 = {0, 0}, Vec2 uv1 = {1, 1}) {
    const Vaga* v = t.vaga();
    if (!v || !v->pagina) return;
    // The unit square carried onto the two edges gives the bounding box, so a picture wholly
    // outside the clip ends here, before a command is opened for it.
    const Ret caixa = Transforma{x, y, canto}.caixa({0, 0, 1, 1});
    if (!caixa.cruza(p.estado.recorte)) return;
    const Ret& q = t.recorte();
    const double pw = v->pagina->largura, ph = v->pagina->altura;
    // The part q is counted from the corner of its place on the page, then scaled to 0..1: a place
    // at 64 and a part at 16 on a page 256 wide give 0.3125.
    Ret regiao((v->x + q.x) / pw, (v->y + q.y) / ph, q.w / pw, q.h / ph);
    // A smoothed part takes nothing from what lies beside it on its picture.
    if (suave && (q.w < v->w || q.h < v->h))
        regiao = {regiao.x + 0.5 / pw, regiao.y + 0.5 / ph, regiao.w - 1 / pw, regiao.h - 1 / ph};
    const double k = std::abs(x.x) / q.w, m = p.estado.material ? p.estado.material.margem() : 0;
    // Parts of a picture would take something from what lies beside them.
    const bool inteira = q.w == v->w && q.h == v->h && m == 0;
    // Only a whole picture without a margin qualifies, and only when it is slanted or its scale is
    // not near a whole number: 2.5 does, 2.005 does not.
    const bool graos = p.estado.na_tela && inteira && (x.y != 0 || std::abs(k - std::round(k)) > 0.01);
    if (m > 0) {
        // The margin grows the shape and the uv range together, so the picture itself stays where
        // it was. With m = 4 and a width of 40, the corner moves back by a tenth, the width
        // becomes 1.2 times as large and u runs from -0.1 to 1.1. The corner must move before x
        // and y are stretched.
        const Vec2 f(m / q.w, m / q.h);
        canto -= x * f.x + y * f.y;
        x *= 1 + 2 * f.x, y *= 1 + 2 * f.y;
        const Vec2 d = (uv1 - uv0) * f;
        uv0 -= d, uv1 += d;
    }
    Peca peca(p, v, suave ? SUAVE : graos ? GRAO : NITIDO, regiao);
    const Tinta c = codificar(cor * p.estado.tinta);
    const auto uv = [&](double a, double b) {
        return Vec2(regiao.x + regiao.w * misturar(uv0.x, uv1.x, a),
                    regiao.y + regiao.h * misturar(uv0.y, uv1.y, b));
    };
    const uint32_t a = peca.ponto(canto, c, uv(0, 0));
    peca.ponto(canto + x, c, uv(1, 0));
    peca.ponto(canto + x + y, c, uv(1, 1));
    peca.ponto(canto + y, c, uv(0, 1));
    peca.quadro(a, a + 1, a + 2, a + 3);
}

}  // namespace

// --- pictures ---

void Pintor::imagem(const Textura& t, Vec2 canto, Cor cor) {
    figura(*this, t, t.eh_suave(), estado.t * canto, estado.t.x * t.largura(), estado.t.y * t.altura(), cor);
}

void Pintor::imagem(const Textura& t, const Ret& onde, const Colagem& como) {
    Vec2 canto = onde.canto(), x(onde.w, 0), y(0, onde.h);
    if (como.girar != 0) {
        x = x.girado(como.girar), y = y.girado(como.girar);
        // The corner is worked out again from the turned edges, so that the picture turns about
        // its middle.
        canto = onde.meio() - (x + y) / 2;
    }
    // Mirroring swaps the ends of the uv range: espelhar_x makes u run from 1 to 0.
    const Vec2 uv0(como.espelhar_x ? 1 : 0, como.espelhar_y ? 1 : 0), uv1 = Vec2(1, 1) - uv0;
    figura(*this, t, t.eh_suave(), estado.t * canto, estado.t.vetor(x), estado.t.vetor(y), como.cor, uv0,
           uv1);
}

void Pintor::repetir(const Textura& t, const Ret& onde, Vec2 desvio, Vec2 escala, Cor cor) {
    if (!t || onde.vazio()) return;
    const Vec2 lado = t.tamanho() * escala;
    // The uv range may leave 0..1, one unit for each repetition: 100 wide with tiles of 40 and a
    // shift of 10 runs from -0.25 to 2.25.
    const Vec2 uv0 = (Vec2() - desvio) / lado, uv1 = (onde.tamanho() - desvio) / lado;
    figura(*this, t, t.eh_suave(), estado.t * onde.canto(), estado.t.x * onde.w, estado.t.y * onde.h, cor,
           uv0, uv1);
}

void Pintor::remendo(const Textura& t, const Ret& onde, const Quatro& m, Cor cor, double k) {
    // Cuts the picture into three columns and three rows. The borders are scaled by k alone and
    // the middle takes what is left: 30 wide with borders of 10, drawn 100 wide at k = 1, gives
    // columns of 10, 80 and 10. Columns and rows without a positive size are skipped.
    const double u[4] = {0, m.esquerda, t.largura() - m.direita, t.largura()};
    const double v[4] = {0, m.cima, t.altura() - m.baixo, t.altura()};
    const double x[4] = {onde.x, onde.x + m.esquerda * k, onde.direita() - m.direita * k, onde.direita()};
    const double y[4] = {onde.y, onde.y + m.cima * k, onde.baixo() - m.baixo * k, onde.baixo()};
    for (int j = 0; j < 3; ++j)
        for (int i = 0; i < 3; ++i)
            if (x[i + 1] > x[i] && y[j + 1] > y[j] && u[i + 1] > u[i] && v[j + 1] > v[j])
                imagem(t.regiao({u[i], v[j], u[i + 1] - u[i], v[j + 1] - v[j]}),
                       Ret(x[i], y[j], x[i + 1] - x[i], y[j + 1] - y[j]), {.cor = cor});
}

void Pintor::glifo(const Textura& t, Vec2 pena, Vec2 desvio, double escala, Cor cor) {
    // Near 1, a pixel of the letter's picture covers one screen pixel. The letter then goes
    // unsmoothed onto whole pixels, with its size and desvio taken as pixels. Otherwise both are
    // divided by escala and pass through the transform.
    const double k = estado.px / escala;
    const Transforma& m = estado.t;
    if (m.reta() && std::abs(k - 1) < 0.02 && m.x.x > 0 && m.y.y > 0) {
        const Vec2 canto = (m * pena + desvio).arredondado();
        figura(*this, t, false, canto, {t.largura(), 0}, {0, t.altura()}, cor);
        return;
    }
    figura(*this, t, true, m * (pena + desvio / escala), m.x * (t.largura() / escala),
           m.y * (t.altura() / escala), cor);
}

// --- space ---

double Pintor::escala() const { return estado.px; }

Pintor::Guarda Pintor::com(const Transforma& t) {
    Estado novo = estado;
    novo.t = estado.t * t;
    // px must follow t, since glifo and em_pixels choose sizes by it.
    novo.px *= t.escala();
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::recortado(const Ret& r) {
    Estado novo = estado;
    const Ret caixa = estado.t.caixa(r);
    // A nested clip can only shrink the outer one. Under a transform that is not straight, the
    // bounding box is what clips, and that is wider than the turned rectangle.
    novo.recorte = estado.recorte.intersecao(estado.t.reta() ? caixa.arredondado() : caixa);
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::tingido(Cor cor) {
    Estado novo = estado;
    novo.tinta = estado.tinta * cor;
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::com(const Material& m) {
    Estado novo = estado;
    // A new material replaces the former one, while tints multiply.
    novo.material = m;
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::aditivo() {
    Estado novo = estado;
    novo.aditivo = true;
    return {*this, std::move(novo)};
}

Ret Pintor::em_pixels(const Ret& r) const {
    // Rounds the rectangle in pixels and carries it back, so the caller still works in its own
    // units.
    return estado.t.reta() ? estado.t.inversa().caixa(estado.t.caixa(r).arredondado()) : r;
}
double Pintor::em_pixels(double largura) const {
    // A positive width never falls below one pixel: 0.3 at px = 2 is 0.6 pixels, rounded to 1, and
    // comes back as 0.5.
    return largura > 0 ? std::max(1.0, std::round(largura * estado.px)) / estado.px : 0;
}

Ret Pintor::visivel() const { return estado.t.inversa().caixa(estado.recorte); }

void Pintor::malha(const Malha& m) {
    if (!m.quadros || !estado.t.caixa(m.limites).cruza(estado.recorte)) return;
    Comando& c = lote_->comandos.emplace_back();
    c.pagina = m.pagina;
    c.material = estado.material ? estado.material : m.material;
    c.regiao = {0, 0, 1, 1};
    // Only a pointer is kept, so the mesh must stay alive and in place until the batch is drawn.
    // No vertices are added that could be cut here, so the transform, tint and clip travel with
    // the command.
    c.malha = &m;
    c.t = estado.t;
    c.para_local = estado.t.inversa();
    c.para_mundo = estado.mundo;
    c.tinta = estado.tinta;
    c.recorte = estado.recorte;
}

void Pintor::copiar(const LoteDaGpu& gravado) {
    Transforma t = estado.t;
    if (t.reta()) t.o = t.o.arredondado();  // letters were put on whole pixels
    const Cor& k = estado.tinta;
    const bool tingida = k != BRANCO;
    for (const Comando& de : gravado.comandos) {
        // Meshes and commands without indices are not copied.
        if (de.malha || !de.quantos) continue;
        const size_t v0 = lote_->vertices.size(), i0 = lote_->indices.size();
        const auto base = static_cast<uint32_t>(v0);
        Comando& c = lote_->abrir(de.pagina, estado.material ? estado.material : de.material);
        c.regiao = de.regiao;
        c.para_local = estado.t.inversa();
        c.para_mundo = estado.mundo;
        // The span between the smallest and largest index holds all vertices this command uses. It
        // is copied whole and the indices are moved to match: with menor = 10 and base = 200,
        // index 12 becomes 202.
        uint32_t menor = ~0U, maior = 0;
        for (uint32_t i = 0; i < de.quantos; ++i) {
            const uint32_t v = gravado.indices[de.indice + i];
            menor = std::min(menor, v), maior = std::max(maior, v);
        }
        for (uint32_t i = menor; i <= maior; ++i) {
            Vertice v = gravado.vertices[i];
            const Vec2 p = t * Vec2(v.x, v.y);
            v.x = static_cast<float>(p.x), v.y = static_cast<float>(p.y);
            if (tingida)
                for (int n = 0; n < 4; ++n) {
                    const float f = n == 0 ? k.r : n == 1 ? k.g : n == 2 ? k.b : k.a;
                    v.cor[n] =
                        static_cast<uint16_t>(std::clamp(static_cast<float>(v.cor[n]) * f, 0.0F, 65535.0F));
                }
            lote_->vertices.push_back(v);
        }
        for (uint32_t i = 0; i < de.quantos; ++i)
            lote_->indices.push_back(gravado.indices[de.indice + i] - menor + base);
        if (!dentro(*lote_, v0, estado.recorte)) cortar(*lote_, i0, estado.recorte);
        // Counted only after the cut, which can change the number of indices.
        c.quantos += static_cast<uint32_t>(lote_->indices.size() - i0);
    }
}

Textura assar(Vec2 tamanho, double escala, const std::function<void(Pintor&)>& desenhar) {
    Gpu* g = Gpu::atual();
    // Rounded up so that no part is lost: 10.2 at scale 2 needs 21 pixels.
    const int w = static_cast<int>(std::ceil(tamanho.x * escala)),
              h = static_cast<int>(std::ceil(tamanho.y * escala));
    if (!g || w <= 0 || h <= 0) return {};
    const auto alvo = g->novo_alvo(w, h);
    LoteDaGpu lote;
    Pintor p(lote);
    p.estado.t = Transforma::escalar(escala);
    p.estado.px = escala;
    // Must be set before desenhar runs, because pieces are tested against it as they are drawn.
    p.estado.recorte = {0, 0, static_cast<double>(w), static_cast<double>(h)};
    desenhar(p);
    g->desenhar(lote, *alvo, TRANSPARENTE);
    return Gpu::do_alvo(*alvo).suave();
}
