/*
 * Finds the drawing function that belongs to a name and uses it to paint single frames. familia_de
 * makes the lookup; desenhar then prepares a Solido, sets its pose, lets the family draw and
 * dresses the result. The functions offered to callers all go through desenhar and differ in what
 * they take from it: the layer as it is, the seat of a rider, or the layer after mover has given
 * it the motion. Between calls nothing is kept but the two lookup tables.
 */
#include "ferramentas/arte_figuras/monstros/monstro.h"

#include <algorithm>
#include <map>

#include "ferramentas/arte_figuras/desenho/movimento.h"
#include "ferramentas/arte_figuras/monstros/familias.h"

// Names must match exactly, capitals included. The flag in the result tells whether the family
// came from the table of large ones, and a name in neither table gives an empty Familia. The
// tables are built at the first call, and their keys can be views because they point to literals.
Familia familia_de(std::string_view arte) {
    static const std::map<std::string_view, void (*)(Solido&)> comuns = {
        {"LYCAN", lobisomem},
        {"CORREIO", caixa_de_correio},
        {"MAQUINA", maquina_de_pacotes},
        {"GOLEM", golem},
        {"TRAVESSEIRO", travesseiro},
        {"BIGORNA", bigorna},
        {"PANELA", panela},
        {"DEGRAU", degrau},
        {"PAGINA", pagina},
        {"GOTA", gota},
        {"MARCO", marco},
        {"PESO", peso},
        {"ESQUELETO", esqueleto},
        {"LAGARTO", lagarto},
        {"ZUMBI", zumbi},
        {"DIABRETE", diabrete},
        {"RATO", rato},
        {"GOBLIN", goblin},
        {"VAMPIRO", vampiro},
        {"COGUMELO", cogumelo},
        {"ORC", orc},
        {"FANTASMA", fantasma},
        {"DEMONIO", demonio},
        {"PLANTA", planta},
        {"TREPADEIRA", trepadeira},
        {"ARBUSTO", arbusto},
        {"SAMAMBAIA", samambaia},
        {"RAIZ", raiz},
        {"FIGO", figo},
        {"GNOLL", gnoll},
        {"LICH", lich},
        {"ARANHA", aranha},
        {"JAVALI", javali},
        {"GOSMA", gosma},
        {"COELHO", coelho},
        {"RAPOSA", raposa},
        {"LOBO", lobo},
        {"CERVO", cervo},
        {"CABRA", cabra},
        {"ONCA", onca},
        {"URSO", urso},
        {"VACA", vaca},
        {"OVELHA", ovelha},
        {"PORCO", porco},
        {"GATO", gato},
        {"GALINHA", galinha},
        {"CALDEIRAO", caldeirao},
        {"FOGUEIRA", fogueira},
        {"BOLHA", bolha},
        {"ENXAME", enxame},
    };
    static const std::map<std::string_view, void (*)(Solido&)> grandes = {
        {"ENGASGO", engasgo},   {"SALGROSSO", salgrosso},
        {"MELADA", melada},     {"SEMFOLEGO", semfolego},
        {"VAZANTE", vazante},   {"VENTANIA", ventania},
        {"NEVASCA", nevasca},   {"USURA", usura},
        {"MORVATH", morvath},   {"SENTINELA", sentinela},
        {"BURRO", burro},       {"CARROCA_LEVE", carroca_leve},
        {"CARROCA", carroca},   {"CARRO_DE_BOI", carro_de_boi},
        {"CARROCAO", carrocao}, {"CAVALO", cavalo},
    };
    if (const auto achada = comuns.find(arte); achada != comuns.end()) return {achada->second, false};
    if (const auto achada = grandes.find(arte); achada != grandes.end()) return {achada->second, true};
    return {};
}

namespace {

// What has to outlive the Solido: its layer, and the answers that decide how the layer may be
// moved.
struct Corpo {
    Camada camada;
    bool tem_pernas, morre_por_si;
    std::optional<Lugar> assento;
};

// The order matters. The pose comes first because the families read the frame and the steps while
// they draw, and the clothes come last because the family has set the marks by then. In the result
// the layer is moved out before the other values are read, so those must not depend on it.
Corpo desenhar(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia, Lado lado,
               std::string_view animacao = "idle", int quadro = 0) {
    Solido m(roupas, aparencia, lado, familia.moldura());
    m.agir(animacao, quadro);
    familia.desenhar(m);
    m.vestir();
    return {std::move(m.camada()), m.tem_pernas(), m.morre_por_si(), m.assento()};
}

// The light that a blow leaves: a crescent as high as the body, before the side on which it falls. Lords have
// blows of their own.
void luzir_golpe(Camada& c, Lado lado, int quadro) {
    // Starting from the foot point, the loops widen a box around the filled cells above it;
    // direita is one past the last filled column. An empty layer leaves a box of no size, and the
    // radius then falls back to 9.
    const Lugar pe = c.moldura().pe;
    int esquerda = pe.x, direita = pe.x, topo = pe.y;
    for (int y = 0; y < pe.y; ++y)
        for (int x = 0; x < c.lado(); ++x)
            if (c.cheio(x, y))
                esquerda = std::min(esquerda, x), direita = std::max(direita, x + 1),
                topo = std::min(topo, y);
    const int rumo = lado == Lado::Esquerda ? -1 : lado == Lado::Direita ? 1 : 0;
    const int frente = lado == Lado::Baixo ? 1 : lado == Lado::Cima ? -1 : 0;
    // A blow to the side follows the height of the body, one to the front or back its width. A
    // body 30 high gives 30 * 0.5 + 2 = 17.
    const double raio = std::clamp((rumo ? pe.y - topo : direita - esquerda) * 0.5 + 2, 9., 19.);
    // Its outermost point lies a little before the body, within the frame.
    const double x = rumo < 0   ? std::max(1, esquerda - 4) + raio
                     : rumo > 0 ? std::min(c.lado() - 1, direita + 4) - raio
                                : pe.x;
    const double y = frente > 0   ? pe.y + 6 - raio
                     : frente < 0 ? std::max(1, topo - 4) + raio
                                  : (topo + pe.y) / 2.;
    // para is the middle of the blow in degrees: 0 right, 90 down, 180 left, -90 up. volta mirrors
    // the sweep, so that blows to either side start above and end below. To the right, frame 2
    // runs from -75 to 55 and frame 3 only from -35 to 55, half as thick.
    const double para = rumo ? 90 - rumo * 90 : frente * 90, volta = rumo + frente < 0 ? 1 : -1;
    c.rastro({x, y, raio, para + volta * (quadro == 2 ? 75 : 35), para - volta * 55, quadro == 2 ? 5 : 2.5},
             "snow", frente < 0);
}

}  // namespace

Camada desenhar_monstro(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                        Lado lado) {
    return desenhar(roupas, familia, aparencia, lado).camada;
}

// The seat is known only once the family has drawn, so this paints a whole monster and drops the
// layer. It is empty for those who carry nobody.
std::optional<Lugar> assento_de(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                                Lado lado) {
    return desenhar(roupas, familia, aparencia, lado).assento;
}

Camada animar_coisa(const GuardaRoupa& roupas, const Familia& familia, int quadro) {
    // Its frames are counted like steps.
    return desenhar(roupas, familia, {}, Lado::Baixo, "walk", quadro).camada;
}

Camada animar_monstro(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                      Lado lado, std::string_view animacao, int quadro) {
    // A mount, or a monster that draws its own death, goes out as the family drew it, without
    // mover and without the light of a blow.
    Corpo corpo = desenhar(roupas, familia, aparencia, lado, animacao, quadro);
    // Whoever carries a rider keeps his back still.
    if (corpo.assento || (corpo.morre_por_si && animacao == "death")) return std::move(corpo.camada);
    Camada movida = mover(corpo.camada, animacao, quadro, lado, corpo.tem_pernas);
    // The light is added after the motion, so that it is measured on the body where it now stands
    // and is not itself moved.
    if (animacao == "attack" && !familia.grande && (quadro == 2 || quadro == 3))
        luzir_golpe(movida, lado, quadro);
    return movida;
}
