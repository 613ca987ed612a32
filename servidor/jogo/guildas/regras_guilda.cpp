#include "servidor/jogo/guildas/regras_guilda.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/banco/datas.h"

namespace {

constexpr double DIA_MS = 86400000, TALENTO_MAX = 5;
constexpr const char* COR = "#b9c2cc";

// The last one counts: so an administrator's addition wins.
Valor achar(const Valor& todos, const char* chave, std::string_view qual) {
    Valor r;
    for (const Valor& v : todos.elementos())
        if (v[chave].eh_texto() && v[chave].vista() == qual) r = v;
    return r;
}

}  // namespace

namespace regras_guilda {

Valor tabela() { return dados().obter("servidor")["social"]["guilda"]; }

std::string dia(double t) { return data_utc(t, "%Y-%m-%d"); }
std::string temporada(double t) { return data_utc(t, "%Y-%m"); }
int64_t semana(double t) { return static_cast<int64_t>(std::floor((t / DIA_MS + 3) / 7)); }

double nivel_max() { return JS::ou(tabela()["niveis"]["max"], 20.0); }

double xp_para(double nivel) {
    const Valor n = tabela()["niveis"];
    return std::floor(JS::ou(n["xpBase"], 2000.0) * std::pow(JS::ou(n["cresce"], 1.4), nivel - 1) + 0.5);
}

double vagas(const Valor& guilda) {
    const Valor n = tabela()["niveis"];
    return std::trunc(JS::ou(n["vagasBase"], 20.0) +
                      JS::ou(n["vagasPorNivel"], 2.0) * (guilda["nivel"].real(1) - 1) +
                      efeito(guilda, "vagas"));
}

double bau_espacos(const Valor& guilda) {
    const double base = JS::ou(tabela()["bauEspacos"], 40.0);
    if (guilda.nulo()) return base;
    const Valor n = tabela()["niveis"];
    return std::trunc(JS::ou(n["bauBase"], base) +
                      JS::ou(n["bauPor5Niveis"], 10.0) * std::floor(guilda["nivel"].real(1) / 5) +
                      efeito(guilda, "bau"));
}

std::string cor(double nivel) {
    std::string r = COR;
    for (const Valor& c : tabela()["niveis"]["cores"].elementos())
        if (nivel >= c[0].real()) r = c[1].texto(r);
    return r;
}

double maestria(double renome) {
    const Valor r = tabela()["renome"];
    return std::min(JS::ou(r["maestriaMax"], 0.1),
                    std::floor(renome / JS::ou(r["maestriaCada"], 20000.0)) * JS::ou(r["maestriaV"], 0.001));
}

Valor talento(std::string_view id) { return achar(tabela()["talentos"], "id", id); }
double talento_max(const Valor& talento) { return JS::ou(talento["max"], TALENTO_MAX); }

double grau(const Valor& guilda, const Valor& talento) {
    return std::clamp(guilda["talentos"][talento["id"].vista()].real(), 0.0, talento_max(talento));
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
    for (const auto& [id, n] : guilda["talentos"].itens()) r += n.real();
    return r;
}

Valor nivel_contribuicao(double total) {
    const Valor totais = JS::ou(tabela()["contribNiveis"]["totais"], lista({0}));
    size_t nivel = 1;
    for (size_t i = 0; i < totais.tamanho(); ++i)
        if (total >= totais[i].real()) nivel = i + 1;
    return dic(
        {{"nivel", nivel}, {"max", totais.tamanho()}, {"total", std::floor(total)}, {"prox", totais[nivel]}});
}

double pontos_do_evento(const Valor& d) {
    const Valor p = tabela()["contrib"]["pontos"];
    const std::string_view t = d["t"].vista();
    if (t == "matar") return JS::v(d["elite"]) ? JS::ou(p["matarElite"], 3.0) : JS::ou(p["matar"], 1.0);
    if (t == "chefe") return JS::ou(p["chefe"], 30.0);
    if (t == "coletar") return JS::ou(p["coletar"], 0.5);
    if (t == "pescar") return JS::ou(p["pescar"], 1.0);
    if (t == "fazenda") return JS::ou(p["fazenda"], 0.5);
    if (t == "animal") return JS::ou(p["animal"], 1.0);
    if (t == "missaoFeita") return JS::ou(p["missao"], 10.0);
    if (t != "craft") return 0;
    return JS::ou(p["craft"], 2.0) +
           JS::ou(RegrasItens::def(d["item"].vista())["level"], 0.0) * JS::ou(p["craftPorNivel"], 0.1);
}

Valor estandarte(std::string_view id) { return achar(tabela()["estandartes"], "id", id); }
Valor oferta(std::string_view item) { return achar(tabela()["loja"]["itens"], "item", item); }
Valor pet(std::string_view item) { return achar(dados().obter("game")["petsGuilda"]["lista"], "item", item); }

}  // namespace regras_guilda
