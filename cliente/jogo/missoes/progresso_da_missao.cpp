// How far the hero is with a quest, in numbers and in words.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

namespace {

// Needs at least one stage: with none, 0 - 1 wraps to the greatest size_t and qual_etapa() loses
// its upper limit.
size_t ultima(const Valor& q) { return q["etapas"].tamanho() - 1; }

// What the character is or has, whatever it did.
double valor_de(const Valor& o) {
    const Valor& ch = ficha();
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    // The shared rules answer first; only kinds they give no number for go on. Those below count
    // as 1 or 0, and an unknown kind stays at 0.
    if (const auto n = RegrasMissoes::quanto(ch, o)) return *n;
    if (tipo == "missao") return MissoesCliente::feita(alvo);
    if (tipo == "regiao") return JS::v(ch["visitou"][alvo]);
    return 0;
}

std::string texto_de(const Valor& o) {
    // A text written for the objective wins over the sentences built below.
    if (JS::v(o["texto"])) return sem_teclas(o["texto"].texto());
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    const double quer = JS::ou(o["qtd"], 1.0);
    if (tipo == "matar") {
        constexpr std::string_view FAMILIA = "familia:";
        // With qtd 5 and alvo "familia:lobos" this gives "Derrote 5× monstros da família lobos";
        // an empty alvo means monsters of any kind.
        const std::string quem = alvo == "elite" ? "monstro de elite"
                                 : alvo.starts_with(FAMILIA)
                                     ? "monstros da família " + std::string(alvo.substr(FAMILIA.size()))
                                 : alvo.empty() ? "monstros"
                                                : std::string(alvo);
        return frase("Derrote %s× %s", quer, quem);
    }
    if (tipo == "chefe")
        return "Derrote " + JS::ou(dados().obter("bosses")["chefes"][alvo]["nome"], "um chefe de masmorra");
    if (tipo == "ter") return frase("Tenha %s× %s", quer, RegrasItens::nome(alvo));
    if (tipo == "nivel") return frase("Chegue ao nível %s", quer);
    if (tipo == "profissao") return frase("%s no nível %s", RegrasOficios::nome(alvo), quer);
    // Kinds without a sentence of their own show their raw type and target.
    return frase("%s %s ×%s", tipo, alvo, quer);
}

}  // namespace

size_t MissoesCliente::qual_etapa(const Valor& q) {
    // Held to the last stage: with three stages, a stored 3 gives index 2.
    return std::min(ultima(q), static_cast<size_t>(ficha()["questProg"][q["id"].vista()]["e"].real()));
}
bool MissoesCliente::na_ultima(const Valor& q) { return qual_etapa(q) >= ultima(q); }

Valor MissoesCliente::etapa(const Valor& q) { return q["etapas"][qual_etapa(q)]; }

std::vector<MissoesCliente::Passo> MissoesCliente::progresso(const Valor& q) {
    const Valor objetivos = etapa(q)["objetivos"], contas = ficha()["questProg"][q["id"].vista()]["c"];
    std::vector<Passo> r;
    for (size_t i = 0; i < objetivos.tamanho(); ++i) {
        const Valor& o = objetivos[i];
        Passo p{.texto = texto_de(o), .quer = JS::ou(o["qtd"], 1.0)};
        // State kinds are read afresh, so their progress can fall again. For the others the
        // greater of the stored count and the inventory holds: 2 counted and 4 carried make 4,
        // which the cap below turns into 3 when 3 are wanted.
        const double fez =
            RegrasMissoes::de_estado(o["t"].vista())
                ? valor_de(o)
                : std::max(contas[i].real(), RegrasMissoes::no_inventario(o, ficha()["inventory"]));
        p.fez = std::min(p.quer, fez);
        r.push_back(std::move(p));
    }
    return r;
}

// Tells whether a deed would still move an accepted quest on; objectives already met do not count.
bool MissoesCliente::pedem(const Valor& feito) {
    return std::ranges::any_of(ficha()["quests"].elementos(), [&](const Valor& id) {
        const Valor q = RegrasMissoes::missao(id.vista()), objetivos = etapa(q)["objetivos"];
        // An unknown quest gets an empty list, so the loop never reads its objectives. progresso()
        // keeps done steps, which is why one index serves both lists.
        const auto passos = q.nulo() ? std::vector<Passo>() : progresso(q);
        for (size_t i = 0; i < passos.size(); ++i)
            if (!passos[i].ok() && RegrasMissoes::casa(objetivos[i], feito) > 0) return true;
        return false;
    });
}

// Steps met in an earlier stage are not enough. A last stage without objectives counts as done,
// since all_of holds for an empty list.
bool MissoesCliente::pronta(const Valor& q) {
    return ativa(q["id"].vista()) && ficha()["questProg"].tem(q["id"].vista()) && na_ultima(q) &&
           std::ranges::all_of(progresso(q), &Passo::ok);
}
