/*
 * Gathers the rows under `vale.licencas` of skills, talents and passives, each kept with the
 * record whose fields it may name. `juntar` serves both ways of asking: the `licencas` functions
 * look at what one hero has, `licencas_de_todos` at an index of the whole class table by the kind
 * `o`. Names in a row are resolved late, when `valor`, `mais` or `intervalo` is called.
 */
#include "comum/regras/habilidades/licencas.h"

#include <limits>
#include <map>
#include <string>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

// `dele` is where names in the row are looked up: a skill's block, or the effect itself for
// talents and passives. An empty `o` takes rows of every kind.
void juntar(std::vector<Licenca>& r, const Valor& registro, const Valor& dele, const Valor& sk,
            std::string_view o) {
    for (const Valor& l : registro["vale"]["licencas"].elementos())
        if (o.empty() || l["o"].vista() == o) r.push_back({l, dele, sk});
}

// By what they are.
using Todas = std::map<std::string, std::vector<Licenca>, std::less<>>;
// Takes every talent that a skill offers, chosen or not, for no hero is known here.
Todas todas() {
    std::vector<Licenca> r;
    for (const Valor& cls : dados().obter("classes")["classes"].elementos())
        for (const Valor& spec : cls["specializations"].elementos()) {
            for (const Valor& sk : spec["skills"].elementos()) {
                juntar(r, sk, bloco_da_skill(sk), sk, "");
                for (const RegrasHab::Grupo& g : RegrasHab::grupos(sk))
                    for (const RegrasHab::Opcao& t : g.opcoes)
                        juntar(r, t.talento["efeito"], t.talento["efeito"], sk, "");
            }
            for (const Valor& p : spec["passives"].elementos()) juntar(r, p["efeito"], p["efeito"], {}, "");
        }
    Todas por_tipo;
    for (Licenca& l : r) por_tipo[l.linha["o"].texto()].push_back(l);
    return por_tipo;
}

}  // namespace

// A text in `quanto` names a field of `dele`, so that the number stands in one place; anything
// else is the number itself.
double Licenca::valor() const {
    const Valor& quanto = linha["quanto"];
    return quanto.eh_texto() ? dele[quanto.vista()].real() : quanto.real();
}
double Licenca::mais(const Valor& ch) const {
    return linha.tem("mais")
               ? RegrasHab::talento_soma(ch, sk, linha["mais"][0].vista(), linha["mais"][1].vista())
               : 0;
}
// If the named field is missing, the interval is infinite: it never comes round, whereas 0 would
// mean all the time.
double Licenca::intervalo() const {
    const Valor& cada = linha["cada"];
    return cada.eh_texto() ? dele[cada.vista()].real(std::numeric_limits<double>::infinity()) : cada.real();
}

std::vector<Licenca> licencas(const Valor& ch, const Valor& sk, std::string_view o) {
    std::vector<Licenca> r;
    juntar(r, sk, bloco_da_skill(sk), sk, o);
    for (const Valor& e : RegrasHab::efeitos(ch, sk)) juntar(r, e, e, sk, o);
    return r;
}

std::vector<Licenca> licencas_das_passivas(const Valor& ch, std::string_view o) {
    std::vector<Licenca> r;
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        juntar(r, p["efeito"], p["efeito"], {}, o);
    return r;
}

// Passives count only when they are on his bar and unlocked. Skills are taken from the whole
// specialization, without a look at their level.
std::vector<Licenca> licencas(const Valor& ch, std::string_view o) {
    std::vector<Licenca> r = licencas_das_passivas(ch, o);
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos())
        for (Licenca& l : licencas(ch, sk, o)) r.push_back(std::move(l));
    return r;
}

// The reference points into this thread's own index, so it must not be handed to a thread that may
// outlive this one. An unknown kind gives the shared empty list.
const std::vector<Licenca>& licencas_de_todos(std::string_view o) {
    static thread_local Derivado<Todas> por_tipo(todas);
    static const std::vector<Licenca> NENHUMA;
    const auto r = por_tipo().find(o);
    return r == por_tipo().end() ? NENHUMA : r->second;
}

// The block is the first dictionary in the skill whose field name begins its `combatProfile`: a
// field `abc` fits the profile `abcDef`. Without one the skill itself serves, so callers can
// always look up fields in the result.
Valor bloco_da_skill(const Valor& sk) {
    for (const auto& [nome, dele] : sk.itens())
        if (dele.eh_dic() && sk["combatProfile"].vista().starts_with(nome)) return dele;
    return sk;
}

Valor skill_do_perfil(const Valor& ch, std::string_view perfil) {
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos())
        if (sk["combatProfile"].vista() == perfil) return sk;
    return {};
}
Valor passiva_do_tipo(const Valor& ch, std::string_view tipo) {
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        if (p["efeito"]["tipo"].vista() == tipo) return p["efeito"];
    return {};
}
