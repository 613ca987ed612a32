#include "comum/regras/habilidades/janelas.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/tabelas.h"

namespace {

// A blow strays by so much; what things give to it ends there.
constexpr double ACASO = 1.05;

JanelaDeDano janela(const Valor& ch, const Valor& sk, const Valor& st) {
    double ms = FolgaDosGolpes::agora().janela_ms;
    for (const Licenca& l : licencas(ch, sk, "janela")) ms += l.valor();
    return {sk, ms, RegrasHab::max_golpe(ch, sk, FolgaDosGolpes::agora().hab, st)};
}

// The most that marks on a monster add to each blow.
double marcas() {
    const Valor v = tabelas::efeito("vulnerabilidade");
    return 1 + v["porAcumulo"].real(0.03) * v["maxAcumulos"].real(5);
}

// The share that one passive adds to his plain blows at most.
double da_passiva(const Valor& p) {
    const std::string_view tipo = p["tipo"].vista();
    if (tipo == "atributo")
        return p["stat"].vista() == "atq" || p["stat"].vista() == "mag" ? p["valor"].real() : 0;
    return std::max(p["mult"]["atq"].real(), p["mult"]["mag"].real());
}
double da_licenca(const Licenca& l, const Valor& st) {
    const std::string_view quais = l.quais();
    if (quais.empty()) return l.valor();
    const Valor buff = tabelas::buff(quais);
    return l.valor() * (buff.eh_dic() ? buff["maxAcumulos"].real(1)
                                      : st[quais].real() + st["spec"]["attributes"][quais].real());
}

}  // namespace

std::vector<JanelaDeDano> janelas_de_dano(const Valor& ch, const Valor& sk, const Valor& st) {
    std::vector<JanelaDeDano> r{janela(ch, sk, st)};
    for (const Licenca& l : licencas(ch, sk, "abre"))
        if (const Valor outra = skill_do_perfil(ch, l.quais()); !outra.nulo())
            r.push_back(janela(ch, outra, st));
    return r;
}

GolpeComum golpe_comum(const Valor& ch, const Valor& st) {
    const Valor s = st.nulo() ? RegrasCombate::status(ch, JS::agora()) : st;
    if (s.nulo()) return {};
    const auto traco = [&](const char* k) { return 1 + std::clamp(s[k].real(), 0.0, TETO_TRACO); };
    double mais = ACASO * marcas() * traco("compostura") * std::max(traco("corpoACorpo"), traco("distancia"));
    GolpeComum g;
    for (const Valor& p : RegrasHab::passivas(ch, s["spec"])) mais *= 1 + da_passiva(p["efeito"]);
    for (const Licenca& l : licencas_das_passivas(ch, "bate")) mais *= 1 + da_licenca(l, s);
    for (const Licenca& l : licencas_das_passivas(ch, "carrega"))
        g.carregado = l.valor(), g.cada_ms = l.intervalo();
    // What runs on him beside that: buffs of his own and of his party.
    g.max = RegrasHab::max_basico(ch, mais * FolgaDosGolpes::agora().basico, s);
    g.carregado *= g.max;
    return g;
}
