/*
 * Brings stored plants into the form that the present rules of the field can read. `da_ficha`
 * gathers them from the older fields of a character, and `converter` then works on the result or
 * on a record that already exists. It first turns counted waterings into a share of growth
 * (`em_fases`), then gives each block of tiles a single plant at its corner (`em_blocos`). This
 * order matters: which plant keeps a block depends on whether it is ripe by the present rules.
 */
#include "servidor/jogo/fazendas/plantas_antigas.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <vector>

#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/quina.h"
#include "comum/regras/fazendas/regras_lavoura.h"

namespace {

// A plant whose `v` is this number is already in the present form, and `em_fases` leaves it alone.
constexpr int VERSAO = 2;

// Each watering let it grow for so long.
double etapa_ms(const Valor& planta, const Valor& cultura) {
    // A crop of 60 minutes with `water` 3 grows 20 minutes for each watering, or 10 with `vel` 2.
    // After a harvest `rebrotaMin` takes the place of those 20, if the crop has it. The result is
    // at least 1 ms, as it is divided by later.
    const double regas = JS::ou(cultura["water"], 1), minutos = cultura["growMinutes"].real(),
                 min = JS::v(planta["colhida"]) ? JS::ou(cultura["rebrotaMin"], minutos / regas)
                                                : minutos / regas;
    return std::max(1.0, min * MINUTO_MS / std::max(1.0, planta["vel"].real(1)));
}

// How much of its growth it had behind it. May say that it was ready, and how many fruits are left.
double parte_crescida(const Valor& p, const Valor& cultura, double agora, double& frutos) {
    // Besides giving the share, this may change `colhida` and `readyAt` in the plant itself, so it
    // has to run before the progress is fixed.
    const double ult = p["ultRega"].real(), regas = p["regas"].real();
    const bool da_frutos = JS::v(cultura["cargas"]);
    if (JS::v(p["readyAt"])) {
        const Valor f = p["frutos"];
        if (!da_frutos || !f.eh_dic()) return 1;
        // Fruits still hanging are capped at what the crop's level allows now.
        if (f["n"].real() > 0) {
            frutos =
                std::min(std::floor(f["n"].real()), RegrasColeta::cargas_de(JS::ou(cultura["level"], 1)).max);
            return 1;
        }
        if (f["prox"].real() <= agora) return 1;
        // All fruits are picked and the next is not due, so the plant becomes one that regrows.
        // The time left is multiplied by `vel` to get growth at normal speed: 10 minutes left at
        // `vel` 2 are 20 of growth, and if regrowing takes 40, it is half grown.
        p.por("colhida", true), p.por("readyAt", Valor());
        const double falta = (f["prox"].real() - agora) * std::max(1.0, p["vel"].real(1));
        return 1 - std::min(1.0, falta / RegrasLavoura::cresce_ms(cultura, true));
    }
    // A harvested fruit plant without `readyAt` counts as ripe again, since its last watering,
    // else its sowing, else now.
    if (da_frutos && JS::v(p["colhida"])) {
        p.por("colhida", false), p.por("readyAt", JS::ou(p["ultRega"], JS::ou(p["t0"], Valor(agora))));
        return 1;
    }
    // After a harvest one watering is enough.
    const double precisa = JS::v(p["colhida"]) ? 1 : JS::ou(cultura["water"], 1),
                 etapa = etapa_ms(p, cultura);
    const bool correndo = regas > 0 && ult > 0 && agora - ult < etapa;
    if (regas >= precisa && ult > 0 && !correndo) {
        // It ripened when the last stage ended, which may be long ago, and not at the moment of
        // conversion.
        p.por("readyAt", ult + etapa);
        return 1;
    }
    // The watering still at work counts only for the part that has passed. With 4 needed, 2 given
    // and half a stage gone, that is (1 + 0.5) / 4 = 0.375; were the second stage over, it would
    // be 2 / 4 = 0.5.
    return (std::min(precisa, correndo ? regas - 1 : regas) + (correndo ? (agora - ult) / etapa : 0)) /
           precisa;
}

// What the player's game showed on a tile, as a record of the version after that. Null for an empty one.
Valor da_casa(const Valor& casa, double agora) {
    if (!JS::v(casa["crop"]) || JS::v(casa["parte"])) return {};
    const double t = JS::ou(casa["t"], agora);
    const bool molhada = JS::v(casa["wet"]);
    // `prog` counts finished waterings, and a wet tile has one more at work: `prog` 2 and wet make
    // 3, with `ultRega` at the tile's `t`.
    const double regas = casa["prog"].real() + (molhada ? 1 : 0);
    const Valor r = dic({{"crop", casa["crop"]}, {"t0", t}, {"regas", regas}});
    if (regas > 0) r.por("ultRega", molhada ? t : JS::ou(casa["dryAt"], t));
    for (const char* marca : {"colhida", "late", "raio"})
        if (JS::v(casa[marca])) r.por(marca, true);
    if (JS::v(casa["ready"])) r.por("readyAt", JS::ou(casa["readyAt"], agora));
    return r;
}

// `chave` is the key under which the plant lies now. `onde` is its own tile for a tree, but for
// other crops the corner of the block it belongs to.
struct Plantada {
    std::string chave, fazenda;
    Quina onde;
    Valor planta, cultura;
};

// Squares of sides `n` and `m` that only touch do not meet: side 2 at column 0 ends before column
// 2.
bool encontram(const Quina& a, int n, const Quina& b, int m) {
    return a.i < b.i + m && b.i < a.i + n && a.j < b.j + m && b.j < a.j + n;
}

// The one that stays of those that stand in one block: what is ripe, then what is oldest.
const Plantada& a_que_fica(const std::vector<Plantada>& l, double agora) {
    // The list must not be empty. False sorts before true, hence the negation: ripe plants come
    // first, and among equals the smallest `t0` wins.
    return *std::ranges::min_element(l, {}, [agora](const Plantada& p) {
        return std::pair(!RegrasLavoura::crescimento(p.planta, agora).pronta, p.planta["t0"].real());
    });
}

}  // namespace

bool plantas_antigas::em_fases(const Valor& planta, double agora) {
    const Valor cultura = RegrasLavoura::cultura(planta["crop"].vista());
    if (!cultura.eh_dic() || planta["v"].inteiro() == VERSAO) return false;
    double frutos = 0;
    const double parte = parte_crescida(planta, cultura, agora, frutos);
    // Fruits of the older form go before the progress is fixed; the capped number is written
    // afterwards, if any are left.
    planta.tirar("frutos");
    RegrasLavoura::fixar_progresso(planta, parte, agora);
    if (frutos > 0) planta.por("frutos", dic({{"n", frutos}}));
    return true;
}

bool plantas_antigas::em_blocos(const Valor& plantas, const Devolver& devolver) {
    std::map<std::string, std::vector<Plantada>> arvores, blocos;  // by farm; by farm and corner of the block
    for (const auto& [chave, planta] : plantas.itens()) {
        const size_t barra = chave.find('|');
        const Valor cultura = RegrasLavoura::cultura(planta["crop"].vista());
        const auto onde =
            barra == std::string_view::npos ? std::nullopt : Quina::ler(chave.substr(barra + 1));
        // Unknown crops and keys that cannot be read stay in the record untouched.
        if (!cultura.eh_dic() || !onde) continue;
        const std::string fazenda(chave.substr(0, barra));
        // Trees keep their tile and are not put into blocks; they are gathered to find out what
        // stands beneath them.
        if (JS::v(cultura["arvore"])) {
            arvores[fazenda].push_back({std::string(chave), fazenda, *onde, planta, cultura});
            continue;
        }
        // Steps back to the nearest tile where a block may begin. If blocks began at even tiles, a
        // plant on 5,7 would get the corner 4,6.
        Quina canto = *onde;
        while (!RegrasLavoura::alinhado(canto.i, 0)) --canto.i;
        while (!RegrasLavoura::alinhado(0, canto.j)) --canto.j;
        blocos[fazenda + "|" + canto.chave()].push_back(
            {std::string(chave), fazenda, canto, planta, cultura});
    }
    bool mudou = false;
    for (const auto& [canto, nele] : blocos) {
        // A lone plant already at its corner is left alone, so a converted record is not changed
        // again here.
        if (nele.size() == 1 && nele[0].chave == canto) continue;
        mudou = true;
        const bool sob_arvore = std::ranges::any_of(arvores[nele[0].fazenda], [&](const Plantada& a) {
            return encontram(a.onde, RegrasLavoura::lado(a.cultura), nele[0].onde,
                             RegrasLavoura::lado(nele[0].cultura));
        });
        const Plantada& fica = a_que_fica(nele, JS::agora());
        for (const Plantada& p : nele) {
            plantas.tirar(p.chave);
            // One seed comes back for each plant that is lost, but those of the same crop as the
            // one that stays merge into it without any. If wheat stays among three of wheat and
            // one carrot, a single carrot seed returns; under a tree all four do.
            if (sob_arvore || p.planta["crop"] != fica.planta["crop"]) devolver(p.cultura["seed"].texto());
        }
        // Only after the loop, which removes every plant of the block and with them the one that
        // may lie at this very key.
        if (!sob_arvore) plantas.por(canto, fica.planta);
    }
    return mudou;
}

bool plantas_antigas::converter(const Valor& srv, const Devolver& devolver) {
    bool mudou = false;
    for (const char* parte : {"plantas", "animais"})
        if (!srv[parte].eh_dic()) srv.por(parte, dic()), mudou = true;
    const double agora = JS::agora();
    for (const auto& [chave, planta] : srv["plantas"].itens()) mudou |= em_fases(planta, agora);
    // `em_blocos` stands first because `||` would skip it whenever `mudou` is already true.
    return em_blocos(srv["plantas"], devolver) || mudou;
}

// The plants built here carry no `v`, so they still have to pass through `converter`.
Valor plantas_antigas::da_ficha(const Valor& ch, int64_t id) {
    const double agora = JS::agora();
    const Valor plantas = dic(), animais = dic();
    const auto juntar = [&](const std::string& fazenda, const Valor& casas) {
        for (const auto& [onde, casa] : casas.itens())
            if (const Valor p = da_casa(casa, agora); !p.nulo())
                plantas.por(fazenda + "|" + std::string(onde), p);
    };
    for (const Valor& h : ch["homes"].elementos())
        if (!JS::v(h["ownerId"]) || h["ownerId"].vista() == "p" + std::to_string(id))
            juntar(h["id"].texto(), h["cells"]);
    juntar("PUBLICO", ch["publicPlants"]);
    for (const Valor& a : ch["animals"].elementos())
        if (JS::v(a["id"]) && JS::v(a["cid"]))
            animais.por(JS::texto(a["id"]), dic({{"cid", a["cid"]},
                                                 {"food", a["food"].real()},
                                                 {"t", JS::ou(a["t"], agora)},
                                                 {"growT", a["growT"]},
                                                 {"home", a["home"]}}));
    return dic({{"plantas", plantas}, {"animais", animais}});
}
