/*
 * Builds the default look from the colours of CoresDoTema. Small helpers make boxes and button
 * faces, and the constructor assembles the shared styles from them. The base class has its colours
 * before the constructor's body runs, so the styles take them as they are then; changing a colour
 * later does not rebuild a style.
 */
#include "motor/palco/controles/tema.h"

namespace {

// A raised face: light from above, its thickness below.
Fundo face(Cor cor, Cor luz, Cor pe, Cor borda) {
    return {.caixa = {.fundo = cor, .borda = borda, .largura = 2},
            .degrau = 2,
            .luz = luz,
            .pe = pe,
            .margem = {14, 6, 14, 10}};
}

// `letra` is a copy, so its colour can be set here without touching the caller's. The faces share
// their margins, and the label keeps its place but for `afunda`.
EstiloDeBotao::Ref botao(Letra letra, Cor letras, Cor cor, Cor claro, Cor luz, Cor pe, Cor borda) {
    letra.cor = letras;
    EstiloDeBotao e{.letra = letra, .normal = face(cor, luz, pe, borda), .afunda = {0, 2}};
    e.sobre = face(claro, luz, pe, borda);
    // Pressed, the face loses its light and its foot while the label sinks by 2.
    e.apertado = face(cor, TRANSPARENTE, TRANSPARENTE, borda);
    // Takes the colour from a fresh CoresDoTema: calling `tema()` here would enter its static
    // again while that is still being built.
    e.aceso = face(cor, luz, TRANSPARENTE, CoresDoTema().realce);
    return EstiloDeBotao::novo(std::move(e));
}

Fundo caixa(Cor cor, Cor borda, const Quatro& margem) {
    return {.caixa = {.fundo = cor, .borda = borda, .largura = 2}, .degrau = 1, .margem = margem};
}

}  // namespace

Tema::Tema() {
    // Set first, because the styles below copy it.
    letra = {.tamanho = 13, .cor = texto};
    const Letra forte{.fonte = fonte_negrita_padrao(), .tamanho = 13, .cor = texto};
    Letra com_sombra = forte;
    com_sombra.sombra = fundo;

    // The `::` is needed: inside Tema the member `botao` hides the function.
    botao = ::botao(com_sombra, texto, elevado, "#3b3950", linha, "#1c1a29", fundo);
    // Dark letters on a bright face, so they go without the shadow.
    botao_ouro = ::botao(forte, "#3a1f08", "#dd9b2b", "#efb03d", "#f8dc79", "#704214", fundo);
    botao_azul = ::botao(com_sombra, "#ffffff", "#205493", "#2c69b0", "#4f93cf", "#14305c", fundo);

    marca = EstiloDeBotao::novo({.letra = letra,
                                 .cor_sobre = BRANCO,
                                 .cor_apertado = BRANCO,
                                 .cor_aceso = texto,
                                 .alinhar = Alinhar::Inicio});

    // The 26 on the right keeps the text clear of the arrow that Escolha draws between 10 and 20
    // from that edge.
    EstiloDeBotao e{.letra = letra, .normal = caixa(poco, linha, {10, 6, 26, 6}), .alinhar = Alinhar::Inicio};
    e.sobre = caixa(poco, metal, {10, 6, 26, 6});
    escolha = EstiloDeBotao::novo(e);
    opcao = EstiloDeBotao::novo({.letra = letra,
                                 .normal = {.margem = {10, 5}},
                                 .sobre = Fundo{.caixa = {.fundo = elevado}, .margem = {10, 5}},
                                 .aceso = Fundo{.margem = {10, 5}},
                                 .cor_aceso = realce,
                                 .alinhar = Alinhar::Inicio});

    campo = EstiloDeCampo::novo({.letra = letra,
                                 .dica = apagado,
                                 .normal = caixa(poco, linha, {10, 6}),
                                 .focado = caixa(poco, realce, {10, 6}),
                                 .selecao = realce.com_alfa(0.35)});

    moldura = {.caixa = {.fundo = painel,
                         .borda = metal_escuro,
                         .largura = 2,
                         .sombra = fundo.com_alfa(0.35),
                         .sombra_desvio = {0, 4}},
               .degrau = 2,
               .aro = fundo,
               .borda_luz = metal,
               .margem = 16};
    // Copies of the finished `moldura` that differ in their margin, so it has to be complete by
    // now.
    lista = moldura;
    lista.margem = 8;
    dica = moldura;
    dica.margem = {12, 9};
}

// Built at the first call; callers share this one object and may change it.
Tema& tema() {
    static Tema t;
    return t;
}
