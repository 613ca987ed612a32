#include "comum/regras/habilidades/jeitos.h"

#include <algorithm>
#include <iterator>

namespace {

const Jeito JEITOS[] = {
    // mage
    {.perfil = "destruicao", .golpes = 2},  // an illusion nearby explodes as well
    {.perfil = "cometaGelo", .dot = "queimaduraFrio", .acumulos = 1, .dot_ms = "qfMs"},
    {.perfil = "singularidade", .golpes = 6.5, .cada_ms = 800},
    {.perfil = "sosia",
     .golpes = 24,
     .cada_ms = 500,
     .fator = "dano",
     .companheiro = true,
     .do_basico = true},
    // warlock
    {.perfil = "bxSeta", .dot = "agonia", .acumulos = "agoniaN", .dot_ms = "agoniaMs"},
    {.perfil = "bxMaldicao", .dot = "agonia", .acumulos = "agoniaN", .dot_ms = "agoniaMs"},
    {.perfil = "bxDreno", .golpes = "ticks", .cada_ms = "tickMs"},
    {.perfil = "bxPacto", .dano = 0.1, .dura_ms = "ms"},
    {.perfil = "bxMarca", .fator = 1.3},
    {.perfil = "bxCirculo", .golpes = {"ms", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "bxServo",
     .golpes = {"durMs", "golpeMs"},
     .cada_ms = "golpeMs",
     .dot = "queimadura",
     .acumulos = 1,
     .dot_ms = "durMs",
     .companheiro = true},
    {.perfil = "bxColheita", .golpes = 2},
    {.perfil = "bxEclipse", .fator = 1.1},
    // warrior
    {.perfil = "trovao", .fator = 1.05},
    {.perfil = "barreiraLaminas", .golpes = 0, .devolve = 5},
    {.perfil = "iraGladiador", .dano = 0.15, .velocidade = 0.2, .dura_ms = "duracaoMs"},
    {.perfil = "arsenalCelestial", .golpes = {"duracaoMs", "cadaMs"}, .cada_ms = "cadaMs"},
    // berserker
    {.perfil = "bkRasgo", .dot = "sangramento", .acumulos = "sangraN", .dot_ms = "sangraMs"},
    {.perfil = "bkBrado", .golpes = 0, .velocidade = 0.2, .dura_ms = "impulsoMs"},
    {.perfil = "bkRedemoinho", .golpes = "golpes", .cada_ms = "tickMs"},
    {.perfil = "bkFuria", .velocidade = 0.35, .dura_ms = "ms"},
    {.perfil = "bkTalho", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.25},
    {.perfil = "bkSede", .dano = 0.1, .dura_ms = "ms"},
    {.perfil = "bkMassacre", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.1},
    // alchemist
    {.perfil = "elixirCura", .golpes = 0},
    {.perfil = "transformacaoCura", .golpes = 0},
    {.perfil = "misturaAcida", .golpes = {"duracaoMs", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "frascoNitrogenio", .dot = "queimaduraFrio", .acumulos = "frioAcumulos", .dot_ms = "frioMs"},
    {.perfil = "misturaInstavel", .dot = "queimadura", .acumulos = 1, .dot_ms = "efeitoMs"},
    {.perfil = "poderAntigo", .dano = "dano", .dura_ms = "duracaoMs"},
    {.perfil = "seloDistorcao", .golpes = 6, .cada_ms = "tickMs"},
    // druid
    {.perfil = "drEspinhos", .fator = 1.2},
    {.perfil = "drRejuvenescer", .golpes = 0},
    {.perfil = "drCasca", .golpes = 0},
    {.perfil = "drChuva", .golpes = "pulsos", .cada_ms = "tickMs", .fator = "danoFator"},
    {.perfil = "drFlorescer", .fator = "danoFator"},
    {.perfil = "drUrso", .golpes = {"durMs", "golpeMs"}, .cada_ms = "golpeMs", .companheiro = true},
    {.perfil = "drEnxame", .golpes = {"ms", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "drFuria", .dano = "danoPct", .dura_ms = "ms"},
    {.perfil = "drTempestade", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.3},
    // archer
    {.perfil = "evocacaoEspirito",
     .golpes = {"durMs", "cadMs"},
     .cada_ms = "cadMs",
     .fator = "danoFrac",
     .companheiro = true,
     .do_basico = true},
    {.perfil = "cacaFalcao", .golpes = "saqueMax", .fator = 0.6},  // every mark multiplies it
    {.perfil = "tempestadeFlechas", .velocidade = 1, .dura_ms = "durMs"},
    {.perfil = "senhorCeus", .golpes = {"durMs", "batidaMs"}, .cada_ms = "batidaMs"},
    // survivor
    {.perfil = "svExplosivo", .dot = "queimadura", .acumulos = "queimaN", .dot_ms = "queimaMs"},
    {.perfil = "svMina", .dot = "queimadura", .acumulos = "queimaN", .dot_ms = "queimaMs"},
    {.perfil = "svCampo", .dot = "queimadura", .acumulos = "queimaN", .dot_ms = "queimaMs"},
    {.perfil = "svSaraivada", .golpes = "ondas", .cada_ms = "intervaloMs"},
    // assassin
    {.perfil = "milLaminas", .dot = "veneno", .acumulos = 1, .dot_ms = "venenoMs"},
    {.perfil = "saturacaoSombria", .dano = 0.15, .dura_ms = "duracaoMs"},
    {.perfil = "pacoteSombrio", .golpes = 2.05},  // the first, and a third of it for each mark that bursts
    {.perfil = "cortaAlma", .golpes = 6, .cada_ms = 900},
    // viper
    {.perfil = "vbNevoa", .golpes = {"ms", "tickMs"}, .cada_ms = "tickMs"},
    {.perfil = "vbPresas", .golpes = "golpes", .cada_ms = "intervaloMs", .fator = 1.8},
    {.perfil = "vbNinho", .golpes = {"ms", "picadaMs"}, .cada_ms = "picadaMs", .fator = "n"},
    {.perfil = "vbEsquiva", .golpes = 0},
    {.perfil = "vbSangueNegro", .dano = 0.05, .dura_ms = "ms"},
    {.perfil = "vbPraga", .golpes = "ondas", .cada_ms = "intervaloMs", .fator = 1.2},
};

const Melhor MELHORES[] = {{"bolaFogo", 2.5},
                           {"bxSeta", 2.4},
                           {"esferaGelo", 3.7},
                           {"bxMaldicao", 2},
                           {"relampago", 1.5},
                           {"sosia", 4.5},
                           {"bxGrilhoes", 1.6},
                           {"destruicao", 1.9},
                           {"bkFendente", 2.3},
                           {"lancarEscudo", 2.4},
                           {"egide", 2.3},
                           {"bkRasgo", 2.5},
                           {"bkSalto", 2.3},
                           {"trovao", 1.6},
                           {"bkRedemoinho", 2.3},
                           {"transformacaoDirecional", 1.5},
                           {"drEspinhos", 2},
                           {"drRaizes", 1.9},
                           {"drChuva", 2.7},
                           {"frascoNitrogenio", 2.3},
                           {"drEnxame", 1.5},
                           {"misturaInstavel", 2.1},
                           {"flechaFantasma", 1.7},
                           {"svPesado", 1.7},
                           {"evocacaoEspirito", 1.6},
                           {"svDentes", 2},
                           {"tiroMultiplo", 2},
                           {"salto", 2.3},
                           {"svExplosivo", 1.7},
                           {"cacaFalcao", 0.7},
                           {"svMina", 1.6},
                           {"vbGarra", 2.3},
                           {"vbBote", 2.4},
                           {"vbNevoa", 4.8},
                           {"vbPresas", 1.5},
                           {"vbParalisia", 2.5},
                           {"ondaEnergia", 2.3},
                           {"cometaGelo", 1.8},
                           {"singularidade", 2.4},
                           {"ifrite", 2.2},
                           {"bxCirculo", 1.5},
                           {"bxTroca", 1.5},
                           {"ataqueColossal", 2.2},
                           {"arsenalCelestial", 1.8},
                           {"bkArremesso", 2.2},
                           {"bkTalho", 1.3},
                           {"bkFenda", 1.7},
                           {"bkMassacre", 2.4},
                           {"seloDistorcao", 1.5},
                           {"drTempestade", 2},
                           {"furiaEspirito", 2.1},
                           {"svCampo", 2.8},
                           {"svIsca", 2},
                           {"svSaraivada", 1.5},
                           {"cortaAlma", 1.5},
                           {"vbNinho", 4.5},
                           {"vbCorrosiva", 3.5},
                           {"vbAbraco", 2.4},
                           {"teletransporte", 1, 3},
                           {"provocacao", 1, 1},
                           {"elixirCura", 1, 4},
                           {"barreiraProtetora", 1, 1},
                           {"invisibilidade", 1, 23},
                           {"lagrima", 1, 3},
                           {"armaduraViva", 1, 2},
                           {"defensores", 1, 2},
                           {"transformacaoCura", 1, 5},
                           {"fazerPocoes", 1, 3},
                           {"drCasca", 1, 1},
                           {"vbEsquiva", 1, 5}};

const AoLongo AO_LONGO[] = {
    {"ini_mago", 2, 0.35},         {"mage", 2.2, 0.65},     {"bruxo", 1.75, 0.85},
    {"ini_guerreiro", 1.95, 0.6},  {"warrior", 1.6, 0.9},   {"berserker", 1.8, 0.45},
    {"ini_curandeiro", 1.5, 0.55}, {"healer", 1.95, 0.4},   {"druida", 1.6, 0.85},
    {"ini_arqueiro", 1.65, 0.4},   {"arqueiro", 1.9, 0.2},  {"sobrevivente", 1.8, 0.55},
    {"ini_ladino", 1.75, 0.3},     {"assassin", 1.9, 0.65}, {"vibora", 1.7, 0.3}};

// It stands in the block of its kit.
double numero(const Valor& skill, std::string_view nome) {
    for (const auto& [chave, bloco] : skill.itens())
        if (bloco.tem(nome)) return bloco[nome].real();
    return 0;
}

void ler(const Valor& skill, Numero& n) {
    if (n.nome.empty()) return;
    n.fixo = numero(skill, n.nome);
    if (!n.parte.empty()) n.fixo /= std::max(1.0, numero(skill, n.parte));
}

}  // namespace

Jeito jeito(const Valor& skill) {
    const auto* achado = std::ranges::find(JEITOS, skill["combatProfile"].vista(), &Jeito::perfil);
    Jeito j = achado == std::end(JEITOS) ? Jeito() : *achado;
    for (Numero* n :
         {&j.golpes, &j.cada_ms, &j.fator, &j.acumulos, &j.dot_ms, &j.dano, &j.velocidade, &j.dura_ms})
        ler(skill, *n);
    return j;
}

const Melhor& melhor(std::string_view perfil) {
    static const Melhor COMUM;
    const auto* achado = std::find_if(std::begin(MELHORES), std::end(MELHORES),
                                      [&](const Melhor& m) { return m.perfil == perfil; });
    return achado == std::end(MELHORES) ? COMUM : *achado;
}

const AoLongo& ao_longo(std::string_view classe) {
    static const AoLongo COMUM;
    const auto* achado = std::ranges::find(AO_LONGO, classe, &AoLongo::classe);
    return achado == std::end(AO_LONGO) ? COMUM : *achado;
}
