#include "cliente/jogo/habilidades/talentos.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"

namespace {

constexpr double PONTOS = 35, ATE_NIVEL = 60;

// Of whichever class: what he chose before a change of class is still paid for.
struct Achada {
    Valor sk, spec;
};
Achada achar(std::string_view id) {
    const Valor tabela = dados().obter("classes");
    for (const Valor& cls : tabela["classes"].elementos())
        for (const Valor& spec : cls["specializations"].elementos())
            for (const Valor& sk : spec["skills"].elementos())
                if (sk["id"].vista() == id) return {sk, spec};
    return {};
}

bool oferece(const Valor& sk, std::string_view cor, std::string_view chave) {
    for (const RegrasHab::Grupo& g : RegrasHab::grupos(sk))
        if (g.cor == cor)
            return std::ranges::any_of(g.opcoes, [&](const auto& o) { return o.chave == chave; });
    return false;
}

}  // namespace

double Talentos::custo(std::string_view cor) {
    const auto i = std::ranges::find(CORES, cor);
    return i == CORES.end() ? 0 : static_cast<double>(i - CORES.begin()) + 1;
}

double Talentos::ganhos(double nivel) {
    const Valor sistema = RegrasHab::spec(estado().character)["talentSystem"];
    if (sistema["niveis"].eh_lista()) {
        const auto niveis = sistema["niveis"].elementos();
        return static_cast<double>(
            std::ranges::count_if(niveis, [&](const Valor& n) { return n.real() <= nivel; }));
    }
    const double pontos = JS::ou(sistema["points"], PONTOS);
    return std::min(pontos, std::floor((std::max(1.0, nivel) - 1) * pontos / (ATE_NIVEL - 1)));
}
double Talentos::ganhos() {
    return ganhos(estado().nivel()) + std::max(0.0, estado().character["fragmentosExtra"].real());
}

double Talentos::gastos(std::string_view sem_skill, std::string_view sem_cor) {
    double soma = 0;
    for (const auto& [id, escolhas] : estado().character["talents"].itens()) {
        if ((id == sem_skill && sem_cor.empty()) || achar(id).sk.nulo()) continue;
        for (const std::string_view cor : CORES)
            if (!escolhas[cor].vista().empty() && !(id == sem_skill && cor == sem_cor)) soma += custo(cor);
    }
    return soma;
}

std::string Talentos::aceso(std::string_view skill, std::string_view cor) {
    return estado().character["talents"][skill][cor].texto();
}

double Talentos::custo_devolver(const Valor& sk, std::string_view cor) {
    return JS::ou(achar(sk["id"].vista()).spec["talentSystem"]["devolverPorFragmento"], 0.0) * custo(cor);
}

std::string Talentos::escolher(const Valor& sk, std::string_view cor, std::string_view chave) {
    if (!oferece(sk, cor, chave)) return "talento inválido";
    const Valor& ch = estado().character;
    const std::string_view id = sk["id"].vista();
    const Valor dela = ch.dic_em("talents").dic_em(id);
    if (dela[cor].vista() == chave) {
        const double preco = custo_devolver(sk, cor), tem = ch["currency"]["bronze"].real();
        if (preco > 0 && tem < preco)
            return frase("precisa de %s de ouro para devolver os fragmentos", fmt(preco));
        if (preco > 0) ch["currency"].por("bronze", tem - preco);
        dela.tirar(cor);
        return {};
    }
    if (gastos(id, cor) + custo(cor) > ganhos()) return "sem Fragmentos do Caos (sobe de nível)";
    dela.por(cor, chave);
    return {};
}

std::optional<Talentos::Devolvidos> Talentos::conferir() {
    if (estado().character["talents"].vazio()) return {};
    const Devolvidos d{gastos(), ganhos()};
    if (d.gasto <= d.tem) return {};
    resetar();
    return d;
}

void Talentos::resetar(std::string_view skill) {
    const Valor& ch = estado().character;
    if (skill.empty())
        ch.por("talents", dic());
    else
        ch["talents"].tirar(skill);
}
