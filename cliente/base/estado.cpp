/*
 * Makes a stored hero record complete enough to play with, and works out from it what the hero is
 * worth at this moment. `iniciar` fills the gaps in the record itself, which stays in `character`;
 * `stats` later reads it from there and leaves it as it is, since running buffs are mixed into a
 * copy. The rules themselves come from RegrasCombate and the game data.
 */
#include "cliente/base/estado.h"

#include <algorithm>
#include <vector>

#include "cliente/base/config_jogo.h"
#include "cliente/base/contas.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/itens/espacos.h"

namespace {

// Only lengthens: a list that is longer than the places of today keeps what lies beyond them.
void encher(const Valor& lugares, size_t quantos) {
    if (lugares.tamanho() < quantos) lugares.redimensionar(quantos);
}

Valor vazios(size_t quantos) {
    Valor l = Valor::nova_lista(quantos);
    l.redimensionar(quantos);
    return l;
}

void completar_profissoes(const Valor& ch, const Valor& game) {
    const Valor profs = ch.dic_em("professions");
    // A new dictionary at each call; a shared one would let experience in one profession count for
    // the others.
    const auto nova = [] { return dic({{"level", 1}, {"xp", 0}}); };
    for (const std::string& id : profs.chaves())
        if (!profs[id].eh_dic()) profs.por(id, nova());
    for (const char* ramo : {"gathering", "crafting"})
        for (const Valor& p : game["professions"][ramo].elementos())
            if (const std::string_view id = p["id"].vista(); !id.empty() && !profs[id].eh_dic())
                profs.por(id, nova());
}

// The first skills of the specialization, which a new hero finds ready.
Valor primeira_barra(const Valor& ch, const Valor& game) {
    const bool so_abertas = game["personagemNovo"]["barraVazia"].logico();
    const double nivel = Personagem::nivel(ch);
    const Valor barra = Valor::nova_lista(RegrasHab::NA_BARRA), spec = RegrasHab::spec(ch);
    for (const Valor& sk : spec["skills"].elementos()) {
        if (barra.tamanho() == RegrasHab::NA_BARRA) break;
        // With `so_abertas`, a hero of level 1 doesn't get a skill of `unlockLevel` 5; one without
        // that key counts as 1. What is skipped leaves no gap, the next skill moves up.
        if (JS::v(sk["foraDaBarraPadrao"]) || (so_abertas && sk["unlockLevel"].real(1) > nivel)) continue;
        barra.juntar(sk["id"]);
    }
    encher(barra, RegrasHab::NA_BARRA);
    return barra;
}

// The record with the client's own running buffs among those that the server granted.
Valor com_buffs(const Valor& ch, double agora) {
    // Without own buffs this is the record itself, not a copy, so the result is only for reading.
    if (ch["buffs"].vazio()) return ch;
    const Valor copia = Valor::novo_dic(ch.tamanho()), buffs = lista();
    copia.fundir(ch);
    for (const Valor& b : ch["buffsServidor"].elementos()) buffs.juntar(b);
    for (const Valor& b : ch["buffs"].elementos()) {
        const bool muda = JS::v(b["stats"]) || JS::v(b["stat"]);
        if (!(b["until"].real() > agora) || !muda || b["value"].real() == 0) continue;
        buffs.juntar(dic({{"stats", b["stats"]},
                          {"stat", b["stat"]},
                          {"value", b["value"]},
                          {"soma", b["soma"]},
                          {"until", b["until"]}}));
    }
    // Replaced in the copy alone. Written into the record, the same buffs would be added again at
    // every call of `stats`.
    copia.por("buffsServidor", buffs);
    return copia;
}

}  // namespace

EstadoJogo& estado() {
    // One for each thread: a record taken into play on one is not seen by another.
    static thread_local EstadoJogo unico;
    return unico;
}

Valor EstadoJogo::iniciar(const Valor& ch) {
    character = ch;
    const Valor game = dados().obter("game"), st = RegrasCombate::status(ch, JS::agora());
    // Only a missing value is filled; a hero stored with 0 life keeps it.
    if (st.eh_dic() && ch["hp"].nulo()) ch.por("hp", st["maxHp"]);
    if (st.eh_dic() && ch["mana"].nulo()) ch.por("mana", st["maxMana"]);
    completar_profissoes(ch, game);
    if (!ch["bank"].eh_numero()) ch.por("bank", 0);

    for (const char* onde : {"inventory", "bankItems"})
        encher(ch.lista_em(onde), Espacos::de(onde).lugares());

    ch.lista_em("quests");
    ch.lista_em("questsDone");
    ch.dic_em("talents");
    // Any other number of bars replaces them all, so the list below must have exactly `BARRAS`
    // entries, or the player's bars would be lost at each start.
    if (ch["barSets"].tamanho() != RegrasHab::BARRAS || !ch["barSets"].eh_lista())
        ch.por("barSets",
               lista({primeira_barra(ch, game), vazios(RegrasHab::NA_BARRA), vazios(RegrasHab::NA_BARRA)}));
    if (!ch["barSet"].eh_numero()) ch.por("barSet", 0);
    if (!ch["passBar"].eh_lista()) ch.por("passBar", vazios(RegrasHab::PASSIVAS));
    return ch;
}

Valor EstadoJogo::stats() const {
    const double agora = JS::agora();
    const Valor st = RegrasCombate::status(com_buffs(character, agora), agora);
    if (!st.eh_dic()) return dic();
    RegrasCombate::acrescentar(character, st, agora, config().get_("allSkillsUnlocked").logico());
    return st;
}

double EstadoJogo::nivel() const { return Personagem::nivel(character); }

double EstadoJogo::nivel_ref_monstro() const {
    double menor = nivel();
    // Levels of 0 or less are passed over: own level 30 with 12, 0 and 45 in the party gives 12.
    for (const Valor& n : character["party"]["niveis"].elementos())
        if (const double do_outro = JS::num(n); do_outro > 0) menor = std::min(menor, do_outro);
    return menor;
}

double EstadoJogo::kills(std::string_view nome) const {
    return contou("best:" + std::string(nome));
}
