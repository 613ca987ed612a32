/*
 * Draws a creature out of eggs, limbs, plates and stamped pictures, in units counted from its
 * foot, with negative y upwards. Shapes are painted on an empty layer of their own and then laid
 * on camada_, so the order of calls decides what lies on top. agir has to come before the legs,
 * which read the step it sets. The body calls note where eyes, head, neck and hand are, and vestir
 * uses these notes at the end to dress the figure. ruir and tingir rework whatever has been drawn
 * so far.
 */
#include "ferramentas/arte_figuras/desenho/solido.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <sstream>
#include <utility>

namespace {

// In the usual rounding mode halves go to the even neighbour: 2.5 becomes 2, 3.5 becomes 4.
int perto(double v) { return static_cast<int>(std::nearbyint(v)); }

std::vector<std::string> linhas_de(std::string_view texto) {
    std::vector<std::string> linhas;
    std::istringstream f{std::string(texto)};
    for (std::string l; std::getline(f, l);) linhas.push_back(l);
    return linhas;
}

// Rows may differ in length, so the longest one counts; no rows give 0.
size_t largura_de(std::span<const std::string> linhas) {
    size_t largura = 0;
    for (const auto& l : linhas) largura = std::max(largura, l.size());
    return largura;
}

// The enum value is the index, so Olho and this table must keep the same order and length.
std::string_view desenho_do_olho(Solido::Olho olho) {
    static constexpr std::array<std::string_view, 4> olhos = {"WW\nWK", "K.\nvK\nxv", "K..\nvKK\nxzv",
                                                              "KK\nKv"};
    return olhos[static_cast<size_t>(olho)];
}

// Shade of an egg at (u, v), each from -1 to 1, with `q` growing to 1 at its rim.
int luz_do_ovo(double u, double v, double q, bool brilho, double rx) {
    // y grows downwards, so the minus sign puts the light at the upper left: u = v = -0.5 gives
    // 0.675, one step up.
    const double luz = -(u * 0.55 + v * 0.8);
    int passos = luz > 0.42 ? 1 : luz < -0.42 ? -1 : 0;
    // Small eggs stop at three shades, as they have few points to show more.
    if (rx <= 5) return passos;
    // At u -0.5, v -0.7 the light is 0.835 and, with exponent 2, q is 0.74: two steps up. From q
    // 0.82 on it is one step, which keeps the bright spot off the rim.
    if (brilho && luz > 0.72) passos = q < 0.82 ? 2 : 1;
    if (luz < -0.8) passos = -2;
    return passos;
}

}  // namespace

Solido::Solido(const GuardaRoupa& roupas, const Aparencia& aparencia, Lado lado, Moldura moldura)
    : roupas_(roupas), aparencia_(aparencia), lado_(lado), camada_(moldura) {}

// Turns figure units into points of the frame. plantado_ is added unscaled, and the mirroring
// includes it. With the foot at 32,60, scale 1 and plantado_ zero, (3, -10) lands on 35,50, or on
// 29,50 when turned.
Vetor Solido::no_quadro(double x, double y) const {
    const Lugar pe = camada_.moldura().pe;
    const double dx = plantado_.x + x * escala_;
    return {pe.x + (virado() ? -dx : dx), pe.y + plantado_.y + y * escala_};
}

void Solido::ovo(double x, double y, double rx, double ry, Tinta cor, DoOvo como) {
    const auto [cx, cy] = no_quadro(x, y);
    const Lugar pe = camada_.moldura().pe;
    // A radius of at least 1 lets a tiny egg still cover the centre of some point.
    rx = std::max(1.0, rx * escala_);
    ry = std::max(1.0, ry * escala_);
    Camada parte(camada_.moldura());
    // The cast cuts fractions off, so the box is a little too large on purpose; q decides which
    // points belong to the egg.
    for (int py = static_cast<int>(cy - ry) - 1; py < static_cast<int>(cy + ry) + 2; ++py) {
        for (int px = static_cast<int>(cx - rx) - 1; px < static_cast<int>(cx + rx) + 2; ++px) {
            const double u = (px + 0.5 - cx) / rx, v = (py + 0.5 - cy) / ry;
            // Exponent 2 gives an ellipse, a larger one a squarer shape: u = v = 0.75 gives 1.125
            // with 2 and is left out, but 0.84 with 3 and is kept.
            const double q = std::pow(std::abs(u), como.n) + std::pow(std::abs(v), como.n);
            if (q > 1) continue;
            // Takes the row back to figure units and keeps what lies above so_acima. With the foot
            // at 60, scale 1 and a limit of -8, row 51 (-8.5) stays and row 52 (-7.5) goes.
            if (!((py + 0.5 - pe.y - plantado_.y) / escala_ < como.so_acima)) continue;
            parte.ponto(px, py, cor, como.tom + luz_do_ovo(u, v, q, como.brilho, rx));
        }
    }
    camada_.assentar(parte, como.sombra);
}

// For parts of the front, such as a belly, that must not show from behind.
void Solido::face(double x, double y, double rx, double ry, Tinta cor, DoOvo como) {
    if (!costas()) ovo(x, y, rx, ry, cor, como);
}

void Solido::brilho(double x, double y, double raio, Tinta cor) {
    if (costas()) return;
    const Vetor meio = no_quadro(x, y);
    raio = std::max(1.0, raio * escala_);
    Camada parte(camada_.moldura());
    for (int py = static_cast<int>(meio.y - raio) - 1; py <= meio.y + raio; ++py) {
        for (int px = static_cast<int>(meio.x - raio) - 1; px <= meio.x + raio; ++px) {
            const double longe = std::hypot(px + 0.5 - meio.x, py + 0.5 - meio.y) / raio;
            if (longe > 1) continue;
            // The inner 55 percent of the radius gets tone 5, the ring around it 4. The tones are
            // fixed and ignore the light from the upper left.
            parte.ponto(px, py, cor, longe < 0.55 ? 5 : 4, true);
            if (parte.cheio(px, py)) parte.em(px, py).olho = true;
        }
    }
    camada_.assentar(parte, false);
}

// Fills all points close enough to the line from de to ate. The thickness is a radius that changes
// evenly along the way: from 2 to 1 it is 1.5 in the middle.
void Solido::membro(Vetor de, Vetor ate, double grossura_de, double grossura_ate, Tinta cor, DaParte como) {
    const Vetor a = no_quadro(de.x, de.y), b = no_quadro(ate.x, ate.y);
    // No point of the frame is more than about 0.71 from the nearest point centre, so 0.8 keeps
    // the thinnest limb visible.
    const double ga = std::max(0.8, grossura_de * escala_), gb = std::max(0.8, grossura_ate * escala_);
    const double comprimento2 = (b.x - a.x) * (b.x - a.x) + (b.y - a.y) * (b.y - a.y);
    Camada parte(camada_.moldura());
    const int y0 = static_cast<int>(std::min(a.y, b.y) - ga - gb) - 1;
    const int y1 = static_cast<int>(std::max(a.y, b.y) + ga + gb) + 2;
    const int x0 = static_cast<int>(std::min(a.x, b.x) - ga - gb) - 1;
    const int x1 = static_cast<int>(std::max(a.x, b.x) + ga + gb) + 2;
    for (int y = y0; y < y1; ++y) {
        for (int x = x0; x < x1; ++x) {
            const double ao_longo = (x + 0.5 - a.x) * (b.x - a.x) + (y + 0.5 - a.y) * (b.y - a.y);
            // Clamping t gives the limb round ends. When both ends coincide the divisor 1 avoids
            // 0/0, and a plain disc remains.
            const double t = std::clamp(ao_longo / (comprimento2 > 0 ? comprimento2 : 1), 0.0, 1.0);
            const double dx = x + 0.5 - a.x - t * (b.x - a.x), dy = y + 0.5 - a.y - t * (b.y - a.y);
            const double grossura = ga + (gb - ga) * t;
            if (dx * dx + dy * dy > grossura * grossura) continue;
            const double luz = -(dx * 0.6 + dy * 0.75) / grossura;
            parte.ponto(x, y, cor, como.tom + (luz > 0.4 ? 1 : luz < -0.35 ? -1 : 0));
        }
    }
    camada_.assentar(parte, como.sombra);
}

void Solido::placa(const std::vector<Vetor>& pontos, Tinta cor, DaParte como) {
    // With sombra off a plate counts as a detail of the front and is not drawn from behind;
    // carimbar keeps the same rule.
    if (costas() && !como.sombra) return;
    std::vector<Vetor> cantos;
    for (const Vetor& p : pontos) cantos.push_back(no_quadro(p.x, p.y));
    Camada parte(camada_.moldura());
    for (int y = 0; y < parte.lado(); ++y) {
        for (int x = 0; x < parte.lado(); ++x) {
            bool dentro = false;
            for (size_t i = 0; i < cantos.size(); ++i) {
                const Vetor a = cantos[i], b = cantos[i ? i - 1 : cantos.size() - 1];
                // Each edge crossed to the right of the point flips dentro, so an odd count means
                // inside. A level edge fails the first test, which also keeps the division from
                // getting a zero. Fewer than three corners fill nothing.
                if ((a.y > y + 0.5) != (b.y > y + 0.5) &&
                    x + 0.5 < (b.x - a.x) * (y + 0.5 - a.y) / (b.y - a.y) + a.x)
                    dentro = !dentro;
            }
            if (dentro) parte.ponto(x, y, cor, como.tom);
        }
    }
    parte.iluminar();
    camada_.assentar(parte, como.sombra);
}

void Solido::placas(const std::vector<Vetor>& pontos, Tinta cor, DaParte como) {
    placa(pontos, cor, como);
    auto outros = pontos;
    // Mirrors in figure units, before no_quadro, so the pair stays even around the figure's own
    // middle.
    for (Vetor& p : outros) p.x = -p.x;
    placa(outros, cor, como);
}

void Solido::carimbar(std::span<const std::string> linhas, double x, double y, std::vector<Tinta> cores,
                      bool sombra) {
    if (costas() && !sombra) return;
    // Fills the list with gold up to four colours: {teal} becomes teal and three golds. Longer
    // lists stay as they are.
    cores.resize(std::max<size_t>(4, cores.size()), "gold");
    const auto [cx, cy] = no_quadro(x, y);
    Camada parte(camada_.moldura());
    parte.carimbar(linhas, perto(cx - static_cast<double>(largura_de(linhas)) / 2),
                   perto(cy - static_cast<double>(linhas.size()) / 2), cores, virado());
    camada_.assentar(parte, sombra);
}

void Solido::estampa(std::string_view linhas, double x, double y, std::vector<Tinta> cores, bool sombra) {
    carimbar(linhas_de(linhas), x, y, std::move(cores), sombra);
}

// Takes the picture stored under "u" for held things and under "down" for the rest, whichever way
// the figure looks. sombra is on, so it is drawn from behind as well.
void Solido::molde(std::string_view tipo, std::string_view nome, double x, double y,
                   std::vector<Tinta> cores) {
    carimbar(roupas_.achar(tipo, nome, tipo == "held" ? "u" : "down").linhas, x, y, std::move(cores), true);
}

void Solido::olhos(double x, double y, double distancia, Tinta cor, Olho olho) {
    if (costas()) return;
    const auto linhas = linhas_de(desenho_do_olho(olho));
    const int largura = static_cast<int>(largura_de(linhas));
    const Vetor meio = no_quadro(x, y);
    const int topo = perto(meio.y - static_cast<double>(linhas.size()) / 2);
    const Tinta cores[] = {cor, cor, cor, cor.mais(-1)};
    Camada parte(camada_.moldura());
    if (frente()) {
        // distancia is the gap between the eyes. With the middle at 32, a gap of 4, scale 1 and
        // eyes 2 wide, the left one starts at 28 and the right one at 64 - 28 - 2 = 34. Deriving
        // the second from the rounded first keeps the pair even.
        const int esquerdo = perto(meio.x - distancia * escala_ / 2 - largura);
        parte.carimbar(linhas, esquerdo, topo, cores);
        parte.carimbar(linhas, perto(2 * meio.x) - esquerdo - largura, topo, cores, true);
    } else {
        parte.carimbar(linhas, perto(meio.x - largura / 2.0), topo, cores, !virado());
    }
    // fixo makes pintar_pelagem pass over the eyes, even when they share the ramp of the skin.
    for (auto& p : parte.pontos()) p.fixo = p.olho = p.cheio();
    // Kept in figure units, because por_oculos sends it through no_quadro again.
    olhos_ = Vetor{x, y};
    camada_.assentar(parte, false);
}

// An object in aparencia_ replaces the name, colours and direction asked for; only the place of
// the fist stays.
void Solido::arma(std::string_view nome, double x, double y, int direcao, std::vector<std::string> cores) {
    const Vetor punho = no_quadro(x, y);
    Peca objeto{std::string(nome), std::move(cores)};
    if (aparencia_.objeto) {
        objeto = *aparencia_.objeto;
        // Takes the resting direction for the left side in both profiles; the next step mirrors it
        // for a turned figure.
        direcao = empunhadura(objeto.nome).em_repouso(perfil() ? Lado::Esquerda : Lado::Baixo);
    }
    // Mirrors a direction: 2 becomes 6, 4 stays, and 0 and 8 change places.
    if (virado()) direcao = direcao == 0 ? 8 : (8 - direcao) % 8;
    armado_ = true;
    camada_.assentar(
        desenhar_objeto(roupas_, objeto, {perto(punho.x), perto(punho.y)}, direcao, camada_.moldura()));
}

std::optional<Lugar> Solido::assento() const {
    if (!assento_) return std::nullopt;
    return Lugar{perto(assento_->x), perto(assento_->y)};
}

// Call it once the body is complete. The coat is marked first, so that its marks cannot touch
// clothes of the same ramp; hats come after the glasses and lie over them.
void Solido::vestir() {
    pintar_pelagem();
    if (aparencia_.cachecol && pescoco_) {
        const auto [meio, largura] = *pescoco_;
        ovo(meio.x, meio.y, largura, 1.5, *aparencia_.cachecol, {.n = 3});
        if (!costas())
            ovo(meio.x + (frente() ? largura * 0.4 : 1.0), meio.y + 2.6, 1.2, 2.2, *aparencia_.cachecol);
    }
    if (aparencia_.oculos && olhos_ && !costas()) por_oculos();
    for (const Peca& chapeu : aparencia_.chapeus) por_chapeu(chapeu);
    // Skipped when arma has already drawn the object. The empty name and direction 0 do not
    // matter, as arma replaces both.
    if (aparencia_.objeto && !armado_ && mao_) arma("", mao_->x, mao_->y, 0);
}

// Marks keep the light of the skin they lie on.
void Solido::pintar_pelagem() {
    const auto marca = [&](std::string_view nome) {
        const auto achada = aparencia_.pelagem.find(nome);
        return achada == aparencia_.pelagem.end() ? Tinta() : achada->second;
    };
    const Tinta pintas = marca("pintas"), listras = marca("listras"), coberto = marca("coberto");
    const Lugar pe = camada_.moldura().pe;
    for (int y = 0; y < camada_.lado(); ++y) {
        for (int x = 0; x < camada_.lado(); ++x) {
            Camada::Ponto& p = camada_.em(x, y);
            // Skin is known by its ramp alone, so any other part painted in the same ramp gets the
            // marks too.
            if (p.rampa != pele_.rampa || p.fixo) continue;
            // Spots two points wide, every second row moved by half a step.
            const int linha = (pe.y - y) / 2, coluna = x - pe.x + 64 + (linha % 4 == 1 ? 3 : 0);
            Tinta nova;
            // With the foot in column 32, spots fall on columns 34, 35, 40 and 41 in linha 3, and
            // on 31, 32, 37 and 38 in linha 1. Even values of linha stay free.
            if (linha % 2 == 1 && coluna % 6 < 2) nova = pintas;
            // Later choices win: a stripe in every fourth row replaces a spot, and coberto
            // replaces both on the lighter points.
            if ((pe.y - y) % 4 == 1 && !listras.nenhuma()) nova = listras;
            if (p.tom > 3 + pele_.passos && !coberto.nenhuma()) nova = coberto;
            if (nova.nenhuma()) continue;
            // Swaps the steps of the skin for those of the mark: tone 5 on skin with step 1
            // becomes 3 under a mark with step -1.
            p.tom = static_cast<int8_t>(p.tom - pele_.passos + nova.passos);
            p.rampa = nova.rampa;
        }
    }
}

// Does nothing for a figure without a marked head. The right side uses the left picture mirrored,
// and numeros[0] shifts the hat down from the top of the head.
void Solido::por_chapeu(const Peca& chapeu) {
    if (!cabeca_) return;
    const Molde& m = roupas_.achar("hat", chapeu.nome, perfil() ? "left" : nome_do_lado(lado_));
    const Vetor topo = no_quadro(cabeca_->x, cabeca_->y);
    Camada parte(camada_.moldura());
    parte.carimbar(m.linhas, perto(topo.x - static_cast<double>(largura_de(m.linhas)) / 2),
                   perto(topo.y) + m.numeros[0], chapeu.cores_ou({"violet", "gold", "gold", "gold"}),
                   lado_ == Lado::Direita);
    parte.iluminar();
    camada_.assentar(parte);
}

// Reads olhos_ without a test, so the caller has to make sure that eyes were drawn, as vestir
// does.
void Solido::por_oculos() {
    const Vetor meio = no_quadro(olhos_->x, olhos_->y);
    Camada parte(camada_.moldura());
    const Tinta aro[] = {"ink"};
    const std::vector<std::string> linhas =
        frente() ? std::vector<std::string>{"222222222", "2...2...2", "2...2...2", ".222.222."}
                 : std::vector<std::string>{"222222", "2...2.", "2...2.", ".222.."};
    parte.carimbar(linhas, perto(meio.x - static_cast<double>(linhas[0].size()) / 2), perto(meio.y - 2), aro,
                   virado());
    camada_.assentar(parte, false);
}

// Gives how far a foot is from its resting place; zero when agir has set no walk. In frame 1 seen
// from the side, leg 0 takes entry 1 and moves by -0.8, 0, while leg 1 takes entry 4 and moves by
// 0.8, -1.8.
Vetor Solido::passo(int qual) {
    tem_pernas_ = true;
    if (quadro_do_passo_ < 0) return {};
    // One foot of a walk of six frames; the other is half a walk behind.
    static constexpr std::array<Vetor, 6> de_lado = {{{-3, 0}, {-1, 0}, {1, 0}, {3, 0}, {1, -2}, {-2, -1}}};
    static constexpr std::array<double, 6> de_frente = {0, 0, 0, -1, -2, -1};
    const bool outro = qual == 1 || qual == 2;  // beasts move diagonal legs together
    const int quadro = (quadro_do_passo_ + (outro ? 3 : 0)) % 6;
    // From the front only the lift of the foot shows.
    if (frente()) return {0, de_frente[quadro] * 0.9};
    return {de_lado[quadro].x * 0.8, de_lado[quadro].y * 0.9};
}

// Sets the step and the act that later drawing reads, so it comes before the body. ato_ is built
// anew, which clears what an earlier animation left.
void Solido::agir(std::string_view animacao, int quadro) {
    const bool anda = animacao == "walk" || animacao == "run";
    quadro_do_passo_ = anda ? quadro : -1;
    ato_ = {.fase = quadro / (animacao == "idle" ? 4.0 : 6.0)};
    if (animacao == "attack") {
        // The frame indexes these tables unchecked and must be from 0 to 5 for an attack: two
        // frames of drawing back, then the blow, which fades.
        ato_.recuo = std::array{0.6, 1.0, 0.0, 0.0, 0.0, 0.0}[quadro];
        ato_.golpe = std::array{0.0, 0.0, 1.0, 0.9, 0.5, 0.2}[quadro];
    }
    if (animacao == "hurt") ato_.dor = quadro ? 0.5 : 1;
    // The five frames of death run from 0.2 to 1, so the last one is complete.
    if (animacao == "death") ato_.morte = (quadro + 1) / 5.0;
}

void Solido::rastro(double x, double y, double raio, double de, double ate, double largura, Tinta cor) {
    const Vetor meio = no_quadro(x, y);
    // Mirroring turns 30 to 80 degrees into 150 to 100, so the start may be larger than the end.
    if (virado()) de = 180 - de, ate = 180 - ate;
    // From the back a blow goes away from us.
    camada_.rastro({meio.x, meio.y, raio * escala_, de, ate, largura * escala_}, cor, costas());
}

// Breaks the finished drawing into shards of a slanting grid and lets them fall and spread. The
// old layer is moved out and camada_ starts empty; anything drawn afterwards stays whole.
void Solido::ruir(double quanto, int caco, double espalhar) {
    const Camada inteira = std::exchange(camada_, Camada(camada_.moldura()));
    const int lado = inteira.lado();
    const Lugar pe = inteira.moldura().pe;
    const auto de_qual = [&](int x, int y) {  // a slanting grid
        // Adding lado keeps the second value from going negative, where whole division would round
        // the other way and make uneven shards.
        return Lugar{(2 * x + y) / caco, (2 * y - x + lado) / caco};
    };
    // From the ground up, so that what was above lies on top.
    for (int y = lado - 1; y >= 0; --y) {
        for (int x = 0; x < lado; ++x) {
            const Camada::Ponto& p = inteira.em(x, y);
            if (!p.cheio()) continue;
            const Lugar c = de_qual(x, y);
            // The middle of the shard on the slanting axes. With caco 8 and lado 64, point 20,30
            // is in shard 8,13, so a = 68 and b = 44; (2a - b) / 5 = 18.4 and (a + 2b) / 5 = 31.2
            // lead back to x and y.
            const double a = (c.x + 0.5) * caco, b = (c.y + 0.5) * caco - lado;
            // Each shard falls up to 0.1 sooner or later than quanto, by a fixed pattern, so the
            // same frame comes out the same each time. Shard 8,13 gives 225 % 5 = 0, hence 0.1
            // less.
            const double caido = std::clamp(quanto + ((c.x * 7 + c.y * 13) % 5 - 2) * 0.05, 0.0, 1.0);
            const int dx = perto(((2 * a - b) / 5 - pe.x) * (espalhar - 1) * caido);
            const int dy = perto((pe.y - (a + 2 * b) / 5) * 0.75 * caido * caido);
            // A point whose right or lower neighbour is in another shard is one step darker, which
            // shows the cracks.
            const bool beira = de_qual(x + 1, y) != c || de_qual(x, y + 1) != c;
            camada_.ponto(x + dx, y + dy, {p.rampa, 0}, p.tom - beira);
        }
    }
}

// Changes the ramp but keeps light and shade. Each point is built anew, so fixo and olho fall back
// to their defaults.
void Solido::tingir(Tinta cor) {
    for (Camada::Ponto& p : camada_.pontos())
        if (p.cheio()) p = {cor.rampa, static_cast<int8_t>(p.tom + cor.passos)};
}

// Only the foot end follows the step, the hip stays. Whoever draws a shoe has to add passo for the
// same leg, as bipede does.
void Solido::perna(int qual, Vetor quadril, Vetor pe, double grossura_de, double grossura_ate, Tinta cor,
                   int tom) {
    const Vetor p = passo(qual);
    membro(quadril, {pe.x + p.x, pe.y + p.y}, grossura_de, grossura_ate, cor, {.tom = tom});
}

// Builds upwards from the ground: with perna 6, tronco 8, cabeca 5 and no curva, the hip is at -6,
// the shoulder at -14 and the nape at -17.1. The head is left to the caller, who gets its place
// back. In profile the near arm is missing too; braco_proximo adds it.
Solido::Pescoco Solido::bipede(Tinta pele, const DoCorpo& c) {
    const auto ou_pele = [&](Tinta t) { return t.nenhuma() ? pele : t; };
    // Colours left out fall back to the skin. The cloth itself is drawn only if c.tanga was given,
    // though its colour also serves the legs.
    const Tinta pano = ou_pele(c.pano), pes = ou_pele(c.pes), calca = ou_pele(c.tanga);
    const double quadril = -c.perna, ombro = quadril - c.tronco;
    const double nuca = ombro - c.cabeca * 0.62 + c.curva * 0.8;
    const double cabeca = frente() ? 0 : -1 - c.curva * 1.2;
    marcar_cabeca(cabeca, nuca - c.cabeca * 0.85);
    marcar_pescoco(cabeca * 0.6, ombro + 1.6, c.largura * (frente() ? 0.95 : 0.75));
    marcar_mao(-c.largura - 1.5, ombro + 2.6 + c.braco);
    if (frente()) {
        // Comes before the body, so that whatever it draws lies behind.
        if (c.atras) c.atras(0, nuca, ombro);
        for (double k : {-1.0, 1.0}) {
            const double pe = k * (c.largura * 0.55 + 0.4);
            const int qual = k > 0;
            perna(qual, {k * c.largura * 0.5, quadril - 1}, {pe, -1.6}, c.grossura_perna,
                  c.grossura_perna * 0.85, calca);
            ovo(k * (c.largura * 0.55 + 0.6), -1.2 + passo(qual).y, c.grossura_perna * 1.15, 1.4, pes);
        }
        ovo(0, quadril - c.tronco * 0.45, c.largura, c.tronco * 0.62, pano, {.n = 2.5});
        if (!c.ventre.nenhuma())
            face(0, quadril - c.tronco * 0.3, c.largura * 0.62, c.tronco * 0.42, c.ventre,
                 {.tom = 4, .sombra = false, .brilho = false});
        if (!c.tanga.nenhuma()) {
            const double l = c.largura;
            placa({{-l * 0.9, quadril - 1.5},
                   {l * 0.9, quadril - 1.5},
                   {l * 0.8, quadril + 1.5},
                   {0, quadril + 3},
                   {-l * 0.8, quadril + 1.5}},
                  c.tanga);
        }
        for (double k : {-1.0, 1.0}) {
            membro({k * (c.largura - 0.3), ombro + 2.2}, {k * (c.largura + 1.4), ombro + 2 + c.braco},
                   c.grossura_braco * 1.15, c.grossura_braco * 0.9, pele);
            ovo(k * (c.largura + 1.5), ombro + 2.6 + c.braco, c.grossura_braco * 1.2, c.grossura_braco * 1.15,
                pele);
        }
        return {0, nuca, ombro};
    }
    if (c.atras) c.atras(cabeca, nuca, ombro);
    // In profile the far leg and arm come first and in the darker tone 2, then the near leg, and
    // the trunk over the hips.
    perna(1, {1.2, quadril - 1}, {2.6, -1.6}, c.grossura_perna, c.grossura_perna * 0.85, calca, 2);
    ovo(2 + passo(1).x, -1.2 + passo(1).y, c.grossura_perna * 1.5, 1.4, pes, {.tom = 2});
    membro({-c.curva - 1, ombro + 2.5}, {-4 - c.curva, ombro + 1 + c.braco}, c.grossura_braco,
           c.grossura_braco * 0.8, pele, {.tom = 2});
    perna(0, {-0.6, quadril - 1}, {-1.6, -1.6}, c.grossura_perna, c.grossura_perna * 0.85, calca);
    ovo(-2.4 + passo(0).x, -1.2 + passo(0).y, c.grossura_perna * 1.5, 1.4, pes);
    membro({0, quadril - 1.5}, {-c.curva * 0.9, ombro + c.tronco * 0.35}, c.largura * 0.72, c.largura * 0.8,
           pano);
    if (!c.ventre.nenhuma())
        ovo(-c.largura * 0.45, quadril - c.tronco * 0.3, c.largura * 0.35, c.tronco * 0.4, c.ventre,
            {.tom = 4, .sombra = false, .brilho = false});
    if (!c.tanga.nenhuma()) {
        const double l = c.largura;
        placa({{-l * 0.7, quadril - 1.5},
               {l * 0.7, quadril - 1.5},
               {l * 0.6, quadril + 2},
               {-l * 0.8, quadril + 1.5}},
              c.tanga);
    }
    return {cabeca, nuca, ombro};
}

// For profiles, after bipede and with the ombro it returned, so that the arm lies over the trunk.
// It marks the hand anew, replacing the place bipede noted, and returns it for a call to arma.
Vetor Solido::braco_proximo(double ombro, double braco, double curva, Tinta pele, double grossura) {
    const Vetor mao = {-2.6 - curva, ombro + 2.6 + braco};
    membro({-curva * 0.8 + 0.8, ombro + 2.4}, {-2.2 - curva, ombro + 2 + braco}, grossura * 1.15,
           grossura * 0.9, pele);
    ovo(mao.x, mao.y, grossura * 1.25, grossura * 1.15, pele);
    marcar_mao(mao.x, mao.y);
    return mao;
}
