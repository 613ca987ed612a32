/*
 * Builds one record for each order and its measurements, paired by index, and gathers them under
 * the key `characters`. Points given in drawing coordinates are moved by the order's `desvio` and
 * then by the frame's origin, so they end up relative to the frame. Optional keys are written only
 * when the order has the feature.
 */
#include "ferramentas/arte_figuras/pacote/tabela.h"

#include <algorithm>
#include <stdexcept>

namespace {

// The face of a person, hat brim to chin, in the drawing.
constexpr Lugar ROSTO = {20, 18};
constexpr int LADO_DO_ROSTO = 22;

// The sideways shift applies to x only: a point at x 20 with desvio 3 and origin 8 is stored as
// 15.
Valor por_lado(const Pedido& p, const Medidas& m, const std::function<Lugar(Lado)>& lugar) {
    Valor lugares = dic();
    for (Lado lado : {Lado::Baixo, Lado::Esquerda, Lado::Direita, Lado::Cima}) {
        const Lugar l = lugar(lado);
        lugares.por(nome_do_lado(lado), lista({l.x + p.desvio - m.origem.x, l.y - m.origem.y}));
    }
    return lugares;
}

// Each name must exist in animacoes(), because the search result is dereferenced directly. `vagar`
// divides the speed, so 12 fps with a vagar of 2 plays at 6.
Valor animacoes_de(const Pedido& p) {
    Valor anims = dic();
    for (std::string_view nome : p.animacoes) {
        const Animacao& a = *std::ranges::find(animacoes(), nome, &Animacao::nome);
        anims.por(nome, dic({{"image", caminho_da_folha(p, nome)},
                             {"frames", a.quadros},
                             {"fps", a.fps / p.vagar},
                             {"repeat", a.repete ? -1 : 0}}));
    }
    return anims;
}

Valor ficha(const Pedido& p, const Medidas& m) {
    Valor f = dic({{"name", p.nome}});
    if (!p.papel.empty()) f.por("role", p.papel);
    f.por("frame", m.altura);
    f.por("frameW", m.largura);
    const auto& c = m.corpo;
    f.por("bbox", lista({c.esquerda, c.topo, c.direita, c.base}));
    f.por("scale", 1);
    if (!p.silhueta) f.por("sombra", caminho_da_sombra(m.meia_sombra));
    if (p.uma_fila) f.por("oneRow", true);
    // A tall figure can push the face above the frame's top edge, so its y stops at 0.
    if (p.retrato)
        f.por("retrato", lista({ROSTO.x + p.desvio - m.origem.x,
                                std::max(0, ROSTO.y + p.altura_do_rosto - m.origem.y), LADO_DO_ROSTO}));
    if (p.mao) f.por("castPoint", por_lado(p, m, p.mao));
    if (p.assento) {
        f.por("family", "veiculo");
        f.por("seat", por_lado(p, m, p.assento));
        f.por("sombraDeLado", lista({caminho_da_sombra(m.meia_sombra_de_lado), m.sombra_a_frente}));
    }
    f.por("anims", animacoes_de(p));
    return f;
}

}  // namespace

Valor tabela_de_figuras(const std::vector<Pedido>& pedidos, const std::vector<Medidas>& medidas) {
    Valor figuras = dic();
    for (size_t i = 0; i < pedidos.size(); ++i) {
        // The id is the key of the table, so a repeated one stops the run.
        if (figuras.tem(pedidos[i].id)) throw std::runtime_error("two figures are called " + pedidos[i].id);
        figuras.por(pedidos[i].id, ficha(pedidos[i], medidas[i]));
    }
    return dic({{"characters", figuras}});
}
