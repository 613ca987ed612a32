// Now and then the light catches a vein of ore: who looks for one finds it among plain stones.
#include <cmath>

#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/acaso.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double VISTA = 16 * TILE, CHANCE = 0.04, BRILHA_S = 0.7;  // for each vein, five times a second

// A star of four points that opens and closes.
class Cintilo : public Visual {
  public:
    double parte = 0;
    void desenhar(Pintor& p) override {
        const double abre = std::sin(parte * PI), raio = std::round(5 * abre);
        const Cor luz = Cor("#fff6cf").com_alfa(abre);
        p.ret({-raio, -0.5, 2 * raio + 1, 1}, luz);
        p.ret({0, -raio - 0.5, 1, 2 * raio + 1}, luz);
        p.ret({-1, -1.5, 3, 3}, luz);
    }
};

}  // namespace

void ColetaCliente::cintilar() const {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo) return;
    for (const Prop* p : jogo_.mundo->props_perto(jogo_.jogador->posicao, VISTA)) {
        if (!p->visivel || p->oid.empty() || sorte()() >= CHANCE) continue;
        if (const auto veio = recurso(p->pid); !veio || veio->tipo != "mining") continue;
        const Ret pedra = p->cheio();
        const Vec2 onde(0.25 + 0.5 * sorte()(), 0.2 + 0.4 * sorte()());
        auto& luz = jogo_.mundo->nomes.criar<Cintilo>();
        luz.posicao = (pedra.canto() + pedra.tamanho() * onde).arredondado();
        transicao(luz).ate(luz.parte, 1, BRILHA_S).chamar([&luz] { luz.liberar(); });
    }
}
