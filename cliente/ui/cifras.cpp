/*
 * Builds two kinds of summary from kit pieces. A number is a column of two labels made once from
 * its strings, while the phase badges are one control that paints itself from two whole numbers
 * fixed at construction. Nothing here follows later changes of the values it was given.
 */
#include "cliente/ui/cifras.h"

#include "cliente/base/fontes.h"

namespace kit {

Fluxo& cifras(No& em) { return em.criar<Fluxo>(22, 8); }

Coluna& cifra(No& em, std::string valor, std::string nome, Cor cor) {
    auto& c = em.criar<Coluna>(0);
    // `valor` is not moved as `nome` is, because the same call also compares it and the order of
    // arguments is not fixed.
    rot(c, valor, 20, valor == "0" ? LINHA : cor, 900);
    rot(c, std::move(nome), 12, APAGADO, 600);
    return c;
}

namespace {

class Fases : public Controle {
  public:
    Fases(int atual, int quantas) : atual_(atual), quantas_(quantas) {
        // Three phases take 3 * 32 + 2 * 34 = 164 by 32 points, with the centres at 16, 82 and
        // 148.
        por_minimo({quantas * 2 * RAIO + (quantas - 1) * ENTRE, 2 * RAIO});
    }
    std::string leitura() const override { return std::to_string(atual_) + "/" + std::to_string(quantas_); }
    void desenhar(Pintor& p) override {
        const Letra letra{.fonte = Fontes::texto(900), .tamanho = 15, .cor = BORDA};
        for (int i = 1; i <= quantas_; ++i) {
            const Vec2 m(RAIO + (i - 1) * (2 * RAIO + ENTRE), RAIO);
            if (i < quantas_) p.ret({m.x + RAIO, m.y - 2, ENTRE, 4}, i < atual_ ? BOM : ELEVADO);
            const Cor face = i < atual_ ? BOM : i == atual_ ? OURO : SLOT;
            p.disco(m, RAIO, BORDA);
            p.disco(m, RAIO - 2, misturar(face, BRANCO, 0.25));
            p.disco(m + Vec2(0, 1), RAIO - 3, face);
            Letra l = letra;
            if (i > atual_) l.cor = APAGADO;
            escrever(p, i < atual_ ? "✔" : std::to_string(i), Ret::ao_redor(m, {2 * RAIO, 2 * RAIO}), l);
        }
    }

  private:
    static constexpr double RAIO = 16, ENTRE = 34;
    int atual_, quantas_;
};

}  // namespace

Controle& fases(No& em, int atual, int quantas) { return em.criar<Fases>(atual, quantas); }

}  // namespace kit
