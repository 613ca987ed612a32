/*
 * Reckons the state of a plant from its record and the time given, with nothing counted on in
 * between. Conta holds the arithmetic: time since t0, hurried by `vel` and moved on by each
 * watering, against what the crop needs. crescimento turns that into phase and sprite; regar asks
 * it first, then notes the phase in `regadas`, which the next reckoning counts. The rest tells
 * what a crop takes to sow and gives at harvest, partly by whether it is sown in blocks.
 */
#include "comum/regras/fazendas/regras_lavoura.h"

#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/quina.h"

namespace {

constexpr double REDUCAO = 0.4, SEMENTE_VOLTA = 0.3, XP_POR_PECA = 6;
constexpr int FASES = 3, LADO = 2;

Valor fazenda() { return dados().obter("farm"); }

// Never below 2, because Conta divides by the phases less one.
int n_fases(const Valor& cultura) {
    const auto n = static_cast<int>(cultura["stages"].tamanho());
    return n > 0 ? std::max(2, n) : FASES;
}

// Where a growth stands, in milliseconds of an unhurried plant.
struct Conta {
    // The constructor fills these in the order they are declared, and later ones are reckoned from
    // earlier ones, so they must not change places. For 60 minutes in 3 phases, one watering is
    // worth by default 0.4 * 60 / 2 = 12 minutes.
    int fases;
    double total, por_rega, pressa, t0, regado, passou;

    // A `vel` below 1 does not slow the plant, and one without t0 starts now. Waterings are added
    // after the hurry, so they are not multiplied by it.
    Conta(const Valor& planta, const Valor& cultura, double agora)
        : fases(n_fases(cultura)),
          total(RegrasLavoura::cresce_ms(cultura, JS::v(planta["colhida"]))),
          por_rega(JS::ou(fazenda()["fases"]["reducaoMax"], REDUCAO) * total / (fases - 1)),
          pressa(std::max(1.0, planta["vel"].real(1))),
          t0(JS::ou(planta["t0"], agora)),
          regado(static_cast<double>(planta["regadas"].tamanho()) * por_rega),
          passou(std::max(0.0, (agora - t0) * pressa + regado)) {}
};

bool ja_regada(const Valor& planta, int fase) {
    return std::ranges::any_of(planta["regadas"].elementos(),
                               [&](const Valor& f) { return static_cast<int>(JS::num(f)) == fase; });
}

// Squares that are sown as one; null when there are none.
Valor bloco() {
    const Valor b = fazenda()["blocoVerdura"];
    return b.eh_dic() && b["ativo"].logico(true) ? b : Valor();
}
bool em_bloco(const Valor& cultura) {
    return cultura.eh_dic() && !JS::v(cultura["arvore"]) && !bloco().nulo();
}

}  // namespace

Valor RegrasLavoura::cultura(std::string_view id) { return fazenda()["crops"][id]; }

bool RegrasLavoura::alimenta(std::string_view item) {
    const Valor regra = dados().obter("animals")["feeding"], culturas = fazenda()["crops"];
    // Besides the items listed, a harvest counts only if `anyCrop` is set and its crop has no
    // `corte`.
    return contem(regra["items"], item) ||
           (JS::v(regra["anyCrop"]) && std::ranges::any_of(culturas.itens(), [&](const auto& c) {
                return c.valor["harvest"].vista() == item && !JS::v(c.valor["corte"]);
            }));
}

// Growing again takes `rebrotaMin` or, without it, the full time divided by the phases less one:
// 60 minutes in 3 phases become 30.
double RegrasLavoura::cresce_ms(const Valor& cultura, bool rebrota) {
    const double minutos = cultura["growMinutes"].real();
    return MINUTO_MS *
           (rebrota ? JS::ou(cultura["rebrotaMin"], minutos / std::max(1, n_fases(cultura) - 1)) : minutos);
}

RegrasLavoura::Crescimento RegrasLavoura::crescimento(const Valor& planta, double agora, double folga_ms) {
    const Valor qual = cultura(planta["crop"].vista());
    // An unknown crop gives the defaults: neither ready nor to be watered.
    if (qual.nulo()) return {};
    const Conta c(planta, qual, agora);
    const int ultima = c.fases - 1;
    Crescimento r{.fases = c.fases};
    const bool marcada = JS::v(planta["readyAt"]);
    // The slack is in real time while passou is in unhurried time, hence the factor. A `readyAt`
    // in the record settles it whatever the reckoning says.
    r.pronta = marcada || c.passou + folga_ms * c.pressa >= c.total;
    if (r.pronta) {
        r.fase = r.sprite = ultima;
        // Solves the sum in Conta for the moment at which total is reached: 60 minutes with 12
        // from watering, at double speed, end (60 - 12) / 2 = 24 minutes after t0.
        r.pronta_em = marcada ? planta["readyAt"].real() : c.t0 + JS::round((c.total - c.regado) / c.pressa);
        return r;
    }
    r.fase = static_cast<int>(std::min<double>(ultima, std::floor(c.passou / (c.total / c.fases))));
    const bool guarda_o_ultimo = fazenda()["fases"]["spriteFinalSoPronta"].logico(true);
    // What grows again after a harvest shows the last sprite but one throughout. For others the
    // last sprite is kept for the ripe plant, unless the table turns that off.
    r.sprite = JS::v(planta["colhida"]) ? ultima - 1
               : guarda_o_ultimo        ? std::min(r.fase, ultima - 1)
                                        : r.fase;
    r.regada = ja_regada(planta, r.fase);
    r.regavel = r.fase < ultima && !r.regada;
    r.falta_ms = (c.total - c.passou) / c.pressa;
    return r;
}

// Answers with the reason for refusing, or with nothing once the record is changed. It does change
// the record, though it takes it as const.
std::string RegrasLavoura::regar(const Valor& planta, double agora, double folga_ms) {
    const Crescimento c = crescimento(planta, agora, folga_ms);
    if (c.pronta) return "Está pronta: é só colher.";
    if (c.fase >= c.fases - 1) return "Nesta fase a planta não precisa de rega: é só esperar.";
    if (!c.regavel) return "Esta fase já foi regada.";
    const Valor regadas = planta.lista_em("regadas");
    regadas.juntar(c.fase);
    planta.por("regas", regadas.tamanho());
    planta.por("ultRega", agora);
    return {};
}

// One less than the phases is enough, since the last one cannot be watered.
bool RegrasLavoura::regada_toda(const Valor& planta) {
    return static_cast<int>(planta["regadas"].tamanho()) >= n_fases(cultura(planta["crop"].vista())) - 1;
}

// Works backwards: it notes the phases passed as watered, then sets t0 so that crescimento arrives
// at the same share. Half of 60 minutes in 3 phases is phase 1; its one watering gives 12 of the
// 30 minutes, so t0 lies 18 minutes back at normal speed.
void RegrasLavoura::fixar_progresso(const Valor& planta, double parte, double agora) {
    const Conta c(planta, cultura(planta["crop"].vista()), agora);
    const double passou = std::clamp(parte, 0.0, 1.0) * c.total;
    const int fases = c.total > 0 ? std::min(c.fases - 1, static_cast<int>(passou / (c.total / c.fases))) : 0;
    const Valor regadas = lista();
    for (int i = 0; i < fases; ++i) regadas.juntar(i);
    planta.por("regadas", regadas);
    planta.por("regas", fases);
    planta.por("t0", std::floor(agora - (passou - fases * c.por_rega) / c.pressa));
    planta.por("v", 2);
}

int RegrasLavoura::lado(const Valor& cultura) {
    if (!cultura.eh_dic()) return 1;
    if (JS::v(cultura["arvore"])) return static_cast<int>(JS::ou(cultura["tam"], LADO));
    return em_bloco(cultura) ? static_cast<int>(JS::ou(bloco()["tam"], LADO)) : 1;
}

double RegrasLavoura::sementes(const Valor& cultura) {
    return em_bloco(cultura) ? bloco()["sementes"].real(LADO * LADO) : 1;
}
double RegrasLavoura::colheita_mult(const Valor& cultura) {
    return em_bloco(cultura) ? bloco()["colheitaMult"].real(LADO * LADO) : 1;
}

bool RegrasLavoura::alinhado(int i, int j) {
    const Valor b = bloco();
    const int n = b.nulo() ? 1 : static_cast<int>(JS::ou(b["tam"], LADO));
    return i % n == 0 && j % n == 0;
}

double RegrasLavoura::qtd_colheita(const Valor& cultura, double nivel, Acaso& acaso) {
    if (cultura["tipo"].vista() != "verdura") return RegrasColeta::gather_qty(nivel, acaso);
    const double de = cultura["yield"][0].real(1), ate = cultura["yield"][1].real(3);
    // Both ends can come up: from 1 to 3, a draw of 0.5 gives 1 + floor(1.5) = 2.
    return de + std::floor(acaso() * (ate - de + 1));
}

bool RegrasLavoura::semente_volta(const Valor& planta, Acaso& acaso) {
    const Valor qual = cultura(planta["crop"].vista()), regra = fazenda()["seedReturn"];
    if (JS::v(qual["perene"])) return false;
    const double nivel = JS::ou(qual["level"], 1);
    double chance = SEMENTE_VOLTA;
    // The first row that reaches the crop's level wins, so the rows must stand by rising level.
    // Above them all the default chance stays.
    for (const Valor& faixa : regra["byLevel"].elementos())
        if (faixa[0].real() >= nivel) {
            chance = faixa[1].real();
            break;
        }
    const bool cuidada = !JS::v(planta["late"]) && regada_toda(planta);
    return acaso() < chance + (cuidada ? regra["wateredBonus"].real() : 0);
}

double RegrasLavoura::xp_colheita(const Valor& cultura, double qtd) {
    // An `xp` in the table is for the whole harvest, whatever its amount; otherwise 3 pieces give
    // 18.
    return JS::round(JS::ou(cultura["xp"], XP_POR_PECA * qtd));
}
