/*
 * Tells whether a character may take the third class, and which ultimates, aura and cooldown it
 * then has. tem() is the gate: until `terceira.on` is set, ultimates() is an empty list and the
 * aura is off. ult() and no_espaco() search that same list, so they follow the gate too.
 */
#include "comum/regras/classes/regras_terceira.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"

namespace {

constexpr double NIVEL = 50, NIVEL_SUBCLASSE = 20;

}  // namespace

Valor RegrasTerceira::cfg() {
    const Valor c = dados().obter("classes")["terceira"];
    return c.eh_dic() ? c : dic();
}

Valor RegrasTerceira::def(std::string_view classe) { return cfg()["classes"][classe]; }

bool RegrasTerceira::tem(const Valor& ch) { return JS::v(ch["terceira"]["on"]); }

std::optional<std::string> RegrasTerceira::pode(const Valor& ch) {
    if (!ch.eh_dic()) return "personagem ainda não carregado";
    if (!cfg()["ligado"].logico(true)) return "a 3ª classe está desligada";
    if (tem(ch)) return "você já tem a 3ª classe";
    // A class without an entry here is treated as one still to choose its subclass, so this is
    // asked before the level.
    if (def(ch["classId"].vista()).nulo())
        return "escolha a subclasse primeiro (nível " +
               texto_de_numero(RegrasClasses::cfg()["nivelEscolha"].real(NIVEL_SUBCLASSE)) + ")";
    if (Personagem::nivel(ch) < nivel()) return "chegue ao nível " + texto_de_numero(nivel());
    return {};
}

double RegrasTerceira::nivel() { return cfg()["nivel"].real(NIVEL); }

Valor RegrasTerceira::ultimates(const Valor& ch) {
    const Valor todas = tem(ch) ? def(ch["classId"].vista())["ultimates"] : Valor();
    return todas.eh_lista() ? todas : lista();
}

Valor RegrasTerceira::ult(const Valor& ch, std::string_view id) { return com_id(ultimates(ch), id); }

Valor RegrasTerceira::no_espaco(const Valor& ch) {
    // An ultimate that is unset or not in his list gives way to the first one.
    const Valor posta = ult(ch, ch["terceira"]["ult"].vista());
    return posta.nulo() ? ultimates(ch)[0] : posta;
}

bool RegrasTerceira::aura_ligada(const Valor& ch) { return tem(ch) && ch["terceira"]["aura"].logico(true); }

double RegrasTerceira::recarga_restante(const Valor& ch) {
    // `cdAte` is a moment, not a length: 5000 at time 3000 leaves 2000 ms, and a past moment
    // leaves 0.
    return std::max(0.0, ch["terceira"]["cdAte"].real() - JS::agora());
}
