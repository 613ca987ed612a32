#include "comum/regras/habilidades/amarras.h"

#include <algorithm>
#include <string_view>

#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

enum De { MS, METROS };  // it is held for so long, or pushed so far

// What of a skill, of a talent of it ("*": of whichever) or of a passive that works with it holds monsters. `quantos`
// that is, in a hunt: some fall sooner, are held already or stand apart.
struct Linha {
    std::string_view skill, tipo;
    De de;
    Numero quanto;
    double quantos;
};

const Linha LINHAS[] = {
    // mage
    {"ondaEnergia", "algemasMagicas", MS, "ms", 1},
    {"cometaGelo", "", MS, "congelarMs", 0.2},
    {"singularidade", "infernoCongelado", MS, "congelarMs", 0.35},
    {"ifrite", "", METROS, "empurraM", 1.3},
    {"lagrima", "desestabilizacao", MS, "atordMs", 1},
    // warlock
    {"bxGrilhoes", "", MS, "raizMs", 1.2},
    {"bxGrilhoes", "bxRaizMais", MS, "ms", 1.2},
    {"bxUivo", "", MS, "medoMs", 1.4},
    {"bxUivo", "bxMedoMais", MS, "ms", 1.4},
    {"bxCirculo", "bxPrisao", MS, "ms", 1.3},
    {"bxEclipse", "", METROS, "puxaM", 1.5},
    {"*", "bxPuxa", METROS, "m", 1},
    // warrior
    {"lancarEscudo", "", MS, "atordoaMs", 0.35},
    {"ataqueColossal", "", MS, "puxaMs", 2},
    {"arsenalCelestial", "enraizarApos", MS, "ms", 0.4},
    // berserker
    {"*", "bkAtordoa", MS, "ms", 0.75},
    {"*", "bkPuxa", METROS, "m", 1},
    {"bkBrado", "bkMedo", MS, "ms", 0.9},
    {"bkArremesso", "", MS, "atordoaMs", 0.85},
    {"*", "bkAtordoaMais", MS, "ms", 0.85},
    {"bkFenda", "", MS, "atordoaMs", 0.75},
    {"bkInvestida", "", MS, "atordoaMs", 0.7},
    {"bkInvestida", "", METROS, "empurraM", 0.5},
    {"bkMassacre", "bkMassacreFinal", MS, "atordoaMs", 1},
    // alchemist
    {"frascoNitrogenio", "", MS, "congelarMs", 0.9},
    {"circuloTransmutacao", "enraizarAtingidos", MS, "ms", 0.9},
    {"seloDistorcao", "", MS, "atordoaMs", 0.25},
    {"seloDistorcao", "paralisacao", MS, "ms", 0.9},
    // druid
    {"drEspinhos", "", MS, "raizMs", 0.4},
    {"drEspinhos", "drSempreRaiz", MS, "ms", 0.4},
    {"drRaizes", "", MS, "raizMs", 0.7},
    {"drRaizes", "drRaizMais", MS, "ms", 0.7},
    {"drUrso", "drRugido", MS, "ms", 1.5},
    {"drCiclo", "drCicloRaiz", MS, "ms", 1},
    {"drTempestade", "drFinal", MS, "atordoaMs", 0.7},
    {"*", "drPuxa", METROS, "m", 1},
    // archer
    {"tiroMultiplo", "cascoExplosivo", METROS, "empurraM", 0.8},
    {"salto", "armadilha", MS, "raizMs", 0.1},
    {"senhorCeus", "", METROS, "empurraM", 4},
    {"senhorCeus", "rajadasDestrutivas", MS, "ms", 1.5},
    // survivor
    {"svPesado", "", METROS, "empurraM", 1},
    {"svPesado", "svEmpurraMais", METROS, "m", 1},
    {"svDentes", "", MS, "prendeMs", 0.5},
    {"svRede", "", MS, "prendeMs", 0.6},
    {"*", "svPrendeMais", MS, "ms", 0.6},
    {"svMina", "svAtordoa", MS, "ms", 0.9},
    {"svAtordoante", "", MS, "atordoaMs", 1},
    {"svAtordoante", "svAtordoaMais", MS, "ms", 1},
    {"svPerfurante", "svPregar", MS, "ms", 0.6},
    {"svExplosivo", "svEmpurraArea", METROS, "m", 0.5},
    {"svSaraivada", "svFinal", MS, "atordoaMs", 0.7},
    // rogue, assassin
    {"ataqueSombras", "enraizarAlvo", MS, "ms", 1.1},
    {"pacoteSombrio", "estupor", MS, "ms", 1},
    {"cortaAlma", "furiaSombria", MS, "atordMs", 1},
    {"cortaAlma", "uivoMedonho", MS, "ms", 1},
    {"invisibilidade", "grandeEntrada", MS, "atordMs", 0.8},
    // viper
    {"vbBote", "", MS, "atordoaMs", 1.2},
    {"vbBote", "vbAtordoaMais", MS, "ms", 1.2},
    {"vbNevoa", "vbPantano", MS, "ms", 1},
    {"vbParalisia", "", MS, "prendeMs", 0.5},
    {"vbParalisia", "vbRespingo", MS, "ms", 0.5},
    {"*", "vbPrendeMais", MS, "ms", 0.5},
    {"vbEsquiva", "vbContraBote", MS, "ms", 1},
    {"vbAbraco", "", MS, "prendeMs", 0.5},
    {"vbAbraco", "", METROS, "puxaM", 0.3},
    {"vbAbraco", "vbAbracoArea", MS, "ms", 0.7},
    {"vbPraga", "vbPragaFinal", MS, "ms", 1},
    // ultimates
    {"ULT_REFUGIO", "", MS, "congelaMs", 3},
    {"ULT_MARTELO", "", MS, "atordoaMs", 2},
    {"ULT_IRAGAIA", "", MS, "enraizaMs", 2},
    {"ULT_ESTOURO", "", MS, "atordoaMs", 2},
};

constexpr double VOLTA_UM_METRO_MS = 300;
constexpr double COM_SORTE = 1.15;  // a good minute is better than the usual one

}  // namespace

double amarra_um_uso(const Valor& ch, const Valor& sk) {
    const std::string_view perfil = sk[sk.tem("ult") ? "id" : "combatProfile"].vista();
    double ms = 0;
    const auto somar = [&](std::string_view tipo, const Valor& dele) {
        for (const Linha& l : LINHAS)
            if (l.tipo == tipo && (l.skill == perfil || l.skill == "*"))
                ms += l.quanto.em(dele) * l.quantos * (l.de == METROS ? VOLTA_UM_METRO_MS : 1);
    };
    somar("", sk);
    for (const Valor& e : RegrasHab::efeitos(ch, sk)) somar(e["tipo"].vista(), e);
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        somar(p["efeito"]["tipo"].vista(), p["efeito"]);
    return ms * COM_SORTE * (1 + std::max(0.0, RegrasHab::mods(ch, sk).duration));
}
