#include "comum/regras/habilidades/jeitos.h"

#include <algorithm>
#include <iterator>

namespace {

const Jeito JEITOS[] = {
    // mage
    {.perfil = "destruicao", .golpes = 2},  // an illusion nearby explodes as well
    {.perfil = "cometaGelo", .dot = "queimaduraFrio", .acumulos = 1, .dot_ms = 4000},
    {.perfil = "singularidade", .golpes = 6.5, .cada_ms = 800},
    {.perfil = "sosia",
     .golpes = 24,
     .cada_ms = 500,
     .fator = 0.5,
     .bloco = "ilusao",
     .campo = "dano",
     .companheiro = true,
     .do_basico = true},
    // warlock
    {.perfil = "bxSeta", .dot = "agonia", .acumulos = 1, .dot_ms = 6000},
    {.perfil = "bxMaldicao", .dot = "agonia", .acumulos = 3, .dot_ms = 10000},
    {.perfil = "bxDreno", .golpes = 3, .cada_ms = 1000},
    {.perfil = "bxPacto", .dano = 0.1, .dura_ms = 10000},
    {.perfil = "bxMarca", .fator = 1.3},
    {.perfil = "bxCirculo", .golpes = 6, .cada_ms = 1000},
    {.perfil = "bxServo",
     .golpes = 13,
     .cada_ms = 1500,
     .dot = "queimadura",
     .acumulos = 1,
     .dot_ms = 20000,
     .companheiro = true},
    {.perfil = "bxColheita", .golpes = 2},
    {.perfil = "bxEclipse", .fator = 1.1},
    // warrior
    {.perfil = "trovao", .fator = 1.05},
    {.perfil = "barreiraLaminas", .golpes = 0, .devolve = 5},
    {.perfil = "iraGladiador", .dano = 0.15, .velocidade = 0.2, .dura_ms = 10000},
    {.perfil = "arsenalCelestial", .golpes = 7, .cada_ms = 1000},
    // berserker
    {.perfil = "bkRasgo", .dot = "sangramento", .acumulos = 3, .dot_ms = 6000},
    {.perfil = "bkBrado", .golpes = 0, .velocidade = 0.2, .dura_ms = 8000},
    {.perfil = "bkRedemoinho", .golpes = 6, .cada_ms = 500},
    {.perfil = "bkFuria", .velocidade = 0.35, .dura_ms = 10000},
    {.perfil = "bkTalho", .golpes = 2, .cada_ms = 220, .fator = 1.25},
    {.perfil = "bkSede", .dano = 0.1, .dura_ms = 8000},
    {.perfil = "bkMassacre", .golpes = 5, .cada_ms = 300, .fator = 1.1},
    // alchemist
    {.perfil = "elixirCura", .golpes = 0},
    {.perfil = "transformacaoCura", .golpes = 0},
    {.perfil = "misturaAcida", .golpes = 5, .cada_ms = 1000},
    {.perfil = "frascoNitrogenio", .dot = "queimaduraFrio", .acumulos = 2, .dot_ms = 4000},
    {.perfil = "misturaInstavel", .dot = "queimadura", .acumulos = 1, .dot_ms = 6000},
    {.perfil = "poderAntigo", .dano = 0.2, .dura_ms = 12000},
    {.perfil = "seloDistorcao", .golpes = 6, .cada_ms = 1000},
    // druid
    {.perfil = "drEspinhos", .fator = 1.2},
    {.perfil = "drRejuvenescer", .golpes = 0},
    {.perfil = "drCasca", .golpes = 0},
    {.perfil = "drChuva", .golpes = 4, .cada_ms = 750, .fator = 0.5},
    {.perfil = "drFlorescer", .fator = 0.35},
    {.perfil = "drUrso", .golpes = 12, .cada_ms = 1300, .companheiro = true},
    {.perfil = "drEnxame", .golpes = 12, .cada_ms = 500},
    {.perfil = "drFuria", .dano = 0.15, .dura_ms = 12000},
    {.perfil = "drTempestade", .golpes = 6, .cada_ms = 380, .fator = 1.3},
    // archer
    {.perfil = "evocacaoEspirito",
     .golpes = 8,
     .cada_ms = 1200,
     .fator = 0.5,
     .bloco = "evocacao",
     .campo = "danoFrac",
     .companheiro = true,
     .do_basico = true},
    {.perfil = "tempestadeFlechas", .velocidade = 1, .dura_ms = 8000},
    {.perfil = "senhorCeus", .golpes = 7, .cada_ms = 1000},
    // survivor
    {.perfil = "svExplosivo", .dot = "queimadura", .acumulos = 1, .dot_ms = 4000},
    {.perfil = "svMina", .dot = "queimadura", .acumulos = 1, .dot_ms = 4000},
    {.perfil = "svCampo", .dot = "queimadura", .acumulos = 1, .dot_ms = 4000},
    {.perfil = "svSaraivada", .golpes = 6, .cada_ms = 250},
    // assassin
    {.perfil = "milLaminas", .dot = "veneno", .acumulos = 1, .dot_ms = 5000},
    {.perfil = "saturacaoSombria", .dano = 0.15, .dura_ms = 10000},
    {.perfil = "pacoteSombrio", .golpes = 3, .fator = 0.35},
    {.perfil = "cortaAlma", .golpes = 6, .cada_ms = 900},
    // viper
    {.perfil = "vbNevoa", .golpes = 6, .cada_ms = 1000},
    {.perfil = "vbPresas", .golpes = 2, .cada_ms = 200, .fator = 1.8},
    {.perfil = "vbNinho", .golpes = 24, .cada_ms = 330},
    {.perfil = "vbEsquiva", .golpes = 0},
    {.perfil = "vbSangueNegro", .dano = 0.05, .dura_ms = 10000},
    {.perfil = "vbPraga", .golpes = 3, .cada_ms = 700, .fator = 1.2},
};

const Melhor MELHORES[] = {{"bolaFogo", 2.5},
                           {"bxSeta", 1.8},
                           {"esferaGelo", 3.7},
                           {"bxMaldicao", 1.5},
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
                           {"drEspinhos", 1.6},
                           {"drRaizes", 1.9},
                           {"drChuva", 2.4},
                           {"frascoNitrogenio", 2.3},
                           {"drEnxame", 1.5},
                           {"misturaInstavel", 2.1},
                           {"flechaFantasma", 1.7},
                           {"svPesado", 1.7},
                           {"evocacaoEspirito", 1.6},
                           {"svDentes", 2},
                           {"tiroMultiplo", 2},
                           {"salto", 2.3},
                           {"svExplosivo", 2.1},
                           {"cacaFalcao", 2},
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
                           {"bkTalho", 1.9},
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
                           {"vbCorrosiva", 5},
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

}  // namespace

const Jeito& jeito(std::string_view perfil) {
    static const Jeito SIMPLES;
    const auto* achado = std::find_if(std::begin(JEITOS), std::end(JEITOS),
                                      [&](const Jeito& j) { return j.perfil == perfil; });
    return achado == std::end(JEITOS) ? SIMPLES : *achado;
}

const Melhor& melhor(std::string_view perfil) {
    static const Melhor COMUM;
    const auto* achado = std::find_if(std::begin(MELHORES), std::end(MELHORES),
                                      [&](const Melhor& m) { return m.perfil == perfil; });
    return achado == std::end(MELHORES) ? COMUM : *achado;
}
