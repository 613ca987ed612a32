#include "cliente/jogo/outros/vestigios.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "comum/js.h"

namespace {

constexpr double METRO = 29, SOME_MS = 400;
constexpr double ACHATA = 0.6;  // a circle on the ground, seen from above

struct Vestigio {
    std::string_view perfil, quadros;  // of the skill's record
    double ms;                         // as long as it works, without talents
    bool nele = true;                  // round him; else where he aimed
    int quantos = 1;                   // in a ring, or one after the other …
    double raio_m = 0;                 // … of that radius; a single one is as wide as that
    bool chove = false;                // they fall anywhere in it, all that time
    double sobe = 0;                   // px above the ground
    CamadaDeFx camada = CamadaDeFx::EM_PE;
    double alfa = 1;
};

constexpr auto ATRAS = CamadaDeFx::ATRAS, CHAO = CamadaDeFx::CHAO;
constexpr Vestigio TODOS[] = {
    // crusader
    {.perfil = "trovao", .quadros = "fxPortadorFrames", .ms = 6000},
    {.perfil = "egide", .quadros = "fxBarreiraFrames", .ms = 6000, .sobe = 16},
    {.perfil = "barreiraLaminas",
     .quadros = "fxLaminaFrames",
     .ms = 7000,
     .quantos = 6,
     .raio_m = 1,
     .sobe = 14},
    {.perfil = "iraGladiador", .quadros = "fxAuraFrames", .ms = 10000, .camada = ATRAS},
    {.perfil = "armaduraViva", .quadros = "fxArmaduraFrames", .ms = 10000},
    {.perfil = "defensores",
     .quadros = "fxEstatuaFrames",
     .ms = 10000,
     .nele = false,
     .quantos = 7,
     .raio_m = 4},
    {.perfil = "arsenalCelestial",
     .quadros = "fxEspadaFrames",
     .ms = 7000,
     .nele = false,
     .quantos = 34,
     .raio_m = 4,
     .chove = true},
    // arcanist
    {.perfil = "esferaGelo",
     .quadros = "fxNevoaFrames",
     .ms = 5000,
     .nele = false,
     .raio_m = 3,
     .camada = CHAO,
     .alfa = 0.35},
    {.perfil = "lagrima",
     .quadros = "fxPortalAzulFrames",
     .ms = 20000,
     .nele = false,
     .raio_m = 1.2,
     .sobe = 24},
    // alchemist
    {.perfil = "misturaAcida",
     .quadros = "fxNevoaFrames",
     .ms = 5000,
     .nele = false,
     .raio_m = 2.7,
     .alfa = 0.7},
    {.perfil = "barreiraProtetora", .quadros = "fxOrbitaFrenteFrames", .ms = 6000, .sobe = 8},
    {.perfil = "elixirVida", .quadros = "fxAuraFrames", .ms = 12000},
    {.perfil = "poderAntigo", .quadros = "fxAuraFrames", .ms = 12000},
    {.perfil = "fazerPocoes",
     .quadros = "fxChaoFrames",
     .ms = 15000,
     .nele = false,
     .quantos = 3,
     .raio_m = 1.8,
     .sobe = 12},
    // tamer
    {.perfil = "tempestadeFlechas", .quadros = "effectFrames", .ms = 8000, .alfa = 0.7},
    {.perfil = "senhorCeus", .quadros = "fxDragaoFrames", .ms = 7000, .nele = false, .sobe = 120},
    // assassin
    {.perfil = "saturacaoSombria", .quadros = "effectFrames", .ms = 10000, .camada = ATRAS},
    {.perfil = "cortaAlma", .quadros = "effectFrames", .ms = 5000, .nele = false, .sobe = 30},
};

// Always the same places: nobody needs luck for a picture.
Vec2 onde_cai(int k) {
    const Vec2 v = Vec2::do_angulo(k * 2.4, std::sqrt(std::fmod(k * 0.618, 1.0)));
    return {v.x, v.y * ACHATA};
}

void um(Jogo& jogo, const Valor& sk, const PontoDeFx& nele, Vec2 la, const Vestigio& v) {
    const std::vector<std::string> quadros = Fx::nomes(sk[v.quadros]);
    const double lancou = JS::ou(sk["castMs"], 0.0), raio = v.raio_m * METRO;
    OpcoesDeFx o{.ms = 90,
                 .dur = v.ms,
                 .volta_em = 0,
                 .atraso = lancou,
                 .some = SOME_MS,
                 .desloca = {0, -v.sobe},
                 .camada = v.camada,
                 .alfa = v.alfa};
    if (v.nele) o.segue = nele, o.fica = false;
    if (v.quantos == 1) o.raio = raio;
    if (v.chove) o.dur = 0, o.volta_em = -1, o.some = 0;
    for (int k = 0; k < v.quantos; ++k) {
        Vec2 ao_lado;
        if (v.chove)
            ao_lado = onde_cai(k) * raio, o.atraso = lancou + k * v.ms / v.quantos;
        else if (v.quantos > 1)
            ao_lado = Vec2::do_angulo(2 * PI * k / v.quantos - PI / 2, raio), ao_lado.y *= ACHATA;
        o.desloca = ao_lado - Vec2(0, v.sobe);
        if (!v.nele && v.camada == CamadaDeFx::EM_PE) o.linha = la.y + ao_lado.y;
        Fx::tocar(jogo, quadros, la, o);
    }
}

}  // namespace

void Vestigios::mostrar(Jogo& jogo, const Valor& sk, const PontoDeFx& nele, std::optional<Vec2> mira) {
    const auto aqui = nele();
    if (!aqui) return;
    for (const Vestigio& v : TODOS)
        if (v.perfil == sk["combatProfile"].vista())
            um(jogo, sk, nele, v.nele ? *aqui : mira.value_or(*aqui), v);
}
