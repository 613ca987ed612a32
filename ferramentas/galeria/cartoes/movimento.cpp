// Particles, animations and transitions.
#include "ferramentas/galeria/cartoes/amostras.h"
#include "ferramentas/galeria/galeria.h"
#include "motor/palco/controles/tema.h"
#include "motor/palco/particulas.h"
#include "motor/palco/transicao.h"

namespace {

// Builds three gallery cards of moving things: particle effects, looping sprite animations and
// easing curves. cartoes_de_movimento pairs a title with a builder, and the builder fills the body
// it is handed. The builders only set things up; afterwards the particles, sprites and transitions
// move on their own. Particle and sprite samples sit in Janelinha boxes of size LADO, so their
// positions are counted from the box's corner.
constexpr Vec2 LADO{140, 104};  // two fit into one column, four into two

// Gives its own area as the clip, because some emitters start or spread outside the box, such as
// the sand at x = -20.
class Janelinha : public Controle {
  public:
    Janelinha() {
        ponteiro = Ponteiro::Ignora;
        por_minimo(LADO);
    }
    std::optional<Ret> recorte() const override { return area(); }
    void desenhar(Pintor& p) override { p.degrade(area(), "#17305f", "#0d0b14"); }
};

Imagem floco() {
    Imagem f(6, 6);
    // i counts pixels row by row: 0 is a clear corner, 1 a pale blue edge, and 7 (x 1, y 1) a
    // white inner pixel.
    for (int i = 0; i < 36; ++i) {
        const int x = i % 6, y = i / 6;
        const bool fora = (x == 0 || x == 5) && (y == 0 || y == 5), miolo = x > 0 && x < 5 && y > 0 && y < 5;
        f.em(x, y) = fora ? Cor8{} : miolo ? Cor8{255, 255, 255, 255} : Cor8{128, 148, 184, 230};
    }
    return f;
}

void particulas(Controle& corpo) {
    auto& linha = corpo.criar<Fluxo>(8);
    // Returns the emitter and not the box around it, so the settings below go to the particles.
    const auto nova = [&](Textura t = {}) -> Particulas& {
        return linha.criar<Janelinha>().criar<Particulas>(std::move(t));
    };
    auto& chuva = nova(nova_textura(Imagem(2, 14, {168, 199, 255, 204})));
    chuva.posicao = {70, 20}, chuva.area = {80, 60}, chuva.quantas = 40, chuva.vida_s = 0.5;
    chuva.direcao = {-0.12, 1}, chuva.abertura = 4, chuva.velocidade = {300, 400};
    auto& neve = nova(nova_textura(floco()));
    neve.posicao = LADO / 2, neve.area = LADO / 2 + Vec2(10, 10), neve.quantas = 26, neve.vida_s = 5;
    neve.abertura = 30, neve.velocidade = {8, 22}, neve.tamanho = {0.7, 1.4};
    auto& areia = nova();
    // Grains start left of the box and enter at full speed. The slowest cover about 240 * 0.6 =
    // 144, ending near x = 124 of 140.
    areia.posicao = {-20, 48}, areia.area = {4, 48}, areia.quantas = 60, areia.vida_s = 0.6,
    areia.direcao = {1, 0.03};
    areia.velocidade = {240, 420}, areia.tamanho = {2, 4}, areia.cor = Cor(0.89, 0.71, 0.42, 0.85);
    auto& faiscas = nova();
    faiscas.posicao = {56, 84}, faiscas.area = {8, 2}, faiscas.quantas = 40, faiscas.vida_s = 1.2,
    faiscas.direcao = {0, -1};
    faiscas.abertura = 28, faiscas.velocidade = {60, 110}, faiscas.gravidade = {0, 70},
    faiscas.tamanho = {2, 5};
    faiscas.tamanho_final = 0.2, faiscas.cor = "#fff2b3", faiscas.cor_final = Cor("#b43c1f00"),
    faiscas.aditivo = true;
    for (Particulas* p : {&chuva, &neve, &areia, &faiscas}) p->adiantar();
}

void folhas(Controle& corpo) {
    auto& linha = corpo.criar<Fluxo>(8);
    const char* que[] = {"idle:down", "walk:left", "run:right", "attack:down"};
    for (const char* a : que) {
        auto& s =
            linha.criar<Janelinha>().criar<SpriteAnimado>(figura_do_jogo("CHR_HEROI_INI_GUERREIRO_v01"));
        s.posicao = LADO / 2, s.escala = {2, 2};
        s.tocar(a);
        // Starting again on the end signal keeps one-shot sequences moving. The link is tied to
        // the sprite's own life, since the lambda holds a reference to it.
        s.terminou.ligar(s.vida(), [&s, a] { s.tocar(a); });
    }
}

// A ball on its way from one end to the other, and sometimes beyond.
class Trilho : public Controle {
  public:
    Trilho() { por_minimo({100, 16}); }
    double onde = 0;
    void desenhar(Pintor& p) override {
        // The right end stays 40 short of the edge as room for curves that overshoot: at width 100
        // the track runs from 8 to 60, and onde = 1.1 draws the ball at 65.2.
        const Vec2 de(8, tamanho().y / 2), ate(tamanho().x - 40, de.y);
        p.linha(de, ate, "#4a4a62", 2);
        p.disco(misturar(de, ate, onde), 6, "#f3c84d");
    }
};

void curvas(Controle& corpo) {
    const std::pair<const char*, Curva> todas[] = {{"linear", curva::linear},
                                                   {"seno", curva::seno},
                                                   {"quadrado_sai", curva::quadrado_sai},
                                                   {"cubo", curva::cubo},
                                                   {"volta_sai", curva::volta_sai}};
    Letra letra = tema().letra;
    letra.tamanho = 11, letra.cor = tema().apagado;
    for (const auto& [nome, c] : todas) {
        auto& linha = corpo.criar<Linha>(8);
        linha.criar<Rotulo>(nome, letra).por_minimo({88, 16});
        auto& t = linha.criar<Trilho>();
        t.crescer();
        // One round lasts 1.2 + 0.3 + 1.2 + 0.3 = 3 seconds in each row, so the curves stay in
        // step and can be compared.
        transicao(t).ate(t.onde, 1, 1.2, c).espera(0.3).ate(t.onde, 0, 1.2, c).espera(0.3).repetir();
    }
}

}  // namespace

std::vector<Cartao> cartoes_de_movimento() {
    return {{"Partículas", 2, particulas}, {"Animações de folha", 2, folhas}, {"Transições", 2, curvas}};
}
