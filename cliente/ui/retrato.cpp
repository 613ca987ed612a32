/*
 * Paints a round portrait with an optional presence dot and level plate, and finds the face to put
 * in it. The picture is chosen once, in the constructor: a class emblem is taken as given, while a
 * character id leads through its data to a sheet, from which a fixed or searched square is cut.
 * desenhar then only paints what the constructor and the two setters have stored.
 */
#include "cliente/ui/retrato.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "cliente/atores/ator.h"
#include "cliente/base/fontes.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"

using namespace kit;

namespace {

constexpr double CORPO = 0.22;  // of the figure's height: how far its body reaches to each side

// A square around the head, found by the pixels of the first picture.
Ret achar_rosto(const Imagem& folha, double largura, double altura) {
    const int w = static_cast<int>(largura), h = static_cast<int>(altura);
    // Pixels less than about half opaque count as empty, so soft shadows and edges do not widen
    // the figure.
    const auto cheio = [&](int x, int y) { return folha.ler(x, y).a >= 128; };
    std::vector<int> colunas;
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x)
            if (cheio(x, y)) colunas.push_back(x);
    if (colunas.empty()) return {};
    // The median column marks the body's middle; a thin thing held far out to one side shifts it
    // less than it would an average.
    std::ranges::nth_element(colunas, colunas.begin() + static_cast<std::ptrdiff_t>(colunas.size() / 2));
    const double meio = colunas[colunas.size() / 2];
    const auto no_corpo = [&](int x) { return std::abs(x - meio) <= CORPO * altura; };
    int cima = -1, baixo = h;
    for (int y = 0; y < h; ++y) {
        int n = 0;
        for (int x = 0; x < w; ++x) n += no_corpo(x) && cheio(x, y);
        // A row counts as body from 3 pixels or 8% of the height on: 3 pixels at a height of 32, 6
        // at 64. Thin tips above the head are passed over.
        if (n < std::max(3.0, 0.08 * altura)) continue;
        if (cima < 0) cima = y;
        baixo = y + 1;
    }
    cima = std::max(0, cima);
    // For a body from row 4 to 32 in a frame 32 wide, 0.8 * 28 gives a side of 22.4.
    const double lado = std::max(10.0, std::min(0.8 * (baixo - cima), largura));
    double soma = 0, n = 0;
    for (int y = cima; y < std::min(altura, cima + 0.7 * lado); ++y)
        for (int x = 0; x < w; ++x)
            if (no_corpo(x) && cheio(x, y)) soma += x, ++n;
    // Centred on the mean of the upper body pixels, with 12% of the side as room above: in that
    // example the top is round(4 - 2.7), so 1, and the side 22.
    return {std::round((n > 0 ? soma / n : meio) - lado / 2), std::round(cima - 0.12 * lado),
            std::round(lado), std::round(lado)};
}

Textura rosto_de(std::string_view cid) {
    const Valor c = Ator::dados_de(cid), anims = c["anims"];
    const Valor& idle = anims["idle"];
    // Without an idle animation the first one listed stands in.
    const Valor& imagem = (idle.nulo() && !anims.vazio() ? anims[anims.chaves().front()] : idle)["image"];
    const Textura& folha = textura(imagem.vista());
    if (!folha) return {};
    // A list in the data is x, y and one side used for both width and height, and it saves the
    // pixel search.
    if (const Valor& r = c["retrato"]; r.eh_lista())
        return folha.regiao({r[0].real(), r[1].real(), r[2].real(), r[2].real()});
    const double altura = c["frame"].real(32);
    const auto pixels = imagem_do_pacote(imagem.vista());
    return pixels ? folha.regiao(achar_rosto(*pixels, c["frameW"].real(altura), altura)) : Textura();
}

}  // namespace

Retrato::Retrato(std::string_view cid, double lado) : rosto_(rosto_de(cid)) { por_minimo({lado, lado}); }

Retrato::Retrato(Textura emblema, double lado) : rosto_(std::move(emblema)), emblema_(true) {
    por_minimo({lado, lado});
}

Retrato& Retrato::por_presenca(bool presente) {
    presente_ = presente;
    return *this;
}

Retrato& Retrato::por_nivel(double nivel) {
    nivel_ = fmt(nivel);
    return *this;
}

void Retrato::desenhar(Pintor& p) {
    // The requested size counts, not the laid-out one, so a stretched control still shows a round
    // portrait of the same size in its middle.
    const double lado = minimo_pedido().x, r = lado / 2;
    const Vec2 meio = area().meio();
    // An unset presence is not equal to false, so a portrait without one is drawn at full strength
    // and gets no dot.
    const double forca = presente_ == false ? 0.5 : 1;
    if (emblema_) {
        p.imagem(rosto_, Ret::ao_redor(meio, {lado, lado}), {.cor = BRANCO.com_alfa(forca)});
    } else {
        const double traco = lado < 56 ? 1 : 2, dentro = r - 3.5 * traco;
        p.disco(meio + Vec2(0, 2), r, BORDA.com_alfa(0.35));
        p.disco(meio, r, BORDA);
        p.disco(meio, r - traco, METAL_ESCURO);
        p.disco(meio - Vec2(0.5, 0.5), r - traco - 0.5, METAL);
        p.disco(meio, dentro + traco, BORDA);
        p.disco(meio, dentro, "#2f7bb0", "#17305f");
        if (rosto_) imagem_redonda(p, rosto_, meio, dentro, BRANCO.com_alfa(forca));
    }
    if (presente_) {
        // 0.68 of the radius on both axes is about 0.96 along the diagonal, which puts the dot on
        // the ring.
        const Vec2 canto = meio + Vec2(r, r) * 0.68;
        p.disco(canto, 7, BORDA);
        p.disco(canto, 5, *presente_ ? BOM : CLARO);
    }
    if (nivel_.empty()) return;
    const Letra letra{
        .fonte = Fontes::texto(900), .tamanho = std::clamp(lado * 0.24, 11.0, 14.0), .cor = TEXTO};
    const Vec2 placa(std::max(lado * 0.45, std::ceil(letra.largura(nivel_)) + 12), letra.tamanho + 7);
    const Ret onde(std::round(meio.x - placa.x / 2), std::round(meio.y + r - placa.y * 0.7),
                   std::round(placa.x), std::round(placa.y));
    plaqueta().desenhar(p, onde);
    escrever(p, nivel_, onde, letra);
}
