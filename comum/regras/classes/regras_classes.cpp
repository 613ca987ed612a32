/*
 * Decides what a class may use, when a character may pick a subclass, and what changes in its
 * record then. The lookups build on cls(), and the family from de() lets a starting class use its
 * subclasses' things. pode_escolher names the first obstacle it meets; aplicar_escolha checks none
 * of them, so it has to be asked beforehand.
 */
#include "comum/regras/classes/regras_classes.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double NIVEL_ESCOLHA = 20;

// True just for an explicit false, so a switch that is missing from the table counts as on.
bool falso(const Valor& v) { return v.eh_logico() && !v.logico(); }

Valor ids(const Valor& registros) {
    const Valor r = lista();
    for (const Valor& um : registros.elementos()) r.juntar(um["id"]);
    return r;
}

double inteiro_de(const Valor& v) { return std::floor(JS::ou(v, 1)); }

// Places that hold something which is not on the list become empty.
void limpar(const Valor& lugares, const Valor& permitidos) {
    // Places are emptied, not removed, so the remaining skills keep their positions on the bar.
    for (size_t i = 0; i < lugares.tamanho(); ++i)
        if (!contem(permitidos, lugares[i].vista())) lugares.por(i, Valor());
}

}  // namespace

Valor RegrasClasses::cfg() {
    const Valor c = dados().obter("classes")["iniciante"];
    return c.eh_dic() ? c : dic();
}

Valor RegrasClasses::cls(std::string_view id) { return com_id(dados().obter("classes")["classes"], id); }

bool RegrasClasses::inicial(std::string_view id) {
    const Valor c = cls(id);
    return JS::v(c["inicial"]) && !c["subclasses"].vazio();
}

std::vector<std::string> RegrasClasses::de(std::string_view id) {
    std::vector<std::string> familia = {std::string(id)};
    if (const Valor c = cls(id); JS::v(c["inicial"]))
        for (const Valor& s : c["subclasses"].elementos()) familia.push_back(JS::texto(s));
    return familia;
}

std::string RegrasClasses::base(std::string_view id) {
    const Valor c = cls(id);
    return JS::v(c["inicial"]) ? JS::ou(c["subclasses"][0], id) : std::string(id);
}

Valor RegrasClasses::spec_viva(const Valor& cls) {
    const Valor& todas = cls["specializations"];
    // The first specialization not marked `guardada` is the live one; if all are marked, the first
    // of the list serves.
    for (const Valor& s : todas.elementos())
        if (!JS::v(s["guardada"])) return s;
    return todas[0];
}

bool RegrasClasses::pode_usar(std::string_view id, std::string_view classe_do_item) {
    if (classe_do_item.empty()) return true;
    const auto familia = de(id);
    return std::any_of(familia.begin(), familia.end(), [&](const std::string& k) {
        if (k == classe_do_item) return true;
        const Valor c = cls(k);
        return c["armasDe"].vista() == classe_do_item || c["armasLegado"].vista() == classe_do_item;
    });
}

bool RegrasClasses::missao_feita(const Valor& ch) {
    if (falso(cfg()["exigeMissao"])) return true;
    const Valor srv = ch["missoesSrv"];
    // Without a `tutorial` mark the class decides: whoever is still in a starting class owes the
    // quest, and others pass.
    const bool aprendiz = srv["tutorial"].nulo() ? inicial(ch["classId"].vista()) : JS::v(srv["tutorial"]);
    if (!aprendiz) return true;
    bool existe = false;
    const Valor missoes = dados().obter("quests")["quests"];
    for (const Valor& m : missoes.elementos()) {
        if (!JS::v(m["subclasse"])) continue;
        existe = true;
        if (JS::v(srv["pagas"][m["id"].vista()]) || contem(ch["questsDone"], m["id"].vista())) return true;
    }
    // If the table holds no subclass quest at all, nobody could hand one in, so the requirement
    // falls away.
    return !existe;
}

std::optional<std::string> RegrasClasses::pode_escolher(const Valor& ch, std::string_view alvo) {
    const Valor c = cls(ch["classId"].vista());
    if (falso(cfg()["ligado"])) return "a escolha de subclasse está desligada";
    if (!JS::v(c["inicial"])) return "você já tem subclasse";
    if (!contem(c["subclasses"], alvo)) return "essa subclasse não é da sua classe";
    if (cls(alvo).nulo()) return "subclasse desconhecida";
    const double nivel = std::floor(JS::num(JS::nz(cfg()["nivelEscolha"], NIVEL_ESCOLHA)));
    if (inteiro_de(ch["level"]) < nivel) return "só no nível " + texto_de_numero(nivel);
    if (!missao_feita(ch)) return "entregue antes a missão da subclasse (o elite do nível 10)";
    return {};
}

Valor RegrasClasses::aplicar_escolha(const Valor& ch, std::string_view alvo) {
    // The old specialization must be fetched before `classId` is overwritten below, or both would
    // be the new one and no skill would count as lost.
    const Valor velha = spec_viva(cls(ch["classId"].vista())), nova = spec_viva(cls(alvo));
    const Valor habilidades = ids(nova["skills"]), removidas = lista(), novas = lista();
    for (const Valor& h : velha["skills"].elementos())
        if (!contem(habilidades, h["id"].vista())) removidas.juntar(h["id"]);

    ch.por("classId", alvo);
    ch.por("specId", nova["id"]);
    for (const std::string& id : ch["talents"].chaves())
        if (!contem(habilidades, id)) ch["talents"].tirar(id);

    // A character without usable bars gets a full set of empty ones, so that the new skills have
    // places to go.
    if (ch["barSets"].vazio() || !ch["barSets"].eh_lista()) {
        const Valor barras = lista();
        for (size_t i = 0; i < RegrasHab::BARRAS; ++i) {
            barras.juntar(lista());
            barras[i].redimensionar(RegrasHab::NA_BARRA);
        }
        ch.por("barSets", barras);
    }
    // Collects what is left on all bars, not just the current one, so a skill kept on another bar
    // is not placed a second time.
    const Valor barras = ch["barSets"], nas_barras = lista();
    for (const Valor& barra : barras.elementos()) {
        limpar(barra, habilidades);
        for (const Valor& id : barra.elementos()) nas_barras.juntar(id);
    }
    // New skills go to the bar in use, or to the first if that one does not exist.
    const Valor atual = JS::nz(barras[ch["barSet"].inteiro()], barras[0]);
    size_t livre = 0;
    for (const Valor& h : nova["skills"].elementos()) {
        if (JS::v(h["foraDaBarraPadrao"]) || inteiro_de(h["unlockLevel"]) > inteiro_de(ch["level"]) ||
            contem(nas_barras, h["id"].vista()))
            continue;
        while (livre < atual.tamanho() && !atual[livre].nulo()) ++livre;
        if (livre >= atual.tamanho()) break;
        atual.por(livre, h["id"]);
        novas.juntar(h["id"]);
    }
    limpar(ch["passBar"], ids(nova["passives"]));
    return dic({{"removidas", removidas}, {"novas", novas}});
}
