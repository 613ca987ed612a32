// Every material, on pictures of the game.
#include "ferramentas/galeria/cartoes/amostras.h"
#include "ferramentas/galeria/galeria.h"
#include "motor/palco/controles/tema.h"

namespace {

// The size of every sample. The night material gets it as "tela", so its places are counted in the
// same units as the painting.
constexpr Vec2 LADO{88, 64};

Textura paisagem() { return textura("assets/ui/entrada/entrada_palco.jpg").suave(); }

// A round spot of light: full in the middle, 0.6 at half the way, nothing at the edge.
Imagem clarao() {
    Imagem luz(128, 128);
    for (int y = 0; y < 128; ++y)
        for (int x = 0; x < 128; ++x) {
            // 63.5 is the middle of 128 pixels counted from 0. Dividing by 64 puts d near 1 at the
            // sides and at about 1.4 in the corners.
            const double d = Vec2(x - 63.5, y - 63.5).comprimento() / 64;
            // The two slopes meet at d = 0.5, where both give 0.6. Past 1 the second falls below
            // zero, which must be stopped before it becomes a byte.
            const double a = d < 0.5 ? 1 - 0.8 * d : std::max(0.0, 1.2 * (1 - d));
            luz.em(x, y) = {255, 255, 255, static_cast<uint8_t>(a * 255)};
        }
    return luz;
}

Material noite() {
    Material m("noite");
    // Of the 48 entries two are filled in, and n_furos and n_brilhos say so. Cor carries plain
    // numbers here: 30 and 38 are measured in LADO, not from 0 to 1.
    const Cor furos[48] = {Cor(30, 38, 26, 0.95), Cor(66, 30, 18, 0.8)},
              cores[48] = {Cor("#ffc46b"), Cor("#ff9640")};
    const Cor brilhos[48] = {Cor(30, 38, 26, 0.3), Cor(66, 30, 16, 0.5)};
    m.por("cor_noite", Cor("#0b1530").com_alfa(0.85)).por("tela", LADO).por("n_furos", 2).por("n_brilhos", 2);
    return m.por("furo", furos)
        .por("brilho", brilhos)
        .por("brilho_cor", cores)
        .por("luz", nova_textura(clarao(), Feitio::Dados));
}

// Everything turns to evening: less green, warmer, darker.
Material tabela() {
    // 32 squares of 32 by 32 side by side, one for each step of blue; inside a square red goes
    // across and green down.
    Imagem lut(1024, 32);
    // Red can pass the top, 31 * 9 + 20 = 299, and is held at 255. Green ends at 186 and blue at
    // 233, so they need no limit.
    for (int b = 0; b < 32; ++b)
        for (int g = 0; g < 32; ++g)
            for (int r = 0; r < 32; ++r)
                lut.em(b * 32 + r, g) = {static_cast<uint8_t>(std::min(255, r * 9 + 20)),
                                         static_cast<uint8_t>(g * 6), static_cast<uint8_t>(b * 7 + 16), 255};
    return Material("tabela_de_cores").por("lut", nova_textura(lut, Feitio::Dados)).por("amt", 1);
}

Material mapa() {
    // One picture has a pixel for each cell, the other ten by ten pixels for it, and begins all
    // green as land.
    Imagem regioes(24, 18), cores(240, 180, {0x43, 0x85, 0x3f, 255});
    for (int y = 0; y < 18; ++y)
        for (int x = 0; x < 24; ++x) {
            // Sea is what lies more than 10 from the middle. Height counts 1.3 times, so the land
            // is about 10 cells wide to each side but 7.7 up and down.
            const bool mar = Vec2(x - 11.5, (y - 8.5) * 1.3).comprimento() > 10;
            // Land is numbered 1 to 4 by halves, and the border between upper and lower goes down
            // a cell every six columns. At x = 12, y = 11 it is 1 + 1 + 2 = 4, since 11 > 8 + 2.
            regioes.em(x, y) = {static_cast<uint8_t>(mar ? 0 : 1 + (x > 11) + 2 * (y > 8 + x / 6)), 0,
                                static_cast<uint8_t>(mar ? 255 : 0), 255};
            if (!mar) continue;
            // Paints the ten by ten pixels of this sea cell: i % 10 goes across and i / 10 down.
            for (int i = 0; i < 100; ++i)
                cores.em(x * 10 + i % 10, y * 10 + i / 10) = {0x2f, 0x7b, 0xb0, 255};
        }
    Material m("mapa");
    // The view begins 0.05 before the map and is 1.1 wide, which leaves a margin on each side.
    return m.por("terreno", nova_textura(regioes, Feitio::Dados))
        .por("detalhe", nova_textura(cores, Feitio::Dados))
        .por("tam_ter", Vec2(24, 18))
        .por("vista", Ret(-0.05, -0.05, 1.1, 1.1));
}

void heroi(Pintor& p, const Material& m) {
    const Textura t = retrato("CHR_HEROI_ESPADA_v01");
    // The material holds while g lives, so it needs a name and must come before the picture.
    const auto g = p.com(m);
    p.imagem(t, Ret::ao_redor(LADO / 2, t.tamanho() * 2));
}

void montar(Controle& corpo) {
    auto& grade = corpo.criar<Fluxo>(12, 12);
    Letra legenda = tema().letra;
    legenda.tamanho = 11, legenda.cor = tema().apagado;
    // The function is moved into the Quadrinho, because the painting happens after this call.
    const auto mostra = [&](const char* nome, std::function<void(Pintor&)> f) {
        auto& coluna = grade.criar<Coluna>(4);
        coluna.criar<Quadrinho>(LADO, [f = std::move(f)](Pintor& p, Vec2) { f(p); });
        coluna.criar<Rotulo>(nome, legenda);
    };
    // The material is copied into the function, as the ones passed in below are temporary. The
    // landscape is painted before the material takes hold, so just the rectangle above it goes
    // through it.
    const auto sobre = [](const Material& m, Cor cor = {}) {
        return [m, cor](Pintor& p) {
            p.imagem(paisagem(), Ret({}, LADO));
            const auto g = p.com(m);
            p.ret(Ret({}, LADO), cor);
        };
    };
    mostra("cinza 0,5", [m = Material::cinza(0.5)](Pintor& p) { heroi(p, m); });
    mostra("cinza 1", [m = Material::cinza(1)](Pintor& p) { heroi(p, m); });
    mostra("cinza: vulto",
           [m = Material("cinza").por("luz", 0.32).por("contraste", 1.4)](Pintor& p) { heroi(p, m); });
    mostra("contorno", [m = Material("contorno")](Pintor& p) { heroi(p, m); });
    mostra("corte", [m = Material("corte").por("corte", 40)](Pintor& p) { heroi(p, m); });
    mostra("círculo", [m = Material("circulo")](Pintor& p) {
        const auto g = p.com(m);
        // A square piece of the landscape keeps the circle round, and 12 on the left centres 64 in
        // 88.
        p.imagem(paisagem().regiao({400, 200, 400, 400}), Ret(12, 0, 64, 64));
    });
    mostra("noite", sobre(noite()));
    mostra("tabela de cores", sobre(tabela()));
    mostra("visão", sobre(Material("visao").por("centro", Vec2(44, 36)).por("raio", 44), "#020617f7"));
    mostra("mapa", sobre(mapa()));
}

}  // namespace

std::vector<Cartao> cartoes_de_materiais() { return {{"Materiais", 2, montar}}; }
