#include "comum/regras/habilidades/jeitos.h"

#include <algorithm>
#include <iterator>

#include "comum/regras/habilidades/regras_hab.h"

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

struct DaClasse {
    std::string_view classe;
    AoLongo faz;
};
const DaClasse CLASSES[] = {
    {"ini_mago", {1.44, 0.52, 0.066}},       {"mage", {1.39, 1.04, 0.066}},
    {"bruxo", {1.38, 0.69, 0.023}},          {"ini_guerreiro", {1.28, 0.48, 0.036}},
    {"warrior", {1.14, 0.69, 0.051}},        {"berserker", {1.37, 0.33, 0.015}},
    {"ini_curandeiro", {1.06, 0.64, 0.063}}, {"healer", {1.20, 0.54, 0.065}},
    {"druida", {1.20, 0.59, 0.052}},         {"ini_arqueiro", {1.14, 0.32, 0.010}},
    {"arqueiro", {1.12, 0.26, 0.015}},       {"sobrevivente", {1.16, 0.41, 0.006}},
    {"ini_ladino", {1.28, 0.41, 0.006}},     {"assassin", {1.25, 0.57, 0.020}},
    {"vibora", {1.27, 0.44, 0.008}}};

// What makes more of it: a skill that he knows, its talent of that kind, or a passive (without a skill).
struct Mais {
    std::string_view skill, tipo;
    AoLongo vezes;
};
const Mais MAIS[] = {
    // mage
    {"cometaGelo", "areaMaior", {1.07, 1}},
    {"esferaGelo", "nevasca", {1.06, 1.27}},
    {"ifrite", "presenteIfrite", {1.11, 1.16}},
    {"singularidade", "", {1, 1.17}},
    {"sosia", "espelho", {1.11, 1}},
    {"", "atributo", {1.08, 1}},
    // warlock
    {"bxSeta", "bxFendida", {1, 1.19}},
    // warrior
    {"armaduraViva", "", {1, 1.08}},
    {"ataqueColossal", "terremoto", {1, 1.31}},
    {"lancarEscudo", "buffAoUsar", {1.14, 1}},
    {"lancarEscudo", "sangramentoAlvo", {1.1, 1}},
    {"", "contraAtaque", {1.08, 1.25}},
    // berserker
    {"bkFuria", "", {1, 1.17}},
    {"bkInvestida", "bkInvestidaArea", {1, 1.14}},
    {"bkMassacre", "", {1, 1.25}},
    {"bkRasgo", "bkEspalhaSangue", {1, 1.31}},
    {"bkSalto", "bkOndaChoque", {1, 1.14}},
    {"", "bkSangueFervente", {1.14, 1.17}},
    // alchemist
    {"misturaInstavel", "volumeAlto", {1, 1.21}},
    {"seloDistorcao", "", {1, 1.29}},
    {"transformacaoDirecional", "aplicarQueimadura", {1.12, 1}},
    {"transformacaoDirecional", "aplicarVulnerabilidade", {1.1, 1}},
    {"", "componenteProibido", {1.17, 1.18}},
    // druid
    {"drEnxame", "drDuracaoMais", {1, 1.09}},
    {"drFuria", "", {1, 1.1}},
    {"drRaizes", "drRaizDano", {1, 1.13}},
    {"drTempestade", "drFinal", {1, 1.13}},
    {"drUrso", "drUrsoArea", {1, 1.37}},
    {"", "drSeivaFervente", {1.08, 1}},
    // archer
    {"cacaFalcao", "tremorCacador", {1.12, 1}},
    {"flechaFantasma", "sangramentoAlvo", {1.1, 1}},
    {"senhorCeus", "", {1, 1.29}},
    {"tempestadeFlechas", "", {1.05, 1}},
    {"tempestadeFlechas", "autoSangramento", {1.07, 1}},
    {"tiroMultiplo", "recargaMenos", {1, 1.11}},
    // survivor
    {"svCampo", "svMinasMais", {1.09, 1}},
    {"svExplosivo", "svDuplaExplosao", {1, 1.11}},
    {"svMina", "svChaoFogo", {1, 1.26}},
    {"svPesado", "svSangra", {1.16, 1.34}},
    {"svRolamento", "svDeixaMina", {1, 1.53}},
    {"", "svDuplo", {1.09, 1.12}},
    // assassin
    {"ataqueSombras", "recargaSeInvisivel", {1, 1.1}},
    {"ataqueSombras", "venenoAlvo", {1.08, 1}},
    {"espiralLaminas", "recargaOutraSkill", {1, 1.08}},
    {"invisibilidade", "cloneSombras", {1.11, 1}},
    {"milLaminas", "recarregaSkills", {1, 1.21}},
    {"pacoteSombrio", "", {1, 1.48}},
    {"", "ameacaOculta", {1.23, 1.25}},
    // viper
    {"vbContagio", "vbDanoPulo", {1, 1.13}},
    {"vbNevoa", "vbDuracaoMais", {1, 1.09}},
    {"vbPresas", "vbEngolir", {1.12, 1}},
    {"", "vbRainhaPeconha", {1, 1.1}},
};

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

AoLongo ao_longo(const Valor& ch) {
    const auto* classe = std::ranges::find(CLASSES, ch["classId"].vista(), &DaClasse::classe);
    AoLongo faz = classe == std::end(CLASSES) ? AoLongo() : classe->faz;
    const auto tem = [&](std::string_view skill, std::string_view tipo) {
        for (const Mais& m : MAIS)
            if (m.skill == skill && m.tipo == tipo) faz.vezes *= m.vezes.vezes, faz.outros *= m.vezes.outros;
    };
    const Valor spec = RegrasHab::spec(ch);
    for (const Valor& sk : spec["skills"].elementos()) {
        if (!RegrasHab::aberta(ch, sk)) continue;
        tem(sk["combatProfile"].vista(), "");
        for (const Valor& e : RegrasHab::efeitos(ch, sk)) tem(sk["combatProfile"].vista(), e["tipo"].vista());
    }
    for (const Valor& p : RegrasHab::passivas(ch, spec)) tem("", p["efeito"]["tipo"].vista());
    return faz;
}
