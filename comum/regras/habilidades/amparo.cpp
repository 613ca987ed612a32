#include "comum/regras/habilidades/amparo.h"

#include <algorithm>
#include <iterator>
#include <string_view>
#include <vector>

#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"

namespace {

// What a row's number is a share of.
enum De {
    VIDA,      // his full life
    CURA,      // what the skill heals by its own numbers
    DANO,      // what this cast deals
    TUDO,      // what his blows deal as long as it lasts, one by one
    MARCAS,    // the same of what he left on monsters
    PANCADAS,  // the same of his plain blows alone
    PETS,      // what his companions deal
    GOLPE,     // each blow that he takes, as long as it lasts
    CARGA,     // the same for each charge that he has gathered by blocking
    SOLTA,     // his life, for each charge that it lets go
    DOR,       // each blow, the more the less life he has left
    PRECO,     // his life, which he pays
    QUEDA,     // his life, for each monster that he fells
    CURAS,     // his own heals, which grow by it
    REGENERA,  // so many ms of "Regeneração"
};

// A skill, a talent of it ("*": of whichever), a passive that works with it, or one that always does (without a skill).
struct Linha {
    std::string_view skill, tipo;
    De de;
    Numero parte;
    Numero vezes = 1;
    Numero dura_ms = 0;         // a passive: once in so long
    bool fica = false;          // a shield without an end
    std::string_view com = {};  // another talent of the skill, without which it does nothing
};

const Linha LINHAS[] = {
    // mage
    {"sosia", "absorcaoEnergia", VIDA, "cura", 2},  // each new illusion
    {"destruicao", "absorcaoEnergia", VIDA, "cura", 2},
    {"esferaGelo", "absorcaoEnergia", VIDA, "cura", 1, 0, false, "ilusaoGelida"},
    {"teletransporte", "absorcaoEnergia", VIDA, "cura"},
    {"bolaFogo", "absorcaoEnergia", VIDA, "cura", 0.5, 0, false, "ilusaoACada"},
    {"sosia", "calorBatalha", VIDA, "frac", 1.5, "ms"},
    {"destruicao", "calorBatalha", VIDA, "frac", 1.5, "ms"},
    {"esferaGelo", "calorBatalha", VIDA, "frac", 0.75, "ms", false, "ilusaoGelida"},
    {"teletransporte", "calorBatalha", VIDA, "frac", 0.75, "ms"},
    {"bolaFogo", "calorBatalha", VIDA, "frac", 0.5, "ms", false, "ilusaoACada"},
    {"", "autoconfianca", GOLPE, "reducao"},
    {"", "escudoGelado", VIDA, "frac", 1, "cadaMs"},
    {"relampago", "altaTensao", VIDA, "curaFrac", 2},
    {"sosia", "barreiraMental", VIDA, "frac", 1, "ms"},
    {"ifrite", "furiaIfrite", VIDA, "barreiraPor", 2, "barreiraMs"},
    {"translocacao", "", VIDA, 0.5, 2},  // the life of his illusions
    {"translocacao", "potencialLatente", VIDA, "frac"},
    {"translocacao", "excessoEnergia", VIDA, "curaMais"},
    // warlock
    {"bxSeta", "bxSangria", DANO, "frac"},
    {"bxDreno", "", DANO, "curaFrac", 1.1, 3000},
    {"bxDreno", "bxDividido", DANO, 0.65, 1, 3000},
    {"bxCirculo", "", DANO, "rouboVida", 2, "ms"},
    {"bxColheita", "", VIDA, "curaPctVida", 2.5},
    {"bxPacto", "", PRECO, 0.08},  // the cheaper one
    {"bxPacto", "bxJuros", VIDA, 0.08, 1, 10000},
    {"bxServo", "bxCarne", VIDA, 0.3, 1, 30000},  // the life of his servant
    {"bxServo", "bxServoVida", VIDA, "valor", 0.3, 30000, false, "bxCarne"},
    {"", "bxVidaEmprestada", CURAS, 0.1},  // when he is weak
    {"bxPacto", "bxPelePalida", VIDA, "frac", 1, 0, true},
    // warrior
    {"egide", "", SOLTA, "barreiraHpPorAcumulo", 1, "barreiraMs"},
    {"egide", "", CARGA, "reducaoRecebido"},
    {"egide", "reducaoPorCarga", CARGA, "valor"},
    {"egide", "cargaACada", CARGA, 0, 1, "ms"},
    {"trovao", "oferendaSangue", PRECO, "custoVidaMax"},
    {"lancarEscudo", "barreiraPorAlvo", VIDA, "primeiro", 1, "ms"},
    {"lancarEscudo", "barreiraPorAlvo", VIDA, "porAlvo", 3, "ms"},
    {"ataqueColossal", "curaPorAlvo", VIDA, "porAlvo", 5},
    {"armaduraViva", "", VIDA, "curaPorSeg", 10, "duracaoMs"},
    {"armaduraViva", "", VIDA, 0.12},  // his life grows
    {"", "negacaoDor", DOR, "max"},
    {"", "inspiracao", VIDA, 0.1, 1, "intervaloMs"},
    {"", "taticasSobrevivencia", VIDA, "barreiraFrac", "barreiraN", "cadaMs"},
    // berserker
    {"*", "bkCuraDano", DANO, "frac"},
    {"bkFuria", "", PANCADAS, "curaFrac", 1, "ms"},
    {"bkSede", "", VIDA, "curaPct", 19, "ms"},
    {"bkSede", "bkCuraPctMais", VIDA, "valor", 19, 8000},
    {"bkRedemoinho", "bkInabalavel", GOLPE, "reducao", 1, 3000},
    {"", "bkPele", GOLPE, "reducao"},
    // alchemist
    {"transformacaoDirecional", "", CURA, 1},
    {"elixirCura", "", CURA, 1},
    {"elixirCura", "regeneracaoAlvo", REGENERA, "ms", 1, "ms"},
    {"misturaAcida", "corrupcao", DANO, "rouboVida", 1, "ms"},
    {"barreiraProtetora", "", VIDA, "pctPorAcumulo", "acumulos", "duracaoMs"},
    {"barreiraProtetora", "curandoFeridas", VIDA, 0.04, 3.5, 6000},
    {"misturaInstavel", "", REGENERA, "efeitoMs", 1, "efeitoMs"},
    {"circuloTransmutacao", "", CURA, 1},
    {"circuloTransmutacao", "barreiraCurados", VIDA, "pctVidaMax", 1, "ms"},
    {"elixirVida", "", REGENERA, "duracaoMs", 1, "duracaoMs"},
    {"elixirVida", "", VIDA, 0.15},  // his life grows, and so does his next dome
    {"transformacaoCura", "", PRECO, "sacrificioSelo"},
    {"transformacaoCura", "recuperacaoForca", VIDA, "pct", 0.3, "ms"},
    {"poderAntigo", "energiaAncestral", VIDA, "barreiraPct", 4, 12000},
    {"fazerPocoes", "", VIDA, "curaPct", 1.8, "duracaoMs"},
    {"seloDistorcao", "seloSupressao", GOLPE, "reduz", 1, 10000},
    {"", "curaVidaBaixa", CURAS, "valor"},
    {"", "ajudinha", REGENERA, "regenMs"},
    // druid
    {"drRejuvenescer", "", CURA, 1, {"ms", "tickMs"}, "ms"},
    {"drRejuvenescer", "drFlorFim", CURA, 1, 4, 12000},
    {"drRejuvenescer", "drDuracaoMais", CURA, 1, 3, 12000},
    {"drTempestade", "drTempCura", VIDA, "pct", 8, 5000},
    {"", "drMaosVerdes", CURAS, "cura"},
    {"", "drGuardiao", CURAS, "valor"},
    {"drChuva", "", CURA, 1.9, "pulsos", 4000},
    {"*", "drBarreira", VIDA, "pct", 1, 0, true},
    {"drCasca", "", CURA, 1, 1, 0, true},
    {"drBencao", "drBencaoCura", VIDA, "pct"},
    {"drUrso", "drUrsoCura", VIDA, "pct", 14, 20000},
    {"drFlorescer", "", CURA, 1.5, 1, "florMs"},
    {"drCiclo", "", VIDA, "fimFrac", 1, "ms"},
    {"", "drJardim", QUEDA, "pct", 4},
    {"", "drCoracao", VIDA, "cura", 1, "cdMs"},
    {"", "drCouraca", GOLPE, "reducao"},
    // archer
    {"cacaFalcao", "furtoAlma", VIDA, "porAlvo", 3},
    {"tempestadeFlechas", "capaEncantada", VIDA, "barreiraFrac", "barreiraN", 10000, true},
    {"tempestadeFlechas", "capaEncantada", REGENERA, "ms", 1, 14000},
    {"", "conexaoEspiritual", PETS, "curaPctDano", 1.6},
    {"", "uniao", GOLPE, "maxReducao"},
    // survivor
    {"svEsconderijo", "", VIDA, "curaPctSeg", 4, "ms"},
    {"svEsconderijo", "svCuraMais", VIDA, "valor", 4, 4000},
    {"", "svSobreviver", VIDA, "cura", 1, "cdMs"},
    // rogue, assassin
    {"invisibilidade", "regeneracaoAoUsar", REGENERA, "ms", 1, "ms"},
    {"saturacaoSombria", "", TUDO, "rouboVida", 1.15, "duracaoMs"},
    {"saturacaoSombria", "", VIDA, 0.08, 1, 12000},  // a blow that kills gives as much as any
    {"saturacaoSombria", "drenagemVida", TUDO, "bonus", 0.3, 10000},
    {"saturacaoSombria", "restauracaoTrevas", VIDA, "cura"},
    {"", "trapacaIlusoria", VIDA, 0.1, 1, "cdMs"},
    // viper
    {"vbSangueNegro", "", MARCAS, "curaFrac", 1, "ms"},
    {"vbSangueNegro", "vbCuraMais", MARCAS, "frac", 1, 10000},
    {"", "vbPele", VIDA, "barreira", 1, "cdMs"},
    {"", "vbEscamas", GOLPE, "reducao"},
    // skills without a kit of their own
    {"shield", "", VIDA, 0.3, 1, 0, true},
};

// What makes him harder to kill, and is not given by everybody.
const Dadiva DADIVAS[] = {
    {"ultraesquiva", "evocacaoEspirito", 5000},      {"armaduraViva", "armaduraViva", 16000, true},
    {"posicoesProximas", "defensores", 14000, true}, {"elixirVida", "elixirVida", 20000, true},
    {"bencaoBosque", "drBencao", 22000, true},
};

// Times his plain blows: all that he deals in a fight. Times a skill's own number: what luck and marks make of it.
constexpr double SKILLS_TAMBEM = 1.2, COM_SORTE = 1.1;

double cura(const Valor& ch, const Valor& sk, const Valor& st) {
    const Numero base{"curaBase60"}, coeficiente{"curaCoef"};
    const bool propria = coeficiente.em(sk) > 0;
    const double mag = st["mag"].real(), mag60 = JS::ou(st["spec"]["attributes"]["mag60"], 1.0);
    return ((propria ? base.em(sk) : sk["base60"].real()) * mag / mag60 +
            (propria ? coeficiente.em(sk) : sk["coefficient"].real()) * mag) *
           (1 + std::max(0.0, RegrasHab::mods(ch, sk).power)) * RegrasHab::estagio(Personagem::nivel(ch));
}

// What companions deal each ms, as long as he calls them again and again.
double dos_pets(const Valor& ch, const Valor& st) {
    double soma = 0;
    for (const Valor& sk : st["spec"]["skills"].elementos())
        if (jeito(sk).companheiro && RegrasHab::aberta(ch, sk))
            soma += rende_um_uso(ch, sk, st) / std::max(1000.0, RegrasHab::recarga(ch, sk, st));
    return soma;
}

// The share of his life that a row is worth; for a passive, each ms.
double vale(const Linha& l, const Valor& dele, const Valor& ch, const Valor& sk, const Valor& st) {
    const double cheia = std::max(1.0, st["maxHp"].real(100)), dura = l.dura_ms.em(dele);
    const double n = l.parte.em(dele) * l.vezes.em(dele);
    switch (l.de) {
        case CURA:
            return n * cura(ch, sk, st) / cheia;
        case DANO:
            return n * rende_um_uso(ch, sk, st) * COM_SORTE / cheia;
        case MARCAS:
            return n * rendimento(ch, st).por_ms() * dura * SKILLS_TAMBEM / cheia;
        case PANCADAS:
            return n * rendimento(ch, st).por_ms() * dura / cheia;
        case PETS:
            return n * dos_pets(ch, st) / cheia;
        default:
            return n;
    }
}

void juntar(double& reduz, double mais) { reduz = 1 - (1 - reduz) * (1 - std::clamp(mais, 0.0, 1.0)); }

// Each row of what he has of that kind, with the record that holds its numbers.
template <class Faz>
void das_skill(const Valor& ch, const Valor& sk, const Faz& faz) {
    const std::string_view perfil = sk["combatProfile"].vista();
    const std::vector<Valor> efeitos = RegrasHab::efeitos(ch, sk);
    const auto tem = [&](std::string_view talento) {
        return talento.empty() ||
               std::ranges::any_of(efeitos, [&](const Valor& e) { return e["tipo"].vista() == talento; });
    };
    const auto linhas = [&](std::string_view tipo, const Valor& dele) {
        for (const Linha& l : LINHAS)
            if (l.tipo == tipo && !l.skill.empty() && (l.skill == perfil || l.skill == "*") && tem(l.com))
                faz(l, dele);
    };
    linhas("", sk);
    for (const Valor& e : efeitos) linhas(e["tipo"].vista(), e);
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        linhas(p["efeito"]["tipo"].vista(), p["efeito"]);
}

template <class Faz>
void das_passivas(const Valor& ch, const Valor& spec, const Faz& faz) {
    for (const Valor& p : RegrasHab::passivas(ch, spec))
        for (const Linha& l : LINHAS)
            if (l.skill.empty() && l.tipo == p["efeito"]["tipo"].vista()) faz(l, p["efeito"]);
}

double curas_crescem(const Valor& ch, const Valor& st) {
    double mais = 0;
    das_passivas(ch, st["spec"], [&](const Linha& l, const Valor& dele) {
        if (l.de == CURAS) mais += l.parte.em(dele);
    });
    return mais;
}

// What all ultimates that protect say alike.
void ampara_ultimate(Amparo& a, const Valor& ch, const Valor& sk, const Valor& st) {
    constexpr double BEBE_MS = 900, EM_VOLTA = 3;
    const double ms = JS::ou(sk["duraMs"], sk["naoMorreMs"].real()),
                 cheia = std::max(1.0, st["maxHp"].real(100));
    a.vida += sk["curaPct"].real() + sk["escudoPct"].real() + sk["curaPctSeg"].real() * ms / 1000 +
              (sk["rouboVida"].real() + sk["curaDoDano"].real() * EM_VOLTA) * rende_um_golpe(ch, sk, st) *
                  ms / BEBE_MS / cheia;
    juntar(a.reduz, sk["reducao"].real());
    a.dura_ms = std::max(a.dura_ms, ms);
}

}  // namespace

Amparo ampara_um_uso(const Valor& ch, const Valor& sk, const Valor& st) {
    Amparo a;
    das_skill(ch, sk, [&](const Linha& l, const Valor& dele) {
        if (l.de == CARGA) return;
        const double n = vale(l, dele, ch, sk, st);
        if (l.de == GOLPE)
            juntar(a.reduz, n);
        else if (l.de == REGENERA)
            a.regenera_ms = std::max(a.regenera_ms, n);
        else if (l.de == PRECO)
            a.preco += n;
        else if (l.de == SOLTA)
            a.por_carga += n;
        else if (l.de == TUDO)
            a.bebe += n;
        else
            (l.fica ? a.fica : a.vida) += n;
        a.dura_ms = std::max(a.dura_ms, l.dura_ms.em(dele));
    });
    if (sk["ult"].vista() == "def") ampara_ultimate(a, ch, sk, st);
    a.vida *= 1 + std::max(0.0, st["curaRecebida"].real()) + curas_crescem(ch, st);
    return a;
}

AmparoConstante ampara_sempre(const Valor& ch, const Valor& st) {
    AmparoConstante a;
    const Valor& spec = st["spec"];
    for (const Valor& sk : spec["skills"].elementos())
        if (RegrasHab::aberta(ch, sk))
            das_skill(ch, sk, [&](const Linha& l, const Valor& dele) {
                if (l.de == CARGA)
                    a.por_carga += l.parte.em(dele),
                        a.carrega_ms = std::max(a.carrega_ms, l.dura_ms.em(dele));
            });
    das_passivas(ch, spec, [&](const Linha& l, const Valor& dele) {
        const double n = vale(l, dele, ch, {}, st), cada = l.dura_ms.em(dele);
        if (l.de == GOLPE)
            juntar(a.reduz, n);
        else if (l.de == DOR)
            juntar(a.dor, n);
        else if (l.de == QUEDA)
            a.queda += n;
        else if (l.de == PETS)
            a.vida_ms += n;
        else if (l.de == REGENERA)
            a.regenera_ms = std::max(a.regenera_ms, n);
        else if (l.de != CURAS && cada > 0)
            a.vida_ms += n / cada, a.cabe += n;
    });
    return a;
}

Dadiva dadiva(std::string_view buff) {
    const auto* achada = std::ranges::find(DADIVAS, buff, &Dadiva::buff);
    return achada == std::end(DADIVAS) ? Dadiva{buff} : *achada;
}
std::span<const Dadiva> dadivas() { return DADIVAS; }
