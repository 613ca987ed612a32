#include "ferramentas/arte_figuras/pacote/folha.h"

#include <algorithm>
#include <stdexcept>

namespace {

constexpr int VITRINE = 4;  // times larger on the entry screens

using Caixa = Medidas::Caixa;

Caixa juntar(const Caixa& a, const Caixa& b) {
    return {std::min(a.esquerda, b.esquerda), std::min(a.topo, b.topo), std::max(a.direita, b.direita),
            std::max(a.base, b.base)};
}

// The smallest box around everything drawn in the columns from `de` to `ate`.
Caixa caixa_de(const Imagem& imagem, int de, int ate) {
    Caixa c{imagem.largura(), imagem.altura(), 0, 0};
    for (int y = 0; y < imagem.altura(); ++y)
        for (int x = std::max(0, de); x < std::min(ate, imagem.largura()); ++x)
            if (imagem.em(x, y).a) c = juntar(c, {x, y, x + 1, y + 1});
    return c;
}

struct Folha {
    std::string_view animacao;
    int quadros;
    std::vector<Imagem> imagens;  // direction by direction
};

Folha desenhar(const Pedido& pedido, std::string_view animacao) {
    const auto& todas = animacoes();
    const auto a = std::ranges::find(todas, animacao, &Animacao::nome);
    Folha folha{animacao, a->quadros, {}};
    for (int lado = 0; lado < (pedido.uma_fila ? 1 : 4); ++lado)
        for (int q = 0; q < a->quadros; ++q)
            folha.imagens.push_back(pedido.desenhar(animacao, static_cast<Lado>(lado), q));
    return folha;
}

Imagem montar(const Folha& folha, const Caixa& recorte) {
    const int l = recorte.direita - recorte.esquerda, a = recorte.base - recorte.topo;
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

}  // namespace

std::string caminho_da_folha(const Pedido& pedido, std::string_view animacao) {
    return "assets/figuras/" + pedido.id + "/" + std::string(animacao) + ".png";
}

Medidas gravar_folhas(const Pedido& pedido, const std::string& pacote) {
    std::vector<Folha> folhas;
    for (std::string_view a : pedido.animacoes) folhas.push_back(desenhar(pedido, a));

    const int lado = pedido.moldura.lado;
    Caixa recorte{0, 0, lado, lado};
    if (!pedido.quadro_inteiro) {
        recorte = {lado, lado, 0, 0};
        for (const Folha& f : folhas)
            for (const Imagem& i : f.imagens) recorte = juntar(recorte, caixa_de(i, 0, lado));
        // An empty point around each frame, so that neighbours never shine through when the picture is
        // scaled.
        recorte = {std::max(0, recorte.esquerda - 1), std::max(0, recorte.topo - 1),
                   std::min(lado, recorte.direita + 1), std::min(lado, recorte.base + 1)};
    }
    for (const Folha& f : folhas)
        gravar(montar(f, recorte), pacote + "/" + caminho_da_folha(pedido, f.animacao));
    if (pedido.vitrine)
        gravar(montar(folhas[0], recorte).recorte(0, 0, lado * folhas[0].quadros, lado).ampliada(VITRINE),
               pacote + "/assets/heroi_selecao/" + pedido.id + ".png");

    // The height is the body's, whatever it holds up; the box is as wide to the left of the feet as to the
    // right.
    const Imagem parada = pedido.silhueta ? pedido.silhueta() : folhas[0].imagens[0];
    const Lugar pe = pedido.moldura.pe;
    const Caixa tudo = caixa_de(parada, 0, lado), meio = caixa_de(parada, pe.x - 5, pe.x + 5);
    const int meia = std::max(pe.x - tudo.esquerda, tudo.direita - pe.x);
    const Caixa pes = caixa_de(parada.recorte(0, pe.y - 7, lado, 8), 0, lado);
    Medidas m;
    m.largura = recorte.direita - recorte.esquerda;
    m.altura = recorte.base - recorte.topo;
    m.origem = {recorte.esquerda, recorte.topo};
    m.corpo = {pe.x - meia - recorte.esquerda, meio.topo - recorte.topo, pe.x + meia - recorte.esquerda,
               pe.y - recorte.topo};
    m.meia_sombra = (pes.direita - pes.esquerda) / 2 + 1;
    return m;
}
