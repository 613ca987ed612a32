// Shapes, boxes, lines and pictures as the Pintor draws them.
#include "ferramentas/galeria/cartoes/amostras.h"
#include "ferramentas/galeria/galeria.h"

namespace {

const Cor OURO = "#f3c84d", CEU = "#55a9cf", FOLHA = "#6cab48", ROSA = "#d84b5c", TINTA = "#0d0b14",
          CREME = "#fbf1d0";

void cheias(Pintor& p, Vec2) {
    p.ret({0, 0, 48, 48}, ROSA);
    p.degrade({60, 0, 48, 48}, OURO, ROSA);
    p.degrade_lado({120, 0, 48, 48}, CEU, TINTA);
    p.disco({204, 24}, 24, FOLHA);
    // The edge has the same cream with no opacity, so the disc fades out without turning to
    // another colour.
    p.disco({264, 24}, 24, CREME, CREME.com_alfa(0));
    p.elipse({24, 84}, {24, 13}, CEU);
    p.fatia({84, 84}, 24, -PI / 2, PI * 0.9, OURO);
    p.fatia({144, 84}, 24, -PI / 2, PI * 0.6, ROSA, 12);
    // The corners at 204,84 and 204,96 point inward: the filling has to manage a shape that is not
    // convex.
    p.poligono({{180, 108}, {192, 60}, {204, 84}, {216, 60}, {228, 108}, {204, 96}}, FOLHA);
    // One colour for each corner, in the same order.
    p.triangulos({{240, 108}, {264, 60}, {288, 108}}, {ROSA, OURO, CEU});
}

void caixas(Pintor& p, Vec2) {
    p.caixa({0, 0, 88, 44}, {.fundo = "#1c1a29", .borda = "#4a4a62", .largura = 2});
    p.caixa({100, 0, 88, 44}, {.fundo = "#2f2d42", .borda = OURO, .largura = 2, .raio = 8});
    // Each corner has its own radius here, two square and two round.
    p.caixa({200, 0, 88, 44}, {.fundo = "#2f7bb0",
                               .fundo_baixo = Cor("#17305f"),
                               .borda = CEU,
                               .largura = 1,
                               .raio = {0, 16, 0, 16}});
    p.caixa({0, 62, 88, 40}, {.fundo = "#fffaf0",
                              .raio = 6,
                              .sombra = Cor(0, 0, 0, 0.6),
                              .sombra_tamanho = 12,
                              .sombra_desvio = {0, 4}});
    // One side of the border is wider than the other three.
    p.caixa({100, 62, 88, 40}, {.fundo = "#43853f", .borda = TINTA, .largura = {2, 2, 2, 8}});
    // No fill, just a border; a radius of 20 is half the height of 40, so the ends are half
    // circles.
    p.caixa({200, 62, 88, 40}, {.borda = ROSA, .largura = 3, .raio = 20});
}

void linhas(Pintor& p, Vec2) {
    std::vector<Vec2> onda, zigue;
    // 37 points, 8 apart, run from 0 to 288, with a height between 4 and 24.
    for (int i = 0; i <= 36; ++i) onda.push_back({i * 8.0, 14 + std::sin(i * 0.5) * 10});
    for (int i = 0; i <= 12; ++i) zigue.push_back({i * 24.0, i % 2 ? 34.0 : 52.0});
    p.linhas(onda, CEU, 3, {.redonda = true});
    p.linhas(zigue, OURO, 4, {.redonda = true});
    // The same wave is used again 58 lower, so this must come after its first drawing.
    for (Vec2& v : onda) v.y += 58;
    p.linhas(onda, ROSA, 3, {.traco = 10, .vao = 6});
    // Twelve thin rays, 30 degrees apart, show how a line of width 1 looks at different slopes.
    for (int i = 0; i < 12; ++i)
        p.linha({24, 112}, Vec2(24, 112) + Vec2::do_angulo(i * PI / 6, 22), CREME, 1);
    p.anel({84, 112}, 20, OURO, 4);
    p.arco({144, 112}, 20, -PI / 2, PI, CEU, 6);
    p.contorno({184, 92, 44, 40}, FOLHA, 2);
    p.linhas({{244, 132}, {264, 92}, {284, 132}}, ROSA, 4, {.fechada = true});
}

void imagens(Pintor& p, Vec2) {
    const Textura icone = textura("assets/ui/classes/ICO_CLASSE_MAGO_v01.png"),
                  heroi = retrato("CHR_HEROI_ESPADA_v01");
    // The same icon as it is and, beside it, with suave.
    p.imagem(icone, Ret(0, 0, 48, 48));
    p.imagem(icone.suave(), Ret(60, 0, 48, 48));
    // Both sides come from the picture's own size, so it doubles without being stretched.
    p.imagem(heroi, Ret(112, 0, heroi.largura() * 2, heroi.altura() * 2));
    p.imagem(heroi, Ret(176, 0, heroi.largura() * 2, heroi.altura() * 2), {.espelhar_x = true});
    p.imagem(icone, Ret(250, 4, 34, 34), {.girar = 0.4});
    const Textura quadro = textura("assets/items/ITM_CAIXA_PACOTE_D1_v01.png");
    p.remendo(quadro, {0, 62, 108, 48}, 8, {}, 2);
    p.imagem(icone, Ret(120, 62, 48, 48), {.cor = OURO.vezes(1.6)});
    // White leaves the colours as they are and the alpha alone makes the icon fainter.
    p.imagem(icone, Ret(180, 62, 48, 48), {.cor = Cor(1, 1, 1, 0.35)});
    // The cut lasts as long as g lives, to the end of the function, so whatever must stay whole is
    // drawn before it. The disc reaches left of 240 and the icon right of 288, to show both edges.
    const auto g = p.recortado({240, 62, 48, 48});
    p.disco({240, 86}, 40, CEU);
    p.imagem(icone, Ret(250, 72, 64, 64));
}

// Baked once, shown many times: the dearer a look, the more this helps.
void assada(Pintor& p, Vec2) {
    // Being static, it is made at the first painting and kept for the later ones; the five copies
    // below share it.
    static const Textura bola = assar({64, 64}, 2, [](Pintor& q) {
        q.disco({32, 32}, 31, TINTA);
        q.disco({32, 32}, 29, "#2f2d42");
        // The light fades to the colour of the disc beneath, with no opacity, so that no edge
        // shows.
        q.disco({24, 22}, 24, "#5b6080", Cor("#2f2d4200"));
        q.anel({32, 32}, 29, OURO, 2);
    });
    for (int i = 0; i < 5; ++i) p.imagem(bola, Ret(i * 60, 0, 48, 48));
}

// The title is moved in; the height and the plain function pointer are copied into the builder,
// which outlives this call.
Cartao cartao(std::string titulo, double altura, void (*desenho)(Pintor&, Vec2)) {
    return {std::move(titulo), 1,
            [=](Controle& corpo) { corpo.criar<Quadrinho>(Vec2(UMA, altura), desenho); }};
}

}  // namespace

// Each height must reach the lowest thing drawn: the icons at 62 with a height of 48 need 110, and
// the shaded box ends at 102 with its shadow 4 lower, which makes 106.
std::vector<Cartao> cartoes_de_formas() {
    return {cartao("Formas cheias", 108, cheias), cartao("Caixas", 106, caixas),
            cartao("Linhas", 136, linhas), cartao("Imagens", 110, imagens),
            cartao("Assadas uma vez", 48, assada)};
}
