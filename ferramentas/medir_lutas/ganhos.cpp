#include "ferramentas/medir_lutas/ganhos.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <optional>
#include <string>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "ferramentas/medir_lutas/luta.h"

namespace {

constexpr int VEZES = 4000;
constexpr double HORA_S = 3600, ENTRE_NOS_S = 8, PEIXE_S = 25, CANTEIRO_S = 8, ETAPA_S = 90;
constexpr double DESVIO = 1.25, PASSOS_S = 4.4, NO_BALCAO_S = 15,
                 COLHE_S = 3;  // roads; tiles a second on foot; at both ends
constexpr double PERTO = 3;    // levels: quests for him

struct Ganho {
    double ouro = 0, xp = 0;  // an hour; xp: the hero's, where the trade gives any
};

double vende(std::string_view id) { return JS::ou(RegrasItens::def(id)["sell"], 0.0); }

double vale_o_saque(const Valor& saque, double nivel, Acaso& acaso) {
    double r = saque["bronze"].real();
    for (const Valor& it : saque["itens"].elementos()) {
        const double q = it["q"].real();
        const Valor dentro = RegrasCombate::bolsa(it["id"].vista(), nivel, 0, acaso);
        if (dentro.nulo()) {
            r += q * vende(it["id"].vista());
            continue;
        }
        r += q * dentro["dinheiro"].real();
        for (const auto& [id, n] : dentro["itens"].itens()) r += q * n.real() * vende(id);
        for (const Valor& e : dentro["equips"].elementos()) r += q * vende(e["id"].vista());
    }
    return r;
}

Ganho caca(double nivel) {
    const Valor tabela = dados().obter("classes");
    double horas = 0;
    int classes = 0;
    for (const Valor& c : tabela["classes"].elementos()) {
        if (JS::v(c["inicial"]) != (nivel < tabela["iniciante"]["nivelEscolha"].real())) continue;
        horas += Luta(c, c["specializations"][0], nivel).medir(true).horas_nivel, ++classes;
    }
    const double xp_hora = RegrasCombate::xp_nivel(nivel) * classes / horas;
    Acaso acaso;
    RegrasCombate::Saque como;
    como.nivel = nivel;
    double ouro = 0, xp = 0;
    int n = 0;
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : r["monsters"].elementos()) {
            if (m["category"].vista() != "comum" || std::abs(m["level"].real() - nivel) > 1) continue;
            const Valor morte = RegrasCombate::tipo(dic({{"r", r["id"]}, {"n", m["name"]}}));
            for (int i = 0; i < VEZES; ++i, ++n) {
                const Valor s = RegrasCombate::saque(morte, como, acaso);
                ouro += vale_o_saque(s, nivel, acaso), xp += s["xp"].real();
            }
        }
    return {xp > 0 ? ouro / xp * xp_hora : 0, xp_hora};
}

Ganho coleta(std::string_view tipo, double nivel) {
    double melhor = 0;
    for (const auto& [nome, r] : dados().obter("resources")[tipo].itens()) {
        const double dele = r["level"].real();
        if (dele > nivel) continue;
        const auto* o = RegrasColeta::oficio(tipo);
        const std::string ferramenta = RegrasColeta::ferr_da_faixa(o->ferramenta, nivel);
        const double golpes = RegrasColeta::cargas_de(dele).max,
                     s = golpes * RegrasColeta::work_time(tipo, dele, nivel) / 1000 + ENTRE_NOS_S;
        melhor = std::max(melhor, golpes * (1 + RegrasColeta::chance_dobro(nivel, ferramenta, dele)) *
                                      vende(r["id"].vista()) / s);
    }
    return {melhor * HORA_S};
}

Ganho pesca(double nivel) {
    Acaso acaso;
    double melhor = 0;
    for (const Valor& p : dados().obter("fishing")["spots"].elementos()) {
        if (p["env"].vista() == "Mar" || JS::ou(p["minFishing"], 1.0) > nivel) continue;
        double soma = 0;
        for (int i = 0; i < VEZES / 10; ++i) {
            const RegrasColeta::Peixe peixe = RegrasColeta::roll_fish(p, nivel, acaso);
            const Valor& e = peixe.especie;
            soma += JS::v(e["material"]) ? vende(e["itemId"].vista()) : peixe.valor;
        }
        melhor = std::max(melhor, soma / (VEZES / 10.0));
    }
    return {melhor * HORA_S / PEIXE_S};
}

Ganho lavoura(double nivel) {
    Acaso acaso;
    double melhor = 0;
    for (const auto& [id, c] : dados().obter("farm")["crops"].itens()) {
        if (c["tipo"].vista() != "verdura" || JS::v(c["arvore"]) || c["level"].real() > nivel) continue;
        const double semente = RegrasItens::def(c["seed"].vista())["price"].real(),
                     pes = RegrasColeta::colheita_mult(c);
        const Valor planta = dic({{"crop", id}});
        double ganha = 0;
        for (int i = 0; i < VEZES; ++i)
            ganha += pes * (RegrasColeta::qtd_colheita(c, nivel, acaso) * vende(c["harvest"].vista()) +
                            (RegrasColeta::semente_volta(planta, acaso) ? semente : 0)) -
                     RegrasColeta::sementes(c) * semente;
        melhor = std::max(melhor, ganha / VEZES);
    }
    return {melhor * HORA_S / CANTEIRO_S};
}

// On foot, between towns of his level; first he gathers what he packs.
Ganho pacotes(double nivel) {
    double melhor = 0;
    for (const std::string& de : RegrasPacotes::cidades_entrega())
        for (const Valor& p : RegrasPacotes::da_maquina(de))
            for (const std::string& para : RegrasPacotes::cidades_entrega()) {
                const auto caminho = RegrasPacotes::viagem(de, para);
                const auto paga = RegrasPacotes::valor(p, de, para);
                const Valor la = Lugares::regiao(de), ca = Lugares::regiao(para);
                if (!caminho || !paga || la["continent"] != ca["continent"] ||
                    std::max(Lugares::faixa(la).first, Lugares::faixa(ca).first) > nivel)
                    continue;
                double s = caminho->tiles * DESVIO / PASSOS_S + NO_BALCAO_S;
                for (const Valor& l : p["receita"].elementos()) s += l["qtd"].real() * COLHE_S;
                melhor = std::max(melhor, (*paga - p["costGold"].real()) / s);
            }
    return {melhor * HORA_S};
}

Ganho missoes(double nivel) {
    Ganho r;
    double etapas = 0;
    for (const Valor& q : dados().obter("quests")["quests"].elementos()) {
        if (std::abs(JS::ou(q["nivel"], 1.0) - nivel) > PERTO) continue;
        const Valor& paga = q["recompensa"];
        r.ouro += paga["bronze"].real(), r.xp += paga["xp"].real();
        for (const auto& [id, n] : paga["itens"].itens()) r.ouro += n.real() * vende(id);
        for (const Valor& e : q["etapas"].elementos())
            etapas += static_cast<double>(e["objetivos"].tamanho());
    }
    const double horas = etapas * ETAPA_S / HORA_S;
    return horas > 0 ? Ganho{r.ouro / horas, r.xp / horas} : Ganho{};
}

}  // namespace

bool listar_ganhos() {
    constexpr double VEZES_MAX = 3;
    bool justo = true;
    std::printf("gold an hour (the hero's experience in thousands)\n%-6s %15s %8s %8s %8s %8s %8s %8s %15s\n",
                "level", "hunting", "wood", "ore", "herbs", "fish", "crops", "parcels", "quests");
    for (const double nivel : {1, 10, 20, 30, 45, 60}) {
        const Ganho c = caca(nivel), m = missoes(nivel);
        const double outros[] = {coleta("lumber", nivel).ouro, coleta("mining", nivel).ouro,
                                 coleta("herbs", nivel).ouro,  pesca(nivel).ouro,
                                 lavoura(nivel).ouro,          pacotes(nivel).ouro};
        std::printf("%-6.0f %7.0f (%5.1f)", nivel, c.ouro, c.xp / 1000);
        double menos = c.ouro, mais = c.ouro;
        for (const double o : outros) {
            std::printf(" %8.0f", o);
            if (o > 0) menos = std::min(menos, o), mais = std::max(mais, o);  // 0: nowhere to go yet
        }
        std::printf(" %7.0f (%5.1f)   best/worst %.1f\n", m.ouro, m.xp / 1000, mais / menos);
        justo &= mais <= VEZES_MAX * menos;
    }
    return justo;
}
