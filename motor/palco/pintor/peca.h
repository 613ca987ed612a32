// What every shape ends as: points and triangles in pixels, coloured and clipped. Only the painter's own
// sources include this.
#pragma once

#include <vector>

#include "motor/palco/gpu.h"
#include "motor/palco/pintor.h"

namespace pintura {

struct Tinta {
    uint16_t c[4];
};
inline Tinta codificar(const Cor& c) {
    const auto n = [](float v) {
        return static_cast<uint16_t>(std::clamp(v * 8191.875F + 0.5F, 0.0F, 65535.0F));
    };
    return {{n(c.r), n(c.g), n(c.b), n(c.a)}};
}

// Whether all points from `desde` on lie inside; and what makes them so.
bool dentro(const LoteDaGpu& l, size_t desde, const Ret& r);
void cortar(LoteDaGpu& l, size_t desde_o_indice, const Ret& r);

// Points and triangles of one piece; clips them when it is finished.
class Peca {
  public:
    Peca(Pintor& p, const Vaga* vaga, uint8_t modo, const Ret& regiao = {0, 0, 1, 1})
        : e_(p.estado),
          l_(p.lote()),
          modo_(static_cast<uint8_t>(modo | (p.estado.aditivo ? LUZ : 0))),
          camada_(static_cast<uint8_t>(vaga ? vaga->camada : 0)),
          v0_(l_.vertices.size()),
          i0_(l_.indices.size()) {
        static const std::shared_ptr<Pagina> nenhuma;
        Comando& c = l_.abrir(vaga ? vaga->pagina : nenhuma, e_.material);
        if (e_.material) {
            c.regiao = regiao;
            c.para_local = e_.t.inversa();
            c.para_mundo = e_.mundo;
        }
    }
    Peca(const Peca&) = delete;
    ~Peca() {
        if (!dentro(l_, v0_, e_.recorte)) cortar(l_, i0_, e_.recorte);
        l_.comandos.back().quantos += static_cast<uint32_t>(l_.indices.size() - i0_);
    }

    uint32_t ponto(Vec2 p, const Tinta& t, Vec2 uv = {}) {
        l_.vertices.push_back({static_cast<float>(p.x),
                               static_cast<float>(p.y),
                               static_cast<float>(uv.x),
                               static_cast<float>(uv.y),
                               {t.c[0], t.c[1], t.c[2], t.c[3]},
                               camada_,
                               modo_,
                               {}});
        return static_cast<uint32_t>(l_.vertices.size() - 1);
    }
    void tri(uint32_t a, uint32_t b, uint32_t c) {
        const uint32_t i[] = {a, b, c};
        l_.indices.insert(l_.indices.end(), i, i + 3);
    }
    void quadro(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        const uint32_t i[] = {a, b, c, a, c, d};
        l_.indices.insert(l_.indices.end(), i, i + 6);
    }

  private:
    const Pintor::Estado& e_;
    LoteDaGpu& l_;
    uint8_t modo_, camada_;
    size_t v0_, i0_;
};

// Where a piece surely lies outside the clipping rectangle there is nothing to do.
inline bool longe(const Pintor& p, const Ret& r) {
    return !p.estado.t.caixa(r).crescido(1).cruza(p.estado.recorte);
}

}  // namespace pintura
