/*
 * Paints the shared look of the HUD with plain shapes laid over each other, so within a function
 * the order of the calls decides what stays visible. Frames and button styles are only values for
 * the caller to hand to a control; the rest paints at once on the given `Pintor`. The bar and the
 * slot keep what was last set and read it again at each `desenhar`, with no clock of their own.
 */
#include "cliente/ui/desenhos.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/ui/kit.h"

using namespace kit;

const TonsDeBarra TonsDeBarra::VIDA{"#f28a83", "#d84b5c", "#a32a4b", "#3a0f2a"};
const TonsDeBarra TonsDeBarra::MANA{"#55a9cf", "#2f7bb0", "#1f5189", "#10183a"};
const TonsDeBarra TonsDeBarra::XP{"#f3c84d", "#d99a2b", "#a86c1d", "#3f2310"};

Fundo moldura_hud(const Quatro& margem) {
    Fundo f = tema().moldura;
    f.caixa.fundo = FILL;
    f.margem = margem;
    return f;
}

Fundo plaqueta() {
    return {.caixa = {.fundo = FILL.com_alfa(1), .borda = METAL_ESCURO, .largura = 2},
            .degrau = 1,
            .aro = BORDA,
            .borda_luz = METAL,
            .margem = {10, 4}};
}

void numero_no_canto(Pintor& p, const Ret& onde, int quantos) {
    const std::string t = quantos > 9 ? "9+" : std::to_string(quantos);
    const Letra letra{.fonte = Fontes::texto(900), .tamanho = 13, .cor = BRANCO};
    // The spot hangs 3 points over the right and upper edges. Zero is painted like any other
    // number, so whoever wants no spot must not call.
    const Ret r(onde.x + onde.w - 19, onde.y - 3, 22, 20);
    p.caixa(r, {.fundo = "#b3263f", .borda = BORDA, .largura = 2, .raio = 6});
    escrever(p, t, r, letra, Alinhar::Centro, Alinhar::Centro);
}

// --- BarraV3 ---

BarraV3::BarraV3(TonsDeBarra tons) : tons_(tons) {}

void BarraV3::definir(double v, double maximo, std::string texto, double escudo) {
    // A divisor of at least 1 keeps a `maximo` of zero from dividing by zero: 0 of 0 gives 0, 30
    // of 120 gives 0.25. `escudo` already comes as a share and is only clamped.
    fracao_ = std::clamp(v / std::max(1.0, maximo), 0.0, 1.0);
    escudo_ = std::clamp(escudo, 0.0, 1.0);
    texto_ = std::move(texto);
}

void BarraV3::desenhar(Pintor& p) {
    const Ret dentro = p.em_pixels(area()).crescido(-p.em_pixels(2));
    caixa_em_degraus(p, area(), 1, BORDA);
    p.ret(dentro, tons_.vazio);
    const auto encher = [&](double fracao, Cor luz, Cor corpo, Cor pe) {
        // Rounded to whole points, so a small share can vanish: of 100 points, 0.004 gives 0 and
        // nothing is painted.
        const double w = std::round(dentro.w * fracao);
        if (w <= 0) return;
        p.ret({dentro.x, dentro.y, w, dentro.h}, corpo);
        p.ret({dentro.x, dentro.y, w, 2}, luz);
        p.ret({dentro.x, dentro.baixo() - 2, w, 2}, pe);
    };
    encher(fracao_, tons_.luz, tons_.corpo, tons_.pe);
    if (escudo_ > 0) encher(escudo_, "#ffffffcc", "#dcebf299", "#8aa6c6aa");
    if (texto_.empty()) return;
    // The letter is 4 points less than the bar's height: 16 gives 12, 10 gives 11, and 30 stops at
    // `maior_letra`. That must not fall below 11, or the bounds of `std::clamp` cross.
    const Letra l{.fonte = Fontes::texto(900),
                  .tamanho = std::clamp(area().h - 4, 11.0, maior_letra),
                  .cor = BRANCO,
                  .contorno = BORDA.com_alfa(0.8),
                  .contorno_largura = 1};
    escrever(p, texto_, area(), l);
}

// --- round faces ---

void imagem_redonda(Pintor& p, const Textura& t, Vec2 meio, double raio, Cor cor) {
    constexpr size_t PONTOS = 48;
    std::array<Vec2, PONTOS> pontos, lugares;
    for (size_t i = 0; i < PONTOS; ++i) {
        const Vec2 d = Vec2::do_angulo(2 * PI * static_cast<double>(i) / PONTOS, 1);
        pontos[i] = meio + d * raio;
        // The unit circle is halved around the picture's middle, so the places run from 0 to 1 and
        // the picture's corners are left out.
        lugares[i] = Vec2(0.5, 0.5) + d / 2;
    }
    p.poligono(pontos, t, lugares, cor);
}

// From the outside in, each disc leaves only a rim of the one before. With a radius of 20 the ring
// shows between 18.5 and 16. The last disc has a radius of 13 and sits 1.5 lower, so its foot
// touches that of the 14.5 disc and a crescent 3 points high stays above.
void desenhar_redonda(Pintor& p, Vec2 meio, double raio, Cor anel, bool apertada) {
    p.disco(meio + Vec2(0, 3), raio, BORDA.com_alfa(0.35));
    p.disco(meio, raio, BORDA);
    p.disco(meio, raio - 1.5, anel);
    p.disco(meio, raio - 4, BORDA);
    p.disco(meio, raio - 5.5, apertada ? LINHA : ELEVADO);
    p.disco(meio + Vec2(0, 1.5), raio - 7, FILL.com_alfa(1));
}

void desenhar_cadeado(Pintor& p, Vec2 meio, double k, bool fechado, Cor cor) {
    const auto guarda = p.com(Transforma::mover(meio) * Transforma::escalar(k));
    const double lado = fechado ? 0 : 6;
    // The shackle comes first, because the body starts at -2 and hides its foot, which reaches 3.
    // Open, it slides 6 to the side.
    p.caixa({-5 + lado, -9, 10, 12}, {.borda = cor, .largura = 2, .raio = Quatro(5, 5, 0, 0)});
    p.ret({-7, -2, 14, 10}, cor);
    p.ret({-1, 1, 2, 4}, BORDA);
}

EstiloDeBotao::Ref estilo_redondo(Cor fundo, Cor anel, double tamanho) {
    const auto face = [&](Cor f) {
        return Fundo{.caixa = {.fundo = f,
                               .borda = anel,
                               .largura = 2,
                               .raio = 64,
                               .sombra = BORDA.com_alfa(0.5),
                               .sombra_tamanho = 2}};
    };
    return EstiloDeBotao::novo({.letra = {.fonte = Fontes::texto(900), .tamanho = tamanho, .cor = TEXTO},
                                .normal = face(fundo),
                                .sobre = face(misturar(fundo, BRANCO, 0.12)),
                                .apertado = face(PERIGO)});
}

// --- SlotV3 ---

SlotV3::SlotV3(bool r) : Botao("", EstiloDeBotao::novo({})), redondo(r) {}

bool SlotV3::contem(Vec2 local) const {
    if (!redondo) return Botao::contem(local);
    // Reaches 4 points past the rim but leaves the corners out: at 60 wide it takes 34 from the
    // middle, and a corner is 42 away.
    return local.distancia(tamanho() / 2) <= tamanho().x / 2 + 4;
}

void SlotV3::desenhar_quadrado(Pintor& p) const {
    const Cor moldura = ataque ? OURO : pronta ? CIANO : LINHA;
    caixa_em_degraus(p, area(), 1, BORDA);
    const Ret dentro = p.em_pixels(area()).crescido(-p.em_pixels(2));
    caixa_em_degraus(p, dentro, 1, ELEVADO, FILL.com_alfa(1));
    if (icone) {
        const double lado = std::min(dentro.w, dentro.h) - 4;
        p.imagem(icone, Ret::ao_redor(dentro.meio(), {lado, lado}), {.cor = icone_cor});
    }
    borda_em_degraus(p, dentro, 1, moldura, 2);
    if (sobre()) p.ret(dentro, BRANCO.com_alfa(0.1));
}

void SlotV3::desenhar_redondo(Pintor& p) const {
    const double r = tamanho().x / 2;
    const Vec2 meio = tamanho() / 2;
    if (ataque || pronta)
        p.disco(meio, r + 10, (ataque ? OURO : CIANO).com_alfa(0.4), (ataque ? OURO : CIANO).com_alfa(0));
    desenhar_redonda(p, meio, r, ataque ? OURO : pronta ? CIANO : CLARO, seguro());
    if (!icone) return;
    const double lado = std::round(r * 1.2);
    p.imagem(icone, Ret::ao_redor(meio, {lado, lado}), {.cor = icone_cor});
}

// What is left shrinks towards a fixed edge. At 0.25 the round veil covers twelve to three
// o'clock; in a square of 60 it starts at 2 + 56 * 0.75 = 44 and is 14 high, ending at 58 as it
// does for any share.
void SlotV3::desenhar_recarga(Pintor& p) const {
    const Cor veu = BORDA.com_alfa(0.67);
    if (redondo)
        p.fatia(tamanho() / 2, tamanho().x / 2 - 4, -PI / 2, -PI / 2 + 2 * PI * recarga, veu);
    else
        p.ret({2, 2 + (tamanho().y - 4) * (1 - recarga), tamanho().x - 4, (tamanho().y - 4) * recarga}, veu);
}

void SlotV3::desenhar(Pintor& p) {
    redondo ? desenhar_redondo(p) : desenhar_quadrado(p);
    if (recarga > 0) desenhar_recarga(p);
    Letra l{
        .fonte = Fontes::texto(900), .tamanho = 12, .cor = TEXTO, .contorno = BORDA, .contorno_largura = 1.5};
    if (!tecla.empty()) escrever(p, tecla, Ret(5, 2, 20, 16), l, Alinhar::Inicio);
    // A round one has no corners above.
    if (!quantos.empty() && redondo)
        escrever(p, quantos, Ret({}, tamanho() - Vec2(4, 2)), l, Alinhar::Fim, Alinhar::Fim);
    if (!quantos.empty() && !redondo) escrever(p, quantos, Ret(0, 2, tamanho().x - 4, 16), l, Alinhar::Fim);
    if (espera.empty()) return;
    l.tamanho = 18;
    // In a square slot the count takes the top, so the wait is centred in what lies below 13.
    const double sob = !redondo && !quantos.empty() ? 13 : 0;
    escrever(p, espera, Ret(0, sob, tamanho().x, tamanho().y - sob), l);
}
