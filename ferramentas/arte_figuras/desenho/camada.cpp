/*
 * Draws figures on a square grid whose points hold a ramp of the palette and a tone, and turns
 * them into colours only at the end. Stamps, trails, mirroring, tipping over, edge light and
 * layering all work on tones; revelar then adds outline and sparks, and revelar_olhos makes a
 * separate image of the eyes with their glow. Tones may run past the ramp on the way, since cor_de
 * clamps them. Points marked fixo keep their tone in iluminar and under the shadow of assentar.
 */
#include "ferramentas/arte_figuras/desenho/camada.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "ferramentas/base/paleta.h"

namespace {

Cor8 cor_de(const Camada::Ponto& p) {
    const auto& cores = paleta()[p.rampa].cores;
    return cores[std::clamp<int>(p.tom, 0, static_cast<int>(cores.size()) - 1)];
}

}  // namespace

Tinta tinta(std::string_view nome) {
    const size_t sinal = nome.find_first_of("+-");
    const int rampa = indice_rampa(nome.substr(0, sinal));
    if (rampa < 0) throw std::invalid_argument("no such colour: \"" + std::string(nome) + "\"");
    // The sign stays with the digits, so "stone+2" gives 2 steps and "ink-1" gives -1. A sign with
    // no number behind it makes std::stoi throw.
    const int passos = sinal == nome.npos ? 0 : std::stoi(std::string(nome.substr(sinal)));
    return {rampa, passos};
}

Tinta::Tinta(const char* nome) : Tinta(tinta(nome)) {}

int Arco::tom(int x, int y) const {
    const double dx = x + .5 - cx, dy = y + .5 - cy, longe = std::hypot(dx, dy);
    const double menor = std::min(de, ate), maior = std::max(de, ate);
    // Brings the angle into the turn that begins at the smaller end, so that an arc may cross 180
    // degrees: from 150 to 210, a point at -170 gives -320, then 40, and so 190, which is inside.
    double volta = std::fmod(std::atan2(dy, dx) * (180 / std::numbers::pi) - menor, 360.0);
    if (volta < 0) volta += 360;
    const double angulo = menor + volta;
    if (angulo > maior) return -1;
    // Runs from 0 at `de` to 1 at `ate` in either direction, as both differences change sign
    // together.
    const double t = (angulo - de) / (ate - de);
    // The blade starts at about 6 percent of its width, is full near t = 0.77 and ends at about 90
    // percent.
    const double grossura = largura * std::sin(std::numbers::pi * std::min(1.0, t * .62 + .02));
    if (longe > raio || longe <= raio - grossura) return -1;
    return longe > raio - grossura * .45 ? 5 : longe > raio - grossura * .8 ? 4 : 3;
}

Camada::Camada(Moldura moldura)
    : moldura_(moldura), pontos_(static_cast<size_t>(moldura.lado) * moldura.lado) {}

bool Camada::cheio(int x, int y) const {
    return x >= 0 && y >= 0 && x < moldura_.lado && y < moldura_.lado && em(x, y).cheio();
}

void Camada::ponto(int x, int y, Tinta cor, int tom, bool fixo) {
    // What lies outside the frame is dropped, so shapes may hang over its border.
    if (x < 0 || y < 0 || x >= moldura_.lado || y >= moldura_.lado) return;
    em(x, y) = {cor.rampa, static_cast<int8_t>(tom + cor.passos), fixo};
}

void Camada::carimbar(std::span<const std::string> linhas, int x, int y, std::span<const Tinta> cores,
                      bool espelhado) {
    static const Tinta preto = tinta("ink"), branco = tinta("snow");
    for (size_t j = 0; j < linhas.size(); ++j) {
        const std::string& linha = linhas[j];
        for (size_t i = 0; i < linha.size(); ++i) {
            // Each line is mirrored within its own length, so lines of unequal length would no
            // longer stand in line with each other.
            const char letra = espelhado ? linha[linha.size() - 1 - i] : linha[i];
            const int px = x + static_cast<int>(i), py = y + static_cast<int>(j);
            if (letra == '.') continue;
            // K and W come first because the ranges below would catch them. Those ranges lean on
            // the order of ASCII: digits take colour 0, A to H colour 2, a to h colour 1 and
            // letters from s on colour 3, so 'c' is tone 2 of colour 1. The caller must supply
            // each colour that the stamp uses.
            if (letra == 'K')
                ponto(px, py, preto, 0, true);
            else if (letra == 'W')
                ponto(px, py, branco, 5, true);
            else if (letra <= '9')
                ponto(px, py, cores[0], letra - '0');
            else if (letra <= 'H')
                ponto(px, py, cores[2], letra - 'A');
            else if (letra <= 'h')
                ponto(px, py, cores[1], letra - 'a');
            else
                ponto(px, py, cores[3], letra - 's');
        }
    }
}

void Camada::rastro(const Arco& arco, Tinta cor, bool por_tras) {
    for (int y = 0; y < moldura_.lado; ++y)
        for (int x = 0; x < moldura_.lado; ++x)
            if (const int tom = arco.tom(x, y); tom >= 0 && !(por_tras && cheio(x, y))) {
                ponto(x, y, cor, tom, true);
                // Set after ponto, which replaces the whole point. The mark keeps revelar from
                // drawing an outline around the trail.
                em(x, y).solto = true;
            }
}

Camada Camada::espelhada() const {
    Camada outra(moldura_);
    // The mirror stands between the columns pe.x - 1 and pe.x: with pe.x at 16 the sum is 31, and
    // 15 changes places with 16. The frame must hold 2 * pe.x columns.
    const int eixo = 2 * moldura_.pe.x - 1;
    for (int y = 0; y < moldura_.lado; ++y)
        for (int x = 0; x <= eixo; ++x) outra.em(eixo - x, y) = em(x, y);
    return outra;
}

Camada Camada::tombada() const {
    Camada outra(moldura_);
    const int cabeca = moldura_.pe.x + moldura_.pe.y - 6, chao = 2;
    for (int y = 0; y < moldura_.lado; ++y) {
        for (int x = 0; x < moldura_.lado; ++x) {
            // A quarter turn: the height becomes the column and the column, counted backwards, the
            // row. With pe at 16, 30 cabeca is 40, and the point 16, 30 goes to 28, 24. nx needs
            // no upper test, being less than y.
            const int nx = y - chao, ny = cabeca - x;
            if (em(x, y).cheio() && nx >= 0 && ny >= 0 && ny < moldura_.lado) outra.em(nx, ny) = em(x, y);
        }
    }
    return outra;
}

Camada::Beira Camada::beira(int x, int y) const {
    return {!cheio(x - 1, y), !cheio(x + 1, y), !cheio(x, y - 1), !cheio(x, y + 1)};
}

void Camada::iluminar(int claro, int escuro) {
    for (int y = 0; y < moldura_.lado; ++y) {
        for (int x = 0; x < moldura_.lado; ++x) {
            Ponto& p = em(x, y);
            if (!p.cheio() || p.fixo) continue;
            const Beira b = beira(x, y);
            // The light comes from the upper left. A point open to both sides, as in a line one
            // point wide, keeps its tone. Only tones change here, so the edges found for later
            // points stay the same.
            const bool na_luz = b.esquerda || b.acima, na_sombra = b.direita || b.abaixo;
            if (na_luz && !na_sombra) p.tom = static_cast<int8_t>(p.tom + claro);
            if (na_sombra && !na_luz) p.tom = static_cast<int8_t>(p.tom - escuro);
        }
    }
}

void Camada::assentar(const Camada& cima, bool sombra) {
    for (int y = 0; y < moldura_.lado; ++y) {
        for (int x = 0; x < moldura_.lado; ++x) {
            Ponto& p = em(x, y);
            if (cima.em(x, y).cheio()) {
                p = cima.em(x, y);
            } else if (sombra && p.cheio() && !p.fixo) {
                const Beira b = cima.beira(x, y);
                // Nothing of the upper layer covers this point, so a side that is not open means
                // that the layer touches it there; the point gets one tone darker.
                if (!b.esquerda || !b.direita || !b.acima || !b.abaixo) --p.tom;
            }
        }
    }
}

Imagem Camada::revelar_olhos() const {
    constexpr uint8_t HALO = 90;
    Imagem imagem(moldura_.lado, moldura_.lado);
    for (int y = 0; y < moldura_.lado; ++y) {
        for (int x = 0; x < moldura_.lado; ++x) {
            const Ponto& p = em(x, y);
            // Eyes of a tone below 2 are left out, glow and all.
            if (!p.cheio() || !p.olho || p.tom < 2) continue;
            const Cor8 cor = cor_de(p);
            for (const Lugar d : {Lugar{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
                if (imagem.ler(x + d.x, y + d.y).a == 0)
                    imagem.pintar(x + d.x, y + d.y, {cor.r, cor.g, cor.b, HALO});
            // Written after the glow and without blending, so an eye point replaces the glow that
            // a neighbour has laid on it.
            imagem.em(x, y) = cor;
        }
    }
    return imagem;
}

Imagem Camada::revelar(std::span<const Centelha> centelhas) const {
    // Looked at in this order; a neighbour below or to the right means that we are on the lit side.
    struct Vizinho {
        int dx, dy;
        bool na_luz;
    };
    static constexpr std::array<Vizinho, 4> vizinhos = {
        {{0, 1, true}, {1, 0, true}, {-1, 0, false}, {0, -1, false}}};
    const auto& rampas = paleta();
    Imagem imagem(moldura_.lado, moldura_.lado);
    for (int y = 0; y < moldura_.lado; ++y) {
        for (int x = 0; x < moldura_.lado; ++x) {
            const Ponto& p = em(x, y);
            if (p.cheio()) {
                imagem.em(x, y) = cor_de(p);
                continue;
            }
            for (const Vizinho& v : vizinhos) {
                if (!cheio(x + v.dx, y + v.dy)) continue;
                const Ponto& q = em(x + v.dx, y + v.dy);
                // A trail gives no outline, but the next neighbour may still give one.
                if (q.solto) continue;
                // The outline takes the ramp of the point it borders: colour 1 on the lit side of
                // a tone above 2, otherwise colour 0.
                imagem.em(x, y) = rampas[q.rampa].cores[v.na_luz && q.tom > 2 ? 1 : 0];
                break;
            }
        }
    }
    for (const Centelha& c : centelhas) {
        const auto& cores = rampas[c.cor.rampa].cores;
        // A negative tone counts from the end of the ramp, so -1 is its last colour. Sparks are
        // painted last and lie over figure and outline.
        imagem.pintar(c.x, c.y, cores[c.tom < 0 ? cores.size() + c.tom : c.tom]);
    }
    return imagem;
}
