/*
 * Lays moving points over a painting that covers its parent. The constructor scatters them once,
 * in squares of a 640 by 360 grid; each frame then works out their place and strength from the
 * clock alone, so drawing changes no state.
 */
#include "cliente/entrada/quadro_vivo.h"

#include <array>
#include <cmath>
#include <random>

namespace {

constexpr Vec2 PINTURA(640, 360);         // its size in squares; the file is larger
constexpr double PASSOS_POR_SEGUNDO = 8;  // things jump from square to square, as everywhere in the game

struct Paisagem {
    const char* arquivo;
    Ret ceu, agua, chao;
    Vec2 fogo;
};
constexpr Paisagem PAISAGENS[] = {
    {"assets/ui/entrada/entrada_palco.jpg", {0, 4, 640, 74}, {296, 216, 48, 66}, {0, 292, 640, 50}, {}},
    {"assets/ui/carregamento_fundo.jpg",
     {0, 4, 230, 80},
     {420, 208, 66, 34},
     {20, 236, 600, 100},
     {318, 262}}};

}  // namespace

QuadroVivo::QuadroVivo(Cena cena) : Figura({}, Vec2(1, 1), Ajuste::Cobrir) {
    const Paisagem& a = PAISAGENS[static_cast<size_t>(cena)];
    por_imagem(textura(a.arquivo).suave());
    cobrir();
    // The fixed seed puts the points at the same places every time.
    std::minstd_rand sorte(7);
    const auto entre = [&](double de, double ate) {
        return std::uniform_real_distribution<double>(de, ate)(sorte);
    };
    const auto espalhar = [&](Ponto::Tipo tipo, int quantos, const Ret& onde) {
        for (int i = 0; i < quantos; ++i)
            pontos_.push_back({{entre(onde.x, onde.direita()), entre(onde.y, onde.baixo())},
                               entre(0, 2 * PI),
                               entre(0.6, 1.4),
                               tipo});
    };
    espalhar(Ponto::Estrela, 26, a.ceu);
    espalhar(Ponto::Reflexo, 22, a.agua);
    espalhar(Ponto::Vagalume, 18, a.chao);
    if (!a.fogo.nulo()) espalhar(Ponto::Faisca, 10, Ret::ao_redor(a.fogo, {10, 2}));
}

void QuadroVivo::ponto(Pintor& p, const Ponto& q, double t) {
    // The pulse swings between -1 and 1, and the limits below decide how long a point shows: above
    // 0.55, a star is lit for just under a third of its cycle.
    const double ciclo = t * q.ritmo + q.fase, pulso = std::sin(ciclo * 1.7);
    const auto quadrado = [&](Vec2 onde, Cor cor, double w = 1) { p.ret(Ret(onde.piso(), {w, 1}), cor); };
    switch (q.tipo) {
        case Ponto::Estrela:
            if (pulso > 0.55) quadrado(q.onde, Cor("#fbf1d0").com_alfa(pulso));
            break;
        case Ponto::Reflexo:
            // The light widens with the pulse: 0.5 gives 6 squares, 1 gives 9.
            if (pulso > 0.2) quadrado(q.onde, Cor("#fdf6c8").com_alfa(0.85), 3 + std::floor(pulso * 6));
            break;
        case Ponto::Vagalume: {
            const Vec2 voo(std::sin(ciclo * 0.5) * 16, std::sin(ciclo * 0.8) * 7);
            if (pulso > 0) quadrado(q.onde + voo, Cor("#d6ef7a").com_alfa(pulso * 0.9));
            break;
        }
        case Ponto::Faisca: {
            // Climbs from 0 to 1 and starts over. At 0.5 a spark is 35 squares up and half faded;
            // at the jump back it has faded out.
            const double subida = std::fmod(ciclo * 0.45, 1);
            const Vec2 voo(std::sin(ciclo * 3) * 5 * subida, -70 * subida);
            quadrado(q.onde + voo, misturar(Cor("#ffcf6b"), Cor("#d84b5c"), subida).com_alfa(1 - subida));
            break;
        }
    }
}

void QuadroVivo::desenhar(Pintor& p) {
    Figura::desenhar(p);
    const Vec2 razao = tamanho() / PINTURA;
    // The larger ratio covers the whole area, and the rest sticks out evenly: 1280 by 1080 gives 2
    // and 3, so the grid becomes 1920 wide and begins at -320.
    const double k = std::max(razao.x, razao.y);
    const auto espaco = p.com(Transforma::mover((tamanho() - PINTURA * k) / 2) * Transforma::escalar(k));
    // Time moves in eighths of a second: 1.30 becomes 1.25.
    const double t = std::floor(palco().tempo() * PASSOS_POR_SEGUNDO) / PASSOS_POR_SEGUNDO;
    for (const Ponto& q : pontos_) ponto(p, q, t);
}
