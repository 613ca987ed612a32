#include "ferramentas/galeria/esbocos/perigo.h"

#include <cmath>

#include "cliente/jogo/habilidades/mira.h"
#include "motor/palco/pintor.h"

namespace {

constexpr int NO_CHAO = -40, SOBRE_AS_FIGURAS = 40;
constexpr Cor SOMBRA(0.1, 0, 0.03), BRASA = "#ffe3c2";

// A wall that runs from left to right through a whole room, but for one gap.
struct Parede {
    Ret cima, brecha, baixo;
    explicit Parede(const Zona& z)
        : cima(z.area.onde, {z.arena.x, z.area.longe - z.area.meia}),
          brecha(z.area.onde.x, cima.baixo(), z.arena.x, 2 * z.area.meia),
          baixo(z.area.onde.x, brecha.baixo(), z.arena.x, z.area.onde.y + z.arena.y - brecha.baixo()) {}
};

void chao_da_onda(Pintor& p, const Parede& o, double f) {
    for (const Ret& r : {o.cima, o.baixo}) {
        p.ret(r, SOMBRA.com_alfa(0.34));
        p.ret(r, VAI_DOER.com_alfa(0.14 + 0.16 * f));
        p.ret({r.x, r.y, r.w * f, r.h}, VAI_DOER.com_alfa(0.34));
        p.linha({r.x + r.w * f, r.y}, {r.x + r.w * f, r.baixo()}, BRASA.com_alfa(0.85), 2);
    }
    p.ret(o.brecha, SALVA.com_alfa(0.18));
}

// What has already happened and stays: a puddle that burns, a place that holds the feet.
void que_fica(Pintor& p, const Zona& z, double f) {
    const bool poca = z.forma == Zona::Poca;
    const Cor cor = poca ? Cor("#b8e23c") : Cor("#cbb8ff");
    const double some = std::min(1.0, (1 - f) * 6), raio = z.area.raio;
    p.disco(z.area.onde, raio, cor.com_alfa(0.16 * some), cor.com_alfa(0.38 * some));
    p.anel(z.area.onde, raio, SOMBRA.com_alfa(0.45 * some), 4);
    p.anel(z.area.onde, raio, cor.com_alfa(0.9 * some), 1.5);
    const double onda = poca ? std::fmod(f * 6, 1.0) : std::abs(std::sin(f * 12));
    p.anel(z.area.onde, raio * (0.35 + 0.6 * onda), cor.com_alfa(0.7 * some * (1 - onda * 0.6)), 1.5);
}

void chao(Pintor& p, const Zona& z, double f) {
    if (z.forma == Zona::Area) return pintar_chao(p, z.area, VAI_DOER, f, z.livre);
    z.forma == Zona::Onda ? chao_da_onda(p, Parede(z), f) : que_fica(p, z, f);
}

void borda(Pintor& p, const Zona& z, double f, double forca) {
    if (z.forma == Zona::Area) return pintar_beira(p, z.area, VAI_DOER, f, z.livre, forca);
    if (z.forma != Zona::Onda) return;
    const Ret brecha = Parede(z).brecha;
    p.contorno(brecha.crescido(2), SOMBRA.com_alfa(0.7 * forca), 5);
    p.contorno(brecha, SALVA.apagada(forca), 2.5);
}

}  // namespace

class Perigos::Bordas : public Visual {
  public:
    explicit Bordas(const Perigos& de) : de_(de) { ordem = SOBRE_AS_FIGURAS; }
    void desenhar(Pintor& p) override {
        if (!de_) return;
        for (const Zona& z : de_->zonas)
            if (const double f = (de_->idade - z.nasce) / z.dura; f >= 0 && f < 1) borda(p, z, f, 0.4);
    }

  private:
    Ref<const Perigos> de_;
};

Perigos::Perigos(Visual& sobre_as_figuras) {
    ordem = NO_CHAO;
    bordas_ = sobre_as_figuras.criar<Bordas>(*this);
}
Perigos::~Perigos() {
    if (bordas_) bordas_->liberar();
}

void Perigos::ao_quadro(double dt) {
    if (parada) return;
    idade += dt;
    if (ciclo > 0) idade = std::fmod(idade, ciclo);
}

void Perigos::desenhar(Pintor& p) {
    // All grounds first: where two meet, both edges are seen.
    for (const bool so_chao : {true, false})
        for (const Zona& z : zonas)
            if (const double f = (idade - z.nasce) / z.dura; f >= 0 && f < 1)
                so_chao ? chao(p, z, f) : borda(p, z, f, 1);
}
