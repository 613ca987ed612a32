/*
 * Draws the frames of a figure, cuts them all to one common box and writes a sheet for each
 * animation, with a row for each direction. All drawing is done before any cutting, because the
 * box must hold every frame of every animation. The measures returned are counted from the corner
 * of that box, so they fit every sheet alike. The first frame of the first animation stands for
 * the figure at rest, unless the request brings a silhouette. A file that cannot be written ends
 * the work with an exception.
 */
#include "ferramentas/arte_figuras/pacote/folha.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

constexpr int VITRINE = 4;  // times larger on the entry screens
constexpr int SOMBRA_DE_GENTE = 9;
constexpr int ICONE = 24, ICONE_GRANDE = 32;

using Caixa = Medidas::Caixa;

Caixa juntar(const Caixa& a, const Caixa& b) {
    return {std::min(a.esquerda, b.esquerda), std::min(a.topo, b.topo), std::max(a.direita, b.direita),
            std::max(a.base, b.base)};
}

// The smallest box around everything drawn in the columns from `de` to `ate`.
Caixa caixa_de(const Imagem& imagem, int de, int ate) {
    // Starts inside out, so that the first visible point replaces all four sides. If nothing is
    // visible it is returned like this, and joining it to a box within the image changes nothing.
    // Right and base are exclusive.
    Caixa c{imagem.largura(), imagem.altura(), 0, 0};
    for (int y = 0; y < imagem.altura(); ++y)
        for (int x = std::max(0, de); x < std::min(ate, imagem.largura()); ++x)
            if (imagem.em(x, y).a) c = juntar(c, {x, y, x + 1, y + 1});
    return c;
}

// The frame count is for one direction, so image i belongs to row i / quadros and column i %
// quadros.
struct Folha {
    std::string_view animacao;
    int quadros;
    std::vector<Imagem> imagens;  // direction by direction
};

Imagem deslocada(Imagem imagem, int dx) {
    // A positive dx moves the picture right by starting the cut dx further left. The size stays
    // the same, so whatever passes the edge is lost.
    return dx ? imagem.recorte(-dx, 0, imagem.largura(), imagem.altura()) : std::move(imagem);
}

Folha desenhar(const Pedido& pedido, std::string_view animacao) {
    const auto& todas = animacoes();
    const auto a = std::ranges::find(todas, animacao, &Animacao::nome);
    Folha folha{animacao, a->quadros, {}};
    // Rows follow the numeric values of Lado; gravar_folhas relies on this to find the view from
    // the left.
    for (int lado = 0; lado < (pedido.uma_fila ? 1 : 4); ++lado)
        for (int q = 0; q < a->quadros; ++q)
            folha.imagens.push_back(
                deslocada(pedido.desenhar(animacao, static_cast<Lado>(lado), q), pedido.desvio));
    return folha;
}

Imagem montar(const Folha& folha, const Caixa& recorte) {
    const int l = recorte.direita - recorte.esquerda, a = recorte.base - recorte.topo;
    // With 6 frames and 4 directions there are 24 images in 4 rows, and image 13 goes to column 1,
    // row 2.
    const int filas = static_cast<int>(folha.imagens.size()) / folha.quadros;
    Imagem pronta(l * folha.quadros, a * filas);
    for (size_t i = 0; i < folha.imagens.size(); ++i) {
        const int coluna = static_cast<int>(i) % folha.quadros, fila = static_cast<int>(i) / folha.quadros;
        pronta.colar(folha.imagens[i].recorte(recorte.esquerda, recorte.topo, l, a), coluna * l, fila * a);
    }
    return pronta;
}

void gravar(const Imagem& imagem, const std::string& arquivo) {
    if (!gravar_imagem(imagem, arquivo)) throw std::runtime_error("cannot write " + arquivo);
}

// The body as high as it is without what it holds up, and as wide to the left of the feet as to the right.
Caixa corpo_de(const Pedido& pedido, const Imagem& parada) {
    const Lugar pe = {pedido.moldura.pe.x + pedido.desvio, pedido.moldura.pe.y};
    // The height is taken only from the ten columns around the feet, so a raised weapon beside the
    // body does not count.
    const Caixa tudo = caixa_de(parada, 0, parada.largura()), meio = caixa_de(parada, pe.x - 5, pe.x + 5);
    // The wider side counts for both. With the feet at 32 and points from 20 to 40 this gives 12,
    // and a body from 20 to 44.
    const int meia = std::max(pe.x - tudo.esquerda, tudo.direita - pe.x);
    return {pe.x - meia, meio.topo, pe.x + meia, pe.y};
}

// What every frame of the figure needs, with an empty point around it, so that neighbours never shine through
// when the picture is scaled.
Caixa recorte_de(const Pedido& pedido, const std::vector<Folha>& folhas, const Caixa& corpo) {
    const int lado = pedido.moldura.lado;
    if (pedido.quadro_inteiro) return {0, 0, lado, lado};
    Caixa c = corpo;
    for (const Folha& f : folhas)
        for (const Imagem& i : f.imagens) c = juntar(c, caixa_de(i, 0, lado));
    // The margin is dropped where it would leave the frame.
    return {std::max(0, c.esquerda - 1), std::max(0, c.topo - 1), std::min(lado, c.direita + 1),
            std::min(lado, c.base + 1)};
}

// The dark ellipse on the ground under a figure.
Imagem sombra(int meia) {
    constexpr Cor8 ESCURO = {13, 11, 20, 76};
    // A third of the half width, from 2 to 8: a shadow of 9 gets 3, hence a picture of 18 by 7.
    const int alta = std::clamp(static_cast<int>(std::lround(meia * 0.33)), 2, 8);
    Imagem imagem(2 * meia, 2 * alta + 1);
    for (int y = -alta; y <= alta; ++y) {
        for (int x = -meia; x < meia; ++x) {
            // The width is even, so points are measured at their centres. The extra 0.4 keeps the
            // outermost rows: divided by alta alone, v would be 1 there and no point would pass.
            const double u = (x + 0.5) / meia, v = y / (alta + 0.4);
            if (u * u + v * v <= 1) imagem.em(x + meia, y + alta) = ESCURO;
        }
    }
    return imagem;
}

// From the head down, as much as a square takes.
Imagem icone(const Imagem& parada) {
    const Caixa c = caixa_de(parada, 0, parada.largura());
    const int largura = c.direita - c.esquerda, altura = c.base - c.topo;
    const int lado = std::max(largura, altura) > ICONE ? ICONE_GRANDE : ICONE;
    // A low figure is centred in the square; one taller than 32 starts at its top and loses its
    // feet.
    const int acima = std::max(0, (lado - altura) / 2);
    return parada.recorte(c.esquerda + largura / 2 - lado / 2, c.topo - acima, lado, lado).ampliada(2);
}

}  // namespace

std::string caminho_do_icone(const Pedido& pedido) { return "assets/figuras/" + pedido.id + "/icone.png"; }

std::string caminho_da_sombra(int meia) { return "assets/figuras/sombras/" + std::to_string(meia) + ".png"; }

void gravar_sombra(int meia, const std::string& pacote) {
    gravar(sombra(meia), pacote + "/" + caminho_da_sombra(meia));
}

std::string caminho_da_folha(const Pedido& pedido, std::string_view animacao) {
    return "assets/figuras/" + pedido.id + "/" + std::string(animacao) + ".png";
}

Medidas gravar_folhas(const Pedido& pedido, const std::string& pacote) {
    std::vector<Folha> folhas;
    for (std::string_view a : pedido.animacoes) folhas.push_back(desenhar(pedido, a));
    // At least one animation is needed here, and the standing one has to be first in the list.
    const Imagem parada = pedido.silhueta ? pedido.silhueta() : folhas[0].imagens[0];
    const Caixa corpo = corpo_de(pedido, parada);
    const Caixa recorte = recorte_de(pedido, folhas, corpo);

    for (const Folha& f : folhas)
        gravar(montar(f, recorte), pacote + "/" + caminho_da_folha(pedido, f.animacao));
    if (pedido.icone) gravar(icone(folhas[0].imagens[0]), pacote + "/" + caminho_do_icone(pedido));
    if (pedido.vitrine) {
        // Keeps the first row only. The sizes fit because heroes keep the whole frame, so the box
        // starts at 0 and its right and base are the frame's width and height.
        const Imagem fila =
            montar(folhas[0], recorte).recorte(0, 0, recorte.direita * folhas[0].quadros, recorte.base);
        gravar(fila.ampliada(VITRINE), pacote + "/assets/heroi_selecao/" + pedido.id + ".png");
    }

    const auto pes_de = [&](const Imagem& i) {
        // Only the lowest eight rows, down to and including the foot line, decide how wide the
        // shadow is.
        return caixa_de(i.recorte(0, pedido.moldura.pe.y - 7, i.largura(), 8), 0, i.largura());
    };
    const Caixa pes = pes_de(parada);
    Medidas m;
    m.largura = recorte.direita - recorte.esquerda;
    m.altura = recorte.base - recorte.topo;
    m.origem = {recorte.esquerda, recorte.topo};
    m.corpo = {corpo.esquerda - m.origem.x, corpo.topo - m.origem.y, corpo.direita - m.origem.x,
               corpo.base - m.origem.y};
    m.meia_sombra = pedido.retrato ? SOMBRA_DE_GENTE : (pes.direita - pes.esquerda) / 2 + 1;
    if (pedido.assento) {
        // First frame of the row seen from the left, so a figure with a seat needs all four
        // directions.
        const size_t a_esquerda =
            static_cast<size_t>(folhas[0].quadros) * static_cast<size_t>(Lado::Esquerda);
        const Caixa de_lado = pes_de(folhas[0].imagens[a_esquerda]);
        m.meia_sombra_de_lado = (de_lado.direita - de_lado.esquerda) / 2 + 1;
        // With the mount's feet from 10 to 40 and the rider's at 32, the middle is 25 and the
        // result 7: positive means further left, where the mount is heading.
        m.sombra_a_frente = pedido.moldura.pe.x - (de_lado.direita + de_lado.esquerda) / 2;
    }
    return m;
}
