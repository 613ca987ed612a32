// The materials and their parameters. Each source is a function that gives the colour of one pixel, opacity
// multiplied in; what it may use stands in gpu.cpp. Textures are parameters of their own page: pixels, not a
// place in the atlas.
#include "motor/palco/material_interno.h"

namespace {

// cinza: full colour to grey by `forca`. `pesos` of red, green and blue in the grey; then `contraste` around
// the middle, `luz` times the brightness, `opacidade` times the opacity.
constexpr std::string_view CINZA = R"(
uniform float forca, contraste, luz, opacidade;
uniform vec4 pesos;
vec4 material() {
    vec4 c = tingir(imagem());
    vec3 pura = c.a > 0.0 ? c.rgb / c.a : vec3(0.0);
    vec3 m = mix(pura, vec3(dot(pura, pesos.rgb)), forca) * luz;
    m = clamp((m - 0.5) * contraste + 0.5, 0.0, 1.0);
    return vec4(m, 1.0) * c.a * opacidade;
}
)";

// circulo: the circle that fits into the picture; outside it nothing.
constexpr std::string_view CIRCULO = R"(
vec4 material() {
    float d = length(lugar - 0.5), borda = fwidth(d);
    return tingir(imagem()) * clamp((0.5 - d) / max(borda, 1e-5), 0.0, 1.0);
}
)";

// contorno: a halo of colour `cor` around what is opaque, `dist` pixels of the picture wide, `forca` strong.
constexpr std::string_view CONTORNO = R"(
uniform vec4 cor;
uniform float forca, dist;
float solido(vec2 uv) {
    vec2 l = (uv - u_regiao.xy) / u_regiao.zw;
    if (min(l.x, l.y) < 0.0 || max(l.x, l.y) > 1.0) return 0.0;
    return figura(uv).a;
}
vec4 material() {
    vec2 passo = dist / vec2(textureSize(u_pagina, 0).xy);
    float soma = 0.0, pesos = 0.0;
    for (int i = 0; i < 16; ++i) {
        vec2 d = vec2(cos(float(i) * 0.392699), sin(float(i) * 0.392699)) * passo;
        for (int k = 1; k <= 4; ++k) {
            float peso = 1.0 - float(k - 1) / 4.0;
            soma += solido(v_uv + d * float(k) / 4.0) * peso;
            pesos += peso;
        }
    }
    vec2 l = lugar;
    bool dentro = min(l.x, l.y) >= 0.0 && max(l.x, l.y) <= 1.0;
    vec4 c = dentro ? tingir(imagem()) : vec4(0.0);
    float halo = clamp(soma / pesos * forca, 0.0, 1.0) * (1.0 - c.a) * v_cor.a;
    float alfa = max(c.a, halo * cor.a);
    vec3 pura = c.a > 0.0 ? c.rgb / c.a : vec3(0.0);
    return vec4(mix(cor.rgb, pura, c.a) * alfa, alfa);
}
)";

// corte: leaves out what lies below `corte` or above `cima` in the Visual's own space.
constexpr std::string_view CORTE = R"(
uniform float corte, cima;
vec4 material() {
    if (ponto.y > corte || ponto.y < cima) discard;
    return tingir(imagem());
}
)";

// agua: tiles of water. What has about the colour `base` is water and moves; foam and banks stand still.
// `fundo` and `brilho`, tiling pictures of `tam` world pixels, drift by `deriva_…` pixels at every step of
// `ms` milliseconds; a picture with `quadros` frames side by side shows them in turn.
constexpr std::string_view AGUA = R"(
uniform sampler2DArray fundo, brilho;
uniform bool tem_fundo, tem_brilho;
uniform vec2 deriva_fundo, deriva_brilho;
uniform vec4 base;
uniform int quadros;
uniform float ms, tam;
vec4 camada(sampler2DArray t, vec2 deriva, float passo) {
    vec2 lados = vec2(textureSize(t, 0).xy);
    float n = clamp(floor(lados.x / lados.y + 0.5), 1.0, float(max(quadros, 1)));
    // Rows of copies are shifted and each copy begins with another frame, or one would see the pattern.
    vec2 onde = (v_mundo + deriva * passo) / tam;
    onde.x += floor(fract(floor(onde.y) * 0.618) * tam / 2.0) * 2.0 / tam;
    float comeca = floor(fract(dot(floor(onde), vec2(0.618, 0.382))) * n);
    vec2 uv = fract(onde);
    return texture(t, vec3((uv.x + mod(passo + comeca, n)) / n, uv.y, 0.0));
}
vec4 material() {
    vec4 c = imagem();
    if (c.a > 0.0) {
        vec3 pura = c.rgb / c.a;
        float molhada = 1.0 - smoothstep(0.3, 0.42, distance(pura, base.rgb));
        float passo = floor(u_tempo * 1000.0 / max(ms, 1.0));
        vec3 m = pura;
        if (tem_fundo) {
            vec4 f = camada(fundo, deriva_fundo, passo);
            m = f.rgb + m * (1.0 - f.a);
        }
        if (tem_brilho) {
            vec4 b = camada(brilho, deriva_brilho, passo);
            m = b.rgb + m * (1.0 - b.a);
        }
        c.rgb = mix(pura, m, molhada) * c.a;
    }
    return tingir(c);
}
)";

// margem: where land meets water. Waves run along the shore: foam of the colour `espuma` opens to water of the
// colour `base` and closes again, a step every `ms` milliseconds.
constexpr std::string_view MARGEM = R"(
uniform vec4 espuma, base;
uniform float ms;
vec4 material() {
    vec4 c = imagem();
    if (distance(c.rgb, espuma.rgb) < 0.01) {
        vec2 p = floor(v_mundo / 2.0);
        float passo = floor(u_tempo * 1000.0 / max(ms, 1.0));
        if (sin(p.x * 0.23 + p.y * 0.19 - passo * 0.8) + 0.5 * sin(p.x * 0.09 - p.y * 0.13 + passo * 0.5) < -0.35)
            c.rgb = base.rgb;
    }
    return tingir(c);
}
)";

// noite: darkness `cor_noite` over what lies behind it, as deep as its opacity; the moon leaves colours a blue
// shade of themselves, and what burns shines through. `furo` holds lamps that open it (x, y, radius and strength in points of a film `tela`
// large), `brilho` how far and how strongly they colour what they shine on, in `brilho_cor`; `luz` is a round
// spot of light.
constexpr std::string_view NOITE = R"(
uniform vec4 cor_noite;
uniform vec2 tela;
uniform int n_furos, n_brilhos;
uniform vec4 furo[48], brilho[48], brilho_cor[48];
uniform sampler2DArray luz;
const float LONGE = 1.4;  // a faint glow reaches beyond the radius: no edge is seen
const float LUAR = 0.62;  // as deep as a night under the open sky; deeper ones swallow what they cover
// Lit windows, lamps and fires are painted in these colours (`acesa` in ferramentas/arte_mundo).
const vec3 ACESO[5] = vec3[5](vec3(242, 201, 76), vec3(254, 234, 151), vec3(246, 154, 62), vec3(254, 206, 106),
                              vec3(254, 243, 178));
float clarao(vec2 p, vec4 l) {
    vec2 d = (p - l.xy) / (2.0 * LONGE * l.z);
    if (abs(d.x) >= 0.5 || abs(d.y) >= 0.5) return 0.0;
    float a = textureLod(luz, vec3(d + 0.5, 0.0), 0.0).a;
    return a * a;
}
vec4 material() {
    vec2 p = lugar * tela;
    vec3 c = atras().rgb;
    for (int i = 0; i < 5; ++i)
        if (all(lessThan(abs(c - ACESO[i] / 255.0), vec3(0.002)))) return vec4(c, 1.0) * v_cor.a;
    float a = cor_noite.a, claro = dot(c, vec3(0.3, 0.59, 0.11));
    for (int i = 0; i < n_furos; ++i) a *= 1.0 - furo[i].w * clarao(p, furo[i]);
    // Moonlight: snow stays nearly white, the others turn blue; sand and brick would be mud without more of it.
    vec3 lua = mix(vec3(0.34, 0.42, 0.62), vec3(0.42, 0.47, 0.56), smoothstep(0.55, 0.9, claro));
    lua = mix(lua, vec3(0.37, 0.42, 0.68), clamp(2.0 * (c.r - c.b), 0.0, 0.8));
    c = mix(c, mix(c, vec3(claro), 0.25) * lua + vec3(0.015, 0.025, 0.05), min(1.0, a / LUAR));
    for (int i = 0; i < n_brilhos; ++i) {
        vec3 cor = brilho_cor[i].rgb;
        float b = clarao(p, brilho[i]) * brilho[i].w;
        c = mix(c, claro * cor, min(0.6, 5.0 * b)) + cor * b * 0.6;
    }
    return vec4(mix(c, cor_noite.rgb, max(0.12 * a, (a - LUAR) / (1.0 - LUAR))), 1.0) * v_cor.a;
}
)";

// tabela_de_cores: every colour behind it becomes that of the table `lut` (32 slices of 32 x 32, one per blue
// level, red across, green down), as far as `amt` says.
constexpr std::string_view TABELA = R"(
uniform sampler2DArray lut;
uniform float amt;
vec3 fatia(float azul, vec2 rg) {
    return textureLod(lut, vec3((azul * 32.0 + rg.x + 0.5) / 1024.0, (rg.y + 0.5) / 32.0, 0.0), 0.0).rgb;
}
vec4 material() {
    vec3 c = clamp(atras().rgb, 0.0, 1.0), n = c * 31.0;
    float b = floor(n.b);
    vec3 nova = mix(fatia(b, n.rg), fatia(min(b + 1.0, 31.0), n.rg), n.b - b);
    return vec4(mix(c, nova, amt), 1.0) * v_cor.a;
}
)";

// mapa: the part `vista` (x, y, width, height in fractions of the world) of two pictures of the whole world:
// `detalhe` gives the colours; `terreno`, `tam_ter` cells large, the region in red and water in blue, and its
// borders are drawn dark.
constexpr std::string_view MAPA = R"(
uniform sampler2DArray terreno, detalhe;
uniform vec2 tam_ter;
uniform vec4 vista;
vec4 celula(vec2 c) { return texelFetch(terreno, ivec3(ivec2(clamp(c, vec2(0.0), tam_ter - 1.0)), 0), 0); }
bool outra(vec4 a, vec2 c) {
    if (c.x >= tam_ter.x || c.y >= tam_ter.y) return false;
    vec4 b = celula(c);
    return b.b < 0.002 && abs(a.r - b.r) > 0.002;
}
vec4 material() {
    vec2 w = vista.xy + lugar * vista.zw;
    if (min(w.x, w.y) < 0.0 || max(w.x, w.y) > 1.0) return vec4(13.0, 26.0, 43.0, 255.0) / 255.0 * v_cor.a;
    vec3 c = textureLod(detalhe, vec3(w, 0.0), 0.0).rgb;
    vec2 t = w * tam_ter, cel = floor(t), f = t - cel;
    vec4 aqui = celula(cel);
    bool divisa = aqui.b < 0.002 && (outra(aqui, cel + vec2(1.0, 0.0)) || outra(aqui, cel + vec2(0.0, 1.0)));
    if (divisa && (f.x >= 0.5 || f.y >= 0.5)) c *= 0.55;
    return vec4(c, 1.0) * v_cor.a;
}
)";

// visao: clear around the point `centro` (in the Visual's own space), covered from `raio` on.
constexpr std::string_view VISAO = R"(
uniform vec2 centro;
uniform float raio;
vec4 material() { return tingir(imagem()) * smoothstep(0.53 * raio, raio, distance(ponto, centro)); }
)";

const std::vector<ReceitaDeMaterial> RECEITAS{
    {"cinza",
     CINZA,
     {{"forca", {1}},
      {"pesos", {0.2126F, 0.7152F, 0.0722F, 0}},
      {"contraste", {1}},
      {"luz", {1}},
      {"opacidade", {1}}},
     {}},
    {"circulo", CIRCULO, {}, {}},
    {"contorno", CONTORNO, {{"cor", {1, 0.82F, 0.29F, 1}}, {"forca", {3}}, {"dist", {5}}}, {}},
    {"corte", CORTE, {{"corte", {1e9F}}, {"cima", {-1e9F}}}, {}},
    {"agua",
     AGUA,
     {{"base", {0.302F, 0.392F, 0.667F, 1}}, {"quadros", {3}}, {"ms", {150}}, {"tam", {256}}},
     {}},
    {"margem", MARGEM, {{"ms", {150}}}, {}},
    {"noite", NOITE, {{"tela", {1, 1}}}, {"luz"}},
    {"tabela_de_cores", TABELA, {{"amt", {1}}}, {"lut"}},
    {"mapa", MAPA, {{"tam_ter", {1152, 1024}}, {"vista", {0, 0, 1, 1}}}, {}},
    {"visao", VISAO, {{"raio", {100}}}, {}},
};

}  // namespace

const ReceitaDeMaterial* receita_de_material(std::string_view nome) {
    for (const auto& r : RECEITAS)
        if (r.nome == nome) return &r;
    return nullptr;
}
