#include "comum/regras/habilidades/jeitos.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

const Jeito JEITOS[] = {
    // mage
    {.perfil = "destruicao", .golpes = 2},  // an illusion nearby explodes as well
    {.perfil = "bolaFogo", .fator = 1.4, .outros = 0.25},
    {.perfil = "relampago", .outros = 0.25},
    {.perfil = "cometaGelo", .fator = 0.7, .dot = "queimaduraFrio", .acumulos = 1, .dot_ms = "qfMs"},
    {.perfil = "singularidade", .golpes = 6.5, .cada_ms = 800},
    {.perfil = "sosia",
     .golpes = 24,
     .cada_ms = 500,
     .fator = "dano",
     .companheiro = true,
     .do_basico = true,
     .outros = 0.2},
    {.perfil = "translocacao", .golpes = 0, .dano = 0.1, .dura_ms = "forcaMs", .outros = 0},
    // warlock
    {.perfil = "bxSeta", .dot = "agonia", .acumulos = "agoniaN", .dot_ms = "agoniaMs"},
    {.perfil = "bxMaldicao", .dot = "agonia", .acumulos = "agoniaN", .dot_ms = "agoniaMs", .outros = 0.25},
    {.perfil = "bxDreno", .golpes = "ticks", .cada_ms = "tickMs"},
    {.perfil = "bxPacto", .dano = 0.1, .dura_ms = "ms"},
    {.perfil = "bxMarca", .fator = 2.1},
    {.perfil = "bxCirculo", .golpes = {"ms", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "bxServo",
     .golpes = {"durMs", "golpeMs"},
     .cada_ms = "golpeMs",
     .dot = "queimadura",
     .acumulos = 1,
     .dot_ms = "durMs",
     .companheiro = true,
     .outros = 0.3},
    {.perfil = "bxColheita", .fator = 0.5, .outros = 0},
    {.perfil = "bxEclipse", .fator = 1.1},
    // warrior
    {.perfil = "lancarEscudo", .outros = 0.65},  // from one to the next
    {.perfil = "trovao", .fator = 1.05},
    {.perfil = "barreiraLaminas", .golpes = 0, .devolve = 5},
    {.perfil = "iraGladiador", .dano = 0.15, .velocidade = 0.2, .dura_ms = "duracaoMs", .outros = 0},
    {.perfil = "arsenalCelestial", .golpes = {"duracaoMs", "cadaMs"}, .cada_ms = "cadaMs"},
    // berserker
    {.perfil = "bkRasgo", .dot = "sangramento", .acumulos = "sangraN", .dot_ms = "sangraMs"},
    {.perfil = "bkArremesso", .outros = 0.35},
    {.perfil = "bkInvestida", .outros = 0.5},
    {.perfil = "bkBrado", .golpes = 0, .velocidade = 0.2, .dura_ms = "impulsoMs", .outros = 0},
    {.perfil = "bkRedemoinho", .golpes = "golpes", .cada_ms = "tickMs"},
    {.perfil = "bkFuria", .velocidade = 0.35, .dura_ms = "ms"},
    {.perfil = "bkTalho", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.25},
    {.perfil = "bkSede", .dano = 0.1, .dura_ms = "ms"},
    {.perfil = "bkMassacre", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.1},
    // alchemist
    {.perfil = "elixirCura", .golpes = 0},
    {.perfil = "transformacaoCura", .golpes = 0},
    {.perfil = "misturaAcida", .golpes = {"duracaoMs", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "frascoNitrogenio",
     .dot = "queimaduraFrio",
     .acumulos = "frioAcumulos",
     .dot_ms = "frioMs",
     .outros = 0.25},
    {.perfil = "misturaInstavel", .dot = "queimadura", .acumulos = 1, .dot_ms = "efeitoMs", .outros = 0.5},
    {.perfil = "poderAntigo", .dano = "dano", .dura_ms = "duracaoMs"},
    {.perfil = "seloDistorcao", .golpes = 6, .cada_ms = "tickMs"},
    // druid
    {.perfil = "drEspinhos", .fator = 1.2},
    {.perfil = "drRejuvenescer", .golpes = 0},
    {.perfil = "drCasca", .golpes = 0},
    {.perfil = "drChuva", .golpes = "pulsos", .cada_ms = "tickMs", .fator = "danoFator"},
    {.perfil = "drFlorescer", .fator = "danoFator"},
    {.perfil = "drUrso",
     .golpes = {"durMs", "golpeMs"},
     .cada_ms = "golpeMs",
     .companheiro = true,
     .outros = 0.5},
    {.perfil = "drEnxame", .golpes = {"ms", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "drFuria", .dano = "danoPct", .dura_ms = "ms"},
    {.perfil = "drTempestade", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.3},
    // archer
    {.perfil = "evocacaoEspirito",
     .golpes = 3,  // it has to get there first
     .cada_ms = "cadMs",
     .fator = "danoFrac",
     .companheiro = true,
     .do_basico = true},
    {.perfil = "salto", .fator = 1.3},
    {.perfil = "furiaEspirito", .fator = 0.5},                     // the spirit is not always there
    {.perfil = "cacaFalcao", .golpes = "saqueMax", .fator = 0.6},  // every mark multiplies it
    {.perfil = "tempestadeFlechas", .velocidade = 1, .dura_ms = "durMs"},
    {.perfil = "senhorCeus", .golpes = {"durMs", "batidaMs"}, .cada_ms = "batidaMs"},
    // survivor
    {.perfil = "svDentes", .outros = 0.1},  // whoever steps into it
    {.perfil = "svAtordoante", .outros = 0.3},
    {.perfil = "svPerfurante", .outros = 0.6},
    {.perfil = "svExplosivo", .dot = "queimadura", .acumulos = "queimaN", .dot_ms = "queimaMs"},
    {.perfil = "svMina", .dot = "queimadura", .acumulos = "queimaN", .dot_ms = "queimaMs"},
    {.perfil = "svCampo",
     .golpes = 2,
     .dot = "queimadura",
     .acumulos = "queimaN",
     .dot_ms = "queimaMs",
     .outros = 0.7},
    {.perfil = "svSaraivada", .golpes = "ondas", .cada_ms = "intervaloMs"},
    // assassin
    {.perfil = "milLaminas", .dot = "veneno", .acumulos = 1, .dot_ms = "venenoMs"},
    {.perfil = "saturacaoSombria", .dano = 0.15, .dura_ms = "duracaoMs"},
    // The first, and a third of it for each mark that bursts on whoever stands near.
    {.perfil = "pacoteSombrio", .golpes = 2.05, .outros = 0.9},
    {.perfil = "cortaAlma", .golpes = 6, .cada_ms = 900},
    // viper
    {.perfil = "vbContagio", .outros = 0.6},
    {.perfil = "vbNevoa", .golpes = {"ms", "tickMs"}, .cada_ms = "tickMs", .fator = 1.3},
    {.perfil = "vbPresas", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.8},
    {.perfil = "vbNinho", .golpes = {"ms", "picadaMs"}, .cada_ms = "picadaMs", .fator = "n", .outros = 0.6},
    {.perfil = "vbEsquiva", .golpes = 0},
    {.perfil = "vbSangueNegro", .dano = 0.05, .dura_ms = "ms"},
    {.perfil = "vbPraga", .golpes = "ondas", .cada_ms = "intervaloMs", .fator = 1.2},
};

// What its heroes make of their skills at level 30 and at 50, and what they waste on each monster that they fell.
struct DaClasse {
    std::string_view classe;
    double vezes_30, vezes_50, desperdicio;
};
const DaClasse CLASSES[] = {
    {"ini_mago", 1.75, 1.75, 0.55},       {"mage", 2.20, 1.95, 0.30},
    {"bruxo", 1.60, 1.60, 0.45},          {"ini_guerreiro", 2.00, 2.00, 0.40},
    {"warrior", 1.65, 1.75, 0.40},        {"berserker", 1.62, 1.80, 0.20},
    {"ini_curandeiro", 1.36, 1.36, 0.60}, {"healer", 1.75, 1.75, 0.30},
    {"druida", 1.30, 1.30, 0.20},         {"ini_arqueiro", 1.55, 1.55, 0.45},
    {"arqueiro", 1.65, 1.78, 0.27},       {"sobrevivente", 1.62, 1.35, 0.40},
    {"ini_ladino", 1.70, 1.70, 0.57},     {"assassin", 1.65, 1.52, 0.38},
    {"vibora", 1.55, 1.75, 0.25}};
constexpr DaClasse DE_OUTRAS = {"", 1.4, 1.4, 0.3};

const DaClasse& da_classe(std::string_view classe) {
    const auto* dela = std::ranges::find(CLASSES, classe, &DaClasse::classe);
    return dela == std::end(CLASSES) ? DE_OUTRAS : *dela;
}

// It stands in the block of its kit, or in the record itself.
double numero(const Valor& registro, std::string_view nome) {
    for (const auto& [chave, bloco] : registro.itens())
        if (bloco.tem(nome)) return bloco[nome].real();
    return registro[nome].real();
}

}  // namespace

double Numero::em(const Valor& registro) const {
    if (nome.empty()) return fixo;
    return numero(registro, nome) / (parte.empty() ? 1 : std::max(1.0, numero(registro, parte)));
}

Jeito jeito(const Valor& skill) {
    const auto* achado = std::ranges::find(JEITOS, skill["combatProfile"].vista(), &Jeito::perfil);
    Jeito j = achado == std::end(JEITOS) ? Jeito() : *achado;
    for (Numero* n :
         {&j.golpes, &j.cada_ms, &j.fator, &j.acumulos, &j.dot_ms, &j.dano, &j.velocidade, &j.dura_ms})
        n->fixo = n->em(skill);
    return j;
}

double ao_longo(std::string_view classe, double nivel) {
    const DaClasse& dela = da_classe(classe);
    return std::lerp(dela.vezes_30, dela.vezes_50, std::clamp((nivel - 30) / 20, 0.0, 1.0));
}

double desperdicio(std::string_view classe) { return da_classe(classe).desperdicio; }
