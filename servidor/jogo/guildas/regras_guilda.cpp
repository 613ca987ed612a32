/*
 * Turns a guild's row and the data tables into numbers: what a level costs, places, chest room,
 * colours, bonuses and the worth of a deed. Nothing is written here. Talents reach the results
 * through efeito, which vagas and bau_espacos add to what the level gives; efeito asks grau for
 * each grade. Crescer and Pontos hold the values used where the data names none.
 */
#include "servidor/jogo/guildas/regras_guilda.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/guildas/graus_do_talento.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/banco/datas.h"

namespace {

constexpr const char* COR = "#b9c2cc";

// The last one counts: so an administrator's addition wins.
Valor achar(const Valor& todos, const char* chave, std::string_view qual) {
    // Stays null when nothing matches; an entry whose key is no text is passed over.
    Valor r;
    for (const Valor& v : todos.elementos())
        if (v[chave].eh_texto() && v[chave].vista() == qual) r = v;
    return r;
}

struct Crescer {
    struct Niveis {
        double max = 20, xp_base = 2000, cresce = 1.4;
        double vagas_base = 20, vagas_por_nivel = 2, bau_base = 0, bau_por_5 = 10;
        Valor cores;
        void campos(auto&& f) {
            f.ou("max", max), f.ou("xpBase", xp_base), f.ou("cresce", cresce);
            f.ou("vagasBase", vagas_base), f.ou("vagasPorNivel", vagas_por_nivel);
            f.ou("bauBase", bau_base), f.ou("bauPor5Niveis", bau_por_5), f("cores", cores);
        }
    } niveis;
    struct Renome {
        double max = 0.1, cada = 20000, vale = 0.001;
        void campos(auto&& f) {
            f.ou("maestriaMax", max), f.ou("maestriaCada", cada), f.ou("maestriaV", vale);
        }
    } renome;
    double bau = 40;  // places in the chest of one that is not founded yet

    void campos(auto&& f) { f("niveis", niveis), f("renome", renome), f.ou("bauEspacos", bau); }
};
const Crescer& crescer() { return ajustes<Crescer>("servidor", "social", "guilda"); }

// What a member's deeds are worth to his guild.
struct Pontos {
    double matar = 1, elite = 3, chefe = 30, coletar = 0.5, pescar = 1, fazenda = 0.5, animal = 1,
           missao = 10;
    double craft = 2, craft_por_nivel = 0.1;

    void campos(auto&& f) {
        f.ou("matar", matar), f.ou("matarElite", elite), f.ou("chefe", chefe), f.ou("coletar", coletar);
        f.ou("pescar", pescar), f.ou("fazenda", fazenda), f.ou("animal", animal), f.ou("missao", missao);
        f.ou("craft", craft), f.ou("craftPorNivel", craft_por_nivel);
    }
};

}  // namespace

namespace regras_guilda {

Valor tabela() { return dados().obter("servidor")["social"]["guilda"]; }

std::string dia(double t) { return data_utc(t, "%Y-%m-%d"); }
std::string temporada(double t) { return data_utc(t, "%Y-%m"); }
// Weeks turn on Monday at 00:00 UTC. Day 0, 1 January 1970, was a Thursday, hence the 3: Sunday,
// day 3, gives 6 / 7, week 0; Monday, day 4, gives 7 / 7, week 1.
int64_t semana(double t) { return static_cast<int64_t>(std::floor((t / DIA_MS + 3) / 7)); }

double nivel_max() { return crescer().niveis.max; }

double xp_para(double nivel) {
    const Crescer::Niveis& n = crescer().niveis;
    // Adding 0.5 before floor rounds to the nearest whole number. By the defaults level 1 gives
    // 2000 and level 3 gives 2000 * 1.96 = 3920.
    return std::floor(n.xp_base * std::pow(n.cresce, nivel - 1) + 0.5);
}

double vagas(const Valor& guilda) {
    const Crescer::Niveis& n = crescer().niveis;
    // By the defaults level 5 gives 20 + 2 * 4 = 28, before talents.
    return std::trunc(n.vagas_base + n.vagas_por_nivel * (guilda["nivel"].real(1) - 1) +
                      efeito(guilda, "vagas"));
}

double bau_espacos(const Valor& guilda) {
    const Crescer& c = crescer();
    if (guilda.nulo()) return c.bau;
    // A bauBase of 0 means that bauEspacos is the base. Only full fives of levels count: by the
    // defaults level 12 gives 40 + 10 * 2 = 60, before talents.
    return std::trunc((c.niveis.bau_base > 0 ? c.niveis.bau_base : c.bau) +
                      c.niveis.bau_por_5 * std::floor(guilda["nivel"].real(1) / 5) + efeito(guilda, "bau"));
}

std::string cor(double nivel) {
    std::string r = COR;
    // Pairs of level and colour. The last one reached wins, so the list must rise by level.
    for (const Valor& c : crescer().niveis.cores.elementos())
        if (nivel >= c[0].real()) r = c[1].texto(r);
    return r;
}

double maestria(double renome) {
    const Crescer::Renome& r = crescer().renome;
    // Only full steps count: by the defaults 45000 renown is 2 steps, 0.002, and the bonus stops
    // growing at 0.1.
    return std::min(r.max, std::floor(renome / r.cada) * r.vale);
}

Valor talento(std::string_view id) { return achar(tabela()["talentos"], "id", id); }

double grau(const Valor& guilda, const Valor& talento) {
    // A stored grade above what the talent now has counts as its highest.
    return std::clamp(guilda["talentos"][talento["id"].vista()].real(), 0.0, graus_do_talento(talento));
}

double efeito(const Valor& guilda, std::string_view qual) {
    double r = 0;
    for (const Valor& t : tabela()["talentos"].elementos())
        if (t["guilda"].eh_texto() && t["guilda"].vista() == qual) r += grau(guilda, t) * t["v"].real();
    return r;
}

double pontos(const Valor& guilda) { return std::max(0.0, guilda["nivel"].real(1) - 1); }

double pontos_usados(const Valor& guilda) {
    double r = 0;
    // Sums the grades as stored, without the bound that grau sets.
    for (const auto& [id, n] : guilda["talentos"].itens()) r += n.real();
    return r;
}

Valor nivel_contribuicao(double total) {
    const Valor totais = JS::ou(tabela()["contribNiveis"]["totais"], lista({0}));
    size_t nivel = 1;
    // The totals must rise. With 0, 100, 300 and a total of 150 the level is 2. Levels count from
    // 1 and places from 0, so totais[nivel] is already the next goal, 300.
    for (size_t i = 0; i < totais.tamanho(); ++i)
        if (total >= totais[i].real()) nivel = i + 1;
    return dic(
        {{"nivel", nivel}, {"max", totais.tamanho()}, {"total", std::floor(total)}, {"prox", totais[nivel]}});
}

double pontos_do_evento(const Valor& d) {
    const auto& p = ajustes<Pontos>("servidor", "social", "guilda", "contrib", "pontos");
    const std::string_view t = d["t"].vista();
    if (t == "matar") return JS::v(d["elite"]) ? p.elite : p.matar;
    if (t == "chefe") return p.chefe;
    if (t == "coletar") return p.coletar;
    if (t == "pescar") return p.pescar;
    if (t == "fazenda") return p.fazenda;
    if (t == "animal") return p.animal;
    if (t == "missaoFeita") return p.missao;
    if (t != "craft") return 0;
    // By the defaults an item of level 20 gives 2 + 20 * 0.1 = 4; one without a level gives 2.
    return p.craft + JS::ou(RegrasItens::def(d["item"].vista())["level"], 0.0) * p.craft_por_nivel;
}

Valor estandarte(std::string_view id) { return achar(tabela()["estandartes"], "id", id); }
Valor oferta(std::string_view item) { return achar(tabela()["loja"]["itens"], "item", item); }
Valor pet(std::string_view item) { return achar(dados().obter("game")["petsGuilda"]["lista"], "item", item); }

}  // namespace regras_guilda
