#include "cliente/jogo/habilidades/mira.h"

#include <cmath>

#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double PERTO_DEMAIS = 6;
constexpr double A_FRENTE = 0.6;  // of its reach: where it waits for a finger
constexpr int LADOS_DO_LEQUE = 12;
constexpr Cor ALCANCA = "#a3cc5e", LONGE = "#f28a83", RASTRO = "#fdf3d6", SOMBRA(0, 0, 0, 0.35);

double angulo_de(const std::string& dir) {
    return dir == "left" ? PI : dir == "up" ? -PI / 2 : dir == "down" ? PI / 2 : 0;
}

// Of a cone or a band, from `perto` to `longe`.
std::vector<Vec2> borda(const Mira& m, double perto, double longe) {
    std::vector<Vec2> r;
    if (m.cone > 0) {
        const auto arco = [&](double raio, double lado) {
            for (int i = 0; i <= LADOS_DO_LEQUE; ++i)
                r.push_back(m.onde +
                            Vec2::do_angulo(m.ang + lado * (2 * m.cone * i / LADOS_DO_LEQUE - m.cone), raio));
        };
        perto > 0 ? arco(perto, -1) : r.push_back(m.onde);
        arco(longe, 1);
        return r;
    }
    const Vec2 frente = Vec2::do_angulo(m.ang), lado = Vec2::do_angulo(m.ang + PI / 2, m.meia),
               de = m.onde + frente * perto, ate = m.onde + frente * longe;
    return {de + lado, ate + lado, ate - lado, de - lado};
}

}  // namespace

void pintar_area(Pintor& p, const Mira& m, Cor cor, double cheia, double livre) {
    const double longe = m.longe > 0 ? m.longe : m.raio;
    const auto encher = [&](double ate, double alfa) {
        if (ate <= livre) return;
        if (m.longe > 0)
            p.poligono(borda(m, livre, ate), cor.com_alfa(alfa));
        else if (livre > 0)
            p.fatia(m.onde, ate, 0, 2 * PI, cor.com_alfa(alfa), livre);
        else
            p.disco(m.onde, ate, cor.com_alfa(alfa / 2), cor.com_alfa(alfa * 1.5));
    };
    if (cheia < 1) encher(longe, 0.1);
    encher(livre + (longe - livre) * cheia, 0.2);
    for (const auto& [traco, largura] : {std::pair(SOMBRA, 4), std::pair(cor, 2)}) {
        if (m.longe > 0) {
            p.linhas(borda(m, livre, longe), traco, largura, {.fechada = true});
            continue;
        }
        p.anel(m.onde, longe, traco, largura);
        if (livre > 0) p.anel(m.onde, livre, traco, largura);
    }
}

MiraNoChao::MiraNoChao(Jogo& jogo, Mira m, double alcance, std::function<void(const Mira&)> soltar,
                       std::function<Mira()> setor)
    : jogo_(jogo),
      m_(m),
      alcance_(alcance),
      soltar_(std::move(soltar)),
      setor_(std::move(setor)),
      toque_(em_toque()) {
    nome = "Mira";
    ordem = -1;  // under names and numbers
    const Vec2 eu = jogo.jogador->centro();
    m_.ang = angulo_de(jogo.jogador->facing);
    m_.onde = redonda() ? eu + Vec2::do_angulo(m_.ang, alcance * A_FRENTE) : eu;
}

void MiraNoChao::apontar(Vec2 onde) {
    if (redonda()) {
        m_.onde = onde;
    } else {
        const Vec2 eu = jogo_.jogador->centro();
        m_.onde = eu;
        if (onde.distancia(eu) > PERTO_DEMAIS) m_.ang = (onde - eu).angulo();
    }
}

bool MiraNoChao::alcanca() const {
    return setor_ ? setor_().contem(m_.onde) : m_.onde.distancia(jogo_.jogador->centro()) <= alcance_;
}

void MiraNoChao::lancar() {
    dedo_ = -1;
    if (setor_ && !alcanca()) return;
    // Casting may begin another aim.
    const auto soltar = std::move(soltar_);
    liberar();
    soltar(m_);
}

void MiraNoChao::ao_quadro(double dt) {
    idade_ += dt;
    if (!toque_) return apontar(palco().para_mundo(palco().ponteiro()));
    if (!redonda()) m_.onde = jogo_.jogador->centro();
}

void MiraNoChao::ao_evento(Evento& e) {
    using T = Evento::Tipo;
    if (e.tipo == T::Toque && e.baixo && dedo_ < 0) dedo_ = e.dedo;
    const bool do_dedo = (e.tipo == T::Toque || e.tipo == T::Arrasto) && e.dedo == dedo_;
    const bool clique = e.clicou();
    if (!do_dedo && !clique) return;
    e.consumir();
    if (clique && e.vem_do_dedo) return;  // the same touch, once more
    apontar(palco().para_mundo(e.pos));
    if (clique || (e.tipo == T::Toque && !e.baixo)) lancar();
}

// --- how it looks ---

void MiraNoChao::desenhar(Pintor& p) { redonda() ? desenhar_area(p) : desenhar_direcao(p); }

void MiraNoChao::desenhar_area(Pintor& p) const {
    const Vec2 eu = jogo_.jogador->centro();
    const Cor cor = alcanca() ? ALCANCA : LONGE;
    constexpr int PARTES = 48;
    if (setor_) pintar_area(p, setor_(), RASTRO);
    for (int i = 0; i < PARTES && !setor_; i += 2) {  // how far he reaches
        const double de = 2 * PI * i / PARTES, ate = 2 * PI * (i + 1) / PARTES;
        p.arco(eu, alcance_, de, ate, Cor(0, 0, 0, 0.25), 4);
        p.arco(eu, alcance_, de, ate, RASTRO.com_alfa(0.7), 2);
    }
    pintar_area(p, m_, cor);
    // A ring that draws together: here it will strike.
    const double parte = 1 - std::fmod(idade_, 0.9) / 0.9;
    p.anel(m_.onde, m_.raio * parte, cor.com_alfa(0.6 * (1 - parte)), 2);
    for (int i = 0; i < 4; ++i) {
        const Vec2 d = Vec2::do_angulo(i * PI / 2, 1);
        p.linha(m_.onde + d * 3, m_.onde + d * 8, cor, 2);
    }
}

void MiraNoChao::desenhar_direcao(Pintor& p) const {
    const Vec2 de = m_.onde;
    pintar_area(p, m_, ALCANCA);
    // Arrows that run along it.
    const Vec2 frente = Vec2::do_angulo(m_.ang, 1), lado = Vec2::do_angulo(m_.ang + PI / 2, 1);
    constexpr double PASSO = 34;
    for (double d = std::fmod(idade_ * 60, PASSO); d < m_.longe - 6; d += PASSO) {
        const Vec2 ponta = de + frente * (d + 6);
        const Cor cor = ALCANCA.com_alfa(0.7 * std::min(1.0, d / PASSO));
        p.linha(ponta, ponta - frente * 6 + lado * 6, cor, 2);
        p.linha(ponta, ponta - frente * 6 - lado * 6, cor, 2);
    }
}
