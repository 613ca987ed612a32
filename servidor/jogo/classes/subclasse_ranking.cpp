/*
 * Carries out a character's choice of class. `escolher` asks whether it is allowed, has
 * `trocar_armas` take off or exchange what the new class may not carry, applies the choice and
 * stores the class, all within one change of the record. For weapons in the hands, the counterpart
 * is found by taking the id apart and putting it together again with the new class's line. A
 * refusal at any step goes back to the player as text; the log, the announcement and the answer
 * follow only on success.
 */
#include "servidor/jogo/classes/subclasse_ranking.h"

#include <cctype>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

// In the order of the class's starting weapons: index 0 of that list belongs to the first place,
// index 1 to the second.
constexpr const char* MAOS[] = {"arma", "offhand"};

// "ITM_ARMA_ARCO_N07_PVP": its line, its step, and whether it is made for fights between players.
struct NomeDeArma {
    std::string linha, passo, pvp;
};
// The example gives "ITM_ARMA_ARCO", "_N07" and "_PVP". An id that does not end in "_N" and
// digits, apart from that suffix, gives three empty parts, which `gemea` takes as having no
// counterpart.
NomeDeArma partir(std::string_view id) {
    constexpr std::string_view PVP = "_PVP";
    NomeDeArma r;
    if (id.ends_with(PVP)) r.pvp = PVP, id.remove_suffix(PVP.size());
    const size_t n = id.rfind("_N");
    if (n == id.npos || n + 2 == id.size() || id.find_first_not_of("0123456789", n + 2) != id.npos) return {};
    r.linha = id.substr(0, n), r.passo = id.substr(n);
    return r;
}

Valor armas_de(std::string_view classe) { return dados().obter("items")["armasIniciais"][classe]; }

// The same step in the new class's line of weapons; "" when there is none.
std::string gemea(std::string_view id, std::string_view da_classe) {
    const NomeDeArma velha = partir(id);
    const std::string linha = partir(da_classe).linha;
    if (velha.linha.empty() || linha.empty()) return {};
    // First the counterpart with the same suffix, then the one without it: a weapon for fights
    // between players may turn into an ordinary one of the same step.
    for (const std::string& nova : {linha + velha.passo + velha.pvp, linha + velha.passo})
        if (!RegrasItens::def(nova).nulo()) return nova;
    return {};
}

// Whatever the new class may not carry leaves his body. Gives a refusal, or "".
std::string trocar_armas(const Valor& ch, std::string_view classe, std::string& trocas) {
    const Valor corpo = ch.dic_em("equipment"), novas = armas_de(classe);
    const bool troca = dados().obter("game")["subclasse"]["trocarArmas"].logico(true);
    for (const std::string& lugar : corpo.chaves()) {
        const std::string id = corpo[lugar].texto();
        const Valor def = RegrasItens::def(id);
        // What has no definition, or is allowed to the new class, stays where it is.
        if (def.nulo() || RegrasClasses::pode_usar(classe, def["class"].vista())) continue;
        std::string nova;
        for (size_t i = 0; troca && i < std::size(MAOS); ++i)
            if (lugar == MAOS[i]) nova = gemea(id, novas[i].vista());
        // Only the hands have counterparts, and only while `trocarArmas` is not switched off.
        // Everything else that is forbidden must go into the bag, and a full bag refuses the whole
        // choice.
        if (!nova.empty()) {
            corpo.por(lugar, nova);
            trocas += (trocas.empty() ? "; armas: " : ", ") + id + " → " + nova;
        } else if (!RegrasItens::desequipar(ch, lugar).empty()) {
            return "Abra espaço na mochila: as armas da outra classe voltam para ela.";
        }
    }
    // Hands that are empty by now, also those just emptied above, get the new class's starting
    // weapon if it is defined.
    for (size_t i = 0; i < std::size(MAOS); ++i)
        if (!JS::v(corpo[MAOS[i]]) && !RegrasItens::def(novas[i].vista()).nulo())
            corpo.por(MAOS[i], novas[i]);
    return {};
}

}  // namespace

Valor SubclasseRanking::escolher(const Conexao::Ref& cx, const Valor& m) {
    // `antes` is copied now, because the class on the connection changes once the write is done
    // and the log still needs the old one.
    const std::string alvo = m["classe"].texto(), antes = cx->pers->classe;
    std::string trocas;
    Valor mudou;
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            // Which quests he has finished is for the server to say, not for his game.
            const Valor provado =
                dic({{"classId", ch["classId"]}, {"level", ch["level"]}, {"missoesSrv", ch["missoesSrv"]}});
            if (std::string nao = RegrasClasses::pode_escolher(provado, alvo).value_or(""); !nao.empty()) {
                // The reason becomes a sentence: "abc" turns into "Abc.". The cast is needed
                // because `toupper` is undefined for negative values.
                nao[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(nao[0])));
                return nao + ".";
            }
            // Called for its effect: the list has to exist before anything taken off can go into
            // it.
            ch.lista_em("inventory");
            if (std::string nao = trocar_armas(ch, alvo, trocas); !nao.empty()) return nao;
            mudou = RegrasClasses::aplicar_escolha(ch, alvo);
            // The class also stands in a column of its own, from which the ranking reads it. If
            // this fails, the whole choice is refused.
            if (!s_.banco.executar("UPDATE personagens SET classe = ? WHERE id = ?", {alvo, cx->pers_id()}))
                return NAO_GRAVOU;
            // Saves are judged by it, and the next one may already be on its way.
            s_.banco.depois_de_gravar([cx, alvo] { cx->pers->classe = alvo; });
            return {};
        },
        {.motivo = "subclasse"});
    if (r.tem("erro")) return r;

    const Valor ch = cx->ch;
    s_.banco.registrar(
        cx, "pers:subclasse",
        frase("%s: %s → %s (nível %s)%s", cx->pers->nome, antes, alvo, Personagem::nivel(ch), trocas));
    s_.mundo->anunciar(cx);  // he looks different now
    return feito({{"classId", ch["classId"]},
                  {"specId", ch["specId"]},
                  {"removidas", mudou["removidas"]},
                  {"novas", mudou["novas"]},
                  {"versao", r["versao"]},
                  {"inventory", ch["inventory"]},
                  {"equipment", ch["equipment"]},
                  {"equipMeta", JS::nz(ch["equipMeta"], dic())},
                  {"talents", JS::nz(ch["talents"], dic())},
                  {"barSets", ch["barSets"]},
                  {"passBar", ch["passBar"]}});
}
