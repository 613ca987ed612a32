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
    {"ini_mago", {1.46, 0.49}},       {"mage", {1.46, 0.98}},     {"bruxo", {1.37, 0.71}},
    {"ini_guerreiro", {1.25, 0.43}},  {"warrior", {1.06, 0.69}},  {"berserker", {1.36, 0.31}},
    {"ini_curandeiro", {1.04, 0.59}}, {"healer", {1.15, 0.53}},   {"druida", {1.20, 0.58}},
    {"ini_arqueiro", {1.10, 0.33}},   {"arqueiro", {1.11, 0.28}}, {"sobrevivente", {1.17, 0.42}},
    {"ini_ladino", {1.27, 0.41}},     {"assassin", {1.23, 0.52}}, {"vibora", {1.25, 0.47}}};

// What makes more of it: a skill that he knows, its talent of that kind, or a passive (without a skill).
struct Mais {
    std::string_view skill, tipo;
    AoLongo vezes;
};
const Mais MAIS[] = {
    // mage
    {"destruicao", "ilusionista", {1.07, 1}},
    {"esferaGelo", "nevasca", {1.07, 1.27}},
    {"relampago", "cargaConcentrada", {1, 1.11}},
    {"singularidade", "", {1, 1.23}},
    {"sosia", "espelho", {1.1, 1}},
    // bruxo
    {"bxSeta", "bxFendida", {1, 1.18}},
    {"bxTroca", "bxDuasVezes", {1.07, 1}},
    // warrior
    {"ataqueColossal", "terremoto", {1.08, 1.34}},
    {"lancarEscudo", "buffAoUsar", {1.1, 1}},
    {"lancarEscudo", "sangramentoAlvo", {1.09, 1}},
    {"provocacao", "sangramento", {1.07, 1}},
    {"", "contraAtaque", {1.08, 1.26}},
    // berserker
    {"bkFuria", "", {1, 1.22}},
    {"bkRasgo", "bkEspalhaSangue", {1, 1.34}},
    {"bkSalto", "bkLento", {1, 1.09}},
    {"bkSalto", "bkOndaChoque", {1, 1.15}},
    {"", "bkSangueFervente", {1.14, 1.19}},
    // healer
    {"elixirCura", "quintoElemento", {1.06, 1}},
    {"misturaInstavel", "volumeAlto", {1, 1.24}},
    {"seloDistorcao", "", {1, 1.25}},
    {"transformacaoDirecional", "aplicarQueimadura", {1.11, 1}},
    {"transformacaoDirecional", "aplicarVulnerabilidade", {1.1, 1}},
    {"", "componenteProibido", {1.2, 1.22}},
    // druida
    {"drEnxame", "drDuracaoMais", {1, 1.09}},
    {"drEspinhos", "drEspalha", {1, 1.14}},
    {"drRaizes", "drRaizDano", {1, 1.11}},
    {"drTempestade", "", {1, 1.16}},
    {"drUrso", "drUrsoArea", {1, 1.23}},
    {"", "drSeivaFervente", {1.06, 1}},
    // arqueiro
    {"cacaFalcao", "tremorCacador", {1.13, 1}},
    {"flechaFantasma", "sangramentoAlvo", {1.1, 1}},
    {"tempestadeFlechas", "", {1.05, 1}},
    {"tempestadeFlechas", "autoSangramento", {1.08, 1}},
    // sobrevivente
    {"svExplosivo", "svDuplaExplosao", {1, 1.14}},
    {"svMina", "svChaoFogo", {1.06, 1.19}},
    {"svPesado", "svSangra", {1.17, 1.31}},
    {"svRolamento", "svDeixaMina", {1, 1.55}},
    {"", "svDuplo", {1.07, 1}},
    // assassin
    {"ataqueSombras", "venenoAlvo", {1.09, 1}},
    {"espiralLaminas", "recargaOutraSkill", {1, 1.09}},
    {"invisibilidade", "cloneSombras", {1.15, 1}},
    {"laminaCrepusculo", "danoEmVolta", {1, 1.13}},
    {"milLaminas", "recarregaSkills", {1, 1.18}},
    {"milLaminas", "toxinaVolatil", {1, 1.2}},
    {"pacoteSombrio", "", {1, 1.44}},
    {"pacoteSombrio", "sanguessuga", {1, 1.15}},
    {"", "ameacaOculta", {1.21, 1}},
    // vibora
    {"vbContagio", "vbDanoPulo", {1, 1.13}},
    {"vbPresas", "vbEngolir", {1.11, 1}},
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
